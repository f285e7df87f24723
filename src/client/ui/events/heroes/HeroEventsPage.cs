/*
 * Puts a made-up player into chosen moments of the two hero events and opens the page or popup
 * that belongs to them. Each entry of States starts with BeginRoad or BeginLegend, which prepare
 * the player, start the live event and open its page. Further steps then fight battles, spend
 * tokens or claim rewards through the progression objects, and refresh or reopen the page where it
 * has to show the change. The hero picked in the debug controls is kept in a field that both Begin
 * methods read, so it counts from the next run of a state.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The events about one hero, before, during and after their battles.</summary>
public sealed class HeroEventsPage : MenuPage
{
    /// <summary>
    /// Each constant is the label of one entry in States, so a new one needs an entry there as
    /// well.
    /// </summary>
    public const string Road = "Road", RoadBattle = "Before a battle on the road", Legend = "Legend", Lane = "Lane", Fought = "A battle for the legend was fought", LaneBattle = "Before a battle for the legend",
        RoadLater = "Road, without tokens", RoadWon = "Road, all won", RoadMidway = "Road, halfway", RoadOver = "Road, over", LegendOver = "Legend, over", LegendWon = "Legend, all won", LegendBonus = "Legend, last days",
        RoadBattleLater = "Before a battle on the road, without tokens", RoadFought = "A first battle on the road was won";

    /// <summary>
    /// Position in the debug choice: 0 is "As it is", and higher values are one more than the
    /// position in Heroes.
    /// </summary>
    private int _hero;

    public override string Name => "heroevents";

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Whom it is about", ["As it is", .. Heroes], () => _hero, to =>
        {
            _hero = to;
            Again();
        }),
    ];

    /// <summary>
    /// The list is worked out anew at each use while _hero stores only a position, so the fixed
    /// ordinal order is what keeps a choice on the same unit.
    /// </summary>
    private IEnumerable<string> Heroes => Player.Progression.UnitProgression.GetAllUnits().Where(unit => !unit.IsMachineOfWar()).Select(unit => unit.Id).Order(StringComparer.Ordinal);
    /// <summary>
    /// A choice of 3 takes the element at 2, the third hero; 0 gives null, and the event keeps its
    /// own hero.
    /// </summary>
    private string? Hero => _hero > 0 ? Heroes.ElementAt(_hero - 1) : null;

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Road, menus => BeginRoad(menus)),
        (RoadBattle, menus =>
        {
            BeginRoad(menus);
            ShowRoadBattle(menus);
        }),
        (RoadBattleLater, menus =>
        {
            BeginRoad(menus);
            // The tokens go before the popup opens, so that it opens for a player who has none
            // left.
            SpendTokens(menus);
            ShowRoadBattle(menus);
        }),
        (Legend, menus => BeginLegend(menus)),
        (Lane, menus =>
        {
            BeginLegend(menus);
            // Needs the page that BeginLegend has just opened, as the first screen found is taken;
            // tab 1 is the first lane.
            SceneObject.FindAll<LegendaryEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab(1);
        }),
        (LaneBattle, menus =>
        {
            BeginLegend(menus);
            menus.viewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0]);
        }),
        (Fought, menus =>
        {
            BeginLegend(menus);
            var legend = menus.Player.LegendaryEventProgression;
            var encounter = legend.GetEncountersForLane(1)[0];
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            // The same battle data is started and then completed, without any fighting. The page
            // collects the last battle when it is shown, so it is opened again afterwards.
            legend.StartLegendaryEventBattle(battle, [], encounter.LaneIndex, encounter.TierIndex, encounter.BattleNr);
            legend.CompleteLocation(
                new(battle, Placeholder.Of<KalnBattle.IBattleStatisticQuery>(), [], [], []), encounter, BattleOutcome.Win, 7, [], encounter.LaneIndex, encounter.TierIndex, encounter.BattleNr, null);
            menus.viewCommandExecutor.ToLegendaryEvent(true);
        }),
        (RoadFought, menus =>
        {
            BeginRoad(menus);
            WinOnRoad(menus, 0, 140);
        }),
        (RoadLater, menus =>
        {
            BeginRoad(menus);
            SpendTokens(menus);
            menus.Refresh();
        }),
        (RoadMidway, menus =>
        {
            BeginRoad(menus);
            var road = menus.Player.LinearHeroEventProgression;
            // Positions count from zero, so this is the second battle of the second tier.
            // BeginRoad has opened the page already, hence the refresh.
            road.CheatToState(road.GetTiers()[1].GetEncounters()[1].GetEncounterId());
            menus.Refresh();
        }),
        (RoadWon, menus => BeginRoad(menus, isWon: true)),
        (RoadOver, menus => BeginRoad(menus, daysAgo: 6.5)),
        (LegendBonus, menus => BeginLegend(menus, daysAgo: 5.5)),
        (LegendOver, menus => BeginLegend(menus, daysAgo: 7.5)),
        (LegendWon, menus =>
        {
            BeginLegend(menus);
            MadeUpPlayer.ClaimAll(menus.Player, menus.Player.LegendaryEventProgression.GetTieredRewardEventModuleData()!.uuid);
            menus.Refresh();
        }),
    ];

    /// <summary>
    /// The age of the event selects its phase: 2 days is in the middle, 5.5 in the last days, and
    /// 7.5 is after the end.
    /// </summary>
    private void BeginLegend(MenuSystems menus, double daysAgo = 2)
    {
        Grow();
        var legend = MadeUpPlayer.BeginLiveEvent(Player, "legendary", daysAgo).GetComponent<LegendaryHeroEventDataModule>()!;
        // The right side is evaluated before the assignment, so the new hero takes over both
        // rarities of the event's own hero.
        if (Hero is { } hero) legend.unlockableHero = new() { heroId = hero, baseRarity = legend.unlockableHero.baseRarity, maxRarity = legend.unlockableHero.maxRarity };
        menus.viewCommandExecutor.ToLegendaryEvent(true);
    }

    private void BeginRoad(MenuSystems menus, double daysAgo = 1, bool isWon = false)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "linearHero", daysAgo);
        // Here the hero is replaced by answering two members by name. Id and faction must fit
        // together, so the faction is looked up from the chosen hero.
        if (Hero is { } hero) MadeUp.Answer<ILinearHeroEventProgression>((question, _) => question switch
        {
            nameof(ILinearHeroEventProgression.GetHeroId) => hero,
            nameof(ILinearHeroEventProgression.GetHeroFactionId) => menus.Player.UnitProgression.GetPropertiesForUnit(hero)?.FactionId,
            _ => null,
        });
        // The road is won before the page opens, so the page starts with the finished state.
        if (isWon) WinRoad(menus.Player.LinearHeroEventProgression);
        menus.viewCommandExecutor.GoToLinearHeroEvent(true);
    }

    private static void ShowRoadBattle(MenuSystems menus) =>
        menus.viewCommandExecutor.ShowLinearHeroEventBattlePreviewPopup(0, menus.Player.LinearHeroEventProgression.GetTiers()[0].GetEncounters()[0], null);

    private void SpendTokens(MenuSystems menus)
    {
        Player.Services.Settle();
        var tokens = menus.Player.LinearHeroEventProgression.GetBattleTokenProgression();
        // Spends the whole balance, whatever amount the event gave.
        tokens.Spend(tokens.GetCurrentAmount());
    }

    /// <summary>Wins a battle of the first tier. The page then shows the result.</summary>
    public static void WinOnRoad(MenuSystems menus, int battle, int score)
    {
        // The battle counts from zero within the first tier.
        var road = menus.Player.LinearHeroEventProgression;
        Win(road, road.GetTiers()[0].GetEncounters()[battle].GetEncounterId(), score);
        menus.viewCommandExecutor.GoToLinearHeroEvent(true);
    }

    /// <summary>
    /// StartLocation runs while the arguments are evaluated, so the battle is started before it is
    /// completed with the data that the start returned. The event's hero fights alone, so there
    /// must be one.
    /// </summary>
    private static void Win(ILinearHeroEventProgression road, LinearHeroEventEncounterId id, int score) => road.CompleteLocation(
        new(road.StartLocation(id, 5, [road.GetHeroId()!], null)!, Placeholder.Of<KalnBattle.IBattleStatisticQuery>(), [], [], []), id, new InGameLootBattleState(), CampaignProgression.MAX_STARS, true, score);

    private static void WinRoad(ILinearHeroEventProgression road)
    {
        // The order matters: the event starts, then the battles are won from the first tier on
        // with their highest scores, and only then are the milestones claimed. Clearing the last
        // battle at the end keeps the page from treating the final win as one just fought.
        road.StartCurrentLiveEventIfNecessary();
        foreach (var battle in road.GetTiers().SelectMany(tier => tier.GetEncounters())) Win(road, battle.GetEncounterId(), battle.GetMaxPossibleHighScore());
        foreach (var milestone in road.GetMilestones()) milestone.ClaimMilestone();
        road.ClearLastBattleStats();
    }
}
