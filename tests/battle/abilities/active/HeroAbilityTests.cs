/*
 * Plays hero abilities on small boards written as text and compares a text of what changed.
 * Scene.Use configures the ability, sets up the pieces, uses it on the target and tells the
 * difference. On a board, u is the caster, other small letters are its friends and capitals its
 * enemies. Results give lost or gained health, "@" with a new place, effects, and "+" before a new
 * piece. Tests that need several steps keep the Scene, act through its Battle and ask Tell for the
 * changes of a single step.
 */
namespace KalnBattle.Tests;

/// <summary>What active abilities do, mostly as <see cref="Scene"/> tells it. Sides of a tile in column 4: 3/n, 3/n+1, 5/n, 5/n+1.</summary>
public class HeroAbilityTests
{
    /// <summary>
    /// Numbers with several values are read by level: Executioner deals 8 at level 2, kills A with
    /// its 8 health and goes on to B, but deals 5 at level 1 and stops at A. Values with slashes
    /// belong to steps along the way: SlashingDive takes 5 from A on the first tile and 3 from B on
    /// the third. AttemptedPossession shows a share with a cap: half of a hit of 10 is 5, while the
    /// whole 10 is cut to maxDmg 7.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.SlashingDive, "dmg 5, nrOfHits 2", "A 4/5, B 4/6", "A", "u @4/7, A -10, B -10")]
    [InlineData(ActiveAbilityType.SlashingDive, "dmg 5/4/3, nrOfHits 1", "A 4/5, B 4/7", "A", "u @4/8, A -5, B -3")]
    [InlineData(ActiveAbilityType.Gloomdart, "minDmg 1, maxDmg 1, nrOfHits 7, range 2", "A 4/5, B 4/6, C 5/5, D 8/8", "u", "A -2, B -3, C -2")]
    [InlineData(ActiveAbilityType.Gloomdart, "minDmg 1, maxDmg 1, nrOfHits 7, range 2", "A 4/5, Fire 0/0, Fire 0/1, Fire 0/2", "u", "A -9")]
    [InlineData(ActiveAbilityType.FrenziedFiring, "minDmg 1, maxDmg 1, nrOfHits 5", "A 4/5, B 5/5, C 4/6", "u", "A -3 Pinned:2, B -2 Pinned:2")]
    [InlineData(ActiveAbilityType.Ulcrath, TwoAttacks + ", hp 130", "A 4/5", "A", "u +30, A -11")]
    [InlineData(ActiveAbilityType.Ulcrath, TwoAttacks + ", hp 30", "A 4/5", "A", "u -70, A -11")]
    [InlineData(ActiveAbilityType.Executioner, "minDmg 5 8, maxDmg 5 8, range 3", "A 4/5 Health=8, B 4/6, c 3/5", "A", "A dead, B -8", 2)]
    [InlineData(ActiveAbilityType.Executioner, "minDmg 5 8, maxDmg 5 8, range 3", "A 4/5 Health=8, B 4/6", "A", "A -5")]
    [InlineData(ActiveAbilityType.ExplosivePresents, "minDmg 5, maxDmg 5, nrOfHits 2, range 3, unitId Rat", "A 4/5, B 4/6, c 3/5", "A", "A -10, B -10, c -10")]
    [InlineData(ActiveAbilityType.FragBomb, "minDmg 5, maxDmg 5, nrOfHits 2, nrOfHits_2 1", "A 4/5, B 4/6, C 8/8", "4/5", "A -10, B -5")]
    [InlineData(ActiveAbilityType.FireAndReposition, "dmgReductionPct 50", "A 4/5", "A", "u FireAndReposition_ReduceDmg:2, A -10")]
    [InlineData(ActiveAbilityType.GauntletsOfSarmane, "minDmg 1, maxDmg 1, nrOfHits 2, nrOfHits_2 1", "A 4/5, B 4/6, C 4/7", "u", "A -3, B -1")]
    [InlineData(ActiveAbilityType.GrapnelLauncher, "minDmg 5, maxDmg 5, nrOfHits 1, range 4, knockbackRange 2", "A 4/7", "A", "u @4/7, A -5 @4/6")]
    [InlineData(ActiveAbilityType.GrapnelLauncher, "minDmg 5, maxDmg 5, nrOfHits 1, range 4, knockbackRange 2", "A 4/7 Health=3", "A", "u @4/7, A dead")]
    [InlineData(ActiveAbilityType.GreatFrostAxe, "minDmg 5, maxDmg 5, nrOfHits 1", "A 4/5", "A", "A -5, 7 Ice:4")]
    [InlineData(ActiveAbilityType.Shardgale, "minDmg 5, maxDmg 5, nrOfHits 2, nrOfHits_2 1, range 3, nrOfTargets 6", "A 4/6, B 4/7, c 4/5", "A", "A -10, B -5")]
    [InlineData(ActiveAbilityType.ShardgaleGrenadeLauncher, "minDmg 50, maxDmg 50, nrOfHits 3, range 5", "A 4/6, B 4/7, C 5/6 Health=60", "A", "A dead, C -50")]
    [InlineData(ActiveAbilityType.HammerOfWrath, Hammer + ", range 3", "A 4/7, B 4/8", "A", "u @5/7 Infiltrate_UnitEffect:1, A -10, B -3")]
    [InlineData(ActiveAbilityType.ThunderousAssault, "minDmg 5, maxDmg 5, nrOfHits 1", "A 4/5 Health=3", "A", "u @4/5, A dead")]
    [InlineData(ActiveAbilityType.UnstoppableMomentumReworked, Momentum, "u 4/1, A 4/2, B 4/3, C 4/4", "4/2",
        "u @4/8, A -5 @5/3 Pinned:4, B -7 @3/4 Pinned:4, C -9 @5/5 Pinned:4")]
    [InlineData(ActiveAbilityType.HadesAutocannons, "minDmg 5, maxDmg 5, nrOfHits 1, range 2, extraCritDmg 3",
        "u machine, A 4/6 Summon, B 4/7 Summon, C 4/5, D 4/1 Summon", "A", "A -5, B -5")]
    [InlineData(ActiveAbilityType.AttemptedPossession, "range 5, maxDmg 7, dmgPct 50", "u 4/1, A 4/4, B 4/5 Object, C 5/4", "A", "C -5")]
    [InlineData(ActiveAbilityType.AttemptedPossession, "range 5, maxDmg 7, dmgPct 100", "u 4/1, A 4/4 Summon, B 4/7", "A", "A @4/6, B -7")]
    [InlineData(ActiveAbilityType.ArcScourge, "minDmg 5, maxDmg 5, nrOfHits 1, range 3, maxAdjacentTargets 3, effectLevel 2, effectLevel_2 3",
        "A 4/5, B 4/6 Mechanical, C 4/7 Mechanical, D 5/5, E 3/5 Object Mechanical", "A", "u MachineVengeance, A -5, B -5 Movement-2 Stunned:2, C -5 Movement-2 Stunned:2, D -5")]
    [InlineData(ActiveAbilityType.CrushingClaws, "minDmg 5, maxDmg 5, nrOfHits 1, minDmg_2 3, maxDmg_2 3, nrOfHits_2 1", "A 4/5 Health=4, B 4/8, C 5/5", "A",
        "A dead, C -3 @6/5 Pinned:2")]
    [InlineData(ActiveAbilityType.RadBombardment, "minDmg 5, maxDmg 5, nrOfHits 1, damageProfile Physical", "A 4/5, b 4/6, C 4/7", "4/5",
        "A -5 Pinned:2 Contaminated_Unit:2, b -5 Contaminated_Unit:2, 2 Contaminated:4")]
    [InlineData(ActiveAbilityType.KillCommand, "dmg 4, range 3", "b 4/5 Summon, c 4/6 Summon, d 4/3, A 4/7", "b", "b dead, c dead, A -28")]
    public void Attacks(ActiveAbilityType ability, string numbers, string board, string target, string expected, int level = 1) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target, level));

    /// <summary>
    /// A stands on the second tile of the way and is the first one hit, yet loses 7 and not 5. The
    /// extra damage therefore grows with the tiles rolled over, not with the number of victims: 5 +
    /// 2 = 7, leaving 93.
    /// </summary>
    [Fact]
    public void NobodyIsTooNewToBeRolledOver()
    {
        var scene = new Scene(ActiveAbilityType.UnstoppableMomentumReworked, Momentum, "u 4/1, A 4/3").Start();
        var (processor, caster, newcomer) = (scene.Battle.Runner.OperationProcessor, scene["u"].Entity, scene["A"].Entity);
        // The ability goes straight to the processor below instead of through Battle.Use, so the
        // phase has to be opened by hand.
        scene.Battle.State.StartPhase(PhaseType.ActiveAbility);
        processor.AddEffect(newcomer, newcomer, AddEffectBehaviour.DefaultEffectBuilder(default), EffectType.TwyrraOstelle_JustSummonedEffect);
        // Makes sure that the effect really hides the newcomer from targeting. Otherwise the
        // damage below would say nothing about units that cannot be targeted.
        Assert.False(newcomer.IsTargetable());
        // Aimed at the empty tile 4/2, which gives the direction only; A is met on the tile behind
        // it.
        processor.ActiveAbility(caster, scene.At("4/2"), ActiveAbilityType.UnstoppableMomentumReworked, default);
        Assert.Equal(93, scene["A"].Health);
    }

    /// <summary>
    /// Both attacks land on the same target: 1 x 2 + 3 x 3 = 11. The hp appended in the cases is
    /// the health that the caster ends with, so from 100 it gains 30 with hp 130 and loses 70 with
    /// hp 30.
    /// </summary>
    private const string TwoAttacks = "minDmg 1, maxDmg 1, nrOfHits 2, damageProfile Physical, minDmg_2 3, maxDmg_2 3, nrOfHits_2 3, damageProfile_2 Power";
    /// <summary>
    /// The target takes 5 x 2 = 10 and the enemy beside it 3 x 1 = 3, while the caster lands on a
    /// free tile next to the target.
    /// </summary>
    private const string Hammer = "minDmg 5, maxDmg 5, nrOfHits 2, minDmg_2 3, maxDmg_2 3, nrOfHits_2 1, healthPct 50";
    /// <summary>
    /// Damage rises by extraDmg with each tile: A on the first loses 5, B on the second 7 and C on
    /// the third 9.
    /// </summary>
    private const string Momentum = "minDmg 5, maxDmg 5, nrOfHits 1, extraDmg 2, effectTurns 1, effectTurns_2 2";

    /// <summary>
    /// TheQuickening shows how dmgPct and maxDmg work together: half of a hit of 10 is 5, which
    /// stays 5 under a cap of 7 and becomes 3 under a cap of 3. The caster trades places with a
    /// friend on the aimed tile, so b ends at 4/4, where u began. In Hurrok, A loses 12, the usual
    /// 10 and extraDmg 2. RitesOfRestoration passes over the Mechanical c, though it is as wounded
    /// as the others.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.ExemplarOfHate, Hate, "A 4/5 Chaos, b 4/6 Umbrathi, c 5/5", "A", "A -5 ExemplarOfHate_Target:4 Pinned:2")]
    [InlineData(ActiveAbilityType.ExemplarOfHate, Hate, "A 4/5, b 4/6 Umbrathi", "A", "A ExemplarOfHate_Target:4")]
    [InlineData(ActiveAbilityType.FearOfTheUnseen, "range 2", "A 4/5, B 4/7", "u",
        "u FearOfTheUnseen_TeleportingIn:3 FearOfTheUnseen_ExtraDamage:3, A Pinned:2")]
    [InlineData(ActiveAbilityType.FightingRetreat, "dmgReduction 3 4", "A 4/5, b 4/3", "u",
        "u SuppressRangeCloseCombatWeakness:1, A Attack-4 FightingRetreatDmgReduction:3 FightingRetreatHitReduction:3 Lumivex:3, " +
        "b SuppressRangeCloseCombatWeakness:1", 2)]
    [InlineData(ActiveAbilityType.FightingRetreat, "dmgReduction 3", "A 4/5, b 4/3 Object", "u",
        "u SuppressRangeCloseCombatWeakness:1, A Attack-3 FightingRetreatDmgReduction:3 FightingRetreatHitReduction:3 Lumivex:3")]
    [InlineData(ActiveAbilityType.FoulInfusion, "nrOfHits 0, dmg 0", "A 4/5, b 4/3 Chaos, c 3/4", "u",
        "u FoulInfusion_ExtraHits:4, A -10, b FoulInfusion_ExtraHits:4")]
    [InlineData(ActiveAbilityType.SupremeCommander, "nrOfSummons 0, range 3, unitId Rat, affectedUnitIds Unit6", "A 4/6, b 4/5, c 3/5", "u", "A -10")]
    [InlineData(ActiveAbilityType.TheQuickening, "range 4, maxDmg 7, dmgPct 50", "b 4/6 Crevallon, A 3/4", "4/6", "u @4/6, b @4/4, A -5")]
    [InlineData(ActiveAbilityType.TheQuickening, "range 4, maxDmg 3, dmgPct 50", "b 4/6 Hulking, A 3/4", "4/6", "u @4/6, b @4/4")]
    [InlineData(ActiveAbilityType.TheQuickening, "range 4, maxDmg 3, dmgPct 50", "u 4/4 Crevallon, A 4/7", "4/6", "u @4/6, A -3")]
    [InlineData(ActiveAbilityType.TreasonOfZavrith, "hpPct 40", "A 4/6 Hero", "A", "A @4/3, +Unit5 4/6 40 Clone")]
    [InlineData(ActiveAbilityType.Hurrok, "unitId Rat, nrOfSummons 0, extraMovement 1, extraHit 0, extraDmg 2", "A 4/7, b 0/0 Grukks, c 8/8", "A",
        "u Movement+1 @4/6 Hurrok_ExtraMovement:1 Hurrok_ExtraDamage:1 Hurrok_ExtraHits:1, A -12, " +
        "b Movement+1 Hurrok_ExtraMovement:1 Hurrok_ExtraDamage:1 Hurrok_ExtraHits:1")]
    [InlineData(ActiveAbilityType.HornOfDespair, Horn, "u 4/4 RemainingHealth=90, b 4/5 White, A 4/3, C 3/4 White", "u", "C Attack-3 HornOfDespair_DmgReduction:2, 1 Darkness:4")]
    [InlineData(ActiveAbilityType.HornOfDespair, Horn, "u 4/4 RemainingHealth=50, b 4/5 White, A 4/3, C 3/4 White", "u", "C Attack-6 HornOfDespair_DmgReduction:2, 1 Darkness:4")]
    [InlineData(ActiveAbilityType.RitesOfRestoration, "hp 30, range 3, hpToHeal 9, nrOfHeroes 1, nrOfSummons 1",
        "b 4/5 RemainingHealth=50 Dominion, c 4/3 RemainingHealth=50 Mechanical Dominion, d 3/4 RemainingHealth=50", "u", "b +9, d +9")]
    public void Support(ActiveAbilityType ability, string numbers, string board, string target, string expected, int level = 1) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target, level));

    /// <summary>One who only covers the retreat of a friend is done.</summary>
    [Theory]
    [InlineData("A 4/5", false)]
    [InlineData("A 8/8, b 4/5, CloseCombatWeakness_ReduceDmg b", true)]
    public void WhoRetreatsFromAFightMayGoOn(string board, bool isDone)
    {
        // A board entry that starts with an effect puts it on the piece or tile named after it.
        // Here it marks b as one whose retreat can be covered, while the only enemy is far from u.
        var scene = new Scene(ActiveAbilityType.FightingRetreat, "dmgReduction 3", board).Start();
        // Set by hand before the ability is used. When the flag is gone afterwards, the ability
        // itself must have taken it away, and the caster may move again.
        scene["u"].Entity.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Moved);
        scene.Battle.Use(scene["u"], ActiveAbilityType.FightingRetreat, scene["u"]);
        // The three flags have to agree: all are gone after a retreat from an adjacent enemy, and
        // all are set after covering a friend.
        Assert.All(
            [UnitFlag.Moved, UnitFlag.TurnFinished, UnitFlag.ActiveAbilityUsed], flag => Assert.Equal(isDone, scene["u"].Entity.HasFlag(flag)));
    }

    /// <summary>
    /// hpPct 60 is the limit for the caster's own health. At 90 the White enemy loses 3 attack, the
    /// dmgReduction, and at 50 it loses 6. The A without that trait is spared in both cases.
    /// </summary>
    private const string Horn = "range 3, extraDmg 2, dmgReduction 3, hpPct 60, nrOfTiles 1";
    /// <summary>
    /// With dmgPct 50 a hit of 10 becomes 5, which stays below maxDmg 7. Only the target that is
    /// Chaos loses it; the other one just gets the target effect.
    /// </summary>
    private const string Hate = "maxDmg 7, dmgPct 50, extraDmg 0, range 1, nrOfHits 0";

    /// <summary>Rats hit for 10 each.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.DutyEternal, "unitId Rat, summonHp 9", "u machine, A 4/6", "4/4", "+Rat 4/4 9")]
    [InlineData(ActiveAbilityType.EarlyWarningOverride, "nrOfSummons 2, unitId Rat, summonHp 7", "A 4/6", "u",
        "u Overwatch_AutoAttack:2 SuppressCloseCombatWeakness:2 EarlyWarningOverride_ReactivateOverwatch:2 EarlyWarningOverride_Visual:2, " +
        "A -10, +Rat 4/5 7, +Rat 5/5 7")]
    [InlineData(ActiveAbilityType.ExemplarOfTheMesharo, "unitId Rat, nrOfHits 0, dmg 0", "A 4/7, b 5/6", "4/6", "u @4/6, A -10, +Rat 4/4 100")]
    [InlineData(ActiveAbilityType.ForwardSpotter, "nrOfSummons 1, unitId Rat", "b 4/6, C 4/8", "b", "C -10, +Rat 4/7 100")]
    [InlineData(ActiveAbilityType.GetEmGrubbs, "unitId Rat", "A 4/5, B 4/8", "u", "A -20 Taunted_OnlySpecificTargets:2, +Rat 5/5 100, +Rat 3/5 100")]
    [InlineData(ActiveAbilityType.ZibbTank, "unitId Rat, summonHp 10 20, extraHp 5", "A 4/6", "4/5", "A -10, +Rat 4/5 25", 2)]
    [InlineData(ActiveAbilityType.ScarabHive, "unitId Rat", "A 4/5", "A", "A -20, +Rat 5/5 100, +Rat 3/5 100")]
    [InlineData(ActiveAbilityType.SpawnSkitterlings, "unitId Rat, maxSummons 1", "A 0/0", "u", "+Rat 4/5 100")]
    [InlineData(ActiveAbilityType.SporeMineLauncher, "unitId Rat", "A 0/0", "6/6", "+Rat 6/6 100")]
    public void Summons(ActiveAbilityType ability, string numbers, string board, string target, string expected, int level = 1) =>
        Assert.Equal(expected, Scene.Use(ability, numbers, board, target, level));

    /// <summary>Where they come is left to chance.</summary>
    /// <param name="count">How many come.</param>
    [Theory]
    [InlineData(ActiveAbilityType.ScarabSummon, "", "u 4/4 Health=50, A 4/6 Steppable", "u", 1)]
    [InlineData(ActiveAbilityType.SendInTheNextWave, "nrOfSummons 2, maxSummons 1 5", "A 4/5", "A", 1)]
    [InlineData(ActiveAbilityType.SendInTheNextWave, "nrOfSummons 2, maxSummons 1 5", "A 4/5", "A", 2, 2)]
    [InlineData(ActiveAbilityType.Shamblors, "chance 50, chance_2 50", "b 4/5", "u", 3)]
    [InlineData(ActiveAbilityType.Shamblors, "chance 0, chance_2 0", "b 4/5", "u", 0)]
    [InlineData(ActiveAbilityType.SpawnSkitterlings, "maxSummons 4", "b 4/5", "u", 4)]
    [InlineData(ActiveAbilityType.SupremeCommander, "nrOfSummons 2, range 3, affectedUnitIds Unit9", "A 0/0", "u", 2)]
    public void SummonsSomewhere(ActiveAbilityType ability, string numbers, string board, string target, int count, int level = 1) =>
        Assert.Equal(count + 1, Scene.Use(ability, numbers + ", unitId Rat", board, target, level).Split("+Rat").Length);

    /// <summary>
    /// Some boards come in pairs that differ in one thing, and the one answering None shows that
    /// this thing decides. FightingRetreat refuses b until b carries CloseCombatWeakness_ReduceDmg.
    /// PrecisionShot needs the PrecisionShot_Aim effect, and the same effect makes aiming once more
    /// impossible. Hammer of range 1 fails for want of a free tile next to A, and of range 3 only
    /// because the caster is Stationary.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.ExemplarOfTheMesharo, "", "A 4/7", "4/6", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.ExplosivePresents, "range 3, unitId Rat", "b 4/5", "b", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.FightingRetreat, "", "b 4/5", "b", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.FoulInfusion, "", "b 4/5", "b", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.GetEmGrubbs, "", "A 4/5 Steppable", "u", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.GunnersKillOnSight, "", "A 4/5", "u", TargetingRule.ValidRequest)]
    [InlineData(ActiveAbilityType.HammerOfWrath, "range 1, healthPct 1", "A 4/7", "A", TargetingRule.TargetHasFreeAdjacentTile)]
    [InlineData(ActiveAbilityType.HammerOfWrath, "range 3, healthPct 1", "u 4/4 Stationary, A 4/7", "A", TargetingRule.CasterCanMove)]
    [InlineData(ActiveAbilityType.LightOfCaldreth, "range 3", "u 4/4 Stationary, A 4/7", "A", TargetingRule.CasterCanMove)]
    [InlineData(ActiveAbilityType.HereWeCome, "range 2", "A 4/5", "5/5", TargetingRule.ValidRequest)]
    [InlineData(ActiveAbilityType.Hurrok, "extraMovement 1", "A 4/8, B 4/7, C 3/8, D 5/8", "A", TargetingRule.TargetIsInRange)]
    [InlineData(ActiveAbilityType.SporeMineLauncher, "", "A 6/6 Steppable", "6/6", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.TheQuickening, "range 4", "A 4/6", "4/6", TargetingRule.TargetIsInRange)]
    [InlineData(ActiveAbilityType.AttemptedPossession, "range 5", "u 4/1, A 4/4 Immune, B 4/5", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.AttemptedPossession, "range 5", "u 4/1, A 4/4, B 4/7", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.BlightGrenades, "range 3", "A 4/6, Contaminated 4/6", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.CultDemagogue, "range 3, range_2 0, unitId Rat", "A 4/5", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.FightingRetreat, "", "b 4/5, CloseCombatWeakness_ReduceDmg b", "b", TargetingRule.None)]
    [InlineData(ActiveAbilityType.PrecisionShot, "", "A 4/5", "u", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.PrecisionShot, "", "A 4/5, PrecisionShot_Aim u", "u", TargetingRule.None)]
    [InlineData(ActiveAbilityType.PrecisionShot_Aim, "", "A 4/5, PrecisionShot_Aim u", "u", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.RadBombardment, "", "A 4/5", "4/4", TargetingRule.ValidRequest)]
    [InlineData(ActiveAbilityType.Reveal, "range 3", "A 4/5", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.TreasonOfZavrith, "", "A 4/5 Hero Stationary", "A", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.Heal_TwistedScience, "", "A 4/5", "A", TargetingRule.TargetIsFriendly)]
    [InlineData(ActiveAbilityType.Heal_TwistedScience, "", "b 4/5", "b", TargetingRule.None)]
    public void Refuses(ActiveAbilityType ability, string numbers, string board, string target, TargetingRule reason) =>
        Assert.Equal(reason, new Scene(ability, numbers, board).Reason(target));

    /// <summary>While caged, a unit is nobody's enemy nor friend.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.GlimbrassCage, "A 4/5", "A", TargetingRule.TargetIsEnemy)]
    [InlineData(ActiveAbilityType.KillCommand, "b 4/5 Summon", "b", TargetingRule.TargetIsFriendly)]
    [InlineData(ActiveAbilityType.LifeSteal, "A 4/5", "A", TargetingRule.TargetIsEnemy)]
    public void RefusesTheCaged(ActiveAbilityType ability, string board, string target, TargetingRule reason)
    {
        var scene = new Scene(ability, "range 3", board).Start();
        // The target has to be valid first, or the refusal below could have another cause than the
        // cage.
        Assert.Equal(TargetingRule.None, scene.Reason(target));
        // A shield of 5 stands for the cage. Nothing else about the piece changes, neither its
        // owner nor its place.
        scene[target].Entity.GetComponent<ShieldComponent>().Initialize(5);
        Assert.Equal(reason, scene.Reason(target));
    }

    /// <summary>Friends are stunned, and whoever stands at the end has to go.</summary>
    [Fact]
    public void AChargeComesInTheNextTurn()
    {
        // The attack that comes later is a triggered ability of its own, so it has to be
        // configured along with the active one.
        var scene = new Scene(
            ActiveAbilityType.HereWeCome, "range 3, minDmg 5, maxDmg 5, nrOfHits 2", "u 4/2, A 4/3, b 4/4, C 8/8",
            others: TriggeredAbilityType.HereWeCome_Attack);
        // Using the ability only announces the charge: nobody has moved or lost health yet.
        Assert.Equal("1 HereWeCome_PendingAttack", scene.Use("4/5"));
        // The AI must know of the danger in between. The tile in the middle of the way counts as
        // announced for b, a friend of the attacker, and the caster is named as the one aiming at
        // it.
        Assert.True(AI.Threats.IsAnnounced(scene.Battle.State, scene.At("4/4"), scene["b"].Entity));
        Assert.Equal([scene["u"].Entity], AI.Threats.GetAiming(scene.Battle.State, scene.At("4/4")));
        // C steps onto the last tile after the announcement, so who is hit and who has to make
        // room is settled when the charge comes.
        scene.Battle.Move(scene["C"], 4, 5);
        // Enemies on the way lose 5 x 2 = 10, while b is only stunned. C is pushed to 5/5 because
        // the caster needs 4/5 for itself.
        Assert.Equal("u @4/5, A -10 Movement-2 Stunned:2, b Movement-2 Stunned:2, C -10 Movement-2 @5/5 Stunned:2", scene.Tell(scene.Battle.EndRound));
        // Its turn is yet to come: players are told that it can strike beside the marks as well.
        Assert.True(scene["u"].Entity.DidntFinishMoveDidntAttack());
    }

    [Fact]
    public void AChargeTakesTheAnnouncedWayFromWhereverItBegins()
    {
        // B and C stand between 6/3, where the caster will be, and the announced tiles; D stands
        // beside the way. They would be the ones hit if the way were worked out anew.
        var scene = new Scene(
            ActiveAbilityType.HereWeCome, "range 3, minDmg 5, maxDmg 5, nrOfHits 2", "u 4/2, A 4/3, B 5/3, C 5/4, D 3/4",
            others: TriggeredAbilityType.HereWeCome_Attack);
        scene.Use("4/5");
        // Moves the caster off the line between the announcement and the charge. It still arrives
        // at 4/5, and only A, on the announced 4/3, is struck.
        scene.Battle.Move(scene["u"], 6, 3);
        Assert.Equal("u @4/5, A -10 Movement-2 Stunned:2", scene.Tell(scene.Battle.EndRound));
    }

    /// <summary>The marks of others who charge across the same tiles stay.</summary>
    [Fact]
    public void NobodyIsWarnedOfAChargeWhoseAttackerIsDead()
    {
        var scene = new Scene(
            ActiveAbilityType.HereWeCome, "range 3, minDmg 5, maxDmg 5, nrOfHits 2", "u 4/2, b 4/6, A 8/8", others: TriggeredAbilityType.HereWeCome_Attack);
        // The board gives the ability to u alone, so b has to receive it here before it can charge
        // too.
        scene["b"].Entity.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.HereWeCome, new(1));
        scene.Use("4/5");
        // Comes from the other side, from 4/6 to 4/3, and so covers the same three tiles as the
        // charge from 4/2 to 4/5.
        scene.Battle.Use(scene["b"], ActiveAbilityType.HereWeCome, scene.At("4/3"));
        // The hit of 1000 is far above the caster's health. The marks seen next can only belong to
        // b, so clearing must go by attacker and not by tile.
        scene.Battle.Strike(scene["A"], scene["u"], 1000);
        Assert.Equal("4/3 4/4 4/5", Marked());
        scene.Battle.Strike(scene["A"], scene["b"], 1000);
        Assert.Equal("", Marked());

        // Marks are counted even while they are not active, since one that is merely switched off
        // would still be left on the tile.
        string Marked() => string.Join(" ", new[] { "4/3", "4/4", "4/5" }.Where(tile => scene.At(tile).HasEffect(scene.Battle.State, EffectType.HereWeCome_PendingTarget, onlyActive: false)));
    }

    [Fact]
    public void AChargeStaysBackWhenTheGroundAtItsEndIsGone()
    {
        var scene = new Scene(
            ActiveAbilityType.HereWeCome, "range 3, minDmg 5, maxDmg 5, nrOfHits 2", "u 4/2, A 4/3", others: TriggeredAbilityType.HereWeCome_Attack);
        scene.Use("4/5");
        // The ground is taken away after the announcement; a blocked tile could not serve as the
        // end of a charge that is yet to be chosen.
        scene.At("4/5").GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
        // The attack still strikes A on the way, but u is missing from the text because it has not
        // moved.
        Assert.Equal("A -10 Movement-2 Stunned:2", scene.Tell(scene.Battle.EndRound));
        // The end tile must not stay reserved for somebody who never arrives, or it would be kept
        // from others.
        Assert.False(scene.At("4/5").IsTileReserved());
    }

    [Fact]
    public void WhatGoesUnderGroundComesUpWhereItSaid()
    {
        var scene = new Scene(ActiveAbilityType.TunnelingHorror, "", "A 4/6, B 2/3");
        // Coming up is a separate ability, which the caster needs in addition to the one the scene
        // gives it.
        scene["u"].Entity.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.TunnelingHorror_Appear, new(1));
        // An empty place after "@" means that the caster is off the board. What remains is the
        // pending effect on the aimed tile.
        Assert.Equal("u @, 1 TunnelingHorror_PendingSummon", scene.Use("2/2"));
        // The second ability is aimed at the caster itself, so the place 2/2 can only come from
        // the first use. B on the adjacent 2/3 loses 10, and A, farther away, nothing.
        Assert.Equal("u @2/2, B -10", scene.Tell(() => scene.Battle.Use(scene["u"], ActiveAbilityType.TunnelingHorror_Appear, scene["u"])));
        // The mark has to go once the caster is up, or the tile would go on announcing an arrival.
        Assert.Empty(scene.At("2/2").GetOwnedEffects(scene.Battle.State));
    }

    [Fact]
    public void StancesChangeOnceATurn()
    {
        // Level 2 picks 4 from "3 4". The first stance is set by a triggered ability, which
        // therefore needs the same configuration.
        var scene = new Scene(ActiveAbilityType.PraxillaImperatives, "extraArmor 3 4", "A 4/5", 2, TriggeredAbilityType.PraxillaImperatives_SetStart);
        // Start has to run first, since it is what brings the caster into its opening stance.
        Assert.True(scene.Start()["u"].Has(EffectType.ProtectorImperative));
        // Leaving the protecting stance takes away the 4 armor that it gave, so the change is told
        // as a loss although nobody attacked.
        Assert.Equal("u FixedArmor-4 ConquerorImperative", scene.Use("u"));
        scene.Battle.EndRound();
        // After the end of the round the same ability leads back, and the armor returns by the
        // same 4, so changing to and fro adds nothing up.
        Assert.Equal("u FixedArmor+4 ProtectorImperative", scene.Use("u"));
    }
}
