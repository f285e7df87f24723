namespace KalnMeta;

/// <summary>Matches against friends, without a reward.</summary>
public interface IFriendlyMatchProgression;
