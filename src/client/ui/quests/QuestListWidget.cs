using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The data of a quest list, and the actions of its page.</summary>
/// <param name="Refresh">Fills the page again, including the list.</param>
public sealed record QuestSource(
    Func<StateOfInitialLoading> GetStateOfInitialLoading, Func<List<IQuestModel>> GetQuests, Action DoInitialFetchOfState, Action RefreshStaleStateIfNeeded, Action<List<IQuestModel>> SortQuests,
    Action Refresh)
{
    /// <summary>Finds the quest to which the list scrolls; also gets whether the quests have changed. If it returns null after a change, the list scrolls to its top.</summary>
    public Func<List<IQuestModel>, bool, IQuestModel?>? GetQuestToScrollTo { get; init; }
    public Action? ResetNumberOfNewQuestsForGreenDot { get; init; }
    public Action<IQuestModel>? OnClaimLevelUpFirst { get; init; }
    public bool BlockClaimOnQuestLevelUpAvailable { get; init; }
    public Action<Localize, QuestType>? QuestTypeLockedFlyoutLocalizeCallback { get; init; }
    public Func<QuestType, bool>? TryHandleQuestTypeLocked { get; init; }
}

/// <summary>A list of quests from any source. It notices by itself when quests have changed.</summary>
public sealed class QuestListWidget : Behaviour
{
    private const float LoadingSize = 420;

    private readonly List<QuestWidget> _shown = [];
    private readonly IntervalScheduler _looks = new(1);
    private QuestSource _source = null!;
    private IWidgetOwner _owner = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<QuestWidget> _quests = null!;
    private SceneObject _noQuests = null!;
    private LoadingViewManager _loading = null!;
    private int? _seen;

    /// <summary>Whether loading has failed, which is shown with a button to try again.</summary>
    private bool _hasFailed;
    private bool _mayHaveNew, _hasChanged, _isStale;

    /// <summary>The place for content below the quests.</summary>
    public RectTransform End { get; private set; } = null!;

    /// <param name="parent">A layout in which the list takes the remaining height.</param>
    public static QuestListWidget Create(IWidgetOwner owner, EngineObject parent, QuestSource source)
    {
        var noQuests = Text("UI/QuestScreen_NoQuests", "body.center", parent);
        var grid = Scroll(parent);
        var scroll = grid.GetInParents<ScrollRect>(true)!;
        var it = scroll.SceneObject.Add<QuestListWidget>();
        (it._owner, it._source, it._scroll, it._noQuests, it._quests) = (owner, source, scroll, noQuests.SceneObject, new(owner, grid));
        it._loading = LoadingViewManager.Create(scroll, LoadingSize);
        it.End = Stack(grid).RectTransform;
        it.End.SceneObject.SetActive(false);
        GlobalEvents.onGameStateSynced += it.HandleOnGameStateSynced;
        return it;
    }

    /// <param name="startLoadingAfterErrorAutomatically">Whether to try again after an error, because the player has just come or asks for it.</param>
    public void Show(bool startLoadingAfterErrorAutomatically)
    {
        _shown.Clear();
        _mayHaveNew = true;
        _looks.Restart();
        var state = _source.GetStateOfInitialLoading();
        var isThere = state.HasData || state.LoadingState == LoadingState.IsDone;
        if (!isThere) Load(state.LoadingState, startLoadingAfterErrorAutomatically);
        else
        {
            _loading.SetLoadingState(false);
            _source.RefreshStaleStateIfNeeded();
        }
        var quests = isThere ? _source.GetQuests() : [];
        _source.SortQuests(quests);
        _noQuests.SetActive(isThere && quests.Count == 0);
        HashSet<QuestId> known = [];
        foreach (var quest in quests)
        {
            if (!known.Add(quest.Id))
            {
                QMLogger.LogWarning($"[QuestScreen] Duplicate quest: {quest.Id.GetStringValue()}");
                continue;
            }
            var widget = _quests.Add();
            widget.Show(new(
                quest, _source.Refresh, () => _source.OnClaimLevelUpFirst?.Invoke(quest), _source.BlockClaimOnQuestLevelUpAvailable, _source.QuestTypeLockedFlyoutLocalizeCallback, _source.TryHandleQuestTypeLocked));
            widget.TaughtAs(TutorialType.QuestOnTopOfTheList).Get<TutorialElement>()!.Enabled = _shown.Count == 0;
            _shown.Add(widget);
            if (IsBeingReplaced(quest)) QMLogger.LogDebug($"Adding {quest.Id.GetStringValue()} to quests currently being replaced");
        }
        End.SiblingIndex = int.MaxValue;
        (_seen, _isStale) = (Describe(), false);
        _source.ResetNumberOfNewQuestsForGreenDot?.Invoke();
        if (_source.GetQuestToScrollTo?.Invoke(quests, _hasChanged) is { } wanted) ScrollToQuest(wanted);
        else if (_hasChanged) ScrollToTop();
        _hasChanged = false;
    }

    public List<IQuestModel> GetDisplayedQuests() => _shown.ConvertAll(it => it.Quest);

    public void ScrollToQuest(IQuestModel quest)
    {
        if (_shown.Find(it => it.Quest.Id == quest.Id) is { } widget) _scroll.ScrollVerticallyToElementAnimated(widget.RectTransform);
    }

