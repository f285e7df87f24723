/*
 * Turns unit models into unit configurations and works out which units a battle has to know.
 * GetRealUnitConfigurations gathers them from the player, the enemies and the summons, and then
 * follows the abilities of each unit to further units until none are new. Throughout, a set of ids
 * and a list of configurations are filled side by side; the set prevents repeats and ends the
 * search, the list fixes the order. The remaining methods find linked units and heroes, turn a
 * battle set into waves, and place power-ups on the board.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class BattleConfigBuilder
{
    /// <summary>Constants of abilities that name units which may come into the battle.</summary>
    private static readonly AbilityConstantType[] _unitConstants =
        [AbilityConstantType.unitId, AbilityConstantType.summonId, AbilityConstantType.unitId_2, AbilityConstantType.unitId_3, AbilityConstantType.unitIds, AbilityConstantType.unitToSpawn];

    /// <summary>
    /// Creates a new configuration on each call, which CreateEnemy relies on when it changes the
    /// id. Missing weapons and traits become empty lists, so code such as AddUnitsFromAbilities can
    /// loop over them unchecked. A null remainingHealth means that no separate value is given
    /// besides Health.
    /// </summary>
    public static UnitConfiguration GetUnitConfiguration(IUnitModel unitModel, int? remainingHealth = null)
    {
        UnitStats stats = unitModel.GetStats();
        UnitProperties properties = unitModel.GetProperties();
        UnitConfiguration configuration = new()
        {
            Id = unitModel.UnitId.ToConfigId(), VisualId = unitModel.VisualId, QuestUnitId = unitModel.QuestUnitId, Health = stats.Health, Damage = stats.Damage,
            DamageType = stats.DamageType, Armor = stats.Armor, FixedArmor = stats.FixedArmor, ArmorType = stats.ArmorType, CritChance = stats.CritChance,
            CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage, Range = stats.Range, Movement = stats.Movement,
            NumberOfMembers = stats.NumberOfMembers, Weapons = stats.Weapons ?? [], RemainingHealth = remainingHealth, Power = unitModel.GetPower(),
            AbilityVariablesMultiplierPercentage = unitModel.GetAbilityVariablesMultiplierPercentage(), Level = unitModel.GetLevel(),
            ActiveAbilityLevel = unitModel.GetPrimaryAbility().Level, PassiveAbilityLevel = unitModel.GetSecondaryAbility().Level, Faction = properties.FactionId,
            Affinity = properties.Affinity, Class = properties.Class, Traits = properties.Traits ?? [],
        };
        // An ability that is locked, whose type cannot be parsed or that is not whitelisted is
        // left out without an error. A new ability that does not show up in battle may have failed
        // any of the three checks.
        foreach (UnitAbility ability in unitModel.GetActiveAbilities() ?? [])
        {
            if (!ability.IsLocked && ability.TryParseActiveAbilityType(out var type) && StaticBattleRules.ActiveAbility.IsWhitelisted(type)) configuration.ActiveAbilities.Add(type);
        }
        // The same three checks, but against the triggered types, which is what the
        // configuration's passive abilities consist of.
        foreach (UnitAbility ability in unitModel.GetPassiveAbilities() ?? [])
        {
            if (!ability.IsLocked && ability.TryParseTriggeredAbilityType(out var type) && StaticBattleRules.TriggeredAbility.IsWhitelisted(type)) configuration.PassiveAbilities.Add(type);
        }
        return configuration;
    }

    /// <summary>All units that can appear in the battle: the player's heroes, the enemies, units that both can summon, and whatever those name.</summary>
    private List<UnitConfiguration> GetRealUnitConfigurations(
        List<string?> enemies, Func<string, UnitConfiguration> getEnemyConfiguration, List<IUnitModel>? overrideMainPlayerUnits,
        IUnitModel? overrideMainPlayerMachine, IUnitModel? overrideEnemyPlayerMachine, Dictionary<IUnitModel, int>? mainPlayerUnitsRemainingHealth)
    {
        // Ids of the units in result. Whatever is appended to the one has to be entered in the
        // other, or a unit could be added again.
        OrderedSet<string> added = [];
        List<UnitConfiguration> result = [];
        // Null and empty differ here: null brings in all unlocked units and machines, an empty
        // list none.
        foreach (IUnitModel unit in overrideMainPlayerUnits ?? _unitProgression.GetUnlockedUnitsAndMachines())
        {
            Add(GetUnitConfiguration(unit, mainPlayerUnitsRemainingHealth?.TryGetValue(unit, out int health) == true ? health : null));
        }
        foreach (string? id in enemies)
        {
            // Lineups may contain empty places, which need no configuration.
            if (string.IsNullOrWhiteSpace(id)) continue;
            UnitConfiguration configuration = getEnemyConfiguration(id);
            // Units that the enemy's abilities name are entered ahead of the enemy itself, so the
            // order of these two lines shapes the order of the list.
            AddUnitsFromAbilities(configuration, added, result);
            // The first unit with an id wins. If the player's "orc" is already in, an enemy "orc"
            // is not added and would share its configuration, which is why PvP gives the
            // opponent's ids a postfix.
            if (added.Add(id)) result.Add(configuration);
        }
        foreach (IUnitModel summon in _unitProgression.GetSummonUnits())
        {
            // A summon may already have come in with an enemy or the player, and that
            // configuration is kept.
            if (!added.Contains(summon.Id)) Add(GetUnitConfiguration(summon));
        }
        if (overrideMainPlayerMachine != null) Add(GetUnitConfiguration(overrideMainPlayerMachine));
        if (overrideEnemyPlayerMachine != null) Add(GetUnitConfiguration(overrideEnemyPlayerMachine));
        AddWhoeverIsBrought(added, result);
        return result;

        // Appends without looking for the id first, so a caller that may meet a known unit has to
        // check beforehand, as the loop over the summons does.
        void Add(UnitConfiguration configuration)
        {
            result.Add(configuration);
            added.Add(configuration.Id);
        }
    }

    /// <summary>Added last, so that all others keep their places in the list. A summoned unit may bring further ones, such as an egg.</summary>
    private void AddWhoeverIsBrought(OrderedSet<string> added, List<UnitConfiguration> units)
    {
        // The list grows while it is walked, so the loop needs an index; foreach would throw. If A
        // brings B and B brings C, a list with only A gets B at i = 0 and C at i = 1. It ends
        // because an id already in the set is not added again.
        for (int i = 0; i < units.Count; i++) AddUnitsFromAbilities(units[i], added, units);
    }

    /// <summary>
    /// Looks through three sources: abilities that come with a trait, passive abilities and active
    /// ones. Traits count at the level of the passive ability, as they have none of their own.
    /// </summary>
    private void AddUnitsFromAbilities(UnitConfiguration unit, OrderedSet<string> added, List<UnitConfiguration> result)
    {
        var builtIn = _unitProgression.LoadAllGloballyConfiguredPassiveAbilityConfigs();
        foreach (UnitTrait trait in unit.Traits)
        {
            if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } ability) AddFromPassive(ability);
        }
        foreach (TriggeredAbilityType ability in unit.PassiveAbilities) AddFromPassive(ability);
        foreach (ActiveAbilityType ability in unit.ActiveAbilities) TryAddUnitsFromAbility(_unitProgression.GetAbilityConfig(ability.ToString()), added, result, unit.ActiveAbilityLevel);

        // The globally configured version of a passive ability takes precedence; the general
        // look-up is used only if there is none.
        void AddFromPassive(TriggeredAbilityType ability) => TryAddUnitsFromAbility(
            builtIn.TryGetValue(ability, out AbilityConfiguration? config) ? config : _unitProgression.GetAbilityConfig(ability.ToString()), added, result, unit.PassiveAbilityLevel);
    }

    /// <summary>
    /// An ability can name units in two ways: through a variable, whose value depends on the level,
    /// or through constants, which are the same at each level. An ability without a configuration
    /// names none.
    /// </summary>
    private void TryAddUnitsFromAbility(AbilityConfiguration? config, OrderedSet<string> addedUnits, List<UnitConfiguration> unitConfigs, Level level)
    {
        if (config == null) return;
        // At 100 percent the multiplier leaves values as they are, so the level alone decides
        // which unit is read.
        AbilityState state = new() { Level = level, VariableMultiplierPercentage = 100 };
        if (config.Variables.ContainsKey(AbilityVariableType.unitToSpawn)) TryAddUnitFromAbility(config.GetStringVariableForLevel(AbilityVariableType.unitToSpawn, state));
        foreach (AbilityConstantType constant in _unitConstants)
        {
            foreach (string id in config.GetStringArrayConstant(constant) ?? []) TryAddUnitFromAbility(id);
        }

        void TryAddUnitFromAbility(string id)
        {
            // The id is entered before the unit is loaded, and a known or blank id stops here.
            // stripLevel is false because the level in the id is part of what the ability asks
            // for.
            if (!string.IsNullOrWhiteSpace(id) && addedUnits.Add(id)) unitConfigs.Add(GetUnitConfiguration(_unitProgression.GetUnitOfAnyKind(id, stripLevel: false)));
        }
    }

    /// <summary>The units that the given ones may turn into, at every level up to the highest among them.</summary>
    private static OrderedSet<string> GetNecessaryLinkedNpcs(IReadOnlyCollection<string?> unitIds, List<List<string>>? linkedNpcProgressions)
    {
        // Ids with level go into the result, while seen holds ids without level, so that the same
        // unit at two levels is handled once.
        OrderedSet<string> result = [];
        HashSet<string> seen = [];
        foreach (string? unitId in unitIds)
        {
            if (linkedNpcProgressions == null || string.IsNullOrWhiteSpace(unitId)) continue;
            string rawId = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
            if (!seen.Add(rawId)) continue;
            foreach (List<string> group in linkedNpcProgressions.Where(group => group.Contains(rawId)))
            {
                // The highest level of any listed unit in the group applies to all its members.
                // For a group of a and b, with a at level 2 and b at level 3, top is 3 and six ids
                // result: a and b at levels 1 to 3 each.
                int top = GetUnitMaxLevel(unitIds, group.Contains);
                foreach (string member in group)
                {
                    for (int level = 1; level <= top; level++) result.Add(UnitNamingConventions.GetUnitIdWithLevel(member, level));
                    // The whole group has now been expanded, so its other members can be passed
                    // over when they come up in unitIds.
                    seen.Add(member);
                }
            }
        }
        return result;
    }

    /// <summary>
    /// Without a filter all ids that are not blank count. The appended 1 gives Max something to
    /// work on when no id is left, and makes 1 the lowest result.
    /// </summary>
    private static int GetUnitMaxLevel(IEnumerable<string?> unitIds, Func<string, bool>? rawUnitIdFilter) => unitIds
        .Where(id => !string.IsNullOrWhiteSpace(id) && rawUnitIdFilter?.Invoke(UnitNamingConventions.GetUnitIdWithoutLevel(id)) != false)
        .Select(id => (int)UnitNamingConventions.GetLevelFromUnitId(id!)).Append(1).Max();

    /// <summary>The heroes whom abilities of the units name.</summary>
    private OrderedSet<string> ExtractExtraHeroesFromUnitsAbilities(IEnumerable<string> units, Func<string, UnitConfiguration> getUnitConfig)
    {
        OrderedSet<string> heroes = [];
        foreach (string ability in units.SelectMany(id => getUnitConfig(id).GetAllAbilityIds()))
        {
            // An ability without a configuration or without a hero constant gives null or false,
            // and neither equals true, so it is skipped.
            if (_unitProgression.GetAbilityConfig(ability)?.TryGetStringConstant(AbilityConstantType.heroId, out string? hero) == true) heroes.Add(hero);
        }
        return heroes;
    }

    /// <returns>The waves, and all units in them.</returns>
    private (UnitSpawningOverTimeConfiguration Spawning, OrderedSet<string> Enemies) GetUnitsSpawningOverTime(
        BattleSetConfigDto battleSetConfig, PlayerId army1PlayerId, PlayerId? army2PlayerId)
    {
        UnitSpawningOverTimeConfiguration spawning = new();
        OrderedSet<string> enemies = [];
        // Counts armies across all waves. If the first wave has two armies and the second has one,
        // they get the groups 1, 2 and 3.
        int group = 1;
        for (int i = 0; i < battleSetConfig.waves.Count; i++)
        {
            BattleSetWaveConfigDto wave = battleSetConfig.waves[i];
            OrderedDictionary<PlayerId, UnitSpawningOverTimeConfiguration.Wave> tier = [];
            // The first army gets an entry in each wave, even an empty one, while the second needs
            // both units in the wave and a player to own them. Only the first carries the rarity
            // upgrade, so it is not given twice.
            AddWave(wave.army, wave.armyAfterCompletion, army1PlayerId, wave.rarityUpgradeOnCompletion);
            if (wave.army2 != null && army2PlayerId is { } second) AddWave(wave.army2, wave.army2AfterCompletion, second, null);
            spawning.Tiers.Add(wave.round, tier);

            void AddWave(List<string>? army, List<string>? armyAfterCompletion, PlayerId playerId, Rarity? upgradeRarity)
            {
                // Units that arrive at once and those that follow on completion share a group
                // number. Index is the position in the list of waves, not the round, which is the
                // key of the tier.
                tier[playerId] = new()
                {
                    Index = i, ToSpawn = GetUnitsToSpawn(army, enemies, group), ToSpawnOnComplete = GetUnitsToSpawn(armyAfterCompletion, enemies, group),
                    UpgradeToRarity = upgradeRarity,
                };
                group++;
            }
        }
        return (spawning, enemies);
    }

    /// <summary>
    /// Also enters the ids in allEnemies, from which the caller learns which units need a
    /// configuration. A null army gives an empty list.
    /// </summary>
    private List<UnitSpawningOverTimeConfiguration.UnitToSpawn> GetUnitsToSpawn(List<string>? army, OrderedSet<string> allEnemies, int group)
    {
        List<UnitSpawningOverTimeConfiguration.UnitToSpawn> units = [];
        foreach (string? id in army ?? [])
        {
            // An empty entry keeps its place, so that the units after it stand where they should.
            bool isEmpty = string.IsNullOrEmpty(id);
            // An id without an NPC configuration is dropped along with its place, unlike an empty
            // entry: a, empty, b gives three entries with b still at index 2.
            if (!isEmpty && !_unitProgression.IsNpcConfig(id!)) continue;
            if (!isEmpty) allEnemies.Add(id!);
            units.Add(new() { UnitId = isEmpty ? null! : id!, Group = group, SpawnSource = SpawnSource.AfterTurn });
        }
        return units;
    }

    /// <summary>
    /// A rule set without special tiles on this board gives an empty list, so callers need no null
    /// check. The index has to be one of the board's spawn point sets.
    /// </summary>
    private static List<PredefinedPowerUpUnitAtPosition> GetPowerUps(BattleConfigBoardConfiguration board, int spawnPointSet, SyncPvpRuleSet ruleSet) =>
        board.SpawnPointSets[spawnPointSet].GetSpecialTilesConfig(ruleSet).Value?.PowerUpUnits ?? [];

    /// <summary>
    /// Changes the board inside the configuration and must run once per loaded board, since a
    /// second call would insert the points again.
    /// </summary>
    private static void AddPowerUpSpawnpointGroup(BattleConfiguration battleConfig, List<PredefinedPowerUpUnitAtPosition> powerUpUnits)
    {
        List<SpawnPointConfiguration> points = powerUpUnits.ConvertAll(unit => new SpawnPointConfiguration { Column = unit.Position.Column, Row = unit.Position.Row });
        List<SpawnPointGroupConfiguration> groups = battleConfig.Board.SpawnPointSets[battleConfig.SpawnPointSetIndex].SpawnPointGroups;
        // The points go in front of those the environment already has: two power-ups take indexes
        // 0 and 1, and the former first point moves to 2. This matches GetBoostsConfig, which puts
        // the power-up units first among the predefined units.
        if (groups.Find(group => group.TeamWithPlayerIndex == TeamWithPlayerIndex.Team0Player1) is { } existing) existing.SpawnPoints.InsertRange(0, points);
        else groups.Add(new() { TeamWithPlayerIndex = TeamWithPlayerIndex.Team0Player1, SpawnPoints = points });
    }
}
