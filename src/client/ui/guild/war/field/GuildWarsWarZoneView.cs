/*
 * Shows one zone of a guild war, with a tab for each of its two parts, their line-ups, and a stage
 * on which the first standing line-up is seen. Show chooses side, zone and part, and Fill reads
 * the zone from the current war, paints the page and notes in _zoneId and _wasMine what it
 * painted. The button handlers work with these notes, and OnWarChanged compares them with the new
 * state to detect that the player was moved. _isNew and _toSee carry the start animation and the
 * scroll target from a fill to the next late frame. The buttons to claim, leave or switch a place
 * appear only in the preparation.
 */
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created at the first access and kept in the property's own backing field, so
    /// that later accesses return the same one.
    /// </summary>
    public IMenu<GuildWarsWarZoneView> guildWarsWarZoneView => field ??= Create<GuildWarsWarZoneView>();
}

/// <summary>
/// A single zone. Two members hold it, each with several line-ups. During the preparation the player can take one of the places, during the war the enemy's line-ups are attacked here.
/// </summary>
public sealed class GuildWarsWarZoneView : AGuildWarsFieldView
{
    /// <summary>
    /// What the switch button does for the part on show, as GetSwitching derives it: Source picks
    /// up the member who holds the part, Target puts the picked member here, and Cancel stands at
    /// the picked member's own place.
    /// </summary>
    private enum Switching { None = 0, Source = 1, Cancel = 2, Target = 3 }

    private const float ClaimTime = 10, ListHeight = 760, Above = 160, Below = 140, HolderHeight = 96, BuffWidth = 370, WidthOfFacts = 800, LineUpsWidth = 240;

    private PageStage _stage = null!;
    /// <summary>
    /// The scenery with the units, which is null until the stage has brought it. ShowDefenders
    /// destroys the old one before it asks for a new one.
    /// </summary>
    private SceneObject? _land;
    /// <summary>
    /// The key of the line-up last sent to the stage. As long as it stays the same, ShowDefenders
    /// leaves the stage alone.
    /// </summary>
    private string? _standing;
    /// <summary>
    /// The zone's index on its side, and the part on show, 0 or 1, which is also the index of the
    /// tab.
    /// </summary>
    private int _index, _part;
    /// <summary>
    /// Whether the player held the part at the last fill. OnWarChanged needs this older state,
    /// because the war itself only knows the new holder.
    /// </summary>
    private bool _wasMine;
    /// <summary>
    /// The id of the zone at the last fill, null before the first. An index can come to mean
    /// another zone when zones are moved, so the id tells whether it is still the same one.
    /// </summary>
    private string? _zoneId;

    /// <summary>Whether the line-ups are still to be faded in.</summary>
    private bool _isNew;

    private GuildWarsAttemptsWidget _attempts = null!;
    private GuildWarsEnlistmentBannerWidget _enlistmentBanner = null!;
    private Image _plate = null!, _sign = null!;
    private Fact _points = null!, _tier = null!, _fallen = null!;
    private WidgetList<GuildWarsBuffWidget> _buffs = null!;
    private UI_Tabs _tabs = null!;
    /// <summary>
    /// One bar for each tab. The length has to match the two tabs made in Build and the loop over
    /// the parts in Fill.
    /// </summary>
    private readonly GuildWarsSlotStatusesWidget[] _lineUps = new GuildWarsSlotStatusesWidget[2];
    private HorizontalLayout _facts = null!, _moreFacts = null!, _holder = null!;
    private WidgetList<PlayerAvatarWidget> _holderFace = null!;
    private TextLabel _holderName = null!, _debugBoardText = null!;
    /// <summary>
    /// Set anew by ShowHolder at each fill. The row's tap handler is attached once in Build and
    /// calls whatever stands here, so null makes the tap do nothing.
    /// </summary>
    private Action? _onHolderTapped;
    private RectTransform _scroll = null!;
    private WidgetList<GuildWarsWarZoneSlotWidget> _slots = null!;

    /// <summary>The first line-up that can be attacked, to which the list scrolls.</summary>
    private GuildWarsWarZoneSlotWidget? _toSee;
    private Button _claim = null!, _leave = null!, _switch = null!;
    private GuildWarsSwitchPlayerWidget _switchPlayer = null!;
    private HorizontalLayout _buttons = null!;

