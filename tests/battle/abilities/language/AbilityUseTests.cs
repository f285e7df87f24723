/*
 * Single ability steps are run by one unit against two neighbouring enemies, and the outcome is
 * read from the units, the flags and the order of events. Run plays a step in the real battle with
 * _unit acting and _enemy as the target. Where only the calls of a step matter, or a condition
 * must be forced, a fake processor or query takes the place of the real one. Watch is passed into
 * steps that accept a behaviour, to record whom they call it for.
 */
namespace KalnBattle.Tests;

/// <summary>Steps that bring units, use abilities, and share hits and stats out.</summary>
public class AbilityUseTests
{
    private readonly Battle _battle = new();
    private readonly Piece _unit, _enemy, _other;

    public AbilityUseTests()
    {
        _unit = _battle.Add(Battle.You, 4, 4);
        _enemy = _battle.Add(Battle.Foe, 4, 5);
        _other = _battle.Add(Battle.Foe, 5, 5);
        _battle.Define("Wolf");
        _battle.Define("Mine", unit => unit.Traits.Add(UnitTrait.Steppable));
    }

    private DSLFactory DSL => _battle.DSL;

    /// <summary>
    /// The tiles lie in row 0, away from the three units placed by the constructor, so spawning
    /// finds them empty.
    /// </summary>
    private TargetsSelector Tiles(params int[] columns) => DSL.Get([.. columns.Select(column => _battle.Tile(column, 0))]);

    private OperationResult Run(IAbilityBehaviour step) => _battle.Run(step, _unit, _enemy);

    [Theory]
    [InlineData("Wolf", true)]
    [InlineData("Mine", false)]
    public void OneUnitComesToEachTileAndWaitsForItsNextTurn(string id, bool waits)
    {
        var met = new List<IEntity>();
        // Column 3 is given twice but receives one unit, so four tiles bring three units. The
        // extra behaviour runs once for each of them, in the same order, with the new unit as the
        // active target.
        var spawned = Run(DSL.Spawn(DSL.Caster, Tiles(1, 3, 3, 5), id, new()
        {
            OverrideStats = [new(StatType.Health, StatPart.Initial, 5)],
            OverrideStatsFormulas = [new(StatType.Attack, StatPart.Initial, DSL.Direct(77))],
            Behaviour = new Watch(entities => met.Add(entities.ActiveTarget!)),
        })).SpawnedUnits!;
        Assert.Equal(["1", "3", "5"], spawned.Select(unit => unit.GetMainTile(_battle.State)!.GetCoordinates().Column.ToString()));
        Assert.Equal(spawned, met);
        Assert.All(spawned, unit =>
        {
            Assert.Equal((5, 77), (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Attack, StatPart.Current)));
            // A spawned unit has its turn marked as finished, except one with the Steppable trait,
            // such as the mine.
            Assert.Equal(waits, unit.HasFlag(UnitFlag.TurnFinished));
            Assert.Same(_battle.Player(Battle.You), unit.GetOriginalPlayer(_battle.State));
        });
    }

    /// <summary>
    /// An enemy selected by both attacks gets both inside one pair of StartAttack and FinishAttack,
    /// so whatever reacts to an attack sees one and not two. An enemy selected only by the first
    /// attack gets a pair with that alone.
    /// </summary>
    [Fact]
    public void WhoIsHitByBothAttacksIsAttackedOnce()
    {
        var strikes = new List<string>();
        var processor = Fake.Of<IOperationProcessor>(out var stub);
        stub.Called = (operation, arguments) => strikes.Add($"{operation} {arguments[1]}");
        var series = DSL.SortedAttackSeries(
            DSL.Caster, DSL.Get([_enemy.Entity, _other.Entity]), new Watch(entities => strikes.Add($"first {entities.ActiveTarget}")),
            DSL.Get(_enemy.Entity), new Watch(entities => strikes.Add($"second {entities.ActiveTarget}")));
        // Without a caster the series does nothing at all and does not even start an attack.
        series.Execute(new(), processor);
        Assert.Empty(strikes);
        series.Execute(new(caster: _unit.Entity), processor);
        Assert.Equal(
            [$"StartAttack {_enemy}", $"first {_enemy}", $"second {_enemy}", $"FinishAttack {_enemy}", $"StartAttack {_other}", $"first {_other}", $"FinishAttack {_other}"],
            strikes);
    }

    /// <summary>
    /// The key may come from a number or a text, and 7 is stored as "7". A condition is stored as
    /// its result. Active and triggered abilities keep separate stores, so the 7 of the first is
    /// not found in the second.
    /// </summary>
    [Fact]
    public void ActorsRememberNumbersByKey()
    {
        Run(DSL.SetPersistentData(ActiveAbilityType.Duel, DSL.Caster, DSL.Direct(7), DSL.Direct(3)));
        Run(DSL.SetPersistentData(TriggeredAbilityType.Parry, DSL.Caster, DSL.Get("seen"), DSL.OwnerIsAlive()));
        Assert.Equal(3, _unit.Entity.GetComponent<ActiveAbilityComponent>().TryGetPersistData<int>("7"));
        Assert.True(_unit.Entity.GetComponent<TriggeredAbilityComponent>().TryGetPersistData("seen"));
        Assert.Null(_unit.Entity.GetComponent<TriggeredAbilityComponent>().TryGetPersistData<int>("7"));
    }

    /// <summary>
    /// Offers of 20, 80 and 30 arrive in turn. The 80 is limited to 50 and replaces the 20, and the
    /// later 30 is lower and changes nothing.
    /// </summary>
    [Fact]
    public void TheBestOfferToComeBackCounts()
    {
        var query = Fake.Of<IBattleQuery>(out var stub);
        stub["GetMaximumReviveHealth"] = _ => 50;
        // The target is alive in this battle, so the fake query has to say that it can be revived.
        stub["CanBeRevived"] = _ => true;
        foreach (var health in new[] { 20, 80, 30 })
            Run(new ReviveBehaviour(DSL.Caster, DSL.Target, DSL.Direct(health), HealType.Any, _battle.State, query, null, null));
        var pending = _enemy.Entity.GetComponent<UnitComponent>().PendingRevive;
        Assert.Equal((50, _unit.Id), (pending?.Health, pending?.TriggeringCaster));
    }

    /// <summary>
    /// Hands the entities of each call to the given action and reports an empty result, so it adds
    /// nothing to the step it is used in.
    /// </summary>
    private sealed class Watch(Action<AbilityEntities> action) : AbilityBehaviour
    {
        public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
        {
            action(entities);
            return default;
        }
    }
}
