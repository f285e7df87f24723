namespace KalnMeta;

/// <summary>The names of the display locations in which screens look for products. The content uses the same names.</summary>
public static class ShopPlaces
{
    public const string Shop = "shop_main", GuildShop = "guild_shop_main", GuildWarShop = "guild_wars_shop_main", ElderShop = "elder_shop_main";
    public const string CampaignEvent = "campaignEventShop", LinearHeroEvent = "lheSpecialOfferShop", LegendaryEvent = "legSpecialOfferShop", HeroReleaseEvent = "hreSpecialOfferShop",
        SeasonalEvent = "seasonalSpecialOfferShop", MachinesOfWarEvent = "moweSpecialOfferShop";

    /// <summary>The display locations of shops, each of which has sections of its own.</summary>
    internal static readonly string[] Shops = [Shop, GuildShop, GuildWarShop, ElderShop];

    /// <summary>The display locations of live events, which bring their offers along.</summary>
    internal static readonly string[] Events = [CampaignEvent, LinearHeroEvent, LegendaryEvent, HeroReleaseEvent, SeasonalEvent, MachinesOfWarEvent];
}
