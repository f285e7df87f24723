/*
 * Debug page that shows hero release and seasonal events at chosen points of their course.
 * BeginRelease and BeginSeason do the shared work: they begin the event some days ago, let Place
 * set the ranking score, open the screen and settle the services. States that need more change
 * quests, currencies or reward tiers afterwards. Release states do so with opens set to false and
 * open the event themselves at the end, while season states work on the screen that is already
 * open.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Hero release events and seasonal events, from their first to their last day.</summary>
public sealed class MilestoneEventsPage : MenuPage
{
    public const string Release = "New hero", ReleaseQuests = "New hero, much has happened", Ranking = "Ranking", Week = "A week is over", ReleaseOver = "New hero, over",
        Season = "Season", Missions = "Quests of the season", SeasonRanking = "Ranking of the season", SeasonOver = "Season, over", SeasonWon = "Season, all won";

    public override string Name => "seasons";

    protected override DebugElement[] Controls =>
    [
        new DebugButton("Ten points fly", () =>
        {
            // A season is begun only when its screen is hidden, so repeated presses keep the open
            // screen and its progress.
            if (MadeUp.Menus.seasonalEventScreen.Get()!.IsHidden()) BeginSeason(MadeUp.Menus);
            MadeUp.Menus.seasonalEventScreen.Get()!.DEBUG_AnimateSeasonalEventXp();
        }) { Note = "To the bar of the season." },
    ];

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Release, menus => BeginRelease(menus)),
        (ReleaseQuests, menus =>
        {
            // The event must exist before its quests and module can be changed, but the screen
            // should be filled from the result, hence the separate opening at the end.
            BeginRelease(menus, score: 1300, opens: false);
            FinishQuests(menus.Player.HeroReleaseEventProgression.GetQuests());
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreCurrency, 60);
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreShards, 70);
            // All milestones but the last were claimed before.
            if (menus.Player.HeroReleaseEventProgression.GetVisibleLiveEventComponent(out var module)) module.currentScorePointTier = 6;
            menus.viewCommandExecutor.ToHeroReleaseEvent(true, false);
        }),
        ("New hero, at the last star", menus =>
        {
            BeginRelease(menus, score: 2860, opens: false);
            if (menus.Player.HeroReleaseEventProgression.GetVisibleLiveEventComponent(out var module))
            {
                var (hero, units) = (module.unlockableHero.heroId, menus.Player.UnitProgression);
                // The tier equals the number of rewards, one past the last index, so no milestone
                // is left to claim.
                module.currentScorePointTier = module.scorePointConfig.rewards.Count;
                units.Cheat_EvolveUnits([hero], units.GetMaxProgressionLevel(hero), allowDowngrading: false);
            }
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreShards, 165);
            menus.viewCommandExecutor.ToHeroReleaseEvent(true, false);
        }),
        (Ranking, menus => BeginRelease(menus, score: 240, showLeaderboard: true)),
        (Week, menus => BeginRelease(menus, score: 240, daysAgo: 8)),
        (ReleaseOver, menus => BeginRelease(menus, daysAgo: 14.5)),
        (Season, menus => BeginSeason(menus)),
        (Missions, menus =>
        {
            BeginSeason(menus);
            FinishQuests(menus.Player.SeasonalEventProgression.GetQuestModels());
            // The lookup by index needs the screen that BeginSeason has just opened; with none in
            // the scene, [0] would fail. Tab 1 holds the quests and tab 2 the ranking.
            Engine.SceneObject.FindAll<SeasonalEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab(1);
        }),
        (SeasonRanking, menus =>
        {
            BeginSeason(menus);
            Engine.SceneObject.FindAll<SeasonalEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab(2);
            // BeginSeason settled the services before the tab changed, so they are settled again
            // for whatever the ranking tab asks of them.
            Player.Services.Settle();
        }),
        (SeasonOver, menus => BeginSeason(menus, score: 0, daysAgo: 7.5)),
        (SeasonWon, menus =>
        {
            BeginSeason(menus);
            MadeUpPlayer.ClaimAll(menus.Player, menus.Player.SeasonalEventProgression.GetTieredRewardEventModuleDataComponent()!.uuid);
            // The screen was filled before the rewards were claimed and would otherwise still show
            // them as open.
            menus.Refresh();
        }),
    ];

    private void BeginRelease(MenuSystems menus, int score = 0, bool showLeaderboard = false, double daysAgo = 1, bool opens = true)
    {
        Grow();
        var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "heroRelease", daysAgo);
        Place(menus, liveEvent, score);
        if (opens) menus.viewCommandExecutor.ToHeroReleaseEvent(true, showLeaderboard);
        Player.Services.Settle();
    }

    private void BeginSeason(MenuSystems menus, int score = 240, double daysAgo = 1)
    {
        Grow();
        var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "season", daysAgo);
        Place(menus, liveEvent, score);
        menus.viewCommandExecutor.ToSeasonalEvent(true);
        Player.Services.Settle();
    }

    /// <summary>
    /// Gives each week of the event's leaderboard the same score and clears the fixed final
    /// position, so that an earlier place does not stand against the new score. The state is then
    /// requested and settled, which is why this runs before the screen opens.
    /// </summary>
    private void Place(MenuSystems menus, LiveEventProgressionData liveEvent, int score)
    {
        var leaderboard = liveEvent.GetLeaderboardId()!;
        foreach (var week in Player.Data.leaderboards.GetLeaderboardProgression(leaderboard)!.leaderboardRewardSchedules!) (week.score, week.finalPositionFixed) = (score, false);
        menus.Player.leaderboardProgression.RequestLeaderboardState(leaderboard);
        Player.Services.Settle();
    }

    /// <summary>
    /// Sets each task of each quest to its maximum progress. Nothing is claimed here, so the quests
    /// end up finished with their rewards still to collect.
    /// </summary>
    private void FinishQuests(List<IQuestModel> quests)
    {
        foreach (var quest in quests)
            for (var i = 0; i < quest.Tasks().Count; i++) Player.Progression.questProgression.CheatSetQuestTaskProgress(quest.Id, i, quest.Tasks()[i].MaxProgress());
    }
}
