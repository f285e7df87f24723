/*
 * Checks which terms, buttons and locked fields appear on a page or vanish from it when one fact
 * about the player changes. A table maps a sentence to a factory for a row, and the single theory
 * runs once for each sentence: it opens the row's page in a given state, notes what is visible,
 * applies the change, refreshes and notes it again. The two notes are then compared with what the
 * row expects to come and to go. Helpers below the theory build rows that differ in a few values,
 * or prepare a guild or a war zone for the change.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

/// <summary>What comes to a page, and what leaves it, as soon as one thing about the player is different.</summary>
public sealed class ChangedPageTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case of the theory, so each starts with its
    /// own world and disposes of it at the end. The rows alter roles, time and health and undo
    /// nothing themselves.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <param name="Comes">Terms, and names of buttons in brackets, with "off" before those that are grey, and before fields that take nothing. What begins with "no" is not there then, whether or not it was before.</param>
    private sealed record Row(MenuPage Page, string State, Action<MenuPage, MenuSystems> Change, string Comes, string Goes = "");

    /// <summary>
    /// The values are factories so that a page is built when its test runs, inside that test's
    /// world, and not when the class is first used. The keys double as test names. As entries are
    /// written through the indexer, a second row under an existing key would replace the first
    /// without an error, and its case would be gone unnoticed.
    /// </summary>
    private static readonly Dictionary<string, Func<Row>> _rows = new()
    {
        ["a leader changes the guild"] = () => new(new GuildsPage(), GuildsPage.Members, (_, menus) => ShowOwnGuild(menus, GuildMemberRole.Leader), "[UI/GuildsScreen_Details_Edit]"),
        ["a guild that is suspended has nothing to offer"] = () => new(new GuildsPage(), GuildsPage.Chat, (_, menus) => menus.Player.guildProgression.GetCurrentGuildState()!.IsSuspended = true, "UI/GuildsScreen_Suspended_Title, [UI/GuildsScreen_Suspended_Leave]", "UI/GuildsScreen_Tab_Chat, UI/GuildsScreen_Tab_Quests, UI/GuildsScreen_Tab_Shop, [UI/GameMode_Screen_GuildBoss_Title]"),
        ["who was thrown out is told so"] = () => new(new GuildsPage(), GuildsPage.Search, (page, _) => Change<IGuildProgression>(page, nameof(IGuildProgression.WasKicked), true), "UI/GuildsScreen_GotKickedOutPopup_Title"),
        ["a guild changes its name once"] = () => new(new GuildsPage(), GuildsPage.Edit, (page, menus) =>
        {
            // Change comes from RefusalTests and takes the name of a member and the value it shall
            // give. This has to be in place before EditGuild is called, so that the editor meets a
            // count of 0.
            Change<IGuildProgression>(page, nameof(IGuildProgression.GetNamesChangesLeft), 0);
            menus.guildDetails.Get()!.EditGuild();
        }, "UI/GuildsScreen_Create_GuildName_NoMoreChangesLeft_Text, [off UI/GuildsScreen_Create_Name]", "UI/GuildsScreen_Edit_GuildName_Description_last_time_Text"),
        ["a full guild accepts nobody"] = () => new(new GuildsPage(), GuildsPage.Requests, (page, menus) =>
        {
            var guild = menus.Player.guildProgression.GetCurrentGuildState()!;
            // Lowers or raises the limit to the present number of members instead of adding
            // people: with 7 members it becomes 7, and the guild is exactly full.
            guild.MaxMembersAmount = guild.Members.Count;
            // Goes to the first tab and back to the second, both forced, so that the requests are
            // shown anew under the new limit. A button that turns grey counts as two changes: its
            // plain name goes and the name with "off" comes.
            menus.guildDetails.Get()!.SelectTab(0, forceSelectTap: true);
            menus.guildDetails.Get()!.SelectTab(1, forceSelectTap: true);
            page.Player.Services.Settle();
        }, "[off UI/GuildRequest_Accept]", "[UI/GuildRequest_Accept]"),
        ["members change no roles"] = () => new(new GuildsPage(), GuildsPage.Member, (_, menus) =>
        {
            var guild = menus.Player.guildProgression;
            guild.GetMyGuildMember()!.role = GuildMemberRole.Member;
            // The player has just become a plain member and matches the role as well, so IsMe has
            // to be excluded for the popup to show somebody else. Find gives null if there is no
            // such member, and the case then ends in an exception.
            menus.viewCommandExecutor.ShowGuildMemberEditPopup(guild.GetCurrentGuildState()!.Members.Find(it => it is { IsMe: false, role: GuildMemberRole.Member })!.UserId);
        }, "UI/GuildsScreen_EditMember_NotAllowed, [off UI/GuildsScreen_EditMember_Promote], [off UI/GuildsScreen_EditMember_KickOut]"),
        ["the highest level of a guild"] = () => new(new GuildsPage(), GuildsPage.Chat, (page, _) => Change<IGuildProgression>(page, nameof(IGuildProgression.IsMaxGuildLevel), true), "UI/GuildsScreen_Max_Level_Reached", "UI/ProgressBarProgress"),
        ["quests of the guild without ways"] = () => new(new GuildsPage(), GuildsPage.Quests, (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedQuestQuickLinks), false), "[off UI/QuestScreen_Claim]", "[UI/QuestScreen_GoTo]"),
        ["a member who leaves has to wait for the next guild"] = () => Leave(_ => { }, "UI/Guilds_LeaveGuildPopup_Description_Cooldown, no UI/Guilds_LeaveGuildPopup_Description_Leader"),
        ["a leader cannot leave the others alone"] = () => Leave(guild => guild.GetMyGuildMember()!.role = GuildMemberRole.Leader, "UI/Guilds_LeaveGuildPopup_Description_Leader, no UI/Guilds_LeaveGuildPopup_Description_Cooldown"),
        ["with the last member the guild is gone"] = () => Leave(guild => guild.GetCurrentGuildState()!.Members.RemoveAll(member => !member.IsMe), "UI/Guilds_LeaveGuildPopup_Description_Last"),
        ["members answer no requests"] = () => new(new GuildsPage(), GuildsPage.Requests, (_, menus) => ShowOwnGuild(menus, GuildMemberRole.Member), "", "UI/GuildRequest_Tab_Requests"),
        ["quests without ways"] = () => new(new QuestsPage(), QuestsPage.New, (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedQuestQuickLinks), false), "[off UI/QuestScreen_Claim]", "[UI/QuestScreen_GoTo]"),

        ["after the gift of the day comes that of tomorrow"] = () => new(
            new QuestsPage(), QuestsPage.New, (_, menus) => menus.Player.questProgression.ClaimDailyLoginBonus(out var _), "UI/QuestScreen_DLBNextReward_Long", "UI/QuestScreen_DailyLoginBonusToday"),

        ["new gifts are on their way"] = () => new(
            new QuestsPage(), QuestsPage.New, (page, menus) => page.MadeUp.Answer<IQuestProgression>((asked, _) => asked switch
            {
                nameof(IQuestProgression.IsDailyLoginBonusBeingReplaced) => true, nameof(IQuestProgression.GetDailyLoginBonusModel) => new DailyLoginBonusModel(menus.Player.questProgression), _ => null,
            }), "UI/QuestScreen_DailyLoginBonusReplacing", "UI/QuestScreen_DLBRefreshTimer_Long"),

        ["a war without a guild"] = () => new(
            new GuildWarsPage(), GuildWarsPage.War, (page, _) => Change<IGuildProgression>(page, nameof(IGuildProgression.IsInGuild), false), "UI/GuildWars_NotInGuild_Header", "UI/GuildWars_MainView_Attack_Button"),
        ["a war in which the player has not fought"] = () => new(new GuildWarsPage(), GuildWarsPage.War, (_, menus) => menus.Player.GuildWarPhaseProgression.SetParticipated(false), "UI/GuildWars_GameModeButton_Status_NoParticipation"),
        ["the best guilds of a season stand there once, whoever is around them"] = () => new(new GuildWarsPage(), GuildWarsPage.Ranking, (_, menus) =>
        {
            // The same three entries serve as the top and as the surroundings, with the guild at
            // position 1 in their midst. Nobody is left to list apart from the best, so the
            // heading of the local part must go.
            List<GuildWarLeaderboardEntryDto> best = [new() { position = 0 }, new() { position = 1 }, new() { position = 2 }];
            menus.guildWarsScreen.Get()!.GetInChildren<GuildWarsLeaderboardView>(inactive: true)[0].Show(new() { guildPosition = 1, top = best, local = best });
        }, "", "UI/GuildWars_Leaderboard_Local"),
        ["leaders set the target of a war"] = () => new(new GuildWarsPage(), GuildWarsPage.Front, (_, menus) => Lead(menus), "[UI/GuildWars_Target_Edit]"),
        ["leaders move zones before a war"] = () => new(new GuildWarsPage(), GuildWarsPage.OwnFront, (_, menus) => Lead(menus), "[UI/GuildWars_Defense_EnableEdit_Button]"),
        ["leaders send members elsewhere"] = () => new(new GuildWarsPage(), GuildWarsPage.OwnZone, (_, menus) => Lead(menus), "[UI/GuildWars_WarZone_SwitchPlayer_Button]"),
        ["a free place of a zone"] = () => new(new GuildWarsPage(), GuildWarsPage.OwnZone, (_, menus) => FreePlace(menus, isOwn: true), "[UI/GuildWars_WarZone_Claim]", "[LineUpAct], [UI/GuildWars_WarZone_Leave_Button]"),
        ["a second place for the same member"] = () => new(new GuildWarsPage(), GuildWarsPage.OwnZone, (_, menus) => FreePlace(menus, isOwn: false), "UI/GuildWars_WarZone_Tab_Claimable, no [UI/GuildWars_WarZone_Claim]"),
        ["a place that somebody else has"] = () => new(new GuildWarsPage(), GuildWarsPage.OwnZone, (_, menus) =>
        {
            // The player's place is freed first, because whoever holds one cannot claim another,
            // as the row before this one shows. Otherwise the claim button would be missing for
            // that reason alone, and the case would prove nothing about a place that is taken.
            FreePlace(menus, isOwn: true);
            var tabs = menus.guildWarsWarZoneView.Get()!.GetInChildren<UI_Tabs>()[0];
            // There are two places, so 1 minus the current tab is the other one: 0 becomes 1, and
            // 1 becomes 0.
            tabs.SetActiveTab(1 - tabs.CurrentTab);
        }, "no [UI/GuildWars_WarZone_Claim]", "[UI/GuildWars_WarZone_Leave_Button]"),
        ["a guild goes to a battlefield"] = () => new(new GuildWarsPage(), GuildWarsPage.Levels, (_, _) => Taps.Buttons("Battlefield1").First().Clicked.Send(), "[UI/GuildWars_BattlefieldSelection_Button_Confirm]"),
        ["the last line-up of a zone"] = () => new(new GuildWarsPage(), GuildWarsPage.Preview, (_, menus) =>
        {
            var war = menus.Player.GuildWarPhaseProgression;
            var zone = war.GetWarZone(FrontLineAffiliation.Enemy, 1)!;
            // The pair 0 and 2 picks the line-up that is to survive. The preview below is opened
            // with the same pair, and the two must stay equal.
            var last = war.GetWarZoneSlot(zone.zoneId!, 0, 2);
            // Takes the health of the zone's defending units except those in the chosen slot, so
            // that beating this line-up also finishes the zone and the text promises the score for
            // both. The comparison has to recognise the slot among the zone's own, or its units
            // would be emptied too.
            foreach (var unit in zone.GetParts().SelectMany(part => part.warZoneSlots!).Where(slot => slot != last).SelectMany(slot => slot.defendingUnits!)) unit.remainingHp = 0;
            menus.viewCommandExecutor.ShowGuildWarsBattlePreviewPopup(zone.zoneId!, 0, 2);
        }, "UI/GuildWars_BPP_GainableScoreAndZone", "UI/GuildWars_BPP_GainableScore"),

        ["a boss who is only announced has no name yet"] = () => new(
            new CampaignScreenPage(), CampaignScreenPage.New, (page, _) => Change<IUnitProgression>(page, nameof(IUnitProgression.GetLockedType), UnitLockedType.ComingSoon), "", "UI/CampaignScreen_Part"),
        ["a hero can join"] = () => new(new HeroCollectionPage(), HeroCollectionPage.New, (_, menus) =>
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, menus.Player.UnitProgression.GetAllUnitsForCollectionScreen().First(unit => unit.IsLocked()).Id, 1), "UI/HeroCard_Recruit"),
        ["what is worn can be taken off"] = () => new(new ItemsPage(), ItemsPage.Better, (page, menus) =>
        {
            // The permission is changed before the equipment is refreshed, so that the view is
            // drawn with it.
            Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.CanUnequipItems), true);
            menus.itemEquipment.Get()!.Refresh();
        }, "[UI/Item_TakeOff]"),
        ["the best item has no next step"] = () => new(new ItemsPage(), ItemsPage.Ascend, (_, menus) =>
        {
            var items = menus.Player.itemProgression;
            // The new item is upgraded until IsMaxLevel holds, so the case does not depend on the
            // number of levels. Each upgrade's result replaces the variable, because the loop asks
            // that result whether it is at the end.
            var item = items.CreateAndGetInventoryItem(new("itemBlockL"))!;
            while (!item.IsMaxLevel()) item = items.UpgradeItem(item.ItemId!)!;
            menus.itemEquipment.Get()!.ShowForItem(item, null);
        }, "UI/Item_MaxedOut", "[UI/Item_Ascend]"),

        ["a season of the arena without change"] = () => Season(0, 0, "UI/PvP_EndOfSeasonPopup_SeasonChange_Stay_Description"),
        ["a season of the arena with a fall"] = () => Season(-1, 0, "UI/PvP_EndOfSeasonPopup_SeasonChange_Down_Description"),
        ["seasons of the arena without the player"] = () => Season(0, 2, "UI/PvP_EndOfSeasonPopup_SeasonChange_Missed_Description, UI/PvP_EndOfSeasonPopup_NoRewards, UI/PvP_EndOfSeasonPopup_OkButton_Label"),
        ["an event at home that is still locked"] = () => new(new KalnHomePage(), "Rich", (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents), false), "HomeScreenEvents/HomeScreenEvent_unlock_requirement", "[RewardWidget]"),
        ["a boss that has left something"] = () => Boss(GuildBossLogicState.BossRewardPending, ""),
        ["bosses at the end of a season"] = () => Boss(GuildBossLogicState.SeasonEnding, "UI/GuildsScreen_GuildBossButton_SeasonEnded"),
        ["bosses between two seasons"] = () => Boss(GuildBossLogicState.NextSeasonDidNotStartYet, "UI/GuildsScreen_GuildBossButton_SeasonEnded"),

        ["a member who has helped against the boss of late"] = () => new(new GuildBossPage(), GuildBossPage.Boss, (page, menus) =>
        {
            // Nothing new is expected here, only that the banner goes. The health is updated after
            // the answer is in place, so that the screen is drawn for an active member.
            Change<IGuildBossProgression>(page, nameof(IGuildBossProgression.IsActivePlayer), true);
            menus.guildBossScreen.Get()!.UpdateBossHealth();
        }, "", "UI/Guild_Eligibility_Banner_Label"),
        ["those who wait behind the boss, and those who have fallen"] = () => new(new GuildBossPage(), GuildBossPage.Over, (_, menus) =>
        {
            // Gives the boss's title a text before the tiers are shown. The row still expects the
            // key and not "Keeper", because Look gathers the term of a label and not its words.
            Terms.Start(new() { Texts = { ["Units/ferrantBossHestovar_Title"] = "Keeper" } });
            menus.guildBossScreen.Get()!.ShowAllTiersOfCurrentSeason();
        }, "Units/ferrantBossHestovar_Title, UI/GameMode_Screen_GuildBoss_Defeat"),
        ["a boss that nobody has struck"] = () => new(new GuildBossPage(), GuildBossPage.Boss, (_, menus) => menus.Player.guildBossProgression.GetCurrentGuildBossSet()!.encounters!.ForEach(it => it.battleContributions = null), "UI/GuildBoss_NoContributions"),
        ["a gift that everybody has already"] = () => new(new MachinesMapPage(), MachinesMapPage.Gift, (page, menus) =>
        {
            // The with expression makes a copy, so the configuration held by the progression keeps
            // its own Stacks value.
            var gift = menus.Player.MachinesOfWarEventProgression.GetEnhancementConfig(0, 1)! with { Stacks = false };
            // Whichever unit is asked about is said to have this gift already, and the gift does
            // not stack, so no hero remains to receive it. Any other member gets null here.
            page.MadeUp.Answer<IMachinesOfWarEventProgression>((asked, _) => asked switch
            {
                nameof(IMachinesOfWarEventProgression.GetEnhancementsForUnit) => new List<MachineOfWarEventEnhancementType> { gift.Type }, nameof(IMachinesOfWarEventProgression.GetEnhancementConfig) => gift, _ => null,
            });
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(1, (_, _, _) => { });
        }, "UI/MoW_Map_NoHeroes"),
        ["healing for somebody who is well"] = () => new(new MachinesMapPage(), MachinesMapPage.Heal, (_, _) => SceneObject.FindAll<HeroWidget>().Last(it => it.ActiveAndEnabled).GetInChildren<Button>()[0].Clicked.Send(), "UI/mow_enhancement_disclaimer_NoEffect, [UI/MoW_Map_Gift_Confirm]", "[off UI/MoW_Map_Gift_Confirm]"),

        ["those who come along are announced, not chosen"] = () => new(new MachinesMapPage(), MachinesMapPage.Friends, (_, menus) =>
        {
            // The text is supplied before the popup opens, so that the call to action finds one
            // under this key.
            Terms.Start(new() { Texts = { ["UI/mow_enhancement_cta_Summons"] = "They come along" } });
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(7, (_, _, _) => { });
        }, "UI/mow_enhancement_cta_Summons, no UI/MoW_Map_AsAtStart"),

        ["elders buy from nobody"] = () => new(new ShopScreenPage(), ShopScreenPage.Selling, (page, _) =>
        {
            var units = page.Player.Progression.ElderShopProgression.GetEligibleUnitsAndExcessShards();
            // The emptied collection is itself handed back as the answer, which keeps its exact
            // type without naming it here.
            units.Clear();
            Change<IElderShopProgression>(page, nameof(IElderShopProgression.GetEligibleUnitsAndExcessShards), units);
        }, "UI/ElderShopScreen_NoHeroes", "UI/ElderShopScreen_FewHeroes"),
        ["a hero comes for certain after many summons"] = () => new(new PortalPage(), PortalPage.Poor, (_, menus) =>
        {
            var (portal, products) = ("summoningPortal1", menus.Player.productsProgression);
            // Sets the misses one short of the guarantee: if 10 rolls make a hit certain, 9 misses
            // are recorded and the next roll is the sure one. The limit is read from the portal's
            // own chances, so the case follows when that number changes.
            menus.Player.LootProgression.SetMercyMisses(products.GetSummoningPortalMercyRoot(portal)!, new ShowDropChancesPopupCommand(menus).GetPortalChances(portal).Mercy!.totalRollsForGuaranteedHit - 1);
        }, "UI/Portal_MercyNow", "UI/Portal_MercyIn"),
        ["energy comes back by itself, and whoever has bought some is told when it can be bought again"] = () => new(new BattleStartPage(), "No energy", (_, menus) =>
        {
            // Taps the refill in the popup that the starting state has opened; First throws if the
            // button is not there. The popup is then shown again, so that it is drawn after the
            // purchase.
            Taps.Buttons("UI/OutOfStaminaPopup_Refill").First().Clicked.Send();
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        }, "UI/OutOfStaminaPopup_RefillsBack", "UI/OutOfStaminaPopup_Wait"),

        ["one enemy is left"] = () => Result("Defeat", it => it with { EnemiesLeft = 1 }, "UI/BattleResult_SoClose_One", "UI/BattleResult_NoBlame"),
        ["two enemies are left"] = () => Result("Defeat", it => it with { EnemiesLeft = 2 }, "UI/BattleResult_SoClose_Plural", "UI/BattleResult_NoBlame"),
        ["the last battle of a campaign"] = () => Result("Victory", it => it with { LocationIndex = it.Campaign.GetNumberOfLocations() - 1 }, "UI/BattleEndScreen_Continue", "UI/BattleEndScreen_Next"),
        ["a victory that could be better"] = () => Result("Victory", it => it with { Stars = 2 }, "UI/BattleEndScreen_Retry", "UI/BattleEndScreen_PlayAgain"),
        ["a victory that took its time"] = () => Result("Victory", it => it with { LightningVictoryTurns = null }, "UI/BattleEndScreen_Victory", "UI/BattleEndScreen_LightningVictory"),

        ["an account that is about to go"] = () => new(new SettingsPage(), SettingsPage.Account, (page, menus) =>
        {
            // Answers just the question about the state of the deletion, and gives null for other
            // members. The settings are shown again afterwards, as the page was first drawn before
            // there was a request.
            page.MadeUp.Answer<ITermsOfServiceProgression>((asked, _) => asked == nameof(ITermsOfServiceProgression.GetRightToBeForgottenState) ? RtbfState.REQUESTED : null);
            menus.viewCommandExecutor.ShowSettings();
        }, "UI/Settings_DeleteUserButton_WhileProcessingRequest, [UI/Button_Cancel]", "UI/Settings_DeleteUserButton"),
        ["a pass that is over"] = () => new(new BattlePassesPage(), BattlePassesPage.Climbing, (page, menus) =>
        {
            // Travels to five minutes past the end: with 2 days left, the target is 2 days and 5
            // minutes after the present server time. The time left is read before the journey, and
            // the case fails if no event is visible or it has no end.
            page.Player.TravelTo(menus.Player.TimeSource.GetServerTimeUtcAsDateTime() + menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetTimeLeft()!.Value.Add(TimeSpan.FromMinutes(5)));
            menus.viewCommandExecutor.ToBattlePass(true, false);
        }, "UI/BattlePass_SeasonEnding_Title", "[UI/BattlePass_Title], [UI/Inbox_ClaimAll]"),
        ["a pass that is paid"] = () => new(new BattlePassesPage(), BattlePassesPage.Climbing, (page, menus) => menus.Player.BattlePassProgression.UnlockPremiumLocally(menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetLiveEventId()), "UI/BattlePass_ExtraPremium_Banner_Button", "UI/BattlePass_BehindPremium"),
    };

    /// <summary>
    /// Reading the keys runs no factory, so listing the cases builds no page. The test gets a name
    /// and not a Row, because a private type cannot stand in the signature of a public method.
    /// </summary>
    public static TheoryData<string> Names => [.. _rows.Keys];

    [Theory, MemberData(nameof(Names))]
    public void WhatIsDifferentIsSeen(string name)
    {
        var row = _rows[name]();
        var menus = row.Page.Begin(row.State);
        _world.Wait();
        // Taken after the wait, so that what is still arriving when the page opens does not count
        // as an effect of the change.
        var before = Look();
        row.Change(row.Page, menus);
        // Some changes, such as Lead, alter data and open nothing, so the menus are refreshed here
        // for whichever row is running.
        menus.Refresh();
        _world.Wait();
        var after = Look();
        // Join keeps the entries that hold, in their order, so the strings are equal exactly when
        // all of them hold, and a failure shows which are missing. With "A, no B", an A that was
        // already there before leaves "no B" as the actual text. An entry with "no" looks only at
        // the state afterwards. An empty expectation stays empty and passes.
        Assert.Equal((row.Comes, row.Goes), (Join(row.Comes, it => it.StartsWith("no ") ? !after.Contains(it[3..]) : after.Contains(it) && !before.Contains(it)), Join(row.Goes, it => before.Contains(it) && !after.Contains(it))));

        static string Join(string wanted, Func<string, bool> isSo) => string.Join(", ", wanted.Split(", ").Where(isSo));
    }

    /// <summary>
    /// Collects what is active and enabled at this moment. As it is a set, a term shown twice
    /// counts once and is gone only when its last label is gone. A button is known by the name of
    /// its scene object, so a grey one named X gives "[off X]" and never "[X]". Rows are split at a
    /// comma and a space, so a name containing these could not be expected.
    /// </summary>
    private static HashSet<string> Look() =>
    [
        .. SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled && it.Term is { Length: > 0 }).Select(it => it.Term),
        .. SceneObject.FindAll<Button>().Where(it => it.ActiveAndEnabled && it.SceneObject.Name != "").Select(it => $"[{(it.HasStyle("button.off") ? "off " : "")}{it.SceneObject.Name}]"),
        .. SceneObject.FindAll<InputField>().Where(it => it.ActiveAndEnabled && !it.Interactable).Select(it => $"[off {it.SceneObject.Name}]"),
    ];

    private static void Give(MenuSystems menus, IEnumerable<ResourceAmount> amounts)
    {
        foreach (var amount in amounts) menus.Player.resourceProgression.AddResourceLocally(amount);
    }

    /// <summary>
    /// The role is set before the popup is opened, so that the guild's details are drawn with the
    /// rights of that role.
    /// </summary>
    private static void ShowOwnGuild(MenuSystems menus, GuildMemberRole role)
    {
        menus.Player.guildProgression.GetMyGuildMember()!.role = role;
        menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
    }

    /// <summary>
    /// Builds the rows about leaving a guild, which differ in what is done to the guild and in the
    /// warning that follows. Nothing is expected to go, so rival warnings are ruled out with "no"
    /// in the expected text.
    /// </summary>
    private static Row Leave(Action<IGuildProgression> change, string comes) => new(new GuildsPage(), GuildsPage.Members, (_, menus) =>
    {
        // Has to come before the popup, which chooses its warning by the player's role and by who
        // is left in the guild.
        change(menus.Player.guildProgression);
        menus.viewCommandExecutor.ShowLeaveGuildPopup();
    }, comes);

    /// <summary>
    /// Changes the role and nothing else; the screens that are already open show it through the
    /// refresh in the theory.
    /// </summary>
    private static void Lead(MenuSystems menus) => menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;

    /// <summary>The player's own place, or the one beside it, belongs to nobody any more.</summary>
    private static void FreePlace(MenuSystems menus, bool isOwn)
    {
        var preparation = menus.Player.GuildWarPreparationPhaseProgression;
        // Value throws if the player has no place in a zone, so this needs a state such as
        // OwnZone, in which there is one. The places are numbered 0 and 1, so 1 minus own is the
        // one beside it.
        var (zone, own, index) = preparation.GetMyWarZone()!.Value;
        zone.GetWarZonePart(isOwn ? own : 1 - own)!.occupiedByUserId = null;
        var screen = menus.guildWarsWarZoneView.Get()!;
        // The zone is shown after the place has been cleared, and the tab is set last, so that the
        // freed place is the one in view: with own at 0, isOwn selects tab 0 and otherwise tab 1.
        screen.Show(FrontLineAffiliation.Friendly, index);
        screen.GetInChildren<UI_Tabs>()[0].SetActiveTab(isOwn ? own : 1 - own);
    }

    /// <summary>
    /// The invitation to find a guild must go in each of these states, which shows that the boss's
    /// state decides even where no new text is expected.
    /// </summary>
    private static Row Boss(GuildBossLogicState state, string comes) => new(new GameModesPage(), GameModesPage.AllEvents, (page, _) => Change<IGuildBossProgression>(page, nameof(IGuildBossProgression.GetCurrentState), state), comes, "UI/GuildBoss_FindGuild");

    /// <summary>
    /// The starting page shows a rise, so each row expects that text to go. A negative number of
    /// leagues is a fall and 0 is no change. Season(0, 2) passes false for missed == 0 together
    /// with the 2, and is expected to show the text for missed seasons instead of the one for
    /// staying.
    /// </summary>
    private static Row Season(int leagues, int missed, string comes) => new(new PvpPage(), PvpPage.Won, (_, menus) =>
        menus.pvpSeasonEndPopup.Get()!.Show(() => { }, missed == 0, "chestRankTop", 2, "", 1123, 12, menus.Player.pvpProgression.GetPvpLeagueConfigData(2)!.leagueVisualId ?? "", leagues, missed, 60), comes, "UI/PvP_EndOfSeasonPopup_SeasonChange_Up_Description");

    /// <summary>
    /// Starts from an ordinary ending of the battle and lets the row replace one property through a
    /// with expression, so the rest stays the same across rows. The last location, for example, is
    /// the number of locations minus 1, as the index starts at 0.
    /// </summary>
    private static Row Result(string state, Func<CampaignBattleEnd, CampaignBattleEnd> change, string comes, string goes = "") => new(new BattleStartPage(), state, (_, menus) =>
    {
        // The stars follow the starting state: a defeat has 0 and null in the next argument, a
        // victory 3 and 4. The change is applied afterwards and can override them.
        var (stars, campaign) = (state == "Defeat" ? 0 : 3, menus.Player.campaignProgressions.GetFunnelCampaign());
        menus.battleResult.Get()!.Show(change(new(campaign, 5, stars, stars > 0 ? 4 : null, [], [], true, () => { }, () => { })));
    }, comes, goes);
}
