using System.Runtime.CompilerServices;
using KalnMeta;

namespace KalnClient;

/// <summary>Remembers the progress that an event's page showed last, so that the page animates from there after a battle or a purchase. Each event has its own cache.</summary>
public abstract class LiveEventProgressCache
{
    private int? _previousShardAmount, _previousScorePointAmount;

    /// <returns>The last shown amount, but no more than the present one: spent shards are not counted down.</returns>
    public int GetPreviousShardAmount(int current) => Get(ref _previousShardAmount, current);

    /// <inheritdoc cref="GetPreviousShardAmount"/>
    public int GetPreviousScorePointAmount(int current) => Get(ref _previousScorePointAmount, current);
    public void SetPreviousShardAmount(int amount) => _previousShardAmount = amount;
    public void SetPreviousScorePointAmount(int amount) => _previousScorePointAmount = amount;

    private static int Get(ref int? shown, int current) => shown <= current ? shown.Value : (shown = current).Value;
}

/// <summary>Keeps a <see cref="LiveEventProgressCache"/> for each event of a kind.</summary>
public abstract class LiveEventProgressCache<TCache> : LiveEventProgressCache where TCache : LiveEventProgressCache<TCache>, new()
{
    private static readonly ConditionalWeakTable<UserProgression, Dictionary<LiveEventId, TCache>> _ofPlayers = [];

    public static TCache Of(UserProgression? player, LiveEventId liveEvent)
    {
        var events = _ofPlayers.GetValue(player!, static _ => []);
        return events.TryGetValue(liveEvent, out var it) ? it : events[liveEvent] = new();
    }
}

/// <summary>The cache for hero release events.</summary>
public sealed class HREProgressCache : LiveEventProgressCache<HREProgressCache>
{
    /// <summary>Takes over the server's points without an animation: they were won on another device.</summary>
    public static void OnGameStateSynced(UserProgression player)
    {
        if (player.HeroReleaseEventProgression.GetVisibleLiveEvent(out var liveEvent, out _))
            Of(player, liveEvent.liveEventId).SetPreviousScorePointAmount((int)Math.Min(player.HeroReleaseEventProgression.GetScorePoints(), int.MaxValue));
    }
}

/// <summary>The cache for legendary events.</summary>
public sealed class LEGProgressCache : LiveEventProgressCache<LEGProgressCache>;

public sealed class SeasonalProgressCache : LiveEventProgressCache<SeasonalProgressCache>;

/// <summary>The cache for events on the home screen.</summary>
public sealed class HomeScreenEventProgressCache : LiveEventProgressCache<HomeScreenEventProgressCache>;

/// <summary>The cache for events with live matches.</summary>
public sealed class SyncPvpProgressCache : LiveEventProgressCache<SyncPvpProgressCache>;
