using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class TrackGameTests
{
    const int Battles = 12, LongestBattle = 40_000;

    /// <summary>From the page of the mode into the battle, which the computer leads, and back with what it has brought.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData(true), InlineData(false)]
    public void ATrackIsPlayedToItsReward(bool isWaves)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var content = GameContent.Load(Folders.Content);
        LocalPlayer player = new(content, folder: null);
        for (var number = 1; number <= Battles; number++)
        {
            var strongest = player.Progression.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(5);
            player.EndBattle(number, 3, true, strongest.ToDictionary(hero => hero.Id, _ => 120), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        // One hit is missing.
        List<BattleEndHealthDto> broken = [new() { startHP = player.Progression.TreasureBeachProgression.GetBattle(0, 0, 0).Health - 1 }];
        player.Progression.TreasureBeachProgression.CompleteLocation(
            new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], broken, []), 0, BattleOutcome.Win, new(), new(), maxTurnsReached: true, null);
        var errors = GameWorld.ListErrors(world);
        KalnApplication.Open(content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        if (isWaves) Globals.Get().menuSystems.viewCommandExecutor.ToWaves(true);
        else Globals.Get().menuSystems.viewCommandExecutor.ToTreasureBeach(true);
        var (waves, beach) = (player.Progression.WavesProgression, player.Progression.TreasureBeachProgression);
        var tokens = waves.GetBattleTokenProgression().GetCurrentAmount() + beach.GetBattleTokenProgression().GetCurrentAmount();
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "StartBattle");
        var mode = (ATrackGameModeSource)SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode!;
        if (!isWaves) Assert.Equal($"To break 1 / {Numbers.Write(7500)}", mode.Objective);
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        NewPlayerTests.Tap(world, "AutoPlayOff");
        Assert.Equal(tokens - 1, waves.GetBattleTokenProgression().GetCurrentAmount() + beach.GetBattleTokenProgression().GetCurrentAmount());
        if (!isWaves)
        {
            // Who has the chest keeps it, whenever the battle ends.
            for (var i = 0; i < LongestBattle && mode.Objective.StartsWith("To break", StringComparison.Ordinal); i++) world.Step(1 / 15f);
            NewPlayerTests.Tap(world, "Pause");
            // Nothing is given up, so nobody is asked again.
            NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        }
        for (var i = 0; i < LongestBattle && SceneObject.FindAll<ModeEndScreen>().Length == 0; i++) world.Step(1 / 15f);
        Assert.NotNull(NewPlayerTests.Await(world, "Continue"));
        // Another attempt at what is done with would count for the battle after it.
        if (!isWaves) Assert.Equal((1, null), (beach.GetCurrentBattle(0).Index, NewPlayerTests.Find("Retry")));
        NewPlayerTests.Tap(world, "Continue");
        if (isWaves)
        {
            Assert.NotNull(NewPlayerTests.Await(world, "UI/HonorYourHeroes_Accept"));
            Globals.Get().menuSystems.honorYourHeroes.Get()!.Debug_ConfirmWithFirstHero();
            Assert.NotNull(NewPlayerTests.Await(world, "Blocker"));
            while (NewPlayerTests.Find("Blocker") != null) NewPlayerTests.Tap(world, "Blocker");
        }
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Battle"));
        Assert.True(!isWaves || waves.GetXpOfCurrentLevel() > 0 || waves.HasPendingLevelUp());
        Assert.Empty(errors);
    }
}
