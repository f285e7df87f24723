using System.Globalization;
using Engine;
using Engine.Views;
using KalnClient;

namespace Art;

/// <summary>
/// Makes the light and matter of attacks, abilities and states. The kind of an effect gives its shape, the element its colour and its particles. An effect plays when it is switched on, and is removed after its last particle.
/// </summary>
public static class EffectArt
{
    private const float LongestFlow = 100, ShortestBlaze = 1.2f;

    /// <summary>Effects that pass are drawn over the marks on tiles, so that no mark is brighter than a blow. Those that last stay below the marks.</summary>
    private const int OverMarks = 5;
    private static readonly Gradient _steady = new((0, Color.White.WithAlpha(0)), (0.25f, Color.White), (0.75f, Color.White), (1, Color.White.WithAlpha(0)));

    public static IReadOnlyList<string> Kinds { get; } =
    [
        "aim", "ashes", "aura", "ball", "beam", "blaze", "bless", "boom", "bullet", "burst", "charm", "claws", "cleave", "cloud", "column", "crash", "crosshair", "dome", "dusk", "dust", "erupt", "fall", "flow", "flyer", "gather", "glare", "grace", "hex", "hit", "motes", "muzzle", "parry", "pool", "puff", "rain",
        "ray", "ring", "rubble", "shadow", "shell", "sign", "slash", "smash", "streak", "sweep", "thicket", "thrust", "trail", "volley", "wake", "ward", "warp",
    ];

    /// <summary>Returns the template of an effect. All callers that need the same effect get the same template.</summary>
    /// <param name="kind">One of <see cref="Kinds"/>.</param>
    public static SceneObject Load(string kind, Element element, float size = 1, float seconds = 0.6f) =>
        BuiltIn.Load<SceneObject>(string.Create(CultureInfo.InvariantCulture, $"effect:{kind}/{element}/{size}/{seconds}"))!;

    /// <summary>Returns the template of an effect that stays until it is removed.</summary>
    /// <param name="kind">One of <see cref="Kinds"/>; kinds that only strike once are of no use here.</param>
    /// <inheritdoc cref="Load"/>
    public static SceneObject LoadLasting(string kind, Element element, float size) => BuiltIn.Load<SceneObject>(string.Create(CultureInfo.InvariantCulture, $"lasting:{kind}/{element}/{size}"))!;

    internal static SceneObject MakeLasting(string kind, Element element, float size)
    {
        var sign = Get(kind, element, size, kind == "flow" ? 0.6f : 1.2f);
        EngineObject.DestroyNow(sign.Get<EffectEnd>());
        foreach (var particles in sign.GetInChildren<ParticleSystem>(inactive: true))
        {
            (particles.Loop, particles.SortingOrder) = (true, particles.SortingOrder - OverMarks);
            if (particles.Burst == 0)
            {
                particles.Duration = MathF.Max(particles.Duration, particles.Life.Max * 0.8f);
                continue;
            }
            // A new particle appears while the previous one fades, so that the sign seems to stand still. Meanwhile the sign turns by 60 degrees, after which it looks the same.
            particles.Duration = particles.Life.Max * 0.75f;
            (particles.SizeOverLife, particles.ColorOverLife) = (null, _steady);
            if (particles.Spin != default) particles.Spin = (60 / particles.Duration, 60 / particles.Duration);
        }
        sign.Get<Hearths>()?.Stay();
        // A light that lasts is carried by a unit, whom the body of a shot would hide.
        foreach (var body in sign.GetInChildren<ShotBody>(inactive: true)) EngineObject.DestroyNow(body.SceneObject);
        sign.Add<FadeObjectFadeOverTime>();
        if (kind == "flow")
        {
            var stretch = sign.Add<ScaleByDistance>();
            (stretch.InitScale, stretch.multiplier, stretch.ScaleOverDistance) = (new(1, 1, 0), Vector3.UnitZ, new((0, 0), (LongestFlow, LongestFlow)));
            sign.Add<LookAtPoint>();
        }
        // A state of burning may be over at once, but its fire has to be seen all the same.
        if (kind == "blaze") sign.Add<TimelinePlayer>().Timeline = new() { Name = "Burning", Duration = ShortestBlaze };
        return sign;
    }

    /// <summary>Returns the element that the words of a name ask for, or the given one if they ask for none.</summary>
    public static Element ElementOf(string name, Element or)
    {
        foreach (var (word, element) in _words)
            if (name.Contains(word, StringComparison.OrdinalIgnoreCase)) return element;
        return or;
    }

    private static readonly (string, Element)[] _words =
    [
        ("Fire", Element.Fire), ("Flame", Element.Fire), ("Burn", Element.Fire), ("Melta", Element.Fire), ("Bombard", Element.Fire), ("Incinerator", Element.Fire), ("Plasma", Element.Plasma), ("Frost", Element.Cold), ("Ice", Element.Cold),
        ("Cold", Element.Cold), ("Snow", Element.Cold),
        ("Toxic", Element.Toxic), ("Contaminat", Element.Toxic), ("Dark", Element.Psychic), ("Vine", Element.Nature), ("Poison", Element.Toxic), ("Acid", Element.Toxic), ("Plague", Element.Toxic),
        ("Psy", Element.Psychic), ("Mind", Element.Psychic), ("Hex", Element.Psychic), ("Curse", Element.Psychic),
        ("Holy", Element.Holy), ("Bless", Element.Holy), ("Faith", Element.Holy), ("Heal", Element.Nature), ("Energy", Element.Energy), ("Flux", Element.Energy), ("Electr", Element.Energy), ("Shock", Element.Energy),
        ("Repair", Element.Energy),
        ("Blood", Element.Blood), ("Bleed", Element.Blood), ("Nature", Element.Nature), ("Thorn", Element.Nature), ("Wild", Element.Nature), ("Toxin", Element.Toxic), ("Rage", Element.Fire), ("Fury", Element.Fire),
        ("Wrath", Element.Blood), ("Hate", Element.Blood), ("Aggression", Element.Blood),
    ];

    /// <summary>Returns the particles of an element: its sparks, its matter, whether the matter rises (-1) or falls (1), and the colour of its smoke.</summary>
    private static (Spot Spark, Spot Matter, float Falls, Color Smoke) Stuff(Element element) => element switch
    {
        Element.Steel => (Spot.Streak, Spot.Rock, 1, Color.Rgb(0x8C96A8)), Element.Fire => (Spot.Streak, Spot.Flame, -0.7f, Color.Rgb(0x4A3A3E)), Element.Plasma => (Spot.Orb, Spot.Orb, 0, Color.Rgb(0x5A86B8)),
        Element.Cold => (Spot.Shard, Spot.Shard, 0.6f, Color.Rgb(0xCFE9FF)), Element.Toxic => (Spot.Bubble, Spot.Splat, -0.35f, Color.Rgb(0x6F9A34)),
        Element.Psychic => (Spot.Orb, Spot.Orb, -0.2f, Color.Rgb(0x4B2F86)),
        Element.Holy => (Spot.Orb, Spot.Orb, -0.5f, Color.Rgb(0xE8D8A8)), Element.Energy => (Spot.Streak, Spot.Bolt, 0, Color.Rgb(0x3E9E8C)), Element.Blood => (Spot.Drop, Spot.Splat, 1.2f, Color.Rgb(0x7A1626)),
        _ => (Spot.Leaf, Spot.Leaf, 0.25f, Color.Rgb(0x5A7A3C)),
    };

    /// <summary>The width of the star beside whoever is struck by a shot, half a figure, and its height below the middle of the body, where it leaves the face free.</summary>
    private const float SmallStar = 1.7f, Low = -0.5f;

    /// <summary>How near to the camera particles are drawn that a body hides, and the way from the middle of a body, where shots strike, to the ground.</summary>
    private const float Behind = -1.5f, ToGround = -0.95f;

    /// <summary>What lies on the ground is seen lower than it is wide. This makes a puff there round again.</summary>
    private const float LowWidth = 0.8f;

    private static readonly Curve _grow = new((0, 0.25f), (0.25f, 0.85f), (1, 1)), _pop = new((0, 0.3f), (0.12f, 1), (1, 0.7f)), _shrink = new((0, 1), (0.5f, 0.85f), (1, 0)), _swell = new((0, 0), (0.15f, 1), (0.8f, 1), (1, 0.85f)), _burst = new((0, 0.7f), (0.2f, 1), (0.7f, 0.95f), (1, 0.4f)), _billow = new((0, 0.45f), (0.2f, 1), (1, 1.12f)),
        _close = new((0, 1.3f), (0.3f, 1), (0.45f, 1.05f), (0.6f, 1), (1, 1)), _spread = new((0, 0.1f), (0.3f, 0.72f), (1, 1));
    private static readonly Gradient _fade = Fade(0, 0, 0.35f), _flash = Fade(0, 0, 0.1f), _soft = Fade(0.2f, 0.3f, 0.65f);

    private static Gradient Fade(float from, float full, float end) =>
        new((0, Color.White.WithAlpha(full > 0 ? 0 : 1)), (MathF.Max(full, 0.001f), Color.White), (MathF.Max(end, full), Color.White), (1, Color.White.WithAlpha(from * 0)));

