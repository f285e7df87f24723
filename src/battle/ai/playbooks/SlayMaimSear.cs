/*
 * Scores each target that would survive the normal attack by the predicted damage of the ability's
 * first attack, with its own profile and average hits.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability on targets that the normal attack would not kill.</summary>
public sealed class SlayMaimSearPlaybook() : Playbook<SlayMaimSearAbility>(ActiveAbilityType.SlayMaimSear)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        // The kill check comes first, so no damage is averaged for a target that is left out.
        Fix64? Score(AbilityEntities context) => WillNormalAttackKill(context)
            ? null
            : CalculateUtilityFromDamageEvent(
                context, Ability.GetFirstAttackDamage(abilityState, isPrediction: true).CalculateAverage(context), Ability.GetFirstAttackDamageProfile(),
                Ability.GetFirstAttackHits().CalculateAverage(context));
    }
}
