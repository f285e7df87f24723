namespace KalnMeta;

/// <summary>Questions about all campaigns at once.</summary>
public interface ICampaignProgressionsChecks;
