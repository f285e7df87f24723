using KalnBattle;
using KalnCore;

namespace KalnClient;

public interface IVisualUnitQuery;

/// <summary>The view's window onto a running battle: what is shown, what is selected, and what the simulation says.</summary>
public interface IVisualBattleQuery : IVisualUnitQuery
{
    // Selection, wiring, status
    IEntity? SelectedUnit { get; }
    IEntity? SelectedTile { get; }
    IEntity? LockedTile { get; }
    LockTileConfiguration LockTileConfiguration { get; set; }
    int AmountOfTurnsStartedByCurrentPlayer { get; }
    void SetBoardSelection(IBoardSelection boardSelection);
    void SetKalnGameViews(IKalnGameViews gameViews);

    /// <summary>Milliseconds that the computer may think in one frame.</summary>
    int MaxAITimePerFrame { get; }

    // Deployment
    List<AxialCoordinate> GetSpawnPointCoordinatedForHumanPlayer();

    /// <summary>Who stands where until the player says otherwise.</summary>
    List<(string Unit, AxialCoordinate At)> GetProposedPlaces();
    List<(string Unit, AxialCoordinate At)> GetPlacesFor(string[] lineup);
    MachineOfWarPosition GetMachineOfWarPositionForHumanPlayer();
    MachineOfWarPosition GetMachineOfWarPositionForPlayer(PlayerId playerId);
    List<(SpawnPointConfiguration SpawnPoint, bool Used)> GetSpawnPointsForPlayer(TeamWithPlayerIndex player);
    string? GetBattleMachineOfWarLineup();
    string[] GetBattleLineupToDeploy();
    bool IsSpawnPoint(TeamWithPlayerIndex playerIndex, IEntity tile);
    bool IsEdgePosition(UnitPosition position);

    // Entities and control
    AxialCoordinate GetPosition(IEntity? tile);

