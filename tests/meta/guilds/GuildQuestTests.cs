/*
 * Checks that guild quest progress, claims and events stay consistent between the player, the
 * other members and the server. The constructor wires one GuildQuestProgression to fakes that give
 * fixed answers and record their calls. The tests feed it server states through Apply or guild
 * events, then read the outcome from State, the recorded calls and _told. An upgrade adds 2 and a
 * quest's target is 9, which the expected amounts build on. xUnit creates a new instance for each
 * test, so no state carries over.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class GuildQuestTests
{
    private readonly TestLog _log = new();
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.ProcessRewardsLocally), _ => new LootResult { Rewards = [new()] });
    private readonly Fake<IGuildProgression> _guilds = Fake<IGuildProgression>.New();
    private readonly GuildQuestProgression _quests = new();
    private readonly Fake<IQuestEventHandler> _handler = Fake<IQuestEventHandler>.New();
    private readonly List<string> _told = [];
    /// <summary>
    /// The fake guild progression reads this field at each call, so a test that sets it to null is
    /// out of the guild from then on. State can only be read while it is set.
    /// </summary>
    private GuildState? _guild = new();

    private sealed class Upgrades : AQuestTaskHandler
    {
        public override void AppliedAnUpgrade() => AddAmount(2);
    }

    public GuildQuestTests()
    {
        // The key "high" ties the quest "build" to its reward tiers, and position 3 is the value a
        // test later finds through the quest model. Sent uses the same quest name, which links its
        // quests to this config.
        _quests.Init(
            MetaServices.Quiet with { Server = _server.Object, Quests = _handler.Object, Logger = _log, Time = new TimeSource() }, _guilds.On(nameof(IGuildProgression.GetCurrentGuildState), _ => _guild).Object,
            new()
            {
                groups = new() { ["guild"] = new() { quests = [new() { name = "build", rewardTierTemplate = "high" }] } },
                rewardTierTemplate = new() { ["high"] = [new() { position = 3 }] },
            },
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedGuildQuests), _ => true).Object,
            Fake<IQuestTaskHandlerCollection>.New().On(nameof(IQuestTaskHandlerCollection.GetTaskHandler), _ => new Upgrades()).Object, _loot.Object);
        _quests.OnGuildQuestAdded += quest => _told.Add($"added {quest.GetStringValue()}");
        _quests.OnGuildQuestUpdated += quest => _told.Add($"updated {quest.GetStringValue()}");
        // The status is read during the event, so the text keeps what a listener sees at that
        // moment even if the quest is gone once the call returns.
        _quests.OnGuildQuestClaimedByGuild += quest => _told.Add($"finished {quest.GetStringValue()} {_quests.GetQuestStatus(quest)}");
        _quests.OnSyncWarning += _ => _told.Add("warning");
    }

    /// <summary>
    /// Rewards are filled in by default because a quest at 9 of 9 without them can't be claimed.
    /// </summary>
    private static GuildQuestDto Sent(string id, int amount, int target = 9) => new()
    {
        quest = new() { id = new(id), name = new("build"), icon = "i", tasks = [new() { type = QuestTaskType.ApplyUpgrades, amount = amount, target = target, localizationKey = "t" }] },
        participationRewards = [new() { type = RewardType.Resource, id = "gold", amount = 5 }],
    };

    private void Apply(params GuildQuestDto[] quests) => _quests.ApplyGuildQuests(_guild!, [.. quests]);
    private string State => string.Join(" ", _guild!.Quests.Select(quest => $"{quest.id.GetStringValue()}:{quest.tasks[0].amount}"));

    [Fact]
    public void WhatOthersDidAndWhatThePlayerDidAddUp()
    {
        // One upgrade counts for both quests: 3 + 2 and 1 + 2.
        Apply(Sent("a", 3), Sent("b", 1));
        _quests.AppliedAnUpgrade();
        Assert.Equal("a:5 b:3", State);
        // The server was not told yet, so it is not behind.
        Apply(Sent("a", 3), Sent("c", 0));
        // Quest a keeps its unclaimed 2 on top of the sent 3. Quest b is missing from the new
        // state and goes together with its change, so only a's 2 is left to claim.
        Assert.Equal("a:5 c:0", State);
        Assert.Equal([("a", 2)], _quests.ClaimQuestChanges().Select(change => (change.questId.GetStringValue(), change.change)));

        // The others' step from 3 to 8 is worth 5, which with the 5 already shown makes 10, cut to
        // the target 9. The second event names a task index the quest lacks, so it changes nothing
        // and tells no listener.
        _quests.OnGuildQuestUpdatedGuildEvent(_guild, new() { questId = new("a"), oldAmount = 3, newAmount = 8 });
        _quests.OnGuildQuestUpdatedGuildEvent(_guild, new() { questId = new("a"), taskIndex = 1, newAmount = 8 });
        Assert.Equal("a:9 c:0", State);
        // Changes are handed out once, and what others did is not reported as the player's own.
        Assert.Empty(_quests.ClaimQuestChanges());
        Assert.Equal(["updated a"], _told);

        // Nothing is unclaimed any more, so local progress can't explain a sent 4 below the shown
        // 9. The server's amount wins, with a warning.
        Apply(Sent("a", 4));
        Assert.Equal(["updated a", "warning"], _told);
        Assert.Equal("a:4", State);
        _quests.ApplyGuildQuests(_guild!, null);
        Assert.Equal("", State);
    }

    /// <summary>Nor do several, whoever asked for them.</summary>
    [Fact]
    public void AStateThatWasOnItsWayTakesNothingBack()
    {
        Apply(Sent("a", 0));
        // Counts the changes made after this call, to be handed in with a state requested at this
        // moment. This one covers both calls of Act, so 4; the second covers only the later 2.
        var sinceFirst = _quests.GetChangesFromNowOn();
        Act();
        var sinceSecond = _quests.GetChangesFromNowOn();
        Act();
        // A state for another guild object arrives in between and must leave both counts usable.
        _quests.ApplyGuildQuests(new(), [Sent("of others", 7)]);
        // 1 + 4 gives 5 here, and 3 + 2 gives 5 below. The counts explain the gap to the server,
        // so there is no warning.
        _quests.ApplyGuildQuests(_guild!, [Sent("a", 1)], sinceFirst);
        Assert.Equal("a:5", State);
        _quests.ApplyGuildQuests(_guild!, [Sent("a", 3)], sinceSecond);
        Assert.Equal("a:5", State);
        Assert.Empty(_told);
        // The next one knows of it.
        Apply(Sent("a", 5));
        Assert.Equal("a:5", State);

        // Claiming at once leaves no unclaimed change to add back, so only the counts can restore
        // the progress.
        void Act()
        {
            _quests.AppliedAnUpgrade();
            _quests.ClaimQuestChanges();
        }
    }

    [Fact]
    public void AFinishedQuestPaysOnceAndIsGone()
    {
        Apply(Sent("a", 8), Sent("b", 9));
        // Quest a stands at 8 of 9, so the claim yields null and leaves it in place.
        Assert.Null(_quests.ClaimQuest(new("a")));
        Assert.Equal(1, _quests.GetNumberOfFinishedQuests());
        Assert.Equal(3, Assert.Single(_quests.GetQuestModel(new("b")).GetRewardTierTemplate()!).position);
        Assert.Equal((5, LootSource.Base), _quests.GetQuestRewards(new("b")).Select(reward => (reward.MinAmount, reward.Source)).Single());
        Assert.NotNull(_quests.ClaimQuest(new("b")));
        Assert.Equal("a:8", State);
        Assert.Equal((nameof(IQuestEventHandler.QuestClaimed), QuestOwnerType.Guild), _handler.Calls.Select(call => (call.Operation, (QuestOwnerType)call.Arguments[0]!)).Single());

        // A state of the guild that left before the server knew of the claim
        Apply(Sent("a", 8), Sent("b", 9));
        // The late state lists b as finished again, yet a second claim is refused while the first
        // still waits for its answer.
        Assert.Null(_quests.ClaimQuest(new("b")));
        // The fake records the callback as the last argument without calling it, so the test
        // decides when the server answers.
        var answer = (EventCallback)Assert.Single(_server.Calls, call => call.Operation == nameof(IGameEventService.ClaimGuildQuest)).Arguments[^1]!;
        answer(null);
        Assert.Equal("a:8", State);
        Assert.Single(_loot.Calls);
    }

    [Fact]
    public void NobodyClaimsBeforeTheServerKnowsWhoGetsWhat()
    {
        GuildQuestDto quest = Sent("a", 9);
        // Without rewards a quest at 9 of 9 neither counts as finished nor can be claimed. The
        // later event brings the rewards and opens the claim.
        quest.participationRewards = [];
        Apply(quest);
        Assert.Null(_quests.ClaimQuest(new("a")));
        Assert.Equal(("a:9", 0), (State, _quests.GetNumberOfFinishedQuests()));
        _quests.OnGuildQuestClaimedByGuildGuildEvent(_guild, new() { questId = new("a"), participationRewards = Sent("a", 9).participationRewards });
        Assert.NotNull(_quests.ClaimQuest(new("a")));
        Assert.Equal("", State);
    }

    [Theory]
    [InlineData(false, "a:9")]
    [InlineData(true, "")]
    public void WhoTookNoPartHasNothingToClaim(bool isLocked, string left)
    {
        GuildQuestDto quest = Sent("a", 2);
        quest.participationLocked = isLocked;
        // The same quest is announced twice, but listeners hear of it once.
        _quests.OnGuildQuestAddedGuildEvent(_guild, new() { quest = quest });
        _quests.OnGuildQuestAddedGuildEvent(_guild, new() { quest = quest });
        // The event lifts the amount from 2 to the target 9. A locked quest is then removed, so
        // its position reads null instead of 4, while the guild's xp is set in both cases.
        _quests.OnGuildQuestClaimedByGuildGuildEvent(_guild, new() { questId = new("a"), participationPosition = 4, currentGuildXp = 70 });
        Assert.Equal(["added a", "finished a FinishedButNotClaimed"], _told);
        Assert.Equal(left, State);
        Assert.Equal(70, Assert.Single(_guilds.Calls, call => call.Operation == nameof(IGuildProgression.SetGuildXpAndLevelLocally)).Arguments[0]);
        Assert.Equal(isLocked ? null : 4, _quests.GetParticipationPosition(new("a")));
    }

    [Fact]
    public void WithoutAGuildThereIsNothingToAsk()
    {
        _guild = null;
        List<string?> errors = [];
        _quests.FetchQuestParticipants(new("a"), (error, _) => errors.Add(error?.errorCode));
        Assert.Empty(_server.Calls);
        _guild = new();
        _quests.FetchQuestParticipants(new("a"), (error, _) => errors.Add(error?.errorCode));
        ((EventCallback<FetchQuestParticipantsResponseDto>)_server.Calls[0].Arguments[^1]!)(null, new() { errorCode = "REFUSED" });
        // Without a guild the error comes at once and no request is sent. A response carrying its
        // own error code reaches the caller as INVALID_RESPONSE, not as REFUSED.
        Assert.Equal(["NOT_IN_GUILD", "INVALID_RESPONSE"], errors);
        _guild = null;
        Assert.Empty(_quests.GetQuestModels());
        Assert.Equal(QuestStatus.Unknown, _quests.GetQuestStatus(new("a")));
    }
}
