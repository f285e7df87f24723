using System.Collections.Concurrent;
using KalnBattle;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln;

/// <summary>Finds out in battles which values each ability reads, so that the content gives all of them.</summary>
public sealed class AbilityReads : IBattleSource
{
    private readonly BuiltInBattles _battles = new(level: 1);

    /// <summary>Battles between units of the content: many abilities show everything only with the traits, weapons and friends of their owners.</summary>
    private readonly MixedBattleSource _mixedBattles = new(level: 1);
    private readonly AbilitiesConfiguration _abilities = new();

    /// <summary>The ability that a configuration belongs to, found by its list of levels, which all copies share.</summary>
    private readonly Dictionary<List<string>, string> _owners = new(ReferenceEqualityComparer.Instance);
    private readonly ConcurrentDictionary<string, ConcurrentDictionary<Enum, bool>> _reads = new();

    /// <summary>Adds the values that it finds to the file: for each ability its constants, "/" and its variables.</summary>
    /// <param name="onFault">Called for each row that can't be read: what only it would show is missing then.</param>
    public static int Find(string file, int battles, Action<string> onFault)
    {
        var reads = new AbilityReads();
        AbilityConfiguration.ValueNeeded = reads.Note;
        Parallel.For(0, battles, new() { MaxDegreeOfParallelism = 4 }, seed => HeadlessBattle.Play(reads, seed, verify: false, randomPlayers: seed / 2 % 3));
        // Some abilities happen only in arranged situations, so the test rows are played too.
        TestBattleContent content = new(new ContentBattleSource().Content);
        Parallel.ForEach(AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), content.FindOwner, onFault), row => row.FindFault(new Rows(content, reads._abilities)));
        AbilityConfiguration.ValueNeeded = null;
        var known = File.Exists(file) ? JsonConvert.DeserializeObject<Dictionary<string, Dictionary<string, string>>>(File.ReadAllText(file))!["$reads"] : [];
        foreach (var (ability, values) in reads._reads)
        {
            var words = known.GetValueOrDefault(ability, "/").Split('/').Select(part => part.Split(' ', StringSplitOptions.RemoveEmptyEntries)).ToArray();
            known[ability] = $"{Join<AbilityConstantType>(words[0])} / {Join<AbilityVariableType>(words[^1])}".Trim();

            string Join<T>(string[] before) where T : struct, Enum => string.Join(' ', before.Union(values.Keys.OfType<T>().Select(value => value.ToString())).OrderBy(Enum.Parse<T>));
        }
        // Abilities that read nothing get an empty entry.
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) if (Registrations.All.Build(type) is not null and not NoneAbility && StaticBattleRules.ActiveAbility.IsWhitelisted(type))
            known.TryAdd(type.ToString(), "/");
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) if (Registrations.All.Build(type) is { Count: > 0 } && StaticBattleRules.TriggeredAbility.IsWhitelisted(type)) known.TryAdd(type.ToString(), "/");
        var lines = known.OrderBy(entry => entry.Key, StringComparer.Ordinal).Select(entry => $"    {JsonConvert.ToString(entry.Key)}: {JsonConvert.ToString(entry.Value)}");
        File.WriteAllText(file, $"{{\n  \"$reads\": {{\n{string.Join(",\n", lines)}\n  }}\n}}\n");
        return known.Count;
    }

    private AbilityReads()
    {
        var all = _battles.Create(0).Abilities;
        foreach (var (type, values) in all.ActiveAbilities) _abilities.Add(type, Own(type.ToString(), values));
        foreach (var (type, values) in all.PassiveAbilities) _abilities.Add(type, Own(type.ToString(), values));
        foreach (var (type, values) in all.EnvironmentAbilities) _abilities.AddEnvironmentAbility(type, Own(type.AbilityType.ToString(), values));
        foreach (var (type, values) in all.Traits) _abilities.Add(type, values);
    }

    public BattleConfiguration Create(int seed)
    {
        var configuration = (seed % 2 == 0 ? (IBattleSource)_battles : _mixedBattles).Create(seed);
        (configuration.Abilities, configuration.EnableKalnAbilities) = (_abilities, true);
        return configuration;
    }

    /// <summary>The content for test rows, with abilities whose reads are recorded.</summary>
    private sealed class Rows(TestBattleContent content, AbilitiesConfiguration abilities) : ITestBattleContent
    {
        public AbilityConfiguration? GetAbility(string name) => null;

        public BattleConfiguration CreateBattle(IReadOnlyList<string> own, IReadOnlyList<string> others)
        {
            var battle = content.CreateBattle(own, others);
            battle.Abilities = new()
            {
                ActiveAbilities = new(abilities.ActiveAbilities), PassiveAbilities = new(abilities.PassiveAbilities), EnvironmentAbilities = new(abilities.EnvironmentAbilities),
                Traits = new(abilities.Traits),
            };
            return battle;
        }
    }

    private AbilityConfiguration Own(string name, AbilityConfiguration values)
    {
        var own = new AbilityConfiguration(values);
        List<string> levels = [.. own.Variables.GetAt(0).Value];
        foreach (var variable in own.Variables.Keys.ToList()) own.Variables[variable] = levels;
        _owners[levels] = StaticBattleRules.GetOverridingAbilityForConfig(name) ?? name;
        return own;
    }

    private void Note(AbilityConfiguration configuration, Enum value)
    {
        if (configuration.Variables.Count > 0 && _owners.TryGetValue(configuration.Variables.GetAt(0).Value, out var ability)) _reads.GetOrAdd(ability, _ => new())[value] = true;
    }
}
