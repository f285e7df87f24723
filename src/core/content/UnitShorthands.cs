using System.Globalization;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>
/// Expands the short form in which the content describes units. "weapons": ["3 Projectile r2"] gives hits, damage profile and range. The statistics of enemies are written for level 1 only. "like" copies another record of the same map, with some fields replaced. Records whose key begins with "$" are only there to be copied.
/// </summary>
internal static class UnitShorthands
{
    private const int EnemyLevels = 50, EnemyGrowth = 5, AbilityLevels = 30;
    /// <summary>
    /// The factor for the displayed power of enemies, in percent. Players usually win against enemies of the same actual power, so enemies have to be displayed as stronger for an even battle to look even.
    /// </summary>
    private const int EnemyPower = 144;
    private static readonly string[] _chances = ["CritChance", "BlockChance"];
    private static readonly string[] _heroStats = ["Health", "Damage", "FixedArmor"];

    private static readonly string[] _kinds = ["lineup", "npc", "summons"];

    public static void CopyLikeRecords(ContentFiles content)
    {
        if (content.Game["units"] is not JObject units) return;
        foreach (var shared in new[] { "heroProgressionSteps", "heroConversion", "abilityUpgradeCosts" }) ForMachines(units, shared);
        foreach (var kind in _kinds.Append("abilities"))
            if (units[kind] is JObject records) Copy(content, records);
    }

    public static void Complete(ContentFiles content)
    {
        if (content.Game["units"] is not JObject units) return;
        foreach (var kind in _kinds)
            foreach (var (_, token) in units[kind] as JObject ?? [])
                if (token is JObject unit) content.Attempt(unit, () => Complete(content, units, unit, kind));
    }

    /// <summary>Where heroes come from, and in which order they are shown.</summary>
    public static void AddSources(JObject game)
    {
        if (game["units"]?["lineup"] is not JObject heroes) return;
        AddSources(game["battles"]?["campaigns"] as JObject, heroes);
        game["units"]!["sorting"] ??= new JArray(heroes.Properties().Select(hero => hero.Name));
        if (game["globalValues"] is JObject globals) globals["supportedUnits"] ??= game["units"]!["sorting"]!.DeepClone();
    }

    /// <summary>
    /// Heroes listed under "$legendaryHeroes" are unlocked with the shards of a legendary event. They join as rare ones, whatever their own rarity, and rise from there as all others do.
    /// </summary>
    public static void AddStepsOfLegendaryHeroes(JObject game)
    {
        const string EventShards = "legendaryEventShards";
        if (game["$legendaryHeroes"] is not JArray heroes || game["units"] is not JObject units) return;
        JObject all = new();
        var first = units["heroProgressionSteps"]!.TakeWhile(step => (string?)step["rarity"] != "Rare").Count();
        foreach (var hero in heroes.Select(hero => (string)hero!))
        {
            JArray steps = new(units["heroProgressionSteps"]!.Select(step => step.DeepClone()));
            foreach (var (i, step) in steps.Cast<JObject>().Index())
            {
                var shards = (step["ascensionCosts"] as JObject)?.Properties().FirstOrDefault()?.Value;
                step.Remove("ascensionCosts");
                if (i <= first && shards is not null) step["ascensionCosts"] = new JObject { [EventShards] = shards };
            }
            all[hero] = steps;
        }
        units["heroProgressionStepsPerUnit"] = all;
    }

    /// <summary>Adds the campaign as a source of each hero whose shards its battles may give, from the first such battle on.</summary>
    private static void AddSources(JObject? campaigns, JObject heroes)
    {
        foreach (var (type, list) in campaigns ?? [])
            foreach (var campaign in list!)
                foreach (var (battle, i) in campaign["battles"]!.Select((battle, i) => (battle, i)))
                    if (((string?)battle["loot"]?["chanceOf"])?.Split(':') is [var reward, ..] && reward.StartsWith("shards_") && heroes[reward[7..]] is JObject hero)
                        hero["eligibilityRequirements"] ??= new JObject
                        {
                            ["campaign"] = new JObject { ["campaignType"] = type, ["campaignId"] = campaign["id"], ["level"] = i + 1 },
                            ["canDropIfHeroUnlocked"] = true, ["canDropIfHeroNotUnlocked"] = true,
                        };
    }

    /// <summary>Machines of war use the progression steps of heroes, unless the content says otherwise.</summary>
    private static void ForMachines(JObject units, string shared)
    {
        if (units[shared + "MoW"] is not null || units[shared] is not { } values) return;
        units[shared + "MoW"] = values = values.DeepClone();
        foreach (var step in (values as JArray)?.OfType<JObject>().Where(step => step["maxXpLevel"] is not null) ?? []) step["maxAbilityLevel"] = step["maxXpLevel"];
    }

