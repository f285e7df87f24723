namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IPlayerProgression playerProgression { get; }
}

public partial class UserProgression
{
    public IPlayerProgression playerProgression => field ??= Make(
        () => new PlayerProgression(
            Data.player, Config.player, Config.avatars, _services, LootProgression, FeatureUnlocker, Config.timedReminders, Config.views),
        it => new()
        {
            Meet = () => it.Init(UnitProgression),
            Config = config => it.UpdateConfig(config.player, config.avatars, config.timedReminders, config.views),
        });
}
