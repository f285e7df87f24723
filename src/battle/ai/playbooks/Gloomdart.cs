using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more hits it has, and prefers targets with many units in reach.</summary>
public sealed class GloomdartPlaybook() : Playbook<GloomdartAbility>(ActiveAbilityType.Gloomdart)
{
    private const int MaxHits = 9;

    protected override Fix64 GetUseProbability(IEntity unit) =>
        Fix64.Ceiling((Fix64)100 * Ability.NrOfHitsFormula().CalculateAverage(default) / MaxHits) / 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count, minUtility: 1);
}
