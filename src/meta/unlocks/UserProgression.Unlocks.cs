/*
 * Creates the decider on first use and keeps it in the property's field; Make also receives the
 * steps that pass in the progressions and later configurations.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IOnlineFeatureDecider OnlineFeatureDecider { get; }
}

public partial class UserProgression
{
    public IOnlineFeatureDecider OnlineFeatureDecider => field ??= Make(
        () => new OnlineFeatureDecider(Config.onlineFeatures, Config.loot),
        it => new()
        {
            Meet = () => it.Init(campaignProgressions.GetFunnelCampaign(), productsProgression, LootProgression),
            Config = config => it.UpdateConfig(config.onlineFeatures, config.loot),
        });
}
