/*
 * Answers two questions about a menu from its class alone: which id it is tracked under, and when
 * it may be destroyed. Menu<T>.GetUnloadBehavior passes typeof(T) to UnloadingOf, and
 * MenuUnloadingManager compares the answer with the preference of its current walk. Both tables
 * are keyed by the exact class, so an entry for a base class does not cover classes derived from
 * it. Menus without an entry are still answered, by their class name or their attribute. Several
 * classes can share an id, as the three guild war views do, so an id does not lead back to one
 * class.
 */
namespace KalnClient;

/// <summary>The ids of menus for tracking, and when they can be unloaded, by their classes.</summary>
internal static class MenuCatalogue
{
    /// <summary>The ids that differ from the name of the class.</summary>
    private static readonly Dictionary<Type, GuiId> _ids = new()
    {
        [typeof(BattleResultScreen)] = GuiId.BattleEnd, [typeof(KalnCampaignScreen)] = GuiId.Campaign, [typeof(KalnHeroCollectionScreen)] = GuiId.HeroCollection,
        [typeof(KalnHeroDetailsScreen)] = GuiId.HeroDetails, [typeof(KalnGuilds)] = GuiId.GuildScreen, [typeof(InventoryScreen)] = GuiId.Inventory, [typeof(SummoningPortalScreen)] = GuiId.Shop,
        [typeof(SettingsPopup)] = GuiId.SettingsMenu, [typeof(LanguagePopup)] = GuiId.SettingsMenu2, [typeof(ResourcesBar)] = GuiId.ResourceBar, [typeof(DoduvAdoScreen)] = GuiId.NewsFeedPopup,
        [typeof(KalnEvolveUnitScreen)] = GuiId.EvolveUnit, [typeof(KalnUnlockUnitScreen)] = GuiId.UnlockUnit, [typeof(UnitResetSummaryPopup)] = GuiId.UnitResetPopup,
        [typeof(ApplyUpgradePopup)] = GuiId.ApplyUpgradePopup, [typeof(UpgradeAbilityPopup)] = GuiId.AbilityUpgradePopup, [typeof(CraftableUpgradesPopup)] = GuiId.CraftableUpgradePopup,
        [typeof(WhereToFindResourcePopup)] = GuiId.WhereToFindResourcesPopup, [typeof(RewardPopup)] = GuiId.MilestoneRewardsPopup, [typeof(RateUsPopup)] = GuiId.RateUs, [typeof(ReportBattleIssuePopup)] = GuiId.ReportBattleIssue,
        [typeof(ConfirmShopPurchaseWithTextPopup)] = GuiId.ConfirmPurchaseWithTextPopup, [typeof(ConfirmShopItemOrUpgradePurchasePopup)] = GuiId.ConfirmItemOrUpgradePurchasePopup,
        [typeof(ShopConfirmSummoningPortalPopup)] = GuiId.ConfirmShopSummoningPortalPopup, [typeof(GenericSpinnerPopup)] = GuiId.GenericSpinner, [typeof(UpdateClientPopup)] = GuiId.ClientUpdatePopup,
        [typeof(SeasonRewardsPopup)] = GuiId.PvpSeasonRewardsPopup, [typeof(PvpSeasonEndPopup)] = GuiId.PvpSeasonEndRewardPopup,
        [typeof(SyncPvpEndOfEventLeaderboardRewardsPopup)] = GuiId.SyncPvpEndOfLiveEventLeaderboardsPopup,
        [typeof(CountryPickerScreen)] = GuiId.GuildCountryPickerPopup, [typeof(EmblemPickerScreen)] = GuiId.GuildEmblemPickerPopup, [typeof(GuildMissionInfoPopup)] = GuiId.GuidMissionsInfoPopup,
        [typeof(GuildBossBattlePreviewPopup)] = GuiId.GuildBossBriefingPopup, [typeof(GuildBossSupportingBattlePreviewPopup)] = GuiId.GuildBossSupportingBattleBriefingPopup,
        [typeof(GuildBossSupportingBattleInfoPopup)] = GuiId.guildBossSupportingBattleInfoPopup,
        [typeof(GuildWarsWarView)] = GuiId.GuildWarsScreen, [typeof(GuildWarsLineUpSelector)] = GuiId.GuildWarsScreen, [typeof(GuildWarsWarZoneView)] = GuiId.GuildWarsScreen,
        [typeof(LinearHeroEventScreen)] = GuiId.LinearHeroReleaseScreen, [typeof(LinearHeroEventBattlePreviewPopup)] = GuiId.LinearHeroReleaseBattlePreview,
        [typeof(MachinesOfWarEvent_StartConfirmationPopup)] = GuiId.MachinesOfWarEventStartConfirmationPopup,
        [typeof(TreasureBeachBattlePreviewPopup)] = GuiId.TreasureBeachBattlePreview, [typeof(TreasureBeachLootBagPopup)] = GuiId.TreasureBeachLootBag,
        [typeof(DebugSettingsCheatMenu)] = GuiId.DebugSettingsMenu, [typeof(DebugSettingsMenuLock)] = GuiId.DebugSettingsMenu,
    };

