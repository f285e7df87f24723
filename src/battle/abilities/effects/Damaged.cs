/*
 * Marks the target with a flag and blocks its active abilities, then undoes both on revert.
 */
namespace KalnBattle;

/// <summary>A damaged machine, which can only use its primary ability and its regular attack.</summary>
public sealed class DamagedEffect : BaseEffect
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DamagedMachine);
        Block(owner, target, effect, isBlocked: true);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.DamagedMachine);
        Block(owner, target, effect, isBlocked: false);
    }

    /// <summary>
    /// Applying and reverting share this call, so both pass the same exceptions. Separate calls
    /// could drift apart and leave an ability blocked after the effect ends.
    /// </summary>
    private void Block(IEntity owner, IEntity target, IEntity effect, bool isBlocked) =>
        OperationProcessor.UpdateActiveAbilityBlocker(owner, target, effect, isBlocked, includeNormalAttack: false, includeMachinePrimaryAbility: false);
}
