using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// Every ability and effect in one and the same crowd, where the same happens each time. AbilityDiary.txt tells for each of them what comes of it that does
/// not happen otherwise: who is hit and how hard, whom it may aim at, what somebody gets and when it is over.
/// </summary>
/// <remarks>
/// A line that no longer holds is named with what happens instead. If that was meant, it takes the place of the old one; KALN_DIARY=FILE writes them all anew.
/// Where a line ends with "...", more happens that depends on chance.
/// </remarks>
public class AbilityDiaryTests
{
    // Sides of a tile in column 4: 3/n, 3/n+1, 5/n, 5/n+1. There is room at 3/5 and 5/4.
    private const string Crowd =
        "u 4/4 RemainingHealth=60, A 4/5, B 5/5 Mechanical Armor=4, C 4/6 Summon RemainingHealth=20, D 4/7 Hero Chaos, E 3/7 Immune, F 8/8, G 0/8 Mechanical Summon, " +
        "f 4/3 RemainingHealth=50, g 3/4 Mechanical RemainingHealth=50 Armor=4, h 4/2 Summon RemainingHealth=50, i 1/1 Hero RemainingHealth=50, j 8/1 RemainingHealth=50 White";

    private const int Seeds = 8;

    private static readonly AbilityConfiguration _numbers = Numbers();

    /// <summary>What happens without any ability, by the draws.</summary>
    private static readonly Lazy<HashSet<Fact>>[] _usualUse = Usual(seed => Use(seed, null)), _usualLife = Usual(seed => Live(seed, null, null));

    private static Lazy<HashSet<Fact>>[] Usual(Func<int, List<Fact>> live) =>
        [.. Enumerable.Range(0, Seeds).Select(seed => new Lazy<HashSet<Fact>>(() => [.. live(seed)]))];

    private static string FilePath
    {
        get
        {
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (!Directory.Exists(Path.Combine(folder.FullName, "tests"))) folder = folder.Parent!;
            return Path.Combine(folder.FullName, "tests", "battle", "abilities", "AbilityDiary.txt");
        }
    }

    /// <summary>By the words that their lines begin with. A dot stands behind passive abilities, a plus before effects, since some names are the same.</summary>
    private static readonly List<(string Name, Func<int, IEnumerable<Fact>> Live)> _all =
    [
        .. ComputerBattle.Active.Select(type => Line($"{type}", seed => Use(seed, type), _usualUse)),
        .. ComputerBattle.Passive.Select(type => Line($"{type}.", seed => Live(seed, type, null), _usualLife)),
        .. Enum.GetValues<EffectType>().Where(type => Registrations.All.Build(type) != null).Select(type => Line($"+{type}", seed => Live(seed, null, type), _usualLife)),
    ];

    private static (string, Func<int, IEnumerable<Fact>>) Line(string name, Func<int, List<Fact>> live, Lazy<HashSet<Fact>>[] usual) => (name, seed =>
    {
        try
        {
            // That an effect comes needs no line.
            var told = live(seed).Distinct().Where(fact => !fact.What.StartsWith($"{name[1..]}:", StringComparison.Ordinal)).ToList();
            var spared = usual[seed].Value.Where(fact => IsLoss(fact) && !told.Exists(it => it.Step == fact.Step && it.Who == fact.Who && (IsLoss(it) || it.What == "dead")));
            return told.Where(fact => !usual[seed].Value.Contains(fact)).Concat(spared.Select(fact => fact with { What = "unhurt" }));
        }
        // Some effects come only with what their ability gives them.
        catch (Exception e) when (name[0] == '+' && e is InvalidOperationException or KeyNotFoundException) { return []; }
    });

    private static bool IsLoss(Fact fact) => fact.What[0] == '-';

