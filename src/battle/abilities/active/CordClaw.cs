namespace KalnBattle;

/// <summary>The caster's regular attacks hit more often for two rounds.</summary>
public sealed class CordClawAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        + DSL.AddEffect(EffectType.CordClaw_AdditionHits, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(2)),
        entities);
}