    private GuildWarsWarView Front => Menus.guildWarsWarView.Get()!;
    /// <summary>
    /// Looked up anew at each access, so it can already differ from what the page shows. It is null
    /// without a war.
    /// </summary>
    private WarZoneDto? Zone => Current.War?.GetWarZone(Side, _index);

    /// <summary>When all zones of a side were destroyed they are rebuilt, and those behind the first row are hidden again.</summary>
    protected override bool CanStillOpen => base.CanStillOpen && Zone is { revealed: true };

    /// <summary>
    /// Null when the player has no guild member. A part held by guards has no user id either, so
    /// Fill checks the id for null before it compares the two; otherwise null would equal null and
    /// the part would count as the player's.
    /// </summary>
    private string? Me => Player.guildProgression.GetMyGuildMember()?.UserId;

    /// <param name="index">The index of the zone on its side.</param>
    /// <param name="part">The part of the zone; null for the most important one.</param>
    public void Show(FrontLineAffiliation side, int index, int? part = null)
    {
        if (Current.War is not { } war)
        {
            ViewCommandExecutor.ToGuildWars(true);
            return;
        }
        // A zone that is missing or hidden leaves the page as it was, without a message.
        if (war.GetWarZone(side, index) is not { revealed: true } zone) return;
        // The right side is evaluated completely before anything is assigned. Side and _index
        // still belong to the previous zone while ChoosePart runs, which is why it gets the new
        // side as an argument.
        KalnViewLogger.AddBreadcrumb(LogTopic.GuildWars, "Showing WarZoneView: {0}", zone.warZoneType is { } type ? war.GetWarZoneConfig(type)?.visualId : null);
        (Side, Phase, _index, _part) = (side, Current.Status, index, part ?? ChoosePart(war, side, [.. zone.GetParts()]));
        _tabs.SetActiveTab(_part);
        // Has to be set before the page is shown, as the fill uses it up. StartTutorial comes last
        // because it reads _wasMine, which the fill writes.
        _isNew = true;
        Show();
        StartTutorial();
    }

    protected override void OnShown()
    {
        // HideInternal leaves the same sound context, so the two calls have to stay a pair.
        SoundPlayer.Instance?.OnEnterContext(SoundContext.GuildWarsWarView);
        QMLogger.LogDebug("guildwars warzone view with sound should trigger now...");
    }

    /// <summary>
    /// Runs after showing, after a change of tab and after a change of the war, as each of them can
    /// make a tutorial due. In the preparation this needs the player's own part on show, later an
    /// enemy zone in the fighting phase and a player who is enlisted. A missing id means that
    /// nothing starts.
    /// </summary>
    private void StartTutorial()
    {
        var (ids, (war, status)) = (Globals.Get()?.globalValues?.guildWarsTutorialIds, Current);
        var due = status == GuildWarsStatus.Preparation ? _wasMine ? ids?.setDefence : null
            : Side == FrontLineAffiliation.Enemy && war is IGuildWarPhaseProgression fight && fight.IsEnlisted() ? ids?.startAttack : null;
        if (!string.IsNullOrEmpty(due)) Menus.TutorialStarter?.TryStartTutorial(due);
    }

    /// <summary>The part to show first: the player's own or a free one; of an enemy zone the first that stands.</summary>
    private int ChoosePart(IGuildWarsSharedState war, FrontLineAffiliation side, List<ZonePartDto> parts)
    {
        // On the enemy's side the search for the player's own part is skipped, and -1 stands for
        // "not found" as it does with FindIndex.
        var own = side == FrontLineAffiliation.Enemy ? -1 : parts.FindIndex(it => it.IsOccupied() && it.occupiedByUserId == Me);
        // A free part is only of interest while the player has no place in any zone, as a member
        // can hold just one.
        if (own < 0 && war is IGuildWarPreparationPhaseProgression && war.GetMyWarZone() == null) own = parts.FindIndex(it => !it.IsOccupied());
        // If the first part is defeated and the second stands, this gives 1. If both are defeated,
        // FindIndex gives -1, which Max turns into 0, so the result is a valid tab.
        return Math.Max(0, own < 0 ? parts.FindIndex(it => !it.IsDefeated()) : own);
    }

    public override void HandleOnBackButtonPressed() => Menus.navigation.LeadBack(() => Front.Show(Side, _index));

