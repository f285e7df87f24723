using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Brings the configurations that a server names. What cannot be brought or read leaves the game as it is.
/// </summary>
public sealed class ContentUpdates(
    GameConfigPicker picker, GameConfigUpgradeManager upgrades, MultiConfigDataDto multiConfig, GameConfigDownloadStorage storage, GameConfigDownloadManager downloads,
    GlobalGameConfigVersionUpdateManager globalConfigs) : IContentUpdates
{
    /// <summary>Another configuration counts now.</summary>
    public event Action? onChanged;

    public void ApplyGameConfigState(GameConfigStateDto state)
    {
        if (state.gameConfigVersion is not { Length: > 0 } version) return;
        if (upgrades.IsFailing(version) || picker.BuiltIn.gameConfigVersion == version)
        {
            if (upgrades.Upgrade.toGameConfigVersion is null) return;
            upgrades.Clear();
            onChanged?.Invoke();
        }
        else if (multiConfig.gameConfigs.Exists(config => config.gameConfigVersion == version) || storage.Has(version)) Upgrade();
        else downloads.Download(version, Upgrade);

        void Upgrade()
        {
            if (upgrades.Upgrade.toGameConfigVersion == version) return;
            upgrades.Set(multiConfig.multiConfigHash, state.multiHashVersion, version);
            onChanged?.Invoke();
        }
    }

    public void ApplyGlobalGameConfigState(GlobalGameConfigStateDto state)
    {
        if (!string.IsNullOrEmpty(state.globalGameConfig)) SetLatestGlobalGameConfig(state.globalGameConfig);
    }

    public void SetLatestGlobalGameConfig(string version) =>
        globalConfigs.SetLatestGlobalGameConfigHashAndStartDownloadIfNecessary(version, () => onChanged?.Invoke());

    /// <summary>The game makes its pictures and sounds itself, so there are no packages that could be newer.</summary>
    public void ApplyAssetBundleManifestUpgradeState(AssetBundleManifestUpgradeDto? upgrade, Action? completion) => completion?.Invoke();
}
