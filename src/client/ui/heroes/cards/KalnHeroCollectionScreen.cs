using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnHeroCollectionScreen> heroCollection => field ??= navigation.CreateMenu<KalnHeroCollectionScreen>(it => it.Init(Player, _heroCollection));

    /// <summary>Kept here because the screen is destroyed with its scene.</summary>
    private readonly KalnHeroCollectionScreen.State _heroCollection = new();

    /// <summary>The hero that was unlocked last, to which the collection scrolls at its next visit.</summary>
    internal IUnitModel? GreetedHero { get; set; }
}

/// <summary>The collection with all heroes and machines of war, including locked ones: sorted by power or by faction, or only those that can be improved.</summary>
[Route(ScreenType.HeroCollection)]
public sealed class KalnHeroCollectionScreen : PageScreen, IOpensAt<HeroPlace>
{
    public enum SortMode { None = 0, ByPower = 1, ByFaction = 2 }
    public enum GuiElementId { Screen = 0, Portrait = 1 }

    public sealed class State { public Vector2? LastScrollRectPosition; }

    internal const string KALN_HERO_COLLECTION_SORT_MODE_KEY = "kaln.herocollection.sortmode";
    internal const string SearchField = "Search";
    internal const float CardWidth = 245, CardHeight = CardWidth * WrappedHeroWidget.Shape;
    private const int Ready = 2, MinFactionCharacters = 5;

    private UserProgression _player = null!;
    private State _state = null!;
    private UI_Tabs _sorting = null!;
    private Button _items = null!;
    private EnterElderShopButton _elderShop = null!;
    private InputField _search = null!;
    private SceneObject _cheats = null!;
    private ScrollRect _scroll = null!;
    private TextLabel _nobody = null!, _lacking = null!, _books = null!;
    private WidgetList<KalnHeroCollectionFaction> _sections = null!;
    private PageStage _stage = null!;
    private TextLabel _chosenName = null!, _chosenTitle = null!;
    private Button _open = null!;
    private Image _ground = null!;
    private SortMode _forcedSortModeOnNextShow;

    private readonly Dictionary<string, HeroWidgetData> _cards = [];
    private readonly Dictionary<string, RectTransform> _groups = [];

    /// <summary>The unit on the stage of a wide window.</summary>
    private IUnitModel? _chosen;

    /// <summary>The shown units in their order, through which the player can go on their pages.</summary>
    private List<IUnitModel> _sortedUnits = [];

    protected override string Title => "UI/Tabs_Heroes";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithEnergy;

    public void Init(UserProgression player, State state) => (_player, _state) = (player, state);

    /// <summary>The way of sorting that the player chose last, also before a restart.</summary>
    public SortMode GetExpectedSortMode() => Enum.TryParse(Preferences.Get(KALN_HERO_COLLECTION_SORT_MODE_KEY), out SortMode mode) && Enum.IsDefined(mode) && mode != SortMode.None ? mode : SortMode.ByFaction;

    public void SwitchSortMode(SortMode sortMode)
    {
        Preferences.Set(KALN_HERO_COLLECTION_SORT_MODE_KEY, $"{sortMode}");
        _sorting.SetActiveTab(sortMode == SortMode.ByFaction ? 1 : 0);
    }

    /// <summary>Sorts by faction, as tutorials expect it.</summary>
    public void PrepareForTutorial() => _forcedSortModeOnNextShow = SortMode.ByFaction;

    /// <summary>Called before the page is shown.</summary>
    public void OpenAt(HeroPlace place) => _opening = place.UnitId;
    private string? _opening;

    public override void Show()
    {
        if (_forcedSortModeOnNextShow != SortMode.None) SwitchSortMode(_forcedSortModeOnNextShow);
        _forcedSortModeOnNextShow = SortMode.None;
        Vector2? shown = IsHidden() ? null : _scroll.NormalizedPosition;
        _search.SetSilently("");
        // During a tutorial the list does not scroll to the new hero.
        var greeted = Menus.TutorialStarter?.IsAnyTutorialActive() == true ? null : Menus.GreetedHero;
        Menus.GreetedHero = null;
        _chosen = greeted ?? _chosen;
        base.Show();
        Canvas.LayoutAll();
        _scroll.NormalizedPosition = shown ?? _state.LastScrollRectPosition ?? Vector2.One;
        // Choosing the tab again scrolls to the top.
        if (greeted != null && _groups.TryGetValue(greeted.Id, out var group)) _scroll.ScrollVerticallyToAnimated(group);
        else if (shown != null) _scroll.ScrollVerticallyToNormalizedPositionAnimated(1);
        if (_opening is { } unitId) SelectUnit(unitId);
        else if (_player.WelcomeBackProgression.GetCharacterScreenTutorialId() is { Length: > 0 } tutorial && !_player.FeatureUnlocker.HasSeenTutorial(tutorial)) Menus.TutorialStarter?.TryStartTutorial(tutorial);
        _opening = null;
    }

