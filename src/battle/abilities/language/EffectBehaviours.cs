using KalnCore;

namespace KalnBattle;

/// <summary>Adds an effect to each target.</summary>
public sealed partial class AddEffectBehaviour
{
    /// <summary>Builds effects with that ability behind them, bonded to the entity when there is one.</summary>
    public static EffectBuilder GetEffectBuilder(AbilityStateReference abilityState, EntityId bondedEntityId) => (id, effectType) =>
    {
        var isBond = bondedEntityId != EntityId.NO_ENTITY;
        var effect = isBond ? Blueprints.BondEffect(id) : Blueprints.Effect(id);
        if (isBond) effect.GetComponent<BondComponent>().BondedEntityId = bondedEntityId;
        effect.GetComponent<EffectComponent>().AbilityState = abilityState;
        return effect;
    };
}
