namespace KalnBattle;

/// <summary>The unit can't move until it uses an ability on another unit, is displaced, or starts a turn next to an enemy.</summary>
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
