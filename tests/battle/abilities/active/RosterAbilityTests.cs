/*
 * Plays one ability at a time on a small board written as text and compares the outcome, also
 * text, with the expected one. Uses hands the ability, its numbers, the board, the target and the
 * level to the static Scene.Use, whereas JoinsAttacks builds a Scene with a passive ability and
 * has it make a normal attack on A. The outcome is compared as one string, so an extra change or
 * another order fails a row just as wrong damage does. A row that names no level plays at level 1.
 */
namespace KalnBattle.Tests;

/// <summary>More of what active abilities do, as <see cref="Scene"/> tells it.</summary>
public class RosterAbilityTests
{
    /// <summary>
    /// Two values after a name are those for levels 1 and 2. The least and the greatest damage are
    /// equal, which leaves nothing to chance: FlailSwing at level 2 takes 2 hits x 8 = 16 from A.
    /// </summary>
    private const string Strike = "minDmg 5 8, maxDmg 5 8, nrOfHits 2, damageProfile Physical";
    /// <summary>
    /// The names ending in _2 describe a second, weaker strike. GarrotvineCannon shows both: A
    /// loses 2 x 5 = 10, while B and c lose 1 x 3 = 3.
    /// </summary>
    private const string TwoStrikes = Strike + ", minDmg_2 3, maxDmg_2 3, nrOfHits_2 1";

    /// <summary>
    /// Places are written column/row. The caster is u and starts on 4/4 even where the board leaves
    /// it out, as SorcerousFacade shows: it trades places with b and ends on 0/0, with b on 4/4.
    /// Summoned units appear with a plus, their place and their health, so "+Rat 4/6 12" has the
    /// second value of "summonHp 9 12", for level 2.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.MortisRound, Strike, "A 4/5", "A", "A -5 @4/6")]
    [InlineData(ActiveAbilityType.MortisRound, Strike, "A 4/5", "A", "A -8 @4/6", 2)]
    [InlineData(ActiveAbilityType.HarbingerOfDestruction, Strike + ", range 2", "A 4/5, B 4/6, C 3/5, D 4/8", "A", "A -10, B -10, C -10")]
    [InlineData(ActiveAbilityType.BringerOfDespair, TwoStrikes, "A 4/5, B 3/4, C 4/6", "A", "A -10, B -5")]
    [InlineData(ActiveAbilityType.FlailSwing, Strike, "A 4/5, B 4/6", "A", "A -16", 2)]
    [InlineData(ActiveAbilityType.GarrotvineCannon, TwoStrikes + ", range 3", "A 4/6, B 4/7, c 3/6, D 4/8", "A", "A -10, B -3, c -3")]
    [InlineData(ActiveAbilityType.SilentDeath, Strike + ", nrOfTargets 2", "A 4/5, B 4/6, C 4/7, D 4/8", "A", "A -10, B -10, C -10")]
    [InlineData(ActiveAbilityType.SilentDeath, Strike + ", nrOfTargets 2", "A 4/5, b 4/6, C 4/7", "A", "A -10")]
    [InlineData(ActiveAbilityType.KissOfDeath, "dmg 5 8, nrOfHits 2, maxAdjacentTargets 1", "A 4/5, B 4/6, C 4/7", "A", "u @5/7, A -10, B -10")]
    [InlineData(ActiveAbilityType.Grudgemaul, Strike + ", extraDmg 3, range 1", "A 4/5", "A", "A -10 Movement-2 Stunned:2")]
    [InlineData(ActiveAbilityType.RadBombardment, Strike, "A 4/5, B 4/6, C 4/7", "4/5",
        "A -10 Pinned:2 Contaminated_Unit:2, B -10 Pinned:2 Contaminated_Unit:2, 2 Contaminated:4")]
    [InlineData(ActiveAbilityType.MyWillBeDone, "", "b 4/6 Skorrani, A 4/7, c 4/8", "u", "A -10")]
    [InlineData(ActiveAbilityType.WarHowl, "extraDmg 5, extraCritChance 0", "b 4/6, c 3/4 Summon, A 4/8", "u",
        "u WarHowl_ExtraDamage_Unstoppable:1, b WarHowl_ExtraDamage_Unstoppable:1")]
    [InlineData(ActiveAbilityType.SorcerousFacade, "minDmg 3, maxDmg 3, nrOfHits 2, damageProfile Physical", "A 4/5, b 0/0 Thessik", "b",
        "u @0/0 SorcerousFacade_AdditionalHits:2, A -16, b @4/4 SorcerousFacade_AdditionalHits:2")]
    [InlineData(ActiveAbilityType.MightFromBelow, Strike + ", unitId Rat, summonHp 9 12", "A 4/5, b 3/5 Decoy Steppable", "A", "A -20, b dead, +Rat 3/5 9")]
    [InlineData(ActiveAbilityType.AlphaWarrior, "unitId Rat, summonHp 9 12", "u 4/4 Synapse, A 4/7", "4/6", "A -10, +Rat 4/6 12", 2)]
    [InlineData(ActiveAbilityType.DaGreatHurrok, "unitId Rat, unitId_2 Ant, nrOfSummons 1, nrOfSummons_2 1, extraMovement 1, extraHit 1",
        "u 4/4 Grukks, A 4/5, b 8/8", "u",
        "u Movement+1 DaGreatHurrok_ExtraMovment:1 DaGreatHurrok_ExtraHits, A -20, +Rat 4/8 100, +Ant 3/8 100")]
    public void Uses(ActiveAbilityType ability, string numbers, string board, string target, string expected, int level = 1) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target, level));

    /// <summary>What a passive ability adds to the caster's normal attack for 10 damage.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.RockLob, "dmg 3 4", "A 4/5, B 4/6, C 3/5, D 3/6, E 5/5, F 5/6", "A -10, E -4", 2)]
    [InlineData(TriggeredAbilityType.DragonSlashBlue, "dmg 3", "A 4/5", "A -10 Bleeding:4")]
    [InlineData(TriggeredAbilityType.DragonSlashBlue, "dmg 3", "A 4/5 Mechanical", "A -10")]
    [InlineData(TriggeredAbilityType.LivingLightning, "minDmg 3 4, maxDmg 3 4, nrOfHits 1", "A 4/5, B 4/6", "A -14", 2)]
    public void JoinsAttacks(TriggeredAbilityType passive, string numbers, string board, string expected, int level = 1) =>
        Assert.Equal(expected, new Scene(ActiveAbilityType.Brem_NormalAttack, numbers, board, level, passive).Use("A"));
}
