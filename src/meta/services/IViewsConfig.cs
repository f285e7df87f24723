namespace KalnMeta;

/// <summary>How products, events and locks are shown.</summary>
public interface IViewsConfig;
