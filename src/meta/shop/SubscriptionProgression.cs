/*
 * Looks up subscriptions by id in the configuration it was given; UpdateConfig swaps the whole
 * dictionary, so ids missing from the new one are no longer found.
 */
using System.Diagnostics.CodeAnalysis;

namespace KalnMeta;

public class SubscriptionProgression(Dictionary<string, SubscriptionDto> config) : ISubscriptionProgression
{
    private Dictionary<string, SubscriptionDto> _config = config;

    public void UpdateConfig(Dictionary<string, SubscriptionDto> config) => _config = config;
    public bool TryGetSubscription(string subscriptionId, [NotNullWhen(true)] out SubscriptionDto? definition) => _config.TryGetValue(subscriptionId, out definition);
}
