/*
 * Gathers the questions about a battle in one contract, so that callers need not know which
 * narrower query answers them; several signatures mirror those of IAttackQuery and
 * IDamagePredictionQuery. The same question often comes in overloads for a single tile, a list of
 * tiles or a UnitPosition, because a unit can stand on more than one tile and can be imagined at a
 * place where it is not. Optional parameters left out or null mostly lift a restriction. Tiles,
 * units, machines and players are all IEntity, so the compiler does not notice when they are
 * swapped.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Answers all questions about a battle: its board, units, turns and weapons, and the results of attacks. It never changes the battle. Returned sets keep the order of the search, and the caller may change them.
/// </summary>
public interface IBattleQuery
{
    /// <summary>
    /// Hands over the logger after construction, so call it before any query whose messages are
    /// wanted.
    /// </summary>
    void InitLogger(IKalnLogger logger);

    // Melee and ranged attacks
    bool IsMeleeAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target);
    /// <summary>
    /// Takes the caster's position separately from the caster, so the answer can be had for a place
    /// that the unit has not moved to yet.
    /// </summary>
    bool IsRangedAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target);
    bool AreUnitsInMelee(IEntity caster, IEntity target);
    /// <summary>
    /// Both arguments may be null, so a missing place or target has to yield an answer and not an
    /// exception.
    /// </summary>
    bool AreUnitsInMelee(List<IEntity>? casterTiles, IEntity? target);
    bool AreUnitsInMelee(UnitPosition casterPosition, UnitPosition targetPosition);

    // Movement
    OrderedSet<IEntity> GetCurrentAndMovableTilesOf(IEntity unit, bool ignoreFlags = false, int? overrideRange = null);
    /// <summary>
    /// Options left out arrive as default(MovementOptions), so a new field there has to keep its
    /// default value harmless for existing callers.
    /// </summary>
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default);
    /// <summary>
    /// unitTile replaces the unit's own place as the start of the search, and it may be null.
    /// </summary>
    OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, IEntity? unitTile, bool ignoreFlags = false, MovementOptions options = default);
    /// <summary>
    /// Returns positions where GetMovableTilesFor returns single tiles; the two differ for a unit
    /// that covers several tiles.
    /// </summary>
    OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default);
    List<UnitPosition> GetCurrentAndMovablePositionsFor(IEntity unit, bool ignoreFlags = false, int? overrideRange = null);
    /// <summary>
    /// additionalCondition is the caller's code and narrows which units may join the chain; leave
    /// it null for no further condition.
    /// </summary>
    OrderedSet<IEntity> GetChainedUnits(IEntity unit, bool onlyFriends, Func<IEntity, bool>? additionalCondition = null);
    List<IEntity> GetUsableUnitsFor(EntityId playerEntityId, bool includeSummons);
    /// <summary>
    /// Either end may be null. The result may be null too, which is not the same as an empty list,
    /// so test for it before reading a step.
    /// </summary>
    List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to);
    List<IEntity>? GetPathTo(IEntity unit, IEntity to);
    /// <summary>
    /// The first argument is the starting point here, not the moving unit as in the overloads
    /// without a PathfinderType.
    /// </summary>
    List<IEntity>? GetPathTo(IEntity from, IEntity to, PathfinderType pathfinderType);
    /// <summary>
    /// Unlike GetPathTo, this has no null result to check for.
    /// </summary>
    List<IEntity> GetConnectedPathTo(IEntity entity, IEntity from, IEntity to);
    /// <summary>
    /// Several destinations can be given, and the answer is one length for the whole list, without
    /// saying which destination it belongs to.
    /// </summary>
    int GetMinPathLength(IEntity unit, IEntity from, List<IEntity> to);

    // Turns
    List<PlayerId> GetPlayerTurnOrder();
    /// <summary>
    /// Returns an EntityId, while GetPlayerTurnOrder lists PlayerId values, so do not look one up
    /// directly among the other.
    /// </summary>
    EntityId GetActivePlayer();
    bool ShouldPlayerSkipTurn(IEntity player);
    bool HasMinimumRemainingTurns(IEntity unit, int turns);
    int ConvertRoundsToTurns(int rounds);

    // Predictions
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType abilityType);
    /// <summary>
    /// The second argument is the target here, but the attacker's tile in the overload with three
    /// arguments. Both are IEntity, so a call that forgets the tile still compiles and treats the
    /// target as the tile.
    /// </summary>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType abilityType);
    /// <summary>
    /// The suggested and the selected tile are neighbours of the same type; name the arguments to
    /// keep them apart.
    /// </summary>
    OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType);
    DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, IEntity? casterTile);
    DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, UnitPosition casterPosition);
    /// <summary>
    /// Caster, target and tile share one type, so their order matters: the tile comes third. To
    /// predict a later hit of a series, pass the damage of the hits before it as
    /// previousHitsPrediction.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null);
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null);
    /// <summary>
    /// Takes functions for damage and hits, so they can be worked out during the prediction and not
    /// already when the call is made. It also takes a DamageProfile itself, not its type. The two
    /// actions are the caller's code, and the battle stays unchanged only if they leave nothing
    /// behind.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile,
        bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null);
    DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, Func<int> calculateDamageAtTile,
        Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null);
    /// <summary>
    /// defenderInitialHealth and max stand side by side and are both int?, so swapped values
    /// compile without a warning. Name them.
    /// </summary>
    DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false,
        DamageProfile? damageProfile = null, int? defenderInitialHealth = null, int? max = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null);
    /// <summary>
    /// damage is a fixed number that is given once, together with the count of hits; use the
    /// overloads with functions if it has to be calculated.
    /// </summary>
    DamagePredictionResult GetMultiHitAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int damage, DamageProfileType? damageProfile, int hits);
    HealPredictionResult GetHealPrediction(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope scope);
    RepairPredictionResult GetRepairPrediction(IEntity caster, UnitPosition unitPosition, IEntity target, int amount, HealScope scope);
    /// <summary>
    /// Beneficiaries come in groups, one inner list for each. amountConversion maps one amount to
    /// another, for cases where the stat taken and the stat given are not counted alike; null means
    /// no conversion is supplied.
    /// </summary>
    StealPredictionResult GetStealStatPrediction(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null);
    bool IsStartTurnAutomaticAfterHuman();
    bool HasHumanPlayer();

    // Healing
    bool UnitCanBeHealed(IEntity unit, HealScope scope);
    bool CanBeRepaired(IEntity entity, HealScope scope);
    bool CanBeRevived(IEntity entity, HealType healType);
    bool CanBeResurrected(IEntity entity, HealType healType);
    int GetMaximumReviveHealth(IEntity target);
    bool IsInMovementRange(IEntity unit, IEntity tile);

    /// <param name="unit">The unit, or one of its tiles.</param>
    bool IsTurnOfUnit(IEntity unit);

    // Targets
    bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType);
    /// <summary>
    /// Null means that there is no such tile, so check it before using the result as the attacker's
    /// place.
    /// </summary>
    IEntity? GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType);
    bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit);
    /// <summary>
    /// Reduces the answers for all movement tiles to one rule, so it does not tell what is wrong at
    /// a particular tile; ask GetInvalidTargetReason for that.
    /// </summary>
    IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType);
    IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, IEntity? attackerTile, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType);
    IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, List<IEntity> attackerTiles, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType);
    IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType);
    /// <summary>
    /// Has no target parameter: it concerns the caster and its tile alone, so a caster that passes
    /// can still lack a valid target.
    /// </summary>
    IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType);
    TargetingOptions GetAbilityTargetingOptions(ActiveAbilityType ability);
    IActiveAbility GetActiveAbilityImpl(ActiveAbilityType ability);
    bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType);
    bool IsValidTarget(IEntity attacker, UnitPosition attackerPosition, IEntity target, ActiveAbilityType abilityType);
    ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType);
    ValidTargets GetValidTargets(IEntity unit, IEntity from, ActiveAbilityType abilityType);
    /// <summary>
    /// No position is passed, so false leaves open whether there is a target from a given tile;
    /// HasValidTargets answers that.
    /// </summary>
    bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity unit, ActiveAbilityType abilityType);
    /// <summary>
    /// ignoreMovementFlag can be set only in this version; the stepped one has no such parameter.
    /// </summary>
    ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType, bool ignoreMovementFlag = false);

    /// <summary>The enumerator has to be stepped to its end; only its last value is complete.</summary>
    IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(IEntity unit, ActiveAbilityType abilityType);

    ZoneOfTerror GetZoneOfTerror(IEntity unit);
    ZoneOfTerror GetMachineZoneOfTerror(IEntity machine);
    /// <summary>
    /// Asks for a whole player by id, where the overload with an entity asks for one unit.
    /// </summary>
    ZoneOfTerror GetZoneOfTerror(EntityId playerId);
    /// <summary>
    /// Give a position to measure from a place other than the caster's own. Null is a possible
    /// result, for instance when no enemy is left.
    /// </summary>
    IEntity? GetNearestEnemy(IEntity caster, UnitPosition? position = null);
    /// <summary>
    /// units limits the candidates; null gives no such limit.
    /// </summary>
    IEntity? GetNearestUnit(IEntity from, IEnumerable<IEntity>? units = null);

    // Shapes on the board
    List<IEntity> GetMinimumTiles180Front(IEntity unit, IEntity otherUnit, bool isReachable);
    List<IEntity> GetAllTilesBehind(IEntity from, IEntity target);
    List<IEntity> GetMinimumTiles180Behind(IEntity unit, IEntity otherUnit);
    List<IEntity> GetMinimumTiles180BehindFromTile(IEntity? casterTile, IEntity otherUnit);
    /// <summary>
    /// Walkable tiles are the only ones returned unless onlyWalkableTiles is switched off, whereas
    /// GetSurroundingTiles has its onlyWalkable off by default. Exchanging one for the other
    /// therefore changes the result.
    /// </summary>
    OrderedSet<IEntity> GetAdjacentTiles(IEntity? from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true);
    OrderedSet<IEntity> GetAdjacentTiles(List<IEntity> from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true);
    OrderedSet<IEntity> GetFreeAdjacentTiles(IEntity? from);
    OrderedSet<IEntity> GetFreeAdjacentTiles(List<IEntity> from);
    /// <summary>
    /// maxAmount limits the number of tiles, and null sets no limit. The two flags before it have
    /// no default, so each caller has to decide them.
    /// </summary>
    List<IEntity> GetTilesBehind(IEntity from, IEntity direction, bool untilBlocker, bool changePositionsPerTile, int? maxAmount = null);
    List<IEntity> GetTilesBehindFilled(IEntity from, IEntity direction, bool checkElevation);
    List<IEntity> GetTilesBetweenInLine(IEntity fromTile, IEntity toTile);
    List<IEntity> GetTilesBetweenInLineFromUnit(UnitPosition unitPosition, IEntity toTile);
    List<IEntity> GetTilesValidForUnitAtTile(IEntity unit, IEntity toTile);

    /// <returns>A list with at most one tile.</returns>
    List<IEntity> GetTileBehindTargetFromSourceDirection(IEntity sourceTile, IEntity targetTile);

    List<IEntity> GetTilesInConeShape(IEntity mainTile, IEntity secondaryTile1, IEntity secondaryTile2, int length);
    List<IEntity> GetTilesInTriangleShape(IEntity startTile, Corner direction);
    List<IEntity> GetTilesInDiamondShape(IEntity start, KalnVector direction, int sideLength);

    // Tiles and distances
    List<IEntity> GetCenterTiles(List<IEntity> tiles);
    /// <summary>
    /// Gives one tile or null, while GetCenterTiles can give several, as an even number of tiles
    /// need not have a single middle.
    /// </summary>
    IEntity? GetCenterTile(List<IEntity> tiles);
    /// <summary>
    /// Null stands for no tile, as when the vector leads off the board, and a null start is
    /// accepted, so calls can be chained without a check between them.
    /// </summary>
    IEntity? GetTileInDirection(IEntity? startTile, KalnVector vector);
    bool AreEntitiesAdjacent(IEntity? entity1, IEntity? entity2);
    bool AreEntitiesAdjacent(List<IEntity>? tiles1, IEntity? entity2);
    bool AreEntitiesAdjacent(List<IEntity>? tiles1, List<IEntity> tiles2);
    OrderedSet<IEntity> GetTilesAtDistance(IEntity? centerTile, int distance, bool onlyEmptyOrSteppable = false);
    OrderedSet<IEntity> GetTilesAtDistance(List<IEntity> centerTiles, int distance, bool onlyEmptyOrSteppable = false);
    /// <summary>
    /// Four flags in a row are easy to mix up, so name them in calls. The center itself is left out
    /// unless includeCenter is set.
    /// </summary>
    OrderedSet<IEntity> GetSurroundingTiles(
        IEntity? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false, bool includeCenter = false);
    OrderedSet<IEntity> GetSurroundingTiles(
        List<IEntity>? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false,
        bool includeCenter = false);
    OrderedSet<IEntity> GetFreeSurroundingTiles(IEntity? center, int distance, bool includeCenter = false);
    OrderedSet<IEntity> GetAllTiles();
    int GetBoardHeight();
    int GetDistanceToBoardCenter(IEntity entity);
    /// <summary>
    /// Accepts missing tiles but returns a plain int, so the number alone is no proof that both
    /// tiles exist.
    /// </summary>
    int GetDistance(IEntity? tileA, IEntity? tileB);
    int GetDistance(IEntity? tileA, List<IEntity>? tilesB);
    int GetDistance(List<IEntity>? tilesA, List<IEntity> tilesB);
    int GetMinDistance(List<IEntity> tilesA, List<IEntity> tilesB);
    /// <summary>
    /// defaultValue is the answer when there is nothing to average. Its default of 0 looks the same
    /// as no distance at all, so pass another number, such as -1, where the difference matters.
    /// </summary>
    int GetAverageDistance(List<IEntity> tilesA, List<IEntity> tilesB, int defaultValue = 0);
    KalnVector GetVector(IEntity tileA, IEntity tileB);
    int GetAngleBetweenVectors(KalnVector vectorA, KalnVector vectorB);

    // Units
    OrderedSet<IEntity> GetUnitsAtDistance(IEntity? centerTile, int distance);
    OrderedSet<IEntity> GetUnitsAtDistance(List<IEntity> centerTiles, int distance);
    /// <summary>
    /// The third argument restricts the result to friends of that unit; without it the call goes to
    /// the overload that has no such filter.
    /// </summary>
    OrderedSet<IEntity> GetSurroundingUnits(IEntity from, int range, IEntity friendsOf, bool includeCenter = false);
    OrderedSet<IEntity> GetSurroundingUnits(IEntity from, int range, bool includeCenter = false);
    OrderedSet<IEntity> GetSurroundingUnits(List<IEntity>? from, int range, bool includeCenter = false);
    OrderedSet<IEntity> GetSurroundingEnemies(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false);
    OrderedSet<IEntity> GetSurroundingFriends(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false);
    /// <summary>
    /// A third argument without a name is taken as friendsOf. To ask for enemies, write enemiesOf:
    /// unit.
    /// </summary>
    OrderedSet<IEntity> GetAdjacentUnits(IEntity? from, IEntity? friendsOf = null, IEntity? enemiesOf = null);
    OrderedSet<IEntity> GetAdjacentUnits(List<IEntity>? tiles, IEntity? friendsOf = null, IEntity? enemiesOf = null);
    /// <summary>
    /// Friend or foe is judged from a player's id here, and from a unit in the overloads that take
    /// an entity second.
    /// </summary>
    OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, EntityId playerEntityId);
    OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, EntityId playerEntityId);
    OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, IEntity unit);
    OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, IEntity unit);
    OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, EntityId playerEntityId);
    OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, EntityId playerEntityId);
    OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, IEntity unit);
    OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, IEntity unit);
    OrderedSet<IEntity> GetEnemiesOnTiles(IEntity unit, IEnumerable<IEntity> tiles);
    OrderedSet<IEntity> GetFriendsOnTiles(IEntity unit, IEnumerable<IEntity> tiles);
    OrderedSet<IEntity> GetDeadUnitsKilledBy(IEntity killer);
    /// <summary>
    /// Null asks for the units of all players. Dead units are included, so use GetAllAliveUnits
    /// where only the living may count.
    /// </summary>
    OrderedSet<IEntity> GetAllUnits(EntityId? playerEntityId = null);
    OrderedSet<IEntity> GetAllAliveUnits(EntityId? playerEntityId = null);
    OrderedSet<IEntity> GetAllDeadUnits(EntityId? playerEntityId = null);
    OrderedSet<IEntity> GetAllEnemiesOf(EntityId playerEntityId);
    OrderedSet<IEntity> GetSteppableUnits(List<IEntity> tiles);
    OrderedSet<IEntity> GetAllObscuredTilesFor(IEntity unit, IEntity from, ActiveAbilityType type);
    OrderedSet<IEntity> GetObscuredTileReasons(IEntity unit, IEntity unitTile, ActiveAbilityType activeAbilityType);
    bool AreFriends(IEntity unit1, IEntity unit2, UnitTeamSelectionType selectionType);
    /// <summary>
    /// Only the first unit may be null.
    /// </summary>
    bool AreUnitsFriendlyPossessedUnits(IEntity? unit1, IEntity unit2);
    bool IsInTeamAuraRange(EffectType effectType, TeamId team, IEntity target);
    int GetTeamActiveAuraAmount(EffectType effectType, TeamId team, IEntity target);
    OrderedSet<IEntity> GetAllAliveMachines(EntityId? playerEntityId = null);
    OrderedSet<IEntity> GetFriendlyMachines(EntityId playerEntityId);
    OrderedSet<IEntity> GetEnemyMachines(EntityId playerEntityId);

    // Players and their spawn points
    List<SpawnPointConfiguration> GetSpawnPointsForPlayer(PlayerId playerId);
    /// <summary>
    /// The player may be null but the list may not, so a missing player still has to yield a list.
    /// </summary>
    List<SpawnPointConfiguration> GetSpawnPointsForPlayer(IEntity? player);
    MachineOfWarPosition GetPositionMachineForPlayer(IEntity player);
    /// <summary>
    /// Each tile carries a flag that tells whether it is for an original unit; callers that want
    /// one kind have to filter.
    /// </summary>
    List<(IEntity Tile, bool IsForOriginalUnit)> GetSpawnTilesForPlayer(IEntity player);
    PlayerConfiguration GetPlayerConfiguration(PlayerId playerId);
    List<List<IEntity>> GetBossPlatforms();

    // Types of tiles
    bool IsWalkableTile(IEntity tile);
    bool IsEdgeTile(IEntity tile);
    bool IsCornerTile(IEntity tile);
    bool IsEdgePosition(UnitPosition position);
    /// <summary>
    /// The unit is the one that a reservation does not count against, so pass the unit that wants
    /// to stand there.
    /// </summary>
    bool IsTileReservedForAnotherUnit(List<IEntity> tiles, IEntity unit);
    /// <summary>
    /// The column comes first: GetTileAt(2, 5) asks for column 2 and row 5. Both are int, so a swap
    /// compiles. Null means that there is no tile.
    /// </summary>
    IEntity? GetTileAt(int column, int row);
    List<IEntity> GetTilesFromPath(PathDefinition pathDefinition);
    List<IEntity> GetPullTiles(IEntity caster, IEntity target);

    // Configuration
    VictoryConfiguration GetVictoryConfig();
    /// <summary>
    /// Can be null for an id without a configuration, so check it before reading values.
    /// </summary>
    UnitConfiguration? GetUnitConfig(string unitId);
    int GetHighestMaxHealthFromNoneBossConfig();
    int GetUnitMaxRange(string unitId);
    /// <summary>
    /// Leaves the missing case to the caller; GetDamageProfileOrDefault always hands back a
    /// profile.
    /// </summary>
    NullableRef<DamageProfile> GetDamageProfile(DamageProfileType damageProfileType);
    DamageProfile GetDamageProfileOrDefault(DamageProfileType damageProfileType);

    // Weapons and hits
    NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles);
    /// <summary>
    /// Attacker, tiles and target may all be null here, while the overload without a target needs
    /// both of its arguments.
    /// </summary>
    NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity? attacker, List<IEntity>? attackerTiles, IEntity? target);
    NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity>? attackerTiles, List<IEntity> targetTiles);
    /// <summary>
    /// The result can be empty, since a unit need not have a weapon of the kind asked for.
    /// </summary>
    NullableRef<WeaponProfile> FindWeapon(IEntity unit, bool ranged);
    NullableRef<WeaponProfile> FindMeleeWeapon(IEntity unit);
    NullableRef<WeaponProfile> FindRangedWeapon(IEntity unit);
    NullableRef<WeaponProfile> GetBestWeapon(IEntity unit);
    int GetAttackHits(IEntity attacker, IEntity target, AbilityOrEffect currentAbility, int attackWeaponHits);
    /// <summary>
    /// Takes the whole execution context in place of the ability alone; both start from the hits of
    /// the weapon.
    /// </summary>
    int GetAttackHits(IEntity attacker, IEntity target, AbilityExecutionContext context, int attackWeaponHits);
    /// <summary>
    /// No target is passed from which melee could be derived, so the caller has to settle isMelee
    /// first, for example with IsMeleeAttack.
    /// </summary>
    int GetDefaultAttackHits(IEntity attacker, int attackWeaponHits, bool isMelee);
    /// <summary>
    /// Pass remainingHealth to count the members at a health that the unit does not have yet, such
    /// as one taken from a prediction.
    /// </summary>
    int GetGroupUnitRemainingMemberCount(IEntity unit, int? remainingHealth = null);
    int GetGroupUnitMaxHealthWithRemainingMembers(IEntity unit, int aliveMembers);

    bool UseGroupForAddUnit();
    bool NoAutomaticUnitTurns();
    bool IsKalnAbilitiesEnabled();
    bool HasTimeoutsDisabled();
    int GetEffectConfig(EffectConfigType type);
    /// <summary>
    /// A null target does not narrow the search. The result holds effect entities, not
    /// EffectWithTarget entries.
    /// </summary>
    List<IEntity> GetActiveEffects(EffectType effectType, IEntity? target = null);
    WeaponProfile? GetRangedWeaponProfileFromConfig(string unitId);

    // Summoned units that are still to be placed
    bool HasSummonTargetInAttackRangeAndMovementRangFromTile(IEntity parent, string unitId, IEntity tile);
    /// <summary>
    /// The summoned unit has no entity yet, so it is named by its unitId, and parent stands in for
    /// the side it will fight on.
    /// </summary>
    bool HasSummonTargetInAttackRangeAtTile(IEntity parent, string unitId, IEntity tile);
    bool IsTargetInAttackRangeForSummon(IEntity parent, string unitId, IEntity tile, IEntity? target);

    bool IsTileInRangeOfAnyAbility(IEntity unit, IEntity tile);
    bool IsOnStraightLine(IEntity first, IEntity target);
    /// <summary>
    /// Null, not a special number, stands for a unit without a wave.
    /// </summary>
    int? GetWaveIndexOfUnit(EntityId unitId);
    OngoingAttack GetCurrentAttackOrDefault();
    OngoingAttack GetDefaultAttack();
    bool ReachedSummonCap(IEntity caster, AbilityType controlEdict);
    bool IsUnitImmuneTo(IEntity id, EffectType effectType);
    bool IsCharging(IEntity caster, IEntity target);
    /// <summary>
    /// Asks about an attack still to come, so the starting tile is passed in; IsCharging has no
    /// such parameter.
    /// </summary>
    bool WillBeCharging(IEntity caster, IEntity? fromTile, IEntity target);
    bool HasPlayerEnoughAmmo(EntityId playerId, int ammoCost);
    (int, int)? GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer);
    int GetScoreForTurnSkipping(int turns);
    AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type);
    AbilityConfiguration GetAbilityConfig(ActiveAbilityType type);
    /// <summary>
    /// Null is possible when the reference leads to no state.
    /// </summary>
    AbilityState? GetAbilityState(AbilityStateReference reference);
    int GetMaxAbilityLevelForRarity(Rarity rarity);
    (int, int, int) GetReinforcementShield();
    /// <summary>
    /// A comparison such as round &gt;= GetMaxRounds() is false when the result is null, so handle
    /// null separately if that is not wanted.
    /// </summary>
    int? GetMaxRounds();
}
