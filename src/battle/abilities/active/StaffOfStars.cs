/*
 * Strikes the target and its neighbours in one atomic group, each side with its own damage
 * formula. The two formula methods take isPrediction, and ExecuteBehaviour passes false.
 */
namespace KalnBattle;

/// <summary>Also hits the enemies next to the target, with another damage.</summary>
public sealed class StaffOfStarsAbility() : AActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The target is taken out, so that it does not get the secondary damage on top of its own.
    /// </summary>
    public TargetsSelector GetSecondaryTargetsSelector() => DSL.AdjacentEnemies(DSL.Caster, DSL.TargetTiles, unique: true) - DSL.Target;
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public IAmountFormula GetSecondaryDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage2(abilityState, isPrediction);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, GetDamage(abilityState, isPrediction: false))
        & Strike(GetSecondaryTargetsSelector(), GetSecondaryDamage(abilityState, isPrediction: false)),
        entities, GroupType.DamageChain);
}
