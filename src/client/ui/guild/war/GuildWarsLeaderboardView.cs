/*
 * Builds the ranking page of a season and fills it from data fetched later. Create makes the fixed
 * frame, and Load picks the season, clears the old ranking and sends the request. The answer is
 * stored in a field and the menus are asked to refresh; Fill draws only from the stored fields, so
 * it can also run before an answer has come. Places are counted from 0 throughout, a negative one
 * means that a guild has none, and 1 is added only where a place is written as text. The two row
 * widgets get their data, including the tap action, through their Show methods.
 */
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The ranking of a season: the best guilds with the chests for their places, then the guilds around the player's.</summary>
public sealed class GuildWarsLeaderboardView : Behaviour
{
    /// <summary>
    /// How many places stand in the list of the best. The medals in GuildWarsLeaderboardEntryWidget
    /// have their own limit of 3, which does not follow this value.
    /// </summary>
    private const int Top = 3;

    private MenuSystems _menus = null!;
    private GuildWarSeasonDto? _season;
    private GuildWarLeaderboardDto? _leaderboard;
    private GuildWarLeaderboardSections _chests = new([]);
    /// <summary>
    /// The number of the latest request. If Load runs twice, the first answer still carries 1 while
    /// this field is 2, so that answer is dropped.
    /// </summary>
    private int _loading;
    private TextLabel _seasonName = null!, _position = null!, _message = null!;
    private SceneObject _rewards = null!, _localHeadline = null!;
    private Image _chest = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<GuildWarsLeaderboardEntryWidget> _best = null!, _entries = null!, _local = null!;
    private WidgetList<GuildWarsLeaderboardSectionWidget> _sections = null!;
    /// <summary>
    /// The row of the player's guild from the last Fill, used as the target for scrolling; null
    /// when no row shows that guild. If the guild is listed twice, the row added last counts, which
    /// is the one among the surrounding guilds.
    /// </summary>
    private GuildWarsLeaderboardEntryWidget? _own;

    private UserProgression Player => _menus.Player;

    /// <inheritdoc cref="GuildWarsMainView.Create"/>
    public static GuildWarsLeaderboardView Create(EngineObject parent, IWidgetOwner owner, MenuSystems? menus)
    {
        var all = Stack(parent, 10);
        var it = all.SceneObject.Add<GuildWarsLeaderboardView>();
        (it._menus, it._scroll) = (menus!, all.GetInParents<ScrollRect>(true)!);
        var top = Row(all, 16, "line.legendary");
        (top.Padding, it._rewards) = (new(20, 20, 10, 10), top.SceneObject);
        it._chest = Picture(null, top, Align.MiddleCenter, 0, 0, 92, 92).Flow();
        var words = Stack(top, 2).Grow();
        it._seasonName = Text("", "caption", words);
        it._position = Text("", "heading", words);
        words.Tap(it.HandleOnCurrentPositionClicked);
        Act("UI/PVP_Screen_SeasonRewards", "button", top, it.HandleOnRewardButtonClicked, "gift");
        it._message = Text("", "body.center", all).In("muted+30");
        it._best = new(owner, Stack(all, 8));
        // Section headings and guild rows share this one parent, so that each heading can stand
        // between the rows, in the order in which Fill adds them.
        var places = Stack(all, 8);
        (it._entries, it._sections) = (new(owner, places), new(owner, places));
        it._localHeadline = Text("UI/GuildWars_Leaderboard_Local", "heading", all).SceneObject;
        it._local = new(owner, Stack(all, 8));
        return it;
    }

    /// <summary>Loads the ranking. Between two seasons it is that of the last one.</summary>
    /// <returns>Whether there is a season.</returns>
    public bool Load()
    {
        // The old ranking is dropped together with the old season, so that Fill never pairs the
        // places of one season with the chests of another while the answer is under way.
        var seasons = Player.GuildWarProgression;
        (_season, _leaderboard) = (seasons.GetCurrentSeasonConfig() ?? seasons.GetPreviousSeasonConfig(), null);
        if (_season == null) return false;
        _chests = GuildWarLeaderboardSections.Of(_season.endOfSeasonRewards, Player.productsProgression);
        KalnViewLogger.AddBreadcrumb(LogTopic.GuildWars, "Showing LeaderboardView");
        // The local copy keeps this request's number for the callback, while the field moves on
        // with the next request.
        var loading = ++_loading;
        WaitingWords.Show(_message, "UI/QuestScreen_Loading");
        seasons.FetchSeasonLeaderboard(_season.season, result =>
        {
            // Only the answer to the last request is used.
            if (loading == _loading) Show(result.Data?.leaderboard);
        });
        return true;
    }

