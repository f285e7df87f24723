using KalnMeta;

namespace KalnClient;

/// <summary>Carries out what buttons ask for.</summary>
public partial interface IViewCommandExecutor
{
    void ShowStaminaProductPopup();
    void ShowTreasureBeachLootBagPopup(List<Reward> rewards);

    // For developers
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig);
    void StartEndlessMatches(IEndlessBattleConfig endlessConfig);
}
