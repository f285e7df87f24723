namespace KalnBattle;

/// <summary>The same for the chance to be missed, which whoever adds it says.</summary>
public sealed class CamouflageEvasionEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => CamouflageDmgReductionEffect.CreateTargetSelector(DSL);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        CamouflageDmgReductionEffect.CreateHandleTriggerAbilities(DSL, effect, triggerType);
}
