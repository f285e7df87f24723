/*
 * Plays whole battles for a row of seeds and prints the median, the slowest and the cost per
 * message. Measure takes a function that builds and starts a battle, so that only Play is timed.
 */
using System.Diagnostics;
using KalnBattle.Tests;

namespace Kaln.Bench;

/// <summary>Whole battles of five against five, computer against computer.</summary>
public sealed class ComputerBattleBenchmark : IBenchmark
{
    private const int Battles = 60, WarmUps = 20;

    public string Name => "battles";

    public void Run(Meter meter)
    {
        Measure("plain units", seed => ComputerBattle.Create(seed).Start());
        Measure("four abilities each", seed => ComputerBattle.CreateWithAbilities(seed).Start());
    }

    private static void Measure(string title, Func<int, Battle> create)
    {
        var times = new List<double>();
        int messages = 0;
        // Negative rounds warm up the runtime and aren't recorded: they use seeds 0 to 19, and
        // seeds 20 to 79 count.
        for (int i = -WarmUps; i < Battles; i++)
        {
            var battle = create(i + WarmUps);
            long start = Stopwatch.GetTimestamp();
            int count = battle.Play().Count;
            if (i < 0) continue;
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            messages += count;
        }
        double total = times.Sum();
        // The median needs sorted times: of 60, index 30 is the upper of the two in the middle.
        times.Sort();
        Console.WriteLine($"  {title,-30}median {times[Battles / 2]:0} ms, slowest {times[^1]:0} ms; {messages / Battles} messages, {total / messages:0.00} ms each");
    }
}
