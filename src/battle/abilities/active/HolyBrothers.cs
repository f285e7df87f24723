/*
 * Spawns units on free tiles beside an enemy and gives each a normal attack on it as part of the
 * spawn. Their armour and attack come from the config, their health from the caster.
 */
namespace KalnBattle;

/// <summary>Spawns brothers next to an enemy, which attack it. The longer the caster has fought, the more health they have.</summary>
public sealed class HolyBrothersAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    public int MaxAmountOfSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    /// <summary>
    /// Remaining health grows with each turn that the caster has started and is capped by its
    /// initial health. With Var.hp at 20 and a total of 100, three turns give 60, and seven give
    /// 100 instead of 140.
    /// </summary>
    public (IAmountFormula Remaining, IAmountFormula Total) GetRemainingAndTotalHpForSummons(AbilityState abilityState)
    {
        var total = DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Initial);
        return (DSL.Min(total, DSL.Multiply(Variable(Var.hp, abilityState), DSL.StatAmount(DSL.Caster, StatType.TurnsStarted))), total);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (remaining, total) = GetRemainingAndTotalHpForSummons(abilityState);
        // The free tiles nearest to the caster win, and fewer units appear if there are too few
        // tiles.
        var tiles = DSL.Cache(DSL.First(DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster), MaxAmountOfSummons()));
        return DSL.Spawn(DSL.Caster, tiles, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
                [Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState)],
            OverrideStatsFormulas = [new(StatType.Health, StatPart.Maximum, total), new(StatType.Health, StatPart.Current, remaining)],
            Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType),
        });
    }
}
