using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The guild's chat, with the oldest messages at the top. A large number of messages is drawn over several frames, so that the game does not stutter.</summary>
public sealed class GuildChatScreen : Behaviour, IGuildChatMessageListener, IGuildChatConnectionStatusListener, IGuildScreenTab, CancellableInputFieldDelegate
{
    private const int AmountOfFramesToWaitBetweenMessageUpdate = 2, AmountOfMessagesToUpdateInFirstFrame = 15;
    private const int MaxAmountOfLoadedMessages = 100, MaxMessageLength = 1000;
    private const float RefreshChatMsgTimeEveryS = 60, LoadingSize = 300;

    private readonly GuildChatMessageWidgetStore _messageWidgetStore = new(MaxAmountOfLoadedMessages);
    private readonly IntervalScheduler _times = new(RefreshChatMsgTimeEveryS);

    /// <summary>The server's copies of the player's own messages, which wait until all answers have come.</summary>
    private List<IGuildChatMessage> _myIncomingMessagesBacklog = [];
    private int _myOutgoingUnconfirmedMessagesAmount;

    /// <summary>How often the chat was reset. Answers to messages that were sent before the last reset are not counted.</summary>
    private int _resets;

    /// <summary>The last number of a local message. It is negative, while the server's numbers are positive.</summary>
    private int _lastLocalId;
    private MenuSystems _menus = null!;
    private GuiId _guiId;
    private ScrollRect _messagesScrollRect = null!;
    private RectTransform _messagesContainer = null!, _guildChatEndOfChatMessage = null!;
    private const int MostLines = 5;
    private CancellableInputField _chatInputField = null!;
    private float? _inputHeight;
    private LoadingViewManager _chatConnectionStatus = null!;
    private GuildChatMessage? _unreadChatMessageSeparator;
    private Routine? _incomingMessageHandlerCoroutine;

    /// <summary>The line above unread messages. The list keeps scrolling to it until all messages are drawn.</summary>
    private ChatNewMessagesSeparator? _firstUnread;
    private bool _hasLoadedInitialMessages, _active, _scrollsToBottom;

    /// <summary>The list's position while the pointer lies on a button of the chat. Scrolling to new messages waits, as the button would move away.</summary>
    private Vector2? _waitsAt;

    /// <summary>Whether to scroll to the newest message instead of the first unread one, as the player has just written.</summary>
    private bool _showsNewest;

    private IGuildProgression Guild => _menus.Player.guildProgression;

    /// <param name="parent">A layout in which the chat takes the remaining height.</param>
    public static GuildChatScreen Create(MenuSystems menus, GuiId guiId, EngineObject parent)
    {
        var place = Stack(parent);
        place.GetOrAddComponent<LayoutElement>().FlexibleHeight = 1;
        var it = place.SceneObject.Add<GuildChatScreen>();
        (it._menus, it._guiId) = (menus, guiId);
        var scroll = it._messagesScrollRect = Shape.New<ScrollRect>("Scroll", "", place);
        scroll.GetOrAddComponent<LayoutElement>().FlexibleHeight = 1;
        it._messagesContainer = Column(scroll, 16);
        it._guildChatEndOfChatMessage = Text("UI/GuildsScreen_Chat_Beginning", "caption.center", it._messagesContainer).RectTransform;
        it._chatConnectionStatus = LoadingViewManager.Create(scroll, LoadingSize);
        it._chatConnectionStatus.Init(guiId, menus.WidgetPool, null);

        var write = Row(place);
        write.Padding = new(0, 0, 0, 24);
        it._chatInputField = Shape.New<CancellableInputField>("UI/GuildsScreen_Chat_Write", "input", write).Grow();
        (it._chatInputField.Limit, it._chatInputField.MultiLine) = (MaxMessageLength, true);
        it._chatInputField.Placeholder.Say("UI/GuildsScreen_Chat_Write");
        it._chatInputField.Label.Wrap = true;
        it._chatInputField.Changed.Add(_ => it.FitInput());
        it._chatInputField.SetDelegate(it);
        // The field stays active, so that the player can write the next message.
        it._chatInputField.SetDeactivateAfterConfirm(false);
        Act("", "button.info", write, it.OnSendButtonPressed, "right").SceneObject.Name = "UI/GuildsScreen_Chat_Send";
        return it;
    }

    // Events of the guild

