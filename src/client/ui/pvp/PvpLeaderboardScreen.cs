using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The ranking of the arena: the hall of fame, the player's league with the limits for rising and falling, and all other leagues.</summary>
public sealed class PvpLeaderboardScreen : Behaviour
{
    private const int Top = 3;

    private MenuSystems _menus = null!;
    private PvpLeaderboardDto? _leaderboard;
    private PvpTrophyLeaderboardDto? _trophyLeaderboard;
    private WidgetList<PvpLeaderboardElement> _rows = null!, _top3 = null!;
    private WidgetList<PvpLeaderboardDividerElement> _dividers = null!;
    private WidgetList<PvpLeaderboardLeagueElement> _leagues = null!;
    private SceneObject _leaderboardGroup = null!, _hallOfFame = null!;
    private PvpSeasonEnding _ending = null!;
    private bool _isRunning = true, _hasToScroll = true;
    private ScrollRect _scroll = null!;
    private PvpLeaderboardElement? _yourElement;

    public bool HasData => _leaderboard != null;

    private IPvpProgression Arena => _menus.Player.pvpProgression;

    public static PvpLeaderboardScreen Create(EngineObject parent, PvpScreen screen, MenuSystems? menus)
    {
        // Makes the list, which takes the remaining height.
        var list = Scroll(parent);
        var it = list.Transform.Parent!.SceneObject.Add<PvpLeaderboardScreen>();
        (it._menus, it._scroll) = (menus!, list.Transform.Parent!.SceneObject.Get<ScrollRect>()!);
        var all = Stack(list, 10);
        it._leaderboardGroup = all.SceneObject;
        var best = Row(all);
        Text("UI/PVP_Screen_HallOfFame", "heading", best).Grow();
        it._hallOfFame = Act("UI/PVP_Screen_HallOfFame_More", "button", best, it.HandleOnHallOfFameTapped, "trophy").SceneObject;
        it._top3 = new(screen, Stack(all, 8));
        var rows = Stack(all, 8);
        (it._leagues, it._rows, it._dividers) = (new(screen, rows), new(screen, rows), new(screen, rows));
        it._ending = PvpSeasonEnding.Create(list);
        return it;
    }

    public void SetVisible(bool visible)
    {
        _hasToScroll |= visible && !SceneObject.ActiveSelf;
        SceneObject.SetActive(visible);
    }

    /// <summary>Scrolls to the player's place once, when the rows have their final positions.</summary>
    protected override void OnLateFrame()
    {
        if (!_hasToScroll || !_isRunning || _leaderboard == null) return;
        _hasToScroll = false;
        if (_yourElement != null) _scroll.ScrollVerticallyToElementAnimated(_yourElement.RectTransform);
        else _scroll.ScrollVerticallyToNormalizedPositionAnimated(1);
    }

    /// <summary>Scrolls to the player's place, or to the top for a player without one.</summary>
    /// <returns>False while the ranking is not visible.</returns>
    public bool TryScrollToYourPosition() => _hasToScroll = SceneObject.ActiveSelf && _isRunning && HasData;

    public void ShowSeason(bool isRunning) => _isRunning = isRunning;
    public void ResetData() => (_leaderboard, _trophyLeaderboard) = (null, null);

    public void UpdateFromLeaderboards(PvpLeaderboardDto leaderboard, PvpTrophyLeaderboardDto trophyLeaderboard)
    {
        (_leaderboard, _trophyLeaderboard) = (leaderboard, trophyLeaderboard);
        _menus.pvpScreen.Get()!.Refresh();
        _menus.pvpHallOfFamePopup.Try(popup =>
        {
            if (popup.IsLoading) HandleOnHallOfFameTapped();
        });
        // The hall of fame stays closed when it is empty.
        CloseWaitingHallOfFame();
    }

    /// <summary>Closes the hall of fame if it is still loading, as its data will not come any more.</summary>
    public void CloseWaitingHallOfFame() => _menus.pvpHallOfFamePopup.Try(popup =>
    {
        if (popup.IsLoading) popup.HandleOnCloseTapped();
    });

    public void HandleOnHallOfFameTapped()
    {
        if (_trophyLeaderboard != null) _menus.viewCommandExecutor.ShowPvpHallOfFamePopup(_trophyLeaderboard);
        else _menus.pvpHallOfFamePopup.Get()!.ShowLoading();
    }

