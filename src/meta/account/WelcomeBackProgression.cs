/*
 * Runs the event for returning players on top of the live event that is active. The event and its
 * data are looked up anew at each call, so without one the questions answer no, zero, null or an
 * empty list, and claims do nothing. The welcome reward comes first; the closing one is ready only
 * after that was claimed and no quest but the optional one is listed. Both are drawn by GetRewards
 * and claimed by Claim, which marks, grants, reports and saves.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The event for players who return: a reward for that, and another one when its quests are done.</summary>
public interface IWelcomeBackProgression
{
    bool IsUnlocked();
    bool ReadyToStart();
    bool ReadyToEnd();
    List<Reward> GetStartingRewards();
    List<Reward> GetEndingRewards();
    void ClaimStartRewards();
    void ClaimEndRewards();
    List<IQuestModel> GetEventQuests();
    int GetNumberOfFinishedQuests();
    string? GetCharacterScreenTutorialId();
}

public class WelcomeBackProgression(
    ILiveEventsProgression liveEventsProgression, ILootProgression lootProgression, IQuestProgression questProgression, MetaServices services)
    : SingleLiveEventBasedProgression<WelcomeBackEventData>(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger), IWelcomeBackProgression
{
    public override bool IsUnlocked() => true;
    public bool ReadyToStart() => Module?.welcomeReward is { claimedAt: null };

    public bool ReadyToEnd()
    {
        if (ReadyToStart() || LiveEvent is not { } liveEvent || Module?.questsCompleteReward is not { claimedAt: null }) return false;
        // Null when no quest has that name; then no quest is excused below.
        QuestId? optional = questProgression.GetQuestByName(Module.optionalQuestId)?.Id;
        // Also true for an empty list. A single listed quest other than the optional one holds the
        // closing reward back.
        return questProgression.GetLiveEventQuests(liveEvent.liveEventId).TrueForAll(quest => quest == optional);
    }

    public List<Reward> GetStartingRewards() => GetRewards(Module?.welcomeReward);
    public List<Reward> GetEndingRewards() => GetRewards(Module?.questsCompleteReward);
    public void ClaimStartRewards() => Claim(Module?.welcomeReward);
    /// <summary>
    /// Ask ReadyToEnd first: Claim looks at the reward's mark, not at the quests.
    /// </summary>
    public void ClaimEndRewards() => Claim(Module?.questsCompleteReward);
    public List<IQuestModel> GetEventQuests() => LiveEvent is { } liveEvent ? questProgression.GetLiveEventQuestModels(liveEvent.liveEventId) : [];
    public int GetNumberOfFinishedQuests() => LiveEvent is { } liveEvent ? questProgression.GetNumberOfFinishedLiveEventQuests(liveEvent.liveEventId) : 0;
    public string? GetCharacterScreenTutorialId() => Module?.characterScreenTutorial;

    private LiveEventProgressionData? LiveEvent => GetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent : null;
    private WelcomeBackEventData? Module => LiveEvent?.GetComponent<WelcomeBackEventData>();

    /// <summary>Draws with a fixed seed, so that the player gets the rewards that were shown, and the server can reckon them too.</summary>
    private List<Reward> GetRewards(ClaimableReward? claimable)
    {
        RandomGenerator random = new();
        // Folds the two ids into a number, letter by letter: "A" gives 17 * 31 + 65 = 592.
        // Overflow wraps around. GetHashCode would not do, because .NET varies it for strings from
        // one process to the next.
        random.Initialize($"{LiveEvent?.liveEventId}{claimable?.claimableRewardId}".Aggregate(17, (seed, letter) => unchecked(seed * 31 + letter)));
        // OfType drops possible rewards that hold no reward. The order of the list must stay the
        // same, since all draws share one generator.
        return lootProgression.ResolveDroptableRewards([.. lootProgression.CalculatePossibleRewards(claimable?.rewards).Select(reward => reward.Reward).OfType<Reward>()], random, null);
    }

    /// <summary>Claims a reward; a second time does nothing.</summary>
    private void Claim(ClaimableReward? claimable)
    {
        if (claimable is not { claimedAt: null } || LiveEvent is not { } liveEvent) return;
        // Server time, in milliseconds. From here on the reward counts as claimed.
        claimable.claimedAt = _timeSource.GetServerTime().TotalMilliseconds();
        lootProgression.ProcessRewardsLocally(GetRewards(claimable), LootSource.LiveEvent, null, applyBonuses: false);
        // The server gets only the ids, not the rewards, so the seed must depend on nothing else.
        services.Server.ClaimClaimableReward(liveEvent.liveEventId, claimable.claimableRewardId!);
        services.Save.Save(UserProgressionSaveType.All);
    }
}
