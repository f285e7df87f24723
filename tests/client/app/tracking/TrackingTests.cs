/*
 * Checks what the game tells its servers about players, from the calls on ITracking to the queue
 * of events that wait to be sent. Recorder stands at the interface and writes down each call as
 * text; Told stands further down, at ITrackingService, and keeps each event as JSON, so tests can
 * compare plain lists of strings and their order. LocalPlayer.Tracking is shared by the process,
 * so the test that listens there filters what it hears and unsubscribes.
 */
using System.Reflection;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class TrackingTests
{
    private static readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!);

    /// <summary>Writes down every call with its arguments.</summary>
    public class Recorder : DispatchProxy
    {
        public string Name = "";
        public List<string> Calls = [];

        /// <summary>
        /// DispatchProxy builds a type that derives from Recorder and implements ITracking, so name
        /// and list can be set only after Create. Recorders with one common list also show who was
        /// called first.
        /// </summary>
        public static ITracking Make(string name, List<string> calls)
        {
            var tracking = Create<ITracking, Recorder>();
            ((Recorder)(object)tracking).Name = name;
            ((Recorder)(object)tracking).Calls = calls;
            return tracking;
        }

        protected override object? Invoke(MethodInfo? method, object?[]? args)
        {
            Calls.Add($"{Name}{method!.Name}({string.Join(",", args!)})");
            return null;
        }
    }

    [Fact]
    public void TheProxyPassesEveryCallOnUnchangedAndInOrder()
    {
        var calls = new List<string>();
        var (first, second) = (Recorder.Make("1:", calls), Recorder.Make("2:", calls));
        var proxy = new TrackingProxy();
        proxy.OnApplicationStart();
        Assert.Empty(calls);
        // The first is subscribed twice but must hear each call once, hence the single line with
        // 1: below.
        foreach (var tracking in new[] { first, second, first }) proxy.Subscribe(tracking);

        foreach (var operation in typeof(ITracking).GetMethods())
        {
            var args = operation.GetParameters().Select((p, i) => Sample(p.ParameterType, i + 1)).ToArray();
            calls.Clear();
            operation.Invoke(proxy, args);
            var expected = $"{operation.Name}({string.Join(",", args)})";
            Assert.Equal(["1:" + expected, "2:" + expected], calls);
        }
    }

    /// <summary>The interface numbers what happens in another order than the server.</summary>
    [Fact]
    public void AServerHearsWhetherAPageWasShownUsedOrLeft()
    {
        List<string> calls = [];
        AnalyticsSender sender = new(() => Recorder.Make("", calls));
        // The last argument is the server's number: shown becomes 1, used becomes 0 and left stays
        // 2.
        foreach (var what in (ActionTypeId[])[ActionTypeId.GuiIsShown, ActionTypeId.GuiIsInteractedWith, ActionTypeId.GuiIsLeft]) sender.TrackButtonInteraction(GuiId.Shop, default, what);
        Assert.Equal(["GuiInteraction(1,0,1)", "GuiInteraction(1,0,0)", "GuiInteraction(1,0,2)"], calls);
    }

    /// <summary>
    /// Makes a value that depends on the parameter's place, so that swapped arguments show: place 2
    /// gives true, 2 or "text2", place 3 gives false, 3 or "text3", and an enum gets the place
    /// modulo 3. A type that none of the checks covers needs a constructor taking one string, else
    /// CreateInstance throws.
    /// </summary>
    private static object Sample(Type type, int number)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(bool)) return number % 2 == 0;
        if (type.IsEnum) return System.Enum.ToObject(type, number % 3);
        if (type == typeof(string)) return "text" + number;
        if (type == typeof(Time<Milliseconds>)) return new Time<Milliseconds>(number);
        return type.IsPrimitive ? Convert.ChangeType(number, type) : Activator.CreateInstance(type, "id" + number)!;
    }

    private sealed class Told : ITrackingService
    {
        /// <summary>
        /// Leaves out zero, null and false, so a field missing from the expected text had its
        /// default value.
        /// </summary>
        private static readonly Newtonsoft.Json.JsonSerializerSettings _settings = new() { DefaultValueHandling = Newtonsoft.Json.DefaultValueHandling.Ignore };
        public List<string> Events = [];
        public void Track(string eventTypeName, object record) => Events.Add($"{eventTypeName} {Newtonsoft.Json.JsonConvert.SerializeObject(record, _settings).Replace("\"", "")}");
        public void TrackString(string eventTypeName, string json) => Events.Add($"{eventTypeName} {json}");
    }

    /// <summary>Servers read these by their names.</summary>
    [Fact]
    public void EventsSayWhatWasSeenAndHowLongSomebodyPlayed()
    {
        Told told = new();
        var sessions = new ClientSessionHandler(0);
        KalnTracking tracking = new(told, new(told, new("1")), () => sessions.CurrentSession, null!);
        tracking.OfferSeen(new("offer"), null, 1, "realMoney", 5, -1, -1, OfferSeenLocationType.Campaign, 3, "Merchant");
        // Here gold is sent as currency -1 while realMoney is sent by its hash, and the 5 of the
        // offer comes out as currencyAmount -1. The amount 0 and the location id 0 are defaults
        // and vanish from the text.
        tracking.MerchantProductSeen(new("product"), 9, 1, "gold", 0, 1, 2, OfferSeenLocationType.Shop, 0, "FirstAction");
        var (offer, product, money) = (TrackingHash.GetHashForTracking("offer"), TrackingHash.GetHashForTracking("product"), TrackingHash.GetHashForTracking("realMoney"));
        // The session's length is told on the way back, not on leaving: focus lost at 2.5 gives a
        // duration of 2, and the time until 1000 does not count. A second return without a loss in
        // between brings no second SessionEnded.
        tracking.OnApplicationFocus(false);
        sessions.RegisterLostFocus(2.5f);
        sessions.RegisterGotFocus(1000);
        tracking.OnApplicationFocus(true);
        tracking.OnApplicationFocus(true);
        Assert.Equal(
        [
            $"OfferSeen {{offerId:{offer},offerActionId:1,offerLocationType:2,offerLocationTypeName:Campaign,offerLocationId:3,offerLocationIdName:Merchant,productId:-1,productAmount:1,currencyId:{money},currencyAmount:-1,secondsSinceOfferActivated:-1,secondsUntilOfferExpires:-1}}",
            $"MerchantProductSeen {{offerId:{product},offerActionId:1,offerLocationTypeName:Shop,offerLocationIdName:FirstAction,productId:9,productAmount:1,currencyId:-1,secondsSinceOfferActivated:1,secondsUntilOfferExpires:2}}",
            "AppLostFocus {}", "SessionEnded {duration:2}", "AppGotFocus {}", "AppGotFocus {}",
        ], told.Events);
    }

    /// <summary>Only what the server has taken or does not want is forgotten.</summary>
    [Theory, InlineData(200, 0), InlineData(400, 0), InlineData(503, 1), InlineData(0, 1)]
    public void WhatTheServerCouldNotTakeIsToldAgain(int status, int left)
    {
        var call = Answers.Create<ITransportCall>((operation, _) => operation == nameof(ITransportCall.TakeAnswer) ? new TransportAnswer(status, []) : null);
        WebSender web = new() { Line = _ => Answers.Create<IServerTransport>((_, _) => call) };
        var server = EnvironmentData.For("game.example.org");
        TrackingService tracking = new(
            Answers.Create<IClientAPI>((operation, _) => operation == nameof(IClientAPI.IsConnected) ? true : null), web, new KalnServiceEndpointData(server), new ClientSaveData(server, null), new("1"), new(null), isEnabled: true);
        // Track puts the event in the queue, Update sends it, and web.Update takes the answer,
        // which decides whether the event goes: 200 and 400 remove it, 503 and 0 keep it for
        // another try.
        tracking.Track("Something", new { });
        tracking.Update(0);
        web.Update();
        Assert.Equal(left, tracking.GetNumEvents());
    }

    /// <summary>Whoever plays for weeks without a connection loses the oldest.</summary>
    [Fact]
    public void WhatWaitsOutlivesARestartButDoesNotGrowForEver()
    {
        const int Most = 5000;
        var folder = $"tracking-{Guid.NewGuid():N}";
        TrackingQueue queue = new(folder);
        // Adds 5001 events, {0} to {5000}, one more than the queue holds, so {0} is dropped and
        // {1} is the oldest.
        for (var i = 0; i <= Most; i++) queue.Add($"{{{i}}}");
        queue.Write();
        queue = new(folder);
        Assert.Equal((Most, "{1}", $"{{{Most}}}"), (queue.GetNumEvents(), queue.Peek(1)[0], queue.Peek(Most)[^1]));
    }

    [Fact]
    public void NobodyLearnsWhoThePlayerIsElsewhere()
    {
        List<string> calls = [];
        new SocialTracker(Recorder.Make("", calls)).GraphAction(GraphTrackingEvent.GoogleConnected, "ann@example.org");
        Assert.Equal($"GraphAction(google_connected,{TrackingHash.GetHashForTracking("ann@example.org")})", Assert.Single(calls));
    }

    [Fact]
    public void SampleEventsArrive()
    {
        Told told = new();
        LocalPlayer player = new(_content, null);
        CommonTrackingEventsService common = new(told, new("1"));
        KalnTrackingIntegrationTest.TrackAll(new KalnTracking(told, common, () => null, player.Progression), new(common));
        // Counts kinds, not events, by the word before the first space. A new kind in TrackAll
        // changes this number.
        Assert.Equal(21, told.Events.Select(it => it.Split(' ')[0]).Distinct().Count());
    }

    /// <summary>Nobody has to wait for a server, and an account that is only written again is no other one.</summary>
    [Fact]
    public void WhoPlaysIsToldOnce()
    {
        List<string> calls = [];
        var tracking = Recorder.Make("", calls);
        var account = new LocalPlayer(_content, null).Services.clientSaveData;
        LocalPlayer.Tracking.Subscribe(tracking);
        // The same id saved twice is told once, and the empty one not at all; the filter below
        // lets SetUserId() through so that it would be noticed.
        foreach (var userId in new[] { "tracked-1", "tracked-1", "", "tracked-2" })
        {
            account.GetUserData().userId = userId;
            account.Save();
        }
        LocalPlayer.Tracking.Unsubscribe(tracking);
        // Other tests have players, too.
        Assert.Equal(["SetUserId(tracked-1)", "SetUserId(tracked-2)"], calls.Where(it => it.Contains("tracked-", StringComparison.Ordinal) || it == "SetUserId()"));
    }

    [Fact]
    public void AScreenIsReportedOnceAfterItsTime()
    {
        var calls = new List<string>();
        // Early was begun before Init and appears in no report. Beginning Home again while it is
        // current leaves its name at Home, not Home/Home, while Shop is reported as Home/Shop. The
        // frames of Home span 750 ms and those of Shop 1000, both beyond the 700 given to Init,
        // and each is reported once.
        var fps = new FpsTracker();
        fps.BeginContext("Early");
        fps.Init(Recorder.Make("", calls), new Time<Milliseconds>(700));
        fps.StartFrame(0);
        fps.BeginContext("Home");
        foreach (var time in new[] { 0, 16, 33 }) fps.StartFrame(time);
        fps.BeginContext("Home");
        foreach (var time in new[] { 733, 750 }) fps.StartFrame(time);
        fps.BeginContext("Shop");
        foreach (var time in new[] { 1000, 1500, 2000 }) fps.StartFrame(time);
        Assert.Equal(["Fps(Home,1,4)", "Fps(Home/Shop,2,2)"], calls);
    }

    [Fact]
    public void OnlyARunningLoadIsReported()
    {
        var calls = new List<string>();
        var tracking = Recorder.Make("", calls);
        // Ending a load that was never begun, or was cancelled, must send nothing and not throw,
        // so the scene's measurement is the only call.
        LoadingTimeLogger.EndLoadAndSendToTracking("never begun", tracking);
        LoadingTimeLogger.BeginLoad("units");
        LoadingTimeLogger.CancelLoad("units");
        LoadingTimeLogger.EndLoadAndSendToTracking("units", tracking);
        var measurement = Constants.LoadingTimeTracker.ForScene(KalnScene.KalnMeta, isPostDownload: true);
        LoadingTimeLogger.BeginLoad(measurement);
        LoadingTimeLogger.EndLoadAndSendToTracking(measurement, tracking);
        Assert.StartsWith("LoadingTime(Loader.Scene.PostDownload.KalnMeta,[Milliseconds:", Assert.Single(calls));
    }

    /// <summary>
    /// Pins the algorithm to a fixed result. string.GetHashCode would not do, as it differs from
    /// one process to the next.
    /// </summary>
    [Fact]
    public void HashesAreTheSameEverywhere() => Assert.Equal(5188331815612000216, TrackingHash.GetHashForTracking("abc"));
}
