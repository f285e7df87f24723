#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Normal attacks, sweeps over several targets, and what is pushed away.</summary>
    public sealed class AttackActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageGroups) { yield break; }
        public IEnumerator PlayCasterNormalAttackVisuals(
            List<GroupMessage> damageMessages, DamageProfileType damageProfile, bool isMelee, bool isSpecial) { yield break; }
        public IEnumerator PlayCasterNormalAttackVisuals(
            List<GroupMessage> damageMessages, WeaponVisualConfig weapon, bool animationNotReadyMode = false) { yield break; }
        public IEnumerator PlayNormalAttackVisuals(
            AWeaponAttackAbilityVisualsBase normalAttackVisuals, List<GroupMessage> damageGroups, WeaponVisualConfig weapon) { yield break; }
        public AWeaponAttackAbilityVisualsBase GetNormalAttackVisuals() => default;
        public WeaponVisualConfig GetWeapon(
            AWeaponAttackAbilityVisualsBase normalAttackVisuals, DamageProfileType damageProfileType, bool isMelee, bool isSpecial) => default;
        public WeaponVisualConfig GetWeapon(
            SceneObject normalAttackVisuals, DamageProfileType damageProfileType, bool? isSpecial, bool? useFallback, bool? isRange3 = null,
            bool? isMelee = null) => default;
        public DamageProfileType GetAttackDamageProfile(GroupMessage attackGroup) => default;
        public DamageProfileType GetAttackDamageProfile(StepMessage info) => default;
        public IEnumerator HitTargetsInArc(
            GroupMessage attackGroup, float arcDuration, float randomSpread, int coneAngle, bool reverseDirection,
            Action<UnitHitTarget> onFacingTarget, Action onFinished = null) { yield break; }
        public IEnumerator HitTargetsInArc(
            List<GroupMessage> damageMessages, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false,
            Action<UnitHitTarget> onFacingTarget = null, Action onFinished = null) { yield break; }
        public IEnumerator HitTargetsInArc(
            List<TileView> tiles, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false,
            Action<TileHitTarget> onFacingTarget = null, Action onFinished = null) { yield break; }
        /// <summary>Empties the list.</summary>
        public IEnumerator HitTargetsInArc<T>(
            List<T> hitTargets, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false,
            Action<T> onFacingTarget = null, Action onFinished = null) where T : AHitTarget { yield break; }
        public IEnumerator SpawnProjectilesForDamageMessagesAndAnimationEvents(
            ProjectileAnimationEventConfig projectileConfig, List<GroupMessage> damageMessages, string fireAnimationEvent,
            string fireRemainingAnimationEvent) { yield break; }
        public void DisplaceUnit(StepMessage pathMessage) { }
        public void DisplaceUnit(List<StepMessage> pathMessages) { }
        public void DisplaceUnits(List<StepMessage> messages) { }
    }
}
