namespace KalnMeta;

/// <summary>All campaigns.</summary>
public interface ICampaignProgressions;
