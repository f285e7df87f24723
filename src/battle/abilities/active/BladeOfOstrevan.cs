/*
 * Strikes the target and its adjacent friends with one shared damage formula, which gets a bonus
 * from fire on the target's ground.
 */
namespace KalnBattle;

/// <summary>Also hits the target's friends next to it. The damage is higher where the target burns.</summary>
public sealed class BladeOfOstrevanAbility() : AActiveAbility(
    new(false, TargetingRange.CustomRange(2), RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentFriends(DSL.Target, DSL.TargetTiles, unique: true);

    /// <summary>
    /// The fire is looked for on the target's tiles, and one burning tile is enough. The bonus then
    /// counts for the neighbours too, while fire under them alone adds nothing.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction)
    {
        var isBurning = DSL.Any(DSL.TargetTiles, DSL.HasEffect(DSL.ActiveTarget, EffectType.Fire));
        return DSL.Sum(MinMaxDamage(abilityState, isPrediction), DSL.ConditionalAmount(isBurning, Variable(Var.extraDmg, abilityState), DSL.Zero));
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(Strike(DSL.Target + GetAdjacentTargets(), GetDamage(abilityState, isPrediction: false)), entities);
}
