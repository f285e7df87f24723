#nullable disable annotations
using KalnCore;

namespace KalnBattle;

public partial class ArmouredMight_MoveAbility
{
    const int MaxStartDistance = 3;

    /// <summary>The direction in which the unit faces at first: toward a boss platform near it that it could drive to in a straight line.</summary>
    public static Edge? GetStartRotation(IEntity entity, IMatchState state, IBattleQuery query, IPseudoRNG random)
    {
        if (entity.GetMainTile(state) is not { } mainTile) return Edge.South;
        var candidates = query.GetBossPlatforms().ConvertAll(platform => platform[0]).FindAll(tile =>
            !tile.Equals(mainTile) && query.IsOnStraightLine(mainTile, tile) && query.GetDistance(mainTile, tile) <= MaxStartDistance);
        if (candidates.Count == 0) return Edge.South;
        var target = candidates[random.Next(0, candidates.Count)];
        return mainTile.GetCoordinates().DirectionTo(target.GetCoordinates()) ?? Edge.South;
    }
}
