#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Moves units other than by walking, or apart from the battle.</summary>
    public sealed class MoveActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void AttachUnitToTransform(AUnitView targetView, SceneObject transformToAttachTo) { }
        public IEnumerator MoveInArcCoroutine(
            AUnitView unitView, Vector3 startPosition, Vector3 endPosition, float time, float arcHeight = 0, float scaleAtArcPeak = 1,
            IBoardElementView targetToFace = null, Action onFinish = null, Curve horizontalCurve = null) { yield break; }
        public IEnumerator MoveUnit(List<StepMessage> moveMessages) { yield break; }
        public IEnumerator MoveUnitVisuallyFromTileCoroutine(
            AUnitView unitView, TileView tileViewToWalkFrom, float moveTime, float spawnHeightOffset = 0) { yield break; }
        public void MoveUnitVisually(AUnitView unit, List<UnitMovementPathNode> path) { }
        public IEnumerator MoveUnitLogically(StepMessage moveMessage, float moveDuration) { yield break; }
        public IEnumerator TeleportUnit(
            AUnitView unit, List<StepMessage> moveMessages, float fadeTime, float moveTime, Action onStartAppear = null) { yield break; }
        public void StartTeleportUnit(AUnitView unit, float fadeTime) { }
        public IEnumerator CompleteTeleportUnit(
            AUnitView unit, List<StepMessage> moveMessages, float fadeTime, Action onStartAppear = null) { yield break; }
        public IEnumerator MoveUnitViewVisuallyLinear(AUnitView unitView, Vector3 startPosition, Vector3 endPosition, float time) { yield break; }
        public IEnumerator MoveUnitFollowingCurve(
            StepMessage moveMessage, float moveDuration, Curve horizontalCurve, Curve verticalCurve = null, float height = 0) { yield break; }
        public IEnumerator MoveUnitFollowingCurve(
            AUnitView unitView, Vector3 initPos, Vector3 finalPos, float moveDuration, Curve horizontalCurve, Curve verticalCurve = null,
            float height = 0) { yield break; }
        public Vector3 GetFlyStartPositionTopBottom(IBoardElementView relativeTo) => default;
    }
}
