using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>Subscriptions.</summary>
public interface ISubscriptionProgression
{
    bool TryGetSubscription(string subscriptionId, [NotNullWhen(true)] out SubscriptionDto? definition);
}
