using Engine;

namespace Art;

// Faces, which have to be read in thirty pixels: one strong feature each
internal partial class UnitBuilder
{
    private static readonly Paint _hair = new(Color.Rgb(0x6B3A22), 0.05f), _grey = new(Color.Rgb(0xF3EEE2), 0.05f), _ink = new(Color.Rgb(0x2E1C26), FigurePaint.Clean);

    /// <summary>What shines behind a mask or in an evil eye.</summary>
    private Paint Spark => new(Color.Rgb(_look.IsMean ? 0xFFD23C : 0x7CF2FF), 0, 1);

    private Paint Brow => Sight == Eyes.Bushy ? _grey : new(IsBare ? _skin.Color.Dark(0.55f) : Color.Rgb(0x3E2A22), FigurePaint.Clean);

    private enum Mouth { None, Smile, Grin, Fang, Shout, Sneer }

    /// <summary>What is seen of eyes and brows: "Keen" ones are bright slits, "Faceted" ones large, orange and without brows, "Beady" ones small and dark, "Mad" ones without brows, "Patched" ones single, and "Bushy" ones small below white brows.</summary>
    private enum Eyes { Round, Keen, Faceted, Beady, Mad, Patched, Bushy }

    /// <summary>Common enemies, of whom many stand together, differ in their eyes by trade and people.</summary>
    private Eyes Sight => (_look.Trade, _face) switch
    {
        (Trade.None, _) => Eyes.Round,
        (Trade.Digger, _) => Eyes.Beady,
        (_, Head.Insect) => Eyes.Faceted,
        (_, Head.Beard) or (Trade.Caster, _) => Eyes.Bushy,
        (Trade.Brawler, _) => Eyes.Patched,
        (Trade.Hunter or Trade.Gunner, _) or (_, Head.Orc) => Eyes.Keen,
        (Trade.Bomber, _) => Eyes.Mad,
        _ => Eyes.Round,
    };

    /// <summary>What a face tells. Each eye has a size of its own, and a share that its lid covers; the first one is nearer to the enemies.</summary>
    private readonly record struct Expression(Mouth Mouth, float Ahead = 1, float Behind = 1, float LidAhead = 0, float LidBehind = 0, bool HasMonocle = false);

    /// <summary>The expression by which a trade or a hero is known. Other heroes of one people differ in it.</summary>
    private Expression Told => _look switch
    {
        { Trade: Trade.Brawler } => new(Mouth.Shout, 0.92f, 0.92f),
        { Trade: Trade.Soldier } => new(Mouth.Sneer, 1.12f, 0.90f, 0, 0.55f),
        { Trade: Trade.Gunner } => new(Mouth.Sneer, 1.10f, 1.10f, 0.3f, 0.3f),
        { Trade: Trade.Marksman } => new(Mouth.Sneer, 1.24f, 0.80f, 0, 0.6f, HasMonocle: true),
        { Trade: Trade.Bomber } => new(Mouth.Grin, 1.32f, 0.84f),
        { Trade: Trade.Hunter } => new(Mouth.Fang, 0.94f, 0.94f),
        { Trade: Trade.Digger } => new(Mouth.Grin),
        { Trade: not Trade.None } => new(Mouth.Sneer, 1.16f, 0.96f),
        { Stature: Stature.Smith } => new(Mouth.Grin, 1.16f, 0.90f, 0, 0.5f),
        { Stature: Stature.Sage } => new(Mouth.Smile, 1.20f, 1.06f),
        { Stature: Stature.Mantis } => new(Mouth.None, 1.34f, 0.90f),
        { Stature: Stature.Knight or Stature.Ranger } => new(Mouth.Smile),
        { Stature: Stature.Pear } => new(Mouth.Fang),
        { Stature: Stature.Musketeer } => new(Mouth.Smile, 1.1f, 1.1f, 0, 0.6f),
        { Stature: Stature.Wardrobe } => new(Mouth.Grin, 0.9f, 0.9f),
        _ => (_look.Crest % 5) switch
        {
            0 => new(Mouth.Grin), 1 => new(Mouth.Smile, 1.1f, 1.1f, 0.45f, 0.45f), 2 => new(Mouth.Shout, 1.1f, 1.1f), 3 => new(Mouth.Smile, 1.2f, 0.9f, 0, 0.4f), _ => new(Mouth.Fang),
        },
    };

