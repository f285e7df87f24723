using KalnCore;

namespace KalnBattle.AI;

/// <summary>Attacks the healthiest enemy in melee reach, and uses only positions from which the healthiest of all can be attacked.</summary>
public sealed class ProperKilly_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.ProperKilly_NormalAttack)
{
    /// <summary>The health of the healthiest enemy that the caster can attack in melee from any position, cached for one search.</summary>
    private int? _highestHealth;

    public override void ResetCaches() => _highestHealth = null;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        IsMeleeAttack(casterPosition, target) && !IsHighestHealthMeleeTarget(casterPosition, target, possibleTargets)
            ? BaseUtility.SKIP
            : (Fix64)GetHealth(target) + 1;

    protected override bool IsValidTileForAbility(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions)
    {
        if (GetHighestHealthMeleeTarget(unit, position) is not { } best) return true;
        _highestHealth ??= GetHealth(GetHighestHealthMeleeTarget(unit, possiblePositions));
        return GetHealth(best) == _highestHealth;
    }

    /// <summary>Whether no other melee target has more health.</summary>
    private bool IsHighestHealthMeleeTarget(UnitPosition casterPosition, IEntity target, IReadOnlyList<IEntity> possibleTargets) =>
        GetHealth(target) == GetHealth(GetHighestHealthMeleeTarget(casterPosition, possibleTargets));

    private IEntity? GetHighestHealthMeleeTarget(IEntity unit, ICollection<UnitPosition> possiblePositions) =>
        GetHealthiest(possiblePositions.Select(position => GetHighestHealthMeleeTarget(unit, position)));

    private IEntity? GetHighestHealthMeleeTarget(IEntity caster, UnitPosition casterPosition) =>
        GetHighestHealthMeleeTarget(casterPosition, GetEligibleTargetsEntities(caster, casterPosition));

    private IEntity? GetHighestHealthMeleeTarget(UnitPosition casterPosition, IReadOnlyList<IEntity> possibleTargets) =>
        GetHealthiest(possibleTargets.Where(target => IsMeleeAttack(casterPosition, target)));

    /// <summary>The unit with the most health, and the first one among equals; null when no unit has any.</summary>
    private static IEntity? GetHealthiest(IEnumerable<IEntity?> units)
    {
        IEntity? healthiest = null;
        foreach (var unit in units)
            if (GetHealth(unit) > GetHealth(healthiest)) healthiest = unit;
        return healthiest;
    }

    private bool IsMeleeAttack(UnitPosition casterPosition, IEntity target) => Query.AreUnitsInMelee(casterPosition, target.GetUnitPosition(State));

    private static int GetHealth(IEntity? unit) => unit?.GetStat(StatType.Health, StatPart.Current) ?? 0;
}