    /// <summary>
    /// Handles a move of the player before the usual update. The pattern with three parts matches
    /// only if the player still has a place somewhere; one who has lost it gets the usual update
    /// and stays on this page.
    /// </summary>
    protected override void OnWarChanged()
    {
        // A leader has moved the player to another zone, or has moved the zone itself.
        if (_wasMine && Zone?.GetWarZonePart(_part)?.occupiedByUserId != Me && Current.War is { } war && war.GetMyWarZone() is var (zone, part, index))
        {
            // The same id at this index means that the zone stayed and the player was sent
            // elsewhere. Another id means that the zone itself was moved.
            var (isSwitched, name) = (Zone?.zoneId == _zoneId, war.GetWarZoneConfig(zone.warZoneType ?? default)?.visualId);
            // Cleared at once, so that the next change of the war does not report the same move
            // again. The next fill sets it anew.
            _wasMine = false;
            // When the zone was moved the page just follows it. The player is only told about a
            // move to a different zone, and only if that zone has a name to tell.
            if (!isSwitched || name == null) Show(Side, index, part);
            else GuildWarsCommandHelper.TellSentElsewhere(ViewCommandExecutor, name, () => Show(Side, index, part));
            return;
        }
        base.OnWarChanged();
        StartTutorial();
    }

    protected override void HideInternal()
    {
        SoundPlayer.Instance?.OnExitContext(SoundContext.GuildWarsWarView);
        base.HideInternal();
    }

    /// <summary>
    /// The stage is kept because Fill lights it and ShowDefenders puts the units on it.
    /// </summary>
    protected override PageStage BuildStage() => _stage = PageStage.Open(Head, CampaignLand.Mood, CampaignLand.Ambient);

    protected override void Build()
    {
        var top = Stack(Head, 10);
        var facts = _facts = Row(top, 10);
        _moreFacts = Row(top, 10);
        _plate = Parts.Picture(null, TitleLabel!.Transform.Parent!, Align.MiddleCenter, 0, 0, 74, 65).Flow();
        // Taking over the title's index puts the plate directly before the title in their common
        // row.
        _plate.Transform.SiblingIndex = TitleLabel.Transform.SiblingIndex;
        _sign = Sign("shield", "text", _plate, Align.MiddleCenter, 0, 1, 38);
        // The range is read at the tap and not when the page is built, so it belongs to the war
        // that runs then.
        _points = Fact.Create("star", "gold", facts, it =>
        {
            var (min, max) = Current.War?.GetMinMaxWarZoneScore() ?? default;
            TooltipManager?.ShowDescription(it, ArrowPosition.Up, text => KalnLocalization.GuildWars.WarZone_Score_Breakdown_Tooltip(text, min, max));
        });
        _tier = Fact.Create("medal", "own+35", facts).NameAtRest("UI/GuildWars_Tier_Title", "UI/GuildWars_Tier_Text");
        _attempts = GuildWarsAttemptsWidget.Create(facts);
        _fallen = Fact.Create("bolt", "enemy+30", facts);
        _fallen.Say(false, KalnLocalization.GuildWars.WarZoneDestroyed);
        var buffs = Grid(top, BuffWidth, 8);
        // The button for the explanation stands at the right.
        buffs.Padding = new(0, 124, 0, 0);
        _buffs = new(this, buffs);
        _debugBoardText = Text("", "caption", top).Rim();
        // The warning is only as wide as its text, as the list covers the right half of the page.
        _enlistmentBanner = GuildWarsEnlistmentBannerWidget.Create(Row(top), () => Current.War);
        _switchPlayer = GuildWarsSwitchPlayerWidget.Create(this, Row(top), StopSwitching);
        Connection = GuildWarsCommandHelper.AddOfflineSign(Row(top));
        BuildInfo(() => TooltipManager?.ShowDescription(InfoButton, ArrowPosition.Up, text => KalnLocalization.GuildWars.WarZoneView_InfoButton(text, Current.Status == GuildWarsStatus.Preparation)));

        // The sheet lies outside the layout, so that it can reach beyond the body's edges without
        // moving the other rows. It takes taps itself, so those between the rows do not reach what
        // lies behind.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        // While the page is hidden only the choice is stored, as showing the page fills it anyway.
        // On a visible page the other part's line-ups are faded in like those of a new zone.
        _tabs = UI_Tabs.Create(Body, part =>
        {
            (_part, _isNew) = (part, true);
            if (IsHidden()) return;
            Refresh();
            StartTutorial();
        }, "1", "2");
        for (var i = 0; i < _lineUps.Length; i++)
        {
            // The bar lies on the tab outside its layout and lets taps through, so that a tap on
            // it still changes the tab.
            var bar = Panel("bar", _tabs.GetTab(i), Align.LowerCenter, 0, 5, LineUpsWidth, 20);
            (bar.SceneObject.GetOrAddComponent<LayoutElement>().Ignore, bar.RaycastTarget) = (true, false);
            _lineUps[i] = GuildWarsSlotStatusesWidget.Create(bar);
        }
        _holder = Row(Body, 14, "line");
        _holder.Padding = new(16, 20, 8, 8);
        _holderFace = new(this, Shape.New<RectTransform>("Face", "", _holder).Size(HolderHeight - 16, HolderHeight - 16), HolderHeight - 16, HolderHeight - 16);
        _holderName = Text("", "heading", _holder).Grow();
        _holder.Tap(() => _onHolderTapped?.Invoke());
        var list = Scroll(Body, 700, 10);
        // The list is only the content. Its parent has the ScrollRect and the LayoutElement that
        // Fill and OnLateFrame use.
        _scroll = (RectTransform)list.RectTransform.Parent!;
        _scroll.TaughtAs(TutorialType.GuildWarLineUps);
        _slots = new(this, list);
        _buttons = Row(Body, 14);
        _buttons.ExpandWidth = true;
        _leave = Act("UI/GuildWars_WarZone_Leave_Button", "button.danger", _buttons, OnLeaveClicked);
        _switch = Act("UI/GuildWars_WarZone_SwitchPlayer_Button", "button.info", _buttons, OnSwitchClicked, "swap");
        _claim = Act("UI/GuildWars_WarZone_Claim", "button.primary", _buttons, OnClaimClicked, "flag").Main();
        // FitFacts moves widgets between the two rows of facts, so it is handed over only when the
        // rows and the widgets exist.
        FitHead(FitFacts);
    }

