/*
 * Shows one row of a guild's lists, either for a member or for a player who asks to join. Build
 * creates the views for both kinds and ties the buttons to fields rather than to a person; each
 * Show overload fills the fields of its kind, clears those of the other and switches the views to
 * match. A pooled row can thus be shown for somebody else without adding handlers again. The
 * avatar is a pooled widget of its own, fetched when a user is shown.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A member of a guild, or a player who asks to join it.</summary>
public sealed class GuildDetailsMemberElementWidget : PoolableWidget
{
    private const float FaceSize = 92;

    private RectTransform _avatarContainer = null!;
    private TextLabel _playerNameLabel = null!, _timeLabel = null!;
    private Localize _playerRoleLabel = null!;
    private Image _roleSign = null!;
    private SceneObject _guildRequestContainer = null!;
    private Button _editButton = null!, _accept = null!;
    /// <summary>
    /// Written only for requests, and read at the time when the accept button has to tell a reason.
    /// </summary>
    private bool _guildIsFull;
    private PlayerAvatarWidget? _avatar;
    private GuildMember? _guildMember;
    private JoinGuildRequestUser? _guildJoinRequestUser;
    private Action<SocialUser>? _onPressed;
    private Action<string>? _onEdit, _onAccepted, _onRejected;

    /// <param name="isEditable">Whether the player can manage the member, who is in the same guild.</param>
    public void Show(GuildMember guildMember, bool isEditable, Action<SocialUser>? onMemberPressedCallback, Action<string>? onEditButtonPressedCallback)
    {
        (_guildMember, _guildJoinRequestUser, _onPressed, _onEdit, _onAccepted, _onRejected) = (guildMember, null, onMemberPressedCallback, onEditButtonPressedCallback, null, null);
        ShowUser(guildMember.user, guildMember.NullSafePlayerName());
        // A role value that the enum does not define is shown as None.
        KalnLocalization.Guilds.GuildMemberRole(_playerRoleLabel, Enum.IsDefined(guildMember.role) ? guildMember.role : GuildMemberRole.None);
        // Three roles have a sign. The empty string stands for no sign and also decides the
        // colour: an Officer gets the medal and gold text, while a role without a sign gets muted
        // text.
        var sign = guildMember.role switch { GuildMemberRole.Leader => "crown", GuildMemberRole.CoLeader => "star", GuildMemberRole.Officer => "medal", _ => "" };
        _roleSign.SceneObject.SetActive(sign != "");
        if (sign != "") _roleSign.Sprite = Theme.Icon(sign);
        _playerRoleLabel.SceneObject.SetActive(true);
        _playerRoleLabel.Label.In(sign == "" ? "muted+20" : "gold+30");
        _timeLabel.Say(() => HudTexts.Get(KalnLocalization.Guilds.GuildDetailsPopup.MemberElementLastActive, Since(guildMember.lastActivityOn)));
        _editButton.SceneObject.SetActive(isEditable);
        // The row may have shown a request before, so the views of the other kind are switched off
        // explicitly.
        _guildRequestContainer.SetActive(false);
        this.Style(guildMember.IsMe ? "line.own" : "line");
    }

    /// <param name="guildIsFull">Whether the guild has no room. The button is grey then, and a tap tells why.</param>
    public void Show(JoinGuildRequestUser joinGuildRequestUser, Action<SocialUser>? onPressed, Action<string>? onAccepted, Action<string>? onRejected, bool guildIsFull)
    {
        (_guildMember, _guildJoinRequestUser, _onPressed, _onEdit, _onAccepted, _onRejected) = (null, joinGuildRequestUser, onPressed, null, onAccepted, onRejected);
        // A missing or empty name is replaced by the text for an unknown name.
        ShowUser(joinGuildRequestUser.user, joinGuildRequestUser.user.displayName is { Length: > 0 } name ? name : KalnLocalization.GuildWars.UnknownTeamName());
        _roleSign.SceneObject.SetActive(false);
        _playerRoleLabel.SceneObject.SetActive(false);
        _timeLabel.Say(() => KalnLocalization.Guilds.Chat.ChatMsgTimeDiff(Since(joinGuildRequestUser.appliedOn)));
        _editButton.SceneObject.SetActive(false);
        _guildRequestContainer.SetActive(true);
        _guildIsFull = guildIsFull;
        _accept.Style(guildIsFull ? "button.off" : "button.green");
        this.Style("line");
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // Without the reference the next ShowUser fetches an avatar from the pool instead of
        // drawing on one that this row no longer holds.
        _avatar = null;
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(20, 16, 12, 12);
        _avatarContainer = Shape.New<RectTransform>("Avatar", "", this).Size(FaceSize, FaceSize);
        var words = Stack(this, 4).Grow();
        _playerNameLabel = Text("", "heading", words);
        var facts = Row(words, 10);
        _roleSign = Sign("crown", "gold", facts, 34);
        _playerRoleLabel = Text("", "body", facts).SceneObject.Add<Localize>();
        _timeLabel = Text("", "caption", facts);
        // The member cannot be null where its id is read: _onEdit is null while a request is
        // shown, and the argument is then not evaluated.
        _editButton = Act("", "button.clear", this, () => _onEdit?.Invoke(_guildMember!.UserId), "list").NameAtRest("UI/GuildsScreen_EditMember_Title");
        _editButton.SceneObject.Name = "UI/GuildsScreen_EditMember";
        var answer = Row(this, 10);
        // The same holds here the other way round, as _onAccepted and _onRejected are null while a
        // member is shown.
        _accept = Act("", "button.green", answer, () => _onAccepted?.Invoke(_guildJoinRequestUser!.user.userId), "check");
        _accept.NameAtRest("UI/GuildRequest_Accept").TellWhyNot(() => _guildIsFull ? "UI/GuildsScreen_DetailsPopup_JoinButton_IsFull_Message" : null).SceneObject.Name = "UI/GuildRequest_Accept";
        Act("", "button.danger", answer, () => _onRejected?.Invoke(_guildJoinRequestUser!.user.userId), "close").NameAtRest("UI/GuildRequest_Reject").SceneObject.Name = "UI/GuildRequest_Reject";
        _guildRequestContainer = answer.SceneObject;
        this.Tap(() =>
        {
            // At most one of the two is set. Before the first Show neither is, and the tap does
            // nothing.
            if ((_guildMember?.user ?? _guildJoinRequestUser?.user) is { } user) _onPressed?.Invoke(user);
        });
    }

    /// <summary>
    /// The age is measured against the server's time, so the given time has to be in UTC as well.
    /// </summary>
    private static string Since(DateTime time) => KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeManager.ServerTimeUtc() - time);

    private void ShowUser(SocialUser user, string? name)
    {
        _playerNameLabel.Text = PlayerText.Of(name);
        // The avatar is kept when a row is shown again without a return to the pool, as happens
        // when a member is updated in place.
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _avatarContainer);
        _avatar.Show(user.avatar, heroLevel: user.heroLevel);
    }
}
