using KalnMeta;

namespace KalnClient;

/// <summary>Waves as the interface shows them: equal enemies together.</summary>
public static class IWavesProgressionExtensions
{
    /// <summary>Before the battle.</summary>
    public static WaveState GetUiWaveState(this IWavesProgression waves, int trackIndex, int tierIndex, int battleIndex, int waveIndex) =>
        waves.GetUiWaveState(null, trackIndex, tierIndex, battleIndex, waveIndex, null);

    /// <param name="battleWaveState">What the battle has made of it.</param>
    /// <param name="currentRound">None after the battle.</param>
    public static WaveState GetUiWaveState(
        this IWavesProgression waves, KalnBattle.WaveState? battleWaveState, int trackIndex, int tierIndex, int battleIndex, int waveIndex, int? currentRound)
    {
        var wave = waves.GetBattle(trackIndex, tierIndex, battleIndex).Waves[waveIndex];
        return new(waveIndex, wave.Round, currentRound, wave.GetWaveUnitStates(battleWaveState), wave.TryGetFirstOneTimeReward(), wave.TryGetFirstRegularReward() ?? default(PossibleReward));
    }

    /// <param name="waveState">None before the battle.</param>
    public static List<WaveUnitState> GetWaveUnitStates(this IWavesWaveModel wave, KalnBattle.WaveState? waveState = null) =>
        WavesBattleQuery.Group(wave.Enemies.Select(enemy => (enemy.ConfigUnitId, enemy.Model)), waveState?.UnitsKilled, (_, _) => 0);

    public static List<WaveState> GetUiWaveStates(this IWavesProgression waves, List<KalnBattle.WaveState> battleWaveStates, int trackIndex, int tierIndex, int battleIndex) =>
        [.. battleWaveStates.Select((state, i) => waves.GetUiWaveState(state, trackIndex, tierIndex, battleIndex, i, null))];
}
