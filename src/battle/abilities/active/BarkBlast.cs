namespace KalnBattle;

/// <summary>Hits as hard as configured, and as others have added to it.</summary>
public sealed class BarkBlastAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    public int GetDamageAmount(IEntity caster, AbilityState abilityState) =>
        Config.GetVariableForLevel(Var.dmg, abilityState) + caster.GetAbilityStatModification(Var.extraDmg);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(HitWithAbility(DSL.Target, DSL.Get(GetDamageAmount(entities.Caster, abilityState)), DamageType.Physical), entities);
}
