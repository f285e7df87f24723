/*
 * Draws the parts of an automatic battle: a board, the units of a team, machines of war and
 * environment abilities. Each factory reads its source or game mode, gathers the allowed
 * candidates and picks from them, mostly with the generator passed to its constructor. The
 * factories do not call each other; a caller joins their results, and the abilities take an
 * already built list of units as possible targets. Adding, removing or reordering a draw changes
 * what the same generator yields afterwards.
 */
using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A board on which an automatic battle takes place.</summary>
public sealed record AutomaticTestingBoardResult(string BoardId, int SpawnPointSetIndex, BattleConfigBoardConfiguration BoardConfig, SpawnPointSetConfiguration SpawnPointSet);

/// <param name="random">The random numbers of one battle.</param>
public sealed class AutomaticTestingBoardFactory(IPseudoRNG random, BattleConfigBuilder battleConfigBuilder, GameConfigDto gameConfigDto)
{
    /// <returns>None when there is no such board, or not such a set of places on it.</returns>
    /// <exception cref="ArgumentException">There is nothing to choose from.</exception>
    public AutomaticTestingBoardResult? Build(IAutomaticTestingBoardSourceDto? boardSourceDto, int battleCount)
    {
        string id;
        int set;
        switch (boardSourceDto)
        {
            case PvpBoardsAutomaticTestingBoardSourceDto:
                if (gameConfigDto.battles.pvpBoards is not { Count: > 0 } boards) return null;
                // The boards are taken in turn, counting battles from 1: with three boards,
                // battles 1, 2, 3 and 4 use indices 0, 1, 2 and 0. Number 0 would give index -1,
                // so callers must start at 1.
                PvpBoardConfigDto board = boards[(battleCount - 1) % boards.Count];
                (id, set) = (board.BoardId!, board.SpawnPointsSet);
                break;
            case RandomAutomaticTestingBoardSourceDto { Boards.Count: > 0 } source:
                BoardIdWithSpawnpointSetDto drawn = source.Boards[random.Next(0, source.Boards.Count)];
                (id, set) = (drawn.BoardId, drawn.SpawnpointSet);
                break;
            // Reached by a null source, an unknown type and a random source with an empty or
            // missing list, because the pattern above demands at least one board.
            default: throw new ArgumentException("No boards are listed.", nameof(boardSourceDto));
        }
        return battleConfigBuilder.GetBoardConfig(id) is { } configuration && set >= 0 && set < configuration.SpawnPointSets.Count
            ? new(id, set, configuration, configuration.SpawnPointSets[set]) : null;
    }
}

/// <summary>What a battle demands of its heroes, whatever units are listed.</summary>
public sealed record AutomaticTestingTeamOptions(List<string>? DisallowedFactions = null, List<string>? RequiredUnits = null);

/// <inheritdoc cref="AutomaticTestingBoardFactory"/>
public sealed class AutomaticTestingTeamFactory(IPseudoRNG random, IUnitProgression unitProgression, IReleasableUnitsSource releasableUnitsSource, IKalnLogger logger)
{
    private const int ItemProbability = 50, ItemChance = 25, ItemStrength = 5;
    /// <summary>
    /// The order is the rotation of GetRandomRarity: battle number 4 gives legendary and 5 gives
    /// common again.
    /// </summary>
    private static readonly UnitRarity[] _rarities = [UnitRarity.Common, UnitRarity.Uncommon, UnitRarity.Rare, UnitRarity.Epic, UnitRarity.Legendary];

    /// <returns>Fewer units than wanted when there are no more.</returns>
    [SuppressMessage("Style", "IDE0060", Justification = "All factories are asked alike.")]
    public List<IUnitModel> Build(IAutomaticUnitSourceDto? unitSourceDto, int unitAmount, int battleCount, AutomaticTestingTeamOptions? options = null)
    {
        // A null source fails here too, unlike in the machine factory, where null stands for no
        // machines.
        if (unitSourceDto is not CustomUnitSourceDto source) throw new ArgumentOutOfRangeException(nameof(unitSourceDto), unitSourceDto, null);
        List<IUnitModel> available = GetAvailableUnits(source, options?.DisallowedFactions), team = [];
        if (available.Count == 0) logger.Log($" no valid units found for {nameof(CustomUnitSourceDto)}", LogTopic.EndlessBattleTester, LogLevel.Error);
        // Fixed units go in first so that free picks cannot take their places, and the source's
        // own come before those of the options. With two places and two guaranteed units, a
        // required one is left out. Ids are looked up in the filtered pool, so an excluded unit is
        // skipped without a message.
        AddSpecificUnits(source.guaranteedEveryBattleUnitIds);
        AddSpecificUnits(options?.RequiredUnits);
        while (team.Count < unitAmount && available.Count > 0)
        {
            IUnitModel unit = available[source.unitPickerStyle switch
            {
                AutomaticBattleUnitPickerStyle.Random => random.Next(0, available.Count),
                AutomaticBattleUnitPickerStyle.First => 0,
                _ => throw new ArgumentOutOfRangeException(nameof(unitSourceDto), source.unitPickerStyle, null),
            }];
            // Removing every unit with this VisualId keeps later picks from repeating it under
            // another id. The picked unit goes too, which ends the loop when the pool is small.
            available.RemoveAll(other => other.VisualId == unit.VisualId);
            team.Add(unit);
        }
        return team.ConvertAll(AddItems);

        void AddSpecificUnits(List<string>? ids)
        {
            foreach (string id in ids ?? [])
            {
                if (team.Count < unitAmount && available.Find(unit => unit.Id == id) is { } unit) team.Add(unit);
            }
            // The pool is thinned only after the whole list, so an id that stands twice in one
            // list is added twice, while an id in both lists is added once.
            available.RemoveAll(unit => team.Exists(member => member.Id == unit.Id));
        }
    }

