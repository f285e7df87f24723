/*
 * Sets up a two-player match for tests of single operations, with the services around them
 * stubbed. Queries pass through a stub to the real Board.Query, so a test can replace one answer
 * and keep the rest. The processor is a stub too: a member executes its operation once Run has
 * named it, or just writes a line once Note has. Operations get this same processor, so the calls
 * they make to one another reach the same entries and the same Log. Tests build the bench, name
 * members, place units, execute, and then compare Log, Errors or Draws.
 */
using System.Reflection;
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// A board with a human and a computer player, real queries, and the operations that a test asks for. What happens is kept as one list of texts;
/// abilities and effects hear of everything and do nothing unless a test says so.
/// </summary>
internal sealed class MatchBench
{
    public readonly QueryBoard Board;
    public readonly IOperationProcessor Processor;
    public readonly EntityServices Services;
    public readonly Fake Operations, Prediction, Attack, Ai, Abilities, Effects, DamageQuery, Random;

    /// <summary>Gives the real answers where a test has no other.</summary>
    public readonly Fake Query;

    /// <summary>
    /// Steps as "PickUnit 12 SpawnPointDraft_TileId=3", groups as "Damage 12 {" and "}", triggers as "!UnitDeath", operations that are not
    /// run as "FinishMatch(WonMatch, 27)".
    /// </summary>
    public readonly List<string> Log = [];

    public readonly List<string> Errors = [];
    /// <summary>
    /// Called by Evaluate after the trigger has been written to Log, while the operation is still
    /// running, so a test can change the state in the middle of it.
    /// </summary>
    public Action<EventTriggerType, AbilityEntities> OnTrigger = (_, _) => { };

    /// <summary>The bounds of all draws, such as "3-8"; each draw gives the lower one unless the test has answers.</summary>
    public readonly List<string> Draws = [];

    /// <summary>
    /// Taken in order, one for each draw, without a check against the bounds.
    /// </summary>
    public readonly Queue<int> DrawAnswers = [];

    /// <summary>
    /// Operations by type name, created at the first call and then reused, so whatever an instance
    /// remembers lasts as long as the bench.
    /// </summary>
    private readonly Dictionary<string, object> _operations = [];
    /// <summary>
    /// The lists belong to the groups that the constructor puts into the spawn point set, so a
    /// point added later lands there. Players from AddPlayer have no entry.
    /// </summary>
    private readonly Dictionary<EntityId, List<SpawnPointConfiguration>> _spawnPoints = [];

