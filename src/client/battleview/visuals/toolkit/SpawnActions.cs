/*
 * Brings new units onto the board and keeps the messages around their arrival in order. The
 * variants with an entrance run through Spawn, which checks the message, plays what comes before
 * the unit, adds it, fades it in, applies its leading value changes, hands it to a callback and
 * plays the rest. The variants add movement or scaling, either inside that callback, while the
 * rest is still to play, or after Spawn has ended. SpawnUnitHidden follows a similar path without
 * the fade, and SpawnTemporaryUnit needs no message. The coroutines do nothing until they are run.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shows the arrival of units and plays the other messages of their groups.</summary>
    public sealed class SpawnActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const float FadeTime = 0.25f, ScaleTime = 0.2f, AtOnceSolid = 0.02f, AtOnce = 9999;
        private const int UpperHalf = 4;
        private const string Trail = "SummonTrailEffect";

        public IEnumerator WaitForSpawnUnitWithFadeIn(
            GroupMessage spawnMessage, SceneObject? spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            Action<UnitView>? returnValueCallback = null, Action<StepMessage>? onSpawn = null) =>
            Spawn("SpawnUnitWithFadeIn", spawnMessage, spawnEffect, spawnEffectPivotPoint, returnValueCallback, onSpawn);

        /// <summary>Adds a unit without showing it. The callback has to make it visible.</summary>
        public IEnumerator SpawnUnitHidden(GroupMessage spawnMessage, Action<UnitView>? returnValueCallback = null)
        {
            if (!Utils.Stream.Messages.IsValidMessage("SpawnUnitHidden", spawnMessage, GroupType.AddUnit)) yield break;
            yield return PlayMessagesBeforeUnit(spawnMessage);
            var unit = AddUnit(spawnMessage);
            Utils.Flow.Execute.ExecuteEffectsRespondingToAddUnitMessage(spawnMessage);
            if (unit == null) yield break;
            unit.HideHealthAndArmorBar(AtOnce);
            // The alpha is 0 before the callback gets the unit, so the callback can start its
            // reveal from nothing. The remaining messages are played only after it has returned.
            unit.GetFadeEffect()?.SetAlphaAmount(0);
            returnValueCallback?.Invoke(unit);
            yield return PlayRest(spawnMessage);
        }

        /// <param name="startOffset">The additional height at which the unit starts.</param>
        public IEnumerator SpawnUnitWithRaiseFromGround(
            GroupMessage spawnMessage, SceneObject? spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, float time = 0.2f,
            float startOffset = -5, Action<UnitView>? returnValueCallback = null, Action<StepMessage>? onSpawn = null) =>
            Spawn("SpawnUnitWithRaiseFromGround", spawnMessage, spawnEffect, spawnEffectPivotPoint, unit =>
            {
                // The callback comes first, so a position that it gives the unit becomes the
                // landing point, which ComeFrom reads afterwards.
                returnValueCallback?.Invoke(unit);
                // With the default offset of -5, a unit at height 0 starts at -5 and reaches 0
                // after 0.2 seconds. With an offset of 3 it comes down from above and keeps the
                // slower fade that Spawn has started.
                ComeFrom(unit, unit.Transform.Position + new Vector3(0, startOffset, 0), time);
                // The ground hides whoever is still below it.
                if (startOffset < 0) unit.PlayFadeIn(fadeTime: AtOnceSolid);
            }, onSpawn);

        public IEnumerator SpawnUnitWithMoveFromParent(
            GroupMessage spawnMessage, SceneObject? spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, float time = 0.2f)
        {
            UnitView? unit = null;
            yield return Spawn("SpawnUnitWithMoveFromParent", spawnMessage, spawnEffect, spawnEffectPivotPoint, added => unit = added);
            // The variable stays null if Spawn rejected the message or found no unit, and the
            // messages that Spawn played may have removed the unit since, so both are checked.
            if (unit!.IsNullOrDisposed()) yield break;
            // The movement is only started here, not awaited: the coroutine ends while the model
            // is still on its way.
            ComeFrom(unit!, Caster.Position, time);
            Utils.Effects.Instantiate.InstantiateEffectAt(spawnEffect, Caster);
        }

        /// <summary>Lets the unit walk in from behind, so that it need not turn around.</summary>
        public IEnumerator WaitForSpawnUnitCorrectFacing(
            GroupMessage spawnMessage, SceneObject? spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            Action<UnitView>? returnValueCallback = null, Action<StepMessage>? onSpawn = null, float walkInTime = 0.3f) =>
            WaitForSpawnUnitWithFadeIn(spawnMessage, spawnEffect, spawnEffectPivotPoint, unit =>
            {
                if (Utils.Board.Tiles.GetSpawnTile(spawnMessage) is not { } tile) return;
                var geometry = Utils.Board.Geometry;
                var around = Utils.Board.Tiles.GetSurroundingTiles(tile.EntityId, distance: 2);
                // For a row greater than 4 the smallest angle wins and, among equal ones, the
                // greatest distance; otherwise the largest angle and then the smallest distance.
                // Given tiles with angle and distance (30, 1), (30, 2) and (90, 1), the first case
                // picks (30, 2) and the second (90, 1). Without surrounding tiles, origin is null.
                var origin = unit.VisualPosition.Row > UpperHalf
                    ? around.OrderBy(other => geometry.GetAngle(other, tile)).ThenByDescending(other => geometry.GetDistance(other, tile)).FirstOrDefault()
                    : around.OrderByDescending(other => geometry.GetAngle(other, tile)).ThenBy(other => geometry.GetDistance(other, tile)).FirstOrDefault();
                ActivateSummonTrailEffect(unit);
                // A callback can't yield, so the walk is started as a coroutine of its own and
                // runs while Spawn goes on with the remaining messages.
                Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveUnitVisuallyFromTileCoroutine(unit, origin, walkInTime));
                returnValueCallback?.Invoke(unit);
            }, onSpawn);

        public IEnumerator SpawnAndWaitForUnitWalkIn(
            GroupMessage spawnMessage, float moveTime = 0.1f, SceneObject? spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            float spawnHeightOffset = 0, bool selectRandomInsteadOfClosestToCaster = false, Action<StepMessage>? onSpawn = null)
        {
            UnitView? unit = null;
            yield return Spawn("SpawnAndWaitForUnitWalkIn", spawnMessage, spawnEffect, spawnEffectPivotPoint, added => unit = added, onSpawn);
            if (unit!.IsNullOrDisposed()) yield break;
            ActivateSummonTrailEffect(unit);
            var tiles = Utils.Board.Tiles;
            // Chosen only after Spawn has ended, so the remaining messages have been played before
            // a free tile is looked for.
            var origin = selectRandomInsteadOfClosestToCaster ? tiles.GetRandomFreeTileSurroundingSpawnLocation(spawnMessage) : tiles.GetClosestFreeTileToCaster(spawnMessage);
            yield return Utils.Actions.Move.MoveUnitVisuallyFromTileCoroutine(unit!, origin, moveTime, spawnHeightOffset);
        }

        /// <param name="walkInDistance">The share of the way from the tile that the unit has already covered.</param>
        [SuppressMessage("Style", "IDE0060", Justification = "Whoever comes from a certain tile comes over the ground.")]
        public IEnumerator SpawnAndWaitForUnitWalkIn(
            GroupMessage spawnMessage, TileView tileViewToWalkFrom, float moveTime = 0.1f, SceneObject? spawnEffect = null,
            UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, float spawnHeightOffset = 0, float walkInDistance = 1,
            Action<UnitView>? returnValueCallback = null, Action<StepMessage>? onSpawn = null)
        {
            UnitView? unit = null;
            yield return Spawn("SpawnAndWaitForUnitWalkIn", spawnMessage, spawnEffect, spawnEffectPivotPoint, added => unit = added, onSpawn);
            if (unit!.IsNullOrDisposed()) yield break;
            returnValueCallback?.Invoke(unit!);
            ActivateSummonTrailEffect(unit);
            // Read after the callback and before ComeFrom displaces the model, because it is both
            // the end of the walk and the point to face.
            var target = unit!.Position;
            // A share of 0 starts at the tile and 1 at the target; 0.25 on a way of 4 units leaves
            // 3 to walk. Values outside 0 to 1 are clamped, and a missing tile makes the unit
            // start at its target.
            ComeFrom(unit, Vector3.Lerp(tileViewToWalkFrom?.PositionWithOffset ?? target, target, float.Clamp(walkInDistance, 0, 1)), moveTime);
            unit.LookAt(target);
            yield return MoveFalse(unit, moveTime);
        }

        /// <param name="useRootAsOrigin">Whether the unit grows from its root bone.</param>
        public IEnumerator SpawnUnitWithScaleIn(
            GroupMessage spawnMessage, bool useRootAsOrigin = false, SceneObject? spawnEffect = null,
            UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, Action<UnitView>? returnValueCallback = null, Action<StepMessage>? onSpawn = null)
        {
            UnitView? unit = null;
            yield return Spawn("SpawnUnitWithScaleIn", spawnMessage, spawnEffect, spawnEffectPivotPoint, added => unit = added, onSpawn);
            if (unit!.IsNullOrDisposed()) yield break;
            returnValueCallback?.Invoke(unit!);
            Utils.Effects.Instantiate.InstantiateEffectAt(spawnEffect, unit, spawnEffectPivotPoint);
            var body = useRootAsOrigin && unit!.RootBone != null ? unit.RootBone : unit!.Transform;
            // The size has to be saved before the scale is set to zero, since the tween grows back
            // to it. Reading it after the callback keeps a scale that the callback has set. The
            // tween isn't awaited.
            var size = body.LocalScale;
            body.LocalScale = default;
            Tween.To(body, () => body.LocalScale, value => body.LocalScale = value, size, ScaleTime);
        }

        public IEnumerator MoveFalse(AUnitView unitView, float time)
        {
            yield return Utils.Flow.Wait.WaitForSeconds(time);
            // Checked after the wait, because the unit can be gone by then.
            if (!unitView.IsNullOrDisposed()) unitView.Animator?.Set("Move", false);
        }

        /// <summary>Removes the messages that concern the entity from the list.</summary>
        public void FilterMessagesWithEntityIdOut(List<IMessage> messages, EntityId entity) =>
            messages.RemoveAll(message => DoesMessageHaveEntityIdInMessageOrChildren(message, entity));
        /// <summary>
        /// Descends through nested groups at any depth, so one matching child is enough to match
        /// its whole group. Without a group the second half is null, which the comparison with true
        /// turns into false.
        /// </summary>
        public bool DoesMessageHaveEntityIdInMessageOrChildren(IMessage message, EntityId entity) =>
            message.EntityId == entity || message.Group?.Messages.Any(child => DoesMessageHaveEntityIdInMessageOrChildren(child, entity)) == true;

        /// <summary>Creates a unit that exists only in the view.</summary>
        public PlaceholderUnitView? SpawnTemporaryUnit(
            string unitId, IBoardElementView position, IBoardElementView? lookAt = null, PlayerId playerId = (PlayerId)(-1))
        {
            var unit = Views.AddTemporaryUnit(unitId, position.VisualPosition.Column, position.VisualPosition.Row, lookAt, playerId);
            // The unit doesn't come from an AddUnit message, so its animation events are connected
            // to the context here.
            if (unit != null) Shared.Context.SubscribeToAnimationEvents(unit, unit.UnitId);
            return unit;
        }

        public PlaceholderUnitView? SpawnTemporaryIdenticalUnit(AUnitView source, IBoardElementView? lookAt = null) =>
            SpawnTemporaryUnit(source.UnitModel.Id, source, lookAt, source.PlayerId);
        public void ActivateSummonTrailEffect(AUnitView? unitView) => unitView!.GetVisualElement(Trail)?.SetActive(true);

        /// <param name="context">The name of the method that is logged if the message has the wrong type.</param>
        private IEnumerator Spawn(
            string context, GroupMessage spawnMessage, SceneObject? spawnEffect, UnitViewPivotPoint spawnEffectPivotPoint, Action<UnitView>? returnValueCallback,
            Action<StepMessage>? onSpawn = null)
        {
            if (!Utils.Stream.Messages.IsValidMessage(context, spawnMessage, GroupType.AddUnit)) yield break;
            yield return PlayMessagesBeforeUnit(spawnMessage);
            var added = AddUnit(spawnMessage);
            // onSpawn gets the step right after AddUnit has dealt with it, even if no unit view
            // was found. returnValueCallback runs only with a unit.
            onSpawn?.Invoke(spawnMessage.GetStepMessage(StepType.AddUnit)!);
            if (added is not { } unit) yield break;
            unit.HideHealthAndArmorBar(1);
            unit.PlayFadeIn(fadeTime: FadeTime);
            Utils.Effects.Instantiate.InstantiateEffectOn(spawnEffect, unit, spawnEffectPivotPoint, overridePoolableCheck: true);
            // The unit's values come first, because a unit without health counts as dead and couldn't move.
            Utils.Flow.Execute.ExecuteMessagesInSequence([.. spawnMessage.GetAllRemaining().TakeWhile(IsValue)]);
            // Only the unbroken run of value changes at the front has been played so far. With two
            // of them, then another message, then a third, the third waits for PlayRest. The
            // callback thus gets a unit that has its first values.
            returnValueCallback?.Invoke(unit);
            yield return PlayRest(spawnMessage);
            Utils.Flow.Execute.ExecuteEffectsRespondingToAddUnitMessage(spawnMessage);
            // Comes last, to undo the hiding above once the messages are through. They may have
            // removed the unit meanwhile.
            if (!unit.IsDisposed) unit.ShowHealthAndArmorBar();
        }

        private IEnumerator PlayMessagesBeforeUnit(GroupMessage spawnMessage)
        {
            var before = Utils.Stream.Messages.GetUnexecutedMessageBefore(spawnMessage, spawnMessage.GetStepMessage(StepType.AddUnit));
            // Messages that concern the new unit are left out, because it isn't on the board yet.
            // A group is dropped as a whole if one nested message matches.
            FilterMessagesWithEntityIdOut(before, spawnMessage.EntityId);
            return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(before);
        }

        private UnitView? AddUnit(GroupMessage spawnMessage)
        {
            // The step may have been played already, and the check keeps it from being executed
            // twice. The lookup below works in both cases and gives null if there is no view.
            if (spawnMessage.GetStepMessage(StepType.AddUnit) is { WasExecuted: false } addUnit) Utils.Flow.Execute.ExecuteMessage(addUnit);
            return Utils.Board.Units.Get(spawnMessage);
        }

        /// <summary>Plays the remaining messages. If they only change the unit's values, there is no wait.</summary>
        private IEnumerator PlayRest(GroupMessage spawnMessage)
        {
            var rest = spawnMessage.GetAllRemaining();
            // One message of another type is enough to make the whole rest awaited. An empty list
            // passes TrueForAll and takes the path without a wait.
            if (!rest.TrueForAll(IsValue))
            {
                yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(rest);
                yield break;
            }
            Utils.Flow.Execute.ExecuteMessagesInSequence(rest);
        }

        /// <summary>
        /// A message without a step is no value, so it ends the leading run in Spawn and makes
        /// PlayRest wait.
        /// </summary>
        private static bool IsValue(IMessage message) => message.Step?.Type is StepType.ChangeStats or StepType.ChangeAbility;

        /// <summary>Moves only the model from a starting point to the unit, because the unit itself may be moved at the same time.</summary>
        private static void ComeFrom(UnitView unit, Vector3 start, float time)
        {
            // The local position is read before the model is displaced; read later, it would be
            // the start and nothing would move. Because the target is local, the model still
            // arrives at its place if the parent moves meanwhile.
            var (model, target) = (unit.Transform, unit.Transform.LocalPosition);
            model.Position = start;
            model.localPositionTo(time, target).OnBattleTime();
        }
    }
}
