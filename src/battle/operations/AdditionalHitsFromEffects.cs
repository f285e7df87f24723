/*
 * Asks the active effects for the hits they add to an attack, and turns the answers into options
 * for running them. GetAdditionalHitsFromEffects comes first and yields the hits paired with their
 * effect and its target; GetAdditionalHitsData then takes that list and can narrow it to one
 * effect type. A prediction collects inside a simulation of effects, while a real attack collects
 * directly.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>The hits that effects add to an attack. The lists are pooled; the caller disposes them.</summary>
public static class AdditionalHitsFromEffects
{
    public static DisposableList<AdditionalHitsWithEntity> GetAdditionalHitsFromEffects(
        AbilityEntities entities, IMatchState state, IOperationProcessor processor, IEffectsQuery effectsQuery, DamageProfileType? damageProfileType,
        bool isPrediction) =>
        isPrediction
            ? Predict(entities, state, processor, effectsQuery, damageProfileType)
            : Collect(entities, state, effectsQuery, damageProfileType, isPrediction: false);

    /// <param name="onlyEffectType">The effect whose hits are wanted; null for those of all effects.</param>
    public static DisposableList<AdditionalHitsData> GetAdditionalHitsData(
        List<AdditionalHitsWithEntity> additionalHits, EffectType? onlyEffectType, AbilityOrEffect attackAbility, bool isOutsideAttack,
        bool excludeAdditionalHits)
    {
        var data = ListPool<AdditionalHitsData>.GetDisposable();
        foreach (var (hits, effect, owner) in additionalHits)
        {
            var effectType = effect.GetComponent<EffectComponent>().EffectType;
            if (onlyEffectType != null && onlyEffectType != effectType) continue;
            // The number of hits goes into WeaponHits, and BypassHitModifiers keeps it as it is:
            // an effect that adds 2 hits runs 2, even if other effects change the number of hits
            // of the weapon.
            var options = new AttackDamageOptions(new HitDamage(hits.Damage.Min, hits.Damage.Max, null))
            {
                DamageProfile = hits.DamageProfileType,
                WeaponHits = hits.Hits,
                Max = hits.MaxDamage,
                BypassHitModifiers = true,
                ForceOverkill = hits.ForceOverkill,
                IsOutsideAttack = isOutsideAttack,
                ExcludeAdditionalHits = excludeAdditionalHits,
                TriggeringAbility = attackAbility,
                AdditionalHitSource = effectType,
            };
            data.Add(new(options, effectType, owner.Id));
        }
        return data;
    }

    /// <summary>
    /// Collect is passed as a callback, so the effects are asked while the simulation for the
    /// caster at CasterPosition is in force.
    /// </summary>
    private static DisposableList<AdditionalHitsWithEntity> Predict(
        AbilityEntities entities, IMatchState state, IOperationProcessor processor, IEffectsQuery effectsQuery, DamageProfileType? damageProfileType) =>
        processor.SimulateEffects(
            entities.Caster, entities.CasterPosition, () => Collect(entities, state, effectsQuery, damageProfileType, isPrediction: true));

    private static DisposableList<AdditionalHitsWithEntity> Collect(
        AbilityEntities entities, IMatchState state, IEffectsQuery effectsQuery, DamageProfileType? damageProfileType, bool isPrediction)
    {
        var additionalHits = ListPool<AdditionalHitsWithEntity>.GetDisposable();
        // One context serves all effects. Only Effect and Owner change from round to round, so
        // both must be set before the effect's action is asked.
        var context = new AbilityEntities(
            caster: entities.Caster, actor: entities.Caster, target: entities.Target, casterTile: entities.CasterTile,
            activePlayer: state.GetCurrentPlayer(), currentAbilityOrEffect: entities.CurrentAbilityOrEffect,
            triggerAbilityOrEffect: entities.TriggerAbilityOrEffect, damageProfile: damageProfileType, damageType: entities.DamageType,
            individualHitDamage: entities.IndividualHitDamage);
        using var effects = EffectOnTarget.FindActive(state, effectsQuery, BaseEffect.Hooks.CreateAdditionalHits);
        foreach (var (effect, action, target) in effects)
        {
            context.Effect = effect;
            context.Owner = target;
            // Null means no hits from this effect on this target. An effect with two targets is
            // asked twice and can give two entries.
            if (action.AdditionalHits(context, effect, isPrediction) is { } hits) additionalHits.Add(new(hits, effect, target));
        }
        return additionalHits;
    }
}
