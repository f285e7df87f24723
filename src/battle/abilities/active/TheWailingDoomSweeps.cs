/*
 * Hands the base ability a diamond-shaped area ahead of the caster, narrowed to tiles in its view.
 */
namespace KalnBattle;

public sealed class TheWailingDoomSweepsAbility()
    : TheWailingDoom(EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWailingDoomSweeps_PendingTarget)
{
    private const int SideLength = 3;

    /// <summary>
    /// The diamond is laid out from Centre, so the caster's own tiles have to be taken out.
    /// </summary>
    public TargetsSelector GetConeTiles() => DSL.TilesInDiamondShape(Centre, Ahead, DSL.Direct(SideLength)) - DSL.CasterTiles;

    /// <summary>The tiles of the area that the caster can see.</summary>
    public override TargetsSelector GetAffectedTiles() => DSL.Unobscured(DSL.Caster, base.GetAffectedTiles());

    protected override TargetsSelector GetArea() => GetConeTiles();
}
