using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

/// <summary>What players do one after the other, and what comes of each step: so a page is seen after something was done there, and when the server refuses or is late.</summary>
[Trait("Seconds", "55")]
public sealed partial class WayTests
{
    private static readonly Diary _lines = new("client", "ui", "WayDiary.txt") { LeavesOrderToPages = true }, _films = new("client", "ui", "WayFilm.txt");

    /// <param name="Steps">See <see cref="TapDiary.Walk"/>.</param>
    private sealed record Way(MenuPage Page, string State, string Steps, Action<MenuPage, MenuSystems>? Then = null);

    private static readonly Dictionary<string, Func<Way>> _ways = new()
    {
        ["pass, one reward"] = () => new(new BattlePassesPage(), "Climbing", "twice RewardWidget > 2nd RewardWidget > 4th RewardWidget > RewardPopup_Continue"),
        ["pass, rewards without an answer"] = () => new(new BattlePassesPage(), "Climbing", "IsSilent > twice Inbox_ClaimAll > RewardPopup_Continue"),
        ["pass, bought"] = () => new(new BattlePassesPage(), "Climbing", "then > BattlePass_Title > Buy > twice ShopProductWidget_FreeCost", Own(ResourceType.gems, 400)),
        ["pass, given up"] = () => new(new BattlePassesPage(), "Starter done", "BattlePassStarter_Finish > BattlePass_LastChance_Finish > wait > wait"),
        ["pass, given up without an answer"] = () => new(new BattlePassesPage(), "Starter done", "BattlePassStarter_Finish > IsSilent > BattlePass_LastChance_Finish > wait > wait"),
        ["pass, last chance"] = () => new(new BattlePassesPage(), "Starter done", "BattlePassStarter_Finish > BattlePass_LastChance_Buy > Buy > ShopProductWidget_FreeCost"),
        ["pass, quest"] = () => new(new BattlePassesPage(), "Quests", "QuestScreen_Claim > wait"),
        ["pass, its end"] = () => new(new BattlePassesPage(), "Climbing", "hours 601 > hours 48"),
        ["pass, in a wide window"] = () => new(new BattlePassesPage(), "Climbing", "turn > turn"),
        ["pass, deluxe"] = () => new(new BattlePassesPage(), "Bought", "BattlePass_Title > twice ShopProductWidget_FreeCost"),
        ["pass, what that of beginners brings"] = () => new(new BattlePassesPage(), "Starter done", "then > BattlePass_Rewards", CollectPaidLane),
        ["pass, all is collected"] = () => new(new BattlePassesPage(), "Starter done", "then > BattlePassStarter_Finish > wait > wait", CollectPaidLane),
        ["pass, one of several"] = () => new(
            new BattlePassesPage(), "Starter", "then > Inbox_ClaimAll > RewardPopup_Continue > wait > 2nd Drafting_Choose > Blocker > wait",
            (_, menus) => menus.Player.BattlePassProgression.CheatAddScorePoints(menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetLiveEventId(), 40)),
        ["pass, chests"] = () => new(new BattlePassesPage(), "Climbing", "then > Chest > ChestScreen_ShowAll > RewardPopup_Continue > Inbox_ClaimAll > RewardPopup_Continue", PutChests),
        ["new hero, quests"] = () => new(new MilestoneEventsPage(), "New hero, much has happened", "QuestScreen_Claim > wait > QuestScreen_Claim"),
        ["new hero, chest"] = () => new(
            new MilestoneEventsPage(), "New hero, much has happened", "then > LegendaryEvent_Chest_Open > twice ShopProductWidget_FreeCost > ChestScreen_ShowAll > RewardPopup_Continue",
            Own(ResourceType.hreCurrency, 20)),
        ["new hero, a week is over"] = () => new(new MilestoneEventsPage(), "A week is over", "twice PvP_EndOfSeasonPopup_OpenButton_Label > Blocker > Blocker"),
        ["new hero, in all rarities"] = () => new(new MilestoneEventsPage(), "New hero", "ButtonPortrait_sarmaMarrec"),
        ["new hero, its end"] = () => new(new MilestoneEventsPage(), "New hero", "hours 168 > hours 150 > hours 30"),
        ["season, quest"] = () => new(new MilestoneEventsPage(), "Quests of the season", "QuestScreen_Claim > SeasonalEvent_Tabs_Progress > wait"),
        ["season, its end"] = () => new(new MilestoneEventsPage(), "Season", "hours 144 > hours 48"),
        ["season, without survival battles"] = () => new(new MilestoneEventsPage(), "Season", "then > 2nd nameless > Row SeasonalEvent_Current_EventPoints", LeaveOutSurvival),
        ["season, what it gives"] = () => new(new MilestoneEventsPage(), "Season", "2nd nameless > coin.snow > gift"),
        ["event, in a battle"] = () => new(new EventPopupsPage(), "Gold", "then", LookDuringBattle),
        ["road, refilled"] = () => new(new HeroEventsPage(), "Road, without tokens", "then > LinearHeroEvent_Refill > twice 2nd UI_Message_Popup_Button_Okay", Own(ResourceType.gems, 240)),
        ["road, too poor"] = () => new(
            new HeroEventsPage(), "Road, without tokens", "then > LinearHeroEvent_Refill > 2nd UI_Message_Popup_Button_Okay",
            (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 10)),
        ["road, what is closed"] = () => new(new HeroEventsPage(), "Road", "2nd HeroEventBattleWidget > TrackTierWidget"),
        ["road, in a wide window"] = () => new(new HeroEventsPage(), "Road", "turn"),
        ["legend, token for nothing"] = () => new(new HeroEventsPage(), "Legend", "twice LegendaryEvent_FreeToken > LegendaryEvent_FreeToken"),
        ["legend, lanes"] = () => new(new HeroEventsPage(), "A battle for the legend was fought", "LegendaryEvent_ES_Beta > 2nd HeroEventBattleWidget > BattlePreviewPopup_Battle"),
        ["legend, refused"] = () => new(new HeroEventsPage(), "Legend", "Refuses > LegendaryEvent_FreeToken"),
        ["campaign event, chosen"] = () => new(new CampaignEventPage(), "Looking around", "Ce_Screen_Start > twice Ce_ConfirmPopup_Confirm > wait"),
        ["campaign event, over before a campaign is chosen"] = () => new(new CampaignEventPage(), "Last question", "hours 100 > wait"),
        ["campaign event, choice without an answer"] = () => new(new CampaignEventPage(), "Last question", "IsSilent > Ce_ConfirmPopup_Confirm > wait > wait > wait"),
        ["campaign event, hard road"] = () => new(new CampaignEventPage(), "The hard road", "Level1 > back > Level2"),
        ["campaign event, raid"] = () => new(new CampaignEventPage(), "Before a battle", "then > BattlePreviewPopup_Raid > RaidRewardsScreen_Done", LookAtFirstBattle),
        ["campaign event, its end"] = () => new(new CampaignEventPage(), "Map", "hours 97 > hours 48"),
        ["campaign event, in a wide window"] = () => new(new CampaignEventPage(), "Map", "turn"),
        ["campaign event, information"] = () => new(new CampaignEventPage(), "Map", "2nd nameless > Ce_Difficulty_Mode_Extremis > Ce_Screen_Offers"),
        ["machine, chosen"] = () => new(new MachinesOfWarPage(), "Choice", "2nd MachineOfWarCard > MoW_Event_Begin > twice MoW_Event_StartConfirmationPopup_Button_Confirm > wait > MoW_Event_ToMap"),
        ["machine, over while a battle is looked at"] = () => new(new MachinesMapPage(), "A battle is next", "NextStep > hours 100 > wait"),
        ["machine, over before it is chosen"] = () => new(new MachinesOfWarPage(), "Last question", "hours 100 > wait"),
        ["machine, refused"] = () => new(new MachinesOfWarPage(), "Last question", "Refuses > MoW_Event_StartConfirmationPopup_Button_Confirm"),
        ["machine, no answer"] = () => new(new MachinesOfWarPage(), "Last question", "IsSilent > MoW_Event_StartConfirmationPopup_Button_Confirm > wait > wait > wait"),
        ["machine, in a wide window"] = () => new(new MachinesMapPage(), "A fork", "turn"),
        ["guild, joined"] = () => new(new GuildsPage(), "Search", "twice GuildsScreen_JoinBest > GuildsScreen_Details"),
        ["guild, left"] = () => new(new GuildsPage(), "Members", "Guilds_LeaveGuildPopup_ConfirmButtonTitle > 2nd UI_Message_Popup_Button_Okay > GuildsScreen_JoinBest"),
        ["guild, leaving refused"] = () => new(new GuildsPage(), "Members", "Guilds_LeaveGuildPopup_ConfirmButtonTitle > Refuses > 2nd UI_Message_Popup_Button_Okay"),
        ["guild, promoted"] = () => new(
            new GuildsPage(), "Member",
            "GuildsScreen_EditMember_Promote > Guilds_PromoteMemberPopup_ConfirmButtonTitle > GuildsScreen_EditMember_Demote > Guilds_PromoteMemberPopup_ConfirmButtonTitle"),
        ["guild, promotion refused"] = () => new(new GuildsPage(), "Member", "GuildsScreen_EditMember_Promote > Refuses > Guilds_PromoteMemberPopup_ConfirmButtonTitle"),
        ["guild, new leader"] = () => new(new GuildsPage(), "Promotion", "Guilds_PromoteMemberPopup_ConfirmButtonTitle"),
        ["guild, thrown out"] = () => new(new GuildsPage(), "Member", "GuildsScreen_EditMember_KickOut > twice 2nd UI_Message_Popup_Button_Okay"),
        ["guild, throwing out refused"] = () => new(new GuildsPage(), "Member", "GuildsScreen_EditMember_KickOut > Refuses > 2nd UI_Message_Popup_Button_Okay"),
        ["guild, joining without an answer"] = () => new(new GuildsPage(), "Search", "IsSilent > GuildsScreen_JoinBest > wait > wait > wait"),
        ["guild, joining refused"] = () => new(new GuildsPage(), "Search", "Refuses > GuildsScreen_JoinBest"),
        ["guild, search refused"] = () => new(new GuildsPage(), "Search", "Refuses > Guilds_Search > wait > wait > wait > wait > Answers > LoadingView_Retry"),
        ["guild, search for a full one"] = () => new(new GuildsPage(), "Search", "write Guilds_Search_Name Moss > Guilds_Search"),
        ["guild, search for nobody"] = () => new(new GuildsPage(), "Search", "write Guilds_Search_Name Nobody > Guilds_Search"),
        ["guild, requests"] = () => new(new GuildsPage(), "Requests", "twice GuildRequest_Accept > GuildRequest_Reject > GuildRequest_Tab_Members"),
        ["guild, request refused"] = () => new(new GuildsPage(), "Requests", "Refuses > GuildRequest_Accept"),
        ["guild, changed"] = () => new(new GuildsPage(), "Edit", "GuildRequest_JoinCriteria_Request > write GuildsScreen_Create_Description We sleep > GuildsScreen_Create_Save"),
        ["guild, change refused"] = () => new(new GuildsPage(), "Edit", "Refuses > write GuildsScreen_Create_Description We sleep > GuildsScreen_Create_Save"),
        ["guild, founded"] = () => new(new GuildsPage(), "Found", "then > write GuildsScreen_Create_Name Night Owls > twice GuildsScreen_Create_Found > wait", Own(ResourceType.gold, 1000)),
        ["guild, founding refused"] = () => new(new GuildsPage(), "Found", "write GuildsScreen_Create_Name Night Owls > Refuses > GuildsScreen_Create_Found > wait"),
        ["guild, new goods"] = () => new(new GuildsPage(), "Shop", "Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay"),
        ["guild, new goods refused"] = () => new(new GuildsPage(), "Shop", "Shop_Button_Refresh > Refuses > 2nd UI_Message_Popup_Button_Okay > Answers > wait > wait"),
        ["guild, too poor"] = () => new(new GuildsPage(), "Shop", "2nd Buy > ShopProductWidget_FreeCost"),
        ["guild, gifts of the day"] = () => new(new GuildsPage(), "Shop", "twice QuestScreen_Claim > Stack GuildCommunityRewardsPopup_Title"),
        ["guild, quest"] = () => new(new GuildsPage(), "Quests", "GuildMissions_Participants > Row GuildMissions_Widget_Reward_Credits_Range"),
        ["guild, quest of nobody"] = () => new(
            new GuildsPage(), "Quests", "then > GuildMissions_Participants",
            (page, _) => page.MadeUp.Server.Sayings["FETCH_QUEST_PARTICIPANTS"] = new FetchQuestParticipantsResponseDto { participants = [] }),
        ["guild, quest refused"] = () => new(new GuildsPage(), "Quests", "Refuses > GuildMissions_Participants"),
        ["guild, quests end"] = () => new(new GuildsPage(), "Quests", "hours 70 > hours 48"),
        ["guild, details refused"] = () => new(new GuildsPage(), "Search", "Refuses > GuildElementWidget > wait"),
        ["guild, asked"] = () => new(new GuildsPage(), "Search", "5th GuildElementWidget > GuildsScreen_DetailsPopup_JoinButton_Title > wait"),
        ["guild, editing left"] = () => new(new GuildsPage(), "Edit", "back > back"),
        ["guild, own member"] = () => new(new GuildsPage(), "Members", "Row LMR > 2nd GuildDetailsMemberElementWidget"),
        ["guild, just enough credits"] = () => new(new GuildsPage(), "Shop", "then > Buy > ShopProductWidget_FreeCost", Own(ResourceType.guildCredits, 60)),
        ["chat, battles"] = () => new(
            new GuildsPage(), "Chat", "then > 2nd GuildScreen_Chat_Replay_Play",
            (_, menus) => Tell(menus, (GuildEventType.Replay, CreateReplay(GameMode.PvP)),
                (GuildEventType.Replay, CreateReplay(GameMode.GuildBoss)),
                (GuildEventType.Replay, new ReplayEventDto { battleVersion = "old" }))),
        ["chat, deeds"] = () => new(
            new GuildsPage(), "Chat", "then",
            (_, menus) => Tell(menus, (GuildEventType.GuildBossKilled, new BossEncounterKilledGuildEventDto { unitBossId = "vharrBossVanthrask:8" }),
                (GuildEventType.GuildLevelUp, new GuildLevelUpGuildEventDto { level = new(7) }))),
        ["chat, the guild describes itself anew"] = () => new(new GuildsPage(), "Chat", "then", (_, menus) => Tell(menus, (GuildEventType.GuildUpdated, "We fight at night"))),
        ["chat, war"] = () => new(
            new GuildsPage(), "Chat", "then",
            (_, menus) => Tell(menus, (GuildEventType.GuildWarTargetZoneSet, new GuildWarTargetZoneSetEventDto { visualId = "trenches" }),
                (GuildEventType.GuildWarTargetZoneDestroyed, new GuildWarTargetZoneDestroyedDto { visualId = "gate" }))),
        ["chat, members"] = () => new(
            new GuildsPage(), "Chat", "then",
            (_, menus) => Tell(menus, (GuildEventType.Join, ""),
                (GuildEventType.Leave, ""),
                (GuildEventType.Kick, ""),
                (GuildEventType.InactiveLeader, ""))),
        ["chat, wish"] = () => new(new GuildsPage(), "Chat", "then > 3rd GuildsScreen_Chat_Give", (_, menus) => Wish(menus, isMine: false)),
        ["chat, own wish"] = () => new(new GuildsPage(), "Chat", "then", (_, menus) => Wish(menus, isMine: true)),
        ["chat, refused"] = () => new(new GuildsPage(), "Chat", "Refuses > write GuildsScreen_Chat_Write Hello > GuildsScreen_Chat_Send"),
        ["boss, bomb"] = () => new(new GuildBossPage(), "Boss", "twice GuildBoss_Bomb"),
        ["boss, fallen"] = () => new(new GuildBossPage(), "Boss", "then > wait > twice PvP_EndOfSeasonPopup_OpenButton_Label > ChestScreen_ShowAll", KillBoss),
        ["boss, guards"] = () => new(new GuildBossPage(), "Boss", "GuildBossScreenElementCurrentMiniBoss > GuildBoss_Attack"),
        ["boss, points for the pass"] = () => new(new GuildBossPage(), "Boss", "then > GuildBoss_Attack > Row Sign_PassPoints", (page, _) => MadeUpPlayer.BeginLiveEvent(page.Player, "battlePass")),
        ["survival, points for the pass"] = () => new(new SurvivalPage(), "Season", "then > Row Sign_PassPoints", (page, menus) =>
        {
            MadeUpPlayer.BeginLiveEvent(page.Player, "battlePass");
            menus.viewCommandExecutor.ShowSurvivalBattlePreviewPopup(menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().First(it => it.HasComponent<SeasonalEventModuleData>()).liveEventId, null);
        }),
        ["boss, seasons"] = () => new(new GuildBossPage(), "Boss", "hours 84 > hours 12"),
        ["boss, in a wide window"] = () => new(new GuildBossPage(), "Boss", "turn"),
        ["boss, seen before"] = () => new(new GuildBossPage(), "Later", "2nd Chest > back > GuildBossSetWidget"),
        ["war, line-up"] = () => new(
            new GuildWarsPage(), "Line-up",
            "GuildWars_LineUp_Clear > ButtonPortrait_sarmaApothecary > GuildWars_LineUp_Fill > GuildWars_LineUp_Machine > twice GuildWars_GenericMessagePopup_Confirm"),
        ["war, place left"] = () => new(new GuildWarsPage(), "Own zone", "GuildWars_WarZone_Leave_Button > 2nd UI_Message_Popup_Button_Okay > GuildWars_WarZone_Claim"),
        ["war, somebody moves"] = () => new(new GuildWarsPage(), "Somebody moves", "Zone_f00 > OpenZone > GuildWars_WarZone_SwitchPlayer_Button"),
        ["war, somebody is sent"] = () => new(
            new GuildWarsPage(), "Own zone", "then > GuildWars_WarZone_SwitchPlayer_Button > GuildWars_WarZone_SwitchPlayer_Cancel_Button",
            (_, menus) => Lead(menus)),
        ["war, zones are exchanged"] = () => new(
            new GuildWarsPage(), "Own front", "then > GuildWars_Defense_EnableEdit_Button > Zone_f00 > Zone_f10 > Zone_f42 > GuildWars_Defense_EnableEdit_Button",
            (_, menus) => Lead(menus)),
        ["war, target"] = () => new(new GuildWarsPage(), "Front", "then > GuildWars_Target_Edit > Zone_e30 > Zone_e10 > GuildWars_Target_Edit > Zone_e10", (_, menus) => Lead(menus)),
        ["war, not open yet"] = () => new(new CampaignScreenPage(), CampaignScreenPage.New, "then", (_, menus) => menus.viewCommandExecutor.ToDeepLinks(ViewCommandExecutor.DeepLink_GuildWarsShop, null, null, null)),
        ["war, the line breaks"] = () => new(new GuildWarsPage(), "Front", "then", (_, _) => GlobalEvents.ConnectivityChanged(false)),
        ["war, zone"] = () => new(new GuildWarsPage(), "Front", "Zone_e10 > OpenZone > 2 > LineUpAct"),
        ["war, its end"] = () => new(new GuildWarsPage(), "War", "hours 28 > hours 40"),
        ["war, its begin"] = () => new(new GuildWarsPage(), "Preparation", "hours 21"),
        ["war, phases of a season"] = () => new(new GuildWarsPage(), "Between wars", "hours 21 > hours 25 > hours 189 > hours 6"),
        ["war, battlefield"] = () => new(new GuildWarsPage(), "Battlefields", "Battlefield3 > GuildWars_BattlefieldSelection_Button_Confirm"),
        ["war, log of one member"] = () => new(new GuildWarsPage(), "Log", "Filter > Item 1"),
        ["war, no factor"] = () => new(
            new GuildWarsPage(), "Between wars", "then > Stack GuildWars_WarEndRewardPopup_FinalScore",
            WarEnded(it => (it.scoreFactorPercent, it.finalScore) = (100, it.score))),
        ["war, another sum"] = () => new(new GuildWarsPage(), "Between wars", "then", WarEnded(it => it.finalScore += 100)),
        ["war, not in it"] = () => new(new GuildWarsPage(), "Between wars", "then > PvP_EndOfSeasonPopup_OpenButton_Label", WarEnded(it => it.participated = false)),
        ["war, last one of the season"] = () => new(
            new GuildWarsPage(), "Between wars", "then",
            WarEnded(it => (it.phase, it.previousRank, it.guildWarCurrency, it.rewardId, it.currentSeasonEndRewardId) = (4, 4, 0, "", null))),
        ["war, opted in"] = () => new(new GuildWarsPage(), "War", "GuildWars_AutoOptIn"),
        ["war, in a wide window"] = () => new(new GuildWarsPage(), "Front", "turn"),
        ["war, phase changes"] = () => new(new GuildWarsPage(), "Own zone", "hours 21 > wait"),
        ["war, zone opens by its second tap"] = () => new(new GuildWarsPage(), "Front", "Zone_e42 > Zone_e10 > Zone_e10"),
        ["war, attack"] = () => new(new GuildWarsPage(), "Preview", "Row GuildWars_BPP_GainableScore > GuildWarsBuffWidget > GuildWars_WarView_GoToAttack_Button"),
        ["war, line-up of a zone"] = () => new(new GuildWarsPage(), "Own zone", "LineUpAct > ButtonPortrait_vethruCorruskar > back"),
        ["war, another battlefield"] = () => new(new GuildWarsPage(), "Battlefields", "then > Battlefield1 > GuildWars_BattlefieldSelection_Button_Confirm > wait", (_, menus) => Lead(menus)),
        ["war, about battlefields"] = () => new(
            new GuildWarsPage(), "Battlefields",
            "Row GuildWars_AttemptDebuff_Fact > GuildWarsBattlefieldLevelZoneWidget > Row GuildWars_BattlefieldSelection_Multiplier_Amount"),
        ["war, ranking refused"] = () => new(new GuildWarsPage(), "War", "Refuses > PVP_Screen_Ranking > wait"),
        ["war, prize"] = () => new(new GuildWarsPage(), "A war won", "twice PvP_EndOfSeasonPopup_OpenButton_Label > ChestScreen_ShowAll"),
        ["arena, other opponents"] = () => new(new PvpPage(), "Duels", "then > twice PVP_Screen_OtherOpponents", Own(ResourceType.gems, 10)),
        ["arena, too poor"] = () => new(new PvpPage(), "Duels", "then > PVP_Screen_OtherOpponents", (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 3)),
        ["arena, others refused"] = () => new(new PvpPage(), "Duels", "Refuses > PVP_Screen_OtherOpponents > Answers > LoadingView_Retry"),
        ["arena, ranking refused"] = () => new(new PvpPage(), "Duels", "Refuses > PVP_Screen_Ranking > Answers > LoadingView_Retry"),
        ["arena, a duel was won"] = () => new(new PvpPage(), "Duels", "PVP_Screen_Fight > BattlePreviewPopup_Battle > then > wait", WinDuel),
        ["arena, end of a season"] = () => new(new PvpPage(), "Duels", "hours 84 > hours 2 > PvP_EndOfSeasonPopup_OpenButton_Label > Blocker > Blocker > wait"),
        ["arena, rival"] = () => new(new PvpPage(), "Ranking", "25th PvpLeaderboardElement > FriendlyMatch"),
        ["arena, in a wide window"] = () => new(new PvpPage(), "Duels", "turn"),
        ["arena, prize of a tier"] = () => new(new PvpPage(), "Duels", "then > then > wait > ChestScreen_ShowAll > RewardPopup_Continue", WinDuel),
        ["arena, end of a season refused"] = () => new(new PvpPage(), "Duels", "hours 84 > Refuses > hours 2 > wait > wait"),
        ["arena, own place"] = () => new(new PvpPage(), "Ranking", "29th PvpLeaderboardElement > back"),
        ["live, chosen heroes"] = () => new(
            new PvpPage(), "Live matches", "then > ButtonPortrait_vethruCorruskar > Rare",
            (page, menus) =>
            {
                ((PvpPage)page).PrepareMatches();
                menus.viewCommandExecutor.ShowUnrankedSyncPvpBattlePreviewPopup("", false);
            }),
        ["live, reward"] = () => new(new PvpPage(), "Live matches, two won", "twice QuestScreen_Claim > RewardPopup_Continue"),
        ["live, its end"] = () => new(new PvpPage(), "Live matches, two won", "hours 71 > hours 2 > hours 24"),
        ["shop, new goods"] = () => new(new ShopScreenPage(), "Rich", "then > Shop_Button_Refresh > twice 2nd UI_Message_Popup_Button_Okay", Own(ResourceType.gems, 20)),
        ["shop, new goods refused"] = () => new(new ShopScreenPage(), "Rich", "Shop_Button_Refresh > Refuses > 2nd UI_Message_Popup_Button_Okay"),
        ["shop, shards"] = () => new(new ShopScreenPage(), "Rich", "Buy > twice ShopProductWidget_FreeCost > Blocker"),
        ["shop, gift"] = () => new(new ShopScreenPage(), "Rich", "2nd Buy"),
        ["shop, too poor"] = () => new(
            new ShopScreenPage(), "Sold out", "then > Buy > ShopProductWidget_FreeCost",
            (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 10)),
        ["shop, chest"] = () => new(new ShopScreenPage(), "Sold out", "then > Buy > twice ShopProductWidget_FreeCost > ChestScreen_ShowAll > RewardPopup_Continue", Own(ResourceType.gems, 150)),
        ["shop, next day"] = () => new(new ShopScreenPage(), "Sold out", "hours 14"),
        ["shop, in a wide window"] = () => new(new ShopScreenPage(), "Rich", "turn"),
        ["shop, offers without gems"] = () => new(new ShopScreenPage(), "Offers", "then > Buy", (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 0)),
        ["shop, just enough gold"] = () => new(new ShopScreenPage(), "Rich", "then > 3rd Buy > ShopProductWidget_FreeCost", Own(ResourceType.gold, 400)),
        ["elders, sold and bought"] = () => new(new ShopScreenPage(), "How many shards", "twice ElderShopSellPopup_SellFor > ElderShopScreen_BuyTabName > 2nd Buy > ShopProductWidget_FreeCost"),
        ["elders, new goods"] = () => new(new ShopScreenPage(), "Elder shop", "Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay"),
        ["offers, one after the other"] = () => new(new ShopScreenPage(), "New offer", "nameless > nameless > Buy > ShopProductWidget_FreeCost"),
        ["offers, bought"] = () => new(new ShopScreenPage(), "New offer", "Buy > ShopProductWidget_FreeCost > ChestScreen_ShowAll > RewardPopup_Continue"),
        ["offers, of events"] = () => new(new ShopScreenPage(), "Offers of events", "search > back > then > Buy > twice ShopProductWidget_FreeCost", Own(ResourceType.gems, 90)),
        ["summon, ten"] = () => new(
            new PortalPage(), "Gate", "then > Portal_Ten > twice Confirm summon > Blocker > Blocker > Blocker > BattleEndScreen_Continue",
            Own(ResourceType.summoningToken, 10)),
        ["summon, one"] = () => new(new PortalPage(), "Gate", "Portal_One > Confirm summon > Blocker > wait > BattleEndScreen_Continue"),
        ["summon, tokens are missing"] = () => new(new PortalPage(), "Gate", "Portal_Ten > Portal_GetTokens"),
        ["summon, a hero in the question is looked at"] = () => new(new PortalPage(), "Event", "Portal_One > mirelVindrel"),
        ["item, worn"] = () => new(new ItemsPage(), "First", "twice ItemEquipmentPopup_Equip_Button"),
        ["item, improved"] = () => new(new ItemsPage(), "Forge", "then > Item_Improve > Item_Improve > Item_Improve > Item_Improve", Own(ResourceType.dust, 45)),
        ["item, improved with two taps"] = () => new(new ItemsPage(), "Forge", "then > twice Item_Improve > Item_Improve", Own(ResourceType.dust, 45)),
        ["item, ascends"] = () => new(new ItemsPage(), "Ascend", "then > Item_Ascend > twice Confirm > twice Choose_itemGuardAltU", Own(ResourceType.gold, 500)),
        ["item, ascent refused"] = () => new(new ItemsPage(), "Ascend", "Item_Ascend > Refuses > Confirm > UI_Message_Popup_Button_Okay"),
        ["item, ascent without an answer"] = () => new(new ItemsPage(), "Ascend", "Item_Ascend > IsSilent > Confirm > wait > wait > UI_Message_Popup_Button_Okay"),
        ["items, burnt"] = () => new(new ItemsPage(), "Burn", "Item_itemCritU_1 > ItemBurning_AllCommon > ItemEquipmentPopup_BurnPanel_Title > twice Confirm > wait"),
        ["items, kinds"] = () => new(new ItemsPage(), "Inventory", "Item_itemBlockL_1 > back > Inventory_Shards > Inventory_Upgrades > UpgradeWidget"),
        ["book, read"] = () => new(
            new HeroDetailsPage(), "Books",
            "ButtonBook_xpBookCommon > HeroDetailsScreen_ReadBooks_One > HeroDetailsScreen_AllBooks > minus > twice HeroDetailsScreen_ReadBooks_One > CloseBooks"),
        ["book, just enough gold"] = () => new(new HeroDetailsPage(), "Books", "ButtonBook_xpBookCommon > then > HeroDetailsScreen_ReadBooks_One", Own(ResourceType.gold, 10)),
        ["hero, rank"] = () => new(new HeroDetailsPage(), "Rank", "twice HeroDetailsScreen_Promote > wait"),
        ["hero, star"] = () => new(new HeroDetailsPage(), "Ready", "then > twice HeroDetailsScreen_PromoteHeroButton > BattleEndScreen_Continue", Own(ResourceType.gold, 300)),
        ["hero, abilities"] = () => new(new HeroDetailsPage(), "Ability", "HeroDetailsScreen_UpgradeAbility > back > PassiveAbility"),
        ["hero, the next"] = () => new(new HeroDetailsPage(), "Grown", "right > left > left"),
        ["hero, machine, two taps"] = () => new(new HeroDetailsPage(), "Machine", "twice HeroDetailsScreen_UpgradeAbility > HeroDetailsScreen_UpgradeAbility"),
        ["hero, machine"] = () => new(new HeroDetailsPage(), "Machine", "HeroDetailsScreen_UpgradeAbility > 2nd HeroDetailsScreen_UpgradeAbility"),
        ["hero, in a wide window"] = () => new(new HeroDetailsPage(), "Grown", "turn"),
        ["hero, next steps"] = () => new(new HeroDetailsPage(), "New", "plate.gold > back > ButtonUpgrade_upgHpC001 > back > badge.dark"),
        ["hero, next step of a rank"] = () => new(new HeroDetailsPage(), "Rank", "plate.gold"),
        ["hero, next step of a locked one"] = () => new(new HeroDetailsPage(), "Locked", "Row HeroShardsProgressBar_Unlock_Text > WhereToFindLocationWidget"),
        ["hero, taken off"] = () => new(new HeroDetailsPage(), "Grown", "ItemWidget_Slot1 > back > ItemWidget_Slot3 > back > left"),
        ["hero, just enough gold"] = () => new(
            new HeroDetailsPage(), "Ability", "then > HeroDetailsScreen_UpgradeAbility",
            (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 50)),
        ["hero, a new one of an event"] = () => new(new HeroDetailsPage(), "Locked", "then > Row HeroReleaseEvent_HeroDetailsScreen_UnlockText", BringNewHero),
        ["hero, a new one of an event, from his whole way"] = () => new(new HeroDetailsPage(), "Locked", "then > badge.dark > Row HeroReleaseEvent_HeroDetailsScreen_UnlockText", BringNewHero),
        ["heroes, in a wide window"] = () => new(new HeroCollectionPage(), "Grown", "turn"),
        ["upgrade, asked for"] = () => new(new UpgradesPage(), "Missing", "then > Upgrade_Ask", JoinGuild),
        ["upgrade, wish refused"] = () => new(new UpgradesPage(), "Missing", "then > Refuses > Upgrade_Ask > wait", JoinGuild),
        ["upgrade, parts"] = () => new(new UpgradesPage(), "All", "then > 2nd UpgradeIngredientWidget > twice CraftableUpgrades_Button_Apply", Own(ResourceType.gold, 800)),
        ["upgrade, put in"] = () => new(new UpgradesPage(), "Ready", "then > twice ApplyUnitUpgradePopup_Apply", Own(ResourceType.gold, 20)),
        ["quest, chest"] = () => new(new QuestsPage(), "Chest", "twice QuestScreen_Open > ChestScreen_ShowAll > RewardPopup_Continue"),
        ["quest, gifts of two days"] = () => new(new QuestsPage(), "Done", "twice QuestScreen_DailyLoginBonusToday > hours 24 > twice QuestScreen_DailyLoginBonusToday"),
        ["quest, claimed"] = () => new(new QuestsPage(), "Done", "twice QuestScreen_Claim > Blocker > QuestScreen_GoTo"),
        ["quest, in a wide window"] = () => new(new QuestsPage(), "Done", "turn"),
        ["profile, frame that is locked"] = () => new(new ProfilePage(), "Avatars", "PlayerProfilePopup_Frames > 8th Touch > PlayerProfilePopup_Use > PlayerProfilePopup_Avatars > PlayerProfilePopup_Use"),
        ["profile, too short a name"] = () => new(new ProfilePage(), "Avatars", "Name > write Name Al > PlayerProfilePopup_Use > UI_Message_Popup_Button_Okay > write Name Alys > PlayerProfilePopup_Use"),
        ["profile, name"] = () => new(new ProfilePage(), "Avatars", "Name > write Name Wanderer > PlayerProfilePopup_Use"),
        ["profile, code that nobody knows"] = () => new(new SettingsPage(), "Account", "write TransferCode WRONGCODE > eye > Settings_TransferCode_Use"),
        ["profile, deletion and a change of mind"] = () => new(new SettingsPage(), "Account", "Settings_DeleteUserButton > 2nd UI_Message_Popup_Button_Okay > Button_Cancel"),
        ["profile, code for another device"] = () => new(new SettingsPage(), SettingsPage.OldAccount, "Settings_TransferCode_Show > back > Settings_TransferCode_Show"),
        ["profile, code that does not come"] = () => new(new SettingsPage(), SettingsPage.OldAccount, "IsSilent > Settings_TransferCode_Show > wait > wait > wait"),
        ["find, raid for an upgrade"] = () => new(new WhereToFindPage(), "Upgrade", "WhereToFind_Go now > twice BattlePreviewPopup_Raid > RaidRewardsScreen_Again > RaidRewardsScreen_Done"),
        ["find, legend"] = () => new(new WhereToFindPage(), "Nowhere", "then > WhereToFindLocationWidget", Find("skorrOverlord", "legendary")),
        ["find, later legend"] = () => new(new WhereToFindPage(), "Nowhere", "then > WhereToFindLocationWidget", Find("umbraCorvane", "legendary")),
        ["find, new hero"] = () => new(new WhereToFindPage(), "Nowhere", "then > 2nd WhereToFindLocationWidget", Find("sarmaMarrec", "heroRelease")),
        ["find, hero of a portal"] = () => new(new WhereToFindPage(), "Nowhere", "then > WhereToFindLocationWidget", Find("mirelVindrel", "specialPortal")),
        ["find, hero of a road"] = () => new(new WhereToFindPage(), "Nowhere", "then > 3rd WhereToFindLocationWidget", Find("vethruRancivor", "linearHero")),
        ["find, made"] = () => new(new WhereToFindPage(), "Craft", "then > twice CraftResourcesPopup_CraftAll", Own(ResourceType.gold, 150)),
        ["quests, ways"] = () => new(new QuestsPage(), "New", "QuestScreen_GoTo > back > 2nd QuestScreen_GoTo > back > 3rd QuestScreen_GoTo > back > 4th QuestScreen_GoTo"),
        ["quests, ways of a season"] = () => new(new MilestoneEventsPage(), "Season", "SeasonalEvent_Tabs_Missions > QuestScreen_GoTo > back > 2nd QuestScreen_GoTo"),
        ["quests, ways of a pass"] = () => new(new BattlePassesPage(), "Quests", "QuestScreen_GoTo > back > 2nd QuestScreen_GoTo"),
        ["quests, ways of a guild"] = () => new(new GuildsPage(), "Quests", "QuestScreen_GoTo > back > 2nd QuestScreen_GoTo"),
        ["quests, way of a legend"] = () => new(new HeroEventsPage(), "Legend", "QuestScreen_GoTo"),
        ["portal, rules"] = () => new(new PortalPage(), "Gate", "Row Portal_ExtraIn"),
        ["portal, chances"] = () => new(new PortalPage(), "Chances", "info > badge.dark"),
        ["news, campaign event"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("campaignEvent")),
        ["news, legend"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("legendary")),
        ["news, season"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("season")),
        ["news, portal"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("specialPortal")),
        ["news, road"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("linearHero")),
        ["news, machines"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("machines")),
        ["news, live matches"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("duels")),
        ["draft, a choice"] = () => new(new ChestScreenPage(), "Choice", "twice Drafting_Choose"),
        ["result, who has fallen"] = () => new(new BattleStartPage(), "Defeat without energy", "3rd HeroResultWidget"),
        ["item, the best one"] = () => new(new ItemsPage(), "Full", "Item_Forge"),
        ["reminder, to join a guild"] = () => new(new LiveEventsPage(), "Announced", "Home_Inbox > back > wait > back > Home_Inbox > back > wait > layout_button"),
        ["season, its coins"] = () => new(new MilestoneEventsPage(), "Quests of the season", "ResourceBarWidget"),
        ["raid, with one ticket"] = () => new(new BattleStartPage(), "A boss, and raids", "then > BattlePreviewPopup_Raid > RaidRewardsScreen_Again > UI_Message_Popup_Button_Okay", Own(ResourceType.raidTicket, 1)),
    };

