/*
 * At MatchStart, each of the two default teams gets its own count of units near those it already
 * has, owned by its first computer player in turn order. A team without such a player gets none.
 */
namespace KalnBattle;

/// <summary>Spawns additional units for each side that has a computer player.</summary>
public sealed class EnvAllyAndEnemyNpcsAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchStart);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        SpawnFor(TeamId.Team1_Default, Const.nrOfUnits) + SpawnFor(TeamId.Team2_DefaultEnemy, Const.nrOfUnits_2);

    private AbilityBehaviour SpawnFor(TeamId team, AbilityConstantType count)
    {
        var player = DSL.First(
            DSL.SortByFormula(DSL.Filter(DSL.PlayersByTeam(team), DSL.IsAIPlayer(DSL.ActiveTarget)), DSL.PlayerTurnOrder(DSL.ActiveTarget)), 1);
        // The bounds are 0 and one less than the number of ids, so 3 ids give an ordinal from 1 to
        // 3. It is drawn once per team, and selects both the unit id and the matching stats.
        var ordinal = 1 + DSL.RandomAmount(0, Config.GetNumberConstant(Const.nrOfUnitIds) - 1).Calculate();
        var level = Math.Max(1, DSL.PlayerAverageUnitLevel(DSL.PlayersByTeam(team)).Calculate());
        var options = SpawnUnitOptions.WithStatsFromConfigSpawn(
            Config, new(level), ordinal, abilitiesLevel: DSL.Direct(level), overrideType: UnitOverrideType.NPC);
        return DSL.If(
            player,
            DSL.Spawn(
                player, DSL.FreeTilesNearUnits(UnitsOf(team), Constant(count)), Config.GetDynamicStringConstant(Const.unitId, ordinal), options));
    }
}
