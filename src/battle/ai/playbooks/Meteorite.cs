
/*
 * Sorts the eligible targets into those that the average damage would kill and those that would
 * survive, then ranks each group by current attack.
 */
namespace KalnBattle.AI;

/// <summary>Prefers targets that would die, and among equals the one with the highest attack.</summary>
public sealed class MeteoritePlaybook() : Playbook<MeteoriteAbility>(ActiveAbilityType.Meteorite)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Bucket<UnitAction> bucket = new(), kills = new(), others = new();
        foreach (var context in GetEligibleTargetsSelectable(caster, casterPosition.MainTile))
        {
            // Targets that hold no unit are skipped, since there is no health or attack to judge.
            if (context.Target.GetUnit(State) is not { } unit) continue;
            int damage = Ability.Damage(abilityState).CalculateAverage(context);
            var prediction = Query.GetAttackPrediction(caster, unit, context.CasterTile, ActiveAbilityType, damage);
            (prediction.WillBeKill ? kills : others).AddAction(GenerateAction(casterPosition, context.Target, unit.GetStat(StatType.Attack, StatPart.Current)));
        }
        // Kills get the higher bucket value, 2 against 1, so attack only ranks targets within a
        // group.
        bucket.AddBucket(1, others);
        bucket.AddBucket(2, kills);
        return bucket;
    }
}
