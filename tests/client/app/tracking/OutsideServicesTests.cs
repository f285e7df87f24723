/*
 * Drives the code for ads, analytics and push messages with hand-written services in place of real
 * ones. Each fake keeps the callbacks it gets in Start, and the test then calls them itself, so it
 * decides what happens and in which order. Some tests set loggers or services that the whole
 * process shares, and put them back in a finally block so that nothing leaks into the next test.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>Services of others, as a build for a phone would bring them.</summary>
public class OutsideServicesTests
{
    private sealed class Videos : IRewardedVideos
    {
        public Action<VideoEvent> Tell = null!;
        public string? StartedFor;
        public int Shown;
        public void Start(string applicationKey, string userId, Action<VideoEvent> onEvent) => (StartedFor, Tell) = (userId, onEvent);
        public bool IsVideoAvailable() => true;
        public void Show(string placement) => Shown++;
        public void OnApplicationPause(bool isPaused) { }
        public void Validate() { }
        public void EnableDebugOutput(bool isOn) { }
    }

    /// <summary>
    /// The fake says at all times that a video is there, so the difference comes from the options:
    /// a key without hideAllAds gives videos, while hideAllAds or a missing key gives none.
    /// </summary>
    [Theory, InlineData("key", false, true), InlineData("key", true, false), InlineData(null, false, false)]
    public void ABuildDecidesWhetherThereAreVideos(string? key, bool hidesAll, bool hasVideos)
    {
        var ads = AdsManager.Create(new() { adsApplicationKey = key, hideAllAds = hidesAll }, new(Videos: new Videos()), Placeholder.Of<ITracking>(), isDelayed: false);
        ads.InitUserId("me");
        Assert.Equal(hasVideos, ads.IsVideoAvailable());
    }

    /// <summary>
    /// Each word on the left is one event, each on the right one callback. A close without a reward
    /// is held back, since the reward may still follow: "opened closed rewarded" is won. Once the
    /// clock has moved on by 60 it is lost, and a reward after that only raises the event, logged
    /// as told. A second reward is told again but not won again, and a second close adds nothing.
    /// </summary>
    [Theory]
    [InlineData("opened rewarded closed", "won told closed"), InlineData("opened closed rewarded", "won told closed"), InlineData("opened closed late rewarded", "lost closed told")]
    [InlineData("failed", "lost closed"), InlineData("opened failed closed", "lost closed"), InlineData("opened rewarded rewarded closed closed", "won told told closed")]
    public void TheResultOfAVideoComesOnceAndBeforeItsEnd(string happened, string expected)
    {
        Videos videos = new();
        List<string> log = [];
        double now = 0;
        AdsManager ads = new("key", videos, Placeholder.Of<ITracking>(), () => now);
        ads.OnRewardedVideoAdRewarded += (_, _, _) => log.Add("told");
        Assert.Equal(AdsAvailabilityResult.NoRewardedVideosAvailable, ads.ShowVideo(null, null));
        ads.InitUserId("me");
        Assert.Equal(AdsAvailabilityResult.Success, Show());
        // Refused while the first is running, and without reaching the service: Shown is 2 at the
        // end, from the first call and the last.
        Assert.Equal(AdsAvailabilityResult.IsAlreadyTryingToShowAnAd, Show());
        foreach (var it in happened.Split(' '))
        {
            if (it == "late") now += 60;
            else videos.Tell(it switch
            {
                "opened" => new VideoEvent.Opened(), "closed" => new VideoEvent.Closed(), "failed" => new VideoEvent.ShowFailed("no", 1), _ => new VideoEvent.Rewarded("gold", 1, "deal"),
            });
            // Update runs after each word, so a close is looked at before the next event arrives;
            // after "late" this call alone decides that the video is lost.
            ads.Update();
        }
        Assert.Equal(expected, string.Join(" ", log));
        Assert.Equal((AdsAvailabilityResult.Success, 2), (Show(), videos.Shown));
        // Whoever plays now would not be the one who is rewarded.
        ads.InitUserId("somebody else");
        // The service keeps the user it was started with: a second InitUserId with another name
        // does not start it again but takes the videos away.
        Assert.Equal(("me", false), (videos.StartedFor, ads.IsVideoAvailable()));

        AdsAvailabilityResult Show() => ads.ShowVideo("deal", () => log.Add("won"), () => log.Add("lost"), () => log.Add("closed"));
    }

    [Fact]
    public void ReportsTellHowTheServiceOfVideosBegan()
    {
        Videos videos = new();
        var log = Fake<IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        try
        {
            AdsManager ads = new("key", videos, Placeholder.Of<ITracking>(), () => 0);
            ads.InitUserId("me");
            foreach (var it in new VideoEvent[] { new VideoEvent.Initialized(), new VideoEvent.QualityMonitor(), new VideoEvent.QualityMonitor("TIMEOUT", "too late") }) videos.Tell(it);
            ads.Update();
        }
        finally
        {
            KalnViewLogger.SetLogger(null);
        }
        // The first recorded call comes before the three events and is skipped. Arguments[2] holds
        // the parameters as an array, and its first element names the event.
        Assert.Equal(
            [(LogTopic.Ads, "InitCompletedEvent"), (LogTopic.General, "AdsManager.adQualitySdkInitSuccess"), (LogTopic.General, "AdsManager.adQualitySdkInitFailed TIMEOUT message: too late")],
            log.Calls.Skip(1).Select(call => ((LogTopic)call.Arguments[0]!, $"{((object?[])call.Arguments[2]!)[0]}")));
    }

    private sealed class Analytics : IOutsideAnalytics
    {
        public Action<bool> Ready = null!;
        public List<string> Heard = [];
        public void Start(Action<bool> onReady) => Ready = onReady;
        public void LogEvent(string eventName, IReadOnlyList<(string Name, object? Value)> parameters) => Heard.Add($"{eventName}({string.Join(",", parameters.Select(it => it.Value))})");
        public void LogException(Exception exception) => Heard.Add(exception.Message);
        public void Log(string message) => Heard.Add(message);
        public void SetUserId(string userId) => Heard.Add(userId);
        public void SetUserProperty(string name, string? value) => Heard.Add($"{name} {value}");
        public void SetCustomKey(string key, string value) { }
    }

    [Fact]
    public void WhatNobodyCaughtIsReported()
    {
        using Engine.World world = new(new(1, 1));
        Analytics service = new();
        OutsideServices.Current = new(Analytics: service);
        try
        {
            // Load makes the queue start the service, and only then is Ready set; calling it
            // earlier would fail on null.
            OutsideServices.Current.AnalyticsQueue!.Load();
            service.Ready(true);
            _ = new TarvoLogMessageReceivedHandler(new CrashlyticsAppender(_ => { }), world);
            Engine.Log.Exception(new InvalidOperationException("broken"));
            // The first entry is the queue's own line about being ready, so it is cut off; Single
            // then demands that the exception is reported exactly once.
            Assert.Contains("broken", Assert.Single(service.Heard[1..]));
        }
        finally
        {
            OutsideServices.Current = new();
        }
    }

    [Theory, InlineData(true), InlineData(false)]
    public void WhatHappensBeforeAnalyticsAreReadyIsToldThenOrNever(bool isReady)
    {
        Analytics service = new();
        QueuedFirebaseAnalytics analytics = new(service);
        UserAcquisitionAlgorithmsTrackingService tracking = new(analytics, new(() => new() { ignoreFirebaseEvents = ["level_up"] }));
        analytics.Log("line");
        analytics.LogException(new("fault"));
        tracking.PlayerLevelUp(3);
        tracking.UnlockHero("x");
        analytics.Load();
        Assert.Empty(service.Heard);
        service.Ready(isReady);
        tracking.EndBattle("1", true);
        // Waiting entries come out by kind and not in the order of the calls: the event, the
        // exception, the line, then the queue's own line. level_up is missing because the settings
        // ignore it, and level_end comes last as it was told after Ready. With false nothing is
        // heard, not even what is told later.
        Assert.Equal(isReady ? ["unlock_hero(x)", "fault", "line", "InitializeFirebase done", "level_end(1,True)"] : [], service.Heard);
    }

    private const string Received = "[FirebaseMessaging] Received a new message from: ";

    private sealed class Messages : IPushMessages
    {
        public Action<string?> Token = null!;
        public Action<PushMessage> Message = null!;
        public int Requests;
        public void Start(Action<string?> onToken, Action<PushMessage> onMessage) => (Token, Message) = (onToken, onMessage);
        public void RequestToken() => Requests++;
    }

    private sealed class Recorder : ILogAppender
    {
        public List<string> Messages = [];
        public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic) => Messages.Add(message);
    }

    [Fact]
    public void TheLogHasAllPartsOfAMessageAndNeverTheAddress()
    {
        var path = Path.GetTempFileName();
        Recorder log = new();
        Logger logger = new();
        logger.AddLogAppender(log, "test");
        QMLogger.SetLogger(logger);
        try
        {
            Messages service = new();
            FirebaseMessagingManager manager = new(service, new PrivateFileStore(path), Placeholder.Of<ITracking>());
            manager.Init();
            service.Token("address");
            service.Message(new("1", "makers", new("War", "It has begun", "guild"), "kaln://war", [new("season", "3"), new("zone", "7")]));
            service.Message(new("2", null));
            manager.Update();
            // Parts of a message that are null leave no line: the second message has only an id,
            // so nothing follows the prefix.
            Assert.Equal(
                ["makers\ntitle: War\nbody: It has begun\nandroid channel_id: guild\nfrom: makers\nlink: kaln://war\ndata:\n  season: 3\n  zone: 7", ""],
                log.Messages.Where(it => it.StartsWith(Received, StringComparison.Ordinal)).Select(it => it[Received.Length..]));
            Assert.DoesNotContain(log.Messages, it => it.Contains("address"));
        }
        finally
        {
            QMLogger.SetLogger(null);
            File.Delete(path);
        }
    }

    [Fact]
    public void TheAddressForMessagesLastsUntilAnotherAccountPlays()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-messages").FullName;
        var path = Path.Combine(folder, "messages.json");
        Messages service = new();
        var manager = Start();
        Assert.Equal(1, service.Requests);
        service.Token("address");
        service.Token("");
        manager.Update();
        // The token is in this file, for the next manager reads it back, but it must not stand
        // there as readable text.
        Assert.DoesNotContain("address", File.ReadAllText(path));
        manager = Start();
        Assert.Equal(("address", 1), (manager.Data.GetToken(), service.Requests));
        // The switch drops the kept token, so the count of requests goes from 1 to 2 by the next
        // start.
        manager.OnAccountSwitch();
        Start();
        Assert.Equal(2, service.Requests);
        Directory.Delete(folder, true);

        // Makes a new manager on the same file and service, as after a restart of the app; the
        // shared service goes on counting requests.
        FirebaseMessagingManager Start()
        {
            FirebaseMessagingManager it = new(service, new PrivateFileStore(path), Placeholder.Of<ITracking>());
            it.Init();
            return it;
        }
    }
}
