using KalnMeta;

namespace KalnClient;

/// <summary>
/// Brings the configurations that a server names. What cannot be brought or read leaves the game as it is.
/// </summary>
/// <param name="keep">Remembers what the server has chosen, for a newer build that has it too.</param>
public sealed class ContentUpdates(
    GameConfigPicker picker, GameConfigUpgradeManager upgrades, MultiConfigDataDto multiConfig, GameConfigDownloadStorage storage, GameConfigDownloadManager downloads,
    GlobalGameConfigVersionUpdateManager globalConfigs, ContentPackages packages, Action<GameConfigStateDto> keep) : IContentUpdates
{
    private Action? _waiting;

    /// <summary>What was named before it may still be on its way, and comes too late.</summary>
    private string? _named;

    /// <summary>Other content counts now.</summary>
    public event Action? onChanged;

    /// <summary>To be called when the packages have changed.</summary>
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
        // The last that was good stays.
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

    /// <param name="completion">Runs in any case.</param>
    public void SetLatestGlobalGameConfig(string version, Action? completion = null) =>
        globalConfigs.SetLatestGlobalGameConfigHashAndStartDownloadIfNecessary(version, () =>
        {
            onChanged?.Invoke();
            completion?.Invoke();
        });

    public void ApplyAssetBundleManifestUpgradeState(AssetBundleManifestUpgradeDto? upgrade, Action? completion) => packages.Apply(upgrade, isStart: false, completion);
}
