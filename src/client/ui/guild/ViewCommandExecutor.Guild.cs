/*
 * Carries out the player's guild actions by passing them to the guild progression and showing the
 * outcome in the menus. Creating, editing and leaving give a result at once, which decides what
 * the popups do, and an error callback that reports the server's answer later. Editing and kicking
 * wait behind a loading popup through AwaitGuild; creating, joining and leaving let the player go
 * on, and a late error is shown by ShowGuildError. Details of a guild come from the player's own
 * state, then the cache, then the server.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Actions of and with guilds. Reasons against an action are told at once, while the server's answer comes later.
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Limits the wait behind a loading popup, both in AwaitGuild and when guild details are
    /// loaded.
    /// </summary>
    private const float GuildAnswerSeconds = 20;
    private const string AnswerErrorTerm = "UI/GuildRequest_Answer_ServerError_Text";

    /// <summary>
    /// Read anew at each use, so it follows a change of menus.Player.
    /// </summary>
    private IGuildProgression Guild => menus.Player.guildProgression;

    public void ShowGuildCreatePopup() => menus.guildCreate.Get()!.Show();

    public void CreateGuild(GuildStateUpdate guildUpdate)
    {
        // The result says whether the request was accepted here; the callback runs for the
        // server's answer, with null for success. The menus are refreshed in both places, first
        // for the immediate state and then for the confirmed one.
        var result = Guild.CreateGuild(guildUpdate, error =>
        {
            menus.Refresh();
            if (error != null) ShowGuildError("Guild creation error", error, KalnLocalization.Guilds.CreatePopup.CreatingServerErrorTerm);
        });
        switch (result)
        {
            case CanCreateOrEditGuild.Yes:
                // The popup closes before the server has answered, so a later error can't be shown
                // in it and goes to a message of its own.
                menus.guildCreate.Try(it => it.Close());
                menus.Refresh();
                break;
            case CanCreateOrEditGuild.GuildNameTooShort or CanCreateOrEditGuild.GuildNameTooLong:
                menus.guildCreate.Try(it => it.SetNameErrorMessage(TellNameLength));
                break;
            case CanCreateOrEditGuild.NotEnoughResources:
                // The creation popup is not closed here. It hides when the resource popup calls
                // this callback.
                Self.ShowNotEnoughResourcesPopup(ResourceType.gold, () => menus.guildCreate.Try(it => it.AnimateHide()));
                break;
        }
    }

    public void EditGuild(GuildStateUpdate guildUpdate)
    {
        // Made before the request because its End serves as the callback. The popup is opened by
        // Begin, and that waits for the result, so a refused name shows no loading popup.
        var answer = AwaitGuild(
            "Guild edit error", KalnLocalization.Guilds.GuildDetailsPopup.EditingLoadingTerm, KalnLocalization.Guilds.GuildDetailsPopup.EditingServerErrorTerm,
            () => menus.guildDetails.Try(it => it.HideEditGuildPanel()));
        var result = Guild.EditGuild(guildUpdate, answer.End);
        // If the answer has already come during EditGuild, Begin does nothing. Otherwise a loading
        // popup would open that no answer closes.
        if (result == CanCreateOrEditGuild.Yes) answer.Begin();
        else if (result is CanCreateOrEditGuild.GuildNameTooShort or CanCreateOrEditGuild.GuildNameTooLong) menus.guildDetails.Try(it => it.SetNameErrorMessage(TellNameLength));
        else if (result == CanCreateOrEditGuild.NameCannotBeChanged) menus.guildDetails.Try(it => it.KeepName());
    }

    public void JoinGuild(string guildId)
    {
        // The popups are closed without waiting for the server. An error is therefore told later,
        // and the refresh in the callback brings the menus in line with the final state.
        Guild.JoinGuild(guildId, error =>
        {
            if (error != null) ShowGuildError("Guild joining error", error, KalnLocalization.Guilds.GuildDetailsPopup.JoiningServerErrorTerm);
            menus.Refresh();
        });
        menus.Refresh();
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
    }

    // Requests to join a guild

    public void RequestToJoinGuild(string guildId)
    {
        // The views are refreshed right after the call. On success HandleRequestError does nothing
        // more; on failure it tells the error and refreshes again, so that they show the state
        // after the refusal.
        Guild.RequestToJoinGuild(guildId, error => HandleRequestError("Request join guild error", error, KalnLocalization.Guilds.GuildDetailsPopup.JoiningServerErrorTerm));
        RefreshGuildDetails();
    }

    public void CancelJoinGuildRequest(string guildId)
    {
        Guild.CancelJoinGuildRequest(guildId, error => HandleRequestError("Cancel join guild request error", error, AnswerErrorTerm));
        RefreshGuildDetails();
    }

    public bool AcceptJoinGuildRequestCommand(string userId)
    {
        // A full guild is refused here without asking the server, and the caller gets false. If
        // the guild's state is unknown, it doesn't count as full and the request is passed on.
        if (Guild.GetCurrentGuildState()?.IsFull() != true) return Guild.AcceptJoinGuildRequest(userId, error => HandleRequestError("Accept join guild request error", error, AnswerErrorTerm));
        ShowSimpleMessagePopup("UI/GuildsScreen_DetailsPopup_JoinButton_IsFull_Message", null);
        return false;
    }

    public void RejectJoinGuildRequest(string userId) => Guild.RejectJoinGuildRequest(userId, error => HandleRequestError("Reject join guild request error", error, AnswerErrorTerm));

    /// <summary>
    /// Errors are not shown here; the callback receives them and has to deal with them.
    /// </summary>
    public void GetJoinGuildRequests(string guildId, Action<List<JoinGuildRequestUser>?, string, Error?> callback) => Guild.GetJoinGuildRequests(guildId, callback);

    private void HandleRequestError(string what, Error? error, string term)
    {
        if (error == null) return;
        ShowGuildError(what, error, term);
        RefreshGuildDetails();
    }

    /// <summary>The search, from which the popup was opened, shows requests as well.</summary>
    private void RefreshGuildDetails()
    {
        menus.guildDetails.Try(it => it.Refresh());
        menus.Refresh();
    }

    // Leaving a guild

    public void LeaveGuild()
    {
        var result = Guild.LeaveGuild(error =>
        {
            menus.Refresh();
            if (error != null) ShowGuildError("Guild leaving error", error, KalnLocalization.Guilds.GuildDetailsPopup.LeavingServerErrorTerm);
        });
        // Only an accepted request closes the details. A leader who is not the last member gets a
        // message of their own, while other refusals share the general one.
        if (result == LeaveGuildResult.Ok)
        {
            menus.guildDetails.Try(it => it.Close());
            menus.Refresh();
        }
        else
        {
            ShowSimpleMessagePopup(
                result == LeaveGuildResult.ErrorLeaderNotLastMember ? KalnLocalization.Guilds.GuildDetailsPopup.LeavingLeaderNotLastErrorTerm
                    : KalnLocalization.Guilds.GuildDetailsPopup.LeavingServerErrorTerm, null);
        }
    }

    public void KickGuildMember(string guildId, string memberId, Action? onKickout)
    {
        var answer = AwaitGuild(
            "Guild member kicking error", KalnLocalization.Guilds.GuildDetailsPopup.KickingLoadingTerm, KalnLocalization.Guilds.GuildDetailsPopup.KickingServerErrorTerm, () =>
            {
                menus.guildDetails.Try(it => it.RemoveGuildMemberFromList(memberId));
                onKickout?.Invoke();
            });
        // Begins before the request, unlike EditGuild, as no immediate result is looked at. The
        // member leaves the list and onKickout runs only after a success in time, not after an
        // error or the timeout.
        answer.Begin();
        Guild.KickMemberFromGuild(guildId, memberId, answer.End);
    }

    // Looking at guilds

    public void ListGuilds(Action<List<DisplayableGuild>> callback, string? countryCode, string? nameOrTag, int? maxRequiredHeroLevel)
    {
        // A country or a name alone makes this a search. Only null counts as missing, so an empty
        // text is a search too. Without either, the player's default country is used.
        if (countryCode != null || nameOrTag != null) Guild.ListGuilds(maxRequiredHeroLevel, showFull: false, random: false, countryCode, callback, nameOrTag);
        else Guild.ListGuilds(maxRequiredHeroLevel, showFull: true, random: false, Guild.GetDefaultCountryCode(), callback);
    }

    public void ViewGuild(string guildId, Action<GuildState?, string?, Error?> callback) =>
        Guild.ViewGuild(guildId, guildTag: null, answer => callback(answer.State, answer.GuildId, answer.Error));

    public void ShowGuildDetailsPopup(string guildId)
    {
        // Whoever has come to the profile through a guild finds the guild below it. Otherwise the profile waits below the guild.
        menus.guildDetails.Try(guild =>
        {
            if (!guild.IsHidden()) menus.playerProfile.Try(it => it.ImmediatelyHide());
        });
        // The own guild needs both the matching id and a loaded state. If the state is missing,
        // the cache is tried and then the server.
        if (guildId == Guild.GetCurrentGuildId() && Guild.GetCurrentGuildState() is { } own) menus.guildDetails.Get()!.Show(new(own));
        else if (Guild.GetCachedGuild(guildId) is { } known) menus.guildDetails.Get()!.Show(known);
        else
        {
            // Shared by the timeout and the answer, which both call End. The first one clears it,
            // and the other then returns without touching the screen.
            var isWaiting = true;
            ShowLoadingPopupWithTimeout(KalnLocalization.Guilds.LoadingGuildTitle, GuildAnswerSeconds, () => End(null));
            // Only the state is used: an answer without one counts as a failure, just like the
            // timeout, which passes null.
            ViewGuild(guildId, (guild, _, _) => End(guild));

            void End(GuildState? guild)
            {
                // After the timeout the player is doing something else.
                if (!isWaiting) return;
                isWaiting = false;
                if (guild == null)
                {
                    ShowLoadingErrorPopup("UI/Guilds_LoadingGuildInfo_Popup_Error", null);
                    return;
                }
                HideLoadingPopup();
                menus.guildDetails.Get()!.Show(new(guild));
            }
        }
    }

    /// <summary>
    /// Names both limits, so that one text serves for too short and too long names. They are read
    /// when the label is filled.
    /// </summary>
    private void TellNameLength(Localize label) =>
        KalnLocalization.Guilds.CreatePopup.NameTooShortOrLongInfo(label, Guild.GetMinGuildNameCharacters(), Guild.GetMaxGuildNameCharacters());

    /// <summary>Shows a loading popup until the server has answered a request or the time is over. Whichever comes first ends it.</summary>
    private (Action Begin, Action<Error?> End) AwaitGuild(string what, string loadingTerm, string errorTerm, Action onSuccess)
    {
        // Belongs to one pair of Begin and End. Once it is true both do nothing, so each request
        // needs its own call of AwaitGuild.
        var isOver = false;
        return (() =>
        {
            // The timeout makes an error of its own and takes the same way as a server error. An
            // answer after 25 seconds is then ignored, even a success, and onSuccess doesn't run.
            if (!isOver) ShowLoadingPopupWithTimeout(loadingTerm, GuildAnswerSeconds, () => End(new() { errorCode = "TIMEOUT" }));
        }, End);

        void End(Error? error)
        {
            if (isOver) return;
            isOver = true;
            if (error != null)
            {
                LogGuildError(what, error);
                ShowLoadingErrorPopup(errorTerm, null);
                return;
            }
            HideLoadingPopup();
            onSuccess();
        }
    }

    /// <summary>Shows an error. The player has gone on to something else meanwhile.</summary>
    private void ShowGuildError(string what, Error error, string term)
    {
        LogGuildError(what, error);
        // The log is written at once, but the message waits until the menus are ready for it.
        menus.TellWhenReady(() => ShowSimpleMessagePopup(term, null));
    }

    private static void LogGuildError(string what, Error error) => KalnViewLogger.Log($"{what}: {error.GetErrorMessage()}", LogTopic.Guild, LogLevel.Error);
}
