using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Asks the server how live matches have ended whose end this game has not heard, wherever the player is by then. The result counts at once. He reads it as soon as he is back in the menus.
/// </summary>
public sealed class UndecidedMatches : Behaviour
{
    private const float SecondsBetweenQuestions = 2;

    private readonly Queue<KalnLocalization.LocalizeCallback> _news = [];
    private Globals _globals = null!;
    private LiveMatchServices? _services;
    private float _askedAt = float.NegativeInfinity;

    private ISyncPvpProgression Matches => _globals.userProgression.SyncPvpProgression;

    internal static void Create(Globals globals) => globals.SceneObject.Add<UndecidedMatches>()._globals = globals;

    protected override void OnFrame()
    {
        if (Clock.RealNow - _askedAt >= SecondsBetweenQuestions && !Loader.IsLoading()) Ask();
        var menus = _globals.menuSystems;
        if (_news.Count == 0 || Loader.IsLoading() || RunningBattle.IsBattleActive || menus.IsPopupOpen || menus.PageOnTop == null) return;
        menus.viewCommandExecutor.ShowSimpleMessagePopup(_news.Dequeue());
    }

    private void Ask()
    {
        _askedAt = Clock.RealNow;
        if (Matches.GetUndecidedMatches() is not [var match, ..] || _globals.gameServices is not { HasAccounts: true } server || server.HasNoUser()) return;
        if (_services == null)
        {
            _services = LiveMatchServices.Of(_globals);
            _services.SynchronousNetwork.OnGameEndedReceived += Hear;
        }
        _services.AskForEnd(match.matchId);
    }

    private void Hear(GameEndedData end, string? matchId)
    {
        if (Matches.GetUndecidedMatches().Find(match => match.matchId == matchId) is not { } decided) return;
        var hasWon = end.winnerUserId == _services!.UserId;
        // The stars come with the server's answer, all else is known now.
        Matches.Decide(decided, hasWon, end.endReason).GetAwaiter().OnCompleted(_globals.menuSystems.Refresh);
        _globals.menuSystems.Refresh();
        var term = GetNews(decided, hasWon, end.endReason);
        _news.Enqueue(text => text.Show(term, ("NAME", PlayerText.Of(decided.opponent))));
        _askedAt = float.NegativeInfinity;
    }

    /// <summary>The sentence about an end, with its reason if the match was not fought to its end.</summary>
    internal static string GetNews(UndecidedMatch match, bool hasWon, GameEndedReason reason) => "UI/SyncPvp_Decided_" + (reason switch
    {
        GameEndedReason.Aborted => match.matchType == SyncPvpMatchType.Unranked ? "CalledOff" : "Reimbursed",
        GameEndedReason.Disconnect => hasWon ? "Won_EnemyGone" : match.wasClosed ? "Lost_Closed" : "Lost_Gone",
        GameEndedReason.Surrender => hasWon ? "Won_EnemySurrendered" : "Lost_Surrendered",
        _ => hasWon ? "Won" : "Lost",
    });
}
