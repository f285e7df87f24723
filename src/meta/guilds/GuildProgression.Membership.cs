/*
 * Creates, edits, joins, leaves, views and lists guilds by sending requests to the server and
 * applying the answers to the local copy. Creating and joining both end in
 * HandleJoinedOrCreatedGuild, which resets the channels, fills the state and tells the listeners.
 * Flags in the progression data mark a create, join or leave as running until its callback
 * arrives. Creating, editing, leaving and role changes return local refusals directly, and the
 * callback carries the server's outcome.
 */
using KalnCore;

namespace KalnMeta;

/// <param name="FinalState">The guild's details as they are sent.</param>
public readonly record struct ValidateGuildDetailsResult(CanCreateOrEditGuild Result, GuildStateUpdate FinalState);

// Who is in a guild, and which guilds there are
public sealed partial class GuildProgression
{
    private static string? WithoutLineBreaks(string? text) => text?.Replace("\n", "").Replace("\r", "");

    /// <summary>
    /// Line breaks go first so that they do not count towards the limit: 149 letters with two line
    /// breaks in between stay whole.
    /// </summary>
    public static string? FilterDescription(string? description) =>
        WithoutLineBreaks(description) is { Length: > MAX_DESCRIPTION_LENGTH } text ? text[..MAX_DESCRIPTION_LENGTH] : WithoutLineBreaks(description);

    /// <summary>
    /// Lengths are measured after cleaning, and both limits are themselves allowed: with a minimum
    /// of 3, two letters between spaces count as 2 and are too short. A missing name becomes empty
    /// text. Send FinalState from the result, since it holds the cleaned details.
    /// </summary>
    public ValidateGuildDetailsResult ValidateGuildDetails(GuildStateUpdate guild)
    {
        guild.Description = FilterDescription(guild.Description);
        guild.Name = WithoutLineBreaks(guild.Name?.Trim()) ?? "";
        return new(
            guild.Name.Length < GetMinGuildNameCharacters() ? CanCreateOrEditGuild.GuildNameTooShort
            : guild.Name.Length > GetMaxGuildNameCharacters() ? CanCreateOrEditGuild.GuildNameTooLong : CanCreateOrEditGuild.Yes, guild);
    }

