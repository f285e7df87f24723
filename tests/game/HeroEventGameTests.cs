using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class HeroEventGameTests : IDisposable
{
    const string Hero = "belvoraPellion";

    readonly string _folder = Directory.CreateTempSubdirectory("kaln-hero-events").FullName;
    readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose() => Directory.Delete(_folder, true);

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
