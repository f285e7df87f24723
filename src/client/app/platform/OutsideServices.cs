using KalnMeta;

namespace KalnClient;

/// <summary>Knows what the system's store asks for products, in the player's currency.</summary>
public interface IStorePrices
{
    /// <param name="onReceived">Told the products by their ids, on the main thread, also when it takes long.</param>
    void Request(Action<IReadOnlyDictionary<string, RealMoneyProduct>> onReceived);
}

/// <summary>
/// What the system under the game and the services of others have to offer. A desktop has nothing of it; a build for another system names what it has before the game starts. The game
/// asks nowhere else, and shows nothing for which there is no service.
/// </summary>
/// <param name="Collectors">Those whom the player's consents concern.</param>
public sealed record OutsideServices(
    IPlatformGames? Games = null, IRewardedVideos? Videos = null, IOutsideAnalytics? Analytics = null, IPushMessages? Messages = null, IAttributionService? Attribution = null,
    IConsentService? Consents = null, IDataCollectors? Collectors = null, ILocalNotificationIntegrationAndroid? Reminders = null, IStorePrices? Prices = null)
{
    public static OutsideServices Current { get; set; } = new();

    /// <summary>Takes what there is to tell before the service is ready.</summary>
    public QueuedFirebaseAnalytics? AnalyticsQueue { get; } = Analytics is null ? null : new(Analytics);
}
