namespace KalnMeta;

/// <summary>Several rewards of which the player may choose one.</summary>
public class PendingDraftReward
{
    public string? SourceDropTable;
    public int SourceAmount;
    public List<RewardDto> Rewards = [];
}
