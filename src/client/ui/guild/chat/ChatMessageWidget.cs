using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for entries of the guild's chat, with their age.</summary>
public abstract class ChatMessageWidget : PoolableWidget
{
    protected const float FaceSize = 84, TimeWidth = 112;

    /// <param name="Role">The member's role; none for players outside the guild.</param>
    public record ChatMessageWidgetData(string PlayerName, AvatarData Avatar, GuildMemberRole Role, DateTime Time);

    private PlayerAvatarWidget? _playerAvatarWidget;
    private RectTransform _outermost = null!;
    private VerticalLayout _bubble = null!;

    /// <summary>The label for the age; null when it is not shown.</summary>
    protected TextLabel? TimeAgoText;

    public abstract DateTime GetTime();

    public void UpdateTime()
    {
        if (TimeAgoText != null) TimeAgoText.Say(() => KalnLocalization.Guilds.Chat.ChatMsgTimeDiff(
            KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeManager.ServerTimeUtc() - GetTime())));
    }

    /// <summary>Whether the role is shown beside the name. That of plain members is left out.</summary>
    public static bool ShouldShowRoleWithName(GuildMemberRole role) => role > GuildMemberRole.Member;

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        _playerAvatarWidget = null;
    }

    protected static void ShowName(TextLabel label, string playerName, GuildMemberRole role) => label.Say(
        () => ShouldShowRoleWithName(role) ? KalnLocalization.Guilds.Chat.ChatPlayerNameAndRole(playerName, role) : PlayerText.Of(playerName));

    protected void ShowAvatar(RectTransform place, AvatarData avatar)
    {
        if (_playerAvatarWidget == null) _playerAvatarWidget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), place);
        _playerAvatarWidget.Show(new(avatar.AvatarId, avatar.FrameId));
    }

    /// <summary>Builds an entry with the player's face, a bubble that is as wide as its content, and the age.</summary>
    protected (RectTransform Face, VerticalLayout Bubble) BuildBubble()
    {
        this.AsRow(14);
        var face = Shape.New<RectTransform>("Face", "", this).Size(FaceSize, FaceSize);
        var bubble = Stack(this, 4, "bubble");
        (bubble.Padding, bubble.ExpandWidth) = (new(26, 26, 12, 16), false);
        TimeAgoText = Text("", "caption", this);
        TimeAgoText.SceneObject.Add<LayoutElement>().MinWidth = TimeWidth;
        return (_outermost, _bubble) = (face, bubble);
    }

    /// <summary>Puts the player's own messages at the right and those of others at the left.</summary>
    protected void TakeSide(bool isMine)
    {
        var side = isMine ? Align.MiddleRight : Align.MiddleLeft;
        _bubble.Get<Image>()!.Style(isMine ? "bubble.own" : "bubble");
        (Get<HorizontalLayout>()!.ChildAlignment, TimeAgoText!.Alignment) = (side, side);
        // The face stands at the outer edge, the age at the inner one.
        _bubble.Transform.SiblingIndex = 1;
        (isMine ? TimeAgoText.Transform : _outermost).SiblingIndex = 0;
        (isMine ? _outermost : TimeAgoText.Transform).SiblingIndex = 2;
    }
}

/// <summary>A message of a member.</summary>
public sealed class ChatPlayerMessageWidget : ChatMessageWidget
{
    private const float SentAlpha = 1, SendingAlpha = 0.5f;

    private RectTransform _face = null!;
    private TextLabel _messageText = null!, _messagePlayerName = null!;
    private CanvasGroup _canvasGroup = null!;
    private DateTime _time;

    public override DateTime GetTime() => _time;

    /// <param name="isSent">Whether the server has received the message.</param>
    public void Show(DateTime time, string text, string playerName, AvatarData avatar, GuildMemberRole role, bool isMine, bool isSent)
    {
        _time = time;
        UpdateTime();
        _messageText.Text = PlayerText.Of(text);
        TakeSide(isMine);
        ShowName(_messagePlayerName, playerName, role);
        ShowAvatar(_face, avatar);
        SetOpacity(isSent ? SentAlpha : SendingAlpha);
    }

    public void SetSent() => SetOpacity(SentAlpha);
    public void SetOpacity(float opacity) => _canvasGroup.Alpha = opacity;

    protected override void Build()
    {
        (_face, var bubble) = BuildBubble();
        _messagePlayerName = Text("", "body", bubble).In("own+50");
        _messageText = Text("", "body", bubble);
        _canvasGroup = SceneObject.Add<CanvasGroup>();
    }
}

/// <summary>A message of the game, for example about members who join or leave, or about a message that was lost.</summary>
public sealed class ChatSystemMessageWidget : ChatMessageWidget
{
    private TextLabel _messageText = null!;
    private DateTime _time;

    public override DateTime GetTime() => _time;

    /// <param name="messageText">Composes the text, again after each change of the language.</param>
    /// <param name="isWarning">Whether the message is a warning to this player.</param>
    public void Show(DateTime time, Func<string> messageText, bool isWarning = false)
    {
        _time = time;
        UpdateTime();
        _messageText.Say(messageText).In(isWarning ? "enemy+35" : "muted+20");
    }