    /// <summary>Makes an effect. Size 1 fits a unit on its tile. The effect plays from its first frame on; keep it switched off to use it as a template.</summary>
    public static SceneObject Get(string kind, Element element, float size = 1, float seconds = 0.6f) => Make(new Maker($"{kind} of {element}", element, size, seconds, false), kind);

    /// <summary>Makes an effect for the interface, with its size in units of the canvas. Put it below the object that it belongs to.</summary>
    public static SceneObject OnCanvas(string kind, Element element, float size = 200, float seconds = 0.6f) => Make(new Maker($"{kind} of {element}", element, size / 4, seconds, true), kind);

    /// <summary>Prepares the pictures that all effects share.</summary>
    public static void Prepare() => EffectPictures.Prepare();

    private static SceneObject Make(Maker it, string kind)
    {
        switch (kind)
        {
            case "ring": it.Wave(3.6f, 1); it.Dust(3, 1.7f); break;
            case "column": it.Pillar(); it.Circle(3.2f); it.Rise(9); break;
            case "motes": it.Circle(3.0f); it.Rise(10); break;
            case "sign": it.Circle(3.2f, isPlain: true); it.Embers(6); break;
            case "aim": it.Close(3.1f); break;
            case "crosshair": it.Circle(2.5f, figure: Spot.AimSign); break;
            case "threat" or "strike": it.Threat(isOwn: kind == "strike"); break;
            case "pool": it.Pool(); it.Ground(); break;
            case "thicket": it.Pool(); it.Ground(); it.Leaves(); break;
            case "aura": it.Circle(3.2f); it.Embers(6); it.Halo(); break;
            case "grace": it.Circlet(2.7f); it.Embers(3); break;
            case "dome": it.Dome(); it.Rise(6); break;
            case "trail": it.Comet(); break;
            case "wake": it.Wake(); break;
            case "streak": it.Streak(); break;
            case "beam": it.Ray(); break;
            case "rain": it.Fall(); break;
            case "flow": it.Flow(); break;
            case "blaze": it.Blaze(); it.Halo(); break;
            case "dust": it.Dust(3, 2.0f); break;
            case "shadow": it.Shade(); break;
            case "flyer": it.Flock(); break;
            case "slash": it.Cut(Blow.Cut); it.Contact(2.7f); it.Skid(); break;
            case "cleave": it.Cut(Blow.Cleave); it.Contact(3.1f); it.Skid(); break;
            case "claws": it.Cut(Blow.Claws); it.Contact(2.7f); it.Skid(); break;
            case "thrust": it.Cut(Blow.Thrust); it.Contact(2.7f); it.Skid(); break;
            case "hex": it.Cut(Blow.Swirl); it.Contact(2.7f); it.Skid(); break;
            case "smash": it.Cut(Blow.Slam); it.Contact(3.1f); it.Skid(); break;
            case "gather": it.Gather(); break;
            case "hit": it.Shot(); it.Sparks(7, 10, "Sphere", 0); it.Kick(); break;
            case "charm": it.Cut(Blow.Swirl, 0); it.Shot(); it.Kick(); break;
            case "puff": it.Shot(); it.Spray(7, 0); it.Smoke(5, 1.3f); it.Kick(); break;
            case "parry": it.Star(SmallStar, 1, 1); it.Spray(10, 1.5f, isBack: true); break;
            case "boom": it.Flash(0.9f, 0); it.Shock(); it.Spray(8, 0); it.Smoke(7, 1.3f); break;
            case "muzzle": it.Star(1.8f, 0); it.Spray(8, 0); it.Smoke(3, 0.9f); break;
            case "bullet": it.Tracer(0, 0, 0.8f); break;
            case "volley": it.Tracer(0.45f, 1.1f, 0.65f); it.Tracer(-0.45f, 0, 0.65f); it.Tracer(0.3f, -1.3f, 0.65f); break;
            case "ball": it.Ball(); break;
            case "ray": it.Lance(); break;
            case "rubble": it.Rubble(); break;
            case "crash": it.Glare(6.5f); it.Flash(1.15f); it.Wave(5, 1); it.Scar(); it.Sparks(10, 11, "Dome", ahead: Behind); it.Chips(7, 1.2f); it.Dust(5, 2.8f); break;
            case "erupt": it.Eruption(); it.Dust(3, 2.6f); break;
            case "glare": it.Glare(6.5f); break;
            case "bless": it.Glare(5); it.Hoops(); it.Rise(9); break;
            case "ward": it.Plates(); break;
            case "warp": it.Whirl(); it.Pillar(); it.Rise(8); break;
            case "cloud": it.Cloud(); break;
            case "shell": it.Shell(); break;
            case "sweep": it.Sweep(); break;
            case "fall": it.Fallen(); break;
            case "ashes": it.Ashes(); break;
            case "dusk": it.Dusk(); break;
            default: it.Flash(); it.Wave(3.4f, 0.7f); it.Sparks(9, 8.5f, "Dome", ahead: Behind); it.Chips(3); break;
        }
        return it.Done();
    }

    /// <summary>Puts the layers of an effect together.</summary>
    private sealed class Maker
    {
        private static readonly Color _ice = Color.Rgb(0x3C9CF5);

        private readonly SceneObject _root;
        private readonly Element _element;
        private readonly float _size, _time;
        private readonly Color _color, _pale, _deep, _smoke, _hot;
        private readonly Spot _spark, _matter;
        private readonly float _falls;

        private readonly bool _flat;

        public Maker(string name, Element element, float size, float seconds, bool onCanvas)
        {
            _flat = onCanvas;
            _root = New(name);
            _root.SetActive(false);
            (_element, _size, _time, _color) = (element, size, seconds / 0.6f, Palette.Of(element));
            (_pale, _deep) = (_color.Light(0.65f), _color.Dark(0.3f));
            (_spark, _matter, _falls, _smoke) = Stuff(element);
            // White light would hide the unit that is struck, so steel gives orange light, and cold a blue one.
            _hot = element switch { Element.Steel => Color.Rgb(0xFFA53A), Element.Cold => _ice, _ => _color };
        }

        private SceneObject New(string name) => _flat ? new SceneObject(name, typeof(RectTransform)) : new SceneObject(name);

        private T Add<T>(string name) where T : QuadRenderer
        {
            var o = New(name);
            o.Transform.SetParent(_root.Transform, false);
            if (_flat) o.Add<QuadGraphic>();
            return o.Add<T>();
        }

        public SceneObject Done()
        {
            foreach (var part in _root.GetInChildren<QuadRenderer>(inactive: true)) part.SortingOrder += OverMarks;
            _root.Add<EffectEnd>();
            _root.SetActive(true);
            return _root;
        }

        /// <summary>Adds one layer of particles. Sizes are in units of the world for an effect of size 1; times are for an effect of 0.6 seconds.</summary>
        private ParticleSystem Layer(string name, Spot spot, bool glows, int burst, (float, float) wide, (float, float) life, Color color, float up = 1.5f, float ahead = 1.7f)
        {
            var p = Add<ParticleSystem>(name);
            // An effect on a canvas has no ground to stand on, so it is centred.
            p.Transform.LocalPosition = new(0, (_flat ? up - 1.5f : up) * _size, 0);
            p.SharedMaterial = EffectPictures.Get(spot, glows);
            (p.Burst, p.Rate, p.Duration, p.Max, p.Ahead) = (burst, default, 0.05f, 120, ahead * _size);
            if (glows && _element == Element.Cold) color = color.Mix(_ice, 0.75f).WithAlpha(color.A * 0.8f);
            // Pale colours that add up soon become white, so pale elements shine less.
            if (glows) color = color.WithAlpha(color.A * (1.12f - 0.62f * (color.R * 0.35f + color.G * 0.45f + color.B * 0.2f)));
            (p.Size, p.Life, p.Speed, p.Color) = ((wide.Item1 * _size, wide.Item2 * _size), (life.Item1 * _time, life.Item2 * _time), default, (color, color));
            (p.SizeOverLife, p.ColorOverLife, p.SortingOrder) = (_grow, _fade, glows ? 1 : 0);
            return p;
        }

        /// <summary>Adds a round cloud of colour with a dark edge and a bright heart, which is seen on bright sand as well as in the dark. It lies on the ground, so that whoever is struck stands before it.</summary>
        public void Flash(float scale = 1, float up = 1.5f)
        {
            Light(5.2f * scale, up - 1.42f);
            foreach (var (i, (spot, wide, tone)) in new[] { (Spot.Cloud, 4.4f, _hot), (Spot.Star, 3.7f, _hot.Light(0.55f)), (Spot.Star, 2.5f, _hot.Light(0.95f)) }.Index())
            {
                var cloud = Layer("Cloud", spot, false, 1, (wide * scale, wide * scale), (0.34f, 0.34f), tone, up - 1.4f, 0);
                (cloud.Flat, cloud.SizeOverLife, cloud.ColorOverLife, cloud.SortingOrder) = (true, i == 0 ? _billow : _burst, i == 0 ? Fade(0, 0, 0.87f) : null, 2 + i);
            }
        }

