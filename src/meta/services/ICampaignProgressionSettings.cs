namespace KalnMeta;

/// <summary>Local settings that concern campaigns.</summary>
public interface ICampaignProgressionSettings
{
    /// <param name="includeSilentMode">In silent mode there are none.</param>
    bool ShouldShowTutorials(bool includeSilentMode);
}
