/*
 * Creates the player's progression on first use and connects it to the calls of the host. The
 * units arrive in Meet, after all features exist, and newer configurations are passed on to
 * UpdateConfig.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IPlayerProgression playerProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// The list of goods is built only when the cheat asks for it.
    /// </summary>
    public IPlayerProgression playerProgression => field ??= Make(
        () => new PlayerProgression(
            Data.player, Config.player, Config.avatars, _services, LootProgression, FeatureUnlocker, Config.timedReminders, Config.views),
        it => new()
        {
            Meet = () => it.Init(UnitProgression, () =>
            [
                .. Config.items.Keys.Select(id => Reward.ForItem(id, 1)), .. Config.upgrades.Keys.Select(id => Reward.ForUpgrade(id, 20)),
                .. Config.consumables.xpBooks.Select(book => Reward.ForXpBook(book.id, 20)),
            ]),
            Config = config => it.UpdateConfig(config.player, config.avatars, config.timedReminders, config.views),
        });
}
