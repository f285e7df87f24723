using Engine;
using KalnMeta;

namespace KalnClient;

public partial interface IViewCommandExecutor
{
    /// <param name="flyoutPosition">The place at which messages appear.</param>
    void ExecuteAdRefillLinearHeroEventToken(Transform flyoutPosition, Action onSuccess);
    void ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(Action onRefillSuccessful);

    /// <summary>Shows pending choices, unlocked heroes and unlocked campaigns one after the other, and then runs the action.</summary>
    void ShowAdditionalUnlockSequencesIfNeeded(
        Action? postAction = null, ResourceCategory? filterByResourceCategory = null, bool checkForCampaignUnlock = true, bool checkForDraftRewards = true);
}
