using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The tile of a resource with its amount.</summary>
public sealed class ResourceWidget : PoolableWidget
{
    public record struct Options
    {
        public enum Size { Medium = 0, Large = 1 }
        public sealed record ProgressBar(int CurrentAmount, int NeededAmount, int OldAmount, bool Animated);

        /// <summary>Whether the amount may be higher than the shown one.</summary>
        public bool IsAmountVariable;
        public bool HideAmount;
        public bool ShowProgressBar;
        public ProgressBar? ShowLockedUnitAnimatedShardsProgressBar;
        public Size ResourceSize;

        /// <summary>The needed amount; null when only the owned one is shown.</summary>
        public int? SecondAmount;

        /// <summary>A text that replaces the amount.</summary>
        public string? AmountText;
        public Color? AmountColor;
        public UnitAffinity? Affinity;

        /// <summary>The faction of the event to which the currency belongs; null for the present event.</summary>
        public string? FactionId;
        public bool ShowGrey;
        public bool ShowTooltipOnClick;

        /// <summary>Whether a dot shows that the resource can improve a hero.</summary>
        public bool ShowGreenDot;
    }

    private Reward _reward = null!;
    private RewardWidget _tile = null!;
    private RectProgressBar? _progress;

    /// <summary>The amount to which the bar is animated when the tile is fully visible.</summary>
    private int? _progressNow;
    private Action? _onClick;
    private bool _showsTooltip;

    /// <param name="resource">The id within the category: a currency, a hero, a faction, an alliance or a rarity.</param>
    /// <param name="onClick">Called on a tap; null to explain the resource.</param>
    public void Show(ResourceCategory resourceCategory, string resource, int amount, Options options = default, Action? onClick = null)
    {
        // Heroes that will be unlocked are stored as a resource, but are not shown as one.
        if (resourceCategory is < ResourceCategory.Unknown and not ResourceCategory.PendingHeroUnlocks && IsKnown(resourceCategory, resource))
        {
            Show(Reward.ForResource(resourceCategory, resource, amount), options, onClick);
            return;
        }
        WidgetPool.ReturnAllTrackedInstances(this);
        ShowProgress(null);
        if (resourceCategory >= ResourceCategory.Unknown)
            KalnViewLogger.Log($"[ResourceWidget] Can't display {resourceCategory} {resource}", KalnCore.LogTopic.Resources, KalnCore.LogLevel.Warning);
    }

    private static bool IsKnown(ResourceCategory category, string resource) => category switch
    {
        ResourceCategory.Global => NamingConventions_Resources.GetResourceType(resource) != null,
        ResourceCategory.AffinityCoins => NamingConventions_Resources.GetUnitAffinity(resource) != null,
        _ => true,
    };

    /// <summary>Shows experience, which has an amount like a resource.</summary>
    public void ShowXp(int amount, Options options = default) => Show(Reward.ForXp(Reward.QuestXpId, amount), options, null);

    /// <summary>Shows shards that unlock a hero during an event.</summary>
    public void ShowLegendaryEventShard(string resource, int amount, Options options = default) =>
        Show(Reward.ForResource(ResourceCategory.Shards, resource, amount), options, null, Rarity.Legendary);

    private void Show(Reward reward, Options options, Action? onClick, Rarity? rarity = null)
    {
        (_reward, _onClick, _showsTooltip) = (reward, onClick, options.ShowTooltipOnClick || onClick == null);
        WidgetPool.ReturnAllTrackedInstances(this);
        _tile = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y), Transform);
        (_tile.OnTap, _tile.Transform.SiblingIndex) = (OnClick, 0);
        _tile.Show(_reward, new() { ShowGreyedOut = options.ShowGrey, HideGreenDot = !options.ShowGreenDot, Rarity = rarity, FactionId = options.FactionId });
        var bar = options.ShowLockedUnitAnimatedShardsProgressBar
            ?? (options is { ShowProgressBar: true, SecondAmount: { } all } && reward.ResourceCategory == ResourceCategory.Shards ? new Options.ProgressBar(reward.Amount, all, reward.Amount, false) : null);
        _tile.ShowText(
            options.AmountText ?? (options.HideAmount || bar != null ? "" : options.IsAmountVariable ? $"{Numbers.Write(reward.Amount)}+"
                : options.SecondAmount is { } needed ? $"{Numbers.Write(reward.Amount)}/{Numbers.Write(needed)}" : Numbers.Write(reward.Amount)),
            options.AmountColor);
        ShowProgress(bar);
    }

    /// <inheritdoc cref="RewardWidget.ShowPicture"/>
    internal void ShowPicture(Sprite picture) => _tile.ShowPicture(picture);

    public void Show(ResourceType resourceType, int amount, Options options = default, Action? onClick = null) =>
        Show(ResourceCategory.Global, resourceType.ToConfigString(), amount, options, onClick);
    public void Show(ResourceAmount resourceAmount, Options options = default, Action? onClick = null) =>
        Show(resourceAmount.Category, resourceAmount.Id ?? "", resourceAmount.Amount, options, onClick);

    /// <summary>Shows the resource of a reward. Does nothing for rewards of other kinds.</summary>
    public void Show(Reward reward)
    {
        if (reward is { Type: RewardType.Resource, ResourceCategory: { } category }) Show(category, reward.Id ?? "", reward.Amount);
    }

    /// <inheritdoc cref="Show(Reward)"/>
    public void Show(PossibleReward possibleReward)
    {
        if (possibleReward.Reward is { } reward) Show(reward);
    }

    /// <summary>Called when the tile has arrived at its place.</summary>
    public void OnFullyVisible()
    {
        if (_progressNow is { } amount) _progress!.AnimateToValue(amount);
        _progressNow = null;
    }

    public void OnClick()
    {
        if (_showsTooltip && TooltipManager != null) RewardWidget.ShowResourceTooltip(SceneObject, _reward, LootSource.Chest, null, TooltipManager, Player);
        _onClick?.Invoke();
    }

    private void ShowProgress(Options.ProgressBar? bar)
    {
        if (_progress != null) _progress.SceneObject.SetActive(bar != null);
        _progressNow = null;
        if (bar == null) return;
        var size = RectTransform.SizeDelta.X;
        _progress ??= RectProgressBar.Create(this, Align.LowerCenter, 0, 8, size - 16, size * 0.2f);
        _progress.LightsUpWhenFull = true;
        _progress.SceneObject.SetActive(true);
        _progress.Init(bar.NeededAmount, updateText: true);
        _progress.ImmediatelySetValue(bar.Animated ? bar.OldAmount : bar.CurrentAmount);
        if (bar.Animated) _progressNow = bar.CurrentAmount;
    }
}
