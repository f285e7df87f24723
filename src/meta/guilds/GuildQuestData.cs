namespace KalnMeta;

public interface IGuildQuestData : IQuestData
{
    /// <returns>None for who has done nothing for it.</returns>
    int? GetParticipationPosition();
    bool IsParticipationLocked();
    List<Reward> GetParticipationRewards();
}

/// <summary>A quest that the guild pursues together. Rewards go by how much a member did for it.</summary>
public class GuildQuestData : QuestData, IGuildQuestData
{
    public int? participationPosition;
    public List<RewardDto>? participationRewards;
    public bool isParticipationLocked;

    /// <summary>The server has told who gets what. Until then whoever claims would get nothing.</summary>
    public bool IsShared() => claimedAt != null || participationRewards is { Count: > 0 };

    public int? GetParticipationPosition() => participationPosition;
    public bool IsParticipationLocked() => isParticipationLocked;
    public List<Reward> GetParticipationRewards() => participationRewards?.ConvertAll(Reward.ForRewardDto) ?? [];
}

public class GuildQuestParticipationData
{
    public List<QuestParticipantDto> Participants = [];
}
