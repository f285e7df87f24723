/*
 * Combines a damage prediction for the main target with a custom utility for the enemies beside
 * it. The prediction leaves those neighbours out, so only the custom utility accounts for them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with many enemies next to them.</summary>
public sealed class FestrangMortarPlaybook() : ComparablePlaybook<FestrangMortarAbility>(ActiveAbilityType.FestrangMortar)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// Grows linearly: three adjacent enemies add three times the configured weight, and none add
    /// zero.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        Ability.GetAdjacentEnemies().Count(new AbilityEntities(caster: caster, actor: caster, target: target))
            * GetUtilityValue("FestrangMortar_AdjacentEnemy");

    /// <summary>
    /// The ability's own selector decides who is hit, starting from the target.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetMainDamageTarget(), Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}