        /// <summary>Adds the moment of a hit: a star with a few bold rays and a bright heart.</summary>
        /// <param name="aside">How far beside the body it is, on the side from which the blow comes, so that it hides no face.</param>
        public void Star(float wide, float up = 1.5f, float aside = 0)
        {
            var place = New("Contact").Transform;
            place.SetParent(_root.Transform, false);
            if (aside != 0 && !_flat) place.SceneObject.Add<BesideBody>().Far = aside * _size;
            foreach (var (i, (scale, tone)) in new[] { (1.2f, Palette.Ink.Mix(_deep, 0.25f)), (1f, _hot), (0.74f, _hot.Light(0.5f)), (0.46f, Color.White) }.Index())
            {
                var star = Layer("Star", Spot.Star, false, 1, (wide * scale, wide * scale), (0.2f, 0.2f), tone, up, 2);
                star.Transform.SetParent(place, false);
                (star.SizeOverLife, star.ColorOverLife, star.SortingOrder, star.Angle) = (_burst, null, 2 + i, (12, 12));
            }
        }

        /// <summary>Adds the place where a weapon meets a body: a star between the two, as the victim is thrown back and shows his face. Its light falls on the ground, and sparks and clods fly on in the direction of the blow.</summary>
        public void Contact(float wide)
        {
            Light(2.7f * wide, 0.08f);
            Star(wide, 0.6f, 0.9f);
            Spray(6, 1.3f);
            Clods(5, 0.3f);
        }

        /// <summary>Adds the place where a shot strikes the middle of a body.</summary>
        public void Shot()
        {
            Light(4.6f, ToGround);
            Star(SmallStar, Low, 0.6f);
        }

        /// <summary>Adds the light that a hit throws on the ground and on the plate of whoever is struck.</summary>
        public void Light(float wide, float up)
        {
            foreach (var (glows, alpha) in new[] { (false, 0.8f), (true, 0.25f) })
            {
                var light = Layer("Light", Spot.Shine, glows, 1, (wide, wide), (0.3f, 0.3f), _hot.Light(0.15f).WithAlpha(alpha), up, 0);
                (light.Flat, light.SizeOverLife, light.ColorOverLife) = (true, _burst, Fade(0, 0, 0.45f));
            }
        }

        /// <summary>Adds pieces of the ground that a blow tears out. They fly on in its direction, fall and lie for a moment.</summary>
        public void Clods(int count, float up)
        {
            var clods = Layer("Clods", Spot.Rock, false, count, (0.45f, 0.8f), (0.4f, 0.6f), Color.White, up, 0);
            clods.Transform.LocalAngles = new(62, 0, 0);
            (clods.Speed, clods.Gravity, clods.Shape, clods.Angle, clods.Spin, clods.SizeOverLife, clods.ColorOverLife, clods.Color) =
                ((6 * _size, 10 * _size), 26 * _size, new() { Kind = "Cone", Angle = 50, Radius = 0.6f * _size }, (0, 360), (-260, 260), null, Fade(0, 0, 0.8f), (Color.Rgb(0x8A6248), Color.Rgb(0xC89A68)));
        }

        /// <summary>Adds sparks that fly on in the direction of a blow or a shot. They are no mere light, which is not seen on snow.</summary>
        /// <param name="isBack">Whether they fly back to the attacker.</param>
        public void Spray(int count, float up, bool isBack = false)
        {
            var sparks = Layer("Spray", Spot.Streak, false, count, (0.3f, 0.45f), (0.22f, 0.42f), _hot, up);
            sparks.Transform.LocalAngles = new(isBack ? -66 : 66, 0, 0);
            (sparks.Speed, sparks.Drag, sparks.Gravity, sparks.Shape, sparks.SizeOverLife, sparks.Stretch, sparks.Color, sparks.ColorOverLife) =
                ((8 * _size, 17 * _size), 3.2f, 9 * _size, new() { Kind = "Cone", Angle = 36, Radius = 0.25f * _size }, _shrink, 0.07f, (_hot, _hot.Light(0.75f)), null);
        }

        /// <summary>Adds what a heavy shot, which strikes the middle of a body, does to the ground below: a ring runs through it, it breaks, and dust flies up.</summary>
        public void Shock()
        {
            const float wide = 4.2f;
            var cracks = Layer("Cracks", Spot.Crack, false, 1, (wide * 1.15f, wide * 1.15f), (0.7f, 0.7f), Palette.Ink.WithAlpha(0.7f), ToGround);
            (cracks.Flat, cracks.Angle, cracks.SizeOverLife, cracks.ColorOverLife) = (true, (0, 360), new((0, 0.5f), (0.1f, 1), (1, 1)), Fade(0, 0, 0.4f));
            foreach (var (scale, tone) in new[] { (1.1f, Palette.Ink.Mix(_deep, 0.3f)), (1f, _hot.Light(0.8f)), (0.92f, _hot.Light(0.95f)) })
            {
                var ring = Layer("Shock", Spot.Ring, false, 1, (wide * scale, wide * scale), (0.3f, 0.3f), tone, ToGround);
                (ring.Flat, ring.SizeOverLife, ring.ColorOverLife, ring.SortingOrder) = (true, new((0, 0.5f), (0.4f, 0.9f), (1, 1.05f)), Fade(0, 0, 0.7f), scale > 1 ? 1 : 2);
            }
            var dust = Puffs(5, (0.8f, 1.3f), (0.3f, 0.5f), ToGround);
            (dust.Speed, dust.Drag, dust.Shape, dust.Flat, dust.WidthFactor) = ((4 * _size, 6 * _size), 4, new() { Kind = "Circle", Radius = 1.5f * _size }, true, LowWidth);
        }

        /// <summary>Adds a little smoke where a shot has struck.</summary>
        public void Smoke(int count, float wide)
        {
            var smoke = Puffs(count, (0.5f * wide, 0.9f * wide), (0.3f, 0.5f), 0);
            (smoke.Speed, smoke.Drag, smoke.Gravity, smoke.Shape, smoke.Ahead) = ((1.5f * _size, 3.5f * _size), 3, -3 * _size, new() { Kind = "Dome", Radius = 0.3f * _size }, Behind * _size);
        }

        /// <summary>Adds pieces that break off a body, fall to the ground and lie there for a moment. Whoever shows them gives them the body's colours.</summary>
        public void Rubble()
        {
            foreach (var count in new[] { 2, 1 })
            {
                var pieces = Layer("Rubble", Spot.Rock, false, count, (0.5f, 0.75f), (0.45f, 0.65f), _color, 1.6f, 0);
                (pieces.Speed, pieces.Gravity, pieces.Lands, pieces.Shape, pieces.Angle, pieces.SizeOverLife, pieces.ColorOverLife) =
                    ((4f * _size, 6.5f * _size), 26 * _size, true, new() { Kind = "Cone", Angle = 62, Radius = 0.5f * _size }, (0, 360), null, Fade(0, 0, 0.85f));
            }
        }

        /// <summary>Adds light that falls on the ground around the effect.</summary>
        public void Glare(float wide)
        {
            // Light is hardly seen on sand, so a little colour covers the ground as well.
            foreach (var (glows, alpha) in new[] { (false, 0.5f), (true, 0.4f) })
            {
                var glare = Layer("Glare", Spot.Glow, glows, 1, (wide, wide), (0.42f, 0.42f), _hot.WithAlpha(alpha), 0.09f);
                (glare.Flat, glare.SizeOverLife, glare.ColorOverLife) = (true, _pop, _flash);
            }
        }

        /// <summary>Adds the mark that a heavy hit leaves on the ground for a moment: it glows first. It is a shade of the ground, as a strong colour would seem to mean something.</summary>
        public void Scar()
        {
            var spot = _element switch { Element.Blood or Element.Toxic => Spot.Splat, Element.Cold => Spot.Ice, Element.Psychic or Element.Holy => Spot.Glow, _ => Spot.Crack };
            // The cracks reach beyond the mark below a unit, which would hide them.
            var wide = spot == Spot.Crack ? 5.6f : 4.2f;
            var scar = Layer("Scar", spot, false, 1, (wide, wide), (1.2f, 1.2f), spot == Spot.Ice ? _pale.WithAlpha(0.6f) : Palette.Ink.Mix(_deep, spot == Spot.Splat ? 0.6f : 0.1f).WithAlpha(0.4f), 0.10f);
            (scar.Flat, scar.Angle, scar.SizeOverLife, scar.ColorOverLife) = (true, (0, 360), new((0, 0.5f), (0.08f, 1), (1, 1)), Fade(0, 0, 0.3f));
            var heat = Layer("Heat", Spot.Glow, true, 1, (wide * 0.8f, wide * 0.8f), (0.5f, 0.5f), _hot.WithAlpha(0.6f), 0.11f);
            (heat.Flat, heat.ColorOverLife) = (true, _flash);
        }

