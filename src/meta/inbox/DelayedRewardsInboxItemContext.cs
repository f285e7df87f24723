/*
 * Describes what a delayed delivery is about, with one class for each known kind of context. The
 * converter at the end maps a DelayedRewardsInboxItemContextType to a factory in Creators and
 * names the unknown context as the fallback. DelayedRewardsInboxItem.HasValidRewards later asks
 * IsValid whether the context carries the id it needs.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Tells to which purchase, event or battle the rewards of a delivery belong.</summary>
[JsonConverter(typeof(DelayedRewardsInboxItemContextJsonConverter))]
public interface IDelayedRewardsInboxItemContext
{
    string? type { get; set; }
    bool IsValid();
}

public class DelayedRewardsInboxItemUnitResetContext : IDelayedRewardsInboxItemContext
{
    public string? type { get; set; }
    public string? unitId { get; set; }
    public bool eventUnit { get; set; }
    public UnitRarity rarity { get; set; }
    public int baseProgressionIndex { get; set; }
    public List<ItemInventoryStateDto>? unequippedItems { get; set; }

    /// <summary>
    /// Only a null id fails. The other fields may be missing, and ToString shows missing items as
    /// an empty list.
    /// </summary>
    public bool IsValid() => unitId != null;
    public override string ToString() => $"unitId: {unitId}, unequippedItems: [{string.Join(", ", unequippedItems ?? [])}], type: {type}";
}

public class DelayedRewardsInboxItemSummoningPortalContext : IDelayedRewardsInboxItemContext
{
    public string? type { get; set; }
    public string? portalId { get; set; }
    public bool isLiveEvent { get; set; }

    public bool IsValid() => portalId != null;
    public override string ToString() => $"portalId: {portalId}, type: {type}";
}

public class DelayedRewardsInboxItemUnknownContext : IDelayedRewardsInboxItemContext
{
    public string? type { get; set; }

    /// <summary>
    /// Never valid, so HasValidRewards refuses a delivery with this context even when it has
    /// rewards.
    /// </summary>
    public bool IsValid() => false;
    public override string ToString() => $"type: {type}";
}

public sealed class DelayedRewardsInboxItemContextJsonConverter : AEnumTypeToClassJsonConverter<DelayedRewardsInboxItemContextType, IDelayedRewardsInboxItemContext>
{
    /// <summary>
    /// Holds factories, not instances: contexts have setters, so two deliveries must not share one
    /// object.
    /// </summary>
    protected override IReadOnlyDictionary<DelayedRewardsInboxItemContextType, Func<IDelayedRewardsInboxItemContext>> Creators { get; } =
        new Dictionary<DelayedRewardsInboxItemContextType, Func<IDelayedRewardsInboxItemContext>>
        {
            [DelayedRewardsInboxItemContextType.resetUnit] = () => new DelayedRewardsInboxItemUnitResetContext(),
            [DelayedRewardsInboxItemContextType.summoningPortal] = () => new DelayedRewardsInboxItemSummoningPortalContext(),
        };

    protected override DelayedRewardsInboxItemContextType DefaultType => DelayedRewardsInboxItemContextType.unknown;
    protected override IDelayedRewardsInboxItemContext CreateDefault() => new DelayedRewardsInboxItemUnknownContext();
}
