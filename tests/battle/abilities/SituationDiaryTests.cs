/*
 * Plays small scripted battles once with a single ability, effect, rule or ground in them and once
 * with none, and tells only the facts in which the two differ. A line's name is split into a
 * Subject and a Situation; a Story then builds a Scene from the board, puts the subject into it,
 * plays the steps one after another and gathers facts. Tell takes away those facts that the
 * Situation's Usual story has too, and adds "unhurt" where a usual loss is missing. A Story is
 * good for one telling: its constructor must finish all configuration before its Tell starts the
 * battle. Stories share the lazily played Usual of their situation and the cached numbers in
 * _numbers.
 */
using System.Globalization;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// Abilities, effects, rules and grounds where it isn't plain what they do: their owner is stronger than usual, pushed away, swapped or not the only one, his own side hurts
/// him, somebody falls in the middle of it, or it happens a second time. SituationDiary.txt has a line for each of them in those situations that show more of it than others.
/// It tells what comes of it that does not happen otherwise.
/// </summary>
/// <remarks>
/// A line that no longer holds is named with what stands there now. If that was meant, KALN_ANEW=1 ./check test Diary writes all lines anew.
/// A new line needs only the name and the situation ("Duel shoved | "), which are written on in the same way.
/// </remarks>
public class SituationDiaryTests
{
    private static readonly LineDiary _diary = new("abilities", "SituationDiary.txt");

    /// <summary>Who is where, as <see cref="Scene"/> reads it, and what happens.</summary>
    /// <param name="Steps">What happens there, in the words of <see cref="Play"/>. Whoever can't do something, or is no longer there, doesn't.</param>
    /// <param name="Chance">Of all that abilities leave to chance.</param>
    /// <param name="Cooldown">In turns.</param>
    /// <param name="IsWild">There is a third side, and the enemies are the computer's.</param>
    /// <param name="Turns">How long an effect lasts.</param>
    internal sealed record Situation(string Name, string Board, string Steps, int Chance = 100, int Cooldown = 0, bool IsWild = false, int Turns = 4)
    {
        /// <summary>What happens without any ability.</summary>
        public Lazy<HashSet<AbilityDiaryTests.Fact>> Usual => field ??= new(() => [.. new Story(this, null).Tell()]);
    }

