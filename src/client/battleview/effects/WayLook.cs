using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Some get further than their legs would take them: a sign beside their goal tells what drives them.</summary>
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
