using Engine;

namespace Art;

// Common enemies, which are drawn for figures as small as a thumbnail: few parts, all of them large.
internal partial class UnitBuilder
{
    /// <summary>The angle in degrees by which long weapons lean back, so that the camera above sees their whole length.</summary>
    public const float Raised = 35;

    private const float LeastLight = 0.5f;

    public static bool IsRaised(Weapon weapon) => weapon is Weapon.Club or Weapon.Scythe or Weapon.Longarm or Weapon.Storm or Weapon.Rocket;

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

    /// <summary>Returns a colour that is light enough to be seen on dark ground.</summary>
    private static Color Lifted(Color c)
    {
        var light = c.R * 0.3f + c.G * 0.59f + c.B * 0.11f;
        return light >= LeastLight ? Matte(c) : c.Light((LeastLight - light) / (1 - light));
    }

    /// <summary>Whether the unit is a machine without a gun, which runs over its enemies.</summary>
    private bool Rams => _look.Trade == Trade.Ram;

    /// <summary>Builds the ram of a machine, with stripes like those of the ground on which it charges.</summary>
    private void Ram()
    {
        for (var i = -2; i <= 2; i++)
            using (_s.At(new(i * 0.38f, 1.26f, 1.16f - MathF.Abs(i) * 0.10f), pitch: -38)) _s.Block(i % 2 == 0 ? _plume : _dark, default, 0.39f, 0.95f, 0.3f, 0.04f);
    }

    /// <summary>Somebody looks out of the ram: without a head it would be taken for a beetle that hides its own.</summary>
    private void Driver()
    {
        _s.Bone = Skull;
        _s.Loft(_dark, 10, new(2.06f, 0.44f, 0.44f, Dz: 0.16f), new(2.22f, 0.40f, 0.40f, Dz: 0.16f));
        using (_s.At(new(0, _isSmall ? 2.56f : 2.50f, 0.20f), pitch: _isSmall ? -LooksUp : 0, scale: _isSmall ? 1.35f : 1)) Helmet();
        _s.Bone = Chest;
    }

    /// <summary>Two weapons with the trade's full colour would be the loudest thing on the board, so they are of steel with a shade of it.</summary>
    private Paint Blade => _steel with { Color = _steel.Color.Light(0.25f).Mix(_plume.Color, 0.35f) };

    /// <summary>Builds the trade's weapon along +Y from the grip.</summary>
    private void Tool()
    {
        switch (_look.Weapon)
        {
            case Weapon.Club:
                Mace();
                Tip(1.6f);
                break;
            case Weapon.Bomb:
                _s.Ball(_dark, new(0, 0.46f, 0), 0.46f, 0.46f, 0.46f, 10);
                _s.Loft(_plume, 12, new(0.36f, 0.47f, 0.47f), new(0.56f, 0.47f, 0.47f));
                _s.Limb(_steel, new(0, 0.88f, 0), new(0, 1.02f, 0), 0.15f, 0.13f, 6);
                _s.Horn(_bone, 0.05f, 0.05f, new(0, 1, 0), new(0.06f, 1.14f, 0), new(0.18f, 1.22f, 0));
                // A round spark on a small bomb would be its head.
                Paint spark = new(Color.Rgb(_isSmall ? 0xFFC62E : 0xFFE680), 0, 1);
                if (_isSmall) _s.Horn(spark, 0.12f, 0.01f, new(0.16f, 1.14f, 0), new(0.30f, 1.34f, 0), new(0.26f, 1.62f, 0));
                else _s.Ball(spark, new(0.22f, 1.26f, 0), 0.17f, 0.17f, 0.17f, 6);
                Tip(0.5f);
                break;
            case Weapon.Sickles:
                _s.Limb(_grip, new(0, -0.2f, 0), new(0, 0.25f, 0), 0.08f, 0.07f, 6);
                _s.Plate(_look.Trade == Trade.None
                    ? _bone : Blade, 0.16f, 0.3f, 0.03f, new(-0.14f, 0.10f), new(0.16f, 0.10f), new(0.36f, 0.62f), new(0.26f, 1.20f), new(-0.22f, 1.66f), new(-0.02f, 1.10f), new(0.02f, 0.66f));
                Tip(1.4f);
                break;
            case Weapon.Scythe:
                _s.Limb(_grip, new(0, -1.0f, 0), new(0, 1.75f, 0), 0.07f, 0.07f, 6);
                _s.Plate(_plume, 0.14f, 0.3f, 0.03f, new(-0.16f, 1.50f), new(0.10f, 1.40f), new(0.70f, 1.46f), new(1.36f, 1.02f), new(0.98f, 1.66f), new(0.40f, 1.92f), new(-0.16f, 1.86f));
                Tip(1.6f);
                break;
            case Weapon.Drills:
                _s.Loft(_dark, 8, new(-0.10f, 0.30f, 0.30f), new(0.18f, 0.36f, 0.36f));
                for (var i = 0; i < 4; i++) _s.Loft(i % 2 == 0 ? Blade : _steel with { Color = _steel.Color.Dark(0.35f) }, 8, new(0.16f + i * 0.27f, 0.40f - i * 0.09f, 0.40f - i * 0.09f), new(0.45f + i * 0.27f, 0.29f - i * 0.09f, 0.29f - i * 0.09f));
                Tip(1.3f);
                break;
            case Weapon.Rocket:
                _s.Limb(_grip, new(0, -0.7f, 0), new(0, 1.0f, 0), 0.24f, 0.24f, 8);
                foreach (var y in new[] { -0.6f, 0.75f }) _s.Loft(_bone, 8, new(y, 0.27f, 0.27f), new(y + 0.2f, 0.30f, 0.30f));
                _s.Loft(_plume, 8, new(0.98f, 0.20f, 0.20f), new(1.20f, 0.32f, 0.32f), new(1.50f, 0.26f, 0.26f), new(1.84f, 0.03f, 0.03f));
                Tip(1.8f);
                break;
            case Weapon.Longarm:
                _s.Block(_grip, new(0, -0.62f, 0), 0.24f, 0.90f, 0.34f, 0.05f);
                _s.Limb(_grip, new(0, 0.2f, 0), new(0, 1.95f, 0), 0.11f, 0.09f, 6);
                _s.Block(_steel, new(0, 0.18f, 0), 0.26f, 0.52f, 0.28f, 0.04f);
                _s.Limb(_dark, new(-0.2f, 0.42f, 0.05f), new(-0.2f, 0.95f, 0.05f), 0.11f, 0.11f, 6);
                _s.Loft(_plume, 6, new(1.85f, 0.16f, 0.16f), new(2.12f, 0.16f, 0.16f));
                Tip(2.1f);
                break;
            default:
                _s.Limb(_grip, new(0, -1.0f, 0), new(0, 1.25f, 0), 0.07f, 0.06f, 6);
                // A slim bolt between two prongs: a ball would look like one more shoulder.
                _s.Both(_ => _s.Horn(_dark, 0.09f, 0.02f, new(0.02f, 1.12f, 0), new(0.34f, 1.34f, 0), new(0.36f, 1.74f, 0)));
                _s.Plate(new(Color.Rgb(0xFFFBE0), 0, 1), 0.16f, 0.3f, 0.02f, new(-0.02f, 1.10f), new(0.24f, 1.72f), new(0.06f, 1.72f), new(0.20f, 2.40f), new(-0.24f, 1.56f), new(-0.04f, 1.56f));
                Tip(1.6f);
                break;
        }
    }