    private static Dictionary<string, Func<Way>> All => field ??= new([.. _ways, .. _rareWays, .. _menuWays, .. _linkWays, .. _guildWays, .. _goodsWays]);

    public static TheoryData<string> Names => [.. All.Keys];

    [Theory, MemberData(nameof(Names))]
    public void TheDiaryOfWaysHolds(string name)
    {
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        Diary.Unroll();
        Terms.Start(Diary.Language);
        var way = All[name]();
        var menus = way.Page.Begin(way.State);
        for (var i = 0; i < 10; i++) world.Step(0.12f);
        var (lines, films) = new TapDiary(world, way.Page, name, _lines).Walk(way.Steps, () =>
        {
            way.Then!(way.Page, menus);
            menus.Refresh();
        });
        var faults = string.Join('\n', new[] { _lines.FindFaults(name, lines), _films.FindFaults(name, films) }.OfType<string>());
        Assert.True(faults.Length == 0, faults);
    }

    [Fact]
    public void EachLineOfTheDiaryBelongsToAWay() => Assert.Empty(_lines.Names.Concat(_films.Names).Select(it => it[..it.IndexOf(" => ", StringComparison.Ordinal)]).Except(All.Keys));

    private static Action<MenuPage, MenuSystems> Own(ResourceType type, int amount) => (_, menus) => menus.Player.resourceProgression.SetResourceLocally(type, amount);
    private static void Lead(MenuSystems menus) => menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;

