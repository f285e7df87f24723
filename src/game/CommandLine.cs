/*
 * Turns the words after the program's name into a command and runs it. The outer Run protects the
 * output and collects the commands; the inner one answers --version and help itself, or else lets
 * Parse fill in a command and runs it. Parse and Help both read the marked properties by
 * reflection, and Help shows their present values as defaults, so it needs commands that were not
 * yet filled in. The exit status is 0 for success, 1 for a failure and 2 for words that were not
 * understood.
 */
using System.Reflection;
using System.Text;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Finds the command that the words ask for and fills in its options.</summary>
public static class CommandLine
{
    private const int Refused = 2;

    /// <summary>A plain ./play runs without looking for the other commands, which saves time.</summary>
    public static int Run(string[] words)
    {
        // Comes first, so that whatever a command prints goes through the protected writer. Its
        // fault is looked at only after status 0, so a command's own failure keeps its status.
        var output = HarmlessWriter.Protect();
        var status = Run(words, words.Length == 0 ? [new TitleCommand()] : Commands(typeof(CommandLine).Assembly), output, Console.Error);
        if (status != 0 || output.Fault is not { } fault) return status;
        Console.Error.WriteLine($"{Folders.Program}: not all could be written: {fault.Message}");
        return 1;
    }

    /// <summary>
    /// Errors the user can act on become one line on the error writer; an exception of a type not
    /// listed here passes through to the caller.
    /// </summary>
    public static int Run(string[] words, IReadOnlyList<Command> commands, TextWriter output, TextWriter errors)
    {
        try
        {
            if (words is ["--version"])
            {
                output.Write(Version());
                return 0;
            }
            // Rewrites "help gallery" as "gallery --help" and a lone "help" as "--help", so one
            // branch below serves both spellings.
            if (words is ["help", .. var rest]) words = rest is [] ? ["--help"] : [.. rest, "--help"];
            if (words.Any(w => w is "-h" or "--help"))
            {
                // A first word with a dash, as in "--help", asks about all commands; otherwise
                // only the named one is described, and an unknown name is refused like in Parse.
                output.Write((words[0].StartsWith('-') ? Help(commands) : Help([Named(words, commands)])).Replace("./play", $"./{Folders.Program}"));
                return 0;
            }
            return Parse(words, commands).Run();
        }
        catch (UsageException e) { errors.WriteLine($"{Folders.Program}: {e.Message}"); return Refused; }
        catch (Exception e) when (e is CommandException or FolderInUseException or IOException or UnauthorizedAccessException or InvalidDataException) { errors.WriteLine($"{Folders.Program}: {e.Message}"); return 1; }
    }

    /// <summary>The commands of an assembly by name, the nameless one first.</summary>
    public static IReadOnlyList<Command> Commands(Assembly assembly) =>
        [.. assembly.GetTypes().Where(t => t.IsSubclassOf(typeof(Command)) && !t.IsAbstract).Select(t => (Command)Activator.CreateInstance(t)!).OrderBy(c => c.Name, StringComparer.Ordinal)];

    private sealed class UsageException(string message) : Exception(message);

    private static Command Named(string[] words, IReadOnlyList<Command> commands)
    {
        // Words that begin with an option belong to the nameless command.
        var name = words.Length > 0 && !words[0].StartsWith('-') ? words[0] : "";
        return commands.FirstOrDefault(c => c.Name == name) ?? throw new UsageException($"unknown command '{name}'{Nearest(name, commands.Select(c => c.Name))}");
    }

