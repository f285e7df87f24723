/*
 * Shows a popup with three tabs: the guild's members with what they have left, the events of this
 * war and those of the last one. Show picks a tab, and Load empties the popup and asks for the
 * data of that tab. The answer comes through a callback to ShowMembers or ShowLog, unless _loading
 * has moved on in the meantime. A log stays in _activity, so that another filter redraws it
 * without a new request. GuildWarsTotals adds up the members' numbers, and two pooled widgets draw
 * the rows of members and events.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first access and then reused, so Show has to cope with a popup that still
    /// stands on its last tab.
    /// </summary>
    public IMenu<GuildWarsWarStatusPopup> guildWarsWarStatusPopup => field ??= Create<GuildWarsWarStatusPopup>();
}

/// <summary>How the player's guild stands in the war: its members, and all that has happened in this war and in the last one.</summary>
public sealed class GuildWarsWarStatusPopup : PanelPopup
{
    /// <summary>
    /// The numbers are the positions of the tabs, so their order has to match the titles given to
    /// UI_Tabs.Create in Build.
    /// </summary>
    private enum View { Enlisted = 0, Activity = 1, Archive = 2 }
    /// <summary>
    /// The numbers are also the positions in the dropdown. FillFilter adds the options in ascending
    /// order of value, so the values have to run from 0 without a gap.
    /// </summary>
    public enum Filter { None = 0, Guild = 1, Enemy = 2, Own = 3 }

    private const float Height = 900;

    private UI_Tabs _tabs = null!;
    private GuildWarsAttemptsWidget _attempts = null!;
    private Fact _units = null!, _power = null!;
    private SceneObject _totals = null!, _filterRow = null!;
    private Dropdown _filter = null!;
    private TextLabel _message = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<GuildWarsWarStatusPopupMemberElement> _members = null!;
    private LongList<GuildWarsActivityEntryWidget, GuildWarsActivityEntryWidget.ViewData> _log = null!;
    /// <summary>
    /// Null while loading, on the members' tab and when no log could be had.
    /// </summary>
    private GetGuildWarActivityLogsResponseDto? _activity;
    private GuildWarStatus? _status;
    /// <summary>
    /// The number of the latest request; an answer counts only while it still carries this number.
    /// </summary>
    private int _loading;

    protected override string Title => "UI/GuildWars_WarStatus";

    private UserProgression Player => Menus.Player;
    private View Chosen => (View)_tabs.CurrentTab;

    public void Show(bool showActivityTab)
    {
        AnimateShow();
        var first = (int)(showActivityTab ? View.Activity : View.Enlisted);
        // The tab callback loads after a change of tab. If the wanted tab is already open there is
        // no change to rely on, so the load is started here to get fresh data.
        if (_tabs.CurrentTab == first) Load();
        else _tabs.SetActiveTab(first);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // Makes every pending answer outdated, so that none fills the popup after it was closed.
        _loading++;
    }

    protected override void Build()
    {
        _tabs = UI_Tabs.Create(Body, _ => Load(), "UI/GuildWars_WarStatus_Members", "UI/GuildWars_WarStatus_ThisWar", "UI/GuildWars_WarStatus_LastWar");
        var totals = Row(Body, 12);
        (totals.ChildAlignment, _totals) = (Align.MiddleCenter, totals.SceneObject);
        _attempts = GuildWarsAttemptsWidget.Create(totals);
        _units = Fact.Create("people", "own+35", totals);
        _units.Explain("UI/GuildWars_WarStatus_Units_Title", "UI/GuildWars_WarStatus_Units_Text");
        _power = Fact.Create("shield", "own+35", totals, ShowPower);
        var filter = Row(Body);
        _filterRow = filter.SceneObject;
        _filter = Shape.New<Dropdown>("Filter", "input", filter).Grow();
        // Only redraws the stored log. Load resets the filter, so a choice holds for one loaded
        // log.
        _filter.Changed.Add(_ => ShowLog());
        _message = Text("", "body.center", Body).In("muted+30");
        var list = Scroll(Body, 700, 8);
        _scroll = list.GetInParents<ScrollRect>(true)!;
        _scroll.Size(0, Height);
        // Both lists share one scroll area, which is why Clear empties both before either is
        // filled.
        _members = new(this, list);
        _log = new(this, Menus, list, 820, GuildWarsActivityEntryWidget.Height, 8);
    }

    /// <summary>An answer that comes when something else is seen is dropped.</summary>
    private void Load()
    {
        // If the members are request 1 and the player changes to the activity, that becomes
        // request 2. The late answer 1 then finds 2 in _loading and is dropped.
        var loading = ++_loading;
        (_status, _activity) = (null, null);
        Clear(null);
        // Clear(null) has just hidden this line, so it has to be switched on again for the waiting
        // words.
        _message.SceneObject.SetActive(true);
        WaitingWords.Show(_message, "UI/QuestScreen_Loading");
        _totals.SetActive(Chosen == View.Enlisted);
        // Stays hidden until a log with entries has come.
        _filterRow.SetActive(false);
        if (Chosen != View.Enlisted)
        {
            Player.GuildWarProgression.FetchActivityLogs(Chosen == View.Archive, logs =>
            {
                if (loading == _loading) ShowLog(logs);
            });
            return;
        }
        var (war, status) = Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();
        // Without a war nothing is requested and the list is made from the guild itself; without a
        // guild that is null and leads to the message for missing data. The status is the one from
        // the time of the request.
        if (war == null) ShowMembers(DescribeGuild(), status);
        else war.FetchGuildWarStatus(it =>
        {
            if (loading == _loading) ShowMembers(it, status);
        });
    }

    /// <summary>
    /// Empties the list for whatever comes next, so it has to run before rows are added. A null
    /// message hides the line.
    /// </summary>
    private void Clear(string? message)
    {
        ReturnAllTrackedInstancesToPool();
        _log.Clear();
        _message.SceneObject.SetActive(message != null);
        if (message != null) _message.Say(message);
        _scroll.ScrollToTop();
    }

    // Members

    /// <summary>Without a war everybody is ready for the next one.</summary>
    private GuildWarStatus? DescribeGuild() => Player.guildProgression.GetCurrentGuildState() is not { } guild ? null : new()
    {
        Members = guild.Members.ConvertAll(member => new GuildWarMemberStatus
        {
            UserId = member.UserId, IsMe = member.IsMe, DisplayName = member.NullSafePlayerName(), AvatarData = member.avatar, Role = member.role, HasOptedIn = true,
            ClaimedPowerLevel = member.user.heroLevel, LastActivity = Player.TimeSource.GetServerTimeUtcAsDateTime() - member.lastActivityOn,
        }),
    };

    internal void ShowMembers(GuildWarStatus? guild, GuildWarsStatus status)
    {
        _status = guild;
        // Without a war the message stands above the members, who are still listed. Only a missing
        // guild leaves the list empty.
        Clear(guild == null ? "UI/GuildWars_WarStatus_Missing" : status == GuildWarsStatus.None ? "UI/GuildWars_WarStatus_NoWar" : null);
        var totals = GuildWarsTotals.Of(guild, status);
        _attempts.Show(new(totals.AttemptsLeft, totals.MaxAttempts));
        _attempts.SceneObject.SetActive(guild != null);
        _units.SceneObject.SetActive(guild != null);
        // Dashes stand for unknown units, so that they aren't taken for 0 of 0.
        var (left, all) = totals.Units is { } units ? (Numbers.Write(units.Left), Numbers.Write(units.All)) : ("-", "-");
        _units.Say(false, text => KalnLocalization.Ui.AmountMaxAmount(text, left, all));
        _power.SceneObject.SetActive(guild?.FriendlyTeamPowerRatio != null);
        // The own ratio is enough to show this; the enemy's may be missing and is then passed on
        // as null.
        if (guild?.FriendlyTeamPowerRatio is { } own) _power.Say(false, text => KalnLocalization.GuildWars.WarStatusPopupPowerRatioLabel(text, own.Ratio, guild.EnemyTeamPowerRatio?.Ratio));
        // Enlisted members come first, and among them those who stayed before those who left. Role
        // comes before power, so a higher role with less power stands above a lower role with
        // more.
        foreach (var member in (guild?.Members ?? []).OrderByDescending(it => it.HasOptedIn).ThenBy(it => it.HasLeftWar).ThenByDescending(it => it.Role).ThenByDescending(it => it.ClaimedPowerLevel))
            _members.Add().Show(member, () => Menus.viewCommandExecutor.ShowPlayerProfilePopup(member.UserId ?? "", member.DisplayName ?? "", member.AvatarData));
    }

    private void ShowPower(SceneObject anchor)
    {
        DynamicTooltipDefinition rows = new();
        rows.AddTitle("UI/GuildWars_CurrentDefensePower_Tooltip_Header").AddDescription(text => text.Show("UI/GuildWars_CurrentDefensePower_Tooltip_Decription"));
        // The guilds' names come from the shared state of the war, but the ratios from the status
        // that was loaded. A side that lacks either is left out of the tooltip.
        var war = Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State;
        Add(KalnLocalization.GuildWars.WarStatusPopupFriendlyText, _status?.FriendlyTeamPowerRatio, FrontLineAffiliation.Friendly);
        Add(KalnLocalization.GuildWars.WarStatusPopupEnemyText, _status?.EnemyTeamPowerRatio, FrontLineAffiliation.Enemy);
        TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Up, rows, replaceExistingTooltip: true);

        void Add(Action<Localize, string?> guildName, PowerRatioDto? ratio, FrontLineAffiliation affiliation)
        {
            if (ratio == null || war?.GetTeamData(affiliation)?.guildWarGuildData is not { } guild) return;
            rows.AddSeparator().AddSubtitle(text => guildName(text, guild.guildName)).AddDescription(text => GuildWarsCommandHelper.ShowPower(text, ratio));
        }
    }

    // What has happened

    internal void ShowLog(GetGuildWarActivityLogsResponseDto? activity)
    {
        _activity = activity;
        _filterRow.SetActive(activity?.activityLogs is { Count: > 0 });
        // The filter goes back to the first option, which hides nothing. This is done silently, so
        // the list is drawn just once, by the call below.
        FillFilter(chosen: 0);
        ShowLog();
    }

    /// <summary>
    /// The options are finished texts, so they are made anew in the other language while the chosen
    /// position is kept.
    /// </summary>
    public override void FollowLanguage() => FillFilter(_filter.Index);

    private void FillFilter(int chosen)
    {
        _filter.Options.Clear();
        foreach (var filter in Enum.GetValues<Filter>()) _filter.Options.Add(KalnLocalization.GuildWars.WarStatusPopup_ActivityLog_FilterName_Text(filter));
        _filter.SetSilently(chosen);
    }

    private void ShowLog()
    {
        var (me, myGuild) = (Player.guildProgression.GetMyGuildMember()?.UserId, Player.guildProgression.GetCurrentGuildId());
        // The side is looked up in the loaded log itself, so that it fits the war on show, be it
        // this one or the last.
        var own = _activity?.guildData?.Find(guild => guild.guildId == myGuild)?.teamIndex;
        // ToDictionary throws if a key occurs twice, so the players are grouped first and the last
        // record of each wins. Those without an id are left out, as null can't be a key.
        var players = (_activity?.playerData ?? []).Where(player => player.userId != null).GroupBy(player => player.userId!).ToDictionary(same => same.Key, same => same.Last());
        List<GuildWarsActivityEntryWidget.ViewData> entries = [];
        // Newest first. At the same moment a battle comes after the other events, so a zone that
        // fell with it stands above it, as the later of the two.
        foreach (var entry in (_activity?.activityLogs ?? []).OrderByDescending(it => it.createdOn).ThenBy(it => it is BattleFinishedGuildWarActivityLogEntryDto))
        {
            var isFriendly = entry.teamIndex == own;
            // Each case says what to skip. Filter.Own keeps every entry that names the player
            // among its people, which is wider than isOwn below: that marks a move only for
            // whoever was moved, and other entries only for the one in userId.
            if (_filter.Index switch { (int)Filter.Guild => !isFriendly, (int)Filter.Enemy => isFriendly, (int)Filter.Own => me == null || !entry.GetPeople().Contains(me), _ => false }) continue;
            // Not what others did to the player, so that both are told apart.
            var isOwn = me != null && (entry is PlayerMovedGuildWarActivityLogEntryDto moved ? moved.movedUserId : entry.userId) == me;
            // An entry without a message is left out. Ids that aren't among the players give a
            // null name.
            if (KalnLocalization.GuildWars.ActivityMessage(entry, id => id == null ? null : players.GetValueOrDefault(id)?.displayName, isFriendly, isLong: true) is not { } message) continue;
            // In a battle the attacker counts before the entry's own user.
            var player = ((entry as BattleFinishedGuildWarActivityLogEntryDto)?.attacker?.userId ?? entry.userId) is { } actor ? players.GetValueOrDefault(actor) : null;
            var defender = (entry as BattleFinishedGuildWarActivityLogEntryDto)?.defender?.userId is { } other ? players.GetValueOrDefault(other) : null;
            // A battle by somebody unknown keeps null, which the row turns into an unknown face;
            // other events get the default one.
            var avatar = player?.CreateAvatarData() ?? (entry is BattleFinishedGuildWarActivityLogEntryDto ? null : AvatarData.CreateDefault());
            entries.Add(new(entry, message, avatar, defender?.CreateAvatarData() ?? GuildWarsCommandHelper.GetHolderAvatar(null), Player.TimeSource.GetServerTimeUtcAsDateTime() - entry.GetCreatedOnDateTime(), isFriendly, isOwn));
        }
        // Tells apart no answer, entries to show, a log of which nothing is left after the loop
        // above, and an empty log of the last or of this war. It has to come before _log.Show,
        // since Clear empties the log too.
        Clear(_activity == null ? "UI/GuildWars_WarStatus_Missing" : entries.Count > 0 ? null
            : _activity.activityLogs is { Count: > 0 } ? "UI/GuildWars_WarStatus_NothingOfThese" : Chosen == View.Archive ? "UI/GuildWars_WarStatus_NothingInLastWar" : "UI/GuildWars_WarStatus_NothingYet");
        _log.Show(entries);
    }
}

/// <summary>What all members have left together.</summary>
/// <param name="Units">Left and all; none where nobody's are known.</param>
public readonly record struct GuildWarsTotals(int AttemptsLeft, int MaxAttempts, (int Left, int All)? Units)
{
    /// <summary>Before a war everybody can still join it; then only those count who are in it. Whoever has no hero left can't attack.</summary>
    public static GuildWarsTotals Of(GuildWarStatus? guild, GuildWarsStatus status)
    {
        // Starts with zeros and with Units null, which stays null unless a member's units are
        // counted.
        GuildWarsTotals totals = default;
        foreach (var member in guild?.Members ?? [])
        {
            var isIn = member is { HasOptedIn: true, HasLeftWar: false };
            // && binds before ||: in preparation every member counts, in war only those who are in
            // it, and in other states nobody. With 5 attempts each, 30 members make 150 before the
            // war, and 20 fighters make 100 in it.
            if (status == GuildWarsStatus.Preparation || status == GuildWarsStatus.War && isIn) totals = totals with { MaxAttempts = totals.MaxAttempts + guild!.MaxAttemptsPerPlayer };
            if (!isIn) continue;
            // The negation lets unknown units pass: null < 1 is false, so the attempts count,
            // whereas >= 1 would drop them. With 0 units left they don't count.
            if (!(member.NonExhaustedUnits < 1)) totals = totals with { AttemptsLeft = totals.AttemptsLeft + (member.TotalAttemptsLeft ?? 0) };
            // A member counts only if both numbers are known. 3 of 10, an unknown one and 0 of 8
            // make 3 of 18.
            if (status == GuildWarsStatus.War && member is { TotalUnits: { } all, NonExhaustedUnits: { } left })
                totals = totals with { Units = ((totals.Units?.Left ?? 0) + left, (totals.Units?.All ?? 0) + all) };
        }
        return totals;
    }
}

/// <summary>A member and what they can still do in the war.</summary>
public sealed class GuildWarsWarStatusPopupMemberElement : PoolableWidget
{
    private const float FaceSize = 92;

    private RectTransform _avatarPlace = null!;
    /// <summary>
    /// Fetched at the first Show and kept for later ones until the row goes back to the pool.
    /// </summary>
    private PlayerAvatarWidget? _avatar;
    private TextLabel _name = null!, _below = null!;
    private Fact _score = null!, _attempts = null!, _units = null!;
    private Action? _onTapped;

    public void Show(GuildWarMemberStatus member, Action onTapped)
    {
        _onTapped = onTapped;
        // The player's own row keeps its look even if they aren't in the war.
        this.Style(member.IsMe ? "line.own" : member is { HasOptedIn: true, HasLeftWar: false } ? "line" : "line.off");
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _avatarPlace);
        // A level of 0 is passed on as none.
        _avatar.Show(member.AvatarData, heroLevel: member.ClaimedPowerLevel > 0 ? member.ClaimedPowerLevel : null);
        _name.Text = PlayerText.Of(member.DisplayName);
        // A role whose number the enum doesn't know is named like None.
        var role = KalnLocalization.Guilds.GuildMemberRoleLocaString(Enum.IsDefined(member.Role) ? member.Role : GuildMemberRole.None);
        // Parts that are null drop out through OfType, so no separator is left over. An enlisted
        // member has role and last activity, one who left has role and that they left, and one who
        // isn't enlisted has all three.
        _below.Say(() => string.Join(" · ", ((string?[])
        [
            HudTexts.Get(role),
            member.HasLeftWar ? HudTexts.Get("UI/GuildWars_WarStatus_Left") : member.HasOptedIn ? null : HudTexts.Get("UI/GuildWars_WarStatus_NotEnlisted"),
            member.HasLeftWar ? null : HudTexts.Get("UI/GuildsScreen_DetailsPopup_MemberElement_LastActive", ("TIME", KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(member.LastActivity))),
        ]).OfType<string>()));
        _score.SceneObject.SetActive(member.Score != null);
        _score.Say(false, Numbers.Write(member.Score ?? 0));
        // Attempts need somebody who is in the war, whereas units below are hidden only for those
        // who left or whose numbers are unknown.
        _attempts.SceneObject.SetActive(member is { HasOptedIn: true, HasLeftWar: false, TotalAttemptsLeft: not null });
        _attempts.Say(false, Numbers.Write(member.TotalAttemptsLeft ?? 0));
        _units.SceneObject.SetActive(member is { HasLeftWar: false, TotalUnits: not null, ExhaustedUnits: not null });
        // The subtraction comes before ??, so 12 units with 5 exhausted give 7 of 12.
        _units.Say(false, text => KalnLocalization.Ui.AmountMaxAmount(text, member.TotalUnits - member.ExhaustedUnits ?? 0, member.TotalUnits ?? 0));
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // The next Show has to fetch an avatar of its own, as this one may be in another row by
        // then.
        _avatar = null;
    }

    protected override void Build()
    {
        this.AsRow(16, "line").Padding = new(20, 20, 12, 12);
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(FaceSize, FaceSize);
        var words = Stack(this, 4).Grow();
        _name = Text("", "heading", words);
        _below = Text("", "caption", words);
        _score = Fact.Create("star", "gold", this).NameAtRest("UI/Survival_BES_Score");
        _units = Fact.Create("people", "own+35", this).NameAtRest("UI/GuildWars_WarStatus_Units_Title", "UI/GuildWars_WarStatus_Units_Text");
        _attempts = Fact.Create(RewardWidget.SignOf(ResourceType.guildWarToken), this).NameAtRest("UI/GuildWars_Tokens_Title", "UI/GuildWars_Tokens_Text");
        // Registered once for the life of the widget; Show only exchanges the action behind it.
        this.Tap(() => _onTapped?.Invoke());
    }
}

/// <summary>Something that happened in a war. Battles show whom the attacker met, and who fell.</summary>
public sealed class GuildWarsActivityEntryWidget : PoolableWidget, IWidgetWithData<GuildWarsActivityEntryWidget.ViewData>
{
    /// <summary>
    /// The popup hands this to its long list as the height of each row, so the contents have to fit
    /// into it.
    /// </summary>
    internal const float Height = 136;
    private const float FaceSize = 84, EnemySize = 50, DefenderSize = 56;
    /// <summary>
    /// Places for the units and the machine together.
    /// </summary>
    private const int MaxEnemies = 6;

    /// <param name="Avatar">Of whoever did it; none for somebody who is not known.</param>
    /// <param name="Defender">Whose line-up a battle was about.</param>
    public sealed record ViewData(AGuildWarActivityLogEntryDto Entry, Action<Localize> Message, AvatarData? Avatar, AvatarData Defender, TimeSpan Age, bool IsFriendly, bool IsOwn);

    private RectTransform _avatarPlace = null!;
    private RectTransform _defenderPlace = null!;
    private PlayerAvatarWidget? _avatar, _defender;
    private Image _edge = null!, _sign = null!;
    private TextLabel _message = null!, _time = null!, _score = null!;
    private SceneObject _battle = null!, _star = null!;
    private readonly Image[] _enemies = new Image[MaxEnemies], _skulls = new Image[MaxEnemies];

    /// <summary>
    /// A row is used for one entry after another, so whatever an entry may switch on has to be
    /// switched off again for the others.
    /// </summary>
    public void Show(ViewData data)
    {
        var (entry, message, avatar, defender, age, isFriendly, isOwn) = data;
        this.Style(isOwn ? "line.own" : "line");
        _edge.Color = Theme.Color(isFriendly ? "own" : "enemy");
        _message.Say(() => HudTexts.Get(message));
        _time.Text = KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(age);

        // What falls has no face.
        var sign = entry switch { ZoneDestroyedGuildWarActivityLogEntryDto zone => GuildWarsWarZoneWidget.SignOf(zone.zone?.visualId), WipeoutGuildWarActivityLogEntryDto => "fire", _ => "" };
        _sign.SceneObject.SetActive(sign != "");
        if (sign != "") _sign.Sprite = Theme.Icon(sign);
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _avatarPlace);
        // The sign and the avatar share one place, so only one of them is visible.
        _avatar.SceneObject.SetActive(sign == "");
        _avatar.Show(avatar ?? AvatarData.CreateUnknown(null));

        var battle = entry as BattleFinishedGuildWarActivityLogEntryDto;
        var fallen = entry as ZoneDestroyedGuildWarActivityLogEntryDto;
        // The line serves two kinds of entries: a battle uses all of it, a destroyed zone only the
        // label with the total of attempts.
        _battle.SetActive(battle != null || fallen != null);
        _defenderPlace.SceneObject.SetActive(battle != null);
        _star.SetActive(battle != null);
        // Comes before the return below, so that no portraits of an earlier battle remain. The
        // skulls are their children and vanish with them.
        foreach (var enemy in _enemies) enemy.SceneObject.SetActive(false);
        if (fallen != null) _score.Say(KalnLocalization.GuildWars.WarStatusPopup_ActivityLog_ZoneDestroyedSub, fallen.totalAttempts);
        if (battle == null) return;
        // Fetched only once a battle is shown, then kept like the other avatar.
        if (_defender == null) _defender = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(DefenderSize, DefenderSize), _defenderPlace);
        _defender.Show(defender);
        if (battle.abandoned) _score.Say(() => $"{HudTexts.Get(KalnLocalization.Survival.WaveInfoScore, battle.score)}, {HudTexts.Get("UI/GuildWars_WarStatus_Abandoned")}");
        else _score.Say(KalnLocalization.Survival.WaveInfoScore, battle.score);
        var units = battle.defender?.units ?? [];
        for (var i = 0; i < MaxEnemies; i++)
        {
            // The machine takes the place right after the last unit: with 5 units they fill 0 to 4
            // and it stands at 5. Places after that stay empty, and whatever lies beyond the sixth
            // isn't shown.
            var unit = i < units.Count ? units[i] : battle.defender?.machineOfWar is { } machine && i == units.Count ? machine : null;
            _enemies[i].SceneObject.SetActive(unit?.unitId != null);
            if (unit?.unitId == null) continue;
            _enemies[i].Sprite = Art.PortraitArt.Get(Art.UnitArt.Look(unit.unitId), 128);
            // Who had fallen before is hardly there any more. A machine stands as long as somebody does.
            var isMachine = i == units.Count;
            // Health from 40 to 0 means fallen in this battle: dark, with a skull. From 0 to 0
            // means fallen earlier: dark and faint, without one. Anything above 0 afterwards
            // stands in full colour. A machine counts as fallen now once the line-up is defeated.
            var (stands, fellNow) = (isMachine ? !battle.defender!.IsLineupDefeated() : unit.remainingHPAfter > 0, isMachine || unit.remainingHPBefore > 0);
            _enemies[i].Color = stands ? Color.White : new(0.32f, 0.34f, 0.42f, fellNow ? 1 : 0.35f);
            _skulls[i].SceneObject.SetActive(!stands && fellNow);
        }
    }

    public override void ReturnToPool()
    {
        // Both avatars are dropped for the same reason as in the member's row: the next Show must
        // not draw into one that is used elsewhere.
        base.ReturnToPool();
        (_avatar, _defender) = (null, null);
    }

    protected override void Build()
    {
        this.AsRow(16, "line").Padding = new(12, 20, 10, 10);
        _edge = Shape.New<Image>("Edge", "", this).Size(8, 96);
        (_edge.Sprite, _edge.KeepAspect, _edge.RaycastTarget) = (Sprite.White, false, false);
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(FaceSize, FaceSize);
        // Sits in the avatar's place, whose size stays the same, so the words beside it don't move
        // when the sign replaces the face.
        _sign = Sign("bolt", "gold", _avatarPlace, Align.MiddleCenter, 0, 0, 60);
        var words = Stack(this, 6).Grow();
        _message = Text("", "body", words);
        var battle = Row(words, 6);
        _battle = battle.SceneObject;
        _defenderPlace = Shape.New<RectTransform>("Defender", "", battle).Size(DefenderSize, DefenderSize);
        for (var i = 0; i < MaxEnemies; i++)
        {
            _enemies[i] = Parts.Picture(null, battle, Align.MiddleCenter, 0, 0, EnemySize, EnemySize).Flow();
            // A child of the portrait, so it is hidden along with it and needs no reset in empty
            // places.
            _skulls[i] = Parts.Picture(Art.SoftArt.Get("skull"), _enemies[i], Align.LowerRight, 4, -4, EnemySize * 0.5f, EnemySize * 0.5f);
        }
        _star = Sign("star", "gold", battle, 30).SceneObject;
        _score = Text("", "caption", battle).In("gold");
        _time = Text("", "caption", this);
    }
}