    public void ScrollToTop() => _scroll.ScrollToTop();

    /// <summary>Lets the rewards of a quest fly to their counters. Does nothing for a quest that is not in the list.</summary>
    public void AnimateAllRewardsTowardsResourceBar(IQuestModel quest) => _shown.Find(it => it.Quest.Id == quest.Id)?.AnimateAllRewardsTowardsResourceBar();

    /// <summary>Animates new quests. Has to be called regularly while the list is visible.</summary>
    public void AnimateNewQuests()
    {
        if (!_mayHaveNew) return;
        _mayHaveNew = false;
        foreach (var quest in _shown) quest.AnimateNewQuestIfNecessary();
    }

    protected override void OnFrame()
    {
        if (!_looks.IsScheduled()) return;
        _hasChanged = Describe() != _seen;
        if (_hasChanged || _isStale) _source.Refresh();
    }

    protected override void OnDestroyed() => GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;

    /// <summary>The server may have sent other progress. The list is updated, but does not scroll.</summary>
    private void HandleOnGameStateSynced() => _isStale = true;

    private void Load(LoadingState state, bool startAfterError)
    {
        _loading.Init(_owner.GuiId, _owner.WidgetPool, () =>
        {
            _source.DoInitialFetchOfState();
            _source.Refresh();
        });
        var hadFailed = _hasFailed;
        _hasFailed = state == LoadingState.HasError && !startAfterError;
        if (_hasFailed)
        {
            _loading.SetLoadingState(true, "UI/QuestScreen_Loading_Error", showRetryButton: true, immediately: true);
            return;
        }
        if (!_loading.IsLoading || hadFailed) _loading.SetLoadingState(true, "UI/QuestScreen_Loading");
        if (state is LoadingState.BeforeLoading or LoadingState.HasError) _source.DoInitialFetchOfState();
    }

    internal static bool IsBeingReplaced(IQuestModel quest) =>
        quest.Status() is QuestStatus.ClaimedAndWaitingToBeReplaced or QuestStatus.BeingReplacedByPlayer || quest.IsClaimedAndDateForNewQuestRanOut();

    /// <summary>A hash that changes when a quest has come, one is due, or a tutorial has ended.</summary>
    private int Describe()
    {
        var (description, state) = (new HashCode(), _source.GetStateOfInitialLoading());
        description.Add(state);
        description.Add(_shown.Count > 0 && _shown[0].HasQuickLinks);
        if (state.HasData)
            foreach (var quest in _source.GetQuests())
            {
                description.Add(quest.Id);
                description.Add(quest.Status());
                if (!IsBeingReplaced(quest)) continue;
                var hasReplacements = quest.HasReplacements();
                QMLogger.LogDebug($"Quest {quest.Id.GetStringValue()}{quest.Name().GetValue()} is being replaced. Has replacements yet? {hasReplacements}");
                description.Add(hasReplacements);
            }
        return description.ToHashCode();
    }
}

/// <summary>A few quests on another page, which decides when they are shown.</summary>
public sealed class SimpleQuestListContainer : Behaviour
{
    private WidgetList<QuestWidget> _quests = null!;
    private SceneObject? _noQuestsContent;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private bool _hideWholeElementIfNoQuests;

    /// <param name="noQuestsTerm">The term that is shown when there are no quests; null to hide the whole part.</param>
    public static SimpleQuestListContainer Create(IWidgetOwner owner, EngineObject parent, IViewCommandExecutor viewCommandExecutor, string? noQuestsTerm = null)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<SimpleQuestListContainer>();
        (it._viewCommandExecutor, it._hideWholeElementIfNoQuests) = (viewCommandExecutor, noQuestsTerm == null);
        if (noQuestsTerm != null) it._noQuestsContent = Text(noQuestsTerm, "body.center", stack).SceneObject;
        it._quests = new(owner, Stack(stack, 12));
        return it;
    }

    /// <summary>Replaces the shown quests.</summary>
    /// <param name="onDue">Called when a new quest has come or the time of one is over.</param>
    public void ShowQuests(List<IQuestModel> quests, Action? onDue = null)
    {
        SceneObject.SetActive(quests.Count > 0 || !_hideWholeElementIfNoQuests);
        _noQuestsContent?.SetActive(quests.Count == 0);
        foreach (var widget in GetInChildren<QuestWidget>(inactive: true)) widget.ReturnToPool();
        foreach (var quest in quests) _quests.Add().Show(new(quest, onDue, OnClaimLevelUpFirst: OnQuestClaimLevelUpFirst, BlockClaimOnQuestLevelUpAvailable: true));
    }

    private void OnQuestClaimLevelUpFirst() => _viewCommandExecutor.ShowGenericMessagePopup(
        KalnLocalization.Ui.QuestScreenPopup_ClaimChestFirst_Title, KalnLocalization.Ui.QuestScreenPopup_ClaimChestFirst_Text, null,
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.QuestScreenPopup_ClaimChestFirst_ButtonLink, () =>
        {
            _viewCommandExecutor.CloseGenericMessagePopup();
            _viewCommandExecutor.ToQuests(true);
        }),
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.CancelButton, _viewCommandExecutor.CloseGenericMessagePopup));
}
