using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Holds the card of a unit in lists and grids, in whatever size these give it.</summary>
public sealed partial class WrappedHeroWidget : PoolableWidget, IWidgetWithData<HeroWidgetData>
{
    /// <summary>Height of a card for its width.</summary>
    public const float Shape = HeroWidgetView.Height / HeroWidgetView.Width;

    private HeroWidget? _heroWidget;
    private WrappedHeroWidgetData? _data;
    private float? _scale;

    /// <summary>Taken when it is first asked for.</summary>
    public HeroWidget HeroWidget => _heroWidget == null ? _heroWidget = WidgetPool.GetTrackedInstance(this, GuiId, Templates.Get<HeroWidget>(), Transform) : _heroWidget;

    public void Show(WrappedHeroWidgetData data)
    {
        Release();
        (_data, data.Widget) = (data, this);
        Load(new HeroWidgetData
        {
            unitModel = data.unitModel, buttonSoundType = ButtonSoundGlobalConfigType.General, showGreenDot = data.showGreenDot, showGreenDotForUpgradeId = data.showGreenDotForUpgradeId,
            showMaxedOutEffectIfMaxedOut = data.showMaxedOutEffectIfMaxedOut, Options = data.Options, onHeroTapped = (_, unit) => data.HandleOnHeroTapped(this, unit),
        }, data.Scale);
        HeroWidget.SetUnitCappedMarkerVisibility(data.ShowGuildWarsMarker);
        HeroWidget.SetSelectionVisibility(data.IsSelectionVisible);
        if (!data.IsAvailable) HeroWidget.SetAvailability(false);
        if (data.ShowDebugInfo) ShowDebugInfo();
    }

    /// <summary>For lists of heroes to whom a tap leads, so that it sounds like any other way.</summary>
    /// <param name="showGreenDotForUpgradeId">None has no dot.</param>
    public void Load(IUnitModel unitModel, Action<IUnitModel>? onHeroTapped, string? showGreenDotForUpgradeId = null) => Load(new HeroWidgetData
    {
        unitModel = unitModel, buttonSoundType = ButtonSoundGlobalConfigType.General, onHeroTapped = (_, tapped) => onHeroTapped?.Invoke(tapped),
        showGreenDot = showGreenDotForUpgradeId != null, showGreenDotForUpgradeId = showGreenDotForUpgradeId,
    });

    /// <param name="scale">None fills the place.</param>
    public void Load(HeroWidgetData data, float? scale = null)
    {
        _scale = scale;
        HeroWidget.Show(data);
        Fit();
    }

    void IWidgetWithData<HeroWidgetData>.Show(HeroWidgetData data) => Load(data);

    /// <inheritdoc cref="HeroWidget.TellAtRest"/>
    public void TellAtRest() => HeroWidget.TellAtRest();

    public void SetSelectionVisibility(bool isVisible) => HeroWidget.SetSelectionVisibility(isVisible);
    public void SetAvailability(bool isAvailable) => HeroWidget.SetAvailability(isAvailable);
    public void SetAliveVisibility(bool isAlive) => HeroWidget.SetAliveVisibility(isAlive);
    public void SetRemoveMarkerVisibility(bool isVisible) => HeroWidget.SetRemoveMarkerVisibility(isVisible);

    /// <inheritdoc cref="HeroWidget.ShowDebugInfo"/>
    public void ShowDebugInfo() => HeroWidget.ShowDebugInfo();

    public override void ReturnToPool()
    {
        _heroWidget = null;
        Release();
        base.ReturnToPool();
    }

    /// <summary>An entry that is not shown any more must not change what is shown in its place.</summary>
    private void Release()
    {
        // Its list may have given it another card before this one came back.
        if (_data?.Widget == this) _data.Widget = null;
        _data = null;
    }

    protected override void OnRectChanged()
    {
        if (_heroWidget != null) Fit();
    }

    private void Fit()
    {
        var place = RectTransform.Rect.Size;
        Pieces.At(_heroWidget!, Align.MiddleCenter, 0, 0, HeroWidgetView.Width, HeroWidgetView.Height);
        _heroWidget!.Transform.LocalScale = new(_scale ?? MathF.Max(0.01f, MathF.Min(place.X / HeroWidgetView.Width, place.Y / HeroWidgetView.Height)));
    }
}

/// <summary>An entry of such a list.</summary>
public sealed class WrappedHeroWidgetData
{
    public IUnitModel unitModel = null!;
    public Action<WrappedHeroWidgetData, IUnitModel, WrappedHeroWidget>? onHeroTapped;
    public bool showGreenDot;
    public string? showGreenDotForUpgradeId;
    public UnitRarity? showMaxedOutEffectIfMaxedOut;
    public bool IsAvailable = true;
    public float? Scale;
    public bool ShowGuildWarsMarker, ShowDebugInfo;
    public HeroWidget.Options Options;
    internal WrappedHeroWidget? Widget;

    public bool IsSelectionVisible { get; set; }
    public Transform? FlyoutSource => Widget == null ? null : Widget.Transform;

    public void SetSelectionVisibility(bool isVisible)
    {
        IsSelectionVisible = isVisible;
        if (Widget != null) Widget.SetSelectionVisibility(isVisible);
    }

    public void HandleOnHeroTapped(WrappedHeroWidget widget, IUnitModel unit) => onHeroTapped?.Invoke(this, unit, widget);
}
