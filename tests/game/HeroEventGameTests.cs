/*
 * Plays hero events, once through the screens of the whole game and otherwise directly on the
 * progression models. The tap test repeats one round until every reward is claimed: see the
 * rewards, wait if the tokens are spent, fight. The model tests work on a save in a temporary
 * folder: they clear the server's own events, put made-up ones into the data or open a new player,
 * and read the result from the progressions. A LocalPlayer takes its state from that folder, so
 * whatever is added to the data by hand must be saved before the player is created.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class HeroEventGameTests : IDisposable
{
    /// <summary>
    /// The made-up events all offer this hero, and its id is also the key under which shards wait
    /// between two events.
    /// </summary>
    private const string Hero = "belvoraPellion";
    /// <summary>
    /// Bounds the loop below: if rewards stop coming, the test fails on the count of rewards left
    /// instead of running for ever.
    /// </summary>
    private const int MostFights = 30;
    /// <summary>
    /// Taken in turn by the number of fights so far: fights 0, 1 and 2 go to Alpha, Beta and Gamma,
    /// and fight 3 to Alpha again.
    /// </summary>
    private static readonly string[] _lanes = ["UI/LegendaryEvent_ES_Alpha", "UI/LegendaryEvent_ES_Beta", "UI/LegendaryEvent_ES_Gamma"];

    /// <summary>
    /// xUnit makes a new instance for each test case, so each starts with an empty folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-hero-events").FullName;
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose()
    {
        // The time travel is static and would outlive this instance; left as it is, the next test
        // would begin on a shifted clock.
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    /// <summary>By taps, from the battle tab on. The computer fights the first battle; the others end at once. The clock goes on whenever the tokens are spent.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData("linearHero"), InlineData("legendary")]
    public void AnEventIsPlayedFromItsFirstRewardToItsLast(string name)
    {
        using EventGame game = new(_content, name, name == "legendary" ? nameof(LegendaryEventGameModeButton) : nameof(LinearHeroEventGameModeButton));
        UserProgression progression = game.Progression;
        // Both kinds of event spend tokens, but each keeps them in its own progression; the loop
        // needs only the common interface.
        IAbstractStaminaProgression tokens = name == "legendary" ? progression.LegendaryEventProgression.GetStaminaProgression()! : progression.LinearHeroEventProgression.GetBattleTokenProgression();
        while (game.Fought < MostFights && CountRewardsLeft() > 0)
        {
            // The last rewards may be claimed here, so the count is taken again before another
            // token is spent on a fight.
            game.SeeRewards();
            if (CountRewardsLeft() == 0) break;
            if (!tokens.CanSpendDefaultAmount()) game.WaitADay();
            // Only the legendary event has lanes, and one must be chosen before the battle can be
            // opened.
            if (name == "legendary") game.Tap(_lanes[game.Fought % _lanes.Length]);
            game.Tap("UI/BattlePreviewPopup_Battle");
            game.Fight();
            // Also who was lent.
            Assert.All(game.Shown, it => Assert.True(it.GetPower() > 1, it.Id));
            // The strongest are proposed to whoever fights here for the first time.
            if (game.Fought == 1) Assert.Equal(5, progression.UnitProgression.GetBattleLineup(name == "legendary" ? progression.LegendaryEventProgression.GetLineupKey(1) : "lhe5").Length);
            // The legendary event must be brought back to its progress tab before the next round
            // looks at the rewards.
            if (name == "legendary") game.Tap("UI/HeroReleaseScreen_Tabs_Progress");
        }
        // The loop can also end right after a fight, with rewards earned but not yet seen.
        game.SeeRewards();
        Assert.Equal(0, CountRewardsLeft());
        // All of the legend's shards together win the legend.
        if (name == "legendary") Assert.True(progression.UnitProgression.HasUnitUnlocked("skorrOverlord"));
        Assert.Empty(game.Errors);

        // Entries that are null do not count: the comparison with false holds only for a reward
        // that exists and is unclaimed.
        int CountRewardsLeft() => name == "legendary"
            ? progression.TieredProgressRewardsProgression.GetModels(progression.LegendaryEventProgression.GetTieredRewardEventModuleData()!.uuid).Count(it => it?.IsClaimed() == false)
            : progression.LinearHeroEventProgression.GetMilestones().Count(it => it?.IsClaimed() == false);
    }

    [Fact]
    public void APlayerWithAllEventsKeepsTheirPointsOverARestart()
    {
        // Today's own events would stand beside these.
        _content.Server.liveEvents.Clear();
        // Two battles are needed, because winning the first has to unlock the second, which is
        // checked after the restart.
        _content.Config.battles.battleSets = new()
        {
            ["set"] = [new() { battleNr = 1, boardId = "b", waves = [new() { army = ["x", "y"] }] }, new() { battleNr = 2, boardId = "b", waves = [new() { army = ["x"] }] }],
        };
        UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new KalnLogger(), folder: _folder);
        var (data, isNew) = loader.LoadOrCreate();
        loader.InitModel(data, isNew, _content.Config);
        UnlockableHeroDto hero = new() { heroId = Hero, baseRarity = UnitRarity.Rare };
        Add("release", new HeroReleaseEventModuleData { type = LiveEventModuleType.HeroReleaseEvent, unlockableHero = hero });
        Add("legend", new LegendaryHeroEventDataModule { type = LiveEventModuleType.LegendaryHeroEvent, unlockableHero = hero, lanes = [new() { laneIndex = 1, battleSetId = "set" }] });
        Add("season", new SeasonalEventModuleData { type = LiveEventModuleType.SeasonalEvent, theme = "spring" });
        // Must come after the three events are added, since the player below reads them from the
        // folder and not from this object.
        loader.Save(data);

        LocalPlayer player = new(_content, _folder);
        UserProgression progression = player.Progression;
        Assert.Equal((UnitRarity.Rare, "spring"), (progression.HeroReleaseEventProgression.GetUnlockableUnitNextLevel()!.GetRarity(), progression.SeasonalEventProgression.GetEventTheme()));
        Assert.StartsWith("hre_", progression.LegendaryEventProgression.GetEventChestType());
        ILegendaryEventProgression legend = progression.LegendaryEventProgression;
        ILegendaryEventEncounterModel encounter = legend.GetEncountersForLane(1)[0];
        IStartBattleResult? started = null;
        // The callback has to run before LoadBattle returns: the next line would fail on null.
        legend.LoadBattle(1, 0, 1, result => started = result);
        TempBattleData battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
        legend.StartLegendaryEventBattle(battle, [Hero], 1, 0, 1);
        legend.CompleteLocation(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), encounter, BattleOutcome.Win, 2, [], 1, 0, 1, null);
        progression.SeasonalEventProgression.AddEventPoints(5);
        progression.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
        // Nothing saves explicitly after this. The second player sees only the folder, so the
        // points must have been written by the end of this update.
        player.Update();

        progression = new LocalPlayer(_content, _folder).Progression;
        Assert.Equal((4, true), (progression.LegendaryEventProgression.GetScorePoints(), progression.LegendaryEventProgression.HasUnlockedEncounter(1, 2)));
        Assert.Equal(5, progression.SeasonalEventProgression.GetEventPoints());

        // The slot runs from yesterday until tomorrow, so the event is active now, and it stays
        // visible for one more day. The clock without time travel keeps this true whatever shift
        // is set.
        void Add(string id, LiveEventProgressionDataModule module) => data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new(id), liveEventConfigId = new("config"), visibleUntil = TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(2),
            activeTimeSlot = new(TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(-1), TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(1)), components = [module],
        });
    }

    /// <summary>The next legend may be another hero.</summary>
    /// <summary>The portal and battles give such a hero as well, and the event may be months away.</summary>
    [Fact]
    public void ALegendWonElsewhereRisesByTheShardsThatArePlentiful()
    {
        // With no event on offer, the hero can be had only by the pending unlock given below.
        _content.Server.liveEvents.Clear();
        UserProgression player = new LocalPlayer(_content, _folder).Progression;
        const string Legend = "belvoraVeridaxPsy";
        // Makes sure that this hero normally costs event shards to unlock; otherwise the last
        // check would prove nothing.
        Assert.Contains(player.UnitProgression.GetUnitUnlockCosts(Legend)!, costs => costs.Exists(cost => cost.IsLegendaryEventShards()));
        // Stands for a win in the portal or in a battle: the unlock is already owed, so the next
        // call needs no event shards.
        player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, Legend, 1);
        player.UnitProgression.AscentOrEvolveOrUnlockUnit(Legend);
        Assert.Contains(player.UnitProgression.GetUnitProgressionChangeCostsOrNull(Legend)!, cost => cost.Category == ResourceCategory.Shards && cost.Id == Legend);
    }

    [Fact]
    public void ShardsOfALegendWhoLeftWhileNobodyPlayedWaitForTheHeroToComeBack()
    {
        _content.Server.liveEvents.Clear();
        UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new KalnLogger(), folder: _folder);
        var (data, isNew) = loader.LoadOrCreate();
        loader.InitModel(data, isNew, _content.Config);
        DateTime now = TimeManager.CurrentClientTimeUtcNoTimeTravel();
        // The slots last two days up to the given end: the first ran from three days ago until
        // yesterday, the second runs from yesterday until tomorrow and has not been started. Both
        // offer the same hero.
        Add("first", now.AddDays(-1), started: true);
        Add("second", now.AddDays(1), started: false);
        // Seven shards of the first event, still held in the store that whichever event is running
        // uses.
        data.resources.AddResource(ResourceType.legendaryEventShards, 7);
        loader.Save(data);

        UserProgression progression = new LocalPlayer(_content, _folder).Progression;
        // Loading alone has moved them from the event to the hero, before the second event is
        // started.
        Assert.Equal((0, 7), GetShards());
        // The second event has the same hero, so its start brings the seven shards back into the
        // event's store.
        progression.LegendaryEventProgression.StartCurrentLiveEventIfNecessary();
        Assert.Equal((7, 0), GetShards());

        (int OfEvent, int OfHero) GetShards() => (
            progression.resourceProgression.GetResourceAmount(ResourceType.legendaryEventShards),
            progression.resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, Hero));
        void Add(string id, DateTime end, bool started) => data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new(id), liveEventConfigId = new("config"), started = started, activeTimeSlot = new(end.AddDays(-2), end), visibleUntil = end,
            components = [new LegendaryHeroEventDataModule { type = LiveEventModuleType.LegendaryHeroEvent, unlockableHero = new() { heroId = Hero, baseRarity = UnitRarity.Rare } }],
        });
    }
}
