/*
 * Shows the rewards for the places of a ranking as rows of a popup, for leagues, live events,
 * guild bosses and guild wars. ViewCommandExecutor forwards each request to the matching ShowFor
 * method. That method calls Begin to clear the old rows and set the texts, then adds a row for
 * each range, and at last calls Open. One popup serves all rankings, so every run has to keep this
 * order. A row gets its data in two steps, SetChest and then Show, and opens the contents of its
 * chest on a tap.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and kept in the backing field, so later reads return the same menu.
    /// Init hands over the progression that ShowForPvp reads.
    /// </summary>
    public IMenu<SeasonRewardsPopup> seasonRewardsPopup => field ??= Create<SeasonRewardsPopup>(it => it.Init(Player.pvpProgression));
}

/// <summary>Lists what each place of a ranking brings at the end of a season.</summary>
public sealed class SeasonRewardsPopup : PanelPopup
{
    private const float Highest = 1100;

    private IPvpProgression _pvpProgression = null!;
    /// <summary>
    /// Repeats the text calls of the latest Begin. FollowLanguage invokes it without a null check,
    /// so a ShowFor method must have reached Begin before.
    /// </summary>
    private Action _localize = null!;
    private TextLabel _header = null!, _description = null!;
    private WidgetList<SeasonRewardElement> _rows = null!;
    private ScrollRect _scroll = null!;

    public void Init(IPvpProgression pvpProgression) => _pvpProgression = pvpProgression;

    /// <param name="position">The player's place, counted from 0; null for none.</param>
    public void ShowForLiveEvent(
        List<LeaderboardTierRewardConfigDto> rewards, int? position, Action<Localize> localizeTitle, Action<Localize> localizeDescription,
        Func<int, SeasonRewardEventCurrencyData> getDailyPayoutForPosition)
    {
        Begin(localizeTitle, localizeDescription);
        // The payout is asked for the first place of a range and stands for the whole row: a range
        // from 4 to 10 asks for 4 alone.
        foreach (var reward in rewards) Add(reward.positionTierVisual, reward.chestId).Show(Contains(reward, position), getDailyPayoutForPosition(reward.position));
        Open();
        // Must come after Open, which scrolls to the top. It relies on Show having set IsOwn on
        // the rows; if several match, the last one is taken, and if none does, the list stays at
        // the top.
        if (_scroll.GetInChildren<SeasonRewardElement>().LastOrDefault(row => row.IsOwn) is { } own) _scroll.ScrollVerticallyToElementAnimated(own.RectTransform);
    }

    /// <param name="position">The guild's place; negative for none.</param>
    public void ShowForGuildBoss(List<GuildBossSeasonEndRewardConfigDto> rewards, int season, int position)
    {
        Begin(title => KalnLocalization.Ui.Pvp_Season(title, season), KalnLocalization.Ui.SeasonReward_GuildBoss_Description);
        // A negative place becomes null, which lies in no range, so no row is marked. This Show
        // overload also hides the amount, as these rewards consist of the chest alone.
        foreach (var reward in rewards) Add(reward.positionTierVisual, reward.chestId).Show(Contains(reward, position < 0 ? null : position));
        Open();
    }

    public void ShowForPvp(int leagueIndex)
    {
        // Leaves before Begin, so for an unknown league the popup is neither cleared nor opened.
        if (_pvpProgression.GetPvpLeagueConfigData(leagueIndex) is not { } league) return;
        Begin(title => KalnLocalization.Ui.Pvp_SeasonRewardsPopup_Title(title, league.leagueVisualId ?? ""), KalnLocalization.Ui.Pvp_SeasonRewardsPopup_Description);
        var season = _pvpProgression.GetCurrentSeason();
        // The player's place belongs to the league of the current season. For another league, or
        // without a season, it is null and no row is marked.
        var position = season?.GetLeagueIndex() == leagueIndex ? season.GetVisiblePosition() : null;
        // The brackets hold just their first places, so they must be in ascending order. Starts of
        // 1, 4 and 11 give the ranges 1 to 3, 4 to 10, and 11 without an end.
        var brackets = league.leagueSeasonEndPositions;
        for (var i = 0; i < brackets.Count; i++)
        {
            // A range ends before the beginning of the next one.
            LeaderboardTierRewardConfigDto range = new() { position = brackets[i].position, maxPosition = i + 1 < brackets.Count ? brackets[i + 1].position - 1 : null };
            if (range.maxPosition is { } last) KalnViewLogger.Log($"min: {range.position} max {last}", KalnCore.LogLevel.Info);
            Add(range.positionTierVisual, brackets[i].reward?.chestId ?? default).Show(Contains(range, position), brackets[i].trophyPoints);
        }
        Open();
    }

    /// <inheritdoc cref="ShowForGuildBoss"/>
    public void ShowForGuildWar(List<GuildWarSeasonEndRewardConfigDto> rewards, int season, long position)
    {
        Begin(title => KalnLocalization.Ui.Pvp_Season(title, season), KalnLocalization.Ui.SeasonReward_GuildWar_Description);
        foreach (var reward in rewards) Add(reward.positionTierVisual, reward.chestId).Show(Contains(reward, position < 0 ? null : position));
        Open();
    }

    /// <summary>The title contains the name of a league, so it has to be composed again.</summary>
    public override void FollowLanguage() => _localize();

    protected override void Build()
    {
        _header = Text("", "title.center", Body);
        _description = Text("", "body.center", Body).In("muted+30");
        // Begin fetches a Localize from both labels and expects it to exist, so it is added
        // wherever Text has not done so.
        foreach (var label in (ReadOnlySpan<TextLabel>)[_header, _description])
            if (label.Get<Localize>() == null) label.SceneObject.Add<Localize>();
        var list = Scroll(Body, 700, 8);
        // Scroll returns the list inside the scroll area, and the ScrollRect is looked up on its
        // direct parent. Another layer between the two would break this lookup.
        _scroll = list.Transform.Parent!.SceneObject.Get<ScrollRect>()!;
        _rows = new(this, list);
    }

    /// <summary>
    /// Both ends belong to the range: for 4 to 10, places 4 and 10 match and 11 does not.
    /// Comparisons with null are false, so a null place never matches, while a null maxPosition
    /// leaves the range open. Writing the second part as position &lt;= maxPosition would lose the
    /// open range.
    /// </summary>
    private static bool Contains(LeaderboardTierRewardConfigDto tier, long? position) => position >= tier.position && !(tier.maxPosition < position);

    private void Begin(Action<Localize> localizeTitle, Action<Localize> localizeDescription)
    {
        ReturnAllTrackedInstancesToPool();
        // The closure keeps the arguments of this call, such as season or league, so the same
        // texts can be composed again after a change of language.
        _localize = () =>
        {
            localizeTitle(_header.Get<Localize>()!);
            localizeDescription(_description.Get<Localize>()!);
        };
        _localize();
    }

    /// <summary>
    /// The row is not complete yet: the caller must still call one of the Show overloads to set the
    /// own mark and the amount, which a pooled row may hold from earlier use.
    /// </summary>
    private SeasonRewardElement Add(string positions, ChestId chest)
    {
        var row = _rows.Add();
        row.SetChest(positions, chest, Menus);
        return row;
    }

    /// <summary>
    /// Runs once all rows are added, so that the height is fitted to the full list before it
    /// scrolls to the top.
    /// </summary>
    private void Open()
    {
        AnimateShow();
        _scroll.FitHeight(Highest);
        _scroll.ScrollToTop();
    }
}

/// <summary>A range of places with its chest. A tap shows the possible contents of the chest.</summary>
public sealed class SeasonRewardElement : PoolableWidget
{
    private const float ChestSize = 104;

    /// <summary>
    /// Kept, like the menus, for the tap, which happens long after SetChest has returned.
    /// </summary>
    private ChestId _chestId;
    private MenuSystems _menus = null!;
    private TextLabel _positionText = null!, _chestName = null!, _pointsText = null!, _pointsName = null!;
    private Image _chestImage = null!, _people = null!, _pointsSign = null!;

    public void SetChest(string positions, ChestId chest, MenuSystems menus)
    {
        (_chestId, _menus, _positionText.Text) = (chest, menus, positions);
        _chestImage.ShowChestImage(chest, menus.Player.productsProgression);
        _chestName.Say(menus.Player.productsProgression.GetChestNameLocalizationTerm(chest));
    }

    public void Show(bool isOwn) => Show(isOwn, null);

    /// <summary>
    /// Zero trophies still make a cost, so sign and amount stay visible, unlike a daily payout of
    /// zero.
    /// </summary>
    public void Show(bool isOwn, int trophyPoints) => Show(
        isOwn, new Cost((Theme.Icon("trophy")!, Theme.Color("gold")), name => name.Show("UI/PvP_Tooltip_LifetimeTrophies_Title"), trophyPoints),
        "UI/PvP_Tooltip_LifetimeTrophies_Description");

    /// <param name="dailyPayout">The currency that an event pays each day.</param>
    public void Show(bool isOwn, SeasonRewardEventCurrencyData dailyPayout)
    {
        // A faction takes precedence over the resource type, and score points are used when
        // neither is given. An amount of zero or less passes null on, which hides the sign, the
        // number and its name.
        var type = dailyPayout.FactionId != null ? ResourceType.hreCurrency : dailyPayout.ResourceType ?? ResourceType.scorePoints;
        // Places that are paid in another currency have no amount here.
        Show(
            isOwn, dailyPayout.Amount > 0 ? Cost.Of(type, dailyPayout.Amount) : null, TermOf(KalnLocalization.HeroReleaseScreenLoca.Leaderboard_DailyPayout_Tooltip),
            dailyPayout.FactionId);
        // Tells that the amount is paid daily, while the chest comes at the end.
        _pointsName.Say("UI/LiveEventLeaderboard_EveryDay");
    }

    /// <summary>Whether the player's place is in this range.</summary>
    internal bool IsOwn { get; private set; }

    public void HandleOnInfoButtonTapped() => _menus.viewCommandExecutor.ShowGenericChestContentPopup(_chestId);

    protected override void Build()
    {
        this.AsRow(20, "line");
        _positionText = Text("", "heading", Shape.New<RectTransform>("Place", "", this).Size(170, 60), Align.MiddleLeft, 8, 0, 160, 56);
        _chestImage = Picture(null, this, Align.MiddleCenter, 0, 0, ChestSize, ChestSize).Flow();
        _chestName = Text("", "body", this).Grow();
        var points = Stack(this, 0);
        points.ChildAlignment = Align.MiddleRight;
        var amount = Row(points, 10);
        amount.ChildAlignment = Align.MiddleRight;
        _people = Sign("flag", "white", amount, 38);
        _pointsSign = Sign("trophy", "gold", amount, 38);
        _pointsText = Text("", "number", amount).In("gold");
        _pointsName = Text("", "caption", points);
        _pointsName.Alignment = Align.MiddleRight;
        // The private Show fetches this component without a null check whenever there is an
        // amount.
        _pointsName.SceneObject.Add<Localize>();
        this.Tap(HandleOnInfoButtonTapped);
    }

    /// <param name="faction">The faction to which the currency belongs.</param>
    private void Show(bool isOwn, Cost? given, string description = "", string? faction = null)
    {
        IsOwn = isOwn;
        this.Style(isOwn ? "line.own" : "line");
        // The flag needs both an amount and a faction. Visibility is set in both directions on
        // every call, since the row may have shown something else before.
        _people.SceneObject.SetActive(given != null && faction != null);
        foreach (var part in (ReadOnlySpan<Component>)[_pointsSign, _pointsText, _pointsName]) part.SceneObject.SetActive(given != null);
        // Hidden parts keep their old contents from here on; the next call with an amount
        // overwrites them before they matter.
        if (given is not { } payout) return;
        if (faction != null) _people.Sprite = KalnVisuals.FactionSprite(faction);
        _pointsText.Text = Numbers.Write(payout.Amount);
        (_pointsSign.Sprite, _pointsSign.Color) = payout.Sign;
        // Puts the name of the currency below the amount. For daily payouts the calling overload
        // then replaces this text, while the two NameAtRest calls still receive the currency's
        // name.
        payout.Name(_pointsName.Get<Localize>()!);
        _pointsSign.NameAtRest(payout.Name, description);
        _pointsName.NameAtRest(payout.Name, description);
    }
}

// Rewards for places
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// The argument types select the ranking: an index means a league, and the type of the list
    /// tells guild boss from guild war.
    /// </summary>
    public void ShowSeasonRewardsPopup(int leagueIndex) => menus.seasonRewardsPopup.Get()!.ShowForPvp(leagueIndex);
    public void ShowSeasonRewardsPopup(List<GuildBossSeasonEndRewardConfigDto> seasonEndRewards, int season, int position) =>
        menus.seasonRewardsPopup.Get()!.ShowForGuildBoss(seasonEndRewards, season, position);
    public void ShowSeasonRewardsPopup(List<GuildWarSeasonEndRewardConfigDto> seasonEndRewards, int season, long position) =>
        menus.seasonRewardsPopup.Get()!.ShowForGuildWar(seasonEndRewards, season, position);

    /// <summary>
    /// Passes the place on unchanged, so null, not a negative number, stands for a player without
    /// one.
    /// </summary>
    public void ShowLiveEventsTiersRewardsPopup(
        List<LeaderboardTierRewardConfigDto> tierRewards, int? currentPosition, Action<Localize> localizeTitle, Action<Localize> localizeDescription,
        Func<int, SeasonRewardEventCurrencyData> getDailyPayoutForPosition) =>
        menus.seasonRewardsPopup.Get()!.ShowForLiveEvent(tierRewards, currentPosition, localizeTitle, localizeDescription, getDailyPayoutForPosition);
}
