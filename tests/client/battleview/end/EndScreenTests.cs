/*
 * Opens result screens, steps the world until they are ready and taps them, to check when a player
 * can leave, what is shown and which callbacks run. Pages of the gallery supply the screens of the
 * different modes, while Create builds a bare BattleEndScreen whose menus are answered by test
 * doubles. Time passes through World.Step, so the effect of a tap or of a finished task is looked
 * at after some steps. Screens are used again within a test, which shows whether anything is left
 * over from the result before.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public class EndScreenTests
{
    /// <summary>A step that never goes on would keep the player on the screen for good. The back key leads on from two of them; on the others it does nothing, as a tap before the buttons have come.</summary>
    [Theory, InlineData("end"), InlineData("modeends"), InlineData("modeends", "Lost")]
    public void EveryResultLetsThePlayerGoOn(string name, string control = "")
    {
        var page = GalleryTests.New(name, control);
        // How many sheets a page has is known once one of them is open, so the count starts at 1
        // and is corrected inside the loop. Each sheet gets a new world, and so finds no screen of
        // the sheet before.
        for (var (i, count) = (0, 1); i < count; i++)
        {
            using World world = new(new(540, 960));
            GallerySheet sheet = new(i, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
            page.Open(sheet);
            count = sheet.Count;
            var screen = Assert.Single(SceneObject.FindAll<EndScreen>());
            var leadsOn = screen is LegendaryEventBattleEndScreen or MachinesOfWarEventBattleEndScreen;
            // At 30 frames a second 600 frames are 20 seconds, after which a screen that is still
            // not ready fails the check below instead of holding up the test.
            for (var frame = 0; frame < 600 && !screen.IsReady; frame++)
            {
                // On the two screens that lead on, the back key is left out while they build up,
                // as it may close them. The tap on Continue is tried on both kinds and must do
                // nothing yet.
                if (!leadsOn) screen.HandleOnBackButtonPressed();
                GoOn();
                world.Step(1 / 30f);
            }
            Assert.True(screen.IsReady, $"{sheet.Caption} does not end");
            world.Step(1 / 30f);
            screen.HandleOnBackButtonPressed();
            // The caption stands on both sides, so it cannot make a difference but names the sheet
            // in the message of a failure.
            Assert.Equal((sheet.Caption, leadsOn), (sheet.Caption, screen.IsHidden()));
            if (!leadsOn) GoOn();
            world.Step(1 / 30f);
            Assert.True(screen.IsHidden(), $"{sheet.Caption} does not let go");

            // The tap goes to a place on the window, the middle of the button, and takes the way
            // of a real touch instead of calling the button.
            void GoOn() => EventRouter.TapAt(screen.GetInChildren<Button>().First(it => it.SceneObject.Name == "Continue").RectTransform.OnScreen().Center);
        }
    }

    /// <summary>Only the sandbox's matches belong to no event.</summary>
    [Fact]
    public void EventsAreToldOfAfterADefeat()
    {
        var page = GalleryTests.New("modeends", "Lost", "More gold");
        for (var (i, count) = (0, 1); i < count; i++)
        {
            using World world = new(new(540, 960));
            GallerySheet sheet = new(i, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
            page.Open(sheet);
            count = sheet.Count;
            var screen = Assert.Single(SceneObject.FindAll<EndScreen>());
            // The type test binds tighter than the comparison, so this demands that exactly one
            // holds: either it is the screen of SyncPvp, or the widget of the events is active.
            Assert.True(screen is SyncPvpBattleEndScreen != screen.RelevantLiveEventsWidget.SceneObject.ActiveSelf, sheet.Caption);
        }
    }

    /// <summary>He would never see what the attack has brought.</summary>
    [Fact]
    public void NobodyLeavesAGuildWarBeforeTheServerAnswers()
    {
        using World world = new(new(540, 960));
        // The sheet with index 1 is the one that holds the screen of the guild war.
        GalleryTests.New("modeends").Open(new(1, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform));
        var screen = Assert.Single(SceneObject.FindAll<GuildWarsBattleEndScreen>());
        for (var frame = 0; frame < 600 && !screen.IsReady; frame++) world.Step(1 / 30f);
        // Busy comes first because a tap that is let through hides the screen, and then there is
        // nothing left to try.
        foreach (var isWaiting in (bool[])[true, false])
        {
            screen.ContinueButton.SetBusy(isWaiting);
            EventRouter.TapAt(screen.ContinueButton.RectTransform.OnScreen().Center);
            world.Step(1 / 30f);
            Assert.Equal(!isWaiting, screen.IsHidden());
        }
    }

    /// <summary>It would be gone before anybody has read it.</summary>
    [Fact]
    public void TheResultOfAGuildWarStaysWhenTheServerDoesNotAnswer()
    {
        var page = GalleryTests.New("modeends", "The server does not answer");
        using World world = new(new(540, 960));
        page.Open(new(1, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform));
        var screen = Assert.Single(SceneObject.FindAll<GuildWarsBattleEndScreen>());
        // Both are waited for, as the buttons may be ready before the message is there. The screen
        // must still be open afterwards and go at a tap.
        for (var frame = 0; frame < 600 && !(screen.IsReady && screen.NoAnswerText.ActiveSelf); frame++) world.Step(1 / 30f);
        Assert.False(screen.IsHidden());
        EventRouter.TapAt(screen.ContinueButton.RectTransform.OnScreen().Center);
        world.Step(1 / 30f);
        Assert.True(screen.IsHidden());
    }

    [Fact]
    public void TapsCountOnceEverythingWasShownAndQuickVictoriesAreToldApart()
    {
        using World world = new(new(540, 960));
        // The text is given here so that the amount can be read from it below: without it there
        // would be no words known to the test.
        Terms.Start(new() { Language = "en", Texts = { ["UI/Reward_Included"] = "{[SOURCE]}: {[AMOUNT]} included" } });
        var closed = 0;
        var screen = Create();
        // Three rewards of gold come from two sources. They end in a single widget, and the text
        // of the quick victory names 30, the second of its two amounts, not their sum of 35.
        LootResult loot = new() { Rewards = [Gold(110, LootSource.Base), Gold(5, LootSource.LightningVictory), Gold(30, LootSource.LightningVictory)] };
        screen.ShowEventVictory(2, true, 4, Heroes(dead: 1), loot, false, 6, () => closed++, () => { }, null, null, null, null);
        // The same place is tapped now and once more when the screen is ready. The first tap must
        // not be kept for later, so the callback has run once in the end.
        EventRouter.TapAt(new(405, 55));
        Step(world, 5);
        Assert.Equal(0, closed);
        Step(world, 300);
        Assert.True(screen.IsReady);
        Assert.Equal([true, true, false], screen.Stars.Select(star => star.ActiveSelf));
        Assert.EndsWith(": 30 included", screen.LightningVictoryRewardAmountText.Text, StringComparison.Ordinal);
        Assert.Equal(1, Widgets(screen.RewardsElementGroup));
        // A new level that opens nothing has no words that could stand in place of the experience.
        Assert.All(SceneObject.FindAll<AnimatedUnitXpProgressBar>(), bar => Assert.True(bar.XpGained.SceneObject.ActiveSelf));
        EventRouter.TapAt(new(405, 55));
        Step(world, 2);
        Assert.Equal(1, closed);

        // Nothing of it is left in the next result.
        screen.Hide();
        // The defeat is shown on the screen that has just shown a victory. Stars, the quick reward
        // and the widgets of gold must be gone, while both heroes have their portraits.
        screen.ShowEventDefeat(Heroes(dead: 2), LootResult.Empty(), true, 6, () => { }, null, null, null);
        Step(world, 300);
        Assert.Equal((2, 0), (Widgets(screen.UnitPortraitContainer), Widgets(screen.RewardsElementGroup)));
        Assert.False(screen.StarsContainer.ActiveSelf || screen.LightningVictoryRewardContainer.ActiveSelf || screen.RetryButton.SceneObject.ActiveSelf);
        Assert.True(screen.NoLootReceivedText.ActiveSelf);
    }

    [Fact]
    public void ABattleOutsideCampaignsCanBeTriedAgain()
    {
        using World world = new(new(540, 960));
        var (screen, told) = (Create(), "");
        screen.ShowDefeat(Heroes(), null, null, -1, false, () => told += "left", () => told += "again ", null, CampaignType.Standard, null, null);
        screen.HandleOnRetryTapped();
        screen.HandleOnBackToMapTapped();
        // Each callback adds its own word, so the text shows that the two were not mixed up and
        // that neither ran twice.
        Assert.Equal("again left", told);
    }

    [Fact]
    public void NothingHurriesAResult()
    {
        using World world = new(new(540, 960));
        var screen = Create();
        // One screen is shown twice, first left alone and then tapped and sent back in each frame.
        // Both must need the same number of frames until they are ready.
        Assert.Equal(CountFrames(isHurried: false), CountFrames(isHurried: true));

        int CountFrames(bool isHurried)
        {
            screen.ShowEventVictory(3, true, 4, Heroes(), new() { Rewards = [Gold(110, LootSource.Base)] }, false, 6, () => { }, () => { }, null, null, null, null);
            var frames = 0;
            for (; frames < 600 && !screen.IsReady; frames++)
            {
                if (isHurried)
                {
                    EventRouter.TapAt(new(405, 55));
                    screen.HandleOnBackButtonPressed();
                }
                world.Step(1 / 30f);
            }
            screen.Hide();
            return frames;
        }
    }

    [Theory]
    [InlineData(214, 187, "UI/BattleEndScreen_Pvp_PositionChange_Positive", 1)]
    [InlineData(187, 214, "UI/BattleEndScreen_Pvp_PositionChange_Negative", 1)]
    [InlineData(187, 187, "", 0)]
    [InlineData(null, 187, "", 0)]
    public void ThePlaceInTheRankingComesWhileTheScreenIsOpen(int? before, int after, string term, float change)
    {
        using World world = new(new(540, 960));
        var screen = Create();
        TaskCompletionSource<int> late = new(), missed = new();
        screen.ShowPvp(true, Heroes(), new() { IsSeasonStillRunning = true, OldPosition = before, NewPosition = late.Task }, () => { }, null);
        Step(world, 30);
        var widget = screen.BattleEndScreenPvpRewardWidget;
        // The task has no result yet, so the place stays hidden. Once it has, two frames are
        // enough to show it.
        Assert.Equal(0, widget.PvpPositionGroup.Alpha);
        late.SetResult(after);
        Step(world, 2);
        // A smaller number is a better place: 214 to 187 counts as a rise. With the same place, or
        // none known from before, the new one is shown without a change.
        Assert.Equal((1, change), (widget.PvpPositionGroup.Alpha, widget.PositionChangeCanvasGroup.Alpha));
        if (term != "") Assert.Equal(term, widget.PositionChangeText.Term);

        screen.ShowPvp(true, Heroes(), new() { IsSeasonStillRunning = true, NewPosition = missed.Task }, () => { }, null);
        screen.ShowPvp(true, Heroes(), new() { IsSeasonStillRunning = true, NewPosition = new TaskCompletionSource<int>().Task }, () => { }, null);
        // This answer belongs to a result that has been replaced by the next, whose own task is
        // still open, so it must not appear on the screen.
        missed.SetResult(3);
        Step(world, 2);
        Assert.Equal(0, widget.PvpPositionGroup.Alpha);

        // A place that never comes is not waited for.
        TaskCompletionSource<int> failed = new();
        screen.ShowPvp(true, Heroes(), new() { IsSeasonStillRunning = true, NewPosition = failed.Task }, () => { }, null);
        Step(world, 30);
        Assert.True(widget.LoadingViewManager.IsLoading);
        // A task that is cancelled has to end the loading sign just as an answer does, or the sign
        // would turn until the screen is left.
        failed.SetCanceled();
        Step(world, 2);
        Assert.False(widget.LoadingViewManager.IsLoading);
    }

    /// <summary>The units of a draft count towards the sixth, which joins last.</summary>
    [Fact]
    public void TheDraftIsToldTurnByTurn()
    {
        using World world = new(new(540, 960));
        var title = new SceneObject("Title").Add<SyncPvpMatchTitle>();
        title.Init(null, Answers.Create<ISyncPvpProgression>((_, _) => new DraftConfigDto { player1DeployTurns = [2, 4], player2DeployTurns = [3] }));
        var vars = title.GetDraftVars();
        // Numbers are counted back from the fifth unit for each player, and the steps are ordered
        // by turn. Player 1 has two, which are the fourth in turn 2 and the fifth in turn 4;
        // player 2 has one, which is therefore the fifth, in turn 3.
        Assert.Equal(["1 4 2", "2 5 3", "1 5 4"], Enumerable.Range(1, 3).Select(k => $"{vars[$"DEPLOY_{k}_PLAYER"]} {vars[$"DEPLOY_{k}_CHAR_NUM"]} {vars[$"DEPLOY_{k}_TURN"]}"));
    }

    private static BattleEndScreen Create()
    {
        MenuSystems menus = new()
        {
            WidgetPool = new WidgetPool(), TooltipManager = Answers.Create<ITooltipManager>(), FlyoutManager = Answers.Create<IFlyoutManager>(),
            BackButtonManager = Answers.Create<IBackButtonManager>(), viewCommandExecutor = TestDouble.New<TestViewCommandExecutor>().Object,
        };
        var screen = new SceneObject("End", typeof(RectTransform)).Add<BattleEndScreen>();
        screen.Init(menus);
        screen.Initialize(null, null, null, null, null, null, null);
        return screen;
    }

    /// <summary>
    /// The first heroes of the list are the dead ones, up to the number given. The second hero
    /// reaches level 3: his 70 points are the 50 that filled level 2 and the 20 he has in the next.
    /// The first gains 20 and stays at level 2.
    /// </summary>
    private static (List<UnitEndResult>, UnitEndResult) Heroes(int dead = 0) => ([.. Enumerable.Range(0, 2).Select(i => new UnitEndResult
    {
        UnitId = $"hero{i}", IsDead = i < dead, MaxHP = 10, UnitModel = Answers.Create<IUnitModel>((question, _) => question == "get_" + nameof(IUnitModel.Id) ? $"hero{i}" : null!),
        XpBefore = new() { CurrentLevel = new(2), MaxXpForLevel = 50, HasNextLevel = true }, XpAfter = new() { CurrentLevel = new(2 + i), CurrentXp = 20, MaxXpForLevel = 60, HasNextLevel = true },
        TotalXpGained = 20 + 50 * i,
    })], null!);

    private static LootReward Gold(int amount, LootSource source) => new() { Reward = Reward.ForResource(ResourceType.gold, amount), Source = source };
    /// <summary>
    /// Children that are inactive are left out, since a widget may stay in its container after it
    /// was put away.
    /// </summary>
    private static int Widgets(RectTransform container) => container.Count(child => child.SceneObject.ActiveSelf && child.Get<PoolableWidget>() != null);

    private static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
