/*
 * Builds the guild war page once and refills it from the shared state of the war. Create makes the
 * widgets and hides nothing, and Fill then decides which blocks show: ShowWar fills them for a
 * guild member in a war, and ShowInfoMessage explains the wait in the other cases. The log lines
 * come from a widget list that Fill only adds to, so its owner has to take the old ones back
 * before each call. A flag shared by Fill and the handler of the auto opt-in switch keeps changes
 * made by code apart from taps. The pooled widget at the end draws one line of the log.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What the player can do in the present phase of a war, and what the others did last. Without a war it tells when there is one.</summary>
public sealed class GuildWarsMainView : Behaviour
{
    /// <summary>
    /// Opacity of the auto opt-in row while its requirements are not met. The row only looks
    /// disabled, and its switch still takes taps.
    /// </summary>
    private const float Faint = 0.5f;

    private MenuSystems _menus = null!;
    private SceneObject _war = null!, _message = null!, _autoOptIn = null!, _log = null!, _findGuild = null!;
    private Button _battlefield = null!;
    private TextLabel _lastWar = null!, _battlefieldText = null!, _header = null!, _description = null!;
    private Image _edit = null!;
    private Countdown _wait = null!, _enlistWhen = null!;
    private GuildWarsAttemptsWidget _attempts = null!;
    private GuildWarsEnlistmentBannerWidget _enlistmentBanner = null!;
    private Toggle _optIn = null!;
    private WidgetList<GuildWarsMainViewActivityEntryWidget> _entries = null!;
    private CanvasGroup _optInFade = null!;
    /// <summary>
    /// True while code sets the switch itself. HandleOnAutoOptInClicked returns at once then, so
    /// that filling the page does not change the player's choice.
    /// </summary>
    private bool _isFilling;

    private IViewCommandExecutor Commands => _menus.viewCommandExecutor;
    private UserProgression Player => _menus.Player;

    /// <param name="owner">Gives all widgets back before <see cref="Fill"/>.</param>
    public static GuildWarsMainView Create(EngineObject parent, IWidgetOwner owner, MenuSystems menus)
    {
        var all = Stack(parent, 18);
        var it = all.SceneObject.Add<GuildWarsMainView>();
        // Has to be set before Commands or Player is used, as both read through it. The button
        // callbacks below reach it only when they are tapped.
        it._menus = menus;

        var message = Stack(all, 12, "line");
        (message.Padding, it._message) = (new(30, 30, 40, 40), message.SceneObject);
        var place = Shape.New<RectTransform>("Picture", "", message).Size(0, 190);
        Light("gold/40", place, Align.MiddleCenter, 0, 0, 420, 420);
        Thing("blade", "rare", place, Align.MiddleCenter, 0, 0, 190);
        it._header = Text("", "title.center", message);
        it._description = Text("", "body.center", message).In("muted+30");
        it._wait = Countdown.On(Text("", "body.center", message).In("gold"));
        it._lastWar = Text("", "body.center", message);
        it._findGuild = Act("UI/GuildBoss_FindGuild", "button.primary", message, () => it.Commands.ToGuildTab(true, GuildScreenTabType.Chat), "search").Main().SceneObject;

        // The banner gets a function and not a state, so it reads the shared state at the time it
        // asks and not the one from when the page was built.
        it._enlistmentBanner = GuildWarsEnlistmentBannerWidget.Create(all, () => menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State, isLarge: true);
        // Sits among the banner's own words, so it can only be seen together with the banner.
        // ShowWhenToEnlist turns it on and off.
        it._enlistWhen = Countdown.On(Text("", "body", it._enlistmentBanner.Words));

        var war = Row(all, 12);
        it._war = war.SceneObject;
        it._battlefield = Act("UI/GuildWars_Battlefield_Status_NotParticipating", "button.info", war, it.HandleOnBattlefieldStatusClicked);
        it._battlefield.NameAtRest("UI/GuildWars_Battlefield_Title", "UI/GuildWars_Battlefield_Text").SceneObject.Name = "Battlefield";
        // The button's own label, inactive ones included. ShowWar writes the chosen battlefield
        // level over the text that the button was made with.
        it._battlefieldText = it._battlefield.GetInChildren<TextLabel>(inactive: true)[0];
        it._edit = Sign("edit", "text", it._battlefield, 40);
        ImprovementWidget.SetUp(it._battlefield, menus.Player.ImprovementCalculator.GetForGuildWarsBattleFieldSelectionButton, showNumber: false);
        it._attempts = GuildWarsAttemptsWidget.Create(war);
        // An empty element that takes the free width, which pushes the war status button away from
        // the battlefield and the attempts.
        Shape.New<RectTransform>("Between", "", war).Size(0, 10).Grow();
        Act("UI/GuildWars_WarStatus", "button", war, () => it.Commands.ShowGuildWarsWarStatusPopup(), "people");

        var optIn = Row(all, 12, "line");
        (optIn.Padding, it._autoOptIn) = (new(22, 22, 8, 8), optIn.SceneObject);
        it._optIn = Switch("UI/GuildWars_AutoOptIn", optIn, false, it.HandleOnAutoOptInClicked);
        it._optInFade = optIn.SceneObject.Add<CanvasGroup>();

        var log = Stack(all, 8);
        it._log = log.SceneObject;
        Text("UI/GuildWars_LatestActivity", "heading", log);
        // The list has a stack of its own below the heading, so that taking back the entries
        // leaves the heading in place.
        it._entries = new(owner, Stack(log, 8));
        return it;
    }

    /// <summary>
    /// A war counts only if the player is also in a guild: with a state at hand but no guild, the
    /// page shows the message as if there were no war. The status is used for the war part and the
    /// breadcrumbs, while the message goes by the schedule.
    /// </summary>
    public void Fill(IGuildWarsSharedState? war, GuildWarsStatus status)
    {
        // Comes before the widgets are touched, so the trace is there even if a later step throws.
        AddBreadcrumbs(war, status);
        _isFilling = true;
        var (seasons, isInGuild) = (Player.GuildWarProgression, Player.guildProgression.IsInGuild());
        var isInWar = war != null && isInGuild;
        _message.SetActive(!isInWar);
        _findGuild.SetActive(!isInGuild);
        // Between wars there are the members to look at, and what happened in the last one.
        _war.SetActive(isInGuild);
        // The row around it stays for a guild between wars, so that the war status button can
        // still be reached. Only the battlefield button goes.
        _battlefield.SceneObject.SetActive(isInWar);
        // Off unless ShowWar turns it on. ShowInfoMessage does not touch it, so without this line
        // the attempts of an ended war would stay on the page.
        _attempts.SceneObject.SetActive(false);
        // A missing list and an empty one both hide the log, heading included.
        _log.SetActive(isInWar && war!.GetLatestActivityLogs() is { Count: > 0 });
        if (isInWar) ShowWar(war!, status);
        else ShowInfoMessage();
        // This label lies inside the message block, so the last result can be seen only while the
        // player is not in a war, even though it is filled either way.
        var last = seasons.GetLastWar();
        _lastWar.SceneObject.SetActive(last != null);
        if (last != null)
            _lastWar.Say(
                last.win ? "UI/GuildWars_LastWar_Won" : "UI/GuildWars_LastWar_Lost", ("GUILD", PlayerText.Of(last.opponentGuildName)), ("OWN", Numbers.Write(last.score)),
                ("ENEMY", Numbers.Write(last.opponentScore)));

        _enlistmentBanner.Show(GuildWarsCommandHelper.CreateEnlistmentData(war));
        ShowWhenToEnlist(GuildWarsCommandHelper.OnlyWatches(war));
        // Null without a war, and also for a state that has no phase progression. Both hide the
        // auto opt-in row and leave its switch off.
        var phase = war as IGuildWarPhaseProgression;
        // The comparison with true turns the null of a missing phase into a no. In the last war
        // phase of a season the row is hidden even for enlisted players.
        _autoOptIn.SetActive(phase?.IsEnlisted() == true && !seasons.IsLastPhaseOfSeason(GuildWarsStatus.War));
        var canOptIn = phase?.FulfilsAutoOptInRequirements() == true;
        // The phase is read only if canOptIn holds, which a null phase cannot fulfil. A stored
        // opt-in whose requirements are no longer met shows as off.
        _optIn.On = canOptIn && phase!.IsAutoOptedIn();
        // A tap tells what is missing.
        _optInFade.Alpha = canOptIn ? 1 : Faint;
        _isFilling = false;
    }

    /// <summary>What the page shows hangs on the schedule, and no other trace tells what that was.</summary>
    private void AddBreadcrumbs(IGuildWarsSharedState? war, GuildWarsStatus status)
    {
        var (seasons, now) = (Player.GuildWarProgression, Player.TimeSource.GetServerTimeUtcAsDateTime());
        var passed = seasons.GetSeasonTimePassed();
        // Only the out values are wanted here, so the answers of the three calls are dropped.
        // ShowInfoMessage asks the same questions and goes by the answers.
        seasons.IsWaitingForPreparationPhase(out var untilPreparation);
        seasons.IsWaitingForWarPhase(out var untilWar);
        seasons.IsWaitingForEndOfSeason(out var untilEnd);
        Add("serverTime: {0} {1}", now, now.ToMillisSince1970Long());
        Add("isInGuild: {0}", Player.guildProgression.IsInGuild());
        Add("phaseState: {0}, phaseTimeLeft: {1}", status, Write(war?.GetTimeLeft()));
        Add("currentSeason: {0}", JsonConvert.SerializeObject(seasons.GetCurrentSeasonConfig()));
        Add("currentSeasonTimePassed: {0}", passed);
        Add("schedule: {0}", JsonConvert.SerializeObject(seasons.GetSchedule()));
        Add("notPartOfRunningPreparationPhase: {0}, notPartOfRunningWarPhase: {1}", Misses(GuildWarsStatus.Preparation), Misses(GuildWarsStatus.War));
        // A passed time of exactly zero counts as no running season, as it does in
        // ShowInfoMessage.
        Add("hasRunningSeason: {0}, timeTilNextSeasonStart: {1}", passed > TimeSpan.Zero, Write(seasons.GetTimeTilNextSeasonStart()));
        Add("timeTilPreparation: {0}, timeTillWar: {1}, timeTilEndOfSeason: {2}", Write(untilPreparation), Write(untilWar), Write(untilEnd));

        // True if the schedule says that the phase is running while there is no war state, so the
        // guild is left out of it.
        bool Misses(GuildWarsStatus phase) => war == null && seasons.HasStatusAccordingToSchedule(phase);
        // Only the outer string is interpolated. Placeholders such as {0} inside the format
        // survive it and are left for the logger to fill with the values.
        static void Add(string format, params object?[] values) => KalnViewLogger.AddBreadcrumb($"Show GuildWarsMainView, {format}", values);
        static string Write(TimeSpan? time) => time?.ToString() ?? "null";
    }

    /// <summary>
    /// The countdown is started only if it shows. Otherwise its object is just switched off,
    /// whatever it counted before.
    /// </summary>
    private void ShowWhenToEnlist(bool isTooLate)
    {
        _enlistWhen.SceneObject.SetActive(isTooLate);
        if (isTooLate) GuildWarsCommandHelper.ShowWhenToEnlist(_enlistWhen, Player, HudTexts.Get(KalnLocalization.GuildWars.WelcomePopup_NotEligable_Condition3_Tooltip) + " ");
    }

    /// <summary>
    /// Fill calls this only with a war and a guild. It adds entries without removing old ones.
    /// </summary>
    private void ShowWar(IGuildWarsSharedState war, GuildWarsStatus status)
    {
        var level = war.GetBattlefieldLevel();
        KalnLocalization.GuildWars.BattlefieldStatus(_battlefieldText.Get<Localize>()!, level);
        _edit.SceneObject.SetActive(status == GuildWarsStatus.Preparation);
        // Draws the eye to the button only while a battlefield has still to be chosen: level 0 in
        // preparation gives 0.03, level 3 gives 0. The 0 is passed on each other fill too, so the
        // motion ends once a level is picked.
        _battlefield.Breathe(status == GuildWarsStatus.Preparation && level == 0 ? 0.03f : 0);
        // Attempts and banner take turns: the attempts show only in the war phase and only if the
        // same enlistment data leaves the banner hidden.
        _attempts.SceneObject.SetActive(status == GuildWarsStatus.War && GuildWarsCommandHelper.CreateEnlistmentData(war) == GuildWarsEnlistmentBannerWidget.State.Hidden);
        _attempts.Show(GuildWarsCommandHelper.CreateAttemptsData(war));

        // Members of both sides in one list, because an entry may name players of either. A side
        // without data adds nothing, and its names are then not found.
        var members = new[] { FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy }.SelectMany(side => war.GetTeamData(side)?.guildWarGuildData?.members ?? []).ToList();
        // The time is taken once, so that the ages of all entries are measured from the same
        // moment.
        var (own, me, now) = (war.GetTeamIndex(FrontLineAffiliation.Friendly), Player.guildProgression.GetMyGuildMember()?.UserId, Player.TimeSource.GetServerTimeUtcAsDateTime());
        // Newest first. A null log gives no entries.
        foreach (var entry in (war.GetLatestActivityLogs() ?? []).OrderByDescending(it => it.createdOn))
        {
            var isFriendly = entry.teamIndex == own;
            // An entry without a message is left out. An id that is in neither guild gives a null
            // name, and the message has to cope with that.
            if (KalnLocalization.GuildWars.ActivityMessage(entry, id => members.Find(member => member.userId == id)?.displayName, isFriendly, isLong: false) is not { } message) continue;
            // A move belongs to the player who was moved, not to the one who ordered it. If a
            // leader moves somebody else, the leader does not see the line as their own. Other
            // entries go by the acting user.
            var isOwn = (entry as PlayerMovedGuildWarActivityLogEntryDto)?.movedUserId == me || entry is not PlayerMovedGuildWarActivityLogEntryDto && entry.userId == me;
            // The side is asked first: a zone destroyed by the enemy is "enemy", one destroyed by
            // the own guild is "green", and any other friendly entry is "own".
            _entries.Add().Show(
                message, now - entry.GetCreatedOnDateTime(), !isFriendly ? "enemy" : entry is ZoneDestroyedGuildWarActivityLogEntryDto or WipeoutGuildWarActivityLogEntryDto ? "green" : "own", isOwn,
                () => Commands.ShowGuildWarsWarStatusPopup(showActivityTab: true));
        }
    }

    /// <summary>What the guild waits for. The first that holds is the nearest.</summary>
    private void ShowInfoMessage()
    {
        // The guild checks come before the schedule, because no phase helps a player who cannot
        // take part. Each branch sets header, description and countdown, as the widgets still hold
        // what the last fill left.
        var seasons = Player.GuildWarProgression;
        if (!Player.guildProgression.IsInGuild())
        {
            Say("NotInGuild", null);
            return;
        }
        var least = seasons.GetGuildWarEligibilityConfig().minGuildLevel;
        // If the guild's state is null, the comparison with null is false and the schedule decides
        // below.
        if (Player.guildProgression.GetCurrentGuildState()?.Level.GetValue() < least)
        {
            // It would wait for the next war in vain.
            _header.Say(KalnLocalization.GuildWars.GameModeButton_ReachGuildLevel, least);
            _description.SceneObject.SetActive(false);
            _wait.Hide();
            return;
        }
        // A phase that runs now goes before the waits. Here the guild has missed it, so Say gets
        // no wait and counts down to the next preparation instead.
        if (seasons.HasStatusAccordingToSchedule(GuildWarsStatus.War)) Say("NotPartOfRunningWarPhase", null);
        else if (seasons.HasStatusAccordingToSchedule(GuildWarsStatus.Preparation)) Say("NotPartOfRunningPreparationPhase", null);
        else if (seasons.IsWaitingForEndOfSeason(out var wait)) Say("WaitingSeasonEnd", wait, KalnLocalization.GuildWars.MainView_PhaseChange_WaitingForSeasonEnd);
        else if (seasons.IsWaitingForWarPhase(out wait)) Say("WaitingForWar", wait, KalnLocalization.GuildWars.MainView_PhaseChange_WaitingForWar);
        else if (seasons.IsWaitingForPreparationPhase(out wait)) Say("WaitingForPrep", wait, KalnLocalization.GuildWars.MainView_PhaseChange_WaitingForPreparation);
        else if (seasons.GetSeasonTimePassed() <= TimeSpan.Zero && seasons.GetTimeTilNextSeasonStart() is { } next)
            Say("InbetweenSeasons", next, KalnLocalization.GuildWars.MainView_PhaseChange_InbetweenSeasons);
        else if (seasons.GetSchedule().Count == 0)
        {
            // Nothing is on its way that the player could wait for.
            _header.Say("UI/GuildWars_InbetweenSeasons_Header");
            _description.Say("UI/GuildWars_WarStatus_NoWar");
            _description.SceneObject.SetActive(true);
            _wait.Hide();
        }
        else
        {
            // The schedule has entries, but none of the cases above holds. The page shows words of
            // loading until a later fill knows more.
            _header.Say("UI/QuestScreen_Loading");
            WaitingWords.Show(_description, "UI/GuildScreen_Loading_Message_Text");
            _description.SceneObject.SetActive(true);
            _wait.Hide();
        }

        // The name picks the texts: "NotInGuild" gives "UI/GuildWars_NotInGuild_Header" and its
        // "_Disclaimer". With a wait the countdown takes the place of the description; without one
        // both show.
        void Say(string name, TimeSpan? wait, Action<Localize, string>? until = null)
        {
            _header.Say($"UI/GuildWars_{name}_Header");
            _description.SceneObject.SetActive(wait == null);
            if (wait == null) _description.Say($"UI/GuildWars_{name}_Disclaimer");
            // Whoever has missed this one wants to know when the next begins.
            until ??= KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForPreparation;
            // A wait is a length of time, so it is added to the server's time to get an end: two
            // hours at 10:00 count down to 12:00. The countdown runs on the same time source, so a
            // wrong device clock does not shift it.
            _wait.Show(wait is { } left ? Player.TimeSource.GetServerTimeUtcAsDateTime() + left : GuildWarsCommandHelper.GetNextPreparation(Player), Player.TimeSource,
                (label, first, second) => until(label, TimeStringUtil.OneLineFormat(first, second)));
        }
    }

    /// <summary>
    /// Refresh is handed over as a callback, not called here.
    /// </summary>
    private void HandleOnBattlefieldStatusClicked() => Commands.ShowGuildWarsBattlefieldSelectionPopup(_menus.Refresh);

    private void HandleOnAutoOptInClicked(bool isOn)
    {
        // The state is fetched anew, as the war may have changed since the last fill. Without a
        // phase progression the tap has no effect on the opt-in.
        if (_isFilling || Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State is not IGuildWarPhaseProgression war) return;
        if (war.FulfilsAutoOptInRequirements())
        {
            war.SetAutoOptedIn(isOn);
            return;
        }
        // The flyout needs the number of attempts and is left out if there is none. The switch
        // goes back to off in both cases. The tuple below assigns from left to right, so the flag
        // is up while the switch changes and down again after it.
        if (war.GetAttemptsUsedToAutoOptIn() is { } attempts)
            _menus.FlyoutManager.ShowGenericMessage(label => label.Show("UI/GuildWars_AutoOptIn_Requirements_Flyout", ("ATTEMPTS_AMOUNT", attempts)), _autoOptIn);
        (_isFilling, _optIn.On, _isFilling) = (true, false, false);
    }
}

/// <summary>Something that happened in the war, in a line. Its edge tells of which side it is, its ground whether the player did it.</summary>
public sealed class GuildWarsMainViewActivityEntryWidget : PoolableWidget
{
    private Image _edge = null!;
    private TextLabel _message = null!, _time = null!;
    /// <summary>
    /// Kept in a field because the tap is hooked up once in Build, while a pooled widget is shown
    /// again for other entries.
    /// </summary>
    private Action? _onTapped;

    /// <summary>
    /// Sets all that differs between entries, since a reused widget still carries the look of the
    /// last one. The age is written once and does not go on counting.
    /// </summary>
    public void Show(Action<Localize> message, TimeSpan age, string color, bool isOwn, Action onTapped)
    {
        _onTapped = onTapped;
        this.Style(isOwn ? "line.own" : "line");
        _edge.Color = Theme.Color(color);
        _message.Say(() => HudTexts.Get(message));
        _time.Text = KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(age);
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(14, 22, 14, 14);
        // A thin bar of 8 by 44. The aspect is not kept, so that the sprite can fill that shape,
        // and the bar takes no taps of its own.
        _edge = Shape.New<Image>("Edge", "", this).Size(8, 44);
        (_edge.Sprite, _edge.KeepAspect, _edge.RaycastTarget) = (Sprite.White, false, false);
        _message = Text("", "body", this).Grow();
        _time = Text("", "caption", this);
        // Reads the field at the time of the tap, so it runs the callback of the latest Show.
        this.Tap(() => _onTapped?.Invoke());
    }
}
