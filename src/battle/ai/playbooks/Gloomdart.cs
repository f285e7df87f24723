using KalnCore;

namespace KalnBattle.AI;

/// <summary>The more hits there are to spread, the likelier.</summary>
public sealed class GloomdartPlaybook() : Playbook<GloomdartAbility>(ActiveAbilityType.Gloomdart)
{
    private const int MaxHits = 9;

    protected override Fix64 GetUseProbability(IEntity unit) =>
        Fix64.Ceiling((Fix64)100 * Ability.NrOfHitsFormula().CalculateAverage(default) / MaxHits) / 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count, minUtility: 1);
}
