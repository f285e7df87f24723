/*
 * Checks what single utilities think of places, blows and heals, and how their weights are looked
 * up and summed. Utilities builds a database on a battle, Weights wraps the weights of one utility
 * type, and the tests evaluate the utility directly with a movement or attack case. The weights
 * are small numbers chosen so that the result tells which of them were counted. Cases are mostly
 * built by hand, so a unit can be judged on a tile where it does not stand.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

public class UtilityTests
{
    /// <summary>
    /// The database takes its state and queries from the battle's runner, so it judges the same
    /// battle that the test goes on changing. Init hands it the playbooks before anybody asks for a
    /// utility. The strategy tests use this too.
    /// </summary>
    internal static IUtilitiesDatabase Utilities(Battle battle, UtilitiesConfiguration configuration)
    {
        var runner = battle.Runner;
        var utilities = new UtilitiesDatabase(
            new(battle.State, runner.InternalBattleQuery, battle.DSL, runner.Pathfinders, runner.Services.Random, runner.AbilitiesDatabase, null!), configuration);
        utilities.Init(runner.PlaybookDatabase);
        return utilities;
    }

    /// <summary>
    /// Puts the weights into the default collection, from which the others inherit. Utility types
    /// left out have no weights, which read as 0.
    /// </summary>
    private static UtilitiesConfiguration Weights(UtilityType type, UtilityConfig weights) => new() { [UtilityConfigCollectionType.Default] = new() { [type] = weights } };

    [Fact]
    public void CollectionsInheritTheDefaultWeights()
    {
        var battle = new Battle();
        var utilities = Utilities(battle, new()
        {
            [UtilityConfigCollectionType.Default] = new() { [UtilityType.KillUnit] = new() { ["a"] = 1, ["b"] = 2 }, [UtilityType.Heal] = new() { ["c"] = 3 } },
            [UtilityConfigCollectionType.MovementSuggestion] = new() { [UtilityType.KillUnit] = new() { ["b"] = 5 } },
        });
        UtilityConfig Of(UtilityType type, UtilityConfigCollectionType collection) => utilities.GetUtilityConfig(type, collection);
        // "a" is only in the default collection and is inherited as 1, while "b" is replaced by 5.
        Assert.Equal((1, 5), (Of(UtilityType.KillUnit, UtilityConfigCollectionType.MovementSuggestion).Get("a"), Of(UtilityType.KillUnit, UtilityConfigCollectionType.MovementSuggestion).Get("b")));
        // The replacement must not be written back into the default collection, where "b" stays 2.
        Assert.Equal(2, Of(UtilityType.KillUnit, UtilityConfigCollectionType.Default).Get("b"));
        // This collection is not configured at all and still finds the default weight. The line
        // after it shows that an unknown weight is 0 and not an error.
        Assert.Equal(3, Of(UtilityType.Heal, UtilityConfigCollectionType.SummonIceElemental).Get("c"));
        Assert.Equal(0, Of(UtilityType.Tile, UtilityConfigCollectionType.Default).Get("c"));

        // A utility is built once for each type and collection and then shared, so it must not
        // keep anything that belongs to a single evaluation.
        Assert.Same(utilities.GetUtility(UtilityType.Tile, default), utilities.GetUtility(UtilityType.Tile, default));
        Assert.NotSame(utilities.GetUtility(UtilityType.Tile, default), utilities.GetUtility(UtilityType.Tile, UtilityConfigCollectionType.MovementSuggestion));
        Assert.Contains("ActiveAbilities", Assert.Throws<ArgumentException>(() => utilities.GetUtility(UtilityType.ActiveAbilities, default)).Message);
    }

    [Fact]
    public void EveryUtilityButThoseThatAreOnlyWeightsCanBeBuilt()
    {
        var utilities = Utilities(new Battle(), []);
        // An exception while building marks a type as missing, whatever its kind.
        var missing = Enum.GetValues<UtilityType>().Where(type => Record.Exception(() => utilities.GetUtility(type, default)) != null);
        // Enum.GetValues goes by the numbers of the values, so this list has to be in that order.
        // A new type that cannot be built shows up here as an additional entry.
        Assert.Equal([UtilityType.DanceOfDaggers, UtilityType.ActiveAbilities, UtilityType.AdjacentHarmonizedFriend, UtilityType.FirstBlow, UtilityType.STRIPPED], missing);
    }

    /// <summary>What nothing is worth to is never minded, however well it is written.</summary>
    [Fact]
    public void TheUsualWeightsSpeakOfAllThatPlacesAndBlowsAreJudgedBy()
    {
        var utilities = Utilities(new Battle(), UsualWeights.CreateShipped());
        // Goes through the parts of the two composed utilities and keeps those that call
        // themselves neutral under the usual weights. The cast fails if either type is no longer a
        // composed one.
        var silent = new[] { UtilityType.Tile, UtilityType.Damage }.SelectMany(type => ((ComposedUtility)utilities.GetUtility(type, default)).Utilities).Where(it => it is BaseUtility { IsNeutral: true });
        // Names are compared instead of the objects, so that a failure tells which parts lack a
        // weight.
        Assert.Empty(silent.Select(it => it.GetType().Name));
    }

    [Fact]
    public void FirstAidCallsOnlyTheWounded()
    {
        var battle = new Battle();
        var (healthy, wounded, enemy) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.You, 2, 2), battle.Add(Battle.Foe, 2, 3));
        battle.Start();
        battle.AddEffect(battle.Tile(3, 3), EffectType.FirstAidHeal);
        battle.Strike(enemy, wounded, 10);
        var utility = Utilities(battle, Weights(UtilityType.TileEffects, new() { ["FirstAidHeal"] = 7 })).GetUtility(UtilityType.TileEffects, default);
        // Both are asked about the same tile, though neither stands on it. Only the one who was
        // struck gets the weight of 7.
        Assert.Equal([0, 7], new[] { healthy, wounded }.Select(it => (int)utility.EvaluateMovement(new(it.Entity, battle.Tile(3, 3), null, null, null))));
    }

    [Fact]
    public void HelpIsWorthTwiceAsMuchToABoss()
    {
        var battle = new Battle();
        var (healer, wounded, enemy) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.You, 4, 5), battle.Add(Battle.Foe, 8, 8));
        battle.Start();
        // Without this wound there would be nothing to heal, and the worth could not be compared.
        battle.Strike(enemy, wounded, 50);
        var (utility, query, tile) = (Utilities(battle, []).GetUtility(UtilityType.Heal, default), battle.Runner.InternalBattleQuery, healer.Entity.GetMainTile(battle.State));
        var worth = new[] { false, true }.Select(isBoss =>
        {
            // It is the healer who becomes a boss here, not the wounded. The flag is set right
            // before each evaluation, and ToList runs both at once and in order.
            healer.Entity.GetComponent<UnitComponent>().IsBoss = isBoss;
            return utility.EvaluateAttack(UtilityAttackCase.ForHealPrediction(healer.Entity, new(tile), wounded.Entity, query.GetHealPrediction(healer.Entity, tile, wounded.Entity, 20, HealScope.Unit), ActiveAbilityType.Heal));
        }).ToList();
        // Needed because a worth of 0 would also be equal to twice itself.
        Assert.True(worth[0] > 0);
        Assert.Equal(worth[0] * 2, worth[1]);
    }

    /// <summary>Summons are defended from farther away, but each counts once.</summary>
    [Theory, InlineData(UnitTrait.Hero, 5, 5), InlineData(UnitTrait.Hero, 4, 0), InlineData(UnitTrait.Summon, 5, 5), InlineData(UnitTrait.Summon, 4, 5)]
    public void DefendersStayWithThoseWhoNeedThem(UnitTrait trait, int row, int worth)
    {
        var battle = new Battle();
        var soldier = battle.Add(Battle.You, 0, 0);
        var defender = battle.Add(Battle.You, 4, 6, unit =>
        {
            // The trait belongs to the defender, who has the ability, and not to the soldier whose
            // movement is judged. A hero at (4, 6) counts for row 5 but not for row 4; a summon
            // counts for both.
            unit.Traits.Add(trait);
            unit.PassiveAbilities.Add(TriggeredAbilityType.DefenderOfTheCommonWeal);
        });
        battle.Add(Battle.Foe, 8, 8);
        AbilityDiaryTests.Configure(battle);
        battle.Configuration.NoAutomaticUnitTurns = true;
        battle.Start();
        var utility = Utilities(battle, Weights(UtilityType.DefenderOfTheCommonWeal, new() { ["PerUnitWithAbilityInRange"] = 5 })).GetUtility(UtilityType.DefenderOfTheCommonWeal, default);
        // In row 5 the summon still gives 5 and not 10, so being within both distances does not
        // count twice.
        Assert.Equal(worth, (int)utility.EvaluateMovement(new(soldier.Entity, battle.Tile(4, row), null, null, null)));
        // The defender gets nothing from its own ability, wherever it would go.
        Assert.Equal(0, (int)utility.EvaluateMovement(new(defender.Entity, battle.Tile(4, row), null, null, null)));
    }

    /// <summary>Heroes hold places and need what gives power; summons only stand in their way.</summary>
    [Theory]
    [InlineData(UtilityType.CapturePoint, "hero", 60), InlineData(UtilityType.CapturePoint, "summon", -20), InlineData(UtilityType.CapturePoint, "thing", -20), InlineData(UtilityType.CapturePoint, "summon to come", -20)]
    [InlineData(UtilityType.PowerUp, "hero", 0), InlineData(UtilityType.PowerUp, "summon", -30), InlineData(UtilityType.PowerUp, "thing", -30), InlineData(UtilityType.PowerUp, "summon to come", -30)]
    public void SummonsLeaveWhatHeroesNeed(UtilityType type, string who, int expected)
    {
        var battle = new Battle();
        // Somebody who is still "to come" gets the hero trait here, as the text is neither
        // "summon" nor "thing". The expected -20 and -30 thus come from the way the unit is handed
        // over below, not from its trait.
        var unit = battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(who == "summon" ? UnitTrait.Summon : who == "thing" ? UnitTrait.Object : UnitTrait.Hero));
        battle.Add(Battle.Foe, 4, 5, gift => (gift.Traits, gift.PassiveAbilities) = ([UnitTrait.Steppable], [TriggeredAbilityType.PowerUp_Bomb]));
        battle.ConfigureAbilities();
        battle.Start();
        var tile = battle.Tile(4, 5);
        // The tile now is a territory tile and also holds the gift. Each of the two utilities has
        // to find its own reason, which is why a hero gets 60 from one and 0 from the other.
        tile.GetComponent<TileComponent>().IsTerritoryTile = true;
        var utility = Utilities(battle, Weights(type, new() { ["heroes_on_capture_points"] = 60, ["summons_dislike_capture_points"] = -20, ["summons_dislike_tiles_with_powerups"] = -30 })).GetUtility(type, default);
        var isToCome = who == "summon to come";
        // A unit that does not exist yet is given as the last argument and leaves the first one
        // null.
        Assert.Equal(expected, (int)utility.EvaluateMovement(new(isToCome ? null : unit.Entity, tile, null, null, isToCome ? unit.Entity : null)));
    }

    /// <summary>What a unit finds on its way: a trap, a gift, or somebody's decoy.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.LandMine, "foe", "Landmine")]
    [InlineData(TriggeredAbilityType.SupplyCrate, "foe", "SupplyCrate")]
    [InlineData(TriggeredAbilityType.SpikySting, "foe", "SpikyStingOnMovementTile")]
    [InlineData(null, "friend", "FriendlySteppableUnit")]
    [InlineData(null, "foe", "EnemySteppableUnit")]
    [InlineData(null, "friend's decoy", "FriendlyDecoy")]
    [InlineData(null, "foe's decoy", "EnemyDecoy")]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, "friend, wounded", "LifeBlossomOnMovementTileHeal")]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, "friend", "")]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, "foe, wounded", "LifeBlossomOnMovementTileHeal", UnitAffinity.Green)]
    [InlineData(TriggeredAbilityType.LifeblossomSacrifice, "foe, wounded", "LifeBlossomOnMovementTileDamage")]
    public void WhatOneStepsOnIsWorthWhatItDoes(TriggeredAbilityType? ability, string whose, string weight, UnitAffinity affinity = UnitAffinity.None)
    {
        string[] weights =
        [
            "Landmine", "SupplyCrate", "SpikyStingOnMovementTile", "FriendlySteppableUnit", "EnemySteppableUnit", "FriendlyDecoy", "EnemyDecoy", "LifeBlossomOnMovementTileHeal", "LifeBlossomOnMovementTileDamage",
        ];
        var battle = new Battle();
        var (soldier, enemy) = (battle.Add(Battle.You, 4, 4, unit => unit.Affinity = affinity), battle.Add(Battle.Foe, 8, 8));
        // The text begins with the side of the thing that is stepped on and may end with what is
        // special. "wounded" at its end speaks of the soldier, not of the thing.
        var thing = battle.Add(whose.StartsWith("friend", StringComparison.Ordinal) ? Battle.You : Battle.Foe, 4, 5, unit =>
        {
            unit.Traits.Add(UnitTrait.Steppable);
            if (whose.EndsWith("decoy", StringComparison.Ordinal)) unit.Traits.Add(UnitTrait.Decoy);
            if (ability is { } given) unit.PassiveAbilities = [given];
        });
        battle.ConfigureAbilities();
        battle.Start();
        // A friend's blossom is worth nothing to a healthy soldier, so the cases that expect
        // healing need this blow first.
        if (whose.EndsWith("wounded", StringComparison.Ordinal)) battle.Strike(enemy, soldier, 10);
        UtilityConfig config = [];
        // Each weight is its place in the list plus one, so the worth names the weight: 1 is
        // "Landmine" and 8 is "LifeBlossomOnMovementTileHeal". This holds as long as a single
        // weight counts, for 1 and 2 together would read as the third.
        foreach (var (i, name) in weights.Index()) config.Add(name, i + 1);
        var worth = Utilities(battle, Weights(UtilityType.SteppableUnit, config)).GetUtility(UtilityType.SteppableUnit, default).EvaluateMovement(new(soldier.Entity, battle.Tile(4, 5), null, null, null));
        // A worth of 0 means that no weight counted and is written as the empty text, which also
        // keeps the index from becoming -1.
        Assert.Equal(weight, worth == 0 ? "" : weights[(int)worth - 1]);
        // Judging a step must not set off what lies there.
        Assert.True(thing.IsAlive);
    }

    /// <summary>What is marked for enemies harms nobody of the same side, and what only weakens is no danger.</summary>
    [Theory]
    [InlineData(EffectType.Fire, "foe", "harmful")]
    [InlineData(EffectType.Fire, "friend", "harmful")]
    [InlineData(EffectType.GunnersKillOnSight_MarkedTile, "foe", "harmful")]
    [InlineData(EffectType.GunnersKillOnSight_MarkedTile, "friend", "")]
    [InlineData(EffectType.ValkyrieStrike_PendingTarget, "foe", "announced")]
    [InlineData(EffectType.ValkyrieStrike_PendingTarget, "friend", "announced")]
    [InlineData(EffectType.TargetingProtocols_PendingAttack, "friend", "announced")]
    [InlineData(EffectType.BrunhalRocketLauncher_PendingTarget, "itself", "announced")]
    [InlineData(EffectType.HereWeCome_PendingTarget, "friend", "announced")] // who charges stops for nobody
    [InlineData(EffectType.HereWeCome_PendingTarget, "itself", "")]
    [InlineData(EffectType.Ice, "foe", "weakening")]
    [InlineData(EffectType.Ice, "foe", "", UnitTrait.Immune)]
    public void UnitsAreWarnedOfWhatIsMeantForThem(EffectType effect, string source, string expected, UnitTrait? trait = null)
    {
        var battle = new Battle();
        var unit = battle.Add(Battle.You, 4, 4, unit => { if (trait is { } given) unit.Traits.Add(given); });
        var (friend, enemy) = (battle.Add(Battle.You, 2, 2), battle.Add(Battle.Foe, 8, 8));
        battle.ConfigureAbilities();
        battle.Start();
        var tile = battle.Tile(4, 6);
        var (dsl, by) = (battle.DSL, source == "foe" ? enemy : source == "friend" ? friend : unit);
        // The effect is laid by the chosen source, because the answer depends on whose it is: the
        // same mark is harmful from a foe and nothing from a friend. Nine turns keep it from
        // running out.
        battle.Run(dsl.AddEffect(effect, dsl.Direct(new AbilityStateReference(1)), dsl.Get(by.Entity), dsl.Get(tile), new AddEffectBehaviourOptions { Turns = dsl.Direct(9) }), by);
        var query = battle.Runner.InternalBattleQuery;
        // The first question that is answered with yes gives the name, so a tile that is announced
        // is never called harmful, nor a harmful one weakening. The empty text means none of the
        // three.
        var told = Threats.IsAnnounced(battle.State, tile, unit.Entity) ? "announced" : Threats.FindHarmful(battle.State, query, tile, unit.Entity) != null ? "harmful"
            : Threats.FindWeakening(battle.State, query, tile, unit.Entity) != null ? "weakening" : "";
        // The warning has to agree with the name: it is given for what is announced or harmful,
        // but not for what only weakens.
        Assert.Equal((expected, expected is "announced" or "harmful"), (told, Threats.IsWarnedOf(battle.State, query, tile, unit.Entity)));
    }

    [Fact]
    public void ShotsAreFearedAsFarAsTheyReach()
    {
        var battle = new Battle();
        var unit = battle.Add(Battle.You, 4, 0);
        // One step and a range of 3 make a reach of 4 tiles from row 7.
        battle.Add(Battle.Foe, 4, 7, archer => (archer.Movement, archer.Weapons) = (1, [new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 3 }]));
        battle.Start();
        Threats threats = new(battle.State, battle.Runner.InternalBattleQuery);
        // Row 3 is 4 tiles away and is the first where a loss is expected; rows 1 and 2 are 6 and
        // 5 away and cost nothing.
        Assert.Equal([3, 4, 5], Enumerable.Range(1, 5).Where(row => threats.GetExpectedLoss(unit.Entity, new(battle.Tile(4, row))) > 0));
    }

    [Fact]
    public void FriendsKeepApartUntilTheBombIsThrown()
    {
        var battle = new Battle();
        var (soldier, _) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.You, 2, 2));
        battle.Configuration.Abilities.Add(ActiveAbilityType.FragBomb, new());
        var bomber = battle.Add(Battle.Foe, 6, 6, unit => unit.ActiveAbilities = [ActiveAbilityType.FragBomb]);
        battle.Start();
        var utility = Utilities(battle, Weights(UtilityType.KeepApart, new() { ["FragBomb"] = -9 })).GetUtility(UtilityType.KeepApart, default);
        int Worth(int column, int row) => (int)utility.EvaluateMovement(new(soldier.Entity, battle.Tile(column, row), null, null, null));
        // (2, 3) is beside the friend at (2, 2) and takes the whole penalty. At (4, 4) nobody is
        // near enough for one bomb to strike both.
        Assert.Equal((-9, 0), (Worth(2, 3), Worth(4, 4)));
        // The bomber still has the ability but can no longer use it, and the same tile becomes
        // free of the penalty.
        bomber.Entity.GetComponent<ActiveAbilityComponent>().GetOrNull(ActiveAbilityType.FragBomb)!.CanStillBeUsed = false;
        Assert.Equal(0, Worth(2, 3));
    }

    /// <summary>A soldier at 4/4, a friend at 2/2 and an archer of the enemy at 6/4.</summary>
    [Theory]
    [InlineData(UtilityType.Elevation, "Multiplier=5 HighestElevation=20 LowestElevation=-20", 1, 1, 35)] // a tile of height 3
    [InlineData(UtilityType.Elevation, "Multiplier=5 HighestElevation=20 LowestElevation=-20", 2, 1, 5)]
    [InlineData(UtilityType.Elevation, "Multiplier=5 HighestElevation=20 LowestElevation=-20", 0, 0, -20)]
    [InlineData(UtilityType.MinDistanceToClosestEnemy, "PerTileDistance=-100", 6, 5, -200)] // both ends count
    [InlineData(UtilityType.MaxDistanceToEnemies, "FarthestEnemy=10 ClosestEnemy=0", 6, 5, 5)]
    [InlineData(UtilityType.MaxDistanceToUnitTile, "FarthestTile=10 ClosestTile=3", 4, 4, 3)]
    [InlineData(UtilityType.NoMovementToTileWithAdjacentEnemies, "", 4, 4, 0)]
    [InlineData(UtilityType.RammingSpeed_MostAdjacentEnemies, "RAMMINGSPEED_AdjacentEnemy=20", 6, 5, 20)]
    [InlineData(UtilityType.TileEffects, "Fire=7 Ice=100", 3, 4, 7)]
    [InlineData(UtilityType.PsychicFortress, "AdjacentFriendly=10", 2, 3, 10)]
    [InlineData(UtilityType.PsychicFortress, "AdjacentFriendly=10", 4, 4, 0)]
    [InlineData(UtilityType.UnitEffectsRanged, "Test_PositiveUnitEffect=3", 2, 4, 3)]
    public void PlacesAreWorthWhatIsOnAndAroundThem(UtilityType type, string weights, int column, int row, int expected)
    {
        var battle = new Battle();
        // Together with the untouched tile (0, 0) this gives three heights. The highest gets 3 * 5
        // + 20 = 35, the one of height 1 gets just 5, and the lowest gets 0 * 5 - 20 = -20.
        battle.Configuration.Board.Tiles[1].Tile[1].Elevation = 3;
        battle.Configuration.Board.Tiles[2].Tile[1].Elevation = 1;
        var soldier = battle.Add(Battle.You, 4, 4);
        var fortress = new AbilityConfiguration(AbilityConstantType.blockChance, 0);
        fortress.Add(AbilityVariableType.blockDmg, new List<int> { 0 });
        battle.Configuration.Abilities.Add(TriggeredAbilityType.PsychicFortress, fortress);
        var friend = battle.Add(Battle.You, 2, 2, unit => unit.PassiveAbilities = [TriggeredAbilityType.PsychicFortress]);
        var archer = battle.Add(Battle.Foe, 6, 4, unit => unit.Traits.Add(UnitTrait.Ranged));
        battle.Start();
        // The fire is the only effect on this tile, so the case with "Fire=7 Ice=100" gives 7; the
        // weight for ice must not come in.
        battle.AddEffect(battle.Tile(3, 4), EffectType.Fire);
        battle.AddEffect(friend.Entity, EffectType.Test_PositiveUnitEffect);
        UtilityConfig config = [];
        // Reads "Name=number" pairs parted by spaces. A case without weights has an empty text,
        // and dropping empty entries leaves the configuration empty.
        foreach (var weight in weights.Split(' ', StringSplitOptions.RemoveEmptyEntries)) config.Add(weight.Split('=')[0], int.Parse(weight.Split('=')[1]));

        // The soldier stays at (4, 4) while the tile of the case is judged. (6, 5) is beside the
        // archer and counts as distance 2, hence 2 * -100 = -200.
        var movement = new UtilityMovementCase(soldier.Entity, battle.Tile(column, row), archer.Entity, null, null);
        Assert.Equal(expected, Utilities(battle, Weights(type, config)).GetUtility(type, default).EvaluateMovement(movement));
    }

    [Fact]
    public void DamageCountsByItsShareOfWhatTheTargetCanTake()
    {
        var battle = new Battle();
        var soldier = battle.Add(Battle.You, 4, 4);
        var friend = battle.Add(Battle.You, 4, 3, unit => unit.Health = 98);
        var enemy = battle.Add(Battle.Foe, 4, 5, unit => unit.Health = 98); // with its shield of 0 it takes 100
        var utilities = Utilities(battle, Weights(UtilityType.KillUnit, new() { ["PossibleKill"] = 50, ["DefinitelyKill"] = 100 }));

        Fix64 Worth(UtilityType type, Piece target, int min, int max)
        {
            var health = new MinMaxDamage(min, max);
            // The prediction is written by hand with one scenario at 100, so the worth depends on
            // nothing but the two ends of the damage.
            var prediction = new DamagePredictionResult { CurrentHealth = 98, AccurateHealthDamage = health, DefaultScenario = new(100, new(health, default, default)) };
            return utilities.GetUtility(type, default).EvaluateAttack(
                UtilityAttackCase.ForDamagePrediction(soldier.Entity, battle.Tile(4, 4), target.Entity, prediction, ActiveAbilityType.Brem_NormalAttack));
        }
        // From 20 to 30 the middle is 25, a quarter of the 100 that the enemy can take. The two
        // parts are whole numbers, 20 and 5, and add up to 25.
        Assert.Equal(25 * 80 / 100 + 25 * 20 / 100, Fix64.Round(Worth(UtilityType.DamageDealt, enemy, 20, 30)));
        // The same blow against a friend counts as much, but below zero.
        Assert.Equal(-25, Fix64.Round(Worth(UtilityType.DamageDealt, friend, 20, 30)));
        // Of 98 health, 20 to 30 can never kill and gives 0. With 98 as the upper end a kill is
        // possible, which gives 50. With 98 as the lower end it is certain and gives 100, not 150,
        // so the two weights do not add up.
        Assert.Equal((0, 50, 100), ((int)Worth(UtilityType.KillUnit, enemy, 20, 30), (int)Worth(UtilityType.KillUnit, enemy, 20, 98), (int)Worth(UtilityType.KillUnit, enemy, 98, 99)));
    }

    [Fact]
    public void TheFirstAttackOnWhoWillDodgeCountsForItself()
    {
        const UtilityType type = UtilityType.HypersensoryAbilities_BonusForFirstAttack;
        var battle = new Battle();
        var soldier = battle.Add(Battle.You, 4, 4);
        var dodger = battle.Add(Battle.Foe, 4, 5, unit => unit.PassiveAbilities = [TriggeredAbilityType.HypersensoryAbilities]);
        battle.ConfigureAbilities();
        battle.Start();
        // The weight has the same name as the utility type, so the name is taken from the
        // constant.
        var utility = Utilities(battle, Weights(type, new() { [type.ToString()] = 7 })).GetUtility(type, default);
        // The case is made once and judged before and after the blow. The second answer can only
        // differ because the utility looks at the battle when it is asked.
        var attack = UtilityAttackCase.Base(soldier.Entity, battle.Tile(4, 4), dodger.Entity, ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal(7, utility.EvaluateAttack(attack));
        battle.Strike(soldier, dodger, 1);
        Assert.Equal(0, utility.EvaluateAttack(attack));
    }

    /// <summary>Blows that may kill the one who strikes them are another matter.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.RammingSpeed, 20, 0)]
    [InlineData(ActiveAbilityType.RammingSpeed, 100, -50)]
    [InlineData(ActiveAbilityType.Bombardment, 20, -9)]
    public void WoundsThatAnAbilityCostsAreNoHarmToFriends(ActiveAbilityType ability, int damage, int expected)
    {
        var battle = new Battle();
        var soldier = battle.Add(Battle.You, 4, 4, unit => unit.Health = 100);
        battle.Add(Battle.Foe, 4, 5);
        battle.ConfigureAbilities();
        battle.Start();
        var health = new MinMaxDamage(damage, damage);
        var prediction = new DamagePredictionResult { CurrentHealth = 100, AccurateHealthDamage = health, DefaultScenario = new(100, new(health, default, default)) };
        var utility = Utilities(battle, Weights(UtilityType.SpareFriends, new() { ["Hurt"] = -9, ["DefinitelyKill"] = -50 })).GetUtility(UtilityType.SpareFriends, default);
        // The soldier is both the one who strikes and the one who is struck. RammingSpeed may cost
        // it 20 of its 100 health without any penalty, but 100 would kill it and gives -50.
        // Bombardment gets no such allowance, and its 20 count as -9.
        Assert.Equal(expected, utility.EvaluateAttack(UtilityAttackCase.ForDamagePrediction(soldier.Entity, battle.Tile(4, 4), soldier.Entity, prediction, ability)));
    }

    [Fact]
    public void FireIsWorthNothingWhereItBurns()
    {
        var battle = new Battle();
        var soldier = battle.Add(Battle.You, 4, 4);
        battle.Start();
        battle.AddEffect(battle.Tile(3, 4), EffectType.Fire);
        var utility = Utilities(battle, Weights(UtilityType.AddedTileEffects, new() { ["Fire"] = 7 })).GetUtility(UtilityType.AddedTileEffects, default);
        // The tile that burns already gains nothing from more fire; the one beside it gets the
        // full 7.
        Assert.Equal([0, 7], new[] { battle.Tile(3, 4), battle.Tile(2, 4) }.Select(tile => (int)utility.EvaluateAttack(UtilityAttackCase.ForEffect(soldier.Entity, new(battle.Tile(4, 4)), tile, EffectType.Fire))));
    }

    [Fact]
    public void SumsTakeRejectionsAsNumbers()
    {
        // The constants do not look at the case, so an empty one will do.
        Fix64 Sum(params Fix64[] values) => new ComposedUtility([.. values.Select(value => new Constant(value))]).EvaluateMovement(default);
        // A rejection inside a sum is a very low number and not a stop: -2147483648 + 5 =
        // -2147483643. The result is then no longer equal to REJECT, which matters to whoever
        // compares with it.
        Assert.Equal(-2147483643, Sum(BaseUtility.REJECT, 5));
        // It is already at the bottom, so subtracting more leaves it there instead of wrapping
        // round to a high number.
        Assert.Equal(BaseUtility.REJECT, Sum(BaseUtility.REJECT, -5));
        Assert.Equal(0, Sum());
        Assert.Equal(BaseUtility.REJECT_IF_VALID_EXISTS, new ComposedUtility(new PreferSummonsAndObjectsUtility()).EvaluateUnit(null!));

        var nested = new ComposedUtility(new ComposedUtility(new Constant(3), new Constant(4) { Modifier = 2 }), new Constant(1) { Modifier = Fix64.Half });
        // The inner sum is dissolved into the outer one, which leaves three members. The 8 is (3 +
        // 4 + 1) * 2 * 0.5; modifiers applied to their own member alone would give 3 + 8 + 0.5,
        // cut to 11.
        Assert.Equal((3, 8), (nested.Utilities.Count, (int)nested.EvaluateAttack(default)));

        // In steps, each member takes one, and the last is the same answer.
        Assert.Equal([BaseUtility.YIELD_NULL, BaseUtility.YIELD_NULL, BaseUtility.YIELD_NULL, 8], Steps(nested.EvaluateAttackInSteps(default)));
        // The modifier is one for attacks, so a movement stays at 3 and does not become 6.
        Assert.Equal([BaseUtility.YIELD_NULL, 3], Steps(new ComposedUtility(new Constant(3) { Modifier = 2 }).EvaluateMovementInSteps(default)));

        static List<Fix64> Steps(IEnumerator<Fix64> steps)
        {
            List<Fix64> all = [];
            while (steps.MoveNext()) all.Add(steps.Current);
            return all;
        }
    }

    /// <summary>
    /// Gives the same value for movements and attacks, so that sums can be checked without a
    /// battle. It declares that it needs no weights, since it is made without any configuration.
    /// </summary>
    private sealed class Constant(Fix64 value) : BaseUtility
    {
        /// <summary>
        /// Null means no modifier. It is used for attacks only.
        /// </summary>
        public Fix64? Modifier;
        protected override bool NeedsWeights => false;
        public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) => value;
        public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) => value;
        public override Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase) => Modifier;
    }
}
