using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// Every ability and effect in the same few places, where the same happens each time. AbilityDiary.txt tells for each of them what comes of it that does
/// not happen otherwise: who is hit and how hard, whom it may aim at, what somebody gets and when it is over.
/// </summary>
/// <remarks>
/// The other places have a line only where something else happens than in the first.
/// A line that no longer holds is named with what happens instead. If that was meant, it takes the place of the old one; KALN_DIARY=FILE writes them all anew.
/// All draws are the same each time, but a change to how many there are may change lines that seem to have nothing to do with it.
/// </remarks>
[Trait("Seconds", "15")]
public class AbilityDiaryTests
{
    /// <param name="Board">Sides of a tile in column 4: 3/n, 3/n+1, 5/n, 5/n+1.</param>
    /// <param name="Fallen">Who has died before.</param>
    /// <param name="First">At whom the ability is aimed at first, if it can be.</param>
    /// <param name="Second">The same for its second use.</param>
    /// <param name="Way">Where the user goes before that.</param>
    internal sealed record Place(string Name, string Board, string Fallen, string First, string Second, string? Way = null)
    {
        /// <summary>Without a line, the same happens as in the first place, or nothing.</summary>
        public bool HasOwnLines => this == _crowd || this == _computer;

        /// <summary>What happens without any ability.</summary>
        internal Lazy<HashSet<Fact>> UsualUse => field ??= new(() => [.. Use(this, null)]);

        /// <inheritdoc cref="UsualUse"/>
        internal Lazy<HashSet<Fact>> UsualLife => field ??= new(() => [.. Live(this, null, null)]);
    }

    // There is room at 3/5 and 5/4.
    private static readonly Place _crowd = new(
        "",
        "u 4/4 RemainingHealth=60, A 4/5, B 5/5 Mechanical Armor=4, C 4/6 Summon RemainingHealth=20, D 4/7 Hero Chaos, E 3/7 Immune, F 8/8, G 0/8 Mechanical Summon, " +
        "f 4/3 RemainingHealth=50, g 3/4 Mechanical RemainingHealth=50 Armor=4, h 4/2 Summon RemainingHealth=50, i 1/1 Hero RemainingHealth=50, j 8/1 RemainingHealth=50 White",
        "", "AuBCDEFGfghij", "EDCBGFjihgfuA");

    /// <summary>The same places, but everybody is something else, and some have fallen or stand on special ground.</summary>
    private static readonly Place _ruins = new(
        " among ruins",
        "u 4/4 RemainingHealth=60 Thessik, A 4/5 Hero Thessik RemainingHealth=80, B 5/5 Summon Chaos RemainingHealth=90, C 4/6 Mechanical Vehicle, D 4/7 Summon Immune, " +
        "E 3/7 Flying Daemon, F 5/6 Object, G 5/4 Invincible Dominion, K 3/6 Hero, f 4/3 Chaos Hero RemainingHealth=50, g 3/4 Thessik Daemon RemainingHealth=50, " +
        "h 4/2 Dominion Mechanical RemainingHealth=50, i 1/1 Synapse Summon RemainingHealth=50, j 5/3 Object, k 3/3 Dominion Hero, l 2/4 Mechanical Summon, " +
        "Fire 5/5, Ice 4/6, Darkness 4/5, Darkness 3/4, Darkness 3/5, Pinned C, Stunned D",
        "Kkl", "BCDEFGKghijklfuA", "klfghijAuCDEFGB");

