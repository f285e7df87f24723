using System.Diagnostics;
using KalnBattle;
using KalnBattle.Tests;

namespace Kaln.Bench;

/// <summary>Whole battles of five against five, computer against computer: their time, and that of one decision.</summary>
public sealed class ComputerBattleBenchmark : IBenchmark
{
    const int Battles = 40, WarmUps = 10;

    public string Name => "battles";

    public void Run(Meter meter)
    {
        var times = new List<double>();
        int decisions = 0, rounds = 0;
        double total = 0;
        for (int i = 0; i < WarmUps + Battles; i++)
        {
            var battle = ComputerBattle.Create(i).Start();
            battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.TestAdditionModifier, 2);
            // As many effects as passive abilities bring along.
            foreach (var unit in battle.State.GetPool(EntityPool.AliveUnits))
                foreach (var effect in new[] { EffectType.Test_AdditionModifier, EffectType.Test_PositiveUnitEffect, EffectType.Test_NegativeUnitEffect })
                    battle.Runner.OperationProcessor.AddEffect(unit, unit, AddEffectBehaviour.DefaultEffectBuilder(default), effect);
            long start = Stopwatch.GetTimestamp();
            int messages = battle.Play().Count;
            double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (i < WarmUps) continue;
            times.Add(time);
            total += time;
            decisions += messages;
            rounds += battle.State.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(battle.Player(Battle.You).Id);
        }
        times.Sort();
        Console.WriteLine($"  median battle {times[Battles / 2]:0.0} ms, slowest {times[^1]:0.0} ms; {rounds / Battles} rounds, {decisions / Battles} messages, " +
            $"{total / decisions:0.00} ms each");
    }
}
