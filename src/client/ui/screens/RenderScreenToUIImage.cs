using Engine;

namespace KalnClient;

/// <summary>A blurred picture of the battle far behind the heroes of a stage. It fills the window, and its middle is at the height of the camera.</summary>
public sealed class RenderScreenToUIImage : Behaviour
{
    private const int Shrink = 6;

    /// <summary>The distance from the camera, a little in front of the hall's sky.</summary>
    private const float Depth = 30;
    private static readonly Color _shade = new(0.68f, 0.68f, 0.78f);

    private SpriteRenderer _image = null!;
    private Camera _camera = null!;

    public bool HasPicture => _image.Sprite != null;

    public static RenderScreenToUIImage Before(Camera camera)
    {
        var it = new SceneObject("Battle").Add<RenderScreenToUIImage>();
        it.Transform.SetParent(camera.Transform, false);
        (it._camera, it._image) = (camera, it.SceneObject.Add<SpriteRenderer>());
        it._image.Color = _shade;
        return it;
    }

    /// <summary>Takes the last frame as the picture, before another page covers the battle.</summary>
    public void RenderScreenToTexture()
    {
        Dispose();
        if (!Camera.CanRender) return;
        var picture = Display.Capture().Blur(Shrink);
        _image.Sprite = new(picture, new(0, 0, picture.Width, picture.Height), default);
    }

    public void Dispose()
    {
        if (_image.Sprite is not { } sprite) return;
        _image.Sprite = null;
        Destroy(sprite.Texture);
    }

    protected override void OnLateFrame()
    {
        if (_image.Sprite is not { Area.Size: var size } || _camera.Projection is not { } lens) return;
        Transform.LocalPosition = new(-lens.M31 * Depth / lens.M11, 0, Depth);
        // A unit has 100 pixels. When the camera's picture is shifted, one edge of the window is further away, so that the picture has to be larger.
        var scale = 200 * Depth * (1 + MathF.Abs(lens.M32));
        Transform.LocalScale = new(scale / lens.M11 / size.X, scale / lens.M22 / size.Y, 1);
    }

    protected override void OnDestroyed() => Dispose();
}
