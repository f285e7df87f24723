using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class LootConfigDto
{
    public Dictionary<string, DropTableConfigDto> dropTables = null!;
    public Dictionary<string, DropTableRewardViewConfigDto>? dropTableRewardViews;
    public Dictionary<string, List<ChestConfigDto>> chests = null!;
    public Dictionary<TieredProgressRewardConfigId, List<TieredProgressRewardDto>>? tieredProgressRewards;
}

public class DropTableConfigDto
{
    public List<KalnRewardConfigDto> rewards = null!;
    public List<string>? hardcodedDrops;
    public string type = null!;
    public string? icon;
    public string? locaKey;
    public DropTableProbabilityHandling detailedProbabilities;
    public DropTableMercyConfigDto? mercy;
}

public class DropTableMercyConfigDto
{
    public string? counterName;
    /// <summary>The number of rolls without a hit after which the entry is certain.</summary>
    public int threshold;
}

public class DropTableRewardViewConfigDto
{
    public DropTableProbabilityHandling detailedProbabilities;
}

/// <summary>An entry of a drop table.</summary>
public class KalnRewardConfigDto
{
    public string type = null!;
    public string reward = null!;
    public int amountMin;
    public int amountMax;
    public int weight;
    /// <summary>By how much the weight changes with each roll without a hit.</summary>
    public int? mercyWeightAdjustment;
    public bool isMercyTarget;
    /// <summary>From here on: conditions under which the entry takes part. All of them must hold.</summary>
    public Level minPowerLevel;
    public string? heroUnlocked;
    public string? heroEligible;
    public LiveEventId offerCompleted;
    public string? eventRunning;
    public string? eventNotRunning;
}

public class ChestConfigDto
{
    public string? costType;
    public int costAmount;
    public List<string> rewards = null!;
    public string? type;
    public string? locaKey;
    public OnlineFeature? onlineFeature;
}

/// <summary>One milestone in a row of rewards.</summary>
public class TieredProgressRewardDto
{
    public int requiredProgress;
    [JsonProperty("chestRewardId")] public PossibleRewardStringOrChestId rewardStringOrChestId;
    public bool endless;
    public string? progressRewardTierId;

    public bool HasReward() => !rewardStringOrChestId.IsNullOrEmpty();
}

public class DroppableConfigDto;