    /// <summary>In a nearly square window the facts would run under the explanation's button.</summary>
    private void FitFacts(float width)
    {
        // At a width of 700 the second row is shown and takes the attempts and the sign of a
        // destroyed zone; at exactly 800 both stand in the first row. The loop adds them in the
        // same order each time.
        var isNarrow = width < WidthOfFacts;
        _moreFacts.SceneObject.SetActive(isNarrow);
        foreach (var fact in (ReadOnlySpan<Behaviour>)[_attempts, _fallen]) fact.Transform.SetParent((isNarrow ? _moreFacts : _facts).Transform, false);
    }

    /// <summary>
    /// Paints everything from the current state. It only adds to the widget lists and does not
    /// empty them, so it relies on starting with empty ones.
    /// </summary>
    protected override void Fill()
    {
        var (war, status) = Current;
        // If the war, the zone or the part is gone, or the zone is hidden, the old content and the
        // old notes stay.
        if (war == null || Zone is not { revealed: true } zone || zone.GetWarZonePart(_part) is not { } part) return;
        var (type, isPreparation) = (zone.warZoneType ?? default, status == GuildWarsStatus.Preparation);
        var tier = war.GetZoneConfig(type);
        (_zoneId, _wasMine) = (zone.zoneId, part.occupiedByUserId != null && part.occupiedByUserId == Me);
        TitleLabel!.Say(KalnLocalization.GuildWars.WarZoneNameTerm(war.GetWarZoneConfig(type)?.visualId));
        _plate.Style(GuildWarsWarZoneWidget.PlateOf(Side, zone.IsDefeated()));
        _sign.Sprite = Theme.Icon(zone.IsDefeated() ? GuildWarsWarZoneWidget.Fallen : GuildWarsWarZoneWidget.SignOf(war.GetWarZoneConfig(type)?.visualId));
        _points.Say(false, text => KalnLocalization.GuildWars.WarZoneView_Points(text, war.GetScoreForWarZoneDefeat(type)));
        _tier.SceneObject.SetActive(tier != null);
        if (tier != null) _tier.Say(false, text => KalnLocalization.GuildWars.WarZoneTierType(text, tier.zoneTierId));
        // The board's id is only shown to developers.
        var field = war.GetWarZoneConfig(type);
        _debugBoardText.SceneObject.SetActive(Player.FeatureUnlocker.IsCheatModeEnabled());
        _debugBoardText.Text = $"Board: {field?.boardId ?? "?"} {field?.spawnPointsSet}";
        _attempts.SceneObject.SetActive(Side == FrontLineAffiliation.Enemy);
        _attempts.Show(GuildWarsCommandHelper.CreateAttemptsData(war));
        _fallen.SceneObject.SetActive(zone.IsDefeated());
        if (war.GetActiveSourceBuff(zone.zoneId) is { } source) _buffs.Add().Show(source, isSource: true, Side, TooltipManager);
        foreach (var buff in war.GetActiveBuffs(zone.zoneId)) _buffs.Add().Show(buff, isSource: false, Side, TooltipManager);

        // Looks at all zones of the player's side, not just at this one. Both the marks on the
        // tabs and the claim button depend on it.
        var hasPlace = war.GetWarZone(FrontLineAffiliation.Friendly, Me) != null;
        for (var i = 0; i < 2; i++)
        {
            var holder = zone.GetWarZonePart(i)?.occupiedByUserId;
            // The holder may have left the guild.
            var isKnown = war.GetGuildMember(holder)?.displayName is { Length: > 0 };
            var name = holder != null ? KalnLocalization.GuildWars.Somebody(war.GetGuildMember(holder)?.displayName)
                : isPreparation ? TermOf(text => KalnLocalization.GuildWars.WarZoneView_Tab_Loca(text, isClaimable: true, null)) : "UI/GuildWars_Attack_Player_Unoccupied";
            // The tab of each part tells how many of its line-ups stand.
            var slots = zone.GetWarZonePart(i)?.warZoneSlots ?? [];
            // The name of a known holder is joined as it is, while the other names are terms that
            // have to be looked up before the count can be added. With five line-ups of which two
            // are defeated the tab ends in "3/5".
            _tabs.Name(i, isPreparation ? name : $"{(isKnown ? name : HudTexts.Get(name))} {slots.Count(slot => !slot.IsDefeated())}/{slots.Count}");
            _lineUps[i].Transform.Parent!.SceneObject.SetActive(!isPreparation);
            _lineUps[i].Show(GuildWarsCommandHelper.CreateSlotStatusData(zone, i, war), Side == FrontLineAffiliation.Enemy);
            // Marks the free parts for as long as the player can still claim one.
            _tabs.Mark(i, isPreparation && !hasPlace && holder == null);
        }
        ShowHolder(war.GetGuildMember(part.occupiedByUserId), part.IsOccupied());
        _enlistmentBanner.Show(GuildWarsCommandHelper.CreateEnlistmentData(war));
        // The position in this list is the index by which scores, fights and the line-up editor
        // know the line-up, so it must not be sorted or filtered here.
        foreach (var (index, slot) in (part.warZoneSlots ?? []).Index())
        {
            var lineUp = _slots.Add();
            lineUp.Show(Describe(war, zone, slot, index));
            if (_isNew) lineUp.Appear();
            // Only the first line-up that stands is kept. A mere update sets no target, so the
            // list stays where the player has scrolled it.
            if (_isNew && !slot.IsDefeated()) _toSee ??= lineUp;
        }
        // The list starts at the top and stays there if all line-ups are defeated, as there is no
        // target then.
        if (_isNew) _scroll.Get<ScrollRect>()!.ScrollToTop();
        // Cleared only after the loop and the scrolling have used it. If it stayed set, each
        // change of the war would fade the line-ups in again.
        _isNew = false;

        var switching = GetSwitching(war, part);
        // A member can only have one place.
        _claim.SceneObject.SetActive(isPreparation && !hasPlace && !part.IsOccupied());
        // The "or" belongs to the pattern, so all three conditions have to hold. While a move is
        // pending the state is Cancel or Target, and the player can't leave.
        _leave.SceneObject.SetActive(isPreparation && _wasMine && switching is Switching.None or Switching.Source);
        _switch.SceneObject.SetActive(switching != Switching.None);
        _switch.Style(switching switch { Switching.Cancel => "button.red", Switching.Target => "button.turquoise", _ => "button.green" });
        _switch.GetInChildren<TextLabel>(inactive: true)[0].Say(switching == Switching.Cancel ? "UI/GuildWars_WarZone_SwitchPlayer_Cancel_Button" : "UI/GuildWars_WarZone_SwitchPlayer_Button");
        _switchPlayer.Show(switching == Switching.Target ? War.GetSwitchPlayerData() : null, KalnLocalization.GuildWars.WarZone_Slot_SwitchPlayer);
        // OnLateFrame reads this state and gives the row's space to the list when no button is
        // shown.
        _buttons.SceneObject.SetActive(_claim.SceneObject.ActiveSelf || _leave.SceneObject.ActiveSelf || _switch.SceneObject.ActiveSelf);
        Light(_stage);
        ShowDefenders(part);
    }

