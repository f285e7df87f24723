using Engine;

namespace Art;

/// <summary>A unit's mesh with the points that its animation needs: the pivots of its bones, by their numbers, the tips of its weapons, and for the weapon in the right hand, if there is one, the way that it points and the place of the hand.</summary>
internal sealed record UnitShape(Mesh Mesh, Vector3[] Pivots, (int Bone, Vector3 At)[] Tips, Vector3 Weapon, Vector3 Hand);

/// <summary>Builds unit models: about 3 units high, standing on the ground, facing along their depth axis.</summary>
internal sealed partial class UnitBuilder
{
    public const int Root = 0, Chest = 1, Skull = 2, RightArm = 3, LeftArm = 4, RightLeg = 5, LeftLeg = 6, Back = 7, Loose = 8, Bones = 9;

    /// <summary>
    /// Makes the mesh of a unit. Can be called on any thread. Detail 0.6 is for the board, 1 for portraits, which show the same figures with rounder forms, 2 for a hero that fills the screen; up to 0.6, hidden parts are left out.
    /// </summary>
    public static UnitShape Bake(UnitLook look, float detail)
    {
        var b = new UnitBuilder(look, detail);
        // Common enemies have coats of one colour, which strong brush marks would break up.
        var rich = look.Trade == Trade.None ? 1 : 0.7f;
        if (b._isOnBoard) b._s.Painter = dab => FigurePaint.Touch(dab, rich);
        b.Make();
        if (b._isOnBoard && look.Plan is < Plan.Hover) b.Exaggerate();
        // The small parts of a squad on the board would only be dark points, so they are left out.
        if (detail <= 0.6f && look.Members > 2) b._s.Simplify(0.3f);
        else if (detail <= 0.6f) b.Narrow(UnitArt.ScaleOnBoard(look, b._pivots));
        return new(b._s.Bake(look.UnitId, pivots: b._pivots, small: detail <= 0.6f ? 0.08f : null), b._pivots, [.. b._tips], b._weapon, b._hand);
    }

    /// <summary>The heights and the widths of a standing figure.</summary>
    private readonly record struct Frame(float Hip, float Shoulder, float Wide, float Bulk, float Head, float Stride = 0.16f, float Lean = 0);

    /// <summary>The angle in degrees by which heads on the board look up.</summary>
    private const float LooksUp = 32;

    private readonly UnitLook _look; private readonly Solid _s; private readonly Head _face;

    /// <summary>Whether the figure is for the board, where it is as small as a thumbnail, or for a portrait, by which it is found there. Of such a figure only the head may look like one: shoulders are flat and lie below the chin.</summary>
    private readonly bool _isSmall;

    /// <summary>Whether the figure is for the board alone.</summary>
    private readonly bool _isOnBoard;
    private readonly Paint _main, _low, _trim, _dark, _steel, _glow, _skin, _cloth, _bone, _charge, _shoulders, _plume, _helmet, _grip, _limb, _leg, _boot, _visage;
    private readonly Vector3[] _pivots = new Vector3[Bones];
    private readonly List<(int Bone, Vector3 At)> _tips = [];
    private Vector3 _weapon, _hand;

    private UnitBuilder(UnitLook look, float detail)
    {
        _isOnBoard = detail <= 0.6f;
        (_look, _s, _face, _isSmall) = (look, new(detail) { Foot = 0.76f, Dimmed = detail <= 1 ? 1 : 0.48f, Crease = detail <= 1 ? 0.25f : 0.72f }, look.Faction.Head, detail <= 1);
        var f = look.Faction with { Main = Apart(look.Faction.Main), Trim = Apart(look.Faction.Trim) };
        var lift = f.Main.R + f.Main.G + f.Main.B < 1 ? 0.16f : 0;             // very dark factions would sink into their shade
        (_main, _low, _trim, _glow) = (new(Matte(f.Main.Light(lift)), 0.45f), new(f.Main.Dark(0.45f - lift), 0.3f), new(Matte(f.Trim), 0.7f), new(f.Glow, 0, 1));
        (_dark, _steel, _bone) = (new(Color.Rgb(0x2B3040), 0.35f), new(Color.Rgb(0x8E9AB0), 0.9f), new(Color.Rgb(0xE9DFC4), 0.3f));
        // Players see their own units from behind, so units of one faction differ in their backs and shoulders.
        var own = look.Tone switch { 0 => f.Main.Mix(f.Trim, 0.08f).Dark(0.22f), 1 => f.Trim.Dark(0.18f), 2 => f.Main.Mix(Color.Rgb(0xC9C3B4), 0.7f), 3 => f.Glow.Dark(0.38f), _ => f.Main.Dark(0.62f) };
        own = Lifted(own).Dark(0.1f);
        (_cloth, _shoulders) = (new(own, 0), new(look.Tone == 0 ? _main.Color : Matte(own.Light(0.08f)), 0.45f));
        _skin = new(_face switch
        {
            Head.Orc => f.Main.Light(0.18f).Mix(Color.Rgb(0x9CD040), 0.35f), Head.Insect => f.Main.Light(0.2f).Mix(Color.Rgb(0xF6E2B4), 0.45f), _ => Color.Rgb(0xD9A380),
        }, 0.12f);
        _charge = new(Palette.Of(look.Element), 0, 1);
        (_plume, _grip) = (_trim, _dark);
        (_limb, _leg, _boot, _visage) = (_dark, _dark, _low, new(Color.Rgb(0xF2CFA4), FigurePaint.Clean, _isSmall ? 0 : 0.18f));
        // A mask hides the whole face. It is light, as a dark one would be a hole on the tiles of the enemies.
        if (look.Mien is Mien.Visor or Mien.Slits) _visage = _visage with { Color = Color.Rgb(look.IsMean ? 0xFFDFA0 : 0xEDE6D2) };
        // The head is light, the body has the people's colour, and the legs are darker: three steps that show where each begins.
        (_main, _skin) = (new(Toned(f.Main, Math.Clamp(LightOf(f.Main), 0.46f, 0.70f)), 0.1f), _skin with { Color = Lifted(_skin.Color) });
        (_limb, _low) = (new(Second(_main.Color, f.Trim), 0.1f), new(_main.Color.Dark(0.18f), 0.1f));
        _helmet = _main with { Color = Toned(_main.Color, 0.74f) };
        (_leg, _boot) = (new(Toned(f.Trim, 0.40f), 0.1f), new(Toned(f.Trim, 0.44f), 0.1f));
        if (look.Trade == Trade.None)
        {
            // Boots of another colour would cut so small a figure in two.
            if (_isOnBoard && !look.IsBoss) _boot = _boot with { Color = Coat.Color.Light(0.08f) };
            return;
        }
        // The kind is known by its coat. Breeches and boots are darker, in colours of their own.
        var coat = Palette.Of(look.Faction, look.Trade);
        // Green and teal skin is for heroes alone.
        if (IsBare) _skin = _skin with { Color = Toned(look.Faction.Main.Mix(Color.Rgb(_face == Head.Orc ? 0xA89CBC : 0xE0BE92), 0.88f), 0.80f) };
        var badge = IsBare ? _skin.Color : Toned(coat, LightOf(coat) + 0.08f);
        (_main, _plume, _shoulders, _low, _cloth) = (new(coat, 0.1f), new(coat.Mix(Color.Rgb(0xF0DCB8), 0.20f), 0.2f), new(coat, 0.2f), new(coat.Dark(0.18f), 0.1f), new(coat.Dark(0.2f), 0));
        (_limb, _helmet) = (new(badge, 0.1f), new(IsBare ? badge : coat.Light(0.12f), 0.1f));
        // A face is the lightest part of a dark figure, and below a hat the whole head belongs to it.
        if (look.Mien is not (Mien.Visor or Mien.Slits)) _visage = _visage with { Color = Color.Rgb(0xFCE2BC) };
        if (HasHat && !IsBare && look.Trade != Trade.Reaper && _face is not (Head.Bird or Head.Skull or Head.Beard)) _helmet = _visage with { Color = _visage.Color.Dark(0.10f) };
        // A beard of the coat's colour would be a part of it.
        if (_face == Head.Beard) _limb = _limb with { Color = Color.Rgb(LightOf(coat) > 0.6f ? 0xB87444 : 0xE8DCC4) };
        (_leg, _boot) = (Breeches, _leather);
        // A dark weapon would be one more leg.
        _grip = new(Color.Rgb(0xC8CED8), 0.3f);
    }

