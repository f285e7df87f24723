/*
 * Checks abilities that bring new units onto the board, or that work together with units brought
 * there. A typical test gives an ability its numbers as a string of names and values, places a
 * unit that carries it, and sets off the event it waits for: the start, the end of a turn or
 * round, a hit or an attack. The outcome is read back by counting units with a known id and by
 * comparing health with the starting 100. Units to be summoned are defined under their ids
 * beforehand, in the constructor or in the test, because the abilities refer to them by id.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Units that others call, and what those do at once.</summary>
public class SummonAbilityTests : AbilityBench
{
    /// <summary>
    /// xUnit creates a new instance for each test case, so this setup runs anew before every one.
    /// </summary>
    public SummonAbilityTests()
    {
        // With a profile for every damage type, a test can strike with another one, such as
        // Psychic, without any setup of its own.
        foreach (var type in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
        Battle.Configuration.Abilities.Add(ActiveAbilityType.Brem_NormalAttack, new AbilityConfiguration { AttackRangeType = AttackRangeType.Normal });
        Battle.Define("Spawn");
        // The plus joins two actions into one delegate; they run in this order on the same
        // configuration.
        Battle.Define("Daemon", With(UnitTrait.Daemon) + (unit => unit.Movement = 0));
        Battle.Define("Decoy", With(UnitTrait.Decoy, UnitTrait.Steppable));
        // With zero chance and zero percent, blocking cannot blur the expected numbers.
        Configure(TriggeredAbilityType.Daemon, "blockChance 0, blockDmgPct 0");
    }

    private Piece AddFriend(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.You, column, row, configure);
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);
    /// <summary>
    /// Looks the units up anew at each call and does not ask who owns them. Units a test has placed
    /// itself under the same id are counted too, as with the decoys of the leader.
    /// </summary>
    private List<IEntity> Spawned(string id = "Spawn") => DSL.WithEntityId(id).Select();
    /// <summary>
    /// Gives null for an empty tile, which the test of the risen dead relies on.
    /// </summary>
    private IEntity? UnitAt(int column, int row) => Battle.Tile(column, row).GetUnit(Battle.State);

    /// <summary>
    /// At level 2 the second number of a pair counts: two units come, and each deals 9. They arrive
    /// behind the line of enemies that fills row 6. The damage is summed over the whole line, 2 * 9
    /// = 18, so it does not matter which enemies are struck. The end of the round brings two more,
    /// which makes four.
    /// </summary>
    [Fact]
    public void ReinforcementsComeAndAttackInEveryTurn()
    {
        Configure(TriggeredAbilityType.Reinforcements, "unitId Spawn, nrOfSummons 1 2, summonDmg 7 9, dmg 0 0");
        AddFriend(4, 4, With(TriggeredAbilityType.Reinforcements, level: 2));
        Piece[] enemies = [.. Enumerable.Range(0, Battle.Size).Select(column => AddEnemy(column, 6))];
        Battle.Start();
        Assert.Equal(2, Spawned().Count);
        Assert.All(Spawned(), unit => Assert.InRange(unit.GetMainTile(Battle.State)!.GetCoordinates().Row, 7, 8));
        Assert.Equal(2 * 9, enemies.Sum(enemy => 100 - enemy.Health));
        Battle.EndRound();
        Assert.Equal(4, Spawned().Count);
    }

    /// <summary>
    /// The daemon is there after the first round, and the second round brings no other. Its death
    /// costs the caller 8, the level 2 value of hp, so 100 becomes 92; the multiplier of 150 does
    /// not raise that loss to 12. The last round shows that a dead daemon is not replaced.
    /// </summary>
    [Fact]
    public void ADaemonIsCalledOnceAndItsEndHurts()
    {
        Configure(TriggeredAbilityType.ScreamerInvocation, "unitId Daemon, nrOfSummons 1, hp 5 8, dmgReductionPct 0 0");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.ScreamerInvocation, level: 2) + (it => it.AbilityVariablesMultiplierPercentage = 150));
        var enemy = AddEnemy(8, 8);
        Battle.EndRound();
        var daemon = Assert.Single(Spawned("Daemon"));
        // What it can do is as strong as what its master can.
        Assert.All(daemon.GetComponent<TriggeredAbilityComponent>().Abilities, ability => Assert.Equal((2, 150), (ability.AbilityState.Level.GetValue(), ability.AbilityState.VariableMultiplierPercentage)));
        Battle.EndRound();
        Assert.Single(Spawned("Daemon"));
        Battle.Apply(new KillUnitMessage(daemon.Id, 100));
        Assert.Equal(92, unit.Health);
        Battle.EndRound();
        Assert.Empty(Spawned("Daemon"));
        Assert.True(enemy.IsAlive);
    }

    /// <summary>
    /// The first move, with a single decoy three tiles from the goal, adds a second decoy and no
    /// fighter. The second move ends right beside a decoy and brings a fighter instead, while the
    /// number of decoys stays at one.
    /// </summary>
    [Fact]
    public void BetweenTwoDecoysALeaderFindsAFighter()
    {
        Configure(TriggeredAbilityType.SpiritualLeader, "unitId Spawn, unitId_2 Decoy, summonHp 30 40");
        var leader = AddFriend(4, 4, With(TriggeredAbilityType.SpiritualLeader, level: 2));
        AddFriend(0, 0);
        Battle.Add("Decoy", Battle.You, 4, 8);
        AddEnemy(8, 8);
        Battle.Move(leader, 4, 5);
        Assert.Equal((2, 0), (Spawned("Decoy").Count, Spawned().Count));
        Battle.EndRound();
        // Clears both decoys, so that the one placed next at (4, 3) is the only one when the
        // leader moves again.
        foreach (var decoy in Spawned("Decoy")) Battle.Apply(new KillUnitMessage(decoy.Id, 100));
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(4, 3)), "Decoy", default), leader);
        Battle.Move(leader, 4, 4);
        Assert.Equal((1, 1), (Spawned("Decoy").Count, Spawned().Count));
        // Indexing is fine here because the count of one was asserted just before; 40 is the level
        // 2 value of summonHp.
        Assert.Equal(40, Spawned()[0].GetStat(StatType.Health, StatPart.Current));
    }

    /// <summary>Two attacks; those that come along strike the target, too.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.DovozHound, "unitId Spawn, maxSummons 1, minDmg 0, maxDmg 0, nrOfHits 1, extraHits 0", 1)]
    [InlineData(TriggeredAbilityType.SynapticLinchpin, "unitId Spawn, maxSummons 2 3, nrOfSummons 2", 3)]
    public void OthersJoinAnAttack(TriggeredAbilityType ability, string numbers, int count)
    {
        // The hound reaches its limit of 1 with the first attack. The linchpin calls 2, then just
        // 1 more, because its limit at level 2 is 3. Each newcomer strikes once for 10, so the
        // enemy ends at 90 or 70; units that are already there do not strike again at the second
        // attack.
        Configure(ability, numbers);
        var unit = AddFriend(4, 4, With(ability, 2, UnitTrait.Synapse));
        AddFriend(0, 0);
        var enemy = AddEnemy(4, 5);
        Raise(EventTriggerType.NormalAttack, unit, enemy);
        Assert.Equal(Math.Min(count, 2), Spawned().Count);
        Raise(EventTriggerType.NormalAttack, unit, enemy);
        Assert.Equal((count, 100 - 10 * count), (Spawned().Count, enemy.Health));
    }

    /// <summary>
    /// The six tiles checked are the neighbours of the enemy at (4, 4); on this grid it touches
    /// rows 4 and 5 in the columns beside it. They must stay empty although 70 units rise. The
    /// tiles around the NPC are not checked.
    /// </summary>
    [Fact]
    public void TheDeadRiseAwayFromHeroes()
    {
        Configure(TriggeredAbilityType.TheWrathfulDead, "unitId Spawn, nrOfSummons 70");
        AddFriend(4, 0, With(TriggeredAbilityType.TheWrathfulDead));
        AddEnemy(4, 4);
        AddEnemy(0, 8, With(UnitTrait.NPC));
        Battle.Start();
        Assert.Equal(70, Spawned().Count);
        Assert.All(new[] { (4, 3), (4, 5), (3, 4), (3, 5), (5, 4), (5, 5) }, tile => Assert.Null(UnitAt(tile.Item1, tile.Item2)));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.UnbridledCarnage)]
    [InlineData(TriggeredAbilityType.UnbridledCarnageReworked)]
    public void ACarnageNeedsTwoKindsOfCreatures(TriggeredAbilityType ability)
    {
        // Equal minimum and maximum fix the counts at 2 and 3. The names ending in _2 belong to
        // the second kind; summonDmg has no such partner, so the daemons are expected with an
        // attack of 0.
        Configure(ability, "unitId Spawn, unitId_2 Daemon, minSummons 2, maxSummons 2, minSummons_2 3, maxSummons_2 3, summonHp 20 30, summonHp_2 40 50, summonDmg 3 5");
        AddFriend(4, 0, With(ability, level: 2));
        AddEnemy(4, 6);
        Battle.EndTurn(Battle.You);
        Assert.Equal([(30, 5), (30, 5)], Spawned().Select(Stats));
        Assert.Equal([(50, 0), (50, 0), (50, 0)], Spawned("Daemon").Select(Stats));
        var places = Spawned("Daemon").ConvertAll(unit => unit.GetMainTile(Battle.State)!.GetComponent<PositionComponent>());
        // No two daemons may be neighbours. Each place is also compared with itself, but that
        // distance is 0 and does not match.
        Assert.DoesNotContain(places, place => places.Any(other => other.Distance(place) == 1));

        static (int, int) Stats(IEntity unit) => (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Attack, StatPart.Current));
    }

    /// <summary>
    /// The unit is called when its owner's turn ends, gets the level 2 health of 40 and has to
    /// stand on a tile at the rim of the board.
    /// </summary>
    [Fact]
    public void HelpComesOverTheEdge()
    {
        Configure(TriggeredAbilityType.CallInReinforcements, "unitId Daemon, summonHp 30 40");
        AddFriend(4, 4, With(TriggeredAbilityType.CallInReinforcements, level: 2));
        AddEnemy(8, 8);
        Battle.EndTurn(Battle.You);
        var unit = Assert.Single(Spawned("Daemon"));
        Assert.Equal(40, unit.GetStat(StatType.Health, StatPart.Current));
        Assert.True(Battle.Runner.BattleQuery.IsEdgeTile(unit.GetMainTile(Battle.State)!));
    }

    [Theory]
    [InlineData(100, 50, 0, 1)]
    [InlineData(100, 100, 0, 0)] // one of its kind is there: itself
    [InlineData(100, 0, 1, 0)]
    public void OthersPileInWhileItIsUnhurt(int chance, int less, int damage, int count)
    {
        // The second chance is taken off the first once for each unit of the kind, the carrier
        // included. The first case gives 150 - 50 = 100 and is certain, the second 150 - 150 = 0
        // and is impossible, so neither depends on luck. In the third, 150 - 0 would be certain,
        // but the carrier has been hurt.
        Configure(TriggeredAbilityType.PileIn, $"chance {chance + 50}, chance_2 {less + (less == 100 ? 50 : 0)}, summonId Spawn");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.PileIn));
        var enemy = AddEnemy(8, 8);
        if (damage > 0) Battle.Strike(enemy, unit, damage);
        Battle.EndRound();
        // Nothing comes in the first round, even where the chance is certain; the end of the
        // owner's next turn decides.
        Assert.Empty(Spawned());
        Battle.EndTurn(Battle.You);
        Assert.Equal(count, Spawned().Count);
    }

    [Fact]
    public void SomethingCrawlsOutWithEveryHit()
    {
        // This variable holds a list of ids, so the configuration is put together by hand. One
        // strike with two hits must bring two decoys, one for each hit.
        var config = new AbilityConfiguration();
        config.Add(AbilityVariableType.unitToSpawn, new List<string> { "Decoy" });
        Battle.Configuration.Abilities.Add(TriggeredAbilityType.OiWatchIt, config);
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.OiWatchIt));
        Hit(AddEnemy(4, 5), unit, hits: 2);
        Assert.Equal(2, Spawned("Decoy").Count);
    }

    /// <summary>The ward that comes takes the damage.</summary>
    [Fact]
    public void WardsComeWithTheDamageAndAreNeverMoreThanTwo()
    {
        Configure(TriggeredAbilityType.TwyrraOstelle, "unitId Ward, summonHp 30 40");
        Battle.Define("Ward", With(TriggeredAbilityType.Lifewards));
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.TwyrraOstelle, level: 2));
        var enemy = AddEnemy(4, 5);
        // The third hit finds two wards in place and brings no other.
        foreach (var count in new[] { 1, 2, 2 })
        {
            Hit(enemy, unit);
            Assert.Equal((100, count), (unit.Health, Spawned("Ward").Count));
        }
        // Three hits of 10 come out of two wards with 40 each, which leaves 50. The sum holds
        // whichever ward took which hit.
        Assert.Equal(2 * 40 - 3 * 10, Spawned("Ward").Sum(ward => ward.GetStat(StatType.Health, StatPart.Current)));
    }

    [Fact]
    public void AGuardComesAndTakesThePlaceOfItsWard()
    {
        Configure(TriggeredAbilityType.SwornProtector, "unitId Guard, summonHp 30 40");
        Battle.Define("Guard", With(TriggeredAbilityType.SwornProtector_Protect));
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SwornProtector, level: 2));
        AddFriend(0, 0);
        var enemy = AddEnemy(4, 5);
        // The guard arrives during the attack, swaps places with its ward at (4, 4) and takes the
        // 10 itself, so it drops from 40 to 30.
        Battle.Attack(enemy, unit);
        var guard = Assert.Single(Spawned("Guard"));
        Assert.Equal((100, guard), (unit.Health, UnitAt(4, 4)));
        Assert.Equal(30, guard.GetStat(StatType.Health, StatPart.Current));
        // Puts the ward back in front of the enemy, so that the next attack shows the same guard
        // stepping in again.
        Battle.Run(DSL.SwitchPosition(DSL.Owner, DSL.Get(guard)), unit);
        Battle.Attack(enemy, unit);
        Assert.Equal((100, 20), (unit.Health, guard.GetStat(StatType.Health, StatPart.Current)));
        // No other one comes when it has fallen.
        Battle.Run(DSL.SwitchPosition(DSL.Owner, DSL.Get(guard)), unit);
        // The guard has exactly 20 health left, so this kills it, and the following attack reaches
        // the ward.
        Battle.Apply(new AbilityDamageMessage { CasterId = enemy.Id, TargetId = guard.Id, Damage = 20, Hits = 1, DamageProfile = DamageProfileType.Physical });
        Battle.Attack(enemy, unit);
        Assert.Equal((90, false), (unit.Health, guard.IsAlive(Battle.State)));
    }

    [Fact]
    public void HeroesMeetTheirImages()
    {
        // Two spawn points stand against three heroes, and the images must be those of the first
        // two added. Both sides are sorted before they are compared, so an image may stand on
        // either point.
        Configure(TriggeredAbilityType.IllusionsOfZavrith, "dmgReductionPct 0 0, hp 0 0, dmgPct 0, dmg 0 0, dmgPctReduction 0");
        Battle.Configuration.Board.SpawnPointSets.Add(new()
        {
            SpawnPointGroups =
            [
                new() { TeamWithPlayerIndex = TeamWithPlayerIndex.Team2Player1, SpawnPoints = [new() { Column = 0, Row = 8 }, new() { Column = 1, Row = 8 }] },
            ],
        });
        var sorcerer = AddEnemy(4, 8, With(TriggeredAbilityType.IllusionsOfZavrith));
        Piece[] heroes = [AddFriend(0, 0), AddFriend(2, 0), AddFriend(4, 0)];
        Battle.Start();
        var images = new[] { UnitAt(0, 8), UnitAt(1, 8) };
        Assert.All(images, image => Assert.True(image!.IsFriend(sorcerer.Entity, Battle.State)));
        Assert.Equal(heroes[..2].Select(hero => hero.Entity.GetUnitId()).Order(), images.Select(image => image!.GetUnitId()).Order());
    }

    /// <summary>
    /// The sorcerer copies the machine of the other player. The mark has to be on the copy and not
    /// on the model; it is looked for even if the effect is inactive.
    /// </summary>
    [Fact]
    public void ACopiedMachineIsMarkedAsOne()
    {
        Battle.Define("Machine", With(ActiveAbilityType.GauntletsOfSarmane, ActiveAbilityType.MightOfHeroes));
        AddFriend(0, 0);
        var sorcerer = AddEnemy(4, 8);
        Battle.Start();
        Battle.Apply(new AddMachineMessage("Machine", Battle.You));
        Battle.Run(DSL.CloneMachine(DSL.Owner, DSL.EnemyMachine(DSL.Owner)), sorcerer);
        Assert.Equal((false, true), (IsCopy(Battle.You), IsCopy(Battle.Foe)));

        bool IsCopy(PlayerId player) => Battle.State.Get(Battle.Player(player).GetComponent<PlayerComponent>().MachineId)!.HasEffect(Battle.State, EffectType.Clone, onlyActive: false);
    }

    /// <summary>
    /// The first hit uses the default profile and calls nobody, the psychic one calls a unit. The
    /// two hits take 20, and the newcomer's own strike takes another 10, which leaves 70.
    /// </summary>
    [Fact]
    public void ATutelaryComesWithAnAttackOnAMind()
    {
        Configure(ActiveAbilityType.MasterOfTheTutelaries, "unitId_2 Spawn, summonHp_2 30 40");
        var unit = AddFriend(4, 2, With(ActiveAbilityType.MasterOfTheTutelaries));
        AddFriend(0, 0);
        var enemy = AddEnemy(4, 4);
        AddEffect(EffectType.MasterOfTheTutelaries, unit, unit);
        Hit(unit, enemy);
        Assert.Empty(Spawned());
        Hit(unit, enemy, profile: DamageProfileType.Psychic);

        Assert.Equal((1, 70), (Spawned().Count, enemy.Health));
    }

    [Fact]
    public void TheCalledJoinAnAttackWithMoreStrength()
    {
        Configure(TriggeredAbilityType.ShockAssault, "extraDmg 3 5");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.ShockAssault, level: 2));
        var (enemy, other) = (AddEnemy(4, 5), AddEnemy(8, 8));
        Battle.Start();
        foreach (var (column, row) in new[] { (5, 5), (0, 0) }) Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(column, row)), "Spawn", default), unit);
        Battle.Attack(unit, enemy);

        // The attacker deals 10, and the unit at (5, 5), next to the target, deals 10 plus the
        // level 2 bonus of 5. The one at (0, 0) is too far away to add anything.
        Assert.Equal((100 - 10 - 15, 100), (enemy.Health, other.Health));
    }
}
