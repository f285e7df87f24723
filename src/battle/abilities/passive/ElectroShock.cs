namespace KalnBattle;

/// <summary>Pins whom the owner hurts.</summary>
public sealed class ElectroShockAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target);
}