    /// <summary>
    /// A board needs u, f and A, because an effect comes to u first from f and later from A.
    /// Without f the lookup throws KeyNotFoundException, which Tell turns into "nothing" for
    /// effects, so the mistake would not show as a failure. Unit names must be one character long:
    /// Names finds units by that, and "uses ABf" is read letter by letter as an order of
    /// preference. Changing a board or a step changes the Usual story as well, and so possibly the
    /// lines of many subjects.
    /// </summary>
    internal static readonly Situation[] Situations =
    [
        new("of a master",
            "u 4/4 RemainingHealth=60 Damage=20 Armor=5 Hero Chaos Bow, A 4/5 Bow Armor=4, B 5/5 Summon Chaos, C 4/6 Mechanical Armor=8, D 5/3 RemainingHealth=12, E 3/7 Hero Dominion, f 3/4 RemainingHealth=50 Summon, g 4/3 Mechanical RemainingHealth=50, h 3/5 Hero Chaos RemainingHealth=30",
            "u uses ABCfghu, end, A hits u, end, u uses BDCAhgfu, end, end, u uses Dfg"),
        new("among his own",
            "u 4/4 RemainingHealth=60, f 4/3 Kin RemainingHealth=50 Sylvarin, g 3/4 Mechanical Vehicle RemainingHealth=50 Armor=4, h 5/4 Umbrathi Black Summon RemainingHealth=50, i 3/5 Hero Aurvane White RemainingHealth=5, j 5/5 Vharrids Daemon RemainingHealth=30, A 4/5 Green, B 4/6 Red, C 3/6 Hero Blue, D 5/6 Object",
            "u uses ABCDfghij, u recovers, u uses BAjihgfD, end, C strikes i 90, end, u uses iCABjhgf"),
        new("of a clear mind",
            "u 4/5 Mind CritChance=100 CritDamage=5 RemainingHealth=60 Damage=30, A 4/6 RemainingHealth=35, B 5/6 RemainingHealth=45 Armor=10, C 3/7 Summon RemainingHealth=30, D 4/7 Thessik RemainingHealth=70, E 6/6 RemainingHealth=20 Flying, f 5/5 RemainingHealth=20 Kin, g 3/6 Hero RemainingHealth=20, h 2/3 Mechanical RemainingHealth=50",
            "u hits D, u uses DABCEfgh, end, E goes 6/4, end, u goes 5/3, u uses EBACDhgf, end, D hits u, end, u uses CABDE"),
        new("among strange folk",
            "u 4/4 RemainingHealth=60 Hero, f 4/3 Motley Sylvarin RemainingHealth=50, g 3/4 Grukks RemainingHealth=50, h 5/4 Summon Motley Umbrathi RemainingHealth=50, i 5/3 Summon RemainingHealth=50, " +
            "A 4/5 Motley Sylvarin, B 5/5 Armor=3, C 3/5 Summon Motley RemainingHealth=50, D 4/6 Mechanical Motley, E 3/6 Summon Vuo, F 5/6 Hero Vharrids",
            "u uses ABCDEFfghi, end, end, u uses BADCFEgfih, end, end, u uses hCfEDBA"),
        new("with few left",
            "u 4/4 RemainingHealth=40, A 4/5 RemainingHealth=3, B 5/5 RemainingHealth=3 Summon, f 4/3 RemainingHealth=30 Mechanical",
            "u uses ABf, end, end, u uses BAf"),
        new("against big ones",
            "u 4/4 RemainingHealth=60 Hero, A 4/5+4/6+5/6 BigTarget, B 3/4+2/4+2/3 Immovable RemainingHealth=40, C 5/4+6/4 Vehicle Mechanical Armor=6, f 4/3+4/2+5/3 RemainingHealth=50, g 2/6 Kin RemainingHealth=20, D 7/6 Flying",
            "u uses ABCDfg, end, A hits u, end, u uses CBAgf"),
        new("as a big one",
            "u 4/4+4/5+3/5 RemainingHealth=60 Mechanical, A 4/6 RemainingHealth=30, B 5/5 Hulking, C 3/6 Summon, D 4/8, E 2/5 Mechanical, f 4/3 RemainingHealth=50 Hero, g 3/4 Object, h 6/5 RemainingHealth=20",
            "u uses ABCDEfgh, u goes 5/3, end, end, u uses DCBAEhfg"),
        new("in rough country",
            "u 4/4 RemainingHealth=60 Bow, A 4/6 Bow RemainingHealth=25, B 6/5, C 4/7, D 2/5 Chaos, E 4/2 Mechanical, f 3/4 RemainingHealth=50 Steppable Summon, g 5/4 Object, h 6/3 Hero RemainingHealth=50, " +
            "Hill 4/5, Hole 5/6, Hill 6/5, Hole 3/3, Fire 3/6, Darkness 4/7, Ice 5/5, Vines 3/5",
            "u uses ABCDEhfg, u goes 5/5, end, end, u uses CDBAEhgf"),
        new("when all are marked",
            "u 4/4 RemainingHealth=60 Thessik, A 4/5 Thessik, B 5/5 Daemon, C 3/6 Hero RemainingHealth=50, f 4/3 Summon Thessik RemainingHealth=50, g 3/4 Hero RemainingHealth=50, " +
            "Bleeding A, Stunned B, Taunted_OnlySpecificTargets C, Pinned f, Bleeding u, Marked u A, Darkness 4/5, Fire 4/3",
            "u uses ABCfg, u recovers, u uses ABCfg, end, u recovers, end, u uses ABCfg"),
        new("of several",
            "u 4/4 RemainingHealth=60, f 3/5 Too RemainingHealth=50 Bow, g 4/3 Too Summon RemainingHealth=50, A 4/5 Too, B 5/5 Too Summon, C 3/6 RemainingHealth=40, D 4/6 Mechanical, h 2/2 Hero RemainingHealth=50",
            "f uses ABCDuh, u uses ABCDfgh, g uses ACBufh, end, A uses ufgDB, B uses fguhA, end, u uses BADCfg, f uses CAB", Cooldown: 3),
        new("after many have fallen",
            "u 4/4 RemainingHealth=60 Hero, K 3/5 Hero Dominion, k 4/3 Hero Sylvarin, l 3/4 Summon Dominion, m 5/4 Mechanical, n 6/4 Kin Umbrathi, A 4/5 Summon, B 5/5 Hero, C 4/6 Object, f 2/4 RemainingHealth=50 Dominion",
            "K dies, A strikes k 200, A strikes l 200, B strikes m 200, n dies, u uses ABCfkl, end, f strikes B 200, end, u uses Aflkm"),
        new("in bad luck",
            "u 4/4 RemainingHealth=60, A 4/5, B 5/5 Summon, C 4/6 Mechanical, D 3/7 Hero, f 4/3 RemainingHealth=50, g 3/4 Summon RemainingHealth=50",
            "u uses ABCDfg, A hits u, end, A hits u, end, u uses BADCgf, u hits A", Chance: 0),
        new("shoved",
            "u 4/4 RemainingHealth=60 Bow, A 4/5 Bow, B 5/5 Summon RemainingHealth=70, C 4/7 Hero Chaos Bow RemainingHealth=30, D 2/6 Mechanical Armor=5, f 4/3 RemainingHealth=50, g 3/4 Summon RemainingHealth=40, h 2/2 Hero Bow Dominion",
            "A pushes u, f swaps u, C pulls f, B pushes g, u swaps A, h flies 5/6, u hits A, u hits B, end, A hits u, C hits f, D pulls u, A pushes h, B goes 6/3, end, f hits B, u pushes A, h hits C, u goes 4/4"),
        new("beside strange folk",
            "u 4/4 Aurvane RemainingHealth=60 Bow, f 4/3 Motley Sylvarin RemainingHealth=50 Bow, g 3/4 Vharrids RemainingHealth=50 Bow, h 5/4 Summon Decoy Motley Aurvane RemainingHealth=50 Bow, i 5/3 Summon RemainingHealth=50, " +
            "A 4/5 Motley Umbrathi Bow, B 5/5 Armor=3, C 3/5 Summon Motley RemainingHealth=50, D 4/7 Mechanical Motley Bow",
            "f hits A, g hits A, u hits A, u strikes B 9, end, A hits u, B hits u, C hits g, D hits f, end, u hits B, h hits B, f strikes D 90, u strikes C 90, end, A strikes h 90, A strikes f 90, B strikes i 90, end, u hits A"),
        new("with twins",
            "u 4/4 RemainingHealth=60 Hero, f 3/5 Too RemainingHealth=50 Hero, g 4/3 Too Summon RemainingHealth=50, h 3/4 RemainingHealth=50 Mechanical, A 4/5 Too, B 5/5 Too Summon, C 3/6 RemainingHealth=40, D 4/6 Hero",
            "f hits A, u hits B, g goes 5/4, g hits B, end, A hits u, B hits g, C hits f, D hits f, B goes 6/4, end, f strikes A 200, u hits C, u goes 4/5, end, B strikes u 200, C hits f, B strikes g 200, end"),
        new("by his own",
            "u 4/4 RemainingHealth=60 Hero Black, f 4/3 RemainingHealth=30 Summon Bow, g 3/4 Mechanical RemainingHealth=50 Armor=4 Bow, h 5/4 Hero Umbrathi RemainingHealth=50, i 3/5 Chaos RemainingHealth=50, A 4/5 White, B 5/5 Summon RemainingHealth=40, C 4/6 Daemon",
            "f strikes u 5, u strikes f 5, u strikes g 90, A strikes B 90, f heals A, u heals h, g mends u, i dies, end, C strikes A 5, A strikes h 90, C strikes C 30, end, h strikes u 90, f strikes A 200, end"),
        new("with children",
            "u 4/4 RemainingHealth=60 Hero Bow, f 4/3 RemainingHealth=50, A 4/6 Hero, B 6/5 RemainingHealth=50 Mechanical",
            "u calls 4/5, u calls 5/4, f calls 3/4, A calls 5/6, u hits A, end, A hits u, A strikes 4/5 90, B strikes 5/4 5, end, 5/4 hits A, 5/4 goes 6/4, u strikes 5/6 90, f strikes u 10, end, B strikes u 90, end"),
        new("as a summon",
            "u 4/4 Summon RemainingHealth=60 Flying Ranged Bow Mechanical, A 4/6 Flying RemainingHealth=40, B 6/5 Summon Bow Thessik, C 4/7 Immune Bow, f 4/3 Hero RemainingHealth=30 Chaos, g 3/4 Decoy Summon, D 5/5 Steppable Object",
            "u hits B, u goes 5/5, f goes 4/4, f hits A, end, B hits u, C hits f, A goes 4/5, A hits u, end, u hits A, u strikes A 90, f hits C, end, B hits u, C strikes u 90, end"),
        new("as the last",
            "u 4/4 RemainingHealth=9 Hero, A 4/5 RemainingHealth=9, B 5/5 RemainingHealth=9 Summon, f 3/4 Summon RemainingHealth=9",
            "u hits B, end, A hits f, end, u hits A, end, end"),
        new("on bad ground",
            "u 4/4 RemainingHealth=60 Bow, A 4/6 Bow RemainingHealth=40, B 5/5 Mechanical, C 2/5 Hero Thessik, f 4/3 RemainingHealth=50, g 3/4 Vehicle Mechanical RemainingHealth=50, " +
            "Fire 4/4, Fire 4/5, Darkness 5/5, Darkness 3/5, Ice 4/6, Vines 5/4, Hill 4/3, Hole 3/6, Water 6/5",
            "u hits A, u goes 3/5, end, A hits u, A goes 4/5, B hits u, C goes 3/7, end, u hits A, u goes 5/4, f goes 4/4, end, C hits u, end"),
        new("to be stepped on",
            "u 4/4 Steppable RemainingHealth=60, f 4/3 RemainingHealth=50 Hero, g 3/4 Summon RemainingHealth=50, A 4/6 RemainingHealth=50 Hero Bow, B 5/5 Mechanical, C 5/3 Too Steppable, D 3/5 Too Steppable Summon",
            "f goes 5/3, end, A goes 4/4, B goes 5/4, end, g goes 3/5, end, A hits f, end"),
        new("of a squad",
            "u 4/4 NumberOfMembers=4 Health=100 CritChance=100 CritDamage=5, A 4/5 NumberOfMembers=3 Armor=3, B 5/5 BlockChance=100 BlockDamage=4, C 4/6 Bow Hero NumberOfMembers=2, f 4/3 RemainingHealth=50 NumberOfMembers=3, g 3/4 Immovable, h 3/5 CritChance=100 CritDamage=3",
            "u hits A, h hits A, f goes 5/4, f hits B, end, A hits u, B strikes u 30, C hits h, end, u hits B, u strikes A 70, h hits C, end, B hits u, A hits u, C strikes u 70, end"),
        new("with helpers",
            "u 4/4 RemainingHealth=60 Chaos Armor=5, f 4/3 Mechanical Mechanic RemainingHealth=50 Armor=3 Drunk, g 3/4 Kin RemainingHealth=50 Vessikors, h 5/4 Synapse Skorrani RemainingHealth=50 Bow, i 3/5 Grukks Hrossvinn RemainingHealth=70 Bow, A 4/5 Kin Chaos, B 5/5 BelvoraOrdovar Boss, C 4/6 Crevallon Burrow",
            "g heals u, f mends u, h hits A, i hits A, u hits A, i gets Stunned, end, A hits u, C pushes A, end, g dies, g rises 6/4, u heals f, h hits B, u hits B, u gets Bleeding, end, B hits u, A flees u, end"),
        new("amid deaths",
            "u 4/4 RemainingHealth=60 Hero Chaos, f 4/3 RemainingHealth=50 Bow Thessik, g 3/4 Summon RemainingHealth=9, h 5/4 Mechanical RemainingHealth=9, i 2/4 Hero RemainingHealth=9, j 6/2 Summon RemainingHealth=9 Bow, " +
            "A 4/5 RemainingHealth=9, B 5/5 Summon RemainingHealth=9, C 3/5 Hero RemainingHealth=9, D 3/6 Mechanical RemainingHealth=9, E 4/6 Object RemainingHealth=9, F 5/6 Daemon RemainingHealth=9, G 6/5 RemainingHealth=60 Bow",
            "u hits A, f hits B, j hits F, u strikes E 9, end, C hits g, D strikes h 200, G hits j, F strikes i 9, end, f strikes C 9, u hits C, u hits D, u strikes D 200, end, G hits u, G strikes f 90, end, u hits G, end"),
        new("of a strong mind",
            "u 4/4 Mind CritChance=100 CritDamage=5 RemainingHealth=60 Thessik, f 4/3 Mind RemainingHealth=50 Thessik, g 3/4 RemainingHealth=50, A 4/6 Mind CritChance=100 CritDamage=5 Thessik, B 6/5 Thessik Armor=5, C 3/7 Summon, D 7/4 Immune",
            "u hits A, f hits B, g goes 3/5, end, A hits u, B strikes u 5, A hits g, C goes 4/5, C hits u, end, u hits C, f hits A, end, A hits u, D hits f, end, u hits B"),
        new("as a giant",
            "u 4/4+4/5+3/5+5/4 RemainingHealth=60 Bow Damage=15, f 4/3 RemainingHealth=50 Hero, g 3/4+2/4 RemainingHealth=50 Mechanical, A 4/6+4/7 RemainingHealth=50, B 5/5+6/6 Summon, C 6/4 Hero Bow Chaos",
            "u hits A, A pushes u, f hits B, end, A hits u, B hits u, C hits u, f pulls C, end, u goes 5/3, u hits B, u hits A, end, A strikes f 90, C hits u, A strikes u 90, end"),
        // Nothing may stay behind.
        new("soon over",
            "u 4/4 RemainingHealth=60 Mechanical Armor=9 Bow, f 4/3 RemainingHealth=60, A 4/5 RemainingHealth=60 Bow",
            "A hits u, u hits A, end, end, f heals u, u hits A, end, end, end, f heals u, f mends u, A hits u, u goes 5/3", Turns: 1),
        new("for many rounds",
            "u 4/4 Hero Thessik RemainingHealth=60, f 4/1 Summon RemainingHealth=70, g 2/7 Mechanical Ambush, h 7/0 Hero, A 4/8 Hero, B 5/5 Summon RemainingHealth=40 Flying, C 1/1 Decoy, D 8/8 Chaos",
            "end, A strikes u 90, end, B strikes g 20, end, end, u strikes B 90, end, end, D strikes h 200, end, end, f strikes D 200, end, end, end, end", IsWild: true),
    ];

