/*
 * Scores friends through repair predictions and enemies through a custom utility. The custom
 * utility needs the strongest enemy, which is searched on first use and then kept until
 * ResetCaches clears it.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Repairs friends, but always prefers to use the ability on the enemy with the highest attack among those that have a target.</summary>
public sealed class BattleTinkererRepairPlaybook()
    : ComparablePlaybook<BattleTinkererRepairAbility>(ActiveAbilityType.BattleTinkererRepair, UseWhen.Positive)
{
    /// <summary>
    /// Needed beside HighestAttackEnemy, because null is also a valid result: without the flag, a
    /// search that found nobody would be repeated for each enemy.
    /// </summary>
    private bool _didSearch;

    /// <summary>The enemy with the highest attack that has a target, found once for each search.</summary>
    public IEntity? HighestAttackEnemy { get; private set; }

    public override void ResetCaches()
    {
        base.ResetCaches();
        _didSearch = false;
        HighestAttackEnemy = null;
    }

    /// <summary>
    /// Friends get zero here, as their worth comes from MakeRepairPredictions. The first enemy
    /// evaluated triggers the search, so the possibleTargets of that call decide the result for
    /// later calls too.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        if (target.IsFriend(caster, State)) return 0;
        if (!_didSearch) FindHighestAttackEnemyWithTarget(caster, possibleTargets);
        return target.Equals(HighestAttackEnemy) ? BaseUtility.TAKE : 0;
    }

    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.RepairAmount().CalculateAverage(new AbilityEntities(caster: caster, target: target));
        return new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, amount, HealScope.Unit) } };
    }

    private void FindHighestAttackEnemyWithTarget(IEntity caster, IReadOnlyList<IEntity> possibleTargets)
    {
        int highest = 0;
        foreach (var unit in possibleTargets)
        {
            // Starting from 0 and skipping equal values means that an enemy without attack is
            // never chosen and that the first of equals wins: with 30, 50 and 50 it is the second
            // unit.
            if (unit.IsFriend(caster, State) || unit.GetStat(StatType.Attack, StatPart.Current) is var attack && attack <= highest) continue;
            if (GetAllNormalAttackTargets(unit).AllTargets.Count == 0) continue;
            highest = attack;
            HighestAttackEnemy = unit;
        }
        _didSearch = true;
    }
}
