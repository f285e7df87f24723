using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Where the player can improve something.</summary>
public interface IImprovementCalculator
{
    /// <summary>To be called in every frame that changed the player's state.</summary>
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
    ImprovementState GetForUnit(string upgradeId, string unitId);

    /// <summary>Whether the item is better than that of some hero.</summary>
    /// <param name="isInInventory">It counts only if the player has it.</param>
    ImprovementState GetForItem(ItemConfigId itemConfigId, Level itemLevel, bool isInInventory);
    ImprovementState GetForReplacementItem(string unitId, IItemModel item);
    ImprovementState GetForEquippedItem(IItemModel item);

    /// <summary>What several heroes could use counts for each of them.</summary>
    ImprovementState GetForAllUnits();
    ImprovementState GetForHeroCollectionTab();
    ImprovementState GetForElderShop();
    ImprovementState GetForNotSeenUnitResetToken();

    /// <summary>Looks at every hero each time.</summary>
    ImprovementState GetForResource_Expensive(ResourceCategory resourceCategory, string resource, bool onlyIncludeIfAllOtherRequirementsAreMet);

    // Home

    ImprovementState GetForHomeTab();
    ImprovementState GetForQuests(out bool hasPendingRewards);
    ImprovementState GetForQuestQuickLinksPopup();
    ImprovementState GetForPowerLevelUp();
    ImprovementState GetForInbox();
    ImprovementState GetForAchievements();
    ImprovementState GetForNewsfeed();
    ImprovementState GetForBattlePass();
    ImprovementState GetForBattlePassRewards(IBattlePassModel model);
    ImprovementState GetForBattlePassQuests(IBattlePassModel model);
    ImprovementState GetForManuallyFinishingBattlePass();
    ImprovementState GetForPlayerProfile();
    ImprovementState GetForPlayerProfileAssets();
    ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType);
    ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType, string assetId);
    ImprovementState GetForPlayerProfileAvatarData();
    ImprovementState GetForPlayerProfileAvatars();
    ImprovementState GetForPlayerProfileAvatar(string avatarId);
    ImprovementState GetForPlayerProfileAvatarFrames();
    ImprovementState GetForPlayerProfileAvatarFrame(string frameId);

    // Shop

    ImprovementState GetForShopTab();
    ImprovementState GetForOffer(OfferProduct offerProduct, string displayLocation);
    ImprovementState GetForSummoningPortal1();
    ImprovementState GetForSummoningPortal10();
    ImprovementState GetForSpecialSummoningPortal1();
    ImprovementState GetForSpecialSummoningPortal10();
    ImprovementState GetForSummoningReward();

    // Guild

    ImprovementState GetForSocial();
    ImprovementState GetForChat();
    ImprovementState GetForPendingGuildJoinRequests();
    ImprovementState GetForUnclaimedGuildLevelUpRewards();
    ImprovementState GetForUnclaimedGuildOfferRewards();
    ImprovementState GetForGuildShopTab();
    ImprovementState GetForGuildQuestsTab();

    // Game modes

    ImprovementState GetForBattleTab();
    ImprovementState GetForWavesGameModeButton();

    /// <param name="campaignId">None means all of the type.</param>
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
