namespace KalnBattle;

/// <summary>Strikes the target. Every kill is an overkill, so the victim can't be revived.</summary>
public sealed class FlailSwingAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.InformWeapon(GetDamageProfile(), isMelee: true) & Strike(DSL.Target, MinMaxDamage(abilityState), options: new() { ForceOverkill = true }),
        entities);
}