    /// <summary>Returns a colour in which a figure is seen on the tiles of both sides: these are of a strong blue and a strong red, so that its own blue is pale, and its red is nearly orange.</summary>
    private static Color Apart(Color c)
    {
        if (Strength(c) < 0.4f || LightOf(c) > 0.66f) return c;
        if (c.B > c.R * 1.25f && c.B > c.G * 1.15f && c.G > c.R) return Toned(c, 0.70f);
        return c.R > c.G * 1.9f && c.R > c.B * 1.4f ? Toned(new(c.R, MathF.Max(c.G, c.R * 0.52f), MathF.Min(c.B, c.R * 0.3f)), 0.56f) : c;
    }

    private static float Strength(Color c) => 1 - MathF.Min(c.R, MathF.Min(c.G, c.B)) / MathF.Max(0.01f, MathF.Max(c.R, MathF.Max(c.G, c.B)));

    private static Vector3 Full(Color c) => new Vector3(c.R, c.G, c.B) / MathF.Max(0.01f, MathF.Max(c.R, MathF.Max(c.G, c.B)));

    private static float LightOf(Color c) => c.R * 0.3f + c.G * 0.59f + c.B * 0.11f;

    /// <summary>Returns the colour of arms and legs: the people's other colour, clearly lighter than the body. If it is a strong colour of another hue, it may also be darker than a light body.</summary>
    private static Color Second(Color body, Color trim)
    {
        var (light, own, full) = (LightOf(body), LightOf(trim), Full(trim));
        var isStrong = Strength(trim) > 0.45f && Vector3.Distance(full, Full(body)) > 0.5f;
        var wanted = isStrong && light > 0.6f ? Math.Clamp(own, 0.46f, light - 0.14f) : light > 0.74f ? light - 0.2f : MathF.Max(own, light + 0.2f);
        return Toned(trim, wanted);
    }

    /// <summary>Returns a colour that is as light as wanted. More light first makes it stronger; only then it turns to white.</summary>
    private static Color Toned(Color color, float wanted)
    {
        var more = MathF.Min(wanted / MathF.Max(LightOf(color), 0.01f), 1 / MathF.Max(0.01f, MathF.Max(color.R, MathF.Max(color.G, color.B))));
        Color strong = new(color.R * more, color.G * more, color.B * more);
        return strong.Light(MathF.Max(0, wanted - LightOf(strong)) / (1 - LightOf(strong)));
    }

    /// <summary>Dims very light colours: white has no visible shape in full light.</summary>
    private static Color Matte(Color c) => c.Mix(Color.Rgb(0x7F8DB4), MathF.Max(0, LightOf(c) - 0.74f) * 1.7f);

    /// <summary>Whether the weapon is in the left hand. Enemies look to the left in a wide window, so that a thick weapon in the right hand would rise behind the shoulder like a second head, and only the muzzle of a gun would be seen.</summary>
    public static bool IsLeftHanded(UnitLook look, bool isSmall = true) =>
        isSmall || look.Stature != Stature.None ? IsAhead(look) != IsEnemy(look) : look.Trade != Trade.None && look.Weapon is Weapon.Club or Weapon.Bomb or Weapon.Rifle or Weapon.Barrels or Weapon.Cannon;

    /// <summary>The colour of body and arms on the board: grey ones would sink into the ground, so that heroes of grey peoples wear the other colour.</summary>
    private Paint Coat => _look.Stature != Stature.None ? Cloth : _look.Trade == Trade.None && Strength(_main.Color) < 0.42f && Strength(_trim.Color) > 0.4f ? _main with { Color = Toned(_trim.Color, _isOnBoard && !_look.IsBoss ? Math.Clamp(0.92f * Vector3.Dot(Full(_trim.Color), new(0.3f, 0.59f, 0.11f)), 0.54f, 0.66f) : 0.54f) } : _main;

    /// <summary>The colour of hands on the board: common enemies wear gloves, as light hands would be seen before their faces.</summary>
    private Paint Palm => _look.Trade != Trade.None ? _glove : IsBare ? _skin : _face == Head.Skull ? _bone : _visage;

    private bool IsBare => _face is Head.Orc or Head.Insect;
    private bool HasLightSpire => _face == Head.Spire && _look.Faction.Trim.R > 0.5f;
    private bool TwoHanded => _look.Weapon is Weapon.Rifle or Weapon.Barrels or Weapon.Cannon or Weapon.Launcher or Weapon.Bow || _isSmall && _look.Weapon is Weapon.Longarm or Weapon.Scythe or Weapon.Rocket or Weapon.Bomb;

    private void Make()
    {
        // The figure is built for an eye towards which the depth axis points. Here the axis leads away, which would swap left and right, so it is mirrored.
        using var mirror = _s.In(Matrix4x4.CreateScale(IsLeftHanded(_look, _isSmall) ? 1 : -1, 1, 1));
        if (_look.Trade is > Trade.None and < Trade.Swarm && _look.Plan != Plan.Beast)
        {
            if (IsStalker) Stalker();
            else Person(Stance);
            return;
        }
        // Portraits show only head and shoulders, which need the usual ones.
        if (_look.Stature != Stature.None && (_isOnBoard || !_isSmall))
        {
            Hero();
            return;
        }
        switch (_look.Plan)
        {
            case Plan.Fighter: Person(new(1.18f, 2.16f, 0.66f, 1, 0.40f)); break;
            case Plan.Heavy: Person(new(1.22f, 2.36f, 0.84f, 1.3f, 0.40f, 0.24f)); break;
            case Plan.Scout: Person(new(1.30f, 2.18f, 0.52f, 0.78f, 0.37f, 0.30f, 10)); break;
            case Plan.Caster: Person(new(1.20f, 2.14f, 0.54f, 0.84f, 0.40f, 0.06f)); break;
            case Plan.Brute: Person(new(1.05f, 2.42f, 1.02f, 1.62f, 0.46f, 0.30f, 12)); break;
            case Plan.Flyer when _face == Head.Bird && _look.Weapon == Weapon.Claw: Fowl(); break;
            case Plan.Flyer: using (_s.At(new(0, _isSmall ? 0.35f : 0.55f, 0))) Person(new(1.22f, 2.06f, 0.50f, 0.78f, 0.36f, 0.10f, 8)); break;
            case Plan.Rider when _isOnBoard: Horseman(); break;
            case Plan.Rider:
                // On the board the animal has short legs, too.
                using (_s.In(Matrix4x4.CreateScale(_isSmall ? new Vector3(1.15f, 0.72f, 1) : Vector3.One))) Steed();
                using (_s.At(new(0, _isSmall ? 0.19f : 0.62f, -0.16f), scale: 0.86f)) Person(new(1.10f, 2.0f, 0.60f, 0.9f, 0.40f, 0, 6));
                break;
            case Plan.Pack when _look.Oddity == Oddity.Stone: Pebble(); break;
            case Plan.Pack: Vermin(); break;
            case Plan.Walker when _look.Trade == Trade.Ram: Ram(); break;
            case Plan.Walker: Walker(); break;
            case Plan.Hover: Hover(); break;
            case Plan.Crate: Crate(); break;
            case Plan.Egg: Egg(); break;
            case Plan.Mine: Mine(); break;
            case Plan.Plant: Plant(); break;
            case Plan.Spore: Spore(); break;
            case Plan.Boulder: Boulder(); break;
            case Plan.Toadstool: Toadstool(); break;
            case Plan.Tree: Tree(); break;
            case Plan.Beast: Beast(); break;
            case Plan.Figure when _look.IsSkeleton: Skeleton(); break;
            case Plan.Figure when _look.IsCritter: Critter(); break;
            case Plan.Figure when _look.Figure == "tank": Tank(); break;
            case Plan.Figure: Figure(); break;
            case Plan.Platform when _look.Trade == Trade.Gun: Gun(); break;
            default: Platform(); break;
        }
    }

