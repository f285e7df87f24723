/*
 * Opens a menu page in a given state, hinders one thing, taps one button and compares the outcome
 * with a short answer text. The rows of _rows hold page, state, change, button and answer, and
 * helpers such as Guild, Wish or EventBattle build those that differ in little. The test begins
 * the page, runs the change, refreshes the menus and lets the world run before Tap presses the
 * button. Change replaces a single answer of a progression interface, while Spend and End alter
 * the player's tokens and the time of an event. Tap puts the answer together from the button's
 * style, the flyouts seen and the popups that have newly opened.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What a player cannot do now looks so, and a tap says why. A page is opened as players see it, and only the one thing that stands in the way is changed.</summary>
public sealed class RefusalTests : IDisposable
{
    /// <summary>
    /// Taps.Buttons looks the buttons up by these names. If one no longer fits its button, Tap
    /// finds nothing and the rows that use it get "none" instead of their answer.
    /// </summary>
    private const string Battle = "UI/BattlePreviewPopup_Battle", Raid = "UI/BattlePreviewPopup_Raid", Quick = "CampaignEvents/Ce_BPP_LightningRaid", Join = "UI/GuildsScreen_DetailsPopup_JoinButton_Title",
        Ask = "UI/Upgrade_Ask", Bomb = "UI/GuildBoss_Bomb", Attack = "UI/GuildBoss_Attack", Attacked = "UI/GuildWars_WarView_GoToAttack_Button", Refill = "UI/OutOfStaminaPopup_Refill", Forge = "UI/Item_Forge";

    /// <summary>
    /// xUnit makes a new instance of the class for each row, so each one runs in a World of its
    /// own, which Dispose ends.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <param name="Tapped">The button's name.</param>
    /// <param name="Answer">"off" for a grey button, and after it what a tap brings: the words that rise from it, or a popup.</param>
    private sealed record Row(MenuPage Page, string State, Action<MenuPage, MenuSystems>? Change, string Tapped, string Answer);

    /// <summary>
    /// Rows are functions, so that page and made-up answers come into being inside the running
    /// test. Some rows change nothing and show what the button does when it is free, such as
    /// "legend" beside "legend without tokens". Names must differ: the indexer replaces an earlier
    /// row of the same name without an error, and that row would no longer run.
    /// </summary>
    private static readonly Dictionary<string, Func<Row>> _rows = new()
    {
        ["guild that is full"] = () => Guild("mossandiron", "off UI/GuildsScreen_DetailsPopup_JoinButton_IsFull_Message"),
        ["guild for the experienced"] = () => Guild("oakhold", "off UI/GuildsScreen_DetailsPopup_JoinButton_NotMeetMinLevelCriteria_Message", change: page => Change<IPlayerProgression>(page, nameof(IPlayerProgression.GetPowerLevel), new Level(1))),
        ["guild that was left too recently"] = () => Guild("saltandash", "none", change: page => Change<IGuildProgression>(page, nameof(IGuildProgression.GetJoinCooldown), TimeSpan.FromHours(1))),
        ["guild before the first battles"] = () => Guild("saltandash", "off UI/Campaign2_UnlockAfterLevel15_Flyout", change: page =>
            page.MadeUp.Answer<IFeatureUnlocker>((asked, _) => asked is nameof(IFeatureUnlocker.HasUnlockedGuilds) or nameof(IFeatureUnlocker.CanDownloadDLC) ? false : null)),
        ["guild that lets everybody in"] = () => Guild("saltandash", ""),
        ["guild that was asked"] = () => Guild("brokencompass", "GenericMessagePopup", GuildJoinRequestResult.PendingRequest),
        ["guild that has refused"] = () => Guild("brokencompass", "off UI/GuildRequest_JoinButton_RequestRejected_Flyout", GuildJoinRequestResult.CooldownAfterRejection),
        ["too many guilds were asked"] = () => Guild("brokencompass", "off UI/GuildRequest_JoinButton_RequestRejected_TooManyRequests", GuildJoinRequestResult.MaxPendingRequestsReached),
        ["guild that can be asked"] = () => Guild("brokencompass", "", GuildJoinRequestResult.CanRequestJoin),
        ["another guild"] = () => Guild("saltandash", "off UI/GuildsScreen_DetailsPopup_JoinButton_YouAreInAGuildMessage", state: GuildsPage.Chat, change: page => Change<IGuildProgression>(page, nameof(IGuildProgression.GetJoinCooldown), Answers.None)),

        ["wish for an upgrade"] = () => Wish(CanAskGuildForUpgrade.Yes, "", true),
        ["wish that nobody hears"] = () => Wish(CanAskGuildForUpgrade.Yes, "UI/ApplyUnitUpgradePopup_AskGuildButton_BeOnline"),
        ["wish too early"] = () => Wish(CanAskGuildForUpgrade.CooldownNotOver, "off UI/ApplyUnitUpgradePopup_AskGuildButton_Cooldown"),
        ["wish too rare"] = () => Wish(CanAskGuildForUpgrade.UpgradeTooRare, "off UI/ApplyUnitUpgradePopup_AskGuildButton_TooRare"),
        ["wish offline"] = () => Wish(CanAskGuildForUpgrade.NotOnline, "off UI/ApplyUnitUpgradePopup_AskGuildButton_BeOnline"),
        ["wish without guild"] = () => Wish(CanAskGuildForUpgrade.NotInGuild, "off UI/ApplyUnitUpgradePopup_AskGuildButton_JoinGuild"),
        ["wish before guilds"] = () => Wish(CanAskGuildForUpgrade.GuildsNotUnlocked, "off UI/ApplyUnitUpgradePopup_AskGuildButton_UnlockGuilds"),
        ["wish of a beginner"] = () => Wish(CanAskGuildForUpgrade.NotReachedXpLevel, "off UI/ApplyUnitUpgradePopup_AskGuildButton_NotReachedXpLevel"),

        ["event battle"] = () => EventBattle(1, "", null, Battle, "A battle would begin"),
        ["event battle of another campaign"] = () => EventBattle(1, nameof(ICampaignEventProgression.HasSelectedCampaign), false, Battle, "off CampaignEvents/Ce_Screen_CampaignNotStarted_Flyout"),
        ["event raid of another campaign"] = () => EventBattle(1, nameof(ICampaignEventProgression.HasSelectedCampaign), false, Raid, "off CampaignEvents/Ce_Screen_CampaignNotStarted_Flyout"),
        ["event battle that is not reached"] = () => EventBattle(5, "", null, Battle, "off CampaignEvents/Ce_Locked_ChallengeBattle_Flyout"),
        ["event raid that is not reached"] = () => EventBattle(5, "", null, Raid, "off CampaignEvents/Ce_Locked_ChallengeBattle_Flyout"),
        ["event battle after the end"] = () => EventBattle(1, nameof(ICampaignEventProgression.IsLiveEventActive), false, Battle, "none"),
        ["event battle on its last day"] = () => EventBattle(1, nameof(ICampaignEventProgression.GetCampaignTokenProgression), LastAttempts, Battle, "off CampaignEvents/Ce_NoAttempts_LastDay"),
        ["event raid on its last day"] = () => EventBattle(0, nameof(ICampaignEventProgression.GetCampaignTokenProgression), LastAttempts, Raid, "off CampaignEvents/Ce_NoAttempts_LastDay"),
        ["event battle without energy"] = () => EventBattle(1, nameof(ICampaignEventProgression.HasStaminaToPlayBattle), false, Battle, "OutOfStaminaPopup"),
        ["event raid without energy"] = () => EventBattle(0, nameof(ICampaignEventProgression.HasStaminaToPlayBattle), false, Raid, "OutOfStaminaPopup"),
        ["event raid without stars"] = () => EventBattle(0, nameof(ICampaignEventProgression.IsRaidingUnlocked), false, Raid, "off UI/MoW_Event_BPP_Flyout_NotEnoughStars"),
        ["event raid without tickets"] = () => EventBattle(0, nameof(ICampaignEventProgression.HasTicketsToRaidBattle), false, Raid, "off UI/MoW_Event_BPP_Flyout_NotEnoughRaidTickets"),
        ["event raid"] = () => EventBattle(0, "", null, Raid, "RaidRewardsScreen"),
        ["another event raid after the end"] = () => new(new CampaignEventPage(), CampaignEventPage.Battle, (page, menus) =>
        {
            // The first raid is made while the event is still there, because the button to be
            // tapped, the one for raiding again, stands on the screen that this raid opens.
            menus.viewCommandExecutor.RaidCampaignEventLocation(menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 0), null)!, () => { }, false, null, null);
            // Only now does the event vanish, so it is the second raid that is refused.
            Change<ICampaignEventProgression>(page, nameof(ICampaignEventProgression.IsLiveEventVisible), false);
        }, "UI/RaidRewardsScreen_Again", "GenericMessagePopup"),
        ["event quick raid"] = () => EventBattle(0, "", null, Quick, "RaidRewardsScreen"),
        ["event quick raid of a slow victory"] = () => EventBattle(1, nameof(ICampaignEventProgression.IsRaidingUnlocked), true, Quick, "off CampaignEvents/Ce_Locked_NoLightningVictory_Flyout"),

        ["machine's battle"] = () => Machines(MachinesOfWarPage.Battle, "", null, Battle, "A battle would begin"),
        ["machine's battle that is not reached"] = () => Machines(MachinesOfWarPage.Locked, "", null, Battle, "off UI/MoW_Event_BPP_Flyout_NotReached"),
        ["machine's raid that is not reached"] = () => Machines(MachinesOfWarPage.Locked, "", null, Raid, "off UI/MoW_Event_BPP_Flyout_NotReached"),
        ["machine's battle without a run"] = () => Machines(MachinesOfWarPage.Battle, nameof(IMachinesOfWarEventProgression.IsRunStarted), false, Battle, "off UI/MoW_Event_BPP_Flyout_NoActiveRun"),
        ["machine's raid"] = () => Machines(MachinesOfWarPage.Raid, "", null, Raid, "UI/RaidRewardsScreen_TitleText"),
        ["machine's raid without tickets"] = () => Machines(MachinesOfWarPage.Raid, nameof(IMachinesOfWarEventProgression.HasEnoughTicketsToRaidLocation), false, Raid, "off UI/MoW_Event_BPP_Flyout_NotEnoughRaidTickets"),

        ["hero's road"] = () => new(new HeroEventsPage(), HeroEventsPage.RoadBattle, null, Battle, "A battle would begin"),
        ["hero's road without tokens"] = () => new(new HeroEventsPage(), HeroEventsPage.RoadBattle, (_, menus) => Spend(menus.Player.LinearHeroEventProgression.GetBattleTokenProgression()), Battle, "off UI/LinearHeroEvent_OutOfBattleTokens_Flyout"),
        ["hero's road after the end"] = () => new(new HeroEventsPage(), HeroEventsPage.RoadBattle, (_, menus) => End(menus, menus.Player.LinearHeroEventProgression.GetCurrentLiveEventId()), Battle, "off UI/SyncPvp_BES_EventOver"),
        ["legend"] = () => new(new HeroEventsPage(), HeroEventsPage.LaneBattle, null, Battle, "A battle would begin"),
        ["legend after the end"] = () => new(new HeroEventsPage(), HeroEventsPage.LaneBattle, (_, menus) => End(menus, menus.Player.LegendaryEventProgression.GetCurrentLiveEventId()), Battle, "off UI/SyncPvp_BES_EventOver"),
        ["legend without tokens"] = () => new(new HeroEventsPage(), HeroEventsPage.LaneBattle, (_, menus) => Spend(menus.Player.LegendaryEventProgression.GetStaminaProgression()!), Battle, "off UI/WavesGameMode_BattlePreviewPopup_OutOfBattleTokens_Flyout"),
        ["legend without tokens on its last day"] = () => new(new HeroEventsPage(), HeroEventsPage.LaneBattle, (_, menus) => SpendLast(menus, menus.Player.LegendaryEventProgression.GetStaminaProgression()!, menus.Player.LegendaryEventProgression.GetCurrentLiveEventId()), Battle, "off UI/BattleTokens_NoMore"),
        ["legend without heroes"] = () => new(new HeroEventsPage(), HeroEventsPage.LaneBattle, (page, menus) =>
        {
            // One handler answers two questions, because 99 required and 90 missing heroes belong
            // together. The other questions get null, which leaves them without a made-up answer.
            page.MadeUp.Answer<ILegendaryEventProgression>((asked, _) => asked switch { nameof(ILegendaryEventProgression.GetRequiredUnitAmountToPlay) => 99, nameof(ILegendaryEventProgression.GetMissingUnitAmountToPlayLane) => 90, _ => null });
            // The preview is shown once the answers are in place, so that it is built from them.
            // It takes the first encounter of lane 1, so that lane must have one.
            menus.viewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0]);
        }, Battle, "off GenericMessagePopup"),
        ["survival"] = () => new(new SurvivalPage(), SurvivalPage.Before, null, Battle, "A battle would begin"),
        ["survival after the end"] = () => new(new SurvivalPage(), SurvivalPage.Before, (_, menus) => End(menus, menus.Player.SeasonalEventProgression.GetLiveEventId()), Battle, "off UI/SyncPvp_BES_EventOver"),
        ["survival without tokens"] = () => new(new SurvivalPage(), SurvivalPage.Before, (_, menus) => Spend(menus.Player.LiveEventsSurvivalModuleProgression.GetStaminaProgression(menus.Player.SeasonalEventProgression.GetLiveEventId()!.Value)!), Battle, "off UI/WavesGameMode_BattlePreviewPopup_OutOfBattleTokens_Flyout"),
        ["survival without tokens on its last day"] = () => new(new SurvivalPage(), SurvivalPage.Before, (_, menus) =>
        {
            // The same id is used to find the tokens and to end the event, so both changes concern
            // one event.
            var id = menus.Player.SeasonalEventProgression.GetLiveEventId();
            SpendLast(menus, menus.Player.LiveEventsSurvivalModuleProgression.GetStaminaProgression(id!.Value)!, id);
        }, Battle, "off UI/BattleTokens_NoMore"),
        ["waves"] = () => new(new TracksPage(), TracksPage.Wave, null, Battle, "A battle would begin"),
        ["waves without tokens"] = () => new(new TracksPage(), TracksPage.Wave, (_, menus) => Spend(menus.Player.WavesProgression.GetBattleTokenProgression()), Battle, "off UI/WavesGameMode_BattlePreviewPopup_OutOfBattleTokens_Flyout"),

        ["waves without heroes"] = () => new(new TracksPage(), TracksPage.Wave, (page, menus) =>
        {
            // Two missing heroes leave the button in its normal style, and the tap opens a
            // message. The beach below, where no hero is allowed at all, expects a grey button
            // with its message.
            Change<IWavesProgression>(page, nameof(IWavesProgression.GetMissingUnitAmountToPlayTier), 2);
            menus.viewCommandExecutor.ShowWavesBattlePreviewPopup(0, 0, 0);
        }, Battle, "GenericMessagePopup"),
        ["beach without heroes"] = () => new(new TracksPage(), TracksPage.Chest, (page, menus) =>
        {
            // An empty list, not a number, says here that nobody may play. It has to be a list of
            // strings, as the method that is answered for returns unit ids.
            Change<ITreasureBeachProgression>(page, nameof(ITreasureBeachProgression.GetUnitIdsOfHeroesAllowedToPlayTier), new List<string>());
            menus.viewCommandExecutor.ShowTreasureBeachBattlePreviewPopup(0, 0, 0);
        }, Battle, "off GenericMessagePopup"),
        ["beach without tokens"] = () => new(new TracksPage(), TracksPage.Chest, (_, menus) => Spend(menus.Player.TreasureBeachProgression.GetBattleTokenProgression()), Battle, "off UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout"),
        ["elite campaign that is locked"] = () => new(new CampaignScreenPage(), CampaignScreenPage.Midway, null, "LinkedCampaign", "off UI/EliteCampaign_Panel_Locked_Description"),
        ["choice of a machine"] = () => new(new MachinesOfWarPage(), MachinesOfWarPage.Choice, null, "UI/MoW_Event_Begin", "MachinesOfWarEvent_StartConfirmationPopup"),
        ["choice of a machine after the end"] = () => new(new MachinesOfWarPage(), MachinesOfWarPage.Choice, (page, _) => Change<IMachinesOfWarEventProgression>(page, nameof(IMachinesOfWarEventProgression.HasLiveEventState), false), "UI/MoW_Event_Begin", "none"),

        ["boss"] = () => new(new GuildBossPage(), GuildBossPage.Boss, null, Attack, "GuildBossBattlePreviewPopup"),
        ["boss without tokens"] = () => new(new GuildBossPage(), GuildBossPage.Boss, (_, menus) => Spend(menus.Player.guildBossProgression.BattleTokens), Attack, "off GuildBossBattlePreviewPopup"),
        ["attack"] = () => new(new GuildBossPage(), GuildBossPage.Briefing, null, Attack, "A battle would begin"),
        ["attack without tokens"] = () => new(new GuildBossPage(), GuildBossPage.Briefing, (_, menus) => Spend(menus.Player.guildBossProgression.BattleTokens), Attack, "off UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout"),
        ["bomb"] = () => new(new GuildBossPage(), GuildBossPage.Boss, null, Bomb, "UI/GuildBoss_Bomb_Fell"),
        ["no bomb"] = () => new(new GuildBossPage(), GuildBossPage.Boss, (_, menus) => Spend(menus.Player.guildBossProgression.BombTokens), Bomb, "off UI/GuildBossBattleBriefingPopup_BombButton_OutOfBombTokens_Flyout"),

        ["energy"] = () => new(new BattleStartPage(), "No energy", null, Refill, ""),
        ["energy without gems"] = () => new(new BattleStartPage(), "No energy", (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 0), Refill, "NotEnoughResourcesPopup"),
        ["no more energy today"] = () => new(new BattleStartPage(), "No energy", (page, _) => Change<IStaminaShopProgression>(page, nameof(IStaminaShopProgression.CanPurchaseCurrentProduct), false), Refill, "UI/OutOfStaminaPopup_Flyout_OutOfTokens"),

        ["portal of an event"] = () => new(new PortalPage(), PortalPage.Event, null, "UI/Portal_One", "ShopConfirmSummoningPortalPopup"),
        ["portal that is closed"] = () => new(new PortalPage(), "Event, locked", null, "UI/Portal_One", "off UI/Campaign2_UnlockAfterLevel15_Flyout"),
        ["portal without tokens"] = () => new(new PortalPage(), PortalPage.Poor, null, "UI/Portal_One", "ShopConfirmSummoningPortalPopup"),
        ["quest before the chest"] = () => new(new QuestsPage(), QuestsPage.Chest, null, "UI/QuestScreen_Claim", "UI/QuestScreen_Flyout_ClaimLevelUpFirst"),
        ["gift without upgrade"] = () => new(new GuildsPage(), GuildsPage.Chat, (_, menus) =>
        {
            // Adding the negative of what is there brings each upgrade to zero, so nothing is left
            // to give.
            foreach (var upgrade in menus.Player.UpgradeProgression.GetUpgrades()) menus.Player.UpgradeProgression.AddUpgradeLocally(upgrade.Id, -upgrade.GetAmount());
        }, "UI/GuildsScreen_Chat_Give", "off UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_NoResource"),
        ["item that misses orbs"] = () => new(new ItemsPage(), ItemsPage.Tokens, null, "UI/Item_Ascend", "off UI/ItemUpgradePopup_Ascension_Needed_Flyout_AscensionResource"),
        ["item that misses gold"] = () => new(new ItemsPage(), ItemsPage.Tokens, (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 0), "UI/Item_Ascend", "off NotEnoughResourcesPopup"),
        ["campaign"] = () => new(new BattleStartPage(), BattleStartPage.Raidable, null, Battle, "A battle would begin"),
        ["campaign without energy"] = () => new(new BattleStartPage(), BattleStartPage.Raidable, (_, menus) => Spend(menus.Player.staminaProgression), Battle, "OutOfStaminaPopup"),
        ["campaign raid without tickets"] = () => new(new BattleStartPage(), BattleStartPage.Raidable, (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 0), Raid, "GenericMessagePopup"),
        ["pass that is not over"] = () => new(new BattlePassesPage(), BattlePassesPage.Starter, null, "UI/BattlePassStarter_Finish", "off UI/BattlePassStarter_Button_Flyout_ClaimAllRewards"),
        ["pass that is over"] = () => new(new BattlePassesPage(), BattlePassesPage.StarterDone, null, "UI/BattlePassStarter_Finish", "BattlePassLastChancePopup"),
        ["upgrade for later"] = () => new(new UpgradesPage(), UpgradesPage.Level, null, "UI/ApplyUnitUpgradePopup_Apply", "off UI/ApplyUnitUpgradePopup_XpLevelRequirementMissing"),
        ["star"] = () => new(new HeroDetailsPage(), HeroDetailsPage.Ready, null, "UI/HeroDetailsScreen_PromoteHeroButton", "KalnEvolveUnitScreen"),
        ["star without gold"] = () => new(new HeroDetailsPage(), HeroDetailsPage.Ready, (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 0), "UI/HeroDetailsScreen_PromoteHeroButton", "none"),
        ["hero who is missing"] = () => new(new HeroDetailsPage(), HeroDetailsPage.Locked, null, "UI/HeroDetailsScreen_PromoteHeroButton", "none"),
        ["forge"] = () => new(new ItemsPage(), ItemsPage.Inventory, null, Forge, "ItemEquipmentPopup"),
        ["forge that is not open yet"] = () => new(new ItemsPage(), ItemsPage.Inventory, (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedForge), false), Forge, "off UI/ItemEquipmentPopup_ForgeButton_Locked_Flyout"),
        ["forge for what is worn, not open yet"] = () => new(new ItemsPage(), ItemsPage.Better, (page, menus) =>
        {
            // The lock is set before the item is tapped, so that the popup opens with the forge
            // already closed.
            Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedForge), false);
            // This stands in for a tap on the first item slot. The hero's details must be open,
            // because Get is taken to return something.
            menus.heroDetails.Get()!.HandleOnItemTapped(ItemSlot.Slot1);
        }, Forge, "off UI/ItemEquipmentPopup_ForgeButton_Locked_Flyout"),
        ["guild without gifts"] = () => new(new GuildsPage(), GuildsPage.Shop, null, "UI/QuestScreen_Claim", "off UI/GuildsRewardsFlyout_ClaimAll"),
        ["guild that has given nothing"] = () => new(new GuildsPage(), GuildsPage.Rewards, null, "UI/Inbox_ClaimAll", "off UI/GuildsRewardsFlyout_ClaimAll"),
        ["favour that cannot be returned"] = () => new(new GuildsPage(), GuildsPage.Rewards, null, "UI/GuildCommunityRewardsPopup_ReturnFavor", "off UI/GuildsRewardsFlyout_nofavor"),
        ["war"] = () => new(new GuildWarsPage(), GuildWarsPage.Preview, null, Attacked, "A battle would begin"),
        ["war without tokens"] = () => War(new NotEnoughTokensCannotStartGuildWarsBattle(), "off UI/GuildWars_Flyout_OutOfAttemps"),
        ["war in its last minutes"] = () => War(new OutOfTimeCannotStartGuildWarsBattle(), "off UI/GuildWars_Flyout_OutOfTime"),
        ["war with tired heroes"] = () => War(new AllUnitsExhaustedCannotStartGuildWarsBattle(), "off UI/GuildWars_Flyout_AllUnitsExhausted"),
        ["war of the others"] = () => War(new NotEnlistedCannotStartGuildWarsBattle(), "off UI/GuildWars_Flyout_NotEnlisted"),
        ["line-up under attack"] = () => War(new ActiveEncounterCannotStartGuildWarsBattle(null), "off UI/GuildWars_AttackFailed_OtherPlayer"),
        ["battlefield"] = () => Battlefield(_ => { }, "LoadingPopup"),
        ["battlefield of a member"] = () => Battlefield(menus => menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Member, "off UI/GuildWars_BattlefieldSelection_ConfirmButton_Flyout_GuildLeaderPermission"),
        ["battlefield of a small guild"] = () => Battlefield(menus => menus.Player.guildProgression.GetCurrentGuildState()!.Members.RemoveAll(it => !it.IsMe), "off UI/GuildWars_BattlefieldSelection_NoWar_Requirements_MinGuildMembers", 3),

        ["inventory"] = () => new(new HeroCollectionPage(), HeroCollectionPage.New, (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedInventory), true), "UI/Home_Inventory", ""),
        ["inventory that is not open yet"] = () => new(new HeroCollectionPage(), HeroCollectionPage.New, (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedInventory), false), "UI/Home_Inventory", "off UI/InventoryButton_Locked_Description"),
        ["book without gold"] = () => Book((menus, _) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 0), "NotEnoughResourcesPopup"),
        ["book that is missing"] = () => Book((menus, _) =>
        {
            // Each book is added with its own amount made negative, which leaves none of any kind.
            // Book runs this before it selects a book.
            foreach (var book in menus.Player.consumablesProgression.GetAllXpBooks()) menus.Player.consumablesProgression.AddXpBookLocally(book.Id, -book.GetAmount());
        }, "off UI/HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing"),
        ["book for somebody who knows all"] = () => Book((menus, _) => menus.Player.UnitProgression.GrantXpLocally(menus.heroDetails.Get()!.GetCurrentUnit().Id, 100_000), "off UI/HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl"),
        ["item without dust"] = () => new(new ItemsPage(), ItemsPage.Forge, (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.dust, 0), "UI/Item_Improve", "NotEnoughResourcesPopup"),
        ["upgrade without gold"] = () => new(new UpgradesPage(), UpgradesPage.Craft, (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 0), "UI/CraftableUpgrades_Button_Apply", "NotEnoughResourcesPopup"),
        ["upgrade without parts"] = () => new(new UpgradesPage(), UpgradesPage.Parts, null, "UI/CraftableUpgrades_Button_Craft", "off UI/CraftableUpgradesPopup_Not_Enough_Ingredients"),
        ["upgrade whose part is still to be made"] = () => new(new UpgradesPage(), UpgradesPage.All, null, "UI/CraftableUpgrades_Button_Craft", "off UI/CraftableUpgradesPopup_Not_Enough_Ingredients"),
        ["face of somebody who has not joined"] = () => new(new ProfilePage(), ProfilePage.Avatars, (_, _) => SceneObject.FindAll<PlayerAvatarWidget>().Last(it => it.ActiveAndEnabled).GetInChildren<Button>()[0].Clicked.Send(), "UI/PlayerProfilePopup_Use", "off UI/PlayerProfilePopup_Choosen_Selection_Locked"),
        ["face of a friend"] = () => new(new ProfilePage(), ProfilePage.Avatars, null, "UI/PlayerProfilePopup_Use", ""),

        ["run without tokens"] = () => new(new MachinesMapPage(), MachinesMapPage.Start, (_, menus) => Spend(menus.Player.MachinesOfWarEventProgression.GetStaminaProgression()!), "NextStep", "off UI/MoW_Event_OutOfTokens_Flyout"),
        ["last run without tokens"] = () => new(new MachinesMapPage(), MachinesMapPage.Start, (_, menus) => SpendLast(menus, menus.Player.MachinesOfWarEventProgression.GetStaminaProgression()!, menus.Player.MachinesOfWarEventProgression.GetCurrentLiveEventId()), "NextStep", "off UI/BattleTokens_NoMore"),
        ["run after the end"] = () => Run(nameof(IMachinesOfWarEventProgression.HasLiveEventState), false, "off UI/SyncPvp_BES_EventOver"),
        ["run beside another one"] = () => Run(nameof(IMachinesOfWarEventProgression.GetCurrentTier), 1, "none"),
        ["machine's battle that was won"] = () => new(new MachinesOfWarPage(), MachinesOfWarPage.Battle, (page, menus) =>
        {
            // The victory is recorded before the preview is shown again, so that the preview meets
            // a battle that is already won.
            MachinesOfWarPage.Win(page.Player, 1);
            menus.viewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(0, 0, menus.MachinesOfWarMap.SaveBeforeBattleData, menus.MachinesOfWarMap);
        }, Battle, "off UI/MoW_Event_BPP_Flyout_AlreadyPlayed"),
        ["machine's battle without heroes"] = () => new(new MachinesOfWarPage(), MachinesOfWarPage.Battle, (page, menus) =>
        {
            // Overloads share one name, so the type of the first argument tells them apart: only
            // the call that passes an int gets the empty list, and the others stay unanswered.
            page.MadeUp.Answer<IMachinesOfWarEventProgression>((asked, given) => asked == nameof(IMachinesOfWarEventProgression.GetAvailableUnits) && given[0] is int ? new List<UnitModelWithHealth>() : null);
            menus.viewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(0, 0, menus.MachinesOfWarMap.SaveBeforeBattleData, menus.MachinesOfWarMap);
        }, Battle, "off UI/MoW_Event_BPP_Flyout_NotEnoughUnits"),

        ["gift without a choice"] = () => new(new MachinesMapPage(), MachinesMapPage.Gift, null, "UI/MoW_Map_Gift_Confirm", "off UI/MoW_Confirm_Locked_Flyout"),

        ["summon"] = () => new(new PortalPage(), PortalPage.Ask, null, ShopConfirmSummoningPortalPopup.ConfirmButton, ""),
        ["summon without tokens"] = () => new(new PortalPage(), PortalPage.Ask, (_, menus) =>
        {
            menus.Player.FeatureUnlocker.ForceDownloadDLC();
            // Tokens and gems are both taken away, so that neither can pay for the summon.
            foreach (var type in (ResourceType[])[ResourceType.summoningToken, ResourceType.gems]) menus.Player.resourceProgression.SetResourceLocally(type, 0);
        }, ShopConfirmSummoningPortalPopup.ConfirmButton, "NotEnoughResourcesPopup"),
        ["shards that nobody buys"] = () => new(new ShopScreenPage(), ShopScreenPage.Selling, (_, menus) => menus.viewCommandExecutor.ShowElderShopSellShardsPopup(menus.Player.UnitProgression.GetUnlockedUnitIds()[1]), "UI/ElderShopSellPopup_SellFor", "UI/ElderShopSellPopup_NoShards"),
        ["live match"] = () => new(new PvpPage(), "Live matches", null, "UI/SyncPvp_Ranked_Button", "A battle would begin"),
        ["live match without tokens"] = () => new(new PvpPage(), "Live matches", (_, menus) => Spend(menus.Player.SyncPvpProgression.GetStaminaProgression()!), "UI/SyncPvp_Ranked_Button", "off UI/SyncPvp_BattleButton_OutOfBattleTokens_Flyout"),
        ["live match without tokens on the last day"] = () => new(new PvpPage(), "Live matches", (_, menus) => SpendLast(menus, menus.Player.SyncPvpProgression.GetStaminaProgression()!, LiveEventFace.LiveMatches.GetLiveEvent(menus.Player)!.liveEventId), "UI/SyncPvp_Ranked_Button", "off UI/BattleTokens_NoMore"),
        ["live match after the end"] = () => new(new PvpPage(), "Live matches, over", null, "UI/SyncPvp_Ranked_Button", "off UI/SyncPvp_EndOfTournament3"),
        ["gift before the chest"] = () => new(new QuestsPage(), QuestsPage.Chest, null, "UI/QuestScreen_DailyLoginBonusToday", "UI/QuestScreen_Flyout_ClaimLevelUpFirst"),
        ["boss that has fallen"] = () => new(new GuildBossPage(), GuildBossPage.Briefing, (_, menus) => menus.Player.guildBossProgression.GetCurrentGuildBossSet()!.encounters![0].enemyHpLeft = 0, Attack, "off UI/GuildBossBattleBriefingPopup_BattleAndBombButton_BossAlreadyDefeated_Flyout"),
        ["boss after the season"] = () => new(new GuildBossPage(), GuildBossPage.Briefing, (page, _) => Change<IGuildBossProgression>(page, nameof(IGuildBossProgression.IsCurrentSeasonRunning), false), Attack, ""),
        ["duel"] = () => new(new PvpPage(), PvpPage.Preview, null, Battle, "A battle would begin"),
        ["duel without tokens"] = () => new(new PvpPage(), PvpPage.Preview, (_, menus) =>
        {
            // The arena is kept because the tokens and the opponents both come from it.
            var arena = menus.Player.pvpProgression;
            // Tokens are spent before the preview is shown, so that it opens with none left.
            Spend(arena.GetBattleTokenProgression());
            // The second of the latest opponents is taken, so there must be at least two.
            menus.viewCommandExecutor.ShowPvpBattlePreviewPopup(new(arena.GetLatestOpponents()![1], 1, 1), [], null!);
        }, Battle, "off UI/PvpBattlePreviewPopup_BattleButton_OutOfBattleTokens_Flyout"),
    };

    /// <summary>
    /// Only the names go to the test runner, and the row is looked up again by its name. A failing
    /// case is therefore listed under words that can be read.
    /// </summary>
    public static TheoryData<string> Names => [.. _rows.Keys];

    /// <summary>
    /// The order matters: the change needs the menus that Begin returns, and often a popup that the
    /// state has opened. Refresh follows it so that buttons already on the screen are styled by the
    /// new answers.
    /// </summary>
    [Theory, MemberData(nameof(Names))]
    public void WhatCannotBeDoneLooksSoAndTellsWhy(string name)
    {
        // Calling the function makes a fresh page, so no answer of another row is carried over in
        // it.
        var row = _rows[name]();
        var menus = row.Page.Begin(row.State);
        row.Change?.Invoke(row.Page, menus);
        // Several rows change only data and don't show anything again, such as those that spend
        // tokens. They rely on this refresh to bring the change to the screen.
        menus.Refresh();
        // The world runs on before the tap, so that popups opened by the change can finish
        // appearing. Tap also counts flyouts without asking when they came, so one raised by the
        // change should be gone by then.
        _world.Wait(1.2f);
        // The whole text is compared, so a second flyout or a further popup fails the row as well,
        // even if the expected one is there.
        Assert.Equal(row.Answer, Tap(row.Tapped));
    }

    /// <summary>
    /// A name that no button carries gives "none", because MaxBy returns null for an empty
    /// sequence. If several buttons carry it, the one on the canvas with the highest sorting order
    /// is tapped. A grey button whose tap raises the flyout UI/BattleTokens_NoMore gives "off
    /// UI/BattleTokens_NoMore", a grey one that stays silent gives "off", and a normal one that
    /// brings neither flyout nor popup gives an empty text.
    /// </summary>
    private string Tap(string name)
    {
        // Below a popup lies the page.
        if (Taps.Buttons(name).MaxBy(it => it.GetInParents<Canvas>(true)!.Root.SortingOrder) is not { } button) return "none";
        // The style is read before the tap, since the tap may change the button or close the
        // screen it stands on.
        var isOff = button.HasStyle("button.off");
        // Popups that are open already, such as the one that holds the button, are remembered so
        // that they don't count as an answer.
        var before = Open();
        // The tap goes to a point on the screen and is routed from there, so it tests what a
        // finger would hit. The setup of some rows sends Clicked directly instead, where only the
        // effect is needed.
        EventRouter.TapAt(_world.Reveal(button));
        // Flyout and popup get a moment to appear, yet the wait is short, so that the flyout is
        // read while it is still active.
        _world.Wait(0.3f);
        // A flyout is told by its term if it has one, and by its written text otherwise; answers
        // like "A battle would begin" are such plain words. The same words raised twice count
        // once.
        var words = SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Term is { Length: > 0 } term ? term : it.Text.Label.Text).Distinct();
        // A popup is told by the name of its type, so renaming the class means changing the
        // answers that name it. One that was open before and is still open isn't told again.
        var popups = Open().Except(before).Select(it => it.GetType().Name);
        // The parts come in a fixed order: "off", then flyouts, then popups, with single spaces
        // between them. Trim removes the space that "off " leaves behind when nothing follows.
        return $"{(isOff ? "off " : "")}{string.Join(' ', words.Concat(popups))}".Trim();

        // Hidden popups still exist as objects, so they are filtered out. One that is hidden
        // before the tap and shown by it therefore counts as new.
        static List<KalnBasePopup> Open() => [.. SceneObject.FindAll<KalnBasePopup>().Where(it => !it.IsHidden())];
    }

    /// <summary>
    /// Spending exactly the current amount leaves zero, whatever the page began with. It works for
    /// every kind of token that has this interface, energy included.
    /// </summary>
    private static void Spend(IAbstractStaminaProgression tokens) => tokens.Spend(tokens.GetCurrentAmount());

    /// <summary>The event ends before the next one comes.</summary>
    private static void SpendLast(MenuSystems menus, IAbstractStaminaProgression tokens, LiveEventId? id)
    {
        // Empty tokens alone lead to the flyout about being out of tokens. It takes the near end
        // of the event as well to get the other one, UI/BattleTokens_NoMore, as the two survival
        // rows without tokens show.
        Spend(tokens);
        // Five minutes are left, so the event still runs when the button is tapped. With zero the
        // row would test an event that is over instead.
        End(menus, id, 5);
    }

    /// <summary>While the player looks at one of its battles.</summary>
    private static void End(MenuSystems menus, LiveEventId? id, int minutes = 0)
    {
        // An id that is null fails here, as does an event that isn't known, so the page's state
        // must have a current event.
        var liveEvent = menus.Player.LiveEventsProgression.GetLiveEvent(id!.Value)!;
        // The start is kept and only the end moves, to the server's present time plus the minutes.
        // Zero minutes end the event now. The end is reckoned by the player's own time source and
        // not by the clock of the machine.
        liveEvent.activeTimeSlot = new(liveEvent.activeTimeSlot.start, menus.Player.TimeSource.GetServerTimeUtcAsDateTime().AddMinutes(minutes));
    }

    /// <summary>
    /// Only the name of the member is compared, so all overloads of that name get the same answer;
    /// where they must differ, a row calls MadeUp.Answer itself. Null means that no answer is given
    /// here, so null can't be passed as the answer: the row "another guild" passes Answers.None for
    /// that. PageStateTests uses this method too.
    /// </summary>
    internal static void Change<T>(MenuPage page, string question, object answer) where T : class => page.MadeUp.Answer<T>((asked, _) => asked == question ? answer : null);

    /// <summary>
    /// The popup of one guild is opened for a player who is searching, unless another state is
    /// given. In the row "another guild" that is the chat of the player's own guild. The button
    /// tapped is the same in all these rows, so a row gives only the guild, the answer and what
    /// stands in the way.
    /// </summary>
    private static Row Guild(string id, string answer, GuildJoinRequestResult? result = null, string state = GuildsPage.Search, Action<MenuPage>? change = null) => new(new GuildsPage(), state, (page, menus) =>
    {
        // Both changes come before the popup is shown, so that it opens with them.
        change?.Invoke(page);
        // Without a result the question keeps the page's own answer, as in the rows for guilds
        // that are full or open to all.
        if (result is { } given) Change<IGuildProgression>(page, nameof(IGuildProgression.CanSendRequestToJoinGuild), given);
        menus.viewCommandExecutor.ShowGuildDetailsPopup(id);
        // What the popup has asked of the services is settled here, before the test refreshes the
        // menus and taps.
        page.Player.Services.Settle();
    }, Join, answer);

    /// <summary>
    /// The result decides how the button looks, and isHeard whether the request gets through. With
    /// Yes and isHeard the tap brings no words; with Yes alone the button looks normal, but its tap
    /// says to be online.
    /// </summary>
    private static Row Wish(CanAskGuildForUpgrade result, string answer, bool isHeard = false) => new(
        new UpgradesPage(), UpgradesPage.Missing, (page, menus) =>
        {
            // One handler serves both questions, because the second is asked only after the tap,
            // long after this setup has run.
            page.MadeUp.Answer<IGuildProgression>((asked, with) =>
            {
                // This is answered in each of these rows, as it is the one thing in which most of
                // them differ.
                if (asked == nameof(IGuildProgression.CanAskGuildForUpgrade)) return result;
                // A request that nobody is to hear gets no made-up answer, like all other
                // questions. Otherwise the third argument is called back at once with null, for no
                // error, so the callback must keep its place among the arguments.
                if (!isHeard || asked != nameof(IGuildProgression.CreateGiftRequest)) return null;
                ((Action<Error?>)with[2]!)(null);
                // The callback has already run when this is returned, so whoever asked gets the
                // outcome before the answer.
                return true;
            });
            // The popup was opened by the state, before these answers were there. It is refreshed
            // so that it asks again.
            menus.applyUpgrade.Get()!.Refresh();
        }, Ask, answer);

    /// <summary>
    /// The reason is an object, and its type decides which words the tap brings:
    /// NotEnlistedCannotStartGuildWarsBattle, for instance, leads to
    /// UI/GuildWars_Flyout_NotEnlisted.
    /// </summary>
    private static Row War(ICanStartGuildWarsBattle reason, string answer) => new(new GuildWarsPage(), GuildWarsPage.Preview, (page, menus) =>
    {
        Change<IGuildWarPhaseProgression>(page, nameof(IGuildWarPhaseProgression.CanStartGuildWarsBattle), reason);
        // The open preview is told that the war has changed, which makes it take up the new
        // reason. The state must have opened it.
        menus.guildWarsBattlePreviewPopup.Get()!.HandleOnGuildWarsStateChanged();
    }, Attacked, answer);

    /// <summary>
    /// First a battlefield is chosen, then its confirm button is tapped by the test. The number
    /// picks the button to choose: most rows take 1, the one about the small guild takes 3.
    /// </summary>
    private static Row Battlefield(Action<MenuSystems> change, string answer, int battlefield = 1) => new(new GuildWarsPage(), GuildWarsPage.Levels, (_, menus) =>
    {
        // Role or members are changed before the choice, so that the choice is already judged by
        // them.
        change(menus);
        // The choice is only preparation, so the click is sent directly. First throws if there is
        // no such battlefield.
        Taps.Buttons($"Battlefield{battlefield}").First().Clicked.Send();
    }, "UI/GuildWars_BattlefieldSelection_Button_Confirm", answer);

    /// <summary>
    /// A book is chosen in the hero's details, and the button for reading one is tapped. The change
    /// also gets the book, for rows that need to alter that one.
    /// </summary>
    private static Row Book(Action<MenuSystems, IXpBookModel> change, string answer) => new(new HeroDetailsPage(), HeroDetailsPage.Books, (_, menus) =>
    {
        // The first of all kinds of books is used, so there must be at least one kind, even if the
        // player owns none of it.
        var book = menus.Player.consumablesProgression.GetAllXpBooks()[0];
        // The change goes first, so that the book is selected with gold, amount and experience as
        // the row wants them.
        change(menus, book);
        menus.heroDetails.Get()!.SelectXpBook(book);
    }, "UI/HeroDetailsScreen_ReadBooks_One", answer);

    /// <summary>
    /// Nothing is shown again here. The start page is open already, and the refresh in the test
    /// lets it meet the new answer.
    /// </summary>
    private static Row Run(string question, object given, string answer) => new(new MachinesMapPage(), MachinesMapPage.Start, (page, _) => Change<IMachinesOfWarEventProgression>(page, question, given), "NextStep", answer);

    /// <summary>All used up.</summary>
    private static ICampaignTokenProgression LastAttempts => Answers.Create<ICampaignTokenProgression>((question, _) => question == nameof(ICampaignTokenProgression.IsLastDay) ? true : null);

    /// <summary>
    /// The number picks a battle of the standard campaign, and the rows rely on how far the page
    /// has come: battle 0 can be raided, 1 can be fought, and 5 is not reached. An empty question
    /// with a null answer leaves things as they are. So a quick raid of battle 1 has to be given
    /// IsRaidingUnlocked first, and only then is it refused for want of a quick victory.
    /// </summary>
    private static Row EventBattle(int battle, string question, object? given, string tapped, string answer) => new(new CampaignEventPage(), CampaignEventPage.Battle, (page, menus) =>
    {
        // The answer is in place before the preview asks. Null is skipped, as Change couldn't tell
        // it from no answer.
        if (given != null) Change<ICampaignEventProgression>(page, question, given);
        // The battle must exist, since null is ruled out here. Both callbacks do nothing, because
        // only the popup's own reaction is tested.
        menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, battle), null)!, _ => { }, () => { });
    }, tapped, answer);

    /// <summary>
    /// Unlike EventBattle, this starts from the preview that the state has opened and shows another
    /// one only if an answer was changed. The state therefore chooses the battle, be it one to
    /// fight, to raid or one that is locked.
    /// </summary>
    private static Row Machines(string state, string question, object? given, string tapped, string answer) => new(new MachinesOfWarPage(), state, (page, menus) =>
    {
        // With nothing to change, the state's own battle stays on the screen. The rows for the
        // locked battle need this, because the call below asks for 0, 0 whatever the state is.
        if (given == null) return;
        Change<IMachinesOfWarEventProgression>(page, question, given);
        // The preview is built again so that it asks with the new answer. It gets the map and its
        // method for saving, as the other rows for the machine's battles do.
        menus.viewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(0, 0, menus.MachinesOfWarMap.SaveBeforeBattleData, menus.MachinesOfWarMap);
    }, tapped, answer);
}
