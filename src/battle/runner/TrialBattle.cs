using KalnCore;

namespace KalnBattle;

/// <summary>A second battle, to try things out in. It is set up when it is first needed, and then takes over how the first one stands.</summary>
/// <param name="decisions">Hears what units do by themselves.</param>
public sealed class TrialBattle(KalnRunner runner, IPseudoRNG random, AI.IAiInputMessageListener? decisions = null)
{
    private KalnRunner? _trial;

    /// <summary>As the battle stands now.</summary>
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
        // Or whoever acts by himself would think that he had just tried the same in vain.
        _trial.AiControl.Forget();
        return _trial;
    }

    /// <summary>The battle itself will tell what cannot be played. Whoever only wonders must not be stopped by it.</summary>
    public static bool IsFailure(Exception e) => e is InvalidOperationException or KeyNotFoundException or ArgumentException or NullReferenceException;

    public static void Report(Exception e, KalnRunner runner) => runner.Services.Logger.Log($"Something could not be tried out: {e}", LogTopic.BattleLogic, LogLevel.Warning);
}
