/*
 * Debug page that puts the made-up player into situations with live events and opens the home
 * screen or a battle preview on them. Each state prepares the player and the events first and
 * gives the view command last, so that the screen opens on finished data.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The events on the home screen, and those that a battle counts for.</summary>
public sealed class LiveEventsPage : MenuPage
{
    public const string Waiting = "Reward waits", BeforeBattle = "Before a battle";

    private static readonly string[] _battleEvents = ["greatHunt", "heroRelease", "doubleGold", "battlePass", "ruleBombs"];

    /// <summary>
    /// Taken from the front of _battleEvents: 2 begins greatHunt and heroRelease, 0 begins none.
    /// </summary>
    private int _events = _battleEvents.Length;

    public override string Name => "live events";

    protected override DebugElement[] Controls => [new DebugNumber("Events that a battle counts for", 0, _battleEvents.Length, () => _events, to => _events = to), new DebugButton("Show that", Again)];

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Waiting, menus =>
        {
            Hunt(menus, 48);
            menus.viewCommandExecutor.ToHome(false);
        }),
        ("Announced", menus =>
        {
            Grow();
            // A negative number of days puts the beginning 0.4 days ahead, so the event is
            // announced but not yet running.
            MadeUpPlayer.BeginLiveEvent(Player, "greatHunt", -0.4);
            MadeUpPlayer.BeginLiveEvent(Player, "siege");
            menus.viewCommandExecutor.ToHome(false);
        }),
        (BeforeBattle, menus =>
        {
            Grow(16);
            foreach (var name in _battleEvents.Take(_events)) MadeUpPlayer.BeginLiveEvent(Player, name);
            menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, 4, KalnBattle.CampaignType.Standard);
        }),
        ("All rewards won", menus =>
        {
            // Hunt is evaluated before the loop starts, so the 1000 points are set when the
            // rewards are read.
            foreach (var reward in menus.Player.TieredProgressRewardsProgression.GetModels(Hunt(menus, 1000))) reward?.Claim(null);
            menus.viewCommandExecutor.ToHome(false);
        }),
    ];

    private LiveEventComponentUuid Hunt(MenuSystems menus, int points)
    {
        Grow();
        var track = menus.Player.HomeScreenEventProgression.GetTieredRewardEventModuleData(MadeUpPlayer.BeginLiveEvent(Player, "greatHunt").liveEventId)!.uuid;
        menus.Player.TieredProgressRewardsProgression.CheatSetProgress(track, points);
        return track;
    }
}
