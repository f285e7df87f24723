/*
 * Puts a made-up player into one named situation of a guild war after another, so that each screen
 * can be looked at without a real war. Each entry of States pairs a name with an action, which
 * begins a made-up war, season or result through Open and may then go on to a view or popup. Open
 * has to come first, because the later steps fetch screens, zones and members that exist only
 * after it. The Controls work apart from that and send points set by hand to the score bars in the
 * scene.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The guild war of a made-up player in all its phases.</summary>
public sealed class GuildWarsPage : MenuPage
{
    public const string War = "War", Preparation = "Preparation", Between = "Between wars", Alone = "Without a guild", Ranking = "Ranking", Shop = "Shop", Members = "Members", Log = "Log", Welcome = "Welcome",
        Missing = "Something missing", Front = "Front", OwnFront = "Own front", Moving = "Somebody moves", Zone = "Zone", OwnZone = "Own zone", LineUp = "Line-up", Preview = "Preview", Levels = "Battlefields", WipeOut = "All zones have fallen",
        Won = "A war won", Lost = "A war lost", Season = "A season over", Guild = "The guild's page";

    /// <summary>
    /// Upper end of both point controls.
    /// </summary>
    private const int MostPoints = 10_000;

    /// <summary>
    /// Kept in fields, so that the values set by hand outlast the Controls, which are built anew on
    /// each read.
    /// </summary>
    private int _own = 2000, _enemy = 5000;

    public override string Name => "guildwar";

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Own points", 0, MostPoints, () => _own, to => _own = to), new DebugNumber("Points of the enemy", 0, MostPoints, () => _enemy, to => _enemy = to),
        new DebugButton("Show them", () =>
        {
            // Goes to each score widget that is found in the scene. If the present state shows
            // none, the button does nothing.
            foreach (var versus in SceneObject.FindAll<GuildWarsVsWidget>())
                versus.Show(new("Me", "Enemy", null, null, _own, _enemy, FriendlyWipeOuts: 1, EnemyWipeOuts: 1, AverageScorePerBattle: 2000, IsUpdate: true));
        }) { Note = "The bar goes there from what it showed." },
    ];

    /// <summary>
    /// Built on the first read and then kept. The actions read Player and Content only when they
    /// run.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (War, menus => Open(menus, () => MadeUpWar.Begin(Player, Content))),
        (Preparation, menus => Open(menus, () => MadeUpWar.Prepare(Player, Content), isWelcomed: true)),
        (Between, menus => Open(menus, () => MadeUpWar.BeginSeason(Player, Content))),
        (Alone, menus => Open(menus, () => MadeUpWar.BeginSeason(Player, Content, isInGuild: false))),
        (Ranking, menus =>
        {
            Open(menus, () => MadeUpWar.Begin(Player, Content));
            var screen = menus.guildWarsScreen.Get()!;
            screen.ShowTab(GuildWarsScreen.GuildWarsScreenTab.Leaderboard);
            // Settled before the made-up ranking is put in, so that work started by opening the
            // tab does not come after it and replace it.
            Player.Services.Settle();
            screen.GetInChildren<GuildWarsLeaderboardView>(inactive: true)[0].Show(MadeUpWar.CreateLeaderboard(Player, Content));
        }),
        (Shop, menus =>
        {
            Open(menus, () => MadeUpWar.Begin(Player, Content));
            // Open has already gone to the guild wars, and this second call moves on to the shop.
            menus.viewCommandExecutor.ToGuildWars(true, goToShop: true);
        }),
        (Members, menus =>
        {
            Open(menus, () => MadeUpWar.Begin(Player, Content));
            // The popup is opened and settled first, then its members are replaced by made-up
            // ones.
            ShowStatus(menus, showActivityTab: false).ShowMembers(MadeUpWar.CreateStatus(Player), GuildWarsStatus.War);
        }),
        (Log, menus =>
        {
            Open(menus, () => MadeUpWar.Begin(Player, Content));
            ShowStatus(menus, showActivityTab: true).ShowLog(MadeUpWar.CreateLog(Player));
        }),
        (Front, menus => ShowFront(menus, FrontLineAffiliation.Enemy)),
        (OwnFront, menus =>
        {
            // Uses the preparation, unlike the enemy's front, which ShowFront opens in a running
            // war.
            Open(menus, () => MadeUpWar.Prepare(Player, Content), isWelcomed: true);
            menus.viewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Friendly);
        }),
        (Moving, menus =>
        {
            // The player has to be enlisted, or there would be no own war zone to read below.
            Open(menus, () => MadeUpWar.Prepare(Player, Content, isEnlisted: true), isWelcomed: true);
            // Makes the player a leader before the front opens, so that the view is built with
            // that role.
            menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;
            var preparation = menus.Player.GuildWarPreparationPhaseProgression;
            var (zone, part, _) = preparation.GetMyWarZone()!.Value;
            // Names the player to be moved: the one who holds the same part of the zone as the
            // made-up player, so here it is the player. It is set before the front opens, which
            // then starts in the middle of a move.
            menus.guildWarsScreen.Get()!.SetSwitchPlayerData(new(zone.zoneId!, part, preparation.GetGuildMember(zone.GetWarZonePart(part)!.occupiedByUserId)!));
            menus.viewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Friendly);
        }),
        (Zone, menus =>
        {
            ShowFront(menus, FrontLineAffiliation.Enemy);
            // The number is the flat index of the zone, the same kind of value that ShowOwnZone
            // reads from the player's zone.
            menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Enemy, 1);
        }),
        (OwnZone, ShowOwnZone),
        (LineUp, menus =>
        {
            ShowOwnZone(menus);
            // The selector is opened on top of the own zone, so ShowOwnZone has to run first.
            menus.guildWarsLineUpSelector.Get()!.Show(0);
        }),
        (Preview, menus =>
        {
            ShowFront(menus, FrontLineAffiliation.Enemy);
            // Takes the zone with the index that the Zone state shows, but the popup wants its id.
            menus.viewCommandExecutor.ShowGuildWarsBattlePreviewPopup(menus.Player.GuildWarPhaseProgression.GetWarZone(FrontLineAffiliation.Enemy, 1)!.zoneId!, 0, 2);
        }),
        (Levels, menus =>
        {
            Open(menus, () => MadeUpWar.Prepare(Player, Content), isWelcomed: true);
            menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;
            // Passes Refresh just as the battlefield button of the main view does, so that the
            // page behind it can follow the choice.
            menus.viewCommandExecutor.ShowGuildWarsBattlefieldSelectionPopup(menus.Refresh);
        }),
        (Welcome, menus => Open(menus, () => MadeUpWar.Prepare(Player, Content))),
        (Missing, menus => Open(menus, () => MadeUpWar.Begin(Player, Content, isEnlisted: false))),
        (WipeOut, menus => Open(menus, () => MadeUpWar.Begin(Player, Content).team2!.timesWiped = 1)),
        (Won, menus => Open(menus, () => MadeUpWar.EndWar(Player, Content, hasWon: true))),
        (Lost, menus => Open(menus, () => MadeUpWar.EndWar(Player, Content, hasWon: false))),
        (Season, menus => Open(menus, () => MadeUpWar.EndSeason(Player, Content))),
        (Guild, menus =>
        {
            Open(menus, () => MadeUpWar.Begin(Player, Content));
            // Leaves the war page again, to show how the guild's page looks while a war is on.
            menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
        }),
    ];

    /// <summary>
    /// Common start of the states. The steps depend on their order: begin creates the season whose
    /// number is marked as welcomed, and the screen opens only when war, mark and currency are in
    /// place.
    /// </summary>
    private void Open(MenuSystems menus, Action begin, bool isWelcomed = false)
    {
        Grow(30);
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        begin();
        // The mark is kept per season and stops the welcome popup from covering the page. The
        // Welcome state leaves it out in order to show that popup.
        if (isWelcomed) menus.Player.FeatureUnlocker.TryMark(Seen.GuildWarWelcomePopup, [$"{menus.Player.GuildWarProgression.GetCurrentSeason()}"]);
        // Passes over the cap, so that the full 860 arrive whatever the player already has.
        Player.Progression.resourceProgression.AddResourceLocally(ResourceType.guildWarCurrency, 860, ignoreResourceCap: true);
        menus.viewCommandExecutor.ToGuildWars(true);
        // Lets pending work finish, so that callers can use the screens right after Open.
        Player.Services.Settle();
    }

    private void ShowFront(MenuSystems menus, FrontLineAffiliation side)
    {
        Open(menus, () => MadeUpWar.Begin(Player, Content));
        menus.viewCommandExecutor.ShowGuildWarsFrontline(side);
    }

    /// <summary>
    /// Enlists the player, because the zone is read without a null check and only an enlisted
    /// player has one.
    /// </summary>
    private void ShowOwnZone(MenuSystems menus)
    {
        Open(menus, () => MadeUpWar.Prepare(Player, Content, isEnlisted: true), isWelcomed: true);
        menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Friendly, menus.Player.GuildWarPreparationPhaseProgression.GetMyWarZone()!.Value.FlatIndex);
    }

    /// <summary>
    /// Needs a war begun by Open. It settles before it returns, so the caller can put its own data
    /// into the popup.
    /// </summary>
    private GuildWarsWarStatusPopup ShowStatus(MenuSystems menus, bool showActivityTab)
    {
        menus.viewCommandExecutor.ShowGuildWarsWarStatusPopup(showActivityTab);
        Player.Services.Settle();
        return menus.guildWarsWarStatusPopup.Get()!;
    }
}
