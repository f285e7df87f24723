using KalnCore;

namespace KalnBattle.AI;

/// <summary>Strikes the healthiest enemy that it can reach, and goes only where it can.</summary>
public sealed class ProperKilly_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.ProperKilly_NormalAttack)
{
    /// <summary>The best that can be struck from any position; the same for all positions of one search.</summary>
    private int? _highestHealth;

    public override void ResetCaches() => _highestHealth = null;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int health = GetHealth(target);
        return IsMeleeAttack(casterPosition, target) && health != GetHighestHealthOfMeleeTargets(casterPosition, possibleTargets)
            ? BaseUtility.SKIP
            : (Fix64)health + 1;
    }

    protected override bool IsValidTileForAbility(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions)
    {
        int best = GetHighestHealthOfMeleeTargets(unit, position);
        if (best == 0) return true;
        _highestHealth ??= possiblePositions.Max(possible => GetHighestHealthOfMeleeTargets(unit, possible));
        return best == _highestHealth;
    }

    private int GetHighestHealthOfMeleeTargets(IEntity unit, UnitPosition position) =>
        GetHighestHealthOfMeleeTargets(position, GetEligibleTargetsEntities(unit, position));

    private int GetHighestHealthOfMeleeTargets(UnitPosition casterPosition, IReadOnlyList<IEntity> possibleTargets)
    {
        int highest = 0;
        foreach (var target in possibleTargets)
            if (IsMeleeAttack(casterPosition, target)) highest = Math.Max(highest, GetHealth(target));
        return highest;
    }

    private bool IsMeleeAttack(UnitPosition casterPosition, IEntity target) => Query.AreUnitsInMelee(casterPosition, target.GetUnitPosition(State));

    private static int GetHealth(IEntity unit) => unit?.GetStat(StatType.Health, StatPart.Current) ?? 0;
}
