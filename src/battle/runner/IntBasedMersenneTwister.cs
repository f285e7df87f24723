using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text;
using KalnCore;

namespace KalnBattle;

/// <summary>The random generator of a battle. It counts its draws, and reports them to a listener together with the methods that led to them. Draws of a simulation are not reported.</summary>
/// <param name="recordStacktrace">Whether the methods are recorded. This takes much longer than the draw itself, so bulk runs leave it out.</param>
public class IntBasedMersenneTwister(int seed, bool recordStacktrace = true) : MersenneTwister(seed), IPseudoRNG
{
    private const int OutermostFrames = 5;
    private const int Percent = 99;

    private readonly bool _recordStacktrace = recordStacktrace;
    private IRngEventListener? _listener;

    public void AddListener(IRngEventListener? listener) => _listener = listener;

    public override int Next(int n)
    {
        int result = Draw(n);
        if (IsHeard) Report($"Next(n {n})", result.ToString());
        return result;
    }

    public override int Next(int min, int max)
    {
        int result = min + Draw(max - min);
        if (IsHeard) Report($"Next(min {min}, max {max})", result.ToString());
        return result;
    }

    public override Fix64 Next(Fix64 min, Fix64 max)
    {
        Fix64 result = base.Next(min, max);
        if (IsHeard) Report($"Next(Fix64 min {min}, max {max})", result.ToString());
        return result;
    }

    public bool NextBool(Fix64 probability)
    {
        bool result = NextFraction() < probability;
        if (IsHeard) Report($"NextBool(Fix64 probability {probability})", result.ToString());
        return result;
    }

    public bool NextBool(int probability)
    {
        bool result = Draw(Percent) < probability;
        if (IsHeard) Report($"NextBool(probability {probability})", result.ToString());
        return result;
    }

    public T NextElement<T>(IList<T> list)
    {
        int index = Draw(list.Count);
        if (IsHeard) Report("NextElement()", index.ToString());
        return list[index];
    }

    // Draws of a simulation do not count as draws of the battle.
    private bool IsHeard => _listener != null && !IsMarked;

    private int Draw(int n)
    {
        Count++;
        return NextBelow(n);
    }

    // Neither method may be inlined, because the stack trace skips a fixed number of frames.

    [MethodImpl(MethodImplOptions.NoInlining)]
    private void Report(string draw, string output) =>
        _listener!.HandleOnRngEventCreated(new() { Event = draw, Output = output, StackTrace = _recordStacktrace ? Trace() : "" });

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static string Trace()
    {
        var trace = new StackTrace(skipFrames: 2);
        var text = new StringBuilder();
        for (int i = 0; i < trace.FrameCount - OutermostFrames; i++)
        {
            var method = trace.GetFrame(i)?.GetMethod();
            text.Append(method?.DeclaringType?.FullName).Append('.').Append(method?.Name).Append('\n');
        }
        return text.ToString();
    }
}
