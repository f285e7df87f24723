using System.Collections;
using Engine;
using Engine.Views;

namespace KalnClient;

// The moving scenery around a board and on it. It has no meaning in the rules, so it stays small, keeps behind the figures and uses no colour of a side.

/// <summary>Scenery that depends on the size of the board. It is left out for players with a low quality setting.</summary>
public abstract class ASceneryVisual : ABattleAmbientEffectVisual, ILevelSpecificObjectInitializer
{
    protected Vector3 Far { get; private set; }

    /// <summary>The number that tells how things are arranged around this battle's board.</summary>
    protected int Arrangement { get; private set; }

    public virtual void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        (Far, Arrangement) = (ParticlesOverBoard.GetFarEnd(parameters), ParticlesOverBoard.Read(parameters, KalnBoardObjectKey.Arrangement));
        FollowQuality();
    }

    public void FollowQuality() => SceneObject.SetActive(RenderSettings.Quality > 0);
}

/// <summary>Weather: creates particles all over a board and the visible land around it, or only around it.</summary>
public sealed class ParticlesOverBoard : Behaviour, ILevelSpecificObjectInitializer
{
    private const float Margin = 4, Inner = 3, Outer = 8, TileSize = 3 * Art.TileArt.Row;

    /// <summary>How much of the land beyond the ends of the board wide windows show.</summary>
    private const float Beyond = 14;

    /// <summary>The number of particles a second for each tile. If it is 0, the number doesn't depend on the board.</summary>
    public float Rate;
    public Vector3 Way = Vector3.UnitX;
    public bool OnlyAround;
    private float _rate;

    public void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        var far = GetFarEnd(parameters);
        var (near, end) = BattleShape.IsWide ? (-Beyond, far.Z + Beyond) : (-Margin, far.Z + 2 * Margin);
        (float Left, float Low, float Right, float High)[] fields = OnlyAround
            ? [(-Outer, -Inner, -Inner, far.Z), (far.X + Inner, -Inner, far.X + Outer, far.Z), (-Inner, far.Z + Inner, far.X + Inner, far.Z + Outer)]
            : [(-Margin, near, far.X + Margin, end)];
        if (Get<ParticleSystem>() is not { } particles) return;
        var place = new SceneObject("Place", typeof(MeshFilter), typeof(MeshRenderer));
        place.Transform.SetParent(Transform, false);
        Vector3[] corners = [.. fields.SelectMany(field => new Vector3[] { new(field.Left, 0, field.Low), new(field.Left, 0, field.High), new(field.Right, 0, field.High), new(field.Right, 0, field.Low) })];
        place.Get<MeshFilter>()!.SharedMesh = new()
        {
            Name = "Place", Vertices = corners, Normals = [.. corners.Select(_ => Way)], Triangles = [.. fields.SelectMany((_, i) => new[] { 0, 1, 2, 0, 2, 3 }.Select(k => i * 4 + k))],
        };
        particles.Shape = new() { Kind = "Mesh", Mesh = place.Get<MeshRenderer>() };
        _rate = Rate * fields.Sum(field => (field.Right - field.Left) * (field.High - field.Low)) / TileSize;
        FollowQuality();
    }

    public void FollowQuality()
    {
        if (_rate == 0 || Get<ParticleSystem>() is not { } particles) return;
        var rate = _rate * (RenderSettings.Quality > 1 ? 1 : 0.5f);
        particles.Rate = (rate, rate);
    }

    /// <summary>Starts with all particles in the air, as if the weather had lasted for long.</summary>
    protected override void OnStarted()
    {
        if (Get<ParticleSystem>() is not { } particles) return;
        particles.Simulate(particles.Life.Max, false, true);
        particles.Play();
    }

    /// <summary>The place of the last tile; the first one lies at the origin.</summary>
    internal static Vector3 GetFarEnd(List<KalnBoardType.KeyValue> parameters) =>
        HexUtils.GetTileWorldPosition(Read(parameters, KalnBoardObjectKey.Width) - 1, Read(parameters, KalnBoardObjectKey.Height) - 1, 0);

    internal static int Read(List<KalnBoardType.KeyValue> parameters, KalnBoardObjectKey key) => int.TryParse(parameters.Find(entry => entry.Key == key)?.Value, out var value) ? value : 0;
}