    public CanCreateOrEditGuild CreateGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback)
    {
        (CanCreateOrEditGuild result, GuildStateUpdate guild) = ValidateGuildDetails(guildUpdate);
        if (result != CanCreateOrEditGuild.Yes) return result;
        int cost = GetCreateGuildCost();
        if (!_resourceProgression.HasResourceAmount(ResourceType.gold, cost)) return CanCreateOrEditGuild.NotEnoughResources;

        // The gold is taken before the request so that it cannot be spent twice while the answer
        // is pending. The callback gives back the captured cost, even if the configured cost has
        // changed since.
        _resourceProgression.ReduceResourceLocally(ResourceType.gold, cost);
        _logger.AddBreadcrumb(LogTopic.Guild, "Create guild");
        (_guildProgressionData.IsCreatingGuild, _guildProgressionData.WasKicked) = (true, false);
        _gameEventService.CreateGuild(
            guild.Name!, guild.Description, guild.EmblemId ?? DEFAULT_EMBLEM_ID, guild.CountryCode, guild.MinLevelCriteria, guild.GuildJoinType,
            _questEvents.ClaimQuestChanges(), (response, error) =>
            {
                _guildProgressionData.IsCreatingGuild = false;
                // Runs the handler only if the server reported no error. An answer without a guild
                // turns into an error here, so it also leads to the refund.
                error ??= HandleJoinedOrCreatedGuild(response);
                if (error != null) _resourceProgression.GiveBackLocally(ResourceType.gold, cost);
                Save();
                callback?.Invoke(error);
            });
        Save();
        return CanCreateOrEditGuild.Yes;
    }

    public CanCreateOrEditGuild EditGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback)
    {
        if (GetCurrentGuildId() is not { Length: > 0 } guildId) return CanCreateOrEditGuild.NotInGuild;
        (CanCreateOrEditGuild result, GuildStateUpdate guild) = ValidateGuildDetails(guildUpdate);
        if (result != CanCreateOrEditGuild.Yes) return result;
        // Captured to recognise the same guild later. UpdateGuildState refills the present state
        // instead of replacing it, so a refresh in between does not make the answer look outdated.
        GuildState? state = State;
        bool hasNewName = state != null && state.Name != guild.Name;
        if (hasNewName && GetNamesChangesLeft() == 0) return CanCreateOrEditGuild.NameCannotBeChanged;

        _logger.AddBreadcrumb(LogTopic.Guild, "Edit guild {0}", guildId);
        _gameEventService.EditGuild(
            guildId, guild.Name!, guild.Description, guild.EmblemId ?? DEFAULT_EMBLEM_ID, guild.CountryCode, guild.MinLevelCriteria, guild.GuildJoinType, error =>
            {
                // The player may have left the guild before the answer came.
                if (error == null && state != null && state == State)
                {
                    state.UpdateInfo(guildId, guild.Name, guild.Description, guild.EmblemId, guild.CountryCode, guild.MinLevelCriteria, guild.GuildJoinType);
                    // The answer carries no guild, so the used name change is counted here to keep
                    // GetNamesChangesLeft up to date.
                    if (hasNewName) state.NameChangesAmount++;
                    Save();
                    BroadcastGuildStateChanged(gotKickedOut: false);
                }
                callback?.Invoke(error);
            });
        return CanCreateOrEditGuild.Yes;
    }

    public void JoinGuild(string guildId, Action<Error?>? callback)
    {
        if (!_featureUnlocker.HasUnlockedGuilds())
        {
            callback?.Invoke(GuildsNotUnlocked());
            return;
        }
        _logger.AddBreadcrumb(LogTopic.Guild, "Join guild {0}", guildId);
        (_guildProgressionData.IsJoiningGuild, _guildProgressionData.WasKicked) = (true, false);
        // A free join is used up while the request runs. With 2 left, the counter drops to 1 and a
        // refusal restores Max(2, 1) = 2; a counter raised to 3 meanwhile stays 3.
        int freeJoins = _guildProgressionData.FreeGuildJoinCounter;
        _guildProgressionData.FreeGuildJoinCounter = Math.Max(0, freeJoins - 1);
        _gameEventService.ApplyJoinGuild(guildId, _featureUnlocker.IsCheatModeEnabled(), _questEvents.ClaimQuestChanges(), (response, error) =>
        {
            _guildProgressionData.IsJoiningGuild = false;
            error ??= HandleJoinedOrCreatedGuild(response);
            if (error != null)
            {
                // After a refusal the player can still join as many guilds without waiting as before.
                _guildProgressionData.FreeGuildJoinCounter = Math.Max(freeJoins, _guildProgressionData.FreeGuildJoinCounter);
                Save();
            }
            callback?.Invoke(error);
        });
    }

    private static Error GuildsNotUnlocked() => NewError("GUILDS_NOT_UNLOCKED", "You have not unlocked guilds.");

    /// <returns>The error when the answer contains no guild.</returns>
    private Error? HandleJoinedOrCreatedGuild(GetGuildStateResponseDto? response)
    {
        // Checked before anything is changed, so on this error the callers have only their own
        // preparations to undo.
        if (response?.guild?.guildId is not { Length: > 0 } guildId) return BadResponse();
        // The reset has to come before UpdateGuildState, which registers the new guild's channels.
        _channelEventControllers.Reset();
        ForgetRequests(guildId);
        // joinedOrCreated lets the state in although the stored id may not be this guild's yet. A
        // missing chat event id becomes 0, so the chat channel is added too, whereas a plain
        // refresh passes null and leaves it out.
        UpdateGuildState(
            response.guild, ignoreRank: true, response.extension, joinedOrCreated: true, response.GetLastGuildEventId(),
            response.guildEventsState?.lastGuildChatEventId ?? 0, applyGuildQuests: true);
        _questEventHandler.JoinedGuild();
        _tracking.OnJoinGuild(guildId);
        _lastSessionsLastDonationTimestamp = _guildProgressionData.LastSessionsLastDonationTimestamp;
        InvokeOnGuildJoinedOrLeaved(JoinOrLeave.Join);
        return null;
    }

    /// <summary>
    /// Null means that no wait applies. With a cooldown of 3,600,000 ms and a join 600,000 ms ago,
    /// 3,000,000 ms or 50 minutes remain; a free join or cheat mode removes the wait.
    /// </summary>
    public TimeSpan? GetJoinCooldown()
    {
        if (_guildProgressionData.LastJoinedAt is not { } joinedAt || _guildProgressionData.FreeGuildJoinCounter > 0) return null;
        long remaining = _globalValues.guildJoinCooldown - (Now - joinedAt);
        return remaining <= 0 || _featureUnlocker.IsCheatModeEnabled() ? null : TimeSpan.FromMilliseconds(remaining, 0);
    }

    public LeaveGuildResult LeaveGuild(Action<Error?>? callback)
    {
        if (State is not { } guild || guild.Me() is not { } me || GetCurrentGuildId() is not { Length: > 0 } guildId) return LeaveGuildResult.Error;
        _logger.AddBreadcrumb(LogTopic.Guild, "Leave guild");
        bool isLeader = me.role == GuildMemberRole.Leader;
        // A leader may go only as the last member, and then the guild is disbanded below instead
        // of left.
        if (isLeader && guild.Members.Count != 1) return LeaveGuildResult.ErrorLeaderNotLastMember;

        _guildProgressionData.IsLeavingGuild = true;
        void HandleLeft(Error? error)
        {
            // The answer can arrive when the player is already in another guild; comparing the ids
            // keeps that guild from being reset.
            if (error == null && GetCurrentGuildId() == guildId) ResetGuildStateAndId(gotKickedOut: false);
            _guildProgressionData.IsLeavingGuild = false;
            callback?.Invoke(error);
        }
        if (isLeader) _playerEventService.DisbandGuild(guildId, HandleLeft);
        else _playerEventService.LeaveGuild(guildId, HandleLeft);
        return LeaveGuildResult.Ok;
    }

    public void KickMemberFromGuild(string guildId, string memberId, Action<Error?>? callback)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Kick from guild: {0}, member: {1}", guildId, memberId);
        _playerEventService.KickGuildMember(guildId, memberId, (_, error) =>
        {
            if (error == null) RefreshGuildState(null);
            callback?.Invoke(error);
        });
    }

    public bool SetGuildMemberRole(string memberUserId, GuildMemberRole role, Action<Error?>? callback)
    {
        if (GetMyGuildMember() is not { } me || GetMember(memberUserId) is not { } other || GetCurrentGuildId() is not { } guildId) return false;
        // Giving a role equal to or below the present one is checked as a demotion, a higher one
        // as a promotion. False means that no request is sent and the callback stays silent.
        if (!(other.role >= role ? me.AllowedToDemoteAnotherGuildMember(other) : me.AllowedToPromoteAnotherGuildMember(other))) return false;
        _logger.AddBreadcrumb(LogTopic.Guild, "Set guild role: {0}, member: {1}", role, memberUserId);
        _playerEventService.SetGuildMemberRole(guildId, memberUserId, role.GetDtoString(), error =>
        {
            if (error == null) State?.SetGuildMemberRole(memberUserId, role);
            callback?.Invoke(error);
        });
        return true;
    }

    public void ViewGuild(string guildId, string? guildTag, Action<(GuildState? State, string? GuildId, Error? Error)>? callback)
    {
        if (guildId == GetCurrentGuildId())
        {
            // Requested before the call goes out, so that quest changes made while waiting can be
            // passed along with the answer.
            IEnumerable<QuestChangeDto> toldMeanwhile = _guildQuestProgression.GetChangesFromNowOn();
            _gameEventService.GetGuildState(guildId, includeRank: true, (response, error) =>
            {
                if (error != null || response == null)
                {
                    callback?.Invoke((null, guildId, error));
                    return;
                }
                GuildState? state = UpdateGuildState(
                    response.guild, ignoreRank: false, response.extension, joinedOrCreated: false, response.GetLastGuildEventId(), null, applyGuildQuests: true, toldMeanwhile);
                // A member list without the player means a kick. When the answer no longer
                // concerns the present guild, state is null and nothing is reset.
                if (state?.HasMe() == false) ResetGuildStateAndId(gotKickedOut: true);
                callback?.Invoke((state, guildId, null));
            });
            return;
        }
        // Another guild gets a state of its own, which is cached for display and does not touch
        // the player's guild.
        _playerEventService.ViewGuild(guildId, guildTag, (response, error) => callback?.Invoke(
            error != null ? (null, guildId, error)
            : response?.guild == null ? (null, guildId, BadResponse())
            : (GenerateGuildState(response.guild, ignoreRank: false, response.extension), response.guild.guildId, null)));
    }

    public void ListGuilds(
        int? maxRequiredHeroLevel, bool showFull, bool random, string? countryCode, Action<List<DisplayableGuild>>? callback, string? nameOrTag = null) =>
        _playerEventService.ListGuilds(
            maxRequiredHeroLevel ?? 0, showFull, random, countryCode, _featureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ExperimentalListGuilds),
            (response, error) =>
            {
                if (error != null) return;
                List<DisplayableGuild> guilds = response?.guilds?.ConvertAll(guild => new DisplayableGuild(guild, guild.guildId == GetCurrentGuildId())) ?? [];
                guilds.ForEach(CacheGuild);
                callback?.Invoke(guilds);
            }, nameOrTag);
}
