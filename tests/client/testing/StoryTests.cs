/*
 * Plays through loading waits, refused answers, summons, countdowns and quest claims in a
 * simulated world, where time passes only as the test lets it. The constructor loads the texts
 * first, then most tests begin a page in a named state that settles how things will turn out. They
 * wait or tap, and compare the player's data with what is on screen. Waits are in seconds and
 * chosen to lie clearly before or after a timeout, so changing one number usually means checking
 * its neighbours.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What players live through only when a server or luck wants it.</summary>
public sealed class StoryTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly AnswersPage _page = new();

    public StoryTests() => ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
    public void Dispose() => _world.Dispose();

    [Fact]
    public void NobodyIsToldThatAnAnswerIsLateWhichHasCome()
    {
        var menus = _page.Begin(AnswersPage.Waiting);
        var late = 0;
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("", 5, () => late++);
        _world.Wait(3);
        menus.viewCommandExecutor.HideLoadingPopup();
        // Hidden after 3 seconds, the wait of 5 is followed until second 8, well past the moment
        // it would have fired. The second round then proves that the timeout does fire, and only
        // once, if nobody hides the popup.
        _world.Wait(5);
        Assert.Equal(0, late);
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("", 5, () => late++);
        _world.Wait(6);
        Assert.Equal(1, late);
    }

    /// <summary>Whoever leaves in the middle of it must not be led to what comes late.</summary>
    [Fact]
    public void AWaitEndsOnceHoweverItIsClosed()
    {
        var menus = _page.Begin(AnswersPage.Waiting);
        List<string> ended = [];
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("", 5, () => ended.Add("late"), () => ended.Add("replaced"));
        // Takes the place of the first wait, which ends silently: neither its "late" nor its
        // "replaced" may be heard.
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("", 5, () => ended.Add("late"), () => ended.Add("closed"));
        _world.Wait(2);
        // Closed directly and not through the executor, which still has to run the close callback
        // and stop the timeout.
        menus.loadingPopup.Get()!.ImmediatelyHide();
        // With 9 seconds this wait outlives the next 6, while the old limit of 5 passes in them. A
        // "late" could therefore come only from a timeout that was left running.
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("", 9, () => ended.Add("late"));
        _world.Wait(6);
        menus.viewCommandExecutor.HideLoadingPopup();
        _world.Wait(1);
        Assert.Equal(["closed"], ended);
    }

    [Theory]
    [InlineData(AnswersPage.Honour, AnswersPage.Honoured, null)]
    [InlineData(AnswersPage.HonourRefused, 0, "UI/RovarUzaRudido_ConnectingToServer_Error")]
    [InlineData(AnswersPage.HonourLate, 0, "UI/RovarUzaRudido_ConnectingToServer_TooLong")]
    public void HonouredHeroesBringSomethingOrThePlayerHearsWhyNot(string state, int gold, string? message)
    {
        var menus = _page.Begin(state);
        var before = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold);
        // Long enough for the late case to give up and show its message. By then both popups must
        // be hidden, whatever the outcome.
        _world.Wait(9);
        Assert.Equal(gold, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold) - before);
        Assert.Equal((true, true), (menus.honorYourHeroes.Get()!.IsHidden(), menus.loadingPopup.Get()!.IsHidden()));
        Assert.Equal(message != null, SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == message));
    }

    [Theory]
    [InlineData(AnswersPage.Ten, 10)]
    [InlineData(AnswersPage.Alone, 1)]
    public void AHeroWhoIsSummonedJoinsOnceAndBringsShardsOtherwise(string state, int listed)
    {
        var menus = _page.Begin(state);
        var (units, goods) = (menus.Player.UnitProgression, menus.Player.resourceProgression);
        Assert.DoesNotContain(AnswersPage.Summoned, units.GetUnlockedUnitIds());
        _world.Wait(3);
        var (joined, isGreeted) = (0, false);
        // A greeting stays up for many frames, so only the change from hidden to shown counts as a
        // joining. IsInstantiated is asked first so that Get is called only on a screen that is
        // there.
        _world.FrameEnded += () =>
        {
            var before = isGreeted;
            isGreeted = menus.unlockUnit.IsInstantiated() && !menus.unlockUnit.Get()!.IsHidden();
            if (isGreeted && !before) joined++;
        };
        // A tap either continues past a greeting or moves the portal on. The loop ends at the
        // summary, when the portal closes, or after 60 taps so that it cannot run forever.
        for (var taps = 0; menus.summoningSummary.Get()!.IsHidden() && !menus.summoningPortal3d.Get()!.IsHidden() && taps < 60; taps++) _world.Tap(isGreeted ? "UI/BattleEndScreen_Continue" : "Blocker");
        Assert.Equal(1, joined);
        Assert.Contains(AnswersPage.Summoned, units.GetUnlockedUnitIds());
        _world.Wait(4);
        Assert.Equal((listed, false), (SceneObject.FindAll<SummoningPortalSummaryRewardWidget>().Count(it => it.ActiveAndEnabled), menus.summoningPortal3d.Get()!.IsHidden()));
        // A single result only lets the hero join; among ten the hero must have brought shards as
        // well.
        Assert.Equal(listed > 1, goods.GetResourceAmount(ResourceCategory.Shards, AnswersPage.Summoned) > 0);
    }

    /// <summary>Pages fill themselves anew when a time is over, and what it was about may not have come yet.</summary>
    [Fact]
    public void ATimeThatIsOverCanBeShownAgainAndAgain()
    {
        var countdown = Countdown.On(new SceneObject("Time", typeof(TextLabel)).Get<TextLabel>()!);
        var shown = 0;
        Show();
        // Still 1, because the callback must not run inside Show: it calls Show again and would
        // recurse without end. In the next 3.5 seconds it comes once a second, so 1 + 3 = 4.
        Assert.Equal(1, shown);
        _world.Wait(3.5f);
        Assert.Equal(4, shown);

        void Show()
        {
            shown++;
            countdown.Show(DateTime.UnixEpoch, new TimeSource(), (_, _, _) => { }, Show);
        }
    }

    [Fact]
    public void TheSecondOfTwoQuestsFillsTheBarAndItsChestOpens()
    {
        QuestsPage page = new();
        var menus = page.Begin(QuestsPage.Done);
        var quests = menus.Player.questProgression;
        var xp = quests.GetRegularQuestModels().Where(it => it.IsClaimable()).Sum(it => it.GetXpRewardAmount());
        // Leaves exactly the sum of both rewards missing. If 100 were needed and the quests gave
        // 10 and 15, the bar would start at 75, stand at 85 after the first claim and be full
        // after the second.
        page.Player.Data.quests.xp = quests.GetXpNeededForLevelUp()!.Value - xp;
        // The xp went straight into the data, so the page has to be filled again before it is
        // tapped.
        menus.Refresh();
        _world.Wait();
        for (var i = 0; i < 2; i++)
        {
            Assert.False(quests.HasPendingQuestLevelUp());
            _world.Tap("UI/QuestScreen_Claim");
            _world.TakeRewards(menus);
        }
        Assert.True(quests.HasPendingQuestLevelUp());
        // Read before the tap, since a full bar only makes the level-up pending and opening the
        // chest raises the level.
        var level = quests.GetQuestLevel();
        _world.Tap("UI/QuestScreen_Open");
        _world.Wait(3);
        Assert.Equal((level + 1, false), (quests.GetQuestLevel(), menus.chestScreen.Get()!.IsHidden()));
    }

    [Fact]
    public void MadeUpQuestsGiveWhatTheyShowAndOthersTakeTheirPlaces()
    {
        QuestsPage page = new();
        page.Begin(QuestsPage.New);
        // Answer takes the name of an IQuestProgression method and its arguments and returns a
        // plain object, hence the casts below.
        ClaimableQuestScenario claimable = new(page.Player.Progression);
        for (var i = 0; i < 2; i++)
        {
            Assert.Equal(false, claimable.Answer(nameof(IQuestProgression.HasPendingQuestLevelUp), []));
            // Single also proves that a claimed quest has left the list before the next one is
            // offered.
            var quest = Quests(claimable).Single();
            var given = (LootResult)claimable.Answer(nameof(IQuestProgression.ClaimQuest), [quest.Id])!;
            Assert.Equal(quest.Rewards().Select(it => it.Reward!.Id), given.Rewards.Select(it => it.Reward!.Id));
        }
        Assert.Equal(true, claimable.Answer(nameof(IQuestProgression.HasPendingQuestLevelUp), []));
        AllQuestTypesScenario all = new(page.Player.Progression);
        Assert.Equal(2, Quests(all).Count(QuestListWidget.IsBeingReplaced));
        // One second more than the refresh takes, after which the two quests being replaced have
        // given way and five are listed.
        _world.Wait(AllQuestTypesScenario.SecondsBeforeQuestsRefresh + 1);
        Assert.Equal((5, 0), (Quests(all).Count, Quests(all).Count(QuestListWidget.IsBeingReplaced)));

        static List<IQuestModel> Quests(QuestScenario scenario) => (List<IQuestModel>)scenario.Answer(nameof(IQuestProgression.GetRegularQuestModels), [])!;
    }
}
