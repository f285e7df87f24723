namespace KalnBattle;

/// <summary>Shocks the attacker.</summary>
public sealed class ElectrifiedMeleeCounterAttackEffect() : Kaln_MeleeCounterAttackEffect(TriggeredAbilityType.Electrified)
{
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.AttackWithAbilityDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), EffectType, DamageType.Magical);

    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override AbilityTrigger GetCustomTargetTrigger() => DSL.Yes;
}
