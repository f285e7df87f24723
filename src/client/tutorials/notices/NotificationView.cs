using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    private NotificationView? _notificationView;

    /// <summary>The view stays when scenes change, as the progress of a battle is shown after the return to the menus.</summary>
    public NotificationView notificationView
    {
        get
        {
            if (_notificationView != null) return _notificationView;
            _notificationView = NotificationView.Create();
            _notificationView.Init(this);
            return _notificationView;
        }
    }
}

/// <summary>
/// Shows short banners over the menus, one at a time: the progress of quests, achievements, gifts, and other messages. They appear where they cover neither texts nor controls, and wait if there is no such place.
/// </summary>
public sealed class NotificationView : Screen, IGuildGiftingDonationReceivedListener, IQuestProgressListener, IAchievementProgressListener
{
    private const int AmountOfQuestNotificationsToShow = 3, Order = 940;
    private const float NotificationTimeInSeconds = 3;
    private const int FramesBetweenLooks = 8;

    private const int SoonHours = 24, Finished = 1, TaskDone = 2, Soon = 100, Ordinary = 1000;

    private readonly Queue<ANotificationElement> _notificationsQueue = [];
    private readonly Dictionary<QuestId, int> _questsCounter = [];
    private PriorityQueue<PendingQuestProgressNotification> _pendingQuestsProgress = new(lowerValueMeansHigherPriority: true);
    private ANotificationElement? _activeElement;
    private RectTransform _notificationGroup = null!;
    private Vector2? _lastFound;
    private PageScreen? _stoodOn;

    private sealed record PendingQuestProgressNotification(IQuestModel QuestModel, QuestTask QuestTask, int ProgressChange);

    private UserProgression Player => Menus.Player;

    internal static NotificationView Create()
    {
        SceneObject place = new(nameof(NotificationView), typeof(Canvas)) { KeepAcrossScenes = true };
        var it = place.Add<NotificationView>();
        it.BuildCanvas(Order);
        it.Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        it._notificationGroup = At(Shape.New<RectTransform>("Banners", "", it), Align.LowerLeft, 0, 0, ANotificationElement.Width, ANotificationElement.Height);
        return it;
    }

    public override void Init(MenuSystems? services)
    {
        base.Init(services!);
        GuiId = GuiId.NotificationView;
        Player.guildProgression.SetGuildGiftingDonationReceivedListener(this);
        Player.questProgression.RegisterQuestProgressListener(this);
        Player.guildQuestProgression.RegisterQuestProgressListener(this);
        Player.AchievementProgression.RegisterAchievementProgressListener(this);
    }

    public override bool IsHidden() => false;
    protected override void HideInternal() => TrackGuiHide();

    public void ShowNotification(string text, MessageNotificationElement.MessageNotificationIconType iconType)
    {
        KalnViewLogger.Log("Notification: " + text, LogTopic.UI, LogLevel.Debug);
        ShowNotification(label => label.SetRawText(text), iconType);
    }

    public void ShowNotification(Action<Localize> localizeAction, MessageNotificationElement.MessageNotificationIconType iconType)
    {
        var banner = Take<MessageNotificationElement>();
        banner.Configure(localizeAction, iconType);
        QueueNotification(banner);
    }

    /// <summary>For developers only, as the next two methods.</summary>
    public void ShowDevInfoNotification(string text) => ShowDev(text);
    public void ShowDevWarningNotification(string text) => ShowDev(ColorText(text, "FF9900FF"));
    public void ShowDevErrorNotification(string text) => ShowDev(ColorText(text, "FF2211FF"));
    public static string ColorText(string text, string hexColor) => $"<color=#{hexColor}>{text}</color>";

    public void ShowQuestNotification(IQuestModel questModel, QuestTask questTask, int progressChange)
    {
        // Waiting banners about the same task are combined with this one.
        foreach (var banner in _notificationsQueue.ToArray())
        {
            _notificationsQueue.Dequeue();
            if (banner is QuestNotificationElement older && older.IsSameQuestAndTask(questModel, questTask))
            {
                progressChange += older.ProgressChange;
                older.ReturnToPool();
            }
            else _notificationsQueue.Enqueue(banner);
        }
        var element = Take<QuestNotificationElement>();
        element.Show(questModel, questTask, progressChange, ColorOf(questModel));
        QueueNotification(element);
    }

