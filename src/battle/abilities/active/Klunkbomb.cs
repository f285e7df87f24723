/*
 * Strikes the target and its neighbours in one atomic group, with the same damage formula but
 * separate numbers of hits: GetHits2 sets the one for the neighbours.
 */
namespace KalnBattle;

/// <summary>Also hits all units next to the target, friends too.</summary>
public sealed class KlunkbombAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// No filter by team or by caster is applied here.
    /// </summary>
    public TargetsSelector GetOtherTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        Execute(DSL.AtomicGroup(Strike(DSL.Target, damage) + Strike(GetOtherTargets(), damage, DSL.Direct(GetHits2()))), entities);
    }
}
