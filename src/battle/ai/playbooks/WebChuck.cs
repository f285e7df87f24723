
/*
 * Forecasts one hit on the target and one web for each tile that the ability's selector returns,
 * so that both can count towards its value.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage and the webs that the ability leaves around the target.</summary>
public sealed class WebChuckPlaybook() : ComparablePlaybook<WebChuckAbility>(ActiveAbilityType.WebChuck, UseWhen.Worthwhile)
{
    /// <summary>
    /// The damage amount is averaged before the attack prediction, so the list holds a single
    /// event.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, Ability.DamageAmount(abilityState).CalculateAverage()))];

    /// <summary>
    /// The events name tiles, not the units on them, as the holders of the web.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        Ability.GetSpiderWebTilesSelector().SelectTiles(new AbilityEntities(caster: caster, target: target))
            .ConvertAll(static tile => new ProbableEffectEvent(tile, EffectType.SpiderWeb));
}
