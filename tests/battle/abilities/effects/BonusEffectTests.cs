/*
 * Measures how a single effect changes an attack for 10 damage, with one row for each effect and
 * situation. AnAttackFeelsAnEffect builds a fresh Scene for every measurement: once at each of two
 * levels with the needed circumstances, then without them, then with the one that spoils the
 * effect. The Scene reads its words to configure the numbers, place four units, start the battle
 * and add the surrounding effects. Its Attack then adds the effect under test, strikes once and
 * returns the health the target lost.
 */
using System.Globalization;

namespace KalnBattle.Tests;

/// <summary>
/// What effects make of one attack for 10 damage. A row tells who has the effect, its numbers at two levels, and the damage at each. "When" is
/// what it needs, and "unless" what it does not stand: either way the attack is an ordinary one then. "With" only belongs to the scene.
/// </summary>
/// <remarks>
/// A is the attacker with a friend "a" beside it, T the target with a friend "t" behind it. "T.Flying" gives a trait, a faction, an affinity or a damage type, "T+Lumivex"
/// an effect, "T@Fire" an effect to its tile, "T%50" leaves it so much health. The attack is in melee, unless it is "ranged".
/// </remarks>
public class BonusEffectTests
{
    /// <summary>
    /// The letters are keys into the scene's units as well as the words used in the rows, and their
    /// case matters: "A" attacks, "a" is its friend.
    /// </summary>
    private const string A = "A", T = "T", BesideA = "a", BehindT = "t";

