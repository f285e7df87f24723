/*
 * Checks support abilities by comparing pieces before and after use: stat bonuses and their
 * duration, healing, abilities given back, commands to other units, revival and stances. Most
 * pieces come from AddFriend, which puts them on the caster's side as Skorrani. A test configures
 * the numbers, brings the pieces into the needed state by wounding, killing or spending an
 * ability, and then uses the ability under test. That order matters, since the expected figures
 * are counted from 100 health and 10 damage, or from the 50 health left after a blow.
 */
namespace KalnBattle.Tests;

/// <summary>What active abilities do for the caster and its friends, and for how long.</summary>
public class ActiveSupportTests : AbilityBench
{
    /// <param name="numbers">At two levels.</param>
    /// <param name="stat">What changes, by the amounts given: that of the caster, of a friend next to it, and of one far away.</param>
    /// <param name="rounds">How long it lasts.</param>
    [Theory]
    [InlineData(ActiveAbilityType.Catalyst, "extraArmor 5 8, blockChance 20, blockDmg 3 4, factionId Skorrani", StatType.FixedArmor, "0 5 5", "0 8 8", 1)]
    [InlineData(ActiveAbilityType.Catalyst, "extraArmor 5 8, blockChance 20, blockDmg 3 4, factionId Skorrani", StatType.BlockChance, "0 20 20", "0 20 20", 1)]
    [InlineData(ActiveAbilityType.Catalyst, "extraArmor 5 8, blockChance 20, blockDmg 3 4, factionId Vessikors", StatType.BlockDamage, "0 0 0", "0 0 0", 0)]
    [InlineData(ActiveAbilityType.CrusadeOfWrath, "extraDmg 5 8, extraPierceRatio 2 3, range 2", StatType.Attack, "0 5 0", "0 8 0", 2)]
    [InlineData(ActiveAbilityType.CrusadeOfWrath, "extraDmg 5 8, extraPierceRatio 2 3, range 2", StatType.ExtraPierceMelee, "0 2 0", "0 3 0", 2)]
    [InlineData(ActiveAbilityType.MightOfHeroes, "extraDmg 5 8, extraArmor 3 4, extraHit 1, range 2", StatType.Attack, "0 5 0", "0 8 0", 1)]
    [InlineData(ActiveAbilityType.MightOfHeroes, "extraDmg 5 8, extraArmor 3 4, extraHit 1, range 2", StatType.FixedArmor, "0 3 0", "0 4 0", 1)]
    [InlineData(ActiveAbilityType.MightOfHeroes, "extraDmg 5 8, extraArmor 3 4, extraHit 1, range 2", StatType.ExtraHits, "0 1 0", "0 1 0", 1)]
    [InlineData(ActiveAbilityType.ShroudPsalm, "extraArmor 5 8, nrOfTargets 3, effectLevel 1", StatType.FixedArmor, "0 5 5", "0 8 8", 1)]
    public void Strengthen(ActiveAbilityType ability, string numbers, StatType stat, string first, string second, int rounds)
    {
        // The first level runs in an instance of its own, because Use places its pieces on fixed
        // tiles and needs a fresh battle. The second level can then use the battle of this
        // instance. For CrusadeOfWrath with extraDmg 5 8 and range 2, the friend one tile away
        // gains 5, then 8, while the one four tiles away gains 0.
        Assert.Equal(first, new ActiveSupportTests().Use(ability, numbers, stat, 1, rounds));
        Assert.Equal(second, Use(ability, numbers, stat, 2, rounds));
    }

    /// <summary>
    /// Returns what the caster, the near friend and the far friend gained, in that order, as text
    /// such as "0 5 0". It also checks that the gain holds for the given number of rounds and then
    /// vanishes.
    /// </summary>
    private string Use(ActiveAbilityType ability, string numbers, StatType stat, int level, int rounds)
    {
        Configure(ability, numbers);
        Piece[] units = [AddFriend(4, 4, ability, level), AddFriend(4, 5), AddFriend(4, 8)];
        Battle.Add(Battle.Foe, 0, 0);
        Battle.Start();
        // Taken after Start, so that anything the start of the battle changes isn't counted as a
        // gain.
        int[] before = [.. units.Select(unit => unit.Stat(stat))];
        // MightOfHeroes is aimed at the near friend, the others at the caster.
        Battle.Use(units[0], ability, ability == ActiveAbilityType.MightOfHeroes ? units[1] : units[0]);
        var gained = Differences();
        // With 2 rounds the gain is compared before the first and before the second EndRound, and
        // must be gone after the second. With 0 rounds nothing is ended, and the caller's
        // comparison with "0 0 0" is what counts.
        for (int i = 0; i < rounds; i++)
        {
            Assert.Equal(gained, Differences());
            Battle.EndRound();
        }
        if (rounds > 0) Assert.Equal("0 0 0", Differences());
        return gained;

        string Differences() => string.Join(' ', units.Select((unit, i) => unit.Stat(stat) - before[i]));
    }

