/*
 * Hands the base ability two parallel lines that start next to the caster, and the base burns and
 * strikes them.
 */
namespace KalnBattle;

public sealed class TheWailingDoomStrikesAbility()
    : TheWailingDoom(EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWailingDoomStrikes_PendingTarget)
{
    /// <summary>The area: two parallel lines of tiles.</summary>
    public TargetsSelector GetAreaTiles()
    {
        // Measured around Centre, this is the neighbour of the target from which the second line
        // starts.
        var side = DSL.NextTileClockwise(DSL.Target, Centre);
        // The subtraction comes last, so the caster's tiles leave both lines.
        return DSL.Tiles(DSL.Target) + GetTilesBehind(DSL.Target) + side + GetTilesBehind(side) - DSL.CasterTiles;
    }

    protected override TargetsSelector GetArea() => GetAreaTiles();

    private TargetsSelector GetTilesBehind(ITargetsSelector tile) =>
        DSL.TilesBehindInLine(tile, Ahead, new TilesBehindInLineSettings(untilBlocker: true, changePositionPerTile: true));
}