    /// <summary>Begins a bone: all parts that follow belong to it and turn about the point.</summary>
    private void On(int bone, Vector3 pivot)
    {
        _s.Bone = bone;
        _pivots[bone] = _s.Here(pivot);
    }

    /// <summary>Returns the proportions of a build. Builds differ far more than real people do, to be known on the board.</summary>
    private Frame Short(Frame f)
    {
        // A rider sits on his animal, which keeps its height.
        if (_look.Plan == Plan.Rider || _look.Oddity != Oddity.None)
        {
            var hip = _look.Plan == Plan.Rider ? f.Hip : f.Hip * 0.84f;
            return f with { Hip = hip, Shoulder = hip + (f.Shoulder - f.Hip) * 0.86f, Head = f.Head * 1.62f };
        }
        if (_look.Plan == Plan.Caster) return new(1.10f, 1.90f, 0.50f, 0.80f, 0.66f);
        return _look.Build switch
        {
            Build.Slim => new(1.14f, 1.96f, 0.46f, 0.72f, 0.64f, f.Stride),
            Build.Broad => new(0.84f, 1.84f, 0.96f, 1.34f, 0.57f, 0.24f),
            Build.Stout => new(0.54f, 1.50f, 0.80f, 1.30f, 0.68f, 0.10f),
            Build.Hunched => new(0.80f, 1.56f, 0.80f, 1.06f, 0.66f, 0.30f, 12),
            Build.Small => new(0.52f, 1.20f, 0.48f, 0.80f, 0.80f, 0.16f),
            _ => new(0.88f, 1.72f, 0.64f, 0.98f, 0.68f, f.Stride),
        };
    }

    private void Person(Frame f)
    {
        f = _isSmall ? Leading(Upright(Trained(Posed(Short(f))))) : Grown(Short(f));
        var (b, robed) = (f.Bulk, _look.Plan == Plan.Caster);
        if (_look.Plan != Plan.Rider) On(Root, new(0, f.Hip, 0));
        _s.Bone = Root;
        if (robed && _isSmall)
        {
            _s.Loft(Coat, 12, new(0.14f, 0.70f, 0.66f), new(f.Hip, 0.42f, 0.38f), new(f.Hip + 0.16f, 0.34f, 0.28f));
            _s.Loft(_leg, 12, new(0, 0.74f, 0.70f), new(0.20f, 0.70f, 0.66f));
        }
        else if (robed)
        {
            _s.Loft(Coat, 16, new(0.02f, 0.74f, 0.70f, 2, Fold: 0.14f), new(0.4f, 0.62f, 0.58f, 2, Fold: 0.12f), new(f.Hip, 0.38f, 0.33f, 2, Fold: 0.05f), new(f.Hip + 0.16f, 0.34f, 0.28f));
            _s.Loft(_trim, 16, new(0.0f, 0.76f, 0.72f, 2, Fold: 0.14f), new(0.11f, 0.75f, 0.71f, 2, Fold: 0.14f));
            using (_s.At(new(0, 0, 0.70f), pitch: -17)) _s.Plate(_trim, 0.08f, 0.16f, 0.01f, new(-0.20f, 0.12f), new(0.20f, 0.12f), new(0.13f, f.Hip), new(-0.13f, f.Hip));
        }
        else _s.Both(side => Leg(f, side));
        _s.Bone = Root;

        using var lean = _s.At(new(0, f.Hip, 0), pitch: f.Lean);
        using var ready = _s.In(Ready);
        var top = f.Shoulder - f.Hip;
        if (_isSmall) Trunk(top, b);
        else Armour(f.Hip, top, b, robed);
        if (_look.Oddity == Oddity.Belly) Belly(top);
        On(Back, new(0, top, -0.34f * b));
        if (_look.Oddity == Oddity.Shell) Shell(top);
        else if (_look.Oddity == Oddity.SpiderLegs) SpiderLegs(top);
        else Behind(f, top, b);

        var (shoulder, other) = Shoulders(f.Wide, top - 0.06f);
        var (left, right) = _isSmall ? CloseHands(f, top) : Hands(f, top);
        On(LeftArm, shoulder);
        if (TwoHanded || IsSwinging && IsAcross) _s.Bone = RightArm;
        Arm(shoulder, left, b, 1);
        On(RightArm, other);
        Arm(other, right, b, -1);
        if (!_isSmall) _s.Both(side =>
        {
            _s.Bone = side > 0 ? LeftArm : RightArm;
            using (_s.At(shoulder + new Vector3(0.02f, 0.06f, 0), roll: -22)) Pauldron((_look.Trade is Trade.None or Trade.Brawler ? 0.41f : 0.44f) * MathF.Sqrt(b), side);
        });
        var bow = Own is { } own ? Seen(own.Head.X, own.Head.Y, own.Head.Z) : default;
        On(Skull, new Vector3(0, top + (_isSmall ? 0.20f : 0.08f), 0) + bow);
        // The board is seen from above, where a head that looks straight ahead would be nothing but a helmet's top.
        var (neck, tilt) = _isSmall ? (0.66f, LooksUp) : (0.85f, 0);
        // Two heads are side by side as the player sees them, or the nearer one would hide the other.
        if (_look.Oddity == Oddity.TwoHeads && _isOnBoard)
        {
            var (near, aside) = MathF.SinCos(HeadTurn * MathF.PI / 180);
            foreach (var way in new[] { -0.56f, 0.56f })
                using (_s.At(new(way * aside * MathF.Sign(Seen(1, 0, 0).X), top + f.Head * 0.5f, way * near - 0.08f), pitch: -LooksUp, scale: f.Head / 0.40f * 0.82f)) Helmet();
        }
        else using (_s.At(new Vector3(0, top + 0.12f + f.Head * neck, (_isSmall ? -0.08f : 0.06f) * b) + bow, pitch: -f.Lean * 0.8f - tilt, scale: f.Head / 0.40f))
            if (_look.Oddity == Oddity.TwoHeads) _s.Both(_ => { using (_s.At(new(0.42f, 0.08f, 0), roll: -20)) Helmet(); });
            else Helmet();
        Arms(left, right);
    }

    /// <summary>Builds the body for the board: one round form with a broad belt and a yoke, as anything smaller would only be noise at this size.</summary>
    private void Trunk(float top, float b)
    {
        On(Chest, new(0, top * 0.3f, 0));
        if (_look.Trade != Trade.None)
        {
            Garb(top, b);
            return;
        }
        var (waist, chest) = _look.Build switch { Build.Broad => (0.48f, 0.60f), Build.Stout => (0.58f, 0.46f), Build.Small => (0.62f, 0.46f), Build.Slim => (0.70f, 0.56f), _ => (0.62f, 0.50f) };
        _s.Loft(Coat, 20, new(-0.20f, waist * 0.66f * b, waist * 0.60f * b), new(-0.08f, waist * 0.92f * b, waist * 0.84f * b), new(top * 0.26f, waist * b, waist * 0.90f * b),
            new(top * 0.74f, chest * b, chest * 0.84f * b), new(top + 0.06f, 0.30f * b, 0.26f * b));
        Dress(top, waist * b, chest * b);
    }

