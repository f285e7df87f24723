/*
 * Puts a made-up player into the situations that the guild's menus can be in, and offers controls
 * that act on the open page. An entry of States pairs a name with the steps that lead there. All
 * but Locked begin with Open or come to it at once; it prepares the player, joins a guild if asked
 * and goes to a tab. Popups, messages and gifts follow, and they rely on the guild and the screens
 * that Open leaves behind, so the order of the steps matters.
 */
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The guild of a made-up player, and the search for one.</summary>
public sealed class GuildsPage : MenuPage
{
    public const string Locked = "Locked", Search = "Search", Found = "Found", Chat = "Chat", Quests = "Quests", Shop = "Shop", Members = "Members", Edit = "Edit", Member = "Member", Promotion = "Promotion",
        Levels = "Levels", LevelUp = "LevelUp", Rewards = "Rewards", Other = "Other", Requests = "Requests";
    private const string GuildOffer = "guildOffer";

    private int _level = 11, _rewards = 4;
    private bool _hasNotes = true;

    /// <summary>
    /// Sorted once, because the choice of the own role works with positions in this array: it looks
    /// up the index of the current role and turns the chosen index back into a role.
    /// </summary>
    private static readonly GuildMemberRole[] _roles = [.. Enum.GetValues<GuildMemberRole>().Order()];

