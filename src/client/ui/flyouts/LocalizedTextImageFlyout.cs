using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Words beside a sign.</summary>
public sealed class LocalizedTextImageFlyout : PoolableFlyout
{
    private const float Height = 62, Between = 10, Sign = 1.3f, TipSize = 50, Edge = 16;

    private Image Image = null!, Bubble = null!, Tip = null!;
    private float _width;
    private Transform? _owner;

    protected override float Width => IsPointing ? _width + 2 * Edge : _width;
    protected override float Start => IsPointing ? TipSize : base.Start;
    protected override float RisesBy => IsPointing ? 10 : base.RisesBy;

    internal bool IsPointing => Bubble.SceneObject.ActiveSelf;

    public static LocalizedTextImageFlyout Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Sign", "", parent).Place(Align.LowerLeft, 0, 0).SceneObject.Add<LocalizedTextImageFlyout>();
        (it.RectTransform.Pivot, it.Group) = (new(0.5f, 0), it.SceneObject.Add<CanvasGroup>());
        it.Bubble = Shape.New<Image>("Bubble", "bar", it).Stretch(-Edge, 0, -Edge, 0);
        it.Tip = Pieces.Sign("play", "ink", it.Bubble, Align.LowerCenter, 0, 0, TipSize);
        it.Tip.Transform.LocalRotation = Turn.About(Vector3.UnitZ, -90);
        it.Image = Pieces.Sign("armor", "text", it, Align.MiddleLeft, 0, 0, Height);
        it.Label = Pieces.Text("", "number", it, Align.MiddleLeft, 0, 0, 800, Height);
        (it.Label.MaxSize, it.Label.OutlineWidth, it.Label.OutlineColor) = (0, 5, Engine.Views.Theme.Color("ink"));
        it.Text = it.Label.SceneObject.Add<Localize>();
        return it;
    }

    protected override Vector2 Where()
    {
        // Whoever falls, or goes back to the pool, leaves it behind.
        if (_owner != null && _owner.SceneObject.ActiveInHierarchy) At = _owner.Position;
        var place = base.Where();
        var most = Math.Max(0, (Width - TipSize) / 2);
        // Numbers may have pushed it up.
        Tip.SceneObject.SetActive(Lift < TipSize);
        Tip.RectTransform.AnchoredPosition = new(Math.Clamp(Aside, -most, most), -TipSize * 0.2f);
        return place;
    }

    /// <summary>What happens several times in a row is said once.</summary>
    internal bool Repeat(string words, Vector3 at)
    {
        if (!IsPointing || Label.Text != words || !IsNear(at)) return false;
        Stay();
        return true;
    }

    /// <param name="size">Height of the letters.</param>
    /// <param name="isPointing">Stays close over whoever it belongs to, and points there: among others it would seem to belong to whoever stands behind.</param>
    public void ShowWords((Sprite? Sprite, Color Color) sign, float size, string color, Action<Localize> write, bool isPointing = false, Transform? owner = null)
    {
        _owner = owner;
        Bubble.SceneObject.SetActive(isPointing);
        var width = sign.Sprite == null ? 0 : size * Sign;
        Image.SceneObject.SetActive(width > 0);
        (Image.Sprite, Image.Color, Image.RectTransform.SizeDelta, Image.RectTransform.AnchoredPosition) = (sign.Sprite, sign.Color, new(width), new(width / 2, 0));
        (Label.FontSize, Label.Color) = (size, Engine.Views.Theme.Color(color));
        write(Text);
        Label.RectTransform.AnchoredPosition = new(width > 0 ? width + Between : 0, 0);
        _width = Label.RectTransform.AnchoredPosition.X + Label.PreferredSize.X;
        RectTransform.SizeDelta = new(_width, isPointing ? size * 1.35f : Height);
    }
}
