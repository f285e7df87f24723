using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>The merchants in a state of the player that the server sent.</summary>
public sealed record MerchantProductsSyncedData(Dictionary<string, MerchantStateDto>? merchants, Dictionary<string, MerchantStateDto>? tomorrowsMerchants);

/// <summary>The saved products of the merchants.</summary>
public interface IProductProgressionData
{
    MerchantStateDto? GetMerchantProducts(string merchantId);
    MerchantStateDto? GetTomorrowsMerchantProducts(string merchantId);
    void ClearMerchantProductList(string merchantId);

    /// <param name="tomorrowsMerchantState">Tomorrow's products; null when they are not known yet.</param>
    void SetOrReplaceMerchantState(string merchantId, MerchantStateDto? merchantState, MerchantStateDto? tomorrowsMerchantState, IKalnLogger logger);
    bool HasMerchantDailyRefreshesLeft(string merchantId, ITimeSource timeSource, IKalnLogger logger);
    void OnMerchantRefreshedByPlayer(string merchantId, ITimeSource timeSource, IKalnLogger logger, int totalDailyAttempts);

    /// <summary>Paid products that only the server can open, each under a key of its own. An entry stays until the player has the content.</summary>
    Dictionary<string, string> PaidChests { get; }

    /// <summary>Raised with the merchants from the server's state. The listener has to save them.</summary>
    event Action<MerchantProductsSyncedData>? OnMerchantProductsSyncedFromPlayerState;
}

public class ProductProgressionData : IProductProgressionData, ISavedRecord
{
    public Dictionary<string, MerchantStateDto>? merchants;
    /// <summary>The products that replace the present ones when their time has come.</summary>
    public Dictionary<string, MerchantStateDto>? tomorrowsMerchants;
    public Dictionary<string, string> paidChests = [];

    [Newtonsoft.Json.JsonIgnore] public virtual Dictionary<string, string> PaidChests => paidChests;

    public event Action<MerchantProductsSyncedData>? OnMerchantProductsSyncedFromPlayerState;

    public virtual MerchantStateDto? GetMerchantProducts(string merchantId) => merchants?.GetValueOrDefault(merchantId);
    public virtual MerchantStateDto? GetTomorrowsMerchantProducts(string merchantId) => tomorrowsMerchants?.GetValueOrDefault(merchantId);
    public virtual void ClearMerchantProductList(string merchantId) => GetMerchantProducts(merchantId)?.products?.Clear();

    public virtual void SetOrReplaceMerchantState(
        string merchantId, MerchantStateDto? merchantState, MerchantStateDto? tomorrowsMerchantState, IKalnLogger logger)
    {
        SetOrReplace(merchants ??= [], merchantId, merchantState, logger);
        SetOrReplace(tomorrowsMerchants ??= [], merchantId, tomorrowsMerchantState, logger);
    }

    public virtual bool HasMerchantDailyRefreshesLeft(string merchantId, ITimeSource timeSource, IKalnLogger logger) =>
        GetMerchantProducts(merchantId) is not { } merchant || !HasPeriod(merchantId, merchant, logger)
        || !WasRefreshedInPeriod(merchant, timeSource.GetServerTime()) || merchant.dailyRefreshes!.currentAmount > 0;

    public virtual void OnMerchantRefreshedByPlayer(string merchantId, ITimeSource timeSource, IKalnLogger logger, int totalDailyAttempts)
    {
        if (GetMerchantProducts(merchantId) is not { } merchant || !HasPeriod(merchantId, merchant, logger)) return;
        Timestamp<Milliseconds, Server> now = timeSource.GetServerTime();
        if (merchant.dailyRefreshes == null && totalDailyAttempts < 1) return;
        int before = WasRefreshedInPeriod(merchant, now) ? merchant.dailyRefreshes!.currentAmount : totalDailyAttempts;
        merchant.dailyRefreshes = new() { currentAmount = before - 1, lastUpdateAt = now.ToLong().ToString(CultureInfo.InvariantCulture) };
    }

    public void Reset()
    {
        merchants = tomorrowsMerchants = null;
        paidChests.Clear();
    }

    public void SyncFromPlayerState(ProductsPlayerStateDto other) =>
        OnMerchantProductsSyncedFromPlayerState?.Invoke(new(other.merchants, other.tomorrowsMerchants));

    private static void SetOrReplace(Dictionary<string, MerchantStateDto> states, string merchantId, MerchantStateDto? state, IKalnLogger logger)
    {
        if (state == null)
        {
            states.Remove(merchantId);
            return;
        }
        if (states.GetValueOrDefault(merchantId) is { dailyRefreshes: { } own } held && held.availableUntil == state.availableUntil)
        {
            // Another answer about the same stock must not give back refreshes that the player has used.
            if (state.dailyRefreshes is not { } server) state.dailyRefreshes = own;
            else if (server.currentAmount != own.currentAmount)
            {
                logger.LogError(
                    LogTopic.Products, "Server Client mismatch, different number of refresh attempts left for merchant {0}. Client = {1}, Server = {2}",
                    merchantId, own.currentAmount, server.currentAmount);
            }
        }
        states[merchantId] = state;
    }

    private static bool HasPeriod(string merchantId, MerchantStateDto merchant, IKalnLogger logger)
    {
        if (merchant is { availableFrom: not null, availableUntil: not null }) return true;
        logger.LogError(LogTopic.Products, "Can't calculate refreshes used for merchant {0} since availableFrom/To are null.", merchantId);
        return false;
    }

    /// <summary>Whether the merchant was last refreshed in the present period. In a new period all refreshes are available again.</summary>
    private static bool WasRefreshedInPeriod(MerchantStateDto merchant, Timestamp<Milliseconds, Server> now) =>
        long.TryParse(merchant.dailyRefreshes?.lastUpdateAt, CultureInfo.InvariantCulture, out long last) && PeriodOf(merchant, new(last)) == PeriodOf(merchant, now);

    /// <returns>-1 before, 0 during and 1 after the time of the stock.</returns>
    private static int PeriodOf(MerchantStateDto merchant, Timestamp<Milliseconds, Server> time) =>
        time < merchant.availableFrom!.Value ? -1 : time < merchant.availableUntil!.Value ? 0 : 1;
}
