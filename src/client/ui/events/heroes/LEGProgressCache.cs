using System.Runtime.CompilerServices;
using KalnMeta;

namespace KalnClient;

/// <summary>What the pages of the legendary event showed last, so that they go on from there after a battle or a purchase. Each event begins anew.</summary>
public sealed class LEGProgressCache
{
    private static readonly ConditionalWeakTable<UserProgression, LEGProgressCache> _ofPlayers = [];

    private string _eventId = "";
    private int? _previousShardAmount, _previousScorePointAmount;

    public static LEGProgressCache Of(UserProgression player)
    {
        var (it, eventId) = (_ofPlayers.GetValue(player, static _ => new()), player.LegendaryEventProgression.GenerateUIEventId());
        if (it._eventId != eventId) (it._eventId, it._previousShardAmount, it._previousScorePointAmount) = (eventId, null, null);
        return it;
    }

    /// <returns>No more than there is: what was spent is not counted down.</returns>
    public int GetPreviousShardAmount(int current) => Get(ref _previousShardAmount, current);

    /// <inheritdoc cref="GetPreviousShardAmount"/>
    public int GetPreviousScorePointAmount(int current) => Get(ref _previousScorePointAmount, current);
    public void SetPreviousShardAmount(int amount) => _previousShardAmount = amount;
    public void SetPreviousScorePointAmount(int amount) => _previousScorePointAmount = amount;

    private static int Get(ref int? shown, int current) => shown <= current ? shown.Value : (shown = current).Value;
}
