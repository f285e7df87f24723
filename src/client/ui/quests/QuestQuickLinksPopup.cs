/*
 * Leads the player from a quest's task to a place where it can be done. GetPlacesOf collects and
 * orders the places, and both the popup and the direct link of ViewCommandExecutor build on it.
 * The popup shows one task at a time and lists its places; a tap on one hides the popup and hands
 * the place to ViewCommandExecutor. The direct link tries the places of the open tasks in order
 * and falls back to the popup if none can be reached. Whoever calls GetPlacesOf gives the list
 * back to ListPool after use.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first access and then kept, so later calls get the same menu.
    /// </summary>
    public IMenu<QuestQuickLinksPopup> questQuickLinks => field ??= Create<QuestQuickLinksPopup>();

    /// <summary>Finds the places where a task can be done.</summary>
    public IQuestQuickLinksWidgetUtil questQuickLinksWidgetUtil => field ??= new QuestQuickLinksWidgetUtil(
        Player.whereToFindUtil, Player.LinearHeroEventProgression, Player.WavesProgression, Player.TimeSource, Player.LegendaryEventProgression, KalnViewLogger.Logger!, Player.FeatureUnlocker,
        Player.SyncPvpProgression, Player.guildBossProgression, Player.TreasureBeachProgression, Player.UnitProgression, Player.playerProgression);

    /// <summary>The places for a task, the best one first and locked ones last. For tasks in any battle the next battle of a campaign is added, as the arena is unlocked later than quests.</summary>
    internal List<WhereToFindData> GetPlacesOf(QuestTask task)
    {
        var (parameters, find) = (task.TaskParameters(), Player.whereToFindUtil);
        // An enemy that has to be damaged is found where it can be defeated.
        var places = questQuickLinksWidgetUtil.GetWidgetData(task.TaskType() != QuestTaskType.DealDamageToUnitId ? task
            : new(task.CurrentProgress(), task.MaxProgress(), task.DescriptionLocalizationKey(), QuestTaskType.SlayEnemiesOfUnitId, parameters, task.WhereToFindHint));
        // Only a task for which the search has found nothing gets a place without battles.
        if (places.Count == 0 && GetPlaceWithoutBattles(task.TaskType()) is { } place) places.Add(new(place, 100));
        // A faction may only be found in modes that are still locked. Then a battle of a campaign is added.
        if (task.TaskType() == QuestTaskType.SlayEnemiesOfFaction && parameters?.factionId is { } faction && !places.Exists(IsOpen)) find.AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(places, new UnitWithFactionFilter(faction));
        // Whether any battle will do: either the arena is among the places, or the task's type is
        // one of those listed. CompletePersonalQuests is included, so on the quest page, where
        // GetPlaceWithoutBattles gives nothing for it, a campaign battle is still offered.
        var isForAnyBattle = places.Exists(place => place.Source() is WhereToFind_PvpLocation_Data) || task.TaskType() is QuestTaskType.SlayEnemiesWithClass or QuestTaskType.UseAbilityWithClass
            or QuestTaskType.DealDamageWithClass or QuestTaskType.DealAbilityDamageWithClass or QuestTaskType.SlayEnemiesWithFaction or QuestTaskType.WinBattlesWithFactionLineup
            or QuestTaskType.WinBattlesWithFactionTraitLineup or QuestTaskType.CollectPiecesOfLoot or QuestTaskType.OpenChests or QuestTaskType.CompletePersonalQuests;
        // A campaign battle that has already been found is enough, so that no second one is added.
        if (isForAnyBattle && !places.Exists(place => place.Source() is WhereToFind_CampaignBattleLocation_Data)) find.AddLatestUnsolvedOrLatestCampaignBattle(places);
        // Moves locked places to the end and keeps the order within both groups. With A locked, B
        // open, C locked and D open, the result is B, D, A, C. The locked ones have to be
        // collected before they are removed.
        var closed = places.FindAll(place => !IsOpen(place));
        places.RemoveAll(closed.Contains);
        places.AddRange(closed);
        // This is the list from the search, changed in place. Callers release it to ListPool, so
        // they must not hold on to it.
        return places;

        bool IsOpen(WhereToFindData place) => place.IsUnlocked(Player.FeatureUnlocker);
    }

    /// <summary>
    /// Gives null for types that are not listed. The condition on the current screen covers both
    /// CompletePersonalQuests and ClaimLoginBonus, so on the quest page both end up at null.
    /// </summary>
    private IWhereToFindData? GetPlaceWithoutBattles(QuestTaskType task) => task switch
    {
        QuestTaskType.HavePowerLevel or QuestTaskType.HaveHeroOfFactionAtLevel or QuestTaskType.HaveHeroOfFactionAtRank or QuestTaskType.HaveHeroOfFactionAtAbilityLevel =>
            new WhereToFind_HeroDetailScreenOverview_Data(),
        QuestTaskType.UseRequisitionOrders => new WhereToFind_SummoningPortalLocation(ResourceCategory.Shards, null),
        QuestTaskType.ThrowGuildBomb => new WhereToFind_GuildBossLocation_Data(),
        QuestTaskType.GainGoldFromGuildGifts => new WhereToFind_GuildScreen_Data(),
        // On the quest page itself, the link would lead nowhere.
        QuestTaskType.CompletePersonalQuests or QuestTaskType.ClaimLoginBonus when navigation.GetCurrentScreen() != ScreenType.Quests => new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.RegularQuest),
        _ => null,
    };
}

/// <summary>The places where a quest's tasks can be done, one task at a time.</summary>
public sealed class QuestQuickLinksPopup : PanelPopup
{
    private const float SignSize = 110, ListHeight = 800, WideListHeight = 620;

    private IQuestModel _quest = null!;
    /// <summary>
    /// Counts from zero within the tasks of _quest; the page number adds one.
    /// </summary>
    private int _currentTask;
    private Image _sign = null!;
    private Localize _title = null!, _description = null!;
    private RectProgressBar _progress = null!;
    private WidgetList<WhereToFindLocationWidget> _places = null!;
    private ScrollRect _scroll = null!;
    private TextLabel _counts = null!;
    private SceneObject _noQuickLinks = null!, _pagination = null!;
    private TextLabel _page = null!;

    public void Show(IQuestModel questModel, QuestTask questTaskToFocusOn)
    {
        _quest = questModel;
        var tasks = questModel.Tasks();
        // IndexOf gives -1 for a task that is not in the list. Max turns that into 0, so the page
        // number never starts below 1.
        _currentTask = Math.Max(0, tasks.IndexOf(questTaskToFocusOn));
        Menus.Player.FeatureUnlocker.TryMark(Seen.QuestQuickLinksPopup);
        AnimateShow();
        Fill(questTaskToFocusOn, tasks.Count);
    }

    public void HandleOnGoToPreviousTaskPressed() => Turn(-1);
    public void HandleOnGoToNextTaskPressed() => Turn(1);

    protected override void Build()
    {
        var head = Row(Body);
        _sign = Sign("quest", "gold", head, SignSize);
        var words = Stack(head, 8).Grow();
        // The title and description start empty. Their Localize components get terms and values in
        // Fill, each time a task is shown.
        _title = Text("", "title", words).SceneObject.Add<Localize>();
        _description = Text("", "body", words).SceneObject.Add<Localize>();
        _progress = Progress(words);
        _counts = Text("", "caption", words);
        var pages = Row(Body, 24);
        pages.ChildAlignment = Align.MiddleCenter;
        Act("", "button.icon", pages, HandleOnGoToPreviousTaskPressed, "left");
        _page = Text("", "number", pages);
        Act("", "button.icon", pages, HandleOnGoToNextTaskPressed, "right");
        _pagination = pages.SceneObject;
        _noQuickLinks = Text("UI/WhereToFind_Nowhere", "body.center", Body).SceneObject;
        // Scroll returns the content that takes the rows. The ScrollRect around it is needed as
        // well, for the position and the height, and is looked up among its parents.
        var list = Scroll(Body);
        (_scroll, _places) = (list.GetInParents<ScrollRect>(true)!, new(this, list));
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Gives the rows back once the popup is out of sight, so that they do not vanish during
        // the animation.
        ReturnAllTrackedInstancesToPool();
    }

    private void Turn(int by)
    {
        var tasks = _quest.Tasks();
        // Without this, a quest with no tasks would cause a division by zero below.
        if (tasks.Count == 0) return;
        // Wraps around at both ends. The count is added because % keeps the sign in C#: with 3
        // tasks, going back from 0 gives (0 - 1 + 3) % 3 = 2, and going on from 2 gives (2 + 1 +
        // 3) % 3 = 0.
        _currentTask = (_currentTask + by + tasks.Count) % tasks.Count;
        Fill(tasks[_currentTask], tasks.Count);
    }

    private void Fill(QuestTask task, int tasks)
    {
        // Runs for each task that is shown, so the rows of the previous one have to go first.
        // Otherwise the places of both tasks would be listed.
        ReturnAllTrackedInstancesToPool();
        KalnWidgets.ShowQuestIcon(_quest, _sign, "gold");
        KalnLocalization.Ui.QuestScreen_QuestLocalization(_title, _quest);
        KalnLocalization.Ui.QuestQuickLinks_DetailedQuestTaskDescription(_description, task.CurrentProgress(), task.MaxProgress(), task.DescriptionLocalizationKey(), task.TaskParameters());
        _progress.Init(task.MaxProgress(), updateText: true);
        _progress.ImmediatelySetValue(task.CurrentProgress());
        _counts.Say(KalnLocalization.Ui.QuestCountsTerm(task.TaskType()));
        _pagination.SetActive(tasks > 1);
        _page.Text = $"{_currentTask + 1}/{tasks}";
        var links = Menus.GetPlacesOf(task);
        _noQuickLinks.SetActive(links.Count == 0);
        // GetPlacesOf puts the best place first, so the first row is marked. If all places are
        // locked, that row is a locked one.
        foreach (var (i, link) in links.Index()) _places.Add().Show(new(task, link, GoTo, WhereToFindDataSource.QuestQuickLinks), isBest: i == 0);
        // Only after the loop, as the rows are filled from this list. Each row has received its
        // own link and does not need the list.
        ListPool<WhereToFindData>.Release(links);
        // Another task starts from a fixed position, not from where the player had scrolled to in
        // the previous list.
        _scroll.NormalizedPosition = Vector2.One;
        // The number of rows differs from task to task, so the height is worked out again after
        // they have been added.
        Fit();
    }

    /// <summary>
    /// The wide layout gets the smaller limit, 620 instead of 800.
    /// </summary>
    protected override void Fit() => _scroll.FitHeight(PageLayout.IsWide ? WideListHeight : ListHeight);

    private void GoTo(WhereToFindLocationWidgetData data)
    {
        AnimateHide();
        ViewCommandExecutor.GoToQuestQuickLink(data.WhereToFindData);
    }
}

// Links from quests to the places for their tasks
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Worked out anew at each use, as a tutorial can come into sight at any time. If Globals or
    /// its tutorialManager is null, the comparison with true counts that as no tutorial.
    /// </summary>
    private bool HasQuestQuickLinks => Unlocked.HasUnlockedQuestQuickLinks() && Globals.Get()?.tutorialManager?.IsTutorialInSight() != true;

    public void ShowQuestQuickLinkPopup(IQuestModel quest)
    {
        // Opens at the first task that is not completed. If all are completed, nothing is shown.
        var tasks = quest.Tasks().FindAll(task => !task.IsCompleted());
        if (tasks.Count > 0) ShowQuestQuickLinkPopup(quest, tasks[0]);
    }

    public void ShowQuestQuickLinkPopup(IQuestModel quest, QuestTask questTaskToFocusOn)
    {
        if (HasQuestQuickLinks && quest.Tasks().Count > 0) menus.questQuickLinks.Get()!.Show(quest, questTaskToFocusOn);
    }

    /// <summary>
    /// Without quick links the player only gets a message at flyoutSource. Otherwise the open tasks
    /// are tried in order until one of their places can be reached.
    /// </summary>
    public void GoToFirstValidQuestTaskQuickLinkOrShowFlyout(IQuestModel quest, Transform flyoutSource)
    {
        if (!HasQuestQuickLinks)
        {
            menus.FlyoutManager.ShowGenericMessage("UI/QuestScreen_Flyout_FinishQuestFirst", flyoutSource.SceneObject);
            return;
        }
        foreach (var task in quest.Tasks().Where(task => !task.IsCompleted()))
        {
            var links = menus.GetPlacesOf(task);
            // The best place may be locked, so that the next ones are tried.
            var isThere = links.Exists(TryGoToQuestQuickLink);
            // Has to come before the return, so that the list goes back to the pool in both cases.
            // Exists has stopped at the first link that worked, so at most one page is opened.
            ListPool<WhereToFindData>.Release(links);
            if (isThere) return;
        }
        // No place could be reached, so the popup shows what there is, including locked places.
        ShowQuestQuickLinkPopup(quest);
    }

    public void GoToQuestQuickLink(WhereToFindData whereToFindData) => TryGoToQuestQuickLink(whereToFindData);

    /// <returns>Whether the link has led to another page.</returns>
    private bool TryGoToQuestQuickLink(WhereToFindData link)
    {
        try
        {
            // Checked again here because a row of the popup can be tapped long after the popup was
            // opened.
            return HasQuestQuickLinks && GoTo(link);
        }
        catch (Exception e)
        {
            // After an error the player stays on the page.
            KalnViewLogger.Log("Exception in GetWidgetData", LogTopic.QuestQuickLinks, LogLevel.Error, StackDict.New("e", e));
            // Counts as a place that cannot be reached, so the direct link goes on to the next
            // one.
            return false;
        }
    }

    /// <summary>
    /// Picks the way by the type of the link's source and returns whether it could be taken. A new
    /// kind of place needs a case here or a way from GetWayTo; otherwise it ends in the logged
    /// default.
    /// </summary>
    private bool GoTo(WhereToFindData link)
    {
        switch (link.Source())
        {
            case WhereToFind_CampaignBattleLocation_Data it: return GoToBattlePreviewPopupFromQuestQuickLinksPopup(it.Location);
            case WhereToFind_CampaignEventLocation it: return GoIf(true, () => ToCampaignEvent(false, it.BattleData.Config.Location));
            case WhereToFind_GuildBossSeasonCrateLocation_Data: return GoToGuildBossGameModeFromQuestQuickLinksPopup(forceShowLeaderboardTab: true);
            case WhereToFind_GuildBossCrateLocation_Data or WhereToFind_GuildBossGeneralRewardLocation_Data or WhereToFind_GuildBossLocation_Data:
                return GoToGuildBossGameModeFromQuestQuickLinksPopup(forceShowLeaderboardTab: false);
            case WhereToFind_TreasureBeachLocation_Data it: return GoToTreasureBeachGameModeFromQuestQuickLinksPopup(it.TrackIndex);
            case WhereToFind_WavesLocation_Data it: return GoToWavesGameModeFromQuestQuickLinksPopup(it.TrackIndex);
            case WhereToFind_PvpLocation_Data: return GoToPvpGameModeFromQuestQuickLinksPopup();
            case WhereToFind_LinearHeroEventLocation_Data: return GoToLinearHeroEventFromQuestQuickLinksPopup();
            case WhereToFind_LegendaryEventLocation_Data: return GoToLegendaryEventFromQuestQuickLinksPopup();
            case WhereToFind_SyncPvpLocation_Data: return GoToSyncPvpEventFromQuestQuickLinksPopup();
            case WhereToFind_HeroDetailScreenOverview_Data: return GoToHeroCollectionTabFromQuestQuickLinksPopup();
            case WhereToFind_HeroDetailScreenOfSpecificHero_Data it: return GoToHeroDetailScreenFromQuestQuickLinksPopup(it.UnitId);
            case WhereToFind_GuildScreen_Data: return GoToGuildsFromQuestQuickLinksPopup();
            case WhereToFind_ResourceCraftingLocation_Data it:
                return GoIf(true, () => ShowCraftResourcesPopup(it.ResourceCategory, it.ResourceId, ShowWhereToFindPopupCommand.WhereToFindOrigin.Empty()));
            // Takes the sources without a case above, such as the summoning portal or the quest
            // page, if GetWayTo knows a way. It matches any type, so it has to stay below the
            // specific cases.
            case var place when Self.GetWayTo(place) is { } go: return GoIf(true, go);
            default:
                KalnViewLogger.Log("Don't know where to go after go to tapped", LogTopic.QuestQuickLinks, LogLevel.Error, StackDict.New("widgetData.WhereToFindData", link));
                return false;
        }
    }
}
