namespace KalnClient;

/// <summary>What the posters of events at home lead to.</summary>
public sealed class EventPopupsPage : MenuPage
{
    public const string Hunt = "Hunt", Earned = "Earned", Siege = "Siege", Gold = "Gold";

    public override string Name => "eventpopups";

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Hunt, menus => Show(menus, "greatHunt", 0)),
        (Earned, menus => Show(menus, "greatHunt", 48)),
        (Siege, menus => Show(menus, "siege", 7)),
        (Gold, menus =>
        {
            Grow(16);
            var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "doubleGold");
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowLiveEventPopup(liveEvent);
        }),
    ];

    private void Show(MenuSystems menus, string name, int points)
    {
        Grow(16);
        var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, name);
        menus.Player.TieredProgressRewardsProgression.CheatSetProgress(menus.Player.HomeScreenEventProgression.GetTieredRewardEventModuleData(liveEvent.liveEventId)!.uuid, points);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowHomeScreenEventRewardInspectionPopup(liveEvent.liveEventId);
    }
}
