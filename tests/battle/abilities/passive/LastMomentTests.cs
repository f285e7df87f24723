/*
 * Kills units under controlled conditions and checks what the death sets off: explosions, last
 * blows, revivals, flight, spawned units and bonuses for the survivors. The constructor prepares
 * the damage rules and the unit id Spawn, and each test then configures one ability, places the
 * units and lets Battle.Strike or Hit bring the death. With plain units of 100 health, a strike of
 * 100 is an ordinary kill and one of 500 an overkill, and several abilities tell the two apart.
 * Chances are set to 0 or 100 so that the results don't depend on luck. Many tests keep a spare
 * unit far away, so that a side still has somebody left after the death.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Units that die, explode, flee and return, and what their deaths bring to others.</summary>
public class LastMomentTests : AbilityBench
{
    /// <summary>
    /// Equal minimum and maximum with a single hit fix the damage at 7, so the explosion leaves
    /// exactly 93.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 1";

    /// <summary>
    /// The test framework creates a new object for each case, so these settings are made afresh
    /// every time. The profiles must exist before a number string such as "damageProfile Physical"
    /// refers to one, and without overkill switched on, strikes of 500 couldn't be told from
    /// ordinary kills.
    /// </summary>
    public LastMomentTests()
    {
        foreach (var type in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
        (Battle.Configuration.Damage.AllowOverkill, Battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);
        Battle.Define("Spawn");
    }

    private Piece AddFriend(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.You, column, row, configure);
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);
    private IEntity? UnitAt(int column, int row) => Battle.Tile(column, row).GetUnit(Battle.State);
    private int CountSpawned() => DSL.WithEntityId("Spawn").Count();

    /// <summary>The owner has 100 health. An enemy stands beside it, and a friend who is one of the Grukks.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.Explodes, "extraDmgPct 20", 100, 80, 80)]
    [InlineData(TriggeredAbilityType.Explodes, "extraDmgPct 20", 500, 80, 80)]
    [InlineData(TriggeredAbilityType.ItsGonnaBlow, Strong + ", damageProfile Physical", 100, 100, 100)]
    [InlineData(TriggeredAbilityType.ItsGonnaBlow, Strong + ", damageProfile Physical", 500, 93, 93)]
    [InlineData(TriggeredAbilityType.PutridExplosion_Ability, "extraDmgPct 20, factionId Grukks", 100, 80, 100)]
    public void SomeExplode(TriggeredAbilityType ability, string numbers, int damage, int enemysHealth, int friendsHealth)
    {
        // Explodes does 20 percent of the owner's 100 health to friend and enemy alike, after
        // either kind of kill. ItsGonnaBlow needs an overkill for its 7 damage. The putrid
        // explosion spares the faction it names, so the friend keeps 100.
        Configure(ability, numbers);
        var unit = AddFriend(4, 4, With(ability));
        // The striker stands three tiles away and must stay at 100, which shows that the blast
        // reaches the neighbours and not whoever dealt the blow.
        var (enemy, friend, far) = (AddEnemy(4, 5), AddFriend(4, 3, Of(UnitFaction.Grukks)), AddEnemy(4, 7));
        Battle.Strike(far, unit, damage);
        Assert.Equal((enemysHealth, friendsHealth, 100), (enemy.Health, friend.Health, far.Health));
    }

    /// <summary>The bonus ends with the phase in which the unit gets it.</summary>
    [Theory]
    [InlineData(false, 80)]
    [InlineData(true, 50)]
    public void WhoeverRamsExplodesHarder(bool inOnePhase, int health)
    {
        Configure(TriggeredAbilityType.Explodes, "extraDmgPct 20");
        Configure(ActiveAbilityType.RammingSpeed, "extraDmgPct 30");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.Explodes));
        var enemy = AddEnemy(4, 5);
        AddFriend(0, 0);
        AddEffect(EffectType.RammingSpeed_ExtraExplode, unit, unit);
        // Settling here ends the phase and with it the bonus, so the explosion does 20 percent.
        // Without it the death falls in the same phase and the shares add up, 20 + 30 = 50.
        if (!inOnePhase) Settle();
        Battle.Run(DSL.Kill(DSL.Owner, DSL.Owner, KillUnitBehaviourOptions.ForDirectKill()), unit);
        Settle();
        Assert.Equal(health, enemy.Health);
    }

    /// <summary>
    /// After an ordinary kill the dying unit strikes the enemy beside it for its 10 damage, not its
    /// distant killer. After an overkill there is no last blow, and the neighbour keeps 100.
    /// </summary>
    [Theory]
    [InlineData(100, 90)]
    [InlineData(500, 100)]
    public void TheLastBlow(int damage, int health)
    {
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.FinalJustice));
        AddFriend(0, 0);
        var (near, far) = (AddEnemy(4, 5), AddEnemy(4, 7));
        Battle.Strike(far, unit, damage);
        Assert.Equal((false, health, 100), (unit.IsAlive, near.Health, far.Health));
    }

    /// <summary>
    /// The distance 0 stands for an overkill and not for a place: the friend is then put at
    /// distance 1 like in the first case but is struck with 500. The distance 2 is an ordinary kill
    /// out of reach.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    [InlineData(2, false)]
    public void TheSwarmHoldsOnToThoseNextToItOnce(int distance, bool isRevived)
    {
        Configure(TriggeredAbilityType.SynapticImperative, "chance 100, hp 20 30");
        AddFriend(4, 4, With(TriggeredAbilityType.SynapticImperative, level: 2));
        var friend = AddFriend(4, 4 + Math.Max(distance, 1));
        var enemy = AddEnemy(8, 8);
        Battle.Strike(enemy, friend, distance == 0 ? 500 : 100);
        Assert.Equal((isRevived, isRevived ? 30 : 0), (friend.IsAlive, friend.IsAlive ? friend.Health : 0));
        if (!isRevived) return;
        // The friend came back with 30 health, the value for level 2, so 30 is just enough to kill
        // it. The chance is still 100, so its staying dead shows that the rescue works once.
        Battle.Strike(enemy, friend, 30);
        Assert.False(friend.IsAlive);
    }

    [Fact]
    public void WhoReturnsActsFromTheNextTurnOn()
    {
        var (unit, enemy) = (AddFriend(4, 4), AddEnemy(8, 8));
        AddFriend(0, 0);
        Battle.Strike(enemy, unit, 100);
        // The revival is applied as a message of its own, without an ability. The unit has its 50
        // health at once but no action until the round has ended.
        Battle.Apply(new ResurrectUnitMessage { UnitId = unit.Id, TileId = Battle.Tile(4, 4).Id, Health = 50 });
        Assert.Equal((50, false), (unit.Health, unit.Entity.HasActionLeft()));
        Battle.EndRound();
        Assert.True(unit.Entity.HasActionLeft());
    }

    /// <summary>
    /// The middle case has a chance of 0, so only the forced behaviour can bring the machine back,
    /// with 40 percent of 100 health.
    /// </summary>
    [Theory]
    [InlineData(0, false, false)]
    [InlineData(0, true, true)]
    [InlineData(100, false, true)]
    public void MachinesRebuildEachOther(int chance, bool isForced, bool isRevived)
    {
        Configure(TriggeredAbilityType.RebuildingProtocols, $"chance {chance}, hpPct 40");
        if (isForced)
            Battle.Configuration.Abilities.GetPassive(TriggeredAbilityType.RebuildingProtocols)
                .TutorialAbilityBehaviours[TutorialAbilityBehaviour.ForceRebuildingProtocols] = 1;
        Battle.Define("Machine", With(TriggeredAbilityType.RebuildingProtocols, 1, UnitTrait.Mechanical));
        var (machine, other) = (Battle.Add("Machine", Battle.You, 4, 4), Battle.Add("Machine", Battle.You, 4, 6));
        var enemy = AddEnemy(8, 8);
        Battle.Strike(enemy, machine, 100);
        Assert.Equal((isRevived, isRevived ? 40 : 0), (machine.IsAlive, machine.Health));
        // With a chance of 100 a second machine could be rebuilt as well, so the check below makes
        // sense for the forced case alone.
        if (!isForced) return;
        Battle.Strike(enemy, other, 100);
        Assert.False(other.IsAlive);
    }

    [Theory]
    [InlineData(TriggeredAbilityType.BattleFatigue, false, true)]
    [InlineData(TriggeredAbilityType.BattleFatigue, true, false)]
    public void TheWearyFleeWhenAFriendBesideThemFalls(TriggeredAbilityType ability, bool isCalm, bool hasFled)
    {
        Configure(ability, "chance 100, chance_2 0");
        // Both carry the ability, but only the near one is adjacent to the victim at 4/5. The
        // other is two tiles away and must stay in either case.
        var (near, far) = (AddFriend(4, 4, With(ability)), AddFriend(4, 7, With(ability)));
        var victim = AddFriend(4, 5);
        var enemy = AddEnemy(8, 8);
        // The effect has to be on the unit before the friend falls, and it outweighs the chance of
        // 100.
        if (isCalm) AddEffect(EffectType.IgnoreBattleFatigue, near, near);
        Battle.Strike(enemy, victim, 100);
        Assert.Equal((hasFled, false), (near.Entity.HasFled(), far.Entity.HasFled()));
    }

    [Fact]
    public void OneExecutionKeepsTheOthersInLine()
    {
        Configure(TriggeredAbilityType.BattleFatigue, "chance 100, chance_2 100");
        Configure(TriggeredAbilityType.SummaryExecution, "extraDmg 1 1, extraDmg_2 3 5");
        AddFriend(0, 0, With(TriggeredAbilityType.SummaryExecution, level: 2));
        // Both stand beside the victim and would flee at a chance of 100. They have the trait and
        // not the ability, unlike the units in the test before.
        Piece[] weary = [AddFriend(4, 4, With(UnitTrait.BattleFatigue)), AddFriend(4, 6, With(UnitTrait.BattleFatigue))];
        var victim = AddFriend(4, 5);
        Battle.Strike(AddEnemy(8, 8), victim, 100);
        // Single fails unless exactly one of the two is alive, so it also checks that one was
        // executed, whichever it was. The survivor gets both bonuses at level 2, 1 and 5, on top
        // of its 10 damage.
        var survivor = weary.Single(unit => unit.IsAlive);
        Assert.False(survivor.Entity.HasFled());
        Assert.Equal(10 + 1 + 5, survivor.Damage);
    }

    [Theory]
    [InlineData(TriggeredAbilityType.CursedOfTheWalkingRot, null, "4/5")]
    [InlineData(TriggeredAbilityType.CursedOfTheWalkingRot, UnitTrait.Mechanical, null)]
    [InlineData(TriggeredAbilityType.Possession, null, "4/5")]
    public void OthersRiseFromTheVictims(TriggeredAbilityType ability, UnitTrait? trait, string? place)
    {
        Configure(ability, "unitId Spawn, summonHp 100 120");
        // The killer's own health equals the summonHp of level 2, so 120 is the right health for
        // what rises under both abilities.
        var unit = AddFriend(4, 4, With(ability, level: 2) + (configuration => configuration.Health = 120));
        // A null trait adds nothing. The mechanical victim is the one that must not rise, so its
        // tile is expected to be empty.
        var (victim, friend) = (AddEnemy(4, 5, enemy => { if (trait is { } protection) enemy.Traits.Add(protection); }), AddFriend(4, 3));
        AddEnemy(8, 8);
        // A friend is killed first to show that possession takes enemies only: its tile at 4/3
        // must still be empty at the end.
        if (ability == TriggeredAbilityType.Possession) Battle.Strike(unit, friend, 100);
        Battle.Strike(unit, victim, 100);
        var risen = UnitAt(4, 5);
        Assert.Equal(place, risen?.GetMainTile(Battle.State)!.TileToPosition().ToString());
        if (risen == null) return;
        Assert.Equal(120, risen.GetStat(StatType.Health, StatPart.Current));
        // Possession brings the configured unit, while the rot makes another of the killer's own
        // kind. Either way it fights on the killer's side.
        Assert.Equal(ability == TriggeredAbilityType.Possession ? "Spawn" : unit.Entity.GetUnitId(), risen.GetUnitId());
        Assert.True(risen.IsFriend(unit.Entity, Battle.State));
        if (ability == TriggeredAbilityType.Possession) Assert.Null(UnitAt(4, 3));
    }

    [Fact]
    public void HeadsMakeItStronger()
    {
        Configure(TriggeredAbilityType.HeadClaimer, "extraDmg 3 5, extraHit 1");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.HeadClaimer, level: 2));
        var (hero, common, friend) = (AddEnemy(4, 5), AddEnemy(4, 3, With(UnitTrait.NPC)), AddFriend(5, 4));
        AddEnemy(8, 8);
        // The kills run from the one that counts least to the one that counts most, and the
        // bonuses add up. The friend gives nothing, the NPC 5 damage, and the enemy without that
        // trait 5 damage and an extra hit.
        Battle.Strike(unit, friend, 100);
        Assert.Equal((10, 0), (unit.Damage, unit.Stat(StatType.ExtraHits)));
        Battle.Strike(unit, common, 100);
        Assert.Equal((15, 0), (unit.Damage, unit.Stat(StatType.ExtraHits)));
        Battle.Strike(unit, hero, 100);
        Assert.Equal((20, 1), (unit.Damage, unit.Stat(StatType.ExtraHits)));
    }

    [Fact]
    public void AfterAKillItsAttacksStun()
    {
        Configure(TriggeredAbilityType.Skullsmasher, "extraDmg 0 0, extraDmgPct 0, hpPct 50, extraHits 1 1");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.Skullsmasher));
        var (victim, enemy) = (AddEnemy(4, 5), AddEnemy(4, 3));
        // This hit before the kill shows that the attacks don't stun by themselves. The enemy
        // takes 10 twice and so lives to be checked for the stun.
        Hit(unit, enemy);
        Assert.False(enemy.Has(EffectType.Stunned));
        Hit(unit, victim, damage: 100);
        Hit(unit, enemy);
        Assert.True(enemy.Has(EffectType.Stunned));
    }

    [Fact]
    public void TrophiesMakeCriticalHitsLikelier()
    {
        Configure(TriggeredAbilityType.TrophyTaker, "extraCritChance 10 15, extraCritDmg 1 1");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.TrophyTaker, level: 2));
        // The third victim is an object and gives no trophy, so the chance stays at 30 after two
        // gains of 15.
        Piece[] victims = [AddEnemy(4, 5), AddEnemy(4, 3), AddEnemy(5, 4, With(UnitTrait.Object))];
        AddEnemy(8, 8);
        foreach (var (victim, chance) in victims.Zip([15, 30, 30]))
        {
            Battle.Strike(unit, victim, 100);
            Assert.Equal(chance, unit.Stat(StatType.CriticalChance));
        }
    }

    /// <summary>It lasts up to the end of the next critical hit.</summary>
    [Fact]
    public void FaithSharpensTheNextCriticalHit()
    {
        Configure(TriggeredAbilityType.ActOfFaithAbility, "extraCritChance 20, extraCritDmgPct 100");
        // A critical chance of 100 makes the hit below critical for certain, and the 5 critical
        // damage gives the bonus of 100 percent something to double.
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.ActOfFaithAbility) + (configuration => (configuration.CritChance, configuration.CritDamage) = (100, 5)));
        var (faithful, stranger) = (AddFriend(0, 0, With(UnitTrait.Dominion)), AddFriend(0, 2));
        var enemy = AddEnemy(4, 5);
        // The stranger lacks the trait, so this death changes nothing. That of the faithful raises
        // 5 to 10, wherever it happens on the board.
        Battle.Strike(enemy, stranger, 100);
        Assert.Equal(5, unit.Stat(StatType.CriticalDamage));
        Battle.Strike(enemy, faithful, 100);
        Assert.Equal(10, unit.Stat(StatType.CriticalDamage));
        // The hit does 10 plus the doubled 10. The reading right after it is back at 5, so one
        // critical hit uses up the bonus.
        Hit(unit, enemy);
        Assert.Equal((100 - 10 - 10, 5), (enemy.Health, unit.Stat(StatType.CriticalDamage)));
    }

    /// <summary>
    /// The first case meets both conditions, a mechanical victim and an adjacent tile. Each of the
    /// others breaks one of them.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.VengeanceForTheSerathon, 1, UnitTrait.Mechanical, 3)]
    [InlineData(TriggeredAbilityType.VengeanceForTheSerathon, 1, UnitTrait.Ranged, 0)]
    [InlineData(TriggeredAbilityType.VengeanceForTheSerathon, 2, UnitTrait.Mechanical, 0)]
    public void FallenMachinesBesideItAreAvenged(TriggeredAbilityType ability, int distance, UnitTrait trait, int level)
    {
        Configure(ability, "effectLevel 3");
        var unit = AddFriend(4, 4, With(ability));
        var victim = AddFriend(4, 4 + distance, With(trait));
        Battle.Strike(AddEnemy(8, 8), victim, 100);
        // A missing effect counts as level 0, so the cases without vengeance need no separate
        // assertion.
        Assert.Equal(level, unit.Entity.GetOwnedEffect(Battle.State, EffectType.MachineVengeance)?.GetEffectLevel() ?? 0);
    }

    [Fact]
    public void AMeleeKillShieldsThoseOfChaosBesideIt()
    {
        Configure(TriggeredAbilityType.WrathfulDevotion, "shieldHp 5 8");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.WrathfulDevotion, level: 2));
        // The first has the trait and is adjacent, the second is adjacent without the trait, and
        // the third has the trait but is three tiles away. Only the owner and the first get the 8
        // shield of level 2.
        Piece[] others = [AddFriend(4, 3, With(UnitTrait.Chaos)), AddFriend(5, 4), AddFriend(4, 7, With(UnitTrait.Chaos))];
        var victim = AddEnemy(4, 5);
        AddEnemy(8, 8);
        Hit(unit, victim, damage: 100);
        Assert.Equal([8, 8, 0, 0], new[] { unit }.Concat(others).Select(friend => friend.Stat(StatType.Shield)));
    }

    /// <summary>
    /// Reinforcements costs 9 at level 2, but just for a victim whose id is the configured Spawn.
    /// The overkill ability takes 20 percent of 100 health for another kind too. With nrOfSummons
    /// at 0 no new units come into play.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.Reinforcements, "dmg 7 9, unitId Spawn, nrOfSummons 0 0, damageProfile Psychic", "Spawn", 91)]
    [InlineData(TriggeredAbilityType.Reinforcements, "dmg 7 9, unitId Spawn, nrOfSummons 0 0, damageProfile Psychic", "Other", 100)]
    [InlineData(TriggeredAbilityType.TheWrathfulDead_Overkill, "healthPct 20, unitId Spawn, nrOfSummons 0", "Other", 80)]
    public void LossesHurtTheOneBehindThem(TriggeredAbilityType ability, string numbers, string victimId, int health)
    {
        Configure(ability, numbers);
        Configure(TriggeredAbilityType.TheWrathfulDead, numbers); // has the numbers for both
        Battle.Define("Other");
        var unit = AddFriend(4, 4, With(ability, level: 2));
        var (victim, enemy) = (Battle.Add(victimId, Battle.You, 0, 0), Battle.Add(victimId, Battle.Foe, 0, 4));
        AddEnemy(8, 8);
        // An enemy with the same id dies first and must cost nothing, so the loss below comes from
        // the death on the unit's own side.
        Battle.Strike(unit, enemy, 100);
        Assert.Equal(100, unit.Health);
        Battle.Strike(unit, victim, 100);
        Assert.Equal(health, unit.Health);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OneBecomesTwo(bool isOwnTurn)
    {
        Configure(TriggeredAbilityType.Split, "unitId Spawn, summonHp 30 40");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.Split, level: 2));
        AddFriend(0, 0);
        // The enemies surround the tile where the unit splits, so the halves have somebody within
        // reach wherever they appear.
        Piece[] enemies = [.. new[] { (4, 2), (4, 6), (2, 3), (2, 5), (6, 3), (6, 5), (3, 3), (5, 3), (3, 6), (5, 6) }.Select(tile => AddEnemy(tile.Item1, tile.Item2))];
        Battle.Start();
        if (!isOwnTurn) Battle.EndTurn(Battle.You);
        Battle.Strike(enemies[0], unit, 100);
        Assert.Equal(2, CountSpawned());
        Assert.All(DSL.WithEntityId("Spawn").Select(), half => Assert.Equal(40, half.GetStat(StatType.Health, StatPart.Current)));
        // A plain hit does 10, so the lost health divided by 10 counts the hits. The halves land
        // two in all when the split happens in their own turn and none in the enemy's.
        Assert.Equal(isOwnTurn ? 2 : 0, enemies.Sum(enemy => (100 - enemy.Health) / 10));
    }
}
