using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A text with an icon in a bubble, whose tail points to the unit that it is about.</summary>
public sealed class LocalizedTextImageFlyout : PoolableFlyout
{
    private const float Height = 1.35f, Between = 10, Sign = 1.2f, SignOfName = 1.4f, TailWidth = 30, LeastTail = 8, Edge = 14, Rim = 6;

    /// <summary>The height of a unit's head, to which the tail points.</summary>
    internal static readonly Vector3 HeadHeight = new(0, 3, 0);

    private Image _image = null!, _tail = null!, _tailRim = null!;
    private float _width;
    private Transform? _owner;

    protected override float Width => _width + 2 * Edge;
    protected override float RisesBy => 0;
    protected override float LineHeight => RectTransform.SizeDelta.Y;

    /// <summary>Whether the bubble names an action and points to the acting unit.</summary>
    internal bool IsPointing { get; private set; }

    /// <summary>Whether the bubble stands right at its unit. It then has no tail, which would cover the bar.</summary>
    internal bool IsClose { get; set; }

    /// <summary>Whether the bubble names an action of the unit with this head.</summary>
    internal bool Names(Transform head) => IsPointing && _owner == head;

    public static LocalizedTextImageFlyout Create(EngineObject parent)
    {
        var it = Shape.New<RectTransform>("Sign", "", parent).Place(Align.LowerLeft, 0, 0).SceneObject.Add<LocalizedTextImageFlyout>();
        (it.RectTransform.Pivot, it.Group) = (new(0.5f, 0), it.SceneObject.Add<CanvasGroup>());
        Shape.New<Image>("Bubble", "speech", it).Stretch(-Edge, 0, -Edge, 0);
        (it._tail, it._tailRim) = (Wedge("ink"), Wedge("text"));
        it._image = Pieces.Sign("armor", "text", it, Align.MiddleLeft, 0, 0, 40);
        it.Label = Pieces.Text("", "number", it, Align.MiddleLeft, 0, 0, 800, 60);
        (it.Label.MaxSize, it.Label.OutlineWidth, it.Label.OutlineColor) = (0, 5, Engine.Views.Theme.Color("ink"));
        it.Text = it.Label.SceneObject.Add<Localize>();
        return it;

        // Each wedge of the tail lies behind the previous one.
        Image Wedge(string color)
        {
            var wedge = Pieces.Sign("play", color, it, Align.LowerCenter, 0, 0, TailWidth);
            (wedge.KeepAspect, wedge.RectTransform.Pivot, wedge.Transform.SiblingIndex) = (false, new(0, 0.5f), 0);
            return wedge;
        }
    }

    protected override Vector2 Where()
    {
        // The bubble follows its unit, and stays where it is when the unit has fallen. While it fades it would only run into others.
        if (!IsGoing && _owner != null && _owner.SceneObject.ActiveInHierarchy) At = _owner.Position - HeadHeight;
        var place = base.Where();
        var half = Width / 2;
        var to = Nearest(place + new Vector2(0, RectTransform.SizeDelta.Y / 2)) - place;
        var from = Vector2.Clamp(to, new(TailWidth - half, 4), new(half - TailWidth, RectTransform.SizeDelta.Y - 4));
        var way = to - from;
        Point(_tail, 0);
        Point(_tailRim, Rim);
        return place;

        void Point(Image wedge, float more)
        {
            wedge.SceneObject.SetActive(!IsClose && way.Length() > LeastTail);
            (wedge.RectTransform.AnchoredPosition, wedge.RectTransform.SizeDelta) = (from, new(way.Length() + more, TailWidth + more));
            wedge.Transform.LocalRotation = Turn.About(Vector3.UnitZ, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI);
        }
    }

    /// <summary>Shows the bubble for longer instead of adding a second one, when the same happens several times.</summary>
    internal bool Repeat(string words, Vector3 at)
    {
        if (!IsPointing || Label.Text != words || !IsNear(at)) return false;
        Stay();
        return true;
    }

    /// <summary>Whether the bubble tells of a special blow with this sign.</summary>
    internal bool TellsBlow(Sprite? sign) => !IsPointing && _image.SceneObject.ActiveSelf && _image.Sprite == sign;

    /// <param name="size">The height of the letters.</param>
    /// <param name="isPointing">Whether the text names an action of the owner, whom the bubble then follows.</param>
    public void ShowWords((Sprite? Sprite, Color Color) sign, float size, string color, Action<Localize> write, bool isPointing = false, Transform? owner = null)
    {
        _owner = owner;
        (IsPointing, IsClose) = (isPointing, false);
        write(Text);
        // The picture of an ability is larger than its name, because players recognise it sooner.
        var ratio = isPointing ? SignOfName : Sign;
        // The text has one line and is made smaller when the window is too narrow.
        Label.FontSize = size;
        var (all, room) = (Label.PreferredSize.X + (sign.Sprite == null ? 0 : size * ratio + Between), ((RectTransform)Transform.Parent!).Rect.Width - 2 * (Edge + Rim));
        size *= MathF.Min(1, room / all);
        var width = sign.Sprite == null ? 0 : size * ratio;
        _image.SceneObject.SetActive(width > 0);
        (_image.Sprite, _image.Color, _image.RectTransform.SizeDelta, _image.RectTransform.AnchoredPosition) = (sign.Sprite, sign.Color, new(width), new(width / 2, 0));
        (Label.FontSize, Label.Color) = (size, Engine.Views.Theme.Color(color));
        Label.RectTransform.AnchoredPosition = new(width > 0 ? width + Between : 0, 0);
        _width = Label.RectTransform.AnchoredPosition.X + Label.PreferredSize.X;
        RectTransform.SizeDelta = new(_width, Label.FontSize * Height);
    }
}