    public bool HandleOnGuildChatMessageReceived(IGuildChatMessage message)
    {
        switch (message)
        {
            case GuildGiftingRequestChatMessage request:
                _messageWidgetStore.AddGiftingRequestMessageWidget(request, null, needsUpdate: true);
                break;
            case GuildChatMessage { EventType: GuildEventType.Chat or GuildEventType.GuildBossKilled } chat when !chat.HasValidContent(): break;
            case GuildChatMessage { EventType: GuildEventType.Chat, SourceUser.IsMe: true } when _myOutgoingUnconfirmedMessagesAmount > 0:
                _myIncomingMessagesBacklog.Add(message);
                break;
            case GuildChatMessage chat when chat.IsValidSystemMessage():
                _messageWidgetStore.AddChatMessageWidget<ChatMessageWidget>(chat, null, needsUpdate: true);
                break;
        }
        BeginToDraw();
        return _active;
    }

    public void RemoveGuildGiftingMessagesFrom(string userId) => _messageWidgetStore.RemoveGuildGiftingMessagesFrom(userId);
    public void RemoveGuildGiftingMessage(GuildGiftingRequestChatMessage message) => _messageWidgetStore.RemoveChatMessage(message);

    public void HandleOnGuildChatConnectionStatusChanged(ConnectionStatus status)
    {
        switch (status)
        {
            case ConnectionStatus.Offline:
                _chatConnectionStatus.ShowTextOnly(KalnLocalization.Guilds.Chat.Offline);
                break;
            case ConnectionStatus.Connected:
                _chatConnectionStatus.Hide();
                if (!_hasLoadedInitialMessages)
                {
                    _hasLoadedInitialMessages = true;
                    foreach (var request in _messageWidgetStore.GetAllGiftingRequestMessages()) _messageWidgetStore.AddGiftingRequestMessageWidget(request, null, needsUpdate: true);
                }
                BeginToDraw();
                break;
            case ConnectionStatus.NotConnectedInitially or ConnectionStatus.NotConnected or ConnectionStatus.Connecting:
                _chatConnectionStatus.ShowImageOnly();
                break;
        }
    }

    // Actions of the player

    public void ScrollToBottom() => (_scrollsToBottom, _firstUnread) = (true, null);

    public void ShowNewest()
    {
        _showsNewest = true;
        ScrollToBottom();
    }

    public bool HasInputFocus() => _chatInputField.Focused;

    public void OnSendButtonPressed()
    {
        HandleOnConfirmedInputFieldText(_chatInputField.Text);
        _chatInputField.Activate();
    }

    public void HandleOnConfirmedInputFieldText(string text)
    {
        KalnCore.QMLogger.LogDebug("KEYBOARD: SendChatMessage");
        SendChatMessage(text);
        // A player who types fast may have begun the next message, which is kept.
        _chatInputField.SetSilently(_chatInputField.Text.StartsWith(text, StringComparison.Ordinal) ? _chatInputField.Text[text.Length..] : "");
        FitInput();
    }

    /// <summary>Makes the field as high as its text, up to a few lines.</summary>
    private void FitInput()
    {
        var field = _chatInputField.GetOrAddComponent<LayoutElement>();
        _inputHeight ??= field.PreferredHeight ?? _chatInputField.RectTransform.Rect.Height;
        var lines = Math.Clamp(MathF.Round(_chatInputField.Label.PreferredSize.Y / (_chatInputField.Label.FontSize * 1.2f)), 1, MostLines);
        field.PreferredHeight = (float)_inputHeight + (lines - 1) * _chatInputField.Label.FontSize * 1.2f;
    }

    private void SendChatMessage(string text)
    {
        // Some keyboards write curly apostrophes, which not all fonts have.
        text = text.Trim().Replace('\u2019', '\'').Replace('\u2018', '\'');
        if (text == "" || !Guild.IsInGuild() || Guild.GetMyGuildMember() is not { } me) return;
        var now = _menus.Player.TimeSource.GetServerTimeUtcAsDateTime();
        GuildChatMessage message = new(Random.Shared.Next(), GuildEventType.Chat, now, GuildChatUser.FromGuildMember(me), null, text);
        var widget = DrawPlayerMessage(message, isSent: false);
        ScrollToBottom();
        if (widget == null) return;
        _myOutgoingUnconfirmedMessagesAmount++;
        var (guildId, resets) = (Guild.GetCurrentGuildId(), _resets);
        _menus.viewCommandExecutor.SendGuildChatMessage(text, (eventId, error) =>
        {
            // The chat may have been destroyed meanwhile, or show another guild.
            if (this == null || Guild.GetCurrentGuildId() != guildId) return;
            if (resets == _resets) _myOutgoingUnconfirmedMessagesAmount--;
            HandleSent(message, eventId, error);
        });
    }

