/*
 * Displaces units on the battlefield in arcs, curves, straight lines and teleports, and plays
 * movement messages. The geometric moves hand a per-frame step to Over, which turns battle time
 * into a share from 0 to 1, so nothing happens until the returned enumerator is run. Some methods
 * shift just the view, while others also consume step messages, and they differ in whether and
 * when they mark them as executed. A unit can be disposed while a coroutine waits, which is why
 * the steps test for that again in each frame.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Moves units in other ways than walking, or independently of the battle. Times are in seconds of battle time.</summary>
    public sealed class MoveActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// ScaleByHeight is the extra size per unit of spawn height, so an offset of 2 gives 1 +
        /// 0.25 * 2 = 1.5. BeyondBoard is a share of the board's size, added on both sides.
        /// </summary>
        private const float ScaleByHeight = 0.25f, BeyondBoard = 0.2f;

        /// <summary>Attaches the unit's bones to the object, which they follow from now on.</summary>
        public void AttachUnitToTransform(AUnitView targetView, SceneObject transformToAttachTo)
        {
            if (targetView.RootBone is not { } root)
            {
                KalnViewLogger.Log("RootBone is null on " + targetView.UnitSceneObject?.Name, LogTopic.BattleVisuals, LogLevel.Info);
                return;
            }
            root.SceneObject.Add<LockLocalPosition>();
            // The local pose is cleared after the parent is set because it is relative to the
            // parent. The root bone then sits exactly on the object's origin.
            root.SetParent(transformToAttachTo.Transform);
            (root.LocalPosition, root.LocalRotation) = (default, Quaternion.Identity);
        }

        /// <summary>Moves the unit in an arc without tilting it.</summary>
        public IEnumerator MoveInArcCoroutine(
            AUnitView unitView, Vector3 startPosition, Vector3 endPosition, float time, float arcHeight = 0, float scaleAtArcPeak = 1,
            IBoardElementView? targetToFace = null, Action? onFinish = null, Curve? horizontalCurve = null)
        {
            // The height of the end position is left out, so the unit lands at the height of the
            // start.
            var way = (endPosition - startPosition) with { Y = 0 };
            // A way of almost no length has no direction, so the unit keeps its present rotation.
            var ahead = way.Length() > 1e-5f ? Turn.Towards(way) : unitView.Transform.Rotation;
            // The direction is taken from the landing point, since the unit has turned fully to
            // the target only on arrival.
            var facing = targetToFace == null ? ahead : Turn.Towards((targetToFace.Position - endPosition) with { Y = 0 });
            return Over(time, share =>
            {
                // A lost unit skips the step but doesn't stop the clock, so onFinish is still
                // called at the end.
                if (unitView.IsNullOrDisposed()) return;
                // This parabola is 0 at both ends and 1 in the middle. At a share of 0.25 it is 4
                // * 0.25 * 0.75 = 0.75, so an arc height of 2 lifts the unit by 1.5.
                var arc = 4 * share * (1 - share);
                unitView.UpdatePosition(startPosition + way * (horizontalCurve?.At(share) ?? share) + new Vector3(0, arc * arcHeight, 0));
                unitView.Transform.Rotation = Quaternion.Lerp(ahead, facing, share);
                if (scaleAtArcPeak != 1) unitView.UpdateScale(1 + arc * (scaleAtArcPeak - 1));
            }, onFinish);
        }

        /// <summary>Moves the unit of the first message along its path.</summary>
        public IEnumerator MoveUnit(List<StepMessage> moveMessages)
        {
            if (moveMessages is not [var first, ..] || Utils.Board.Units.Get(first) is not { } unit) yield break;
            List<UnitMovementPathNode> path = [];
            foreach (var step in moveMessages)
            {
                // Messages of other units are passed over and stay unexecuted.
                if (step.EntityId != unit.EntityId) continue;
                path.Add(ChangePositionStepHandler.UnitMovementPathNodeFromStep(step, Views));
                // The step is marked while the path is being built, before the unit starts to
                // move.
                step.SetExecuted();
            }
            var isDone = false;
            unit.Move(path, () => isDone = true, animate: true);
            while (!isDone && !unit.IsDisposed) yield return null;
        }

        /// <summary>Moves the unit visually from a tile, or from above it, to its place.</summary>
        public IEnumerator MoveUnitVisuallyFromTileCoroutine(AUnitView unitView, TileView? tileViewToWalkFrom, float moveTime, float spawnHeightOffset = 0)
        {
            if (tileViewToWalkFrom == null || unitView.IsNullOrDisposed()) yield break;
            var (model, target) = (unitView.Transform, unitView.Position);
            unitView.Animator?.Set("Move", true);
            model.Position = tileViewToWalkFrom.PositionWithOffset + new Vector3(0, spawnHeightOffset, 0);
            // The model starts larger the higher it spawns, and shrinks to its normal size on the
            // way down.
            model.LocalScale = new(1 + ScaleByHeight * spawnHeightOffset);
            unitView.LookAt(target);
            // Only the model inside the unit moves, because the unit itself may be moved at the same time.
            model.localPositionTo(moveTime, default).OnBattleTime();
            if (spawnHeightOffset > 0) model.scaleTo(moveTime, 1f);
            yield return Utils.Flow.Wait.WaitForSeconds(moveTime);
            if (!unitView.IsDisposed) unitView.Animator?.Set("Move", false);
        }

        /// <summary>
        /// Places the unit on the first node without a logical change and then starts the movement
        /// without waiting for it. The path needs at least one node.
        /// </summary>
        public void MoveUnitVisually(AUnitView unit, List<UnitMovementPathNode> path)
        {
            unit.UpdateCurrentFeetTiles(path[0].FeetTiles, logically: false, updatePosition: true, playTileSounds: false);
            unit.Move(path, null, animate: true);
        }

        /// <summary>Moves the unit of the message to its tile in a straight line.</summary>
        public IEnumerator MoveUnitLogically(StepMessage moveMessage, float moveDuration)
        {
            if (moveMessage == null) yield break;
            var (unit, tile) = (Utils.Board.Units.Get(moveMessage), Utils.Board.Tiles.GetTileFromMoveMessage(moveMessage));
            if (unit == null || tile == null)
            {
                KalnViewLogger.Log($"MoveUnitLogically: {(unit == null ? "unit" : "tile")} not found", LogTopic.BattleVisuals, LogLevel.Error);
                yield break;
            }
            yield return MoveUnitViewVisuallyLinear(unit, unit.Position, tile.UnitPositionWithOffset(false), moveDuration);
            unit.UpdateCurrentFeetTiles(Views.GetTileViews(moveMessage.ParseUnitFeetTileIds()), logically: true, updatePosition: true, playTileSounds: false);
            // The message is marked after the movement, so it still counts as open while the unit
            // is under way.
            moveMessage.SetExecuted();
        }

        /// <summary>
        /// Runs both halves of a teleport. With a fade of 0.5 and a move time of 1, the messages
        /// run after 1.5 seconds, when the unit has faded out, and the fade-in takes another 0.5.
        /// </summary>
        public IEnumerator TeleportUnit(AUnitView? unit, List<StepMessage> moveMessages, float fadeTime, float moveTime, Action? onStartAppear = null)
        {
            if (unit!.IsNullOrDisposed() || moveMessages == null) yield break;
            StartTeleportUnit(unit!, fadeTime);
            yield return Utils.Flow.Wait.WaitForSeconds(moveTime + fadeTime);
            yield return CompleteTeleportUnit(unit!, moveMessages, fadeTime, onStartAppear);
        }

        /// <summary>
        /// Returns at once. The caller has to let the fade time pass and then run
        /// CompleteTeleportUnit, which brings the unit and its bars back.
        /// </summary>
        public void StartTeleportUnit(AUnitView unit, float fadeTime)
        {
            unit.HideHealthAndArmorBar(1);
            Utils.Effects.Fade.FadeOut(unit, fadeTime);
        }

        public IEnumerator CompleteTeleportUnit(AUnitView unit, List<StepMessage> moveMessages, float fadeTime, Action? onStartAppear = null)
        {
            unit.SetMoveDuration(0);
            try
            {
                yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(moveMessages);
            }
            finally
            {
                // The finally block restores the duration even if the enumerator is disposed
                // during the wait. Otherwise later moves of this unit would keep a duration of 0.
                unit.ResetMoveDuration();
            }
            onStartAppear?.Invoke();
            Utils.Effects.Fade.FadeIn(unit, fadeTime);
            yield return Utils.Flow.Wait.WaitForSeconds(fadeTime);
            unit.ShowHealthAndArmorBar();
        }

        /// <summary>
        /// Interpolates the height as well, unlike the arc, and leaves the unit's logical tiles
        /// alone.
        /// </summary>
        public IEnumerator MoveUnitViewVisuallyLinear(AUnitView unitView, Vector3 startPosition, Vector3 endPosition, float time) => Over(time, share =>
        {
            if (!unitView.IsNullOrDisposed()) unitView.UpdatePosition(Vector3.Lerp(startPosition, endPosition, share));
        });

        /// <summary>Moves the unit along a curve. The message isn't marked as executed.</summary>
        public IEnumerator MoveUnitFollowingCurve(
            StepMessage moveMessage, float moveDuration, Curve horizontalCurve, Curve? verticalCurve = null, float height = 0)
        {
            // This overload isn't an iterator, so the unit, its position and the tile are read at
            // the call and not at the first frame. Both must exist.
            var unit = Utils.Board.Units.Get(moveMessage);
            var end = Utils.Board.Tiles.GetTileFromMoveMessage(moveMessage)!.UnitPositionWithOffset(false);
            return MoveUnitFollowingCurve(unit!, unit!.Position, end, moveDuration, horizontalCurve, verticalCurve, height);
        }

        public IEnumerator MoveUnitFollowingCurve(
            AUnitView unitView, Vector3 initPos, Vector3 finalPos, float moveDuration, Curve horizontalCurve, Curve? verticalCurve = null, float height = 0)
        {
            if (moveDuration > 0) yield return Over(moveDuration, share =>
            {
                if (unitView.IsNullOrDisposed()) return;
                var at = Vector3.Lerp(initPos, finalPos, float.Clamp(horizontalCurve.At(share), 0, 1));
                // The vertical curve replaces the interpolated height and counts from the start:
                // with a height of 2 and a curve value of 0.5 the unit is 1 above it.
                if (verticalCurve != null) at.Y = initPos.Y + height * float.Clamp(verticalCurve.At(share), 0, 1);
                unitView.UpdatePosition(at);
            });
            // The curve may end short of 1, so the unit is put on the final position here. For a
            // duration of 0 this is the whole move.
            if (!unitView.IsNullOrDisposed()) unitView.UpdatePosition(finalPos);
        }

        /// <summary>Returns a point beyond the upper or the lower edge of the board as the player sees it, whichever is nearer.</summary>
        public Vector3 GetFlyStartPositionTopBottom(IBoardElementView relativeTo)
        {
            var board = Views.GetBoardRect();
            // A board from 0 to 10 gives the limits -2 and 12. The Y of the rectangle is the Z of
            // the world.
            var (low, high) = (board.Min - board.Size * BeyondBoard, board.Max + board.Size * BeyondBoard);
            var place = relativeTo.Position;
            // On a wide board the player's upper and lower edges lie along X, otherwise along Z.
            // The other coordinate is random within the middle of the range, between 2.2 and 7.8
            // for limits of -2 and 12.
            if (BattleShape.IsWide) return new(place.X < (low.X + high.X) / 2 ? low.X : high.X, place.Y, low.Y + (high.Y - low.Y) * Rng.Range(0.3f, 0.7f));
            return new(low.X + (high.X - low.X) * Rng.Range(0.3f, 0.7f), place.Y, place.Z < (low.Y + high.Y) / 2 ? low.Y : high.Y);
        }

        /// <summary>Calls the action in each frame with the share of the time that has passed. The last call has the value 1.</summary>
        internal static IEnumerator Over(float seconds, Action<float> step, Action? onFinish = null)
        {
            float share = 0;
            while (share < 1)
            {
                // The first call already includes a frame's time: 1 second at 0.4 per frame gives
                // 0.4, 0.8 and 1. Without a positive duration there is a single call with 1.
                share = seconds > 0 ? float.Clamp(share + BattleTime.DeltaTime / seconds, 0, 1) : 1;
                step(share);
                yield return null;
            }
            // This runs one frame after the step with 1, and not at all if the enumerator is
            // abandoned earlier.
            onFinish?.Invoke();
        }
    }
}