    /// <summary>Heroes without machines of war.</summary>
    public List<string> GetAllCollectableUnitIds(bool onlyConfigReleased, bool onlyVisualsReady) =>
        unitProgression.GetIdsOfAllLockedAndUnlockedUnits(onlyConfigReleased, excludeMachinesOfWar: true)
            .FindAll(id => !unitProgression.IsMachineOfWar(id) && (!onlyVisualsReady || releasableUnitsSource.IsUnitReleasable(id)));

    /// <summary>Takes the rarities in turn.</summary>
    public UnitRarity GetRandomRarity(int battleCount) => _rarities[battleCount % _rarities.Length];

    /// <summary>
    /// Hardcoded ids skip the exclusions, the wanted faction and the disallowed factions of the
    /// options. Otherwise the pool is the collectable heroes, plus NPCs if allowed, minus each unit
    /// with a ground for removal. The universe check at the end holds for both.
    /// </summary>
    private List<IUnitModel> GetAvailableUnits(CustomUnitSourceDto source, List<string>? disallowedFactions)
    {
        List<IUnitModel> units;
        if (source.hardcodeUnits)
        {
            // An NPC id carries its own level, which is split off here, so the source's rarity
            // affects only the other units.
            units = (source.hardcodedUnitIds ?? []).ConvertAll<IUnitModel>(id => unitProgression.IsNpcConfig(id)
                ? new TieredUnitModel(UnitNamingConventions.GetUnitIdWithoutLevel(id), UnitNamingConventions.GetLevelFromUnitId(id), null, unitProgression)
                : new HotseatUnitModel(id, unitProgression, source.rarity));
        }
        else
        {
            units = GetAllCollectableUnitIds(source.onlyConfigReleased, source.onlyVisualsReady).ConvertAll<IUnitModel>(id => new HotseatUnitModel(id, unitProgression, source.rarity));
            if (!source.excludeNpcs)
            {
                units.AddRange(unitProgression.GetAllNpcsAtLevel(unitProgression.GetMaxHeroProgressionLevelForRarity(source.rarity)).FindAll(npc =>
                    (!source.onlyVisualsReady || releasableUnitsSource.IsUnitReleasable(npc.VisualId)) && !HasTrait(npc, UnitTrait.Boss)));
            }
            string? faction = string.IsNullOrWhiteSpace(source.factionId) ? null : source.factionId;
            // Each alternative is enough to remove a unit; && binds tighter than ||, so a flag
            // works only on its own trait. Machines of war go whatever the flags say. A unit
            // without a faction is removed whenever a certain faction is wanted.
            units.RemoveAll(unit =>
                HasTrait(unit, UnitTrait.MachineOfWar) || source.excludeHeroes && HasTrait(unit, UnitTrait.Hero) || source.exludeObjects && HasTrait(unit, UnitTrait.Object)
                || source.exludeSteppables && HasTrait(unit, UnitTrait.Steppable) || source.exludePowerUps && IsPowerUp(unit)
                || faction != null && unit.GetProperties().FactionId != faction || source.excludedUnitIds?.Contains(unit.Id) == true
                || disallowedFactions?.Contains(unit.GetProperties().FactionId ?? "") == true);
        }
        return units.FindAll(unit => releasableUnitsSource.IsUnitInUniverse(unit.VisualId));
    }

    private static bool HasTrait(IUnitModel unit, UnitTrait trait) => unit.GetProperties().Traits?.Contains(trait) == true;

