/*
 * Creates the player's resource progression on first access and keeps it, with a callback that
 * passes it the recipes and caps of a new configuration.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IResourceProgression resourceProgression { get; }
}

public partial class UserProgression
{
    public IResourceProgression resourceProgression => field ??= Make(
        () => new ResourceProgression(
            Data.resources, _services.Server, _services.Save, _services.Logger, _services.Quests, Config.resourceCrafting, Config.globalValues.resourceCaps),
        it => new() { Config = config => it.UpdateConfig(config.resourceCrafting, config.globalValues.resourceCaps) });
}
