namespace KalnBattle;

/// <summary>Several effects at once. Nobody counts as their source.</summary>
public abstract class OwnerEffects(params EffectType[] effects) : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var behaviour = Add(effects[0]);
        foreach (var effect in effects.AsSpan(1)) behaviour &= Add(effect);
        return behaviour;
    }

    private AbilityBehaviour Add(EffectType effect) => DSL.AddEffect(effect, AbilityStateReference, DSL.Owner);
}
