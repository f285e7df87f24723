/*
 * Raises the Untargetable flag on a target while the effect is applied and lowers it on revert.
 */
namespace KalnBattle;

/// <summary>The targets of the effect can't be targeted by attacks and abilities.</summary>
public class UntargetableEffect(AbilityOrEffect? sourceAbility, bool hasAutomaticActivation = true)
    : BaseEffect(sourceAbility, hasAutomaticActivation: hasAutomaticActivation)
{
    /// <summary>
    /// Leaves the effect without a source ability, while automatic activation stays on.
    /// </summary>
    public UntargetableEffect() : this(null) { }

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.Untargetable);
}
