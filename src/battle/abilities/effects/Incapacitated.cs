namespace KalnBattle;

/// <summary>Neither moves nor acts, and all else that the unit had upon it is gone. What it has by nature comes back afterwards.</summary>
public sealed class IncapacitatedEffect() : BaseEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var parent = effect.GetParentEffect(State)?.Id;
        foreach (var id in target.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.IterateOverCopy())
            if (id != parent && State.Get(id) is { } other && other.GetComponent<EffectComponent>().EffectType != EffectType.Incapacitated)
                OperationProcessor.RemoveEffect(other);
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated_BlockMovement);
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated_BlockAbility);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.EvaluateAbilities(target, target, target, EventTriggerType.AbilityInit, null);
}