    private void Leg(Frame f, int side)
    {
        var b = f.Bulk;
        var hip = new Vector3(0.22f * b, f.Hip - 0.08f, 0);
        if (_look.Plan != Plan.Rider) On(side > 0 ? LeftLeg : RightLeg, hip);
        var foot = new Vector3(0.30f * b + 0.04f, 0.18f, side * f.Stride);
        if (_isSmall)
        {
            // From above, the belly would hide short legs that stand right below it.
            var way = IsAhead(_look) ? -side : side;
            // Common enemies have one foot before the other, ready to charge.
            var step = _look.Trade != Trade.None ? way * 0.10f : 0;
            if (_look.Plan != Plan.Rider) foot = Seen(way * (Own?.Foot ?? 0.33f) + step * 0.6f, 0.18f, (b > 1.2f ? 0.76f : 0.64f) + step) * new Vector3(side, 1, 1);
            _s.Limb(_boot, hip, foot, 0.20f, 0.20f);
            if (_look.Trade == Trade.None && !_look.IsBoss) _s.Ball(_sole, foot, 0.25f, 0.20f, 0.28f, 10);
            else _s.Ball(_boot, foot, 0.29f, 0.24f, 0.34f, 10);
            return;
        }
        var knee = (hip + foot) / 2 + new Vector3(0.05f, 0.05f, 0.12f);
        _s.Limb(_leg, hip, knee, 0.22f * b, 0.18f * b);
        using (_s.In(Solid.Along(foot, knee)))
            _s.Loft(_leg, 8, new(0.02f, 0.15f * b, 0.17f * b, 3), new(0.30f, 0.21f * b, 0.23f * b, 3), new(0.50f, 0.17f * b, 0.19f * b, 3), new(0.56f, 0.1f, 0.1f));
        _s.Ball(_main, knee + new Vector3(0, 0, 0.13f * b), 0.15f * b, 0.18f * b, 0.11f * b, 8);
        _s.Block(_boot, foot with { Y = 0 } + new Vector3(0, 0, 0.07f), 0.40f * b, 0.28f, 0.62f * MathF.Sqrt(b), 0.07f, 0.78f);
        using (_s.In(Solid.Along(foot, knee))) _s.Loft(_trim, 10, new(0.08f, 0.20f * b, 0.22f * b, 3), new(0.13f, 0.23f * b, 0.25f * b, 3), new(0.18f, 0.20f * b, 0.22f * b, 3));
    }

    private void Arm(Vector3 shoulder, Vector3 hand, float b, int side)
    {
        var middle = (shoulder + hand) / 2;
        var elbow = middle + Vector3.Normalize(new Vector3(side * 0.75f, -0.6f, -0.5f)) * (_isSmall ? 0.12f : MathF.Sqrt(Math.Max(0.02f, 0.27f * b - (hand - shoulder).LengthSquared() / 4)));
        if (_isSmall)
        {
            if (side > 0 && IsAkimbo) elbow = Seen(-1.06f, 0.44f, 0.40f);
            var thick = Own?.Arm ?? 1;
            _s.Horn(SleevePaint, 0.21f * thick, 0.18f * thick, shoulder, elbow, hand);
            if (side > 0 && IsAkimbo) _s.Ball(SleevePaint, elbow, 0.22f, 0.22f, 0.22f, 8);
            if (_look.Trade == Trade.None) Fist(hand + Seen(0, 0.08f, 0.12f), 0.27f);
            else Hand(elbow, hand, 0.25f * MathF.Min(thick, 1.16f));
            return;
        }
        // The upper arm begins in the chest, so that there is no gap below the plate on the shoulder.
        _s.Limb(IsBare ? _skin : _limb, shoulder with { X = shoulder.X * 0.74f }, elbow, 0.20f * b, 0.15f * b);
        using (_s.In(Solid.Along(elbow, hand)))
            _s.Loft(_limb, 8, new(-0.04f, 0.12f * b, 0.12f * b, 3), new(0.08f, 0.17f * b, 0.17f * b, 3), new((hand - elbow).Length() - 0.10f, 0.15f * b, 0.15f * b, 3),
                new((hand - elbow).Length() - 0.04f, 0.1f * b, 0.1f * b));
        var reach = Vector3.Normalize(hand - elbow);
        using (_s.In(Solid.Along(hand - reach * 0.16f * b, hand)))
        {
            _s.Loft(_trim, 10, new(-0.05f, 0.15f * b, 0.15f * b, 3), new(0.0f, 0.185f * b, 0.185f * b, 3), new(0.05f, 0.15f * b, 0.15f * b, 3));
            var fist = 0.27f * b;
            _s.Block(IsBare ? _skin : _boot, new(0, 0.04f, 0), fist, fist, fist * 0.93f, 0.07f * b);
        }
    }

    /// <summary>Builds the hand of a common enemy or of a rider for the board. The thumb lies on the side of the player, across whatever the hand holds.</summary>
    private void Hand(Vector3 elbow, Vector3 at, float size)
    {
        var isHero = _look.Trade == Trade.None;
        var palm = isHero ? Clean(Palm) : Palm;
        using (_s.In(Solid.Along(at, at + at - elbow))) _s.Loft(palm, 10, new(-0.95f * size, 0.78f * size, 0.78f * size), new(0.10f * size, 1.08f * size, 1.08f * size), new(0.95f * size, 0.66f * size, 0.66f * size));
        // A cuff hides where the sleeve meets the glove.
        if (!isHero) using (_s.In(Solid.Along(at, elbow))) _s.Loft(SleevePaint, 12, new(0.42f * size, 1.08f * size, 1.08f * size), new(0.92f * size, 1.20f * size, 1.20f * size));
        // In the small hands of other enemies thumbs would only be points, and those behind a gun would stick out of it.
        if (_look.Trade == Trade.Brawler || isHero && !TwoHanded) _s.Horn(palm, 0.46f * size, 0.20f * size, at + Seen(-0.56f, 0.20f, 0.56f) * size, at + Seen(-0.06f, 0.72f, 0.86f) * size, at + Seen(0.62f, 0.70f, 0.78f) * size);
    }

    /// <summary>Returns a paint that stays clean on the board: for hands, plates, and heads that are their own faces.</summary>
    private Paint Clean(Paint paint) => _isOnBoard ? paint with { Gloss = FigurePaint.Clean } : paint;

