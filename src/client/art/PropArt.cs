using Engine;

namespace Art;

/// <summary>
/// How an object moves: it flies with a shot, falls on its tip, cuts across, goes around once, springs up from below, closes from both sides, sinks into a unit from above, or lies on the ground as a mark, for a moment or until it is removed.
/// </summary>
public enum Gesture { Fly, Fall, Cut, Round, Spring, Close, Sink, Lie, Stay }

/// <summary>
/// Builds the objects that abilities strike with: a hammer, a rocket, a claw, in the colour of the element. They help players to recognise an ability without its name; the content says which object it has. All stand upright, about as high as a unit, their tip up.
/// </summary>
public static partial class PropArt
{
    private delegate void Maker(Solid s, Paint body, Paint pale, Paint dark, Paint ink);

    private static readonly Dictionary<string, Maker> _makers = new([.. Weapons, .. Figures, .. Emblems, .. Signs, .. Ideas, .. Legends, .. Omens, .. Tokens, .. Deeds]);

    /// <summary>The objects that can strike, with their gestures. All others only lie on the ground.</summary>
    private static readonly Dictionary<string, Gesture> _gestures = new(new (Gesture Gesture, string Things)[]
    {
        (Gesture.Fly, "crab tadpole bee shard trident malady germs icicle spear rocket shell grenade dart slug vial rockets rock egg web leaf barrel fish spore crow star hook"),
        (Gesture.Spring, "snake worm drill tail urchin spike tendril crystal twister"),
        (Gesture.Cut, "chainsaw sword sabre axe scythe claw flail saw dagger"),
        (Gesture.Fall, "hammer chain fist bolt snow cage"),
        (Gesture.Close, "jaw nipper"),
    }.SelectMany(way => way.Things.Split(' ').Select(thing => KeyValuePair.Create(thing, way.Gesture))));

    /// <summary>The objects that fall on their tip; all others fall on their foot.</summary>
    private static readonly string[] _pointed =
        ["sword", "hammer", "axe", "scythe", "claw", "spear", "spike", "rocket", "rockets", "shell", "dart", "slug", "fist", "flail", "icicle", "dagger", "sabre", "hook", "drill", "chain", "trident"];

    public static IReadOnlyCollection<string> Names => _makers.Keys;

    /// <summary>Whether there is such an object. A name may ask for a black one.</summary>
    internal static bool Has(string thing)
    {
        IsBlack(ref thing);
        return _makers.ContainsKey(thing);
    }

    /// <summary>Returns the usual gesture of an object. It is "Lie" for those that can't strike.</summary>
    public static Gesture GestureOf(string thing)
    {
        IsBlack(ref thing);
        return _gestures.GetValueOrDefault(thing, Gesture.Lie);
    }

    /// <summary>Makes an object, which ends by itself unless it flies or stays.</summary>
    public static SceneObject Get(string thing, Element element, Gesture gesture)
    {
        SceneObject root = new($"{thing} of {element}");
        if (thing == "bolt" && gesture == Gesture.Fall)
        {
            // A lightning is no solid thing: only its way down is that of the others.
            var foot = new SceneObject("Body").Transform;
            foot.SetParent(root.Transform, false);
            EffectBolt.AddTo(foot, element);
            root.Add<PropMotion>().Set(gesture, foot, null, false);
            return root;
        }
        var mesh = MeshOf(thing, element);
        var body = AddBody(root, mesh);
        root.Add<PropMotion>().Set(gesture, body, gesture == Gesture.Close ? AddBody(root, mesh) : null, Array.IndexOf(_pointed, thing) >= 0);
        return root;
    }

    internal static Transform AddBody(SceneObject root, string thing, Element element) => AddBody(root, MeshOf(thing, element));

    internal static Transform AddBody(SceneObject root, Mesh mesh)
    {
        SceneObject body = new("Body", typeof(MeshFilter), typeof(MeshRenderer));
        body.Transform.SetParent(root.Transform, false);
        body.Get<MeshFilter>()!.SharedMesh = mesh;
        body.Get<MeshRenderer>()!.SharedMaterial = _material;
        return body.Transform;
    }

    private static Mesh MeshOf(string thing, Element element)
    {
        Solid solid = new(0.7f);
        // The objects are built for an eye towards which the depth axis points, so they are mirrored.
        using (solid.In(Matrix4x4.CreateScale(1, 1, -1))) Build(solid, thing, element);
        return solid.Bake(thing, ownShade: _ => 1);
    }

