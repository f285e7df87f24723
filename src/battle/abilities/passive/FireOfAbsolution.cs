namespace KalnBattle;

/// <summary>The owner's ranged attacks also hit all units around the target, and may set the ground there on fire.</summary>
public sealed class FireOfAbsolutionAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackInAtomicGroup) & DSL.OwnerIsActor & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Target_Id, DSL.Target)
        & DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: false) - DSL.Caster - DSL.Target, Variable(Var.dmg, abilityState), GetDamageProfile(),
            GetHits(), AbilityType)
        & DSL.Maybe(tile => DSL.AddEffect(EffectType.Fire, AbilityStateReference, tile), DSL.AdjacentTiles(DSL.Target), Constant(Const.chance));
}
