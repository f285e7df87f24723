namespace KalnBattle;

/// <summary>Hits with the configured damage, plus the extra damage that other abilities have added.</summary>
public sealed class BarkBlastAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    public int GetDamageAmount(IEntity caster, AbilityState abilityState) =>
        Config.GetVariableForLevel(Var.dmg, abilityState) + caster.GetAbilityStatModification(Var.extraDmg);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(HitWithAbility(DSL.Target, DSL.Get(GetDamageAmount(entities.Caster, abilityState)), DamageType.Physical), entities);
}
