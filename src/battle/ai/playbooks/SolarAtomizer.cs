using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers areas with many tiles and enemies. The ability takes two turns, and is considered only half of the time in the caster's first turn.</summary>
public sealed class SolarAtomizerPlaybook() : Playbook<SolarAtomizerAbility>(ActiveAbilityType.SolarAtomizer)
{
    private const int UtilityPerEnemy = 20;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    protected override Fix64 GetUseProbability(IEntity unit) => unit.GetBaseUnitComponent()!.FinishedTurns != 0 ? Fix64.One : Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            int score = 1;
            foreach (var tile in Ability.GetTargetTiles().SelectTiles(context)) score += tile.GetUnit(State).IsEnemy(caster, State) ? 1 + UtilityPerEnemy : 1;
            return score;
        }
    }
}
