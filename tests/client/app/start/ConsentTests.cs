/*
 * Checks who is asked, told or kept out while the game starts: the consent flow, the device
 * identifier and the suspension of an account. The private classes at the end stand in for the
 * outside world. Service keeps the callbacks it is given, so a test decides when the service is
 * ready and when its screen closes. Steps and answers are written to logs, whose joined text
 * proves the order as well as the content.
 */
using KalnMeta;

namespace KalnClient.Tests;

public class ConsentTests
{
    [Theory]
    // Asked in time, the screen opens then and holds the start up until it is closed.
    [InlineData(true, true, "ready ask screen closed done")]
    // Asked too early, nobody waits; the screen opens as soon as the service can.
    [InlineData(false, true, "ask done ready screen closed")]
    [InlineData(true, false, "ready ask done")]
    public void TheConsentServiceAsksOnceWhenItHasTo(bool isReadyFirst, bool isConsentNeeded, string expected)
    {
        List<string> log = [];
        Service service = new(log);
        Collectors told = new();
        ConsentManager manager = new(service, told);
        manager.Initialize(static () => { }, previewVersion: false);
        if (!isReadyFirst) Ask();
        log.Add("ready");
        // Both consents arrive as given. They are passed on at once only if no consent has to be
        // asked for; otherwise nothing is told until the screen closes.
        service.OnReady(new(isConsentNeeded, [new("29mJsvlaI11Q-E", true), new("1nasfC285", true)]));
        if (isReadyFirst) Ask();
        if (isConsentNeeded)
        {
            log.Add("closed");
            // The player's answers replace the earlier ones: two are refused, and the expected
            // result has ads and analytics off and sharing limited.
            service.OnDismissed([new("29mJsvlaI11Q-E", false), new("VwrRpxZya2kQ2a", false), new("1nasfC285", true), new("sfc75P78E", false)]);
        }
        Assert.Equal(expected, string.Join(" ", log));
        Assert.Equal(isConsentNeeded ? "ads False, analytics False, sharing limited True" : "ads True, analytics True", string.Join(", ", told.Log));
        log.Clear();
        // A second request finishes at once and opens no screen, even where consent was needed the
        // first time.
        Ask();
        Assert.Equal(["ask", "done"], log);

        void Ask()
        {
            log.Add("ask");
            manager.TryCollectConsent(() => log.Add("done"));
        }
    }

    [Fact]
    public void WithoutAServiceNothingIsAskedAndNobodyWaits()
    {
        var done = 0;
        ConsentManager manager = new(null);
        manager.Initialize(() => done++, false);
        manager.TryCollectConsent(() => done++);
        // Each of the two callbacks has run once, so a start that waits for them goes on without a
        // service.
        Assert.Equal((2, false), (done, manager.UseConsentManager()));
        new AppTrackingTransparencyManager().GetTrackingConsentStatus(status => done = status);
        // The status is handed over within the call and replaces the count of 2.
        Assert.Equal(-1, done);
    }

    [Fact]
    public void TheServerHearsOfADevicesIdOnce()
    {
        List<object?> told = [];
        DeviceIdentifierTracker tracker = new(Fake<IGameEventService>.New().On(nameof(IGameEventService.SetDeviceIdentifiers), arguments =>
        {
            told.Add(arguments[0]);
            return null;
        }).Object);
        foreach (var id in (string[])["a", "a", "b"]) tracker.Track(id);
        Assert.Equal(["a", "b"], told);
    }

    [Theory]
    // Lifted later: the game opens again, but not when the suspension came in this run.
    [InlineData(true, false, "in out")]
    [InlineData(false, true, "in")]
    [InlineData(false, false, "in")]
    public void WhoeverIsSuspendedCannotPlay(bool wasSuspendedBefore, bool isToldAtLogin, string expected)
    {
        List<string> log = [];
        Account account = new() { Suspended = wasSuspendedBefore };
        SuspensionDetector detector = new(() => log.Add("in"), () => log.Add("out"));
        detector.Init(account);
        detector.OnSuspensionStateUpdated();
        detector.SetSuspendedFromAppStartCall(isToldAtLogin);
        // During the two syncs the suspension comes either from the login or from the account,
        // never from both. "in" may still be logged only once.
        account.Suspended = !isToldAtLogin;
        detector.OnGameStateSynced();
        detector.OnGameStateSynced();
        account.Suspended = false;
        detector.SetSuspendedFromAppStartCall(false);
        // Now neither source reports a suspension. Only the first case, where the account was
        // suspended before Init, adds "out".
        detector.OnGameStateSynced();
        Assert.Equal(expected, string.Join(" ", log));
        // The event is static and would keep calling this detector in later tests.
        GlobalEvents.onGameStateSynced -= detector.OnGameStateSynced;
    }

    private sealed class Account : ISuspensionProgression
    {
        public bool Suspended;
        public bool IsSuspended() => Suspended;
    }

    /// <summary>
    /// It never calls onError, so a failing service is not covered here.
    /// </summary>
    private sealed class Service(List<string> log) : IConsentService
    {
        public Action<ConsentStatus> OnReady = null!;
        public Action<IReadOnlyList<Consent>> OnDismissed = null!;
        public void Start(bool previewVersion, Action<ConsentStatus> onReady, Action<string> onError) => OnReady = onReady;

        public void ShowFirstLayer(Action<IReadOnlyList<Consent>> onDismissed)
        {
            log.Add("screen");
            OnDismissed = onDismissed;
        }
    }

    private sealed class Collectors : IDataCollectors
    {
        public readonly List<string> Log = [];
        public void SetAdsConsent(bool isGiven) => Log.Add($"ads {isGiven}");
        public void SetAnalyticsConsent(bool isGiven) => Log.Add($"analytics {isGiven}");
        public void LimitAttributionDataSharing(bool isLimited) => Log.Add($"sharing limited {isLimited}");
    }
}
