using KalnBattle;

namespace KalnMeta;

/// <summary>Matches against friends, without a reward.</summary>
public interface IFriendlyMatchProgression
{
    TempBattleData LoadFriendlyBattle();
    void CompleteFriendlyBattle(BattleEnd end, BattleOutcome battleOutcome, string opponentId);

    /// <summary>Asks the server for a match against this player.</summary>
    void GenerateFriendlyMatchConfig(string userId, Action<FriendlyMatchConfig> onSuccess, Action onError);
}

public class FriendlyMatchConfig
{
    /// <summary>The opponent's units.</summary>
    public List<string> lineup = [];
    public string boardId = "";
    public int spawnPointsSet;
    public PvpOpponentProgressionData opponentProgressionData = new();
}
