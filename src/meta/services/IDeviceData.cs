namespace KalnMeta;

/// <summary>Data about the player's device.</summary>
public interface IDeviceData
{
    /// <summary>Returns the language and the country, such as en-US.</summary>
    string? GetLocale();
    string? GetTwoLetterCountryCode();
}
