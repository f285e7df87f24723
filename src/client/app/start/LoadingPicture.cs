using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A hero in a hall of light, for the next loading screen. It is drawn once, while nobody waits, and then shown as a picture: what is loaded needs the time.
/// </summary>
public sealed class LoadingPicture : IDisposable
{
    private const int Layer = 30, MaxPixels = 1280;
    private const float Detail = 2;

    /// <summary>Shares of the picture, from the lower left: around this point it is cut for a window of another shape.</summary>
    private static readonly Vector2 _faceUpright = new(0.5f, 0.66f), _heroInWide = new(0.78f, 0.5f);

    private RenderTexture? _texture;
    private UnitLook? _look;
    private (RenderTexture? Texture, string UnitId, UnitLook Look)? _next;

    public Texture? Texture => _texture;

    /// <summary>None before there are any heroes.</summary>
    public string? UnitId { get; private set; }

    /// <summary>Somebody else than the last time, if there is anybody else.</summary>
    public void Prepare(IUnitProgression units)
    {
        List<string> all = [.. units.GetUnlockedUnits().Select(unit => unit.Id).Where(id => id != UnitId)];
        if (_next != null || all.Count == 0) return;
        var unitId = all[Rng.Range(0, all.Count)];
        var look = UnitArt.Look(unitId);
        _next = (Camera.CanRender ? Shoot(look) : null, unitId, look);
    }

    /// <summary>The one that was prepared, or the last one again.</summary>
    public void Turn()
    {
        if (_next is { } next)
        {
            Release(_texture);
            ((_texture, UnitId, _look), _next) = (next, null);
        }
        if (_texture == null || _look == null || IsWide(_texture) == PageLayout.IsWide) return;
        // Another shape needs another place for the hero.
        Release(_texture);
        _texture = Shoot(_look);
    }

    public void Dispose()
    {
        Release(_texture);
        Release(_next?.Texture);
        (_texture, _next) = (null, null);
    }

    /// <summary>Fills its place, and is cut where the window has another shape by now.</summary>
    public void Fit(RawImage image)
    {
        if (_texture == null) return;
        var (wanted, own) = (Display.Size.X / Display.Size.Y, (float)_texture.Width / _texture.Height);
        var seen = wanted < own ? new Vector2(wanted / own, 1) : new(1, own / wanted);
        var middle = IsWide(_texture) ? _heroInWide : _faceUpright;
        image.Uv = new(Vector2.Clamp(middle - seen / 2, default, Vector2.One - seen), seen);
    }

    private static bool IsWide(RenderTexture texture) => texture.Width > texture.Height;

    private static void Release(RenderTexture? texture)
    {
        texture?.Release();
        EngineObject.DestroyNow(texture);
    }

    private static RenderTexture Shoot(UnitLook look)
    {
        var (mood, ambient, isWide) = (RenderSettings.Mood, RenderSettings.Ambient, PageLayout.IsWide);
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Stage with { Rim = new(1.7f, 1.0f, 0.5f) }, new(0.42f, 0.42f, 0.66f));
        SceneObject scene = new("Loading picture");
        var hero = UnitArt.LargeModel(look).Transform;
        foreach (var part in (ReadOnlySpan<Transform>)
            [PlaceArt.Sanctum(Color.Rgb(0x2A0F24), Color.Rgb(0x9A3A24), Color.Rgb(0xFFB04A), 3.6f, 4.6f).Transform, StageArt.Hall().Transform, StageArt.Podium(Palette.Gold).Transform, hero])
            part.SetParent(scene.Transform, false);
        (hero.LocalAngles, hero.LocalPosition) = (new(0, 206, 0), new(isWide ? 1.5f * Display.Size.X / Display.Size.Y : 0.25f, 0, 0));
        foreach (var part in scene.GetInChildren<Renderer>()) part.SceneObject.Layer = Layer;

        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetParent(scene.Transform, false);
        (camera.Mask, camera.FieldOfView, camera.Near, camera.Far, camera.Background) = (1 << Layer, isWide ? 17 : 26, 1, 160, Color.Black);
        camera.Transform.Position = new(0, 2.2f, -18.2f);
        camera.Transform.LookAt(new(0, isWide ? 2.3f : 0.9f, 0));
        var size = Display.Size * MathF.Min(1, MaxPixels / MathF.Max(Display.Size.X, Display.Size.Y));
        RenderTexture texture = new((int)size.X, (int)size.Y, true);
        camera.Target = texture;
        camera.Render();
        camera.Target = null;
        EngineObject.DestroyNow(scene);
        UnitArt.Free(look, Detail);
        (RenderSettings.Mood, RenderSettings.Ambient) = (mood, ambient);
        return texture;
    }
}
