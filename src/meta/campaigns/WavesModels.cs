/*
 * Describes the waves mode as a tree for display: a tier holds battles, a battle holds waves, and
 * a wave holds rewards and enemies. WavesProgression builds these records from the configuration
 * and the saved progress. They are snapshots, so a status or collected mark does not follow later
 * progress and the model has to be fetched again.
 */
namespace KalnMeta;

public interface IWavesTierModel
{
    int Index { get; }
    int RequiredHeroPower { get; }
    string? UnlockTeaserHeroId { get; }
    WaveStatus Status { get; }
    List<IWavesBattleModel> Battles { get; }
}

public interface IWavesBattleModel
{
    int Index { get; }
    WaveStatus Status { get; }
    List<IWavesWaveModel> Waves { get; }
}

public interface IWavesWaveModel
{
    int Round { get; }

    /// <summary>The rewards for each victory over the wave.</summary>
    List<PossibleReward> RegularRewards { get; }
    List<OneTimeReward> OneTimeRewards { get; }
    List<WavesEnemyModel> Enemies { get; }
}

public sealed record WavesTierModel(int Index, int RequiredHeroPower, string? UnlockTeaserHeroId, WaveStatus Status, List<IWavesBattleModel> Battles) : IWavesTierModel;

public sealed record WavesBattleModel(int Index, WaveStatus Status, List<IWavesWaveModel> Waves) : IWavesBattleModel;

public sealed record WavesWaveModel(int Round, List<PossibleReward> RegularRewards, List<OneTimeReward> OneTimeRewards, List<WavesEnemyModel> Enemies) : IWavesWaveModel;

/// <param name="ConfigUnitId">The unit's id in the configuration.</param>
public sealed record WavesEnemyModel(string ConfigUnitId, IUnitModel Model);

/// <summary>
/// IsAlreadyCollected is worked out when the model is built, from the battle's status and, for the
/// open battle, the saved marks.
/// </summary>
public readonly record struct OneTimeReward(PossibleReward Reward, bool IsAlreadyCollected);

public static class IWavesWaveModelExtensions
{
    /// <summary>
    /// A null wave and an empty list both fail the list pattern, so both give null.
    /// </summary>
    public static PossibleReward? TryGetFirstRegularReward(this IWavesWaveModel? wave) => wave?.RegularRewards is [var first, ..] ? first : null;
    public static OneTimeReward? TryGetFirstOneTimeReward(this IWavesWaveModel? wave) => wave?.OneTimeRewards is [var first, ..] ? first : null;
}