    /// <summary>
    /// Sets the values on the instance from the list itself, so what an earlier call set stays
    /// there: use fresh commands for another parse.
    /// </summary>
    public static Command Parse(string[] words, IReadOnlyList<Command> commands)
    {
        var command = Named(words, commands);
        // Two properties whose names give the same dashed form would make ToDictionary throw.
        var options = Marked<OptionAttribute>(command).ToDictionary(o => Dashed(o.Property.Name));
        var argument = Marked<ArgumentAttribute>(command).FirstOrDefault();
        // Holds the option names met so far, and "" for the argument, which cannot clash because
        // option names begin with a dash.
        var seen = new HashSet<string>();
        for (var i = command.Name == "" ? 0 : 1; i < words.Length; i++)
        {
            // Cuts at the first '=' only: "--write=a=b" has the value "a=b". An argument is taken
            // whole from words[i], with its '='.
            var (name, value) = words[i].Split('=', 2) is [var n, var v] ? (n, v) : (words[i], null);
            if (!name.StartsWith('-'))
            {
                if (argument.Mark is null || !seen.Add("")) throw new UsageException($"'{words[i]}' is one word too many");
                var choices = argument.Mark.Choices;
                if (choices.Length > 0 && !choices.Contains(words[i])) throw new UsageException($"unknown {argument.Mark.Value} '{words[i]}'{Nearest(words[i], choices)}");
                argument.Property.SetValue(command, Convert(words[i], argument.Property.PropertyType, argument.Mark.Value, 1, int.MaxValue));
                continue;
            }
            if (!options.TryGetValue(name, out var option)) throw new UsageException($"unknown option '{name}'{Nearest(name, options.Keys)}");
            if (!seen.Add(name)) throw new UsageException($"{name} is given twice");
            if (option.Property.PropertyType == typeof(bool))
            {
                if (value is not null) throw new UsageException($"{name} takes no value");
                option.Property.SetValue(command, true);
                continue;
            }
            // ++i steps on to the value, and the loop then passes over it. A following word with
            // two dashes counts as the next option, but "-5" is let through, so that the range
            // check can answer it.
            if (value is null && (++i == words.Length || words[i].StartsWith("--"))) throw new UsageException($"{name} needs a value: {name} {option.Mark.Value}");
            option.Property.SetValue(command, Convert(value ?? words[i], option.Property.PropertyType, name, option.Mark.Min, option.Mark.Max));
        }
        return command;
    }

    /// <summary>
    /// GetProperties also returns inherited public properties, which is how options of a shared
    /// base class reach its commands.
    /// </summary>
    private static IEnumerable<(PropertyInfo Property, T Mark)> Marked<T>(Command command) where T : Attribute =>
        from p in command.GetType().GetProperties() let mark = p.GetCustomAttribute<T>() where mark is not null select (p, mark);

    /// <summary>
    /// Returns a boxed value that fits the property or throws a UsageException; min and max matter
    /// for numbers only.
    /// </summary>
    private static object Convert(string text, Type type, string name, long min, long max)
    {
        // An int? is handled as int, since a boxed int can be set on either.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return text.Length > 0 ? text : throw new UsageException($"{name} is empty");
        if (type == typeof(Size)) return Size.Parse(text) ?? throw new UsageException($"{name} takes a size from {Size.Least}x{Size.Least} to {Size.Most}x{Size.Most}, such as 540x960, not '{text}'");
        if (type.IsEnum)
            return Enum.GetNames(type).FirstOrDefault(n => Dashed(n) == "--" + text) is { } member ? Enum.Parse(type, member)
                : throw new UsageException($"{name} does not know '{text}'{Nearest(text, Enum.GetNames(type).Select(n => Dashed(n)[2..]))}");
        // Parsed as long, so that 3000000000 for an int option gets the message about its range,
        // with 2147483647 as the nearest, and ChangeType does not overflow. A property of a type
        // narrower than int needs a Max that fits it.
        if (!long.TryParse(text, out var number)) throw new UsageException($"{name} takes a number, not '{text}'");
        if (number < min || number > max) throw new UsageException($"{name} goes from {min} to {max}, nearest to {number} is {Math.Clamp(number, min, max)}");
        return System.Convert.ChangeType(number, type);
    }

    /// <summary>Turns LikeThis and Like_This into --like-this.</summary>
    private static string Dashed(string name) => "-" + string.Concat(name.Replace("_", "").Select(c => char.IsUpper(c) ? "-" + char.ToLowerInvariant(c) : c.ToString()));

