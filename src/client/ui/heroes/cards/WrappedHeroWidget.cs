using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Puts a unit's card into a list or grid and scales it to the size that it gets there.</summary>
public sealed partial class WrappedHeroWidget : PoolableWidget, IWidgetWithData<HeroWidgetData>
{
    /// <summary>The height of a card divided by its width.</summary>
    public const float Shape = HeroWidgetView.Height / HeroWidgetView.Width;

    private HeroWidget? _heroWidget;
    private WrappedHeroWidgetData? _data;
    private float? _scale;

    /// <summary>The card, which is taken from the pool when it is first needed.</summary>
    public HeroWidget HeroWidget => _heroWidget == null ? _heroWidget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), Transform) : _heroWidget;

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

    /// <summary>Shows a unit whose card opens its page. The tap sounds like any other button.</summary>
    /// <param name="showGreenDotForUpgradeId">The upgrade to which the dot is limited; null for no dot.</param>
    public void Load(IUnitModel unitModel, Action<IUnitModel>? onHeroTapped, string? showGreenDotForUpgradeId = null) => Load(new HeroWidgetData
    {
        unitModel = unitModel, buttonSoundType = ButtonSoundGlobalConfigType.General, onHeroTapped = (_, tapped) => onHeroTapped?.Invoke(tapped),
        showGreenDot = showGreenDotForUpgradeId != null, showGreenDotForUpgradeId = showGreenDotForUpgradeId,
    });

    /// <param name="scale">The card's scale; null to fill the place.</param>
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

    /// <summary>Disconnects the old entry, so that it does not change the card any more.</summary>
    private void Release()
    {
        // The list may have given the entry another card already.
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

/// <summary>The data of a <see cref="WrappedHeroWidget"/> in a list.</summary>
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
