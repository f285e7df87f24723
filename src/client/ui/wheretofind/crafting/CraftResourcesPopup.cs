/*
 * Shows one crafting recipe: the result with owned and needed amounts, its ingredients, the units
 * that need it, and buttons to craft once or as often as MostAtOnce allows. CraftResourcesPopup
 * only opens, closes and passes data on, while CraftResourcesPanel builds its fixed parts once in
 * Create and refills them from a CraftResourcesPanelData in Show. Taps leave through the callbacks
 * in that record, and the result becomes visible when UpdateUi is given new data. The craft
 * buttons are wired once but read _data at the tap, so they follow the latest data.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CraftResourcesPopup> craftResources => field ??= Create<CraftResourcesPopup>();
}

/// <summary>What a resource is made of, and whether the player has that. It decides nothing itself: each tap goes to whoever has filled it.</summary>
public sealed class CraftResourcesPopup : PanelPopup
{
    private CraftResourcesPanel _panel = null!;
    /// <summary>
    /// Taken from the data given to Show. UpdateUi leaves it alone, even if its data carries
    /// another action.
    /// </summary>
    private Action? _handleOnBackButtonTapped;

    protected override bool HasCloseButton => true;
    protected override bool ClosesBesidePanel => true;

    public void Show(CraftResourcesPanel.CraftResourcesPanelData data, bool animateShow)
    {
        _handleOnBackButtonTapped = data.HandleOnBackButtonClicked;
        _panel.Show(data, animateVfx: false);
        if (animateShow) AnimateShow();
        else ImmediatelyShow();
    }

    /// <param name="animateVfx">Something has just been made.</param>
    public void UpdateUi(CraftResourcesPanel.CraftResourcesPanelData data, bool animateVfx) => _panel.Show(data, animateVfx);

    /// <summary>
    /// Leaves the closing to the handler given to Show and does not call the base method. The
    /// handler is cleared first, so it runs once per Show and a double tap does not go back twice.
    /// With no handler the press does nothing.
    /// </summary>
    public override void HandleOnBackButtonPressed()
    {
        var handle = _handleOnBackButtonTapped;
        _handleOnBackButtonTapped = null;
        handle?.Invoke();
    }

    /// <summary>Also by a tap beside it: one way out is enough.</summary>
    public override void HandleOnCloseTapped() => HandleOnBackButtonPressed();

    protected override void Fit() => _panel.Fit();

    protected override void Build()
    {
        ShouldCloseOnBackButtonTap = false;
        _panel = CraftResourcesPanel.Create(Body, this);
    }
}

/// <summary>One recipe: what it gives, its parts and its price, and who needs it.</summary>
public sealed class CraftResourcesPanel : Behaviour
{
    /// <param name="CraftResult">Of one craft.</param>
    /// <param name="ResourceAmountNeeded">None when nobody has said.</param>
    /// <param name="UnitsThatNeedResource">None hides their place.</param>
    /// <param name="Cost">Of one craft, as the ingredients.</param>
    /// <param name="HandleOnCraftClicked">Gets how often to craft, and the object that was tapped.</param>
    /// <param name="MostAtOnce">As many as are needed and can be made.</param>
    /// <param name="HandleOnCheatResourceClicked">Gets the number of an ingredient, and how much more of it a developer wants. None for players.</param>
    public sealed record CraftResourcesPanelData(
        ResourceAmount CraftResult, int ResourceAmountOwned, int? ResourceAmountNeeded, List<IUnitModel>? UnitsThatNeedResource, ResourceCost Cost, List<ResourceCost> Ingredients,
        Action<ResourceCost> HandleOnIngredientClicked, Action<int, SceneObject> HandleOnCraftClicked, Action<IUnitModel> HandleOnUnitClicked, Action? HandleOnBackButtonClicked, int MostAtOnce,
        Action<int, int>? HandleOnCheatResourceClicked)
    {
        /// <summary>
        /// Judged for a single craft, since the ingredients hold the amounts of one. An empty list
        /// counts as nothing missing.
        /// </summary>
        public bool IsMissingAnyIngredients => Ingredients.Exists(it => !it.HasAmount);
    }

    /// <summary>Names stand in the plural.</summary>
    private const int Many = 2;

    private const float ResultSize = 196, Inner = 860, CardWidth = 130, CardHeight = CardWidth * WrappedHeroWidget.Shape, SecondsToCraftMore = 0.4f;

    private IWidgetOwner _owner = null!;
    /// <summary>
    /// Null until the first Show and replaced by each later one. The button handlers read it
    /// without a check, so Show must come before any tap.
    /// </summary>
    private CraftResourcesPanelData _data = null!;
    private Localize _name = null!, _description = null!;
    private TextLabel _owned = null!, _needed = null!, _notEnough = null!;
    private WidgetList<ResourceWidget> _result = null!;
    private PartsTree _parts = null!;
    private TextLabel _neededBy = null!;
    private SceneObject _heroesSection = null!;
    private WidgetList<WrappedHeroWidget> _heroes = null!;
    private ScrollRect _heroList = null!;
    private CostButton _craft = null!, _craftAll = null!;

    /// <summary>Once all are made, the button for one more lies under the finger of whoever taps twice.</summary>
    private float _craftsFrom;
    private Button _cheat = null!;

    /// <summary>
    /// Builds the panel empty; Show has to follow before it means anything. The owner must also be
    /// a Component, because Show casts it to one.
    /// </summary>
    public static CraftResourcesPanel Create(EngineObject parent, IWidgetOwner owner)
    {
        var it = Stack(parent, 20).SceneObject.Add<CraftResourcesPanel>();
        it._owner = owner;
        it._name = Text("", "title.center", it).SceneObject.Add<Localize>();
        it._description = Text("", "body.center", it).In("muted+30").SceneObject.Add<Localize>();
        var columns = UpgradeSources.Columns(it);
        var whole = Stack(columns, 20);
        var head = Row(whole, 28);
        head.ChildAlignment = Align.MiddleCenter;
        it._owned = Text("", "body", head).Grow();
        it._owned.Alignment = Align.MiddleRight;
        var place = Shape.New<RectTransform>("Result", "", head).Size(ResultSize, ResultSize);
        Light("epic/50", place, Align.MiddleCenter, 0, 0, 560, 460);
        it._result = new(owner, place, ResultSize, ResultSize);
        it._needed = Text("", "body", head).Grow();
        it._parts = PartsTree.Create(whole);
        it._notEnough = Text(KalnLocalization.Ui.CraftableUpgradesPopup_NotEnoughIngredients, "body.center", whole).In("enemy+35");
        var heroes = Stack(columns, 10);
        it._heroesSection = heroes.SceneObject;
        it._neededBy = Text("", "caption", heroes);
        // Scroll returns the content, while the ScrollRect sits on its parent. Show needs that one
        // to fit the height.
        var list = Scroll(heroes, CardWidth);
        (it._heroes, it._heroList) = (new(owner, list, CardWidth, CardHeight), list.Transform.Parent!.Get<ScrollRect>()!);
        var buttons = Row(it, 16);
        it._craft = CostButton.Create(KalnLocalization.Ui.CraftableUpgradesCraftButton, "button.primary", buttons, () =>
        {
            // After crafting all at second 10, _craftsFrom is 10.4: a tap at 10.3 is dropped, one
            // at 10.5 crafts.
            if (Clock.RealNow >= it._craftsFrom) it._data.HandleOnCraftClicked(1, it._craft.SceneObject);
        }).Grow();
        it._craftAll = CostButton.Create("UI/CraftResourcesPopup_CraftAll", "button.primary", buttons, () =>
        {
            // Set before the callback, which may redraw the panel and hide this button while it is
            // still running.
            it._craftsFrom = Clock.RealNow + SecondsToCraftMore;
            it._data.HandleOnCraftClicked(it._data.MostAtOnce, it._craftAll.SceneObject);
        }).Grow();
        it._craftAll.Breathe(0.012f);
        it._cheat = Act("Cheat parts", "button", it, it.AddMissingParts);
        return it;
    }

    private void LetSparksFly(ResourceWidget result) =>
        new WidgetList<AttractedParticles>(_owner, result.Transform.Parent!, 10, 10).Add().Show(Theme.Icon("star"), 0, result.Transform.Position, _ => { }, Theme.Color("gold"));

    /// <summary>
    /// Asks for exactly the gap of each missing part: with 5 needed and 2 owned, the callback gets
    /// the index and 3. The button is visible only when there is a callback, hence the "!". The
    /// callback must not add to or remove from this same list, as the loop is still walking it.
    /// </summary>
    private void AddMissingParts()
    {
        foreach (var (i, part) in _data.Ingredients.Index())
            if (!part.HasAmount) _data.HandleOnCheatResourceClicked!(i, part.ResourceAmount.Amount - part.OwnedAmount);
    }

    /// <summary>
    /// Depends on whether the heroes section is active, so it has to be called again whenever that
    /// changes.
    /// </summary>
    public void Fit() => UpgradeSources.Fit((RectTransform)Transform.Parent!, _heroesSection.ActiveSelf);

    public void Show(CraftResourcesPanelData data, bool animateVfx)
    {
        // Must come first: every Add below expects empty lists, and a redraw would otherwise stack
        // new widgets on the old ones. It clears what the whole owner tracks, not just this
        // panel's widgets.
        _owner.WidgetPool!.ReturnAllTrackedInstances((Component)_owner);
        _data = data;
        KalnLocalization.Resources.ResourceTitle(_name, data.CraftResult.Category, data.CraftResult.Id!, Many, null);
        KalnLocalization.Resources.ResourceDescription(_description, data.CraftResult.Category, data.CraftResult.Id!, null);
        var result = _result.Add();
        At(result, Align.MiddleCenter, 0, 0, ResultSize, ResultSize).Show(data.CraftResult, new() { ShowTooltipOnClick = true });
        if (animateVfx) LetSparksFly(result.Pop(0, 1.7f));
        // A comparison with null is false, so an unknown need leaves the plain colour. With 10
        // needed, 12 owned turns green and 9 does not.
        _owned.Say(KalnLocalization.ResourceCrafting.Popup_AmountOwned, data.ResourceAmountOwned).In(data.ResourceAmountOwned >= data.ResourceAmountNeeded ? "green+20" : "text");
        // The label is emptied rather than hidden, so it also loses the number of an earlier
        // recipe and keeps its place in the row opposite the owned amount.
        if (data.ResourceAmountNeeded is { } needed) _needed.Say(KalnLocalization.ResourceCrafting.Popup_AmountNeeded, needed);
        else _needed.Say("");

        _parts.Show([.. data.Ingredients.Select((it, i) => new PartsTree.Part(it.HasAmount, text => Name(text, it.ResourceAmount), (tree, size) =>
        {
            var tile = new WidgetList<ResourceWidget>(_owner, tree, size, size).Add();
            // The owned amount comes first and the needed one second, so 2 owned of 5 gives 2 and
            // 5, in the enemy colour because the part is short.
            tile.Show(
                it.ResourceAmount with { Amount = it.OwnedAmount }, new() { SecondAmount = it.ResourceAmount.Amount, AmountColor = it.HasAmount ? null : Theme.Color("enemy+35") },
                () => _data.HandleOnIngredientClicked(it));
            return tile;
        }, Cheat: data.HandleOnCheatResourceClicked is { } cheat ? by => cheat(i, by) : null))], Inner);
        _notEnough.SceneObject.SetActive(data.IsMissingAnyIngredients);
        _cheat.SceneObject.SetActive(data.IsMissingAnyIngredients && data.HandleOnCheatResourceClicked != null);

        // There are three cases: null hides the section, an empty list shows it with the words for
        // nobody, and a filled list shows the heroes.
        var hasHeroes = data.UnitsThatNeedResource is { Count: > 0 };
        _heroesSection.SetActive(data.UnitsThatNeedResource != null);
        _neededBy.Say(hasHeroes ? "UI/CraftResourcesPopup_NeededBy" : "UI/CraftResourcesPopup_NeededByNobody");
        // Has to follow SetActive above, because Fit reads whether the section is active.
        Fit();
        foreach (var unit in data.UnitsThatNeedResource ?? []) _heroes.Add().Load(unit, data.HandleOnUnitClicked);
        // Where there are more, the next ones are seen in part.
        _heroList.FitHeightOnceSeen(CardHeight * 1.6f);

        // Off when the price or a part is lacking for one craft, and info when the button for all
        // stands beside it as the main one. Only the look changes here: the tap handler from
        // Create does not check amounts, so whoever receives the tap must.
        _craft.Look(!data.Cost.HasAmount || data.IsMissingAnyIngredients ? "button.off" : data.MostAtOnce > 1 ? "button.info" : "button.primary");
        _craft.Show(Price(1));
        _craftAll.SceneObject.SetActive(data.MostAtOnce > 1);
        // Counts what comes out, not the crafts: 3 crafts that give 5 each read as 15.
        _craftAll.Words.Say("UI/CraftResourcesPopup_CraftAll", ("AMOUNT", data.MostAtOnce * data.CraftResult.Amount));
        _craftAll.Show(Price(data.MostAtOnce));

        // What is the same but for the alliance is told by that.
        void Name(Localize text, ResourceAmount part)
        {
            // The part's id is used as an alliance here, which holds only for parts in the
            // result's own category. Global parts keep their full title, even when the result is
            // Global too.
            if (part.Category == data.CraftResult.Category && part.Category != ResourceCategory.Global) text.Show(KalnLocalization.Units.GrandAllianceNameTerm(part.Id!));
            else KalnLocalization.Resources.ResourceTitle(text, part.Category, part.Id!, Many, null);
        }

        // Scales the price of one craft: at 100 each, 4 crafts cost 400 and need 400 owned.
        // Whether it can be paid is worked out when the button asks, from the data of this Show.
        Cost Price(int times)
        {
            var price = data.Cost.ResourceAmount * times;
            return Cost.Of(price.GetResourceType() ?? default, price.Amount, () => data.Cost.OwnedAmount >= price.Amount);
        }
    }
}
