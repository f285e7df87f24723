#nullable disable annotations
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What happens when the player leaves the result of a campaign battle.</summary>
/// <param name="BattleEndScreen">None where the battle was left without one.</param>
public readonly record struct BattleEndScreenContinueData(Action PostAction, BattleEndScreen BattleEndScreen = null);

public partial interface IViewCommandExecutor
{
    /// <summary>First come tutorials that are due and heroes that were unlocked. Without stamina or attempts it tells so, and the screen stays.</summary>
    void BattleEndScreenAndRetry(
        IStartTutorialManager startTutorialManager, bool wasBattleWon, List<LootReward> rewards, string campaignId, int locationIndex,
        BattleEndScreenContinueData continueData, CampaignType campaignType);

    /// <summary>First come tutorials that are due and heroes that were unlocked.</summary>
    void BattleEndScreenContinue(
        IStartTutorialManager startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, BattleEndScreenContinueData continueData,
        CampaignType campaignType, string campaignId);
    void StartFriendlyMatch(FriendlyMatchConfig config);

    /// <param name="flyoutPosition">Where messages begin.</param>
    void ExecuteAdRefillLinearHeroEventToken(Vector3 flyoutPosition, Action onSuccess);
    void ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(Action onRefillSuccessful);

    /// <summary>Pending drafts, heroes and campaigns that were unlocked, one after the other; then the action.</summary>
    void ShowAdditionalUnlockSequencesIfNeeded(
        Action postAction = null, ResourceCategory? filterByResourceCategory = null, bool checkForCampaignUnlock = true, bool checkForDraftRewards = true);
}