    /// <summary>The colour of the face around the eyes.</summary>
    private Paint Hide => _face switch { Head.Orc or Head.Beard => _skin, Head.Insect or Head.Bird => _helmet, _ => _visage };

    /// <summary>Builds a mouth. What is dark in it is seen from afar, and the teeth tell what it means.</summary>
    private void Speak(Mouth mouth, float y, float z)
    {
        Paint dark = new(Color.Rgb(0x4A1624), FigurePaint.Clean), teeth = new(Color.Rgb(0xFFFAEC), FigurePaint.Clean, 0.3f);
        using var place = _s.At(new(0, y, z), pitch: 12);
        switch (mouth)
        {
            case Mouth.Smile: _s.Horn(dark, 0.03f, 0.03f, [.. Enumerable.Range(-4, 9).Select(i => i / 4f).Select(x => new Vector3(x * 0.14f, x * x * 0.08f - 0.04f, 0.02f - x * x * 0.02f))]); break;
            case Mouth.Sneer: _s.Horn(dark, 0.04f, 0.04f, new(-0.14f, -0.05f, 0), new(0, 0.01f, 0.02f), new(0.14f, -0.03f, 0)); break;
            case Mouth.Grin or Mouth.Fang:
                _s.Plate(dark, 0.10f, 0.1f, 0, new(0, -0.12f), new(0.13f, -0.06f), new(0.19f, 0.07f), new(-0.19f, 0.07f), new(-0.13f, -0.06f));
                if (mouth == Mouth.Grin) _s.Block(teeth, new(0, -0.02f, 0.03f), 0.28f, 0.08f, 0.09f, 0.01f, 1.1f);
                else _s.Horn(teeth, 0.06f, 0.01f, new(0.09f, 0.07f, 0.05f), new(0.09f, -0.05f, 0.08f), new(0.08f, -0.14f, 0.08f));
                break;
            case Mouth.Shout:
                _s.Ball(dark, new(0, -0.03f, 0), 0.17f, 0.12f, 0.06f, 10);
                _s.Block(teeth, new(0, 0.02f, 0.03f), 0.20f, 0.06f, 0.08f, 0.01f);
                break;
        }
    }

