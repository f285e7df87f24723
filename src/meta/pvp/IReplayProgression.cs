using KalnBattle;

namespace KalnMeta;

/// <summary>Recorded battles at the server.</summary>
public interface IReplayProgression
{
    delegate void OnPostReplayResult(PostReplayResult result, string replayId);
    delegate void OnFetchTestReplayResult(FetchReplayResult result, string replay);
    delegate void OnFetchGuildBossReplayResult(FetchReplayResult result, string replay);

    /// <summary>Asks which versions of the game fight by which rules.</summary>
    void GetBattleVersions();
    void PostTestReplay(string replay, Dictionary<string, string> metaData, OnPostReplayResult callback);
    void PostGuildBossReplay(string replay, string bossUnitId, Rarity rarity, int battleId, OnPostReplayResult callback);
    void FetchTestReplay(string replayId, OnFetchTestReplayResult callback);
    void FetchGuildBossReplay(string replayId, OnFetchGuildBossReplayResult callback);

    /// <summary>Only battles fought by the rules of this game can be played again.</summary>
    /// <param name="replayIsOlder">Otherwise the player needs a newer game.</param>
    bool ReplayCanBePlayed(string? replayBattleVersion, out bool replayIsOlder);
}
