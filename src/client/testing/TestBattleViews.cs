/*
 * Offers a step to the battle first and applies it to the displayed unit only if the battle
 * returns false.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

public static class TestBattleViews
{
    /// <summary>Runs a step of a test battle. Some steps do not change the battle but only its view.</summary>
    public static void Run(this TestBattle battle, TestBattleAction step, KalnGameViews views)
    {
        // The place is From, or UnitAt when From is null; a step without a place, a unit there or
        // an actor for that unit ends silently.
        if (battle.Run(step) || (step.From ?? step.UnitAt) is not { } place || battle.GetUnitAt(place) is not { } unit || views.GetActor(unit.Id) is not { } shown) return;
        switch (step.Type)
        {
            case TestBattleActionType.RotateTo: shown.UpdateRotation(Turn.About(Vector3.UnitY, step.Degrees)); break;
            // Tiles are matched by column and row, so this step needs To.
            case TestBattleActionType.RotateTowards: shown.LookAt(views.GetAllTiles().Find(tile => (tile.LogicalPosition.Column, tile.LogicalPosition.Row) == (step.To!.Col, step.To.Row))!); break;
            case TestBattleActionType.SetStatInView:
                // An amount of 5 is sent as both the modification and its change, with entity 0; a
                // stat without keys sends an empty update.
                shown.UpdateStats(TransformUnitOperation.ModStatTransformConfigs.TryGetValue(step.Stat, out var keys)
                    ? new() { [keys.ModificationKey] = step.Amount, [keys.ModificationChangeKey] = step.Amount, [keys.ModificationEntityKey] = 0 } : []);
                break;
        }
    }
}
