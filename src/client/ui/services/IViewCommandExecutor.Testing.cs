using KalnMeta;

namespace KalnClient;

// For developers
public partial interface IViewCommandExecutor
{
    void ShowHeadlessBattleRunnerPopup(IEndlessBattleConfig configuration);

    /// <param name="minimumBatteryPct">From 0 to 1; none does not care.</param>
    /// <param name="battleConfigs">The battles of events that run on a server. Otherwise they are those of the content.</param>
    void StartAutomaticBattles(AutomaticTestingConfigDto[] testConfigs, float? minimumBatteryPct = null, CheatListBattleRunnerConfigsData? battleConfigs = null);
}
