using KalnMeta;

namespace KalnClient;

/// <summary>Downloads the configurations that a server names. If one can't be downloaded or read, nothing changes.</summary>
/// <param name="keep">Stores the server's choice for a newer build that also has it.</param>
public sealed class ContentUpdates(
    GameConfigPicker picker, GameConfigUpgradeManager upgrades, MultiConfigDataDto multiConfig, GameConfigDownloadStorage storage, GameConfigDownloadManager downloads,
    GlobalGameConfigVersionUpdateManager globalConfigs, ContentPackages packages, Action<GameConfigStateDto> keep) : IContentUpdates
{
    private Action? _waiting;

    /// <summary>The version that was named last. Downloads of earlier ones are ignored.</summary>
    private string? _named;

    /// <summary>Raised when other content is in use.</summary>
    public event Action? onChanged;

    /// <summary>Has to be called when the packages have changed.</summary>
    internal void HandlePackagesChanged()
    {
        var upgrade = _waiting;
        _waiting = null;
        upgrade?.Invoke();
        onChanged?.Invoke();
    }

    public void ApplyGameConfigState(GameConfigStateDto state)
    {
        if (state.gameConfigVersion is not { Length: > 0 } version) return;
        var before = picker.BuiltIn;
        keep(state);
        (_waiting, _named) = (null, version);
        // The last good version is kept.
        if (upgrades.IsFailing(version)) return;
        if (picker.BuiltIn.gameConfigVersion == version)
        {
            if (upgrades.Upgrade.toGameConfigVersion is null && picker.BuiltIn == before) return;
            upgrades.Clear();
            onChanged?.Invoke();
        }
        else if (multiConfig.gameConfigs.Exists(config => config.gameConfigVersion == version) || storage.Has(version)) Upgrade();
        else downloads.Download(version, Upgrade);

        void Upgrade()
        {
            if (version != _named) return;
            if (packages.HoldsRulesBack)
            {
                _waiting = Upgrade;
                return;
            }
            if (upgrades.Upgrade.toGameConfigVersion == version) return;
            upgrades.Set(multiConfig.multiConfigHash, state.multiHashVersion, version);
            onChanged?.Invoke();
        }
    }

    public void ApplyGlobalGameConfigState(GlobalGameConfigStateDto state)
    {
        if (!string.IsNullOrEmpty(state.globalGameConfig)) SetLatestGlobalGameConfig(state.globalGameConfig);
    }

    /// <param name="completion">Called even after an error.</param>
    public void SetLatestGlobalGameConfig(string version, Action? completion = null) =>
        globalConfigs.SetLatestGlobalGameConfigHashAndStartDownloadIfNecessary(version, () =>
        {
            onChanged?.Invoke();
            completion?.Invoke();
        });

    public void ApplyAssetBundleManifestUpgradeState(AssetBundleManifestUpgradeDto? upgrade, Action? completion) => packages.Apply(upgrade, isStart: false, completion);
}
