/*
 * Makes copies of effects, overlays, shields and lines and puts them on units, tiles or free
 * points. The InstantiateEffectAt overloads reduce a unit, tile or visual element to a world
 * position and give the copy no parent, while the InstantiateEffectOn overloads hang it under a
 * transform; both end in the first InstantiateEffect, which clones the template. The CreateObject
 * overloads take their copies from EffectPool instead, and GetSpawnTransform finds the pivot point
 * for them. The methods for several entities can also play the messages through
 * Utils.Flow.Execute, and the sweeps leave their timing to SpawnWhenFacing.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Creates copies of effect templates at a place or on an object. Those of <c>CreateObject</c> come from the pool. The methods never end an effect.</summary>
    public sealed class InstantiateEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <param name="overridePoolableCheck">Has no influence, because the copies never come from the pool.</param>
        [SuppressMessage("Style", "IDE0060", Justification = "Nothing is checked.")]
        public SceneObject InstantiateEffect(
            SceneObject? effect, Vector3 position, Quaternion? rotation = null, Transform? parent = null, bool overridePoolableCheck = false)
        {
            // A missing template gives null in spite of the return type. The overloads build on
            // this and continue with a null-conditional call.
            if (effect == null) return null!;
            var copy = EngineObject.Clone(effect, parent);
            // The values are relative to the parent, if there is one.
            (copy.Transform.LocalPosition, copy.Transform.LocalRotation) = (position, rotation ?? Quaternion.Identity);
            return copy;
        }

        /// <summary>
        /// Clones the whole object that carries the component and returns the component of the same
        /// type on the copy, or null if there is no template.
        /// </summary>
        public T? InstantiateEffect<T>(
            T effect, Vector3 position, Quaternion? rotation = null, Transform? parent = null, bool overridePoolableCheck = false) where T : Component =>
            InstantiateEffect(effect?.SceneObject, position, rotation, parent, overridePoolableCheck)?.Get<T>();

        // At a fixed place

        public SceneObject InstantiateEffectAt(SceneObject effect, Vector3 position, Quaternion? rotation = null, bool overridePoolableCheck = false) =>
            InstantiateEffect(effect, position, rotation, null, overridePoolableCheck);
        /// <summary>
        /// Only the position is read from the transform, so the effect neither follows it nor takes
        /// over its rotation. It is read before the template is checked, so the transform must
        /// exist even when the effect is null.
        /// </summary>
        public SceneObject? InstantiateEffectAt(SceneObject? effect, Transform? position, Quaternion? rotation = null, bool overridePoolableCheck = false) =>
            InstantiateEffect(effect, position!.Position, rotation, null, overridePoolableCheck);
        public SceneObject? InstantiateEffectAt(SceneObject effect, EntityId entityId, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) =>
            InstantiateEffectAt(effect, Utils.Board.Units.Get(entityId), pivotPoint, null, overridePoolableCheck);
        /// <summary>
        /// A missing or disposed unit gives null and a warning from IsThere. Without a rotation the
        /// effect gets the identity, however the pivot point is turned.
        /// </summary>
        public SceneObject? InstantiateEffectAt(
            SceneObject? effect, AUnitView? unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest, Quaternion? rotation = null,
            bool overridePoolableCheck = false) =>
            IsThere(unitView) ? InstantiateEffectAt(effect, unitView!.GetPivotPoint(pivotPoint), rotation, overridePoolableCheck) : null;
        /// <summary>
        /// A unit view has priority over a tile view with the same id. The cast gives the argument
        /// the type IBoardElementView, which selects the overload below. The effect therefore
        /// appears at the element's own transform and not at the chest, the default of the overload
        /// for units.
        /// </summary>
        public SceneObject? InstantiateEffectAt(SceneObject effect, EntityId entityId, Quaternion? rotation = null, bool overridePoolableCheck = false) =>
            InstantiateEffectAt(
                effect, (Views.HasUnitView(entityId) ? Utils.Board.Units.Get(entityId) : (IBoardElementView?)Views.GetTileView(entityId))!, rotation, overridePoolableCheck);
        public SceneObject? InstantiateEffectAt(SceneObject effect, IBoardElementView element, Quaternion? rotation = null, bool overridePoolableCheck = false) =>
            IsThere(element) ? InstantiateEffectAt(effect, element.Transform, rotation, overridePoolableCheck) : null;
        /// <summary>
        /// If the unit lacks this visual element, the result is null and no warning is written
        /// here.
        /// </summary>
        public SceneObject? InstantiateEffectAtVisualElement(SceneObject effect, AUnitView unit, string visualElementId, bool overridePoolableCheck = false) =>
            Utils.Effects.VisualElements.GetComponent<Transform>(unit, visualElementId) is { } place
                ? InstantiateEffectAt(effect, place, null, overridePoolableCheck) : null;
        /// <summary>
        /// The component may sit on a child of the copy, and the first one found counts. The effect
        /// is created even if it has no such component, and then the result is null.
        /// </summary>
        public T? InstantiateEffectWithComponent<T>(SceneObject effect, Transform? position, bool overridePoolableCheck = false) where T : Component =>
            InstantiateEffectAt(effect, position, null, overridePoolableCheck)?.GetInChildren<T>().FirstOrDefault();
        public T? InstantiateEffectWithComponent<T>(
            SceneObject effect, AUnitView unitView, UnitViewPivotPoint pivotPoint = UnitViewPivotPoint.Chest, bool overridePoolableCheck = false) where T : Component =>
            InstantiateEffectAt(effect, unitView, pivotPoint, null, overridePoolableCheck)?.GetInChildren<T>().FirstOrDefault();

        // On an object, with which the effect moves

        public SceneObject? InstantiateEffectOn(SceneObject? effect, Transform? parent, bool overridePoolableCheck = false) =>
            InstantiateEffect(effect, default, null, parent, overridePoolableCheck);
        /// <summary>
        /// The parent is the tile's HexTransform, not its Transform, so the effect shares the
        /// movement of the hex.
        /// </summary>
        public SceneObject? InstantiateEffectOn(SceneObject effect, TileView? tileView, bool overridePoolableCheck = false) =>
            tileView == null || tileView.HexTransform == null ? null : InstantiateEffectOn(effect, tileView.HexTransform, overridePoolableCheck);
        public SceneObject? InstantiateEffectOn(SceneObject effect, EntityId unitId, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) =>
            InstantiateEffectOn(effect, Utils.Board.Units.GetActor(unitId), pivotPoint, overridePoolableCheck);
        /// <summary>
        /// Unlike InstantiateEffectAt, this returns null for a missing or disposed unit without a
        /// warning.
        /// </summary>
        public SceneObject? InstantiateEffectOn(SceneObject? effect, AUnitView? unitView, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) =>
            unitView!.IsNullOrDisposed() ? null : InstantiateEffectOn(effect, unitView!.GetPivotPoint(pivotPoint), overridePoolableCheck);
        public T? InstantiateEffectOn<T>(T effect, AUnitView unitView, UnitViewPivotPoint pivotPoint, bool overridePoolableCheck = false) where T : Component =>
            InstantiateEffectOn(effect?.SceneObject, unitView, pivotPoint, overridePoolableCheck)?.Get<T>();

        /// <summary>Creates the overlay with the rotation of its template.</summary>
        public SceneObject? ShowTileOverlay(TileView? tileView, SceneObject overlay)
        {
            if (tileView == null || tileView.HexTransform == null || overlay == null) return null;
            // Cloned directly, because InstantiateEffect would replace the template's rotation
            // with the identity. Only the position is reset, to the origin of the hex.
            var copy = EngineObject.Clone(overlay, tileView.HexTransform);
            copy.Transform.LocalPosition = default;
            return copy;
        }

        /// <summary>
        /// Makes the shield without a parent and leaves it to RaiseShield to take it over. Nothing
        /// is cloned if the unit is gone or there is no template.
        /// </summary>
        public ShieldView? InstantiateShield(AUnitView unitView, ShieldView shield)
        {
            if (unitView.IsNullOrDisposed() || shield == null) return null;
            var copy = EngineObject.Clone(shield);
            unitView.RaiseShield(copy);
            return copy;
        }

        /// <summary>
        /// For a caller that already has a holder: the shield is placed at the holder's origin and
        /// then registered with SetNextShieldView instead of RaiseShield. This overload checks
        /// nothing, so all three arguments must exist.
        /// </summary>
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
            // The line is a child of the first unit's weapon tip and so moves with it. Initialize
            // gets both end transforms, from that tip to the chest of the second unit.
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

        // Copies from the pool

        /// <param name="overrideInitialLocalValues">Whether the size is set to 1. If not, it is that of the template.</param>
        public SceneObject CreateObject(SceneObject template, Vector3 position, Quaternion rotation, bool overrideInitialLocalValues, float scale = 1)
        {
            var copy = EffectPool.Get(template, position, rotation);
            // The new size is the same on all axes, so a scale of 2 gives (2, 2, 2). If the flag
            // is false, the scale argument has no effect.
            if (overrideInitialLocalValues) copy.Transform.LocalScale = new(scale);
            return copy;
        }

        /// <param name="offset">The offset in world space.</param>
        public SceneObject? CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, Transform? spawnTransform, Quaternion? overrideRotation = null, Vector3? offset = null,
            float scale = 1)
        {
            if (template == null) return null;
            var isOnGround = createObjectPosition is CreateObjectPosition.CasterBase or CreateObjectPosition.TargetBase;
            // An explicit rotation comes first, then for the two base positions the local rotation
            // of the transform, and otherwise the identity. With TargetChest and no override, for
            // example, the rotation of the chest pivot is ignored.
            var rotation = overrideRotation ?? (isOnGround ? spawnTransform?.LocalRotation : null) ?? Quaternion.Identity;
            // Without a transform the effect is placed at the offset alone, counted from the world
            // origin. The overload below returns null in that case, because it looks up the
            // transform first.
            return CreateObject(template, (spawnTransform?.Position ?? default) + (offset ?? default), rotation, true, scale);
        }

        public SceneObject? CreateObject(
            SceneObject template, CreateObjectPosition createObjectPosition, AUnitView? target = null, Quaternion? overrideRotation = null, Vector3? offset = null,
            float scale = 1) => GetSpawnTransform(createObjectPosition, target) is { } place ? CreateObject(template, createObjectPosition, place, overrideRotation, offset, scale) : null;

        /// <summary>
        /// Translates a position into a pivot point of the right unit. The result is null if a
        /// needed target is missing, the position has no pivot point here, or there is no unit.
        /// </summary>
        public Transform? GetSpawnTransform(CreateObjectPosition createObjectPosition, AUnitView? target = null)
        {
            if (createObjectPosition.IsTargetPosition() && target == null)
            {
                KalnViewLogger.Log(
                    $"{GetType().Name}.GetSpawnTransform, target: null, createObjectPosition: {createObjectPosition}", LogTopic.BattleVisuals, LogLevel.Error);
                return null;
            }
            // Caster positions use DefaultUnit even if a target is given: CasterHead with a target
            // still returns the head of DefaultUnit.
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
            // The effect appears at the tile's own transform whatever position is given. The
            // position only decides the rotation: CasterBase and TargetBase take that of the tile,
            // the others the identity.
            if (tileView != null && tileView.Transform != null) CreateObject(template, position, tileView.Transform, null, offset, scale);
        }

        // Effects for several entities

        /// <summary>Creates an effect for each entity. The messages that are played are removed from the lists.</summary>
        public void InstantiateSingleEffectPerEntity(
            SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity, bool executeMessage = true, bool overridePoolableCheck = false)
        {
            foreach (var (_, messages) in damageMessagesPerEntity)
            {
                // An entity whose list is empty gets no effect. Otherwise only the first message
                // counts, so a list of three keeps two for later calls.
                if (messages is not [var first, ..]) continue;
                InstantiateEffectAt(effect, first.EntityId, UnitViewPivotPoint.Base, overridePoolableCheck);
                // Without execution the message stays in its list, and a second call would show
                // the effect for the same message again.
                if (!executeMessage) continue;
                Utils.Flow.Execute.ExecuteMessage(first);
                // This changes the inner list and not the dictionary, so the enumeration around it
                // stays valid.
                messages.RemoveAt(0);
            }
        }

        public void InstantiateEffectsPerEntity(
            SceneObject effect, OrderedDictionary<EntityId, List<IMessage>> damageMessagesPerEntity, bool overridePoolableCheck = false)
        {
            // The messages are copied before the first is played, so the loop does not depend on
            // later changes to the lists. There is one effect for each message: two entities with
            // two messages and one make three effects. This method itself removes nothing from the
            // lists.
            foreach (var message in damageMessagesPerEntity.Values.SelectMany(messages => messages).ToArray())
            {
                InstantiateEffectAt(effect, message.EntityId, UnitViewPivotPoint.Base, overridePoolableCheck);
                Utils.Flow.Execute.ExecuteMessage(message);
            }
        }

        [SuppressMessage("Style", "IDE0060", Justification = "Effects appear on whom they hit, never beside him.")]
        public IEnumerator InstantiateEffectsWhenFacing(
            SceneObject? effect, float swingTime, float maxArc, float minArc, bool leftToRight, List<IMessage> swingMessages,
            Dictionary<IMessage, float> facingValueSwing, Box? offsetBounds, Action<IMessage>? onHit, bool waitAtLeastFrame, bool executeMessage)
        {
            // SpawnWhenFacing is an iterator, so nothing appears until the returned routine is
            // run. It removes messages from swingMessages, so the caller must not rely on that
            // list afterwards.
            return Utils.Effects.General.SpawnWhenFacing(swingTime, maxArc, minArc, leftToRight, swingMessages, Hit, facingValueSwing, waitAtLeastFrame);

            void Hit(IMessage message)
            {
                // Without an effect the hit still counts: the message is played if requested, and
                // onHit is called after that.
                if (effect != null) InstantiateEffectAt(effect, message.EntityId, UnitViewPivotPoint.Chest);
                if (executeMessage) Utils.Flow.Execute.ExecuteMessage(message);
                onHit?.Invoke(message);
            }
        }

        public IEnumerator InstantiateEffectsOnArc<TMsg>(
            SceneObject? effect, List<TMsg> messages, float arcTime, float maxArc, float minArc, bool leftToRight = false, Box? offsetBounds = null,
            Action<IMessage>? onHit = null, bool waitAtLeastFrame = false, bool executeMessage = true) where TMsg : class, IMessage
        {
            // The copy provides the element type that the sweep needs and keeps the caller's list
            // unchanged, because the sweep removes entries. The facing values are calculated from
            // the same copy right at the call, not when the routine starts.
            List<IMessage> all = [.. messages];
            return InstantiateEffectsWhenFacing(
                effect, arcTime, maxArc, minArc, leftToRight, all, Utils.Board.Geometry.GetFacingValuesForArcSingleSide(all), offsetBounds, onHit, waitAtLeastFrame,
                executeMessage);
        }

        private static bool IsThere(IBoardElementView? element)
        {
            // A unit must exist and must not be disposed. Any other element, such as a tile, only
            // has to be non-null.
            if (element is AUnitView { IsDisposed: false } or not (null or AUnitView)) return true;
            KalnViewLogger.Log("InstantiateEffectAt target not found", LogTopic.BattleVisuals, LogLevel.Warning);
            return false;
        }
    }
}
