using Art;
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The player's place in an event's ranking. It can also show the player's points and the daily reward for the place.</summary>
public sealed class LeaderboardPositionWidget : Behaviour
{
    /// <summary>What the widget shows until the server has answered.</summary>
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

    /// <summary>Makes a compact widget with only the place, which explains itself on a tap.</summary>
    /// <param name="payout">The resource that places bring every day, to show its amount as well.</param>
    /// <param name="about">The explanation of the place; null for a ranking of all participants.</param>
    /// <param name="points">The icon of the player's points, to show them as well.</param>
    /// <param name="chest">Shows the chest that the place brings at the end, or a gift while it brings none. A tap shows the chests of all places.</param>
    /// <param name="hasSign">Whether there is an icon. False where only the word has room.</param>
    public static LeaderboardPositionWidget Create(EngineObject parent, IExplicitLeaderboardProgression leaderboardProgression, ResourceType? payout = null,
        string? about = null, bool hasSign = true, string? points = null, (IProductProgression Products, Action OnTapped)? chest = null)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 18, 6, 6);
        var it = row.SceneObject.Add<LeaderboardPositionWidget>();
        if (hasSign) Sign("trophy", "gold", row, 34);
        // The word shrinks when the row is crowded: it must neither wrap nor reach into the number.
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

    /// <summary>The text for players without a place.</summary>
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

    /// <summary>Clears the place until the present one is known.</summary>
    public void Clear()
    {
        Unload();
        UpdateLeaderboardPosition(null, null);
    }

    /// <summary>Shows places that were already loaded. A running request would bring older ones and is cancelled.</summary>
    public void ShowLoaded(PvpLeaderboardDto? places)
    {
        Unload();
        UpdateLeaderboardPosition(places?.heroPosition, places?.heroRating);
        // Players who have won no chest yet can still see which ones there are.
        if (_chest is { SceneObject.ActiveSelf: false } && !_leaderboardProgression.IsLeaderboardOver() && _leaderboardProgression.GetTierRewards().Count > 0)
        {
            _chest.Sprite = ThingArt.Get("gift", "rare", 256);
            _chest.SceneObject.SetActive(true);
        }
        // Without an answer it is not known whether the player has a place.
        if (_word == null || places?.heroPosition is >= 0) return;
        _word.Say(TermWithoutPlace(_leaderboardProgression));
        LeaderboardPositionText.SceneObject.SetActive(false);
        ShowScore(false);
    }

    /// <summary>Cancels a running request.</summary>
    public void Unload()
    {
        _asyncJobsCancellationTokenSource.Cancel();
        _asyncJobsCancellationTokenSource = new();
    }

    /// <param name="heroPosition">The place, counted from 0; negative or null when there is none.</param>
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
        // The next event of this kind may pay in another currency.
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

/// <summary>Writes places, which are counted from 0, from 1 on.</summary>
public static class ZeroBasedRankText
{
    public static void ShowRank(this TextLabel label, int rank) => label.Text = Numbers.Write(rank + 1);
}
