namespace KalnMeta;

/// <summary>The shop, its merchants and offers.</summary>
public interface IProductProgression
{
    int GetOfferSeenLocationIdValueFromDisplayLocation(string? displayLocation);
}
