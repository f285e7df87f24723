using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Words beside a sign.</summary>
public sealed class LocalizedTextImageFlyout : PoolableFlyout
{
    private const float Height = 62, Between = 10, Sign = 1.3f;

    private Image Image = null!;
    private float _width;

    protected override float Width => _width;

    public static LocalizedTextImageFlyout Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Sign", "", parent).Place(Align.LowerLeft, 0, 0).SceneObject.Add<LocalizedTextImageFlyout>();
        (it.RectTransform.Pivot, it.Group) = (new(0.5f, 0), it.SceneObject.Add<CanvasGroup>());
        it.Image = Pieces.Sign("armor", "text", it, Align.MiddleLeft, 0, 0, Height);
        it.Label = Pieces.Text("", "number", it, Align.MiddleLeft, 0, 0, 800, Height);
        (it.Label.MaxSize, it.Label.OutlineWidth, it.Label.OutlineColor) = (0, 5, Engine.Views.Theme.Color("ink"));
        it.Text = it.Label.SceneObject.Add<Localize>();
        return it;
    }

    /// <param name="size">Height of the letters.</param>
    public void ShowWords((Sprite? Sprite, Color Color) sign, float size, string color, Action<Localize> write)
    {
        var width = sign.Sprite == null ? 0 : size * Sign;
        Image.SceneObject.SetActive(width > 0);
        (Image.Sprite, Image.Color, Image.RectTransform.SizeDelta, Image.RectTransform.AnchoredPosition) = (sign.Sprite, sign.Color, new(width), new(width / 2, 0));
        (Label.FontSize, Label.Color) = (size, Engine.Views.Theme.Color(color));
        write(Text);
        Label.RectTransform.AnchoredPosition = new(width > 0 ? width + Between : 0, 0);
        _width = Label.RectTransform.AnchoredPosition.X + Label.PreferredSize.X;
        RectTransform.SizeDelta = new(_width, Height);
    }
}
