/*
 * Keeps two lists of join requests: the player's own, saved with his progress, and those to his
 * guild, held in State. Methods called by the player check the rules, change the list in most
 * cases before calling the server, and restore or drop the entry if the server reports an error.
 * The event handlers apply what others did to the list concerned and raise
 * OnGuildJoinRequestsUpdated when it has changed. A rejected request stays in its list with the
 * time of the rejection, because the cooldown is worked out from it.
 */
using KalnCore;

namespace KalnMeta;

// Players ask guilds to take them, and officers answer
public sealed partial class GuildProgression
{
    /// <summary>
    /// Times are in milliseconds. With a cooldown of 86,400,000, a rejection one hour ago is recent
    /// and one exactly 24 hours ago is not. A request that was not rejected gives false.
    /// </summary>
    private bool IsRecent(long? rejectedOn) => rejectedOn is { } time && Now - time < _globalValues.guildJoinRequestCooldownAfterRejection;

    // The player's own requests

    private List<PlayerState.GuildJoinRequestDto> OwnRequests => _guildProgressionData.JoinRequests;
    private PlayerState.GuildJoinRequestDto? GetOwnRequest(string? guildId) => OwnRequests.Find(request => request.guildId == guildId);

    public GuildJoinRequestResult CanSendRequestToJoinGuild(string guildId)
    {
        if (!_featureUnlocker.HasUnlockedGuilds()) return GuildJoinRequestResult.GuildsNotYetUnlocked;
        if (IsInGuild()) return GuildJoinRequestResult.AlreadyInGuild;
        // A player who has reached the limit of requests can still take each of them back, so this comes first.
        if (GetOwnRequest(guildId) is { } request)
        {
            if (request.rejectedOn == null) return GuildJoinRequestResult.PendingRequest;
            if (IsRecent(request.rejectedOn)) return GuildJoinRequestResult.CooldownAfterRejection;
        }
        // Rejections that are long ago stay in the list and must not count, or the player could never ask again.
        int held = OwnRequests.Count(it => it.rejectedOn == null || IsRecent(it.rejectedOn));
        // With a limit of 3, two pending requests and one recent rejection reach it, while two
        // pending requests and an old rejection leave room for one more.
        return held >= _globalValues.maxPendingGuildJoinRequests ? GuildJoinRequestResult.MaxPendingRequestsReached : GuildJoinRequestResult.CanRequestJoin;
    }

    public void RequestToJoinGuild(string guildId, Action<Error>? errorCallback)
    {
        // The same check that callers can make beforehand is repeated here, and the name of its
        // result becomes the error's code.
        GuildJoinRequestResult result = CanSendRequestToJoinGuild(guildId);
        if (result != GuildJoinRequestResult.CanRequestJoin)
        {
            errorCallback?.Invoke(NewError($"{result}", "You can't request to join this guild."));
            return;
        }
        // An old rejection by the same guild is turned into the new request, so the list gets no
        // second entry for that guild.
        PlayerState.GuildJoinRequestDto? request = GetOwnRequest(guildId);
        if (request == null) OwnRequests.Add(request = new() { guildId = guildId });
        (request.rejectedOn, request.createdOn) = (null, Now);
        Save();
        _gameEventService.RequestToJoinGuild(guildId, error =>
        {
            if (error == null) return;
            // This also drops an entry that was an old rejection before. Its cooldown was over, or
            // the request would not have been sent, so nothing is lost.
            OwnRequests.RemoveAll(it => it.guildId == guildId);
            Save();
            // The callback comes last, because it looks at the requests that are left.
            errorCallback?.Invoke(error);
        });
    }

    public void CancelJoinGuildRequest(string guildId, Action<Error>? errorCallback)
    {
        if (!_featureUnlocker.HasUnlockedGuilds())
        {
            errorCallback?.Invoke(GuildsNotUnlocked());
            return;
        }
        // Zero removed entries mean that there was nothing to cancel, and then neither Save nor
        // the server is called.
        if (OwnRequests.RemoveAll(request => request.guildId == guildId) == 0)
        {
            errorCallback?.Invoke(NewError("JOIN_REQUEST_DOESNT_EXIST", "The join request you are trying to cancel doesn't exist."));
            return;
        }
        Save();
        _gameEventService.CancelJoinGuildRequest(guildId, null);
    }