    /// <param name="member">The member; null for guards and for a player who has left the guild.</param>
    private void ShowHolder(GuildMemberDto? member, bool isOccupied)
    {
        var holder = GuildWarsCommandHelper.CreatePlayerIdentityData(member, isOccupied, ViewCommandExecutor, TooltipManager);
        // Without an action for the avatar the field becomes null, so that a tap can't open the
        // previous holder.
        _onHolderTapped = holder.OnAvatarClicked is { } show ? () => show(holder, _holder.Transform) : null;
        _holderFace.Add().Show(holder.Avatar);
        // The argument tells three cases apart: the name of a member, an empty text for a holder
        // who has left the guild, and null for guards.
        _holderName.Say(KalnLocalization.GuildWars.PlayerName(isOccupied ? member?.displayName ?? "" : null));
    }

    private GuildWarsWarZoneSlotWidget.ViewData Describe(IGuildWarsSharedState war, WarZoneDto zone, WarZoneSlotDto slot, int index)
    {
        var units = slot.GetLineUpModels(Player.UnitProgression, out var power);
        var machine = slot.GetMachineOfWarLineUpModel(Player.UnitProgression, out var machinePower);
        // The fight is null outside the fighting phase. The way is Attack only if it isn't null,
        // and the uses of it marked with "!" below rely on that.
        var (fight, score) = (war as IGuildWarPhaseProgression, war.GetScoreLeftForLineup(zone.zoneId, _part, index) ?? default);
        // While the player is moving a member, line-ups can't be edited.
        var way = fight == null ? _wasMine && War.GetSwitchPlayerData() == null ? GuildWarsWarZoneSlotWidget.Way.Edit : GuildWarsWarZoneSlotWidget.Way.Look
            : Side == FrontLineAffiliation.Enemy ? GuildWarsWarZoneSlotWidget.Way.Attack : GuildWarsWarZoneSlotWidget.Way.Look;
        // A line-up that stands in the fighting phase shows the points still left, any other the
        // total. The delegates keep the zone and the index of this fill, but read _part when they
        // run.
        return new(
            index, units, machine, power + machinePower, fight == null || slot.IsDefeated() ? score.totalEarned : score.TotalScoreLeft(), slot.IsDefeated(),
            fight?.GetActiveEncounter(zone.zoneId, _part, index) is { } encounter ? war.GetGuildMember(encounter.userId) : null,
            string.IsNullOrEmpty(slot.defeatedByUserId) ? null : war.GetGuildMember(slot.defeatedByUserId)?.displayName, war.GetZoneConfig(zone.warZoneType ?? default)?.GetRarityCap(index),
            slot.attemptDebuff, GuildWarsAttemptDebuffWidget.GetReduction(slot.attemptDebuff, war.GetAttemptDebuffPercentageOfCurrentBattlefieldLevel()), way,
            way == GuildWarsWarZoneSlotWidget.Way.Attack && fight!.CanStartGuildWarsBattle(zone.zoneId, _part, index) is not YesCanStartGuildWarsBattle,
            way == GuildWarsWarZoneSlotWidget.Way.Attack ? () => GuildWarsAttack.WhyNot(fight!, zone.zoneId ?? "", _part, index) : () => null,
            anchor => OnLineUpTapped(way, index, anchor), anchor => ShowScore(war, anchor, slot.attemptNumber), slot.attemptNumber);
    }