    public void SelectUnit(string unitId)
    {
        // The list of heroes that can be improved may not contain the hero, so that another one is chosen.
        if (!_sortedUnits.Exists(unit => unit.Id == unitId)) _sorting.SetActiveTab(GetExpectedSortMode() == SortMode.ByFaction ? 1 : 0);
        if (_sortedUnits.Find(unit => unit.Id == unitId) is { } unit) SelectUnit(unit);
    }

    public void SelectUnit(IUnitModel unit)
    {
        // The unit on the stage may not be in the list any more, when nothing can be improved.
        var place = _sortedUnits.FindIndex(it => it.Id == unit.Id);
        if (place < 0) Menus.navigation.ToHeroDetails([unit], 0);
        else Menus.navigation.ToHeroDetails(_sortedUnits, place);
    }

    protected override bool IsStageForWideWindows => true;
    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void Build()
    {
        Parts.Shade("down", "night/80", Head, -200, -PageLayout.Edge, -PageLayout.Width - 100, 620);
        _ground = Parts.Shade("right", "night/92", Body, -160, -PageLayout.Edge, -PageLayout.Edge, -PageLayout.Above);
        _chosenName = Parts.Rim(Text("", "display", Head, Align.LowerLeft, 10, 190, 700, 110), 5);
        _chosenTitle = Parts.Rim(Text("", "body", Head, Align.LowerLeft, 12, 146, 700, 44));
        _chosenTitle.Color = Engine.Views.Theme.Color("gold+30");
        _open = At(Act("UI/HeroCollection_Open", "button.primary", Head, () => SelectUnit(_chosen!)), Align.LowerLeft, 8, 20, 400, 112).Breathe();
        var row = Row(Body, 12);
        _sorting = UI_Tabs.Create(row, HandleOnSortModeChosen, "UI/SortMode_ByPower", "UI/SortMode_ByFaction", "UI/HeroCollection_Ready");
        _sorting.Grow();
        _items = Act("UI/Home_Inventory", "button", row, HandleOnInventoryButtonTapped, "box").TellWhyNot(WhyNoInventory);
        _elderShop = EnterElderShopButton.Create(row, _player, ViewCommandExecutor, TooltipManager);
        var cheats = Row(Body, 12);
        _cheats = cheats.SceneObject;
        _search = Shape.New<InputField>(SearchField, "input", cheats).Hint("Search").Grow();
        Act("Raise heroes", "button", cheats, Cheat_OpenUnitMenu);
        _search.Changed.Add(_ => Refresh());
        var list = Scroll(Body, PageLayout.Width, 20);
        // Dots reach out of the first cards and of those at the right edge.
        list.Padding = new(0, 16, 18, 18);
        _scroll = list.GetInParents<ScrollRect>(true)!;
        _nobody = Text("UI/HeroCollection_NobodyReady", "body.center", list);
        _lacking = Text("", "caption.center", list);
        _books = Text("UI/HeroCollection_Books", "caption.center", list);
        _sections = new(this, list);
        if (GetExpectedSortMode() == SortMode.ByFaction) _sorting.SetActiveTab(1);
    }

