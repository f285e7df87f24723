/*
 * Passes developers' changes of campaigns, events, upgrades, resources and stamina on to the
 * progression objects of the menus' current player. Nothing is stored here; each method looks up
 * its progression anew.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Changes of the player's state by developers. They are reported to the server like all others.
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Nothing happens if the player has no campaign with this id.
    /// </summary>
    public void CheatCampaignUnlock(CampaignType campaignType, string campaignId) => menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId)?.CHEAT_UnlockCampaign();
    public void CheatWavesState(int trackIndex, int tierIndex, int battleIndex) => menus.Player.WavesProgression.CheatToState(trackIndex, tierIndex, battleIndex);
    public void CheatTreasureBeachState(int trackIndex, int tierIndex, int battleIndex) => menus.Player.TreasureBeachProgression.CheatToState(trackIndex, tierIndex, battleIndex, damageDealt: 0);

    public void CheatTreasureBeachDamageDealt(int trackIndex, int damageDealt)
    {
        var beach = menus.Player.TreasureBeachProgression;
        // CheatToState sets the whole position, so the current tier and battle are read and handed
        // back to change only the damage.
        beach.CheatToState(trackIndex, beach.GetCurrentTier(trackIndex).Index, beach.GetCurrentBattle(trackIndex).Index, damageDealt);
    }

    public void CheatLinearHeroEventState(LinearHeroEventEncounterId encounterId) => menus.Player.LinearHeroEventProgression.CheatToState(encounterId);
    public void Cheat_AddUpgrade(string upgradeId, int change) => menus.Player.UpgradeProgression.CheatAddUpgrade(upgradeId, change);

    public void Cheat_AddResource(ResourceCategory resourceCategory, string resourceId, int change)
    {
        var resources = menus.Player.resourceProgression;
        // The progression takes a total, not a difference: with 100 owned, a change of -30 passes
        // 70.
        resources.Cheat_UpdateResourceAmount(resourceCategory, resourceId, resources.GetResourceAmount(resourceCategory, resourceId) + change);
    }

    public void Cheat_SetStamina(GameMode gameMode, int change)
    {
        // Other modes are refused before anything changes.
        if (gameMode != GameMode.Campaign) throw new NotSupportedException($"{gameMode} has no energy of its own.");
        menus.Player.staminaProgression.Cheat_ChangeStamina(change);
    }
}
