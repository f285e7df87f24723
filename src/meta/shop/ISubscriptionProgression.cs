namespace KalnMeta;

/// <summary>Subscriptions.</summary>
public interface ISubscriptionProgression;
