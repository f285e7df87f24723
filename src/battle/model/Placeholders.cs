/*
 * Sorts ability types into regular attacks, heals and repairs, and treats whatever is left as a
 * special ability. The three narrow checks feed IsRegularAbilityType, and IsActiveAbility is its
 * plain negation. A new type that is added to none of them therefore counts as special.
 */
using KalnCore;

namespace KalnBattle;

// The part of the static rules that components need. Whoever brings the whole deletes this file.

/// <summary>Rules that no configuration changes.</summary>
public static class StaticBattleRules
{
    public static class ActiveAbility
    {
        /// <summary>
        /// A type is a regular attack because it is listed here, whatever its name says. The set is
        /// static and shared by all callers, so it should only be read.
        /// </summary>
        public static readonly OrderedSet<ActiveAbilityType> NormalAttackTypes =
        [
            ActiveAbilityType.NormalAttack,
            ActiveAbilityType.RandomAttack,
            ActiveAbilityType.DevourAttack,
            ActiveAbilityType.NormalBossAttack,
            ActiveAbilityType.ParthianArrowAttack,
            ActiveAbilityType.ShadeAttack_Attack,
            ActiveAbilityType.AirshipStrike_Attack,
            ActiveAbilityType.Brem_NormalAttack,
            ActiveAbilityType.Brem_NormalBossAttack,
            ActiveAbilityType.TemplarInitiateNormalAttack,
            ActiveAbilityType.RK36SniperDroneSquadAttack,
            ActiveAbilityType.ProperKilly_NormalAttack,
            ActiveAbilityType.BlisteringAssault_NormalAttack,
            ActiveAbilityType.FeederTendrils_NormalAttack,
            ActiveAbilityType.Shotsquall_NormalAttack,
            ActiveAbilityType.OptimizedGait_NormalAttack,
            ActiveAbilityType.TovrenHalsk_NormalAttack,
            ActiveAbilityType.FloatingDeath_NormalAttack,
            ActiveAbilityType.AncientFury_NormalAttack,
            ActiveAbilityType.Phantyx_NormalAttack,
            ActiveAbilityType.ElectroShock_NormalAttack,
            ActiveAbilityType.RighteousRepugnance_NormalAttack,
        ];

        public static bool IsRegularAttack(ActiveAbilityType type) => NormalAttackTypes.Contains(type);

        /// <summary>
        /// Heals and repairs are told apart: Repair is no regular heal, yet both make
        /// IsRegularAbilityType true.
        /// </summary>
        public static bool IsRegularHeal(ActiveAbilityType type) =>
            type is ActiveAbilityType.Heal or ActiveAbilityType.Heal_TwistedScience;

        public static bool IsRegularRepair(ActiveAbilityType type) =>
            type is ActiveAbilityType.Repair or ActiveAbilityType.BattleTinkererRepair or ActiveAbilityType.Repair_GalvanicField;

        /// <summary>
        /// For Heal the attack check fails and the heal check succeeds, so the result is true and
        /// IsActiveAbility gives false.
        /// </summary>
        public static bool IsRegularAbilityType(ActiveAbilityType type) =>
            IsRegularAttack(type) || IsRegularHeal(type) || IsRegularRepair(type);

        /// <summary>Whether it is a special ability.</summary>
        public static bool IsActiveAbility(ActiveAbilityType type) => !IsRegularAbilityType(type);
    }
}
