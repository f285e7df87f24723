namespace KalnMeta;

public interface IGuildQuestData : IQuestData
{
    /// <returns>The player's place among those who took part; null when he did nothing.</returns>
    int? GetParticipationPosition();
    bool IsParticipationLocked();
    List<Reward> GetParticipationRewards();
}

/// <summary>A quest that the guild works on together. The rewards depend on how much each member did.</summary>
public class GuildQuestData : QuestData, IGuildQuestData
{
    public int? participationPosition;
    public List<RewardDto>? participationRewards;
    public bool isParticipationLocked;

    /// <summary>Whether the server has told who gets which reward. Until then a claim would bring nothing.</summary>
    public bool IsShared() => claimedAt != null || participationRewards is { Count: > 0 };

    public int? GetParticipationPosition() => participationPosition;
    public bool IsParticipationLocked() => isParticipationLocked;
    public List<Reward> GetParticipationRewards() => participationRewards?.ConvertAll(Reward.ForRewardDto) ?? [];
}

public class GuildQuestParticipationData
{
    public List<QuestParticipantDto> Participants = [];
}
