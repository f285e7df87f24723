using KalnMeta;

namespace KalnClient;

/// <summary>The guild of a made-up player, and the way to one.</summary>
public sealed class GuildsPage : MenuPage
{
    public const string Locked = "Locked", Search = "Search", Found = "Found", Chat = "Chat", Quests = "Quests", Shop = "Shop", Members = "Members", Edit = "Edit", Member = "Member", Promotion = "Promotion",
        Levels = "Levels", LevelUp = "LevelUp", Rewards = "Rewards", Other = "Other", Requests = "Requests";

    private static readonly GuildMemberRole[] _roles = [.. Enum.GetValues<GuildMemberRole>().Order()];

    public override string Name => "guild";

    protected override DebugElement[] Controls => [new DebugChoice("Own role", [.. _roles.Select(it => $"{it}")], () => Array.IndexOf(_roles, Own?.role ?? GuildMemberRole.None), to =>
    {
        if (Own == null) return;
        Player.Services.localBackend!.SetGuildRole(_roles[to]);
        Player.Progression.guildProgression.GetCurrentGuildState()!.SetGuildMemberRole(Own.UserId, _roles[to]);
        MadeUp.Menus.Refresh();
    })];

    private GuildMember? Own => Player.Progression.guildProgression.GetCurrentGuildState()?.Me();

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
        (Shop, menus => Open(menus, tab: GuildScreenTabType.Shop)),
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
            menus.viewCommandExecutor.FakeShowGuildLevelUpSequenceScreen();
        }),
        (Rewards, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildCommunityRewardsPopup();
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

    /// <param name="role">What the player is there.</param>
    private void Open(MenuSystems menus, bool isMember = true, GuildScreenTabType tab = GuildScreenTabType.Chat, GuildMemberRole role = GuildMemberRole.Member)
    {
        Grow(battles: 30);
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        if (isMember) MadeUpPlayer.JoinGuild(Player, role: role);
        menus.viewCommandExecutor.ToGuildTab(true, tab);
        Player.Services.Settle();
    }

    private void ShowMembers(MenuSystems menus)
    {
        menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
        Player.Services.Settle();
    }

    private static string Anybody(MenuSystems menus) => menus.Player.guildProgression.GetCurrentGuildState()!.Members.Find(member => member is { IsMe: false, role: GuildMemberRole.Member })!.UserId;
}