    /// <summary>In a corner, with a gap, a hill, somebody who needs three tiles, and some who are nearly dead.</summary>
    private static readonly Place _corner = new(
        " in a corner",
        "u 1/1 RemainingHealth=60 Chaos, A 1/2 Summon Hulking, B 2/1+2/2+3/2 BigTarget, C 1/3 Flying RemainingHealth=4, D 1/4 Dominion RemainingHealth=4, E 0/3 Steppable, F 3/4, " +
        "G 0/2 RemainingHealth=12, f 0/1 RemainingHealth=50, g 1/0 Decoy Summon, h 3/0 Thessik RemainingHealth=50, i 5/2 Vehicle Mechanical RemainingHealth=50, " +
        "Hole 1/5, Hole 3/1, Hill 0/3, Hill 4/2",
        "F", "DCGBAEfghiuF", "BEihgfuACDGF", Way: "0/0");

    /// <summary>People kill and are killed by weapons and special abilities, from near and from afar.</summary>
    private static readonly Place _fray = new(
        " in a fray",
        "u 4/4 RemainingHealth=60 Thessik IncendiaryShells, A 4/5 Hero Thessik IncendiaryShells, B 5/5 RemainingHealth=8 Chaos Summon, C 3/5 RemainingHealth=4 Daemon, " +
        "D 4/7 Ranged Bow IncendiaryShells, E 5/6 Object, F 6/4 Mechanical RemainingHealth=4, f 3/4 Chaos Hero RemainingHealth=50 IncendiaryShells, " +
        "g 5/4 RemainingHealth=4 Dominion Mechanical, h 3/6 RemainingHealth=8, i 2/6 Synapse Bow, Fire 2/5, Ice 4/6, Darkness 3/4",
        "", "", "");

    /// <summary>In the first place too, but the computer chooses what its user does, who is too weak to do much without the ability.</summary>
    private static readonly Place _computer = new(
        " by the computer", _crowd.Board.Replace("u 4/4", "u 4/4 Damage=2").Replace("Summon RemainingHealth=20", "Summon"), "", _crowd.First, "");

    /// <summary>A machine beside the board uses it.</summary>
    private static readonly Place _machine = new(" as a machine", _crowd.Board.Replace("u 4/4", "u machine, e 4/4"), "", "AeBCDEFGfghij", "EDCBGFjihgfeA");

    /// <summary>Where somebody may be asked what to do.</summary>
    internal static Place[] Places => [_crowd, _ruins, _corner];

    private static readonly HashSet<ActiveAbilityType> _machineAbilities =
    [
        ActiveAbilityType.BasiliskBarrage, ActiveAbilityType.BioMinefield, ActiveAbilityType.BrunhalRocketLauncher,
        ActiveAbilityType.DaemonicOrdnance, ActiveAbilityType.DutyEternal, ActiveAbilityType.EntropyCannons, ActiveAbilityType.GarrotvineCannon,
        ActiveAbilityType.HadesAutocannons, ActiveAbilityType.HeavyRailRifle, ActiveAbilityType.NeedsMorePokka, ActiveAbilityType.SolarAtomizer,
        ActiveAbilityType.SporeMineLauncher,
    ];

    private static readonly AbilityConfiguration _numbers = Numbers();

    private static string FilePath
    {
        get
        {
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (!Directory.Exists(Path.Combine(folder.FullName, "tests"))) folder = folder.Parent!;
            return Path.Combine(folder.FullName, "tests", "battle", "abilities", "AbilityDiary.txt");
        }
    }

    private static readonly Lazy<HashSet<Fact>> _usualChoice = new(() => [.. Choose(null)]);

    /// <summary>By the words that their lines begin with. A dot stands behind passive abilities, a plus before effects, since some names are the same.</summary>
    private static readonly List<(string Name, Place Place, Func<IEnumerable<Fact>> Live)> _all =
    [
        .. from type in ComputerBattle.Active from place in new[] { _crowd, _ruins, _corner, _machine }
           where place != _machine || _machineAbilities.Contains(type)
           select Line($"{type}", place, () => Use(place, type), place.UsualUse),
        .. from type in ComputerBattle.Active select Line($"{type}", _computer, () => Choose(type), _usualChoice),
        .. from type in ComputerBattle.Passive from place in new[] { _crowd, _fray }
           select Line($"{type}.", place, () => Live(place, type, null), place.UsualLife),
        .. from type in Enum.GetValues<EffectType>() where Registrations.All.Build(type) != null from place in new[] { _crowd, _fray }
           select Line($"+{type}", place, () => Live(place, null, type), place.UsualLife),
    ];

