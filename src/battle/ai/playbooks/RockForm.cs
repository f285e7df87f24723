using KalnCore;

namespace KalnBattle.AI;

/// <summary>The less health it has, the fewer enemies it needs around it.</summary>
public sealed class RockFormPlaybook() : Playbook<RockFormAbility>(ActiveAbilityType.RockForm)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        if (!IsValidCasterPosition(caster.GetComponent<HealthComponent>().RemainingPercentage(), targets.Count)) return new();
        int mainDamage = Ability.MainDamage(abilityState).CalculateAverage(), adjacentDamage = Ability.AdjacentDamage(abilityState).CalculateAverage();
        // Each is either the main target or one of the others.
        int sum = targets.Sum(target => Predict(target, adjacentDamage));
        return ScoreTargets(
            caster, casterPosition, context => sum - Predict(context.Target, adjacentDamage) + Predict(context.Target, mainDamage), minUtility: 1);

        int Predict(IEntity target, int damage) =>
            Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage).TotalDamage.Avg;
    }

    private static bool IsValidCasterPosition(Fix64 currentHpPct, int numEnemiesHit) =>
        numEnemiesHit >= (currentHpPct <= (Fix64)25 / 100 ? 0 : currentHpPct <= (Fix64)50 / 100 ? 2 : currentHpPct <= (Fix64)75 / 100 ? 3 : 4);
}
