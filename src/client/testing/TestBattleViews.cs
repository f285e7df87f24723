using Engine;
using KalnBattle;

namespace KalnClient;

public static class TestBattleViews
{
    /// <summary>Also what changes nothing about the battle, but how it looks.</summary>
    public static void Run(this TestBattle battle, TestBattleAction step, KalnGameViews views)
    {
        if (battle.Run(step) || step.Type is not (TestBattleActionType.RotateTo or TestBattleActionType.RotateTowards)) return;
        if (battle.GetUnitAt(step.From!) is not { } unit || views.GetActor(unit.Id) is not { } shown) return;
        if (step.Type == TestBattleActionType.RotateTo) shown.UpdateRotation(Turn.About(Vector3.UnitY, step.Degrees));
        else shown.LookAt(views.GetAllTiles().Find(tile => (tile.LogicalPosition.Column, tile.LogicalPosition.Row) == (step.To!.Col, step.To.Row))!);
    }
}