    private void Helmet()
    {
        if (_face == Head.Orc)
        {
            // From above, high tusks would lie across the eyes.
            const float low = 0.12f;
            _s.Ball(Clean(_skin), new(0, 0, 0), 0.33f, 0.34f, 0.34f);
            _s.Block(Clean(_skin), new(0, -0.32f, 0.10f), 0.52f, 0.26f, 0.46f, 0.08f, 1.1f);
            Gaze(0.155f, 0.05f, 0.32f);
            _s.Both(_ => { _s.Horn(_bone, 0.06f, 0.01f, new(0.19f, -0.14f - low, 0.32f), new(0.23f, 0.04f - low, 0.38f), new(0.22f, 0.16f - low, 0.36f)); Ear(); });
            if (_look.Build == Build.Small) _s.Horn(_skin with { Color = _skin.Color.Dark(0.14f) }, 0.10f, 0.05f, new(0, -0.08f, 0.28f), new(0, -0.10f, 0.44f), new(0, -0.15f, 0.55f));
            if (!HasHat)
            {
                _s.Loft(_look.Trade == Trade.None ? _trim : _plume, 10, new(0.18f, 0.34f, 0.34f, Dz: -0.08f), new(0.30f, 0.30f, 0.31f, Dz: -0.08f), new(0.43f, 0.12f, 0.13f, Dz: -0.08f));
                _s.Horn(_steel, 0.08f, 0.01f, new(0, 0.36f, 0), new(0, 0.55f, 0), new(0, 0.72f, 0));
            }
        }
        else if (_face == Head.Insect)
        {
            // A long head would lie on the chest when it is seen from above.
            _s.Loft(Clean(_helmet), 10, new(-0.36f, 0.18f, 0.20f), new(-0.12f, 0.33f, 0.35f), new(0.14f, 0.36f, 0.36f), new(0.38f, 0.16f, 0.18f));
            Gaze(0.18f, 0.06f, 0.33f);
            _s.Both(_ => _s.Horn(_bone, 0.10f, 0.02f, new(0.15f, -0.24f, 0.24f), new(0.17f, -0.36f, 0.36f), new(0.05f, -0.44f, 0.40f)));
        }
        else if (_face is Head.Grille or Head.Slot or Head.Mask or Head.Lens or Head.Visor or Head.Crown)
        {
            _s.Loft(_helmet, 18, new(-0.34f, 0.20f, 0.20f, 3), new(-0.22f, 0.31f, 0.34f, 3), new(0.06f, 0.34f, 0.37f, 2.7f), new(0.26f, 0.27f, 0.30f, 2.3f), new(0.37f, 0.10f, 0.12f));
            Face(0.30f);
            if (_face == Head.Mask) using (_s.At(new(0, -0.25f, 0.36f))) _s.Plate(_trim, 0.10f, 0.2f, 0.02f, new(0, -0.26f), new(0.17f, -0.06f), new(0.20f, 0.12f), new(0, 0.05f), new(-0.20f, 0.12f), new(-0.17f, -0.06f));
        }
        else if (_face == Head.Spire)
        {
            const float neck = 0.12f;                     // from behind a narrow one would be a beak, too
            _s.Loft(!HasLightSpire || _look.Trade != Trade.None ? _helmet : _trim with { Color = _trim.Color.Dark(0.12f) }, 10, new(-0.36f, 0.12f + neck, 0.15f + neck, Dz: 0.08f), new(-0.14f, 0.28f, 0.31f), new(0.12f, 0.29f, 0.33f), new(HasHat ? 0.34f : 0.38f, 0.17f, 0.20f, Dz: -0.08f),
                new(HasHat ? 0.40f : 0.47f, 0.03f, 0.04f, Dz: HasHat ? -0.08f : -0.20f));
            Face(0.29f);
        }
        else if (_face == Head.Bird)
        {
            _s.Loft(Clean(_helmet), 10, new(-0.32f, 0.16f, 0.18f), new(-0.1f, 0.30f, 0.32f), new(0.14f, 0.30f, 0.32f), new(0.36f, 0.12f, 0.14f));
            _s.Horn(_trim, 0.17f, 0.02f, new(0, -0.02f, 0.22f), new(0, -0.04f, 0.42f), new(0, -0.14f, 0.54f));
            Gaze(0.19f, 0.08f, 0.22f);
        }
        else if (_face == Head.Skull)
        {
            _s.Ball(Clean(_bone), new(0, 0.04f, -0.02f), 0.30f, 0.31f, 0.33f);
            _s.Block(Clean(_bone), new(0, -0.34f, 0.08f), 0.34f, 0.22f, 0.38f, 0.06f, 1.1f);
            _s.Both(_ => { _s.Ball(_dark, new(0.14f, 0, 0.26f), 0.15f, 0.15f, 0.09f, 6); Eye(0.13f, 0, 0.33f, _isSmall ? 0.04f : 0.066f); });
            for (var i = -1; i <= 1; i++) _s.Block(_dark, new(i * 0.10f, -0.34f, 0.25f), 0.05f, 0.15f, 0.08f, 0.01f);
            // The brim of a lower cap would hide the sockets.
            _s.Loft(_helmet, 12, new(0.16f, 0.36f, 0.37f, Dz: -0.12f), new(0.34f, 0.34f, 0.35f, Dz: -0.13f), new(0.52f, 0.12f, 0.13f, Dz: -0.16f));
            _s.Loft(_trim, 12, new(0.12f, 0.37f, 0.38f, Dz: -0.12f), new(0.20f, 0.38f, 0.39f, Dz: -0.12f));
        }
        else if (_face == Head.Beard)
        {
            _s.Ball(Clean(_skin), new(0, 0, 0.02f), 0.31f, 0.32f, 0.32f);
            _s.Loft(_helmet, 12, new(0.06f, 0.35f, 0.36f), new(0.22f, 0.34f, 0.35f), new(0.44f, 0.14f, 0.15f));
            _s.Loft(_trim, 12, new(0.03f, 0.36f, 0.37f), new(0.11f, 0.37f, 0.38f));
            _s.Ball(_skin, new(0, -0.04f, 0.34f), 0.07f, 0.08f, 0.07f, 6);
            Gaze(0.13f, 0.0f, 0.29f);
            _s.Both(_ => { _s.Horn(_trim, 0.07f, 0.02f, new(0.10f, -0.14f, 0.32f), new(0.20f, -0.30f, 0.34f), new(0.16f, -0.56f, 0.30f)); });
            using (_s.At(new(0, -0.20f, 0.30f), pitch: 10)) _s.Plate(_limb, 0.20f, 0.2f, 0.04f, new(0, -0.62f), new(0.22f, -0.30f), new(0.28f, 0.06f), new(-0.28f, 0.06f),
                new(-0.22f, -0.30f));
        }
        else // closed iron helmets, one horn longer than the other
        {
            _s.Loft(_helmet, 8, new(-0.34f, 0.24f, 0.26f, 3), new(-0.05f, 0.34f, 0.36f, 3), new(0.20f, 0.30f, 0.32f, 3), new(0.34f, 0.12f, 0.14f));
            Face(0.30f);
        }
        if (_look.Plan == Plan.Rider)
        {
            HelmetHorns();
            return;
        }
        if (_look.Trade == Trade.None) Nape();
        else if (_face == Head.Lens) Iris();
        if (HasHat) Hat();
        else if (!HasOwnHat) Topping();
        Finery();
    }

    /// <summary>Players see their small heroes mostly from behind. A ridge over the top and a guard for the neck show that this is the back of a helmet.</summary>
    private void Nape()
    {
        using var size = _s.At(default, scale: _face == Head.Bird ? 0.88f : 1);
        if (!_isSmall) _s.Loft(_low, 8, new(-0.42f, 0.36f, 0.36f, 3, Dz: -0.12f), new(-0.30f, 0.34f, 0.36f, 3, Dz: -0.06f));
        // On a light spire the ridge would be a beak.
        if (HasLightSpire) return;
        using (_s.At(new(0, 0, -0.02f), yaw: -90)) _s.Plate(_trim, 0.11f, 0.1f, 0, new(-0.44f, -0.24f), new(0.30f, 0.10f), new(0.20f, 0.38f), new(-0.06f, 0.46f), new(-0.36f, 0.28f), new(-0.46f, 0));
    }

    private void Eye(float x, float y, float z, float r)
    {
        if (_isSmall) r *= 1.65f;
        _s.Ball(_glow, new(x, y, z), r, r * 0.8f, r * 0.6f, 6);
    }

