/*
 * Lets a player change the role of a guild member, kick one out, or leave the guild, and tells a
 * player who has been kicked out. The confirmation popups check first whether the action is
 * allowed, and their buttons lead to the method that sends the request. Members are passed as ids
 * and looked up in the current guild state, because that state can change while a popup is open. A
 * role change is therefore checked when the confirmation opens, again when it is confirmed, and
 * once more when the request is sent.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

// Actions with members, with a confirmation for those that can't be undone
public sealed partial class ViewCommandExecutor
{
    public void ShowGuildMemberEditPopup(string memberUserId)
    {
        // Nothing opens when the id no longer belongs to a member, so callers needn't check it
        // first.
        if (FindMember(memberUserId) is { } member) menus.guildMemberEdit.Get()!.Show(member);
    }

    public void PromoteGuildMember(string memberId, Action? onPromote) => SetGuildMemberRole(
        memberId, member => member.GetPossiblePromotion(), KalnLocalization.Guilds.GuildDetailsPopup.PromotingLoadingTerm, KalnLocalization.Guilds.GuildDetailsPopup.PromotingServerErrorTerm, onPromote);

    public void DemoteGuildMember(string memberId, Action? onDemote) => SetGuildMemberRole(
        memberId, member => member.GetPossibleDemotion(), KalnLocalization.Guilds.GuildDetailsPopup.DemotingLoadingTerm, KalnLocalization.Guilds.GuildDetailsPopup.DemotingServerErrorTerm, onDemote);

    /// <summary>
    /// Shared by promotion and demotion, which differ in how getNewRole picks the role and in their
    /// terms. The role is worked out here from the member's present state, not handed in by the
    /// caller. onDone runs only from the callback given to AwaitGuild, after the edit popup and the
    /// guild details have been updated.
    /// </summary>
    private void SetGuildMemberRole(string memberId, Func<GuildMember, GuildMemberRole?> getNewRole, string loadingTerm, string errorTerm, Action? onDone)
    {
        var member = FindMember(memberId);
        // Created before the request because answer.End has to be passed along with it. Begin is
        // called only once the request has been taken on, so a refused change doesn't start
        // waiting for an answer.
        var answer = AwaitGuild("Guild member role set error", loadingTerm, errorTerm, () =>
        {
            // The guild may have been loaded again meanwhile, so that the member is looked up by id.
            ShowGuildMemberEditPopup(memberId);
            menus.guildDetails.Try(it => it.UpdateGuildMemberInternally(memberId));
            onDone?.Invoke();
        });
        // The conditions run from left to right: without a member or a possible role no request is
        // made, and a false result from Guild leads to the same handling below.
        if (member != null && getNewRole(member) is { } role && Guild.SetGuildMemberRole(memberId, role, answer.End))
        {
            answer.Begin();
            return;
        }
        // The role can't be set any more: somebody has changed it or the player's own role while the confirmation was open, or the member has left.
        HideRoleConfirmation();
        // Without the member there is nothing to show in the edit popup by object, so it is only
        // told to update itself. No message about missing permission follows, as that would be the
        // wrong reason.
        if (member == null)
        {
            menus.guildMemberEdit.Try(it => it.ShowAsOfNow());
            return;
        }
        // The member still exists, so the popup is filled again with the present role and rights
        // before the message appears.
        menus.guildMemberEdit.Get()!.Show(member);
        ShowSimpleMessagePopup(KalnLocalization.Guilds.MemberActionNoPermissionTooltip, null);
    }

    public void ShowGuildMemberPromotionConfirmationPopup(string memberId)
    {
        // The role named in the popup comes from the player's own rights over this member. No
        // guild, no such member or no permitted role ends here without a popup.
        if (FindMember(memberId) is not { } member || Guild.GetMyGuildMember()?.CanPromoteOtherGuildMemberTo(member) is not { } role) return;
        // The role is captured for the texts and also given to IfStillMeant, so that what is sent
        // can be compared with what the player has read. Promoting to leader adds a warning.
        menus.guildRoleConfirmation.Get()!.Show(
            KalnLocalization.Guilds.PromoteMemberPopup.Title, label => KalnLocalization.Guilds.PromoteMemberPopup.AreYouSure(label, member.NullSafePlayerName(), role),
            label => KalnLocalization.Guilds.PromoteMemberPopup.ARoleCan(label, role), label => KalnLocalization.Guilds.PromoteMemberPopup.Permissions(label, role),
            role == GuildMemberRole.Leader ? KalnLocalization.Guilds.PromoteMemberPopup.CoLeaderWarning : null, KalnLocalization.Guilds.PromoteMemberPopup.ConfirmButtonTitle,
            HideRoleConfirmation, IfStillMeant(memberId, role, it => it.GetPossiblePromotion(), () => PromoteGuildMember(memberId, HideRoleConfirmation)));
    }

    public void ShowGuildMemberDemotionConfirmationPopup(string memberId)
    {
        // Same conditions as for a promotion, but with the role below. The popup gets null for the
        // warning in this direction.
        if (FindMember(memberId) is not { } member || Guild.GetMyGuildMember()?.CanDemoteOtherGuildMemberTo(member) is not { } role) return;
        menus.guildRoleConfirmation.Get()!.Show(
            KalnLocalization.Guilds.DemoteMemberPopup.Title, label => KalnLocalization.Guilds.DemoteMemberPopup.AreYouSure(label, member.NullSafePlayerName(), role),
            label => KalnLocalization.Guilds.DemoteMemberPopup.ARoleCan(label, role), label => KalnLocalization.Guilds.DemoteMemberPopup.Permissions(label, role),
            null, KalnLocalization.Guilds.DemoteMemberPopup.ConfirmButtonTitle, HideRoleConfirmation,
            IfStillMeant(memberId, role, it => it.GetPossibleDemotion(), () => DemoteGuildMember(memberId, HideRoleConfirmation)));
    }

    /// <summary>
    /// Wraps a change of a member's role. It is only made if the member would still get the role that the confirmation has named, as another member may have changed the role meanwhile.
    /// </summary>
    private Action IfStillMeant(string memberId, GuildMemberRole role, Func<GuildMember, GuildMemberRole?> getNewRole, Action setRole) => () =>
    {
        // A missing member also goes on to setRole, since SetGuildMemberRole already handles a
        // member who has left. For a present member the roles must match: if the popup named
        // co-leader and the next possible role is now leader, nothing is sent.
        if (FindMember(memberId) is not { } member || getNewRole(member) == role)
        {
            setRole();
            return;
        }
        // The confirmation names an outdated role, so it is closed and the edit popup brought up
        // to date; the player can start again from there.
        HideRoleConfirmation();
        menus.guildMemberEdit.Try(it => it.ShowAsOfNow());
    };

    public void ShowGuildMemberKickOutConfirmationPopup(string memberId, Action? onKickout)
    {
        // The guild's id is captured here, so the kick is requested for the guild that the popup
        // names even if the state is replaced before the player confirms. A missing own member
        // counts as not allowed.
        if (Guild.GetCurrentGuildState() is not { Id: { } guildId } guild || guild.GetGuildMember(memberId) is not { } member
            || guild.Me()?.AllowedToKickoutAnotherGuildMember(member) != true) return;
        AskInGuild(
            KalnLocalization.Guilds.KickOutMemberPopup.Title,
            label => KalnLocalization.Guilds.KickOutMemberPopup.Description(label, member.NullSafePlayerName(), guild.Name), null,
            KalnLocalization.Guilds.KickOutMemberPopup.CancelButtonTitle, KalnLocalization.Guilds.KickOutMemberPopup.ConfirmButtonTitle, ButtonStyle.Normal,
            () => KickGuildMember(guildId, memberId, () =>
            {
                // The popup stays open until KickGuildMember calls back; the caller's action runs
                // before it closes.
                onKickout?.Invoke();
                CloseGenericMessagePopup();
            }));
    }

    public void ShowLeaveGuildPopup()
    {
        if (Guild.GetCurrentGuildState() is not { } guild || guild.Me() is not { } me) return;
        var name = guild.Name;
        // These three values are taken once on opening and choose the texts and the button style
        // together, so the popup stays consistent with itself.
        var (isLast, isLeader, hasCooldown) = (guild.Members.Count == 1, me.role == GuildMemberRole.Leader, Guild.GetJoinCooldown() != null);
        // A last member with a waiting time reads about it in the text, while the warning is about
        // being last. An ordinary member with a waiting time gets no text, only the warning about
        // it. A leader with others left gets the description, the leader's warning and a greyed
        // button, which keeps the same action.
        AskInGuild(
            KalnLocalization.Guilds.LeaveGuildPopup.Title,
            // The waiting time also applies to the last member, who founded the guild.
            isLast && hasCooldown ? TellCooldown : !isLast && !isLeader && hasCooldown ? null : label => KalnLocalization.Guilds.LeaveGuildPopup.Description(label, name),
            isLast ? KalnLocalization.Guilds.LeaveGuildPopup.Description2ForLast : isLeader ? KalnLocalization.Guilds.LeaveGuildPopup.Description2ForLeader : hasCooldown ? TellCooldown : null,
            KalnLocalization.Guilds.LeaveGuildPopup.CancelButtonTitle, KalnLocalization.Guilds.LeaveGuildPopup.ConfirmButtonTitle,
            isLeader && !isLast ? ButtonStyle.GreyedOutButStillTappable : ButtonStyle.Normal, () =>
            {
                CloseGenericMessagePopup();
                // A profile below it still names the guild.
                menus.playerProfile.Try(it => it.ImmediatelyHide());
                menus.guildDetails.Try(it => it.AnimateHide());
                // Leaving may show a message of its own.
                LeaveGuild();
            });

        // Reads the waiting time each time the label is filled; if it has run out since the popup
        // opened, zero is shown.
        void TellCooldown(Localize label) => KalnLocalization.Guilds.LeaveGuildPopup.Description2ForJoinCooldown(label, Guild.GetJoinCooldown() ?? TimeSpan.Zero, name);
    }

    /// <summary>Waits until the player has closed other messages.</summary>
    public void ShowGotKickedOutPopup() => menus.TellWhenReady(() =>
    {
        // Open popups are closed before the message is shown; in the other order the message would
        // be among those to close.
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        ShowGenericMessagePopup(
            KalnLocalization.Guilds.GotKickedOutPopup.Title, KalnLocalization.Guilds.GotKickedOutPopup.Description, null,
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Guilds.GotKickedOutPopup.ButtonTitle, () =>
            {
                CloseGenericMessagePopup();
                ToGuildTab(false, GuildScreenTabType.Chat, null, null);
            }), null, null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);
    });

    /// <summary>
    /// Looks in the current state on every call and gives null both without a guild and for an
    /// unknown id.
    /// </summary>
    private GuildMember? FindMember(string userId) => Guild.GetCurrentGuildState()?.GetGuildMember(userId);
    private void HideRoleConfirmation() => menus.guildRoleConfirmation.Try(it => it.AnimateHide());

    /// <summary>Asks for confirmation. The button to cancel is green, the one for the action and the warning are red.</summary>
    private void AskInGuild(
        KalnLocalization.LocalizeCallback title, KalnLocalization.LocalizeCallback? text, KalnLocalization.LocalizeCallback? warning, KalnLocalization.LocalizeCallback cancel,
        KalnLocalization.LocalizeCallback confirm, ButtonStyle style, Action onConfirmed)
    {
        var step = GenericMessagePopup.ButtonConfig.TappableRedButton(null, confirm, onConfirmed);
        // The style has to be set before the configuration is passed on with the popup.
        step.ButtonStyle = style;
        ShowGenericMessagePopup(
            title, text, warning, GenericMessagePopup.ButtonConfig.TappableGreenButton(null, cancel, CloseGenericMessagePopup), step, null, null, Theme.Color("enemy+35"), null,
            showCloseButtons: true, usePlainTextComponent: true, canCloseSelf: true);
    }
}
