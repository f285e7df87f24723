/*
 * Carries a unit through unlocking, progression steps, promotion and reset. Prices start as names
 * with amounts in the configuration, and `ConvertToUnitSpecificCosts` turns them into resources
 * for one unit. Unlocking has several alternative prices, of which `FindPayable` takes the first
 * that the player can afford, while a progression step has only one price. Actions pay and change
 * the local state, send the event to the server and save. A reset also keeps an action that
 * restores the earlier state if the server refuses.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>Replaces general names of costs, such as "shards", by the resources of the unit.</summary>
    public List<ResourceAmount>? ConvertToUnitSpecificCosts(string unitId, Dictionary<string, int>? configCosts)
    {
        // Null stands for "no costs" as well as for a unit outside the line-up.
        // `IsPendingEvolveOrAscent` reads null as nothing to pay.
        if (configCosts is not { Count: > 0 } || !_unitsConfig.lineup.TryGetValue(unitId, out var config)) return null;
        List<ResourceAmount> costs = [];
        foreach (var (name, amount) in configCosts)
        {
            // A name is resolved in steps: as a category, then as the category of a loot reward,
            // and last as a global resource type. For example, 40 of a name that means `Shards`
            // become 40 `Shards` with the unit's id. A name that fits none of these is left out.
            ResourceCategory? category = NamingConventions_Resources.GetResourceCategory(name);
            Reward? reward = null;
            if (category == null)
            {
                // Global resources are found by their names alone.
                reward = NamingConventions_Resources.GetResourceType(name) == null ? _lootProgression.GetReward(name, amount) : null;
                category = reward?.ResourceCategory;
                // Set back to null so that the category branch below, which would give a global
                // resource no id, is not taken.
                if (category == ResourceCategory.Global) category = null;
            }
            if (category is { } known) costs.Add(new(known, GetIdOfCost(known, unitId, config, reward), amount));
            else if (NamingConventions_Resources.GetResourceType(name) != null) costs.Add(new(ResourceCategory.Global, name, amount));
        }
        // Never returns an empty list. `FindPayable` depends on this when it reads the first cost
        // of an alternative.
        return costs.Count > 0 ? costs : null;
    }

    /// <summary>
    /// Gives the price of the next step: a unit at index 4 pays what is configured for step 5. The
    /// test for the maximum keeps the index inside the list of steps.
    /// </summary>
    public List<ResourceAmount>? GetUnitProgressionChangeCostsOrNull(string unitId) =>
        _unitProgressionData.HasUnit(unitId) && GetProgressionLevel(unitId) is var index && !IsMaxProgressionLevel(index, unitId)
            ? GetUnitProgressionChangeCostsOrNull(unitId, index + 1)
            : null;

    /// <summary>
    /// Looks for a price in three places: the hero's own steps, the steps of the hero release
    /// event, then the general steps. The index is not checked here, so it must exist in the list
    /// that is used.
    /// </summary>
    public List<ResourceAmount>? GetUnitProgressionChangeCostsOrNull(string unitId, int progressionIndex)
    {
        Dictionary<string, int>? costs = GetOwnSteps(unitId) is { } own ? own[progressionIndex].ascensionCosts : null;
        // The player can only get legendary event shards during the hero's event. At other times the hero costs his ordinary shards.
        if (costs?.ContainsKey(ResourceType.legendaryEventShards.ToConfigString()) == true && !_legendaryEventProgression.IsUnlockableUnit(unitId)) costs = null;
        // Also reached when the event price was discarded just above, so a hero in a release event
        // gets that event's price before the general one.
        if (costs == null && _heroReleaseEventProgression.IsUnlockableUnit(unitId)) costs = _unitsConfig.heroProgressionSteps[progressionIndex].ascensionCosts;
        return ConvertToUnitSpecificCosts(unitId, costs ?? GetSteps(unitId)[progressionIndex].costs);
    }

    /// <summary>
    /// Each inner list is a complete price, and paying one of them is enough. The order is a rule,
    /// since the first payable price is the one spent: release event, own steps, pending unlock,
    /// then conversion. Null means that the unit is already owned.
    /// </summary>
    public List<List<ResourceAmount>>? GetUnitUnlockCosts(string unitId)
    {
        if (_unitProgressionData.HasUnit(unitId)) return null;
        List<List<ResourceAmount>> alternatives = [];
        if (_heroReleaseEventProgression.IsUnlockableUnit(unitId))
        {
            UnitRarity baseRarity = _heroReleaseEventProgression.GetUnlockableUnitBaseRarity(unitId) ?? UnitRarity.Common;
            // The price covers every step from the first up to the one where the base rarity
            // begins. If that is index 3, the costs of steps 0 to 3 are added up.
            Add(SumAscensionCosts(_unitsConfig.heroProgressionSteps, GetMinProgressionLevelForRarity(baseRarity, unitId)));
        }
        UnitRarity rarity = GetRarity(unitId);
        // `FindIndex` gives -1 if no own step has this rarity. `Math.Max` turns that into 0, so
        // the first step alone is charged.
        if (GetOwnSteps(unitId) is { } own) Add(SumAscensionCosts(own, Math.Max(0, own.FindIndex(step => step.rarity == rarity))));
        // A single pending unlock of this hero pays for everything; the conversion fills in the
        // unit's id.
        Add(new() { [ResourceCategory.PendingHeroUnlocks.ToConfigString()] = 1 });
        // The table must have an entry for the rarity, otherwise the indexer throws.
        Add((IsMachineOfWar(unitId) ? _unitsConfig.heroConversionMoW : _unitsConfig.heroConversion)[rarity]);
        return alternatives;

        void Add(Dictionary<string, int> costs)
        {
            // An empty price, such as a sum of steps without costs, converts to null and does not
            // become a free alternative.
            if (ConvertToUnitSpecificCosts(unitId, costs) is not { } alternative) return;
            alternatives.Add(alternative);
            int shards = alternative.FindIndex(cost => cost.IsLegendaryEventShards());
            // Right after a price with event shards comes a second one, payable with shards stored
            // for this hero. 400 event shards give an alternative of 400
            // `LegendaryEventShardsInternal` with the unit's id, without the other costs of the
            // first price.
            if (shards >= 0) alternatives.Add([new(ResourceCategory.LegendaryEventShardsInternal, unitId, alternative[shards].Amount)]);
        }
    }

    /// <summary>
    /// Null for an owned unit means that it is at its maximum or that the next step has no costs.
    /// </summary>
    public List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts(string unitId)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return GetUnitUnlockCosts(unitId);
        return GetUnitProgressionChangeCostsOrNull(unitId) is { } costs ? [costs] : null;
    }

    /// <summary>
    /// Tells whether the unit could be unlocked now. `potentialRewardUsed` is counted as if the
    /// player already had it, for instance to show what a reward would make possible.
    /// </summary>
    public bool IsPendingUnlock(string unitId, ResourceCategory? filterByResourceCategory = null, ResourceAmount? potentialRewardUsed = null)
    {
        if (GetUnitUnlockCosts(unitId) is not { } alternatives) return false;
        // Asking for pending unlocks also accepts prices made up entirely of shards or of the
        // hero's stored event shards. The potential reward is left out of these two tests and
        // counts only in the last one.
        if (filterByResourceCategory == ResourceCategory.PendingHeroUnlocks
            && (FindPayable(alternatives, unitId, ResourceCategory.Shards, null) ?? FindPayable(alternatives, unitId, ResourceCategory.LegendaryEventShardsInternal, null)) != null)
        {
            return true;
        }
        return FindPayable(alternatives, unitId, filterByResourceCategory, potentialRewardUsed) != null;
    }

    public bool IsPendingEvolveOrAscent(string unitId)
    {
        if (!_unitProgressionData.HasUnit(unitId) || IsMaxProgressionLevel(GetProgressionLevel(unitId), unitId)) return false;
        // A step without costs can be taken at once, hence `true` for null. Event shards count
        // only while the event belongs to this hero, even if the player has enough of them.
        return GetUnitProgressionChangeCostsOrNull(unitId)?.TrueForAll(cost => !IsForAnotherHero(cost, unitId) && CanPay(cost)) ?? true;
    }

    public bool IsPendingPromotion(string unitId) =>
        _unitProgressionData.HasUnit(unitId) && _unitProgressionData.GetUnit(unitId).upgrades.Count == NUM_PROGRESS_UPGRADE_SLOTS;

    /// <summary>
    /// One entry point for two actions: a locked unit is unlocked, an owned one goes up one step.
    /// `GetUnitUnlockCosts` returns null for an owned unit, so the two branches cannot mix. If
    /// neither can be paid, nothing is changed or sent.
    /// </summary>
    public void AscentOrEvolveOrUnlockUnit(string unitId)
    {
        Breadcrumb("Ascent, Evolve or unlock: {0}", unitId);
        bool isNewUnit = false, isUsingEventShards;
        if (GetUnitUnlockCosts(unitId) is { } alternatives && FindPayable(alternatives, unitId, null, null) is { } costs)
        {
            isUsingEventShards = Pay(costs);
            isNewUnit = AddNewUnitLocally(unitId, isOnlyUnit: true);
        }
        else if (IsPendingEvolveOrAscent(unitId))
        {
            // Has to be paid before `ApplyEvolve`, because the price is derived from the present
            // index. Afterwards the same call would charge for the following step.
            isUsingEventShards = Pay(GetUnitProgressionChangeCostsOrNull(unitId));
            ApplyEvolve(_unitProgressionData.GetUnit(unitId));
        }
        else return;
        _playerProgression.UpdatePowerLevelLocally();
        // The quest handler has heard of the new unit or level by now, so `ClaimQuestChanges` must
        // not be moved before the branches above.
        _gameEventService.EvolveUnit(unitId, CreatePowerConcern(), _questEvents.ClaimQuestChanges(), isUsingEventShards);
        if (isNewUnit)
        {
            foreach (QuestName quest in _unitsConfig.lineup.GetValueOrDefault(unitId)?.unlockQuestIds ?? [])
            {
                _questProgression.AddQuest(quest, null, null, null, questLocked: false, addLocalOnly: false);
            }
        }
        Save();
    }

    public void PromoteUnit(string unitId)
    {
        Breadcrumb("Promote unit: {0}", unitId);
        // Repeats the check of the caller, so a promotion without all upgrade slots filled is
        // ignored and sends no event.
        if (!IsPendingPromotion(unitId)) return;
        _unitProgressionData.GetUnit(unitId).Promote();
        _questEventHandler.HeroRankChanged();
        _gameEventService.PromoteUnit(unitId, _questEvents.ClaimQuestChanges(), CreatePowerConcern());
        Save();
        _playerProgression.UpdatePowerLevelLocally();
    }

    /// <summary>
    /// Each unlock is paid before the next unit is checked, so shared resources cannot be spent
    /// twice. The filter decides only whether a unit is unlocked; the price is then chosen again
    /// without it, in the order of the alternatives.
    /// </summary>
    public void UnlockAllPendingUnits()
    {
        Breadcrumb("Unlock all pending units");
        foreach (string unitId in _unitsConfig.lineup.Keys)
        {
            if (IsPendingUnlock(unitId, ResourceCategory.PendingHeroUnlocks)) AscentOrEvolveOrUnlockUnit(unitId);
        }
    }

    /// <summary>
    /// Considers owned units only. Ability tokens are matched against the upgrades of both
    /// abilities, other categories against the next progression step.
    /// `onlyIncludeIfAllOtherRequirementsAreMet` has an effect only for ability tokens.
    /// </summary>
    public List<IUnitModel> GetUnitsWhichNeedResource(ResourceCategory category, string resourceId, bool onlyIncludeIfAllOtherRequirementsAreMet)
    {
        if (category.IsAbilityToken() || category == ResourceCategory.machinesOfWarToken)
        {
            // Needing the token for one of the two abilities is enough.
            return GetOwned(unit => IsNeededForAbility(unit, isPrimary: true) || IsNeededForAbility(unit, isPrimary: false));
        }
        if (category is ResourceCategory.Global or ResourceCategory.ItemAscensionResource or ResourceCategory.Unknown) return [];
        return GetOwned(unit => IsAmong(unit.GetUnitProgressionChangeCosts()));

        List<IUnitModel> GetOwned(Func<IUnitModel, bool> needsIt) => ListPool<IUnitModel>.Get(OwnedIds.Select(GetUnit).Where(needsIt));
        bool IsAmong(List<ResourceAmount>? costs) => costs?.Exists(cost => cost.Category == category && cost.Id == resourceId) == true;
        bool IsNeededForAbility(IUnitModel unit, bool isPrimary) => IsAmong(unit.AbilityUpgradeCosts(isPrimary).Resources)
            && (!onlyIncludeIfAllOtherRequirementsAreMet || unit.CanAbilityBeUpgraded(isPrimary) is not (OperationRequirements.Used or OperationRequirements.MissingExtraRequirements));
    }

    // Reset

    public ResourceAmount GetCharacterResetCost() => new(ResourceType.unitResetToken, 1);

    public void FetchResetUnitPreview(string unitId, Action<List<RewardDto>?, DelayedRewardsInboxItemUnitResetContext?>? onFinish) =>
        _gameEventService.PreviewResetUnit(unitId, (dto, error) =>
        {
            // A missing list of rewards becomes an empty one, so that a null list tells the
            // receiver of a failed request. The context is null if it is of another type.
            if (error == null) onFinish?.Invoke(dto?.rewards ?? [], dto?.context as DelayedRewardsInboxItemUnitResetContext);
            else
            {
                _logger.Log("UnitProgression.PreviewResetUnit: GameEvent Error", LogTopic.Units, LogLevel.Error, StackDict.New("dto", dto, "error", error));
                onFinish?.Invoke(null, null);
            }
        });

    /// <summary>
    /// Resets a unit at once and asks the server meanwhile. `onError` reports only refusals found
    /// here, before anything changes. A failure of the request reaches the caller through
    /// `onFinish`, with whatever `Receive` returned.
    /// </summary>
    public void ResetUnit(string unitId, Action<DelayedRewardsInboxItem?>? onFinish, Action<UnitResetError>? onError, bool isCheat = false)
    {
        ResourceAmount cost = GetCharacterResetCost();
        // The first reason that applies is reported. The event checks come before ownership, so an
        // event hero whom the player lacks is reported as part of the event, not as not owned.
        UnitResetError? refusal =
            !isCheat && !CanPay(cost) ? UnitResetError.OutOfResources
            : _heroReleaseEventProgression.IsUnlockableUnit(unitId) ? UnitResetError.UnitCurrentlyPartOfHRE
            : _legendaryEventProgression.IsUnlockableUnit(unitId) || GetOwnSteps(unitId) != null ? UnitResetError.UnitCurrentlyPartOfLEG
            : !_unitProgressionData.HasUnit(unitId) ? UnitResetError.UnitNotOwned
            : null;
        if (refusal is { } reason)
        {
            onError?.Invoke(reason);
            return;
        }
        Breadcrumb("Reset unit {0}", unitId);
        // The unit is reset here before the answer comes, so its present state is remembered.
        Action takeBack = RememberForReset(unitId, cost);
        _gameEventService.ResetUnit(unitId, isCheat, (dto, error) =>
        {
            DelayedRewardsInboxItem? item = _inboxProgression.Receive(_services, LogTopic.Units, "UnitProgression.ResetUnit", dto, dto?.inboxItem, error, takeBack);
            onFinish?.Invoke(item);
        });
        _resourceProgression.ReduceResourceLocally(ResourceType.unitResetToken, cost.Amount);
        ResetUnitInternally(unitId);
        Save();
    }

    /// <returns>An action that gives the unit its present state back, for a server that refuses the reset.</returns>
    private Action RememberForReset(string unitId, ResourceAmount cost)
    {
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        // Remembered now, as the token is gone by the time the action runs. A cheat reset without
        // a token therefore gets nothing back.
        bool isPaid = CanPay(cost);
        var (index, direction, xp, xpLevel, rank) = (unit.progressionIndex, unit.progressionIndexDirectionAscension, unit.xp, unit.xpLevel, unit.rank);
        // The upgrades are copied, because the reset empties the unit's own state before the
        // action can read it.
        var (primary, secondary, upgrades) = (unit.primaryAbility, unit.secondaryAbility, unit.upgrades.ToList());
        // `ToList` runs the query now. Left lazy, it would run after the reset and find no items.
        // `Stack` names the inventory entry into which the reset will put the item, and is null if
        // the item is unknown.
        var items = unit.items.Select(worn => (
            Slot: worn.Key, Item: worn.Value,
            Stack: _itemProgression.GetItem(new ItemInstanceId(worn.Value)) is { } item ? new ItemInventoryId(item.ConfigId, item.Level()) : null)).ToList();
        return () =>
        {
            // Read again instead of using `unit` from above, since the progression data may have
            // been replaced while the request was running.
            IUnitProgressData now = _unitProgressionData.GetUnit(unitId);
            // The player has improved the unit since the reset. Only the server knows what counts, so its state is fetched.
            if (now.progressionIndex != GetResetProgressionIndex(unitId) || now is not { xp: 0, rank: 0, upgrades.Count: 0, items.Count: 0 })
            {
                _services.Account.SyncGameState();
                return;
            }
            Breadcrumb("Take back reset of unit {0}", unitId);
            // Restores everything but the items, which are taken out of the inventory again one by
            // one below.
            now.Initialize(unitId, index, direction, xp, xpLevel, rank, primary, secondary, upgrades, null);
            // Passes the former UID along, so that the item can come back as the same instance. An
            // item that is no longer in the inventory leaves its slot empty.
            foreach (var (slot, item, stack) in items)
                if (stack != null && _itemProgression.CreateAndGetItemInstance(stack, item)?.ItemId is ItemInstanceId worn) now.EquipItem(slot, worn);
            if (isPaid) _resourceProgression.GiveBackLocally(cost);
            Save();
        };
    }

    public void ResetUnitInternally(string unitId)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        Breadcrumb("ResetUnitInternally: Unequip items", unitId);
        // The items go back to the inventory before `Reset`, because their ids can only be read
        // from the unit while it still wears them.
        foreach (ItemUID item in unit.items.Values) _itemProgression.CreateInventoryItem(new(item));
        Breadcrumb("ResetUnitInternally: Reset unit progression data");
        unit.Reset();
        // Read after `Reset`, so the index depends on what that leaves in
        // `progressionIndexDirectionAscension`. Changing the order may change the level at which
        // the unit starts again.
        int index = GetResetProgressionIndex(unitId);
        Breadcrumb("ResetUnitInternally: Initialize unit progress data with base progression index: {0}", index);
        Initialize(unit, index);
    }

    /// <summary>
    /// A direction stored with the unit takes precedence over the configured index. The unit must
    /// be owned. The action that takes back a reset uses the same value to recognise an untouched
    /// unit.
    /// </summary>
    public int GetResetProgressionIndex(string unitId) =>
        _unitProgressionData.GetUnit(unitId).progressionIndexDirectionAscension ?? GetConfiguredProgressionIndex(unitId);

    private bool AddNewUnitLocally(string unitId, bool isOnlyUnit)
    {
        Breadcrumb("Add new unit: {0}", unitId);
        // A hero of an event may be missing from the line-up, so the unit is refused only if both
        // sources do not know it.
        if (GetEventHero(unitId) == null && !_unitsConfig.lineup.ContainsKey(unitId))
        {
            _logger.Log(
                "Not adding new unit because it was not found in _unitsConfig.lineup", LogTopic.Units, LogLevel.Error,
                StackDict.New("unitId", unitId, "_unitsConfig.lineup", string.Join(", ", _unitsConfig.lineup.Keys)));
            return false;
        }
        int index = GetBaseProgressionIndex(unitId);
        // Initialised before the events below, so that their listeners find a complete unit.
        Initialize(_unitProgressionData.AddUnit(unitId), index);
        OnNewUnitAdded?.Invoke(unitId);
        // `OnNewUnitAdded` is raised for each unit, this one only if the unit is added alone. With
        // `isOnlyUnit` false it is left to the caller.
        if (isOnlyUnit) OnNewUnitsAdded?.Invoke();
        _questEventHandler.HeroUnlocked(unitId);
        _tracking.UnlockHero(unitId);
        return true;
    }

    private void ApplyEvolve(IUnitProgressData unit)
    {
        Breadcrumb("Apply evolve");
        bool isMachineOfWar = IsMachineOfWar(unit.unitId);
        unit.Evolve();
        // Compared with equality, so an ability is unlocked only by the step that reaches its
        // level. If that level is 3, going from 2 to 3 unlocks it and going from 3 to 4 does not.
        // A change that skips levels would miss it.
        if (unit.progressionIndex == ProgressionLevelNeededToUnlockPrimaryAbility(isMachineOfWar)) unit.UpgradePrimaryAbility();
        if (unit.progressionIndex == ProgressionLevelNeededToUnlockSecondaryAbility(isMachineOfWar)) unit.UpgradeSecondaryAbility();
        OnUnitEvolved?.Invoke(unit.unitId);
        _questEventHandler.HeroProgressionIndexChanged();
    }

    private void Initialize(IUnitProgressData unit, int index)
    {
        bool isMachineOfWar = IsMachineOfWar(unit.unitId);
        // Passes both ability levels along with the index, as a unit may start at or beyond them
        // and would then never reach them in `ApplyEvolve`.
        unit.Initialize(index, ProgressionLevelNeededToUnlockPrimaryAbility(isMachineOfWar), ProgressionLevelNeededToUnlockSecondaryAbility(isMachineOfWar));
    }

    /// <returns>Whether the last cost was shards of an event. The server has to be told of those.</returns>
    private bool Pay(List<ResourceAmount>? costs)
    {
        // Does not check whether the player has enough; callers do that first. Null costs pay
        // nothing and give `false` below.
        foreach (ResourceAmount cost in costs ?? []) _resourceProgression.ReduceResourceLocally(cost.Category, cost.Id ?? "", cost.Amount);
        return costs is [.., { Category: ResourceCategory.Global } last] && last.GetResourceType() is ResourceType.hreShards or ResourceType.legendaryEventShards;
    }

    /// <summary>
    /// Returns the first alternative that the player can pay, or null. The list returned is the
    /// full price, without the discount of a potential reward.
    /// </summary>
    private List<ResourceAmount>? FindPayable(
        List<List<ResourceAmount>> alternatives, string unitId, ResourceCategory? filter, ResourceAmount? potentialReward)
    {
        foreach (List<ResourceAmount> alternative in alternatives)
        {
            // Works on a copy, so the deduction below does not change the price that is returned.
            List<ResourceAmount> costs = [.. alternative];
            if (potentialReward is { } reward && costs.FindIndex(cost => cost.Category == reward.Category && cost.Id == reward.Id) is >= 0 and var index)
            {
                // Only the missing part has to be owned: a cost of 100 with a reward of 30 leaves
                // 70, and with a reward of 150 it leaves 0, not a negative amount.
                costs[index] = costs[index] with { Amount = Math.Max(0, costs[index].Amount - reward.Amount) };
            }
            // With a filter, each cost of the alternative must be of that category; a mixed price
            // is skipped. Reading `costs[0]` relies on alternatives never being empty.
            if (filter != null && costs.Exists(cost => cost.Category != filter) || IsForAnotherHero(costs[0], unitId)) continue;
            if (_resourceProgression.HasResourceAmount(costs)) return alternative;
        }
        return null;
    }

    /// <summary>Whether the cost is legendary event shards although the event belongs to another hero.</summary>
    private bool IsForAnotherHero(ResourceAmount cost, string unitId) => cost.IsLegendaryEventShards() && !_legendaryEventProgression.IsUnlockableUnit(unitId);

    /// <summary>
    /// Null sends callers to the shared steps. That happens if none are configured for the unit, or
    /// if `UseHeroSpecificProgressionSteps` says no although they are.
    /// </summary>
    private List<HeroProgressionStepDto>? GetOwnSteps(string unitId) =>
        _unitsConfig.heroProgressionStepsPerUnit?.TryGetValue(unitId, out var steps) == true && UseHeroSpecificProgressionSteps(unitId) ? steps : null;

    private static Dictionary<string, int> SumAscensionCosts(List<HeroProgressionStepDto> steps, int lastIndex)
    {
        Dictionary<string, int> sum = [];
        // `lastIndex` is included, hence the `+ 1`. With shard costs of 10, 20 and 30 and a
        // `lastIndex` of 1, the sum is 30.
        foreach (HeroProgressionStepDto step in steps.Take(lastIndex + 1))
        {
            foreach (var (name, amount) in step.ascensionCosts ?? []) sum[name] = sum.GetValueOrDefault(name) + amount;
        }
        return sum;
    }

    /// <summary>
    /// Chooses whose resource is meant: the hero's, the faction's, the affinity's or, by default,
    /// that of the grand alliance. A new category without a case here is therefore charged to the
    /// alliance. Item ascension resources get an id only if a reward was looked up for them.
    /// </summary>
    private static string? GetIdOfCost(ResourceCategory category, string unitId, LineupUnitConfigDto config, Reward? reward) => category switch
    {
        ResourceCategory.Laurel or ResourceCategory.HeroEpicCoins or ResourceCategory.HeroLegendaryCoins or ResourceCategory.PendingHeroUnlocks
            or ResourceCategory.Shards or ResourceCategory.LegendaryEventShardsInternal => unitId,
        ResourceCategory.FactionCoins => config.FactionId,
        ResourceCategory.AffinityCoins => config.GetAffinity().ToConfigString(),
        ResourceCategory.ItemAscensionResource => reward?.Id,
        ResourceCategory.Global or ResourceCategory.Unknown => null,
        _ => config.GrandAllianceId,
    };
}
