using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Finds the page that a place or a tip is about.</summary>
internal static class WhereToFindWays
{
    /// <param name="isUpgrade">Whether an upgrade is sought. The shop then leads back to the hero who needs it.</param>
    /// <returns>Null for places that only quests lead to, and for those that open over the current page.</returns>
    public static Action? GetWayTo(this IViewCommandExecutor commands, IWhereToFindData place, bool isUpgrade = false) => place switch
    {
        WhereToFind_BattlePassRewardLocation_Data => () => commands.ToBattlePass(true),
        WhereToFind_CampaignChestLocation_Data it => () =>
            commands.ToCampaign(false, it.CampaignType, it.CampaignId, new CampaignAddress(CampaignAddress.GetBossLocationIndex(it.PartIndex, it.CampaignType), it.CampaignType, it.CampaignId)),
        WhereToFind_GuildBossCrateLocation_Data or WhereToFind_GuildBossGeneralRewardLocation_Data or WhereToFind_GuildBossLocation_Data =>
            () => commands.GoToGuildBossGameModeFromWhereToFindResourcePopup(),
        WhereToFind_GuildBossSeasonCrateLocation_Data => () => commands.GoToGuildBossGameModeFromWhereToFindResourcePopup(forceShowLeaderboardTab: true),
        WhereToFind_HeroReleaseEventCrateLocation_Data or WhereToFind_HeroReleaseEventLocation_Data => () => commands.ToHeroReleaseEvent(true, false),
        WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data => () => commands.ToHeroReleaseEvent(true, true),
        WhereToFind_LegendaryEventOfSpecificUnitLocation_Data => () => commands.ToLegendaryEvent(true),
        WhereToFind_LinearHeroEventLocation_Data => () => commands.GoToLinearHeroEvent(true),
        WhereToFind_OfferLocation_Data { ShopProductWhereToFindResult: var result } => isUpgrade
            ? () => commands.GoToShopFromFindUpgradePopup(result.shopProduct) : () => commands.GoToSomewhereFromWhereToFindResourcePopup(result),
        WhereToFind_PvpProgressChestLocation_Data or WhereToFind_PvpGeneralRewardLocation_Data => commands.GoToPvpGameModeFromWhereToFindResourcePopup,
        WhereToFind_PvpSeasonChestLocation_Data => commands.GoToPvpGameModeLeaderboardsFromWhereToFindResourcePopup,
        WhereToFind_QuestLocation_Data { WhereToFindQuestLocation: WhereToFindQuestLocation.BattlePassQuest } it => () => commands.ToBattlePass(true, fromMissions: true, it.QuestModel),
        WhereToFind_QuestLocation_Data it => () => commands.ToQuests(true, it.QuestModel),
        WhereToFind_SummoningPortalLocation or WhereToFind_SummoningPortalProgressLocation =>
            isUpgrade ? commands.GoToSummoningPortalFromFindUpgradePopup : commands.GoToSummoningPortalFromWhereToFindResourcePopup,
        WhereToFind_CampaignEventCrate => () => commands.ToCampaignEvent(false),
        WhereToFind_WavesProgressChestReward_Data => () => commands.GoToWavesGameModeFromWhereToFindResourcePopup(),
        WhereToFind_WavesLocation_Data it => () => commands.GoToWavesGameModeFromWhereToFindResourcePopup(it.TrackIndex),
        WhereToFind_TreasureBeachGeneralRewardLocation_Data => commands.GoToTreasureBeachGameModeFromWhereToFindResourcePopup,
        WhereToFind_TreasureBeachLocation_Data it => () => commands.ToTreasureBeach(true, WhereToFindSource.DidNotComeFromWhereToFind, it.TrackIndex),
        WhereToFind_GenericLocation_Data it => () => commands.ToDeepLink(it.OnGoToLink!),
        WhereToFind_MachineOfWarEvent_Location_Data => () => commands.ToMachinesOfWarEvent(true),
        WhereToFind_ItemBurning_Data => () => commands.ShowItemBurningPopup(null!, null!),
        WhereToFind_SummoningPortalEventLocation => commands.GoToSummoningPortalEventFromWhereToFindResourcePopup,
        WhereToFind_HomeScreenEventLocation => () => commands.ToHome(true),
        WhereToFind_GuildQuestsLocation_Data => commands.GoToGuildQuestsFromWhereToFindResourcePopup,
        WhereToFind_SyncPvpSeasonChestLocation_Data or WhereToFind_SyncPvpAllChestsLocation_Data or WhereToFind_SyncPvpProgressChestLocation_Data =>
            commands.GoToSyncPvpGameModeFromWhereToFindResourcePopup,
        _ => null,
    };
}
