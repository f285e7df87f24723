using KalnCore;

namespace KalnMeta;

/// <summary>Asks everybody anew, except for heroes, upgrades and items, whose answers it keeps until <see cref="Invalidate"/>.</summary>
/// <param name="showAds">The build has rewarded videos.</param>
public partial class ImprovementCalculator(IPlayerFeatures player, bool showAds)
    : IImprovementCalculator
{
    private static readonly ItemSlot[] _itemSlots = Enum.GetValues<ItemSlot>();

    private readonly Dictionary<string, ImprovementState> _getForUnitCache = [];
    private readonly Dictionary<(ItemConfigId, Level, bool), ImprovementState> _getForItemCache = [];
    private readonly Dictionary<string, ImprovementState> _getForUpgradeCache = [];
    private readonly Dictionary<(string, int), ImprovementState> _getForUnitUpgradeCache = [];
    private ImprovementState? _getForAllUnits;
    private UpgradeClaims? _claims;

    public void Invalidate()
    {
        _getForUnitCache.Clear();
        _getForItemCache.Clear();
        _getForUpgradeCache.Clear();
        _getForUnitUpgradeCache.Clear();
        (_getForAllUnits, _claims) = (null, null);
    }

    public ImprovementState GetForUnit(string unitId)
    {
        if (_getForUnitCache.TryGetValue(unitId, out ImprovementState state)) return state;
        state = Combine(GetForUnitPromotion(unitId), GetForUnitUpgrades(unitId), GetForAllUnitAbilities(unitId), GetForUnitEvolve(unitId));
        foreach (ItemSlot slot in _itemSlots) state = state.Combine(GetForUnitItem(unitId, slot));
        return _getForUnitCache[unitId] = state;
    }

    public ImprovementState GetForAllUnits()
    {
        if (_getForAllUnits is { } known) return known;
        ImprovementState state = default;
        List<string> units = player.UnitProgression.GetUnlockedUnitIds();
        foreach (string unitId in units) state = state.Combine(GetForUnit(unitId));
        if (state.Level == ImprovementLevel.Green) state = state with { amount = state.amount - CountSharedUpgrades(units) - CountSharedItems(units) - CountSharedCosts(units) };
        units.ReturnToPool();
        _getForAllUnits = state;
        return state;
    }

    /// <summary>Several heroes may want the same piece, and only one of them gets it.</summary>
    private int CountSharedUpgrades(List<string> units)
    {
        Dictionary<string, int> wanted = [];
        foreach (string unitId in units)
        {
            List<UnitUpgrade> upgrades = player.UnitProgression.GetUpgradesForUnit(unitId);
            for (int i = 0; i < upgrades.Count; i++)
                if (upgrades[i].UpgradeId is { } id && GetForUnitUpgrade(unitId, i).Level == ImprovementLevel.Green) wanted[id] = wanted.GetValueOrDefault(id) + 1;
        }
        // What can be made is there once.
        return wanted.Sum(it => Math.Max(0, it.Value - Math.Max(1, player.UpgradeProgression.GetAmount(it.Key))));
    }

    private int CountSharedItems(List<string> units)
    {
        Dictionary<AItemId, int> left = [];
        int shared = 0;
        foreach (string unitId in units)
        {
            foreach (ItemSlot slot in _itemSlots)
            {
                if (!IsWaitingForItem(unitId, slot)) continue;
                IItemModel? free = player.UnitProgression.GetEquippableItemsOfUnitForSlot(unitId, slot)
                    .Where(it => it.Value == ItemEquipmentStatus.Unequipped_canBeEquipped && player.UnitProgression.IsBetterThanEquippedItem(unitId, it.Key))
                    .Select(it => it.Key).FirstOrDefault(it => left.GetValueOrDefault(it.ItemId!, it.Amount) > 0);
                if (free != null) left[free.ItemId!] = left.GetValueOrDefault(free.ItemId!, free.Amount) - 1;
                else shared++;
            }
        }
        return shared;
    }

    /// <summary>What one hero takes is not there for the next.</summary>
    private int CountSharedCosts(List<string> units)
    {
        Dictionary<(ResourceCategory, string), int> left = [];
        int shared = 0;
        foreach (string unitId in units)
        {
            if (player.UnitProgression.IsPendingEvolveOrAscent(unitId)) Pay(player.UnitProgression.GetUnitProgressionChangeCostsOrNull(unitId));
            foreach (bool isActive in (ReadOnlySpan<bool>)[true, false])
                if (GetForUnitAbility(unitId, isActive).Level == ImprovementLevel.Green) Pay(player.UnitProgression.AbilityUpgradeCosts(unitId, isActive).Resources);
            foreach (ItemSlot slot in _itemSlots)
            {
                if (IsWaitingForItem(unitId, slot) || player.UnitProgression.GetItemOfUnit(slot, unitId) is not { } worn || player.itemProgression.GetItem(worn.ItemId) is not { } item) continue;
                if (GetForItemUpgrade(item).Level == ImprovementLevel.Green) Pay(item.UpgradeCosts());
            }
        }
        return shared;

        void Pay(List<ResourceAmount>? costs)
        {
            if (costs is not { Count: > 0 }) return;
            if (costs.Exists(cost => Left(cost) < cost.Amount)) shared++;
            else foreach (ResourceAmount cost in costs) left[(cost.Category, cost.Id!)] = Left(cost) - cost.Amount;
        }

        int Left(ResourceAmount cost) => left.TryGetValue((cost.Category, cost.Id!), out int rest) ? rest : player.resourceProgression.GetResourceAmount(cost.Category, cost.Id!);
    }

    private bool IsWaitingForItem(string unitId, ItemSlot slot) =>
        (slot != ItemSlot.Slot3 || player.UnitProgression.HasTrinketSlotUnlocked(unitId)) && player.UnitProgression.HasBetterItemAvailable(unitId, slot);

    public ImprovementState GetForHeroCollectionTab() => GetForAllUnits().Combine(GetForElderShop());
    public ImprovementState GetForUnitPromotion(string unitId) => ImprovementState.Green(player.UnitProgression.IsPendingPromotion(unitId));
    public ImprovementState GetForUnitEvolve(string unitId) => ImprovementState.Green(player.UnitProgression.IsPendingEvolveOrAscent(unitId));

    /// <summary>As many as the hero's page marks as ready, even if somebody else needs them more.</summary>
    private ImprovementState GetForUnitUpgrades(string unitId)
    {
        ImprovementState state = default;
        for (int i = 0; i < UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS; i++) state = state.Combine(GetForUnitUpgrade(unitId, i));
        return state;
    }

    public ImprovementState GetForAllUnitUpgrades(string unitId)
    {
        ImprovementState state = default;
        for (int i = 0; i < UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS; i++) state = state.Combine(GetUncontestedUpgrade(unitId, i));
        return state;
    }

    /// <summary>Nobody is led to a hero to use up what brings somebody else a rank. The slot itself and the hero's badge still tell that it can be filled.</summary>
    private ImprovementState GetUncontestedUpgrade(string unitId, int upgradeIndex)
    {
        ImprovementState state = GetForUnitUpgrade(unitId, upgradeIndex);
        return state.Level == ImprovementLevel.Green && (_claims ??= new(player)).IsKeptForOthers(unitId, player.UnitProgression.GetUpgradesForUnit(unitId)[upgradeIndex].UpgradeId!) ? default : state;
    }

    public ImprovementState GetForUnitUpgrade(string unitId, int upgradeIndex)
    {
        if (_getForUnitUpgradeCache.TryGetValue((unitId, upgradeIndex), out ImprovementState state)) return state;
        List<UnitUpgrade> upgrades = player.UnitProgression.GetUpgradesForUnit(unitId);
        if (upgradeIndex >= upgrades.Count || upgrades[upgradeIndex].UpgradeId is not { } upgradeId) return default;
        int held = player.UpgradeProgression.GetAmount(upgradeId);
        if (held == 0 && player.UpgradeProgression.IsCraftable(upgradeId)) held = 1;
        // Slots before this one come first.
        for (int i = 0; i < upgradeIndex; i++) if (upgrades[i].UpgradeId == upgradeId && !upgrades[i].Applied) held--;
        if (held <= 0) return default;
        state = GetImprovementStateForUpgradeRequirement(player.UnitProgression.CanUpgradeBeApplied(unitId, upgradeIndex));
        return _getForUnitUpgradeCache[(unitId, upgradeIndex)] = state;
    }

    public ImprovementState GetForAllUnitAbilities(string unitId) => GetForUnitAbility(unitId, false).Combine(GetForUnitAbility(unitId, true));

    public ImprovementState GetForUnitAbility(string unitId, bool isActiveAbility) => player.UnitProgression.CanAbilityBeUpgraded(unitId, isActiveAbility) switch
    {
        OperationRequirements.Ready => ImprovementState.Green(1),
        OperationRequirements.MissingResources => new(ImprovementLevel.Yellow, 1),
        _ => default,
    };

    public ImprovementState GetForUnitItem(string unitId, ItemSlot itemSlot)
    {
        if (itemSlot == ItemSlot.Slot3 && !player.UnitProgression.HasTrinketSlotUnlocked(unitId)) return default;
        if (IsWaitingForItem(unitId, itemSlot)) return ImprovementState.Green(1);
        return player.UnitProgression.GetItemOfUnit(itemSlot, unitId) is { } worn && player.itemProgression.GetItem(worn.ItemId) is { } item ? GetForEquippedItem(item) : default;
    }

    public ImprovementState GetForEquippedItem(IItemModel item) => GetForItemUpgrade(item) is { amount: > 0 } state ? state : GetForItemAscension(item);

    public ImprovementState GetForItemUpgrade(IItemModel item)
    {
        if (!player.FeatureUnlocker.HasUnlockedForge()) return default;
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

    public ImprovementState GetForUnit(string upgradeId, string unitId)
    {
        ImprovementState state = default;
        foreach (OperationRequirements requirements in player.UnitProgression.CanUpgradeBeApplied(unitId, upgradeId) ?? [])
            state = state.Combine(GetImprovementStateForUpgradeRequirement(requirements));
        return state;
    }

    public ImprovementState GetForItem(ItemConfigId itemConfigId, Level itemLevel, bool isInInventory)
    {
        if (_getForItemCache.TryGetValue((itemConfigId, itemLevel, isInInventory), out ImprovementState state)) return state;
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
        ImprovementState state = ImprovementState.Green(units.Count);
        units.ReturnToPool();
        return state;
    }

    public ImprovementState GetForNotSeenUnitResetToken() =>
        ImprovementState.Green(player.resourceProgression.HasResourceAmount(ResourceType.unitResetToken, 1) && !player.FeatureUnlocker.Has(Seen.ResetUnitToken));

    /// <summary>Tells that some hero can use a thing, not how many.</summary>
    private ImprovementState GetHighestLevelForAllUnits(Func<string, ImprovementState> getForUnit)
    {
        ImprovementState best = default;
        List<string> units = player.UnitProgression.GetUnlockedUnitIds();
        foreach (string unitId in units)
        {
            ImprovementState state = getForUnit(unitId);
            if (state.Level > best.Level) best = state.Level == ImprovementLevel.Green ? state : new(state.Level, 1);
            if (best.Level == ImprovementLevel.Green) break;
        }
        units.ReturnToPool();
        return best;
    }

    private static ImprovementState GetImprovementStateForUpgradeRequirement(OperationRequirements upgradeState) => upgradeState switch
    {
        OperationRequirements.Ready => ImprovementState.Green(1),
        OperationRequirements.MissingResources or OperationRequirements.MissingDependencies => new(ImprovementLevel.Yellow, 1),
        OperationRequirements.MissingExtraRequirements => new(ImprovementLevel.Red, 1),
        _ => default,
    };

    private static ImprovementState Combine(params ReadOnlySpan<ImprovementState> states)
    {
        ImprovementState result = default;
        foreach (ImprovementState state in states) result = result.Combine(state);
        return result;
    }
}
