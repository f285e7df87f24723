/*
 * Keeps a running modification of one ability variable or constant on the target: applying sets it
 * up and adds the first amount, and each update adds another.
 */
namespace KalnBattle;

/// <summary>Raises a variable or constant of the owner's abilities each time that the effect is added.</summary>
public abstract class ABirdWhispererEffect() : BaseEffect(TriggeredAbilityType.BirdWhisperer, UnitEffectType.Positive)
{
    protected abstract int GetModificationAmount(IEntity effect);
    protected abstract int? GetMaxAmount(IEntity effect);
    protected abstract AbilityVarOrConst GetModificationType();

    /// <summary>
    /// Init has to come first, because the maximum is passed only here; UpdateInternal just adds an
    /// amount.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(), GetMaxAmount(effect));
        UpdateInternal(owner, target, effect);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddUnitActiveAbilityModification(target, GetModificationType(), GetModificationAmount(effect));

    /// <summary>
    /// Resets through Init with a null maximum instead of subtracting the amounts added so far.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(), null);
}
