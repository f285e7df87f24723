namespace KalnMeta;

/// <summary>What the device tells about itself.</summary>
public interface IDeviceData
{
    /// <summary>Language first, such as en-US.</summary>
    string? GetLocale();
    string? GetTwoLetterCountryCode();
}