    public void Fill()
    {
        _leaderboardGroup.SetActive(_isRunning && HasData);
        _ending.Show(_isRunning, Arena.GetCurrentSeason(), _menus.Player.TimeSource);
        _yourElement = null;
        if (!_isRunning || _leaderboard == null || Arena.GetCurrentSeason() is not { } season) return;
        _hallOfFame.SetActive(_trophyLeaderboard!.topPlayers.Count > 0);
        foreach (var row in _trophyLeaderboard.topPlayers.Take(Top)) _top3.Add().Show(row, _menus);
        var own = season.GetLeagueIndex();
        for (var league = Arena.GetNumPvpLeagues() - 1; league >= 0; league--)
        {
            var config = Arena.GetPvpLeagueConfigData(league)!;
            _leagues.Add().Show(config.leagueVisualId, league, own, _menus);
            if (league == own)
                ShowPlayers(
                    MergePlayers(_leaderboard.topPlayersLocalGroup, _leaderboard.localPlayers), config.CanPlayerBePromoted() ? config.overPositionPromoted - 1 : null,
                    config.CanPlayerBeDemoted() ? config.underPositionDemoted : null);
            else if (league == Arena.GetNumPvpLeagues() - 1) ShowPlayers(_leaderboard.topPlayersTopGroup, null, null);
        }
    }

    /// <summary>Joins both lists without showing players of both twice.</summary>
    private static List<PvpLeaderboardPlayerDto> MergePlayers(List<PvpLeaderboardPlayerDto> topPlayers, List<PvpLeaderboardPlayerDto> localGroup) =>
        [.. topPlayers, .. localGroup.Where(player => player.position >= topPlayers.Count)];

    /// <param name="lastToRise">The last place that rises, counted from 0. The same holds for the last place that stays.</param>
    private void ShowPlayers(List<PvpLeaderboardPlayerDto> players, int? lastToRise, int? lastToStay)
    {
        var (previous, hasGap, hasRise, hasStay, own) = (0, false, lastToRise == null, lastToStay == null, (int?)null);
        foreach (var player in players)
        {
            if (!hasGap && player.position > previous + 1)
            {
                hasGap = true;
                _dividers.Add().ShowGap();
            }
            var falls = !hasStay && player.position > lastToStay;
            if (falls) Divide(ref hasStay, "Down", lastToStay!.Value);
            // If both limits are at the same place only one is shown, as no player stays in the league.
            if (!hasRise && player.position > lastToRise)
            {
                if (falls) hasRise = true;
                else Divide(ref hasRise, "Up", lastToRise!.Value);
            }
            previous = player.position;
            var row = _rows.Add();
            // All rows leave the same space for the place, so that the names are aligned.
            row.Show(player, _menus, referencePosition: players[^1].position);
            if (player.isPlayer) (_yourElement, own) = (row, player.position);
        }
        if (own == null) return;
        if (!hasRise) Divide(ref hasRise, "Up", lastToRise!.Value);
        // The limit for falling is not shown to a player who rises.
        if (!hasStay && !(own <= lastToRise)) Divide(ref hasStay, "Down", lastToStay!.Value);

        void Divide(ref bool isThere, string direction, int position)
        {
            isThere = true;
            _dividers.Add().Show(direction, position);
        }
    }
}

/// <summary>A row of a ranking. The first three have medals.</summary>
public sealed class PvpLeaderboardElement : PoolableWidget
{
    private const float AvatarSize = 76, PlaceWidth = 84, DigitWidth = 14;

    private MenuSystems _menus = null!;
    private (string? Id, string Name, AvatarData Avatar, bool IsPlayer) _who;
    private Image _medal = null!, _sign = null!;
    private TextLabel _position = null!, _name = null!, _score = null!;
    private RectTransform _place = null!, _avatarPlace = null!;
    private PlayerAvatarWidget? _avatar;

    /// <summary>Decides the order of players with the same points; null in rankings without a tiebreaker.</summary>
    private DamageTiebreakerDto? _tiebreaker;

    /// <param name="sign">The icon of the points.</param>
    /// <param name="referencePosition">The highest place in the list, for which the row leaves room; null for its own.</param>
    public void Show(PvpLeaderboardPlayerDto player, MenuSystems menus, string sign = "chart", int? referencePosition = null)
    {
        Show((player.userId, player.displayName ?? "", player.avatar, player.isPlayer), player.position, player.rating, sign, menus, player.tiebreaker);
        LeaveRoomFor(referencePosition ?? player.position);
    }

    /// <inheritdoc cref="Show(PvpLeaderboardPlayerDto, MenuSystems, string, int?)"/>
    public void Show(PvpTrophyLeaderboardPlayerDto player, MenuSystems? menus, int? referencePosition = null)
    {
        Show((player.userId, player.displayName ?? "", player.avatar, player.isPlayer), player.position, player.trophyScore, "trophy", menus!, null);
        LeaveRoomFor(referencePosition ?? player.position);
    }

