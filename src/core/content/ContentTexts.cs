using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>Texts that follow from the rest of the content, for whatever has none of its own.</summary>
static partial class ContentTexts
{
    static readonly string[] _smallWords = ["Of", "The", "To", "And", "A", "In", "From", "For", "On", "At", "With", "By"];

    /// <summary>What a value does, in the order in which it is told; a second value stands for the upper end.</summary>
    static readonly (string First, string? Second, string Sentence)[] _sentences =
    [
        ("minDmg", "maxDmg", "Deals {0} to {1} damage."), ("minDmg_2", "maxDmg_2", "Others take {0} to {1} damage."), ("dmg", null, "Deals {0} damage."),
        ("unitId", null, "Calls for help."), ("unitToSpawn", null, "Calls for help."),
        ("hpToHeal", null, "Heals {0} health."), ("hpToRepair", null, "Repairs {0} health."), ("armorToRepair", null, "Repairs {0} armour."), ("shieldHp", null, "Gives a shield of {0}."),
        ("extraDmg", null, "Adds {0} damage."), ("extraDmgPct", null, "Adds {0}% damage."), ("extraHit", null, "Adds {0} hit."), ("extraHits", null, "Adds {0} hits."), ("extraArmor", null, "Adds {0} armour."),
        ("extraMovement", null, "Adds {0} movement."), ("extraCritChance", null, "Adds {0}% critical chance."), ("extraCritDmg", null, "Adds {0} critical damage."),
        ("blockChance", null, "Blocks with a chance of {0}%."), ("dmgReduction", null, "Takes {0} less damage."), ("dmgReductionPct", null, "Takes {0}% less damage."), ("dmgPctReduction", null, "Takes {0}% less damage."),
        ("armorReduction", null, "Takes {0} armour away."), ("chance", null, "Works with a chance of {0}%."), ("range", null, "Reaches {0} tiles."),
    ];

    public static void Complete(ContentFiles content)
    {
        foreach (var (id, ability) in content.Game["units"]?["abilities"] as JObject ?? [])
        {
            Add($"Abilities/{id}_Name", InWords(id));
            Add($"Abilities/{id}_CurrentLevelDescription", Describe((JObject)ability!));
            Add($"Abilities/{id}_NextLevelDescription", (string)content.Texts[$"Abilities/{id}_CurrentLevelDescription"]!);
        }
        foreach (var (id, unit) in content.Game["units"]?["npc"] as JObject ?? [])
            if (id.StartsWith("echo")) Add($"Units/{id}_Name", unit!["activeAbilities"] is JArray { Count: > 0 } abilities ? $"Echo of {content.Texts[$"Abilities/{abilities[0]}_Name"]}" : $"Echo of a {InWords(id["echo".Length..])}");
        foreach (var (id, profile) in content.Game["units"]?["damageProfiles"] as JObject ?? [])
            Add($"Keywords/DMG_{id}", $"{content.Texts[$"UnitDetails/DamageProfile_{id}_Name"] ?? id}: at least {profile!["PiercingRatio"]}% of the damage gets through any armour.");
        foreach (var (term, text) in ((IEnumerable<KeyValuePair<string, JToken?>>)content.Texts).ToList())
        {
            if (term.StartsWith("Units/") && term.EndsWith("_Name")) Add(term[..^5] + "_ShortName", (string)text!);
            if (term.StartsWith("Traits/") && term.EndsWith("_Name")) Add(term[..^5] + "_StyledName", (string)text!);
            if (((string)text!).Contains("{=")) content.Texts[term] = Number().Replace((string)text!, number => Value(text!, number.Groups[1].Value));
            // What only holds for one unit or ability cannot be told in general.
            if (Effect().Match(term) is { Success: true } effect && !((string)text!).Contains("{[")) Add($"Keywords/UnitEffect_{effect.Groups[1].Value}", (string)content.Texts[term]!);
        }
        MarkWords(content);

        void Add(string term, string text)
        {
            if (content.Texts[term] is null) content.Texts[term] = text;
        }

        string Value(JToken place, string name)
        {
            var globals = content.Game["globalValues"];
            var value = globals?[name] ?? globals?["traitVariables"]?[name] ?? globals?["unitEffectVariables"]?[name];
            if (value is { Type: JTokenType.Integer }) return Math.Abs((long)value).ToString(CultureInfo.InvariantCulture);
            content.Report(place, $"there is no number '{name}' for it");
            return "";
        }
    }

