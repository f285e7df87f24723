using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The ranking of a live event: the player's place with the chest for it, the best three players, and the others grouped by their daily reward.</summary>
public sealed class LiveEventLeaderboardScreen : Behaviour
{
    /// <param name="Title">The title above the rewards of all places.</param>
    /// <param name="Points">The icon of the points.</param>
    /// <param name="Chest">The text on the button with the chest.</param>
    /// <param name="DailyPayout">The explanation of the daily reward.</param>
    public sealed record Words(Action<Localize> Title, Action<Localize> Description, string Points = "star", Action<Localize>? Chest = null, Action<Localize>? DailyPayout = null);

    private const int Top = 3;

    private MenuSystems _menus = null!;
    private IExplicitLeaderboardProgression _leaderboardProgression = null!;
    private Words _words = null!;
    private CancellationTokenSource? _screenClosedCancellationToken;
    private PvpLeaderboardDto? _leaderboard;
    private PvpLeaderboardPlayerDto? _currentPlayerEntry;
    private SceneObject _main = null!;
    private TextLabel _playerRank = null!, _playerScore = null!, _chestName = null!, _loading = null!;
    private Image _scoreSign = null!;
    private Action? _loadAgain;
    private LiveEventLeaderboardTierRewardForPositionWidget _tierReward = null!;
    private WidgetList<LiveEventLeaderboardTop3Widget> _top3 = null!;
    private WidgetList<PvpLeaderboardElement> _rows = null!;
    private WidgetList<LiveEventLeaderboardTier> _tiers = null!;
    private WidgetList<PvpLeaderboardDividerElement> _gaps = null!;
    private RectTransform? _currentPlayerElement;
    private bool _isNew;

    /// <summary>The player's place, counted from 0; null without a place or before the server has answered.</summary>
    public int? Position => _leaderboard?.heroPosition is >= 0 and var position ? position : null;

    /// <summary>The ranking that was loaded last; null while it is loading or when that has failed.</summary>
    public PvpLeaderboardDto? Loaded => _leaderboard;

    /// <summary>Whether the ranking is still being loaded.</summary>
    public bool IsLoading => _leaderboard == null && _loadAgain == null;

    /// <param name="owner">The page or widget that returns all widgets to the pool before it calls <see cref="Fill"/>.</param>
    public static LiveEventLeaderboardScreen Create(EngineObject parent, IWidgetOwner owner, MenuSystems? menus, IExplicitLeaderboardProgression leaderboardProgression, Words words)
    {
        var column = Stack(parent, 10);
        var it = column.SceneObject.Add<LiveEventLeaderboardScreen>();
        (it._menus, it._leaderboardProgression, it._words) = (menus!, leaderboardProgression, words);
        it._loading = Text("", "body.center", column).Tap(() => it._loadAgain?.Invoke());
        var main = Stack(column, 10);
        it._main = main.SceneObject;
        var own = Row(main, 18, "line");
        own.ChildAlignment = Align.MiddleLeft;
        var about = Stack(own, 2).Grow();
        it._playerRank = Text("", "heading", about);
        var facts = Row(about, 8);
        facts.ChildAlignment = Align.MiddleLeft;
        (it._scoreSign, it._playerScore) = (Sign(words.Points, "gold", facts, 30), Text("", "number", facts).In("gold"));
        it._chestName = Text("", "caption", facts);
        own.Tap(it.NavigateToPosition);
        it._tierReward = LiveEventLeaderboardTierRewardForPositionWidget.Create(own, it.HandleOnTierRewardForPositionTapped);
        var podium = Row(main, 12);
        (podium.ExpandWidth, podium.ChildAlignment) = (true, Align.LowerCenter);
        it._top3 = new(owner, podium);
        var rows = Stack(main, 8);
        (it._rows, it._tiers, it._gaps) = (new(owner, rows), new(owner, rows), new(owner, rows));
        return it;
    }

