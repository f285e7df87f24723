using System.Text;
using KalnCore;

namespace KalnBattle;

public interface IReplayRecorder
{
    void Init(List<PlayerId> playerIndicesToRecord, ITimeSource? timeSource);
    void SetupBattle(int rngSeed, BattleConfiguration battleConfiguration);
    void SetMetaData(ReplayMetaData? metaData);
    void AddUnitMetaData(string unitId, ReplayUnitMetaData unitMetaData);
    void SetSpeed(float speed);
    void SetEndReason(string? reason);
    void SetSurvivalScore(ReplaySurvivalScoreBreakdown? score);
    void SetDefeatedUnits(List<ReplayUnitDefeated> units);

    /// <returns>The recording up to now. It is not a copy.</returns>
    Replay GetReplay();

    void MarkStarted();
    void RecordInteraction(IInteractionMessage interaction);

    /// <summary>Adds a simulation request to the last message. The request is dropped when there is no message yet.</summary>
    void AddSimulationRequest(BaseSimulationRequestMessage requestMessage);
}

/// <summary>
/// Records the messages of human players, with all output and random draws until the next message. Moves of the computer and starting actions are left out, because a repeated battle creates them again.
/// </summary>
public class ReplayRecorder : IReplayRecorder, IMessageInputListener, IStreamCacheListener, IRngEventListener
{
    private ITimeSource? _timeSource;
    private List<PlayerId> _playerIndicesToRecord = [];
    private readonly Replay _replay = new();
    private readonly StringBuilder _outputStream = new();
    private readonly List<RngEvent> _rngEvents = [];

    public void Init(List<PlayerId> playerIndicesToRecord, ITimeSource? timeSource) =>
        (_playerIndicesToRecord, _timeSource) = (playerIndicesToRecord, timeSource);

    public void SetupBattle(int rngSeed, BattleConfiguration battleConfiguration)
    {
        _replay.RngSeed = rngSeed;
        _replay.BattleConfiguration = battleConfiguration;
        _replay.RecordedPlayerIds = _playerIndicesToRecord;
    }

    public void SetMetaData(ReplayMetaData? metaData) => _replay.SetMetaData(metaData);
    public void AddUnitMetaData(string unitId, ReplayUnitMetaData unitMetaData) => _replay.AddUnitMetaData(unitId, unitMetaData);
    public void SetSpeed(float speed) => _replay.SetSpeed(speed);
    public void SetEndReason(string? reason) => _replay.SetEndReason(reason);
    public void SetSurvivalScore(ReplaySurvivalScoreBreakdown? score) => _replay.SetSurvivalScore(score);
    public void SetDefeatedUnits(List<ReplayUnitDefeated> units) => _replay.SetDefeatedUnits(units);

    public Replay GetReplay()
    {
        StoreOutput();
        return _replay;
    }

    /// <summary>Whether the text equals the output since the last message.</summary>
    internal bool IsOutputOfLastMessage(string text) => _replay.Messages.Count == 0 ? text == "" : _outputStream.Equals(text);

    public void MarkStarted() => _replay.MarkStart(Now());
    public void RecordInteraction(IInteractionMessage interaction) => _replay.AddInteraction(interaction, Now());

    public void AddSimulationRequest(BaseSimulationRequestMessage requestMessage)
    {
        if (_replay.Messages.Count > 0) _replay.Messages[^1].SimulationRequestMessages.Add(requestMessage);
    }

    public void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId)
    {
        if (message is StartingActionContainerMessage or AiContainerMessage) return;
        if (message is not ExternalPlayerMessage && currentPlayerId is { } player && !_playerIndicesToRecord.Contains(player)) return;
        // Output and draws of the set-up stay in the buffers, and are stored with the first message.
        if (_replay.Messages.Count > 0)
        {
            StoreOutput();
            _outputStream.Clear();
            _rngEvents.Clear();
        }
        _replay.AddMessage(message, Now());
    }

    public void OnStreamCacheRootGroupFinished(string group) => _outputStream.Append(group);
    public void OnStreamCacheLineAdded(string line) { }
    public bool WantsLines => false;
    public void HandleOnRngEventCreated(RngEvent rngEvent) => _rngEvents.Add(rngEvent);

    private void StoreOutput()
    {
        _replay.SetOutputStreamOfLastMessage(_outputStream.ToString());
        _replay.SetRngEventsOfLastMessage(_rngEvents);
    }

    private long Now() => _timeSource?.GetServerTimeUtcAsDateTime().Ticks ?? 0;
}