    [Fact]
    public void EveryAbilityDoesWhatItsLineSays()
    {
        if (Environment.GetEnvironmentVariable("KALN_DIARY") is { } file)
        {
            File.WriteAllLines(file, _all.AsParallel().AsOrdered().Select(Write).OfType<string>());
            return;
        }
        var lines = File.ReadLines(FilePath).Select(line => line.Split(" | ", 2)).ToDictionary(line => line[0], line => line[1]);
        var faults = _all.AsParallel().AsOrdered().Select(it => FindFault(it.Name, lines.GetValueOrDefault(it.Name, ""), it.Live)).OfType<string>().ToList();
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(lines.Keys.Except(_all.Select(it => it.Name)));
    }

    private static string? FindFault(string name, string line, Func<int, IEnumerable<Fact>> live)
    {
        if (line == OnlyChance) return null;
        List<Fact> told = [.. live(0)];
        // What is left to chance is not in the line.
        if (line.EndsWith(Chance, StringComparison.Ordinal)) told = told.FindAll(Read(line).Contains);
        var text = Text(told);
        return text == line.Replace(Chance, "") ? null : $"{name} | {text}\n    and not {line}";
    }

    private const string OnlyChance = "...", Chance = " | " + OnlyChance;

    private static HashSet<Fact> Read(string line) =>
    [
        .. from step in line.Split(" | ").Select(part => part.Split(": ", 2)) where step.Length == 2
           from entry in step[1].Split(", ")
           let words = entry.Split(' ') from what in words.Length > 1 ? words[1..] : words select new Fact(step[0], words.Length > 1 ? words[0] : "", what),
    ];

    /// <summary>What happens with any draws; none if that is nothing.</summary>
    private static string? Write((string Name, Func<int, IEnumerable<Fact>> Live) it)
    {
        List<Fact> told = [.. it.Live(0)];
        var isSure = true;
        for (int seed = 1; seed < Seeds; seed++)
        {
            var other = it.Live(seed).ToHashSet();
            isSure &= other.SetEquals(told);
            told = told.FindAll(other.Contains);
        }
        var text = Text(told) + (isSure ? "" : Chance);
        return text == "" ? null : it.Name + (text == Chance ? text : $" | {text}");
    }

    private static string Text(List<Fact> told) => string.Join(" | ", told.GroupBy(fact => fact.Step).Select(step =>
        $"{step.Key}: {string.Join(", ", step.GroupBy(fact => fact.Who).Select(who => $"{who.Key} {string.Join(' ', who.Select(fact => fact.What))}".Trim()))}"));

    /// <param name="What">What has changed about somebody, such as "-10" or "Stunned:2".</param>
    private readonly record struct Fact(string Step, string Who, string What);

    private static AbilityConfiguration Numbers()
    {
        var config = new AbilityConfiguration();
        foreach (var variable in Enum.GetValues<AbilityVariableType>()) config.Add(variable, new List<string> { Value(variable.ToString()) });
        foreach (var constant in Enum.GetValues<AbilityConstantType>()) config.Add(constant, Value(constant.ToString()));
        return config;
    }

    /// <summary>No two numbers that belong together are the same, and nothing is left to chance.</summary>
    private static string Value(string name)
    {
        var second = name.EndsWith("_2", StringComparison.Ordinal) ? 1 : name.EndsWith("_3", StringComparison.Ordinal) ? 2 : 0;
        return name switch
        {
            _ when Has("unitDamageProfile") || Has("damageProfile") || Has("DamageProfile") => "Physical",
            _ when Has("excluded") => "Power",
            "factionId" => "Chaos",
            "nrOfUnitIds" => "1",
            _ when Has("unitId") || Has("UnitId") || Has("unitToSpawn") || Has("summonId") || Has("heroId") => "Rat",
            _ when Has("Pct") || Has("Percentage") || Has("Ratio") || Has("Modifier") || Has("Bonus") => $"{50 - 10 * second}",
            _ when Has("hance") || Has("Probability") => "100",
            _ when Has("Adjacent") && Has("mg") => "3",
            _ when Has("extraDmg") || Has("extraMaxDmg") => $"{2 + 2 * second}",
            _ when Has("mg") => $"{5 + 2 * second}",
            _ when Has("Hp") || Has("hp") => $"{8 + 4 * second}",
            _ when Has("rmor") => "6",
            _ when Has("Hits") || Has("rojectiles") => $"{3 - second}",
            _ when Has("ange") => $"{3 - second}",
            _ when Has("axSummons") || Has("axTargets") || Has("axLevel") || Has("maxMov") => "3",
            _ when Has("nrOfTargets") || Has("nrOfTiles") || Has("urns") || Has("effectLevel") => "2",
            _ => "1",
        };

        bool Has(string part) => name.Contains(part, StringComparison.Ordinal);
    }

