namespace KalnBattle;

/// <summary>The unit can't move or act, and loses its other effects. Effects from its own abilities are added again afterwards.</summary>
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
