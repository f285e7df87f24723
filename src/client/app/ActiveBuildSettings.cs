namespace KalnClient;

/// <summary>What the build was made with.</summary>
public sealed class ActiveBuildSettings
{
    /// <summary>Battles of two games with the same one go the same way.</summary>
    public string? battleVersion;

    /// <param name="ignore">Lets games of any version meet.</param>
    public string GetBattleVersion(bool ignore) => ignore ? "TEST" : battleVersion ?? "TEST";
}
