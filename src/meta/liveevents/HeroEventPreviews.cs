using KalnBattle;

namespace KalnMeta;

/// <summary>Helps screens to show the hero of an event.</summary>
public static class HeroEventPreviews
{
    /// <summary>The type of the event's chests. Events for all factions share one.</summary>
    public static string GetChestType(string? factionId) => factionId == null
        ? HeroReleaseEventProgression.HRE_CHEST_TYPE
        : $"{HeroReleaseEventProgression.HRE_CHEST_TYPE}_{factionId.ToLowerInvariant()}";

    /// <returns>The hero at the next level, or unchanged at the last one.</returns>
    public static IUnitModel GetUnitNextLevel(IUnitModel unit, UnitRarity baseRarity, IUnitProgression unitProgression)
    {
        if (unit.IsLocked()) return new UnitModelWithOverride(unit, baseRarity, UnitLockedType.Unlocked);
        int next = unit.GetNextProgressionLevel();
        return unit.GetCurrentProgressionLevel() < next ? new UnitModelWithOverride(unit, next, unitProgression) : unit;
    }

    /// <param name="shards">The event's kind of shards.</param>
    /// <returns>Null when the level costs none of these shards.</returns>
    public static int? GetShardAmount(IUnitModel? nextLevel, ResourceType shards)
    {
        int? amount = null;
        foreach (ResourceAmount cost in nextLevel?.GetUnitProgressionChangeOrUnlockCosts()?.SelectMany(costs => costs) ?? [])
        {
            if (cost.Category == ResourceCategory.Global && cost.GetResourceType() == shards) amount = cost.Amount;
        }
        return amount;
    }
}