    public override string Name => "guild";

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Level that the guild reaches", 2, 30, () => _level, to => _level = to), new DebugNumber("Rewards for it", 0, 10, () => _rewards, to => _rewards = to),
        new DebugToggle("It makes the guild better", () => _hasNotes, to => _hasNotes = to), new DebugButton("Reach it", ReachLevel),
        new DebugButton("Much was said", LetTalk) { Note = "More than the chat keeps." },
        new DebugChoice("Own role", [.. _roles.Select(it => $"{it}")], () => Array.IndexOf(_roles, Own?.role ?? GuildMemberRole.None), to =>
        {
            if (Own == null) return;
            // The role is kept twice, by the local backend and in the client's guild state. Both
            // are set before the refresh, so that they agree when the menus are filled again.
            Player.Services.localBackend!.SetGuildRole(_roles[to]);
            Player.Progression.guildProgression.GetCurrentGuildState()!.SetGuildMemberRole(Own.UserId, _roles[to]);
            MadeUp.Menus.Refresh();
        }),
    ];

    private void ReachLevel()
    {
        // Stamina takes the last of the _rewards places: 4 gives the first three kinds and
        // stamina, 1 gives stamina alone, and for 0 the final Take drops it again, which leaves an
        // empty list.
        const string Emblem = "emblem_8", Guild = "Mighty Alien Dwarfs";
        // Energy is the last kind of reward.
        List<LootReward> rewards = [.. RewardsPage.Kinds.Take(_rewards - 1).Append(Reward.ForStamina("stamina", 30)).Take(_rewards).Select(it => new LootReward { Reward = it })];
        GuildImprovementInfoWidget.Improvement[] notes = [new(GuildImprovementType.maxMembers, new(22, 21), null), new(GuildImprovementType.bombDamage, new(100, 75), new(175, 150))];
        MadeUp.Menus.guildLevelUp.Get()!.Show(new(_level), rewards, [], _hasNotes ? [.. notes] : null, Emblem, Guild);
    }

    private void LetTalk()
    {
        const int Messages = 100, FirstNumber = 2_000_000;
        var menus = MadeUp.Menus;
        // Open would also grow the player and join a guild, so it is only called without one; a
        // member just goes to the chat. Either way Own is set for the lines below.
        if (Own == null) Open(menus);
        else menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
        var (chat, now, upgrades) = (Engine.SceneObject.FindAll<GuildChatScreen>()[0], TimeManager.ServerTimeUtc(), menus.Player.UpgradeProgression);
        var others = menus.Player.guildProgression.GetCurrentGuildState()!.Members.FindAll(it => !it.IsMe).ConvertAll(GuildChatUser.FromGuildMember);
        var (me, stranger) = (GuildChatUser.FromGuildMember(Own!), new GuildChatUser("gone", "[unknown]", AvatarData.CreateDefault(), isMe: false, GuildMemberRole.None));
        // Message 1 is one hour old and Message 100 a hundred hours, so the numbers rise as the
        // times go back. What follows is less than an hour old, down to a wish made 20 seconds
        // ago.
        for (var i = 1; i <= Messages; i++) Say(i, GuildEventType.Chat, TimeSpan.FromHours(i), others[0], $"Message {i}");
        Say(Messages + 1, GuildEventType.Chat, TimeSpan.FromMinutes(23), me, $"Hello {others[0].Name}");
        Say(Messages + 2, GuildEventType.Join, TimeSpan.FromMinutes(10), others[1], null);
        Say(Messages + 3, GuildEventType.Chat, TimeSpan.FromMinutes(5), stranger, "I was here before.");
        Wish(others[0], TimeSpan.FromSeconds(55), 10, 7, 2);
        Wish(me, TimeSpan.FromSeconds(20), 20, 20, 4);
        chat.ShowNewest();

        void Say(int number, GuildEventType type, TimeSpan ago, GuildChatUser by, string? text) => chat.HandleOnGuildChatMessageReceived(new GuildChatMessage(FirstNumber + number, type, now - ago, by, null, text));

        // IsMine follows from the sender, and the id from the wanted amount: the two wishes become
        // wish10 and wish20. Another wish needs a different amount to get an id of its own.
        void Wish(GuildChatUser by, TimeSpan ago, int wanted, int received, int reward) => chat.HandleOnGuildChatMessageReceived(new GuildGiftingRequestChatMessage(now - ago, by, upgrades.GetUpgrade("upgHpE013"))
        {
            RequestedAmount = wanted, ReceivedAmount = received, ResourceTypeReward = ResourceType.guildCredits, ResourceRewardAmount = reward, IsMine = by == me, RequestId = $"wish{wanted}",
        });
    }

    private GuildMember? Own => Player.Progression.guildProgression.GetCurrentGuildState()?.Me();

    /// <summary>
    /// Locked goes to the page without Open, so that the player is neither grown nor given the
    /// download.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Locked, menus => menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat)),
        (Search, menus => Open(menus, isMember: false)),
        (Found, menus =>
        {
            Open(menus, isMember: false);
            menus.viewCommandExecutor.ShowGuildCreatePopup();
        }),
        (Chat, menus => Open(menus)),
        (Quests, menus => Open(menus, tab: GuildScreenTabType.Quests)),
        (Shop, menus =>
        {
            // The event has to run before the page opens, because the shop is filled during Open.
            MadeUpPlayer.BeginLiveEvent(Player, GuildOffer);
            Open(menus, tab: GuildScreenTabType.Shop);
        }),
        (Members, menus =>
        {
            Open(menus);
            ShowMembers(menus);
        }),
        (Edit, menus =>
        {
            Open(menus, role: GuildMemberRole.CoLeader);
            menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
            menus.guildDetails.Get()!.EditGuild();
        }),
        (Member, menus =>
        {
            Open(menus, role: GuildMemberRole.Leader);
            menus.viewCommandExecutor.ShowGuildMemberEditPopup(Anybody(menus));
        }),
        (Promotion, menus =>
        {
            Open(menus, role: GuildMemberRole.Leader);
            // The player is the leader here, so the co-leader found is somebody else. The made-up
            // guild has to contain one: Find returns null otherwise, and reading UserId would
            // throw.
            menus.viewCommandExecutor.ShowGuildMemberPromotionConfirmationPopup(menus.Player.guildProgression.GetCurrentGuildState()!.Members.Find(member => member.role == GuildMemberRole.CoLeader)!.UserId);
        }),
        (Levels, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildLevelInspectPopup();
        }),
        (LevelUp, menus =>
        {
            Open(menus);
            ReachLevel();
        }),
        (Rewards, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildCommunityRewardsPopup();
        }),
        ("Gifts", menus =>
        {
            MadeUpPlayer.BeginLiveEvent(Player, GuildOffer);
            Open(menus);
            BringGifts(menus.Player);
            menus.viewCommandExecutor.ShowGuildCommunityRewardsPopup();
        }),
        ("Loading", menus =>
        {
            Open(menus);
            // Only the question about loading is answered with true, the others with null. The
            // refresh then makes KalnGuilds.Fill hide the open guild and show the loading view.
            MadeUp.Answer<IGuildProgression>((question, _) => question == nameof(IGuildProgression.IsLoadingInitialGuildState) ? true : null);
            menus.Refresh();
        }),
        ("Warned", menus =>
        {
            Open(menus);
            Engine.SceneObject.FindAll<GuildChatScreen>()[0].HandleOnGuildChatMessageReceived(new GuildChatMessage(
                1_000_000, GuildEventType.GuildCheatWarning, TimeManager.ServerTimeUtc().AddDays(-1.5), null, null, JsonConvert.SerializeObject(new CheatWarningGuildEventDto { message = "Somebody in this guild has cheated." })));
        }),
        ("Own wish", menus =>
        {
            Open(menus);
            var chat = Engine.SceneObject.FindAll<GuildChatScreen>()[0];
            chat.HandleOnGuildChatMessageReceived(new GuildGiftingRequestChatMessage(
                TimeManager.ServerTimeUtc().AddSeconds(-20), GuildChatUser.FromGuildMember(Own!), menus.Player.UpgradeProgression.GetUpgrade("upgHpE013"))
            {
                RequestedAmount = 20, ReceivedAmount = 12, ResourceTypeReward = ResourceType.guildCredits, ResourceRewardAmount = 4, IsMine = true, RequestId = "own",
            });
            chat.ShowNewest();
        }),
        (Other, menus =>
        {
            Open(menus, isMember: false);
            menus.viewCommandExecutor.ShowGuildDetailsPopup("oakhold");
            Player.Services.Settle();
        }),
        (Requests, menus =>
        {
            Open(menus, role: GuildMemberRole.CoLeader);
            var (guilds, guild) = (menus.Player.guildProgression, menus.Player.guildProgression.GetCurrentGuildState()!);
            // The edit carries a whole set of the guild's data, so the present values are copied
            // and only the join type is chosen here. The applicants come after it, when the guild
            // takes requests.
            guilds.EditGuild(new()
            {
                Name = guild.Name, Description = guild.Description, EmblemId = guild.EmblemId, CountryCode = guild.CountryCode, MinLevelCriteria = guild.MinLevelCriteria,
                GuildJoinType = GuildJoinType.REQUEST_TO_JOIN,
            }, null);
            Player.Services.localBackend!.BringApplicants(4);
            Player.Services.Settle();
            ShowMembers(menus);
            menus.guildDetails.Get()!.SelectTab(1, forceSelectTap: false);
            Player.Services.Settle();
        }),
    ];

    /// <param name="role">The player's role in the guild.</param>
    private void Open(MenuSystems menus, bool isMember = true, GuildScreenTabType tab = GuildScreenTabType.Chat, GuildMemberRole role = GuildMemberRole.Member)
    {
        // Progress and the download come first, because the page reads what is unlocked when it is
        // filled. Joining comes before the navigation, so that the page opens on the guild instead
        // of the search.
        Grow(battles: 30);
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        if (isMember) MadeUpPlayer.JoinGuild(Player, role: role);
        menus.viewCommandExecutor.ToGuildTab(true, tab);
        Player.Services.Settle();
    }

    /// <summary>Adds gifts on three days, from two other members and the player: some bought directly, some a daily part of a subscription.</summary>
    private static void BringGifts(UserProgression player)
    {
        var today = TimeManager.ServerTimeUtc().Date;
        var guild = player.guildProgression.GetCurrentGuildState()!;
        var others = guild.Members.FindAll(member => !member.IsMe);
        // The index decides the kind of gift below: 1 is the player, 0 and 2 are other members, of
        // whom the guild needs at least two. Three givers on three days make nine items.
        foreach (var (i, member) in new[] { others[0], guild.Me()!, others[1] }.Index())
            for (var day = 0; day < 3; day++)
            {
                // Runs from 5 (first giver, today) to 13 (third giver, two days ago), and each of
                // the nine items gets a different amount.
                List<RewardDto> rewards = [Reward.ForResource(ResourceType.guildCredits, 5 + 3 * day + i).ToRewardDto()];
                // Day and index make the id unique among the nine and the same on each run. The
                // three givers are dated 1, 2 and 3 o'clock of the day.
                var (id, at) = (new InboxItemGUID($"gift{day}{i}"), today.AddDays(-day).AddHours(1 + i).ToMillisSince1970Long());
                // The player's gifts are the ones bought directly, and only today's is unclaimed.
                // The others give parts of a subscription, claimed only for the oldest day, so 1 +
                // 2 * 2 = 5 of the nine are unclaimed. The interval falls with each day back: 7,
                // 6, 5 for the first giver and 9, 8, 7 for the third.
                player.InboxProgression.AddInboxItemLocallyIfNotExistent(i == 1
                    ? new GuildRewardClaimableInboxItem { type = nameof(InboxItemType.guildRewardClaimable), id = id, ownerId = member.UserId, visualId = "offerGuildSupplies", rewards = rewards, claimed = day > 0, createdAt = at }
                    : new GuildSubscriptionClaimableInboxItem
                    {
                        type = nameof(InboxItemType.guildSubscriptionClaimable), id = id, ownerId = member.UserId, rewards = rewards, claimed = day == 2, createdAt = at, latestScheduleInterval = 7 + i - day,
                        intervalCount = 30,
                    });
            }
    }

    private void ShowMembers(MenuSystems menus)
    {
        menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
        Player.Services.Settle();
    }

    /// <summary>
    /// Takes the first plain member who is not the player; without one the null result throws.
    /// </summary>
    private static string Anybody(MenuSystems menus) => menus.Player.guildProgression.GetCurrentGuildState()!.Members.Find(member => member is { IsMe: false, role: GuildMemberRole.Member })!.UserId;
}
