namespace KalnBattle;

/// <summary>On the tile that the bonded unit has left: the unit takes less damage until another unit comes there.</summary>
public sealed class PhantasmEffect() : ABondEffect(TriggeredAbilityType.Phantasm)
{
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(DSL.AreEqual(DSL.Target, BondedEntity), Variable(Var.dmgReductionPct), null, SourceAbility);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType is EventTriggerType.UnitAdded or EventTriggerType.UnitPositionChanged_2
            ? React(DSL.OwnerIsTargetTile, GetRemoveEffectBehaviour(effect))
            : null;
}
