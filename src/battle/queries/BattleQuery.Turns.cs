namespace KalnBattle;

// Turns, players, waves and spawn points
public partial class BattleQuery
{
    private const int MaxSearchTurnAmount = 10;

    private List<List<IEntity>>? _bossPlatforms;

    public List<PlayerId> GetPlayerTurnOrder() => _battleConfiguration.Player.TurnOrder;
    public EntityId GetActivePlayer() => _state.GetCurrentPlayerEntityId();

    public bool ShouldPlayerSkipTurn(IEntity player) =>
        player.GetComponent<PlayerComponent>().Type != PlayerType.Environment
        && player.IsPlayerDefeated(_state, countSummons: true, countObjects: false) && !_state.GetMatch().IsTestBattle;

    /// <summary>Whether this many turns are left before the round limit. The turns of the first player in the turn order count, whichever player the unit belongs to.</summary>
    public bool HasMinimumRemainingTurns(IEntity unit, int turns)
    {
        if (GetMaxRounds() is not { } rounds) return true;
        var mainPlayer = _state.GetPlayer(GetPlayerTurnOrder()[0])!;
        return rounds - _state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(mainPlayer.Id) >= turns;
    }

    /// <summary>The number of turns in the rounds. In each round, every player who still has turns has one.</summary>
    public int ConvertRoundsToTurns(int rounds)
    {
        int players = 0;
        foreach (var playerId in GetPlayerTurnOrder())
        {
            var player = _state.GetPlayer(playerId)!;
            if (player.GetComponent<PlayerComponent>().Type != PlayerType.Environment && !ShouldPlayerSkipTurn(player)) players++;
        }
        return rounds * players;
    }

    public bool IsStartTurnAutomaticAfterHuman() => _turnConfig.IsStartTurnAutomaticAfterHuman;
    public bool HasHumanPlayer() => _state.GetPlayerOfType(PlayerType.Human) != null;

    public bool IsTurnOfUnit(IEntity unit) => unit.GetUnit(_state) is { } found && found.GetOriginalOwnerEntityId() == _state.GetCurrentPlayerEntityId();

    public List<SpawnPointConfiguration> GetSpawnPointsForPlayer(PlayerId playerId) => GetSpawnPointsForPlayer(_state.GetPlayer(playerId));
    public List<SpawnPointConfiguration> GetSpawnPointsForPlayer(IEntity? player) => GetSpawnPointGroup(player)?.SpawnPoints ?? [];

    public MachineOfWarPosition GetPositionMachineForPlayer(IEntity player)
    {
        if (_state.GetTeam(player) is not { } team) return MachineOfWarPosition.None;
        return GetSpawnPointGroup(player)?.MachineOfWarPosition ?? team.TeamId switch
        {
            TeamId.Team1_Default => MachineOfWarPosition.Bottom,
            TeamId.Team2_DefaultEnemy => MachineOfWarPosition.Top,
            _ => MachineOfWarPosition.None,
        };
    }

    public List<(IEntity Tile, bool IsForOriginalUnit)> GetSpawnTilesForPlayer(IEntity player)
    {
        int units = _state.GetAllOriginalUnitsOfPlayer(player.Id, onlyAlive: false).Count;
        List<(IEntity, bool)> spawnTiles = [];
        foreach (var point in GetSpawnPointsForPlayer(player)) spawnTiles.Add((GetTileAt(point.Column, point.Row)!, spawnTiles.Count < units));
        return spawnTiles;
    }

    public PlayerConfiguration GetPlayerConfiguration(PlayerId playerId) => _battleConfiguration.Player.Players[playerId];

    public List<List<IEntity>> GetBossPlatforms() =>
        _bossPlatforms ??= _bossPlatformsConfig.ConvertAll(platform => platform.Tiles.ConvertAll(position => GetTileAt(position.Column, position.Row)!));

    public int? GetWaveIndexOfUnit(EntityId unitId) =>
        _state.Get(unitId) is { } unit ? unit.GetOriginalPlayerComponent(_state)?.GetWaveIndexOfUnit(unitId) : null;

    public bool HasPlayerEnoughAmmo(EntityId playerId, int ammoCost) =>
        _state.Get(playerId) is { } player && player.GetComponent<PlayerComponent>().Ammo >= ammoCost;

    /// <summary>The number of turns until another player's next wave, and the index of that wave; null when no wave follows soon.</summary>
    public (int, int)? GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer)
    {
        var order = GetPlayerTurnOrder();
        int place = order.IndexOf(searchPlayer);
        if (place < 0) return null;
        for (int turns = 1; turns < MaxSearchTurnAmount; turns++)
        {
            for (int i = 1; i < order.Count; i++)
            {
                var entity = _state.GetPlayer(order[(place + i) % order.Count])!;
                var player = entity.GetComponent<PlayerComponent>();
                int turn = _state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(entity.Id) + turns + player.SpawnPerTurnSkip;
                if (player.Waves.TryGetValue(turn, out var wave) && !wave.HasSpawnedAllUnits) return (turns, wave.Index);
            }
        }
        return null;
    }

    public int GetScoreForTurnSkipping(int turns) => turns * _battleConfiguration.Score.TurnSkipped;

    /// <summary>The number of the first team's shields, the percentage of each, and their total.</summary>
    public (int, int, int) GetReinforcementShield()
    {
        if (!GetAbilityConfig(TriggeredAbilityType.PowerUp_ReinforcementShield).TryGetNumberConstant(AbilityConstantType.shieldPct, out int shieldPct)
            || _state.GetPlayer(TeamId.Team1_Default).GetPlayerComponent() is not { } player) return (0, 0, 0);
        int total = player.InitialReinforcementShield + player.NewReinforcementShield;
        return (shieldPct == 0 ? 0 : total / shieldPct, shieldPct, total);
    }

    public int? GetMaxRounds() =>
        _victoryConfig.VictoryConditions.TryGetValue(VictoryConditionType.MainPlayerRoundLimitation, out var rounds) ? (int)rounds : null;

    /// <summary>The spawn points of the player; null when the player has no team, or when the board has none for it.</summary>
    private SpawnPointGroupConfiguration? GetSpawnPointGroup(IEntity? player) =>
        _state.GetTeam(player) is { } team ? _spawnPointSetConfiguration?.GroupForPlayer(team.TeamId, team.Index) : null;
}
