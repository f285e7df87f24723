namespace KalnBattle;

/// <summary>Strikes the target without ending the caster's turn. Other abilities can react while the attack goes on.</summary>
public sealed class WelmarisCherubAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState)) & DSL.EvaluateAbilities(EventTriggerType.AttackInAtomicGroup, immediately: true),
        entities, GroupType.WelmarisCherub_Attack);
}
