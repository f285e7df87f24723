namespace Kaln;

/// <summary>Where the game's files lie.</summary>
public static class Folders
{
    /// <summary>The folder that holds content/: the program's own, or the nearest one above it.</summary>
    public static string Root => field ??= Find();
    public static string Content => field ??= Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!;

    private static string Find()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at is not null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content", "fonts"))) return at.FullName;
        throw new CommandException($"the folder content is missing above {AppContext.BaseDirectory}");
    }
}
