using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A round place on a map: a button before a light that tells where to go on.</summary>
public abstract class MapButton : Behaviour
{
    /// <summary>In canvas units, where the map is seen in its own size.</summary>
    protected const float Size = 100;

    private Image _light = null!;
    private Material? _usualLight;

    protected Button Button { get; private set; } = null!;
    internal SceneObject TooltipAnchor => Button.SceneObject;

    protected static T Create<T>(string name, EngineObject map, Action<T> onTap) where T : MapButton
    {
        var it = At(Shape.New<RectTransform>(name, "", map), Align.LowerLeft, 0, 0, Size, Size * 0.88f).SceneObject.Add<T>();
        it.RectTransform.Pivot = new(0.5f);
        it._light = Light("gold/70", it, Align.MiddleCenter, 0, 0, Size * 3, Size * 2.4f);
        it._usualLight = it._light.Material;
        it.Button = Shape.New<Button>(name, "plate.won", it).Stretch().Tap(() => onTap(it));
        return it;
    }

    /// <param name="material">None for the usual one.</param>
    internal void SetLight(Color color, Material? material) => (_light.Color, _light.Material) = (color, material ?? _usualLight);

    protected void ShowLight(bool isLit) => _light.SceneObject.SetActive(isLit);

    protected void ShowAsNext(bool isNext)
    {
        ShowLight(isNext);
        Button.Breathe(isNext ? 0.05f : 0);
        Button.GetOrAddComponent<OnlyAnswer>().Enabled = isNext;
    }

    /// <summary>Puts a button where a point of the land is seen, as large as a thing of that size would be there.</summary>
    internal static void Lay(RectTransform button, RectTransform map, Camera camera, Vector3 point, float size)
    {
        var place = Seen(point);
        button.AnchoredPosition = place;
        button.LocalScale = new((Seen(point + camera.Transform.Right) - place).X * size / Size);

        Vector2 Seen(Vector3 at) => camera.WorldToViewport(at) is var view ? new Vector2(view.X, view.Y) * map.Rect.Size : default;
    }
}