    private void Behind(Frame f, float top, float b)
    {
        // On the board a cape would be a dark line beside the body.
        if (_look.Cape && !_isSmall)
            _s.Sheet(_cloth, new(_cloth.Color.Dark(0.35f), 0), 8, 7, 0.05f, (u, v) =>
            {
                var (x, drop) = ((u - 0.5f) * 2, v * (f.Shoulder - 0.16f));
                // It lies behind the whole chest: corners that look through it would be eyes in the back.
                return new(x * (0.46f * b + v * 0.44f), top + 0.04f - drop, -(0.36f + 0.14f * MathF.Min(1, v * 12)) * b - v * (0.34f + 0.10f * MathF.Cos(x * 8)) + x * x * 0.12f);
            });
        if (_look.Plan == Plan.Flyer) Wings(top);
        if (!_isSmall && !_look.Cape && _look.Plan is Plan.Fighter or Plan.Heavy)
        {
            _s.Block(_low, new(0, top * 0.34f, -0.46f * b), 0.60f * b, 0.60f, 0.26f, 0.07f, 0.8f);
            // The crystals feed the armour.
            for (var i = -1; i <= 1; i++)
                using (_s.At(new(i * 0.19f * b, top * 0.62f, -0.50f * b), roll: -i * 16, pitch: -14)) _s.Loft(_glow with { Glow = 0.75f }, 6, new(0, 0.09f, 0.09f), new(0.34f - Math.Abs(i) * 0.10f, 0.11f, 0.11f),
                    new(0.56f - Math.Abs(i) * 0.14f, 0.01f, 0.01f));
        }
    }

    /// <summary>Adds a point at which effects leave the weapon.</summary>
    private void Tip(float along, float z = 0)
    {
        if (_tips.Count == 0 && _s.Bone == RightArm) (_weapon, _hand) = (Vector3.Normalize(_s.Here(Vector3.UnitY) - _s.Here(default)), _s.Here(default));
        Tip(new Vector3(0, along, z));
    }

    private void Tip(Vector3 at) => _tips.Add((_s.Bone, _s.Here(at)));

