namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    public void ToInitialScreenAfterLoading(bool inhibitOpeningQuestScreen)
    {
        var screen = menus.visualQuery.GetInitialScreenAfterLoading(inhibitOpeningQuestScreen, out var parameter);
        var (wayToLastBattle, left) = (GetWayToLastBattle(), Navigation.GetCurrentScreen());
        switch (screen)
        {
            case InitialScreenAfterLoading.Battle when parameter != null && menus.WayFromBattle is { } comeBack: comeBack(); break;
            // The map shows the changes by the battle. After battles of other modes it can wait.
            case InitialScreenAfterLoading.Battle when parameter == null && menus.visualQuery.FoughtCampaign is { } campaign: ToCampaign(false, campaign.CampaignType, null, null); break;
            case InitialScreenAfterLoading.Battle: Navigation.ToBattle(false, true, parameter); break;
            case InitialScreenAfterLoading.Home: ToHome(false); break;
            case InitialScreenAfterLoading.Quests: ToQuests(false, null); break;
            case InitialScreenAfterLoading.HeroDetails: ToHeroCollectionTab(parameter!); break;
            case InitialScreenAfterLoading.DeepLinks: Self.ToDeepLinks(parameter!); break;
            case InitialScreenAfterLoading.Guilds: ToGuildTab(false, GuildScreenTabType.Chat, null, null); break;
            case InitialScreenAfterLoading.MachinesOfWarEvent: ToMachinesOfWarEvent(false); break;
            case InitialScreenAfterLoading.SeasonalEvent: ToSeasonalEvent(false); break;
            case InitialScreenAfterLoading.CampaignEvent: ToCampaignEvent(false, null); break;
        }
        // If the player is again on the page from which the battle started, its back button works as before.
        var isBack = screen == InitialScreenAfterLoading.HeroDetails ? parameter == _leftHero
            : (screen == InitialScreenAfterLoading.SeasonalEvent || screen == InitialScreenAfterLoading.Battle && parameter != null) && Navigation.GetCurrentScreen() == left;
        if (!isBack)
        {
            Navigation.ForgetWay();
            // If the player follows advice from the end of a battle, the back button returns to that battle.
            if (screen is InitialScreenAfterLoading.HeroDetails or InitialScreenAfterLoading.DeepLinks) Navigation.ComeFrom(wayToLastBattle);
        }
        _leftHero = null;
        if (screen == InitialScreenAfterLoading.HeroDetails && menus.StepAfterBattle is { } step && step.UnitId == parameter) menus.heroDetails.Get()!.OpenStep(step.Kind);
        (menus.StepAfterBattle, menus.WayFromBattle) = (null, null);
        menus.Player.questProgression.DidCheckForDailyLoginBonusInThisSession = true;
    }

    /// <summary>Returns an action that opens the map with the rewards, or starts a new attempt.</summary>
    private Action GetWayToLastBattle()
    {
        if (menus.visualQuery.FoughtCampaign is not { } campaign || campaign.GetLastCampaignBattleData() is not { } battle) return () => ToBattleTab(false, true);
        if (battle.won) return () => ToCampaign(false, campaign.CampaignType, null, null);
        return () => ToCampaignBattle(new(battle.locationIndex, campaign.CampaignType, campaign.CampaignId));
    }
}
