namespace Kaln;

/// <summary>
/// One use of the program. Every class derived from it takes part by itself: its name is the word after ./play, its marked properties are what may follow,
/// and their first values hold when nothing does.
/// </summary>
public abstract class Command
{
    /// <summary>The empty name is the command that runs without a word.</summary>
    public abstract string Name { get; }
    /// <summary>What it does, in one line of the help.</summary>
    public abstract string Help { get; }
    /// <summary>Returns the exit status: 0 only if it did what was asked. A <see cref="CommandException"/> ends it with one line.</summary>
    public abstract int Run();
}

/// <summary>Something that the player or the machine must put right; no fault of the program.</summary>
public class CommandException(string message) : Exception(message);

/// <summary>An option --name-of-property. A bool is a switch; numbers, texts, enumerations and sizes take a value, which the help calls by the given name.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class OptionAttribute(string help, string value = "") : Attribute
{
    public string Help => help;
    public string Value => value;
    /// <summary>Limits of a number.</summary>
    public long Min { get; init; } = 1;
    public long Max { get; init; } = int.MaxValue;
}

/// <summary>The one word that may follow the command's name; a text takes any word unless the choices are listed.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ArgumentAttribute(string help, string value, params string[] choices) : Attribute
{
    public string Help => help;
    public string Value => value;
    public string[] Choices => choices;
}

/// <summary>A width and height in pixels, written as 540x960.</summary>
public readonly record struct Size(int Width, int Height)
{
    public const int Least = 64, Most = 4096;
    public static Size? Parse(string text) =>
        text.Split('x') is [var w, var h] && int.TryParse(w, out var width) && int.TryParse(h, out var height) && width is >= Least and <= Most && height is >= Least and <= Most ? new(width, height) : null;
    public override string ToString() => $"{Width}x{Height}";
}
