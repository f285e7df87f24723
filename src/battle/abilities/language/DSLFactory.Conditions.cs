/*
 * Builds the yes-or-no conditions with which abilities ask about units, tiles, turns, damage and
 * effects. The methods wrap selectors, formulas and fixed values in trigger objects, and join such
 * triggers into richer ones with !, & and |, which here combine objects instead of bools. A
 * selector stands for whoever fills that role, so a condition gets its answer when the trigger is
 * checked against the entities of an event, not when the method is called. Conditions on positions
 * first select tiles or units with methods such as AdjacentUnits and CanAddUnit, then compare the
 * size of the selection with a minimum. The triggers share the factory's state, queries and random
 * generator, and a few conditions return one trigger kept in a field.
 */
namespace KalnBattle;

// Methods for conditions.
public partial class DSLFactory
{
    // Roles in the event
    public AbilityTrigger CasterIsTarget => new XIsYAbilityTrigger(Caster, Target);
    public AbilityTrigger OwnerIsTarget => new XIsYAbilityTrigger(Owner, Target);
    public AbilityTrigger OwnerIsCaster => new XIsYAbilityTrigger(Owner, Caster);
    /// <summary>
    /// Compares the owner itself with the tile, so it suits an owner that is a tile. For the tile
    /// under an owning unit, go through MainTileOfUnits as OwnerTileIsTarget does.
    /// </summary>
    public AbilityTrigger OwnerIsCasterTile => new XIsYAbilityTrigger(Owner, CasterTile);
    /// <summary>
    /// The list comes first and the owner second, because the trigger asks whether the first
    /// selection contains the first entity of the second. An owner that is one of several target
    /// tiles therefore matches.
    /// </summary>
    public AbilityTrigger OwnerIsTargetTile => new XContainsYTrigger(TargetTiles, Owner);
    public AbilityTrigger CasterIsCasterTile => new XIsYAbilityTrigger(Caster, CasterTile);
    /// <summary>
    /// Uses the main tile alone. For a unit that covers several tiles, a target on one of its other
    /// tiles does not match.
    /// </summary>
    public AbilityTrigger OwnerTileIsTarget => new XIsYAbilityTrigger(MainTileOfUnits(Owner), Target);
    /// <summary>
    /// Covers both ways in which an event can aim at the owner: at the unit itself or at its main
    /// tile.
    /// </summary>
    public AbilityTrigger OwnerOrOwnerTileIsTarget => OwnerIsTarget | OwnerTileIsTarget;

    // Amounts
    public AbilityTrigger AmountIsEqualOrGreater(ITargetsSelector selector, IAmountFormula minAmount) =>
        new AmountIsEqualOrGreaterAbilityTrigger(selector, minAmount);

    /// <summary>
    /// The limit is inclusive: an amount of 3 meets a minimum of 3. Use AmountIsGreater when equal
    /// amounts must fail.
    /// </summary>
    public AbilityTrigger AmountIsEqualOrGreater(IAmountFormula amount, IAmountFormula minAmount) =>
        new AmountIsEqualOrGreaterAbilityTrigger(amount, minAmount);

    /// <summary>
    /// A selector given as an amount counts its entities, and the limit is exclusive: with a
    /// minimum of 1, one selected unit fails and two pass.
    /// </summary>
    public AbilityTrigger AmountIsGreater(ITargetsSelector amount, IAmountFormula minAmount) => new AmountIsGreaterAbilityTrigger(amount, minAmount);
    public AbilityTrigger AmountIsGreater(IAmountFormula amount, IAmountFormula minAmount) => new AmountIsGreaterAbilityTrigger(amount, minAmount);
    /// <summary>
    /// Zero is expressed as "not at least one". An empty selection gives 0 &gt;= 1, which is false
    /// and is negated to true; a single entity gives 1 &gt;= 1 and so false.
    /// </summary>
    public AbilityTrigger AmountIsZero(ITargetsSelector selector) => !AmountIsEqualOrGreater(selector, One);
    public AbilityTrigger AmountIsGreaterThanZero(ITargetsSelector amount) => AmountIsGreater(amount, Zero);
    public AbilityTrigger AmountIsEqual(ITargetsSelector selector, IAmountFormula amount) => new AmountIsEqualAbilityTrigger(selector, amount);
    public AbilityTrigger AmountIsEqual(IAmountFormula amount1, IAmountFormula amount2) => new AmountIsEqualAbilityTrigger(amount1, amount2);
    /// <summary>
    /// Compares how many entities the two selections hold, not which ones: two units on one side
    /// equal two different units on the other. IsTargetable relies on this by counting the same
    /// units with and without a filter, which makes 0 and 0 equal as well.
    /// </summary>
    public AbilityTrigger AmountIsEqual(TargetsSelector amount1, ITargetsSelector amount2) => new AmountIsEqualAbilityTrigger(amount1, amount2);
    public AbilityTrigger AmountIsEven(IAmountFormula amount) => new AmountIsEvenAbilityTrigger(amount);
    /// <summary>
    /// A plain negation, so each amount that AmountIsEven rejects counts as odd.
    /// </summary>
    public AbilityTrigger AmountIsOdd(IAmountFormula amount) => !AmountIsEven(amount);
    public AbilityTrigger Modulo(IAmountFormula number, IAmountFormula mod, IAmountFormula result) => new ModuloAbilityTrigger(number, mod, result);