    /// <summary>
    /// Some rows hold more than a plain sum. Skullsmasher counts full steps of 25 % lost health: at
    /// 50 it gains 2 x 3, at 51 only 1 x 3. GuardianOrganism takes the smaller of 30 % and its
    /// fixed number: 10 - 2 = 8, then 10 - 3 = 7. HelveriBanner adds 2 hits of at most 4, or of 10
    /// when the maximum is 99, so they do not exceed the attack itself. Diminutive would remove 5
    /// of 3 hits, but one remains.
    /// </summary>
    [Theory]
    // Attackers that hit harder
    [InlineData(EffectType.AvalancheOfMuscle_ExtraDamage, A, "extraDmg 5/8", 15, 18, "charge")]
    [InlineData(EffectType.BeaconOfRage_ExtraDamage, A, "extraDmg 5/8", 15, 18)]
    [InlineData(EffectType.BeastRuckla_ExtraDmg, A, "extraDmgPct 50", 15, 15, "T.Vehicle", "ranged")]
    [InlineData(EffectType.BlackRage_ExtraDamage, A, "extraDmg 5/8", 15, 18, "charge")]
    [InlineData(EffectType.CondemnorStake_ExtraDmg, A, "extraDmg 5/8", 15, 18, "T.Thessik")]
    [InlineData(EffectType.CrushingStrike, A, "extraDmgPct 50", 15, 15, "", "moved")]
    [InlineData(EffectType.Vastreel, A, "extraDmg 5/8", 15, 18, "", "ranged")]
    [InlineData(EffectType.Vastreel, A, "extraDmg 5/8", 20, 26, "", "ranged", "T.Chaos")]
    [InlineData(EffectType.Vastreel, T, "dmgReduction 2/4", 6, 2, "", "", "t.Umbrathi")]
    [InlineData(EffectType.DecoysAndMisdirection_ExtraDamage, A, "extraDmg 5/8", 15, 18)]
    [InlineData(EffectType.Emplacement_MeleeEffect, A, "damageModifier -50", 5, 5, "", "ranged")]
    [InlineData(EffectType.Emplacement_RangedEffect, A, "damageModifier_2 50", 15, 15, "ranged", "moved")]
    [InlineData(EffectType.EnmityForTheUnworthy_ExtraDamage, A, "extraDmg 5/8", 15, 18, "a.Umbrathi")]
    [InlineData(EffectType.EnmityForTheUnworthy_ExtraDamagePct, A, "extraDmgPct 20/30", 14, 16)]
    [InlineData(EffectType.FearedInterrogator_Owner, A, "extraDmg 5/8 extraHits 1/1", 30, 36, "T+FearedInterrogator_Target", "", "T.Chaos")]
    [InlineData(EffectType.FeederTendrils_ExtraDamage, A, "extraDmg 5/8", 15, 18, "charge")]
    [InlineData(EffectType.CarnOxideGuns_ExtraDmg, A, "extraDmg 5/8 extraPierce 0", 15, 18, "ranged")]
    [InlineData(EffectType.FuelledByFury_ExtraDamage, A, "extraDmg 5/8", 15, 18)]
    [InlineData(EffectType.HatefulAssault_ExtraDmg, A, "extraDmg 5/8", 15, 18, "charge")]
    [InlineData(EffectType.HeavyGravCannon, A, "extraDmg 5/8 extraPierceRatio 0/0", 15, 18, "ranged T.Mechanical")]
    [InlineData(EffectType.HeavyWeapon_ExtraDmg, A, "extraDmgPct 50", 15, 15, "ranged", "moved")]
    [InlineData(EffectType.HuntersBeyondDeath_ExtraDamage, A, "extraDmg 5/8", 15, 18, "T.Thessik")]
    [InlineData(EffectType.LordOfTempests_ExtraDamage, A, "extraDmg 5/8", 15, 18, "a@Ice")]
    [InlineData(EffectType.MartialShurrin_DmgBonus, A, "extraDmgPct 50", 15, 15, "T.Summon")]
    [InlineData(EffectType.RapidAssault_ExtraDamage, A, "extraDmgPct 50", 15, 15)]
    [InlineData(EffectType.Skullsmasher_ExtraDamage, A, "hpPct 25 extraDmg 3/4", 16, 18, "A%50")]
    [InlineData(EffectType.Skullsmasher_ExtraDamage, A, "hpPct 25 extraDmg 3/4", 13, 14, "A%51")]
    [InlineData(EffectType.BashorEad, A, "extraDmg 5/8 dmgReductionPct 0/0", 15, 18)]
    [InlineData(EffectType.TrophyTaker_ExtraCritDamage, A, "hpPct 50 extraDmg 5/8 extraCritDmg 9/9", 15, 18, "T%49", "T%50")]
    [InlineData(EffectType.Hurrok_ExtraDamage, A, "extraDmg 5/8", 15, 18, "", "ranged")]
    [InlineData(EffectType.WarHowl_ExtraDamage_Unstoppable, A, "extraDmg 5/8 extraCritChance 0/0", 15, 18)]
    // Units that know the ground, and their prey
    [InlineData(EffectType.PowerOfCold_ExtraDamage, A, "extraDmg 5/8", 15, 18, "a@Ice")]
    [InlineData(EffectType.PowerOfCold_ExtraDamage, A, "extraDmg 5/8", 20, 26, "A@Ice a@Ice")]
    [InlineData(EffectType.NightVision_ExtraDmg, A, "extraDmgPct 50", 15, 15, "T@Darkness")]
    [InlineData(EffectType.SmellFear_Damaged_ExtraDmgEffect, A, "extraDmg 5/8 extraDmg_2 9/9", 15, 18, "T%99")]
    [InlineData(EffectType.SmellFear_Darkness_ExtraDmgEffect, A, "extraDmg 9/9 extraDmg_2 5/8", 15, 18, "T%99 T@Darkness")]
    [InlineData(EffectType.SnappingClaw_ExtraDamage, A, "dmg 5/8", 15, 18, "", "ranged")]
    [InlineData(EffectType.Polearm_AttackBonus, A, "attackBonus 50", 15, 15, "T.Mounted")]
    [InlineData(EffectType.Cursed, A, "", 5, 5)]
    [InlineData(EffectType.BurnedByLight_ExtraDmg, T, "", 20, 20, "A.White")]
    [InlineData(EffectType.Sturdy_DefenseBonus, T, "DefenseBonus -50", 5, 5, "A.Ranged")]
    [InlineData(EffectType.Terrifying_ExtraDefense, T, "defensePct -50", 5, 5, "", "ranged")]
    [InlineData(EffectType.Marked, T, "extraDmg 5/8", 15, 18)]
    [InlineData(EffectType.Marked, BehindT, "extraDmg 5/8", 10, 10)]
    [InlineData(EffectType.Marked, T, "extraDmg 5/8", 15, 18, "", "", "t+Marked")]
    [InlineData(EffectType.Poisoned, T, "extraDmg 5/8", 15, 18, "", "A.Magical")]
    [InlineData(EffectType.Poisoned, T, "extraDmg 5/8", 15, 18, "", "", "t+Poisoned")]
    // Their friends
    [InlineData(EffectType.BeaconOfRage_FriendlyExtraDamage, BesideA, "extraDmg 6/8", 13, 14, "A.Chaos")]
    [InlineData(EffectType.BioBarrage_ExtraDmg_Effect, BesideA, "extraDmgPct 50", 15, 15, "ranged", "moved")]
    [InlineData(EffectType.BroodProgenitor_ExtraDmg_Effect, BesideA, "extraDmg 5/8 unitIds Unit9,Unit1", 15, 18, "ranged")]
    [InlineData(EffectType.DaBossIsWatchin, BesideA, "extraDmgPct 50", 15, 15)]
    [InlineData(EffectType.DefenderOfTheCommonWeal_ExtraDmg, BesideA, "extraDmg 5/8", 15, 18, "ranged")]
    [InlineData(EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone, BesideA, "extraDmg 5/8", 15, 18, "ranged")]
    [InlineData(EffectType.DestroyTheWitch_ExtraDamage, BesideA, "extraDmg 5/8", 15, 18, "T.Thessik", "ranged")]
    [InlineData(EffectType.FieldsOfFire_FriendlyBuff, BesideA, "extraDmgPct 50/80 range 3", 15, 18, "ranged A.Emplacement")]
    [InlineData(EffectType.LordOfTheHost_ExtraDamage, BesideA, "extraDmg 5/8 range 2", 15, 18, "A.Flying", "ranged")]
    [InlineData(EffectType.ZorvathOfTheBlades_extraDmg, BesideA, "extraDmg 5/8", 15, 18, "A.Skorrani", "ranged")]
    [InlineData(EffectType.ZorvathOfTheStars_extraDmg, BesideA, "extraDmg 5/8", 15, 18, "A.Skorrani ranged")]
    [InlineData(EffectType.StructuralAnalyserDmgBoost, BesideA, "extraDmg 5/8", 15, 18, "T+Lumivex", "", "ranged")]
    [InlineData(EffectType.TheBloodyHanded, BesideA, "extraDmg 5/8", 15, 18, "A.Sylvarin T@Fire")]
    [InlineData(EffectType.PsychicStalk_ExtraAttackDamage, BesideA, "extraDmgPct 50/50 maxDmg 9/3", 15, 13, "T@Fire profile=Flame")]
    // Victims
    [InlineData(EffectType.BrazierOfHolyFire_ExtraDmg, T, "extraDmgPct 50/80 extraDmgPct_2 20/30", 15, 18)]
    [InlineData(EffectType.Doom_extraDmg, BesideA, "range 2 extraDmg 5/8 extraDmg_2 9/9", 15, 18, "", "ranged")]
    [InlineData(EffectType.Doom_extraDmg, BesideA, "range 2 extraDmg 5/8 extraDmg_2 6/7", 16, 17, "", "", "A.Sylvarin")]
    [InlineData(EffectType.Doom_extraDmg, A, "range 1 extraDmg 5/8 extraDmg_2 9/9", 10, 10)]
    [InlineData(EffectType.ExemplarOfHate_Target, T, "extraDmg 5/8", 15, 18, "", "ranged")]
    [InlineData(EffectType.MindControl_IncomingDamageBonus, T, "extraDmgPct 50/80", 15, 18)]
    [InlineData(EffectType.MindControl_OutoingDamageReduction, A, "dmgReduction 5/8", 5, 2)]
    [InlineData(EffectType.LightOfCaldreth, A, "dmgReductionPct 20/30 healthPct 50", 8, 7, "", "", "T%51")]
    [InlineData(EffectType.LightOfCaldreth, A, "dmgReductionPct 20/30 healthPct 50", 6, 4, "", "", "T%50")]
    [InlineData(EffectType.ShadowInTheVoid_LessDmg_Effect, T, "dmgPct -50 range 2", 5, 5, "A.Thessik profile=Psychic", "A.Vharrids")]
    [InlineData(EffectType.CloseCombatWeakness_ReduceDmg, A, "dmgPctReduction -20 dmgPctReduction_2 -40", 8, 8)]
    [InlineData(EffectType.Revealed, T, "extraDmgPct 50", 15, 15, "A.Sylvarin")]
    // The protected
    [InlineData(EffectType.BossAdjutant_Old, T, "dmgPctReduction 20", 8, 8)]
    [InlineData(EffectType.BossAdjutant, T, "dmgPctReduction 20/30 nrOfAttacks 1", 8, 7)]
    [InlineData(EffectType.CamoCloak_DmgReduction, T, "dmgReduction 5/8", 5, 2, "T+LightCover", "", "ranged")]
    [InlineData(EffectType.CloudOfFlies_DamageReduction, T, "dmgReductionPct 20", 8, 8, "T@Contaminated")]
    [InlineData(EffectType.FireAndReposition_ReduceDmg, T, "dmgReduction 5/8", 5, 2, "ranged")]
    [InlineData(EffectType.GuardianOrganism_DamageReduction, BehindT, "dmgReductionPct 30/30 dmgReduction 2/4", 8, 7)]
    [InlineData(EffectType.HuntersBeyondDeath, T, "dmgReduction 5/8", 5, 2, "A.Thessik", "ranged")]
    [InlineData(EffectType.MartialShurrin_DmgReduction, T, "dmgReductionPct 20", 8, 8)]
    [InlineData(EffectType.MoltenForm, T, "dmgPctReduction 20", 8, 8, "profile=Flame")]
    [InlineData(EffectType.Nightshroud_DmgReduction, T, "dmgReduction 5/8", 5, 2)]
    [InlineData(EffectType.OverwhelmingWrath_RangeDmgReduction, T, "dmgReductionPct 20/30", 8, 7, "ranged")]
    [InlineData(EffectType.PriorityReclamation, T, "unitId Unit1 dmgReductionPct 20/30", 8, 7)]
    [InlineData(EffectType.PsychicDominion, T, "dmgReductionPct 20/30 dmgPct 50/80", 8, 7, "profile=Psychic")]
    [InlineData(EffectType.PsychicDominion, A, "dmgReductionPct 20/30 dmgPct 50/80", 15, 18, "T.Thessik")]
    [InlineData(EffectType.PsychicFortress_DmgReduction, BehindT, "dmgReduction 5/8", 5, 2, "profile=Psychic")]
    [InlineData(EffectType.PsychicFortress_DmgReduction, T, "dmgReduction 5/8", 10, 10, "", "", "profile=Psychic")]
    [InlineData(EffectType.Ramshackle_DmgReduction, T, "dmgReduction 5/8 pierceRatio 100", 5, 2)]
    [InlineData(EffectType.ScreamerInvocation_DamageReduction, T, "dmgReductionPct 20/30", 8, 7, "t.Daemon")]
    [InlineData(EffectType.SereneUnifierSenseOfStone, T, "dmgReductionPct 20/30", 8, 7)]
    [InlineData(EffectType.TheWildHost_DmgReduction, T, "dmgReductionPct 20/30", 8, 7)]
    [InlineData(EffectType.PellenorSplendora_DmgReduction, T, "dmgReductionPct 20/30", 8, 7)]
    [InlineData(EffectType.VulnerableToFlameAndBlast_DmgReduction, T, "dmgReductionPct 20/30", 8, 7, "", "profile=Blast")]
    [InlineData(EffectType.VulnerableToMelee_DmgReduction, T, "dmgReductionPct 20/30", 8, 7, "ranged")]
    [InlineData(EffectType.Camouflage_DmgReduction, T, "dmgReduction 5/8", 5, 2, "T@DryBush_DefenseBonus")]
    // Hits
    [InlineData(EffectType.BigTarget_AdjacentEffect, BehindT, "", 20, 20, "ranged", "", "hits=3")]
    [InlineData(EffectType.DaGreatHurrok_ExtraHits, A, "extraHit 1", 20, 20, "", "ranged")]
    [InlineData(EffectType.DefenderOfTheCommonWeal_ExtraHits, BesideA, "extraHit 1 chance 100", 20, 20, "A.Vuo", "", "ranged")]
    [InlineData(EffectType.Diminutive_HitReduction, T, "hitsReduction 5", 10, 10, "", "", "hits=3")]
    [InlineData(EffectType.FightingRetreatHitReduction, A, "hitsReduction 1", 20, 20, "", "", "hits=3")]
    [InlineData(EffectType.HailOfLivingAmmunition_ExtraHits, A, "extraHit 1 unitIds Unit2", 20, 20, "ranged")]
    [InlineData(EffectType.LightCover, T, "hitsReduction 1", 20, 20, "ranged", "", "hits=3")]
    [InlineData(EffectType.LightCover, T, "hitsReduction 1", 10, 10, "", "", "ranged")]
    [InlineData(EffectType.Parry_ReduceHits, T, "hitsReduction 1", 20, 20, "", "ranged", "hits=3")]
    [InlineData(EffectType.Parry_ReduceHits, T, "hitsReduction 1", 10, 10)]
    [InlineData(EffectType.PowerTrip_FullHealth, A, "extraHit 1", 20, 20, "", "A%99")]
    [InlineData(EffectType.TaleOfTheWarriorBred_Owner, A, "extraCritDmg 9/9 extraHits 1/2", 20, 30, "charge")]
    // Against certain enemies, and those near them
    [InlineData(EffectType.NetworkedTargeting_DmgBonus, A, "extraDmgPct 50", 15, 15, "ranged T+Lumivex")]
    [InlineData(EffectType.SorvaniteBeacons_dmgReductions, T, "dmgPctReduction 20", 8, 8, "A.Thessik")]
    [InlineData(EffectType.SorvaniteBeacons_dmgReductions, BehindT, "dmgPctReduction 20", 8, 8, "A.Thessik T.Skorrani")]
    [InlineData(EffectType.TerrorsLament_DamageReduction, T, "dmgReduction 5/8", 5, 2, "", "ranged")]
    [InlineData(EffectType.VinculorBody_ReduceDmg, T, "dmgReduction 5/8", 5, 2, "", "ranged")]
    [InlineData(EffectType.MagicResistance_ExtraDefense, T, "defensePct 50", 5, 5, "A.Magical")]
    [InlineData(EffectType.ProphetOfBrammAndPlodd, T, "nrOfAttacks 0 dmgPctReduction 20", 8, 8)]
    [InlineData(EffectType.UnbreakableDuty_DamageReduction, BehindT, "dmgReductionPct 20/30 range 1", 8, 7)]
    [InlineData(EffectType.IllusionsOfZavrith_DamageReduction, T, "dmgReductionPct 20/30", 8, 7, "t+IllusionsOfZavrith_SourceTakeDamage")]
    [InlineData(EffectType.ThornyVines_ExtraDmg, A, "extraDmg 5/8", 15, 18, "T@Vines")]
    [InlineData(EffectType.UnstoppableFerocity_ExtraHit, A, "", 20, 20, "T.Thessik")]
    [InlineData(EffectType.CrackwispField_ExtraHit, A, "extraHit 1", 20, 20)]
    [InlineData(EffectType.InescapableAccuracy_overrideHits, A, "nrOfHits 1", 10, 10, "ranged", "moved", "hits=3")]
    [InlineData(EffectType.TerrorsLament_HitReduction, T, "hitsReduction 1", 20, 20, "", "ranged", "hits=3")]
    [InlineData(EffectType.TerrorsLament_HitReduction, T, "hitsReduction 1", 20, 20, "", "A.Immune", "hits=3")]
    [InlineData(EffectType.ObeisanceGenerators_HitReduction, T, "hitsReduction 1 hitsReduction_2 2", 20, 20, "charge", "", "hits=3")]
    [InlineData(EffectType.Camouflage_HitReduction, T, "hitsReduction 0 hitsReduction_2 1 hitsReduction_3 2", 20, 20, "ranged", "", "hits=3")]
    // Hits with damage of their own
    [InlineData(EffectType.HelveriBanner_ExtraHit, BesideA, "range 2 extraHits 2 maxDmg 4/99", 18, 30, "", "ranged")]
    [InlineData(EffectType.MasterAnnihilator_extraHit, T, "maxDmg 4/99", 14, 20, "", "profile=Psychic")]
    [InlineData(EffectType.CordClaw_AdditionHits, A, "minDmg_2 3/4 maxDmg_2 3/4 nrOfHits_2 2", 16, 18)]
    [InlineData(EffectType.DovozHound_AdditionalHits, A, "minDmg 3/4 maxDmg 3/4 nrOfHits 2 damageProfile Physical", 16, 18)]
    [InlineData(EffectType.CyclicPulseBlaster_AdditionalHits, A, "minDmg 3/4 maxDmg 3/4 extraDmg 9/9 nrOfHits 2 damageProfile Physical", 16, 18)]
    [InlineData(EffectType.CyclicPulseBlaster_AdditionalHits, A, "minDmg 3/4 maxDmg 3/4 extraDmg 2/3 nrOfHits 2 damageProfile Physical", 20, 24, "", "", "T.Mechanical")]
    [InlineData(EffectType.ExemplarOfTheMesharo_AdditionalHits, A, "dmg 3/4 nrOfHits 2 damageProfile Physical", 16, 18)]
    [InlineData(EffectType.ExplosiveMaladies_ExtraRangedAttack, BesideA, "extraDmg 3/4 nrOfHits 2 affectedDamageProfile Physical", 16, 18, "ranged")]
    [InlineData(EffectType.ExplosiveMaladies_ExtraMeleeAttack, BesideA, "extraDmg 3/4 nrOfHits 2 affectedDamageProfile Physical", 16, 18, "A.Chaos", "ranged")]
    [InlineData(EffectType.FearOfTheUnseen_ExtraDamage, A, "minDmg 3/4 maxDmg 3/4 nrOfHits 2 damageProfile Physical", 16, 18, "", "ranged")]
    [InlineData(EffectType.FoulInfusion_ExtraHits, A, "dmg 3/4 nrOfHits 2 damageProfile Physical", 16, 18, "", "ranged")]
    [InlineData(EffectType.InfernalPacts_AdditionalHits, BesideA, "minDmg 3/4 maxDmg 3/4 nrOfHits 2 affectedDamageProfile Physical", 16, 18, "A.Chaos A.Daemon")]
    public void AnAttackFeelsAnEffect(
        EffectType effect, string holder, string numbers, int damage, int damageAtLevel2, string when = "", string unless = "", string with = "")
    {
        // Each call fights in a new scene, so the wounds of one measurement do not reach the next.
        // A tuple shows both levels at once when a row fails.
        Assert.Equal((damage, damageAtLevel2), (Attack(level: 1, when), Attack(level: 2, when)));
        // "hits=3" stands in "with", which stays in every scene, so an attack untouched by the
        // effect deals 3 x 10 there.
        var ordinary = with.Contains("hits=3") ? 30 : 10;
        // The effect is still given here, and only its condition is missing. A row with no
        // condition has to skip this, since its effect would work.
        if (when != "") Assert.Equal(ordinary, Attack(level: 1, ""));
        // The condition is met and the obstacle is added to it, so it is the obstacle that stops
        // the effect. For Emplacement_RangedEffect the words are "ranged moved", and the damage
        // falls from 15 to 10.
        if (unless != "") Assert.Equal(ordinary, Attack(level: 1, $"{when} {unless}"));

        // An empty part leaves stray blanks in the joined text, which the scene drops when it
        // splits it.
        int Attack(int level, string circumstances) =>
            new Scene($"{with} {circumstances}", numbers, effect).Attack(scene => scene.Give(holder, effect, level));
    }