    /// <summary>Large menus that are seldom opened. They are destroyed when they close.</summary>
    private static readonly HashSet<Type> _unloadedWhenClosed =
    [
        typeof(KalnEvolveUnitScreen), typeof(KalnUnlockUnitScreen), typeof(KalnAscendUnitScreen), typeof(DraftRewardsScreen), typeof(PvpSeasonEndPopup), typeof(PowerLevelUpSequenceScreen),
        typeof(ShopConfirmSummoningPortalPopup), typeof(SummoningPortal3dScreen), typeof(SummoningPortalSummaryRewardPopup), typeof(SummoningPortalLoadingPopup), typeof(RateUsPopup),
        typeof(BattlePassLastChancePopup), typeof(GuildWarsEndOfWarRewardPopup), typeof(GuildWarsEndOfSeasonRewardPopup), typeof(GuildWarsWelcomePopup), typeof(GuildWarsWipeOutPopup),
        typeof(RightToBeForgottenDeleteUserScreen), typeof(HeroReleaseEventEndOfWeekRewardPopup), typeof(HonorYourHeroesPopup), typeof(TermsOfServicePopup), typeof(KoreanTermsOfServicePopup),
        typeof(ElderShopUnlockedPopup), typeof(MachinesOfWarEvent_StartConfirmationPopup), typeof(CampaignEventConfirmSelectionPopup), typeof(PreConsentPopup), typeof(EndOfTutorialPopup),
        typeof(WelcomeBackIntroPopup), typeof(WelcomeBackOutroPopup), typeof(QuitGamePopup),
    ];

    /// <summary>
    /// The table is asked first, and only a class without an entry is looked up by name, with
    /// "Kaln" cut out and case ignored. KalnAscendUnitScreen has no entry, for example, so it is
    /// tried as "AscendUnitScreen". If GuiId has no such name the result is Unknown and nothing is
    /// thrown. Renaming a class that is not in the table can therefore change the id it is tracked
    /// under without any compile error.
    /// </summary>
    public static GuiId IdOf(Type menu) =>
        _ids.TryGetValue(menu, out var id) || Enum.TryParse(menu.Name.Replace("Kaln", "", StringComparison.Ordinal), ignoreCase: true, out id) ? id : GuiId.Unknown;

    /// <summary>
    /// The table wins over the attribute: a class that has both is unloaded when closed. The
    /// attribute is not inherited, so a class derived from a marked menu needs its own. Default
    /// means that neither UnloadClosed nor OnSceneChange picks the menu, while UnloadLeastAccessed
    /// can still destroy it, as that does not ask for the preference. The answer is only a wish,
    /// because the manager also requires CanBeUnloaded to say Yes.
    /// </summary>
    public static UnloadingTimePreference UnloadingOf(Type menu) =>
        _unloadedWhenClosed.Contains(menu) ? UnloadingTimePreference.UnloadWhenClosed : menu.IsDefined(typeof(UnloadedWhileLoadingAttribute), inherit: false)
            ? UnloadingTimePreference.UnloadDuringLoadingScreen : UnloadingTimePreference.Default;
}

/// <summary>Marks a large menu that is destroyed at the next change of scenes.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class UnloadedWhileLoadingAttribute : Attribute;