    public AbilityTrigger StatPercentageIsBelowOrEqual(ITargetsSelector unit, StatType statType, IAmountFormula percentage) =>
        new StatPercentageIsBelowOrEqualAbilityTrigger(unit, statType, percentage);

    /// <summary>
    /// The match is exact, not a minimum. IsDamaged depends on this when it compares the missing
    /// health with zero.
    /// </summary>
    public AbilityTrigger IsUnitWithStatAmount(ITargetsSelector unit, StatType statType, StatPart statPart, IAmountFormula amount) =>
        new UnitsWithStatEqualToTrigger(unit, statType, statPart, amount);

    /// <summary>
    /// Asks whether the missing health is exactly zero and negates the answer: 0 missing gives
    /// false, 1 missing gives true. Because of the negation, whatever makes the inner test fail
    /// also counts as damaged.
    /// </summary>
    public AbilityTrigger IsDamaged(ITargetsSelector unit) => !IsUnitWithStatAmount(unit, StatType.Health, StatPart.Missing, Zero);

    // Chance, conditions written in code, lists
    public AbilityTrigger Maybe(int chance) => Maybe(Direct(chance));
    /// <summary>
    /// The roll uses the factory's own random generator instead of a new one. An added or dropped
    /// check can therefore shift the later draws of everything else that shares the generator.
    /// </summary>
    public AbilityTrigger Maybe(IAmountFormula chance) => new MaybeTrigger(_state, _random, chance);
    /// <summary>
    /// The function receives the entities when the trigger is checked, so it should read the units
    /// it needs from its argument. A value computed before this call stays as it was when the
    /// condition was built.
    /// </summary>
    public AbilityTrigger Is(Func<AbilityEntities, bool> condition) => new IsTrigger(condition);
    public AbilityTrigger Cache(AbilityTrigger trigger) => new CacheTrigger(trigger);
    public AbilityTrigger AreEqual(IStringFormula a, IStringFormula b) => new StringAreEqualTrigger(a, b);
    /// <summary>
    /// Uses the same trigger as role conditions such as CasterIsTarget, so a change to how that
    /// trigger compares entities reaches those as well.
    /// </summary>
    public AbilityTrigger AreEqual(ITargetsSelector entity1, ITargetsSelector entity2) => new XIsYAbilityTrigger(entity1, entity2);
    public AbilityTrigger AreEquivalent(ITargetsSelector targets1, ITargetsSelector targets2) => new AreEquivalentAbilityTrigger(targets1, targets2);

    /// <summary>Whether the list contains the first of the elements.</summary>
    public AbilityTrigger Contains(ITargetsSelector list, ITargetsSelector elements) => new XContainsYTrigger(list, elements);

    /// <summary>Whether the condition is met for any entity of the list, each as the active target.</summary>
    public AbilityTrigger Any(ITargetsSelector list, AbilityTrigger trigger) => new XAnyYTrigger(list, trigger);

    /// <inheritdoc cref="IsEnhancementTargetTrigger"/>
    public AbilityTrigger IsEnhancementTarget(ITargetsSelector target, ITargetsSelector enhancement) =>
        new IsEnhancementTargetTrigger(target, EnhancementTarget(enhancement));

    public AbilityTrigger IsEntityWithIdTarget(EntityId entityId) => new IsEntityWithIdAbilityTrigger(entityId, false);

    // State of units
    public AbilityTrigger OwnerIsAlive() => _isAlive;
    /// <summary>
    /// Shares its trigger with DoesNotHaveFlag, which passes false and looks for a unit without the
    /// flag. For a selection that is empty or holds several units, do not swap that method for a
    /// negated HasFlag without checking, since one unit may have the flag while another lacks it.
    /// </summary>
    public AbilityTrigger HasFlag(ITargetsSelector unit, UnitFlag flag) => new HasFlagAbilityTrigger(unit, flag, true);

