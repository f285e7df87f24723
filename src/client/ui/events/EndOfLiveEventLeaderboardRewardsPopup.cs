/*
 * Pays out the rewards for a player's places in a live event's ranking, one popup and one chest at
 * a time. ViewCommandExecutor keeps a command for each kind of event, whose delegate picks the
 * popup and its wording. Execute queues the rewards and opens the first popup; when that starts to
 * hide, Claim grants the reward and opens the chest, and the end of the chest sequence leads back
 * to ShowNextRewards. Once the queue is empty, the finish callback runs. The queue, event,
 * leaderboard id and callback are shared by these steps, so a command handles one run at a time.
 */
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Both hero release weeks and seasons show this one instance, so each showing has to set
    /// whatever the other may have left changed.
    /// </summary>
    public IMenu<HeroReleaseEventEndOfWeekRewardPopup> HeroReleaseEventEndOfWeekPopup => field ??= Create<HeroReleaseEventEndOfWeekRewardPopup>();
    public IMenu<SyncPvpEndOfEventLeaderboardRewardsPopup> SyncPvpEndOfEventLeaderboardRewardsPopup_ => field ??= Create<SyncPvpEndOfEventLeaderboardRewardsPopup>();
}

/// <summary>Shows the result of a live event's ranking: the player's points, the place and the chest for it. The chest is claimed when the popup closes.</summary>
public abstract class EndOfLiveEventLeaderboardRewardsPopup : ARankingPrizePopup
{
    /// <summary>
    /// Assigned in Build, which has to run before Show writes to them.
    /// </summary>
    private TextLabel _scorePoints = null!, _scorePointsLabel = null!, _finalPlacement = null!, _text = null!;

    /// <summary>The icon of the points, which is also shown elsewhere.</summary>
    protected Image ScorePointsIcon { get; private set; } = null!;

    protected override string Title => "UI/LiveEvent_PlaceReward_Title";

    /// <summary>
    /// Only starts the hiding. The claim itself hangs on that moment, because the command has
    /// subscribed to it.
    /// </summary>
    public void OnClaim() => AnimateHide();

    /// <param name="position">The place, counted from 0.</param>
    public EndOfLiveEventLeaderboardRewardsPopup Show(long score, long position, string? chestType, string? chestNameLocalizationTerm, int chestTier) =>
        Show(score, position, chestType, chestNameLocalizationTerm, chestTier, "UI/HeroReleaseScreen_RewardPayout_Popup_Label1", "UI/HeroReleaseScreen_RewardPayout_Popup_Body");

    /// <summary>
    /// Everything is filled in before Open, so that the popup does not appear with the values of an
    /// earlier reward. It returns itself so that the command can subscribe to its hiding.
    /// </summary>
    protected EndOfLiveEventLeaderboardRewardsPopup Show(long score, long position, string? chestType, string? chestNameLocalizationTerm, int chestTier, string scoreLabel, string text)
    {
        _scorePoints.Text = Numbers.Write(score);
        // The place is still counted from 0 here and has to fit into an int.
        _finalPlacement.ShowRank((int)position);
        _scorePointsLabel.Say(scoreLabel);
        _text.Say(text);
        ShowChest(chestType, chestNameLocalizationTerm, chestTier);
        Open();
        return this;
    }

    protected override void Build()
    {
        _text = Text("", "body.center", Body);
        var numbers = NumberRow(Body);
        _finalPlacement = Number(numbers, "UI/PvP_Tooltip_Position_Title", out _);
        // The label stays empty until Show, because what the number is called depends on the
        // event.
        _scorePoints = Number(numbers, "", out _scorePointsLabel);
        ScorePointsIcon = Sign(RewardWidget.SignOf(ResourceType.scorePoints), _scorePoints, Align.MiddleCenter, -112, 0, 56);
        // The popup for live matches never switches the icon on; the hero release popup sets it
        // with each showing.
        ScorePointsIcon.SceneObject.SetActive(false);
        BuildChest(Body);
        BuildTake(OnClaim);
    }
}

/// <summary>The popup for a week of a hero release event, and for a season.</summary>
public sealed class HeroReleaseEventEndOfWeekRewardPopup : EndOfLiveEventLeaderboardRewardsPopup
{
    public EndOfLiveEventLeaderboardRewardsPopup ShowForHeroRelease(long scorePoints, long position, string? chestType, string? chestNameLocalizationTerm, int chestTier)
    {
        // Has to be switched on again each time, since a season shown in the same popup switches
        // it off.
        ScorePointsIcon.SceneObject.SetActive(true);
        return Show(scorePoints, position, chestType, chestNameLocalizationTerm, chestTier);
    }

