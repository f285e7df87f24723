/*
 * Defines a debug page that puts the battle preview, result and energy popups into chosen
 * situations. The lambdas in States prepare a player through Preview, Result or ShowMadeUp, then
 * open the popup concerned. Preview and Result both go through Win, which really advances the
 * campaign of the player in the given menus, while ShowMadeUp fills the preview with fixed values
 * and touches no progress. The controls write to fields that ShowDialled hands to ShowMadeUp.
 * Changes to the player must come before a popup opens, or be followed by a refresh of it.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed class BattleStartPage : MenuPage
{
    /// <summary>
    /// Both texts serve as state names in States, so changing one renames its state.
    /// </summary>
    public const string First = "The first battle", Raidable = "A boss, and raids";
    private const string Campaign = "campaign1";

    /// <summary>One reward of each kind that battles bring.</summary>
    private static readonly List<PossibleReward> _rewards =
    [
        new() { Reward = Reward.ForResource(ResourceType.gold, 40), Source = LootSource.Base }, new() { Reward = Reward.ForItem(new("itemCritU"), 1), Source = LootSource.Star1 },
        new() { Reward = Reward.ForUpgrade("upgHpR009", 1), Source = LootSource.Star2 }, new() { Reward = Reward.ForUpgrade("upgDmgR009", 50), Source = LootSource.Star3 },
        new() { Reward = Reward.ForResource(ResourceCategory.Laurel, "sarmaAlmoric", 50), Source = LootSource.Chance },
        new() { Reward = Reward.ForResource(ResourceType.scorePoints, 1), Source = LootSource.LiveEvent, Probability = 100, MinAmount = 1, MaxAmount = 24 },
    ];

    /// <summary>
    /// Values set by the controls. Here _difficulty runs from 1 to 4, whereas ShowMadeUp counts
    /// from 0.
    /// </summary>
    private int _enemies = 4, _power = 200, _difficulty = 1, _winsLeft = 3;

    public override string Name => "battlestart";

    /// <summary>
    /// Changing the number of enemies reopens the preview at once. The other controls only store
    /// their value, which shows after the button is pressed or the number of enemies changes.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Enemies", 0, 20, () => _enemies, to =>
        {
            _enemies = to;
            ShowDialled();
        }), new DebugNumber("Their power", 0, 100_000, () => _power, to => _power = to),
        new DebugNumber("Difficulty", 1, 4, () => _difficulty, to => _difficulty = to), new DebugNumber("Wins left today", -1, 5, () => _winsLeft, to => _winsLeft = to) { Note = "-1: as many as one likes." },
        new DebugToggle("Who helps", () => Player.Settings.IsFeatureToggleEnabled(FeatureToggle.ShowAlliedUnitsInBPP), isOn => Player.Settings.SetFeatureToggle(FeatureToggle.ShowAlliedUnitsInBPP, isOn))
        { Note = "Players do not see them." },
        new DebugButton("Before such a battle", ShowDialled),
    ];

    /// <summary>
    /// Built once and then kept. The lambdas get their menus when a state is run, so they must not
    /// hold on to a player from an earlier run.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (First, menus => Preview(menus, 0, 0)),
        ("A battle to win", menus => Preview(menus, 9, 9)),
        (Raidable, menus => Preview(menus, 10, 9)),
        ("A battle with wins left", menus => ShowMadeUp(menus, 4, 200, 1, 2)),
        ("A battle without wins left", menus => ShowMadeUp(menus, 7, 900, 3, 0)),
        ("A battle with allies", menus =>
        {
            Player.Settings.AddFeatureToggle(FeatureToggle.ShowAlliedUnitsInBPP);
            ShowMadeUp(menus, 4, 200, 1, -1);
        }),
        ("Two raids for an upgrade", menus =>
        {
            // Winning five battles completes indexes 0 to 4, so index 4, raided below, is one the
            // player has already won.
            Win(menus, 5);
            menus.viewCommandExecutor.ToHome(false);
            var loot = menus.Player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!;
            menus.Player.UpgradeProgression.AddUpgradeLocally(loot, 2);
            // The first raid names the upgrade as its goal, and the second repeats the same
            // location. Two copies were added before, so the player already owns some of what is
            // sought.
            menus.viewCommandExecutor.RaidLocation(Campaign, 4, CampaignType.Standard, null, menus.Player.UpgradeProgression.GetUpgrade(loot));
            ((ViewCommandExecutor)menus.viewCommandExecutor).RaidAgainLocation(Campaign, 4, CampaignType.Standard);
        }),
        ("A first victory", menus => Result(menus, 2, 3)),
        ("Victory", menus => Result(menus, 6, 3)),
        ("Victory with a loss", menus => Result(menus, 6, 2)),
        ("Victory of six", menus => Result(menus, 20, 2, 6)),
        ("Victory and a new power level", menus =>
        {
            // Result has to come first: Win claims every open power level, so levels earned
            // earlier would no longer be unclaimed. The refresh then brings the new level into the
            // result that is already open.
            Result(menus, 4, 3);
            EarnPowerLevels(menus.Player);
            menus.battleResult.Get()!.Refresh();
        }),
        ("Shards of a stranger", menus => Result(menus, 9, 3, more: Reward.ForResource(ResourceCategory.Shards, "skorrFulgurax", 2))),
        ("Defeat", menus => Result(menus, 4, 0)),
        ("A first defeat", menus => Result(menus, 1, 0)),
        ("Defeat without energy", menus =>
        {
            Result(menus, 4, 0);
            // Spending the whole current amount leaves 0. The result was opened with energy still
            // there, hence the refresh afterwards.
            menus.Player.staminaProgression.Spend(menus.Player.staminaProgression.GetCurrentAmount());
            menus.battleResult.Get()!.Refresh();
        }),
        ("Victory while gold counts twice", menus =>
        {
            // The event begins before Result because Win works out the loot while completing the
            // battles.
            MadeUpPlayer.BeginLiveEvent(Player, "doubleGold");
            Result(menus, 6, 3);
        }),
        ("Somebody stronger at home", menus =>
        {
            Win(menus, 9);
            var (units, places) = (menus.Player.UnitProgression, menus.Player.campaignProgressions.GetCampaign(CampaignType.Standard, Campaign)!.GetSpawnPointsForLocation(9));
            // Saves the weakest heroes under the key that LineupHelper.GetCampaignLineup reads:
            // campaign id, underscore, number of places. If more heroes are unlocked than there
            // are places, a stronger one can then be found at home.
            units.SetBattleLineupLocally($"{Campaign}_{places}", [.. units.GetUnlockedUnits().OrderBy(unit => unit.GetPower()).Take(places).Select(unit => unit.Id)]);
            // Passes 0 because the nine battles are won already. Index 9 is the next one.
            Preview(menus, 0, 9);
        }),
        ("No energy", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            // Leaves exactly 3 energy, so that the popup shows a small remainder instead of an
            // empty bar.
            menus.Player.staminaProgression.Spend(menus.Player.staminaProgression.GetCurrentAmount() - 3);
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        }),
    ];

    /// <summary>
    /// Shows the result of the last battle won. The value of won must be at least 1, since the
    /// battle index is won - 1. With 0 stars it counts as a defeat: the battles are still completed
    /// for the player, but the popup gets no rewards.
    /// </summary>
    private static void Result(MenuSystems menus, int won, int stars, int heroesAtMost = 5, Reward? more = null)
    {
        var loot = Win(menus, won);
        if (more != null)
        {
            // The extra reward goes to the player's resources as well as to the loot, because
            // HeroStep.Find compares the two. It is booked as shards whatever its category, so
            // pass only shards with an id.
            menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, more.Id!, more.Amount);
            loot.Rewards.Add(new() { Reward = more });
        }
        var units = menus.Player.UnitProgression;
        // Select is lazy, so only the heroes that Take lets through gain experience. The hero at
        // index 2, for example, gains 8. The old value must be read before the grant. With 3 stars
        // nobody among five falls (i > 4), with 2 stars the fifth does (i > 3), and in a defeat
        // all but the first.
        var heroes = units.GetUnlockedUnits().Select((unit, i) =>
        {
            var before = unit.GetXp();
            units.GrantXpLocally(unit.Id, i * 4);
            return new UnitEndResult { UnitId = unit.Id, UnitModel = unit, XpBefore = before, XpAfter = units.GetXpForUnit(unit.Id), TotalXpGained = i * 4, IsDead = stars == 0 ? i > 0 : i > stars + 1 };
        }).Take(heroesAtMost).ToList();
        menus.battleResult.Get()!.Show(new(
            menus.Player.campaignProgressions.GetFunnelCampaign(), won - 1, stars, stars > 0 ? 4 : null, heroes, stars > 0 ? loot.Rewards : [], true, () => { }, () => { }));
    }

    /// <summary>
    /// Turns the dialled difficulty, 1 to 4, into the 0 to 3 that ShowMadeUp expects.
    /// </summary>
    private void ShowDialled() => ShowMadeUp(MadeUp.Menus, _enemies, _power, _difficulty - 1, _winsLeft);

    /// <param name="difficulty">The difficulty, counted from 0.</param>
    private static void ShowMadeUp(MenuSystems menus, int enemies, int power, int difficulty, int winsLeft)
    {
        // The two lists built from these units do not overlap: with 4 enemies, the first takes
        // units 0 to 3 and the second units 4 to 7. With 0 both are empty.
        var units = menus.Player.UnitProgression.GetAllUnits();
        var popup = menus.battlePreviewPopup.Get()!;
        popup.Show(
            new(
                [.. units.Take(enemies)], [.. units.Skip(enemies).Take(enemies)], _rewards,
                maxAmountOfUnitsToBring: 3, playerPower: 200, power, difficulty, energyCostToStartBattle: 6, turnsNeededForLightningVictory: 3, hasPreviouslyAchievedLightningVictory: true, Campaign, battleIndex: 6,
                stars: 2, isRaidEnabled: false, ticketsCostToRaid: 1, energyCostToRaid: 6, hasPreviousBattle: true, hasNextBattle: true, CampaignType.Standard, eligibleUnitAmount: 5, isOnlineOnly: false,
                spawnpointAmount: 4, [], null),
            _ => popup.AnimateHide(), null, null, null, null, null, TestCampaignTokenProgression.CreateMockedCampaignTokenProgression(winsLeft), null);
    }

    private static void Preview(MenuSystems menus, int won, int battle)
    {
        // Completes battles 0 to won - 1. So (9, 9) previews the next open battle, while (10, 9)
        // previews one already won, which is what a raid needs.
        Win(menus, won);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(Campaign, battle, CampaignType.Standard);
    }

    /// <summary>Lets the player reach power levels by unlocking heroes. The rewards are not claimed yet.</summary>
    internal static void EarnPowerLevels(UserProgression player)
    {
        foreach (var hero in (string[])["sarmaTalvecorSgt", "vethruQuellor", "skorrKrawlik", "skorrFulgurax"])
            player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, hero, 1);
        // Pending unlocks become heroes here, and the power level is updated only afterwards, so
        // that it can count them.
        player.UnitProgression.UnlockAllPendingUnits();
        player.playerProgression.UpdatePowerLevelLocally();
    }

    /// <summary>Wins all battles up to an index, with all stars.</summary>
    internal static LootResult Win(MenuSystems menus, int battles)
    {
        // Returns the loot of the last battle alone, or empty loot for 0 battles. Counting starts
        // at index 0 on every call, so a second call completes the same battles again.
        var campaign = menus.Player.campaignProgressions.GetCampaign(CampaignType.Standard, Campaign)!;
        var loot = LootResult.Empty();
        for (var i = 0; i < battles; i++)
        {
            // Completing a battle can leave the next location pending. It is marked as reached
            // before that battle is completed, and once more after the loop for the one that
            // follows the last win.
            campaign.MarkAllPendingLocationsAsReached();
            loot = campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), i, CampaignProgression.MAX_STARS, hasLightningVictory: true, 0, 0);
            menus.Player.UnitProgression.UnlockAllPendingUnits();
        }
        campaign.MarkAllPendingLocationsAsReached();
        while (menus.Player.playerProgression.HasUnclaimedPowerLevelUp()) menus.Player.playerProgression.ClaimPowerLevelUp();
        return loot;
    }
}
