/*
 * Holds the Untargetable flag on a target from apply to revert; created without arguments, it has
 * no source ability and activates automatically.
 */
namespace KalnBattle;

/// <summary>Nobody can aim at the units under it.</summary>
public class UntargetableEffect(AbilityOrEffect? sourceAbility = null, bool hasAutomaticActivation = true)
    : BaseEffect(sourceAbility, hasAutomaticActivation: hasAutomaticActivation)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);

    /// <summary>
    /// Has to clear the same flag that ApplyInternal adds, or the unit would stay untargetable.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.Untargetable);
}