    private void ShowScore(IGuildWarsSharedState war, SceneObject anchor, int attempts)
    {
        var scores = war.GetAllPossibleScores();
        DynamicTooltipDefinition rows = new();
        rows.AddTitle(KalnLocalization.GuildWars.WarZone_LineupScore_Breakdown_Tooltip_Title).AddSeparator()
            .AddDescription(text => KalnLocalization.GuildWars.LineupScore_Breakdown_Tooltip(text, scores));
        // Null and 0 both fail the pattern, so the row appears only if there is a bonus for the
        // first line-up.
        if (war is IGuildWarPhaseProgression && GuildWarsCommandHelper.GetScoreForFirstLineup(war) is > 0 and var forFirst)
            rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_FirstLineUpElimination(text, forFirst));
        if (war is IGuildWarPhaseProgression) rows.AddSeparator().AddInfo(text => KalnLocalization.GuildWars.WarZone_LineupScore_Breakdown_Tooltip_Info(text, attempts));
        TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    /// <summary>Shows the first line-up that stands on the stage.</summary>
    private void ShowDefenders(ZonePartDto part)
    {
        // Falls back to the first line-up when none is alive, and to an empty list when the part
        // has none.
        var lineup = (part.warZoneSlots?.Find(slot => slot.IsAlive()) ?? part.warZoneSlots?.FirstOrDefault())?.GetLineUpModels(Player.UnitProgression, out _) ?? [];
        // A living unit "a" and a dead unit "b" give "aFalse,bTrue", so a death changes the key
        // and the stage is built again. A mere loss of health does not.
        var key = string.Join(',', lineup.Select(unit => $"{unit.UnitModel.Id}{unit.IsDead()}"));
        // An empty line-up gives an empty key, which still differs from the initial null, so the
        // scenery is built once even then.
        if (key == _standing) return;
        _standing = key;
        if (_land != null) EngineObject.Destroy(_land);
        _land = null;
        var looks = lineup.ConvertAll(unit => UnitArt.Look(unit.UnitModel.Id));
        _stage.Bring(PlaceArt.Prepare("mars", looks), () =>
        {
            (int Column, int Row)[] places = [(-4, 2), (-2, 2), (0, 2), (2, 2), (4, 2)];
            // Five places give four pairs of neighbours, from (-4, 2) with (-2, 2) up to (2, 2)
            // with (4, 2). The appended fifth pair is the only one with true.
            _land = PlaceArt.Country("mars", places.SkipLast(1).Select((place, i) => (place, places[i + 1], false)).Append(((0, -2), (0, 2), true)), 5);
            _land.Transform.SetParent(_stage.Transform, false);
            // At most five units are placed. Each keeps the place of its index, so a dead one
            // leaves a gap. The angle turns with the column: 204 at -4, 180 at 0 and 156 at 4.
            for (var i = 0; i < Math.Min(places.Length, lineup.Count); i++)
                if (!lineup[i].IsDead()) CampaignLand.Stand(UnitArt.Model(looks[i]), _land, PlaceArt.At(places[i].Column, places[i].Row) * new Vector3(0.56f, 1, 1), 1.35f, 180 - places[i].Column * 6);
        });
        _stage.Look(new(0, 9, -15), new(0, 3.2f, 5.4f), 30, 1.45f);
    }

