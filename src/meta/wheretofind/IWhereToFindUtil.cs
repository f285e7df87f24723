namespace KalnMeta;

/// <summary>Where a reward can be found.</summary>
public interface IWhereToFindUtil;