    /// <summary>
    /// Keyed by chance and cooldown, the only parts of a situation that the numbers depend on.
    /// Access goes through the lock in Numbers.
    /// </summary>
    private static readonly Dictionary<int, AbilityConfiguration> _numbers = [];

    /// <summary>By the words that their lines begin with: as in the diary of abilities, with an equals sign before rules of the battle and a low line before what tiles do.</summary>
    internal static readonly Dictionary<string, Subject> Subjects = new[]
    {
        ComputerBattle.Active.Select(type => new Subject($"{type}", Active: type)),
        ComputerBattle.Passive.Select(type => new Subject($"{type}.", Passive: type)),
        Enum.GetValues<EffectType>().Where(type => Registrations.All.Build(type) != null).Select(type => new Subject($"+{type}", Effect: type)),
        Enum.GetValues<TriggeredAbilityType>().Where(type => StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type)).Select(type => new Subject($"={type}", Rule: type)),
        Enum.GetValues<TriggeredAbilityType>().Where(type => ComputerBattle.BelongsToTiles(type) && !StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) && Registrations.All.Build(type) != null)
            .Select(type => StaticBattleRules.TriggeredAbility.IsPowerUp(type) ? new Subject($"{type}.", Passive: type) : new Subject($"_{type}", Ground: type)),
    }.SelectMany(it => it).ToDictionary(it => it.Name);

    /// <summary>
    /// Subjects sets just one of the five kinds for each entry, and that one decides how the
    /// subject gets into the battle: Active and Passive are given to units, Rule and Ground go into
    /// the configuration, and Effect is added once the battle runs.
    /// </summary>
    internal sealed record Subject(
        string Name, ActiveAbilityType? Active = null, TriggeredAbilityType? Passive = null, EffectType? Effect = null, TriggeredAbilityType? Rule = null, TriggeredAbilityType? Ground = null);

    [Fact]
    public void EveryAbilityDoesWhatItsLineSaysAlsoWhereItIsNotPlain() => _diary.Check(Tell);

    /// <summary>
    /// Splits at the first space only, so "Duel of a master" becomes "Duel" and "of a master"; a
    /// subject's name must therefore have no space. A name without a space gives a FormatException,
    /// an unknown subject or situation a KeyNotFoundException.
    /// </summary>
    internal static string Tell(string name) =>
        name.Split(' ', 2) is [var subject, var situation] ? Tell(Subjects[subject], Array.Find(Situations, it => it.Name == situation) ?? throw new KeyNotFoundException(name)) : throw new FormatException(name);

    /// <summary>
    /// Works by set difference: a fact stays if the same step, unit and words do not occur in the
    /// story without the subject. Both stories must therefore name their steps in the same way.
    /// </summary>
    internal static string Tell(Subject subject, Situation situation)
    {
        List<AbilityDiaryTests.Fact> told;
        // Facts are made distinct because a story may tell the same one twice for a step. The
        // exceptions below are taken as an answer only for effects; with other subjects they pass
        // through and fail the test.
        try { told = [.. new Story(situation, subject).Tell().Distinct()]; }
        // Some effects come only with what their ability gives them.
        catch (Exception e) when (subject.Effect != null && e is InvalidOperationException or KeyNotFoundException) { return "nothing"; }
        // Played at the first request and then kept, so a situation's battle without a subject
        // runs once however many subjects are compared with it.
        var usual = situation.Usual.Value;
        // The difference alone would not show that a usual loss stayed away. If u usually loses
        // health at "A hits u" and now loses less, the new number is already a fact of its own and
        // nothing is added. If u has neither a loss nor "dead" at that step, the usual loss is
        // turned into "unhurt".
        var spared = usual.Where(fact => AbilityDiaryTests.IsLoss(fact) && !told.Exists(it => it.Step == fact.Step && it.Who == fact.Who && (AbilityDiaryTests.IsLoss(it) || it.What == "dead")));
        return AbilityDiaryTests.Text(told.Where(fact => !usual.Contains(fact)).Concat(spared.Select(fact => fact with { What = "unhurt" })));
    }

    /// <summary>
    /// Gives each variable three values, one per level, and each constant a single one, mostly as
    /// AbilityDiaryTests.Value has them. Stories with equal chance and cooldown are handed the same
    /// instance, so whoever changes it changes it for them too.
    /// </summary>
    private static AbilityConfiguration Numbers(Situation situation)
    {
        // A Dictionary does not bear being written while others read it. As building happens under
        // the lock too, a configuration is built once per key.
        lock (_numbers)
        {
            // Chance 100 and cooldown 3 give 10003, chance 0 and cooldown 0 give 0. Keys stay
            // distinct as long as cooldowns are from 0 to 99.
            var key = situation.Chance * 100 + situation.Cooldown;
            if (_numbers.TryGetValue(key, out var config)) return config;
            config = new();
            foreach (var variable in Enum.GetValues<AbilityVariableType>())
            {
                // Whole numbers from 1 to 99 grow with the level: "7" becomes 7, 8 and 9, so that
                // a fact shows which level was at work. Others, such as "0", "100" or text that is
                // no whole number, are the same on all three levels; a chance of 100 thus does not
                // climb above 100.
                var value = Value(variable.ToString());
                // Each level has a number of its own.
                config.Add(variable, int.TryParse(value, out var number) && number is > 0 and < 100 ? [value, $"{number + 1}", $"{number + 2}"] : new List<string> { value, value, value });
            }
            foreach (var constant in Enum.GetValues<AbilityConstantType>()) config.Add(constant, Value(constant.ToString()));
            return _numbers[key] = config;
        }

        // The cooldown comes from the situation. Elsewhere a value of exactly "100" is taken for a
        // chance, whatever the variable is called, and replaced by the situation's: in bad luck it
        // becomes "0". Values other than "100" are passed on as they are.
        string Value(string name) => name == "cooldownTurns" ? $"{situation.Cooldown}" : AbilityDiaryTests.Value(name) is var value && value == "100" ? $"{situation.Chance}" : value;
    }

    /// <summary>A battle in which all that happens is told.</summary>
    private sealed class Story
    {
        /// <summary>
        /// Told as plain values, not as changes, for units of which the start has told nothing. A
        /// bonus that was there before the first comparison would otherwise go unseen; values equal
        /// to the usual ones drop out later.
        /// </summary>
        private static readonly StatType[] _firstStats = [StatType.Health, StatType.FixedArmor, StatType.Attack, StatType.Movement, StatType.ExtraHits];

        private readonly Situation _situation;
        /// <summary>
        /// Null in the story behind Usual. Each use has to allow for that.
        /// </summary>
        private readonly Subject? _subject;
        private readonly Scene _scene;
        private readonly Battle _battle;
        /// <summary>
        /// In the order in which things happen. AbilityDiaryTests.Tell is handed this list too,
        /// next to what Story adds by itself.
        /// </summary>
        private readonly List<AbilityDiaryTests.Fact> _told = [];
        /// <summary>
        /// Side and readiness of each unit after the last step, by its letter. For a subject that
        /// is no active ability the readiness is "unable" throughout, so only changes of side can
        /// be news then.
        /// </summary>
        private readonly Dictionary<string, (string Side, string Readiness)> _duties = [];
        /// <summary>
        /// Whether the current step really used the ability. Happen clears it before the step and
        /// Use sets it after applying the message.
        /// </summary>
        private bool _hasUsed;

        /// <summary>
        /// Sets everything up but starts nothing, since the board, tiles, rules and players have to
        /// be in the configuration when Scene.Start runs.
        /// </summary>
        public Story(Situation situation, Subject? subject)
        {
            (_situation, _subject) = (situation, subject);
            // Counts on over the calls of the function below, so that units with the same ability
            // have different levels.
            var level = 1;
            // The function runs within the constructor of Scene, for u and for units with the word
            // "Too", while _scene and _battle are not yet set; it must not use them. The generator
            // is new for each story but begins with the same seed, so that a difference from the
            // usual story does not come from another seed.
            _scene = new(situation.Board, unit =>
            {
                if (subject?.Active is { } active) unit.ActiveAbilities.Add(active);
                if (subject?.Passive is { } passive) unit.PassiveAbilities.Add(passive);
                // The first call gives 1 + 1 % 3 = 2, the next 3, then 1, then 2 again. Levels
                // thus stay within the three for which Numbers has values.
                unit.ActiveAbilityLevel = unit.PassiveAbilityLevel = new(1 + level++ % 3);
            }, new IntBasedMersenneTwister(Battle.Seed, recordStacktrace: false)) { TellsAll = true };
            _battle = _scene.Battle;
            var configuration = _battle.Configuration;
            configuration.NoAutomaticUnitTurns = true;
            // Gives the battle an end that can be reached before the steps run out: Tell stops
            // there and Happen tells "over".
            configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
            configuration.Damage.ArmorPercentage = 50;
            configuration.Damage.KnockbackPercentage = 5;
            // The third player belongs to a team of its own, and its units are those that Side
            // calls "wild". The enemies' moves then come from the computer in addition to those
            // written in the steps.
            if (situation.IsWild)
            {
                configuration.Player.Players.Add((PlayerId)14, new() { Name = "Wild", PlayerType = PlayerType.AI, TeamId = TeamId.Team3 });
                _battle.LetComputerPlay(Battle.Foe);
            }
            // A rule belongs to the battle and not to a unit, so its numbers and its mention in
            // the configuration are both added here. Enhancements go into a list of their own and
            // need targets and a stack; the other rules need only their id.
            if (subject?.Rule is { } rule)
            {
                configuration.Abilities.AddEnvironmentAbility(rule, Numbers(situation));
                if (StaticBattleRules.TriggeredAbility.IsEnhancementAbility(rule))
                    configuration.EnvironmentAbilities.EnhancementsEnvironmentAbilities.Add(new()
                    {
                        ConfigId = rule, Stack = 2, Targets = [.. new[] { "Unit4", "Unit5" }.Select(unit => new EnhancementTargetConfiguration { Target = unit, Stack = 2 })],
                    });
                else configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = rule });
            }
            // The ground's ability is put on a new kind of tile, which is laid on five places
            // around the middle, where most units stand or pass. This has to come after the Scene
            // has read its board: only "Grass" is replaced, so holes and water from the board stay
            // what they are. A hill can become special too, as Scene changes only its elevation
            // and not its id.
            if (subject?.Ground is { } ground)
            {
                configuration.Abilities.AddEnvironmentAbility(ground, Numbers(situation));
                configuration.Tiles.Add(new("Special", [ground], WalkableType.Walkable, []));
                foreach (var (column, row) in new[] { (4, 4), (4, 5), (5, 4), (3, 5), (5, 5) })
                    if (configuration.Board.Tiles[column].Tile[row] is { TileId: "Grass" } tile) tile.TileId = "Special";
            }
            AbilityDiaryTests.Configure(_battle, Numbers(situation));
        }

        private IMatchState State => _battle.State;
        /// <summary>
        /// Only units have names of one letter, so entries like "Hill 4/5" or "Bleeding A" drop out
        /// here. Units that are called up during the battle are not among them; steps name those by
        /// their tile.
        /// </summary>
        private IEnumerable<string> Names => _situation.Board.Split(", ").Select(entry => entry.Split(' ')[0]).Where(name => name.Length == 1);

        /// <summary>
        /// Starts the battle, lets the effect come if the subject is one, and then plays the steps
        /// until they or the match are over. It adds to _told and moves the battle on, so it is to
        /// be called once per story.
        /// </summary>
        public List<AbilityDiaryTests.Fact> Tell()
        {
            // Goes past Happen, so sides and readiness are not yet noted here; the first Happen
            // afterwards lays down what later ones are compared with.
            AbilityDiaryTests.Tell(_told, _scene, "start", () => _scene.Start());
            // Some got it before the battle began.
            foreach (var name in Names.Where(name => !_told.Exists(fact => fact.Who == name)).ToList())
                _told.AddRange(_firstStats.Select(stat => new AbilityDiaryTests.Fact("start", name, $"{stat}={_scene[name].Stat(stat)}")));
            // The effect arrives in a step of its own, "comes", so that what it does at once is
            // kept apart from the first written step. That it is there is plain, so facts like
            // "Fire:4" are taken out again. Another level ("Fire*2:4") or an effect without turns
            // ("Fire") does not match the prefix with its colon and stays, as does whatever is
            // told later, such as its end ("Fire:0").
            if (_subject?.Effect is { } effect)
            {
                Happen("comes", () => AddEffect(effect, "f", "u"));
                _told.RemoveAll(fact => fact.What.StartsWith($"{effect}:", StringComparison.Ordinal));
            }
            var steps = _situation.Steps.Split(", ");
            for (var i = 0; i < steps.Length; i++)
            {
                // Asked before each step, because nothing more can be applied sensibly to a match
                // that is over.
                if (State.IsMatchFinished()) break;
                // A little after the middle, the effect comes a second time, now from A: with 8
                // steps before the one at index 5, the sixth; with 5 steps before the fourth. At
                // least three steps are needed for this, as with two the index would be 2 and is
                // not reached. Its arrival is not taken out this time, so a renewal shows.
                if (_subject?.Effect is { } again && i == steps.Length / 2 + 1) Happen("comes again", () => AddEffect(again, "A", "u"));
                var words = steps[i].Split(' ');
                // Counts equal steps up to this one, so that they are told as "end", "end 2", "end
                // 3". Without the number, facts from different turns would be equal, and the
                // comparison with the usual story would drop or match the wrong ones.
                var times = steps.Take(i + 1).Count(step => step == steps[i]);
                var step = times == 1 ? steps[i] : $"{steps[i]} {times}";
                Happen(step, () => Play(words));
                // Tells that the unit still has its turn after acting. It is asked after the step,
                // so a unit named by its tile is not found if it has left that tile. It is told
                // even if the step came to nothing; where the usual story has it too, it drops
                // out.
                if (words is [_, "hits" or "uses" or "goes", ..] && Find(words[0]) is { } who && who.IsAlive(State) && !who.HasFlag(UnitFlag.TurnFinished)) _told.Add(new(step, words[0], "goes_on"));
            }
            return _told;
        }

        /// <summary>
        /// Runs one step and tells what changed, first through AbilityDiaryTests.Tell and then for
        /// sides and readiness, which that call is not given.
        /// </summary>
        private void Happen(string step, Action action)
        {
            _hasUsed = false;
            AbilityDiaryTests.Tell(_told, _scene, step, action);
            foreach (var name in Names)
            {
                var now = (Side: Side(_scene[name].Entity), Readiness: Readiness(_scene[name].Entity));
                // When a unit is met for the first time there is nothing to compare with, and its
                // state is only noted.
                if (_duties.TryGetValue(name, out var old))
                {
                    if (now.Side != old.Side) _told.Add(new(step, name, now.Side));
                    // That using an ability makes it wait or be spent is plain, so at the unit's
                    // own "uses" step only the opposite is told: it was really used and is "able"
                    // all the same. At other steps each change is told, such as "able" at the
                    // "end" after which a cooldown is over, except where somebody "recovers",
                    // which is meant to bring just that.
                    if (step.StartsWith($"{name} uses", StringComparison.Ordinal) ? now.Readiness == "able" && _hasUsed : now.Readiness != old.Readiness && !step.Contains("recovers", StringComparison.Ordinal))
                        _told.Add(new(step, name, now.Readiness));
                }
                // Noted even if nothing was told, or an expected change would turn up as news at
                // the next step.
                _duties[name] = now;
            }
            if (State.IsMatchFinished()) _told.Add(new(step, "", "over"));
        }

        /// <summary>
        /// Goes by the current player, so a unit that has changed hands is told with its new side,
        /// whatever its letter says.
        /// </summary>
        private string Side(IEntity unit) => unit.GetCurrentPlayerId(State) is var player && player == Battle.You ? "mine" : player == Battle.Foe ? "theirs" : "wild";

        /// <summary>Whether somebody can use the ability.</summary>
        private string Readiness(IEntity unit) =>
            _subject?.Active is not { } type || unit.GetComponent<ActiveAbilityComponent>().GetOrNull(type) is not { } ability ? "unable"
            : ability.CanCurrentlyBeUsed ? "able" : ability.IsInCooldown ? "waits" : "spent";

        private void AddEffect(EffectType type, string from, string to)
        {
            // The target may have fallen before the effect comes again.
            if (!_scene[to].IsAlive) return;
            var (dsl, source, target) = (_battle.DSL, _scene[from], _scene[to].Entity);
            // Effects that belong on tiles go under the target instead of on it, on its main tile
            // if it stands on several.
            var isOnTile = StaticBattleRules.Effect.GetReplaceableEffectType(type) == ReplaceableEffectType.TileEffect;
            _battle.Run(
                dsl.AddEffect(
                    type, dsl.Direct(new AbilityStateReference(2)), dsl.Get(source.Entity), dsl.Get(isOnTile ? target.GetMainTile(State) : target),
                    new AddEffectBehaviourOptions { BondedEntity = dsl.Get(source.Entity), Turns = dsl.Direct(_situation.Turns) }),
                source);
        }

        /// <summary>
        /// A letter gives that unit, even a fallen one; a place like "5/4" gives whoever stands
        /// there now, or null if nobody does. A letter that is not on the board is read as a place
        /// and ends in a FormatException.
        /// </summary>
        private IEntity? Find(string name)
        {
            var entity = _scene.At(name);
            return name.Contains('/') ? entity.GetUnit(State) : entity;
        }

        /// <summary>
        /// Carries out one step, or quietly nothing if somebody it needs is dead, gone or out of
        /// reach. One script can thus serve all subjects, however differently their battles run.
        /// The order of the checks matters: "end" names nobody, "rises" needs a dead unit, and the
        /// rest need a living one on the board.
        /// </summary>
        private void Play(string[] words)
        {
            if (words is ["end"])
            {
                _battle.Apply(new EndTurnMessage());
                return;
            }
            if (Find(words[0]) is not { } who) return;
            var dsl = _battle.DSL;
            // Must come before the check that the unit is alive, which would turn away just those
            // that this is for.
            if (words is [_, "rises", var grave])
            {
                if (!who.IsAlive(State)) _battle.Apply(new ResurrectUnitMessage { UnitId = who.Id, TileId = _scene.At(grave).Id, HealType = HealType.Any, Health = 40 });
                return;
            }
            if (!who.IsAlive(State) || who.GetMainTile(State) == null) return;
            // These have no unit as their third word, if they have one at all, so they must be
            // done before Find reads it: "uses ABC" would be taken for a place there and throw,
            // and "goes 5/3" would be given up because nobody stands on the free tile.
            switch (words[1])
            {
                case "uses": Use(who, words[2]); return;
                case "goes": _battle.Apply(new MoveUnitMessage(who.Id, [Place(words[2])], skipFlags: false)); return;
                case "flies": _battle.Apply(new CheatMoveUnitMessage(who.Id, [Place(words[2])], fly: true)); return;
                case "dies": _battle.Apply(new KillUnitMessage(who.Id, 100)); return;
                case "recovers": _battle.Apply(new ResetActiveAbilityMessage(who.Id)); return;
                case "gets": _battle.AddEffect(who, Enum.Parse<EffectType>(words[2]), turns: 3); return;
                // "Rat" is one of the kinds that Scene defines for each battle. The new unit has
                // no letter and is named by its tile from then on ("5/4 hits A").
                case "calls": Run(who, who, dsl.Spawn(dsl.Caster, dsl.Get(_scene.At(words[2])), "Rat", default)); return;
            }
            // From here on both sides must be alive and on the board. They may be on the same side
            // or even the same unit, as in "C strikes C 30".
            if (Find(words[2]) is not { } whom || !whom.IsAlive(State) || whom.GetMainTile(State) == null) return;
            switch (words[1])
            {
                case "hits":
                    var attack = who.GetNormalAttackType();
                    // A normal attack is made only on a valid target. If the subject has moved
                    // somebody out of reach, the attack does not take place, and its usual loss is
                    // told as "unhurt".
                    if (AbilityDiaryTests.FindTargets(_battle, who, attack).Contains(whom)) _battle.Apply(new ActiveAbilityMessage(who.Id, whom.Id, attack, skipFlags: false));
                    break;
                // Damage of a given size without asking whether the target can be reached, for
                // steps that need somebody hurt or dead at a certain moment.
                case "strikes":
                    _battle.Apply(new AbilityDamageMessage { CasterId = who.Id, TargetId = whom.Id, Damage = Number(words[3]), Hits = 1, DamageProfile = DamageProfileType.Physical });
                    break;
                case "flees": _battle.Apply(new FleeMessage { ActorId = who.Id, attackingUnitId = whom.Id }); break;
                case "pushes": Run(who, whom, dsl.PushUnit(dsl.Caster, dsl.Target)); break;
                case "pulls": Run(who, whom, dsl.PullUnit(dsl.Caster, dsl.Target)); break;
                case "swaps": Run(who, whom, dsl.SwitchPosition(dsl.Caster, dsl.Target)); break;
                case "heals": Run(who, whom, dsl.Heal(dsl.Caster, dsl.Target, dsl.Direct(7))); break;
                case "mends": Run(who, whom, dsl.Repair(dsl.Caster, dsl.Target, dsl.Direct(7), ActiveAbilityType.Repair)); break;
                // Reached only when both units are there, so a misspelt word can go unnoticed in a
                // story where one of them has fallen earlier.
                default: throw new FormatException(string.Join(' ', words));
            }
        }

        private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

        private static Position Place(string text) => new(Number(text.Split('/')[0]), Number(text.Split('/')[1]));

        /// <summary>As if it were part of an ability.</summary>
        private void Run(IEntity who, IEntity whom, IAbilityBehaviour behaviour)
        {
            // The behaviour has to run between the start and the end of the phase, and the two
            // must stay paired, or later steps would run within a phase left open. There is no
            // ability behind it, hence the null; whoever acts is owner, caster and actor in one.
            State.StartPhase(PhaseType.ActiveAbility);
            behaviour.Execute(new(owner: who, caster: who, actor: who, target: whom, currentAbilityOrEffect: null), _battle.Runner.OperationProcessor);
            State.EndPhase(PhaseType.ActiveAbility);
        }

        /// <summary>On the first of these whom the ability can be aimed at, or on a tile.</summary>
        private void Use(IEntity who, string order)
        {
            // Ends here for subjects that are no active ability, for the usual story, for units
            // that do not have the ability, and while it waits or is spent. The same "uses" steps
            // can therefore stand in situations for all kinds of subjects.
            if (_subject?.Active is not { } type || who.GetComponent<ActiveAbilityComponent>().GetOrNull(type) is not { CanCurrentlyBeUsed: true }) return;
            var valid = AbilityDiaryTests.FindTargets(_battle, who, type);
            if (valid.Count == 0) return;
            // With "ABf", A is tried first, then B, then f. Only if none of these units is valid
            // are the tiles under them tried in the same order, for abilities that are aimed at
            // the ground. If that fails too, the middle one of the valid targets is taken, index 2
            // of 5; the list is not empty here, so the index exists.
            var target = order.Select(name => _scene[$"{name}"].Entity).FirstOrDefault(valid.Contains)
                ?? order.Select(name => _scene[$"{name}"].Entity.GetMainTile(State)).FirstOrDefault(tile => tile != null && valid.Contains(tile)) ?? valid[valid.Count / 2];
            _battle.Apply(new ActiveAbilityMessage(who.Id, target.Id, type, skipFlags: false));
            // Set only after a real use, so that Happen does not take an ability that found no
            // target for one that can be used again at once.
            _hasUsed = true;
        }
    }
}
