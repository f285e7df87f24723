using System.Diagnostics;

namespace Kaln.Bench;

public interface IBenchmark
{
    /// <summary>The word that selects it on the command line.</summary>
    string Name { get; }

    /// <summary>Prepares what it needs, then has each operation measured.</summary>
    void Run(Meter meter);
}

/// <summary>Times operations and prints a line for each: nanoseconds and allocated bytes.</summary>
public sealed class Meter
{
    private const int Rounds = 5;
    private static readonly TimeSpan _roundTime = TimeSpan.FromMilliseconds(50);

    // The runtime optimises what is called often, in two steps, and only after a pause without new code.
    private const int Pauses = 3;
    private static readonly TimeSpan _pause = TimeSpan.FromMilliseconds(120);

    public Meter(string title) => Console.WriteLine($"{title,-32}{"ns",12}{"bytes",12}");

    /// <param name="repeat">Runs the operation as often as it is told, so that the call itself costs nothing.</param>
    public void Measure(string operation, Action<int> repeat)
    {
        int count = 1;
        for (int pause = 0; pause < Pauses; pause++)
        {
            for (int i = 0; i < 100; i++) repeat(10);
            Thread.Sleep(_pause);
        }
        while (true)
        {
            var time = Time(repeat, count);
            if (time >= _roundTime || count >= 1 << 30) break;
            // The first calls run unoptimised code, so the count grows in steps.
            count = (int)Math.Min(1 << 30, count * Math.Clamp(_roundTime / time * 1.2, 1.5, 16) + 1);
        }
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        var best = TimeSpan.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            var time = Time(repeat, count);
            if (time < best) best = time;
        }
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine($"  {operation,-30}{best.TotalNanoseconds / count,12:0.0}{(double)bytes / Rounds / count,12:0.#}");
    }

    private static TimeSpan Time(Action<int> repeat, int count)
    {
        long start = Stopwatch.GetTimestamp();
        repeat(count);
        return Stopwatch.GetElapsedTime(start);
    }
}
