#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Turns units, or parts of them. Angles are degrees.</summary>
    public sealed class RotateActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void LookAt(AUnitView unit, EntityId entity) { }
        public void LookAt(AUnitView unit, HashSet<UnitView> units) { }
        public void LookAt(AUnitView unit, Vector3 position) { }
        public IEnumerator WaitForUnitRotation(IBoardElementView elementToRotate, EntityId unitToLookAt, float? rotationSpeed = null) { yield break; }
        public IEnumerator WaitForUnitRotation(AUnitView unitToRotate, EntityId unitToLookAt, float? rotationSpeed = null) { yield break; }
        public IEnumerator WaitForUnitRotation(
            AUnitView unitToRotate, IBoardElementView targetElement, float? rotationSpeed = null, bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForUnitRotation(
            AUnitView unitToRotate, Vector3 targetPosition, float? rotationSpeed = null, bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForCasterRotationTowardsInitialTarget(bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(EntityId entityId, bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(IBoardElementView tile, bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(Vector3 position, bool correctForHandedness = false) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(IReadOnlyCollection<UnitView> entities) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(List<StepMessage> messages) { yield break; }
        public IEnumerator WaitForCasterRotationTowardsPlayer() { yield break; }
        public IEnumerator WaitForCasterRotationTowardsAngle(
            float angleInDegrees, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForCasterRotationTowards(
            Vector3 position, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForTransformRotationTowardsAngle(
            Transform transformToRotate, float angleInDegrees, float duration, Curve speedCurve, bool correctForHandedness = false,
            Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForTransformRotationTowardsInitialTarget(
            Transform transformToRotate, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForTransformRotationTowards(
            Transform transformToRotate, EntityId entityId, float duration, Curve speedCurve, bool correctForHandedness = false,
            Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForTransformRotation(
            AUnitView parentUnit, Transform transformToRotate, IBoardElementView targetElement, float duration, Curve speedCurve,
            bool correctForHandedness = false, Quaternion? offsetRotation = null) { yield break; }
        public IEnumerator WaitForTransformRotation(
            AUnitView parentUnit, Transform transformToRotate, float angleInDegrees, float duration, Curve speedCurve,
            bool correctForHandedness = false, Quaternion? offsetRotation = null) { yield break; }
    }
}
