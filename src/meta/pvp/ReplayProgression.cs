/*
 * Sends battle replays to the player event service, fetches them back, and decides whether a
 * replay fits the running battle version. Both post methods turn their metadata into JSON and meet
 * in PostReplay, both fetch methods meet in FetchReplay, and the result comes back through the
 * caller's callback. GetBattleVersions loads the table of game versions for each battle version.
 * ReplayCanBePlayed reads that table to tell older replays from newer ones, so its answer about
 * age depends on whether the table has been loaded.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc/>
public sealed class ReplayProgression(
    IPlayerEventService playerEventService, string battleVersion, IKalnLogger logger, Dictionary<string, List<string>>? battleVersionToGameVersions = null)
    : IReplayProgression
{
    private const int LoggedStart = 10;

    private readonly IPlayerEventService _playerEventService = playerEventService;
    private readonly IKalnLogger _logger = logger;
    private readonly string _battleVersion = battleVersion;
    /// <summary>
    /// Replaced as a whole by a successful GetBattleVersions answer, while an error leaves the
    /// previous table in use. A missing argument becomes an empty table, so lookups need no null
    /// check.
    /// </summary>
    private Dictionary<string, List<string>> _battleVersionToGameVersions = battleVersionToGameVersions ?? [];

    public void GetBattleVersions()
    {
        _logger.Log("Getting battle versions", LogTopic.Replay, LogLevel.Info);
        _playerEventService.GetBattleVersions((answer, error) =>
        {
            // An answer without an error but also without a table is treated as a failure, so the
            // field can't become null here.
            if (error == null && answer?.battleVersionToGameVersions is { } versions)
            {
                Tell("getting battle versions success", "replayId", Describe(versions.Select(entry => (entry.Key, string.Join(",", entry.Value ?? [])))));
                _battleVersionToGameVersions = versions;
                return;
            }
            _logger.Log(
                "getting battle versions error", LogTopic.Replay, LogLevel.Error,
                StackDict.New("error", error?.ToString() ?? "null", "battleVersionToGameVersions", answer?.battleVersionToGameVersions?.ToString() ?? "null"));
        });
    }

    public void PostTestReplay(string replay, Dictionary<string, string> metaData, IReplayProgression.OnPostReplayResult callback)
    {
        _logger.Log(
            "Posting test replay", LogTopic.Replay, LogLevel.Info, StackDict.New("replayStart", StartOf(replay), "metaData", Describe(metaData.Select(entry => (entry.Key, entry.Value)))));
        // The battle id is fixed at 0 for these replays. Guild boss replays pass the caller's id
        // through the same path.
        PostReplay(replay, Json.SerializeObject(metaData), GameMode.Sandbox, 0, callback);
    }

    public void PostGuildBossReplay(string replay, string bossUnitId, Rarity rarity, int battleId, IReplayProgression.OnPostReplayResult callback)
    {
        _logger.Log(
            "Posting guildBoss replay", LogTopic.Replay, LogLevel.Info, StackDict.New("replayStart", StartOf(replay), "bossUnitId", bossUnitId, "rarity", rarity.ToString()));
        PostReplay(replay, Json.SerializeObject(new GuildBossReplayMetaDataDto(bossUnitId, rarity)), GameMode.GuildBoss, battleId, callback);
    }

    /// <summary>
    /// The named delegate is passed as callback.Invoke, because FetchReplay takes a plain Action
    /// that serves both kinds of replay.
    /// </summary>
    public void FetchTestReplay(string replayId, IReplayProgression.OnFetchTestReplayResult callback) => FetchReplay(replayId, "test", callback.Invoke);
    public void FetchGuildBossReplay(string replayId, IReplayProgression.OnFetchGuildBossReplayResult callback) => FetchReplay(replayId, "guildBoss", callback.Invoke);

    public bool ReplayCanBePlayed(string? replayBattleVersion, out bool replayIsOlder)
    {
        var canBePlayed = replayBattleVersion == _battleVersion;
        // A replay that can't be played counts as older unless the table proves it newer. With
        // first game versions 1.5.0 for the replay and 1.4.2 for this battle version the result is
        // false; swapped or equal it is true. A null version, or one without an entry in the
        // table, also gives true.
        replayIsOlder = !canBePlayed
            && !(replayBattleVersion != null && FirstGameVersion(replayBattleVersion) is { } theirs && FirstGameVersion(_battleVersion) is { } ours && IsVersionNewer(theirs, ours));
        return canBePlayed;
    }

    public static bool IsVersionNewer(string testVersion, string baseVersion) =>
        ParseVersionAndBuildToComparableNumber(testVersion) > ParseVersionAndBuildToComparableNumber(baseVersion);

    private void PostReplay(string replay, string metaData, GameMode gameMode, int battleId, IReplayProgression.OnPostReplayResult callback) =>
        _playerEventService.PostReplay(replay, metaData, gameMode, _battleVersion, battleId, (answer, error) =>
        {
            // The callback gets an empty id on an error, and also on a success whose answer has no
            // id, so it never has to handle null.
            if (error != null)
            {
                Fail("Posting replay error", error);
                callback(PostReplayResult.Error, "");
                return;
            }
            Tell("Posting replay success", "replayId", answer?.replayId);
            callback(PostReplayResult.Success, answer?.replayId ?? "");
        });

    private void FetchReplay(string replayId, string kind, Action<FetchReplayResult, string> callback)
    {
        Tell($"Fetching {kind} replay", "replayId", replayId);
        _playerEventService.FetchReplay(replayId, (answer, error) =>
        {
            if (error != null)
            {
                Fail("Fetching replay error", error);
                callback(FetchReplayResult.Error, "");
                return;
            }
            _logger.Log($"Fetching {kind} replay success", LogTopic.Replay, LogLevel.Info);
            callback(FetchReplayResult.Success, answer?.replay ?? "");
        });
    }

    /// <summary>
    /// Only the first game version in the list is used for comparing. An unknown battle version, a
    /// null list and an empty list all give null.
    /// </summary>
    private string? FirstGameVersion(string battleVersion) => _battleVersionToGameVersions.GetValueOrDefault(battleVersion) is [var first, ..] ? first : null;

    /// <summary>Turns a version such as major.minor.patch+build into a number. Parts that are no numbers count as 0.</summary>
    private static ulong ParseVersionAndBuildToComparableNumber(string version)
    {
        var halves = version.Split('+');
        var parts = halves[0].Split('.');
        // Each part gets 16 bits, with the major number on top, so a higher part outweighs
        // everything below it. "1.2.3+4" becomes 1 << 48 | 2 << 32 | 3 << 16 | 4, and 1.10.0 ranks
        // above 1.9.9 because 10 and 9 are compared as numbers.
        return Read(parts.ElementAtOrDefault(0)) << 48 | Read(parts.ElementAtOrDefault(1)) << 32 | Read(parts.ElementAtOrDefault(2)) << 16 | Read(halves.ElementAtOrDefault(1));

        // The range of ushort keeps a part inside its 16 bits: 65535 is read, 70000 counts as 0.
        // The result is a ulong because shifting an int by 48 would not move it that far.
        static ulong Read(string? part) => ushort.TryParse(part, out var number) ? number : 0ul;
    }

    /// <summary>
    /// The Math.Min keeps the range valid for replays shorter than the limit, which are logged
    /// whole.
    /// </summary>
    private static string StartOf(string replay) => replay[..Math.Min(replay.Length, LoggedStart)];
    private static string Describe(IEnumerable<(string Key, string Value)> entries) => string.Join("; ", entries.Select(entry => $"{entry.Key}: {entry.Value}"));
    private void Tell(string message, string key, string? value) => _logger.Log(message, LogTopic.Replay, LogLevel.Info, StackDict.New(key, value));
    private void Fail(string message, Error error) => _logger.Log(message, LogTopic.Replay, LogLevel.Error, StackDict.New("error", error.ToString()));
}
