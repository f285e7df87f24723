using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the preview of a campaign's battle. From there the player goes into the battle, to a raid or to the neighbouring battles.</summary>
/// <param name="chooseWayBack">Chooses where the player returns to, for a battle that does not lead back to the map.</param>
public sealed class ShowCampaignBattlePreviewPopupCommand(MenuSystems menus, Action? chooseWayBack = null)
{
    internal const string NoTokens = "UI/NotEnoughResources_campaignBattleTokens_Description";

    internal static string WhyNoAttempt(bool isLastDay) => isLastDay ? "CampaignEvents/Ce_NoAttempts_LastDay" : NoTokens;

    private ICampaignProgressions Campaigns => menus.Player.campaignProgressions;

    public void Execute(
        string campaignId, int locationIndex, CampaignType campaignType, WhereToFindSource source = WhereToFindSource.DidNotComeFromWhereToFind, Action? onBackButtonPressed = null,
        Action? onCloseButtonPressed = null, IUpgradeModel? upgrade = null, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath = null)
    {
        if (Campaigns.GetCampaign(campaignType, campaignId) is not { } campaign || campaign.GetCampaignBattle(locationIndex) is not { } battle) return;
        campaign.SetWhereToFindSourceForNextBattle(source);
        var info = campaign.GetBattleInfo(locationIndex);
        var first = campaignType == CampaignType.Standard ? campaign.AMOUNT_OF_TUTORIAL_LEVELS : 0;
        var places = campaign.IsDeploymentUnlocked(locationIndex) ? campaign.GetSpawnPointsForLocation(locationIndex) : Math.Min(info.MaxAmountOfUnitsToBring, info.DeployableUnitAmount);
        // The first battles are part of the tutorial: their stars unlock nothing, and are not shown.
        var isLesson = locationIndex < first;
        var rewards = campaign.PossibleRewardsLeftForLocation(locationIndex);
        if (isLesson) rewards = rewards.ConvertAll(reward => reward.Source is >= LootSource.Star1 and <= LootSource.Star3 ? reward with { Source = LootSource.Base } : reward);
        // The difficulty is that for the heroes in the line-up, not for the best heroes that the player has.
        var lineup = LineupHelper.GetCampaignLineup(campaign, locationIndex, menus.Player.UnitProgression, places);
        List<IUnitModel> enemies = info.Boss == null ? info.Enemies : [info.Boss, .. info.Enemies];
        var popup = menus.battlePreviewPopup.Get()!;
        popup.Reopen = () => Execute(campaignId, locationIndex, campaignType, source, onBackButtonPressed, onCloseButtonPressed, upgrade, craftableUpgradeIngredientPath);
        popup.Show(
            new(
                enemies, info.Allies, rewards, info.MaxAmountOfUnitsToBring, lineup.Sum(menus.Player.UnitProgression.GetPowerForUnit), info.EnemyPower,
                campaign.GetDifficultyIndex(locationIndex, [.. lineup]), battle.staminaCost, battle.lightningVictory, campaign.HasLightningVictory(locationIndex), campaignId, locationIndex + 1,
                isLesson ? BattlePreviewPopup.WithoutStars : campaign.GetStarsOfLocation(locationIndex), campaign.IsRaidEnabledForLocation(locationIndex), campaign.GetTicketsCostToRaidLocation(), battle.staminaCost,
                hasPreviousBattle: locationIndex > first,
                hasNextBattle: locationIndex < Math.Min(campaign.GetLastLocationIndexReached(), campaign.GetNumberOfLocations() - 1), campaignType, info.DeployableUnitAmount,
                campaign.LoadBattleIsOnlineOnly(), places, lineup, LineupHelper.FindStrongerAtHome(campaign, locationIndex, menus.Player.UnitProgression, lineup)),
            Play, () => menus.viewCommandExecutor.RaidLocation(campaignId, locationIndex, campaignType, onBackButtonPressed, upgrade, craftableUpgradeIngredientPath), onBackButtonPressed,
            onCloseButtonPressed, () => Turn(-1), () => Turn(1), campaign.GetTokenProgression(locationIndex),
            anchor => menus.TooltipManager?.ShowCharacterRestrictionForCampaign(anchor, campaign, menus.Player.UnitProgression, locationIndex, places));

        void Turn(int by) => Execute(campaignId, locationIndex + by, campaignType, source, onBackButtonPressed, onCloseButtonPressed);

        void Play(bool enemyIsAiControlled)
        {
            if (!CanPay(menus, campaign, locationIndex)) return;
            menus.battlePreviewPopup.Get()!.ImmediatelyHide();
            // Forgets the page to which an earlier battle was to lead, and the results that no map has shown yet.
            menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
            foreach (var other in Campaigns.IterateOverAllCampaigns()) other.ResetLastCampaignBattleData();
            (menus.AfterVictory, menus.WayFromBattle) = (null, menus.navigation.GetWayFromBattle());
            chooseWayBack?.Invoke();
            menus.Battles!.StartCampaignMatch(campaignId, locationIndex, campaignType, enemyIsAiControlled);
        }
    }

    /// <summary>Whether the player can pay for the battle. Otherwise it is shown what is missing, energy first.</summary>
    public static bool CanPay(MenuSystems menus, ICampaignProgression campaign, int locationIndex)
    {
        if (!campaign.HasStaminaToPlayCampaignBattle(locationIndex)) menus.viewCommandExecutor.ShowStaminaProductPopup();
        else if (campaign.HasTokensToPlayCampaignBattle(locationIndex)) return true;
        else menus.viewCommandExecutor.ShowSimpleMessagePopup(NoTokens);
        return false;
    }
}