    public void ShowQuestAddedNotification(IQuestModel questModel)
    {
        var element = Take<QuestAddedNotificationElement>();
        element.Show(questModel, IsOfSeason(questModel) ? "UI/SeasonalEvent_QuestNotification_newMission" : "UI/Notification_QuestAdded", ColorOf(questModel));
        QueueNotification(element);
    }

    public void ShowAchievementNotification(IAchievementModel achievementModel)
    {
        var element = Take<AchievementNotificationElement>();
        element.Show(achievementModel);
        QueueNotification(element);
    }

    public void HandleQuestProgressUpdated(IQuestModel questModel, QuestTask questTask, int progressChange)
    {
        var priority = GetPriority(questModel, questTask);
        if (questModel.GetGroup() != "loyalty_program") _pendingQuestsProgress.Enqueue(new(questModel, questTask, progressChange), priority);
    }

    public void HandleQuestProgressFinished()
    {
        // A single remaining quest is shown as well, as the message about it would need the same room.
        var amount = _pendingQuestsProgress.Count == AmountOfQuestNotificationsToShow + 1 ? AmountOfQuestNotificationsToShow + 1 : AmountOfQuestNotificationsToShow;
        HashSet<QuestId> shown = [];
        for (; amount > 0 && _pendingQuestsProgress.Count > 0; amount--)
        {
            var next = _pendingQuestsProgress.Dequeue();
            shown.Add(next.QuestModel.Id);
            _questsCounter[next.QuestModel.Id] = _questsCounter.GetValueOrDefault(next.QuestModel.Id) + 1;
            ShowQuestNotification(next.QuestModel, next.QuestTask, next.ProgressChange);
        }
        // Several tasks or battles may have changed the same quest, which counts once.
        var left = (_pendingQuestsProgress.GetAllElements() ?? []).Select(it => it.QuestModel.Id).Distinct().Count(it => !shown.Contains(it));
        _pendingQuestsProgress.Clear();
        if (left > 0) ShowNotification(label => KalnLocalization.Ui.Notification_AdditionalMissionsAmount(label, left), MessageNotificationElement.MessageNotificationIconType.Quests);
    }

    public void HandleQuestAdded(IQuestModel questModel)
    {
        if (questModel.Status() == QuestStatus.Unknown || questModel is IGuildQuestModel) return;
        if (IsOfBattlePass(questModel))
        {
            // A new pass has many quests at once, which its page shows.
            var isNewPass = questModel.GetTimeSinceLiveEventStart() < TimeSpan.FromMinutes(1);
            if (isNewPass || Player.BattlePassProgression.IsQuestGroupCategory(questModel.GetGroup(), QuestTimeUnit.seasonal)) return;
        }
        ShowQuestAddedNotification(questModel);
    }

    public void OnAchievementBecameClaimable(IAchievementModel achievement) => ShowAchievementNotification(achievement);

    public void HandleGuildGiftingDonationReceived(string upgradeId, int amount, string? playerName)
    {
        ShowNotification(
            label => KalnLocalization.Notifications.GuildGiftingDonationReceived(label, upgradeId, amount, string.IsNullOrEmpty(playerName) ? KalnLocalization.Guilds.NotInGuildPlayerName() : playerName),
            MessageNotificationElement.MessageNotificationIconType.Guild);
        // The pages are updated, as the player may be waiting for the gift there.
        Menus.Refresh();
        Menus.craftableUpgrades.Try(popup => popup.Refresh(goToParentIfParentIsRefreshable: false));
        Menus.applyUpgrade.Try(popup => popup.Refresh());
    }

    /// <summary>Removes all waiting banners. The one on the screen stays.</summary>
    public void ClearPendingNotifications()
    {
        while (_notificationsQueue.TryDequeue(out var banner)) banner.ReturnToPool();
    }

    public void SetDepth(float depth) => _notificationGroup.LocalPosition = _notificationGroup.LocalPosition with { Z = depth };

