/*
 * Spawns creatures on random tiles of the whole board, first in the opening turn, before any turn
 * has finished, and then whenever a spawning wave is completed. The event that triggered it
 * selects which of two counts applies.
 */
namespace KalnBattle;

/// <summary>Spawns creatures for the enemy at the start of the battle and after each wave.</summary>
public sealed class EnvDovozSmashAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.AmountIsZero(DSL.TotalTurnsFinished())) |
        DSL.On(EventTriggerType.CompletedSpawningWave);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var count = Constant(triggerType == EventTriggerType.CompletedSpawningWave ? Const.nrOfSummons_2 : Const.nrOfSummons);
        // Empty tiles are preferred. The wider set of tiles that can take a unit is used only if
        // none is empty.
        var free = DSL.CanAddUnit(DSL.AllTiles());
        return DSL.Spawn(
            EnemyPlayer, DSL.First(DSL.Randomize(DSL.EmptyTiles(free).Otherwise(free)), count), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)) with { EndUnitsTurn = true });
    }
}
