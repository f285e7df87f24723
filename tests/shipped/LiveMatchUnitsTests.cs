/*
 * Checks the units and places that live matches are built from. Most tests load the content, turn
 * heroes into hotseat units, build a configuration with Match and let SyncPvpBattle.Create make a
 * battle, whose units, abilities and helpers are then examined without playing it. Two tests look
 * at content directly: one weighs uninvited armies against the average hero, the other measures
 * the distance from starting points to gold tiles. Match splits its hero list in the middle, so
 * the order of the list decides who fights on which side.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public class LiveMatchUnitsTests
{
    /// <summary>
    /// The ability constants searched for ids of units to call; an ability that names a unit under
    /// another constant goes unnoticed until it is added here.
    /// </summary>
    private static readonly AbilityConstantType[] _names =
        [AbilityConstantType.unitId, AbilityConstantType.unitId_2, AbilityConstantType.unitId_3, AbilityConstantType.unitIds, AbilityConstantType.summonId, AbilityConstantType.unitToSpawn, AbilityConstantType.heroId];
    /// <summary>
    /// The order matters: the faction war test reads health at index 0 and damage at index 1.
    /// </summary>
    private static readonly AbilityVariableType[] _strength = [AbilityVariableType.summonHp, AbilityVariableType.summonDmg, AbilityVariableType.summonArmor];

    /// <summary>With all heroes, by all rules and on all boards: nobody else can join later. One half of the heroes has to do without the other.</summary>
    [Theory, InlineData(0), InlineData(1)]
    public void WhoeverAnAbilityCallsIsThere(int half)
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        BattleConfigBuilder builder = new(units, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id));
        var progression = SyncPvpProgression.CreateForOneMatch(units, content.Config, new NullLogger());
        // Machines of war are dropped before counting, so even and odd positions divide the
        // remaining heroes into the two halves.
        List<IUnitModel> heroes = [.. content.Config.units.lineup.Keys.Where(id => !units.IsMachineOfWar(id)).Where((_, index) => index % 2 == half).Select(id => new HotseatUnitModel(id, units, UnitRarity.Legendary))];
        HashSet<string> missing = [];
        var matches = 0;
        foreach (var board in content.Config.battles.syncPvpBoards!.Select(it => it.BoardId!))
            foreach (var rules in Enum.GetValues<SyncPvpRuleSet>().Where(it => it != SyncPvpRuleSet.Boosts_Infested && SyncPvpBattle.CanBePlayed(it)))
            {
                var battle = new SyncPvpBattle(Match(heroes, board, rules), units).Create(progression, builder);
                UnitFactory factory = new(battle.Units, new NullLogger(), battle.DefaultActiveAbility);
                // Ids may carry more after a colon; only the part before it says which unit it is,
                // and called ids are cut the same way.
                var known = battle.Units.Select(unit => unit.Id.Split(':')[0]).ToHashSet();
                // Units are built only to read their abilities, so they can all share entity id 1.
                foreach (var unit in battle.Units.Select(it => factory.Build((EntityId)1, it.Id)!))
                {
                    var abilities = unit.GetComponent<ActiveAbilityComponent>().Abilities.Select(it => battle.Abilities.GetActive(it.AbilityName))
                        .Concat(unit.GetComponent<TriggeredAbilityComponent>().Abilities.Select(it => battle.Abilities.GetPassive(it.Type)));
                    foreach (var called in abilities.SelectMany(ability => _names.SelectMany(name => ability.GetStringArrayConstant(name) ?? [])))
                        if (!known.Contains(called.Split(':')[0])) missing.Add($"{rules} on {board}: {unit.GetUnitId()} calls {called}");
                }
                matches++;
            }
        // Guards against passing on hardly any matches, as missing would also be empty if no board
        // or rule set were tried.
        Assert.True(matches >= 12);
        Assert.Empty(missing);
    }

    [Fact]
    public void EachFactionBringsItsOwnHelpers()
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        BattleConfigBuilder builder = new(units, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id));
        List<IUnitModel> heroes = [.. content.Config.units.lineup.Keys.Where(id => !units.IsMachineOfWar(id)).Take(4).Select(id => new HotseatUnitModel(id, units, UnitRarity.Rare))];
        // The faction is faked as the id of a side's first hero, and its helpers carry that id as
        // their variant, so the result shows whose helpers went to which player.
        var progression = Fake<ISyncPvpProgression>.New().On(nameof(ISyncPvpProgression.GetFactionId), arguments => ((List<IUnitModel>)arguments[0]!)[0].Id)
            .On(nameof(ISyncPvpProgression.GetFactionSummons), arguments => new ExtraSummons(1, heroes[0], new(TriggeredAbilityType.EnvFactionSummons, (string)arguments[0]!), new(default, new AbilityConfiguration(AbilityConstantType.nrOfSummons, 1))));
        var match = Match(heroes, content.Config.battles.syncPvpBoards![0].BoardId!, SyncPvpRuleSet.Territories);
        var battle = new SyncPvpBattle(match, units).Create(progression.Object, builder);
        // Four heroes are split into 0, 1 and 2, 3, so the sides are known by heroes 0 and 2.
        // Abilities without a player are left out.
        Assert.Equal([(heroes[0].Id, match.Player1.PlayerId), (heroes[2].Id, match.Player2.PlayerId)], battle.EnvironmentAbilities.EnvironmentAbilities.Where(it => it.PlayerId != null).Select(it => (it.ConfigId.VariantId!, it.PlayerId!.Value)));
    }

    /// <summary>They count for whatever stake, but are no heroes, and no people has better ones.</summary>
    [Fact]
    public void InAFactionWarEachPeopleIsHelped()
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        BattleConfigBuilder builder = new(units, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id));
        var war = content.Config.liveEvents!.kalnLiveEventConfigs!.OfType<SyncPvpEventConfigDataDto>().First(it => it.factionWar);
        LiveEventProgressionData liveEvent = new() { components = [new SyncPvpEventModuleData { liveEventConfigId = new("war") }] };
        var progression = SyncPvpProgression.CreateForOneMatch(units, content.Config, new NullLogger(), Answers.Create<ILiveEventsProgression>((name, arguments) =>
        {
            if (name != nameof(ILiveEventsProgression.TryGetLiveEventConfig)) return name.StartsWith("GetAllCurrentlyVisible") ? new List<LiveEventProgressionData> { liveEvent } : null;
            // Fills the out parameter of TryGetLiveEventConfig, so that the progression finds the
            // war behind the visible event.
            arguments[1] = war;
            return true;
        }));
        var peoples = war.factionWarData!.factions!;
        HashSet<(UnitRarity, string)> strengths = [];
        foreach (var stake in Enum.GetValues<UnitRarity>())
        foreach (var (own, other) in peoples.Zip(peoples.Skip(1).Append(peoples[0])))
        {
            // Own units come first, so the split in Match falls between the two peoples when both
            // bring equally many.
            List<IUnitModel> heroes = [.. own.units.Concat(other.units).Select(id => new HotseatUnitModel(id, units, stake))];
            var battle = new SyncPvpBattle(Match(heroes, war.boards![0].BoardId!, war.ruleset, stake), units).Create(progression, builder);
            var helpers = battle.EnvironmentAbilities.EnvironmentAbilities.Where(it => it.PlayerId != null).Select(it => (it.Level, Config: battle.Abilities.EnvironmentAbilities[it.ConfigId])).ToList();
            Assert.Equal(2, helpers.Count);
            foreach (var (level, config) in helpers)
            {
                Assert.Contains(battle.Units, unit => unit.Id.Split(':')[0] == config.GetStringConstant(AbilityConstantType.unitId));
                // Values are taken at the helper's own level, which is what ties them to the
                // stake.
                var strength = _strength.Select(variable => config.GetVariableForLevel(variable, new(level.GetValue()))).ToArray();
                strengths.Add((stake, string.Join(' ', strength)));
                Assert.InRange(strength[0] / heroes.Average(it => it.GetStats().Health), 0.3, 0.6);
                Assert.InRange(strength[1] / heroes.Average(it => it.GetStats().Damage), 0.3, 0.6);
            }
        }
        // Each entry holds the stake and its values, so one entry per rarity means that all
        // peoples get equally strong helpers at a given stake.
        Assert.Equal(Enum.GetValues<UnitRarity>().Length, strengths.Count);
    }

    /// <summary>They come over both players, who are to fight each other first of all.</summary>
    [Fact]
    public void WhoeverComesUninvitedIsWeakerThanHeroesOfTheStake()
    {
        var content = new ContentBattleSource().Content;
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        var armies = content.Config.liveEvents!.kalnLiveEventConfigs!.OfType<SyncPvpEventConfigDataDto>().First(it => it.ruleset == SyncPvpRuleSet.Boosts_Infested).rulesetData!.Boosts_Infested!.battleSets!;
        foreach (var (stake, id) in armies.Values.SelectMany(board => board).Distinct())
        {
            // The yardstick is the average over all heroes at this stake, not those of a
            // particular match.
            List<UnitStats> heroes = [.. content.Config.units.lineup.Keys.Where(hero => !units.IsMachineOfWar(hero)).Select(hero => new HotseatUnitModel(hero, units, stake).GetStats())];
            // Both armies of each wave count, and a unit that appears in several waves is weighed
            // once.
            foreach (var guest in content.Config.battles.battleSets![id].SelectMany(set => set.waves).SelectMany(wave => wave.army!.Concat(wave.army2!)).Distinct())
            {
                var stats = units.GetUnitOfAnyKind(guest).GetStats();
                var (health, damage) = (stats.Health / heroes.Average(hero => hero.Health), stats.Damage / heroes.Average(hero => hero.Damage));
                Assert.True(health is > 0.2 and < 0.8 && damage is > 0.2 and < 0.8, $"{guest} has {health:P0} of the health and {damage:P0} of the damage of {stake} heroes");
            }
        }
    }

    /// <summary>
    /// Gives the first half of the heroes to the first player and the rest to the second; with an
    /// odd number the second has one more.
    /// </summary>
    private static SyncPvpConfiguration Match(List<IUnitModel> heroes, string board, SyncPvpRuleSet rules, UnitRarity stake = UnitRarity.Legendary) =>
        new(true, new() { UserId = "first", Units = heroes[..(heroes.Count / 2)] }, new() { UserId = "second", Units = heroes[(heroes.Count / 2)..] })
        {
            BoardId = board, SpawnPointIndex = 0, MatchId = "", MatchType = SyncPvpMatchType.Unranked, RuleSet = rules, RarityCap = stake, SupportsMachinesOfWar = false, IsFactionWar = false,
            TurnSeconds = 60, TimeBankSeconds = 60, Seed = 1, Config = null, BattleHash = null,
        };

    /// <summary>Otherwise whoever begins holds both before the other side has moved.</summary>
    [Fact]
    public void EachSideHasAGoldTileThatTheOtherDoesNotReachAtOnce()
    {
        const int Slowest = 3, Fastest = 4;
        // For each side, the steps from its nearest starting point to each gold tile, shortest
        // first. Only the first five starting points count, and only the first player of each
        // team.
        var places = (
            from board in new ContentBattleSource().Content.Boards
            from set in board.SpawnPointSets
            from rules in set.GameModeTiles
            where rules.TerritoryTiles.Count > 0
            from side in set.SpawnPointGroups
            where side.TeamWithPlayerIndex is TeamWithPlayerIndex.Team1Player1 or TeamWithPlayerIndex.Team2Player1
            select (Where: $"{board.Id} {side.TeamWithPlayerIndex}", Steps: rules.TerritoryTiles.Select(gold => side.SpawnPoints.Take(5).Min(start => At(start).Distance(At(gold)))).Order().ToList())).ToList();
        Assert.NotEmpty(places);
        // The pattern also demands exactly two gold tiles: steps of 2 and 6 pass, 2 and 4 fail
        // because the fastest would reach both.
        Assert.All(places, place => Assert.True(place.Steps is [<= Slowest, > Fastest], $"{place.Where}: {string.Join(", ", place.Steps)}"));

        // Distance is counted in hexagon steps, so column and row are turned into cube coordinates
        // first.
        static CubeCoordinate At(BattleConfigPosition place) => new AxialCoordinate(place.Column, place.Row).ToCubeCoordinate();
    }
}
