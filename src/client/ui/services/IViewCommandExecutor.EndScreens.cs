using Engine;
using KalnMeta;

namespace KalnClient;

public partial interface IViewCommandExecutor
{
    /// <param name="flyoutPosition">Where messages begin.</param>
    void ExecuteAdRefillLinearHeroEventToken(Transform flyoutPosition, Action onSuccess);
    void ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(Action onRefillSuccessful);

    /// <summary>Pending drafts, heroes and campaigns that were unlocked, one after the other; then the action.</summary>
    void ShowAdditionalUnlockSequencesIfNeeded(
        Action? postAction = null, ResourceCategory? filterByResourceCategory = null, bool checkForCampaignUnlock = true, bool checkForDraftRewards = true);
}
