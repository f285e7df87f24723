using System.Reflection;

namespace KalnClient;

/// <summary>Pages outside the game.</summary>
public enum UrlTarget { Unknown = 0, Facebook = 1, Discord = 2, Web = 3, AppleAppStore = 4, GoogleAppStore = 5, SamsungAppStore = 6, AppleRateUsAppStore = 7 }

/// <summary>Who may use the tools of developers.</summary>
public enum DeveloperAccess { Nobody = 0, ByCode = 1, Everybody = 2 }

/// <summary>What the build was made with.</summary>
public sealed class ActiveBuildSettings
{
    private const int ShownCommitLength = 10;

    /// <summary>Builds for players are made with <c>-p:Developers=Nobody</c>. Nothing that lies on the device can change it.</summary>
    public static DeveloperAccess Developers { get; internal set; } =
        Enum.TryParse(typeof(ActiveBuildSettings).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().FirstOrDefault(it => it.Key == nameof(Developers))?.Value, out DeveloperAccess access) ? access : DeveloperAccess.Nobody;

    /// <summary>Battles of two games with the same one go the same way.</summary>
    public string? battleVersion;

    public BuildVersion buildVersion = OwnVersion();

    /// <summary>Empty in builds that nobody made on purpose.</summary>
    public string branch = "", jenkinsBuildNumber = "", commit = "";

    /// <summary>None where the game has no such page.</summary>
    public string? GetUrl(UrlTarget urlTarget) => BuildSettings.Current.urls.GetValueOrDefault(urlTarget) is { Length: > 0 } url ? url : null;

    public string Version => $"{buildVersion.Major}.{buildVersion.Minor}.{buildVersion.Patch}";
    public int VersionCode => buildVersion.Code;
    public string VersionWithVersionCode => $"{Version}.{VersionCode}";

    /// <summary>Where the build comes from.</summary>
    public string DebugInfo() => branch == "" ? "" : $"{branch}({jenkinsBuildNumber}) {(commit.Length > ShownCommitLength ? commit[..ShownCommitLength] : commit)}";

    /// <param name="ignore">Lets games of any version meet.</param>
    public string GetBattleVersion(bool ignore) => ignore ? "TEST" : battleVersion ?? "TEST";

    private static BuildVersion OwnVersion() => typeof(ActiveBuildSettings).Assembly.GetName().Version is { } own ? new(own.Major, own.Minor, own.Build, own.Revision) : default;
}
