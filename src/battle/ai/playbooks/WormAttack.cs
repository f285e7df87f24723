using KalnCore;

namespace KalnBattle.AI;

/// <summary>Swallows who is weak enough after the blow. The less certain that is, the rarer it tries.</summary>
public sealed class WormAttackPlaybook() : Playbook<WormAttackAbility>(ActiveAbilityType.WormAttack)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int swallowed = Ability.DevourHpPct(abilityState), damage = Ability.Dmg(abilityState);
        var bucket = ScoreTargets(caster, casterPosition, context =>
        {
            var prediction = Predict(context.Target);
            return GetRemainingPct(context.Target, prediction.HealthDamage.Max) > swallowed && !context.Target.HasTrait(UnitTrait.Summon)
                ? null
                : CalculateUtilityFromDamageEvent(new ProbableDamageEvent(context.Target, prediction), caster, new UnitPosition(context.CasterTile));
        });
        if (bucket.ChooseAction()?.Content.Target is not { } chosen) return bucket;
        return Random.NextBool(GetProbability(chosen, Predict(chosen).HealthDamage, swallowed)) ? bucket : new();

        DamagePredictionResult Predict(IEntity target) => Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage);
    }

    /// <summary>How many of the possible outcomes leave the target weak enough.</summary>
    private static Fix64 GetProbability(IEntity target, MinMaxDamage damage, int swallowed)
    {
        if (target.HasTrait(UnitTrait.Summon)) return Fix64.One;
        int lowest = GetRemainingPct(target, damage.Max), highest = GetRemainingPct(target, damage.Min);
        return (Fix64)Math.Max(Math.Min(highest, swallowed) - lowest + 1, 0) / (highest - lowest + 1);
    }

    private static int GetRemainingPct(IEntity target, int damage) =>
        (int)((Fix64)(target.GetStat(StatType.Health, StatPart.Current) - damage) / target.GetStat(StatType.Health, StatPart.Maximum) * 100);
}
