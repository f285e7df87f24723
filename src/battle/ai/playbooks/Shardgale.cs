using KalnCore;

namespace KalnBattle.AI;

public sealed class ShardgalePlaybook() : ComparablePlaybook<ShardgaleAbility>(ActiveAbilityType.Shardgale, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState, isPrediction: true);
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain(), Ability.GetDamageProfile());
        var secondary = GetEntitiesFromSelector(Ability.GetPossibleSecondaryTargets(), caster, casterPosition, target);
        if (secondary.Count == 0) return events;
        // More grenades than tiles: each tile is struck more than once.
        var probability = (Fix64)Ability.GetNumSecondaryTargets() / secondary.Count;
        events.AddRange(GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, secondary, amount, Ability.GetHitsAdjacent(), Ability.GetDamageProfile(), probability));
        return events;
    }
}
