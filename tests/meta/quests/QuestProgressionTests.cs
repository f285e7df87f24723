/*
 * Checks the client's quest rules: progress, claims, replacements, login bonuses, levels and live
 * events. One QuestProgression runs over plain data, a clock that the tests move, and fakes that
 * record their calls. A test puts quests into the data, raises events or calls the progression,
 * then reads back the data and the recorded calls. Server answers are given by hand through the
 * recorded callbacks, or at once by a fake. Timed work needs two steps: set the clock, then call
 * Update on the scheduler. Some later tests use LocalQuests to make the states a server would
 * send.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class QuestProgressionTests
{
    /// <summary>
    /// Start is a whole number of days, so it falls on a midnight UTC, and tests write times as
    /// days counted from it.
    /// </summary>
    private const long Day = 86_400_000, Start = 20_000 * Day;

    /// <summary>
    /// All readings derive from Now, so the progression, the scheduler and the tests agree about
    /// the time. It begins at noon of day 0 and stands still until a test moves it.
    /// </summary>
    private sealed class Clock : ITimeSource
    {
        public long Now = Start + Day / 2;

        public Timestamp<Milliseconds, Server> GetServerTime() => new(Now);
        public DateTime GetServerTimeUtcAsDateTime() => GetServerTime().ToDateTime();
        public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => GetServerTimeUtcAsDateTime();
        public DateTime CurrentClientTimeUtc() => GetServerTimeUtcAsDateTime();
    }

    /// <summary>Begins with 1; upgrades count twice.</summary>
    private sealed class Counter : AQuestTaskHandler
    {
        /// <summary>
        /// With the usual target of 3, a task at 0 goes to 2 and then stops at 3, not 4, since
        /// amounts are capped at the target.
        /// </summary>
        public override void AppliedAnUpgrade() => AddAmount(2);
        /// <summary>
        /// A claim raises this event itself, so claiming one quest moves the tasks of others that
        /// still run by 1.
        /// </summary>
        public override void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass) => AddAmount(1);
        /// <summary>
        /// Takes effect when a quest is added by name or after a sync, not when a test puts one
        /// into the data with Add.
        /// </summary>
        public override void InitializeQuestTaskAmount() => SetAmount(1);
    }

    private readonly Clock _clock = new();
    private readonly TimeScheduler _scheduler;
    private readonly QuestProgressionData _data = new();
    private readonly TestLog _log = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New()
        .On(nameof(IFeatureUnlocker.HasUnlockedQuests), _ => true).On(nameof(IFeatureUnlocker.CanClaimQuestLevelUp), _ => true);
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IProductProgression> _products = Fake<IProductProgression>.New();
    private readonly Fake<ILiveEventsProgression> _liveEvents = Fake<ILiveEventsProgression>.New();
    private readonly QuestEventHandlerMultiProxy _events = new();
    private readonly QuestProgression _quests = new();
    /// <summary>
    /// Tests may alter this object after the constructor has handed it over, because the
    /// progression still reads it then: a group added later is found.
    /// </summary>
    private readonly QuestsDto _config = new()
    {
        groups = new()
        {
            ["daily"] = new()
            {
                quests =
                [
                    Config("chain1", successors: ["chain2", "chain3"]), Config("chain2"), Config("chain3"), Config("lasting", followedBy: "defaultQuest"),
                    new() { name = "timed", duration = 86400, tasks = [], locaKey = "other" },
                ],
            },
            ["laundryList"] = new() { quests = [Config("list")], questType = QuestType.Premium },
        },
        levels = [new() { xp = 100, chestId = new("c1") }, new() { xp = 200, chestId = new("c2") }, new() { xp = 300, chestId = new("c3") }],
    };

    public QuestProgressionTests()
    {
        _scheduler = new(_clock);
        _loot.On(nameof(ILootProgression.AddResourceBonusAmount), arguments => arguments[0]);
        QuestChangeEvents changes = new(_log);
        _quests.Init(
            _data,
            MetaServices.Quiet with
            {
                Server = _server.Object, Random = new RandomGenerator(), Time = _clock, Scheduler = _scheduler, Quests = _events, QuestChanges = changes,
                Logger = _log,
            },
            _features.Object, _products.Object, _loot.Object, _liveEvents.Object, Placeholder.Of<IHeroReleaseEventProgression>(), _config,
            Fake<IQuestTaskHandlerCollection>.New().On(nameof(IQuestTaskHandlerCollection.GetTaskHandler), arguments =>
                arguments[0] is QuestTaskType.ApplyUpgrades or QuestTaskType.OpenChests ? new Counter() : null).Object,
            Placeholder.Of<IBattlePassProgression>());
        // Init received this proxy as its receiver of quest events. Adding the progression here
        // lets it hear them, those of its own claims included.
        _events.Add(_quests);
        changes.AddQuestEventsInstance(QuestOwnerType.Player, _quests);
        // At noon of day 0 the first of these midnights has passed, so the next quest can come at
        // day 1.
        _data.nextQuestsSpawnAt = Times(0, 1, 2, 3);
    }

    /// <summary>
    /// Task names are matched regardless of case: applyupgrades gets the handler of ApplyUpgrades.
    /// </summary>
    private static QuestConfigDto Config(string name, List<string>? successors = null, string? followedBy = null) => new()
    {
        name = name, successorQuests = successors, followedBy = followedBy, questXp = 10, icon = "i", rewards = ["gold:5"],
        tasks = [new() { name = "applyupgrades", target = 3, locaKey = "t" }],
    };

    /// <summary>
    /// Fractions are parts of a day: 0.1 is 2 hours 24 minutes after Start.
    /// </summary>
    private static List<Timestamp<Milliseconds, Server>> Times(params double[] days) => [.. days.Select(day => new Timestamp<Milliseconds, Server>(Start + (long)(day * Day)))];

    /// <summary>
    /// Puts a quest straight into the data, so nothing is sent and no handler sets a first amount.
    /// The name need not be configured. The id is made from the name, so using a name twice in one
    /// test would give two quests the same id.
    /// </summary>
    private QuestData Add(string name, int amount = 0, double? claimedAt = null, QuestTaskType type = QuestTaskType.ApplyUpgrades)
    {
        QuestData quest = new()
        {
            name = new(name), id = new($"id_{name}"), xp = 10, icon = "i", rewards = ["gold:5"], tasks = [new() { type = type, target = 3, amount = amount, localizationKey = "t" }],
            claimedAt = claimedAt is { } day ? Times(day)[0] : null,
        };
        _data.AddQuest(quest);
        return quest;
    }

    private List<object?[]> Sent(string operation) => _server.Calls.FindAll(call => call.Operation == operation).ConvertAll(call => call.Arguments);
    private List<string> Names => _data.quests!.ConvertAll(quest => quest.name.GetStringValue()!);

    /// <summary>What the server would send when it agreed with everything.</summary>
    private QuestProgressionPlayerStateDto Copy(double renewAt = 7, params double[] times) => new()
    {
        quests = _data.quests!.ConvertAll(quest => new QuestData
        {
            name = quest.name, id = quest.id, icon = "i", claimedAt = quest.claimedAt,
            tasks = quest.tasks.ConvertAll(task => new QuestTaskData { type = task.type, target = task.target, localizationKey = "t" }),
        }),
        nextQuestsSpawnAt = times.Length > 0 ? Times(times) : _data.nextQuestsSpawnAt, lastReplacedAt = _data.lastReplacedAt,
        dailyLoginBonus = new() { rewards = [new() { reward = "gold:1", xp = 3 }, new() { reward = "gold:2" }], renewAt = Times(renewAt)[0] },
    };

    /// <summary>
    /// A task keeps its total amount and, apart from it, the part not yet reported.
    /// ClaimQuestChanges hands that part over once, so a second call has nothing to give.
    /// </summary>
    [Fact]
    public void ProgressWaitsUntilItIsClaimed()
    {
        QuestData running = Add("chain2"), chests = Add("chain3", type: QuestTaskType.OpenChests), expired = Add("list");
        QuestData[] idle = [Add("a", claimedAt: 0.1), Add("b"), Add("c", 3)];
        idle[1].wasReplacedByPlayer = true;
        var listener = Fake<IQuestProgressListener>.New();
        _quests.RegisterQuestProgressListener(listener.Object);
        // The listener takes itself off while it is being called, so the progression must bear a
        // change of its listeners in the middle of telling them.
        listener.On(nameof(IQuestProgressListener.HandleQuestProgressFinished), _ =>
        {
            _quests.UnregisterQuestProgressListener(listener.Object);
            return null;
        });

        _events.AppliedAnUpgrade();
        _events.AppliedAnUpgrade();
        // The quest expires after its progress was made, so its 3 stay unreported below instead of
        // being sent.
        expired.validUntil = Times(0.2)[0];
        Assert.Equal([3, 3, 3, 0, 0, 3], _data.quests!.ConvertAll(quest => quest.tasks[0].amount));
        Assert.Equal([new QuestChangeDto { questId = running.id, change = 3, amount = 3 }], _quests.ClaimQuestChanges());
        Assert.Empty(_quests.ClaimQuestChanges());
        // Chests move the amount but leave nothing to report, which is why they are missing from
        // the changes too.
        Assert.Equal((0, 3), (chests.tasks[0].backendUnclaimedAmount, expired.tasks[0].backendUnclaimedAmount));
        Assert.Equal(["HandleQuestProgressUpdated", "HandleQuestProgressUpdated", "HandleQuestProgressFinished"], listener.Calls.ConvertAll(call => call.Operation));

        _features.On(nameof(IFeatureUnlocker.HasUnlockedQuests), _ => false);
        Add("d");
        _events.AppliedAnUpgrade();
        Assert.Equal(0, _data.quests![^1].tasks[0].amount);
    }

    /// <summary>
    /// A sync asks the handlers for their first amount, so the 1 is reported although no event
    /// came. The claimed quest is left out.
    /// </summary>
    [Fact]
    public void WhatHappenedWhileTheGameWasClosedCountsToo()
    {
        QuestData running = Add("chain2");
        Add("chain3", claimedAt: 0.1);
        _quests.PostSyncFromPlayerState();
        Assert.Equal([new QuestChangeDto { questId = running.id, change = 1, amount = 1 }], _quests.ClaimQuestChanges());
    }

    [Fact]
    public void ClaimedQuestsAreFollowedByOthers()
    {
        QuestData quest = Add("chain1", 3);
        quest.replaceOnClaim = true;
        QuestData other = Add("other");
        Assert.Null(_quests.ClaimQuest(other.id));
        Assert.NotNull(_quests.ClaimQuest(quest.id));
        // With replaceOnClaim set the claimed quest leaves the list, and its successors go to the
        // end in their configured order.
        Assert.Equal(["other", "chain2", "chain3"], Names);
        Assert.Equal(10, _data.xp);
        Assert.All(_data.quests!.Skip(1), successor => Assert.Equal(QuestReplaceability.Never, _quests.CanReplaceQuest(successor.id)));
        // A successor starts with the handler's 1, not 2, so the claim that brought it does not
        // count for it. Nothing is left to report for it either.
        Assert.All(_data.quests!.Skip(1), successor => Assert.Equal((quest.id, 1, 0), (successor.predecessorId, successor.tasks[0].amount, successor.tasks[0].backendUnclaimedAmount)));
        // The claim itself moved the other quest.
        Assert.Equal([new QuestChangeDto { owner = "Player", questId = other.id, change = 1, amount = 1 }], (List<QuestChangeDto>)Sent("ClaimQuest").Single()[3]!);
        Assert.Equal(["ClaimQuest", "AddQuest", "AddQuest"], _server.Calls.ConvertAll(call => call.Operation));
        Assert.Equal(_data.quests!.Skip(1).Select(successor => (successor.id, quest.id)), Sent("AddQuest").Select(sent => ((QuestId)sent[1]!, (QuestId)sent[2]!)));
        ((EventCallback<ClaimQuestResponseDto>)Sent("ClaimQuest")[0][4]!)(new() { quests = new() }, null);
        // An answer whose state holds no quest list leaves the local quests alone.
        Assert.Equal(3, Names.Count);
    }

    /// <summary>
    /// ClaimQuest pays at once, without waiting for the server, so it must itself refuse quests
    /// that are claimed, locked or being replaced.
    /// </summary>
    [Fact]
    public void NoQuestPaysTwice()
    {
        QuestData quest = Add("lasting", 3), locked = Add("chain2", 3), leaving = Add("chain3", 3);
        locked.locked = true;
        leaving.SetBeingReplaced(true);
        Assert.NotNull(_quests.ClaimQuest(quest.id));
        Assert.Equal(["gold:5"], ((List<Loot>)_loot.Calls.Single(call => call.Operation == nameof(ILootProgression.ProcessRewardsLocally)).Arguments[1]!).ConvertAll(loot => loot.Table));
        // The quest stays in the list after its claim, so its status, not its absence, has to stop
        // a second payment.
        Assert.Contains(quest, _data.quests!);
        Assert.Null(_quests.ClaimQuest(quest.id));
        Assert.Null(_quests.ClaimQuest(locked.id));
        Assert.Null(_quests.ClaimQuest(leaving.id));
        Assert.Single(Sent("ClaimQuest"));
    }

    /// <summary>The server had not heard of the second claim when it answered the first.</summary>
    [Fact]
    public void ALateAnswerDoesNotBringAQuestBack()
    {
        QuestData first = Add("lasting", 3), second = Add("chain2", 3);
        Assert.NotNull(_quests.ClaimQuest(first.id));
        // Copy reads the data at this moment, so the state knows the first claim but still holds
        // chain2 as unclaimed. Taken after the next claim it would no longer be out of date.
        QuestProgressionPlayerStateDto old = Copy();
        Assert.NotNull(_quests.ClaimQuest(second.id));
        var answers = Sent("ClaimQuest").ConvertAll(arguments => (EventCallback<ClaimQuestResponseDto>)arguments[4]!);
        answers[0](new() { quests = old }, null);
        Assert.Equal(["lasting"], Names);
        // What was left out is asked for when the last answer does not bring it.
        answers[1](null, new());
        Assert.Single(Sent("FetchQuests"));
    }

    [Fact]
    public void OneQuestADayCanBeReplaced()
    {
        QuestData quest = Add("chain1"), other = Add("chain2"), finished = Add("chain3", 3), list = Add("list"), fixedOne = Add("lasting");
        fixedOne.nonReplaceable = true;
        // Finished quests, the premium list and nonReplaceable ones are refused for good, unlike
        // NotNow, which passes with time.
        Assert.All([finished, list, fixedOne], it => Assert.Equal(QuestReplaceability.Never, _quests.CanReplaceQuest(it.id)));
        _quests.ReplaceQuest(fixedOne.id);
        _quests.ReplaceQuest(quest.id);
        _quests.ReplaceQuest(other.id);
        // The first call is refused because its quest is nonReplaceable, and the third because one
        // replacement is already on its way.
        Assert.Equal([quest.id], Sent("ReplaceQuest").Select(arguments => arguments[0]));
        Assert.Equal((QuestStatus.BeingReplacedByPlayer, QuestReplaceability.NotNow), (_quests.GetQuestStatus(quest.id), _quests.CanReplaceQuest(other.id)));

        // A state from before the server knew of it changes nothing.
        _quests.FetchQuests();
        Answer<FetchQuestsResponseDto>("FetchQuests", new() { quests = Copy() });
        Assert.Equal(QuestStatus.BeingReplacedByPlayer, _quests.GetQuestStatus(quest.id));

        Answer<ReplaceQuestResponseDto>("ReplaceQuest", null, new() { message = "no" });
        // An error gives back the quest and also the day's replacement, so another quest could be
        // swapped instead.
        Assert.Equal((QuestStatus.Running, QuestReplaceability.Possible), (_quests.GetQuestStatus(quest.id), _quests.CanReplaceQuest(other.id)));

        _quests.ReplaceQuest(quest.id);
        QuestProgressionPlayerStateDto state = Copy();
        (state.quests![0].id, state.quests[0].predecessorId) = (new("new"), quest.id);
        Answer<ReplaceQuestResponseDto>("ReplaceQuest", new() { quests = state });
        Assert.Equal(4, _quests.GetNumberOfNewRegularQuestsForGreenDot());
        Assert.Equal(QuestReplaceability.NotNow, _quests.CanReplaceQuest(other.id));
        _clock.Now += Day;
        Assert.Equal(QuestReplaceability.Possible, _quests.CanReplaceQuest(other.id));
    }

    /// <summary>
    /// Answers the latest call of the operation, taking its last argument as the callback. There
    /// must have been such a call, and T must fit its callback, or this throws.
    /// </summary>
    private void Answer<T>(string operation, T? answer, Error? error = null) where T : class => ((EventCallback<T>)Sent(operation)[^1][^1]!)(answer, error);

    [Fact]
    public void QuestsThatWereClaimedAtOnceAreReplacedInTheirOrder()
    {
        _data.nextQuestsSpawnAt = Times(0, 1, 2, 3);
        // The earliest claim gets the first midnight ahead, day 1. The two claims at 0.2 tie, so
        // their place in the list decides: lasting gets day 2 and chain2 day 3.
        QuestData[] quests = [Add("lasting", 3, 0.2), Add("chain2", 3, 0.2), Add("another", 3, 0.1)];
        _clock.Now = Start + Day / 2;
        Assert.Equal(Times(2, 3, 1).ConvertAll(time => (DateTime?)time.ToDateTime()), quests.Select(quest => _quests.GetDateForNewQuest(quest.id)));
    }

    /// <summary>
    /// Claimed quests take the spawn times after their claim, one each, in the order of the claims.
    /// With times 0 and 1 and claims at 0.1 and 0.2, the first gets day 1 and the second none. With
    /// times 0 to 3 and claims at 1.2 and 1.1, the first gets day 3 and the second day 2.
    /// </summary>
    [Theory]
    [InlineData(new[] { 0.0, 1, 2 }, 0.1, 0.2, 1.0, 2.0)]
    [InlineData(new[] { 0.0, 1 }, 0.1, 0.2, 1.0, null)]
    [InlineData(new[] { 0.0, 1, 2, 3 }, 1.1, 1.2, 2.0, 3.0)]
    [InlineData(new[] { 0.0, 1, 2, 3 }, 1.2, 1.1, 3.0, 2.0)]
    public void EachQuestDayBringsOneNewQuest(double[] times, double claimed, double otherClaimed, double replaced, double? otherReplaced)
    {
        _data.nextQuestsSpawnAt = Times(times);
        QuestData first = Add("lasting", 3, claimed), second = Add("chain2", 3, otherClaimed), list = Add("list", 3, otherClaimed);
        _clock.Now = Start + (long)(Math.Max(claimed, otherClaimed) * Day);
        Assert.Equal((Date(replaced), Date(otherReplaced)), (_quests.GetDateForNewQuest(first.id), _quests.GetDateForNewQuest(second.id)));
        // A list uses up no spawn time: claimed at 0.2 it is replaced at the next midnight, day 1.
        Assert.Equal(Date(Math.Ceiling(otherClaimed)), _quests.GetDateForNewQuest(list.id));
        // A quest that got no date counts as waiting for its replacement right away.
        Assert.Equal(otherReplaced == null ? QuestStatus.ClaimedAndWaitingToBeReplaced : QuestStatus.Claimed, _quests.GetQuestStatus(second.id));
        // At the spawn time itself the quest still counts as claimed; the status changes one
        // millisecond later.
        _clock.Now = Start + (long)replaced * Day;
        Assert.Equal(QuestStatus.Claimed, _quests.GetQuestStatus(first.id));
        _clock.Now++;
        Assert.Equal(QuestStatus.ClaimedAndWaitingToBeReplaced, _quests.GetQuestStatus(first.id));

        static DateTime? Date(double? day) => day is { } known ? Times(known)[0].ToDateTime() : null;
    }

    /// <summary>
    /// The answers leave a claimed quest without a date and a bonus week that is soon over, both
    /// reasons to ask again. Asking must not follow at once, or a server that answers inside the
    /// call would cause endless recursion.
    /// </summary>
    [Fact]
    public void TheServerIsNotAskedWithoutEnd()
    {
        // It answers at once, and never anything new.
        _server.On(nameof(IGameEventService.FetchQuests), arguments =>
        {
            ((EventCallback<FetchQuestsResponseDto>)arguments[0]!)(new() { quests = Copy(renewAt: 0.6, 0, 1) }, null);
            return null;
        });
        // The claim at 0.1 takes day 1, so the quest claimed at noon gets no date and a fetch is
        // due at once.
        _data.nextQuestsSpawnAt = Times(0, 1);
        Add("chain2", 3, 0.1);
        QuestData quest = Add("lasting", 3);
        _quests.ClaimQuest(quest.id);
        Assert.Single(Sent("FetchQuests"));
        // A day and a half in steps of one second makes 129,600 updates. The allowed 100 to 700
        // fetches mean one every 3 to 22 minutes on average.
        for (; _clock.Now < Start + 2 * Day; _clock.Now += 1000) _scheduler.Update();
        Assert.InRange(Sent("FetchQuests").Count, 100, 700);
        Assert.DoesNotContain(_log.Lines, line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    /// <summary>
    /// Bonuses are taken in order, at most one a day, and a missed day skips none of them: two days
    /// after index 0 the next is index 1, not 2.
    /// </summary>
    [Fact]
    public void EachDayGivesOneLoginBonus()
    {
        Add("chain2");
        _quests.FetchQuests();
        Answer<FetchQuestsResponseDto>("FetchQuests", new() { quests = Copy() });
        Assert.Equal(0, _quests.GetIndexOfClaimableDailyLoginBonus());
        Assert.NotNull(_quests.ClaimDailyLoginBonus(out int xp));
        Assert.Equal((3, 3), (xp, _data.xp));
        Assert.Null(_quests.ClaimDailyLoginBonus(out _));
        _clock.Now += 2 * Day;
        Assert.Equal(1, _quests.GetIndexOfClaimableDailyLoginBonus());
        Assert.NotNull(_quests.ClaimDailyLoginBonus(out _));
        _clock.Now += Day;
        Assert.Null(_quests.GetIndexOfClaimableDailyLoginBonus());
        Assert.Equal(2, Sent("ClaimDailyLoginBonus").Count);

        // The next week comes when this one ends, and also after the server could not be reached.
        int before = Sent("FetchQuests").Count;
        _clock.Now = Start + 7 * Day;
        _scheduler.Update();
        Answer<FetchQuestsResponseDto>("FetchQuests", null, new());
        _clock.Now += 3000;
        _scheduler.Update();
        Answer<FetchQuestsResponseDto>("FetchQuests", new() { quests = Copy(renewAt: 14) });
        _clock.Now += Day;
        _scheduler.Update();
        // The two fetches are the failed one and its retry three seconds later. The Update a day
        // after that adds none, since the week now ends on day 14.
        Assert.Equal((before + 2, Times(14)[0].ToDateTime()), (Sent("FetchQuests").Count, _quests.GetDateForNextDailyLoginBonusWeek()));
        _clock.Now = Start + 14 * Day;
        _scheduler.Update();
        Assert.Equal(before + 3, Sent("FetchQuests").Count);
    }

    /// <summary>The quest was claimed before the game was closed, and the server answers before it has heard of all progress.</summary>
    [Fact]
    public void AnAnswerKeepsWhatIsOnItsWayAndSaysWhenToAskAgain()
    {
        // Claimed at 0.1, this quest is due at day 1, which makes the scheduler ask again below.
        Add("lasting", 3, 0.1);
        QuestData running = Add("chain2");
        _events.AppliedAnUpgrade();
        _quests.ClaimQuestChanges();
        _quests.FetchQuests();
        Answer<FetchQuestsResponseDto>("FetchQuests", new() { quests = Copy() });
        // The answer has the task at 0, because Copy leaves amounts out, yet the 2 already handed
        // over stay.
        Assert.Equal(2, running.tasks[0].amount);
        _clock.Now = Start + Day;
        _scheduler.Update();
        Assert.Equal(2, Sent("FetchQuests").Count);
    }

    /// <summary>
    /// Quest XP is a running total, and each level costs its own share. At 250 XP level 1 costs
    /// 100. After its claim 250 - 100 = 150 count towards the 200 of level 2, so 50 are missing,
    /// and the total needed is 100 + 200 = 300.
    /// </summary>
    [Fact]
    public void LevelsAreClaimedOneByOne()
    {
        _data.xp = 99;
        Assert.False(_quests.HasPendingQuestLevelUp());
        _data.xp = 100;
        Assert.True(_quests.HasPendingQuestLevelUp());
        _features.On(nameof(IFeatureUnlocker.CanClaimQuestLevelUp), _ => false);
        Assert.Null(_quests.ClaimPendingQuestLevelUp());
        _features.On(nameof(IFeatureUnlocker.CanClaimQuestLevelUp), _ => true);
        _data.xp = 250;
        Assert.Equal((250, 100, 0, 100), (_quests.GetQuestXpForCurrentLevel(), _quests.GetXpNeededForLevelUp(), _quests.GetXpMissingForLevelUp(), _quests.GetAbsoluteQuestXpNeededForLevelUp()));
        Assert.NotNull(_quests.ClaimPendingQuestLevelUp());
        Assert.Equal((150, 200, 50, 300), (_quests.GetQuestXpForCurrentLevel(), _quests.GetXpNeededForLevelUp(), _quests.GetXpMissingForLevelUp(), _quests.GetAbsoluteQuestXpNeededForLevelUp()));
        Assert.Null(_quests.ClaimPendingQuestLevelUp());
        _data.xp = 1000;
        while (_quests.HasPendingQuestLevelUp()) _quests.ClaimPendingQuestLevelUp();
        Assert.Equal(["c1", "c2", "c3"], _products.Calls.ConvertAll(call => ((ChestId)call.Arguments[1]!).GetStringValue()));
        // The three levels cost 600 of the 1000 XP. Past the last one there is no next cost, so
        // the needed XP is null and the loop ends although XP is left.
        Assert.Equal((new Level(4), null, 3), (_quests.GetQuestLevel(), _quests.GetXpNeededForLevelUp(), _quests.GetChestTiers().TierIndex));
    }

    [Fact]
    public void QuestsAreAddedByName()
    {
        // A duration is given in seconds, so 86400 ends one day from now.
        _quests.AddQuest(new("timed"), null, null, null, questLocked: false, addLocalOnly: false);
        Assert.Equal(_clock.Now + Day, ((Timestamp<Milliseconds, Server>)Sent("AddQuest").Single()[4]!).ToLong());
        Assert.Equal("Quests/other", _quests.GetLocalizationKey(_data.quests!.Single().id));
        // Three calls that must change nothing: a quest that is already there, a name without
        // configuration and a live event that cannot be found.
        _quests.AddQuest(new("timed"), null, null, null, questLocked: false, addLocalOnly: false);
        _quests.AddQuest(new("unknown"), null, null, null, questLocked: false, addLocalOnly: false);
        _quests.AddQuest(new("chain2"), null, new("gone"), null, questLocked: false, addLocalOnly: false);
        _data.allowedSuccessorQuestNames = [new() { questName = new("chain2"), validUntil = Times(4)[0] }];
        // A sync adds the allowed successors, and the second sync must not add chain2 again. The
        // quest ends with its permission, at day 4.
        _quests.PostSyncFromPlayerState();
        _quests.PostSyncFromPlayerState();
        Assert.Equal(["timed", "chain2"], Names);
        Assert.Equal(Times(4)[0], _data.quests![1].validUntil);
        _clock.Now += Day + 1;
        Assert.Equal([_data.quests[1].id], _quests.GetRegularQuests());
    }

    [Fact]
    public void WhatCanBeClaimedComesFirst()
    {
        QuestData claimed = Add("list", 3, 0.1), running = Add("chain1"), important = Add("chain2"), finished = Add("chain3", 3), last = Add("timed");
        important.sortPriority = 5;
        List<IQuestModel> quests = _quests.GetRegularQuestModels();
        _quests.SortQuests(quests);
        // Finished quests lead and claimed ones close the list. Between them the higher
        // sortPriority wins, and equal ones stay in the order they were added.
        Assert.Equal([finished.id, important.id, running.id, last.id, claimed.id], quests.ConvertAll(quest => quest.Id));
    }

    [Fact]
    public void QuestsOfLiveEventsBelongToThePlayerToo()
    {
        LiveEventProgressionData liveEvent = new() { liveEventId = new("e"), activeTimeSlot = new() { start = Times(0)[0].ToDateTime() } };
        QuestsEventModuleData module = new();
        liveEvent.AddComponent(module);
        // Quests of an event live in its module, not in the player's own data, so the progression
        // has to reach them through these lookups.
        _liveEvents.On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveLiveEvents), _ => new List<LiveEventProgressionData> { liveEvent })
            .On(nameof(ILiveEventsProgression.GetAllCurrentlyActiveModulesOfType), _ => new List<QuestsEventModuleData> { module })
            .On(nameof(ILiveEventsProgression.GetLiveEvent), _ => liveEvent);
        _quests.AddQuest(new("chain1"), null, new("e"), null, questLocked: true, addLocalOnly: true);
        QuestData quest = module.GetQuests().Single();
        Assert.True(_quests.IsPartOfLiveEvent(quest.id) && _quests.IsPartOfLiveEvent<QuestsEventModuleData>(quest.id) && !_quests.IsPartOfLiveEvent<BattlePassEventModuleData>(quest.id));
        _events.AppliedAnUpgrade();
        // The handler's 1 plus 2 for the upgrade gives 3. A locked quest makes progress but does
        // not count as finished until it is unlocked.
        Assert.Equal((3, 0), (quest.tasks[0].amount, _quests.GetNumberOfFinishedLiveEventQuests(new("e"))));
        _quests.SetLocked(new("e"), false);
        Assert.Equal(1, _quests.GetNumberOfFinishedLiveEventQuests(new("e")));
        Assert.NotNull(_quests.ClaimQuest(quest.id));
        Assert.Equal(["chain2", "chain3"], module.GetQuests().ConvertAll(successor => successor.name.GetStringValue()));
        Assert.Empty(_data.quests!);
    }

    /// <summary>One midnight brings one quest, at the time that was shown, and nothing that was done is lost or counted twice.</summary>
    [Fact]
    public void WithoutAServerQuestsComeAtMidnight()
    {
        _data.Reset();
        // It shares clock, data and configuration with the progression, so both sides see the same
        // time and quests.
        LocalQuests local = new(new() { dailyLoginBonus = [new() { reward = "gold:1" }, new() { reward = "gold:2" }] }, new() { quests = _config }, _clock, _data, "");
        _server.On(nameof(IGameEventService.FetchQuests), arguments =>
        {
            var state = local.GetState();
            local.Renew(state);
            ((EventCallback<FetchQuestsResponseDto>?)arguments[0])?.Invoke(new() { quests = state }, null);
            return null;
        }).On(nameof(IGameEventService.ReplaceQuest), arguments =>
        {
            var state = local.GetState();
            local.Replace(state, (QuestId)arguments[0]!);
            ((EventCallback<ReplaceQuestResponseDto>?)arguments[1])?.Invoke(new() { quests = state }, null);
            return null;
        });
        // With followedBy set, claimed quests stay in the list until they are replaced, so places
        // keep their index. Five daily quests remain for three places, and two lists for the
        // fourth.
        foreach (QuestConfigDto quest in _config.groups!["daily"].quests) quest.followedBy = "defaultQuest";
        _config.groups["daily"].quests.RemoveAll(quest => quest.name is "chain1" or "timed");
        _config.groups["daily"].quests.AddRange([Config("more", followedBy: "defaultQuest"), Config("most", followedBy: "defaultQuest")]);
        _config.groups["laundryList"].quests.Add(Config("otherList"));
        _quests.DoInitialFetchOfState(checkForQuestUnlock: true);
        Assert.Equal((4, LoadingState.IsDone), (Names.Count, _quests.GetStateOfInitialLoading().LoadingState));

        _events.AppliedAnUpgrade();
        _quests.FetchQuests();
        // The upgrade moved 0 to 2, and the fetch after it neither resets that nor adds it again.
        Assert.All(_data.quests!, quest => Assert.Equal((2, 2), (quest.tasks[0].amount, quest.tasks[0].backendUnclaimedAmount)));
        _events.AppliedAnUpgrade();
        List<QuestId> before = _quests.GetRegularQuests();
        _quests.ClaimQuest(before[1]);
        // The claims differ by a millisecond, so before[1] takes the next midnight and before[0]
        // the one after it, day 2.
        _clock.Now++;
        _quests.ClaimQuest(before[0]);
        _quests.ClaimQuest(before[3]);
        Assert.NotNull(_quests.ClaimDailyLoginBonus(out _));
        Assert.Equal(Times(2)[0].ToDateTime(), _quests.GetDateForNewQuest(before[0]));
        _clock.Now = Start + Day;
        _scheduler.Update();
        Assert.Equal((before[0], before[2]), (_data.quests![0].id, _data.quests[2].id));
        // The week of bonuses goes on.
        Assert.Equal(1, _data.dailyLoginBonus!.amountClaimed);
        Assert.True(_quests.GetQuestModel(before[1]).HasReplacements());
        // The list takes nobody's turn.
        Assert.Equal(before[3], _data.quests[3].predecessorId);
        _clock.Now = Start + 2 * Day + 1;
        _scheduler.Update();
        Assert.Equal(before[0], _data.quests![0].predecessorId);

        QuestId unwanted = _data.quests[1].id;
        _quests.ReplaceQuest(unwanted);
        // With two bonuses configured the week lasts two days, so day 2 began a new one with
        // nothing claimed.
        Assert.Equal((unwanted, 0), (_data.quests[1].predecessorId, _data.dailyLoginBonus!.amountClaimed));

        // Somebody plays past a midnight, and claims a quest only then.
        _clock.Now = Start + 4 * Day + 2;
        foreach (QuestTaskData task in _data.quests.SelectMany(quest => quest.tasks)) task.amount = task.target;
        QuestId late = _data.quests[0].id;
        // No fetch came at day 4, so the claim is dated after that midnight and its replacement
        // comes at day 5.
        Assert.NotNull(_quests.ClaimQuest(late));
        _clock.Now = Start + 5 * Day + 1;
        _quests.FetchQuests();
        Assert.Equal(late, _data.quests[0].predecessorId);
        // Nobody has a quest twice at a time.
        for (int day = 6; day < 16; day++)
        {
            foreach (QuestTaskData task in _data.quests.SelectMany(quest => quest.tasks)) task.amount = task.target;
            // Three of the five daily quests are in the list, so two are free, and a draw that
            // ignored the list would soon repeat a name.
            Assert.NotNull(_quests.ClaimQuest(_quests.GetRegularQuests().Find(quest => _quests.GetQuestStatus(quest) == QuestStatus.FinishedButNotClaimed)));
            _clock.Now = Start + day * Day + 1;
            _quests.FetchQuests();
            Assert.Distinct(Names);
        }
        Assert.DoesNotContain(_log.Lines, line => line.StartsWith("Error", StringComparison.Ordinal) || line.StartsWith("Warning", StringComparison.Ordinal));
    }

    /// <summary>An update that brings another quest takes no others away than the one whose place it gets.</summary>
    [Fact]
    public void AnotherQuestChangesOnlyTheDaysItIsDrawn()
    {
        _data.Reset();
        // There must be more quests than places, so that a draw has to choose and can leave the
        // new quest out on some days.
        _config.groups!["daily"].quests.AddRange(Enumerable.Range(0, 6).Select(i => Config($"other{i}")));
        List<List<string>> Draw() => [.. Enumerable.Range(0, 20).Select(day =>
        {
            _clock.Now = Start + day * Day;
            LocalQuests local = new(new(), new() { quests = _config }, _clock, _data, "");
            QuestProgressionPlayerStateDto state = local.GetState();
            local.Renew(state);
            return state.quests!.ConvertAll(quest => quest.name.GetStringValue()!);
        })];
        List<List<string>> before = Draw();
        // At the front it shifts the index of the others, so a draw that went by index would
        // change on many days.
        _config.groups["daily"].quests.Insert(0, Config("new"));
        List<List<string>> after = Draw();
        Assert.InRange(after.Count(day => day.Contains("new")), 1, after.Count - 1);
        // On a day with the new quest, it is the one name that was not there before; on the other
        // days no name is added.
        Assert.All(after.Zip(before), it => Assert.Equal(it.First.Contains("new") ? ["new"] : [], it.First.Except(it.Second)));
    }

    /// <summary>Whoever comes at midnight sharp does not get the gift of the new day twice.</summary>
    [Fact]
    public void AGiftTakenAtMidnightIsThatOfTheNewDay()
    {
        Add("chain2");
        _quests.FetchQuests();
        Answer<FetchQuestsResponseDto>("FetchQuests", new() { quests = Copy() });
        // Midnight itself counts for day 1, so a claim now uses up that day and the one a
        // millisecond later is refused.
        _clock.Now = Start + Day;
        Assert.NotNull(_quests.ClaimDailyLoginBonus(out _));
        _clock.Now++;
        Assert.Null(_quests.ClaimDailyLoginBonus(out _));
    }

    /// <summary>A list of orders pays with its chest and stays until the next day.</summary>
    [Fact]
    public void AListPaysWithItsChest()
    {
        // The quest below has a chest and no rewards of its own, so its loot must come from this
        // call.
        _products.On(nameof(IProductProgression.GetChestLootResult), _ => new LootResult());
        QuestData list = Add("list", 3);
        (list.chestId, list.rewards) = (new("orders"), null);
        Assert.NotNull(_quests.ClaimQuest(list.id));
        Assert.Equal("orders", ((ChestId)_products.Calls.Single(call => call.Operation == nameof(IProductProgression.GetChestLootResult)).Arguments[1]!).GetStringValue());
        Assert.Equal((QuestStatus.Claimed, null), (_quests.GetQuestStatus(list.id), _quests.ClaimQuest(list.id)));
    }

    [Fact]
    public void NewAndFinishedQuestsAreCounted()
    {
        Add("chain2", 3);
        Add("chain3");
        Add("list", 3, 0.1);
        Add("lasting", 3).validUntil = Times(0.2)[0];
        // Only chain2 counts as finished: chain3 is not done, the list is already claimed and
        // lasting has expired.
        Assert.Equal((1, 3), (_quests.GetNumberOfFinishedRegularQuests(), _quests.GetNumberOfNewRegularQuestsForGreenDot()));
        _quests.ResetNumberOfNewRegularQuestsForGreenDot();
        Assert.Equal(0, _quests.GetNumberOfNewRegularQuestsForGreenDot());
        _features.On(nameof(IFeatureUnlocker.HasUnlockedQuests), _ => false);
        Add("other");
        Assert.Equal(0, _quests.GetNumberOfNewRegularQuestsForGreenDot());
    }

    [Fact]
    public void QuestsAreAskedForOnceTheyAreOpenAndWhenTheyAreOutOfDate()
    {
        int Fetches() => Sent("FetchQuests").Count;
        _features.On(nameof(IFeatureUnlocker.HasUnlockedQuests), _ => false);
        _quests.DoInitialFetchOfState(checkForQuestUnlock: true);
        Assert.Equal(0, Fetches());
        _features.On(nameof(IFeatureUnlocker.HasUnlockedQuests), _ => true);
        // The second call finds the first fetch still unanswered and sends none.
        for (int i = 0; i < 2; i++) _quests.DoInitialFetchOfState(checkForQuestUnlock: true);
        Assert.Equal(1, Fetches());
        Answer<FetchQuestsResponseDto>("FetchQuests", null, new());
        Assert.Equal(LoadingState.HasError, _quests.GetStateOfInitialLoading().LoadingState);
        _quests.DoInitialFetchOfState(checkForQuestUnlock: true);
        Assert.Equal(2, Fetches());
        Add("chain2");
        // Day 3 is the last known spawn time. At that moment the state still counts as current; a
        // millisecond later it is stale.
        _clock.Now = Start + 3 * Day;
        _quests.RefreshStaleStateIfNeeded();
        Assert.Equal(2, Fetches());
        _clock.Now++;
        _quests.RefreshStaleStateIfNeeded();
        Assert.Equal(3, Fetches());
    }

    /// <summary>So that a developer sees each kind of task, which no server would give at once.</summary>
    [Fact]
    public void OneQuestHasTasksOfAllKinds()
    {
        _config.groups!["test"] = new() { quests = [new() { name = "test_Custom", tasks = [new() { name = "OpenChests", target = 2 }] }] };
        for (int i = 0; i < 2; i++) _quests.CheatAddCustomQuest(null);
        QuestData quest = Assert.Single(_data.quests!);
        // Only two kinds of task have a handler in these tests, so just these two appear, and the
        // target is 10 instead of the configured 2.
        Assert.Equal([(QuestTaskType.ApplyUpgrades, 10), (QuestTaskType.OpenChests, 10)], quest.tasks.ConvertAll(task => (task.type, task.target)).Order());
        Assert.Empty(Sent(nameof(IGameEventService.AddQuest)));
    }

    /// <summary>Nobody waits for weeks because the clock was wrong once.</summary>
    [Fact]
    public void AClockThatWasSetBackHoldsNothingUp()
    {
        // The state is made and stamped on day 30, then the clock goes back to noon of day 0, so
        // the stamps lie in the future.
        _clock.Now = Start + 30 * Day;
        LocalQuests local = new(new() { dailyLoginBonus = [new() { reward = "gold:1" }, new() { reward = "gold:2" }] }, new() { quests = _config }, _clock, _data, "");
        QuestProgressionPlayerStateDto state = local.GetState();
        local.Renew(state);
        (state.quests![0].claimedAt, state.lastReplacedAt) = (_clock.GetServerTime(), _clock.GetServerTime());
        state.dailyLoginBonus!.SetClaimedAt(_clock.GetServerTime());
        state.dailyLoginBonus.IncrementAmountClaimed();
        _clock.Now = Start + Day / 2;
        local.Renew(state);
        Timestamp<Milliseconds, Server> now = _clock.GetServerTime();
        // Renew pulls future times back: replacement and bonus to now, the claim to before now, so
        // that the next midnight can replace the quest.
        Assert.True(state.quests[0].claimedAt < now && state.lastReplacedAt == now && state.dailyLoginBonus.GetClaimedAt() == now);
        // With two bonuses the week now ends at day 2, counted from the corrected day, and the
        // bonus already taken stays taken.
        Assert.Equal((Times(2)[0], 1), (state.dailyLoginBonus.GetRenewedAt(), state.dailyLoginBonus.GetAmountClaimed()));
        QuestId claimed = state.quests[0].id;
        _clock.Now = Start + Day + 1;
        local.Renew(state);
        Assert.Equal(claimed, state.quests[0].predecessorId);
    }
}
