namespace KalnMeta;

/// <summary>Local settings that concern campaigns.</summary>
public interface ICampaignProgressionSettings
{
    /// <param name="includeSilentMode">Whether silent mode counts, in which there are no tutorials.</param>
    bool ShouldShowTutorials(bool includeSilentMode);
}