    /// <param name="leaderboard">The ranking; null when loading has failed.</param>
    internal void Show(GuildWarLeaderboardDto? leaderboard)
    {
        _leaderboard = leaderboard;
        if (leaderboard == null) _message.Say("UI/GuildWars_Leaderboard_Missing");
        // A page that is not visible is not refreshed; the answer stays in the field for the next
        // Fill.
        if (SceneObject.ActiveInHierarchy) _menus.Refresh();
    }

    /// <summary>Fills the list from the loaded ranking.</summary>
    public void Fill()
    {
        // Cleared first, because a row sets it again only if it shows the player's guild.
        // Otherwise a tap could scroll to a row of an earlier Fill.
        _own = null;
        // Until the first war of a season is over, no guild has a place.
        var isEmpty = _leaderboard is { top: not { Count: > 0 } };
        if (isEmpty) _message.Say("UI/GuildWars_Leaderboard_NothingYet");
        // While there is no ranking, Fill leaves the text alone: it is the loading text from Load
        // or the failure text from Show.
        _message.SceneObject.SetActive(_leaderboard == null || isEmpty);
        _rewards.SetActive(_leaderboard != null);
        // The first places have a list of their own, so that they are left out among the guilds around the player's.
        var local = _leaderboard?.local ?? [];
        // With local places 1, 2, 3 and 4, only 3 and 4 remain. Guilds without a place are kept
        // too, as their negative position is in no other list.
        var around = local.FindAll(entry => entry.position is < 0 or >= Top);
        // This stands before the early return, so that the headline is also hidden while no
        // ranking is loaded.
        _localHeadline.SetActive(around.Count > 0);
        if (_leaderboard is not { } leaderboard || _season is not { } season) return;
        _seasonName.Say(KalnLocalization.GuildWars.Season, season.season);
        if (leaderboard.guildPosition < 0) _position.Say("UI/LiveEventLeaderboard_YourPosition_Unranked");
        else _position.Say("UI/GuildWars_Leaderboard_Position", ("POSITION", leaderboard.guildPosition + 1));
        var chest = _chests.GetChestType(leaderboard.guildPosition);
        _chest.ShowChestImage(chest);
        // A place without a chest, or no place at all, gets a dark tint instead of the normal
        // colours.
        _chest.Color = chest == null ? new(0.35f, 0.4f, 0.52f) : Color.White;

        var top = leaderboard.top ?? [];
        // Runs over places, not guilds, so that three rows with their chests appear even when
        // nobody is ranked. A guild missing from the top list is looked up among the local ones,
        // since those places were left out of the surrounding guilds above.
        for (var i = 0; i < Top; i++) Show(_best.Add(), top.Find(entry => entry.position == i) ?? local.Find(entry => entry.position == i), i);
        GuildWarLeaderboardSectionEntry? last = null;
        foreach (var entry in top.Where(entry => entry.position >= Top))
        {
            // A heading is added only when the section changes. With sections 3 to 9 and 10 to 19,
            // the entries 3 to 9 share one heading and entry 10 brings the next. This relies on
            // the entries coming in order of place.
            if (_chests.GetSection(entry.position) is { } section && section != last)
            {
                last = section;
                // The best guilds keep their places in the numbering, although they stand in their own list.
                _sections.Add().Show(section.Position, section.MaxPosition, section.ChestType, HandleOnRewardButtonClicked);
            }
            Show(_entries.Add(), entry, entry.position);
        }
        foreach (var entry in around) Show(_local.Add(), entry, entry.position);
    }

    /// <summary>
    /// The place is passed separately because the entry is null for a place that no guild holds.
    /// </summary>
    private void Show(GuildWarsLeaderboardEntryWidget row, GuildWarLeaderboardEntryDto? entry, long position)
    {
        var guild = entry?.guildDetails;
        // The pattern demands an id first. Without it, an empty place and a player without a guild
        // would both give null and count as a match.
        var isOwn = guild?.guildId is { } id && id == Player.guildProgression.GetCurrentGuildId();
        row.Show(position, entry?.score, guild?.icon, guild?.name, isOwn, _chests.GetChestType(position), guild?.guildId is { } guildId ? () => _menus.viewCommandExecutor.ShowGuildDetailsPopup(guildId) : null);
        if (isOwn) _own = row;
    }

    private void HandleOnRewardButtonClicked()
    {
        // Without a ranking the popup still opens, with -1 for a guild that has no place.
        if (_season is { endOfSeasonRewards: { } rewards } season) _menus.viewCommandExecutor.ShowSeasonRewardsPopup(rewards, season.season, _leaderboard?.guildPosition ?? -1);
    }

    private void HandleOnCurrentPositionClicked()
    {
        if (_own != null) _scroll.ScrollVerticallyToElementAnimated(_own.RectTransform);
    }
}

