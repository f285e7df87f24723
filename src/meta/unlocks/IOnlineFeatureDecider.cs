namespace KalnMeta;

/// <summary>Which features need a connection.</summary>
public interface IOnlineFeatureDecider;