    /// <summary>After joining a guild the player's other requests are removed. Only recent rejections stay, since he has to wait after those.</summary>
    private void ForgetRequests(string joinedGuildId) => OwnRequests.RemoveAll(own => own.guildId == joinedGuildId || !IsRecent(own.rejectedOn));

    /// <summary>
    /// Zero without a rejection, and never negative once the cooldown has passed. With a cooldown
    /// of 86,400,000 and a rejection 3,600,000 ago, 82,800,000 milliseconds or 23 hours remain. The
    /// second argument of FromMilliseconds is microseconds.
    /// </summary>
    public TimeSpan GetTimeToWaitToRequestGuildJoinAgain(string guildId) => GetOwnRequest(guildId)?.rejectedOn is { } rejectedOn
        ? TimeSpan.FromMilliseconds(Math.Max(_globalValues.guildJoinRequestCooldownAfterRejection + rejectedOn - Now, 0), 0) : TimeSpan.Zero;

    // Requests to the player's guild

    private GuildJoinRequestDto? GetRequestOf(string? userId) => State?.JoinRequests.Find(request => request.userId == userId);

    /// <summary>
    /// True means that the request was sent to the server, not that the server has agreed. A later
    /// refusal arrives through errorCallback.
    /// </summary>
    public bool AcceptJoinGuildRequest(string userId, Action<Error>? errorCallback)
    {
        // The first reason that applies is reported. When refusal is null, both the state and the
        // request exist, which the two lines with the null-forgiving operator below rely on.
        Error? refusal = State is not { } guild ? NewError("NO_GUILD_STATE", "Tried to accept a guild request but the guild state doesn't exist")
            : guild.IsFull() ? NewError("GUILD_IS_FULL", "Tried to accept a guild request but guild is already full!")
            : GetRequestOf(userId) == null ? NewError("NO_JOIN_GUILD_REQUEST", "Tried to accept a guild request but the guild request doesn't exist") : null;
        if (refusal != null)
        {
            errorCallback?.Invoke(refusal);
            return false;
        }
        // The callback puts the request back into this object, even if State is another one or
        // null by then.
        GuildState state = State!;
        GuildJoinRequestDto request = GetRequestOf(userId)!;
        state.JoinRequests.Remove(request);
        _gameEventService.AcceptJoinGuildRequest(userId, error =>
        {
            if (error == null) return;
            // A newer state of the guild may have brought the request back already.
            if (!state.JoinRequests.Exists(it => it.userId == userId)) state.JoinRequests.Add(request);
            errorCallback?.Invoke(error);
        });
        return true;
    }

    public void RejectJoinGuildRequest(string userId, Action<Error>? errorCallback)
    {
        if (State == null)
        {
            errorCallback?.Invoke(NewError("NO_GUILD_STATE", "Tried to reject a guild request but the guild state doesn't exist"));
            return;
        }
        if (GetRequestOf(userId) is not { } request)
        {
            errorCallback?.Invoke(NewError("NO_JOIN_GUILD_REQUEST", "Tried to reject a guild request but the guild request doesn't exist"));
            return;
        }
        // The request is marked and not removed, so that GetPendingGuildJoinRequestsAmount leaves
        // it out during the cooldown and a repeated application in that time is ignored.
        request.rejectedOn = Now;
        _gameEventService.RejectJoinGuildRequest(userId, error =>
        {
            if (error == null) return;
            // Without a time of rejection the request is pending again.
            request.rejectedOn = null;
            errorCallback?.Invoke(error);
        });
    }