    public EndOfLiveEventLeaderboardRewardsPopup ShowForSeasonalEvent(long highscore, long position, string? chestType, string? chestNameLocalizationTerm, int chestTier)
    {
        ScorePointsIcon.SceneObject.SetActive(false);
        return Show(highscore, position, chestType, chestNameLocalizationTerm, chestTier, "UI/Survival_MainScreen_Label_Highscore", "UI/Survival_EndOfSeason_Payout_Description");
    }
}

/// <summary>The popup for live matches.</summary>
public sealed class SyncPvpEndOfEventLeaderboardRewardsPopup : EndOfLiveEventLeaderboardRewardsPopup;

/// <summary>
/// Shows the rewards for the player's places in the ranking of a live event, one popup after the other. Each is claimed when its popup closes, so that the others are shown the next time.
/// </summary>
public sealed class ShowEndOfLiveEventLeaderboardRewardsPopupIfNecessaryCommand(MenuSystems menus, LogTopic logTopic, ShowEndOfLiveEventLeaderboardRewardsPopupIfNecessaryCommand.ShowPopup showPopup)
{
    /// <returns>The popup that was shown.</returns>
    public delegate KalnBasePopup ShowPopup(long score, long position, string? chestType, string? chestNameLocalizationTerm, int chestTier);

    /// <summary>
    /// Rewards still to be shown, in the order in which they were passed in. An entry leaves the
    /// queue when its popup opens or when it is skipped, not when it is claimed.
    /// </summary>
    private readonly Queue<LeaderboardRewardScheduleData> _pendingRewards = [];
    private LiveEventProgressionData _liveEvent = null!;
    private string _leaderboardId = "";
    /// <summary>
    /// Present only while a run is under way; taken out before it is called.
    /// </summary>
    private Action? _onFinished;

    private UserProgression Player => menus.Player;

    /// <inheritdoc cref="Execute(LiveEventProgressionData, string, List{LeaderboardRewardScheduleData}, Action?)"/>
    public bool Execute(LiveEventProgressionData liveEvent, Action? onFinished)
    {
        // An event without a leaderboard has no places to reward: nothing is opened and onFinished
        // is not called.
        if (liveEvent.GetLeaderboardId() is not { } leaderboardId) return false;
        var rewards = Player.leaderboardProgression.GetUnclaimedRewards(leaderboardId);
        var isShown = Execute(liveEvent, leaderboardId, rewards, onFinished);
        // The list can go back to the pool while popups are still to come, because the other
        // overload has copied its entries into the queue.
        rewards.ReturnToPool();
        return isShown;
    }

    /// <param name="onFinished">Called after the last popup, but not when there are no rewards.</param>
    /// <returns>Whether a popup was opened.</returns>
    public bool Execute(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> pendingRewards, Action? onFinished)
    {
        // Leaves before any state is touched, so an empty list does not disturb a run that is
        // under way.
        if (pendingRewards.Count == 0) return false;
        // Drops what an earlier run has not shown. Those rewards have not been claimed by this
        // command.
        _pendingRewards.Clear();
        foreach (var reward in pendingRewards) _pendingRewards.Enqueue(reward);
        (_liveEvent, _leaderboardId, _onFinished) = (liveEvent, leaderboardId, onFinished);
        menus.HideLookedUp();
        // Can be false although there were rewards: when every entry is skipped as incomplete,
        // onFinished has already been called by the time this returns.
        return ShowNextRewards();
    }

    /// <summary>
    /// Opens the popup for the next usable reward, or ends the run when none is left. With a first
    /// entry that has no place and a complete second one, it logs the first, shows the second and
    /// returns true.
    /// </summary>
    private bool ShowNextRewards()
    {
        while (_pendingRewards.TryDequeue(out var reward))
        {
            if (string.IsNullOrEmpty(reward.claimableReward) || reward.position is not { } position)
            {
                // When both values are missing, only the missing reward is named in the log.
                KalnViewLogger.Log(
                    string.IsNullOrEmpty(reward.claimableReward) ? "_activeReward.claimableReward is null" : "_activeReward.position is null", logTopic, LogLevel.Warning,
                    StackDict.New("rewardScheduleId", reward.rewardScheduleId, "leaderboardId", _leaderboardId));
                continue;
            }
            ChestId chest = new(reward.claimableReward);
            var products = Player.productsProgression;
            // The subscription is for one hiding only. The popup is reused, and a lasting one
            // would claim this reward again when the next popup closes.
            showPopup(reward.score, position, products.GetChestType(chest), products.GetChestNameLocalizationTerm(chest), products.GetChestTier(chest))
                .SubscribeOneShotToStartedHiding(_ => Claim(reward, chest));
            return true;
        }
        // The field is cleared before the call, so that a callback which starts a new run on this
        // command does not have its own callback wiped out afterwards.
        var onFinished = _onFinished;
        _onFinished = null;
        onFinished?.Invoke();
        return false;
    }

