
/*
 * Turns the stats in the effect's component into entries, which are added on apply and on update
 * and removed on revert.
 */
namespace KalnBattle;

/// <summary>Adds a value of its own to multi-value stats, such as another chance to block.</summary>
public class MultiValueStatEntryEffect(bool canBeImmuneTo = false) : BaseEffect
{
    protected override bool CanBeImmuneTo => canBeImmuneTo;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddMultiValueStatEntry(target, GetEntries(effect), false);

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveMultiValueStatEntry(target, GetEntries(effect), false);

    /// <summary>
    /// The effect's id tells its entries apart from equal values of another effect. Revert builds
    /// the list anew, so the component must still hold the same stats then.
    /// </summary>
    private static List<MultiValueStatChangeEntry> GetEntries(IEntity effect) =>
        effect.GetComponent<MultiValueStatEntryComponent>().Stats.ConvertAll(stat => new MultiValueStatChangeEntry(stat.StatType, stat.Value, effect.Id));
}
