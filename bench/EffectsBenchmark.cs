/*
 * Times simulated effects and one event in the same battle twice, first without added effects and
 * then with 50. Run prepares the battle, and its local function Measure repeats the same three
 * operations, so that the two groups of lines can be compared.
 */
using KalnBattle;
using KalnBattle.Tests;

namespace Kaln.Bench;

/// <summary>Questions of what would happen, which the computer player asks by the thousand, and events that nobody reacts to.</summary>
public sealed class EffectsBenchmark : IBenchmark
{
    private int _result;

    public string Name => "effects";

    public void Run(Meter meter)
    {
        var battle = new Battle();
        var unit = battle.Add(Battle.You, 2, 2);
        for (var column = 0; column < 9; column++) battle.Add(Battle.Foe, column, 7);
        battle.Start();
        var processor = battle.Runner.OperationProcessor;
        var (here, there) = (battle.Tile(2, 2), battle.Tile(4, 4));
        Measure("no effects");

        // Ten living units get five effects each, which makes the 50 of the title. Four of the
        // kinds are found by counting on from Test_AdditionModifier, so they depend on the order
        // of that enum.
        foreach (var other in battle.State.GetPool(EntityPool.AliveUnits))
        {
            processor.AddEffect(other, other, AddEffectBehaviour.DefaultEffectBuilder(default), EffectType.Untargetable);
            for (var i = 0; i < 4; i++)
                processor.AddEffect(other, other, AddEffectBehaviour.DefaultEffectBuilder(default), EffectType.Test_AdditionModifier + i);
        }
        Measure("50 effects");

        void Measure(string effects)
        {
            // The question asked is a constant, so the time is that of the simulation around it.
            meter.Measure($"what if, here, {effects}", count => { for (int i = 0; i < count; i++) _result += processor.SimulateEffects(unit.Entity, here, () => 1); });
            meter.Measure($"what if, there, {effects}", count => { for (int i = 0; i < count; i++) _result += processor.SimulateEffects(unit.Entity, there, () => 1); });
            meter.Measure($"event, {effects}", count => { for (int i = 0; i < count; i++) processor.EvaluateAbilities(unit.Entity, unit.Entity, unit.Entity, EventTriggerType.HealthChanged, null); });
        }
    }
}
