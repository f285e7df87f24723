using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>
    /// Calculates distances, angles and places on the board. The facing value of a target describes its direction from the caster: 1 in front and 0 behind. For sweeps it goes on to 2 on the right side, so that a sweep from 0 to 2 passes each target once.
    /// </summary>
    public sealed class BoardGeometry(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const int Edges = 4, EndPoints = 3;

        /// <summary>The distance in tiles; 0 if one of them is missing.</summary>
        public int GetDistance(IBoardElementView? entity1, IBoardElementView? entity2) => entity1 == null || entity2 == null
            ? 0 : Query.GetDistance(Query.GetEntity(entity1.EntityId), Query.GetEntity(entity2.EntityId));
        public bool AreAdjacent(IBoardElementView? entity1, IBoardElementView? entity2) => entity1 != null && entity2 != null && Query.AreAdjacent(entity1, entity2);

        /// <param name="offset1">The offset from the first position, relative to its direction.</param>
        public float GetRealDistance(IBoardElementView? entity1, IBoardElementView? entity2, Vector3? offset1 = null)
        {
            if (entity1 == null || entity2 == null) return 0;
            var from = entity1.Position + Vector3.Transform(offset1 ?? default, Turn.Towards(entity1.Transform!.Forward));
            return ((from - entity2.Position) with { Y = 0 }).Length();
        }

        /// <summary>The angle from 0 to 180 degrees between the way to the target and the direction away from the player.</summary>
        public float GetAngle(IBoardElementView to, IBoardElementView from) =>
            to == null || from == null ? 0 : MathF.Abs(Vector3.UnitZ.AngleTo(to.Position - from.Position));

        /// <summary>The zero vector without units.</summary>
        public Vector3 GetUnitsCenter(IReadOnlyCollection<IBoardElementView> units)
        {
            var (sum, count) = (default(Vector3), 0);
            foreach (var unit in units)
            {
                if (unit == null) continue;
                sum += unit.Position;
                count++;
            }
            return count == 0 ? default : sum / count;
        }

        public Vector3 GetUnitsCenter(List<EntityId> entityId) => GetUnitsCenter(entityId.ConvertAll(id => Utils.Board.Units.Get(id)!));
        public Vector3 GetUnitsCenter<T>(List<T> messages) where T : IMessage => GetUnitsCenter(messages.ConvertAll(message => Utils.Board.Units.Get(message)!));

        public Dictionary<IMessage, float> GetFacingValuesForArc(List<IMessage> attackMessages)
        {
            Dictionary<IMessage, float> values = [];
            foreach (var message in attackMessages)
                values[message] = FindTarget(message) is { } target ? GetFacing(Caster, target.Position) : GetFacing(Caster, Caster.Position + Vector3.UnitZ);
            return values;
        }

        public Dictionary<IMessage, float> GetFacingValuesForArc(List<GroupMessage> attackMessages) => GetFacingValuesForArc([.. attackMessages]);

        /// <summary>Returns the facing values. Messages without a target on the board are left out.</summary>
        public Dictionary<IMessage, float> GetFacingValuesForArcSingleSide(List<IMessage> attackMessages)
        {
            Dictionary<IMessage, float> values = [];
            foreach (var message in attackMessages)
            {
                if (FindTarget(message) is { } target) values[message] = GetSingleSidedFacing(Caster, target.Position);
            }
            return values;
        }

        public Dictionary<UnitView, float> GetFacingValuesForArcSingleSide(UnitView? caster, List<UnitView> targets) => caster!.IsNullOrDisposed()
            ? [] : targets.Where(target => !target.IsNullOrDisposed()).Distinct().ToDictionary(target => target, target => GetSingleSidedFacing(caster!, target.Position));

        public float ClampEdgeCoordinate(float coordinate, float distance)
        {
            distance = float.Clamp(distance, 0, 0.5f);
            return float.Clamp(coordinate, distance, 1 - distance);
        }

        /// <param name="expandRect">The height of the point.</param>
        /// <param name="minDistanceFromEdge">The least distance from the corners, as a share of the edge.</param>
        public Vector3 GetRandomPointOnBoardEdge(float expandRect = 0, BoardEdge? boardEdge = null, float minDistanceFromEdge = 0)
        {
            var edge = boardEdge ?? (BoardEdge)Rng.Range(0, Edges);
            var along = ClampEdgeCoordinate(Rng.Value(), minDistanceFromEdge);
            return Views.GetBoardWorldPoint(edge switch
            {
                BoardEdge.Left => new(0, along),
                BoardEdge.Right => new(1, along),
                BoardEdge.Bottom => new(along, 0),
                _ => new(along, 1),
            }, expandRect);
        }

        /// <inheritdoc cref="GetRandomPointOnBoardEdge"/>
        public Line GetRandomHorizontalLineAcrossBoard(float expandRect = 0, bool straight = false, BoardEdge? boardEdge = null, float minDistanceFromEdge = 0)
        {
            var from = ClampEdgeCoordinate(Rng.Value(), minDistanceFromEdge);
            var side = (boardEdge ?? (BoardEdge)Rng.Range(0, Edges)) == BoardEdge.Right ? 1 : 0;
            var to = straight ? from : ClampEdgeCoordinate(Rng.Value(), minDistanceFromEdge);
            return new(Views.GetBoardWorldPoint(new(side, from), expandRect), Views.GetBoardWorldPoint(new(1 - side, to), expandRect));
        }

        /// <summary>Creates a path that wavers less and less towards its end. The end is added several times.</summary>
        public List<Vector3> CreateNoisyWayPoints(Vector3 startPosition, Vector3 endPosition, float spacing, float noiseScale, float noiseFrequency, int maxPoints = 20)
        {
            var (steps, length) = (maxPoints, Vector3.Distance(startPosition, endPosition));
            if (spacing > 0) steps = int.Max(steps, (int)(length / spacing));
            List<Vector3> points = [];
            for (var i = 0; i <= steps; i++)
            {
                var share = i / (float)steps;
                var at = Vector3.Lerp(startPosition, endPosition, share);
                var off = (1 - share) * noiseScale * Maths.Perlin((Clock.Now + at.X) * noiseFrequency, (Clock.Now + at.Z) * noiseFrequency);
                points.Add(at + new Vector3(off, 0, off));
            }
            for (var i = 0; i < EndPoints; i++) points.Add(endPosition);
            return points;
        }

        private IBoardElementView? FindTarget(IMessage message) => message.Group is { } group
            ? Utils.Board.Units.Get(group.EntityId) : Views.GetTileView(Utils.Stream.Info.GetEntityId(message.Step, TagKey.Damage_Empty_Target_Tile_Id));

        private static float GetFacing(AUnitView? caster, Vector3 target) =>
            Vector3.Dot(caster!.Transform.Forward.NormalizedOrZero(), (target - caster.Position).NormalizedOrZero()) * 0.5f + 0.5f;

        private static float GetSingleSidedFacing(AUnitView caster, Vector3 target)
        {
            var (facing, angle) = (GetFacing(caster, target), caster.Transform.Forward.AngleTo(target - caster.Position));
            return angle > 0 ? 2 - facing : facing;
        }
    }
}
