/*
 * When the enemy starts its third turn, picks the tiles closest to the first team outside a
 * forbidden zone, spawns units there and lets each attack from where it stands.
 */
namespace KalnBattle;

/// <summary>Spawns reinforcements in the enemy's third turn. They arrive near the first team, but not next to it, and attack at once.</summary>
public sealed class EnvHeraldsOfDoomAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsTurnOf(EnemyPlayer) & DSL.AmountIsEqual(DSL.CurrentPlayerTurnsStarted(), DSL.Direct(3));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = UnitsOf(TeamId.Team1_Default);
        // The zone covers the team's own tiles and their neighbours. It is both removed from the
        // candidates and used to measure distance.
        var forbidden = DSL.Tiles(units) + DSL.AdjacentTiles(units);
        var candidates = DSL.Randomize(DSL.TilesWithoutPowerUps(DSL.CanAddUnit(DSL.AllTiles())) - forbidden);
        // Distance is sorted last and therefore decides. Utility and the random order can matter
        // only between tiles equally far away.
        var sorted = DSL.SortByFormula(
            DSL.SortTilesByUtility(candidates, DSL.None(), UtilityType.Tile), DSL.MinDistance(DSL.ActiveTarget, forbidden), ascending: true);
        return DSL.Spawn(
            EnemyPlayer, DSL.First(sorted, Variable(Var.nrOfSummons, abilityState)), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)) with
            {
                Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            });
    }
}
