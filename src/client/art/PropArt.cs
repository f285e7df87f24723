using Engine;
using Engine.Views;

namespace Art;

/// <summary>How a thing moves: it flies with a shot, falls on its tip, cuts across, goes around once, springs up from below, closes from both sides, sinks into somebody from above, or only lies on the ground as a mark,
/// for a moment or until somebody takes it away.</summary>
public enum Gesture { Fly, Fall, Cut, Round, Spring, Close, Sink, Lie, Stay }

/// <summary>
/// The things that abilities strike with: a hammer, a rocket, a claw, in the colour of the element. By them a player knows an ability again whose name is hidden; its content names them.
/// All stand upright, about as high as a unit, their tip up.
/// </summary>
public static partial class PropArt
{
    private static readonly (string Thing, Gesture Gesture)[] _things =
    [
        .. Deeds, .. Omens, .. Legends, .. Tokens,
        ("edict", Gesture.Lie), ("revival", Gesture.Lie), ("facade", Gesture.Lie), ("infirmary", Gesture.Lie), ("incursion", Gesture.Lie),
        ("focus", Gesture.Lie), ("drop", Gesture.Lie), ("horror", Gesture.Lie),
        ("weal", Gesture.Lie), ("warning", Gesture.Lie), ("retreat", Gesture.Lie), ("adjutant", Gesture.Lie),
        ("blaze", Gesture.Lie), ("inspiration", Gesture.Lie), ("host", Gesture.Lie), ("unleashed", Gesture.Lie),
        ("hyper", Gesture.Lie), ("burnt", Gesture.Lie), ("impossible", Gesture.Lie), ("screamer", Gesture.Lie),
        ("wrathful", Gesture.Lie), ("wail", Gesture.Lie), ("killy", Gesture.Lie), ("lens", Gesture.Lie),
        ("marshal", Gesture.Lie), ("fists", Gesture.Lie), ("malady", Gesture.Fly),
        ("trophy", Gesture.Lie), ("nipper", Gesture.Spring), ("skeleton", Gesture.Lie), ("digger", Gesture.Lie),
        ("sword", Gesture.Cut), ("hammer", Gesture.Fall),
        ("axe", Gesture.Cut), ("scythe", Gesture.Cut),
        ("claw", Gesture.Cut), ("jaw", Gesture.Close),
        ("spear", Gesture.Fly), ("spike", Gesture.Spring),
        ("rocket", Gesture.Fly), ("shell", Gesture.Fly),
        ("grenade", Gesture.Fly),
        ("dart", Gesture.Fly), ("drone", Gesture.Lie),
        ("skull", Gesture.Lie),
        ("eye", Gesture.Lie),
        ("vial", Gesture.Fly),
        ("gear", Gesture.Lie),
        ("banner", Gesture.Lie), ("horn", Gesture.Lie),
        ("chain", Gesture.Fall),
        ("fist", Gesture.Fall), ("wings", Gesture.Lie),
        ("ship", Gesture.Lie), ("tendril", Gesture.Spring),
        ("rock", Gesture.Fly), ("bolt", Gesture.Fall),
        ("lantern", Gesture.Lie), ("book", Gesture.Lie),
        ("shield", Gesture.Lie),
        ("bug", Gesture.Lie), ("flail", Gesture.Cut), ("saw", Gesture.Cut),
        ("sun", Gesture.Lie), ("crystal", Gesture.Spring), ("icicle", Gesture.Fly),
        ("flame", Gesture.Lie),
        ("mask", Gesture.Lie), ("chalice", Gesture.Lie), ("crown", Gesture.Lie),
        ("twister", Gesture.Spring), ("snow", Gesture.Fall),
        ("egg", Gesture.Fly), ("web", Gesture.Fly), ("leaf", Gesture.Fly), ("barrel", Gesture.Fly),
        ("fish", Gesture.Fly),
        ("crow", Gesture.Fly), ("moon", Gesture.Lie), ("cage", Gesture.Fall), ("spore", Gesture.Fly),
        ("star", Gesture.Fly), ("dagger", Gesture.Cut), ("hook", Gesture.Fly),
        ("dragon", Gesture.Lie), ("falcon", Gesture.Lie), ("crab", Gesture.Fly), ("snake", Gesture.Spring),
        ("tadpole", Gesture.Fly), ("frog", Gesture.Lie), ("bee", Gesture.Fly),
        ("ram", Gesture.Lie), ("hound", Gesture.Lie),
        ("ghost", Gesture.Lie), ("worm", Gesture.Spring), ("lips", Gesture.Lie), ("brain", Gesture.Lie),
        ("heart", Gesture.Lie), ("drop", Gesture.Lie),
        ("cannon", Gesture.Lie),
        ("gun", Gesture.Lie),
        ("tank", Gesture.Lie), ("net", Gesture.Lie), ("parachute", Gesture.Lie), ("mushroom", Gesture.Lie), ("tree", Gesture.Lie),
        ("bell", Gesture.Lie),
        ("cross", Gesture.Lie), ("boot", Gesture.Lie),
        ("hourglass", Gesture.Lie), ("wind", Gesture.Lie), ("coin", Gesture.Lie), ("helmet", Gesture.Lie),
        ("eclipse", Gesture.Lie),
        ("wrench", Gesture.Lie), ("crate", Gesture.Lie),
        ("target", Gesture.Lie), ("castle", Gesture.Lie),
        ("trefoil", Gesture.Lie),
        ("rifle", Gesture.Lie), ("ray", Gesture.Lie), ("horse", Gesture.Lie), ("sabre", Gesture.Cut), ("hand", Gesture.Lie),
        ("cycle", Gesture.Lie), ("devil", Gesture.Lie),
        ("chip", Gesture.Lie), ("robot", Gesture.Lie), ("armour", Gesture.Lie),
        ("rockets", Gesture.Fly),
        ("muscle", Gesture.Lie), ("hat", Gesture.Lie), ("laurel", Gesture.Lie),
        ("chess", Gesture.Lie), ("coil", Gesture.Lie), ("jester", Gesture.Lie), ("halves", Gesture.Lie),
        ("cloud", Gesture.Lie), ("anchor", Gesture.Lie), ("can", Gesture.Lie), ("incurable", Gesture.Lie),
        ("crusade", Gesture.Lie), ("halo", Gesture.Lie), ("despair", Gesture.Lie),
        ("bow", Gesture.Lie), ("blast", Gesture.Lie),
        ("shout", Gesture.Lie), ("troops", Gesture.Lie), ("turtle", Gesture.Lie),
        ("drill", Gesture.Spring), ("rage", Gesture.Lie),
        ("herald", Gesture.Lie), ("tail", Gesture.Spring), ("molten", Gesture.Lie),
        ("bandage", Gesture.Lie), ("hive", Gesture.Lie), ("breach", Gesture.Lie), ("field", Gesture.Lie), ("wreck", Gesture.Lie),
        ("banner A", Gesture.Lie), ("banner H", Gesture.Lie), ("banner M", Gesture.Lie),
        ("splinters", Gesture.Lie), ("shard", Gesture.Fly), ("blazon", Gesture.Lie), ("helix", Gesture.Lie), ("starfist", Gesture.Lie),
        ("lifeward", Gesture.Lie), ("prophet", Gesture.Lie), ("eggs", Gesture.Lie), ("lesserHorror", Gesture.Lie), ("trident", Gesture.Fly), ("stars", Gesture.Lie),
        ("gravcannon", Gesture.Lie), ("spores", Gesture.Lie), ("doombell", Gesture.Lie), ("thumb", Gesture.Lie),
        ("general", Gesture.Lie), ("mole", Gesture.Lie), ("heave", Gesture.Lie), ("mindcrown", Gesture.Lie),
        ("incinerator", Gesture.Lie), ("lion", Gesture.Lie), ("pistol", Gesture.Lie), ("serpent", Gesture.Lie),
        ("warcry", Gesture.Lie), ("apotheosis", Gesture.Lie), ("tempest", Gesture.Lie), ("assault", Gesture.Lie), ("camel", Gesture.Lie),
    ];

    /// <summary>They fall on their tip, and all else on its foot.</summary>
    private static readonly string[] _pointed =
        ["sword", "hammer", "axe", "scythe", "claw", "spear", "spike", "rocket", "rockets", "shell", "dart", "fist", "flail", "icicle", "dagger", "sabre", "hook", "drill", "chain", "trident"];