    /// <summary>Loads the ranking. A request that is still running is cancelled.</summary>
    /// <param name="onLoaded">Called when the page has to be filled again, also when loading has failed.</param>
    public void LoadLeaderboard(Action onLoaded)
    {
        CancelLeaderboardLoading();
        ShowLoading(true);
        WaitingWords.Show(_loading, "UI/LiveEventLeaderboard_Loading");
        var token = (_screenClosedCancellationToken = new()).Token;
        var request = _leaderboardProgression.GetLeaderboardAsync();
        // The page does not wait for the answer, which may never come.
        request.GetAwaiter().OnCompleted(() =>
        {
            if (token.IsCancellationRequested) return;
            if (request.Exception is { } exception) Log.Exception(exception);
            if (request.Exception != null || request.Result.HasError())
            {
                _loading.Say("UI/LiveEventLeaderboard_Missing");
                _loadAgain = () => LoadLeaderboard(onLoaded);
            }
            // The answer has no data while nobody has taken part.
            else (_leaderboard, _isNew) = (request.Result.Data ?? new(), true);
            onLoaded();
        });
    }

    /// <summary>Cancels the request and forgets the old ranking, which could be mistaken for the present one.</summary>
    public void CancelLeaderboardLoading()
    {
        (_leaderboard, _loadAgain) = (null, null);
        _screenClosedCancellationToken?.Cancel();
        _screenClosedCancellationToken?.Dispose();
        _screenClosedCancellationToken = null;
    }

    /// <summary>Scrolls the surrounding list to the player's row.</summary>
    public void NavigateToPosition()
    {
        var above = Transform.Parent;
        while (above != null && above.SceneObject.Get<ScrollRect>() == null) above = above.Parent;
        if (above != null && _currentPlayerElement != null) above.SceneObject.Get<ScrollRect>()!.ScrollVerticallyToElementAnimated(_currentPlayerElement);
    }

    /// <summary>Shows the rewards that all places bring at the end.</summary>
    public void HandleOnTierRewardForPositionTapped() => _menus.viewCommandExecutor.ShowLiveEventsTiersRewardsPopup(
        _leaderboardProgression.GetTierRewards(), Position, _words.Title, _words.Description, position => _leaderboardProgression.GetDailyPayoutForPosition(position) ?? default);

    public void Fill()
    {
        ShowLoading(_leaderboard == null);
        (_currentPlayerEntry, _currentPlayerElement) = (null, null);
        if (_leaderboard is not { } table) return;
        if (table.heroPosition is >= 0 and var own) _playerRank.Say("UI/Home_Place", ("PLACE", own + 1));
        else _playerRank.Say(LeaderboardPositionWidget.TermWithoutPlace(_leaderboardProgression));

        var players = GetPlayers(table).DistinctBy(it => it.userId).ToList();
        _currentPlayerEntry = players.Find(it => it.isPlayer);
        for (var position = 0; position < Top; position++)
        {
            var widget = _top3.Add();
            var player = players.Find(it => it.position == position);
            widget.Show(position, player, GetDailyPayout(position), _words, _menus);
            if (player?.isPlayer == true) _currentPlayerElement = widget.RectTransform;
        }
        LeaderboardPeriodRewardConfigDto? tier = null;
        var last = Top - 1;
        foreach (var player in players.Where(it => it.position >= Top))
        {
            if (_leaderboardProgression.GetPeriodRewardForPosition(player.position) is { } paid && paid != tier) _tiers.Add().Show((tier = paid).positionTierVisual, GetDailyPayout(player.position), _words.DailyPayout);
            else if (player.position > last + 1) _gaps.Add().ShowGap();
            last = player.position;
            var row = _rows.Add();
            row.Show(player, _menus, _words.Points);
            if (player.isPlayer) _currentPlayerElement = row.RectTransform;
        }
        ShowTierRewardForPosition();
        _scoreSign.Transform.Parent!.SceneObject.SetActive(_currentPlayerEntry != null);
        _playerScore.Text = Numbers.Write(_currentPlayerEntry?.rating ?? 0);
        // Scrolls to the player only once, so that later updates don't move the list.
        if (_isNew) NavigateToPosition();
        _isNew = false;
    }

    public void ShowLoading(bool isLoading)
    {
        _loading.SceneObject.SetActive(isLoading);
        _main.SetActive(!isLoading);
    }

