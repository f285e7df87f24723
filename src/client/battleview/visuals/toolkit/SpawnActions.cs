#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Stages the arrival of units.</summary>
    public sealed class SpawnActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public IEnumerator WaitForSpawnUnitWithFadeIn(
            GroupMessage spawnMessage, SceneObject spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            Action<UnitView> returnValueCallback = null, Action<UnitView> onSpawn = null) { yield break; }
        public IEnumerator SpawnUnitHidden(GroupMessage spawnMessage, Action<UnitView> returnValueCallback = null) { yield break; }
        public IEnumerator SpawnUnitWithRaiseFromGround(
            GroupMessage spawnMessage, SceneObject spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            float time = 0.2f, float startOffset = -5, Action<UnitView> returnValueCallback = null, Action<UnitView> onSpawn = null) { yield break; }
        public IEnumerator SpawnUnitWithMoveFromParent(
            GroupMessage spawnMessage, SceneObject spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            float time = 0.2f) { yield break; }
        public IEnumerator WaitForSpawnUnitCorrectFacing(
            GroupMessage spawnMessage, SceneObject spawnEffect = null, UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest,
            Action<UnitView> returnValueCallback = null, Action<UnitView> onSpawn = null, float walkInTime = 0.3f) { yield break; }
        public IEnumerator SpawnAndWaitForUnitWalkIn(
            GroupMessage spawnMessage, float moveTime = 0.1f, SceneObject spawnEffect = null,
            UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, float spawnHeightOffset = 0,
            bool selectRandomInsteadOfClosestToCaster = false, Action<UnitView> onSpawn = null) { yield break; }
        public IEnumerator SpawnAndWaitForUnitWalkIn(
            GroupMessage spawnMessage, TileView tileViewToWalkFrom, float moveTime = 0.1f, SceneObject spawnEffect = null,
            UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, float spawnHeightOffset = 0, float walkInDistance = 1,
            Action<UnitView> returnValueCallback = null, Action<UnitView> onSpawn = null) { yield break; }
        public IEnumerator SpawnUnitWithScaleIn(
            GroupMessage spawnMessage, bool useRootAsOrigin = false, SceneObject spawnEffect = null,
            UnitViewPivotPoint spawnEffectPivotPoint = UnitViewPivotPoint.Chest, Action<UnitView> returnValueCallback = null,
            Action<UnitView> onSpawn = null) { yield break; }
        public IEnumerator MoveFalse(AUnitView unitView, float time) { yield break; }
        public void FilterMessagesWithEntityIdOut(List<IMessage> messages, EntityId entity) { }
        public PlaceholderUnitView SpawnTemporaryUnit(
            string unitId, IBoardElementView position, IBoardElementView lookAt = null, PlayerId playerId = (PlayerId)(-1)) => default;
        public PlaceholderUnitView SpawnTemporaryIdenticalUnit(AUnitView source, IBoardElementView lookAt = null) => default;
        public void ActivateSummonTrailEffect(AUnitView unitView) { }
    }
}
