using KalnMeta;

namespace KalnClient;

/// <summary>Describes waves for the interface, with equal enemies grouped.</summary>
public static class IWavesProgressionExtensions
{
    /// <summary>Describes a wave before its battle.</summary>
    public static WaveState GetUiWaveState(this IWavesProgression waves, int trackIndex, int tierIndex, int battleIndex, int waveIndex) =>
        waves.GetUiWaveState(null, trackIndex, tierIndex, battleIndex, waveIndex, null);

    /// <param name="battleWaveState">The state of the wave in the battle; null before the battle.</param>
    /// <param name="currentRound">Null outside a battle.</param>
    public static WaveState GetUiWaveState(
        this IWavesProgression waves, KalnBattle.WaveState? battleWaveState, int trackIndex, int tierIndex, int battleIndex, int waveIndex, int? currentRound)
    {
        var wave = waves.GetBattle(trackIndex, tierIndex, battleIndex).Waves[waveIndex];
        return new(waveIndex, wave.Round, currentRound, wave.GetWaveUnitStates(battleWaveState), wave.TryGetFirstOneTimeReward(), wave.TryGetFirstRegularReward() ?? default(PossibleReward));
    }

    /// <param name="waveState">Null before the battle.</param>
    public static List<WaveUnitState> GetWaveUnitStates(this IWavesWaveModel wave, KalnBattle.WaveState? waveState = null) =>
        WavesBattleQuery.Group(wave.Enemies.Select(enemy => (enemy.ConfigUnitId, enemy.Model)), waveState?.UnitsKilled, (_, _) => 0);

    public static List<WaveState> GetUiWaveStates(this IWavesProgression waves, List<KalnBattle.WaveState> battleWaveStates, int trackIndex, int tierIndex, int battleIndex) =>
        [.. battleWaveStates.Select((state, i) => waves.GetUiWaveState(state, trackIndex, tierIndex, battleIndex, i, null))];
}