    /// <summary>
    /// The passive abilities decide this, not a trait. An ability whose type cannot be parsed does
    /// not count.
    /// </summary>
    private static bool IsPowerUp(IUnitModel unit) =>
        unit.GetPassiveAbilities()?.Exists(ability => ability.TryParseTriggeredAbilityType(out TriggeredAbilityType type) && StaticBattleRules.TriggeredAbility.IsPowerUp(type)) == true;

    /// <summary>
    /// Wraps the unit and adds critical and block modifiers, each by its own draw. Both draws are
    /// made for every unit, so a team of five uses ten. The strength comes from integer division:
    /// damage 52 gives 10, and damage 4 gives 0.
    /// </summary>
    private IUnitModel AddItems(IUnitModel unit)
    {
        EndlessUnitModel equipped = new(unit);
        int strength = unit.GetStats().Damage / ItemStrength;
        UnitDynamicStats items = default;
        if (random.NextBool(ItemProbability)) (items.CritChance, items.CritDamage) = (ItemChance, strength);
        if (random.NextBool(ItemProbability)) (items.BlockChance, items.BlockDamage) = (ItemChance, strength);
        equipped.SetStatModifiersFromFakeItems(items);
        return equipped;
    }
}

/// <inheritdoc cref="AutomaticTestingBoardFactory"/>
public sealed class AutomaticTestingMachineFactory(IPseudoRNG random, IUnitProgression unitProgression, IReleasableUnitsSource releasableUnitsSource)
{
    /// <returns>The same machine may come more than once.</returns>
    [SuppressMessage("Style", "IDE0060", Justification = "All factories are asked alike.")]
    public List<IUnitModel> Build(IAutomaticMachineOfWarSourceDto? machineUnitSource, int amount, int battleCount)
    {
        if (machineUnitSource == null) return [];
        if (machineUnitSource is not CustomMachineOfWarSourceDto source) throw new ArgumentOutOfRangeException(nameof(machineUnitSource), machineUnitSource, null);
        List<IUnitModel> available = GetIds(source).ConvertAll<IUnitModel>(id => new HotseatUnitModel(id, unitProgression, source.rarity));
        // The faction and the exclusions narrow only the gathered machines; a hardcoded list is
        // taken whole.
        if (!source.hardcodeUnits)
        {
            available.RemoveAll(machine =>
                !string.IsNullOrWhiteSpace(source.factionId) && machine.GetProperties().FactionId != source.factionId || source.excludedIds?.Contains(machine.Id) == true);
        }
        // Each place draws from the full pool. Enumerable.Range throws on a negative count, hence
        // the lower bound of zero. The result is built into a list at once, so the draws are not
        // repeated when it is read.
        return available.Count == 0 ? [] : [.. Enumerable.Range(0, Math.Max(0, amount)).Select(_ => available[random.Next(0, available.Count)])];
    }

    public IUnitModel? BuildOne(IAutomaticMachineOfWarSourceDto? machineUnitSource, int battleCount) => Build(machineUnitSource, 1, battleCount).FirstOrDefault();

    /// <summary>
    /// The progression is asked without leaving machines out, so what it returns is filtered down
    /// to machines here.
    /// </summary>
    private List<string> GetIds(CustomMachineOfWarSourceDto source) => source.hardcodeUnits
        ? source.hardcodedIds ?? []
        : unitProgression.GetIdsOfAllLockedAndUnlockedUnits(source.onlyConfigReleased, excludeMachinesOfWar: false)
            .FindAll(id => unitProgression.IsMachineOfWar(id) && (!source.onlyVisualsReady || releasableUnitsSource.IsUnitReleasable(id)));
}

/// <inheritdoc cref="AutomaticTestingBoardFactory"/>
public sealed class AutomaticTestingEnvironmentAbilitiesFactory(IUnitProgression unitProgression, IPseudoRNG random, IKalnLogger logger)
{
    private const int MaxAbilities = 3, MaxEnhancements = 5, MaxLevel = 4, MaxTargets = 3, MaxStack = 4, MaxVariants = 2;

