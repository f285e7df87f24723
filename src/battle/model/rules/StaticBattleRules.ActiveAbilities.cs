/*
 * Answers questions about active ability types from fixed tables: which group a type belongs to,
 * which other abilities or effects go with it, and whose configuration or icon it borrows. The
 * queries are plain lookups that keep no state between calls, so they can be made in any order.
 * Most types appear in few tables, and a type without an entry gets the default answer of the
 * query concerned: false, true, null, a default value or the type itself. Adding an ability
 * therefore means checking each table, since nothing reports a forgotten entry.
 */
using KalnCore;

namespace KalnBattle;

public static partial class StaticBattleRules
{
    public static class ActiveAbility
    {
        /// <summary>
        /// IsRegularAttack reads this set, and IsActiveAbility and IsDisabled depend on it in turn.
        /// Adding a type here thus also stops it from counting as a special ability and exempts it
        /// from being disabled by its configuration.
        /// </summary>
        public static readonly OrderedSet<ActiveAbilityType> NormalAttackTypes =
        [
            ActiveAbilityType.NormalAttack, ActiveAbilityType.RandomAttack, ActiveAbilityType.DevourAttack, ActiveAbilityType.NormalBossAttack,
            ActiveAbilityType.ParthianArrowAttack, ActiveAbilityType.ShadeAttack_Attack, ActiveAbilityType.AirshipStrike_Attack,
            ActiveAbilityType.Brem_NormalAttack, ActiveAbilityType.Brem_NormalBossAttack, ActiveAbilityType.TemplarInitiateNormalAttack,
            ActiveAbilityType.RK36SniperDroneSquadAttack, ActiveAbilityType.ProperKilly_NormalAttack,
            ActiveAbilityType.BlisteringAssault_NormalAttack, ActiveAbilityType.FeederTendrils_NormalAttack,
            ActiveAbilityType.Shotsquall_NormalAttack, ActiveAbilityType.OptimizedGait_NormalAttack, ActiveAbilityType.TovrenHalsk_NormalAttack,
            ActiveAbilityType.FloatingDeath_NormalAttack, ActiveAbilityType.AncientFury_NormalAttack, ActiveAbilityType.Phantyx_NormalAttack,
            ActiveAbilityType.ElectroShock_NormalAttack, ActiveAbilityType.RighteousRepugnance_NormalAttack,
        ];

        /// <summary>
        /// Works by exclusion: a type that is not listed passes IsWhitelisted, so a new ability is
        /// allowed without an entry.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _blacklistedAbilities = [ActiveAbilityType.UNUSED_1];
        /// <summary>
        /// Works by exclusion as well, so a new helper ability is visible until it is listed here.
        /// The list is independent of the attack group: RandomAttack is a regular attack and
        /// hidden, while NormalAttack is a regular attack and visible.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _notPlayerVisibleAbilities =
        [
            ActiveAbilityType.None, ActiveAbilityType.RandomAttack, ActiveAbilityType.ParthianArrowAttack, ActiveAbilityType.OceanWave,
            ActiveAbilityType.Test, ActiveAbilityType.TestTargetAndAdjacentAttack, ActiveAbilityType.TestMeleeAttackDamage,
            ActiveAbilityType.TestRangedAttackDamage, ActiveAbilityType.TestMeleeAbilityDamage, ActiveAbilityType.TestRangedAbilityDamage,
            ActiveAbilityType.TestDamageMachine, ActiveAbilityType.TestDirectKill, ActiveAbilityType.TestDirectForceOverkill,
            ActiveAbilityType.TestSummon, ActiveAbilityType.MachineTest, ActiveAbilityType.TestDoubleMeleeAttackDamage,
            ActiveAbilityType.TestDifferentHitsMeleeAttackDamage, ActiveAbilityType.TestTileAttack, ActiveAbilityType.PrecisionShot_Aim,
            ActiveAbilityType.PrecisionShot_Attack, ActiveAbilityType.Burrowers_Appear, ActiveAbilityType.TunnelingHorror_Appear,
            ActiveAbilityType.ArmouredMight_Move,
        ];

