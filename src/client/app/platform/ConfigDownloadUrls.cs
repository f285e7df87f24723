namespace KalnClient;

/// <summary>The back end's hosts for downloads.</summary>
public static class ContentHost
{
    /// <summary>They are asked one after the other. None as the game is shipped: the built-in content serves.</summary>
    public static IReadOnlyList<string> Names { get; set; } = [];

    /// <param name="host">With the secure scheme where it names none. A folder can stand in for it.</param>
    public static string GetUrl(string host, string path) =>
        $"{(host.Contains("://") || Path.IsPathRooted(host) ? host : "https://" + host).TrimEnd('/')}/{path}";

    /// <summary>At the host that is asked first, if there is one.</summary>
    internal static string? GetUrl(string path) => Names is [var host, ..] ? GetUrl(host, path) : null;
}

public static class GameConfigDownloadUrl
{
    public static string? GetUrl(string gameConfigVersion) => ContentHost.GetUrl(GetPath(gameConfigVersion));
    public static string GetPath(string gameConfigVersion) => $"config/GameConfig.{gameConfigVersion}.json";
}

public static class GlobalConfigDownloadUrl
{
    public static string? GetUrl(string gameConfigVersion) => ContentHost.GetUrl(GetPath(gameConfigVersion));
    public static string GetPath(string gameConfigVersion) => $"config/global/GlobalConfig.{gameConfigVersion}.json";
}
