using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Where a list has its quests from, and what its page does with them.</summary>
/// <param name="Refresh">Shows the page anew, and the list with it.</param>
public sealed record QuestSource(
    Func<StateOfInitialLoading> GetStateOfInitialLoading, Func<List<IQuestModel>> GetQuests, Action DoInitialFetchOfState, Action RefreshStaleStateIfNeeded, Action<List<IQuestModel>> SortQuests,
    Action Refresh)
{
    /// <summary>Also hears whether others have come, or any has changed. Without one to look at, the list then begins at its top again.</summary>
    public Func<List<IQuestModel>, bool, IQuestModel?>? GetQuestToScrollTo { get; init; }
    public Action? ResetNumberOfNewQuestsForGreenDot { get; init; }
    public Action<IQuestModel>? OnClaimLevelUpFirst { get; init; }
    public bool BlockClaimOnQuestLevelUpAvailable { get; init; }
    public Action<Localize, QuestType>? QuestTypeLockedFlyoutLocalizeCallback { get; init; }
    public Func<QuestType, bool>? TryHandleQuestTypeLocked { get; init; }
}

/// <summary>Quests of any source. The list sees by itself when others have come.</summary>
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

    /// <summary>The page says so, and offers another attempt.</summary>
    private bool _hasFailed;
    private bool _mayHaveNew, _hasChanged, _isStale;

    /// <summary>For what comes after the quests.</summary>
    public RectTransform End { get; private set; } = null!;

    /// <param name="parent">A stack in which the list takes the height that is left over.</param>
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

    /// <param name="startLoadingAfterErrorAutomatically">The player has just come, or asks for it.</param>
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

    /// <summary>Nothing happens for one that is not in the list.</summary>
    public void AnimateAllRewardsTowardsResourceBar(IQuestModel quest) => _shown.Find(it => it.Quest.Id == quest.Id)?.AnimateAllRewardsTowardsResourceBar();

    /// <summary>To be called as long as the player looks at the list.</summary>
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

    /// <summary>The server may know of other progress, which is no reason to move the list.</summary>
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

    /// <summary>Changes when another quest has come, one is due, or a lesson is over.</summary>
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

/// <summary>A few quests as a part of another page, which tells when it wants them shown.</summary>
public sealed class SimpleQuestListContainer : Behaviour
{
    private WidgetList<QuestWidget> _quests = null!;
    private SceneObject? _noQuestsContent;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private bool _hideWholeElementIfNoQuests;

    /// <param name="noQuestsTerm">Stands there when there are none; without it the whole part goes.</param>
    public static SimpleQuestListContainer Create(IWidgetOwner owner, EngineObject parent, IViewCommandExecutor viewCommandExecutor, string? noQuestsTerm = null)
    {
        var stack = Stack(parent, 12);
        var it = stack.SceneObject.Add<SimpleQuestListContainer>();
        (it._viewCommandExecutor, it._hideWholeElementIfNoQuests) = (viewCommandExecutor, noQuestsTerm == null);
        if (noQuestsTerm != null) it._noQuestsContent = Text(noQuestsTerm, "body.center", stack).SceneObject;
        it._quests = new(owner, Stack(stack, 12));
        return it;
    }

    /// <summary>In place of those that it has.</summary>
    /// <param name="onDue">Another quest has come, or the time of one is up.</param>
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
