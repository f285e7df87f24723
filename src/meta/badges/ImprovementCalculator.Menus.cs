/*
 * Works out the badges of the home, profile, battle pass, shop and guild menus. Each answer is
 * read afresh from the progressions of the shared player object, and nothing is stored here. Small
 * queries check a feature's unlocking or a seen mark and turn a count or condition into a green
 * state. Tab queries then join them, either with Combine or by adding up their amounts, so a
 * change to a small query also changes the tabs above it.
 */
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
        // Set first because the return for locked quests also has to leave the out parameter
        // assigned.
        hasPendingRewards = false;
        // While quests are locked, finished welcome-back quests and the quick links popup don't
        // count either.
        if (!player.FeatureUnlocker.HasUnlockedQuests()) return default;
        // The level-up and the login bonus count as one each: three finished quests with both of
        // them make 5.
        int rewards = player.questProgression.GetNumberOfFinishedRegularQuests() + (player.questProgression.HasPendingQuestLevelUp() ? 1 : 0)
            + (player.questProgression.CanDailyLoginBonusBeClaimedToday() ? 1 : 0);
        // Taken before the other sources are added, so two finished welcome-back quests alone give
        // an amount of 2 and leave this false.
        hasPendingRewards = rewards > 0;
        return ImprovementState.Green(player.WelcomeBackProgression.GetNumberOfFinishedQuests() + GetForQuestQuickLinksPopup().amount + rewards);
    }

    /// <summary>
    /// The seen mark ends this badge; nothing has to be claimed.
    /// </summary>
    public ImprovementState GetForQuestQuickLinksPopup() =>
        ImprovementState.Green(player.FeatureUnlocker.HasUnlockedQuestQuickLinks() && !player.FeatureUnlocker.Has(Seen.QuestQuickLinksPopup));
    public ImprovementState GetForPowerLevelUp() => ImprovementState.Green(player.playerProgression.HasUnclaimedPowerLevelUp());
    /// <summary>
    /// A locked inbox gives 0 without its items being counted, so unread messages appear in the
    /// badge only after the unlocking.
    /// </summary>
    public ImprovementState GetForInbox() =>
        ImprovementState.Green(player.FeatureUnlocker.HasUnlockedInbox() ? player.InboxProgression.GetUserItemsCount(onlyUnread: true) : 0);
    public ImprovementState GetForAchievements() =>
        ImprovementState.Green(player.FeatureUnlocker.HasUnlockedAchievements() ? player.AchievementProgression.GetAmountOfAllClaimableAchievements() : 0);

    public ImprovementState GetForNewsfeed()
    {
        if (!player.FeatureUnlocker.HasUnlockedNewsfeedVisibility()) return default;
        // The ids are put in a list because they are needed twice, for the total and for the
        // lookup of seen posts.
        List<string> posts = [.. player.NewsfeedManager.GetBlogPosts().Select(post => post.entryId)];
        // With 12 posts of which 9 were seen, 3 remain. The subtraction relies on the seen count
        // covering just the ids passed in.
        return ImprovementState.Green(posts.Count - player.NewsfeedProgression.CountSeenPosts(posts));
    }

    /// <summary>Events that are over don't count: their remaining rewards come to the inbox.</summary>
    public ImprovementState GetHomeScreenEvents() => ImprovementState.Green(player.HomeScreenEventProgression.GetVisibleLiveEvents().Count(
        id => player.HomeScreenEventProgression.GetConfig(id) is { } config && player.FeatureUnlocker.HasUnlockedHomeScreenEvents(config.UnlockRequirements)
            && player.HomeScreenEventProgression.GetLiveEventState(id) == LiveEventState.Active && player.HomeScreenEventProgression.CanClaimEventPointReward(id)));

    // Player profile: what is unlocked and was not looked at

    public ImprovementState GetForPlayerProfile() =>
        player.FeatureUnlocker.CanDownloadDLC() ? GetForPlayerProfileAssets().Combine(GetForPlayerProfileAvatarData()) : default;
    /// <summary>
    /// A new asset type needs a term here and a case in the switch below, or it never reaches the
    /// profile's badge.
    /// </summary>
    public ImprovementState GetForPlayerProfileAssets() =>
        GetForPlayerProfileAsset(PlayerProfileAssetType.Theme).Combine(GetForPlayerProfileAsset(PlayerProfileAssetType.Ornament));

    public ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType)
    {
        // Both lists hold unlocked assets, so only the seen mark is left to check. Other types
        // give an empty list and thus 0.
        List<string> assets = assetType switch
        {
            PlayerProfileAssetType.Theme => player.playerProgression.GetUnlockedPlayerProfileThemes(),
            PlayerProfileAssetType.Ornament => player.playerProgression.GetUnlockedPlayerProfileOrnaments(),
            _ => [],
        };
        // The name of the enum value is part of the seen key. Renaming it would make assets that
        // were already looked at count as new again.
        return ImprovementState.Green(assets.Count(id => IsNewInProfile(assetType.ToString(), id)));
    }

    /// <summary>
    /// The id can be that of a locked asset, so the unlocking is checked here, which the overload
    /// above leaves to its lists.
    /// </summary>
    public ImprovementState GetForPlayerProfileAsset(PlayerProfileAssetType assetType, string assetId) =>
        ImprovementState.Green(player.playerProgression.IsPlayerProfileAssetUnlocked(assetType, assetId) && IsNewInProfile(assetType.ToString(), assetId));
    public ImprovementState GetForPlayerProfileAvatarData() => GetForPlayerProfileAvatars().Combine(GetForPlayerProfileAvatarFrames());
    /// <summary>
    /// This list is not limited to unlocked avatars, so IsNewAvatar checks the unlocking as well as
    /// the seen mark.
    /// </summary>
    public ImprovementState GetForPlayerProfileAvatars() =>
        ImprovementState.Green(player.playerProgression.GetAllAvatars().Count(avatar => IsNewAvatar(avatar.avatarId)));
    public ImprovementState GetForPlayerProfileAvatar(string avatarId) => ImprovementState.Green(IsNewAvatar(avatarId));
    /// <summary>
    /// The frames come from a list of unlocked ones, so here the seen mark is enough.
    /// </summary>
    public ImprovementState GetForPlayerProfileAvatarFrames() =>
        ImprovementState.Green(player.playerProgression.GetUnlockedAvatarFrames().Count(frame => IsNewInProfile(AvatarData.FRAME_SEEN_KEY, frame)));
    public ImprovementState GetForPlayerProfileAvatarFrame(string frameId) =>
        ImprovementState.Green(player.playerProgression.IsFrameUnlocked(frameId) && IsNewInProfile(AvatarData.FRAME_SEEN_KEY, frameId));

    // Battle pass

    public bool TryGetBattlePassModel([NotNullWhen(true)] out IBattlePassModel? result)
    {
        // The call after && is skipped while the battle pass is locked, so the out parameter needs
        // a value before it.
        result = null;
        // True needs both an unlocked feature and an active event. Callers may then use the model
        // without a null check, as the attribute promises.
        return player.FeatureUnlocker.HasUnlockedBattlePass() && player.BattlePassProgression.TryGetModelOfCurrentlyActiveEvent(out result);
    }

    /// <summary>
    /// The model is looked up once and handed to all three parts, so they describe the same battle
    /// pass.
    /// </summary>
    public ImprovementState GetForBattlePass() => TryGetBattlePassModel(out var model)
        ? Combine(GetForBattlePassRewards(model), GetForBattlePassQuests(model), GetForManuallyFinishingBattlePass(model))
        : default;
    public ImprovementState GetForBattlePassRewards() => TryGetBattlePassModel(out var model) ? GetForBattlePassRewards(model) : default;
    /// <summary>
    /// Works on the model it is given and checks no unlocking; the overload without a parameter
    /// does that through TryGetBattlePassModel.
    /// </summary>
    public ImprovementState GetForBattlePassRewards(IBattlePassModel model) => ImprovementState.Green(model.GetAmountOfClaimableRewards());
    public ImprovementState GetForBattlePassQuests() => TryGetBattlePassModel(out var model) ? GetForBattlePassQuests(model) : default;
    public ImprovementState GetForBattlePassQuests(IBattlePassModel model) => ImprovementState.Green(model.GetAmountOfClaimableQuests());
    public ImprovementState GetForManuallyFinishingBattlePass() => TryGetBattlePassModel(out var model) ? GetForManuallyFinishingBattlePass(model) : default;

    /// <summary>A battle pass that ends with its season can't be finished by hand.</summary>
    public ImprovementState GetForManuallyFinishingBattlePass(IBattlePassModel model) => ImprovementState.Green(model.IsStarterBattlePass() && model.CanFinishBattlePassManually());

    // Shop

    public ImprovementState GetForShopTab() => ImprovementState.Green(
        GetForSummoningPortal1().amount + GetForSummoningPortal10().amount + GetForSpecialSummoningPortal1().amount + GetForSpecialSummoningPortal10().amount
        + GetForGoldShopOffers().amount + CountFreeProducts("merchant"));

    /// <summary>Rewards for the number of summons, which wait at the portal.</summary>
    public ImprovementState GetForSummoningReward() => ImprovementState.Green(
        player.TieredProgressRewardsProgression.GetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid)?.HasClaimableReward == true);

    // The badge is on the button for ten summons as soon as there are tokens for them, and before on the one for a single summon.
    public ImprovementState GetForSummoningPortal1() => GetForPortal1(ResourceType.summoningToken);
    public ImprovementState GetForSummoningPortal10() => GetForPortal10(ResourceType.summoningToken);
    /// <summary>
    /// Special tokens left over while no portal event is active don't light the badge, since they
    /// are not looked at then.
    /// </summary>
    public ImprovementState GetForSpecialSummoningPortal1() =>
        player.SummoningPortalEventProgression.HasAnyActivePortalEvent() ? GetForPortal1(ResourceType.specialSummoningToken) : default;
    public ImprovementState GetForSpecialSummoningPortal10() =>
        player.SummoningPortalEventProgression.HasAnyActivePortalEvent() ? GetForPortal10(ResourceType.specialSummoningToken) : default;

    /// <summary>
    /// Products in this location that are not offers are dropped. The location passed to
    /// GetForOffer has to be the one that was listed, because its answer depends on it.
    /// </summary>
    public ImprovementState GetForGoldShopOffers() => ImprovementState.Green(
        player.productsProgression.GetVisibleProductsInDisplayLocation("gold").OfType<OfferProduct>().Sum(offer => GetForOffer(offer, "gold").amount));

    /// <summary>
    /// An offer passes three checks in turn: it may show a dot in this place, it is still new, and
    /// it can be had now.
    /// </summary>
    public ImprovementState GetForOffer(OfferProduct offerProduct, string displayLocation)
    {
        if (!player.productsProgression.ShouldShowGreenDotWhenNew(offerProduct, displayLocation)) return default;
        // An offer without an unlock time skips this check and so does not age. At exactly three
        // seconds an offer still counts as new. The age is measured by the server's time.
        if (offerProduct.unlockedAt is { } unlockedAt && TimeManager.ServerTimeUtc() - unlockedAt > _timeOfNewOffer) return default;
        // An offer paid for by watching an ad counts only while an ad is available; others need
        // nothing more.
        return ImprovementState.Green(!offerProduct.payWithAd || player.adsProgression.IsAdAvailable());
    }

    /// <summary>
    /// The pattern is false for null and for products of other kinds, as well as for goods that are
    /// sold or have a price.
    /// </summary>
    public static bool IsFreeAvailableMerchantProduct(ShopProduct product) => product is MerchantShopProduct { IsSold: false, costAmount: 0 };

    // Guild

    public ImprovementState GetForSocial() => player.FeatureUnlocker.HasUnlockedGuilds()
        ? ImprovementState.Green(
            GetForChat().amount + (player.guildProgression.HasOpenedGuildTab() ? 0 : 1) + GetForUnclaimedGuildLevelUpRewards().amount
            + GetForUnclaimedGuildOfferRewards().amount + GetForNotSeenGuildShop().amount + GetForGuildQuestsTab().amount)
        : default;
    /// <summary>
    /// Unread messages and unseen gifting requests are added up: 4 and 2 make 6.
    /// </summary>
    public ImprovementState GetForChat() =>
        ImprovementState.Green(player.guildProgression.GetUnconsumedChatMessageCount() + player.guildProgression.GetNotSeenGiftingRequestsCount());
    public ImprovementState GetForPendingGuildJoinRequests() => ImprovementState.Green(player.guildProgression.GetPendingGuildJoinRequestsAmount());
    public ImprovementState GetForUnclaimedGuildLevelUpRewards() => ImprovementState.Green(player.guildProgression.HasUnclaimedGuildLevelUp());

    /// <summary>These rewards wait in the guild's shop. After leaving a guild the player finds them in the next one's.</summary>
    public ImprovementState GetForUnclaimedGuildOfferRewards() => ImprovementState.Green(player.guildProgression.IsInGuild() && player.guildProgression.HasUnclaimedOfferRewards());
    /// <summary>
    /// Outside a guild the shop is not announced. In a guild the badge stays from the unlocking
    /// until the shop is marked as seen.
    /// </summary>
    public ImprovementState GetForNotSeenGuildShop() => ImprovementState.Green(
        player.guildProgression.IsInGuild() && player.FeatureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop() && !player.FeatureUnlocker.Has(Seen.GuildShop));
    public ImprovementState GetForGuildShopTab() => GetForUnclaimedGuildOfferRewards().Combine(GetForNotSeenGuildShop());
    /// <summary>
    /// Unlike the query for unseen guild quests, this checks neither membership nor unlocking and
    /// takes the number as it comes.
    /// </summary>
    public ImprovementState GetForUnclaimedGuildQuests() => ImprovementState.Green(player.guildQuestProgression.GetNumberOfFinishedQuests());
    public ImprovementState GetForNotSeenGuildQuests() =>
        ImprovementState.Green(player.guildProgression.IsInGuild() && player.FeatureUnlocker.HasUnlockedGuildQuests() && !player.FeatureUnlocker.Has(Seen.GuildQuests));
    /// <summary>
    /// GetForSocial adds the amount of this combined state, so both parts also reach the guild's
    /// main badge.
    /// </summary>
    public ImprovementState GetForGuildQuestsTab() => GetForUnclaimedGuildQuests().Combine(GetForNotSeenGuildQuests());

    /// <summary>
    /// The unlocking is a kind, not a yes or no, so it is compared with Unlocked; an avatar in any
    /// other state is not new.
    /// </summary>
    private bool IsNewAvatar(string avatarId) =>
        player.playerProgression.IsAvatarUnlocked(avatarId) == AvatarUnlockType.Unlocked && IsNewInProfile(AvatarData.AVATAR_SEEN_KEY, avatarId);
    /// <summary>
    /// The type is passed along with the id, so the same id can be seen as a theme and still be new
    /// as an ornament.
    /// </summary>
    private bool IsNewInProfile(string type, string id) => !player.FeatureUnlocker.Has(Seen.PlayerProfile, [type, id]);

    /// <summary>
    /// The pattern reads the amount once, tests it and names it. 7 tokens give 7 here and 0 in
    /// GetForPortal10; 23 give the default here and 2 there, so the sum in GetForShopTab does not
    /// count tokens twice.
    /// </summary>
    private ImprovementState GetForPortal1(ResourceType token) =>
        player.resourceProgression.GetResourceAmount(token) is < 10 and var tokens ? ImprovementState.Green(tokens) : default;
    /// <summary>
    /// Integer division counts whole sets of ten: 9 tokens give 0, 10 give 1 and 27 give 2.
    /// </summary>
    private ImprovementState GetForPortal10(ResourceType token) => ImprovementState.Green(player.resourceProgression.GetResourceAmount(token) / 10);

    /// <summary>The free goods of a merchant; 0 while he is locked.</summary>
    private int CountFreeProducts(string displayLocation) =>
        player.productsProgression.GetMerchantIdFromDisplayLocation(displayLocation) is { Length: > 0 } merchant && player.FeatureUnlocker.HasUnlockedMerchant(merchant)
            ? player.productsProgression.GetVisibleProductsInDisplayLocation(displayLocation).Count(IsFreeAvailableMerchantProduct)
            : 0;
}