    private void ShowTierRewardForPosition()
    {
        var (products, chest) = (_menus.Player.productsProgression, _currentPlayerEntry == null ? null : _leaderboardProgression.GetTierRewardForPosition(_currentPlayerEntry.position)?.chestId);
        // After the last week there are no rewards for places any more.
        _tierReward.SceneObject.SetActive(_leaderboardProgression.GetTierRewards().Count > 0);
        _tierReward.Show(chest, products, _words.Chest);
        _chestName.Say(chest is { } won ? products.GetChestNameLocalizationTerm(won) : "");
    }

    private Reward? GetDailyPayout(int position) => _leaderboardProgression.GetPossiblePeriodRewardForPosition(position)?.Reward;

    /// <summary>The players of the list. The players around the own place are added, unless the player is among the best or has no place.</summary>
    private static IEnumerable<PvpLeaderboardPlayerDto> GetPlayers(PvpLeaderboardDto table) =>
        table.topPlayersLocalGroup.Exists(it => it.isPlayer) || table.heroPosition < 0 ? table.topPlayersLocalGroup : table.topPlayersLocalGroup.Concat(table.localPlayers);
}

/// <summary>The chest that the player's place brings at the end, or a gift while it brings none. A tap shows the rewards of other places.</summary>
public sealed class LiveEventLeaderboardTierRewardForPositionWidget : Behaviour
{
    private const float Size = 88;

    private Image _chest = null!;
    private TextLabel _title = null!;

    public static LiveEventLeaderboardTierRewardForPositionWidget Create(EngineObject parent, Action onTapped)
    {
        var button = Act(TermOf(KalnLocalization.Ui.SyncPvp_Leaderboard_RewardChestButton), "button", parent, onTapped);
        var it = button.SceneObject.Add<LiveEventLeaderboardTierRewardForPositionWidget>();
        it._title = button.GetInChildren<TextLabel>(inactive: true)[0];
        it._chest = Picture(null, button, Align.MiddleCenter, 0, 0, Size, Size).Flow();
        return it;
    }

    public void Show(ChestId? chest, IProductProgression products, Action<Localize>? title)
    {
        title?.Invoke(_title.Get<Localize>()!);
        _chest.Sprite = chest is { } known ? ThingArt.Get("chest", ChestLook.ColorOf(products.GetChestType(known)), 256) : ThingArt.Get("gift", "rare", 256);
    }
}

/// <summary>One of the best three players. The first stands higher than the others, and a place may be free.</summary>
public sealed class LiveEventLeaderboardTop3Widget : PoolableWidget
{
    private const float AvatarSize = 104, Height = 310, PayoutHeight = 62, Step = 18;

    private static readonly string[] _medals = ["gold", "text-20", "goldLow-20"];

    private VerticalLayout _column = null!;
    private RectTransform _avatarPlace = null!;
    private Image _medal = null!, _pointsSign = null!;
    private TextLabel _position = null!, _name = null!, _score = null!;
    private DailyPayout _payout = null!;
    private PlayerAvatarWidget? _avatar;
    private PvpLeaderboardPlayerDto? _player;
    private MenuSystems _menus = null!;

