/*
 * Turns units, the caster or single transforms towards an entity, a position or an angle. The
 * LookAt methods act at once; the WaitFor methods are coroutines, or return one, and turn nothing
 * until it is run. Targets are narrowed step by step, from entity id to board element to position,
 * until LookAt of the unit view does the turning, and guards along the way end the coroutine
 * early. One family turns at a speed, ROTATION_SPEED by default, the other in a given duration
 * along a Curve.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Turns units or parts of them. Angles are in degrees. Missing units are skipped without waiting.</summary>
    public sealed class RotateActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>The speed of rotation, per second.</summary>
        public const float ROTATION_SPEED = 15;
        public void LookAt(AUnitView unit, EntityId entity)
        {
            // An id without a view leaves the unit as it stands.
            if (Views.GetBoardElementView(entity) is { } element) unit.LookAt(element);
        }

        public void LookAt(AUnitView unit, HashSet<UnitView> units) => unit.LookAt(Utils.Board.Geometry.GetUnitsCenter(units));
        public void LookAt(AUnitView unit, Vector3 position) => unit.LookAt(position);

        // Rotations at a given speed

        public IEnumerator WaitForUnitRotation(IBoardElementView elementToRotate, EntityId unitToLookAt, float? rotationSpeed = null) =>
            WaitForUnitRotation(elementToRotate as UnitView, unitToLookAt, rotationSpeed);
        public IEnumerator WaitForUnitRotation(AUnitView? unitToRotate, EntityId unitToLookAt, float? rotationSpeed = null)
        {
            if (unitToRotate == null) yield break;
            SetStatus(() => $"WaitForUnitRotation(unitToRotate: {unitToRotate.EntityId}, unitToLookAt: {unitToLookAt})");
            // The id is looked up when the coroutine runs, not when it is created, so a unit that
            // appeared in between is found. An unknown id gives null, which ends the next
            // overload.
            yield return WaitForUnitRotation(unitToRotate, Utils.Board.Units.Get(unitToLookAt), rotationSpeed);
        }

        public IEnumerator WaitForUnitRotation(
            AUnitView? unitToRotate, IBoardElementView? targetElement, float? rotationSpeed = null, bool correctForHandedness = false)
        {
            // A unit can't turn to itself.
            if (unitToRotate == null || targetElement is null or AUnitView { IsDisposed: true } || ReferenceEquals(targetElement, unitToRotate)) yield break;
            SetStatus(() => $"WaitForUnitRotation(unitToRotate: {unitToRotate.EntityId}, targetElement.VisualPosition: {targetElement.VisualPosition}");
            // The target's position is read once, as the turn begins, so a target that moves later
            // isn't followed.
            yield return WaitForUnitRotation(unitToRotate, targetElement.Transform!.Position, rotationSpeed, correctForHandedness);
        }

        /// <summary>
        /// The last step of the turns by speed. A null rotationSpeed becomes ROTATION_SPEED here,
        /// so the caster methods that pass null turn at 15.
        /// </summary>
        public IEnumerator WaitForUnitRotation(AUnitView unitToRotate, Vector3 targetPosition, float? rotationSpeed = null, bool correctForHandedness = false)
        {
            if (unitToRotate.IsNullOrDisposed()) yield break;
            SetStatus(() => $"WaitForUnitRotation(unitToRotate: {unitToRotate.EntityId}, targetPosition: {targetPosition}");
            yield return unitToRotate.LookAt(targetPosition, rotationSpeed ?? ROTATION_SPEED, correctForHandedness);
        }

        /// <summary>
        /// Without an ability context the target is null, and the guard in WaitForUnitRotation ends
        /// the coroutine at once.
        /// </summary>
        public IEnumerator WaitForCasterRotationTowardsInitialTarget(bool correctForHandedness = false) =>
            WaitForCasterRotationTowards(Shared.AbilityContext?.GetInitialTarget(), correctForHandedness);
        public IEnumerator WaitForCasterRotationTowards(EntityId entityId, bool correctForHandedness = false) =>
            WaitForCasterRotationTowards(Views.GetBoardElementView(entityId), correctForHandedness);
        public IEnumerator WaitForCasterRotationTowards(IBoardElementView? tile, bool correctForHandedness = false) =>
            WaitForUnitRotation(Shared.AbilityContext?.Caster, tile, null, correctForHandedness);
        public IEnumerator WaitForCasterRotationTowards(Vector3 position, bool correctForHandedness = false) =>
            WaitForUnitRotation(Caster, position, null, correctForHandedness);
        /// <summary>
        /// The centre is computed when this method is called, not when the returned coroutine runs,
        /// so units that move in between don't shift the target.
        /// </summary>
        public IEnumerator WaitForCasterRotationTowards(IReadOnlyCollection<UnitView> entities) => WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(entities));
        public IEnumerator WaitForCasterRotationTowards(List<StepMessage> messages) => WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(messages));
        /// <summary>
        /// The turn needs a point and not a direction, so one is put 10 units from the caster,
        /// opposite to the transformed vector. With a caster at (3, 0, 2) and a transform that
        /// changed nothing, the point would be (3, 0, -8).
        /// </summary>
        public IEnumerator WaitForCasterRotationTowardsPlayer() => WaitForCasterRotationTowards(Caster.Position - Vector3.Transform(new(0, 0, 10), BattleShape.ToPlayer));

        // Rotations in a given time along a curve

        public IEnumerator WaitForCasterRotationTowardsAngle(
            float angleInDegrees, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) =>
            WaitForTransformRotationTowardsAngle(Caster?.Transform, angleInDegrees, duration, speedCurve, correctForHandedness, offsetRotation);

        /// <summary>
        /// Turns the caster's own Transform. The duration is fixed, whatever the angle, so a half
        /// turn takes as long as a small one.
        /// </summary>
        public IEnumerator WaitForCasterRotationTowards(
            Vector3 position, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null)
        {
            // The guard has to come first, because both the status text and the turn read
            // Caster.Transform.
            if (Caster.IsNullOrDisposed()) yield break;
            SetStatus(() => $"WaitForTransformRotation(transformToRotate: {Caster.Transform.SceneObject.Name}, position: {position}");
            yield return Caster.LookAt(Caster.Transform, position, duration, speedCurve, correctForHandedness, offsetRotation);
        }

        /// <summary>
        /// The caster is the unit that carries out the turn, but the transform can be a different
        /// one, such as a part of its model.
        /// </summary>
        public IEnumerator WaitForTransformRotationTowardsAngle(
            Transform? transformToRotate, float angleInDegrees, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) =>
            WaitForTransformRotation(Caster, transformToRotate, angleInDegrees, duration, speedCurve, correctForHandedness, offsetRotation);
        public IEnumerator WaitForTransformRotationTowardsInitialTarget(
            Transform transformToRotate, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) =>
            WaitForTransformRotation(
                Shared.AbilityContext?.Caster!, transformToRotate, Shared.AbilityContext?.GetInitialTarget(), duration, speedCurve, correctForHandedness, offsetRotation);
        public IEnumerator WaitForTransformRotationTowards(
            Transform transformToRotate, EntityId entityId, float duration, Curve speedCurve, bool correctForHandedness = false, Quaternion? offsetRotation = null) =>
            WaitForTransformRotation(Caster, transformToRotate, Views.GetBoardElementView(entityId), duration, speedCurve, correctForHandedness, offsetRotation);

        /// <summary>
        /// parentUnit runs the turn and transformToRotate is what gets turned, so both have to
        /// exist. The target's position is read once, at the start.
        /// </summary>
        public IEnumerator WaitForTransformRotation(
            AUnitView parentUnit, Transform transformToRotate, IBoardElementView? targetElement, float duration, Curve speedCurve, bool correctForHandedness = false,
            Quaternion? offsetRotation = null)
        {
            if (parentUnit.IsNullOrDisposed() || transformToRotate == null || targetElement == null) yield break;
            SetStatus(() => $"WaitForTransformRotation(transformToRotate: {transformToRotate.SceneObject.Name}, targetElement.VisualPosition: {targetElement.VisualPosition}");
            yield return parentUnit.LookAt(transformToRotate, targetElement.Transform!.Position, duration, speedCurve, correctForHandedness, offsetRotation);
        }

        /// <summary>
        /// The angle needs no target to be looked up, so only the unit and the transform are
        /// checked.
        /// </summary>
        public IEnumerator WaitForTransformRotation(
            AUnitView parentUnit, Transform? transformToRotate, float angleInDegrees, float duration, Curve speedCurve, bool correctForHandedness = false,
            Quaternion? offsetRotation = null)
        {
            if (parentUnit.IsNullOrDisposed() || transformToRotate == null) yield break;
            SetStatus(() => $"WaitForTransformRotation(transformToRotate: {transformToRotate.SceneObject.Name}, angleInDegrees: {angleInDegrees}");
            yield return parentUnit.LookAt(transformToRotate, angleInDegrees, duration, speedCurve, correctForHandedness, offsetRotation);
        }
    }
}
