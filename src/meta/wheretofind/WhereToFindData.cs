using KalnBattle;

namespace KalnMeta;

/// <summary>A place that gives a reward or helps with a quest.</summary>
public interface IWhereToFindData
{
    /// <summary>Whether the player can go to the place now.</summary>
    bool IsUnlocked(IFeatureUnlocker featureUnlocker);

    /// <summary>Places with a priority above 0 are shown first.</summary>
    int Priority => 0;
}

/// <summary>A place, and how likely it gives the reward.</summary>
/// <param name="probability">How likely the place gives the reward; 100 is certain.</param>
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
    /// <summary>The index of the battle in the campaign, from 0.</summary>
    public int LocationIndex;
    public bool IsReached;
    /// <summary>Whether the player has attempts left for the battle.</summary>
    public bool HasAttempts;
    /// <summary>How likely the battle gives the reward; 100 is certain.</summary>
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

/// <summary>The key of a translated text, and the values of the text's parameters.</summary>
public sealed class LocalizationData
{
    public string? Text;
    public Dictionary<string, string>? Parameters;
}
