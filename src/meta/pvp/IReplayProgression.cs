using KalnBattle;

namespace KalnMeta;

/// <summary>Recorded battles on the server.</summary>
public interface IReplayProgression
{
    delegate void OnPostReplayResult(PostReplayResult result, string replayId);
    delegate void OnFetchTestReplayResult(FetchReplayResult result, string replay);
    delegate void OnFetchGuildBossReplayResult(FetchReplayResult result, string replay);

    /// <summary>Asks which versions of the game share the same rules of battle.</summary>
    void GetBattleVersions();
    void PostTestReplay(string replay, Dictionary<string, string> metaData, OnPostReplayResult callback);
    void PostGuildBossReplay(string replay, string bossUnitId, Rarity rarity, int battleId, OnPostReplayResult callback);
    void FetchTestReplay(string replayId, OnFetchTestReplayResult callback);
    void FetchGuildBossReplay(string replayId, OnFetchGuildBossReplayResult callback);

    /// <summary>Whether a battle can be played again, which needs the same rules.</summary>
    /// <param name="replayIsOlder">Whether the recording is older than the game. Otherwise the player needs a newer game.</param>
    bool ReplayCanBePlayed(string? replayBattleVersion, out bool replayIsOlder);
}
