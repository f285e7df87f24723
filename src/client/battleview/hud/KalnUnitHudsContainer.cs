using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>The layer with the bars of all units, which lies below the rest of the interface.</summary>
[FrameOrder(101)]
public sealed class KalnUnitHudsContainer : Behaviour
{
    internal const int Order = -10;

    internal RectTransform UnitHudsRect = null!;
    internal Canvas UnitHudsCanvas = null!;
    internal KalnUnitHud UnitHudTemplate = null!;
    private readonly List<(KalnUnitHud Of, Rect Place)> _heads = [];
    private readonly List<KalnUnitHud> _huds = [];
    private IWidgetPool _widgetPool = null!;

    /// <summary>Whether the health bars are divided into steps.</summary>
    public bool ShowSegments { get; set; } = true;

    public void Init(IWidgetPool widgetPool)
    {
        _widgetPool = widgetPool;
        UnitHudTemplate = widgetPool.GetTemplate<KalnUnitHud>(UnitBarParts.Width, KalnUnitHudView.Height);
        UnitHudsCanvas = SceneObject.Add<Canvas>();
        UnitHudsCanvas.SortingOrder = Order;
        SceneObject.Add<CanvasScaler>().Expand = true;
        UnitHudsRect = Shape.New<RectTransform>("UnitHuds", "", this).Stretch();
    }

    /// <param name="yOffset">An additional height for tall models.</param>
    public KalnUnitHud GetNewUnitHud(float yOffset)
    {
        var hud = _widgetPool.GetInstance(GuiId.GameHud, UnitHudTemplate, UnitHudsRect);
        hud.SetCanvas(UnitHudsRect);
        hud.ShowSegments = ShowSegments;
        hud.Transform.LocalPosition = new(0, yOffset, 0);
        return hud;
    }

    protected override void OnLateFrame()
    {
        _heads.Clear();
        _huds.Clear();
        var isAnyPassing = false;
        foreach (var it in UnitHudsRect.Transform)
        {
            if (!it.SceneObject.ActiveSelf || it.Get<KalnUnitHud>() is not { } hud) continue;
            _huds.Add(hud);
            isAnyPassing |= hud.IsPassing;
            if (hud.Head is { } head) _heads.Add((hud, head));
        }
        if (!isAnyPassing) _heads.Clear();
        foreach (var hud in _huds)
        {
            hud.MakeWay(_heads);
            hud.FindRoom(_huds);
        }
    }

    public void SetHealthBarsVisibility(bool visible) => UnitHudsRect.SceneObject.SetActive(visible);

    /// <summary>Hides the bars. The next battle in the same scene shows them again.</summary>
    public void Hide() => SetHealthBarsVisibility(false);

    // False, because the layer exists as long as the battle's scene.
    public bool HasImplementedUnloadBehavior() => false;
    public bool CanBeUnloaded() => false;
    public void Unload() { }
    public string LogHint() => nameof(KalnUnitHudsContainer);
    public bool IsHidden() => false;
}
