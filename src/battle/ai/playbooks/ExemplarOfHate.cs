using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers healthy targets, chaos units, and units that did not infiltrate. The ability is not used in the caster's first turn.</summary>
public sealed class ExemplarOfHatePlaybook() : Playbook<ExemplarOfHateAbility>(ActiveAbilityType.ExemplarOfHate)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, context => Score(context.Target), minUtility: 1);

        static Fix64? Score(IEntity target) => target.HasTrait(UnitTrait.Object)
            ? null
            : 1 + (Fix64)target.GetStat(StatType.Health, StatPart.CurrentPct) / 100 + (target.HasTrait(UnitTrait.Infiltrate) ? 0 : 2)
              + (target.HasTrait(UnitTrait.Chaos) ? 1 : 0);
    }
}
