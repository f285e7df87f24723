using KalnBattle;

namespace KalnMeta;

/// <summary>A place where something can be found.</summary>
public interface IWhereToFindData
{
    /// <summary>The player can go there now.</summary>
    bool IsUnlocked(IFeatureUnlocker featureUnlocker);

    /// <summary>Places above 0 are shown first.</summary>
    int Priority => 0;
}

/// <summary>A place, and how likely the reward comes from it.</summary>
/// <param name="probability">100 where it is certain.</param>
public sealed class WhereToFindData(IWhereToFindData source, double probability)
{
    private readonly int _priority = source.Priority;
    private readonly double _probability = probability;
    private readonly IWhereToFindData _source = source;

    public int Priority => _priority;
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => _source.IsUnlocked(featureUnlocker);
    public double Probability() => _probability;
    public IWhereToFindData Source() => _source;
}

/// <summary>A battle of a campaign that can give a reward.</summary>
public sealed class CampaignBattleRewardLocation
{
    public CampaignType CampaignType;
    public string CampaignId = "";
    /// <summary>From 0.</summary>
    public int LocationIndex;
    public bool IsReached;
    /// <summary>It can still be played today.</summary>
    public bool HasAttempts;
    /// <summary>100 is certain.</summary>
    public double Probability;
}

/// <summary>A product that gives a reward, and where the shop shows it.</summary>
public sealed class ShopProductWhereToFindResult(
    ShopProduct shopProduct, string displayLocation, WhereToFindLocationConfigDto? whereToFindLocationConfig, double probability)
{
    public readonly ShopProduct shopProduct = shopProduct;
    public readonly string displayLocation = displayLocation;
    public readonly WhereToFindLocationConfigDto? WhereToFindLocationConfig = whereToFindLocationConfig;
    public readonly double probability = probability;
}

/// <summary>A text to show.</summary>
public sealed class LocalizationData
{
    public string? Text;
    public Dictionary<string, string>? Parameters;
}