    /// <summary>Messages of a guild's chat, a minute apart.</summary>
    private static void Tell(MenuSystems menus, params (GuildEventType Type, object Content)[] messages)
    {
        var chat = SceneObject.FindAll<GuildChatScreen>()[0];
        var (members, now) = (menus.Player.guildProgression.GetCurrentGuildState()!.Members, menus.Player.TimeSource.GetServerTimeUtcAsDateTime());
        foreach (var (i, (type, content)) in messages.Index())
            chat.HandleOnGuildChatMessageReceived(new GuildChatMessage(
                900 + i, type, now.AddMinutes(i - messages.Length), GuildChatUser.FromGuildMember(members[i + 1]), GuildChatUser.FromGuildMember(members[i + 2]),
                content as string ?? JsonConvert.SerializeObject(content)));
        chat.ScrollToBottom();
    }

    private static ReplayEventDto CreateReplay(GameMode mode) => new()
    {
        replayId = $"{mode}", battleVersion = new ActiveBuildSettings().GetBattleVersion(false), gameMode = mode,
        metaData = JsonConvert.SerializeObject(new GuildBossReplayMetaDataDto("vharrBossVanthrask", Rarity.Rare)),
    };

    private static void Wish(MenuSystems menus, bool isMine)
    {
        var chat = SceneObject.FindAll<GuildChatScreen>()[0];
        var who = GuildChatUser.FromGuildMember(menus.Player.guildProgression.GetCurrentGuildState()!.Members[isMine ? ^1 : 2]);
        chat.HandleOnGuildChatMessageReceived(new GuildGiftingRequestChatMessage(menus.Player.TimeSource.GetServerTimeUtcAsDateTime(), who, menus.Player.UpgradeProgression.GetUpgrade("upgHpC001")!)
        {
            RequestedAmount = 5, ReceivedAmount = 2, IsMine = isMine, RequestId = "wish", ResourceTypeReward = ResourceType.gold, ResourceRewardAmount = 20,
        });
        chat.ScrollToBottom();
    }

