
/*
 * Changes one number of the target's active abilities, both the number and the amount being read
 * from the effect's AbilityStatModifierComponent. Applying runs the revert step before the update
 * step, so it starts from a fresh modification. A later update only adds, so the amounts build up
 * until the effect is applied anew or reverted.
 */
namespace KalnBattle;

/// <summary>Raises a variable or constant of the owner's abilities each time that the effect is added.</summary>
public sealed class AbilityModificationEffect(AbilityType sourceAbility) : BaseEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        UpdateInternal(owner, target, effect);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddUnitActiveAbilityModification(target, GetModificationType(effect), GetModificationAmount(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(effect), null);

    private static AbilityVarOrConst GetModificationType(IEntity effect) => effect.GetComponent<AbilityStatModifierComponent>().VarOrConst;
    private static int GetModificationAmount(IEntity effect) => effect.GetComponent<AbilityStatModifierComponent>().Amount;
}