/// <summary>Plants around the board that bend in the wind. They are one mesh, in which each plant has a bone at its foot.</summary>
public sealed class PlantAmbientEffectVisuals : ASceneryVisual
{
    private const float Ground = -0.8f, Gusts = 0.45f;

    private bool _isTurned;

    public List<Transform> Plants = [];

    /// <summary>The greatest angle in degrees by which plants bend.</summary>
    public float Bend = 16;

    public override void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        base.SetupFromParameters(parameters);
        var dice = new Random(Arrangement);
        float Draw(float least, float most) => least + dice.NextSingle() * (most - least);
        // Only one kind grows at a board, before its left half.
        for (var i = 0; i < Plants.Count; i++)
        {
            Plants[i].LocalPosition = new(Far.X + Draw(0.5f, 0.8f), Ground, Far.Z * (Draw(-0.03f, 0.03f) + (Arrangement % 2 == 0 ? 0.42f : 0.02f)));
            Plants[i].LocalScale = new(i == Arrangement / 5 % Plants.Count ? Draw(0.85f, 1.1f) : 0);
        }
    }

    protected override void OnFrame()
    {
        // The bank lies on the player's side. On the other side is rock, out of which plants would stick.
        var isTurned = BattleShape.Turn > 0;
        if (_isTurned != isTurned)
            foreach (var plant in Plants) plant.LocalPosition = plant.LocalPosition with { X = Far.X - plant.LocalPosition.X };
        _isTurned = isTurned;
        var now = Clock.Now;
        for (var i = 0; i < Plants.Count; i++)
        {
            // Gusts run over the land, and each plant swings back on its own.
            var at = Plants[i].LocalPosition;
            var gust = Maths.Perlin(now * Gusts - at.X * 0.05f, at.Z * 0.06f);
            Plants[i].LocalRotation = Turn.By(Bend * 0.35f * MathF.Sin(now * 1.7f + i * 2), 0, -Bend * (gust * gust * 1.6f + 0.12f * MathF.Sin(now * 3.1f + i))) * Turn.About(Vector3.UnitY, i * 77);
        }
    }
}

/// <summary>Waves that rise here and there on the water around the board, and sink again.</summary>
public sealed class WaterAmbientEffectVisuals : ASceneryVisual
{
    /// <summary>The seconds between two waves, and how high they lie over the water.</summary>
    private const float Pause = 0.22f, Over = 0.15f;

    public string Land = "";
    public ParticleSystem Crests = null!;
    private Vector3[] _places = [];

    public override void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        base.SetupFromParameters(parameters);
        _places = Art.SurroundingsArt.WaterOf(Land, LandmarkAmbientEffectVisuals.SizeOf(parameters), LandmarkAmbientEffectVisuals.Ground, Arrangement);
        Crests.SceneObject.SetActive(_places.Length > 0);
    }

    public override void StartEffect() => Run(Roll());

    private IEnumerator Roll()
    {
        while (_places.Length > 0)
        {
            var at = _places[Rng.Range(0, _places.Length)];
            Crests.Transform.LocalPosition = LandmarkAmbientEffectVisuals.OnLand(at, Far) + new Vector3(0, Over, 0);
            Crests.Emit(1);
            yield return new WaitSeconds(Pause);
        }
    }
}

/// <summary>What moves on the land around the board: a flag and a fire or an altar beside the paths, the sails of a windmill, the light of a lighthouse, or smoke.</summary>
public sealed class LandmarkAmbientEffectVisuals : ASceneryVisual
{
    internal const float Ground = -0.8f;
    private const float Behind = 5, Tilt = 29;

    public List<Transform> Landmarks = [];

    /// <summary>The distance of each landmark from the path.</summary>
    public List<float> Aside = [];
    public Transform Sails = null!;
    public ParticleSystem Lamp = null!, Smoke = null!;
    private float _turn;
    private Vector2 _size;

    /// <summary>Returns the width and length of the board. The view has one column of land before the first tile and one behind the last.</summary>
    internal static Vector2 SizeOf(List<KalnBoardType.KeyValue> parameters) => new(ParticlesOverBoard.GetFarEnd(parameters).X - 2, ParticlesOverBoard.Read(parameters, KalnBoardObjectKey.Height) * Art.TileArt.Row + 1);