    /// <summary>
    /// One battle for one measurement. Inside BonusEffectTests the name Scene means this nested
    /// class and not the one that RosterAbilityTests uses.
    /// </summary>
    private sealed class Scene
    {
        private const ActiveAbilityType Ability = ActiveAbilityType.Brem_NormalAttack;

        private readonly Battle _battle = new();
        /// <summary>
        /// Filled by the constructor with all four letters, so that every later lookup by letter
        /// finds its unit.
        /// </summary>
        private readonly Dictionary<string, Piece> _units = [];
        private readonly string[] _circumstances;
        private readonly bool _isRanged;

        /// <summary>
        /// The order matters: numbers first, then the units with their traits and wounds, then the
        /// start and the walk. Effects from the circumstances come last, so a tile effect lands
        /// where the unit stands after its move.
        /// </summary>
        public Scene(string circumstances, string numbers, EffectType effect)
        {
            _circumstances = circumstances.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // This one word decides the weapon, the distance and the range type of the attack,
            // which have to agree.
            _isRanged = _circumstances.Contains("ranged");
            // Some traits bring abilities of their own.
            _battle.Configuration.Abilities.Add(TriggeredAbilityType.Emplacement, Read("damageModifier 0 damageModifier_2 0"));
            // Zeros let a unit have the trait for a row's sake, such as "t.Daemon", without
            // blocking any damage.
            _battle.Configuration.Abilities.Add(TriggeredAbilityType.Daemon, Read("blockChance 0 blockDmgPct 0"));
            Configure(effect, Read(numbers));
            // The attack needs its range type, since many effects work in melee alone or from afar
            // alone.
            _battle.Configuration.Abilities.Add(
                Ability, new AbilityConfiguration { AttackRangeType = _isRanged ? AttackRangeType.Ranged : AttackRangeType.Melee });
            // Rows such as CamoCloak_DmgReduction need LightCover on the target but no fewer hits
            // from it. When LightCover is itself under test, the row's own numbers must stand.
            if (effect != EffectType.LightCover) Configure(EffectType.LightCover, Read("hitsReduction 0"));
            // The two words do the same thing. Rows say "charge" where the walk helps the effect
            // and "moved" where it spoils it.
            var comesFromAfar = _circumstances.Contains("charge") || _circumstances.Contains("moved");
            // From 2/4 the attacker walks two columns to 4/4, so the attack starts from the same
            // tile with or without a walk.
            Add(A, Battle.You, comesFromAfar ? 2 : 4, 4);
            Add(BesideA, Battle.You, 4, 3);
            // In melee the target is right in front of the attacker; from afar it is three rows
            // away, within the range of 4 given below.
            Add(T, Battle.Foe, 4, _isRanged ? 7 : 5);
            Add(BehindT, Battle.Foe, 4, _isRanged ? 8 : 6);
            _battle.Start();
            // The walk comes after the start, so it belongs to the turn in which the attack
            // follows.
            if (comesFromAfar) _battle.Move(_units[A], 4, 4);
            foreach (var circumstance in _circumstances)
            {
                // The pattern matches just when the sign splits the word into two parts, so
                // "ranged" or "T.Chaos" pass by. The letter before the sign picks the unit.
                if (circumstance.Split('+') is [var unit, var onUnit]) Add(Enum.Parse<EffectType>(onUnit), _units[unit].Entity);
                // The same for "T@Fire", except that the effect goes to the tile under the unit.
                if (circumstance.Split('@') is [var above, var onTile]) Add(Enum.Parse<EffectType>(onTile), _units[above].Entity.GetMainTile(_battle.State)!);
            }
        }

