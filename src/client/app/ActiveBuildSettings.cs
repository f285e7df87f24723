using System.Globalization;
using System.Reflection;
using System.Security.Cryptography;
using System.Text;

namespace KalnClient;

/// <summary>The kinds of pages outside the game.</summary>
public enum UrlTarget { Unknown = 0, Facebook = 1, Discord = 2, Web = 3, AppleAppStore = 4, GoogleAppStore = 5, SamsungAppStore = 6, AppleRateUsAppStore = 7 }

public sealed record UrlSettings(UrlTarget UrlTarget, string Url);

/// <summary>The people who can use the developers' tools.</summary>
public enum DeveloperAccess { Nobody = 0, ByCode = 1, Everybody = 2 }

/// <summary>The versions of the sources from which a build was made.</summary>
/// <param name="BattleVersion">Games with the same version calculate battles in the same way.</param>
/// <param name="MetaVersion">Games with the same version calculate everything outside of battles in the same way, such as rewards and prices.</param>
/// <param name="Number">The number of the build, which rises with each one.</param>
public sealed record BuildOrigin(string Branch = "", string Commit = "", string? BattleVersion = null, string? MetaVersion = null, int Number = 0)
{
    private const string FileName = "origin.txt";
    private const int VersionBytes = 8;

    public static BuildOrigin Current { get; } = Read(Path.Combine(AppContext.BaseDirectory, FileName));

    /// <param name="path">The file that the build writes: one line each for the sources of battles and of all other rules, then, in a repository, for the commit, the branch and the number of commits, and the build's own number if there is one.</param>
    internal static BuildOrigin Read(string path)
    {
        if (!File.Exists(path) || File.ReadAllLines(path) is not [var battle, var meta, .. var rest]) return new();
        var (commit, branch) = rest is [var first, var second, _, ..] ? (first, second) : ("", "");
        return new(branch, commit, VersionOf(battle), VersionOf($"{battle} {meta}"), int.TryParse(rest.LastOrDefault(), NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 0);
    }

    /// <param name="sources">The sources in any order, because each disk lists its files in another one.</param>
    private static string VersionOf(string sources) => Convert.ToHexStringLower(SHA256.HashData(Encoding.ASCII.GetBytes(string.Concat(sources.Split(' ').Order(StringComparer.Ordinal)))).AsSpan(0, VersionBytes));
}

/// <summary>The settings with which the program was built.</summary>
public sealed class ActiveBuildSettings
{
    public const string ProductName = "Kaln";

    /// <summary>The versions that all games share when versions are ignored.</summary>
    public const string TEST_BATTLE_VERSION_KEY = "TEST", TEST_META_VERSION_KEY = "TEST_META_HASH";

    private const int ShownCommitLength = 10;

    /// <summary>The people who can use the developers' tools. Builds for players are made with <c>-p:Developers=Nobody</c>, and no file on the device can change that.</summary>
    public static DeveloperAccess Developers { get; internal set; } =
        Enum.TryParse(typeof(ActiveBuildSettings).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().FirstOrDefault(it => it.Key == nameof(Developers))?.Value, out DeveloperAccess access)
            ? access : DeveloperAccess.Nobody;

    public BuildOrigin origin = BuildOrigin.Current;

    public List<UrlSettings> Urls => [.. BuildSettings.Current.urls.Select(static it => new UrlSettings(it.Key, it.Value))];

    /// <summary>The address of a page; null if the game has none.</summary>
    public string? GetUrl(UrlTarget urlTarget) => Urls.Find(it => it.UrlTarget == urlTarget && !string.IsNullOrEmpty(it.Url))?.Url;

    public BuildVersion VersionData => typeof(ActiveBuildSettings).Assembly.GetName().Version is var version ? new(version!.Major, version.Minor, version.Build, VersionCode) : default;
    public string Version => VersionData is var it ? $"{it.Major}.{it.Minor}.{it.Patch}" : "";
    public int VersionCode => origin.Number;

    /// <summary>The version as servers and players see it.</summary>
    public string VersionWithVersionCode => $"{Version}.{VersionCode}";
    public string VersionWithVersionCodeLive => VersionWithVersionCode;

    /// <summary>The branch and the commit of the build; empty if they are unknown.</summary>
    public string DebugInfo => origin.Commit == "" ? "" : $"{origin.Branch}({VersionCode}) {origin.Commit[..Math.Min(ShownCommitLength, origin.Commit.Length)]}";

    /// <summary>The folder with this build's packages on a content host.</summary>
    public string GetAssetBundlesBucket() => BuildSettings.Current.assetBundlesBucket is { Length: > 0 } bucket ? bucket : $"{typeof(Engine.World).Assembly.GetName().Version}/md5";

    /// <param name="ignore">Whether versions are ignored, so that games of any version can meet.</param>
    public string GetBattleVersion(bool ignore) => ignore ? TEST_BATTLE_VERSION_KEY : origin.BattleVersion ?? TEST_BATTLE_VERSION_KEY;
    public string? GetMetaVersion(bool ignore) => ignore ? TEST_META_VERSION_KEY : origin.MetaVersion;
}
