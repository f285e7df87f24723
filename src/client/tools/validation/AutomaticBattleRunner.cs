using System.Diagnostics;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <param name="State">The state at the end or at the failure of the battle; null if the battle could not even be set up.</param>
/// <param name="Replay">The recording, which has no steps if the battle took too many turns.</param>
/// <param name="ValidationResult">Null unless validation was asked for and the battle came to its end.</param>
public sealed record AutomaticBattleResult(
    BattleConfiguration Config, IMatchState? State, Replay? Replay, long RunTimeInMs, Exception? Exception, ValidationResult? ValidationResult);

/// <summary>Plays one battle between computers without showing it. Many of them can run at the same time.</summary>
/// <param name="logger">The logger, which has to allow calls from any thread.</param>
/// <param name="battleConfig">The configuration, which must not be shared with another run.</param>
/// <param name="findReplayBugs">Whether the battle is repeated after every message.</param>
/// <param name="validate">Whether the battle is repeated at its end.</param>
/// <param name="seed">The seed of the random numbers; null for a random one.</param>
public sealed class AutomaticBattleRunner(
    IKalnLogger logger, BattleConfiguration battleConfig, int maxAmountOfTurns, bool findReplayBugs, bool validate, ITimeSource? timeSource, int? seed = null)
{
    /// <summary>Plays the battle. An exception becomes a part of the result.</summary>
    public AutomaticBattleResult Run()
    {
        var stopwatch = Stopwatch.StartNew();
        KalnRunner? runner = null;
        try
        {
            runner = new(null, recordBattleQuerySimulationRequests: false);
            KalnRunnerOptions options = new() { ReplayBugFinderModes = findReplayBugs ? ReplayBugFinderModes.All : ReplayBugFinderModes.None };
            // The stack traces of random numbers are not recorded, as they take more time than the whole battle.
            KalnBattle.IntBasedMersenneTwister random = new(seed ?? Random.Shared.Next(), recordStacktrace: false);
            runner.Initialize(battleConfig, random, timeSource, options, logger);
            runner.StartMatch();
            var state = runner.Match.GetState();
            var turns = 0;
            for (; !state.IsMatchFinished() && turns < maxAmountOfTurns; turns++)
            {
                var steps = runner.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId());
                while (!state.IsMatchFinished() && steps.MoveNext()) { }
            }
            AutomaticBattleResult result = new(battleConfig, state, runner.GetRecordedReplay(), stopwatch.ElapsedMilliseconds, null, null);
            if (turns >= maxAmountOfTurns)
            {
                result.Replay!.Messages.Clear();
                return result;
            }
            runner.ReplayBugFinder?.OnBattleEnd();
            return validate
                ? result with { ValidationResult = new ReplayValidator(new NullLogger(), false, null).RunReplay(result.Replay!).Result.BattleResult?.ValidationResult }
                : result;
        }
        catch (Exception e)
        {
            return new(battleConfig, runner?.Match.GetState(), runner?.GetRecordedReplay(), stopwatch.ElapsedMilliseconds, e, null);
        }
    }
}