    /// <summary>Whether the trade has its own hat. A soldier wears the helmet of his people.</summary>
    private bool HasHat => _look.Trade is Trade.Brawler or > Trade.Soldier and < Trade.Swarm && _look.Oddity == Oddity.None && _look.Plan != Plan.Beast;

    /// <summary>Builds what the trade wears over the face of its people: the form and the colour by which kinds are told apart from afar.</summary>
    private void Hat()
    {
        // An insect has its eyes on top.
        using var place = _s.At(_face == Head.Insect && !_isSmall ? new(0, 0.14f, -0.12f) : default, pitch: -10);
        using var low = _s.In(Matrix4x4.CreateScale(1, HatHeight, 1));
        switch (_look.Trade)
        {
            case Trade.Brawler: // horns
                _s.Loft(_plume, 12, new(0.08f, 0.38f, 0.39f), new(0.26f, 0.36f, 0.37f), new(0.44f, 0.14f, 0.15f));
                _s.Both(_ => _s.Horn(_bone, 0.18f, 0.02f, _look.Variant switch
                {
                    1 => [new(0.18f, 0.30f, 0), new(0.30f, 0.58f, 0), new(0.22f, 0.86f, 0.06f)],
                    2 => [new(0.26f, 0.20f, 0), new(0.62f, 0.26f, 0), new(0.74f, 0.02f, 0.10f), new(0.66f, -0.18f, 0.22f)],
                    _ => [new(0.26f, 0.20f, 0), new(0.50f, 0.24f, 0), new(0.58f, 0.42f, 0.04f), new(0.50f, 0.60f, 0.08f)],
                }));
                break;
            case Trade.Marksman: // a broad brim
                _s.Loft(_plume, 14, new(0.14f, 0.64f, 0.58f, Dz: -0.08f), new(0.21f, 0.66f, 0.60f, Dz: -0.08f), new(0.25f, 0.34f, 0.34f, Dz: -0.04f));
                _s.Loft(_dark, 12, new(0.22f, 0.36f, 0.36f, Dz: -0.04f), new(0.33f, 0.35f, 0.35f, Dz: -0.04f));
                _s.Loft(_helmet, 12, new(0.32f, 0.34f, 0.34f, Dz: -0.04f), new(0.50f, 0.28f, 0.30f, Dz: -0.04f), new(0.55f, 0.14f, 0.16f, Dz: -0.04f));
                break;
            case Trade.Gunner: // a flat cap with a peak
                _s.Loft(_dark, 12, new(0.08f, 0.40f, 0.40f, 3), new(0.20f, 0.41f, 0.41f, 3));
                _s.Loft(_plume, 12, new(0.19f, 0.41f, 0.41f, 3), new(0.44f, 0.47f, 0.45f, 3), new(0.50f, 0.39f, 0.37f, 3));
                break;
            case Trade.Bomber: // a scarf, whose ends are seen behind the head
                _s.Loft(_plume, 12, new(0.08f, 0.38f, 0.39f), new(0.26f, 0.36f, 0.38f), new(0.44f, 0.14f, 0.15f));
                _s.Both(_ => _s.Horn(_plume, 0.15f, 0.04f, new(0.04f, 0.16f, -0.34f), new(0.26f, 0.26f, -0.62f), new(0.46f, 0.08f, -0.88f)));
                break;
            case Trade.Hunter: // a mane
                using (_s.At(new(0, 0.06f, -0.06f), pitch: -14)) Fan(_plume, 4, 130, 0.62f, 0.74f);
                break;
            case Trade.Reaper: // a hood
                _s.Loft(_plume, 12, new(-0.44f, 0.46f, 0.38f, Dz: -0.10f), new(0, 0.45f, 0.42f, Dz: -0.10f), new(0.30f, 0.36f, 0.38f, Dz: -0.11f), new(0.50f, 0.17f, 0.20f, Dz: -0.22f), new(0.62f, 0.02f, 0.03f, Dz: -0.46f));
                break;
            case Trade.Caster: // a high pointed hat
                _s.Loft(_plume, 14, new(0.14f, 0.50f, 0.48f, Dz: -0.04f), new(0.20f, 0.50f, 0.48f, Dz: -0.04f), new(0.24f, 0.34f, 0.35f, Dz: -0.04f), new(0.60f, 0.19f, 0.20f, Dz: -0.10f), new(0.88f, 0.02f, 0.03f, Dz: -0.34f));
                break;
            default: // a miner's lamp
                _s.Loft(_plume, 12, new(0.10f, 0.44f, 0.46f), new(0.16f, 0.45f, 0.47f), new(0.19f, 0.38f, 0.39f), new(0.36f, 0.32f, 0.33f), new(0.48f, 0.12f, 0.12f));
                _s.Ball(new(Color.Rgb(0xFFE9A0), 0, 1), new(0, 0.30f, 0.36f), 0.13f, 0.13f, 0.10f, 8);
                break;
        }
    }

