using System.Diagnostics;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <param name="State">At the end, or when the battle failed; none when it could not even be set up.</param>
/// <param name="Replay">Without steps when the battle took too many turns.</param>
/// <param name="ValidationResult">Only if it was asked for and the battle came to its end.</param>
public sealed record AutomaticBattleResult(
    BattleConfiguration Config, IMatchState? State, Replay? Replay, long RunTimeInMs, Exception? Exception, ValidationResult? ValidationResult);

/// <summary>Plays one battle that nobody watches, with the computer on all sides. Many can run side by side.</summary>
/// <param name="logger">Must stand calls from any thread.</param>
/// <param name="battleConfig">Its own for each run.</param>
/// <param name="findReplayBugs">Repeat the battle after every message.</param>
/// <param name="validate">Repeat the battle at its end.</param>
/// <param name="seed">None draws one.</param>
public sealed class AutomaticBattleRunner(
    IKalnLogger logger, BattleConfiguration battleConfig, int maxAmountOfTurns, bool findReplayBugs, bool validate, ITimeSource? timeSource, int? seed = null)
{
    /// <summary>Whatever goes wrong is part of the result.</summary>
    public AutomaticBattleResult Run()
    {
        var stopwatch = Stopwatch.StartNew();
        KalnRunner? runner = null;
        try
        {
            runner = new(null, recordBattleQuerySimulationRequests: false);
            KalnRunnerOptions options = new() { ReplayBugFinderModes = findReplayBugs ? ReplayBugFinderModes.All : ReplayBugFinderModes.None };
            // Who drew a number costs more to find out than the whole battle.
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
