using KalnMeta;

namespace KalnClient;

/// <summary>Knows the prices of products in the system's store, in the player's currency.</summary>
public interface IStorePrices
{
    /// <param name="onReceived">Called with the products by their IDs, on the main thread. It can take long.</param>
    void Request(Action<IReadOnlyDictionary<string, RealMoneyProduct>> onReceived);
}

/// <summary>
/// The services of the system and of other companies. A desktop has none of them. A build for another system sets them before the game starts. The game uses services only through this class, and hides everything for which there is none.
/// </summary>
/// <param name="Collectors">The services that need the player's consent.</param>
public sealed record OutsideServices(
    IPlatformGames? Games = null, IRewardedVideos? Videos = null, IOutsideAnalytics? Analytics = null, IPushMessages? Messages = null, IAttributionService? Attribution = null,
    IConsentService? Consents = null, IDataCollectors? Collectors = null, ILocalNotificationIntegrationAndroid? Reminders = null, IStorePrices? Prices = null)
{
    public static OutsideServices Current { get; set; } = new();

    /// <summary>Collects events until the service is ready.</summary>
    public QueuedFirebaseAnalytics? AnalyticsQueue { get; } = Analytics is null ? null : new(Analytics);
}
