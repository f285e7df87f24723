/*
 * Tests how a command line is parsed, refused and explained. Two small commands, Title and Fight,
 * stand in for the game's own in the first tests; Run splits a line, hands it to CommandLine.Run
 * and returns the status with both outputs. The later tests take the real commands from the
 * assembly and check what these refuse themselves and what the general help says. Messages are
 * compared word for word, so a changed wording has to be changed here too.
 */
namespace Kaln.Tests;

public class CommandLineTests
{
    /// <summary>
    /// On the command line VeryHard is written very-hard. Easy is the zero value, and so the level
    /// when none is given.
    /// </summary>
    public enum Level { Easy, VeryHard }

    private sealed class Title : Command
    {
        /// <summary>
        /// The empty name leaves it no word of its own. Its help must appear in the general help,
        /// but not in that of fight.
        /// </summary>
        public override string Name => "";
        public override string Help => "opens the game";
        public override int Run() => 0;
    }

    /// <summary>
    /// Run throws what was parsed, so the values reach the error output with status 1. A line that
    /// is refused earlier ends with status 2, which tells the two apart.
    /// </summary>
    private sealed class Fight : Command
    {
        [Argument("what to do", "STEP", "build", "power")] public string? Step { get; set; }
        /// <summary>
        /// The initial value is the default, shown in the help as (10). The lowest count in the
        /// message is 1, although just the maximum is set here.
        /// </summary>
        [Option("how many", "N", Max = 50)] public int Count { get; set; } = 10;
        [Option("how hard", "L")] public Level Level { get; set; }
        [Option("compares the hashes")] public bool VerifyAll { get; set; }
        public override string Name => "fight";
        public override string Help => "lets computers fight";
        public override int Run() => throw new CommandException($"{Step} {Count} {Level} {VerifyAll}");
    }

    private static (int Status, string Output, string Errors) Run(string line)
    {
        var (output, errors) = (new StringWriter(), new StringWriter());
        // The parts are evaluated from left to right, so the command has run before the two
        // writers are read. Lines are split at blanks without regard to quotes.
        return (CommandLine.Run(line.Split(' ', StringSplitOptions.RemoveEmptyEntries), [new Title(), new Fight()], output, errors), output.ToString(), errors.ToString());
    }

    /// <summary>
    /// Status 1 means the line was understood and Fight ran: plain "fight" gives " 10 Easy False",
    /// with a leading blank because Step is null. For 'hard' the nearest is 'easy', with three
    /// letters to change, while 'very-hard' needs five more. An option that follows --count is not
    /// taken as its value.
    /// </summary>
    [Theory]
    [InlineData("fight", 1, " 10 Easy False")]
    [InlineData("fight power --count 7 --verify-all", 1, "power 7 Easy True")]
    [InlineData("fight --level=very-hard build", 1, "build 10 VeryHard False")]
    [InlineData("fihgt", 2, "unknown command 'fihgt'; did you mean 'fight'?")]
    [InlineData("fihgt --help", 2, "unknown command 'fihgt'; did you mean 'fight'?")]
    [InlineData("fight --cuont 7", 2, "unknown option '--cuont'; did you mean '--count'?")]
    [InlineData("fight pwoer", 2, "unknown STEP 'pwoer'; did you mean 'power'?")]
    [InlineData("fight power build", 2, "'build' is one word too many")]
    [InlineData("fight --level hard", 2, "--level does not know 'hard'; did you mean 'easy'?")]
    [InlineData("fight --count 70", 2, "--count goes from 1 to 50, nearest to 70 is 50")]
    [InlineData("fight --count many", 2, "--count takes a number, not 'many'")]
    [InlineData("fight --count", 2, "--count needs a value: --count N")]
    [InlineData("fight --count --verify-all", 2, "--count needs a value: --count N")]
    [InlineData("fight --count 1 --count 2", 2, "--count is given twice")]
    [InlineData("fight --verify-all=no", 2, "--verify-all takes no value")]
    [InlineData("--count 7", 2, "unknown option '--count'; see --help")]
    public void TakesWhatIsRightAndNamesTheNearestForWhatIsNot(string line, int status, string message)
    {
        var run = Run(line);
        // The middle value demands that nothing goes to the normal output; the message belongs to
        // the errors alone.
        Assert.Equal((status, "", $"play: {message}"), (run.Status, run.Output, run.Errors.TrimEnd()));
    }

    [Fact]
    public void HelpExplainsOneCommandOrAll()
    {
        var all = Run("--help");
        Assert.Equal(0, all.Status);
        foreach (var part in new[] { "opens the game", "./play fight [STEP]", "build, power", "--count N", "(10)", "--verify-all" }) Assert.Contains(part, all.Output);
        Assert.DoesNotContain("opens the game", Run("fight --help").Output);
        // The tuples compare status, output and errors together, so "help" must do exactly what
        // "--help" does.
        Assert.Equal((all, Run("fight --help")), (Run("help"), Run("help fight")));
    }

    [Theory]
    [InlineData("battle --units sarmaVessant:31/skorrNpc1TutWarrior", "sarmaVessant has the levels 1 to 30, not '31'")]
    [InlineData("battle --units sarmaVessant:30/skorrNpc1TutWarrior:x", "skorrNpc1TutWarrior has the levels 1 to 50, not 'x'")]
    [InlineData("battle --language xx", "there are no texts in 'xx', only in en, de")]
    [InlineData("ability 5", "there is no ability or effect '5'")]
    [InlineData("ability unit_HUD_battle_test", "'unit_HUD_battle_test' is shown by ./play gallery unit_HUD_battle_test")]
    [InlineData("gallery ability_pin_down_test", "'ability_pin_down_test' is shown by ./play ability ability_pin_down_test")]
    [InlineData("ability Heal --tiles 5", "--tiles takes 1, 3 or 7, not 5")]
    [InlineData("duel --rules draft", "--rules needs --watch")]
    public void NothingThatIsAskedForIsLeftOutWithoutAWord(string line, string message)
    {
        using StringWriter errors = new();
        // One writer takes both outputs, so a word too many in either of them would break the
        // comparison below.
        Assert.Equal(1, CommandLine.Run(line.Split(' '), CommandLine.Commands(typeof(CommandLine).Assembly), errors, errors));
        Assert.Equal($"play: {message}", errors.ToString().TrimEnd());
    }

    [Fact]
    public void WhatSeveralCommandsTakeIsToldOnce()
    {
        using StringWriter output = new();
        CommandLine.Run(["--help"], CommandLine.Commands(typeof(CommandLine).Assembly), output, output);
        // Split gives one part more than there are matches, so two parts mean that the text occurs
        // once.
        Assert.Equal(2, output.ToString().Split("--capture FILE").Length);
    }
}
