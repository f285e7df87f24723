
/*
 * Arms itself at the start of a turn that is not the owner's and disarms at the start of the
 * owner's turn. While armed, the first damage to the owner adds ShelledUp and disarms it again.
 */
namespace KalnBattle;

/// <summary>When the owner takes damage outside its own turn, it withdraws into its shell.</summary>
public sealed class ReadyToShellUpEffect() : BaseEffect(TriggeredAbilityType.ShellUp, hasAutomaticActivation: false)
{
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation
            ? [DSL.Triggered(!DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)), DSL.Triggered(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect))]
            : null;

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget;

    /// <summary>
    /// ReactsWhen demands that the owner is the target, so DSL.Target here is the owner.
    /// Deactivating keeps further hits in the same turn from adding the effect again.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(
            EffectType.ShelledUp, DSL.Direct(GetAbilityStateReference(effect)), DSL.Caster, DSL.Target, DSL.ConditionalAmount(DSL.IsOwnersTurn(), 2, 1))
        & DSL.DeactivateEffect(effect);
}
