using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The tile of an amount of one resource.</summary>
public sealed class ResourceWidget : PoolableWidget
{
    public record struct Options
    {
        public enum Size { Medium = 0, Large = 1 }
        public sealed record ProgressBar(int CurrentAmount, int NeededAmount, int OldAmount, bool Animated);

        /// <summary>It may be more.</summary>
        public bool IsAmountVariable;
        public bool HideAmount;
        public bool ShowProgressBar;
        public ProgressBar? ShowLockedUnitAnimatedShardsProgressBar;
        public Size ResourceSize;

        /// <summary>How many are needed.</summary>
        public int? SecondAmount;
        public Color? AmountColor;
        public UnitAffinity? Affinity;
        public string? FactionId;
        public bool ShowGrey;
        public bool ShowTooltipOnClick;

        /// <summary>Tells when the resource makes somebody better.</summary>
        public bool ShowGreenDot;
    }

    private RewardWidget _tile = null!;
    private Action? _onClick;

    public void Show(ResourceCategory resourceCategory, string resource, int amount, Options options = default, Action? onClick = null)
    {
        _onClick = onClick;
        _tile = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y), Transform);
        _tile.Show(Reward.ForResource(resourceCategory, resource, amount), new() { ShowGreyedOut = options.ShowGrey });
    }

    public void Show(ResourceType resourceType, int amount, Options options = default, Action? onClick = null) =>
        Show(ResourceCategory.Global, resourceType.ToConfigString(), amount, options, onClick);
    public void Show(ResourceAmount resourceAmount, Options options = default, Action? onClick = null) =>
        Show(resourceAmount.Category, resourceAmount.Id ?? "", resourceAmount.Amount, options, onClick);

    public void OnClick() => _onClick?.Invoke();
}
