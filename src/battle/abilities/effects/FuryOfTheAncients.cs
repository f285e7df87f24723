/*
 * Puts a heal blocker on the target's health component while the effect is applied and takes it
 * away on revert.
 */
namespace KalnBattle;

/// <summary>The owner can't be healed, repaired or revived.</summary>
public sealed class FuryOfTheAncientsEffect() : BaseEffect(TriggeredAbilityType.FuryOfTheAncients)
{
    /// <summary>
    /// The effect's id is the key, so the revert removes just this blocker and leaves those of
    /// other effects.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().HealBlockers.Add(effect.Id, new(effect.Id));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().HealBlockers.Remove(effect.Id);
}
