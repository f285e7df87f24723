using System.Globalization;
using KalnCore;

namespace KalnBattle;

/// <summary>
/// A test battle in one line: an ability, what is done, and what comes of it that would not have come without the ability.
/// <code>
/// BirdClaw: end, A hits u => A hurt
/// Skewer: A 4/4, B 5/5 | u hits A => B hurt
/// pin_down_test PinDown dmg=40 range=2: A => A hurt, A PinDown_BlockMovement
/// </code>
/// "u" has the ability. Units with capital letters are its enemies, those with small ones its friends; who stands where is told before a bar, or else all of
/// <see cref="Usual"/> are there. README.md beside the rows has all words.
/// </summary>
public sealed class AbilityRow
{
    const string UserName = "u", Usual = "f 2/3, g 1/1, A 4/4, B 5/4, C 6/5, D 0/7";
    const int Columns = 7, Rows = 9, Health = 1000;

    public const int Seed = 7;

    /// <summary>Who the others are, by the letter.</summary>
    static readonly string[] _friends = ["mirelAmarielle", "aveshiNpc1Guardian", "ferrantNpc1Vanguard", "mirelVindrel", "echoFighter", "echoBrute"],
        _enemies = ["vethruCorruskar", "vethruMorbicant", "vethruSkelmoth", "ferrantDrevanus", "skorrNpc4Lancer", "skorrNpc5Reaver", "vharrNpc1Vrikkel", "skorrNpc1TutWarrior"];

    readonly string[] _facts;
    readonly Dictionary<string, TestBattleActionTile> _places = [];

    /// <summary>Where they went last by steps of their own.</summary>
    readonly Dictionary<string, TestBattleActionTile> _current = [];

