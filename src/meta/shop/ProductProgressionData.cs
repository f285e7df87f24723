namespace KalnMeta;

/// <summary>The merchants of a state that the server sent.</summary>
public sealed record MerchantProductsSyncedData(Dictionary<string, MerchantStateDto>? merchants, Dictionary<string, MerchantStateDto>? tomorrowsMerchants);

/// <summary>What the merchants offer, by merchant.</summary>
public interface IProductProgressionData
{
    /// <summary>Whoever listens stores the merchants.</summary>
    event Action<MerchantProductsSyncedData>? OnMerchantProductsSyncedFromPlayerState;
}

public class ProductProgressionData : IProductProgressionData
{
    public Dictionary<string, MerchantStateDto>? merchants;
    /// <summary>Replaces today's when its time has come.</summary>
    public Dictionary<string, MerchantStateDto>? tomorrowsMerchants;

    public event Action<MerchantProductsSyncedData>? OnMerchantProductsSyncedFromPlayerState;

    public void Reset() => merchants = tomorrowsMerchants = null;
    public void SyncFromPlayerState(ProductsPlayerStateDto other) =>
        OnMerchantProductsSyncedFromPlayerState?.Invoke(new(other.merchants, other.tomorrowsMerchants));
}
