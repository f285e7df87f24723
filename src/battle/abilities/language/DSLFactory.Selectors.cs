/*
 * Builds the selectors that abilities use to name units, players and effects, and the string
 * formulas for unit ids. The methods do not inspect the battle themselves: they hand _state and
 * the query objects to new selectors, or nest existing ones, so a complex selection is a tree of
 * simple ones. Selections are ordered and may hold an entity more than once, which picking,
 * sorting and duplicate handling depend on. Conditions in Filter refer to the entity under test as
 * ActiveTarget. The selectors that pick or order at random share _random, so an added draw can
 * change later results.
 */
namespace KalnBattle;

// Methods that select units, players and effects. Selected units are alive and can be targeted, unless another selection type is given. Selections by position are in DSLFactory.Board.cs.
public partial class DSLFactory
{
    // Single entities and players
    public TargetsSelector Null() => Entity(null);
    /// <summary>
    /// Builds the same selector as Null(). UnitsWithIds uses such a selector as the empty selection
    /// to which it adds units.
    /// </summary>
    public TargetsSelector None() => Entity(null);
    /// <summary>
    /// Accepts null for "no entity". SortTilesByUtilityForSummon depends on this, because the unit
    /// it sorts for does not exist yet.
    /// </summary>
    public TargetsSelector Entity(IEntity? entity) => new EntitySelector(_state, entity);
    /// <summary>
    /// Hands over the id in place of an entity, for callers that know only the id. A literal null
    /// goes to the overload for IEntity.
    /// </summary>
    public TargetsSelector Entity(EntityId entityId) => new EntitySelector(_state, entityId);
    /// <summary>
    /// For entities that the caller has already chosen. The list goes to the selector without any
    /// check of life or targetability here, unlike in the methods that take a UnitSelectionType.
    /// </summary>
    public TargetsSelector Entities(List<IEntity> entities) => new EntitiesSelector(_state, entities);

    /// <summary>All living units with the id.</summary>
    public TargetsSelector WithEntityId(string id) => new EntityIdSelector(id, _state, _battleQuery);

    /// <summary>
    /// An EntityId stands for one entity in the battle, whereas the string id of WithEntityId can
    /// be shared by several living units.
    /// </summary>
    public TargetsSelector WithInstanceId(EntityId id) => new InstanceIdSelector(id, _state);
    public TargetsSelector EnvironmentPlayer() => new EnvironmentPlayerSelector(_state);
    public TargetsSelector CurrentPlayer() => new CurrentPlayerSelector(_state);
    /// <summary>
    /// Gives the first player of the team only. Where a team can have several players and all are
    /// wanted, PlayersByTeam is the one to use.
    /// </summary>
    public TargetsSelector Player(TeamId team) => new FirstPlayerOfTeamSelector(_state, team);
    public TargetsSelector PlayersByTeam(TeamId teamId) => new PlayersByTeamSelector(_state, teamId);
    /// <summary>
    /// Takes the team from the selected entity, so the caller need not know the TeamId when the
    /// ability is written.
    /// </summary>
    public TargetsSelector PlayersByTeam(ITargetsSelector entity) => new PlayersByTeamSelector(_state, entity);

    /// <summary>The player who owned the actor first.</summary>
    public TargetsSelector OriginalOwner(ITargetsSelector actor) => new OriginalOwnerSelector(_state, actor);

    public TargetsSelector TerritoryOwner(ITargetsSelector tile) => new TerritoryOwnerSelector(_state, tile);

    /// <summary>The unit that spawned each unit; with <paramref name="root"/>, the first ancestor instead of the direct parent.</summary>
    public TargetsSelector Parent(ITargetsSelector units, bool root = false) => new ParentSelector(_state, units, root);

    /// <summary>
    /// Goes the opposite way to Parent. It has no counterpart to the root switch.
    /// </summary>
    public TargetsSelector Children(ITargetsSelector parent) => new ChildrenSelector(_state, parent);
    public TargetsSelector Killer(ITargetsSelector units) => new UnitKillerSelector(_state, units);
    /// <summary>
    /// Looks back to the last attack only; UnitsAttackedThisTurn covers the turn and can give
    /// several units.
    /// </summary>
    public TargetsSelector LastUnitAttackedBy(ITargetsSelector attacker) => new LastUnitAttackedBySelector(_state, attacker);
    public TargetsSelector UnitsAttackedThisTurn(ITargetsSelector attacker) => new UnitsAttackedThisTurnSelector(_state, attacker);
    public TargetsSelector ForcedAttackTargets(ITargetsSelector unit) => new UnitForcedAttackTargetsSelector(_state, unit);
    /// <summary>
    /// The false for friendly is what makes this the opponent's machine; the "of" selector only
    /// tells whose opponent is meant.
    /// </summary>
    public TargetsSelector EnemyMachine(ITargetsSelector of) => new MachineFromPlayerSelector(_state, _battleQuery, of, friendly: false);

