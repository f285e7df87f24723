using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>Makes texts from the rest of the content, for abilities and units that have none of their own.</summary>
internal static partial class ContentTexts
{
    private const string DamageProfile = "{0}: at least {1}% of the damage gets through any armour.";

    private static readonly string[] _smallWords = ["Of", "The", "To", "And", "A", "In", "From", "For", "On", "At", "With", "By"];

    /// <summary>Sentences for the values of an ability, in the order in which they are told. The second value is the upper end of a range.</summary>
    private static readonly (string First, string? Second, string Sentence)[] _sentences =
    [
        ("minDmg", "maxDmg", "Deals {0} to {1} damage."), ("minDmg_2", "maxDmg_2", "Others take {0} to {1} damage."), ("dmg", null, "Deals {0} damage."),
        ("unitId", null, "Calls for help."), ("unitToSpawn", null, "Calls for help."),
        ("hpToHeal", null, "Heals {0} health."), ("hpToRepair", null, "Repairs {0} health."), ("armorToRepair", null, "Repairs {0} armour."), ("shieldHp", null, "Gives a shield of {0}."),
        ("extraDmg", null, "Adds {0} damage."), ("extraDmgPct", null, "Adds {0}% damage."), ("extraHit", null, "Adds {0} hit."), ("extraHits", null, "Adds {0} hits."), ("extraArmor", null, "Adds {0} armour."),
        ("extraMovement", null, "Adds {0} movement."), ("extraCritChance", null, "Adds {0}% critical chance."), ("extraCritDmg", null, "Adds {0} critical damage."),
        ("blockChance", null, "Blocks with a chance of {0}%."), ("dmgReduction", null, "Takes {0} less damage."), ("dmgReductionPct", null, "Takes {0}% less damage."),
        ("dmgPctReduction", null, "Takes {0}% less damage."),
        ("armorReduction", null, "Takes {0} armour away."), ("chance", null, "Works with a chance of {0}%."), ("range", null, "Reaches {0} tiles."),
    ];

    public static void Complete(ContentFiles content)
    {
        foreach (var (id, ability) in content.Game["units"]?["abilities"] as JObject ?? [])
        {
            Add($"Abilities/{id}_Name", InWords(Technical().Replace(id, "")));
            Add($"Abilities/{id}_CurrentLevelDescription", Describe((JObject)ability!));
            Add($"Abilities/{id}_NextLevelDescription", (string)content.Texts[$"Abilities/{id}_CurrentLevelDescription"]!);
        }
        foreach (var (id, unit) in content.Game["units"]?["npc"] as JObject ?? [])
            if (id.StartsWith("echo")) Add($"Units/{id}_Name", Taught((JObject)unit!) is { } ability ? $"Teaches: {content.Texts[$"Abilities/{ability}_Name"]}" : InWords(id["echo".Length..]));
        foreach (var (id, profile) in content.Game["units"]?["damageProfiles"] as JObject ?? [])
            Add($"Keywords/DMG_{id}", string.Format(DamageProfile, content.Texts[$"UnitDetails/DamageProfile_{id}_Name"] ?? id, profile!["PiercingRatio"]));
        Finish(content, content.Texts);
        MarkWords(content, content.Texts);

        void Add(string term, string text)
        {
            if (content.Texts[term] is null) content.Texts[term] = text;
        }
    }

    /// <summary>Completes the texts of another language in the same way. Its sentences stand under "$sentences", with the English sentences as keys.</summary>
    /// <param name="written">The English texts that somebody wrote, in contrast to those made here.</param>
    public static void Translate(ContentFiles content, JObject texts, HashSet<string> written)
    {
        var sentences = texts["$sentences"] as JObject ?? [];
        texts.Remove("$sentences");
        foreach (var (id, ability) in content.Game["units"]?["abilities"] as JObject ?? [])
        {
            var term = $"Abilities/{id}_CurrentLevelDescription";
            if (texts[term] is null && !written.Contains(term)) texts[term] = Describe((JObject)ability!, sentences);
            if (texts[$"Abilities/{id}_NextLevelDescription"] is null && texts[term] is { } text) texts[$"Abilities/{id}_NextLevelDescription"] = (string)text!;
        }
        foreach (var (id, unit) in content.Game["units"]?["npc"] as JObject ?? [])
            if (id.StartsWith("echo") && texts[$"Units/{id}_Name"] is null && Taught((JObject)unit!) is { } ability)
                texts[$"Units/{id}_Name"] = string.Format((string?)sentences["Teaches: {0}"] ?? "Teaches: {0}", texts[$"Abilities/{ability}_Name"] ?? content.Texts[$"Abilities/{ability}_Name"]);
        foreach (var (id, profile) in content.Game["units"]?["damageProfiles"] as JObject ?? [])
            if (texts[$"Keywords/DMG_{id}"] is null && (string?)sentences[DamageProfile] is { } sentence)
                texts[$"Keywords/DMG_{id}"] = string.Format(sentence, texts[$"UnitDetails/DamageProfile_{id}_Name"] ?? id, profile!["PiercingRatio"]);
        Finish(content, texts);
        MarkWords(content, texts);
        foreach (var (term, text) in content.Texts)
            if (texts[term] is null) texts[term] = (string)text!;
    }

