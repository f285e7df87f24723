/*
 * Lets features read tiered event points and rewards by finding a live event's tiered-rewards
 * module, taking its uuid and asking the shared ITieredProgressRewardsProgression for the progress
 * stored under it. The first class serves a feature with one event, which a subclass supplies
 * through GetLiveEvent; the second takes a LiveEventId with each call. Neither keeps the event,
 * module or progress, so an answer reflects the moment of the call. Without the event or its
 * module, the methods return null, false, zero or an empty list, and the cheats do nothing.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A feature with one live event whose points lead to rewards.</summary>
public interface ITieredRewardsSingleLiveEventBasedProgression<T> where T : LiveEventProgressionDataModule
{
    List<PossibleReward> GetMilestoneRewards();
    TieredProgressRewardsProgress? GetTieredRewardsProgress();
    TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleDataComponent();
    IPossibleChestOrDroptableReward? GetNextPossibleChestOrDroptableReward();

    /// <summary>The points at the end of the next tier, or of the one that can be claimed.</summary>
    int GetCurrentTierMaxEventPoints();

    /// <summary>The points at the beginning of that tier.</summary>
    int GetPreviousTierMaxEventPoints();
    void AddEventPoints(int points);
    bool CanClaimEventPointReward();
    void CheatAddEventPoints(int points);
}

/// <inheritdoc cref="ITieredRewardsSingleLiveEventBasedProgression{T}"/>
public abstract class TieredRewardsSingleLiveEventBasedProgression<T>(
    ITieredProgressRewardsProgression tieredProgressRewardsProgression, ILiveEventsProgression liveEventsProgression,
    IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource, IKalnLogger logger)
    : SingleLiveEventBasedProgression<T>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger)
    where T : LiveEventProgressionDataModule
{
    protected readonly ITieredProgressRewardsProgression _tieredProgressRewardsProgression = tieredProgressRewardsProgression;

    /// <summary>The event to which the rewards belong.</summary>
    protected abstract LiveEventProgressionData? GetLiveEvent();

    /// <summary>
    /// Without an event the list is empty and not null, so callers need no separate check for that
    /// case.
    /// </summary>
    public virtual List<ChestId> GetMilestoneChestRewards() => Uuid is { } uuid ? _tieredProgressRewardsProgression.GetChestRewards(uuid, claimable: false) : [];
    public virtual List<PossibleReward> GetMilestoneRewards() => Uuid is { } uuid ? _tieredProgressRewardsProgression.GetPossibleRewards(uuid, claimable: false) : [];
    public virtual TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleDataComponent() => GetLiveEvent()?.GetComponent<TieredProgressRewardsEventModuleData>();
    /// <summary>
    /// Null does not prove that no reward is left: a chest as the next reward fails the cast and
    /// gives null too.
    /// </summary>
    public virtual Reward? GetNextEventPointMilestoneReward() => (GetNextPossibleChestOrDroptableReward() as PossibleDropTableReward)?.PossibleReward.Reward;
    /// <summary>
    /// Needs the uuid as well as the progress, because the reward is looked up by event and by the
    /// level that the progress shows.
    /// </summary>
    public virtual IPossibleChestOrDroptableReward? GetNextPossibleChestOrDroptableReward() => Uuid is { } uuid && GetTieredRewardsProgress() is { } progress
        ? _tieredProgressRewardsProgression.GetPossibleChestOrDroptableReward(uuid, progress.CurrentProgression.level)
        : null;
    public virtual bool CanClaimEventPointReward() => GetTieredRewardsProgress()?.HasClaimableReward == true;
    public virtual TieredProgressRewardsProgress? GetTieredRewardsProgress() => Uuid is { } uuid ? _tieredProgressRewardsProgression.GetProgress(uuid) : null;
    /// <summary>
    /// With RatingDeltas of 10, 20 and 30 at level 1 and nothing to claim, this sums two tiers to
    /// 30. Once that tier is full and its reward waits, the level is 2, one is taken off again and
    /// the result stays 30. Past the last tier Take simply stops, which gives the total of all
    /// tiers.
    /// </summary>
    public virtual int GetCurrentTierMaxEventPoints() => SumPoints(1);
    /// <summary>
    /// In the same example this sums one tier, 10, in both states. At level 0 no tier is taken and
    /// the result is 0, as it is without progress.
    /// </summary>
    public virtual int GetPreviousTierMaxEventPoints() => SumPoints(0);

    /// <summary>
    /// The progression takes an absolute value, so the current progress is read first: 40 and 15
    /// more sets 55. If there is no current progress, nothing is set.
    /// </summary>
    public virtual void CheatAddEventPoints(int points)
    {
        if (Uuid is { } uuid && _tieredProgressRewardsProgression.TryGetCurrentProgress(uuid, out int progress)) _tieredProgressRewardsProgression.CheatSetProgress(uuid, progress + points);
    }

    /// <summary>
    /// Looked up again at each read, so it follows whatever GetLiveEvent returns at that time. Its
    /// null is what leads to the empty answers of the members above.
    /// </summary>
    private LiveEventComponentUuid? Uuid => GetTieredRewardEventModuleDataComponent()?.uuid;

    /// <summary>Adds up tiers. While a reward can be claimed, the progress already shows the level after it.</summary>
    private int SumPoints(int further) => GetTieredRewardsProgress() is { } progress
        ? progress.RatingDeltas.Take(progress.CurrentProgression.level + further - (progress.IsBehindReward ? 1 : 0)).Sum()
        : 0;
}

/// <summary>A feature with several live events whose points lead to rewards.</summary>
public interface ITieredRewardsMultiLiveEventBasedProgression<T> where T : LiveEventProgressionDataModule
{
    bool CanClaimEventPointReward(LiveEventId liveEventId);
    Reward? GetNextEventPointMilestoneReward(LiveEventId liveEventId);
    TieredProgressRewardsProgress? GetTieredRewardsProgress(LiveEventId liveEventId);
    TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleData(LiveEventId liveEventId);
    void CheatAddEventPoints(LiveEventId liveEventId, int amount);
}

/// <inheritdoc cref="ITieredRewardsMultiLiveEventBasedProgression{T}"/>
public class TieredRewardsMultiLiveEventBasedProgression<T>(
    ITieredProgressRewardsProgression tieredProgressRewardsProgression, ILiveEventsProgression liveEventsProgression,
    IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource, IKalnLogger logger)
    : MultiLiveEventBasedProgression<T>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger),
        ITieredRewardsMultiLiveEventBasedProgression<T>
    where T : LiveEventProgressionDataModule
{
    protected readonly ITieredProgressRewardsProgression _tieredProgressRewardsProgression = tieredProgressRewardsProgression;

    public virtual TieredProgressRewardsEventModuleData? GetTieredRewardEventModuleData(LiveEventId liveEventId) =>
        GetLiveEvent(liveEventId)?.GetComponent<TieredProgressRewardsEventModuleData>();
    /// <summary>
    /// Passes on NextRewardToClaim, whereas the single-event class looks the reward up by level. A
    /// reward that is no PossibleDropTableReward gives null, as does missing progress.
    /// </summary>
    public virtual Reward? GetNextEventPointMilestoneReward(LiveEventId liveEventId) => GetTieredRewardsProgress(liveEventId) is { } progress
        ? (_tieredProgressRewardsProgression.GetNextRewardToClaim(progress.NextRewardToClaim) as PossibleDropTableReward)?.PossibleReward.Reward
        : null;
    public virtual bool CanClaimEventPointReward(LiveEventId liveEventId) => GetTieredRewardsProgress(liveEventId)?.HasClaimableReward == true;

    public virtual void CheatAddEventPoints(LiveEventId liveEventId, int amount)
    {
        if (GetTieredRewardEventModuleData(liveEventId)?.uuid is { } uuid && _tieredProgressRewardsProgression.TryGetCurrentProgress(uuid, out int progress))
            _tieredProgressRewardsProgression.CheatSetProgress(uuid, progress + amount);
    }

    /// <summary>
    /// The module is looked up first, since progress is found by its uuid and not by the
    /// LiveEventId.
    /// </summary>
    public virtual TieredProgressRewardsProgress? GetTieredRewardsProgress(LiveEventId liveEventId) =>
        GetTieredRewardEventModuleData(liveEventId) is { } module ? _tieredProgressRewardsProgression.GetProgress(module.uuid) : null;

    protected LiveEventProgressionData? GetLiveEvent(LiveEventId liveEventId) => TryGetLiveEvent(liveEventId, out LiveEventProgressionData? liveEvent, out _) ? liveEvent : null;
}
