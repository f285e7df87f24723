/*
 * Plays a hero release of 14 days and a season of 7 through their pages and counts what a daily
 * visitor gets. Each round opens the page, fights, opens it again, takes quests, chests and
 * letters and then lets a day pass. EventGame holds the player and taps buttons by the keys of
 * their labels, while the counters are shared between the loop and its local functions.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Events that lead to a place in a ranking, from their first day to their last, as somebody plays them who comes every day.</summary>
public sealed class SeasonGameTests
{
    private const string Claim = "UI/QuestScreen_Claim", Open = "UI/LegendaryEvent_Chest_Open", Buy = "UI/ShopProductWidget_FreeCost", Prize = "UI/PvP_EndOfSeasonPopup_OpenButton_Label";
    private const int Battle = 45, BattlesOfADay = 6, Waves = 10;

    private const string Newcomer = "sarmaMarrec";

    /// <summary>Everybody on the other side is dead.</summary>
    private static readonly IBattleStatisticQuery _statistics = Answers.Create<IBattleStatisticQuery>((question, _) =>
        question switch
    {
        nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) => Enumerable.Repeat("skorrNpc1Warrior:5", 30).ToList(), nameof(IBattleStatisticQuery.GetHumanPlayerScore) => 2500, _ => null,
    });

    private readonly GameContent _content = GameContent.Load(Folders.Content);

    [Theory, Trait("Category", "Slow")]
    [InlineData("heroRelease", nameof(HeroReleaseEventGameModeButton), 14), InlineData("season", nameof(SeasonalEventGameModeButton), 7)]
    public void WhoeverComesEveryDayWinsAllThatAnEventHas(string name, string button, int days)
    {
        using EventGame game = new(_content, name, button);
        var (progression, isSeason) = (game.Progression, name == "season");
        var navigation = Globals.Get().menuSystems.navigation;
        int prizes = 0, chests = 0, quests = 0, letters = 0;
        // There is one round more than days: a season is fought in rounds 0 to 6, and round 7 only
        // collects what is left.
        for (int day = 0; day <= days; day++)
        {
            Come();
            // What is new comes while the page is open.
            if (day < days) Fight();
            Come();
            if (isSeason) game.Tap("UI/SeasonalEvent_Tabs_Missions");
            for (; game.Has(Claim); quests++)
            {
                game.Tap(Claim);
                game.SeeRewards();
            }
            if (isSeason) game.Tap("UI/SeasonalEvent_Tabs_Progress");
            // Opening a chest costs something, so the balance is checked again before each one.
            for (; CanOpen(); chests++)
            {
                game.Tap(Open);
                game.Tap(Buy);
                game.SeeRewards();
            }
            // The claim happens while counting, and only for the two kinds of daily letters. A
            // letter counts if its claim brings something.
            letters += progression.InboxProgression.GetInboxItems().Count(it => it is HreDailyRewardInboxItem or SeasonalEventDailyRewardInboxItem && progression.InboxProgression.ClaimInboxItem(it.id) != null);
            game.WaitADay();
        }
        // It is gone by now, and its page with it.
        game.SeeRewards();
        Assert.Equal(ScreenType.BattleGameModes, navigation.GetCurrentScreen());
        // Each week of the ranking has its prize, and each day its coins.
        Assert.Equal((isSeason ? 1 : 2, days - 1), (prizes, letters));
        Assert.Equal(isSeason ? 16 : 2, quests);
        Assert.InRange(chests, 2, 3);
        var season = progression.SeasonalEventProgression;
        if (isSeason) Assert.True(season.HasCompletedAllMilestones() && !season.CanClaimEventPointReward());
        else Assert.True(progression.UnitProgression.HasUnitUnlocked(Newcomer));
        Assert.Empty(game.Errors);

        void Fight()
        {
            for (int i = 0; i < BattlesOfADay; i++) game.Player.EndBattle(Battle, 3, true, [], _statistics);
            // A hero release lives from campaign battles alone; a season also plays a survival
            // battle on each day.
            if (!isSeason) return;
            var (survival, liveEvent, battle) = (progression.LiveEventsSurvivalModuleProgression, progression.SeasonalEventProgression.GetLiveEventId()!.Value, new TempBattleData());
            battle.GenerateNewBattleId();
            battle.SetHeroes(progression.UnitProgression.GetStrongestPlayerUnits(5), progression.UnitProgression);
            survival.StartBattle(liveEvent, battle, _ => { });
            game.Player.Services.Settle();
            // The ten waves are reported by their numbers, 0 to 9.
            survival.CompleteBattle(
                new(battle, _statistics, [], [], []), BattleOutcome.Win, false, liveEvent, survival.GetCurrentBattleSet(liveEvent)!, [.. Enumerable.Range(0, Waves)], null, null, null, null);
        }

        void Come()
        {
            navigation.ToGameModes();
            game.Tap(button);
            // Rewards are gone through before the first check and again after each tap, so a
            // second prize is found as well. Each tap adds one to the prizes.
            for (game.SeeRewards(Prize, "UI/Tabs_Battle"); game.Has(Prize); game.SeeRewards(Prize, "UI/Tabs_Battle"), prizes++) game.Tap(Prize);
        }

        // A missing product counts as one that cannot be opened; otherwise the price is compared
        // in the chest's own currency.
        bool CanOpen() => (isSeason ? progression.productsProgression.GetSeasonalEventChestProduct() : progression.productsProgression.GetHeroReleaseEventChestProduct()) is { } chest
            && progression.resourceProgression.HasResourceAmount(chest.costType, (int)chest.costAmount);
    }
}
