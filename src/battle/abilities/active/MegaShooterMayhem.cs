/*
 * Attacks the target, fills the tiles around it with new units, and then attacks the other enemies
 * beside it. The three parts are separate Execute calls in that order, with both damage formulas
 * built before the first.
 */
namespace KalnBattle;

/// <summary>Spawns units on all free tiles around the target, and then hits the enemies there.</summary>
public sealed class MegaShooterMayhemAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The main target is taken out, so it is not hit a second time by the lesser attack.
    /// </summary>
    public TargetsSelector AdjacentTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.TargetTiles, unique: true)) - DSL.Target;
    public IAmountFormula TargetDamage(IEntity owner, AbilityState abilityState) => WithModification(MinMaxDamageAverage(abilityState), owner);
    public IAmountFormula AdjacentTargetsDamage(IEntity owner, AbilityState abilityState) => WithModification(MinMaxAdjacentDamageAverage(abilityState), owner);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var (damage, lesserDamage) = (TargetDamage(entities.Owner, abilityState), AdjacentTargetsDamage(entities.Owner, abilityState));
        Execute(DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, damage, AbilityType), entities);
        // Tiles held by a steppable unit count as free too. The new units get their passive level
        // from this ability's state.
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), Config.GetStringConstant(Const.unitToSpawn),
                new() { OverrideStats = [.. PassiveLevel(abilityState)] }),
            entities);
        Execute(DSL.AttackWithAttackDamage(DSL.Owner, AdjacentTargets(), lesserDamage, AbilityType), entities);
    }

    /// <summary>
    /// Adds the owner's bonus as a flat amount, not a percentage: an average of 40 with a bonus of
    /// 10 gives 50. The bonus is read when the formula is built.
    /// </summary>
    private IAmountFormula WithModification(IAmountFormula damage, IEntity owner) => DSL.Sum(damage, DSL.Get(owner.GetAbilityStatModification(Var.extraDmg)));
}
