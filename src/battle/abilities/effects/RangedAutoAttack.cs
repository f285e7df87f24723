namespace KalnBattle;

/// <summary>Base of effects that shoot at an enemy that ends a move in range, once in each enemy turn. The owner must not have used its ability in its own turn.</summary>
public abstract class RangedAutoAttackEffect(TriggeredAbilityType baseAbility) : BaseEffect(baseAbility, hasAutomaticActivation: false)
{
    public override int Priority => 100;
    public override AbilityAttackType AbilityAttackType => AbilityAttackType.DirectTargetAttack;

    /// <summary>A further condition for a shot.</summary>
    protected virtual AbilityTrigger AdditionalTriggers() => DSL.Yes;

    /// <summary>A further condition for activating the effect.</summary>
    protected virtual AbilityTrigger AdditionalActivateTrigger() => DSL.Yes;

    protected virtual AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, GetAutoAttackDamage(effect), EffectType);

    protected abstract IAmountFormula GetAutoAttackDamage(IEntity effect);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AttackDamageAttack => React(DSL.OwnerIsActor, DSL.DeactivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation =>
            [
                DSL.Triggered(
                    !DSL.IsOwnersTurn()
                    & (DSL.HasEffect(DSL.Owner, EffectType.IgnoreUsedAbilityInOverwatch) | !DSL.HasFlag(DSL.Owner, UnitFlag.ActiveAbilityUsed))
                    & AdditionalActivateTrigger(),
                    DSL.ActivateEffect(effect)),
                DSL.Triggered(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect)),
            ],
            _ => null,
        };

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAfterMove) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsInAttackRange(DSL.Owner, DSL.Target) & AdditionalTriggers();

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect) & GetAttackBehaviour(effect);
}
