using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// A battle between two people on a flat board, driven by messages alone. Add units and change the configuration first;
/// the battle is set up when something is asked of it, and starts with <see cref="Start"/> or the first move.
/// <code>
/// var battle = new Battle();
/// var knight = battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Sturdy));
/// var enemy = battle.Add(Battle.Foe, 4, 5);
/// battle.Attack(knight, enemy);
/// Assert.Equal(90, enemy.Health);
/// </code>
/// </summary>
public sealed class Battle
{
    public const int Size = 9;
    public const int Seed = 7;

    /// <summary>You begin.</summary>
    public static readonly PlayerId You = (PlayerId)11, Foe = (PlayerId)12, Environment = (PlayerId)13;

    private readonly List<(Piece Piece, AddUnitMessage Message)> _waiting = [];
    private readonly ErrorLog _log = new();
    private readonly IPseudoRNG _random;
    private KalnRunner? _runner;

    /// <param name="random">A generator of its own for draws that matter, such as <see cref="ScriptedRandom"/>.</param>
    public Battle(IPseudoRNG? random = null)
    {
        _random = random ?? new IntBasedMersenneTwister(Seed, recordStacktrace: false);
        Configuration = new()
        {
            Id = "test",
            Board = FlatBoard(),
            Tiles = [new("Grass", [], WalkableType.Walkable, [])],
            DefaultActiveAbility = ActiveAbilityType.Brem_NormalAttack,
        };
        AddPlayer(You, PlayerType.Human, TeamId.Team1_Default);
        AddPlayer(Foe, PlayerType.Network, TeamId.Team2_DefaultEnemy);
        AddPlayer(Environment, PlayerType.Environment, TeamId.Environment);
    }

    /// <summary>Change it as you like until the battle is set up.</summary>
    public BattleConfiguration Configuration { get; }

    public KalnRunner Runner => _runner ?? SetUp();
    public IMatchState State => Runner.Match.GetState();

    /// <summary>The words in which abilities are written, over this battle.</summary>
    public DSLFactory DSL
    {
        get
        {
            if (field != null) return field;
            var services = Runner.Services;
            field = new(State, _random, services.Events, Runner.InternalBattleQuery);
            field.Init(
                Runner.EffectsDatabase, Runner.OperationProcessor, Runner.AbilitiesDatabase, null!, Runner.TargetingQuery, Runner.AttackQuery,
                Runner.EffectsQuery, services);
            return field;
        }
    }

    /// <summary>Runs a step as if it were part of an ability of the unit. Who dies by it is dealt with at the next message.</summary>
    public OperationResult Run(IAbilityBehaviour step, Piece owner, Piece? target = null, AbilityOrEffect? ability = null)
    {
        if (State.IsNotStarted()) Start();
        State.StartPhase(PhaseType.ActiveAbility);
        var result = step.Execute(
            new(owner: owner.Entity, caster: owner.Entity, actor: owner.Entity, target: target?.Entity, currentAbilityOrEffect: ability),
            Runner.OperationProcessor);
        State.EndPhase(PhaseType.ActiveAbility);
        _log.Verify(ExpectErrors);
        return result;
    }

    /// <summary>All that the battle has told so far.</summary>
    public string Output => string.Concat(Runner.GetRecordedReplay()!.Messages.Select(step => step.OutputStream));

    /// <summary>Errors that the battle logged. One that <see cref="ExpectErrors"/> did not announce fails the test at once.</summary>
    public IReadOnlyList<string> Errors => _log.Errors;

    public bool ExpectErrors { get; set; }

    /// <summary>For those who want to hear the battle from its very first step.</summary>
    public Action<KalnRunner>? BeforeSetUp { get; set; }

    public IReadOnlyList<string> Warnings => _log.Warnings;

    /// <summary>Rejects what a player may not do, such as an order to the other's units. By default any unit may act at any time.</summary>
    public bool ChecksInput { get; init; }

