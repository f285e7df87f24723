namespace KalnMeta;

/// <summary>One campaign.</summary>
public interface ICampaignProgression;
