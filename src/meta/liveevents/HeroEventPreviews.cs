using KalnBattle;

namespace KalnMeta;

/// <summary>What screens tell about the hero whom an event brings.</summary>
public static class HeroEventPreviews
{
    /// <summary>Events of all heroes share one set of chests.</summary>
    public static string GetChestType(string? factionId) => factionId == null
        ? HeroReleaseEventProgression.HRE_CHEST_TYPE
        : $"{HeroReleaseEventProgression.HRE_CHEST_TYPE}_{factionId.ToLowerInvariant()}";

    /// <returns>The hero itself at its last level.</returns>
    public static IUnitModel GetUnitNextLevel(IUnitModel unit, UnitRarity baseRarity, IUnitProgression unitProgression)
    {
        if (unit.IsLocked()) return new UnitModelWithOverride(unit, baseRarity, UnitLockedType.Unlocked);
        int next = unit.GetNextProgressionLevel();
        return unit.GetCurrentProgressionLevel() < next ? new UnitModelWithOverride(unit, next, unitProgression) : unit;
    }

    /// <param name="shards">Those of the event.</param>
    /// <returns>None when the level costs none of them.</returns>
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
