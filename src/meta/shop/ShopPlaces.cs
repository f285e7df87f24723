namespace KalnMeta;

/// <summary>Where pages look for goods. The content puts them there by these names.</summary>
public static class ShopPlaces
{
    public const string Shop = "shop_main", GuildShop = "guild_shop_main", GuildWarShop = "guild_wars_shop_main", ElderShop = "elder_shop_main";
    public const string CampaignEvent = "campaignEventShop", LinearHeroEvent = "lheSpecialOfferShop", LegendaryEvent = "legSpecialOfferShop", HeroReleaseEvent = "hreSpecialOfferShop",
        SeasonalEvent = "seasonalSpecialOfferShop", MachinesOfWarEvent = "moweSpecialOfferShop";

    /// <summary>Of shops, with shelves of their own.</summary>
    internal static readonly string[] Shops = [Shop, GuildShop, GuildWarShop, ElderShop];

    /// <summary>Of live events, which bring their offers along.</summary>
    internal static readonly string[] Events = [CampaignEvent, LinearHeroEvent, LegendaryEvent, HeroReleaseEvent, SeasonalEvent, MachinesOfWarEvent];
}
