/*
 * Checks the battle configurations that BattleConfigBuilder assembles for campaigns, guild bosses,
 * live matches, drafts, waves, survival and replays. The constructor gives the builder a fake unit
 * progression and a board loader that read the dictionaries and groups below when called, so a
 * test fills those first and then builds. Most results are rendered as short strings of ids, which
 * makes order and duplicates part of what is asserted. Several tests also check that the builder
 * leaves shared configuration unchanged.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class BattleConfigBuilderTests
{
    /// <summary>
    /// Overrides what these tests need of a unit model and wraps a placeholder for the rest. Active
    /// and Passive are read at each call, so abilities may be set after construction, and each is
    /// handed out at level 1.
    /// </summary>
    private sealed class Unit(string id, params UnitTrait[] traits) : AWrapperUnitModel(Placeholder.Of<IUnitModel>())
    {
        public List<string> Active = [], Passive = [];

        public override string Id => id;
        public override UnitConfigId UnitId => new(id, isBorrowed: false);
        public override UnitProperties GetProperties() => new() { Traits = [.. traits] };
        public override UnitStats GetStats() => new() { Health = 7, Shield = 5 };
        public override List<UnitAbility> GetActiveAbilities() => Active.ConvertAll(ability => new UnitAbility { Id = ability, Level = new(1) });
        public override List<UnitAbility> GetPassiveAbilities() => Passive.ConvertAll(ability => new UnitAbility { Id = ability, Level = new(1) });
    }

    /// <summary>
    /// Units with special abilities or traits, keyed by the id that is asked for, level included.
    /// That key may differ from the unit's own Id.
    /// </summary>
    private readonly Dictionary<string, Unit> _known = [];
    /// <summary>
    /// Records every id passed to Get, so a test can check which level the builder asked for even
    /// when the finished battle no longer shows it.
    /// </summary>
    private readonly List<string> _asked = [];
    private readonly TestLog _log = new();
    private readonly BattleConfigGameConfigValues _values = BattleConfigGameConfigValues.Empty();
    private readonly BattleConfigBuilder _builder;
    private readonly Dictionary<string, AbilityConfiguration> _abilities = [];
    /// <summary>
    /// The fake returns this very instance, so a builder that changed it would spoil later battles;
    /// the survival test watches for that.
    /// </summary>
    private readonly OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> _builtIn = [];
    /// <summary>
    /// Becomes the board's spawn point groups. It is read when the board is loaded, so a test may
    /// set it after the constructor has run.
    /// </summary>
    private TeamWithPlayerIndex[] _groups = [];

    public BattleConfigBuilderTests()
    {
        var units = Fake<IUnitProgression>.New()
            .On(nameof(IUnitProgression.GetUnitOfAnyKind), arguments => Get((string)arguments[0]!))
            .On(nameof(IUnitProgression.GetSummonUnits), _ => new List<IUnitModel> { Get("summon") })
            .On(nameof(IUnitProgression.IsNpcConfig), arguments => !((string)arguments[0]!).StartsWith("hero"))
            .On(nameof(IUnitProgression.LoadAllGloballyConfiguredPassiveAbilityConfigs), _ => _builtIn)
            .On(nameof(IUnitProgression.LoadAllGloballyConfiguredTraitConfigs), _ => new OrderedDictionary<UnitTrait, AbilityConfiguration>())
            .On(nameof(IUnitProgression.GetAbilityConfig), arguments => _abilities.GetValueOrDefault((string)arguments[0]!));
        // Loads a new board object at each call, so what one battle adds to its board can't show
        // up in the next. Ids other than "board" give null.
        _builder = new(units.Object, _values, _log, id => id != "board" ? null : new()
        {
            Id = id, SpawnPointSets =
                [new() { SpawnPointGroups = [.. _groups.Select(group => new SpawnPointGroupConfiguration { TeamWithPlayerIndex = group })],
                    GameModeTiles = [new() { GameMode = SyncPvpRuleSet.Boosts, PowerUpUnits = [new() { UnitId = "boost", Position = new() { Column = 2, Row = 3 } }] }] }],
        });
    }

    /// <summary>
    /// Gives an unprepared id a plain unit of that name, so tests declare only the units whose
    /// abilities or traits matter.
    /// </summary>
    private IUnitModel Get(string id)
    {
        _asked.Add(id);
        return _known.TryGetValue(id, out var unit) ? unit : new Unit(id);
    }

    /// <summary>
    /// Follows the turn order and not the order in the player dictionary, so "12:enemy 11:player"
    /// means that the enemy moves first.
    /// </summary>
    private static string Players(BattleConfiguration battle) =>
        string.Join(" ", battle.Player.TurnOrder.Select(id => $"{(int)id}:{battle.Player.Players[id].Name}"));

    private static string Units(BattleConfiguration battle) => string.Join(" ", battle.Units.Select(unit => unit.Id));

    /// <summary>
    /// Builds the campaign battle several tests vary: two heroes against a first team with a
    /// duplicate and a blank unit, and a second team that fights as the player's ally.
    /// </summary>
    private BattleConfiguration Campaign(string? boss = null, EnvironmentAbilities? environment = null, string? hide = null) => _builder.GetCampaignLevelConfig(
        new()
        {
            campaignId = 1, battleId = "2", boardId = "board", boss = boss, AbilitiesToHide = hide, playerTeams = [TeamId.Team2_DefaultEnemy, TeamId.Team1_Default],
            units = [["a:2", "boss:3", "a:2", ""], ["b"]],
        },
        Get, environment, [new Unit("hero1"), new Unit("hero2")]);

    [Fact]
    public void ACampaignsBattleHasItsPlayersInTurn()
    {
        // The model calls itself "other", yet the battle must list it as "a:2", the id the level
        // uses.
        _known["a:2"] = new("other") { Passive = [nameof(TriggeredAbilityType.Parry)] };
        _abilities[nameof(TriggeredAbilityType.Parry)] = new(AbilityConstantType.unitIds, "x,y");
        BattleConfiguration battle = Campaign();
        Assert.Equal("Campaign1_2", battle.Id);
        Assert.Equal("11:player 12:enemy_1 13:ally_2 14:Environment", Players(battle));
        // The duplicate "a:2" is listed once, and x and y, which its ability names, come before
        // it. The blank entry disappears.
        Assert.Equal("hero1 hero2 x y a:2 boss:3 b summon", Units(battle));
        // Unlike the list of units, the enemy's lineup keeps the second "a:2", since it says who
        // stands on the field.
        Assert.Equal("a:2 boss:3 a:2", string.Join(" ", battle.PredefinedUnits[1].Units.Select(unit => unit.UnitId)));
        // Health comes from the unit's stats, but the shield must be 0 although the stats say 5.
        Assert.Equal((7, 0, 1), (battle.Units[0].Health, battle.Units[0].Shield, battle.Abilities.PassiveAbilities.Count));
        Assert.Empty(_log.Lines);
    }

    /// <summary>
    /// The level names its boss without a level, and "boss" has to find "boss:3". Without the trait
    /// the boss moves from second to first place in the lineup; with it, the boss leaves the lineup
    /// and becomes the BossUnit. Its unit configuration stays in the battle either way.
    /// </summary>
    [Theory]
    [InlineData(false, "boss:3 a:2 a:2")]
    [InlineData(true, "a:2 a:2")]
    public void ABossStandsApart(bool hasTrait, string enemies)
    {
        if (hasTrait) _known["boss:3"] = new("boss", UnitTrait.Boss);
        BattleConfiguration battle = Campaign("boss");
        Assert.Equal(enemies, string.Join(" ", battle.PredefinedUnits[1].Units.Select(unit => unit.UnitId)));
        Assert.Equal(hasTrait ? "12 boss:3" : "", battle.BossUnit is { } boss ? $"{(int)boss.Id} {boss.UnitId}" : "");
        Assert.Contains(battle.Units, unit => unit.Id == "boss:3");
    }

    [Fact]
    public void HiddenAbilitiesAreTakenAway()
    {
        _known["b"] = new("b") { Active = [nameof(ActiveAbilityType.Taunt)], Passive = [nameof(TriggeredAbilityType.Parry)] };
        BattleConfiguration battle = Campaign(hide: "Taunt,Parry");
        UnitConfiguration unit = battle.Units.Find(unit => unit.Id == "b")!;
        Assert.Equal((0, 0), (unit.ActiveAbilities.Count, unit.PassiveAbilities.Count));
        // The battle's list holds active abilities only, so the passive Parry becomes None and
        // keeps its place, though it is taken from the unit as well.
        Assert.Equal([ActiveAbilityType.Taunt, ActiveAbilityType.None], battle.AbilitiesToHide);
    }

    [Fact]
    public void UnitsThatAbilitiesOfThePlayersHeroesBringComeLast()
    {
        _abilities[nameof(TriggeredAbilityType.Parry)] = new(AbilityConstantType.unitIds, "x,b,summon");
        BattleConfiguration battle = _builder.GetCampaignLevelConfig(
            new() { campaignId = 1, battleId = "2", boardId = "board", playerTeams = [TeamId.Team2_DefaultEnemy], units = [["b"]] },
            Get, null, [new Unit("hero1") { Passive = [nameof(TriggeredAbilityType.Parry)] }]);
        // Units named by a hero's ability follow everything else, whereas those of an enemy's
        // ability precede that enemy. b and summon are already there and aren't repeated, so only
        // x is added.
        Assert.Equal("hero1 b summon x", Units(battle));
    }

    [Fact]
    public void AbilitiesOfTheBattlefieldBringPlayersAndUnits()
    {
        const TriggeredAbilityType type = TriggeredAbilityType.EnvAllyAndEnemyNpcs;
        EnvironmentAbilities environment = new()
        {
            Abilities = [new() { ConfigId = type }, new() { ConfigId = type }], AbilitiesConfigurations = { [type] = new(AbilityConstantType.unitId, "extra") },
        };
        BattleConfiguration battle = Campaign(environment: environment);
        // Ability players are numbered after the three regular ones, 11 to 13, but each takes its
        // turn right before the player it goes with. Listing the ability twice still brings one
        // pair, which is why Environment gets 16.
        Assert.StartsWith("14:Ability-14 11:player 15:Ability-15 12:enemy_1", Players(battle));
        Assert.EndsWith("16:Environment", Players(battle));
        Assert.Contains("extra", Units(battle));
        // The list is copied but its entries are shared: adding to the battle's list leaves the
        // caller's alone, while changing an entry would reach both.
        Assert.NotSame(environment.Abilities, battle.EnvironmentAbilities.EnvironmentAbilities);
        Assert.Same(environment.Abilities[0], battle.EnvironmentAbilities.EnvironmentAbilities[0]);
    }

    /// <summary>The battle complains about places of nobody.</summary>
    [Theory]
    [InlineData(null, "Team1Player1 Team2Player1")]
    [InlineData(TriggeredAbilityType.EnvAllyAndEnemyNpcs, "Team1Player1 Team1Player2 Team2Player1")]
    [InlineData(TriggeredAbilityType.EnvThinVeil, "Team1Player1 Team2Player1 Team3Player1")]
    public void OnlyThosePlacesStayWhosePlayersFight(TriggeredAbilityType? ability, string places)
    {
        // The board offers four places and two players fight, so two places go. An ability that
        // brings another ally keeps Team1Player2, and EnvThinVeil keeps Team3Player1.
        _groups = [TeamWithPlayerIndex.Team1Player1, TeamWithPlayerIndex.Team1Player2, TeamWithPlayerIndex.Team2Player1, TeamWithPlayerIndex.Team3Player1];
        BattleConfiguration battle = _builder.GetCampaignLevelConfig(
            new() { campaignId = 1, battleId = "2", boardId = "board", playerTeams = [TeamId.Team2_DefaultEnemy], units = [["b"]] }, Get,
            ability is { } type ? new() { Abilities = [new() { ConfigId = type }] } : null, [new Unit("hero1")]);
        Assert.Equal(places, Places(battle));

        // A recording without its board gets the same places again, and those of what the rules put there.
        Replay recording = new() { BattleConfiguration = battle };
        // Strips the board from the recording itself, so from here on the places have to be worked
        // out again from the players and the board's id.
        ReplaySerializer.OptimizeReplay(recording);
        Assert.Null(recording.BattleConfiguration.Board);
        Assert.Equal(places, Places(_builder.BuildReplayConfig(recording.BattleConfiguration, recording, _values.tiles)));
        foreach (SyncPvpRuleSet rules in new[] { SyncPvpRuleSet.Boosts, SyncPvpRuleSet.Draft })
        {
            recording.BattleConfiguration.GameMode = rules;
            // Both rule sets add one group at the end. Seeing it just once in the second round
            // shows that rebuilding doesn't pile up groups.
            Assert.Equal(places + " Team0Player1", Places(_builder.BuildReplayConfig(recording.BattleConfiguration, recording, _values.tiles)));
        }

        static string Places(BattleConfiguration battle) => string.Join(" ", battle.Board.SpawnPointSets[0].SpawnPointGroups.Select(group => group.TeamWithPlayerIndex));
    }

    [Fact]
    public void AGuildBossLeadsUnitsOfItsLevel()
    {
        _abilities["Taunt"] = new(AbilityConstantType.dmgPct, 1);
        _known["boss:4"] = new("boss:4") { Active = [nameof(ActiveAbilityType.Taunt)] };
        // Changes a constant of Taunt for this battle, so the builder has to work on a copy; the
        // last assertion makes sure the configuration handed out by the progression isn't the one
        // in the battle.
        UnitModifier modifier = new() { Id = "Taunt", SubId = "dmgPct", ModificationType = UnitModificationType.AbilityConstant, Amount = 5 };
        BattleConfiguration battle = _builder.GetGuildBossBattleConfig(
            new("board", "boss:4", null, "", Rarity.Rare, 900, 500, 12, 0, [modifier], ["a"], null, null, null), 0, null, [new Unit("hero1")], null);
        Assert.Equal("hero1 boss a summon", Units(battle));
        // The units are given without a level and take that of the boss, so "a" is asked for as
        // "a:4". The finished battle lists both without a level.
        Assert.Contains("a:4", _asked);
        Assert.Equal(("boss", 900, 500), (battle.BossUnit!.UnitId, battle.BossUnit.Health!.Value, battle.BossUnit.RemainingHealth!.Value));
        Assert.Equal(12, (int)battle.Victory.VictoryConditions[VictoryConditionType.MainPlayerRoundLimitation]);
        Assert.NotSame(_abilities["Taunt"], battle.Abilities.ActiveAbilities[ActiveAbilityType.Taunt]);
    }

    [Fact]
    public void BothDevicesOfAMatchNumberAlike()
    {
        // Both abilities need a configuration to appear in the battle, and sharing an empty one is
        // enough because only their keys are compared.
        _abilities[nameof(TriggeredAbilityType.Parry)] = _abilities[nameof(TriggeredAbilityType.Ambush)] = new();
        _known["one"] = new("one") { Passive = [nameof(TriggeredAbilityType.Parry)] };
        _known["two"] = new("two") { Passive = [nameof(TriggeredAbilityType.Ambush)] };
        var (first, second) = (Create(true), Create(false));
        Assert.Equal("11:player1 12:player2 13:Environment", Players(first));
        Assert.Equal(Players(first), Players(second));
        // Each device lists its own unit first, yet the abilities must come out in the same order
        // on both, or the two devices would disagree about the same match.
        Assert.Equal(first.Abilities.PassiveAbilities.Keys, second.Abilities.PassiveAbilities.Keys);
        Assert.Equal((PlayerType.Human, PlayerType.Network), (first.Player.Players[(PlayerId)11].PlayerType, second.Player.Players[(PlayerId)11].PlayerType));
        // The board's tile for the Boosts rules supplies this unit, and its position, column 2 and
        // row 3, becomes a spawn point although the board itself has no groups here.
        Assert.Equal("boost", first.PredefinedUnits[0].Units.Single().UnitId);
        // When the last of both fall together nobody has won.
        Assert.Equal([LossConditionType.PlayersHasNoMainUnitsLeft], first.Victory.LossConditions);
        Assert.Equal((2, 3), (first.Board.SpawnPointSets[0].SpawnPointGroups[0].SpawnPoints[0].Column, first.Board.SpawnPointSets[0].SpawnPointGroups[0].SpawnPoints[0].Row));

        // Describes one match from either end: the lineups swap together with isPlayer1, so player
        // 11 has "one" on both devices.
        BattleConfiguration Create(bool isPlayer1)
        {
            string own = isPlayer1 ? "one" : "two", other = isPlayer1 ? "two" : "one";
            var (id1, id2, ids) = BattleConfigBuilder.GetSyncPvpPlayerIds();
            return _builder.GetSyncPvpConfig(
                new BoostsRulesetBattleConfig("board", 0), [Get(own)], null, [own], null, [other], null, isPlayer1, Get, 0, 0, null, id1, id2, ids);
        }
    }

    /// <summary>Some modes ask for their own units alone.</summary>
    [Fact]
    public void TheBattlefieldsUnitsAreKnownInLiveMatchesToo()
    {
        _abilities[nameof(ActiveAbilityType.Taunt)] = new();
        _known["extra"] = new("extra") { Active = [nameof(ActiveAbilityType.Taunt)] };
        // No ability is listed, just a configuration, and that must be enough to bring "extra" and
        // its Taunt into the battle.
        EnvironmentAbilities environment = new() { AbilitiesConfigurations = { [TriggeredAbilityType.EnvAllyAndEnemyNpcs] = new(AbilityConstantType.unitId, "extra") } };
        BattleConfiguration battle = _builder.GetRulesetConfig(new TerritoriesRulesetBattleConfig("board", 0), [], new(), Get, [Get("one")], null, environment);
        Assert.Equal("one summon extra", Units(battle));
        Assert.Contains(ActiveAbilityType.Taunt, battle.Abilities.ActiveAbilities.Keys);
    }

    [Fact]
    public void ADraftKeepsTheFirstOfTheLineup()
    {
        PlayerIdGenerator ids = new();
        // Both players draw from the same generator in this order, which makes the first one 11
        // and the second 12.
        List<PreGamePlayerConfig> players =
        [
            new(ids, new(), PreGameTurnOrderIndex.First, ["a", "b", "c", "d", "e"], null, true),
            new(ids, new() { TeamId = TeamId.Team2_DefaultEnemy }, PreGameTurnOrderIndex.Second, ["f"], null, true),
        ];
        BattleConfiguration battle = _builder.GetRulesetConfig(new DraftRulesetBattleConfig("board", 0, [1, 3], [2, 4, 6, 8]), players, ids, Get, [], null, null);
        DraftConfiguration draft = battle.Player.Players[(PlayerId)11].Drafting;
        // Two draft turns, 1 and 3, take the first two of five units; the remaining three, 5 - 2,
        // are the predefined ones.
        Assert.Equal((["a", "b"], 3), (draft.UnitsToDraft.ToArray(), battle.PredefinedUnits[1].Units.Count), new Pair());
        Assert.Equal([2, 4, 6, 8], battle.Player.Players[(PlayerId)12].Drafting.DraftInTurns);
    }

    /// <summary>
    /// Tuples compare arrays by reference, so equal lineups would count as different without this.
    /// Hashing B alone is enough, since equal pairs have equal B.
    /// </summary>
    private sealed class Pair : IEqualityComparer<(string[] A, int B)>
    {
        public bool Equals((string[] A, int B) x, (string[] A, int B) y) => x.A.SequenceEqual(y.A) && x.B == y.B;
        public int GetHashCode((string[] A, int B) pair) => pair.B;
    }

    [Fact]
    public void WavesComeInGroups()
    {
        // Links a with z: where "a:2" appears, the treasure beach battle below must also know a:1,
        // z:1 and z:2.
        _values.linkedNpcs = [["a", "z"]];
        List<WaveConfigDto> waves =
        [
            new() { round = 1, enemies = new() { ["north"] = ["a:2", "b"], ["south"] = ["c"] } },
            new() { round = 3, enemies = new() { ["north"] = ["c"] } },
        ];
        // The extra wave repeats round 3 and is dropped with a warning; the log is compared
        // exactly, so any other message fails the test.
        BattleConfiguration battle = _builder.GetWavesConfig(new() { BoardId = "board", waves = [.. waves, new() { round = 3 }] }, ["hero1"], null, null);
        // Each direction of a wave is one group, counted on across rounds: a:2 and b from the
        // north share 1, c from the south is 2 and round 3 brings 3.
        Assert.Equal("1 1 2 3", Groups(battle));
        Assert.Equal("12:enemy 11:player 13:Environment", Players(battle));
        Assert.Equal(["Warning Trying to add same round twice from wave config"], _log.Lines);

        battle = _builder.GetTreasureBeachConfig(new() { BoardId = "board", waves = waves }, null, [new Unit("hero1")]);
        // From the same waves this mode gives every unit its own group, counted from 0.
        Assert.Equal("0 1 2 3", Groups(battle));
        Assert.Equal("hero1 a:2 b c a:1 z:1 z:2 summon", Units(battle));
        // The limit is 2 rounds although the last wave belongs to round 3.
        Assert.Equal(2, (int)battle.Victory.VictoryConditions[VictoryConditionType.MainPlayerRoundLimitation]);

        static string Groups(BattleConfiguration battle) =>
            string.Join(" ", battle.UnitSpawningOverTime.Tiers.Values.SelectMany(tier => tier.Values).SelectMany(wave => wave.ToSpawn).Select(unit => unit.Group));
    }

    [Fact]
    public void SurvivalLeavesOtherBattlesAlone()
    {
        // Picks the first ability the rules recognise as such a power-up, so the test doesn't
        // depend on a certain name.
        TriggeredAbilityType powerUp = Enum.GetValues<TriggeredAbilityType>().Where(StaticBattleRules.TriggeredAbility.IsPowerUpThatAppliesShieldToTarget).ToList()[0];
        _builtIn[powerUp] = new(AbilityConstantType.shieldPct, 40);
        _abilities[nameof(TriggeredAbilityType.Parry)] = new(AbilityConstantType.heroId, "hero9");
        _known["a"] = new("a") { Passive = [nameof(TriggeredAbilityType.Parry)] };
        int asked = 0;
        BattleConfiguration battle = _builder.GetSurvivalConfig(
            new() { featuredHeroId = "hero1", scorePerKill = new() { ["a"] = 3 } },
            new() { boardId = "board", waves = [new() { round = 1, army = ["a", "", "hero2"], armyScore = 4 }, new() { round = 2, army = ["a"] }] }, Rarity.Rare, 8, 20,
            ["hero1", "hero2"], (id, rarity, maxedOut) => new Unit($"{id}{asked++}"), new(), null);
        Assert.Equal(2 * 6 + 5, asked);
        // Survival sets the shield to 0 in its own battle, while the shared configuration must
        // keep its 40 for the other modes.
        Assert.Equal((0, 40), (battle.Abilities.PassiveAbilities[powerUp].GetNumberConstant(AbilityConstantType.shieldPct), _builtIn[powerUp].GetNumberConstant(AbilityConstantType.shieldPct)));
        // The blank army entry is skipped, leaving 2 units. The second wave has no army score and
        // gets no entry, so CompleteWave holds just the 4 for wave 1.
        Assert.Equal((2, 1, 4), (battle.UnitSpawningOverTime.Tiers[1].Values.Single().ToSpawn.Count, battle.Score.CompleteWave.Count, battle.Score.CompleteWave[1]));
        Assert.Equal(TriggeredAbilityType.EnvSurvivalStatBoost, battle.EnvironmentAbilities.EnvironmentAbilities.Single().Type);
    }
}
