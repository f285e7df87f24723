namespace KalnBattle;

/// <summary>The announced strike of a beam. It takes place even when the attacker has died.</summary>
public sealed class TargetingProtocols_AttackAbility : FiredPart
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing), GetHits(),
        ActiveAbilityType.TargetingProtocols);
}
