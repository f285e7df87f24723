/*
 * Starts battles from the menus. StartCampaignMatch builds a game mode source from a campaign,
 * StartMatchOf receives one ready-made, and both end in StartMatch with the check for a running
 * battle switched on. StartMatch hands the source over through the static
 * KalnMainView.Initialization and then has Loader load the battle.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The way into battles
public sealed partial class ViewCommandExecutor
{
    public void StartMatch(IGameModeSource gameModeSource, bool checkIfAlreadyRunning)
    {
        // While Instead is set, its Begin takes the place of the whole start: no check for a
        // running battle, no new Initialization, no loading.
        if (menus.Instead is { } instead)
        {
            instead.Begin();
            return;
        }
        if (checkIfAlreadyRunning && RunningBattle.IsActive)
        {
            KalnViewLogger.Log(
                $"Trying to load {gameModeSource.Name} match while a {KalnMainView.Initialization?.StartingGameMode?.Name ?? "None"} match is already active", LogTopic.BattleSetup,
                LogLevel.Error);
            return;
        }
        // Replaced only after the check above, whose log message reads the old value to name the
        // mode that is already active.
        KalnMainView.Initialization = new() { StartingGameMode = gameModeSource };
        Loader.LoadBattle();
    }

    /// <summary>However the battle ends, the page of its mode shows what it has changed.</summary>
    /// <param name="battleScreen">As the battle tab remembers it, such as <see cref="KalnNavigation.KALN_BATTLE_SCREEN_PVP"/>.</param>
    private void StartMatchOf(string battleScreen, IGameModeSource gameModeSource)
    {
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, battleScreen, false);
        StartMatch(gameModeSource, checkIfAlreadyRunning: true);
    }

    public void StartCampaignMatch(string campaignId, int locationIndex, CampaignType campaignType, bool? enemyIsAiControlled)
    {
        // An id that GetCampaign doesn't find starts nothing and shows no message. A null
        // enemyIsAiControlled counts as true.
        if (menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId) is { } campaign)
            StartMatch(new CampaignGameModeSource(menus.CreateGameModeServices(), campaign, locationIndex, enemyIsAiControlled ?? true), checkIfAlreadyRunning: true);
    }

    public void ShowCampaignBattlePreviewPopup(
        string campaignId, int locationIndex, CampaignType campaignType, WhereToFindSource source, Action? onBackButtonPressed, Action? onCloseButtonPressed, IUpgradeModel? upgrade,
        CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath) =>
        new ShowCampaignBattlePreviewPopupCommand(menus).Execute(
            campaignId, locationIndex, campaignType, source, onBackButtonPressed, onCloseButtonPressed, upgrade, craftableUpgradeIngredientPath);
}
