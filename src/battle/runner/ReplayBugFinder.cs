/*
 * Checks that a battle can be reproduced from its recording. Init sets the logger and the modes,
 * and SetupBattle must follow before any message arrives, since it supplies the state, the
 * recorder and the configuration to compare with. Listen and OnBattleEnd then lead to Verify,
 * which runs the checks that the modes enable. Differences are only logged; the battle goes on.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

public interface IReplayBugFinder : IMessageOutputListener
{
    void Init(IKalnLogger logger, ITimeSource? timeSource, ReplayBugFinderModes modes);
    void SetupBattle(BattleConfiguration battleConfiguration, IMatchState state, IReplayRecorder replayRecorder);
    void OnBattleEnd();
}

/// <summary>Repeats the battle after every message, and reports a different result or a changed configuration.</summary>
public class ReplayBugFinder : IReplayBugFinder
{
    private IKalnLogger _logger = new NullLogger();
    private ITimeSource? _timeSource;
    private ReplayBugFinderModes _modes;
    private string _initialConfiguration = "";
    private BattleConfiguration _battleConfiguration = null!;
    private IMatchState _state = null!;
    private IReplayRecorder _replayRecorder = null!;

    public void Init(IKalnLogger logger, ITimeSource? timeSource, ReplayBugFinderModes modes) => (_logger, _timeSource, _modes) = (logger, timeSource, modes);

    public void SetupBattle(BattleConfiguration battleConfiguration, IMatchState state, IReplayRecorder replayRecorder)
    {
        _battleConfiguration = battleConfiguration;
        _state = state;
        _replayRecorder = replayRecorder;
        // Kept as text because the object itself may change later, and a second reference would
        // change with it.
        _initialConfiguration = JsonConvert.SerializeObject(battleConfiguration);
    }

    public void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId) => Verify(message);

    /// <summary>Only finished battles are checked. A player may leave in the middle of the computer's turn, but a replay plays that turn to its end.</summary>
    public void OnBattleEnd()
    {
        if (_state.IsMatchFinished()) Verify(null);
    }

    private void Verify(IInputMessage? message)
    {
        if (_modes.HasFlag(ReplayBugFinderModes.VerifyBattleConfigDidNotDiverge)) VerifyConfiguration();
        // The null message from OnBattleEnd passes this test, so the final state is checked too.
        // After the two container messages the comparison is skipped.
        if (_modes.HasFlag(ReplayBugFinderModes.VerifyMatchStateAfterReplayIsIdentical)
            && message is not (AiContainerMessage or StartingActionContainerMessage)) VerifyState();
    }

    private void VerifyConfiguration()
    {
        string current = JsonConvert.SerializeObject(_battleConfiguration);
        // The initial text is never updated, so one change is reported again at each later check.
        if (current == _initialConfiguration) return;
        _logger.Log("ReplayBugFinder.BattleConfig_diverged", LogLevel.Error, StackDict.New("initial", _initialConfiguration, "current", current));
    }

    private void VerifyState()
    {
        // The recorder must already hold the message just executed, or the replay would end one
        // step behind the live state. Each check replays from the beginning, so its cost grows
        // with the length of the battle.
        var runner = new ReplayRunner(_logger, _replayRecorder.GetReplay(), _timeSource, ReplayRunner.WholeBattle);
        runner.RunAllSteps(runSimulationRequests: _state.IsMatchFinished(), runRemainingAi: true);
        // Both states go through the same writer, which includes private component fields, so
        // hidden differences count as well.
        string actual = MatchStateJson.Write(_state), afterReplay = MatchStateJson.Write(runner.GetState());
        if (actual == afterReplay) return;
        _logger.Log("ReplayBugFinder.MatchState_after_replay_different", LogLevel.Error, StackDict.New("actual", actual, "afterReplay", afterReplay));
    }
}
