/*
 * Plays the campaign through its screens in a GameWorld whose time moves when a test steps it, so
 * waiting for anything means stepping frames until it is there. Tests begin either at the title
 * with a save folder, or through OpenBattle, which puts a made-up player straight before a chosen
 * battle. Fight lets the computer play to the result, and GoOnTo taps through what comes between
 * that result and the next screen. The running player is reached through Globals, which is filled
 * once the title or OpenBattle has opened the game.
 */
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class CampaignGameTests
{
    /// <summary>
    /// What a campaign battle is expected to cost in stamina.
    /// </summary>
    private const int Energy = 5;

    /// <summary>
    /// Title, a victory, the next battle, a defeat, another try, home, one more battle, a new power level, and another battle, by taps alone but for the fighting, which the computer does. Somebody new sees the menus only
    /// after the battles that teach the game.
    /// </summary>
    [Fact, Trait("Category", "Slow")]
    public void TheNextBattleIsATapAway()
    {
        using var world = GameWorld.Open();
        var folder = Directory.CreateTempSubdirectory("kaln-campaign").FullName;
        Title.Show(folder);
        // Tap throws if its button does not exist yet, so the title gets 20 frames to appear.
        Step(world, 20);
        Tap("UI/Title_Play");
        // Checked without a step in between: the loading must show at the tap itself.
        Assert.True(Loader.IsLoading());
        WaitFor<KalnMainView>(world);
        Step(world, 40);
        var player = Globals.Get().userProgression;
        var energy = player.staminaProgression.GetMaxAmount();
        // Put into the battle before it is won, so that the victory has a quest to hand out.
        player.campaignProgressions.GetFunnelCampaign().GetCampaignBattle(0)!.questIds = ["soup1"];
        var result = Fight(world);
        Assert.NotNull(player.questProgression.GetQuestByName(new("soup1")));
        Assert.Equal(energy - Energy, player.staminaProgression.GetCurrentAmount());
        Assert.NotEmpty(Directory.GetFiles(KalnCore.SaveLoad.fullFilenameResolver.GetFullFilename("replays"), $"{KalnBattle.GameMode.Campaign}-*"));

        Tap("UI/BattleEndScreen_Next");
        Step(world, 40);
        WaitFor<KalnMainView>(world);
        // The variable still refers to the screen, so this holds only through an equality operator
        // that counts a removed object as null. Assert.Null would look at the reference and fail.
        Assert.True(result == null);
        Step(world, 60);
        // Reads the experience anew at each call, so the list taken before the defeat can be
        // compared with one taken after it.
        List<int> Experience() => player.UnitProgression.GetUnlockedUnitIds().ConvertAll(hero => player.UnitProgression.GetXpForUnit(hero).CurrentXp);
        var experience = Experience();
        // Ends battle 1 as a defeat at once, without playing it.
        SceneObject.FindAll<KalnMainView>()[0].ProcessFinishBattle(BattleEndReason.EnemyWon, isCheat: false);
        // Whoever loses has learned something all the same.
        Assert.NotEqual(experience, Experience());
        Step(world, 90);
        var campaign = player.campaignProgressions.GetFunnelCampaign();
        // Battle 0 is won once; battle 1 is lost once and not yet won.
        Assert.Equal((1, 0, 1), (campaign.GetTimesWon(0), campaign.GetTimesWon(1), campaign.GetTimesLost(1)));
        Assert.Null(NewPlayerTests.Find("UI/BattleResult_Map"));

        Tap("UI/BattleEndScreen_Retry");
        Fight(world);
        // Three starts have been paid by now: the first victory, the defeat and the new try. At 5
        // each that is 15, so a defeat gives nothing back.
        Assert.Equal((1, energy - 3 * Energy), (campaign.GetTimesWon(1), player.staminaProgression.GetCurrentAmount()));
        Tap("UI/BattleEndScreen_Next");
        GoOnTo<KalnHome>(world);

        NewPlayerTests.Tap(world, "UI/Home_Battle");
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "StartBattle");
        Fight(world);
        // A new power level is told on the way to the next battle.
        Assert.True(player.playerProgression.HasUnclaimedPowerLevelUp());
        // The level is claimed on the way: GoOnTo taps through the power level screen before it
        // reaches the preview.
        Tap("UI/BattleEndScreen_Next");
        GoOnTo<BattlePreviewPopup>(world);
        Assert.False(player.playerProgression.HasUnclaimedPowerLevelUp());

        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        NewPlayerTests.Tap(world, "StartBattle");
        Fight(world);
        Assert.False(player.playerProgression.HasUnclaimedPowerLevelUp());
        Tap("UI/BattleEndScreen_Next");
        GoOnTo<BattlePreviewPopup>(world);

        // What was done in the battles counts.
        var achievements = new LocalPlayer(GameContent.Load(Folders.Content), folder).Progression.AchievementProgression;
        Assert.InRange(achievements.GetCurrentProgress(AchievementCounterId.defeatedEnemies), 2, 50);
        Assert.Equal(4, achievements.GetCurrentProgress(AchievementCounterId.wonBattles));
        Directory.Delete(folder, true);
    }

    [Fact, Trait("Category", "Slow")]
    public void ABattleWaitsWhileItsWindowIsPutAway()
    {
        using var world = GameWorld.Open();
        OpenBattle(world, 10);
        // While heroes are being placed there is nothing to pause, so no menu may appear. The same
        // holds at the end, after the computer has played; only the call in between expects the
        // menu.
        PutAway();
        Assert.Null(NewPlayerTests.Find("UI/PauseMenu_Continue"));
        NewPlayerTests.Tap(world, "StartBattle");
        Assert.NotNull(NewPlayerTests.Await(world, "EndTurnButton"));
        PutAway();
        NewPlayerTests.Tap(world, "UI/PauseMenu_Continue");
        NewPlayerTests.LetComputerPlay(world);
        PutAway();
        Assert.Null(NewPlayerTests.Find("UI/PauseMenu_Continue"));

        // Tells the game that its window is gone for 20 frames and then back. The two frames after
        // that give a pause menu time to open, so its absence means something.
        void PutAway()
        {
            world.Tell(Notice.Paused, true);
            Step(world, 20);
            world.Tell(Notice.Paused, false);
            Step(world, 2);
        }
    }

    /// <summary>Nobody can give it up, and so it has not been fought.</summary>
    [Fact, Trait("Category", "Slow")]
    public void AFirstBattleThatIsClosedCostsNothing()
    {
        using var world = GameWorld.Open();
        var folder = Directory.CreateTempSubdirectory("kaln-first").FullName;
        Title.Show(folder);
        NewPlayerTests.Tap(world, "UI/Title_Play");
        Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
        var energy = Globals.Get().userProgression.staminaProgression;
        // The energy is taken when the battle starts. The check after the restart therefore shows
        // that it was given back, not that it was never spent.
        Assert.Equal(energy.GetMaxAmount() - Energy, energy.GetCurrentAmount());
        world.Quit();
        // Reads the folder again, as the progression in memory would not show what survives the
        // closing.
        var again = new LocalPlayer(GameContent.Load(Folders.Content), folder).Progression;
        Assert.Equal((again.staminaProgression.GetMaxAmount(), 0), (again.staminaProgression.GetCurrentAmount(), again.campaignProgressions.GetFunnelCampaign().GetTimesLost(0)));
        Directory.Delete(folder, true);
    }

    /// <summary>Whoever has read what is given up may also answer by closing the window once more.</summary>
    [Theory, Trait("Category", "Slow"), InlineData(false, false), InlineData(true, false), InlineData(true, true)]
    public void AWindowThatIsClosedInABattleAsksFirst(bool hasBegun, bool byButton)
    {
        using var world = GameWorld.Open();
        OpenBattle(world, 12);
        if (hasBegun)
        {
            NewPlayerTests.Tap(world, "StartBattle");
            Assert.NotNull(NewPlayerTests.Await(world, "EndTurnButton"));
        }
        world.Close();
        // Before the battle has begun, closing quits at once. After that it only asks, and the
        // rest of the test deals with the question.
        Assert.Equal(!hasBegun, world.HasQuit);
        if (!hasBegun) return;
        // Continue takes the question back, so the next closing has to ask again instead of
        // quitting.
        NewPlayerTests.Tap(world, "UI/PauseMenu_Continue");
        Step(world, 30);
        Assert.False(world.HasQuit);
        // Two closings with no frame between them must count as one. Otherwise a double click
        // would both ask and answer, and the battle would be given up unread.
        world.Close();
        world.Close();
        Step(world, 30);
        Assert.False(world.HasQuit);
        if (byButton) NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        else world.Close();
        Assert.True(world.HasQuit);
    }

    [Fact, Trait("Category", "Slow")]
    public void WhoeverLeavesBeforeABattleHasLostNothing()
    {
        using var world = GameWorld.Open();
        // Listed beforehand because the folder may hold recordings of other tests; the list has to
        // be the same afterwards.
        var recordings = ListRecordings();
        var campaign = OpenBattle(world, 12);
        NewPlayerTests.Tap(world, "Pause");
        NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        // Leaving takes several frames, and the defeats and recordings mean something only once
        // the battle view is gone.
        Beside.Wait(() => !Loader.IsLoading() && SceneObject.FindAll<KalnMainView>().Length == 0, () => Step(world, 1));
        Assert.Equal(0, campaign.GetTimesLost(12));
        Assert.Equal(recordings, ListRecordings());

        // A folder that does not exist yet counts as empty, where GetFiles would throw.
        static string[] ListRecordings() =>
            KalnCore.SaveLoad.fullFilenameResolver.GetFullFilename("replays") is var folder && Directory.Exists(folder) ? Directory.GetFiles(folder) : [];
    }

    [Fact, Trait("Category", "Slow")]
    public void ABattleWaitsWhileSomebodyReadsWhyItCannotBeginAnew()
    {
        using var world = GameWorld.Open();
        OpenBattle(world, 11);
        NewPlayerTests.Tap(world, "StartBattle");
        var views = SceneObject.FindAll<KalnMainView>()[0].GameViews;
        // The battle must have caught up with its display and offer the pause button before the
        // energy is emptied.
        Beside.Wait(() => views.IsUpToDate && NewPlayerTests.Find("Pause") != null, () => Step(world, 1));
        var energy = Globals.Get().userProgression.staminaProgression;
        // Without energy, Retry has to open the popup instead of a new battle.
        energy.Spend(energy.GetCurrentAmount());
        NewPlayerTests.Tap(world, "Pause");
        NewPlayerTests.Tap(world, "UI/PauseMenu_Retry");
        var popup = Assert.Single(SceneObject.FindAll<OutOfStaminaPopup>());
        Assert.True(views.IsPaused);
        popup.AnimateHide();
        Step(world, 40);
        // Hiding the popup leads back to the pause menu, so the battle must stay paused until
        // Continue is tapped.
        Assert.True(views.IsPaused);
        NewPlayerTests.Tap(world, "UI/PauseMenu_Continue");
        Assert.False(views.IsPaused);
    }

    [Fact, Trait("Category", "Slow")]
    public void ADefeatTellsHowCloseItWas()
    {
        using var world = GameWorld.Open();
        OpenBattle(world, 10);
        NewPlayerTests.Tap(world, "StartBattle");
        var view = SceneObject.FindAll<KalnMainView>()[0];
        Beside.Wait(() => view.GameViews.IsUpToDate && view.Query.IsBattleStarted(), () => Step(world, 1));
        // Leaves one enemy standing, which is what the text ending in One is for. ToList takes the
        // units first, since applying the messages changes the collection being read.
        foreach (var enemy in view.GameViews.GetAllUnitViews().Where(it => !it.IsFriend).Skip(1).ToList()) view.Runner.Apply(new KalnBattle.RemoveUnitMessage { UnitId = enemy.Id });
        view.ProcessFinishBattle(BattleEndReason.EnemyWon, isCheat: false);
        Step(world, 60);
        // Compares the term, not the displayed text, so the language does not matter.
        Assert.Contains("UI/BattleResult_SoClose_One", Assert.Single(SceneObject.FindAll<BattleResultScreen>()).GetInChildren<Localize>().Select(it => it.Term));
    }

    [Fact, Trait("Category", "Slow")]
    public void ATesterStepsFromBattleToBattle()
    {
        using var world = GameWorld.Open();
        // Has to be set up before the battle opens, so that errors from the opening are listed
        // too.
        var errors = GameWorld.ListErrors(world);
        OpenBattle(world, 5);
        Globals.Get().settings.SetCheatMode(true);
        var first = GetBattle();
        // Stays down for all the arrow presses below.
        Devices.Simulate(Key.LeftControl, true);
        Press(Key.Right);
        // The step is known by the id of the battle changing; going left must bring the first id
        // back.
        Beside.Wait(() => GetBattle() != first, () => Step(world, 1));
        Step(world, 30);
        Press(Key.Left);
        Beside.Wait(() => GetBattle() == first, () => Step(world, 1));
        Step(world, 30);
        // The result of one that is over gives way to the next.
        foreach (var arrow in (Key[])[Key.Up, Key.Right])
        {
            SceneObject.FindAll<KalnMainView>()[0].ProcessFinishBattle(BattleEndReason.EnemyWon, isCheat: false);
            Step(world, 60);
            Assert.True(IsResultShown());
            Press(arrow);
            Step(world, 30);
            Assert.False(IsResultShown());
        }
        Assert.Empty(errors);

        static string? GetBattle() => SceneObject.FindAll<KalnMainView>()[0].Runner?.Configuration?.Id;
        static bool IsResultShown() => SceneObject.FindAll<BattleResultScreen>().Any(it => !it.IsHidden());

        // The key stays down for one frame, because a press and release without a step between
        // them would pass unseen.
        void Press(Key key)
        {
            Devices.Simulate(key, true);
            Step(world, 1);
            Devices.Simulate(key, false);
        }
    }

    /// <summary>As far as heroes are placed, for somebody who has won the first twelve.</summary>
    private static ICampaignProgression OpenBattle(World world, int battle)
    {
        // The player has no save folder and has won battles 0 to 11, so any battle up to index 12
        // can be opened. KalnApplication.Open must come before Globals is used, and the campaign
        // is returned so that a test can read its counts of victories and defeats.
        var content = GameContent.Load(Folders.Content);
        LocalPlayer player = new(content, folder: null);
        MadeUpPlayer.WinBattles(player, 12);
        KalnApplication.Open(content, player);
        var campaign = player.Progression.campaignProgressions.GetFunnelCampaign();
        Globals.Get().menuSystems.Battles!.StartCampaignMatch(campaign.CampaignId, battle, KalnBattle.CampaignType.Standard);
        WaitFor<KalnMainView>(world);
        Assert.NotNull(NewPlayerTests.Await(world, "StartBattle"));
        return campaign;
    }

    /// <summary>Something shows at once that it is on its way.</summary>
    internal static void WaitFor<T>(World world) where T : Behaviour
    {
        // Gives the loading two frames to begin. Without them the wait could end before anything
        // was loading, and the old screen would still be there.
        Step(world, 2);
        Beside.Wait(() => !Loader.IsLoading(), () => Step(world, 1));
        Assert.Single(SceneObject.FindAll<T>());
    }

    /// <summary>Heroes who joined introduce themselves before the battle is left, and the map shows what was won.</summary>
    private static void GoOnTo<T>(World world) where T : Behaviour
    {
        Step(world, 40);
        // Several heroes may have joined, each with a screen of its own. The battle view must
        // still be there behind them.
        while (SceneObject.FindAll<KalnUnlockUnitScreen>().Any(it => !it.IsHidden()))
        {
            Assert.NotEmpty(SceneObject.FindAll<KalnMainView>());
            Tap("UI/BattleEndScreen_Continue");
            Step(world, 40);
        }
        WaitFor<PageScreen>(world);
        // At most 20 rounds of 40 frames, about 27 seconds of game time, so a screen that never
        // comes fails below instead of hanging. A power level screen in between is tapped away.
        for (var i = 0; i < 20 && SceneObject.FindAll<T>().Length == 0; i++)
        {
            Step(world, 40);
            if (SceneObject.FindAll<KalnBasePopup>().Any(it => it is PowerLevelUpSequenceScreen && !it.IsHidden())) Tap("UI/BattleEndScreen_Continue");
        }
        Assert.Single(SceneObject.FindAll<T>());
    }

    /// <returns>The screen that tells of the victory.</returns>
    private static BattleResultScreen Fight(World world)
    {
        WaitFor<KalnMainView>(world);
        Assert.Single(SceneObject.FindAll<KalnMainView>()).GameViews.SetAutoPlayEnabled(true);
        // Steps of 1/15 second, twice as long as those of Step, play a battle in fewer frames. The
        // limit of 20,000 is about 22 minutes of game time; if it is reached, the lookup of a hero
        // widget below fails.
        for (var i = 0; i < 20_000 && SceneObject.FindAll<BattleResultScreen>().Length == 0; i++) world.Step(1 / 15f);
        // One tap more on the last enemy was not meant for what lies there now.
        Step(world, 3);
        // Taps a hero only three frames after the result appears, when it must not open a tooltip
        // yet.
        EventRouter.TapAt(SceneObject.FindAll<HeroResultWidget>()[0].RectTransform.OnScreen().Center);
        Assert.DoesNotContain(SceneObject.FindAll<TooltipManager>(), it => it.IsAnyTooltipOpen());
        Step(world, 90);
        return Assert.Single(SceneObject.FindAll<BattleResultScreen>());
    }

    /// <summary>
    /// Aims at the middle of the button on the screen instead of calling it directly. First throws
    /// if no button has the name, so the caller must have stepped far enough.
    /// </summary>
    internal static void Tap(string button) => EventRouter.TapAt(SceneObject.FindAll<Button>().First(it => it.SceneObject.Name == button).RectTransform.OnScreen().Center);

    /// <summary>
    /// Thirty frames are one second of game time, however long they take to compute.
    /// </summary>
    internal static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
