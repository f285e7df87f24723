/*
 * Adds the guild war objects to the player's features. Each is created when its property is first
 * read and then kept in the property's backing field, so all readers share one instance. Reading
 * one property can create others, because the factories read further properties for their
 * arguments.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IGuildWarProgression GuildWarProgression { get; }
    IGuildWarPhaseProgression GuildWarPhaseProgression { get; }
    IGuildWarPreparationPhaseProgression GuildWarPreparationPhaseProgression { get; }
    SharedGuildWarsStateFetcher GuildWarsSharedStateFetcher { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// Only this object receives Data.guildWar; both phases are given LiveEventsProgression
    /// instead.
    /// </summary>
    public IGuildWarProgression GuildWarProgression => field ??= Make(
        () => new GuildWarProgression(Data.guildWar, _services, productsProgression, resourceProgression, Guilds, guildProgression));

    /// <summary>
    /// Also passes Init to Make as the Start callback, which the other objects here do without.
    /// </summary>
    public IGuildWarPhaseProgression GuildWarPhaseProgression => field ??= Make(
        () => new GuildWarPhaseProgression(LiveEventsProgression, _services, BattleServices, FeatureUnlocker, guildProgression),
        it => new() { Start = it.Init });

    public IGuildWarPreparationPhaseProgression GuildWarPreparationPhaseProgression => field ??= Make(
        () => new GuildWarPreparationPhaseProgression(
            LiveEventsProgression, _services, FeatureUnlocker, guildProgression, UnitProgression, productsProgression));

    /// <summary>
    /// Reading this creates both phase objects if they don't exist yet.
    /// </summary>
    public SharedGuildWarsStateFetcher GuildWarsSharedStateFetcher => field ??= new(GuildWarPhaseProgression, GuildWarPreparationPhaseProgression);

    /// <summary>
    /// Gets the same war phase object that other readers use, so both work on one state.
    /// </summary>
    internal GuildWarPhaseChannelProgression GuildWarChannel => field ??= Make(
        () => new GuildWarPhaseChannelProgression(_contacts.Channels, _services, GuildWarPhaseProgression, LiveEventsProgression));

    internal GuildWarsPreparationChannelProgression GuildWarPreparationChannel => field ??= Make(
        () => new GuildWarsPreparationChannelProgression(_contacts.Channels, _services, GuildWarPreparationPhaseProgression, LiveEventsProgression));
}
