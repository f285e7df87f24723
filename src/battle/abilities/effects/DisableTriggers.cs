/*
 * Works through a flag alone: applying adds it to the target's flags component and reverting
 * removes it, without touching the abilities themselves.
 */
namespace KalnBattle;

/// <summary>The targets' triggered abilities do not react.</summary>
public sealed class DisableTriggersEffect : BaseEffect
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DisableTriggers);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.DisableTriggers);
}
