using KalnCore;

namespace KalnBattle;

/// <summary>
/// A test battle in one line: the ability, the steps, and the results that would not occur without the ability.
/// <code>
/// BirdClaw: end, A hits u => A hurt
/// Skewer: A 4/4, B 5/5 | u hits A => B hurt
/// pin_down_test PinDown dmg=40 range=2: A => A hurt, A PinDown_BlockMovement
/// </code>
/// "u" is the unit with the ability. Units with capital letters are its enemies, and those with small letters its friends. Their places stand before a bar;
/// without a bar, the units of <see cref="Usual"/> are used. README.md next to the rows explains all words.
/// </summary>
public sealed partial class AbilityRow
{
    private const string UserName = "u", PlatformWord = "platform ", TerritoryWord = "territory ", Usual = "f 2/3, g 1/1, A 4/4, B 5/4, C 6/5, D 0/7";
    private const int Columns = 7, Rows = 9, Health = 1000;

    public const int Seed = 7;

    /// <summary>The unit ids of the friends and enemies, in the order of their letters.</summary>
    private static readonly string[] _friends = ["mirelAmarielle", "aveshiNpc1Guardian", "ferrantNpc1Vanguard", "mirelVindrel", "umbraNpc6Walker", "grukksNpc2GrukkBoy"],
        _enemies = ["vethruCorruskar", "vethruMorbicant", "vethruSkelmoth", "ferrantDrevanus", "skorrNpc4Lancer", "skorrNpc5Reaver", "vharrNpc1Vrikkel", "skorrNpc1TutWarrior"];

    private static readonly string[] _sceneKinds = ["ability", "trait", "input"], _sceneEndings = ["_test", "AbilityAnimationTest"];

    private readonly string[] _facts;
    private bool _endsWithLastEnemy;
    private readonly Dictionary<string, TestBattleActionTile> _places = [];

    /// <summary>The last place to which each unit was moved by the steps.</summary>
    private readonly Dictionary<string, TestBattleActionTile> _current = [];

    /// <summary>Reads the rows of all text files in the folder, one per line. Empty lines and comments, which begin with "#", are skipped.</summary>
    /// <inheritdoc cref="AbilityRow(string, Func{string, string?})"/>
    /// <param name="onFault">Called for each invalid line, which is then skipped. Without it, an invalid line throws an exception.</param>
    public static List<AbilityRow> ReadAll(string folder, Func<string, string?> ownerOf, Action<string>? onFault = null)
    {
        List<AbilityRow> rows = [];
        foreach (var line in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal).SelectMany(File.ReadAllLines).Where(line => line.Length > 0 && line[0] != '#'))
        {
            try { rows.Add(new(line, ownerOf)); }
            catch (Exception e) when (onFault != null && e is (FormatException or ArgumentException or KeyNotFoundException)) { onFault($"{line}: {e.Message}"); }
        }
        return rows;
    }

    /// <summary>Finds a row by its name or by the name of its ability. Names of the form "ability_pin_down_test" work as well, even with further words after the ability.</summary>
    public static AbilityRow? Find(List<AbilityRow> rows, string name)
    {
        if ((rows.Find(it => it.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) ?? rows.Find(it => it.Ability.Equals(name, StringComparison.OrdinalIgnoreCase))) is { } known) return known;
        if (Array.Find(_sceneEndings, it => name.EndsWith(it, StringComparison.OrdinalIgnoreCase)) is not { } ending) return null;
        name = name[..^ending.Length];
        if (name.Split('_', 2) is [var kind, var rest] && Array.IndexOf(_sceneKinds, kind) >= 0) name = rest;
        if (rows.Find(it => it.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } own) return own;
        name = Plain(name);
        return rows.Find(it => Plain(it.Name) == name) ?? rows.Find(it => Plain(it.Ability) == name) ?? rows.Find(it => Plain(it.Ability).Contains(name, StringComparison.Ordinal))
            ?? rows.Where(it => name.StartsWith(Plain(it.Ability), StringComparison.Ordinal)).MaxBy(it => it.Ability.Length);

        static string Plain(string text) => text.Replace("_", "").ToLowerInvariant();
    }

    /// <param name="ownerOf">Returns the id of a unit that has the ability.</param>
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

    /// <summary>The name of the ability, trait or effect that the row tests.</summary>
    public string Ability { get; }
    public AbilityTestConfiguration Test { get; } = new() { Board = CreateBoard(), ActiveAbilityConfigs = [], PassiveAbilityConfigs = [] };

    /// <summary>The unit that has the ability.</summary>
    public PredefinedAbilityUnit User { get; private set; } = null!;

    private ActiveAbilityType Active { get; set; }
    private TriggeredAbilityType Passive { get; set; }
    private UnitTrait? Trait { get; set; }
    private EffectType? Effect { get; set; }

    private bool IsOfBoard => Passive != TriggeredAbilityType.None && StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(Passive);

    /// <summary>Plays the battle twice with the ability and once without it, and compares the results.</summary>
    /// <returns>The error; null when the result is as expected.</returns>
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

    /// <summary>Whether any unit or tile gets the effect.</summary>
    public bool Brings(EffectType effect, ITestBattleContent content) => Play(CreateBattle(content), withAbility: true).Has(effect);

    /// <summary>The configuration of the battle, which is also used to display it.</summary>
    public BattleConfiguration CreateBattle(ITestBattleContent content) => CreateBattle(content, withAbility: true);

    private BattleConfiguration CreateBattle(ITestBattleContent content, bool withAbility)
    {
        var battle = TestBattle.CreateConfiguration(Test, content);
        // Random damage and automatic turns are switched off, so that only the steps change the battle.
        (battle.Damage.DamageSpreadPercentage, battle.NoAutomaticUnitTurns) = (0, true);
        // The battle must go on after the death of the last enemy, so that later effects become visible.
        if (!_endsWithLastEnemy) battle.Victory.VictoryConditions.Clear();
        if (withAbility) return battle;
        foreach (var unit in battle.Units)
        {
            unit.PassiveAbilities.Remove(Passive);
            if (Trait is { } trait) unit.Traits.Remove(trait);
        }
        if (IsOfBoard) battle.EnvironmentAbilities = new();
        return battle;
    }

    /// <summary>Whether the step uses the tested ability. Other steps only prepare its use.</summary>
    public bool IsUse(TestBattleAction step) =>
        Active != ActiveAbilityType.None ? step.Type is TestBattleActionType.Ability or TestBattleActionType.AbilityToTile or TestBattleActionType.MachineAbility or TestBattleActionType.MachineOnMachineAbility && step.Ability == Active
        : Effect is { } effect ? step.Type == TestBattleActionType.AddTileEffect && step.TileEffect == effect || (step.Type is TestBattleActionType.AddUnitEffect or TestBattleActionType.AddMachineEffect)
            && step.Effect == effect
        : Passive == TriggeredAbilityType.None && Trait == null;

    private TestBattleNotes Play(BattleConfiguration configuration, bool withAbility)
    {
        TestBattleNotes notes = new();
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
}
