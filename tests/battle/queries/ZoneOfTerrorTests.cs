/*
 * Checks which tiles the enemies are said to strike in their next turn. FindReach builds a small
 * board for one ability and takes the special tiles straight from GetZoneOfTerror; other tests ask
 * battle.Runner.EnemyReach. There Find gives zones that name their unit, and can be told of a unit
 * about to leave or of a blow about to fall, while FindStrikes lists the enemies who could strike
 * a hero on a given tile. Configuration and the first pieces come before battle.Start(); effects,
 * messages and turns come after it.
 */
namespace KalnBattle.Tests;

/// <summary>What players are shown of the enemies' reach, so that they can keep out of it.</summary>
public class ZoneOfTerrorTests
{
    /// <summary>Nobody has to stand there yet for it to be known that they would be struck.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.TournamentCharge, "4/8")]
    [InlineData(ActiveAbilityType.UnstoppableMomentumReworked, "4/8")]
    [InlineData(ActiveAbilityType.Brem_StoopingFalcon, "4/4")]
    [InlineData(ActiveAbilityType.Kaln_StoopingFalcon, "4/5")]
    [InlineData(ActiveAbilityType.BarrelOfBrew, "4/4")]
    [InlineData(ActiveAbilityType.RammingSpeed, "4/3")]
    [InlineData(ActiveAbilityType.BlackRage, "4/4")]
    [InlineData(ActiveAbilityType.Hurrok, "4/4")]
    public void ChargesReachAsFarAsTheyRun(ActiveAbilityType ability, string farthest)
    {
        // The enemy starts at 4/0, walks 1 tile and has 2 extra steps. For BlackRage and Hurrok
        // that makes 3 steps and a blow at the next tile, hence 4/4. Contains sets no upper bound;
        // the next test does so for three of the abilities.
        var (_, reach) = FindReach(ability);
        Assert.Contains(farthest, reach.Select(tile => $"{tile.GetCoordinates().Column}/{tile.GetCoordinates().Row}"));
    }

    /// <summary>Who charges has not moved before, so the two ways do not add up.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.RammingSpeed, 3)]
    [InlineData(ActiveAbilityType.BlackRage, 4)]
    [InlineData(ActiveAbilityType.Hurrok, 4)]
    public void NobodyChargesFartherThanThat(ActiveAbilityType ability, int farthest)
    {
        var (battle, reach) = FindReach(ability);
        Assert.Equal(farthest, reach.Max(tile => battle.Runner.InternalBattleQuery.GetDistance(battle.Tile(4, 0), tile)));
    }

    /// <summary>Where it will strike a turn later is marked by then. Now it can only walk a tile and strike as everybody does.</summary>
    [Theory, InlineData(ActiveAbilityType.TunnelingHorror), InlineData(ActiveAbilityType.HereWeCome), InlineData(ActiveAbilityType.HeavyRailRifle)]
    public void WhoeverOnlyAnnouncesABlowReachesNobodyWithIt(ActiveAbilityType ability)
    {
        var (battle, reach) = FindReach(ability);
        // Assert.All also passes on an empty set, so the ability may add no tiles at all. The zone
        // below counts the ordinary blow as well: one step and one tile make 2, so 4/2 is reached
        // and 4/4 is not.
        Assert.All(reach, tile => Assert.InRange(battle.Runner.InternalBattleQuery.GetDistance(battle.Tile(4, 0), tile), 0, 1));
        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single();
        Assert.Equal([true, false], new[] { battle.Tile(4, 2), battle.Tile(4, 4) }.Select(zone.Reaches));
    }

