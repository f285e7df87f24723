/*
 * Combines the rules of the battle query, the simulated match state, the match view's record of
 * the shown turns, the board selection, the game mode and the tutorial into answers for input and
 * display. SetBoardSelection and SetKalnGameViews have to be called before a member reads the
 * selection or the views. Many methods only pass a question on; the others narrow the answer, for
 * example by removing targets on which an ability would be wasted, or the tile kept for a newly
 * drafted unit. Methods about acting units compare the turn counters of the view and the state,
 * which differ while the board lags behind. Some tutorial methods also complete the current step,
 * so calling them has an effect.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Answers questions about the live match, the part of it that was shown, the selection, the game mode and the tutorial. Units can act only while the board shows the simulation's current turn.
/// </summary>
public sealed class VisualBattleQuery : IVisualBattleQuery
{
    private readonly IBattleQuery _battleQuery;
    private readonly IMatchState _state;
    private readonly IMatchView _matchView;
    private readonly ITutorialManager _tutorial;
    private readonly IGameModeSource _gameModeSource;
    private readonly IAbilitiesDatabase _abilities;
    /// <summary>
    /// Filled by the constructor unless deployment is skipped, and only with groups that have at
    /// least one point. A missing key therefore means a slot without spawn points.
    /// </summary>
    private readonly OrderedDictionary<TeamWithPlayerIndex, SpawnPointGroupConfiguration> _spawnPoints = [];
    private readonly BattleConfiguration _configuration;
    /// <summary>
    /// The lowest elevation of the board's tiles. It remains int.MaxValue if the configuration has
    /// no board or no tiles, so callers that calculate with it need a real board.
    /// </summary>
    private readonly int _minElevation = int.MaxValue;
    /// <summary>
    /// Null until SetBoardSelection has run. Until then SelectedUnit, SelectedTile, LockedTile and
    /// the methods that use them throw.
    /// </summary>
    private IBoardSelection _boardSelection = null!;
    /// <summary>
    /// Null until SetKalnGameViews has run. Questions about views, placeholders and the humans on
    /// this device depend on it.
    /// </summary>
    private IKalnGameViews _gameViews = null!;
    private bool _isInCampaignIntroLevel, _isBattleFinishedInVisuals;

    public VisualBattleQuery(
        IBattleQuery battleQuery, IMatchState state, LockTileConfiguration lockTileConfiguration, IMatchView matchView, ITutorialManager tutorial,
        BattleConfiguration battleConfig, IGameModeSource gameModeSource, int maxAITimePerFrame, IAbilitiesDatabase abilities, bool skipUnitDeployment)
    {
        (_battleQuery, _state, LockTileConfiguration, _matchView) = (battleQuery, state, lockTileConfiguration, matchView);
        (_tutorial, _gameModeSource, MaxAITimePerFrame, _abilities, _configuration) = (tutorial, gameModeSource, maxAITimePerFrame, abilities, battleConfig);
        // When deployment is skipped, each slot has no points, so the limits from Smallest can't
        // exceed 0 and no places are proposed.
        if (!skipUnitDeployment) FindSpawnPoints(battleConfig);
        foreach (var column in battleConfig?.Board?.Tiles ?? [])
            foreach (var tile in column.Tile) _minElevation = Math.Min(_minElevation, tile.Elevation);
    }

    // Selection, wiring, status
    public IEntity? SelectedUnit => _boardSelection.SelectedUnit;
    public IEntity? SelectedTile => _boardSelection.SelectedTile;
    public IEntity? LockedTile => _boardSelection.LockedTile;
    public LockTileConfiguration LockTileConfiguration { get; set; }

    /// <summary>Finds the best tiles for attacks; null where attacks can't be tried out.</summary>
    public StrikingPlaces? Places { get; init; }

    /// <inheritdoc cref="Places"/>
    public BattleForecast? Forecast { private get; init; }
    /// <summary>
    /// The number of turns the board has shown. It equals the count in the state only once the
    /// display has caught up, and callers compare the two before they let units act.
    /// </summary>
    public int AmountOfTurnsStartedByCurrentPlayer => _matchView.AmountOfTurnsStartedByCurrentPlayer;
    public int MaxAITimePerFrame { get; }
    public void SetBoardSelection(IBoardSelection boardSelection) => _boardSelection = boardSelection;
    public void SetKalnGameViews(IKalnGameViews gameViews) => _gameViews = gameViews;
    public bool IsBattleStarted() => _state.IsMatchRunning();
    /// <summary>
    /// True as soon as either the simulation or the display has finished. IsBattleFinishedInVisuals
    /// waits for the display, so it can still be false while this is true.
    /// </summary>
    public bool IsBattleFinished() => _isBattleFinishedInVisuals || _state.IsMatchFinished();
    public bool IsBattleFinishedInVisuals() => _isBattleFinishedInVisuals;
    public void SetBattleFinishedInVisuals() => _isBattleFinishedInVisuals = true;
    public bool IsBattleObscured() => _matchView.IsMatchObscured;
    public void SetBattleObscured() => _matchView.SetObscured();
    public void ResetBattleObscured() => _matchView.ResetObscured();
    public int GetFixedArmorScaleValue() => _matchView.GetFixedArmorScaleValue();
    public bool IsInCampaignIntroLevel() => _isInCampaignIntroLevel;
    public void SetIsInCampaignIntroLevel(bool value) => _isInCampaignIntroLevel = value;
    public bool HasTimeoutsDisabled() => _battleQuery.HasTimeoutsDisabled();
    public bool HasVictoryCondition(VictoryConditionType victoryConditionType) =>
        _battleQuery.GetVictoryConfig().VictoryConditions.ContainsKey(victoryConditionType);
    public bool CanSwipe() => true;

    // Players and control
    public EntityId GetCurrentPlayerEntityId() => _matchView.CurrentPlayerId;
    public PlayerId? GetCurrentPlayerId() => _state.GetCurrentPlayerId();

    /// <summary>
    /// Gives an empty list for an unknown player. The environment isn't counted as an enemy here.
    /// </summary>
    public List<EntityId> GetEnemyPlayerIds(EntityId playerEntityId) =>
        _state.Get(playerEntityId) is { } player ? [.. _state.GetEnemyPlayers(player, includeEnvironment: false).Select(enemy => enemy.Id)] : [];

    public EntityId PlayerIdOfHumanOnThisDevice() => _gameViews.FirstPlayerEntityIdOfHumanOnThisDevice;
    /// <summary>
    /// Takes the active player from the battle query and not from the match view, so unlike
    /// IsControlledByCurrentPlayer it isn't tied to the turn shown on the board.
    /// </summary>
    public bool IsHumanPlaying() => _gameViews.PlayerEntityIdsOfHumansOnThisDevice.Contains(_battleQuery.GetActivePlayer());
    public bool IsUnitBeingChosen() => _state.GetCurrentPlayer() is { } player && player.TryGetComponent(out DraftingComponent? drafting) && drafting.IsDraftingStarted();
    /// <summary>
    /// Compares the owner with the player whose turn is shown, not with the current player of the
    /// state. While an earlier turn is still being shown, the units of that turn's player match.
    /// </summary>
    public bool IsControlledByCurrentPlayer(IEntity unit) => unit.IsActor() && unit.GetCurrentOwnerEntityId() == _matchView.CurrentPlayerId;
    public bool IsControlledByHumanPlayer(IEntity unit) => unit != null && unit.IsControlledByHumanPlayer(_state);
    /// <summary>
    /// Without a current player nothing is forbidden.
    /// </summary>
    public bool IsCurrentHumanPlayerInteractionForbidden() => GetCurrentPlayerId() is { } player && _gameModeSource.PreventHumanControl(player);

    /// <summary>
    /// Returns units only when the board has shown as many turns of this player as the state has
    /// started. With 3 started and 2 shown the list is empty, so nobody is offered for a turn that
    /// can't be seen yet. HasUse then drops the units whose remaining abilities would be wasted.
    /// </summary>
    public List<IEntity> GetUsableUnitsFor(EntityId playerId)
    {
        var reached = _state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(playerId);
        return _matchView.AmountOfTurnsStartedByPlayer(playerId) == reached ? _battleQuery.GetUsableUnitsFor(playerId, includeSummons: false).FindAll(HasUse) : [];
    }

    /// <summary>
    /// An entity without an original player counts as part of the environment.
    /// </summary>
    public PlayerType GetPlayerTypeForEntity(EntityId id) => _state.Get(id).GetOriginalPlayerComponent(_state)?.Type ?? PlayerType.Environment;
    public int GetPlayerAmmoFromMachine(EntityId machineId) => _state.Get(machineId).GetOriginalPlayerComponent(_state)?.Ammo ?? 0;
    public int GetHumanPlayerAmmoFromMachine() => _state.Get(PlayerIdOfHumanOnThisDevice()).GetPlayerComponent()?.Ammo ?? 0;
    /// <summary>
    /// Gives -1 if the battle query has no wave to skip to, which keeps this case apart from
    /// skipping 0 turns.
    /// </summary>
    public int GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer) =>
        _battleQuery.GetTurnsThatWouldBeSkippedForNextWaveSkipping(searchPlayer)?.Item1 ?? -1;
    public int GetScoreForTurnSkipping(int turns) => _battleQuery.GetScoreForTurnSkipping(turns);

    // Deployment. The player on this device has the first place of the first team
    public TeamWithPlayerIndex GetSinglePlayerIndex() => TeamWithPlayerIndex.Team1Player1;
    /// <summary>
    /// Needs a player in the first slot of the first team and throws if there is none.
    /// </summary>
    public PlayerId GetSinglePlayerIdForDeployment() => PlayerOf(GetSinglePlayerIndex()).GetPlayerComponent()!.PlayerId;
    public List<AxialCoordinate> GetSpawnPointCoordinatedForHumanPlayer() => [.. Points(GetSinglePlayerIndex()).Select(Coordinate)];
    public MachineOfWarPosition GetMachineOfWarPositionForHumanPlayer() => MachinePosition(GetSinglePlayerIndex());

    /// <summary>
    /// Spawn groups are stored by slot, so the slot is found first by comparing the entity ID of
    /// its player. An unknown player gives None.
    /// </summary>
    public MachineOfWarPosition GetMachineOfWarPositionForPlayer(PlayerId playerId) =>
        _state.GetPlayer(playerId) is { } player && _spawnPoints.Keys.FirstOrDefault(slot => PlayerOf(slot)?.Id == player.Id, TeamWithPlayerIndex.Team0Player1) is var found
            ? MachinePosition(found) : MachineOfWarPosition.None;

    public List<(SpawnPointConfiguration SpawnPoint, bool Used)> GetSpawnPointsForPlayer(TeamWithPlayerIndex player)
    {
        // The configuration only knows coordinates while the battle query returns tiles, so the
        // two are matched by position. A point is used if a spawn tile for an original unit lies
        // on it.
        var tiles = _battleQuery.GetSpawnTilesForPlayer(PlayerOf(player)!);
        return [.. Points(player).Select(point => (point, tiles.Exists(tile => tile.IsForOriginalUnit && tile.Tile.GetPosition(_state) == Coordinate(point))))];
    }

    public bool IsSpawnPoint(TeamWithPlayerIndex playerIndex, IEntity tile) =>
        tile.GetPosition(_state) is var at && Points(playerIndex).Exists(point => Coordinate(point) == at);
    public bool IsEdgePosition(UnitPosition position) => _battleQuery.IsEdgePosition(position);
    /// <summary>
    /// The largest number of units allowed serves as the index of the lineup.
    /// GetBattleLineupToDeploy relies on the same meaning when it tries smaller indices.
    /// </summary>
    public string[] GetBattleLineup() => GetBattleLineup(MaxUnitsPossibleToStartBattle());
    public string[] GetBattleLineup(int lineupIndex) => _gameModeSource.GetBattleLineup(lineupIndex);
    public string? GetBattleMachineOfWarLineup() => _gameModeSource.GetBattleMachineOfWarLineup();
    public List<string> GetUnlockedUnits() => _gameModeSource.GetUnlockedUnits();

    /// <summary>
    /// Chooses the heroes offered at deployment. Suppose at most 5 and at least 3 are allowed, 8
    /// units are unlocked and there are 6 points. If lineup 5 holds 1 unit it is too short, so
    /// lineups 4, 3, 2 and 1 are tried and the first with any units is taken. It is filled up to 5
    /// if the mode wants that.
    /// </summary>
    public string[] GetBattleLineupToDeploy()
    {
        var max = MaxUnitsPossibleToStartBattle();
        var lineup = GetBattleLineup(max) ?? [];
        // A lineup that reaches the minimum is kept as it is, even below the maximum, so the
        // player's smaller choice isn't filled up.
        if (lineup.Length >= MinUnitsNeededToStartBattle()) return lineup;
        var unlocked = GetUnlockedUnits();
        // There is a point for each unlocked unit, so they are added without the limit of the
        // mode. FillUp still leaves out machines of war.
        if (unlocked.Count <= Points(GetSinglePlayerIndex()).Count) return FillUp(lineup, unlocked, int.MaxValue);
        // Goes from large to small and stops at the first lineup with units, even if it is below
        // the minimum. If all are empty, the lineup is empty afterwards and only FillUp can add
        // units.
        for (var index = max - 1; index >= 1; index--)
        {
            lineup = GetBattleLineup(index) ?? [];
            if (lineup.Length > 0) break;
        }
        // Nothing is added if the mode doesn't fill lineups, if there is no room left or if the
        // lineup already has as many units as are unlocked.
        var isComplete = !_gameModeSource.FillUpBattleLineUp || lineup.Length >= max || lineup.Length >= unlocked.Count;
        return isComplete ? lineup : FillUp(lineup, unlocked, max);
    }

    /// <summary>The places of the heroes at the last attempt of this battle; null without one.</summary>
    public Dictionary<string, AxialCoordinate>? LastPlaces { private get; init; }

    public List<(string Unit, AxialCoordinate At)> GetProposedPlaces() => GetPlacesFor(GetBattleLineupToDeploy());

    /// <summary>
    /// Gives heroes their places of the last attempt where possible, and lets LineupHelper arrange
    /// the others on the remaining points. With 6 own points and 4 heroes of whom 2 keep their
    /// places, 4 points are free and the first 2 of them go to the helper. The kept heroes come
    /// first in the result, so its order can differ from the lineup.
    /// </summary>
    public List<(string Unit, AxialCoordinate At)> GetPlacesFor(string[] lineup)
    {
        // The points of all slots except the player's own count as enemy places, whatever their
        // team.
        var (own, enemies) =
            (GetSpawnPointCoordinatedForHumanPlayer(), _spawnPoints.Where(it => it.Key != GetSinglePlayerIndex()).SelectMany(it => it.Value.SpawnPoints).Select(Coordinate).ToList());
        // An old place is kept only if it is still one of the player's spawn points, since the
        // points may differ from those of the last attempt. Without LastPlaces nobody is kept.
        var kept = lineup.Where(unit => LastPlaces?.TryGetValue(unit, out var at) == true && own.Contains(at)).Select(unit => (unit, LastPlaces![unit])).ToList();
        var others = lineup.Where(unit => !kept.Exists(it => it.unit == unit)).ToList();
        return
        [
            .. kept, .. LineupHelper.Arrange(
                [.. own.Where(at => !kept.Exists(it => it.Item2 == at)).Take(others.Count)], enemies, others, unit => _gameModeSource.GetUnitModel(unit, isPvpEnemyUnit: false)?.GetStats() ?? default),
        ];
    }

    /// <summary>
    /// Lowered by Smallest, so a player with too few unlocked heroes or points can still reach the
    /// minimum.
    /// </summary>
    public int MinUnitsNeededToStartBattle() => Smallest(_gameModeSource.MinUnitsNeededToStartBattle);
    public int MaxUnitsPossibleToStartBattle() => Smallest(_gameModeSource.MaxUnitsPossibleToStartBattle);
    public bool IsMinUnitAmountToBringToStartBattleReached(int amountUnits) => amountUnits >= MinUnitsNeededToStartBattle();
    public bool ShouldShowUnitDeploymentHud() => _gameModeSource.ShouldShowUnitDeployment;
    public bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch reason) =>
        _gameModeSource.HasGameModeReasonNotToStartMatch(units, out reason!);
    public string? GetPlaceholderUnitOrNull(int column, int row) => _gameViews.GetPlaceholderUnitAtOrNull(column, row);
    public string? GetPlaceholderMachineOfWarUnitOrNull() => _gameViews.GetPlaceholderMachineOfWarUnitOrNull();
    public (int, int, int) GetReinforcementShield() => _battleQuery.GetReinforcementShield();

    /// <summary>
    /// Gives null unless the ability is an enhancement that names this unit as a target. The effect
    /// is taken from the first triggered ability of that type, and it is null as well if there is
    /// none.
    /// </summary>
    public EffectForDeploymentData? GetEnvironementEffectForDeployment(string unitId, EnvironmentAbilityConfiguration environmentAbility)
    {
        // Converted first, so that the comparison with the targets is between two configuration
        // IDs and not with a plain string.
        UnitConfigId id = unitId;
        if (environmentAbility is not EnhancementsEnvironmentAbilityConfiguration enhancement || !enhancement.Targets.Exists(target => target.Target == id)) return null;
        return _abilities.GetTriggered(environmentAbility.Type).FirstOrDefault()?.GetEffectForDeploymentData();
    }

    // Entities and geometry
    public IEntity? GetEntity(EntityId entityId) => _state.Get(entityId);
    public AxialCoordinate GetPosition(IEntity? tile) => tile!.GetPosition(_state);
    public IEntity? UnitTile(IEntity? unit) => unit.GetMainTile(_state);

    /// <summary>
    /// Resolves a touched entity to the one that should react. A machine stands for itself, and a
    /// platform for its machine, or for itself while it has none. Otherwise the unit comes before
    /// its tile. The platform has to be checked before the last step, which would treat it like an
    /// ordinary tile.
    /// </summary>
    public IEntity? ClickableEntity(IEntity? entity)
    {
        if (entity == null || entity.IsMachine()) return entity;
        if (entity.TryGetComponent(out MachinePlatformComponent? platform)) return platform.MachineId is { } id ? _state.Get(id) : entity;
        return ClickableUnit(entity) ?? entity.GetMainTile(_state);
    }

    /// <summary>
    /// A unit that exists in the state but has no view on the board doesn't count, so
    /// ClickableEntity falls back to the tile below it.
    /// </summary>
    public IEntity? ClickableUnit(IEntity? entity) => entity.GetUnit(_state) is { } unit && _gameViews.HasUnitView(unit.Id) ? unit : null;
    public List<IEntity> GetTilesBetweenInLine(IEntity? fromTile, IEntity? toTile) => _battleQuery.GetTilesBetweenInLine(fromTile!, toTile!);

    public OrderedSet<IEntity> GetSurroundingTiles(IEntity? from, bool onlyCanAddUnit, int distance)
    {
        // The centre is included, so the result can contain the starting tile. With onlyCanAddUnit
        // the tiles are filtered twice: the query leaves only empty or steppable ones, and
        // CanAddUnit then rejects those that would need a temporary tile.
        var tiles = _battleQuery.GetSurroundingTiles(from, distance, onlyEmptyOrSteppable: onlyCanAddUnit, onlyWalkable: true, includeCenter: true);
        if (!onlyCanAddUnit) return tiles;
        OrderedSet<IEntity> free = [];
        foreach (var tile in tiles)
        {
            if (tile.CanAddUnit(_state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) free.Add(tile);
        }
        return free;
    }

    public OrderedSet<IEntity> GetAdjacentTiles(IEntity unitOrTile) => _battleQuery.GetAdjacentTiles(unitOrTile);
    public bool AreAdjacent(IBoardElementView view1, IBoardElementView view2) =>
        _battleQuery.AreEntitiesAdjacent(_state.Get(view1.EntityId), _state.Get(view2.EntityId));
    public int GetDistance(IEntity? tileA, IEntity? tileB) => _battleQuery.GetDistance(tileA, tileB);

    public int GetDistance(UnitPosition position, AUnitView unitView)
    {
        // A distance of 0 is also the answer for an empty position, a missing view, an unknown
        // unit or one without tiles. Callers can't take it as proof that both are at the same
        // place.
        if (position.IsEmpty() || unitView == null || _state.Get(unitView.EntityId) is not { } unit) return 0;
        // Measured to all tiles of the unit, so that a unit on several tiles isn't judged by its
        // main tile alone.
        var tiles = unit.GetTiles(_state);
        return tiles.Count == 0 ? 0 : _battleQuery.GetDistance(position.Tiles, tiles);
    }

    public int GetBoardMinElevation() => _minElevation;

    /// <summary>
    /// Goes from the view to its entity, asks the battle query and returns to a view. The result is
    /// null if there is no enemy.
    /// </summary>
    public UnitView? GetNearestEnemy(UnitView unit, UnitPosition? position = null) =>
        unit != null && _battleQuery.GetNearestEnemy(_state.Get(unit.EntityId)!, position) is { } enemy ? _gameViews.GetUnitView(enemy.Id) : null;

    // Movement
    public OrderedSet<IEntity> GetMovableTilesFor(IEntity? unit, bool ignoreFlags = false, int? overrideRange = null)
    {
        var tiles = _battleQuery.GetMovableTilesFor(unit!, ignoreFlags, new() { OverrideRange = overrideRange });
        // IsInMovementRange excludes the same tile. If only one of them did, a tile could be
        // marked as reachable and then refused, or the reverse.
        if (TileOfNewcomer is { } kept) tiles.Remove(kept);
        return tiles;
    }

    public OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity? unit, bool ignoreUnitFlags = false, int? overrideRange = null) =>
        _battleQuery.GetMovablePositionsFor(unit!, ignoreUnitFlags, new() { OverrideRange = overrideRange });
    /// <summary>
    /// True if the unit could normally walk further than one tile, but each tile in its reach is
    /// adjacent and has blockers. With a movement of 3 and three adjacent tiles that all have
    /// blockers this is true; one tile at a distance of 2, or one without blockers, makes it false.
    /// A movement of 1 is left out because such a unit gets no further anyway. A unit that can't
    /// reach any tile isn't reported either.
    /// </summary>
    public bool IsHeldUpByGround(EntityId unitId) =>
        _state.Get(unitId) is { } unit && unit.IsUnit() && unit.GetMainTile(_state) is { } place && unit.GetComponent<MovementComponent>().CurrentValue > 1
        && GetMovableTilesFor(unit, ignoreFlags: true) is { Count: > 0 } tiles
        && !tiles.Exists(tile => GetDistance(place, tile) > 1 || tile.GetComponent<TileMovementComponent>().Blockers.Count == 0);
    public bool IsInMovementRange(IEntity unit, IEntity tile) => tile != TileOfNewcomer && _battleQuery.IsInMovementRange(unit, tile);

    /// <summary>The tile on which a new unit will appear. Heroes can still move until the offers are shown, but not to this tile, since the draft could never end then.</summary>
    private IEntity? TileOfNewcomer => IsUnitBeingChosen() ? _state.Get(_state.GetCurrentPlayer()!.GetComponent<DraftingComponent>().PendingDraftingTileId) : null;
    public List<IEntity>? GetIgnoreTerrainPathTo(IEntity? from, IEntity? tile) => _battleQuery.GetPathTo(from!, tile!, PathfinderType.IgnoreTerrain);
    public List<IEntity> GetVisualPathTo(IEntity entity, IEntity tile) => _battleQuery.GetConnectedPathTo(entity, entity.GetMainTile(_state)!, tile);
    public bool IsTeleporting(IEntity unit) => unit.IsTeleporting(_state);

    // Abilities and targets
    public IUnitAbility? GetOrSelectedAbility(IEntity owningUnit)
    {
        // The selected ability is used only for the unit that is selected. For a selected machine
        // it is returned even when it is null, because the normal attack below exists only for
        // units.
        var selected = _boardSelection.SelectedUnit;
        if (selected != null && selected.Id == owningUnit?.Id && (selected.IsMachine() || _boardSelection.SelectedAbility != null))
            return _boardSelection.SelectedAbility;
        // For the other cases the normal attack is used. Entities that aren't units, and units
        // without such an attack, give null, which callers treat as nothing to aim with.
        if (!owningUnit.IsUnit() || owningUnit.GetComponent<ActiveAbilityComponent>().GetNormalAttack() is not { } attack) return null;
        // Each call builds a new object, so two results for the same unit must not be compared by
        // reference. The constructor isn't given the usage and the disabled flag; they are set
        // from the component afterwards, as otherwise a used attack could look available.
        UnitAbility ability = new(attack.AbilityName, GetAbilityTargetingOptions(attack.AbilityName), attack.AbilityState, new(), 0, null);
        ability.ActiveAbility!.UpdateUsage(attack.CanStillBeUsed);
        ability.ActiveAbility.UpdateDisabled(attack.IsDisabled);
        return ability;
    }

    public TargetingOptions GetAbilityTargetingOptions(ActiveAbilityType ability) => _battleQuery.GetAbilityTargetingOptions(ability);

    /// <summary>
    /// Checks the targeting rules alone. A target on which the ability would be wasted can pass
    /// here although GetValidTargets leaves it out.
    /// </summary>
    public bool CanAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, IUnitAbility? ability) =>
        ability?.ActiveAbility is { } active && GetInvalidTargetReason(attacker, attackerPosition, defender, active.Type).IsValid();

    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType) =>
        WithoutWasted(unit, from, _battleQuery.GetValidTargets(unit, from, abilityType), abilityType);
    /// <summary>
    /// The position passed to the filter matters only if the caster is his own target; other
    /// targets are judged from where they stand.
    /// </summary>
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType) =>
        WithoutWasted(unit, unit.GetActingPosition(_state), _battleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(unit, abilityType), abilityType);
    /// <summary>
    /// An ability that lets its target attack is wasted if this target has nobody to strike. A
    /// caster who targets himself is judged from the position he would cast from, since he may walk
    /// there first; others stay where they are.
    /// </summary>
    public bool IsWasted(IEntity caster, UnitPosition from, IEntity target, ActiveAbilityType abilityType) => LetsTargetAttack(abilityType) && !CanStrike(target, target == caster ? from : target.GetUnitPosition(_state));
    /// <summary>
    /// Tells whether each target besides the caster would waste the ability.
    /// </summary>
    public bool IsWastedOnAllFriends(IEntity caster, ActiveAbilityType abilityType)
    {
        if (!LetsTargetAttack(abilityType)) return false;
        // Asks the battle query directly, because the filtered method of this class has already
        // removed the wasted targets. An empty list gives false below, so having nobody in reach
        // isn't reported as waste.
        var friends = _battleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(caster, abilityType).AllTargets.Where(it => it != caster).ToList();
        return friends.Count > 0 && friends.TrueForAll(it => IsWasted(caster, caster.GetActingPosition(_state), it, abilityType));
    }
    /// <summary>
    /// For abilities aimed at friends: true if nobody else on the caster's side could use one,
    /// wherever the caster stood. Each friend is tested from a free tile beside him, so that
    /// distance isn't the reason for a refusal. A friend without a free tile beside him can't be
    /// tested and counts as needing it. With one refused friend and one who is boxed in the answer
    /// is therefore false, and without other friends it is true.
    /// </summary>
    public bool IsNeededByNobody(IEntity caster, ActiveAbilityType abilityType) =>
        caster.IsUnit() && GetAbilityTargetingOptions(abilityType) is { IsUnitTargeting: true } options && (options.Rules & TargetingRule.TargetIsFriendly) != 0
        && !_battleQuery.GetAllAliveUnits().Exists(it => it != caster && !it.IsEnemy(caster, _state)
            && (_battleQuery.GetAdjacentTiles(it).Find(tile => tile.IsEmptyOrSteppable(_state)) is not { } place || GetInvalidTargetReason(caster, new(place), it, abilityType).IsValid()));
    /// <summary>
    /// Tells whether a target within range can't be chosen because the shooter stands too close to
    /// enemies. With afterWalk the tiles he could walk to are examined instead of one place.
    /// </summary>
    public bool IsTooCrowdedToReach(IEntity unit, IEntity? target, bool afterWalk = false, IEntity? from = null)
    {
        // The place is the given tile, else the selected one, else the tile on which the unit
        // stands. This way a planned move is taken into account before it is made.
        if (!unit.IsUnit() || GetOrSelectedAbility(unit)?.ActiveAbility is not { } ability || (from ?? SelectedTile ?? unit.GetMainTile(_state)) is not { } place) return false;
        var options = GetAbilityTargetingOptions(ability.Type);
        if (!options.ForceMeleeTarget.IsTrue(unit)) return false;
        // The range of the ability replaces that of the weapon and gets no extra range. Otherwise
        // a weapon range of 3 with 1 extra gives 4. Without a ranged weapon the sum is null and
        // the range is 1.
        var range = options.Range.OverrideRange ?? _battleQuery.FindRangedWeapon(unit).Value?.Range + unit.GetExtraRange() ?? 1;
        // After a walk one crowded tile in reach is enough. An ability that blocks movement has no
        // such tiles, so the answer is false.
        return afterWalk ? !ability.BlocksMovement && GetMovableTilesFor(unit).Any(IsCrowded) : IsCrowded(place);

        // The distance is checked first, because a target out of range is a different reason from
        // crowding. The target must not be null once this is reached.
        bool IsCrowded(IEntity tile) => _battleQuery.GetDistance(tile, target!.GetTiles(_state)) <= range && DamageCalculations.ShouldApplyRangedInMelee(unit, [tile], _state, ignoreTrait: true);
    }

    /// <summary>
    /// Answers only for abilities with a range of their own and is false for others, however far
    /// the target is. The range itself is still within reach: with a range of 3, a distance of 3
    /// gives false and 4 gives true.
    /// </summary>
    public bool IsBeyondReach(IEntity unit, IEntity target) =>
        GetOrSelectedAbility(unit)?.ActiveAbility is { } ability && GetAbilityTargetingOptions(ability.Type).Range.OverrideRange is { } range
        && (SelectedTile ?? unit.GetMainTile(_state)) is { } place && _battleQuery.GetDistance(place, target.GetTiles(_state)) > range;

    public bool IsDangerous(IEntity tile, IEntity unit) => KalnBattle.AI.Threats.IsWarnedOf(_state, _battleQuery, tile, unit);
    /// <summary>
    /// Warns only if there is a way out. A unit on a dangerous tile whose reachable tiles are all
    /// dangerous gets false.
    /// </summary>
    public bool ShouldLeave(IEntity unit) =>
        unit.IsUnit() && unit.GetMainTile(_state) is { } place && IsDangerous(place, unit) && GetMovableTilesFor(unit).Any(tile => !IsDangerous(tile, unit));
    /// <summary>
    /// Tells whether a shooter who would have to fight in melee from his tile should first move
    /// away and shoot. It needs a unit on one tile that can still move, and its regular attack as
    /// the current ability.
    /// </summary>
    public bool ShouldStepBack(IEntity shooter, IEntity target)
    {
        if (!shooter.IsUnit() || shooter.IsMultiTileUnit() || !shooter.HasRangedWeapon() || shooter.DidFinishMoving() || !target.IsUnit() || shooter.GetMainTile(_state) is not { } here || !IsClose(here)
            || GetOrSelectedAbility(shooter) is not { IsRegularAttack: true, ActiveAbility: { } blow }) return false;
        // No advice if even the smallest damage to the health kills from here, for example 10
        // against 10 health.
        if (GetPrediction(shooter, target, here).HealthDamage.Min >= target.GetStat(StatType.Health, StatPart.Current)) return false;
        // Only tiles from which the unit would shoot and the target is valid are compared, by
        // their smallest total damage. If there are none, the result is null and the answer is
        // false.
        var best = GetMovableTilesFor(shooter).Where(tile => tile != here && !IsClose(tile) && GetValidTargets(shooter, new(tile), blow.Type).AllTargets.Contains(target))
            .MaxBy(tile => GetPrediction(shooter, target, tile).TotalDamage.Min);
        // Without a forecast the existence of a better tile decides.
        if (best == null || Forecast == null) return best != null;
        // The effects that follow an attack may outweigh its missing hits, so both attacks are tried out.
        var (near, far) = (Foresee(here), Foresee(best));
        // Moving must pay off: the attack from here doesn't surely use up health and shield, and
        // the far one has a higher minimum, or the same minimum and a higher maximum. If 6 to 9
        // from here isn't a sure kill, 6 to 11 from afar is better, but 5 to 20 is not.
        return near.Least < near.Health + near.Shield && (far.Least > near.Least || far.Least == near.Least && far.Most > near.Most);

        UnitForecast Foresee(IEntity tile) => Forecast.Predict(shooter, tile, target, blow.Type, isRough: true).Find(it => it.Unit == target.Id);
        // Close means that the normal attack from this tile would use a melee weapon, so the rules
        // for choosing weapons decide and not a distance.
        bool IsClose(IEntity tile) => GetAttackWeaponForDefaultNormalAttack(shooter, tile).Value is { IsMelee: true };
    }

    public EffectType? FindWeakeningGround(IEntity tile, IEntity unit) => KalnBattle.AI.Threats.FindWeakening(_state, _battleQuery, tile, unit);
    public EffectType? FindHarmfulGround(IEntity tile, IEntity unit) => KalnBattle.AI.Threats.FindHarmful(_state, _battleQuery, tile, unit);
    /// <summary>
    /// The key of the text is built from the effect, so a ground without a text gives null just
    /// like harmless ground. Without a forecast the text appears with an empty damage.
    /// </summary>
    public string? TellHarmfulGround(IEntity tile, IEntity unit) => FindHarmfulGround(tile, unit) is { } ground && $"UI/BattleHUD_Ground_{ground}" is var words && Terms.Has(words)
        ? HudTexts.Get(words, ("DAMAGE", $"{Forecast?.PredictGround(unit, tile)}")) : null;
    /// <summary>
    /// Joins three sources of danger: announced attacks, a digger nearby and harmful ground. The
    /// last counts only if AbilityArt treats this effect as a threat.
    /// </summary>
    public bool IsThreatened(IEntity tile, IEntity unit) =>
        KalnBattle.AI.Threats.IsAnnounced(_state, tile, unit) || IsNearDigger(tile, unit) || FindHarmfulGround(tile, unit) is { } ground && AbilityArt.IsThreat(ground);
    public bool IsNearDigger(IEntity tile, IEntity unit) => KalnBattle.AI.Threats.IsNearDigger(_state, tile, unit);
    /// <summary>
    /// Asks the rules alone, so targets on which the ability would be wasted still count.
    /// </summary>
    public bool HasValidTargetForAbility(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType) =>
        _battleQuery.HasValidTargets(attacker, new(attackerTile), activeAbilityType);
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity attacker, ActiveAbilityType activeAbilityType) =>
        _battleQuery.IsGuaranteedToHaveNoValidTargetsOnBoard(attacker, activeAbilityType);
    /// <summary>
    /// The tile found by Places comes first. The battle query is asked if there is none, and its
    /// suggestion is dropped if a new unit will appear there.
    /// </summary>
    public IEntity? GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) =>
        Places?.FindBest(attacker, defender, abilityType)
        ?? (_battleQuery.GetBestTileToAttackFrom(attacker, defender, abilityType) is { } place && place != TileOfNewcomer ? place : null);
    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) =>
        IsAliveUnitAndStillInPlayerTurn(attacker) && _battleQuery.CanBeAttackedFromAnyMovementTile(attacker, defender, abilityType);

    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender)
    {
        // Uses the selected ability or else the normal attack. An ability cast on oneself can't
        // reach anybody else, so this is settled before the tiles are searched. Unlike the
        // overload with an ability type, this one doesn't require that the attacker's turn is
        // shown.
        if (GetOrSelectedAbility(attacker)?.ActiveAbility is not { } ability || ability.IsSelfCasting && attacker != defender) return false;
        return _battleQuery.CanBeAttackedFromAnyMovementTile(attacker, defender, ability.Type);
    }

    /// <summary>
    /// The battle query also accepts abilities that would be wasted, so HasUse has the last word.
    /// </summary>
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) =>
        IsAliveUnitAndStillInPlayerTurn(unit) && _battleQuery.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit) && HasUse(unit);
    public IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) =>
        _battleQuery.GetMainInvalidTargetReasonForAllMovementTiles(attacker, targetUnitOrTile, activeAbilityType);
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType) =>
        _battleQuery.GetInvalidTargetReason(attacker, attackerPosition, targetUnitOrTile, activeAbilityType);
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType) =>
        _battleQuery.GetInvalidCasterReason(attacker, attackerTile, activeAbilityType);
    /// <summary>
    /// Without a current ability there is nothing to aim, so no tile is obscured.
    /// </summary>
    public OrderedSet<IEntity> GetObscuredTilesFor(IEntity unit, IEntity from) =>
        GetOrSelectedAbility(unit)?.ActiveAbility is { } ability ? _battleQuery.GetAllObscuredTilesFor(unit, from, ability.Type) : [];
    public OrderedSet<IEntity> GetObscuredTileReasons(IEntity unit, IEntity unitTile) =>
        GetOrSelectedAbility(unit)?.ActiveAbility is { } ability ? _battleQuery.GetObscuredTileReasons(unit, unitTile, ability.Type) : [];
    public KalnBattle.ZoneOfTerror GetZoneOfTerror(IEntity actor) =>
        actor.IsMachine() ? _battleQuery.GetMachineZoneOfTerror(actor) : _battleQuery.GetZoneOfTerror(actor);
    public KalnBattle.ZoneOfTerror GetZoneOfTerror(EntityId playerId) => _battleQuery.GetZoneOfTerror(playerId);
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType abilityType) =>
        _battleQuery.GetAllPredictions(attacker, selectedAttackerTile, abilityType);
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? target, IEntity? suggestedAttackerTile, ActiveAbilityType abilityType) =>
        _battleQuery.GetAllPredictions(attacker, target!, suggestedAttackerTile!, abilityType);
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? target, IEntity? suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType) =>
        _battleQuery.GetAllPredictions(attacker, target!, suggestedAttackerTile!, selectedAttackerTile, abilityType);
    public DamagePredictionResult GetPrediction(IEntity attacker, IEntity target, IEntity? attackerTile) =>
        _battleQuery.GetNormalAttackPrediction(attacker, target, attackerTile);
    public IEntity? FindEnemyBeside(IEntity unit, IEntity tile) => _battleQuery.GetAdjacentEnemies(tile, unit).FirstOrDefault();
    /// <summary>
    /// Predict has to run first: IsVictory takes no arguments, so it can only tell about a
    /// prediction that was already made. An empty prediction gives false.
    /// </summary>
    public bool WouldWin(IEntity unit, IEntity target) => Forecast is { } forecast && forecast.Predict(unit, null, target, unit.GetNormalAttackType()).Count > 0 && forecast.IsVictory;
    public List<DamageBonus>? FindModifiers(IEntity attacker, IEntity target, IEntity? attackerTile, ActiveAbilityType abilityType) =>
        Forecast?.FindModifiers(attacker, attackerTile, target, abilityType);
    /// <summary>
    /// A chance of 0 also stands for a missing forecast.
    /// </summary>
    public int GetCritChance(IEntity attacker, IEntity target, IEntity? attackerTile, ActiveAbilityType abilityType) =>
        Forecast?.GetCritChance(attacker, attackerTile, target, abilityType) ?? 0;
    public int GetCurrentAbilityCooldown(IEntity attacker, IUnitAbility ability) => ability?.ActiveAbility is { CooldownTurns: >= 1 } active ? active.CooldownTurns : 0;
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity unit, IEntity? unitTile) =>
        _battleQuery.GetAttackWeaponForDefaultNormalAttack(unit, [unitTile!]);
    public int GetUsualHits(IEntity unit, WeaponProfile weapon) => _battleQuery.GetDefaultAttackHits(unit, weapon.Hits, weapon.IsMelee);
    public bool IsUnitIsImmuneTo(EntityId id, EffectType effect) => _battleQuery.IsUnitImmuneTo(_state.Get(id)!, effect);
    public bool IsHeldUpBy(EntityId id, EffectType groundEffect) => StaticBattleRules.Effect.HoldsUp(groundEffect, _state.Get(id)!);
    public AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type) => _battleQuery.GetAbilityConfig(type);
    public AbilityConfiguration GetAbilityConfig(ActiveAbilityType type) => _battleQuery.GetAbilityConfig(type);

    // The tutorial may require an action. Without one everything is allowed

    /// <summary>A step that leaves the player a choice only ends: the touch may still drag the unit.</summary>
    public bool ForceSelectUnit(IEntity unit)
    {
        // Read before the step is completed, because afterwards the tutorial may already be at
        // another step and answer for that one.
        var isForced = _tutorial?.LeavesChoice() == false;
        return CompleteStepIf(_tutorial?.HasForceSelectUnit() == true) && isForced;
    }

    public bool HasForceAttackUnit() => _tutorial?.HasForceAttackUnit() == true;
    public bool HasPreventTileInspection() => _tutorial?.HasPreventTileInspection() == true;
    public bool IsAskedToMeetEnemy() => _tutorial?.AsksToMeetEnemy() == true;
    public bool HasResetForcedUnitSelection() => _tutorial?.HasResetForcedUnitSelection() == true;
    public void FinishForceAttackUnit() => CompleteStepIf(HasForceAttackUnit());
    public void CompleteFinishBattleTutorial() => CompleteStepIf(_tutorial?.HasFinishBattleCompletion() == true);

    /// <summary>
    /// Not a mere question: if the move is the required one, the step is completed. It should be
    /// called when the action is really carried out, as calling it for a preview would advance the
    /// tutorial. Without a required move it allows everything and completes nothing.
    /// </summary>
    public bool DoesTutorialAllowAction(IEntity? tileFrom, IEntity? tileTo)
    {
        if (_tutorial?.HasForceMove() != true) return true;
        // Without both tiles this can't be the required move.
        if (tileFrom == null || tileTo == null) return false;
        var (from, to) = (GetPosition(tileFrom), GetPosition(tileTo));
        return CompleteStepIf(_tutorial.IsValidAction(from.Column, from.Row, to.Column, to.Row));
    }

    public bool IsTutorialExpectingAction(IEntity? tileFrom, IEntity? tileTo) => _tutorial?.HasForceMove() == true && !_tutorial.LeavesChoice();

    // Drafting

    public UnitDraftingInfo GetCurrentUnitDraftingInfo(
        EntityId playerId, DraftMode draftMode, List<int> unitDraftingIndices, EntityId selectedSpawnPointId, EntityId originalSpawnPointId)
    {
        // The mode must be set before the next call, which uses it to decide which list the
        // indices refer to.
        UnitDraftingInfo info = new() { PlayerId = playerId, DraftMode = draftMode };
        RerollUpdateDraftingInfo(info, playerId, unitDraftingIndices);
        (info.ReinforcementShieldAmount, info.ReinforcementShieldPct, _) = GetReinforcementShield();
        // The player must exist and have a drafting component, otherwise this throws.
        var (player, drafting) = (_state.Get(playerId), _state.Get(playerId)!.GetComponent<DraftingComponent>());
        foreach (var (unitId, used) in drafting.Draftings)
        {
            // Drafts that were used already are left out. The rarity is removed from the IDs, as
            // in the other lists of this object.
            if (!used) info.RemainingUnitIds.Add(UnitNamingConventions.GetUnitIdWithoutRarity(unitId));
        }
        foreach (var id in drafting.UnitsDeadBeforeLastDrafting) info.UnitIdsThatDied.Add(WithoutRarity(_state.Get(id)));
        foreach (var id in player.GetPlayerComponent()!.UnitIds)
        {
            // Only living heroes are listed. The player's other units have no place among the
            // fighters, and the dead are listed separately.
            if (_state.Get(id) is IEntity unit && unit.HasTrait(UnitTrait.Hero) && unit.IsAlive(_state)) info.FightingUnitIds.Add(WithoutRarity(unit));
        }
        info.OriginalSpawnPoint = GetPosition(_state.Get(originalSpawnPointId));
        info.SelectedSpawnPoint = GetPosition(_state.Get(selectedSpawnPointId));
        // A steppable object on the tile isn't crushed by the new unit, so it isn't reported.
        if (_state.Get(selectedSpawnPointId)?.GetUnit(_state) is { } crushed && !crushed.IsSteppable()) info.CrushedUnitId = WithoutRarity(crushed);
        return info;
    }

    /// <summary>
    /// Refreshes just what a reroll changes: the points, the offers and the cost. The other values
    /// of the given object stay, so it can be updated while it is displayed. Its DraftMode must be
    /// set already.
    /// </summary>
    public void RerollUpdateDraftingInfo(UnitDraftingInfo unitDraftingInfo, EntityId playerId, List<int> unitDraftingIndices)
    {
        var player = _state.Get(playerId);
        var (drafting, owned) = (player!.GetComponent<DraftingComponent>(), player.GetPlayerComponent());
        unitDraftingInfo.ReinforcementPointAmount = drafting.ReinforcementPoints >= 1 ? drafting.ReinforcementPoints : null;
        unitDraftingInfo.UnitsToChooseFrom = [];
        // In a resurrection the indices point into the removed units of the player, otherwise into
        // the draftings.
        var isResurrection = unitDraftingInfo.DraftMode == DraftMode.Resurrect;
        foreach (var index in unitDraftingIndices)
        {
            // A bad index is logged and skipped, so that the remaining offers can still be shown.
            // With 6 draftings the indices 4, 9 and 2 give two offers.
            if (index < 0 || index >= (isResurrection ? owned!.RemovedUnitIds.Count : drafting.Draftings.Count))
            {
                KalnViewLogger.Log(
                    "Invalid unit drafting index, can't find unit to draft", LogTopic.BattleVisuals, LogLevel.Error,
                    StackDict.New("Index", index, "DraftingMode", unitDraftingInfo.DraftMode, "RemovedUnitIds.Count", owned!.RemovedUnitIds.Count));
                continue;
            }
            var unitId = isResurrection ? _state.Get(owned!.RemovedUnitIds[index])!.GetUnitId() : drafting.Draftings[index].UnitId;
            // The offer keeps the original index and not its place in the list. After a skipped
            // entry the two differ, and the wrong unit would be picked by place.
            unitDraftingInfo.UnitsToChooseFrom.Add(new(_gameModeSource.GetUnitModel(unitId, isPvpEnemyUnit: false), index));
        }
        // A player without a drafting configuration can't reroll and has no cost.
        var configuration = _configuration.Player.Players.GetValueOrDefault(owned!.PlayerId)?.Drafting;
        unitDraftingInfo.CanReroll = configuration != null && drafting.CanRerollDraftOption(configuration);
        // The cost depends on whether rerolls exist at all, not on whether one is possible now. It
        // can therefore be set while CanReroll is false.
        unitDraftingInfo.RerollCost = configuration is { CanRerollDraft: true } ? drafting.GetRerollDraftingCost(configuration) : null;
    }

    /// <summary>
    /// Spawn points are stored as column and row. They must be converted with the same layout as
    /// the positions of tiles, or the comparisons in this class would miss.
    /// </summary>
    private static AxialCoordinate Coordinate(SpawnPointConfiguration point) => new(point.Column, point.Row, HexLayout.EvenQ);
    private static string WithoutRarity(IEntity? unit) => UnitNamingConventions.GetUnitIdWithoutRarity(unit!.GetUnitId());
    private List<SpawnPointConfiguration> Points(TeamWithPlayerIndex player) => _spawnPoints.GetValueOrDefault(player)?.SpawnPoints ?? [];
    private MachineOfWarPosition MachinePosition(TeamWithPlayerIndex player) => _spawnPoints.GetValueOrDefault(player)?.MachineOfWarPosition ?? MachineOfWarPosition.None;
    /// <summary>
    /// A limit of the mode can't exceed the unlocked units or the player's spawn points. If the
    /// mode asks for 3 but only 2 units are unlocked and there are 6 points, the result is 2.
    /// </summary>
    private int Smallest(int ofMode) => QMMath.Min(ofMode, _gameModeSource.AmountOfUnlockedUnits, Points(GetSinglePlayerIndex()).Count);

    private IEntity? PlayerOf(TeamWithPlayerIndex player)
    {
        var (team, index) = player.Unfold();
        return _state.GetPlayer(team, index);
    }

    /// <summary>
    /// Adds unlocked units in their order until max is reached, and keeps the given lineup in
    /// front. From A, the unlocked A, B and C and a max of 2 come A and B. Units that are already
    /// there, have no configuration or are machines of war are skipped and take no place.
    /// </summary>
    private string[] FillUp(string[] lineup, List<string> unlocked, int max)
    {
        List<string> filled = [.. lineup];
        foreach (var id in unlocked)
        {
            if (filled.Count >= max) break;
            if (!filled.Contains(id) && _battleQuery.GetUnitConfig(id) is { } unit && !unit.Traits.Contains(UnitTrait.MachineOfWar)) filled.Add(id);
        }
        return [.. filled];
    }

    /// <summary>
    /// Returns the condition so that callers can complete a step and answer in one expression. They
    /// derive it from the tutorial itself, so it can be true only if there is one.
    /// </summary>
    private bool CompleteStepIf(bool condition)
    {
        if (condition) _tutorial.CompleteStep();
        return condition;
    }

    public bool LetsTargetAttack(ActiveAbilityType ability) => _abilities?.GetActive(ability) is AActiveAbility { LetsTargetAttack: true };
    /// <summary>
    /// False for an unknown unit or ability. An ability that resets at the end of its owner's turn
    /// counts as repeatable without a look at its uses.
    /// </summary>
    public bool CanBeRepeated(EntityId unit, ActiveAbilityType ability) =>
        _state?.Get(unit) is { } user && _abilities?.GetActive(ability) is { } known && (known.ResetAbilityOnOwnerEndTurn() || known.CanStillBeUsed(user, 1));

    /// <summary>
    /// Asks the battle query and not GetValidTargets of this class, which would filter by IsWasted
    /// and so come back here.
    /// </summary>
    private bool CanStrike(IEntity unit, UnitPosition from) => unit.IsUnit() && _battleQuery.GetValidTargets(unit, from, unit.GetNormalAttackType()).AllTargets.Count > 0;

    private ValidTargets WithoutWasted(IEntity caster, UnitPosition from, ValidTargets targets, ActiveAbilityType ability)
    {
        // Enemies may be free again when their turn comes.
        if (caster.IsAbilityBlocked(ability) && IsControlledByCurrentPlayer(caster)) return ValidTargets.Empty;
        // Only abilities that let their target attack can be wasted in this sense, so the targets
        // of others are returned unfiltered.
        if (!LetsTargetAttack(ability)) return targets;
        // Targets are removed from a second object, because the loop runs over the first.
        ValidTargets left = new(targets);
        foreach (var target in targets.AllTargets)
            if (IsWasted(caster, from, target, ability)) left.Remove(target);
        return left;
    }

    /// <summary>Whether the unit still has a useful action. The battle also counts units whose ability would be wasted.</summary>
    private bool HasUse(IEntity unit)
    {
        // Machines and other entities have no unit abilities to examine, so the judgement of the
        // battle query stands.
        if (!unit.IsUnit()) return true;
        // Blocked abilities are left out, as they can't give the unit anything to do.
        var usable = unit.GetComponent<ActiveAbilityComponent>().Abilities.Where(it => it.CanCurrentlyBeUsed && !unit.IsAbilityBlocked(it.AbilityName)).ToList();
        // Three ways to be useful: no usable ability depends on a target's attack, the unit can
        // walk to another tile, or some usable ability has a target from here. So a unit is
        // dropped only if it holds such an ability, can't leave its tile and has no target left.
        // The tile on which it stands doesn't count as a move.
        return !usable.Exists(it => LetsTargetAttack(it.AbilityName)) || GetMovableTilesFor(unit).Any(tile => tile != unit.GetMainTile(_state))
            || usable.Exists(it => GetValidTargets(unit, unit.GetActingPosition(_state), it.AbilityName).AllTargets.Count > 0);
    }

    /// <summary>
    /// Besides being alive, the unit must belong to the player whose turn is shown, and this turn
    /// must be the latest. With 2 turns shown and 3 started the answer is false, although the owner
    /// may match.
    /// </summary>
    private bool IsAliveUnitAndStillInPlayerTurn(IEntity unit) =>
        unit.IsUnit() && unit.IsAlive(_state) && unit.GetCurrentOwnerEntityId() == _matchView.CurrentPlayerId
        && _matchView.AmountOfTurnsStartedByCurrentPlayer == _state.TurnsStartedByCurrentPlayer();

    private void FindSpawnPoints(BattleConfiguration configuration)
    {
        // A missing configuration or board gives no sets, and the next line then leaves the spawn
        // points empty.
        var (sets, index) = (configuration?.Board?.SpawnPointSets, configuration?.SpawnPointSetIndex ?? 0);
        if (sets == null || index < 0 || index >= sets.Count) return;
        // An index within the list that leads to a missing or empty set is reported as an error of
        // the configuration. The match is still set up, without spawn points.
        if (sets[index] is not { SpawnPointGroups.Count: > 0 } set)
        {
            KalnViewLogger.Log(
                $"No valid spawn point set found for index [{index}]. Check that the spawn points are configured and that the battle uses a valid index.",
                LogTopic.BattleSetup, LogLevel.Error);
            return;
        }
        foreach (var group in set.SpawnPointGroups)
        {
            // Groups without points are left out, so that a key in the dictionary means real
            // points. If two groups name the same slot, the later one replaces the earlier.
            if (group.SpawnPoints is { Count: > 0 }) _spawnPoints[group.TeamWithPlayerIndex] = group;
        }
    }
}