    protected override void OnLateFrame()
    {
        // In a narrow window the defenders have the upper part. In a wide one the list uses the whole height beside them.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - Above : ListHeight) - (_buttons.SceneObject.ActiveSelf ? Below : 0)
            - HolderHeight - PageLayout.Edge;
        // The size is only set when it differs, as this runs in every frame and a new size causes
        // a new layout.
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
        if (_toSee == null) return;
        // Scrolling waits for the late frame, as line-ups just added in Fill have not been laid
        // out there yet. The target is then cleared, so that the player can scroll freely.
        _scroll.Get<ScrollRect>()!.ScrollVerticallyTo(_toSee.RectTransform);
        _toSee = null;
    }

    // Taps

    private void OnLineUpTapped(GuildWarsWarZoneSlotWidget.Way way, int slot, SceneObject anchor)
    {
        if (_zoneId is not { } zoneId) return;
        // The editor gets just the index, as only the player's own part can be edited. For any
        // other way CanStart decides again at the tap, since the war may have changed since the
        // fill.
        if (way == GuildWarsWarZoneSlotWidget.Way.Edit) Menus.guildWarsLineUpSelector.Get()!.Show(slot);
        else if (GuildWarsAttack.CanStart(Player.GuildWarPhaseProgression, zoneId, _part, slot, out var whyNot)) ViewCommandExecutor.ShowGuildWarsBattlePreviewPopup(zoneId, _part, slot);
        else
        {
            if (whyNot != null) FlyoutManager.ShowGenericMessage(whyNot, anchor);
            // In cheat mode the player can open the battle preview in spite of the refusal.
            if (Player.FeatureUnlocker.IsCheatModeEnabled()) FlyoutManager.ShowCheatOverrideMessage(() => ViewCommandExecutor.ShowGuildWarsBattlePreviewPopup(zoneId, _part, slot));
        }
    }

