using Engine;

namespace Art;

// Common enemies, which are drawn for figures as small as a thumbnail: few parts, all of them large.
internal partial class UnitBuilder
{
    private const float LeastLight = 0.5f;

    private static readonly Paint _pelt = new(Color.Rgb(0x8A5636), 0.1f);

    /// <summary>All trades are as high as heroes, so that no text above a neighbour covers their faces.</summary>
    private Frame Stance => _look.Trade switch
    {
        _ when _look.Oddity == Oddity.Belly => new(0.95f, 2.22f, 0.84f, 1.15f, 0.36f, 0.14f),
        _ when _look.Oddity == Oddity.TwoHeads => new(1.22f, 2.16f, 0.74f, 0.98f, 0.44f, 0.42f, 6),
        Trade.Brawler => new(1.08f, 2.22f, 0.86f, 1.30f, 0.38f, 0.28f, 8),
        Trade.Gunner => new(1.20f, 2.24f, 0.76f, 1.15f, 0.40f, 0.24f),
        Trade.Marksman => new(1.40f, 2.36f, 0.48f, 0.74f, 0.38f, 0.10f),
        Trade.Bomber => new(1.12f, 2.18f, 0.62f, 1.08f, 0.42f, 0.34f),
        Trade.Hunter => new(1.30f, 2.28f, 0.54f, 0.80f, 0.40f, 0.42f, 10),
        Trade.Reaper => new(1.30f, 2.24f, 0.56f, 0.80f, 0.38f, 0.30f, 8),
        Trade.Digger => new(1.00f, 2.30f, 1.02f, 1.50f, 0.44f, 0.30f, 12),
        Trade.Caster => new(1.24f, 2.22f, 0.54f, 0.84f, 0.40f, 0.06f),
        Trade.Soldier when _look.Plan == Plan.Scout => new(1.26f, 2.18f, 0.54f, 0.86f, 0.42f, 0.30f, 6),
        _ => new(1.18f, 2.17f, 0.62f, 0.96f, 0.40f, 0.18f),
    };

    /// <summary>Returns the body of a trade on the board. Bodies differ so much there that their dark outlines tell the trades apart.</summary>
    private Frame Trained(Frame f)
    {
        if (_look.Trade == Trade.None || _look.Oddity != Oddity.None) return f;
        var (hip, shoulder, wide, bulk, head) = _look.Trade switch
        {
            Trade.Brawler => (0.56f, 1.40f, 1.12f, 1.38f, 0.68f),
            Trade.Gunner => (0.84f, 1.64f, 0.52f, 0.90f, 0.68f),
            Trade.Bomber => (0.44f, 1.06f, 0.84f, 1.50f, 0.58f),
            Trade.Hunter => (0.44f, 0.96f, 0.78f, 1.04f, 0.70f),
            Trade.Marksman => (0.50f, 1.60f, 0.46f, 0.90f, 0.64f),
            Trade.Digger => (0.34f, 0.84f, 0.84f, 1.50f, 0.77f),
            _ => (0.56f, 1.38f, 0.54f, 1.02f, 0.62f),
        };
        return f with { Hip = hip, Shoulder = shoulder, Wide = wide, Bulk = bulk, Head = head };
    }

    /// <summary>Returns a colour that is light enough to be seen on dark ground.</summary>
    private static Color Lifted(Color c)
    {
        var light = LightOf(c);
        return light >= LeastLight ? Matte(c) : c.Light((LeastLight - light) / (1 - light));
    }

    /// <summary>Whether the trade has its own hat. A soldier wears the helmet of his people.</summary>
    private bool HasHat => _look.Trade is Trade.Brawler or > Trade.Soldier and < Trade.Swarm && _look.Oddity == Oddity.None && _look.Plan != Plan.Beast;

    /// <summary>Builds what the trade wears over its coat: one piece by which it is known from afar.</summary>
    private void Kit(float top, float chest)
    {
        if (Own != null && _look.Trade == Trade.Brawler)
        {
            foreach (var way in new[] { 1, -1 }) using (_s.In(Solid.Along(Seen(way * 0.74f, top * 0.80f, 0.06f), Seen(way * 1.04f, top * 0.80f + 0.60f, 0.50f)))) ShoulderPlate();
            return;
        }
        if (Own != null && _look.Trade == Trade.Digger) _s.Ball(Accent, Seen(-0.42f, top * 0.98f, -0.06f), 0.56f, 0.52f, 0.56f, 12);
        // A mantle with a torn edge. It begins so high that the coat is seen between it and the belt.
        _s.Loft(_look.Trade == Trade.Hunter ? _hide : Accent, 26, new(top * 0.74f, chest * 1.26f, chest * 0.99f, Zigzag: 0.30f), new(top * 0.80f, chest * 1.28f, chest * 0.98f),
            new(top * 0.94f, chest * 1.14f, chest * 0.84f), new(top + 0.12f, chest * 0.56f, chest * 0.48f));
    }

