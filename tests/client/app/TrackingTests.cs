/*
 * Checks what is reported about the game's use: that the proxy passes calls on, and when screen
 * speeds and loading times are sent. Recorder stands in for any tracking service and turns each
 * call into a line of text, so the tests compare plain lists. Several recorders may write into one
 * list, which then shows the order between them.
 */
using System.Reflection;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class TrackingTests
{
    /// <summary>Writes down every call with its arguments.</summary>
    public class Recorder : DispatchProxy
    {
        public string Name = "";
        public List<string> Calls = [];

        public static ITracking Make(string name, List<string> calls)
        {
            // The object made here is both an ITracking and a Recorder. DispatchProxy builds it
            // without arguments, so name and list are set afterwards.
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
        // The first one subscribes twice but is expected only once per call.
        foreach (var tracking in new[] { first, second, first }) proxy.Subscribe(tracking);

        // Takes the operations from the interface, so a new one is covered as well.
        foreach (var operation in typeof(ITracking).GetMethods())
        {
            var args = operation.GetParameters().Select((p, i) => Sample(p.ParameterType, i + 1)).ToArray();
            calls.Clear();
            operation.Invoke(proxy, args);
            var expected = $"{operation.Name}({string.Join(",", args)})";
            Assert.Equal(["1:" + expected, "2:" + expected], calls);
        }
    }

    /// <summary>
    /// Makes values from the parameter's position, such as "text3" for a third string, so swapped
    /// arguments are mostly noticed. Types not listed need a constructor that takes a string.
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

    [Fact]
    public void AScreenIsReportedOnceAfterItsTime()
    {
        var calls = new List<string>();
        var fps = new FpsTracker();
        fps.BeginContext("Early");
        fps.Init(Recorder.Make("", calls), new Time<Milliseconds>(700));
        fps.StartFrame(0);
        fps.BeginContext("Home");
        foreach (var time in new[] { 0, 16, 33 }) fps.StartFrame(time);
        // Beginning the same screen again must not restart its time.
        fps.BeginContext("Home");
        foreach (var time in new[] { 733, 750 }) fps.StartFrame(time);
        fps.BeginContext("Shop");
        foreach (var time in new[] { 1000, 1500, 2000 }) fps.StartFrame(time);
        // From 0 to 733 are three steps, about 4 a second; the longest takes 700 ms, about 1 a
        // second. This agrees with the expected 1 and 4. The frame at 750 brings no second report.
        Assert.Equal(["Fps(Home,1,4)", "Fps(Home/Shop,2,2)"], calls);
    }

    [Fact]
    public void OnlyARunningLoadIsReported()
    {
        var calls = new List<string>();
        var tracking = Recorder.Make("", calls);
        LoadingTimeLogger.EndLoadAndSendToTracking("never begun", tracking);
        LoadingTimeLogger.BeginLoad("units");
        LoadingTimeLogger.CancelLoad("units");
        LoadingTimeLogger.EndLoadAndSendToTracking("units", tracking);
        LoadingTimeLogger.BeginLoad("units");
        LoadingTimeLogger.EndLoadAndSendToTracking("units", tracking);
        // Neither the end without a beginning nor the cancelled load leaves a line. The duration
        // varies, so only the start is compared.
        Assert.StartsWith("LoadingTime(units,[Milliseconds:", Assert.Single(calls));
    }

    /// <summary>
    /// A fixed number, because a hash that differs between runs, as string.GetHashCode does, could
    /// not be compared later.
    /// </summary>
    [Fact]
    public void HashesAreTheSameEverywhere() => Assert.Equal(5188331815612000216, TrackingHash.GetHashForTracking("abc"));
}
