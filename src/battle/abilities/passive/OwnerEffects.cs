namespace KalnBattle;

/// <summary>Base of abilities that give their owner several effects. The effects have no separate source.</summary>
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