        private DSLFactory DSL => _battle.DSL;

        /// <summary>
        /// The test calls this through the prepare action, after the constructor has finished, so
        /// the effect under test joins a scene that is already complete.
        /// </summary>
        public void Give(string holder, EffectType effect, int level) => Add(effect, _units[holder].Entity, level);

        /// <summary>How much damage the target takes.</summary>
        public int Attack(Action<Scene> prepare)
        {
            prepare(this);
            var profile = DamageProfileType.Physical;
            var hits = _circumstances.Contains("hits=3") ? 3 : 1;
            // Splitting "profile=Flame" gives an empty text and "Flame"; a word without the prefix
            // comes back as one part and does not match. Physical stays when no row names a
            // profile.
            foreach (var circumstance in _circumstances)
                if (circumstance.Split("profile=") is ["", var name]) profile = Enum.Parse<DamageProfileType>(name);
            // Read just before the attack, because a row such as "T%50" starts the target lower
            // than full health.
            var health = _units[T].Health;
            // The attack has two parts: the hits for 10 damage, and then the hits that effects
            // bring with damage of their own. CordClaw_AdditionHits needs both: 10 + 2 x 3 = 16.
            // The profile is the same in the two, and the cast makes it the nullable type passed
            // to them.
            _battle.Run(
                DSL.Attack(
                    DSL.AttackDamage(DSL.Caster, DSL.Target, DSL.Direct(10), DSL.Direct((DamageProfileType?)profile), DSL.Direct(hits), Ability) &
                    DSL.ExecuteAdditionalHitsWithDamageProfileType(DSL.Caster, DSL.Target, Ability, DSL.Direct((DamageProfileType?)profile))),
                _units[A], _units[T], Ability);
            return health - _units[T].Health;
        }

