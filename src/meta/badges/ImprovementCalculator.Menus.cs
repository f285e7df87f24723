using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

public partial class ImprovementCalculator
{
    /// <summary>An offer is new for as long as this.</summary>
    private static readonly TimeSpan _timeOfNewOffer = TimeSpan.FromSeconds(3);

    // Home

    public ImprovementState GetForHomeTab() => Combine(
        GetForQuests(out _), GetForPowerLevelUp(), GetForInbox(), GetForAchievements(), GetForNewsfeed(), GetForBattlePass(), GetForPlayerProfile(), GetHomeScreenEvents());

    public ImprovementState GetForQuests(out bool hasPendingRewards)
    {
        hasPendingRewards = false;
        if (!featureUnlocker.HasUnlockedQuests()) return default;
        int rewards = questProgression.GetNumberOfFinishedRegularQuests() + (questProgression.HasPendingQuestLevelUp() ? 1 : 0)
            + (questProgression.CanDailyLoginBonusBeClaimedToday() ? 1 : 0);
        hasPendingRewards = rewards > 0;
        return ImprovementState.Green(welcomeBackProgression.GetNumberOfFinishedQuests() + GetForQuestQuickLinksPopup().amount + rewards);
    }

    public ImprovementState GetForQuestQuickLinksPopup() =>
        ImprovementState.Green(featureUnlocker.HasUnlockedQuestQuickLinks() && !featureUnlocker.Has(Seen.QuestQuickLinksPopup));
    public ImprovementState GetForPowerLevelUp() => ImprovementState.Green(playerProgression.HasUnclaimedPowerLevelUp());
    public ImprovementState GetForInbox() => ImprovementState.Green(featureUnlocker.HasUnlockedInbox() ? inboxProgression.GetUserItemsCount(onlyUnread: true) : 0);
    public ImprovementState GetForAchievements() =>
        ImprovementState.Green(featureUnlocker.HasUnlockedAchievements() ? achievementProgression.GetAmountOfAllClaimableAchievements() : 0);

    public ImprovementState GetForNewsfeed()
    {
        if (!featureUnlocker.HasUnlockedNewsfeedVisibility()) return default;
        List<string> posts = [.. newsfeedManager.GetBlogPosts().Select(post => post.entryId)];
        return ImprovementState.Green(posts.Count - newsfeedProgression.CountSeenPosts(posts));
    }

    public ImprovementState GetHomeScreenEvents() => ImprovementState.Green(homeScreenEventProgression.GetVisibleLiveEvents().Count(
        id => homeScreenEventProgression.GetConfig(id) is { } config && featureUnlocker.HasUnlockedHomeScreenEvents(config.UnlockRequirements)
            && homeScreenEventProgression.CanClaimEventPointReward(id)));

    // Player profile: what is unlocked and was not looked at

    public ImprovementState GetForPlayerProfile() => featureUnlocker.CanDownloadDLC() ? GetForPlayerProfileAssets().Combine(GetForPlayerProfileAvatarData()) : default;
    public ImprovementState GetForPlayerProfileAssets() =>
        GetForPlayerProfileAsset(PlayerProfileAssetType.Theme).Combine(GetForPlayerProfileAsset(PlayerProfileAssetType.Ornament));

