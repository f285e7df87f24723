/*
 * Forecasts the damage to each eligible target and keeps those that could drop to the swallowing
 * threshold. The bucket then chooses one action, and a random roll, weighted by how probable the
 * threshold is for that target, decides whether the bucket or an empty one is returned.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Attacks a target that may be weak enough to be swallowed afterwards. The less certain that is, the less likely is the use.</summary>
public sealed class WormAttackPlaybook() : Playbook<WormAttackAbility>(ActiveAbilityType.WormAttack)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The threshold is a percentage of maximum health, not an amount of health.
        int swallowed = Ability.DevourHpPct(abilityState), damage = Ability.Dmg(abilityState);
        var bucket = new Bucket<UnitAction>();
        foreach (var target in GetEligibleTargetsEntities(caster, casterPosition.MainTile, casterPosition.Tiles))
        {
            var prediction = Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage);
            // Maximum damage is the best case, so only hopeless targets are dropped here. Summons
            // stay whatever their health.
            if (GetRemainingPct(target, prediction.HealthDamage.Max) > swallowed && !target.HasTrait(UnitTrait.Summon)) continue;
            var action = GenerateAction(
                casterPosition, target,
                CalculateUtilityFromDamageEvent(new ProbableDamageEvent(target, prediction), caster, new UnitPosition(casterPosition.MainTile)));
            // The roll after the loop reads the prediction back from the chosen action.
            action.Content.DamagePrediction = prediction;
            bucket.AddAction(action);
        }
        if (bucket.ChooseAction()?.Content is not { Target: { } chosen } blow) return bucket;
        // A failed roll discards all actions, not just the chosen one.
        return Random.NextBool(GetProbability(chosen, blow.DamagePrediction.HealthDamage, swallowed)) ? bucket : new();
    }

    /// <summary>The share of possible damage results that leave the target weak enough.</summary>
    private static Fix64 GetProbability(IEntity target, MinMaxDamage damage, int swallowed)
    {
        if (target.HasTrait(UnitTrait.Summon)) return Fix64.One;
        // The highest damage leaves the lowest percentage. With 20 to 39 percent left and a
        // threshold of 25, six of twenty values fit, which gives 0.3. If the whole range is under
        // the threshold the result is 1.
        int lowest = GetRemainingPct(target, damage.Max), highest = GetRemainingPct(target, damage.Min);
        return (Fix64)Math.Max(Math.Min(highest, swallowed) - lowest + 1, 0) / (highest - lowest + 1);
    }

    /// <summary>
    /// With 40 of 120 health and 10 damage, 30 / 120 gives 25.
    /// </summary>
    private static int GetRemainingPct(IEntity target, int damage) =>
        (int)((Fix64)(target.GetStat(StatType.Health, StatPart.Current) - damage) / target.GetStat(StatType.Health, StatPart.Maximum) * 100);
}