    /// <summary>Builds the brawler's mace, which each people makes in its own form and colours. None is round, as a ball beside the helmet would look like a second head.</summary>
    private void Mace()
    {
        _s.Limb(_grip, new(0, -0.45f, 0), new(0, 0.95f, 0), 0.09f, 0.09f, 6);
        switch (_face)
        {
            case Head.Orc or Head.Beard: // a beam with nails
                Paint wood = new(Color.Rgb(0xA8683A), 0.2f);
                _s.Loft(wood, 8, new(0.35f, 0.15f, 0.15f, 6), new(1.85f, 0.36f, 0.30f, 6), new(1.95f, 0.30f, 0.24f, 6));
                foreach (var y in new[] { 0.80f, 1.45f }) _s.Block(_steel, new(0, y, 0), 0.42f + y * 0.22f, 0.17f, 0.38f + y * 0.18f, 0.03f);
                _s.Both(_ => { foreach (var y in new[] { 1.16f, 1.76f }) _s.Horn(_bone, 0.11f, 0.01f, new(0.22f, y, 0), new(0.46f, y + 0.02f, 0), new(0.68f, y + 0.08f, 0)); });
                break;
            case Head.Insect or Head.Bird or Head.Horned: // pincers
                _s.Loft(_low, 8, new(0.55f, 0.14f, 0.14f), new(0.76f, 0.36f, 0.30f), new(1.00f, 0.26f, 0.22f));
                var pincer = _bone with { Color = _bone.Color.Mix(_trim.Color, 0.35f) };
                _s.Both(_ => _s.Horn(pincer, 0.26f, 0.02f, new(0.10f, 0.84f, 0), new(0.42f, 1.08f, 0), new(0.46f, 1.42f, 0), new(0.16f, 1.84f, 0)));
                break;
            case Head.Spire or Head.Skull: // flanges that run to a point
                for (var i = 0; i < 3; i++)
                    using (_s.At(default, yaw: i * 60)) _s.Plate(i == 0 ? _trim : _trim with { Color = _trim.Color.Light(0.2f) }, 0.14f, 0.2f, 0.02f, new(0, 0.62f), new(0.46f, 1.12f), new(0.30f, 1.60f), new(0, 2.20f), new(-0.30f, 1.60f), new(-0.46f, 1.12f));
                break;
            default: // a hammer
                using (_s.At(new(0, 1.50f, 0), yaw: 30, roll: 90)) _s.Loft(_steel, 8, new(-0.62f, 0.26f, 0.26f, 6), new(-0.56f, 0.32f, 0.32f, 6), new(0.56f, 0.32f, 0.32f, 6), new(0.62f, 0.26f, 0.26f, 6));
                using (_s.At(new(0, 1.50f, 0), yaw: 30, roll: 90)) _s.Loft(_main, 8, new(-0.20f, 0.36f, 0.36f, 6), new(0.20f, 0.36f, 0.36f, 6));
                break;
        }
    }
}
