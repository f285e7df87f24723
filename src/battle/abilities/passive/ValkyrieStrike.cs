namespace KalnBattle;

/// <summary>The announced strike on the target and two tiles next to it. It takes place even when the attacker has died.</summary>
public sealed class ValkyrieStrike_AttackAbility : FiredPart
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.PickRandomly(DSL.SurroundingTiles(DSL.Target, includeCenter: false), 2, includeTaunt: true) + DSL.Target,
        MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits), ActiveAbilityType.ValkyrieStrike);
}