    private static readonly Material _material = MakeMaterial();

    private static Material MakeMaterial()
    {
        var own = EngineObject.Clone(Materials.Scenery);
        own.Set(Shader.Id("_Multiple"), 1.2f);
        return own;
    }

    private static void Build(Solid s, string thing, Element element)
    {
        var color = Palette.Of(element);
        // The object shines a little, so that it does not look like a part of the board; dark parts give it shape. Pale elements shine less, or they would be white.
        var shine = element is Element.Steel or Element.Cold or Element.Holy or Element.Toxic ? 0.25f : 0.6f;
        if (IsBlack(ref thing))
        {
            Build(s, thing, new(Palette.Ink.Mix(color, 0.12f), 0.6f), new(color.Light(0.3f), 0.4f, 0.8f), new(Palette.Ink.Mix(color, 0.3f), 0.4f), new(Palette.Ink, 0.2f));
            return;
        }
        Paint body = new(color, 0.5f, 0.55f * shine), pale = new(color.Light(0.6f * shine), 0.4f, 0.8f * shine), dark = new(color.Dark(0.62f), 0.3f, 0.1f), ink = new(Palette.Ink.Mix(color, 0.25f), 0.2f);
        Build(s, thing, body, pale, dark, ink);
    }

    /// <summary>Whether a name asks for a black object, as no element is black. Takes that word off the name.</summary>
    private static bool IsBlack(ref string thing)
    {
        const string word = "black ";
        if (!thing.StartsWith(word, StringComparison.Ordinal)) return false;
        thing = thing[word.Length..];
        return true;
    }

    /// <param name="pale">The paint for its light parts.</param>
    /// <param name="ink">The paint for its darkest parts, which give it shape.</param>
    internal static void Build(Solid s, string thing, Paint body, Paint pale, Paint dark, Paint ink) => (_makers.GetValueOrDefault(thing) ?? _makers["flame"])(s, body, pale, dark, ink);

    private static Vector2 Around(float share, float radius) => MathF.SinCos(share * MathF.Tau) is var (sin, cos) ? new(-sin * radius, cos * radius) : default;
    private static Vector2[] Star(float radius) => [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, i % 2 == 0 ? radius : radius * 0.45f))];
}

/// <summary>Moves an object once and removes it. A flying one moves and ends with its shot.</summary>
public sealed class PropMotion : Behaviour
{
    private const float Pop = 0.07f, Go = 0.1f, FallHeight = 10, Reach = 3.3f, Depth = 5, Size = 0.74f, SizeOfMark = 1.1f, Flat = 0.04f, AboveHead = 9, Sinks = 0.8f, NearlyThere = 0.75f;

    /// <summary>The angle by which objects lean towards the camera, which looks down on the board.</summary>
    private const float Tilt = 36;

    private static readonly int _alpha = Shader.Id("_Alpha");
    private static readonly object _solid = 1f, _shine = 0.65f, _spent = 0.45f;
    private static readonly Quaternion _towardsEye = Turn.About(Vector3.UnitX, Tilt);

    [Setting] private Gesture _gesture;
    [Setting] private Transform? _body, _other;
    [Setting] private bool _isPointed = true;
    private float _age;
    private bool _hasStruck;

    /// <summary>Returns the seconds until the object strikes, and until it is removed.</summary>
    public static (float Strikes, float Ends) TimesOf(Gesture gesture) => gesture switch
    {
        Gesture.Fall => (0.3f, 0.44f), Gesture.Cut => (0.18f, 0.42f), Gesture.Round => (0.05f, 0.42f), Gesture.Spring => (0.12f, 0.5f), Gesture.Close => (0.18f, 0.45f), Gesture.Sink => (0.7f, 0.8f), _ => (0.2f, 0.9f),
    };

    internal void Set(Gesture gesture, Transform body, Transform? other, bool isPointed) => (_gesture, _body, _other, _isPointed) = (gesture, body, other, isPointed);

    /// <summary>Skips most of the way, so that the object strikes almost at once.</summary>
    public void Strike()
    {
        _age = TimesOf(_gesture).Strikes * NearlyThere;
        Move();
    }

    protected override void OnEnabled()
    {
        // A value of its own tells the renderer that the object moves.
        foreach (var renderer in _gesture == Gesture.Stay ? [] : GetInChildren<MeshRenderer>()) renderer.Block[_alpha] = _gesture == Gesture.Lie ? _shine : _solid;
        (_age, _hasStruck) = (0, false);
        Move();
    }