    /// <summary>Builds the eyes, or what hides them, and what belongs to the face below them.</summary>
    private void Gaze(float x, float y, float z)
    {
        switch (_look.Mien)
        {
            case Mien.Visor or Mien.Slits when !_look.IsMean:
                // Large dark eyes in a light mask, with a light in each
                _s.Both(_ =>
                {
                    using var place = _s.At(new(x, y, z));
                    _s.Ball(_dark, default, 0.15f, 0.17f, 0.09f, 8);
                    _s.Ball(Spark, new(-0.01f, 0.01f, 0.07f), 0.08f, 0.09f, 0.05f, 6);
                });
                Speak(Told.Mouth, y - 0.26f, z - 0.02f);
                return;
            case Mien.Visor:
                _s.Ball(_dark, new(0, y + 0.02f, z - 0.12f), x + 0.17f, 0.13f, 0.21f, 12);
                _s.Ball(_glow, new(0, y + 0.02f, z + 0.02f), x + 0.04f, 0.055f, 0.11f, 10);
                return;
            case Mien.Slits:
                _s.Both(_ =>
                {
                    using var place = _s.At(new(x - 0.01f, y + 0.02f, z), roll: 28);
                    _s.Ball(_dark, default, 0.18f, 0.13f, 0.08f, 8);
                    _s.Ball(Spark, new(-0.02f, -0.01f, 0.06f), 0.115f, 0.065f, 0.05f, 8);
                });
                return;
            case Mien.Goggles:
                _s.Both(_ =>
                {
                    using var place = _s.At(new(x + 0.01f, y, z));
                    _s.Ball(_dark, default, 0.19f, 0.19f, 0.08f, 8);
                    _s.Ball(new(Color.Rgb(0xD8FAFF), 0, 0.7f), new(0, 0, 0.05f), 0.145f, 0.145f, 0.07f, 8);
                    _s.Ball(_dark, new(-0.01f, 0, 0.11f), 0.07f, 0.08f, 0.04f, 6);
                });
                return;
            case Mien.Moustache:
                _s.Both(_ => _s.Horn(_hair, 0.10f, 0.02f, new(0, y - 0.19f, z + 0.04f), new(0.16f, y - 0.22f, z + 0.04f), new(0.32f, y - 0.10f, z - 0.02f)));
                Nose(y, z);
                break;
            case Mien.Beard:
                using (_s.At(new(0, y - 0.20f, z - 0.02f), pitch: 8)) _s.Plate(_grey, 0.20f, 0.2f, 0.04f, new(0, -0.56f), new(0.22f, -0.28f), new(0.28f, 0.06f), new(-0.28f, 0.06f), new(-0.22f, -0.28f));
                Nose(y, z);
                break;
        }
        var told = Told;
        _s.Both(side =>
        {
            var isAhead = side > 0 != IsAhead(_look);
            var (size, lid) = isAhead ? (told.Ahead, told.LidAhead) : (told.Behind, told.LidBehind);
            using var place = _s.At(new(x, y, z), scale: size);
            switch (Sight)
            {
                case Eyes.Beady:
                    Bead(0.10f, 0.11f);
                    Frown(1, isAngry: true);
                    return;
                case Eyes.Faceted:
                    using (_s.At(default, roll: 24))
                    {
                        Orb(_ink, default, 0.17f, 0.14f, 0.07f, 8);
                        Orb(new(Color.Rgb(0xFF8238), 0, 0.8f), new(0, 0, 0.04f), 0.14f, 0.11f, 0.07f, 8);
                        Orb(new(Color.White, 0, 0.8f), new(-0.04f, 0.03f, 0.10f), 0.05f, 0.04f, 0.03f, 6);
                    }
                    return;
                case Eyes.Bushy:
                    using (_s.At(new(-0.01f, -0.02f, 0))) Bead(0.075f, 0.085f);
                    using (_s.At(new(0, 0.10f, 0.03f), roll: 14)) _s.Ball(Brow, default, 0.17f, 0.075f, 0.10f, 8);
                    return;
                case Eyes.Keen:
                    using (_s.At(default, roll: 16))
                    {
                        Orb(_ink, default, 0.155f, 0.085f, 0.06f, 8);
                        Orb(new(Color.Rgb(0xFFE36A), 0, 0.9f), new(0, -0.015f, 0.04f), 0.135f, 0.06f, 0.05f, 8);
                        Orb(_ink, new(-0.03f, -0.015f, 0.08f), 0.045f, 0.06f, 0.03f, 6);
                    }
                    return;
                case Eyes.Patched when !isAhead:
                    Orb(_ink, new(0, 0, 0.02f), 0.155f, 0.15f, 0.08f, 8);
                    _s.Horn(_ink, 0.028f, 0.028f, new(-0.24f, 0.20f, 0), new(0, 0.08f, 0.04f), new(0.20f, -0.02f, -0.08f));
                    return;
            }
            Eyeball(0, 0, 0, 1);
            if (lid > 0) Lid(lid);
            if (told.HasMonocle && isAhead) _s.Horn(_hilt, 0.038f, 0.038f, [.. Enumerable.Range(0, 11).Select(i => MathF.SinCos(i * MathF.Tau / 10)).Select(it => new Vector3(it.Cos * 0.18f, it.Sin * 0.18f, 0.08f))]);
        });
        // Jaws and beaks are mouths of their own.
        if (_face is not (Head.Insect or Head.Bird or Head.Beard) && _look.Mien != Mien.Moustache) Speak(told.Mouth, y - 0.25f, _look.Mien == Mien.Beard || _look.Stature == Stature.Smith ? z + 0.10f : z - 0.01f);
    }

    /// <summary>Builds a dark eye with a light in it.</summary>
    private void Bead(float wide, float high)
    {
        Orb(_dark, default, wide, high, 0.09f, 8);
        Orb(new(Color.White, 0, 0.8f), new(-0.3f * wide, 0.36f * high, 0.07f), 0.35f * wide, 0.32f * high, 0.03f, 6);
    }

