using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

/// <summary>Finds subscriptions in the configuration.</summary>
public interface ISubscriptionProgression
{
    bool TryGetSubscription(string subscriptionId, [NotNullWhen(true)] out SubscriptionDto? definition);
}
