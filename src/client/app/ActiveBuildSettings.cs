namespace KalnClient;

/// <summary>What the build was made with.</summary>
public sealed class ActiveBuildSettings
{
    private const int ShownCommitLength = 10;

    /// <summary>Battles of two games with the same one go the same way.</summary>
    public string? battleVersion;

    public BuildVersion buildVersion = OwnVersion();

    /// <summary>Empty in builds that nobody made on purpose.</summary>
    public string branch = "", jenkinsBuildNumber = "", commit = "";

    public string Version => $"{buildVersion.Major}.{buildVersion.Minor}.{buildVersion.Patch}";
    public int VersionCode => buildVersion.Code;
    public string VersionWithVersionCode => $"{Version}.{VersionCode}";

    /// <summary>Where the build comes from.</summary>
    public string DebugInfo() => branch == "" ? "" : $"{branch}({jenkinsBuildNumber}) {(commit.Length > ShownCommitLength ? commit[..ShownCommitLength] : commit)}";

    /// <param name="ignore">Lets games of any version meet.</param>
    public string GetBattleVersion(bool ignore) => ignore ? "TEST" : battleVersion ?? "TEST";

    private static BuildVersion OwnVersion() => typeof(ActiveBuildSettings).Assembly.GetName().Version is { } own ? new(own.Major, own.Minor, own.Build, own.Revision) : default;
}
