/*
 * Blocks active abilities while the effect is applied and lifts that block on revert, with
 * constructor flags choosing how far it reaches.
 */
namespace KalnBattle;

/// <summary>The targets can't use their abilities.</summary>
public sealed class BlockActiveAbilityEffect(bool includeNormalAttack, bool includeMachinePrimaryAbility = true, bool hasAutomaticActivation = true)
    : BaseEffect(hasAutomaticActivation: hasAutomaticActivation)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Update(owner, target, effect, isBlocking: true);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Update(owner, target, effect, isBlocking: false);

    /// <summary>
    /// Applying and reverting pass the same include flags and differ only in isBlocking, so the
    /// release covers the same abilities as the block.
    /// </summary>
    private void Update(IEntity owner, IEntity target, IEntity effect, bool isBlocking) =>
        OperationProcessor.UpdateActiveAbilityBlocker(owner, target, effect, isBlocking, includeNormalAttack, includeMachinePrimaryAbility);
}