    /// <summary>Takes the place. If the server does not answer in time, a later answer is ignored.</summary>
    private void OnClaimClicked()
    {
        if (Current.War is not IGuildWarPreparationPhaseProgression preparation || _zoneId is not { } zoneId) return;
        // Shared by the server's answer and the timeout, which both call Answer. Only the first of
        // them changes what the player sees.
        var isAnswered = false;
        ViewCommandExecutor.ShowLoadingPopupWithTimeout(KalnLocalization.GuildWars.WarZone_Claim_InProgress_Term, ClaimTime, () => Answer(ClaimWarZoneResult.Other));
        preparation.ClaimWarZone(zoneId, _part, Answer);

        void Answer(ClaimWarZoneResult result)
        {
            // The defenders of the last war are known only to this device, so that they have to be saved again.
            var defence = GuildWarsDefence.Of(Player) is { HasHeroes: true } last ? last : null;
            // Stands before the check for an earlier answer on purpose of order: if the timeout
            // comes after 10 seconds and a success after 12, the error stays on screen, but the
            // place is taken and its defenders are still saved.
            if (result == ClaimWarZoneResult.Success) defence?.SaveChanges();
            if (isAnswered) return;
            isAnswered = true;
            if (result != ClaimWarZoneResult.Success)
            {
                ViewCommandExecutor.ShowLoadingErrorPopup(KalnLocalization.GuildWars.WarZone_Claim_Error_Term(result));
                return;
            }
            ViewCommandExecutor.HideLoadingPopup();
            FlyoutManager.ShowGenericMessage(defence != null ? "UI/GuildWars_WarZone_Claimed" : "UI/GuildWars_WarZone_Claimed_Guards", SceneObject);
        }
    }

    private void OnLeaveClicked() => GuildWarsCommandHelper.Ask(
        ViewCommandExecutor, Player.GuildWarPreparationPhaseProgression, "UI/GuildWars_WarZone_Leave_Warning_Popup_Description", ("UI/GuildWars_WarZone_Leave_Warning_Popup_Stay_Button", null), ("UI/GuildWars_WarZone_Leave_Button", () =>
        {
            // Cleared before the request, so that OnWarChanged does not take the lost place for a
            // move by a leader. The war is read again after the question, and nothing is sent if
            // the preparation has ended meanwhile.
            _wasMine = false;
            (Current.War as IGuildWarPreparationPhaseProgression)?.LeaveWarZone();
        }));

    // Moving members to other places: leaders choose first the member, then the place

    private Switching GetSwitching(IGuildWarsSharedState war, ZonePartDto part)
    {
        // The comparison is negated as a whole because a missing role makes it false. A player
        // without a guild member thus gets None, which "role < minimum" would not give.
        if (war is not IGuildWarPreparationPhaseProgression || !(Player.guildProgression.GetMyGuildMember()?.role >= war.GetMinimumAdminRole())) return Switching.None;
        // Once a member is picked, each part other than that member's own is a target, whether it
        // is free or held.
        if (War.GetSwitchPlayerData() is { } pending) return part.occupiedByUserId == pending.Player.userId ? Switching.Cancel : Switching.Target;
        return part.IsOccupied() ? Switching.Source : Switching.None;
    }

    private void OnSwitchClicked()
    {
        if (Current.War is not IGuildWarPreparationPhaseProgression preparation || _zoneId is not { } zoneId || Zone?.GetWarZonePart(_part) is not { } part) return;
        // Both values are read before the next line clears the pending move, as GetSwitching
        // depends on it too.
        var (switching, pending) = (GetSwitching(preparation, part), War.GetSwitchPlayerData());
        // Each press ends the pending move. Cancel therefore needs no branch of its own and only
        // refreshes the page.
        War.ClearSwitchPlayerData();
        if (switching == Switching.Source && preparation.GetGuildMember(part.occupiedByUserId) is { } member)
        {
            // Remembers the member with the place they come from, then leads to the player's side,
            // where the leader opens the target zone.
            War.SetSwitchPlayerData(new(zoneId, _part, member));
            Front.Show(FrontLineAffiliation.Friendly);
            return;
        }
        // The holder of the target part goes along as the other side of the swap; for a free part
        // this id is null.
        if (switching == Switching.Target && pending != null) preparation.SwapPlayers(pending.WarZoneId, pending.ZonePartIndex, pending.Player.userId, zoneId, _part, part.occupiedByUserId);
        Refresh();
    }
}
