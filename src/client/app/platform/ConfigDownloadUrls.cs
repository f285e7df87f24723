namespace KalnClient;

/// <summary>The hosts for downloads.</summary>
public static class ContentHost
{
    /// <summary>The hosts in the order in which they are tried. Without any, the built-in content is used.</summary>
    public static IReadOnlyList<string> Names { get; set; } = [];

    /// <param name="host">The host, with "https" if it names no scheme. It can also be a folder.</param>
    public static string GetUrl(string host, string path) =>
        $"{(host.Contains("://") || Path.IsPathRooted(host) ? host : "https://" + host).TrimEnd('/')}/{path}";

    /// <summary>The address on the first host; null without one.</summary>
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
