namespace KalnMeta;

/// <summary>Local settings that concern campaigns.</summary>
public interface ICampaignProgressionSettings;
