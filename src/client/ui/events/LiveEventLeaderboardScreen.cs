using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The ranking of a live event: the player's own place with what it brings every day, the best, and those around the player.</summary>
public sealed class LiveEventLeaderboardScreen : Behaviour
{
    private const float Tile = 116;

    private MenuSystems _menus = null!;
    private IExplicitLeaderboardProgression _leaderboardProgression = null!;
    private CancellationTokenSource? _screenClosedCancellationToken;
    private PvpLeaderboardDto? _leaderboard;
    private SceneObject _main = null!, _loading = null!;
    private TextLabel _playerRank = null!, _dailyPayout = null!;
    private WidgetList<RewardWidget> _payouts = null!;
    private WidgetList<PvpLeaderboardElement> _rows = null!;
    private WidgetList<PvpLeaderboardDivider> _gaps = null!;

    /// <param name="owner">Gives all widgets back before it calls <see cref="Fill"/>.</param>
    public static LiveEventLeaderboardScreen Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus, IExplicitLeaderboardProgression leaderboardProgression)
    {
        var column = Stack(parent, 10);
        var it = column.SceneObject.Add<LiveEventLeaderboardScreen>();
        (it._menus, it._leaderboardProgression) = (menus, leaderboardProgression);
        it._loading = Text("UI/LiveEventLeaderboard_Loading", "body.center", column).SceneObject;
        var main = Stack(column, 10);
        it._main = main.SceneObject;
        var own = Row(main, 18, "line");
        it._playerRank = Text("", "heading", own).Grow();
        it._dailyPayout = Text("UI/LiveEventLeaderboard_EveryDay", "body", own).In("muted+30");
        it._payouts = new(owner, own, Tile, Tile);
        var rows = Stack(main, 8);
        (it._rows, it._gaps) = (new(owner, rows), new(owner, rows));
        return it;
    }

    /// <summary>A load that is still on its way counts no more.</summary>
    /// <param name="onLoaded">Fills the page anew.</param>
    public async void LoadLeaderboard(Action onLoaded)
    {
        CancelLeaderboardLoading();
        var token = (_screenClosedCancellationToken = new()).Token;
        try
        {
            var result = await _leaderboardProgression.GetLeaderboardAsync();
            if (token.IsCancellationRequested || result.HasError()) return;
            _leaderboard = result.Data;
            onLoaded();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    public void CancelLeaderboardLoading()
    {
        _screenClosedCancellationToken?.Cancel();
        _screenClosedCancellationToken?.Dispose();
        _screenClosedCancellationToken = null;
    }

    public void Fill()
    {
        _loading.SetActive(_leaderboard == null);
        _main.SetActive(_leaderboard != null);
        if (_leaderboard is not { } table) return;
        var position = table.heroPosition is >= 0 and var place ? place : (int?)null;
        if (position is { } own) _playerRank.Say("UI/Home_Place", ("PLACE", own + 1));
        else _playerRank.Say("UI/LiveEventLeaderboard_YourPosition_Unranked");
        var payout = position is { } paid ? _leaderboardProgression.GetPossiblePeriodRewardForPosition(paid) : null;
        _dailyPayout.SceneObject.SetActive(payout != null);
        if (payout is { } daily) _payouts.Add().Show(daily, default);

        HashSet<string?> seen = [];
        var last = -1;
        foreach (var player in GetPlayers(table))
        {
            if (!seen.Add(player.userId)) continue;
            if (player.position > last + 1) _gaps.Add().ShowGap();
            last = player.position;
            _rows.Add().Show(player, _menus);
        }
    }

    /// <summary>Whoever is among the best needs no second list.</summary>
    private static IEnumerable<PvpLeaderboardPlayerDto> GetPlayers(PvpLeaderboardDto table) =>
        table.topPlayersLocalGroup.Exists(it => it.isPlayer) || table.heroPosition is null or < 0 ? table.topPlayersLocalGroup : table.topPlayersLocalGroup.Concat(table.localPlayers);
}
