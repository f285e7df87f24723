using Art;
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The player's place in the ranking of an event, as the server tells it, with the points and what the place brings every day where there is room for them.</summary>
public sealed class LeaderboardPositionWidget : Behaviour
{
    /// <summary>What stands there until the answer comes.</summary>
    public enum UpdateMode { KeepOldValueUntilNewFetched = 0, ClearOldValue = 1 }

    private const string Nothing = "- ";

    internal TextLabel LeaderboardPositionText = null!;
    internal TextLabel? LeaderboardScoreText, LeaderboardDailyPayout;
    private Image? _scoreSign, _payoutSign, _chest;
    private IProductProgression? _products;
    private TextLabel? _word;
    private IExplicitLeaderboardProgression _leaderboardProgression = null!;
    private CancellationTokenSource _asyncJobsCancellationTokenSource = new();
    private bool _isFirstTimeShowing = true;

    /// <summary>Only the place, as a short fact that explains itself.</summary>
    /// <param name="payout">What places bring every day, to be shown as well.</param>
    /// <param name="about">What the place is; none among all who take part.</param>
    /// <param name="points">The sign of those that the player has in the ranking, to be shown as well.</param>
    /// <param name="chest">Shows the one that the place brings at the end, or a gift where it brings none yet, and leads to those of all places.</param>
    /// <param name="hasSign">False where there is only room for the word, which says more.</param>
    public static LeaderboardPositionWidget Create(EngineObject parent, IExplicitLeaderboardProgression leaderboardProgression, ResourceType? payout = null,
        string? about = null, bool hasSign = true, string? points = null, (IProductProgression Products, Action OnTapped)? chest = null)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 18, 6, 6);
        var it = row.SceneObject.Add<LeaderboardPositionWidget>();
        if (hasSign) Sign("trophy", "gold", row, 34);
        // In a crowded row the word shrinks: it must neither break nor reach into the number.
        var word = Text("UI/Sign_Place", "body", row);
        (word.Wrap, word.MinSize, word.MaxSize, it._word) = (false, word.FontSize * 0.6f, word.FontSize, word);
        it.LeaderboardPositionText = Text("", "body", row);
        if (points != null) (it._scoreSign, it.LeaderboardScoreText) = (Sign(points, "gold", row, 30), Text("", "body", row));
        if (payout is { } type)
        {
            it._payoutSign = Sign(RewardWidget.SignOf(type), row, 38);
            it.LeaderboardDailyPayout = Text("", "body", row);
            foreach (var part in (ReadOnlySpan<Component>)[it._payoutSign, it.LeaderboardDailyPayout]) part.Explain("UI/LiveEventLeaderboard_EveryDay", TermOf(KalnLocalization.HeroReleaseScreenLoca.DailyPayout_Tooltip));
        }
        if (chest is { } prize)
        {
            it._products = prize.Products;
            it._chest = Picture(null, row, Align.MiddleCenter, 0, 0, 44, 44).Flow().Tap(prize.OnTapped);
        }
        row.Explain(rows =>
        {
            rows.AddTitle("UI/PvP_Tooltip_Position_Title").AddSeparator().AddDescription(text => text.Show(about ?? TermOf(KalnLocalization.HeroReleaseScreenLoca.LeaderboardPosition_Tooltip)));
            if (payout != null && leaderboardProgression.GetDailyPayoutForPosition(0) != null) rows.AddDescription(KalnLocalization.HeroReleaseScreenLoca.DailyPayout_Tooltip);
        });
        it.Init(leaderboardProgression);
        return it;
    }

    /// <summary>For whoever has none.</summary>
    internal static string TermWithoutPlace(IExplicitLeaderboardProgression places) =>
        places.IsLeaderboardOver() ? "UI/LiveEventLeaderboard_YourPosition_None" : "UI/LiveEventLeaderboard_YourPosition_Unranked";

    public void Init(IExplicitLeaderboardProgression leaderboardProgression) => _leaderboardProgression = leaderboardProgression;

    public void Show(UpdateMode mode)
    {
        Unload();
        if (_isFirstTimeShowing || mode == UpdateMode.ClearOldValue) Clear();
        _isFirstTimeShowing = false;
        var (token, request) = (_asyncJobsCancellationTokenSource.Token, _leaderboardProgression.GetLeaderboardAsync());
        request.GetAwaiter().OnCompleted(() =>
        {
            if (!token.IsCancellationRequested && request.IsCompletedSuccessfully && !request.Result.HasError()) ShowLoaded(request.Result.Data);
        });
    }

    /// <summary>Until somebody knows the place of now.</summary>
    public void Clear()
    {
        Unload();
        UpdateLeaderboardPosition(null, null);
    }

    /// <summary>Whatever was asked for before is older.</summary>
    public void ShowLoaded(PvpLeaderboardDto? places)
    {
        Unload();
        UpdateLeaderboardPosition(places?.heroPosition, places?.heroRating);
        // Whoever has won no chest yet can still see which ones there are.
        if (_chest is { SceneObject.ActiveSelf: false } && !_leaderboardProgression.IsLeaderboardOver() && _leaderboardProgression.GetTierRewards().Count > 0)
        {
            _chest.Sprite = ThingArt.Get("gift", "rare", 256);
            _chest.SceneObject.SetActive(true);
        }
        // Before the answer nobody knows.
        if (_word == null || places?.heroPosition is >= 0) return;
        _word.Say(TermWithoutPlace(_leaderboardProgression));
        LeaderboardPositionText.SceneObject.SetActive(false);
        ShowScore(false);
    }

    /// <summary>What is still on its way counts no more.</summary>
    public void Unload()
    {
        _asyncJobsCancellationTokenSource.Cancel();
        _asyncJobsCancellationTokenSource = new();
    }

    /// <param name="heroPosition">Counted from 0; less for nobody.</param>
    public void UpdateLeaderboardPosition(int? heroPosition, int? heroRating)
    {
        var position = heroPosition is >= 0 and var known ? known : (int?)null;
        if (position is { } place) LeaderboardPositionText.ShowRank(place);
        else LeaderboardPositionText.Text = Nothing;
        LeaderboardPositionText.SceneObject.SetActive(true);
        _word?.Say("UI/Sign_Place");
        ShowScore(true);
        if (LeaderboardScoreText != null) LeaderboardScoreText.Text = heroRating is { } rating ? Numbers.Write(rating) : Nothing;
        if (_chest != null && _products != null)
        {
            var chest = position is { } reached && !_leaderboardProgression.IsLeaderboardOver() ? _leaderboardProgression.GetTierRewardForPosition(reached)?.chestId : null;
            _chest.SceneObject.SetActive(chest != null);
            if (chest is { } won) _chest.ShowChestImage(won, _products);
        }
        if (LeaderboardDailyPayout == null) return;
        var payout = position is { } paid ? _leaderboardProgression.GetDailyPayoutForPosition(paid) : null;
        LeaderboardDailyPayout.Text = payout is { } it ? Numbers.Write(it.Amount) : Nothing;
        // The next event of its kind may pay with another coin.
        if (_payoutSign != null && payout is { ResourceType: { } coin }) (_payoutSign.Sprite, _payoutSign.Color) = RewardWidget.SignOf(coin);
        foreach (var part in (ReadOnlySpan<EngineObject?>)[_payoutSign, LeaderboardDailyPayout])
            (part as Component)?.SceneObject.SetActive(payout != null);
    }

    private void ShowScore(bool isOn)
    {
        _scoreSign?.SceneObject.SetActive(isOn);
        LeaderboardScoreText?.SceneObject.SetActive(isOn);
    }

    protected override void OnDestroyed() => _asyncJobsCancellationTokenSource.Cancel();
}

/// <summary>Places are counted from 0 and told from 1.</summary>
public static class ZeroBasedRankText
{
    public static void ShowRank(this TextLabel label, int rank) => label.Text = Numbers.Write(rank + 1);
}
