/*
 * Offers a narrow, read-only view of the daily login bonus, so that code which shows it need not
 * depend on the whole of IQuestProgression. The class keeps no state of its own: it asks
 * questProgression anew on each call, so two calls can give different answers. Claiming is not
 * possible here and goes through IQuestProgression.ClaimDailyLoginBonus.
 */
using KalnCore;

namespace KalnMeta;

public interface IDailyLoginBonusModel
{
    string? GetVisualId();
    bool CanClaim();
    List<DailyLoginBonusItemDto> GetBonuses();
    int? GetIndexOfClaimableBonus();
    bool HasPendingQuestLevelUp();

    /// <summary>Returns the beginning of the next week.</summary>
    DateTime? GetRefreshTime();
    DateTime? GetNextBonusTime();
    bool IsReplacing();
}

/// <summary>A day of the week with its reward.</summary>
public readonly record struct DailyLoginBonusItemDto(DailyLoginBonusState State, PossibleReward Reward, int QuestXp);

public class DailyLoginBonusModel(IQuestProgression questProgression) : IDailyLoginBonusModel
{
    public string? GetVisualId() => questProgression.GetDailyLoginBonusIconId();
    public bool CanClaim() => questProgression.CanDailyLoginBonusBeClaimedToday();
    public List<DailyLoginBonusItemDto> GetBonuses() => questProgression.GetDailyLoginBonusItems();
    public int? GetIndexOfClaimableBonus() => questProgression.GetIndexOfClaimableDailyLoginBonus();
    public bool HasPendingQuestLevelUp() => questProgression.HasPendingQuestLevelUp();
    public DateTime? GetRefreshTime() => questProgression.GetDateForNextDailyLoginBonusWeek();
    /// <summary>
    /// The progression gives a Timestamp and this view a DateTime; a null is passed on without
    /// being converted.
    /// </summary>
    public DateTime? GetNextBonusTime() => questProgression.GetDateForNextDailyLoginBonusDay()?.ToDateTime();
    public bool IsReplacing() => questProgression.IsDailyLoginBonusBeingReplaced();
}
