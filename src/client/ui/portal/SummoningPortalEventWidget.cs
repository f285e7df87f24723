using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The event of a portal: the heroes that are more frequent, which are shown one after the other on the stage, and the remaining time.</summary>
public sealed class SummoningPortalEventWidget : Behaviour
{
    private const float Face = 102, Gap = 14, HeroesWidth = 600, SecondsOfHero = 6, Aside = 300;

    private readonly List<(string Hero, Image Frame)> _faces = [];
    private readonly IntervalScheduler _everyHero = new(SecondsOfHero);
    private MenuSystems _menus = null!;
    private Action<string?> _onHighlighted = null!;
    private RectTransform _heroes = null!, _event = null!;
    private TextLabel _title = null!, _description = null!;
    private Countdown _time = null!;
    private int _highlighted;

    /// <param name="onHighlighted">Called with the hero to show on the stage; null for none.</param>
    public static SummoningPortalEventWidget Create(EngineObject parent, MenuSystems? menus, Action<string?> onHighlighted)
    {
        var it = At(Shape.New<RectTransform>("Event", "", parent), Align.UpperLeft, 0, -10, PageLayout.Width, 170).SceneObject.Add<SummoningPortalEventWidget>();
        (it._menus, it._onHighlighted) = (menus!, onHighlighted);
        it._title = Text("", "body", it, Align.UpperLeft, 4, 0, 600, 44).Rim().In("gold+30");
        it._heroes = At(Row(it, Gap), Align.UpperLeft, 6, -52, HeroesWidth, Face).RectTransform;
        it._description = Text("", "caption", it, Align.UpperLeft, 4, -(52 + Face + 10), 560, 80).Rim().In("text");
        it._description.Wrap = true;
        var time = At(Row(it), Align.UpperRight, 0, 0, Aside, 48);
        time.ChildAlignment = Align.MiddleRight;
        it._time = Countdown.On(CooldownClock.Pill(time));
        it._event = At(Stack(it, 4), Align.UpperRight, 0, -76, Aside, 150).RectTransform;
        it._event.Get<VerticalLayout>()!.ChildAlignment = Align.UpperRight;
        return it;
    }

    /// <param name="model">The portal's event; null to hide the widget.</param>
    /// <param name="onTimerFinished">Called at the end of the time; null to update all pages.</param>
    public void Show(SummoningPortalEventConfigModel? model, Action? onTimerFinished = null)
    {
        SceneObject.SetActive(model != null);
        if (model == null)
        {
            _faces.Clear();
            _onHighlighted(null);
            return;
        }
        ShowTime(_time, model, _menus, onTimerFinished);
        _title.SceneObject.SetActive(model.topBannerKey != null);
        _title.Say(model.topBannerKey ?? "");
        _description.Say(model.shortDescriptionKey ?? "");
        ShowHeroes(model.featuredHeroes);
        ShowEvent(model);
    }

    /// <summary>Shows the time until the event's portal opens, or until it closes.</summary>
    internal static void ShowTime(Countdown countdown, SummoningPortalEventConfigModel model, MenuSystems menus, Action? onTimerFinished = null)
    {
        var (events, clock) = (menus.Player.SummoningPortalEventProgression, menus.Player.TimeSource);
        var isTeaser = events.GetPortalEventState(model.liveEventId) == LiveEventState.Teaser;
        var left = isTeaser ? events.GetTeaserTimeLeft(model.liveEventId) : events.GetTimeLeft(model.liveEventId);
        countdown.Show(clock.GetServerTimeUtcAsDateTime() + left, clock, (label, first, second) =>
        {
            var time = TimeStringUtil.OneLineFormat(first, second);
            if (isTeaser) KalnLocalization.Ui.SpecialSummoningPortal_Unlocks_In(label, time);
            else label.SetRawText(time);
        }, left > TimeSpan.Zero ? onTimerFinished ?? menus.Refresh : null);
    }

    /// <summary>Shows the next hero of the event.</summary>
    public void HighlightNextCharacter() => Highlight(_highlighted + 1);

    protected override void OnFrame()
    {
        if (_faces.Count > 1 && _everyHero.IsScheduled()) HighlightNextCharacter();
    }

    private void ShowHeroes(List<string> heroes)
    {
        if (_faces.Count > 0 && _faces.Select(it => it.Hero).SequenceEqual(heroes)) return;
        _heroes.Clear();
        _faces.Clear();
        var size = MathF.Min(Face, (HeroesWidth + Gap) / Math.Max(1, heroes.Count) - Gap);
        foreach (var hero in heroes)
        {
            var face = Picture(RewardWidget.PictureOf(hero), _heroes, Align.MiddleLeft, 0, 0, size, size).Flow().Tap(() => GoTo(hero)).NameAtRest(KalnLocalization.Units.UnitShortNameTerm(hero));
            var frame = Shape.New<Image>("Frame", "frame.legendary", face).Stretch();
            frame.RaycastTarget = false;
            _faces.Add((hero, frame));
        }
        Highlight(0);
    }

    private void GoTo(string hero)
    {
        // The widget is also part of the popup that asks whether to summon, so that popups are closed first.
        _menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        _menus.viewCommandExecutor.ToHeroCollectionTab(hero);
    }

    private void Highlight(int index)
    {
        _highlighted = _faces.Count == 0 ? 0 : index % _faces.Count;
        foreach (var (i, (_, frame)) in _faces.Index()) frame.Style(i == _highlighted ? "frame.legendary" : "frame.common").Stretch();
        _onHighlighted(_faces.Count == 0 ? null : _faces[_highlighted].Hero);
    }

    /// <summary>Shows another event that belongs to this portal.</summary>
    private void ShowEvent(SummoningPortalEventConfigModel model)
    {
        _event.Clear();
        var featured = model.featuredLiveEvent;
        var face = featured == null ? null : LiveEventFace.All.FirstOrDefault(it => it.Module == featured.type);
        var (liveEvent, badge) = (face?.GetLiveEvent(_menus.Player), featured == null ? null : RelevantLiveEventsWidget.PictureOf(featured));
        // The text announces the other event. It is left out when that event has only a page and no badge, as it may not be running.
        if (model.eventBannerKey is { } banner && (liveEvent != null || badge != null || featured == null)) Text(banner, "caption", _event).Rim().In("gold+30").Alignment = Align.MiddleRight;
        if (liveEvent != null)
        {
            var title = Text("", "body", _event).Rim();
            (title.Text, title.Alignment) = (face!.Title(_menus.Player, liveEvent), Align.MiddleRight);
            if ((featured!.unitId ?? face.Hero(_menus.Player, liveEvent)) is { Length: > 0 } hero) badge = RewardWidget.PictureOf(hero);
        }
        if (badge == null) return;
        var place = Row(_event);
        place.ChildAlignment = Align.MiddleRight;
        Picture(badge, place, Align.MiddleRight, 0, 0, 80, 80).Flow();
    }
}
