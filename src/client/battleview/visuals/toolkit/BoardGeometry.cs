#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Distances, angles and places on the board.</summary>
    public sealed class BoardGeometry(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public int GetDistance(IBoardElementView entity1, IBoardElementView entity2) => default;
        public bool AreAdjacent(IBoardElementView entity1, IBoardElementView entity2) => default;
        public float GetRealDistance(IBoardElementView entity1, IBoardElementView entity2, Vector3? offset1 = null) => default;
        public float GetAngle(IBoardElementView to, IBoardElementView from) => default;
        public Vector3 GetUnitsCenter(IReadOnlyCollection<IBoardElementView> units) => default;
        public Vector3 GetUnitsCenter(List<EntityId> entityId) => default;
        public Vector3 GetUnitsCenter(List<StepMessage> messages) => default;
        public Dictionary<IMessage, float> GetFacingValuesForArc(List<IMessage> attackMessages) => default;
        public Dictionary<IMessage, float> GetFacingValuesForArc(List<GroupMessage> attackMessages) => default;
        public Dictionary<IMessage, float> GetFacingValuesForArcSingleSide(List<IMessage> attackMessages) => default;
        public Dictionary<UnitView, float> GetFacingValuesForArcSingleSide(UnitView caster, List<UnitView> targets) => default;
        public float ClampEdgeCoordinate(float coordinate, float distance) => default;
        public Vector3 GetRandomPointOnBoardEdge(float expandRect = 0, BoardEdge? boardEdge = null, float minDistanceFromEdge = 0) => default;
        public Line GetRandomHorizontalLineAcrossBoard(
            float expandRect = 0, bool straight = false, BoardEdge? boardEdge = null, float minDistanceFromEdge = 0) => default;
        public List<Vector3> CreateNoisyWayPoints(
            Vector3 startPosition, Vector3 endPosition, float spacing, float noiseScale, float noiseFrequency, int maxPoints = 20) => default;
    }
}
