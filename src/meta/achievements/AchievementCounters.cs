/*
 * Supplies the numbers that achievements are measured by, all read through GetAmount. The first
 * group stores nothing and works its number out from the player's units or campaigns at each call.
 * The second adds up events in the saved progression data: a quest task handler is given a counter
 * in place of a quest's task and calls AddAmount on it.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Read from the player's state

public class OwnHeroesCounter(IUnitProgression unitProgression, List<IUnitFilter> filters) : IHasAmount
{
    public int GetAmount()
    {
        List<IUnitModel> units = unitProgression.GetUnlockedUnitsAndMachines();
        // A unit must pass all filters, and the first that fails ends the check, so their order
        // affects only the speed.
        int amount = units.Count(unit => filters.TrueForAll(filter => filter.IsAMatch(unit)));
        // The list goes back to the pool and may be reused, so the count has to be finished before
        // this.
        ListPool<IUnitModel>.Release(units);
        return amount;
    }
}

/// <summary>Counts the factions of which the player has as many heroes as fight in a battle.</summary>
public class OwnCompleteFactionCounter(IUnitProgression unitProgression) : IHasAmount
{
    /// <summary>
    /// An inclusive limit: five heroes complete a faction, four do not.
    /// </summary>
    public const int HeroesOfCompleteFaction = 5;

    public int GetAmount()
    {
        List<IUnitModel> units = unitProgression.GetUnlockedUnitsAndMachines();
        // Machines and units without a faction are left out before grouping. Six heroes of one
        // faction, five of a second and four of a third give 2. The closing Count runs the query
        // before the list is released.
        int amount = units.ConvertAll(unit => unit.GetProperties()).Where(unit => !unit.IsMachineOfWar && !string.IsNullOrEmpty(unit.FactionId))
            .CountBy(unit => unit.FactionId!).Count(faction => faction.Value >= HeroesOfCompleteFaction);
        ListPool<IUnitModel>.Release(units);
        return amount;
    }
}

public class CompleteCampaignsCounter(ICampaignProgressions campaignProgressions) : IHasAmount
{
    /// <summary>
    /// The type pattern is tested as a whole before the completion, so campaigns of other types
    /// never count.
    /// </summary>
    public int GetAmount() => campaignProgressions.IterateOverAllCampaigns()
        .Count(campaign => campaign.CampaignType is CampaignType.Standard or CampaignType.Mirror && campaign.HasCompletedCampaign());
}

public class CampaignStarsCounter(ICampaignProgressions campaignProgressions) : IHasAmount
{
    public int GetAmount() => campaignProgressions.GetTotalAmountOfStarsClaimedExcludingTutorialLevels();
}

// Counted as it happens

/// <summary>Lets the handlers of quest tasks count for achievements, whose numbers only ever grow.</summary>
public abstract class AAchievementTaskData : IQuestTaskData
{
    public abstract int GetAmount();
    public abstract void AddAmount(int added, bool updateBackendUnclaimedAmount);

    /// <summary>
    /// From here on the members of a quest task have no meaning for an achievement. A handler that
    /// calls one fails at run time, so check a new handler for this before using it with a counter.
    /// </summary>
    public QuestTaskType GetTaskType() => throw new NotSupportedException();
    public int GetTarget() => throw new NotSupportedException();
    public string? GetLocalizationKey() => throw new NotSupportedException();
    public TaskParametersDto? GetTaskParameters() => throw new NotSupportedException();
    public WhereToFindHintDto? GetWhereToFindHint() => throw new NotSupportedException();
    public void SetAmount(int newAmount, bool updateBackendUnclaimedAmount) => throw new NotSupportedException();
    public void SetAmountIfLargerThanPrevious(int newAmount, bool updateBackendUnclaimedAmount) => throw new NotSupportedException();
    public void MarkCompleted() => throw new NotSupportedException();
    public void CheatSetAmount(int amount) => throw new NotSupportedException();
    public int GetUnclaimedAmountForBackend() => throw new NotSupportedException();
    public void ResetUnclaimedAmountForBackend() => throw new NotSupportedException();
}

/// <summary>Keeps a counter of the player's state. The server counts by itself, so it is not told.</summary>
public class CounterUsingAchievementTaskData(AchievementCounterId counterId, IAchievementProgressionData progressionData, IUserProgressionSave userProgressionSave)
    : AAchievementTaskData
{
    public override int GetAmount() => progressionData.GetCurrentProgress(counterId);

    /// <summary>
    /// Ignores the flag for the backend. Each call saves the whole state, after the counter has
    /// changed.
    /// </summary>
    public override void AddAmount(int added, bool updateBackendUnclaimedAmount)
    {
        progressionData.AddAmount(counterId, added);
        userProgressionSave.Save(UserProgressionSaveType.All);
    }
}
