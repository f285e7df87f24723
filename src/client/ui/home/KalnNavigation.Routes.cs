using KalnMeta;

namespace KalnClient;

// Pages that belong to the tabs other than the battle tab
public sealed partial class KalnNavigation
{
    public void ToHome(bool isPlayerAction)
    {
        if (ShowScreenAndHideOthers(ScreenType.Home) && isPlayerAction) ShowFlowActions(true);
    }

    public void ToStore(bool isPlayerAction, ShopPlace place)
    {
        // The portal is the only part of the shop with a page of its own.
        var screen = place.DisplayLocation == SummoningPortalScreen.DisplayLocation ? ScreenType.SummoningPortal : ScreenType.Shop;
        if (ShowScreenAndHideOthers(screen, place) && isPlayerAction) ShowFlowActions(false);
    }

    public void ToInbox(bool isPlayerAction)
    {
        // Results that came too late were announced for the inbox, so that they are shown now.
        if (ShowScreenAndHideOthers(ScreenType.Inbox) && isPlayerAction) ShowFlowActions(false);
    }

    public void ToBattlePass(bool isPlayerAction, bool fromMissions, IQuestModel? questModel)
    {
        // When the page is open already, the player's tab and position are kept.
        if (isPlayerAction || !IsScreenVisible(ScreenType.BattlePass)) ShowScreenAndHideOthers(ScreenType.BattlePass, new BattlePassPlace(fromMissions, questModel));
    }

    public void ToCollection() => ShowScreenAndHideOthers(ScreenType.HeroCollection);

    /// <param name="sortedModels">The heroes through which the player can go on the page.</param>
    public void ToHeroDetails(IReadOnlyList<IUnitModel> sortedModels, int modelIndex) => ShowScreenAndHideOthers(ScreenType.HeroDetails, new HeroDetailsPlace(sortedModels, modelIndex));
    public void ToInventory() => ShowScreenAndHideOthers(ScreenType.Inventory);
    public void ToQuests(IQuestModel? questToFocusOn) => ShowScreenAndHideOthers(ScreenType.Quests, new QuestPlace(questToFocusOn));
    public void ToAchievements() => ShowScreenAndHideOthers(ScreenType.Achievements);
    public void ToDoduvAdo(string? entryId, HeadlineDTO? headlineDto) => ShowScreenAndHideOthers(ScreenType.DoduvAdo, new DoduvAdoPlace(entryId, headlineDto));
    public void ToElderShop(ElderShopPlace place) => ShowScreenAndHideOthers(ScreenType.ElderShop, place);
    public void ToGuild(GuildPlace place) => ShowScreenAndHideOthers(ScreenType.Guilds, place);
}
