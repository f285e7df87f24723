/*
 * Extends the wave states of GetUiWaveState with what a survival event adds: army score, medal,
 * milestone rewards and hero rarity. The waves are walked in order, because the rarity reached in
 * one carries over to the next. GetMedal finds the medal of a single wave and can be called on its
 * own. Both methods are static and work only from their arguments.
 */
using KalnMeta;

namespace KalnClient;

// Points and rewards of survival waves
public sealed partial class WavesBattleQuery
{
    /// <param name="battleWaveStates">Null before the battle.</param>
    public static List<SurvivalWaveState> GetUiSurvivalWaveState(
        BattleSetConfigDto config, SurvivalEventModuleData.SurvivalConfigDto survivalConfigDto, IUnitProgression unitProgression, ILootProgression lootProgression,
        List<KalnBattle.WaveState>? battleWaveStates = null)
    {
        List<SurvivalWaveState> waves = [];
        var rarity = survivalConfigDto.startRarity;
        // An enemy without an entry in scorePerKill gives 0 points, not the one point that
        // GetUiWaveState gives without an override.
        foreach (var wave in GetUiWaveState(config, unitProgression, battleWaveStates, (_, _, id, _) => survivalConfigDto.scorePerKill?.GetValueOrDefault(id) ?? 0))
        {
            var (medal, medalRewards) = GetMedal(survivalConfigDto, wave.Index, lootProgression);
            var upgrade = wave.RarityUpgradeOnCompletion;
            var milestone = upgrade is { } reached ? survivalConfigDto.rarityCapMilestones?.GetValueOrDefault(reached) : null;
            // The wave gets the rarity held before its own upgrade, which takes effect from the
            // next wave on.
            waves.Add(new(wave, config.waves[wave.Index].armyScore ?? 0, medal, medalRewards, milestone == null ? null : [lootProgression.CalculatePossibleReward(milestone, LootSource.Chest, null, null)], rarity));
            // The rarity of the heroes never falls from one wave to the next.
            if (upgrade > rarity) rarity = upgrade.Value;
        }
        return waves;
    }

    /// <summary>The medal and the rewards for clearing all waves up to this one.</summary>
    public static (Medal? Medal, List<PossibleReward>? Rewards) GetMedal(SurvivalEventModuleData.SurvivalConfigDto survivalConfigDto, int waveIndex, ILootProgression lootProgression)
    {
        // The order must match the values of Medal, as the position is cast to it below.
        ReadOnlySpan<(int Wave, string? Reward)> medals =
        [
            (survivalConfigDto.bronzeMedalWave, survivalConfigDto.bronzeMedalReward), (survivalConfigDto.silverMedalWave, survivalConfigDto.silverMedalReward),
            (survivalConfigDto.goldMedalWave, survivalConfigDto.goldMedalReward), (survivalConfigDto.platinumMedalWave, survivalConfigDto.platinumMedalReward),
        ];
        // Medal waves count from 1 and waveIndex from 0, so a medal for wave 5 is found at index
        // 4. If two medals share a wave, the earlier one wins. A medal without a reward returns an
        // empty list, while null means no medal.
        for (var medal = 0; medal < medals.Length; medal++)
            if (medals[medal].Wave == waveIndex + 1)
                return ((Medal)medal, medals[medal].Reward is { Length: > 0 } reward ? [lootProgression.CalculatePossibleReward(reward, LootSource.Chest, null, null)] : []);
        return (null, null);
    }
}
