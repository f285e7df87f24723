/*
 * Plays the waves and the treasure beach from their pages into the battle and out again, and
 * checks tokens, chest and experience. BeginWithHeroes makes a player strong enough for it,
 * LeaveOneHit wears the first chest down beforehand, and GoIntoBattle hands back the mode of the
 * running battle. That mode is live: its Objective text changes as the battle goes on, and the
 * loops here use it as their signal. Time passes through world.Step, so each wait is a bounded
 * loop of steps.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class TrackGameTests
{
    /// <summary>
    /// Battles is how many wins the player gets beforehand. LongestBattle counts steps of 1/15
    /// second, so 40,000 of them are about 44 minutes of game time.
    /// </summary>
    private const int Battles = 12, LongestBattle = 40_000;
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>From the page of the mode into the battle, which the computer leads, and back with what it has brought.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData(true), InlineData(false)]
    public void ATrackIsPlayedToItsReward(bool isWaves)
    {
        using var world = GameWorld.Open();
        var player = BeginWithHeroes();
        // Has to come before the tokens are counted below, so that this made-up battle has no part
        // in the difference.
        LeaveOneHit(player.Progression.TreasureBeachProgression);
        var errors = GameWorld.ListErrors(world);
        KalnApplication.Open(_content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        if (isWaves) Globals.Get().menuSystems.viewCommandExecutor.ToWaves(true);
        else Globals.Get().menuSystems.viewCommandExecutor.ToTreasureBeach(true);
        var (waves, beach) = (player.Progression.WavesProgression, player.Progression.TreasureBeachProgression);
        // The sum lets one check serve both modes: a battle takes one token from one of them, so 6
        // becomes 5 whichever was played.
        var tokens = waves.GetBattleTokenProgression().GetCurrentAmount() + beach.GetBattleTokenProgression().GetCurrentAmount();
        var mode = GoIntoBattle(world);
        // The one point that LeaveOneHit has left, out of the whole 7500.
        if (!isWaves) Assert.Equal($"To break 1/{Numbers.Write(7500)}", mode.Objective);
        LetComputerPlay(world);
        Assert.Equal(tokens - 1, waves.GetBattleTokenProgression().GetCurrentAmount() + beach.GetBattleTokenProgression().GetCurrentAmount());
        if (!isWaves)
        {
            // Who has the chest keeps it, whenever the battle ends.
            WinChest(world, mode);
            NewPlayerTests.Tap(world, "Pause");
            // Nothing is given up, so nobody is asked again.
            NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        }
        for (var i = 0; i < LongestBattle && SceneObject.FindAll<ModeEndScreen>().Length == 0; i++)
        {
            AutoBotUtils.TakeFirstOffer();
            world.Step(1 / 15f);
        }
        Assert.NotNull(NewPlayerTests.Await(world, "Continue"));
        // Another attempt at what is done with would count for the battle after it.
        if (!isWaves) Assert.Equal((1, null), (beach.GetCurrentBattle(0).Index, NewPlayerTests.Find("Retry")));
        NewPlayerTests.Tap(world, "Continue");
        if (isWaves)
        {
            // Nobody is asked anything before the lesson is over.
            Assert.NotNull(NewPlayerTests.Await(world, "UI/Tutorial_Skip"));
            Assert.DoesNotContain(SceneObject.FindAll<HonorYourHeroesPopup>(), popup => !popup.IsHidden());
            NewPlayerTests.Tap(world, "UI/Tutorial_Skip");
            Assert.NotNull(NewPlayerTests.Await(world, "UI/HonorYourHeroes_Accept"));
            // Chooses in the player's place, without going through the popup by taps.
            Globals.Get().menuSystems.honorYourHeroes.Get()!.Debug_ConfirmWithFirstHero();
            Assert.NotNull(NewPlayerTests.Await(world, "Blocker"));
            while (NewPlayerTests.Find("Blocker") != null) NewPlayerTests.Tap(world, "Blocker");
        }
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Battle"));
        // The experience may already have filled the level, so a pending level counts as well as a
        // rest in the current one. The beach brings none and passes at once.
        Assert.True(!isWaves || waves.GetXpOfCurrentLevel() > 0 || waves.HasPendingLevelUp());
        Assert.Empty(errors);
    }

    /// <summary>The game has said by then that it is the player's, whatever happens.</summary>
    [Fact, Trait("Category", "Slow")]
    public void AChestThatIsWonStaysWithWhoeverClosesTheWindowDuringTheBattle()
    {
        // The progress lies in this folder, so that a second LocalPlayer can read what the first
        // has left.
        var folder = Directory.CreateTempSubdirectory("kaln-beach").FullName;
        using (var world = GameWorld.Open())
        {
            var player = BeginWithHeroes(folder);
            LeaveOneHit(player.Progression.TreasureBeachProgression);
            var errors = GameWorld.ListErrors(world);
            KalnApplication.Open(_content, player);
            NewPlayerTests.Tap(world, "UI/Tabs_Battle");
            Globals.Get().menuSystems.viewCommandExecutor.ToTreasureBeach(true);
            var mode = GoIntoBattle(world);
            LetComputerPlay(world);
            WinChest(world, mode);
            // Quits with the chest broken and the battle still open, so the result has to be on
            // disk without any end screen.
            world.Quit();
            Assert.Empty(errors);
        }
        var again = new LocalPlayer(_content, folder).Progression;
        // Index 1 is the next chest, still undamaged, and no battle is left over to be told about.
        Assert.Equal((1, 0, null), (again.TreasureBeachProgression.GetCurrentBattle(0).Index, again.TreasureBeachProgression.GetCurrentBattle(0).DamageDealt, again.BattleReconciliationProgression.LeftBattle));
        Directory.Delete(folder, true);
    }

    /// <summary>
    /// Surrendering takes two taps here, the second to confirm, and leaves the chest as it was
    /// before the battle.
    /// </summary>
    [Fact, Trait("Category", "Slow")]
    public void WhoeverGivesUpAtTheBeachReadsBeforeThatTheDamageIsLost()
    {
        using var world = GameWorld.Open();
        var player = BeginWithHeroes();
        var beach = player.Progression.TreasureBeachProgression;
        KalnApplication.Open(_content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        Globals.Get().menuSystems.viewCommandExecutor.ToTreasureBeach(true);
        var mode = GoIntoBattle(world);
        var untouched = mode.Objective;
        LetComputerPlay(world);
        // The objective's text changes with the first damage. Without waiting for that there would
        // be nothing to lose, and the zeros below would prove nothing.
        for (var i = 0; i < LongestBattle && mode.Objective == untouched; i++) world.Step(1 / 15f);
        NewPlayerTests.Tap(world, "Pause");
        Assert.Contains(SceneObject.FindAll<TextLabel>(), label => label.Text.Contains("so are the damage and the loot of this battle", StringComparison.Ordinal));
        NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Battle"));
        Assert.Equal((0, 0), (beach.GetCurrentBattle(0).Index, beach.GetCurrentBattle(0).DamageDealt));
    }

    /// <summary>
    /// Reports a battle whose startHP is one less than the chest's health: of 7500 points 7499 are
    /// gone and 1 remains. The chest is still the current one afterwards.
    /// </summary>
    private static void LeaveOneHit(ITreasureBeachProgression beach) => beach.CompleteLocation(
        new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [new() { startHP = beach.GetBattle(0, 0, 0).Health - 1 }], []), 0, BattleOutcome.Win, new(), new(), maxTurnsReached: true, null);

    /// <summary>
    /// Steps until the objective no longer begins with "To break", which is how the mode says that
    /// the chest is won. It returns quietly when the steps run out, so the callers' later checks
    /// have to notice that.
    /// </summary>
    private static void WinChest(World world, ATrackGameModeSource mode)
    {
        for (var i = 0; i < LongestBattle && mode.Objective!.StartsWith("To break", StringComparison.Ordinal); i++) world.Step(1 / 15f);
    }

    private LocalPlayer BeginWithHeroes(string? folder = null)
    {
        ContentTexts.Start(Folders.Content);
        LocalPlayer player = new(_content, folder);
        for (var number = 1; number <= Battles; number++)
        {
            // Chosen anew for each battle, since the last one may have changed the order.
            // ToDictionary reads the query before EndBattle changes anybody.
            var strongest = player.Progression.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(5);
            player.EndBattle(number, 3, true, strongest.ToDictionary(hero => hero.Id, _ => 120), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        return player;
    }

    /// <summary>
    /// Expects the page of the mode to be open. The cast throws if the battle that began is not one
    /// of these modes.
    /// </summary>
    private static ATrackGameModeSource GoIntoBattle(World world)
    {
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "StartBattle");
        return (ATrackGameModeSource)SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode!;
    }

    /// <summary>
    /// The highest speed gets more of the battle into each step, which keeps the loops within their
    /// bounds.
    /// </summary>
    private static void LetComputerPlay(World world)
    {
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        NewPlayerTests.LetComputerPlay(world);
    }
}
