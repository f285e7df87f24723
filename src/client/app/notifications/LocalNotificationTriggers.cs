/*
 * Plans and cancels the reminders of one table, in which each entry has a function for its time
 * and one for its text. OnStart goes through the whole table, while the listener callbacks redo
 * just the entries that their event can change. Both ways end in Schedule(Trigger), which computes
 * time and text anew. The constructor registers listeners but plans nothing, so OnStart has to
 * follow it, and has to run again when the setting, the language or the visible hero event
 * changes.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Determines the reminders for players who are away, and their times.</summary>
public sealed class LocalNotificationTriggers : IStaminaChangedListener, IGuildStateChangedListener, IGuildBossStateChangedListener, IDailyLoginBonusClaimedListener, IMerchantRefreshStateListener
{
    /// <summary>
    /// A share of the maximum. The comparison is strict, so exactly a quarter is not low.
    /// </summary>
    private const float OutOfEnergyCutOff = 0.25f;
    /// <summary>
    /// The callbacks look up entries by these IDs. The system's number for a notification is a hash
    /// of its ID and outlives the run, so a renamed ID could no longer replace or cancel a reminder
    /// planned before.
    /// </summary>
    private const string Energy = "energy_full", LoginBonus = "daily_login_bonus", Merchant = "merchant_reload", BossEnds = "guild_boss_season_ending", BossStarts = "guild_boss_season_started",
        Tokens = "linear_hero_event_token";

    private static readonly TimeSpan _beforeEnd = TimeSpan.FromHours(1), _beforeEndOfPass = TimeSpan.FromDays(1);

    /// <param name="GetTime">Returns the time; null if there is no reminder.</param>
    /// <param name="IsKept">Whether a planned reminder stays even if there is no reason for it any more, because events end without the client.</param>
    private sealed record Trigger(string Id, Func<DateTime?> GetTime, Func<string> GetText, TimeSpan NiceTimeOffset = default, bool IsKept = false);

    private readonly ILocalNotificationScheduler _scheduler;
    private readonly IPlayerFeatures _player;
    private readonly ITimeSource _time;
    /// <summary>
    /// Asked at each planning, so a changed setting has no effect on waiting reminders until
    /// Schedule runs again.
    /// </summary>
    private readonly Func<bool> _isWanted;
    private readonly string _merchantId;
    private readonly List<Trigger> _triggers;
    /// <summary>
    /// Remembered so that the listener can be removed from the same object when the next event
    /// brings another.
    /// </summary>
    private IAbstractStaminaProgression? _eventTokens;

    /// <param name="isWanted">Returns whether the player wants reminders.</param>
    public LocalNotificationTriggers(ILocalNotificationScheduler scheduler, IPlayerFeatures player, ITimeSource time, Func<bool> isWanted)
    {
        (_scheduler, _player, _time, _isWanted) = (scheduler, player, time, isWanted);
        _merchantId = player.productsProgression.GetMerchantIdFromDisplayLocation("merchant");
        var (unlocks, quests, boss) = (player.FeatureUnlocker, player.questProgression, player.guildBossProgression);
        var (hero, release, legend, season) = (player.LinearHeroEventProgression, player.HeroReleaseEventProgression, player.LegendaryEventProgression, player.SeasonalEventProgression);
        // GetText runs only after GetTime has returned a time. The hero texts can therefore use
        // GetHeroId with "!", because their time functions return null without a hero. Entries for
        // events, weeks and passes are kept; the others are cancelled when their time is null.
        _triggers =
        [
            new(Energy, () => IsLowOnEnergy() ? player.staminaProgression.GetNextFullStaminaTime() : null, Say("stamina_full"), TimeSpan.FromMinutes(15)),
            new("reactivation_1", () => Now.AddDays(2), Say("reactivation_first")),
            new("reactivation_2", () => Now.AddDays(7), Say("reactivation_second")),
            new(LoginBonus, () => unlocks.HasUnlockedQuests() ? quests.GetDateForNextDailyLoginBonusDay()?.ToDateTime() : null, Say("login_bonus_ready")),
            new(Merchant, () => unlocks.HasUnlockedMerchant(_merchantId) ? player.productsProgression.GetReplacementTimeForMerchant(_merchantId)?.ToDateTime() : null, Say("new_merchant_deals")),
            new(BossEnds, GetTimeOfBossEnding, Say("guild_boss_season_ending_soon")),
            new(BossStarts, () => player.guildProgression.IsInGuild() ? boss.GetTimestampOfNextSeasonStart()?.ToDateTime() : null, Say("guild_boss_season_started")),
            .. ForEvent(
                "linear_hero_event", unlocks.HasUnlockedLinearHeroEvent, () => hero.GetHeroId() != null && hero.GetVisibleLiveEvent(out var it, out _) ? it : null,
                () => KalnLocalization.Notifications.LinearHeroEventStart(hero.GetHeroId()!), () => KalnLocalization.Notifications.LinearHeroEventEnd(hero.GetHeroId()!)),
            new(Tokens, GetTimeOfFullTokens, () => KalnLocalization.Notifications.LinearHeroEventTokensFull(hero.GetHeroId()!)),
            .. ForEvent(
                "hero_release_event", unlocks.HasUnlockedHeroReleaseEvent, () => release.GetVisibleLiveEvent(out var it, out _) ? it : null,
                () => KalnLocalization.Notifications.HeroReleaseEventStart(release.GetVisibleLiveEventComponent(out var it) ? it.unlockableHero.heroId : "", release.GetFactionId() ?? ""),
                () => KalnLocalization.Notifications.HeroReleaseEventEnd(release.GetFactionId() ?? "")),
            new(
                "hero_release_event_week_end", () => unlocks.HasUnlockedHeroReleaseEvent() ? GetNextEndOfWeek()?.Time : null,
                () => KalnLocalization.Notifications.HeroReleaseEventWeekEnd(GetNextEndOfWeek()!.Value.Week, release.GetFactionId() ?? ""), IsKept: true),
            .. ForEvent(
                "legendary_event", unlocks.HasUnlockedLegendaryEvent, () => legend.GetVisibleLiveEvent(out var it, out _) ? it : null,
                () => KalnLocalization.Notifications.LegendaryEventStart(legend.GetVisibleLiveEventComponent(out var it) ? it.unlockableHero.heroId : "", legend.GetFactionId() ?? ""),
                () => KalnLocalization.Notifications.LegendaryEventEnd(legend.GetFactionId() ?? "")),
            .. ForEvent(
                "seasonal_event", unlocks.HasUnlockedSeasonalEvent, () => season.GetVisibleLiveEvent(out var it, out _) ? it : null, () => KalnLocalization.Notifications.SeasonalEventStart() ?? "", () => KalnLocalization.Notifications.SeasonalEventEnd() ?? ""),
            new("battle_pass_event_start", () => GetPasses().Select(it => it.activeTimeSlot.start).LastOrDefault(start => start > ServerNow), KalnLocalization.Notifications.BattlePassEventStarted, IsKept: true),
            new(
                "battle_pass_event_end", () => GetPasses().Where(it => it.activeTimeSlot.HasStarted(ServerNow)).Select(it => it.GetEndTime() - _beforeEndOfPass).LastOrDefault(end => end > ServerNow),
                KalnLocalization.Notifications.BattlePassEventEndingSoon, IsKept: true),
        ];
        // The listeners are added after the table is built, because a callback goes through
        // _triggers.
        player.staminaProgression.RegisterChangedListener(this);
        boss.BattleTokens?.RegisterChangedListener(this);
        quests.RegisterClaimedDailyLoginBonusListener(this);
        player.productsProgression.AddMerchantStateChangesListener(this);
        player.guildProgression.AddGuildStateChangeListener(this);
        boss.AddGuildBossStateChangeListener(this);
    }

    private DateTime Now => _time.CurrentClientTimeUtc();
    /// <summary>
    /// Passes and the boss season are compared with the server's time, the other events with Now.
    /// </summary>
    private DateTime ServerNow => _time.GetServerTimeUtcAsDateTime();

    /// <summary>Plans all reminders again.</summary>
    public void OnStart()
    {
        // Each event has its own tokens.
        _eventTokens?.UnregisterChangedListener(this);
        _eventTokens = _player.LinearHeroEventProgression.IsLiveEventVisible() ? _player.LinearHeroEventProgression.GetBattleTokenProgression() : null;
        _eventTokens?.RegisterChangedListener(this);
        // If the player wants no reminders, this cancels the whole table, kept entries included.
        foreach (var trigger in _triggers) Schedule(trigger);
    }

    /// <summary>The reminder to return to the game is always available.</summary>
    public bool IsAvailable() => true;

    /// <summary>
    /// Energy, boss tokens and event tokens share this callback, which doesn't say which of them
    /// changed, so the reminders of all three are redone.
    /// </summary>
    public void HandleOnStaminaChanged() => Schedule(Energy, BossEnds, Tokens);
    public void HandleOnDailyLoginBonusClaimed() => Schedule(LoginBonus);
    /// <summary>
    /// Being kicked out needs no case of its own: both time functions ask IsInGuild again and
    /// return null, which cancels the reminders.
    /// </summary>
    public void HandleOnGuildStateChanged(bool gotKickedOut) => Schedule(BossEnds, BossStarts);
    public void HandleOnGuildBossStateChanged() => Schedule(BossEnds, BossStarts);
    /// <summary>
    /// The two boss times depend on the guild, the season and the tokens, not on health or
    /// encounters, so there is nothing to plan again.
    /// </summary>
    public void HandleOnGuildBossHealthUpdated() { }
    public void HandleOnEncountersChanged() { }
    public void HandleOnGuildBossEncounterStarted() { }
    public void HandleOnGuildBossEncounterCompleted() { }
    public void HandleOnGuildBossEncounterKilled() { }

    public void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state)
    {
        if (merchantId == _merchantId) Schedule(Merchant);
    }

    private void Schedule(params ReadOnlySpan<string> ids)
    {
        foreach (var trigger in _triggers)
            if (ids.Contains(trigger.Id)) Schedule(trigger);
    }

    private void Schedule(Trigger trigger)
    {
        // With reminders switched off, GetTime isn't called and the entry is cancelled. Otherwise
        // null cancels an ordinary entry but leaves a kept one alone: once an event has begun, its
        // "_start" reminder is neither planned nor cancelled.
        if (_isWanted() && trigger.GetTime() is { } time) _scheduler.RescheduleNotification(trigger.Id, trigger.GetText(), time, trigger.NiceTimeOffset);
        else if (!trigger.IsKept || !_isWanted()) _scheduler.CancelScheduledNotification(trigger.Id);
    }

    /// <summary>Creates two reminders for an event: one for its beginning and one for its last hour.</summary>
    private Trigger[] ForEvent(string name, Func<bool> isUnlocked, Func<LiveEventProgressionData?> getEvent, Func<string> start, Func<string> end) =>
    [
        new($"{name}_start", () => isUnlocked() && getEvent()?.activeTimeSlot.start is { } time && time > Now ? time : null, start, IsKept: true),
        new($"{name}_end", () => isUnlocked() && getEvent()?.GetEndTime() - _beforeEnd is { } time && time > Now ? time : null, end, IsKept: true),
    ];

    /// <summary>
    /// The cast comes before the division, so 24 of 100 gives 0.24 and not a truncated 0. With a
    /// maximum of 0 the quotient is NaN or infinity, and the result is false.
    /// </summary>
    private bool IsLowOnEnergy() => (float)_player.staminaProgression.GetCurrentAmount() / _player.staminaProgression.GetMaxAmount() < OutOfEnergyCutOff;

    /// <summary>The end of the season; null if the player has no attacks left.</summary>
    private DateTime? GetTimeOfBossEnding()
    {
        var boss = _player.guildBossProgression;
        // Missing tokens give null, which differs from true, so they count as no attack left.
        if (!_player.guildProgression.IsInGuild() || boss.BattleTokens?.CanSpendDefaultAmount() != true || boss.GetSeasonEndTimestamp() is not { } end) return null;
        // An end at 12:00 with an offset of 3600 seconds gives 11:00. After that moment the result
        // is null, and the next planning cancels the entry.
        var time = end.ToDateTime().AddSeconds(-boss.GetSeasonEndingSoonNotificationOffsetInSeconds());
        return ServerNow <= time ? time : null;
    }

    private DateTime? GetTimeOfFullTokens()
    {
        var hero = _player.LinearHeroEventProgression;
        // The event must be running, not just visible, and tokens that don't regenerate have no
        // time to wait for. A failed condition gives null, which cancels the reminder.
        return _player.FeatureUnlocker.HasUnlockedLinearHeroEvent() && hero.GetHeroId() != null && hero.GetVisibleLiveEvent(out var liveEvent, out _) && liveEvent.activeTimeSlot.InSlot(Now)
            && hero.GetBattleTokenProgression() is { } tokens && tokens.IsRegenerating() ? tokens.GetNextFullStaminaTime() : null;
    }

    /// <summary>The next end of a week. The last one is the end of the event.</summary>
    private (int Week, DateTime Time)? GetNextEndOfWeek()
    {
        var release = _player.HeroReleaseEventProgression;
        if (!release.GetVisibleLiveEvent(out var liveEvent, out _) || liveEvent.activeTimeSlot.start is not { } start) return null;
        // Week 0 would give a time before the event, so the count starts at 1. The last week is
        // left out, since "hero_release_event_end" covers it. With 3 weeks in total and week 1
        // running, the result is start + 7 days - 1 hour; once that has passed, start + 14 days -
        // 1 hour, then null.
        for (var week = Math.Max(1, release.GetCurrentWeek()); week < release.GetTotalWeeks(); week++)
            if (start.AddDays(7 * week) - _beforeEnd is var time && time > Now) return (week, time);
        return null;
    }

    /// <summary>
    /// Several passes can be visible. Both pass reminders take the last fitting one in the list's
    /// order, because each has a single ID.
    /// </summary>
    private IEnumerable<LiveEventProgressionData> GetPasses() =>
        _player.FeatureUnlocker.HasUnlockedBattlePass() ? _player.LiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<BattlePassEventModuleData>() : [];

    /// <summary>
    /// Returns a function instead of the text, so that each planning looks it up again, for example
    /// after a change of language.
    /// </summary>
    private static Func<string> Say(string text) => () => HudTexts.Get($"LocalNotifications/{text}");
}
