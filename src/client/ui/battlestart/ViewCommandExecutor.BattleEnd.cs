/*
 * Leads the player out of a campaign battle in two steps. First the victory or defeat method
 * passes the rewards to the campaign menu and opens the end screen. Then continuing or retrying
 * closes that screen and runs the follow-up action in the continue data; a retry does so only if
 * the player can pay for the battle.
 */
#nullable disable annotations
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Out of the battles of campaigns
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// The campaign must exist for the given type and id: its token progression is looked up
    /// without a null check, using the match index as the location.
    /// </summary>
    public void ShowBattleEndOrTutorialAfterVictory(
        IStartTutorialManager startTutorialManager, (List<BattleEndScreen.UnitEndResult>, BattleEndScreen.UnitEndResult) unitsResults, LootResult rewards, int stars,
        bool hasLightningVictory, int? turnsNeededForLightningVictory, bool isInTutorialBattle, string campaignId, int currentMatchIndex, Action onClose, Action onRetry,
        CampaignType campaignType, List<AModifier> modifiers)
    {
        // Happens before the end screen opens. Without a campaign menu this step is skipped, and
        // the screen still appears.
        menus.Campaign?.HandleBattleEnded(rewards.Rewards);
        menus.kalnBattleEnd.Get()!.ShowVictory(
            stars, hasLightningVictory, turnsNeededForLightningVictory, unitsResults, rewards, campaignId, currentMatchIndex, isInTutorialBattle, onClose, onRetry, startTutorialManager,
            campaignType, menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId)!.GetTokenProgression(currentMatchIndex), modifiers);
    }

    /// <summary>
    /// Follows the same path as a victory, including the handling of rewards, but has no stars or
    /// lightning victory to pass on.
    /// </summary>
    public void ShowBattleEndOrTutorialAfterDefeat(
        IStartTutorialManager startTutorialManager, (List<BattleEndScreen.UnitEndResult>, BattleEndScreen.UnitEndResult) unitsResults, LootResult rewards, bool isInTutorialBattle,
        string currentCampaignId, int currentLocationIndex, Action onClose, Action onRetry, CampaignType campaignType, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded(rewards.Rewards);
        menus.kalnBattleEnd.Get()!.ShowDefeat(
            unitsResults, rewards, currentCampaignId, currentLocationIndex, isInTutorialBattle, onClose, onRetry, startTutorialManager, campaignType,
            menus.Player.campaignProgressions.GetCampaign(campaignType, currentCampaignId)!.GetTokenProgression(currentLocationIndex), modifiers);
    }

    /// <summary>
    /// Unlike a retry, continuing costs nothing and is therefore not checked.
    /// </summary>
    public void BattleEndScreenContinue(
        IStartTutorialManager startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, BattleEndScreenContinueData continueData, CampaignType campaignType,
        string campaignId) =>
        ShowAfterFirstBattleTutorialAndUnlockUnitScreen(startTutorialManager, wasBattleWon, rewards, locationIndex, campaignType, campaignId, continueData);

    public void BattleEndScreenAndRetry(
        IStartTutorialManager startTutorialManager, bool wasBattleWon, List<LootReward> rewards, string campaignId, int locationIndex, BattleEndScreenContinueData continueData,
        CampaignType campaignType)
    {
        // CanPay spends nothing, but on failure it shows what is missing, energy before tokens.
        // The end screen then stays open and the follow-up action does not run, so the player can
        // still choose.
        if (ShowCampaignBattlePreviewPopupCommand.CanPay(menus, menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId)!, locationIndex))
            ShowAfterFirstBattleTutorialAndUnlockUnitScreen(startTutorialManager, wasBattleWon, rewards, locationIndex, campaignType, campaignId, continueData);
    }

    /// <summary>Heroes who have joined introduce themselves at home.</summary>
    public void ShowAfterFirstBattleTutorialAndUnlockUnitScreen(
        IStartTutorialManager startTutorialManager, bool wasBattleWon, List<LootReward> rewards, int locationIndex, CampaignType campaignType, string campaignId,
        BattleEndScreenContinueData continueData)
    {
        // The end screen starts to hide before the action runs, so that whatever the action opens
        // comes after it. Both are optional: without an action, the screen just closes.
        continueData.BattleEndScreen?.Hide();
        continueData.PostAction?.Invoke();
    }
}
