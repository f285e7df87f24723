/*
 * Builds the starting state of a match by passing the configuration to the processor step by step.
 * Players come first, because tiles look up the owner of their spawn point; tiles come before
 * units, machines and the boss, which are placed on them or depend on the same spawn points.
 * Starting actions run last inside the setup event group, and the MatchSetup abilities run after
 * it is closed. Loops over tiles, players and units also create entities, so reordering them
 * changes ids just as reordering the steps does.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Fills a match from its configuration. The order of the steps decides the id of every entity, and recordings name
/// entities by their ids.
/// </summary>
public sealed class SetupGameOperation(
    BattleConfiguration configuration, IKalnRunner runner, IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The event group names the match entity before InitializeMatch receives it, so the id has to
    /// be known in advance.
    /// </summary>
    private const EntityId MatchEntityId = (EntityId)1;

    public void Execute()
    {
        var board = configuration.Board;
        // An index past the last set gives an empty set. The board is still built, but without
        // spawn points, so predefined units and machines find no group to belong to.
        var spawnPoints = configuration.SpawnPointSetIndex < board.SpawnPointSets.Count
            ? board.SpawnPointSets[configuration.SpawnPointSetIndex]
            : new SpawnPointSetConfiguration();
        var platforms = board.GetValidBossPlatforms();

        Events.StartGroup(GroupType.System_GameSetup, MatchEntityId, "", null);
        Processor.InitializeMatch(MatchEntityId, board.Width, board.Height, configuration.Turn.UnitsOfTurnAbility, configuration.IsTestBattle);
        AddPlayers();
        AddEnvironmentAbilities();
        AddTiles(spawnPoints, platforms);
        Processor.AddMachineOfWarPlatform(MachineOfWarPosition.Bottom);
        Processor.AddMachineOfWarPlatform(MachineOfWarPosition.Top);
        Processor.InitializeConnectivity();
        // Shared by all AddUnits calls, so a player's second entry continues where the first one
        // stopped.
        var nextSpawnPoints = new Dictionary<PlayerId, int>();
        foreach (var units in configuration.PredefinedUnits) AddUnits(units, spawnPoints, nextSpawnPoints);
        foreach (var machine in configuration.PredefinedMachines) AddMachine(machine, spawnPoints);
        AddBoss(platforms);
        ApplyStartingActions(spawnPoints);
        Processor.UpdatePlayerAverageUnitLevels();
        Events.FinishGroup();
        // The event belongs to no unit or player, so it gets empty entities.
        Processor.EvaluateAbilities(EventTriggerType.MatchSetup, default(AbilityEntities));
    }

    private void AddPlayers()
    {
        foreach (var (id, player) in configuration.Player.Players)
        {
            OrderedDictionary<int, UnitSpawningOverTimeConfiguration.Wave> waves = [];
            // The configuration lists waves by turn and then by player. This turns it round into
            // one player's waves by turn, leaving out turns in which the player has none.
            if (configuration.UnitSpawningOverTime is { } spawning)
                foreach (var (turn, wavesByPlayer) in spawning.Tiers)
                    if (wavesByPlayer.TryGetValue(id, out var wave)) waves.Add(turn, wave);
            Processor.AddPlayer(
                id, player.TeamId, player.Name, [.. player.Drafting.UnitsToDraft], waves, player.PlayerType, player.MachineOfWarAmmo, player.StartRarity,
                player.ReinforcementShield, player.Drafting.DraftingReinforcementCost);
        }
    }

    private void AddEnvironmentAbilities()
    {
        foreach (var ability in configuration.EnvironmentAbilities.EnvironmentAbilities) Processor.AddEnvironmentAbility(ability);
        foreach (var ability in configuration.EnvironmentAbilities.EnhancementsEnvironmentAbilities) Processor.AddEnvironmentAbility(ability);
        // Some passive abilities need helper abilities on the environment. A null result means
        // that the passive has none.
        foreach (var passive in configuration.Abilities.PassiveAbilities.Keys)
            foreach (var derived in StaticBattleRules.TriggeredAbility.GetDerivedEnvironmentAbilities(passive) ?? []) Add(derived);
        Add(TriggeredAbilityType.EnvFireTileDamage);
        Add(TriggeredAbilityType.EnvCapturePointShield);
        foreach (var trait in StaticBattleRules.DamageTrait.GetDamageTraitAbilities()) Add(trait);

        void Add(TriggeredAbilityType type) => Processor.AddEnvironmentAbility(new() { ConfigId = type });
    }

    private void AddTiles(SpawnPointSetConfiguration spawnPoints, List<BossPlatform> platforms)
    {
        // Without a game mode this stays null, and the tiles are added without any territory or
        // hill marking.
        var gameModeTiles = configuration.GameMode is { } gameMode ? spawnPoints.GetSpecialTilesConfig(gameMode).Value : null;
        // Columns are the outer loop and rows the inner one. Swapping them would give the tiles
        // other ids.
        for (var column = 0; column < configuration.Board.Width; column++)
        {
            for (var row = 0; row < configuration.Board.Height; row++)
            {
                var boardTile = configuration.Board.Tiles[column].Tile[row];
                // An unplayable position gets no tile entity at all.
                if (boardTile.ForceUnplayable) continue;
                var tile = new AddTileConfig
                {
                    TileId = boardTile.TileId,
                    Elevation = boardTile.Elevation,
                    Rotation = boardTile.Rotation,
                    Column = column,
                    Row = row,
                    IsBossPlatform = platforms.Exists(platform => platform.Tiles.Exists(position => position.IsAt(column, row))),
                };
                SetSpawnPoint(ref tile, spawnPoints);
                if (gameModeTiles != null) (tile.IsTerritory, tile.IsHill, _, _) = gameModeTiles.GetGameModeTileProperties(column, row);
                Processor.AddTile(tile);
            }
        }
    }

    /// <summary>
    /// Marks the tile with the owner of its spawn point. The tile is passed by ref so that changes
    /// reach the caller. The groups are all searched, so if several claim the position, the last
    /// one with a known player decides.
    /// </summary>
    private void SetSpawnPoint(ref AddTileConfig tile, SpawnPointSetConfiguration spawnPoints)
    {
        foreach (var group in spawnPoints.SpawnPointGroups)
        {
            if (group.GetSpawnPointAt(tile.Column, tile.Row) is not { } spawnPoint) continue;
            var (teamId, playerIndex) = group.TeamWithPlayerIndex.Unfold();
            if (State.GetPlayer(teamId, playerIndex).GetPlayerComponent() is not { } player)
            {
                LogWarning("Couldn't figure out the player ID", StackDict.New("teamIndex", teamId, "teamPlayerIndex", playerIndex));
                continue;
            }
            tile.SpawnPointPlayerId = player.PlayerId;
            // A WaveComplete spawn point stays permanent even if the player's spawn points are
            // temporary.
            tile.IsTemporary = configuration.Player.Players[player.PlayerId].AreSpawnPointsTemporary && spawnPoint.SpawnPointType != SpawnPointType.WaveComplete;
        }
    }

    /// <param name="nextSpawnPoints">The spawn point of each player's next unit. It is kept between calls because a player may have several entries.</param>
    private void AddUnits(PredefinedUnits predefined, SpawnPointSetConfiguration spawnPoints, Dictionary<PlayerId, int> nextSpawnPoints)
    {
        var player = State.GetPlayer(predefined.Id);
        // A player without a team or a spawn point group places no units.
        if (GetGroup(player, spawnPoints) is not { } group) return;
        // Counts the skipped units of each id, without the level, within this entry only.
        var removed = new Dictionary<string, int>();
        foreach (var unit in predefined.Units)
        {
            var index = nextSpawnPoints.GetValueOrDefault(predefined.Id);
            // The spawn point is used up before the unit is checked, so blank and disabled entries
            // leave a gap. For A, blank, B the units stand on points 0 and 2.
            nextSpawnPoints[predefined.Id] = index + 1;
            if (string.IsNullOrWhiteSpace(unit?.UnitId)) continue;
            if (index >= group.SpawnPoints.Count) return;

            var id = UnitNamingConventions.GetUnitIdWithoutLevel(unit.UnitId);
            var modifiers = configuration.UnitModifiers.GetValueOrDefault(id);
            var removedBefore = removed.GetValueOrDefault(id);
            // Example with a decrease of 2 and three units of the same id: the counts before each
            // are 0, 1 and 2. The first two are skipped, and the third is placed because 2 is not
            // greater than 2.
            if (IsDisabled(modifiers, removedBefore))
            {
                removed[id] = removedBefore + 1;
                continue;
            }

            var spawnPoint = group.SpawnPoints[index];
            var tile = BattleQuery.GetTileAt(spawnPoint.Column, spawnPoint.Row)!;
            if (Processor.AddUnit(unit.UnitId, [tile.Id], player!.Id, SpawnSource.InitialOperations).UnitAdded is not { } added) continue;
            // Modifiers come first and the health of the entry second, so an explicit maximum or
            // remaining health overrides what an hp modifier has set.
            ApplyModifiers(added, modifiers);
            var health = GetHealthModifiers(unit.MaxHealth, unit.RemainingHealth);
            if (health.Count > 0) Processor.TransformUnit(added, health, isHidden: false);
        }
    }

    private SpawnPointGroupConfiguration? GetGroup(IEntity? player, SpawnPointSetConfiguration spawnPoints) =>
        State.GetTeam(player) is { } team ? spawnPoints.GroupForPlayer(team.TeamId, team.Index) : null;

    /// <summary>
    /// An hp reduction of 100 percent or more would leave no health, so it drops each unit of that
    /// id instead. No modifiers means not disabled.
    /// </summary>
    private static bool IsDisabled(List<UnitModifier>? modifiers, int removedBefore) => modifiers?.Exists(modifier =>
        modifier is { Id: "hp", Amount: > 99 } ||
        modifier.ModificationType == UnitModificationType.InitialSpawnAmountDecrease && modifier.Amount > removedBefore) == true;

    /// <summary>
    /// A null value leaves that part of the health alone, and two nulls give an empty list.
    /// </summary>
    private static List<StatModifier> GetHealthModifiers(int? maximum, int? remaining)
    {
        List<StatModifier> modifiers = [];
        if (maximum is { } max) modifiers.Add(new(StatType.Health, StatPart.Maximum, max));
        if (remaining is { } current) modifiers.Add(new(StatType.Health, StatPart.Current, current));
        return modifiers;
    }

    /// <summary>Applies the modifiers to the unit's stats. Every modifier lowers its stat.</summary>
    private void ApplyModifiers(IEntity unit, List<UnitModifier>? modifiers)
    {
        if (modifiers == null) return;
        // Changes are collected and applied together after the loop, so each modifier calculates
        // from the stats the unit had before any of them.
        List<StatModifier> changes = [];
        foreach (var modifier in modifiers)
        {
            // This modifier lowers the number of units, not their stats.
            if (modifier.ModificationType == UnitModificationType.InitialSpawnAmountDecrease) continue;
            if (modifier.ModificationType != UnitModificationType.Stat)
            {
                // Modifiers of abilities are applied where the configuration of an ability is read.
                if (!HasAbility(unit, modifier.Id)) LogWarning("Unknown unit modifier target/id: " + modifier.Id);
                continue;
            }
            // An id without a case changes nothing and is not reported.
            switch (modifier.Id)
            {
                case "dmg": LowerByShare(StatType.Attack, StatPart.Initial); break;
                case "fixedArmor": LowerByShare(StatType.FixedArmor, StatPart.Initial); break;
                case "movement": Lower(StatType.Movement); break;
                case "hits": Lower(StatType.ExtraHits); break;
                case "blockChance": Lower(StatType.BlockChance); break;
                case "hp":
                    var maximum = unit.GetStat(StatType.Health, StatPart.Maximum);
                    // Sets maximum and current health to the same lowered value, so the unit
                    // starts at full health: 200 lowered by 25 percent gives 150 for both.
                    changes.AddRange(GetHealthModifiers(maximum - GetShare(maximum, modifier.Amount), maximum - GetShare(maximum, modifier.Amount)));
                    break;
                case "critDmg":
                    // The share is taken from the initial value but subtracted from the current
                    // one. With 50 initial, 70 current and 20 percent, the share is 10 and the
                    // result 60.
                    var damage = unit.GetStat(StatType.CriticalDamage, StatPart.Initial);
                    Set(StatType.CriticalDamage, unit.GetStat(StatType.CriticalDamage, StatPart.Current) - GetShare(damage, modifier.Amount));
                    break;
            }

            void Set(StatType stat, int value) => changes.Add(new(stat, StatPart.Current, value));
            // Subtracts the amount as whole points, not as a percentage: a movement of 3 lowered
            // by 1 gives 2.
            void Lower(StatType stat) => Set(stat, unit.GetStat(stat, StatPart.Current) - modifier.Amount);

            void LowerByShare(StatType stat, StatPart part)
            {
                var value = unit.GetStat(stat, part);
                Set(stat, value - GetShare(value, modifier.Amount));
            }
        }
        Processor.TransformUnit(unit, changes, isHidden: false);
    }

    /// <summary>
    /// The id may name an active or a triggered ability. It has to parse as one of them, and the
    /// unit must really have it.
    /// </summary>
    private static bool HasAbility(IEntity unit, string? id) =>
        EnumExt.TryParse(id, out ActiveAbilityType active) && unit.GetComponent<ActiveAbilityComponent>().GetOrNull(active) != null
        || EnumExt.TryParse(id, out TriggeredAbilityType triggered) && unit.HasTriggeredAbility(triggered);

    /// <summary>
    /// Rounds up, so a small reduction still has an effect: 10 percent of 15 is 1.5 and gives 2.
    /// The rounding to hundredths comes first so that a tiny fixed-point excess, such as 7.0001,
    /// does not become 8.
    /// </summary>
    private static int GetShare(int value, int percentage) => (int)Fix64.Ceiling(Fix64.RoundToHundredths(value * percentage.Pct()));

    private void AddMachine(PredefinedMachinesOfWar predefined, SpawnPointSetConfiguration spawnPoints)
    {
        var player = State.GetPlayer(predefined.Id);
        // The group is only checked for existence: a player without one gets no machine.
        if (string.IsNullOrWhiteSpace(predefined.MachineOfWar?.UnitId) || GetGroup(player, spawnPoints) == null) return;
        Processor.AddMachine(predefined.MachineOfWar.UnitId, player!.Id);
    }

    private void AddBoss(List<BossPlatform> platforms)
    {
        if (configuration.BossUnit is not { } predefined) return;
        // Only platforms marked InitialSpawnPosition can hold the boss at the start. A board
        // without any platforms ends here quietly, while one with only unmarked platforms logs a
        // warning.
        var candidates = platforms.FindAll(platform => platform.InitialSpawnPosition);
        if (candidates.Count == 0)
        {
            if (platforms.Count > 0) LogWarning("Board has boss platforms but none of them is marked as InitialSpawnPosition. Can't add boss unit.");
            return;
        }
        // The random source is used only if there is a real choice.
        var platform = candidates.Count == 1 ? candidates[0] : Random.NextElement(candidates);
        var tiles = platform.Tiles.ConvertAll(position => BattleQuery.GetTileAt(position.Column, position.Row)!);
        Processor.AddUnit(
            predefined.UnitId, tiles.GetIds(), State.GetPlayer(predefined.Id)!.Id, SpawnSource.InitialOperations, new AddUnitOptions { IsBoss = true });
        // Success is judged by the board: the boss must now stand on the first tile of the
        // platform.
        if (tiles[0].GetUnit(State) is not { } boss)
        {
            Logger.Log("Failed to add boss unit. Are boss platforms configured correctly?", LogTopic.BattleSetup, LogLevel.Error);
            return;
        }
        // The reverse of the order in AddUnits: the configured health is set first, so an hp
        // modifier takes its share from that maximum.
        Processor.TransformUnit(boss, GetHealthModifiers(predefined.Health, predefined.RemainingHealth), isHidden: false);
        ApplyModifiers(boss, predefined.Modifiers);
        // ResurrectUnitOperation uses InitialValue as a limit, so a boss that starts damaged
        // cannot be resurrected with more than this.
        if (predefined.RemainingHealth is { } remaining) boss.GetComponent<HealthComponent>().InitialValue = remaining;
    }

    private void ApplyStartingActions(SpawnPointSetConfiguration spawnPoints)
    {
        // Copied into a new list so that adding tile effects does not alter the configuration. The
        // configured actions run before the tile effects.
        List<IInputMessage> actions = [.. configuration.StartingActions];
        // An effect whose position has no tile is left out.
        foreach (var effect in spawnPoints.TileEffectSpawnPoints)
            if (BattleQuery.GetTileAt(effect.Column, effect.Row) is { } tile) actions.Add(new AddTileEffectMessage(tile.Id, effect.EffectType, effect.Turns));
        // Each action goes through the runner as an input message, wrapped in a container that
        // marks it as a starting action.
        foreach (var action in actions) runner.Apply(new StartingActionContainerMessage(action));
    }

    private void LogWarning(string message) => Logger.Log(message, LogTopic.BattleSetup, LogLevel.Warning);

    private void LogWarning<T1, T2, T3, T4, T5>(string message, StackDict<T1, T2, T3, T4, T5> data) =>
        Logger.Log(message, LogTopic.BattleSetup, LogLevel.Warning, data);
}