    /// <summary>Whether banners can be shown. They wait during battles, while a scene is loading, and while a popup, a reward or a tutorial is open.</summary>
    private bool IsQuiet => !Loader.IsLoading() && !RunningBattle.IsActive && Menus.PageOnTop?.HasBanners == true && Globals.Get()?.tutorialManager?.IsTutorialInSight() != true;

    protected override void OnFrame()
    {
        if (_activeElement is { HasPlace: true } banner && Menus.PageOnTop != _stoodOn)
        {
            // The page has changed, so the banner needs another place. Until one is found, taps go through it.
            (banner.HasPlace, _lastFound) = (false, null);
            banner.LetTapsThrough();
        }
        // The waiting time does not count in battles and while banners are switched off.
        if (!RunningBattle.IsActive && !Player.FeatureUnlocker.IsSilentModeEnabled())
            foreach (var waiting in _notificationsQueue) waiting.Waited += Clock.RealDelta;
        if (Clock.Frame % FramesBetweenLooks != 0) return;
        if (_activeElement == null) ShowNext();
        else KeepClear(_activeElement);
    }

    /// <summary>Hides the banner if it covers something on a changed page. It is shown again where there is room.</summary>
    private void KeepClear(ANotificationElement banner)
    {
        if (!banner.IsStillValidNotification()) banner.Dismiss();
        List<Rect> taken = IsQuiet ? BannerPlace.Taken(this) : [];
        if (IsQuiet && banner.HasPlace && BannerPlace.IsFree(_notificationGroup.OnScreen(), taken)) return;
        banner.HasPlace = false;
        if (IsQuiet && banner is { IsGone: true, WasRead: true })
        {
            banner.Dismiss();
            return;
        }
        if (!IsQuiet || !banner.IsGone || !(banner.HasPlace = TakePlace(taken))) return;
        banner.Refresh();
    }

    private bool TakePlace(List<Rect> taken)
    {
        var scale = Get<Canvas>()!.ScaleFactor;
        var (found, before) = (BannerPlace.Find(new Vector2(ANotificationElement.Width, ANotificationElement.Height) * scale, taken), _lastFound);
        _lastFound = found;
        // The place is only used if it is found twice, as a page that has just opened is still moving.
        if (found is not { } place || found != before) return false;
        (_notificationGroup.AnchoredPosition, _stoodOn) = (place / scale, Menus.PageOnTop);
        return true;
    }

    private void ShowDev(string text)
    {
        if (Menus.Settings?.AllowCheatMode == true) ShowNotification(text, MessageNotificationElement.MessageNotificationIconType.Default);
    }

    private T Take<T>() where T : ANotificationElement
    {
        var banner = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<T>(ANotificationElement.Width, ANotificationElement.Height), _notificationGroup);
        banner.Configure(NotificationTimeInSeconds, () => RemoveNotification(banner));
        return banner;
    }

    private void QueueNotification(ANotificationElement banner)
    {
        banner.SceneObject.SetActive(false);
        _notificationsQueue.Enqueue(banner);
        ShowNext();
    }

    private void ShowNext()
    {
        if (Player.FeatureUnlocker.IsSilentModeEnabled() || _activeElement is { IsClosed: false }) return;
        while (_notificationsQueue.TryPeek(out var next) && !next.IsStillValidNotification()) _notificationsQueue.Dequeue().ReturnToPool();
        if (_notificationsQueue.Count == 0 || !IsQuiet || !TakePlace(BannerPlace.Taken(this))) return;
        _activeElement = _notificationsQueue.Dequeue();
        TrackGuiShow();
        _activeElement.SceneObject.SetActive(true);
        _activeElement.Begin();
        SoundPlayer.Instance?.OnNotification();
    }

    private void RemoveNotification(ANotificationElement banner)
    {
        if (banner == _activeElement) _activeElement = null;
        banner.ReturnToPool();
    }

    /// <summary>Returns the order of a banner: finished quests come first, then those that end soon, then those that were shown least.</summary>
    private long GetPriority(IQuestModel quest, QuestTask task)
    {
        if (quest.Status() == QuestStatus.FinishedButNotClaimed) return Finished;
        if (quest.Status() == QuestStatus.Running && task.IsCompleted()) return TaskDone;
        var left = quest.GetValidUntil() - TimeManager.ServerTimeUtc();
        return left < TimeSpan.FromHours(SoonHours) ? Soon + (int)left.Value.TotalHours : Ordinary + _questsCounter.GetValueOrDefault(quest.Id);
    }

    private bool IsOfBattlePass(IQuestModel quest) => Player.questProgression.IsPartOfLiveEvent<BattlePassEventModuleData>(quest.Id);
    private bool IsOfSeason(IQuestModel quest) => Player.questProgression.IsPartOfLiveEvent<SeasonalEventModuleData>(quest.Id);
    private Color ColorOf(IQuestModel quest) => IsOfBattlePass(quest) ? Theme.Color("gold") : !IsOfSeason(quest) ? Theme.Color("own+50")
        : SeasonLook.Of(Player.SeasonalEventProgression.GetEventTheme())?.Light ?? Theme.Color("violet");
}