    /// <summary>"{=fireDmgPct}" stands for a number of the rules. Whether it adds or takes away is told in words.</summary>
    [GeneratedRegex(@"\{=(\w+)\}")]
    private static partial Regex Number();

    /// <summary>
    /// Words that players may not know lead to their explanation: a trait, an effect or a keyword. "Marks/Fire": "on fire|flames" tells which words do; only the first
    /// of them in a description is marked. Whoever an ability calls is known by the health that it gives.
    /// </summary>
    static void MarkWords(ContentFiles content)
    {
        List<(string What, string Link, Regex Words)> marks = [("", "ability_summon_tooltip:0", Called())];
        foreach (var (term, words) in ((IEnumerable<KeyValuePair<string, JToken?>>)content.Texts).Where(text => text.Key.StartsWith("Marks/")).ToList())
        {
            var what = term["Marks/".Length..];
            var link = content.Texts[$"Keywords/{what}"] != null ? $"tooltip:Keywords/{what}" : content.Texts[$"Traits/{what}_Description"] != null ? $"trait_tooltip:{what}" : $"uniteffect_tooltip:{what}";
            if (link.StartsWith('u') && content.Texts[$"Keywords/UnitEffect_{what}"] is null) content.Report(words!, $"there is no keyword, trait or effect '{what}'");
            marks.Add((what, link, new($@"(?<![\w>])({words})(?!\w)", RegexOptions.IgnoreCase)));
            content.Texts.Remove(term);
        }
        foreach (var (term, text) in ((IEnumerable<KeyValuePair<string, JToken?>>)content.Texts).ToList())
        {
            if (Described().Match(term) is not { Success: true } described) continue;
            var marked = (string)text!;
            foreach (var (what, link, words) in marks)
                if (what != described.Groups["what"].Value) marked = words.Replace(marked, $"<style=Trait><link={link}>$1</link></style>", 1);
            content.Texts[term] = marked;
        }
    }

    [GeneratedRegex(@"\b(?!(?:again|back|on|once|cage)\b)(\w+)(?= with \{\[(?:summonHp|objectHp|hp)\]\} health)")]
    private static partial Regex Called();

    [GeneratedRegex(@"^(?:(?:Abilities|Traits)/(?<what>\w+?)_(?:CurrentLevel|NextLevel)?Description|Keywords/UnitEffect_(?<what>\w+))$")]
    private static partial Regex Described();

    [GeneratedRegex(@"^UnitEffects/(\w+)_Description$")]
    private static partial Regex Effect();

    static string Describe(JObject ability)
    {
        var values = new[] { "variables", "constants" }.SelectMany(kind => (ability[kind] as JObject)?.Properties().Select(value => value.Name) ?? []).ToHashSet();
        return string.Join(' ', _sentences.Where(s => values.Contains(s.First) && (s.Second is null || values.Contains(s.Second)))
            .Select(s => string.Format(s.Sentence, $"{{[{s.First}]}}", $"{{[{s.Second}]}}")).Distinct().Take(3));
    }

    /// <summary>"Might of Heroes" from MightOfHeroes.</summary>
    static string InWords(string key)
    {
        var text = new StringBuilder();
        foreach (var (letter, i) in key.Select((letter, i) => (letter, i)))
        {
            if (letter == '_') text.Append(' ');
            else
            {
                if (i > 0 && char.IsUpper(letter) && (char.IsLower(key[i - 1]) || (i + 1 < key.Length && char.IsLower(key[i + 1]) && char.IsUpper(key[i - 1])))) text.Append(' ');
                text.Append(letter);
            }
        }
        return string.Join(' ', text.ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries).Select((word, i) => i > 0 && _smallWords.Contains(word) ? word.ToLowerInvariant() : word));
    }
}
