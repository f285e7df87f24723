namespace KalnBattle;

/// <summary>Holds the unit in place until it shoots at somebody, is pushed, or has an enemy beside it when its turn begins.</summary>
public sealed class PrecisionShot_AimEffect() : BaseEffect(ActiveAbilityType.PrecisionShot_Aim)
{
    public override bool KeepOnRevive => false;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, target, EffectType.PrecisionShot_BlockMovement);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAbility => React(DSL.OwnerIsActor & !DSL.OwnerIsTarget, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitDisplaced => React(DSL.OwnerIsTarget, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.TurnStart_EffectActivation => React(
                DSL.IsOwnersTurn() & DSL.AmountIsGreaterThanZero(DSL.SurroundingEnemies(DSL.Owner, 1, unique: true)), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
}
