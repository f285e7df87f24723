/*
 * Sets up a small match in which the operations that add, move, transform and remove units are
 * real, while the services around them are fakes with fixed answers. The constructor builds the
 * state first, then the services, then the query answers, and last the table of operations,
 * because each stage uses the one before. An operation that calls the processor comes back into
 * that table, so nested operations run for real too. Reported stream actions end up as text in
 * Steps, ability events in Triggers and logged messages in Errors. Tests place units with Unit,
 * run an operation and read those lists.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// One row of tiles, two players, and the operations that bring units onto the board and move them. What other operations and
/// queries would do is answered in the simplest way.
/// </summary>
internal sealed class Bench
{
    public readonly MatchState State = new();
    public readonly List<IEntity> Tiles = [];
    public readonly IEntity Human, Computer;
    public readonly IOperationProcessor Processor;
    public readonly EntityServices Services;
    /// <summary>
    /// Open to the tests, which can replace a single answer by assigning to its name.
    /// </summary>
    public readonly Fake Query, Operations;

    /// <summary>"ChangePosition 12 Unit_Foot_Tile_Id_1=3 Is_Last_Tile=1"; groups as "AddUnit 12 {" and "}".</summary>
    public readonly List<string> Steps = [];

    /// <summary>Events that abilities could react to, in order.</summary>
    public readonly List<EventTriggerType> Triggers = [];

    public readonly List<string> Errors = [];
    public Action<EventTriggerType>? OnTrigger;
    /// <summary>
    /// Counts how often the random generator was asked, since its results alone would not show it.
    /// </summary>
    public int Draws;

    /// <summary>The unit that the next one to be built starts as.</summary>
    public Action<IEntity>? Configure;

    public Bench(int width = 6)
    {
        // The match has to be in the state before anything else is built, because NextId takes its
        // numbers from it.
        State.Add(Blueprints.Match((EntityId)1));
        State.GetMatch().Stage = MatchStage.Running;
        Human = Player(PlayerType.Human, TeamId.Team1_Default);
        Computer = Player(PlayerType.AI, TeamId.Team2_DefaultEnemy);
        State.GetMatchTurn().SetCurrentPlayer(Human.Id);
        for (var column = 0; column < width; column++)
        {
            var tile = Blueprints.Tile(NextId());
            // Column and index in Tiles are the same number. Between and GetTileAt rely on that.
            tile.GetComponent<PositionComponent>().Coordinate = new(column, 0);
            State.Add(tile);
            State.AddToPools(tile, EntityPool.Tiles);
            Tiles.Add(tile);
        }

        var log = Fake.Of<IKalnLogger>(out var logStub);
        // Keeps the message only, whatever else is passed to Log, so a clean run must log nothing
        // at all.
        logStub["Log"] = args =>
        {
            Errors.Add((string)args[0]!);
            return null;
        };
        var events = Fake.Of<IStreamDispatcher>(out var eventStub);
        eventStub["Action"] = args => Record($"{args[0]} {(int)(EntityId)args[1]!} {string.Join(' ', ((OrderedDictionary<TagKey, int>)args[2]!).Select(t => $"{t.Key}={t.Value}"))}".TrimEnd());
        // Trimming comes before the brace is added, so a group without further text still reads
        // "AddUnit 12 {".
        eventStub["StartGroup"] = args => Record($"{args[0]} {(int)(EntityId)args[1]!} {args[2]}".TrimEnd() + " {");
        eventStub["FinishGroup"] = _ => Record("}");

        var factory = Fake.Of<IEntitiesFactory>(out var factoryStub);
        factoryStub["Build"] = args =>
        {
            var id = (EntityId)args[0]!;
            // Any type other than Unit is built as a machine.
            var entity = (EntityType)args[1]! == EntityType.Unit ? Blueprints.Unit(id) : Blueprints.Machine(id);
            if (entity.TryGetComponent<HealthComponent>(out var health)) health.Initialize(100);
            entity.GetBaseUnitComponent()!.Id = (string)args[2]!;
            // Runs last, so a test can override the id and the 100 health set above. It stays in
            // force until Unit clears it, which means that units built by the operation under test
            // get it as well.
            Configure?.Invoke(entity);
            return entity;
        };
        var random = Fake.Of<IPseudoRNG>(out var randomStub);
        // Returns its first argument, so every draw is predictable.
        randomStub["Next"] = args =>
        {
            Draws++;
            return args[0];
        };
        var abilities = Fake.Of<IAbilitiesDatabase>(out var abilitiesStub);
        var ability = Fake.Of<IActiveAbility>(out var abilityStub);
        abilityStub["CanStillBeUsed"] = _ => true;
        abilitiesStub["GetActive"] = _ => ability;
        abilitiesStub["GetConfig"] = _ => new AbilityConfiguration(AbilityConstantType.munitionsCost, 3);
        var pathfinders = Fake.Of<IPathfinders>(out var pathStub);
        // The path runs straight along the row and pays no heed to units or holes on it.
        pathStub["GetPath"] = args => Between((IEntity)args[2]!, (IEntity)args[3]!);
        var prediction = Fake.Of<IDamagePrediction>(out var predictionStub);
        predictionStub["GetKnockback"] = _ => 7;
        var effects = Fake.Of<IEffectsQuery>(out var effectsStub);
        effectsStub["GetEffectsBySourceEntity"] = _ => new List<EffectWithTarget>();

        // Query gets its value inside this call, so the answers can only be filled in afterwards.
        Services = new EntityServices(
            factory, abilities, Placeholder.Of<IEffectsDatabase>(), prediction, random, Placeholder.Of<IAiControl>(), pathfinders, events, Placeholder.Of<IMovementQuery>(),
            Placeholder.Of<IAttackQuery>(), Fake.Of<IBattleQuery>(out Query), effects, Placeholder.Of<IDamagePredictionQuery>(), log,
            Placeholder.Of<ISystemActionDispatcher>(), Placeholder.Of<ICacheInvalidator>(), Placeholder.Of<IAbilityAndEffectCache>(), Placeholder.Of<ITargetingQuery>(),
            Placeholder.Of<IBattleDataReporter>());
        // Has to exist before RunOperations, because the operations receive it through Make and
        // keep calling it.
        Processor = Fake.Of<IOperationProcessor>(out Operations);
        AnswerQueries();
        RunOperations();
    }

    /// <summary>
    /// Passes in the fields as they are at this moment, so all three must already be set.
    /// </summary>
    public T Make<T>(Func<IEntityServices, IMatchState, IOperationProcessor, T> constructor) => constructor(Services, State, Processor);

    /// <summary>A unit that stands on the tiles without any announcement.</summary>
    public IEntity Unit(IEntity owner, params int[] columns)
    {
        var stage = State.GetMatch().Stage;
        // The unit is added through the real operation but in the setup stage, and the former
        // stage is put back afterwards.
        State.GetMatch().Stage = MatchStage.Setup;
        var unit = Processor.AddUnit("unit", columns.Select(column => Tiles[column].Id).ToList(), owner.Id, SpawnSource.Unknown).UnitAdded!;
        State.GetMatch().Stage = stage;
        // Drops everything recorded so far, including entries from before this call, so place all
        // units before the part to be checked. Errors and Draws are kept.
        Steps.Clear();
        Triggers.Clear();
        Configure = null;
        return unit;
    }

    /// <summary>
    /// Replaces any Configure that a test has set. The unit belongs to the computer, so it is an
    /// enemy to the human player's units.
    /// </summary>
    public IEntity Steppable(int column)
    {
        Configure = unit => unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Steppable);
        return Unit(Computer, column);
    }

    public int[] ColumnsOf(IEntity unit) => [.. unit.GetTiles(State).Select(tile => tile.GetCoordinates().Column)];

    /// <summary>The steps of one kind.</summary>
    public string[] StepsOf(StepType type) => [.. Steps.Where(step => step.Split(' ')[0] == type.ToString())];

    private EntityId NextId() => (EntityId)State.GetMatch().NextId();

    private IEntity Player(PlayerType type, TeamId team)
    {
        var player = Blueprints.Player(NextId());
        var component = player.GetComponent<PlayerComponent>();
        (component.Type, component.TeamId) = (type, team);
        State.Add(player);
        return player;
    }

    /// <summary>
    /// Returns null so that it can serve directly as the answer of a stub.
    /// </summary>
    private object? Record(string step)
    {
        Steps.Add(step);
        return null;
    }

    /// <summary>
    /// Both ends are included and the order runs from the first argument to the second. From column
    /// 4 to column 1 it takes the range 1 to 4 and reverses it. Equal tiles give a list of one.
    /// Both tiles must belong to the row, or GetRange throws.
    /// </summary>
    private List<IEntity> Between(IEntity from, IEntity to)
    {
        int first = Tiles.IndexOf(from), last = Tiles.IndexOf(to);
        var path = Tiles.GetRange(Math.Min(first, last), Math.Abs(last - first) + 1);
        if (last < first) path.Reverse();
        return path;
    }

    private void AnswerQueries()
    {
        // A missing tile counts as not walkable, so callers may ask beyond the edge.
        Query["IsWalkableTile"] = args => ((IEntity?)args[0])?.IsWalkable() ?? false;
        Query["GetSteppableUnits"] = args =>
        {
            // A set, so a unit that covers two of the tiles is listed once.
            var found = new OrderedSet<IEntity>();
            foreach (var tile in (List<IEntity>)args[0]!)
                if (tile.GetSteppableUnit(State, out var unit)) found.Add(unit);
            return found;
        };
        Query["GetGroupUnitRemainingMemberCount"] = _ => 1;
        Query["GetGroupUnitMaxHealthWithRemainingMembers"] = _ => 60;
        Query["GetMaximumReviveHealth"] = _ => 60;
        Query["GetAdjacentEnemies"] = _ => new OrderedSet<IEntity>();
        Query["GetConnectedPathTo"] = args => Between((IEntity)args[1]!, (IEntity)args[2]!);
        // Between counts both ends, so one less is the number of steps: columns 1 and 4 give 4
        // tiles and distance 3.
        Query["GetDistance"] = args => Between((IEntity)args[0]!, (IEntity)args[1]!).Count - 1;
        // True as soon as one of the tiles is reserved and the reservation is not for this unit.
        Query["IsTileReservedForAnotherUnit"] = args =>
            ((List<IEntity>)args[0]!).Exists(tile => tile.IsTileReserved() && !tile.IsTileReservedForUnit((IEntity)args[1]!));
        Query["AreFriends"] = args => ((IEntity)args[0]!).IsFriend((IEntity)args[1]!, State);
        // Looks at the main tiles only. Exactly two tiles between them, ends included, means
        // neighbours; the same tile would give one.
        Query["AreEntitiesAdjacent"] = args => Between(((IEntity)args[0]!).GetMainTile(State)!, ((IEntity)args[1]!).GetMainTile(State)!).Count == 2;
        // Only the column is looked at. Past the right end the answer is null, as at the edge of a
        // board.
        Query["GetTileAt"] = args => (int)args[0]! < Tiles.Count ? Tiles[(int)args[0]!] : null;
        Query["CanBeResurrected"] = _ => true;
        Query["HasPlayerEnoughAmmo"] = _ => true;
        Query["GetAllUnits"] = args =>
        {
            var units = new OrderedSet<IEntity>();
            // The comparison is between nullable ids, so asking for null finds the units without
            // an owner.
            foreach (var unit in State.GetPool(EntityPool.AllUnits))
                if (unit.GetCurrentOwnerEntityId() == (EntityId?)args[0]) units.Add(unit);
            return units;
        };
    }

    /// <summary>
    /// Creates one instance of each operation and routes the processor's methods to it by name. The
    /// argument positions in the casts must match the parameters of the processor's methods,
    /// because nothing checks them until the call.
    /// </summary>
    private void RunOperations()
    {
        var setPosition = Make((a, b, c) => new SetUnitPositionOperation(a, b, c));
        var lift = Make((a, b, c) => new RemoveUnitFromTilesOperation(a, b, c));
        var remove = Make((a, b, c) => new RemoveUnitOperation(a, b, c));
        var add = Make((a, b, c) => new AddUnitOperation(a, b, c));
        var transform = Make((a, b, c) => new TransformUnitOperation(a, b, c));
        var members = Make((a, b, c) => new UpdateUnitMembersOperation(a, b, c));
        var toRarity = Make((a, b, c) => new TransformUnitToConfigIdOperation(a, b, c));
        var removeMachine = Make((a, b, c) => new RemoveMachineOperation(a, b, c));

        // The second argument may be a list of tiles or a single tile, which is wrapped into a
        // list.
        Operations["SetUnitPosition"] = Run(args => setPosition.Execute((IEntity)args[0]!, args[1] as List<IEntity> ?? [(IEntity)args[1]!], (bool)args[2]!));
        Operations["RemoveUnitFromTiles"] = Run(args => lift.Execute((IEntity)args[0]!, (bool)args[1]!));
        Operations["RemoveUnitsFromTiles"] = Run(args => lift.Execute((List<IEntity>)args[0]!, (bool)args[1]!));
        Operations["RemoveUnit"] = Run(args => remove.Execute((IEntity)args[0]!, (bool)args[1]!, (bool)args[2]!));
        Operations["RemoveMachine"] = Run(args => removeMachine.Execute((IEntity)args[0]!, (bool)args[1]!, (bool)args[2]!));
        Operations["AddUnit"] = args => new AddUnitResult(add.Execute(
            (string)args[0]!, (List<EntityId>)args[1]!, (EntityId)args[2]!, (SpawnSource)args[3]!, (AddUnitOptions)args[4]!));
        Operations["TransformUnit"] = Run(args => transform.Execute((IEntity)args[0]!, (List<StatModifier>)args[1]!, (bool)args[2]!));
        Operations["UpdateUnitMembers"] = Run(args => members.Execute((IEntity)args[0]!));
        Operations["TransformUnitToRarity"] = Run(args => toRarity.Execute((IEntity)args[0]!, (Rarity)args[1]!));
        // Traits are changed directly on the component, so no step is recorded for them.
        Operations["AddTrait"] = Run(args => ((IEntity)args[0]!).GetBaseUnitComponent()!.Traits.Add((UnitTrait)args[1]!));
        Operations["RemoveTrait"] = Run(args => ((IEntity)args[0]!).GetBaseUnitComponent()!.Traits.Remove((UnitTrait)args[1]!));
        // Runs the action on the spot, so its steps appear in the order in which they happen.
        Operations["CreateAtomicGroup"] = Run(args => ((Action)args[1]!)());
        Operations["KillUnit"] = Run(args => Kill((IEntity)args[1]!));
        Operations["EvaluateAbilities"] = Run(Evaluate);
        Operations["EvaluateAbilitiesImmediately"] = Run(Evaluate);
        // Only notes the damage. Health stays as it is, so a unit never dies from this.
        Operations["DealDamage"] = args =>
        {
            Record($"Damage {(int)((IEntity)args[1]!).Id} {((DealDamageInfo)args[2]!).Damage}");
            return default(OperationResult);
        };
    }

    public void Kill(IEntity unit)
    {
        // Flag and health are set before the removal, so that the operation already sees a dead
        // unit. The pool of the dead is filled after it.
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        Processor.RemoveUnit(unit, false, false);
        State.AddToPools(unit, EntityPool.DeadUnits);
    }

    private void Evaluate(object?[] args)
    {
        // Finds the event by its type, since its position differs between calls. A call without
        // one throws.
        var trigger = args.OfType<EventTriggerType>().First();
        // Recorded before the callback runs, so events that the callback causes come later in the
        // list.
        Triggers.Add(trigger);
        OnTrigger?.Invoke(trigger);
    }

    /// <summary>
    /// Turns an action without a result into a stub answer that returns null.
    /// </summary>
    private static Func<object?[], object?> Run(Action<object?[]> action) => args =>
    {
        action(args);
        return null;
    };
}
