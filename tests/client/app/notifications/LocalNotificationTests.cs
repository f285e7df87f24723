/*
 * Checks when reminders are planned, replaced, cancelled and reported as seen. Phone plays the
 * part of the device and keeps in Waiting what is still to appear. One test changes energy, gifts,
 * language and settings under a LocalNotificationManager and looks at Waiting after each change,
 * so its steps build on one another. Another moves the clock by hand and makes new tracking
 * managers on the same folder, as a restart would.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LocalNotificationTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// From 23:00 until before 08:00 a time moves to the next 08:00 plus the span handed in, here
    /// 15 minutes: 23:00 becomes 08:15 of the following day, 00:10 becomes 08:15 of the same day.
    /// The edges 22:59 and 08:00 stay as they are.
    /// </summary>
    [Theory]
    [InlineData("2026-03-01 23:00", "2026-03-02 08:15"), InlineData("2026-03-01 00:10", "2026-03-01 08:15"), InlineData("2026-03-01 07:59", "2026-03-01 08:15")]
    [InlineData("2026-03-01 08:00", "2026-03-01 08:00"), InlineData("2026-03-01 22:59", "2026-03-01 22:59")]
    public void NobodyIsWokenAtNight(string asked, string expected) => Assert.Equal(DateTime.Parse(expected), NotificationUtil.NiceTime(DateTime.Parse(asked), TimeSpan.FromMinutes(15)));

    private sealed class Phone : ILocalNotificationIntegrationAndroid
    {
        /// <summary>
        /// The key is the number made from the id, so sending an id again replaces what waits under
        /// it.
        /// </summary>
        public readonly Dictionary<int, (TimeSpan Delay, string Message)> Waiting = [];
        public bool HasChannel;
        public int Cleared;
        public void CreateChannel() => HasChannel = true;
        public void SendNotification(int id, TimeSpan delay, string message) => Waiting[id] = (delay, message);
        public void CancelNotification(int id) => Waiting.Remove(id);
        /// <summary>
        /// Counts the calls and leaves Waiting alone, so clearing what was shown can be told from
        /// cancelling what is to come.
        /// </summary>
        public void ClearNotifications() => Cleared++;
        public bool Has(string id) => Waiting.ContainsKey(NotificationUtil.GetNumber(id));
    }

    [Fact]
    public void PlayersAreRemindedOfWhatIsReadyAsLongAsTheyWantIt()
    {
        var menus = new KalnHomePage().Begin("Rich");
        var (player, phone) = (menus.Player, new Phone());
        var tracking = Placeholder.Of<ITracking>();
        Settings settings = new();
        var folder = $"reminders-{Guid.NewGuid()}";
        LocalNotificationManager reminders = new(phone, player, settings, folder, player.TimeSource, new(tracking));
        reminders.TryRegisterForNotifications(ignoreChecks: false);
        Assert.True(phone.HasChannel && phone.Has("reactivation_1") && phone.Has("reactivation_2") && phone.Has("daily_login_bonus"));
        // The event of the new hero runs, so only its end is still to come.
        Assert.Equal((false, true, true), (phone.Has("hero_release_event_start"), phone.Has("hero_release_event_end"), phone.Has("hero_release_event_week_end")));
        Assert.All(phone.Waiting.Values, it => Assert.True(it.Delay > TimeSpan.Zero && it.Message != ""));

        var energy = player.staminaProgression;
        Assert.False(phone.Has("energy_full"));
        // Whoever has much left has no need to come back for more.
        energy.Spend(1);
        Assert.False(phone.Has("energy_full"));
        energy.Spend(energy.GetCurrentAmount());
        // With everything spent there is something to wait for; adding the maximum below takes the
        // reminder back.
        Assert.True(phone.Has("energy_full"));
        energy.Add(energy.GetMaxAmount());
        Assert.False(phone.Has("energy_full"));

        // The gift of today is taken, and there is one tomorrow.
        phone.Waiting.Remove(NotificationUtil.GetNumber("daily_login_bonus"));
        Assert.NotNull(player.questProgression.ClaimDailyLoginBonus(out _));
        // The reminder was removed by hand above, so it can be back only because the claim has
        // planned a new one.
        Assert.True(phone.Has("daily_login_bonus"));

        // Whoever comes back has read what has come, and what is still to come is in the language that the game speaks by then.
        phone.Waiting.Clear();
        phone.Cleared = 0;
        reminders.OnLanguageChanged("en", "de");
        // Waiting was emptied, so finding reactivation_1 proves that the reminders were sent
        // again. Cleared at 0 proves that a change of language does not clear what is already
        // shown.
        Assert.Equal((0, true), (phone.Cleared, phone.Has("reactivation_1")));
        reminders.OnApplicationPause(isPaused: true);
        reminders.OnApplicationPause(isPaused: false);
        Assert.Equal(1, phone.Cleared);

        settings.SetRegisteredForNotifications(false);
        reminders.Update();
        Assert.Empty(phone.Waiting);
        // A no is a no.
        reminders.TryRegisterForNotifications(ignoreChecks: false);
        Assert.Empty(phone.Waiting);
    }

    /// <summary>Only what came while the player was away has been seen, and is told once.</summary>
    [Fact]
    public void WhatCameDueMeanwhileIsToldAtTheNextStart()
    {
        var (time, phone, tracking, folder) = (new Hours(), new Phone(), new Seen(), $"reminders-{Guid.NewGuid()}");
        LocalNotificationSystem system = new(phone, time.Source);
        _ = new LocalNotificationTrackingManager(system, folder, time.Source, new(tracking.Proxy));
        system.RescheduleNotification("soon", "Soon", time.Source.CurrentClientTimeUtc().AddHours(30), default);
        system.RescheduleNotification("later", "Later", time.Source.CurrentClientTimeUtc().AddHours(90), default);
        system.RescheduleNotification("soon", "{[UNIT]} waits", time.Source.CurrentClientTimeUtc().AddHours(80), default);
        system.RescheduleNotification("past", "Past", time.Source.CurrentClientTimeUtc().AddHours(-30), default);
        // Four calls leave two entries: the text with an unfilled placeholder is not taken, so the
        // earlier Soon stays, and a time already past is not sent.
        Assert.Equal((2, "Soon"), (phone.Waiting.Count, phone.Waiting[NotificationUtil.GetNumber("soon")].Message));
        time.Passed = 40;
        // At hour 40 the reminder for hour 30 is due and the one for hour 90 is not. The first new
        // manager reports it; the second, on the same folder, must find it already told.
        _ = new LocalNotificationTrackingManager(new(phone, time.Source), folder, time.Source, new(tracking.Proxy));
        _ = new LocalNotificationTrackingManager(new(phone, time.Source), folder, time.Source, new(tracking.Proxy));
        Assert.Equal(["soon"], tracking.Ids);
    }

    private sealed class Hours
    {
        public double Passed;
        /// <summary>
        /// The lambda reads Passed at each call, so changing it moves the time for all who already
        /// hold this source.
        /// </summary>
        public ITimeSource Source =>
            field ??= Answers.Create<ITimeSource>((operation, _) => operation == nameof(ITimeSource.CurrentClientTimeUtc) ? new DateTime(2026, 12, 24, 11, 0, 0, DateTimeKind.Utc).AddHours(Passed) : null);
    }

    private sealed class Seen
    {
        public readonly List<string?> Ids = [];
        public ITracking Proxy => field ??= Answers.Create<ITracking>((operation, arguments) =>
        {
            if (operation == nameof(ITracking.OnLocalNotificationShown)) Ids.Add((string?)arguments[0]);
            return null;
        });
    }
}