    public MatchBench(params string[] rows)
    {
        Board = new(rows.Length > 0 ? rows : ["00000", "00000", "00000"]);
        State.GetFirstWithComponent<ActivePlayersComponent>().PlayerIds.AddRange([Human.Id, Computer.Id]);
        var spawnPointSet = new SpawnPointSetConfiguration();
        foreach (var player in State.GetPlayers())
        {
            var component = player.GetComponent<PlayerComponent>();
            Configuration.Player.Players[component.PlayerId] = new() { PlayerType = component.Type, TeamId = component.TeamId };
            var group = new SpawnPointGroupConfiguration { TeamWithPlayerIndex = component.TeamId.GetTeamWithPlayerIndex(TeamPlayerIndex.Player1) };
            _spawnPoints.Add(player.Id, group.SpawnPoints);
            spawnPointSet.SpawnPointGroups.Add(group);
        }
        Board.Query.Initialize(
            Board.Movement, null!, Board.Effects.Object, null!, null!, null!, Configuration, spawnPointSet, [], Configuration.Victory, Configuration.Turn);

        var log = Fake.Of<IKalnLogger>(out var logStub);
        logStub["Log"] = args => Add(Errors, (string)args[0]!);
        var events = Fake.Of<IStreamDispatcher>(out var eventStub);
        // Tags are written in the order in which they were added, which makes that order part of
        // what a test compares.
        eventStub["Action"] = args =>
            Add(Log, $"{args[0]} {(int)(EntityId)args[1]!} {string.Join(' ', ((OrderedDictionary<TagKey, int>)args[2]!).Select(tag => $"{tag.Key}={tag.Value}"))}".TrimEnd());
        eventStub["StartGroup"] = args => Add(Log, $"{args[0]} {(int)(EntityId)args[1]!} {args[2]}".TrimEnd() + " {");
        eventStub["FinishGroup"] = _ => Add(Log, "}");
        var random = Fake.Of<IPseudoRNG>(out Random);
        // With one argument the lower bound is 0: Next(6) is recorded as "0-6", Next(3, 8) as
        // "3-8".
        Random["Next"] = args => Draw(args.Length == 1 ? 0 : (int)args[0]!, (int)args[^1]!);
        Random["NextElement"] = args => ((System.Collections.IList)args[0]!)[Draw(0, ((System.Collections.IList)args[0]!).Count)];

        var query = Fake.Of<IBattleQuery>(out Query);
        // Overloads share one entry, and Call picks among them by the arguments. The loop has to
        // stay above the fixed answers that follow, since it would overwrite them.
        foreach (var name in typeof(IBattleQuery).GetMethods().Select(method => method.Name).Distinct())
            Query[name] = args => Call(Board.Query, name, args);
        foreach (var name in new[] { "IsMeleeAttack", "IsRangedAttack" }) Query[name] = _ => false;
        Query["GetGroupUnitRemainingMemberCount"] = _ => 1;
        Query["GetDamageProfileOrDefault"] = args => new DamageProfile((DamageProfileType)args[0]!, 0, null);
        Query["GetAttackHits"] = args => args[^1];

        Processor = Fake.Of<IOperationProcessor>(out Operations);
        Services = new EntityServices(
            Placeholder.Of<IEntitiesFactory>(), Fake.Of<IAbilitiesDatabase>(out Abilities), Fake.Of<IEffectsDatabase>(out Effects),
            Fake.Of<IDamagePrediction>(out Prediction), random, Fake.Of<IAiControl>(out Ai), Board.Pathfinders, events, Board.Movement,
            Fake.Of<IAttackQuery>(out Attack), query, Fake.Of<IEffectsQuery>(out var effectsQuery), Fake.Of<IDamagePredictionQuery>(out DamageQuery), log,
            Placeholder.Of<ISystemActionDispatcher>(), Placeholder.Of<ICacheInvalidator>(), Placeholder.Of<IAbilityAndEffectCache>(), Placeholder.Of<ITargetingQuery>(),
            Placeholder.Of<IBattleDataReporter>());
        effectsQuery["GetActiveEffectsWithTargets"] = _ => new List<EffectWithTarget>();
        Operations["EvaluateAbilities"] = Evaluate;
        Operations["EvaluateAbilitiesImmediately"] = Evaluate;
        Run("UpdateUnitMembers", "KillUnit", "RecordKill", "RemoveUnit", "RemoveUnitFromTiles", "FinishUnitTurn", "SetUnitPosition");
        // One operation serves both members; the flag added behind the member's own arguments
        // tells them apart.
        Run<MarkUnitAsNoActionAvailableOperation>("MarkUnitAsNoActionAvailable", false);
        Run<MarkUnitAsNoActionAvailableOperation>("MarkUnitAsActionAvailable", true);
    }

    public MatchState State => Board.State;
    public IEntity Human => Board.Human;
    public IEntity Computer => Board.Computer;
    public TurnComponent Turn => State.GetMatchTurn();
    public BattleConfiguration Configuration => Board.Configuration;
    public DraftConfiguration Drafting => Configuration.Player.Players[Human.GetComponent<PlayerComponent>().PlayerId].Drafting;

    /// <summary>A unit with 10 health.</summary>
    public IEntity Unit(IEntity player, string places, params UnitTrait[] traits)
    {
        var unit = Board.Unit(player, places);
        foreach (var trait in traits) unit.GetComponent<UnitComponent>().Traits.Add(trait);
        return unit;
    }

    /// <summary>
    /// The new player's PlayerId is the player count plus one, taken before the player is added, so
    /// a third player gets 3. No spawn point group is made, so AddSpawnPoint throws for this
    /// player.
    /// </summary>
    public IEntity AddPlayer(PlayerType type, TeamId team)
    {
        var player = Blueprints.Player((EntityId)State.GetMatch().NextId());
        var component = player.GetComponent<PlayerComponent>();
        (component.Type, component.TeamId, component.PlayerId) = (type, team, (PlayerId)(State.GetPlayers().Count + 1));
        State.Add(player);
        State.GetFirstWithComponent<ActivePlayersComponent>().PlayerIds.Add(player.Id);
        Configuration.Player.Players[component.PlayerId] = new() { PlayerType = type, TeamId = team };
        Configuration.Player.TurnOrder.Add(component.PlayerId);
        return player;
    }

