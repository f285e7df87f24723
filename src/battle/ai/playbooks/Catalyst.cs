/*
 * Derives the probability of use from the number of units affected, and creates an action for each
 * eligible target without ranking them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more units gain from it.</summary>
public sealed class CatalystPlaybook() : Playbook<CatalystAbility>(ActiveAbilityType.Catalyst)
{
    private static readonly Fix64 _probabilityPerFriend = (Fix64)15 / 100;

    /// <summary>
    /// Four units give 4 * 0.15 = 0.6; from seven on (1.05) the cap of 1 applies, and without units
    /// the probability is 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Min(
        Fix64.One, _probabilityPerFriend * Ability.GetEffectTargetsSelector().SelectAllUnits(new AbilityEntities(caster: unit)).Count);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}
