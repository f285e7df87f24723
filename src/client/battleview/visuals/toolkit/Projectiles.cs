/*
 * Launches the projectiles of abilities and ties what the player sees to the moment of impact. The
 * SpawnProjectile overloads resolve units, tiles or messages into two points and hand them on from
 * one overload to the next, until one passes both to Shared.Context. On the way, the GroupMessage
 * overload wraps onHit so that the hit is executed when the projectile lands. A shot whose target
 * can't be resolved goes through Fail instead. SpawnProjectileByNumber remembers used indices in
 * Shared.Context.TargetsHitByIndex, so that repeated calls for one index launch a single shot.
 */
#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>
    /// Shots, by how their two ends are found. Each gives the point that the projectile flies to, and calls the finish action even when nothing flies. The
    /// damage of a target is shown at the impact.
    /// </summary>
    public sealed class Projectiles(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startingPosition, Vector3 endPosition, ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null,
            Action onFinish = null) => Shared.Context.SpawnProjectile(config, startingPosition, endPosition, projectileInfo ?? new(), onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, AUnitView targetUnit, ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null,
            Action onFinish = null)
        {
            // Filled in before the pivots are read, because both StartingPivot and TargetPivot
            // come from it. The two positions are read once, at launch, and passed on as plain
            // points.
            projectileInfo ??= new();
            return shootingUnit.IsNullOrDisposed() || targetUnit.IsNullOrDisposed()
                ? Fail("can not find unit", LogLevel.Error, config, onFinish)
                : SpawnProjectile(config, GetStart(shootingUnit, projectileInfo), targetUnit.GetPivotPoint(projectileInfo.TargetPivot).Position, projectileInfo, onHit, onFinish);
        }

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, TileView targetTile, ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null,
            Action onFinish = null) => targetTile == null
                ? Fail("can not find tile", LogLevel.Warning, config, onFinish)
                : SpawnProjectile(config, startPosition, targetTile.PositionWithOffset, projectileInfo, onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, Vector3 endPosition, GroupMessage targetMessage, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => targetMessage == null
                ? Fail("to messages is empty", LogLevel.Warning, config, onFinish)
                : SpawnProjectile(config, startPosition, endPosition, projectileInfo, position =>
                {
                    // The order matters: the groups before this target are executed first, then
                    // its own hit, and only then the caller's onHit, which can rely on both.
                    Utils.Flow.Execute.ExecuteSafeAbilityGroupsBeforeCurrentTarget(targetMessage);
                    Utils.Flow.Execute.HitTarget(targetMessage, false, position, fromProjectile: true);
                    onHit?.Invoke(position);
                }, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null)
        {
            projectileInfo ??= new();
            if (targetMessage == null) return Fail("to messages is empty", LogLevel.Warning, config, onFinish);
            // A target with a unit view is aimed at by its pivot, and its group goes on to the
            // overload that executes the hit. Without a unit, the shot goes to a tile and passes
            // no message on, so the impact only calls onHit.
            if (targetMessage.Group is { } group && Utils.Board.Units.Get(group) is { } unit)
                return SpawnProjectile(config, startPosition, unit.GetPivotPoint(projectileInfo.TargetPivot).Position, group, projectileInfo, onHit, () =>
                {
                    // The caller's finish action comes first, then the unit's queued flyouts are
                    // released. With showDamageFlyoutOnHit false, this method leaves them queued.
                    onFinish?.Invoke();
                    if (showDamageFlyoutOnHit) unit.DequeueFlyouts();
                });
            // The group's entity gives the tile if there is a group. A message without one falls
            // back to the tile id that its step holds under Damage_Empty_Target_Tile_Id.
            var tileId = targetMessage.Group?.EntityId ?? Utils.Stream.Info.GetEntityId(targetMessage.Step, TagKey.Damage_Empty_Target_Tile_Id);
            return Views.GetTileView(tileId) is { } tile
                ? SpawnProjectile(config, startPosition, tile, projectileInfo, onHit, onFinish)
                : Fail("can not find tile", LogLevel.Warning, config, onFinish, targetMessage);
        }

        /// <summary>
        /// Arguments are evaluated from left to right, so the ??= inside the GetStart call has
        /// already replaced a null projectileInfo when the variable is passed on. Both pivots thus
        /// come from the same instance.
        /// </summary>
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => SpawnProjectile(
                config, GetStart(shootingUnit, projectileInfo ??= new()), targetMessage, showDamageFlyoutOnHit, projectileInfo, onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => SpawnProjectile(config, Caster, targetMessage, showDamageFlyoutOnHit, projectileInfo, onHit, onFinish);

        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, TileView targetTile, ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null,
            Action onFinish = null) => SpawnProjectile(config, GetStart(shootingUnit, projectileInfo ??= new()), targetTile, projectileInfo, onHit, onFinish);

        /// <summary>
        /// An index outside the list, negative ones included, gives null rather than an exception,
        /// so a visual may ask for more shots than there are targets.
        /// </summary>
        public GroupMessage TryGetTargetByNumber(List<GroupMessage> hitTargets, int index) => hitTargets.ElementAtOrDefault(index);

        /// <summary>Shoots at a target once in a visual.</summary>
        /// <param name="executeAllRemainingHits">This impact shows the damage of all later targets too.</param>
        public void SpawnProjectileByNumber(
            List<GroupMessage> hitTargets, int index, Transform pivotPoint, ProjectileAnimationEventConfig projectileConfig, bool showDamageFlyoutOnHit = true,
            ProjectileInfo projectileInfo = null, bool executeAllRemainingHits = false, Action onHit = null)
        {
            if (TryGetTargetByNumber(hitTargets, index) is not { } target || Shared.Context.TargetsHitByIndex.Contains(index)) return;
            // Marked at launch and not at impact, so a second call for the same index is ignored
            // even while the first projectile is still in the air.
            Shared.Context.TargetsHitByIndex.Add(index);
            SpawnProjectile(projectileConfig, pivotPoint.Position, target, showDamageFlyoutOnHit, projectileInfo, _ =>
            {
                onHit?.Invoke();
                if (!executeAllRemainingHits) return;
                // With three targets and index 0, Skip(1) leaves targets 1 and 2, which are
                // executed at this one impact. ToArray copies them first, so the loop doesn't
                // break if executing a message changes hitTargets.
                foreach (var later in hitTargets.Skip(index + 1).ToArray()) Utils.Flow.Execute.ExecuteMessage(later);
            });
        }

        public MultiTargetProjectile SpawnMultiTargetProjectileFollowingSpline(
            List<UnitView> targets, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, UnitViewPivotPoint pivotPoint, float heightOffset = 0,
            int loops = 1, Action<Vector3> onHit = null, Action<MultiTargetProjectile> onFinished = null) => Shared.Context.SpawnMultiTargetProjectileFollowingSpline(
                targets, projectileConfig, startingPosition, pivotPoint, heightOffset, loops, onHit, onFinished);

        /// <summary>
        /// onFinish is called before the caller gets the returned point, so code that waits for the
        /// end of the shot doesn't hang. onHit is not called, and the result is the zero vector.
        /// </summary>
        private Vector3 Fail(string fault, LogLevel level, ProjectileAnimationEventConfig config, Action onFinish, IMessage target = null)
        {
            KalnViewLogger.Log(
                $"{GetType().FullName}.SpawnProjectile: {fault}", LogTopic.BattleVisuals, level,
                StackDict.New("ProjectilePrefab", config?.ProjectilePrefab?.ToString(), "targetMessage", target?.ToString()));
            onFinish?.Invoke();
            return default;
        }

        private static Vector3 GetStart(AUnitView shootingUnit, ProjectileInfo info) => shootingUnit.GetPivotPoint(info.StartingPivot).Position;
    }
}