    /// <summary>Returns where a part of the land is, which is turned with the camera.</summary>
    /// <param name="part">Its place as seen from the middle of the board.</param>
    internal static Vector3 OnLand(Vector3 part, Vector3 far) => (BattleShape.Turn > 0 ? -1 : 1) is var way ? new(far.X / 2 + way * part.X, part.Y, far.Z / 2 + Art.TileArt.Row / 4 + way * part.Z) : default;

    public override void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        base.SetupFromParameters(parameters);
        _size = SizeOf(parameters);
        ShowFront();
    }

    protected override void OnFrame()
    {
        if (_turn != BattleShape.Turn) ShowFront();
    }

    private void ShowFront()
    {
        _turn = BattleShape.Turn;
        for (var i = 0; i < Landmarks.Count; i++)
        {
            var isShown = Art.SurroundingsArt.HasWaymarks(Arrangement);
            Landmarks[i].SceneObject.SetActive(isShown);
            // On a narrow screen a landmark before the board would hide tiles, so all of them stand behind it.
            var isBehind = _turn == 0 || i > 0;
            var from = new Vector3(Aside[i], 0, isBehind ? Far.Z / 2 + Behind : -Far.Z / 2 - Behind);
            // The land is turned with the camera.
            if (_turn > 0) from = -from;
            (Landmarks[i].LocalPosition, Landmarks[i].LocalAngles, Landmarks[i].LocalScale) = (new Vector3(Far.X / 2, Ground, Far.Z / 2) + from, new(0, _turn, 0), new(isShown ? 1 : 0));
        }
        // The landmark leans away from the player.
        var (sails, lamp, chimney) = (Art.SurroundingsArt.SailsOf(Arrangement, _size), Art.SurroundingsArt.LampOf(Arrangement, _size), Art.SurroundingsArt.ChimneyOf(Arrangement, _size));
        Put(Sails, sails);
        Put(Lamp.Transform, lamp);
        Put(Smoke.Transform, chimney);
        // On a narrow screen they would shine and smoke over the nearest tiles.
        Lamp.SceneObject.SetActive(lamp != null && _turn != 0);
        Smoke.SceneObject.SetActive(chimney != null && _turn != 0);
        (Sails.LocalAngles, Sails.LocalScale) = (new(-Tilt, _turn == 0 ? 180 : -_turn, 0), new(sails == null ? 0 : 1));

        void Put(Transform it, Vector3? at) => it.LocalPosition = OnLand((at ?? default) + new Vector3(0, Ground, 0), Far);
    }
}

/// <summary>A flag on a pole that streams in the wind. The wind comes from a <see cref="StretchBoneChain"/>.</summary>
public sealed class Cloth : Behaviour
{
    public List<Transform> Bones = [];

    /// <summary>The distance from one bone to the next.</summary>
    public float Step = 0.4f;
    public float Phase;

    protected override void OnFrame()
    {
        var now = Clock.Now * 5 + Phase;
        for (var i = 0; i < Bones.Count; i++)
        {
            Bones[i].LocalPosition = i == 0 ? default : new(-Step, 0, 0);
            Bones[i].LocalAngles = new(0, (i == 0 ? 8 : 24) * MathF.Sin(now - i * 1.25f), i == 0 ? 6 : 2);
        }
    }
}

/// <summary>
/// A flock that keeps around the board. When the battle begins it flies off, and comes back once the first noise is over. All birds are drawn as one mesh.
/// </summary>
public sealed class BirdAmbientEffectVisuals : ASceneryVisual
{
    private const float Height = 3, Away = 40;

    /// <summary>A margin around the picture, as a share of it, because wings and shadows reach into the picture from outside.</summary>
    private const float Edge = 0.08f;

    /// <summary>The places to which the birds fly: to the side, as a share of half the board's width, and the distance beyond its end.</summary>
    private static readonly Vector2[] _ways = [new(-1, 7.5f), new(-0.4f, 10), new(0.3f, 9), new(0.8f, 7.5f)];

    public BoidController Flock = null!;
    public SkinnedMeshRenderer Body = null!;

    /// <summary>The time without birds after the start of the battle, in seconds.</summary>
    public float ScaredFor = 14;
    private Action? _calmDown;
    private float _turn;

