using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows popups and screens that players rarely meet. All their content is made up, and their buttons change nothing.</summary>
public sealed class DebugUIPopups : DebugPanel
{
    private const string NoReminder = "anniversary2023";
    private const float SecondsToAnswer = 2;
    private const string Own = "GorvaToes", Other = "TheLostOnes", OwnSign = "emblem_8", OtherSign = "emblem_7";

    public override string Name => "Popups";
    public override int Order => 40;
    public override bool IsThere => !IsInBattle;

    private static List<Reward> Gifts => [Reward.ForResource(ResourceType.dust, 10), Reward.ForResource(ResourceType.gold, 11), Reward.ForResource(ResourceType.gems, 12)];

    /// <summary>The tokens, the rarest first.</summary>
    private static readonly ResourceCategory[] _tokens =
        [ResourceCategory.abilityTokenLegendary, ResourceCategory.abilityTokenEpic, ResourceCategory.abilityTokenRare, ResourceCategory.abilityTokenUncommon, ResourceCategory.abilityTokenCommon];

    /// <inheritdoc cref="_tokens"/>
    private static readonly ResourceCategory[] _orbs =
        [ResourceCategory.heroAscensionOrbLegendary, ResourceCategory.heroAscensionOrbEpic, ResourceCategory.heroAscensionOrbRare, ResourceCategory.heroAscensionOrbUncommon];