    public static IReadOnlyList<string> Names { get; } = [.. _things.Select(thing => thing.Thing).Distinct()];

    /// <summary>Its natural way. With some of them nobody can be struck.</summary>
    public static Gesture GestureOf(string thing)
    {
        if (IsBlack(ref thing)) return GestureOf(thing);
        foreach (var (name, gesture) in _things)
        {
            if (name == thing) return gesture;
        }
        return Gesture.Lie;
    }

    /// <summary>It ends by itself, except where it flies.</summary>
    public static SceneObject Get(string thing, Element element, Gesture gesture)
    {
        SceneObject root = new($"{thing} of {element}");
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
        // Built for an eye that has the depth axis towards it.
        using (solid.In(Matrix4x4.CreateScale(1, 1, -1))) Build(solid, thing, element);
        return solid.Bake(thing, ownShade: _ => 1);
    }

    private static readonly Material _material = MakeMaterial();

    private static Material MakeMaterial()
    {
        var own = EngineObject.Clone(Materials.Scenery);
        own.Set(Shader.Id("_Multiple"), 1.5f);
        return own;
    }

    private static void Build(Solid s, string thing, Element element)
    {
        var color = Palette.Of(element);
        // Most of it shines, so that it is of light and not a piece of the board; dark parts give it shape.
        // Steel would only be white.
        var shine = element == Element.Steel ? 0.4f : 1;
        if (IsBlack(ref thing))
        {
            Build(s, thing, new(Palette.Ink.Mix(color, 0.12f), 0.6f), new(color.Light(0.3f), 0.4f, 0.8f), new(Palette.Ink.Mix(color, 0.3f), 0.4f), new(Palette.Ink, 0.2f));
            return;
        }
        Paint body = new(color, 0.5f, 0.55f * shine), pale = new(color.Light(0.6f * shine), 0.4f, 0.8f * shine), dark = new(color.Dark(0.62f), 0.3f, 0.1f), ink = new(Palette.Ink.Mix(color, 0.25f), 0.2f);
        Build(s, thing, body, pale, dark, ink);
    }

    /// <summary>No element is black, but some dragons are.</summary>
    private static bool IsBlack(ref string thing)
    {
        const string word = "black ";
        if (!thing.StartsWith(word, StringComparison.Ordinal)) return false;
        thing = thing[word.Length..];
        return true;
    }

