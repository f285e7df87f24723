/*
 * Classifies effect types for the battle: which ones replace each other, how long they last by
 * default, which units they hold up and how they are shown. The answers come from static tables
 * and switches keyed by the effect type, and the tables stay as they are once the class is
 * initialised. Replacement questions go through FindGroup, while questions about the display type
 * first swap a child effect for its base through GetBaseEffectType. The visual table is assembled
 * from hand-written entries plus the lists sorted by display type, which makes the order of the
 * fields matter.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>The groups of effects of which an owner has only one at a time.</summary>
public enum ReplaceableEffectType { TileEffect = 0, Taunt = 1 }

/// <param name="AllowedToUpdateSameEffectInsteadOfReplace">A second effect of the same type renews the first.</param>
public readonly record struct ReplaceableEffectConfig(OrderedSet<EffectType> EffectTypes, bool AllowedToUpdateSameEffectInsteadOfReplace);

/// <summary>How a unit shows that it has an effect.</summary>
public enum EffectVisType { NoIcon = 0, GenericBuff = 1, GenericDebuff = 2, UniqueIcon = 3, Child = 4, Invisible = 5 }

/// <summary>
/// A default value reads as NoIcon with no base effect and both flags off, because NoIcon is 0.
/// GetBaseVisuals therefore returns a nullable value, which keeps an effect without an entry
/// distinct from one that is listed as NoIcon.
/// </summary>
public readonly record struct EffectVisualConfiguration
{
    /// <summary>
    /// Child only works together with BaseEffectType. GetBaseEffectType matches on both, so a child
    /// without a base is returned as itself, and none of the display type checks then answers true
    /// for it.
    /// </summary>
    public EffectVisType Type { get; init; }
    /// <summary>The effect whose icon a child effect shows.</summary>
    public EffectType? BaseEffectType { get; init; }
    /// <summary>
    /// Taken from the effect's own entry and not from its base, so a child does not inherit it.
    /// </summary>
    public bool HasCustomDescription { get; init; }
    /// <summary>
    /// Also read from the own entry: Stunned_DamageModifier hides its description although its
    /// base, Stunned, does not.
    /// </summary>
    public bool HideDescription { get; init; }
}

public static partial class StaticBattleRules
{
    /// <summary>
    /// HoldsUp joins the movement rules, and a single exemption is enough to let a unit pass: being
    /// like flying, having the excepted affinity or having one of the excepted traits. Ice thus
    /// lets through Blue units as well as Mounted, Vehicle and Unstoppable ones. SpiderWeb has no
    /// trait list, and that null counts as no trait exemption. HoldsUp does not check that the
    /// effect is one that stops movement: for Cursed it returns true for each unit that is not like
    /// flying, so the caller has to settle that first.
    /// </summary>
    public static class Effect
    {
        /// <summary>
        /// Each set also contains the effect being asked about, so the types to replace for Fire
        /// include Fire itself. The flag decides what IsUpdatable answers for members: true for the
        /// tile group, false for the taunts. Effects outside both groups fall through to the
        /// comparison after the null check there, which makes them updatable except for
        /// PowerUp_Armor. Taunted_CantUseAbility is not a member, so a new taunt does not name it
        /// among the types to replace.
        /// </summary>
        private static readonly OrderedDictionary<ReplaceableEffectType, ReplaceableEffectConfig> _replaceableEffectTypes = new()
        {
            [ReplaceableEffectType.TileEffect] = new(
                [
                    EffectType.Fire, EffectType.Ice, EffectType.SpiderWeb, EffectType.Darkness, EffectType.Vines, EffectType.Contaminated,
                ],
                true),
            [ReplaceableEffectType.Taunt] = new([EffectType.Taunted_OnlySpecificTargets, EffectType.Duel_Taunt, EffectType.HolyDuel_Taunt], false),
        };

        /// <summary>
        /// Membership is tested on the exact type, without going through the base effect. Effects
        /// made of several parts therefore need each part listed, as with the ranged and melee
        /// halves of ExplosiveMaladies. A type that is missing here is simply reported as not
        /// refreshed; nothing fails to point out the omission.
        /// </summary>
        private static readonly HashSet<EffectType> _shouldRefreshDuringSimulation =
        [
            EffectType.HawkEye_ExtraRange, EffectType.HawkEye_ExtraDmg, EffectType.RighteousFury_SurroundedExtraDamage,
            EffectType.Kaln_FiringPosition_ExtraDamage, EffectType.ShadowInTheVoid_LessDmg_Effect, EffectType.FirstAmongTraitors_ExtraDmg,
            EffectType.RitesOfBattle_ExtraDmgBasic, EffectType.RitesOfBattle_ExtraDmgDominion, EffectType.PathOfCommand_ExtraCrit,
            EffectType.PathOfCommand_ExtraDmg, EffectType.ObeisanceGenerators_HitReduction, EffectType.ZorvathOfTheBlades_extraDmg,
            EffectType.ZorvathOfTheStars_extraDmg, EffectType.CloseCombatWeakness_ReduceDmg, EffectType.ExplosiveMaladies_ExtraRangedAttack,
            EffectType.StructuralAnalyserDmgBoost, EffectType.TaleOfTheWarriorBred_Owner, EffectType.TaleOfTheWarriorBred_OtherHrossvinn,
            EffectType.CrushingStrike, EffectType.FeederTendrils_ExtraDamage, EffectType.TeleportStrike_TeleportingIn,
            EffectType.FearOfTheUnseen_TeleportingIn, EffectType.Untargetable, EffectType.HelveriBanner_ExtraHit, EffectType.BlessingsOfVarnak,
            EffectType.WeakerRearArmourTarget, EffectType.HeavyWeapon_ExtraDmg, EffectType.InfernalPacts_AdditionalHits,
            EffectType.ExplosiveMaladies_ExtraMeleeAttack, EffectType.DefenderOfTheCommonWeal_ExtraDmg, EffectType.DefenderOfTheCommonWeal_ExtraHits,
            EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone, EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone,
            EffectType.InescapableAccuracy_overrideHits, EffectType.Spotter_ExtraDmg_Effect, EffectType.DestroyTheWitch_ExtraDamage,
            EffectType.FearedInterrogator_Target, EffectType.BeaconOfRage_FriendlyExtraDamage, EffectType.LordOfTheHost_ExtraDamage,
            EffectType.CouchedLance_ExtraDmg, EffectType.Parry_ReduceHits, EffectType.AttemptedPossession_Possessed, EffectType.Test_SimulatedEffect,
        ];

        /// <summary>
        /// An effect is cumulative unless it is listed, so new types add up by default. Parts of
        /// one ability can differ: DefenderOfTheCommonWeal_ExtraHits adds up while
        /// DefenderOfTheCommonWeal_ExtraHitsDrone does not, although both show the same base icon.
        /// </summary>
        private static readonly HashSet<EffectType> _nonCumulativeEffectTypes =
        [
            EffectType.Concealed, EffectType.Concealed_Camouflage, EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone,
            EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone,
        ];

        /// <summary>
        /// Having a level is independent of being visible: BossAdjutant is listed here and is also
        /// NoIcon, while the others here have a unique icon.
        /// </summary>
        private static readonly HashSet<EffectType> _effectsWithLevel =
        [
            EffectType.BossAdjutant, EffectType.Neuroparasite, EffectType.BeaconOfRage_ExtraDamage, EffectType.BeaconOfRage_FriendlyExtraDamage,
            EffectType.Vastreel, EffectType.FuelledByFury_ExtraDamage, EffectType.GazeOfOstrevan_PendingAttack, EffectType.MachineVengeance,
        ];

        /// <summary>
        /// This set is separate from the TileEffect replacement group. Fire belongs to that group
        /// but not to this set, so GetReplaceableEffectType gives TileEffect for it while
        /// IsTileEffect gives false. Adding a type to one of them does not add it to the other.
        /// </summary>
        private static readonly HashSet<EffectType> _effectsCountsAsTileEffects =
        [
            EffectType.EnvEndBombardment, EffectType.EnvEndBombardment_Incoming,
        ];

        /// <summary>
        /// Being listed here does not mean that an effect has no visual entry: Overwatch_AutoAttack
        /// and BulwarkArmour_Visual have unique icons, whereas JestersPanoply_IgnoreHits has no
        /// entry at all. Invisible effects need not be repeated here, because
        /// IsVisualsOptionalEffectAbility accepts them through IsInvisible.
        /// </summary>
        private static readonly HashSet<EffectType> _effectsWithOptionalVisuals =
        [
            EffectType.Overwatch_AutoAttack, EffectType.CloseCombatWeakness_ReduceDmg, EffectType.BulwarkArmour_ReduceDmg,
            EffectType.JestersPanoply_IgnoreHits, EffectType.EchoesFromTheVoid_Revive, EffectType.WarConstruct_CounterAttack,
            EffectType.BulwarkArmour_Visual,
        ];

        /// <summary>
        /// Holds the effects that need nothing but a display type, grouped by that type to keep the
        /// table short. Child has no list, since a child must also name its base. This field has to
        /// stay above _effectVisualConfigurations: static fields are initialised in textual order,
        /// and WithPlainOnes reads this one while building the other. If it came later it would
        /// still be null, and initialising the class would fail.
        /// </summary>
        private static readonly Dictionary<EffectVisType, EffectType[]> _effectsByVisType = new()
        {
            [EffectVisType.NoIcon] =
            [
                EffectType.Daemon_ExtraBlock, EffectType.BeastRuckla_ExtraBlock, EffectType.DestroyTheWitch_ExtraMove,
                EffectType.ReinforcedHiveNode_ExtraArmor, EffectType.ReinforcedHiveNode_ExtraBlock, EffectType.BlackRage_ExtraMove,
                EffectType.Hurrok_ExtraMovement, EffectType.BloodChalice_ExtraPiercing, EffectType.BossAdjutant,
            ],
            [EffectVisType.GenericBuff] =
            [
                EffectType.PsychicFortress_ExtraBlock, EffectType.ActOfFaith_Effect, EffectType.BroodProgenitor_ExtraDmg_Effect,
                EffectType.BioBarrage_ExtraDmg_Effect, EffectType.BigTarget_AdjacentEffect, EffectType.FirstAmongTraitors_ExtraHit,
                EffectType.ExplosiveMaladies_ExtraRangedAttack, EffectType.Nightshroud_DmgReduction, EffectType.Spotter_ExtraDmg_Effect,
                EffectType.FoulInfusion_ExtraHits, EffectType.FireAndReposition_ReduceDmg, EffectType.ZorvathOfTheStars_extraDmg,
                EffectType.ZorvathOfTheBlades_extraDmg, EffectType.StructuralAnalyserDmgBoost, EffectType.SuppressRangeCloseCombatWeakness,
                EffectType.SereneUnifierSenseOfStone, EffectType.DaBossIsWatchin, EffectType.DefenderOfTheCommonWeal_ExtraDmg,
                EffectType.ZudedoRuDava_MaxOutDamage, EffectType.LionHelm_ExtraDmg, EffectType.InfernalPacts_AdditionalHits,
                EffectType.SorcerousFacade_AdditionalHits, EffectType.MasterOfTheTutelaries, EffectType.GrimRetribution_CounterAttack,
                EffectType.GuardianOrganism_DamageReduction, EffectType.WarHowl_ExtraDamage_Unstoppable,
                EffectType.TaleOfTheWarriorBred_OtherHrossvinn, EffectType.CrushingStrike, EffectType.RapidAssault_ExtraDamage,
                EffectType.UnbreakableDuty_DamageReduction, EffectType.ConquerorImperative, EffectType.WeakerRearArmourTarget,
                EffectType.CordClaw_AdditionHits, EffectType.Skullsmasher_ExtraDamage, EffectType.OverwhelmingWrath_RangeDmgReduction,
                EffectType.RedThirst_ExtraDamageAndHit, EffectType.ImpossibleForm, EffectType.Hurrok_ExtraDamage, EffectType.ThinVeil_ExtraDamage,
                EffectType.PowerTrip_FullHealth, EffectType.BloodChalice_HealOnAttack, EffectType.ShroudPsalm, EffectType.LordOfTheHost_ExtraDamage,
                EffectType.HypersensoryAbilities_MinimalHealth, EffectType.EnmityForTheUnworthy_ExtraDamage,
                EffectType.EnmityForTheUnworthy_ExtraDamagePct, EffectType.HeadClaimer_ExtraDamage, EffectType.Catalyst_ExtraArmor_Effect,
                EffectType.CrusadeOfWrath_ExtraDamage, EffectType.PathOfCommand_ExtraDmg, EffectType.RealityUnbound_Movement,
                EffectType.SummaryExecution_Effect, EffectType.EnvFortifiedArmourBuff, EffectType.CorranditeGreatswordStrike,
                EffectType.CorranditeGreatswordSweep, EffectType.VisionsOfHeresy_ExtraPierceMelee,
            ],
            [EffectVisType.GenericDebuff] =
            [
                EffectType.ShadowInTheVoid_LessDmg_Effect, EffectType.BrazierOfHolyFire_ExtraDmg, EffectType.CloseCombatWeakness_ReduceDmg,
                EffectType.PsychicStalk_VisualEffect, EffectType.FightingRetreatHitReduction, EffectType.HuntersBeyondDeath,
                EffectType.ExemplarOfHate_Target, EffectType.BrunhalRocketLauncher_SpottedTarget, EffectType.LightOfCaldreth,
                EffectType.Doom_extraDmg, EffectType.LegendaryCommander_ExtraDamage,
            ],
            [EffectVisType.UniqueIcon] =
            [
                EffectType.Overwatch_AutoAttack, EffectType.Fire, EffectType.Ice, EffectType.Infiltrate_UnitEffect,
                EffectType.Taunted_CantUseAbility, EffectType.HelveriBanner_ExtraHit, EffectType.Lumivex, EffectType.PowerUp_Hits,
                EffectType.PowerUp_Armor, EffectType.PowerUp_Damage, EffectType.PowerUp_Health, EffectType.PowerUp_MeleeHits,
                EffectType.EarlyWarningOverride_Visual, EffectType.Stunned, EffectType.ProphetOfBrammAndPlodd,
                EffectType.AttemptedPossession_Possessed, EffectType.Supercharge_ExtraPiercing, EffectType.ArcaneShield, EffectType.Revealed,
                EffectType.Concealed, EffectType.Contaminated, EffectType.MasterAnnihilator_extraHit, EffectType.MartialSuperiority_Visual,
                EffectType.GunnersKillOnSight, EffectType.FieldsOfFire_FriendlyBuff, EffectType.TheBetrayer, EffectType.BashorEad,
                EffectType.FuelledByFury_CanRevive, EffectType.FuelledByFury_BlockOverkill, EffectType.FuryOfTheAncients, EffectType.Clone,
                EffectType.Clone_Child, EffectType.BlackRage_AutomaticUnit, EffectType.MindControl_IncomingDamageBonus,
                EffectType.MindControl_Taunter, EffectType.Ambush_CanResurrect, EffectType.BulwarkArmour_Visual, EffectType.AttemptsDebuff,
                EffectType.EnvDefenderHealthBuff, EffectType.EnvDefenderHealthBuff2, EffectType.TwistedScience_ExtraHp,
                EffectType.DecoysAndMisdirection_ExtraDamage, EffectType.CloudOfFlies_DamageReduction, EffectType.StandVigil_ExtraArmor,
                EffectType.EnhancementHitBoost_Effect, EffectType.EnhancementLifeSteal_Effect, EffectType.MomentShackle_Attack,
                EffectType.PellenorSplendora_DmgReduction, EffectType.Neuroparasite, EffectType.BeaconOfRage_ExtraDamage,
                EffectType.BeaconOfRage_FriendlyExtraDamage, EffectType.Vastreel, EffectType.FuelledByFury_ExtraDamage,
                EffectType.GazeOfOstrevan_PendingAttack, EffectType.MachineVengeance,
            ],
            [EffectVisType.Invisible] =
            [
                EffectType.AdaptiveStrategy_DmgOverride, EffectType.AttemptedPossession_DmgOverride, EffectType.EarlyWarningOverride_HitReduction,
                EffectType.EarlyWarningOverride_ReactivateOverwatch, EffectType.FiringPosition_ReactivateOverwatch,
                EffectType.TwyrraOstelle_JustSummonedEffect, EffectType.HatefulAssault_ExtraDmg, EffectType.HazeOfCorruption_DamageTransfer,
                EffectType.InescapableAccuracy_extraCritChance, EffectType.InescapableAccuracy_extraCritDmg,
                EffectType.InescapableAccuracy_overrideHits, EffectType.InstinctiveBehaviour_BlockMovement, EffectType.KanOpener_IgnoreArmor,
                EffectType.ListenUpMaggotsEffect, EffectType.RK36SniperDroneSquad_InitialDmg, EffectType.RK36SniperDroneSquad_ResetInitialDmg,
                EffectType.NeedsMorePokka_PendingAttack, EffectType.Parry_ReduceHits, EffectType.SwornProtector_JustSummonedEffect,
                EffectType.SynapticImperative_RevivedEffect, EffectType.VinculorBody_ReduceDmg, EffectType.Lifewards_Protecting,
                EffectType.CorranditeGreatsword_StrikeHitReduction, EffectType.ShockAssault_Buff, EffectType.DaGreatHurrok_ExtraMovment,
            ],
        };

        /// <summary>
        /// Entries are written out here when they need a base effect or a description flag;
        /// WithPlainOnes adds the rest. Pinned stands here rather than in the UniqueIcon list
        /// because of its custom description. A base must not be a child itself, since only one
        /// step is followed: the result would have the type Child and fail the display type checks.
        /// The base also needs an entry of its own, here or in the lists, for its children to get a
        /// display type.
        /// </summary>
        private static readonly Dictionary<EffectType, EffectVisualConfiguration> _effectVisualConfigurations = WithPlainOnes(new()
        {
            [EffectType.Pinned] = new() { Type = EffectVisType.UniqueIcon, HasCustomDescription = true },
            [EffectType.Stunned_DamageModifier] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Stunned, HideDescription = true },
            [EffectType.Stunned_MovementOverride] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Stunned, HideDescription = true },
            [EffectType.Stunned_CantUseAbility] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Stunned, HideDescription = true },
            [EffectType.MindControl_OutoingDamageReduction] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.MindControl_IncomingDamageBonus, HideDescription = true },
            [EffectType.TwistedScience_ExtraDmg] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.TwistedScience_ExtraHp },
            [EffectType.StandVigil_ExtraDmg] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.StandVigil_ExtraArmor },
            [EffectType.MomentShackle_ExtraBlockChance] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.MomentShackle_Attack },
            [EffectType.MomentShackle_ExtraBlockDamage] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.MomentShackle_Attack },
            [EffectType.PsychicFortress_DmgReduction] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.PsychicFortress_ExtraBlock },
            [EffectType.ExplosiveMaladies_ExtraMeleeAttack] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.ExplosiveMaladies_ExtraRangedAttack },
            [EffectType.DefenderOfTheCommonWeal_ExtraHits] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.DefenderOfTheCommonWeal_ExtraDmg },
            [EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.DefenderOfTheCommonWeal_ExtraDmg },
            [EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.DefenderOfTheCommonWeal_ExtraDmg },
            [EffectType.LionHelm_ExtraBlockChance] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.LionHelm_ExtraDmg },
            [EffectType.LionHelm_ExtraBlockDamage] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.LionHelm_ExtraDmg },
            [EffectType.RapidAssault_Movement] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.RapidAssault_ExtraDamage },
            [EffectType.UnbreakableDuty_Damage] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.UnbreakableDuty_DamageReduction },
            [EffectType.UnbreakableDuty_Health] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.UnbreakableDuty_DamageReduction },
            [EffectType.Skullsmasher_StunEffect] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Skullsmasher_ExtraDamage },
            [EffectType.ShroudPsalm_Armor] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.ShroudPsalm },
            [EffectType.HeadClaimer_ExtraHits] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.HeadClaimer_ExtraDamage },
            [EffectType.Catalyst_ExtraBlockChance_Effect] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Catalyst_ExtraArmor_Effect },
            [EffectType.Catalyst_ExtraBlockDamage_Effect] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.Catalyst_ExtraArmor_Effect },
            [EffectType.CrusadeOfWrath_ExtraPierce] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.CrusadeOfWrath_ExtraDamage },
            [EffectType.PathOfCommand_ExtraCrit] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.PathOfCommand_ExtraDmg },
            [EffectType.RealityUnbound_Range] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.RealityUnbound_Movement },
            [EffectType.RealityUnbound_ExtraMaxDamage] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.RealityUnbound_Movement },
            [EffectType.SummaryExecution_BaseEffect] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.SummaryExecution_Effect },
            [EffectType.EnvFortifiedDmgBuff] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.EnvFortifiedArmourBuff },
            [EffectType.HuntersBeyondDeathThessikSuppression] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.HuntersBeyondDeath },
            [EffectType.LegendaryCommander_ExtraHits] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.LegendaryCommander_ExtraDamage },
            [EffectType.VisionsOfHeresy_ExtraPierceRanged] = new() { Type = EffectVisType.Child, BaseEffectType = EffectType.VisionsOfHeresy_ExtraPierceMelee, HideDescription = true },
        });

        /// <summary>Whether the effect is also refreshed during simulations.</summary>
        public static bool ShouldRefreshDuringSimulation(EffectType effect) => _shouldRefreshDuringSimulation.Contains(effect);

        /// <summary>Whether a second effect of the type renews the first instead of joining or replacing it.</summary>
        public static bool IsUpdatable(EffectType effect) =>
            FindGroup(effect)?.Config.AllowedToUpdateSameEffectInsteadOfReplace ?? effect != EffectType.PowerUp_Armor;

        /// <summary>
        /// Null means that the effect belongs to no group and so displaces nothing by these rules.
        /// </summary>
        public static ReplaceableEffectType? GetReplaceableEffectType(EffectType effect) => FindGroup(effect)?.Type;

        /// <summary>The types of effects that a new effect of this type replaces.</summary>
        public static OrderedSet<EffectType> GetEffectTypesToReplace(EffectType effect) => FindGroup(effect)?.Config.EffectTypes ?? [];

        /// <summary>Whether several effects of the type add up.</summary>
        public static bool IsCumulative(EffectType effect) => !_nonCumulativeEffectTypes.Contains(effect);

        /// <summary>Whether effects of the type have a level that abilities can change.</summary>
        public static bool HasLevel(EffectType effect) => _effectsWithLevel.Contains(effect);

        /// <summary>
        /// Tests only the bombardment set; use GetReplaceableEffectType to find out whether an
        /// effect shares the single tile effect slot.
        /// </summary>
        public static bool IsTileEffect(EffectType effect) => _effectsCountsAsTileEffects.Contains(effect);

        /// <summary>
        /// Null means that there is no default, which is not the same as zero rounds, so a caller
        /// has to handle it separately. All six members of the tile replacement group last 2
        /// rounds, as do BrokenIceBlocker and Bleeding, which are in no group.
        /// </summary>
        public static int? DefaultAmountOfRounds(EffectType effect) => effect switch
        {
            EffectType.Fire or EffectType.SpiderWeb or EffectType.Ice or EffectType.BrokenIceBlocker or EffectType.Bleeding
                or EffectType.Darkness or EffectType.Vines or EffectType.Contaminated => 2,
            EffectType.Cursed => 3,
            EffectType.Pinned or EffectType.Stunned => 1,
            _ => null,
        };

        /// <summary>The affinity whose units the effect does not hinder; null when it hinders all.</summary>
        public static UnitAffinity? ExceptAffinity(EffectType effect) => effect switch
        {
            EffectType.Ice => UnitAffinity.Blue,
            EffectType.SpiderWeb => UnitAffinity.Green,
            _ => null,
        };

        /// <summary>The traits of units that the effect does not stop.</summary>
        public static List<UnitTrait>? NotBlockingMovementOfTraits(EffectType effect) => effect switch
        {
            EffectType.BlockEnteringUnits or EffectType.Fire or EffectType.Ice => [UnitTrait.Mounted, UnitTrait.Vehicle, UnitTrait.Unstoppable],
            EffectType.Darkness => [UnitTrait.NightVision],
            _ => null,
        };

        /// <summary>Whether a tile with the effect stops the unit.</summary>
        public static bool HoldsUp(EffectType effect, IEntity unit) =>
            !unit.IsLikeFlying() && !(ExceptAffinity(effect) is { } affinity && unit.HasAffinity(affinity)) && NotBlockingMovementOfTraits(effect)?.Exists(trait => unit.HasTrait(trait)) != true;

        /// <summary>The effect whose icon is shown for this one.</summary>
        public static EffectType GetBaseEffectType(EffectType effect) =>
            _effectVisualConfigurations.TryGetValue(effect, out var visuals) && visuals is { Type: EffectVisType.Child, BaseEffectType: { } baseEffect }
                ? baseEffect
                : effect;

        /// <summary>
        /// Judged by the base effect, so a child of an invisible effect would count as invisible
        /// too. An effect without any entry is not invisible: its null lookup compares as false.
        /// </summary>
        public static bool IsInvisible(EffectType effect) => GetBaseVisuals(effect)?.Type == EffectVisType.Invisible;
        /// <summary>
        /// PsychicFortress_DmgReduction is a child of PsychicFortress_ExtraBlock, which is in the
        /// GenericBuff list, so this returns true for both.
        /// </summary>
        public static bool IsUnitEffectShownAsGenericBuff(EffectType effect) => GetBaseVisuals(effect)?.Type == EffectVisType.GenericBuff;
        /// <summary>
        /// LegendaryCommander_ExtraHits is true here through its base,
        /// LegendaryCommander_ExtraDamage.
        /// </summary>
        public static bool IsUnitEffectShownAsGenericDebuff(EffectType effect) => GetBaseVisuals(effect)?.Type == EffectVisType.GenericDebuff;
        /// <summary>
        /// Stunned_CantUseAbility resolves to Stunned and returns true, although its own entry says
        /// Child.
        /// </summary>
        public static bool HasUniqueIcon(EffectType effect) => GetBaseVisuals(effect)?.Type == EffectVisType.UniqueIcon;

        /// <summary>
        /// This is not the opposite of IsUnitEffectShownAsGenericBuff. Generic debuffs, invisible
        /// effects and effects without an entry give false in both, because a null type matches
        /// neither of the two patterns.
        /// </summary>
        public static bool IsUnitEffectHiddenFromGenericBuff(EffectType effect) =>
            GetBaseVisuals(effect)?.Type is EffectVisType.NoIcon or EffectVisType.UniqueIcon;

        /// <summary>
        /// Looks at the effect itself, since going through the base would lose the flag that is set
        /// on the child. Being a child is not enough: TwistedScience_ExtraDmg leaves the flag off
        /// and gives false.
        /// </summary>
        public static bool IsSubEffectWithNoDescription(EffectType effect) => _effectVisualConfigurations.Find(effect)?.HideDescription == true;

        /// <summary>
        /// Only the entry of Pinned sets this flag; effects from the sorted lists get it as false.
        /// </summary>
        public static bool IsStatModifierWithCustomDescription(EffectType effect) =>
            _effectVisualConfigurations.Find(effect)?.HasCustomDescription == true;

        /// <summary>Whether the effect may lack visuals of its own.</summary>
        public static bool IsVisualsOptionalEffectAbility(EffectType effect) => IsInvisible(effect) || _effectsWithOptionalVisuals.Contains(effect);

        /// <summary>
        /// Two lookups take place: one to find the base and one to read its entry. For an effect
        /// that is not a child, both use the same key. The display type checks should keep using
        /// this method, as reading the own entry would give them Child instead of the type that is
        /// shown.
        /// </summary>
        private static EffectVisualConfiguration? GetBaseVisuals(EffectType effect) => _effectVisualConfigurations.Find(GetBaseEffectType(effect));

        /// <summary>
        /// Fills the dictionary it is given and returns that same instance, which lets the field
        /// initialiser wrap its literal in this call. It runs during static initialisation, so it
        /// may only use fields declared above _effectVisualConfigurations.
        /// </summary>
        private static Dictionary<EffectType, EffectVisualConfiguration> WithPlainOnes(Dictionary<EffectType, EffectVisualConfiguration> configurations)
        {
            // Add throws on a key that is already present, so an effect may appear in just one
            // list and not in the written-out entries as well. A duplicate makes the static
            // initialisation fail, and with it each use of the class, instead of quietly letting
            // one entry win. To give a listed effect a base or a flag, move it out of its list.
            foreach (var (type, effects) in _effectsByVisType)
                foreach (EffectType effect in effects) configurations.Add(effect, new() { Type = type });
            return configurations;
        }

        /// <summary>
        /// The result is nullable because the first enum member is 0: a plain default would look
        /// like TileEffect. Callers chain on the null to reach their own fallback, such as an empty
        /// set or no group.
        /// </summary>
        private static (ReplaceableEffectType Type, ReplaceableEffectConfig Config)? FindGroup(EffectType effect)
        {
            // The first group that contains the effect wins, so an effect should be in one group
            // only; a second membership would be ignored. Duel_Taunt is not found in the tile
            // group and then matches Taunt, which yields that type with its configuration.
            foreach (var (type, config) in _replaceableEffectTypes)
                if (config.EffectTypes.Contains(effect)) return (type, config);
            return null;
        }
    }
}
