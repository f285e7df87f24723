/*
 * Shows one guild quest as a row with a pooled header, a widget for each task, and a button that
 * either claims the rewards or leads to a task. Show rebuilds the row, while UpdateProgress
 * refreshes it in place and falls back to Show when the number of tasks differs or there is no
 * header. Both keep the latest model in _quest, which the tap handlers read. ReturnToPool drops
 * it, so that later taps do nothing.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A quest of the guild, which its members work on together.</summary>
public sealed class GuildQuestWidget : PoolableWidget
{
    private const float ActWidth = 260;

    /// <summary>
    /// In the same order as the quest's tasks: UpdateProgress pairs widget i with task i.
    /// </summary>
    private readonly List<QuestTaskWidget> _taskWidgets = [];
    private GuildQuestHeader? _header;
    private RectTransform _headerPlace = null!;
    private WidgetList<QuestTaskWidget> _tasks = null!;
    private TextLabel _type = null!;
    private Button _claimButton = null!;
    private Action? _onTimerFinished;
    /// <summary>
    /// Asked at the time of the tap, not in Show, so that a short block by the screen ends without
    /// a refresh of the row.
    /// </summary>
    private Func<bool> _canLeadAway = null!;
    private IGuildQuestModel? _quest;

    /// <summary>Marks a quest whose rewards need a purchase.</summary>
    private SceneObject _premium = null!;

    /// <param name="onTimerFinished">Called when the quest's time is over.</param>
    public void Show(IGuildQuestModel quest, Action? onTimerFinished, Func<bool> canLeadAway)
    {
        (_quest, _onTimerFinished, _canLeadAway) = (quest, onTimerFinished, canLeadAway);
        // Quests in other states are hidden, and the method ends before it takes widgets from the
        // pool.
        SceneObject.SetActive(quest.Status() is QuestStatus.Running or QuestStatus.FinishedButNotClaimed);
        if (!SceneObject.ActiveSelf) return;
        // Has to come before new widgets are fetched. Otherwise a second Show of 3 tasks would
        // leave 6 entries in the list, and UpdateProgress would see a wrong count.
        ReturnWidgets();
        _type.SceneObject.SetActive(quest.GetQuestType() != QuestType.Standard);
        KalnLocalization.Ui.QuestType(_type.Get<Localize>()!, quest.GetQuestType());
        _premium.SetActive(quest.IsLocked() && quest.GetQuestType() == QuestType.Premium);
        _header = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildQuestHeader>(), _headerPlace);
        _header.Show(quest, onTimerFinished);
        foreach (var task in quest.Tasks())
        {
            var widget = _tasks.Add();
            widget.Show(task, now => ViewCommandExecutor.ShowQuestQuickLinkPopup(quest, now));
            _taskWidgets.Add(widget);
        }
        UpdateClaimButton(quest);
    }

    public void UpdateProgress(IGuildQuestModel quest)
    {
        var tasks = quest.Tasks();
        if (tasks.Count != _taskWidgets.Count || _header == null)
        {
            Show(quest, _onTimerFinished, _canLeadAway);
            return;
        }
        // Tap handlers read this field, so they act on the new state and not on the model from
        // Show.
        _quest = quest;
        foreach (var (i, task) in tasks.Index()) _taskWidgets[i].UpdateProgress(task);
        UpdateClaimButton(quest);
        _header.UpdateContent(quest);
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        (_header, _quest) = (null, null);
        _taskWidgets.Clear();
    }

    protected override void Build()
    {
        this.AsRow(18, "line");
        var middle = Stack(this, 10).Grow();
        _type = Text("", "caption", middle).In("gold");
        _type.SceneObject.Add<Localize>();
        var premium = Row(middle, 10);
        Sign("crown", "gold", premium, 40);
        Text("UI/QuestScreen_Unlock", "body", premium).In("gold");
        _premium = premium.SceneObject;
        _headerPlace = Stack(middle, 0).RectTransform;
        _tasks = new(this, Stack(middle, 8));
        var buttons = Stack(this, 10);
        // Equal minimum and preferred widths without flexibility keep the button column at 260;
        // the middle column grows into the rest.
        var size = buttons.SceneObject.Add<LayoutElement>();
        (size.MinWidth, size.PreferredWidth, size.FlexibleWidth) = (ActWidth, ActWidth, 0);
        _claimButton = Act("", "button", buttons, HandleOnClaimTapped).TellWhyNot(WhyNot);
        Act("UI/GuildMissions_Participants", "button.clear", buttons, HandleOnParticipationTapped, "people");
    }

    private void ReturnWidgets()
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _taskWidgets.Clear();
    }

    private void UpdateClaimButton(IGuildQuestModel quest)
    {
        // Also true for a quest without tasks, as TrueForAll holds for an empty list.
        var isDone = quest.Tasks().TrueForAll(task => task.IsCompleted());
        var canGo = !isDone && Player.FeatureUnlocker.HasUnlockedQuestQuickLinks();
        // Never true together with canGo, which needs an unfinished task. While contributions are
        // counted both are false, and the button is grey but still says claim.
        var canClaim = isDone && !IsBeingCounted(quest);
        this.Style(isDone ? "line.gold" : "line");
        _claimButton.Style(canClaim ? "button.green" : canGo ? "button.turquoise" : "button.off").Breathe(canClaim ? 0.02f : 0);
        _claimButton.GetInChildren<TextLabel>(inactive: true)[0].Say(canGo ? "UI/QuestScreen_GoTo" : "UI/QuestScreen_Claim");
        _claimButton.SceneObject.Name = canGo ? "UI/QuestScreen_GoTo" : "UI/QuestScreen_Claim";
    }

    /// <summary>Whether the server is still adding up the contributions of all members after the last task was done.</summary>
    private static bool IsBeingCounted(IGuildQuestModel quest) => quest.Status() == QuestStatus.FinishedButNotClaimed && !quest.HasClaimDate() && quest.Rewards().Count == 0;

    /// <summary>
    /// Null means that nothing blocks the quest. Counting is tested first, so a locked premium
    /// quest that is being counted gives the counting message.
    /// </summary>
    private static Action<Localize>? WhyLocked(IGuildQuestModel quest) => IsBeingCounted(quest) ? static label => label.Show("UI/GuildMissions_Counting") :
        quest.GetQuestType() is QuestType.Premium and var type && quest.IsLocked() ? label => KalnLocalization.Ui.QuestTypeLockedFlyout(label, type) : null;

    /// <summary>
    /// Gives the first reason that applies, or null when a tap can do something. An unfinished
    /// quest needs a reason only while quick links are locked, as the button could otherwise lead
    /// to a task.
    /// </summary>
    private Action<Localize>? WhyNot() => _quest is not { } quest ? null : WhyLocked(quest)
        ?? (quest.Status() == QuestStatus.FinishedButNotClaimed || Player.FeatureUnlocker.HasUnlockedQuestQuickLinks() ? null : static label => label.Show("UI/QuestScreen_Flyout_FinishQuestFirst"));

    /// <summary>
    /// A lock reason wins over claiming, and claiming over leading away. Only the last asks
    /// _canLeadAway, so the pause after a claim doesn't hold up the next claim.
    /// </summary>
    private void HandleOnClaimTapped()
    {
        if (_quest is not { } quest) return;
        if (WhyLocked(quest) is { } reason) FlyoutManager?.ShowGenericMessage(reason, _claimButton.SceneObject);
        else if (quest.Status() == QuestStatus.FinishedButNotClaimed) ViewCommandExecutor.ClaimGuildQuest(quest, _claimButton.Transform);
        else if (_canLeadAway()) ViewCommandExecutor.GoToFirstValidQuestTaskQuickLinkOrShowFlyout(quest, _claimButton.Transform);
    }

    private void HandleOnParticipationTapped()
    {
        if (_quest != null) ViewCommandExecutor.ShowGuildMissionInfoPopup(_quest, _onTimerFinished);
    }
}
