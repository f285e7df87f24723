/*
 * Builds the item, upgrade and consumable progressions when their property is first read and keeps
 * each in the property's backing field, so that later reads give the same object. Make takes the
 * factory and the hooks, of which Config hands a new config to the object that was built.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IItemProgression itemProgression { get; }
    IUpgradeProgression UpgradeProgression { get; }
    IConsumableProgression consumablesProgression { get; }
}

public partial class UserProgression
{
    private ItemStatsFormula ItemStats => field ??= Make(() => new ItemStatsFormula(Config), it => new() { Config = it.UpdateConfig });

    /// <summary>
    /// The progressions passed to Init are read in the Meet hook and not in the factory, so
    /// constructing this one does not need them.
    /// </summary>
    public IItemProgression itemProgression => field ??= Make(
        () => new ItemProgression(Config.items, Data.items, _services, Config.globalValues, InboxProgression, ItemStats),
        it => new()
        {
            Meet = () => it.Init(resourceProgression, UnitProgression, playerProgression),
            Config = config => it.UpdateConfig(config.items, config.globalValues),
        });

    public IUpgradeProgression UpgradeProgression => field ??= Make(
        () => new UpgradeProgression(Data.upgrades, _services.Save, resourceProgression, Config.upgrades, _services.Server, _services.Logger),
        it => new() { Config = config => it.UpdateConfig(config.upgrades) });

    public IConsumableProgression consumablesProgression => field ??= Make(
        () => new ConsumableProgression(Config.consumables, Data.consumables, Data.unlocks, resourceProgression, _services.Save, _services.Logger),
        it => new() { Config = config => it.UpdateConfig(config.consumables) });
}
