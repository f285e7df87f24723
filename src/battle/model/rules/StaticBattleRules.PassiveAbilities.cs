/*
 * Answers fixed questions about triggered abilities: whether configurations may hold them, whether
 * screens show them, whose configuration they use, and what they bring into a battle, such as
 * environment abilities, players or a replacement for the normal attack. The answers come from
 * private tables that are filled once and only read by the methods here. Visibility also depends
 * on the trait rules, since an ability that a trait grants is not shown as an ability.
 * GetOverridingAbilityForConfig asks the two configuration lookups in turn, the one for active
 * abilities first. A type missing from a table gets that table's neutral answer.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Where a required player goes among the players of its team: ahead of the one already there, or
/// at the end. GetPlayerRequiredByAbility uses the first for both sides of EnvAllyAndEnemyNpcs and
/// the second for EnvThinVeil.
/// </summary>
public enum AbilityPlayerRequirementOrder { BeforeExistingPlayerInTeam = 0, Last = 1 }

/// <summary>A player that an environment ability needs in the battle.</summary>
public readonly record struct AbilityPlayerRequirement(TeamId TeamId, bool ShouldBeOnlyPlayerInTeam, AbilityPlayerRequirementOrder Order);

public static partial class StaticBattleRules
{
    /// <summary>
    /// When adding an ability, go through the tables one by one, because nothing checks them
    /// against each other. With no entry at all and no trait that grants it, an ability is allowed
    /// in configurations, shown on screens, left out of simulations and configured under its own
    /// name.
    /// </summary>
    public static class TriggeredAbility
    {
        /// <summary>
        /// UNUSED, Unused and UNUSED_1 are separate enum members that differ only in case or
        /// suffix, so each needs its own entry for IsWhitelisted to reject it.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _blacklistedAbilities =
        [
            TriggeredAbilityType.UNUSED, TriggeredAbilityType.Unused, TriggeredAbilityType.UNUSED_1, TriggeredAbilityType.HeavyWeaponExtraDamage,
        ];

        /// <summary>
        /// IllusionsOfZavrith is the single entry. Another ability with summons counts as having
        /// none in a boss fight until it is listed here.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _abilitiesThatSummonAdditionalEnemiesInBossFight =
        [
            TriggeredAbilityType.IllusionsOfZavrith,
        ];

        /// <summary>
        /// The enhancement abilities are not repeated here, since IsEnvironmentAbility adds them
        /// from _enhancementAbilities. Both values of _derivedEnvironmentAbilities,
        /// EnvReinforcementShield and EnvAmbushResurrect, are members, and so is each guild war
        /// buff. A new entry in either of those tables belongs here as well, or
        /// IsEnvironmentAbility denies it.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _environmentAbilities =
        [
            TriggeredAbilityType.EnvDefenderHealthBuff, TriggeredAbilityType.EnvDefenderHealthBuff2, TriggeredAbilityType.EnvFlakFire,
            TriggeredAbilityType.EnvArtillerySupport, TriggeredAbilityType.EnvGarrison, TriggeredAbilityType.EnvArmourSupplies,
            TriggeredAbilityType.EnvFortified, TriggeredAbilityType.EnvValkyrieStrike, TriggeredAbilityType.EnvHeraldsOfDoom,
            TriggeredAbilityType.EnvReinforcementShield, TriggeredAbilityType.EnvSurvivalStatBoost, TriggeredAbilityType.EnvAmbushResurrect,
            TriggeredAbilityType.EnvStartProtection, TriggeredAbilityType.EnvEndBombardment, TriggeredAbilityType.EnvThinVeil,
            TriggeredAbilityType.EnvAttemptDebuff, TriggeredAbilityType.EnvFireTileDamage, TriggeredAbilityType.EnvCapturePointShield,
            TriggeredAbilityType.EnvDovozSmash, TriggeredAbilityType.EnvFactionSummons, TriggeredAbilityType.EnvAllyAndEnemyNpcs,
        ];

        /// <summary>
        /// A subset of _environmentAbilities, kept in an ordered set that
        /// GetGuildWarBuffAbilityTypes hands to callers, so moving an entry can change the order in
        /// which they meet the buffs. EnvGarrison is in both tables, whereas EnvSurvivalStatBoost
        /// is an environment ability but no guild war buff.
        /// </summary>
        private static readonly OrderedSet<TriggeredAbilityType> _guildWarBuffAbilities =
        [
            TriggeredAbilityType.EnvDefenderHealthBuff, TriggeredAbilityType.EnvDefenderHealthBuff2, TriggeredAbilityType.EnvFlakFire,
            TriggeredAbilityType.EnvArtillerySupport, TriggeredAbilityType.EnvGarrison, TriggeredAbilityType.EnvArmourSupplies,
            TriggeredAbilityType.EnvFortified, TriggeredAbilityType.EnvValkyrieStrike, TriggeredAbilityType.EnvHeraldsOfDoom,
            TriggeredAbilityType.EnvThinVeil,
        ];

        /// <summary>
        /// Being listed here makes an ability count as an environment ability too.
        /// EnhancementLifeSteal, for one, is not in _environmentAbilities, yet both
        /// IsEnhancementAbility and IsEnvironmentAbility accept it.
        /// </summary>
        private static readonly OrderedSet<TriggeredAbilityType> _enhancementAbilities =
        [
            TriggeredAbilityType.EnhancementLifeSteal, TriggeredAbilityType.EnhancementSummonJester, TriggeredAbilityType.EnhancementSummonHavoc,
            TriggeredAbilityType.EnhancementHitBoost, TriggeredAbilityType.EnhancementRegeneration,
        ];

        /// <summary>
        /// A new ability is not simulated until it is added here. Entries are exact types:
        /// HatefulAssault_ExtraDamage is simulated, while HatefulAssault and
        /// HatefulAssault_ExtraAttack are absent and so are not.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _abilitiesToSimulate =
        [
            TriggeredAbilityType.HatefulAssault_ExtraDamage, TriggeredAbilityType.AvalancheOfMuscle, TriggeredAbilityType.Parry,
            TriggeredAbilityType.ObeisanceGenerators, TriggeredAbilityType.FeederTendrils,
        ];

        /// <summary>
        /// GetPowerUps copies the entries in this order. The three hero spawns are separate entries
        /// and a further variant needs its own, because IsPowerUp compares exact types and not the
        /// start of the name.
        /// </summary>
        private static readonly OrderedSet<TriggeredAbilityType> _powerUpAbilities =
        [
            TriggeredAbilityType.PowerUp_Armor, TriggeredAbilityType.PowerUp_Damage, TriggeredAbilityType.PowerUp_Health,
            TriggeredAbilityType.PowerUp_Hits, TriggeredAbilityType.PowerUp_MeleeHits, TriggeredAbilityType.PowerUp_Reinforcement,
            TriggeredAbilityType.PowerUp_ReinforcementShield, TriggeredAbilityType.PowerUp_ReactivateAbility, TriggeredAbilityType.PowerUp_Healing,
            TriggeredAbilityType.PowerUp_Bomb, TriggeredAbilityType.PowerUp_Resurrect, TriggeredAbilityType.PowerUp_HeroSpawn,
            TriggeredAbilityType.PowerUp_HeroSpawn_OlbrechtPraetor, TriggeredAbilityType.PowerUp_HeroSpawn_SwordChampion,
        ];

        /// <summary>
        /// Exact types that IsPlayerUsable rejects. Each key of the two configuration lookups below
        /// is listed here, so an ability that borrows a configuration is not shown beside the one
        /// it borrows from; keep that in mind when adding a key there. Entries such as
        /// PolearmAbility also come from traits and would be rejected for that reason alone.
        /// PowerUp_HeroSpawn is hidden while PowerUp_HeroSpawn_SwordChampion is not, since the
        /// match is exact.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _notPlayerVisibleAbilities =
        [
            TriggeredAbilityType.None, TriggeredAbilityType.SwampBlockMovement, TriggeredAbilityType.FirstAidHeal,
            TriggeredAbilityType.ShrubDefenseBonus, TriggeredAbilityType.PolearmAbility, TriggeredAbilityType.EnvFireTileDamage,
            TriggeredAbilityType.EnvCapturePointShield, TriggeredAbilityType.Dragon, TriggeredAbilityType.Drunk, TriggeredAbilityType.BrokenIce,
            TriggeredAbilityType.FatalLandingAbility, TriggeredAbilityType.BleedingDamage, TriggeredAbilityType.SpiderWebDefenseBonus,
            TriggeredAbilityType.Kaln_ConcealAbility, TriggeredAbilityType.SturdyAbility, TriggeredAbilityType.DryBushDefenseBonus,
            TriggeredAbilityType.DryBushFireSpread, TriggeredAbilityType.LooterAbility, TriggeredAbilityType.TeleportTile,
            TriggeredAbilityType.DragonFlyAway, TriggeredAbilityType.ShiftingSandsMovement, TriggeredAbilityType.RoyalGuard_Summon_Protect,
            TriggeredAbilityType.RoyalGuard_Summon_Attack, TriggeredAbilityType.EagerAbility, TriggeredAbilityType.FearOfDeathAbility,
            TriggeredAbilityType.LifeBondAbility, TriggeredAbilityType.BurnedByLightAbility, TriggeredAbilityType.TerrifyingAbility,
            TriggeredAbilityType.NightVisionAbility, TriggeredAbilityType.MossvekAbility, TriggeredAbilityType.VinesTileDamage,
            TriggeredAbilityType.MegaShooterMayhem_ExtraDmg, TriggeredAbilityType.MagicResistanceAbility,
            TriggeredAbilityType.RocketBarrage_ExtraProjectiles, TriggeredAbilityType.MendingMetalRepair, TriggeredAbilityType.ThessikExtraAttack,
            TriggeredAbilityType.OverwatchAutoAttack, TriggeredAbilityType.LightCover, TriggeredAbilityType.OnFireDamageAbility,
            TriggeredAbilityType.ActOfFaithAbility, TriggeredAbilityType.LivingLightning_MoveEffect, TriggeredAbilityType.ValkyrieStrike_Attack,
            TriggeredAbilityType.HatefulAssault_ExtraAttack, TriggeredAbilityType.HatefulAssault_ExtraDamage, TriggeredAbilityType.GuildBossRunAway,
            TriggeredAbilityType.Trench, TriggeredAbilityType.SwornProtector_Protect, TriggeredAbilityType.RunsAway, TriggeredAbilityType.RunsAround,
            TriggeredAbilityType.CallGnawerSwarms_Spawn, TriggeredAbilityType.CallGnawerSwarms_Spawn2, TriggeredAbilityType.CallGnawerSwarms_Spawn3,
            TriggeredAbilityType.TargetingProtocols_Attack, TriggeredAbilityType.SeekerMissileFrequencyLock_Attack,
            TriggeredAbilityType.AnnihilatorBeam_Attack, TriggeredAbilityType.BreathOfSilence_SetStart, TriggeredAbilityType.NeedsMorePokka_Attack,
            TriggeredAbilityType.TheLantern_Attack, TriggeredAbilityType.HereWeCome_Attack, TriggeredAbilityType.TheWrathfulDead_Overkill,
            TriggeredAbilityType.MasterOfTheTutelaries_Summon, TriggeredAbilityType.SorcerousFacade_Switch, TriggeredAbilityType.Gloomdart_Reset,
            TriggeredAbilityType.TacticalPrecision_Reset, TriggeredAbilityType.HeroicFusillade_Reset, TriggeredAbilityType.OnToxicDamageAbility,
            TriggeredAbilityType.PraxillaImperatives_SetStart, TriggeredAbilityType.PoundThemToDust_Attack,
            TriggeredAbilityType.GunnersKillOnSight_Attack, TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack,
            TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack, TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack,
            TriggeredAbilityType.OnOnScorvDamageAbility, TriggeredAbilityType.BrunhalRocketLauncher_Attack,
            TriggeredAbilityType.DaemonicOrdnance_Crit, TriggeredAbilityType.OverwhelmingWrath_Attack, TriggeredAbilityType.HeavyRailRifle_Attack,
            TriggeredAbilityType.GazeOfOstrevan_Attack, TriggeredAbilityType.HammerOfWrath_ConditionalDamage,
            TriggeredAbilityType.MacroPlasmaIncinerator_Attack, TriggeredAbilityType.BlackRage_Activation,
            TriggeredAbilityType.ExplosivePresents_Cooldown, TriggeredAbilityType.SolarAtomizer_PendingAttack,
            TriggeredAbilityType.MomentShackle_Attack, TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage,
            TriggeredAbilityType.PowerUp_HeroSpawn, TriggeredAbilityType.AutoRevive, TriggeredAbilityType.AutoCounterAttack,
            TriggeredAbilityType.AutoSummonOnDamage, TriggeredAbilityType.TestBlank,
        ];

        /// <summary>
        /// The key brings the value into the battle. Ambush, for example, which UnitTrait.Ambush
        /// grants, leads to EnvAmbushResurrect. A key can name just one environment ability here,
        /// although GetDerivedEnvironmentAbilities returns a list.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, TriggeredAbilityType> _derivedEnvironmentAbilities = new()
        {
            [TriggeredAbilityType.PowerUp_ReinforcementShield] = TriggeredAbilityType.EnvReinforcementShield,
            [TriggeredAbilityType.Ambush] = TriggeredAbilityType.EnvAmbushResurrect,
        };

        /// <summary>
        /// HasDerivedUnitBehaviours and GetDerivedUnitBehaviours both read this table, so they
        /// cannot disagree. As above, a key has room for one value even though the getter returns a
        /// list.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, UnitSpecificBehaviourType> _derivedBehaviours = new()
        {
            [TriggeredAbilityType.HostOfPlagues] = UnitSpecificBehaviourType.Gavrusk,
            [TriggeredAbilityType.ImpossibleForm] = UnitSpecificBehaviourType.Ostrevan,
        };

        /// <summary>
        /// Maps a helper ability to the triggered ability whose configuration it shares; both extra
        /// parts of HatefulAssault use that of HatefulAssault. GetOverridingAbilityForConfig comes
        /// here only when the lookup for active abilities has no answer, so a type in both tables
        /// would follow the active one. No type is in both now. A value is not looked up again, so
        /// chains do not work.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, TriggeredAbilityType> _triggeredAbilityUsesAnotherTriggeredAbilityConfigLookup = new()
        {
            [TriggeredAbilityType.HatefulAssault_ExtraDamage] = TriggeredAbilityType.HatefulAssault,
            [TriggeredAbilityType.HatefulAssault_ExtraAttack] = TriggeredAbilityType.HatefulAssault,
            [TriggeredAbilityType.TheWrathfulDead_Overkill] = TriggeredAbilityType.TheWrathfulDead,
            [TriggeredAbilityType.GazeOfOstrevan_Attack] = TriggeredAbilityType.GazeOfOstrevan,
        };

        /// <summary>
        /// Unlike the configuration lookups, this redirects nothing: EjectEject keeps its own
        /// configuration, and that of MechRepair is needed in addition.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, ActiveAbilityType> _activeAbilitiesThatShouldBeIncluded = new()
        {
            [TriggeredAbilityType.EjectEject] = ActiveAbilityType.MechRepair,
        };

        /// <summary>Abilities that need no class of their own because all they do is to add this effect. There are none so far.</summary>
        private static readonly Dictionary<TriggeredAbilityType, EffectType> _triggeredAbilityAddsEffectToOwner = [];

        /// <summary>
        /// Maps the triggered part of an active ability to that ability, so that both read one
        /// configuration. HeavyRailRifle_Attack resolves to HeavyRailRifle, and
        /// GetOverridingAbilityForConfig returns that name as text. The numbered spawns must stay
        /// paired with their own numbers: CallGnawerSwarms_Spawn2 reads CallGnawerSwarms2, not the
        /// configuration of the first. Without an entry here or in the table for triggered
        /// abilities, no override is found for the triggered type.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, ActiveAbilityType> _triggeredAbilityUsesActiveAbilityConfigLookup = new()
        {
            [TriggeredAbilityType.ValkyrieStrike_Attack] = ActiveAbilityType.ValkyrieStrike,
            [TriggeredAbilityType.TargetingProtocols_Attack] = ActiveAbilityType.TargetingProtocols,
            [TriggeredAbilityType.CallGnawerSwarms_Spawn] = ActiveAbilityType.CallGnawerSwarms,
            [TriggeredAbilityType.CallGnawerSwarms_Spawn2] = ActiveAbilityType.CallGnawerSwarms2,
            [TriggeredAbilityType.CallGnawerSwarms_Spawn3] = ActiveAbilityType.CallGnawerSwarms3,
            [TriggeredAbilityType.MegaShooterMayhem_ExtraDmg] = ActiveAbilityType.MegaShooterMayhem,
            [TriggeredAbilityType.SeekerMissileFrequencyLock_Attack] = ActiveAbilityType.SeekerMissileFrequencyLock,
            [TriggeredAbilityType.AnnihilatorBeam_Attack] = ActiveAbilityType.AnnihilatorBeam,
            [TriggeredAbilityType.NeedsMorePokka_Attack] = ActiveAbilityType.NeedsMorePokka,
            [TriggeredAbilityType.TheLantern_Attack] = ActiveAbilityType.TheLantern,
            [TriggeredAbilityType.HeavyRailRifle_Attack] = ActiveAbilityType.HeavyRailRifle,
            [TriggeredAbilityType.HereWeCome_Attack] = ActiveAbilityType.HereWeCome,
            [TriggeredAbilityType.MasterOfTheTutelaries_Summon] = ActiveAbilityType.MasterOfTheTutelaries,
            [TriggeredAbilityType.SorcerousFacade_Switch] = ActiveAbilityType.SorcerousFacade,
            [TriggeredAbilityType.Gloomdart_Reset] = ActiveAbilityType.Gloomdart,
            [TriggeredAbilityType.TacticalPrecision_Reset] = ActiveAbilityType.TacticalPrecision,
            [TriggeredAbilityType.PoundThemToDust_Attack] = ActiveAbilityType.PoundThemToDust,
            [TriggeredAbilityType.GunnersKillOnSight_Attack] = ActiveAbilityType.GunnersKillOnSight,
            [TriggeredAbilityType.OverwhelmingWrath_Attack] = ActiveAbilityType.OverwhelmingWrath,
            [TriggeredAbilityType.BrunhalRocketLauncher_Attack] = ActiveAbilityType.BrunhalRocketLauncher,
            [TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack] = ActiveAbilityType.TheWailingDoomSweeps,
            [TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack] = ActiveAbilityType.TheWailingDoomStrikes,
            [TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack] = ActiveAbilityType.TheWrathOfUlveshUnleashed,
            [TriggeredAbilityType.DaemonicOrdnance_Crit] = ActiveAbilityType.DaemonicOrdnance,
            [TriggeredAbilityType.HammerOfWrath_ConditionalDamage] = ActiveAbilityType.HammerOfWrath,
            [TriggeredAbilityType.MacroPlasmaIncinerator_Attack] = ActiveAbilityType.MacroPlasmaIncinerator,
            [TriggeredAbilityType.SolarAtomizer_PendingAttack] = ActiveAbilityType.SolarAtomizer,
            [TriggeredAbilityType.MomentShackle_Attack] = ActiveAbilityType.MomentShackle,
            [TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage] = ActiveAbilityType.CorranditeGreatsword,
        };

        /// <summary>
        /// The value takes the place of the normal attack for a unit that has the key. Several keys
        /// may share a value, as the four DragonSlash abilities share NormalBossAttack, so the
        /// table cannot be turned round to find the ability from the attack.
        /// </summary>
        private static readonly Dictionary<TriggeredAbilityType, ActiveAbilityType> _triggeredAbilitiesReplacingNormalAttacks = new()
        {
            [TriggeredAbilityType.DragonSlashRed] = ActiveAbilityType.NormalBossAttack,
            [TriggeredAbilityType.DragonSlashGreen] = ActiveAbilityType.NormalBossAttack,
            [TriggeredAbilityType.DragonSlashBlue] = ActiveAbilityType.NormalBossAttack,
            [TriggeredAbilityType.DragonSlashBlack] = ActiveAbilityType.NormalBossAttack,
            [TriggeredAbilityType.Devour] = ActiveAbilityType.DevourAttack,
            [TriggeredAbilityType.AirshipStrike] = ActiveAbilityType.AirshipStrike_Attack,
            [TriggeredAbilityType.ShadeAttack] = ActiveAbilityType.ShadeAttack_Attack,
            [TriggeredAbilityType.HeavyCoilPistol] = ActiveAbilityType.TemplarInitiateNormalAttack,
            [TriggeredAbilityType.RK36SniperDroneSquad] = ActiveAbilityType.RK36SniperDroneSquadAttack,
            [TriggeredAbilityType.ProperKilly] = ActiveAbilityType.ProperKilly_NormalAttack,
            [TriggeredAbilityType.BlisteringAssault] = ActiveAbilityType.BlisteringAssault_NormalAttack,
            [TriggeredAbilityType.FeederTendrils] = ActiveAbilityType.FeederTendrils_NormalAttack,
            [TriggeredAbilityType.Shotsquall] = ActiveAbilityType.Shotsquall_NormalAttack,
            [TriggeredAbilityType.OptimizedGait] = ActiveAbilityType.OptimizedGait_NormalAttack,
            [TriggeredAbilityType.FloatingDeath] = ActiveAbilityType.FloatingDeath_NormalAttack,
            [TriggeredAbilityType.AncientFury] = ActiveAbilityType.AncientFury_NormalAttack,
            [TriggeredAbilityType.Phantyx] = ActiveAbilityType.Phantyx_NormalAttack,
            [TriggeredAbilityType.ElectroShock] = ActiveAbilityType.ElectroShock_NormalAttack,
            [TriggeredAbilityType.RighteousRepugnance] = ActiveAbilityType.RighteousRepugnance_NormalAttack,
        };

        /// <summary>Whether configurations may contain the ability.</summary>
        public static bool IsWhitelisted(TriggeredAbilityType type) => !_blacklistedAbilities.Contains(type);

        /// <summary>Whether screens show the ability.</summary>
        public static bool IsPlayerUsable(TriggeredAbilityType type) =>
            !_notPlayerVisibleAbilities.Contains(type) && !Trait.IsTriggeredAbilityFromTrait(type);

        /// <summary>
        /// For callers that hold only a name and may not know its kind. Parsing is case sensitive,
        /// and null or a name that belongs to no triggered ability gives false instead of an
        /// exception. "PolearmAbility" parses but still gives false, because the type itself is
        /// hidden.
        /// </summary>
        public static bool IsPlayerUsable(string abilityName) => Enum.TryParse(abilityName, out TriggeredAbilityType type) && IsPlayerUsable(type);

        /// <summary>Whether the ability can belong to the battlefield instead of a unit.</summary>
        public static bool IsEnvironmentAbility(TriggeredAbilityType type) => _environmentAbilities.Contains(type) || IsEnhancementAbility(type);

        /// <summary>
        /// Narrower than IsEnvironmentAbility, which is true for these types as well. Ask this one
        /// first where the two groups must be told apart.
        /// </summary>
        public static bool IsEnhancementAbility(TriggeredAbilityType type) => _enhancementAbilities.Contains(type);

        /// <summary>
        /// Hands out the shared set itself, not a copy. Callers must only read it, since a change
        /// would alter IsEnhancementAbility and IsEnvironmentAbility for everyone.
        /// </summary>
        public static OrderedSet<TriggeredAbilityType> GetEnhancementAbilityTypes() => _enhancementAbilities;

        /// <summary>
        /// This is the shared set too, so it must only be read. A type added to it by a caller
        /// would not become an environment ability, as that check has its own table.
        /// </summary>
        public static OrderedSet<TriggeredAbilityType> GetGuildWarBuffAbilityTypes() => _guildWarBuffAbilities;

        /// <summary>
        /// Looks at the type alone. Whether a boss fight is going on is for the caller to know.
        /// </summary>
        public static bool IsBossAbilityThatSummonsAdditionalEnemies(TriggeredAbilityType type) =>
            _abilitiesThatSummonAdditionalEnemiesInBossFight.Contains(type);

        /// <summary>Whether the ability also runs during simulations.</summary>
        public static bool ShouldBeSimulated(TriggeredAbilityType type) => _abilitiesToSimulate.Contains(type);

        /// <summary>
        /// The table decides, not the PowerUp_ prefix, so a new power-up counts only once it is
        /// listed.
        /// </summary>
        public static bool IsPowerUp(TriggeredAbilityType type) => _powerUpAbilities.Contains(type);

        /// <summary>
        /// Builds a new list on each call, in table order, so callers may sort or shorten it
        /// without changing the rules.
        /// </summary>
        public static List<TriggeredAbilityType> GetPowerUps() => [.. _powerUpAbilities];

        /// <summary>
        /// True for each power-up but one: PowerUp_Damage passes, PowerUp_ReinforcementShield does
        /// not, and neither does an ability that is no power-up. The exception is the one power-up
        /// with a derived environment ability, EnvReinforcementShield. A new power-up passes
        /// without further changes.
        /// </summary>
        public static bool IsPowerUpThatAppliesShieldToTarget(TriggeredAbilityType type) =>
            IsPowerUp(type) && type != TriggeredAbilityType.PowerUp_ReinforcementShield;

        /// <summary>
        /// A type without an entry gives the zero value of the enum and not null.
        /// GetOverridingAbilityForConfig compares the result with ActiveAbilityType.None, so None
        /// has to be the member with the value zero.
        /// </summary>
        public static ActiveAbilityType GetActiveAbilityUsedForConfig(TriggeredAbilityType type) =>
            _triggeredAbilityUsesActiveAbilityConfigLookup.GetValueOrDefault(type);

        /// <summary>
        /// Follows the same convention, with TriggeredAbilityType.None for a type without an entry.
        /// TheWrathfulDead_Overkill gives TheWrathfulDead, while TheWrathfulDead gives None because
        /// it uses its own configuration.
        /// </summary>
        public static TriggeredAbilityType GetTriggeredAbilityUsedForConfig(TriggeredAbilityType type) =>
            _triggeredAbilityUsesAnotherTriggeredAbilityConfigLookup.GetValueOrDefault(type);

        /// <summary>An active ability that units with this one may come to use, so that the battle needs its configuration too.</summary>
        public static ActiveAbilityType? GetActiveThatShouldBeIncludedInConfig(TriggeredAbilityType type) =>
            _activeAbilitiesThatShouldBeIncluded.Find(type);

        /// <summary>
        /// The counterpart of Trait.GetEffectToBeAddedToOwnerForTrait for abilities, but with room
        /// for one effect per type. As its table is empty, no ability gets an effect this way at
        /// present.
        /// </summary>
        public static EffectType? GetEffectToBeAddedToOwnerForAbility(TriggeredAbilityType type) => _triggeredAbilityAddsEffectToOwner.Find(type);

        /// <inheritdoc cref="ActiveAbility.GetCustomNormalAttack"/>
        public static ActiveAbilityType? GetCustomNormalAttack(TriggeredAbilityType type) => _triggeredAbilitiesReplacingNormalAttacks.Find(type);

        /// <summary>The environment abilities that a battle gets when one of its units may have this ability.</summary>
        public static List<TriggeredAbilityType>? GetDerivedEnvironmentAbilities(TriggeredAbilityType type) =>
            _derivedEnvironmentAbilities.TryGetValue(type, out TriggeredAbilityType ability) ? [ability] : null;

        /// <summary>
        /// True exactly when GetDerivedUnitBehaviours would return a list, but without creating
        /// one. At present that is the case for HostOfPlagues and ImpossibleForm.
        /// </summary>
        public static bool HasDerivedUnitBehaviours(TriggeredAbilityType type) => _derivedBehaviours.ContainsKey(type);

        /// <summary>How the computer player must treat a unit with this ability.</summary>
        public static List<UnitSpecificBehaviourType>? GetDerivedUnitBehaviours(TriggeredAbilityType type) =>
            _derivedBehaviours.TryGetValue(type, out UnitSpecificBehaviourType behaviour) ? [behaviour] : null;

        /// <summary>The variants that tools offer.</summary>
        public static OrderedSet<TriggeredAbilityConfigId> GetDefaultVariations(TriggeredAbilityType type) => type switch
        {
            TriggeredAbilityType.EnvAllyAndEnemyNpcs => [new(type, "VoidSurge")],
            TriggeredAbilityType.EnvFactionSummons => [.. Enum.GetValues<UnitFaction>().Select(faction => new TriggeredAbilityConfigId(type, faction.ToString()))],
            _ => [],
        };

        /// <summary>The players that an environment ability adds to the battle.</summary>
        public static List<AbilityPlayerRequirement>? GetPlayerRequiredByAbility(TriggeredAbilityType type) => type switch
        {
            TriggeredAbilityType.EnvAllyAndEnemyNpcs =>
            [
                new(TeamId.Team1_Default, false, AbilityPlayerRequirementOrder.BeforeExistingPlayerInTeam),
                new(TeamId.Team2_DefaultEnemy, false, AbilityPlayerRequirementOrder.BeforeExistingPlayerInTeam),
            ],
            TriggeredAbilityType.EnvThinVeil => [new(TeamId.Team3, true, AbilityPlayerRequirementOrder.Last)],
            _ => null,
        };
    }
}