    /// <param name="units">The units to which enhancements may apply.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "All factories are asked alike.")]
    public EnvironmentAbilities Build(GameMode gameMode, List<IUnitModel> units, int battleCount)
    {
        EnvironmentAbilities abilities = new()
        {
            Abilities = Draw(DropVariants(GetPossibleAbilities(gameMode)), MaxAbilities).ConvertAll(id => new EnvironmentAbilityConfiguration { ConfigId = id, Level = DrawLevel() }),
        };
        List<TriggeredAbilityConfigId> enhancements = gameMode == GameMode.MachinesOfWarEvent
            ? [.. StaticBattleRules.TriggeredAbility.GetEnhancementAbilityTypes().Select(type => (TriggeredAbilityConfigId)type)] : [];
        abilities.EnhancementAbilities = Draw(enhancements, MaxEnhancements).ConvertAll(id => new EnhancementsEnvironmentAbilityConfiguration
        {
            ConfigId = id, Level = DrawLevel(), Targets = DrawTargets(units), Stack = random.NextBool(50) ? 1 : random.Next(2, MaxStack + 1),
        });
        var configurations = unitProgression.LoadAllGloballyConfiguredPassiveAbilityConfigs();
        // Copies the configuration of each drawn id beside the abilities. Setting by key lets the
        // same id occur twice. An id without a configuration is logged but stays among the
        // abilities.
        foreach (TriggeredAbilityConfigId id in abilities.Abilities.Concat(abilities.EnhancementAbilities).Select(ability => ability.ConfigId))
        {
            if (configurations.TryGetValue(id, out AbilityConfiguration? configuration)) abilities.AbilitiesConfigurations[id] = configuration;
            else logger.Log($"No config found for environment ability {id}", LogTopic.EndlessBattleTester, LogLevel.Warning);
        }
        return abilities;
    }

    /// <summary>Summoned factions help one side and then the other in turn.</summary>
    public static Dictionary<EnvironmentAbilityConfiguration, TeamId> BuildTeams(EnvironmentAbilities environmentAbilities) =>
        environmentAbilities.Abilities.Where(ability => ability.Type == TriggeredAbilityType.EnvFactionSummons)
            .Select((ability, i) => (ability, Team: i % 2 == 0 ? TeamId.Team1_Default : TeamId.Team2_DefaultEnemy)).ToDictionary(entry => entry.ability, entry => entry.Team);

    /// <summary>
    /// Each call makes a new list, which matters because DropVariants empties the one it receives.
    /// </summary>
    private static List<TriggeredAbilityConfigId> GetPossibleAbilities(GameMode gameMode) => gameMode switch
    {
        GameMode.PvP => [TriggeredAbilityType.EnvDovozSmash, .. StaticBattleRules.TriggeredAbility.GetDefaultVariations(TriggeredAbilityType.EnvAllyAndEnemyNpcs)],
        GameMode.SyncPVP =>
        [
            TriggeredAbilityType.EnvStartProtection, TriggeredAbilityType.EnvEndBombardment,
            .. StaticBattleRules.TriggeredAbility.GetDefaultVariations(TriggeredAbilityType.EnvFactionSummons),
        ],
        GameMode.GuildWars => [.. StaticBattleRules.TriggeredAbility.GetGuildWarBuffAbilityTypes().Select(type => (TriggeredAbilityConfigId)type)],
        _ => [],
    };

    /// <summary>Keeps only two abilities of each type.</summary>
    private List<TriggeredAbilityConfigId> DropVariants(List<TriggeredAbilityConfigId> abilities)
    {
        // Emptying the list in random order makes the survivors random: of four variants of one
        // type, any two may stay. Remove takes out one occurrence, so Contains is needed to drop
        // equal ids that are still left.
        List<TriggeredAbilityConfigId> kept = [];
        while (abilities.Count > 0)
        {
            TriggeredAbilityConfigId ability = random.NextElement(abilities);
            abilities.Remove(ability);
            if (kept.Count(other => other.AbilityType == ability.AbilityType) < MaxVariants && !kept.Contains(ability)) kept.Add(ability);
        }
        return kept;
    }

    /// <summary>
    /// Draws without putting back and shortens the list it is given. The number is random too, from
    /// none up to the smaller of the limit and the list: with a limit of 3 and two abilities it is
    /// 0, 1 or 2.
    /// </summary>
    private List<TriggeredAbilityConfigId> Draw(List<TriggeredAbilityConfigId> abilities, int max)
    {
        List<TriggeredAbilityConfigId> drawn = [];
        for (int left = random.Next(0, Math.Min(max, abilities.Count) + 1); left > 0; left--)
        {
            drawn.Add(random.NextElement(abilities));
            abilities.Remove(drawn[^1]);
        }
        return drawn;
    }

    private Level DrawLevel() => new(random.Next(1, MaxLevel + 1));

    private List<EnhancementTargetConfiguration> DrawTargets(List<IUnitModel> units)
    {
        List<EnhancementTargetConfiguration> targets = [];
        // There are one to three tries, and a unit drawn again is not replaced, so three tries on
        // a single unit give one target.
        for (int left = random.Next(1, MaxTargets + 1); left > 0 && units.Count > 0; left--)
        {
            UnitConfigId id = random.NextElement(units).UnitId;
            if (!targets.Exists(target => target.Target == id)) targets.Add(new() { Target = id, Stack = 1 });
        }
        return targets;
    }
}