/// <summary>One banner. It disappears after its time, or with a tap.</summary>
public abstract class ANotificationElement : PoolableWidget
{
    internal const float Width = 590, Height = 128;
    private const float FadeIn = 4, FadeOut = 8, SlideFrom = 40, Fresh = 60;

    private CanvasGroup _canvasGroup = null!;
    private RectTransform _card = null!;
    private Action? _onCloseCallback;
    private float _timeToLive, _seen;
    private bool _dismissed, _started;

    public bool IsClosed { get; private set; }

    /// <summary>Whether there is a place for the banner. Without one it is hidden, and its time stands still.</summary>
    internal bool HasPlace { get; set; } = true;
    internal bool IsGone => _canvasGroup.Alpha <= 0;

    /// <summary>The seconds in which there was no place for the banner.</summary>
    internal float Waited { get; set; }

    /// <summary>Whether the banner has not waited for too long. After a minute on other pages, the player no longer knows the reason for a quest's progress.</summary>
    protected bool IsFresh => Waited < Fresh;

    /// <summary>Whether the banner was seen long enough, so that it is not shown again after a change of the page.</summary>
    internal bool WasRead => _seen > _timeToLive / 2 && !HasNews;
    protected virtual bool HasNews => false;
    protected Image Icon { get; private set; } = null!;
    protected RectTransform Words { get; private set; } = null!;

    public void Configure(float timeToLive, Action onCloseCallback)
    {
        (_dismissed, _started, IsClosed, HasPlace, _canvasGroup.Alpha) = (false, false, false, true, 0);
        (_timeToLive, _onCloseCallback, _canvasGroup.BlocksRaycasts, _seen, Waited) = (timeToLive, onCloseCallback, false, 0, 0);
    }

    /// <summary>Called when the banner's turn has come.</summary>
    public virtual void Begin()
    {
        _started = true;
        Refresh();
    }

    /// <summary>Called before the banner is shown, maybe long after it was created.</summary>
    public virtual void Refresh() => _seen = 0;

    /// <summary>Whether the message of the banner is still true.</summary>
    public virtual bool IsStillValidNotification() => true;
    public virtual void Cleanup() { }
    public void Dismiss() => _dismissed = true;
    internal void LetTapsThrough() => _canvasGroup.BlocksRaycasts = false;
    public void OnClick() => Dismiss();

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        // The pool does not keep the banner's position, so it is set here. Otherwise half of the banner would be outside of its free place.
        At(this, Align.LowerLeft, 0, 0, Width, Height);
        Cleanup();
        (IsClosed, _dismissed, _started) = (false, false, false);
    }

    protected override void Build()
    {
        _canvasGroup = SceneObject.Add<CanvasGroup>();
        var card = Row(this, 16, "sheet");
        card.Padding = new(20, 22, 14, 14);
        card.Stretch();
        _card = card.RectTransform;
        Icon = Sign("quest", "gold", card, 64);
        Words = Stack(card, 6).Grow().RectTransform;
        card.Tap(OnClick);
    }

    protected override void OnFrame()
    {
        if (!_started) return;
        if (HasPlace && (_seen += Clock.RealDelta) > _timeToLive) Dismiss();
        _canvasGroup.Alpha = Math.Clamp(_canvasGroup.Alpha + (_dismissed || !HasPlace ? -FadeOut : FadeIn) * Clock.RealDelta, 0, 1);
        // A hidden banner catches no taps.
        _canvasGroup.BlocksRaycasts = HasPlace && !_dismissed;
        _card.AnchoredPosition = new(0, (1 - _canvasGroup.Alpha) * SlideFrom);
        if (_dismissed && _canvasGroup.Alpha <= 0) Close();
    }

    private void Close()
    {
        Cleanup();
        (_dismissed, _started, IsClosed) = (false, false, true);
        _onCloseCallback?.Invoke();
    }
}

