
/*
 * Sets a floor under the owner's health while ShiftingSandsEffect's shared condition holds, and
 * lifts it after the first hit.
 */
namespace KalnBattle;

/// <summary>The first hit in each enemy turn leaves the owner a minimum of health, if the owner had more before.</summary>
public sealed class ShiftingSandsMinimumEffect() : BaseEffect(TriggeredAbilityType.ShiftingSands, hasAutomaticActivation: false)
{
    /// <summary>
    /// Strictly more health is needed: with a minimum of 10, an owner on 10 gets no protection.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        ShiftingSandsEffect.ShouldBeActiveTrigger(DSL) & DSL.AmountIsGreater(DSL.StatAmount(DSL.Owner, StatType.Health), Variable(Var.minHp));

    /// <summary>
    /// Automatic activation is off, so these events do the switching. HealthChanged is added
    /// because the condition reads health.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.HealthChanged || ShiftingSandsEffect.TRIGGERS.Contains(triggerType)
            ? ShiftingSandsEffect.Switch(DSL, effect, ActiveWhen)
            : null;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().MinimumValue = Config.GetVariableForLevel(Var.minHp, GetAbilityState(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<HealthComponent>().MinimumValue = null;

    protected override AbilityTrigger ReactsWhen => ShiftingSandsEffect.ActionAbilityTrigger(DSL);

    /// <summary>
    /// Deactivating is enough, since RevertInternal then clears the minimum.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect);
}
