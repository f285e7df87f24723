/*
 * Applies guild events from the server to the local state. HandleEvent first fills the chat and
 * then, for events not handled before, picks a branch: local changes for roles, gifts, boss
 * fights, quests and war targets, a reset when the player himself is out, or a fetch of the
 * guild's state. The boss and war helpers read their details from the event's JSON content through
 * ParseEventContent, and a null from it means that the event is dropped. The war helper returns
 * the phase it has changed, which tells HandleEvent whether to save and notify.
 */
using System.Globalization;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Events that the server sends about the guild
public sealed partial class GuildProgression
{
    /// <summary>
    /// Being in this set decides about the chat alone. A Kick, for example, writes a message here
    /// and still resets or fetches the guild further down.
    /// </summary>
    private static readonly HashSet<GuildEventType> _chatMessageCreatingEventTypes =
    [
        GuildEventType.Chat, GuildEventType.Join, GuildEventType.Leave, GuildEventType.Kick, GuildEventType.GuildBossKilled, GuildEventType.Replay,
        GuildEventType.InactiveLeader, GuildEventType.SuspensionKick, GuildEventType.GuildLevelUp, GuildEventType.GuildCheatWarning,
        GuildEventType.GuildWarTargetZoneSet, GuildEventType.GuildWarTargetZoneDestroyed,
    ];

    /// <summary>
    /// Used in the default branch, where a type that is not in the set, such as Join, causes a
    /// fetch of the guild's state. These four add a chat message and change nothing else.
    /// </summary>
    private static readonly HashSet<GuildEventType> _notReloadTriggeringEventTypes =
        [GuildEventType.Chat, GuildEventType.Replay, GuildEventType.GuildWarTargetZoneSet, GuildEventType.GuildWarTargetZoneDestroyed];

    /// <summary>Events that were handled before only fill the chat.</summary>
    public void HandleEvent(GuildEventType eventType, EventDto channelEvent, bool isNewEvent)
    {
        // Outside a guild there is nothing to apply an event to, so neither the chat nor the state
        // is touched.
        if (eventType == GuildEventType.Ignore || !IsInGuild()) return;
        _logger.AddBreadcrumb(LogTopic.Guild, "Handle guild event: {0}", eventType);
        if (_chatMessageCreatingEventTypes.Contains(eventType))
        {
            AddChatMessageIfNew(new(
                channelEvent.seq, eventType, channelEvent.GetDateTime(), GenerateChatUser(channelEvent.sourceUser), GenerateChatUser(channelEvent.targetUser),
                channelEvent.content));
        }
        // The steps below must not run twice for one event: a repeated donation to another
        // member's request, for one, would raise its received amount again.
        if (!isNewEvent) return;

        bool isMine = IsMe(channelEvent.sourceUser?.userId);
        switch (eventType)
        {
            // The event can't be applied without the player whom it is about.
            case GuildEventType.Leave or GuildEventType.SuspensionKick when channelEvent.sourceUser == null:
            // A kick names the removed player as target, a departure or suspension names him as
            // source, hence the two checks. They must stay above the other cases of these types,
            // or a Leave without a user would count as somebody else's and cause a fetch.
            case GuildEventType.Kick when channelEvent.targetUser == null:
                break;
            case GuildEventType.Leave:
                if (channelEvent.sourceUser?.userId is { } leaver) BroadcastToRemoveGiftingMessagesFrom(leaver);
                if (isMine) ResetGuildStateAndId(gotKickedOut: false);
                else RefreshGuildState(null);
                break;
            // These guards let the removal of another member fall through to the default branch,
            // which fetches the guild's state.
            case GuildEventType.Kick when IsMe(channelEvent.targetUser?.userId):
            case GuildEventType.SuspensionKick when isMine:
                ResetGuildStateAndId(gotKickedOut: true);
                break;
            case GuildEventType.Promoted or GuildEventType.Demoted:
                if (channelEvent.targetUser != null)
                {
                    State?.SetGuildMemberRole(channelEvent.targetUser.userId, GuildMemberRoleExtensions.Parse(channelEvent.GetDeprecatedContent()));
                }
                // The source counts as active at the time of the event, not at the time when it is
                // handled.
                if (channelEvent.sourceUser != null) GetMember(channelEvent.sourceUser.userId)?.UpdateActivity(channelEvent.GetDateTime());
                break;
            case GuildEventType.DonateToGiftRequest:
                OnDonateToGiftRequestEvent(channelEvent);
                break;
            case GuildEventType.GuildBossEncounterCompleted or GuildEventType.GuildBossEncounterStarted or GuildEventType.GuildBossKilled:
                HandleGuildBossEvent(eventType, channelEvent);
                break;
            case GuildEventType.GuildQuestUpdated:
                if (!isMine && ParseEventContent<GuildQuestUpdatedEventDto>(channelEvent.content) is { } quest)
                {
                    _guildQuestProgression.OnGuildQuestUpdatedGuildEvent(State, quest);
                }
                break;
            case GuildEventType.GuildWarTargetMarked or GuildEventType.GuildWarTargetRemoved or GuildEventType.GuildWarAutoPickBattlefieldLevelSet:
                // Null means that no phase was changed, and then nothing is saved and nobody is
                // notified.
                if (!isMine && HandleGuildWarEvent(eventType, channelEvent) is { } war)
                {
                    Save();
                    war.NotifyStateChange();
                }
                break;
            default:
                if (!_notReloadTriggeringEventTypes.Contains(eventType)) RefreshGuildState(null);
                break;
        }
    }

