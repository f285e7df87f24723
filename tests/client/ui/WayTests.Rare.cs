/*
 * Holds a second table of named walks, for refusals, silence from the server, endings and changes
 * made by others. Most actions either alter the made-up player's data directly or replace single
 * answers of a progression interface, and then open or refresh the screen that reads them; that
 * order matters throughout. Steps such as "IsSilent" and "Refuses" stand ahead of the request they
 * are to affect, and the waits after it give the client time to react. LeaveToServer puts the
 * condition Always on each online feature, so that the rewards of the pass depend on the server's
 * word. Suspend and ShowRanking serve several walks.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

// What players meet less often: ends, second times, the last of something, and what others have done meanwhile
public sealed partial class WayTests
{
    /// <summary>
    /// Each entry is built only when its function is called, so the helpers it names are not run
    /// while the table is filled. As the entries are set by index, a key used twice would keep only
    /// the later walk.
    /// </summary>
    private static readonly Dictionary<string, Func<Way>> _rareWays = new()
    {
        ["guild, nobody is taken"] = () => new(
            new GuildsPage(), "Requests", "GuildRequest_Reject > GuildRequest_Reject > GuildRequest_Reject > GuildRequest_Reject > GuildRequest_Tab_Members > GuildRequest_Tab_Requests"),
        ["guild, suspended"] = () => new(new GuildsPage(), "Chat", "then > GuildsScreen_Suspended_Leave", Suspend),
        ["guild, its leader leaves"] = () => new(new GuildsPage(), "Members", "then > Guilds_LeaveGuildPopup_ConfirmButtonTitle > 2nd UI_Message_Popup_Button_Okay", (_, menus) => Lead(menus)),
        ["guild, the last one leaves"] = () => new(
            new GuildsPage(), "Members", "then > Guilds_LeaveGuildPopup_ConfirmButtonTitle",
            (_, menus) => menus.Player.guildProgression.GetCurrentGuildState()!.Members.RemoveAll(it => !it.IsMe)),
        ["guild, left once more"] = () => new(
            new GuildsPage(), "Members", "then > Guilds_LeaveGuildPopup_ConfirmButtonTitle",
            (page, _) => Change<IGuildProgression>(page, nameof(IGuildProgression.GetJoinCooldown), TimeSpan.FromHours(3))),
        ["guild, thrown out by others"] = () => new(new GuildsPage(), "Members", "then > UI_Message_Popup_Button_Okay", (_, menus) => menus.viewCommandExecutor.ShowGotKickedOutPopup()),
        ["guild, gifts of members"] = () => new(new GuildsPage(), "Chat", "then > Button_OK", (_, menus) =>
        {
            // The gifts are counted per member, 2 and 1, and the 3 handed over last is their sum,
            // so these numbers have to be changed together. The guild needs at least three
            // members, as places 1 and 2 are read.
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            menus.viewCommandExecutor.ShowGuildGiftsReceivedPopup(new() { [members[1]] = 2, [members[2]] = 1 }, menus.Player.UpgradeProgression.GetUpgrade("upgHpC001")!, 3);
        }),
        ["guild, demoted"] = () => new(new GuildsPage(), "Member", "then > GuildsScreen_EditMember_Demote > Guilds_PromoteMemberPopup_ConfirmButtonTitle", (_, menus) =>
        {
            // Looks for an officer other than the player, as a demotion needs somebody with a rank
            // to lose. If the guild had none, Find would give null and the next line would throw.
            var member = menus.Player.guildProgression.GetCurrentGuildState()!.Members.Find(it => it is { IsMe: false, role: GuildMemberRole.Officer })!;
            menus.viewCommandExecutor.ShowGuildMemberEditPopup(member.UserId);
        }),
        ["guild, founder without gold"] = () => new(
            new GuildsPage(), "Found", "write GuildsScreen_Create_Name Us > GuildsScreen_Create_Found > then > write GuildsScreen_Create_Name Night Owls > GuildsScreen_Create_Found",
            Own(ResourceType.gold, 0)),
        ["chat, two messages"] = () => new(
            new GuildsPage(), "Chat", "write GuildsScreen_Chat_Write Hello > GuildsScreen_Chat_Send > write GuildsScreen_Chat_Write   > GuildsScreen_Chat_Send"),
        ["boss, guild suspended"] = () => new(new GuildBossPage(), "Boss", "then", Suspend),
        ["boss, other views"] = () => new(new GuildBossPage(), "Boss", "GuildBoss_WhoHelps > PVP_Screen_Ranking > GuildBoss_Battles"),
        ["war, last line-up of a zone"] = () => new(new GuildWarsPage(), "Front", "then > Row GuildWars_BPP_GainableScoreAndZone", (_, menus) =>
        {
            // The zone is taken from the enemy's front, and its slots are changed in place, so the
            // popup opened below sees the same objects.
            var zone = menus.Player.GuildWarPhaseProgression.GetWarZone(FrontLineAffiliation.Enemy, 1)!;
            // Beats each line-up of the zone but one: all units in all slots of all parts go down
            // to 0 health, except those in slot 2 of the first part. That leaves exactly one
            // line-up standing, which is what makes it the last.
            foreach (var slot in zone.GetParts().SelectMany(part => part.warZoneSlots!).Where(it => it != zone.zonePart1!.warZoneSlots![2]))
                foreach (var unit in slot.defendingUnits!) unit.remainingHp = 0;
            // The 0 and 2 point to the part and slot spared above. If the spared slot changes,
            // these must change with it, or the preview would show a line-up that is already
            // beaten.
            menus.viewCommandExecutor.ShowGuildWarsBattlePreviewPopup(zone.zoneId!, 0, 2);
        }),
        ["war, a member too late for another battlefield"] = () => new(new GuildWarsPage(), "War", "Battlefield > Battlefield3 > GuildWars_BattlefieldSelection_Button_Confirm"),
        ["war, too late for another battlefield"] = () => new(new GuildWarsPage(), "War", "Battlefield > Battlefield3 > then > GuildWars_BattlefieldSelection_Button_Confirm", (_, menus) => Lead(menus)),
        ["war, line-up changed"] = () => new(new GuildWarsPage(), "Line-up", "GuildWars_LineUp_Clear > back > 2nd UI_Message_Popup_Button_Okay"),
        ["war, line-up left as it was"] = () => new(new GuildWarsPage(), "Line-up", "GuildWars_LineUp_Clear > back > UI_Message_Popup_Button_Okay > LineUpAct"),
        ["war, place claimed"] = () => new(new GuildWarsPage(), "Own front", "Zone_f42 > OpenZone > twice GuildWars_WarZone_Claim > wait"),
        ["war, the same defenders at another place"] = () => new(
            new GuildWarsPage(), "Own zone", "then > LineUpAct > GuildWars_GenericMessagePopup_Confirm > GuildWars_WarZone_Leave_Button > 2nd UI_Message_Popup_Button_Okay > GuildWars_WarZone_Claim",
            (page, _) => page.MadeUp.Server.Sayings["OCCUPY_GUILD_WAR_ZONE_PART"] = new object()),
        ["war, a place that only guards hold"] = () => new(
            new GuildWarsPage(), "Own zone", "then > GuildWars_WarZone_Leave_Button > 2nd UI_Message_Popup_Button_Okay > GuildWars_WarZone_Claim",
            (page, _) => page.MadeUp.Server.Sayings["OCCUPY_GUILD_WAR_ZONE_PART"] = new object()),
        ["war, a second place"] = () => new(new GuildWarsPage(), "Own zone", "back > Zone_f42 > OpenZone"),
        ["war, no ranking yet"] = () => new(new GuildWarsPage(), "Ranking", "then", (_, _) => ShowRanking(new() { season = 3, guildPosition = -1, top = [], local = [] })),
        ["war, not in the ranking"] = () => new(new GuildWarsPage(), "Ranking", "then", (page, _) =>
        {
            // Starts from a full ranking and takes away only the guild's own place: position -1
            // and no neighbours, while the top list stays filled. The walk before it has the top
            // list empty as well.
            var ranking = MadeUpWar.CreateLeaderboard(page.Player, MenuPage.Content);
            (ranking.guildPosition, ranking.local) = (-1, []);
            ShowRanking(ranking);
        }),
        ["war, among the first"] = () => new(new GuildWarsPage(), "Ranking", "then", (page, _) =>
        {
            // Here the guild is first, and its surroundings are the very list of the top, so both
            // halves of the view have the same guilds to show.
            var ranking = MadeUpWar.CreateLeaderboard(page.Player, MenuPage.Content);
            (ranking.guildPosition, ranking.local) = (1, ranking.top);
            ShowRanking(ranking);
        }),
        ["legend, all points won"] = () => new(new HeroEventsPage(), "Before a battle for the legend", "then", (page, menus) =>
        {
            // Only the objectives are borrowed from the first encounter of lane 1. The other
            // values are given by hand, so no battle has to be fought to reach this view.
            var encounter = menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0];
            menus.legendaryEventPreview.Get()!.ShowInGame(2, 30, 45, encounter.GetObjectives(), []);
        }),
        ["campaign event, last ticket"] = () => new(new CampaignEventPage(), "Before a battle", "then > BattlePreviewPopup_Raid > RaidRewardsScreen_Again > back", (page, menus) =>
        {
            // Set to one, not raised by one, so the number of tickets the made-up player had
            // before plays no part. It is done before the battle is looked at, so the preview
            // already finds the last ticket.
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 1);
            LookAtFirstBattle(page, menus);
        }),
        ["campaign event, a raid is left for the heroes"] = () => new(
            new CampaignEventPage(), "Map", "then > Level1 > BattlePreviewPopup_Raid > RaidRewardsScreen_Again > OutOfStaminaPopup_Heroes", (_, menus) =>
        {
            // Both parts are needed for the last step: energy that runs out after one raid, and a
            // hero waiting to join, so that the popup can lead to the heroes.
            var (energy, heroes) = (menus.Player.staminaProgression, menus.Player.UnitProgression);
            // Spends all but the price of the first standard battle. With 50 energy and a price of
            // 6 it spends 44 and leaves 6: enough for one raid, too little for the next. The
            // player must hold at least that price to begin with.
            energy.Spend(energy.GetCurrentAmount() - menus.Player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 0), null)!.Config.StaminaCost);
            // Picks the first hero who is not unlocked yet and adds one pending unlock under that
            // hero's id. First would throw if the player had them all.
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, heroes.GetAllUnits().First(hero => !heroes.HasUnitUnlocked(hero.Id)).Id, 1);
        }),
        ["news, at home"] = () => new(new HeroCollectionPage(), "Grown", "then > LiveEvent_Look", Announce("siege")),
        ["news, campaigns that are known"] = () => new(new HeroCollectionPage(), "Grown", "then", (page, menus) =>
        {
            // Null from such an answer means that the question is left to the usual object.
            // Answers.None is therefore needed to say that there really is no new campaign; a
            // plain null would let the ordinary answer through.
            page.MadeUp.Answer<ICampaignEventProgression>((asked, _) => asked == nameof(ICampaignEventProgression.GetNewEventCampaignId) ? Answers.None : null);
            // Announce only returns an action, so it is called at once with the same page and
            // menus. It comes after the changed answer, so that the news is shown with that answer
            // in place.
            Announce("campaignEvent")(page, menus);
        }),
        ["news, machines that are known"] = () => new(new HeroCollectionPage(), "Grown", "then", (page, menus) =>
        {
            // An empty list, not null, says that no machine is new, so code that goes through the
            // list still works.
            Change<IMachinesOfWarEventProgression>(page, nameof(IMachinesOfWarEventProgression.GetNewUnits), new List<string>());
            Announce("machines")(page, menus);
        }),
        ["modes, a run goes on"] = () => new(new MachinesOfWarPage(), "Before a raid", "then", (_, menus) => menus.viewCommandExecutor.ToBattleTab(true)),
        ["modes, a campaign is chosen"] = () => new(new CampaignEventPage(), "Map", "then", (_, menus) => menus.viewCommandExecutor.ToBattleTab(true)),
        ["modes, a war goes on"] = () => new(new GuildWarsPage(), "War", "then", (_, menus) => menus.viewCommandExecutor.ToBattleTab(true)),
        ["modes, events are over"] = () => new(new GameModesPage(), "What comes next", "then", (page, menus) =>
        {
            // The cast gives the bracketed list its element type, which foreach could not find out
            // by itself. All six events are begun before the battle tab is opened, so the tab is
            // built with them in place.
            foreach (var (name, days) in ((string, double)[])[("legendary", 7.5), ("linearHero", 6.5), ("season", 7.5), ("heroRelease", 14.5), ("duels", 3.2), ("campaignEvent", 4.5)]) MadeUpPlayer.BeginLiveEvent(page.Player, name, days);
            menus.viewCommandExecutor.ToBattleTab(true);
        }),
        ["map, a run begins"] = () => new(new MachinesMapPage(), "Before a run", "NextStep > twice NextStep > wait"),
        ["map, a run asked for with two taps"] = () => new(new MachinesMapPage(), "Before a run", "twice NextStep > wait"),
        ["map, a run cannot begin"] = () => new(new MachinesMapPage(), "Before a run", "Refuses > NextStep > NextStep > wait"),
        ["map, a gift is taken"] = () => new(new MachinesMapPage(), "A gift for all", "twice MoW_Map_Gift_Confirm > wait > wait"),
        ["hero, all books are read"] = () => new(
            new HeroDetailsPage(), "Books", "ButtonBook_xpBookCommon > HeroDetailsScreen_AllBooks > HeroDetailsScreen_ReadBooks_One > HeroDetailsScreen_ReadBooks_One"),
        ["hero, joins"] = () => new(new HeroDetailsPage(), "Locked", "then > twice HeroDetailsScreen_Recruit > twice BattleEndScreen_Continue", (_, menus) =>
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, menus.heroDetails.Get()!.GetCurrentUnit().Id, 1)),
        ["hero, ascends"] = () => new(new HeroCollectionPage(), "Grown", "then > HeroDetailsScreen_PromoteHeroButton > twice BattleEndScreen_Continue", (page, menus) =>
        {
            // Winning 45 battles brings the heroes far enough for one of them to be due for an
            // ascent. The search in the next step relies on it: if none were found, the hero would
            // be null and the walk would fail.
            MadeUpPlayer.WinBattles(page.Player, 45);
            var hero = menus.Player.UnitProgression.GetUnlockedUnits().Find(it => LevelGains.IsAscent(it, menus.Player))!;
            // Hands over exactly what the change costs, one resource after the other. The cap is
            // ignored, because a price above it would otherwise be cut down and the button could
            // not be used.
            foreach (var cost in hero.GetUnitProgressionChangeCosts()!) menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount, ignoreResourceCap: true);
            // Opened only now, with a list of one hero and index 0, so that the details are drawn
            // when the costs can already be paid.
            menus.navigation.ToHeroDetails([hero], 0);
        }),
        ["heroes, nobody is ready"] = () => new(new HeroCollectionPage(), "New", "HeroCollection_Ready"),
        ["heroes, only the elders call"] = () => new(new HeroCollectionPage(), "New", "then > HeroCollection_Ready", (page, menus) =>
        {
            // Only the mark on the tab is changed: it claims one improvement although none of the
            // new player's heroes has been made ready. The tab is then opened again to pick the
            // mark up.
            Change<IImprovementCalculator>(page, nameof(IImprovementCalculator.GetForHeroCollectionTab), ImprovementState.Green(1));
            menus.viewCommandExecutor.ToHeroCollectionTab(true);
        }),
        ["heroes, those who are ready"] = () => new(new HeroCollectionPage(), "Grown", "HeroCollection_Ready > SortMode_ByFaction > SortMode_ByPower"),
        ["summon, its event ends meanwhile"] = () => new(new PortalPage(), "Event", "Portal_One > hours 145 > UI_Message_Popup_Button_Okay"),
        ["guild, asked and seen again"] = () => new(new GuildsPage(), "Search", "5th GuildElementWidget > GuildsScreen_DetailsPopup_JoinButton_Title > back > Guilds_Search"),
        ["boss, others fight it"] = () => new(new GuildBossPage(), "Boss", "then > GuildBossScreenElementCurrentMiniBoss", (page, menus) =>
        {
            // The list is fetched once, while the answer below is worked out anew at each
            // question, so later changes to the members would show up in it.
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            // The number of fighters depends on the encounter asked about: index 0 gives two
            // members, index 1 gives three, and so on, but never more than the guild has. This
            // lets the bosses be told apart on screen. Other questions get null and so their usual
            // answer.
            page.MadeUp.Answer<IGuildBossProgression>((asked, given) => asked == nameof(IGuildBossProgression.GetCurrentlyFightingPlayers)
                ? members.Take(2 + ((EncounterIndex)given[0]!).GetIntValue()).Select(it => new GuildBossFightingPlayerData(default, (EncounterIndex)given[0]!, it.UserId, it.avatar, default)).ToList() : null);
        }),
        ["modes, the guild's place in its season"] = () => new(new GuildWarsPage(), "War", "then", (page, menus) =>
        {
            // A property is asked for through its getter, whose name is "get_" followed by the
            // property's name. With nameof alone the name would not match and the position would
            // stay as it was.
            Change<IGuildWarProgression>(page, $"get_{nameof(IGuildWarProgression.CurrentLeaderboardPosition)}", 3);
            menus.viewCommandExecutor.ToBattleTab(true);
        }),
        ["season, reward without an answer"] = () => new(new MilestoneEventsPage(), "Season", "IsSilent > then > wait > wait > wait > wait", (_, menus) =>
            menus.Player.TieredProgressRewardsProgression.CheatSetProgress(menus.Player.SeasonalEventProgression.GetTieredRewardEventModuleDataComponent()!.uuid, 300)),
        ["legend, a reward"] = () => new(new HeroEventsPage(), "Legend", "then > wait > wait > wait", (_, menus) =>
            menus.Player.TieredProgressRewardsProgression.CheatSetProgress(menus.Player.LegendaryEventProgression.GetTieredRewardEventModuleData()!.uuid, 300)),
        ["road, a chest on the way"] = () => new(new HeroEventsPage(), HeroEventsPage.RoadFought, "then > wait > ChestScreen_ShowAll > RewardPopup_Continue > wait", (_, menus) => HeroEventsPage.WinOnRoad(menus, 1, 100)),
        ["machine, played before"] = () => new(new MachinesOfWarPage(), "Choice", "then > 2nd MachineOfWarCard > 2nd MachineOfWarCard", (page, menus) =>
        {
            // At least two machines must be selectable, since the first and the second are given
            // different parts to play below.
            var machines = menus.Player.MachinesOfWarEventProgression.GetSelectableUnits();
            // The first machine has one of two tiers completed, the second counts as updated, and
            // none counts as new. The tiers are matched against the unit asked about, so for other
            // machines the case falls through to null and the usual answer stands.
            page.MadeUp.Answer<IMachinesOfWarEventProgression>((asked, given) => asked switch
            {
                nameof(IMachinesOfWarEventProgression.GetCompletedTiers) when machines[0].unitId!.Equals(given[0]) => new List<bool> { true, false },
                nameof(IMachinesOfWarEventProgression.GetUpdatedUnits) => new List<string> { machines[1].unitId! },
                nameof(IMachinesOfWarEventProgression.GetNewUnits) => new List<string>(), _ => null,
            });
        }),
        ["hero, at the end of the way"] = () => new(new HeroDetailsPage(), "Grown", "then > plate.gold > badge.dark", (page, menus) =>
        {
            // Finds the stored data of the hero now on screen and raises it step by step. The
            // progression must come first, because the highest rank is looked up for the
            // progression reached; the other way round, the hero would stop at the rank allowed by
            // the old one. Both loops end only because Evolve and Promote raise the values they
            // test.
            var (units, hero) = (menus.Player.UnitProgression, page.Player.Data.units.GetUnits().First(it => it.unitId == menus.heroDetails.Get()!.GetCurrentUnit().Id));
            while (hero.progressionIndex < units.GetMaxProgressionLevel(hero.unitId)) hero.Evolve();
            while (hero.rank < units.GetMaxRankForProgressionIndex(hero.progressionIndex, hero.unitId)) hero.Promote();
        }),
        ["hero, a rank with stars"] = () => new(new HeroDetailsPage(), "Rank", "then > HeroDetailsScreen_Promote > wait", (page, menus) =>
            page.Player.Data.units.GetUnits().First(it => it.unitId == menus.heroDetails.Get()!.GetCurrentUnit().Id).Evolve()),
        ["summon, better chances end"] = () => new(new PortalPage(), "Gate", "then > hours 60", (page, _) => MadeUpPlayer.BeginLiveEvent(page.Player, "portalBoost")),
        ["summon, a hero comes for certain"] = () => new(new PortalPage(), "Gate", "then > Portal_One > Confirm summon > Blocker > wait > BattleEndScreen_Continue", (_, menus) =>
        {
            // The same portal name is used for the counter and for the chances, so that the limit
            // read belongs to the counter being set.
            var (portal, products) = ("summoningPortal1", menus.Player.productsProgression);
            // Sets the misses to one short of the guarantee: if it comes at 30 rolls, 29 are
            // entered, and the single summon that follows is the certain one.
            menus.Player.LootProgression.SetMercyMisses(products.GetSummoningPortalMercyRoot(portal)!, new ShowDropChancesPopupCommand(menus).GetPortalChances(portal).Mercy!.totalRollsForGuaranteedHit - 1);
        }),
        ["portal, chances of whoever has all its heroes"] = () => new(new PortalPage(), "Gate", "then > Stack Portal_MercyShards > info", (page, _) => Change<IUnitProgression>(page, nameof(IUnitProgression.HasUnitUnlocked), true)),
        ["guild, grows"] = () => new(new GuildsPage(), "Chat", "then > wait > then > wait", (_, menus) =>
        {
            // Runs at both "then" steps, and each run adds one to the level it finds: from 4 to 5,
            // then to 6. The experience is set to 900 each time and does not add up.
            var guild = menus.Player.guildProgression.GetCurrentGuildState()!;
            (guild.Level, guild.Xp) = (new(guild.Level.GetValue() + 1), 900);
        }),
        ["guild, at its highest level"] = () => new(new GuildsPage(), "Chat", "then > GuildsScreen_Details", (page, _) =>
            Change<IGuildProgression>(page, nameof(IGuildProgression.IsMaxGuildLevel), true)),
        ["guild, somebody leaves"] = () => new(new GuildsPage(), "Members", "then > then", (_, menus) =>
        {
            // Runs twice, and each time removes whoever stands at place 1 by then, so two
            // different members leave. The list needs three members or more at the start.
            menus.Player.guildProgression.GetCurrentGuildState()!.Members.RemoveAt(1);
            // Changing the list directly tells nobody, so the open guild page is told by hand.
            menus.guildDetails.Get()!.HandleOnGuildStateChanged(false);
        }),
        ["guild, quests are not open yet"] = () => new(new GuildsPage(), "Chat", "then > GuildsScreen_Tab_Quests > GuildsScreen_Tab_Shop", (page, _) =>
            Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedGuildQuests), false)),
        ["guild, war is not open yet"] = () => new(new GuildWarsPage(), "The guild's page", "then > GameMode_Screen_GuildWars_Title", (page, _) =>
            Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedGuildWar), false)),
        ["guild, in a wide window"] = () => new(new GuildsPage(), "Edit", "turn > back > back > turn"),
        ["boss, hurt by others"] = () => new(new GuildBossPage(), "Boss", "then > wait", (_, menus) =>
        {
            // Takes the health off the first encounter's stored value, as if other members had
            // fought, and then has the open screen read it again. The amount is subtracted, not
            // set, so a second run would hurt the boss further.
            menus.Player.guildBossProgression.GetCurrentGuildBossSet()!.encounters![0].enemyHpLeft -= 9000;
            menus.guildBossScreen.Get()!.UpdateBossHealth();
        }),
        ["hero, announced"] = () => new(new HeroDetailsPage(), "Grown", "then > badge.dark > ActiveAbility", (_, menus) =>
            menus.navigation.ToHeroDetails([new AnnouncedHero(menus.heroDetails.Get()!.GetCurrentUnit())], 0)),
        ["hero, has learnt all"] = () => new(new HeroDetailsPage(), "Books", "then > HeroDetailsScreen_ReadBooks_One > CloseBooks", (_, menus) =>
            menus.Player.UnitProgression.GrantXpLocally(menus.heroDetails.Get()!.GetCurrentUnit().Id, 100_000)),
        ["new hero, who is there already"] = () => new(new MilestoneEventsPage(), "New hero", "then > wait > wait", (_, menus) =>
        {
            // The hero of the release event is the one unlocked here, so the event page has to
            // deal with a reward the player already owns.
            var hero = menus.Player.HeroReleaseEventProgression.GetUnlockableUnit()!;
            // The pending entry must exist before the unlocking below, which only turns entries
            // that are waiting into heroes.
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, hero.Id, 1);
            menus.Player.UnitProgression.UnlockAllPendingUnits();
        }),
        ["heroes, one of an event"] = () => new(new HeroCollectionPage(), "Grown", "then > SortMode_ByFaction", (page, menus) =>
        {
            // The wins and the event come before the sorting step, so the collection has both the
            // player's grown heroes and the event's hero to place. The 12 shards give that hero
            // some progress to show.
            MadeUpPlayer.WinBattles(page.Player, 45);
            MadeUpPlayer.BeginLiveEvent(page.Player, "heroRelease");
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreShards, 12);
        }),
        ["war, somebody attacks there"] = () => new(new GuildWarsPage(), "Preview", "then > GuildWars_WarView_GoToAttack_Button", (page, menus) =>
        {
            // One member of the player's own side is chosen, the fourth in the list, so at least
            // four are needed. The same person is used in both answers below.
            var attacker = menus.Player.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Friendly)!.guildWarGuildData!.members![3];
            // Two answers have to agree: the encounter that is going on names the attacker, and
            // the check for starting a battle refuses because of that same attacker. With only one
            // of them changed, the popup would get contradictory news.
            page.MadeUp.Answer<IGuildWarPhaseProgression>((asked, _) => asked switch
            {
                nameof(IGuildWarPhaseProgression.GetActiveEncounter) => new GuildWarActiveEncounterDto { userId = attacker.userId },
                nameof(IGuildWarPhaseProgression.CanStartGuildWarsBattle) => new ActiveEncounterCannotStartGuildWarsBattle(attacker), _ => null,
            });
            // The popup was open before the answers changed, so it is told of a new state by hand;
            // otherwise it would go on showing the old one.
            menus.guildWarsBattlePreviewPopup.Get()!.HandleOnGuildWarsStateChanged();
        }),
        ["war, last one of the season begins"] = () => new(new GuildWarsPage(), "Battlefields", "then > Battlefield1", (page, _) =>
            Change<IGuildWarProgression>(page, nameof(IGuildWarProgression.IsLastPhaseOfSeason), true)),
        ["war, only looked at"] = () => new(new GuildWarsPage(), "Something missing", "GuildWars_WelcomePopup_ContinueButton_Welcome > then > Zone_e10 > OpenZone > 2", (_, menus) => menus.viewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Enemy)),
        ["war, between its phases"] = () => new(new GuildWarsPage(), "Between wars", "then", (page, _) =>
        {
            // The times below are counted from the made-up server's clock, not the computer's, so
            // the gap lies around the moment the game takes for now.
            var now = page.Player.Progression.TimeSource.GetServerTimeUtcAsDateTime();
            // The old entries of phase 2 go first, since one of them could still cover the present
            // moment and close the gap. Other phases are left alone.
            page.Player.Data.guildWar.warSchedule!.RemoveAll(it => it.phase == 2);
            // Leaves a gap of four hours with now inside it. If it is 12:00, the preparation ended
            // at 11:00 and the war begins at 15:00, so neither is running.
            page.Player.Data.guildWar.warSchedule.AddRange(
            [
                new() { season = 3, phase = 2, type = GuildWarsStatus.Preparation, startDate = now.AddHours(-20).ToMillisSince1970Long(), endDate = now.AddHours(-1).ToMillisSince1970Long() },
                new() { season = 3, phase = 2, type = GuildWarsStatus.War, startDate = now.AddHours(3).ToMillisSince1970Long(), endDate = now.AddHours(40).ToMillisSince1970Long() },
            ]);
        }),
        ["legend, all battles won"] = () => new(new HeroEventsPage(), "Legend", "then", (page, menus) =>
        {
            // Serves two ends: it gives the highest possible score, and it answers whatever the
            // made-up encounter below does not.
            var battle = menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0];
            // The encounter is the real one seen through three changed answers: no points remain,
            // and both progress and high score equal the maximum. They have to fit together, since
            // a full score with points still open would be no finished battle.
            menus.viewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(Answers.Create<ILegendaryEventEncounterModel>((asked, _) => asked switch
            {
                nameof(ILegendaryEventEncounterModel.GetRemainingScorePoints) => 0, nameof(ILegendaryEventEncounterModel.GetCurrentProgress) => battle.GetMaxPossibleHighScore(),
                nameof(ILegendaryEventEncounterModel.GetCurrentHighScore) => battle.GetMaxPossibleHighScore(), _ => null,
            }, () => battle));
        }),
        ["machine, its abilities"] = () => new(new HeroDetailsPage(), "Machine", "then > HeroDetailsScreen_UpgradeAbility > wait", (_, menus) =>
        {
            // Gives nine of each upgrade instead of working out which ones the ability asks for.
            foreach (var upgrade in menus.Player.UpgradeProgression.GetUpgrades()) menus.Player.UpgradeProgression.AddUpgradeLocally(upgrade.Id, 9);
            // The other resources are granted exactly as the next ability step costs them, past
            // the cap if need be, so that the upgrade button can be used.
            foreach (var cost in menus.heroDetails.Get()!.GetCurrentUnit().AbilityUpgradeCosts(true).Resources) menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, cost.Amount, ignoreResourceCap: true);
        }),
        ["countries, in a wide window"] = () => new(new CountriesPage(), "Own", "turn"),
        ["signs, in a wide window"] = () => new(new CountriesPage(), "Emblem", "turn"),
        ["guild, promoted in its list"] = () => new(
            new GuildsPage(), "Members", "then > 5th GuildsScreen_EditMember > GuildsScreen_EditMember_Promote > Guilds_PromoteMemberPopup_ConfirmButtonTitle > back", (page, menus) =>
            {
                // The role is given to the local backend as well as to the client through Lead.
                // Both must agree, because the promotion is asked for on the client and answered
                // by the backend.
                page.Player.Services.localBackend!.SetGuildRole(GuildMemberRole.Leader);
                Lead(menus);
            }),
        ["campaign event, heroes are missing"] = () => new(new CampaignEventPage(), "The hard road", "then > Ce_Banner_UnlockCondition_Label > LinearHeroEvent_BattleContainer_Title > BattlePreviewPopup_Battle", (page, _) =>
            Change<IUnitProgression>(page, nameof(IUnitProgression.HasUnitUnlocked), false)),
        ["offers, over meanwhile"] = () => new(new ShopScreenPage(), "New offer", "Buy > then > ShopProductWidget_FreeCost", (page, _) => page.Player.Data.liveEvents.liveEvents.RemoveAll(it => it.liveEventId.GetStringValue() == "offers")),
        ["pass, rewards of the server"] = () => new(new BattlePassesPage(), "Climbing", "then > Inbox_ClaimAll > RewardPopup_Continue > wait > wait", LeaveToServer),
        ["pass, rewards of a silent server"] = () => new(new BattlePassesPage(), "Climbing", "then > IsSilent > Inbox_ClaimAll > RewardPopup_Continue > wait > wait > wait > wait > wait > wait", LeaveToServer),
        ["war, claiming without an answer"] = () => new(
            new GuildWarsPage(), "Own zone", "GuildWars_WarZone_Leave_Button > 2nd UI_Message_Popup_Button_Okay > IsSilent > GuildWars_WarZone_Claim > wait > wait > wait > wait > wait > wait"),
        ["war, claiming refused"] = () => new(new GuildWarsPage(), "Own zone", "GuildWars_WarZone_Leave_Button > 2nd UI_Message_Popup_Button_Okay > Refuses > GuildWars_WarZone_Claim > wait"),
        ["war, battlefield without an answer"] = () => new(
            new GuildWarsPage(), "Battlefields", "then > Battlefield1 > IsSilent > GuildWars_BattlefieldSelection_Button_Confirm > wait > wait > wait > wait > wait > wait", (_, menus) => Lead(menus)),
        ["war, battlefield refused"] = () => new(new GuildWarsPage(), "Battlefields", "then > Battlefield1 > Refuses > GuildWars_BattlefieldSelection_Button_Confirm > wait", (_, menus) => Lead(menus)),
        ["map, a run without an answer"] = () => new(new MachinesMapPage(), "Before a run", "NextStep > IsSilent > NextStep > wait > wait > wait > wait > wait"),
        ["chat, a battle without an answer"] = () => new(
            new GuildsPage(), "Chat", "then > IsSilent > GuildScreen_Chat_Replay_Play > wait > wait > wait > wait > wait > wait", (_, menus) => Tell(menus, (GuildEventType.Replay, CreateReplay(GameMode.PvP)))),
        ["hero, reset without an answer"] = () => new(new HeroDetailsPage(), "Grown", "IsSilent > then > wait > wait > wait", (_, menus) =>
            menus.viewCommandExecutor.ResetUnit(menus.heroDetails.Get()!.GetCurrentUnit().Id, () => { }, () => { }, () => { }, isCheat: false)),
        ["hero, begun anew without an answer"] = () => new(
            new CelebrationsPage(), "Way", "UnitReset_Confirmation_Popup_Title > wait > UnitReset_Summary_Popup_Button_Continue > IsSilent > 2nd UI_Message_Popup_Button_Okay > wait > wait > UI_Message_Popup_Button_Okay"),
        ["hero, a new beginning refused"] = () => new(
            new CelebrationsPage(), "Way", "UnitReset_Confirmation_Popup_Title > wait > UnitReset_Summary_Popup_Button_Continue > Refuses > 2nd UI_Message_Popup_Button_Okay > wait"),
        ["guild, founded without an answer"] = () => new(
            new GuildsPage(), "Found", "then > write GuildsScreen_Create_Name Night Owls > IsSilent > GuildsScreen_Create_Found > wait > wait > wait > wait > wait > wait", Own(ResourceType.gold, 1000)),
        ["elders, nothing left to sell"] = () => new(new ShopScreenPage(), "Selling shards", "then", (page, _) =>
            page.MadeUp.Answer<IElderShopProgression>((asked, _) => asked == nameof(IElderShopProgression.GetEligibleUnitsAndExcessShards) ? new List<EligibleUnitAndExcessShards>() : null)),
    };

    /// <summary>All that it can decide is known only there.</summary>
    private static void LeaveToServer(MenuPage page, MenuSystems menus) => ((OnlineFeatureDecider)menus.Player.OnlineFeatureDecider).UpdateConfig(new()
    {
        features = Enum.GetValues<OnlineFeature>().ToDictionary(it => it, _ => new OnlineConditionsDto { onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = "" } }),
    }, MenuPage.Content.Config.loot);

    /// <summary>
    /// Has the shape of a walk's action, so it can be passed by name, though it needs only the
    /// menus. It changes the state and opens nothing; what is seen of it depends on the page
    /// already shown, the chat or the boss.
    /// </summary>
    private static void Suspend(MenuPage page, MenuSystems menus)
    {
        // The player must be in a guild, as there is no state to change otherwise. The flag and
        // the message are set together, so that the suspension comes with a reason to show.
        var guild = menus.Player.guildProgression.GetCurrentGuildState()!;
        (guild.IsSuspended, guild.GuildSuspended) = (true, new() { message = "Somebody has cheated." });
    }

    /// <summary>
    /// Feeds the ranking straight to the view on screen instead of asking the server. Several such
    /// views may exist, so the first active one is taken; First throws if none is, which is why the
    /// walks open the ranking before "then".
    /// </summary>
    private static void ShowRanking(GuildWarLeaderboardDto ranking) => SceneObject.FindAll<GuildWarsLeaderboardView>().First(it => it.ActiveAndEnabled).Show(ranking);
}
