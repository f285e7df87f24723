/*
 * Scores a chained attack for the computer. ShouldExecute first rejects targets whose chain has
 * fewer than two units, CalculateCustomUtility then rewards a killing first hit by chain length,
 * and MakeDamagePredictions describes the attack on the chosen target alone, so later hits along
 * the chain add no predicted damage here.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability on chains of at least two enemies. If the first attack kills, longer chains are preferred.</summary>
public sealed class DanceOfDaggersPlaybook() : ComparablePlaybook<DanceOfDaggersAbility>(ActiveAbilityType.DanceOfDaggers, UseWhen.Positive)
{
    private const int DefaultMultiplier = 10;

    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && GetChainLength(target) > 1;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        var weights = UtilitiesDatabase.GetUtilityConfig(UtilityType.DanceOfDaggers, UtilityConfigCollectionType.Default);
        // The config entry wins over the constant, even when it is 0, which switches the bonus
        // off.
        int multiplier = weights.TryGetValue("ChainLengthMultiplier", out int configured) ? configured : DefaultMultiplier;
        int damage = Ability.AttackAmount(abilityState).CalculateAverage();
        // With the default multiplier, a killing hit on a chain of 3 gives 3 * 10 = 30. Without a
        // kill the result is 0, however long the chain.
        return Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, damage).WillBeKill ? GetChainLength(target) * multiplier : 0;
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, Ability.AttackAmount(abilityState));

    private int GetChainLength(IEntity target) => Query.GetChainedUnits(target, onlyFriends: true).Count;
}
