/*
 * Passes animation and timeline calls on to unit views and scripts the fall of a newly added unit.
 * Each waiting method starts the animation through its starting twin and then hands back an
 * enumerator from Utils.Flow.Wait, which the caller has to yield. DropFromOrbitWithEverything ties
 * the rest together: it spawns the unit hidden, runs shadow, fall and chest bend as separate
 * managed coroutines and times sounds and impact by its own waits. Those coroutines share no
 * fields, only the unit and the durations passed to them.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Plays animations of units. Methods with "Play" or "StartAndWaitFor" in their names wait for the end, unless they end with "Now".</summary>
    public sealed class AnimateActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const float ShadowHeight = 2, DropFadeTime = 0.2f;
        private const string ChestBone = "Chest_M";

        public void PlayCasterActiveAbilityAnimationNow(int? range = null, int? abilityId = null) => StartActiveAbilityAnimation(Caster, range, abilityId);
        public void StartActiveAbilityAnimation(AUnitView unitView, int? range = null, int? abilityId = null) =>
            unitView.StartAbility(startTimeline: true, range: range, abilityId: abilityId);
        public IEnumerator PlayCasterActiveAbilityAnimation(int? range = null, int? abilityId = null) => StartAndWaitForActiveAbilityAnimation(Caster, range, abilityId);
        /// <summary>
        /// Has no yield of its own, so the animation starts on the call itself and not when the
        /// result is first advanced. The returned enumerator only waits. The same holds for the
        /// other StartAndWaitFor methods.
        /// </summary>
        public IEnumerator StartAndWaitForActiveAbilityAnimation(AUnitView? unitView, int? range = null, int? abilityId = null)
        {
            StartActiveAbilityAnimation(unitView!, range, abilityId);
            return Utils.Flow.Wait.WaitForAbilityAnimationToFinish(unitView!);
        }

        public void PlayCasterPassiveAbilityAnimationNow() => StartPassiveAbilityAnimation(Caster);
        /// <summary>
        /// Acts on DefaultUnit, where PlayCasterPassiveAbilityAnimationNow acts on Caster.
        /// </summary>
        public void StartCasterPassiveAbilityAnimation() => StartPassiveAbilityAnimation(DefaultUnit);
        public void StartPassiveAbilityAnimation(AUnitView? unitView, bool startTimeline = true) => unitView!.StartPassiveAbility(startTimeline);
        public IEnumerator PlayCasterPassiveAbilityAnimation() => StartAndWaitForPassiveAbilityAnimation(Caster);
        public IEnumerator StartAndWaitForPassiveAbilityAnimation(AUnitView? unitView)
        {
            StartPassiveAbilityAnimation(unitView);
            return Utils.Flow.Wait.WaitForAbilityAnimationToFinish(unitView!);
        }

        public void PlayCasterNormalAttackAnimationNow() => StartNormalAttackAnimation(Caster);
        public void StartNormalAttackAnimation(AUnitView unitView) => unitView.StartAttack(startTimeline: true);
        public IEnumerator PlayCasterNormalAttackAnimation() => StartAndWaitForNormalAttackAnimation(Caster);
        public IEnumerator StartAndWaitForNormalAttackAnimation(AUnitView? unitView)
        {
            StartNormalAttackAnimation(unitView!);
            return Utils.Flow.Wait.WaitForAbilityAnimationToFinish(unitView!);
        }

        public void PlayCasterAbilityAnimationNow(
            ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) =>
            StartAbilityAnimation(Caster, abilityAnimationType, timeline, allowDying);
        public void StartAbilityAnimation(
            AUnitView unitView, ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) =>
            unitView.StartAbility(abilityAnimationType, timeline, allowDying);
        public IEnumerator PlayCasterAbilityAnimation(
            ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) =>
            StartAndWaitForAbilityAnimation(Caster, abilityAnimationType, timeline, allowDying);
        public IEnumerator StartAndWaitForAbilityAnimation(
            AUnitView? unitView, ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false)
        {
            StartAbilityAnimation(unitView!, abilityAnimationType, timeline, allowDying);
            return Utils.Flow.Wait.WaitForAbilityAnimationToFinish(unitView!);
        }

        /// <summary>
        /// The animator setters skip a null unit, while the timeline methods after them need one.
        /// </summary>
        public void SetAnimatorAbilityBool(ABaseUnitView? unit, string name, bool value) => unit?.SetAnimatorParameter(name, value);
        /// <summary>
        /// Builds the parameter name from the index, so 2 sets "AbilityBool_2". The animator has to
        /// use exactly this pattern.
        /// </summary>
        public void SetAnimatorAbilityBool(ABaseUnitView unit, int index, bool value) => unit?.SetAnimatorParameter($"AbilityBool_{index}", value);
        public void SetAnimatorParameter(ABaseUnitView unit, string name, int value) => unit?.SetAnimatorParameter(name, value);
        public void SetAnimatorParameter(ABaseUnitView? unit, string name, bool value) => unit?.SetAnimatorParameter(name, value);
        public void SetAnimatorTrigger(ABaseUnitView unit, string trigger) => unit?.SetAnimatorTrigger(Animator.Hash(trigger));
        public void SpawnTimeline(ABaseUnitView unit) => unit.PlayTimeline(UnitTimelines.Type.Spawn);
        public void SummoningTimeline(ABaseUnitView unit) => unit.PlayTimeline(UnitTimelines.Type.Summoning);
        public void SummonEndTimeline(ABaseUnitView unit) => unit.PlayTimeline(UnitTimelines.Type.SummonEnd);
        public void PlayTimeline(ABaseUnitView unit, UnitTimelines.Type timeline) => unit.PlayTimeline(timeline);

        /// <summary>Lets a shadow cross the board and pass over the unit.</summary>
        public IEnumerator SilhouetteShadowFromRandomDirectionThroughUnit(
            SceneObject shadowTemplate, AUnitView centerUnit, float shadowDuration, float extraStartDistance = 60, float extraEndDistance = 60)
        {
            if (centerUnit.IsNullOrDisposed()) yield break;
            var center = centerUnit.Position;
            // Only the direction is taken from the tile. Without a free tile it becomes zero,
            // start and end coincide, and the shadow stays above the unit for the whole duration.
            var tile = Utils.Board.Tiles.GetRandomFreeTileSurrounding(centerUnit.EntityId);
            var direction = ((tile?.Position ?? center) - center).NormalizedOrZero();
            var height = new Vector3(0, ShadowHeight, 0);
            // With the unit at (10, 0, 10), direction (1, 0, 0) and both distances 60, the shadow
            // runs from (-50, 2, 10) to (70, 2, 10) and is over the unit at half time. Unequal
            // distances shift that moment: 30 and 60 put it at a third.
            var (start, end) = (center - direction * extraStartDistance + height, center + direction * extraEndDistance + height);
            var shadow = Utils.Effects.Instantiate.InstantiateEffect(shadowTemplate, start, Turn.Towards(direction));
            // The null check ends the loop if the effect is destroyed on its way. A duration of 0
            // skips the loop, so the division is not reached.
            for (float time = 0; time < shadowDuration && shadow != null;)
            {
                time += BattleTime.DeltaTime;
                shadow.Transform.Position = Vector3.Lerp(start, end, float.Clamp(time / shadowDuration, 0, 1));
                yield return null;
            }
        }

        /// <summary>Lets the unit fall to its place and shrink to its usual size.</summary>
        public IEnumerator VerticalDrop(AUnitView unit, float dropDuration, Curve dropCurve, float dropHeight = 10, float maxScale = 3)
        {
            if (unit.IsNullOrDisposed()) yield break;
            var model = unit.ObjectTransform;
            // The current place and size are the goal of the fall, so they are read before the
            // first frame changes them. A second drop started during the first would take a point
            // in the air as its goal.
            var (place, size) = (model.Position, model.LocalScale);
            for (float time = 0; time < dropDuration && model != null;)
            {
                time += BattleTime.DeltaTime;
                // 0 is the top and 1 the ground. The clamp keeps a curve that overshoots from
                // pushing the model below its place. With height 10, maxScale 3 and size 1, a
                // share of 0.25 gives 7.5 above the place and a scale of 3 + 0.25 * (1 - 3) = 2.5.
                var share = float.Clamp(dropCurve.At(time / dropDuration), 0, 1);
                model.Position = place + new Vector3(0, dropHeight * (1 - share), 0);
                model.LocalScale = new(maxScale + share * (size.X - maxScale));
                yield return null;
            }
            // The exact values are set after the loop because the curve need not end at 1 and the
            // loop scales all axes by size.X alone. A unit removed during the fall is left alone,
            // and its bar is not shown.
            if (model == null || unit.IsDisposed) yield break;
            (model.Position, model.LocalScale) = (place, size);
            unit.ShowHealthAndArmorBar();
        }

        /// <summary>Bends the unit's chest when it lands.</summary>
        /// <param name="startingRotationChest">In degrees.</param>
        public IEnumerator ProceduralReactionFromDrop(
            AUnitView unit, float dropDuration, float chestReactionDuration, float startingRotationChest, Curve chestReactionCurve)
        {
            if (unit.IsNullOrDisposed()) yield break;
            // Without a chest bone only the bend is dropped; the fall runs in its own coroutine
            // and goes on.
            if (unit.RootBone is not { } root || Find(root) is not { } chest)
            {
                Log.Write(LogKind.Log, "Could not find chest");
                yield break;
            }
            yield return null;
            // Weight is still 0 here, so the bend changes nothing until the wait for the fall is
            // over.
            var bend = chest.SceneObject.Add<ChestBend>();
            bend.Angle = -startingRotationChest;
            yield return BattleTime.WaitForSeconds(dropDuration);
            for (float time = 0; time < chestReactionDuration && bend != null;)
            {
                time += BattleTime.DeltaTime;
                // Not clamped, unlike the share of the fall, so the curve may swing past the full
                // angle or to the other side.
                bend.Weight = chestReactionCurve.At(time / chestReactionDuration);
                yield return null;
            }
            // Without this the last weight would go on bending the chest in each late frame.
            EngineObject.Destroy(bend);

            // Searches depth first, from the last child to the first, and tests a child before its
            // descendants. The root's own name is not tested. The name only has to contain
            // ChestBone, in the same case, so a prefix does no harm.
            static Transform? Find(Transform at)
            {
                for (var i = at.ChildCount - 1; i >= 0; i--)
                {
                    var child = at.Child(i);
                    if (child.SceneObject.Name.Contains(ChestBone, StringComparison.Ordinal)) return child;
                    if (Find(child) is { } found) return found;
                }
                return null;
            }
        }

        /// <summary>Lets a new unit fall from the sky with its shadow, the impact and all other effects.</summary>
        public IEnumerator DropFromOrbitWithEverything(
            GroupMessage addUnit, SceneObject shadowTemplate, float shadowDuration, float waitAfterShadowBeforeDrop, float dropDuration, float touchDownDuration,
            float timelineWait, float touchdownWait, Curve dropCurve, float startingRotationChest, Curve constraintWeightCurveChest, SceneObject touchdownVFX,
            Action<UnitView>? returnValueCallback = null, float extraStartDistance = 60, float extraEndDistance = 60, float dropHeight = 10, float maxScale = 3,
            float shakeStrength = 0.7f, SoundEvent? fallSound = null, SoundEvent? impactSound = null)
        {
            if (addUnit == null) yield break;
            UnitView? unit = null;
            // The unit arrives through the callback. If it was not called with a unit, the method
            // ends before any effect and returnValueCallback is not invoked.
            yield return Utils.Actions.Spawn.SpawnUnitHidden(addUnit, added => unit = added);
            if (unit == null) yield break;
            returnValueCallback?.Invoke(unit);
            var (wait, effects) = (Utils.Flow.Wait, Utils.Effects);
            // Started without yielding, so the wait below counts from the start of the shadow. If
            // it is shorter than shadowDuration, the unit falls while the shadow is still moving.
            wait.StartManagedCoroutine(SilhouetteShadowFromRandomDirectionThroughUnit(shadowTemplate, unit, shadowDuration, extraStartDistance, extraEndDistance));
            yield return wait.WaitForSeconds(waitAfterShadowBeforeDrop);
            effects.Sound.PlaySfx(fallSound);
            wait.StartManagedCoroutine(VerticalDrop(unit, dropDuration, dropCurve, dropHeight, maxScale));
            wait.StartManagedCoroutine(ProceduralReactionFromDrop(unit, dropDuration, touchDownDuration, startingRotationChest, constraintWeightCurveChest));
            effects.Fade.FadeIn(unit, DropFadeTime);
            // Both waits count from the start of the fall and know nothing of dropDuration. For
            // the impact to meet the landing, their sum has to match it, such as 0.3 + 0.2 for a
            // fall of 0.5.
            yield return wait.WaitForSeconds(timelineWait);
            if (unit.Animator is { } animator) animator.Speed = 1;
            yield return wait.WaitForSeconds(touchdownWait);
            effects.Sound.PlaySfx(impactSound);
            effects.Instantiate.InstantiateEffectAt(touchdownVFX, unit, UnitViewPivotPoint.Base);
            // The method ends here without waiting for the chest bend, which may still be running.
            effects.Camera.PlayCriticalAttackCameraShake(shakeStrength);
        }

        /// <summary>Bends a bone in addition to the clip's pose.</summary>
        private sealed class ChestBend : Behaviour
        {
            public float Angle, Weight;

            /// <summary>
            /// Multiplies onto the current rotation, so it relies on the animator writing the pose
            /// anew each frame; otherwise the turns would add up. An Angle of -30 with Weight 0.5
            /// adds -15 degrees.
            /// </summary>
            protected override void OnLateFrame() => Transform.LocalRotation *= Turn.About(Vector3.UnitZ, Angle * Weight);
        }
    }
}
