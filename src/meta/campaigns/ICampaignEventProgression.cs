namespace KalnMeta;

/// <summary>Campaigns of a live event.</summary>
public interface ICampaignEventProgression;
