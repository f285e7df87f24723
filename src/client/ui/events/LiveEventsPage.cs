using KalnMeta;

namespace KalnClient;

/// <summary>Events on the home screen, and the one that brings a new hero.</summary>
public sealed class LiveEventsPage : MenuPage
{
    public const string Waiting = "Reward waits", Release = "New hero", Ranking = "Ranking", Week = "A week is over";

    public override string Name => "live events";

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Waiting, menus =>
        {
            Grow();
            var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "greatHunt");
            menus.Player.TieredProgressRewardsProgression.CheatSetProgress(menus.Player.HomeScreenEventProgression.GetTieredRewardEventModuleData(liveEvent.liveEventId)!.uuid, 48);
            menus.viewCommandExecutor.ToHome(false);
        }),
        ("Announced", menus =>
        {
            Grow();
            MadeUpPlayer.BeginLiveEvent(Player, "greatHunt", -0.4);
            MadeUpPlayer.BeginLiveEvent(Player, "siege");
            menus.viewCommandExecutor.ToHome(false);
        }),
        (Release, menus => BeginRelease(menus, showLeaderboard: false)),
        (Ranking, menus => BeginRelease(menus, showLeaderboard: true)),
        (Week, menus => BeginRelease(menus, showLeaderboard: false, daysAgo: 8)),
        ("Before a battle", menus =>
        {
            Grow(16);
            foreach (var name in (string[])["greatHunt", "heroRelease", "doubleGold", "battlePass"]) MadeUpPlayer.BeginLiveEvent(Player, name);
            menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, 4, KalnBattle.CampaignType.Standard);
        }),
    ];

    private void BeginRelease(MenuSystems menus, bool showLeaderboard, double daysAgo = 1)
    {
        Grow();
        var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "heroRelease", daysAgo);
        var leaderboard = liveEvent.GetLeaderboardId()!;
        foreach (var week in Player.Data.leaderboards.GetLeaderboardProgression(leaderboard)!.leaderboardRewardSchedules!) (week.score, week.finalPositionFixed) = (240, false);
        menus.Player.leaderboardProgression.RequestLeaderboardState(leaderboard);
        Player.Services.Settle();
        menus.viewCommandExecutor.ToHeroReleaseEvent(true, showLeaderboard);
        Player.Services.Settle();
    }
}