    /// <summary>
    /// The faction decides whether Catalyst's factionId matches: Skorrani rows gain, the Vessikors
    /// row doesn't. Without an ability the piece is a plain friend, and the level then has nothing
    /// to act on.
    /// </summary>
    private Piece AddFriend(int column, int row, ActiveAbilityType ability = ActiveAbilityType.None, int level = 1, params UnitTrait[] traits) =>
        Battle.Add(Battle.You, column, row, unit =>
        {
            unit.Faction = nameof(UnitFaction.Skorrani);
            if (ability != ActiveAbilityType.None) unit.ActiveAbilities.Add(ability);
            unit.ActiveAbilityLevel = new(level);
            unit.Traits.AddRange(traits);
        });

    /// <param name="traits">Of a wounded friend.</param>
    /// <param name="healed">By how much, and the caster itself.</param>
    [Theory]
    [InlineData(ActiveAbilityType.CombatRestoratives, "hpToHeal 5, hpToHeal_2 8", new UnitTrait[0], "5 5")]
    [InlineData(ActiveAbilityType.CombatRestoratives, "hpToHeal 5, hpToHeal_2 8", new[] { UnitTrait.Dominion }, "8 5")]
    [InlineData(ActiveAbilityType.DefendTheDivineWork, "hpToRepair 5, maxDmg 1, dmgPct 1", new[] { UnitTrait.Mechanical }, "5 0")]
    [InlineData(ActiveAbilityType.MomentShackle, "hpToHeal 5, nrOfRounds 1, blockChance 1, blockDmg 1", new UnitTrait[0], "0 5")]
    [InlineData(ActiveAbilityType.RevitalizingMalignancy, "hpToHeal 5, hpToHeal_2 3", new UnitTrait[0], "5 5")]
    [InlineData(ActiveAbilityType.RevitalizingMalignancy, "hpToHeal 5, hpToHeal_2 3", new[] { UnitTrait.Chaos }, "8 5")]
    [InlineData(ActiveAbilityType.RevitalizingMalignancy, "hpToHeal 5, hpToHeal_2 3", new[] { UnitTrait.Dominion }, "0 5")]
    [InlineData(ActiveAbilityType.RitesOfRestoration, "hpToHeal 5, hp 1, nrOfHeroes 1, nrOfSummons 1", new UnitTrait[0], "5 5")]
    public void Heal(ActiveAbilityType ability, string numbers, UnitTrait[] traits, string healed)
    {
        Configure(ability, numbers);
        Configure(TriggeredAbilityType.GalvanicField, numbers);
        Piece healer = AddFriend(4, 4, ability), friend = AddFriend(4, 5, traits: traits), enemy = Battle.Add(Battle.Foe, 0, 0);
        // Both drop from 100 to 50 before the healing, which leaves room below the maximum and
        // makes "health - 50" the amount healed. For RevitalizingMalignancy a Chaos friend gets 5
        // + 3 = 8, while for CombatRestoratives the 8 of a Dominion friend replaces the 5.
        Battle.Strike(enemy, healer, 50);
        Battle.Strike(enemy, friend, 50);
        Battle.Use(healer, ability, healer);
        Assert.Equal(healed, $"{friend.Health - 50} {healer.Health - 50}");
    }

    /// <summary>
    /// Covers both outcomes: a friend with a spent ability gets the ability back and 5 health, one
    /// without an ability gets 20 health instead.
    /// </summary>
    [Fact]
    public void InspirationLetsAFriendUseItsAbilityAgain()
    {
        Configure(ActiveAbilityType.InspiredToGreatness, "hpToHeal 5, hpToHeal_2 20");
        Configure(ActiveAbilityType.WarConstruct, "range 1");
        Piece unit = AddFriend(4, 4, ActiveAbilityType.InspiredToGreatness), spent = AddFriend(4, 5, ActiveAbilityType.WarConstruct, 3), fresh = AddFriend(4, 3);
        var enemy = Battle.Add(Battle.Foe, 0, 0);
        Battle.Strike(enemy, spent, 50);
        Battle.Strike(enemy, fresh, 50);
        Battle.Use(spent, ActiveAbilityType.WarConstruct, spent);
        // Makes sure the ability really was spent, or the later check that it is available would
        // prove nothing.
        Assert.True(spent.Entity.UsedUpActiveAbility());
        Battle.Use(unit, ActiveAbilityType.InspiredToGreatness, spent);
        // The friend was set up with level 3, yet the ability comes back at level 1.
        Assert.Equal((55, 1), (spent.Health, spent.Entity.GetAbilityState(ActiveAbilityType.WarConstruct)!.Value.Level.GetValue()));
        Assert.False(spent.Entity.UsedUpActiveAbility());
        Battle.EndRound();
        Battle.Use(unit, ActiveAbilityType.InspiredToGreatness, fresh);
        Assert.Equal(70, fresh.Health);
    }