        /// <summary>
        /// Entries are exceptions among the regular attacks, so a type listed here should be in
        /// NormalAttackTypes too, as this one is.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _normalAttackThatNeedDoNotAttackStat = [ActiveAbilityType.FloatingDeath_NormalAttack];
        /// <summary>
        /// Both entries also have a passive helper in _passiveHelperAbilities, but neither table is
        /// worked out from the other.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _activeAbilitiesThatShouldOnlyBeCountedOnce =
        [
            ActiveAbilityType.PraxillaImperatives, ActiveAbilityType.CorranditeGreatsword,
        ];

        /// <summary>
        /// Works by inclusion, unlike the hidden and blacklisted sets: a new ability may not start
        /// in atomic mode until it is added.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _abilitiesAllowedInAtomicMode = [ActiveAbilityType.Burrowers];

        /// <summary>
        /// Membership does not follow from _derivedAbilities and has to be kept up by hand.
        /// ValkyrieStrike is in both, Burrowers only announces but has no derived ability, and
        /// Gloomdart has a derived ability but is not listed here.
        /// </summary>
        private static readonly HashSet<ActiveAbilityType> _abilitiesThatOnlyAnnounce =
        [
            ActiveAbilityType.AnnihilatorBeam, ActiveAbilityType.BrunhalRocketLauncher, ActiveAbilityType.Burrowers, ActiveAbilityType.HeavyRailRifle, ActiveAbilityType.HereWeCome,
            ActiveAbilityType.NeedsMorePokka, ActiveAbilityType.OverwhelmingWrath, ActiveAbilityType.SolarAtomizer, ActiveAbilityType.TargetingProtocols, ActiveAbilityType.TheLantern,
            ActiveAbilityType.TheWrathOfUlveshUnleashed, ActiveAbilityType.TunnelingHorror, ActiveAbilityType.ValkyrieStrike,
        ];

        /// <summary>
        /// The key is the special ability and the value is the attack that takes over. The value
        /// must also be in NormalAttackTypes, as TovrenHalsk_NormalAttack is, or the replacement
        /// would itself be classed as a special ability.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, ActiveAbilityType> _activeAbilitiesReplacingNormalAttacks = new()
        {
            [ActiveAbilityType.PoundThemToDust] = ActiveAbilityType.TovrenHalsk_NormalAttack,
        };

        /// <summary>
        /// Leads from a partial step of an ability to the ability whose configuration it shares.
        /// The lookup makes a single hop, so a value must be the type that holds the configuration
        /// and not another key.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, ActiveAbilityType> _activeAbilityUsesAnotherActiveAbilityConfigLookup = new()
        {
            [ActiveAbilityType.PrecisionShot_Aim] = ActiveAbilityType.PrecisionShot,
            [ActiveAbilityType.PrecisionShot_Attack] = ActiveAbilityType.PrecisionShot,
        };

