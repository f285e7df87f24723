/*
 * Keeps a running damage modification on the unit: applying sets it up with no amount, each hit
 * that costs the owner armour adds the loss, and reverting initialises it again.
 */
namespace KalnBattle;

/// <summary>The armour that the owner loses raises the damage of its ability.</summary>
public sealed class IronbarkExtraAbilityDmgEffect() : BaseEffect(TriggeredAbilityType.Ironbark, UnitEffectType.Positive)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, Var.extraDmg, null);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        // A hit that strips 3 armour passes 3 on as extraDmg; one with a null ArmorDamage changes
        // nothing.
        if (triggerType == EventTriggerType.DamageTaken && entities.Target == entities.Owner && entities.ArmorDamage is { } lostArmor)
            OperationProcessor.AddUnitActiveAbilityModification(entities.Target, Var.extraDmg, lostArmor);
        // The change has been made directly above, so no triggered ability is handed back.
        return null;
    }
}
