using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows popups and screens that players rarely meet. All that they say is made up, and whatever is tapped there changes nothing.</summary>
public sealed class DebugUIPopups : DebugPanel
{
    private const string Own = "Lanternmarch", Other = "The Lost Ones", OwnSign = "shield8", OtherSign = "shield3";

    public override string Name => "Popups";
    public override int Order => 40;
    public override bool IsThere => !IsInBattle;

    private static List<Reward> Gifts => [Reward.ForResource(ResourceType.dust, 10), Reward.ForResource(ResourceType.gold, 11), Reward.ForResource(ResourceType.gems, 12)];

    private static List<Reward> ForMachines =>
    [
        Reward.ForResource(ResourceType.machinesOfWarAmmo, 100), Reward.ForResource(ResourceCategory.machinesOfWarToken, "Chaos", 10),
        Reward.ForResource(ResourceCategory.machinesOfWarToken, "Dominion", 20), Reward.ForResource(ResourceCategory.machinesOfWarToken, "Tharix", 30),
    ];

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugHeading("Battles and guilds"),
        Look("War won", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: true, win: true, currency: 2350), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("War lost", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: true, win: false, currency: 0), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("War won without you", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: false, win: true, currency: 2350), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("End of wars", menus => ShowSeason(menus, participated: true)), Look("End of wars without you", menus => ShowSeason(menus, participated: false)),
        Look("Fighters of the guild", menus => menus.guildBossContributions.Get()!.Show(
        [
            Fighter("Orbo", 154_265_874, 2511, 5), Fighter("CPU", 6_328_041, 481, 25), Fighter("A very long name indeed", 5793, 597_425, 156), Fighter("Drumval", 78_452, 925, 2), Fighter("Brackmoor", 752, 925, 0),
        ], "vharrBossVanthrask")),
        Look("Level of the guild", menus => menus.viewCommandExecutor.ShowGuildLevelInspectPopup()),
        Look("End of the arena's season", menus => menus.pvpSeasonEndPopup.Get()!.Show(
            menus.pvpSeasonEndPopup.Hide, hasRewards: true, "Bronze", chestTier: 1, "Chests/QuestsBronze", finalRating: 12, finalPosition: 2, menus.Player.pvpProgression.GetLeagueVisualId(3), leagueDiff: 1,
            amountOfMissedSeasons: 0, trophiesGained: 5)),
        new DebugHeading("Rewards and reminders"),
        Look("Rewards", menus => menus.viewCommandExecutor.ShowGenericRewardSequence([.. Gifts.Select(gift => new LootReward { Reward = gift })])),
        Look("Rewards for machines", menus => menus.viewCommandExecutor.ShowGenericRewardSequence(
            [.. ForMachines.Select(reward => new LootReward { Reward = reward })])),
        Look("Welcome back", menus => menus.welcomeBackIntroPopup.Get()!.Show(new(Gifts, menus.welcomeBackIntroPopup.Hide))),
        Look("Parting gifts", menus => menus.welcomeBackOutroPopup.Get()!.Show(new(Gifts, menus.welcomeBackOutroPopup.Hide, menus.welcomeBackOutroPopup.Hide, menus.welcomeBackOutroPopup.Hide))),
        Look("Timed reminder", menus =>
        {
            var (id, reminder) = Globals.Get()!.gameConfigData!.gameConfigDto!.timedReminders.First();
            TimedReminderModel model = new(id, reminder);
            menus.timedReminderPopup.Get()!.Show(model, ((ViewsConfig)menus.Player.ViewsConfig).GetViewCommandsConfigs(model.GetViewCommandsConfigIds()));
        }),
        Look("Campaign unlocked", menus => menus.campaignUnlockedPopup.Get()!.Show(menus.Player.campaignProgressions.GetFunnelCampaign(), null, null)),
        Look("Elder's shop unlocked", menus => menus.elderShopUnlockedPopup.Get()!.Show(null)),
        Look("Hero begins anew", menus => menus.viewCommandExecutor.ShowUnitResetSummaryPopup(CreateReset(menus), isPreview: true, static () => { })),
        Look("End of the tutorial", menus => menus.endOfTutorialPopup.Get()!.Show(menus.endOfTutorialPopup.Hide)),
        Look("A short banner", menus => menus.notificationView.ShowNotification("This is a short message", MessageNotificationElement.MessageNotificationIconType.Default)),
        Look("A long banner", menus => menus.notificationView.ShowNotification(
            "This is a very long multi-line message that could not fit into the whole container", MessageNotificationElement.MessageNotificationIconType.Guild)),
        new DebugHeading("Account and device"),
        Look("Report a battle", menus => menus.reportBattleIssue.Get()!.Show()),
        Look("How the game is", menus => menus.debugSettingsInfoMenu.Get()!.Show()),
        Look("The account is being deleted", menus => menus.deleteUser.Get()!.ShowForPendingServerConfirmation()),
        Look("The account is deleted", menus => menus.deleteUser.Get()!.ShowForReceivedServerConfirmation()),
        new DebugButton("Close that", () => Menus.deleteUser.Hide()) { Note = "Players have no way back from a deleted account." },
        Look("Check the videos", menus =>
        {
            Local.Ads.Validate();
            menus.messagePopup.Get()!.Show("Ad validation printed in native console");
        }),
        Look("Show a video", menus =>
        {
            if (Local.Ads.IsVideoAvailable()) Local.Ads.ShowVideo(null, null);
            else menus.messagePopup.Get()!.Show("Rewarded Video not available");
        }),
        Look("Rate the game", menus => menus.viewCommandExecutor.CheatShowRateUsPopup()), Look("Terms of service", menus => menus.termsOfService.Get()!.Show()),
        Look("Before the system asks", menus => menus.preConsent.Get()!.Show(menus.preConsent.Hide)),
        Look("Invite friends", menus => menus.playerReferralInterstitialPopup.Get()!.Show()),
        Look("There is a newer version", menus => menus.messagePopup.Get()!.Show(HudTexts.Get("UI/UpdateClientPopup_Recommended_DescriptionText"))),
        Look("Download", menus => DownloadView.Show(menus, new DownloadPage.Downloads(1), ["ability", "armour", "cover"], () => { })),
        Look("Maintenance", _ => Loader.LoadMaintenance()),
        new DebugButton("This version is too old", () => Loader.LoadForceClientUpdate(ForceUpdateReason.Global, null)) { IsDangerous = true, Note = "Only a restart leads back from there." },
        new DebugButton("Another device has a newer one", () => Loader.LoadForceClientUpdate(ForceUpdateReason.OtherDevice, "1.11")) { IsDangerous = true, Note = "Only a restart leads back from there." },
    ];

    /// <summary>It is seen by itself.</summary>
    private DebugButton Look(string name, Action<MenuSystems> open) => new(name, () =>
    {
        Menus.debugSettingsMenu.Hide();
        open(Menus);
    });

    private static void ShowSeason(MenuSystems menus, bool participated) => menus.guildWarsEndOfSeasonRewardPopup.Get()!.Show(
        new() { participated = participated, guildName = Own, guildIcon = OwnSign, rank = 236, rewardId = "chestOrders" }, new(3, 2, 12, 45), menus.guildWarsEndOfSeasonRewardPopup.Hide);

    private static GuildWarEndOfWarRewardDto CreateWar(bool participated, bool win, int currency) => new()
    {
        participated = participated, win = win, guildWarCurrency = currency, rewardId = "chestOrders", currentSeasonEndRewardId = "chestOrders", score = 12_581, opponentScore = 8972, finalScore = 19_823,
        scoreFactorPercent = 250, rank = 12, previousRank = 18, yourGuildName = Own, yourGuildIcon = OwnSign, opponentGuildName = Other, opponentGuildIcon = OtherSign, phase = 2, numWarsInSeason = 6,
        scoreBreakdown = new() { defeatingUnits = 2000, eliminatingWarZones = 120_000, eliminatingLineup = 5000, eliminatingFirstLineup = 100 },
    };

    private static GuildBossPlayerContributionSummary Fighter(string name, int boss, int crystals, int battles) =>
        new() { Player = new() { userId = name, displayName = name, avatar = AvatarData.CreateDefault() }, BossDamage = boss, CrystalDamage = crystals, AmountOfBattles = battles };

    private static DelayedRewards CreateReset(MenuSystems menus)
    {
        var hero = menus.Player.UnitProgression.GetUnlockedUnits()[0].Id;
        return new()
        {
            source = DelayedRewardsSource.ResetUnit, context = new DelayedRewardsInboxItemUnitResetContext { unitId = hero, rarity = UnitRarity.Rare, baseProgressionIndex = 5, unequippedItems = [] },
            rewards = [Reward.ForResource(ResourceType.gold, 5000), .. Gifts],
        };
    }
}