/// <summary>A banner with a sentence.</summary>
public sealed class MessageNotificationElement : ANotificationElement
{
    public enum MessageNotificationIconType { Default = 0, Guild = 1, Quests = 2 }

    private Localize _notificationLocalize = null!;
    private MessageNotificationIconType _iconType;

    public override bool IsStillValidNotification() => _iconType != MessageNotificationIconType.Quests || IsFresh;

    public void Configure(Action<Localize> localizeAction, MessageNotificationIconType iconType)
    {
        _iconType = iconType;
        localizeAction(_notificationLocalize);
        Icon.Sprite = Theme.Icon(iconType switch { MessageNotificationIconType.Guild => "guild", MessageNotificationIconType.Quests => "quest", _ => "info" });
    }

    protected override void Build()
    {
        base.Build();
        _notificationLocalize = Text("", "body", Words).SceneObject.Add<Localize>();
    }
}

/// <summary>The base of banners about a quest.</summary>
public abstract class AQuestNotificationElement : ANotificationElement
{
    private const float AnimationDelay = 0.5f;

    protected IQuestModel? _quest;
    private Localize _questTitle = null!;
    private Countdown _questTimedComponent = null!;

    /// <summary>A quest that no longer exists has no tasks, for instance after its pass was finished early.</summary>
    public override bool IsStillValidNotification() => _quest != null && _quest.Tasks().Count > 0 && _quest.IsStillValid(Player.TimeSource) && !_quest.IsClaimed();

    public override void Begin()
    {
        base.Begin();
        _questTimedComponent.Show(_quest!.GetValidUntil(), Player.TimeSource, KalnLocalization.Ui.QuestScreen_TimedQuestTimer);
    }

    public override void Cleanup()
    {
        if (_questTimedComponent != null) _questTimedComponent.SceneObject.SetActive(false);
    }

    protected bool IsOf(IQuestModel quest) => _quest?.Id.Equals(quest.Id) == true;

    protected void Show(IQuestModel quest, Color color)
    {
        _quest = quest;
        KalnLocalization.Ui.QuestScreen_QuestLocalization(_questTitle, quest);
        KalnWidgets.ShowQuestIcon(quest, Icon, color);
    }

    protected override void Build()
    {
        base.Build();
        var head = Row(Words, 12);
        _questTitle = Text("", "heading", head).Grow().SceneObject.Add<Localize>();
        _questTimedComponent = Countdown.On(Text("", "caption", head).In("muted+20"));
    }

    /// <summary>Fills the bar after a short delay. Its number is the final one from the start, as the player may only glance at it.</summary>
    internal static void Fill(RectProgressBar bar, int from, int to, int max)
    {
        bar.Init(max);
        bar.Text.Text = Numbers.Write(to, max);
        bar.ImmediatelySetValue(from);
        bar.AnimateToValue(to, delay: AnimationDelay);
    }
}

/// <summary>A banner about the progress of a quest.</summary>
public sealed class QuestNotificationElement : AQuestNotificationElement
{
    internal const float BarWidth = 150, TwoLines = 50;

    private QuestTask _task;
    private Localize _description = null!;
    private RectProgressBar _progressBar = null!;

    public int ProgressChange { get; private set; }

    /// <summary>The progress is old if the quest has gone on to its next step. A reward that waits is always shown.</summary>
    public override bool IsStillValidNotification() => base.IsStillValidNotification() && Now != null && (IsFresh || _quest!.Status() == QuestStatus.FinishedButNotClaimed);