    private void HandleSent(GuildChatMessage message, long? eventId, Error? error)
    {
        if (error == null && eventId is { } id)
        {
            _messageWidgetStore.GetWidget<ChatPlayerMessageWidget>(message)?.SetSent();
            _messageWidgetStore.UpdateChatMessageEventId(message, id);
        }
        else
        {
            _messageWidgetStore.RemoveChatMessage(message);
            Draw(new GuildChatMessage(--_lastLocalId, GuildEventType.FailedChatMessage, TimeManager.ServerTimeUtc(), null, null, null));
            // The text is put back into the field, so that the player need not write it again.
            if (_chatInputField.Text == "") _chatInputField.SetSilently(message.Content ?? "");
            FitInput();
        }
        if (_myOutgoingUnconfirmedMessagesAmount > 0) return;
        var backlog = _myIncomingMessagesBacklog;
        _myIncomingMessagesBacklog = [];
        foreach (var waiting in backlog) HandleOnGuildChatMessageReceived(waiting);
    }

    // The tab of the guild's page

    public void Populate()
    {
        // The listeners are added before the chat is active. Otherwise all messages would count as read before the line above the new ones is shown.
        Guild.SetGuildChatMessageListener(this);
        Guild.AddGuildChatConnectionStatusListener(this);
        Activate();
        ScrollToBottom();
    }

    public void Activate()
    {
        if (_active || !SceneObject.ActiveInHierarchy) return;
        _active = true;
        var unread = Guild.GetFirstUnconsumedChatMessage();
        Guild.SetAllMessagesConsumed();
        BeginToDraw();
        _guildChatEndOfChatMessage.SiblingIndex = 0;
        if (_unreadChatMessageSeparator != null) _messageWidgetStore.RemoveChatMessage(_unreadChatMessageSeparator);
        _unreadChatMessageSeparator = null;
        if (unread == null)
        {
            // When the page is opened again the list is at its top, and is scrolled down. After a visit to another tab it stays where it was.
            if (_messagesContainer.AnchoredPosition.Y == 0) _messagesScrollRect.ScrollToBottom();
            return;
        }
        GuildChatMessage separator = new(--_lastLocalId, GuildEventType.Ignore, unread.Time.AddSeconds(-1), null, null, null);
        if (GetOrCreate<ChatNewMessagesSeparator>(separator) is not { } line) return;
        _messageWidgetStore.UpdateChatMessageTimestamp(separator);
        _unreadChatMessageSeparator = separator;
        line.Show(separator.Time);
        Run(ShowSeparator(line));

        IEnumerator ShowSeparator(ChatNewMessagesSeparator line)
        {
            yield return null;
            if (line == null || !_active) yield break;
            if (!_showsNewest) (_scrollsToBottom, _firstUnread, _waitsAt) = (false, line, null);
            _showsNewest = false;
        }
    }

    public void UpdateUi() { }

    public void Deactivate()
    {
        (_active, _firstUnread, _showsNewest, _waitsAt) = (false, null, false, null);
        Stop(_incomingMessageHandlerCoroutine);
        _incomingMessageHandlerCoroutine = null;
    }

    public void ResetScreen()
    {
        Deactivate();
        _messageWidgetStore.Reset();
        _resets++;
        (_myOutgoingUnconfirmedMessagesAmount, _myIncomingMessagesBacklog, _hasLoadedInitialMessages) = (0, [], false);
        _chatInputField.Deactivate();
        // A half-written text for one guild must not be sent to the next one.
        _chatInputField.Reset();
        FitInput();
        Guild.RemoveGuildChatMessageListener(this);
        Guild.RemoveGuildChatConnectionStatusListener(this);
    }

    protected override void OnDestroyed()
    {
        if (Globals.ApplicationQuit || _menus == null) return;
        Guild.RemoveGuildChatMessageListener(this);
        Guild.RemoveGuildChatConnectionStatusListener(this);
    }

    protected override void OnLateFrame()
    {
        if (!_active) return;
        if (_times.IsScheduled())
            foreach (var widget in _messageWidgetStore.GetAllNonNull()) widget.UpdateTime();
        if (_waitsAt is { } place && !IsOnButton(Devices.Pointer))
        {
            _waitsAt = null;
            // If the player has scrolled meanwhile, the list stays where it is.
            if (Vector2.Distance(place, _messagesContainer.AnchoredPosition) < 1) ScrollToBottom();
        }
        // The line moves while further messages are being drawn.
        if (_firstUnread != null)
        {
            _messagesScrollRect.ScrollVerticallyToElementImmediately(_firstUnread.RectTransform);
            if (_incomingMessageHandlerCoroutine == null) _firstUnread = null;
            return;
        }
        if (!_scrollsToBottom) return;
        Canvas.LayoutAll();
        _messagesScrollRect.NormalizedPosition = default;
        _scrollsToBottom = _incomingMessageHandlerCoroutine != null;
    }

