using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when enough enemies are in reach. The less health the caster has, the fewer are enough.</summary>
public sealed class RockFormPlaybook() : Playbook<RockFormAbility>(ActiveAbilityType.RockForm)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        if (!IsValidCasterPosition(caster.GetComponent<HealthComponent>().RemainingPercentage(), targets.Count)) return new();
        int mainDamage = Ability.MainDamage(abilityState).CalculateAverage(), adjacentDamage = Ability.AdjacentDamage(abilityState).CalculateAverage();
        // The damage if no target were the main one.
        int sum = targets.Sum(target => Predict(target, adjacentDamage));
        return ScoreTargets(
            caster, casterPosition, context => sum - Predict(context.Target, adjacentDamage) + Predict(context.Target, mainDamage), minUtility: 1);

        int Predict(IEntity target, int damage) =>
            Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage).TotalDamage.Avg;
    }

    private static bool IsValidCasterPosition(Fix64 currentHpPct, int numEnemiesHit) =>
        numEnemiesHit >= (currentHpPct <= (Fix64)25 / 100 ? 0 : currentHpPct <= (Fix64)50 / 100 ? 2 : currentHpPct <= (Fix64)75 / 100 ? 3 : 4);
}
