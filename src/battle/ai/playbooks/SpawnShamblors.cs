/*
 * Decides when to cast rather than where: the chance grows with the caster's started turns, while
 * each target gets the same score.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the longer the battle lasts.</summary>
public sealed class SpawnShamblorsPlaybook() : Playbook<SpawnShamblorsAbility>(ActiveAbilityType.Shamblors)
{
    private static readonly Fix64 _probabilityPerTurn = (Fix64)2 / 10;

    /// <summary>
    /// One started turn gives 0.2, three give 0.6 and five give 1.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns * _probabilityPerTurn;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}
