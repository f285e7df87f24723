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
            // The map shows what the battle has changed. After battles of other modes it can wait.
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
        // Whoever is on the page again from which the battle began goes back from there as before.
        var isBack = screen == InitialScreenAfterLoading.HeroDetails ? parameter == _leftHero
            : (screen == InitialScreenAfterLoading.SeasonalEvent || screen == InitialScreenAfterLoading.Battle && parameter != null) && Navigation.GetCurrentScreen() == left;
        if (!isBack)
        {
            Navigation.ForgetWay();
            // Advice from the end of a battle leads back to that battle.
            if (screen is InitialScreenAfterLoading.HeroDetails or InitialScreenAfterLoading.DeepLinks) Navigation.ComeFrom(wayToLastBattle);
        }
        _leftHero = null;
        if (screen == InitialScreenAfterLoading.HeroDetails && menus.StepAfterBattle is { } step && step.UnitId == parameter) menus.heroDetails.Get()!.OpenStep(step.Kind);
        (menus.StepAfterBattle, menus.WayFromBattle) = (null, null);
        menus.Player.questProgression.DidCheckForDailyLoginBonusInThisSession = true;
    }

    /// <summary>To the map that shows what was won, or to another try.</summary>
    private Action GetWayToLastBattle()
    {
        if (menus.visualQuery.FoughtCampaign is not { } campaign || campaign.GetLastCampaignBattleData() is not { } battle) return () => ToBattleTab(false, true);
        if (battle.won) return () => ToCampaign(false, campaign.CampaignType, null, null);
        return () => ToCampaignBattle(new(battle.locationIndex, campaign.CampaignType, campaign.CampaignId));
    }
}