    /// <summary>An enemy has one way through a wall, and one place from which it could strike.</summary>
    [Theory]
    [InlineData(Gap.Kept, false), InlineData(Gap.Left, true), InlineData(Gap.LeftByWhoeverHeldTheEnemy, true)]
    [InlineData(Gap.LeftByWhoeverWouldKillTheEnemy, true), InlineData(Gap.LeftThoughTheEnemyMayFall, true)]
    [InlineData(Gap.BehindIsAGuard, false), InlineData(Gap.BehindAGuardFalls, true), InlineData(Gap.BehindIsAFriendWhoMayGo, true), InlineData(Gap.AFriendTearsItsWeb, true)]
    [InlineData(Gap.FartherThanItWalks, false), InlineData(Gap.FartherButDrivenOn, true)]
    public void TheReachIsThatOfTheBoardAsItWillBe(Gap gap, bool isReached)
    {
        Battle battle = new();
        battle.Configuration.Tiles.Add(new("Wall", [], WalkableType.Blocking, []));
        // Row 4 is wall but for 4/4, so the hero at 4/6 can be struck only by an enemy who gets
        // through to 4/5.
        for (var column = 0; column < Battle.Size; column++)
            if (column != 4) battle.Configuration.Board.Tiles[column].Tile[4].TileId = "Wall";
        // From 4/2 it takes 3 steps to 4/5, which is as far as the enemy walks. From 4/1 it takes
        // 4, so it fails unless a friend grants it one more. At 4/3 it touches whoever stands in
        // the gap and, in one case, a hero at 4/2.
        var enemy = battle.Add(Battle.Foe, 4, gap switch { Gap.FartherThanItWalks or Gap.FartherButDrivenOn => 1, Gap.LeftByWhoeverHeldTheEnemy or Gap.LeftByWhoeverWouldKillTheEnemy or Gap.LeftThoughTheEnemyMayFall => 3, _ => 2 });
        battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Physical, new(DamageProfileType.Physical, 0, null));
        // 500 damage is far more than a plain unit has, so by the numbers the enemy could fall
        // before its turn. The expected reach still counts it as alive.
        battle.Configuration.Abilities.Add(TriggeredAbilityType.LivingLightning, AbilityBench.Numbers("minDmg 500, maxDmg 500, nrOfHits 1, damageProfile Physical"));
        if (gap == Gap.LeftThoughTheEnemyMayFall) battle.Add(Battle.You, 4, 2, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.LivingLightning));
        battle.Configuration.Abilities.Add(ActiveAbilityType.DaGreatHurrok, AbilityBench.Numbers("extraMovement 1, cooldownTurns 0"));
        if (gap == Gap.FartherButDrivenOn) battle.Add(Battle.Foe, 8, 0, unit => unit.ActiveAbilities = [ActiveAbilityType.DaGreatHurrok]);
        var hero = battle.Add(Battle.You, 4, 6);
        battle.Configuration.Abilities.Add(TriggeredAbilityType.SpiderWebDefenseBonus, AbilityBench.Numbers("DefenseBonus 0"));
        // The last arm covers both guard cases: a Stationary friend of the enemy on 4/5, the only
        // place to strike from. Without that trait he may go away first, so his tile counts as
        // free. A new Gap value lands in that arm too, and starts the enemy at 4/2, unless it is
        // named in both switches.
        var inTheWay = gap switch
        {
            Gap.AFriendTearsItsWeb => battle.Add(Battle.Foe, 4, 4),
            Gap.LeftByWhoeverWouldKillTheEnemy => battle.Add(Battle.You, 4, 4, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.LivingLightning)),
            Gap.Kept or Gap.Left or Gap.LeftByWhoeverHeldTheEnemy or Gap.LeftThoughTheEnemyMayFall => battle.Add(Battle.You, 4, 4),
            Gap.FartherThanItWalks or Gap.FartherButDrivenOn => battle.Add(Battle.You, 0, 8),
            Gap.BehindIsAFriendWhoMayGo => battle.Add(Battle.Foe, 4, 5),
            _ => battle.Add(Battle.Foe, 4, 5, unit => (unit.Health, unit.Traits) = (10, [UnitTrait.Stationary])),
        };
        battle.Start();
        if (gap == Gap.AFriendTearsItsWeb) battle.AddEffect(battle.Tile(4, 4), EffectType.SpiderWeb, turns: 4);
        // The bond ties the enemy to the one in the gap. When he is the one to leave, the enemy is
        // expected to come through all the same.
        if (gap == Gap.LeftByWhoeverHeldTheEnemy) battle.Run(battle.DSL.AddBondEffect(EffectType.Taunted_OnlySpecificTargets, null!, battle.DSL.Caster, battle.DSL.Caster, battle.DSL.Target), enemy, inTheWay);
        // The mover is the hero about to be moved, and his tile is then taken as free. Null leaves
        // everybody where he stands.
        var mover = gap is Gap.Left or Gap.LeftByWhoeverHeldTheEnemy or Gap.LeftByWhoeverWouldKillTheEnemy or Gap.LeftThoughTheEnemyMayFall ? inTheWay.Entity : null;
        // The guard has 10 health, so the hero's blow can fell him. Handing the blow to Find asks
        // for the reach after it, without striking.
        var zones = gap == Gap.BehindAGuardFalls
            ? battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id, null, new ActiveAbilityMessage(hero.Id, inTheWay.Id, hero.Entity.GetNormalAttackType(), skipFlags: false))
            : battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id, mover);
        var reach = zones.Single(zone => zone.Unit == enemy.Entity).AttackableTilesNormal!;
        Assert.Equal(isReached, reach.Contains(battle.Tile(4, 6)));
        // As long as nobody is chosen to leave, the free tile behind him is safe, too.
        if (gap == Gap.Kept) Assert.DoesNotContain(battle.Tile(4, 5), reach);
        // It lives on, so its damage is told as well.
        if (gap == Gap.LeftByWhoeverWouldKillTheEnemy) Assert.Contains(enemy.Entity, battle.Runner.EnemyReach.FindStrikes(hero.Entity, battle.Tile(4, 6), battle.Player(Battle.You).Id, mover).Select(strike => strike.Enemy));
    }

    public enum Gap { Kept, Left, LeftByWhoeverHeldTheEnemy, LeftByWhoeverWouldKillTheEnemy, LeftThoughTheEnemyMayFall, BehindIsAGuard, BehindAGuardFalls, BehindIsAFriendWhoMayGo, AFriendTearsItsWeb, FartherThanItWalks, FartherButDrivenOn }

    /// <summary>One that stands on three tiles walks one step and strikes from each foot.</summary>
    [Fact]
    public void LargeEnemiesHaveAReachToo()
    {
        Battle battle = new();
        battle.Define("Large", unit => unit.Movement = 1);
        battle.Add(Battle.You, 0, 8);
        battle.Add(Battle.Foe, 8, 0);
        battle.Start();
        // The message names the three feet, the first of them being the place given, and it joins
        // a battle that has begun with a small piece on either side.
        battle.Apply(new AddUnitMessage("Large", Battle.Foe, 4, 1) { UnitFeetPositions = [new(4, 1), new(4, 2), new(3, 2)], SpawnSource = SpawnSource.Deployment });

        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single(zone => zone.Unit!.IsMultiTileUnit());

        // One step and a blow at the next tile make 2. The distance is taken from the unit and not
        // from one of its tiles, or the other feet would add to it.
        Assert.Equal(2, zone.AttackableTilesNormal!.Max(tile => battle.Runner.InternalBattleQuery.GetDistance(zone.Unit!, tile)));
    }

    /// <summary>
    /// Two stand behind each other. What may kill the first one before the enemies' turn might as well spare him, and where he is large the blow goes on from all his feet.
    /// He may also be an enemy in a cage, which his friends break.
    /// </summary>
    [Theory, InlineData(First.MayFall, 3), InlineData(First.IsLarge, 4), InlineData(First.IsCaged, 3)]
    public void BlowsGoOnFromWhoeverIsStruckFirst(First first, int row)
    {
        // The reaper at 4/0 walks one tile, so whoever is at the back, in row 3 or 4, is struck
        // only if the blow goes on from the one at 4/2.
        Battle battle = new();
        battle.Configuration.Abilities.Add(ActiveAbilityType.ReapingScythe, AbilityBench.Numbers("minDmg 5, maxDmg 5, nrOfHits 1"));
        battle.Configuration.Abilities.Add(TriggeredAbilityType.MartialApotheosis, AbilityBench.Numbers("minDmg 500, maxDmg 500, nrOfHits 1"));
        battle.Define("Large");
        var reaper = battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ActiveAbilityType.ReapingScythe]));
        battle.Configuration.Abilities.Add(ActiveAbilityType.GlimbrassCage, AbilityBench.Numbers("hp 50"));
        var caged = first == First.IsCaged ? battle.Add(Battle.Foe, 4, 2) : null;
        if (first == First.MayFall)
        {
            // This enemy beside the hero at 4/2 could deal 500 to him. If he were taken as dead
            // there would be nobody for the reaper to strike first, and 4/3 would drop out of the
            // zone.
            battle.Add(Battle.Foe, 3, 2, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.MartialApotheosis));
            battle.Add(Battle.You, 4, 2);
        }
        battle.Add(Battle.You, 4, row);
        battle.Start();
        if (caged != null) battle.Run(battle.DSL.AddEffect(EffectType.GlimbrassCage_Effect, battle.DSL.Direct(new AbilityStateReference(1)), battle.DSL.Caster, 4), caged);
        // The feet cover 4/2, 4/3 and 3/3, so the next one behind stands at 4/4, which is why this
        // row expects 4.
        if (first == First.IsLarge) battle.Apply(new AddUnitMessage("Large", Battle.You, 4, 2) { UnitFeetPositions = [new(4, 2), new(4, 3), new(3, 3)], SpawnSource = SpawnSource.Deployment });

        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single(zone => zone.Unit == reaper.Entity);

        Assert.Contains(battle.Tile(4, row), zone.AttackableTilesSpecial!);
    }

    public enum First { MayFall, IsLarge, IsCaged }

    /// <summary>The arc needs no enemy on its way.</summary>
    [Theory, InlineData(UnitTrait.Mechanical, true), InlineData(UnitTrait.Flying, false)]
    public void AnArcGoesOnOverMachinesOfTheOwnSide(UnitTrait trait, bool isReached)
    {
        Battle battle = new();
        // With range 2 and no movement the caster can begin only with the hero at 4/2. The one at
        // 4/4 is two tiles farther, so the arc gets to him only by the unit on 4/3, whose trait
        // decides.
        battle.Configuration.Abilities.Add(ActiveAbilityType.ArcScourge, AbilityBench.Numbers("range 2, effectLevel 1, effectLevel_2 9, maxAdjacentTargets 4, minDmg 5, maxDmg 5, nrOfHits 1"));
        var caster = battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (0, [ActiveAbilityType.ArcScourge]));
        battle.Add(Battle.You, 4, 2);
        battle.Add(Battle.Foe, 4, 3, unit => unit.Traits.Add(trait));
        battle.Add(Battle.You, 4, 4);
        battle.Start();
        Assert.Equal(isReached, battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single(zone => zone.Unit == caster.Entity).Reaches(battle.Tile(4, 4)));
    }

    /// <summary>It flies to a friend's side, and he has leapt at somebody.</summary>
    [Fact]
    public void WhoeverStrikesBesideFriendsComesWhereTheyLeap()
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(ActiveAbilityType.ExemplarOfTheMesharo, new());
        battle.Configuration.Abilities.Add(ActiveAbilityType.HammerOfWrath, AbilityBench.Numbers("range 4, healthPct 0"));
        // From 0/0 with one step the follower gets at neither hero by itself. The friend at 4/0
        // can leap up to 4 tiles, and beside where he lands both heroes come into reach. Nobody
        // leaps near 0/8, which keeps the test from passing for a zone that covers the whole
        // board.
        var follower = battle.Add(Battle.Foe, 0, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ActiveAbilityType.ExemplarOfTheMesharo]));
        battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ActiveAbilityType.HammerOfWrath]));
        battle.Add(Battle.You, 4, 5);
        battle.Add(Battle.You, 4, 6);
        battle.Start();

        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single(zone => zone.Unit == follower.Entity);

        Assert.Equal([true, true, false], new[] { battle.Tile(4, 5), battle.Tile(4, 6), battle.Tile(0, 8) }.Select(zone.Reaches));
    }

    /// <summary>The blow throws it onto any tile beside it, and in its turn it strikes from there.</summary>
    [Fact]
    public void WhomLuckDrivesAwayMayAlsoStay()
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.ShiftingSands, AbilityBench.Numbers("defensePct 50, minHp 30"));
        var enemy = battle.Add(Battle.Foe, 4, 4, unit => (unit.Movement, unit.PassiveAbilities) = (0, [TriggeredAbilityType.ShiftingSands]));
        var hero = battle.Add(Battle.You, 4, 5);
        battle.Start();

        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id, null, new ActiveAbilityMessage(hero.Id, enemy.Id, hero.Entity.GetNormalAttackType(), skipFlags: false)).Single(zone => zone.Unit == enemy.Entity);

        // The enemy cannot walk, so a single landing place would leave the tiles on the far side
        // of 4/4 out of reach. They are covered only if staying or the several landings count
        // together.
        Assert.All(battle.Tile(4, 4).TileNeighbours(battle.State), tile => Assert.True(zone.Reaches(tile)));
    }

    /// <summary>The shot comes in the marksman's next turn, wherever the hero is by then. His friends have nothing to fear.</summary>
    [Fact]
    public void WhoeverIsAimedAtIsInReachWhereverHeGoes()
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(ActiveAbilityType.HeavyRailRifle, AbilityBench.Numbers("minDmg 5, maxDmg 5, nrOfHits 1, dmgPctReduction 30, extraDmgPct 0, chance 0, cooldownIncrease 1, cooldownIncrease_2 1"));
        var marksman = battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ActiveAbilityType.HeavyRailRifle]));
        var (aimedAt, friend) = (battle.Add(Battle.You, 4, 7), battle.Add(Battle.You, 0, 8));
        battle.Start();
        // The shot takes two turns: announced in the enemy's turn here, it falls in his next one.
        // The question is asked in between, on the player's turn.
        battle.EndTurn(Battle.You);
        battle.Use(marksman, ActiveAbilityType.HeavyRailRifle, aimedAt);
        battle.EndTurn(Battle.Foe);

        // 4/7 and 4/8 are far beyond a marksman who walks one tile, so the announced shot accounts
        // for them. The friend gets false beside his own tile, since the answer depends on who is
        // moving.
        Assert.Equal([true, true, false], new[] { Reaches(aimedAt, 4, 7), Reaches(aimedAt, 4, 8), Reaches(friend, 0, 7) });

        bool Reaches(Piece mover, int column, int row) =>
            battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id, mover.Entity).Single(zone => zone.Unit == marksman.Entity).Reaches(battle.Tile(column, row));
    }

    /// <summary>One comes up where it has marked the ground, unless a friend who cannot be thrown aside may go there before. Another comes up beside anybody.</summary>
    [Theory, InlineData(ActiveAbilityType.TunnelingHorror, false), InlineData(ActiveAbilityType.TunnelingHorror, true, UnitTrait.Immovable), InlineData(ActiveAbilityType.Burrowers, true)]
    public void WhoeverIsBelowTheGroundStrikesWhereItComesUp(ActiveAbilityType ability, bool isAnywhere, UnitTrait ofFriend = UnitTrait.Mechanical)
    {
        Battle battle = new();
        foreach (var type in new[] { ability, ability == ActiveAbilityType.Burrowers ? ActiveAbilityType.Burrowers_Appear : ActiveAbilityType.TunnelingHorror_Appear }) battle.Configuration.Abilities.Add(type, new());
        var enemy = battle.Add(Battle.Foe, 4, 0, unit => unit.ActiveAbilities = [ability]);
        battle.Add(Battle.Foe, 4, 2, unit => unit.Traits.Add(ofFriend));
        battle.Add(Battle.You, 0, 8);
        battle.Start();
        battle.EndTurn(Battle.You);
        // Burrowers is used on the unit itself, TunnelingHorror on the tile where it will come up.
        battle.Apply(new ActiveAbilityMessage(enemy.Id, ability == ActiveAbilityType.Burrowers ? enemy.Id : battle.Tile(4, 4).Id, ability, skipFlags: false));
        battle.EndTurn(Battle.Foe);
        Assert.Null(enemy.Entity.GetMainTile(battle.State));

        var zone = battle.Runner.EnemyReach.Find(battle.Player(Battle.You).Id).Single(zone => zone.Unit == enemy.Entity);

        // 0/7 is beside the hero at 0/8 and far from the mark at 4/4. It is reached only if the
        // enemy can come up elsewhere: Burrowers does so beside anybody, and TunnelingHorror when
        // an Immovable friend may take the mark.
        Assert.Equal([true, true, isAnywhere], new[] { battle.Tile(4, 4), battle.Tile(4, 5), battle.Tile(0, 7) }.Select(zone.Reaches));
    }

    /// <summary>It is off the board until its first turn.</summary>
    [Fact]
    public void WhoeverIsStillToArriveStrikesAnywhere()
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.FlarretsStrike, AbilityBench.Numbers("chance 0"));
        var enemy = battle.Add(Battle.Foe, 4, 0, unit => unit.PassiveAbilities = [TriggeredAbilityType.FlarretsStrike]);
        var hero = battle.Add(Battle.You, 0, 8);
        battle.Start();
        // This makes sure that the enemy is really off the board, so the strike below is not
        // counted from 4/0.
        Assert.Null(enemy.Entity.GetMainTile(battle.State));
        Assert.Equal([enemy.Entity], battle.Runner.EnemyReach.FindStrikes(hero.Entity, battle.Tile(0, 8), battle.Player(Battle.You).Id).Select(strike => strike.Enemy));
    }

    /// <summary>He may be spared, or leave the place that would kill him.</summary>
    [Fact]
    public void WhoeverSeemsToFallBeforeIsToldOfStrikesAllTheSame()
    {
        Battle battle = new();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.MartialApotheosis, AbilityBench.Numbers("minDmg 500, maxDmg 500, nrOfHits 1"));
        var enemy = battle.Add(Battle.Foe, 4, 0);
        // This friend of the enemy could deal 500 to the hero at 4/2 before the other one's turn.
        // The strike is expected nevertheless, and Contains leaves room for the friend's own
        // strike beside it.
        battle.Add(Battle.Foe, 3, 2, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.MartialApotheosis));
        var hero = battle.Add(Battle.You, 4, 2);
        battle.Add(Battle.You, 0, 8);
        battle.Start();
        Assert.Contains(enemy.Entity, battle.Runner.EnemyReach.FindStrikes(hero.Entity, battle.Tile(4, 2), battle.Player(Battle.You).Id).Select(strike => strike.Enemy));
    }

    /// <summary>Of an enemy at 4/0 who walks one tile.</summary>
    private static (Battle Battle, IEnumerable<IEntity> Reach) FindReach(ActiveAbilityType ability)
    {
        // The same numbers serve whichever ability is asked for. The battle is handed back with
        // the tiles, because distances must be asked of the battle they belong to. The only hero
        // stands far off at 0/8, so the tiles show what could be reached and not who is there.
        Battle battle = new();
        battle.Configuration.Abilities.Add(ability, AbilityBench.Numbers("range 3, extraMovement 2"));
        battle.Configuration.Abilities.Add(ActiveAbilityType.TunnelingHorror_Appear, new());
        var enemy = battle.Add(Battle.Foe, 4, 0, unit => (unit.Movement, unit.ActiveAbilities) = (1, [ability]));
        battle.Add(Battle.You, 0, 8);
        battle.Start();
        return (battle, battle.Runner.InternalBattleQuery.GetZoneOfTerror(enemy.Entity).AttackableTilesSpecial!);
    }
}
