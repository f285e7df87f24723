using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The entry of an event's portal in the shop, with the heroes that are more frequent there and the remaining time.</summary>
public sealed class PortalEventEntryWidget : PoolableWidget
{
    private const float Face = 96;
    private const int MostFaces = 3;

    private RectTransform _faces = null!;
    private TextLabel _name = null!;
    private Countdown _time = null!;
    private int _view;

    /// <param name="view">The index of the view on the portal's page.</param>
    public void Show(SummoningPortalEventConfigModel model, int view)
    {
        _view = view;
        _faces.Clear();
        foreach (var hero in model.featuredHeroes.Take(MostFaces))
            Shape.New<Image>("Frame", "frame.legendary", Picture(RewardWidget.PictureOf(hero), _faces, Align.MiddleLeft, 0, 0, Face, Face).Flow()).Stretch().RaycastTarget = false;
        _name.Say(model.nameKey ?? "UI/ShopScreen_Categories_Title_SummoningPortal");
        SummoningPortalEventWidget.ShowTime(_time, model, Menus);
    }

    protected override void Build()
    {
        var row = this.AsRow(22, "line.gold").Tap(HandleOnTapped);
        _faces = Row(row, 10).RectTransform;
        var words = Stack(row, 8).Grow();
        var title = Row(words, 10);
        _name = Text("", "heading", title);
        Sign("right", "gold", title, 34);
        _time = Countdown.On(CooldownClock.Pill(Row(words)));
    }

    private void HandleOnTapped() => Menus.navigation.ToStore(true, new(SummoningPortalScreen.DisplayLocation, PortalView: _view));
}