    // All units of certain kinds
    /// <summary>All living units, including those that can't be targeted.</summary>
    public TargetsSelector AllAliveUnits() => _allAliveUnits;

    /// <summary>
    /// Returns a selector held in a field, as AllAliveUnits does, so callers share one object,
    /// whereas the methods after it create a new selector for each call.
    /// </summary>
    public TargetsSelector CurrentTurnUnits() => _currentTurnUnits;
    public TargetsSelector AllDeadUnits() => new AllDeadUnitsSelector(_state, _battleQuery);
    public TargetsSelector AllUnits() => new AllUnitsSelector(_state, _battleQuery);
    public TargetsSelector AllAliveMachines() => new AllAliveMachinesSelector(_state, _battleQuery);

    /// <summary>The selected units, and the units on selected tiles.</summary>
    /// <param name="unique">Whether each unit is selected once. Otherwise a unit on two of the tiles is selected twice.</param>
    public TargetsSelector Units(ITargetsSelector entities, bool unique, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsOnTilesSelector(_state, entities, unique, selectionType);

    /// <inheritdoc cref="Units(ITargetsSelector, bool, UnitSelectionType)"/>
    public TargetsSelector Units(ITargetsSelector entities, bool unique, bool onlyAlive) => Units(entities, unique, GetDefaultUnitSelectionType(onlyAlive));

    /// <summary>
    /// Translates the short form with a bool for Units and Enemies. With true, units must be alive
    /// and targetable; with false, the dead are let in, but units that can't be targeted are still
    /// left out. To get living units whether or not they can be targeted, pass
    /// UnitSelectionType.OnlyAlive and not a bool.
    /// </summary>
    public UnitSelectionType GetDefaultUnitSelectionType(bool onlyAlive) =>
        onlyAlive ? UnitSelectionType.OnlyAliveAndTargetable : UnitSelectionType.OnlyTargetable;

    /// <summary>
    /// The true is the unique argument, not onlyAlive, since the overload with two bools needs
    /// both. Tiles are replaced by the units on them, so a unit that covers two of the given tiles
    /// comes out once.
    /// </summary>
    public TargetsSelector TargetableUnits(ITargetsSelector entities) => Units(entities, true);
    /// <summary>
    /// Tests nothing but life, so living units that can't be targeted stay in. That is the
    /// difference from TargetableUnits, which also replaces tiles by their units.
    /// </summary>
    public TargetsSelector Alive(ITargetsSelector entities) => Filter(entities, IsAlive(ActiveTarget));
    /// <summary>
    /// A selection made with the default selection type has already lost its dead units, so the
    /// input should come from a method or selection type that keeps them.
    /// </summary>
    public TargetsSelector DeadUnits(ITargetsSelector entities) => new DeadUnitsSelector(_state, entities);

    /// <summary>
    /// The "of" selector only sets the side, and the candidates come from entities. The false asks
    /// UnitsByTeamSelector for the other side; Friends uses the same selector with true.
    /// </summary>
    public TargetsSelector Enemies(
        ITargetsSelector of, ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsByTeamSelector(_state, of, entities, false, selectionType);

    /// <summary>
    /// With onlyAlive false, dead enemies are included, but those that can't be targeted are not;
    /// see GetDefaultUnitSelectionType. Without the third argument, the overload with a selection
    /// type is chosen.
    /// </summary>
    public TargetsSelector Enemies(ITargetsSelector of, ITargetsSelector entities, bool onlyAlive) =>
        Enemies(of, entities, GetDefaultUnitSelectionType(onlyAlive));

    /// <summary>
    /// A unit counts as its own friend here. Callers that don't want it must take it out of the
    /// candidates, as AttackableFriends does with "_allAliveUnits - unit".
    /// </summary>
    public TargetsSelector Friends(
        ITargetsSelector of, ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsByTeamSelector(_state, of, entities, true, selectionType);

    // Kills, and possible targets
    /// <param name="ignoreDeathSource">Abilities and effects whose kills do not count.</param>
    public TargetsSelector WasKilledInMelee(ITargetsSelector deadUnits, AbilityOrEffect[] ignoreDeathSource) =>
        new WasKilledInMeleeSelector(_state, deadUnits, ignoreDeathSource);

    /// <summary>
    /// The result is drawn from units, the possible attackers; target is only what they are checked
    /// against.
    /// </summary>
    public TargetsSelector UnitsWhoCanAttack(ITargetsSelector units, ITargetsSelector target) =>
        new UnitsWhoCanAttackTargetSelector(_state, _battleQuery, units, target);

    public TargetsSelector UnitsFromTargetingOptions(ITargetsSelector unit, TargetingOptions targetingOptions) =>
        new UnitsFromTargetingOptionsSelector(_state, _targetingQuery, unit, targetingOptions);

    /// <inheritdoc cref="ValidNormalAttackTargetsSelector"/>
    public TargetsSelector ValidNormalAttackTargets(
        ITargetsSelector unit, ITargetsSelector unitTile, IAmountFormula? range = null, TargetingRule? ignoreRule = null) =>
        new ValidNormalAttackTargetsSelector(_state, _targetingQuery, _battleQuery, unit, unitTile, range, ignoreRule);

    public TargetsSelector UnitsThatTakenDamageThisTurn(
        ITargetsSelector unit, DamageProfileType damageProfileType, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsThatTakenDamageThisTurnSelector(unit, damageProfileType, _state, selectionType);

    /// <inheritdoc cref="NearestSelector"/>
    public TargetsSelector Nearest(
        ITargetsSelector entities, ITargetsSelector target, ITargetsSelector? pathfindingUnit = null, DistanceType distanceType = DistanceType.Simple,
        IAmountFormula? maxDistance = null) =>
        new NearestSelector(_state, Logger, _battleQuery, entities, target, pathfindingUnit, distanceType, maxDistance);

    /// <summary>The targets that terrain does not hide from the caster.</summary>
    public TargetsSelector Unobscured(ITargetsSelector caster, ITargetsSelector targets) =>
        new UnobscuredEntitiesSelector(_state, _targetingQuery, targets: targets, caster: caster);

    /// <summary>
    /// Narrows in two steps: _allAliveUnits also holds units that can't be targeted, which Enemies
    /// drops through its default selection type, and Attackable then drops the steppable ones.
    /// Terrain and distance play no part; NearestAttackableEnemies adds those by wrapping this
    /// selection in Unobscured and Nearest.
    /// </summary>
    public TargetsSelector AttackableEnemies(ITargetsSelector unit) => Attackable(Enemies(unit, _allAliveUnits));

    /// <summary>The unit's friends that can be attacked, without the unit itself.</summary>
    public TargetsSelector AttackableFriends(ITargetsSelector unit) => Attackable(Friends(unit, _allAliveUnits - unit));

    /// <summary>The nearest enemies that the unit can see.</summary>
    public TargetsSelector NearestAttackableEnemies(
        ITargetsSelector unit, DistanceType distanceType = DistanceType.Simple, IAmountFormula? maxDistance = null) =>
        NearestAttackableEnemies(unit, unit, distanceType, maxDistance);

    /// <summary>The nearest enemies that are visible from the tiles.</summary>
    public TargetsSelector NearestAttackableEnemies(
        ITargetsSelector unit, ITargetsSelector unitTiles, DistanceType distanceType = DistanceType.Simple, IAmountFormula? maxDistance = null) =>
        Nearest(Unobscured(unitTiles, AttackableEnemies(unit)), unitTiles, unit, distanceType, maxDistance);

    // Units by their properties
    public TargetsSelector UnitsWithTrait(
        ITargetsSelector entities, UnitTrait trait, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithTraitSelector(_state, entities, trait, true, selectionType);

    /// <summary>
    /// Not the full complement of UnitsWithTrait. The selection type applies to both, so with the
    /// default a dead unit is in neither result, whether or not it has the trait.
    /// </summary>
    public TargetsSelector UnitsWithoutTrait(
        ITargetsSelector entities, UnitTrait trait, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithTraitSelector(_state, entities, trait, false, selectionType);

    /// <summary>The units that have all of the traits.</summary>
    public TargetsSelector UnitsWithTraits(
        TargetsSelector entities, ICollection<UnitTrait> traits, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        // Starts from the full selection, so an empty collection of traits returns entities
        // unchanged. In that case the selection type is not applied either, and dead units or
        // tiles in the input stay.
        var units = entities;
        // Each trait is tested against the original entities, and & keeps only what passes every
        // test. Two traits A and B give (entities & with A) & with B. The loop runs over traits
        // while the selector is being built, not over units.
        foreach (var trait in traits) units &= UnitsWithTrait(entities, trait, selectionType);
        return units;
    }

    /// <summary>The units that have none of the traits.</summary>
    public TargetsSelector UnitsWithoutTraits(
        TargetsSelector entities, ICollection<UnitTrait> traits, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    {
        // As in UnitsWithTraits, no traits means that the input comes back as it is, without a
        // check of the selection type.
        var units = entities;
        // The parts must be intersected, not added. A unit that has Object but not Steppable
        // passes the test for Steppable and fails the one for Object; a union would let it
        // through.
        foreach (var trait in traits) units &= UnitsWithoutTrait(entities, trait, selectionType);
        return units;
    }

    /// <summary>
    /// Uses the default selection type, so the units are alive and targetable too. No other trait
    /// is looked at: a hero that is neither steppable nor an object counts as normal.
    /// </summary>
    public TargetsSelector NormalUnits(TargetsSelector entities) => NonSteppableOrObjectUnits(entities);

    /// <summary>
    /// Having either of the two traits is enough to be left out. A further trait added to this list
    /// changes NormalUnits as well.
    /// </summary>
    public TargetsSelector NonSteppableOrObjectUnits(
        TargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        UnitsWithoutTraits(entities, [UnitTrait.Steppable, UnitTrait.Object], selectionType);

    /// <summary>
    /// A hero is recognised by its trait alone, so this follows the same rules as UnitsWithTrait.
    /// </summary>
    public TargetsSelector HeroUnits(TargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        UnitsWithTrait(entities, UnitTrait.Hero, selectionType);

    /// <summary>
    /// Uses a selector of its own and not a test for one trait, so the rule for what is mechanical
    /// belongs in MechanicalUnitsSelector.
    /// </summary>
    public TargetsSelector MechanicalUnits(ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new MechanicalUnitsSelector(_state, entities, selectionType);

    /// <summary>
    /// Excludes only invincible units. Steppable ones stay in, so this neither includes nor
    /// replaces Attackable; a selection that needs both rules must apply both methods.
    /// </summary>
    public TargetsSelector Damageable(ITargetsSelector entities) => UnitsWithoutTrait(entities, UnitTrait.Invincible);

    /// <summary>
    /// Means no more than "not steppable". Invincible units stay in, and side, range and line of
    /// sight are not checked, which is why AttackableEnemies selects the side first.
    /// </summary>
    public TargetsSelector Attackable(ITargetsSelector entities, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        UnitsWithoutTrait(entities, UnitTrait.Steppable, selectionType);

    /// <summary>
    /// The true asks for units that have the flag. UnitsWithoutFlag uses the same selector with
    /// false, so a change in UnitsWithFlagSelector affects both.
    /// </summary>
    public TargetsSelector UnitsWithFlag(
        ITargetsSelector entities, UnitFlag flag, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithFlagSelector(_state, entities, flag, true, unitSelectionType);

    /// <summary>
    /// The selection type applies here too, so by default a dead unit without the flag is not
    /// selected.
    /// </summary>
    public TargetsSelector UnitsWithoutFlag(
        ITargetsSelector entities, UnitFlag flag, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithFlagSelector(_state, entities, flag, false, unitSelectionType);

    /// <summary>
    /// The scope defaults to HealScope.Unit, and there is no selection type to choose. The selector
    /// gets _attackQuery in addition to the state, as the one for repairs does.
    /// </summary>
    public TargetsSelector Healable(ITargetsSelector entities, HealScope scope = HealScope.Unit) =>
        new HealableUnitsSelector(_state, _attackQuery, entities, scope);

    /// <summary>
    /// Unlike in Healable, the scope must be given, so callers have to decide it. The parameter
    /// unitsToTarget plays the part that selectionType has in other methods.
    /// </summary>
    public TargetsSelector Repairable(
        ITargetsSelector entities, HealScope scope, UnitSelectionType unitsToTarget = UnitSelectionType.OnlyAliveAndTargetable) =>
        new RepairableUnitsSelector(_state, _attackQuery, entities, scope, unitsToTarget);

    public TargetsSelector UnitsWithUsedAbility(ITargetsSelector entities) => new UnitsWithActiveAbilityUsedSelector(_state, entities);

    /// <summary>
    /// The true keeps the members of the faction. The id may be null and is passed on like that,
    /// without a default.
    /// </summary>
    public TargetsSelector UnitsFromFaction(
        ITargetsSelector entities, string? factionId, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsFromFactionSelector(_state, entities, factionId, true, unitSelectionType);

    /// <summary>
    /// The name of the enum member serves as the faction id. Renaming a member of UnitFaction
    /// therefore changes the id that is compared, and the two must stay in step.
    /// </summary>
    public TargetsSelector UnitsFromFaction(
        ITargetsSelector entities, UnitFaction faction, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        UnitsFromFaction(entities, faction.ToString(), unitSelectionType);

    /// <summary>All entities except units of the faction. Tiles and dead units stay.</summary>
    public TargetsSelector UnitsNotFromFaction(
        TargetsSelector entities, UnitFaction faction, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        entities - UnitsFromFaction(entities, faction, unitSelectionType);

    /// <summary>
    /// Names a fixed team. For a side relative to some entity, such as the caster, use Friends or
    /// Enemies.
    /// </summary>
    public TargetsSelector UnitsFromTeam(
        ITargetsSelector entities, TeamId team, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsFromTeamSelector(_state, entities, team, selectionType);

    /// <summary>
    /// Narrower than a selection by team where several players are on the same team, because it
    /// compares with the selected player.
    /// </summary>
    public TargetsSelector UnitsFromPlayer(
        ITargetsSelector entities, ITargetsSelector player, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsFromPlayerSelector(_state, entities, player, selectionType);

    /// <summary>
    /// A weapon counts as ranged from a range of 2, with no upper limit: one that reaches only 1
    /// tile does not qualify, one that reaches 2 does.
    /// </summary>
    public TargetsSelector UnitsWithRangedWeapons(ITargetsSelector entities) => new UnitsWithWeaponsSelector(_state, entities, minRange: 2, maxRange: null);
    public TargetsSelector UnitsWithoutRangedWeapons(ITargetsSelector entities) => new UnitsWithoutWeaponsSelector(_state, entities);

    /// <summary>The units with the id, whatever their level.</summary>
    public TargetsSelector UnitsWithId(
        ITargetsSelector entities, string unitId, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new UnitsWithIdSelector(_state, entities, new DirectStringFormula(unitId), selectionType);

    /// <summary>The units with any of the ids, in the order of the ids.</summary>
    public TargetsSelector UnitsWithIds(TargetsSelector selector, IEnumerable<string> unitIds)
    {
        // The empty start matters: without any ids the result is empty, where UnitsWithTraits
        // without traits returns its whole input.
        var units = Null();
        // Adding the parts one after another gives the order of the ids: for "b" and "a", the
        // units with "b" come first. Each part uses the default selection type, so dead units are
        // dropped. The ids are read now, so later changes to the collection have no effect on the
        // selector.
        foreach (var unitId in unitIds) units += UnitsWithId(selector, unitId);
        return units;
    }

    /// <summary>
    /// Searches all living units and not a given selection. For that reason a selection type that
    /// allows dead units still finds none. The default is OnlyAlive, so that units that can't be
    /// targeted are found as well, in contrast to most methods here.
    /// </summary>
    public TargetsSelector UnitsWithVisualId(IStringFormula unitId, UnitSelectionType selectionType = UnitSelectionType.OnlyAlive) =>
        new UnitsWithVisualIdSelector(_state, _allAliveUnits, unitId, selectionType);

    /// <summary>
    /// Reads the visual id from the unit through a formula. The unit shares that id with itself, so
    /// if it is alive it is part of the result under the default selection type; subtract it where
    /// only the others are wanted.
    /// </summary>
    public TargetsSelector UnitsWithSameVisualId(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAlive) =>
        UnitsWithVisualId(VisualUnitIdFromUnit(unit), selectionType);

    public TargetsSelector UnitsWithAffinity(ITargetsSelector entities, UnitAffinity affinity) => new UnitsWithAffinitySelector(_state, entities, affinity);

    public TargetsSelector UnitsWithAffinities(ITargetsSelector entities, List<UnitAffinity> affinities) =>
        new UnitsWithAffinitySelector(_state, entities, affinities);

    /// <inheritdoc cref="UnitsWithShieldSelector"/>
    public TargetsSelector UnitsWithShield(ITargetsSelector entities, bool? friendly = null, TriggeredAbilityType? source = null) =>
        new UnitsWithShieldSelector(_state, entities, friendly, source);

    public TargetsSelector UnitsWithStatBiggerThan(ITargetsSelector entities, StatType statType, StatPart statPart, IAmountFormula amount) =>
        new UnitsWithStatBiggerThanSelector(_state, entities, statType, statPart, amount);

    public TargetsSelector UnitsWithTriggeredAbility(ITargetsSelector entities, TriggeredAbilityType triggeredAbilityType) =>
        new UnitsWithTriggeredAbilitySelector(_state, entities, triggeredAbilityType);

    /// <summary>
    /// The selector also gets _effectsDatabase, in addition to the state, because it goes by the
    /// class of an effect, UnitEffectType.Negative, and not by a list of effect types given by the
    /// caller.
    /// </summary>
    public TargetsSelector UnitsWithNegativeEffects(ITargetsSelector entities) =>
        new UnitsWithEffectsOfTypeSelector(_state, _effectsDatabase, entities, UnitEffectType.Negative);

    // Effects and their entities. An entity has an effect if it owns it or is affected by it.
    public TargetsSelector EntitiesOnTilesWithEffect(ITargetsSelector entities, EffectType effectType) =>
        Filter(entities, HasEffect(Tiles(ActiveTarget), effectType));

    /// <summary>
    /// Looks at the tiles under each entity, not at effects on the entity itself. Its condition is
    /// the negation of the one in EntitiesOnTilesWithEffect, so for the same input each entity
    /// falls into exactly one of the two results.
    /// </summary>
    public TargetsSelector EntitiesOnTilesWithoutEffect(ITargetsSelector entities, EffectType effectType) =>
        Filter(entities, !HasEffect(Tiles(ActiveTarget), effectType));

    /// <summary>The entities that have any of the effects.</summary>
    public TargetsSelector EntitiesWithEffects(ITargetsSelector entities, EffectType[] effectTypes) =>
        new EntitiesWithEffectsSelector(_state, _effectsQuery, entities, effectTypes);

    /// <summary>The entities that have none of the effects.</summary>
    public TargetsSelector EntitiesWithoutEffects(ITargetsSelector entities, EffectType[] effectTypes) =>
        new EntitiesWithoutEffectsSelector(_state, _effectsQuery, entities, effectTypes);

    /// <summary>The entities that none of the effects affects, even if they own one.</summary>
    public TargetsSelector EntitiesIsNotTargetOfEffect(ITargetsSelector entities, EffectType[] effectTypes) =>
        new EntitiesIsNotTargetOfEffectSelector(_state, _effectsQuery, entities, effectTypes);

    /// <summary>The first effect of the type that each of the entities owns.</summary>
    public TargetsSelector EffectFromOwner(ITargetsSelector effectTarget, EffectType effectType) =>
        new EffectWithTypeSelector(_state, effectTarget, effectType);

    /// <summary>The effects of the type that were added by an ability or effect of the entity.</summary>
    public TargetsSelector EffectsFromUnitSource(ITargetsSelector effectTarget, EffectType effectType) =>
        new EffectsFromUnitSourceSelector(_state, effectTarget, effectType);

    /// <summary>
    /// Leads from an effect back to its source. For effects that were added with a null source,
    /// this is the target itself, as AddEffect describes.
    /// </summary>
    public TargetsSelector EffectSource(ITargetsSelector effects) => new EffectSourceSelector(_state, effects);
    /// <summary>
    /// The entity that the effect acts on, which need not be the one that owns it; OwnerOfEffect
    /// gives the latter.
    /// </summary>
    public TargetsSelector EffectTarget(ITargetsSelector effects) => new EffectTargetSelector(_state, effects);
    /// <summary>
    /// The way back from EffectFromOwner, from an effect to the entity that holds it.
    /// </summary>
    public TargetsSelector OwnerOfEffect(ITargetsSelector effects) => new OwnerOfEffectSelector(_state, effects);

    /// <summary>The effects that bond the entities to the other entity.</summary>
    public TargetsSelector BondEffects(
        ITargetsSelector entities, EffectType effectType, ITargetsSelector bondedEntity,
        UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new BondEffectSelector(_state, entities, effectType, bondedEntity, selectionType);

    /// <summary>The entity at the other end of the bond.</summary>
    public TargetsSelector BondedEntityFromEffect(ITargetsSelector effect) => new SelectBondedEntityFromEffectSelector(_state, effect);

    /// <summary>The units that enhancements of the environment strengthen.</summary>
    public TargetsSelector EnhancementTarget(ITargetsSelector entities) => new EnhancementTargetSelector(_state, entities);

    // Picking from selections
    public TargetsSelector First(ITargetsSelector entities, IAmountFormula amount) => new PickFirstNSelector(_state, entities, amount);
    /// <summary>
    /// The amount has no default, unlike in Last. What comes first depends on the order of the
    /// input, so sort before picking: First(SortByFormula(units, formula), 1) is the unit with the
    /// greatest amount.
    /// </summary>
    public TargetsSelector First(ITargetsSelector entities, int amount) => First(entities, Direct(amount));
    /// <summary>
    /// Counts from the end of the input, so its result depends on a preceding sort just as that of
    /// First does.
    /// </summary>
    public TargetsSelector Last(ITargetsSelector entities, IAmountFormula amount) => new PickLastNSelector(_state, entities, amount);
    /// <summary>
    /// Without an amount, this picks a single entity. After SortByFormula in its default order,
    /// that is the one with the smallest amount.
    /// </summary>
    public TargetsSelector Last(ITargetsSelector entities, int amount = 1) => Last(entities, Direct(amount));

    /// <param name="index">The index, from 0.</param>
    public TargetsSelector AtIndex(ITargetsSelector entities, int index) => new PickAtIndexSelector(_state, entities, index);

    /// <summary>The selection with the most entities.</summary>
    public TargetsSelector MaxLength(List<ITargetsSelector> entities) => new MaxLengthSelector(entities, _state);

    /// <summary>For each selected entity, the entity before it in the list of all.</summary>
    public TargetsSelector EntityBefore(ITargetsSelector allEntities, ITargetsSelector selectedEntities) =>
        new EntityBeforeSelector(_state, allEntities, selectedEntities);

    /// <summary>
    /// Caps how often the same unit may occur, without removing repetition altogether. With a limit
    /// of 2, a selection of A, A, A, B keeps A twice and B once.
    /// </summary>
    public TargetsSelector LimitUnitDuplications(ITargetsSelector entities, int maxDuplicatesAllowed) =>
        new UnitDuplicationLimitSelector(_state, entities, maxDuplicatesAllowed);

    /// <summary>Repeats each entity several times in a row.</summary>
    public TargetsSelector Duplicate(ITargetsSelector entities, IAmountFormula times) => new DuplicateSelector(_state, entities, times);

    /// <summary>
    /// Reduces repeated entities to one each, so A, A, B becomes A, B. Useful after Units with
    /// unique set to false or after Duplicate, when an entity must be handled only once.
    /// </summary>
    public TargetsSelector Unique(ITargetsSelector entities) => new UniqueEntitiesSelector(_state, entities);

    /// <inheritdoc cref="PickRandomAmountSelector"/>
    public TargetsSelector PickRandomly(
        ITargetsSelector entities, IAmountFormula amount, bool allowDuplicates = false, int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false) =>
        new PickRandomAmountSelector(_state, entities, amount, _random, allowDuplicates, maxDuplicatesAllowed, includeTaunt);

    /// <inheritdoc cref="PickRandomAmountSelector"/>
    public TargetsSelector PickRandomly(
        ITargetsSelector entities, int amount, bool allowDuplicates = false, int maxDuplicatesAllowed = int.MaxValue, bool includeTaunt = false) =>
        new PickRandomAmountSelector(_state, entities, amount, _random, allowDuplicates, maxDuplicatesAllowed, includeTaunt);

    /// <summary>All entities in random order, with one draw for each.</summary>
    public TargetsSelector Randomize(ITargetsSelector entities) => PickRandomly(entities, int.MaxValue);

    /// <summary>A random part of the entities, with one draw for each.</summary>
    public TargetsSelector PickRandomAmount(ITargetsSelector entities) => new PickRandomSelector(_state, entities, _random);

    // Sorting. Each entity is the active target in the formulas.
    public TargetsSelector SortByDistance(ITargetsSelector entities, ITargetsSelector originSelector) =>
        new SortByDistanceSelector(entities, originSelector, _state);

    /// <summary>Sorts by the distance to the nearest tile of the origin.</summary>
    public TargetsSelector SortByMinDistance(ITargetsSelector entities, ITargetsSelector originSelector) =>
        new SortByMinDistanceSelector(entities, originSelector, _state);

    /// <inheritdoc cref="SortByRowSelector"/>
    public TargetsSelector SortByRow(
        ITargetsSelector tiles, bool sameColumnIsRandom = false, IAmountFormula? additionalSorting = null, bool ascending = false) =>
        new SortByRowSelector(tiles, _state, _random, sameColumnIsRandom, additionalSorting, ascending);

    /// <summary>Sorts by the formula, the greatest amount first unless <paramref name="ascending"/> is set.</summary>
    public TargetsSelector SortByFormula(ITargetsSelector entities, IAmountFormula formula, bool ascending = false) =>
        new SortByFormulaSelector(entities, formula, _state, ascending);

    /// <summary>
    /// Turns the given order around and compares nothing, so it only makes sense on input that is
    /// already in order. Entities that were equal in the earlier sort change places too, and A, B,
    /// C becomes C, B, A.
    /// </summary>
    public TargetsSelector SortReverse(ITargetsSelector selector) => new SortReverseSelector(selector, _state);

    /// <inheritdoc cref="KalnBattle.SortTargetsByDamagePredictionSelector"/>
    public TargetsSelector SortTargetsByDamagePredictionSelector(
        ITargetsSelector attacker, ITargetsSelector units, IAbilityTypeSelector ability, IAmountFormula damage, IAmountFormula hits,
        IDamageProfileSelector damageProfileType, UnitSelectionType attackerSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new SortTargetsByDamagePredictionSelector(
            attacker, units, ability, damage, damageProfileType, hits, attackerSelectionType, _battleQuery, _state);

    /// <inheritdoc cref="KalnBattle.SortAttackersByDamagePredictionSelector"/>
    public TargetsSelector SortAttackersByDamagePredictionSelector(
        ITargetsSelector attackers, ITargetsSelector target, IAbilityTypeSelector ability, IAmountFormula damage, IAmountFormula hits,
        IDamageProfileSelector damageProfileType) =>
        new SortAttackersByDamagePredictionSelector(attackers, target, ability, damage, damageProfileType, hits, _battleQuery, _state);

    /// <inheritdoc cref="SortTilesByUtilitySelector"/>
    public TargetsSelector SortTilesByUtility(
        ITargetsSelector tiles, ITargetsSelector unit, UtilityDefinition utilityDefinition, ITargetsSelector? parent = null) =>
        new SortTilesByUtilitySelector(tiles, unit, utilityDefinition, parent, _state, _utilitiesDatabase);

    /// <inheritdoc cref="SortTilesByUtilitySelector"/>
    public TargetsSelector SortTilesByUtility(ITargetsSelector tiles, ITargetsSelector unit, UtilityType utilityType, ITargetsSelector? parent = null) =>
        SortTilesByUtility(tiles, unit, new UtilityDefinition(utilityType), parent);

    /// <summary>Sorts tiles for a unit that the parent is about to spawn.</summary>
    public TargetsSelector SortTilesByUtilityForSummon(ITargetsSelector tiles, UtilityType utilityType, ITargetsSelector parent) =>
        SortTilesByUtility(tiles, Entity(null), utilityType, parent);

    /// <inheritdoc cref="SortTilesByUtilityForSummon(ITargetsSelector, UtilityType, ITargetsSelector)"/>
    public TargetsSelector SortTilesByUtilityForSummon(ITargetsSelector tiles, UtilityDefinition utilityDefinition, ITargetsSelector parent) =>
        SortTilesByUtility(tiles, Entity(null), utilityDefinition, parent);

    /// <inheritdoc cref="SortUnitsByDamageUtilitySelector"/>
    public TargetsSelector SortUnitsByDamageUtility(
        ITargetsSelector targets, ITargetsSelector caster, IAbilityTypeSelector ability, UtilityDefinition utilityDefinition, IAmountFormula damage,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        new SortUnitsByDamageUtilitySelector(
            targets, caster, ability, utilityDefinition, damage, _state, _utilitiesDatabase, _battleQuery, unitSelectionType);

    /// <inheritdoc cref="SortUnitsByDamageUtilitySelector"/>
    public TargetsSelector SortUnitsByDamageUtility(
        ITargetsSelector targets, ITargetsSelector caster, ActiveAbilityType ability, UtilityDefinition utilityDefinition, IAmountFormula damage,
        UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SortUnitsByDamageUtility(targets, caster, Direct((AbilityOrEffect)ability), utilityDefinition, damage, unitSelectionType);

    /// <summary>Sorts the targets by the computer player's preference for hitting them with the current ability.</summary>
    public TargetsSelector SortUnitsByDamageUtility(
        ITargetsSelector targets, IAmountFormula damage, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        SortUnitsByDamageUtility(targets, Caster, CurrentAbility, new UtilityDefinition(UtilityType.Damage), damage, unitSelectionType);

    // Filters and caches
    /// <summary>The entities that meet the condition, each as the active target.</summary>
    public TargetsSelector Filter(ITargetsSelector entities, IAbilityTrigger filter) => new FromTriggerSelector(_state, entities, filter);

    /// <inheritdoc cref="Filter"/>
    public TargetsSelector FromTrigger(ITargetsSelector entities, IAbilityTrigger trigger) => Filter(entities, trigger);

    /// <summary>
    /// The condition chooses between two whole selections. To test entity by entity and keep those
    /// that pass, use Filter, which makes each one the ActiveTarget in turn.
    /// </summary>
    public TargetsSelector If(IAbilityTrigger abilityTrigger, ITargetsSelector selectorTrue, ITargetsSelector selectorFalse) =>
        new ConditionalSelector(_state, abilityTrigger, selectorTrue, selectorFalse);

    /// <summary>
    /// Another name for If with the same result. The method has the same name as the selector
    /// class, but "new ConditionalSelector" in If still means the class, because new expects a
    /// type.
    /// </summary>
    public TargetsSelector ConditionalSelector(IAbilityTrigger abilityTrigger, ITargetsSelector selectorTrue, ITargetsSelector selectorFalse) =>
        If(abilityTrigger, selectorTrue, selectorFalse);

    /// <inheritdoc cref="CacheSelector"/>
    public TargetsSelector Cache(ITargetsSelector entities, bool matchAbilityEntities = true) => new CacheSelector(_state, entities, matchAbilityEntities);

    // Ids of units
    public IStringFormula UnitIdFromUnit(ITargetsSelector unit) => new UnitIdFormula(unit);
    /// <summary>
    /// Gives the visual id of the unit, which UnitsWithSameVisualId compares, and not the id from
    /// UnitIdFromUnit.
    /// </summary>
    public IStringFormula VisualUnitIdFromUnit(ITargetsSelector unit) => new VisualUnitIdFormula(unit);

    /// <summary>The unit id with the level of another unit.</summary>
    public IStringFormula UnitIdWithLevelFromUnit(string baseUnitId, ITargetsSelector levelProviderUnit) =>
        new UnitIdWithLevelStringFormula(baseUnitId, levelProviderUnit);

    /// <summary>
    /// Starts from an id and not from a unit, so no unit has to be selected. It therefore needs
    /// _battleQuery, which the formula that starts from a unit does without.
    /// </summary>
    public IStringFormula VisualUnitIdFromUnitId(IStringFormula unitId) => new UnitVisualIdFromUnitId(_battleQuery, unitId);
}
