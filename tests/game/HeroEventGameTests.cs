using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class HeroEventGameTests : IDisposable
{
    const string Hero = "belvoraPellion";
    const int Battles = 45, MostFights = 30, LongestBattle = 40_000, LongestLoading = 20_000;
    static readonly string[] _lanes = ["UI/LegendaryEvent_ES_Alpha", "UI/LegendaryEvent_ES_Beta", "UI/LegendaryEvent_ES_Gamma"];

    readonly string _folder = Directory.CreateTempSubdirectory("kaln-hero-events").FullName;
    readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    /// <summary>By taps, from the battle tab on. The computer fights the first battle; the others end at once. The clock goes on whenever the tokens are spent.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData("linearHero"), InlineData("legendary")]
    public void AnEventIsPlayedFromItsFirstRewardToItsLast(string name)
    {
        Seeds.Repeat(1);
        using var world = GameWorld.Open();
        LocalPlayer player = new(_content, folder: null);
        for (int number = 1; number <= Battles; number++)
        {
            player.EndBattle(number, 3, true, player.Progression.UnitProgression.GetStrongestPlayerUnits(5).ToDictionary(hero => hero, _ => 120), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        MadeUpPlayer.BeginLiveEvent(player, name, 0.1);
        List<string> errors = GameWorld.ListErrors(world);
        KalnApplication.Open(_content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        MenuSystems menus = Globals.Get().menuSystems;
        menus.navigation.ToGameModes();
        UserProgression progression = player.Progression;
        NewPlayerTests.Tap(world, name == "legendary" ? nameof(LegendaryEventGameModeButton) : nameof(LinearHeroEventGameModeButton));
        IAbstractStaminaProgression tokens = name == "legendary" ? progression.LegendaryEventProgression.GetStaminaProgression()! : progression.LinearHeroEventProgression.GetBattleTokenProgression();
        int fought = 0, days = 0;
        while (fought < MostFights && CountRewardsLeft() > 0)
        {
            SeeRewards();
            if (CountRewardsLeft() == 0) break;
            if (!tokens.CanSpendDefaultAmount()) TimeManager.SetTimeTravel(TimeSpan.FromDays(++days).Ticks, null);
            if (name == "legendary") NewPlayerTests.Tap(world, _lanes[fought % _lanes.Length]);
            NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
            NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
            NewPlayerTests.Tap(world, "StartBattle");
            if (fought++ == 0)
            {
                Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
                NewPlayerTests.Tap(world, "AutoPlayOff");
            }
            else
            {
                Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
                SceneObject.FindAll<KalnMainView>()[0].GameViews.CheatFinishBattleAction!(BattleEndReason.PlayerWon);
            }
            for (int i = 0; i < LongestBattle && SceneObject.FindAll<ModeEndScreen>().Length == 0; i++) world.Step(1 / 15f);
            NewPlayerTests.Tap(world, "Continue");
            SeeRewards();
            if (name == "legendary") NewPlayerTests.Tap(world, "UI/HeroReleaseScreen_Tabs_Progress");
        }
        SeeRewards();
        Assert.Equal(0, CountRewardsLeft());
        // All of the legend's shards together win the legend.
        if (name == "legendary") Assert.True(progression.UnitProgression.HasUnitUnlocked("skorrOverlord"));
        Assert.Empty(errors);

        int CountRewardsLeft() => name == "legendary"
            ? progression.TieredProgressRewardsProgression.GetModels(progression.LegendaryEventProgression.GetTieredRewardEventModuleData()!.uuid).Count(it => it?.IsClaimed() == false)
            : progression.LinearHeroEventProgression.GetMilestones().Count(it => it?.IsClaimed() == false);

        // Chests open and heroes join by a tap in the middle; then the page is there again.
        void SeeRewards()
        {
            for (int calm = 0, patience = 0; calm < 60 && patience < 3000; calm++, patience++)
            {
                for (int i = 0; i < LongestLoading && Loader.IsLoading(); i++)
                {
                    world.Step(1 / 15f);
                    // The content is read beside the game.
                    Thread.Sleep(1);
                }
                world.Step(1 / 15f);
                if (NewPlayerTests.Find("UI/Tabs_Battle") != null) continue;
                calm = 0;
                Button? next = SceneObject.FindAll<Button>().FirstOrDefault(it => it.SceneObject.Name is "UI/ChestScreen_Continue" or "UI/RewardPopup_Continue" && NewPlayerTests.Find(it.SceneObject.Name) == it);
                EventRouter.TapAt(next?.RectTransform.OnScreen().Center ?? Display.Size / 2);
            }
        }
    }

    [Fact]
    public void APlayerWithAllEventsKeepsTheirPointsOverARestart()
    {
        _content.Config.battles.battleSets = new()
        {
            ["set"] = [new() { battleNr = 1, boardId = "b", waves = [new() { army = ["x", "y"] }] }, new() { battleNr = 2, boardId = "b", waves = [new() { army = ["x"] }] }],
        };
        UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new ConsoleLogger(), folder: _folder);
        var (data, isNew) = loader.LoadOrCreate();
        loader.InitModel(data, isNew, _content.Config);
        UnlockableHeroDto hero = new() { heroId = Hero, baseRarity = UnitRarity.Rare };
        Add("release", new HeroReleaseEventModuleData { type = LiveEventModuleType.HeroReleaseEvent, unlockableHero = hero });
        Add("legend", new LegendaryHeroEventDataModule { type = LiveEventModuleType.LegendaryHeroEvent, unlockableHero = hero, lanes = [new() { laneIndex = 1, battleSetId = "set" }] });
        Add("season", new SeasonalEventModuleData { type = LiveEventModuleType.SeasonalEvent, theme = "spring" });
        loader.Save(data);

        LocalPlayer player = new(_content, _folder);
        UserProgression progression = player.Progression;
        Assert.Equal((UnitRarity.Rare, "spring"), (progression.HeroReleaseEventProgression.GetUnlockableUnitNextLevel()!.GetRarity(), progression.SeasonalEventProgression.GetEventTheme()));
        Assert.StartsWith("hre_", progression.LegendaryEventProgression.GetEventChestType());
        ILegendaryEventProgression legend = progression.LegendaryEventProgression;
        ILegendaryEventEncounterModel encounter = legend.GetEncountersForLane(1)[0];
        IStartBattleResult? started = null;
        legend.LoadBattle(1, 0, 1, result => started = result);
        TempBattleData battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
        legend.StartLegendaryEventBattle(battle, [Hero], 1, 0, 1);
        legend.CompleteLocation(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), encounter, BattleOutcome.Win, 2, [], 1, 0, 1, null);
        progression.SeasonalEventProgression.AddEventPoints(5);
        progression.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
        player.Update();

        progression = new LocalPlayer(_content, _folder).Progression;
        Assert.Equal((4, true), (progression.LegendaryEventProgression.GetScorePoints(), progression.LegendaryEventProgression.HasUnlockedEncounter(1, 2)));
        Assert.Equal(5, progression.SeasonalEventProgression.GetEventPoints());

        void Add(string id, LiveEventProgressionDataModule module) => data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new(id), liveEventConfigId = new("config"), visibleUntil = TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(2),
            activeTimeSlot = new(TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(-1), TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(1)), components = [module],
        });
    }
}