        /// <summary>
        /// Serves active abilities whose configuration belongs to a triggered ability. No type is a
        /// key both here and in the table above, so at most one of the two config lookups finds an
        /// entry. Except for ArmouredMight_Move, the keys are regular attacks and so are never
        /// reported by IsDisabled.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, TriggeredAbilityType> _activeAbilityUsesTriggeredAbilityConfigLookup = new()
        {
            [ActiveAbilityType.ParthianArrowAttack] = TriggeredAbilityType.ParthianArrow,
            [ActiveAbilityType.ShadeAttack_Attack] = TriggeredAbilityType.ShadeAttack,
            [ActiveAbilityType.AirshipStrike_Attack] = TriggeredAbilityType.AirshipStrike,
            [ActiveAbilityType.RK36SniperDroneSquadAttack] = TriggeredAbilityType.RK36SniperDroneSquad,
            [ActiveAbilityType.ProperKilly_NormalAttack] = TriggeredAbilityType.ProperKilly,
            [ActiveAbilityType.BlisteringAssault_NormalAttack] = TriggeredAbilityType.BlisteringAssault,
            [ActiveAbilityType.FeederTendrils_NormalAttack] = TriggeredAbilityType.FeederTendrils,
            [ActiveAbilityType.Shotsquall_NormalAttack] = TriggeredAbilityType.Shotsquall,
            [ActiveAbilityType.OptimizedGait_NormalAttack] = TriggeredAbilityType.OptimizedGait,
            [ActiveAbilityType.ArmouredMight_Move] = TriggeredAbilityType.ArmouredMight,
            [ActiveAbilityType.FloatingDeath_NormalAttack] = TriggeredAbilityType.FloatingDeath,
            [ActiveAbilityType.AncientFury_NormalAttack] = TriggeredAbilityType.AncientFury,
            [ActiveAbilityType.Phantyx_NormalAttack] = TriggeredAbilityType.Phantyx,
            [ActiveAbilityType.ElectroShock_NormalAttack] = TriggeredAbilityType.ElectroShock,
            [ActiveAbilityType.RighteousRepugnance_NormalAttack] = TriggeredAbilityType.RighteousRepugnance,
        };

        /// <summary>
        /// The effect goes to the owner of the ability. A type without an entry adds none, which
        /// the lookup reports as null.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, EffectType> _activeAbilityAddsEffectToOwner = new()
        {
            [ActiveAbilityType.PlasmaCannon] = EffectType.PlasmaCannon_Visual,
        };

        /// <summary>
        /// Holds one helper for each ability, whereas _derivedAbilities holds a list. Several keys
        /// may share a helper, as the four dragon cries do, so the active ability cannot be found
        /// from its helper alone.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, TriggeredAbilityType> _passiveHelperAbilities = new()
        {
            [ActiveAbilityType.DragonCryBlue] = TriggeredAbilityType.DragonFlyAway,
            [ActiveAbilityType.DragonCryRed] = TriggeredAbilityType.DragonFlyAway,
            [ActiveAbilityType.DragonCryGreen] = TriggeredAbilityType.DragonFlyAway,
            [ActiveAbilityType.DragonCryBlack] = TriggeredAbilityType.DragonFlyAway,
            [ActiveAbilityType.Catalyst] = TriggeredAbilityType.GuildBossRunAway,
            [ActiveAbilityType.MegaShooterMayhem] = TriggeredAbilityType.MegaShooterMayhem_ExtraDmg,
            [ActiveAbilityType.RocketBarrage] = TriggeredAbilityType.RocketBarrage_ExtraProjectiles,
            [ActiveAbilityType.BreathOfSilence] = TriggeredAbilityType.BreathOfSilence_SetStart,
            [ActiveAbilityType.PraxillaImperatives] = TriggeredAbilityType.PraxillaImperatives_SetStart,
            [ActiveAbilityType.DaemonicOrdnance] = TriggeredAbilityType.DaemonicOrdnance_Crit,
            [ActiveAbilityType.CorranditeGreatsword] = TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage,
        };

