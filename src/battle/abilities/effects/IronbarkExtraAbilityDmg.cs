namespace KalnBattle;

/// <summary>The armour that hits cost the owner makes its ability stronger.</summary>
public sealed class IronbarkExtraAbilityDmgEffect() : BaseEffect(TriggeredAbilityType.Ironbark, UnitEffectType.Positive)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, Var.extraDmg, null);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (triggerType == EventTriggerType.DamageTaken && entities.Target == entities.Owner && entities.ArmorDamage is { } lostArmor)
            OperationProcessor.AddUnitActiveAbilityModification(entities.Target, Var.extraDmg, lostArmor);
        return null;
    }
}
