/*
 * Works out the badges for heroes, upgrades, abilities, items and the elder shop. GetForAllUnits
 * adds up GetForUnit over the unlocked heroes, and that joins promotion, upgrades, abilities,
 * evolving and the item slots. GetForUpgrade and GetForItem go the other way: they start from a
 * thing and take the best answer among the heroes who could use it. The kept answers build on one
 * another, so after a change to the player's state Invalidate has to run before these badges are
 * asked for again.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Asks the player's state each time, except for heroes, upgrades and items: their answers are kept until <see cref="Invalidate"/>.</summary>
/// <param name="showAds">Whether the build has rewarded videos.</param>
public partial class ImprovementCalculator(IPlayerFeatures player, bool showAds)
    : IImprovementCalculator
{
    private static readonly ItemSlot[] _itemSlots = Enum.GetValues<ItemSlot>();

    private readonly Dictionary<string, ImprovementState> _getForUnitCache = [];
    private readonly Dictionary<(ItemConfigId, Level, bool), ImprovementState> _getForItemCache = [];
    private readonly Dictionary<string, ImprovementState> _getForUpgradeCache = [];
    private readonly Dictionary<(string, int), ImprovementState> _getForUnitUpgradeCache = [];
    /// <summary>
    /// Null means not worked out yet, which differs from a kept answer of None.
    /// </summary>
    private ImprovementState? _getForAllUnits;

    /// <summary>
    /// The answer for the whole collection is made from the answers per hero, and those from the
    /// answers per upgrade slot. Clearing only some would mix old and new ones.
    /// </summary>
    public void Invalidate()
    {
        _getForUnitCache.Clear();
        _getForItemCache.Clear();
        _getForUpgradeCache.Clear();
        _getForUnitUpgradeCache.Clear();
        _getForAllUnits = null;
    }

    public ImprovementState GetForUnit(string unitId)
    {
        if (_getForUnitCache.TryGetValue(unitId, out ImprovementState state)) return state;
        // Only the most urgent level survives the joining: two green upgrades and a yellow ability
        // give green 2.
        state = Combine(GetForUnitPromotion(unitId), GetForAllUnitUpgrades(unitId), GetForAllUnitAbilities(unitId), GetForUnitEvolve(unitId));
        foreach (ItemSlot slot in _itemSlots) state = state.Combine(GetForUnitItem(unitId, slot));
        return _getForUnitCache[unitId] = state;
    }

    /// <summary>Each hero counts what he could use now, so an upgrade that several could use counts for each of them.</summary>
    public ImprovementState GetForAllUnits()
    {
        if (_getForAllUnits is { } known) return known;
        ImprovementState state = default;
        List<string> units = player.UnitProgression.GetUnlockedUnitIds();
        foreach (string unitId in units) state = state.Combine(GetForUnit(unitId));
        units.ReturnToPool();
        _getForAllUnits = state;
        return state;
    }

    public ImprovementState GetForHeroCollectionTab() => GetForAllUnits().Combine(GetForElderShop());
    public ImprovementState GetForUnitPromotion(string unitId) => ImprovementState.Green(player.UnitProgression.IsPendingPromotion(unitId));
    public ImprovementState GetForUnitEvolve(string unitId) => ImprovementState.Green(player.UnitProgression.IsPendingEvolveOrAscent(unitId));

    public ImprovementState GetForAllUnitUpgrades(string unitId)
    {
        ImprovementState state = default;
        for (int i = 0; i < UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS; i++) state = state.Combine(GetForUnitUpgrade(unitId, i));
        return state;
    }

    public ImprovementState GetForUnitUpgrade(string unitId, int upgradeIndex)
    {
        if (_getForUnitUpgradeCache.TryGetValue((unitId, upgradeIndex), out ImprovementState state)) return state;
        List<UnitUpgrade> upgrades = player.UnitProgression.GetUpgradesForUnit(unitId);
        // A slot that is out of range or has no upgrade id gives none. This early return and the
        // next one are not kept, so they are worked out again on the next call.
        if (upgradeIndex >= upgrades.Count || upgrades[upgradeIndex].UpgradeId is not { } upgradeId) return default;
        int held = player.UpgradeProgression.GetAmount(upgradeId);
        // An upgrade that can be crafted counts as one in hand, however many could be made.
        if (held == 0 && player.UpgradeProgression.IsCraftable(upgradeId)) held = 1;
        // Slots before this one get the upgrades first.
        for (int i = 0; i < upgradeIndex; i++) if (upgrades[i].UpgradeId == upgradeId && !upgrades[i].Applied) held--;
        // With 1 held and two open slots for the same upgrade, the first slot still sees 1, but
        // the second sees 1 - 1 = 0 and gets no badge.
        if (held <= 0) return default;
        state = GetImprovementStateForUpgradeRequirement(player.UnitProgression.CanUpgradeBeApplied(unitId, upgradeIndex));
        return _getForUnitUpgradeCache[(unitId, upgradeIndex)] = state;
    }

    public ImprovementState GetForAllUnitAbilities(string unitId) => GetForUnitAbility(unitId, false).Combine(GetForUnitAbility(unitId, true));

    /// <summary>
    /// Requirements other than missing resources give no badge here, while
    /// GetImprovementStateForUpgradeRequirement has yellow or red for some of them.
    /// </summary>
    public ImprovementState GetForUnitAbility(string unitId, bool isActiveAbility) => player.UnitProgression.CanAbilityBeUpgraded(unitId, isActiveAbility) switch
    {
        OperationRequirements.Ready => ImprovementState.Green(1),
        OperationRequirements.MissingResources => new(ImprovementLevel.Yellow, 1),
        _ => default,
    };

    public ImprovementState GetForUnitItem(string unitId, ItemSlot itemSlot)
    {
        if (itemSlot == ItemSlot.Slot3 && !player.UnitProgression.HasTrinketSlotUnlocked(unitId)) return default;
        // A better item settles the slot, so the worn one is not looked at and a slot adds at most
        // 1.
        if (player.UnitProgression.HasBetterItemAvailable(unitId, itemSlot)) return ImprovementState.Green(1);
        return player.UnitProgression.GetItemOfUnit(itemSlot, unitId) is { } worn && player.itemProgression.GetItem(worn.ItemId) is { } item ? GetForEquippedItem(item) : default;
    }

    /// <summary>
    /// A yellow upgrade also counts as an answer, so ascension is asked only when the upgrade badge
    /// is empty.
    /// </summary>
    public ImprovementState GetForEquippedItem(IItemModel item) => GetForItemUpgrade(item) is { amount: > 0 } state ? state : GetForItemAscension(item);

    public ImprovementState GetForItemUpgrade(IItemModel item)
    {
        if (!player.FeatureUnlocker.HasUnlockedForge()) return default;
        // Missing resources show only if gold is among them. A lack of other things alone gives no
        // badge.
        return item.CanUpgrade() switch
        {
            OperationRequirements.Ready => ImprovementState.Green(1),
            OperationRequirements.MissingResources when item.MissingUpgradeCosts().Exists(cost => cost.GetResourceType() == ResourceType.gold) => new(ImprovementLevel.Yellow, 1),
            _ => default,
        };
    }

    public ImprovementState GetForItemAscension(IItemModel item) => ImprovementState.Green(item.CanAscend() == ItemAscensionStatus.OK);
    public ImprovementState GetForReplacementItem(string unitId, IItemModel item) =>
        ImprovementState.Green(player.UnitProgression.IsBetterThanEquippedItem(unitId, item));

    public ImprovementState GetForUpgrade(string upgradeId)
    {
        if (_getForUpgradeCache.TryGetValue(upgradeId, out ImprovementState state)) return state;
        return _getForUpgradeCache[upgradeId] = GetHighestLevelForAllUnits(unitId => GetForUnit(upgradeId, unitId));
    }

    /// <summary>
    /// Both ids are strings and the upgrade comes first, so swapped arguments would still compile.
    /// </summary>
    public ImprovementState GetForUnit(string upgradeId, string unitId)
    {
        ImprovementState state = default;
        // A null answer counts as no requirements. Ready twice gives green 2; Ready and
        // MissingResources give green 1.
        foreach (OperationRequirements requirements in player.UnitProgression.CanUpgradeBeApplied(unitId, upgradeId) ?? [])
            state = state.Combine(GetImprovementStateForUpgradeRequirement(requirements));
        return state;
    }

    public ImprovementState GetForItem(ItemConfigId itemConfigId, Level itemLevel, bool isInInventory)
    {
        if (_getForItemCache.TryGetValue((itemConfigId, itemLevel, isInInventory), out ImprovementState state)) return state;
        // An inventory item must still be there, unequipped, with this config and level. If not,
        // state keeps the default that TryGetValue left, and none is stored for the key.
        if (!isInInventory || player.UnitProgression.GetAllUnequippedItems().Exists(item => item.ConfigId == itemConfigId && item.Level() == itemLevel))
        {
            state = GetHighestLevelForAllUnits(unitId => player.UnitProgression.IsBetterThanEquippedItem(unitId, itemConfigId, itemLevel)
                ? GetImprovementStateForUpgradeRequirement(player.UnitProgression.CanItemBeEquipped(unitId, itemConfigId, itemLevel))
                : default);
        }
        return _getForItemCache[(itemConfigId, itemLevel, isInInventory)] = state;
    }

    public ImprovementState GetForElderShop()
    {
        if (!player.FeatureUnlocker.UseElderShop() || !player.FeatureUnlocker.HasUnlockedElderShop()) return default;
        return ImprovementState.Green(player.FeatureUnlocker.Has(Seen.ElderShopScreenAtLeastOnce) ? player.ElderShopProgression.GetAmountOfEligibleUnitsWithExcessShards() : 1);
    }

    public ImprovementState GetForResource_Expensive(ResourceCategory resourceCategory, string resource, bool onlyIncludeIfAllOtherRequirementsAreMet)
    {
        List<IUnitModel> units = player.UnitProgression.GetUnitsWhichNeedResource(resourceCategory, resource, onlyIncludeIfAllOtherRequirementsAreMet);
        // The count is read before the list goes back to the pool.
        ImprovementState state = ImprovementState.Green(units.Count);
        units.ReturnToPool();
        return state;
    }

    public ImprovementState GetForNotSeenUnitResetToken() =>
        ImprovementState.Green(player.resourceProgression.HasResourceAmount(ResourceType.unitResetToken, 1) && !player.FeatureUnlocker.Has(Seen.ResetUnitToken));

    /// <summary>Whether some hero can use a thing. It doesn't count how many.</summary>
    private ImprovementState GetHighestLevelForAllUnits(Func<string, ImprovementState> getForUnit)
    {
        ImprovementState best = default;
        List<string> units = player.UnitProgression.GetUnlockedUnitIds();
        foreach (string unitId in units)
        {
            ImprovementState state = getForUnit(unitId);
            // Only a higher level replaces the best, so heroes are not added up. A green state
            // keeps its own amount, such as 2 for two slots, while yellow and red become 1.
            if (state.Level > best.Level) best = state.Level == ImprovementLevel.Green ? state : new(state.Level, 1);
            // Nothing ranks above green, so the remaining heroes need not be asked.
            if (best.Level == ImprovementLevel.Green) break;
        }
        units.ReturnToPool();
        return best;
    }

    /// <summary>
    /// Red ranks below yellow, so a missing extra requirement shows only if nothing yellow or green
    /// is joined with it.
    /// </summary>
    private static ImprovementState GetImprovementStateForUpgradeRequirement(OperationRequirements upgradeState) => upgradeState switch
    {
        OperationRequirements.Ready => ImprovementState.Green(1),
        OperationRequirements.MissingResources or OperationRequirements.MissingDependencies => new(ImprovementLevel.Yellow, 1),
        OperationRequirements.MissingExtraRequirements => new(ImprovementLevel.Red, 1),
        _ => default,
    };

    /// <summary>
    /// The order does not matter: green 2, yellow 5 and green 1 give green 3. Without states the
    /// result is none.
    /// </summary>
    private static ImprovementState Combine(params ReadOnlySpan<ImprovementState> states)
    {
        ImprovementState result = default;
        foreach (ImprovementState state in states) result = result.Combine(state);
        return result;
    }
}