    /// <summary>Whether there is a unit without the flag.</summary>
    public AbilityTrigger DoesNotHaveFlag(ITargetsSelector unit, UnitFlag flag) => new HasFlagAbilityTrigger(unit, flag, false);

    public AbilityTrigger IsAlive(ITargetsSelector unit) => new IsAliveAbilityTrigger(unit, _state);
    public AbilityTrigger IsDead(ITargetsSelector unit) => !IsAlive(unit);
    /// <summary>
    /// The negation binds tighter than the |, so this reads as "not alive, or fled". A unit that is
    /// still alive but has the Fled flag counts as defeated, which IsDead would not report.
    /// </summary>
    public AbilityTrigger IsDefeated(ITargetsSelector unit) => !IsAlive(unit) | HasFlag(unit, UnitFlag.Fled);
    public AbilityTrigger CanMove(ITargetsSelector unit) => new CanMoveTrigger(unit);
    /// <summary>
    /// Looks at the taunt effect alone, and also counts it while it is inactive, because onlyActive
    /// keeps its default of false. Traits that prevent displacement are not part of this test;
    /// combine it with CanBeDisplaced where they matter.
    /// </summary>
    public AbilityTrigger CanSwitchPosition(ITargetsSelector unit) => !HasEffect(unit, EffectType.Taunted_OnlySpecificTargets);
    public AbilityTrigger CanBeRevived(ITargetsSelector unit, HealType healType) => new CanBeRevivedTrigger(unit, healType, _battleQuery);

    /// <summary>
    /// The three negated tests are joined with &amp;, so a single one of these traits is enough to
    /// refuse. A unit with BigTarget but neither of the others still cannot be displaced.
    /// </summary>
    public AbilityTrigger CanBeDisplaced(ITargetsSelector unit) =>
        !HasTrait(unit, UnitTrait.Hulking) & !HasTrait(unit, UnitTrait.Immovable) & !HasTrait(unit, UnitTrait.BigTarget);

    /// <summary>
    /// Either trait is enough. HasAdjacentEnemies can leave out this kind of unit, while
    /// HasAdjacentFriends counts it.
    /// </summary>
    public AbilityTrigger IsObjectOrSteppable(ITargetsSelector selector) => HasTrait(selector, UnitTrait.Steppable) | HasTrait(selector, UnitTrait.Object);
    /// <summary>
    /// Treats burrowed units like flying ones, so a rule built on this applies to both. Test the
    /// Flying trait directly when burrowed units must be excluded.
    /// </summary>
    public AbilityTrigger IsLikeFlying(ITargetsSelector unit) => HasTrait(unit, UnitTrait.Flying) | HasTrait(unit, UnitTrait.Burrow);
    public AbilityTrigger IsHero(ITargetsSelector unit) => HasTrait(unit, UnitTrait.Hero);

    /// <summary>Whether all units can be targeted; also true without units.</summary>
    public AbilityTrigger IsTargetable(ITargetsSelector unit) =>
        AmountIsEqual(Units(unit, true, UnitSelectionType.OnlyTargetable), Units(unit, true, UnitSelectionType.Any));