    /// <summary>A new object at each call unless an ability is selected.</summary>
    IUnitAbility? GetOrSelectedAbility(IEntity owningUnit);
    bool CanAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, IUnitAbility? ability);
    bool IsControlledByCurrentPlayer(IEntity unit);
    bool IsControlledByHumanPlayer(IEntity unit);
    IEntity? UnitTile(IEntity? unit);

    /// <summary>What reacts to a touch: a unit, a machine, a platform or a tile.</summary>
    IEntity? ClickableEntity(IEntity? entity);
    IEntity? ClickableUnit(IEntity? entity);
    bool CanSwipe();
    bool ForceSelectUnit(IEntity unit);
    IEntity? GetEntity(EntityId entityId);
    bool HasForceAttackUnit();
    bool HasResetForcedUnitSelection();
    bool HasPreventTileInspection();
    bool IsAskedToMeetEnemy();
    void FinishForceAttackUnit();
    void CompleteFinishBattleTutorial();
    List<IEntity> GetTilesBetweenInLine(IEntity? fromTile, IEntity? toTile);
    OrderedSet<IEntity> GetSurroundingTiles(IEntity? from, bool onlyCanAddUnit, int distance);

    /// <summary>Completes the tutorial's step when this is the move it forces.</summary>
    bool DoesTutorialAllowAction(IEntity? tileFrom, IEntity? tileTo);
    bool IsTutorialExpectingAction(IEntity? tileFrom, IEntity? tileTo);
    string? GetPlaceholderUnitOrNull(int column, int row);
    string? GetPlaceholderMachineOfWarUnitOrNull();
    bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender);

    /// <summary>The player whose turn the board shows.</summary>
    EntityId GetCurrentPlayerEntityId();

    /// <summary>The player whose turn the simulation has reached.</summary>
    PlayerId? GetCurrentPlayerId();
    List<EntityId> GetEnemyPlayerIds(EntityId playerEntityId);
    EntityId PlayerIdOfHumanOnThisDevice();
    bool IsHumanPlaying();

    /// <summary>The player whose turn it is chooses who joins. Until then the turn cannot end.</summary>
    bool IsUnitBeingChosen();
    TeamWithPlayerIndex GetSinglePlayerIndex();
    PlayerId GetSinglePlayerIdForDeployment();
    bool IsMinUnitAmountToBringToStartBattleReached(int amountUnits);
    int MinUnitsNeededToStartBattle();
    int MaxUnitsPossibleToStartBattle();
    bool ShouldShowUnitDeploymentHud();
    bool IsBattleStarted();
    bool IsBattleFinishedInVisuals();
    bool IsBattleObscured();
    void SetBattleObscured();
    void ResetBattleObscured();

    // Movement and targets
    OrderedSet<IEntity> GetMovableTilesFor(IEntity? unit, bool ignoreFlags = false, int? overrideRange = null);
    OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity? unit, bool ignoreUnitFlags = false, int? overrideRange = null);
    OrderedSet<IEntity> GetObscuredTilesFor(IEntity unit, IEntity from);
    OrderedSet<IEntity> GetObscuredTileReasons(IEntity unit, IEntity unitTile);
    ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType);

    /// <summary>The ability tells its target to strike at once.</summary>
    bool LetsTargetAttack(ActiveAbilityType ability);

    /// <summary>One use in a battle does not spend the ability: so it is with most of a boss, and some others have it back each turn.</summary>
    bool CanBeRepeated(EntityId unit, ActiveAbilityType ability);

    /// <summary>The ability tells its target to strike, and nobody is near enough for that. Whoever wants it may have it, but nobody is led there.</summary>
    bool IsWasted(IEntity caster, UnitPosition from, IEntity target, ActiveAbilityType abilityType);

    /// <summary>The ability tells its target to strike. It can reach friends, but none of them has anybody to strike.</summary>
    bool IsWastedOnAllFriends(IEntity caster, ActiveAbilityType abilityType);

    /// <summary>It is for friends, and would do nothing for any of them, even from beside them.</summary>
    bool IsNeededByNobody(IEntity caster, ActiveAbilityType abilityType);

    /// <summary>The selected ability would reach the target, if no enemy stood beside the unit.</summary>
    /// <param name="afterWalk">From anywhere that the unit can still go, instead of where it stands or is about to go.</param>
    /// <param name="from">From this tile instead.</param>
    bool IsTooCrowdedToReach(IEntity unit, IEntity? target, bool afterWalk = false, IEntity? from = null);

    /// <summary>The target is farther away than the selected ability reaches by itself, whatever the unit's weapons do.</summary>
    bool IsBeyondReach(IEntity unit, IEntity target);

    /// <summary>Whoever stays there will be hurt: by the ground, or by a blow that was announced.</summary>
    bool IsDangerous(IEntity tile, IEntity unit);

    /// <summary>The unit will be hurt where it stands, unless it leaves, and it still can.</summary>
    bool ShouldLeave(IEntity unit);

    /// <summary>With an enemy beside him the shooter would strike the target feebly, and he can still go where he would shoot at it. Whom he surely kills as well does not count.</summary>
    bool ShouldStepBack(IEntity shooter, IEntity target);

    /// <summary>What lies on the tile that lets the unit take more damage there, such as a swamp; none where nothing does.</summary>
    EffectType? FindWeakeningGround(IEntity tile, IEntity unit);

    /// <summary>The unit could go farther, but wherever it sets foot the ground ends its way at once, as on ice.</summary>
    bool IsHeldUpByGround(EntityId unitId);

    /// <returns>What harms the unit if it stays there, if anything does.</returns>
    EffectType? FindHarmfulGround(IEntity tile, IEntity unit);

    /// <returns>The same in words, with what it takes of this unit each turn. None where nothing does, or there are no words for it.</returns>
    string? TellHarmfulGround(IEntity tile, IEntity unit);

    /// <summary>The tile is marked for a blow that does not spare the unit.</summary>
    bool IsAnnounced(EntityId tileId, EntityId unitId);
    ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType);

    /// <summary>Empty while the board does not show the turn that the simulation has reached.</summary>
    List<IEntity> GetUsableUnitsFor(EntityId playerId);
    List<IEntity>? GetIgnoreTerrainPathTo(IEntity? from, IEntity? tile);
    List<IEntity> GetVisualPathTo(IEntity entity, IEntity tile);
    int GetDistance(IEntity? tileA, IEntity? tileB);
    int GetDistance(UnitPosition position, AUnitView unitView);
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType abilityType);
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? target, IEntity? suggestedAttackerTile, ActiveAbilityType abilityType);
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? target, IEntity? suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType);
    DamagePredictionResult GetPrediction(IEntity attacker, IEntity target, IEntity? attackerTile);

    /// <returns>None where nobody stands beside the tile whom the unit could strike.</returns>
    IEntity? FindEnemyBeside(IEntity unit, IEntity tile);

    /// <summary>Whether a plain blow from where the unit stands would end the battle, whatever luck brings.</summary>
    bool WouldWin(IEntity unit, IEntity target);

    /// <inheritdoc cref="BattleForecast.FindModifiers"/>
    List<DamageBonus>? FindModifiers(IEntity attacker, IEntity target, IEntity? attackerTile, ActiveAbilityType abilityType);

    /// <summary>In percent; predictions leave critical blows out.</summary>
    int GetCritChance(IEntity attacker, IEntity target, IEntity? attackerTile, ActiveAbilityType abilityType);
    bool IsInMovementRange(IEntity unit, IEntity tile);
    bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType);
    IEntity? GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType);
    bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit);
    IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType);
    IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType);
    IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType);
    TargetingOptions GetAbilityTargetingOptions(ActiveAbilityType ability);
    bool HasValidTargetForAbility(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType);
    bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity attacker, ActiveAbilityType activeAbilityType);
    KalnBattle.ZoneOfTerror GetZoneOfTerror(IEntity actor);
    KalnBattle.ZoneOfTerror GetZoneOfTerror(EntityId playerId);

    // Drafting
    UnitDraftingInfo GetCurrentUnitDraftingInfo(
        EntityId playerId, DraftMode draftMode, List<int> unitDraftingIndices, EntityId selectedSpawnPointId, EntityId originalSpawnPointId);
    void RerollUpdateDraftingInfo(UnitDraftingInfo unitDraftingInfo, EntityId playerId, List<int> unitDraftingIndices);

    // Rules and values
    bool IsTeleporting(IEntity unit);
    bool IsCurrentHumanPlayerInteractionForbidden();
    bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch reason);
    NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity unit, IEntity? unitTile);

    /// <summary>With those that effects add or take.</summary>
    int GetUsualHits(IEntity unit, WeaponProfile weapon);
    int GetFixedArmorScaleValue();
    bool IsInCampaignIntroLevel();
    void SetIsInCampaignIntroLevel(bool value);
    int GetBoardMinElevation();
    bool AreAdjacent(IBoardElementView view1, IBoardElementView view2);
    OrderedSet<IEntity> GetAdjacentTiles(IEntity unitOrTile);
    bool HasTimeoutsDisabled();
    bool HasVictoryCondition(VictoryConditionType victoryConditionType);
    UnitView? GetNearestEnemy(UnitView unit, UnitPosition? position = null);
    bool IsUnitIsImmuneTo(EntityId id, EffectType effect);

    /// <summary>As long as it stands there.</summary>
    bool IsHeldUpBy(EntityId id, EffectType groundEffect);
    int GetPlayerAmmoFromMachine(EntityId machineId);

    /// <summary>Of the player to whom it belongs from the start.</summary>
    PlayerType GetPlayerTypeForEntity(EntityId id);
    int GetHumanPlayerAmmoFromMachine();
    int GetCurrentAbilityCooldown(IEntity attacker, IUnitAbility ability);

    /// <summary>-1 when no wave can be skipped.</summary>
    int GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer);
    int GetScoreForTurnSkipping(int turns);
    AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type);
    AbilityConfiguration GetAbilityConfig(ActiveAbilityType type);

    /// <summary>The shield's amount, its percentage and its third value.</summary>
    (int, int, int) GetReinforcementShield();
    EffectForDeploymentData? GetEnvironementEffectForDeployment(string unitId, EnvironmentAbilityConfiguration environmentAbility);
}

internal static class ReachExtensions
{
    /// <summary>Wherever the unit went this turn, it could use the ability on nobody. For those that are aimed at somebody.</summary>
    public static bool IsNobodyInReach(this IVisualBattleQuery query, IEntity unit, IUnitAbility ability) =>
        ability.ActiveAbility is { } active && (ability.IsRegularAttack || active.IsAimedAtSomebody)
        && query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets.Count == 0;

    /// <summary>A tile that is chosen meanwhile is only the place from which the ability is used: nobody goes there before somebody is tapped.</summary>
    public static bool WaitsForTarget(this IVisualBattleQuery query, IEntity unit, IUnitAbility? ability) =>
        ability is { IsRegularAttack: false, ActiveAbility.IsAimedAtSomebody: true } && !query.IsNobodyInReach(unit, ability);
}
