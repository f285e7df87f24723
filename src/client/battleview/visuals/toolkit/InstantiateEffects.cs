#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Copies of effect templates, at a place or on something.</summary>
    public sealed class InstantiateEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject InstantiateEffect(
            SceneObject effect, Vector3 position, Quaternion? rotation = null, Transform parent = null, bool overridePoolableCheck = false) => default;
        public T InstantiateEffect<T>(
            T effect, Vector3 position, Quaternion? rotation = null, Transform parent = null, bool overridePoolableCheck = false) where T : Component => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, Vector3 position, Quaternion? rotation = null, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, Transform position, Quaternion? rotation = null, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, EntityId entityId, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, AUnitView unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest, Quaternion? rotation = null,
            bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, EntityId entityId, Quaternion? rotation = null, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAt(
            SceneObject effect, IBoardElementView element, Quaternion? rotation = null, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectAtVisualElement(
            SceneObject effect, AUnitView unit, string visualElementId, bool overridePoolableCheck = false) => default;
        public T InstantiateEffectWithComponent<T>(
            SceneObject effect, Transform position, bool overridePoolableCheck = false) where T : Component => default;
        public T InstantiateEffectWithComponent<T>(
            SceneObject effect, AUnitView unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest, bool overridePoolableCheck = false) where T : Component => default;
        public SceneObject InstantiateEffectOn(SceneObject effect, Transform parent, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectOn(SceneObject effect, TileView tileView, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectOn(
            SceneObject effect, EntityId unitId, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) => default;
        public SceneObject InstantiateEffectOn(
            SceneObject effect, AUnitView unitView, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) => default;
        public T InstantiateEffectOn<T>(
            T effect, AUnitView unitView, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) where T : Component => default;
        public SceneObject ShowTileOverlay(TileView tileView, SceneObject overlay) => default;
        public ShieldView InstantiateShield(AUnitView unitView, ShieldView shield) => default;
        public ShieldView InstantiateShield(AUnitView unitView, ShieldView shield, Transform shieldHolder) => default;
        public PersistentLineRenderer ShowLineRendererBetween(AUnitView unit1, AUnitView unit2, PersistentLineRenderer line) => default;
        public SceneObject CreateTemporarySceneObject(string name, Vector3 position, float destroyAfterSeconds) => default;
        public SceneObject CreateObject(
            SceneObject template, Vector3 position, Quaternion rotation, bool overrideInitialLocalValues, float scale = 1) => default;
        public SceneObject CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, Transform spawnTransform, Quaternion? overrideRotation = null,
            Vector3? offset = null, float scale = 1) => default;
        public SceneObject CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, AUnitView target = null, Quaternion? overrideRotation = null,
            Vector3? offset = null, float scale = 1) => default;
        public Transform GetSpawnTransform(CreateObjectPosition createObjectPosition, AUnitView target = null) => default;
        public void CreateHitEffectForUnit(
            SceneObject template, CreateObjectPosition position, AUnitView unitView, Quaternion? overrideRotation = null, Vector3? offset = null,
            float scale = 1) { }
        public void CreateHitEffectForTile(
            SceneObject template, CreateObjectPosition position, TileView tileView, Vector3? offset = null, float scale = 1) { }
        /// <summary>Takes the messages that it executes out of the lists.</summary>
        public void InstantiateSingleEffectPerEntity(
            SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity, bool executeMessage = true,
            bool overridePoolableCheck = false) { }
        public void InstantiateEffectsPerEntity(
            SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity, bool overridePoolableCheck = false) { }
        public IEnumerator InstantiateEffectsWhenFacing(
            SceneObject effect, float swingTime, float maxArc, float minArc, bool leftToRight, List<IMessage> swingMessages,
            Dictionary<IMessage, float> facingValueSwing, Box? offsetBounds, Action<IMessage> onHit, bool waitAtLeastFrame, bool executeMessage) { yield break; }
        public IEnumerator InstantiateEffectsOnArc<TMsg>(
            SceneObject effect, List<TMsg> messages, float arcTime, float maxArc, float minArc, bool leftToRight = false,
            Box? offsetBounds = null, Action<IMessage> onHit = null, bool waitAtLeastFrame = false, bool executeMessage = true) where TMsg : class, IMessage { yield break; }
    }
}
