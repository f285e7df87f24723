/*
 * Feeds quest and guild news to the notification view on real pages and checks which banners
 * appear, when, and where. Begin opens the page, Quest makes a fake quest with its task, and
 * Banners returns the banners now in the scene. Most tests then step the world in twentieths of a
 * second and gather the texts they see in a set, so a banner that stays for many frames counts
 * once. Popups, a battle and silent mode are used to hold the news back.
 */
using Engine;
using Engine.Views;
using KalnBattle.Tests;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class NotificationTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Many at once are summed up, but a single one that is left over is shown itself. Two banners are never there together.</summary>
    [Theory, InlineData(4, 4, 0), InlineData(5, 3, 2), InlineData(2, 2, 0)]
    public void QuestsAreToldOneAfterTheOther(int moved, int shown, int summedUp)
    {
        var menus = Begin(5);
        Assert.Empty(Banners());
        // The updates form one batch, which is closed by the call below. Five updates give three
        // banners and one that says "2 more", so four texts; four updates are all shown.
        foreach (var (quest, task) in Enumerable.Range(1, moved).Select(Quest)) menus.notificationView.HandleQuestProgressUpdated(quest, task, 0);
        menus.notificationView.HandleQuestProgressFinished();
        HashSet<string> told = [];
        // 800 steps of a twentieth are 40 seconds, enough for the whole row of banners.
        for (var i = 0; i < 800; i++)
        {
            _world.Step(1 / 20f);
            // Anything but exactly one banner must mean none, so two at the same time fail the
            // test here.
            if (Banners() is not [var banner])
            {
                Assert.Empty(Banners());
                continue;
            }
            told.Add(string.Join('|', banner.GetInChildren<TextLabel>().Select(label => label.Text)));
            // Also one that was shown before stands on the place that was looked for.
            Assert.Equal(((RectTransform)banner.Transform.Parent!).OnScreen().Center, banner.RectTransform.OnScreen().Center);
        }
        // A sum is expected once or not at all, and it must name the number of quests left out.
        Assert.Equal(summedUp > 0 ? 1 : 0, told.Count(text => text.StartsWith($"{summedUp} more", StringComparison.Ordinal)));
        Assert.Equal(shown + (summedUp > 0 ? 1 : 0), told.Count);
    }

    /// <summary>Although banners wait while anything lies over the page.</summary>
    [Fact]
    public void DevelopersSeeAtOnceWhatTheyTryOut()
    {
        var menus = Begin(5);
        menus.debugSettingsMenu.Get()!.Show<DebugToastsWidget>();
        _world.Wait(1);
        _world.Tap("Quest");
        _world.Wait(2);
        Assert.Contains("Better arms", Assert.Single(Banners()).GetInChildren<TextLabel>().Select(it => it.Text));
    }

    /// <summary>Whatever the player reads or taps stays free: banners look for another place, and wait while somebody raises a hero, or while a popup or a reward lies on the page.</summary>
    [Fact]
    public void BannersCoverNoWordsAndControls()
    {
        var menus = Begin(2);
        Assert.True(IsSeen());
        // From here on each obstacle is put up, given two seconds and checked, then cleared before
        // the banner is expected back: first a popup, then a hero's page, then a reward.
        menus.viewCommandExecutor.ShowSettings();
        _world.Wait(2);
        Assert.False(IsSeen());
        menus.PopupOnTop!.ImmediatelyHide();
        menus.viewCommandExecutor.ToHeroCollectionTab("sarmaVessant");
        _world.Wait(2);
        Assert.False(IsSeen());
        menus.viewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.Standard, null, null);
        menus.chestScreen.Get()!.Show([new LootReward { Reward = Reward.ForResource(ResourceType.gold, 10) }]);
        _world.Wait(2);
        Assert.False(IsSeen());
        menus.chestScreen.Get()!.ImmediatelyHide();
        // The reward screen is hidden without its usual way out, so it is also taken off the back
        // button manager by hand before the banner can return.
        menus.BackButtonManager.Unregister(menus.chestScreen.Get()!);
        _world.Wait(2);
        Assert.True(IsSeen());
        var banner = Assert.Single(Banners()).RectTransform.OnScreen();
        // No text on a visible page may have its centre under the banner. Empty labels and the
        // banner's own words are left out.
        Assert.DoesNotContain(SceneObject.FindAll<TextLabel>(), it => it.GetInParents<ANotificationElement>() == null && it.Text.Length > 0 && it.GetInParents<PageScreen>() is { } owner && !owner.IsHidden()
            && banner.Contains(it.RectTransform.OnScreen().Center));

        // A banner that is held back may still exist in the scene, so its strength is checked and
        // not just its presence.
        static bool IsSeen() => Banners() is [var banner] && banner.SceneObject.Get<CanvasGroup>()!.Alpha > 0.5f;
    }

    /// <summary>A battle that begins meanwhile only holds them up.</summary>
    [Fact]
    public void AllNewsAreTold()
    {
        var menus = Begin(5);
        // Given one by one and not as a batch, so nothing is summed up and all six have to appear.
        foreach (var (quest, task) in Enumerable.Range(1, 6).Select(Quest)) menus.notificationView.ShowQuestNotification(quest, task, 0);
        HashSet<string> told = [];
        Read(5);
        // Five seconds are enough for one or two banners, so the battle begins while others are
        // still waiting.
        Assert.InRange(told.Count, 1, 2);
        RunningBattle.IsActive = true;
        // The flag is static and would carry over into other tests, so it is reset even if the
        // wait throws.
        try { _world.Wait(20); }
        finally { RunningBattle.IsActive = false; }
        Read(30);
        Assert.Equal(6, told.Count);
        // Nobody knows any more who it was.
        menus.notificationView.HandleGuildGiftingDonationReceived("upgHpC001", 1, null);
        _world.Wait(1);
        Assert.Contains(Assert.Single(Banners()).GetInChildren<TextLabel>(), label => label.Text.Contains("Former member gave you", StringComparison.Ordinal));

        // Looks twenty times a second and adds to the same set in both calls, so banners from
        // before and after the battle are counted together.
        void Read(int seconds)
        {
            for (var i = 0; i < seconds * 20; i++)
            {
                _world.Step(1 / 20f);
                if (Banners() is [var banner]) told.Add(string.Join('|', banner.GetInChildren<TextLabel>().Select(label => label.Text)));
            }
        }
    }

    /// <summary>Except a reward, which still waits.</summary>
    [Theory, InlineData(QuestStatus.Running, 20, true), InlineData(QuestStatus.Running, 90, false), InlineData(QuestStatus.FinishedButNotClaimed, 90, true)]
    public void WhatFoundNoPlaceForLongIsNoNewsAnyMore(QuestStatus status, int seconds, bool isTold)
    {
        var menus = Begin(5);
        menus.viewCommandExecutor.ShowSettings();
        var (quest, task) = Quest(1, _ => status);
        menus.notificationView.HandleQuestProgressUpdated(quest, task, 0);
        menus.notificationView.HandleQuestProgressFinished();
        // The popup keeps the banner from being shown all this time. Running news survives 20
        // seconds but not 90, while a finished quest with its reward unclaimed survives 90.
        _world.Wait(seconds);
        menus.PopupOnTop!.ImmediatelyHide();
        _world.Wait(2);
        Assert.Equal(isTold ? 1 : 0, Banners().Length);
    }

    [Fact]
    public void WhoeverHasAskedForSilenceHearsAllOfItAfterwards()
    {
        var menus = Begin(5);
        var settings = menus.Campaign.Player.Settings;
        settings.SetSilentModeEnabled(true);
        var (quest, task) = Quest(1);
        menus.notificationView.ShowQuestNotification(quest, task, 0);
        // Twenty seconds is a time that waiting news is known to outlast, so the silence alone
        // explains the missing banner.
        _world.Wait(20);
        Assert.Empty(Banners());
        settings.SetSilentModeEnabled(false);
        _world.Wait(2);
        Assert.Single(Banners());
    }

    /// <summary>While the player reads something else much may happen to a quest, and much is none of the player's business.</summary>
    [Fact]
    public void OnlyWhatStillMattersIsToldAndOnce()
    {
        var menus = Begin(5);
        menus.viewCommandExecutor.ShowSettings();
        _world.Wait(1);
        var view = menus.notificationView;
        view.ShowDevInfoNotification("For developers");
        view.HandleQuestAdded(Fake<IGuildQuestModel>.New().On("Status", _ => QuestStatus.Running).On("get_Id", _ => new QuestId("guild")).On("IsStillValid", _ => true).On("GetLocalizationKey", _ => "Guild")
            .On("Tasks", _ => new List<QuestTask> { Quest(9).Item2 }).Object);
        var status = QuestStatus.Running;
        // The fake asks for the status anew each time, so setting it to Claimed below changes a
        // quest whose news is already waiting.
        var (taken, task) = Quest(2, _ => status);
        view.ShowQuestNotification(taken, task, 1);
        status = QuestStatus.Claimed;
        var (moved, its) = Quest(7);
        view.ShowQuestNotification(moved, its, 2);
        // The same quest is reported twice, from 2 and then from 3, and must be told once.
        view.ShowQuestNotification(moved, its, 3);
        menus.PopupOnTop!.ImmediatelyHide();
        HashSet<string> told = [];
        for (var i = 0; i < 200; i++)
        {
            _world.Step(1 / 20f);
            // Banners of other kinds are added by type name, so news for developers or of the
            // guild quest would make a second entry and fail the check below.
            if (Banners() is [QuestNotificationElement { ProgressChange: var change } banner]) told.Add($"{change} {string.Join('|', banner.GetInChildren<TextLabel>().Select(label => label.Text))}");
            else if (Banners() is [var other]) told.Add(other.GetType().Name);
        }
        // Quest 7 stands at 7 and its first report began at 2, so the banner tells a change of 5.
        // Counting from the second report would give 4.
        Assert.StartsWith("5 ", Assert.Single(told));
    }

    /// <summary>Of many at once only a few are told, and nobody should miss a reward.</summary>
    [Fact]
    public void WhatIsFinishedIsToldFirst()
    {
        var menus = Begin(5);
        for (var i = 1; i <= 8; i++)
        {
            // Declared inside the loop, so each fake quest keeps a status of its own when it is
            // asked later. The finished quest comes last, so being told first cannot be due to its
            // place.
            var (number, status) = (i, i == 8 ? QuestStatus.FinishedButNotClaimed : QuestStatus.Running);
            var (quest, task) = Quest(number, _ => status);
            menus.notificationView.HandleQuestProgressUpdated(quest, task, 0);
        }
        menus.notificationView.HandleQuestProgressFinished();
        // Stops at the first banner, or after five seconds without one.
        for (var i = 0; i < 100 && Banners().Length == 0; i++) _world.Step(1 / 20f);
        Assert.Contains(Assert.Single(Banners()).GetInChildren<TextLabel>(), label => label.Text == "8/20");
    }

    /// <summary>There is seldom room on that page itself, but nothing is lost there.</summary>
    [Fact]
    public void WhatComesWhileThePlayerLooksAtTheQuestsIsToldToo()
    {
        var menus = Begin(5);
        menus.viewCommandExecutor.ToQuests(false, null);
        _world.Wait(1);
        menus.notificationView.HandleQuestAdded(Quest(3).Item1);
        var isTold = false;
        for (var i = 0; i < 200 && !isTold; i++)
        {
            // After 60 steps, or three seconds, the player goes home. The news may appear before
            // or after that, but within ten seconds in all.
            if (i == 60) menus.viewCommandExecutor.ToHome(true);
            _world.Step(1 / 20f);
            // A banner that is already leaving does not count as told.
            isTold = Banners() is [QuestAddedNotificationElement { IsGone: false }];
        }
        Assert.True(isTold);
    }

    /// <summary>Its place was free on the page that was left.</summary>
    [Fact]
    public void ABannerTakesNoTapOnThePageThatOpensBelowIt()
    {
        // No wait here, because the banner that the opening page brings is the one under test.
        var menus = Begin(0);
        for (var i = 0; i < 100 && !IsInTheWay(); i++) _world.Step(1 / 20f);
        Assert.True(IsInTheWay());
        while (Clock.Frame % 8 != 0) _world.Step(1 / 20f);
        // The frame count has just been brought to a multiple of eight, so the page changes at the
        // same point of that count on each run. A single step later the banner must already let
        // taps through.
        menus.viewCommandExecutor.ToInboxTab(true);
        _world.Step(1 / 20f);
        Assert.False(IsInTheWay());

        // Looks through all hits at the banner's centre and not just the topmost, so a banner
        // lying under something else counts as well.
        static bool IsInTheWay() => Banners() is [var banner] && EventRouter.RaycastAll(banner.RectTransform.OnScreen().Center).Exists(it => it.GetInParents<ANotificationElement>() != null);
    }

    /// <summary>Written before a battle, seen after two.</summary>
    [Fact]
    public void AQuestThatHasGoneOnMeanwhileIsToldAsItStands()
    {
        var menus = Begin(5);
        Assert.Empty(Banners());
        // The fake quest reads these variables whenever it is asked, so changing them later
        // changes the quest behind news that is already waiting.
        var (progress, isGone, askedInVain) = (2, false, 0);
        QuestTask Task() => new(progress, 10, "", QuestTaskType.WinCampaignBattles, null, null);
        // The count goes up only when the status is asked for after the quest has gone; before
        // that the "and" stops early. A quest that is gone has no tasks but still calls itself
        // valid, so the view has to notice the empty list.
        var quest = Fake<IQuestModel>.New().On("get_Id", _ => new QuestId("1")).On("Status", _ => isGone && ++askedInVain > 0 ? QuestStatus.Unknown : QuestStatus.Running).On("IsStillValid", _ => true)
            .On("Tasks", _ => isGone ? [] : new List<QuestTask> { Task() }).On("GetLocalizationKey", _ => "Quest").Object;
        menus.viewCommandExecutor.ShowSettings();
        menus.notificationView.ShowQuestNotification(quest, Task(), 2);
        // The news was written at 2 of 10. The first time it is seen the quest stands at 5, and
        // after the settings have covered it again, at 9.
        foreach (var now in (int[])[5, 9])
        {
            progress = now;
            menus.PopupOnTop!.ImmediatelyHide();
            // Waits up to ten seconds for a banner that has its place and is not leaving, so the
            // text is read at its first sight.
            for (var i = 0; i < 200 && Banners() is not [{ HasPlace: true, IsGone: false }]; i++) _world.Step(1 / 20f);
            // At once, not when its bar has grown there.
            Assert.Contains($"{now}/10", string.Join('|', Assert.Single(Banners()).GetInChildren<TextLabel>().Select(label => label.Text)), StringComparison.Ordinal);
            _world.Wait(2);
            menus.viewCommandExecutor.ShowSettings();
            _world.Wait(2);
        }
        // With a pass that is finished, its quests go before their time.
        isGone = true;
        menus.PopupOnTop!.ImmediatelyHide();
        _world.Wait(3);
        Assert.Empty(Banners());
        // Beyond showing no banner, the view must not even ask a vanished quest for its status.
        Assert.Equal(0, askedInVain);
    }

    /// <summary>
    /// The opening page brings a banner of its own. It is there after two seconds and gone after
    /// five, so tests pass 5 to start with an empty page and less to work with that banner.
    /// </summary>
    private MenuSystems Begin(float seconds)
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new NoticesPage().Begin(NoticesPage.Message);
        _world.Wait(seconds);
        return menus;
    }

    /// <summary>
    /// Returns what exists in the scene, which can include a banner that is faded out or leaving.
    /// </summary>
    private static ANotificationElement[] Banners() => SceneObject.FindAll<ANotificationElement>();

    private static (IQuestModel, QuestTask) Quest(int number) => Quest(number, _ => QuestStatus.Running);

    /// <summary>
    /// The number is the id, part of the title and the progress out of 20, so texts differ between
    /// quests and quest 8 reads "8/20". The status is a function, so a test can change it after the
    /// news was sent.
    /// </summary>
    private static (IQuestModel, QuestTask) Quest(int number, Func<object?[], object?> status)
    {
        QuestTask task = new(number, 20, "", QuestTaskType.WinCampaignBattles, null, null);
        var quest = Fake<IQuestModel>.New().On("get_Id", _ => new QuestId($"{number}")).On("Status", status).On("IsStillValid", _ => true)
            .On("Tasks", _ => new List<QuestTask> { task }).On("GetLocalizationKey", _ => $"Quest {number}");
        return (quest.Object, task);
    }
}