    private static List<Reward> ForMachines =>
    [
        Reward.ForResource(ResourceType.machinesOfWarAmmo, 100), Reward.ForResource(ResourceCategory.machinesOfWarToken, "Chaos", 10),
        Reward.ForResource(ResourceCategory.machinesOfWarToken, "Dominion", 20), Reward.ForResource(ResourceCategory.machinesOfWarToken, "Tharix", 30),
    ];

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugHeading("Battles and guilds"),
        Look("GuWa EoW Win", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: true, win: true, currency: 2350), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("GuWa EoW Lost", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: true, win: false, currency: 0), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("GuWa EoW Not Part.", menus => menus.guildWarsEndOfWarRewardPopup.Get()!.Show(CreateWar(participated: false, win: true, currency: 2350), menus.guildWarsEndOfWarRewardPopup.Hide)),
        Look("GuWa EoS", menus => ShowSeason(menus, participated: true)), Look("GuWa EoS Not Part.", menus => ShowSeason(menus, participated: false)),
        Look("Guild Boss Contribution Popup", menus =>
        {
            var popup = menus.guildBossContributions.Get()!;
            popup.Run(ShowContributions(menus, popup, popup.ShowLoading()));
        }),
        Look("Guild Level Inspect Popup", menus => menus.viewCommandExecutor.ShowGuildLevelInspectPopup()),
        Look("Pvp End of Season Popup", menus => menus.pvpSeasonEndPopup.Get()!.Show(
            menus.pvpSeasonEndPopup.Hide, hasRewards: true, "Bronze", chestTier: 1, "Chests/QuestsBronze", finalRating: 12, finalPosition: 2, menus.Player.pvpProgression.GetLeagueVisualId(3), leagueDiff: 1,
            amountOfMissedSeasons: 0, trophiesGained: 5)),
        new DebugHeading("Rewards and reminders"),
        Look("Rewards", menus => menus.viewCommandExecutor.ShowGenericRewardSequence([.. Gifts.Select(gift => new LootReward { Reward = gift })])),
        Look("MoW Rewards", menus => menus.viewCommandExecutor.ShowGenericRewardSequence(
            [.. ForMachines.Select(reward => new LootReward { Reward = reward })])),
        Look("WelcomeBack Intro popup", menus => menus.welcomeBackIntroPopup.Get()!.Show(new(Gifts, menus.welcomeBackIntroPopup.Hide))),
        Look("WelcomeBack Outro popup", menus => menus.welcomeBackOutroPopup.Get()!.Show(new(Gifts, menus.welcomeBackOutroPopup.Hide, menus.welcomeBackOutroPopup.Hide, menus.welcomeBackOutroPopup.Hide))),
        LookInGame("TimedReminder Popup", (menus, game) =>
        {
            var (id, reminder) = game.gameConfigData.gameConfigDto!.timedReminders is { Count: > 0 } known ? known.First() : new(NoReminder, new() { viewCommandsConfigIds = [$"vc_popup_{NoReminder}"] });
            TimedReminderModel model = new(id, reminder);
            menus.timedReminderPopup.Get()!.Show(model, ((ViewsConfig)menus.Player.ViewsConfig).GetViewCommandsConfigs(model.GetViewCommandsConfigIds()));
        }),
        Look("Campaign Unlocked", menus => menus.campaignUnlockedPopup.Get()!.Show(menus.Player.campaignProgressions.GetFunnelCampaign(), null)),
        Look("Elder Shop Unlock", menus => menus.elderShopUnlockedPopup.Get()!.Show(null)),
        Look("Unit Reset Summary", menus =>
        {
            var (popup, reset) = (menus.unitResetSummary.Get()!, CreateReset(menus));
            popup.Show(new(reset, (DelayedRewardsInboxItemUnitResetContext)reset.context!, BaseStarLevel: 6, popup.AnimateHide));
        }),
        Look("End of the tutorial", menus => menus.endOfTutorialPopup.Get()!.Show(menus.endOfTutorialPopup.Hide)),
        new DebugHeading("Account and device"),
        Look("Report a battle", menus => menus.reportBattleIssue.Get()!.Show()),
        Look("Cheat Info for Live", menus => menus.debugSettingsInfoMenu.Get()!.Show()),
        Look("RTBF #1 - Pending", menus => menus.deleteUser.Get()!.ShowForPendingServerConfirmation()),
        Look("RTBF #2 - Received", menus => menus.deleteUser.Get()!.ShowForReceivedServerConfirmation()),
        new DebugButton("Close RTBF", () => Menus.deleteUser.Hide()) { Note = "Players have no way back from a deleted account." },
        Look("Ad: Validate", menus =>
        {
            Local.Ads.Validate();
            menus.messagePopup.Get()!.Show("Ad validation printed in native console");
        }),
        Look("Ad: Show Video", menus =>
        {
            if (Local.Ads.IsVideoAvailable()) Local.Ads.ShowVideo(null, null);
            else menus.messagePopup.Get()!.Show("Rewarded Video not available");
        }),
        Look("Rate Us", menus => menus.viewCommandExecutor.CheatShowRateUsPopup()), Look("Cross Promotion", menus => menus.viewCommandExecutor.CheatShowCrossPromotionPopup()),
        Look("Terms of Service", menus => menus.termsOfService.Get()!.Show()),
        Look("Tracking Consent Popup", menus => menus.preConsent.Get()!.Show()),
        Look("Player referral interstitial", menus => menus.playerReferralInterstitialPopup.Get()!.Show()),
        Look("Recommended Update", menus =>
        {
            var popup = menus.updateClientPopup.Get()!;
            popup.SubscribeOneShotToFinishedHiding(_ => QMLogger.LogDebug("The hint at a newer version has been closed"));
            popup.Show();
        }),
        Look("Download Screen", menus => DownloadView.Show(menus, new SimulatedDownload(menus), Globals.Get()?.gameConfigData?.gameConfigDto?.tips ?? ["ability", "armour", "cover"], () => { })),
        LookInGame("Loading Screen", (_, _) => Loader.LoadMeta(isPostDownload: true)), Look("Maintenance Screen", _ => Loader.LoadMaintenance()),
        new DebugButton("Force Update Global", () => Loader.LoadForceClientUpdate(ForceUpdateReason.Global, null)) { IsDangerous = true, NeedsSecondTap = true, Note = "Only a restart leads back from there." },
        new DebugButton("Force Update Other Device", () => Loader.LoadForceClientUpdate(ForceUpdateReason.OtherDevice, "1.11")) { IsDangerous = true, NeedsSecondTap = true, Note = "Only a restart leads back from there." },
    ];

    /// <summary>Returns a button that closes this menu and opens a popup.</summary>
    private DebugButton Look(string name, Action<MenuSystems> open) => new(name, () =>
    {
        Menus.debugSettingsMenu.Hide();
        open(Menus);
    });

    /// <summary>Returns a button that closes this menu and opens a popup that needs the running game, which the gallery does not have.</summary>
    private DebugButton LookInGame(string name, Action<MenuSystems, Globals> open) => Look(name, menus =>
    {
        if (Globals.Get() is { } game) open(menus, game);
        else menus.messagePopup.Get()!.Show("This is seen in the running game.");
    });

    /// <summary>Shows the contributions after a delay, as if a server had to answer.</summary>
    private static IEnumerator ShowContributions(MenuSystems menus, GuildBossContributionPopup popup, int request)
    {
        yield return new WaitSeconds(SecondsToAnswer);
        if (!popup.IsWaitingFor(request)) yield break;
        var (avatars, frames) = (menus.Player.playerProgression.GetAllAvatars(), KalnVisuals.GetAllFrameIds());
        (string Name, int Boss, int Crystals, int Battles)[] fighters =
            [("Orbo", 154_265_874, 2511, 5), ("CPU", 6_328_041, 481, 25), ("MarketingBudget", 5793, 597_425, 156), ("Drumval", 78_452, 925, 2), ("Brackmoor", 752, 925, 0)];
        popup.Show([.. fighters.Select((it, i) => new GuildBossPlayerContributionSummary
        {
            Player = new() { userId = it.Name, displayName = it.Name, avatar = new(avatars[i % avatars.Count].avatarId, frames[i % frames.Count]) },
            BossDamage = it.Boss, CrystalDamage = it.Crystals, AmountOfBattles = it.Battles,
        })], "vharrBossVanthrask");
    }

    /// <summary>A download without any data, which makes a little progress in each frame.</summary>
    private sealed class SimulatedDownload(MenuSystems menus) : IPendingDownloads
    {
        private const ulong Parts = 300;

        public ulong TotalSize => Parts << 20;
        public bool IsOnCarrierNetwork => false;
        public bool NeedsRestart => false;

        public void DownloadAllPendingAssetBundlesInForeground(Action<ulong, ulong> onProgress, Action<bool> onDone)
        {
            menus.download.Get()!.Run(Steps());

            IEnumerator Steps()
            {
                for (var left = Parts; left > 0; left--)
                {
                    onProgress(left << 20, TotalSize);
                    yield return null;
                }
                onDone(true);
            }
        }
    }

    private static void ShowSeason(MenuSystems menus, bool participated) => menus.guildWarsEndOfSeasonRewardPopup.Get()!.Show(
        new() { participated = participated, guildName = Own, guildIcon = OwnSign, rank = 236, rewardId = "chestRankMiddle" }, new(3, 2, 12, 45), menus.guildWarsEndOfSeasonRewardPopup.Hide);

    private static GuildWarEndOfWarRewardDto CreateWar(bool participated, bool win, int currency) => new()
    {
        participated = participated, win = win, guildWarCurrency = currency, rewardId = win ? "chestRankMiddle" : "chestRankLast", currentSeasonEndRewardId = "chestRankTop", score = 12_581, opponentScore = 8972, finalScore = 19_823,
        scoreFactorPercent = 250, rank = 12, previousRank = 18, yourGuildName = Own, yourGuildIcon = OwnSign, opponentGuildName = Other, opponentGuildIcon = OtherSign, phase = 2, numWarsInSeason = 6,
        scoreBreakdown = new() { defeatingUnits = 2000, eliminatingWarZones = 120_000, eliminatingLineup = 5000, eliminatingFirstLineup = 100, winnerTotalCollectionPowerBonus = 2525 },
    };

    private static DelayedRewards CreateReset(MenuSystems menus)
    {
        const string People = "Dominion", Hero = "sarmaEliminatorSgt";
        var units = menus.Player.UnitProgression;
        return new()
        {
            source = DelayedRewardsSource.ResetUnit,
            context = new DelayedRewardsInboxItemUnitResetContext
            {
                unitId = Hero, eventUnit = true, rarity = UnitRarity.Rare, baseProgressionIndex = 5,
                unequippedItems = [.. units.GetFirstEquippableItemForEachSlotForUnitFromConfig(Hero, UnitRarity.Rare, ItemLevelOption.One).Select((it, i) => new ItemInventoryStateDto { itemId = it.ConfigId, level = i + 1, amount = 1 })],
            },
            rewards =
            [
                Reward.ForResource(ResourceType.gold, 5000), Reward.ForResource(ResourceCategory.Shards, Hero, 62),
                .. _tokens.Select((it, i) => Reward.ForResource(it, People, 2 * i + 2)), .. _orbs.Select((it, i) => Reward.ForResource(it, People, i + 1)),
                .. Enum.GetValues<UnitRarity>().Select(it => Reward.ForXpBook($"xpBook{it}", 50 - 10 * (int)it)),
                .. units.GetUpgradesForUnit(Hero).Select((it, i) => Reward.ForUpgrade(it.UpgradeId, i + 2)),
            ],
        };
    }
}