    // Drawing messages

    private void BeginToDraw()
    {
        if (_active && _incomingMessageHandlerCoroutine == null) _incomingMessageHandlerCoroutine = Run(UpdateMessageWidgetsCoroutine());
    }

    private IEnumerator UpdateMessageWidgetsCoroutine()
    {
        // The routine may end within its first frame, before it is stored in the field.
        yield return null;
        var isAtEnd = _messagesScrollRect.NormalizedPosition.Y < 0.01f;
        for (var drawn = 0; _messageWidgetStore.GetNextNeedsUpdateMessage() is { } message;)
        {
            Draw(message);
            // The newest messages are drawn first. Unread ones are all drawn at once, as the list would otherwise keep moving under the line.
            if (++drawn <= AmountOfMessagesToUpdateInFirstFrame || message.Time >= _unreadChatMessageSeparator?.Time) continue;
            for (var i = 0; i < AmountOfFramesToWaitBetweenMessageUpdate; i++) yield return null;
        }
        foreach (var request in _messageWidgetStore.GetAllGiftingRequestMessages()) _messageWidgetStore.GetWidget<ChatGiftingRequestWidget>(request)?.RefreshOwnedAmount();
        // If the newest message was visible, the list scrolls on to the new ones.
        if (isAtEnd && _firstUnread == null)
        {
            if (IsOnButton(Devices.Pointer)) _waitsAt = _messagesContainer.AnchoredPosition;
            else ScrollToBottom();
        }
        _incomingMessageHandlerCoroutine = null;
    }

    private bool IsOnButton(Vector2 pointer) => EventRouter.RaycastAll(pointer) is [var top, ..] && top.GetInParents<Button>() != null && top.GetInParents<GuildChatScreen>() == this;

    private void Draw(IGuildChatMessage message)
    {
        if (message is GuildGiftingRequestChatMessage request) DrawRequest(request);
        else if (message is GuildChatMessage chat) Draw(chat);
    }

    private void DrawRequest(GuildGiftingRequestChatMessage request)
    {
        if (_messageWidgetStore.GetWidget<ChatGiftingRequestWidget>(request) is not { } widget)
        {
            _messageWidgetStore.AddGiftingRequestMessageWidget(request, widget = Take<ChatGiftingRequestWidget>(), needsUpdate: false);
            if (_messageWidgetStore.GetWidget<ChatGiftingRequestWidget>(request) != widget) return;
        }
        widget.SceneObject.SetActive(_hasLoadedInitialMessages);
        widget.Show(request, NameOf(request.SourceUser));
        MoveToPlace(request, widget);
    }

    private void Draw(GuildChatMessage message)
    {
        var (time, user) = (message.Time, message.SourceUser);
        var avatar = user?.Avatar ?? AvatarData.CreateDefault();
        switch (message.EventType)
        {
            case GuildEventType.Chat:
                DrawPlayerMessage(message, isSent: true);
                break;
            case GuildEventType.Replay when message.GetContent<ReplayEventDto>() is { } replay:
                DrawReplay(message, replay, avatar);
                break;
            case GuildEventType.GuildUpdated:
                GetOrCreate<ChatDescriptionEditedWidget>(message)?.Show(time, user?.Name ?? "", user?.SafeRole() ?? GuildMemberRole.None, message.Content ?? "");
                break;
            case GuildEventType.GuildBossKilled when message.GetContent<BossEncounterKilledGuildEventDto>() is { } killed:
                var boss = _menus.Player.guildBossProgression;
                var season = killed.seasonConfigId.GetStringValue();
                var unitId = string.IsNullOrEmpty(killed.unitBossId)
                    ? boss.GetGuildBossUnitId(killed.tierIndex, killed.setIndex, season, killed.encounterId) : UnitNamingConventions.GetUnitIdWithoutLevel(killed.unitBossId);
                GetOrCreate<ChatGuildBossMessageWidget>(message)?.Show(
                    NameOf(user), avatar, killed.guildBossEncounterType, unitId ?? "", (Rarity)killed.tierIndex.GetIntValue(), time, killed.encounterId,
                    boss.GetGuildBossType(killed.tierIndex, killed.setIndex, season, killed.encounterId) ?? "");
                break;
            case GuildEventType.GuildLevelUp when message.GetContent<GuildLevelUpGuildEventDto>() is { } levelUp:
                GetOrCreate<ChatGuildLevelUpMessageWidget>(message)?.Show(levelUp.level, time);
                break;
            case GuildEventType.GuildCheatWarning when message.GetContent<CheatWarningGuildEventDto>() is { } warning:
                GetOrCreate<ChatSystemMessageWidget>(message)?.Show(time, () => KalnLocalization.GetCompositeText(warning.message), isWarning: true);
                break;
            case GuildEventType.GuildWarTargetZoneSet when message.GetContent<GuildWarTargetZoneSetEventDto>() is { } target:
                GetOrCreate<ChatGuildWarMessageWidget>(message)?.Show(NameOf(user), avatar, time, ChatGuildWarMessageWidget.MessageType.TargetZoneSet, KalnLocalization.GuildWars.WarZoneNameTerm(target.visualId));
                break;
            case GuildEventType.GuildWarTargetZoneDestroyed when message.GetContent<GuildWarTargetZoneDestroyedDto>() is { } target:
                GetOrCreate<ChatGuildWarMessageWidget>(message)?.Show(NameOf(user), avatar, time, ChatGuildWarMessageWidget.MessageType.TargetZoneDestroyed, KalnLocalization.GuildWars.WarZoneNameTerm(target.visualId));
                break;
            // Events whose data can't be read are left out.
            case GuildEventType.Replay or GuildEventType.GuildBossKilled or GuildEventType.GuildLevelUp or GuildEventType.GuildCheatWarning or GuildEventType.GuildWarTargetZoneSet
                or GuildEventType.GuildWarTargetZoneDestroyed: break;
            default:
                GetOrCreate<ChatSystemMessageWidget>(message)?.Show(
                    time, () => KalnLocalization.Guilds.Chat.GuildSystemChatMsgLocaString(message.EventType, NameOf(user), NameOf(message.TargetUser)));
                break;
        }
    }

