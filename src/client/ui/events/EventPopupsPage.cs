/*
 * Lists named states that each put a made-up player into a situation and open the popup belonging
 * to it. Each state first grows the player, begins an event where one is needed and goes to the
 * home screen, and only then asks for the popup, which depends on that data. Show, Announce and
 * Remind cover the recurring cases.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The popups that open from the events on the home screen.</summary>
public sealed class EventPopupsPage : MenuPage
{
    public const string Hunt = "Hunt", Earned = "Earned", Siege = "Siege", Gold = "Gold", News = "A new event", AtHome = "A new hunt", Reminder = "A reminder", GoldNews = "Another one";

    public override string Name => "eventpopups";

    /// <summary>
    /// Built on first access and then kept. The last argument of Show is the progress in points
    /// that the event's reward track starts with.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Hunt, menus => Show(menus, "greatHunt", 0)),
        (Earned, menus => Show(menus, "greatHunt", 48)),
        (Siege, menus => Show(menus, "siege", 7)),
        (Gold, menus =>
        {
            // This event is opened as a plain live event popup, so no reward track has to be given
            // any progress.
            Grow(16);
            var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, "doubleGold");
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowLiveEventPopup(liveEvent);
        }),
        (News, menus => Announce(menus, "heroRelease")),
        (AtHome, menus => Announce(menus, "greatHunt")),
        (Reminder, Remind),
        (GoldNews, menus => Announce(menus, "doubleGold")),
    ];

    private void Announce(MenuSystems menus, string name)
    {
        Grow(30);
        MadeUpPlayer.BeginLiveEvent(Player, name);
        menus.viewCommandExecutor.ToHome(false);
        // The call is not told which event to announce, so the event has to be begun before it.
        menus.viewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary();
    }

    private void Show(MenuSystems menus, string name, int points)
    {
        Grow(16);
        var liveEvent = MadeUpPlayer.BeginLiveEvent(Player, name);
        // Has to come before the popup opens, because the rows of rewards are read from the
        // progress at that moment. The event must have a tiered reward module.
        menus.Player.TieredProgressRewardsProgression.CheatSetProgress(menus.Player.HomeScreenEventProgression.GetTieredRewardEventModuleData(liveEvent.liveEventId)!.uuid, points);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowHomeScreenEventRewardInspectionPopup(liveEvent.liveEventId);
    }

    private void Remind(MenuSystems menus)
    {
        Grow(16);
        menus.viewCommandExecutor.ToHome(false);
        // The layout is composed here by hand: each entry names a slot and the command that fills
        // it.
        var layout = ProductViewParser.GetViewCommandsConfig(
        [
            Text("layout_title", "UI/GameMode_Screen_Pvp_Title"), Text("layout_text", "UI/GameModes_Pvp"), Text("layout_button_text", "UI/LiveEvent_Look"),
            new() { TargetSlotId = "layout_root", Command = "InstantiateChest", Parameter = "chestRankTop" }, new() { TargetSlotId = "layout_button", Command = "Callback", Parameter = "ClosePopup;Arena" },
        ]);
        // Ends 90,000,000 milliseconds after the present server time, which is 25 hours.
        TimedReminderDto reminder = new() { endDate = Player.Progression.TimeSource.GetServerTime() + new KalnCore.Time<KalnCore.Milliseconds>(90_000_000) };
        menus.timedReminderPopup.Get()!.Show(new TimedReminderModel("arena", reminder), [layout]);

        static ViewCommandConfigDto Text(string part, string term) => new() { TargetSlotId = part, Command = "text", Parameter = $"[term:{term}]" };
    }
}