        /// <summary>
        /// Traits and wounds are set while the unit is being made, before the battle starts. Every
        /// unit goes through all the circumstances and takes those that carry its own letter.
        /// </summary>
        private void Add(string name, PlayerId player, int column, int row) => _units[name] = _battle.Add(player, column, row, unit =>
        {
            // Both sides get the weapon, so the units differ in nothing but what a row says.
            if (_isRanged) unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 });
            foreach (var circumstance in _circumstances)
            {
                // This must come before the next check, which skips any word without a dot and
                // would pass over "A%50". The remaining health is lowered and nothing else, since
                // effects such as Skullsmasher count in per cent of the whole.
                if (circumstance.Split('%') is [var wounded, var health] && wounded == name) unit.RemainingHealth = int.Parse(health, CultureInfo.InvariantCulture);
                if (circumstance.Split('.') is not [var owner, var nature] || owner != name) continue;
                // The first kind that knows the word wins: trait, affinity, damage type. A word
                // that none of them knows is taken as the name of a faction. Traits add up when a
                // unit has several words, as in "A.Chaos A.Daemon", while a second affinity,
                // damage type or faction would replace the first.
                if (Enum.TryParse<UnitTrait>(nature, out var trait)) unit.Traits.Add(trait);
                else if (Enum.TryParse<UnitAffinity>(nature, out var affinity)) unit.Affinity = affinity;
                else if (Enum.TryParse<DamageType>(nature, out var damageType)) unit.DamageType = damageType;
                else unit.Faction = nature;
            }
        });

        /// <summary>
        /// The holder is named in both places, so the effect is its own. The level goes along as an
        /// ability state, which decides whether the first or the second number of "5/8" counts;
        /// surrounding effects stay at level 1. The attacker's turn serves to run it, whoever the
        /// holder is.
        /// </summary>
        private void Add(EffectType effect, IEntity target, int level = 1) =>
            _battle.Run(DSL.AddEffect(effect, DSL.AbilityStateFromLevel(DSL.Direct(level)), DSL.Get(target), DSL.Get(target)), _units[A]);

        /// <summary>
        /// A row names an effect, but the numbers belong to the trait or ability behind it. The
        /// effect is therefore built once, just to ask for its source.
        /// </summary>
        private void Configure(EffectType effect, AbilityConfiguration numbers)
        {
            var abilities = _battle.Configuration.Abilities;
            var built = Registrations.All.Build(effect)!;
            // A trait goes before an ability, and an active ability before a triggered one. An
            // effect with none of these adds nothing, and its numbers are not used.
            if (built.SourceTrait is { } trait) abilities.Add(trait, numbers);
            else if (built.SourceAbility is { ActiveAbility: { } active }) abilities.Add(active, numbers);
            else if (built.SourceAbility is { TriggeredAbility: { } triggered }) abilities.Add(triggered, numbers);
        }

        /// <summary>From "dmg 3/4 nrOfHits 2": a variable has a number for each level.</summary>
        private static AbilityConfiguration Read(string numbers)
        {
            // Stays empty when the text is empty, as for Cursed, whose row has no numbers.
            var config = new AbilityConfiguration();
            // Names and numbers alternate, so the words are taken in pairs and neither may contain
            // a blank. A list such as "Unit9,Unit1" uses a comma for that reason.
            foreach (var pair in numbers.Split(' ', StringSplitOptions.RemoveEmptyEntries).Chunk(2))
            {
                var levels = pair[1].Split('/');
                // The slash decides along with the name: "extraDmg 5/8" becomes a variable with a
                // value for each level, while "extraDmgPct 50" is one constant for both. A single
                // number goes to the constants even if a variable has that name, and Enum.Parse
                // throws when no constant is called so.
                if (Enum.TryParse<AbilityVariableType>(pair[0], out var variable) && levels.Length > 1) config.Add(variable, [.. levels]);
                else config.Add(Enum.Parse<AbilityConstantType>(pair[0]), pair[1]);
            }
            return config;
        }
    }
}