    /// <summary>Those of all files there, one a line. Empty lines and comments, which begin with "#", are left out.</summary>
    /// <inheritdoc cref="AbilityRow(string, Func{string, string?})"/>
    public static List<AbilityRow> ReadAll(string folder, Func<string, string?> ownerOf) =>
    [
        .. Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal).SelectMany(File.ReadAllLines).Where(line => line.Length > 0 && line[0] != '#').Select(line => new AbilityRow(line, ownerOf)),
    ];

    /// <param name="ownerOf">Who has an ability.</param>
    /// <exception cref="FormatException">The line cannot be understood.</exception>
    public AbilityRow(string line, Func<string, string?> ownerOf)
    {
        var (head, rest) = Split(line, ":");
        var (battle, outcome) = Split(rest, "=>");
        List<string> words = [.. head.Split(' ')];
        if (words.Count > 1 && !words[1].Contains('=')) words.RemoveAt(0);
        Name = head.Split(' ')[0];
        ReadAbility(Ability = words[0]);
        foreach (var word in words.Skip(1)) ReadNumber(word);
        var (units, steps) = battle.Contains('|') ? Split(battle, "|") : (Usual, battle);
        ReadUnits(units, ownerOf);
        foreach (var step in Entries(steps)) ReadStep(step.Split(' '));
        _facts = Entries(outcome);
    }

    public string Name { get; }

    /// <summary>The ability, trait or effect that it is about.</summary>
    public string Ability { get; }
    public AbilityTestConfiguration Test { get; } = new() { Board = CreateBoard(), ActiveAbilityConfigs = [], PassiveAbilityConfigs = [] };

    /// <summary>Who has the ability.</summary>
    public PredefinedAbilityUnit User { get; private set; } = null!;

    ActiveAbilityType Active { get; set; }
    TriggeredAbilityType Passive { get; set; }
    UnitTrait? Trait { get; set; }
    EffectType? Effect { get; set; }

    bool IsOfBoard => Passive != TriggeredAbilityType.None && StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(Passive);

    /// <summary>Plays it with the ability, once more, and without it.</summary>
    /// <returns>What is wrong; none if the row holds.</returns>
    public string? FindFault(ITestBattleContent content)
    {
        try
        {
            var battle = CreateBattle(content);
            var (first, second) = (Play(battle, withAbility: true), Play(battle, withAbility: true));
            if (first.Errors.Count > 0) return $"{Name}: {string.Join("; ", first.Errors)}";
            if (first.Output.ToString() != second.Output.ToString()) return $"{Name}: it does not go the same way each time";
            var facts = first.Compare(Play(CreateBattle(content, withAbility: false), withAbility: false));
            if (facts.Count == 0) facts.Add("nothing");
            var missing = _facts.Except(facts).ToList();
            if (missing.Count == 0 && _facts.Length > 0) return null;
            return $"{Name}: {(missing.Count > 0 ? $"no '{string.Join("', '", missing)}'" : "the row expects nothing")}. What comes of it: {string.Join(", ", facts)}";
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            return $"{Name}: {e.GetType().Name}: {e.Message} {e.StackTrace?.Split('\n').FirstOrDefault(line => line.Contains("/src/battle/"))?.Trim().Split("/src/battle/")[^1]}";
        }
    }

    /// <summary>Whether anybody, or the ground, gets the effect.</summary>
    public bool Brings(EffectType effect, ITestBattleContent content) => Play(CreateBattle(content), withAbility: true).Has(effect);

    /// <summary>The battle as it is shown, too.</summary>
    public BattleConfiguration CreateBattle(ITestBattleContent content) => CreateBattle(content, withAbility: true);

    BattleConfiguration CreateBattle(ITestBattleContent content, bool withAbility)
    {
        var battle = TestBattle.CreateConfiguration(Test, content);
        // Nothing is to happen by chance, or because somebody does as it likes.
        (battle.Damage.DamageSpreadPercentage, battle.NoAutomaticUnitTurns) = (0, true);
        if (withAbility) return battle;
        foreach (var unit in battle.Units)
        {
            unit.PassiveAbilities.Remove(Passive);
            if (Trait is { } trait) unit.Traits.Remove(trait);
        }
        if (IsOfBoard) battle.EnvironmentAbilities = new();
        return battle;
    }

    /// <summary>Whether the step is what the row is about, and not only leads there.</summary>
    public bool IsUse(TestBattleAction step) =>
        Active != ActiveAbilityType.None ? step.Type is TestBattleActionType.Ability or TestBattleActionType.MachineAbility or TestBattleActionType.MachineOnMachineAbility && step.Ability == Active
        : Effect is { } effect ? step.Type == TestBattleActionType.AddTileEffect && step.TileEffect == effect || step.Type == TestBattleActionType.AddUnitEffect && step.Effect == effect
        : Passive == TriggeredAbilityType.None && Trait == null;

    Notes Play(BattleConfiguration configuration, bool withAbility)
    {
        Notes notes = new();
        KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
        runner.Subscribe(notes);
        runner.StreamCache.AddListener(notes);
        runner.Initialize(configuration, Seed, null, new() { AddInputInterceptor = false, RecordReplay = false }, notes);
        TestBattle battle = new(runner, Test);
        foreach (var (name, place) in _places) notes.Watch(name, battle.GetUnitAt(place) ?? throw new InvalidOperationException($"{name} does not stand at {place}"));
        notes.WatchGround(runner.InternalBattleQuery.GetAllTiles());
        runner.StartMatch();
        foreach (var step in Test.Actions)
            if (withAbility || !IsUse(step)) battle.Run(step);
        notes.Finish(runner.Match.GetState());
        return notes;
    }

    void ReadAbility(string name)
    {
        if (name == "-") return;
        if (Enum.TryParse(name, out ActiveAbilityType active)) Active = active;
        else if (Enum.TryParse(name, out TriggeredAbilityType passive)) Passive = passive;
        else if (Enum.TryParse(name, out UnitTrait trait)) Trait = trait;
        else Effect = Enum.TryParse(name, out EffectType effect) ? effect : throw new FormatException($"{Name}: there is no ability, trait or effect '{name}'");
        if (IsOfBoard) Test.Options.EnvironmentAbility = Passive;
    }

    void ReadNumber(string word)
    {
        var (name, value) = Split(word, "=");
        if (name == "overkill")
        {
            (Test.Options.EnableOverkill, Test.Options.OverkillDmgPctOfHealth) = (true, Number(value));
            return;
        }
        AbilityTestConfig config = new();
        var isVariable = Enum.TryParse(name, out AbilityVariableType variable);
        if (isVariable) config.Variables.Add(new() { Key = variable, Value = value });
        if (Enum.TryParse(name, out AbilityConstantType constant)) config.Constants.Add(new() { Key = constant, Value = value });
        else if (!isVariable) throw new FormatException($"{Name}: there is no number '{name}'");
        if (Active != ActiveAbilityType.None) Test.ActiveAbilityConfigs!.Add(new() { Ability = Active, Config = config });
        else Test.PassiveAbilityConfigs!.Add(new() { Ability = Passive, Config = config });
    }

    void ReadUnits(string text, Func<string, string?> ownerOf)
    {
        List<string> units = [];
        foreach (var entry in Entries(text))
        {
            // Longer names are those of tiles.
            if (entry.IndexOf(' ') is not (> 1 and var end)) units.Add(entry);
            else if (PlaceOf(entry[(end + 1)..]) is var place) Test.Board!.GetTile(place.Col, place.Row)!.TileId = entry[..end];
        }
        var user = units.FindIndex(unit => unit.StartsWith(UserName + " ", StringComparison.Ordinal));
        if (user < 0) units.Insert(0, UserName + " 3/4");
        // The others may be like it.
        else if (user > 0) (units[0], units[user]) = (units[user], units[0]);
        foreach (var words in units.Select(unit => unit.Split(' ')))
        {
            var (name, isEnemy) = (words[0], char.IsUpper(words[0][0]));
            PredefinedAbilityUnit unit = new()
            {
                TeamPlayerIndex = isEnemy ? TeamWithPlayerIndex.Team2Player1 : TeamWithPlayerIndex.Team1Player1, Health = Health, FixedArmor = 0, Movement = 3,
                Weapons = [new() { DamageProfile = DamageProfileType.Physical, IsMelee = true }],
            };
            if (name == UserName)
            {
                User = unit;
                var owner = Trait == null && Effect == null ? ownerOf((Active != ActiveAbilityType.None ? Active.ToString() : Passive.ToString())) : null;
                (unit.UnitId, unit.TakeStatsFromConfig) = (owner ?? _friends[^1], owner != null);
                if (!IsOfBoard) (unit.Ability, unit.Passive) = (Active, Passive);
                if (Trait is { } trait) unit.Traits.Add(trait);
            }
            else unit.UnitId = isEnemy ? _enemies[name[0] - 'A'] : _friends[name[0] - 'f'];
            foreach (var word in words[1..]) Describe(unit, word);
            Test.PredefinedUnits.Add(unit);
            if (!unit.IsMachine) _current[name] = _places[name] = new() { Col = unit.Col, Row = unit.Row };
        }
    }

    void Describe(PredefinedAbilityUnit unit, string word)
    {
        if (word.Split('=') is [var name, var value])
        {
            switch (name)
            {
                case "id": (unit.UnitId, unit.TakeStatsFromConfig) = (value, true); break;
                case "range": (unit.TakeStatsFromConfig, unit.Weapons[0].IsMelee, unit.Weapons[0].Range) = (false, false, Number(value)); break;
                case "hits": (unit.TakeStatsFromConfig, unit.Weapons[0].Hits) = (false, Number(value)); break;
                case "weapon": (unit.TakeStatsFromConfig, unit.Weapons[0].DamageProfile) = (false, Enum.Parse<DamageProfileType>(value)); break;
                case "on":
                    var place = PlaceOf(value);
                    unit.OtherFeetPositions.Add(new() { Col = place.Col, Row = place.Row });
                    break;
                default: (typeof(PredefinedAbilityUnit).GetField(name) ?? throw new FormatException($"{Name}: units have no '{name}'")).SetValue(unit, Number(value)); break;
            }
        }
        else if (word.Contains('/')) (unit.Col, unit.Row) = (PlaceOf(word).Col, PlaceOf(word).Row);
        else if (word == "machine") unit.IsMachine = true;
        else if (word == "boss") unit.IsBoss = true;
        else if (word == "too") (unit.Ability, unit.Passive) = (Active, Passive);
        else if (word == "kin") (unit.UnitId, unit.TakeStatsFromConfig) = (User.UnitId, User.TakeStatsFromConfig);
        else if (Enum.TryParse(word, out UnitTrait trait)) unit.Traits.Add(trait);
        else if (Enum.TryParse(word, out UnitFaction faction)) unit.FactionId = faction.ToString();
        else if (Enum.TryParse(word, out ActiveAbilityType active)) unit.AdditionalAbility.Add(active);
        else unit.AdditionalPassive.Add(Enum.TryParse(word, out TriggeredAbilityType passive) ? passive : throw new FormatException($"{Name}: nothing about a unit is called '{word}'"));
    }

    void ReadStep(string[] words)
    {
        TestBattleAction step = words switch
        {
            ["end"] or ["end", _] => new() { Type = TestBattleActionType.SkipTurn },
            ["wait", var seconds] => new() { Type = TestBattleActionType.Wait, Seconds = float.Parse(seconds, CultureInfo.InvariantCulture) },
            [var who, "hits", var whom] => new() { Type = TestBattleActionType.Attack, From = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "heals", var whom] => new() { Type = TestBattleActionType.Ability, Ability = ActiveAbilityType.Heal, From = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "uses", var whom] => Use(Active, who, whom),
            [var who, "uses", var ability, var whom] => Use(Enum.Parse<ActiveAbilityType>(ability), who, whom),
            [var who, "goes", var where] => new() { Type = TestBattleActionType.Move, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "slides", var where] => new() { Type = TestBattleActionType.Displace, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "dies"] => new() { Type = TestBattleActionType.Kill, To = PlaceOf(who) },
            [var who, "recovers"] => new() { Type = TestBattleActionType.ResetAbility, UnitAt = PlaceOf(who) },
            [var who, "serves", var whom] => new() { Type = TestBattleActionType.SetParent, UnitAt = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "brings", var unit, var where] => new() { Type = TestBattleActionType.Summon, From = PlaceOf(who), UnitId = unit == "kin" ? User.UnitId : unit, To = PlaceOf(where) },
            [var who, "gets", var effect, var turns] => new() { Type = TestBattleActionType.AddUnitEffect, To = PlaceOf(who), Effect = Enum.Parse<EffectType>(effect), Amount = Number(turns) },
            [var who, var change] when change.Split('=') is [var stat, var value] => new() { Type = TestBattleActionType.SetStat, UnitAt = PlaceOf(who), Stat = Enum.Parse<StatType>(stat), Amount = Number(value) },
            [var effect, var where] => new() { Type = TestBattleActionType.AddTileEffect, TileEffect = Enum.Parse<EffectType>(effect), To = PlaceOf(where) },
            [var change] when change.Split('=') is [var who, var health] => new() { Type = TestBattleActionType.SetHealth, UnitAt = PlaceOf(who), Points = Number(health) },
            [var target] => Use(Active, UserName, target),
            _ => throw new FormatException($"{Name}: nobody can '{string.Join(' ', words)}'"),
        };
        for (var i = words is ["end", var count] ? Number(count) : 1; i > 0; i--) Test.Actions.Add(step);
        // Later steps name who is there by then.
        if (step.Type is TestBattleActionType.Move or TestBattleActionType.Displace && _current.ContainsKey(words[0])) _current[words[0]] = step.To!;

        TestBattleAction Use(ActiveAbilityType ability, string who, string whom) => new()
        {
            Type = who == UserName && User.IsMachine ? TestBattleActionType.MachineAbility : TestBattleActionType.Ability, Ability = ability,
            From = who == UserName && User.IsMachine ? null : PlaceOf(who), To = PlaceOf(whom),
        };
    }

    TestBattleActionTile PlaceOf(string unitOrTile)
    {
        if (_current.TryGetValue(unitOrTile, out var current)) return current;
        return unitOrTile.Split('/') is [var column, var row] ? new() { Col = Number(column), Row = Number(row) } : throw new FormatException($"{Name}: there is no unit or tile '{unitOrTile}'");
    }

    int Number(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"{Name}: '{text}' is no number");

    (string Before, string After) Split(string text, string separator)
    {
        var end = text.IndexOf(separator, StringComparison.Ordinal);
        return end < 0 ? throw new FormatException($"'{text}' lacks '{separator.Trim()}'") : (text[..end].Trim(), text[(end + separator.Length)..].Trim());
    }

    static string[] Entries(string text) => text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    static SpawnPointGroupConfiguration CreatePlaces(TeamWithPlayerIndex side, int row, MachineOfWarPosition machine) =>
        new() { TeamWithPlayerIndex = side, MachineOfWarPosition = machine, SpawnPoints = [.. Enumerable.Range(2, 3).Select(column => new SpawnPointConfiguration { Column = column, Row = row })] };

    static BoardConfiguration CreateBoard() => new()
    {
        Id = "test", Width = Columns, Height = Rows,
        SpawnPointSets =
        [
            new()
            {
                SpawnPointGroups = 
                [
                    CreatePlaces(TeamWithPlayerIndex.Team1Player1, 0, MachineOfWarPosition.Bottom), CreatePlaces(TeamWithPlayerIndex.Team2Player1, Rows - 1, MachineOfWarPosition.Top),
                ],
            },
        ],
        Tiles = [.. Enumerable.Range(0, Columns).Select(_ => new BoardTilesConfiguration { Tile = [.. Enumerable.Range(0, Rows).Select(_ => new BoardTileConfiguration { TileId = "Grass" })] })],
    };
}
