/*
 * Looks up tiers, sets and encounters in the configuration and joins them with the guild's current
 * state into models, modifiers and the setup of a battle. GetSetConfig finds entries by list
 * position and reports bad indices, while FindEncounter searches by configured tier and set
 * numbers and stays silent. The tier models are built on demand and kept. Modifiers follow from
 * the health that encounters have lost and are summed before GetGuildBossBattleConfiguration hands
 * them to a boss battle. After the battle, the damage bracket ranks the result.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class GuildBossProgression
{
    /// <summary>
    /// One shared instance that is handed out to callers, so nobody may add to it.
    /// </summary>
    private static readonly GuildBossUnitsGlobalConfig _noUnits = [];

    /// <summary>
    /// Null until GetTiers has built the models. A failed build leaves it null, so the next call
    /// tries again.
    /// </summary>
    private List<GuildBossTierModel>? _tierModels;

    /// <summary>Units that were reported as missing: they are asked for all the time, so each is reported once.</summary>
    private readonly HashSet<string> _reportedUnits = [];

    // Tiers and sets are found here by their index in the lists.

    private GuildBossSeasonDataConfigDTO? GetSeasonConfig(GuildBossSeasonConfigId seasonConfigId) =>
        _guildBossConfig?.guildBossSeasonDataConfigsGDTO?.GetValueOrDefault(seasonConfigId);

    /// <summary>
    /// Checks configuration, season, tier and set in this order, reports the first that fails and
    /// gives null. Callers therefore need only a null check.
    /// </summary>
    private GuildBossSetConfigDto? GetSetConfig(GuildBossSeasonConfigId seasonConfigId, TierIndex tierIndex, SetIndex setIndex)
    {
        if (_contract.Require(_guildBossConfig != null, "No config available")) return null;
        if (GetSeasonConfig(seasonConfigId) is not { } season)
        {
            _contract.Require(false, "Season config doesn't contain expected key!", StackDict.New("configId", seasonConfigId));
            return null;
        }
        int tier = tierIndex.GetIntValue(), set = setIndex.GetIntValue();
        // Require returns true when its condition fails, so the null check must stand first: the
        // second call already reads the count. The cast to uint covers both ends of the range in
        // one comparison, because -1 becomes 4294967295.
        if (_contract.Require(season.tiers != null, "Config tiers are null")
            || _contract.Require((uint)tier < (uint)season.tiers!.Count, "Invalid tier index", StackDict.New("index", tier, "count", season.tiers.Count))) return null;
        List<GuildBossSetConfigDto>? sets = season.tiers[tier].sets;
        if (_contract.Require(sets != null, "Config sets are null")
            || _contract.Require((uint)set < (uint)sets!.Count, "Invalid set index", StackDict.New("index", set, "count", sets.Count, "tier", tier))) return null;
        return sets[set];
    }

    private GuildBossSetConfigDto? GetCurrentSetConfig()
    {
        // A missing current set gives null quietly, while a missing season beside an existing set
        // is reported.
        if (GetCurrentGuildBossSet() is not { } current || _contract.Require(Season != null, "Season state not available")) return null;
        return GetSetConfig(Season!.seasonConfigId, current.tier, current.set);
    }

    private GuildBossEncounterConfigDto? GetBossEncounterConfig(
        GuildBossSeasonConfigId seasonConfigId, TierIndex tierIndex, SetIndex setIndex, EncounterIndex encounterIndex)
    {
        if (GetSetConfig(seasonConfigId, tierIndex, setIndex) is not { } set) return null;
        var values = StackDict.New("set", setIndex, "tier", tierIndex, "encounter", encounterIndex);
        int index = encounterIndex.GetIntValue();
        // An empty list gets its own message before the index check, which would reject any index
        // for it anyway.
        if (_contract.Require(set.encounters != null, "Config encounters are null", values) || _contract.Require(set.encounters!.Count > 0, "Encounters are empty!")
            || _contract.Require((uint)index < (uint)set.encounters.Count, "Encounter index is out of bounce!", values)) return null;
        return set.encounters[index];
    }

    /// <summary>Finds an encounter by the numbers that tier and set have in the configuration.</summary>
    private GuildBossEncounterConfigDto? FindEncounter(TierIndex tierIndex, SetIndex setIndex, string? seasonConfigId, EncounterIndex encounterIndex) =>
        GetSeasonConfig(new(seasonConfigId))?.tiers?.Find(tier => tier.tier == tierIndex)?.sets?.Find(set => set.set == setIndex)
            ?.encounters?.ElementAtOrDefault(encounterIndex.GetIntValue());

    /// <summary>
    /// Tier and set are matched by their configured numbers, the encounter by its place in the
    /// list. A step that finds nothing leads to null without a report.
    /// </summary>
    public string? GetGuildBossUnitId(TierIndex tierIndex, SetIndex setIndex, string? seasonConfigId, EncounterIndex encounterIndex) =>
        FindEncounter(tierIndex, setIndex, seasonConfigId, encounterIndex) is { } encounter ? UnitNamingConventions.GetUnitIdWithoutLevel(encounter.unitId) : null;
    public string? GetGuildBossType(TierIndex tierIndex, SetIndex setIndex, string? seasonConfigId, EncounterIndex encounterIndex) =>
        FindEncounter(tierIndex, setIndex, seasonConfigId, encounterIndex)?.bossType;

    // Units

    public GuildBossUnitsGlobalConfig? GetGuildBossUnitsConfig()
    {
        // Without a configuration the empty units are returned and nothing is logged.
        if (_guildBossConfig == null) return _noUnits;
        Dictionary<string, GuildBossUnitsGlobalConfig>? unitSets = _guildBossConfig.unitSets;
        // Only a season whose configuration names no known unit set is reported. If the season or
        // its configuration is missing, the first unit set is used without a log entry.
        if (Season is { } season && GetSeasonConfig(season.seasonConfigId) is { } config)
        {
            if (config.unitSet != null && unitSets?.TryGetValue(config.unitSet, out GuildBossUnitsGlobalConfig? units) == true) return units;
            ReportUnits(
                "Not able to find guild boss units config for unit set {0} in seasonConfigId {1}. Falling back to first unit set", config.unitSet,
                season.seasonConfigId.GetStringValue());
        }
        if (unitSets != null)
        {
            // Returns in its first pass and serves just to take one entry. An empty dictionary
            // falls through to the report below.
            foreach (GuildBossUnitsGlobalConfig first in unitSets.Values) return first;
        }
        ReportUnits("No guild boss unit sets configured! Falling back to empty unit config!");
        return _noUnits;
    }

    private void ReportUnits(string format, params object?[] args)
    {
        // Add gives false for a text it already holds. The key is the format without its
        // arguments, so each message is logged once, whatever unit set or season it names.
        if (_reportedUnits.Add(format)) _logger.LogError(LogTopic.GuildBoss, format, args);
    }

    /// <summary>
    /// The number of stat entries serves as the highest level: a unit with 15 entries is requested
    /// with level 15.
    /// </summary>
    public List<IUnitModel> GetAllGuildBossNpcsAtMaxLevel() => _guildBossConfig == null
        ? [] : [.. GetGuildBossUnitsConfig()!.Select(unit => _unitProgression.GetNpcUnit(unit.Key, (UnitLevel)unit.Value.stats.Count))];

    public bool IsParagoth(string? unitId) => unitId != null && _guildBossConfig?.paragoths?.Contains(unitId) == true;

    /// <summary>
    /// Tests the boss, both npcs and the further enemies of all encounters in the current set,
    /// including encounters that are already beaten. Empty ids are dropped and repeated ones tested
    /// once. Without a current set the answer is false.
    /// </summary>
    public bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter) =>
        (GetCurrentSetConfig()?.encounters ?? [])
            .SelectMany(encounter => new[] { encounter.unitId, encounter.npc1id, encounter.npc2id }.Concat(encounter.enemies ?? []))
            .Where(id => !string.IsNullOrEmpty(id)).Distinct().Any(id => enemyFilter.IsAMatch(id, _unitProgression, _logger));

    // The models

    public List<GuildBossTierModel>? GetTiers()
    {
        // Models that exist are returned before any check, so they are still given out after the
        // player has left the guild. GetCurrentBossEncounter therefore checks the membership
        // itself.
        if (_tierModels != null) return _tierModels;
        if (_contract.Require(_delegate.IsInGuild(), "Player is not in a guild") || _contract.Require(Season != null, "No season config id available")) return null;
        return _tierModels = BuildTiers(Season!.seasonConfigId);
    }

    private List<GuildBossTierModel>? BuildTiers(GuildBossSeasonConfigId seasonConfigId)
    {
        if (_contract.Require(!string.IsNullOrEmpty(seasonConfigId.GetStringValue()), "SeasonConfigId is empty!")
            || _contract.Require(GetCurrentGuildBossSet() != null, "No current set available")
            || _contract.Require(_guildBossConfig != null, "No guild boss config available")) return null;
        // ConvertAll keeps the configured order, which GetTier relies on when it uses the tier
        // index as a list position.
        return GetSeasonConfig(seasonConfigId)?.tiers?.ConvertAll(BuildTier);
    }

    /// <summary>
    /// A tier without sets and a set without encounters still get a model. Leaving them out would
    /// shift the positions in the lists, and the indices from the server would then point to the
    /// wrong tier or set.
    /// </summary>
    private GuildBossTierModel BuildTier(GuildBossTierConfigDto config)
    {
        GuildBossTierModel tier = new(config.tier);
        if (_contract.Require(config.sets != null, "Sets config is null")) return tier;
        foreach (GuildBossSetConfigDto setConfig in config.sets!)
        {
            GuildBossSetModel set = new(this, setConfig, tier);
            tier.Sets.Add(set);
            if (_contract.Require(setConfig.encounters != null, "Encounter config is null")) continue;
            set.Encounters.AddRange(setConfig.encounters!.Select(encounter => new GuildBossEncounterModel(this, encounter, set)));
        }
        return tier;
    }

    private GuildBossTierModel? GetTier(TierIndex tierIndex) => GetTiers()?.ElementAtOrDefault(tierIndex.GetIntValue());

    public GuildBossTierModel? GetCurrentTier() => GetCurrentGuildBossSet() is { } current ? GetTier(current.tier) : null;

    public GuildBossEncounterModel? GetCurrentBossEncounter()
    {
        // After leaving a guild, the player's state still has the guild's last set, which no longer counts.
        if (!_delegate.IsInGuild() || GetCurrentGuildBossSet() is not { } current || GetTiers() is not { } tiers) return null;
        int tier = current.tier.GetIntValue(), set = current.set.GetIntValue();
        // The position comes from the server's state and the models from the configuration, so the
        // one is checked against the other before it is used as an index.
        if (_contract.Require((uint)tier < (uint)tiers.Count, "Tier models doesn't have enough items", StackDict.New("length", tiers.Count, "index", tier))) return null;
        List<GuildBossSetModel> sets = tiers[tier].Sets;
        if (_contract.Require((uint)set < (uint)sets.Count, "Tier model sets doesn't have enough items", StackDict.New("length", sets.Count, "index", set))) return null;
        return sets[set].GetCurrentBossEncounter();
    }

    // What weakens the encounters

    public List<GuildBossModifier> GetModifiers(EncounterIndex encounterIndex, bool onlyApplied)
    {
        int index = encounterIndex.GetIntValue();
        List<GuildBossModifier> result = [];
        // Configuration and state are paired by the same index. If either lacks the encounter, the
        // list is empty.
        if (GetCurrentSetConfig()?.encounters?.ElementAtOrDefault(index)?.modifiers is not { } steps
            || GetCurrentGuildBossSet()?.encounters?.ElementAtOrDefault(index) is not { } encounter) return result;
        // With 1000 health in full and 700 left, 300 is lost, and of the steps at 100, 300 and 600
        // the first two are applied. More health than the full amount counts as no loss.
        int lost = Math.Max(0, encounter.enemyHp - encounter.enemyHpLeft);
        // The rising order is needed below, where the entry added last decides which step is the
        // current segment.
        foreach (GuildBossModifierTierDto step in steps.OrderBy(step => step.hpLost))
        {
            // Steps without a known modifier are left out before the current segment is chosen, so
            // they cannot take its place.
            if (step.modifier == null || _guildBossConfig?.modifiers?.GetValueOrDefault(step.modifier) is not { } modifier) continue;
            bool isApplied = lost >= step.hpLost;
            if (!isApplied && onlyApplied) continue;
            // The current segment is the first listed step that has not been reached: either the
            // list is still empty or its last entry is applied. With 300 lost and steps at 100,
            // 300, 600 and 900, it is the one at 600.
            result.Add(new(modifier, isApplied, isCurrentSegment: !isApplied && (result.Count == 0 || result[^1].IsApplied), step.hpLost));
        }
        return result;
    }

    /// <summary>The modifiers of all encounters of the set that have begun.</summary>
    private IEnumerable<GuildBossModifier> GetAppliedModifiers() =>
        Enumerable.Range(0, GetCurrentSetConfig()?.encounters?.Count ?? 0).SelectMany(index => GetModifiers(new(index), onlyApplied: true));

    public List<UnitModifier> GetActiveBossUnitModifiers()
    {
        OrderedDictionary<(GuildBossModifierType, string?), UnitModifier> folded = [];
        foreach (GuildBossModifier modifier in GetAppliedModifiers())
        {
            // Types that do not change the boss itself are skipped here. GetActiveUnitModifiers
            // deals with the units beside it.
            if (GetBossModification(modifier.Type) is not { } kind) continue;
            if (!folded.TryGetValue((modifier.Type, modifier.Target), out UnitModifier? sum))
            {
                sum = new() { ModificationType = kind.Type, Id = modifier.Target, SubId = modifier.SubTarget, IsPercentage = kind.IsPercentage };
                folded.Add((modifier.Type, modifier.Target), sum);
            }
            // The first modifier is added here too, because the new entry starts without an
            // amount. Two decreases of an ability constant by 4 and 6 end as -10.
            sum.Amount += kind.Sign * modifier.Amount;
        }
        return [.. folded.Values];
    }

    /// <summary>
    /// Absolute increases and decreases of an ability value share one modification type, so the
    /// sign tells them apart. The stat and percentage decreases keep a positive amount. Null marks
    /// a type that GetActiveBossUnitModifiers has to skip.
    /// </summary>
    private static (UnitModificationType Type, bool IsPercentage, int Sign)? GetBossModification(GuildBossModifierType type) => type switch
    {
        GuildBossModifierType.bossStatDecrease => (UnitModificationType.Stat, false, 1),
        GuildBossModifierType.bossStatPctDecrease => (UnitModificationType.Stat, true, 1),
        GuildBossModifierType.bossAbilityAllStatsPctDecrease => (UnitModificationType.AbilityVariable, true, 1),
        GuildBossModifierType.bossAbilityConstantDecrease => (UnitModificationType.AbilityConstant, false, -1),
        GuildBossModifierType.bossAbilityConstantIncrease => (UnitModificationType.AbilityConstant, false, 1),
        GuildBossModifierType.bossAbilityVariableDecrease => (UnitModificationType.AbilityVariable, false, -1),
        GuildBossModifierType.bossAbilityVariableIncrease => (UnitModificationType.AbilityVariable, false, 1),
        GuildBossModifierType.bossAbilityVariablePctDecrease => (UnitModificationType.AbilityVariable, true, 1),
        _ => null,
    };

    /// <summary>The modifiers for each unit that fights beside the boss.</summary>
    public Dictionary<string, List<UnitModifier>> GetActiveUnitModifiers()
    {
        Dictionary<string, List<UnitModifier>> result = [];
        Dictionary<(GuildBossModifierType, string?, string), UnitModifier> folded = [];
        foreach (GuildBossModifier modifier in GetAppliedModifiers())
        {
            // A decrease in the number of units names the unit in SubTarget, the other types name
            // it in Target. The result is grouped by this id.
            string unitId = (modifier.Type == GuildBossModifierType.unitAmountDecrease ? modifier.SubTarget : modifier.Target) ?? "";
            if (!folded.TryGetValue((modifier.Type, modifier.SubTarget, unitId), out UnitModifier? sum))
            {
                // The same object goes into the lookup and into the unit's list, so amounts added
                // later through the lookup appear in the result as well.
                folded.Add((modifier.Type, modifier.SubTarget, unitId), sum = CreateUnitModifier(modifier));
                if (!result.TryGetValue(unitId, out List<UnitModifier>? modifiers)) result.Add(unitId, modifiers = []);
                modifiers.Add(sum);
            }
            sum.Amount += modifier.Amount;
        }
        return result;
    }

    /// <summary>
    /// Fills in only what identifies the modifier and leaves the amount to the caller, which sums
    /// it. ModificationType is set for unitAmountDecrease alone and keeps its default value
    /// otherwise.
    /// </summary>
    private UnitModifier CreateUnitModifier(GuildBossModifier modifier)
    {
        switch (modifier.Type)
        {
            case GuildBossModifierType.unitStatPctDecrease: return new() { Id = modifier.SubTarget };
            case GuildBossModifierType.unitAmountDecrease: return new() { ModificationType = UnitModificationType.InitialSpawnAmountDecrease, Id = modifier.SubTarget };
            default:
                _logger.Log(
                    LogLevel.Info, LogTopic.GuildBoss, "No UnitModificationType defined for GuildBossModifierType [{0}]! Using default", modifier.Type);
                return new() { Id = modifier.Target, SubId = modifier.SubTarget };
        }
    }

    // The battle

    public GuildBossConfiguration? GetGuildBossBattleConfiguration(EncounterIndex encounterIndex)
    {
        // The checks cover everything that is read with a null-forgiving mark below. StartBattle
        // and GetDeployableUnits both handle the null that is returned here.
        if (_contract.Require(Season != null && GetCurrentGuildBossSet() != null, "No state data")
            || _contract.Require(_guildBossConfig != null, "No guild boss config")) return null;
        GuildBossSeasonConfigId seasonConfigId = Season!.seasonConfigId;
        CurrentGuildBossSetDto current = GetCurrentGuildBossSet()!;
        GuildBossEncounterConfigDto? config = GetBossEncounterConfig(seasonConfigId, current.tier, current.set, encounterIndex);
        if (_contract.Require(config != null, "No encounter config found")) return null;
        // Only a boss gets modifiers. For other encounters both lists are passed as null.
        bool isBoss = config!.guildBossEncounterType == GuildBossEncounterType.Boss;
        // Unlike the configuration, the state of the encounter may be missing. Both health values
        // are then 0, and an unknown tier counts as common.
        GuildBossEncounterDto? encounter = current.encounters?.ElementAtOrDefault(encounterIndex.GetIntValue());
        return new(
            config.boardId ?? "", config.unitId ?? "", config.npc1id, config.npc2id, GetCurrentTier()?.GetRarity() ?? Rarity.Common, encounter?.enemyHp ?? 0,
            encounter?.enemyHpLeft ?? 0, config.maxNrOfTurns, config.spawnPointsSet, isBoss ? GetActiveBossUnitModifiers() : null, config.enemies,
            isBoss ? GetActiveUnitModifiers() : null, config.disallowedFactions, GetSeasonConfig(seasonConfigId)?.unitSet);
    }

    /// <summary>The bracket of the player's damage, compared with players of the same power level.</summary>
    public int GetHighestDamageBracket(int totalDamageDealtToBoss, int bossHealthAtEndOfBattle)
    {
        Level power = _playerProgression.GetPowerLevel();
        // The first range that contains the power level wins, with both ends included. A locked
        // maximum means that the range has no upper end.
        List<int>? brackets = _guildBossBattlesConfigDto?.battleEndTiers?.tiers
            ?.Find(tier => tier.conditions is { } range && range.minPowerLevel <= power && (range.maxPowerLevel.IsLocked || range.maxPowerLevel >= power))
            ?.damageBrackets;
        // No matching range, or one without brackets, gives the lowest bracket.
        if (brackets is not { Count: > 0 }) return 0;
        // A beaten boss earns the top bracket however little damage this player did.
        if (bossHealthAtEndOfBattle < 1) return brackets.Count - 1;
        // With thresholds of 100, 500 and 1000, a damage of 700 gives index 1, and so does exactly
        // 500. A damage of 50 finds nothing, and the resulting -1 is raised to 0. The thresholds
        // have to rise, because the last one that was met counts.
        return Math.Max(0, brackets.FindLastIndex(threshold => totalDamageDealtToBoss >= threshold));
    }

    public GuildBossBattleEndPerformanceTextKeys GetBattleEndPerformanceTextKeys(int totalDamageDealtToBoss, int bossHealthAtEndOfBattle)
    {
        // CompleteLocation picks the event points by the same bracket, so texts and points agree
        // when both get the same damage and health.
        int bracket = GetHighestDamageBracket(totalDamageDealtToBoss, bossHealthAtEndOfBattle);
        GuildBossBattleEndTiersConfigDto? texts = _guildBossBattlesConfigDto?.battleEndTiers;
        return new(Choose(texts?.titleTextKey), Choose(texts?.subtitleTextKey));

        // The texts are configured apart from the brackets and may be fewer, so the bracket is not
        // used as a plain index. A missing or empty list gives null.
        string? Choose(List<string>? keys) => keys is { Count: > 0 } ? keys.ClampedElementAt(bracket) : null;
    }
}