        /// <summary>Adds light that is drawn towards the middle before an attack.</summary>
        public void Gather()
        {
            // The ground has no colour of its own here: blue under an enemy would look like a mark.
            var ground = Layer("Ground", Spot.Glow, false, 1, (5.5f, 5.5f), (0.6f, 0.6f), Palette.Ink.WithAlpha(0.4f), 0.09f);
            (ground.Flat, ground.SizeOverLife, ground.ColorOverLife) = (true, new((0, 1.2f), (0.8f, 0.8f), (1, 0.5f)), Fade(0, 0.3f, 0.8f));
            // Nothing is drawn across the face, as the light comes together behind the body.
            var pull = Layer("Pull", Spot.Streak, false, 0, (0.5f, 0.75f), (0.3f, 0.34f), _color, 1.4f, Behind);
            (pull.Rate, pull.Duration, pull.Speed, pull.Shape, pull.Stretch, pull.SizeOverLife, pull.ColorOverLife) =
                ((34 / _time, 34 / _time), 0.36f * _time, (-9 * _size / _time, -7 * _size / _time), new() { Kind = "Dome", Radius = 3.4f * _size }, 0.07f, null, Fade(0, 0.3f, 0.9f));
            pull.Color = (_color, _pale);
            var orb = Layer("Orb", Spot.Glow, true, 1, (3.6f, 3.6f), (0.6f, 0.6f), _hot.WithAlpha(0.5f), 1.7f, Behind);
            (orb.SizeOverLife, orb.ColorOverLife) = (new((0, 0), (0.75f, 1), (0.85f, 1.2f), (1, 0)), null);
        }

        /// <summary>Makes the ground and the marks on it a little darker, so that all light on it is seen better. The units on it stay bright.</summary>
        public void Dusk()
        {
            var dusk = Layer("Dusk", Spot.Glow, false, 1, (130, 130), (1.7f, 1.7f), Palette.Ink.Mix(_deep, 0.12f).WithAlpha(0.17f), 0.3f);
            (dusk.Flat, dusk.SizeOverLife, dusk.ColorOverLife, dusk.SortingOrder) = (true, null, Fade(0, 0.15f, 0.6f), -2);
        }

        /// <summary>Adds hoops that run up to the knees: they stand for a gift and not for a hit, and leave the face free.</summary>
        public void Hoops()
        {
            var hoops = Layer("Hoops", Spot.Ring, false, 0, (4, 4), (0.6f, 0.6f), _color.Light(0.3f), 0.2f);
            (hoops.Flat, hoops.Rate, hoops.Duration, hoops.Shape, hoops.Speed, hoops.Drag, hoops.SizeOverLife, hoops.ColorOverLife) =
                (true, (5 / _time, 5 / _time), 0.4f * _time, new() { Kind = "Ring" }, (1.2f * _size / _time, 1.2f * _size / _time), 1.5f, new((0, 0.8f), (1, 1.15f)), Fade(0, 0.1f, 0.7f));
        }

        /// <summary>Adds plates that close around a body, whose face stays free.</summary>
        public void Plates()
        {
            var plates = Layer("Plates", Spot.Plate, false, 0, (1.5f, 1.5f), (0.6f, 0.6f), _color.Light(0.25f).WithAlpha(0.85f), 1.7f, Behind);
            (plates.Burst, plates.Shape, plates.Speed, plates.SizeOverLife, plates.ColorOverLife) =
                (5, new() { Kind = "Circle", Radius = 1.6f * _size }, (0, 0), new((0, 1.8f), (0.18f, 0.95f), (0.26f, 1.08f), (0.4f, 1), (1, 1)), Fade(0, 0.08f, 0.6f));
            var dome = Layer("Shell", Spot.Ring, false, 1, (4.4f, 4.4f), (0.6f, 0.6f), _color.Light(0.25f), 1.7f, Behind);
            (dome.SizeOverLife, dome.ColorOverLife) = (new((0, 1.7f), (0.2f, 0.95f), (0.3f, 1.06f), (1, 1)), Fade(0, 0.1f, 0.5f));
        }

        /// <summary>Adds a hole in the ground, out of which a unit comes or into which it goes.</summary>
        public void Whirl()
        {
            // The rim is hard, so that the hole is seen at once.
            var rim = Layer("Rim", Spot.Puff, false, 1, (5.1f, 5.1f), (0.9f, 0.9f), _hot.Light(0.35f), 0.05f);
            var hole = Layer("Hole", Spot.Puff, false, 1, (4.5f, 4.5f), (0.9f, 0.9f), Palette.Ink.Mix(_deep, 0.25f), 0.055f);
            var whirl = Layer("Whirl", Spot.Swirl, false, 1, (4.4f, 4.4f), (0.9f, 0.9f), _color, 0.06f);
            foreach (var (i, layer) in new[] { rim, hole, whirl }.Index()) (layer.Flat, layer.SizeOverLife, layer.ColorOverLife, layer.SortingOrder) = (true, new((0, 0), (0.25f, 1.1f), (0.35f, 1), (0.75f, 1), (1, 0)), null, i - 3);
            whirl.Spin = (420 / _time, 420 / _time);
        }

        /// <summary>Adds the ground that bursts where somebody comes out of it: it breaks in light, and clods fly up and fall around him.</summary>
        public void Eruption()
        {
            Light(5.6f, 0.08f);
            foreach (var (i, (spot, wide, tone)) in new[] { (Spot.Cloud, 4.8f, Color.Rgb(0xB0703C)), (Spot.Star, 4.3f, _hot.Light(0.5f)), (Spot.Star, 3.1f, _hot.Light(0.95f)) }.Index())
            {
                var earth = Layer("Earth", spot, false, 1, (wide, wide), (0.42f, 0.42f), tone, 0.1f, 0);
                (earth.Flat, earth.SizeOverLife, earth.ColorOverLife, earth.SortingOrder) = (true, i == 0 ? _billow : _swell, Fade(0, 0, 0.87f), 2 + i);
            }
            var clods = Layer("Clods", Spot.Rock, false, 10, (0.6f, 1.1f), (0.45f, 0.65f), Color.White, 0.4f, 0);
            (clods.Speed, clods.Gravity, clods.Lands, clods.Shape, clods.Angle, clods.SizeOverLife, clods.ColorOverLife, clods.Color) =
                ((7 * _size, 11 * _size), 28 * _size, true, new() { Kind = "Cone", Angle = 42, Radius = 1.3f * _size }, (0, 360), null, Fade(0, 0, 0.85f), (Color.Rgb(0x8A6248), Color.Rgb(0xC89A68)));
        }

        /// <summary>Adds smoke that rolls over a tile, around the feet of whoever stands there.</summary>
        public void Cloud()
        {
            var smoke = Layer("Smoke", Spot.Smoke, false, 0, (1.3f, 2.1f), (0.5f, 0.85f), _color, 0.4f, Behind);
            (smoke.Rate, smoke.Duration, smoke.Speed, smoke.Drag, smoke.Shape, smoke.Angle, smoke.Spin, smoke.SizeOverLife, smoke.ColorOverLife) =
                ((26 / _time, 26 / _time), 0.5f * _time, (0.6f * _size, 1.8f * _size), 1.2f, new() { Kind = "Disc", Radius = 1.7f * _size }, (-40, 40), (-60, 60), new((0, 0.2f), (0.25f, 1), (1, 0.75f)), Fade(0, 0.1f, 0.5f));
            smoke.Color = (_color.Dark(0.25f).WithAlpha(0.6f), _color.Light(0.1f).WithAlpha(0.6f));
            if (_element != Element.Toxic) return;
            var bubbles = Layer("Bubbles", Spot.Bubble, false, 0, (0.3f, 0.55f), (0.5f, 0.8f), _color.Light(0.25f), 0.6f, 1);
            (bubbles.Rate, bubbles.Duration, bubbles.Speed, bubbles.Shape, bubbles.SizeOverLife, bubbles.ColorOverLife) =
                ((12 / _time, 12 / _time), 0.5f * _time, (2.2f * _size, 3.6f * _size), new() { Kind = "Ring", Radius = 1.4f * _size }, _swell, _soft);
        }

        /// <summary>Adds a heavy shell that falls from high above. It lands after half of the effect's time.</summary>
        public void Shell()
        {
            const float high = 15, falls = 0.3f;
            var mark = Layer("Mark", Spot.Wave, false, 1, (5.5f, 5.5f), (falls, falls), Palette.Enemy, 0.07f);
            (mark.Flat, mark.SizeOverLife, mark.ColorOverLife) = (true, new((0, 1.3f), (1, 0.35f)), Fade(0, 0.2f, 1));
            var shade = Layer("Shade", Spot.Glow, false, 1, (4.4f, 4.4f), (falls, falls), Palette.Ink.WithAlpha(0.9f), 0.06f);
            (shade.Flat, shade.SizeOverLife, shade.ColorOverLife) = (true, new((0, 0.4f), (1, 1)), null);
            foreach (var (spot, glows, wide, tone) in new[] { (Spot.Streak, false, 1.9f, Palette.Ink.Mix(_deep, 0.3f)), (Spot.Streak, false, 1.35f, _color), (Spot.Orb, true, 1.5f, _pale) })
            {
                var shell = Layer("Shell", spot, glows, 1, (wide, wide), (falls, falls), tone, high);
                (shell.Speed, shell.Shape, shell.Stretch, shell.SizeOverLife, shell.ColorOverLife) =
                    ((-high * _size / falls / _time, -high * _size / falls / _time), new() { Kind = "Ring" }, spot == Spot.Streak ? 0.09f : 0, null, null);
            }
        }

