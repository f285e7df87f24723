/*
 * Builds the abilities that spawn units or objects, with stats taken from the config or from the
 * caster. Each class hands its targeting rules and attack type to its base constructor. It then
 * either runs its steps itself through Execute, in ExecuteBehaviour, or returns a single behaviour
 * from CreateBehaviour. Selectors and formulas only describe what to look up and are resolved when
 * a behaviour runs, so a later step can find a unit that an earlier one has placed. The order of
 * the steps matters for that reason.
 */
namespace KalnBattle;

// Abilities that put units and things onto the board.

/// <summary>A shade steps up to the target and attacks it in the caster's place.</summary>
public sealed class ShadeAttack_AttackAbility() : ANormalAttackAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetHasFreeAdjacentTile), AbilityAttackType.Others)
{
    /// <summary>
    /// PredictAttack passes this on as the damage of the strike. The spawned shade itself starts
    /// with Var.summonDmg as its initial attack.
    /// </summary>
    public IAmountFormula AttackAmount() => DSL.StatAmount(DSL.Caster, StatType.Attack);

    /// <summary>Where the shade would stand, if there is room.</summary>
    public IEntity? PickTile(IEntity caster, IEntity target)
    {
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Get(target)));
        // The free neighbours are ranked by tile utility for the caster and cut down to one, so
        // the result is null when there are none. An empty argument is enough for SelectTile,
        // because both units are already bound through DSL.Get and nothing here refers to
        // DSL.Caster or DSL.Target.
        return DSL.First(DSL.SortTilesByUtility(free, DSL.Get(caster), UtilityType.Tile), 1).SelectTile(new());
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The tile is settled once, before anything is spawned, so that the shade and the darkness
        // end up in the same place. Without a tile the ability does nothing at all.
        if (PickTile(entities.Caster, entities.Target) is not { } tile) return;
        // Maximum and current health both come from Var.summonHp, so the shade arrives undamaged.
        var stats = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState), Stat(StatType.Health, StatPart.Maximum, Var.summonHp, abilityState),
                Stat(StatType.Health, StatPart.Current, Var.summonHp, abilityState),
            ],
        };
        // The spawned units are read from the result of the call. A null list counts as empty
        // further down, in which case the tile still gets its darkness but no attack follows.
        var arrived = Execute(DSL.Spawn(DSL.Caster, DSL.Get(tile), Config.GetStringConstant(Const.unitToSpawn), stats), entities).SpawnedUnits;
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(tile)), entities);
        foreach (var unit in arrived ?? [])
        {
            var shade = DSL.Get(unit);
            // Both effects have to be on the shade before it attacks, since UseNormalAttack runs
            // at once and would otherwise strike without them.
            Execute(DSL.AddEffect(EffectType.ShadeAttack_InitialDmg, AbilityStateReference, shade), entities);
            Execute(DSL.AddEffect(EffectType.ShadeAttack_ResetInitialDmg, AbilityStateReference, shade), entities);
            Execute(DSL.UseNormalAttack(shade, DSL.Target, AbilityType), entities);
        }
    }

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        // The shade strikes in melee, whatever the caster does.
        var unit = entities.Caster.GetComponent<UnitComponent>();
        // The prediction is made with the caster standing in for the shade, so the caster loses
        // its Ranged trait for the duration. A new list is assigned instead of editing the present
        // one, which keeps the old list intact for the finally block. That block also runs after
        // the return and after an exception, so the change cannot outlive this method.
        var traits = unit.Traits;
        unit.Traits = [.. traits.Where(trait => trait != UnitTrait.Ranged)];
        try
        {
            // The tile comes from the same PickTile that ExecuteBehaviour uses, here evaluated
            // inside a simulation at the caster's position. If there is no tile, the prediction
            // has an empty list of scenarios.
            var tile = OperationProcessor.SimulateEffects(entities.Caster, entities.CasterPosition, () => PickTile(entities.Caster, entities.Target));
            return tile == null
                ? new() { BlockScenarios = [] }
                : BattleQuery.GetAttackPrediction(
                    entities.Caster, entities.Target, tile, AbilityType, () => AttackAmount().Calculate(entities), static () => 1, bypassArmor);
        }
        finally
        {
            unit.Traits = traits;
        }
    }
}

/// <summary>The other half has all the health and armour that the caster has lost.</summary>
public sealed class SplitInTwoAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.CasterHasFreeAdjacentTile
        | TargetingRule.AddCasterIfAtLeastOneFreeTileInRange),
    AbilityAttackType.Others)
{
    public TargetsSelector FreeAdjacentTiles() => DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Caster));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // The stats are formulas over the caster and not config variables, so the level of the
        // ability has no influence on them.
        return DSL.Spawn(DSL.Caster, DSL.PickRandomly(FreeAdjacentTiles(), 1), Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStatsFormulas =
            [
                FromCaster(StatType.Health, StatPart.Current, StatPart.Missing), FromCaster(StatType.Health, StatPart.Maximum, StatPart.Maximum),
                FromCaster(StatType.Armor, StatPart.Current, StatPart.Missing), FromCaster(StatType.Armor, StatPart.Maximum, StatPart.Maximum),
                FromCaster(StatType.Attack, StatPart.Initial, StatPart.Initial),
            ],
        });

        // Sets one part of a stat on the new unit from a part of the same stat of the caster. If
        // the caster has 30 of 100 health, Missing gives 70 and Maximum gives 100, so the new unit
        // starts with 70 of 100.
        StatModifierFormula FromCaster(StatType stat, StatPart part, StatPart castersPart) => new(stat, part, DSL.StatAmount(DSL.Caster, stat, castersPart));
    }
}

