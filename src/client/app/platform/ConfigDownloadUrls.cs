namespace KalnClient;

/// <summary>The back end's host for downloads.</summary>
public static class ContentHost
{
    /// <summary>A setting of the build; nothing is asked of the host while the built-in content serves.</summary>
    public static string Name { get; set; } = "localhost";

    /// <summary>Those that are really asked, one after the other. None as the game is shipped.</summary>
    public static IReadOnlyList<string> Names { get; set; } = [];
}

public static class GameConfigDownloadUrl
{
    public static string GetUrl(string gameConfigVersion) => $"https://{ContentHost.Name}/{GetPath(gameConfigVersion)}";
    public static string GetPath(string gameConfigVersion) => $"config/GameConfig.{gameConfigVersion}.json";
}

public static class GlobalConfigDownloadUrl
{
    public static string GetUrl(string gameConfigVersion) => $"https://{ContentHost.Name}/{GetPath(gameConfigVersion)}";
    public static string GetPath(string gameConfigVersion) => $"config/global/GlobalConfig.{gameConfigVersion}.json";
}