/// <summary>A guild with its place. The first three have medals.</summary>
public sealed class GuildWarsLeaderboardEntryWidget : PoolableWidget
{
    private const float EmblemSize = 76;

    /// <summary>
    /// The tap handler is registered once in Build and reads this field, so that it runs the action
    /// of the latest Show.
    /// </summary>
    private Action? _onClicked;
    private Image _medal = null!, _chest = null!;
    private TextLabel _position = null!, _name = null!, _score = null!, _pointsName = null!;
    private RectTransform _emblemPlace = null!;
    private GuildEmblemWidget? _emblem;

    /// <param name="position">The place, counted from 0; negative for a guild without one.</param>
    /// <param name="score">The score; null for a place without a guild, whose other data are null as well. Negative when it is not known.</param>
    public void Show(long position, long? score, string? guildIcon, string? guildName, bool isOwnGuild, string? chestType, Action? onClicked)
    {
        _onClicked = onClicked;
        this.Style(isOwnGuild ? "line.own" : "line");
        var hasMedal = position is >= 0 and < 3;
        _medal.SceneObject.SetActive(hasMedal);
        // The place is the index into the three colours, which is why hasMedal must be checked
        // first.
        if (hasMedal) _medal.Color = Theme.Color(((string[])["gold", "text-20", "goldLow-20"])[position]);
        _position.Text = position < 0 ? "-" : Numbers.Write((int)position + 1);
        _position.In(hasMedal ? "ink" : "muted");
        _name.Text = PlayerText.Of(guildName ?? "");
        // Scores above the int range are capped before the cast, which could otherwise turn them
        // into a wrong number. Null and negative scores give a dash.
        _score.Text = score is >= 0 and var points ? Numbers.Write((int)Math.Min(points, int.MaxValue)) : "-";
        // A comparison with null is false, so the unit is hidden for an empty place as well.
        _pointsName.SceneObject.SetActive(score >= 0);
        _chest.SceneObject.SetActive(chestType != null);
        if (chestType != null) _chest.Sprite = ThingArt.Get("chest", ChestLook.ColorOf(chestType), 128);
        // The emblem is fetched at the first Show and then kept; later calls only change its icon
        // or hide it.
        if (_emblem == null) _emblem = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _emblemPlace);
        _emblem.SceneObject.SetActive(guildIcon != null);
        if (guildIcon != null) _emblem.Show(guildIcon);
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(20, 28, 12, 12);
        var place = Shape.New<RectTransform>("Place", "", this).Size(84, EmblemSize);
        _medal = Sign("medal", "gold", place, Align.MiddleCenter, 0, 0, 68);
        _position = Text("", "number.center", place, Align.MiddleCenter, 0, 4, 84, 44, Align.MiddleCenter);
        _emblemPlace = Shape.New<RectTransform>("Emblem", "", this).Size(EmblemSize, EmblemSize);
        _name = Text("", "heading", this).Grow();
        var points = Stack(this, 0);
        points.ChildAlignment = Align.MiddleRight;
        _score = Text("", "heading", points).In("gold");
        _pointsName = Text("Resources/scorePoints_Plural", "caption", points);
        (_score.Alignment, _pointsName.Alignment) = (Align.MiddleRight, Align.MiddleRight);
        _chest = Picture(null, this, Align.MiddleCenter, 0, 0, 60, 60).Flow();
        this.Tap(() => _onClicked?.Invoke());
    }
}

/// <summary>The heading of the places that bring a chest.</summary>
public sealed class GuildWarsLeaderboardSectionWidget : PoolableWidget
{
    private Action? _onClicked;
    private TextLabel _headline = null!;
    private Image _chest = null!;

    /// <param name="positionMin">The first place, counted from 0 like the last one.</param>
    /// <param name="positionMax">The last place; null for all that follow.</param>
    public void Show(long positionMin, long? positionMax, string? chestType, Action onClicked)
    {
        _onClicked = onClicked;
        // Both places are handed over as they are, counted from 0, without adding 1 here.
        KalnLocalization.GuildWars.LeaderboardSectionHeadline(_headline.Get<Localize>()!, positionMin, positionMax);
        _chest.Sprite = ThingArt.Get("chest", ChestLook.ColorOf(chestType), 128);
    }

    protected override void Build()
    {
        this.AsRow(14).Padding = new(8, 28, 12, 2);
        _headline = Text("", "heading", this).Grow();
        // Show fetches this component without a null check, so it has to be added here.
        _headline.SceneObject.Add<Localize>();
        _chest = Picture(null, this, Align.MiddleCenter, 0, 0, 64, 64).Flow();
        this.Tap(() => _onClicked?.Invoke());
    }
}
