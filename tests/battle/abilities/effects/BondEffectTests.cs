/*
 * Covers effects that link a unit to another unit, to a tile or to a later turn, and asks above
 * all what becomes of them when one end dies, moves or is used up. The tests take the battle and
 * helpers such as Configure, AddEffect and Hit from AbilityBench. Numbers are configured and units
 * placed first, then the effect is added, often bonded to its source, and then a strike, a move or
 * the end of a turn sets it off. Turns have to end in order, You before Foe, because several
 * effects wait for the caster's next turn.
 */
namespace KalnBattle.Tests;

/// <summary>What ties units to each other, to tiles and to the next turn.</summary>
public class BondEffectTests : AbilityBench
{
    /// <summary>
    /// A bond does not settle the matter: the first two are bonded and still end with the attacker,
    /// the next five are bonded and stay. HeavyRailRifle_PendingTarget has no bond and ends as
    /// well.
    /// </summary>
    [Theory]
    [InlineData(EffectType.HereWeCome_PendingAttack, true, false)]
    [InlineData(EffectType.OverwhelmingWrath_PendingAttack, true, false)]
    [InlineData(EffectType.AnnihilatorBeam_PendingAttack, true, true)]
    [InlineData(EffectType.TargetingProtocols_PendingAttack, true, true)]
    [InlineData(EffectType.ValkyrieStrike_Effect, true, true)]
    [InlineData(EffectType.TunnelingHorror_PendingSummon, true, true)]
    [InlineData(EffectType.CallGnawerSwarms_PendingSummon, true, true)]
    [InlineData(EffectType.HeavyRailRifle_PendingTarget, false, false)]
    public void SomeAnnouncementsOutliveTheAttacker(EffectType announcement, bool isBond, bool outlives)
    {
        var attacker = Battle.Add(Battle.You, 4, 4);
        var target = Battle.Add(Battle.Foe, 4, 7);
        // Nine turns are far more than the test plays, so an effect that is gone did not simply
        // run out.
        AddEffect(announcement, attacker, target, bondedTo: isBond ? attacker : null, turns: 9);
        // Twice the attacker's health, so it surely dies.
        Battle.Strike(target, attacker, 200);
        Assert.Equal(outlives, target.Has(announcement));
    }