    private static (string, Place, Func<IEnumerable<Fact>>) Line(string name, Place place, Func<List<Fact>> live, Lazy<HashSet<Fact>> usual) => (name, place, () =>
    {
        try
        {
            // That an effect comes needs no line.
            var told = live().Distinct().Where(fact => fact.Step != "comes" || !fact.What.StartsWith($"{name[1..]}:", StringComparison.Ordinal)).ToList();
            var spared = usual.Value.Where(fact => IsLoss(fact) && !told.Exists(it => it.Step == fact.Step && it.Who == fact.Who && (IsLoss(it) || it.What == "dead")));
            return told.Where(fact => !usual.Value.Contains(fact)).Concat(spared.Select(fact => fact with { What = "unhurt" }));
        }
        // Some effects come only with what their ability gives them.
        catch (Exception e) when (name[0] == '+' && e is InvalidOperationException or KeyNotFoundException) { return []; }
    });

    internal static bool IsLoss(Fact fact) => fact.What[0] == '-';

    [Fact]
    public void EveryAbilityDoesWhatItsLineSays()
    {
        if (Environment.GetEnvironmentVariable("KALN_DIARY") is { } file)
        {
            var texts = _all.AsParallel().AsOrdered().Select(it => (it.Name, it.Place, Text: Text(it.Live()))).ToList();
            var usual = texts.Where(it => it.Place == _crowd).ToDictionary(it => it.Name, it => it.Text);
            File.WriteAllLines(file, texts.Where(it => it.Text != (it.Place.HasOwnLines ? Nothing : usual[it.Name])).Select(it => $"{it.Name}{it.Place.Name} | {it.Text}"));
            return;
        }
        var lines = ReadLines();
        var faults = _all.AsParallel().AsOrdered().Select(it => FindFault(lines, it.Name, it.Place, it.Live)).OfType<string>().ToList();
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(lines.Keys.Except(_all.Select(it => it.Name + it.Place.Name)));
    }

    private static Dictionary<string, string> ReadLines() => File.ReadLines(FilePath).Select(line => line.Split(" | ", 2)).ToDictionary(line => line[0], line => line[1]);

    private static string? FindFault(Dictionary<string, string> lines, string name, Place place, Func<IEnumerable<Fact>> live)
    {
        var text = Text(live());
        var line = lines.GetValueOrDefault(name + place.Name) ?? (place.HasOwnLines ? Nothing : lines.GetValueOrDefault(name, Nothing));
        return text == line ? null : $"{name}{place.Name} | {text}\n    and not {line}";
    }

    private const string Nothing = "nothing";

    internal static string Text(IEnumerable<Fact> told)
    {
        var text = string.Join(" | ", told.GroupBy(fact => fact.Step).Select(step =>
            $"{step.Key}: {string.Join(", ", step.GroupBy(fact => fact.Who).Select(who => $"{who.Key} {string.Join(' ', who.Select(fact => fact.What))}".Trim()))}"));
        return text == "" ? Nothing : text;
    }

    /// <param name="What">What has changed about somebody, such as "-10" or "Stunned:2".</param>
    internal readonly record struct Fact(string Step, string Who, string What);

    private static AbilityConfiguration Numbers()
    {
        var config = new AbilityConfiguration();
        foreach (var variable in Enum.GetValues<AbilityVariableType>()) config.Add(variable, new List<string> { Value(variable.ToString()) });
        foreach (var constant in Enum.GetValues<AbilityConstantType>()) config.Add(constant, Value(constant.ToString()));
        return config;
    }

