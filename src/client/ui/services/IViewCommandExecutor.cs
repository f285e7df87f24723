using KalnMeta;

namespace KalnClient;

/// <summary>Carries out the actions of buttons.</summary>
public partial interface IViewCommandExecutor
{
    void ShowTreasureBeachLootBagPopup(List<Reward> rewards);
}