    protected override void Fill()
    {
        var units = _player.UnitProgression.GetAllUnitsForCollectionScreen();
        var improvements = _player.ImprovementCalculator;
        _elderShop.ShowOrHide();
        _items.Style(_player.FeatureUnlocker.HasUnlockedInventory() ? "button" : "button.off");
        List<IUnitModel> ready = [.. units.Where(unit => unit.IsPendingUnlock() || !unit.IsLocked() && improvements.GetForUnit(unit.Id).Level == ImprovementLevel.Green)];
        // The number is the same as on the menu's tab. The merchant's button has a dot of its own.
        var waiting = improvements.GetForAllUnits();
        _sorting.Count(Ready, Math.Max(ready.Count > 0 ? 1 : 0, waiting.Level == ImprovementLevel.Green ? waiting.amount : 0));
        // Developers can search by ids, as they have all heroes.
        var canSearch = Menus.Settings.IsCheatModeEnabled();
        _cheats.SetActive(canSearch);
        if (canSearch) (units, ready) = (units.FindAll(IsSearched), ready.FindAll(IsSearched));
        _sortedUnits = [];
        _cards.Clear();
        _groups.Clear();
        if (_sorting.CurrentTab == Ready) ShowByPower(ready);
        else if (_sorting.CurrentTab == 1) ShowByFaction(units);
        else ShowByPower(units);
        // The number on the menu's tab is dark then; the text explains it.
        var isLacking = waiting is { Level: ImprovementLevel.Yellow, amount: > 0 };
        if (isLacking)
        {
            foreach (var label in (ReadOnlySpan<TextLabel>)[_nobody, _lacking]) label.Say(text => text.Show("UI/Tabs_Lacking_HeroCollection", ("AMOUNT", waiting.amount)));
        }
        else _nobody.Say("UI/HeroCollection_NobodyReady");
        _lacking.SceneObject.SetActive(isLacking && _sortedUnits.Count > 0);
        _nobody.SceneObject.SetActive(_sortedUnits.Count == 0 && _search.Text == "");
        // The hint at the books is only needed when nothing else can be improved: otherwise players come to the heroes' pages anyway.
        _books.SceneObject.SetActive((isLacking || _nobody.SceneObject.ActiveSelf) && HasBooksToRead(_player));
        _ground.SceneObject.SetActive(HasStage);
        if (HasStage && (_sortedUnits.Find(unit => unit.Id == _chosen?.Id) ?? _sortedUnits.FirstOrDefault()) is { } first) Choose(first);
    }

    /// <summary>Whether there are books that a hero could read. They are not counted on the menu's tab.</summary>
    internal static bool HasBooksToRead(UserProgression player)
    {
        var units = player.UnitProgression.GetUnlockedUnits();
        return player.consumablesProgression.GetAllXpBooks().Exists(book => units.Exists(unit => unit.CanXpBookBeConsumed(book.Id) == OperationRequirements.Ready));
    }

    protected override void HideInternal()
    {
        // The position is only kept for a list that scrolls: a short one counts as scrolled to its end.
        if (!IsHidden()) _state.LastScrollRectPosition = _scroll.Content.Rect.Height > _scroll.Viewport.Rect.Height ? _scroll.NormalizedPosition : null;
        base.HideInternal();
    }

    /// <summary>Compares two units: unlocked ones come first, sorted by power, then the others in their usual order.</summary>
    internal static int CompareByPower(IUnitModel a, IUnitModel b) =>
        a.IsLocked() != b.IsLocked() ? a.IsLocked().CompareTo(b.IsLocked()) : a.IsLocked() ? a.GetIndex().CompareTo(b.GetIndex()) : b.GetPower().CompareTo(a.GetPower());

    private void ShowByPower(List<IUnitModel> units)
    {
        var sorted = units.Order(Comparer<IUnitModel>.Create(CompareByPower)).ToList();
        var (there, missing) = (sorted.FindAll(unit => !unit.IsLocked()), sorted.FindAll(unit => unit.IsLocked()));
        if (there.Count > 0) Add(there).Show(there, MakeCard);
        if (missing.Count > 0) Add(missing).Show(missing, MakeCard, "UI/HeroCollection_Missing");
        _sortedUnits = sorted;
    }

    /// <summary>Shows the units by faction, those with the most heroes first. Each faction's machines of war follow its heroes.</summary>
    private void ShowByFaction(List<IUnitModel> units)
    {
        foreach (var faction in units.OrderBy(unit => unit.IsMachineOfWar()).GroupBy(unit => unit.GetProperties().FactionId ?? "").OrderByDescending(faction => faction.Count(unit => !unit.IsLocked())))
        {
            List<IUnitModel> members = [.. faction];
            var heroes = members.Count(unit => !unit.IsMachineOfWar());
            var strangers = _search.Text == "" && heroes > 0 ? Math.Max(0, MinFactionCharacters - heroes) : 0;
            Add(members).Load(faction.Key, members, MakeCard, _player.UnitProgression.IsFactionUnlocked(faction.Key), strangers, HandleOnEmptyPortraitTapped);
            _sortedUnits.AddRange(members);
        }
    }

