using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>A recorded battle. Seed, configuration and messages determine it; the recorded results are for comparison. Times are in ticks of 100 nanoseconds.</summary>
public class Replay
{
    public int RngSeed;

    /// <summary>The playback speed that the player has chosen.</summary>
    public float? Speed;

    public ReplayMetaData? MetaData;
    public BattleConfiguration? BattleConfiguration;

    /// <summary>The id of the board, for recordings that leave out the board itself.</summary>
    public string? BoardId;

    public List<PlayerId>? RecordedPlayerIds;
    public long StartingTimestamp;
    public List<ReplayStep> Messages = [];
    public List<ReplayInteraction> Interactions = [];
    public ReplayBattleResult Result = new() { Score = new(), UnitsDefeated = [] };

    /// <summary>A copy that shares all lists and records.</summary>
    public Replay ShallowClone() => (Replay)MemberwiseClone();

    public void SetMetaData(ReplayMetaData? metaData) => MetaData = metaData;

    /// <summary>Adds the data of a unit, unless there is an entry already.</summary>
    public void AddUnitMetaData(string unitId, ReplayUnitMetaData unitMetaData) => MetaData?.UnitMetaData.TryAdd(unitId, unitMetaData);

    public void SetSpeed(float speed) => Speed = speed;
    public void SetEndReason(string? reason) => Result.EndReason = reason;

    public void SetSurvivalScore(ReplaySurvivalScoreBreakdown? score) => (Result.Score ??= new()).SurvivalScore = score;

    public void SetDefeatedUnits(List<ReplayUnitDefeated> units) => Result.UnitsDefeated = units;
    public void MarkStart(long timestamp) => StartingTimestamp = timestamp;

    public void AddMessage(IInputMessage message, long timestamp) =>
        Messages.Add(new(message, timestamp, StartingTimestamp) { Index = Messages.Count });

    public void AddInteraction(IInteractionMessage interaction, long timestamp) =>
        Interactions.Add(new() { InteractionMessage = interaction, Timestamp = timestamp });

    public void SetOutputStreamOfLastMessage(string text)
    {
        if (Messages.Count > 0) Messages[^1].OutputStream = text;
    }

    public void SetRngEventsOfLastMessage(List<RngEvent> events)
    {
        if (Messages.Count > 0) Messages[^1].RngEvents = [.. events];
    }

    public string GetWholeBattleOutputStream() => string.Concat(Messages.Select(step => step.OutputStream));

    public List<RngEvent> GetWholeBattleRngEvents() => [.. Messages.SelectMany(step => step.RngEvents ?? [])];
}

/// <summary>A recorded message with everything that happened until the next one.</summary>
public class ReplayStep
{
    [JsonIgnore] public int Index;

    /// <summary>The number of turns that had ended before the step. It is known only after the recording was run.</summary>
    [JsonIgnore] public int Turn;

    /// <summary>The time since the start of the match.</summary>
    public long RelativeTimestampInMS;

    [JsonConverter(typeof(InputMessageConverter))] public IInputMessage? InputMessage;
    public string OutputStream = "";
    public List<RngEvent>? RngEvents;
    public long Timestamp;

    [JsonProperty(ItemConverterType = typeof(SimulationRequestMessageConverter))]
    public List<BaseSimulationRequestMessage> SimulationRequestMessages = [];

    public ReplayStep() { }

    public ReplayStep(IInputMessage inputMessage, long timestamp, long startingTimestamp)
    {
        InputMessage = inputMessage;
        Timestamp = timestamp;
        RelativeTimestampInMS = (timestamp - startingTimestamp) / TimeSpan.TicksPerMillisecond;
    }

    public override string ToString() => $"{RelativeTimestampInMS}ms {InputMessage}";
}

public class ReplayInteraction
{
    public IInteractionMessage? InteractionMessage;
    public long Timestamp;

    public override string ToString() => $"{Timestamp}ms {InteractionMessage}";
}

public class ReplayBattleResult
{
    public string? EndReason;
    public ReplayScore? Score;
    public List<ReplayUnitDefeated>? UnitsDefeated;
}

public class ReplayScore
{
    public ReplaySurvivalScoreBreakdown? SurvivalScore;
}

public class ReplaySurvivalScoreBreakdown
{
    public int total;
    public int kills;
    public int damage;
    public int waves;
    public int skipTurns;
}

public class ReplayUnitDefeated
{
    public string? ConfigId;
}

/// <summary>The players, the mode and the versions of a recorded battle.</summary>
public class ReplayMetaData
{
    public GameMode Mode;

    /// <summary>Additional data, whose meaning depends on the mode.</summary>
    public string? Data;

    public string? UserId;
    public string? GameVersion;
    public string? BattleVersion;
    public string? MetaVersion;
    public string? GuildBossUnitSet;
    public string? Commit;
    public OrderedDictionary<string, ReplayUnitMetaData> UnitMetaData = [];

    public ReplayMetaData() { }

    public ReplayMetaData(GameMode mode, string? data, string? guildBossUnitSet) => (Mode, Data, GuildBossUnitSet) = (mode, data, guildBossUnitSet);

    public override string ToString() => $"Mode: {Mode}, Data: {Data}";
}

public sealed record ReplayUnitMetaData(int progressionIndex, int rank);
