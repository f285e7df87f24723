using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The way into battles
public sealed partial class ViewCommandExecutor
{
    public void StartMatch(IGameModeSource gameModeSource, bool checkIfAlreadyRunning)
    {
        if (checkIfAlreadyRunning && KalnMainView.IsActive)
        {
            KalnViewLogger.Log(
                $"Trying to load {gameModeSource.Name} match while a {KalnMainView.Initialization?.StartingGameMode?.Name ?? "None"} match is already active", LogTopic.BattleSetup,
                LogLevel.Error);
            return;
        }
        // Who opens a battle has seen it.
        menus.Player.campaignProgressions.MarkAllPendingLocationsAsReached();
        KalnMainView.Initialization = new() { StartingGameMode = gameModeSource };
        KalnMainView.SetBattleLoading();
        Scenes.Load(nameof(KalnScene.KalnBattle));
    }

    public void StartCampaignMatch(string campaignId, int locationIndex, CampaignType campaignType, bool? enemyIsAiControlled)
    {
        if (menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId) is { } campaign)
            StartMatch(new CampaignGameModeSource(menus.CreateGameModeServices(), campaign, locationIndex, enemyIsAiControlled ?? true), checkIfAlreadyRunning: true);
    }
}