    private ChatPlayerMessageWidget? DrawPlayerMessage(GuildChatMessage message, bool isSent)
    {
        if (message.SourceUser is not { } user || GetOrCreate<ChatPlayerMessageWidget>(message) is not { } widget) return null;
        widget.Show(message.Time, message.Content ?? "", NameOf(user), user.Avatar, user.SafeRole(), user.IsMe, isSent);
        return widget;
    }

    private void DrawReplay(GuildChatMessage message, ReplayEventDto replay, AvatarData avatar)
    {
        var (name, role, isMine) = (NameOf(message.SourceUser), message.SourceUser?.SafeRole() ?? GuildMemberRole.None, message.SourceUser?.IsMe == true);
        if (_menus.Player.ReplayProgression.ReplayCanBePlayed(replay.battleVersion, out var isOlder))
            GetOrCreate<ChatReplayWidget>(message)?.Show(new(name, avatar, role, message.Time, replay.replayId ?? "", replay.gameMode, ReadMetaData(replay)), isMine);
        else GetOrCreate<ChatLockedReplayWidget>(message)?.Show(new(name, avatar, role, message.Time, replay.gameMode, isOlder), isMine);
    }

    private static GuildBossReplayMetaDataDto? ReadMetaData(ReplayEventDto replay)
    {
        if (replay.gameMode != GameMode.GuildBoss || string.IsNullOrEmpty(replay.metaData)) return null;
        try { return JsonConvert.DeserializeObject<GuildBossReplayMetaDataDto>(replay.metaData); }
        catch (JsonException) { return null; }
    }

    private static string NameOf(GuildChatUser? user) => string.IsNullOrEmpty(user?.Name) ? KalnLocalization.Guilds.NotInGuildPlayerName() : user.Name;

    /// <returns>Null when the chat is full of newer messages.</returns>
    private T? GetOrCreate<T>(GuildChatMessage message) where T : ChatMessageWidget
    {
        if (_messageWidgetStore.GetWidget<T>(message) is not { } widget)
        {
            _messageWidgetStore.AddChatMessageWidget(message, widget = Take<T>(), needsUpdate: false);
            if (_messageWidgetStore.GetWidget<T>(message) != widget)
            {
                widget.ReturnToPool();
                return null;
            }
        }
        MoveToPlace(message, widget);
        return widget;
    }

    private T Take<T>() where T : ChatMessageWidget => _menus.WidgetPool.GetTrackedInstance(this, _guiId, _menus.WidgetPool.GetTemplate<T>(), _messagesContainer);

    /// <summary>Moves a widget to its place, behind the widget for the beginning of the chat.</summary>
    private void MoveToPlace(IGuildChatMessage message, ChatMessageWidget widget)
    {
        if (_messageWidgetStore.GetWidgetSortIndex(message) is { } place) widget.Transform.SiblingIndex = place + 1;
    }
}
