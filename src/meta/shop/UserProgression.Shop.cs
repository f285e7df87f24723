/*
 * Adds the shop's progressions to the player's features. Each property of UserProgression builds
 * its object on first use through Make and keeps it in the backing field. Make gets a factory and
 * a set of hooks: Config passes on new settings, and where they are given, Meet connects the
 * object to other progressions, Start starts it and Reset clears it.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IProductProgression productsProgression { get; }
    IAdsProgression adsProgression { get; }
    IElderShopProgression ElderShopProgression { get; }
    ISubscriptionProgression SubscriptionProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// The Config hook repeats the six settings that the constructor takes from Config, so a new
    /// setting has to be added in both places.
    /// </summary>
    public IProductProgression productsProgression => field ??= Make(
        () => new ProductProgression(
            Data.products, _services, FeatureUnlocker, OnlineFeatureDecider, Config.shop, Config.loot, Config.globalValues, Config.summoningPortal,
            Config.views, Config.filters, ViewsConfig),
        it => new()
        {
            Meet = () => it.Init(
                InboxProgression, UnitProgression, adsProgression, LootProgression, playerProgression, resourceProgression,
                campaignProgressions.GetFunnelCampaign(), LiveEventsProgression, HeroReleaseEventProgression, LegendaryEventProgression,
                SeasonalEventProgression),
            Start = it.StartOfferTimers,
            Config = config => it.UpdateConfig(
                config.shop, config.loot, config.globalValues, config.summoningPortal, config.views, config.filters),
            Reset = it.Reset,
        });

    public IAdsProgression adsProgression => field ??= Make(
        () => new AdsProgression(_contacts.Ads, Data.ads, _services.Save, _services.Server, _services.Tracking, Config.globalValues.ads),
        it => new() { Config = config => it.UpdateConfig(config.globalValues.ads) });

    /// <summary>
    /// The factory reads productsProgression, so the first use of this property can create that one
    /// too. A factory that led back here would call Make again, because the field is set only after
    /// Make returns.
    /// </summary>
    public IElderShopProgression ElderShopProgression => field ??= Make(
        () => new ElderShopProgression(
            Config.units.elderShop, UnitProgression, resourceProgression, FeatureUnlocker, _services.Server, productsProgression),
        it => new()
        {
            Meet = () =>
            {
                // A new unit and an evolved one both lead to the same unlock check.
                UnitProgression.OnNewUnitAdded += it.UnlockFeatureIfNecessaryAfterProgressionIndexChange;
                UnitProgression.OnUnitEvolved += it.UnlockFeatureIfNecessaryAfterProgressionIndexChange;
            },
            Start = it.Init,
            Config = config => it.UpdateConfig(config.units.elderShop),
        });

    public ISubscriptionProgression SubscriptionProgression => field ??= Make(
        () => new SubscriptionProgression(Config.subscriptions), it => new() { Config = config => it.UpdateConfig(config.subscriptions) });
}
