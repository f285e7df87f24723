/*
 * Names the kinds, states and outcomes that shop code passes around. Each value has a fixed
 * number, so reordering the members leaves the numbers unchanged.
 */
namespace KalnMeta;

public enum ProductType { product = 0, chest = 1 }

public enum ProductIconType { productSprite = 0, chestSprite = 1 }

/// <summary>
/// ShopProduct answers IsPurchasable by default, while MerchantShopProduct answers IsOutOfStock
/// once purchasesLeft is below 1.
/// </summary>
public enum PurchasableState { NotYetPurchasable = 0, IsPurchasable = 1, IsOutOfStock = 2, HasExpired = 3 }

public enum WhereToFindSource { DidNotComeFromWhereToFind = 0, Upgrades = 1, Resources = 2, QuestQuickLinks = 3 }

public enum ShopCategoryState { Valid = 0, Loading = 1, Error = 2 }

/// <summary>
/// A result that was not set reads as Failure, since that is 0.
/// </summary>
public enum RefreshMerchantProductsResult
{
    Failure = 0,
    CannotAfford = 1,
    Success = 2,
    RefreshAlreadyInProgress = 3,
    OutOfRefreshAttempts = 4,
    Offline = 5,
}

public enum PurchaseMerchantProductResult { UnknownProductId = 0, CannotAfford = 1, AlreadySold = 2, Success = 3 }

public enum SummoningPortalAffordability { NotEnoughResources = 0, FallbackCostNotUnlockedYet = 1, Affordable = 2 }

public enum AdsAvailabilityResult
{
    NoRewardedVideosAvailable = 0,
    NotEnoughTokensLeft = 1,
    IsAlreadyTryingToShowAnAd = 2,
    IsAlreadyShowingAnAd = 3,
    Offline = 4,
    Success = 5,
}