    protected override void Build()
    {
        this.AsRow(14).ChildAlignment = Align.MiddleCenter;
        _messageText = Text("", "body.center", this);
        TimeAgoText = Text("", "caption", this);
        TimeAgoText.SceneObject.Add<LayoutElement>().MinWidth = TimeWidth;
    }
}

/// <summary>Tells that the guild has a new description.</summary>
public sealed class ChatDescriptionEditedWidget : ChatMessageWidget
{
    private Localize _titleText = null!, _descriptionText = null!;
    private DateTime _time;

    public override DateTime GetTime() => _time;

    public void Show(DateTime time, string playerName, GuildMemberRole role, string description)
    {
        _time = time;
        UpdateTime();
        KalnLocalization.Guilds.Chat.ChatDescriptionEditedWidget.Title(_titleText, playerName, role);
        KalnLocalization.Guilds.Chat.ChatDescriptionEditedWidget.Description(_descriptionText, description);
    }

    protected override void Build()
    {
        var stack = this.AsStack(4, "pill");
        stack.Padding = new(26, 26, 12, 14);
        var head = Row(stack);
        _titleText = Text("", "caption", head).Grow().SceneObject.Add<Localize>();
        TimeAgoText = Text("", "caption", head);
        _descriptionText = Text("", "body", stack).SceneObject.Add<Localize>();
    }
}

/// <summary>Base class for events of the guild that are shown with an icon.</summary>
public abstract class AChatGuildEventWidget : ChatMessageWidget
{
    private const float SignSize = 60;

    private RectTransform _playerAvatarWidgetContainer = null!;
    private Image _icon = null!;
    private Localize _messageText = null!;
    private DateTime _time;

    public override DateTime GetTime() => _time;

    /// <param name="avatar">The member who has caused the event; null for the guild as a whole.</param>
    protected void Show(DateTime time, string sign, string color, AvatarData? avatar, KalnLocalization.LocalizeCallback message)
    {
        _time = time;
        UpdateTime();
        message(_messageText);
        (_icon.Sprite, _icon.Color) = (Theme.Icon(sign), Theme.Color(color));
        _playerAvatarWidgetContainer.SceneObject.SetActive(avatar != null);
        if (avatar is { } face) ShowAvatar(_playerAvatarWidgetContainer, face);
    }

    protected override void Build()
    {
        this.AsRow(18, "pill").Padding = new(20, 20, 10, 10);
        _playerAvatarWidgetContainer = Shape.New<RectTransform>("Face", "", this).Size(FaceSize, FaceSize);
        _icon = Sign("star", "gold", this, SignSize);
        _messageText = Text("", "body", this).Grow().SceneObject.Add<Localize>();
        TimeAgoText = Text("", "caption", this);
    }
}

public sealed class ChatGuildLevelUpMessageWidget : AChatGuildEventWidget
{
    public void Show(Level newGuildLevel, DateTime time) => Show(time, "grow", "gold", null, label => KalnLocalization.Guilds.Chat.GuildSystemChatMsgGuildLevelUp(label, newGuildLevel));
}

/// <summary>Tells that the guild has defeated a boss or a guard.</summary>
public sealed class ChatGuildBossMessageWidget : AChatGuildEventWidget
{
    public void Show(
        string senderName, AvatarData avatar, GuildBossEncounterType encounterType, string bossUnitId, Rarity rarity, DateTime time, EncounterIndex encounterIndex, string bossType) =>
        Show(time, encounterType == GuildBossEncounterType.Boss ? "devil" : "diamond", "epic+30", avatar, label => KalnLocalization.Guilds.Chat.GuildSystemChatMsgGuildBoss(
            label, encounterType, senderName, bossUnitId, rarity, encounterIndex, bossType));
}

public sealed class ChatGuildWarMessageWidget : AChatGuildEventWidget
{
    public enum MessageType { TargetZoneSet = 0, TargetZoneDestroyed = 1 }

    /// <param name="zoneName">The term for the zone's name.</param>
    public void Show(string senderName, AvatarData avatar, DateTime time, MessageType messageType, string zoneName) => Show(
        time, messageType == MessageType.TargetZoneSet ? "target" : "fire", "enemy+35", avatar, label => KalnLocalization.GuildWars.ChatMessage(
            label, senderName, zoneName, messageType));
}

/// <summary>A line above the messages that the player has not seen yet.</summary>
public sealed class ChatNewMessagesSeparator : ChatMessageWidget
{
    private DateTime _time;

    public override DateTime GetTime() => _time;

    public void Show(DateTime time)
    {
        _time = time;
        UpdateTime();
    }

    protected override void Build()
    {
        this.AsRow(18).ChildAlignment = Align.MiddleCenter;
        Shape.New<Image>("Left", "divider", this).Grow();
        Text("UI/GuildsScreen_Chat_NewMessages", "caption", this).In("gold");
        Shape.New<Image>("Right", "divider", this).Grow();
    }
}