    protected override void OnFrame()
    {
        if (_gesture is Gesture.Fly or Gesture.Stay) return;
        _age += Clock.Delta;
        if (_age >= TimesOf(_gesture).Ends) KalnClient.EffectPool.Release(SceneObject);
        else Move();
        if (!_hasStruck && _gesture is not (Gesture.Lie or Gesture.Fall) && _age >= TimesOf(_gesture).Strikes) ShowVictim();
    }

    /// <summary>What has struck is only a shade of itself, through which the player sees whom it has met. What falls is gone at once instead.</summary>
    private void ShowVictim()
    {
        _hasStruck = true;
        foreach (var renderer in GetInChildren<MeshRenderer>()) renderer.Block[_alpha] = _spent;
    }

    private void Move()
    {
        if (_body is not { } body) return;
        if (_gesture == Gesture.Fly)
        {
            body.LocalRotation = Turn.About(Vector3.UnitX, 90);
            return;
        }
        if (_gesture == Gesture.Stay)
        {
            (body.LocalPosition, body.LocalRotation, body.LocalScale) = (new(0, 0.1f, 0), Turn.About(Vector3.UnitX, 90), new(1, 1, Flat));
            return;
        }
        var (strikes, ends) = TimesOf(_gesture);
        // The object becomes faster until it strikes.
        var near = MathF.Min(1, _age / strikes);
        near *= near;
        var shown = MathF.Max(0.001f, MathF.Min(1, _age / Pop) * Math.Clamp((ends - _age) / Go, 0, 1));
        body.LocalScale = new(shown * Size);
        switch (_gesture)
        {
            case Gesture.Fall:
                // The object stays in the ground where it has struck.
                (body.LocalPosition, body.LocalRotation) = (new(0, 1.4f + FallHeight * (1 - near), 0), _isPointed ? _towardsEye * Turn.About(Vector3.UnitZ, 180) : _towardsEye);
                break;
            case Gesture.Cut:
                // The object is held at its lower end, and swings from above the head to the other side.
                var swing = 130 * MathF.Min(1, near * 1.15f) - 35;
                var (sin, cos) = MathF.SinCos(swing * MathF.PI / 180);
                (body.LocalPosition, body.LocalRotation) = (new Vector3(0, 1, -0.6f) + Vector3.Transform(new(1.3f - sin * 1.9f, cos * 1.9f, 0), _towardsEye), _towardsEye * Turn.About(Vector3.UnitZ, swing));
                break;
            case Gesture.Round:
                var around = _age / (ends - Go) * 360;
                (sin, cos) = MathF.SinCos(around * MathF.PI / 180);
                // The object lies flat and points outwards.
                body.LocalScale = new(shown);
                (body.LocalPosition, body.LocalRotation) = (new(sin * Reach, 1.4f, cos * Reach), Turn.About(Vector3.UnitY, around) * Turn.About(Vector3.UnitX, 90));
                break;
            case Gesture.Spring:
                var sunk = MathF.Max(1 - near, Math.Clamp((_age - ends + 0.16f) / 0.16f, 0, 1));
                (body.LocalPosition, body.LocalRotation, body.LocalScale) = (new(0, 1.6f - Depth * sunk, 0), Turn.About(Vector3.UnitX, Tilt / 3), new(Size));
                break;
            case Gesture.Close:
                var open = 0.7f + 2.4f * (1 - near);
                (body.LocalPosition, body.LocalRotation) = (new Vector3(0, 1.6f, -0.6f) - Vector3.Transform(new(0, open, 0), _towardsEye), _towardsEye);
                if (_other is { } other)
                    (other.LocalPosition, other.LocalRotation, other.LocalScale) =
                        (new Vector3(0, 1.6f, -0.6f) + Vector3.Transform(new(0, open, 0), _towardsEye), _towardsEye * Turn.About(Vector3.UnitZ, 180), body.LocalScale);
                break;
            case Gesture.Sink:
                (body.LocalPosition, body.LocalRotation) = (new(0, AboveHead - Sinks * near * near, -0.6f), _towardsEye);
                break;
            default:
                (body.LocalPosition, body.LocalRotation, body.LocalScale) = (new(0, 0.14f, 0), Turn.About(Vector3.UnitX, 90), new Vector3(1, 1, Flat) * (shown * SizeOfMark));
                break;
        }
    }
}
