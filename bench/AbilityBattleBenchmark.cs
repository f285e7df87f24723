/*
 * Plays one whole battle for each ability with the same seed, giving every unit just that ability,
 * so that a difference in time comes from the ability. Run collects the name, the time and a hash
 * of the final snapshot, then prints the slowest and a total. The meter takes no part, because
 * each battle is timed once.
 */
using System.Diagnostics;
using KalnBattle;
using KalnBattle.Tests;

namespace Kaln.Bench;

/// <summary>A battle for each ability that all ten units have, computer against computer: which abilities take longest.</summary>
public sealed class AbilityBattleBenchmark : IBenchmark
{
    private const int Shown = 15;

    public string Name => "abilities";

    public void Run(Meter meter)
    {
        var times = new List<(string Ability, double Milliseconds, uint Outcome)>();
        foreach (var type in ComputerBattle.Passive) Measure(type.ToString(), unit => unit.PassiveAbilities = [type]);
        foreach (var type in ComputerBattle.Active) Measure(type.ToString(), unit => unit.ActiveAbilities = [type]);
        foreach (var (ability, milliseconds, outcome) in times.OrderByDescending(time => time.Milliseconds).Take(Shown))
            Console.WriteLine($"  {ability,-40}{milliseconds,6:0} ms, outcome {outcome:x8}");
        // The hashes are joined in the order of play, so how long the battles took has no
        // influence on this number.
        Console.WriteLine($"  {"all " + times.Count,-40}{times.Sum(time => time.Milliseconds),6:0} ms, outcome {Hash(string.Join(' ', times.Select(time => time.Outcome))):x8}");

        void Measure(string name, Action<UnitConfiguration> configure)
        {
            var battle = ComputerBattle.Create(1, (unit, _) => configure(unit));
            battle.ConfigureAbilities();
            battle.Start();
            // The clock starts after set-up and Start, so only Play is counted.
            long start = Stopwatch.GetTimestamp();
            battle.Play();
            times.Add((name, Stopwatch.GetElapsedTime(start).TotalMilliseconds, Hash(battle.Snapshot())));
        }
    }

    private static uint Hash(string text)
    {
        uint hash = 2166136261;
        // Unlike string.GetHashCode, this gives the same value in each process, so outcomes can be
        // compared between runs.
        foreach (char c in text) hash = (hash ^ c) * 16777619;
        return hash;
    }
}