    public void GetJoinGuildRequests(string guildId, Action<List<JoinGuildRequestUser>?, string, Error?>? callback)
    {
        if (State == null)
        {
            callback?.Invoke(null, guildId, NewError("NO_GUILD_STATE", "Tried to get join guild requests but had not guild state"));
            return;
        }
        _gameEventService.GetJoinGuildRequests(guildId, (response, error) =>
        {
            // A missing response without an error is reported as an error too, so the callback
            // gets a null list just in case of failure.
            if (error != null || response == null)
            {
                callback?.Invoke(null, guildId, error ?? BadResponse());
                return;
            }
            // State is read again, because the player may have changed guilds while the answer was
            // under way. Requests to another guild go to the callback without touching the
            // player's own state.
            if (response.joinRequests != null && State?.Id == guildId)
            {
                State.JoinRequests.Clear();
                // No time of rejection is copied, so each of these requests starts as pending.
                State.JoinRequests.AddRange(response.joinRequests.Select(request => new GuildJoinRequestDto { userId = request.userId, appliedOn = request.createdOn }));
            }
            // A response without a list gives an empty one, which callers can tell from the null
            // of a failure.
            callback?.Invoke(response.joinRequests?.ConvertAll(request =>
            {
                SocialUser user = new();
                user.Set(request.userId ?? "", request.displayName, AvatarData.CreateOrDefault(request.avatar, request.avatarFrameId), false, request.level);
                return new JoinGuildRequestUser(user, request.createdOn.ToDateTimeUtcFromUnixMs());
            }) ?? [], guildId, null);
        });
    }

    /// <summary>
    /// Members who may not handle requests get 0. A member found by GetMyGuildMember implies a
    /// state, hence the null-forgiving operator.
    /// </summary>
    public int GetPendingGuildJoinRequestsAmount() => GetMyGuildMember()?.AllowedToHandleGuildJoinRequests() == true
        ? State!.JoinRequests.Count(request => !IsRecent(request.rejectedOn)) : 0;

    // Events about requests to join

    private bool IsAboutMyGuild(GuildJoinRequestEventDto request) => State != null && request.guildId == State.Id;

    public void OnGuildJoinRequestCanceledUserEvent(GuildJoinRequestEventDto request) => RemoveRequest(request);

    /// <summary>
    /// Shared by cancelled and accepted requests. Listeners are told only if an entry was really
    /// removed, so a repeated event stays silent.
    /// </summary>
    private void RemoveRequest(GuildJoinRequestEventDto request)
    {
        if (IsAboutMyGuild(request) && GetRequestOf(request.userId) is { } known && State!.JoinRequests.Remove(known)) OnGuildJoinRequestsUpdated?.Invoke();
    }

    public void OnGuildJoinRequestNewApplicationUserEvent(GuildJoinRequestEventDto request)
    {
        if (!IsAboutMyGuild(request)) return;
        if (GetRequestOf(request.userId) is { } known)
        {
            // A pending request is not added twice, and a new application during the cooldown is
            // ignored. After the cooldown the old entry makes way for the new one.
            if (known.rejectedOn == null || IsRecent(known.rejectedOn)) return;
            State!.JoinRequests.Remove(known);
        }
        State!.JoinRequests.Add(new() { userId = request.userId, appliedOn = request.createdOn ?? 0 });
        OnGuildJoinRequestsUpdated?.Invoke();
    }

    public void OnGuildJoinRequestRejectedUserEvent(GuildJoinRequestEventDto request)
    {
        // A rejection of the player concerns his own list, which is saved. A rejection of somebody
        // else concerns the guild's list in State.
        if (IsMe(request.userId))
        {
            if (GetOwnRequest(request.guildId) is not { } own) return;
            own.rejectedOn = request.rejectedOn;
            Save();
        }
        else
        {
            if (!IsAboutMyGuild(request) || GetRequestOf(request.userId) is not { } known) return;
            // Without a time in the event the cooldown starts now.
            known.rejectedOn = request.rejectedOn ?? Now;
        }
        OnGuildJoinRequestsUpdated?.Invoke();
    }

    public void OnGuildJoinRequestAcceptedUserEvent(GuildJoinRequestEventDto request)
    {
        // Somebody else's acceptance just takes his request off the guild's list.
        if (!IsMe(request.userId))
        {
            RemoveRequest(request);
            return;
        }
        // Null and empty ids are both refused here, before any request is forgotten.
        if (request.guildId is not { Length: > 0 } guildId) return;
        ForgetRequests(guildId);
        FetchGuildState(guildId, handleResponseAsJoinGuild: true);
        // ForgetRequests changes the list in memory alone, so it has to be saved here.
        Save();
    }
}