    private void HandleGuildBossEvent(GuildEventType eventType, EventDto channelEvent)
    {
        if (ParseEventContent<GuildBossEventDto>(channelEvent.content) is not { } content) return;
        // The invariant culture keeps the text independent of the device's language settings.
        string time = channelEvent.timestamp.ToString(CultureInfo.InvariantCulture);
        // HandleEvent passes three types, so the last branch stands for GuildBossKilled. A further
        // type would need its own branch, or it would be applied as a kill.
        if (eventType == GuildEventType.GuildBossEncounterCompleted) _guildBossProgression.ApplyEncounterCompletedEvent(content, time);
        else if (eventType == GuildEventType.GuildBossEncounterStarted) _guildBossProgression.ApplyEncounterStartedEvent(content, time);
        else _guildBossProgression.ApplyEncounterKilledEvent(content, time);
    }

    /// <returns>The phase of the war that has changed; null when nothing has.</returns>
    private IGuildWarsSharedState? HandleGuildWarEvent(GuildEventType eventType, EventDto channelEvent)
    {
        // Null without a fetcher or without a current state; each branch below then returns null.
        IGuildWarsSharedState? phase = _sharedGuildWarsStateFetcher?.GetSharedGuildWarsState().State;
        if (eventType == GuildEventType.GuildWarAutoPickBattlefieldLevelSet)
        {
            if (ParseEventContent<GuildWarAutoPickBattlefieldLevelSetChannelEventDto>(channelEvent.content) is not { } picked || phase == null) return null;
            phase.SetAutoPickBattlefieldLevelLocally(picked.autoPickBattlefieldLevel);
            return phase;
        }

        // Targets need a phase that implements IGuildWarPhaseProgression. In another phase war is
        // null and the checks below end the method. The level above is set on the shared state
        // itself and needs no cast.
        var war = phase as IGuildWarPhaseProgression;
        if (eventType == GuildEventType.GuildWarTargetRemoved)
        {
            // The content and the enemy team are both checked before the first change, so the
            // target is not removed without its log entry.
            if (ParseEventContent<GuildWarTargetRemovedChannelEventDto>(channelEvent.content) is not { } removed
                || war?.GetTeamData(FrontLineAffiliation.Enemy) is not { } team) return null;
            war.RemoveTargetLocally(team, removed.targetId);
            war.AddRemoveTargetActivityLogLocally(
                channelEvent.CreateActivityLogEntryDto<RemoveTargetGuildWarActivityLogEntryDto>(), removed.targetId);
            return war;
        }
        // What remains is GuildWarTargetMarked. The chain leads from the zone's id to its type and
        // on to its config, whose visualId the log entry needs. A gap anywhere returns null before
        // anything is marked.
        if (ParseEventContent<GuildWarTargetMarkedChannelEventDto>(channelEvent.content) is not { warZoneId: { } zoneId } marked
            || war?.GetWarZone(zoneId)?.warZoneType is not { } zoneType || war.GetWarZoneConfig(zoneType) is not { } zone
            || war.GetTeamData(FrontLineAffiliation.Enemy) is not { } enemies) return null;
        war.MarkTargetLocally(enemies, zoneId, marked.targetId);
        war.AddMarkTargetActivityLogLocally(
            channelEvent.CreateActivityLogEntryDto<MarkTargetGuildWarActivityLogEntryDto>(), marked.targetId, zone.visualId);
        return war;
    }

    /// <summary>
    /// Null stands for empty content, for the JSON literal null and for content that can't be read.
    /// The last of these alone leaves a warning in the log.
    /// </summary>
    private T? ParseEventContent<T>(string? content) where T : class
    {
        if (string.IsNullOrEmpty(content)) return null;
        try
        {
            return JsonConvert.DeserializeObject<T>(content);
        }
        // All exceptions are caught, because identifiers and levels refuse bad values in their own ways.
        catch (Exception exception)
        {
            _logger.Log($"Cannot deserialize {typeof(T).Name} event content: {exception.Message}", LogTopic.Guild, LogLevel.Warning);
            return null;
        }
    }
}