    /// <summary>No two numbers that belong together are the same, and nothing is left to chance.</summary>
    internal static string Value(string name)
    {
        var second = name.EndsWith("_2", StringComparison.Ordinal) ? 1 : name.EndsWith("_3", StringComparison.Ordinal) ? 2 : 0;
        return name switch
        {
            _ when Has("unitDamageProfile") || Has("damageProfile") || Has("DamageProfile") => "Physical",
            _ when Has("excluded") => "Power",
            "factionId" => "Chaos",
            "cooldownTurns" or "initialCooldownTurns" => "0",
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

    internal static Scene Arrange(Place place, Action<UnitConfiguration> configure, bool isComputer = false, IPseudoRNG? random = null)
    {
        var scene = new Scene(place.Board, unit =>
        {
            unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 });
            configure(unit);
        }, random ?? new IntBasedMersenneTwister(Battle.Seed, recordStacktrace: false)) { TellsAll = true };
        scene.Battle.Configuration.NoAutomaticUnitTurns = true;
        if (isComputer) scene.Battle.LetComputerPlay(Battle.You);
        Configure(scene.Battle);
        return scene;
    }

    /// <summary>Gives all abilities their numbers, and sets the battle up.</summary>
    internal static void Configure(Battle battle, AbilityConfiguration? numbers = null)
    {
        numbers ??= _numbers;
        var abilities = battle.Configuration.Abilities;
        battle.ExpectErrors = true;
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) abilities.Add(type, numbers);
        foreach (var type in Enum.GetValues<UnitTrait>()) abilities.Add(type, numbers);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) abilities.Add(type, numbers);
        abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, numbers);
        foreach (var type in Enum.GetValues<EffectConfigType>())
            battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, type.ToString().Contains("Pct", StringComparison.Ordinal) ? 50 : 1);
    }

    internal static List<IEntity> FindTargets(Battle battle, IEntity unit, ActiveAbilityType type)
    {
        var position = unit.GetActingPosition(battle.State);
        return [.. battle.Runner.OperationProcessor.SimulateEffects(
            unit, position, () => battle.Runner.AbilitiesDatabase.GetActive(type).GetValidTargets(unit, position)).AllTargets];
    }

    /// <summary>Somebody uses the ability, and once more after two rounds.</summary>
    private static List<Fact> Use(Place place, ActiveAbilityType? ability)
    {
        List<Fact> told = [];
        var scene = Arrange(place, unit =>
        {
            if (ability is { } own) unit.ActiveAbilities.Add(own);
        });
        var (battle, user) = (scene.Start().Battle, scene.Caster);
        Bury(place, scene);
        if (place.Way?.Split('/') is [var column, var row]) battle.Move(scene["u"], column[0] - '0', row[0] - '0');
        Aim("aims at", "use", place.First);
        Tell(told, scene, "end", () => battle.EndTurn(Battle.You));
        Tell(told, scene, "then", () => battle.EndTurn(Battle.Foe));
        Aim("then at", "use anew", place.Second);
        Tell(told, scene, "later", battle.EndRound);
        return told;

        void Aim(string step, string use, string order)
        {
            if (ability is not { } type || user.IsUnit() && (!user.IsAlive(battle.State) || user.GetMainTile(battle.State) == null)) return;
            var valid = FindTargets(battle, user, type);
            var units = order.Where(name => valid.Contains(scene[$"{name}"].Entity)).ToArray();
            told.Add(new(step, "", units.Length > 0 ? new(units) : $"{valid.Count}_tiles"));
            if (valid.Count == 0) return;
            var tile = scene["A"].Entity.GetMainTile(battle.State);
            var target = units.Length > 0 ? scene[$"{units[0]}"].Entity : tile != null && valid.Contains(tile) ? tile : valid[0];
            Tell(told, scene, use, () => battle.Apply(new ActiveAbilityMessage(user.Id, target.Id, type, skipFlags: false)));
            if (user.IsUnit() && user.IsAlive(battle.State) && !user.HasFlag(UnitFlag.TurnFinished)) told.Add(new(use, "u", "goes_on"));
            if (battle.Runner.AbilitiesDatabase.GetActive(type).CanStillBeUsed(user, amountOfTimesAlreadyUsed: 1)) told.Add(new(use, "u", "may_again"));
        }
    }

    /// <summary>What somebody does whom the computer leads.</summary>
    private static List<Fact> Choose(ActiveAbilityType? ability)
    {
        var scene = Arrange(_computer, unit =>
        {
            if (ability is { } own) unit.ActiveAbilities.Add(own);
        }, isComputer: true);
        var (battle, state) = (scene.Start().Battle, scene.Battle.State);
        foreach (var unit in battle.Runner.InternalBattleQuery.GetAllAliveUnits(battle.Player(Battle.You).Id).Where(unit => unit.Id != scene["u"].Id).ToList())
            battle.Apply(new FinishUnitTurnMessage(unit.Id));
        List<Fact> told = [];
        foreach (var message in battle.PlayTurn())
            if (message is MoveUnitMessage move) told.Add(new("goes to", "", $"{move.To}"));
            else if (message is ActiveAbilityMessage use) told.Add(new(use.ActiveAbilityType == ability ? "uses it on" : "attacks", "", Name(state.Get(use.TargetId)!)));
        return told;

        string Name(IEntity target) => _computer.First.FirstOrDefault(name => scene[$"{name}"].Id == target.Id) is var name and not '\0'
            ? $"{name}" : $"{target.GetMainTile(state)?.TileToPosition()}";
    }

    /// <summary>Somebody has the ability or the effect, and all that can happen around it does.</summary>
    private static List<Fact> Live(Place place, TriggeredAbilityType? ability, EffectType? effect)
    {
        List<Fact> told = [];
        var scene = Arrange(place, unit =>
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
        if (place == _fray) Fight();
        else Meet();
        return told;

        void Meet()
        {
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
        }

        void Fight()
        {
            // The others go first: what only its owner's deeds should bring would not be seen to come again.
            Hit("f", "C");
            Shoot("f", "F");
            Hit("i", "D");
            Shoot("u", "A");
            Hit("u", "B");
            Tell(told, scene, "end", () => battle.EndTurn(Battle.You));
            Hit("A", "h");
            Hit("D", "f");
            Hit("D", "u");
            Shoot("A", "u");
            Tell(told, scene, "then", () => battle.EndTurn(Battle.Foe));
            Tell(told, scene, "u goes", () => battle.Move(scene["u"], 4, 3));
            Tell(told, scene, "A follows", () => battle.Move(scene["A"], 4, 4));
            Hit("A", "u");
            Hit("u", "A", " back");
            Tell(told, scene, "u kills A", () => battle.Strike(scene["u"], scene["A"], 200));
            Tell(told, scene, "D kills u", () => battle.Strike(scene["D"], scene["u"], 70));
            Tell(told, scene, "later", battle.EndRound);
        }

        void Shoot(string who, string whom) => Tell(told, scene, $"{who} shoots {whom}", () =>
        {
            if (scene[who].IsAlive && scene[whom].IsAlive) battle.Use(scene[who], ActiveAbilityType.IncendiaryShells, scene[whom]);
        });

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

    internal static void Bury(Place place, Scene scene)
    {
        foreach (var name in place.Fallen) scene.Battle.Apply(new KillUnitMessage(scene[$"{name}"].Id, 100));
    }

    internal static void Tell(List<Fact> told, Scene scene, string step, Action action)
    {
        foreach (var words in scene.Tell(action).Split(", ", StringSplitOptions.RemoveEmptyEntries).Select(entry => entry.Split(' ')))
            told.AddRange(words[1..].Select(what => new Fact(step, words[0], what)));
    }
}
