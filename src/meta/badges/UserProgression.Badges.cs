/*
 * Gives the player's features one badge calculator, made on first use and then kept.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IImprovementCalculator ImprovementCalculator { get; }
}

public partial class UserProgression
{
    public IImprovementCalculator ImprovementCalculator => field ??= Make(() => new ImprovementCalculator(this, _device.HasAds));
}