    private static Action<MenuPage, MenuSystems> WarEnded(Action<GuildWarEndOfWarRewardDto> change) => (page, menus) =>
    {
        GuildWarEndOfWarRewardDto reward = new()
        {
            season = 3, phase = 2, numWarsInSeason = 4, win = true, participated = true, rewardId = "chestRankTop", guildWarCurrency = 420, yourGuildName = "Lantern March",
            opponentGuildName = "Dawn Company", score = 21_350, opponentScore = 15_900, scoreFactorPercent = 150, finalScore = 32_025, rank = 4, previousRank = 7, currentSeasonEndRewardId = "chestRankTop",
        };
        change(reward);
        menus.guildWarsEndOfWarRewardPopup.Get()!.Show(reward, () => { });
    };

    private static Action<MenuPage, MenuSystems> Find(string hero, params string[] events) => (page, menus) =>
    {
        foreach (var name in events) MadeUpPlayer.BeginLiveEvent(page.Player, name);
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Shards, hero);
    };

    /// <summary>A duel was won since the arena was left.</summary>
    private static void WinDuel(MenuPage page, MenuSystems menus)
    {
        var arena = menus.Player.pvpProgression;
        var opponent = arena.GetLatestOpponents()![0];
        arena.LoadPvpBattle(opponent.encounterId, opponent.opponent.rating, opponent.opponent.position, result =>
        {
            var battle = ((StartBattleSuccessResult)result).Data;
            arena.StartPvpBattle(battle, menus.Player.UnitProgression.GetStrongestPlayerUnits(5), null);
            arena.CompletePvpBattle(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), opponent.encounterId, 0, 100);
        });
        page.Player.Services.Settle();
        menus.viewCommandExecutor.ToPvp(false);
    }

    private static void KillBoss(MenuPage page, MenuSystems menus)
    {
        menus.Player.guildBossProgression.CheatForwardToIndex(new(1), new(0));
        page.Player.Services.Settle();
    }

    private static void LeaveOutSurvival(MenuPage page, MenuSystems menus)
    {
        page.MadeUp.Answer<ISeasonalEventProgression>((asked, _) => asked is nameof(ISeasonalEventProgression.HasSurvivalModule) or nameof(ISeasonalEventProgression.HasLeaderboard) ? false : null);
        menus.viewCommandExecutor.ToSeasonalEvent(true);
    }

    private static void LookDuringBattle(MenuPage page, MenuSystems menus)
    {
        RunningBattle.IsActive = true;
        menus.viewCommandExecutor.ShowLiveEventPopup(page.Player.Data.liveEvents.liveEvents[^1]);
        RunningBattle.IsActive = false;
    }

    private static void LookAtFirstBattle(MenuPage page, MenuSystems menus) =>
        menus.viewCommandExecutor.ShowCampaignEventPreviewPopup(menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 0), null)!, _ => { }, () => { });

    private static void JoinGuild(MenuPage page, MenuSystems menus)
    {
        MadeUpPlayer.JoinGuild(page.Player);
        menus.applyUpgrade.Get()!.Refresh();
    }

    /// <summary>As at the next start.</summary>
    private static Action<MenuPage, MenuSystems> Announce(string liveEvent) => (page, menus) =>
    {
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        MadeUpPlayer.BeginLiveEvent(page.Player, liveEvent);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary();
    };

    private static void CollectPaidLane(MenuPage page, MenuSystems menus)
    {
        var pass = menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!;
        menus.Player.BattlePassProgression.UnlockPremiumLocally(pass.GetLiveEventId());
        MadeUpPlayer.ClaimAll(menus.Player, pass.GetPremiumTieredProgressLiveEventProgressionDataComponent()!.uuid);
    }

    /// <summary>Newer rules may bring some where things lie now.</summary>
    private static void PutChests(MenuPage page, MenuSystems menus)
    {
        var content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var track = menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent()!.GetNormalTieredProgressLiveEventProgressionDataComponent()!.progressRewardsConfigId;
        foreach (var tier in content.Config.loot.tieredProgressRewards![track].Where(it => it.HasReward())) tier.rewardStringOrChestId = new("chestHero");
        page.Player.TakeContent(content);
    }

    private static void BringNewHero(MenuPage page, MenuSystems menus)
    {
        MadeUpPlayer.WinBattles(page.Player, 45);
        MadeUpPlayer.BeginLiveEvent(page.Player, "heroRelease");
        menus.navigation.ToHeroDetails([menus.Player.UnitProgression.GetUnit("sarmaMarrec")], 0);
    }
}
