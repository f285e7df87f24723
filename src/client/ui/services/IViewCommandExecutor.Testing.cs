using KalnMeta;

namespace KalnClient;

// For developers
public partial interface IViewCommandExecutor
{
    void ShowHeadlessBattleRunnerPopup(IEndlessBattleConfig configuration);

    /// <param name="minimumBatteryPct">The least charge of the battery, from 0 to 1; null to ignore it.</param>
    /// <param name="battleConfigs">The battles of events on a server; null to use those of the content.</param>
    void StartAutomaticBattles(AutomaticTestingConfigDto[] testConfigs, float? minimumBatteryPct = null, CheatListBattleRunnerConfigsData? battleConfigs = null);
}
