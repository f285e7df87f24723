using Engine;

namespace Art;

// Faces, which have to be read in thirty pixels: one strong feature each
internal partial class UnitBuilder
{
    private static readonly Paint _hair = new(Color.Rgb(0x6B3A22), 0.05f), _grey = new(Color.Rgb(0xF3EEE2), 0.05f);

    /// <summary>What shines behind a mask or in an evil eye.</summary>
    private Paint Spark => new(Color.Rgb(_look.IsMean ? 0xFFD23C : 0x7CF2FF), 0, 1);

    private Paint Brow => IsBare ? _skin with { Color = _skin.Color.Dark(0.55f) } : new(Color.Rgb(0x3E2A22), 0.05f);

    /// <summary>Builds the eyes, or what hides them, and what belongs to the face below them.</summary>
    private void Gaze(float x, float y, float z)
    {
        switch (_look.Mien)
        {
            case Mien.Visor:
                // It reaches around to the temples, as most figures are seen from the side.
                _s.Loft(_visage, 12, new(y - 0.20f, 0.37f, 0.38f, 3, Dz: 0.07f), new(y + 0.16f, 0.37f, 0.38f, 3, Dz: 0.07f));
                _s.Loft(Spark, 12, new(y - 0.08f, 0.38f, 0.39f, 3, Dz: 0.10f), new(y + 0.05f, 0.38f, 0.39f, 3, Dz: 0.10f));
                return;
            case Mien.Slits:
                _s.Both(_ => { using (_s.At(new(x + 0.01f, y, z), roll: 24)) _s.Block(Spark, new(0, -0.05f, 0), 0.24f, 0.12f, 0.12f, 0.02f); });
                return;
            case Mien.Goggles:
                _s.Block(_dark, new(0, y - 0.06f, z - 0.06f), 0.62f, 0.12f, 0.10f, 0.02f);
                _s.Both(_ => { _s.Ball(_dark, new(x + 0.01f, y, z), 0.155f, 0.155f, 0.10f, 8); _s.Ball(Spark with { Glow = 0.6f }, new(x + 0.01f, y, z + 0.07f), 0.10f, 0.10f, 0.06f, 8); });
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
        _s.Both(_ => Eyeball(x, y, z, 1));
        if (!_isSmall && _look.Mien < Mien.Visor && !IsBare && _face is not (Head.Bird or Head.Beard or Head.Mask)) Features(y, z);
    }

    private void Nose(float y, float z) => _s.Ball(_visage with { Color = _visage.Color.Mix(Color.Rgb(0xD8714E), 0.45f) }, new(0, y - 0.10f, z + 0.06f), 0.10f, 0.10f, 0.10f, 8);

    /// <summary>Builds an eye with its lid or brow: a bare ball would only stare.</summary>
    private void Eyeball(float x, float y, float z, float size)
    {
        using var place = _s.At(new(x, y, z), scale: size);
        var isAngry = _look.IsMean || _look.Mien == Mien.Angry;
        if (!_isSmall)
        {
            FineEye(isAngry);
            return;
        }
        if (isAngry)
        {
            using var slant = _s.At(default, roll: 22);
            _s.Block(Spark with { Glow = 0.8f }, new(0, -0.08f, 0), 0.25f, 0.15f, 0.14f, 0.03f);
            _s.Ball(_dark, new(x > 0 ? -0.03f : 0, -0.01f, 0.07f), 0.05f, 0.06f, 0.04f, 6);
            _s.Block(Brow, new(0, 0.06f, -0.01f), 0.34f, 0.09f, 0.16f, 0.02f);
            return;
        }
        _s.Ball(new(Color.White, 0, 0.7f), default, 0.12f, 0.12f, 0.08f, 8);
        _s.Ball(_dark, new(x > 0 ? -0.015f : 0, 0, 0.06f), 0.065f, 0.075f, 0.05f, 6);
        if (_look.Mien != Mien.Frank) _s.Block(Brow, new(0, 0.07f, -0.01f), 0.28f, 0.07f, 0.14f, 0.02f);
    }

    /// <summary>Builds a pointed ear. Those of small people are as wide as their heads.</summary>
    private void Ear()
    {
        if (_look.Build == Build.Small) _s.Horn(_skin, 0.17f, 0.02f, new(0.26f, 0.02f, -0.02f), new(0.52f, 0.14f, -0.06f), new(0.78f, 0.24f, -0.14f));
        else _s.Horn(_skin, 0.10f, 0.02f, new(0.28f, 0.02f, 0), new(0.46f, 0.10f, -0.05f), new(0.62f, 0.08f, -0.12f));
    }
}
