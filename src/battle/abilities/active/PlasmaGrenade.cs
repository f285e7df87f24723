/*
 * Strikes the target with the default number of hits and its neighbours with the number from
 * GetHits2, both with the same damage formula.
 */
namespace KalnBattle;

/// <summary>Flies over obstacles, and also hits the enemies next to the target.</summary>
public sealed class PlasmaGrenadeAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Only living enemies of the owner count, so friends beside the target are spared.
    /// </summary>
    public TargetsSelector GetOtherTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true), onlyAlive: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        Execute(StrikeWithAbility(DSL.Target, damage) + StrikeWithAbility(GetOtherTargets(), damage, DSL.Direct(GetHits2())), entities);
    }
}
