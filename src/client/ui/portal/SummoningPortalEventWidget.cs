using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Before the gate of an event: who comes more often now, and how long.</summary>
public sealed class SummoningPortalEventWidget : Behaviour
{
    private const float Face = 102;
    private const int MostHeroes = 4;

    private MenuSystems _menus = null!;
    private RectTransform _heroes = null!;
    private TextLabel _title = null!;
    private Image? _time;

    public static SummoningPortalEventWidget Create(EngineObject parent, MenuSystems menus)
    {
        var it = At(Shape.New<RectTransform>("Event", "", parent), Align.UpperLeft, 0, -10, PageLayout.Width, 170).SceneObject.Add<SummoningPortalEventWidget>();
        it._menus = menus;
        it._title = Text("UI/Portal_MoreOften", "body", it, Align.UpperLeft, 4, 0, 500, 44).Rim().In("gold+30");
        it._heroes = At(Row(it, 14), Align.UpperLeft, 6, -52, 600, Face).RectTransform;
        return it;
    }

    /// <param name="model">None hides it.</param>
    public void Show(SummoningPortalEventConfigModel? model)
    {
        SceneObject.SetActive(model != null);
        if (model == null) return;
        var events = _menus.Player.SummoningPortalEventProgression;
        var isTeaser = events.GetPortalEventState(model.liveEventId) == LiveEventState.Teaser;
        var time = TimeStringUtil.GetPrimaryTimeLeft(isTeaser ? events.GetTeaserTimeLeft(model.liveEventId) : events.GetTimeLeft(model.liveEventId));
        // As wide as its words.
        if (_time != null) Destroy(_time.SceneObject);
        _time = Pill("clock", isTeaser ? HudTexts.Get("UI/SpecialSummoningPortal_Unlocks_In", ("TIME", time)) : time, this, Align.UpperRight, 0, 0, "muted");
        foreach (var old in _heroes.Cast<Transform>().ToArray()) Destroy(old.SceneObject);
        _title.Say(model.shortDescriptionKey is { Length: > 0 } words ? words : "UI/Portal_MoreOften");
        _title.SceneObject.SetActive(model.featuredHeroes.Count > 0 || !string.IsNullOrEmpty(model.shortDescriptionKey));
        foreach (var hero in model.featuredHeroes.Take(MostHeroes))
        {
            var face = Picture(RewardWidget.PictureOf(hero), _heroes, Align.MiddleLeft, 0, 0, Face, Face).Flow().Tap(() => _menus.viewCommandExecutor.ToHeroCollectionTab(hero));
            Shape.New<Image>("Frame", "frame.legendary", face).Stretch().RaycastTarget = false;
        }
    }
}
