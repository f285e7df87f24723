using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What the guild says and does, the oldest above. Many messages are drawn one after the other, so that nothing jerks.</summary>
public sealed class GuildChatScreen : Behaviour, IGuildChatMessageListener, IGuildChatConnectionStatusListener, IGuildScreenTab, CancellableInputFieldDelegate
{
    private const int AmountOfFramesToWaitBetweenMessageUpdate = 2, AmountOfMessagesToUpdateInFirstFrame = 15;
    private const int MaxAmountOfLoadedMessages = 100, MaxMessageLength = 1000;
    private const float RefreshChatMsgTimeEveryS = 60, LoadingSize = 300;

    private readonly GuildChatMessageWidgetStore _messageWidgetStore = new(MaxAmountOfLoadedMessages);
    private readonly IntervalScheduler _times = new(RefreshChatMsgTimeEveryS);

    /// <summary>The player's own messages as the server tells them, until all answers are there.</summary>
    private List<IGuildChatMessage> _myIncomingMessagesBacklog = [];
    private int _myOutgoingUnconfirmedMessagesAmount;

    /// <summary>How often the chat has begun anew: what was sent before is not counted any more.</summary>
    private int _resets;

    /// <summary>Numbers of the server are positive.</summary>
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

    /// <summary>The line above what has come since the player was here, until all of that is drawn.</summary>
    private ChatNewMessagesSeparator? _firstUnread;
    private bool _hasLoadedInitialMessages, _active, _scrollsToBottom;

    /// <summary>Where the list stands while the pointer lies on one of its buttons: it follows new messages only later, or the button would slide away.</summary>
    private Vector2? _waitsAt;

    /// <summary>The player has just said something, and wants to see that rather than the first of what he has missed.</summary>
    private bool _showsNewest;

    private IGuildProgression Guild => _menus.Player.guildProgression;

    /// <param name="parent">A stack in which the chat takes the height that is left over.</param>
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
        // Whoever has written one message will write the next.
        it._chatInputField.SetDeactivateAfterConfirm(false);
        Act("", "button.info", write, it.OnSendButtonPressed, "right").SceneObject.Name = "UI/GuildsScreen_Chat_Send";
        return it;
    }

    // What the guild tells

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

    // What the player does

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
        // Whoever types fast has begun the next one.
        _chatInputField.SetSilently(_chatInputField.Text.StartsWith(text, StringComparison.Ordinal) ? _chatInputField.Text[text.Length..] : "");
        FitInput();
    }

    /// <summary>As high as its lines, up to a few.</summary>
    private void FitInput()
    {
        var field = _chatInputField.GetOrAddComponent<LayoutElement>();
        _inputHeight ??= field.PreferredHeight ?? _chatInputField.RectTransform.Rect.Height;
        var lines = Math.Clamp(MathF.Round(_chatInputField.Label.PreferredSize.Y / (_chatInputField.Label.FontSize * 1.2f)), 1, MostLines);
        field.PreferredHeight = (float)_inputHeight + (lines - 1) * _chatInputField.Label.FontSize * 1.2f;
    }

    private void SendChatMessage(string text)
    {
        // Some keyboards write them curled, which only some fonts have.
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
            // The chat may have gone with its scene, or belong to another guild.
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
            // Nobody wants to write it anew.
            if (_chatInputField.Text == "") _chatInputField.SetSilently(message.Content ?? "");
            FitInput();
        }
        if (_myOutgoingUnconfirmedMessagesAmount > 0) return;
        var backlog = _myIncomingMessagesBacklog;
        _myIncomingMessagesBacklog = [];
        foreach (var waiting in backlog) HandleOnGuildChatMessageReceived(waiting);
    }

    // The view of the page

    public void Populate()
    {
        // Before it is active: otherwise all would count as read before anybody saw where the new ones begin.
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
            // A page that opens anew has all its lists at their top. Whoever only looked at another view goes on reading.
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
        // What was begun for one guild is not for the next one.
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
            // Whoever has scrolled meanwhile reads something else.
            if (Vector2.Distance(place, _messagesContainer.AnchoredPosition) < 1) ScrollToBottom();
        }
        // As long as messages come in, both move away.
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

    // Drawing

    private void BeginToDraw()
    {
        if (_active && _incomingMessageHandlerCoroutine == null) _incomingMessageHandlerCoroutine = Run(UpdateMessageWidgetsCoroutine());
    }

    private IEnumerator UpdateMessageWidgetsCoroutine()
    {
        // It may end before anybody knows it.
        yield return null;
        var isAtEnd = _messagesScrollRect.NormalizedPosition.Y < 0.01f;
        for (var drawn = 0; _messageWidgetStore.GetNextNeedsUpdateMessage() is { } message;)
        {
            Draw(message);
            // The newest come first: one by one, the unread ones would run backwards under the eyes of whoever looks at their line.
            if (++drawn <= AmountOfMessagesToUpdateInFirstFrame || message.Time >= _unreadChatMessageSeparator?.Time) continue;
            for (var i = 0; i < AmountOfFramesToWaitBetweenMessageUpdate; i++) yield return null;
        }
        foreach (var request in _messageWidgetStore.GetAllGiftingRequestMessages()) _messageWidgetStore.GetWidget<ChatGiftingRequestWidget>(request)?.RefreshOwnedAmount();
        // Whoever reads the newest messages wants to see the next ones, too.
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
            // What cannot be read is left out.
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

    /// <returns>None when the chat is full of newer messages.</returns>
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

    /// <summary>The beginning of the chat comes first.</summary>
    private void MoveToPlace(IGuildChatMessage message, ChatMessageWidget widget)
    {
        if (_messageWidgetStore.GetWidgetSortIndex(message) is { } place) widget.Transform.SiblingIndex = place + 1;
    }
}
