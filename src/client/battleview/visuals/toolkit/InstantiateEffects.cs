using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>
    /// Copies of effect templates, at a place or on something. What <c>CreateObject</c> makes comes from the pool. Nothing here ends an effect.
    /// </summary>
    public sealed class InstantiateEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject InstantiateEffect(
            SceneObject? effect, Vector3 position, Quaternion? rotation = null, Transform? parent = null)
        {
            if (effect == null) return null!;
            var copy = EngineObject.Clone(effect, parent);
            // In the measure of the parent, where there is one.
            (copy.Transform.LocalPosition, copy.Transform.LocalRotation) = (position, rotation ?? Quaternion.Identity);
            return copy;
        }

        public T? InstantiateEffect<T>(
            T effect, Vector3 position, Quaternion? rotation = null, Transform? parent = null) where T : Component =>
            InstantiateEffect(effect?.SceneObject, position, rotation, parent)?.Get<T>();

        // At a place

        public SceneObject InstantiateEffectAt(SceneObject effect, Vector3 position, Quaternion? rotation = null) =>
            InstantiateEffect(effect, position, rotation);
        public SceneObject? InstantiateEffectAt(SceneObject? effect, Transform? position, Quaternion? rotation = null) =>
            InstantiateEffect(effect, position!.Position, rotation);
        public SceneObject? InstantiateEffectAt(SceneObject effect, EntityId entityId, UnitViewPivotPoint pivotPoint) =>
            InstantiateEffectAt(effect, Utils.Board.Units.Get(entityId), pivotPoint);
        public SceneObject? InstantiateEffectAt(
            SceneObject? effect, AUnitView? unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest, Quaternion? rotation = null) => IsThere(unitView) ? InstantiateEffectAt(effect,
            unitView!.GetPivotPoint(pivotPoint), rotation) : null;
        public SceneObject? InstantiateEffectAt(SceneObject effect, EntityId entityId, Quaternion? rotation = null) =>
            InstantiateEffectAt(effect, (Views.HasUnitView(entityId) ? Utils.Board.Units.Get(entityId) : (IBoardElementView?)Views.GetTileView(entityId))!, rotation);
        public SceneObject? InstantiateEffectAt(SceneObject effect, IBoardElementView element, Quaternion? rotation = null) =>
            IsThere(element) ? InstantiateEffectAt(effect, element.Transform, rotation) : null;
        public SceneObject? InstantiateEffectAtVisualElement(SceneObject effect, AUnitView unit, string visualElementId) =>
            Utils.Effects.VisualElements.GetComponent<Transform>(unit, visualElementId) is { } place ? InstantiateEffectAt(effect, place) : null;
        public T? InstantiateEffectWithComponent<T>(SceneObject effect, Transform? position) where T : Component =>
            InstantiateEffectAt(effect, position)?.GetInChildren<T>().FirstOrDefault();
        public T? InstantiateEffectWithComponent<T>(
            SceneObject effect, AUnitView unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest) where T : Component =>
            InstantiateEffectAt(effect, unitView, pivotPoint)?.GetInChildren<T>().FirstOrDefault();

        // On something, with which it moves

        public SceneObject? InstantiateEffectOn(SceneObject? effect, Transform? parent) => InstantiateEffect(effect, default, null, parent);
        public SceneObject? InstantiateEffectOn(SceneObject effect, TileView? tileView) =>
            tileView == null || tileView.HexTransform == null ? null : InstantiateEffectOn(effect, tileView.HexTransform);
        public SceneObject? InstantiateEffectOn(SceneObject effect, EntityId unitId, UnitViewPivotPoint pivotPoint) =>
            InstantiateEffectOn(effect, Utils.Board.Units.GetActor(unitId), pivotPoint);
        public SceneObject? InstantiateEffectOn(SceneObject? effect, AUnitView? unitView, UnitViewPivotPoint pivotPoint) =>
            unitView!.IsNullOrDisposed() ? null : InstantiateEffectOn(effect, unitView!.GetPivotPoint(pivotPoint));
        public T? InstantiateEffectOn<T>(T effect, AUnitView unitView, UnitViewPivotPoint pivotPoint) where T : Component =>
            InstantiateEffectOn(effect?.SceneObject, unitView, pivotPoint)?.Get<T>();
        public SceneObject? ShowTileOverlay(TileView? tileView, SceneObject overlay) => InstantiateEffectOn(overlay, tileView);

        public ShieldView? InstantiateShield(AUnitView unitView, ShieldView shield)
        {
            if (unitView.IsNullOrDisposed() || shield == null) return null;
            var copy = EngineObject.Clone(shield);
            unitView.RaiseShield(copy);
            return copy;
        }

        public ShieldView InstantiateShield(AUnitView unitView, ShieldView shield, Transform shieldHolder)
        {
            var copy = EngineObject.Clone(shield, shieldHolder);
            copy.Transform.LocalPosition = default;
            unitView.SetNextShieldView(copy);
            return copy;
        }

        public PersistentLineRenderer ShowLineRendererBetween(AUnitView? unit1, AUnitView unit2, PersistentLineRenderer line)
        {
            var start = unit1!.GetPivotPoint(UnitViewPivotPoint.WeaponTip);
            var copy = EngineObject.Clone(line, start);
            copy.Initialize(start, unit2.GetPivotPoint(UnitViewPivotPoint.Chest));
            return copy;
        }

        public SceneObject CreateTemporarySceneObject(string name, Vector3 position, float destroyAfterSeconds)
        {
            SceneObject made = new(name);
            made.Transform.Position = position;
            made.Add<DestroyAfterTime>().Seconds = destroyAfterSeconds;
            return made;
        }

        // From the pool

        /// <param name="overrideInitialLocalValues">Otherwise it has the template's size.</param>
        public SceneObject CreateObject(SceneObject template, Vector3 position, Quaternion rotation, bool overrideInitialLocalValues, float scale = 1)
        {
            var copy = EffectPool.Get(template, position, rotation);
            if (overrideInitialLocalValues) copy.Transform.LocalScale = new(scale);
            return copy;
        }

        /// <param name="offset">In the world.</param>
        public SceneObject? CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, Transform? spawnTransform, Quaternion? overrideRotation = null, Vector3? offset = null,
            float scale = 1)
        {
            if (template == null) return null;
            var isOnGround = createObjectPosition is CreateObjectPosition.CasterBase or CreateObjectPosition.TargetBase;
            var rotation = overrideRotation ?? (isOnGround ? spawnTransform?.LocalRotation : null) ?? Quaternion.Identity;
            return CreateObject(template, (spawnTransform?.Position ?? default) + (offset ?? default), rotation, true, scale);
        }

        public SceneObject? CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, AUnitView? target = null, Quaternion? overrideRotation = null, Vector3? offset = null,
            float scale = 1) => GetSpawnTransform(createObjectPosition, target) is { } place ? CreateObject(template, createObjectPosition, place, overrideRotation, offset, scale) : null;

        public Transform? GetSpawnTransform(CreateObjectPosition createObjectPosition, AUnitView? target = null)
        {
            if (createObjectPosition.IsTargetPosition() && target == null)
            {
                KalnViewLogger.Log(
                    $"{GetType().Name}.GetSpawnTransform, target: null, createObjectPosition: {createObjectPosition}", LogTopic.BattleVisuals, LogLevel.Error);
                return null;
            }
            var unit = createObjectPosition.IsTargetPosition() ? target : DefaultUnit;
            UnitViewPivotPoint? pivot = createObjectPosition switch
            {
                CreateObjectPosition.CasterBase or CreateObjectPosition.TargetBase => UnitViewPivotPoint.Base,
                CreateObjectPosition.CasterWeaponTip or CreateObjectPosition.TargetWeaponTip => UnitViewPivotPoint.WeaponTip,
                CreateObjectPosition.CasterHead or CreateObjectPosition.TargetHead => UnitViewPivotPoint.Head,
                CreateObjectPosition.CasterChest or CreateObjectPosition.TargetChest => UnitViewPivotPoint.Chest,
                _ => null,
            };
            if (pivot == null) Log.Write(LogKind.Warning, $"OnCreateObject - object position {createObjectPosition} not supported yet.");
            return pivot is { } point ? unit?.GetPivotPoint(point) : null;
        }

        public void CreateHitEffectForUnit(
            SceneObject template, CreateObjectPosition position, AUnitView? unitView, Quaternion? overrideRotation = null, Vector3? offset = null, float scale = 1)
        {
            if (!unitView!.IsNullOrDisposed()) CreateObject(template, position, GetSpawnTransform(position, unitView), overrideRotation, offset, scale);
        }

        public void CreateHitEffectForTile(SceneObject template, CreateObjectPosition position, TileView? tileView, Vector3? offset = null, float scale = 1)
        {
            if (tileView != null && tileView.Transform != null) CreateObject(template, position, tileView.Transform, null, offset, scale);
        }

        // For each of many

        /// <summary>Takes the messages that it executes out of the lists.</summary>
        public void InstantiateSingleEffectPerEntity(
            SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity, bool executeMessage = true)
        {
            foreach (var (_, messages) in damageMessagesPerEntity)
            {
                if (messages is not [var first, ..]) continue;
                InstantiateEffectAt(effect, first.EntityId, UnitViewPivotPoint.Base);
                if (!executeMessage) continue;
                Utils.Flow.Execute.ExecuteMessage(first);
                messages.RemoveAt(0);
            }
        }

        public void InstantiateEffectsPerEntity(SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity)
        {
            foreach (var message in damageMessagesPerEntity.Values.SelectMany(messages => messages).ToArray())
            {
                InstantiateEffectAt(effect, message.EntityId, UnitViewPivotPoint.Base);
                Utils.Flow.Execute.ExecuteMessage(message);
            }
        }

        public IEnumerator InstantiateEffectsWhenFacing(
            SceneObject? effect, float swingTime, float maxArc, float minArc, bool leftToRight, List<IMessage> swingMessages,
            Dictionary<IMessage, float> facingValueSwing, Box? _, Action<IMessage>? onHit, bool waitAtLeastFrame, bool executeMessage)
        {
            return Utils.Effects.General.SpawnWhenFacing(swingTime, maxArc, minArc, leftToRight, swingMessages, Hit, facingValueSwing, waitAtLeastFrame);

            void Hit(IMessage message)
            {
                if (effect != null) InstantiateEffectAt(effect, message.EntityId, UnitViewPivotPoint.Chest);
                if (executeMessage) Utils.Flow.Execute.ExecuteMessage(message);
                onHit?.Invoke(message);
            }
        }

        public IEnumerator InstantiateEffectsOnArc<TMsg>(
            SceneObject? effect, List<TMsg> messages, float arcTime, float maxArc, float minArc, bool leftToRight = false, Box? offsetBounds = null,
            Action<IMessage>? onHit = null, bool waitAtLeastFrame = false, bool executeMessage = true) where TMsg : class, IMessage
        {
            List<IMessage> all = [.. messages];
            return InstantiateEffectsWhenFacing(
                effect, arcTime, maxArc, minArc, leftToRight, all, Utils.Board.Geometry.GetFacingValuesForArcSingleSide(all), offsetBounds, onHit, waitAtLeastFrame,
                executeMessage);
        }

        private static bool IsThere(IBoardElementView? element)
        {
            if (element is AUnitView { IsDisposed: false } or not (null or AUnitView)) return true;
            KalnViewLogger.Log("InstantiateEffectAt target not found", LogTopic.BattleVisuals, LogLevel.Warning);
            return false;
        }
    }
}
