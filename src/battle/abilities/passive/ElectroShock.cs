/*
 * Reacts to damage of which the owner is the caster by putting Pinned on the damaged target, and
 * reports a melee range for the ability.
 */
namespace KalnBattle;

/// <summary>Pins units that the owner damages.</summary>
public sealed class ElectroShockAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target);
}
