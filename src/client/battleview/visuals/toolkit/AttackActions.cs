/*
 * Turns damage and path messages into attacks, shots and moves on the board. For a normal attack
 * it looks up the visuals object, asks it for a weapon and then yields to that object's own
 * coroutine; a failed lookup is logged and nothing is played. Messages and tiles for a sweep are
 * first converted to hit targets, and the generic HitTargetsInArc then reports each one through a
 * callback when the sweep reaches it. Shots and pushes also see to it that their messages count as
 * executed.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Normal attacks, sweeps over several targets, and pushes.</summary>
    public sealed class AttackActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// Applies to each message anew, not to the whole volley: four messages without any event
        /// can take up to 4 * 0.5 = 2.
        /// </summary>
        private const float LongestWaitForShot = 0.5f;

        /// <summary>Plays a normal attack with the weapon that is used if no other one fits.</summary>
        public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageGroups) => PlayCasterNormalAttackVisuals(
            damageGroups, (Caster.GetAttackAbilityForPassive() as Brem_NormalAttackVisuals)?.GetFallbackWeaponVisualConfig(isMelee: false));

        public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageMessages, DamageProfileType damageProfile, bool isMelee, bool isSpecial)
        {
            // Looked up once and used for both steps, so the weapon comes from the same object
            // that plays it.
            var visuals = GetNormalAttackVisuals();
            return PlayNormalAttackVisuals(visuals, damageMessages, GetWeapon(visuals, damageProfile, isMelee, isSpecial));
        }

        [SuppressMessage("Style", "IDE0060", Justification = "A weapon always waits for the events of its clip.")]
        public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageMessages, WeaponVisualConfig? weapon, bool animationNotReadyMode = false) =>
            PlayNormalAttackVisuals(GetNormalAttackVisuals(), damageMessages, weapon);

        /// <summary>
        /// Null visuals end without a message here because GetNormalAttackVisuals has logged the
        /// reason already.
        /// </summary>
        public IEnumerator PlayNormalAttackVisuals(AWeaponAttackAbilityVisualsBase? normalAttackVisuals, List<GroupMessage> damageGroups, WeaponVisualConfig? weapon)
        {
            if (weapon == null) Warn("Normal attack visuals not found");
            else if (normalAttackVisuals != null) yield return normalAttackVisuals.PlayCasterNormalAttackVisuals(damageGroups, weapon, false);
        }

        /// <summary>Returns the visual itself if it looks like a normal attack, or that of the unit for a passive ability.</summary>
        public AWeaponAttackAbilityVisualsBase? GetNormalAttackVisuals()
        {
            // Only logs the lacking option; the lookup goes on and may still return visuals.
            if (Shared.TryGetCustomContext<AbilityVisualsBase>(out var context, logNotFound: true) && !context!.HasOption(AbilityVisualsOption.NeedsNormalAttackVisuals))
            {
                KalnViewLogger.Log(
                    "visual needs AbilityVisualsOption.NeedsNormalAttackVisuals to use normal attack visuals", LogTopic.BattleVisuals, LogLevel.Error,
                    StackDict.New("Visuals", context));
            }
            if (context is ANormalAttackLikeAbilityVisualsBase ownVisuals) return ownVisuals;
            // Only the presence of a passive context counts, its value is discarded. The visuals
            // then come from the caster's attack ability.
            if (!Shared.TryGetCustomContext<APassiveAbilityVisualsBase>(out _, logNotFound: true))
            {
                Warn("Trying to play normal attack visuals but none available. You should inherit from ANormalAttackLikeAbilityVisualsBase (active abilities) or "
                    + "APassiveAbilityVisualsBase (passive abilities)");
                return null;
            }
            // The cast also yields null for an ability of another type, so the warning below
            // covers both cases.
            var visuals = Caster.GetAttackAbilityForPassive() as AWeaponAttackAbilityVisualsBase;
            if (visuals == null)
                Log.Write(LogKind.Warning, "Tried to play normal attack visuals but none available. You might need the NeedsNormalAttackVisuals option.");
            return visuals;
        }

        /// <summary>
        /// Weapons can be chosen only from Brem_NormalAttackVisuals. Other visuals become null in
        /// the cast, which leads to a warning and a null weapon.
        /// </summary>
        public WeaponVisualConfig? GetWeapon(AWeaponAttackAbilityVisualsBase? normalAttackVisuals, DamageProfileType damageProfileType, bool isMelee, bool isSpecial) =>
            GetWeapon(normalAttackVisuals as Brem_NormalAttackVisuals, damageProfileType, isMelee, isSpecial, true, null);
        public WeaponVisualConfig? GetWeapon(
            SceneObject normalAttackVisuals, DamageProfileType damageProfileType, bool? isSpecial, bool? useFallback, bool? isRange3 = null, bool? isMelee = null) =>
            GetWeapon(normalAttackVisuals?.Get<Brem_NormalAttackVisuals>(), damageProfileType, isMelee, isSpecial, useFallback, isRange3);
        public DamageProfileType GetAttackDamageProfile(GroupMessage attackGroup) => GetAttackDamageProfile(attackGroup.GetStepMessage(StepType.Info));
        public DamageProfileType GetAttackDamageProfile(StepMessage? info) => (DamageProfileType)Utils.Stream.Info.GetDamageProfileFromInfo(info);

        // Sweeps over a cone, which start at its left edge by default and hit the targets in passing. They continue while the battle is paused.

        public IEnumerator HitTargetsInArc(
            GroupMessage attackGroup, float arcDuration, float randomSpread, int coneAngle, bool reverseDirection, Action<UnitHitTarget> onFacingTarget,
            Action? onFinished = null) => HitTargetsInArc(
                Utils.Stream.Messages.GetDamageMessagesFromGroup(attackGroup), arcDuration, randomSpread, coneAngle, reverseDirection, onFacingTarget, onFinished);
        /// <summary>
        /// The conversion makes a list of its own, so the sweep empties that one and leaves
        /// damageMessages as it is.
        /// </summary>
        public IEnumerator HitTargetsInArc(
            List<GroupMessage> damageMessages, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false,
            Action<UnitHitTarget>? onFacingTarget = null, Action? onFinished = null) => HitTargetsInArc<UnitHitTarget>(
                Utils.Board.Units.GetUnitHitTargetsFromDamageMessages(damageMessages), arcDuration, randomSpread, coneAngle, reverseDirection, onFacingTarget, onFinished);
        public IEnumerator HitTargetsInArc(
            List<TileView> tiles, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false,
            Action<TileHitTarget>? onFacingTarget = null, Action? onFinished = null) => HitTargetsInArc<TileHitTarget>(
                Utils.Board.Tiles.GetTileHitTargetsFromTiles(tiles), arcDuration, randomSpread, coneAngle, reverseDirection, onFacingTarget, onFinished);

        /// <summary>Hits the targets and removes them from the list.</summary>
        public IEnumerator HitTargetsInArc<T>(
            List<T> hitTargets, float arcDuration, float randomSpread = 0, float coneAngle = 45, bool reverseDirection = false, Action<T>? onFacingTarget = null,
            Action? onFinished = null) where T : AHitTarget
        {
            // The cone's left edge, from which the angles are measured. A value is 1 - cos(angle):
            // with coneAngle 45 a target straight ahead gets 1 - 0.71 = 0.29 and one at the right
            // edge, 90 degrees on, gets 1.
            var from = Vector3.Transform(Caster.Transform.Forward.NormalizedOrZero(), Turn.About(Vector3.UnitY, -coneAngle));
            // Worked out once before the sweep, so neither movement nor the random part changes
            // the order later. The targets are keys and must be distinct, or ToDictionary throws.
            var facing = hitTargets.ToDictionary(target => target, target =>
            {
                // A target without a position counts as standing on the caster. Its direction is
                // zero and its value 1 before the spread, which puts it at the end of the sweep,
                // or at the start of a reversed one.
                var direction = ((target.GetPosition() ?? Caster.Position) - Caster.Position).NormalizedOrZero();
                return float.Clamp(1 - Vector3.Dot(from, direction) + Rng.Range(-1f, 1f) * randomSpread, 0, 1);
            });
            // Needs an arcDuration above 0 to hit anything; with 0 only onFinished is called.
            for (float elapsed = 0; elapsed < arcDuration;)
            {
                elapsed += Clock.Delta;
                var share = float.Clamp(elapsed / arcDuration, 0, 1);
                // Runs backwards so that RemoveAt does not shift targets still to be checked.
                for (var i = hitTargets.Count - 1; i >= 0; i--)
                {
                    var target = hitTargets[i];
                    // A value of 0.29 is hit at share 0.29, or at 0.71 in reverse. As values and
                    // share are both clamped to 0 to 1, the last frame hits whatever is left.
                    if (reverseDirection ? facing[target] < 1 - share : facing[target] > share) continue;
                    hitTargets.RemoveAt(i);
                    onFacingTarget?.Invoke(target);
                }
                // Also yields after the last hits, so onFinished follows one frame later.
                yield return null;
            }
            onFinished?.Invoke();
        }

        /// <summary>Fires a shot for each message at the events of the unit's clip. The damage is shown when the shot is fired.</summary>
        public IEnumerator SpawnProjectilesForDamageMessagesAndAnimationEvents(
            ProjectileAnimationEventConfig projectileConfig, List<GroupMessage> damageMessages, string fireAnimationEvent, string fireRemainingAnimationEvent)
        {
            // Drops events left from an earlier clip, which could release the first shot too
            // early. This happens when the enumerator is first advanced, so events raised before
            // that are lost.
            Utils.Flow.Wait.ClearAnimationEvents(DefaultUnit, fireAnimationEvent);
            Utils.Flow.Wait.ClearAnimationEvents(DefaultUnit, fireRemainingAnimationEvent);
            foreach (var message in damageMessages)
            {
                // Either event releases one shot, in the order of the list. When the time limit
                // runs out, the shot is fired all the same, so each message gets its projectile.
                yield return Utils.Flow.Wait.WaitForGenericAnimationEventAny(DefaultUnit, [fireAnimationEvent, fireRemainingAnimationEvent], LongestWaitForShot);
                Utils.Effects.Projectiles.SpawnProjectile(projectileConfig, DefaultUnit, message, true);
                // At close range the shot may have hit already.
                if (!message.WasExecuted) Utils.Flow.Execute.ExecuteMessage(message);
            }
        }

        // Pushes, which move a unit along the path at once without walking

        public void DisplaceUnit(StepMessage pathMessage) => DisplaceUnit([pathMessage]);

        /// <param name="pathMessages">The messages, which have to belong to the same unit.</param>
        public void DisplaceUnit(List<StepMessage> pathMessages)
        {
            // The first message alone decides which unit moves. If there is none on the board, the
            // messages stay unexecuted.
            if (pathMessages.Count == 0 || Utils.Board.Units.Get(pathMessages[0].EntityId) is not { } unit) return;
            // The steps are only marked; their effect is the single Move below, whose path keeps
            // the order of the messages.
            foreach (var step in pathMessages) step.SetExecuted();
            unit.Move(pathMessages.ConvertAll(step => ChangePositionStepHandler.UnitMovementPathNodeFromStep(step, Views)), null, animate: false);
        }

        public void DisplaceUnits(List<StepMessage> messages)
        {
            // One move per message, so unlike the list overload of DisplaceUnit this takes
            // messages of different units.
            foreach (var message in messages) DisplaceUnit(message);
        }

        private static WeaponVisualConfig? GetWeapon(
            Brem_NormalAttackVisuals? visuals, DamageProfileType damageProfile, bool? isMelee, bool? isSpecial, bool? useFallback, bool? isRange3)
        {
            if (visuals != null) return visuals.GetWeapon(damageProfile, isMelee, isSpecial, useFallback, isRange3);
            Warn("Could not find weapons visual config");
            return null;
        }

        private static void Warn(string message) => KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Warning);
    }
}
