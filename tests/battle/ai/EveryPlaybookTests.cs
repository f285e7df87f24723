/*
 * Builds a small battle for each ability or unit behaviour that has a registered playbook and
 * calls that playbook's methods once over the positions open to one unit. The three tests pass a
 * predicate and an attempt to TryAll, which walks the enum, makes a new board per value and
 * gathers the failures into one message. Active playbooks get their calls inline; the passive and
 * single-unit ones share Try. Returned utilities are ignored, so a test fails through an exception
 * or when a playbook filters away every position.
 */
using System.Text;
using KalnBattle.AI;

namespace KalnBattle.Tests;

/// <summary>
/// Every playbook there is, asked once about an ordinary board, with 1 wherever a number is configured. What they prefer has tests of its
/// own; here none may fail.
/// </summary>
public class EveryPlaybookTests
{
    private static readonly PlaybookRegistrations _registrations = PlaybookRegistrations.All;

    /// <summary>Units of both sides around (4, 4), and one of each far away.</summary>
    private static (Battle Battle, IEntity Unit, IEntity Enemy) Board()
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var unit = battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.You, 4, 3, friend => friend.Traits.Add(UnitTrait.Mechanical));
        battle.Add(Battle.You, 0, 0);
        var enemy = battle.Add(Battle.Foe, 4, 5);
        battle.Add(Battle.Foe, 5, 4, archer => archer.Traits.Add(UnitTrait.Ranged));
        battle.Add(Battle.Foe, 8, 8);
        battle.ConfigureAbilities();
        battle.Start();
        return (battle, unit.Entity, enemy.Entity);
    }

    [Fact]
    public void PlaybooksOfActiveAbilities() => TryAll<ActiveAbilityType>(type => _registrations.Build(type) != null, (battle, type, unit, _) =>
    {
        // The unit gets the ability before the playbook is asked, so that a playbook which looks
        // its ability up on the unit can find it.
        battle.Runner.OperationProcessor.AddActiveAbility(unit, type, new(1));
        // Without the fallback a missing playbook comes back as null and the next call on it
        // throws, so a default cannot pass in its place.
        var playbook = battle.Runner.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: false)!;
        var positions = battle.Runner.BattleQuery.GetCurrentAndMovablePositionsFor(unit);
        playbook.FilterMovementTiles(unit, ref positions);
        Assert.NotEmpty(positions);
        // The answers are dropped on purpose: Evaluate below runs even where a playbook would have
        // declined, which tries its code on unpromising places too.
        playbook.ShouldEvaluate(unit);
        playbook.ShouldEvaluate(unit, positions);
        foreach (var position in positions)
        {
            playbook.ShouldEvaluate(unit, position, positions);
            playbook.Evaluate(unit, position, null)?.ChooseAction();
        }
        if (playbook.CanHandleNullCasterTile) playbook.Evaluate(unit, UnitPosition.NullPosition(), null);
        playbook.ResetCaches();
    });

    [Fact]
    public void PlaybooksOfPassiveAbilities() => TryAll<TriggeredAbilityType>(type => _registrations.Build(type) != null, (battle, type, unit, enemy) =>
    {
        battle.Runner.OperationProcessor.AddTriggeredAbility(unit, type, new(1));
        Try(battle, battle.Runner.PlaybookDatabase.LoadPlaybook(type)!, unit, enemy);
    });

    [Fact]
    public void PlaybooksOfSingleUnits() => TryAll<UnitSpecificBehaviourType>(
        type => _registrations.Build(type) != null,
        (battle, type, unit, enemy) => Try(battle, battle.Runner.PlaybookDatabase.LoadPlaybook(type)!, unit, enemy));

    /// <summary>
    /// Asks for movement, for attacks with and without a damage prediction, on a unit and on a bare
    /// tile, and for a repair of the unit by itself. The weights are empty throughout, so a
    /// playbook has to cope with names that are not configured.
    /// </summary>
    private static void Try(Battle battle, ITriggeredAbilityPlaybook playbook, IEntity unit, IEntity enemy)
    {
        var query = battle.Runner.BattleQuery;
        var positions = query.GetCurrentAndMovablePositionsFor(unit);
        var attack = ActiveAbilityType.Brem_NormalAttack;
        foreach (var position in positions)
        {
            playbook.CalculateMovementUtility(new(unit, position, enemy, null, null), []);
            playbook.CalculateAttackUtility(UtilityAttackCase.ForDamagePrediction(unit, position, enemy, query.GetNormalAttackPrediction(unit, enemy, position), attack), []);
            playbook.CalculateAttackUtility(UtilityAttackCase.Base(unit, position, enemy, attack), []);
            playbook.CalculateAttackUtility(UtilityAttackCase.Base(unit, position, position.MainTile!, attack), []);
            var repair = UtilityAttackCase.ForRepairPrediction(unit, position, unit, query.GetRepairPrediction(unit, position, unit, 1, HealScope.Unit), attack);
            playbook.CalculateRepairUtility(repair, []);
            playbook.CalculateRepairUtilityForTarget(repair, []);
        }
        // Filtering comes last here, so the questions above also cover positions that the playbook
        // would have removed.
        playbook.FilterMovementTiles(unit, ref positions);
        Assert.NotEmpty(positions);
    }

    /// <param name="attempt">Gets the battle, the ability, a unit, and an enemy next to it.</param>
    private static void TryAll<T>(Func<T, bool> exists, Action<Battle, T, IEntity, IEntity> attempt) where T : struct, Enum
    {
        var failures = new StringBuilder();
        foreach (var type in Enum.GetValues<T>())
        {
            if (!exists(type)) continue;
            try
            {
                var (battle, unit, enemy) = Board();
                attempt(battle, type, unit, enemy);
            }
            catch (Exception e)
            {
                // The assertions inside an attempt throw as well, so they end up here with the
                // type's name and the loop goes on to the next type.
                failures.AppendLine($"{type}: {e.GetType().Name}: {e.Message} {e.StackTrace?.Split('\n')[0].Trim()}");
            }
        }
        Assert.True(failures.Length == 0, failures.ToString());
    }
}
