/*
 * Shows one group of quests with its title, its day or week count and, when it is empty, a notice
 * with a countdown. Show takes over the data and subscribes to quest and sync events; these just
 * set a flag, which OnFrame turns into one call of the owner's Refresh. The widget is pooled, so
 * ReturnToPool and OnDestroyed both have to end the subscriptions. AnimateNewQuests and
 * TryScrollToQuest work on the quest widgets that the last Show listed in _shown.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <param name="NextSpawnTime">When the next quests come.</param>
/// <param name="TimeUnitAmount">The current day or week, counted from 1, and their number.</param>
/// <param name="Season">The seasonal event to which the quests belong; it has its own texts and names what unlocks the locked quests. Null for a battle pass.</param>
public sealed record BattlePassQuestContainerData(
    QuestTimeUnit TimeUnit, List<IQuestModel> Quests, DateTime? NextSpawnTime, DateTime? CurrentEndTime, (int Current, int Max) TimeUnitAmount, Action Refresh,
    ISeasonalEventProgression? Season = null);

/// <summary>The quests of a day, of a week or of the whole season.</summary>
public sealed class BattlePassQuestContainerWidget : PoolableWidget
{
    private readonly List<QuestWidget> _shown = [];
    private BattlePassQuestContainerData _data = null!;
    private TextLabel _title = null!, _currentTimeUnit = null!, _whyEmpty = null!;
    private Image _sign = null!;
    private SceneObject _empty = null!;
    /// <summary>
    /// Kept so that StopListening detaches from the very object that Show attached to; null while
    /// the widget lies in the pool.
    /// </summary>
    private IQuestProgression? _progression;
    /// <summary>
    /// _hasNews asks OnFrame for a refresh; _mayHaveNew lets AnimateNewQuests run once after each
    /// Show.
    /// </summary>
    private bool _hasNews, _mayHaveNew;
    private Countdown _timeTilNextQuests = null!;
    private WidgetList<QuestWidget> _quests = null!;

    private string Unit => $"{_data.TimeUnit}";

    public void Show(BattlePassQuestContainerData data)
    {
        _data = data;
        (_progression, _hasNews) = (Player.questProgression, false);
        // Show may run again on a widget that is already listening. Removing the handler first
        // keeps it attached once, and removing one that is absent does nothing.
        _progression.OnQuestAdded -= HandleOnQuestAdded;
        _progression.OnQuestAdded += HandleOnQuestAdded;
        GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;
        GlobalEvents.onGameStateSynced += HandleOnGameStateSynced;
        _title.Say(data.Season != null ? KalnLocalization.SeasonalEventLoca.QuestContainerTitle : KalnLocalization.BattlePass.BattlePass_QuestContainerTitle, Unit);
        _sign.Sprite = Theme.Icon(data.TimeUnit switch { QuestTimeUnit.daily => "sun", QuestTimeUnit.weekly => "calendar", _ => "trophy" });
        // Quests of a seasonal event have its colour.
        var look = SeasonLook.Of(data.Season?.GetEventTheme());
        (_sign.Color, _title.Color) = (look?.Light ?? Theme.Color("gold"), look?.Light.Light(0.5f) ?? Theme.Color("text"));
        var (current, max) = data.TimeUnitAmount;
        // A current number past the maximum, such as day 8 of 7, hides the count, and so does a
        // seasonal group, which would otherwise get the text for weeks.
        _currentTimeUnit.SceneObject.SetActive(current <= max && data.TimeUnit != QuestTimeUnit.seasonal);
        _currentTimeUnit.Say(data.TimeUnit == QuestTimeUnit.daily ? KalnLocalization.BattlePass.BattlePass_QuestContainer_TimeUnitAmount_Day : KalnLocalization.BattlePass.BattlePass_QuestContainer_TimeUnitAmount_Week, current, max);
        _shown.Clear();
        _mayHaveNew = true;
        foreach (var quest in data.Quests)
        {
            var widget = _quests.Add();
            widget.Show(data.Season is not { } season ? new(quest, data.Refresh) : new(
                quest, data.Refresh, QuestTypeLockedFlyoutLocalizeCallback: (label, type) => KalnLocalization.SeasonalEventLoca.QuestTypeLockedFlyout(label, type, season.GetPremiumOfferHeaderTerm()),
                TryHandleQuestTypeLocked: TryOffer, Season: look));
            _shown.Add(widget);
        }
        _empty.SetActive(data.Quests.Count == 0);
        // Without a season the comparison is null == false, which does not hold, so a battle pass
        // gets the text that all is done.
        _whyEmpty.Say(data.Season?.IsLiveEventActive() == false ? TermOf(KalnLocalization.LegendaryEvent.EventIsOver) : "UI/BattlePass_Missions_Done");
        // New quests may take a moment to arrive. If they don't come within a minute, there are none any more.
        var next = data.Quests.Count == 0 && data.NextSpawnTime > Player.TimeSource.GetServerTimeUtcAsDateTime().AddMinutes(-1) ? data.NextSpawnTime : null;
        _timeTilNextQuests.Show(next, Player.TimeSource, (label, first, second) =>
            KalnLocalization.BattlePass.BattlePass_Missions_Empty_new_missions(label, $"{first} {second}".TrimEnd()), data.Refresh);
    }

    public override void ReturnToPool()
    {
        // Has to come before _progression is cleared, since StopListening needs it to detach.
        StopListening();
        (_progression, _hasNews) = (null, false);
        base.ReturnToPool();
    }

    /// <summary>Several quests mostly change together, so that the list is filled once a frame.</summary>
    protected override void OnFrame()
    {
        if (!_hasNews) return;
        // Cleared before the call: Refresh may show this widget again or return it to the pool,
        // and clearing afterwards could wipe news that came in between.
        _hasNews = false;
        _data.Refresh();
    }

    protected override void OnDestroyed()
    {
        // The event sources would otherwise keep a reference to the destroyed widget and go on
        // calling it.
        StopListening();
        base.OnDestroyed();
    }

    private void StopListening()
    {
        if (_progression != null) _progression.OnQuestAdded -= HandleOnQuestAdded;
        GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;
    }

    private void HandleOnQuestAdded(QuestId quest) => _hasNews = true;
    private void HandleOnGameStateSynced() => _hasNews = true;

    /// <summary>Offers the product that unlocks the locked quests, if it can be bought.</summary>
    private bool TryOffer(QuestType type)
    {
        // False for a battle pass and for a season without such a product; the caller then learns
        // that nothing was shown.
        if (_data.Season?.GetPremiumOfferProduct() is not { } offer) return false;
        ViewCommandExecutor.ShowOfferInterstitial(offer);
        return true;
    }

    /// <inheritdoc cref="QuestListWidget.AnimateNewQuests"/>
    public void AnimateNewQuests()
    {
        // BattlePassScreen calls this in every frame in which it lies on top, so the flag limits
        // the work to once per Show.
        if (!_mayHaveNew) return;
        _mayHaveNew = false;
        foreach (var quest in _shown) quest.AnimateNewQuestIfNecessary();
    }

    /// <returns>Whether the quest is in this group.</returns>
    public bool TryScrollToQuest(IQuestModel quest, ScrollRect scrollRect)
    {
        // Compared by id, so another model object of the same quest is found too. False lets the
        // caller go on to the next group.
        if (_shown.Find(it => it.Quest.Id == quest.Id) is not { } widget) return false;
        scrollRect.ScrollVerticallyToElementAnimated(widget.RectTransform);
        return true;
    }

    protected override void Build()
    {
        this.AsStack(12);
        var head = Row(this, 14);
        _sign = Sign("calendar", "gold", head, 44);
        _title = Text("", "heading", head).Grow();
        _currentTimeUnit = Text("", "caption", head);
        Sign("info", "muted", head, 44);
        // The rows read _data when they are built, so this one registration serves whatever Show
        // was given last.
        head.Explain(rows =>
        {
            // A null CurrentEndTime makes the difference null, so an unknown end adds no row, just
            // like one that has passed.
            if (_data.CurrentEndTime - Player.TimeSource.GetServerTimeUtcAsDateTime() is { } left && left > TimeSpan.Zero)
            {
                // No further quests follow those of the whole season.
                Action<Localize, TimeSpan> tell = _data.TimeUnit == QuestTimeUnit.seasonal ? KalnLocalization.BattlePass.QuestContainer_Tooltip_End
                    : _data.Season != null ? KalnLocalization.SeasonalEventLoca.QuestContainer_Tooltip_Info : KalnLocalization.BattlePass.BattlePass_QuestContainer_Tooltip_Info;
                rows.AddInfo(info => tell(info, left)).AddSeparator();
            }
            if (_data.Season != null) rows.AddTitle(title => KalnLocalization.SeasonalEventLoca.QuestContainer_Tooltip_Title(title, Unit)).AddSeparator()
                .AddDescription(text => KalnLocalization.SeasonalEventLoca.QuestContainer_Tooltip_Body(text, Unit));
            else rows.AddTitle(title => KalnLocalization.BattlePass.BattlePass_QuestContainer_Tooltip_Title(title, Unit)).AddSeparator()
                .AddDescription(text => KalnLocalization.BattlePass.BattlePass_QuestContainer_Tooltip_Body(text, Unit));
        });
        _quests = new(this, Stack(this, 12));
        var empty = Stack(this, 6, "line.off");
        _whyEmpty = Text("", "body.center", empty).In("muted+20");
        _timeTilNextQuests = Countdown.On(Text("", "caption.center", empty));
        _empty = empty.SceneObject;
    }
}