        /// <summary>
        /// The lists are shared by all callers, which is why GetDerivedTriggeredAbilities hands out
        /// copies. A derived ability can also be the source of the configuration:
        /// OptimizedGait_NormalAttack leads to OptimizedGait both here and in the config lookup.
        /// </summary>
        private static readonly Dictionary<ActiveAbilityType, List<TriggeredAbilityType>> _derivedAbilities = new()
        {
            [ActiveAbilityType.ValkyrieStrike] = [TriggeredAbilityType.ValkyrieStrike_Attack],
            [ActiveAbilityType.SeekerMissileFrequencyLock] = [TriggeredAbilityType.SeekerMissileFrequencyLock_Attack],
            [ActiveAbilityType.TargetingProtocols] = [TriggeredAbilityType.TargetingProtocols_Attack],
            [ActiveAbilityType.CallGnawerSwarms] = [TriggeredAbilityType.CallGnawerSwarms_Spawn],
            [ActiveAbilityType.CallGnawerSwarms2] = [TriggeredAbilityType.CallGnawerSwarms_Spawn2],
            [ActiveAbilityType.CallGnawerSwarms3] = [TriggeredAbilityType.CallGnawerSwarms_Spawn3],
            [ActiveAbilityType.AnnihilatorBeam] = [TriggeredAbilityType.AnnihilatorBeam_Attack],
            [ActiveAbilityType.NeedsMorePokka] = [TriggeredAbilityType.NeedsMorePokka_Attack],
            [ActiveAbilityType.TheLantern] = [TriggeredAbilityType.TheLantern_Attack],
            [ActiveAbilityType.HereWeCome] = [TriggeredAbilityType.HereWeCome_Attack],
            [ActiveAbilityType.MasterOfTheTutelaries] = [TriggeredAbilityType.MasterOfTheTutelaries_Summon],
            [ActiveAbilityType.SorcerousFacade] = [TriggeredAbilityType.SorcerousFacade_Switch],
            [ActiveAbilityType.Gloomdart] = [TriggeredAbilityType.Gloomdart_Reset],
            [ActiveAbilityType.OptimizedGait_NormalAttack] = [TriggeredAbilityType.OptimizedGait],
            [ActiveAbilityType.PoundThemToDust] = [TriggeredAbilityType.PoundThemToDust_Attack],
            [ActiveAbilityType.GunnersKillOnSight] = [TriggeredAbilityType.GunnersKillOnSight_Attack],
            [ActiveAbilityType.OverwhelmingWrath] = [TriggeredAbilityType.OverwhelmingWrath_Attack],
            [ActiveAbilityType.BrunhalRocketLauncher] = [TriggeredAbilityType.BrunhalRocketLauncher_Attack],
            [ActiveAbilityType.TheWailingDoomSweeps] = [TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack],
            [ActiveAbilityType.TheWailingDoomStrikes] = [TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack],
            [ActiveAbilityType.TheWrathOfUlveshUnleashed] = [TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack],
            [ActiveAbilityType.HeavyRailRifle] = [TriggeredAbilityType.HeavyRailRifle_Attack],
            [ActiveAbilityType.TacticalPrecision] = [TriggeredAbilityType.TacticalPrecision_Reset],
            [ActiveAbilityType.HammerOfWrath] = [TriggeredAbilityType.HammerOfWrath_ConditionalDamage],
            [ActiveAbilityType.BlackRage] = [TriggeredAbilityType.BlackRage_Activation],
            [ActiveAbilityType.MacroPlasmaIncinerator] = [TriggeredAbilityType.MacroPlasmaIncinerator_Attack],
            [ActiveAbilityType.ExplosivePresents] = [TriggeredAbilityType.ExplosivePresents_Cooldown],
            [ActiveAbilityType.HeroicFusillade] = [TriggeredAbilityType.HeroicFusillade_Reset],
            [ActiveAbilityType.SolarAtomizer] = [TriggeredAbilityType.SolarAtomizer_PendingAttack],
            [ActiveAbilityType.MomentShackle] = [TriggeredAbilityType.MomentShackle_Attack],
        };

        /// <summary>
        /// Counts special variants of the normal attack as well, such as ShadeAttack_Attack,
        /// because membership in the set decides and not the name.
        /// </summary>
        public static bool IsRegularAttack(ActiveAbilityType type) => NormalAttackTypes.Contains(type);

        /// <summary>
        /// IsActiveAbility is the exact opposite of this. A type that none of the three tests knows
        /// counts as special, and that includes None.
        /// </summary>
        public static bool IsRegularAbilityType(ActiveAbilityType type) => IsRegularAttack(type) || IsRegularHeal(type) || IsRegularRepair(type);