    /// <param name="pale">What is light of it.</param>
    /// <param name="ink">What gives it shape.</param>
    internal static void Build(Solid s, string thing, Paint body, Paint pale, Paint dark, Paint ink)
    {
        if (BuildDeed(s, thing) || BuildToken(s, thing, body, pale, dark) || BuildOmen(s, thing, body, pale, dark, ink) || BuildFigure(s, thing, body, pale, dark, ink) || BuildEmblem(s, thing, body, pale, dark, ink) || BuildSign(s, thing, body, pale, dark, ink)
            || BuildLegend(s, thing, body, dark, ink)) return;
        switch (thing)
        {
            case "sword":
                s.Plate(body, 0.2f, 0.35f, 0.08f, new(-0.27f, -0.7f), new(0.27f, -0.7f), new(0.31f, 1.1f), new(0, 1.8f), new(-0.31f, 1.1f));
                s.Plate(pale, 0.34f, 0.3f, 0, new(-0.07f, -0.6f), new(0.07f, -0.6f), new(0.06f, 1.1f), new(0, 1.35f), new(-0.06f, 1.1f));
                s.Block(dark, new(0, -0.9f, 0), 1.35f, 0.24f, 0.34f, 0.06f);
                s.Limb(ink, new(0, -0.9f, 0), new(0, -1.5f, 0), 0.13f, 0.12f);
                s.Ball(pale, new(0, -1.66f, 0), 0.2f, 0.2f, 0.2f);
                break;
            case "sabre":
                s.Slab(pale, body, 0.2f, 0.05f, new(-0.2f, -0.8f), new(0.25f, -0.8f), new(0.5f, 0.2f), new(0.35f, 1.1f), new(-0.55f, 2.05f), new(-0.25f, 1.1f), new(-0.12f, 0.2f));
                s.Horn(dark, 0.13f, 0.13f, new(-0.6f, -0.85f, 0), new(0.5f, -0.85f, 0), new(0.65f, -1.25f, 0), new(0.15f, -1.65f, 0));
                s.Limb(ink, new(0, -0.85f, 0), new(0, -1.65f, 0), 0.14f, 0.13f);
                break;
            case "icicle":
                foreach (var (x, tall, wide) in new[] { (0f, 3.3f, 0.42f), (-0.6f, 2.1f, 0.3f), (0.58f, 2.4f, 0.32f) }) using (s.At(new(x, -1.5f, 0))) s.Loft(x == 0
                    ? pale : body, 6, new(0, wide, wide), new(tall * 0.3f, wide * 0.75f, wide * 0.75f), new(tall, 0.02f, 0.02f));
                s.Block(dark, new(0, -1.65f, 0), 1.7f, 0.3f, 0.7f, 0.08f);
                break;
            case "hammer":
                s.Limb(ink, new(0, -1.8f, 0), new(0, 1, 0), 0.13f, 0.13f);
                s.Block(body, new(0, 0.7f, 0), 1.9f, 1, 0.95f, 0.14f);
                s.Both(_ => s.Block(dark, new(0.86f, 0.62f, 0), 0.3f, 1.16f, 1.1f, 0.08f));
                s.Block(pale, new(0, 0.94f, 0), 0.5f, 0.5f, 1.06f, 0.06f);
                break;
            case "axe":
                s.Limb(ink, new(0, -1.8f, 0), new(0, 1.5f, 0), 0.12f, 0.12f);
                s.Both(_ => s.Plate(body, 0.24f, 0.3f, 0.05f, new(0.1f, 0.5f), new(0.95f, -0.1f), new(1.2f, 0.75f), new(0.95f, 1.6f), new(0.1f, 1)));
                s.Both(_ => s.Plate(pale, 0.1f, 0.4f, 0, new(0.98f, -0.12f), new(1.28f, 0.75f), new(0.98f, 1.62f), new(1.06f, 0.75f)));
                break;
            case "scythe":
                s.Limb(ink, new(0.5f, -1.8f, 0), new(0.3f, 1.5f, 0), 0.12f, 0.11f);
                s.Slab(pale, body, 0.2f, 0.05f, new(0.42f, 1.25f), new(0.42f, 1.75f), new(-0.35f, 1.72f), new(-1.05f, 1.3f), new(-1.5f, 0.45f), new(-0.95f, 0.95f), new(-0.3f, 1.24f));
                break;
            case "claw":
                for (var i = -1; i <= 1; i++)
                    s.Horn(i == 0 ? pale : body, 0.3f, 0.03f, new(i * 0.5f, -1.25f, 0), new(i * 1.05f - 0.1f, -0.35f, -0.1f), new(i * 1.2f - 0.06f, 0.6f, 0), new(i * 0.95f + 0.25f, 1.75f - MathF.Abs(i) * 0.3f, 0.25f));
                s.Ball(dark, new(0, -1.35f, 0), 0.75f, 0.36f, 0.45f);
                break;
            case "jaw":
                // One half: the other one comes from the opposite side.
                s.Horn(dark, 0.36f, 0.36f, new(-1.3f, 0, 0), new(-1.05f, -0.75f, 0), new(0, -1.1f, 0), new(1.05f, -0.75f, 0), new(1.3f, 0, 0));
                for (var i = -3; i <= 3; i++) s.Horn(pale, 0.24f, 0.02f, new(i * 0.38f, -1 + i * i * 0.06f, 0), new(i * 0.37f, -0.45f + i * i * 0.06f, 0), new(i * 0.34f, 0.1f + (i % 2 == 0 ? 0.25f : 0), 0));
                break;
            case "spear":
                s.Limb(ink, new(0, -2.2f, 0), new(0, 0.9f, 0), 0.1f, 0.1f);
                s.Plate(body, 0.26f, 0.3f, 0.08f, new(-0.16f, 0.7f), new(0, 0.5f), new(0.16f, 0.7f), new(0.42f, 1.05f), new(0, 2.2f), new(-0.42f, 1.05f));
                s.Both(_ => s.Horn(pale, 0.1f, 0.02f, new(0.08f, 0.62f, 0), new(0.42f, 0.55f, 0), new(0.5f, 0.9f, 0)));
                break;
            case "spike":
                foreach (var (x, z, tall, lean, wide) in new[] { (0f, 0f, 3.1f, 0, 0.42f), (-0.75f, 0.2f, 2.1f, 16, 0.32f), (0.75f, 0.15f, 2.3f, -15, 0.34f), (-0.25f, 0.7f, 1.5f, 5, 0.26f),
                    (0.35f, -0.6f, 1.9f, -6, 0.3f) })
                    using (s.At(new(x, -1.4f, z), roll: lean)) s.Loft(x == 0 ? pale : body, 6, new(0, wide, wide), new(tall * 0.45f, wide * 0.7f, wide * 0.7f), new(tall, 0.02f, 0.02f));
                break;
            case "rocket":
                s.Loft(body, 10, new(-1.1f, 0.26f, 0.26f), new(-0.95f, 0.38f, 0.38f), new(0.6f, 0.38f, 0.38f), new(1.1f, 0.24f, 0.24f), new(1.5f, 0.03f, 0.03f));
                s.Loft(dark, 10, new(0.42f, 0.4f, 0.4f), new(0.62f, 0.4f, 0.4f));
                s.Loft(pale, 8, new(-1.9f, 0.02f, 0.02f), new(-1.45f, 0.22f, 0.22f), new(-1.1f, 0.24f, 0.24f));
                for (var i = 0; i < 4; i++) using (s.At(default, yaw: i * 90 + 45)) s.Plate(dark, 0.1f, 0.2f, 0, new(0.3f, -1.15f), new(0.85f, -1.3f), new(0.85f, -0.85f), new(0.3f, -0.2f));
                break;
            case "shell":
                s.Loft(dark, 10, new(-1.1f, 0.5f, 0.5f), new(-0.6f, 0.52f, 0.52f));
                s.Loft(body, 10, new(-0.6f, 0.48f, 0.48f), new(0.35f, 0.48f, 0.48f), new(0.95f, 0.3f, 0.3f), new(1.3f, 0.05f, 0.05f));
                s.Loft(pale, 10, new(0.28f, 0.5f, 0.5f), new(0.42f, 0.49f, 0.49f));
                break;
            case "grenade":
                s.Ball(body, new(0, -0.1f, 0), 0.66f, 0.72f, 0.66f);
                s.Loft(dark, 10, new(-0.2f, 0.7f, 0.7f), new(0.02f, 0.7f, 0.7f));
                s.Block(ink, new(0, 0.55f, 0), 0.4f, 0.3f, 0.4f, 0.05f);
                s.Horn(pale, 0.09f, 0.07f, new(0.1f, 0.8f, 0), new(0.42f, 0.85f, 0), new(0.66f, 0.5f, 0), new(0.74f, 0.05f, 0));
                break;
            case "dart":
                s.Limb(ink, new(0, -1.4f, 0), new(0, 0.8f, 0), 0.09f, 0.09f, 6);
                s.Loft(pale, 6, new(0.6f, 0.24f, 0.24f), new(1.6f, 0.01f, 0.01f));
                for (var i = 0; i < 3; i++) using (s.At(default, yaw: i * 120 + 30)) s.Plate(body, 0.08f, 0.2f, 0, new(0.05f, -1.4f), new(0.5f, -1.65f), new(0.5f, -1), new(0.05f, -0.6f));
                break;
            case "drone":
                s.Ball(body, default, 0.75f, 0.42f, 0.6f);
                s.Ball(pale, new(0, -0.05f, 0.5f), 0.26f, 0.26f, 0.22f);
                s.Both(_ => { s.Limb(ink, new(0.5f, 0.1f, 0), new(1.35f, 0.35f, 0), 0.09f, 0.08f, 6); s.Loft(dark, 10, new(0.4f, 0.55f, 0.55f, Dx: 1.4f), new(0.5f, 0.55f, 0.55f, Dx: 1.4f)); s.Limb(ink,
                    new(0.3f, -0.3f, 0.2f), new(0.3f, -0.4f, 0.95f), 0.09f, 0.08f, 6); });
                break;
            case "skull":
                s.Ball(pale, new(0, 0.3f, 0), 0.95f, 0.95f, 0.85f, 12);
                s.Block(body, new(0, -1.05f, 0.12f), 1, 0.75f, 0.8f, 0.14f, 1.2f);
                s.Both(_ => s.Ball(ink, new(0.38f, 0.12f, 0.68f), 0.3f, 0.32f, 0.25f, 8));
                using (s.At(new(0, -0.3f, 0.82f))) s.Plate(ink, 0.16f, 0.1f, 0, new(-0.13f, -0.12f), new(0.13f, -0.12f), new(0, 0.18f));
                for (var i = -1; i <= 1; i++) s.Block(ink, new(i * 0.24f, -1, 0.52f), 0.08f, 0.42f, 0.1f, 0.02f);
                break;
            case "eye":
                using (s.At(default)) s.Plate(ink, 0.3f, 0.1f, 0, new(-1.6f, 0), new(-0.75f, -0.7f), new(0, -0.9f), new(0.75f, -0.7f), new(1.6f, 0), new(0.75f, 0.7f), new(0, 0.9f), new(-0.75f, 0.7f));
                s.Ball(body, new(0, 0, 0.1f), 0.68f, 0.68f, 0.4f, 12);
                s.Ball(ink, new(0, 0, 0.42f), 0.2f, 0.46f, 0.2f, 8);
                s.Ball(pale, new(0.24f, 0.28f, 0.48f), 0.12f, 0.12f, 0.08f, 6);
                break;
            case "vial":
                s.Loft(body, 12, new(-1.2f, 0.3f, 0.3f), new(-1.05f, 0.72f, 0.72f), new(-0.4f, 0.78f, 0.78f), new(0.2f, 0.3f, 0.3f), new(0.75f, 0.26f, 0.26f));
                s.Loft(pale, 12, new(0.7f, 0.36f, 0.36f), new(0.86f, 0.36f, 0.36f));
                s.Loft(ink, 8, new(0.8f, 0.22f, 0.22f), new(1.2f, 0.26f, 0.26f));
                s.Ball(pale, new(-0.25f, -0.5f, 0.66f), 0.16f, 0.24f, 0.14f, 6);
                break;
            case "gear":
                s.Plate(body, 0.5f, 0.12f, 0, [.. Enumerable.Range(0, 32).Select(i => Around(i / 32f, i % 4 < 2 ? 1.35f : 1))]);
                using (s.At(new(0, 0, 0.2f))) s.Plate(ink, 0.3f, 0.1f, 0, [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, 0.52f))]);
                using (s.At(new(0, 0, 0.34f))) s.Plate(pale, 0.2f, 0.2f, 0.04f, [.. Enumerable.Range(0, 6).Select(i => Around(i / 6f, 0.28f))]);
                break;
            case "banner":
                s.Limb(ink, new(-0.8f, -1.9f, 0), new(-0.8f, 1.7f, 0), 0.1f, 0.09f);
                s.Ball(pale, new(-0.8f, 1.85f, 0), 0.2f, 0.24f, 0.2f, 8);
                s.Sheet(body, body, 6, 4, 0.1f, (u, v) => new(-0.74f + u * 1.9f, 1.5f - v * (1.5f - 0.35f * MathF.Abs(u - 1)), 0.22f * MathF.Sin(u * 6)));
                using (s.At(new(0.05f, 0.8f, 0.26f))) s.Plate(pale, 0.12f, 0.3f, 0.03f, Star(0.42f));
                break;
            case "horn":
                s.Horn(body, 0.7f, 0.1f, new(1.2f, 0.9f, 0.1f), new(0.75f, 0.2f, 0), new(0, -0.3f, 0), new(-0.8f, -0.3f, 0), new(-1.35f, 0.25f, 0));
                s.Ball(ink, new(1.24f, 0.95f, 0.1f), 0.5f, 0.3f, 0.5f, 8);
                s.Ball(pale, new(0.3f, -0.16f, 0), 0.5f, 0.46f, 0.5f, 8);
                break;
            case "chain":
                for (var i = 0; i < 4; i++)
                    using (s.At(new(0, i * 0.95f - 1.45f, 0), yaw: i % 2 * 70)) s.Horn(i % 2 == 0
                        ? body : pale, 0.17f, 0.17f, [.. Enumerable.Range(0, 13).Select(k => new Vector3(Around(k / 12f, 1) * new Vector2(0.42f, 0.66f), 0))]);
                break;
            case "fist":
                // The arm is thinner than the hand, and dark lines part the fingers, or it would be a bottle.
                s.Loft(dark, 8, new(-2.5f, 0.62f, 0.56f, 4), new(-1.1f, 0.46f, 0.42f, 4));
                s.Loft(pale, 8, new(-1.2f, 0.62f, 0.56f, 4), new(-0.92f, 0.62f, 0.56f, 4));
                s.Block(ink, new(0, -0.9f, 0), 1.75f, 1.75f, 0.95f, 0.2f);
                for (var i = 0; i < 4; i++) s.Block(body, new(i * 0.5f - 0.75f, -0.2f, 0.2f), 0.42f, 1.25f - MathF.Abs(i - 1.5f) * 0.12f, 1.05f, 0.14f);
                s.Limb(body, new(-1.05f, -0.75f, 0.5f), new(0.35f, -0.4f, 0.85f), 0.3f, 0.27f);
                break;
            case "armour":
                // A breastplate with its shoulders.
                s.Slab(body, dark, 0.5f, 0.12f, new(-0.95f, -1.5f), new(0, -1.85f), new(0.95f, -1.5f), new(1.15f, -0.2f), new(0.95f, 0.45f), new(1.1f, 1.35f), new(0.5f, 1.55f), new(0, 1), new(-0.5f, 1.55f),
                    new(-1.1f, 1.35f), new(-0.95f, 0.45f), new(-1.15f, -0.2f));
                s.Both(_ =>
                {
                    s.Ball(dark, new(1.35f, 1.05f, 0), 0.62f, 0.5f, 0.5f);
                    s.Limb(ink, new(0.05f, -0.75f, 0.34f), new(0.8f, -0.55f, 0.3f), 0.07f, 0.05f, 6);
                });
                s.Limb(pale, new(0, -1.7f, 0.34f), new(0, 0.95f, 0.34f), 0.11f, 0.11f, 6);
                break;
            case "chip":
                for (var i = -1; i <= 1; i++)
                {
                    s.Block(pale, new(i * 0.62f, -1.7f, 0), 0.24f, 3.4f, 0.14f, 0.03f);
                    s.Block(pale, new(0, i * 0.62f - 0.12f, 0), 3.4f, 0.24f, 0.14f, 0.03f);
                }
                s.Block(ink, new(0, -1.15f, 0.08f), 2.3f, 2.3f, 0.4f, 0.08f);
                s.Block(body, new(0, -0.6f, 0.28f), 1.2f, 1.2f, 0.4f, 0.06f);
                s.Both(_ => s.Limb(body, new(0.85f, -0.9f, 0.3f), new(0.85f, 0.9f, 0.3f), 0.07f, 0.07f, 6));
                break;
            case "robot":
                s.Both(_ =>
                {
                    s.Block(dark, new(0.5f, -1.95f, 0), 0.6f, 1.1f, 0.7f, 0.08f);
                    s.Block(pale, new(1.25f, -0.1f, 0), 0.7f, 0.75f, 0.8f, 0.12f);
                    s.Limb(ink, new(1.3f, 0, 0.1f), new(1.4f, -1.15f, 0.3f), 0.24f, 0.2f);
                });
                s.Block(body, new(0, -0.95f, 0), 1.8f, 1.55f, 1, 0.16f);
                s.Block(dark, new(0, -0.5f, 0.5f), 0.9f, 0.55f, 0.16f, 0.05f);
                s.Block(pale, new(0, 0.65f, 0.05f), 1, 0.8f, 0.8f, 0.12f);
                s.Block(ink, new(0, 0.92f, 0.42f), 0.76f, 0.24f, 0.2f, 0.04f);
                s.Limb(ink, new(0.3f, 1.4f, 0), new(0.42f, 2, 0), 0.07f, 0.07f, 6);
                break;
            case "chess":
                s.Loft(dark, 12, new(-1.8f, 1.05f, 1.05f), new(-1.45f, 1, 1), new(-1.25f, 0.7f, 0.7f));
                s.Loft(body, 12, new(-1.25f, 0.72f, 0.72f), new(0.1f, 0.34f, 0.34f), new(0.3f, 0.32f, 0.32f));
                s.Loft(pale, 12, new(0.25f, 0.66f, 0.66f), new(0.45f, 0.66f, 0.66f));
                s.Ball(body, new(0, 1.05f, 0), 0.68f, 0.7f, 0.68f, 12);
                break;
            case "coil":
                s.Horn(body, 0.17f, 0.17f, [.. Enumerable.Range(0, 41).Select(i => i / 40f).Select(t => new Vector3(MathF.Cos(t * 4 * MathF.Tau) * 0.95f, t * 2.6f - 1.3f, MathF.Sin(t * 4 * MathF.Tau) * 0.5f))]);
                foreach (var y in new[] { -1.7f, 1.35f }) s.Block(dark, new(0, y, 0), 2.3f, 0.32f, 1, 0.08f);
                break;
            case "jester":
                // His cap, with a bell on each of its horns.
                foreach (var (side, paint) in new[] { (-1f, body), (1f, pale) })
                {
                    s.Horn(paint, 0.55f, 0.12f, new(side * 0.35f, -0.7f, 0), new(side * 0.75f, 0.45f, 0), new(side * 1.3f, 0.85f, 0), new(side * 1.75f, 0.2f, 0));
                    s.Ball(dark, new(side * 1.78f, -0.1f, 0), 0.28f, 0.28f, 0.28f, 8);
                }
                s.Horn(dark, 0.5f, 0.12f, new(0, -0.6f, 0.1f), new(0, 0.75f, 0.1f), new(0.1f, 1.5f, 0.1f));
                s.Ball(pale, new(0.12f, 1.75f, 0.1f), 0.28f, 0.28f, 0.28f, 8);
                s.Block(ink, new(0, -1.25f, 0), 1.7f, 0.42f, 0.95f, 0.1f);
                break;
            case "halves":
                s.Both(side =>
                {
                    s.Plate(side > 0 ? body : pale, 0.4f, 0.3f, 0.06f, new(0.35f, -1.4f), new(1.15f, -1.1f), new(1.65f, -0.1f), new(1.35f, 0.95f), new(0.55f, 1.45f), new(0.8f, 0.75f), new(0.3f, 0.2f), new(0.75f, -0.5f));
                });
                break;
            case "cloud":
                foreach (var (x, y, r) in new[] { (-1.15f, -0.25f, 0.7f), (1.15f, -0.2f, 0.72f), (-0.5f, 0.4f, 0.85f), (0.55f, 0.5f, 0.8f), (0f, -0.35f, 0.9f) }) s.Ball(x == 0
                    ? pale : body, new(x, y, x == 0 ? 0.25f : 0), r, r * 0.85f, 0.55f, 10);
                foreach (var x in new[] { -0.95f, 0f, 0.95f }) s.Ball(dark, new(x, -1.45f, 0), 0.2f, 0.32f, 0.2f, 8);
                break;
            case "anchor":
                s.Limb(body, new(0, -1.5f, 0), new(0, 1.1f, 0), 0.2f, 0.18f);
                s.Horn(body, 0.16f, 0.16f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.38f), 0) + new Vector3(0, 1.5f, 0))]);
                s.Limb(dark, new(-0.85f, 0.7f, 0), new(0.85f, 0.7f, 0), 0.16f, 0.16f);
                s.Both(_ =>
                {
                    s.Horn(body, 0.26f, 0.2f, new(0, -1.55f, 0), new(0.8f, -1.35f, 0), new(1.35f, -0.6f, 0));
                    s.Plate(pale, 0.3f, 0.2f, 0.04f, new(0.85f, -0.6f), new(1.75f, -0.75f), new(1.5f, 0.25f));
                });
                break;
            case "can":
                // Its lid stands open.
                s.Loft(body, 14, new(-1.6f, 0.95f, 0.85f), new(0.5f, 0.95f, 0.85f));
                foreach (var y in new[] { -1.62f, 0.42f }) s.Loft(dark, 14, new(y, 1.03f, 0.92f), new(y + 0.2f, 1.03f, 0.92f));
                s.Loft(pale, 14, new(-1, 0.98f, 0.88f), new(-0.2f, 0.98f, 0.88f));
                using (s.At(new(0.35f, 1.35f, -0.3f), roll: -18)) s.Plate(pale, 0.14f, 0.3f, 0.03f, [.. Enumerable.Range(0, 14).Select(i => Around(i / 14f, i % 2 == 0 ? 0.98f : 0.82f))]);
                break;
            case "incurable":
                Build(s, "cross", body, pale, dark, ink);
                using (s.At(new(0, 0, 0.45f))) s.Limb(ink, new(-1.6f, -1.6f, 0), new(1.6f, 1.6f, 0), 0.2f, 0.2f);
                break;
            case "crusade":
                // A sword for a staff.
                using (s.At(new(-0.75f, 0.1f, 0), scale: 1.15f)) Build(s, "sword", pale, pale, dark, ink);
                s.Slab(body, dark, 0.14f, 0.04f, new(-0.5f, -0.35f), new(1.9f, -0.1f), new(1.45f, 0.5f), new(1.9f, 1.15f), new(-0.5f, 1.25f));
                using (s.At(new(0.45f, 0.45f, 0.16f))) { s.Block(pale, new(0, -0.55f, 0), 0.2f, 1.1f, 0.1f, 0.02f); s.Block(pale, new(0, 0, 0), 0.8f, 0.2f, 0.1f, 0.02f); }
                break;
            case "halo":
                s.Horn(pale, 0.16f, 0.16f, [.. Enumerable.Range(0, 17).Select(i => Around(i / 16f, 0.85f)).Select(at => new Vector3(at.X, 1.7f + at.Y * 0.35f, 0))]);
                using (s.At(new(0, -0.35f, 0))) Build(s, "wings", body, pale, dark, ink);
                break;
            case "despair":
                // A mask that weeps.
                s.Plate(body, 0.4f, 0.25f, 0.08f, new(0, -1.75f), new(0.8f, -1.3f), new(1.15f, -0.2f), new(1.1f, 1.1f), new(0.5f, 1.6f), new(-0.5f, 1.6f), new(-1.1f, 1.1f), new(-1.15f, -0.2f), new(-0.8f, -1.3f));
                using (s.At(new(0, 0, 0.28f)))
                {
                    s.Both(_ =>
                    {
                        s.Plate(ink, 0.14f, 0.1f, 0, new(0.2f, 0.55f), new(0.85f, 0.1f), new(0.9f, 0.35f), new(0.35f, 0.95f));
                        s.Ball(pale, new(0.6f, -0.4f, 0.04f), 0.15f, 0.3f, 0.1f, 8);
                    });
                    s.Plate(ink, 0.14f, 0.1f, 0, new(-0.55f, -1.15f), new(0, -0.7f), new(0.55f, -1.15f), new(0, -0.45f));
                }
                break;
            case "bow":
                s.Horn(body, 0.16f, 0.1f, new(0.6f, 1.9f, 0), new(0.05f, 1.55f, 0), new(-0.65f, 0.75f, 0), new(-0.8f, 0, 0), new(-0.65f, -0.75f, 0), new(0.05f, -1.55f, 0), new(0.6f, -1.9f, 0));
                s.Limb(pale, new(0.55f, 1.85f, 0), new(1.2f, 0, 0), 0.05f, 0.05f, 6);
                s.Limb(pale, new(0.55f, -1.85f, 0), new(1.2f, 0, 0), 0.05f, 0.05f, 6);
                s.Limb(ink, new(1.35f, 0, 0), new(-1.5f, 0, 0), 0.09f, 0.09f, 6);
                s.Plate(pale, 0.18f, 0.2f, 0, new(-2.1f, 0), new(-1.4f, 0.36f), new(-1.4f, -0.36f));
                break;
            case "blast":
                // The cloud that stands where something has blown up.
                s.Loft(dark, 12, new(-1.8f, 1.25f, 0.8f), new(-1.4f, 0.75f, 0.55f), new(-0.5f, 0.42f, 0.38f), new(0.6f, 0.6f, 0.5f));
                foreach (var (x, y, r) in new[] { (-1f, 0.75f, 0.68f), (1f, 0.75f, 0.68f), (-0.5f, 1.3f, 0.72f), (0.5f, 1.3f, 0.72f), (0f, 0.8f, 0.8f) }) s.Ball(x == 0
                    ? pale : body, new(x, y, x == 0 ? 0.35f : 0), r, r * 0.9f, 0.6f, 10);
                foreach (var (x, r) in new[] { (-1f, 0.42f), (1f, 0.42f), (0f, 0.5f) }) s.Ball(body, new(x, -1.6f, 0.2f), r, r * 0.8f, 0.4f, 8);
                break;
            case "shout":
                s.Slab(pale, body, 0.24f, 0.06f, new(-0.75f, -1.1f), new(-1, -1.85f), new(-0.1f, -1.1f), new(1, -1.1f), new(1.6f, -0.55f), new(1.6f, 0.95f), new(1, 1.5f), new(-1, 1.5f), new(-1.6f, 0.95f),
                    new(-1.6f, -0.55f), new(-1.1f, -1.1f));
                using (s.At(new(0, 0, 0.24f)))
                {
                    s.Plate(ink, 0.16f, 0.1f, 0, new(-0.13f, -0.15f), new(0.13f, -0.15f), new(0.27f, 1.15f), new(-0.27f, 1.15f));
                    s.Ball(ink, new(0, -0.55f, 0), 0.22f, 0.22f, 0.14f, 8);
                }
                break;
            case "troops":
                foreach (var (x, y, z) in new[] { (-1.1f, 0.25f, -0.25f), (1.1f, 0.25f, -0.25f), (0f, -0.15f, 0.25f) })
                    using (s.At(new(x, y, z)))
                    {
                        s.Plate(x == 0 ? body : dark, 0.36f, 0.3f, 0.1f, new(-0.85f, -1.6f), new(0.85f, -1.6f), new(0.75f, -0.4f), new(0.35f, -0.05f), new(-0.35f, -0.05f), new(-0.75f, -0.4f));
                        s.Ball(x == 0 ? pale : body, new(0, 0.5f, 0), 0.46f, 0.5f, 0.4f, 10);
                    }
                break;
            case "turtle":
                s.Both(_ => { s.Ball(pale, new(1.05f, 0.85f, 0), 0.42f, 0.34f, 0.25f); s.Ball(pale, new(1, -0.95f, 0), 0.38f, 0.32f, 0.25f); });
                s.Ball(pale, new(0, 1.6f, 0), 0.42f, 0.46f, 0.35f);
                s.Both(_ => s.Ball(ink, new(0.2f, 1.75f, 0.26f), 0.09f, 0.1f, 0.08f, 6));
                s.Ball(dark, default, 1.35f, 1.45f, 0.5f, 12);
                foreach (var (x, y) in new[] { (0f, 0f), (0f, 0.88f), (0f, -0.88f), (0.74f, 0.44f), (-0.74f, 0.44f), (0.74f, -0.44f), (-0.74f, -0.44f) })
                    using (s.At(new(x, y, x == 0 && y == 0 ? 0.42f : 0.3f))) s.Plate(body, 0.18f, 0.2f, 0.04f, [.. Enumerable.Range(0, 6).Select(i => Around(i / 6f, 0.4f))]);
                break;
            case "rockets":
                foreach (var x in new[] { -0.72f, 0.72f }) using (s.At(new(x, 0, 0), scale: 0.86f)) Build(s, "rocket", body, pale, dark, ink);
                break;
            case "wings":
                s.Both(_ =>
                {
                    s.Slab(body, dark, 0.2f, 0.05f, new(0.12f, -0.35f), new(0.5f, -1.35f), new(0.8f, -0.85f), new(1.15f, -1.15f), new(1.3f, -0.5f), new(1.7f, -0.6f), new(1.72f, 0.1f), new(2.1f, 0.25f), new(1.95f, 1),
                        new(1.3f, 1.5f), new(0.65f, 1.2f), new(0.2f, 0.5f));
                    foreach (var (x, y) in new[] { (0.55f, -0.95f), (1.12f, -0.75f), (1.6f, -0.2f), (1.9f, 0.45f) }) s.Limb(pale, new(1.2f, 1.1f, 0.2f), new(x, y, 0.2f), 0.17f, 0.1f, 6);
                });
                break;
            case "ship":
                s.Loft(body, 8, new(-1.5f, 0.3f, 0.25f, 3), new(-0.6f, 0.46f, 0.36f, 3), new(0.7f, 0.4f, 0.3f, 3), new(1.9f, 0.04f, 0.04f));
                s.Both(_ => { s.Plate(dark, 0.18f, 0.2f, 0.02f, new(0.25f, -0.9f), new(1.9f, -1.5f), new(1.75f, -0.8f), new(0.3f, 0.7f)); s.Loft(pale, 8, new(-1.9f, 0.05f, 0.05f, Dx: 0.7f),
                    new(-1.3f, 0.2f, 0.2f, Dx: 0.7f), new(-0.7f, 0.2f, 0.2f, Dx: 0.7f)); });
                s.Ball(ink, new(0, 0.6f, 0.24f), 0.2f, 0.45f, 0.2f, 8);
                break;
            case "tendril":
                for (var i = 0; i < 5; i++)
                    using (s.At(default, yaw: i * 72)) s.Horn(i % 2 == 0
                        ? body : dark, 0.32f, 0.03f, new(0.25f, -1.5f, 0), new(0.95f, -0.6f, 0), new(0.9f, 0.4f, 0.2f), new(0.45f, 1.1f, 0.1f), new(0.75f, 1.75f - i % 2 * 0.4f, -0.1f));
                break;
            case "rock":
                s.Loft(dark, 6, new(-1, 0.5f, 0.45f, Dx: 0.1f), new(-0.45f, 1, 0.9f), new(0.3f, 0.95f, 1, Dx: -0.08f), new(0.85f, 0.5f, 0.55f, Dx: 0.12f));
                s.Loft(body, 6, new(0.45f, 0.9f, 0.92f, Dx: -0.05f), new(0.95f, 0.42f, 0.45f, Dx: 0.1f));
                s.Ball(pale, new(-0.4f, -0.2f, 0.8f), 0.3f, 0.22f, 0.2f, 6);
                break;
            case "bolt":
                s.Slab(pale, body, 0.3f, 0.08f, new(-0.15f, -1.9f), new(0.85f, 0.15f), new(0.2f, 0.15f), new(0.75f, 1.8f), new(-0.4f, 1.8f), new(-0.85f, -0.3f), new(-0.15f, -0.3f));
                break;
            case "lantern":
                s.Loft(dark, 8, new(-1.1f, 0.62f, 0.62f), new(-0.85f, 0.66f, 0.66f));
                s.Ball(pale, new(0, -0.15f, 0), 0.42f, 0.62f, 0.42f);
                for (var i = 0; i < 4; i++) using (s.At(default, yaw: i * 90 + 45)) s.Limb(ink, new(0.6f, -0.9f, 0), new(0.52f, 0.6f, 0), 0.07f, 0.07f, 6);
                s.Loft(body, 8, new(0.55f, 0.72f, 0.72f), new(1.05f, 0.14f, 0.14f));
                s.Horn(ink, 0.07f, 0.07f, [.. Enumerable.Range(0, 9).Select(k => new Vector3(Around(k / 8f, 0.3f), 0) + new Vector3(0, 1.3f, 0))]);
                break;
            case "book":
                s.Both(_ =>
                {
                    using (s.At(new(0.08f, 0, 0), yaw: -18)) { s.Block(dark, new(0.75f, -1, -0.12f), 1.6f, 2, 0.12f, 0.04f); s.Block(pale, new(0.72f, -0.9f, 0.05f), 1.4f, 1.8f, 0.2f, 0.04f); }
                });
                using (s.At(new(0.75f, 0.05f, 0.5f))) s.Plate(body, 0.1f, 0.3f, 0.02f, Star(0.42f));
                break;
            case "shield":
                s.Plate(dark, 0.3f, 0.1f, 0, new(0, -1.6f), new(1, -0.5f), new(1.1f, 1), new(0, 1.4f), new(-1.1f, 1), new(-1, -0.5f));
                using (s.At(new(0, 0, 0.12f))) s.Plate(body, 0.24f, 0.1f, 0.1f, new(0, -1.3f), new(0.78f, -0.4f), new(0.86f, 0.82f), new(0, 1.14f), new(-0.86f, 0.82f), new(-0.78f, -0.4f));
                using (s.At(new(0, 0.1f, 0.34f))) s.Plate(pale, 0.14f, 0.3f, 0.03f, Star(0.44f));
                break;
            case "bug":
                s.Ball(body, new(0, -0.35f, 0), 0.7f, 0.95f, 0.55f);
                s.Ball(dark, new(0, 0.75f, 0), 0.42f, 0.4f, 0.38f);
                s.Both(_ =>
                {
                    for (var i = 0; i < 3; i++) s.Horn(ink, 0.11f, 0.03f, new(0.5f, 0.3f - i * 0.5f, 0), new(1.15f, 0.6f - i * 0.5f, 0.2f), new(1.5f, -0.05f - i * 0.55f, 0));
                    s.Horn(pale, 0.13f, 0.02f, new(0.2f, 1, 0.1f), new(0.5f, 1.4f, 0.1f), new(0.15f, 1.65f, 0.1f));
                });
                break;
            case "flail":
                s.Ball(body, new(0, 1.1f, 0), 0.62f, 0.62f, 0.62f);
                for (var i = 0; i < 6; i++) using (s.At(new(0, 1.1f, 0), roll: i * 60)) s.Loft(pale, 6, new(0.5f, 0.2f, 0.2f), new(1.05f, 0.02f, 0.02f));
                for (var i = 0; i < 3; i++) s.Ball(dark, new(0, 0.35f - i * 0.32f, 0), 0.15f, 0.2f, 0.15f, 6);
                s.Limb(ink, new(0, -0.7f, 0), new(0, -1.9f, 0), 0.14f, 0.13f);
                break;
            case "saw":
                s.Plate(body, 0.2f, 0.15f, 0, [.. Enumerable.Range(0, 24).Select(i => Around((i + (i % 2 == 0 ? 0.7f : 0)) / 24f, i % 2 == 0 ? 1.55f : 1.1f))]);
                using (s.At(new(0, 0, 0.08f))) s.Plate(dark, 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, 0.6f))]);
                using (s.At(new(0, 0, 0.16f))) s.Plate(pale, 0.2f, 0.2f, 0, [.. Enumerable.Range(0, 8).Select(i => Around(i / 8f, 0.25f))]);
                break;
            case "sun":
                s.Plate(body, 0.24f, 0.2f, 0.05f, [.. Enumerable.Range(0, 24).Select(i => Around(i / 24f, i % 2 == 1 ? 0.85f : i % 4 == 0 ? 1.8f : 1.3f))]);
                s.Ball(pale, new(0, 0, 0.1f), 0.62f, 0.62f, 0.4f, 12);
                break;
            case "crystal":
                foreach (var (x, tall, lean, wide) in new[] { (0f, 3.2f, 0, 0.5f), (-0.6f, 2.1f, 20, 0.36f), (0.62f, 2.3f, -18, 0.38f) })
                    using (s.At(new(x, -1.4f, 0), roll: lean)) s.Loft(x == 0 ? pale : body, 6, new(0, wide * 0.6f, wide * 0.6f), new(tall * 0.6f, wide, wide), new(tall, 0.02f, 0.02f));
                break;
            case "mask":
                s.Plate(body, 0.4f, 0.25f, 0.08f, new(0, -1.7f), new(0.75f, -0.9f), new(1.1f, 0.5f), new(0.85f, 1.5f), new(0, 1.1f), new(-0.85f, 1.5f), new(-1.1f, 0.5f), new(-0.75f, -0.9f));
                s.Both(_ => { using (s.At(new(0, 0, 0.28f))) s.Plate(ink, 0.14f, 0.1f, 0, new(0.16f, 0.1f), new(0.5f, -0.02f), new(0.85f, 0.55f), new(0.4f, 0.4f)); });
                using (s.At(new(0, 0, 0.28f))) { s.Plate(ink, 0.14f, 0.1f, 0, new(-0.5f, -0.55f), new(0, -0.95f), new(0.5f, -0.55f), new(0, -0.7f)); s.Plate(pale, 0.16f, 0.3f, 0.02f, new(0, 0.5f), new(0.2f, 0.75f),
                    new(0, 1), new(-0.2f, 0.75f)); }
                break;
            case "chalice":
                s.Loft(body, 12, new(-1.7f, 0.75f, 0.75f), new(-1.5f, 0.7f, 0.7f), new(-1.3f, 0.2f, 0.2f), new(-0.5f, 0.17f, 0.17f), new(-0.2f, 0.55f, 0.55f), new(0.4f, 0.95f, 0.95f), new(1.2f, 1, 1));
                s.Ball(dark, new(0, -0.9f, 0), 0.32f, 0.24f, 0.32f, 8);
                s.Ball(pale, new(0, 1.2f, 0), 0.86f, 0.26f, 0.86f);
                break;
            case "crown":
                s.Slab(body, dark, 0.3f, 0.08f, new(-1.1f, -1), new(1.1f, -1), new(1.5f, 0.95f), new(0.65f, 0), new(0, 1.4f), new(-0.65f, 0), new(-1.5f, 0.95f));
                s.Block(dark, new(0, -1.1f, 0.1f), 2.3f, 0.36f, 0.6f, 0.06f);
                foreach (var (x, y) in new[] { (0f, 1.5f), (-1.52f, 1.05f), (1.52f, 1.05f), (0f, -0.3f) }) s.Ball(pale, new(x, y, y < 0 ? 0.3f : 0), 0.22f, 0.22f, 0.22f, 8);
                break;
            case "twister":
                // From above its wide top is what is seen, and somebody stands within.
                foreach (var (paint, from) in new[] { (body, 0f), (pale, 0.33f), (dark, 0.66f) })
                    s.Horn(paint, 0.06f, 0.17f,
                        [.. Enumerable.Range(0, 40).Select(i => i / 39f)
                            .Select(t => new Vector3(MathF.Cos((t * 2.5f + from) * MathF.Tau) * (0.12f + 0.95f * t * t), 3.3f * t - 1.7f, MathF.Sin((t * 2.5f + from) * MathF.Tau) * (0.12f + 0.95f * t * t)))]);
                break;
            case "snow":
                for (var i = 0; i < 6; i++)
                    using (s.At(default, roll: i * 60))
                    {
                        s.Limb(pale, default, new(0, 1.7f, 0), 0.17f, 0.12f, 6);
                        s.Both(_ => s.Limb(body, new(0, 0.85f, 0), new(0.48f, 1.35f, 0), 0.13f, 0.1f, 6));
                    }
                s.Ball(body, default, 0.36f, 0.36f, 0.3f, 8);
                break;
            case "egg":
                s.Loft(body, 12, new(-1.3f, 0.3f, 0.3f), new(-1.1f, 0.65f, 0.65f), new(-0.4f, 0.95f, 0.95f), new(0.4f, 0.8f, 0.8f), new(1.05f, 0.45f, 0.45f), new(1.35f, 0.12f, 0.12f));
                foreach (var (x, y, z, r) in new[] { (-0.4f, -0.5f, 0.72f, 0.24f), (0.42f, 0, 0.7f, 0.2f), (-0.15f, 0.6f, 0.6f, 0.17f), (0.2f, -0.9f, 0.66f, 0.15f) }) s.Ball(pale, new(x, y, z), r, r, 0.16f, 8);
                break;
            case "web":
                for (var i = 0; i < 4; i++) using (s.At(default, roll: i * 45)) s.Limb(body, new(0, -1.75f, 0), new(0, 1.75f, 0), 0.08f, 0.08f, 6);
                foreach (var radius in new[] { 0.55f, 1.05f, 1.55f }) s.Horn(pale, 0.09f, 0.09f, [.. Enumerable.Range(0, 17).Select(i => new Vector3(Around(i / 16f, i % 2 == 0 ? radius : radius * 0.82f), 0))]);
                break;
            case "laurel":
                s.Both(_ =>
                {
                    for (var i = 0; i < 14; i++)
                    {
                        var share = 0.52f + i / 2 * 0.055f;
                        using (s.At(new(Around(share, 1.35f), 0), roll: share * 360 + 90 + (i % 2 == 0 ? 32 : -32)))
                        s.Plate(i % 2 == 0 ? body : pale, 0.14f, 0.3f, 0.04f, new(0, -0.05f), new(0.24f, 0.35f), new(0, 0.9f), new(-0.24f, 0.35f));
                    }
                });
                s.Plate(pale, 0.2f, 0.3f, 0.05f, Star(0.7f));
                break;
            case "leaf":
                s.Plate(body, 0.18f, 0.35f, 0.06f, new(0, -1), new(0.72f, -0.35f), new(0.85f, 0.45f), new(0.45f, 1.2f), new(0, 1.9f), new(-0.45f, 1.2f), new(-0.85f, 0.45f), new(-0.72f, -0.35f));
                s.Limb(dark, new(0, -1.8f, 0.1f), new(0, 1.5f, 0.14f), 0.1f, 0.04f, 6);
                s.Both(_ => { for (var i = 0; i < 3; i++) s.Limb(pale, new(0, i * 0.55f - 0.55f, 0.14f), new(0.5f, i * 0.55f - 0.1f, 0.12f), 0.06f, 0.03f, 6); });
                break;
            case "barrel":
                s.Loft(body, 12, new(-1.25f, 0.7f, 0.7f), new(-0.5f, 0.95f, 0.95f), new(0.5f, 0.95f, 0.95f), new(1.25f, 0.7f, 0.7f));
                foreach (var y in new[] { -0.85f, 0.65f }) s.Loft(ink, 12, new(y, 0.93f, 0.93f), new(y + 0.24f, 0.96f, 0.96f));
                s.Ball(pale, new(0, 0, 0.92f), 0.2f, 0.2f, 0.12f, 8);
                break;
            case "fish":
                s.Loft(body, 10, new(-0.9f, 0.12f, 0.1f), new(-0.3f, 0.62f, 0.5f), new(0.5f, 0.75f, 0.6f), new(1.15f, 0.45f, 0.4f), new(1.4f, 0.1f, 0.1f));
                s.Plate(dark, 0.14f, 0.2f, 0.02f, new(0, -0.75f), new(0.75f, -1.6f), new(0, -1.35f), new(-0.75f, -1.6f));
                s.Both(_ => { s.Horn(pale, 0.16f, 0.02f, new(0.6f, 0.3f, 0), new(1.2f, 0.15f, 0), new(1.35f, -0.25f, 0)); s.Ball(ink, new(0.3f, 0.85f, 0.42f), 0.13f, 0.13f, 0.1f, 6); });
                break;
            case "spore":
                s.Ball(body, new(0, 0, 0), 0.85f, 0.85f, 0.85f, 12);
                foreach (var (x, y, z) in new[] { (0.75f, 0.5f, 0.35f), (-0.75f, 0.45f, 0.4f), (0, 1, 0.3f), (0.45f, -0.75f, 0.45f), (-0.5f, -0.7f, 0.45f), (0, 0.1f, 0.95f) }) s.Ball(pale, new(x, y, z), 0.3f, 0.3f, 0.3f,
                    8);
                break;
            case "crow":
                s.Loft(ink, 8, new(-1.1f, 0.1f, 0.1f), new(-0.4f, 0.4f, 0.34f), new(0.5f, 0.42f, 0.36f), new(0.9f, 0.3f, 0.3f), new(1.2f, 0.1f, 0.1f));
                s.Loft(pale, 6, new(1.1f, 0.12f, 0.12f), new(1.6f, 0.01f, 0.01f));
                s.Both(_ => { s.Plate(body, 0.12f, 0.24f, 0.03f, new(0.2f, -0.3f), new(1.1f, -0.7f), new(1.9f, -0.2f), new(1.3f, 0.45f), new(0.2f, 0.5f)); s.Plate(dark, 0.1f, 0.2f, 0, new(0, -0.9f), new(0.5f, -1.6f),
                    new(0.1f, -1.4f)); });
                break;
            case "moon":
                s.Plate(body, 0.34f, 0.3f, 0.06f,
                    [.. Enumerable.Range(0, 11).Select(i => Around(i / 16f - 0.06f, 1.6f)), .. Enumerable.Range(0, 9).Select(i => Around(0.53f - i / 15f, 1.15f) + new Vector2(0.55f, 0.1f))]);
                using (s.At(new(0.75f, 0.25f, 0.1f))) s.Plate(pale, 0.2f, 0.3f, 0.03f, Star(0.45f));
                break;
            case "cage":
                for (var i = 0; i < 6; i++) using (s.At(default, yaw: i * 60 + 30)) s.Horn(body, 0.11f, 0.09f, new(1, -1.4f, 0), new(1.05f, 0.2f, 0), new(0.7f, 1.1f, 0), new(0, 1.5f, 0));
                s.Loft(dark, 12, new(-1.6f, 1.12f, 1.12f), new(-1.35f, 1.12f, 1.12f));
                s.Horn(pale, 0.1f, 0.1f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 1.06f).X, 0.2f, Around(i / 12f, 1.06f).Y))]);
                s.Ball(pale, new(0, 1.65f, 0), 0.2f, 0.2f, 0.2f, 8);
                break;
            case "star":
                s.Plate(body, 0.34f, 0.3f, 0.06f, Star(1.7f));
                using (s.At(new(0, 0, 0.2f))) s.Plate(pale, 0.24f, 0.3f, 0.04f, Star(0.95f));
                break;
            case "dagger":
                foreach (var lean in new[] { -32, 32 })
                    using (s.At(new(0, -0.1f, lean > 0 ? 0.14f : -0.14f), roll: lean))
                    {
                        s.Plate(lean > 0 ? pale : body, 0.16f, 0.35f, 0.06f, new(-0.3f, -0.35f), new(0.3f, -0.35f), new(0.26f, 0.7f), new(0, 1.6f), new(-0.26f, 0.7f));
                        s.Block(dark, new(0, -0.5f, 0), 0.95f, 0.2f, 0.3f, 0.05f);
                        s.Limb(ink, new(0, -0.5f, 0), new(0, -1.25f, 0), 0.14f, 0.12f);
                    }
                break;
            case "hook":
                s.Limb(dark, new(0, -1.3f, 0), new(0, 0.2f, 0), 0.17f, 0.17f);
                s.Both(_ => s.Horn(body, 0.24f, 0.03f, new(0, 0.1f, 0), new(0.35f, 0.95f, 0), new(0.95f, 1.15f, 0), new(1.4f, 0.6f, 0), new(1.25f, -0.2f, 0)));
                s.Ball(pale, new(0, 0.35f, 0), 0.3f, 0.3f, 0.3f, 8);
                s.Horn(pale, 0.1f, 0.1f, [.. Enumerable.Range(0, 10).Select(i => new Vector3(Around(i / 9f, 0.32f), 0) + new Vector3(0, -1.55f, 0))]);
                break;
            default: // flame
                s.Loft(body, 8, new(-1.2f, 0.4f, 0.35f), new(-0.6f, 0.95f, 0.7f), new(0.1f, 0.8f, 0.6f, Dx: 0.1f), new(0.9f, 0.34f, 0.3f, Dx: -0.15f), new(1.8f, 0.02f, 0.02f, Dx: 0.1f));
                s.Both(side => s.Horn(dark, 0.36f, 0.02f, new(0.55f, -0.7f, 0), new(0.95f, 0, 0), new(0.85f, 0.7f + side * 0.2f, 0)));
                using (s.At(new(0, -0.2f, 0.42f))) s.Loft(pale, 8, new(-0.75f, 0.25f, 0.25f), new(-0.3f, 0.5f, 0.4f), new(0.9f, 0.02f, 0.02f));
                break;
        }
    }

    private static Vector2 Around(float share, float radius) => MathF.SinCos(share * MathF.Tau) is var (sin, cos) ? new(-sin * radius, cos * radius) : default;
    private static Vector2[] Star(float radius) => [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, i % 2 == 0 ? radius : radius * 0.45f))];
}

