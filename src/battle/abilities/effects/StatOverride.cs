
namespace KalnBattle;

/// <summary>Replaces a stat by the amount that was given when the effect was added.</summary>
/// <param name="isModifiable">Whether other effects can still change the stat.</param>
public class StatOverrideEffect(bool isModifiable, AbilityOrEffect? sourceAbility = null) : BaseEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var component = effect.GetComponent<StatOverrideComponent>();
        ChangeStat(
            target, effect, new(component.StatType, StatPart.Override), component.Amount, component.IsHidden, isModifiable,
            UnitSelectionType.OnlyAliveAndTargetable);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var component = effect.GetComponent<StatOverrideComponent>();
        ChangeStat(target, effect, new(component.StatType, StatPart.RemoveOverride), 0, component.IsHidden);
    }
}