        /// <summary>
        /// A new heal variant has to be added here to count as regular. Its icon is chosen
        /// separately in GetAbilityTypeForIcon, where Heal_TwistedScience is mapped to Heal.
        /// </summary>
        public static bool IsRegularHeal(ActiveAbilityType type) => type is ActiveAbilityType.Heal or ActiveAbilityType.Heal_TwistedScience;

        /// <summary>
        /// The three variants are equal here but not elsewhere: Repair_GalvanicField borrows the
        /// icon of Repair, BattleTinkererRepair keeps its own, and only Repair itself may lack
        /// visuals.
        /// </summary>
        public static bool IsRegularRepair(ActiveAbilityType type) =>
            type is ActiveAbilityType.Repair or ActiveAbilityType.BattleTinkererRepair or ActiveAbilityType.Repair_GalvanicField;

        /// <summary>Whether the ability is a special one, not one that every unit of its kind has.</summary>
        public static bool IsActiveAbility(ActiveAbilityType type) => !IsRegularAbilityType(type);

        /// <summary>
        /// Does not test whether the type is an attack at all: Heal gives true, because only the
        /// listed exceptions give false. The answer means something only for types that pass
        /// IsRegularAttack.
        /// </summary>
        public static bool IsRegularAttackThatNeedAttackStat(ActiveAbilityType type) => !_normalAttackThatNeedDoNotAttackStat.Contains(type);

        /// <summary>Whether configurations may contain the ability.</summary>
        public static bool IsWhitelisted(ActiveAbilityType type) => !_blacklistedAbilities.Contains(type);

        /// <summary>Whether screens show the ability.</summary>
        public static bool IsPlayerUsable(ActiveAbilityType type) => !_notPlayerVisibleAbilities.Contains(type);

        /// <summary>
        /// The name must match the enum member including its case. A null or unknown name fails to
        /// parse and gives false, whereas a known type that is not listed as hidden gives true.
        /// </summary>
        public static bool IsPlayerUsable(string abilityName) => Enum.TryParse(abilityName, out ActiveAbilityType type) && IsPlayerUsable(type);

        /// <summary>Whether the ability belongs to the earlier roster.</summary>
        public static bool IsKalnAbility(ActiveAbilityType type) => (int)type < 1000 && type != ActiveAbilityType.Brem_NormalAttack;

        /// <summary>
        /// Gives false for a type without an entry, so repeated counting is the default.
        /// </summary>
        public static bool ShouldAbilityOnlyBeCountedOncePerBattleAbility(ActiveAbilityType type) =>
            _activeAbilitiesThatShouldOnlyBeCountedOnce.Contains(type);

        /// <summary>The passive ability that a unit gets together with the active one; null for most.</summary>
        public static TriggeredAbilityType? GetPassiveHelperAbility(ActiveAbilityType type) => _passiveHelperAbilities.Find(type);

        /// <summary>
        /// Answers without making the copy that GetDerivedTriggeredAbilities makes, so it is the
        /// cheaper choice when the list itself is not needed.
        /// </summary>
        public static bool HasDerivedTriggeredAbilities(ActiveAbilityType type) => _derivedAbilities.ContainsKey(type);

        /// <summary>A new list of the triggered abilities that do part of the active ability's work; null when there are none.</summary>
        public static List<TriggeredAbilityType>? GetDerivedTriggeredAbilities(ActiveAbilityType type) =>
            _derivedAbilities.TryGetValue(type, out var derived) ? [.. derived] : null;

        /// <summary>
        /// A type without an entry gives the enum value with number 0 and not null, unlike the
        /// lookups that go through Find. PrecisionShot_Aim gives PrecisionShot, but PrecisionShot
        /// itself has no entry and gives that zero value, so callers must check for it before using
        /// the result.
        /// </summary>
        public static ActiveAbilityType GetActiveAbilityUsedForConfig(ActiveAbilityType type) =>
            _activeAbilityUsesAnotherActiveAbilityConfigLookup.GetValueOrDefault(type);

