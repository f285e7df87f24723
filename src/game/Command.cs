namespace Kaln;

/// <summary>
/// One use of the program. Each class derived from it is found by itself: its name is the word after ./play, and its marked properties are the options. Their initial values hold when an option is left out.
/// </summary>
public abstract class Command
{
    /// <summary>The word after ./play; empty for the command that runs without one.</summary>
    public abstract string Name { get; }
    /// <summary>The command's line in the help.</summary>
    public abstract string Help { get; }
    /// <summary>Returns the exit status: 0 only if it did what was asked. A <see cref="CommandException"/> ends it with one line.</summary>
    public abstract int Run();
}

/// <summary>Something that the user has to put right, no fault of the program.</summary>
public class CommandException(string message) : Exception(message);

/// <summary>Marks an option, called --name-of-property. A bool is a switch; numbers, texts, enumerations and sizes take a value, which the help calls by the given name.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class OptionAttribute(string help, string value = "") : Attribute
{
    public string Help => help;
    public string Value => value;
    /// <summary>The limits of an option that is a number.</summary>
    public long Min { get; init; } = 1;
    public long Max { get; init; } = int.MaxValue;
}

/// <summary>Marks the one word that may follow the command's name. Any word is taken unless the choices are listed.</summary>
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