    /// <summary>Builds one small creature; a pack consists of several, as members of the unit.</summary>
    private void Vermin()
    {
        using var size = _s.At(default, scale: _isSmall && _look.Members < 3 ? 2 : 1.5f);
        On(Root, new(0, 0.45f, 0));
        if (_isSmall) Mite();
        else
        {
            using (_s.At(new(0, 0.50f, -0.06f), pitch: 74)) _s.Loft(_look.Trade == Trade.None
                ? _main with { Color = _main.Color.Light(0.16f) } : _shoulders, 8, new(-0.66f, 0.07f, 0.07f), new(-0.26f, 0.26f, 0.25f), new(0.08f, 0.24f, 0.23f), new(0.36f, 0.15f, 0.14f));
            for (var i = 0; i < 3; i++) using (_s.At(new(0, 0.72f - i * 0.04f, -0.22f + i * 0.20f), yaw: 90)) _s.Plate(_trim, 0.06f, 0.2f, 0.01f, new(-0.10f, -0.04f), new(0.10f, -0.04f), new(-0.14f, 0.28f));
            On(Chest, new(0, 0.5f, 0.2f));
            On(Skull, new(0, 0.54f, 0.26f));
            _s.Ball(_skin, new(0, 0.56f, 0.42f), 0.21f, 0.19f, 0.26f, 8);
            _s.Both(_ => { Eye(0.12f, 0.64f, 0.56f, 0.05f); _s.Horn(_bone, 0.05f, 0.01f, new(0.10f, 0.46f, 0.60f), new(0.14f, 0.38f, 0.78f), new(0.03f, 0.36f, 0.86f)); });
        }
        _tips.Add((_s.Bone, _s.Here(new(0, 0.42f, 0.8f))));
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.18f, 0.5f, 0));
            if (_isSmall)
            {
                foreach (var z in new[] { 0.16f, -0.30f }) _s.Limb(_dark, new(0.22f, 0.26f, z), new(0.42f, 0.03f, z + 0.06f), 0.10f, 0.09f, 6);
                return;
            }
            foreach (var back in new[] { 0.20f, -0.26f }) _s.Horn(_low, 0.09f, 0.03f, new(0.18f, 0.46f, back), new(0.50f, 0.70f, back + 0.05f), new(0.66f, 0.02f, back + 0.12f));
        });
        On(LeftArm, new(0.18f, 0.5f, 0.3f)); On(RightArm, new(-0.18f, 0.5f, 0.3f)); On(Back, new(0, 0.6f, -0.3f));
    }

    /// <summary>The angle in degrees by which a beast is turned: from straight ahead its four legs can't be seen.</summary>
    public const float BeastTurn = 60;

    /// <summary>Builds a wolf with a strong neck and shoulders, which have the colour of its trade.</summary>
    private void Beast()
    {
        var (pelt, legs) = (_main with { Color = _main.Color.Mix(Color.Rgb(0xA4ABB8), 0.75f) }, _low with { Color = _low.Color.Mix(Color.Rgb(0x6E7584), 0.75f) });
        var isChained = _look.Oddity == Oddity.Chained;
        if (isChained) (pelt, legs) = (new(Color.Rgb(0xB5703C), 0.2f), new(Color.Rgb(0x6A3E24), 0.2f));
        using var size = _s.At(default, yaw: -BeastTurn, scale: isChained ? 1.25f : 1.15f);
        On(Root, new(0, 0.95f, 0));
        if (isChained) Collar();
        using (_s.At(new(0, 1.10f, -0.10f), pitch: 90)) _s.Loft(pelt, 10, new(-0.86f, 0.14f, 0.14f), new(-0.64f, 0.31f, 0.32f), new(-0.10f, 0.28f, 0.30f), new(0.34f, 0.36f, 0.42f), new(0.74f, 0.26f, 0.28f));
        _s.Horn(legs, 0.17f, 0.03f, new(0, 1.16f, -0.86f), new(0, 1.20f, -1.14f), new(0, 0.84f, -1.34f));
        using (_s.At(new(0, 1.16f, -0.10f), pitch: 78)) _s.Loft(_shoulders, 12, new(0.06f, 0.33f, 0.36f), new(0.24f, 0.46f, 0.50f), new(0.58f, 0.40f, 0.44f), new(0.86f, 0.24f, 0.26f));
        if (!_isSmall) for (var i = 0; i < 3; i++) using (_s.At(new(0, 1.62f - i * 0.09f, 0.34f - i * 0.26f), yaw: 90)) _s.Plate(_plume, 0.08f, 0.2f, 0.01f, new(-0.14f, -0.10f), new(0.14f, -0.10f), new(0.30f, 0.20f));
        On(Chest, new(0, 1.1f, 0.3f));
        On(Skull, new(0, 1.36f, 0.66f));
        if (_isSmall) Muzzle(pelt, legs);
        else using (_s.At(new(0, 1.46f, 0.92f), pitch: 14, scale: 1.15f))
        {
            _s.Ball(pelt, new(0, 0, 0), 0.25f, 0.23f, 0.27f, 8);
            _s.Block(pelt, new(0, -0.14f, 0.32f), 0.21f, 0.17f, 0.42f, 0.05f, 0.8f);
            _s.Block(_dark, new(0, -0.03f, 0.52f), 0.11f, 0.08f, 0.08f, 0.02f);
            _s.Block(_dark, new(0, -0.21f, 0.26f), 0.16f, 0.08f, 0.34f, 0.03f);
            _s.Both(_ =>
            {
                Eye(0.12f, 0.05f, 0.23f, 0.05f);
                _s.Horn(_bone, 0.035f, 0.005f, new(0.07f, -0.12f, 0.46f), new(0.08f, -0.20f, 0.47f), new(0.07f, -0.28f, 0.45f));
                _s.Horn(legs, 0.10f, 0.01f, new(0.13f, 0.14f, -0.02f), new(0.19f, 0.32f, -0.04f), new(0.20f, 0.48f, -0.10f));
            });
        }
        _tips.Add((_s.Bone, _s.Here(new(0, 1.34f, 1.50f))));
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.22f, 1.0f, 0));
            foreach (var z in new[] { 0.42f, -0.66f })
            {
                var (hip, knee, foot) = (new Vector3(0.20f, 1.02f, z), new Vector3(0.27f, 0.54f, z + (z > 0 ? 0.10f : -0.16f)), new Vector3(0.27f, 0.10f, z + 0.04f));
                _s.Limb(pelt, hip, knee, 0.18f, 0.10f); _s.Limb(legs, knee, foot, 0.10f, 0.08f);
                _s.Block(legs, foot with { Y = 0 } + new Vector3(0, 0, 0.06f), 0.20f, 0.13f, 0.30f, 0.04f);
            }
        });
        On(LeftArm, new(0.2f, 1.0f, 0.4f)); On(RightArm, new(-0.2f, 1.0f, 0.4f)); On(Back, new(0, 1.2f, -0.8f));
    }

    /// <summary>Builds a wolf's head for the board: it is large, and looks at the player while the body is seen from the side.</summary>
    private void Muzzle(Paint pelt, Paint ears)
    {
        // Portraits turn the animal until its head is seen, the board does not.
        using var place = _s.At(new(0, 1.42f, 0.78f), yaw: BeastTurn + (_isOnBoard ? 38 : -14), scale: 1.42f);
        using var raised = _s.At(default, pitch: -18);
        _s.Ball(pelt, default, 0.36f, 0.32f, 0.32f, 12);
        _s.Ball(new(pelt.Color.Light(0.6f), 0.05f), new(0, -0.15f, 0.28f), 0.20f, 0.15f, 0.24f, 10);
        _s.Ball(_dark, new(0, -0.06f, 0.48f), 0.10f, 0.08f, 0.07f, 8);
        _s.Both(_ =>
        {
            Eyeball(0.16f, 0.07f, 0.27f, 0.9f);
            _s.Horn(ears, 0.16f, 0.02f, new(0.20f, 0.14f, -0.04f), new(0.30f, 0.32f, -0.04f), new(0.36f, 0.46f, -0.06f));
        });
    }

    /// <summary>Builds the beast under a rider.</summary>
    private void Steed()
    {
        On(Root, new(0, 1.0f, 0));
        // On the board an animal in its rider's colours would be one heap with him.
        var (pelt, legs, head) = _isSmall ? (new(Color.Rgb(0xC8BCA4), 0.1f), new(Color.Rgb(0xB4A68C), 0.1f), new(Color.Rgb(0xEDE4D0), 0.1f)) : (_low with { Color = _main.Color.Dark(0.18f) }, _low, _main);
        using (_s.At(new(0, 1.12f, -0.10f), pitch: 90)) _s.Loft(pelt, 10, new(-1.10f, 0.22f, 0.20f), new(-0.72f, 0.44f, 0.42f), new(0.30f, 0.42f, 0.44f), new(0.78f, 0.30f, 0.30f),
            new(0.92f, 0.16f, 0.16f));
        using (_s.At(new(0, 1.12f, -0.14f), pitch: 90)) _s.Loft(_trim, 10, new(-0.30f, 0.47f, 0.47f), new(0.10f, 0.48f, 0.48f));
        using (_s.At(new(0, 1.48f, 0.98f), pitch: 24))
        {
            _s.Limb(legs, new(0, -0.42f, -0.26f), new(0, 0.06f, 0), 0.24f, 0.19f);
            _s.Ball(head, new(0, 0.06f, 0.18f), 0.20f, 0.20f, 0.36f, 8);
            _s.Both(_ => { Eye(0.15f, 0.14f, 0.26f, 0.05f); _s.Horn(_bone, 0.08f, 0.01f, new(0.12f, 0.18f, 0.02f), new(0.30f, 0.40f, 0.06f), new(0.26f, 0.62f, 0.26f)); });
        }
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.30f, 1.0f, 0));
            foreach (var z in new[] { 0.58f, -0.78f })
            {
                var (hip, knee, foot) = (new Vector3(0.28f, 1.02f, z), new Vector3(0.36f, 0.56f, z + (z > 0 ? 0.12f : -0.14f)), new Vector3(0.36f, 0.10f, z));
                _s.Limb(legs, hip, knee, 0.19f, 0.12f); _s.Limb(_isSmall ? legs : _dark, knee, foot, 0.11f, 0.08f);
                _s.Block(_trim, foot with { Y = 0 }, 0.24f, 0.14f, 0.28f, 0.04f);
            }
        });
    }

    private void Hover()
    {
        using var up = _s.At(new(0, 0.75f, 0));
        On(Root, new(0, 0.4f, 0));
        _s.Loft(_main, 12, new(0, 0.42f, 0.70f, 3), new(0.24f, 0.66f, 1.05f, 3), new(0.56f, 0.52f, 0.86f, 3, Dz: -0.05f), new(0.78f, 0.26f, 0.44f, 2.4f, Dz: -0.12f));
        _s.Loft(_trim, 12, new(0.20f, 0.69f, 1.09f, 3), new(0.30f, 0.70f, 1.10f, 3));
        _s.Both(_ => Lens(new(0.29f, 0.66f, 0.50f), 0.30f));
        _s.Both(_ =>
        {
            using (_s.At(new(0.62f, 0.34f, -0.20f), roll: 14)) _s.Plate(_low, 0.12f, 0.2f, 0.02f, new(0, -0.06f), new(0.78f, 0.02f), new(0.96f, 0.16f), new(0.30f, 0.14f));
            using (_s.At(new(0.88f, 0.10f, -0.24f))) { _s.Loft(_dark, 10, new(0, 0.24f, 0.24f), new(0.30f, 0.26f, 0.26f)); _s.Loft(_glow, 10, new(-0.06f, 0.15f, 0.15f), new(0.01f, 0.19f, 0.19f)); }
        });
        On(Chest, new(0, 0.4f, 0));
        On(Skull, new(0, 0.7f, 0.4f));
        On(RightArm, new(0, 0.1f, 0.6f));
        _s.Both(_ => { _s.Limb(_steel, new(0.24f, 0.08f, 0.5f), new(0.24f, 0.06f, 1.35f), 0.09f, 0.07f); _s.Ball(_charge, new(0.24f, 0.06f, 1.42f), 0.07f, 0.07f, 0.05f, 6); });
        _tips.Add((_s.Bone, _s.Here(new(0, 0.06f, 1.42f))));
        On(LeftArm, new(0.4f, 0.2f, 0)); On(LeftLeg, new(0.4f, 0, 0)); On(RightLeg, new(-0.4f, 0, 0)); On(Back, new(0, 0.4f, -0.8f));
    }

    private void Crate()
    {
        On(Root, new(0, 0.5f, 0));
        _s.Block(_low, default, 1.5f, 1.15f, 1.3f, 0.08f);
        _s.Block(_main, new(0, 1.08f, 0), 1.6f, 0.30f, 1.4f, 0.08f, 0.94f);
        _s.Both(_ => { _s.Block(_trim, new(0.50f, -0.01f, 0), 0.16f, 1.42f, 1.44f, 0.03f); _s.Block(_steel, new(0, 0.46f, 0.66f), 0.30f, 0.34f, 0.10f, 0.03f); });
        using (_s.At(new(0, 0.64f, 0.72f))) _s.Plate(_glow, 0.08f, 0.3f, 0.01f, Polygon(6, 0.12f));
        Still(0.9f);
    }

    /// <summary>Builds a unit that is an object. It is all in one piece, so that only the root bone moves it.</summary>
    private void Figure()
    {
        On(Root, new(0, 0.4f, 0));
        using (_s.At(new(0, _look.Floats ? 1.9f : 1.25f, 0), pitch: -12, scale: 0.78f)) PropArt.Build(_s, _look.Figure, _main, _bone, _trim, _dark);
        Still(1);
    }

    private void Still(float height)
    {
        foreach (var i in new[] { Chest, Skull, RightArm, LeftArm, RightLeg, LeftLeg, Back }) On(i, new(0, height, 0));
        _tips.Add((_s.Bone, _s.Here(new(0, height, 0.8f))));
    }

    /// <summary>Builds an egg in a nest of straw, with spots in the colour of its dragon.</summary>
    private void Egg()
    {
        On(Root, new(0, 0.2f, 0));
        // The shell has the dragon's colour, which is also in the egg's name.
        var shell = new Paint(_look.Element switch
        {
            Element.Fire => Color.Rgb(0xC4281E), Element.Cold => Color.Rgb(0x2670D8), Element.Nature => Color.Rgb(0x2E8F36), Element.Psychic => Color.Rgb(0x1C1824), _ => _charge.Color.Mix(_bone.Color, 0.45f),
        }, 0.5f);
        var straw = new Paint(Color.Rgb(0xB08A4A));
        _s.Loft(straw, 12, new(0, 0.78f, 0.78f, 2, Fold: 0.12f), new(0.26f, 0.94f, 0.94f, 2, Fold: 0.12f), new(0.34f, 0.72f, 0.72f, 2, Fold: 0.1f));
        _s.Loft(shell, 12, new(0.16f, 0.40f, 0.40f), new(0.42f, 0.64f, 0.64f), new(0.82f, 0.70f, 0.70f), new(1.24f, 0.56f, 0.56f), new(1.58f, 0.32f, 0.32f), new(1.72f, 0.12f, 0.12f));
        foreach (var (yaw, y, size) in new[] { (10f, 0.9f, 0.17f), (70, 1.2f, 0.13f), (135, 0.75f, 0.18f), (200, 1.1f, 0.15f), (265, 0.85f, 0.14f), (320, 1.32f, 0.12f) })
            using (_s.At(default, yaw: yaw)) _s.Ball(_charge, new(0, y, y > 1 ? 0.52f : 0.62f), size, size, 0.08f, 6);
        Still(0.8f);
    }

    private void Mine()
    {
        On(Root, new(0, 0.1f, 0));
        _s.Loft(_dark, 12, new(0, 0.86f, 0.86f), new(0.12f, 0.92f, 0.92f), new(0.26f, 0.70f, 0.70f));
        _s.Loft(_steel, 12, new(0.24f, 0.54f, 0.54f), new(0.40f, 0.44f, 0.44f));
        _s.Ball(new(Color.Rgb(0xFF4B3A), 0, 1), new(0, 0.40f, 0), 0.34f, 0.28f, 0.34f, 10);
        for (var i = 0; i < 6; i++)
            using (_s.At(default, yaw: i * 60)) _s.Limb(_trim, new(0, 0.16f, 0.78f), new(0, 0.34f, 1.02f), 0.08f, 0.05f, 6);
        Still(0.3f);
    }

    private void Plant()
    {
        On(Root, new(0, 0.1f, 0));
        var leaf = new Paint(Color.Rgb(0x4E9A3C), 0.2f);
        _s.Limb(leaf, new(0, 0, 0), new(0, 1.05f, 0), 0.14f, 0.09f);
        for (var i = 0; i < 6; i++)
            using (_s.At(default, yaw: i * 60))
            {
                _s.Horn(leaf, 0.16f, 0.03f, new(0, 0.06f, 0.05f), new(0, 0.42f, 0.52f), new(0, 0.30f, 0.95f));
                using (_s.At(new(0, 1.12f, 0), pitch: -24)) _s.Ball(_main, new(0, 0, 0.42f), 0.24f, 0.08f, 0.36f, 8);
            }
        _s.Ball(_glow, new(0, 1.2f, 0), 0.2f, 0.16f, 0.2f, 8);
        Still(0.8f);
    }

    private void Walker()
    {
        On(Root, new(0, 1.2f, 0));
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.5f, 1.25f, 0));
            foreach (var z in new[] { 0.55f, -0.60f })
            {
                var (hip, knee, foot) = (new Vector3(0.50f, 1.25f, z * 0.6f), new Vector3(1.22f, 1.62f, z * 1.25f), new Vector3(1.34f, 0.12f, z * 1.75f));
                // From the side a high knee would look over the hull like one more head.
                if (_isSmall)
                {
                    _s.Limb(_main, new(0.62f, 1.10f, z), new(0.82f, 0.24f, z * 1.30f), 0.22f, 0.20f);
                    _s.Block(_limb, new(0.84f, 0, z * 1.34f), 0.62f, 0.26f, 0.62f, 0.08f, 0.8f);
                    continue;
                }
                _s.Limb(_dark, hip, knee, 0.17f, 0.14f); _s.Limb(_main, knee, foot, 0.20f, 0.10f); _s.Ball(_trim, knee, 0.21f, 0.21f, 0.21f, 8);
                _s.Block(_dark, foot with { Y = 0 }, 0.36f, 0.18f, 0.36f, 0.05f, 0.7f);
            }
            On(side > 0 ? LeftArm : RightArm, new(0.6f, 1.7f, 0.3f));
            if (side < 0) _tips.Add((_s.Bone, _s.Here(new(0.62f, 1.7f, 1.7f))));
            using (_s.At(new(0.62f, 1.66f, 0.62f),
                pitch: 4)) { _s.Block(_dark, new(0, -0.12f, -0.2f), 0.30f, 0.34f, 0.8f, 0.06f); _s.Limb(_steel, new(0, 0.05f, 0.1f), new(0, 0.05f, 1.05f), 0.12f, 0.09f); _s.Ball(_charge, new(0, 0.05f, 1.12f), 0.08f, 0.08f,
                0.05f, 6); }
        });
        _s.Bone = Root;
        _s.Loft(_dark, 10, new(0.95f, 0.38f, 0.50f, 3), new(1.15f, 0.60f, 0.74f, 3), new(1.40f, 0.62f, 0.80f, 3));
        On(Chest, new(0, 1.4f, 0)); On(Back, new(0, 1.9f, -0.7f)); On(Skull, new(0, 2.12f, 0.2f));
        _s.Bone = Chest;
        _s.Loft(_main, 10, new(1.36f, 0.70f, 0.90f, 3.2f), new(1.70f, 0.74f, 0.94f, 3.2f, Dz: 0.04f), new(2.08f, 0.48f, 0.60f, 3, Dz: -0.06f), new(2.16f, 0.36f, 0.46f, 3, Dz: -0.08f));
        _s.Loft(_trim, 10, new(1.38f, 0.74f, 0.95f, 3.2f), new(1.50f, 0.77f, 0.98f, 3.2f), new(1.52f, 0.7f, 0.9f, 3.2f));
        _s.Block(_glow, new(0, 1.62f, 0.94f), 0.56f, 0.13f, 0.12f, 0.03f);
        if (_isSmall) _s.Both(_ => Lens(new(0.36f, 2.02f, 0.52f), 0.34f));
        else _s.Limb(_dark, new(-0.3f, 2.1f, -0.35f), new(-0.34f, 3.1f, -0.5f), 0.04f, 0.02f, 5);
        if (!_isSmall) _s.Both(_ => _s.Limb(_steel, new(0.36f, 1.9f, -0.7f), new(0.42f, 2.5f, -0.95f), 0.12f, 0.14f));
    }

    public static Vector2[] Polygon(int n, float r) => [.. Enumerable.Range(0, n).Select(i => new Vector2(MathF.Cos((i + 0.5f) * MathF.Tau / n), MathF.Sin((i + 0.5f) * MathF.Tau / n)) * r)];
}
