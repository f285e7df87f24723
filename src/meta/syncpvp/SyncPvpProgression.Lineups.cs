/*
 * Works out which heroes a player may bring at a given rarity, and what the event adds to a
 * battle. The rarity sets a minimum rank, which decides whether a hero is eligible, and a highest
 * level, to which the hero is capped in a wrapper. In a faction war the event's list of factions
 * also decides: it lets smaller groups of heroes suffice, lends heroes that the player lacks, and
 * gives extra points and summons. The answers come from the cached event configuration, so they
 * follow the last UpdateCache.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// The heroes with whom a player may fight, and the limits for them
public partial class SyncPvpProgression
{
    public int GetRequiredUnitAmount(SyncPvpRuleSet ruleSet) => ruleSet == SyncPvpRuleSet.Draft ? AMOUNT_OF_UNITS_TO_BRING_DRAFT : AMOUNT_OF_UNITS_TO_BRING;
    public bool IsSandboxActive() => _unlockProgressionData.IsUnlocked(SYNC_PVP_FEATURE_UNLOCK);
    public int GetDefaultTurnSeconds() => _globalValues.syncPvpTurnSeconds;
    public int GetDefaultTimeBankSeconds() => _globalValues.syncPvpTimeBankSeconds;
    public long DelayBeforeShowingBattleEndScreen() => _globalValues.syncPvpDelayInSecondsBeforeShowingBattleEndScreen;
    public DraftConfigDto? GetDraftConfig() => _rulesetConfigs?.Draft;
    public virtual SyncPvpEventRuleSetDataDto? GetCurrentRuleSetConfigData() => _liveEventConfig?.rulesetData;

    public string[] GetBattleLineup() => _unitProgression.GetBattleLineup(UnitsDto.SYNC_PVP_LINEUP_KEY);
    public string? GetMachineOfWarBattleLineup() => _unitProgression.GetBattleMachineOfWarLineup(UnitsDto.SYNC_PVP_LINEUP_KEY);
    public virtual void SaveBattleLineup(string[] unitIds) => _unitProgression.SetBattleLineupLocally(UnitsDto.SYNC_PVP_LINEUP_KEY, unitIds);
    public UnitRarity? GetPreviousRarityBid() => _syncPvpProgressionData.GetPreviousRarityBid();

    public void SetPreviousRarityBid(UnitRarity rarityBid)
    {
        _syncPvpProgressionData.SetPreviousRarityBid(rarityBid);
        Save();
    }

    // Rarities

    public UnitRarity GetHighestRarityAllowed() => TryGetVisibleLiveEvent(out _, out var module, out _) ? module?.maxRarityBid ?? UnitRarity.Common : UnitRarity.Common;

    /// <summary>
    /// Starts at the event's limit and goes down one rarity at a time until the player has enough
    /// heroes. Common is returned without a check, so there is a result even for a player with too
    /// few heroes.
    /// </summary>
    public UnitRarity GetHighestRarityEligible(SyncPvpRuleSet ruleSet)
    {
        var rarity = GetHighestRarityAllowed();
        while (rarity > UnitRarity.Common && !HasEnoughEligibleUnitsForRarity(rarity, ruleSet)) rarity--;
        return rarity;
    }

    // The configuration counts ranks from 1, the game from 0.
    public int GetMinRank(UnitRarity rarity) => Math.Max(0, (_globalValues.syncPvpMinRankForRarity?.GetValueOrDefault(rarity) ?? 0) - 1);
    /// <summary>
    /// With 4 configured for a rarity, GetMinRank gives 3 and a hero needs rank 3 or higher. A
    /// rarity without an entry gives 0. Machines of war pass whatever their rank.
    /// </summary>
    public virtual bool IsUnitEligible(IUnitModel unit, UnitRarity rarity) => unit.IsMachineOfWar() || unit.GetRank() >= GetMinRank(rarity);

    /// <summary>
    /// One faction with enough heroes is sufficient; otherwise the heroes of all factions are
    /// counted together, without machines of war, against the size of the lineup.
    /// </summary>
    private bool HasEnoughEligibleUnitsForRarity(UnitRarity rarity, SyncPvpRuleSet ruleSet) =>
        GetAllowedFactions()?.Exists(faction => HasEnoughEligibleUnitsForRarity(rarity, faction.factionId)) == true
        || _unitProgression.GetUnlockedUnits().Count(unit => !unit.IsMachineOfWar() && IsUnitEligible(unit, rarity)) >= GetRequiredUnitAmount(ruleSet);

    /// <summary>
    /// At Common, a list with any faction in it is enough, because missing heroes are lent. Above
    /// that, the faction needs three heroes that are both unlocked and of sufficient rank.
    /// </summary>
    private bool HasEnoughEligibleUnitsForRarity(UnitRarity rarity, string factionId) =>
        GetAllowedFactions() is { Count: > 0 } factions && (rarity == UnitRarity.Common || factions.Exists(faction => faction.factionId == factionId
            && faction.units.Count(id => _unitProgression.HasUnitUnlocked(id) && IsUnitEligible(_unitProgression.GetUnit(id), rarity)) >= MIN_UNLOCKED_AMOUNT_FOR_FACTION));

    /// <summary>
    /// Heroes of too low a rank stay in the list, marked as locked, so that a screen can still show
    /// them.
    /// </summary>
    public List<IUnitModel> GetAvailableUnits(UnitRarity unitRarity, Predicate<IUnitModel>? filter = null)
    {
        // A rarity above the limit of the active event is lowered to it. Without an event or a
        // limit the comparison with null is false, and the rarity stays as asked.
        if (TryGetActiveLiveEvent(out _, out var module, out _) && module?.maxRarityBid < unitRarity) unitRarity = module.maxRarityBid.Value;
        List<IUnitModel> units = [];
        foreach (var unit in _unitProgression.GetUnlockedUnitsAndMachines())
        {
            // Without a filter the left side is null, which differs from false, so the unit is
            // kept.
            if (filter?.Invoke(unit) != false) units.Add(Cap(unit, unitRarity, IsUnitEligible(unit, unitRarity) ? null : UnitLockedType.Locked));
        }
        return units;
    }

    private UnitModelCappedAtProgressionIndex Cap(IUnitModel unit, UnitRarity rarity, UnitLockedType? lockedType) =>
        new(_unitProgression, unit, _unitProgression.GetMaxProgressionLevelForRarity(rarity, unit.Id), lockedType);

    // Factions

    public bool IsFactionWar() => GetAllowedFactions() != null;
    /// <summary>
    /// Null means that there is no faction war, and callers rely on that: the flag alone is not
    /// enough if the list of factions is missing.
    /// </summary>
    public List<SyncPvpEventFactionDto>? GetAllowedFactions() => _liveEventConfig is { factionWar: true } config ? config.factionWarData?.factions : null;
    /// <summary>
    /// The first unit alone decides, so the lineup is expected to come from one faction. An empty
    /// list gives null.
    /// </summary>
    public string? GetFactionId(List<IUnitModel> units) => units is [var first, ..] ? GetFactionWarFaction(first.Id)?.factionId : null;
    public int GetExtraPointsForFullyOwnedFaction() => _liveEventConfig is { factionWar: true, factionWarData: { } data } ? data.extraPointsForFullyOwnedFaction : 0;
    public int GetExtraPointsForPartiallyOwnedFaction() =>
        _liveEventConfig is { factionWar: true, factionWarData: { } data } ? data.extraPointsForPartiallyOwnedFaction : 0;

    /// <summary>
    /// Of a faction with five units, five owned give the full bonus, three or four the partial one,
    /// and two or fewer nothing. Full ownership is tested first, so a small faction that is
    /// complete gets the full bonus.
    /// </summary>
    public int GetExtraPointsForFaction(SyncPvpEventFactionDto allowedFaction)
    {
        var owned = allowedFaction.units.Count(_unitProgression.HasUnitUnlocked);
        return owned == allowedFaction.units.Count ? GetExtraPointsForFullyOwnedFaction()
            : owned >= OWNED_UNITS_IN_FACTION_FOR_PARTIAL_BONUS ? GetExtraPointsForPartiallyOwnedFaction() : 0;
    }

    /// <summary>
    /// Null if the faction cannot be played at this rarity. Otherwise the list has the faction's
    /// units in their configured order, the player's own capped and the others lent.
    /// </summary>
    public List<IUnitModel>? GetUnitsForFaction(string factionId, UnitRarity rarity) =>
        HasEnoughEligibleUnitsForRarity(rarity, factionId) ? GetAllowedFactions()?.FindLast(faction => faction.factionId == factionId)?.units.ConvertAll<IUnitModel>(id =>
            _unitProgression.HasUnitUnlocked(id) ? Cap(_unitProgression.GetUnit(id), rarity, null) : Lend(id)) : null;

    /// <summary>
    /// Gives a unit that the player lacks the highest level, rank and ability level that the rarity
    /// for locked units permits, whatever the rarity of the match.
    /// </summary>
    private UnitModelWithOverride Lend(string unitId)
    {
        var progressionIndex = _unitProgression.GetMaxProgressionLevelForRarity((UnitRarity)FACTION_WAR_LOCKED_UNIT_RARITY, unitId);
        return new(
            _unitProgression.GetUnit(unitId), progressionIndex, _unitProgression, _unitProgression.GetMaxRankForProgressionIndex(progressionIndex, unitId),
            _unitProgression.GetMaxAbilityLevelForProgressionIndex(progressionIndex, unitId), lockedType: UnitLockedType.Unlocked);
    }

    /// <summary>
    /// The rarity bid picks the level of the faction's ability, and the ability at that level names
    /// the unit and the number of summons. Null if any link of this chain is missing.
    /// </summary>
    public ExtraSummons? GetFactionSummons(string factionId, UnitRarity rarityBid)
    {
        if (GetAllowedFactions()?.Find(faction => faction.factionId == factionId) is not { abilityId: { } abilityId, abilityLevelPerRarityCap: { } levels }
            || !levels.TryGetValue(rarityBid, out var level) || _unitProgression.GetAbilityConfig(abilityId, new AbilityState(level)) is not { } ability) return null;
        return new(
            ability.GetNumberConstant(AbilityConstantType.nrOfSummons), _unitProgression.GetSummonUnit(ability.GetStringConstant(AbilityConstantType.unitId)),
            TriggeredAbilityConfigId.CreateFromString(abilityId), ability);
    }

    private SyncPvpEventFactionDto? GetFactionWarFaction(string? unitId) => GetAllowedFactions()?.Find(faction => unitId != null && faction.units.Contains(unitId));

    // Units and abilities that the event adds to the battle

    public BattleSetConfigDto? GetBattleSetWaveForInfested(string boardId, UnitRarity rarityBid) =>
        (GetCurrentRuleSetConfigData()?.Boosts_Infested ?? UsualArmies)?.battleSets?.GetValueOrDefault(boardId)?.GetValueOrDefault(rarityBid) is { } id
            ? _battleSetsConfig?.GetValueOrDefault(id)?.FirstOrDefault()
            : null;

    /// <summary>
    /// Looks through both armies of the waves on every board, for rarities up to the event's limit.
    /// Without a limit no entry passes the comparison, so the answer is false.
    /// </summary>
    public bool HasEnemyMatchingFilter(SyncPvpEventModuleData syncPvpComponent, IUnitFilter enemyFilter) =>
        (GetCurrentRuleSetConfigData()?.Boosts_Infested?.battleSets ?? []).Values.SelectMany(board => board)
        .Where(entry => entry.Key <= syncPvpComponent.maxRarityBid).SelectMany(entry => _battleSetsConfig?.GetValueOrDefault(entry.Value) ?? [])
        .SelectMany(set => set.waves).SelectMany(wave => (wave.army ?? []).Concat(wave.army2 ?? [])).Distinct()
        .Any(id => enemyFilter.IsAMatch(id, _unitProgression, _logger));

    public AbilitiesConfiguration? GetEnvironmentAbilitiesConfig()
    {
        if (_liveEventConfig?.abilities is not { Count: > 0 } abilities) return null;
        AbilitiesConfiguration configuration = new();
        foreach (var (key, ability) in abilities)
        {
            // A key that cannot be read costs only its own ability: it is logged, and the others
            // are still added.
            var id = TriggeredAbilityConfigId.CreateFromString(key);
            if (id.AbilityType != TriggeredAbilityType.None) configuration.AddEnvironmentAbility(id, ability.ToAbilityConfiguration());
            else _logger.Log($"Failed to TriggeredAbilityConfigId from sync pvp live event ability key: [{key}]", LogTopic.SyncPvp, LogLevel.Error);
        }
        return configuration;
    }
}
