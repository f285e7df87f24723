/*
 * Times the queries that predict an attack, in a battle of ten units that all carry effects. Run
 * adds an archer, an enemy with armour and block, and eight more enemies, starts the battle and
 * then adds the effects. The questions are asked for the archer's own position and for one closer
 * to the enemy.
 */
using KalnBattle;
using KalnBattle.Tests;

namespace Kaln.Bench;

/// <summary>What an attack would do, asked for every hit and by the computer player many times a turn.</summary>
public sealed class PredictionBenchmark : IBenchmark
{
    private int _result;

    public string Name => "predictions";

    public void Run(Meter meter)
    {
        var battle = new Battle();
        // Both weapons reach equally far and differ in hits, 2 against 1, so choosing the better
        // one means comparing them.
        var archer = battle.Add(Battle.You, 4, 2, unit => unit.Weapons = [new() { Hits = 2, Range = 3 }, new() { Hits = 1, Range = 3 }]);
        var enemy = battle.Add(Battle.Foe, 4, 4, unit => (unit.Armor, unit.BlockChance, unit.BlockDamage) = (20, 30, 5));
        for (int column = 0; column < 8; column++) battle.Add(Battle.Foe, column, 7);
        battle.Start();
        battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.TestAdditionModifier, 2);
        // Ten units with three effects each make 30 in all.
        foreach (var unit in battle.State.GetPool(EntityPool.AliveUnits))
            foreach (var effect in new[] { EffectType.Test_AdditionModifier, EffectType.Test_PositiveUnitEffect, EffectType.Test_NegativeUnitEffect })
                battle.Runner.OperationProcessor.AddEffect(unit, unit, AddEffectBehaviour.DefaultEffectBuilder(default), effect);
        var (attacker, defender, query) = (archer.Entity, enemy.Entity, battle.Runner.InternalBattleQuery);
        // The archer is at (4, 2) and the enemy at (4, 4), so the other position, (4, 3), lies
        // between them.
        UnitPosition here = attacker.GetUnitPosition(battle.State), there = new(battle.Tile(4, 3));
        ActiveAbilityType attack = ActiveAbilityType.NormalAttack;

        meter.Measure("one hit from elsewhere", count => { for (int i = 0; i < count; i++) _result += query.GetAttackPrediction(attacker, defender, there, attack, 10).TotalDamage.Max; });
        meter.Measure("the better weapon", count => { for (int i = 0; i < count; i++) _result += query.GetAttackWeaponForDefaultNormalAttack(attacker, here.Tiles!, defender).Value!.Hits; });
        meter.Measure("one hit from here", count => { for (int i = 0; i < count; i++) _result += query.GetAttackPrediction(attacker, defender, here, attack, 10).TotalDamage.Max; });
        // Yes counts as 1 and no as 0, so that this answer is used as well.
        meter.Measure("melee or ranged", count => { for (int i = 0; i < count; i++) _result += query.IsMeleeAttack(attack, here, defender) ? 1 : 0; });
    }
}
