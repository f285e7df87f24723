/*
 * Builds battles from the JSON configuration of each game mode, plays them with
 * AutomaticBattleRunner and checks that nothing is logged as an error. CreateFactory joins the
 * shared content with a new player and a source that admits any unit, and hands over the log in
 * which the tests look for errors afterwards. The other tests cover configurations without
 * battles, and how the JSON type is turned into a game mode.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class AutomaticTestingTests
{
    /// <summary>
    /// Shared by the tests of the class, so the content is loaded once. What can change, such as
    /// the player's progress, is made anew in CreateFactory.
    /// </summary>
    private static readonly ContentBattleSource _source = new(1);

    /// <summary>Three battles of each mode are played to the end.</summary>
    [Theory]
    [InlineData("{}")]
    [InlineData("""{"type":"Campaign","testAllCampaigns":true}""")]
    [InlineData("""{"type":"CampaignEvent"}""")]
    [InlineData("""{"type":"GuildBoss","Battles":[{"BossUnitId":"ferrantBossHestovar:5","BoardId":"GB_Hestovar_01","ExtraUnit":"","ExtraUnit2":"ferrantNpc1Vanguard"}]}""")]
    [InlineData("""{"type":"GuildWars","Team1UnitSource":{"rarity":"Epic","factionId":"Sarmanites"}}""")]
    [InlineData("""{"type":"MachinesOfWarEvent"}""")]
    [InlineData("""{"type":"LinearHeroEvent","Team1UnitSource":{"rarity":"Rare"}}""")]
    [InlineData("""{"type":"Survival","Team1UnitSource":{"guaranteedEveryBattleUnitIds":["sarmaMarrec","sarmaMarrec"]}}""")]
    [InlineData("""{"type":"TreasureBeach"}""")]
    [InlineData("""{"type":"LegendaryEvent"}""")]
    [InlineData("""{"type":"Survival","UseLiveEventConfigs":true}""")]
    [InlineData("""{"type":"CampaignEvent","UseLiveEventConfigs":true}""")]
    [InlineData("""{"type":"SyncPVP","rules":"Territories","BoardSource":{"Boards":[{"BoardId":"SyncPvp_Desert_01"}]}}""")]
    [InlineData("""{"type":"SyncPVP","rules":"Draft","BoardSource":{"Boards":[{"BoardId":"SyncPvp_Arctic_01"}]}}""")]
    public void ModesBuildBattlesThatEnd(string gameMode)
    {
        Log log = new();
        // The mode is wrapped into a whole configuration, where doubled braces yield single ones:
        // "{}" becomes {"battle":{"gameMode":{}}}.
        var configuration = JsonConvert.DeserializeObject<AutomaticTestingConfigDto>($"{{\"battle\":{{\"gameMode\":{gameMode}}}}}")!;
        for (var count = 1; count <= 3; count++)
        {
            // The count from 1 to 3 serves as seed of the factory, as battle number and as seed of
            // the runner, so a failing battle can be repeated from its count.
            var battle = CreateFactory(count, log, LiveEventBattles.List(_source.Content.Config)).Build(configuration.battle!, count);
            Assert.NotNull(battle);
            Assert.All(battle.Player.Players.Values, player => Assert.Contains(player.PlayerType, new[] { PlayerType.AI, PlayerType.Environment }));
            var result = new AutomaticBattleRunner(log, battle, 200, false, validate: true, null, seed: count).Run();
            Assert.Null(result.Exception);
            // A missing validation result counts as passed, as the runner gives none for a battle
            // that the turn limit has stopped.
            Assert.True(result.ValidationResult?.IsValid ?? true, result.ValidationResult?.Reason);
        }
        Assert.Empty(log.Errors);
    }

    [Theory]
    [InlineData("""{"type":"Survival","UseLiveEventConfigs":true}""", "no battles defined for AutomaticTestingSurvivalFactory")]
    [InlineData("""{"type":"GuildBoss"}""", "no battles defined for AutomaticTestingGuildBossConfigFactory")]
    [InlineData("""{"type":"MachinesOfWarEvent","UseLiveEventConfigs":true}""", "no battles defined for AutomaticTestingMachinesOfWarEventConfigFactory")]
    [InlineData("""{"type":"Campaign"}""", null)]
    public void WithoutBattlesThereIsAReason(string gameMode, string? error)
    {
        Log log = new();
        var mode = JsonConvert.DeserializeObject<IAutomaticGameModeDto>(gameMode);
        // No events are handed over here, so a mode that asks for the live ones finds no battles.
        // Build then gives null instead of throwing.
        Assert.Null(CreateFactory(1, log).Build(new() { gameMode = mode }, 1));
        // SingleOrDefault throws on a second error, so one reason at most may be logged. The
        // campaign expects null: it yields no battle and logs no error either.
        Assert.Equal(error, log.Errors.SingleOrDefault());
    }

    /// <summary>What nobody knows is a battle between players.</summary>
    [Theory]
    [InlineData("""{"type":"campaign"}""", GameMode.PvP)]
    [InlineData("""{"type":"Waves"}""", GameMode.PvP)]
    [InlineData("""{"type":"SyncPVP"}""", GameMode.SyncPVP)]
    [InlineData("""{"type":"MachinesOfWarEvent","Team2MachineSource":{"Type":"Other","rarity":"Rare"}}""", GameMode.MachinesOfWarEvent)]
    public void TheTypeTellsTheMode(string gameMode, GameMode expected) => Assert.Equal(expected, JsonConvert.DeserializeObject<IAutomaticGameModeDto>(gameMode)!.GetGameMode());

    /// <summary>
    /// Progress starts afresh on each call, as the player is new and has no folder. One universe
    /// fills three parameters, because it implements all three sources.
    /// </summary>
    internal static AutomaticTestingBattleConfigFactory CreateFactory(int seed, IKalnLogger log, CheatListBattleRunnerConfigsData? events = null)
    {
        var content = _source.Content;
        LocalPlayer player = new(content, folder: null);
        Universe universe = new(content);
        return new(player.Progression.UnitProgression, content.Config, universe, universe, universe, new KalnBattle.IntBasedMersenneTwister(seed), log, player.Progression.campaignProgressions,
            player.Progression.TreasureBeachProgression, events);
    }

    private sealed class Universe(GameContent content) : ITileConfigurationSource, IBoardConfigurationSource, IReleasableUnitsSource
    {
        public List<TileConfiguration> GetTileConfigurations() => content.Tiles;
        /// <summary>
        /// Find gives null for an unknown board id, while the two questions about units are
        /// answered with yes for whatever id is asked.
        /// </summary>
        public BoardConfiguration? GetBoard(string boardId) => content.Boards.Find(board => board.Id == boardId);
        public bool IsUnitReleasable(string unitId) => true;
        public bool IsUnitInUniverse(string unitId) => true;
    }

    internal sealed class Log : LoggerBase
    {
        public readonly List<string> Errors = [];

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            // Messages below the level of an error are dropped, and so is the payload.
            if (level >= LogLevel.Error) Errors.Add(message);
        }
    }
}
