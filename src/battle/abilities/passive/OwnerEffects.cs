namespace KalnBattle;

/// <summary>Several effects at once.</summary>
public abstract class OwnerEffects(params EffectType[] effects) : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var behaviour = AddToOwner(effects[0]);
        foreach (var effect in effects.AsSpan(1)) behaviour &= AddToOwner(effect);
        return behaviour;
    }
}
