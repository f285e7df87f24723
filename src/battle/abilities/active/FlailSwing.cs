namespace KalnBattle;

/// <summary>Whom it kills it destroys.</summary>
public sealed class FlailSwingAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.InformWeapon(GetDamageProfile(), isMelee: true) & Strike(DSL.Target, MinMaxDamage(abilityState), options: new() { ForceOverkill = true }),
        entities);
}