    /// <summary>The configuration of a unit with health 100, attack 10 and one melee weapon of one hit.</summary>
    public static UnitConfiguration Soldier(string id) => new()
    {
        Id = id,
        Health = 100,
        Damage = 10,
        Movement = 3,
        Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 1 }],
    };

    /// <summary>Declares a kind of unit, for abilities that bring units of it.</summary>
    public Battle Define(string id, Action<UnitConfiguration>? configure = null)
    {
        if (_runner != null) throw new InvalidOperationException("Kinds of units must be known before the battle is set up");
        var unit = Soldier(id);
        configure?.Invoke(unit);
        Configuration.Units.Add(unit);
        return this;
    }

    /// <summary>Puts a soldier on the board, or what you make of it.</summary>
    /// <param name="moreFeet">The other tiles on which it stands.</param>
    public Piece Add(PlayerId player, int column, int row, Action<UnitConfiguration>? configure = null, params Position[] moreFeet)
    {
        var id = $"Unit{Configuration.Units.Count + 1}";
        Define(id, configure);
        return Add(id, player, column, row, moreFeet);
    }

    /// <summary>Puts a unit of a defined kind on the board, later ones too.</summary>
    public Piece Add(string id, PlayerId player, int column, int row, params Position[] moreFeet)
    {
        var piece = new Piece(this, column, row);
        var message = new AddUnitMessage(id, player, column, row) { SpawnSource = SpawnSource.Deployment };
        message.UnitFeetPositions!.AddRange(moreFeet);
        if (_runner == null) _waiting.Add((piece, message));
        else Place(piece, message);
        return piece;
    }

    public Battle Start()
    {
        Runner.StartMatch();
        return this;
    }

    public void Apply(IInputMessage message)
    {
        if (State.IsNotStarted() && message is not (AddUnitMessage or StartBattleMessage)) Start();
        Runner.Apply(message);
        _log.Verify(ExpectErrors);
    }

    public void Move(Piece unit, int column, int row) => Apply(new MoveUnitMessage(unit.Id, [new(column, row)], skipFlags: false));

    /// <summary>The unit's regular attack.</summary>
    public void Attack(Piece attacker, Piece target) => Use(attacker, attacker.Entity.GetNormalAttackType(), target.Entity);

    public void Use(Piece caster, ActiveAbilityType ability, Piece target) => Use(caster, ability, target.Entity);

    public void Use(Piece caster, ActiveAbilityType ability, IEntity target) =>
        Apply(new ActiveAbilityMessage(caster.Id, target.Id, ability, skipFlags: false));

    /// <summary>Damage that no ability has a part in.</summary>
    public void Strike(Piece attacker, Piece target, int damage, int hits = 1, DamageProfileType profile = DamageProfileType.Physical) =>
        Apply(new AbilityDamageMessage { CasterId = attacker.Id, TargetId = target.Id, Damage = damage, Hits = hits, DamageProfile = profile });

    public void AddEffect(IEntity target, EffectType effect, int turns = 1) => Apply(new AddTileEffectMessage(target.Id, effect, turns));

    /// <summary>Ends the player's turn, unless it has ended by itself because no unit can do anything more.</summary>
    public void EndTurn(PlayerId player)
    {
        if (State.IsNotStarted()) Start();
        if (State.GetCurrentPlayerId() == player) Apply(new EndTurnMessage());
    }

    /// <summary>Ends both players' turns, so that it is yours again.</summary>
    public void EndRound()
    {
        EndTurn(You);
        EndTurn(Foe);
    }

    /// <summary>All that the battle has come to, for comparing.</summary>
    public string Snapshot() => MatchStateJson.Write(State);

    public IEntity Tile(int column, int row) => State.GetTileAt(column, row) ?? throw new ArgumentException($"There is no tile at {column}/{row}");
    public IEntity Player(PlayerId player) => State.GetPlayer(player)!;

    private KalnRunner SetUp()
    {
        _runner = new KalnRunner(Configuration, recordBattleQuerySimulationRequests: false);
        BeforeSetUp?.Invoke(_runner);
        _runner.Initialize(Configuration, _random, null, new() { AddInputInterceptor = ChecksInput }, _log);
        foreach (var (piece, message) in _waiting) Place(piece, message);
        _log.Verify(ExpectErrors);
        return _runner;
    }

    private void Place(Piece piece, AddUnitMessage message)
    {
        Apply(message);
        piece.Found = Tile(piece.Column, piece.Row).GetUnit(State) ?? throw new InvalidOperationException($"{message} added nothing: {string.Join("; ", Errors)}");
    }

    private void AddPlayer(PlayerId id, PlayerType type, TeamId team)
    {
        Configuration.Player.Players.Add(id, new() { Name = type.ToString(), PlayerType = type, TeamId = team });
        Configuration.Player.TurnOrder.Add(id);
    }

    private static BattleConfigBoardConfiguration FlatBoard() => new()
    {
        Id = "flat",
        Width = Size,
        Height = Size,
        Tiles = [.. Enumerable.Range(0, Size).Select(_ => new BoardTilesConfiguration
        {
            Tile = [.. Enumerable.Range(0, Size).Select(_ => new BoardTileConfiguration { TileId = "Grass" })],
        })],
    };

    private sealed class ErrorLog : LoggerBase
    {
        public readonly List<string> Errors = [], Warnings = [];

        public void Verify(bool expected)
        {
            if (!expected && Errors.Count > 0) throw new InvalidOperationException("The battle logged errors: " + string.Join("; ", Errors));
        }

        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            if (level == LogLevel.Warning) Warnings.Add($"{message} {payload}".TrimEnd());
            // Not every ability and effect that the battlefield brings along is written yet.
            if (level == LogLevel.Error && !message.StartsWith("Can not load", StringComparison.Ordinal)) Errors.Add($"{message} {payload}".TrimEnd());
        }
    }
}

/// <summary>A unit of a <see cref="Battle"/>, known before the battle is set up.</summary>
public sealed class Piece(Battle battle, int column, int row)
{
    internal readonly int Column = column, Row = row;
    internal IEntity? Found;

    public IEntity Entity => Found ?? (battle.State != null ? Found! : null!);
    public EntityId Id => Entity.Id;

    public int Health => Stat(StatType.Health);
    public int MaxHealth => Stat(StatType.Health, StatPart.Maximum);
    public int Damage => Stat(StatType.Attack);
    public int Armor => Stat(StatType.Armor);
    public int Movement => Stat(StatType.Movement);
    public bool IsAlive => Entity.IsAlive(battle.State);

    /// <summary>As "column/row"; of a dead unit the place where it fell.</summary>
    public string Place => Entity.GetMainTile(battle.State)?.TileToPosition().ToString() ?? "";

    public int Stat(StatType stat, StatPart part = StatPart.Current) => Entity.GetStat(stat, part);

    /// <summary>Whether an active effect of the type affects the unit.</summary>
    public bool Has(EffectType effect) => battle.Runner.EffectsQuery.IsEffectTarget(Entity, effect, onlyActive: true);

    public override string ToString() => Entity.ToString()!;
}
