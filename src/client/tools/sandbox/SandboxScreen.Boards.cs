/*
 * Collects the boards that the sandbox offers for each mode or rule set. The first read of
 * AvailableBoards runs LoadBoards, which creates an empty list per key and fills it from the
 * battle configs, the live events and the boards of the current universe. Later reads return the
 * same lists, so Globals must hold its configs before the first one. Lists of mocked boards
 * complete the live matches and stand in when no survival board is found.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The boards of each game mode, and of each kind of rules for live matches
public sealed partial class SandboxScreen
{
    private const string TestBoard = "Edgecase_testing";

    /// <summary>
    /// Has to contain Territories and Boosts_Infested, the two keys that LoadSyncPvpBoards looks
    /// up.
    /// </summary>
    private readonly IReadOnlyDictionary<SyncPvpRuleSet, List<string>> _fallbackSyncPvpBoards = MockedSyncPvPConfigurations.SYNC_PVP_BOARDS;
    private readonly IReadOnlyList<string> _fallbackSurvivalBoards = MockedSurvivalConfigurations.SURVIVAL_BOARDS;
    private OrderedDictionary<GameModeOrRuleSet, List<SandboxBattleOption>> _availableBoards = null!;

    /// <summary>All boards by mode. The list is made at the first call and never changes.</summary>
    public OrderedDictionary<GameModeOrRuleSet, List<SandboxBattleOption>> AvailableBoards
    {
        get
        {
            LoadBoards();
            return _availableBoards;
        }
    }

    private void LoadBoards()
    {
        if (_availableBoards != null) return;
        _availableBoards = [];
        // The local Add indexes these keys directly and would throw for a missing one, so a new
        // mode has to be entered here before boards are added to it.
        foreach (var key in (GameModeOrRuleSet[])[
            GameMode.Campaign, GameMode.PvP, GameMode.Survival, SyncPvpRuleSet.Boosts, SyncPvpRuleSet.Territories, SyncPvpRuleSet.Draft, SyncPvpRuleSet.Boosts_Infested, GameMode.GuildBoss,
            GameMode.Sandbox, GameMode.CampaignEvent]) _availableBoards.Add(key, []);
        var (globals, battles) = (Globals.Get(), Globals.Get().gameConfigData.gameConfigDto!.battles);
        var universe = globals.currentKalnUniverse;

        // Goes in first, so that it is the first entry of the sandbox mode whenever the content
        // has it.
        if (IsAvailable(TestBoard)) _availableBoards[GameMode.Sandbox].Add(new($"{TestBoard}_01", TestBoard, 0));
        foreach (var battle in battles.campaigns.GetAllBattles()) Add(GameMode.Campaign, new(battle.boardId, battle.spawnPointsSet));
        foreach (var board in battles.pvpBoards ?? []) Add(GameMode.PvP, new(board.BoardId!, board.SpawnPointsSet));
        LoadGuildBossBoards();
        LoadSyncPvpBoards();
        // These boards come from the universe itself, so they need no check of availability.
        foreach (var board in universe.Boards) _availableBoards[GameMode.Sandbox].Add(new(board.Id, GetSpawnPointSet(board)));
        var survival = _availableBoards[GameMode.Survival];
        survival.AddRange(universe.Boards.Where(board => board.Id.Contains("survival", StringComparison.Ordinal)).Select(board => new SandboxBattleOption(board.Id, 0)));
        // Used just when no board id contains "survival"; the ids are taken over without a check.
        if (survival.Count == 0) survival.AddRange(_fallbackSurvivalBoards.Select(board => new SandboxBattleOption(board, 0)));
        // The entry carries the battle as CustomData, since board and starting places alone do not
        // tell which event battle is meant.
        foreach (var campaign in battles.campaigns.GetValueOrDefault(CampaignType.Event) ?? [])
            foreach (var battle in campaign.battles) Add(GameMode.CampaignEvent, new($"{campaign.id}_{battle.battleId}", new(battle.boardId, battle.spawnPointsSet), battle));

        void Add(GameModeOrRuleSet key, SandboxBattleOption option)
        {
            // Records compare by value, so two campaign battles on the same board and set yield
            // one entry. Event battles have their own ids and stay apart.
            if (IsAvailable(option.Board.BoardId) && !_availableBoards[key].Contains(option)) _availableBoards[key].Add(option);
        }

        void LoadGuildBossBoards()
        {
            foreach (var board in globals.globalConfigData?.globalConfigDto?.guildBoss.boards ?? [])
            {
                if (!IsAvailable(board.BoardId!))
                {
                    // A configured board without content is reported and skipped, so that the
                    // other boss boards still load.
                    KalnViewLogger.Log(
                        "Asset bundle for boss board not available. Double check board and bundle names.", LogTopic.AssetBundles, LogLevel.Warning,
                        StackDict.New("board", board.BoardId, "bundleName", NamingConventions.Board.BoardBundleName(board.BoardId)));
                }
                else if (board.SanboxGuildBosses is [var boss, ..]) Add(GameMode.GuildBoss, new($"{boss} ({board.BoardId})", board.BoardId!, 0));
            }
        }
    }

    internal static bool IsAvailable(string boardId) => Globals.Get().currentKalnUniverse.GetBoard(boardId) != null;

    private void LoadSyncPvpBoards()
    {
        // Remembers which boards the live events brought for which rules, so that the fallback
        // below does not list them a second time.
        HashSet<(SyncPvpRuleSet, string)> known = [];
        foreach (var live in Globals.Get().gameConfigData.gameConfigDto!.liveEvents?.kalnLiveEventConfigs?.OfType<SyncPvpEventConfigDataDto>() ?? [])
        {
            // Rules without a list in LoadBoards are passed over here instead of throwing.
            if (!_availableBoards.TryGetValue(live.ruleset, out var options)) continue;
            foreach (var board in live.boards ?? [])
            {
                options.Add(new(board.BoardId!, board.SpawnPointsSet));
                known.Add((live.ruleset, board.BoardId!));
            }
        }
        foreach (var ruleSet in Enum.GetValues<SyncPvpRuleSet>())
        {
            if (!_availableBoards.TryGetValue(ruleSet, out var options)) continue;
            // Territories has its own fallback boards; the other rules share those of
            // Boosts_Infested. Draft uses set 1 of the starting places and the rest set 0.
            foreach (var board in _fallbackSyncPvpBoards[ruleSet == SyncPvpRuleSet.Territories ? ruleSet : SyncPvpRuleSet.Boosts_Infested])
                if (!known.Contains((ruleSet, board))) options.Add(new(board, ruleSet == SyncPvpRuleSet.Draft ? 1 : 0));
        }
    }

    /// <summary>Returns the first set of starting places with one for machines of war.</summary>
    private static int GetSpawnPointSet(BoardConfiguration board) => Enumerable.Range(0, board.SpawnPointSets.Count).FirstOrDefault(board.HasMachineOfWarPosition);
}