        /// <summary>
        /// Here too a missing entry shows as the default value of the type and not as null.
        /// ShadeAttack_Attack gives ShadeAttack, while NormalAttack gives the default.
        /// </summary>
        public static TriggeredAbilityType GetPassiveAbilityUsedForConfig(ActiveAbilityType type) =>
            _activeAbilityUsesTriggeredAbilityConfigLookup.GetValueOrDefault(type);

        /// <summary>
        /// PlasmaCannon gives PlasmaCannon_Visual, and a type without an entry gives null, so
        /// callers can tell that there is nothing to add.
        /// </summary>
        public static EffectType? GetEffectToBeAddedToOwnerForAbility(ActiveAbilityType type) => _activeAbilityAddsEffectToOwner.Find(type);

        /// <summary>Whether the ability may lack visuals of its own.</summary>
        public static bool IsVisualsOptionalAbility(ActiveAbilityType type) => type is ActiveAbilityType.Heal or ActiveAbilityType.Repair
            or ActiveAbilityType.CombatRestoratives or ActiveAbilityType.PrecisionShot or ActiveAbilityType.DevoutPush;

        /// <summary>Whether the ability harms nobody in the turn in which it is used, because it strikes a turn later.</summary>
        public static bool OnlyAnnounces(ActiveAbilityType type) => _abilitiesThatOnlyAnnounce.Contains(type);

        /// <summary>
        /// Says nothing about whether the ability is otherwise usable; it checks only the list for
        /// this one mode.
        /// </summary>
        public static bool IsAllowedToStartInAtomicMode(ActiveAbilityType type) => _abilitiesAllowedInAtomicMode.Contains(type);

        /// <summary>Whether the ability is a special one whose configuration gives it no hits.</summary>
        public static bool IsDisabled(ActiveAbilityType type, AbilityConfiguration? configuration)
        {
            // Without a configuration there is nothing that could switch the ability off, so it
            // counts as enabled. Of the regular types only attacks are exempt; a regular heal or
            // repair goes on to the checks below.
            if (configuration == null || IsRegularAttack(type)) return false;
            // The number of targets decides alone when it is configured, and the number of hits is
            // then not read. With 2 targets and 0 hits the ability is enabled; with 0 targets and
            // 3 hits it is disabled.
            if (configuration.TryGetNumberConstant(AbilityConstantType.nrOfTargets, out int targets)) return targets < 1;
            // Reached only without a number of targets. A missing number of hits gives false, so
            // an ability that configures neither constant stays enabled, while 0 or a negative
            // number disables it.
            return configuration.TryGetNumberConstant(AbilityConstantType.nrOfHits, out int hits) && hits < 1;
        }

        /// <summary>The ability whose icon is shown for this one.</summary>
        public static ActiveAbilityType GetAbilityTypeForIcon(ActiveAbilityType type) => type switch
        {
            ActiveAbilityType.Repair_GalvanicField => ActiveAbilityType.Repair,
            ActiveAbilityType.Heal_TwistedScience => ActiveAbilityType.Heal,
            _ => type,
        };

        /// <summary>The attack that replaces the normal attack of units with this ability; null for most.</summary>
        public static ActiveAbilityType? GetCustomNormalAttack(ActiveAbilityType type) => _activeAbilitiesReplacingNormalAttacks.Find(type);
    }

    /// <summary>
    /// Returns null for a missing key, which keeps it apart from an entry that holds the default
    /// value; GetValueOrDefault would give the same result for both. The struct constraint is what
    /// makes the return type a real nullable value. With the table of helpers, Catalyst gives
    /// GuildBossRunAway and Heal gives null.
    /// </summary>
    private static TValue? Find<TKey, TValue>(this Dictionary<TKey, TValue> table, TKey key) where TKey : notnull where TValue : struct =>
        table.TryGetValue(key, out TValue value) ? value : null;
}