    /// <summary>Nothing else changes for a friend who is unhurt.</summary>
    [Fact]
    public void AnAbilityThatIsGivenBackIsForetold()
    {
        Configure(ActiveAbilityType.Rejuvenation, "hpToHeal_1 5, hpToHeal_2 20");
        Configure(ActiveAbilityType.WarConstruct, "range 1");
        Piece unit = AddFriend(4, 4, ActiveAbilityType.Rejuvenation), spent = AddFriend(4, 5, ActiveAbilityType.WarConstruct);
        Battle.Add(Battle.Foe, 0, 0);
        Battle.Use(spent, ActiveAbilityType.WarConstruct, spent);
        // Rejuvenation is only predicted here, not used. The spent friend has full health, so
        // being marked as helped must come from the returned ability.
        Assert.Contains(new BattleForecast(Battle.Runner).Predict(unit.Entity, null, spent.Entity, ActiveAbilityType.Rejuvenation), it => it.Unit == spent.Id && it.IsHelped);
    }

    /// <summary>
    /// The first pass raises health and maximum to 100 + 20 and damage to 10 + 3. The blow leaves
    /// 115, and the second pass must restore 120 without stacking the bonus to 140 and 16.
    /// </summary>
    [Fact]
    public void TheFirstTreatmentLasts()
    {
        Configure(TriggeredAbilityType.TwistedScience, "hp 20, extraDmg 3");
        var healer = AddFriend(4, 4, ActiveAbilityType.Heal_TwistedScience);
        healer = Battle.Add(Battle.You, 3, 4, unit =>
        {
            unit.ActiveAbilities.Add(ActiveAbilityType.Heal_TwistedScience);
            unit.PassiveAbilities.Add(TriggeredAbilityType.TwistedScience);
        });
        var friend = Battle.Add(Battle.You, 3, 3, Of(UnitFaction.Vessikors));
        for (int i = 0; i < 2; i++)
        {
            Battle.Use(healer, ActiveAbilityType.Heal_TwistedScience, friend);
            Assert.Equal((120, 120, 13), (friend.Health, friend.MaxHealth, friend.Damage));
            // The attacker's column follows the pass, so the second one doesn't land on the tile
            // of the first.
            Battle.Strike(Battle.Add("Unit1", Battle.Foe, i, 8), friend, 5);
        }
    }

    /// <summary>
    /// One fallen hero changes nothing for the caster; two bring 30 health and 5 damage, and the
    /// adjacent enemy takes a blow of 15, ending at 85. The halved damage for the friend doesn't
    /// depend on the fallen: 10 becomes 5 in both rows.
    /// </summary>
    [Theory]
    [InlineData(1, 100, 10)]
    [InlineData(2, 130, 15)]
    public void UnbrokenByTheDeathOfHeroes(int fallen, int health, int damage)
    {
        Configure(ActiveAbilityType.UnbreakableDuty, "dmgReductionPct 50, extraHp 30, extraDmg 5, range 2");
        var unit = AddFriend(4, 4, ActiveAbilityType.UnbreakableDuty);
        Piece friend = AddFriend(4, 5), enemy = Battle.Add(Battle.Foe, 4, 3);
        Piece[] heroes = [.. Enumerable.Range(0, fallen).Select(i => AddFriend(i, 8, traits: [UnitTrait.Dominion, UnitTrait.Hero]))];
        foreach (var hero in heroes) Battle.Apply(new KillUnitMessage(hero.Id, 100));
        Battle.Use(unit, ActiveAbilityType.UnbreakableDuty, unit);
        Assert.Equal((health, damage, fallen < 2 ? 100 : 85), (unit.Health, unit.Damage, enemy.Health));
        Hit(enemy, friend);
        Assert.Equal(95, friend.Health);
    }

