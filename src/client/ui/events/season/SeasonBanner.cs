using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A banner in the colours of the season, with the season's icon on both sides of the name.</summary>
internal sealed class SeasonBanner : Behaviour
{
    private const float Height = 92;

    private Image _cloth = null!, _edge = null!;
    private readonly Image[] _signs = new Image[2];
    private TextLabel _name = null!;

    public static SeasonBanner Create(EngineObject parent)
    {
        var row = Row(parent, 24, "pill");
        (row.ChildAlignment, row.Padding) = (Align.MiddleCenter, new(24, 24, 10, 10));
        row.Size(0, Height);
        var it = row.SceneObject.Add<SeasonBanner>();
        it._cloth = row.Get<Image>()!;
        (it._cloth.Sprite, it._cloth.KeepAspect) = (Sprite.White, false);
        it._edge = Shape.New<Image>("Edge", "frame.season", row).Stretch();
        it._edge.GetOrAddComponent<LayoutElement>().Ignore = true;
        it._signs[0] = Sign("star", "text", row, 56);
        it._name = Text("", "heading", row).Rim();
        it._signs[1] = Sign("star", "text", row, 56);
        return it;
    }

    public void Show(SeasonLook? season)
    {
        SceneObject.SetActive(season != null);
        if (season == null) return;
        // The next season may begin while the page exists, so that the colours are set each time.
        _name.Say(KalnLocalization.SeasonalEventLoca.Name);
        (_cloth.Color, _edge.Color) = (season.Cloth, season.Light);
        foreach (var sign in _signs) (sign.Sprite, sign.Color) = (Theme.Icon(season.Sign), season.Light);
    }
}
