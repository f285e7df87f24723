/*
 * Turns link text into page changes. ParseDeepLinks cuts the text into DeepLink records, and
 * ToDeepLinks hands them one after another to ToDeepLink, whose switch calls the method that opens
 * the place. Campaign links also carry an address, which ToAddress builds during parsing and
 * ToCampaign checks against the player's progress when the link is followed. A name that the
 * switch does not know leads to a warning in the log, and the links after it are still followed.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Links from the configuration and the news to places of the game. "Arena;Shop.offers" leads to the arena and then to the offers
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Links are compared with these values letter for letter, so "shop" matches none of them and
    /// ends in the warning of ToDeepLink. Changing a value breaks the links that use it.
    /// </summary>
    public const string DeepLink_BattlePassScreen = "BattlePassScreen", DeepLink_ShowOffer = "ShowOffer", DeepLink_LegndaryEvent = "LegendaryEventScreen", DeepLink_GuildShop = "GuildShop",
        DeepLink_HeroDetails = "HeroDetails", DeepLink_Shop = "Shop", DeepLink_Arena = "Arena", DeepLink_Onslaught = "Onslaught", DeepLink_SalvageRun = "SalvageRun", DeepLink_Campaign = "Campaign",
        DeepLink_CampaignBattle = "CampaignBattle", DeepLink_ElderShop = "ElderShop", DeepLink_GuildBoss = "GuildBoss", DeepLink_SeasonalEvent = "SeasonalEvent",
        DeepLink_ShowShopPopup = "ShowShopPopup", DeepLink_GuildWarsShop = "GuildWarsShop";

    /// <param name="deepLink">The name of the place.</param>
    /// <param name="offer">The offer, which is looked for on pages that sell it.</param>
    public sealed record DeepLink(string deepLink, OfferProduct? offer = null, string? displayLocation = null, string? heroId = null, CampaignAddress? campaignAddress = null);

    public void ToDeepLinks(string deepLinks, OfferProduct? offer, string? displayLocation, string? heroId)
    {
        // ParseDeepLinks returns a finished list, so the whole text is parsed before the first
        // page opens.
        foreach (var link in ParseDeepLinks(deepLinks, offer, displayLocation, heroId)) ToDeepLink(link);
    }

    public void ToDeepLink(string parsedDeepLink, OfferProduct? offer, string? displayLocation, string? heroId, CampaignAddress? campaignAddress) =>
        ToDeepLink(new(parsedDeepLink, offer, displayLocation, heroId, campaignAddress));

    /// <summary>
    /// A bare name takes the caller's place and hero. With a dot, the part behind it replaces both:
    /// "HeroDetails.x" sets displayLocation and heroId to "x", and the switch uses the one that
    /// fits. Further parts are dropped, except for campaigns, which read campaign, type and
    /// location index.
    /// </summary>
    public static List<DeepLink> ParseDeepLinks(string deepLinks, OfferProduct? offer, string? displayLocation, string? heroId) => [.. deepLinks.Split(';').Select(entry => entry.Split('.') switch
    {
        [var name] => new DeepLink(name, offer, displayLocation, heroId),
        [DeepLink_Campaign or DeepLink_CampaignBattle, var campaignId, ..] parts => new(parts[0], offer, campaignAddress: ToAddress(campaignId, parts.ElementAtOrDefault(2), parts.ElementAtOrDefault(3))),
        var parts => new(parts[0], offer, parts[1], parts[1]),
    })];

    public void ToDeepLink(DeepLink link)
    {
        var (offer, place) = (link.offer, link.displayLocation);
        // Null without an offer, so that the shops below get no product to focus on.
        var productIdToFocusOn = offer?.TryGetProductId();
        switch (link.deepLink)
        {
            case DeepLink_BattlePassScreen: ToBattlePass(true, fromMissions: false, null); break;
            case DeepLink_ShowOffer:
                if (offer != null) ShowOfferInterstitial(offer, null);
                break;
            case DeepLink_LegndaryEvent: ToLegendaryEvent(true); break;
            case DeepLink_GuildShop: ToGuildTab(true, GuildScreenTabType.Shop, productIdToFocusOn, place); break;
            case DeepLink_HeroDetails:
                // Without a hero, or with one that is not releasable, the link still leads to the
                // collection.
                if (link.heroId is { } heroId && menus.Player.UnitProgression.IsUnitReleasable(heroId)) ToHeroCollectionTab(heroId);
                else ToHeroCollectionTab(true);
                break;
            case DeepLink_Shop: ToStore(true, new(place)); break;
            case DeepLink_Arena: ToPvp(true, forceShowLeaderboardTab: false); break;
            case DeepLink_Onslaught: ToWaves(true, WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            case DeepLink_SalvageRun: ToTreasureBeach(true, WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            case DeepLink_Campaign or DeepLink_CampaignBattle: ToCampaign(link); break;
            case DeepLink_ElderShop: GoToElderShop(true, ElderShopScreen.BUY_TAB_INDEX, productIdToFocusOn, place); break;
            case DeepLink_GuildBoss: ToGuildBoss(true, forceShowLeaderboardTab: false); break;
            case DeepLink_SeasonalEvent: ToSeasonalEvent(false); break;
            case DeepLink_ShowShopPopup:
                if (place != null) ShowShopPopup(place, []);
                break;
            case DeepLink_GuildWarsShop: ToGuildWars(true, goToShop: true, productIdToFocusOn, place); break;
            // An empty text or a trailing semicolon, as in "Arena;", gives an entry with an empty
            // name, which is skipped without a warning.
            case "": break;
            default: KalnViewLogger.Log($"There is no place named {link.deepLink}.", LogTopic.UI, LogLevel.Warning); break;
        }
    }

    /// <summary>Leads to the battle, or to its campaign or the list of campaigns when the player has not come that far.</summary>
    private void ToCampaign(DeepLink link)
    {
        // The checks narrow down step by step. A missing address and an unknown or locked campaign
        // are caught first, as the progress can only be read from a campaign that was found. If
        // location 5 is the last one reached, 6 opens the campaign without a location, while 5
        // goes on to the name of the link, which decides between campaign and battle.
        if (link.campaignAddress is not { } address || menus.Player.campaignProgressions.GetCampaign(address.CampaignType, address.CampaignId) is not { } campaign || campaign.IsLocked())
            ToCampaign(true, link.campaignAddress?.CampaignType ?? CampaignType.Standard, null, null);
        else if (address.LocationIndex > campaign.GetLastLocationIndexReached()) ToCampaign(true, address.CampaignType, address.CampaignId, null);
        else if (link.deepLink == DeepLink_Campaign) ToCampaign(true, address.CampaignType, address.CampaignId, address);
        else ToCampaignBattle(address);
    }

    /// <summary>
    /// A missing or unknown type becomes Standard. The comparison with the enum's own name also
    /// turns away a type given as a number.
    /// </summary>
    private static CampaignAddress ToAddress(string campaignId, string? type, string? locationIndex)
    {
        // Enum.TryParse also accepts numbers, and campaigns of events have no such battles.
        var campaignType = Enum.TryParse(type, out CampaignType known) && known.ToString() == type && CampaignAddress.Config.ContainsKey(known) ? known : CampaignType.Standard;
        // A missing or unreadable index and a negative one such as "-3" all become 0.
        return new(int.TryParse(locationIndex, NumberStyles.Integer, CultureInfo.InvariantCulture, out var index) ? Math.Max(0, index) : 0, campaignType, campaignId);
    }
}
