using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The events around one hero, before, between and after their battles.</summary>
public sealed class HeroEventsPage : MenuPage
{
    public const string Road = "Road", RoadBattle = "Before a battle on the road", Legend = "Legend", Lane = "Lane", LaneBattle = "Before a battle for the legend";

    public override string Name => "heroevents";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Road, menus => BeginRoad(menus)),
        (RoadBattle, menus =>
        {
            BeginRoad(menus);
            menus.viewCommandExecutor.ShowLinearHeroEventBattlePreviewPopup(0, menus.Player.LinearHeroEventProgression.GetTiers()[0].GetEncounters()[0], null);
        }),
        (Legend, menus => BeginLegend(menus)),
        (Lane, menus =>
        {
            BeginLegend(menus);
            SceneObject.FindAll<LegendaryEventScreen>()[0].GetInChildren<TabRow>()[0].Choose(1);
        }),
        (LaneBattle, menus =>
        {
            BeginLegend(menus);
            menus.viewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(menus.Player.LegendaryEventProgression.GetEncountersForLane(1)[0]);
        }),
    ];

    private void BeginLegend(MenuSystems menus)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "legendary", 2);
        menus.viewCommandExecutor.ToLegendaryEvent(true);
    }

    private void BeginRoad(MenuSystems menus)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "linearHero");
        menus.viewCommandExecutor.GoToLinearHeroEvent(true);
    }
}
