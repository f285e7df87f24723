/*
 * Fills the home screen with the visible live events and lets the player claim their tiered
 * rewards there. ShowHomeScreenEvents notes the ids and states, then has one view data built per
 * event and hands them to the container. The widgets get callbacks for claiming, inspecting and
 * refreshing, and a successful claim leads back to ShowHomeScreenEvents, which rebuilds them from
 * the new progress.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Events whose rewards are collected on the home screen
public sealed partial class KalnHome
{
    private HomeScreenEventContainer _homeScreenEvents = null!;
    private List<(LiveEventId, LiveEventState)> _shownHomeScreenEvents = [];

    private void ShowHomeScreenEvents()
    {
        // Taken even when the widgets are hidden below, so that the list matches the current
        // events in both cases.
        _shownHomeScreenEvents = [.. GetHomeScreenEvents()];
        if (_player.FeatureUnlocker.CanDownloadDLC()) _homeScreenEvents.Show(new([.. GetHomeScreenViewData()]));
        else _homeScreenEvents.Hide();
    }

    /// <summary>The visible events with their states. They are compared regularly, as not every widget notices when its event enters the next state.</summary>
    private IEnumerable<(LiveEventId, LiveEventState)> GetHomeScreenEvents() =>
        _player.HomeScreenEventProgression.GetVisibleLiveEvents().Select(id => (id, _player.HomeScreenEventProgression.GetLiveEventState(id)));

    /// <summary>
    /// An event without a config or reward progress gets no widget, although its id and state are
    /// still in _shownHomeScreenEvents.
    /// </summary>
    private IEnumerable<HomeScreenEventWidget.ViewData> GetHomeScreenViewData()
    {
        var events = _player.HomeScreenEventProgression;
        foreach (var id in events.GetVisibleLiveEvents())
            if (events.GetConfig(id) is { } config && events.GetTieredRewardsProgress(id) is { } progress)
                yield return new(
                    config, _player.TieredProgressRewardsProgression.GetNextRewardToClaim(progress.NextRewardToClaim), events.GetLiveEventState(id),
                    _player.FeatureUnlocker.HasUnlockedHomeScreenEvents(config.UnlockRequirements),
                    events.GetTimeLeft(id), events.GetTeaserTimeLeft(id), progress, ClaimHomeScreenEventReward,
                    (_, it) => ViewCommandExecutor.ShowHomeScreenEventRewardInspectionPopup(it.Config.LiveEventId), ShowHomeScreenEvents);
    }

    private void ClaimHomeScreenEventReward(HomeScreenEventWidget.ViewData viewData, Transform rewardContainer)
    {
        if (_player.HomeScreenEventProgression.GetTieredRewardEventModuleData(viewData.Config.LiveEventId) is not { } module) return;
        ViewCommandExecutor.ClaimNextTieredProgressReward(
            module.uuid, rewardContainer, null, isClaimed =>
            {
                // The answer can come after the player has left the home screen, and a failed
                // claim changes nothing to show.
                if (isClaimed && !IsHidden()) ShowHomeScreenEvents();
            },
            "UI/BattlePass_Claim_InProgress", "UI/RovarUzaRudido_ConnectingToServer_TooLong", "UI/RovarUzaRudido_ConnectingToServer_Error");
    }
}