        /// <summary>Adds the way of a blade around a unit, over all neighbouring tiles.</summary>
        public void Sweep()
        {
            foreach (var (glows, wide, tone) in new[] { (false, 10.9f, _color), (true, 10.4f, _pale.WithAlpha(0.5f)) })
            {
                var blade = Layer("Blade", Spot.Crescent, glows, 1, (wide, wide), (0.3f, 0.3f), tone, 0.6f, 0);
                (blade.Flat, blade.Spin, blade.SizeOverLife, blade.ColorOverLife) = (true, (-1150 / _time, -1150 / _time), new((0, 0.8f), (0.2f, 1), (1, 1.04f)), Fade(0, 0, 0.7f));
            }
            var dust = Puffs(8, (0.9f, 1.5f), (0.4f, 0.6f), 0.3f);
            (dust.Shape, dust.Speed, dust.Drag, dust.Ahead) = (new() { Kind = "Circle", Radius = 3.4f * _size }, (1.5f * _size, 3.5f * _size), 3, Behind * _size);
        }

        /// <summary>Adds the dust that a falling body throws up where it lands.</summary>
        public void Fallen()
        {
            const float lands = 0.42f;
            var dust = Puffs(7, (1, 1.7f), (0.3f, 0.5f), 0.12f);
            (dust.StartDelay, dust.Speed, dust.Drag, dust.Shape, dust.Flat, dust.WidthFactor) = (lands * _time, (1.5f * _size, 3 * _size), 4, new() { Kind = "Circle", Radius = 0.9f * _size }, true, LowWidth);
        }

        /// <summary>Adds the dust that a struck unit's feet throw up.</summary>
        public void Kick()
        {
            var dust = Puffs(3, (1.6f, 2.3f), (0.35f, 0.55f), ToGround);
            (dust.Speed, dust.Drag, dust.Shape, dust.Flat, dust.WidthFactor) = ((2 * _size, 3.5f * _size), 4, new() { Kind = "Circle", Radius = 0.5f * _size }, true, LowWidth);
        }

        /// <summary>Adds the dust in which the feet of a struck body slide back.</summary>
        public void Skid()
        {
            var dust = Puffs(3, (1.6f, 2.3f), (0.35f, 0.55f), 0.12f);
            dust.Transform.LocalPosition += new Vector3(0, 0, 0.8f * _size);
            (dust.Speed, dust.Drag, dust.Shape, dust.Flat, dust.WidthFactor) = ((2 * _size, 4.5f * _size), 4, new() { Kind = "Circle", Radius = 0.9f * _size }, true, LowWidth);
        }

        /// <summary>Adds the cloud in which a fallen body vanishes.</summary>
        public void Ashes()
        {
            var dust = Puffs(13, (2, 3), (0.5f, 0.85f), 0.5f);
            (dust.Speed, dust.Drag, dust.Gravity, dust.Shape) = ((1 * _size, 2.4f * _size), 3, -2 * _size, new() { Kind = "Dome", Radius = 1.2f * _size });
            var sparks = Layer("Sparks", Spot.Spark, false, 8, (0.7f, 1.2f), (0.45f, 0.7f), Color.White, 0.8f, 2);
            (sparks.Speed, sparks.Drag, sparks.Gravity, sparks.Shape, sparks.SizeOverLife) = ((5 * _size, 8 * _size), 3, -2 * _size, new() { Kind = "Dome", Radius = 1.5f * _size }, _shrink);
        }

        /// <summary>Adds soft puffs of dust in the colour of the ground, which are soon gone.</summary>
        private ParticleSystem Puffs(int count, (float, float) wide, (float, float) life, float up)
        {
            var puffs = Layer("Puffs", Spot.Dust, false, count, wide, life, Color.White, up, 0.8f);
            (puffs.Sheet, puffs.SizeOverLife, puffs.ColorOverLife) = ((2, 2, -1), new((0, 0.75f), (0.25f, 1), (1, 1.15f)), Fade(0, 0, 0.4f));
            return puffs;
        }

        /// <summary>Adds a ring that spreads on the ground.</summary>
        public void Wave(float wide, float strength)
        {
            var wave = Layer("Wave", Spot.Wave, false, 1, (wide * 1.3f, wide * 1.3f), (0.4f, 0.4f), (_element == Element.Steel ? _pale : _hot.Light(0.2f)).WithAlpha(0.85f * strength), 0.08f, 0);
            (wave.Flat, wave.SizeOverLife, wave.ColorOverLife) = (true, _spread, Fade(0, 0, 0.2f));
        }

        public void Sparks(int count, float speed, string shape, float up = 1.5f, float ahead = 1.7f)
        {
            var long_ = _spark == Spot.Streak;
            var sparks = Layer("Sparks", _spark, true, count, long_ ? (0.16f, 0.26f) : (0.2f, 0.36f), (0.25f, 0.5f), _pale, up, ahead);
            (sparks.Speed, sparks.Drag, sparks.Gravity, sparks.Shape, sparks.SizeOverLife, sparks.Color) =
                ((speed * 0.5f * _size, speed * 1.5f * _size), 3.4f, (long_ ? 5 : _falls * 4) * _size, new() { Kind = shape, Radius = 0.3f * _size }, _shrink, (_hot, _hot.Light(0.4f)));
            if (long_) sparks.Stretch = 0.09f;
            else (sparks.Angle, sparks.Spin) = ((0, 360), (-160, 160));
        }

        public void Chips(int count, float scale = 1)
        {
            var chips = Layer("Chips", _matter, false, count, (0.36f * scale, 0.66f * scale), (0.4f, 0.7f), _color, ahead: Behind);
            (chips.Speed, chips.Drag, chips.Gravity, chips.Shape, chips.Angle, chips.Spin, chips.SizeOverLife) =
                ((2.6f * _size * scale, 6.4f * _size * scale), 2.2f, (_falls > 0 ? 12 : -3) * _size, new() { Kind = "Dome", Radius = 0.35f * _size }, (_matter == Spot.Flame ? -25 : 0, _matter == Spot.Flame ? 25 : 360),
                    _matter == Spot.Flame ? default : (-260, 260), _shrink);
            chips.Color = (_color, _element == Element.Steel ? _smoke : _color.Light(0.35f));
        }

        public void Dust(int count, float reach)
        {
            var dust = Puffs(count, (1.5f, 2.2f), (0.35f, 0.55f), 0.12f);
            (dust.Speed, dust.Drag, dust.Gravity, dust.Shape, dust.Flat, dust.WidthFactor) = ((reach * 0.4f * _size, reach * 0.9f * _size), 3, -0.8f * _size, new() { Kind = "Circle", Radius = 0.8f * _size }, true, LowWidth);
        }

        /// <summary>Adds a turning sign on the ground.</summary>
        /// <param name="isPlain">Whether the sign has to be read, so that it is also seen on ground of its own colour.</param>
        public void Circle(float wide, bool isPlain = false, Spot figure = Spot.Rune)
        {
            if (isPlain)
            {
                var bed = Layer("Bed", Spot.Glow, false, 1, (wide * 1.35f, wide * 1.35f), (1.2f, 1.2f), Palette.Ink.WithAlpha(0.5f), 0.08f);
                (bed.Flat, bed.SizeOverLife, bed.ColorOverLife) = (true, _swell, Fade(0, 0.12f, 0.7f));
            }
            var sign = Layer("Circle", figure, figure == Spot.Rune, 1, (wide, wide), (1.2f, 1.2f), _color.WithAlpha(isPlain ? 1 : 0.6f), 0.09f);
            (sign.Flat, sign.Spin, sign.SizeOverLife, sign.ColorOverLife) = (true, (50, 50), _swell, Fade(0, 0.12f, 0.7f));
            var shine = Layer("Shine", Spot.Glow, false, 1, (wide * 1.5f, wide * 1.5f), (1.2f, 1.2f), _deep.WithAlpha(0.6f), 0.07f);
            (shine.Flat, shine.SizeOverLife, shine.ColorOverLife) = (true, _swell, Fade(0, 0.12f, 0.7f));
        }

        /// <summary>Adds a thin ring that leaves the ground within it free.</summary>
        public void Circlet(float wide)
        {
            var ring = Layer("Circlet", Spot.Hoop, false, 1, (wide, wide), (1.2f, 1.2f), _color.Light(0.2f).WithAlpha(0.7f), 0.09f);
            (ring.Flat, ring.SizeOverLife, ring.ColorOverLife) = (true, _swell, Fade(0, 0.12f, 0.7f));
        }

        public void Rise(int count)
        {
            var sign = _element == Element.Nature ? Spot.Plus : _spark == Spot.Streak ? Spot.Orb : _spark;
            var motes = Layer("Motes", sign, true, 0, (0.2f, 0.4f), (0.5f, 0.9f), _color.Light(0.2f), 0.2f, 0.4f);
            (motes.Rate, motes.Duration, motes.Speed, motes.Shape, motes.SizeOverLife, motes.ColorOverLife) =
                ((count / _time, count / _time), 0.7f * _time, (1.8f * _size, 3.4f * _size), new() { Kind = "Disc", Radius = 1.25f * _size }, _shrink, _soft);
            motes.Color = (_color, _pale);
        }

