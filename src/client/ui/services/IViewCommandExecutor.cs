using KalnMeta;

namespace KalnClient;

/// <summary>Carries out what buttons ask for.</summary>
public partial interface IViewCommandExecutor
{
    void ShowTreasureBeachLootBagPopup(List<Reward> rewards);
}