/// <summary>An elemental, bound to the caster.</summary>
public sealed class SummonIceElementalAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.True,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.TargetIsNotSteppable),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Passed to AddBondEffect as the turn count of the bond.
    /// </summary>
    public const int TURNS_OF_BOND_EFFECT = 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var summon = DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.hp, abilityState),
            ],
        });
        // The bond finds the elemental as the last child of the owner, which relies on the spawn
        // adding it at the end of the children. It must therefore run after the spawn and before
        // anything else is added to the owner. Run earlier, it would pick an older child or none.
        var bond = DSL.AddBondEffect(
            EffectType.IceElementalBond, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.Last(DSL.Children(DSL.Owner)), DSL.Direct(TURNS_OF_BOND_EFFECT));
        DSL.AtomicGroup(GroupType.SummonIceElemental_Spawn, () =>
        {
            Execute(summon, entities);
            Execute(bond, entities);
        });
    }
}

/// <summary>Drops crates: one where it is told to, and those that the caster has gained around it.</summary>
public sealed class SupplyDropAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// The amount comes from a modification of this ability on the owner. With a value of 2, up to
    /// three crates fall: one on the target and two beside it. With 0, only the target tile gets
    /// one.
    /// </summary>
    public IAmountFormula GetAmountToAdditionallySpawn() => DSL.AbilityModification(DSL.Owner, Var.extraSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles));
        Execute(Drop(DSL.Target) + Drop(DSL.PickRandomly(free, GetAmountToAdditionallySpawn())), entities);

        // Both drops share this spawn, so the crates differ only in where they land.
        AbilityBehaviour Drop(TargetsSelector tiles) =>
            DSL.Spawn(DSL.Caster, tiles, Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] });
    }
}

/// <summary>Grows toadstools all around the target, and vines under it. They belong to nobody.</summary>
public sealed class ToadStoolAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var toadstool = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Maximum, Var.objectHp, abilityState), Stat(StatType.Health, StatPart.Current, Var.objectHp, abilityState),
                .. PassiveLevel(abilityState), .. ActiveLevel(abilityState),
            ],
        };
        // Nothing limits the number here: each free tile beside the target gets a toadstool, so a
        // target with four free neighbours is given four.
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target));
        // The environment player is the spawner in place of the caster, which keeps the toadstools
        // off the caster's side.
        Execute(DSL.Spawn(DSL.EnvironmentPlayer(), free, Config.GetStringConstant(Const.unitToSpawn), toadstool), entities);
        Execute(DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.ThornyVines, target: DSL.Target), entities);
    }
}

/// <summary>
/// Spawns a unit that has an initial attack of 0 on the chosen free tile. Var.objectHp sets both
/// its maximum and its current health, so it starts undamaged, and its passive level is taken from
/// the ability state.
/// </summary>
public sealed class TreeAncientAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                new(StatType.Attack, StatPart.Initial, 0), Stat(StatType.Health, StatPart.Maximum, Var.objectHp, abilityState),
                Stat(StatType.Health, StatPart.Current, Var.objectHp, abilityState), .. PassiveLevel(abilityState),
            ],
        });
}

/// <summary>A machine that fires at once, and attacks the target if it is still there.</summary>
public sealed class UnleashGrindomatAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var unitId = Config.GetStringConstant(Const.unitToSpawn);
        var free = DSL.Walkable(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)));
        // A free tile next to both the target and the caster comes first in the sum, and a free
        // tile anywhere beside the target is the fallback, used when the first pick is empty. The
        // cache is essential: the pick is random, and without it the spawn and the search for the
        // machine could end up on different tiles.
        var tile = DSL.Cache(DSL.First(DSL.PickRandomly(free & DSL.AdjacentTiles(DSL.Caster), 1) + DSL.PickRandomly(free, 1), 1));
        // The tile may also hold a steppable unit, so the machine is singled out by its unit id.
        // The selector is first needed after the spawn, when the machine is there to be found.
        var machine = DSL.Cache(DSL.UnitsWithId(DSL.Units(tile, unique: true), unitId));
        var stats = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                Stat(StatType.Armor, StatPart.Initial, Var.summonArmor, abilityState), .. PassiveLevel(abilityState),
            ],
        };
        // The spawn has to lead, because both other steps act through the machine selector, which
        // has nothing to select until then.
        Execute(
            DSL.Spawn(DSL.Owner, tile, unitId, stats) & DSL.TriggerAbility(machine, TriggeredAbilityType.Zinger)
            & DSL.PerformAIAttackFromCurrentPosition(machine),
            entities);
    }
}
