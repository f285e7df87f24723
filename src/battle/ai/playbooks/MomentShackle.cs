/*
 * Scores healing of the caster and adds a configured weight for each enemy adjacent to the
 * evaluated position.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Heals the caster, preferably next to many enemies.</summary>
public sealed class MomentShacklePlaybook() : ComparablePlaybook<MomentShackleAbility>(ActiveAbilityType.MomentShackle, UseWhen.Worthwhile)
{
    /// <summary>
    /// The caster is passed in place of the target, so the prediction is the same whichever target
    /// is being evaluated.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, DSL.Caster, Ability.GetHealAmount(abilityState));

    protected override Fix64 CalculateCasterPositionUtility(IEntity caster, UnitPosition casterPosition, AbilityState abilityState) =>
        Query.GetAdjacentEnemies(casterPosition, caster).Count * GetUtilityValue("MomentShackle_AdjacentEnemy");
}