    public bool IsPlayer => _who.IsPlayer;

    public void OnPressed() => ShowProfile(_who.Id, _who.Name, _who.Avatar, _who.IsPlayer, _menus);

    internal static void ShowProfile(string? id, string name, AvatarData avatar, bool isPlayer, MenuSystems menus)
    {
        if (isPlayer) menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup(new() { OnOneShotStartedHiding = _ => menus.Refresh() });
        else menus.viewCommandExecutor.ShowPlayerProfilePopup(id ?? "", name, avatar);
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(20, 28, 12, 12);
        _place = Shape.New<RectTransform>("Place", "", this).Size(PlaceWidth, AvatarSize);
        _medal = Sign("medal", "gold", _place, Align.MiddleCenter, 0, 0, 68);
        _position = Text("", "number.center", _place, Align.MiddleCenter, 0, 4, PlaceWidth, 44, Align.MiddleCenter);
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(AvatarSize, AvatarSize);
        _name = Text("", "heading", this).Grow();
        _sign = Sign("trophy", "gold", this, 36);
        _score = Text("", "heading", this).In("gold").Tap(HandleOnTiebreakerTapped);
        this.Tap(OnPressed);
    }

    /// <summary>Widens the column for high numbers, which would otherwise cover the picture.</summary>
    private void LeaveRoomFor(int position)
    {
        var width = Math.Max(PlaceWidth, Numbers.Write(position + 1).Length * DigitWidth);
        _place.Size(width, AvatarSize);
        _position.RectTransform.SizeDelta = new(width, _position.RectTransform.SizeDelta.Y);
    }

    private void HandleOnTiebreakerTapped()
    {
        if (_tiebreaker is { } it)
            TooltipManager?.ShowDescription(_score.SceneObject, ArrowPosition.Up, text => KalnLocalization.SyncPvp.TieBreaker_tooltip(text, it));
        else OnPressed();
    }

    private void Show((string? Id, string Name, AvatarData Avatar, bool IsPlayer) who, int position, int score, string sign, MenuSystems menus, DamageTiebreakerDto? tiebreaker)
    {
        _tiebreaker = tiebreaker;
        var player = menus.Player.playerProgression;
        // For the player the present name and picture are used, as the server may still send the old ones.
        if (who.IsPlayer) (who.Name, who.Avatar) = (player.GetName() ?? "", player.GetSelectedAvatar());
        (_who, _menus) = (who, menus);
        this.Style(who.IsPlayer ? "line.own" : position % 2 == 0 ? "line" : "line.odd");
        _medal.SceneObject.SetActive(position < 3);
        if (position < 3) _medal.Color = Theme.Color(((string[])["gold", "text-20", "goldLow-20"])[position]);
        _position.ShowRank(position);
        _position.In(position < 3 ? "ink" : "muted");
        _name.Text = PlayerText.Of(who.Name);
        _sign.Sprite = Theme.Icon(sign);
        _score.Text = Numbers.Write(score);
        var name = sign switch { "chart" => "UI/PvP_Tooltip_RatingPoints_Title", "trophy" => "UI/PvP_Tooltip_LifetimeTrophies_Title", _ => "UI/Survival_BES_Score" };
        _sign.NameAtRest(name);
        if (tiebreaker == null) _score.NameAtRest(name);
        else _score.TellAtRest(HandleOnTiebreakerTapped);
        if (_avatar == null) _avatar = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _avatarPlace);
        _avatar.Show(who.Avatar);
    }
}

/// <summary>The name of a league, above its players if they are known.</summary>
public sealed class PvpLeaderboardLeagueElement : PoolableWidget
{
    private int _leagueIndex;
    private MenuSystems _menus = null!;
    private Image _emblem = null!;
    private TextLabel _name = null!, _where = null!;

    public void Show(string? leagueVisualId, int leagueIndex, int ownIndex, MenuSystems menus)
    {
        var isOwn = leagueIndex == ownIndex;
        _where.Say(leagueIndex > ownIndex ? "UI/PvP_Screen_LeagueAbove" : "UI/PvP_Screen_LeagueBelow").SceneObject.SetActive(!isOwn);
        (_leagueIndex, _menus) = (leagueIndex, menus);
        _emblem.Sprite = LeagueLook.EmblemOf(leagueVisualId);
        _name.Say(KalnLocalization.PvP.LeagueName, leagueVisualId ?? "").In(isOwn ? LeagueLook.ColorOf(leagueVisualId) : "muted");
    }