    public void Show(IQuestModel quest, QuestTask task, int progressChange, Color color)
    {
        Show(quest, color);
        (_task, ProgressChange) = (task, progressChange);
    }

    public bool IsSameQuestAndTask(IQuestModel quest, QuestTask task) => IsOf(quest) && task.TaskType() == _task.TaskType();

    protected override bool HasNews => Now is { } now && now.CurrentProgress() != _task.CurrentProgress();

    public override void Refresh()
    {
        base.Refresh();
        var before = _task.CurrentProgress() - ProgressChange;
        _task = Now ?? _task;
        ProgressChange = Math.Max(0, _task.CurrentProgress() - before);
        KalnLocalization.Ui.QuestScreen_QuestLocalization(_description, _task.CurrentProgress(), _task.MaxProgress(), _task.DescriptionLocalizationKey(), _task.TaskParameters());
        Fill(_progressBar, _task.CurrentProgress() - ProgressChange, _task.CurrentProgress(), _task.MaxProgress());
    }

    /// <summary>The present state of the task; null if the quest no longer has it.</summary>
    private QuestTask? Now => _quest?.Tasks().Where(it => it.TaskType() == _task.TaskType() && it.MaxProgress() == _task.MaxProgress() && it.DescriptionLocalizationKey() == _task.DescriptionLocalizationKey())
        .Select(it => (QuestTask?)it).FirstOrDefault();

    protected override void Build()
    {
        base.Build();
        var row = Row(Words, 16);
        var text = Text("", "caption", row).In("muted+30").Size(BarWidth, TwoLines).Grow();
        (text.MinSize, text.MaxSize) = (18, text.FontSize);
        _description = text.SceneObject.Add<Localize>();
        _progressBar = Progress(row).Size(BarWidth, 34);
    }
}

/// <summary>A banner about a new quest.</summary>
public sealed class QuestAddedNotificationElement : AQuestNotificationElement
{
    private TextLabel _questSubTitle = null!;

    public void Show(IQuestModel quest, string subTitle, Color color)
    {
        Show(quest, color);
        _questSubTitle.Say(subTitle);
    }

    protected override void Build()
    {
        base.Build();
        _questSubTitle = Text("", "body", Words).In("gold");
    }
}

/// <summary>A banner about an achievement that can be claimed.</summary>
public sealed class AchievementNotificationElement : ANotificationElement
{
    private Localize _title = null!, _description = null!;
    private RectProgressBar _bar = null!;

    private IAchievementModel? _achievement;
    private int _milestone;

    /// <summary>The banner is no longer needed after the reward was claimed.</summary>
    public override bool IsStillValidNotification() => _achievement is { } it && it.GetCurrentMilestoneIndex() == _milestone && !it.GetCurrentMilestone().IsClaimed();

    public override void Begin()
    {
        base.Begin();
        var needed = _achievement!.GetCurrentMilestone().GetNeededProgress();
        AQuestNotificationElement.Fill(_bar, 0, needed, needed);
    }

    public void Show(IAchievementModel model)
    {
        (_achievement, _milestone) = (model, model.GetCurrentMilestoneIndex());
        var milestone = model.GetCurrentMilestone();
        KalnLocalization.Ui.AchievementTitle(_title, model.Id, model.GetCurrentMilestoneIndex(), model.GetAmountOfAllMilestones());
        KalnLocalization.Ui.AchievementDescription(_description, milestone.TaskId, model.GetDescriptionLocalizationParameters());
        (Icon.Sprite, Icon.Color) = (Theme.Icon("star"), Theme.Color("gold"));
    }

    protected override void Build()
    {
        base.Build();
        _title = Text("", "heading", Words).SceneObject.Add<Localize>();
        var row = Row(Words, 16);
        var text = Text("", "caption", row).In("muted+30").Size(QuestNotificationElement.BarWidth, QuestNotificationElement.TwoLines).Grow();
        (text.MinSize, text.MaxSize) = (18, text.FontSize);
        _description = text.SceneObject.Add<Localize>();
        _bar = Progress(row).Size(QuestNotificationElement.BarWidth, 34);
    }
}
