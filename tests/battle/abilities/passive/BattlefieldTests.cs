/*
 * Plays short battles to check what environment abilities, enhancements and power-ups do to the
 * units in them. A test first registers ability numbers through Add or AddEnhancement and places
 * units, then usually calls Start, and after that drives the battle with EndTurn, EndRound, Move
 * or Strike before it reads health, stats or survivors. Configuration has to come before the
 * battle begins, since abilities of this kind mostly act at its start or at a turn change. The
 * battle object is shared by the helpers and the test body, and power-ups are put on the board as
 * units of the environment player. Unless a test changes them, units have 100 health and 10
 * damage, on which the expected numbers rest.
 */
namespace KalnBattle.Tests;

/// <summary>What missions, enhancements and power-ups bring into a battle.</summary>
public class BattlefieldTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so configuration added in one
    /// case cannot leak into another.
    /// </summary>
    private readonly Battle _battle = new();

    private DSLFactory DSL => _battle.DSL;

    /// <summary>Numbers are written as in "hpPct 20 unitId Wolf": all of them count at every level.</summary>
    private void Add(TriggeredAbilityType type, string numbers, Action<AbilityConfiguration>? add = null)
    {
        // One configuration object is filled here and then registered in two places below, so both
        // registrations see the same numbers.
        var config = new AbilityConfiguration();
        // Names and values alternate: "hpPct 20 unitId Wolf" becomes the pairs hpPct/20 and
        // unitId/Wolf. An empty string gives no pairs and leaves the configuration empty. A name
        // without a value would end in a chunk of one, and reading pair[1] would throw.
        foreach (var pair in numbers.Split(' ', StringSplitOptions.RemoveEmptyEntries).Chunk(2))
        {
            // The name is tried against both enums, because variables hold a list of values by
            // level and constants a single value. The match is case-sensitive, and a name found in
            // neither enum is dropped without an error, so a typing mistake shows up only as a
            // missing number.
            if (Enum.TryParse<AbilityVariableType>(pair[0], out var variable)) config.Add(variable, new List<string> { pair[1] });
            if (Enum.TryParse<AbilityConstantType>(pair[0], out var constant)) config.Add(constant, pair[1]);
        }
        // The ability is registered both as an environment ability and as an ordinary triggered
        // one, so the same helper serves battlefield effects and abilities carried by units, such
        // as power-ups.
        _battle.Configuration.Abilities.AddEnvironmentAbility(type, config);
        _battle.Configuration.Abilities.Add(type, config);
        // Without a callback the ability is listed for the battle with no player named. With a
        // callback, the callback alone decides where it is listed; an empty one leaves the numbers
        // registered but activates nothing by itself.
        if (add == null) _battle.Configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = type });
        else add(config);
    }

    /// <summary>
    /// Both the enhancement and each of its targets get a stack of 2, so a test can tell an effect
    /// that counts per copy from one that does not. Without targets the list is empty.
    /// </summary>
    private void AddEnhancement(TriggeredAbilityType type, string numbers, params string[] targets) => Add(type, numbers, _ =>
        _battle.Configuration.EnvironmentAbilities.EnhancementsEnvironmentAbilities.Add(new()
        {
            ConfigId = type,
            Stack = 2,
            Targets = [.. targets.Select(target => new EnhancementTargetConfiguration { Target = target, Stack = 2 })],
        }));

    /// <summary>
    /// The list is a snapshot of living units by their current controller, so it must be asked for
    /// again after each step that may kill or summon somebody.
    /// </summary>
    private List<IEntity> Units(PlayerId player) =>
        DSL.AllAliveUnits().Select().FindAll(unit => unit.GetCurrentPlayerId(_battle.State) == player);

    /// <summary>
    /// Forty projectiles at 50 percent would be more than enough to kill both of your units, yet
    /// each ends at exactly 1 health. The enemy keeps 100, as the fire falls on your side.
    /// </summary>
    [Fact]
    public void ArtilleryAndFlakHurtButKillNobody()
    {
        Add(TriggeredAbilityType.EnvArtillerySupport, "nrOfProjectiles 40 hpPct 50");
        Add(TriggeredAbilityType.EnvFlakFire, "nrOfAttacks 2 hpPct 20");
        var flyer = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Flying));
        var walker = _battle.Add(Battle.You, 2, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 8);
        _battle.Start();
        Assert.Equal((1, 1, 100), (flyer.Health, walker.Health, enemy.Health));
        // The flag must not outlast the bombardment on a survivor.
        Assert.False(walker.Entity.HasFlag(UnitFlag.DisableTriggers));
    }

    /// <summary>
    /// Each attack takes 20 percent of what is left, not of the maximum: 100 becomes 80 and then
    /// 64. Two attacks on the full health would have left 60.
    /// </summary>
    [Fact]
    public void FlakHitsOnlyFlyers()
    {
        Add(TriggeredAbilityType.EnvFlakFire, "nrOfAttacks 2 hpPct 20");
        var flyer = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Flying));
        var walker = _battle.Add(Battle.You, 2, 4);
        _battle.Start();
        Assert.Equal((64, 100), (flyer.Health, walker.Health));
    }

    /// <summary>
    /// The units stand in row 0, in row 7 and in the middle, so that each shows when the
    /// bombardment gets to its row.
    /// </summary>
    [Fact]
    public void ABombardmentClosesInFromBothEnds()
    {
        Add(TriggeredAbilityType.EnvEndBombardment, "nrOfRounds 1 healthPct 10");
        var first = _battle.Add(Battle.You, 4, 0);
        var second = _battle.Add(Battle.Foe, 4, 7);
        var middle = _battle.Add(Battle.You, 4, 4);
        List<(int, int, int)> health = [];
        _battle.Start();
        for (var round = 0; round < 4; round++)
        {
            _battle.EndRound();
            health.Add((first.Health, second.Health, middle.Health));
        }
        // Marked in the second round, hit from the third on; the second row a round later.
        Assert.Equal((100, 100, 100), health[0]);
        // The 10 lost here is 10 percent of 100, and the unit in row 7 is still untouched.
        Assert.Equal((90, 100, 100), health[1]);
        // Only the direction is checked for the last rounds: the first unit keeps losing health,
        // the second has been reached, and row 4 is still out of reach after four rounds.
        Assert.True(health[3].Item1 < health[2].Item1 && health[3].Item2 < 100 && health[3].Item3 == 100);
    }

    /// <summary>
    /// Two hits of 10 make 20. The unit beside the target belongs to the other player and loses the
    /// same, so the strike does not ask whose unit it is.
    /// </summary>
    [Fact]
    public void AnAirStrikeComesATurnAfterItsMark()
    {
        Add(TriggeredAbilityType.EnvValkyrieStrike, "minDmg 10 maxDmg 10 nrOfHits 2");
        var target = _battle.Add(Battle.You, 4, 4);
        var beside = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        _battle.EndRound();
        Assert.Equal((100, 100), (target.Health, beside.Health));
        // A full round passes without damage, and the strike lands when your following turn ends.
        _battle.EndTurn(Battle.You);
        Assert.Equal((80, 80), (target.Health, beside.Health));
    }

    /// <summary>
    /// The two percentages are added before they are applied: 20 armour plus 50 and 10 percent of
    /// it is 32, where multiplying one after the other would give 33. Damage goes from 10 to 12.
    /// </summary>
    [Fact]
    public void EnemiesKeepTheirSupplies()
    {
        Add(TriggeredAbilityType.EnvArmourSupplies, "extraArmorPct 50");
        Add(TriggeredAbilityType.EnvFortified, "extraArmorPct 10 extraDmgPct 20");
        var enemy = _battle.Add(Battle.Foe, 4, 5, unit => unit.FixedArmor = 20);
        var yours = _battle.Add(Battle.You, 4, 4, unit => unit.FixedArmor = 20);
        _battle.Start();
        // This enemy is added after the start by the id of the first one, so it has the same 20
        // armour to begin with, and it must get the bonus on arrival.
        var late = _battle.Add("Unit1", Battle.Foe, 4, 7);
        Assert.Equal((32, 12), (enemy.Stat(StatType.FixedArmor), enemy.Damage));
        Assert.Equal((32, 12), (late.Stat(StatType.FixedArmor), late.Damage));
        Assert.Equal((20, 10), (yours.Stat(StatType.FixedArmor), yours.Damage));
    }

    /// <summary>
    /// The bonus goes to the unit whose id matches: damage 10 becomes 15 and maximum health 120.
    /// Current health rises along with the maximum, so the unit does not start out wounded.
    /// </summary>
    [Fact]
    public void OneKindOfUnitSurvivesLonger()
    {
        Add(TriggeredAbilityType.EnvSurvivalStatBoost, "unitId Unit1 dmgPct 50 healthPct 20");
        var strong = _battle.Add(Battle.You, 4, 4, unit => unit.VisualId = "Unit1");
        var other = _battle.Add(Battle.You, 4, 5, unit => unit.VisualId = "Unit2");
        _battle.Start();
        Assert.Equal((15, 120, 120), (strong.Damage, strong.MaxHealth, strong.Health));
        Assert.Equal((10, 100, 100), (other.Damage, other.MaxHealth, other.Health));
    }

    /// <summary>
    /// Your side has the first turn, so the enemy gets the shield of 25. It lasts one round and is
    /// gone afterwards.
    /// </summary>
    [Fact]
    public void WhoeverDoesNotBeginIsShielded()
    {
        Add(TriggeredAbilityType.EnvStartProtection, "shieldHp 25");
        var you = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        Assert.Equal((0, 25), (you.Stat(StatType.Shield), enemy.Stat(StatType.Shield)));
        _battle.EndRound();
        Assert.Equal(0, enemy.Stat(StatType.Shield));
    }

    /// <summary>
    /// The last two values are the full rounds to wait and the wolves expected. The first ability
    /// needs two rounds and one more turn of yours; the second acts after your first turn.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.EnvHeraldsOfDoom, "unitId Wolf nrOfSummons 2", 2, 2)]
    [InlineData(TriggeredAbilityType.EnvDovozSmash, "unitId Wolf nrOfSummons 3", 0, 3)]
    public void EnemiesGetReinforcements(TriggeredAbilityType type, string numbers, int rounds, int count)
    {
        Add(type, numbers);
        // Without movement the wolves stay where they appeared, which the distance check at the
        // end depends on.
        _battle.Define("Wolf", unit => unit.Movement = 0);
        var unit = _battle.Add(Battle.You, 4, 4);
        _battle.Add(Battle.Foe, 8, 8);
        _battle.Start();
        for (var round = 0; round < rounds; round++) _battle.EndRound();
        // Up to here the enemy has just the unit placed by the test, so the wolves did not come
        // early.
        if (rounds > 0) Assert.Single(Units(Battle.Foe));
        _battle.EndTurn(Battle.You);
        var wolves = Units(Battle.Foe).FindAll(enemy => enemy.GetUnitId() == "Wolf");
        Assert.Equal(count, wolves.Count);
        if (type == TriggeredAbilityType.EnvHeraldsOfDoom)
            Assert.All(wolves, wolf => Assert.Equal(2, _battle.Runner.InternalBattleQuery.GetDistance(wolf.GetMainTile(_battle.State), unit.Entity.GetMainTile(_battle.State))));
    }

    [Fact]
    public void SomethingComesThroughWhenAGiftedHeroDies()
    {
        // The three unit ids and healths are equal, so the outcome is the same whichever of them
        // is picked.
        Add(TriggeredAbilityType.EnvThinVeil, "extraDmgPct 50 unitId Wolf unitId_2 Wolf unitId_3 Wolf summonHp 40 summonHp_2 40 summonHp_3 40");
        _battle.Define("Wolf");
        _battle.Define("Late", unit => unit.Traits.AddRange([UnitTrait.Hero, UnitTrait.Thessik]));
        // The summoned unit belongs to this player, in a team apart from both sides, so the player
        // must exist before the battle starts.
        _battle.Configuration.Player.Players.Add((PlayerId)14, new() { Name = "Wild", PlayerType = PlayerType.AI, TeamId = TeamId.Team3 });
        var hero = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.AddRange([UnitTrait.Hero, UnitTrait.Thessik]));
        var plain = _battle.Add(Battle.You, 2, 4, unit => unit.Traits.Add(UnitTrait.Hero));
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        var late = _battle.Add("Late", Battle.You, 6, 1);
        // The gift asks for both traits: a hero without the second one gets nothing, while a unit
        // with both gets it even when it joins after the start.
        Assert.Equal((true, false, true), (hero.Has(EffectType.ThinVeil_ExtraDamage), plain.Has(EffectType.ThinVeil_ExtraDamage), late.Has(EffectType.ThinVeil_ExtraDamage)));
        // The death of the hero without the gift comes first and must bring nobody, so the single
        // unit found later can be due only to the second death.
        _battle.Strike(enemy, plain, 200);
        Assert.Empty(Units((PlayerId)14));
        _battle.Strike(enemy, hero, 200);
        Assert.Equal(40, Assert.Single(Units((PlayerId)14)).GetStat(StatType.Health, StatPart.Current));
    }

    /// <summary>
    /// The unit falls in the enemy's turn and is back when that turn ends, at full health, on its
    /// old tile and ready to act.
    /// </summary>
    [Fact]
    public void AmbushersReturnInThePlaceOfADecoyATurnAfterTheyFell()
    {
        // The ability takes no numbers; the empty string registers it with an empty configuration.
        Add(TriggeredAbilityType.EnvAmbushResurrect, "");
        // Those who fall leave decoys behind.
        Add(TriggeredAbilityType.Ambush, "unitToSpawn Decoy", _ => { });
        _battle.Define("Decoy", unit => unit.Traits.AddRange([UnitTrait.Decoy, UnitTrait.Steppable]));
        var fallen = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Ambush));
        // This ambusher is never struck and must simply stay alive when the other returns.
        var early = _battle.Add(Battle.You, 2, 2, unit => unit.Traits.Add(UnitTrait.Ambush));
        _battle.Add(Battle.You, 0, 0);
        var enemy = _battle.Add(Battle.Foe, 8, 8);
        _battle.Start();
        _battle.EndTurn(Battle.You);
        _battle.Strike(enemy, fallen, 200);
        Assert.False(fallen.IsAlive);
        _battle.EndTurn(Battle.Foe);
        Assert.Equal((true, 100, _battle.Tile(4, 4)), (fallen.IsAlive, fallen.Health, fallen.Entity.GetMainTile(_battle.State)));
        Assert.Equal((true, false), (early.IsAlive, fallen.Entity.HasFlag(UnitFlag.TurnFinished)));
    }

    [Fact]
    public void ComputersGetHelpOfOneKind()
    {
        // The two unit counts differ so that the result shows which one applies: the enemy
        // computer gets 2 wolves, the second count.
        Add(TriggeredAbilityType.EnvAllyAndEnemyNpcs, "nrOfUnitIds 1 unitId Wolf nrOfUnits 1 nrOfUnits_2 2 spawnHp 30");
        // Naming a player in the list entry limits this ability to your side, unlike the entries
        // that Add makes by default.
        Add(TriggeredAbilityType.EnvFactionSummons, "unitId Wolf nrOfSummons 1 summonHp 40", _ =>
            _battle.Configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = TriggeredAbilityType.EnvFactionSummons, PlayerId = Battle.You }));
        _battle.Define("Wolf", unit => unit.Movement = 0);
        // Only the enemy is turned into a computer player, so your side must receive nothing from
        // the first ability.
        _battle.Configuration.Player.Players[Battle.Foe].PlayerType = PlayerType.AI;
        _battle.Add(Battle.You, 0, 0);
        _battle.Add(Battle.Foe, 8, 8);
        _battle.Start();
        Assert.Equal([30, 30], Wolves(Battle.Foe));
        Assert.Equal([40], Wolves(Battle.You));

        // Returning the healths lets one comparison check both the number of wolves and which
        // ability sent them, 30 or 40.
        List<int> Wolves(PlayerId player) =>
            Units(player).FindAll(unit => unit.GetUnitId() == "Wolf").ConvertAll(wolf => wolf.GetStat(StatType.Health, StatPart.Current));
    }

    /// <summary>
    /// Of four spawn points one is taken by the guard, so three are free: 2 wanted wolves all fit,
    /// while of 5 wanted only 3 arrive.
    /// </summary>
    [Theory, InlineData(2, 2), InlineData(5, 3)]
    public void AGarrisonTakesTheFreeSpawnPointsOfTheEnemy(int wanted, int count)
    {
        Add(TriggeredAbilityType.EnvGarrison, $"unitId Wolf nrOfSummons {wanted} summonHp 40");
        _battle.Define("Wolf");
        _battle.Define("Guard");
        _battle.Configuration.Board.SpawnPointSets = [new()
        {
            SpawnPointGroups = [new()
            {
                // Only the row is set for the points below, which leaves their column at 0; the
                // wolves are later expected in that column.
                TeamWithPlayerIndex = TeamWithPlayerIndex.Team2Player1,
                SpawnPoints = [.. Enumerable.Range(0, 4).Select(row => new SpawnPointConfiguration { Row = row })],
            }],
        }];
        // The guard comes from the configuration and not from the test, so it already holds row 0
        // when the garrison looks for room.
        _battle.Configuration.PredefinedUnits = [new() { Id = Battle.Foe, Units = [new("Guard")] }];
        var wolves = Units(Battle.Foe).FindAll(unit => unit.GetUnitId() == "Wolf");
        Assert.Equal(count, wolves.Count);
        Assert.All(wolves, wolf => Assert.Equal((0, 40), (wolf.GetMainTile(_battle.State)!.GetCoordinates().Column, wolf.GetStat(StatType.Health, StatPart.Current))));
        Assert.Equal("Guard", _battle.Tile(0, 0).GetUnit(_battle.State)?.GetUnitId());
    }

    /// <summary>
    /// All five wolves must stand next to the hero, and not next to the enemy or anywhere else on
    /// the board.
    /// </summary>
    [Fact]
    public void HelpComesBesideThoseWhomItHelps()
    {
        Add(TriggeredAbilityType.EnvFactionSummons, "unitId Wolf nrOfSummons 5 summonHp 40", _ =>
            _battle.Configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = TriggeredAbilityType.EnvFactionSummons, PlayerId = Battle.You }));
        _battle.Define("Wolf");
        var hero = _battle.Add(Battle.You, 2, 2);
        _battle.Add(Battle.Foe, 6, 6);
        _battle.Start();
        var wolves = Units(Battle.You).FindAll(unit => unit.GetUnitId() == "Wolf");
        Assert.Equal((5, 5), (wolves.Count, wolves.Count(wolf => _battle.Runner.BattleQuery.AreEntitiesAdjacent(wolf, hero.Entity))));
    }

    [Fact]
    public void HeroesArriveWithTheShieldThatWasCollected()
    {
        Add(TriggeredAbilityType.EnvReinforcementShield, "");
        // The empty callback makes the numbers of the power-up known without putting one on the
        // board.
        Add(TriggeredAbilityType.PowerUp_ReinforcementShield, "shieldPct 10", _ => { });
        // The 20 collected by your player becomes a shield of 20 for your hero; the enemy's player
        // has collected nothing, so his hero arrives with 0.
        _battle.Configuration.Player.Players[Battle.You].ReinforcementShield = 20;
        var unit = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Hero));
        var enemy = _battle.Add(Battle.Foe, 4, 8, unit => unit.Traits.Add(UnitTrait.Hero));
        _battle.Start();
        Assert.Equal((20, 0), (unit.Stat(StatType.Shield), enemy.Stat(StatType.Shield)));
    }

    /// <summary>
    /// Two copies heal 10 percent of 100 twice, from 50 to 70, and bring two wolves of 30 health.
    /// The enemy's wounded unit stays at 50.
    /// </summary>
    [Fact]
    public void EnhancementsCountAsOftenAsThereAreCopies()
    {
        AddEnhancement(TriggeredAbilityType.EnhancementRegeneration, "hpPct 10");
        AddEnhancement(TriggeredAbilityType.EnhancementSummonJester, "unitId Wolf nrOfSummons 1 summonHp 30");
        var hero = _battle.Add(Battle.You, 4, 4, unit =>
        {
            unit.Traits.Add(UnitTrait.Hero);
            unit.RemainingHealth = 50;
        });
        var second = _battle.Add(Battle.You, 2, 4);
        // The targets are the ids given to the first two units added. Each gets 1 extra hit,
        // although the stack of a target is 2.
        AddEnhancement(TriggeredAbilityType.EnhancementHitBoost, "extraHits 1", "Unit1", "Unit2");
        _battle.Define("Wolf", unit => unit.Movement = 0);
        var other = _battle.Add(Battle.Foe, 4, 8, unit => unit.RemainingHealth = 50);
        _battle.Start();
        Assert.Equal((70, 50), (hero.Health, other.Health));
        Assert.Equal([30, 30], Units(Battle.You).FindAll(unit => unit.GetUnitId() == "Wolf").ConvertAll(wolf => wolf.GetStat(StatType.Health, StatPart.Current)));
        Assert.Equal((1, 1, 0), (hero.Stat(StatType.ExtraHits), second.Stat(StatType.ExtraHits), other.Stat(StatType.ExtraHits)));
    }

    /// <summary>
    /// Percentages are taken from the maximum of 100 and not from the 50 health left: 10 percent
    /// gives 10 armour, 20 percent heals to 70 or shields for 20, and 50 percent more health lifts
    /// 50 to 100.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.PowerUp_Damage, "dmgPct 50", StatType.Attack, 15)]
    [InlineData(TriggeredAbilityType.PowerUp_Health, "healthPct 50", StatType.Health, 100)]
    [InlineData(TriggeredAbilityType.PowerUp_Hits, "extraHit 1", StatType.ExtraHits, 1)]
    [InlineData(TriggeredAbilityType.PowerUp_MeleeHits, "extraHit 2 shieldPct 0", StatType.ExtraHitsMelee, 2)]
    [InlineData(TriggeredAbilityType.PowerUp_Armor, "healthPct 10", StatType.FixedArmor, 10)]
    [InlineData(TriggeredAbilityType.PowerUp_Healing, "HealPercentage 20", StatType.Health, 70)]
    [InlineData(TriggeredAbilityType.PowerUp_ReactivateAbility, "shieldPct 20 nrOfRounds 1", StatType.Shield, 20)]
    public void WhoeverStepsOnAPowerUpGetsSomething(TriggeredAbilityType powerUp, string numbers, StatType stat, int value)
    {
        Add(powerUp, numbers, _ => { });
        var unit = _battle.Add(Battle.You, 4, 4, configuration => configuration.RemainingHealth = 50);
        var shot = _battle.Add(Battle.You, 6, 4, configuration => configuration.RemainingHealth = 50);
        PutPowerUp(powerUp, 4, 5);
        var other = PutPowerUp(powerUp, 6, 5);
        _battle.Start();
        var before = shot.Stat(stat);
        // Destroying a power-up from afar removes it but gives nothing to the one who did it; the
        // bonus needs a step onto its tile.
        _battle.Strike(shot, other, 500);
        Assert.Equal((false, before), (other.IsAlive, shot.Stat(stat)));
        _battle.Move(unit, 4, 5);
        Assert.Equal(value, unit.Stat(stat));
    }

    /// <summary>
    /// A power-up is a unit of the environment that others can step on. Its weapons are removed so
    /// that it takes no part in the fighting, and the ability it carries needs its numbers
    /// registered separately.
    /// </summary>
    private Piece PutPowerUp(TriggeredAbilityType powerUp, int column, int row) => _battle.Add(Battle.Environment, column, row, unit =>
    {
        unit.Traits.Add(UnitTrait.Steppable);
        unit.PassiveAbilities.Add(powerUp);
        unit.Weapons.Clear();
    });

    /// <summary>The opponent of a live match is a person on another device.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void ABombBurstsAmongEnemiesOnly(bool isOnAnotherDevice)
    {
        // After the step to row 5 the enemy in row 7 is 2 away and loses 10, while the one in row
        // 8 is 3 away and is spared. The friend next to the bomb is spared as well.
        Add(TriggeredAbilityType.PowerUp_Bomb, "minDmg 10 maxDmg 10 range 2", _ => { });
        var (own, other) = isOnAnotherDevice ? (Battle.Foe, Battle.You) : (Battle.You, Battle.Foe);
        var unit = _battle.Add(own, 4, 4);
        var friend = _battle.Add(own, 3, 5);
        var enemy = _battle.Add(other, 4, 7);
        var far = _battle.Add(other, 4, 8);
        PutPowerUp(TriggeredAbilityType.PowerUp_Bomb, 4, 5);
        _battle.Start();
        // In the second case the moving unit belongs to the other player, whose turn has to begin
        // before it can move.
        if (isOnAnotherDevice) _battle.EndTurn(Battle.You);
        _battle.Move(unit, 4, 5);
        Assert.Equal((100, 100, 90, 100), (unit.Health, friend.Health, enemy.Health, far.Health));
    }

    /// <summary>
    /// The enemy in row 8 of the same column dies and the champion appears on his tile, on your
    /// side. The second enemy leaves the opponent with a unit after that.
    /// </summary>
    [Fact]
    public void AHeroTakesThePlaceOfAnEnemy()
    {
        Add(TriggeredAbilityType.PowerUp_HeroSpawn, "heroId Champion", _ => { });
        _battle.Define("Champion", unit => unit.Traits.Add(UnitTrait.Hero));
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 8);
        _battle.Add(Battle.Foe, 2, 8);
        PutPowerUp(TriggeredAbilityType.PowerUp_HeroSpawn, 4, 5);
        _battle.Start();
        _battle.Move(unit, 4, 5);
        Assert.False(enemy.IsAlive);
        var champion = Units(Battle.You).Single(hero => hero.GetUnitId() == "Champion");
        Assert.Equal(_battle.Tile(4, 8), champion.GetMainTile(_battle.State));
    }
}
