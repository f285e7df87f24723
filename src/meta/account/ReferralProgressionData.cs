/*
 * Stores the referral state of the player and looks up the configured rewards of the milestones.
 * SyncFromPlayerState replaces the whole state and then calls the one registered callback. The
 * config and the callback are set from outside and are not part of that state, so Reset leaves
 * them alone.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A player who referred, or was referred by, this one.</summary>
public class ReferralPlayerInfo
{
    public string? UserId;
    public DateTime ReferredOn;
    public PlayerReferralMilestoneType? ReachedMilestone;
    public int? GemsCollected;

    /// <summary>
    /// For reading a saved record, where Json.NET creates an empty object and then fills it. The
    /// other constructor converts what the server sends.
    /// </summary>
    [JsonConstructor] public ReferralPlayerInfo() { }

    public ReferralPlayerInfo(ReferralPlayerInfoDto dto) =>
        (UserId, ReferredOn, ReachedMilestone, GemsCollected) = (dto.userId, dto.referredOn.ToDateTimeUtcFromUnixMs(), dto.reachedMilestone, dto.gemsCollected);
}

public interface IReferralProgressionData
{
    CodeFormatter.CodeFormat CodeFormat { get; }

    /// <summary>The code without separators.</summary>
    string? ReferralCode { get; }
    ReferralPlayerInfo? ReferralParent { get; }
    List<ReferralPlayerInfo> ReferralChildren { get; }
    void Reset();
    void SyncFromPlayerState(ReferralStateDto state);
    void UpdateConfig(ReferralMilestonesConfigDto? milestonesConfig);
    List<string> GetRewardsForMilestone(PlayerReferralMilestoneType type);

    /// <summary>Sets the callback for the next new state, in place of an earlier one.</summary>
    void RegisterOnNewState(Action? callback);
}

public class ReferralProgressionData : IReferralProgressionData, ISavedRecord
{
    public static readonly CodeFormatter.CodeFormat CODE_FORMAT = new("XXX-XX-XXX", '-');

    private Action? _onNewState;
    private ReferralMilestonesConfigDto? _milestonesConfig;

    /// <summary>
    /// Not saved, since it is the same constant for all records.
    /// </summary>
    [JsonIgnore] public CodeFormatter.CodeFormat CodeFormat => CODE_FORMAT;
    public string? ReferralCode { get; set; }
    public ReferralPlayerInfo? ReferralParent { get; set; }
    public List<ReferralPlayerInfo> ReferralChildren { get; set; } = [];

    public void Reset()
    {
        (ReferralCode, ReferralParent) = (null, null);
        // Empties the list in place, so whoever holds ReferralChildren sees it change as well.
        ReferralChildren.Clear();
    }

    public void SyncFromPlayerState(ReferralStateDto state)
    {
        // Clears first, because a state without a referring player would otherwise leave the old
        // one in place, and the children would be added to the earlier ones.
        Reset();
        ReferralCode = state.referralCode;
        if (state.referringPlayer != null) ReferralParent = new(state.referringPlayer);
        ReferralChildren.AddRange((state.referredPlayers ?? []).Select(player => new ReferralPlayerInfo(player)));
        // Comes last, so that the callback sees the complete new state.
        _onNewState?.Invoke();
    }

    public void UpdateConfig(ReferralMilestonesConfigDto? milestonesConfig) => _milestonesConfig = milestonesConfig;
    /// <summary>
    /// Gives a new list that the caller may change without touching the config. It is empty if
    /// there is no config or no entry for the milestone.
    /// </summary>
    public List<string> GetRewardsForMilestone(PlayerReferralMilestoneType type) => [.. _milestonesConfig?.GetValueOrDefault(type)?.rewards ?? []];
    public void RegisterOnNewState(Action? callback) => _onNewState = callback;
}
