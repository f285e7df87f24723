/*
 * Routes the events of the player's own channel to the progression classes that react to them. The
 * constructor fills a table from event type to handler and makes the channel controller update the
 * channel after each sync of the player state. HandleEvent looks the type up, runs the handler for
 * new events only and then saves. Some handlers ignore the content and fetch or sync the state
 * again; the others go through With, which first turns the JSON content into a typed payload.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Handles the events that the server sends to the player.</summary>
public class UserChannelProgression : IEventHandler<UserEventType>
{
    private readonly ChannelEventController _channelEventController;
    private readonly IKalnLogger _logger;
    private readonly IUserProgressionSave _userProgressionSave;
    /// <summary>
    /// Filled once, in the constructor. HandleEvent only logs a type without an entry and saves, so
    /// a new event type has no effect until it is added there.
    /// </summary>
    private readonly Dictionary<UserEventType, Action<EventDto>> _handlers;

    public UserChannelProgression(
        IChannelManager channelManager, MetaServices services, IPlayerFeatures player,
        GuildWarProgressionData guildWarProgressionData)
    {
        (_logger, _userProgressionSave) = (services.Logger, services.Save);
        // The controller receives this object while _handlers is still null, so events can be
        // handled only after the constructor has ended.
        _channelEventController = UserChannelEventControllerFactory.Create(channelManager, this, services.Logger, services.Account.SyncGameState);
        // Both ids are read inside the lambda, at each sync, so the update uses the login and the
        // last event of that moment and not those at construction.
        services.State.OnSyncedPlayerState += () =>
            _channelEventController.UpdateChannel(services.PlayerServer.GetLoginUserId(), services.State.GetLastUserChannelEventId(), updateChannel: true);

        _handlers = new()
        {
            [UserEventType.KalnGuildBossNewSetAvailable] = _ => player.guildProgression.RefreshGuildState(null),
            [UserEventType.NewGuildBossRewardAvailable] = _ => player.guildBossProgression.FetchRewards(),
            [UserEventType.NewGuildBossSeasonRewardAvailable] = _ => player.guildBossProgression.FetchRewards(),
            [UserEventType.LiveEventsUpdated] = _ => player.LiveEventsProgression.FetchAllLiveEvents(),
            [UserEventType.NewInboxItemsAvailable] = _ => player.InboxProgression.FetchNewState(),
            [UserEventType.ReferralStateUpdated] = _ => player.ReferralProgression.FetchNewState(),
            [UserEventType.QuestsUpdated] = _ => player.questProgression.FetchQuests(),
            [UserEventType.SuspendedUpdated] = _ => services.Account.SyncGameState(),
            [UserEventType.WebPurchaseCompleted] = _ => services.Account.SyncGameState(),
            [UserEventType.GuildQuestAdded] = With<GuildQuestAddedEventDto>(
                "guild quest added", quest => player.guildQuestProgression.OnGuildQuestAddedGuildEvent(player.guildProgression.GetCurrentGuildState(), quest)),
            [UserEventType.GuildQuestClaimed] = With<GuildQuestClaimedByGuildEventDto>(
                "guild quest claimed", quest => player.guildQuestProgression.OnGuildQuestClaimedByGuildGuildEvent(player.guildProgression.GetCurrentGuildState(), quest)),
            [UserEventType.GuildJoinRequestAccepted] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestAccepted", player.guildProgression.OnGuildJoinRequestAcceptedUserEvent),
            [UserEventType.GuildJoinRequestRejected] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestRejected", player.guildProgression.OnGuildJoinRequestRejectedUserEvent),
            [UserEventType.GuildJoinRequestNewApplication] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestNewApplication", player.guildProgression.OnGuildJoinRequestNewApplicationUserEvent),
            [UserEventType.GuildJoinRequestCanceled] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestCanceled", player.guildProgression.OnGuildJoinRequestCanceledUserEvent),
            [UserEventType.GuildWarEndOfWarReward] = With<GuildWarEndOfWarRewardEventDto>("GuildWarEndOfWarReward", reward =>
            {
                // The reward is stored before the notification, so that whoever reacts to it
                // already finds the reward. Without a reward the notification is still sent.
                if (reward.warReward != null) guildWarProgressionData.AddEndOfWarReward(reward.warReward);
                player.GuildWarPhaseProgression.NotifyStateChange();
            }),
            [UserEventType.GuildWarEndOfSeasonReward] = With<GuildWarEndOfSeasonRewardEventDto>("GuildWarEndOfSeasonRewardEvent", reward =>
            {
                // The order matters as for the end of a war: store first, then notify, and notify
                // even when there is no reward.
                if (reward.seasonReward != null) guildWarProgressionData.AddEndOfSeasonReward(reward.seasonReward);
                player.GuildWarPhaseProgression.NotifyStateChange();
            }),
            [UserEventType.GuildWarCheatEnded] =
                With<GuildWarCheatEndedEventDto>("GuildWarCheatEnded", ended => player.GuildWarPhaseProgression.OnWarPhaseCheatRemoved(ended.liveEventId)),
            [UserEventType.GuildWarPreparationCheatEnded] = With<GuildWarPreparationCheatEndedEventDto>(
                "GuildWarPreparationCheatEnded", ended => player.GuildWarPreparationPhaseProgression.OnPreparationPhaseCheatRemoved(ended.liveEventId)),
        };
    }

    /// <summary>Events that were handled before are only logged.</summary>
    public void HandleEvent(UserEventType eventType, EventDto channelEvent, bool isNewEvent)
    {
        // Written before the handler runs, so the trail names the event even when its handler
        // throws.
        _logger.AddBreadcrumb(LogTopic.ChannelEventController, "Handle user event: {0}", eventType);
        if (isNewEvent && _handlers.TryGetValue(eventType, out var handle)) handle(channelEvent);
        // Runs for repeated and unknown events too. An exception from a handler leaves the method
        // before this line.
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Wraps a handler of one payload type as a handler of plain events, so that a single table can
    /// hold them all. The name is used only in the warning below. Parsing happens when an event
    /// arrives, not when the table is built.
    /// </summary>
    private Action<EventDto> With<T>(string name, Action<T> handle) => channelEvent =>
    {
        // An event without content is dropped here without a log entry, and its handler does not
        // run.
        if (string.IsNullOrEmpty(channelEvent.content)) return;
        T? payload;
        try
        {
            payload = JsonConvert.DeserializeObject<T>(channelEvent.content);
        }
        // All exceptions are caught, because identifiers and levels refuse bad values in their own ways.
        catch (Exception exception)
        {
            // A payload that can't be read costs only this handler's work: after the return
            // HandleEvent goes on and saves.
            _logger.Log($"Cannot deserialize {name} event: {exception.Message}", LogTopic.Guild, LogLevel.Warning);
            return;
        }
        // The JSON text "null" is read without an exception and gives null, so it needs this check
        // of its own. The handler is called outside the try block, so its own exceptions are not
        // logged as reading errors.
        if (payload != null) handle(payload);
    };
}
