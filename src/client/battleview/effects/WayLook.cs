using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows a sign beside the goal of a unit whose ability lets it move further than usual.</summary>
internal static class WayLook
{
    private const float Size = 0.75f, Tile = 3.5f, Beyond = 0.3f;

    public static void Show(IKalnGameViews views, AUnitView unit, TileView end)
    {
        if (unit.IsNullOrDisposed() || !Camera.CanRender || unit.GetAbility(TriggeredAbilityType.AdrenalGlands) == null) return;
        if (Vector3.Distance(unit.Position, end.PositionWithOffset) < (unit.Movement + Beyond) * Tile) return;
        AbilitySigns.Show(views, end, "glands", Element.Blood, Size);
    }
}
