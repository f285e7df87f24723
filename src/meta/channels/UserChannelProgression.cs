using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Passes on what the server tells the player unasked.</summary>
public class UserChannelProgression : IEventHandler<UserEventType>
{
    readonly ChannelEventController _channelEventController;
    readonly IKalnLogger _logger;
    readonly IUserProgressionSave _userProgressionSave;
    readonly Dictionary<UserEventType, Action<EventDto>> _handlers;

    public UserChannelProgression(
        IChannelManager channelManager, IKalnLogger logger, IPlayerEventService playerEventService, IUserProgressionData userProgressionData,
        IUserProgressionSave userProgressionSave, IGuildBossProgression guildBossProgression, IGuildProgression guildProgression,
        IGameStateSyncer gameStateSyncer, IInboxProgression inboxProgression, IReferralProgression referralProgression, IQuestProgression questProgression,
        ILiveEventsProgression liveEventsProgression, IGuildQuestProgression guildQuestProgression, GuildWarProgressionData guildWarProgressionData,
        IGuildWarPreparationPhaseProgression guildWarPreparationPhaseProgression, IGuildWarPhaseProgression guildWarPhaseProgression)
    {
        (_logger, _userProgressionSave) = (logger, userProgressionSave);
        _channelEventController = UserChannelEventControllerFactory.Create(channelManager, this, logger);
        userProgressionData.OnSyncedPlayerState += () =>
            _channelEventController.UpdateChannel(playerEventService.GetLoginUserId(), userProgressionData.GetLastUserChannelEventId(), updateChannel: true);

        _handlers = new()
        {
            [UserEventType.KalnGuildBossNewSetAvailable] = _ => guildProgression.RefreshGuildState(null),
            [UserEventType.NewGuildBossRewardAvailable] = _ => guildBossProgression.FetchRewards(),
            [UserEventType.NewGuildBossSeasonRewardAvailable] = _ => guildBossProgression.FetchRewards(),
            [UserEventType.LiveEventsUpdated] = _ => liveEventsProgression.FetchAllLiveEvents(),
            [UserEventType.NewInboxItemsAvailable] = _ => inboxProgression.FetchNewState(),
            [UserEventType.ReferralStateUpdated] = _ => referralProgression.FetchNewState(),
            [UserEventType.QuestsUpdated] = _ => questProgression.FetchQuests(),
            [UserEventType.SuspendedUpdated] = _ => gameStateSyncer.SyncGameState(),
            [UserEventType.WebPurchaseCompleted] = _ => gameStateSyncer.SyncGameState(),
            [UserEventType.GuildQuestAdded] = With<GuildQuestAddedEventDto>(
                "guild quest added", quest => guildQuestProgression.OnGuildQuestAddedGuildEvent(guildProgression.GetCurrentGuildState(), quest)),
            [UserEventType.GuildQuestClaimed] = With<GuildQuestClaimedByGuildEventDto>(
                "guild quest claimed", quest => guildQuestProgression.OnGuildQuestClaimedByGuildGuildEvent(guildProgression.GetCurrentGuildState(), quest)),
            [UserEventType.GuildJoinRequestAccepted] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestAccepted", guildProgression.OnGuildJoinRequestAcceptedUserEvent),
            [UserEventType.GuildJoinRequestRejected] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestRejected", guildProgression.OnGuildJoinRequestRejectedUserEvent),
            [UserEventType.GuildJoinRequestNewApplication] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestNewApplication", guildProgression.OnGuildJoinRequestNewApplicationUserEvent),
            [UserEventType.GuildJoinRequestCanceled] =
                With<GuildJoinRequestEventDto>("GuildJoinRequestCanceled", guildProgression.OnGuildJoinRequestCanceledUserEvent),
            [UserEventType.GuildWarEndOfWarReward] = With<GuildWarEndOfWarRewardEventDto>("GuildWarEndOfWarReward", reward =>
            {
                if (reward.warReward != null) guildWarProgressionData.AddEndOfWarReward(reward.warReward);
                guildWarPhaseProgression.NotifyStateChange();
            }),
            [UserEventType.GuildWarEndOfSeasonReward] = With<GuildWarEndOfSeasonRewardEventDto>("GuildWarEndOfSeasonRewardEvent", reward =>
            {
                if (reward.seasonReward != null) guildWarProgressionData.AddEndOfSeasonReward(reward.seasonReward);
                guildWarPhaseProgression.NotifyStateChange();
            }),
            [UserEventType.GuildWarCheatEnded] =
                With<GuildWarCheatEndedEventDto>("GuildWarCheatEnded", ended => guildWarPhaseProgression.OnWarPhaseCheatRemoved(ended.liveEventId)),
            [UserEventType.GuildWarPreparationCheatEnded] = With<GuildWarPreparationCheatEndedEventDto>(
                "GuildWarPreparationCheatEnded", ended => guildWarPreparationPhaseProgression.OnPreparationPhaseCheatRemoved(ended.liveEventId)),
        };
    }

    /// <summary>What was handled before is only written down.</summary>
    public void HandleEvent(UserEventType eventType, EventDto channelEvent, bool isNewEvent)
    {
        _logger.AddBreadcrumb(LogTopic.ChannelEventController, "Handle user event: {0}", eventType);
        if (isNewEvent && _handlers.TryGetValue(eventType, out var handle)) handle(channelEvent);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    Action<EventDto> With<T>(string name, Action<T> handle) => channelEvent =>
    {
        if (string.IsNullOrEmpty(channelEvent.content)) return;
        T? payload;
        try
        {
            payload = JsonConvert.DeserializeObject<T>(channelEvent.content);
        }
        // Not only what is no JSON: identifiers and levels refuse values in their own ways.
        catch (Exception exception)
        {
            _logger.Log($"Cannot deserialize {name} event: {exception.Message}", LogTopic.Guild, LogLevel.Warning);
            return;
        }
        if (payload != null) handle(payload);
    };
}
