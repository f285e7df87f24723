/*
 * Declares what buttons and tabs can ask about their badges, from a single item up to a whole tab.
 * Each query answers with an ImprovementState, and GetForQuests also reports through an out
 * parameter. Queries for a tab gather those of its parts: GetForHomeTab takes in quests, inbox,
 * achievements and more, and GetForSocial takes in chat and the guild's rewards.
 * ImprovementCalculator works out the home, shop and guild answers from the player's progressions.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Tells where the player can improve something, for the badges on buttons.</summary>
public interface IImprovementCalculator
{
    /// <summary>Called in every frame in which the player's state has changed.</summary>
    void Invalidate();

    // Heroes and what they need

    ImprovementState GetForUnit(string unitId);
    ImprovementState GetForAllUnitUpgrades(string unitId);
    ImprovementState GetForUnitUpgrade(string unitId, int upgradeIndex);
    ImprovementState GetForUnitItem(string unitId, ItemSlot itemSlot);
    ImprovementState GetForAllUnitAbilities(string unitId);
    ImprovementState GetForUnitAbility(string unitId, bool isActiveAbility);
    ImprovementState GetForUnitEvolve(string unitId);

    /// <summary>Whether some hero can use the upgrade.</summary>
    ImprovementState GetForUpgrade(string upgradeId);
    /// <summary>
    /// Both parameters are strings, so the compiler does not notice when they are swapped: the
    /// upgrade comes first, then the hero.
    /// </summary>
    ImprovementState GetForUnit(string upgradeId, string unitId);

    /// <summary>Whether the item is better than the one that some hero wears.</summary>
    /// <param name="isInInventory">Whether the item counts only if the player has it.</param>
    ImprovementState GetForItem(ItemConfigId itemConfigId, Level itemLevel, bool isInInventory);
    ImprovementState GetForReplacementItem(string unitId, IItemModel item);
    ImprovementState GetForEquippedItem(IItemModel item);

    /// <summary>Adds up all heroes: an upgrade that three of them could use counts three times.</summary>
    ImprovementState GetForAllUnits();
    ImprovementState GetForHeroCollectionTab();
    ImprovementState GetForElderShop();
    ImprovementState GetForNotSeenUnitResetToken();

    /// <summary>Looks at every hero each time, so it is slow.</summary>
    ImprovementState GetForResource_Expensive(ResourceCategory resourceCategory, string resource, bool onlyIncludeIfAllOtherRequirementsAreMet);

    // Home

    ImprovementState GetForHomeTab();
    /// <summary>
    /// The out value covers finished regular quests, a pending quest level-up and the daily login
    /// bonus. Welcome-back quests and the quick links popup can raise the amount while it stays
    /// false.
    /// </summary>
    ImprovementState GetForQuests(out bool hasPendingRewards);
    /// <summary>
    /// Asks for attention from the unlocking of the quick links until the popup is marked as seen.
    /// </summary>
    ImprovementState GetForQuestQuickLinksPopup();
    ImprovementState GetForPowerLevelUp();
    ImprovementState GetForInbox();
    ImprovementState GetForAchievements();
    ImprovementState GetForNewsfeed();
    ImprovementState GetForBattlePass();
    /// <summary>
    /// Takes a model that the caller already has, so the unlocking of the battle pass is not
    /// checked again.
    /// </summary>
    ImprovementState GetForBattlePassRewards(IBattlePassModel model);
    ImprovementState GetForBattlePassQuests(IBattlePassModel model);
    /// <summary>
    /// Looks up the active battle pass itself and gives the default state when there is none or the
    /// feature is locked.
    /// </summary>
    ImprovementState GetForManuallyFinishingBattlePass();
    /// <summary>
    /// Stays at the default state until the player can download DLC, whatever is new in the
    /// profile.
    /// </summary>
    ImprovementState GetForPlayerProfile();
    ImprovementState GetForPlayerProfileAssets();
    /// <summary>
    /// Counts the unlocked assets of the type that were not looked at; the overload with an id
    /// judges a single one.
    /// </summary>
    ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType);
    ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType, string assetId);
    ImprovementState GetForPlayerProfileAvatarData();
    ImprovementState GetForPlayerProfileAvatars();
    ImprovementState GetForPlayerProfileAvatar(string avatarId);
    ImprovementState GetForPlayerProfileAvatarFrames();
    ImprovementState GetForPlayerProfileAvatarFrame(string frameId);

    // Shop

    ImprovementState GetForShopTab();
    /// <summary>
    /// The location matters because whether a new offer gets a dot is decided for the offer and the
    /// place together.
    /// </summary>
    ImprovementState GetForOffer(OfferProduct offerProduct, string displayLocation);
    /// <summary>
    /// Only 1 to 9 tokens count here; from 10 on, GetForSummoningPortal10 takes over.
    /// </summary>
    ImprovementState GetForSummoningPortal1();
    ImprovementState GetForSummoningPortal10();
    ImprovementState GetForSpecialSummoningPortal1();
    ImprovementState GetForSpecialSummoningPortal10();
    /// <summary>
    /// Not part of the sum in GetForShopTab, so a screen that wants this badge has to ask for it.
    /// </summary>
    ImprovementState GetForSummoningReward();

    // Guild

    ImprovementState GetForSocial();
    ImprovementState GetForChat();
    /// <summary>
    /// Not part of GetForSocial, so the requests show only where this is asked for.
    /// </summary>
    ImprovementState GetForPendingGuildJoinRequests();
    ImprovementState GetForUnclaimedGuildLevelUpRewards();
    ImprovementState GetForUnclaimedGuildOfferRewards();
    /// <summary>
    /// Combines unclaimed offer rewards with a shop that was not seen yet; GetForSocial counts the
    /// same two.
    /// </summary>
    ImprovementState GetForGuildShopTab();
    ImprovementState GetForGuildQuestsTab();

    // Game modes

    ImprovementState GetForBattleTab();
    ImprovementState GetForWavesGameModeButton();

    /// <param name="campaignId">The campaign; null for all of the type.</param>
    ImprovementState GetForCampaignGameModeButton(CampaignType campaignType, string? campaignId);
    ImprovementState GetForCampaign(CampaignType campaignType, string campaignId, int partIndex);
    ImprovementState GetForGuildBossGameModeButton();
    ImprovementState GetForTreasureBeachGameModeButton();
    ImprovementState GetForHeroReleaseEventGameModeButton();
    ImprovementState GetForSyncPvpEventGameModeButton();
    ImprovementState GetForLinearHeroEventGameModeButton();
    ImprovementState GetForMachinesOfWarEventGameModeButton();
    ImprovementState GetForCampaignEventGameModeButton();
    ImprovementState GetForCampaignEventExtremisCampaign();
    ImprovementState GetForLegendaryEventGameModeButton();
    ImprovementState GetForLegendaryEventScreen();
    ImprovementState GetForLegendaryEventChest();
    ImprovementState GetForLegendaryEventQuests();
    ImprovementState GetForLegendaryEventScreenRefillTokens();
    ImprovementState GetForLegendaryEventScreenRefillTokensForFree();
    ImprovementState GetForLegendaryEventScreenRefillTokensWithAds();
    ImprovementState GetForSeasonalEventGameModeButton();
    ImprovementState GetForSeasonalEventChest();
    ImprovementState GetForSeasonalEventQuests();
    ImprovementState GetForGuildWarsGameModeButton();
    ImprovementState GetForGuildWarContinueButton();
    ImprovementState GetForGuildWarShopTab();
    ImprovementState GetForGuildWarsBattleFieldSelectionButton();
    ImprovementState GetForGuildWarTargetEditButton();
}
