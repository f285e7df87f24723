/*
 * Turns the words of the command line into one record, starting from defaults and copying it with
 * one property changed for each word.
 */
namespace Kaln.Breaks;

/// <summary>What the command line asks for.</summary>
internal sealed record Wishes(List<string> Names, string? Since, int Sample, int Seed, int Workers, string Tests, int Patience, string? Into, bool IsAgain, Mistakes? Mistakes)
{
    public static Wishes Read(string[] words)
    {
        // Holds without any words: a sample of 100, seed 1, 2 workers and a patience of 60
        // seconds.
        Wishes wishes = new([], null, 100, 1, 2, "", 60, null, false, null);
        int i;
        for (i = 0; i < words.Length; i++)
            wishes = words[i] switch
            {
                "--since" => wishes with { Since = Value() },
                "--sample" => wishes with { Sample = Number() },
                "--seed" => wishes with { Seed = Number() },
                "--workers" => wishes with { Workers = Math.Max(1, Number()) },
                "--tests" => wishes with { Tests = Value() },
                "--patience" => wishes with { Patience = Number() },
                "--into" => wishes with { Into = Path.GetFullPath(Value()) },
                "--mistakes" => wishes with { Mistakes = new(Value()) },
                "--again" => wishes with { IsAgain = true },
                ['-', ..] => throw new BreaksException($"unknown {words[i]}; there are --sample, --seed, --since, --tests, --workers, --patience, --into, --mistakes and --again"),
                var name => wishes with { Names = [.. wishes.Names, name] },
            };
        return wishes;

        // Moves the loop's own index on, so a value isn't read as a word again: in --seed 7 it
        // goes from 0 to 1 and the loop resumes at 2. The error names the word before, which is
        // the option.
        string Value() => ++i < words.Length ? words[i] : throw new BreaksException($"{words[i - 1]} needs a value");
        int Number() => int.TryParse(Value(), out var number) ? number : throw new BreaksException($"{words[i - 1]} needs a number");
    }
}