        public void Embers(int count)
        {
            var embers = Layer("Embers", _matter is Spot.Splat or Spot.Rock ? _spark : _matter, _matter != Spot.Flame && _matter != Spot.Leaf, 0, (0.2f, 0.4f), (0.5f, 0.9f), _color.Light(0.15f), 0.1f, 0.3f);
            (embers.Rate, embers.Duration, embers.Speed, embers.Shape, embers.SizeOverLife, embers.ColorOverLife) =
                ((count / _time, count / _time), 0.9f * _time, (0.9f * _size, 2.0f * _size), new() { Kind = "Ring", Radius = 1.15f * _size }, _shrink, _soft);
            if (_matter != Spot.Flame) (embers.Angle, embers.Spin) = ((0, 360), (-90, 90));
        }

        public void Halo()
        {
            var halo = Layer("Halo", Spot.Glow, true, 1, (3.6f, 3.6f), (1.2f, 1.2f), _color.WithAlpha(0.4f), 1.0f, Behind);
            (halo.SizeOverLife, halo.ColorOverLife) = (_swell, Fade(0, 0.2f, 0.6f));
        }

        /// <summary>Adds rings that close around a place on the ground. One is dark and one pale, so that they are seen on any ground, and inside the mark of any unit.</summary>
        public void Close(float wide)
        {
            foreach (var (spot, tone, scale) in new[] { (Spot.Wave, Palette.Ink.Mix(_deep, 0.35f).WithAlpha(0.5f), 1.07f), (Spot.Ring, _hot.Light(0.35f), 1f) })
            {
                var ring = Layer("Ring", spot, false, 1, (wide * scale, wide * scale), (0.9f, 0.9f), tone, 0.08f);
                (ring.Flat, ring.SizeOverLife, ring.ColorOverLife, ring.SortingOrder) = (true, _close, Fade(0, 0.15f, 0.75f), 2);
            }
        }

        /// <summary>Marks a place that will be struck.</summary>
        public void Threat(bool isOwn)
        {
            if (!_flat) MarkArt.Threat(isOwn).Transform.SetParent(_root.Transform, false);
        }

        /// <summary>Covers a tile with a colour that tells its element.</summary>
        public void Pool()
        {
            if (!_flat) (_element switch { Element.Cold => MarkArt.Frost(), Element.Fire => MarkArt.Embers(), Element.Psychic => MarkArt.Gloom(_color), _ => MarkArt.Ground(_color, _element is Element.Plasma or Element.Holy or Element.Energy) }).Transform.SetParent(_root.Transform, false);
        }

        /// <summary>Adds what rises from ground of this element: flames from fire, bubbles from poison, and little from the others.</summary>
        public void Ground()
        {
            if (_element == Element.Fire)
            {
                if (!_flat) Hearths.AddTo(_root, isOnUnit: false, 0.9f * _time);
                return;
            }
            if (_element != Element.Toxic)
            {
                Embers(6);
                return;
            }
            var rising = Layer("Bubbles", Spot.Bubble, false, 0, (0.3f, 0.62f), (0.5f, 0.9f), _color.Light(0.1f), 0.1f, 0.5f);
            (rising.Rate, rising.Duration, rising.Speed, rising.Shape, rising.SizeOverLife, rising.ColorOverLife) =
                ((9 / _time, 9 / _time), 0.9f * _time, (0.2f * _size, 0.5f * _size), new() { Kind = "Disc", Radius = 1.3f * _size }, _swell, _soft);
            rising.Color = (_color, _color.Light(0.4f));
        }

        /// <summary>Adds leaves as high as bushes, around the unit that stands between them.</summary>
        public void Leaves()
        {
            var leaves = Layer("Leaves", _matter is Spot.Rock or Spot.Flame ? _spark : _matter, false, 0, (0.4f, 0.75f), (1.0f, 1.5f), _color.Light(0.1f), 1.0f, 0.9f);
            (leaves.Rate, leaves.Duration, leaves.Speed, leaves.Shape, leaves.SizeOverLife, leaves.ColorOverLife) =
                ((12 / _time, 12 / _time), 0.9f * _time, (0.05f * _size, 0.15f * _size), new() { Kind = "Ring", Radius = 1.3f * _size }, _swell, _soft);
        }

        /// <summary>Adds flames all over a body. The first layer can follow the body's surface.</summary>
        public void Blaze()
        {
            var tongues = _matter is Spot.Rock or Spot.Splat or Spot.Leaf;
            var flames = Layer("Flames", tongues ? Spot.Flame : _matter, true, 0, (0.4f, 0.8f), (0.35f, 0.65f), _color, 1.1f, 1.2f);
            (flames.Rate, flames.Duration, flames.Speed, flames.Gravity, flames.Shape, flames.SizeOverLife, flames.ColorOverLife) =
                ((24 / _time, 24 / _time), 0.9f * _time, (0.2f * _size, 0.9f * _size), -4 * _size, new() { Kind = "Sphere", Radius = 1.15f * _size }, _shrink, _soft);
            flames.Color = (_color, _color.Light(0.35f));
            if (!tongues && _matter != Spot.Flame) (flames.Angle, flames.Spin) = ((0, 360), (-120, 120));
        }

        /// <summary>Adds lights that run ahead along the depth axis. The effect is one unit long, so that it can be stretched.</summary>
        public void Flow()
        {
            foreach (var (spot, count, wide) in new[] { (Spot.Glow, 14, 0.9f), (_spark == Spot.Streak ? Spot.Orb : _spark, 20, 0.42f) })
            {
                var lights = Layer("Lights", spot, spot != Spot.Glow, 0, (wide * 0.6f, wide), (0.9f, 0.9f), spot == Spot.Glow ? _color.WithAlpha(0.7f) : _pale, 0.7f, 0.3f);
                lights.Transform.LocalAngles = new(90, 0, 0);
                (lights.Rate, lights.Duration, lights.Speed, lights.Shape, lights.SizeOverLife, lights.ColorOverLife) =
                    ((count / _time, count / _time), 0.9f * _time, (1.1f / _time, 1.1f / _time), new() { Kind = "Disc", Radius = 0.22f * _size }, _swell, _soft);
            }
        }

        public void Pillar()
        {
            // Both layers are light and stand behind the unit. A dark one would hide the tile, and one in front the unit that arrives there or is struck.
            foreach (var (wide, tone) in new[] { (2.3f, _color.WithAlpha(0.4f)), (0.6f, _color.Light(0.5f).WithAlpha(0.6f)) })
            {
                var pillar = Layer("Pillar", Spot.Column, true, 1, (6.2f, 6.2f), (0.85f, 0.85f), tone, 3.0f, Behind);
                (pillar.WidthFactor, pillar.SizeOverLife, pillar.ColorOverLife) = (wide / 4, new((0, 0.7f), (0.2f, 1), (1, 1.02f)), Fade(0, 0.1f, 0.4f));
            }
        }

        public void Dome()
        {
            var dome = Layer("Dome", Spot.Ring, true, 1, (4.8f, 4.8f), (0.9f, 0.9f), _color, 1.75f);
            (dome.SizeOverLife, dome.ColorOverLife) = (new((0, 0.55f), (0.14f, 1.06f), (0.24f, 1), (1, 1.02f)), Fade(0, 0.08f, 0.7f));
            var body = Layer("Body", Spot.Ring, false, 1, (4.8f, 4.8f), (0.9f, 0.9f), _deep.WithAlpha(0.55f), 1.75f, Behind);
            (body.SizeOverLife, body.ColorOverLife) = (dome.SizeOverLife, dome.ColorOverLife);
        }

        /// <summary>Adds a shot: a body in the shape of its element, and a pointed tail.</summary>
        public void Comet()
        {
            ShotBody.AddTo(_root.Transform, _element, false, _size, OverMarks + 3);
            var tail = Layer("Tail", _matter is Spot.Rock or Spot.Splat or Spot.Rune ? _spark : _matter, false, 0, (0.22f, 0.5f), (0.15f, 0.32f), _hot.Light(0.2f), 0);
            (tail.Rate, tail.Duration, tail.Space, tail.Speed, tail.Shape, tail.SizeOverLife, tail.Angle, tail.Spin) =
                ((40, 40), 0.6f * _time, ParticleSpace.World, (0.2f, 0.8f), new() { Radius = 0.12f * _size }, _shrink, (0, 360), (-200, 200));
            foreach (var (wide, time, tone, order) in new[] { (0.95f, 0.2f, _hot, 0), (0.45f, 0.14f, _hot.Light(0.7f), 1) }) Path(wide, time, tone, order);
        }

        /// <summary>Adds what an object leaves behind that flies by its own fire: a short flame and a trail of smoke. The object itself stays free.</summary>
        public void Wake()
        {
            foreach (var (wide, time, tone, order) in new[] { (0.62f, 0.13f, Color.Rgb(0xFF8A2A), -1), (0.32f, 0.1f, Color.Rgb(0xFFE27A), 0) }) Path(wide, time, tone, order);
            var smoke = Puffs(0, (0.45f, 0.85f), (0.35f, 0.6f), 0);
            (smoke.Rate, smoke.Duration, smoke.Space, smoke.Speed, smoke.Shape, smoke.Ahead, smoke.SortingOrder) =
                ((38, 38), 0.6f * _time, ParticleSpace.World, (0.1f, 0.5f), new() { Radius = 0.1f * _size }, 0, -3);
            // Smoke in the colour of the ground would not be seen on it.
            (smoke.Color, smoke.SharedMaterial) = ((Color.Rgb(0xC0C4D2).WithAlpha(0.9f), Color.Rgb(0xE2E4EC).WithAlpha(0.9f)), EffectPictures.Get(Spot.Fume, false));
        }

