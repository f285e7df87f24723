using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Changes over to the configurations that a server names, at the next start. What cannot be brought or read leaves the game as it is.
/// </summary>
public sealed class ContentUpdates(
    GameConfigPicker picker, GameConfigUpgradeManager upgrades, MultiConfigDataDto multiConfig, GameConfigDownloadStorage storage, GameConfigDownloadManager downloads,
    GlobalGameConfigVersionUpdateManager globalConfigs) : IContentUpdates
{
    public void ApplyGameConfigState(GameConfigStateDto state)
    {
        if (state.gameConfigVersion is not { Length: > 0 } version) return;
        if (upgrades.IsFailing(version) || picker.BuiltIn.gameConfigVersion == version) upgrades.Clear();
        else if (multiConfig.gameConfigs.Exists(config => config.gameConfigVersion == version) || storage.Has(version)) Upgrade();
        else downloads.Download(version, Upgrade);

        void Upgrade()
        {
            if (upgrades.Upgrade.toGameConfigVersion != version) upgrades.Set(multiConfig.multiConfigHash, state.multiHashVersion, version);
        }
    }

    public void ApplyGlobalGameConfigState(GlobalGameConfigStateDto state)
    {
        if (!string.IsNullOrEmpty(state.globalGameConfig)) globalConfigs.SetLatestGlobalGameConfigHashAndStartDownloadIfNecessary(state.globalGameConfig, null);
    }

    /// <summary>The game makes its pictures and sounds itself, so there are no packages that could be newer.</summary>
    public void ApplyAssetBundleManifestUpgradeState(AssetBundleManifestUpgradeDto? upgrade, Action? completion) => completion?.Invoke();
}