    public void HandleOnInfoButtonTapped() => _menus.viewCommandExecutor.ShowSeasonRewardsPopup(_leagueIndex);

    protected override void Build()
    {
        this.AsRow(16).Padding = new(8, 8, 14, 2);
        _emblem = Parts.Picture(null, this, Align.MiddleCenter, 0, 0, 72, 72).Flow();
        var words = Stack(this, 0).Grow();
        _name = Text("", "heading", words);
        _where = Text("", "caption", words);
        Act("UI/PVP_Screen_SeasonRewards", "button", this, HandleOnInfoButtonTapped, "gift");
    }
}

/// <summary>A line that marks from which place on players fall or no longer rise.</summary>
public sealed class PvpLeaderboardDividerElement : PoolableWidget
{
    private Image _sign = null!;
    private TextLabel _text = null!;

    public void Show(string direction, int position)
    {
        var color = direction == "Up" ? "green+15" : "enemy+35";
        _sign.SceneObject.SetActive(true);
        (_sign.Sprite, _sign.Color) = (Theme.Icon(direction == "Up" ? "up" : "down"), Theme.Color(color));
        Action<Localize, int> words = direction == "Up" ? KalnLocalization.Ui.Pvp_LeagueUpDivider : KalnLocalization.Ui.Pvp_LeagueDownDivider;
        _text.Say(words, position).In(color);
    }

    public void ShowGap()
    {
        _sign.SceneObject.SetActive(false);
        _text.Say("•  •  •").In("muted");
    }

    protected override void Build()
    {
        var row = this.AsRow(12);
        row.ChildAlignment = Align.MiddleCenter;
        _sign = Sign("up", "muted", this, 36);
        _text = Text("", "body", this);
    }
}

public sealed partial class MenuSystems
{
    public IMenu<PvpHallOfFamePopup> pvpHallOfFamePopup => field ??= Create<PvpHallOfFamePopup>();
}

/// <summary>The players with the most trophies of all seasons.</summary>
public sealed class PvpHallOfFamePopup : PanelPopup
{
    private const float Most = 900;
    private const int LastOfTopTen = 9, OnPodium = 3;
    private WidgetList<PvpLeaderboardElement> _topThree = null!, _rows = null!;
    private WidgetList<PvpLeaderboardDividerElement> _gaps = null!;
    private ScrollRect _scroll = null!;
    private SceneObject _loading = null!, _podium = null!;

    protected override string Title => "UI/PVP_Screen_HallOfFame";

    /// <summary>Whether the popup is open and still waiting for its data.</summary>
    public bool IsLoading => !IsHidden() && _loading.ActiveSelf;

    public void ShowLoading()
    {
        ReturnAllTrackedInstancesToPool();
        ShowContent(false);
        AnimateShow();
    }

    /// <summary>Shows the players. Does nothing when there are none.</summary>
    public void Show(List<PvpTrophyLeaderboardPlayerDto> players)
    {
        if (players.Count == 0) return;
        ReturnAllTrackedInstancesToPool();
        ShowContent(true);
        var (last, lowest) = (-1, players.Max(it => it.position));
        foreach (var player in players.OrderBy(it => it.position))
        {
            // A gap separates the best ten players from the others, and follows before a player whose place is far behind.
            if (player.position > last + 1 || last <= LastOfTopTen && player.position > LastOfTopTen) _gaps.Add().ShowGap();
            last = player.position;
            (player.position < OnPodium ? _topThree : _rows).Add().Show(player, Menus, player.position > LastOfTopTen ? lowest : null);
        }
        AnimateShow();
        _scroll.FitHeight(Most);
    }

    private void ShowContent(bool isThere)
    {
        _loading.SetActive(!isThere);
        _podium.SetActive(isThere);
        _scroll.SceneObject.SetActive(isThere);
    }

    protected override void Build()
    {
        Text(KalnLocalization.Tooltips.PvpHallOfFameInfo, "body.center", Body).In("muted+30");
        _loading = Text("UI/LoadingView_Loading_Text", "heading.center", Body).SceneObject;
        var podium = Stack(Body, 8, "line.gold");
        podium.Padding = new(12, 12, 12, 12);
        _podium = podium.SceneObject;
        var list = Scroll(Body, 700, 8);
        _scroll = list.Transform.Parent!.SceneObject.Get<ScrollRect>()!;
        (_topThree, _rows, _gaps) = (new(this, podium), new(this, list), new(this, list));
    }
}
