/*
 * Builds the achievement progression on the first read of the property and keeps it in the backing
 * field. Make also receives the hooks that pass it the achievements config, through Init at the
 * start and UpdateConfig later.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IAchievementProgression AchievementProgression { get; }
}

public partial class UserProgression
{
    public IAchievementProgression AchievementProgression => field ??= Make(
        () => new AchievementProgression(
            _services.Logger, Data.achievements, UnitProgression, LootProgression, _services.Save, _services.Server, campaignProgressions, FeatureUnlocker),
        it => new()
        {
            Start = () => it.Init(Config.achievements),
            Config = config => it.UpdateConfig(config.achievements),
        });
}