    /// <summary>Builds a plate for a shoulder with one bright edge. It has the coat's colour: another one would be a part of the weapon beside it.</summary>
    private void ShoulderPlate()
    {
        _s.Loft(_ground, 12, new(-0.04f, 0.50f, 0.50f), new(0.16f, 0.49f, 0.49f));
        _s.Loft(Clean(Coat with { Color = Coat.Color.Light(0.12f) }), 12, new(0.15f, 0.41f, 0.41f), new(0.30f, 0.34f, 0.34f), new(0.42f, 0.14f, 0.14f));
    }

    /// <summary>Builds what the trade wears over the face of its people: the form and the colour by which kinds are told apart from afar.</summary>
    private void Hat()
    {
        using var place = _s.At(default, pitch: -10);
        using var low = _s.In(Matrix4x4.CreateScale(1, HatHeight, 1));
        switch (_look.Trade)
        {
            case Trade.Brawler: War(); break;
            case Trade.Marksman: // a broad brim
                _s.Loft(_plume with { Color = _main.Color.Light(0.14f) }, 14, new(0.14f, 0.64f, 0.58f, Dz: -0.08f), new(0.21f, 0.66f, 0.60f, Dz: -0.08f), new(0.25f, 0.34f, 0.34f, Dz: -0.04f));
                _s.Loft(_favour, 12, new(0.22f, 0.36f, 0.36f, Dz: -0.04f), new(0.33f, 0.35f, 0.35f, Dz: -0.04f));
                _s.Loft(_plume, 12, new(0.32f, 0.34f, 0.34f, Dz: -0.04f), new(0.50f, 0.28f, 0.30f, Dz: -0.04f), new(0.55f, 0.14f, 0.16f, Dz: -0.04f));
                break;
            case Trade.Gunner: // a flat cap with a peak
                _s.Loft(_favour, 12, new(0.08f, 0.40f, 0.40f, 3), new(0.20f, 0.41f, 0.41f, 3));
                _s.Loft(_plume, 12, new(0.19f, 0.41f, 0.41f, 3), new(0.44f, 0.47f, 0.45f, 3), new(0.50f, 0.39f, 0.37f, 3));
                break;
            case Trade.Bomber: // a round cap with a fuse
                _s.Loft(_plume, 14, new(0.06f, 0.42f, 0.43f), new(0.28f, 0.52f, 0.52f), new(0.52f, 0.42f, 0.42f), new(0.66f, 0.18f, 0.18f));
                _s.Loft(_dark, 10, new(0.60f, 0.19f, 0.19f), new(0.74f, 0.17f, 0.17f));
                _s.Horn(_bone, 0.07f, 0.07f, new(0, 0.72f, 0), new(0.08f, 0.88f, 0), new(0.26f, 0.92f, 0));
                _s.Ball(new(Palette.Gold, 0, 1), new(0.30f, 0.94f, 0), 0.13f, 0.13f, 0.13f, 8);
                break;
            case Trade.Hunter: // the fur of a bear, with its ears
                _s.Loft(_pelt, 14, new(0.12f, 0.42f, 0.40f, Dz: -0.08f), new(0.24f, 0.45f, 0.43f, Dz: -0.08f), new(0.50f, 0.37f, 0.36f, Dz: -0.08f), new(0.68f, 0.18f, 0.20f, Dz: -0.08f));
                _s.Both(_ =>
                {
                    _s.Ball(_pelt, new(0.32f, 0.62f, 0), 0.21f, 0.29f, 0.12f, 10);
                    _s.Ball(_bone, new(0.31f, 0.62f, 0.10f), 0.12f, 0.17f, 0.06f, 8);
                });
                break;
            case Trade.Reaper: // a hood
                _s.Loft(_plume, 12, new(-0.44f, 0.46f, 0.38f, Dz: -0.10f), new(0, 0.45f, 0.42f, Dz: -0.10f), new(0.30f, 0.36f, 0.38f, Dz: -0.11f), new(0.50f, 0.17f, 0.20f, Dz: -0.22f), new(0.62f, 0.02f, 0.03f, Dz: -0.46f));
                break;
            case Trade.Caster: // a high pointed hat
                _s.Loft(_plume, 14, new(0.14f, 0.50f, 0.48f, Dz: -0.04f), new(0.20f, 0.50f, 0.48f, Dz: -0.04f), new(0.24f, 0.39f, 0.40f, Dz: -0.04f), new(0.60f, 0.24f, 0.25f, Dz: -0.08f), new(0.88f, 0.02f, 0.03f, Dz: -0.34f));
                _s.Loft(_favour, 12, new(0.23f, 0.42f, 0.43f, Dz: -0.04f), new(0.36f, 0.37f, 0.38f, Dz: -0.05f));
                break;
            default: // a miner's lamp
                _s.Loft(_gunmetal, 12, new(0.24f, 0.40f, 0.41f, Dz: -0.06f), new(0.30f, 0.41f, 0.42f, Dz: -0.06f), new(0.33f, 0.36f, 0.37f, Dz: -0.06f), new(0.48f, 0.31f, 0.32f, Dz: -0.06f), new(0.62f, 0.16f, 0.16f, Dz: -0.06f));
                _s.Ball(new(Palette.Gold, 0, 1), new(0, 0.44f, 0.28f), 0.15f, 0.15f, 0.10f, 8);
                break;
        }
    }

