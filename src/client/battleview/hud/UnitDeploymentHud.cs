/*
 * Lets the player put together a team from unit cards and passes the result on through the
 * callbacks. Init has to come first, because Show already writes to the logger; SetCallbacks must
 * be called before a start or a deployment can have any effect. Show clears the state of the last
 * battle, registers the offered units, builds the cards of the hero tab and then sets up buttons,
 * events and difficulty. Switching tabs rebuilds the cards, while the offered and the placed units
 * stay. The order into which the units are sorted for the cards also decides whom the one-tap
 * deployment picks.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The screen on which the player chooses the units for a battle. It knows the units on the board and the one in the player's hand, and tells the board about changes through <see cref="IDeploymentHudCallbacks"/>. Each <see cref="Show"/> starts anew.
/// </summary>
public sealed partial class UnitDeploymentHud : Screen
{
    public sealed class AffinityWeaknessHeaderClass
    {
        public SceneObject Container = null!, InfoButton = null!;
        public Localize Text = null!;
    }

    // The height of the whole display with one row of cards, and the height that is added while affinity and weakness are shown
    public int OneRowHeight = 270, HeightToAddWhenAffinityWeaknessIsVisible = 50;
    public Vector2 StandardHeroWidgetGridCellSize, StandardHeroWidgetGridSpacing, MoWeHeroWidgetGridCellSize, MoWeHeroWidgetGridSpacing;

    /// <summary>
    /// Holds the cards of the open tab. The key is the id of the unit as the card shows it, which
    /// GetUnitToShow may have swapped for another model.
    /// </summary>
    private readonly Dictionary<UnitConfigId, HeroWidget> _unitWidgets = [];
    /// <summary>
    /// _unitModels covers the open tab, _allUnitModels both tabs. Code that deals with placed units
    /// must look in the latter, since a placed machine of war is missing from the former while
    /// heroes are shown.
    /// </summary>
    private readonly Dictionary<UnitConfigId, IUnitModel> _unitModels = [], _allUnitModels = [];
    /// <summary>
    /// Each id in here must also be a key of _allUnitModels, because the start reads the models
    /// through the indexer, which throws on an unknown key.
    /// </summary>
    private readonly List<UnitConfigId> _currentlyPlacedUnits = [];
    private readonly List<BattleObjective> _filteringObjectives = [];
    private IDeploymentHudCallbacks? _callbacksDelegate;
    private UnitConfigId? _currentlySelectedUnit;
    private HeroWidget? _unitInHandPreview;
    private int _minUnitsPossible, _maxUnitsPossible;
    private IWidgetPool _widgetPool = null!;
    private ITooltipManager _tooltipManager = null!;
    private IKalnLogger _logger = null!;
    private IUnitProgression _unitProgression = null!;
    private GameModeSpecificUnitDeploymentHudOptions? _gameModeSpecificOptions;
    private List<GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo>? _specialObjectives;
    /// <summary>
    /// This is the list that the caller handed to Show, not a copy. Show removes duplicates from it
    /// and sorting reorders it, so the caller sees both changes.
    /// </summary>
    private List<IUnitModel> _units = [];
    private bool _hideAllFilters, _isLegendary, _disabledInput, _isMachinesOfWarSelection, _hasMachinesOfWar, _isHandFromBoard, _initialized, _isAskingAgain, _wasStartTappedThisFrame;
    /// <summary>
    /// Set whenever the question at the start button appears or goes. A second tap counts as a
    /// confirmation only once its IsRead is true.
    /// </summary>
    private Appearance _asked;

    public void Init(IWidgetPool widgetPool, ITooltipManager tooltipManager, IKalnLogger logger, IUnitProgression unitProgression)
    {
        (_widgetPool, _tooltipManager, _logger, _unitProgression) = (widgetPool, tooltipManager, logger, unitProgression);
        foreach (var widget in SpecialObjectiveElements) widget.Init(tooltipManager);
        // Both start buttons lead to the same handler, so the rules for starting don't depend on
        // which of them is in use.
        StartBattleOnlineButton.Init(HandleOnStartBattleTapped, FlyoutManager);
        StartMachineOfWarBattleOnlineButton.Init(HandleOnStartBattleTapped, FlyoutManager);
    }

    public void SetCallbacks(IDeploymentHudCallbacks callbacks) => _callbacksDelegate = callbacks;
    /// <summary>
    /// Drops the receiver but leaves cards and units alone. The calls to it here are
    /// null-conditional, so later taps on start simply reach nobody.
    /// </summary>
    public void Clear() => _callbacksDelegate = null;

    public void Show(List<IUnitModel> units, int minUnits, int maxUnits, GameModeSpecificUnitDeploymentHudOptions options)
    {
        if (!MemoryGameConfigToggles.disableGameObjectsNotCanvases) EnableCanvas();
        // Must run before the units are registered below. With the old entries still in
        // _allUnitModels, units offered again would be taken for duplicates and removed.
        ClearWidgets();
        // Undoes the lock that HideStartButton leaves behind from the previous battle.
        UpdateDisableInput(false);
        SetHeroWidgetGridValues(options);
        _hideAllFilters = _isAskingAgain = false;
        _logger.Log("UnitDeploymentHud: Showing", LogTopic.BattleSetup, LogLevel.Info);
        TrackGuiShow();
        (_gameModeSpecificOptions, _hasMachinesOfWar) = (options, units.Exists(unit => unit.IsMachineOfWar()));
        SetupUnitInHandPreview();
        _inHand.SetActive(false);
        (_maxUnitsPossible, _minUnitsPossible, _units) = (maxUnits, minUnits, units);
        // Walks over a copy, because removing from the list while enumerating it would throw. Of
        // two units with the same id the first is registered. The loop must come before the cards
        // are built, since IsUnitAllowedForBattle rejects ids that aren't registered yet.
        foreach (var unit in units.ToArray())
        {
            if (_allUnitModels.TryAdd(unit.UnitId, unit)) continue;
            _logger.Log("UnitDeploymentHud: a unit is offered twice", LogTopic.BattleSetup, LogLevel.Error, StackDict.New("unitId", unit.UnitId.ToConfigId()));
            units.Remove(unit);
        }
        // The options must be stored by now: StartsWithMachine reads them, and it also decides
        // which button OnlineButton stands for in the calls below.
        StartMachineOfWarBattleButtonGO.SceneObject.SetActive(StartsWithMachine);
        StartBattleButtonGO.SetActive(!StartsWithMachine);
        OnlineButton.Show(options?.isOnlineOnly == true);
        UpdateStartButtonBusy(false);
        ShowStandardUnitSelection();
        ShowGameModeSpecificUi();
        SceneObject.SetActive(true);
        _initialized = true;
        UpdateButtons();
        ShowHreUi();
        ShowMedalWidget();
        ShowDynamicDifficulty();
    }

    public void UpdateDisableInput(bool disable)
    {
        _logger.Log("UnitDeploymentHud: UpdateDisableInput", LogTopic.BattleSetup, LogLevel.Info, StackDict.New("disable", disable));
        // Just a flag: the buttons keep their look, and the handlers for starting and for bringing
        // the strongest units check it themselves.
        _disabledInput = disable;
    }

    /// <summary>Shows whether the battle is being loaded.</summary>
    public void UpdateStartButtonBusy(bool isBusy) => OnlineButton.SetBusy(isBusy);

    private bool StartsWithMachine => _gameModeSpecificOptions?.supportsMachinesOfWar == true;
    private OnlineOfflineButton OnlineButton => StartsWithMachine ? StartMachineOfWarBattleOnlineButton : StartBattleOnlineButton;

    public void EnableCanvas() => Canvas.Enabled = true;
    public void DisableCanvas() => Canvas.Enabled = false;

    /// <summary>
    /// Looks at the scene object and not at the canvas, so the screen still counts as visible after
    /// DisableCanvas.
    /// </summary>
    public bool IsVisible() => SceneObject.ActiveSelf;
    /// <summary>
    /// Gives a fraction, not a percentage. With a container 270 high, a strip of 40 and a root of
    /// 1080 it is (270 + 20) / 1080, about 0.27.
    /// </summary>
    public float PercentageOfScreenOverlapped() => (ParentContainer.Rect.Height + StripHeight / 2) / Canvas.Root.RectTransform.Rect.Height;

    /// <summary>The share of the screen's height that is covered by the cards and everything above them.</summary>
    internal float GetCoveredBelow()
    {
        // One visible row is enough, and several of them don't add up: RowOverStrip is counted
        // once.
        var isHigh = ObjectivesRow.SceneObject.ActiveSelf || HeroReleaseEventContainer.ActiveSelf || CampaignEventsMedalsWidget.SceneObject.ActiveSelf;
        return ((BattleShape.IsWide ? BattleShape.Margin : BottomOffset) + ParentContainer.Rect.Height + StripTop + (isHigh ? RowOverStrip : 0)) / Canvas.Root.RectTransform.Rect.Height;
    }

    /// <summary>The button at which the player is told why the battle can't start. It is the one that he tapped, since a hidden button has no position.</summary>
    public Transform GetStartMatchButtonFlyoutSource() => OnlineButton.Transform;

    /// <summary>Hides the start button when the battle begins.</summary>
    public void HideStartButton()
    {
        // The lock lasts until Show or UpdateDisableInput(false), so a tap that still arrives can
        // neither start the battle again nor redeploy units.
        UpdateDisableInput(true);
        StartBattleButtonGO.SetActive(false);
        StartMachineOfWarBattleButtonGO.SceneObject.SetActive(false);
    }

    // Tabs: heroes or machines of war

    public void HandleOnSwitchToMachinesOfWarUnitsTapped()
    {
        // Matches only options that exist and rule machines out. Without options the switch goes
        // ahead.
        if (_gameModeSpecificOptions is { supportsMachinesOfWar: false }) return;
        // Has to precede the new cards: ShowDeployableUnits only adds, so old cards would stay on
        // screen next to the new ones.
        PrepareForStandardUnitMachineOfWarSelectionSwitch();
        ShowDeployableUnits(GetSortedAndFilteredUnits(_units, Filter_OnlyMachinesOfWar));
        _isMachinesOfWarSelection = true;
        RefreshPlacedUnitWidgetsEffects();
        // Judged by what was offered, not by what is allowed. If the battle forbids the machines
        // that the player has, their cards appear and the notice stays hidden.
        NoMachinesOfWarContainer.SetActive(!_hasMachinesOfWar);
        UpdateTabs();
    }

    public void HandleOnSwitchToStandardUnitsTapped()
    {
        PrepareForStandardUnitMachineOfWarSelectionSwitch();
        ShowStandardUnitSelection();
        RefreshPlacedUnitWidgetsEffects();
    }

    public void EmptySpawnPointTapped()
    {
        // The check spares a rebuild of all cards, and the loss of the selection, when the right
        // tab is already open.
        if (_isMachinesOfWarSelection) HandleOnSwitchToStandardUnitsTapped();
    }

    public void EmptyMachineOfWarPlatformTapped()
    {
        if (!_isMachinesOfWarSelection) HandleOnSwitchToMachinesOfWarUnitsTapped();
    }

    protected override void OnCreated()
    {
        Build();
        // A screen that has already been through Show stays visible; one that hasn't is hidden
        // until then.
        if (!_initialized) SceneObject.SetActive(false);
    }

    private static bool Filter_ExcludeMachinesOfWar(IUnitModel unit) => !unit.GetProperties().IsMachineOfWar;
    private static bool Filter_OnlyMachinesOfWar(IUnitModel unit) => unit.GetProperties().IsMachineOfWar;

    private void ShowStandardUnitSelection()
    {
        // Adds cards without removing any, so callers must have cleared the old ones, as Show and
        // the tab switch do.
        ShowDeployableUnits(GetSortedAndFilteredUnits(_units, Filter_ExcludeMachinesOfWar));
        NoMachinesOfWarContainer.SetActive(false);
        _isMachinesOfWarSelection = false;
        UpdateTabs();
    }

    private void PrepareForStandardUnitMachineOfWarSelectionSwitch()
    {
        // Only the state of the tab is reset here. _allUnitModels and _currentlyPlacedUnits stay
        // untouched, so the units on the board survive a switch.
        EmptyHand();
        foreach (var widget in _unitWidgets.Values) widget.ReturnToPool();
        _unitWidgets.Clear();
        _unitModels.Clear();
        SetCurrentlySelectedUnit(null);
    }

    private void SwitchTab()
    {
        if (_isMachinesOfWarSelection) HandleOnSwitchToStandardUnitsTapped();
        else HandleOnSwitchToMachinesOfWarUnitsTapped();
    }

    private void ClearWidgets()
    {
        // The cards must go back to the pool before the dictionary is cleared, as it holds the
        // references needed to return them.
        foreach (var widget in _unitWidgets.Values) widget.ReturnToPool();
        _unitWidgets.Clear();
        _unitModels.Clear();
        _allUnitModels.Clear();
        _currentlyPlacedUnits.Clear();
        _filteringObjectives.Clear();
        (_specialObjectives, _currentlySelectedUnit) = (null, null);
    }

    // Order of the cards

    private IEnumerable<IUnitModel> GetSortedAndFilteredUnits(List<IUnitModel> units, Predicate<IUnitModel> filter)
    {
        // Sorts the shared list and not just the result. FindAll keeps the order, and
        // ChooseStrongest later relies on it when it takes units from the front.
        SortUnitsInPlace(units);
        return units.FindAll(filter);
    }

    /// <summary>Puts units of the event and required ones first, then those that fit the filters, then the strongest. A hero and its borrowed copy stand together.</summary>
    private void SortUnitsInPlace(List<IUnitModel> units)
    {
        // Worked out once per unit before sorting, so that the sort needs only a lookup.
        HashSet<IUnitModel> fitting = [.. units.Where(DoesUnitSatisfyAllFilters)];
        var (options, required) = (_gameModeSpecificOptions, _gameModeSpecificOptions?.GetRequiredUnits());
        // Each key decides only between units that are equal in the keys before it: a required
        // unit with power 100 stands before an optional one with 900. The result is a finished
        // array, because a lazy query would find the list already emptied by Clear.
        IUnitModel[] sorted =
        [
            .. units.OrderBy(unit => options?.linearHeroEvent is { } hero && unit.Id == hero.HeroId ? 0 : 1)
                .ThenBy(unit => options?.survival is { } survival && unit.Id == survival.HeroId ? 0 : 1)
                .ThenBy(unit => required?.Contains(unit.Id) == true ? 0 : 1).ThenBy(unit => fitting.Contains(unit) ? 0 : 1).ThenByDescending(GetPowerOnCard),
        ];
        units.Clear();
        // Groups come in the order of their first member. From A with 900, B with 700 and a second
        // A with 500 the list becomes A, A, B.
        foreach (var copies in sorted.GroupBy(unit => unit.Id)) units.AddRange(copies);
    }

    // The allowed units

    private bool IsUnitAllowedForBattle(UnitConfigId key)
    {
        // An id that wasn't offered in this battle is never allowed.
        if (!_allUnitModels.TryGetValue(key, out var unit)) return false;
        if (_gameModeSpecificOptions is not { } options) return true;
        var id = unit.Id;
        // A restriction that isn't set yields null, and null != false is true, so it lets the unit
        // pass. For exhausted units the test is reversed: only a hit in the list forbids. A unit
        // without a health record passes, one with 0 health left doesn't.
        return options.GetCampaignBattleRestrictions()?.IsUnitAllowed(unit) != false && options.campaignEvent?.Restrictions?.IsUnitAllowed(unit) != false
            && options.wavesRestrictions?.AllowedUnitIds.Contains(id) != false && options.TreasureBeachRestrictions?.AllowedUnitIds.Contains(id) != false
            && options.linearHeroEvent?.AllowedUnitIds?.Contains(id) != false && options.legendaryEvent?.AllowedUnitIds?.Contains(id) != false
            && options.survival?.AllowedUnitIds?.Contains(id) != false && options.guildWars?.ExhaustedUnits?.Contains(id) != true
            && GetHealth(id) is not { RemainingHealth: < 1 } && !IsUnitBorrowedWithoutEffect(unit);
    }

    /// <summary>Whether the borrowed copy of a unit is useless, because the player's own one is at least as strong.</summary>
    private bool IsUnitBorrowedWithoutEffect(IUnitModel unit) =>
        _gameModeSpecificOptions?.campaignEvent != null && unit.UnitId.IsBorrowed
        && _units.Find(other => other.UnitId.PureId == unit.UnitId.PureId && !other.UnitId.IsBorrowed) is { } own && own.GetPower() >= unit.GetPower();

    /// <summary>
    /// Null means that health isn't tracked for this unit, either because there is no such event or
    /// because it has no entry. That differs from a record with 0 health.
    /// </summary>
    private UnitModelWithHealth? GetHealth(string unitId) => _gameModeSpecificOptions?.machinesOfWarEvent?.UnitsHealth?.GetValueOrDefault(unitId);

    // Cards

    private void ShowDeployableUnits(IEnumerable<IUnitModel> units)
    {
        var options = _gameModeSpecificOptions;
        foreach (var listed in units)
        {
            // Registered under the listed id even when no card follows, which is the case without
            // options.
            _unitModels[listed.UnitId] = listed;
            if (options == null) continue;
            // UpdateUnitWidgetEffect looks up card and model with one key. The model returned here
            // must therefore carry the same id as the listed one, or its card gets no highlight.
            var (unit, isCapped) = GetUnitToShow(listed);
            var (key, hasNoEffect) = (unit.UnitId, IsUnitBorrowedWithoutEffect(unit));
            var isAllowed = IsUnitAllowedForBattle(key);
            // Being forbidden outweighs being borrowed, so a borrowed unit that isn't allowed goes
            // to HeroWidgetGrid2.
            var grid = !isAllowed ? HeroWidgetGrid2 : key.IsBorrowed ? BorrowableHeroWidgetGrid : HeroWidgetGrid;
            var widget = _widgetPool.GetInstance(GuiId, HeroWidgetTemplate, grid.Transform);
            // Moves the card to the end of its grid, so that the cards follow the sorted units
            // even if the pool hands out one that had another place.
            widget.Transform.SiblingIndex = int.MaxValue;
            var enhancements = options.machinesOfWarEvent?.UnitEnhancements?.GetValueOrDefault(unit.Id);
            if (GetHealth(unit.Id) is { } health)
                widget.LoadWithHealth(unit, health.MaxHealth, health.RemainingHealth, HandleOnUnitTapped, ButtonSoundGlobalConfigType.General, default, enhancements);
            else widget.Load(unit, HandleOnUnitTapped, mowEnhancements: enhancements);
            // Units with tracked health are exempt. One with 0 health is not allowed and goes to
            // HeroWidgetGrid2, but its card shows the health instead of being marked unavailable.
            var isUnavailable = (hasNoEffect || !isAllowed) && GetHealth(unit.Id) == null;
            widget.SetSpecialEventMarkerVisibility(options.linearHeroEvent is { } hero && unit.Id == hero.HeroId);
            widget.SetSpecialCampaignMarkerVisibility(options.IsUnitRequired(unit.Id) && !isUnavailable);
            widget.SetBorrowedEffectVisibility(key.IsBorrowed);
            widget.SetUnitCappedMarkerVisibility(isAllowed && isCapped);
            _unitWidgets[key] = widget;
            if (isUnavailable) widget.SetUnavailable();
        }
        HeroWidgetGrid.SceneObject.SetActive(true);
        // Inactive children don't count, so a grid that holds nothing but inactive cards is
        // hidden.
        foreach (var grid in (GridLayout[])[HeroWidgetGrid2, BorrowableHeroWidgetGrid]) grid.SceneObject.SetActive(grid.Transform.Any(card => card.SceneObject.ActiveSelf));
    }

    /// <summary>
    /// The check is needed because GetUnitToShow reads the options without testing them for null.
    /// </summary>
    private int GetPowerOnCard(IUnitModel unit) => (_gameModeSpecificOptions == null ? unit : GetUnitToShow(unit).Unit).GetPower();

    /// <summary>The unit as the card shows it, and whether the battle limits its strength.</summary>
    private (IUnitModel Unit, bool IsCapped) GetUnitToShow(IUnitModel unit)
    {
        var options = _gameModeSpecificOptions;
        // The first matching case wins, so the order matters. Here the list holds the unlimited
        // version: the given unit is shown as it is and counts as capped if the rarities differ.
        if (options!.guildWars?.UncappedUnits?.GetValueOrDefault(unit.Id) is { } uncapped) return (unit, uncapped.GetRarity() != unit.GetRarity());
        // Comes before the capped units, so a leader who is also listed there is shown as the
        // leader and without the marker.
        if (options.survival?.HeroAtStart is { } leader && leader.Id == unit.Id) return (leader, false);
        if (options.survival?.CappedUnits?.GetValueOrDefault(unit.Id) is { } capped) return (capped, true);
        if (options.campaignEvent?.CappedUnitIds?.Contains(unit.Id) == true) return (unit, true);
        return (unit, options.machinesOfWarEvent?.UncappedUnits?.GetValueOrDefault(unit.Id) is { } machine && machine.GetRarity() != unit.GetRarity());
    }

    private void UpdateUnitWidgetEffect(UnitConfigId key)
    {
        // Ids from the other tab have no card at the moment and are skipped.
        if (!_unitWidgets.TryGetValue(key, out var widget) || !_unitModels.TryGetValue(key, out var unit)) return;
        var isPlaced = _currentlyPlacedUnits.Contains(key);
        widget.SetSelectionVisibility(
            _currentlySelectedUnit == key || isPlaced, _unitProgression.IsMachineOfWar(key.PureId) ? KalnVisuals.MachinesOfWarSelectionHighlightColor() : null);
        // A placed unit keeps its look when the filters change, so that it doesn't appear
        // unavailable while it stands on the board.
        if (!isPlaced) widget.SetAvailability(IsUnitAllowedForBattle(key) && DoesUnitSatisfyAllFilters(unit));
    }

    private void UpdateUnitWidgetEffects()
    {
        foreach (var key in _unitModels.Keys) UpdateUnitWidgetEffect(key);
    }

    // The start

    public void HandleOnStartBattleTapped(bool success)
    {
        if (!success || _disabledInput) return;
        _logger.Log("UnitDeploymentHud: HandleOnStartBattleTapped", LogTopic.BattleSetup, LogLevel.Info);
        // Asks whenever an allowed hero could still take a free place, not just below half. With a
        // minimum of 1 and a maximum of 5, 4 heroes lead to the question and 5 start at once. Too
        // few heroes don't lead to it either: that attempt goes on to StartBattle, so the callback
        // must handle it.
        if (IsSomebodyLeftBehind && !(_isAskingAgain && _asked.IsRead))
        {
            // Without this, OnLateFrame would take the release of this very tap for a cancellation
            // and withdraw the question in the same frame.
            _wasStartTappedThisFrame = true;
            AskAgain(true);
            return;
        }
        // Keeps the order of placement and leaves out machines of war.
        _callbacksDelegate?.StartBattle(_currentlyPlacedUnits.FindAll(key => !_allUnitModels[key].IsMachineOfWar()).ConvertAll(key => key.ToConfigId()));
    }

    /// <summary>Whether there is room for another allowed hero.</summary>
    public bool IsSomebodyLeftBehind => Fighting is var fighting && fighting.Count(key => !_allUnitModels[key].IsMachineOfWar()) is var heroes
        && heroes >= Math.Max(1, _minUnitsPossible) && heroes < _maxUnitsPossible
        && _allUnitModels.Any(unit => !unit.Value.IsMachineOfWar() && !fighting.Exists(key => key.PureId == unit.Key.PureId) && IsUnitAllowedForBattle(unit.Key));

    /// <summary>Whether no hero stands on the board although one is allowed.</summary>
    public bool CanBringStrongest => _gameModeSpecificOptions?.ShowRemoveAllHeroesButton != false && !HasHero(Fighting) && HasHero(ChooseStrongest());

    /// <summary>
    /// A machine of war alone doesn't count as a hero.
    /// </summary>
    private bool HasHero(List<UnitConfigId> chosen) => chosen.Exists(key => !_allUnitModels[key].IsMachineOfWar());

    /// <summary>
    /// The units that are placed by one tap: the first ones on the cards, as many as allowed, and a machine of war if the player hasn't chosen one. Borrowed heroes cost a medal, so they are left out.
    /// </summary>
    private List<UnitConfigId> ChooseStrongest()
    {
        // The order comes from SortUnitsInPlace. Filters only move units back in it, so one that
        // doesn't fit them can still be chosen if there is room.
        var free = _units.FindAll(unit => !unit.UnitId.IsBorrowed && IsUnitAllowedForBattle(unit.UnitId));
        var lacksMachine = _gameModeSpecificOptions?.supportsMachinesOfWar == true && !Fighting.Exists(key => _allUnitModels[key].IsMachineOfWar());
        return
        [
            .. free.Where(unit => !unit.IsMachineOfWar()).Take(_maxUnitsPossible).Select(unit => unit.UnitId),
            .. free.Where(unit => unit.IsMachineOfWar() && lacksMachine).Take(1).Select(unit => unit.UnitId),
        ];
    }

    private void BringStrongest()
    {
        if (_disabledInput) return;
        var chosen = ChooseStrongest().ConvertAll(key => _allUnitModels[key]);
        // The second argument is null if a machine already stands on the board or none can be
        // chosen, so Deploy must accept that.
        _callbacksDelegate?.Deploy([.. chosen.Where(unit => !unit.IsMachineOfWar()).Select(unit => unit.UnitId.ToConfigId())], chosen.Find(unit => unit.IsMachineOfWar())?.UnitId.ToConfigId());
    }

    /// <summary>Asks the player before he starts with less than half of the possible heroes. As at the end of a turn, a release anywhere else cancels the first tap.</summary>
    private void AskAgain(bool isAsking)
    {
        // Tapping again while the question is open leaves _asked as it was, so impatient taps
        // don't postpone the moment when it counts as read.
        if (_isAskingAgain == isAsking) return;
        (_isAskingAgain, _asked) = (isAsking, Appearance.Now);
        UpdateButtons();
    }

    protected override void OnLateFrame()
    {
        if (_isAskingAgain && !_wasStartTappedThisFrame && Devices.Fingers.Any(finger => finger.Id != Finger.MiddleButton && finger.Phase == TouchPhase.Ended)) AskAgain(false);
        // Reset every frame, so the exemption covers only the frame of the tap itself.
        _wasStartTappedThisFrame = false;
    }

    private void UpdateButtons()
    {
        var hasRemoveAll = _gameModeSpecificOptions?.ShowRemoveAllHeroesButton != false;
        var fighting = Fighting;
        var machines = fighting.Count(key => _allUnitModels[key].IsMachineOfWar());
        // Limits apply to heroes alone: 5 fighting units with 1 machine among them are 4 heroes.
        var heroes = fighting.Count - machines;
        RemoveAllHeroesButton.SceneObject.SetActive(hasRemoveAll);
        if (hasRemoveAll) SetRemoveAllActive(heroes > 0);
        // The plain button knows three states: 0 for too few heroes, 1 for enough with room left,
        // 2 for full. With limits of 2 and 5, 1 hero gives 0, 3 give 1 and 5 give 2.
        if (StartsWithMachine) StartMachineOfWarBattleButtonGO.Show(heroes, _minUnitsPossible, _maxUnitsPossible, machines > 0);
        else SetStartState(heroes < _minUnitsPossible ? 0 : heroes >= _maxUnitsPossible ? 2 : 1, heroes);
        AskInButton(heroes);
    }

    // Power and difficulty

    private void ShowDynamicDifficulty()
    {
        var isKnown = _gameModeSpecificOptions?.enemyPower != null;
        foreach (var it in (SceneObject[])[DifficultyParent, EnemyPowerContainer, PlayerPowerContainer]) it.SetActive(isKnown);
        TryUpdateDifficultyIndicator();
    }

    private void TryUpdateDifficultyIndicator()
    {
        // Also protects GetDifficultyIndex, which throws if neither a campaign nor the enemy's
        // power is known.
        if (_gameModeSpecificOptions?.enemyPower is not { } enemyPower) return;
        EnemyPower.SetRawText(enemyPower);
        PlayerPower.SetRawText(GetPlayerPower());
        // The index selects both the text and the indicator, so every possible value needs a term
        // with that ending and an entry in DifficultyIndicators.
        var difficulty = GetDifficultyIndex();
        DifficultyDescription.Term = "UI/BattlePreviewPopup_Difficulty_" + difficulty;
        for (var i = 0; i < DifficultyIndicators.Length; i++) DifficultyIndicators[i].SetActive(i == difficulty);
    }

    /// <summary>The best allowed hero who is clearly stronger than one on the board that could be replaced; null without one. Borrowed heroes cost a medal, so they are left out.</summary>
    public string? StrongerWaiting =>
        Fighting is var fighting && fighting.FindAll(key => !_allUnitModels[key].IsMachineOfWar() && _gameModeSpecificOptions?.IsUnitRequired(key.PureId) != true) is { Count: > 0 } heroes
        && heroes.Min(key => GetPowerOnCard(_allUnitModels[key])) is var least
            ? _allUnitModels.Where(unit => !fighting.Exists(key => key.PureId == unit.Key.PureId) && !unit.Key.IsBorrowed && !unit.Value.IsMachineOfWar() && GetPowerOnCard(unit.Value) > least * ClearlyStronger
                && IsUnitAllowedForBattle(unit.Key) && KeepsObjectives(unit.Value)).OrderByDescending(unit => GetPowerOnCard(unit.Value)).Select(unit => unit.Key.PureId).FirstOrDefault()
            : null;

    /// <summary>The ratio of power from which a hero counts as clearly stronger. Below it the abilities matter more.</summary>
    private const float ClearlyStronger = 1.2f;

    /// <summary>
    /// Machines of war count too, and an empty board gives 0. It uses the power of the offered
    /// models, which can differ from GetPowerOnCard where the card shows a capped version.
    /// </summary>
    private int GetPlayerPower() => Fighting.Sum(key => _allUnitModels[key].GetPower());

    /// <summary>
    /// A campaign with progression judges by the location and the chosen units, and takes
    /// precedence over the comparison of powers. In that comparison the enemy's power is weighed
    /// first if the enemies are heroes.
    /// </summary>
    private int GetDifficultyIndex() =>
        _gameModeSpecificOptions?.campaign is { campaignProgression: { } progression, locationIndex: var location }
            ? progression.GetDifficultyIndex(location, Fighting.ConvertAll(key => key.PureId))
        : _gameModeSpecificOptions?.enemyPower is { } enemyPower ? _unitProgression.GetDifficultyIndexForPower(_gameModeSpecificOptions.AreEnemiesHeroes ? IUnitProgressionExtensions.WeighHeroes(enemyPower) : enemyPower, GetPlayerPower())
        : throw new InvalidOperationException("Cannot calculate difficulty index");

    // Events

    private void ShowHreUi()
    {
        var heroReleaseEvent = _gameModeSpecificOptions?.heroReleaseEvent;
        // Set before the return, so that the emblem of an earlier battle disappears when this one
        // has no such event.
        HeroReleaseEventContainer.SetActive(heroReleaseEvent != null);
        if (heroReleaseEvent == null) return;
        HeroReleaseEventEmblem.Show(heroReleaseEvent.FactionId);
        HeroReleaseBanner.Color = KalnVisuals.FactionColor(heroReleaseEvent.FactionId).Secondary;
    }

    private void ShowMedalWidget()
    {
        // The data is computed from the units placed at the time of the call, so it has to be
        // called again to reflect a change on the board.
        if (_gameModeSpecificOptions?.campaignEvent?.GetMedalWidgetData is { } getData) CampaignEventsMedalsWidget.Show(getData(CurrentlyPlacedUnitModels()));
    }
}
