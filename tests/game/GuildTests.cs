using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Guilds where there is no server.</summary>
[Collection("clock")]
public sealed class GuildTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-guild").FullName;
    readonly GameContent _content = GameContent.Load(Folders.Content);
    DateTime _now = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);
    LocalPlayer _player = null!;

    public GuildTests()
    {
        Seeds.Repeat(1);
        _content.Config.globalValues.questsUnlockRequirements = new() { ["PowerLevel"] = 1 };
        _content.Config.globalValues.guildsUnlockRequirements = new() { ["PowerLevel"] = 1 };
        Start();
    }

    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    static readonly string[] _enemies = [.. Enumerable.Repeat("skorrNpc1Warrior:5", 10)];

    /// <summary>Everybody on the other side is dead.</summary>
    static readonly IBattleStatisticQuery _victory =
        Answers.Create<IBattleStatisticQuery>((question, _) => question == nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) ? _enemies.ToList() : null);

    IGuildBossProgression Boss => _player.Progression.guildBossProgression;
    IGuildQuestProgression Quests => _player.Progression.guildQuestProgression;
    IGuildProgression Guilds => _player.Progression.guildProgression;
    GuildState Guild => Guilds.GetCurrentGuildState()!;
    string Me => _player.Services.GetUserId();
    IEnumerable<GuildChatMessage> Chat => _player.Data.guilds.GetAllChatMessages();

    /// <summary>Without <see cref="LocalPlayer.Keep"/> before, the game was killed.</summary>
    void Start()
    {
        _player = new(_content, _folder);
        _player.Data.debug.SetTimeTravel(0, _now);
        _player.Progression.FeatureUnlocker.ForceDownloadDLC();
        Guilds.LoadInitialGuildState();
        Settle();
    }

    void Pass(TimeSpan time)
    {
        _player.Data.debug.SetTimeTravel(0, _now += time);
        // The line tells what has happened since, and then the game asks about it.
        for (int i = 0; i < 3; i++) Settle();
    }

    void Settle()
    {
        for (int i = 0; i < 3; i++) _player.Services.Update();
        _player.Services.Settle();
    }

    DisplayableGuild Find(Predicate<DisplayableGuild> isWanted)
    {
        List<DisplayableGuild>? found = null;
        Guilds.ListGuilds(null, showFull: true, random: false, null, guilds => found = guilds);
        Settle();
        return found!.Find(isWanted)!;
    }

    void Join() => MadeUpPlayer.JoinGuild(_player);

    [Fact]
    public void WhoJoinsIsGreetedAndAnswered()
    {
        Join();
        Assert.True(Guilds.IsInGuild());
        Assert.Equal(GuildMemberRole.Member, Guilds.GetMyGuildMember()!.role);
        Assert.Single(Guild.Members, member => member.role == GuildMemberRole.Leader);
        Assert.Equal(Guild.Members.Count, Guild.Members.Select(member => member.PlayerName).Distinct().Count());
        // They have talked before.
        Assert.True(Chat.Count(message => message.EventType == GuildEventType.Chat && message.Time < _now) > 5);
        Pass(TimeSpan.FromMinutes(2));
        Assert.Contains(Chat, message => message.Time.AddMinutes(3) > _now && message is { EventType: GuildEventType.Chat, SourceUser.IsMe: false });

        Assert.True(Guilds.SendGuildChatMessage("Hello!", null));
        Settle();
        var own = Assert.Single(Chat, message => message.SourceUser?.IsMe == true && message.EventType == GuildEventType.Chat);
        Assert.Equal("Hello!", own.Content);
        Pass(TimeSpan.FromMinutes(1));
        Assert.Contains(Chat, message => message.EventId > own.EventId && message is { EventType: GuildEventType.Chat, SourceUser.IsMe: false });

        // The same people and the same talk after a restart.
        var (members, talk) = (Guild.Members.Select(member => member.UserId).ToList(), Chat.Select(message => (message.EventId, message.Content)).ToList());
        _player.Keep();
        Start();
        Assert.Equal(members, Guild.Members.Select(member => member.UserId));
        Assert.Equal(talk, Chat.Select(message => (message.EventId, message.Content)));
    }

    /// <summary>Whatever happens to the game, each gift comes once.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void MembersGiveWhatThePlayerAsksFor(bool isKilled)
    {
        const string Upgrade = "upgHpC001";
        Join();
        _player.Keep();
        Error? refused = null;
        Guilds.CreateGiftRequest(RewardType.Upgrade, Upgrade, error => refused = error);
        Assert.Null(refused);
        Settle();
        _player.Keep();
        int before = _player.Progression.UpgradeProgression.GetAmount(Upgrade), wanted = Guild.GiftingRequests.Find(request => request.Recipient == Me)!.Reward.amount;
        for (int hour = 0; hour < 6; hour++)
        {
            Pass(TimeSpan.FromMinutes(59));
            if (!isKilled) _player.Keep();
            if (hour % 2 == 0) Start();
            Assert.Equal(before + Guild.GiftingRequests.Find(request => request.Recipient == Me)!.ReceivedAmount, _player.Progression.UpgradeProgression.GetAmount(Upgrade));
        }
        Assert.Equal(before + wanted, _player.Progression.UpgradeProgression.GetAmount(Upgrade));
        Pass(TimeSpan.FromDays(1));
        Assert.DoesNotContain(Guild.GiftingRequests, request => request.Recipient == Me);
        Assert.Equal(before + wanted, _player.Progression.UpgradeProgression.GetAmount(Upgrade));
    }

    [Fact]
    public void WhoGivesIsThanked()
    {
        Join();
        while (!Guild.GiftingRequests.Exists(request => !request.Fulfilled())) Pass(TimeSpan.FromMinutes(20));
        var wish = Guild.GiftingRequests.Find(request => !request.Fulfilled())!;
        _player.Progression.UpgradeProgression.AddUpgradeLocally(wish.Reward.id!, 1);
        int gold = _player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold), received = wish.ReceivedAmount;
        Guilds.DonateToGiftRequest(wish.Id, null);
        Settle();
        Assert.Equal(received + 1, Guild.GetGiftingRequest(wish.Id)!.ReceivedAmount);
        Assert.True(_player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold) > gold);
        Pass(TimeSpan.FromMinutes(1));
        Assert.Contains(Chat, message => message.SourceUser?.UserId == wish.Recipient && message.Time.AddMinutes(2) > _now);
    }

    [Fact]
    public void QuestsAreDoneTogetherAndPaid()
    {
        Join();
        Assert.Equal(3, Guild.Quests.Count);
        int xp = Guild.Xp, credits = 0;
        HashSet<string?> helpers = [];
        for (int day = 0; day < 12; day++)
        {
            for (int i = 1; i <= 3; i++) _player.EndBattle(i, 3, true, _player.Progression.UnitProgression.GetUnlockedUnitIds().ToDictionary(hero => hero, _ => 10), _victory);
            Settle();
            var running = Quests.GetQuestModels().Where(quest => quest.Status() == QuestStatus.Running).Select(quest => quest.Id).ToList();
            foreach (var id in running) Quests.FetchQuestParticipants(id, (_, answer) => helpers.UnionWith(answer!.participants!.Select(member => member.playerId)));
            Pass(TimeSpan.FromDays(1));
            // What is shown is what everybody has done, whoever tells of it.
            var shown = Guild.Quests.Select(quest => (quest.id, quest.tasks[0].amount)).ToList();
            Guilds.RefreshGuildState(null);
            Settle();
            Assert.Equal(shown, Guild.Quests.Select(quest => (quest.id, quest.tasks[0].amount)));
            foreach (var quest in Quests.GetQuestModels().Where(quest => quest.Status() == QuestStatus.FinishedButNotClaimed).ToList())
            {
                Assert.NotNull(quest.GetParticipationPosition());
                credits += Quests.ClaimQuest(quest.Id)!.Rewards.Where(reward => reward.Reward!.Id == nameof(ResourceType.guildCredits)).Sum(reward => reward.Reward!.Amount);
                Assert.Null(Quests.ClaimQuest(quest.Id));
            }
            Settle();
            _player.Keep();
            if (day % 3 == 0) Start();
        }
        Assert.Contains(Me, helpers);
        Assert.True(helpers.Count > 5);
        Assert.True(credits > 0);
        Assert.Equal(credits, _player.Progression.resourceProgression.GetResourceAmount(ResourceType.guildCredits));
        Assert.True(Guild.Xp > xp);
    }

    /// <summary>A season of somebody who strikes every day.</summary>
    [Fact]
    public void BossesFallAndPayAndTheSeasonEnds()
    {
        Join();
        int bosses = 0, seasons = 0, struck = 0;
        HashSet<(int?, TierIndex, SetIndex)> sets = [];
        for (int day = 0; day < 9; day++)
        {
            Assert.NotEqual(GuildBossLogicState.InitialLoading, Boss.GetCurrentState());
            while (Boss.GetCurrentState() is GuildBossLogicState.BossRewardPending or GuildBossLogicState.SeasonRewardPending)
            {
                bool isSeason = Boss.GetCurrentState() == GuildBossLogicState.SeasonRewardPending;
                Assert.NotEmpty((isSeason ? Boss.ClaimSeasonReward() : Boss.ClaimBossReward())!.Rewards);
                if (isSeason) seasons++;
                else bosses++;
                Settle();
            }
            if (Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning)
            {
                var set = Boss.GetCurrentGuildBossSet()!;
                sets.Add((Boss.GetSeasonId(), set.tier, set.set));
                while (Boss.CanStartBattle() == CanStartBattle.Yes)
                {
                    struck++;
                    int before = Boss.GetCurrentBossEncounter()!.RemainingHP;
                    Strike(Math.Min(1000, before));
                    Assert.Equal(Math.Max(0, before - 1000), Boss.GetCurrentBossEncounter()!.RemainingHP);
                    if (before <= 1000) break;
                }
                Assert.InRange(Boss.DealBombDamage(Boss.GetCurrentGuildBossSet()!.set, new(1)), 1, 10_000);
                Settle();
                // What others have done is there after a restart, as is what the player did.
                int left = Boss.GetCurrentBossEncounter()!.RemainingHP;
                _player.Keep();
                Start();
                if (Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning) Assert.Equal(left, Boss.GetCurrentBossEncounter()!.RemainingHP);
            }
            Pass(TimeSpan.FromDays(1));
        }
        Assert.True(struck > 10);
        Assert.Equal(1, seasons);
        Assert.InRange(bosses, 2, sets.Count + 3);
        var table = Boss.RequestSeasonLeaderboardAsync(true);
        Settle();
        Assert.Equal(Guild.Id, table.Result.Data!.leaderboard!.top![table.Result.Data.leaderboard.guildPosition].guildDetails!.guildId);
        List<GuildBossPlayerContributionSummary>? deeds = null;
        Boss.GetGuildBossSetData(new(0), new(0), (found, _) => deeds = found);
        Settle();
        Assert.True(deeds!.Count > 5);

        void Strike(int damage)
        {
            IStartBattleResult? started = null;
            Boss.LoadBattle(new(0), result => started = result);
            var battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
            Boss.StartBattle(_player.Progression.UnitProgression.GetUnlockedUnitIds(), 0, battle, new(0), null);
            int left = Boss.GetCurrentBossEncounter()!.RemainingHP - damage;
            Assert.NotEmpty(Boss.CompleteLocation(new(battle, _victory, [], [], []), damage, left, left > 0 ? BattleOutcome.Fail : BattleOutcome.Win, 6, 0, true).Rewards);
            Settle();
        }
    }

    [Fact]
    public void GuildsOfOnesOwnFillUpAndAreRuled()
    {
        _player.Progression.resourceProgression.SetResourceLocally(ResourceType.gold, 5000);
        GuildStateUpdate details = new() { Name = "Iron Vale", Description = "Ours.", EmblemId = "emblem_2", MinLevelCriteria = 1, GuildJoinType = GuildJoinType.REQUEST_TO_JOIN };
        Assert.Equal(CanCreateOrEditGuild.Yes, Guilds.CreateGuild(details, Assert.Null));
        Settle();
        Assert.Equal((GuildMemberRole.Leader, 1), (Guilds.GetMyGuildMember()!.role, Guild.Members.Count));
        Pass(TimeSpan.FromDays(1));
        int afterOneDay = Guild.Members.Count;
        Assert.InRange(afterOneDay, 3, Guild.MaxMembersAmount - 1);
        _player.Keep();
        _now = _now.AddDays(7);
        Start();
        Assert.True(Guild.IsFull());

        string other = Guild.Members.Find(member => !member.IsMe)!.UserId, another = Guild.Members.FindLast(member => !member.IsMe)!.UserId;
        Guilds.SetGuildMemberRole(other, GuildMemberRole.Officer, Assert.Null);
        Guilds.KickMemberFromGuild(Guild.Id!, another, Assert.Null);
        Settle();
        Assert.Equal(GuildMemberRole.Officer, Guild.GetGuildMember(other)!.role);
        Assert.Null(Guild.GetGuildMember(another));
        details.Name = "Iron Hill";
        Guilds.EditGuild(details, Assert.Null);
        Settle();
        Start();
        Assert.Equal(("Iron Hill", GuildMemberRole.Officer), (Guild.Name, Guild.GetGuildMember(other)!.role));

        Assert.Equal(LeaveGuildResult.ErrorLeaderNotLastMember, Guilds.LeaveGuild(null));
        Guilds.SetGuildMemberRole(other, GuildMemberRole.Leader, Assert.Null);
        Settle();
        Assert.Equal(LeaveGuildResult.Ok, Guilds.LeaveGuild(Assert.Null));
        Settle();
        Assert.False(Guilds.IsInGuild());
        Start();
        Assert.False(Guilds.IsInGuild());
    }

    [Fact]
    public void GuildsAnswerWhoAsks()
    {
        var open = Find(guild => guild is { GuildJoinType: GuildJoinType.REQUEST_TO_JOIN } && !guild.IsFull());
        _player.Data.player.powerLevel = new(open.MinLevelCriteria);
        Guilds.RequestToJoinGuild(open.Id!, Assert.Null);
        Settle();
        Assert.False(Guilds.IsInGuild());
        Pass(TimeSpan.FromMinutes(10));
        Assert.Equal(open.Id, Guilds.GetCurrentGuildId());
        Assert.True(Guilds.HasGuildState());
    }
}
