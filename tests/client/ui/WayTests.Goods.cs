/*
 * Describes ways through the shop, hero, item and arena pages, each as a named factory. A Way
 * takes a page, one of its states, steps parted by " > " and often an action, which runs where the
 * steps say "then". Such actions mostly change the made-up player's data first and open the screen
 * afterwards, so that it comes up with the new data. GetMachine, Offer and Sell hold what several
 * of these actions need.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

// What heroes wear, learn and give back, what is sold besides the usual, and rivals
public sealed partial class WayTests
{
    /// <summary>
    /// Nothing is built until a factory is called, so each way gets a fresh page. The names have to
    /// differ: with this kind of initializer a repeated name raises no error but replaces the
    /// earlier way.
    /// </summary>
    private static readonly Dictionary<string, Func<Way>> _goodsWays = new()
    {
        ["shop, as often as new goods can be had in a day"] = () => new(
            new ShopScreenPage(), "Rich",
            "Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay > Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay > Shop_Button_Refresh > 2nd UI_Message_Popup_Button_Okay > Shop_Button_Refresh"),
        ["offers, an item"] = () => new(new ShopScreenPage(), "Offers", "then > Buy > ShopProductWidget_FreeCost > Blocker", Sell("itemCritU")),
        ["offers, an upgrade"] = () => new(new ShopScreenPage(), "Offers", "then > Buy > ShopProductWidget_FreeCost > Blocker", Sell("upgHpC001:2")),
        ["offers, a hero"] = () => new(new ShopScreenPage(), "Offers", "then > Buy > ShopProductWidget_FreeCost > Blocker", Sell("hero_mirelVindrel")),
        ["offers, a chest"] = () => new(new ShopScreenPage(), "Offers", "then > Buy > ShopProductWidget_FreeCost > ChestScreen_ShowAll > RewardPopup_Continue", (page, menus) =>
        {
            // The product has to be set before Sell's action runs, because that action opens the
            // popup as its last step. It leaves the product alone and replaces only the rewards.
            Offer(page).productId = new("buyHero");
            Sell("gold:10")(page, menus);
        }),
        ["shop, chances of a chest"] = () => new(new ShopScreenPage(), "Sold out", "Buy > nameless"),
        ["offers, chances"] = () => new(new ShopScreenPage(), "New offer", "Buy > nameless"),
        ["elders, too poor"] = () => new(new ShopScreenPage(), "Elder shop", "then > Buy > ShopProductWidget_FreeCost > Button_OK", Own(ResourceType.elderShopCurrency, 0)),

        ["elders, opened in a wide window"] = () => new(new ShopScreenPage(), "Elder shop", "turn > then", (_, menus) =>
        {
            // The steps turn the window before "then", so the elder shop is opened after the turn
            // instead of being carried through it.
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.GoToElderShop(true, ElderShopScreen.BUY_TAB_INDEX);
        }),
        ["shop, bought with two taps each"] = () => new(new ShopScreenPage(), "Rich", "twice Buy > twice ShopProductWidget_FreeCost > twice Blocker"),
        ["elders, their shop opens"] = () => new(new ShopScreenPage(), "Rich", "then > NotEnoughResources_Button_GoToShop", (page, menus) =>
        {
            // Only these two questions are answered with true, every other one gets null. The
            // answers have to be in place before the popup is asked for, as that call shows it
            // only if necessary.
            page.MadeUp.Answer<IFeatureUnlocker>((asked, _) => asked is nameof(IFeatureUnlocker.HasUnlockedElderShop) or nameof(IFeatureUnlocker.UseElderShop) ? true : null);
            menus.viewCommandExecutor.ShowElderShopUnlockedPopupIfNecessary();
        }),
        ["shop, a shelf alone"] = () => new(new ShopScreenPage(), "Rich", "then > Buy > ShopProductWidget_FreeCost > back", (_, menus) =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowShopPopup("gold", null);
        }),
        ["offers, one after the other until none is left"] = () => new(new ShopScreenPage(), "Offers", "then > Buy > ShopProductWidget_FreeCost > Buy > ShopProductWidget_FreeCost > wait", (page, menus) =>
        {
            var offers = page.Player.Data.liveEvents.liveEvents.Find(it => it.liveEventId.GetStringValue() == "offers")!.components!;
            // Keeps only the first component: of four, three go. The list must hold at least one,
            // and that one must be an OfferEventModuleData, or Offer finds nothing on the next
            // line.
            offers.RemoveRange(1, offers.Count - 1);
            Offer(page).rewards = [new("gold:500")];
            // The way buys twice, so this is double the 100 that Sell gives for one purchase. The
            // amount is set, not added, whatever the state had before.
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 200);
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowShopPopup("offers", null);
        }),
        ["chests, two that came later"] = () => new(new KalnHomePage(), "Rich", "then > Blocker > ChestScreen_ShowAll > RewardPopup_Continue > wait > ChestScreen_ShowAll > RewardPopup_Continue > wait", (page, menus) =>
        {
            // Two chests and some gold in one item. The seeds are fixed numbers, so the item is
            // the same in each run, and the steps go through the chest screen twice.
            DelayedRewardsInboxItem item = new()
            {
                id = new("later"), type = nameof(InboxItemType.delayedRewards), rewards = [Reward.ForResource(ResourceType.gold, 100).ToRewardDto()],
                chestDetails = [new() { chestId = new("chestHero"), seed = 5 }, new() { chestId = new("chestStar"), seed = 6 }],
            };
            // The inbox gets the item before it is shown, and the popup is built from the same
            // object.
            menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(item);
            menus.viewCommandExecutor.ShowDelayedRewards(new(item), () => { });
        }),
        ["hero, an ability learnt with two taps"] = () => new(new HeroDetailsPage(), "Ability", "twice HeroDetailsScreen_UpgradeAbility"),
        ["hero, two taps with tokens for many levels"] = () => new(new HeroDetailsPage(), "Ability", "then > twice HeroDetailsScreen_UpgradeAbility > HeroDetailsScreen_UpgradeAbility", (_, menus) =>
        {
            // Nine times what the next level costs comes on top of what the player has; a cost of
            // 3 adds 27. With that, tokens are left after the first level, and the way can go on
            // to tap the button again.
            foreach (var cost in menus.Player.UnitProgression.GetUnlockedUnits()[0].AbilityUpgradeCosts(true).Resources) menus.Player.resourceProgression.AddResourceLocally(cost.Category, cost.Id!, 9 * cost.Amount);
        }),
        ["hero, what an ability takes is made one by one"] = () => new(
            new HeroDetailsPage(), "Ability",
            "then > HeroDetailsScreen_UpgradeAbility > WhereToFind_Go now > CraftableUpgrades_Button_Craft > back > WhereToFind_Go now > CraftableUpgrades_Button_Craft > back > back", (_, menus) =>
            {
                var (hero, resources) = (menus.heroDetails.Get()!.GetCurrentUnit(), menus.Player.resourceProgression);
                var cost = hero.AbilityUpgradeCosts(true).Resources.Find(it => it.Category.IsAbilityToken());
                // Takes away one upgrade's worth of the token, then gives 20 of each ingredient,
                // whatever the recipe asks for. The token itself has to be crafted on the way,
                // which is what the steps do.
                resources.ReduceResourceLocally(cost.Category, cost.Id!, cost.Amount);
                foreach (var part in resources.GetCraftIngredients(cost)) resources.AddResourceLocally(part.ResourceAmount with { Amount = 20 });
                menus.viewCommandExecutor.ShowAbilityPopup(hero, hero.GetPrimaryAbility());
            }),
        ["hero, one of a legend"] = () => new(new HeroDetailsPage(), "Locked", "then > Row HeroReleaseEvent_HeroDetailsScreen_UnlockText", (page, menus) =>
        {
            MadeUpPlayer.WinBattles(page.Player, 45);
            // The event has to begin before its hero is asked for on the next line, which counts
            // on getting one.
            MadeUpPlayer.BeginLiveEvent(page.Player, "legendary");
            menus.navigation.ToHeroDetails([menus.Player.LegendaryEventProgression.GetUnlockableUnit()!], 0);
        }),
        ["power level, in a hurry"] = () => new(new CelebrationsPage(), "PowerLevelWithManyRewards", "Scrim"),
        ["hero, has begun anew"] = () => new(
            new CelebrationsPage(), "Way", "UnitReset_Confirmation_Popup_Title > wait > UnitReset_Summary_Popup_Button_Continue > 2nd UI_Message_Popup_Button_Okay > wait > UI_Message_Popup_Button_Okay"),
        ["hero, an ability at its highest level"] = () => new(new HeroDetailsPage(), "Ability", "back > then > ActiveAbility", (page, menus) =>
        {
            // The stored hero is upgraded, but the loop asks the unit on the screen whether there
            // is a next level. It ends only because that unit follows the stored data, so the
            // screen is asked anew each round.
            var hero = page.Player.Data.units.GetUnits().First(it => it.unitId == menus.heroDetails.Get()!.GetCurrentUnit().Id);
            while (menus.heroDetails.Get()!.GetCurrentUnit().GetPrimaryAbility().HasNextLevel) hero.UpgradePrimaryAbility();
        }),
        ["heroes, books for them"] = () => new(new HeroCollectionPage(), "New", "then > HeroCollection_Ready", (_, menus) =>
        {
            // Two of each kind of book are added to what is there, while the gold is set to
            // exactly 4,000.
            foreach (var book in menus.Player.consumablesProgression.GetAllXpBooks()) menus.Player.consumablesProgression.AddXpBookLocally(book.Id, 2);
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 4_000);
        }),
        ["upgrade, a part of a part"] = () => new(new UpgradesPage(), "Tree", "UpgradeIngredientWidget > 2nd UpgradeIngredientWidget > back > back"),
        ["hero, an ability that sleeps"] = () => new(new HeroDetailsPage(), "New", "PassiveAbility"),
        ["item, changed with two taps"] = () => new(new ItemsPage(), "Better", "twice ItemEquipmentPopup_Equip_Button"),
        ["item, its hero grows"] = () => new(new ItemsPage(), "First", "ItemEquipmentPopup_Equip_Button > back > wait"),
        ["item, worn by another hero"] = () => new(new ItemsPage(), "Better", "then > ItemEquipmentPopup_Equip_Button", (page, menus) =>
        {
            MadeUpPlayer.WinBattles(page.Player, 30);
            // Takes the second unlocked hero whose first slot holds this kind of item, and throws
            // if there are fewer than two. The battles are therefore won before the search.
            var hero = menus.Player.UnitProgression.GetUnlockedUnits().Where(unit => unit.GetEligibleItemCategory(ItemSlot.Slot1) == ItemType.I_Crit).Skip(1).First();
            // The popup still belongs to the former hero. It goes at once, before the page of the
            // other hero opens and the tap on the slot brings it up again.
            menus.itemEquipment.Get()!.ImmediatelyHide();
            menus.navigation.ToHeroDetails([hero], 0);
            menus.heroDetails.Get()!.HandleOnItemTapped(ItemSlot.Slot1);
        }),
        ["item, others are melted for it"] = () => new(new ItemsPage(), "Missing", "Item_Improve > Button_OK > ItemBurning_AllCommon > ItemEquipmentPopup_BurnPanel_Title > Confirm > wait"),
        ["inventory, shards"] = () => new(new ItemsPage(), "Inventory", "then > Inventory_Shards > 3rd RewardWidget", (_, menus) =>
        {
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.unitResetToken, 1);
            menus.Player.consumablesProgression.AddXpBookLocally(menus.Player.consumablesProgression.GetAllXpBooks()[0].Id, 2);
        }),


        ["arena, hall of fame"] = () => new(new PvpPage(), "Ranking", "PVP_Screen_HallOfFame_More"),
        ["arena, from the hall of fame to a guild"] = () => new(new PvpPage(), "Hall of fame", "then > Row PlayerProfilePopup_NoGuild", (_, _) =>
            SceneObject.FindAll<PvpLeaderboardElement>().Last(static it => it.IsPlayer).OnPressed()),
        ["arena, a duel begun with two taps"] = () => new(new PvpPage(), "Duels", "twice PVP_Screen_Fight > twice BattlePreviewPopup_Battle"),
        ["arena, while places are counted"] = () => new(new PvpPage(), "Duels", "hours 84 > PVP_Screen_Ranking > PVP_Screen_Duels > then", (_, menus) =>
        {
            // The steps have moved the clock on by 84 hours, three and a half days. Leaving and
            // entering again opens the arena at that later time.
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToPvp(true);
        }),
        ["arena, a prize from before"] = () => new(new PvpPage(), "Duels", "then > then > wait > wait", InTurn(WinDuel, (page, menus) =>
        {
            // The steps say "then" twice, once for each action given to InTurn. So a duel is won
            // in the first, and another here before the arena is left and opened again.
            WinDuel(page, menus);
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ToPvp(true);
        })),
        ["arena, a rival with a machine"] = () => new(new PvpPage(), "Duels", "then > 6th EnemyWidget", (page, menus) =>
        {
            // The machine has to be unlocked first, since GetUnit asks for it by the same id
            // further down.
            GetMachine(menus);
            MadeUpPlayer.BeginLiveEvent(page.Player, "heroRelease");
            var (arena, units) = (menus.Player.pvpProgression, menus.Player.UnitProgression);
            // Needs at least two opponents, as it takes the second. The number 4100 stands here
            // twice, for the popup and for the possible rewards; whoever changes one should change
            // the other.
            menus.pvpBattlePreviewPopup.Get()!.Show(
                new(arena.GetLatestOpponents()![1], 1, 1), units.GetStrongestPlayerUnits(5).ConvertAll(units.GetUnit), units.GetUnit("vharrPustrak"), 5, 4000, 4100, 2, _ => { }, arena.GetPossibleRewards(4100), isOnlineOnly: false);
        }),
        ["live, with machines"] = () => new(new PvpPage(), "Duels", "then > GuildWars_LineUp_Machine > ButtonPortrait_vharrPustrak > Start", (page, menus) =>
        {
            // The portrait that the steps tap bears the id unlocked here, so this comes before the
            // popup opens.
            GetMachine(menus);
            MadeUpPlayer.BeginLiveEvent(page.Player, "hill");
            ((PvpPage)page).PrepareMatches();
            menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", false);
        }),
    };

    private static void GetMachine(MenuSystems menus)
    {
        // A hero is unlocked in two moves: one pending unlock is added, then all that is pending
        // is redeemed. Other heroes that happen to be pending are unlocked along with it.
        menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, "vharrPustrak", 1);
        menus.Player.UnitProgression.UnlockAllPendingUnits();
    }

    /// <summary>
    /// Gives the player's own offer and no copy, so callers change it in place. The state has to
    /// have the live event "offers" with an offer module in it; otherwise this throws.
    /// </summary>
    private static OfferProduct Offer(MenuPage page) =>
        page.Player.Data.liveEvents.liveEvents.Find(it => it.liveEventId.GetStringValue() == "offers")!.components!.OfType<OfferEventModuleData>().First().offer!;

    /// <summary>An offer that brings only that, and comes up by itself.</summary>
    private static Action<MenuPage, MenuSystems> Sell(string reward) => (page, menus) =>
    {
        // Runs only when the returned action is called, not when the table names it. The former
        // rewards are replaced as a whole, so the offer brings nothing else.
        Offer(page).rewards = [new(reward)];
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 100);
        // The popup is asked for by the same offer id whatever the reward is, and comes last, when
        // rewards and gems are in place.
        menus.viewCommandExecutor.ShowSingleOfferInterstitialPopup(new("offerHeroShards"), () => { });
    };
}
