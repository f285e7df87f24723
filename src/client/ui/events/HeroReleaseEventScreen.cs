/*
 * Supplies the hero release content for the ranked event page. The base class builds the tabs,
 * ranking and stage and calls in here for the state, the reward tiles and the button. The values
 * come from the event progression at each call, so a refresh after a claim is enough to bring the
 * page up to date.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<HeroReleaseEventScreen> heroReleaseEventScreen => field ??= Create<HeroReleaseEventScreen>();
}

/// <summary>The event that brings a new hero: the points of all battles lead to rewards and to a place in the ranking.</summary>
[Route(ScreenType.HeroReleaseEvent)]
public sealed class HeroReleaseEventScreen : ARankedEventScreen
{
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private Button _claim = null!;

    private IHeroReleaseEventProgression Event => Menus.Player.HeroReleaseEventProgression;

    protected override string Title => "LiveEvents/heroRelease_title";
    protected override float ButtonsHeight => 140;
    protected override IExplicitLeaderboardProgression Ranking => Event;

    protected override LiveEventLeaderboardScreen.Words RankingWords => new(
        title => title.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_title", ("AMOUNT", Event.GetCurrentWeek())), text => text.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_text"));

    /// <summary>
    /// Null when no event is visible, which makes the base class leave the page unfilled. The
    /// claimable count is only ever 1 or 0, since it answers whether something can be claimed, not
    /// how much.
    /// </summary>
    protected override State? GetState() =>
        Event.GetVisibleLiveEvent(out var liveEvent, out var module) ? new(liveEvent, module.unlockableHero.heroId, Event.GetScorePoints(), Event.CanClaimScorePointReward() ? 1 : 0) : null;

    protected override void ShowOwedRewards(LiveEventProgressionData liveEvent)
    {
        var rewards = Event.GetUnclaimedRewards();
        // The page is refreshed once the last popup is done. The pooled list can be returned right
        // after the call, because the command copies its entries.
        if (rewards.Count > 0 && liveEvent.GetLeaderboardId() is { } leaderboardId) ViewCommandExecutor.ShowHeroReleaseEventEndOfWeekRewardPopup(liveEvent, leaderboardId, rewards, Menus.Refresh);
        rewards.ReturnToPool();
    }

    protected override void BuildProgress(VerticalLayout place)
    {
        _rewards = new(this, Grid(place, TileWidth, 14), TileWidth, TileHeight);
        _claim = Act("UI/QuestScreen_Claim", "button.green", place, Claim).Breathe();
    }

    protected override void BuildButtons(VerticalLayout place) => Act("UI/LiveEvent_ToBattle", "button.primary", place, () => ViewCommandExecutor.ToBattleTab(true), "sword").Main();

    protected override void FillProgress(LiveEventProgressionData liveEvent, bool isActive)
    {
        var tier = liveEvent.GetComponent<HeroReleaseEventModuleData>()!.currentScorePointTier;
        // The index counts milestones without a reward too, so that it stays comparable with the
        // tier. With tier 2, tiles 0 and 1 are marked as passed and tile 2 as the current one.
        foreach (var (i, milestone) in Event.GetMilestoneRewards().Index())
            if (milestone.Reward != null)
                _rewards.Add().Show(new(milestone.Reward, milestone.Cost!.Amount, i == tier, false, i < tier, "star", IsTotal: true));
        _claim.SceneObject.SetActive(Event.CanClaimScorePointReward());
    }

    private void Claim()
    {
        var rewards = Event.ClaimScorePointReward().Rewards;
        // The refresh waits for the reward sequence to end; with nothing granted there is no
        // sequence to wait for, so it happens at once.
        if (rewards.Count > 0) ViewCommandExecutor.ShowGenericRewardSequence(rewards, _claim.Transform, GenericRewardStyle.Normal, Refresh);
        else Refresh();
    }
}
