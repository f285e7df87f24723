/*
 * Creates the event controllers for a guild's channels, its wars and their preparation, each with
 * a table from the server's event names to an enumeration. The parser looks in the ignored names
 * first, then in the channel's own; a name in neither is logged as an error and becomes Unknown.
 * Ignored events still raise the channel's number and reach the handler, which gets the ignore
 * value for them. Each Create call also registers the new controller as listener of its channel,
 * so calling it again adds another.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Makes the listeners for a guild's two channels: one for changes of the guild and one for its chat. Events of the chat also come on the first channel and are ignored there.</summary>
public static class GuildChannelEventControllerFactory
{
    /// <summary>
    /// Written by hand because names and members differ: "GuildRefreshState" stands for
    /// RefreshGuildState, which a lookup by member name would miss. Upper and lower case matter.
    /// </summary>
    private static readonly Dictionary<string, GuildEventType> _guildEventTypes = new()
    {
        ["GUILD_UPDATED"] = GuildEventType.GuildUpdated,
        ["GuildUpdatedEvent"] = GuildEventType.GuildUpdatedEvent,
        ["GuildRefreshState"] = GuildEventType.RefreshGuildState,
        ["KalnGiftingRequestCreated"] = GuildEventType.GiftingRequestCreated,
        ["KalnGuildDonateToGiftRequest"] = GuildEventType.DonateToGiftRequest,
        ["KalnGuildBossEncounterCompleted"] = GuildEventType.GuildBossEncounterCompleted,
        ["KalnGuildBossEncounterStarted"] = GuildEventType.GuildBossEncounterStarted,
        ["GuildQuestUpdated"] = GuildEventType.GuildQuestUpdated,
        ["GuildWarTargetMarked"] = GuildEventType.GuildWarTargetMarked,
        ["GuildWarTargetRemoved"] = GuildEventType.GuildWarTargetRemoved,
        ["GuildWarAutoPickBattlefieldLevelSet"] = GuildEventType.GuildWarAutoPickBattlefieldLevelSet,
    };

    /// <summary>
    /// Serves twice: as the chat's own table and as the list of names that the guild channel
    /// ignores. "GuildLevelUp" thus gives GuildLevelUp on the chat and Ignore on the guild channel.
    /// A name added here is ignored there even if the table above has it too.
    /// </summary>
    private static readonly Dictionary<string, GuildEventType> _guildChatEventTypes = new()
    {
        ["GuildChatEvent"] = GuildEventType.Chat,
        ["CreatedGuildEvent"] = GuildEventType.Create,
        ["GuildMemberJoinedEvent"] = GuildEventType.Join,
        ["GuildMemberLeftEvent"] = GuildEventType.Leave,
        ["GuildMemberKickedEvent"] = GuildEventType.Kick,
        ["GuildMemberPromotedEvent"] = GuildEventType.Promoted,
        ["GuildMemberDemotedEvent"] = GuildEventType.Demoted,
        ["GuildLeaderInactiveDemotedEvent"] = GuildEventType.InactiveLeader,
        ["KalnGuildBossEncounterKilled"] = GuildEventType.GuildBossKilled,
        ["GuildMemberKickedAfterBan"] = GuildEventType.SuspensionKick,
        ["GuildCheatWarning"] = GuildEventType.GuildCheatWarning,
        ["GuildLevelUp"] = GuildEventType.GuildLevelUp,
        ["GuildReplayEvent"] = GuildEventType.Replay,
        ["GuildWarTargetZoneSet"] = GuildEventType.GuildWarTargetZoneSet,
        ["GuildWarTargetZoneDestroyed"] = GuildEventType.GuildWarTargetZoneDestroyed,
        [GuildWarsEventControllerFactory.NothingToTell] = GuildEventType.Ignore,
    };

    /// <summary>
    /// With a backlog of 50 and a newest event 200, a fresh controller asks for events after 150.
    /// The callback runs when a gap remains after asking again.
    /// </summary>
    public static ChannelEventController Create(
        IChannelManager channelManager, IEventHandler<GuildEventType> eventHandler, IKalnLogger logger, int maxEventBacklogFetchAmount, Action onLost) =>
        ChannelEventControllerFactory.Create(
            ChannelType.guild,
            new ChannelEventTypeParser<GuildEventType>(
                _guildEventTypes, _guildChatEventTypes, GuildEventType.Unknown, GuildEventType.Ignore, logger, nameof(ChannelType.guild)),
            eventHandler, channelManager, logger, maxEventBacklogFetchAmount, onLost);

    /// <summary>
    /// Takes no callback for lost events, so a gap that the server can't fill is passed over and
    /// the chat goes on with the next event. No names are ignored here: one that belongs only to
    /// the guild channel is logged as unknown.
    /// </summary>
    public static ChannelEventController CreateChat(
        IChannelManager channelManager, IEventHandler<GuildEventType> eventHandler, IKalnLogger logger, int maxEventBacklogFetchAmount) =>
        ChannelEventControllerFactory.Create(
            ChannelType.guildchat,
            new ChannelEventTypeParser<GuildEventType>(_guildChatEventTypes, GuildEventType.Unknown, logger, nameof(ChannelType.guildchat)), eventHandler,
            channelManager, logger, maxEventBacklogFetchAmount);
}

public static class GuildWarsEventControllerFactory
{
    /// <summary>The name of an event without content, which only raises the channel's number.</summary>
    internal const string NothingToTell = "Dummy";

    /// <summary>
    /// Built from the member names, so renaming a member changes which event is recognised.
    /// </summary>
    private static readonly Dictionary<string, GuildWarsEventType> _guildWarEventTypes = ChannelEventControllerFactory.GetTypesByName<GuildWarsEventType>();

    /// <summary>
    /// The empty event gives Unknown either way; listing it as ignored only keeps it from being
    /// logged as an error. A backlog of 0 means that listening begins at the newest event, without
    /// older ones.
    /// </summary>
    public static ChannelEventController Create(IChannelManager channelManager, IEventHandler<GuildWarsEventType> eventHandler, IKalnLogger logger, Action onLost) =>
        ChannelEventControllerFactory.Create(
            ChannelType.guildWar, new ChannelEventTypeParser<GuildWarsEventType>(
                _guildWarEventTypes, new Dictionary<string, GuildWarsEventType> { [NothingToTell] = default }, GuildWarsEventType.Unknown, GuildWarsEventType.Unknown, logger, nameof(ChannelType.guildWar)),
            eventHandler, channelManager, logger, maxEventBacklogFetchAmount: 0, onLost);
}

public static class GuildWarsPreparationEventControllerFactory
{
    private static readonly Dictionary<string, GuildWarsPreparationEventType> _guildWarEventTypes =
        ChannelEventControllerFactory.GetTypesByName<GuildWarsPreparationEventType>();

    /// <summary>
    /// Works like the controller for the war itself, but with its own channel, numbers and event
    /// types, so a gap in one doesn't affect the other.
    /// </summary>
    public static ChannelEventController Create(IChannelManager channelManager, IEventHandler<GuildWarsPreparationEventType> eventHandler, IKalnLogger logger, Action onLost) =>
        ChannelEventControllerFactory.Create(
            ChannelType.guildWarPrep,
            new ChannelEventTypeParser<GuildWarsPreparationEventType>(
                _guildWarEventTypes, new Dictionary<string, GuildWarsPreparationEventType> { [GuildWarsEventControllerFactory.NothingToTell] = default },
                GuildWarsPreparationEventType.Unknown, GuildWarsPreparationEventType.Unknown, logger, nameof(ChannelType.guildWarPrep)),
            eventHandler, channelManager, logger, maxEventBacklogFetchAmount: 0, onLost);
}