    private static Scene Arrange(int seed, Action<UnitConfiguration> configure)
    {
        var scene = new Scene(Crowd, unit =>
        {
            unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 });
            configure(unit);
        }, new IntBasedMersenneTwister(seed, recordStacktrace: false));
        var (battle, abilities) = (scene.Battle, scene.Battle.Configuration.Abilities);
        (battle.ExpectErrors, battle.Configuration.NoAutomaticUnitTurns) = (true, true);
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) abilities.Add(type, _numbers);
        foreach (var type in Enum.GetValues<UnitTrait>()) abilities.Add(type, _numbers);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) abilities.Add(type, _numbers);
        abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, _numbers);
        foreach (var type in Enum.GetValues<EffectConfigType>())
            battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, type.ToString().Contains("Pct", StringComparison.Ordinal) ? 50 : 1);
        return scene;
    }

    private static List<IEntity> FindTargets(Battle battle, IEntity unit, ActiveAbilityType type)
    {
        var position = unit.GetUnitPosition(battle.State);
        return [.. battle.Runner.OperationProcessor.SimulateEffects(
            unit, position, () => battle.Runner.AbilitiesDatabase.GetActive(type).GetValidTargets(unit, position)).AllTargets];
    }

    /// <summary>Somebody uses the ability, at best on A, and two rounds end.</summary>
    private static List<Fact> Use(int seed, ActiveAbilityType? ability)
    {
        List<Fact> told = [];
        var scene = Arrange(seed, unit =>
        {
            if (ability is { } own) unit.ActiveAbilities.Add(own);
        });
        var (battle, unit) = (scene.Start().Battle, scene["u"]);
        if (!Aim("aims at", "AuBCDEFGfghij")) return told;
        Tell(told, scene, "end", () => battle.EndTurn(Battle.You));
        Tell(told, scene, "then", () => battle.EndTurn(Battle.Foe));
        Aim("then at", "EDCBGFjihgfuA");
        Tell(told, scene, "later", battle.EndRound);
        return told;

        bool Aim(string step, string order)
        {
            if (ability is not { } type) return true;
            if (!unit.IsAlive || unit.Entity.GetMainTile(battle.State) == null) return false;
            var valid = FindTargets(battle, unit.Entity, type);
            var units = order.Where(name => valid.Contains(scene[$"{name}"].Entity)).ToArray();
            told.Add(new(step, "", units.Length > 0 ? new(units) : $"{valid.Count}_tiles"));
            if (valid.Count == 0) return false;
            var tile = scene["A"].Entity.GetMainTile(battle.State);
            var target = units.Length > 0 ? scene[$"{units[0]}"].Entity : tile != null && valid.Contains(tile) ? tile : valid[0];
            Tell(told, scene, step == "aims at" ? "use" : "use anew", () => battle.Apply(new ActiveAbilityMessage(unit.Id, target.Id, type, skipFlags: false)));
            return true;
        }
    }

    /// <summary>Somebody has the ability or the effect, and all that can happen around it does.</summary>
    private static List<Fact> Live(int seed, TriggeredAbilityType? ability, EffectType? effect)
    {
        List<Fact> told = [];
        var scene = Arrange(seed, unit =>
        {
            if (ability is { } own) unit.PassiveAbilities.Add(own);
        });
        var (battle, dsl) = (scene.Battle, scene.Battle.DSL);
        Tell(told, scene, "start", () => scene.Start());
        if (effect is { } type)
        {
            var friend = dsl.Get(scene["f"].Entity);
            var isOnTile = StaticBattleRules.Effect.GetReplaceableEffectType(type) == ReplaceableEffectType.TileEffect;
            var owner = scene["u"].Entity;
            Tell(told, scene, "comes", () => battle.Run(
                dsl.AddEffect(
                    type, dsl.Direct(new AbilityStateReference(1)), friend, dsl.Get(isOnTile ? owner.GetMainTile(battle.State) : owner),
                    new AddEffectBehaviourOptions { BondedEntity = friend, Turns = dsl.Direct(5) }),
                scene["f"]));
        }
        Hit("u", "A");
        Hit("A", "u");
        Hit("f", "B");
        Hit("B", "f");
        Hit("u", "D");
        Tell(told, scene, "u goes", () => battle.Move(scene["u"], 3, 5));
        Tell(told, scene, "A goes", () => battle.Move(scene["A"], 5, 4));
        Tell(told, scene, "end", () => battle.EndTurn(Battle.You));
        Tell(told, scene, "A returns", () => battle.Move(scene["A"], 4, 5));
        Hit("A", "u", " in its turn");
        Hit("B", "g", " in its turn");
        Tell(told, scene, "D goes", () => battle.Move(scene["D"], 5, 6));
        Tell(told, scene, "then", () => battle.EndTurn(Battle.Foe));
        Run("f heals u", dsl.Heal(dsl.Caster, dsl.Target, dsl.Direct(7)), "f", "u");
        Run("f brings a rat", dsl.Spawn(dsl.Caster, dsl.Get(battle.Tile(4, 4)), "Rat", default), "f", "u");
        Run("D brings a rat", dsl.Spawn(dsl.Caster, dsl.Get(battle.Tile(7, 2)), "Ant", default), "D", "u");
        Tell(told, scene, "A leaves", () => battle.Move(scene["A"], 6, 3));
        Hit("u", "C");
        Hit("u", "C");
        Tell(told, scene, "f dies", () => battle.Apply(new KillUnitMessage(scene["f"].Id, 100)));
        Tell(told, scene, "A dies", () => battle.Apply(new KillUnitMessage(scene["A"].Id, 100)));
        Tell(told, scene, "later", battle.EndRound);
        Tell(told, scene, "u dies", () => battle.Apply(new KillUnitMessage(scene["u"].Id, 100)));
        return told;

        void Run(string step, IAbilityBehaviour behaviour, string who, string whom) => Tell(told, scene, step, () =>
        {
            if (scene[who].IsAlive && scene[whom].IsAlive) battle.Run(behaviour, scene[who], scene[whom]);
        });

        void Hit(string who, string whom, string when = "") => Tell(told, scene, $"{who} hits {whom}{when}", () =>
        {
            var (attacker, target) = (scene[who].Entity, scene[whom].Entity);
            if (scene[who].IsAlive && scene[whom].IsAlive && attacker.GetMainTile(battle.State) != null && FindTargets(battle, attacker, attacker.GetNormalAttackType()).Contains(target))
                battle.Attack(scene[who], scene[whom]);
        });
    }

    private static void Tell(List<Fact> told, Scene scene, string step, Action action)
    {
        foreach (var entry in scene.Tell(action).Split(", ", StringSplitOptions.RemoveEmptyEntries))
        {
            var words = entry.Split(' ');
            foreach (var what in words[1..])
                if (what != "dead" || !told.Exists(fact => fact.Who == words[0] && fact.What == what)) told.Add(new(step, words[0], what));
        }
    }
}
