/*
 * Rates each target tile by the distinct enemies in the area around it; a target whose area has
 * fewer than FullArea tiles gets null instead of a score.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability, which takes two turns, only when its whole area lies on the board. Prefers areas with many enemies.</summary>
public sealed class TheLanternPlaybook() : Playbook<TheLanternAbility>(ActiveAbilityType.TheLantern)
{
    private static readonly Fix64 _utilityPerEnemy = 1, _utilityPerThessik = (Fix64)1 / 10;
    /// <summary>
    /// Must equal the tile count of the ability's uncut area: if that area shrank below 7, every
    /// target would get null.
    /// </summary>
    private const int FullArea = 7;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => GetNumTilesHit(context) < FullArea ? null : GetEnemiesHitUtilityForTarget(context), _utilityPerEnemy,
        fromWholePosition: true);

    private int GetNumTilesHit(AbilityEntities context) => Ability.GetTilesForTargetAreaFromTargetTile().Count(context);

    /// <summary>
    /// Three enemies, one of them with the trait, give 3 * 1 + 1 * 0.1 = 3.1, so fewer than ten
    /// such units cannot outweigh one more enemy.
    /// </summary>
    private Fix64 GetEnemiesHitUtilityForTarget(AbilityEntities context)
    {
        var enemies = DSL.Enemies(DSL.Caster, Ability.GetTilesForTargetAreaFromTargetTile()).SelectUniqueUnits(context);
        return enemies.Count * _utilityPerEnemy + enemies.Count(enemy => enemy.HasTrait(UnitTrait.Thessik)) * _utilityPerThessik;
    }
}