    /// <summary>
    /// Leaves out empty names, so the nameless command is not suggested. Among equally near words
    /// the first wins.
    /// </summary>
    private static string Nearest(string word, IEnumerable<string> known)
    {
        var best = known.Where(k => k.Length > 0).MinBy(k => Distance(word, k));
        return best is null ? "; see --help" : $"; did you mean '{best}'?";
    }

    /// <summary>How many letters have to be inserted, removed, changed or swapped to turn one word into the other.</summary>
    private static int Distance(string a, string b)
    {
        var d = new int[a.Length + 1, b.Length + 1];
        // d[i, j] is the cost of turning the first i letters of a into the first j of b; against
        // an empty word it is the other's length. "gmae" and "game" are 1 apart: at i = j = 3 the
        // last two letters are swapped, which costs d[1, 1] + 1.
        for (var i = 0; i <= a.Length; i++)
            for (var j = 0; j <= b.Length; j++)
                d[i, j] = i == 0 || j == 0 ? i + j : Math.Min(Math.Min(d[i - 1, j], d[i, j - 1]) + 1, Math.Min(d[i - 1, j - 1] + (a[i - 1] == b[j - 1] ? 0 : 1),
                    i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1] ? d[i - 2, j - 2] + 1 : int.MaxValue));
        return d[a.Length, b.Length];
    }

    /// <summary>
    /// The empty line at the end of the text gives it its final line break, as the caller uses
    /// Write.
    /// </summary>
    private static string Version()
    {
        ActiveBuildSettings build = new();
        var content = ContentBuild.VersionsOf(ContentBuild.Prepare(Folders.Content));
        return $"""
            Kaln {build.VersionWithVersionCode} {build.DebugInfo}
            rules of battles        {build.GetBattleVersion(ignore: false)}
            rules of progress       {build.GetMetaVersion(ignore: false)}
            game configuration      {content.GameConfig}
            global configuration    {content.GlobalConfig}

            """;
    }

    private static string Help(IReadOnlyList<Command> commands)
    {
        var text = new StringBuilder();
        foreach (var command in commands)
        {
            var argument = Marked<ArgumentAttribute>(command).FirstOrDefault().Mark;
            Line("", $"./play {command.Name}{(argument is null ? "" : command.Name == "" ? $"[{argument.Value}]" : $" [{argument.Value}]")}".TrimEnd(), command.Help);
            if (argument is not null) Line("  ", argument.Value, argument.Help + (argument.Choices.Length > 0 ? ": " + string.Join(", ", argument.Choices) : ""));
            // For a single command its inherited options are told too; in the full list they are
            // left out here and told once per base class below.
            Options(command, property => commands.Count == 1 || property.DeclaringType == command.GetType());
        }
        if (commands.Count == 1) return text.ToString();
        Line("", "./play --version", "tell the versions of the game, its rules and its configuration");
        // The first of a group can speak for the others, because only options declared in their
        // common base class are printed. The defaults shown are those of that first one.
        foreach (var alike in commands.GroupBy(command => command.GetType().BaseType).Where(alike => alike.Key != typeof(Command)))
        {
            text.AppendLine($"{string.Join(", ", alike.Select(command => $"./play {command.Name}".TrimEnd()))} also take:");
            Options(alike.First(), property => property.DeclaringType == alike.Key);
        }
        return text.ToString();

        void Options(Command command, Func<PropertyInfo, bool> isTold)
        {
            foreach (var (property, option) in Marked<OptionAttribute>(command))
            {
                if (!isTold(property)) continue;
                // Null and false are not worth showing as a default. An enumeration is shown as it
                // would be typed, without the two dashes from Dashed.
                var usual = property.GetValue(command);
                Line("  ", $"{Dashed(property.Name)} {option.Value}".TrimEnd(), option.Help + (usual is null or false ? "" : $" ({(usual is Enum e ? Dashed(e.ToString())[2..] : usual)})"));
            }
        }

        // Pads the left part to 26 columns; a longer one is not cut but pushes the help to the
        // right.
        void Line(string indent, string left, string right) => text.AppendLine($"{indent + left,-26} {right}");
    }
}