/// <summary>Moves a thing once, and is gone; what flies belongs to its shot.</summary>
public sealed class PropMotion : Behaviour
{
    private const float Pop = 0.07f, Go = 0.1f, FallHeight = 10, Reach = 3.3f, Depth = 5, Size = 1.45f, Flat = 0.04f, AboveHead = 6.3f, Sinks = 1.9f, NearlyThere = 0.75f;

    /// <summary>Towards the eye, which looks down on the board.</summary>
    private const float Tilt = 36;

    private static readonly int _alpha = Shader.Id("_Alpha");
    private static readonly object _solid = 1f, _shine = 0.65f;
    private static readonly Quaternion _towardsEye = Turn.About(Vector3.UnitX, Tilt);

    [FromView] private Gesture _gesture;
    [FromView] private Transform? _body, _other;
    [FromView] private bool _isPointed = true;
    private float _age;

    /// <summary>When it strikes, and when it is gone.</summary>
    public static (float Strikes, float Ends) TimesOf(Gesture gesture) => gesture switch
    {
        Gesture.Fall => (0.3f, 0.6f), Gesture.Cut => (0.18f, 0.42f), Gesture.Round => (0.05f, 0.42f), Gesture.Spring => (0.12f, 0.5f), Gesture.Close => (0.18f, 0.45f), Gesture.Sink => (0.7f, 0.8f), _ => (0.2f, 0.9f),
    };

