/*
 * Brings the arena and the live matches into repeatable states for a made-up player, so that their
 * menus can be looked at without playing. States prepare the player's data, let the progression
 * and the local server work on them, and then open a menu. Controls keep numbers in fields, which
 * their buttons read to show a ranking, an opponent or a season's end. Everything shares the
 * current MadeUp world and its Player. Requests are followed by Settle, so that their answers are
 * in before the next step reads them.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed class PvpPage : MenuPage
{
    public const string Duels = "Duels", Preview = "Preview", Ranking = "Ranking", Fame = "Hall of fame", Won = "A season won", Lost = "A season lost", Between = "Between seasons";

    /// <summary>
    /// Places are counted from 1 and fit the limits 25 and 100 that their buttons set: 5 and 18
    /// rise, 68 stays and 115 falls.
    /// </summary>
    private static readonly (string Who, int Place)[] _places = [("One of the best", 5), ("Somebody who rises", 18), ("Somebody who stays", 68), ("Somebody who falls", 115)];

    /// <summary>
    /// The limits _rising and _staying are places counted from 1, where 0 keeps the league's own.
    /// _chest is an index into ChestScreenPage.Kinds, and _won grows with each duel won by button,
    /// so that the next one meets another opponent.
    /// </summary>
    private int _top = 10, _around = 3, _rising, _staying, _chest, _won;
    private bool _hasRewards = true;
    /// <summary>
    /// The world that already has the answers of MoveLines; null until a ranking is first shown by
    /// a control.
    /// </summary>
    private MadeUpWorld? _withLines;

    private int _missed, _leagues = 1, _players = 144, _place = 18, _league, _enemies = 5, _power = 2000, _difficulty;

    public override string Name => "pvp";

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Leagues up or down", -2, 2, () => _leagues, to => _leagues = to), new DebugNumber("Seasons missed", 0, 5, () => _missed, to => _missed = to),
        new DebugChoice("Chest for it", ChestScreenPage.Kinds, () => _chest, to => _chest = to), new DebugToggle("There is one", () => _hasRewards, to => _hasRewards = to),
        new DebugButton("End the season", EndSeason), new DebugButton("Win a duel", WinDuel),
        new DebugNumber("Players of the league", 1, 500, () => _players, to => _players = to), new DebugNumber("Own place", 1, 500, () => _place, to => _place = to),
        new DebugNumber("Own league", 0, 4, () => _league, to => _league = to), new DebugNumber("The best who are shown", 0, 50, () => _top, to => _top = to),
        new DebugNumber("Neighbours at each side", 0, 10, () => _around, to => _around = to),
        new DebugNumber("Last place that rises", 0, 500, () => _rising, to => _rising = to) { Note = "0: as in that league." },
        new DebugNumber("Last place that stays", 0, 500, () => _staying, to => _staying = to) { Note = "0: as in that league." },
        new DebugNumber("Heroes of an opponent", 0, 5, () => _enemies, to => _enemies = to), new DebugNumber("Their power", 0, 100_000, () => _power, to => _power = to),
        new DebugNumber("Difficulty", 0, MadeUp.Menus.Player.UnitProgression.GetMaxDifficultyIndex(), () => _difficulty, to => _difficulty = to), new DebugButton("Meet that opponent", ShowOpponent),
        new DebugButton("Their ranking", ShowRanking), new DebugButton("Their hall of fame", () => MadeUp.Menus.viewCommandExecutor.ShowPvpHallOfFamePopup(Trophies)),
        .. _places.Select(it => new DebugButton(it.Who, () =>
        {
            (_players, _place, _top, _around, _rising, _staying) = (144, it.Place, 10, 3, 25, 100);
            // The league is not part of the preset: the ranking uses the one chosen in the
            // controls, and its configuration decides whether the limits for rising and falling
            // appear at all.
            ShowRanking();
        })),
    ];

    /// <summary>The places of the best players and of those around the player.</summary>
    private IEnumerable<int> Positions
    {
        get
        {
            // Turns the place into a position counted from 0. A place behind the last player
            // becomes the last: 200 among 144 players gives 143.
            var own = Math.Min(_place, _players) - 1;
            // Filtering one ascending range keeps the order that the ranking needs to find gaps
            // and limits, and names nobody twice. Place 68 with the best 10 and 3 neighbours gives
            // 0 to 9 and 64 to 70.
            return Enumerable.Range(0, _players).Where(it => it < _top || Math.Abs(it - own) <= _around);
        }
    }

    /// <summary>
    /// Builds a new list at each read. Scores fall by 40 per place to agree with the order: among
    /// 144 players the first has 5760 and the last 40.
    /// </summary>
    private PvpTrophyLeaderboardDto Trophies => new()
    {
        topPlayers = [.. Positions.Select(it => new PvpTrophyLeaderboardPlayerDto { position = it, displayName = NameOf(it), avatar = BaseTest.SomeRandomAvatar(), isPlayer = IsOwn(it), trophyScore = (_players - it) * 40 })],
    };

    /// <summary>
    /// Has to limit the place in the same way as Positions, or no row would be marked as the
    /// player's.
    /// </summary>
    private bool IsOwn(int position) => position == Math.Min(_place, _players) - 1;
    private string NameOf(int position) => IsOwn(position) ? "Aldery" : $"Rival {position + 1}";

    private void ShowRanking()
    {
        // Limits and league have to be set before UpdateFromLeaderboards, which refreshes the
        // screen and so reads both.
        MoveLines();
        MadeUp.Menus.pvpScreen.Get()!.ShowPanel(1);
        // The server's data are applied first, as they would overwrite the league.
        Player.Services.Settle();
        if (MadeUp.Menus.Player.pvpProgression.GetCurrentSeason() is Season season) season.leagueIndex = _league;
        // Looks among inactive objects too, as the ranking may be hidden at this moment. Ratings
        // fall by 12 per place, from 2628 for the first of 144 to 912 for the last.
        Engine.SceneObject.FindAll<PvpLeaderboardScreen>(inactive: true)[0].UpdateFromLeaderboards(
            new()
            {
                topPlayersLocalGroup = [.. Positions.Select(it => new PvpLeaderboardPlayerDto { position = it, displayName = NameOf(it), avatar = BaseTest.SomeRandomAvatar(), isPlayer = IsOwn(it), rating = 900 + (_players - it) * 12 })],
            }, Trophies);
    }

    /// <summary>Sets the line-ups, once for each player, as doing it again would change the numbers.</summary>
    private void MoveLines()
    {
        // Compares the world itself, so a new made-up player gets the answers again. Changed
        // limits need no second call, as the lambda reads the fields whenever it is asked.
        if (_withLines == MadeUp) return;
        _withLines = MadeUp;
        // Taken before the answers are set, because the lambda asks it for the league's usual
        // values. Asking through MadeUp inside the lambda could lead back to the lambda.
        var arena = MadeUp.Menus.Player.pvpProgression;
        MadeUp.Answer<IPvpProgression>((question, arguments) =>
        {
            // Null leaves the question to the usual arena: for other methods, when both limits are
            // 0, and for a league without configuration.
            if (question != nameof(IPvpProgression.GetPvpLeagueConfigData) || _rising == 0 && _staying == 0 || arena.GetPvpLeagueConfigData((int)arguments[0]!) is not { } usual) return null;
            // A copy leaves the usual configuration untouched. Only the limit for staying is
            // reduced by one, since the ranking takes it as a position from 0 but subtracts one
            // from the limit for rising itself. With 25 and 100 the last positions are 24 and 99,
            // so place 101 is the first to fall.
            return new PvpLeagueDto
            {
                leagueVisualId = usual.leagueVisualId, idealSize = usual.idealSize, leagueSeasonEndPositions = usual.leagueSeasonEndPositions, tiers = usual.tiers,
                overPositionPromoted = _rising > 0 ? _rising : usual.overPositionPromoted, underPositionDemoted = _staying > 0 ? _staying - 1 : usual.underPositionDemoted,
            };
        });
    }

    private void WinDuel()
    {
        Player.Data.pvp.BattleTokens.SetFullEnergy(3);
        WinDuel(MadeUp.Menus.Player.pvpProgression, _won++);
        MadeUp.Menus.viewCommandExecutor.ToPvp(false);
        Player.Services.Settle();
    }

    private void ShowOpponent()
    {
        var (menus, arena) = (MadeUp.Menus, MadeUp.Menus.Player.pvpProgression);
        var (encounter, units) = Meet(menus);
        // Take shows fewer heroes if the line-up has fewer. The same power is used for both power
        // arguments and for the possible rewards. The callback only hides the popup and starts no
        // battle.
        menus.pvpBattlePreviewPopup.Get()!.Show(encounter, [.. units.Take(_enemies)], null, arena.GetSpawnPoints(), _power, _power, _difficulty, _ => menus.pvpBattlePreviewPopup.Get()!.AnimateHide(), arena.GetPossibleRewards(_power), isOnlineOnly: false);
    }

    private static (PvpEncounter, List<IUnitModel>) Meet(MenuSystems menus)
    {
        // Takes the second of the latest opponents, so the arena must have loaded at least two
        // before this is called.
        PvpEncounter encounter = new(menus.Player.pvpProgression.GetLatestOpponents()![1], 1, 1);
        return (encounter, encounter.opponentProgressionData.GetPublicProfileLineup(menus.Player.UnitProgression, menus.Player.itemProgression, new KalnCore.NullLogger()));
    }

    private void EndSeason()
    {
        var (arena, name, kind) = (MadeUp.Menus.Player.pvpProgression, MadeUp.Menus.Player.productsProgression.GetChestNameLocalizationTerm(new("chestRankTop")), ChestScreenPage.Kinds[_chest]);
        // A missed season overrides the chosen change of league: with 3 missed and 1 league up,
        // the popup gets -2 and 3. The chest's name stays that of chestRankTop, whatever kind is
        // chosen.
        MadeUp.Menus.pvpSeasonEndPopup.Get()!.Show(OpenChest, _hasRewards, kind, 2, name, 1123, 12, arena.GetPvpLeagueConfigData(2)!.leagueVisualId ?? "", _missed > 0 ? -2 : _leagues, _missed, trophiesGained: 60);

        void OpenChest()
        {
            // Without rewards the popup's callback has nothing to open.
            if (_hasRewards)
                MadeUp.Menus.viewCommandExecutor.ShowChestUnlock(
                    kind, name ?? "", 2, [.. RewardsPage.Kinds.Take(2).Select(it => new LootReward { Reward = it })], KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically);
        }
    }

    /// <summary>
    /// The list is made once and kept, while the world may be replaced. States therefore do their
    /// work inside the lambdas, with the menus they are given.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Duels, menus => Open(menus, false)),
        (Preview, menus =>
        {
            // Has to come before Meet, as it loads the opponents from which Meet chooses.
            Open(menus, false);
            var (encounter, units) = Meet(menus);
            menus.viewCommandExecutor.ShowPvpBattlePreviewPopup(encounter, units, null!);
        }),
        (Ranking, menus => Open(menus, true)),
        ("Ranking where some fall", menus => Open(menus, true, league: 2, wins: 1)),
        ("Ranking of the highest league", menus => Open(menus, true, league: 4)),
        (Fame, menus =>
        {
            Open(menus, true);
            var trophies = menus.Player.pvpProgression.RequestTrophyLeaderboardAsync();
            // Completes the request; reading Result of an unfinished task would block.
            Player.Services.Settle();
            menus.viewCommandExecutor.ShowPvpHallOfFamePopup(trophies.Result.Data!);
        }),
        (Won, menus =>
        {
            Open(menus, false);
            // The result is made by hand and no season ends, so the player's own league and rating
            // do not have to match it.
            menus.viewCommandExecutor.ShowPvpSeasonEndPopup(new PvpClaimedSeasonEndResult
            {
                ChestId = "chestRankTop", ChestType = menus.Player.productsProgression.GetChestType(new("chestRankTop")),
                ChestNameLocalizationTerm = menus.Player.productsProgression.GetChestNameLocalizationTerm(new("chestRankTop")), PreviousLeagueIndex = 2, NewLeagueIndex = 3, FinalRating = 1480, FinalPosition = 4,
                TrophiesGained = 60,
            });
        }),
        (Lost, menus =>
        {
            Open(menus, false);
            menus.viewCommandExecutor.ShowPvpSeasonEndPopup(new PvpClaimedSeasonEndResult { PreviousLeagueIndex = 3, NewLeagueIndex = 2, FinalRating = 940, FinalPosition = 47 });
        }),
        (Between, menus =>
        {
            Open(menus, false);
            // The clock moves only after the arena is open, as the end is read from the season
            // that still runs.
            Player.TravelTo(menus.Player.pvpProgression.GetCurrentSeason()!.GetSeasonEndOn().AddMinutes(5));
        }),
        ("No answer", menus =>
        {
            Open(menus, false);
            // The server refuses only from here on, because Open needs its answers for the
            // opponents and the duels.
            MadeUp.Server.Mood = ServerMood.Refuses;
            menus.pvpScreen.Get()!.ShowPanel(1);
            Player.Services.Settle();
        }),
        ("Rewards", menus =>
        {
            Open(menus, true);
            menus.viewCommandExecutor.ShowSeasonRewardsPopup(1);
        }),
        ("Live matches", menus => OpenMatches(menus)),
        ("Live matches, two won", menus =>
        {
            OpenMatches(menus);
            if (menus.Player.SyncPvpProgression.TryGetVisibleLiveEvent(out _, out _, out var road)) menus.Player.TieredProgressRewardsProgression.CheatSetProgress(road!.uuid, 16);
            // The progress was changed behind the open screen, which has to be told to show it.
            menus.Refresh();
        }),
        ("Ranking of live matches", menus =>
        {
            OpenMatches(menus);
            // Finds active screens only, so the event must already be open.
            Engine.SceneObject.FindAll<SyncPvpEventScreen>()[0].GetInChildren<UI_Tabs>()[0].SetActiveTab(1);
            Player.Services.Settle();
        }),
        ("Live matches, all won", menus =>
        {
            OpenMatches(menus);
            if (menus.Player.SyncPvpProgression.TryGetVisibleLiveEvent(out _, out _, out var track)) MadeUpPlayer.ClaimAll(menus.Player, track!.uuid);
            menus.viewCommandExecutor.ToSyncPvpEvent(true);
            Player.Services.Settle();
        }),
        ("Live matches, over", menus => OpenMatches(menus, daysAgo: 4.5)),
        ("Live matches with machines", menus => OpenMatches(menus, name: "hill")),
        ("Live matches of factions", menus => OpenMatches(menus, name: "rivals")),
        ("Points to win back", menus => WinBack(menus, isPaid: false)),
        ("Points to win back, paid already", menus => WinBack(menus, isPaid: true)),
    ];

    /// <summary>Opens the preview of a match that brings back lost points. With isPaid its token was paid before, for a match that was not played.</summary>
    private void WinBack(MenuSystems menus, bool isPaid)
    {
        OpenMatches(menus);
        // Replaces the preview popup, so it has to run before the command that shows it.
        PrepareMatches();
        // Both values are set before the popup opens. One token stands for a match already paid
        // for, none for one still to pay.
        if (menus.Player.SyncPvpProgression.TryGetActiveLiveEvent(out _, out var matches, out _)) (matches!.redemption.points, matches.redemption.tokens) = (7, isPaid ? 1 : 0);
        menus.viewCommandExecutor.ShowRedemptionSyncPvpBattlePreviewPopup("", ignoreBattleVersion: false);
    }

    /// <summary>Prepares the search for opponents, which otherwise comes with its own scenes, and a line-up of the strongest heroes.</summary>
    /// <returns>A network in which no opponent is found unless a state defines one.</returns>
    internal ISynchronousNetwork PrepareMatches()
    {
        var (menus, network) = (MadeUp.Menus, Answers.Create<ISynchronousNetwork>());
        // Takes all unlocked heroes without machines of war, the strongest first.
        menus.Player.UnitProgression.SetBattleLineupLocally(
            UnitsDto.SYNC_PVP_LINEUP_KEY, [.. menus.Player.SyncPvpProgression.GetAvailableUnits(UnitRarity.Common, unit => !unit.IsMachineOfWar()).Where(unit => unit.IsUnlocked()).OrderByDescending(unit => unit.GetPower()).Select(unit => unit.Id)]);
        // A menu created in this way gets its services here by hand, and both Init calls come
        // before anything shows it. The popup and its scheduler share one clock.
        menus.SyncPvpBattlePreviewPopup = menus.CreateMenuExternally<SyncPvpBattlePreviewPopup>(popup =>
        {
            popup.Init(menus.Player.SyncPvpProgression);
            TimeSource time = new();
            popup.InitRedemption(time, new TimeScheduler(time), Player.Services.connectionService, menus.Player.adsProgression, menus.Player.resourceProgression, menus.viewCommandExecutor);
        });
        var search = menus.CreateMenuExternally<SyncPvpFindMatchPopup>(popup => popup.Init(menus.Player.SyncPvpProgression));
        // Only the creation of a search is answered. Each call makes a new command, but all of
        // them use the same network and the same search popup.
        menus.LiveMatches = Answers.Create<ILiveMatches>((question, _) => question != nameof(ILiveMatches.CreateSearch) ? null : new ShowFindSyncPvpEventMatchPopupCommand(
            network, menus.Player.SyncPvpProgression, menus.Player.UnitProgression, menus.Player.playerProgression, menus.viewCommandExecutor, new(), new(), search));
        return network;
    }

    private void OpenMatches(MenuSystems menus, double daysAgo = 1, string name = "duels")
    {
        Grow();
        // The event starts in the past: one day ago for the running states, 4.5 days for the one
        // that is over.
        MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo);
        menus.viewCommandExecutor.ToSyncPvpEvent(true);
        Player.Services.Settle();
    }

    /// <summary>Opens the arena for a player who has fought there for some days.</summary>
    /// <param name="league">The league; null for the lowest.</param>
    private void Open(MenuSystems menus, bool showLeaderboard, int? league = null, int wins = 3)
    {
        // The local server takes over seasons that it does not know.
        var known = Player.Data.pvp;
        // Has to happen before the first refresh, so that the server meets the season with this
        // league already in it. Without a league the player's data stay as they are.
        if (league is { } own) known.seasons[known.latestSeasonNumber] = new(known.latestSeasonNumber) { leagueIndex = own };
        Grow(30);
        var arena = menus.Player.pvpProgression;
        Player.Data.pvp.BattleTokens.SetFullEnergy(3);
        arena.RefreshPvpDataAsync();
        // Brings in the opponents; without them each WinDuel below would return at once.
        Player.Services.Settle();
        for (var i = 0; i < wins; i++) WinDuel(arena, i);
        // Asks again after the duels, so that the arena opens with the data that follow from the
        // wins.
        arena.RefreshPvpDataAsync();
        Player.Services.Settle();
        while (arena.HasUnclaimedTierUpReward()) arena.ClaimTierUpReward();
        // Fills the tokens once more, so that the screen shows them full whatever the duels took.
        Player.Data.pvp.BattleTokens.SetFullEnergy(3);
        menus.viewCommandExecutor.ToPvp(false, showLeaderboard);
        Player.Services.Settle();
    }

    private void WinDuel(IPvpProgression arena, int number)
    {
        if (arena.GetLatestOpponents() is not { Count: > 0 } opponents) return;
        // Goes through the opponents in turn and starts again at the first: with three of them,
        // number 3 is opponent 0.
        var opponent = opponents[number % opponents.Count];
        arena.LoadPvpBattle(opponent.encounterId, opponent.opponent.rating, opponent.opponent.position, result =>
        {
            // A battle that could not be loaded is left out silently, so a state may end up with
            // fewer wins than it asked for.
            if (result is not StartBattleSuccessResult { Data: var battle }) return;
            arena.StartPvpBattle(battle, Player.Progression.UnitProgression.GetStrongestPlayerUnits(5), null);
            // Completes the battle at once with placeholder statistics, for the same encounter
            // that was loaded; no fight is simulated.
            arena.CompletePvpBattle(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), opponent.encounterId, 0, 100);
        });
        // Lets the result arrive before the next duel reads the latest opponents.
        Player.Services.Settle();
    }
}