    [Fact]
    public void ADeadAttackersBeamStrikesAllTheSame()
    {
        Configure(ActiveAbilityType.AnnihilatorBeam, "minDmg 7, maxDmg 7, nrOfHits 2");
        var attacker = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.AnnihilatorBeam));
        // Another friend keeps the side in the battle once the attacker is dead.
        Battle.Add(Battle.You, 0, 0);
        var target = Battle.Add(Battle.Foe, 4, 7);
        // The effect lies on the tile and not on the enemy who stands there.
        AddEffect(EffectType.AnnihilatorBeam_PendingAttack, attacker, Battle.Tile(4, 7), bondedTo: attacker);
        Battle.Strike(target, attacker, 200);
        Battle.EndTurn(Battle.You);
        // The end of the attacker's own turn does not set off the beam. It comes after the enemy's
        // turn and takes 2 x 7 = 14.
        Assert.Equal(100, target.Health);
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(86, target.Health);
        // A further round must change nothing, for the beam strikes once.
        Battle.EndRound();
        Assert.Equal(86, target.Health);
    }

    /// <summary>
    /// The better ability changes who comes, an occupied tile keeps everyone away, and the
    /// summoner's death makes no difference.
    /// </summary>
    [Theory]
    [InlineData(false, false, false, "Small")]
    [InlineData(true, false, false, "Large")]
    [InlineData(false, true, false, null)]
    [InlineData(false, false, true, "Small")]
    public void ReinforcementsArriveInTheNextTurnWhereTheTileIsFree(bool hasBetter, bool isTaken, bool isSummonerDead, string? arrival)
    {
        Configure(ActiveAbilityType.CallGnawerSwarms, "unitId Small");
        Configure(ActiveAbilityType.CallGnawerSwarms3, "unitId Large");
        Battle.Define("Small").Define("Large");
        // The effect added below is the same in each row. Whether Large comes instead of Small
        // depends on the summoner having the other ability too.
        var summoner = Battle.Add(
            Battle.You, 4, 4, hasBetter ? With(ActiveAbilityType.CallGnawerSwarms, ActiveAbilityType.CallGnawerSwarms3) : With(ActiveAbilityType.CallGnawerSwarms));
        var enemy = Battle.Add(Battle.Foe, 4, 8);
        Battle.Add(Battle.You, 0, 0);
        AddEffect(EffectType.CallGnawerSwarms_PendingSummon, summoner, Battle.Tile(4, 6), bondedTo: summoner);
        if (isSummonerDead) Battle.Strike(enemy, summoner, 200);
        Battle.EndTurn(Battle.You);
        // The enemy steps onto the tile in its own turn, after the announcement and before the
        // arrival.
        if (isTaken) Battle.Move(enemy, 4, 6);
        Battle.EndTurn(Battle.Foe);
        var arrived = Battle.State.GetPool(EntityPool.AllUnits).Select(unit => unit.GetUnitId().ToString()).Where(id => id is "Small" or "Large");
        // SingleOrDefault gives null when nobody came and throws when more than one did, so a
        // double arrival fails too.
        Assert.Equal(arrival, arrived.SingleOrDefault());
        // The announcement is used up even when the tile was taken. With onlyActive off, one that
        // merely lies dormant would be found as well.
        Assert.False(Battle.Tile(4, 6).HasEffect(Battle.State, EffectType.CallGnawerSwarms_PendingSummon, onlyActive: false));
    }

    [Fact]
    public void APossessedUnitReturnsWhenItsMasterDies()
    {
        var master = Battle.Add(Battle.You, 4, 4);
        var unit = Battle.Add(Battle.Foe, 4, 6);
        var friend = Battle.Add(Battle.Foe, 4, 8);
        AddEffect(EffectType.AttemptedPossession_Possessed, master, unit, bondedTo: master);
        Assert.Equal(Battle.You.ToString(), unit.Entity.GetCurrentPlayerId(Battle.State).ToString());
        // The killer is another enemy, so the possessed unit has no part in its master's death.
        Battle.Strike(friend, master, 200);
        Assert.Equal(Battle.Foe.ToString(), unit.Entity.GetCurrentPlayerId(Battle.State).ToString());
    }

    [Fact]
    public void AHolyDuelFavoursItsMasterUntilTheyPart()
    {
        Configure(ActiveAbilityType.HolyDuel, "extraDmg 5, dmgReduction 3");
        var challenged = Battle.Add(Battle.Foe, 4, 5);
        var master = Battle.Add(Battle.You, 4, 4);
        AddEffect(EffectType.HolyDuel_Taunt, master, challenged, bondedTo: master);
        // The bond works both ways: each may attack nobody but the other.
        Assert.Equal((master.Id, challenged.Id), (challenged.Entity.GetOnlyTargets().Single(), master.Entity.GetOnlyTargets().Single()));
        Hit(master, challenged);
        Hit(challenged, master);
        // Unlike Duel_Taunt, this one favours its owner: the master deals 10 + 5 = 15 and takes 10
        // - 3 = 7.
        Assert.Equal((100 - 15, 100 - 7), (challenged.Health, master.Health));

        // Being pushed from 4/4 to 4/2 parts the two, and without knockback damage nothing but the
        // distance can have ended the duel.
        Battle.Run(DSL.DisplaceUnit(DSL.Owner, DSL.Owner, DSL.Get(Battle.Tile(4, 2)), knockbackDamage: false), master);
        Assert.Empty(challenged.Entity.GetOnlyTargets());
        Assert.False(master.Has(EffectType.HolyDuel_ExtraDmg) || master.Has(EffectType.HolyDuel_DmgReduction));
    }

    [Fact]
    public void WhatTheDeadCannotSufferTheNextOneDoes()
    {
        var attacker = Battle.Add(Battle.You, 4, 4);
        var (first, next) = (Battle.Add(Battle.Foe, 4, 5), Battle.Add(Battle.Foe, 4, 7));
        AddEffect(EffectType.HazeOfCorruption_DamageTransfer, first, next, bondedTo: attacker);
        // Three hits of 60 make 180. The first unit can suffer 100 of them, and the other 80 pass
        // to the next, which is left with 20.
        Hit(attacker, first, damage: 60, hits: 3);
        Assert.False(first.IsAlive);
        Assert.Equal(20, next.Health);
        // The transfer happens once and is then gone.
        Assert.False(next.Has(EffectType.HazeOfCorruption_DamageTransfer));
    }

    [Fact]
    public void TheDeathOfAnIllusionHurtsItsMaster()
    {
        Configure(TriggeredAbilityType.IllusionsOfZavrith, "hp 20 30");
        var master = Battle.Add(Battle.You, 4, 4);
        var illusion = Battle.Add(Battle.You, 4, 6);
        var enemy = Battle.Add(Battle.Foe, 4, 8);
        // At level 2 the second number of "hp 20 30" counts, so the master loses 30, however hard
        // the illusion itself was struck.
        AddEffect(EffectType.IllusionsOfZavrith_SourceTakeDamage, master, illusion, level: 2, bondedTo: master);
        Battle.Strike(enemy, illusion, 200);
        Assert.Equal(70, master.Health);
    }

    [Fact]
    public void AParasiteGrowsOnPsychicAttacksUpToALimit()
    {
        Configure(TriggeredAbilityType.Neuroparasite, "extraDmg 5, buffMaxLevel 3");
        var attacker = Battle.Add(Battle.You, 4, 4);
        // With so much health the victim outlives the five hits, which take 95 in all.
        var victim = Battle.Add(Battle.Foe, 4, 5, unit => unit.Health = 1000);
        AddEffect(EffectType.Neuroparasite, attacker, victim, bondedTo: attacker);
        // This ordinary hit gains nothing and does not feed the parasite: otherwise the first
        // psychic hit below would deal more than 15.
        Hit(attacker, victim);
        Assert.Equal(1000 - 10, victim.Health);
        // Each psychic hit adds 5 for each level reached: 10 + 5, 10 + 10, 10 + 15, and then 25
        // again, as buffMaxLevel is 3. The damage is measured hit by hit, since the sum would not
        // show where growth stops.
        int[] damage = [.. Enumerable.Range(0, 4).Select(_ =>
        {
            var before = victim.Health;
            Hit(attacker, victim, profile: DamageProfileType.Psychic);
            return before - victim.Health;
        })];
        Assert.Equal([15, 20, 25, 25], damage);
    }

    [Fact]
    public void SteppingOnAnIllusionEndsIt()
    {
        Configure(TriggeredAbilityType.Phantasm, "dmgReductionPct 50, hp 11, range 3");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Phantasm));
        var enemy = Battle.Add(Battle.Foe, 4, 6);
        AddEffect(EffectType.Phantasm, unit, Battle.Tile(4, 5), bondedTo: unit);
        Hit(enemy, unit);
        // While the illusion stands, half of the 10 damage is held off.
        Assert.Equal(95, unit.Health);
        Battle.Move(enemy, 4, 5);
        // The enemy walks onto the illusion's tile, and this costs the unit the 11 given as hp.
        Assert.Equal(95 - 11, unit.Health);
        Hit(enemy, unit);
        // The full 10 damage shows that the protection has gone with the illusion.
        Assert.Equal(84 - 10, unit.Health);
    }

    /// <summary>
    /// TimeFlux brings the unit back with the 30 health configured below, the other ghost with all
    /// 100. The last two rows are the refusals: a unit that has returned before, and a tile that is
    /// taken.
    /// </summary>
    [Theory]
    [InlineData(EffectType.TimeFlux_Revive, 0, true, 30)]
    [InlineData(EffectType.EchoesFromTheVoid_Revive, 0, true, 100)]
    [InlineData(EffectType.TimeFlux_Revive, 1, true, 0)]
    [InlineData(EffectType.TimeFlux_Revive, 0, false, 0)]
    public void AGhostBringsAUnitBackOnceWhereTheTileIsFree(EffectType ghost, int returnedBefore, bool isFree, int health)
    {
        Configure(TriggeredAbilityType.TimeFlux, "hp 30");
        var unit = Battle.Add(Battle.You, 4, 4);
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        if (!isFree) Battle.Add(Battle.You, 4, 1);
        AddEffect(ghost, unit, Battle.Tile(4, 1));
        // This effect is the mark of an earlier return, so the test need not play a first death.
        if (returnedBefore > 0) AddEffect(EffectType.TimeFlux_Revive_Done, unit, unit);
        Battle.Strike(enemy, unit, 100);
        Assert.Equal(health, unit.Health);
        // A unit that came back must stand on the ghost's tile, not where it fell. One that stays
        // dead is not asked for its place.
        if (health > 0) Assert.Equal(Battle.Tile(4, 1).TileToPosition().ToString(), unit.Place);
    }

    /// <summary>
    /// A strike of 300 goes 200 beyond the friend's health, more than the 100 % allowed below, and
    /// nobody can save it then. Two tiles are too far for the healer, and the tainted one helps
    /// none but a friend with the Chaos trait.
    /// </summary>
    [Theory]
    [InlineData(EffectType.Medivark_Revive, null, 100, 1, 25)]
    [InlineData(EffectType.Medivark_Revive, null, 300, 1, 0)]
    [InlineData(EffectType.Medivark_Revive, null, 100, 2, 0)]
    [InlineData(EffectType.TaintedMedivark_Revive, UnitTrait.Chaos, 100, 1, 25)]
    [InlineData(EffectType.TaintedMedivark_Revive, null, 100, 1, 0)]
    public void HealersSaveFriendsBesideThem(EffectType effect, UnitTrait? trait, int damage, int distance, int health)
    {
        // A chance of 100 takes luck out of the rescue.
        Configure(TriggeredAbilityType.Medivark, "chance 100, hp 25");
        Configure(TriggeredAbilityType.TaintedMedivark, "chance 100, hp 25");
        var healer = Battle.Add(Battle.You, 4, 4);
        (Battle.Configuration.Damage.AllowOverkill, Battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);
        // The friend stands in row 3 or 2, one or two away from the healer. Without a trait the
        // setup does nothing.
        var friend = Battle.Add(Battle.You, 4, 4 - distance, trait is { } needed ? With(needed) : _ => { });
        var enemy = Battle.Add(Battle.Foe, 4, 8);
        AddEffect(effect, healer, healer, turns: 9);
        // The friend falls in the enemy's turn, so the rescue has to work outside the healer's
        // own.
        Battle.EndTurn(Battle.You);
        Battle.Strike(enemy, friend, damage);
        Assert.Equal(health, friend.Health);
    }

    [Theory]
    [InlineData(1, 60)]
    [InlineData(2, 70)]
    public void LifeIsStolenOnceForEachLevel(int level, int health)
    {
        Configure(TriggeredAbilityType.EnhancementLifeSteal, "hpPct 50");
        var unit = Battle.Add(Battle.You, 4, 4);
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        // The wound makes room for the healing: 50 % of 20 damage is 10, so 50 becomes 60 at level
        // 1 and 70 at level 2.
        Battle.Strike(enemy, unit, 50);
        Battle.Run(
            DSL.AddEffect(EffectType.EnhancementLifeSteal_Effect, null, DSL.Owner, DSL.Owner, new AddEffectBehaviourOptions { StartLevel = DSL.Direct(level) }),
            unit);
        Hit(unit, enemy, damage: 20);
        Assert.Equal(health, unit.Health);
        Hit(enemy, unit, damage: 20);
        // Being struck steals nothing; the unit just loses the 20.
        Assert.Equal(health - 20, unit.Health);
    }

    [Fact]
    public void CirclesOfFireShrinkFromTurnToTurnWhileTheirCasterLives()
    {
        Configure(ActiveAbilityType.ZavrithsFirestorm, "range 1, range_2 4, extraHits 1, nrOfHits 1, minDmg 5, maxDmg 5");
        var caster = Battle.Add(Battle.You, 0, 1);
        // The four enemies stand 3, 4, 5 and 6 tiles from the caster, in a straight line.
        Piece[] enemies = [.. Enumerable.Range(4, 4).Select(row => Battle.Add(Battle.Foe, 0, row))];
        var friend = Battle.Add(Battle.You, 1, 5);
        AddEffect(EffectType.ZavrithsFirestormFirstCircle, caster, Battle.Tile(0, 1), turns: 4);
        // The fire moves inwards by one tile each round and weakens: 3 hits of 5 at distance 5,
        // then 2 at distance 4, then 1 at distance 3. The fourth round does nothing, and the enemy
        // at distance 6 is never reached.
        int[][] healthByRound = [[100, 100, 85, 100], [100, 90, 85, 100], [95, 90, 85, 100], [95, 90, 85, 100]];
        foreach (var health in healthByRound)
        {
            Battle.EndRound();
            Assert.Equal(health, enemies.Select(enemy => enemy.Health));
        }
        // The friend stands beside the enemies' column and must come away unharmed.
        Assert.Equal(100, friend.Health);

        AddEffect(EffectType.ZavrithsFirestormFirstCircle, caster, Battle.Tile(0, 1), turns: 4);
        Battle.Strike(enemies[0], caster, 100);
        Battle.EndRound();
        // With the caster dead, a new storm leaves the enemies at the health of the last round.
        Assert.Equal(healthByRound[^1], enemies.Select(enemy => enemy.Health));
    }

    [Fact]
    public void NobodyCanAimAtAUnitThatHasJustCome()
    {
        var unit = Battle.Add(Battle.You, 4, 4);
        Battle.Start();
        Battle.State.StartPhase(PhaseType.ActiveAbility);
        // The effect is added within an open phase, because the end of that phase is what should
        // lift it.
        Battle.Runner.OperationProcessor.AddEffect(
            unit.Entity, unit.Entity, AddEffectBehaviour.DefaultEffectBuilder(default), EffectType.JustSummoned);
        Assert.False(unit.Entity.IsTargetable());
        Battle.State.EndPhase(PhaseType.ActiveAbility);
        Settle();
        Assert.True(unit.Entity.IsTargetable());
    }
}
