namespace Kaln;

/// <summary>Where the game's files lie.</summary>
public static class Folders
{
    /// <summary>The folder that holds content/: the program's own, or the nearest one above it.</summary>
    public static string Root => field ??= Find();

    /// <summary>The name by which the user starts the program, for messages. During development this is the script "play", which also builds the program.</summary>
    public static string Program { get; } = Path.GetFileNameWithoutExtension(Environment.ProcessPath) is { } name and not "dotnet" ? name : "play";

    public static string Content => field ??= Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!;

    private static string Find()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at is not null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content", "fonts"))) return at.FullName;
        throw new CommandException($"the folder content is missing above {AppContext.BaseDirectory}");
    }
}