    /// <param name="position">The place, counted from 0.</param>
    public void Show(int position, PvpLeaderboardPlayerDto? player, Reward? dailyPayout, LiveEventLeaderboardScreen.Words words, MenuSystems menus)
    {
        (_player, _menus) = (player, menus);
        // The second place stands to the left of the first one.
        Transform.SiblingIndex = position == 1 ? 0 : position;
        this.Size(0, Height + (dailyPayout == null ? 0 : PayoutHeight) - position * Step);
        _column.Style(player?.isPlayer == true ? "line.own" : "line");
        _medal.Color = Theme.Color(_medals[position]);
        _position.ShowRank(position);
        if (player == null) _name.Say("UI/LiveEventLeaderboard_Free").In("muted");
        else _name.Say(PlayerText.Of(player.displayName ?? "")).In("text");
        (_pointsSign.Sprite, _score.Text) = (Theme.Icon(words.Points), Numbers.Write(player?.rating ?? 0));
        if (player?.tiebreaker == null) _score.NameAtRest("UI/Survival_BES_Score");
        else _score.TellAtRest(OnTiebreakerTapped);
        _payout.Show(dailyPayout, words.DailyPayout);
        if (_avatar == null) _avatar = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _avatarPlace);
        _avatar.Show(player?.avatar ?? AvatarData.CreateDefault());
    }

    public void OnTapped()
    {
        if (_player != null) PvpLeaderboardElement.ShowProfile(_player.userId, _player.displayName ?? "", _player.avatar, _player.isPlayer, _menus);
    }

    /// <summary>Explains why a player ranks before another one with the same points.</summary>
    public void OnTiebreakerTapped()
    {
        if (_player?.tiebreaker is { } it) TooltipManager?.ShowDescription(_score.SceneObject, ArrowPosition.Up, text => KalnLocalization.SyncPvp.TieBreaker_tooltip(text, it));
        else OnTapped();
    }

    protected override void Build()
    {
        _column = this.AsStack(6, "line");
        _column.ChildAlignment = Align.UpperCenter;
        this.Grow().Tap(OnTapped);
        var top = Shape.New<RectTransform>("Avatar", "", this).Size(0, AvatarSize);
        _avatarPlace = At(Shape.New<RectTransform>("Place", "", top), Align.MiddleCenter, 0, 0, AvatarSize, AvatarSize);
        _medal = Sign("medal", "gold", top, Align.LowerCenter, -AvatarSize / 2, -8, 64);
        _position = Text("", "number.center", _medal, Align.MiddleCenter, 0, 4, 60, 40, Align.MiddleCenter).In("ink");
        _name = Text("", "heading.center", this);
        (_name.MinSize, _name.MaxSize) = (22, _name.FontSize);
        var score = Row(this, 8);
        score.ChildAlignment = Align.MiddleCenter;
        _pointsSign = Sign("star", "gold", score.NameAtRest("UI/Survival_BES_Score"), 30);
        _score = Text("", "number", score).In("gold").Tap(OnTiebreakerTapped);
        _payout = DailyPayout.Create(this, hasWords: false);
    }
}

/// <summary>The heading of a group of places with the same daily reward.</summary>
public sealed class LiveEventLeaderboardTier : PoolableWidget
{
    private TextLabel _positions = null!;
    private DailyPayout _payout = null!;

    public void Show(string positionsText, Reward? dailyPayout, Action<Localize>? aboutPayout)
    {
        _positions.Text = positionsText;
        _payout.Show(dailyPayout, aboutPayout);
    }

    protected override void Build()
    {
        this.AsRow(12).Padding = new(12, 12, 12, 0);
        _positions = Text("", "heading", this).In("muted+30").Grow();
        _payout = DailyPayout.Create(this);
    }
}

/// <summary>The reward that a place brings on each day of the event.</summary>
public sealed class DailyPayout : Behaviour
{
    private Image _picture = null!;
    private TextLabel _amount = null!;
    private Action<Localize> _about = KalnLocalization.HeroReleaseScreenLoca.Leaderboard_DailyPayout_Tooltip;

    public static DailyPayout Create(EngineObject parent, bool hasWords = true)
    {
        var row = Row(parent, 8);
        row.ChildAlignment = Align.MiddleCenter;
        var it = row.SceneObject.Add<DailyPayout>();
        if (hasWords) Text("UI/LiveEventLeaderboard_EveryDay", "caption", row);
        it._picture = Picture(null, row, Align.MiddleCenter, 0, 0, 40, 40).Flow();
        it._amount = Text("", "number", row);
        row.Explain(rows => rows.AddTitle("UI/LiveEventLeaderboard_EveryDay").AddSeparator().AddDescription(text => it._about(text)));
        return it;
    }

    /// <param name="payout">The reward; null to hide the widget.</param>
    /// <param name="about">The explanation; null for that of the hero release event.</param>
    public void Show(Reward? payout, Action<Localize>? about)
    {
        _about = about ?? KalnLocalization.HeroReleaseScreenLoca.Leaderboard_DailyPayout_Tooltip;
        SceneObject.SetActive(payout != null);
        if (payout == null) return;
        (_picture.Sprite, _picture.Color) = RewardWidget.PictureOf(payout);
        _amount.Text = Numbers.Write(payout.Amount);
    }
}
