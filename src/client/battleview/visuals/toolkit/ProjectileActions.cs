/*
 * Launches projectiles and ties their impacts to the messages whose damage they show. The
 * SpawnProjectile overloads work out a start and an end, wrap the callbacks and pass on to one
 * another until the first overload hands the flight to Shared.Context. The coroutines build on
 * them and decide when, from where and in which order to fire. Failures go through Fail, which
 * still calls the finish action so that waiting code can continue. Shared.Context also holds the
 * target indices already used, which SpawnProjectileByNumber checks and extends.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>
    /// Fires projectiles, with several ways to choose their start and their target. The methods return the destination and always call the finish action, even if no projectile is created. The damage is shown at the impact.
    /// </summary>
    public sealed class Projectiles(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// Tubes on one side. The offsets given to SpawnProjectilesFromBattery need this many
        /// entries if a volley is long enough to use all the tubes.
        /// </summary>
        private const int TubesOfBattery = 6;

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startingPosition, Vector3 endPosition, ProjectileInfo? projectileInfo = null, Action<Vector3>? onHit = null,
            Action? onFinish = null) => Shared.Context.SpawnProjectile(config, startingPosition, endPosition, projectileInfo ?? new(), onHit, onFinish);

        /// <summary>
        /// Flies from one unit's pivot to another's. Both points are read at the launch, and the
        /// pivots come from the projectile info, which is created here if missing.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, AUnitView targetUnit, ProjectileInfo? projectileInfo = null, Action<Vector3>? onHit = null,
            Action? onFinish = null)
        {
            projectileInfo ??= new();
            return shootingUnit.IsNullOrDisposed() || targetUnit.IsNullOrDisposed()
                ? Fail("can not find unit", LogLevel.Error, config, onFinish)
                : SpawnProjectile(config, GetStart(shootingUnit, projectileInfo), targetUnit.GetPivotPoint(projectileInfo.TargetPivot).Position, projectileInfo, onHit, onFinish);
        }

        /// <summary>
        /// Aims at the tile's offset position, so the target pivot of the info plays no part.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, TileView targetTile, ProjectileInfo? projectileInfo = null, Action<Vector3>? onHit = null,
            Action? onFinish = null) => targetTile == null
                ? Fail("can not find tile", LogLevel.Warning, config, onFinish)
                : SpawnProjectile(config, startPosition, targetTile.PositionWithOffset, projectileInfo, onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, Vector3 endPosition, GroupMessage targetMessage, ProjectileInfo? projectileInfo = null,
            Action<Vector3>? onHit = null, Action? onFinish = null) => targetMessage == null
                ? Fail("to messages is empty", LogLevel.Warning, config, onFinish)
                : SpawnProjectile(config, startPosition, endPosition, projectileInfo, position =>
                {
                    // The order matters: first the groups before this target, then the hit itself,
                    // and last the caller's action, which can thus rely on the hit having been
                    // passed on.
                    Utils.Flow.Execute.ExecuteSafeAbilityGroupsBeforeCurrentTarget(targetMessage);
                    Utils.Flow.Execute.HitTarget(targetMessage, false, startPosition, fromProjectile: true);
                    onHit?.Invoke(position);
                }, onFinish);

        /// <summary>
        /// Finds the destination for a message in stages: the unit of its group, then a tile, then
        /// an immediate hit without a projectile, and finally Fail. The stages are tried in this
        /// order, and the first that fits is used.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo? projectileInfo = null,
            Action<Vector3>? onHit = null, Action? onFinish = null)
        {
            projectileInfo ??= new();
            if (targetMessage == null) return Fail("to messages is empty", LogLevel.Warning, config, onFinish);
            if (targetMessage.Group is { } group && Utils.Board.Units.Get(group) is { } unit)
                return SpawnProjectile(config, startPosition, unit.GetPivotPoint(projectileInfo.TargetPivot).Position, group, projectileInfo, onHit, () =>
                {
                    onFinish?.Invoke();
                    // The flyouts are released when the projectile finishes, not at the impact,
                    // and after the caller's own finish action.
                    if (showDamageFlyoutOnHit) unit.DequeueFlyouts();
                });
            // A message with a group is looked up by the group's entity, which may itself be a
            // tile. A message without one names an empty tile in a tag of its step.
            var tileId = targetMessage.Group?.EntityId ?? Utils.Stream.Info.GetEntityId(targetMessage.Step, TagKey.Damage_Empty_Target_Tile_Id);
            if (Views.GetTileView(tileId) is { } tile) return SpawnProjectile(config, startPosition, tile, projectileInfo, onHit, onFinish);
            // This applies if the group contains damage but its target has neither a view nor a
            // pending one. A target whose view is still pending goes on to Fail instead.
            if (targetMessage.Group is { } late && late.GetStepMessage(StepType.UnitDamaged) != null && !Views.HasPendingUnitView(late.EntityId))
            {
                // The target may have died from an earlier hit and be gone already.
                Utils.Flow.Execute.HitTarget(late, false, startPosition, fromProjectile: false);
                // Both actions are called although nothing flies, so code that waits for them goes
                // on. The start is returned as the destination, so a chain of shots continues from
                // the same place.
                onHit?.Invoke(startPosition);
                onFinish?.Invoke();
                return startPosition;
            }
            return Fail("can not find tile", LogLevel.Warning, config, onFinish, targetMessage);
        }

        /// <summary>
        /// The info is created while the start is being evaluated. Arguments are evaluated from
        /// left to right, so the same object also reaches the next overload. The shooting unit must
        /// not be null.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView? shootingUnit, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo? projectileInfo = null,
            Action<Vector3>? onHit = null, Action? onFinish = null) => SpawnProjectile(
                config, GetStart(shootingUnit, projectileInfo ??= new()), targetMessage, showDamageFlyoutOnHit, projectileInfo, onHit, onFinish);

        /// <summary>
        /// Fires from the caster, at the starting pivot of the info.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo? projectileInfo = null,
            Action<Vector3>? onHit = null, Action? onFinish = null) => SpawnProjectile(config, Caster, targetMessage, showDamageFlyoutOnHit, projectileInfo, onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView? shootingUnit, TileView targetTile, ProjectileInfo? projectileInfo = null, Action<Vector3>? onHit = null,
            Action? onFinish = null) => SpawnProjectile(config, GetStart(shootingUnit, projectileInfo ??= new()), targetTile, projectileInfo, onHit, onFinish);

        /// <summary>Fires from target to target, each time with a new projectile. Further hits on the same target need none.</summary>
        public IEnumerator WaitForJumpingArcToHitTargets(
            List<IMessage> targets, ProjectileAnimationEventConfig projectileConfig, bool showDamageFlyoutOnHit, bool waitUntilProjectileHit = false,
            bool waitUntilProjectileFinished = false, Action? onAllFinished = null, Action? onHit = null)
        {
            // The first shot leaves the weapon. Later ones start at the destination that the
            // previous shot returned.
            var start = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
            EntityId? previous = null;
            foreach (var target in targets)
            {
                // Only neighbouring messages are compared. The targets A, A, B, A lead to three
                // projectiles, and just the second A is executed directly.
                if (target.EntityId == previous)
                {
                    Utils.Flow.Execute.ExecuteMessage(target);
                    continue;
                }
                previous = target.EntityId;
                // A flag that isn't waited for starts as true. If neither is waited for, the whole
                // chain is launched in one frame and onAllFinished follows at once.
                var (hasHit, hasFinished) = (!waitUntilProjectileHit, !waitUntilProjectileFinished);
                start = SpawnProjectile(projectileConfig, start, target, showDamageFlyoutOnHit, null, _ =>
                {
                    onHit?.Invoke();
                    hasHit = true;
                }, () => hasHit = hasFinished = true); // a projectile that never started counts as finished
                while (!hasHit || !hasFinished) yield return null;
            }
            onAllFinished?.Invoke();
        }

        /// <param name="pivots">The starting points of the shots, which are used in turn.</param>
        public IEnumerator SpawnProjectileWhenFacing(
            ProjectileAnimationEventConfig projectile, List<UnitViewPivotPoint> pivots, float swingTime, float maxArc, float minArc, bool leftToRight,
            List<IMessage> swingMessages, Dictionary<IMessage, float> facingValueSwing, ProjectileInfo? projectileInfo = null, Action<Vector3>? onHit = null,
            bool waitAtLeastFrame = true, Action<IMessage>? onShoot = null)
        {
            projectileInfo ??= new();
            // Position in the list of pivots. It belongs to a single sweep, so a new sweep begins
            // with the first pivot again.
            var next = 0;
            return Utils.Effects.General.SpawnWhenFacing(swingTime, maxArc, minArc, leftToRight, swingMessages, Shoot, facingValueSwing, waitAtLeastFrame);

            void Shoot(IMessage message)
            {
                // One info object serves the whole sweep and its starting pivot is overwritten
                // before each shot. An object passed in by the caller is changed too.
                projectileInfo.StartingPivot = pivots[next];
                // Two pivots give the order 0, 1, 0, 1. The list must not be empty.
                next = (next + 1) % pivots.Count;
                SpawnProjectile(projectile, message, true, projectileInfo, onHit);
                onShoot?.Invoke(message);
            }
        }

        /// <summary>
        /// Makes one sweep over the targets. Their facing values determine both when a shot is
        /// fired and, unless overridden, where the sweep begins and ends, so it covers no more than
        /// the arc in which targets stand.
        /// </summary>
        [SuppressMessage("Style", "IDE0060", Justification = "Each impact shows the damage that it does.")]
        public IEnumerator SpawnProjectilesInArc<TMsg>(
            List<TMsg> messages, ProjectileAnimationEventConfig projectile, float arcTime, List<UnitViewPivotPoint> pivots, ProjectileInfo? projectileInfo = null,
            bool leftToRight = false, bool showFlyoutOnHit = true, (float Min, float Max)? overrideMinMax = null, Action<Vector3>? onHit = null,
            bool waitAtLeastFrame = false, Action<IMessage>? onShoot = null) where TMsg : class, IMessage
        {
            // Without messages the coroutine ends at once, and the arc time doesn't pass.
            if (messages.Count == 0) yield break;
            List<IMessage> all = [.. messages];
            var facing = Utils.Board.Geometry.GetFacingValuesForArcSingleSide(all);
            var (min, max) = overrideMinMax ?? GetBounds(facing.Values);
            yield return SpawnProjectileWhenFacing(projectile, pivots, arcTime, max, min, leftToRight, all, facing, projectileInfo, onHit, waitAtLeastFrame, onShoot);
        }

        /// <summary>Sweeps there and back, with half of the targets each time.</summary>
        public IEnumerator SpawnProjectilesInDoubleArc<TMsg>(
            List<TMsg> damageMessages, ProjectileAnimationEventConfig projectile, float arcTime, List<UnitViewPivotPoint> pivots, ProjectileInfo? projectileInfo = null,
            bool leftToRight = false, Box? offsetBounds = null, (float Min, float Max)? overrideMinMax = null, Action<Vector3>? onHit = null,
            bool waitAtLeastFrame = true) where TMsg : class, IMessage
        {
            if (damageMessages.Count == 0) yield break;
            projectileInfo ??= new();
            // The spread is written into the info that both sweeps use, which is the caller's
            // object if one was given.
            if (offsetBounds is { } spread) projectileInfo.Spread = spread;
            var (first, second) = Utils.Stream.Messages.GetRandomMessages(0.5f, [.. damageMessages]);
            var (facing, facingBack) = (Utils.Board.Geometry.GetFacingValuesForArcSingleSide(first), Utils.Board.Geometry.GetFacingValuesForArcSingleSide(second));
            // The bounds are taken over both halves together. Bounds for each half alone would
            // make the way back cover a different arc from the way there.
            var (min, max) = overrideMinMax ?? GetBounds([.. facing.Values, .. facingBack.Values]);
            yield return SpawnProjectileWhenFacing(projectile, pivots, arcTime / 2, max, min, leftToRight, first, facing, projectileInfo, onHit, waitAtLeastFrame);
            // The way back takes the other half of the time and reverses the direction, but starts
            // with the first pivot again.
            yield return SpawnProjectileWhenFacing(projectile, pivots, arcTime / 2, max, min, !leftToRight, second, facingBack, projectileInfo, onHit, waitAtLeastFrame);
        }

        /// <summary>Fires rockets from tubes on two sides in turn.</summary>
        /// <param name="offsets">The positions of the tubes on one side, relative to the pivot.</param>
        public IEnumerator SpawnProjectilesFromBattery<TMsg>(
            ProjectileAnimationEventConfig projectile, List<TMsg> damageMessages, Vector3[] offsets, float delayBetweenProjectiles, float shakeStrength,
            List<UnitViewPivotPoint> pivots) where TMsg : class, IMessage
        {
            // The wait counter is reset before the loop so that waiting from an earlier sequence
            // doesn't count towards this volley.
            Utils.Flow.Wait.ResetCurrentWaitTime();
            for (var i = 0; i < damageMessages.Count; i++)
            {
                // If no wait is needed, the next rocket starts in the same frame, so short delays
                // aren't stretched to a frame per rocket.
                if (Utils.Flow.Wait.DoIHaveToWaitForSecondsFrameIndependent(delayBetweenProjectiles, out var seconds))
                    yield return Utils.Flow.Wait.WaitForSeconds(seconds);
                // The pivot is read anew for each rocket, because the caster can move or turn
                // during the waits. Even shots use the first pivot and odd ones the second.
                var side = Caster.GetPivotPoint(pivots[i % 2]);
                // Dividing by 2 gives both sides the same tube in turn: shots 0 and 1 use tube 0,
                // shots 2 and 3 tube 1, and shot 12 starts over with tube 0. The offset is rotated
                // with the pivot, so the tubes turn with the caster.
                var start = side.Position + Vector3.Transform(offsets[i / 2 % TubesOfBattery], side.Rotation);
                // The rocket leaves in the direction of its pivot instead of straight at the
                // target. The coroutine doesn't wait for impacts and ends after the last launch.
                SpawnProjectile(
                    projectile, start, damageMessages[i], true, new() { OverrideInitialRotation = side.Rotation },
                    _ => Utils.Effects.Camera.PlayCameraShake(CameraShake.Critical, shakeStrength));
            }
        }

        /// <summary>
        /// Returns null for an index outside the list, including a negative one.
        /// </summary>
        public GroupMessage? TryGetTargetByNumber(List<GroupMessage> hitTargets, int index) => hitTargets.ElementAtOrDefault(index);

        /// <summary>Fires at a target. Each target is used only once in a visual.</summary>
        /// <param name="executeAllRemainingHits">Whether this impact also shows the damage of all later targets.</param>
        public void SpawnProjectileByNumber(
            List<GroupMessage> hitTargets, int index, Transform pivotPoint, ProjectileAnimationEventConfig projectileConfig, bool showDamageFlyoutOnHit = true,
            ProjectileInfo? projectileInfo = null, bool executeAllRemainingHits = false, Action? onHit = null)
        {
            if (TryGetTargetByNumber(hitTargets, index) is not { } target || Shared.Context.TargetsHitByIndex.Contains(index)) return;
            // The index is recorded at the launch, so a second call is refused even while the
            // first projectile is still flying. It is the index that counts, not the unit behind
            // it.
            Shared.Context.TargetsHitByIndex.Add(index);
            SpawnProjectile(projectileConfig, pivotPoint.Position, target, showDamageFlyoutOnHit, projectileInfo, _ =>
            {
                onHit?.Invoke();
                if (!executeAllRemainingHits) return;
                // With index 2 of five targets, this executes 3 and 4. The copy keeps the loop
                // valid if the list changes while the messages are executed.
                foreach (var later in hitTargets.Skip(index + 1).ToArray()) Utils.Flow.Execute.ExecuteMessage(later);
            });
        }

        /// <summary>
        /// Returns the projectile itself rather than a destination. No messages are passed, so an
        /// impact does here what onHit does.
        /// </summary>
        public MultiTargetProjectile? SpawnMultiTargetProjectileFollowingSpline(
            List<UnitView> targets, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, UnitViewPivotPoint pivotPoint, float heightOffset = 0,
            int loops = 1, Action<Vector3>? onHit = null, Action<MultiTargetProjectile>? onFinished = null) => Shared.Context.SpawnMultiTargetProjectileFollowingSpline(
                targets, projectileConfig, startingPosition, pivotPoint, heightOffset, loops, onHit, onFinished);

        /// <summary>
        /// Logs the fault and returns the default position as the destination. The finish action is
        /// called, but not the hit action, so callers that wait for a hit must also react to the
        /// finish.
        /// </summary>
        private Vector3 Fail(string fault, LogLevel level, ProjectileAnimationEventConfig config, Action? onFinish, IMessage? target = null)
        {
            var (text, template) = ($"{GetType().FullName}.SpawnProjectile: {fault}", config?.ProjectilePrefab?.ToString());
            if (target == null) KalnViewLogger.Log(text, LogTopic.BattleVisuals, level, StackDict.New("ProjectilePrefab", template));
            else KalnViewLogger.Log(text, LogTopic.BattleVisuals, level, StackDict.New("ProjectilePrefab", template, "targetMessage", target.ToString()));
            onFinish?.Invoke();
            return default;
        }

        /// <summary>
        /// Reads the pivot once, so the start stays fixed even if the unit moves afterwards.
        /// </summary>
        private static Vector3 GetStart(AUnitView? shootingUnit, ProjectileInfo info) => shootingUnit!.GetPivotPoint(info.StartingPivot).Position;

        private static (float Min, float Max) GetBounds(IEnumerable<float> facing)
        {
            // The bounds start the wrong way round so that the first value replaces both, which
            // works for values from 0 to 1: 0.5, 0.2 and 0.9 give 0.2 and 0.9. Without values the
            // result stays (1, 0).
            var (min, max) = (1f, 0f);
            foreach (var value in facing) (min, max) = (MathF.Min(min, value), MathF.Max(max, value));
            return (min, max);
        }
    }
}
