/*
 * Keeps the local guild state in step with the server: it fetches, retries after failures, applies
 * answers, and resets the guild when the player leaves. A fetch marks its guild id, and the answer
 * counts only while that id is still marked. Accepted data passes through UpdateGuildState, which
 * fills the state, saves it, and then tells listeners and channels. GenerateGuildState fills a
 * separate state for display with the same code. Failures schedule a retry, except when the server
 * says that the player is not a member.
 */
using System.Globalization;
using KalnCore;

namespace KalnMeta;

// How the copy of the guild keeps up with the server's
public sealed partial class GuildProgression
{
    private static readonly Time<Milliseconds> _longestRetryPause = new(5 * 60 * 1000);

    private readonly Publisher<IGuildStateChangedListener> _guildStateChangedListeners = new();
    private readonly List<CallbackId> _fetchRetry = [];
    /// <summary>
    /// Remembers which guild to fetch and how to handle the answer; being set also marks that an
    /// attempt is waiting.
    /// </summary>
    private Action? _retryFetch;
    /// <summary>
    /// A successful fetch sets it back to 0, but ForgetRetry leaves it alone, so pauses keep
    /// growing over a series of failures.
    /// </summary>
    private int _failedFetches;
    private bool _guildStateLoadedInitiallyInSession;
    /// <summary>
    /// The guild of the running request, or null. Clearing or changing it makes the callback drop
    /// the late answer.
    /// </summary>
    private string? _fetchingGuildStateWithId;

    public void LoadInitialGuildState()
    {
        if (_guildStateLoadedInitiallyInSession || !IsInGuild()) return;
        _guildStateLoadedInitiallyInSession = true;
        RefreshGuildState(null);
    }

    /// <summary>Whether the guild's state is being fetched, or waits for the next attempt.</summary>
    public bool IsLoadingInitialGuildState() => (_fetchingGuildStateWithId != null || _retryFetch != null) && !HasGuildState();

    public void RefreshGuildState(GetGuildStateResponseDto? response)
    {
        if (response != null) UpdateGuildState(response, applyGuildQuests: true);
        else FetchGuildState();
    }

    private void FetchGuildState()
    {
        // A state without an id is a leftover, so it is reset; with neither, the reset does
        // nothing.
        if (GetCurrentGuildId() is { Length: > 0 } guildId) FetchGuildState(guildId, handleResponseAsJoinGuild: false);
        else ResetGuildStateAndId(gotKickedOut: false);
    }

    private void FetchGuildState(string guildIdToFetch, bool handleResponseAsJoinGuild)
    {
        if (_fetchingGuildStateWithId == guildIdToFetch) return;
        // A waiting retry would otherwise start a second request later.
        ForgetRetry();
        _fetchingGuildStateWithId = guildIdToFetch;
        IEnumerable<QuestChangeDto> toldMeanwhile = _guildQuestProgression.GetChangesFromNowOn();
        _gameEventService.GetGuildState(guildIdToFetch, includeRank: false, (response, error) =>
        {
            if (_fetchingGuildStateWithId != guildIdToFetch) return;
            // Cleared before the answer is handled, so that a listener that asks for another fetch
            // meanwhile is not turned away as a duplicate.
            _fetchingGuildStateWithId = null;
            if (error == null && response?.guild != null)
            {
                _failedFetches = 0;
                if (handleResponseAsJoinGuild) HandleJoinedOrCreatedGuild(response);
                else UpdateGuildState(response, applyGuildQuests: true, toldMeanwhile);
            }
            else HandleFetchGuildError(error, guildIdToFetch, handleResponseAsJoinGuild);
        });
    }

    /// <summary>Tries again after a pause that grows each time, or as soon as the server is reachable.</summary>
    private void HandleFetchGuildError(Error? error, string guildId, bool handleResponseAsJoinGuild)
    {
        if (error?.errorCode == FETCH_GUILD_ERROR_NOT_GUILD_MEMBER)
        {
            ResetGuildStateAndId(gotKickedOut: true);
            return;
        }
        _retryFetch = () =>
        {
            // Checked when the retry runs, since the guild may have changed during the pause. A
            // join is repeated only while the player has no guild, a refresh only for the same
            // guild.
            if (handleResponseAsJoinGuild ? !IsInGuild() : GetCurrentGuildId() == guildId) FetchGuildState(guildId, handleResponseAsJoinGuild);
        };
        // The pause doubles: 1 s, 2 s, 4 s, up to 256 s for the ninth failure in a row; the tenth
        // would give 512 s and is cut to five minutes. Limiting the shift to 20 keeps the product
        // from overflowing in a long series.
        long pause = Math.Min(1000L << Math.Min(_failedFetches++, 20), _longestRetryPause.ToLong());
        _timeScheduler.ScheduleCallbackRelative(new(pause), RetryFetch, _fetchRetry);
    }

