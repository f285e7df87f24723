using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public class MunitionsReconciliationData
{
    public int ammoUsed;
}

/// <summary>The battle that is being fought. It is saved at each change in a file of its own, which takes little time.</summary>
public class BattleReconciliationProgressionData
{
    private const string FileName = "battle_reconciliation.json";

    /// <summary>The battle's id; null between battles.</summary>
    public long? battleId;
    public DateTime? startedOn;
    public GameMode? gameMode;
    public LiveEventId? liveEventId;
    public MunitionsReconciliationData? munitions;
    public List<HeroDetailDto>? heroDetails;

    /// <summary>The experience of each hero so far, for a battle that may count after the game has ended.</summary>
    public Dictionary<string, int>? xp;

    /// <summary>The victory points so far, for such a battle.</summary>
    public int score;

    private IHashedProgressionSaveLoad? _hashedProgressionSaveLoad;
    private string? _saved;

    /// <summary>Reads the file. It counts as empty when it is damaged or was changed by somebody.</summary>
    public static BattleReconciliationProgressionData Load(IHashedProgressionSaveLoad hashedProgressionSaveLoad)
    {
        BattleReconciliationProgressionData? data = null;
        try
        {
            string? text = hashedProgressionSaveLoad.LoadAndValidateFile(FileName, out bool error);
            if (!error && text != null) data = SavedDataJson.Deserialize<BattleReconciliationProgressionData>(text);
        }
        catch (Exception exception) when (exception is JsonException or IOException)
        {
            QMLogger.LogWarning($"{FileName} cannot be read: {exception.Message}");
        }
        data ??= new();
        data._hashedProgressionSaveLoad = hashedProgressionSaveLoad;
        return data;
    }

    public void Save()
    {
        string text = SavedDataJson.Serialize(this);
        // Most battles are cleared more than once.
        if (text != _saved) _saved = _hashedProgressionSaveLoad?.Save(FileName, text) == true ? text : null;
    }

    public void Reset()
    {
        (munitions, heroDetails, xp, score, battleId, startedOn, gameMode, liveEventId) = (new(), null, null, 0, null, null, null, null);
        Save();
    }

    public void SpendMunitions(int amount)
    {
        (munitions ??= new()).ammoUsed += amount;
        Save();
    }
}

/// <summary>The battle that was being fought when the game ended the last time.</summary>
/// <param name="HasBegun">Whether a turn had begun; otherwise the battle was only loaded.</param>
/// <param name="IsGivenUp">Whether the game gave the battle up while it closed. Otherwise its result is unknown.</param>
public sealed record LeftBattle(GameMode Mode, bool HasBegun = true, bool IsGivenUp = false);

/// <summary>Tells the server about a battle that the game left when it ended.</summary>
public interface IBattleReconciliationProgression
{
    void StartBattle(long battleId, GameMode gameMode, LiveEventId? liveEventId);
    void SpendMunitions(int amount);

    /// <param name="playerUnitsHp">The health that each hero has left.</param>
    /// <param name="playerUnitsHpPct">The same in percent.</param>
    /// <param name="xp">The experience that each hero would have if the battle ended now; null where it does not count unless the battle is finished.</param>
    /// <param name="score">The victory points so far.</param>
    void UpdatePlayerUnitsHealth(Dictionary<string, int>? playerUnitsHp, Dictionary<string, int> playerUnitsHpPct, Dictionary<string, int>? xp = null, int score = 0);

    /// <summary>Called when the battle has been reported.</summary>
    void ClearReconciliationData();
    void AbortCurrentBattle();

    /// <summary>Runs a report of a battle that is given up while the game closes. Nobody sees that, so the next start tells the player.</summary>
    void GiveUpUnseen(Action report) => report();

    LeftBattle? LeftBattle => null;

    /// <summary>Whether a battle would count as left if the game ended now.</summary>
    bool IsBattleOpen => false;

    /// <returns>The id of the open battle.</returns>
    long GetOpenBattle(long otherwise) => otherwise;
}

public class BattleReconciliationProgression(
    BattleReconciliationProgressionData battleReconciliationProgressionData, IKalnLogger logger, ITimeSource timeSource, IGameEventService gameEventService)
    : IBattleReconciliationProgression
{
    private BattleReconciliationProgressionData Data => battleReconciliationProgressionData;

    /// <summary>Called when the game starts. A battle that is still noted was left.</summary>
    public void Init()
    {
        LeftBattle = Data.gameMode is { } mode ? new(mode, Data.heroDetails != null, IsGivenUp: !IsBattleOpen) : null;
        AbortCurrentBattle();
    }

    public LeftBattle? LeftBattle { get; private set; }
    public bool IsBattleOpen => Data.battleId != null;
    public long GetOpenBattle(long otherwise) => Data.battleId ?? otherwise;

    public void StartBattle(long battleId, GameMode gameMode, LiveEventId? liveEventId)
    {
        if (Data.battleId is { } previous)
        {
            logger.Log(
                "Starting battle, but battleId already has value. This should only happen in fringe cases and if what you did didnt feel fringe it should be "
                + "investigated. It probably means we missed to reconcile data. Is there a case where we are not clearing the reconcile data? Resetting it now."
                + $"Previous battleId: {previous}, new battleId: {battleId}", LogLevel.Error);
        }
        Data.Reset();
        (Data.battleId, Data.startedOn, Data.gameMode, Data.liveEventId) = (battleId, timeSource.GetServerTimeUtcAsDateTime(), gameMode, liveEventId);
        Data.Save();
    }

    public void SpendMunitions(int amount) => Data.SpendMunitions(amount);

    public void UpdatePlayerUnitsHealth(Dictionary<string, int>? playerUnitsHp, Dictionary<string, int> playerUnitsHpPct, Dictionary<string, int>? xp = null, int score = 0)
    {
        if (playerUnitsHp == null) return;
        (Data.xp, Data.score) = (xp, score);
        Data.heroDetails = [.. playerUnitsHp.Select(hero => new HeroDetailDto(hero.Key, 0) { remainingHp = hero.Value, remainingHpPct = playerUnitsHpPct[hero.Key] })];
        Data.Save();
    }

    public void ClearReconciliationData() => Data.Reset();

    public void AbortCurrentBattle()
    {
        if (Data.battleId is { } battleId)
        {
            gameEventService.AbortLocation(
                (int)battleId, Data.gameMode ?? GameMode.Campaign, Data.liveEventId, Data.startedOn ?? timeSource.GetServerTimeUtcAsDateTime(),
                Data.munitions?.ammoUsed ?? 0, Data.heroDetails ?? []);
        }
        Data.Reset();
    }

    public void GiveUpUnseen(Action report)
    {
        var (mode, heroes) = (Data.gameMode, Data.heroDetails);
        report();
        AbortCurrentBattle();
        // Without its id the battle can't be reported a second time.
        (Data.gameMode, Data.heroDetails) = (mode, heroes);
        Data.Save();
    }
}