    public override void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        base.SetupFromParameters(parameters);
        for (var i = 0; i < _ways.Length; i++)
        {
            var target = new SceneObject("Target").Transform;
            target.SetParent(Transform, false);
            Flock.Targets.Add(target);
        }
        Gather();
        Flock.Transform.LocalPosition = Flock.Targets[^1].LocalPosition;
    }

    /// <summary>Lets the birds fly to and fro beyond the enemies' end of the board, where they cross neither tiles nor figures.</summary>
    private void Gather()
    {
        _turn = BattleShape.Turn;
        var way = _turn > 0 ? -1 : 1;
        for (var i = 0; i < _ways.Length; i++) Flock.Targets[i].LocalPosition = Far / 2 + new Vector3(_ways[i].X * Far.X / 2, Height, way * (Far.Z / 2 + _ways[i].Y));
    }

    public override void StartEffect() => Run(Dress());

    public override void StopEffect() => Run(Scare());

    /// <summary>Gives the mesh the bones of the birds, as soon as the birds have been created.</summary>
    private IEnumerator Dress()
    {
        while (Flock.Boids.Count < Flock.SpawnCount) yield return null;
        Body.Bones = [.. Flock.Boids.SelectMany(bird => bird.Transform.Prepend(bird.Transform))];
        foreach (var bird in Flock.Boids) bird.Transform.SetParent(Flock.Transform.Parent);
    }

    /// <summary>Switches the mesh off while no bird is in the picture, which is most of the time.</summary>
    protected override void OnLateFrame()
    {
        if (_turn != BattleShape.Turn && _calmDown == null) Gather();
        var isSeen = false;
        if (Body.Bones.Length > 0 && Camera.Main is { } camera)
            for (var i = 0; i < Flock.Boids.Count && !isSeen; i++) isSeen = camera.WorldToViewport(Flock.Boids[i].Transform.Position) is { X: > -Edge and < 1 + Edge, Y: > -Edge and < 1 + Edge };
        Body.Enabled = isSeen;
    }

    private IEnumerator Scare()
    {
        var speeds = Flock.Boids.Select(bird => bird.Velocity).ToArray();
        foreach (var target in Flock.Targets) target.LocalPosition = Far / 2 + Vector3.Transform(new(Away, Height * 4, Away), BattleShape.ToPlayer);
        foreach (var bird in Flock.Boids) bird.Init(bird.Velocity * 2);
        _calmDown = () =>
        {
            Gather();
            for (var i = 0; i < speeds.Length; i++) Flock.Boids[i].Init(speeds[i]);
        };
        yield return new WaitSeconds(ScaredFor);
        CalmDown();
    }

    /// <summary>If the object was switched off meanwhile, the routine that brings the birds back has ended. So it is done here.</summary>
    protected override void OnEnabled() => CalmDown();

    private void CalmDown()
    {
        _calmDown?.Invoke();
        _calmDown = null;
    }
}

/// <summary>Shows small effects now and then on tiles of certain kinds: leaves fall from a bush, water glitters.</summary>
public sealed class TileAmbientEffectVisuals : ASceneryVisual
{
    /// <summary>The words that the tiles' names contain, and the particles for each entry, which come in bursts.</summary>
    public List<string> Kinds = [];
    public List<ParticleSystem> Signs = [];

    /// <summary>The seconds between two effects, for a single tile of a kind.</summary>
    public float Pause = 4;

    public override void StartEffect()
    {
        for (var i = 0; i < Kinds.Count; i++) Run(Stir(Kinds[i], Signs[i]));
    }

    private IEnumerator Stir(string kinds, ParticleSystem sign)
    {
        // The tiles are known only after the battle has created them.
        while (Views == null || Views.GetAllTiles().Count == 0) yield return new WaitSeconds(1);
        var places = Views.GetAllTiles().Where(tile => kinds.Split(' ').Any(kind => tile.TypeId.Contains(kind, StringComparison.Ordinal))).Select(tile => tile.Position).ToArray();
        sign.SceneObject.SetActive(places.Length > 0);
        while (places.Length > 0)
        {
            yield return new WaitSeconds(Pause / places.Length * Rng.Range(0.5f, 1.5f));
            sign.Transform.Position = places[Rng.Range(0, places.Length)];
            sign.Emit(sign.Burst);
        }
    }
}