    private void RetryFetch()
    {
        // Copied first, because ForgetRetry clears the field. That call also cancels the timer, so
        // an attempt brought forward does not run a second time.
        Action? retry = _retryFetch;
        ForgetRetry();
        retry?.Invoke();
    }

    private void ForgetRetry()
    {
        _retryFetch = null;
        _timeScheduler.RemoveCallbacks(_fetchRetry, clearCallbackList: true);
    }

    private GuildState? UpdateGuildState(GetGuildStateResponseDto response, bool applyGuildQuests, IEnumerable<QuestChangeDto>? toldMeanwhile = null) => UpdateGuildState(
        response.guild, ignoreRank: true, response.extension, joinedOrCreated: false, response.GetLastGuildEventId(),
        response.guildEventsState?.lastGuildChatEventId, applyGuildQuests, toldMeanwhile);

    /// <returns>The updated state; null when the data is not about the player's present guild.</returns>
    private GuildState? UpdateGuildState(
        GuildStateDto? guildStateDto, bool ignoreRank, GuildExtensionsDto? extension, bool joinedOrCreated, long? lastGuildEventId, long? lastGuildChatEventId,
        bool applyGuildQuests, IEnumerable<QuestChangeDto>? toldMeanwhile = null)
    {
        // A join skips the id check. Other answers are dropped if the player has left or changed
        // the guild while they were on their way.
        if (guildStateDto == null || !joinedOrCreated && (!IsInGuild() || guildStateDto.guildId != GetCurrentGuildId())) return null;
        GuildState state = State ?? new();
        // Must be set before the changes are applied, because the donation timestamp is updated
        // for the player's own guild alone.
        state.IsMyGuild = true;
        ApplyChangesToGuildState(state, ignoreRank, guildStateDto, extension, applyGuildQuests, toldMeanwhile);
        // Boss data is taken over silently here and announced below, after the new guild state is
        // stored, so listeners do not see new boss data beside an old guild.
        if (extension?.guildBossGameMode is { currentSet: not null } guildBoss) _guildBossProgression.UpdateGeneralGuildStateAndDontBroadcastChanges(guildBoss);
        _guildProgressionData.GuildState = state;
        Save();
        _guildBossProgression.UpdateCurrentStateAndBroadcastChanges();
        BroadcastGuildStateChanged(gotKickedOut: false);
        UpdateChannels(guildStateDto.guildId, lastGuildEventId, lastGuildChatEventId);
        HandleGuildStateChangeForChat();
        return state;
    }

    private void UpdateChannels(string? guildId, long? lastGuildEventId, long? lastGuildChatEventId)
    {
        if (lastGuildEventId is { } guildEventId) _channelEventControllers.AddChannelUpdate(ChannelType.guild, guildId, guildEventId);
        if (lastGuildChatEventId is { } chatEventId) _channelEventControllers.AddChannelUpdate(ChannelType.guildchat, guildId, chatEventId);
        _channelEventControllers.UpdateChannels();
    }

    public GuildState GenerateGuildState(GuildStateDto? guildState, bool ignoreRank, GuildExtensionsDto? extension)
    {
        GuildState state = new();
        ApplyChangesToGuildState(state, ignoreRank, guildState, extension, applyGuildQuests: true);
        CacheGuild(new(state));
        return state;
    }

