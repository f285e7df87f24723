/*
 * Plays the life of a guild against the built-in server, without any screen. _now is the clock:
 * Pass moves it and lets the server's answers arrive, Settle only brings the answers, Start makes
 * a new player from the folder as a restart does, and GoOn joins these for a game that was closed
 * for a while. A request has its result only once Settle has run, unless a test reads it at once.
 * Boss, Guild, War and the like go through _player, so they follow a restart, while an object
 * taken from them before does not.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Guilds where there is no server.</summary>
[Trait("Seconds", "25")]
public sealed class GuildTests : IDisposable
{
    /// <summary>
    /// Holds what the player keeps and the server's localbackend.json, which some tests read or
    /// change between two starts.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-guild").FullName;
    /// <summary>
    /// Every restart within a test gets this same object, so changes a test makes to the rules or
    /// to other guilds outlast Start.
    /// </summary>
    private readonly GameContent _content = GameContent.Load(Folders.Content);
    /// <summary>
    /// 28 December 2026 at noon. Tests of wars and seasons count their days from here, so another
    /// start would move them into other phases.
    /// </summary>
    private DateTime _now = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);
    private LocalPlayer _player = null!;
    /// <summary>The game believed in more than there is.</summary>
    private readonly List<string> _differences = [];

    public GuildTests()
    {
        Seeds.Repeat(1);
        ContentTexts.Start(Folders.Content);
        // The requirements are lowered before Start, because the player that it creates is given
        // this content.
        _content.Config.globalValues.questsUnlockRequirements = new() { ["PowerLevel"] = 1 };
        _content.Config.globalValues.guildsUnlockRequirements = new() { ["PowerLevel"] = 1 };
        _content.Global.general.enableGuildWarAt = default;
        Start();
        // Guilds are for those who have come as far as this.
        _player.EndBattle(17, 3, false, [], _victory);
    }

    public void Dispose()
    {
        // The clock's shift is static. Left as it is, it would reach into tests that run later.
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    private static readonly string[] _enemies = [.. Enumerable.Repeat("skorrNpc1Warrior:5", 10)];

    /// <summary>Everybody on the other side is dead.</summary>
    private static readonly IBattleStatisticQuery _victory =
        Answers.Create<IBattleStatisticQuery>((question, _) => question == nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) ? _enemies.ToList() : null);

    private IGuildBossProgression Boss => _player.Progression.guildBossProgression;
    private IGuildQuestProgression Quests => _player.Progression.guildQuestProgression;
    private IGuildProgression Guilds => _player.Progression.guildProgression;
    /// <summary>
    /// Only to be used in a guild; without one there is no state to return.
    /// </summary>
    private GuildState Guild => Guilds.GetCurrentGuildState()!;
    private string Me => _player.Services.GetUserId();
    private IEnumerable<GuildChatMessage> Chat => _player.Data.guilds.GetAllChatMessages();

    /// <summary>Without <see cref="LocalPlayer.Keep"/> before, the game was killed.</summary>
    private void Start()
    {
        // What the built-in server has answered is kept at the end of each frame.
        _player?.Update();
        // The old player is dropped without Keep. Whatever a test has not kept itself is lost
        // here, which is how a killed game is played.
        _player = new(_content, _folder);
        // The clock is set before Progression is read, so nothing in it starts at the computer's
        // real time. The next line reads the property only for the effect of reading it.
        _player.Data.debug.SetTimeTravel(0, _now);
        _ = _player.Progression;
        // The warnings belong to this player's quests, so each start has to listen anew. All
        // starts write into one list.
        Quests.OnSyncWarning += _differences.Add;
        Guilds.LoadInitialGuildState();
        Settle();
    }

    /// <summary>
    /// Moves the clock and the player together; a test that changes _now alone has to call Start
    /// afterwards, or the player stays in the past.
    /// </summary>
    private void Pass(TimeSpan time)
    {
        _player.Data.debug.SetTimeTravel(0, _now += time);
        // The line tells what has happened since, and then the game asks about it.
        for (int i = 0; i < 3; i++) Settle();
    }

    /// <summary>
    /// Several updates, because one answer can lead to the next question; what is still under way
    /// is then finished.
    /// </summary>
    private void Settle()
    {
        for (int i = 0; i < 3; i++) _player.Services.Update();
        _player.Services.Settle();
    }

    /// <summary>
    /// The list arrives only in Settle, so found must not be read before it. Despite the ! at the
    /// end the result is null when no guild fits, and the search for open guilds ends its loop on
    /// that.
    /// </summary>
    private DisplayableGuild Find(Predicate<DisplayableGuild> isWanted)
    {
        List<DisplayableGuild>? found = null;
        Guilds.ListGuilds(null, showFull: true, random: false, null, guilds => found = guilds);
        Settle();
        return found!.Find(isWanted)!;
    }

    private void Join() => MadeUpPlayer.JoinGuild(_player);

    [Fact]
    public void WhoJoinsIsGreetedAndAnswered()
    {
        Join();
        Assert.True(Guilds.IsInGuild());
        Assert.Equal(GuildMemberRole.Member, Guilds.GetMyGuildMember()!.role);
        // A guild that the player finds is already led by somebody, and by one person only.
        Assert.Single(Guild.Members, member => member.role == GuildMemberRole.Leader);
        Assert.Equal(Guild.Members.Count, Guild.Members.Select(member => member.PlayerName).Distinct().Count());
        // They have talked before.
        Assert.True(Chat.Count(message => message.EventType == GuildEventType.Chat && message.Time < _now) > 5);
        Pass(TimeSpan.FromMinutes(2));
        // The clock stands two minutes after joining, and the message may be less than three
        // minutes old, so old talk cannot pass for a greeting.
        Assert.Contains(Chat, message => message.Time.AddMinutes(3) > _now && message is { EventType: GuildEventType.Chat, SourceUser.IsMe: false });
        // A text that still begins with its key was not translated before it was shown.
        Assert.DoesNotContain(Chat, message => message.Content?.StartsWith("GuildTalk/", StringComparison.Ordinal) == true);

        // Whoever gets no answer asks again, and says nothing twice by that.
        _player.Services.webSender.Line = line => Answers.Create<IServerTransport>((operation, sent) =>
        {
            // Only Send is doubled. The other call, which opens the socket, goes through as it is.
            if (operation != nameof(IServerTransport.Send)) return line.OpenSocket((string)sent[0]!, (IReadOnlyDictionary<string, string>)sent[1]!);
            // The first answer is taken and thrown away, as if it had been lost, and the same
            // request is sent again. The server sees it twice and must write the message down
            // once.
            line.Send((TransportRequest)sent[0]!).TakeAnswer();
            return line.Send((TransportRequest)sent[0]!);
        });
        Assert.True(Guilds.SendGuildChatMessage("Hello!", null));
        Settle();
        // The doubling ends here, before others answer, so that it touches only the player's own
        // message.
        _player.Services.webSender.Line = null;
        var own = Assert.Single(Chat, message => message.SourceUser?.IsMe == true && message.EventType == GuildEventType.Chat);
        Assert.Equal("Hello!", own.Content);
        Pass(TimeSpan.FromMinutes(1));
        // A later EventId proves that somebody spoke after the player and not before.
        Assert.Contains(Chat, message => message.EventId > own.EventId && message is { EventType: GuildEventType.Chat, SourceUser.IsMe: false });

        // The same people and the same talk after a restart.
        var (members, talk) = (Guild.Members.Select(member => member.UserId).ToList(), Chat.Select(message => (message.EventId, message.Content)).ToList());
        // Here the game is closed in an orderly way, so members and talk have to be equal to the
        // last entry, in the same order.
        _player.Keep();
        Start();
        Assert.Equal(members, Guild.Members.Select(member => member.UserId));
        Assert.Equal(talk, Chat.Select(message => (message.EventId, message.Content)));

        // All that the field takes arrives; nobody reads more than that.
        foreach (int letters in (int[])[1000, 3000])
        {
            Guilds.SendGuildChatMessage(new('a', letters), null);
            Settle();
            // 1000 letters arrive whole and 3000 are cut to 1000. The newest own message is looked
            // at, since the earlier ones are still in the chat.
            Assert.Equal(1000, Chat.Where(message => message.SourceUser?.IsMe == true).MaxBy(message => message.EventId)!.Content!.Length);
        }
    }

    [Fact]
    public void NobodyElseComesInTheMomentOfJoining()
    {
        Join();
        for (int i = 0; i < 8; i++)
        {
            // Assert.Null is itself the callback: it gets the error, and a refusal fails the test
            // as soon as it is answered.
            Assert.Equal(LeaveGuildResult.Ok, Guilds.LeaveGuild(Assert.Null));
            Settle();
            int place = 0;
            // place goes up only for guilds that pass the conditions before it, so round i takes
            // the i-th open guild, counted from 0, and each round tries another.
            var guild = Find(guild => guild is { GuildJoinType: GuildJoinType.AUTO_ACCEPT, MinLevelCriteria: 1 } && !guild.IsFull() && place++ == i);
            if (guild == null) break;
            Guilds.JoinGuild(guild.Id!, Assert.Null);
            Settle();
            // The list told the number before joining. Exactly one more means that nobody slipped
            // in together with the player.
            Assert.Equal((guild.Name, guild.MembersAmount + 1), (Guild.Name, Guild.Members.Count));
        }
    }

    /// <summary>Nobody makes others more than he is himself.</summary>
    [Fact]
    public void LeadersSayWhoHelpsThem()
    {
        MadeUpPlayer.JoinGuild(_player, role: GuildMemberRole.CoLeader);
        string leader = Guild.Members.Find(member => member.role == GuildMemberRole.Leader)!.UserId, other = Guild.Members.Find(member => member is { role: GuildMemberRole.Member, IsMe: false })!.UserId;
        // Refused on the spot, without asking the server, because the leader stands above a
        // co-leader.
        Assert.False(Guilds.SetGuildMemberRole(leader, GuildMemberRole.Member, null));
        foreach (var (role, isAllowed) in (ValueTuple<GuildMemberRole, bool>[])[(GuildMemberRole.Leader, false), (GuildMemberRole.Officer, true), (GuildMemberRole.Member, true)])
        {
            // Stays null if no answer comes, which then equals neither true nor false below.
            bool? isDone = null;
            Guilds.SetGuildMemberRole(other, role, error => isDone = error == null);
            Settle();
            // The state is fetched anew, so that the server's view is checked and not what the
            // game has assumed.
            Guilds.RefreshGuildState(null);
            Settle();
            // The three parts are the answer, the other's role and the player's own. A refused
            // Leader leaves the other a Member, and the player remains CoLeader in each round.
            Assert.Equal((isAllowed, isAllowed ? role : GuildMemberRole.Member, GuildMemberRole.CoLeader), (isDone, Guild.GetGuildMember(other)!.role, Guilds.GetMyGuildMember()!.role));
        }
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
        // Checked before Settle: the game itself must not refuse the wish. The callback leaves
        // null where there is no error.
        Assert.Null(refused);
        Settle();
        _player.Keep();
        // Both are read before anybody gives, as the starting point for all sums below.
        int before = _player.Progression.UpgradeProgression.GetAmount(Upgrade), wanted = Guild.GiftingRequests.Find(request => request.Recipient == Me)!.Reward.amount;
        for (int hour = 0; hour < 6; hour++)
        {
            Pass(TimeSpan.FromMinutes(59));
            // A killed game skips this, so its next start finds an older save while the server
            // already knows of later gifts.
            if (!isKilled) _player.Keep();
            // Restarts come in hours 0, 2 and 4; the hours between show the same sum in a game
            // that runs on.
            if (hour % 2 == 0) Start();
            // The rule that must hold after each hour: the player owns what was there before plus
            // what the wish has received. With 3 before and 2 received it is 5, restarted or not.
            Assert.Equal(before + Guild.GiftingRequests.Find(request => request.Recipient == Me)!.ReceivedAmount, _player.Progression.UpgradeProgression.GetAmount(Upgrade));
        }
        Assert.Equal(before + wanted, _player.Progression.UpgradeProgression.GetAmount(Upgrade));
        // A day later the wish itself has run out, and that must neither take the gifts back nor
        // bring them again.
        Pass(TimeSpan.FromDays(1));
        Assert.DoesNotContain(Guild.GiftingRequests, request => request.Recipient == Me);
        Assert.Equal(before + wanted, _player.Progression.UpgradeProgression.GetAmount(Upgrade));

        // Whoever comes back when the wish is over still hears who has granted it.
        Guilds.CreateGiftRequest(RewardType.Upgrade, Upgrade, _ => { });
        Settle();
        _player.Keep();
        // The nine hours pass while the game is closed: the clock moves without Pass, and Start
        // then begins at the later time.
        _now += TimeSpan.FromHours(9);
        Start();
        Pass(TimeSpan.FromMinutes(2));
        Assert.DoesNotContain(Guild.GiftingRequests, request => request.Recipient == Me);
        Assert.Equal(wanted, Guilds.GetNewGuildDonationsToMe()?.Donors.Values.Sum());
        // Also after the next one.
        Guilds.CreateGiftRequest(RewardType.Upgrade, "upgDmgC001", error => refused = error);
        Settle();
        Assert.Null(refused);
        Assert.Contains(Guild.GiftingRequests, request => request.Recipient == Me);
        // The new wish must not wipe out the news of the old one, so upgrade and sum are still
        // those of the first.
        Assert.Equal((Upgrade, wanted), (Guilds.GetNewGuildDonationsToMe()?.Upgrade?.Id, Guilds.GetNewGuildDonationsToMe()?.Donors.Values.Sum()));
    }

    /// <summary>The game may end right after it has written what the player has.</summary>
    [Fact]
    public void WhatWasDoneForQuestsInTheLastMomentCounts()
    {
        Join();
        // A task that is already full could take no more, so one with room is looked for.
        var shared = Guild.Quests.Find(quest => quest.tasks[0].amount < quest.tasks[0].target)!;
        // Counts the deed in the game and marks it as not yet told to the server, which has to
        // learn of it later.
        shared.tasks[0].AddAmount(1, updateBackendUnclaimedAmount: true);
        int done = shared.tasks[0].amount;
        // The server hears of it with whatever is done next.
        ((WavesProgression)_player.Progression.WavesProgression).HandleOnClaimPendingLevelUp(1);
        // The deed is saved with the player and the game closes before any Settle, so the server
        // may hear of it only after the restart.
        _player.Keep();
        Start();
        Guilds.RefreshGuildState(null);
        Settle();
        Assert.Equal(done, Guild.Quests.Find(quest => quest.id == shared.id)!.tasks[0].amount);
        // A deed that was told twice or not at all would show up here as a difference between game
        // and server.
        Assert.Empty(_differences);
    }

    /// <summary>From the first gift on that it had not saved, the game is told everything a second time.</summary>
    [Fact]
    public void WhatOthersDoForQuestsCountsOnceThoughTheGameWasKilled()
    {
        Join();
        Guilds.CreateGiftRequest(RewardType.Upgrade, "upgHpC001", _ => { });
        Settle();
        // The only save in this test. Each start below goes back to it, so in the fifth round 75
        // minutes of other members' deeds are told again.
        _player.Keep();
        for (int i = 0; i < 5; i++)
        {
            Pass(TimeSpan.FromMinutes(15));
            // Refreshed once before the game is killed and once after: in both states game and
            // server must agree.
            Refresh();
            Start();
            Refresh();
            Assert.Empty(_differences);
        }

        void Refresh()
        {
            Guilds.RefreshGuildState(null);
            Settle();
        }
    }

    /// <summary>Also on the first day, whose goods lay there before the player had a guild. But what was bought does not come back with new ones.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheGuildsLevelSaysHowMuchItsMerchantHas(bool hasBought)
    {
        const string Merchant = "guildShop";
        // Fills the shop before there is a guild, so that its first goods are counted without any
        // guild level.
        _player.Progression.productsProgression.ForceUpdateMerchantProducts(Merchant);
        Settle();
        int before = _player.Data.products.GetMerchantProducts(Merchant)!.products!.Count;
        if (hasBought)
        {
            var product = (MerchantShopProduct)_player.Progression.productsProgression.GetVisibleProductsInDisplayLocation("guildMerchant")[0];
            // Sets the purse to exactly the price, so the purchase needs nothing else and leaves
            // no change.
            _player.Progression.resourceProgression.SetResourceLocally(product.costType, (int)product.costAmount);
            Assert.NotNull(_player.Progression.productsProgression.PurchaseMerchantProduct(product.productId, Merchant, out _));
            Settle();
        }
        Join();
        var old = Goods();
        var shown = old;
        // Every call to this listener runs the function, whichever method it is; what the shop
        // holds at that moment is noted.
        _player.Progression.productsProgression.AddMerchantStateChangesListener(Answers.Create<IMerchantRefreshStateListener>((_, _) =>
        {
            shown = Goods();
            return null;
        }));
        _player.Progression.productsProgression.ForceUpdateMerchantProducts(Merchant);
        Settle();
        // An open shop hears of it, and what it still showed is nothing else now.
        Assert.Equal(Goods(), shown);
        // Goods that are gone are let pass by the default value. Those still there must have the
        // same reward and chest under the same id, or a shown offer would turn into another.
        Assert.All(old, it => Assert.Equal(it.Value, Goods().GetValueOrDefault(it.Key, it.Value)));
        int allowed = Guilds.GetLastGuildImprovementValues(Guild.Level, GuildImprovementType.guildShopDailyDealSlots).Value1;
        // If the level allowed just as many as before, the last check could not tell whether
        // anything had happened.
        Assert.NotEqual(before, allowed);
        // Without a purchase the shop goes to the number that the level allows. After one it stays
        // at the old count until its next goods come.
        Assert.Equal(hasBought ? before : allowed, _player.Data.products.GetMerchantProducts(Merchant)!.products!.Count);

        Dictionary<MerchantProductId, string> Goods() =>
            _player.Data.products.GetMerchantProducts(Merchant)!.products!.ToDictionary(product => product.id, product => $"{product.reward} {product.chestId}");
    }

    [Fact]
    public void WhatOneBuysForTheGuildBringsSomethingToAll()
    {
        Join();
        for (int day = 0; day < 10; day++) Pass(TimeSpan.FromDays(1));
        var shared = GetShared();
        Assert.InRange(shared.Count, 1, 10);
        // So far only others have bought, and whoever did must be a member whom the player can
        // see.
        Assert.All(shared, item => Assert.Contains(Guild.Members, member => member.UserId == item.ownerId && member.UserId != Me));
        // Waiting and owned credits are both read before claiming, so that exactly the announced
        // sum can be checked afterwards.
        int waiting = Guilds.GetClaimableCommunityRewardResourceAmount(ResourceType.guildCredits), before = GetCoins();
        Assert.True(waiting > 0);
        Guilds.ClaimGuildInboxItems();
        Assert.Equal(before + waiting, GetCoins());

        // The favour is returned, and nothing comes twice.
        var offer = Assert.IsType<OfferProduct>(Assert.Single(_player.Progression.productsProgression.GetVisibleProductsInDisplayLocation("guildOffers")));
        // Enough gems for any price up to 1000, also above what the purse would normally hold.
        _player.Progression.resourceProgression.AddResourceLocally(ResourceType.gems, 1000, ignoreResourceCap: true);
        Assert.NotNull(_player.Progression.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false));
        Pass(TimeSpan.FromSeconds(1));
        // The player's own purchase is shared with the player too, once and not yet taken.
        Assert.Single(GetShared(), item => item.ownerId == Me && !item.claimed);
        _player.Keep();
        Start();
        Pass(TimeSpan.FromSeconds(1));
        // The older items are still listed although they were claimed; the restart adds nothing
        // beside the one new item.
        Assert.Equal(shared.Count + 1, GetShared().Count);

        // What was not taken waits in the next guild, and calls nobody who has none.
        Assert.Equal(ImprovementState.Green(1), _player.Progression.ImprovementCalculator.GetForUnclaimedGuildOfferRewards());
        Assert.Equal(LeaveGuildResult.Ok, Guilds.LeaveGuild(Assert.Null));
        Settle();
        // Without a guild the same unclaimed item must give no sign, though it is kept.
        Assert.Equal(default, _player.Progression.ImprovementCalculator.GetForUnclaimedGuildOfferRewards());
        MadeUpPlayer.JoinGuild(_player, "saltandash");
        // Only the player's own item was left, so the new guild hands out exactly one.
        Assert.Single(Guilds.ClaimGuildInboxItems());

        // Nobody hears of what was bought, or taken, long ago.
        Pass(TimeSpan.FromDays(30));
        _player.Progression.InboxProgression.FetchNewState();
        Settle();
        Assert.NotEmpty(GetShared());
        // After 30 days nothing older than 14 may be listed, and nothing from the future. That the
        // list is not empty is checked first, because an empty one would pass here.
        Assert.All(GetShared(), item => Assert.InRange(TimeManager.ServerTimeUtc() - item.GetDateTime(), TimeSpan.Zero, TimeSpan.FromDays(14)));

        List<IGuildRewardInboxItem> GetShared() => [.. _player.Progression.InboxProgression.GetInboxItems().OfType<IGuildRewardInboxItem>()];
        int GetCoins() => _player.Progression.resourceProgression.GetResourceAmount(ResourceType.guildCredits);
    }

    [Fact]
    public void WhoGivesIsThanked()
    {
        Join();
        // What others give is seen without asking.
        for (int i = 0; i < 12; i++)
        {
            Pass(TimeSpan.FromMinutes(30));
            // Noted before the refresh: what the server has told by itself must already equal what
            // it answers when asked.
            var shown = Guild.GiftingRequests.Select(request => (request.Id, request.ReceivedAmount)).ToList();
            Guilds.RefreshGuildState(null);
            Settle();
            Assert.Equal(shown, Guild.GiftingRequests.Select(request => (request.Id, request.ReceivedAmount)));
        }
        while (!Guild.GiftingRequests.Exists(request => !request.Fulfilled())) Pass(TimeSpan.FromMinutes(20));
        var wish = Guild.GiftingRequests.Find(request => !request.Fulfilled())!;
        // The player may not own what is wished for, so one is put in the bag to be given away.
        _player.Progression.UpgradeProgression.AddUpgradeLocally(wish.Reward.id!, 1);
        int gold = _player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold), received = wish.ReceivedAmount;
        Guilds.DonateToGiftRequest(wish.Id, null);
        Settle();
        // The wish is looked up again by its id, since the refreshed state may hold another
        // object.
        Assert.Equal(received + 1, Guild.GetGiftingRequest(wish.Id)!.ReceivedAmount);
        Assert.True(_player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold) > gold);
        Pass(TimeSpan.FromMinutes(1));
        Assert.Contains(Chat, message => message.SourceUser?.UserId == wish.Recipient && message.Time.AddMinutes(2) > _now);

        // What is too much comes back.
        _player.Progression.UpgradeProgression.AddUpgradeLocally(wish.Reward.id!, wish.Reward.amount + 1);
        // Fills the wish exactly. For 5 wanted and 2 received this gives three times, and the Give
        // further below is the one too many.
        for (int left = wish.Reward.amount - Guild.GetGiftingRequest(wish.Id)!.ReceivedAmount; left > 0; left--) Give();
        int kept = _player.Progression.UpgradeProgression.GetAmount(wish.Reward.id!);
        // What was done for the guild's quests until then still counts.
        var shared = Guild.Quests.Find(quest => quest.tasks[0].amount < quest.tasks[0].target)!;
        // This deed is still untold when the refused gift is sent. It must not be lost together
        // with the refusal.
        shared.tasks[0].AddAmount(1, updateBackendUnclaimedAmount: true);
        int done = shared.tasks[0].amount;
        Give();
        // The gift left the bag when it was sent, so an equal number means that it came back.
        Assert.Equal(kept, _player.Progression.UpgradeProgression.GetAmount(wish.Reward.id!));
        Guilds.RefreshGuildState(null);
        Settle();
        // At least as many, not exactly, since others may have added to the same task.
        Assert.True(Guild.Quests.Find(quest => quest.id == shared.id)!.tasks[0].amount >= done);

        void Give()
        {
            Guilds.DonateToGiftRequest(wish.Id, null);
            Settle();
        }
    }

    [Fact]
    public void QuestsAreDoneTogetherAndPaid()
    {
        // Bosses would bring the guild some experience, too.
        foreach (var set in _content.Global.guildBoss.guildBossSeasonDataConfigsGDTO!.Values.SelectMany(season => season.tiers!).SelectMany(tier => tier.sets!)) set.guildXp = 0;
        Join();
        Assert.Equal(3, Guild.Quests.Count);
        // Credits are summed up by the test itself and compared with the purse at the end.
        int xp = Guild.Xp, credits = 0;
        HashSet<string?> helpers = [];
        for (int day = 0; day < 18; day++)
        {
            // The battles give the guild's tasks something to count; Settle then brings the deeds
            // to the server before anybody asks for them.
            for (int i = 1; i <= 3; i++) _player.EndBattle(i, 3, true, _player.Progression.UnitProgression.GetUnlockedUnitIds().ToDictionary(hero => hero, _ => 10), _victory);
            Settle();
            // Made a list first, because the answers can change the quests while they are gone
            // through.
            var running = Quests.GetQuestModels().Where(quest => quest.Status() == QuestStatus.Running).Select(quest => quest.Id).ToList();
            // The answers arrive during the Pass that follows, and only then is helpers filled.
            foreach (var id in running) Quests.FetchQuestParticipants(id, (_, answer) => helpers.UnionWith(answer!.participants!.Select(member => member.playerId)));
            Pass(TimeSpan.FromDays(1));
            // What is shown is what everybody has done, whoever tells of it.
            var shown = Guild.Quests.Select(quest => (quest.id, quest.tasks[0].amount)).ToList();
            Guilds.RefreshGuildState(null);
            Settle();
            Assert.Equal(shown, Guild.Quests.Select(quest => (quest.id, quest.tasks[0].amount)));
            foreach (var quest in Quests.GetQuestModels().Where(quest => quest.Status() == QuestStatus.FinishedButNotClaimed).ToList())
            {
                List<QuestParticipantDto> all = [];
                Quests.FetchQuestParticipants(quest.Id, (_, answer) => all = answer!.participants!);
                Settle();
                // Behind all who have done more. With several tasks it is the shares that count.
                if (quest.Tasks().Count == 1) Assert.Equal(all.Count(member => GetDone(member) > all.Where(own => own.playerId == Me).Sum(GetDone)), quest.GetParticipationPosition());
                // The place is the index of the first member with the same share, so equals share
                // one place: with shares of 0.4, 0.3 and 0.3 the last two are both at index 1.
                Assert.Equal(all.FindIndex(member => GetShare(quest, member) == GetShare(quest, all.Find(own => own.playerId == Me)!)), quest.GetParticipationPosition());
                credits += Quests.ClaimQuest(quest.Id)!.Rewards.Where(reward => reward.Reward!.Id == nameof(ResourceType.guildCredits)).Sum(reward => reward.Reward!.Amount);
                // A second claim must bring nothing, or credits and purse would drift apart.
                Assert.Null(Quests.ClaimQuest(quest.Id));
            }
            Settle();
            _player.Keep();
            // A restart on every third day, beginning with the first, shows that quests and claims
            // outlast it. Keep comes just before, so nothing may be lost.
            if (day % 3 == 0) Start();
        }
        Assert.Contains(Me, helpers);
        Assert.True(helpers.Count > 5);
        Assert.True(credits > 0);
        Assert.Equal(credits, _player.Progression.resourceProgression.GetResourceAmount(ResourceType.guildCredits));
        Assert.True(Guild.Xp > xp);

        static int GetDone(QuestParticipantDto member) => member.taskProgress!.Sum(task => task.amount);
        static float GetShare(IGuildQuestModel quest, QuestParticipantDto member) => GuildMissionInfoPopup.CalculateParticipation(quest.Tasks(), member.taskProgress);
    }

    /// <summary>A season of somebody who strikes every day.</summary>
    [Fact]
    public void BossesFallAndPayAndTheSeasonEnds()
    {
        Join();
        int bosses = 0, seasons = 0, struck = 0;
        // The season belongs to the key, as the same tier and set come again in another one.
        HashSet<(int?, TierIndex, SetIndex)> sets = [];
        for (int day = 0; day < 9; day++)
        {
            // Start and Pass have already settled, so the first loading must be over by now.
            Assert.NotEqual(GuildBossLogicState.InitialLoading, Boss.GetCurrentState());
            // Rewards block the next battle, and several can wait one behind the other, so they
            // are taken until none is left.
            while (Boss.GetCurrentState() is GuildBossLogicState.BossRewardPending or GuildBossLogicState.SeasonRewardPending)
            {
                bool isSeason = Boss.GetCurrentState() == GuildBossLogicState.SeasonRewardPending;
                Assert.Equal(Guild.EmblemId, isSeason ? Boss.GetSeasonEndReward()!.bannerId : Boss.GetPendingBossReward()!.bannerId);
                Assert.NotEmpty((isSeason ? Boss.ClaimSeasonReward() : Boss.ClaimBossReward())!.Rewards);
                if (isSeason) seasons++;
                else bosses++;
                Settle();
            }
            if (Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning)
            {
                var set = Boss.GetCurrentGuildBossSet()!;
                sets.Add((Boss.GetSeasonId(), set.tier, set.set));
                // Strikes go on for as long as the game allows another battle, so a day can bring
                // several.
                while (Boss.CanStartBattle() == CanStartBattle.Yes)
                {
                    struck++;
                    int before = Boss.GetCurrentBossEncounter()!.RemainingHP;
                    Strike(1000);
                    // Health stops at 0: a boss with 600 left that takes 1000 has 0 and not -400.
                    Assert.Equal(Math.Max(0, before - 1000), Boss.GetCurrentBossEncounter()!.RemainingHP);
                    // The same holds for what the server writes into its file, for all encounters
                    // of the season.
                    Assert.All(Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(Path.Combine(_folder, "localbackend.json"))).SelectTokens("boss.encounters[*].enemyHpLeft"),
                        left => Assert.InRange((int)left, 0, int.MaxValue));
                    // The boss has fallen. Its reward comes first on the next day, before anybody
                    // fights again.
                    if (before <= 1000) break;
                }
                Assert.InRange(Boss.DealBombDamage(Boss.GetCurrentGuildBossSet()!.set, new(1)), 1, 10_000);
                Settle();
                // What others have done is there after a restart, as is what the player did.
                int left = Boss.GetCurrentBossEncounter()!.RemainingHP;
                _player.Keep();
                Start();
                // Others may have brought the boss down, and then a reward waits and there is
                // nothing to compare.
                if (Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning) Assert.Equal(left, Boss.GetCurrentBossEncounter()!.RemainingHP);
            }
            Pass(TimeSpan.FromDays(1));
        }
        Assert.True(struck > 10);
        // Nine days hold exactly one change of season, so its chest must have come once.
        Assert.Equal(1, seasons);
        Assert.InRange(bosses, 2, sets.Count + 3);
        // The task is finished only by Settle, so its Result is read after that.
        var table = Boss.RequestSeasonLeaderboardAsync(true);
        Settle();
        // The position is an index into the table, and the entry found there must be the player's
        // guild.
        Assert.Equal(Guild.Id, table.Result.Data!.leaderboard!.top![table.Result.Data.leaderboard.guildPosition].guildDetails!.guildId);
        Guilds.ViewGuild(Guild.Id!, null, null);
        Settle();
        Assert.Equal(table.Result.Data.leaderboard.guildPosition, Guild.Rank);
        List<GuildBossPlayerContributionSummary>? deeds = null;
        Boss.GetGuildBossSetData(new(0), new(0), (found, _) => deeds = found);
        Settle();
        Assert.True(deeds!.Count > 5);

        // The results come when it was said, and stay until the next season begins.
        PassUntil(Boss.GetSeasonEndTimestamp());
        Assert.Equal(GuildBossLogicState.SeasonEnding, Boss.GetCurrentState());
        // Kept for later: the result has to name this season and this place even after the next
        // season has been numbered.
        var (season, place) = (Boss.GetSeasonId(), GetPlace().Place);
        var lastDeedAt = GetLastDeed();
        // The battle starts before the season's result and ends after it, because the clock moves
        // while it is fought.
        Strike(1000, () => PassUntil(Boss.GetSeasonToggleTimestamp()));
        // What comes after them counts for neither season, but who struck lately still has a share in the next bosses.
        Assert.Equal(lastDeedAt, GetLastDeed());
        Assert.Equal(place, Boss.GetSeasonEndReward()!.finalPosition);
        Boss.ClaimSeasonReward();
        Settle();
        // After the claim the season's number is already the next, while the table still shows the
        // last one with its place.
        Assert.Equal((GuildBossLogicState.NextSeasonDidNotStartYet, season + 1, (season, place)), (Boss.GetCurrentState(), Boss.GetSeasonId(), GetPlace()));
        PassUntil(Boss.GetTimestampOfNextSeasonStart());
        Assert.Equal((GuildBossLogicState.SeasonRunning, season + 1), (Boss.GetCurrentState(), GetPlace().Season));
        // A season without a deed brings no chest, whatever was done before.
        PassUntil(Boss.GetSeasonToggleTimestamp());
        Assert.Null(Boss.GetSeasonEndReward());

        // Read from the server's file, because the game does not show this time.
        long GetLastDeed() => (long)Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(Path.Combine(_folder, "localbackend.json"))).SelectToken("boss.lastDeedAt")!;

        void PassUntil(Timestamp<Milliseconds, Server>? time)
        {
            // Passes the time that is left and one minute more: at 9:30, for a change at 10:00,
            // these are 31 minutes.
            Pass(time!.Value.ToDateTime().AddMinutes(1) - _now);
            // Writes the server's file, which GetLastDeed reads.
            _player.Update();
            // A boss's reward would hide the season's state, so those that others have earned are
            // taken first.
            while (Boss.GetCurrentState() == GuildBossLogicState.BossRewardPending)
            {
                Boss.ClaimBossReward();
                Settle();
            }
        }

        (int? Season, int Place) GetPlace()
        {
            var answer = Boss.RequestSeasonLeaderboardAsync(true);
            Settle();
            return (answer.Result.Data!.leaderboard!.season, answer.Result.Data.leaderboard.guildPosition);
        }
    }

    /// <param name="meanwhile">Happens during the battle.</param>
    private void Strike(int damage, Action? meanwhile = null)
    {
        IStartBattleResult? started = null;
        // The result is there without Settle, since the battle is made up in the game itself.
        Boss.LoadBattle(new(0), result => started = result);
        var battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
        Boss.StartBattle(_player.Progression.UnitProgression.GetUnlockedUnitIds(), 0, battle, new(0), null);
        // May fall below zero and is handed on like that: 600 health and 1000 damage give -400,
        // which counts as a win since it is not above 0. Whoever takes the number has to limit it.
        int left = Boss.GetCurrentBossEncounter()!.RemainingHP - damage;
        // Runs between start and end of the battle, so a test can let the season change under it.
        meanwhile?.Invoke();
        Assert.NotEmpty(Boss.CompleteLocation(new(battle, _victory, [], [], []), damage, left, left > 0 ? BattleOutcome.Fail : BattleOutcome.Win, 6, 0, true).Rewards);
        Settle();
    }

    /// <summary>Also the first of the season, and of those that came again the last time.</summary>
    [Fact]
    public void WhoBroughtABossDownIsRemembered()
    {
        Join();
        List<(TierIndex, SetIndex)> fallen = [];
        // Twelve bosses are more than there are different ones in reach, so some come again; a
        // check below makes sure of that.
        while (fallen.Count < 12)
        {
            if (Boss.GetCurrentState() == GuildBossLogicState.BossRewardPending) Boss.ClaimBossReward();
            Settle();
            if (Boss.CanStartBattle() != CanStartBattle.Yes)
            {
                // No battle is possible now, mostly for want of tokens, so two hours pass and the
                // loop looks again.
                Pass(TimeSpan.FromHours(2));
                continue;
            }
            var set = Boss.GetCurrentGuildBossSet()!;
            // Exactly as much damage as the boss has health, so each strike brings one down and
            // the player is the one who did it.
            Strike(Boss.GetCurrentBossEncounter()!.RemainingHP);
            fallen.Add((set.tier, set.set));
        }
        Assert.True(fallen.Distinct().Count() < fallen.Count);
        var current = Boss.GetCurrentGuildBossSet()!;
        // The current boss is left out: its fight has begun anew and holds no deed of the player
        // yet.
        foreach (var (tier, set) in fallen.Distinct().Except([(current.tier, current.set)]))
        {
            List<GuildBossPlayerContributionSummary>? deeds = null;
            Boss.GetGuildBossSetData(tier, set, (found, _) => deeds = found);
            Settle();
            // The player must appear with damage above 0, also where the same boss has fallen more
            // than once.
            Assert.Contains(deeds!, it => it.Player.me && it.BossDamage > 0);
        }
    }

    [Fact]
    public void WhoDoesNothingAgainstBossesGetsNothing()
    {
        Join();
        HashSet<(TierIndex, SetIndex)> sets = [];
        for (int day = 0; day < 8; day++)
        {
            Pass(TimeSpan.FromDays(1));
            // While no boss is up there is no set, and such a day adds nothing.
            if (Boss.GetCurrentGuildBossSet() is { } set) sets.Add((set.tier, set.set));
            Assert.False(Boss.GetCurrentState() is GuildBossLogicState.BossRewardPending or GuildBossLogicState.SeasonRewardPending);
        }
        // Others have brought some down.
        Assert.True(sets.Count > 2);
    }

    /// <summary>From a Friday three weeks ahead back to a day of preparation, or of war.</summary>
    [Theory, InlineData(24), InlineData(21)]
    public void AWarFromAClockThatRanAheadMakesRoomForTodays(int daysBack)
    {
        Join();
        // Goes 25 days ahead to Friday, 22 January, and then back: by 24 days to Tuesday, 29
        // December, or by 21 to Friday, 1 January.
        foreach (int days in (int[])[25, -daysBack])
        {
            _player.Keep();
            GoOn(TimeSpan.FromDays(days));
            var phases = _player.Progression.LiveEventsProgression.GetAllLiveEventsWithModuleOfType<GuildWarsEventSharedModuleData>();
            Assert.Contains(phases, phase => phase.activeTimeSlot.InSlot(_now));
            // A war that is still to come would be left over from the later clock and would stand
            // in the way of today's.
            Assert.DoesNotContain(phases, phase => phase.activeTimeSlot.start > _now);
        }
    }

    /// <summary>Six days of a week, and what they bring.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WarsArePreparedFoughtAndPaid(bool isKilled)
    {
        Join();
        Pass(TimeSpan.FromMinutes(2));
        Assert.True(Preparation.IsPreparationPhaseActive());
        Assert.True(_player.Progression.FeatureUnlocker.CanAccessGuildWar());
        var own = Preparation.GetTeamData(FrontLineAffiliation.Friendly)!;
        // A zone whose second part is free, so that the claim cannot fail for want of room.
        var free = own.defendingFrontline.GetAllWarZones().First(zone => !zone.zonePart2!.IsOccupied());
        ClaimWarZoneResult? taken = null;
        Preparation.ClaimWarZone(free.zoneId!, 1, result => taken = result);
        Settle();
        Assert.Equal(ClaimWarZoneResult.Success, taken);
        var hero = _player.Progression.UnitProgression.GetUnlockedUnits()[0];
        // One line-up with a single hero. The same hero is looked for in the zone once the war has
        // begun.
        Preparation.SetDefensiveLineUps([[Preparation.GetGuildWarUnit(hero, isNpc: false, free.zoneId)]], []);
        // Counted after the player's own claim, so more places later can only come from others.
        int places = Count(own);
        _player.Keep();
        GoOn(TimeSpan.FromDays(2));
        Assert.True(Count(Preparation.GetTeamData(FrontLineAffiliation.Friendly)!) > places);

        // Two days of preparation and 13 hours more lead into the early hours of 31 December, when
        // the war runs.
        GoOn(TimeSpan.FromHours(13));
        Assert.True(War.IsGuildWarActive());
        // Enemies are told with their level, and none is better than their place allows.
        Assert.All(War.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones(), zone => Assert.All(zone.GetParts().SelectMany(part => part.warZoneSlots!.Index()), slot => Assert.All(
            slot.Item.GetLineUpModels(_player.Progression.UnitProgression, out _), enemy => Assert.True(
                enemy.UnitModel.GetLevel() > 0 && (enemy.IsNpc || enemy.UnitModel.GetRarity()!.Value.ToRarity() <= War.GetZoneConfig(zone.warZoneType!.Value)!.GetRarityCap(slot.Index))))));
        Assert.Equal(free.zoneId, War.GetMyWarZone()!.Value.WarZone.zoneId);
        Assert.Contains(hero.Id, War.GetMyWarZone()!.Value.WarZone.zonePart2!.warZoneSlots![0].defendingUnits!.Select(unit => unit.unitInfo.id));
        // Other guilds are as near as the enemy was by now.
        string?[] fighters = [.. new[] { FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy }.SelectMany(side => War.GetTeamData(side)!.guildWarGuildData!.members!).Select(member => member.userId)];
        // Kept so that the real levels can be put back after the war.
        var levels = _content.Server.guilds.ConvertAll(other => other.level);
        // Turns the order of levels round: 12 becomes 28 and 28 becomes 12. A server that chose
        // the enemy by level again would now find another guild.
        foreach (var other in _content.Server.guilds) other.level = 40 - other.level;
        for (int day = 0; day < 2; day++)
        {
            Attack();
            _player.Keep();
            var scores = Scores();
            GoOn(TimeSpan.FromDays(1));
            // A day passes with the game closed, and both sides must have fought in it.
            Assert.True(Scores().Own > scores.Own && Scores().Enemy > scores.Enemy);
            // Nobody is hurt twice: what is shown is what a new look at it shows.
            scores = Scores();
            // If killed, the player's save is older than the war, and the server's deeds reach it
            // a second time.
            if (!isKilled) _player.Keep();
            // A restart in which no time passes, so any change in the scores could only come from
            // counting something twice.
            GoOn(TimeSpan.Zero, TimeSpan.Zero);
            Assert.Equal(scores, Scores());
        }
        Assert.True(War.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones().Count(zone => zone.revealed) > 3);
        GuildWarStatus? status = null;
        War.FetchGuildWarStatus(found => status = found);
        Settle();
        Assert.Equal(Guild.Members.Count, status!.Members.Count);
        var battles = FetchLog().OfType<BattleFinishedGuildWarActivityLogEntryDto>().ToList();
        Assert.True(battles.Count > 10);
        // Everybody who attacks must be one of those noted at the beginning, although the levels
        // have changed since.
        Assert.All(battles, battle => Assert.Contains(battle.attacker!.userId, fighters));
        // Who falls in a battle was there before it.
        Assert.All(battles.Where(battle => battle.score > 0), battle => Assert.Contains(battle.defender!.units!, unit => unit.remainingHPBefore > 0 && unit.remainingHPAfter == 0));
        // One war is won, the other lost.
        _player.Update();
        // Update has brought the server's file up to date just before, so the score is changed in
        // the newest state, and GoOn starts from it.
        string path = Path.Combine(_folder, "localbackend.json");
        var remembered = Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(path));
        // Ten million points put the enemy out of reach, and a single one leaves him behind, so
        // one run loses the war and the other wins it.
        remembered["war"]!["enemyScore"] = isKilled ? 10_000_000 : 1;
        File.WriteAllText(path, remembered.ToString());

        GoOn(TimeSpan.FromDays(2));
        Assert.False(War.IsGuildWarActive());
        // The next enemy is another one.
        Assert.Contains(FetchLog(ofLastWar: true), entry => entry is BattleFinishedGuildWarActivityLogEntryDto { teamIndex: 2 });
        // The next enemy has been chosen by now, and the rest of the season runs with the real
        // levels.
        foreach (var (i, other) in _content.Server.guilds.Index()) other.level = levels[i];
        var wars = _player.Progression.GuildWarProgression;
        var end = wars.GetNextClaimableEndOfWarReward()!;
        Assert.True(end is { participated: true, score: > 0, opponentScore: > 0 });
        var from = end.scoreBreakdown!;
        // The total must be the sum of its four parts, so a new kind of score has to be added to
        // the breakdown as well.
        Assert.Equal(end.score, from.defeatingUnits + from.eliminatingLineup + from.eliminatingFirstLineup + from.eliminatingWarZones);
        var rules = _content.Server.guildWar.config;
        // The player attacked on two days, yet the first line-up pays only once in a war.
        Assert.Equal(rules.scoreForFirstLineupEliminated, from.eliminatingFirstLineup);
        Assert.Equal((end.win ? rules.warWinReward : rules.warLossReward).GetStringValue(), end.rewardId);
        // The losers get half of it.
        Assert.Equal((!isKilled, rules.battlefieldConfig!.battlefieldLevels![1].warWinGuildWarCurrency / (end.win ? 1 : 2)), (end.win, end.guildWarCurrency));
        int before = Coins();
        Assert.NotEmpty(wars.ClaimEndOfWarReward(end.season, end.phase)!.Rewards);
        Assert.Equal(before + end.guildWarCurrency, Coins());
        Settle();
        _player.Keep();
        Start();
        // After the restart the claimed reward must not be offered again.
        Assert.Null(_player.Progression.GuildWarProgression.GetNextClaimableEndOfWarReward());

        // The season is over when it was said, and once.
        GoOn(_player.Progression.GuildWarProgression.GetTimeTilSeasonEnd()!.Value);
        var season = _player.Progression.GuildWarProgression.GetNextClaimableEndOfSeasonReward()!;
        // The guild has fought on without the player.
        Assert.True(season.rank < 10);
        FetchResult<GetGuildWarLeaderboardResponseDataDto> ranking = default;
        _player.Progression.GuildWarProgression.FetchSeasonLeaderboard(season.season, found => ranking = found);
        Settle();
        // The reward and the table must name the same place.
        Assert.Equal(season.rank, ranking.Data!.leaderboard!.guildPosition);
        Assert.NotEmpty(_player.Progression.GuildWarProgression.ClaimEndOfSeasonReward(season.season)!.Rewards);
        Settle();
        _player.Keep();
        GoOn(TimeSpan.FromDays(7));
        // A week later the claimed season is still settled and does not come back.
        Assert.Null(_player.Progression.GuildWarProgression.GetNextClaimableEndOfSeasonReward());

        int Coins() => _player.Progression.resourceProgression.GetResourceAmount(ResourceType.guildWarCurrency);
        // Counts the parts of zones that somebody holds, not the zones: one with both parts taken
        // counts twice.
        static int Count(GuildWarTeamDto team) => team.defendingFrontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).Count(part => part.IsOccupied());
        (int Own, int Enemy, int Health) Scores()
        {
            var (own, enemy) = (War.GetTeamData(FrontLineAffiliation.Friendly)!, War.GetTeamData(FrontLineAffiliation.Enemy)!);
            // The health of all defenders of both sides, so damage done twice shows even where no
            // score changes.
            var units = new[] { own, enemy }.SelectMany(team => team.defendingFrontline.GetAllWarZones()).SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots!)
                .SelectMany(slot => slot.defendingUnits!);
            return (own.currentScore, enemy.currentScore, units.Sum(unit => unit.remainingHp));
        }
    }

    /// <summary>The game is closed while leaders' plans turn into a war.</summary>
    [Fact]
    public void WhatLeadersPlanHoldsInTheWar()
    {
        MadeUpPlayer.JoinGuild(_player, role: GuildMemberRole.Leader);
        Pass(TimeSpan.FromMinutes(2));
        GoOn(TimeSpan.FromDays(1));
        Preparation.PickBattlefieldLevel(1);
        Settle();
        Pass(TimeSpan.FromSeconds(2));
        Assert.Equal(1, Preparation.GetBattlefieldLevel());
        // Only zones whose rules let them be moved; the first and the last of them change places.
        var zones = Own.GetAllWarZones().Where(zone => Preparation.GetWarZoneConfig(zone.warZoneType!.Value)!.canBeMoved).ToList();
        Preparation.SwapWarZones(zones[0].zoneId!, zones[^1].zoneId!);
        // Read after the swap: whoever holds the first part of the zone that is now in front.
        string moved = Own.GetAllWarZones().First().zonePart1!.occupiedByUserId!;
        var free = Own.GetAllWarZones().Last(zone => !zone.zonePart2!.IsOccupied());
        // No user is named for the free part, so the player moves there and nobody comes back in
        // exchange.
        Preparation.SwapPlayers(Own.GetAllWarZones().First().zoneId!, 0, moved, free.zoneId!, 1, null);
        Settle();
        // Another battlefield changes nothing about it.
        Preparation.PickBattlefieldLevel(2);
        Settle();
        Pass(TimeSpan.FromSeconds(2));
        var plan = Own.GetAllWarZones().Select(zone => zone.zoneId).ToList();
        // The plan must differ from the sorted order, or the swap of zones would have left no
        // trace to check for later.
        Assert.NotEqual(plan.Order(), plan);
        Assert.Equal(moved, Own.GetWarZone(free.zoneId)!.zonePart2!.occupiedByUserId);
        Assert.Contains(FetchLog(), entry => entry is PlayerMovedGuildWarActivityLogEntryDto own && own.movedUserId == moved);
        Assert.True(FetchLog().Count(entry => entry is PlayerClaimedZoneGuildWarActivityLogEntryDto) > 5);
        _player.Keep();

        // Two and a half days on the war runs, and both the order of zones and the moved member
        // must have come over from the plan.
        GoOn(TimeSpan.FromDays(2.5));
        Assert.Equal(plan, Own.GetAllWarZones().Select(zone => zone.zoneId));
        Assert.Equal(moved, Own.GetWarZone(free.zoneId)!.zonePart2!.occupiedByUserId);
        // Who has no place only looks on, and can tell the others where to attack.
        Assert.False(War.IsEnlisted());
        War.MarkTarget(War.GetWarZone(FrontLineAffiliation.Enemy, 1)!.zoneId!, GuildWarTargetId.arrowId1);
        Settle();
        Assert.Contains(Chat, message => message.EventType == GuildEventType.GuildWarTargetZoneSet);
    }

    /// <summary>Nobody fights for the guild then, and nothing is won or lost. The next war finds what was chosen before.</summary>
    [Fact]
    public void LeadersCanSitAWarOut()
    {
        MadeUpPlayer.JoinGuild(_player, role: GuildMemberRole.Leader);
        Pass(TimeSpan.FromMinutes(2));
        // Otherwise the level could be chosen for the leader, and the zero would not last.
        Preparation.SetAutoPickBattlefieldLevel(false);
        // Level 1 is chosen first and 0 after it. Zero sits this war out, and 1 is what the next
        // preparation has to come back to.
        Preparation.PickBattlefieldLevel(1);
        Preparation.PickBattlefieldLevel(0);
        Settle();
        Pass(TimeSpan.FromSeconds(2));
        Assert.Equal(0, Preparation.GetBattlefieldLevel());
        _player.Keep();
        // The fourth day lies in the time of war, but without a battlefield there is none for this
        // guild.
        GoOn(TimeSpan.FromDays(4));
        Assert.False(War.IsGuildWarActive());
        GoOn(TimeSpan.FromDays(3));
        Assert.Null(_player.Progression.GuildWarProgression.GetNextClaimableEndOfWarReward());
        Assert.Equal(1, Preparation.GetBattlefieldLevel());
    }

    [Fact]
    public void WithTheLastZoneAllStandAgain()
    {
        Join();
        Pass(TimeSpan.FromMinutes(2));
        // A place of one's own is needed to attack in the war that follows.
        Preparation.ClaimWarZone(Own.GetAllWarZones().First(zone => !zone.zonePart2!.IsOccupied()).zoneId!, 1, _ => { });
        Settle();
        _player.Keep();
        GoOn(TimeSpan.FromDays(3));
        DefendingFrontlineDto enemies = War.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline!;
        // All zones are shown at once, by a line made with the same rules and level, so that the
        // last one can be attacked.
        War.RevealZones([.. _content.Server.guildWar.CreateFrontline("e", War.GetBattlefieldLevel(), _player.Progression.UnitProgression, new NullLogger()).GetAllWarZones()]);
        WarZoneDto last = enemies.GetAllWarZones().Last();
        // Everybody but the first line-up in the second part of the last zone is put to 0,
        // directly in the game's state. The one attack that follows brings down slot, zone and
        // frontline together.
        foreach (var slot in enemies.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots!).Where(slot => slot != last.zonePart2!.warZoneSlots![0]))
            slot.defendingUnits!.ForEach(unit => unit.remainingHp = 0);
        Assert.Equal(War.GetScoreForWarZoneDefeat(last.warZoneType!.Value), Attack().ScoreBreakdown.warZoneEliminationScore!.score);
        Assert.Equal(1, War.GetTeamData(FrontLineAffiliation.Enemy)!.timesWiped);
        // After the wipeout the enemies stand again, and only three zones are open as at the
        // beginning.
        Assert.Equal(3, enemies.GetAllWarZones().Count(zone => zone.revealed));
        Assert.Single(FetchLog().OfType<WipeoutGuildWarActivityLogEntryDto>());
        // Then somebody else brings all down.
        War.GetTeamData(FrontLineAffiliation.Enemy)!.timesWiped++;
        // The count of wipeouts has gone up by somebody else's hand, so this attack met a
        // frontline that was restored meanwhile and earns no zone.
        Assert.Null(Attack().ScoreBreakdown.warZoneEliminationScore);
        // Still the one entry from before: the second attack has wiped out nobody.
        Assert.Single(FetchLog().OfType<WipeoutGuildWarActivityLogEntryDto>());
    }

    /// <summary>Nobody in a zone is a stranger, and whoever was sent away holds none.</summary>
    [Fact]
    public void WarsArePreparedByThoseWhoAreMembersNow()
    {
        MadeUpPlayer.JoinGuild(_player, role: GuildMemberRole.Leader);
        Pass(TimeSpan.FromMinutes(2));
        GoOn(TimeSpan.FromDays(1));
        // Somebody who holds a zone, so that sending them away has to free it.
        string gone = GetHolders()[0];
        // The server brings the applicant, but the game sees the request only after the refresh.
        _player.Services.localBackend!.BringApplicants(1);
        Guilds.RefreshGuildState(null);
        Settle();
        string newcomer = Guild.JoinRequests[0].userId!;
        Guilds.AcceptJoinGuildRequest(newcomer, Assert.Null);
        Settle();
        Guilds.KickMemberFromGuild(Guild.Id!, gone, Assert.Null);
        Settle();
        for (int i = 0; i < 5; i++) Pass(TimeSpan.FromSeconds(1));
        var members = Preparation.GetTeamData(FrontLineAffiliation.Friendly)!.guildWarGuildData!.members!.ConvertAll(member => member.userId);
        // The newcomer belongs to the war's team, and whoever was sent away no longer does.
        Assert.Equal((true, false), (members.Contains(newcomer), members.Contains(gone)));
        Assert.All(GetHolders(), holder => Assert.Contains(holder, members));

        List<string> GetHolders() => [.. Own.GetAllWarZones().SelectMany(zone => zone.GetParts()).Select(part => part.occupiedByUserId).OfType<string>()];
    }

    /// <summary>The others fight on.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoComesBackToAGuildOnlyLooksOnAtItsWar(bool isOldGame)
    {
        // Four days on it is 1 January, and the player joins while the war is running.
        Pass(TimeSpan.FromDays(4));
        Join();
        Pass(TimeSpan.FromMinutes(2));
        // The attack makes the player a fighter of this war, so that leaving and coming back means
        // something.
        Assert.Equal(1, Attack().ScoreBreakdown.lineupEliminationScore!.lostUnits);
        string id = Guild.Id!;
        Guilds.LeaveGuild(Assert.Null);
        Settle();
        Assert.False(War.IsGuildWarActive());
        if (isOldGame)
        {
            // It did not note who had left.
            _player.Keep();
            string path = Path.Combine(_folder, "localbackend.json");
            var remembered = Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(path));
            // Puts the file into the state of a game without this note. The player must be known
            // as somebody who left all the same.
            remembered["war"]!["hasLeft"] = false;
            File.WriteAllText(path, remembered.ToString());
            Start();
        }
        // Three hours go by before the guild is asked again.
        Pass(TimeSpan.FromHours(3));
        Guilds.JoinGuild(id, Assert.Null);
        Settle();
        for (int i = 0; i < 5; i++) Pass(TimeSpan.FromSeconds(30));
        // The war is there to be seen, but the player has no place in it any more.
        Assert.Equal((true, false), (War.IsGuildWarActive(), War.IsEnlisted()));
    }

    [Fact]
    public void WhoJoinsDuringAWarFightsInIt()
    {
        Pass(TimeSpan.FromDays(4));
        Join();
        Pass(TimeSpan.FromMinutes(2));
        // Who joins late is given a zone without asking, and the log tells of it like any other
        // claim.
        Assert.True(War.IsEnlisted());
        Assert.NotNull(War.GetMyWarZone());
        Assert.Contains(FetchLog().OfType<PlayerClaimedZoneGuildWarActivityLogEntryDto>(), entry => entry.userId == Me);
        Attack();
        Assert.True(War.HasParticipated());

        // Another guild has done none of it.
        Guilds.LeaveGuild(Assert.Null);
        Settle();
        Pass(TimeSpan.FromHours(3));
        MadeUpPlayer.JoinGuild(_player, "saltandash");
        // The new guild's last war holds nothing of what was done for the old one.
        Assert.Empty(FetchLog(ofLastWar: true));
    }

    /// <summary>While many come, each free place that the player asks for is theirs, or they hear that somebody was faster.</summary>
    [Fact]
    public void NobodyTakesThePlaceThatThePlayerWasGiven()
    {
        Join();
        Pass(TimeSpan.FromMinutes(2));
        // Collects each kind of answer. A null in it means that a claim got none.
        HashSet<ClaimWarZoneResult?> answers = [];
        for (int i = 0; i < 24; i++)
        {
            // Others come while the tap is on its way, just before it, or right after.
            _player.Data.debug.SetTimeTravel(0, _now += TimeSpan.FromHours(1));
            // In every third round the server acts before the claim, so others may take the place
            // that the player still sees as free.
            if (i % 3 == 1) _player.Services.Update();
            var zone = Own.GetAllWarZones().FirstOrDefault(it => it.GetParts().Any(part => !part.IsOccupied()));
            // With no free place left there is nothing more to ask for.
            if (zone == null) break;
            // The part that is free, 0 before 1. Both cannot be taken, since the zone was chosen
            // for having room.
            int free = zone.zonePart1!.IsOccupied() ? 1 : 0;
            ClaimWarZoneResult? taken = null;
            Preparation.ClaimWarZone(zone.zoneId!, free, result => taken = result);
            Pass(TimeSpan.FromSeconds(1));
            answers.Add(taken);
            // Success and the player's name in the zone must go together: neither a false promise
            // nor a place without a word.
            Assert.Equal(taken == ClaimWarZoneResult.Success, zone.GetWarZonePart(free)!.occupiedByUserId == Me);
            Assert.True(zone.GetWarZonePart(free)!.IsOccupied());
            // Gives the place back so that the next round can ask for another.
            Preparation.LeaveWarZone();
            Settle();
        }
        Assert.Contains(ClaimWarZoneResult.Success, answers);
        Assert.DoesNotContain(null, answers);
    }

    [Fact]
    public void WhoWantsToIsEnlistedAgain()
    {
        Join();
        Pass(TimeSpan.FromMinutes(2));
        // Kept by its id, because the zones are made anew for the next war.
        string zone = Own.GetAllWarZones().First(it => !it.zonePart2!.IsOccupied()).zoneId!;
        Preparation.ClaimWarZone(zone, 1, _ => { });
        Settle();
        // Whoever closes the game at once is enlisted all the same.
        GoOn(TimeSpan.FromDays(3));
        Assert.True(War.IsEnlisted());
        // Set during the war, for the preparation of the next one.
        War.SetAutoOptedIn(true);
        Settle();
        _player.Keep();
        GoOn(TimeSpan.FromDays(4));
        // The wish brings the player back to the same zone and not just to any.
        Assert.Equal(zone, Preparation.GetMyWarZone()!.Value.WarZone.zoneId);
        _player.Keep();
        // It counts once.
        GoOn(TimeSpan.FromDays(7));
        Assert.True(Preparation.IsPreparationPhaseActive());
        // A week later nobody has asked again, so the place is free.
        Assert.Null(Preparation.GetMyWarZone());
    }

    private IGuildWarPreparationPhaseProgression Preparation => _player.Progression.GuildWarPreparationPhaseProgression;
    private IGuildWarPhaseProgression War => _player.Progression.GuildWarPhaseProgression;
    /// <summary>
    /// Read from the shared state, so it works in preparation and in war alike.
    /// </summary>
    private DefendingFrontlineDto Own => _player.Progression.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State!.GetTeamData(FrontLineAffiliation.Friendly)!.defendingFrontline!;

    /// <summary>The game is closed for some time.</summary>
    private void GoOn(TimeSpan time, TimeSpan? step = null)
    {
        // The clock moves before Start, so the new player finds the time already gone. Whoever
        // wants the old state to last must call Keep first.
        _now += time;
        Start();
        // A day's deeds come a few at a time.
        for (int i = 0; i < 60; i++) Pass(step ?? TimeSpan.FromSeconds(1));
    }

    /// <summary>Everybody in the first line-up that can be attacked falls.</summary>
    private CompleteGuildWarsBattleGameEventResult Attack()
    {
        // Takes the first living line-up in a revealed zone that the game lets the player attack,
        // counted by zone, part and slot.
        var (zone, part, slot) = War.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones().Where(zone => zone.revealed)
            .SelectMany(zone => new[] { 0, 1 }.SelectMany(part => zone.GetWarZonePart(part)!.warZoneSlots!.Select((_, slot) => (zone, part, slot))))
            .First(place => place.zone.GetWarZoneSlot(place.part, place.slot)!.IsAlive() && War.CanStartGuildWarsBattle(place.zone.zoneId, place.part, place.slot) is YesCanStartGuildWarsBattle);
        // What the game promises for this line-up, read before the battle because the attack
        // changes both numbers.
        int promised = War.GetScoreLeftForLineup(zone.zoneId, part, slot)!.Value.TotalScoreLeft() + GuildWarsCommandHelper.GetScoreForFirstLineup(War);
        IStartBattleResult? started = null;
        War.LoadBattle(zone.zoneId!, part, slot, War.GetGuildWarId()!, [], (result, _) => started = result);
        Settle();
        var battle = Assert.IsType<StartBattleSuccessResult>(started).Data;
        // One usable hero is enough, since the result of the battle is made up below.
        War.StartBattle(zone.zoneId!, part, slot, War.GetGuildWarId()!, [War.GetUsableAndExhaustedUnits(false).Usable[0].Id], battle, null);
        // Each defender starts with the health that is left and names no health at the end, so all
        // of them count as fallen.
        List<BattleEndHealthDto> dead = zone.GetWarZoneSlot(part, slot)!.defendingUnits!.ConvertAll(unit => new BattleEndHealthDto { unitId = unit.unitInfo.id, startHP = unit.remainingHp });
        var answer = War.CompleteBattle(zone.zoneId!, part, slot, War.GetGuildWarId()!, new(battle, _victory, [new() { startHP = 1 }], dead, []), Rarity.Common).Answer;
        Settle();
        var (rules, score) = (_content.Server.guildWar.config, answer.Result.ScoreBreakdown);
        Assert.True(answer.Result.Success);
        // The zone's own score is not part of the promise and is taken off before the two are
        // compared.
        Assert.Equal(promised, score.scoreGained - (score.warZoneEliminationScore?.score ?? 0));
        // Attempts count from 1 and the table from 0, so the first attempt reads entry 0. Units
        // and currency are paid by the number of fallen.
        Assert.Equal((dead.Count * rules.scoreFromUnitKilled, rules.scoreForLineupEliminated![score.lineupEliminationScore!.attempt - 1].score, dead.Count * rules.guildWarCurrencyPerUnitDefeat),
            (score.enemyEliminationScore!.score, score.lineupEliminationScore.score, answer.Result.CurrencyBreakdown.amount));
        return answer.Result;
    }

    /// <summary>
    /// Asks for the log of this war or the last, and also checks that each person named in an entry
    /// is described in the answer.
    /// </summary>
    private List<AGuildWarActivityLogEntryDto> FetchLog(bool ofLastWar = false)
    {
        GetGuildWarActivityLogsResponseDto? log = null;
        _player.Progression.GuildWarProgression.FetchActivityLogs(ofLastWar, found => log = found);
        Settle();
        // Nobody in it is a stranger.
        Assert.Empty(log!.activityLogs!.SelectMany(entry => entry.GetPeople()).OfType<string>().Except(log.playerData!.Select(who => who.userId!)));
        return log.activityLogs!;
    }

    [Fact]
    public void BattlesAreShownToTheGuild()
    {
        Join();
        Show("first");
        // The id of the newest replay that the chat tells of, which the server has given and the
        // test cannot know beforehand.
        string Shown() => Chat.Last(message => message.EventType == GuildEventType.Replay).GetContent<ReplayEventDto>()!.replayId!;
        string first = Shown();
        Assert.Equal("first", Fetch(first));
        Pass(TimeSpan.FromMinutes(5));
        Assert.Equal(GuildEventType.Chat, Chat.Last().EventType);
        Start();
        Assert.Equal(("first", first), (Fetch(first), Shown()));
        // Ten more replays push the first one out, so only a limited number is kept.
        for (int i = 0; i < 10; i++) Show($"another {i}");
        Assert.Equal("another 9", Fetch(Shown()));
        Assert.Null(Fetch(first));
        // An id that reads like a path to the server's own file must find nothing.
        Assert.Null(Fetch("../localbackend"));

        void Show(string replay)
        {
            _player.Progression.ReplayProgression.PostGuildBossReplay(replay, "skorrWarden", Rarity.Common, 1, (result, _) => Assert.Equal(PostReplayResult.Success, result));
            Settle();
        }

        string? Fetch(string id)
        {
            string? found = null;
            _player.Progression.ReplayProgression.FetchGuildBossReplay(id, (result, text) => found = result == FetchReplayResult.Success ? text : null);
            Settle();
            return found;
        }
    }

    [Fact]
    public void GuildsOfOnesOwnFillUpAndAreRuled()
    {
        _player.Progression.resourceProgression.SetResourceLocally(ResourceType.gold, 5000);
        GuildStateUpdate details = new() { Name = "Iron Vale", Description = "Ours.", EmblemId = "emblem_2", MinLevelCriteria = 1 };
        Assert.Equal(CanCreateOrEditGuild.Yes, Guilds.CreateGuild(details, Assert.Null));
        Settle();
        // Nobody pays for a second one.
        int gold = _player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold);
        // Assert.NotNull is the callback here, so the second guild must be answered with an error.
        Guilds.CreateGuild(details, Assert.NotNull);
        Settle();
        Assert.Equal(gold, _player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.Equal((GuildMemberRole.Leader, 1), (Guilds.GetMyGuildMember()!.role, Guild.Members.Count));
        Pass(TimeSpan.FromDays(1));
        int afterOneDay = Guild.Members.Count;
        // After a day some have come, but the guild is not full yet, so it fills little by little.
        Assert.InRange(afterOneDay, 3, Guild.MaxMembersAmount - 1);
        _player.Keep();
        // A week passes while the game is closed, and the guild must fill up all the same.
        _now = _now.AddDays(7);
        Start();
        Assert.True(Guild.IsFull());

        string other = Guild.Members.Find(member => !member.IsMe)!.UserId, another = Guild.Members.FindLast(member => !member.IsMe)!.UserId;
        Guilds.SetGuildMemberRole(other, GuildMemberRole.Officer, Assert.Null);
        Guilds.KickMemberFromGuild(Guild.Id!, another, Assert.Null);
        Settle();
        Assert.Equal(GuildMemberRole.Officer, Guild.GetGuildMember(other)!.role);
        Assert.Null(Guild.GetGuildMember(another));
        // Somebody else comes, but not at once.
        Pass(TimeSpan.FromHours(1));
        // The place of the member who was sent away is still free after an hour and taken after a
        // day.
        Assert.Equal(Guild.MaxMembersAmount - 1, Guild.Members.Count);
        Pass(TimeSpan.FromDays(1));
        Assert.True(Guild.IsFull());
        details.Name = "Iron Hill";
        Guilds.EditGuild(details, Assert.Null);
        Settle();
        Start();
        Assert.Equal(("Iron Hill", GuildMemberRole.Officer), (Guild.Name, Guild.GetGuildMember(other)!.role));

        // Told at once: a leader may only go as the last member, so somebody else has to lead
        // first.
        Assert.Equal(LeaveGuildResult.ErrorLeaderNotLastMember, Guilds.LeaveGuild(null));
        Guilds.SetGuildMemberRole(other, GuildMemberRole.Leader, Assert.Null);
        Settle();
        Guilds.RefreshGuildState(null);
        Settle();
        // There is one leader. Whoever hands the guild over becomes CoLeader by the same step.
        Assert.Equal((GuildMemberRole.CoLeader, GuildMemberRole.Leader), (Guilds.GetMyGuildMember()!.role, Guild.GetGuildMember(other)!.role));
        // Taken before leaving, to be compared with the guild that the player finds on coming
        // back.
        var (id, level, members) = (Guild.Id!, Guild.Level, Guild.Members.Where(member => !member.IsMe).Select(member => (member.UserId, member.role)).ToList());
        Assert.Equal(LeaveGuildResult.Ok, Guilds.LeaveGuild(Assert.Null));
        Settle();
        Assert.False(Guilds.IsInGuild());
        Start();
        Assert.False(Guilds.IsInGuild());
        // The others go on without the player, who may come back.
        Assert.Equal(members.Count, Find(guild => guild.Name == "Iron Hill").MembersAmount);
        Guilds.JoinGuild(id, Assert.Null);
        Settle();
        // The old rank is gone, while the guild's level is what it was.
        Assert.Equal((GuildMemberRole.Member, level), (Guilds.GetMyGuildMember()!.role, Guild.Level));
        Assert.Equal(members, Guild.Members.Where(member => !member.IsMe).Select(member => (member.UserId, member.role)));
    }

    /// <summary>Others go on with a guild that its founder has left on the first day, and keep a place for him.</summary>
    [Fact]
    public void FoundedGuildsFillUpAlsoWithoutTheirFounder()
    {
        _player.Progression.resourceProgression.SetResourceLocally(ResourceType.gold, 5000);
        Guilds.CreateGuild(new() { Name = "Iron Vale", EmblemId = "emblem_2", MinLevelCriteria = 1 }, Assert.Null);
        Settle();
        Pass(TimeSpan.FromHours(2));
        var (id, before) = (Guild.Id!, Guild.Members.Count);
        // The founder cannot leave while leading others, so the guild is handed over first.
        Guilds.SetGuildMemberRole(Guild.Members.Find(member => !member.IsMe)!.UserId, GuildMemberRole.Leader, Assert.Null);
        Settle();
        Guilds.RefreshGuildState(null);
        Settle();
        Assert.Equal(LeaveGuildResult.Ok, Guilds.LeaveGuild(Assert.Null));
        Settle();
        Pass(TimeSpan.FromDays(14));
        var left = Find(guild => guild.Id == id);
        Assert.True(left.MembersAmount > before);
        // After two weeks exactly one place is left, which the founder then takes.
        Assert.Equal(left.MaxMembersAmount - 1, left.MembersAmount);
        Guilds.JoinGuild(id, Assert.Null);
        Settle();
        Assert.Equal((left.MaxMembersAmount, GuildMemberRole.Member), (Guild.Members.Count, Guilds.GetMyGuildMember()!.role));
    }

    /// <summary>Nobody has to let them in where everybody may come.</summary>
    [Theory, InlineData(GuildJoinType.AUTO_ACCEPT, false), InlineData(GuildJoinType.REQUEST_TO_JOIN, false), InlineData(GuildJoinType.REQUEST_TO_JOIN, true)]
    public void NewcomersOnlyAskWhereTheGuildWantsIt(GuildJoinType type, bool isFounder)
    {
        GuildStateUpdate details = new() { Name = "Iron Vale", Description = "Ours.", EmblemId = "emblem_2", MinLevelCriteria = 1, GuildJoinType = type };
        _player.Progression.resourceProgression.SetResourceLocally(ResourceType.gold, 5000);
        if (isFounder) Guilds.CreateGuild(details, Assert.Null);
        else
        {
            // In a guild that was there before, the player has to lead to be allowed to change how
            // others join.
            MadeUpPlayer.JoinGuild(_player, role: GuildMemberRole.Leader);
            Guilds.EditGuild(details, Assert.Null);
        }
        Settle();
        int before = Guild.Members.Count;
        for (int day = 0; day < 8; day++) Pass(TimeSpan.FromDays(1));
        Guilds.RefreshGuildState(null);
        Settle();
        bool asks = type == GuildJoinType.REQUEST_TO_JOIN;
        // Either people ask and nobody comes in by himself, or the other way round; both at once
        // would fail.
        Assert.Equal((asks, !asks), (Guild.JoinRequests.Count > 0, Guild.Members.Count > before));
        if (!asks) return;
        // Whoever waits before a door that is opened comes in.
        details.GuildJoinType = GuildJoinType.AUTO_ACCEPT;
        Guilds.EditGuild(details, Assert.Null);
        Settle();
        // Opening the door empties the list of requests and makes members of those who stood on
        // it.
        Assert.Equal((0, true), (Guild.JoinRequests.Count, Guild.Members.Count > before));
    }

    [Theory, InlineData(GuildMemberRole.Member), InlineData(GuildMemberRole.Officer)]
    public void OfficersSayWhoComesAndWhoGoes(GuildMemberRole role)
    {
        MadeUpPlayer.JoinGuild(_player, role: role);
        Apply(2);
        string welcome = Guild.JoinRequests[0].userId!, unwanted = Guild.JoinRequests[1].userId!;
        string leader = Guild.Members.Find(member => member.role == GuildMemberRole.Leader)!.UserId, lazy = Guild.Members.Find(member => member is { role: GuildMemberRole.Member, IsMe: false })!.UserId;
        // Counts refusals in four requests: two answers to applicants and two attempts to send
        // somebody away.
        int refused = 0;
        Guilds.AcceptJoinGuildRequest(welcome, _ => refused++);
        Guilds.RejectJoinGuildRequest(unwanted, _ => refused++);
        foreach (string member in (string[])[leader, lazy]) Guilds.KickMemberFromGuild(Guild.Id!, member, error => refused += error == null ? 0 : 1);
        Settle();
        Apply(5);
        bool isOfficer = role == GuildMemberRole.Officer;
        // An officer fails only with the leader, a plain member with all four.
        Assert.Equal(isOfficer ? 1 : 4, refused);
        // Nobody rules over those who stand higher, and whoever was turned away stays away.
        Assert.Equal((isOfficer, true, !isOfficer), (Guild.GetGuildMember(welcome) != null, Guild.GetGuildMember(leader) != null, Guild.GetGuildMember(lazy) != null));
        // An officer has dealt with both requests, so the five new ones remain. A member has
        // settled none, and 2 and 5 make 7.
        Assert.Equal((isOfficer ? 5 : 7, !isOfficer), (Guild.JoinRequests.Count, Guild.JoinRequests.Exists(request => request.userId == unwanted)));

        void Apply(int amount)
        {
            _player.Services.localBackend!.BringApplicants(amount);
            Settle();
            Guilds.RefreshGuildState(null);
            Settle();
        }
    }

    [Fact]
    public void ASearchFindsWhatWasAskedFor()
    {
        // A guild with a country and a level above 1, so that each filter below has something to
        // find.
        var one = Search(null, null, null).Find(guild => guild is { MinLevelCriteria: > 1, CountryCode.Length: > 0 })!;
        // The name is asked for in small letters, so case must not matter.
        Assert.Equal(one.Id, Assert.Single(Search(null, null, one.Name!.ToLowerInvariant())).Id);
        Assert.Equal([one.CountryCode], Search(null, one.CountryCode, null).Select(guild => guild.CountryCode).Distinct());
        // What would turn the player away is not proposed.
        Assert.Equal([1, 2], Search(1, null, null).Select(guild => guild.MinLevelCriteria).Distinct().Order());

        List<DisplayableGuild> Search(int? level, string? country, string? name)
        {
            List<DisplayableGuild>? found = null;
            Guilds.ListGuilds(level, showFull: true, random: false, country, guilds => found = guilds, name);
            Settle();
            return found!;
        }
    }

    [Fact]
    public void GuildsAnswerWhoAsks()
    {
        var open = Find(guild => guild is { GuildJoinType: GuildJoinType.REQUEST_TO_JOIN } && !guild.IsFull());
        // The player is made just strong enough for this guild, or the request would be turned
        // down.
        _player.Data.player.powerLevel = new(open.MinLevelCriteria);
        Guilds.RequestToJoinGuild(open.Id!, Assert.Null);
        Settle();
        // Asking alone does not make a member; the answer comes within the next ten minutes.
        Assert.False(Guilds.IsInGuild());
        Pass(TimeSpan.FromMinutes(10));
        Assert.Equal(open.Id, Guilds.GetCurrentGuildId());
        Assert.True(Guilds.HasGuildState());

        // Nobody answers who has found another guild meanwhile.
        Guilds.LeaveGuild(Assert.Null);
        Settle();
        Guilds.RequestToJoinGuild(open.Id!, Assert.Null);
        Settle();
        Join();
        Guilds.LeaveGuild(Assert.Null);
        Settle();
        // The old request is gone, so the guild may be asked anew. Joining elsewhere has ended it,
        // though the player has left that guild as well.
        Assert.Equal(GuildJoinRequestResult.CanRequestJoin, Guilds.CanSendRequestToJoinGuild(open.Id!));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void WhoeverIsLetInHasJoinedAGuild(bool isThere)
    {
        QuestName quest = new("neighbours1");
        // The quest is given before the guild is asked, since it has to notice the joining.
        _player.Progression.questProgression.AddQuest(quest, null, null, null, questLocked: false, addLocalOnly: false);
        var open = Find(guild => guild is { GuildJoinType: GuildJoinType.REQUEST_TO_JOIN } && !guild.IsFull());
        _player.Data.player.powerLevel = new(open.MinLevelCriteria);
        Guilds.RequestToJoinGuild(open.Id!, Assert.Null);
        Settle();
        // The guild answers while the game is closed, so the joining is learned only at the next
        // start.
        if (!isThere)
        {
            _player.Keep();
            _now += TimeSpan.FromMinutes(10);
            Start();
        }
        Pass(TimeSpan.FromMinutes(10));
        // Being let in must count for the quest just as joining by oneself does, in both cases.
        Assert.Equal((open.Id, QuestStatus.FinishedButNotClaimed), (Guilds.GetCurrentGuildId(), _player.Progression.questProgression.GetQuestByName(quest)!.Status()));
    }
}
