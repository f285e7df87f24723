using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The picture for the next loading screen: a hero in a hall of light, or sometimes a place of the war. It is drawn in advance while there is time, because loading needs all of it.</summary>
public sealed class LoadingPicture : IDisposable
{
    private const int Layer = 30, MaxPixels = 1280;
    private const float Detail = 2;

    /// <summary>The points of the picture around which it is cropped for another window shape, as shares from the lower left corner.</summary>
    private static readonly Vector2 _faceUpright = new(0.5f, 0.66f), _heroInWide = new(0.78f, 0.5f), _middle = new(0.5f);

    /// <summary>The number of pictures with heroes for each one with a place.</summary>
    private const int HeroesForPlace = 4;

    private const string Gate = "gate";

    /// <summary>The places, with the names that the texts use.</summary>
    private static readonly Subject[] _places = [new("causeway", "mars"), new(Gate, "desert"), new("mire", "voyamere"), new("shore", "arctic")];

    private RenderTexture? _texture;
    private Subject? _subject;
    private (RenderTexture? Texture, Subject Subject)? _next;

    public Texture? Texture => _texture;

    /// <summary>The hero; null for a place, or if there are no heroes yet.</summary>
    public string? UnitId => _subject is { Land: null } hero ? hero.Id : null;
    public string? PlaceId => _subject is { Land: not null } place ? place.Id : null;

    /// <summary>Draws the next picture. It differs from the last one and may show a hero that the player doesn't own yet.</summary>
    /// <param name="withPlaces">Whether the picture may show a place.</param>
    public void Prepare(IUnitProgression units, bool withPlaces = true)
    {
        List<string> all = [.. units.GetReleasableUnits().Select(unit => unit.Id).Where(id => id != UnitId)];
        if (_next != null || all.Count == 0) return;
        var subject = withPlaces && PlaceId == null && Rng.Range(0, HeroesForPlace + 1) == 0 ? _places[Rng.Range(0, _places.Length)] : new(all[Rng.Range(0, all.Count)], null);
        _next = (Camera.CanRender ? Shoot(subject) : null, subject);
    }

    /// <summary>Changes to the prepared picture, or keeps the last one if there is none.</summary>
    public void Turn()
    {
        if (_next is { } next)
        {
            Release(_texture);
            ((_texture, _subject), _next) = (next, null);
        }
        if (_texture == null || _subject == null || IsWide(_texture) == PageLayout.IsWide) return;
        // In a window of another shape the hero has another position.
        Release(_texture);
        _texture = Shoot(_subject);
    }

    public void Dispose()
    {
        Release(_texture);
        Release(_next?.Texture);
        (_texture, _next) = (null, null);
    }

    /// <summary>Crops the picture if the window has another shape by now.</summary>
    public void Fit(RawImage image)
    {
        if (_texture == null) return;
        var (wanted, own) = (Display.Size.X / Display.Size.Y, (float)_texture.Width / _texture.Height);
        var seen = wanted < own ? new Vector2(wanted / own, 1) : new(1, own / wanted);
        var middle = PlaceId != null ? _middle : IsWide(_texture) ? _heroInWide : _faceUpright;
        image.Uv = new(Vector2.Clamp(middle - seen / 2, default, Vector2.One - seen), seen);
    }

    private static bool IsWide(RenderTexture texture) => texture.Width > texture.Height;

    private static void Release(RenderTexture? texture)
    {
        texture?.Release();
        EngineObject.DestroyNow(texture);
    }

    /// <param name="Land">The land of a place; null for heroes.</param>
    private sealed record Subject(string Id, string? Land);

    private static RenderTexture Shoot(Subject subject)
    {
        var (mood, ambient) = (RenderSettings.Mood, RenderSettings.Ambient);
        SceneObject scene = new("Loading picture");
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetParent(scene.Transform, false);
        (camera.Mask, camera.Near, camera.Far) = (1 << Layer, 1, 160);
        var look = subject.Land == null ? UnitArt.Look(subject.Id) : null;
        if (look != null) Pose(look, scene, camera);
        else ShowLand(subject, scene, camera);
        foreach (var part in scene.GetInChildren<Renderer>()) part.SceneObject.Layer = Layer;
        var size = Display.Size * MathF.Min(1, MaxPixels / MathF.Max(Display.Size.X, Display.Size.Y));
        RenderTexture texture = new((int)size.X, (int)size.Y, true);
        camera.Target = texture;
        camera.Render();
        camera.Target = null;
        EngineObject.DestroyNow(scene);
        if (look != null) UnitArt.Free(look, Detail);
        (RenderSettings.Mood, RenderSettings.Ambient) = (mood, ambient);
        return texture;
    }

    private static void Pose(UnitLook look, SceneObject scene, Camera camera)
    {
        var isWide = PageLayout.IsWide;
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Stage with { Rim = new(1.7f, 1.0f, 0.5f) }, new(0.42f, 0.42f, 0.66f));
        var hero = UnitArt.LargeModel(look).Transform;
        var season = SeasonLook.Of(LoadingScreenSwitch.Find(LoadingScreenSwitch.All, KalnCore.TimeManager.ServerTimeUtc()));
        foreach (var part in (ReadOnlySpan<Transform>)
            [PlaceArt.Sanctum(season?.Cloth.Dark(0.6f) ?? Color.Rgb(0x2A0F24), season?.Air ?? Color.Rgb(0x9A3A24), season?.Light ?? Color.Rgb(0xFFB04A), 3.6f, 4.6f).Transform,
             StageArt.Hall().Transform, StageArt.Podium(season?.Light ?? Palette.Gold).Transform, hero])
            part.SetParent(scene.Transform, false);
        (hero.LocalAngles, hero.LocalPosition) = (new(0, 206, 0), new(isWide ? 1.5f * Display.Size.X / Display.Size.Y : 0.25f, 0, 0));
        (camera.FieldOfView, camera.Background) = (isWide ? 17 : 26, Color.Black);
        camera.Transform.Position = new(0, 2.2f, -18.2f);
        camera.Transform.LookAt(new(0, isWide ? 2.3f : 0.9f, 0));
    }

    /// <summary>Shows the road of a land from a hill beside it.</summary>
    private static void ShowLand(Subject place, SceneObject scene, Camera camera)
    {
        (RenderSettings.Mood, RenderSettings.Ambient) = (CampaignLand.Mood, CampaignLand.Ambient);
        var road = CampaignLand.LongRoad;
        var land = PlaceArt.Country(place.Land!, road.SkipLast(1).Select((stop, i) => (stop, road[i + 1], true)), seed: 3);
        land.Transform.SetParent(scene.Transform, false);
        if (place.Id == Gate) CampaignLand.Stand(StageArt.Portal(Palette.Cyan), land, PlaceArt.At(1, 3), 1.7f, 0);
        (camera.FieldOfView, camera.Background) = (PageLayout.IsWide ? 38 : 46, CampaignLand.GetHaze(place.Land!));
        camera.Transform.Position = new(3, 15, -16);
        camera.Transform.LookAt(new(0, 0, PageLayout.IsWide ? 10 : 6));
    }
}
