using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Whether the player has to use new packages, and how soon.</summary>
public enum ManifestUpgradeBehaviour { DONT_PROMPT = 0, FORCE_UPGRADE_AFTER_DOWNLOAD = 1, FORCE_UPGRADE_IMMEDIATELY = 2 }

/// <summary>Newer packages for this build.</summary>
public sealed class AssetBundleManifestUpgradeDto
{
    public string? toManifestVersion, clientVersion, platform;
    [JsonConverter(typeof(KalnCore.DefaultEnumJsonParser), ManifestUpgradeBehaviour.DONT_PROMPT)] public ManifestUpgradeBehaviour upgradeBehaviour;
}

/// <summary>Handles the server's messages about newer content.</summary>
public interface IContentUpdates
{
    void ApplyGameConfigState(GameConfigStateDto state);
    void ApplyGlobalGameConfigState(GlobalGameConfigStateDto state);
    void ApplyAssetBundleManifestUpgradeState(AssetBundleManifestUpgradeDto? upgrade, Action? completion);
}
