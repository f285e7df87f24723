using Engine;
using Engine.Views;

namespace Art;

/// <summary>The states that last on a unit, the most urgent first. The first group affects its will, the second its body. A unit shows one of each.</summary>
public enum State { Stunned, Possessed, Taunted, Cursed, Hidden, Bonded, Bound, Burning, Frozen, Poisoned, Bleeding, Shielded, Marked, Raging, Mending, Stronger, Weaker }

/// <summary>
/// Makes the signs of states. The shape tells the state, the colour its element; all have an edge of ink. Rings and hexagons on the ground are left to the sides. As the signs stay for rounds, they are small and stand at the bars, lie on the ground, or rise behind the figure.
/// </summary>
public static class StateArt
{
    private const State LastOfWill = State.Bonded;

    public static bool IsOfWill(State state) => state <= LastOfWill;

    /// <summary>Returns the usual element of a state, for states that do not get one from their ability.</summary>
    public static Element ElementOf(State state) => state switch
    {
        State.Stunned or State.Stronger => Element.Holy, State.Possessed or State.Cursed or State.Weaker => Element.Psychic, State.Bleeding or State.Raging => Element.Blood,
        State.Burning or State.Taunted or State.Marked => Element.Fire, State.Frozen => Element.Cold, State.Poisoned => Element.Toxic, State.Shielded or State.Bonded => Element.Plasma, State.Mending => Element.Nature,
        _ => Element.Steel,
    };

    /// <summary>The small picture of a state, which stands at the bars.</summary>
    public static Sprite Icon(State state, Element element) => IconArt.Mark(state switch
    {
        State.Stunned => "star", State.Possessed or State.Cursed => "devil", State.Taunted or State.Marked => "target", State.Hidden => "hidden", State.Bonded => "link", State.Bound => "lock",
        State.Burning => "fire", State.Frozen => "snow", State.Poisoned => "flask", State.Bleeding => "drop", State.Shielded => "shield", State.Mending => "plus", State.Weaker => "less", _ => "up",
    }, element);

