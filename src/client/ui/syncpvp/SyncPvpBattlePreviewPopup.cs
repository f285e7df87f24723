/*
 * Shows the rules of a live match and lets the player pick a rarity and then heroes, a machine of
 * war or a whole faction. OnCreated builds the hidden popup; Init and, for event matches,
 * InitRedemption have to run before Show, which fills and lays out everything and ends in
 * ChooseRarity. That lists the cards or factions for the rarity, and each change of the choice
 * ends in UpdateButtons. The selected heroes, the machine and the rarity are the shared state that
 * the start and token buttons hand to the caller's functions. OnFinishedHiding returns the widgets
 * to their pool and reports the end.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The preview of a live match, in which the player chooses the heroes and their greatest rarity.</summary>
public sealed class SyncPvpBattlePreviewPopup : KalnBasePopup
{
    /// <summary>
    /// Only StartBattle hides the popup. The other results keep it open and choose the message that
    /// is shown at the start button.
    /// </summary>
    public enum OnStartBattlePressedResult { StartBattle = 0, OutOfBattleTokens = 1, NotEnoughUnitsWithMinPowerLevel = 2 }

    /// <param name="Strength">The unit's strength, from 0 to 1.</param>
    public sealed record SyncPvpUnit(IUnitModel UnitModel, float Strength);

    /// <param name="GetUnits">Gets the units that the player can choose at a rarity, including machines of war.</param>
    /// <param name="GetFactions">Gets the factions for a faction war, of which the player chooses one; null for other matches.</param>
    public sealed record ViewData(Func<UnitRarity, List<SyncPvpUnit>> GetUnits, Func<UnitRarity, List<SyncPvpFactionWidget.ViewData>>? GetFactions = null);

    /// <summary>Further data for matches of the live event.</summary>
    /// <param name="Ends">When the event ends and the popup closes; null for no end.</param>
    /// <param name="MaxEligibleBid">The greatest rarity for which the player has enough good heroes.</param>
    /// <param name="Buffs">The abilities that help both sides.</param>
    public sealed record EventData(
        DateTime? Ends, UnitRarity MaxEligibleBid, string MachineOfWarLineup, List<TriggeredAbilityType> Buffs, Action<SceneObject, TriggeredAbilityType> OnBuffTapped,
        StartRedemptionBattleDelegate OnRedemptionPlayWithResourceTapped, StartAdSupportedRedemptionBattleDelegate OnRedemptionPlayWithAdTapped);

    public delegate void StartRedemptionBattleDelegate(List<IUnitModel> units, IUnitModel? machineOfWar, UnitRarity rarityBid);
    /// <summary>
    /// Unlike the delegate for resources, this one also gets the place where messages about the
    /// video are shown.
    /// </summary>
    public delegate void StartAdSupportedRedemptionBattleDelegate(List<IUnitModel> units, IUnitModel? machineOfWar, UnitRarity rarityBid, Transform flyoutSource);

    public delegate OnStartBattlePressedResult StartBattleDelegate(List<IUnitModel> units, IUnitModel? machineOfWar, UnitRarity rarityBid);

    /// <summary>
    /// Columns is used for the grid and for loading: List pauses after each full row of cards.
    /// </summary>
    private const int Order = 860, Columns = 5;
    /// <summary>
    /// ListTop and ListLow are the distances of the list from the panel's edges in the plainest
    /// case. Show adds to them when there is a row of extras or a missing token.
    /// </summary>
    private const float Width = 1048, Gap = 8, ListTop = 468, ListLow = 180, RowHeight = 136, BuffSize = 72, HalfWidth = 492, TabsHeight = 92, TitleHeight = 40;

    internal SyncPvpMatchTitle MatchTitle = null!;
    internal TextLabel PointsToWinText = null!, TurnTimeText = null!, TimeBankText = null!, HeroesToBringText = null!;
    internal Button StartButton = null!, ClearUnitsButton = null!;
    internal GridLayout HeroContainer = null!;
    internal ScrollRect ScrollRect = null!;
    internal SceneObject StartBattleButtonFlyoutAnchor = null!;
    /// <summary>
    /// Only heroes, as the machine of war has a field of its own. So the count can be compared
    /// directly with the number of heroes to bring. Callers get copies of this list.
    /// </summary>
    private readonly List<IUnitModel> _currentlySelectedHeroes = [];
    private readonly List<HeroWidget> _widgets = [];
    private readonly Dictionary<UnitRarity, Button> _rarities = [];
    private ViewData _lastData = null!;
    private StartBattleDelegate _onStartBattlePressed = null!;
    /// <summary>
    /// Belongs to a single showing: it is cleared when the popup has hidden, before it is called.
    /// </summary>
    private Action? _onHide;
    /// <summary>
    /// Set anew by each Show, and asked by OnceRead whether taps count yet.
    /// </summary>
    private Appearance _opened;
    private AutomaticallyResumingCoroutine? _listing;
    /// <summary>
    /// All units for the current rarity, both heroes and machines. Changing the tab filters this
    /// list again, without asking for the units anew.
    /// </summary>
    private List<SyncPvpUnit> _units = [];
    private UI_Tabs _tabs = null!;
    private int _minHeroesToBring;
    private UnitRarity _lastChosenRarity, _maxRarityBid;
    private ISyncPvpProgression _syncPvpProgression = null!;
    private ITimeSource _time = null!;
    private IAdsProgression _ads = null!;
    private IUnitModel? _currentlySelectedMachineOfWar;
    /// <summary>
    /// Null for a match outside any event despite its type, so it has to be checked before use.
    /// IsTokenMissing is only true when it is set.
    /// </summary>
    private EventData _event = null!;
    private SyncPvpMatchType _matchType;

    /// <summary>Whether this player can bring a machine of war.</summary>
    private bool _supportsMachinesOfWar;
    private Image _bidInfo = null!, _machineSign = null!, _machineTick = null!;
    private TextLabel _noMachines = null!;
    private RectTransform _besides = null!, _buffs = null!, _choice = null!, _factionContainer = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private StaminaTokensWidget _tokens = null!;
    private Fact _lostStars = null!;
    private WidgetList<SyncPvpFactionWidget> _factions = null!;
    private readonly List<SyncPvpFactionWidget> _factionWidgets = [];
    private readonly List<SyncPvpBuffWidget> _buffWidgets = [];
    /// <summary>
    /// Kept when the rarity changes, even if the faction is not offered there, so that it is
    /// selected again on the way back. ChosenFaction tells whether it counts at present.
    /// </summary>
    private string? _selectedFaction;
    private Countdown _end = null!;
    private Localize _howToScore = null!, _bidTitle = null!, _listTitle = null!;

    internal SyncPvpRedemptionGemsButton RedemptionGemsButton = null!;
    internal SyncPvpRedemptionAdButton RedemptionAdButton = null!;

    /// <summary>
    /// Has to run before InitRedemption, which passes the progression that is stored here on to the
    /// token buttons.
    /// </summary>
    public void Init(ISyncPvpProgression syncPvpProgression)
    {
        _syncPvpProgression = syncPvpProgression;
        MatchTitle.Init(TooltipManager, syncPvpProgression);
    }

    /// <summary>Sets the services for matches of the live event, whose tokens can be paid in this popup.</summary>
    public void InitRedemption(ITimeSource time, ITimeScheduler scheduler, IConnectionService? connection, IAdsProgression ads, IResourceProgression resources, IViewCommandExecutor commands)
    {
        (_time, _ads) = (time, ads);
        RedemptionGemsButton.Init(time, scheduler, _syncPvpProgression, connection, FlyoutManager, resources, commands);
        RedemptionAdButton.Init(time, scheduler, _syncPvpProgression, ads, connection, FlyoutManager);
    }

    /// <param name="lineup">The last line-up, which is proposed again.</param>
    /// <param name="minHeroesToBring">The exact number of heroes.</param>
    /// <param name="supportsMachinesOfWar">Whether the match allows machines of war, even if this player can't bring one.</param>
    /// <param name="eventData">The data of the event; null for a match outside any event.</param>
    public void Show(
        ViewData viewData, string[] lineup, int minHeroesToBring, int pointsToWin, int turnSeconds, int timeBankSeconds, StartBattleDelegate onStartBattlePressed, Action? onHide,
        SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity lastRarityBid, UnitRarity maxRarityBid, bool supportsMachinesOfWar, bool isFactionWar, EventData? eventData = null,
        bool hasUnlockedMachinesOfWar = true)
    {
        (_event, _matchType, _maxRarityBid, _supportsMachinesOfWar, _currentlySelectedMachineOfWar) = (eventData!, matchType, maxRarityBid, supportsMachinesOfWar && hasUnlockedMachinesOfWar, null!);
        (_lastData, _minHeroesToBring, _onStartBattlePressed, _onHide) = (viewData, minHeroesToBring, onStartBattlePressed, onHide);
        // The title gets what the match supports, not whether this player has a machine of war.
        MatchTitle.Show(matchType, ruleSet, supportsMachinesOfWar, isFactionWar);
        PointsToWinText.Text = $"{pointsToWin}";
        KalnLocalization.SyncPvp.RulesetExplanation_short(_howToScore, ruleSet);
        (TurnTimeText.Text, TimeBankText.Text) =
            (KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(turnSeconds)), KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(timeBankSeconds)));
        // The rarity is only explained where it decides the points for a victory.
        _bidInfo.SceneObject.SetActive(eventData != null && matchType != SyncPvpMatchType.Unranked);
        // Outside an event, rarities above the limit are hidden. In an event they stay visible,
        // and UpdateRarityBid explains at a tap why they can't be chosen.
        foreach (var (rarity, button) in _rarities) button.SceneObject.SetActive(rarity <= maxRarityBid || eventData != null);
        // The countdown writes no text, hence the empty function. It only serves to close the
        // popup when the event ends.
        if (eventData != null) _end.Show(eventData.Ends, _time, (_, _, _) => { }, HandleOnCloseTapped);
        // Must come before the layout below, which asks whether the row of extras is visible.
        ShowBesides();
        // The buttons to pay for a token need a row of their own.
        var low = IsTokenMissing ? RowHeight : 0;
        // With the row of extras the list moves down by its height and a gap: 468 + 72 + 16 = 556.
        // Tabs take another 92 + 8, so the cards start at 656; with only a title of 40 they start
        // at 596. A missing token raises the lower edge from 180 to 180 + 136 = 316.
        var top = ListTop + (_besides.SceneObject.ActiveSelf ? BuffSize + 16 : 0);
        _tabs.SceneObject.SetActive(supportsMachinesOfWar);
        _listTitle.SceneObject.SetActive(!supportsMachinesOfWar);
        _listTitle.Show(isFactionWar ? "UI/SyncPvP_SelectFaction_Tooltip_Title" : "UI/GuildWars_LineUp_Heroes");
        _listTitle.Label.RectTransform.AnchoredPosition = new(30, -top);
        // Menus without a player are those of the developers' gallery.
        _tabs.SetLocked(1, !hasUnlockedMachinesOfWar, tab => FlyoutManager.ShowGenericMessage(
            text => KalnLocalization.Ui.GameMode_Screen_PowerLevel_Unlock(text, Menus.Player?.FeatureUnlocker.PowerLevelNeededToUnlockMachinesOfWar ?? new(1)), tab.SceneObject));
        _tabs.RectTransform.AnchoredPosition = new(24, -top);
        // The tab is set before ChooseRarity runs, because ListUnits picks heroes or machines by
        // the current tab.
        _tabs.Begin(0);
        ScrollRect.Stretch(18, ListLow + low, 18, top + (supportsMachinesOfWar ? TabsHeight + Gap : TitleHeight));
        _choice.AnchoredPosition = new(0, low);
        // While a token is missing, the two buttons to pay for it take the place of the start
        // button.
        StartButton.SceneObject.SetActive(!IsTokenMissing);
        _opened = Appearance.Now;
        AnimateShow();
        _currentlySelectedHeroes.Clear();
        // An earlier bid can be above the limit of this match, so the lower of both is taken. The
        // machine of war joins the ids of the heroes here, and ChooseRarity separates them again
        // by the kind of unit.
        ChooseRarity(lastRarityBid < maxRarityBid ? lastRarityBid : maxRarityBid, eventData?.MachineOfWarLineup == null ? lineup : [.. lineup, eventData.MachineOfWarLineup]);
    }

    /// <summary>The chosen faction; null when the rarity does not allow it.</summary>
    private string? ChosenFaction => _factionWidgets.Exists(it => it.FactionId == _selectedFaction) ? _selectedFaction : null;

    /// <summary>Whether a token has to be paid before the match.</summary>
    private bool IsTokenMissing => _event != null && _matchType == SyncPvpMatchType.Redemption && !_syncPvpProgression.HasUnclaimedRedemptionToken();

    /// <summary>Shows the abilities that help both sides, the points for other events, and the remaining ranked matches.</summary>
    private void ShowBesides()
    {
        // Battle tokens only matter for ranked matches of an event. Otherwise the widget is given
        // null.
        var (player, tokens) = (Menus.Player, _event != null && _matchType == SyncPvpMatchType.Ranked ? _syncPvpProgression.GetStaminaProgression() : null);
        if (_event == null || player == null) _liveEvents.Hide();
        else
        {
            _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
            _liveEvents.Show(GameMode.SyncPVP, interactive: true, RelevantLiveEventsWidget.Context.BattleScreen);
        }
        _tokens.Init(tokens, TooltipManager);
        _tokens.Show();
        _lostStars.SceneObject.SetActive(_event != null && _matchType == SyncPvpMatchType.Redemption);
        // The popup is shown repeatedly, so the widgets of the last time go back to the pool
        // before new ones are added.
        foreach (var old in _buffWidgets) old.ReturnToPool();
        _buffWidgets.Clear();
        // Without an event the comparison with null is false, which hides the buffs.
        _buffs.SceneObject.SetActive(_event?.Buffs.Count > 0);
        // The row is shown if at least one of its parts is. It therefore has to be decided after
        // all parts were shown or hidden above.
        _besides.SceneObject.SetActive(_besides.Any(it => it.SceneObject.ActiveSelf));
        foreach (var buff in _event?.Buffs ?? [])
        {
            var widget = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<SyncPvpBuffWidget>(BuffSize, BuffSize), _buffs).Size(BuffSize, BuffSize);
            widget.Show(new(buff, anchor => _event!.OnBuffTapped(anchor, buff)));
            _buffWidgets.Add(widget);
        }
    }

    /// <summary>
    /// Wraps the action of a button, so that it ignores taps until the popup can be read: the last line-up is selected already, and the second of two quick taps would pay for a match.
    /// </summary>
    private Action OnceRead(Action start) => () =>
    {
        // Checked at the tap, not when the button is wired, so one wrapped action works for each
        // later showing.
        if (_opened.IsRead) start();
    };

    public void HandleOnStartBattlePressed()
    {
        // With too few heroes the caller isn't asked at all. It gets a copy of the list, so
        // clearing the choice later doesn't change the units of a match that was started.
        var result = _currentlySelectedHeroes.Count < _minHeroesToBring ? OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel
            : _onStartBattlePressed([.. _currentlySelectedHeroes], _currentlySelectedMachineOfWar, _lastChosenRarity);
        // The order of the messages counts. In a faction war without a faction no hero is
        // selected, so the result is the one for too few units, but the player is told to choose a
        // faction instead.
        if (result == OnStartBattlePressedResult.StartBattle) AnimateHide();
        else if (_lastData.GetFactions != null && ChosenFaction == null) FlyoutManager.ShowGenericMessage(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Title, StartBattleButtonFlyoutAnchor);
        else if (result == OnStartBattlePressedResult.OutOfBattleTokens) FlyoutManager.ShowGenericMessage(SyncPvpEventScreen.WhyNoToken(Menus.Player), StartBattleButtonFlyoutAnchor);
        else FlyoutManager.ShowGenericMessage(text => KalnLocalization.Flyouts.StartBattleButton_MinUnitsNotReached_Flyout(text, _minHeroesToBring), StartBattleButtonFlyoutAnchor);
    }

    public void HandleOnClearUnitsPressed()
    {
        // The cards stay listed and only lose their marks, so nothing has to be loaded again.
        _currentlySelectedHeroes.Clear();
        (_currentlySelectedMachineOfWar, _selectedFaction) = (null, null);
        foreach (var widget in _widgets) Mark(widget, false);
        foreach (var widget in _factionWidgets) widget.SetSelected(false);
        UpdateButtons();
    }

    /// <summary>
    /// Runs when the popup has gone. The widgets are given back, the faction is forgotten, and the
    /// countdown is stopped if Show started it.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        Unlist();
        // Gives back the faction widgets, so the list of them is emptied right after it.
        ReturnAllTrackedInstancesToPool();
        _factionWidgets.Clear();
        _selectedFaction = null;
        RedemptionGemsButton.Hide();
        RedemptionAdButton.Hide();
        if (_event != null) _end.Hide();
        base.OnFinishedHiding();
        // The callback is taken out before the call. If it shows the popup again, Show stores a
        // new callback, which clearing the field afterwards would delete.
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke();
    }

    private void HandleOnHeroTapped(HeroWidget widget, IUnitModel unit)
    {
        var isMachine = unit.IsMachineOfWar();
        // Read before anything changes, as it decides both whether the tap removes or adds and how
        // the card is marked in the end.
        var isChosen = isMachine ? _currentlySelectedMachineOfWar == unit : _currentlySelectedHeroes.Contains(unit);
        // Removing a chosen unit is never refused. Otherwise the first reason that applies is
        // told: the unit is locked, there is a machine already, or the heroes are complete. With 5
        // of 5 heroes a sixth is refused, but a machine can still be added.
        Action<Localize>? refusal = isChosen ? null : unit.IsLocked() ? text => KalnLocalization.SyncPvp.SyncPvp_BPP_Flyout_Character_TooWeak(text, _syncPvpProgression.GetMinRank(_lastChosenRarity))
            : isMachine && _currentlySelectedMachineOfWar != null ? text => text.Show("UI/SyncPvp_BPP_Flyout_MachineOfWar_TooMany")
            : !isMachine && _currentlySelectedHeroes.Count == _minHeroesToBring ? text => KalnLocalization.SyncPvp.SyncPvp_BPP_Flyout_Character_TooMany(text, _minHeroesToBring) : null;
        if (refusal != null)
        {
            FlyoutManager.ShowGenericMessage(refusal, widget.SceneObject);
            return;
        }
        // A second tap on the chosen machine clears it. Another machine can't replace it directly,
        // as that was refused above.
        if (isMachine) _currentlySelectedMachineOfWar = isChosen ? null : unit;
        else if (isChosen) _currentlySelectedHeroes.Remove(unit);
        else _currentlySelectedHeroes.Add(unit);
        Mark(widget, !isChosen);
        UpdateButtons();
    }

    /// <summary>Marks a chosen hero by a frame and a tick, as a white frame alone looks like the grey one of common heroes.</summary>
    private static void Mark(HeroWidget widget, bool isChosen)
    {
        widget.SetSelectionVisibility(isChosen);
        widget.SetRemoveMarkerVisibility(isChosen);
    }

    /// <summary>Changes the rarity, if the event allows it and the player has enough heroes for it.</summary>
    private void UpdateRarityBid(UnitRarity rarity)
    {
        // A rarity that the event doesn't allow is told apart from one for which the player lacks
        // heroes. Outside an event nothing is refused.
        Action<Localize>? refusal = _event == null ? null : rarity > _maxRarityBid ? KalnLocalization.SyncPvp.SyncPvp_BPP_Flyout_Rarity_notInThisEvent
            : rarity <= _event.MaxEligibleBid ? null : text => KalnLocalization.SyncPvp.SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters(text, _syncPvpProgression.GetMinRank(rarity));
        if (refusal != null)
        {
            FlyoutManager.ShowGenericMessage(refusal, _rarities[rarity].SceneObject);
            return;
        }
        // Comes after the refusal on purpose of the order: the current rarity can itself be above
        // what the player is eligible for, and a tap on it then still explains why.
        if (rarity == _lastChosenRarity) return;
        // Remembered for the next time, but only after the rarity was accepted.
        if (_event != null) _syncPvpProgression.SetPreviousRarityBid(rarity);
        // Ids are kept rather than units, because ChooseRarity takes the units anew from the list
        // for the new rarity.
        List<string> chosen = [.. _currentlySelectedHeroes.Select(unit => unit.Id)];
        if (_currentlySelectedMachineOfWar != null) chosen.Add(_currentlySelectedMachineOfWar.Id);
        ChooseRarity(rarity, chosen);
    }

    /// <summary>Sets the rarity. The chosen heroes are kept and capped at it.</summary>
    private void ChooseRarity(UnitRarity rarity, IEnumerable<string> lineup)
    {
        // Set first, since the cards, the messages and the token buttons read the rarity from this
        // field.
        _lastChosenRarity = rarity;
        // The flag is set for ranked matches, and for redemption matches where the rarity can't
        // win back the whole pool. With at most 30 points and a pool of 50 it is true, with at
        // most 60 it is false.
        KalnLocalization.SyncPvp.MainScreenTierCapped(_bidTitle, rarity, _event != null && (_matchType == SyncPvpMatchType.Ranked
            || _matchType == SyncPvpMatchType.Redemption && _syncPvpProgression.GetMaxPossiblePointsForRedemption(rarity) < _syncPvpProgression.GetCurrentRedemptionPoolAmount()));
        if (_event != null) _lostStars.Say(false, "UI/SyncPvp_Redemption_Most", ("MOST", _syncPvpProgression.GetMaxPossiblePointsForRedemption(rarity)), ("POINTS", _syncPvpProgression.GetCurrentRedemptionPoolAmount()));
        foreach (var (one, button) in _rarities)
        {
            // The rarity that was chosen in an earlier event may be too high for this one.
            var isPossible = _event == null || one <= _maxRarityBid && one <= _event.MaxEligibleBid;
            // Opacity tells two things at once. The chosen rarity has 1, or 0.7 if it isn't
            // possible; the others have 0.45, or 0.2 if not possible. The group that is fetched
            // here is added in OnCreated.
            button.Get<CanvasGroup>()!.Alpha = one == rarity ? isPossible ? 1 : 0.7f : isPossible ? 0.45f : 0.2f;
        }
        var chosen = lineup.ToList();
        if (_lastData.GetFactions != null)
        {
            // In a faction war the line-up is ignored, as the heroes follow from the faction. The
            // cards are removed because their list is hidden.
            Unlist();
            ShowFactions(rarity);
            return;
        }
        SwitchList(HeroContainer.RectTransform);
        // Asked anew for each rarity, as the units depend on it.
        _units = _lastData.GetUnits(rarity);
        _currentlySelectedHeroes.Clear();
        // Of the earlier line-up only units that are available and unlocked at this rarity remain,
        // in the order of the new list. The lookup splits them into heroes (false) and machines
        // (true), and gives an empty group when there are none, so the machine becomes null.
        var again = _units.Select(unit => unit.UnitModel).Where(unit => chosen.Contains(unit.Id) && unit.IsUnlocked()).ToLookup(unit => unit.IsMachineOfWar());
        _currentlySelectedHeroes.AddRange(again[false]);
        _currentlySelectedMachineOfWar = again[true].FirstOrDefault();
        UpdateButtons();
        ListUnits();
    }

    /// <summary>Lists the heroes or the machines of war.</summary>
    private void ListUnits()
    {
        // The old cards go first, and with them the coroutine that may still be adding some.
        Unlist();
        // Tab 0 holds the heroes and tab 1 the machines of war.
        var units = _units.FindAll(unit => unit.UnitModel.IsMachineOfWar() == (_tabs.CurrentTab == 1));
        _noMachines.SceneObject.SetActive(_tabs.CurrentTab == 1 && units.Count == 0);
        this.StartCoroutine(List(units), ref _listing);
    }

    private void Unlist()
    {
        // Stopped before the cards are returned. Otherwise it would go on and add cards of the old
        // list to the new one.
        if (_listing != null) _listing.StopWrappedCoroutine();
        _noMachines.SceneObject.SetActive(false);
        foreach (var widget in _widgets) widget.ReturnToPool();
        _widgets.Clear();
    }

    private void ShowFactions(UnitRarity rarity)
    {
        // The widgets are made anew for each rarity, as the units of a faction change with it.
        ReturnAllTrackedInstancesToPool();
        _factionWidgets.Clear();
        SwitchList(_factionContainer);
        _currentlySelectedHeroes.Clear();
        foreach (var faction in _lastData.GetFactions!(rarity))
        {
            var widget = _factions.Add();
            // The data come without a click handler of this popup, so a changed version of the
            // record with SetSelectedFaction is shown.
            widget.Show(faction with { OnClicked = SetSelectedFaction }, faction.FactionId == _selectedFaction);
            _factionWidgets.Add(widget);
            // A faction that was chosen before stays chosen, with its heroes at the new rarity. If
            // it isn't offered there, no hero is selected and the start button asks for a faction.
            if (faction.FactionId == _selectedFaction) _currentlySelectedHeroes.AddRange(faction.Units);
        }
        UpdateButtons();
    }

    /// <summary>Chooses a faction, whose heroes all fight.</summary>
    private void SetSelectedFaction(SyncPvpFactionWidget.ViewData faction)
    {
        _selectedFaction = faction.FactionId;
        foreach (var widget in _factionWidgets) widget.SetSelected(widget.FactionId == _selectedFaction);
        _currentlySelectedHeroes.Clear();
        // The earlier heroes were cleared, so the choice always equals the units of one faction.
        _currentlySelectedHeroes.AddRange(faction.Units);
        UpdateButtons();
    }

    /// <summary>
    /// Hero cards and factions share one scroll area. Its content has to change together with what
    /// is visible, or the player would scroll the hidden list.
    /// </summary>
    private void SwitchList(RectTransform list)
    {
        HeroContainer.SceneObject.SetActive(list != _factionContainer);
        _factionContainer.SceneObject.SetActive(list == _factionContainer);
        ScrollRect.Content = list;
    }

    /// <summary>Adds a few cards in each frame, as each needs a portrait.</summary>
    private IEnumerator List(List<SyncPvpUnit> units)
    {
        for (var i = 0; i < units.Count; i++)
        {
            var widget = WidgetPool.GetInstance(GuiId.SyncPvpEventBattlePreviewPopup, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), HeroContainer.Transform);
            // Units that are too weak for the rarity look locked.
            widget.Show(new HeroWidgetData
            {
                unitModel = units[i].UnitModel, buttonSoundType = ButtonSoundGlobalConfigType.General, showMaxedOutEffectIfMaxedOut = _lastChosenRarity, onHeroTapped = (_, unit) => HandleOnHeroTapped(widget, unit),
            });
            // Cards are made anew when the tab or rarity changes, so the mark has to be taken from
            // the current choice.
            Mark(widget, _currentlySelectedHeroes.Contains(units[i].UnitModel) || _currentlySelectedMachineOfWar == units[i].UnitModel);
            _widgets.Add(widget);
            // With 5 columns it pauses after the cards 4, 9, 14 and so on, counted from 0, which
            // is after each full row.
            if (i % Columns == Columns - 1) yield return null;
        }
    }

    /// <summary>
    /// Brings the counters, texts and buttons in line with the choice. Each method that changes the
    /// heroes, the machine or the faction has to call it at its end.
    /// </summary>
    private void UpdateButtons()
    {
        HeroesToBringText.Text = $"{_currentlySelectedHeroes.Count}/{_minHeroesToBring}";
        // Inactive labels are included, because the whole button is hidden while a token is
        // missing.
        StartButton.GetInChildren<TextLabel>(inactive: true)[0].Text = GetStartWords().ToUpperInvariant();
        HeroesToBringText.Color = Theme.Color(_currentlySelectedHeroes.Count >= _minHeroesToBring ? "green+35" : "gold");
        // With too few heroes the button is only faded, not disabled, so that a tap can still tell
        // what is missing.
        StartButton.GetOrAddComponent<CanvasGroup>().Alpha = _currentlySelectedHeroes.Count >= _minHeroesToBring ? 1 : 0.55f;
        // Players who can bring a machine of war see its place even when none is chosen.
        _machineSign.SceneObject.SetActive(_supportsMachinesOfWar);
        // The number of heroes still to choose: 5 to bring and 3 chosen gives 2. It is kept from
        // falling below 0.
        _tabs.Count(0, Math.Max(0, _minHeroesToBring - _currentlySelectedHeroes.Count));
        // The tab shows 1 as a hint when the player has an unlocked machine but chose none.
        _tabs.Count(1, _currentlySelectedMachineOfWar == null && _units.Exists(unit => unit.UnitModel.IsMachineOfWar() && unit.UnitModel.IsUnlocked()) ? 1 : 0);
        _machineSign.Color = Theme.Color(_currentlySelectedMachineOfWar == null ? "goldText/35" : "goldText");
        _machineTick.SceneObject.SetActive(_currentlySelectedMachineOfWar != null);
        ClearUnitsButton.SceneObject.SetActive(_currentlySelectedHeroes.Count > 0 || _currentlySelectedMachineOfWar != null);
        // Also covers matches outside an event, so the event is set in all that follows.
        if (!IsTokenMissing)
        {
            RedemptionGemsButton.Hide();
            RedemptionAdButton.Hide();
            return;
        }
        var (chosen, hasMachine, isFactionWar) = (_currentlySelectedHeroes.Count, _currentlySelectedMachineOfWar != null, _lastData.GetFactions != null);
        // The counts are passed as they are now, for the look of the button. The function reads
        // the heroes, machine and rarity only at the tap, and copies the list.
        RedemptionGemsButton.Show(
            _minHeroesToBring, chosen, OnceRead(() => _event.OnRedemptionPlayWithResourceTapped([.. _currentlySelectedHeroes], _currentlySelectedMachineOfWar, _lastChosenRarity)), _supportsMachinesOfWar,
            hasMachine, isFactionWar);
        // Without videos the other button has the whole width.
        var hasVideos = _ads.IsAdAvailable();
        // Alone, the button is 1048 - 48 = 1000 wide. With both, each has 492, which leaves a gap
        // of 16 between them.
        RedemptionGemsButton.RectTransform.SizeDelta = new(hasVideos ? HalfWidth : Width - 48, 120);
        if (!hasVideos) RedemptionAdButton.Hide();
        else RedemptionAdButton.Show(
            _minHeroesToBring, chosen, OnceRead(() => _event.OnRedemptionPlayWithAdTapped([.. _currentlySelectedHeroes], _currentlySelectedMachineOfWar, _lastChosenRarity, RedemptionAdButton.FlyoutAnchor)), _supportsMachinesOfWar,
            hasMachine, isFactionWar);
    }

    /// <summary>The text on the button to start, which tells what is missing.</summary>
    private string GetStartWords()
    {
        // The visible list decides whether this is a faction war. A faction that isn't offered at
        // this rarity counts as none, so the text asks to choose one.
        if (_factionContainer.SceneObject.ActiveSelf)
            return ChosenFaction is { } faction ? HudTexts.Get(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Button, faction) : HudTexts.Get(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_NoFactionSelected);
        // Missing heroes are named before a missing machine, since only the heroes are required.
        if (_currentlySelectedHeroes.Count < _minHeroesToBring) return HudTexts.Get(KalnLocalization.Ui.Battle_UnitDeployment_MinUnitAmountNotReached, _minHeroesToBring, _supportsMachinesOfWar);
        // A machine is optional: the text points to the free place, but the match can be started
        // without one.
        return _supportsMachinesOfWar && _currentlySelectedMachineOfWar == null
            ? HudTexts.Get(text => KalnLocalization.Ui.Battle_UnitDeployment_MaxUnitAmountNotReached(text, _currentlySelectedHeroes.Count, _minHeroesToBring, forMachinesOfWar: true)) : HudTexts.Get("UI/SyncPvp_BPP_Start");
    }

    /// <summary>
    /// Builds all parts once and leaves the popup hidden. Texts, sizes and visibility that depend
    /// on the match are set by Show, so the positions of the list and tabs here are only the first
    /// ones.
    /// </summary>
    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        // Covers the whole screen and catches taps, so that they don't reach the menu behind the
        // popup.
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        var panel = Upright(Shape.New<Image>("Panel", "panel", this), Width, 30, 30);
        (Content, panel.RaycastTarget) = (panel.RectTransform, true);
        var title = At(Shape.New<RectTransform>("Match", "", panel), Align.UpperLeft, 24, -24, Width - 160, 128);
        MatchTitle = SyncPvpMatchTitle.Create(title, Width - 160);
        MatchTitle.Stretch();
        var close = At(Shape.New<Button>("Close", "button", panel), Align.UpperRight, -24, -40, 92, 92);
        Sign("close", "text", close, Align.MiddleCenter, 0, 3, 48);
        close.Clicked.Add(HandleOnCloseTapped);

        PointsToWinText = Fact("crown", "UI/SyncPvp_BPP_PointsToWin", TermOf(KalnLocalization.Tooltips.SyncPvp_BPP_Points), 0);
        TurnTimeText = Fact("clock", "UI/SyncPvp_BPP_TurnTime", TermOf(KalnLocalization.Tooltips.SyncPvp_BPP_TurnTime), 1);
        TimeBankText = Fact("sand", "UI/SyncPvp_BPP_TimeBank", TermOf(KalnLocalization.Tooltips.SyncPvp_BPP_TimeBank), 2);
        _howToScore = LabelExtensions.Term("HowToScore", "body.center", panel, Align.UpperCenter, 0, -274, Width - 48, 42);
        (_howToScore.Label.MinSize, _howToScore.Label.MaxSize, _howToScore.Label.Color) = (18, _howToScore.Label.FontSize, Theme.Color("gold+30"));
        _bidTitle = LabelExtensions.Term("Rarity", "caption", panel, Align.UpperLeft, 30, -326, Width - 120, 34, Align.MiddleLeft);
        // The function for the points is handed over and not called here, since the progression is
        // only set later by Init.
        _bidInfo = Sign("info", "muted+30", panel, Align.UpperRight, -30, -320, 42).Explain((title, text) =>
            KalnLocalization.SyncPvp.RarityBidsExplanationTooltip(title, text, _syncPvpProgression.GetMaxPossiblePointsForWin));
        var rarities = Enum.GetValues<UnitRarity>();
        for (var i = 0; i < rarities.Length; i++)
        {
            // Declared inside the loop, so each click handler keeps its own rarity.
            var rarity = rarities[i];
            var style = rarity.ToString().ToLowerInvariant();
            // A step of 201 is the width of 193 and a gap of 8. The fifth button starts at 24 + 4
            // * 201 = 828 and ends at 1021, within the panel's 1048.
            var button = At(Shape.New<Button>($"{rarity}", $"tile.{style}", panel), Align.UpperLeft, 24 + i * 201, -364, 193, 84);
            LabelExtensions.Term("Name", "heading.center", button, Align.MiddleCenter, 0, 0, 180, 60).Show($"Upgrades/RarityName_{rarity}");
            // ChooseRarity fades the button through this group and expects it to be there.
            button.SceneObject.Add<CanvasGroup>();
            button.Clicked.Add(() => UpdateRarityBid(rarity));
            _rarities.Add(rarity, button);
        }

        var besides = At(Row(panel, 20), Align.UpperLeft, 30, -ListTop, Width - 60, BuffSize);
        besides.ChildAlignment = Align.MiddleLeft;
        (_besides, _buffs) = (besides.RectTransform, Row(besides, 12).RectTransform);
        _liveEvents = RelevantLiveEventsWidget.Create(besides, 260, BuffSize);
        _tokens = StaminaTokensWidget.Create(besides, 440, new SyncPvpTokenWidgetVisuals());
        // The type needs its namespace here, because the local function Fact at the end of this
        // method hides its name.
        _lostStars = KalnClient.Fact.Create("star", "gold", besides, anchor => TooltipManager.ShowDescription(anchor, ArrowPosition.Down, KalnLocalization.SyncPvp.SyncPvp_Redemption_Tooltip_Info));
        // An empty label of one unit, which only carries the countdown that closes the popup.
        _end = Countdown.On(Text("", "caption", panel, Align.UpperRight, 0, 0, 1, 1));
        // Each change of the tab lists the units again; the selection isn't touched by it.
        _tabs = At(UI_Tabs.Create(panel, _ => ListUnits(), "UI/GuildWars_LineUp_Heroes", "UI/GuildWars_LineUp_Machine"), Align.UpperLeft, 24, -ListTop, Width - 48, TabsHeight);
        _listTitle = LabelExtensions.Term("ListTitle", "caption", panel, Align.UpperLeft, 30, -ListTop, Width - 60, TitleHeight - 6, Align.MiddleLeft);
        ScrollRect = Shape.New<ScrollRect>("Heroes", "", panel).Stretch(18, ListLow, 18, ListTop);
        (ScrollRect.Edge, ScrollRect.Horizontal) = (ScrollEdge.Clamped, false);
        var content = Shape.New<RectTransform>("Content", "", ScrollRect);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        HeroContainer = content.SceneObject.Add<GridLayout>();
        (HeroContainer.CellSize, HeroContainer.Spacing, HeroContainer.Columns) = (new(HeroWidgetView.Width, HeroWidgetView.Height), new(Gap), Columns);
        // The height follows the number of cards, which is what makes the content taller than the
        // view and lets it scroll.
        content.SceneObject.Add<FitContent>().Height = true;
        ScrollRect.Content = content;
        _noMachines = Text("UI/DeploymentHud_NoMachinesOfWar", "body.center", ScrollRect, Align.UpperCenter, 0, -40, Width - 120, 80);
        _noMachines.SceneObject.SetActive(false);

        _factionContainer = Column(ScrollRect, 12);
        _factions = new(this, _factionContainer, 0, SyncPvpFactionWidget.Height);
        ScrollRect.Content = content;
        // Holds the counter and the button to clear, so that Show can raise both with a single
        // position when the token buttons need the lowest row.
        _choice = At(Shape.New<RectTransform>("Choice", "", panel), Align.LowerLeft, 0, 0, 420, 150);
        var count = Panel("row", _choice, Align.LowerLeft, 24, 30, 250, 120);
        Sign("people", "muted", count, Align.MiddleLeft, 24, 0, 60);
        count.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_DeployableHeroes);
        HeroesToBringText = Text("", "title", count, Align.MiddleLeft, 104, 0, 140, 80);
        ClearUnitsButton = At(Shape.New<Button>("Clear", "button", _choice), Align.LowerLeft, 286, 30, 120, 120);
        Sign("trash", "text", ClearUnitsButton, Align.MiddleCenter, 0, 3, 56);
        ClearUnitsButton.Clicked.Add(HandleOnClearUnitsPressed);
        ClearUnitsButton.SceneObject.Add<AsksAgain>().Term = "UI/DeploymentHud_RemoveAll_Again";
        StartButton = At(Shape.New<Button>("Start", "button.primary", panel).Text(HudTexts.Get("UI/SyncPvp_BPP_Start").ToUpperInvariant()), Align.LowerRight, -24, 30, 580, 120);
        // Wrapped here, while the token buttons get their wrapped actions in UpdateButtons.
        StartButton.Clicked.Add(OnceRead(HandleOnStartBattlePressed));
        StartButton.SceneObject.Add<ChosenFirst>();
        StartBattleButtonFlyoutAnchor = StartButton.SceneObject;
        _machineSign = Sign("truck", "goldText", StartButton, Align.MiddleRight, -28, 2, 60);
        // Placed on the sign of the machine, so it disappears with it for players who can't bring
        // one.
        _machineTick = Sign("check", "green+45", _machineSign, Align.LowerRight, 8, -10, 34);
        RedemptionGemsButton = At(Shape.New<RectTransform>("Gems", "", panel), Align.LowerLeft, 24, 30, HalfWidth, 120).SceneObject.Add<SyncPvpRedemptionGemsButton>();
        RedemptionAdButton = At(Shape.New<RectTransform>("Ad", "", panel), Align.LowerRight, -24, 30, HalfWidth, 120).SceneObject.Add<SyncPvpRedemptionAdButton>();
        // Both start hidden, and UpdateButtons shows them only while a token is missing.
        RedemptionGemsButton.SceneObject.SetActive(false);
        RedemptionAdButton.SceneObject.SetActive(false);
        SceneObject.SetActive(false);

        // Builds one of the three boxes in a row and returns the label for its value, which Show
        // fills. The places 0, 1 and 2 start at 24, 359 and 694, so boxes of 325 keep a gap of 10.
        TextLabel Fact(string sign, string term, string explanation, int place)
        {
            var row = Panel("row", panel, Align.UpperLeft, 24 + place * 335, -168, 325, 100).Explain(term, explanation);
            Sign(sign, "gold", row, Align.MiddleLeft, 18, 0, 56);
            LabelExtensions.Term("Words", "caption", row, Align.UpperLeft, 92, -10, 220, 34, Align.MiddleLeft).Show(term);
            return Text("", "number", row, Align.LowerLeft, 92, 8, 220, 46);
        }
    }
}
