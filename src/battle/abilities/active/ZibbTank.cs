/*
 * Spawns a unit on a free adjacent tile, with stats from the config for the ability's level except
 * for its initial health. TankHealth supplies that health both to the spawn and to the
 * localization data, so a change to the formula reaches the described value too.
 */
namespace KalnBattle;

/// <summary>Spawns a tank that is stronger the later it comes.</summary>
public sealed class ZibbTankAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// With 0 earlier uses the ability is available; from 1 on it is refused.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.summonHpCurrent] = TankHealth(abilityState).Calculate(entities) };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SpawnUnitOptions.WithStatsFromConfig(Config, abilityState, DSL.AbilityLevelAmount(DSL.Owner, AbilityType)) with
        {
            Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            OverrideStatsFormulas = [new(StatType.Health, StatPart.Initial, TankHealth(abilityState))],
        };
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitId), options), entities);
    }

    /// <summary>
    /// Grows linearly with the rounds the caster has started: with summonHp 10, extraHp 5 and 3
    /// rounds, the health is 10 + 3 * 5 = 25.
    /// </summary>
    private IAmountFormula TankHealth(AbilityState abilityState) =>
        DSL.Sum(Variable(Var.summonHp, abilityState), DSL.Multiply(DSL.RoundsStarted(DSL.Caster), Variable(Var.extraHp, abilityState)));
}
