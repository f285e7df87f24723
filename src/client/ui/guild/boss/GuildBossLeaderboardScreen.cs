/*
 * Shows a season's guild ranking in three groups of pooled rows: the top of this season, the
 * surroundings of the player's guild, and the winners of last season. SetVisible starts it: Clear
 * cancels the earlier request, then Load asks for the board, keeps the answer in _data and calls
 * the owner back. The owner returns the old rows to the pool and calls Fill, which builds the
 * groups through Place. Place also remembers the row of the player's guild in _ownEntry, to which
 * OnLateFrame scrolls after a load. Each row is a GuildBossLeaderboardEntry.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How far the guilds have come in this season, and the best of the last one.</summary>
public sealed class GuildBossLeaderboardScreen : Behaviour
{
    /// <summary>
    /// Positions count from zero, so 0, 1 and 2 are the rows that get a medal.
    /// </summary>
    private const int Top = 3;

    private MenuSystems _menus = null!;
    private Action<bool> _setLoading = null!;
    private Action _onLoaded = null!;
    private WidgetList<GuildBossLeaderboardEntry> _previous = null!, _current = null!, _own = null!;
    private SceneObject _head = null!, _previousGroup = null!, _currentGroup = null!, _ownGroup = null!;
    private TextLabel _headline = null!, _rank = null!;
    private SceneObject _missing = null!;
    /// <summary>
    /// Found by Place during Fill. While it is null, a tap on the rank does nothing and the
    /// scrolling after a load waits.
    /// </summary>
    private GuildBossLeaderboardEntry? _ownEntry;
    private GetGuildSeasonLeaderboardResponseDto? _data;
    /// <summary>
    /// One source for each showing. Clear replaces it, so an answer that comes late finds its own
    /// token cancelled even when the screen is already visible again.
    /// </summary>
    private CancellationTokenSource _cancelAsyncTasksOnHide = new();
    private bool _hasToScroll;

    private IGuildBossProgression Boss => _menus.Player.guildBossProgression;
    private ScrollRect Scroll => this.GetInParents<ScrollRect>()!;

    /// <param name="owner">Gives the rows back, and calls <see cref="Fill"/> after that.</param>
    /// <param name="onLoaded">There is something to be filled in.</param>
    public static GuildBossLeaderboardScreen Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus, Action<bool> setLoading, Action onLoaded)
    {
        var all = Stack(parent, 18);
        var it = all.SceneObject.Add<GuildBossLeaderboardScreen>();
        (it._menus, it._setLoading, it._onLoaded) = (menus, setLoading, onLoaded);
        var head = Row(all, 16);
        it._head = head.SceneObject;
        it._headline = Text("", "heading", head).Grow();
        it._rank = Text("", "heading", head).In("gold").Tap(it.HandleOnCurrentPositionTapped);
        Act("UI/PVP_Screen_SeasonRewards", "button", head, it.HandleOnRewardChestTapped, "gift");
        (it._current, it._currentGroup) = List(Stack(all, 8));
        (it._own, it._ownGroup) = List(Stack(all, 8));
        (it._previous, it._previousGroup) = List(Section("UI/GuildBoss_LastSeason", all));
        var missing = Stack(all, 16);
        it._missing = missing.SceneObject;
        Text("UI/GuildWars_WarStatus_Missing", "body.center", missing);
        // The token is read at the tap, not at creation, because Clear will have replaced the
        // source by then.
        Act("UI/LoadingView_Retry", "button.info", missing, () => it.Load(it._cancelAsyncTasksOnHide.Token), "again");
        // IsVisible reads the active state, so the screen must start inactive, or the first
        // SetVisible(true) would return without loading.
        it.SceneObject.SetActive(false);
        return it;

        (WidgetList<GuildBossLeaderboardEntry>, SceneObject) List(VerticalLayout place) => (new(owner, place), place.SceneObject);
    }

    public bool IsVisible => SceneObject.ActiveSelf;

    /// <summary>Each time it comes, it asks anew.</summary>
    public void SetVisible(bool visible)
    {
        // A repeated call must not cancel a running request and throw away the data that is on
        // display.
        if (visible == IsVisible) return;
        SceneObject.SetActive(visible);
        // This has to come before Load, since it replaces the source whose token Load receives.
        Clear();
        if (visible) Load(_cancelAsyncTasksOnHide.Token);
    }

    /// <summary>Whatever is still asked for does not come any more.</summary>
    public void Clear()
    {
        _cancelAsyncTasksOnHide.Cancel();
        _cancelAsyncTasksOnHide = new();
        _data = null;
        // A cancelled Load returns without touching the loading sign, so it is switched off here.
        _setLoading(false);
    }

    public void HandleOnRewardChestTapped()
    {
        // Without a board the position is passed as -1, and Fill treats negative positions as
        // unranked.
        if (_data?.season is { } season && Boss.GetSeasonEndRewards(season.seasonConfigId.GetStringValue()) is { } rewards)
            _menus.viewCommandExecutor.ShowSeasonRewardsPopup(rewards, season.season, _data.leaderboard?.guildPosition ?? -1);
    }

    public void HandleOnCurrentPositionTapped()
    {
        if (_ownEntry != null) Scroll.ScrollVerticallyToElementAnimated(_ownEntry.RectTransform);
    }

    /// <summary>The rows of before are back in the pool.</summary>
    public void Fill()
    {
        _ownEntry = null;
        var board = _data?.leaderboard;
        _head.SetActive(board != null);
        var config = _data?.season?.seasonConfigId.GetStringValue();
        // Only the first list of previous winners is shown. A missing or empty one becomes null,
        // and Place then hides the group.
        Place(board?.previousWinners is { Count: > 0 } winners ? winners[0] : null, _data?.previousSeasonConfigId.GetStringValue(), _previous, _previousGroup);
        // Last season's row is not the one that the guild has now.
        _ownEntry = null;
        var isAmongTop = Place(board?.top, config, _current, _currentGroup);
        // The player's surroundings are left out when the guild already stands among the top, or
        // when its position is negative and there is nothing to surround.
        Place(isAmongTop || board?.guildPosition < 0 ? null : board?.local, config, _own, _ownGroup);
        // The groups are handled before this return, so that they are hidden when there is no
        // board.
        if (board == null) return;
        _headline.Say(KalnLocalization.Ui.Pvp_Season, board.season);
        // Positions start at zero, so position 0 is written as place 1.
        if (board.guildPosition < 0) _rank.Say("UI/PvP_Screen_YourPosition_Unranked");
        else _rank.Say("UI/Home_Place", ("PLACE", board.guildPosition + 1));
    }

    /// <summary>Whoever comes wants to see where their guild stands. The rows have their places by the end of the frame.</summary>
    protected override void OnLateFrame()
    {
        // The flag stays set until Fill has found an own row, because the data arrives before the
        // rows do. It is then cleared, so that later the player can scroll freely.
        if (!_hasToScroll || _ownEntry == null) return;
        _hasToScroll = false;
        HandleOnCurrentPositionTapped();
    }

    /// <summary>
    /// Nobody can await this method, so exceptions have to be handled inside it.
    /// </summary>
    private async void Load(CancellationToken token)
    {
        _setLoading(true);
        _missing.SetActive(false);
        try
        {
            var result = await Boss.RequestSeasonLeaderboardAsync(forceRefresh: false);
            // The token is not given to the request, which therefore runs to its end. Only its
            // result is dropped here, and the loading sign is left to whichever call came later.
            if (token.IsCancellationRequested) return;
            _setLoading(false);
            // An answer without data counts as missing even when it reports no error, but only an
            // error brings the message below.
            _missing.SetActive(result.HasError() || result.Data == null);
            if (result.HasError()) _menus.FlyoutManager?.ShowGenericMessage("UI/Generic_NotConnection_Flyout", SceneObject);
            else (_data, _hasToScroll) = (result.Data, true);
            // This is called after an error too, so that the owner clears the rows and Fill hides
            // the groups.
            _onLoaded();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            if (token.IsCancellationRequested) return;
            _setLoading(false);
            // The exception may come from the callback, after the data was stored. Asking to retry
            // makes sense only when there is no data.
            _missing.SetActive(_data == null);
        }
    }

    /// <returns>Whether the player's guild was among them.</returns>
    private bool Place(List<GuildLeaderboardEntryDto>? entries, string? seasonConfigId, WidgetList<GuildBossLeaderboardEntry> list, SceneObject group)
    {
        // The season's config id is needed to find the boss of each row, so entries without it are
        // not shown at all.
        group.SetActive(entries is { Count: > 0 } && seasonConfigId != null);
        if (!group.ActiveSelf) return false;
        var own = _menus.Player.guildProgression.GetCurrentGuildId();
        foreach (var entry in entries!)
        {
            // Without the null check, a player with no guild would match an entry that has no
            // guild details.
            var isOwn = own != null && entry.guildDetails?.guildId == own;
            var widget = list.Add();
            var boss = Boss.GetGuildBossUnitId(entry.tierReached, entry.setReached, seasonConfigId, new(0));
            widget.Show(entry, boss, isOwn, isTop: entry.position < Top, boss != null && Boss.IsParagoth(boss));
            if (isOwn) _ownEntry = widget;
        }
        // The result depends on _ownEntry and not on this list alone, so Fill must reset the field
        // before it relies on the answer.
        return _ownEntry != null;
    }
}

/// <summary>A guild in the ranking, with the boss that it fights.</summary>
public sealed class GuildBossLeaderboardEntry : PoolableWidget
{
    private const float Size = 84;

    private GuildLeaderboardEntryDto _entry = null!;
    private Image _medal = null!, _frame = null!, _boss = null!, _crown = null!;
    private TextLabel _rank = null!, _name = null!, _tierAndBoss = null!, _damage = null!, _multiplier = null!;
    private RectTransform _emblemPlace = null!;
    private GuildEmblemWidget? _emblem;

    /// <param name="bossUnitId">None when nobody knows that season any more.</param>
    public void Show(GuildLeaderboardEntryDto entry, string? bossUnitId, bool isCurrentGuild, bool isTop, bool isParagoth)
    {
        _entry = entry;
        var rarity = (Rarity)entry.tierReached.GetIntValue();
        this.Style(isCurrentGuild ? "line.own" : "line");
        _medal.SceneObject.SetActive(isTop);
        // Position 0 takes the first colour, 1 the second and 2 the third. The clamp keeps a
        // negative position, which also counts as top, inside the array.
        if (isTop) _medal.Color = Theme.Color(((string[])["gold", "text-20", "goldLow-20"])[Math.Clamp(entry.position, 0, 2)]);
        _rank.ShowRank(entry.position);
        _rank.In(isTop ? "ink" : "muted");
        _name.Text = PlayerText.Of(entry.guildDetails?.name ?? "");
        if (bossUnitId == null) _tierAndBoss.Say(KalnLocalization.Ui.ColouredRarityNameTerm(rarity));
        else _tierAndBoss.Say(KalnLocalization.GuildBoss.GuildBossLeaderboardTierAndBoss, rarity, bossUnitId, true);
        _damage.Text = Numbers.Write(entry.totalDamage);
        // Loop 0 shows no multiplier; loop 1 shows ×1.
        _multiplier.SceneObject.SetActive(entry.loopIndex > 0);
        _multiplier.Text = $"×{entry.loopIndex}";
        _frame.Style($"tile.{GuildBossLook.TierOf(entry.tierReached)}");
        _boss.SceneObject.SetActive(bossUnitId != null);
        if (bossUnitId != null) _boss.Sprite = RewardWidget.PictureOf(bossUnitId);
        _crown.SceneObject.SetActive(isParagoth);
        // The emblem is fetched on the first Show and used again until the row goes back to the
        // pool.
        if (_emblem == null) _emblem = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(Size, Size), _emblemPlace);
        _emblem.Show(entry.guildDetails?.icon, guildLevel: entry.guildDetails?.guildLevel.GetValue());
    }

    public void HandleOnTapped()
    {
        if (_entry.guildDetails?.guildId is { } guild) ViewCommandExecutor.ShowGuildDetailsPopup(guild);
    }

    public override void ReturnToPool()
    {
        // The emblem is tracked for this row, so the reference is dropped along with it. Otherwise
        // the next Show would draw into a widget that may be in use elsewhere.
        base.ReturnToPool();
        _emblem = null;
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(16, 24, 10, 10);
        var place = Shape.New<RectTransform>("Place", "", this).Size(76, Size);
        _medal = Sign("medal", "gold", place, Align.MiddleCenter, 0, 0, 68);
        _rank = Text("", "number.center", place, Align.MiddleCenter, 0, 4, 84, 44, Align.MiddleCenter);
        _emblemPlace = Shape.New<RectTransform>("Emblem", "", this).Size(Size, Size);
        var words = Stack(this, 0).Grow();
        _name = Text("", "heading", words);
        _tierAndBoss = Text("", "caption", words);
        _multiplier = Text("", "number", this).In("gold");
        _damage = Text("", "heading", this).In("enemy+35").NameAtRest(KalnLocalization.Tooltips.HeroDetails_DamageTitle);
        _frame = Shape.New<Image>("Frame", "tile.common", this).Size(Size, Size);
        // The picture is 84 - 8 = 76 wide, which leaves 4 of the frame visible on each side.
        _boss = Parts.Picture(null, _frame, Align.MiddleCenter, 0, 0, Size - 8, Size - 8);
        _crown = Sign("crown", "gold", _boss, Align.UpperLeft, -8, 8, 40);
        this.Tap(HandleOnTapped);
    }
}
