/*
 * Builds ways through the guild, chat, guild boss and guild war menus, each from a page, the state
 * that page starts in, a line of steps joined by " > " and, where needed, a deed. Building a Way
 * runs no deed: the deed runs whenever the steps reach the word then, so a way with several of
 * them repeats one deed or walks through the list given to InTurn. Deeds change the player's data
 * or the made-up answers and afterwards open or refresh the menu, because a menu opened earlier
 * would show the old state. LeaveGuild, PlaceOfGuild and EndQuest are deeds, or makers of deeds,
 * that several entries share.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

// What members of a guild meet because of others, of its rank, or of what they lack themselves
public sealed partial class WayTests
{
    /// <summary>
    /// The key says what the player meets, and the value is a function, so every call builds a
    /// fresh Way with its own captured counters and variables. Entries are set through the indexer:
    /// a second entry with the same key would silently replace the first instead of failing. An
    /// entry without a deed must not have then among its steps.
    /// </summary>
    private static readonly Dictionary<string, Func<Way>> _guildWays = new()
    {
        ["guild, a quest that is done"] = () => new(new GuildsPage(), "Quests", "then > twice QuestScreen_Claim", (page, menus) => EndQuest(menus)),
        ["guild, a quest that brings more than coins"] = () => new(new GuildsPage(), "Quests", "then > QuestScreen_Claim > ChestScreen_ShowAll > RewardPopup_Continue", (page, menus) => EndQuest(menus, Reward.ForUpgrade("upgHpC001", 2))),
        ["guild, a quest begun before the player came"] = () => new(new GuildsPage(), "Quests", "then > GuildMissions_Participants > back > then", InTurn(
            (_, menus) => menus.Player.guildProgression.GetCurrentGuildState()!.Quests[0].isParticipationLocked = true, (_, menus) => EndQuest(menus))),
        ["guild, no quest is left"] = () => new(new GuildsPage(), "Quests", "then", (_, menus) => menus.Player.guildProgression.GetCurrentGuildState()!.Quests.Clear()),
        ["guild, who has done what for a quest"] = () => new(new GuildsPage(), "Quests", "then > GuildMissions_Participants > 3rd GuildMissionParticipantWidget", (page, menus) =>
        {
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            // The order fixes what each row gets below: another member, an id that belongs to
            // nobody in the guild, the player, and one more member. The guild therefore needs the
            // player and at least two others at places 1 and 2.
            string[] who = [members[1].UserId, "somebody-who-left", members.Find(it => it.IsMe)!.UserId, members[2].UserId];
            // The amount falls with the place in the list: 5 - 2 * i gives 5, 3 and 1 for the
            // first three, while the fourth (i == 3) gets an empty list and so has no progress at
            // all. The answer must be in place before the GuildMissions_Participants step asks for
            // it.
            page.MadeUp.Server.Sayings["FETCH_QUEST_PARTICIPANTS"] = new FetchQuestParticipantsResponseDto
            {
                participants = [.. who.Select((id, i) => new QuestParticipantDto { playerId = id, taskProgress = i == 3 ? [] : [new() { taskIndex = 0, amount = 5 - 2 * i }] })],
            };
        }),
        ["guild, a member has left meanwhile"] = () => new(new GuildsPage(), "Member", "then > GuildsScreen_EditMember_Promote", (_, menus) =>
            menus.Player.guildProgression.GetCurrentGuildState()!.Members.RemoveAll(it => !it.IsMe)),
        ["guild, renamed by somebody else"] = () => new(new GuildsPage(), "Edit", "then > GuildsScreen_Create_Save > GuildsScreen_Create_Save", (_, menus) =>
        {
            var guild = menus.Player.guildProgression.GetCurrentGuildState()!;
            // The id goes back in unchanged, so it is still the same guild and only its name
            // differs. The edit form is already open at that moment, which is why the rename is
            // made in the data behind it and the steps then save twice.
            guild.SetIdAndName(guild.Id, "Night Owls");
            guild.NameChangesAmount = 99;
        }),
        ["war, begins while a line-up is changed"] = () => new(new GuildWarsPage(), "Line-up", "GuildWars_LineUp_Clear > hours 21 > UI_Message_Popup_Button_Okay"),
        ["war, begins before an answer"] = () => new(new GuildWarsPage(), "Line-up", "GuildWars_LineUp_Clear > back > hours 21 > UI_Message_Popup_Button_Okay"),
        ["guild, too short a name"] = () => new(new GuildsPage(), "Edit", "write GuildsScreen_Create_Name X > GuildsScreen_Create_Save"),
        ["guild, before there are any for the player"] = () => new(new GuildsPage(), "Locked", "then > GuildsScreen_DetailsPopup_JoinButton_Title", (page, menus) =>
        {
            // This guild is opened by its id and not through the search, since the page stands in
            // its Locked state. Settle follows so that the popup is filled before the next step
            // looks for its join button.
            menus.viewCommandExecutor.ShowGuildDetailsPopup("saltandash");
            page.Player.Services.Settle();
        }),
        ["guild, asking refused"] = () => new(new GuildsPage(), "Search", "5th GuildElementWidget > Refuses > GuildsScreen_DetailsPopup_JoinButton_Title > wait"),
        ["guild, sending somebody away refused"] = () => new(new GuildsPage(), "Requests", "Refuses > GuildRequest_Reject > wait"),
        ["guild, search in a country"] = () => new(new GuildsPage(), "Search", "SelectableFlagElement > 9th SelectableFlagElement > Button_OK"),
        ["guild, gifts came while the player was away"] = () => new(new GuildsPage(), "Chat", "then", (page, menus) =>
        {
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            // The made-up answer names one giver with 2 gifts, so the total passed last is 2 as
            // well. Keep the two in step when adding givers. It has to be set before the chat is
            // opened again below, because that is when the gifts are looked for.
            Change<IGuildProgression>(page, nameof(IGuildProgression.GetNewGuildDonationsToMe), new NewGuildDonationsToMe(menus.Player.UpgradeProgression.GetUpgrade("upgHpC001")!, new() { [members[1]] = 2 }, 2));
            // Without this reset the popup would count as shown already, and coming back to the
            // chat would not bring it up.
            menus.GuildNews.GiftReceivedPopupShown = false;
            // The page already stands in the chat, so the deed goes home first to make the next
            // call a real arrival.
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
        }),
        ["guild, a favour is returned"] = () => new(
            new GuildsPage(), "Shop",
            "Stack GuildCommunityRewardsPopup_Title > GuildCommunityRewardsPopup_ReturnFavor > wait > 6th Buy > ShopProductWidget_FreeCost > RewardPopup_Continue > Stack GuildCommunityRewardsPopup_Title > GuildCommunityRewardsPopup_ReturnFavor"),
        ["guild, opened in a wide window"] = () => new(new GuildsPage(), "Quests", "turn > then > GuildMissions_Participants", (_, menus) =>
        {
            // The turn step has come before this deed, so leaving and entering again makes the
            // quests open in the wide window instead of only being stretched to it.
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Quests);
        }),
        ["guild, asked with two taps"] = () => new(new GuildsPage(), "Search", "5th GuildElementWidget > twice GuildsScreen_DetailsPopup_JoinButton_Title > wait"),
        ["guild, somebody is sent away with two taps"] = () => new(new GuildsPage(), "Requests", "twice GuildRequest_Reject"),
        ["chat, a gift with two taps"] = () => new(new GuildsPage(), "Chat", "twice GuildsScreen_Chat_Give"),
        ["chat, a gift"] = () => new(new GuildsPage(), "Chat", "GuildsScreen_Chat_Give"),
        ["chat, a gift refused"] = () => new(new GuildsPage(), "Chat", "Refuses > GuildsScreen_Chat_Give"),
        ["chat, the line breaks"] = () => new(new GuildsPage(), "Chat", "then > then > then", InTurn([.. new[] { ConnectionStatus.Offline, ConnectionStatus.Connecting, ConnectionStatus.Connected }.Select(
            status => (Action<MenuPage, MenuSystems>)((_, _) => Engine.SceneObject.FindAll<GuildChatScreen>()[0].HandleOnGuildChatConnectionStatusChanged(status)))])),

        ["boss, its season has not begun"] = () => new(new GuildsPage(), "Chat", "then > PVP_Screen_Ranking", (page, menus) =>
        {
            // The state is changed before the boss screen is opened, so the screen meets a season
            // that has not begun from its first moment on.
            Change<IGuildBossProgression>(page, nameof(IGuildBossProgression.GetCurrentState), GuildBossLogicState.NextSeasonDidNotStartYet);
            menus.viewCommandExecutor.ToGuildBoss(true, false);
        }),
        ["boss, what a season brings"] = () => new(new GuildBossPage(), "Ranking", "PVP_Screen_SeasonRewards"),
        ["boss, not in the ranking yet"] = () => new(new GuildBossPage(), "Ranking", "then > GuildBoss_Battles > PVP_Screen_Ranking", (page, menus) =>
        {
            var answer = page.Player.Data.guildBoss.SeasonLeaderboardData!;
            // This is the answer held in the player's own data, not a copy, so the changes below
            // stay for the rest of the way. The position becomes -1, the list around the guild is
            // emptied, and the top is cut to its first two entries, which must exist.
            var ranking = answer.leaderboard!;
            (ranking.guildPosition, ranking.local, ranking.top) = (-1, [], ranking.top![..2]);
            ranking.top[0].loopIndex = 2;
            // The changed answer is handed out as a finished task, so the screen has it without
            // waiting. Both visits to the ranking, before and after GuildBoss_Battles, get the
            // same object.
            Change<IGuildBossProgression>(page, nameof(IGuildBossProgression.RequestSeasonLeaderboardAsync), Task.FromResult(new FetchResult<GetGuildSeasonLeaderboardResponseDto>(answer)));
        }),
        ["boss, falls while somebody prepares"] = () => new(new GuildBossPage(), "Briefing", "then > wait", (_, menus) => menus.Player.guildBossProgression.CheatDealDamage(1_000_000, new(0))),
        ["boss, a guard falls while somebody prepares"] = () => new(new GuildBossPage(), "Guard", "then > GuildBoss_Bomb > GuildBoss_Attack > back", (_, menus) =>
            menus.Player.guildBossProgression.CheatDealDamage(1_000_000, new(1))),
        ["boss, falls while somebody looks at a guard"] = () => new(new GuildBossPage(), "Guard", "then > wait", (page, menus) =>
        {
            // Index 0 is the boss itself and index 1 and above are its guards, so here the boss
            // falls although the popup that is open belongs to a guard.
            menus.Player.guildBossProgression.CheatDealDamage(1_000_000, new(0));
            page.Player.Services.Settle();
        }),
        ["boss, the guild is left before an attack"] = () => new(new GuildBossPage(), "Briefing", "then > wait", LeaveGuild),
        ["boss, weaker without its guards"] = () => new(new GuildBossPage(), "Boss", "then > GuildBoss_Attack > 2nd AbilityWidget > GuildBossSupportingBattleHealthBarStatDivider", (page, menus) =>
        {
            var boss = menus.Player.guildBossProgression;
            // Skip(1) leaves out the boss, which is the first encounter, and every guard takes
            // 1,000,000 damage. Each is addressed by its own Index and not by its place in the
            // loop, which starts one later than the list.
            foreach (var guard in boss.GetCurrentBossEncounter()!.Parent.Encounters.Skip(1)) boss.CheatDealDamage(1_000_000, guard.Index);
            page.Player.Services.Settle();
        }),
        ["boss, no line for an attack"] = () => new(new GuildBossPage(), "Briefing", "then > GuildBoss_Attack > GuildBoss_Bomb", (page, _) =>
            page.MadeUp.Answer<IGuildBossProgression>((asked, _) => asked switch
            {
                nameof(IGuildBossProgression.CanStartBattle) => CanStartBattle.Offline, nameof(IGuildBossProgression.CanDealBombDamage) => CanDealBombDamage.Offline, _ => null,
            })),
        ["boss, who did how much"] = () => new(new GuildBossPage(), "Contributions", "then > GuildBossEncounterDamageLeaderboardEntryWidget", (_, menus) =>
        {
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            // The entries are given straight to the view. The first belongs to nobody in the guild
            // and has no displayName, so the row must cope without either; it also splits its
            // damage, 300 to the boss and 40 to the crystals. The second is the player, marked
            // with me, with 900 from 3 battles.
            menus.guildBossContributions.Get()!.Show(
            [
                new() { Player = new() { userId = "somebody-who-left" }, BossDamage = 300, CrystalDamage = 40, AmountOfBattles = 1 },
                new() { Player = new() { userId = members.Find(it => it.IsMe)!.UserId, displayName = "Emrys", me = true }, BossDamage = 900, AmountOfBattles = 3 },
            ], "vharrBossVanthrask");
        }),

        ["war, a machine defends"] = () => new(new GuildWarsPage(), "Preview", "then > back", (_, menus) =>
        {
            var zone = menus.Player.GuildWarPhaseProgression.GetWarZone(FrontLineAffiliation.Enemy, 1)!;
            // The third slot of the zone gets the machine, so that slot must exist in the made-up
            // war.
            zone.zonePart1!.warZoneSlots![2].defendingMachineOfWar = new() { unitInfo = new() { id = "vharrPustrak" }, power = 400 };
            // The data was changed directly and nothing has announced it, so the open popup is
            // told by hand to read the war again.
            menus.guildWarsBattlePreviewPopup.Get()!.HandleOnGuildWarsStateChanged();
        }),
        ["war, only guards defend"] = () => new(new GuildWarsPage(), "Preview", "then > 2nd nameless", (_, menus) =>
        {
            // With no user occupying it, the first part of the zone has only its guards left. The
            // popup is open already and needs the call below to notice.
            menus.Player.GuildWarPhaseProgression.GetWarZone(FrontLineAffiliation.Enemy, 1)!.zonePart1!.occupiedByUserId = null;
            menus.guildWarsBattlePreviewPopup.Get()!.HandleOnGuildWarsStateChanged();
        }),
        ["war, others attack"] = () => new(new GuildWarsPage(), "Front", "then > Zone_e01 > LineUpAct", (_, menus) =>
        {
            var war = menus.Player.GuildWarPhaseProgression;
            // The attacker is the fourth member on the friendly side, and the encounter starts at
            // the player's current server time in milliseconds, so it counts as running now. The
            // zone index 1 used here belongs to the zone that the next step opens, Zone_e01.
            war.GetWarZone(FrontLineAffiliation.Enemy, 1)!.zonePart1!.warZoneSlots![2].activeEncounter = new()
            {
                userId = war.GetTeamData(FrontLineAffiliation.Friendly)!.guildWarGuildData!.members![3].userId, createdOn = menus.Player.TimeSource.GetServerTimeUtcAsDateTime().ToMillisSince1970Long(),
            };
        }),
        ["war, the guild is left on its map"] = () => new(new GuildWarsPage(), "Front", "then > wait", LeaveGuild),
        ["war, a zone that has fallen"] = () => new(new GuildWarsPage(), "Front", "Zone_e00 > OpenZone"),
        ["war, not experienced enough"] = () => new(new GuildWarsPage(), "War", "then", (page, menus) =>
        {
            // The required level is raised before the welcome popup is asked for, since the popup
            // decides from this value what to tell the player.
            page.Player.Data.guildWar.guildWarEligibility!.minPowerLevel = 40;
            menus.viewCommandExecutor.ShowGuildWarsWelcomePopupIfNecessary();
        }),
        ["war, enlists by itself"] = () => new(new GuildWarsPage(), "War", "then > GuildWars_AutoOptIn > GuildWars_AutoOptIn", (page, _) => MadeUpWar.Begin(page.Player, MenuPage.Content).personalState!.attemptsLeft = 1),
        ["war, a member stays after all"] = () => new(new GuildWarsPage(), "Somebody moves", "then > GuildWars_WarZone_SwitchPlayer_Button", (_, menus) =>
            menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Friendly, menus.Player.GuildWarPreparationPhaseProgression.GetMyWarZone()!.Value.FlatIndex)),
        ["war, opened in a wide window"] = () => new(new GuildWarsPage(), "War", "turn > then", (_, menus) =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToGuildWars(true);
        }),
        ["war, log of what concerns oneself"] = () => new(new GuildWarsPage(), "War", "then > Filter > Item 2 > Filter > Item 3 > Filter > Item 0", (page, menus) =>
        {
            var (log, me) = (MadeUpWar.CreateLog(page.Player), menus.Player.guildProgression.GetMyGuildMember()!.UserId);
            // Arguments are evaluated before Add runs, so ^1 is the last entry of the made-up log
            // and not the new one. The new entry shares its time, and it moves the player by the
            // hand of another user, which gives the filter something that concerns oneself without
            // being one's own deed.
            log.activityLogs!.Add(new PlayerMovedGuildWarActivityLogEntryDto { userId = "enemy1", movedUserId = me, teamIndex = 1, createdOn = log.activityLogs[^1].createdOn });
            menus.viewCommandExecutor.ShowGuildWarsWarStatusPopup(showActivityTab: true);
            page.Player.Services.Settle();
            // The popup opens and settles first, and the made-up log goes in last, so nothing that
            // was loaded on opening replaces it.
            menus.guildWarsWarStatusPopup.Get()!.ShowLog(log);
        }),
        ["war, attacked with two taps"] = () => new(new GuildWarsPage(), "Preview", "twice GuildWars_WarView_GoToAttack_Button"),
        ["war, a place left with two taps"] = () => new(new GuildWarsPage(), "Own zone", "GuildWars_WarZone_Leave_Button > twice 2nd UI_Message_Popup_Button_Okay"),
        ["boss, attacked with two taps"] = () => new(new GuildBossPage(), "Boss", "twice GuildBoss_Attack"),
        ["war, a full line-up"] = () => new(new GuildWarsPage(), "Line-up", "GuildWars_LineUp_Fill > GuildWars_LineUp_Clear > GuildWars_LineUp_Fill > GuildWars_LineUp_Fill"),
        ["war, its place in the list of modes"] = () => new(new GuildWarsPage(), "War", "then > then > then", InTurn(
            (_, menus) => menus.viewCommandExecutor.ToBattleTab(true), PlaceOfGuild(-1), PlaceOfGuild(0))),
        ["war, no ranking without one"] = () => new(new GuildWarsPage(), "Without a guild", "back > PVP_Screen_Ranking"),
        ["war, a machine for a line-up"] = () => new(new GuildWarsPage(), "Line-up", "then > GuildWars_LineUp_Machine > ButtonPortrait_vharrPustrak > ButtonPortrait_vharrPustrak", (_, menus) => GetMachine(menus)),
        ["war, log of battles"] = () => new(new GuildWarsPage(), "Log", "then", (page, menus) =>
        {
            var (log, members) = (MadeUpWar.CreateLog(page.Player), menus.Player.guildProgression.GetCurrentGuildState()!.Members);
            // The last finished battle serves as the pattern for the entries below; Last throws if
            // the made-up log holds none. It is changed in place, so the log itself now shows the
            // player against a defending machine.
            var lost = log.activityLogs!.OfType<BattleFinishedGuildWarActivityLogEntryDto>().Last();
            lost.defender!.machineOfWar = new() { unitId = "vharrPustrak" };
            lost.userId = members.Find(it => it.IsMe)!.UserId;
            // The abandoned battle borrows time, zone and defender from the one above. The
            // defender is the same object, so it brings the machine along, and a later change to
            // it would show in both entries.
            log.activityLogs!.Add(new BattleFinishedGuildWarActivityLogEntryDto { abandoned = true, userId = members[2].UserId, teamIndex = 1, createdOn = lost.createdOn, zone = lost.zone, defender = lost.defender });
            log.activityLogs.Add(new WipeoutGuildWarActivityLogEntryDto { userId = members[2].UserId, teamIndex = 1, createdOn = lost.createdOn });
            menus.guildWarsWarStatusPopup.Get()!.ShowLog(log);
        }),
        ["war, to goods of its shop"] = () => new(new GuildWarsPage(), "War", "then", (_, menus) => menus.viewCommandExecutor.ToGuildWars(true, goToShop: true, displayLocationToFocusOn: "guildWarsShopMerchant")),
        ["war, other goods in its shop"] = () => new(new GuildWarsPage(), "War", "then > then > Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay", InTurn(
            (_, menus) => menus.viewCommandExecutor.ToGuildWars(true, goToShop: true),
            (_, menus) => menus.guildWarsScreen.Get()!.GetInChildren<Engine.ScrollRect>()[0].ScrollToBottom())),
    };

    /// <summary>
    /// Serves as a deed itself, passed by name to a boss way and a war way. Both stand on a screen
    /// that needs a guild, and the wait step after it gives the menus time to react.
    /// </summary>
    private static void LeaveGuild(MenuPage page, MenuSystems menus)
    {
        menus.Player.guildProgression.LeaveGuild(null);
        page.Player.Services.Settle();
    }

    /// <summary>
    /// Gives back a deed instead of acting at once, so InTurn can line up several places. The
    /// property is answered through its getter, whose name is the property name with get_ in front;
    /// nameof alone would name no method. The way that uses it goes from -1 to 0, with the battle
    /// tab already open.
    /// </summary>
    private static Action<MenuPage, MenuSystems> PlaceOfGuild(int place) => (page, _) => Change<IGuildWarProgression>(page, $"get_{nameof(IGuildWarProgression.CurrentLeaderboardPosition)}", place);

    /// <summary>As the server tells it.</summary>
    private static void EndQuest(MenuSystems menus, params Reward[] more)
    {
        var guild = menus.Player.guildProgression.GetCurrentGuildState()!;
        // Calls the handler of the guild event directly, for the first quest of the list, so the
        // guild must still have one. The rewards always begin with 40 guildCredits and then take
        // what the caller adds: with no extras there is one reward, with the upgrade of "a quest
        // that brings more than coins" there are two. Xp and level repeat what the guild has
        // already, so no rise in level mixes into the way.
        menus.Player.guildQuestProgression.OnGuildQuestClaimedByGuildGuildEvent(guild, new()
        {
            questId = guild.Quests[0].id, claimedAt = TimeManager.ServerTimeUtc().ToMillisecondTimestamp<Server>(), participationPosition = 2,
            participationRewards = [Reward.ForResource(ResourceType.guildCredits, 40).ToRewardDto(), .. more.Select(it => it.ToRewardDto())], currentGuildXp = guild.Xp, currentGuildLevel = guild.Level,
        });
    }
}