    /// <summary>Builds what those who strike wear on their heads: each people has a form of its own.</summary>
    private void War()
    {
        switch (_face)
        {
            case Head.Horned:
                _s.Loft(_plume, 12, new(0.08f, 0.42f, 0.43f), new(0.34f, 0.41f, 0.42f), new(0.60f, 0.22f, 0.23f));
                _s.Both(_ => _s.Horn(_bone, 0.18f, 0.02f, new(0.26f, 0.30f, 0), new(0.46f, 0.46f, 0), new(0.50f, 0.70f, 0.04f), new(0.38f, 0.92f, 0.08f)));
                break;
            case Head.Spire when HasLightSpire: // leaves
                using (_s.At(new(0, 0.10f, 0.02f), pitch: -8)) Fan(new(Color.Rgb(0x5FBE5A), 0.1f), 3, 120, 0.56f, 0.98f);
                break;
            case Head.Spire: // a crest of bone
                _s.Loft(_plume, 12, new(0.06f, 0.42f, 0.43f), new(0.30f, 0.40f, 0.41f), new(0.52f, 0.20f, 0.21f));
                using (_s.At(new(0, 0.18f, 0.04f), pitch: -8)) Fan(_bone, 2, 96, 0.46f, 0.80f);
                break;
            case Head.Orc: // a cooking pot
                _s.Loft(_edge, 14, new(0.22f, 0.41f, 0.41f), new(0.29f, 0.43f, 0.43f), new(0.33f, 0.35f, 0.35f), new(0.58f, 0.30f, 0.30f), new(0.62f, 0.22f, 0.22f));
                break;
            case Head.Insect: // the round shell of a beetle, with its feelers
                // His eyes look out of it, so that it is also his face.
                _s.Loft(Clean(_plume with { Color = _main.Color.Mix(Color.Rgb(0xF4E0BC), 0.48f) }), 14, new(0.02f, 0.46f, 0.44f), new(0.28f, 0.48f, 0.47f), new(0.52f, 0.34f, 0.35f), new(0.64f, 0.10f, 0.10f));
                _s.Horn(new(_main.Color.Dark(0.30f), 0.1f), 0.12f, 0.12f, new(0, 0.26f, 0.46f), new(0, 0.52f, 0.35f), new(0, 0.65f, 0.04f));
                _s.Both(_ =>
                {
                    _s.Horn(_dark, 0.07f, 0.05f, new(0.14f, 0.50f, 0.16f), new(0.22f, 0.70f, 0.20f), new(0.32f, 0.80f, 0.22f));
                    _s.Ball(_bone, new(0.34f, 0.82f, 0.22f), 0.13f, 0.16f, 0.13f, 8);
                });
                break;
            case Head.Lens: // a kettle with bolts
                _s.Loft(_plume, 14, new(0.08f, 0.42f, 0.43f, 3), new(0.46f, 0.40f, 0.41f, 3), new(0.56f, 0.28f, 0.29f, 3));
                _s.Both(_ => _s.Limb(_gunmetal, new(0.34f, 0.26f, 0), new(0.62f, 0.26f, 0), 0.13f, 0.15f, 8));
                break;
            case Head.Beard: // a cap of fur
                _s.Loft(_plume, 12, new(0.20f, 0.38f, 0.39f), new(0.44f, 0.34f, 0.35f), new(0.58f, 0.14f, 0.15f));
                _s.Loft(_bone, 12, new(0.06f, 0.44f, 0.45f), new(0.16f, 0.50f, 0.51f), new(0.28f, 0.42f, 0.43f));
                break;
            case Head.Bird: Plumes(0.30f, _glow with { Glow = 0.15f }); break;
            case Head.Skull:
                _s.Both(_ => _s.Horn(_bone, 0.14f, 0.02f, new(0.24f, 0.34f, 0), new(0.44f, 0.44f, 0), new(0.56f, 0.30f, 0.06f)));
                break;
            default: // a bucket with a brush
                _s.Loft(_plume, 12, new(0.06f, 0.42f, 0.43f), new(0.30f, 0.40f, 0.41f), new(0.50f, 0.24f, 0.25f));
                _s.Loft(_bone, 10, new(0.44f, 0.12f, 0.12f), new(0.62f, 0.24f, 0.24f), new(0.84f, 0.16f, 0.16f));
                break;
        }
    }
}
