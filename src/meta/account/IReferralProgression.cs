namespace KalnMeta;

/// <summary>Players who came by the player's code, and the player's own referrer.</summary>
public interface IReferralProgression;