    /// <summary>Makes the sign of a state, which has to be put below a unit's container and stays until <see cref="StateSign.Leave"/>.</summary>
    /// <param name="height">The height of the figure; 1 is the usual one.</param>
    public static SceneObject Get(State state, Element element, float height = 1)
    {
        var root = new SceneObject($"{state} ({element})");
        root.SetActive(false);
        var sign = root.Add<StateSign>();
        var color = state == State.Stunned ? Palette.Gold : Palette.Of(element);
        var dark = Palette.Ink.Mix(color, 0.35f);
        // A sight on the ground, or flames or ice around the feet, say it all.
        if (state is not (State.Marked or State.Burning or State.Frozen)) sign.Badge = Icon(state, element);
        if (state == State.Raging) sign.Beats = 0.14f;
        switch (state)
        {
            case State.Possessed or State.Cursed: Ground(Spot.Swirl, 4.5f, dark, 50); break;
            case State.Hidden: Ground(Spot.Glow, 6.4f, Palette.Ink, 0); Rise(Spot.Smoke, 6, 1.2f, Palette.Ink.Mix(color, 0.3f).WithAlpha(0.75f), 0.8f); break;
            case State.Burning: Pit(); Burn(); break;
            case State.Frozen: Ground(Spot.Ice, 3.6f, color.Light(0.6f), 0); Freeze(); break;
            case State.Poisoned: Ground(Spot.Splat, 4.8f, color.Dark(0.3f).WithAlpha(0.6f), 0); Rise(Spot.BubbleSign, 4, 0.9f, color, 1.9f); break;
            case State.Bleeding: Ground(Spot.Splat, 4.4f, color.Dark(0.3f).WithAlpha(0.6f), 0); break;
            case State.Marked: MarkArt.Sight().Transform.SetParent(root.Transform, false); break;
            case State.Raging: Ground(Spot.Glow, 6, color, 0); break;
        }
        return root;

        ParticleSystem Piece(Spot spot, float wide, Color tone, Vector3 at, float ahead)
        {
            var piece = Part(spot, tone, ahead);
            piece.Transform.LocalPosition = at;
            (piece.Burst, piece.Rate, piece.Duration, piece.Life, piece.Size) = (1, default, 0.05f, (StateSign.Stays, StateSign.Stays), (wide, wide));
            return piece;
        }

        void Ground(Spot spot, float wide, Color tone, float spin)
        {
            // The mark is transparent, as the colour of the side has to shine through.
            var mark = Piece(spot, wide, tone.WithAlpha(tone.A * spot switch { Spot.Ice => 0.22f, Spot.Glow => 0.38f, Spot.Splat => 0.5f, _ => 0.85f }), new(0, 0.09f, 0), 0);
            (mark.Flat, mark.Spin, mark.SortingOrder) = (true, (spin, spin), -2);
        }

        // Adds low crystals at both sides of the feet that lean outwards. They have no edge of ink, which would run into those of the neighbours.
        void Freeze()
        {
            foreach (var (x, z, wide) in new[] { (-1.2f, -0.5f, 1f), (-0.85f, -0.8f, 0.7f), (1.2f, -0.6f, 0.9f) })
                Piece(Spot.Shard, wide * height, color.Light(0.45f), new Vector3(x, wide * 0.35f, z) * height, 0).Angle = (-14 * x, -14 * x);
        }

        // The ground glows within the rim, which keeps the colour of the side.
        void Pit()
        {
            var pit = Piece(Spot.Glow, 4.4f, Color.Rgb(0xFF8A2E), new(0, 0.09f, 0), 0);
            (pit.Flat, pit.SortingOrder) = (true, 1);
        }

        void Burn()
        {
            // The sign scales its own parts.
            var (part, fires) = (new SceneObject("Burning"), new SceneObject("Fires"));
            part.Transform.SetParent(root.Transform, false);
            fires.Transform.SetParent(part.Transform, false);
            fires.Transform.LocalScale = new(height);
            Hearths.AddTo(fires, isOnUnit: true, StateSign.Stays);
        }

        // Adds particles that rise behind the figure: the state lasts, and must not hide its unit for so long.
        void Rise(Spot spot, float rate, float wide, Color tone, float speed)
        {
            var many = Part(spot, tone, -1.5f);
            many.Transform.LocalPosition = new(0, 0.4f, 0);
            (many.Loop, many.Duration, many.Rate, many.Life, many.Speed, many.Size) = (true, 1, (rate, rate), (0.75f, 1.05f), (speed, speed * 1.2f), (wide * 0.75f, wide * 1.1f));
            (many.Shape, many.Color, many.SizeOverLife) = (new() { Kind = "Ring", Radius = 1.2f }, (tone, tone.Light(0.2f)), new((0, 0), (0.2f, 1), (0.7f, 1), (1, 0)));
        }

        ParticleSystem Part(Spot spot, Color tone, float ahead)
        {
            var part = new SceneObject(spot.ToString());
            part.Transform.SetParent(root.Transform, false);
            var particles = part.Add<ParticleSystem>();
            (particles.SharedMaterial, particles.Max, particles.Speed, particles.Shape, particles.Color, particles.Ahead) = (EffectPictures.Get(spot, false), 24, default, new(), (tone, tone), ahead);
            return particles;
        }
    }
}

/// <summary>Lets a sign pop up, move and disappear.</summary>
public sealed class StateSign : Behaviour
{
    internal const float Stays = 1e6f;
    private const float Pops = 0.22f, Goes = 0.18f, BeatsPerSecond = 1.6f;

    /// <summary>The part of its size by which the sign grows and shrinks.</summary>
    public float Beats;

    /// <summary>The picture that tells the state, which stands at the unit's bars; null for states without one.</summary>
    public Sprite? Badge;
    private float _age, _left = -1;

    public void Leave() => _left = _left < 0 ? Goes : _left;

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        if (_left >= 0 && (_left -= Clock.Delta) <= 0)
        {
            Destroy(SceneObject);
            _left = float.MaxValue;
            return;
        }
        var (pop, size) = (MathF.Min(1, _age / Pops), 1f);
        if (pop < 1) size = pop < 0.6f ? pop / 0.6f * 1.3f : 1.3f - (pop - 0.6f) / 0.4f * 0.3f;
        else if (Beats > 0) size += Beats * MathF.Max(0, MathF.Sin(_age * BeatsPerSecond * MathF.Tau));
        if (_left >= 0) size *= MathF.Min(1, _left / Goes);
        // Each part grows at its own place.
        foreach (var part in Transform)
            if (part.LocalScale.X != size) part.LocalScale = new(MathF.Max(size, 0.001f));
    }
}