    internal void Set(Gesture gesture, Transform body, Transform? other, bool isPointed) => (_gesture, _body, _other, _isPointed) = (gesture, body, other, isPointed);

    /// <summary>Its blow lands now, and not only when it has come down.</summary>
    public void Strike()
    {
        _age = TimesOf(_gesture).Strikes * NearlyThere;
        Move();
    }

    protected override void OnEnabled()
    {
        // A value of its own tells the painter that it will not stand still.
        foreach (var renderer in _gesture == Gesture.Stay ? [] : GetInChildren<MeshRenderer>()) renderer.Block[_alpha] = _gesture == Gesture.Lie ? _shine : _solid;
        _age = 0;
        Move();
    }

    protected override void OnFrame()
    {
        if (_gesture is Gesture.Fly or Gesture.Stay) return;
        _age += Clock.Delta;
        if (_age >= TimesOf(_gesture).Ends) KalnClient.EffectPool.Release(SceneObject);
        else Move();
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
        // Faster and faster until it strikes.
        var near = MathF.Min(1, _age / strikes);
        near *= near;
        var shown = MathF.Max(0.001f, MathF.Min(1, _age / Pop) * Math.Clamp((ends - _age) / Go, 0, 1));
        body.LocalScale = new(shown * Size);
        switch (_gesture)
        {
            case Gesture.Fall:
                // It stays in the ground where it has struck.
                (body.LocalPosition, body.LocalRotation) = (new(0, 2 + FallHeight * (1 - near), 0), _isPointed ? _towardsEye * Turn.About(Vector3.UnitZ, 180) : _towardsEye);
                break;
            case Gesture.Cut:
                // Held at its lower end, from over the head to the other side.
                var swing = 130 * MathF.Min(1, near * 1.15f) - 35;
                var (sin, cos) = MathF.SinCos(swing * MathF.PI / 180);
                (body.LocalPosition, body.LocalRotation) = (new Vector3(0, 1, -0.6f) + Vector3.Transform(new(1.9f - sin * 2.6f, cos * 2.6f, 0), _towardsEye), _towardsEye * Turn.About(Vector3.UnitZ, swing));
                break;
            case Gesture.Round:
                var around = _age / (ends - Go) * 360;
                (sin, cos) = MathF.SinCos(around * MathF.PI / 180);
                // It lies flat and points outwards.
                body.LocalScale = new(shown);
                (body.LocalPosition, body.LocalRotation) = (new(sin * Reach, 1.4f, cos * Reach), Turn.About(Vector3.UnitY, around) * Turn.About(Vector3.UnitX, 90));
                break;
            case Gesture.Spring:
                var sunk = MathF.Max(1 - near, Math.Clamp((_age - ends + 0.16f) / 0.16f, 0, 1));
                (body.LocalPosition, body.LocalRotation, body.LocalScale) = (new(0, 1.6f - Depth * sunk, 0), Turn.About(Vector3.UnitX, Tilt / 3), new(Size));
                break;
            case Gesture.Close:
                var open = 0.7f + 2.6f * (1 - near);
                (body.LocalPosition, body.LocalRotation) = (new Vector3(0, 1.6f, -0.6f) - Vector3.Transform(new(0, open, 0), _towardsEye), _towardsEye);
                if (_other is { } other)
                    (other.LocalPosition, other.LocalRotation, other.LocalScale) =
                        (new Vector3(0, 1.6f, -0.6f) + Vector3.Transform(new(0, open, 0), _towardsEye), _towardsEye * Turn.About(Vector3.UnitZ, 180), body.LocalScale);
                break;
            case Gesture.Sink:
                (body.LocalPosition, body.LocalRotation) = (new(0, AboveHead - Sinks * near * near, -0.6f), _towardsEye);
                break;
            default:
                (body.LocalPosition, body.LocalRotation, body.LocalScale) = (new(0, 0.14f, 0), Turn.About(Vector3.UnitX, 90), new Vector3(1, 1, Flat) * (shown * Size));
                break;
        }
    }
}
