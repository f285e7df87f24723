/*
 * Checks that a BattleForecast foretells what a blow, an ability or a way will do. Predict takes
 * the unit, the tile it walks to first or null, the target and the ability, and returns what the
 * affected units may lose, from Least to Most. FindHeldUp, Find, Landing, IsVictory and IsDefeat
 * are read from the same object after Predict. PredictStrike turns the question round and tells
 * how hard an enemy may hit a hero on a given tile. Some tests play the same move afterwards and
 * compare. Scene places pieces from a text: u is the user, capitals are enemies, a is a friend.
 */
namespace KalnBattle.Tests;

/// <summary>
/// Several expected numbers rest on a plain piece having 100 health and dealing 10 with a blow.
/// </summary>
public class AbilityForecastTests
{
    /// <summary>Heroes whom a person has placed are no part of the configuration, so a battle set up from it alone is over at once.</summary>
    [Fact]
    public void WhatAbilitiesDoIsForetoldForHeroesWhoWerePlacedLaterToo()
    {
        var battle = new Battle();
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        var (knight, enemy) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.Foe, 4, 5));
        battle.Start();

        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType());

        Assert.Contains(foretold, unit => unit.Unit == enemy.Id && unit.IsHurt);
        // The forecast has not played the blow on the live battle: the enemy in it is still
        // unhurt.
        Assert.Equal(100, enemy.Health);
    }

    /// <summary>The spikes leap at random, and not always to the friend beside the target.</summary>
    [Theory, InlineData("4/6"), InlineData("3/6"), InlineData("5/6"), InlineData("3/7")]
    public void WhomLuckMayStrikeAmongFriendsIsForetold(string friend)
    {
        // Four to six spikes with at most two on a tile spread over two tiles or more, so a single
        // run of the ability could miss a friend whom another run strikes.
        var scene = new Scene(ActiveAbilityType.FrostSpikes, "minProjectiles 4, maxProjectiles 6, minProjectilesPerTile 1, maxProjectilesPerTile 2, dmg 5", $"A 4/5, a {friend}").Start();
        var foretold = new BattleForecast(scene.Battle.Runner).Predict(scene["u"].Entity, null, scene["A"].Entity, ActiveAbilityType.FrostSpikes);
        Assert.Contains(foretold, unit => unit.Unit == scene["a"].Id && unit.IsHurt);
    }

    /// <summary>One of them will be struck besides the target, and any of them may be.</summary>
    [Fact]
    public void EverybodyToWhomAnAbilityMayLeapIsForetold()
    {
        // B to F stand around A. Only one of them will be struck, so their Least is 0 while their
        // Most is the full 6; the target's own 5 is certain.
        var scene = new Scene(ActiveAbilityType.StormOfWrath, "damageProfile Energy, maxAdjacentTargets 1, minDmg 5, maxDmg 6", "A 4/5, B 3/5, C 3/6, D 4/6, E 5/6, F 5/5").Start();
        var foretold = new BattleForecast(scene.Battle.Runner).Predict(scene["u"].Entity, null, scene["A"].Entity, ActiveAbilityType.StormOfWrath);
        Assert.Equal([(5, 6), (0, 6), (0, 6), (0, 6), (0, 6), (0, 6)], "ABCDEF".Select(name => foretold.Find(unit => unit.Unit == scene[$"{name}"].Id)).Select(unit => (unit.Least, unit.Most)));
    }

    /// <summary>Each hit can be blocked, also those on a unit that nothing would kill.</summary>
    [Theory, InlineData(1, 19, 60), InlineData(3, 57, 180)]
    public void TheLeastCountsABlockOfEachHit(int hits, int least, int most)
    {
        var battle = new Battle();
        var knight = battle.Add(Battle.You, 4, 4, unit => (unit.Damage, unit.Weapons) = (60, [new() { DamageProfileType = DamageProfileType.Physical, Hits = hits }]));
        // A block takes 41 of 60 and leaves 19. Least assumes it for each hit, 3 x 19 = 57, and
        // Most for none, 3 x 60 = 180. The 1000 health keep both sums from being cut off at what
        // the target has.
        var enemy = battle.Add(Battle.Foe, 4, 5, unit => (unit.Health, unit.BlockChance, unit.BlockDamage) = (1000, 20, 41));
        battle.Start();
        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType()).Find(unit => unit.Unit == enemy.Id);
        Assert.Equal((least, most), (foretold.Least, foretold.Most));
    }

    /// <summary>A certain one is in the numbers.</summary>
    [Theory, InlineData(0, false, 40), InlineData(30, true, 40), InlineData(100, false, 90)]
    public void WhomACriticalHitWouldHurtMoreThanToldIsKnown(int chance, bool isTold, int most)
    {
        // At 30 percent the 50 extra stay out of Most and only the flag tells of them. At 100
        // percent they are certain, so Most is 40 + 50 = 90 and there is nothing left to flag.
        var scene = new Scene(ActiveAbilityType.SilentDeath, "nrOfTargets 2, damageProfile Eviscerate, nrOfHits 1, minDmg 40, maxDmg 40", $"u 4/4 CritChance={chance} CritDamage=50, A 4/5, B 4/6").Start();
        var foretold = new BattleForecast(scene.Battle.Runner).Predict(scene["u"].Entity, null, scene["A"].Entity, ActiveAbilityType.SilentDeath);
        Assert.Equal([(isTold, most), (isTold, most)], "AB".Select(name => foretold.Find(unit => unit.Unit == scene[$"{name}"].Id)).Select(unit => (unit.MightBeCritical, unit.Most)));
    }

    /// <summary>A friend beside the target may block the fire of the shots, or be hit by it critically, also when somebody else has told the shooter to shoot.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheWorstThatLuckDoesToAFriendIsForetold(bool isTold)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.FireOfAbsolution, AbilityBench.Numbers("chance 50, nrOfHits 1, dmg 35"));
        var shooter = battle.Add(Battle.You, 4, 5, unit =>
        {
            (unit.CritChance, unit.CritDamage) = (15, 50);
            unit.PassiveAbilities.Add(TriggeredAbilityType.FireOfAbsolution);
            unit.Weapons = [new() { DamageProfileType = DamageProfileType.Projectile, Hits = 3, Range = 3 }];
        });
        var friend = battle.Add(Battle.You, 4, 3, unit => (unit.FixedArmor, unit.BlockChance, unit.BlockDamage) = (20, 20, 50));
        var enemy = battle.Add(Battle.Foe, 5, 3);
        battle.Configuration.Abilities.Add(ActiveAbilityType.MightOfHeroes, AbilityBench.Numbers("range 3, extraDmg 0, extraArmor 0, extraHit 0"));
        var leader = battle.Add(Battle.You, 4, 6, unit => unit.ActiveAbilities.Add(ActiveAbilityType.MightOfHeroes));
        battle.Start();

        BattleForecast forecast = new(battle.Runner);
        // The leader's order names only the shooter and not whom he is to shoot, so the forecast
        // has to follow the shot that comes of it. The order itself adds 0 to damage, armor and
        // hits, so both rows expect the same number.
        var foretold = isTold ? forecast.Predict(leader.Entity, null, shooter.Entity, ActiveAbilityType.MightOfHeroes)
            : forecast.Predict(shooter.Entity, null, enemy.Entity, shooter.Entity.GetNormalAttackType());

        // 35 for the fire and 50 for a critical hit, less 20 armor, make 65. The block is left out
        // as it would lessen the harm. The 15 percent chance of a critical hit is counted here,
        // unlike for the enemies in the test above, who only get a flag.
        Assert.Equal(35 + 50 - 20, foretold.Find(unit => unit.Unit == friend.Id).Most);
    }

    /// <summary>Whoever is told that high ground helps counts on it.</summary>
    [Theory, InlineData(ActiveAbilityType.PlasmaGrenade, false), InlineData(ActiveAbilityType.HellfireShells, true)]
    public void WhetherAnAbilityGainsFromHighGroundIsForetold(ActiveAbilityType ability, bool gains)
    {
        var scene = new Scene(ability, "range 3, damageProfile Blast, nrOfHits 1, nrOfHits_2 1, extraHit 1, minDmg 20, maxDmg 20", "A 4/5");
        scene.Battle.Configuration.Damage.ElevationBonus = 25;
        // The bonus is configured before the start, but the tile is raised after it, on the entity
        // that the running battle holds.
        scene.Start();
        var (unit, target) = (scene["u"].Entity, scene["A"].Entity);
        unit.GetMainTile(scene.Battle.State)!.GetComponent<TileComponent>().Elevation = 1;
        var modifiers = new BattleForecast(scene.Battle.Runner).FindModifiers(unit, null, target, ability);
        Assert.Equal(gains, modifiers?.Exists(it => it.ModifierSourceType == DamageModifierSource.Elevation && it.Multiplier == 25) == true);
    }

    /// <summary>Players count on the number, so it is that of the hardest strike, from the best place. It counts in full what the hero no longer has, and a place where he would be healed takes nothing off it.</summary>
    [Theory]
    [InlineData(0, 0, 40), InlineData(1, 0, 50), InlineData(0, 5, 40), InlineData(0, 90, 90), InlineData(0, 0, 40, EffectType.FirstAidHeal), InlineData(0, 90, 90, null, 20)]
    public void TheHardestStrikeThatIsReadyIsTold(int elevation, int byAbility, int most, EffectType? ground = null, int health = 0)
    {
        var battle = new Battle();
        battle.Configuration.Damage.ElevationBonus = 25;
        // Only 4/3 is raised, and it lies right beside 4/4. At elevation 1 the bonus of 25 percent
        // turns 40 into 50, so the number shows from which place the strike was counted.
        battle.Configuration.Board.Tiles[4].Tile[3].Elevation = elevation;
        battle.Configuration.Abilities.Add(ActiveAbilityType.ReapingScythe, AbilityBench.Numbers($"minDmg {byAbility}, maxDmg {byAbility}, nrOfHits 1, cooldownTurns 0"));
        var hero = battle.Add(Battle.You, 4, 6, unit => unit.Health = health > 0 ? health : unit.Health);
        // With byAbility 0 he does not have the scythe at all; with 5 he has it, but his blow of
        // 40 is harder.
        var enemy = battle.Add(Battle.Foe, 4, 1, unit => (unit.Damage, unit.ActiveAbilities) = (40, byAbility > 0 ? [ActiveAbilityType.ReapingScythe] : []));
        battle.Start();
        if (ground is { } effect) battle.AddEffect(battle.Tile(4, 4), effect, turns: 9);
        // The hero stands at 4/6, but the question is about 4/4, as if he had gone there. With 20
        // health he is still told 90, and healing ground leaves the 40 as it is.
        var strike = new BattleForecast(battle.Runner).PredictStrike(hero.Entity, battle.Tile(4, 4), enemy.Entity, [battle.Tile(4, 2), battle.Tile(4, 3), battle.Tile(3, 3)]);
        // The expected ability is derived from the number: above 50 it is the scythe, otherwise
        // the ordinary attack. A new row has to keep to that.
        Assert.Equal((most > 50 ? ActiveAbilityType.ReapingScythe : enemy.Entity.GetNormalAttackType(), most, 0, 0), strike);
    }

    /// <summary>The fire that a blow lights burns whoever stays in it when his own turn begins, and one that burns there already does so once, if it lasts until then.</summary>
    [Theory]
    [InlineData(false, 0, 0), InlineData(false, 9, 10), InlineData(false, 2, 0), InlineData(true, 0, 10), InlineData(true, 9, 10), InlineData(true, 2, 10)]
    public void WhatAStrikeLeavesOnTheGroundIsTold(bool lightsFire, int burnsAlready, int later)
    {
        var battle = new Battle();
        // 10 percent of the hero's 100 health makes the 10 in the rows.
        battle.Configuration.Abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, new(AbilityConstantType.hpPct, 10));
        battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Flame, new(DamageProfileType.Flame, 0, lightsFire ? [DamageTrait.OnFire] : []));
        var hero = battle.Add(Battle.You, 4, 4);
        var enemy = battle.Add(Battle.Foe, 4, 3, unit => (unit.Damage, unit.Weapons) = (40, [new() { DamageProfileType = DamageProfileType.Flame, Hits = 1 }]));
        battle.Start();
        // Fire of 9 turns still burns when the hero's next turn begins and costs 10; one of 2
        // turns has gone out by then and costs nothing. Where the blow lights fire on top of it,
        // the cost is still 10 and not 20.
        if (burnsAlready > 0) battle.AddEffect(hero.Entity.GetMainTile(battle.State)!, EffectType.Fire, turns: burnsAlready);
        var strike = battle.Runner.EnemyReach.FindStrikes(hero.Entity, battle.Tile(4, 4), battle.Player(Battle.You).Id).Single();
        Assert.Equal((40, later), (strike.Most, strike.Later));
        // Now the same strike is really played. The hero stays where he is, and the fire takes its
        // share once the enemy's turn has ended and his own begins.
        battle.EndTurn(Battle.You);
        battle.Attack(enemy, hero);
        battle.EndTurn(Battle.Foe);
        Assert.Equal(100 - 40 - later, hero.Health);
    }

    /// <summary>A run, a volley that scatters, and a dive that goes on from whoever stands before him.</summary>
    [Theory, InlineData(ActiveAbilityType.UnstoppableMomentumReworked), InlineData(ActiveAbilityType.BasiliskBarrage), InlineData(ActiveAbilityType.SlashingDive)]
    public void StrikesFromFarAwayAreTold(ActiveAbilityType ability)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(ability, AbilityBench.Numbers("dmg 30, minDmg 30, maxDmg 30, nrOfHits 1, extraDmg 0, effectTurns 1, effectTurns_2 1, nrOfProjectiles 4, nrOfProjectiles_2 4"));
        var hero = battle.Add(Battle.You, 4, 7);
        // The dive needs somebody on its way: it goes on from the one at 4/6 to the hero behind
        // him.
        if (ability == ActiveAbilityType.SlashingDive) battle.Add(Battle.You, 4, 6);
        var enemy = battle.Add(Battle.Foe, 4, 1, unit => unit.ActiveAbilities = [ability]);
        battle.Start();
        var strike = new BattleForecast(battle.Runner).PredictStrike(hero.Entity, battle.Tile(4, 7), enemy.Entity, [battle.Tile(4, 1), battle.Tile(4, 5)]);
        // A missing strike compares as null and false, so it fails the check instead of throwing.
        // How many hits of 30 may land is left open.
        Assert.Equal((ability, true), (strike?.Ability, strike?.Most >= 30));
    }

    /// <summary>Some strike harder out of a run, or at whom somebody has hurt before them, some once more in dying, and some drop a bomb as they come.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.AvalancheOfMuscle, 47), InlineData(TriggeredAbilityType.SmellFear, 47), InlineData(TriggeredAbilityType.FinalJustice, 80), InlineData(TriggeredAbilityType.BombsAway, 60)]
    public void WhatMakesAStrikeHarderByThenIsTold(TriggeredAbilityType passive, int most)
    {
        var battle = new Battle();
        // On top of the blow of 40 come 7 extra damage, a second blow of 40 or a bomb of 20, which
        // gives 47, 80 and 60.
        battle.Configuration.Abilities.Add(passive, AbilityBench.Numbers("extraDmg 7, extraDmg_2 0, minDmg 20, maxDmg 20, nrOfHits 1"));
        var hero = battle.Add(Battle.You, 4, 4);
        var enemy = battle.Add(Battle.Foe, 4, 1, unit => (unit.Damage, unit.PassiveAbilities) = (40, [passive]));
        battle.Start();
        Assert.Equal(most, new BattleForecast(battle.Runner).PredictStrike(hero.Entity, battle.Tile(4, 4), enemy.Entity, [battle.Tile(4, 2), battle.Tile(4, 3)])?.Most);
    }

    /// <summary>Ice stops whoever steps on it. The longer way around takes a step more.</summary>
    [Theory, InlineData(2, true), InlineData(3, false)]
    public void AFriendWhoseWayTheAbilityBarsIsNamed(int steps, bool isHeldUp)
    {
        // From 4/0 the friend needs just 2 steps, by 4/1 to 4/2, to stand beside A. With ice on
        // that way 2 steps no longer do, but 3 take him around it.
        var scene = new Scene(ActiveAbilityType.GreatFrostAxe, "damageProfile Physical, nrOfHits 1, minDmg 5, maxDmg 5", $"u 6/1, B 5/1, A 4/3, a 4/0 Movement={steps}").Start();
        BattleForecast forecast = new(scene.Battle.Runner);
        // The forecast is made first, and FindHeldUp is then asked with the same unit, place,
        // target and ability.
        forecast.Predict(scene["u"].Entity, null, scene["B"].Entity, ActiveAbilityType.GreatFrostAxe);
        Assert.Equal(isHeldUp ? scene["a"].Entity : null, forecast.FindHeldUp(scene["u"].Entity, null, scene["B"].Entity, ActiveAbilityType.GreatFrostAxe));
    }

    /// <summary>The hardest first blow kills, and only whoever survives the weakest strikes back, as hard as he can.</summary>
    [Fact]
    public void TheHardestCounterBlowIsForetoldThoughTheHardestBlowKills()
    {
        var battle = new Battle();
        // The blow of 100 varies from 80 to 120 against 100 health, so it may or may not kill. If
        // the enemy lives he strikes back with 50 and up to 20 percent more, which is 60. If he
        // falls there is no counter blow, so Least is 0.
        battle.Configuration.Damage.DamageSpreadPercentage = 20;
        battle.Configuration.Abilities.Add(TriggeredAbilityType.AutoCounterAttack, AbilityBench.Numbers("dmgPct 100"));
        var knight = battle.Add(Battle.You, 4, 4, unit => unit.Damage = 100);
        battle.Add(Battle.You, 8, 0);
        var enemy = battle.Add(Battle.Foe, 4, 5, unit => (unit.Damage, unit.PassiveAbilities) = (50, [TriggeredAbilityType.AutoCounterAttack]));
        battle.Start();
        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType()).Find(unit => unit.Unit == knight.Id);
        Assert.Equal((0, 60), (foretold.Least, foretold.Most));
    }

    /// <summary>Whoever may fall before the blow must not be promised its least, whether health or a shield would take it.</summary>
    [Theory, InlineData(0, 120, true), InlineData(70, 120, true), InlineData(70, 20, false)]
    public void ABlowThatMayNeverComeIsNotPromised(int shield, int dealtBefore, bool isCorrected)
    {
        var battle = new Battle();
        // The enemy strikes first, with 20 up to dealtBefore. 120 may kill the knight with his 100
        // health, so his own blow of 50 may not come and its Least is 0. 20 cannot kill him, and
        // the 50 stand.
        battle.Configuration.Abilities.Add(TriggeredAbilityType.MartialSuperiority, AbilityBench.Numbers($"minDmg 20, maxDmg {dealtBefore}, nrOfHits 1"));
        var knight = battle.Add(Battle.You, 4, 4, unit => unit.Damage = 50);
        battle.Add(Battle.You, 8, 0);
        var enemy = battle.Add(Battle.Foe, 4, 5, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.MartialSuperiority));
        battle.Start();
        var cover = enemy.Entity.GetComponent<ShieldComponent>();
        cover.Initialize(shield);
        cover.Friendly = true;
        BattleForecast forecast = new(battle.Runner);
        forecast.Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType());
        // What the blow alone would take.
        var ofShield = Math.Min(shield, 50);
        DamagePredictionResult blow = new() { CurrentHealth = 100, CurrentShield = shield, DefaultScenario = new(100, new(new(50 - ofShield, 50 - ofShield), default, new(ofShield, ofShield))), BlockScenarios = [] };
        // In these rows Corrects is true just where Least falls below that of the plain blow. A
        // missing entry gives a Most of 0, which no row expects, so it fails.
        Assert.Equal((isCorrected, isCorrected ? 0 : 50, 50), forecast.Find(enemy.Entity) is { } told ? (told.Corrects(blow), told.Least, told.Most) : default);
    }

    /// <summary>The weakest blows leave the enemy alive, the hardest tear him to pieces, and only those between let him strike once more.</summary>
    [Fact]
    public void WhatOnlyBlowsOfMediumStrengthBringIsForetold()
    {
        var battle = new Battle();
        // Three hits of 60 to 140 make 180 to 420. 180 leaves the enemy alive with his 210 health
        // and 420 is twice what he has, so the two ends alone would show no last blow. In between
        // he strikes with 50 and up to 40 percent more, which is 70.
        battle.Configuration.Damage.DamageSpreadPercentage = 40;
        battle.Configuration.Abilities.Add(TriggeredAbilityType.FinalJustice, new());
        var knight = battle.Add(Battle.You, 4, 4, unit => (unit.Damage, unit.Weapons) = (100, [new() { DamageProfileType = DamageProfileType.Physical, Hits = 3 }]));
        var enemy = battle.Add(Battle.Foe, 4, 5, unit => (unit.Health, unit.Damage, unit.PassiveAbilities) = (210, 50, [TriggeredAbilityType.FinalJustice]));
        battle.Add(Battle.Foe, 8, 0);
        battle.Start();
        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType()).Find(unit => unit.Unit == knight.Id);
        Assert.Equal((0, 70), (foretold.Least, foretold.Most));
    }

    /// <summary>The second blow is unlikely, and falls on the target or on somebody beside it.</summary>
    [Fact]
    public void AnUnlikelyBlowIsForetoldForEachWhomItMayStrike()
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.DeathToTheFalseSovereign, AbilityBench.Numbers("chance 30"));
        var knight = battle.Add(Battle.You, 4, 4, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.DeathToTheFalseSovereign));
        // All five stand around the knight, but only those at 3/5 and 5/5 are also beside the
        // target. The second blow may give these 0 to 10 and the target 10 to 20. The other two
        // must not be named, which the exact list below checks.
        Piece[] enemies = [battle.Add(Battle.Foe, 4, 5), battle.Add(Battle.Foe, 3, 5), battle.Add(Battle.Foe, 5, 5), battle.Add(Battle.Foe, 3, 4), battle.Add(Battle.Foe, 5, 4)];
        battle.Start();
        var foretold = new BattleForecast(battle.Runner).Predict(knight.Entity, null, enemies[0].Entity, knight.Entity.GetNormalAttackType());
        Assert.Equal([(10, 20), (0, 10), (0, 10)], foretold.Where(unit => unit.Unit != knight.Id).Select(unit => (unit.Least, unit.Most)));
    }

    /// <summary>The second wave is likely, and a skull that counts on it would lie.</summary>
    [Fact]
    public void TheLeastDoesNotCountOnWhatIsOnlyLikely()
    {
        // The first wave deals 50 to 60, and a second comes with 60 percent. Least is 50 from the
        // first alone, while Most stops at the target's 100 health where two waves could deal 120.
        // WillDie stays false, since the least leaves him alive.
        var scene = new Scene(ActiveAbilityType.PsychicMaelstrom, "range 3, damageProfile Psychic, nrOfHits 1, chance 60, chance_2 45, chance_3 30, chance_4 15, minDmg 50, maxDmg 60", "A 4/5").Start();
        var foretold = new BattleForecast(scene.Battle.Runner).Predict(scene["u"].Entity, null, scene["A"].Entity, ActiveAbilityType.PsychicMaelstrom).Find(unit => unit.Unit == scene["A"].Id);
        Assert.Equal((50, 100, false), (foretold.Least, foretold.Most, foretold.WillDie));
    }

    /// <summary>A charge goes on after those whom it strikes; a blow leaves the unit where it is.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.TournamentCharge, "4/8")]
    [InlineData(ActiveAbilityType.None, null)]
    public void WhereAnAbilityCarriesTheHeroIsForetold(ActiveAbilityType ability, string? end)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(ActiveAbilityType.TournamentCharge, AbilityBench.Numbers("dmg 5"));
        var rider = battle.Add(Battle.You, 4, 4, unit => (unit.ActiveAbilities, unit.Movement) = ([ActiveAbilityType.TournamentCharge], 3));
        var enemy = battle.Add(Battle.Foe, 4, 5);
        battle.Start();

        var forecast = new BattleForecast(battle.Runner);
        // None in the rows stands for the ordinary attack, which is aimed at the enemy himself,
        // while the charge is aimed at his tile.
        forecast.Predict(rider.Entity, null, ability == ActiveAbilityType.None ? enemy.Entity : battle.Tile(4, 5), ability == ActiveAbilityType.None ? rider.Entity.GetNormalAttackType() : ability);

        // Landing is null if the unit stays where it is, and the whole expression is then null
        // like the expected end. The var pattern matches whatever it is given and only names the
        // position.
        Assert.Equal(end, forecast.Landing is { } tile && battle.State.Get(tile)!.GetPosition(battle.State) is var at ? $"{at.Column}/{at.Row}" : null);
    }

    /// <summary>A charge goes from tile to tile, and each of them sets the fire off. Whoever only walks across stops on the last one alone.</summary>
    [Theory, InlineData(false, 7), InlineData(true, 0)]
    public void WhatAChargeOutOfAFieldOfFireCostsIsForetold(bool walksOutFirst, int lost)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(ActiveAbilityType.TournamentCharge, AbilityBench.Numbers("dmg 5"));
        battle.Configuration.Abilities.Add(ActiveAbilityType.MacroPlasmaIncinerator, AbilityBench.Numbers("minDmg 7, maxDmg 7, nrOfHits 1"));
        battle.Configuration.Abilities.Add(TriggeredAbilityType.MacroPlasmaIncinerator_Attack, AbilityBench.Numbers("minDmg 7, maxDmg 7, nrOfHits 1"));
        var rider = battle.Add(Battle.You, 4, 2, unit => unit.ActiveAbilities = [ActiveAbilityType.TournamentCharge]);
        var gunner = battle.Add(Battle.Foe, 0, 8, unit => unit.ActiveAbilities = [ActiveAbilityType.MacroPlasmaIncinerator]);
        battle.EndTurn(Battle.You);
        battle.Use(gunner, ActiveAbilityType.MacroPlasmaIncinerator, battle.Tile(4, 3));
        battle.EndTurn(Battle.Foe);
        // In one row the rider charges from 4/2 through the burning 4/3 and loses 7. In the other
        // he walks past it to 4/5 and charges from there, which costs nothing.
        var target = battle.Tile(4, walksOutFirst ? 6 : 3);

        // The forecast has to be made before the move changes the battle. Then the same move is
        // played, and the foretold loss must equal the real one.
        var foretold = new BattleForecast(battle.Runner).Predict(rider.Entity, walksOutFirst ? battle.Tile(4, 5) : null, target, ActiveAbilityType.TournamentCharge);
        if (walksOutFirst) battle.Move(rider, 4, 5);
        battle.Use(rider, ActiveAbilityType.TournamentCharge, target);

        Assert.Equal((lost, lost), (foretold.Find(unit => unit.Unit == rider.Id).Most, 100 - rider.Health));
    }

    /// <summary>
    /// One way leads off from the enemy at 4/5 and the other stays beside him; both are struck at.
    /// </summary>
    [Theory, InlineData(3, 4), InlineData(5, 5)]
    public void WhoeverStrikesThoseWhoMoveIsNamedBeforeTheWay(int column, int row)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(TriggeredAbilityType.HatefulAssault, AbilityBench.Numbers("minDmg 150, maxDmg 200, extraDmg 0, nrOfHits 1"));
        var knight = battle.Add(Battle.You, 4, 4);
        var hater = battle.Add(Battle.Foe, 4, 5, unit => unit.PassiveAbilities.Add(TriggeredAbilityType.HatefulAssault));
        battle.Start();

        // The answer can be null, so reading Value also demands that there is a warning. Even the
        // least blow, 150, exceeds the knight's 100 health, which is why his death is certain.
        var (loss, striker) = new BattleForecast(battle.Runner).PredictWay(knight.Entity, battle.Tile(column, row))!.Value;

        Assert.True(loss.WillDie);
        Assert.Equal(hater.Entity, striker);
    }

    /// <summary>A mine bursts when it is only killed. Whoever destroys it has nothing to fear of it, but still of the one beside it.</summary>
    [Theory]
    [InlineData(20, 1, true)]
    [InlineData(100, 1, true)]
    [InlineData(500, 1, false)]
    [InlineData(500, 2, true)]
    public void ABlowThatDestroysAMineIsNotWarnedOfItsBurst(int damage, int mines, bool isWarned)
    {
        var battle = new Battle();
        (battle.Configuration.Damage.AllowOverkill, battle.Configuration.Damage.OverkillDmgPctOfHealth) = (true, 100);
        battle.Configuration.Abilities.Add(TriggeredAbilityType.FloatingDeath, AbilityBench.Numbers("minDmg 10, maxDmg 20, nrOfHits 2"));
        // A mine has 100 health: 20 leaves it standing and 100 just kills it, and in both cases it
        // can still burst. 500 goes beyond the overkill limit set above and destroys it, but the
        // second mine at 5/4 is beside the place as well.
        var knight = battle.Add(Battle.You, 4, 2, unit => unit.Damage = damage);
        battle.Define("Mine", unit => unit.PassiveAbilities.Add(TriggeredAbilityType.FloatingDeath));
        var mine = battle.Add("Mine", Battle.Foe, 4, 5);
        if (mines > 1) battle.Add("Mine", Battle.Foe, 5, 4);
        battle.Start();
        var (forecast, place) = (new BattleForecast(battle.Runner), battle.Tile(4, 4));

        // Without a blow the place is warned of in each row, which shows that a null below comes
        // from the blow and not from the place.
        Assert.NotNull(forecast.PredictBursts(knight.Entity, place));
        Assert.Equal(isWarned, forecast.PredictBursts(knight.Entity, place, mine.Entity, knight.Entity.GetNormalAttackType()) != null);
    }

    /// <summary>What strikes others does nothing for whoever uses it, even if he goes into cover for it.</summary>
    [Fact]
    public void CoverOnTheWayIsNoHelpOfTheAbility()
    {
        var scene = new Scene(ActiveAbilityType.FrenziedFiring, "minDmg 5, maxDmg 5, nrOfHits 2", "A 4/6");
        var configuration = scene.Battle.Configuration;
        configuration.Abilities.Add(TriggeredAbilityType.LightCover, new(AbilityConstantType.hitsReduction, 1));
        // Cover takes one hit off whoever stands in the bush at 4/5. This gain comes with the tile
        // and not with the ability, so the user must not be listed, although he is the target of
        // his own ability.
        configuration.Abilities.AddEnvironmentAbility(TriggeredAbilityType.LightCover, new(AbilityConstantType.hitsReduction, 1));
        configuration.Tiles.Add(new("Bush", [TriggeredAbilityType.LightCover], WalkableType.Walkable, []));
        configuration.Board.Tiles[4].Tile[5].TileId = "Bush";
        scene.Start();
        var foretold = new BattleForecast(scene.Battle.Runner).Predict(scene["u"].Entity, scene.Battle.Tile(4, 5), scene["u"].Entity, ActiveAbilityType.FrenziedFiring);
        Assert.Contains(foretold, unit => unit.Unit == scene["A"].Id && unit.IsHurt);
        Assert.DoesNotContain(foretold, unit => unit.Unit == scene["u"].Id);
    }

    /// <summary>The rider's lance is couched until somebody else acts, whatever he does.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WhatEndsWithoutTheAbilityIsNoHelpOfIt(bool walksFirst)
    {
        var battle = new Battle();
        battle.Configuration.Abilities.Add(ActiveAbilityType.TournamentCharge, AbilityBench.Numbers("dmg 5"));
        battle.Configuration.Abilities.Add(ActiveAbilityType.PlasmaGrenade, AbilityBench.Numbers("range 9, damageProfile Blast, nrOfHits 1, nrOfHits_2 1, minDmg 20, maxDmg 20"));
        battle.Configuration.Abilities.Add(TriggeredAbilityType.CouchedLance, AbilityBench.Numbers("extraDmg 5, extraDmg_2 5"));
        var rider = battle.Add(Battle.You, 4, 3, unit => (unit.ActiveAbilities, unit.PassiveAbilities) = ([ActiveAbilityType.TournamentCharge], [TriggeredAbilityType.CouchedLance]));
        var shooter = battle.Add(Battle.You, 1, 4, unit => unit.ActiveAbilities = [ActiveAbilityType.PlasmaGrenade]);
        var enemy = battle.Add(Battle.Foe, 4, 5);
        battle.Use(rider, ActiveAbilityType.TournamentCharge, battle.Tile(4, 4));
        // The charge has to have left this effect on the rider, or there would be nothing for him
        // to lose below.
        Assert.True(rider.Has(EffectType.CouchedLance_ExtraDmg));

        // When the shooter acts the rider loses the effect, with or without the grenade. The list
        // must therefore hold the enemy alone, and not the rider as one whom the ability has
        // changed.
        var foretold = new BattleForecast(battle.Runner).Predict(shooter.Entity, walksFirst ? battle.Tile(2, 4) : null, enemy.Entity, ActiveAbilityType.PlasmaGrenade);

        Assert.Equal([enemy.Id], foretold.Select(unit => unit.Unit));
    }

    /// <summary>
    /// The enemy is the only one on his side and has 100 health, so 20 leaves the battle open and
    /// 500 ends it.
    /// </summary>
    [Theory, InlineData(20, false), InlineData(500, true)]
    public void ABlowThatWinsTheBattleIsKnown(int damage, bool wins)
    {
        var battle = new Battle();
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        var (knight, enemy) = (battle.Add(Battle.You, 4, 4, unit => unit.Damage = damage), battle.Add(Battle.Foe, 4, 5));
        battle.Start();
        var forecast = new BattleForecast(battle.Runner);
        forecast.Predict(knight.Entity, null, enemy.Entity, knight.Entity.GetNormalAttackType());
        Assert.Equal(wins, forecast.IsVictory);
    }

    [Theory, InlineData(false, true), InlineData(true, false)]
    public void TheLastHeroWhoBecomesASpiritIsKnownToLoseTheBattle(bool hasFriend, bool loses)
    {
        var battle = new Battle();
        // This condition looks at main units, and the spirit summoned in the knight's place does
        // not count as one. Without the friend at 1/1 nobody is left who does, so the battle is
        // lost.
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyMainUnits, 0);
        battle.Configuration.Abilities.Add(ActiveAbilityType.ForHonor, AbilityBench.Numbers("dmg 5, summonHp 20, summonArmor 3, summonDmg 4"));
        var (knight, enemy) = (battle.Add(Battle.You, 4, 4, unit => unit.ActiveAbilities = [ActiveAbilityType.ForHonor]), battle.Add(Battle.Foe, 4, 5));
        if (hasFriend) battle.Add(Battle.You, 1, 1);
        battle.Start();
        var forecast = new BattleForecast(battle.Runner);
        forecast.Predict(knight.Entity, null, enemy.Entity, ActiveAbilityType.ForHonor);
        Assert.Equal((loses, false), (forecast.IsDefeat, forecast.IsVictory));
    }
}