    public ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType)
    {
        List<string> assets = assetType switch
        {
            PlayerProfileAssetType.Theme => playerProgression.GetUnlockedPlayerProfileThemes(),
            PlayerProfileAssetType.Ornament => playerProgression.GetUnlockedPlayerProfileOrnaments(),
            _ => [],
        };
        return ImprovementState.Green(assets.Count(id => IsNewInProfile(assetType.ToString(), id)));
    }

    public ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType, string assetId) =>
        ImprovementState.Green(playerProgression.IsPlayerProfileAssetUnlocked(assetType, assetId) && IsNewInProfile(assetType.ToString(), assetId));
    public ImprovementState GetForPlayerProfileAvatarData() => GetForPlayerProfileAvatars().Combine(GetForPlayerProfileAvatarFrames());
    public ImprovementState GetForPlayerProfileAvatars() => ImprovementState.Green(playerProgression.GetAllAvatars().Count(avatar => IsNewAvatar(avatar.avatarId)));
    public ImprovementState GetForPlayerProfileAvatar(string avatarId) => ImprovementState.Green(IsNewAvatar(avatarId));
    public ImprovementState GetForPlayerProfileAvatarFrames() =>
        ImprovementState.Green(playerProgression.GetUnlockedAvatarFrames().Count(frame => IsNewInProfile(AvatarData.FRAME_SEEN_KEY, frame)));
    public ImprovementState GetForPlayerProfileAvatarFrame(string frameId) =>
        ImprovementState.Green(playerProgression.IsFrameUnlocked(frameId) && IsNewInProfile(AvatarData.FRAME_SEEN_KEY, frameId));

    // Battle pass

    public ImprovementState GetForBattlePass() => TryGetBattlePassModel(out var model)
        ? Combine(GetForBattlePassRewards(model), GetForBattlePassQuests(model), GetForManuallyFinishingBattlePass(model))
        : default;
    public ImprovementState GetForBattlePassRewards() => TryGetBattlePassModel(out var model) ? GetForBattlePassRewards(model) : default;
    public ImprovementState GetForBattlePassRewards(IBattlePassModel model) => ImprovementState.Green(model.GetAmountOfClaimableRewards());
    public ImprovementState GetForBattlePassQuests() => TryGetBattlePassModel(out var model) ? GetForBattlePassQuests(model) : default;
    public ImprovementState GetForBattlePassQuests(IBattlePassModel model) => ImprovementState.Green(model.GetAmountOfClaimableQuests());
    public ImprovementState GetForManuallyFinishingBattlePass() => TryGetBattlePassModel(out var model) ? GetForManuallyFinishingBattlePass(model) : default;
    public ImprovementState GetForManuallyFinishingBattlePass(IBattlePassModel model) => ImprovementState.Green(model.CanFinishBattlePassManually());

    // Shop

    public ImprovementState GetForShopTab() => ImprovementState.Green(
        GetForSummoningPortal1().amount + GetForSummoningPortal10().amount + GetForSpecialSummoningPortal1().amount + GetForSpecialSummoningPortal10().amount
        + GetForGoldShopOffers().amount + CountFreeProducts("merchant"));

    // Ten summons at once, as soon as there are tokens for them; single ones only before.
    public ImprovementState GetForSummoningPortal1() => GetForPortal1(ResourceType.summoningToken);
    public ImprovementState GetForSummoningPortal10() => GetForPortal10(ResourceType.summoningToken);
    public ImprovementState GetForSpecialSummoningPortal1() =>
        summoningPortalEventProgression.HasAnyActivePortalEvent() ? GetForPortal1(ResourceType.specialSummoningToken) : default;
    public ImprovementState GetForSpecialSummoningPortal10() =>
        summoningPortalEventProgression.HasAnyActivePortalEvent() ? GetForPortal10(ResourceType.specialSummoningToken) : default;

    public ImprovementState GetForGoldShopOffers() => ImprovementState.Green(
        productProgression.GetVisibleProductsInDisplayLocation("gold").OfType<OfferProduct>().Sum(offer => GetForOffer(offer, "gold").amount));

    public ImprovementState GetForOffer(OfferProduct offerProduct, string displayLocation)
    {
        if (!productProgression.ShouldShowGreenDotWhenNew(offerProduct, displayLocation)) return default;
        if (offerProduct.unlockedAt is { } unlockedAt && TimeManager.ServerTimeUtc() - unlockedAt > _timeOfNewOffer) return default;
        return ImprovementState.Green(!offerProduct.payWithAd || adsProgression.IsAdAvailable());
    }

    public static bool IsFreeAvailableMerchantProduct(ShopProduct product) => product is MerchantShopProduct { IsSold: false, costAmount: 0 };

    // Guild

    public ImprovementState GetForSocial() => featureUnlocker.HasUnlockedGuilds()
        ? ImprovementState.Green(
            GetForChat().amount + (guildProgression.HasOpenedGuildTab() ? 0 : 1) + GetForUnclaimedGuildLevelUpRewards().amount
            + GetForUnclaimedGuildOfferRewards().amount + GetForNotSeenGuildShop().amount + GetForGuildQuestsTab().amount)
        : default;
    public ImprovementState GetForChat() => ImprovementState.Green(guildProgression.GetUnconsumedChatMessageCount() + guildProgression.GetNotSeenGiftingRequestsCount());
    public ImprovementState GetForPendingGuildJoinRequests() => ImprovementState.Green(guildProgression.GetPendingGuildJoinRequestsAmount());
    public ImprovementState GetForUnclaimedGuildLevelUpRewards() => ImprovementState.Green(guildProgression.HasUnclaimedGuildLevelUp());
    public ImprovementState GetForUnclaimedGuildOfferRewards() => ImprovementState.Green(guildProgression.HasUnclaimedOfferRewards());
    public ImprovementState GetForNotSeenGuildShop() => ImprovementState.Green(
        guildProgression.IsInGuild() && featureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop() && !featureUnlocker.Has(Seen.GuildShop));
    public ImprovementState GetForGuildShopTab() => GetForUnclaimedGuildOfferRewards().Combine(GetForNotSeenGuildShop());
    public ImprovementState GetForUnclaimedGuildQuests() => ImprovementState.Green(guildQuestProgression.GetNumberOfFinishedQuests());
    public ImprovementState GetForNotSeenGuildQuests() =>
        ImprovementState.Green(guildProgression.IsInGuild() && featureUnlocker.HasUnlockedGuildQuests() && !featureUnlocker.Has(Seen.GuildQuests));
    public ImprovementState GetForGuildQuestsTab() => GetForUnclaimedGuildQuests().Combine(GetForNotSeenGuildQuests());

    private bool TryGetBattlePassModel([NotNullWhen(true)] out IBattlePassModel? result)
    {
        result = null;
        return featureUnlocker.HasUnlockedBattlePass() && battlePassProgression.TryGetModelOfCurrentlyActiveEvent(out result);
    }

    private bool IsNewAvatar(string avatarId) =>
        playerProgression.IsAvatarUnlocked(avatarId) == AvatarUnlockType.Unlocked && IsNewInProfile(AvatarData.AVATAR_SEEN_KEY, avatarId);
    private bool IsNewInProfile(string type, string id) => !featureUnlocker.Has(Seen.PlayerProfile, [type, id]);

    private ImprovementState GetForPortal1(ResourceType token) =>
        resourceProgression.GetResourceAmount(token) is < 10 and var tokens ? ImprovementState.Green(tokens) : default;
    private ImprovementState GetForPortal10(ResourceType token) => ImprovementState.Green(resourceProgression.GetResourceAmount(token) / 10);

    /// <summary>None of a merchant who is still locked.</summary>
    private int CountFreeProducts(string displayLocation) =>
        productProgression.GetMerchantIdFromDisplayLocation(displayLocation) is { Length: > 0 } merchant && featureUnlocker.HasUnlockedMerchant(merchant)
            ? productProgression.GetVisibleProductsInDisplayLocation(displayLocation).Count(IsFreeAvailableMerchantProduct)
            : 0;
}
