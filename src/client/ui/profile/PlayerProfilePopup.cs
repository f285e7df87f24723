/*
 * Shows a player's profile and, for the local player, lets them change picture, hall theme and
 * ornament. Each Show method calls Begin, which cancels older requests and gives back pooled
 * widgets, then fills the card, power, lineup, guild and league, and picks a panel with ShowPanel.
 * Own data come from the progression at once, while another player's are loaded and dropped if the
 * popup has moved on. The edit panels report through callbacks, and BackToProfile redraws from the
 * stored selection. The hall is a separate scene object, so its visibility and size are kept in
 * step with the layout by ShowPanel, Refit and the rendering hooks.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PlayerProfilePopup> playerProfile => field ??= Create<PlayerProfilePopup>(it => it.Init(Player));

    /// <summary>Closes the profile of another player, as it would cover a reward that appears by itself.</summary>
    public void HideLookedUp()
    {
        playerProfile.Try(popup => popup.ImmediatelyHide());
        guildDetails.Try(popup => popup.ImmediatelyHide());
        guildMemberEdit.Try(popup => popup.ImmediatelyHide());
        guildRoleConfirmation.Try(popup => popup.ImmediatelyHide());
    }
}

/// <summary>The profile of a player: the heroes in a decorated hall, then name, power, guild and league. The own profile can also be edited.</summary>
public sealed class PlayerProfilePopup : KalnBasePopup
{
    private enum Panel { Base = 0, Edit = 1, AvatarEdit = 2 }

    private const int Sorting = 840, HeroesInHall = 5;
    private const float FaceSize = 146, CardHeight = 118;

    private UserProgression _player = null!;
    private PageLayout _layout = null!;
    private ProfileHall _hall = null!;
    private SceneObject _ground = null!;
    private TextLabel _title = null!;

    private RectTransform _card = null!, _face = null!, _preview = null!;
    private TextLabel _name = null!, _level = null!;
    private PlayerAvatarWidget? _currentAvatar;

    private SceneObject _profile = null!, _loadedState = null!, _buttons = null!, _levelInfo = null!;
    private Button _friendlyMatch = null!;
    private Button[] _infoButtons = null!;
    /// <summary>
    /// Set together with _showAgain by ShowFor. StartFriendlyMatch uses the id as the opponent and
    /// the action to reopen this profile after the battle.
    /// </summary>
    private string? _userId;
    private Action _showAgain = null!;
    private TextLabel _allUnitsPower = null!, _toNextLevel = null!, _toNextLevelText = null!, _lineupTitle = null!, _lineupText = null!;
    private RectProgressBar _levelBar = null!;
    private WidgetList<WrappedHeroWidget> _units = null!;
    private PlayerGuildWidget _guild = null!;
    private ProfileRow _league = null!;
    private LoadingViewManager _loading = null!;
    private PlayerProfilePopup_AvatarEdit _avatarEdit = null!;
    private PlayerProfilePopup_Edit _edit = null!;

    /// <summary>Whether it is the player's own profile, which can be edited.</summary>
    private bool _isSelf;
    /// <summary>
    /// While true there is no profile to go back to, so both the back button and a confirmed
    /// picture close the popup.
    /// </summary>
    private bool _onlyAvatars;
    /// <summary>
    /// Written only by ShowPanel. Back handling and MarkAsSeen read it to know which panel is being
    /// left, so they must run before it changes.
    /// </summary>
    private Panel _currentPanel;

    /// <summary>Cancels running requests when another profile is shown.</summary>
    private CancellationTokenSource _cancellationToken = new();

    private IPlayerProgression Progression => _player.playerProgression;

    /// <summary>
    /// Must run before Make, which reads _player for the hall, the edit panels and the improvement
    /// marks.
    /// </summary>
    public void Init(UserProgression player) => _player = player;

    internal override void Make()
    {
        BuildCanvas(Sorting);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        ScreenVisibility.OverlayType = OverlayType.Opaque;
        Shape.New<HitArea>("Blocker", "", this).Stretch().RaycastTarget = true;
        // Fills the background while the picture is being chosen and the hall is hidden; ShowPanel
        // switches between the two.
        _ground = Shape.New<RectTransform>("Ground", "", this).Stretch().SceneObject;
        var ground = Shape.New<Image>("Ground", "ground", _ground).Stretch();
        ground.Sprite = Sprite.White;
        Light("own/26", _ground, Align.UpperCenter, 0, 500, 2200, 1700);
        _layout = PageLayout.Create(this);
        (_layout.HasBars, _layout.HasTop) = (false, true);
        _hall = ProfileHall.Create(_layout.Head, Progression);
        // The hall is hidden until the popup is opened, as it may be made much earlier.
        _hall.SceneObject.SetActive(false);
        _layout.AddWayBack(HandleOnBackButtonPressed);
        _title = Text("", "title", _layout.Top).Rim();
        // The card comes before the profile, because BuildProfile takes the level plate's button
        // from _levelInfo.
        BuildCard();
        BuildProfile();
        _preview = Stack(_layout.Head).RectTransform;
        _avatarEdit = PlayerProfilePopup_AvatarEdit.Create(_layout.Body, _preview, _player, ViewCommandExecutor, FlyoutManager, this);
        _edit = PlayerProfilePopup_Edit.Create(_layout.Body, _player, FlyoutManager, this);
    }

    /// <summary>Shows the player's own profile.</summary>
    public void ShowForCurrentPlayer()
    {
        // Comes first because it replaces the cancellation source. The token passed to the league
        // request below must belong to this showing, not to the one just cancelled.
        Begin(isSelf: true);
        var (avatar, theme, ornament) = Progression.GetSelectedPlayerProfile();
        var (level, total) = (Progression.GetPowerLevel(), _player.UnitProgression.GetAccumulatedPowerOfAllPlayerUnits());
        ShowLoading(false);
        ShowCard(avatar, Progression.GetName(), level);
        ShowPower(level, total);
        var lineup = _player.pvpProgression.GetBattleLineup().Select(_player.UnitProgression.GetUnit).ToList();
        // A null or empty id means that no machine is in the lineup, and no unit is looked up
        // then.
        ShowLineup(lineup, _player.pvpProgression.GetBattleLineupMachineOfWar() is { Length: > 0 } machine ? _player.UnitProgression.GetUnit(machine) : null);
        _hall.ShowDecoration(theme, ornament);
        ShowGuild(_player.guildProgression.GetCurrentGuildState());
        // Not awaited, so the popup opens without waiting for the server. If league data are
        // already there, the method runs to its end right here and the row is filled before the
        // popup appears.
        if (_player.FeatureUnlocker.HasUnlockedPvp()) _ = LoadUnlockedLeague(_cancellationToken.Token);
        else _league.ShowLocked("UI/PlayerProfilePopup_League_Locked", ("POWER_LEVEL_REQUIRED", _player.FeatureUnlocker.PowerLevelNeededToUnlockPvp.GetValue()));
        ShowPanel(Panel.Base);
        AnimateShow();
    }

    /// <summary>Shows the profile of another player. Known data are shown at once, the others are loaded.</summary>
    /// <param name="name">The name; empty when the caller does not know it.</param>
    public void ShowFor(string userId, string? name, AvatarData avatar)
    {
        Begin(isSelf: false);
        // The level is not known yet. ShowCard hides the level plate unless the level is above 0,
        // and the answer brings the real value.
        ShowCard(avatar, name, default);
        // Empties the hall and hides the lineup texts, so that nothing of the profile shown before
        // remains while loading.
        ShowLineup([], null);
        _hall.ShowDecoration(null, null);
        ShowLoading(true);
        ShowPanel(Panel.Base);
        AnimateShow();
        (_userId, _showAgain) = (userId, () => ViewCommandExecutor.ShowPlayerProfilePopup(userId, name ?? "", avatar));
        // Runs on after the popup has opened. The token ties the answer to this showing, so a late
        // answer for one player cannot overwrite the profile of another.
        _ = LoadPublicProfileAsync(userId, name, avatar, _cancellationToken.Token);
    }

    /// <summary>Shows only the choice of a picture, for other popups that need one.</summary>
    public void ShowOnlyAvatars(AvatarData avatar, GuildState? guildState)
    {
        Begin(isSelf: true);
        // Must follow Begin, which clears the flag, and precede OpenAvatarEdit, which hands it to
        // the panel.
        _onlyAvatars = true;
        ShowCard(avatar, Progression.GetName(), Progression.GetPowerLevel());
        OpenAvatarEdit(avatar, guildState);
        ImmediatelyShow();
    }

    /// <summary>The progress from one power level to the next, from 0 to 1.</summary>
    public static float GetPowerPercentageToNextLevel(int totalPower, int thisLevelMinPower, int nextLevelMinPower) =>
        // At the highest level the bar is full.
        nextLevelMinPower <= thisLevelMinPower ? 1 : Math.Clamp((totalPower - thisLevelMinPower) / (float)(nextLevelMinPower - thisLevelMinPower), 0, 1);

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public override void HandleOnCloseTapped()
    {
        // Done before closing, so that leaving from an edit panel counts its decorations as seen,
        // just as going back does.
        MarkAsSeen();
        base.HandleOnCloseTapped();
    }

    public override void HandleOnBackButtonPressed()
    {
        if (_currentPanel == Panel.Base || _onlyAvatars) HandleOnCloseTapped();
        else BackToProfile();
    }

    internal void HandleEditAvatar()
    {
        if (_isSelf) OpenAvatarEdit(Progression.GetSelectedAvatar(), _player.guildProgression.GetCurrentGuildState());
    }

    internal void HandleEditThemeAndOrnament()
    {
        if (!_isSelf) return;
        var (_, theme, ornament) = Progression.GetSelectedPlayerProfile();
        // The first callback stores the choice, the second gives it up, and the third only
        // previews it in the hall. BackToProfile reads the stored selection again, so giving up
        // also undoes the preview, and a new choice must be stored before it runs.
        _edit.Show(theme, ornament, (newTheme, newOrnament) =>
        {
            Progression.ChangePlayerProfile(newTheme, newOrnament);
            BackToProfile();
        }, BackToProfile, (newTheme, newOrnament) => _hall.ShowDecoration(newTheme, newOrnament));
        ShowPanel(Panel.Edit);
    }

    /// <summary>The layout is only known now, so that the hall can be placed.</summary>
    protected override void OnStartedShowing()
    {
        base.OnStartedShowing();
        Refit();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Answers that arrive after hiding are ignored from here on, so they cannot fill or
        // reactivate parts of a closed popup.
        CancelAsyncCommands();
        _hall.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Follows HasScene instead of plain true, so the hall stays hidden if rendering resumes while
    /// the picture is being chosen.
    /// </summary>
    protected override void OnEnabledRenderingInternal() => _hall.SceneObject.SetActive(_layout.HasScene);
    protected override void OnDisableRenderingInternal() => _hall.SceneObject.SetActive(false);

    protected override void ReturnAllTrackedInstancesToPool()
    {
        base.ReturnAllTrackedInstancesToPool();
        // Makes the next ShowCard take a fresh avatar widget instead of using the one from before
        // the return.
        _currentAvatar = null;
        // The base class may return instances before Make has created the edit panels. Make
        // creates both in succession, so one test serves for both.
        if (_avatarEdit == null) return;
        _avatarEdit.Reset();
        _edit.Reset();
    }

    private void BuildCard()
    {
        _card = At(Panel("pill.low", _layout.Head, Align.LowerCenter, 0, 16, 800, CardHeight), Align.LowerCenter, 0, 16, 800, CardHeight).RectTransform;
        _face = Slot("Face", _card, Align.MiddleLeft, 16, 14, FaceSize, FaceSize);
        _name = Text("", "display", _card, Align.MiddleLeft, 184, 0, 460, 100).Rim(4);
        var plate = Panel("plate.gold", _card, Align.MiddleRight, -18, 0, 124, 108);
        _levelInfo = plate.SceneObject;
        _level = Text("", "title.center", plate, Align.MiddleCenter, 0, 1, 110, 74, Align.MiddleCenter);
        plate.Tell(() => HandleOnInfoButtonClicked(plate.SceneObject));
    }

    private void BuildProfile()
    {
        var sheet = Stack(_layout.Body, 18, "sheet");
        sheet.Padding = new(24, 24, 24, 24);
        _profile = sheet.SceneObject;
        var loaded = Stack(sheet, 18);
        _loadedState = loaded.SceneObject;
        var facts = Row(loaded, 16);
        Sign("power", "gold", facts, 64);
        var power = Stack(facts, 0).Grow();
        _allUnitsPower = Text("", "title", power);
        Text("UI/PlayerProfilePopup_TotalPower", "caption", power);
        Sign("grow", "cyan", facts, 64);
        var next = Stack(facts, 0).Grow();
        var share = Row(next, 16);
        _toNextLevel = Text("", "title", share);
        _levelBar = Progress(share, height: 26);
        // The percentage stands in its own label beside the bar, so the bar's text would repeat
        // it.
        _levelBar.Text.SceneObject.SetActive(false);
        _toNextLevelText = Text("", "caption", next);
        foreach (var part in (Component[])[power, next]) part.Tell(() => HandleOnInfoButtonClicked(part.SceneObject));
        // Begin enables or disables these together, so the level and power tooltips open only on
        // the own profile.
        _infoButtons = [_levelInfo.Get<Button>()!, power.Get<Button>()!, next.Get<Button>()!];

        _lineupTitle = Text("UI/PlayerProfilePopup_Lineup", "heading", loaded);
        _lineupText = Text("UI/PlayerProfilePopup_Lineup_Text", "caption", loaded);
        var units = Grid(loaded, 150, 12);
        units.ChildAlignment = Align.UpperCenter;
        // The height follows from the card's own proportion, so changing the width of 150 means
        // changing it in both places and in the grid above.
        _units = new(this, units, 150, 150 * WrappedHeroWidget.Shape);
        _guild = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<PlayerGuildWidget>(), loaded.Transform);
        _league = ProfileRow.Create(loaded, "trophy", "gold");

        _loading = LoadingViewManager.Create(sheet, 400);
        _loading.Flow();
        _loading.Init(GuiId, WidgetPool, null);

        var buttons = Row(sheet, 16);
        _buttons = buttons.SceneObject;
        var hall = Act("UI/PlayerProfilePopup_EditTheme", "button.info", buttons, HandleEditThemeAndOrnament, "mountain").Main();
        ImprovementWidget.SetUp(hall, _player.ImprovementCalculator.GetForPlayerProfileAssets);
        var edit = Act("UI/PlayerProfilePopup_EditAvatar", "button.primary", buttons, HandleEditAvatar, "edit").Main().Grow();
        ImprovementWidget.SetUp(edit, _player.ImprovementCalculator.GetForPlayerProfileAvatarData);

        _friendlyMatch = Act("UI/BattleEndScreen_FriendlyMatch", "button.primary", sheet, StartFriendlyMatch, "sword").Main()
            .TellAtRest(() => TooltipManager?.ShowDescription(_friendlyMatch.SceneObject, ArrowPosition.Down, text => text.Show("UI/PlayerProfilePopup_FriendlyMatch_TooltipText")));
        _friendlyMatch.SceneObject.Name = "FriendlyMatch";
        _friendlyMatch.SceneObject.Add<ChosenFirst>();
    }

    private void Begin(bool isSelf)
    {
        // Cancelling comes first, so no older request can write into widgets that are about to be
        // given back.
        CancelAsyncCommands();
        ReturnAllTrackedInstancesToPool();
        (_isSelf, _onlyAvatars) = (isSelf, false);
        _buttons.SetActive(isSelf);
        foreach (var button in _infoButtons) button.Interactable = isSelf;
        // Hidden until an answer from the server allows a match, so it never appears on the own
        // profile.
        _friendlyMatch.SceneObject.SetActive(false);
        // StartFriendlyMatch disables the button, and its callbacks skip enabling it once their
        // token is cancelled. Without this line the button could stay dead for the next profile.
        _friendlyMatch.Interactable = true;
    }

    private async Task LoadPublicProfileAsync(string userId, string? name, AvatarData avatar, CancellationToken token)
    {
        var answer = await _player.pvpProgression.GetPlayerProfileAsync(userId);
        // The request itself does not get the token and runs to its end. Its answer is dropped
        // here if the popup was closed or shows another profile by now.
        if (token.IsCancellationRequested) return;
        // An error and an answer without player data are treated alike. The loading view then
        // shows the error and stays, because the loaded part is only revealed further down.
        if (answer.HasError() || answer.Data?.heroInfo?.player is not { } player)
        {
            _loading.SetLoadingState(false, KalnLocalization.Ui.PlayerProfileLoadingError);
            return;
        }
        ShowLoading(false);
        // The caller's name wins, and the server's is used only when that is null or empty. The
        // picture stays the one the caller gave.
        ShowCard(avatar, string.IsNullOrEmpty(name) ? player.name : name, player.powerLevel);
        ShowPower(player.powerLevel, player.totalPower);
        var units = answer.Data.heroInfo.units;
        // Heroes that are missing in the answer are left out.
        IUnitModel? Model(string? id) => id != null && units?.units?.GetValueOrDefault(id) is { } unit
            ? new PvpUnitModel(PvpServerResponseTranslator.GetUnitInfo(id, unit), null, _player.UnitProgression, null, new NullLogger()) : null;
        // A friendly match needs data of the server, and an opponent with heroes.
        _friendlyMatch.SceneObject.SetActive(
            answer.Data.friendlyMatchInfo != null && units?.lineup != null && units.GetPublicProfileLineup().Count > 0 && _player.FeatureUnlocker.HasUnlockedPvp() && !RunningBattle.IsActive);
        // Model gives null for an id without data, and OfType drops the nulls while keeping the
        // order. Three ids with one unknown give two heroes. Without a lineup the list is empty,
        // and the machine is looked up separately.
        ShowLineup([.. (units?.lineup != null ? units.GetPublicProfileLineup() : []).Select(Model).OfType<IUnitModel>()], Model(units?.GetPublicProfileMachineOfWarLineup()));
        _hall.ShowDecoration(player.profile?.theme, player.profile?.ornament);
        ShowGuild(answer.Data.guildInfo is { } guild ? _player.guildProgression.GenerateGuildState(guild, true, null) : null);
        // Without league data the row is hidden. A negative league index is raised to 0. A ranked
        // player without a position gets 0, which ShowLeague writes as place 1, and an unranked
        // one without a position gets null and the text for no rank.
        if (answer.Data.pvpInfo is not { } pvp) _league.SceneObject.SetActive(false);
        else ShowLeague(_player.pvpProgression.GetLeagueVisualId(Math.Max(pvp.leagueIndex, 0)), pvp.playerPosition ?? (pvp.ranked ? 0 : null), pvp.rating, pvp.trophies, isOwn: false);
        // Rows have appeared or vanished, so the space left for the hall has changed.
        Refit();
    }

    private void StartFriendlyMatch()
    {
        if (_userId is not { } opponent) return;
        // Taken now because CancelAsyncCommands replaces the source. Read inside the callbacks,
        // the field would give the token of a newer showing, and the test would miss that this one
        // has ended.
        var token = _cancellationToken.Token;
        // Blocks a second request until one of the callbacks answers.
        _friendlyMatch.Interactable = false;
        _player.FriendlyMatchProgression.GenerateFriendlyMatchConfig(opponent, config =>
        {
            if (token.IsCancellationRequested) return;
            _friendlyMatch.Interactable = true;
            // Copied to locals because a later ShowFor replaces _showAgain. After the battle the
            // usual way back runs first, and then the profile is opened again on top of it.
            var (comeBack, showAgain) = (Menus.navigation.GetWayFromBattle(), _showAgain);
            Menus.WayFromBattle = () =>
            {
                comeBack();
                showAgain();
            };
            Menus.HideAllMenus();
            Menus.Battles!.StartFriendlyMatch(config);
        }, () =>
        {
            if (token.IsCancellationRequested) return;
            _friendlyMatch.Interactable = true;
            FlyoutManager?.ShowGenericMessage(KalnLocalization.OnlineFeatures.Submit_Flyout_Offline, _friendlyMatch.SceneObject);
        });
    }

    private async Task LoadUnlockedLeague(CancellationToken token)
    {
        if (!_player.pvpProgression.HasLeagueData())
        {
            // The locked look serves as a waiting row: one line of text, no value and no reaction
            // to taps.
            _league.ShowLocked("UI/LoadingView_Loading_Text");
            await _player.pvpProgression.RefreshPvpDataAsync();
            if (token.IsCancellationRequested) return;
        }
        var season = _player.pvpProgression.GetCurrentSeason();
        // Without a current season there is nothing to show, so the row is hidden. With one it is
        // activated again, as an earlier call may have hidden it.
        _league.SceneObject.SetActive(season != null);
        if (season != null) ShowLeague(season.GetLeagueVisualId() ?? "", season.GetVisiblePosition(), _player.pvpProgression.GetActualRating(), _player.pvpProgression.GetTotalTrophies(), isOwn: true);
        Refit();
    }

    private void ShowCard(AvatarData avatar, string? name, Level level)
    {
        // One showing can call this several times, for example after editing, and all those calls
        // share one widget.
        if (_currentAvatar == null) _currentAvatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _face);
        _currentAvatar.Show(avatar, onPressed: _ => HandleEditAvatar(), isTappable: _isSelf);
        _name.Text = PlayerText.Of(name);
        _level.Text = Numbers.Write(level.GetValue());
        _levelInfo.SetActive(level.GetValue() > 0);
    }

    private void ShowPower(Level level, int total)
    {
        var (now, next) = (Progression.GetPowerNeededToReachLevel(level), Progression.GetPowerNeededToReachLevel(level + 1));
        // If this level needs 1000, the next 2000 and the total is 1250, the share is 0.25 and the
        // label gets 25. The cast below cuts off fractions, so 99.9 becomes 99 and 100 is not
        // shown too early.
        var share = GetPowerPercentageToNextLevel(total, now, next);
        _allUnitsPower.Text = Numbers.Write(total);
        _toNextLevel.Text = Numbers.Percent((int)(share * 100));
        _levelBar.Init(100, hideText: true);
        _levelBar.ImmediatelySetValue(share * 100);
        // The same comparison that fills the bar: when the next level needs no more power than
        // this one, there is no higher level to name.
        if (next > now) _toNextLevelText.Say("UI/PlayerProfilePopup_ToNextLevel", ("LEVEL", level.GetValue() + 1));
        else _toNextLevelText.Say("UI/PlayerProfilePopup_HighestLevel");
    }

    private void ShowLineup(List<IUnitModel> units, IUnitModel? machine)
    {
        // The hall takes at most the first five heroes and the machine on its own, while the cards
        // below show the whole lineup with the machine last.
        _hall.Show([.. units.Take(HeroesInHall).Select(unit => unit.Id)], machine?.Id);
        foreach (var unit in machine == null ? units : [.. units, machine])
        {
            // Cards are only added here, never removed. ShowFor's first call passes no units and
            // adds none, so the loaded lineup does not appear twice.
            var card = _units.Add();
            card.Load(new() { unitModel = unit, onHeroTapped = (_, tapped) => HandleOnUnitTapped(card.SceneObject, tapped) });
            card.TellAtRest();
        }
        // A machine without heroes still gets a card but no heading.
        _lineupTitle.SceneObject.SetActive(units.Count > 0);
        _lineupText.SceneObject.SetActive(units.Count > 0 && _isSelf);
    }

    private void ShowGuild(GuildState? guild)
    {
        _guild.SceneObject.SetActive(true);
        // For another player without a guild, a tap does nothing.
        _guild.Show(guild, guild == null && !_isSelf ? null : id =>
        {
            // The widget passes an empty id for a player without a guild, which only the own
            // profile can do here. The tap then leads to the guild tab.
            if (id != "") ViewCommandExecutor.ShowGuildDetailsPopup(id);
            else
            {
                HandleOnCloseTapped();
                // The profile may lie over a list of players, so that all popups are closed.
                Menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
                ViewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
            }
        });
    }

    /// <param name="position">The place, counted from 0.</param>
    private void ShowLeague(string leagueId, int? position, int rating, int trophies, bool isOwn)
    {
        // Needed because a profile without league data or a season may have hidden the row.
        _league.SceneObject.SetActive(true);
        _league.Picture.Sprite = LeagueLook.EmblemOf(leagueId);
        // The position counts from 0, so 0 is written as place 1. With null the text has no place
        // but still the trophies.
        _league.Show(
            title => title.Say(KalnLocalization.PvP.LeagueName, leagueId),
            position is { } place ? ("UI/PlayerProfilePopup_League", [("PLACE", Numbers.Write(place + 1)), ("TROPHIES", Numbers.Write(trophies))])
                : ("UI/PlayerProfilePopup_League_Unranked", [("TROPHIES", Numbers.Write(trophies))]),
            Numbers.Write(rating), source =>
            {
                DynamicTooltipDefinition rows = new();
                // Each entry is the middle of two text keys: "PvP_Tooltip_RatingPoints" gives
                // "UI/PvP_Tooltip_RatingPoints_Title" and the same with "_Description". Only the
                // position text differs between the own and another profile.
                foreach (var number in (string[])["PvP_Tooltip_RatingPoints", isOwn ? "PvP_Tooltip_Position" : "PvP_OpponentPosition", "PvP_Tooltip_LifetimeTrophies"])
                {
                    // Placed before each row except the first, so no line stands at the top or the
                    // bottom.
                    if (!rows.IsEmpty) rows.AddSeparator();
                    rows.AddTitle($"UI/{number}_Title").AddDescription(text => text.Show($"UI/{number}_Description"));
                }
                TooltipManager?.ShowDynamicTooltip(source, ArrowPosition.Down, rows, replaceExistingTooltip: true);
            });
    }

    private void OpenAvatarEdit(AvatarData avatar, GuildState? guildState)
    {
        // Runs first, so that the panel starts with the avatar as MakeValid leaves it, and the
        // comparison below uses the same one.
        avatar.MakeValid();
        _avatarEdit.Show(_onlyAvatars, avatar, guildState, chosen =>
        {
            // The same tap may have confirmed a name that is not allowed. A message about that is open then, and the panel must stay.
            if (Menus.PopupOnTop != this) return;
            // An unchanged picture causes no update command, but the panel is still left as usual.
            if (chosen != avatar) ViewCommandExecutor.UpdatePlayerAvatar(chosen);
            if (_onlyAvatars) HandleOnCloseTapped();
            else BackToProfile();
        }, HandleOnBackButtonPressed);
        ShowPanel(Panel.AvatarEdit);
    }

    private void BackToProfile()
    {
        // Must come before the resets and ShowPanel, as it asks the open panel what is selected
        // and needs _currentPanel to still name it.
        MarkAsSeen();
        var (avatar, theme, ornament) = Progression.GetSelectedPlayerProfile();
        _avatarEdit.Reset();
        _edit.Reset();
        ShowCard(avatar, Progression.GetName(), Progression.GetPowerLevel());
        // Puts the stored decoration back in the hall, which may still show a preview.
        _hall.ShowDecoration(theme, ornament);
        ShowPanel(Panel.Base);
    }

    /// <summary>Marks the selected decorations as seen.</summary>
    private void MarkAsSeen()
    {
        if (_currentPanel == Panel.AvatarEdit) _avatarEdit.MarkAsSeen();
        else if (_currentPanel == Panel.Edit) _edit.MarkAsSeen();
        // Seen decorations change what the improvement marks should show, so the calculated
        // results are discarded. The base panel marks nothing and needs no new calculation.
        if (_currentPanel != Panel.Base) Menus.Player.ImprovementCalculator.Invalidate();
    }

    private void ShowPanel(Panel panel)
    {
        // Worked out before _currentPanel is overwritten. The turning animation runs only when a
        // visible popup changes its panel, not when it opens, since it is still hidden then.
        var isOther = panel != _currentPanel && !IsHidden();
        _currentPanel = panel;
        _title.Say(panel switch { Panel.AvatarEdit => "UI/PlayerProfilePopup_EditAvatar", Panel.Edit => "UI/PlayerProfilePopup_EditTheme", _ => "UI/PlayerProfilePopup_Title" });
        // While a picture is being chosen, the large picture replaces the hall.
        _layout.HasScene = panel != Panel.AvatarEdit;
        _ground.SetActive(!_layout.HasScene);
        _hall.SceneObject.SetActive(_layout.HasScene);
        _card.SceneObject.SetActive(_layout.HasScene);
        _preview.SceneObject.SetActive(panel == Panel.AvatarEdit);
        _profile.SetActive(panel == Panel.Base);
        _edit.SceneObject.SetActive(panel == Panel.Edit);
        _avatarEdit.SceneObject.SetActive(panel == Panel.AvatarEdit);
        // Comes before the animation, so the new panel is already laid out when it starts to turn.
        Refit();
        if (isOther) (panel switch { Panel.Base => _profile.Transform, Panel.Edit => _edit.Transform, _ => _avatarEdit.Transform }).Turn(isForward: panel != Panel.Base);
    }

    /// <summary>Gives the hall the space that the texts leave.</summary>
    private void Refit()
    {
        // The order matters: the layout is marked, then calculated at once, and only then can the
        // hall be fitted to the space that is left. Fitting earlier would use old sizes.
        Layout.MarkDirty(_layout.RectTransform);
        Canvas.LayoutAll();
        if (_layout.HasScene) _hall.Fit();
    }

    private void ShowLoading(bool isLoading)
    {
        _loadedState.SetActive(!isLoading);
        _loading.SceneObject.SetActive(isLoading);
        _loading.SetLoadingState(isLoading);
    }

    private void HandleOnInfoButtonClicked(SceneObject button)
    {
        if (!_isSelf) return;
        TooltipManager?.ShowTitleDescription(button, ArrowPosition.Up, (title, description) => KalnLocalization.Tooltips.PlayerProfile_Info(
            title, description, _player.productsProgression.GetChestTier(), Progression.GetPowerLevel(), Progression.GetPowerNeededToReachNextLevel()));
    }

    /// <summary>
    /// The rarity comes from the level of the tapped unit's own model, so another player's hero is
    /// described by that player's progress.
    /// </summary>
    private void HandleOnUnitTapped(SceneObject card, IUnitModel unit) => TooltipManager?.ShowTitleDescription_InfoInTop(card, ArrowPosition.Down, (title, description, info) =>
    {
        title.Show(KalnLocalization.Units.UnitShortNameTerm(unit.Id));
        description.Show(KalnLocalization.Units.UnitDescriptionTerm(unit.Id));
        info.Show(KalnLocalization.Units.ColouredRarityNameTerm(_player.UnitProgression.GetRarityForProgressionIndex(unit.GetCurrentProgressionLevel(), unit.Id)));
    });

    private void CancelAsyncCommands()
    {
        // A cancelled source cannot be used again, so a new one takes its place. Running methods
        // hold the old token and see that they are outdated.
        _cancellationToken.Cancel();
        _cancellationToken = new();
    }
}

/// <summary>A row with the player's guild or league, or with what unlocks it.</summary>
internal sealed class ProfileRow : Behaviour
{
    private TextLabel _title = null!, _below = null!, _value = null!;
    /// <summary>
    /// Null while the row is locked, so a tap does nothing then.
    /// </summary>
    private Action<SceneObject>? _onTapped;

    public Image Picture { get; private set; } = null!;

    public static ProfileRow Create(EngineObject parent, string thing, string rarity)
    {
        var row = Row(parent, 18, "line");
        row.Padding = new(18, 24, 10, 10);
        var it = row.SceneObject.Add<ProfileRow>();
        var picture = Shape.New<RectTransform>("Picture", "", row).Size(92, 92);
        Light($"{rarity}/40", picture, Align.MiddleCenter, 0, 0, 220, 220);
        it.Picture = Thing(thing, rarity, picture, Align.MiddleCenter, 0, 0, 92);
        var texts = Stack(row, 2).Grow();
        (it._title, it._below, it._value) = (Text("", "heading", texts), Text("", "caption", texts), Text("", "heading", row).In("gold"));
        // Reads the field at the tap, so Show and ShowLocked can change the reaction without
        // wiring the row again.
        row.Tap(() => it._onTapped?.Invoke(row.SceneObject));
        return it;
    }

    /// <summary>
    /// Does not activate the row, unlike ShowLocked, so the caller must do that. The second line is
    /// switched on here because ShowLocked hides it.
    /// </summary>
    public void Show(Action<TextLabel> title, (string Term, (string, object?)[] Parameters) below, string value, Action<SceneObject>? onTapped)
    {
        title(_title);
        _below.SceneObject.SetActive(true);
        _below.Say(below.Term, below.Parameters);
        (_value.Text, _onTapped) = (value, onTapped);
    }

    public void ShowLocked(string term, params ReadOnlySpan<(string Name, object? Value)> parameters)
    {
        SceneObject.SetActive(true);
        _title.Say("-");
        _title.Say(term, parameters);
        _below.SceneObject.SetActive(false);
        (_value.Text, _onTapped) = ("", null);
    }
}
