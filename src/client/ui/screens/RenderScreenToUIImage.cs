using Engine;

namespace KalnClient;

/// <summary>A blurred picture of the battle, far behind those who are shown before it. It fills the window, and its middle is as high as the camera's.</summary>
public sealed class RenderScreenToUIImage : Behaviour
{
    private const int Shrink = 6;

    /// <summary>From the camera, a little before the sky of a hall.</summary>
    private const float Depth = 30;
    private static readonly Color _shade = new(0.86f, 0.86f, 0.94f);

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

    /// <summary>Takes what was drawn last, before another page covers it.</summary>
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
        // 100 pixels are one unit. Where the camera looks past the middle of the window, one edge is further away.
        var scale = 200 * Depth * (1 + MathF.Abs(lens.M32));
        Transform.LocalScale = new(scale / lens.M11 / size.X, scale / lens.M22 / size.Y, 1);
    }

    protected override void OnDestroyed() => Dispose();
}