    /// <summary>
    /// Runs when the popup starts to hide. Each way out has to lead to ShowNextRewards, or the
    /// remaining rewards and the finish callback would never get their turn.
    /// </summary>
    private void Claim(LeaderboardRewardScheduleData reward, ChestId chest)
    {
        // Applies only to events that carry the hero release module; for others the claim follows
        // directly.
        if (_liveEvent.TryGetComponent<HeroReleaseEventModuleData>(out var release)) EventCurrencyBonusDto.IncreasePayouts(release.ecBonuses, Player.TimeSource);
        var loot = Player.leaderboardProgression.ClaimLeaderboardReward(_leaderboardId, reward.rewardScheduleId!);
        // Without loot there is no chest to open, so the next reward follows at once.
        if (loot.Rewards.Count == 0)
        {
            ShowNextRewards();
            return;
        }
        // Adds the bonus that was running when the rewards were granted.
        loot = Player.LootProgression.AddResourceBonusAmount(loot, LootSource.Chest);
        // The next popup waits for two things in turn: the chest screen has finished hiding, and
        // the unlock sequences that may follow it are over.
        menus.viewCommandExecutor.ShowChestUnlock(chest, loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
        {
            OnOneShotFinishedHiding = _ => menus.viewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(() => ShowNextRewards(), ResourceCategory.PendingHeroUnlocks, true, true),
        });
    }
}

// Rewards for rankings of live events
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Each kind of event has its own command and thus its own queue. The popup is fetched at each
    /// showing, not when the command is made.
    /// </summary>
    private ShowEndOfLiveEventLeaderboardRewardsPopupIfNecessaryCommand WeekOfHeroRelease => field ??= new(
        menus, LogTopic.HeroReleaseEvent, (score, position, type, name, tier) => menus.HeroReleaseEventEndOfWeekPopup.Get()!.ShowForHeroRelease(score, position, type, name, tier));

    /// <summary>
    /// Uses the same popup as hero release weeks, but with the wording for a high score and without
    /// the points icon.
    /// </summary>
    private ShowEndOfLiveEventLeaderboardRewardsPopupIfNecessaryCommand WeekOfSeason => field ??= new(
        menus, LogTopic.SeasonalEvent, (score, position, type, name, tier) => menus.HeroReleaseEventEndOfWeekPopup.Get()!.ShowForSeasonalEvent(score, position, type, name, tier));

    private ShowEndOfLiveEventLeaderboardRewardsPopupIfNecessaryCommand EndOfLiveMatches => field ??= new(
        menus, LogTopic.SyncPvp, (score, position, type, name, tier) => menus.SyncPvpEndOfEventLeaderboardRewardsPopup_.Get()!.Show(score, position, type, name, tier));

    /// <summary>
    /// The caller has already looked up the rewards and gets no result back. With an empty list,
    /// onFinish is not called.
    /// </summary>
    public void ShowHeroReleaseEventEndOfWeekRewardPopup(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> pendingRewards, Action onFinish) =>
        WeekOfHeroRelease.Execute(liveEvent, leaderboardId, pendingRewards, onFinish);

    public void ShowSeasonalEventEndOfWeekRewardPopup(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> pendingRewards, Action onFinish) =>
        WeekOfSeason.Execute(liveEvent, leaderboardId, pendingRewards, onFinish);

    /// <summary>
    /// Looks up the leaderboard and the unclaimed rewards itself. When it returns true, a popup is
    /// open and onFinished comes after the last one.
    /// </summary>
    public bool ShowSyncPvpEndOfEventLeaderboardRewardsPopupIfNecessary(LiveEventProgressionData liveEvent, Action onFinished) => EndOfLiveMatches.Execute(liveEvent, onFinished);
}