    /// <summary>
    /// Overwrites the given state in place; null data changes nothing, and missing settings keep
    /// the old limits. Rank is null when it is to be ignored, and -1 when it is wanted but the
    /// answer has none.
    /// </summary>
    private void ApplyChangesToGuildState(
        GuildState state, bool ignoreRank, GuildStateDto? guild, GuildExtensionsDto? extension, bool applyGuildQuests, IEnumerable<QuestChangeDto>? toldMeanwhile = null)
    {
        if (guild == null) return;
        state.SetIdAndName(guild.guildId, guild.name);
        (state.Tag, state.NameChangesAmount) = (guild.guildTag, guild.numNameChanges);
        (state.Description, state.EmblemId, state.Level, state.Xp) = (guild.description, guild.icon, guild.level, guild.xp);
        state.SetCountryCode(guild.countryCode);
        if (guild.guildSettings is { } settings)
        {
            (state.MinLevelCriteria, state.GuildJoinType, state.MaxMembersAmount) = (settings.minLevelCriteria, settings.guildJoinType, settings.maxNumMembers);
        }
        // The answer may have been sent before the claim, so claimed levels are removed.
        state.GuildLevelUps = guild.guildLevelUps?.FindAll(levelUp => !_claimedLevelUps.Contains((guild.guildId, levelUp.level)));
        state.JoinRequests = guild.joinRequests ?? [];
        (state.IsSuspended, state.GuildSuspended) = (guild.guildStatus == GuildStatus.SUSPENDED, guild.suspension);

        string? userId = GetUserId();
        state.Members.Clear();
        foreach (GuildMemberDto member in guild.members ?? [])
        {
            AvatarData avatar = member.CreateAvatarData();
            // Expects Unix milliseconds as text. If that cannot be read, the member counts as
            // active right now by server time.
            DateTime lastActivity = long.TryParse(member.lastActivityOn, NumberStyles.Integer, CultureInfo.InvariantCulture, out long time)
                ? time.ToDateTimeUtcFromUnixMs() : _timeSource.GetServerTimeUtcAsDateTime();
            state.AddGuildMember(
                member.userId ?? "", member.displayName == "NA" ? null : member.displayName, avatar.AvatarId, avatar.FrameId, member.level,
                GuildMemberRoleExtensions.Parse(member.role), member.userId != null && member.userId == userId, lastActivity, []);
        }
        if (guild.extension != null) ApplyGiftRequests(state, guild.extension.giftingRequests);

        if (extension != null && applyGuildQuests) _guildQuestProgression.ApplyGuildQuests(state, extension.quests, toldMeanwhile);
        (state.Rank, state.LastGuildWarRank, state.TotalPlayerPower) =
            (ignoreRank ? null : extension?.currentRank ?? -1, extension?.lastGuildWarRank ?? -1, extension?.totalPlayerPower ?? 0);
        if (state.IsMyGuild && userId != null) UpdateThisSessionsLastDonationTimestamp(state, userId);
    }

    private void ResetGuildStateAndId(bool gotKickedOut)
    {
        // With neither id nor state there is nothing to leave, so a repeated call raises no second
        // Leave event.
        if (!IsInGuild() && !HasGuildState()) return;
        (_unconsumedChatMessagesCount, _firstUnconsumedChatMessage, _fetchingGuildStateWithId) = (0, null, null);
        ForgetRetry();
        // The data is reset before the broadcasts, so listeners already find no guild. Clearing
        // the marked fetch above keeps a late answer from bringing the old one back.
        _guildProgressionData.Reset(maybeWasKicked: gotKickedOut);
        Save();
        _channelEventControllers.Disconnect();
        _guildBossProgression.UpdateCurrentStateAndBroadcastChanges();
        BroadcastGuildStateChanged(gotKickedOut);
        // Called for every reason of leaving: the guild's war goes on without the player.
        InvokeOnGuildJoinedOrLeaved(JoinOrLeave.Leave);
    }

    public void AddGuildStateChangeListener(IGuildStateChangedListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Add state change listener");
        _guildStateChangedListeners.Subscribe(listener);
    }

    public void RemoveGuildStateChangeListener(IGuildStateChangedListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Remove state change listener");
        _guildStateChangedListeners.Unsubscribe(listener);
    }

    private void BroadcastGuildStateChanged(bool gotKickedOut)
    {
        // The copy allows listeners to be added and removed meanwhile.
        foreach (IGuildStateChangedListener listener in _guildStateChangedListeners.IterateOverSubscribers()) listener.HandleOnGuildStateChanged(gotKickedOut);
    }
}
