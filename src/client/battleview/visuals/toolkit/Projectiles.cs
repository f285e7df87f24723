#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shots, by how their two ends are found. Each gives the point that the projectile flies to.</summary>
    public sealed class Projectiles(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startingPosition, Vector3 endPosition, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, AUnitView targetUnit, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, TileView targetTile, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, Vector3 endPosition, GroupMessage targetMessage,
            ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, Vector3 startPosition, IMessage targetMessage, bool showDamageFlyoutOnHit,
            ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, IMessage targetMessage, bool showDamageFlyoutOnHit,
            ProjectileInfo projectileInfo = null, Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, IMessage targetMessage, bool showDamageFlyoutOnHit, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => default;
        public Vector3 SpawnProjectile(
            ProjectileAnimationEventConfig config, AUnitView shootingUnit, TileView targetTile, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, Action onFinish = null) => default;
        public IEnumerator WaitForJumpingArcToHitTargets(
            List<IMessage> targets, ProjectileAnimationEventConfig projectileConfig, bool showDamageFlyoutOnHit,
            bool waitUntilProjectileHit = false, bool waitUntilProjectileFinished = false, Action onAllFinished = null, Action onHit = null) { yield break; }
        public IEnumerator SpawnProjectileWhenFacing(
            ProjectileAnimationEventConfig projectile, List<UnitViewPivotPoint> pivots, float swingTime, float maxArc, float minArc,
            bool leftToRight, List<IMessage> swingMessages, Dictionary<IMessage, float> facingValueSwing, ProjectileInfo projectileInfo = null,
            Action<Vector3> onHit = null, bool waitAtLeastFrame = true, Action<IMessage> onShoot = null) { yield break; }
        public IEnumerator SpawnProjectilesInArc<TMsg>(
            List<TMsg> messages, ProjectileAnimationEventConfig projectile, float arcTime, List<UnitViewPivotPoint> pivots,
            ProjectileInfo projectileInfo = null, bool leftToRight = false, bool showFlyoutOnHit = true,
            (float Min, float Max)? overrideMinMax = null, Action<Vector3> onHit = null, bool waitAtLeastFrame = false,
            Action<IMessage> onShoot = null) where TMsg : class, IMessage { yield break; }
        public IEnumerator SpawnProjectilesInDoubleArc<TMsg>(
            List<TMsg> damageMessages, ProjectileAnimationEventConfig projectile, float arcTime, List<UnitViewPivotPoint> pivots,
            ProjectileInfo projectileInfo = null, bool leftToRight = false, Box? offsetBounds = null,
            (float Min, float Max)? overrideMinMax = null, Action<Vector3> onHit = null, bool waitAtLeastFrame = true) where TMsg : class, IMessage { yield break; }
        public IEnumerator SpawnProjectilesFromBattery<TMsg>(
            ProjectileAnimationEventConfig projectile, List<TMsg> damageMessages, Vector3[] offsets, float delayBetweenProjectiles,
            float shakeStrength, List<UnitViewPivotPoint> pivots) where TMsg : class, IMessage { yield break; }
        public GroupMessage TryGetTargetByNumber(List<GroupMessage> hitTargets, int index) => default;
        public void SpawnProjectileByNumber(
            List<GroupMessage> hitTargets, int index, Transform pivotPoint, ProjectileAnimationEventConfig projectileConfig,
            bool showDamageFlyoutOnHit = true, ProjectileInfo projectileInfo = null, bool executeAllRemainingHits = false, Action onHit = null) { }
        public MultiTargetProjectile SpawnMultiTargetProjectileFollowingSpline(
            List<GroupMessage> targets, ProjectileAnimationEventConfig projectileConfig, Vector3 startingPosition, UnitViewPivotPoint pivotPoint,
            float heightOffset = 0, int loops = 1, Action<GroupMessage> onHit = null, Action onFinished = null) => default;
    }
}