        /// <summary>Adds the thin light behind an object that has been thrown or shot.</summary>
        public void Streak()
        {
            foreach (var (wide, time, tone, order) in new[] { (0.6f, 0.17f, _hot, -1), (0.28f, 0.12f, _hot.Light(0.8f), 0) }) Path(wide, time, tone, order);
        }

        private void Path(float wide, float time, Color tone, int order)
        {
            var path = Add<TrailRenderer>("Path");
            (path.Time, path.Width, path.Taper, path.SharedMaterial, path.SortingOrder) = (time * _time, wide * _size, 1, Materials.Mark, order);
            path.Color = new((0, tone), (0.5f, tone.WithAlpha(0.7f)), (1, tone.WithAlpha(0)));
        }

        /// <summary>Adds a bullet with a thin streak of light behind it.</summary>
        public void Tracer(float aside, float ahead, float scale)
        {
            var shot = New("Tracer");
            shot.Transform.SetParent(_root.Transform, false);
            shot.Transform.LocalPosition = new Vector3(aside, 0, ahead) * _size;
            ShotBody.AddTo(shot.Transform, _element, true, scale * _size, OverMarks + 3);
            var tracer = shot.Add<EffectTracer>();
            (tracer.Length, tracer.Lines) = (3.4f * scale * _size, new LineRenderer[2]);
            foreach (var (i, (wide, tone)) in new[] { (0.62f, _hot), (0.3f, _hot.Light(0.85f)) }.Index())
            {
                var line = tracer.Lines[i] = Add<LineRenderer>("Line");
                (line.Width, line.Taper, line.SharedMaterial, line.SortingOrder, line.Points) = (wide * scale * _size, 1, Materials.Mark, i, new Vector3[3]);
                line.Color = new((0, tone), (0.5f, tone.WithAlpha(0.8f)), (1, tone.WithAlpha(0)));
            }
        }

        /// <summary>Adds a thin ray that reaches back to the weapon and fades there.</summary>
        public void Lance()
        {
            foreach (var (i, (wide, time, tone)) in new[] { (0.95f, 0.3f, Palette.Ink.Mix(_deep, 0.3f)), (0.7f, 0.29f, _hot), (0.34f, 0.28f, Color.White) }.Index())
            {
                var path = Add<TrailRenderer>("Path");
                (path.Time, path.Width, path.Taper, path.SharedMaterial, path.SortingOrder) = (time * _time, wide * _size, 0.8f, Materials.Mark, i);
                path.Color = new((0, tone), (0.6f, tone), (1, tone.WithAlpha(0)));
            }
        }

        /// <summary>Adds a heavy ball that leaves smoke behind.</summary>
        public void Ball()
        {
            foreach (var (wide, tone, order) in new[] { (1.9f, Palette.Ink, 2), (1.5f, Color.Rgb(0x4A4E60), 3), (0.7f, _hot.Light(0.5f), 4) })
            {
                var ball = Layer("Ball", order == 4 ? Spot.Orb : Spot.Puff, false, 0, (wide, wide), (0.05f, 0.05f), tone, 0);
                (ball.Rate, ball.Duration, ball.ColorOverLife, ball.SizeOverLife, ball.SortingOrder) = ((60, 60), 0.6f * _time, null, null, order);
            }
            var smoke = Puffs(0, (0.6f, 1), (0.3f, 0.45f), 0);
            (smoke.Rate, smoke.Duration, smoke.Space, smoke.Speed, smoke.Shape) = ((34, 34), 0.6f * _time, ParticleSpace.World, (0.1f, 0.4f), new() { Radius = 0.1f * _size });
        }

        public void Ray()
        {
            var ray = _root.Add<EffectRay>();
            (ray.Seconds, ray.Lines) = (0.55f * _time, new LineRenderer[6]);
            for (var i = 0; i < ray.Lines.Length; i++)
            {
                var line = Add<LineRenderer>("Line");
                // The lines are an edge, the body, its light, its core, and thin flickering lines around them.
                (line.Width, line.SharedMaterial, line.SortingOrder) = (_size * (i switch { 0 => 0.95f, 1 => 0.7f, 2 => 0.45f, 3 => 0.2f, _ => 0.14f }), i < 2 ? Materials.Mark : Materials.Glow, i < 2 ? i - 2 : 1);
                var tone = i switch { 0 => Palette.Ink.Mix(_deep, 0.35f).WithAlpha(0.9f), 1 => _hot, 2 => _hot.WithAlpha(0.3f), 3 => _hot.Light(0.5f).WithAlpha(0.8f), _ => _hot.Light(0.2f).WithAlpha(0.6f) };
                line.Color = new((0, tone), (1, tone));
                line.Points = new Vector3[i < 4 ? 2 : 14];
                ray.Lines[i] = line;
            }
            var end = New("End").Transform;
            end.SetParent(_root.Transform, false);
            (end.LocalPosition, ray.End) = (new(0, 0, 5 * _size), end);
            foreach (var (at, wide) in new[] { (_root.Transform, 0.9f), (end, 1.2f) })
            {
                var glow = Layer("Glow", Spot.Glow, true, 1, (wide, wide), (0.55f, 0.55f), _color, 0);
                glow.Transform.SetParent(at, false);
                (glow.SizeOverLife, glow.ColorOverLife) = (_swell, Fade(0, 0, 0.7f));
                var star = Layer("Star", Spot.Rays, true, 1, (wide * 0.7f, wide * 0.7f), (0.55f, 0.55f), _hot, 0);
                star.Transform.SetParent(at, false);
                (star.SizeOverLife, star.ColorOverLife, star.Spin) = (_swell, Fade(0, 0, 0.7f), (240, 240));
            }
        }

        public void Fall()
        {
            var drops = Layer("Drops", Spot.Streak, true, 0, (0.5f, 0.7f), (0.36f, 0.36f), _pale, 9);
            (drops.Rate, drops.Duration, drops.Speed, drops.Shape, drops.Stretch, drops.SizeOverLife, drops.ColorOverLife) =
                ((16 / _time, 16 / _time), 0.8f * _time, (-24 * _size / _time, -24 * _size / _time), new() { Kind = "Disc", Radius = 1.9f * _size }, 0.05f, null, null);
            drops.Color = (_color, _pale);
            foreach (var (name, spot, wide) in new[] { ("Hits", Spot.Rays, 1.7f), ("Rings", Spot.Wave, 2.0f) })
            {
                var hits = Layer(name, spot, spot == Spot.Rays, 0, (wide * 0.7f, wide), (0.24f, 0.32f), spot == Spot.Rays ? _pale : _color, spot == Spot.Rays ? 0.3f : 0.08f);
                (hits.StartDelay, hits.Rate, hits.Duration, hits.Shape, hits.Angle, hits.Flat, hits.ColorOverLife) =
                    (0.34f * _time, (16 / _time, 16 / _time), 0.8f * _time, new() { Kind = "Disc", Radius = 1.9f * _size }, (0, 360), spot == Spot.Wave, _flash);
                hits.SizeOverLife = spot == Spot.Rays ? _pop : _spread;
            }
            var chips = Layer("Chips", _matter, false, 0, (0.26f, 0.5f), (0.35f, 0.6f), _color, 0.2f);
            (chips.StartDelay, chips.Rate, chips.Duration, chips.Speed, chips.Gravity, chips.Shape, chips.Angle, chips.Spin, chips.SizeOverLife) =
                (0.34f * _time, (26 / _time, 26 / _time), 0.8f * _time, (2.5f * _size, 5 * _size), 11 * _size, new() { Kind = "Cone", Angle = 50, Radius = 1.6f * _size }, (0, 360), (-200, 200), _shrink);
        }

        public void Shade()
        {
            var spot = Layer("Shade", Spot.Glow, false, 1, (5.0f, 5.0f), (0.9f, 0.9f), Palette.Ink.Mix(_deep, 0.4f).WithAlpha(0.8f), 0.07f);
            (spot.Flat, spot.SizeOverLife, spot.ColorOverLife) = (true, _grow, Fade(0, 0.15f, 0.6f));
            var arms = Layer("Arms", Spot.Smoke, false, 0, (0.6f, 1.1f), (0.5f, 0.8f), Palette.Ink.Mix(_color, 0.45f).WithAlpha(0.7f), 0.2f, Behind);
            (arms.Rate, arms.Duration, arms.Speed, arms.Shape, arms.Angle, arms.Spin, arms.SizeOverLife, arms.ColorOverLife) =
                ((20 / _time, 20 / _time), 0.6f * _time, (1.6f * _size, 3.2f * _size), new() { Kind = "Ring", Radius = 1.3f * _size }, (0, 360), (-70, 70), _shrink, _soft);
        }

