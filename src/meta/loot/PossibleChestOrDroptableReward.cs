namespace KalnMeta;

/// <summary>A reward that is told by one text: a chest or something to roll.</summary>
public abstract class IPossibleChestOrDroptableReward;

public class PossibleChestReward : IPossibleChestOrDroptableReward
{
    public string? ChestType;
    public ChestId ChestId;
}

public class PossibleDropTableReward : IPossibleChestOrDroptableReward
{
    public PossibleReward PossibleReward;
}