    private static void Copy(ContentFiles content, JObject records)
    {
        foreach (var property in records.Properties()) Resolve(property.Value, 0);
        foreach (var helper in records.Properties().Where(record => record.Name.StartsWith(ContentFiles.HelperMark)).ToList()) helper.Remove();

        void Resolve(JToken record, int depth)
        {
            if (record is not JObject own || (string?)own["like"] is not { } other) return;
            if (records[other] is not JObject model || depth > records.Count)
            {
                content.Report(own["like"]!, $"there is no '{other}' to be like");
                own.Remove("like");
                return;
            }
            Resolve(model, depth + 1);
            own.Remove("like");
            foreach (var property in model.Properties())
                // A unit that copies another one's values does not copy its look; "visualId" would do that.
                if (own[property.Name] is null && (property.Name != "look" || other[0] == ContentFiles.HelperMark)) own.Add(property.Name, property.Value.DeepClone());
        }
    }

    private static void Complete(ContentFiles content, JObject units, JObject unit, string kind)
    {
        var hero = kind == "lineup";
        var stats = unit["stats"] as JObject;
        if (unit["weapons"] is JArray weapons)
            for (var i = 0; i < weapons.Count; i++)
                if (weapons[i].Type == JTokenType.String) weapons[i].Replace(Weapon(content, weapons[i]));
        var range = (unit["weapons"] as JArray)?.OfType<JObject>().Max(weapon => (int?)weapon["Range"]);
        Default("Range", range ?? 1);
        Default("DamageType", "Physical");
        Default("ArmorType", "Physical");
        if (units["factions"]?[(string?)unit["FactionId"] ?? ""]?["traits"] is JArray { Count: > 0 } alliance) Default("GrandAllianceId", alliance[0].DeepClone());
        var traits = unit["traits"] as JArray;
        if (traits is null) unit["traits"] = traits = [];
        if (range > 1) Trait("Ranged");
        var isMachine = traits.Any(trait => (string?)trait == "MachineOfWar");
        if (hero && !isMachine) Trait("Hero");
        if (kind == "npc") unit["powerMultiplier"] = Round(EnemyPower, (int?)unit["powerMultiplier"] ?? 100);
        if (kind == "npc" && stats is not null) unit["stats"] = new JArray(Enumerable.Range(0, EnemyLevels).Select(i => EnemyStats(stats, i)));
        if (!hero || stats is null) return;
        if (isMachine)
        {
            // Machines of war have two abilities, and nothing else of theirs can be improved.
            foreach (var list in new[] { "itemSlots", "upgrades", "upgradesStatIncrease" }) Default(list, new JArray());
            Default("releaseStatus", "released");
            return;
        }
        var blocks = stats["BlockChance"] is not null;
        Default("itemSlots", new JArray(blocks ? "I_Block" : "I_Crit", "I_Defensive", blocks ? "I_Booster_Block" : "I_Booster_Crit"));
        Default("releaseStatus", "released");
        if (content.Game["$rankUpgrades"] is not JArray ranks) return;
        Default("upgrades", ranks.DeepClone());
        // The first three upgrades of a rank give less than its last three.
        Default("upgradesStatIncrease", new JArray(ranks.Select(_ => new JArray(
            from percent in new[] { 6, 10 } from stat in _heroStats select Math.Max(1, Round((int?)stats[stat] ?? 0, percent))))));

        void Default(string key, JToken value)
        {
            if (unit[key] is null) unit[key] = value;
        }

        void Trait(string name)
        {
            if (!traits.Any(trait => (string?)trait == name)) traits.Add(name);
        }
    }

    private static JObject EnemyStats(JObject first, int level)
    {
        var stats = new JObject();
        foreach (var (name, value) in first) stats[name] = _chances.Contains(name) ? value : Round((int)value!, 100 + EnemyGrowth * level);
        stats["AbilityLevel"] = Math.Min(level + 1, AbilityLevels);
        stats["Rank"] = Math.Min(level, AbilityLevels - 1) / 3;
        stats["StarLevel"] = 1;
        return stats;
    }

    private static int Round(int value, int percent) => (int)Math.Round(value * percent / 100m, MidpointRounding.ToEven);

    private static JToken Weapon(ContentFiles content, JToken text)
    {
        var words = ((string)text!).Split(' ');
        if (words.Length is 2 or 3 && Number(words[0], out var hits))
        {
            var weapon = new JObject { ["hits"] = hits, ["DamageProfile"] = words[1] };
            if (words.Length == 2) return weapon;
            if (words[2][0] == 'r' && Number(words[2][1..], out var range))
            {
                weapon["Range"] = range;
                return weapon;
            }
        }
        content.Report(text, $"'{text}' is no weapon such as '3 Projectile r2'");
        return new JObject();
    }

    private static bool Number(string text, out int number) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number);
}
