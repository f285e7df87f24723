using KalnBattle;
using KalnCore;

namespace KalnClient;

public interface IVisualUnitQuery;

/// <summary>Gives the view access to a running battle: what is shown, what is selected, and the state of the simulation.</summary>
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

    /// <summary>The time in milliseconds that the computer may use for its decisions in a frame.</summary>
    int MaxAITimePerFrame { get; }

    // Deployment
    List<AxialCoordinate> GetSpawnPointCoordinatedForHumanPlayer();

    /// <summary>The proposed places of the units, until the player changes them.</summary>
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

    /// <summary>The unit's selected ability, or its default one. Unless an ability is selected, each call returns a new object.</summary>
    IUnitAbility? GetOrSelectedAbility(IEntity owningUnit);
    bool CanAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, IUnitAbility? ability);
    bool IsControlledByCurrentPlayer(IEntity unit);
    bool IsControlledByHumanPlayer(IEntity unit);
    IEntity? UnitTile(IEntity? unit);

    /// <summary>The entity that reacts to a touch: a unit, a machine, a platform or a tile.</summary>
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

    /// <summary>Whether the tutorial allows this move. If it is the required one, its step is completed.</summary>
    bool DoesTutorialAllowAction(IEntity? tileFrom, IEntity? tileTo);
    bool IsTutorialExpectingAction(IEntity? tileFrom, IEntity? tileTo);
    string? GetPlaceholderUnitOrNull(int column, int row);
    string? GetPlaceholderMachineOfWarUnitOrNull();
    bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender);

    /// <summary>The player whose turn the board shows at the moment.</summary>
    EntityId GetCurrentPlayerEntityId();

    /// <summary>The player whose turn it is in the simulation.</summary>
    PlayerId? GetCurrentPlayerId();
    List<EntityId> GetEnemyPlayerIds(EntityId playerEntityId);
    EntityId PlayerIdOfHumanOnThisDevice();
    bool IsHumanPlaying();

    /// <summary>Whether a player has to choose a new unit. Until then the turn can't end.</summary>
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

    /// <summary>Whether the ability lets its target attack at once.</summary>
    bool LetsTargetAttack(ActiveAbilityType ability);

    /// <summary>Whether the ability can be used several times in a battle. This is the case for most abilities of bosses, and for some that are renewed each turn.</summary>
    bool CanBeRepeated(EntityId unit, ActiveAbilityType ability);

    /// <summary>Whether the ability would let its target attack although there is no enemy in its reach. It can be used in spite of that, but it isn't suggested.</summary>
    bool IsWasted(IEntity caster, UnitPosition from, IEntity target, ActiveAbilityType abilityType);

    /// <summary>Whether the ability lets its target attack, but none of the friends in reach has an enemy to attack.</summary>
    bool IsWastedOnAllFriends(IEntity caster, ActiveAbilityType abilityType);

    /// <summary>Whether the ability is for friends and none of them needs it, not even from a tile beside them.</summary>
    bool IsNeededByNobody(IEntity caster, ActiveAbilityType abilityType);

    /// <summary>Whether the selected ability fails to reach the target only because an enemy stands beside the unit.</summary>
    /// <param name="afterWalk">Whether all tiles are tried to which the unit can still move, instead of the one where it stands or will go.</param>
    /// <param name="from">The tile that is tried instead.</param>
    bool IsTooCrowdedToReach(IEntity unit, IEntity? target, bool afterWalk = false, IEntity? from = null);

    /// <summary>Whether the target is beyond the ability's own range, whatever the weapons of the unit.</summary>
    bool IsBeyondReach(IEntity unit, IEntity target);

    /// <summary>Whether a unit that stays on the tile will be hurt by the ground or by an announced attack.</summary>
    bool IsDangerous(IEntity tile, IEntity unit);

    /// <summary>Whether the unit will be hurt where it stands and can still leave.</summary>
    bool ShouldLeave(IEntity unit);

    /// <summary>
    /// Whether a shooter should move before he attacks: an enemy beside him weakens the attack, and there is a tile from which he would shoot at full strength. False if the attack kills in any case.
    /// </summary>
    bool ShouldStepBack(IEntity shooter, IEntity target);

    /// <summary>The effect on the tile that increases the damage to the unit, such as a swamp; null without one.</summary>
    EffectType? FindWeakeningGround(IEntity tile, IEntity unit);

    /// <summary>Whether the ground ends each possible way of the unit after the first tile, as ice does.</summary>
    bool IsHeldUpByGround(EntityId unitId);

    /// <returns>The effect that harms the unit if it stays there; null without one.</returns>
    EffectType? FindHarmfulGround(IEntity tile, IEntity unit);

    /// <returns>A text about that effect with the damage to this unit in each turn; null if there is no such effect or no text for it.</returns>
    string? TellHarmfulGround(IEntity tile, IEntity unit);

    /// <summary>Whether an attack that is marked on the board will or may hit the unit on the tile.</summary>
    bool IsThreatened(IEntity tile, IEntity unit);

    /// <summary>Whether the attack comes from a burrowed enemy, whose mark may lie beside the tile.</summary>
    bool IsNearDigger(IEntity tile, IEntity unit);
    ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType);

    /// <summary>The units that can still act; empty while the board doesn't show the simulation's current turn yet.</summary>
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

    /// <returns>An enemy beside the tile that the unit could attack; null without one.</returns>
    IEntity? FindEnemyBeside(IEntity unit, IEntity tile);

    /// <summary>Whether a normal attack from the unit's present tile is certain to end the battle.</summary>
    bool WouldWin(IEntity unit, IEntity target);

    /// <inheritdoc cref="BattleForecast.FindModifiers"/>
    List<DamageBonus>? FindModifiers(IEntity attacker, IEntity target, IEntity? attackerTile, ActiveAbilityType abilityType);

    /// <summary>The chance of a critical hit in percent.</summary>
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

    /// <summary>The number of hits, including changes by effects.</summary>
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

    /// <summary>Whether the ground effect holds the unit up while it stays there.</summary>
    bool IsHeldUpBy(EntityId id, EffectType groundEffect);
    int GetPlayerAmmoFromMachine(EntityId machineId);

    /// <summary>The type of the player who owned the unit at first.</summary>
    PlayerType GetPlayerTypeForEntity(EntityId id);
    int GetHumanPlayerAmmoFromMachine();
    int GetCurrentAbilityCooldown(IEntity attacker, IUnitAbility ability);

    /// <summary>The number of turns; -1 if no wave can be skipped.</summary>
    int GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer);
    int GetScoreForTurnSkipping(int turns);
    AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type);
    AbilityConfiguration GetAbilityConfig(ActiveAbilityType type);

    /// <summary>The number of reinforcement shields, the percentage of health that each of them protects, and the total percentage.</summary>
    (int, int, int) GetReinforcementShield();
    EffectForDeploymentData? GetEnvironementEffectForDeployment(string unitId, EnvironmentAbilityConfiguration environmentAbility);
}

internal static class ReachExtensions
{
    /// <summary>Whether the unit could use the ability on no target, wherever it moved in this turn. It is meant for abilities with a target.</summary>
    public static bool IsNobodyInReach(this IVisualBattleQuery query, IEntity unit, IUnitAbility ability) =>
        ability.ActiveAbility is { } active && (ability.IsRegularAttack || active.IsAimedAtSomebody)
        && query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets.Count == 0;

    /// <summary>
    /// Whether the ability still needs a target. A tile that is chosen meanwhile is only the place from which the ability will be used, and the unit moves there after a target was tapped.
    /// </summary>
    public static bool WaitsForTarget(this IVisualBattleQuery query, IEntity unit, IUnitAbility? ability) =>
        ability is { IsRegularAttack: false, ActiveAbility.IsAimedAtSomebody: true } && !query.IsNobodyInReach(unit, ability);
}
