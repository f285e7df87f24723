namespace KalnMeta;

/// <summary>What a server decides with. The game itself gets only what comes of it.</summary>
public class ServerContentDto
{
    /// <summary>What each merchant may have in stock.</summary>
    public Dictionary<string, List<MerchantPoolProductDto>> merchants = [];
    /// <summary>A week of rewards.</summary>
    public List<DailyLoginBonusRewardDto> dailyLoginBonus = [];
}

public class MerchantPoolProductDto
{
    /// <summary>One that needs no roll, such as "gold:500".</summary>
    public PossibleRewardString? reward;
    /// <summary>Instead of the reward.</summary>
    public ChestId? chestId;
    /// <summary>Without a price it is free.</summary>
    public ProductCostDto? cost;
    public int purchases = 1;
    public string? decorationText;
    /// <summary>One of those with the same name is always there.</summary>
    public string? place;
}
