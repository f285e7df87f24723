/*
 * Shows an upgrade, or an upgrade or resource that something costs, as a tile in a pooled widget.
 * Build makes the child views from the widget's own size, so that size has to be set before it
 * runs. Show then fills them and may run again on the same instance for other content. The two
 * upgrade widgets keep the upgrade of the last Show in a field, which their taps and tooltips read
 * later, while the resource widget hands its amount straight to the tile's tap handler.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An upgrade with its amount.</summary>
public sealed partial class UpgradeWidget : PoolableWidget
{
    /// <remarks>The red dot belongs to upgrades whose heroes lack something else; it is shown only with <see cref="AllowRedDot"/>.</remarks>
    [Flags]
    public enum Options { None = 0, HideAmount = 1, HideGreenDot = 2, AllowRedDot = 4, AmountBackground = 8, HideAmountIf1OrBelow = 16, ShowTooltipOnTap = 32 }

    private ThingTile _tile = null!;
    private Image _amountBackground = null!, _craftable = null!;
    private TextLabel _amount = null!;
    /// <summary>
    /// Stays null until a Show allows the dot for the first time, so its users check for null.
    /// </summary>
    private ImprovementWidget? _improvement;
    private Action<UpgradeWidget>? _upgradeTappedCallback;
    private IUpgradeModel _upgradeModel = null!;
    /// <summary>
    /// Kept beyond Show, because taps and the callback of the dot read the options later.
    /// </summary>
    private Options _options;

    public IUpgradeModel GetCurrentUpgrade() => _upgradeModel;

    /// <param name="overrideAmount">The number to show in place of the player's amount.</param>
    /// <param name="isAmountVariable">Whether the amount can turn out higher.</param>
    public void Show(IUpgradeModel upgradeModel, Action<UpgradeWidget>? upgradeTappedCallback, Options options, int? overrideAmount = null, bool isAmountVariable = false)
    {
        (_upgradeModel, _upgradeTappedCallback, _options) = (upgradeModel, upgradeTappedCallback, options);
        SceneObject.SetActive(true);
        // An override of 0 counts too; just null falls back to the player's amount.
        var amount = overrideAmount ?? upgradeModel.GetAmount();
        // HideAmount wins over the rest. With HideAmountIf1OrBelow alone, amounts of 0 and 1 are
        // hidden and 2 is shown. The lift of the tile, the text and its background all follow this
        // one result, so they stay in step.
        var isAmountShown = !options.HasFlag(Options.HideAmount) && !(options.HasFlag(Options.HideAmountIf1OrBelow) && amount <= 1);
        _tile.Show(upgradeModel);
        _tile.Lift(isAmountShown);
        _amount.Text = isAmountShown ? Numbers.Write(amount) + (isAmountVariable ? "+" : "") : "";
        _amountBackground.SceneObject.SetActive(isAmountShown && options.HasFlag(Options.AmountBackground));
        _craftable.SceneObject.SetActive(upgradeModel.IsCraftable());
        // Has to come after the upgrade, the options and the callback are stored, since the dot
        // depends on the first two.
        ShowImprovement();
    }

    public void Hide() => SceneObject.SetActive(false);

    public void HandleOnTapped()
    {
        // One tap can do both: the tooltip opens first, then the callback runs. Without the flag
        // and a callback, the tap does nothing.
        if (_options.HasFlag(Options.ShowTooltipOnTap)) Describe();
        _upgradeTappedCallback?.Invoke(this);
    }

    /// <summary>
    /// Describes a single piece of the upgrade, whatever amount the widget shows.
    /// </summary>
    private void Describe() => RewardWidget.ShowTooltip(SceneObject, Reward.ForUpgrade(_upgradeModel.Id, 1), LootSource.Chest, null, TooltipManager, Player);

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _tile = ThingTile.On(this, width);
        _amountBackground = Panel("pill.low", this, Align.LowerCenter, 0, 6, width * 0.7f, width * 0.28f);
        // The box scales with the tile: a width of 100 gives 90 by 28.
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 10, width * 0.28f, Align.MiddleCenter).Rim();
        _craftable = Sign("wrench", "text", this, Align.UpperLeft, -4, 4, MathF.Min(width, height) * 0.3f);
        this.Tap(HandleOnTapped).TellAtRest(Describe);
    }

    private void ShowImprovement()
    {
        // Without a player there is nothing to calculate a dot from. This check is also what lets
        // the callback below use the player without testing for null.
        var isShown = !_options.HasFlag(Options.HideGreenDot) && Player != null;
        // The widget may have shown another upgrade before. Its old callback is dropped before the
        // early return, so a use without a dot does not keep it.
        if (_improvement != null) _improvement.OnUpdateGreenDot = null;
        _improvement?.Hide();
        if (!isShown) return;
        _improvement = ImprovementWidget.SetUp(this, () =>
        {
            // Reads the fields at the time of the call, so the state belongs to the upgrade of the
            // latest Show.
            var state = Player!.ImprovementCalculator.GetForUpgrade(_upgradeModel.Id);
            return _options.HasFlag(Options.AllowRedDot) ? state : state.ConvertRedToNone();
        }, showNumber: false, x: 10, y: 10);
    }
}

/// <summary>An upgrade that something costs, with the player's amount and the needed one.</summary>
public sealed partial class UpgradeIngredientWidget : PoolableWidget
{
    private ThingTile _tile = null!;
    private Localize _amount = null!;
    private Image _enough = null!, _search = null!, _way = null!, _craftable = null!;
    private Action<UpgradeIngredientWidget>? _upgradeTappedCallback;
    private IUpgradeModel _upgradeModel = null!;

    /// <summary>
    /// Show leaves the callback alone, so one Init serves all later upgrades. Before Init a tap
    /// does nothing.
    /// </summary>
    public UpgradeIngredientWidget Init(Action<UpgradeIngredientWidget> upgradeTappedCallback)
    {
        _upgradeTappedCallback = upgradeTappedCallback;
        return this;
    }

    public void Show(IUpgradeModel upgradeModel, int neededAmount)
    {
        _upgradeModel = upgradeModel;
        _tile.Show(upgradeModel);
        _tile.Lift(true);
        // Owning exactly the needed amount is enough: 3 of 3 gives the green text and the tick, 2
        // of 3 the enemy colour and the badge.
        var isEnough = upgradeModel.GetAmount() >= neededAmount;
        KalnLocalization.Ui.Ingredient_Amount(_amount, upgradeModel.GetAmount(), neededAmount);
        _amount.Label.Color = Theme.Color(isEnough ? "green+25" : "enemy+35");
        _enough.SceneObject.SetActive(isEnough);
        // The tick and the badge share a corner, so exactly one of them is active.
        _search.SceneObject.SetActive(!isEnough);
        // If the player has all parts of the upgrade, it can be made and need not be searched for.
        var canBeMade = !isEnough && upgradeModel.IsCraftable() && Player?.UpgradeProgression.CanUpgradeBeCrafted(upgradeModel.Id) == OperationRequirements.Ready;
        // The plus sign marks a missing upgrade that can be made now, the search sign one that
        // cannot. Without a player the comparison above is false, which leaves the search sign.
        _search.Style(canBeMade ? "badge" : "badge.dark");
        _way.Sprite = Theme.Icon(canBeMade ? "plus" : "search");
        _craftable.SceneObject.SetActive(upgradeModel.IsCraftable());
    }

    public IUpgradeModel GetCurrentUpgrade() => _upgradeModel;
    public void HandleOnTapped() => _upgradeTappedCallback?.Invoke(this);

    protected override void Build()
    {
        var width = RectTransform.SizeDelta.X;
        _tile = ThingTile.On(this, width);
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 8, width * 0.3f, Align.MiddleCenter).Rim(4).SceneObject.Add<Localize>();
        _enough = Tick(this, Align.UpperRight, 12, 12, 44);
        _search = Panel("badge.dark", this, Align.UpperRight, 12, 12, 46, 46);
        // Sits inside the badge, so it disappears together with it.
        _way = Sign("search", "text", _search, Align.MiddleCenter, 0, 0, 36);
        _craftable = Sign("wrench", "text", this, Align.UpperLeft, -4, 4, width * 0.28f);
        this.Tap(HandleOnTapped).TellAtRest(() => RewardWidget.ShowTooltip(SceneObject, Reward.ForUpgrade(_upgradeModel.Id, 1), LootSource.Chest, null, TooltipManager, Player));
    }
}

/// <summary>A resource that something costs, with the player's amount and the needed one.</summary>
public sealed partial class ResourceIngredientWidget : PoolableWidget
{
    private Localize _amount = null!;

    /// <param name="handleOnResourceTapped">Called when the resource is tapped; null explains the resource.</param>
    public void Show(ResourceAmount resourceAmount, Action<ResourceAmount>? handleOnResourceTapped = null)
    {
        // Gives back the tile of the previous Show first; otherwise each Show would add another
        // one.
        WidgetPool.ReturnAllTrackedInstances(this);
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        var tile = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<ResourceWidget>(width, height), Transform);
        // The amount has existed since Build, so the new tile is moved to the front of the
        // children to keep the amount after it.
        tile.Transform.SiblingIndex = 0;
        tile.Show(resourceAmount, new() { HideAmount = true }, () =>
        {
            // A handler replaces the tooltip. With neither a handler nor a tooltip manager, the
            // tap does nothing.
            if (handleOnResourceTapped != null) handleOnResourceTapped(resourceAmount);
            else if (TooltipManager != null) RewardWidget.ShowTooltip(SceneObject, Reward.ForResource(resourceAmount.Category, resourceAmount.Id!, resourceAmount.Amount), LootSource.Chest, null, TooltipManager, Player);
        });
        // Without a player the owned amount is 0, which is too little for any cost above 0.
        var owned = Player?.resourceProgression.GetResourceAmount(resourceAmount.Category, resourceAmount.Id!) ?? 0;
        KalnLocalization.Ui.Ingredient_Amount(_amount, owned, resourceAmount.Amount);
        _amount.Label.Color = Theme.Color(owned >= resourceAmount.Amount ? "green+25" : "enemy+35");
    }

    /// <summary>
    /// Makes just the amount; the tile depends on the resource, so Show takes it from the pool.
    /// </summary>
    protected override void Build()
    {
        var width = RectTransform.SizeDelta.X;
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 8, width * 0.3f, Align.MiddleCenter).Rim(4).SceneObject.Add<Localize>();
    }
}
