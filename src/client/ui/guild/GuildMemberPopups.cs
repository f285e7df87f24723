/*
 * Adds three guild popups to the menus, each created on first use and then kept. The member popup
 * works out which role changes and removals the player may make, and recalculates this from the
 * present guild state before it acts on a tap. The confirmation popup only displays the texts and
 * runs the delegates that its caller passes. The gifts popup shows one upgrade with its donors. In
 * all three, Build makes the widgets once and Show fills them again for each use, so Show must
 * leave nothing over from the call before.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Init runs only when the popup is created, and both Show and ShowAsOfNow need the progression
    /// that it stores.
    /// </summary>
    public IMenu<GuildDetailsMemberEditPopup> guildMemberEdit => field ??= Create<GuildDetailsMemberEditPopup>(it => it.Init(Player.guildProgression));
    public IMenu<GuildDePromoteConfirmationPopup> guildRoleConfirmation => field ??= Create<GuildDePromoteConfirmationPopup>();
    public IMenu<GuildGiftsReceivedPopup> guildGiftsReceived => field ??= Create<GuildGiftsReceivedPopup>();
}

/// <summary>The actions for a member of the guild. A tap on one that is not allowed tells why.</summary>
public sealed class GuildDetailsMemberEditPopup : PanelPopup
{
    public enum ActionNotPossibleReason { NoPermissions = 0, Yourself = 1 }

    private IGuildProgression _guildProgression = null!;
    private WidgetList<GuildDetailsMemberElementWidget> _member = null!;
    private Button _promote = null!, _demote = null!, _kickOut = null!;
    private TextLabel _notAllowed = null!;
    private GuildMember _otherMember = null!;
    /// <summary>
    /// Null means that the action is allowed. Show sets all three together, and the buttons read
    /// them at the time of a tap.
    /// </summary>
    private ActionNotPossibleReason? _promotionNotAllowedReason, _demotionNotAllowedReason, _kickoutNotAllowedReason;

    protected override string Title => "UI/GuildsScreen_EditMember_Title";

    public void Init(IGuildProgression guildProgression) => _guildProgression = guildProgression;

    public void Show(GuildMember member)
    {
        _otherMember = member;
        // Show also runs while the popup is open, through ShowAsOfNow. Without this return, each
        // run would add another row for the member.
        ReturnAllTrackedInstancesToPool();
        _member.Add().Show(member, isEditable: false, null, null);
        var me = _guildProgression.GetMyGuildMember();
        // Both values are the role the member would get, or null when the change is not possible.
        // They are null for the player's own entry, and also when the player's own membership is
        // not found.
        var (promotion, demotion) = member.IsMe ? default : (me?.CanPromoteOtherGuildMemberTo(member), me?.CanDemoteOtherGuildMemberTo(member));
        _promotionNotAllowedReason = WhyNot(promotion != null);
        _demotionNotAllowedReason = WhyNot(demotion != null);
        // The comparison with true turns a missing membership of the player into "not allowed" as
        // well.
        _kickoutNotAllowedReason = WhyNot(me?.AllowedToKickoutAnotherGuildMember(member) == true);
        // The general notice is for another member with whom nothing can be done. If only the
        // kick-out is allowed, it stays hidden; for the player's own entry it is hidden too, as a
        // tap gives the more exact reason.
        _notAllowed.SceneObject.SetActive(!member.IsMe && promotion == null && demotion == null && _kickoutNotAllowedReason != null);
        // With a role to move to, the title names that role; otherwise a title without a role is
        // used, since there is none to insert.
        Paint(
            _promote, "button.green", promotion != null, promotion is { } higher ? label => KalnLocalization.Guilds.DetailsMemberEditPopupPromoteButtonTitle(label, higher)
                : KalnLocalization.Guilds.DetailsMemberEditPopupPromoteButtonNoRoleTitle);
        Paint(
            _demote, "button.info", demotion != null, demotion is { } lower ? label => KalnLocalization.Guilds.DetailsMemberEditPopupDemoteButtonTitle(label, lower)
                : KalnLocalization.Guilds.DetailsMemberEditPopupDemoteButtonNoRoleTitle);
        Paint(_kickOut, "button.danger", _kickoutNotAllowedReason == null, KalnLocalization.Guilds.KickOutMemberPopup.ConfirmButtonTitle);
        // A refresh of the open popup must not play the opening animation again.
        if (IsHidden()) AnimateShow();

        // Yourself is checked first, so the player's own entry gets that reason for each action,
        // whatever the permissions say.
        ActionNotPossibleReason? WhyNot(bool isAllowed) => member.IsMe ? ActionNotPossibleReason.Yourself : isAllowed ? null : ActionNotPossibleReason.NoPermissions;
    }

    protected override void Build()
    {
        _member = new(this, Stack(Body, 0));
        _notAllowed = Text("UI/GuildsScreen_EditMember_NotAllowed", "body.center", Body).In("gold");
        // The reason is passed as a delegate because Do recalculates it first. A plain value would
        // be the one from the time of Build. The member's id is likewise read only when the action
        // runs.
        _promote = Act("UI/GuildsScreen_EditMember_Promote", "button.green", Body, () => Do(
            () => _promotionNotAllowedReason, KalnLocalization.Guilds.PromoteActionYourselfFlyout, _promote, () => ViewCommandExecutor.ShowGuildMemberPromotionConfirmationPopup(_otherMember.UserId)), "up")
            .TellWhyNot(() => WhyNot(_promotionNotAllowedReason, KalnLocalization.Guilds.PromoteActionYourselfFlyout));
        _demote = Act("UI/GuildsScreen_EditMember_Demote", "button.info", Body, () => Do(
            () => _demotionNotAllowedReason, KalnLocalization.Guilds.DemoteActionYourselfFlyout, _demote, () => ViewCommandExecutor.ShowGuildMemberDemotionConfirmationPopup(_otherMember.UserId)), "down")
            .TellWhyNot(() => WhyNot(_demotionNotAllowedReason, KalnLocalization.Guilds.DemoteActionYourselfFlyout));
        // Unlike the two role changes, this command also receives AnimateHide, so that this popup
        // can be closed from there.
        _kickOut = Act("UI/GuildsScreen_EditMember_KickOut", "button.danger", Body, () => Do(
            () => _kickoutNotAllowedReason, KalnLocalization.Guilds.KickoutActionYourselfFlyout, _kickOut, () => ViewCommandExecutor.ShowGuildMemberKickOutConfirmationPopup(_otherMember.UserId, AnimateHide)), "close")
            .TellWhyNot(() => WhyNot(_kickoutNotAllowedReason, KalnLocalization.Guilds.KickoutActionYourselfFlyout));
    }

    /// <summary>Shows the member's present state: other members can change roles, too, and members can leave.</summary>
    /// <returns>False when the member has left, which is shown to the player.</returns>
    public bool ShowAsOfNow()
    {
        // A hidden popup also gives false, but without a message, so false alone does not prove
        // that the member has left.
        if (IsHidden()) return false;
        // A missing guild state ends in the same branch as a missing member: the message is shown
        // and the popup hides.
        if (_guildProgression.GetCurrentGuildState()?.GetGuildMember(_otherMember.UserId) is { } member)
        {
            Show(member);
            return true;
        }
        // The message's delegate captures this local, so it keeps this name even if the popup is
        // later shown for someone else.
        var name = _otherMember.NullSafePlayerName();
        FlyoutManager?.ShowGenericMessage(label => label.SetRawText(KalnLocalization.Guilds.Chat.GuildSystemChatMsgLocaString(GuildEventType.Leave, name, "")), SceneObject);
        AnimateHide();
        return false;
    }

    private void Do(Func<ActionNotPossibleReason?> getReason, string yourself, Button button, Action action)
    {
        // The refresh must come before the reason is read. If the player could promote at opening
        // but has since lost that right, Show now sets NoPermissions, and the tap gives the
        // tooltip instead of the confirmation.
        if (!ShowAsOfNow()) return;
        if (WhyNot(getReason(), yourself) is { } term) FlyoutManager?.ShowGenericMessage(term, button.SceneObject);
        else action();
    }

    /// <summary>
    /// Turns a reason into the term to show. Null goes through as null, which Do takes as leave to
    /// act.
    /// </summary>
    private static string? WhyNot(ActionNotPossibleReason? reason, string yourself) =>
        reason == null ? null : reason == ActionNotPossibleReason.Yourself ? yourself : KalnLocalization.Guilds.MemberActionNoPermissionTooltip;

    private static void Paint(Button button, string style, bool isPossible, KalnLocalization.LocalizeCallback title)
    {
        // Only the style changes here. The tap handler stays in place, because a tap on a button
        // that is off has to explain itself.
        button.Style(isPossible ? style : "button.off");
        // The title delegates write to a Localize component, which is added to the button's first
        // label if missing and reused on later calls.
        var label = button.GetInChildren<TextLabel>(inactive: true)[0];
        title(label.GetOrAddComponent<Localize>());
    }
}

/// <summary>Explains the permissions of a role before a member gets it. The caller closes the popup, as the server may still refuse.</summary>
public sealed class GuildDePromoteConfirmationPopup : PanelPopup
{
    private Localize _titleLabel = null!, _areYouSureLabel = null!, _aRoleCanLabel = null!, _rolePermissionsLabel = null!, _warningLabel = null!;
    private Button _confirm = null!;
    /// <summary>
    /// Replaced by each Show, so delegates of an earlier question cannot run for a later one. Null
    /// means that the button's tap runs nothing.
    /// </summary>
    private Action? _onCancel, _onConfirm;

    protected override int Order => 880;

    /// <param name="warningLoca">The warning; null for none.</param>
    public void Show(
        KalnLocalization.LocalizeCallback titleLoca, KalnLocalization.LocalizeCallback areYouSureLoca, KalnLocalization.LocalizeCallback aRoleCanLoca,
        KalnLocalization.LocalizeCallback rolePermissionsLoca, KalnLocalization.LocalizeCallback? warningLoca, KalnLocalization.LocalizeCallback confirmButtonLoca, Action? onCancelAction,
        Action? onConfirmAction)
    {
        titleLoca(_titleLabel);
        areYouSureLoca(_areYouSureLabel);
        aRoleCanLoca(_aRoleCanLabel);
        rolePermissionsLoca(_rolePermissionsLabel);
        // The label is reused, so without a warning it must be hidden, or the text of an earlier
        // call would remain visible.
        _warningLabel.SceneObject.SetActive(warningLoca != null);
        warningLoca?.Invoke(_warningLabel);
        confirmButtonLoca(_confirm.GetInChildren<Localize>(inactive: true)[0]);
        (_onCancel, _onConfirm) = (onCancelAction, onConfirmAction);
        AnimateShow();
    }

    protected override void Build()
    {
        _titleLabel = Label("title.center");
        _areYouSureLabel = Label("heading.center");
        var role = Stack(Body, 8, "pill.low");
        role.Padding = new(24, 24, 16, 18);
        _aRoleCanLabel = Text("", "caption", role).SceneObject.Add<Localize>();
        _rolePermissionsLabel = Text("", "body", role).SceneObject.Add<Localize>();
        _warningLabel = Label("body.center");
        _warningLabel.Label.In("enemy+35");
        var buttons = Row(Body, 24);
        buttons.ExpandWidth = true;
        // The lambda reads the field at the tap. Handing over the field's value here would fix it
        // at what it was during Build, before Show had stored the caller's delegate.
        Act(KalnLocalization.Ui.Button_Cancel, "button", buttons, () => _onCancel?.Invoke()).Main();
        _confirm = Act(KalnLocalization.Guilds.PromoteMemberPopup.ConfirmButtonTitle, "button.primary", buttons, OnceRead(() => _onConfirm?.Invoke())).Main();
        _confirm.SceneObject.Add<Irrevocable>();

        // Starts with empty text, and the added Localize is what the delegates given to Show write
        // to.
        Localize Label(string style) => Text("", style, Body).SceneObject.Add<Localize>();
    }
}

/// <summary>Shows an upgrade that members have given to the player, and their names.</summary>
public sealed class GuildGiftsReceivedPopup : PanelPopup
{
    private const float UpgradeSize = 200;

    private Localize _upgradesReceivedLabel = null!;
    private TextLabel _donorsLabel = null!;
    private WidgetList<UpgradeWidget> _upgrade = null!;

    protected override string Title => "UI/GuildsScreen_GiftsReceivedPopup_Title";

    /// <param name="donorsText">The text with a line for each donor.</param>
    public void Show(KalnLocalization.LocalizeCallback upgradesReceivedLoca, Func<string> donorsText, IUpgradeModel upgradeModel)
    {
        // The upgrade of the last call goes back to the pool first, so that the list holds just
        // the one added below.
        ReturnAllTrackedInstancesToPool();
        upgradesReceivedLoca(_upgradesReceivedLabel);
        // Passed on as a delegate, not as finished text, so that the label can compose it again.
        _donorsLabel.Say(donorsText);
        _upgrade.Add().Show(upgradeModel, null, UpgradeWidget.Options.HideAmount | UpgradeWidget.Options.HideGreenDot);
        AnimateShow();
    }

    protected override void Build()
    {
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _upgrade = new(this, place, UpgradeSize, UpgradeSize);
        _upgradesReceivedLabel = Text("", "heading.center", Body).In("gold").SceneObject.Add<Localize>();
        _donorsLabel = Text("", "body.center", Body);
        Act(KalnLocalization.Ui.Button_OK, "button.primary", Body, HandleOnCloseTapped).Main();
    }
}
