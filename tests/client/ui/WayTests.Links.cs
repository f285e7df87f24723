/*
 * Builds ways that lead from one menu to another: links from quests and missing resources,
 * letters, codes, live matches and the events of the battle tab. A way that visits many places
 * makes its steps from the length of its list, one then for each item, and gives InTurn one deed
 * for each item, so the two counts match by construction. FollowLinks does this for links and puts
 * a deed in front that lets the player join a guild; Look makes the deeds that open the popup for
 * a resource. The remaining entries prepare data or made-up answers first and open the menu last,
 * because the menu reads them when it opens.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

// From advice to the places that it names, and from one map to another
public sealed partial class WayTests
{
    /// <summary>
    /// The values are functions, so the counters and variables captured inside, such as next or
    /// network, start afresh with each Way. In the two link entries the list may be extended
    /// freely: FollowLinks counts it, adding one step for joining the guild, so 13 places give 14
    /// steps. The places are made only when their step runs, and so see the player as he is by
    /// then.
    /// </summary>
    private static readonly Dictionary<string, Func<Way>> _linkWays = new()
    {
        ["links, of quests"] = () => FollowLinks(menus => menus.viewCommandExecutor.GoToQuestQuickLink, [
            _ => new WhereToFind_GuildBossSeasonCrateLocation_Data(), _ => new WhereToFind_GuildBossLocation_Data(), _ => new WhereToFind_TreasureBeachLocation_Data(1),
            _ => new WhereToFind_WavesLocation_Data(2, WhereToFindWavesLocationType.QuickLink, null, null, null), _ => new WhereToFind_PvpLocation_Data(),
            player => new WhereToFind_LinearHeroEventLocation_Data(player.LinearHeroEventProgression, null, null, LinearHeroEventLocationViewType.QuickLinks),
            player => new WhereToFind_LegendaryEventLocation_Data(player.LegendaryEventProgression, 0), _ => new WhereToFind_SyncPvpLocation_Data(),
            _ => new WhereToFind_HeroDetailScreenOverview_Data(), _ => new WhereToFind_HeroDetailScreenOfSpecificHero_Data("vethruCorruskar"), _ => new WhereToFind_GuildScreen_Data(),
            _ => new WhereToFind_ResourceCraftingLocation_Data(ResourceCategory.abilityTokenRare, "Chaos"),
            player => new WhereToFind_CampaignEventLocation(default, player.CampaignEventProgression.GetBattle(new(CampaignEventDifficultyMode.Standard, 2), null)!, true),
        ]),
        ["links, of what is missing"] = () => FollowLinks(menus => link => menus.viewCommandExecutor.GetWayTo(link.Source())!(), [
            _ => new WhereToFind_CampaignChestLocation_Data("campaign1", CampaignType.Standard, 0), _ => new WhereToFind_GuildBossCrateLocation_Data(), _ => new WhereToFind_GuildBossSeasonCrateLocation_Data(),
            _ => new WhereToFind_HeroReleaseEventLocation_Data(), _ => new WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data(), _ => new WhereToFind_PvpGeneralRewardLocation_Data(ResourceCategory.Global, ResourceType.gold),
            _ => new WhereToFind_PvpSeasonChestLocation_Data([0]), _ => new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.RegularQuest), _ => new WhereToFind_SummoningPortalLocation(ResourceCategory.Shards, null),
            _ => new WhereToFind_CampaignEventCrate(default), _ => new WhereToFind_WavesProgressChestReward_Data(), _ => new WhereToFind_WavesLocation_Data(1, WhereToFindWavesLocationType.QuickLink, null, null, null),
            _ => new WhereToFind_TreasureBeachGeneralRewardLocation_Data(ResourceCategory.Global, ResourceType.gold, hasChests: true), _ => new WhereToFind_TreasureBeachLocation_Data(2), _ => new WhereToFind_MachineOfWarEvent_Location_Data(),
            _ => new WhereToFind_GuildQuestsLocation_Data(), _ => new WhereToFind_SyncPvpSeasonChestLocation_Data(), _ => new WhereToFind_ItemBurning_Data(),
        ]),
        ["find, each resource"] = () =>
        {
            // Every resource but unknown is looked up, so a new value of the enum joins the way by
            // itself. It is kept as an array because both its length and its items are needed
            // below.
            var all = Enum.GetValues<ResourceType>().Where(it => it != ResourceType.unknown).ToArray();
            return new(new GameModesPage(), "All events at once", string.Join(" > ", Enumerable.Repeat("then", all.Length)), InTurn([.. all.Select(it => Look(ResourceCategory.Global, it.ToConfigString()))]));
        },
        ["find, coins of the guild"] = () => new(new GuildsPage(), "Shop", "then", Look(ResourceCategory.Global, ResourceType.guildCredits.ToConfigString())),
        ["find, each kind of thing"] = () =>
        {
            (ResourceCategory, string)[] all =
            [
                .. new[] { "vuoYorrick", "skorrOverlord", "sarmaMarrec", "vethruRancivor", "mirelVindrel", "nhorvFerrogast" }.Select(hero => (ResourceCategory.Shards, hero)),
                .. Enum.GetValues<ResourceCategory>().Where(it => it.IsAbilityToken() || it.IsHeroAscensionOrb()).Select(it => (it, "Tharix")), (ResourceCategory.ItemAscensionResource, "Rare"),
                (ResourceCategory.machinesOfWarToken, "Tharix"),
            ];
            // The list is six heroes, every category that is an ability token or an ascension orb,
            // and two single ones at the end. Its length therefore depends on the enum, and the
            // steps are counted from the list and not written out.
            return new(new GameModesPage(), "All events at once", string.Join(" > ", Enumerable.Repeat("then", all.Length)), InTurn([.. all.Select(it => Look(it.Item1, it.Item2))]));
        },
        ["home, where the game goes on"] = () =>
        {
            (InitialScreenAfterLoading, string?)[] all =
            [
                (InitialScreenAfterLoading.Quests, null), (InitialScreenAfterLoading.HeroDetails, "vethruCorruskar"), (InitialScreenAfterLoading.DeepLinks, ViewCommandExecutor.DeepLink_LegndaryEvent), (InitialScreenAfterLoading.Guilds, null),
                (InitialScreenAfterLoading.MachinesOfWarEvent, null), (InitialScreenAfterLoading.SeasonalEvent, null), (InitialScreenAfterLoading.CampaignEvent, null), (InitialScreenAfterLoading.Home, null), (InitialScreenAfterLoading.Battle, null),
            ];
            // Nine places give nine steps. Each deed carries its own pair from the list, and the
            // second half of the pair is null except for the hero to open and the deep link to
            // follow.
            return new(new GameModesPage(), "All events at once", string.Join(" > ", Enumerable.Repeat("then", all.Length)), InTurn([.. all.Select(it => (Action<MenuPage, MenuSystems>)((_, menus) =>
            {
                // The target has to be set before the call below, which reads it to choose the
                // screen. Setting it anew in each deed keeps one place from leaking into the next.
                menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(it.Item1, it.Item2, false);
                menus.viewCommandExecutor.ToInitialScreenAfterLoading(true);
            }))]));
        },
        ["quests, their ways are not open yet"] = () => new(new QuestsPage(), "New", "then > QuestScreen_Claim", (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedQuestQuickLinks), false)),
        ["gems are missing"] = () => new(
            new PvpPage(), "Duels", "then > PVP_Screen_OtherOpponents > Button_OK > Home_Quests > back",
            (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 3)),
        ["gold is missing"] = () => new(
            new HeroDetailsPage(), "Ability", "then > HeroDetailsScreen_UpgradeAbility > WhereToFind_Go now",
            (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 0)),
        ["quests, another one refused"] = () => new(new QuestsPage(), "New", "Stack > Refuses > 2nd UI_Message_Popup_Button_Okay > wait"),
        ["quests, loading fails"] = () => new(new KalnHomePage(), "Rich", "then > Home_Quests > then > LoadingView_Retry", InTurn(
            (page, _) => Change<IQuestProgression>(page, nameof(IQuestProgression.GetStateOfInitialLoading), new StateOfInitialLoading(false, LoadingState.HasError)), (_, _) => { })),
        ["live, no more points can be won back"] = () => new(new PvpPage(), "Points to win back", "then > Button", (page, menus) =>
        {
            // Points may no longer be refilled with gems, which is a different refusal from having
            // no gems, as in the next entry. It must hold before the popup opens.
            Change<ISyncPvpProgression>(page, nameof(ISyncPvpProgression.IsAllowedToUseGemsToRefillRedemptionToken), false);
            ((PvpPage)page).PrepareMatches();
            menus.viewCommandExecutor.ShowRedemptionSyncPvpBattlePreviewPopup("", false);
        }),
        ["live, no gems to win points back"] = () => new(new PvpPage(), "Points to win back", "then > Button", (page, menus) =>
        {
            // Refilling is still allowed here, but the player has nothing to pay with.
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 0);
            ((PvpPage)page).PrepareMatches();
            menus.viewCommandExecutor.ShowRedemptionSyncPvpBattlePreviewPopup("", false);
        }),
        ["letters, each kind"] = () => new(new InboxesPage(), "Kinds", string.Join(" > ", Enumerable.Repeat("InboxWidget > then", 18)), (page, menus) =>
        {
            var inbox = menus.Player.InboxProgression;
            // Each of the 18 rounds opens a letter and then takes away the one with the latest
            // createdAt, so the next round meets another. The inbox must hold at least 18 letters
            // of users: MaxBy gives null for an empty list, and reading its id would throw.
            inbox.RemoveInboxItemLocally(inbox.GetInboxItems().OfType<IUserInboxItem>().MaxBy(it => it.createdAt)!.id);
        }),
        ["letters, what was late has come"] = () => new(
            new KalnHomePage(), "Rich", "then > UI_Message_Popup_Button_Okay > wait > UI_Message_Popup_Button_Okay > wait", (page, menus) =>
            {
                // Both letters below share this one list, so a change to it would reach both.
                List<RewardDto> rewards = [Reward.ForResource(ResourceType.gold, 120).ToRewardDto(), Reward.ForResource(ResourceType.raidTicket, 3).ToRewardDto()];
                menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(new DelayedPurchaseInboxItem { id = new("bought"), type = nameof(InboxItemType.delayedPurchase), rewards = rewards });
                // The two letters need different ids, because the call adds nothing that is there
                // already. With both in the inbox, the steps confirm a popup twice.
                menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(
                    new DelayedRewardsInboxItem { id = new("honour"), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.HonorYourHeroes, rewards = rewards });
                // Comes last, since it shows only what is waiting in the inbox at this moment.
                menus.viewCommandExecutor.ShowIfNeededInboxItems(null);
            }),
        ["portal, its chances and what comes besides"] = () => new(new PortalPage(), "Gate", "then > Stack Portal_Mercy > back > Row Portal_ExtraIn > back", (_, menus) => menus.Player.FeatureUnlocker.ForceDownloadDLC()),
        ["dust is missing"] = () => new(
            new ItemsPage(), "Forge", "then > Item_Improve > Button_OK", (_, menus) => menus.Player.resourceProgression.SetResourceLocally(ResourceType.dust, 0)),
        ["guild, gifts have come"] = () => new(new GuildsPage(), "Chat", "then > Button_OK", (_, menus) =>
        {
            var members = menus.Player.guildProgression.GetCurrentGuildState()!.Members;
            // The last number is the sum over the givers: 1 from the first member and 3 from the
            // third make 4. It is passed separately and not counted by this deed, so change both
            // together.
            menus.viewCommandExecutor.ShowGuildGiftsReceivedPopup(new() { [members[0]] = 1, [members[2]] = 3 }, menus.Player.UpgradeProgression.GetUpgrade("upgHpC001")!, 4);
        }),
        ["chests, things to choose have come"] = () => new(
            new KalnHomePage(), "Rich", "then > UI_Message_Popup_Button_Okay > Drafting_Choose > Blocker > UI_Message_Popup_Button_Okay > Drafting_Choose > Blocker > wait", (page, menus) =>
            {
                // Two choices are queued, 100 gold or 5 gems and then 200 gold or 5 gems. The
                // differing gold tells them apart, and the steps go through message, choice and
                // Blocker once for each.
                foreach (var gold in (int[])[100, 200])
                    page.Player.Data.loot.AddPendingDraftReward(new() { Rewards = [Reward.ForResource(ResourceType.gold, gold).ToRewardDto(), Reward.ForResource(ResourceType.gems, 5).ToRewardDto()] });
                menus.viewCommandExecutor.ShowIfNeededPendingDrafts(showMessageFirst: true, null);
            }),
        ["hero, begins anew"] = () => new(new CelebrationsPage(), "Way", "UnitReset_Confirmation_Popup_Title > wait > UnitReset_Summary_Popup_Button_Continue > wait"),
        ["campaign, to its elite one"] = () => new(new CampaignScreenPage(), "Midway", "then > LinkedCampaign > LinkedCampaign", (_, menus) =>
            menus.viewCommandExecutor.CheatCampaignUnlock(CampaignType.Elite, menus.Player.campaignProgressions.GetCampaigns(CampaignType.Elite)!.Keys.First())),
        ["campaign, its last victory opens the elite one"] = () => new(new CampaignScreenPage(), "New", "then > BattleEndScreen_Continue > CampaignUnlocked_Continue_Button > wait", (_, menus) =>
        {
            var campaign = menus.Player.campaignProgressions.GetFunnelCampaign();
            var last = campaign.GetNumberOfLocations() - 1;
            // Wins as many battles as lie between the furthest location reached and the last one.
            // With 30 locations and index 14 reached, last is 29 and 15 battles are won.
            CampaignScreenPage.Win(menus, last - campaign.GetLastLocationIndexReached());
            // The last location is completed by its own call, so that this one victory is what
            // opens the elite campaign. The screen is opened only afterwards and finds the news
            // waiting.
            campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), last, 3, false, 0, 0);
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        }),
        ["code, what comes of it"] = () =>
        {
            // Counts the answers given so far. It is raised before use, so with four results the
            // order is 1, 2, 3, 0: the first value of the enum comes last, and only then, when
            // next equals the length, does an inboxItem come along.
            var next = 0;
            var answers = Enum.GetValues<RedeemPromoCodeResult>();
            // The code is written once, and each result then gets a pair of steps: then prepares
            // the answer and the button asks for it. The final okay belongs to the popup of the
            // last answer.
            return new(new SettingsPage(), "Account", $"write PromoCode summer > {string.Join(" > ", answers.Select(_ => "then > Settings_PromoCode_Redeem"))} > UI_Message_Popup_Button_Okay", (page, _) =>
            {
                // Runs again before each answer, which does no harm, since it sets the same value
                // every time.
                Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedPromoCodes), true);
                // What ends with a popup comes last.
                page.MadeUp.Server.Sayings["REDEEM_PROMO_CODE"] = new RedeemPromoCodeResponseDto { result = answers[++next % answers.Length], inboxItem = next < answers.Length ? null : new() { id = new("gift"), code = "SUMMER" } };
            });
        },
        ["code, none was typed"] = () => new(new SettingsPage(), "Account", "then > Settings_PromoCode_Redeem", (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedPromoCodes), true)),
        ["code, no answer"] = () => new(
            new SettingsPage(), "Account", "write PromoCode summer > then > IsSilent > Settings_PromoCode_Redeem > Settings_PromoCode_Redeem > wait > wait > wait > wait > wait > UI_Message_Popup_Button_Okay",
            (page, _) => Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedPromoCodes), true)),
        ["friend, a code"] = () => new(
            new ReferralPages(), "Nobody",
            $"then > {string.Join(" > ", new[] { "KAL-7N-4RS", "KAL", "KAL-7N-4RSS", "KAL-7N-4RT", "KAL-7N-4RU" }.Select(code => $"write ReferralCode {code} > PlayerReferral_Popup_Submit"))}", (page, menus) =>
            {
                page.MadeUp.Answer<IReferralProgression>((asked, given) =>
                {
                    // The result is reported through the callback, the third argument, before the
                    // method itself returns. Only KAL-7N-4RU, the last of the five codes typed, is
                    // accepted; each other code that gets this far is turned down. The casts must
                    // match the signature of RegisterInstallReferrer.
                    if (asked == nameof(IReferralProgression.RegisterInstallReferrer)) ((Action<bool, ReferralPlayerInfo?>)given[2]!)((string)given[0]! == "KAL-7N-4RU", null);
                    // The returned true says only that the request was taken; whether the code was
                    // good went through the callback above. Any other member asked for gets null.
                    return asked switch { nameof(IReferralProgression.RegisterInstallReferrer) => true, nameof(IReferralProgression.IsAllowedToRegister) => ReferralSubmitAllowed.Yes, _ => null };
                });
                // The popup is initialised after the answers are in place, so its first question
                // whether the player may register already gets Yes.
                menus.playerReferralPopup.Get()!.Init(menus.Player.ReferralProgression, menus.Player.pvpProgression);
            }),
        ["live, nobody is found"] = () =>
        {
            // Shared by the four deeds below. It is null until the first has run, which is why
            // that one must stay in front.
            ISynchronousNetwork network = null!;
            // Four times then for four deeds, with Start after the first: the search has to be
            // running before the connection drops, returns and finally reports an error. The
            // events are raised by calling the network's own handlers, so somebody must have
            // subscribed by then.
            return new(new PvpPage(), "Live matches", "then > Start > then > then > then > UI_Message_Popup_Button_Okay > SyncPvp_Ranked_Button", InTurn(
                (page, menus) =>
                {
                    // Keeps the network that this match will use, so that the later deeds speak to
                    // the same one as the popup.
                    network = ((PvpPage)page).PrepareMatches();
                    menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", false);
                },
                (_, _) => network.OnConnectionChanged!(false), (_, _) => network.OnConnectionChanged!(true), (_, _) => network.OnPlayGameErrorReceived!("late")));
        },
        ["live, the search is given up"] = () => new(new PvpPage(), "Live matches", "then > Start > Cancel", (page, menus) =>
        {
            ((PvpPage)page).PrepareMatches();
            menus.viewCommandExecutor.ShowUnrankedSyncPvpBattlePreviewPopup("", false);
        }),
        ["live, the event ends meanwhile"] = () => new(new PvpPage(), "Live matches", "then > Start > hours 73", (page, menus) =>
        {
            ((PvpPage)page).PrepareMatches();
            // The event is still on when the popup opens and the search starts; only the hours
            // step after Start carries the clock past its end.
            menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", false);
        }),
        ["live, between peoples"] = () => new(new PvpPage(), "Duels", "then > Start > Skorrani > back > then > Skorrani > Start", (page, menus) =>
        {
            // The event is begun before the matches are prepared and the popup opens, so both find
            // the rivals one. The steps have then twice without InTurn, so this whole deed runs
            // again after back and opens the popup anew.
            MadeUpPlayer.BeginLiveEvent(page.Player, "rivals");
            ((PvpPage)page).PrepareMatches();
            menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", false);
        }),
        ["live, points are won back"] = () => new(new PvpPage(), "Points to win back", "Button > Cancel"),
        ["battle tab, as it was left"] = () =>
        {
            // Each item opens one mode of the battle tab. They are kept as functions because the
            // menus exist only once the way is running. There are 14, and so 14 steps.
            Action<IViewCommandExecutor>[] modes =
            [
                it => it.ToCampaign(true, CampaignType.Mirror), it => it.ToCampaign(true, CampaignType.Standard), it => it.ToPvp(true, false), it => it.ToWaves(true, WhereToFindSource.DidNotComeFromWhereToFind, null), it => it.ToGuildBoss(true, false),
                it => it.ToTreasureBeach(true, WhereToFindSource.DidNotComeFromWhereToFind, null), it => it.ToHeroReleaseEvent(true, false), it => it.ToLegendaryEvent(true), it => it.ToSeasonalEvent(true), it => it.GoToLinearHeroEvent(true),
                it => it.ToSyncPvpEvent(true), it => it.ToMachinesOfWarEvent(true), it => it.ToCampaignEvent(true), it => it.ToBattleTab(true),
            ];
            return new(new GameModesPage(), "All events at once", string.Join(" > ", Enumerable.Repeat("then", modes.Length)), InTurn([.. modes.Select(open => (Action<MenuPage, MenuSystems>)((_, menus) =>
            {
                open(menus.viewCommandExecutor);
                // Going home between the two calls is the point of the way: the battle tab has to
                // be left before it can come back as it was. Without this the mode would simply
                // stay open.
                menus.viewCommandExecutor.ToHome(false);
                menus.viewCommandExecutor.ToBattleTab(false);
            }))]));
        },
    };

    /// <summary>
    /// Only wraps the call, and nothing opens until the step is reached. This lets a whole list of
    /// resources be turned into deeds in advance.
    /// </summary>
    private static Action<MenuPage, MenuSystems> Look(ResourceCategory category, string id) => (_, menus) => menus.viewCommandExecutor.ShowWhereToFindResourcePopup(category, id);

    /// <summary>
    /// Joins several deeds into the single one that a Way takes, handing out the next at each then.
    /// A then that needs nothing done still takes a deed, so "quests, loading fails" passes an
    /// empty one for its second.
    /// </summary>
    private static Action<MenuPage, MenuSystems> InTurn(params Action<MenuPage, MenuSystems>[] deeds)
    {
        // Captured by the function returned, so the count lives on between calls and belongs to
        // that function alone. It never goes back to zero, so a Way made with it can be walked
        // only once.
        var next = 0;
        // The count rises before the deed runs, so a deed that throws is not repeated at the next
        // call. One then more than there are deeds ends in an index out of range, while one fewer
        // leaves the last deed undone without a word.
        return (page, menus) => deeds[next++](page, menus);
    }

    /// <summary>One after the other, while everything is open to the player.</summary>
    private static Way FollowLinks(Func<MenuSystems, Action<WhereToFindData>> follow, Func<UserProgression, IWhereToFindData>[] places) => new(
        new GameModesPage(), "All events at once", string.Join(" > ", Enumerable.Repeat("then", places.Length + 1)),
        InTurn([(page, _) => MadeUpPlayer.JoinGuild(page.Player), .. places.Select(place => (Action<MenuPage, MenuSystems>)((_, menus) => follow(menus)(new(place(menus.Player), 100))))]));
}