    /// <summary>The ability that a teacher is named after: its active one or, without any, a passive one.</summary>
    private static string? Taught(JObject unit) =>
        (string?)((unit["activeAbilities"] as JArray)?.FirstOrDefault() ?? (unit["passiveAbilities"] as JArray)?.FirstOrDefault());

    /// <summary>Uses names also as short and coloured names, and fills in numbers of the rules.</summary>
    private static void Finish(ContentFiles content, JObject texts)
    {
        foreach (var (term, text) in ((IEnumerable<KeyValuePair<string, JToken?>>)texts).ToList())
        {
            if (term.StartsWith("Units/") && term.EndsWith("_Name")) Add(term[..^5] + "_ShortName", (string)text!);
            if (term.StartsWith("Traits/") && term.EndsWith("_Name")) Add(term[..^5] + "_StyledName", (string)text!);
            if (((string)text!).Contains("{=")) texts[term] = Number().Replace((string)text!, number => Value(text!, number.Groups[1].Value));
            // A text with values of a single unit or ability can't explain the effect in general.
            if (Effect().Match(term) is { Success: true } effect && !((string)text!).Contains("{[")) Add($"Keywords/UnitEffect_{effect.Groups[1].Value}", (string)texts[term]!);
        }

        void Add(string term, string text)
        {
            if (texts[term] is null) texts[term] = text;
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

    /// <summary>Finds the parts of ability names that only tell developers where an ability comes from.</summary>
    [GeneratedRegex("^(Env|Brem_|Kaln_)(?=[A-Z])|_?(Ability|_AddEffect)$")]
    private static partial Regex Technical();

    /// <summary>Finds "{=fireDmgPct}", which stands for a number of the rules. It is shown without its sign, since the words tell whether it adds or takes away.</summary>
    [GeneratedRegex(@"\{=(\w+)\}")]
    private static partial Regex Number();

    /// <summary>
    /// Words that players may not know become links to their explanation: a trait, an effect, a keyword or a side. "Marks/Fire": "on fire|flames" tells which words do. Only the first one in a description becomes a link. For summoned units the link tells the health that the ability gives them.
    /// </summary>
    private static void MarkWords(ContentFiles content, JObject texts)
    {
        const string Alliance = "Alliance_";
        List<(string What, string Link, Regex Words)> marks = [("", "ability_summon_tooltip:0", Called())];
        foreach (var (term, words) in ((IEnumerable<KeyValuePair<string, JToken?>>)texts).Where(text => text.Key.StartsWith("Marks/")).ToList())
        {
            var what = term["Marks/".Length..];
            var link = what.StartsWith(Alliance, StringComparison.Ordinal) ? $"alliance_tooltip:{what[Alliance.Length..]}" : content.Texts[$"Keywords/{what}"] != null ? $"tooltip:Keywords/{what}" : content.Texts[$"Traits/{what}_Description"] != null ? $"trait_tooltip:{what}" : $"uniteffect_tooltip:{what}";
            if (link.StartsWith('u') && content.Texts[$"Keywords/UnitEffect_{what}"] is null) content.Report(words!, $"there is no keyword, trait or effect '{what}'");
            marks.Add((what, link, new($@"(?<![\w>])({words})(?!\w)", RegexOptions.IgnoreCase)));
            texts.Remove(term);
        }
        foreach (var (term, text) in ((IEnumerable<KeyValuePair<string, JToken?>>)texts).ToList())
        {
            if (Described().Match(term) is not { Success: true } described) continue;
            var marked = (string)text!;
            foreach (var (what, link, words) in marks)
                if (what != described.Groups["what"].Value) marked = words.Replace(marked, $"<style=Trait><link={link}>$1</link></style>", 1);
            texts[term] = marked;
        }
    }

    [GeneratedRegex(@"\b(?!(?:again|back|on|once|cage|steht|kämpft|einmal|Gefallenen|Käfig)\b)(\w+)(?= (?:with|mit) \{\[(?:summonHp|objectHp|hp)\]\} (?:health|Leben))")]
    private static partial Regex Called();

    [GeneratedRegex(@"^(?:(?:Abilities|Traits)/(?<what>\w+?)_(?:CurrentLevel|NextLevel|Enemy)?Description|Keywords/UnitEffect_(?<what>\w+))$")]
    private static partial Regex Described();

    [GeneratedRegex(@"^UnitEffects/(\w+)_Description$")]
    private static partial Regex Effect();

    private static string Describe(JObject ability, JObject? sentences = null)
    {
        var values = new[] { "variables", "constants" }.SelectMany(kind => (ability[kind] as JObject)?.Properties().Select(value => value.Name) ?? []).ToHashSet();
        return string.Join(' ', _sentences.Where(s => values.Contains(s.First) && (s.Second is null || values.Contains(s.Second)))
            .Select(s => string.Format((string?)sentences?[s.Sentence] ?? s.Sentence, $"{{[{s.First}]}}", $"{{[{s.Second}]}}")).Distinct().Take(3));
    }

    /// <summary>"Might of Heroes" from MightOfHeroes.</summary>
    private static string InWords(string key)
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