    private bool IsSearched(IUnitModel unit) => unit.Id.Contains(_search.Text, StringComparison.OrdinalIgnoreCase)
        || Terms.TryGet(KalnLocalization.Units.UnitShortNameTerm(unit.Id), out var name) && name.Contains(_search.Text, StringComparison.OrdinalIgnoreCase);

    private KalnHeroCollectionFaction Add(List<IUnitModel> units)
    {
        var group = _sections.Add();
        foreach (var unit in units) _groups[unit.Id] = group.RectTransform;
        return group;
    }

    private void HandleOnSortModeChosen(int tab)
    {
        if (tab != Ready) Preferences.Set(KALN_HERO_COLLECTION_SORT_MODE_KEY, $"{(tab == 1 ? SortMode.ByFaction : SortMode.ByPower)}");
        if (IsHidden()) return;
        _search.SetSilently("");
        Refresh();
        _scroll.NormalizedPosition = Vector2.One;
    }

    private HeroWidgetData MakeCard(IUnitModel unit) => _cards[unit.Id] = new()
    {
        unitModel = unit, onHeroTapped = HandleOnHeroPortraitTapped, buttonSoundType = ButtonSoundGlobalConfigType.General, showGreenDot = true, showUnlockProgressBar = true,
        considerEventShards = true, onRested = HasStage ? Choose : null,
    };

    private void HandleOnHeroPortraitTapped(HeroWidgetData data, IUnitModel unit)
    {
        TrackPortrait();
        // The chosen unit stands on the stage when the player comes back.
        _chosen = unit;
        SelectUnit(unit);
    }

    /// <summary>Explains an empty place, whose hero is not known yet.</summary>
    private void HandleOnEmptyPortraitTapped(HeroWidgetData data, IUnitModel unit)
    {
        TrackPortrait();
        FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, data.Widget!.SceneObject);
    }

    private void TrackPortrait() => Menus.Tracking.GuiInteraction(GuiId, GuiElementId.Portrait, TrackingActionTypeId.GuiIsInteractedWith);

    /// <summary>Opens the page of any unit, even a locked one. For automatic players that test the game.</summary>
    public void Debug_TapRandomHeroPortrait()
    {
        var unit = _sortedUnits[Rng.Range(0, _sortedUnits.Count)];
        HandleOnHeroPortraitTapped(_cards[unit.Id], unit);
    }

    private void Cheat_OpenUnitMenu() => Menus.debugSettingsMenu.Get()!.Show<DebugUnitMenu>();

    private void Choose(IUnitModel unit)
    {
        if (_chosen != null) _cards.GetValueOrDefault(_chosen.Id)?.SetSelectionVisibility(false);
        _chosen = unit;
        _cards[unit.Id].SetSelectionVisibility(true);
        // An announced unit is not shown, just as on its card.
        var isAnnounced = unit.GetLockedType() == UnitLockedType.ComingSoon;
        _stage.Show(isAnnounced ? [] : [(unit.Id, false)]);
        _chosenName.Say(isAnnounced ? "UI/ComingSoon" : KalnLocalization.Units.UnitShortNameTerm(unit.Id));
        _chosenTitle.Say(isAnnounced ? "" : KalnLocalization.Units.UnitTitleTerm(unit.Id));
        _open.GetInChildren<TextLabel>()[0].Say(CanGrow(unit) ? "UI/HeroCollection_Open" : "UI/HeroCollection_Look");
    }

    private bool CanGrow(IUnitModel unit) => !unit.IsLocked() && (unit.GetCurrentProgressionLevel() < unit.GetNextProgressionLevel() || unit.GetXp().HasNextLevel || !unit.IsMaxRank()
        || unit.CanAbilityBeUpgraded(true) != OperationRequirements.Used || unit.CanAbilityBeUpgraded(false) != OperationRequirements.Used
        || _player.ImprovementCalculator.GetForUnit(unit.Id).Level == ImprovementLevel.Green);

    private void HandleOnInventoryButtonTapped()
    {
        if (WhyNoInventory() is { } reason) FlyoutManager.ShowGenericMessage(reason, _items.SceneObject);
        else ViewCommandExecutor.ToInventoryTab(true);
    }

    private Action<Localize>? WhyNoInventory() => _player.FeatureUnlocker.HasUnlockedInventory() ? null
        : label => KalnLocalization.Ui.InventoryButton_LockedDescription(label, _player.FeatureUnlocker.PowerLevelNeededToUnlockInventory);
}
