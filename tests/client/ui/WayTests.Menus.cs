/*
 * Holds a table of named walks through the screens between battles. Each walk has a page, the
 * state it opens in, a line of steps parted by ">", and often an action on the page and its menus.
 * The step "then" marks where that action runs, so the steps before it meet the state as the page
 * made it. End and WinAgain build such actions: they change the player's data first and show the
 * screen afterwards, because the screen is to tell of that change. Spend empties a store of energy
 * or tokens for walks that need it bare.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

// Between battles: how they ended, the map, letters, tasks, the player's own things, and what is bought a second time
public sealed partial class WayTests
{
    /// <summary>
    /// Keys must be unique: with this index form of initializer a repeated key replaces the earlier
    /// walk without any error. The values are functions, so filling the table creates no page, and
    /// each call starts from a new one. In the steps, "2nd" or "3rd" picks one among several
    /// matches.
    /// </summary>
    private static readonly Dictionary<string, Func<Way>> _menuWays = new()
    {
        ["result, led to the next battle"] = () => new(new BattleStartPage(), "Victory", "then > BattleEndScreen_Next", End(0, 3, it => it with { HasRetry = false })),
        ["result, a beginner loses"] = () => new(new BattleStartPage(), "Defeat", "then", End(1, 0, it => it with { HasRetry = false })),
        ["result, heroes were left at home"] = () => new(new BattleStartPage(), "Defeat", "then", End(8, 0, it => it with { Places = 5, Heroes = it.Heroes[..2] })),
        ["result, a tester looks for advice"] = () => new(new BattleStartPage(), "Defeat", "then > NextTips > NextTips > PreviousTips", (_, menus) =>
        {
            // The settings object is replaced as a whole, so whatever is not named here goes back
            // to its default.
            menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
            // The result is already on screen when the settings change, so it has to be drawn
            // again to take notice of them.
            menus.battleResult.Get()!.Refresh();
        }),
        ["result, nobody can learn more"] = () => new(
            new BattleStartPage(), "Victory", "then > HeroResultWidget > 2nd HeroResultWidget > 3rd HeroResultWidget", End(6, 3, it => it with { XpBonuses = [new(new(), "", _ => true)] }, xp: 50_000)),
        ["result, quick and without a loss"] = () => new(new BattleStartPage(), "Victory", "then > RewardExtraWidget > BattleEndScreen_Next", End(6, 3, it => it with
        {
            LightningVictoryTurns = 3,
            Rewards =
            [
                new() { Reward = Reward.ForResource(ResourceType.gold, 40), Source = LootSource.Base }, new() { Reward = Reward.ForResource(ResourceType.gold, 25), Source = LootSource.LightningVictory },
                new() { Reward = Reward.ForUpgrade("upgHpR009", 1), Source = LootSource.Star3 },
            ],
        })),
        ["result, the last battle of a campaign"] = () => new(
            new BattleStartPage(), "Victory", "then > BattleEndScreen_Next", End(0, 3, it => it with { LocationIndex = it.Campaign.GetNumberOfLocations() - 1 })),
        ["result, no energy for the next one"] = () => new(
            new BattleStartPage(), "Victory", "then > BattleEndScreen_Next > BattleEndScreen_PlayAgain", (_, menus) => Spend(menus.Player.staminaProgression)),
        ["result, in a wide window"] = () => new(new BattleStartPage(), "Victory with a loss", "turn"),
        ["raid, again and again"] = () => new(new BattleStartPage(), "Two raids for an upgrade", "then > RaidRewardsScreen_Again > RaidRewardsScreen_Again > RaidRewardsScreen_Done", Own(ResourceType.raidTicket, 2)),
        ["energy, dearer each time"] = () => new(new BattleStartPage(), "No energy", "then > OutOfStaminaPopup_Refill > then > OutOfStaminaPopup_Refill > then > OutOfStaminaPopup_Refill", (_, menus) =>
        {
            // This action runs at each of the three "then" steps. The gems are set, not added, so
            // each refill starts from 900 again and a rising price cannot end the walk for want of
            // gems left over from the last one.
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.gems, 900);
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        }),

        ["campaign, a chest of stars"] = () => new(new CampaignScreenPage(), "Midway", "twice ClaimStarChest > ChestScreen_ShowAll > RewardPopup_Continue > wait > StarChest"),
        ["campaign, the last star of a battle"] = () => new(new CampaignScreenPage(), "Midway", "then > wait > wait", WinAgain(2)),
        ["campaign, nothing new won"] = () => new(new CampaignScreenPage(), "Midway", "then > wait", WinAgain(3)),
        ["campaign, the first lesson"] = () => new(new CampaignScreenPage(), "New", "then > wait > wait", (_, menus) =>
        {
            // The win is entered before the campaign opens and is marked as not yet seen, so that
            // the screen still has something to show for it.
            CampaignScreenPage.Win(menus, 1, isSeen: false);
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        }),
        ["campaign, its other parts"] = () => new(new CampaignScreenPage(), "A boss was beaten", "right > left > left"),
        ["campaign, in a wide window"] = () => new(new CampaignScreenPage(), "Midway", "turn"),

        ["home, a power level waits"] = () => new(new KalnHomePage(), "New", "then > wait > BattleEndScreen_Continue > wait", (_, menus) =>
        {
            // The levels are earned first and home is opened anew afterwards. The walk with the
            // lock, below, earns them too but does not reopen home; it goes on to the quests
            // instead.
            BattleStartPage.EarnPowerLevels(menus.Player);
            menus.viewCommandExecutor.ToHome(true);
        }),
        ["home, a power level behind a lock"] = () => new(new KalnHomePage(), "New", "then > Home_Quests > wait", (_, menus) => BattleStartPage.EarnPowerLevels(menus.Player)),
        ["home, in a wide window"] = () => new(new KalnHomePage(), "Rich", "turn > turn"),
        ["home, days later"] = () => new(new KalnHomePage(), "Rich", "hours 110 > hours 24 > hours 250"),
        ["letters, all taken and thrown away"] = () => new(
            new InboxesPage(), "Full", "twice Inbox_ClaimAll > RewardPopup_Continue > Inbox_DeleteRead > twice 2nd UI_Message_Popup_Button_Okay"),
        ["letters, read one after the other"] = () => new(new InboxesPage(), "Kinds", "InboxWidget > 3rd InboxWidget > InboxWidget"),
        ["letters, refused"] = () => new(new InboxesPage(), "Kinds", "Refuses > Inbox_Claim > wait > Inbox_ClaimAll"),
        ["letters, one thrown away with two taps"] = () => new(new InboxesPage(), "Full", "twice Inbox_Delete"),
        ["letters, in a wide window"] = () => new(new InboxesPage(), "Kinds", "turn"),
        ["news, one after the other"] = () => new(new NewsPages(), "List", "News_Read > back > 2nd DoduvAdoPostWidget > back"),

        ["tasks, refused"] = () => new(new QuestsPage(), "Done", "Refuses > QuestScreen_Claim > wait"),
        ["tasks, another one is on its way"] = () => new(new QuestsPage(), "New", "IsSilent > Stack > 2nd UI_Message_Popup_Button_Okay > wait > Answers > wait"),
        ["tasks, gifts after a pause"] = () => new(new QuestsPage(), "New", "QuestScreen_DailyLoginBonusToday > hours 72 > QuestScreen_DailyLoginBonusToday"),
        ["deeds, taken at once"] = () => new(new AchievementsPage(), "Rich", "QuestScreen_Claim > QuestScreen_Claim > twice Inbox_ClaimAll > RewardPopup_Continue"),

        ["profile, a hall and a banner"] = () => new(
            new ProfilePage(), "Halls", "2nd PlayerProfileAssetWidget > PlayerProfilePopup_Use > PlayerProfilePopup_EditTheme > PlayerProfilePopup_Ornaments > 3rd PlayerProfileAssetWidget > PlayerProfilePopup_Use"),
        ["profile, the highest level"] = () => new(new ProfilePage(), "Own", "then", (page, menus) =>
        {
            // A fixed answer takes the place of the calculated one, and the profile is opened
            // after that, so that it reads the changed value.
            Change<IPlayerProgression>(page, nameof(IPlayerProgression.GetPowerNeededToReachLevel), 100);
            menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup(null);
        }),
        ["profile, in a wide window"] = () => new(new ProfilePage(), "Own", "turn"),
        ["settings, without sound"] = () => new(new SettingsPage(), "Settings", "PauseMenu_Music > PauseMenu_Sound > PauseMenu_Sound > PauseMenu_ScreenShake > fast > fast > fast > eye > eye"),

        ["waves, another people"] = () => new(new TracksPage(), "Waves", "Grand_Alliance_Tharix > 2nd TrackTierWidget > TrackBattleWidget > 2nd TrackBattleWidget"),
        ["waves, no tokens"] = () => new(new TracksPage(), "Waves", "then > BattlePreviewPopup_Battle", (_, menus) => Spend(menus.Player.WavesProgression.GetBattleTokenProgression())),
        ["beach, in a wide window"] = () => new(new TracksPage(), "Beach", "turn"),
        ["live, in a wide window"] = () => new(new PvpPage(), "Live matches", "turn"),
        ["chest, thing by thing"] = () => new(new ChestScreenPage(), "Many", "Blocker > Blocker > ChestScreen_ShowAll > RewardPopup_Continue"),
        ["power level, step by step"] = () => new(new CelebrationsPage(), "PowerLevelWithManyRewards", "wait > wait > BattleEndScreen_Continue > wait"),
        ["heroes join, one after the other"] = () => new(new CelebrationsPage(), "Several", "BattleEndScreen_Continue > BattleEndScreen_Continue > BattleEndScreen_Continue"),
        ["item, too little dust"] = () => new(new ItemsPage(), "Forge", "then > Item_Improve > Button_OK", Own(ResourceType.dust, 0)),
        ["upgrade, its parts are made"] = () => new(new UpgradesPage(), "Tree", "then > CraftableUpgrades_Button_Craft > wait", Own(ResourceType.gold, 5_000)),
    };

    /// <summary>As after a battle of the first campaign.</summary>
    private static Action<MenuPage, MenuSystems> End(int battle, int stars, Func<CampaignBattleEnd, CampaignBattleEnd> change, int xp = 30) => (_, menus) =>
    {
        var units = menus.Player.UnitProgression;
        // At most five unlocked heroes take part. Select is lazy and its body grants experience,
        // so ToList must stay: it runs the body once per hero, before the result is shown. Without
        // it, each pass over the heroes would grant the experience again.
        var heroes = units.GetUnlockedUnits().Take(5).Select((unit, i) =>
        {
            // Must be read before the grant in the next step, or the experience before and after
            // would be the same.
            var before = unit.GetXp();
            units.GrantXpLocally(unit.Id, xp * (i + 1));
            // The gain grows with the place: with xp 30 the five heroes get 30, 60, 90, 120 and
            // 150. Heroes from place stars + 2 on are dead: with 3 stars that is i > 4, so nobody;
            // with 0 stars it is i > 1, so the last three of five.
            return new UnitEndResult { UnitId = unit.Id, UnitModel = unit, XpBefore = before, XpAfter = units.GetXpForUnit(unit.Id), TotalXpGained = xp * (i + 1), IsDead = i > stars + 1 };
        }).ToList();
        // The change is applied last and may override anything set here, such as the battle's
        // index. Cutting the heroes down to two, as one walk does, only shortens the list shown;
        // all five have been granted their experience by then.
        menus.battleResult.Get()!.Show(change(new(menus.Player.campaignProgressions.GetFunnelCampaign(), battle, stars, null, heroes, [], true, () => { }, () => { })));
    };

    /// <summary>
    /// Both walks that use this win with full stars and differ only in the battle's number, so what
    /// is new about the win depends on the stars that battle had before.
    /// </summary>
    private static Action<MenuPage, MenuSystems> WinAgain(int battle) => (_, menus) =>
    {
        var campaign = menus.Player.campaignProgressions.GetFunnelCampaign();
        // The statistics are a placeholder and the lists are empty, because only the completed
        // location and its stars matter here. It has to come before the campaign is opened.
        campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), battle, CampaignProgression.MAX_STARS, false, 0, 0);
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
    };

    /// <summary>
    /// Takes the current amount itself as the price, so it works for any store, whatever it holds:
    /// 37 left means 37 spent. Energy, and the battle tokens of the waves, both go through here.
    /// </summary>
    private static void Spend(IAbstractStaminaProgression tokens) => tokens.Spend(tokens.GetCurrentAmount());
}