        public void Flock()
        {
            var birds = Layer("Birds", Spot.Bird, false, 0, (1.5f, 2.5f), (0.8f, 1.0f), Palette.Ink.Mix(_color, 0.62f), 2.2f);
            birds.Transform.LocalPosition = new Vector3(-3.0f, 2.4f, 0) * _size;
            birds.Transform.LocalAngles = new(0, 0, -78);
            (birds.Rate, birds.Duration, birds.Speed, birds.Shape, birds.Angle, birds.Spin, birds.SizeOverLife, birds.ColorOverLife) =
                ((20 / _time, 20 / _time), 0.6f * _time, (6.0f * _size / _time, 8.5f * _size / _time), new() { Kind = "Cone", Angle = 9, Radius = 1.1f * _size }, (-24, 8), (-30, 30), _swell, _soft);
            birds.Space = ParticleSpace.World;
            var light = Layer("Light", _spark == Spot.Streak ? Spot.Orb : _spark, true, 0, (0.2f, 0.42f), (0.5f, 0.8f), _color, 1.6f);
            (light.Rate, light.Duration, light.Shape, light.Speed, light.SizeOverLife) = ((18 / _time, 18 / _time), 0.9f * _time, new() { Kind = "Sphere", Radius = 1.6f * _size }, (0.2f, 0.8f), _shrink);
        }

        /// <summary>Adds the way of a weapon, which comes from the attacker and passes who is struck.</summary>
        public void Cut(Blow blow, float up = 1.25f)
        {
            if (!_flat)
            {
                WeaponArc.AddTo(_root.Transform, blow, _element != Element.Steel ? _hot : blow == Blow.Slam ? Color.Rgb(0xFFC23C) : Color.Rgb(0x74B4EC), up, _size, _time);
                return;
            }
            foreach (var (angle, delay, wide) in new[] { (35f, 0f, 4.7f), (205f, 0.13f, 4.2f) })
                foreach (var (glows, scale, tone) in new[] { (false, 1.07f, Palette.Ink.Mix(_deep, 0.3f)), (false, 1f, _color), (true, 0.97f, _hot.Light(0.3f).WithAlpha(0.45f)) })
                {
                    var cut = Layer("Cut", Spot.Crescent, glows, 1, (wide * scale, wide * scale), (0.24f, 0.24f), tone, 1.6f);
                    (cut.StartDelay, cut.Duration, cut.Angle, cut.Spin, cut.SizeOverLife, cut.ColorOverLife) =
                        (delay * _time, 0.05f, (angle, angle), (620 / _time, 620 / _time), new((0, 0.7f), (0.4f, 1), (1, 1.08f)), Fade(0, 0, 0.45f));
                }
        }
    }
}

/// <summary>Removes an effect once its last particle is gone.</summary>
public sealed class EffectEnd : KalnClient.ReturningEffect
{
    /// <summary>Whether the effect is only switched off at its end, so that it plays again when it is switched on.</summary>
    public bool Keep;

    [Setting] private ParticleSystem[] _systems = [];

    protected override void OnCreated() => _systems = GetInChildren<ParticleSystem>(true);

    protected override void OnLateFrame()
    {
        foreach (var system in _systems)
            if (system != null && system.Alive(false)) return;
        if (Keep) SceneObject.SetActive(false);
        else KalnClient.EffectPool.Release(SceneObject);
    }
}

/// <summary>A flickering ray from the object to its child "End".</summary>
public sealed class EffectRay : Behaviour
{
    private const float Flicker = 0.045f;

    [Setting] internal LineRenderer[] Lines = [];
    [Setting] internal Transform? End;
    [Setting] internal float Seconds = 0.5f;
    private float _since, _drawn = -1;

    protected override void OnEnabled() => (_since, _drawn) = (0, -1);

    protected override void OnLateFrame()
    {
        _since += Clock.Delta;
        var (from, to) = (Transform.Position, End is { } end && end != null ? end.Position : Transform.Position);
        var (away, shown) = (to - from, Math.Clamp(MathF.Min(_since / 0.06f, (Seconds - _since) / 0.16f), 0, 1));
        var side = Vector3.Cross(away, Vector3.UnitY) is var s && s.LengthSquared() > 1e-6f ? Vector3.Normalize(s) : Vector3.UnitX;
        var up = away.LengthSquared() > 1e-6f ? Vector3.Normalize(Vector3.Cross(side, away)) : Vector3.UnitY;
        var again = _since - _drawn > Flicker;
        if (again) _drawn = _since;
        for (var i = 0; i < Lines.Length; i++)
        {
            var line = Lines[i];
            line.Enabled = shown > 0;
            var points = line.Points;
            if (points.Length == 2) { (points[0], points[1]) = (from, from + away * Math.Clamp(_since / 0.08f, 0, 1)); continue; }
            if (!again) continue;
            for (var k = 0; k < points.Length; k++)
            {
                var t = k / (points.Length - 1f);
                var wild = MathF.Min(1, MathF.Min(t, 1 - t) * 6) * 0.55f;
                points[k] = from + away * t + side * Rng.Range(-wild, wild) + up * Rng.Range(-wild, wild);
            }
        }
    }
}

/// <summary>A streak of light behind a shot. It is as long at any speed and frame rate, and runs into the place that the shot strikes.</summary>
public sealed class EffectTracer : Behaviour
{
    private const float Tip = 0.12f, Vanishes = 14;

    [Setting] internal LineRenderer[] Lines = [];
    [Setting] internal float Length;
    private Vector3 _head, _tail;
    private bool _isNew;

    protected override void OnEnabled() => _isNew = true;

    protected override void OnLateFrame()
    {
        var head = Transform.Position;
        if (_isNew) (_head, _tail, _isNew) = (head, head, false);
        if (head == _head) _tail = Vector3.Lerp(_tail, head, MathF.Min(1, Vanishes * Clock.Delta));
        _head = head;
        var (way, far) = (head - _tail, Vector3.Distance(head, _tail));
        if (far > Length) _tail = head - way * (Length / far);
        for (var i = 0; i < Lines.Length; i++)
        {
            Lines[i].Enabled = far > Tip;
            // The dark edge also goes around the tip.
            var tip = far > Tip ? head - way * (i * Tip / far) : head;
            (Lines[i].Points[0], Lines[i].Points[1], Lines[i].Points[2]) = (tip, (tip + _tail) / 2, _tail);
        }
    }
}

/// <summary>A lightning that strikes with a falling object: a jagged line with a glow and a branch, which reaches from the sky down to the object.</summary>
public sealed class EffectBolt : Behaviour
{
    private const float High = 11, Foot = 2, Wild = 0.75f, Flicker = 0.08f;
    private const int Joints = 9, Fork = 4, Branch = 2;
    private static readonly float[] _wide = [2.0f, 0.72f, 0.42f, 0.32f];

    [Setting] private LineRenderer[] _lines = [];
    private readonly Vector2[] _wild = new Vector2[Joints];
    private float _drawn = -1;

    /// <param name="body">The object, whose scale is also that of the lightning.</param>
    internal static void AddTo(Transform body, Element element)
    {
        var color = Palette.Of(element);
        body.SceneObject.Add<EffectBolt>()._lines = [.. new[] { color.WithAlpha(0.35f), color, color, color.Light(0.85f) }.Select((tone, i) =>
        {
            SceneObject part = new("Line");
            part.Transform.SetParent(body, false);
            var line = part.Add<LineRenderer>();
            (line.SharedMaterial, line.Taper, line.SortingOrder, line.Color) = (i == 0 ? Materials.Glow : Materials.Mark, i == Branch ? 1 : 0.5f, 6 + i, new((0, tone.WithAlpha(0)), (0.2f, tone), (1, tone)));
            return line;
        })];
    }

    protected override void OnEnabled()
    {
        _drawn = -1;
        foreach (var line in _lines) line.Points = [];
    }

    protected override void OnLateFrame()
    {
        if (Transform.Parent is not { } root) return;
        if (_drawn < 0 || Clock.Now - _drawn > Flicker)
        {
            _drawn = Clock.Now;
            for (var i = 0; i < Joints - 1; i++) _wild[i] = new((i % 2 == 0 ? 1 : -1) * Rng.Range(0.1f, 1) * Wild, Rng.Range(-0.4f, 0.4f));
        }
        var (low, size) = (Transform.LocalPosition.Y - Foot, Transform.LocalScale.X * root.WorldScale.X);
        var way = new Vector3[Joints];
        // It grows downwards: what lies below the object isn't drawn yet.
        for (var i = 0; i < Joints; i++) way[i] = High * (1 - (i + _wild[i].Y) / (Joints - 1)) is var high && high > low ? root.ToWorld(new(_wild[i].X, high, 0)) : i > 0 ? way[i - 1] : root.ToWorld(new(0, low, 0));
        var aside = root.ToWorld(new(_wild[Fork].X > 0 ? 1.6f : -1.6f, 0, 0)) - root.Position;
        Vector3[] branch = low > 1 ? [] : [way[Fork], way[Fork + 1] + aside * 0.55f, way[Fork + 1] * 0.4f + way[Fork + 2] * 0.6f + aside * 0.5f, way[Fork + 3] + aside];
        for (var i = 0; i < _lines.Length; i++) (_lines[i].Points, _lines[i].Width) = (i == Branch ? branch : way, _wide[i] * size);
    }
}
