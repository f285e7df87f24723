using System.Runtime.CompilerServices;
using KalnMeta;

namespace KalnClient;

/// <summary>What the page of an event showed last, so that it goes on from there after a battle or a purchase. Each event begins anew.</summary>
public abstract class LiveEventProgressCache
{
    private int? _previousShardAmount, _previousScorePointAmount;

    /// <returns>No more than there is: what was spent is not counted down.</returns>
    public int GetPreviousShardAmount(int current) => Get(ref _previousShardAmount, current);

    /// <inheritdoc cref="GetPreviousShardAmount"/>
    public int GetPreviousScorePointAmount(int current) => Get(ref _previousScorePointAmount, current);
    public void SetPreviousShardAmount(int amount) => _previousShardAmount = amount;
    public void SetPreviousScorePointAmount(int amount) => _previousScorePointAmount = amount;

    private static int Get(ref int? shown, int current) => shown <= current ? shown.Value : (shown = current).Value;
}

/// <summary>One for each event of a kind.</summary>
public abstract class LiveEventProgressCache<TCache> : LiveEventProgressCache where TCache : LiveEventProgressCache<TCache>, new()
{
    private static readonly ConditionalWeakTable<UserProgression, Dictionary<LiveEventId, TCache>> _ofPlayers = [];

    public static TCache Of(UserProgression? player, LiveEventId liveEvent)
    {
        var events = _ofPlayers.GetValue(player!, static _ => []);
        return events.TryGetValue(liveEvent, out var it) ? it : events[liveEvent] = new();
    }
}

/// <summary>Of the event that brings a new hero.</summary>
public sealed class HREProgressCache : LiveEventProgressCache<HREProgressCache>
{
    /// <summary>Points that the server tells of were won elsewhere, and nobody waits to see them counted.</summary>
    public static void OnGameStateSynced(UserProgression player)
    {
        if (player.HeroReleaseEventProgression.GetVisibleLiveEvent(out var liveEvent, out _))
            Of(player, liveEvent.liveEventId).SetPreviousScorePointAmount((int)Math.Min(player.HeroReleaseEventProgression.GetScorePoints(), int.MaxValue));
    }
}

/// <summary>Of the legendary event.</summary>
public sealed class LEGProgressCache : LiveEventProgressCache<LEGProgressCache>;

public sealed class SeasonalProgressCache : LiveEventProgressCache<SeasonalProgressCache>;

/// <summary>Of the events that players see on the first page.</summary>
public sealed class HomeScreenEventProgressCache : LiveEventProgressCache<HomeScreenEventProgressCache>;

/// <summary>Of the event of live matches.</summary>
public sealed class SyncPvpProgressCache : LiveEventProgressCache<SyncPvpProgressCache>;
