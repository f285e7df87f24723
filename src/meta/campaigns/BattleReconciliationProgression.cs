using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public class MunitionsReconciliationData
{
    public int ammoUsed;
}

/// <summary>The battle that is under way. It is written at each change, apart from everything else, so that it costs little.</summary>
public class BattleReconciliationProgressionData
{
    private const string FileName = "battle_reconciliation.json";

    /// <summary>None between battles.</summary>
    public long? battleId;
    public DateTime? startedOn;
    public GameMode? gameMode;
    public LiveEventId? liveEventId;
    public MunitionsReconciliationData? munitions;
    public List<HeroDetailDto>? heroDetails;

    private IHashedProgressionSaveLoad? _hashedProgressionSaveLoad;

    /// <summary>Empty when the file is damaged or somebody changed it.</summary>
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

    public void Save() => _hashedProgressionSaveLoad?.Save(FileName, SavedDataJson.Serialize(this));

    public void Reset()
    {
        (munitions, heroDetails, battleId, startedOn, gameMode, liveEventId) = (new(), null, null, null, null, null);
        Save();
    }

    public void SpendMunitions(int amount)
    {
        (munitions ??= new()).ammoUsed += amount;
        Save();
    }
}

/// <summary>The battle during which the game ended the last time.</summary>
/// <param name="HasBegun">It was more than loaded: somebody's turn had come.</param>
/// <param name="IsGivenUp">By the game, as it closed. Otherwise nobody knows what was reached.</param>
public sealed record LeftBattle(GameMode Mode, bool HasBegun = true, bool IsGivenUp = false);

/// <summary>Tells the server about a battle that the game left when it ended.</summary>
public interface IBattleReconciliationProgression
{
    void StartBattle(long battleId, GameMode gameMode, LiveEventId? liveEventId);
    void SpendMunitions(int amount);

    /// <param name="playerUnitsHp">By hero.</param>
    /// <param name="playerUnitsHpPct">Of the same heroes.</param>
    void UpdatePlayerUnitsHealth(Dictionary<string, int>? playerUnitsHp, Dictionary<string, int> playerUnitsHpPct);

    /// <summary>To be called when the battle has been reported.</summary>
    void ClearReconciliationData();
    void AbortCurrentBattle();

    /// <summary>What is given up while the game closes is seen by nobody: the next start tells of it.</summary>
    void GiveUpUnseen(Action report) => report();

    LeftBattle? LeftBattle => null;

    /// <summary>If the game ended now, a battle would be lost.</summary>
    bool IsBattleOpen => false;

    /// <returns>Its id.</returns>
    long GetOpenBattle(long otherwise) => otherwise;
}

public class BattleReconciliationProgression(
    BattleReconciliationProgressionData battleReconciliationProgressionData, IKalnLogger logger, ITimeSource timeSource, IGameEventService gameEventService)
    : IBattleReconciliationProgression
{
    private BattleReconciliationProgressionData Data => battleReconciliationProgressionData;

    /// <summary>To be called when the game starts: a battle that is still open was left.</summary>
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

    public void UpdatePlayerUnitsHealth(Dictionary<string, int>? playerUnitsHp, Dictionary<string, int> playerUnitsHpPct)
    {
        if (playerUnitsHp == null) return;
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
        // Without its id, nobody reports it again.
        (Data.gameMode, Data.heroDetails) = (mode, heroes);
        Data.Save();
    }
}
