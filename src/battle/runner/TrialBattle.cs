using KalnCore;

namespace KalnBattle;

/// <summary>A second battle for trials. It is created on first use, and then takes over the state of the first battle for each trial.</summary>
/// <param name="decisions">Receives the actions that units take by themselves.</param>
public sealed class TrialBattle(KalnRunner runner, IPseudoRNG random, AI.IAiInputMessageListener? decisions = null)
{
    private KalnRunner? _trial;

    /// <summary>Resets the second battle to the current state of the first one.</summary>
    public KalnRunner Stand()
    {
        if (_trial == null)
        {
            var configuration = runner.Configuration!;
            _trial = new(configuration, recordBattleQuerySimulationRequests: false);
            _trial.Initialize(configuration, random, null, new() { RecordReplay = false, AddInputInterceptor = false });
            _trial.StartMatch();
            if (decisions != null) _trial.AiControl.RegisterAiInputMessageListener(decisions);
        }
        ((MatchState)_trial.Match.GetState()).TakeOver((MatchState)runner.Match.GetState());
        ((AbilityAndEffectCache)_trial.Services.AbilityAndEffectCache).TakeOver((AbilityAndEffectCache)runner.Services.AbilityAndEffectCache, _trial.Match.GetState());
        _trial.InvalidateCaches();
        // Otherwise a unit that acts by itself would believe that it had just tried the same action without effect.
        _trial.AiControl.Forget();
        return _trial;
    }

    /// <summary>Whether the exception is an error of the battle. The real battle will report such errors, so a mere forecast must not fail because of them.</summary>
    public static bool IsFailure(Exception e) => e is InvalidOperationException or KeyNotFoundException or ArgumentException or NullReferenceException;

    public static void Report(Exception e, KalnRunner runner) => runner.Services.Logger.Log($"Something could not be tried out: {e}", LogTopic.BattleLogic, LogLevel.Warning);
}
