namespace Engine;

/// <summary>Finds the game's files: beside the program, or above it while the program runs from where it was built.</summary>
public static class ContentFolder
{
    public static string Of(string part)
    {
        for (string? folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
            if (Path.Combine(folder, "content", part) is var found && Directory.Exists(found))
                return found;
        return Path.Combine("content", part);
    }
}
