/*
 * Shows a list of row descriptions as one tooltip card that scrolls when its rows need more room
 * than the card has. Init has to run once first, as it stores the pool and builds the scroll area
 * that the other methods use. Show then takes one pooled widget for each known row, lets the
 * layout measure them and keeps the result in _size, which the base class reads through
 * ContentSize. Hide tells the caller, switches the card off and gives the widgets back to the
 * pool.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A tooltip that shows the rows of a definition, each by a pooled widget.</summary>
public sealed class DynamicTooltip : BaseTooltip, IWidgetOwner
{
    /// <summary>
    /// Limits for the width of the rows. Rows that would like 900 units get 740 and have to wrap,
    /// and rows that need only 120 still get 300.
    /// </summary>
    private const float LeastWidth = 300, MostWidth = 740;

    /// <summary>
    /// Holds the rows and is at the same time the content that the scroll area moves. Set by Init.
    /// </summary>
    private RectTransform _componentContainer = null!;
    /// <summary>
    /// The size that the whole content would need, margins included. Show writes it, and it can be
    /// greater than the visible area.
    /// </summary>
    private Vector2 _size;
    private Action<DynamicTooltip>? _onHide;

    public GuiId GuiId => GuiId.TooltipManager;
    public IWidgetPool WidgetPool { get; private set; } = null!;
    public ITooltipManager? TooltipManager { get; private set; }

    /// <summary>Whether the tooltip has links or rows to scroll to, for which the mouse may move onto it.</summary>
    internal bool HasMore => HasMoreRows || _componentContainer.GetInChildren<ClickableTextLinks>().Any(links => links.HasAny);

    /// <summary>
    /// The tooltip's own scroll area sits above the row container and is not found among its
    /// children, so Scrolls tests it separately. The search finds scroll areas inside rows, such as
    /// a unit grid with more than four lines.
    /// </summary>
    internal bool HasMoreRows => Scrolls || _componentContainer.GetInChildren<ScrollRect>().Any(rows => rows.Enabled);

    /// <summary>
    /// Compares the needed height with the one the card really has, so it is meaningful only after
    /// the card was sized. A difference of up to one unit does not count: 500.6 in a card of 500
    /// does not scroll.
    /// </summary>
    internal bool Scrolls => _size.Y > ContentContainer.RectTransform.SizeDelta.Y + 1;

    /// <summary>All texts of the tooltip, one in each line.</summary>
    public string Lines => string.Join("\n", _componentContainer.GetInChildren<TextLabel>().Select(label => label.Text).Where(text => text != ""));

    protected override Vector2 ContentSize => _size;

    internal void Init(IWidgetPool widgetPool, ITooltipManager tooltipManager)
    {
        (WidgetPool, TooltipManager) = (widgetPool, tooltipManager);
        BuildCard();
        var scroll = ContentContainer.SceneObject.Add<ScrollRect>();
        (scroll.Edge, scroll.Horizontal) = (ScrollEdge.Clamped, false);
        // The margin of 4 on each side is the reason why Show adds 8 to the width and to the
        // height.
        scroll.Viewport = Shape.New<RectTransform>("Rows", "", ContentContainer).Stretch(4, 4, 4, 4);
        scroll.Viewport.SceneObject.Add<RectMask>();
        var rows = Stack(scroll.Viewport, 12);
        rows.Padding = new(26, 26, 18, 20);
        _componentContainer = scroll.Content = rows.RectTransform;
        _componentContainer.Place(Align.UpperLeft, 0, 0);
        scroll.HintAtMore();
    }

    /// <summary>Fills the tooltip. The caller has to place it afterwards.</summary>
    /// <param name="onHide">Called before the tooltip closes.</param>
    internal void Show(DynamicTooltipDefinition dynamicTooltipDefinition, Action<DynamicTooltip>? onHide)
    {
        // Rows of an earlier definition have to go first, because Show can be called again without
        // Hide and the new rows would be added below them.
        ReturnAllWidgets();
        _onHide = onHide;
        SceneObject.SetActive(true);
        foreach (var row in dynamicTooltipDefinition.Components) Add(row);
        var width = Math.Clamp(Layout.Preferred(_componentContainer, Axis.Horizontal), LeastWidth, MostWidth);
        // The width must be fixed before the height is measured, since wrapped texts get their
        // height from the width they are given.
        _componentContainer.SizeDelta = new(width, 0);
        Layout.RebuildNow(_componentContainer);
        var height = Layout.Preferred(_componentContainer, Axis.Vertical);
        _componentContainer.SizeDelta = new(width, height);
        (_componentContainer.AnchoredPosition, _size) = (default, new(width + 8, height + 8));
    }

    internal void Hide()
    {
        // The callback is cleared before it is called, so that it runs once even if it calls Hide
        // itself. It runs while the card is still active and filled.
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke(this);
        SceneObject.SetActive(false);
        ReturnAllWidgets();
    }

    internal void ReturnAllWidgets() => WidgetPool.ReturnAllTrackedInstances(this);

    /// <summary>
    /// Chooses the widget for a row by the row's type and fills it at once. A new row type needs a
    /// case here, as a row without one is skipped silently.
    /// </summary>
    private void Add(IDynamicTooltipComponent row)
    {
        // Derived classes are checked before their base classes.
        switch (row)
        {
            case DynamicTooltipTitle it: Take<DynamicTooltipTitleWidget>().Show(it.Localize, it.UseOldText ? "muted+20" : "text", "heading"); break;
            case DynamicTooltipSubtitle it: Take<DynamicTooltipTitleWidget>().Show(it.Localize, it.UseOldText ? "muted" : "gold+20", "number"); break;
            case DynamicTooltipDescriptionWithCheckboxRight it: Take<DynamicTooltipDescriptionWithCheckboxRightWidget>().Show(it); break;
            case DynamicTooltipDescription it: Take<DynamicTooltipDescriptionWidget>().Show(it); break;
            case DynamicTooltipInfo it: Take<DynamicTooltipInfoWidget>().Show(it); break;
            case DynamicTooltipDoubleTextInfo it: Take<DynamicTooltipDoubleTextInfoWidget>().Show(it); break;
            case DynamicTooltipInfoWithTwoTags it: Take<DynamicTooltipInfoWithTwoTagsWidget>().Show(it); break;
            case DynamicTooltipInfoList it: Take<DynamicTooltipInfoListWidget>().Show(it); break;
            case DynamicTooltipSeparator it: Take<DynamicTooltipSeparatorWidget>().Show(it); break;
            case DynamicTooltipUnitGrid it: Take<DynamicTooltipUnitGridWidget>().Show(it); break;
            case DynamicTooltipPossibleRewards it: Take<DynamicTooltipPossibleRewardsWidget>().Show(it); break;
            case DynamicTooltipUpgradeStat it: Take<DynamicTooltipUpgradeStatWidget>().Show(it); break;
            case DynamicTooltipStat it: Take<DynamicTooltipStatWidget>().Show(it); break;
            case DynamicTooltipUnitStats it: Take<DynamicTooltipUnitStatsWidget>().Show(it); break;
            case DynamicTooltipTitleLeftAndRight it: Take<DynamicTooltipTextLeftAndRightWidget>().Show(it); break;
            case DynamicTooltipLeftMiddleRight it: Take<DynamicTooltipTextLeftMiddleRightWidget>().Show(it); break;
            case DynamicTooltipAccumulatedMaximum it: Take<DynamicTooltipAccumulatedMaximumWidget>().Show(it); break;
            case DynamicTooltipLegendaryEventObjective it: Take<DynamicTooltipLegendaryEventObjectiveWidget>().Show(it); break;
            // Covers allowed and disallowed factions alike. The widget looks at the derived type
            // to choose the heading.
            case DynamicTooltipFactions it: Take<DynamicTooltipFactionsWidget>().Show(it); break;
            case DynamicTooltipTrait it: Take<DynamicTooltipTraitWidget>().Show(it); break;
            case DynamicTooltipAbility it: Take<DynamicTooltipAbilityWidget>().Show(it); break;
            case DynamicTooltipSign it: Take<DynamicTooltipSignWidget>().Show(it); break;
            case DynamicTooltipWave it: Take<DynamicTooltipWaveWidget>().Show(it); break;
            case DynamicTooltipMedal it: Take<DynamicTooltipMedalsWidget>().Show(it); break;
        }
    }

    /// <summary>
    /// The list serves only to add one widget below the earlier rows and is not kept.
    /// ReturnAllWidgets finds the widgets again by their owner, which is this tooltip.
    /// </summary>
    private T Take<T>() where T : PoolableWidget => new WidgetList<T>(this, _componentContainer).Add();
}
