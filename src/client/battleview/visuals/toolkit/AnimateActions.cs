#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Starts animations of units; "Now" does not wait for their end.</summary>
    public sealed class AnimateActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlayCasterActiveAbilityAnimationNow(int? range = null, int? abilityId = null) { }
        public void StartActiveAbilityAnimation(AUnitView unitView, int? range = null, int? abilityId = null) { }
        public IEnumerator PlayCasterActiveAbilityAnimation(int? range = null, int? abilityId = null) { yield break; }
        public IEnumerator StartAndWaitForActiveAbilityAnimation(AUnitView unitView, int? range = null, int? abilityId = null) { yield break; }
        public void PlayCasterPassiveAbilityAnimationNow() { }
        public void StartCasterPassiveAbilityAnimation() { }
        public void StartPassiveAbilityAnimation(AUnitView unitView, bool startTimeline = true) { }
        public IEnumerator PlayCasterPassiveAbilityAnimation() { yield break; }
        public IEnumerator StartAndWaitForPassiveAbilityAnimation(AUnitView unitView) { yield break; }
        public void PlayCasterNormalAttackAnimationNow() { }
        public void StartNormalAttackAnimation(AUnitView unitView) { }
        public IEnumerator PlayCasterNormalAttackAnimation() { yield break; }
        public IEnumerator StartAndWaitForNormalAttackAnimation(AUnitView unitView) { yield break; }
        public void PlayCasterAbilityAnimationNow(
            ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) { }
        public void StartAbilityAnimation(
            AUnitView unitView, ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null,
            bool allowDying = false) { }
        public IEnumerator PlayCasterAbilityAnimation(
            ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) { yield break; }
        public IEnumerator StartAndWaitForAbilityAnimation(
            AUnitView unitView, ABaseUnitView.AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null,
            bool allowDying = false) { yield break; }
        public void SetAnimatorAbilityBool(ABaseUnitView unit, string name, bool value) { }
        public void SetAnimatorAbilityBool(ABaseUnitView unit, int index, bool value) { }
        public void SetAnimatorParameter(ABaseUnitView unit, string name, int value) { }
        public void SetAnimatorParameter(ABaseUnitView unit, string name, bool value) { }
        public void SetAnimatorTrigger(ABaseUnitView unit, string trigger) { }
        public void SpawnTimeline(ABaseUnitView unit) { }
        public void SummoningTimeline(ABaseUnitView unit) { }
        public void SummonEndTimeline(ABaseUnitView unit) { }
        public void PlayTimeline(ABaseUnitView unit, UnitTimelines.Type timeline) { }
        public IEnumerator SilhouetteShadowFromRandomDirectionThroughUnit(
            SceneObject shadowTemplate, AUnitView centerUnit, float shadowDuration, float extraStartDistance = 60, float extraEndDistance = 60) { yield break; }
        public IEnumerator VerticalDrop(
            AUnitView unit, float dropDuration, Curve dropCurve, float dropHeight = 10, float maxScale = 3) { yield break; }
        public IEnumerator ProceduralReactionFromDrop(
            AUnitView unit, float dropDuration, float chestReactionDuration, float startingRotationChest, Curve chestReactionCurve) { yield break; }
        public IEnumerator DropFromOrbitWithEverything(
            GroupMessage addUnit, SceneObject shadowTemplate, float shadowDuration, float waitAfterShadowBeforeDrop, float dropDuration,
            float touchDownDuration, float timelineWait, float touchdownWait, Curve dropCurve, float startingRotationChest,
            Curve constraintWeightCurveChest, SceneObject touchdownVFX, Action<UnitView> returnValueCallback = null,
            float extraStartDistance = 60, float extraEndDistance = 60, float dropHeight = 10, float maxScale = 3, float shakeStrength = 0.7f,
            SoundEvent fallSound = null, SoundEvent impactSound = null) { yield break; }
    }
}
