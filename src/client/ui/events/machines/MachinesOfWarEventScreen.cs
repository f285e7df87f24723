/*
 * Runs the event's page in two states: until a machine is chosen it shows the start view,
 * afterwards the tiers of the chosen one. Show is the way in and also the answer to a change of
 * the event's state; it first sends the player elsewhere if a run is on or the event is closed.
 * Fill then picks the state, and ShowTiers computes for each tier a ViewData that
 * MachinesOfWarEventTierWidget draws; a tap there leads to the map. Machine joins the two states,
 * as the choice in _start counts only until the event has a chosen unit.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventScreen> machinesOfWarEvent => field ??= navigation.CreateMenu<MachinesOfWarEventScreen>();
}

/// <summary>The machines of the event, of which the player chooses one for good, and then the tiers of that one. During a run its map takes the place of this page.</summary>
[Route(ScreenType.MachinesOfWarEvent)]
public sealed class MachinesOfWarEventScreen : AHeroEventScreen
{
    private const int StartView = 0, TierView = 1;
    private const float CardHeight = 236, TokenWidth = 560, WidthOfName = 900, LeastHead = 800, ProgressHeight = 112, SignsTop = 16, SignsBelowWords = 400;

    private Fact _heroes = null!, _bonus = null!;
    private Button _info = null!;
    private TextLabel _event = null!, _title = null!, _faction = null!;
    private Image _factionSign = null!;
    private HorizontalLayout _about = null!, _people = null!;
    private VerticalLayout _signs = null!;
    private DailyProgressWidget _days = null!;
    private MachinesOfWarEventUnitProgressView _progress = null!;

    private SubMenuManager _subMenuManager = null!;
    /// <summary>
    /// Made in BuildAboveList even if a machine is chosen already, because Show calls
    /// BeginWithFirst on it and Machine reads its choice.
    /// </summary>
    private MachinesOfWarEventStartView _start = null!;
    private StaminaTokensWidget _tokens = null!;
    private WidgetList<MachinesOfWarEventTierWidgetContainer> _rarities = null!;
    private WidgetList<MachinesOfWarEventTierWidget> _tiers = null!;
    private StandaloneShopContainer _offers = null!;
    /// <summary>
    /// Both are set by Show before base.Show and read by ShowTiers, which scrolls only while
    /// _isOpening is true. A Fill at another time thus leaves the list where the player has
    /// scrolled it.
    /// </summary>
    private bool _isOpening, _wasHidden;

    private IMachinesOfWarEventProgression Event => Player.MachinesOfWarEventProgression;

    /// <summary>Afterwards whoever has chosen a machine can still look at its tiers.</summary>
    private bool IsThere => (Player.FeatureUnlocker.HasUnlockedMachinesOfWar() || Player.FeatureUnlocker.IsCheatModeEnabled())
        && (Event.HasLiveEventState(LiveEventState.Active) || IsChosen && Event.HasLiveEventState(LiveEventState.Grace));
    private bool IsChosen => !string.IsNullOrEmpty(Event.GetChosenUnit());

    /// <summary>The name of the event stands above that of its machine.</summary>
    protected override string? Title => "";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Gold, ResourceBarContentType.RaidTicket, ResourceBarContentType.Gems];
    protected override float HeightAboveList => 104;
    protected override bool IsListShort => true;

    /// <summary>Leads to where the player is in the event.</summary>
    public override void Show()
    {
        // Removed before anything is decided: the ways out below leave no handler behind, and a
        // repeated Show does not add a second one. Removing a handler that is not there does
        // nothing.
        Event.OnStateUpdated -= HandleOnStateUpdated;
        if (Event.GetCurrentLiveEventId() is { } id) Player.FeatureUnlocker.TryMark(Seen.MachinesOfWarEvent, [id.GetStringValue()!]);
        // A run comes before the question whether the event is still there, so a player in a run
        // gets to the map even when IsThere is false.
        if (Event.GetCurrentTier() != null) Menus.MachinesOfWarMap.Execute();
        else if (!IsThere) ViewCommandExecutor.ToBattleTab(true);
        else
        {
            // A page that is only told of something new keeps the machine that the player is looking at.
            (_wasHidden, _isOpening) = (IsHidden(), true);
            if (_wasHidden) _start.BeginWithFirst();
            Event.OnStateUpdated += HandleOnStateUpdated;
            base.Show();
            _isOpening = false;
            // A missing link on the way to the tutorial's id, or an empty id, means no tutorial.
            // It comes after base.Show, so it starts over a page that is already up.
            if (!IsChosen && Globals.Get()?.globalValues?.moweTutorialIds?.firstOpen is { Length: > 0 } tutorial) Menus.TutorialStarter?.TryStartTutorial(tutorial);
        }
    }

    protected override void HideInternal()
    {
        // Without this a later state change would call Show and bring the hidden page back.
        Event.OnStateUpdated -= HandleOnStateUpdated;
        _subMenuManager.Hide();
        base.HideInternal();
    }

    /// <summary>
    /// A full Show and not just a Fill, because the new state may belong elsewhere: once a run has
    /// begun, GetCurrentTier is no longer null and the player goes to the map.
    /// </summary>
    private void HandleOnStateUpdated() => Show();

    // Its parts

    /// <summary>Each run hands over what it brings.</summary>
    protected override bool HasRewardsLeft => false;

    /// <summary>Before the sun it would look like a cloud; the words have a ground of their own.</summary>
    protected override void BuildShade() { }

    protected override void BuildWords()
    {
        // A machine is as wide as it is high: it has the whole width, below the words.
        At(Words, Align.UpperLeft, 0, 0, WidthOfName, 0);
        // Until a machine is chosen the name is only that of the one looked at.
        _event = Text("UI/MoW_Event_Name", "heading", Words).Rim().In("gold+30");
        // The order of these steps matters. With Name at 0, the event's name takes 0 and pushes
        // Name to 1; the next index is then read from the moved Name, which puts the row with the
        // title at 2, right below it.
        _event.Transform.SiblingIndex = Name.Transform.SiblingIndex;
        var about = _about = Row(Words, 12);
        about.Transform.SiblingIndex = Name.Transform.SiblingIndex + 1;
        var title = Row(about, 0, "pill");
        title.Padding = new(18, 18, 6, 6);
        _title = Text("", "body", title);
        _title.Tell(() =>
        {
            if (Machine is { } machine) TooltipManager?.ShowDescription(_title.SceneObject, ArrowPosition.Up, text => text.Show(KalnLocalization.Units.UnitDescriptionTerm(machine)));
        });
        _heroes = Fact.Create("people", "text", Facts, anchor => TooltipManager?.ShowCharacterRestrictionForMachinesOfWarEvent(
            anchor, Player.UnitProgression, Event, IsChosen ? null : _start.Chosen, showHealth: IsChosen, tierIndex: null));
        var faction = _people = Row(about, 10, "pill");
        faction.Padding = new(14, 18, 6, 6);
        (_factionSign, _faction) = (Sign("flag", "white", faction, 34), Text("", "body", faction));
        faction.ExplainPeople(() => FactionId);
        var progress = At(Row(Head, 36, "pill"), Align.LowerLeft, 0, 20, 0, ProgressHeight);
        (progress.RectTransform.AnchorMax, progress.RectTransform.SizeDelta) = (new(1, 0), new(-12, ProgressHeight));
        progress.Padding = new(14, 24, 8, 8);
        _progress = MachinesOfWarEventUnitProgressView.Create(progress, Menus, WordsWidth);
        _days = DailyProgressWidget.Create(progress, Player.TimeSource).Grow();
        var signs = _signs = At(Stack(Head, 12), Align.UpperRight, -30, -SignsTop, 88, 188);
        _info = Act("", "button.icon", signs, Explain, "info").TellAtRest(Explain, opensByTap: true);
        Act("", "button.icon", signs, () =>
        {
            if (Machine is { } machine) ViewCommandExecutor.ToHeroCollectionTab(machine);
        }, "search").NameAtRest("UI/HeroCollection_Look");
        FitHead(FitWords);
    }

    /// <summary>Beside the list of a squarer window there is no room for anything but the name.</summary>
    private void FitWords(float width)
    {
        // A head of 799 is narrow, one of 800 is not. In a narrow one the signs move from 16 down
        // to 400 below the top, and the faction leaves the title's row for a place of its own.
        var isNarrow = width < LeastHead;
        _signs.RectTransform.AnchoredPosition = _signs.RectTransform.AnchoredPosition with { Y = isNarrow ? -SignsBelowWords : -SignsTop };
        // The same object changes its parent instead of existing twice, so Fill writes the faction
        // in one place. Among the words it must then be given its position, just below the title's
        // row.
        _people.Transform.SetParent((isNarrow ? (Component)Words : _about).Transform, false);
        if (isNarrow) _people.Transform.SiblingIndex = _about.Transform.SiblingIndex + 1;
    }

    protected override void LookAt(PageStage stage)
    {
        if (PageLayout.IsWide) stage.Look(new(0, 3.3f, -17), new(0, 1.9f, 0), 22, 0.8f);
        else stage.Look(new(0, 3, -14), new(0, 1.9f, 0), 19, 1.1f);
    }

    protected override void BuildAboveList()
    {
        var facts = Row(Body, 16);
        _tokens = StaminaTokensWidget.Create(facts, TokenWidth, new MachinesOfWarEventTokenWidgetVisuals());
        _bonus = CreateEcBonus(facts);
        _subMenuManager = new(Body);
        _subMenuManager.AddMenu(StartView, new Menu<MachinesOfWarEventStartView>(it =>
        {
            it.Init(Menus);
            it.Build(this, Refresh, CardHeight);
        }));
        // The tiers are the page's own list.
        _subMenuManager.AddMenu(TierView);
        // Made at once: it stands above that list, and knows which machine the page tells of.
        _start = _subMenuManager.LoadMenu<MachinesOfWarEventStartView>(StartView, callShow: false)!;
    }

    protected override void BuildList()
    {
        (_rarities, _tiers) = (new(this, List), new(this, List));
        // Headings, tiers and offers share List as their parent, so the rows stand in the order in
        // which ShowTiers adds them.
        _offers = new(this, List, Menus);
        Scrolling.HintAtMoreAbove();
    }

    // What it shows

    protected override void Fill()
    {
        // The event can end while the page or the question for confirmation is open. Then nothing
        // after this block may run, as it relies on liveEvent and module.
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out var module) || !IsThere)
        {
            // It has ended before the player's eyes, and no machine can be chosen any more.
            Menus.machinesOfWarConfirmation.Try(static it =>
            {
                if (!it.IsHidden()) it.AnimateHide();
            });
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        var isChosen = IsChosen;
        if (isChosen) ShowTierScreen();
        else ShowStartScreen();
        ShowEvent(liveEvent, Machine, UnitArt.Look(Event.GetVisualId(null) ?? Machine ?? "").Faction.Id);
        UpdateStaminaTokenWidget();
        ShowEcBonus(_bonus, module, Player.TimeSource);
        _days.Show(liveEvent);
        if (Machine is not { } machine) return;
        Name.Say(KalnLocalization.Units.UnitNameTerm(machine));
        _title.Say(KalnLocalization.Units.UnitTitle, machine);
        _factionSign.Sprite = KalnVisuals.FactionSprite(FactionId);
        _faction.Say(KalnLocalization.Units.FactionNameTerm(FactionId));
        _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", Event.GetAvailableUnits(machine, null).Count));
    }

    private void ShowStartScreen()
    {
        ShowPartsOf(isChosen: false);
        _subMenuManager.LoadMenu(StartView);
    }

    private void ShowTierScreen()
    {
        ShowPartsOf(isChosen: true);
        _subMenuManager.LoadMenu(TierView);
        _progress.Show();
        ShowTiers();
    }

    /// <summary>
    /// The event's name is on exactly when the list and the progress are off. Both ShowStartScreen
    /// and ShowTierScreen come through here, so each undoes what the other has switched.
    /// </summary>
    private void ShowPartsOf(bool isChosen)
    {
        _event.SceneObject.SetActive(!isChosen);
        Scrolling.SceneObject.SetActive(isChosen);
        _progress.SceneObject.SetActive(isChosen);
    }

    /// <summary>Chosen, or looked at until then; none without machines.</summary>
    private string? Machine => IsChosen ? Event.GetChosenUnit() : _start.Chosen?.Id;

    private string FactionId => Player.UnitProgression.GetPropertiesForUnit(Machine ?? "")?.FactionId ?? "";

    private void UpdateStaminaTokenWidget()
    {
        _tokens.Init(Event.GetStaminaProgression(), TooltipManager);
        _tokens.Show();
    }

    /// <summary>For the map as well: it counts there.</summary>
    internal static Fact CreateEcBonus(EngineObject parent) => Fact.Create("gift", "green", parent).Explain("UI/MoW_Event_EcBonus_Title", "UI/MoW_Event_EcBonus_Text");

    internal static void ShowEcBonus(Fact it, MachinesOfWarEventModuleData module, ITimeSource time)
    {
        // Null stands for a missing or inactive bonus and hides the fact. The fallback of 0 below
        // is written only into a fact that is hidden.
        var amount = module.ecBonus?.IsActive(time) == true ? module.ecBonus.amount : null;
        it.SceneObject.SetActive(amount != null);
        it.Say(false, text => KalnLocalization.MachinesOfWar.EcBonusLabel(text, amount ?? 0));
    }

    private void ShowTiers()
    {
        // The highest reached tier may lie past the end: with 5 tiers and 5 reached, Min gives 4,
        // the index of the last. The result is compared with tier.tier, so those numbers have to
        // count from 0.
        var tiers = Event.GetTiers();
        // Whoever has won all of them goes on in the last one.
        var reached = Math.Min(Event.GetHighestReachedTierForChosenUnit(), tiers.Count - 1);
        var completed = Event.GetCompletedTiers(Event.GetChosenUnit()!);
        MachinesOfWarEventTierWidget? next = null;
        // Enumerable.Reverse leaves the event's list as it is, and GroupBy keeps the order in
        // which rarities first occur. Tiers 0, 1 and 2 with rarities A, A and B thus give the
        // heading B, tier 2, the heading A, tier 1, tier 0.
        foreach (var group in Enumerable.Reverse(tiers).GroupBy(tier => tier.rarity))
        {
            _rarities.Add().Show(group.Key);
            foreach (var tier in group)
            {
                var widget = _tiers.Add();
                // The cast to a nullable id makes FirstOrDefault give null for an empty chest
                // list, which hides the chest; of several only the first is shown.
                // ElementAtOrDefault gives false for a tier beyond the completed list, so its
                // chest is drawn closed.
                widget.Show(new(
                    tier.tier, tier.rarity, tier.tier == reached, Event.GetStarProgress(tier.tier), GetHighestAndLowestEnemyLineupPower(tier.tier), GetShards(tier.tier), tier.chests?.Select(chest => (ChestId?)chest).FirstOrDefault(),
                    completed.ElementAtOrDefault(tier.tier), Menus.MachinesOfWarMap.Execute));
                if (tier.tier == reached) next = widget;
            }
        }
        _offers.Show(ShopPlaces.MachinesOfWarEvent);
        // From the first tier up, but not before somebody who looks at the list already.
        if (_isOpening) GlideTo(next, customYPivot: 1, isFromBelow: _wasHidden);
    }

    /// <summary>
    /// Counts just the shards of the chosen machine. The battles are the battle nodes of the map in
    /// a V2 event, and otherwise indices into the tier's configurations. Three battles with 5, 8
    /// and 6 base shards and 2, 0 and 4 others give (5, 6): the least that a victory brings, and
    /// all the others together. A battle without base shards counts as 0, and a tier without
    /// battles gives (0, 0).
    /// </summary>
    private (int Victory, int Stars) GetShards(int tier)
    {
        var machine = Event.GetChosenUnit();
        List<List<PossibleReward>> battles = [.. (Event.IsV2() ? Event.GetAllMapNodes(tier).Where(node => node.MapNodeType == MapNodeType.incursionBattle).Select(node => node.NodeIndex)
            : Enumerable.Range(0, Event.GetAllBattleConfigs(tier).Count)).Select(battle => MachinesOfWarCommandHelper.GetRewards(Event, tier, battle).FindAll(it => it.Reward?.IsResourceReward(ResourceCategory.Shards) == true && it.Reward.Id == machine))];
        return (battles.Select(it => Count(it, isForStars: false)).DefaultIfEmpty().Min(), battles.Sum(it => Count(it, isForStars: true)));

        // Read as (Source != Base) == isForStars: false picks the base rewards and true all
        // others, so a reward is counted in exactly one of the two calls.
        static int Count(List<PossibleReward> shards, bool isForStars) => shards.Where(it => it.Source != LootSource.Base == isForStars).Sum(it => it.Reward!.Amount);
    }

    /// <summary>Of the weakest and the strongest battle; 0 without any.</summary>
    private (int Lowest, int Highest) GetHighestAndLowestEnemyLineupPower(int tier)
    {
        // A battle's power is the sum of its enemies plus the machine's, or plus 0 if it has none.
        // Battles of 300 with a machine of 100 and of 700 without one give (400, 700). The lowest
        // comes first, although the method's name begins with the highest.
        List<int> power = [.. (Event.IsV2() ? Event.GetAllMapNodes(tier).Where(node => node.MapNodeType == MapNodeType.incursionBattle).Select(node => Event.GetConfiguredEnemyUnitsForBattle(tier, node.NodeIndex))
            : Event.GetAllBattleConfigs(tier).Select(Event.GetConfiguredEnemyUnitsForBattle)).Select(it => it.Enemies.Sum(enemy => enemy.GetPower()) + (it.MachineOfWar?.GetPower() ?? 0))];
        return (power.DefaultIfEmpty().Min(), power.DefaultIfEmpty().Max());
    }

    private void Explain() => TooltipManager?.ShowTitleDescription(
        _info.SceneObject, ArrowPosition.Up, IsChosen ? KalnLocalization.MachinesOfWar.TierViewInfoTooltip : KalnLocalization.MachinesOfWar.StartViewInfoTooltip);
}

/// <summary>The rarity of the tiers below, and what it means for those who fight there.</summary>
public sealed class MachinesOfWarEventTierWidgetContainer : PoolableWidget
{
    private TextLabel _title = null!, _description = null!;

    /// <summary>
    /// Both labels are set on each call, so a container taken from the pool keeps nothing of its
    /// last rarity.
    /// </summary>
    public void Show(Rarity rarity)
    {
        _title.Say(KalnLocalization.Ui.ColouredRarityNameTerm(rarity));
        _description.Say(KalnLocalization.MachinesOfWar.DeploymentHud_Description, rarity);
    }

    protected override void Build()
    {
        this.AsRow(20);
        _title = Text("", "heading", this);
        _description = Text("", "caption", this).Grow();
    }
}

/// <summary>A tier of the chosen machine: how strong its enemies are, and which stars the player has won there. All can be played; the one that comes next is gold.</summary>
public sealed class MachinesOfWarEventTierWidget : PoolableWidget
{
    /// <param name="StarProgress">No stars are none.</param>
    /// <param name="EnemyPower">Of the weakest and the strongest battle.</param>
    /// <param name="Shards">Of the machine: what each victory brings at least, and what stars that are still to be won there bring together.</param>
    /// <param name="Chest">At its end. It opens only once.</param>
    public sealed record ViewData(
        int TierIndex, Rarity TierRarity, bool IsHighestReachedTier, (int? Stars, int Possible) StarProgress, (int Lowest, int Highest) EnemyPower, (int Victory, int Stars) Shards, ChestId? Chest, bool IsChestOpen,
        Action<int?> OnClick);

    private const float ChestSize = 108;

    /// <summary>
    /// Replaced by each Show and read by the handlers from Build when they run, so a reused widget
    /// opens and explains the tier that it shows now.
    /// </summary>
    private ViewData _data = null!;
    private Image _plate = null!, _checkmark = null!, _chest = null!;
    private TextLabel _number = null!;
    private Localize _label = null!;
    private Fact _power = null!;
    private SceneObject _stars = null!;
    private RectProgressBar _starProgress = null!;
    private Button _play = null!, _look = null!;

    public void Show(ViewData data)
    {
        _data = data;
        var isNext = data.IsHighestReachedTier;
        this.Style(isNext ? "line.gold" : "line");
        // The style's name is built from the rarity in lower case, so a rarity called Rare needs
        // plate.rare; the next tier takes plate.next whatever its rarity.
        _plate.Style(isNext ? "plate.next" : $"plate.{data.TierRarity}".ToLowerInvariant());
        // Tiers count from 0 inside and from 1 for the player: index 0 is written as 1.
        _number.Text = Numbers.Write(data.TierIndex + 1);
        _number.In(isNext ? "goldText" : "text");
        KalnLocalization.MachinesOfWar.Tier(_label, data.TierIndex, data.TierRarity);
        _power.Say(false, "UI/MoW_Event_EnemyPower", ("AMOUNT", Numbers.Write(data.EnemyPower.Lowest)));
        _chest.SceneObject.SetActive(data.Chest != null);
        if (data.Chest is { } chest) _chest.ShowChestImage(Player?.productsProgression.GetChestType(chest), isOpen: data.IsChestOpen);
        var (stars, possible) = data.StarProgress;
        _stars.SetActive(stars != null);
        // Null is not equal to any number, so a tier without stars gets no tick: 9 of 9 has one, 6
        // of 9 does not.
        _checkmark.SceneObject.SetActive(stars == possible);
        if (stars is { } won)
        {
            _starProgress.Init(possible, updateText: true);
            _starProgress.ImmediatelySetValue(won);
        }
        // One of the two stands in the row at a time. Both call Open, so they differ in look and
        // not in effect.
        _play.SceneObject.SetActive(isNext);
        _look.SceneObject.SetActive(!isNext);
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _plate = Panel("plate.dark", this, Align.MiddleLeft, 0, 0, 100, 88).Flow();
        _number = Text("", "title.center", _plate, Align.MiddleCenter, 0, 2, 90, 66, Align.MiddleCenter);
        _checkmark = Parts.Tick(_plate, Align.LowerRight, 8, -8);
        var middle = Stack(this, 8).Grow();
        var head = Row(middle, 16);
        _label = Text("", "heading", head).Grow().SceneObject.Add<Localize>();
        _power = Fact.Create("sword", "enemy+30", head, ExplainPower);
        var stars = Row(middle, 10);
        _stars = stars.SceneObject;
        Sign("star", "gold", stars, 40);
        _starProgress = Progress(stars, "bar.fill.gold", 40);
        // Reading the value of a null chest would throw; Show turns the sign off for such a tier,
        // so it can't be tapped then. ExplainChest relies on the same.
        _chest = Sign("chest", "white", this, ChestSize).Tap(() => ViewCommandExecutor.ShowGenericChestContentPopup(_data.Chest!.Value))
            .TellAtRest(ExplainChest);
        _play = Act("UI/MoW_Event_ToMap", "button.primary", this, Open, "map").Breathe(0.012f);
        _look = Act("", "button.icon", this, Open, "map").NameAtRest("UI/MoW_Event_ToMap");
        this.Tap(Open).TellAtRest(ExplainShards);
    }

    /// <summary>
    /// Passes the index from 0, not the number written on the plate.
    /// </summary>
    private void Open() => _data.OnClick(_data.TierIndex);

    private void ExplainChest() => TooltipManager?.ShowTitleDescription(_chest.SceneObject, ArrowPosition.Down, (title, text) =>
        (title.Term, text.Term) = (Player!.productsProgression.GetChestNameLocalizationTerm(_data.Chest!.Value), _data.IsChestOpen ? "UI/MoW_Event_ChestOfTier_Open" : "UI/MoW_Event_ChestOfTier"));

    private void ExplainShards() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, text) =>
    {
        KalnLocalization.MachinesOfWar.TierRarity(title, _data.TierIndex, _data.TierRarity);
        // Stars of 0 means that stars bring no more shards here, which picks the text for that
        // case; both amounts are handed over either way.
        text.Show(_data.Shards.Stars > 0 ? "UI/MoW_Event_ShardsOfTier" : "UI/MoW_Event_ShardsOfTier_Won", ("AMOUNT", _data.Shards.Victory), ("MORE", _data.Shards.Stars));
    });

    private void ExplainPower(SceneObject anchor) => TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
        KalnLocalization.MachinesOfWar.TierPowerLevelTooltip(title, text, _data.EnemyPower.Lowest, _data.EnemyPower.Highest, _data.TierIndex, _data.TierRarity));
}