    /// <summary>
    /// Filters the selection down to its mechanical units and asks for at least one, so one among
    /// several suffices and an empty selection gives false. The selection type applies to that
    /// filter: by default a dead or untargetable machine does not count, so pass Any to ask about
    /// one.
    /// </summary>
    public AbilityTrigger IsMechanical(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        AmountIsEqualOrGreater(MechanicalUnits(unit, selectionType), One);

    public AbilityTrigger IsUnitWithId(ITargetsSelector unit, string id, bool withoutLevel = false) => new IsUnitWIthIdTrigger(unit, id, withoutLevel);
    public AbilityTrigger IsUnitWithVisualId(ITargetsSelector unit, string id) => new IsUnitWithVisualIdTrigger(unit, id);

    /// <summary>
    /// By default dead and untargetable units are left out. A condition that must still recognise a
    /// unit after its death needs another selection type.
    /// </summary>
    public AbilityTrigger HasFaction(
        ITargetsSelector unit, UnitFaction faction, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new HasFactionTrigger(faction, unit, selectionType);

    public AbilityTrigger IsSameFaction(ITargetsSelector source, ITargetsSelector others) => new IsSameFaction(source, others);
    public AbilityTrigger HasAffinity(ITargetsSelector unit, UnitAffinity affinity) => new HasAffinityTrigger(unit, affinity);

    public AbilityTrigger HasDamageType(ITargetsSelector entity, DamageType damageType, bool checkForUniversalDamage = true) =>
        new HasDamageTypeTrigger(entity, damageType, checkForUniversalDamage);

    public AbilityTrigger HasUnit(ITargetsSelector selector, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new HasUnitTrigger(selector, selectionType);

    public AbilityTrigger HasTile(ITargetsSelector selector) => new HasTileTrigger(selector);
    public AbilityTrigger IsUnit(ITargetsSelector selector) => new IsUnitTrigger(selector);

    public AbilityTrigger IsRepairable(ITargetsSelector unit, HealScope scope = HealScope.Unit) => new IsRepairable(unit, scope, _attackQuery);

    /// <summary>Whether all units have lost health; also true without units.</summary>
    public AbilityTrigger IsWounded(ITargetsSelector unit) => new IsWoundedTrigger(unit);

    public AbilityTrigger IsKilledThisTurn(ITargetsSelector unit) => new KilledThisTurnTrigger(unit);
    public AbilityTrigger IsMoving(ITargetsSelector selector) => new IsMovingTrigger(selector);

    /// <summary>
    /// Goes by the source with which the unit was spawned, not by the turn on which it appeared. A
    /// unit whose source is Replace is matched by IsReplacedUnit instead.
    /// </summary>
    public AbilityTrigger IsInitialUnit(ITargetsSelector unit, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitHasSpawnSourceTrigger(unit, SpawnSource.InitialOperations, unitSelectionType);

    public AbilityTrigger IsReplacedUnit(ITargetsSelector unit, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitHasSpawnSourceTrigger(unit, SpawnSource.Replace, unitSelectionType);

    public AbilityTrigger HasDeathReason(ITargetsSelector selector, DamageReason deathReason, AbilityOrEffect? abilityOrEffect = null) =>
        new HasDeathReasonTrigger(selector, deathReason, abilityOrEffect);

    public AbilityTrigger UnitHasTriggeredAbility(ITargetsSelector unit, TriggeredAbilityType ability) => new UnitHasTriggeredAbilityTrigger(unit, ability);
    public AbilityTrigger TileHasTriggeredAbility(ITargetsSelector tile, TriggeredAbilityType ability) => new TileHasTriggeredAbilityTrigger(tile, ability);

    public AbilityTrigger HasTriggeredAbilityBeenTriggered(ITargetsSelector unit, TriggeredAbilityType triggeredAbilityType) =>
        new HasTriggeredAbilityBeenTriggeredTrigger(unit, triggeredAbilityType);

    // What units have done and suffered this turn
    public AbilityTrigger HasBeenAttackedThisTurn(ITargetsSelector unit) => AmountIsGreater(TimesReceivedAttackedThisTurn(unit), Zero);

    /// <summary>
    /// The minimum is inclusive. With 1 this equals HasBeenAttackedThisTurn, and with 0 it holds
    /// even for a unit that was not attacked, since 0 &gt;= 0.
    /// </summary>
    public AbilityTrigger HasBeenAttackedAmountThisTurnIsEqualOrGreater(ITargetsSelector unit, IAmountFormula minAmount) =>
        AmountIsEqualOrGreater(TimesReceivedAttackedThisTurn(unit), minAmount);

    public AbilityTrigger HasUsedActiveAbilityThisTurn(ITargetsSelector actor) => new HasUsedActiveAbilityThisTurnTrigger(_state, actor);

    public AbilityTrigger HasTakenDamageOfDamageProfileThisTurn(ITargetsSelector unit, DamageProfileType damageProfile) =>
        new HasTakenDamageOfDamageProfileThisTurnTrigger(unit, damageProfile);

    /// <summary>Whether the unit was damaged exactly this many times.</summary>
    public AbilityTrigger HasTakenDamageOfDamageProfileThisTurnAmountOfTimes(
        ITargetsSelector unit, DamageProfileType damageProfile, int times, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new HasTakenDamageOfDamageProfileThisTurnAmountOfTimesTrigger(unit, damageProfile, times, unitSelectionType);

    public AbilityTrigger HasBlockedThisTurn(ITargetsSelector unit) => new HasBlockedThisTurnTrigger(unit);

    /// <summary>
    /// Fixes the selection type to living, targetable owners. An ability whose owner may be dead or
    /// untargetable when the condition is checked needs the overload that takes a selection type.
    /// </summary>
    public AbilityTrigger OwnerHasFinishedMinTurns(int amount) =>
        new UnitHasFinishedMinTurnsAbilityTrigger(Owner, amount, UnitSelectionType.OnlyAliveAndTargetable);

    public AbilityTrigger OwnerHasFinishedMinTurns(
        IAmountFormula amount, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitHasFinishedMinTurnsAbilityTrigger(Owner, amount, unitSelectionType);

    // Positions and distances
    public AbilityTrigger HasAdjacentEnemies(ITargetsSelector unit, ITargetsSelector unitTile, bool includeSteppableOrObjects)
    {
        // The unit decides who is an enemy and unitTile decides where to look, so the condition
        // can be asked for a tile on which the unit does not stand yet. Steppable units and
        // objects are removed before counting unless they are wanted; otherwise a lone object
        // beside the tile would satisfy the minimum of one. A large enemy that touches several
        // adjacent tiles is taken once, though one hit is enough here.
        var enemies = Enemies(unit, AdjacentUnits(unitTile, true));
        return AmountIsEqualOrGreater(includeSteppableOrObjects ? enemies : NonSteppableOrObjectUnits(enemies), Direct(1));
    }

    /// <summary>Whether a friend is next to the tile. Steppable units and objects count.</summary>
    public AbilityTrigger HasAdjacentFriends(ITargetsSelector unit, ITargetsSelector unitTile) =>
        AmountIsEqualOrGreater(Friends(unit, AdjacentUnits(unitTile, true)), Direct(1));

    /// <summary>
    /// First widens the selection to all tiles that its entities stand on, so a large unit is
    /// checked around its whole footprint. One neighbouring tile with room is enough. CanAddUnit is
    /// called without a steppable argument, so the question is about placing a unit that is not
    /// steppable.
    /// </summary>
    public AbilityTrigger HasAdjacentFreeTiles(ITargetsSelector unitTile) => AmountIsEqualOrGreater(CanAddUnit(AdjacentTiles(Tiles(unitTile))), One);
    public AbilityTrigger IsEmptyOrSteppable(ITargetsSelector selector) => AmountIsEqualOrGreater(EmptyOrHasSteppableUnit(selector), One);
    public AbilityTrigger IsWalkable(ITargetsSelector selector) => AmountIsEqualOrGreater(Walkable(selector), One);
    /// <summary>
    /// True as soon as one of the tiles has room, not when all have: one free tile among three
    /// gives 1 &gt;= 1. IsEmptyOrSteppable and IsWalkable count in the same way, so pass a single
    /// tile to get an answer about that tile.
    /// </summary>
    public AbilityTrigger IsCanAddUnit(ITargetsSelector selector) => AmountIsEqualOrGreater(CanAddUnit(selector), One);
    public AbilityTrigger IsMeleePosition() => _isMeleePosition;
    /// <summary>
    /// The exact negation of the shared melee trigger, so a position is one or the other and never
    /// both.
    /// </summary>
    public AbilityTrigger IsRangedPosition() => !IsMeleePosition();

    public AbilityTrigger IsInRange(ITargetsSelector selector1, ITargetsSelector selector2, IAmountFormula range) =>
        new IsInRangeAbilityTrigger(selector1, selector2, range);

    /// <summary>
    /// The same test as IsInRange under another name. It measures range and does not ask whether a
    /// unit is enclosed on all sides.
    /// </summary>
    public AbilityTrigger IsSurrounding(ITargetsSelector selector1, ITargetsSelector selector2, IAmountFormula range) => IsInRange(selector1, selector2, range);

    /// <summary>Whether terrain hides each target from each of the other entities; true when one selection is empty.</summary>
    public AbilityTrigger IsObscured(ITargetsSelector from, ITargetsSelector target) => new IsObscuredAbilityTrigger(_state, _targetingQuery, from, target);

    public AbilityTrigger IsInAttackRange(ITargetsSelector rangedUnit, ITargetsSelector target) =>
        new IsInAttackRangeAbilityTrigger(rangedUnit, target, _state, _battleQuery);

    public AbilityTrigger IsInAttackOrAbilityRange(ITargetsSelector attacker, ITargetsSelector target) =>
        new IsInAttackOrAbilityRangeTrigger(attacker, target, _state, _battleQuery);

    public AbilityTrigger IsInStraightLine(ITargetsSelector from, ITargetsSelector to) => new IsInStraightLineTrigger(from, to, _battleQuery);

    /// <summary>Whether the current ability counts as a melee attack from the caster's position.</summary>
    public AbilityTrigger IsMeleeAttack() => new IsMeleeAttackAbilityTrigger(_state, _battleQuery, Logger, CurrentAbility);

    /// <summary>
    /// Takes the caster's tiles and the target explicitly, so an attack can be judged from a tile
    /// other than the caster's current one. The overload without arguments supplies just the
    /// current ability.
    /// </summary>
    public AbilityTrigger IsMeleeAttack(IAbilityTypeSelector ability, TargetsSelector casterTiles, ITargetsSelector target) =>
        new IsMeleeAttackAbilityTrigger(_state, _battleQuery, Logger, ability, casterTiles, target);

    /// <summary>Whether the current ability counts as a ranged attack from the caster's position.</summary>
    public AbilityTrigger IsRangedAttack() => new IsRangedAttackAbilityTrigger(_state, _battleQuery, Logger, CurrentAbility);

    public AbilityTrigger IsCharging(
        TargetsSelector caster, TargetsSelector target, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new IsChargingTrigger(_battleQuery, caster, target, unitSelectionType);

    /// <param name="team">An entity of the team that has the aura.</param>
    public AbilityTrigger IsInTeamSynapseRange(ITargetsSelector target, ITargetsSelector team) =>
        new IsInAuraRangeTrigger(_state, _battleQuery, EffectType.Synapse_Effect, target, team);

    /// <inheritdoc cref="IsInTeamSynapseRange"/>
    public AbilityTrigger IsInTeamContagionsOfOshpelAura(ITargetsSelector target, ITargetsSelector team) =>
        new IsInAuraRangeTrigger(_state, _battleQuery, EffectType.ContagionsOfOshpel_ArmorReduction1, target, team);

    /// <summary>
    /// Here the aura's range is the amount and the distance is the minimum, so the edge is
    /// included: range 2 covers distance 2 but not 3. Swapping the arguments would invert the test.
    /// The range is read with UnitSelectionType.Any, so the unit that has the aura is not dropped
    /// for being dead or untargetable.
    /// </summary>
    public AbilityTrigger IsInUnitContagionsOfOshpelAura(ITargetsSelector target, ITargetsSelector unit) =>
        AmountIsEqualOrGreater(ContagionsOfOshpelRange(unit, UnitSelectionType.Any), MinDistance(target, unit));

    public AbilityTrigger IsPositionMachineForCurrentPlayer(MachineOfWarPosition position) =>
        new IsPositionMachineForPlayerTrigger(_state, _battleQuery, position);

    // Teams, players and turns
    public AbilityTrigger AreFriends(
        ITargetsSelector unit1, ITargetsSelector unit2, UnitTeamSelectionType comparisonType = UnitTeamSelectionType.ByCurrentTeam) =>
        new AreFriendsAbilityTrigger(unit1, unit2, _battleQuery, comparisonType);

    /// <summary>Whether the units are no friends; also true when one of them is missing.</summary>
    public AbilityTrigger AreEnemies(
        ITargetsSelector unit1, ITargetsSelector unit2, UnitTeamSelectionType selectionType = UnitTeamSelectionType.ByCurrentTeam) =>
        !AreFriends(unit1, unit2, selectionType);

    public AbilityTrigger IsInTeam(ITargetsSelector unit, TeamId team) => new IsInTeamTrigger(_state, unit, team);
    public AbilityTrigger IsTurnOf(ITargetsSelector selector) => new IsTurnOfUnitTrigger(selector);
    public AbilityTrigger IsOwnersTurn() => _isOwnersTurn;

    public AbilityTrigger IsEnemyTurn(ITargetsSelector unit) => new IsEnemyTurnTrigger(_state, unit);

    /// <summary>Whether a human plays, on this device or on another. Both devices of a live match must get the same answer.</summary>
    public AbilityTrigger IsHumanPlayer(ITargetsSelector player) => new IsPlayerOfTypeTrigger(player, PlayerType.Human) | new IsPlayerOfTypeTrigger(player, PlayerType.Network);

    /// <summary>
    /// Not limited to "anyone but the local player": an opponent on another device has the type
    /// Network, which IsHumanPlayer covers and this does not.
    /// </summary>
    public AbilityTrigger IsAIPlayer(ITargetsSelector player) => new IsPlayerOfTypeTrigger(player, PlayerType.AI);

    // Damage of the event
    public AbilityTrigger AttackDamageIsCritical() => new AttackDamageIsCriticalTrigger();
    public AbilityTrigger WasCrit() => new WasCritTrigger();
    public AbilityTrigger WasBlock() => new WasBlockTrigger();
    public AbilityTrigger IsFirstDamagingHitInSeries() => new IsFirstDamagingHitInSeriesTrigger();
    public AbilityTrigger IsDamageEventOverkilledTarget() => new IsDamageEventOverkilledTarget();
    public AbilityTrigger AttackIsDamageType(DamageType damageType) => new AttackIsDamageTypeTrigger(damageType);

    /// <summary>Whether the damage has this profile; always true when none is given.</summary>
    public AbilityTrigger DamageProfileIs(DamageProfileType? damageProfileType) =>
        damageProfileType is { } profile ? DamageProfileIs(profile) : True;

    /// <summary>
    /// The nullable overload calls this one after it has unwrapped its value. The distinct
    /// parameter type is what ends that call chain: without this overload, the unwrapped profile
    /// would convert back to a nullable one and the method would call itself without end.
    /// </summary>
    public AbilityTrigger DamageProfileIs(DamageProfileType damageProfileType) =>
        new DamageProfileIsTrigger(_battleQuery, _state, null, null, damageProfileType);

    /// <summary>Whether the damage has one of these profiles.</summary>
    public AbilityTrigger DamageProfileIs(DamageProfileType[] damageProfileTypes) =>
        new DamageProfileIsTrigger(_battleQuery, _state, null, null, damageProfileTypes);

    public AbilityTrigger DamageProfileHasTrait(DamageTrait trait) => new DamageProfileHasTraitTrigger(_battleQuery, trait);

    /// <param name="includeNotApplied">Whether profiles count that had no effect on the target.</param>
    public AbilityTrigger CurrentAttackDamageProfilesContain(DamageProfileType damageProfileType, bool includeNotApplied = false) =>
        new DamageProfilesContainsTrigger(damageProfileType, includeNotApplied);

    /// <inheritdoc cref="DamageProfilesContainOtherThanTrigger"/>
    public AbilityTrigger CurrentAttackDamageProfilesContainOtherThan(DamageProfileType[] excludedDamageProfileTypes, bool includeNotApplied = false) =>
        new DamageProfilesContainOtherThanTrigger(excludedDamageProfileTypes, includeNotApplied);

    /// <summary>
    /// Wraps the fixed profile in a selector so that both forms of the comparison run through the
    /// same trigger.
    /// </summary>
    public AbilityTrigger AreEqual(IDamageProfileSelector profile1, DamageProfileType profile2) => AreEqual(profile1, Direct(profile2));
    public AbilityTrigger AreEqual(IDamageProfileSelector profile1, IDamageProfileSelector profile2) => new DamageProfilesAreEqualTrigger(profile1, profile2);
    /// <summary>
    /// Returns a selector, not a condition, so that a fixed profile can stand wherever a selected
    /// one is expected. Null is accepted and handed to the selector unchanged.
    /// </summary>
    public IDamageProfileSelector Direct(DamageProfileType? type) => new DirectDamageProfileSelector(type);

    // Effects. An entity has an effect if it owns it or is affected by it.
    public AbilityTrigger HasEffect(ITargetsSelector entity, EffectType effectType, bool onlyActive = false) =>
        new HasEffectTrigger(entity, effectType, _effectsQuery, onlyActive);

    public AbilityTrigger HasAnyEffect(ITargetsSelector entity, EffectType[] effectTypes, bool onlyActive = false) =>
        new HasAnyEffectTrigger(entity, effectTypes, _effectsQuery, onlyActive);

    /// <summary>Whether an effect lowers the stat.</summary>
    public AbilityTrigger HasNegativeModifier(ITargetsSelector entity, StatType type) => new HasNegativeModifier(entity, type, _effectsQuery);

    /// <summary>Whether an effect lowers one of the stats.</summary>
    public AbilityTrigger HasNegativeModifier(ITargetsSelector entity, StatType[] types) => new HasNegativeModifier(entity, types, _effectsQuery);

    /// <summary>
    /// Narrower than HasEffect, which also accepts an entity that is merely affected.
    /// IsEffectTarget asks about the affected side; choose between the two when owner and target of
    /// an effect can differ.
    /// </summary>
    public AbilityTrigger IsOwnerOfEffect(ITargetsSelector entity, EffectType effectType, bool onlyActive = false) =>
        new IsOwnerOfEffectTrigger(entity, effectType, _effectsQuery, onlyActive);

    public AbilityTrigger IsEffectTarget(ITargetsSelector entity, EffectType effectType) => new IsEffectTargetTrigger(entity, effectType, _effectsQuery);
    /// <summary>
    /// Takes the effect itself as an entity, not its type, so it answers for that one instance. To
    /// ask whether a unit has an active effect of some type, use HasEffect with onlyActive.
    /// </summary>
    public AbilityTrigger IsEffectActive(ITargetsSelector effect) => new IsEffectActiveTrigger(effect);
    public AbilityTrigger IsEffectCreatedThisTurn(ITargetsSelector effect) => new IsEffectCreatedThisTurnTrigger(effect);

    // Abilities
    public AbilityTrigger AreEqual(IAbilityTypeSelector x, IAbilityTypeSelector y) => new AbilitiesAreEqualTrigger(x, y);
    public AbilityTrigger AreEqual(IAbilityTypeSelector x, AbilityOrEffect y) => AreEqual(x, Direct(y));
    public AbilityTrigger CurrentAbilityIs(AbilityOrEffect abilityOrEffect) => AreEqual(CurrentAbility, abilityOrEffect);
    /// <summary>
    /// The effect type converts to AbilityOrEffect, which selects the overload for fixed values.
    /// This looks at the ability that triggered the current one, while CurrentAbilityIs looks at
    /// the current one itself.
    /// </summary>
    public AbilityTrigger TriggeringEffectIs(EffectType effectType) => AreEqual(TriggeringAbility, effectType);

    /// <summary>
    /// Receives both databases because what the selector yields can be an effect as well as an
    /// ability.
    /// </summary>
    public AbilityTrigger AbilityHasAttackType(IAbilityTypeSelector ability, AbilityAttackType attackType) =>
        new AbilityHasAttackTypeTrigger(ability, attackType, _abilitiesDatabase, _effectsDatabase);

    public AbilityTrigger TriggeringAbilityHasAttackType(AbilityAttackType attackType) => AbilityHasAttackType(TriggeringAbility, attackType);
    /// <summary>
    /// Asks about the triggering ability. IsNormalAttack without arguments asks about the current
    /// one, so the two can give different answers within one event.
    /// </summary>
    public AbilityTrigger TriggeringAbilityIsNormalAttack() => IsNormalAttack(TriggeringAbility);
    public AbilityTrigger IsNormalAttack() => IsNormalAttack(CurrentAbility);
    public AbilityTrigger IsNormalAttack(IAbilityTypeSelector ability) => new AbilityIsNormalAttackTrigger(ability);
    public AbilityTrigger IsNormalAttackOrHealOrRepair() => new IsAbilityNormalAttackOrHealOrRepairTrigger(CurrentAbility);

    /// <summary>
    /// The extra attack is a triggered ability and is added by comparing its type, so conditions
    /// that use plain IsNormalAttack do not include it through this method.
    /// </summary>
    public AbilityTrigger IsNormalAttackOrSmite(IAbilityTypeSelector ability) =>
        IsNormalAttack(ability) | AreEqual(ability, TriggeredAbilityType.ThessikExtraAttack);

    /// <summary>
    /// IsActiveAbilityCountedAsUsed joins this with the number of uses. At a total of 1, 1 &gt; 1
    /// is false and the use counts; at 2, the test holds and an ability of this kind no longer
    /// counts. For the first use to count and the second not to, the current use must already be in
    /// the total when the condition is checked.
    /// </summary>
    public AbilityTrigger IsAbilityCountedOnlyOnce(IAbilityTypeSelector ability) => new AbilityIsCountedOnceTrigger(ability);

    /// <summary>Whether the current ability counts as a used active ability. Regular attacks, heals and repairs never do, and some abilities only the first time in a battle.</summary>
    public AbilityTrigger IsActiveAbilityCountedAsUsed() =>
        !IsNormalAttackOrHealOrRepair() &
        !(AmountIsGreater(TotalActiveAbilityUsed(Caster, CurrentAbility), One) & IsAbilityCountedOnlyOnce(CurrentAbility));

    /// <summary>
    /// The second test lets normal attacks through even when their attack type is not
    /// DirectTargetAttack.
    /// </summary>
    public AbilityTrigger IsDirectTargetAttack(IAbilityTypeSelector ability) =>
        AbilityHasAttackType(ability, AbilityAttackType.DirectTargetAttack) | IsNormalAttack(ability);

    public AbilityTrigger IsAttackAbility() => IsAttackAbility(CurrentAbility);

    /// <inheritdoc cref="AbilityIsAttackAbilityTrigger"/>
    public AbilityTrigger IsAttackAbility(IAbilityTypeSelector ability) => new AbilityIsAttackAbilityTrigger(_abilitiesDatabase, ability);

    public AbilityTrigger CanUseAbility(ITargetsSelector unit, ActiveAbilityType abilityType) => new CanUseAbilityTrigger(unit, abilityType);
}