    [Fact]
    public void SoldiersActAtOnceAsStrongAsTheirLeaderSays()
    {
        Configure(ActiveAbilityType.AdaptiveStrategy, "minDmg 7, maxDmg 7");
        Battle.Define("Soldier");
        Piece leader = AddFriend(4, 4, ActiveAbilityType.AdaptiveStrategy), hero = AddFriend(4, 3), enemy = Battle.Add(Battle.Foe, 3, 4);
        // Spawned with the leader as owner instead of placed by AddFriend, and next to the enemy
        // at 3/4 so that it can strike at once.
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(3, 5)), "Soldier", default), leader);
        Battle.Use(leader, ActiveAbilityType.AdaptiveStrategy, leader);
        // A loss of exactly 7 means a single blow at the commanded strength. That strength holds
        // for the blow alone, so Attack is back at 10.
        Assert.Equal((93, 10), (enemy.Health, Battle.Tile(3, 5).GetUnit(Battle.State)?.GetStat(StatType.Attack, StatPart.Current) ?? 10));
        Assert.False(hero.Entity.HasFlag(UnitFlag.ActiveAbilityUsed) || hero.Entity.HasFlag(UnitFlag.TurnFinished));
    }

    /// <summary>
    /// The spawned sergeants have the same ability as the leader, so one command could set off the
    /// next without end. The use has to return at all for the assertion to be reached; how much
    /// damage is done stays open.
    /// </summary>
    [Fact]
    public void LeadersWhoCommandEachOtherComeToAnEnd()
    {
        Configure(ActiveAbilityType.AdaptiveStrategy, "minDmg 7, maxDmg 7");
        Battle.Define("Sergeant", unit => unit.ActiveAbilities.Add(ActiveAbilityType.AdaptiveStrategy));
        Piece leader = AddFriend(4, 4, ActiveAbilityType.AdaptiveStrategy), enemy = Battle.Add(Battle.Foe, 4, 8);
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.AdjacentTiles(DSL.Owner), "Sergeant", default), leader);
        Battle.Use(leader, ActiveAbilityType.AdaptiveStrategy, leader);
        Assert.True(enemy.Health < 100);
    }

    /// <summary>Machines that have fallen, too, take nobody's place.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(6)]
    public void TheDeadReturnBesideTheirSaviour(int machines)
    {
        Configure(ActiveAbilityType.RitesOfRestoration, "hpToHeal 5, hp 30, nrOfHeroes 1, nrOfSummons 1");
        var unit = AddFriend(4, 4, ActiveAbilityType.RitesOfRestoration);
        var hero = AddFriend(0, 8, traits: [UnitTrait.Dominion, UnitTrait.Hero]);
        Battle.Add(Battle.Foe, 8, 0);
        // The ability has room for one hero. With six machines among the dead, picking one of them
        // would leave the expected hero dead, so both rows must end alike.
        Piece[] fallen = [hero, .. Enumerable.Range(1, machines).Select(i => AddFriend(i, 8, traits: [UnitTrait.Dominion, UnitTrait.Hero, UnitTrait.Mechanical]))];
        foreach (var one in fallen) Battle.Apply(new KillUnitMessage(one.Id, 100));
        Assert.False(hero.IsAlive);
        Battle.Use(unit, ActiveAbilityType.RitesOfRestoration, unit);
        // The revived hero has the 30 of hp, without hpToHeal on top, and stands beside the caster
        // instead of at 0/8 where it fell.
        Assert.Equal((true, 30), (hero.IsAlive, hero.Health));
        Assert.True(Battle.Runner.BattleQuery.AreEntitiesAdjacent(unit.Entity, hero.Entity));
    }

    [Fact]
    public void AStanceIsTakenInTurns()
    {
        var unit = AddFriend(4, 4, ActiveAbilityType.CorranditeGreatsword);
        Battle.Add(Battle.Foe, 4, 8);
        Configure(ActiveAbilityType.CorranditeGreatsword, "range 1");
        // Sweep comes first, then strike, then sweep again. Checking both effects on each pass
        // shows that the new stance removes the old one, and taking it doesn't end the unit's
        // turn.
        foreach (var isStrike in new[] { false, true, false })
        {
            Battle.Use(unit, ActiveAbilityType.CorranditeGreatsword, unit);
            Assert.Equal((isStrike, !isStrike), (HasEffect(EffectType.CorranditeGreatswordStrike), HasEffect(EffectType.CorranditeGreatswordSweep)));
            Assert.False(unit.Entity.HasFlag(UnitFlag.TurnFinished));
            Battle.EndRound();
        }

        // Counts an effect that is present but not active, since the question is which stance was
        // taken.
        bool HasEffect(EffectType effect) => unit.Entity.HasEffect(Battle.State, effect, onlyActive: false);
    }
}
