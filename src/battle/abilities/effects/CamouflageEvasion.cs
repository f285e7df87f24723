namespace KalnBattle;

/// <summary>Raises the owner's chance of evasion under the same conditions as <see cref="CamouflageDmgReductionEffect"/>.</summary>
public sealed class CamouflageEvasionEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => CamouflageDmgReductionEffect.CreateTargetSelector(DSL);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        CamouflageDmgReductionEffect.CreateHandleTriggerAbilities(DSL, effect, triggerType);
}
