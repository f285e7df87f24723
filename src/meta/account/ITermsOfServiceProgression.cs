namespace KalnMeta;

/// <summary>Which terms the player has accepted.</summary>
public interface ITermsOfServiceProgression;