    /// <summary>Builds the face of a figure on the board: round, so that it is also seen from the side, with its helmet around it.</summary>
    private void Face(float wide)
    {
        _s.Ball(_visage, new(0, -0.06f, 0.15f), wide, 0.31f, 0.33f, 14);
        if (_face == Head.Lens)
        {
            Eyeball(0, 0.04f, 0.42f, 1.7f);
            Speak(Told.Mouth, -0.29f, 0.36f);
        }
        else Gaze(wide - 0.145f, -0.03f, 0.41f);
    }

    private void Iris() => _s.Ball(new(Color.Rgb(0xE8862E), 0.1f, 0.3f), new(0, 0.01f, 0.50f), 0.17f, 0.18f, 0.07f, 10);

    private void Nose(float y, float z) => Orb(_visage with { Color = _visage.Color.Mix(Color.Rgb(0xD8714E), 0.45f) }, new(0, y - 0.10f, z + 0.06f), 0.10f, 0.10f, 0.10f, 8);

    /// <summary>Builds a ball of a face. Whoever speaks fills half the screen with his own, where the few corners that are enough for the board would be seen.</summary>
    private void Orb(Paint paint, Vector3 at, float x, float y, float z, int sides)
    {
        if (_isOnBoard)
        {
            _s.Ball(paint, at, x, y, z, sides);
            return;
        }
        using var place = _s.At(at);
        _s.Loft(paint, 18, [.. Enumerable.Range(-4, 9).Select(i => MathF.SinCos(i * MathF.PI / 8.6f)).Select(it => new Ring(it.Sin * y, it.Cos * x, it.Cos * z))]);
    }

    /// <summary>Builds an eye with its lid or brow: a bare ball would only stare.</summary>
    private void Eyeball(float x, float y, float z, float size)
    {
        using var place = _s.At(new(x, y, z), scale: size);
        var isAngry = _look.IsMean || _look.Mien == Mien.Angry;
        Orb(new(isAngry && size <= 1 ? Color.Rgb(0xFFF0B0) : Color.White, 0, _isSmall ? 0.75f : 0.3f), default, 0.145f, 0.15f, 0.08f, 8);
        Orb(_isSmall ? _dark : new(_dark.Color.Dark(0.4f)), new(x > 0 ? -0.02f : 0, -0.02f, 0.065f), isAngry ? 0.07f : 0.08f, isAngry ? 0.085f : 0.09f, 0.05f, 6);
        if (Sight != Eyes.Mad && (_face != Head.Bird || isAngry)) Frown(size, isAngry);
    }

    private void Frown(float size, bool isAngry)
    {
        // A single eye is so large that the brow of a usual one would cover half of it.
        var (high, wide, thick, deep, slant) = size > 1 ? (0.125f, 0.27f, 0.045f, 0.09f, 12) : isAngry ? (0.08f, 0.34f, 0.09f, 0.17f, 26) : (0.125f, 0.27f, 0.055f, 0.17f, 7);
        using var brow = _s.At(new(0, high, 0), roll: slant);
        _s.Block(Brow, default, wide, thick, deep, 0.02f);
    }

    /// <summary>Builds a lid that covers a share of the eye from above.</summary>
    private void Lid(float share) => _s.Loft(Hide with { Color = Hide.Color.Dark(0.14f) }, _isOnBoard ? 12 : 18, [.. Enumerable.Range(0, 5).Select(i => float.Lerp(0.15f - 0.30f * share, 0.165f, i / 4f))
        .Select(y => MathF.Sqrt(1.02f - y * y / (0.165f * 0.165f)) is var round ? new Ring(y, 0.155f * round, 0.125f * round) : default)]);

    /// <summary>Builds a pointed ear. Those of small people are as wide as their heads.</summary>
    private void Ear()
    {
        if (_look.Build == Build.Small) _s.Horn(_skin, 0.17f, 0.02f, new(0.26f, 0.02f, -0.02f), new(0.52f, 0.14f, -0.06f), new(0.78f, 0.24f, -0.14f));
        else _s.Horn(_skin, 0.10f, 0.02f, new(0.28f, 0.02f, 0), new(0.46f, 0.10f, -0.05f), new(0.62f, 0.08f, -0.12f));
    }
}
