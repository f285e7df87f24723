/*
 * Gathers the numbers that fill ability and effect descriptions by asking each ability or effect
 * for its localization data. The active lookup calls the passive one for derived abilities, and
 * both merge in the data of effects through AddDerivedEffectsData. The effect lookup stands apart:
 * it returns the data of a single effect unmerged.
 */
namespace KalnBattle;

/// <summary>The current numbers for the descriptions of a unit's abilities and effects; null when there are none.</summary>
public interface ILocalizationQuery
{
    Dictionary<AbilityParam, int>? GetActiveAbilityLocalizationData(EntityId unitId, ActiveAbilityType abilityType);
    Dictionary<AbilityParam, int>? GetPassiveAbilityLocalizationData(EntityId unitId, TriggeredAbilityType abilityType);
    Dictionary<AbilityParam, int>? GetEffectLocalizationData(EntityId unitId, EffectType effectType);
}

/// <summary>Collects the numbers from the ability, its active effects and the abilities that belong to it, in this order. Later numbers replace earlier ones.</summary>
public sealed class LocalizationQuery(IAbilitiesDatabase abilities, IBattleQuery battleQuery, IEffectsQuery effectsQuery, IMatchState matchState)
    : ILocalizationQuery
{
    public Dictionary<AbilityParam, int>? GetActiveAbilityLocalizationData(EntityId unitId, ActiveAbilityType abilityType)
    {
        if (matchState.Get(unitId) is not { } unit || unit.GetAbilityState(abilityType) is not { } abilityState) return null;
        var data = new Dictionary<AbilityParam, int>();
        data.SetOrAddRange(abilities.GetActive(abilityType).GetLocalizationData(abilityState, GetAbilityEntities(unit)));
        AddDerivedEffectsData(data, unit, abilityType, abilityState);
        // Each derived ability is looked up with its own state on the unit, not with abilityState,
        // and brings its own effects. Coming last, its numbers win over those of the active
        // ability.
        foreach (var derived in StaticBattleRules.ActiveAbility.GetDerivedTriggeredAbilities(abilityType) ?? [])
            data.SetOrAddRange(GetPassiveAbilityLocalizationData(unitId, derived));
        return data.Count > 0 ? data : null;
    }

    public Dictionary<AbilityParam, int>? GetPassiveAbilityLocalizationData(EntityId unitId, TriggeredAbilityType abilityType)
    {
        if (matchState.Get(unitId) is not { } unit || unit.GetAbilityState(abilityType) is not { } abilityState) return null;
        var data = new Dictionary<AbilityParam, int>();
        foreach (var ability in abilities.GetTriggered(abilityType))
        {
            data.SetOrAddRange(ability.GetLocalizationData(abilityState, GetAbilityEntities(unit)));
            // Runs after each ability: with two abilities the order is first, effects, second,
            // effects, so the effects have the last word over both.
            AddDerivedEffectsData(data, unit, abilityType, abilityState);
        }
        return data.Count > 0 ? data : null;
    }

    public Dictionary<AbilityParam, int>? GetEffectLocalizationData(EntityId unitId, EffectType effectType)
    {
        if (matchState.Get(unitId) is not { } unit || effectsQuery.GetEffectTargetingEntity(unit, effectType) is not { } effect) return null;
        // The state is found through the effect's own component, not on the unit, so the unit need
        // not have the ability behind the effect.
        return battleQuery.GetAbilityState(effect.EffectEntity.GetComponent<EffectComponent>().AbilityState) is { } abilityState
            ? effectsQuery.GetEffect(effectType).GetLocalizationData(abilityState, GetAbilityEntities(unit, effect.EffectEntity)) : null;
    }

    private void AddDerivedEffectsData(Dictionary<AbilityParam, int> data, IEntity unit, AbilityOrEffect ability, AbilityState abilityState)
    {
        // The argument limits the search to effects that the unit owns, whoever their targets are.
        // Effects that others put on the unit add nothing.
        foreach (var effect in effectsQuery.GetActiveEffectsWithTargets(unit))
            if (effect.Action.SourceAbility == ability)
                data.SetOrAddRange(effect.Action.GetLocalizationData(abilityState, GetAbilityEntities(unit, effect.EffectEntity)));
    }

    private AbilityEntities GetAbilityEntities(IEntity unit, IEntity? effect = null) =>
        new(caster: unit, actor: unit, owner: unit, activePlayer: unit.GetCurrentOwnerEntity(matchState), effect: effect);
}
