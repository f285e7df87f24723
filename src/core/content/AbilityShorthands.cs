using System.Globalization;
using System.IO.Enumeration;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>
/// Expands the short form in which the content gives the values of abilities. Of a variable only the first value is written: 85 grows with each level, as both numbers of "85,60" do, and "=20" stays the same. A variable that the ability reads and the content leaves out gets the usual value for its name.
/// </summary>
internal static class AbilityShorthands
{
    private const int Levels = 30, Growth = 7;
    private static readonly string[] _fixedWords = ["Pct", "Chance", "Ratio"];
    private static readonly string[] _rarityWords = ["dmg", "hpTo", "armor", "summonHp", "spawnHp"];

    public static void Expand(ContentFiles content)
    {
        if (content.Game["units"]?["abilities"] is not JObject abilities) return;
        var usual = (content.Game["$usual"] as JObject)?.Properties().ToList() ?? [];
        foreach (var (id, reads) in content.Game["$reads"] as JObject ?? [])
        {
            var ability = abilities[id] as JObject;
            if (ability is null) abilities.Add(id, ability = []);
            // The text has the form "damageProfile nrOfHits / minDmg maxDmg": constants, then variables.
            var parts = ((string)reads!).Split('/');
            var words = ((string)reads!).Split(' ');
            for (var i = 0; i < parts.Length; i++)
            {
                var kind = i == 0 ? "constants" : "variables";
                foreach (var key in parts[i].Split(' ', StringSplitOptions.RemoveEmptyEntries))
                {
                    if (ability[kind]?[key] is not null) continue;
                    if (usual.Find(entry => Fits(entry.Name, key, i > 0, words)) is not { } value) { content.Report(reads, $"'{key}' has no usual value"); continue; }
                    if (ability[kind] is not JObject values) ability[kind] = values = [];
                    values[key] = i == 0 ? ((string)value.Value!).TrimStart('=') : value.Value.DeepClone();
                }
            }
        }
        foreach (var property in abilities.Properties())
        {
            if (property.Value is not JObject ability) continue;
            content.Attempt(ability, () =>
            {
                foreach (var constant in (ability["constants"] as JObject)?.Properties() ?? []) constant.Value = Convert.ToString(((JValue)constant.Value).Value, CultureInfo.InvariantCulture);
                if (ability["variables"] is not JObject variables) return;
                foreach (var variable in variables.Properties())
                    if (variable.Value is JValue first) variable.Value = Series(content, first);
                LetEachLevelBringSomething(variables);
                ability["variablesAffectedByRarityBonus"] ??= new JArray(variables.Properties().Select(v => v.Name).Where(GrowsWithRarity));
            });
        }
    }

    /// <summary>Gives the abilities of machines an empty list of upgrades for each level, unless the content has such lists.</summary>
    public static void AddUpgradesOfMachines(JObject game)
    {
        if (game["units"] is not JObject units || units["abilities"] is not JObject abilities) return;
        foreach (var (_, unit) in units["lineup"] as JObject ?? [])
            if (unit is not null && (unit["traits"] as JArray)?.Any(trait => (string?)trait == "MachineOfWar") == true)
                foreach (var id in unit["activeAbilities"] as JArray ?? [])
                    if (abilities[(string)id!] is JObject ability) ability["upgrades"] ??= new JArray(Enumerable.Range(0, Levels).Select(_ => new JArray()));
    }

    /// <summary>Whether the pattern of a usual value fits the key. "summonHp+unitId*" fits only in abilities that read summonHp too, and "/unitToSpawn" fits only variables, not constants.</summary>
    private static bool Fits(string pattern, string key, bool isVariable, string[] words)
    {
        if (pattern.Split('+') is [var other, var own]) return words.Contains(other) && Fits(own, key, isVariable, words);
        return pattern[0] == '/' ? isVariable && FileSystemName.MatchesSimpleExpression(pattern.AsSpan(1), key) : FileSystemName.MatchesSimpleExpression(pattern, key);
    }

    private static JToken Series(ContentFiles content, JValue first)
    {
        var text = Convert.ToString(first.Value, CultureInfo.InvariantCulture)!;
        if (text.StartsWith('=')) return new JArray(Enumerable.Repeat(text[1..], Levels));
        var numbers = text.Split(',').Select(part => long.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : (long?)null).ToList();
        if (!numbers.Contains(null))
            return new JArray(Enumerable.Range(0, Levels).Select(i => string.Join(',', numbers.Select(number => Text((long)Math.Round(number!.Value * (100 + Growth * i) / 100m, MidpointRounding.ToEven))))));
        content.Report(first, $"'{first}' is neither numbers that grow nor a text such as \"=20\" that stays");
        return new JArray();
    }

    /// <summary>
    /// Raises the largest variable by 1 at each level where rounding has left all variables the same, because nobody would pay for such a level. An ability whose variables never grow gets a single level.
    /// </summary>
    private static void LetEachLevelBringSomething(JObject variables)
    {
        var all = variables.Properties().Select(variable => variable.Value).OfType<JArray>().ToList();
        if (all.Count == 0 || all.Exists(levels => levels.Count != Levels || !long.TryParse(((string)levels[0]!).Split(',')[0], CultureInfo.InvariantCulture, out _))) return;
        if (all.TrueForAll(levels => levels.All(value => (string?)value == (string?)levels[0])))
        {
            foreach (var levels in all)
                while (levels.Count > 1) levels.RemoveAt(levels.Count - 1);
            return;
        }
        var growing = all.Where(levels => (string?)levels[0] != (string?)levels[^1] && levels.All(value => long.TryParse((string?)value, CultureInfo.InvariantCulture, out _))).ToList();
        if (growing.MaxBy(levels => (long)levels[0]) is not { } largest) return;
        for (var i = 1; i < Levels; i++)
        {
            var before = (long)largest[i - 1];
            if ((long)largest[i] < before) largest[i] = Text(before);
            if (all.TrueForAll(levels => (string?)levels[i] == (string?)levels[i - 1])) largest[i] = Text(before + 1);
        }
    }

    private static bool GrowsWithRarity(string variable) =>
        !_fixedWords.Any(word => variable.Contains(word, StringComparison.OrdinalIgnoreCase)) && _rarityWords.Any(word => variable.Contains(word, StringComparison.OrdinalIgnoreCase));

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