    public void AddSpawnPoint(IEntity player, int column, int row, SpawnPointType type = SpawnPointType.Default) =>
        _spawnPoints[player.Id].Add(new() { Column = column, Row = row, SpawnPointType = type });

    /// <summary>
    /// Gives a new instance at each call, apart from those that Run keeps. Its calls to other
    /// operations still go through Processor.
    /// </summary>
    public T Make<T>() => (T)Create(typeof(T));

    /// <summary>Members of the processor that run the operation of the same name.</summary>
    public void Run(params string[] members)
    {
        // The member name leads to the type: "KillUnit" becomes KalnBattle.KillUnitOperation. A
        // name without such a type throws here and not at the first call.
        foreach (var member in members) Run(member, typeof(IOperationProcessor).Assembly.GetType($"KalnBattle.{member}Operation", throwOnError: true)!, []);
    }

    /// <param name="more">Arguments that the operation takes after those of the member.</param>
    public void Run<T>(string member, params object[] more) => Run(member, typeof(T), more);

    /// <summary>Members of the processor that only leave a note, and give the default answer.</summary>
    public void Note(params string[] members)
    {
        foreach (var member in members)
            Operations[member] = args =>
            {
                Log.Add($"{member}({string.Join(", ", args.Select(argument => argument is IEntity entity ? ((int)entity.Id).ToString() : argument))})");
                var type = typeof(IOperationProcessor).GetMethods().First(method => method.Name == member).ReturnType;
                // Value types get a default instance, because null cannot stand for them; void and
                // reference types get null.
                return type.IsValueType && type != typeof(void) ? Activator.CreateInstance(type) : null;
            };
    }

    /// <summary>What has happened since the last call.</summary>
    public string TakeLog()
    {
        var text = string.Join('\n', Log);
        Log.Clear();
        return text;
    }

    private void Run(string member, Type type, object[] more) => Operations[member] = args =>
    {
        if (!_operations.TryGetValue(type.Name, out var operation)) _operations.Add(type.Name, operation = Create(type));
        return Call(operation, "Execute", [.. args, .. more]);
    };

    /// <summary>
    /// Invokes the first public method of that name whose parameters fit, and throws if there is
    /// none. DoNotWrapExceptions lets an operation's own exception reach the test instead of a
    /// TargetInvocationException, which an Assert.Throws for the exact type depends on.
    /// </summary>
    private static object? Call(object service, string name, object?[] args) =>
        service.GetType().GetMethods().First(method => method.Name == name && Fits(method.GetParameters(), args))
            .Invoke(service, BindingFlags.DoNotWrapExceptions, null, args, null);

    /// <summary>
    /// The number of arguments has to match, so optional parameters must be passed as well. Null
    /// fits any parameter, so where it leaves two overloads open, the first one found is taken.
    /// </summary>
    private static bool Fits(ParameterInfo[] parameters, object?[] args) =>
        parameters.Length == args.Length && parameters.Zip(args).All(pair => pair.Second == null || pair.First.ParameterType.IsInstanceOfType(pair.Second)
            || Nullable.GetUnderlyingType(pair.First.ParameterType)?.IsInstanceOfType(pair.Second) == true);

    /// <summary>
    /// Three constructor parameters mean services, state and processor; with any other count the
    /// configuration is passed as a fourth argument.
    /// </summary>
    private object Create(Type type) => type.GetConstructors()[0].GetParameters().Length == 3
        ? Activator.CreateInstance(type, Services, State, Processor)!
        : Activator.CreateInstance(type, Services, State, Processor, Configuration)!;

    private object? Evaluate(object?[] args)
    {
        // A BattleEvent in first place carries its own trigger. Otherwise the first trigger among
        // the arguments counts, and a call with neither throws.
        var trigger = args[0] is BattleEvent battleEvent ? battleEvent.Trigger : args.OfType<EventTriggerType>().First();
        Log.Add("!" + trigger);
        OnTrigger(trigger, args.OfType<AbilityEntities>().FirstOrDefault());
        return null;
    }

    private int Draw(int min, int max)
    {
        Draws.Add($"{min}-{max}");
        return DrawAnswers.TryDequeue(out var answer) ? answer : min;
    }

    private static object? Add(List<string> list, string text)
    {
        list.Add(text);
        return null;
    }
}
