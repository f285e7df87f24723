using Engine;

namespace Art;

// Weapons, crests and wings for the board. Neighbours stand close together there, so that all of them stay over the own tile, and each is one thick shape in few colours.
internal partial class UnitBuilder
{
    private static readonly Paint _wood = new(Color.Rgb(0xA9713F), 0.1f), _iron = new(Color.Rgb(0xB4C2DC), 0.5f), _gunmetal = new(Color.Rgb(0x6F7C98), 0.3f);

    /// <summary>How far hands may be from the middle of the tile. Neighbours stand right beside it, and their faces must stay free.</summary>
    private const float HandRoom = 1.05f;

    /// <summary>How high hats and crests are in comparison with their width. Higher ones would lie over the bar of the unit in the row behind.</summary>
    private const float HatHeight = 0.70f;

    /// <summary>How high the player sees the tops of hats at most, and the height from which on higher ones are pressed down.</summary>
    private const float HighestHat = 1.88f, HatBegins = 1.25f;

    /// <summary>Which parts of a height and of a depth the player sees from above, in the height of the picture.</summary>
    private const float RiseSeen = 0.61f, DepthSeen = 0.79f;

    /// <summary>The angles in degrees by which idle figures and their heads usually look past the player.</summary>
    private const float BodyTurn = 42, HeadTurn = 16;

    /// <summary>The metal of barrels, darker before a light body or in light hands.</summary>
    private Paint Barrel
    {
        get
        {
            var isHero = _look.Trade == Trade.None;
            if ((isHero ? MathF.Max(LightOf(_limb.Color), LightOf(_main.Color)) : LightOf(Coat.Color)) > 0.72f) return _gunmetal;
            return isHero ? _iron : _barrel with { Color = _barrel.Color.Dark(0.10f) };
        }
    }

    /// <summary>Whether the weapon is for the player's enemies, who look to the left in a wide window.</summary>
    public static bool IsEnemy(UnitLook look) => (look.Trade != Trade.None || look.IsBoss) != look.IsTurncoat;

    /// <summary>Whether the figure is not the same when it is seen in a mirror. Those with hands hold something in one of them.</summary>
    public static bool HasSides(UnitLook look) => look.Plan is < Plan.Pack or Plan.Beast or Plan.Figure && look.Figure is "" or "skeleton";

    /// <summary>Whether the weapon is in the hand that reaches towards the enemies, and not in the one behind, which is nearer to the player.</summary>
    private static bool IsAhead(UnitLook look) => !look.Shield && look.Weapon is not (Weapon.Rocket or Weapon.Bomb) && !IsAimed(look.Weapon);

    /// <summary>Makes what a fallen unit leaves behind: its trade's hat, which stands, or else its weapon, which lies flat. Null for bodies without either.</summary>
    public static (Mesh Mesh, bool IsHat)? BakeRelic(UnitLook look)
    {
        UnitBuilder b = new(look, 0.6f);
        if (look.Plan is not (Plan.Fighter or Plan.Heavy or Plan.Scout or Plan.Caster or Plan.Brute or Plan.Flyer or Plan.Rider) || look.Trade >= Trade.Swarm) return null;
        if (b.HasHat) using (b._s.At(default, scale: 1.35f)) b.Hat();
        else if (look.Weapon is Weapon.Claw or Weapon.Fists or Weapon.Flail or Weapon.Lantern or Weapon.Chain or Weapon.Bow or Weapon.Kegs) return null;
        else
            using (b._s.At(new(0, 0.2f, -0.4f), pitch: 90))
                if (IsAimed(look.Weapon)) b.ShortGun();
                else if (look.Weapon == Weapon.Bomb) b.Bomb();
                else b.ShortTool();
        return (b._s.Bake($"Relic of {look.UnitId}", ownShade: _ => 1), b.HasHat);
    }

    public static bool IsAimed(Weapon weapon) => weapon is Weapon.Rifle or Weapon.Barrels or Weapon.Cannon or Weapon.Longarm or Weapon.Launcher or Weapon.Bow;

    /// <summary>Returns the angles in degrees by which a weapon on the board leans back, and by which it has to turn to the right to point where the figure looks: idle figures look half to the player, but aim at their enemies.</summary>
    public static (float Back, float Aside) Held(UnitLook look) => look.Weapon switch
    {
        _ when look.Plan == Plan.Platform => (0, 0),
        _ when IsPorted(look) => (32, 45),
        var gun when IsAimed(gun) || gun == Weapon.Rocket => (0, 45),
        Weapon.Pistol => (0, -45),
        Weapon.Blade or Weapon.Spear or Weapon.Hammer or Weapon.Axe or Weapon.Club or Weapon.Scythe or Weapon.GreatScythe or Weapon.Staff or Weapon.Storm => (10, 0),
        _ => (0, 0),
    };

    /// <summary>Returns a place or a way as the player sees it on an idle figure: ahead is to the enemies, and near is to the player. On a stage the figure looks straight at him.</summary>
    private Vector3 Seen(float ahead, float up, float near) => !_isSmall ? new(IsAhead(_look) ? -ahead : ahead, up, near) : new((IsAhead(_look) ? near - ahead : ahead - near) * 0.707f, up, (ahead + near) * 0.707f);

    /// <summary>Returns a place for a weapon that points along +Y and turns its broad side to the player.</summary>
    private Matrix4x4 Broadside(Vector3 at, Vector3 way)
    {
        var turn = IsAhead(_look) ? -1 : 1;
        var y = Vector3.Normalize(way);
        var x = Vector3.Normalize(Vector3.Cross(y, _isSmall ? Seen(0, DepthSeen, RiseSeen) : Vector3.UnitZ)) * turn;
        var z = Vector3.Cross(x, y) * turn;
        return Solid.Axes(at, x, y, z);
    }

    /// <summary>The gloss of cloth in the colour of the figure's side. No other part has it, so that the cloth is found again when the figure changes sides.</summary>
    private const float SideGloss = 0.11f;

    private static Color SideOf(bool isEnemy) => isEnemy ? Palette.Enemy : Palette.Own;

    /// <summary>Returns the colour that a corner of a finished figure has once the figure fights for the given side.</summary>
    public static Color ForSide(Color color, float gloss, bool isEnemy)
    {
        if (gloss != SideGloss) return color;
        // Lit edges and the shade near the feet are in the colour already.
        const float share = 0.85f;
        var (from, to) = (SideOf(!isEnemy), SideOf(isEnemy));
        return new(Math.Clamp(color.R + (to.R - from.R) * share, 0, 1), Math.Clamp(color.G + (to.G - from.G) * share, 0, 1), Math.Clamp(color.B + (to.B - from.B) * share, 0, 1), color.A);
    }

    /// <summary>Builds the hem of the coat, and for heroes a belt in the colour of their side, with a light buckle, and a yoke around the neck.</summary>
    private void Dress(float top, float waist, float chest)
    {
        var (coat, isBroad) = (Coat.Color, chest > waist);
        waist = MathF.Max(waist, chest * 0.92f);
        Paint belt = new(SideOf(IsEnemy(_look)), SideGloss), buckle = new(Color.Rgb(LightOf(coat) > 0.42f ? 0xFFD75E : 0xFFF3D0), 0.4f);
        // A yoke of nearly the same colour as the coat would not be seen.
        var other = (Coat == _main ? _trim : _main).Color;
        Paint yoke = new(Vector3.Distance(Full(coat), Full(other)) < 0.35f ? coat.Light(0.66f) : Second(coat, other));
        // A wide hem would hide the feet of broad figures.
        var hem = waist * (isBroad ? 1.06f : 1.15f);
        _s.Loft(new(coat.Dark(0.16f)), 20, new(-0.22f, hem * 0.90f, hem * 0.82f), new(-0.14f, hem, hem * 0.92f), new(0.14f, waist * 1.05f, waist * 0.96f));
        _s.Loft(belt, 20, new(0.09f, waist * 1.06f, waist * 0.97f), new(0.12f, waist * 1.10f, waist * 1.01f), new(0.26f, waist * 1.08f, waist * 0.99f), new(0.29f, waist * 1.02f, waist * 0.93f));
        using (_s.In(Solid.Along(default, Seen(0.25f, 0, 0.97f)))) _s.Block(buckle, new(0, waist * 0.95f, 0.19f), 0.26f, 0.18f, 0.24f, 0.03f);
        // On broad shoulders it is smaller, or it would hide the coat from above.
        if (isBroad) _s.Loft(yoke, 20, new(top * 0.94f, chest * 0.78f, chest * 0.66f), new(top + 0.02f, chest * 0.70f, chest * 0.60f), new(top + 0.10f, chest * 0.50f, chest * 0.43f));
        else _s.Loft(yoke, 20, new(top * 0.66f, chest * 1.10f, chest * 0.94f), new(top * 0.82f, chest * 1.04f, chest * 0.90f), new(top + 0.09f, chest * 0.62f, chest * 0.54f));
    }

    /// <summary>Shortens the figure, so that the head ends below the bars of the row behind.</summary>
    private Frame Posed(Frame f)
    {
        if (_look.Plan == Plan.Rider) return f with { Shoulder = f.Hip + (f.Shoulder - f.Hip) * 0.7f };
        var hip = 0.34f + f.Hip * 0.36f;
        return f with { Hip = hip, Shoulder = hip + (f.Shoulder - f.Hip) * 0.68f, Wide = MathF.Min(f.Wide, 0.78f), Head = f.Head * 0.96f };
    }

    /// <summary>Lets the figure stand upright: the trunk reaches down to the boots, as legs would only be a few pixels of something else.</summary>
    private Frame Upright(Frame f) => _look.Plan is Plan.Rider or Plan.Caster ? f : f with { Hip = Own != null ? f.Hip : 0.40f, Lean = 0 };

    /// <summary>Makes leaders squat. As nobody's head may be higher than the others', they are larger in everything else instead.</summary>
    private Frame Leading(Frame f) => _look is { IsBoss: true, Oddity: Oddity.None } && _look.Plan != Plan.Rider ? f with { Shoulder = MathF.Min(f.Shoulder, f.Hip + 0.62f) } : f;

    /// <summary>
    /// Bends in what is as high as a head: in the row behind, the bars of two units begin at both sides of it. Below the chin a figure may fill its tile.
    /// The tallest hats are pressed down to the height of the others, as they would lie over the hands of those behind.
    /// </summary>
    private void Narrow(float scale)
    {
        var (chin, brow, widest, narrowest) = _look.IsBoss ? (0.84f, 1.10f, 2.20f, 1.00f) : IsStalker || Own != null || _look.Plan == Plan.Rider || _look.Oddity == Oddity.TwoHeads ? (0.74f, 0.96f, 2.05f, 0.84f) : _look.Stature != Stature.None ? (0.82f, 1.02f, 1.56f, 0.80f) : (0.62f, 0.92f, 1.50f, 0.75f);
        var way = IsEnemy(_look) ? 1 : -1;
        var (body, head) = (Aside(BodyTurn), Aside(HeadTurn));
        var top = 0f;
        _s.Bend((at, bone) =>
        {
            var (height, far, aside) = Measure(at, bone);
            top = MathF.Max(top, height);
            var room = float.Lerp(widest, narrowest, Math.Clamp((height - chin) / (brow - chin), 0, 1));
            var over = MathF.Abs(far) - room * 0.85f;
            return over <= 0 ? at : at - aside * (MathF.CopySign(over - over / (1 + over / (room * 0.15f)), far) / scale);
        });
        if (top > HighestHat) _s.Bend((at, bone) => at with { Y = at.Y - MathF.Max(0, Measure(at, bone).Height - HatBegins) * (top - HighestHat) / ((top - HatBegins) * RiseSeen * scale) });

        (float Height, float Far, Vector3 Aside) Measure(Vector3 at, int bone)
        {
            var aside = bone == Skull ? head : body;
            var neck = bone == Skull ? _pivots[Skull] : default;
            var from = at - neck;
            var near = (from.Z * aside.X - from.X * aside.Z + neck.Z * body.X - neck.X * body.Z) * way;
            return ((at.Y * RiseSeen - near * DepthSeen) * scale, (Vector3.Dot(from, aside) + neck.Z * body.Z + neck.X * body.X) * scale, aside);
        }

        Vector3 Aside(float degrees) => MathF.SinCos(degrees * MathF.PI / 180) is var (sin, cos) ? new(way * cos, 0, sin) : default;
    }

    /// <summary>Gives the figure a large head on a small body: from afar people look at faces. The hands keep their size, and so does what they hold.</summary>
    private void Exaggerate()
    {
        var (neck, small, lower) = (_pivots[Skull], new Vector3(0.88f, 0.70f, 0.88f), new Vector3(0, IsAimed(_look.Weapon) || _look.Weapon == Weapon.Rocket ? -0.30f : -0.12f, 0));
        _s.Bend(Place);
        for (var i = 0; i < Bones; i++) _pivots[i] = Place(_pivots[i], i);
        for (var i = 0; i < _tips.Count; i++) _tips[i] = (_tips[i].Bone, Place(_tips[i].At, _tips[i].Bone));
        _hand = Place(_hand, RightArm);

        Vector3 Place(Vector3 at, int bone) => bone switch { Skull => neck * small + (at - neck) * 1.2f, RightArm or LeftArm or Loose => at + lower, _ => at * small };
    }

    /// <summary>Draws a hand in that would be over the next tile.</summary>
    private static Vector3 Drawn(Vector3 hand)
    {
        var far = new Vector2(hand.X, hand.Z).Length();
        return far <= HandRoom ? hand : new(hand.X * HandRoom / far, hand.Y, hand.Z * HandRoom / far);
    }

    /// <summary>Returns the places of both hands. Each kind of weapon has a stance that is known by its outline, with ground between the weapon and the body.</summary>
    private (Vector3, Vector3) CloseHands(Frame f, float top)
    {
        var (left, right) = Stances(f, top);
        return IsAimed(_look.Weapon) || IsSwinging ? (left, right) : (Drawn(left), Drawn(right));
    }

    private (Vector3, Vector3) Stances(Frame f, float top)
    {
        var beside = MathF.Max(f.Wide, 0.66f) + 0.14f;
        var free = Seen(IsAhead(_look) ? -beside : beside, top * 0.40f, 0.30f);
        if (OwnStance(top) is { } own) return own;
        switch (_look.Weapon)
        {
            case Weapon.Bow: return (Seen(0.80f, top * 0.50f, 0.50f), Seen(0.10f, top * 0.46f, 0.74f));
            case var gun when IsAimed(gun): return (Seen(0.74f, top * 0.62f, 0.70f), Seen(0.16f, top * 0.58f, 0.80f));
            case Weapon.Staff or Weapon.Storm: return (free, Seen(beside + 0.16f, 0, 0.66f));
            case var weapon when Dangles(weapon) || weapon == Weapon.Kegs: return (free, Seen(beside + 0.06f, top * 0.80f, 0.20f));
            case Weapon.Fists: return (free, Seen(beside, top * 0.40f, 0.30f));
            case Weapon.Sickles or Weapon.Knives: return (Seen(-beside, top * 0.16f, 0.50f), Seen(beside, top * 0.16f, 0.50f));
            case Weapon.Claw: return (Seen(-beside - 0.06f, 0, 0.56f), Seen(beside + 0.06f, 0, 0.56f));
            case var _ when _look.Shield: return (Seen(beside, top * 0.25f, 0.42f), Seen(-beside, top * 0.20f, 0.40f));
            default: return (free, Seen(beside + 0.06f, 0, 0.56f));
        }
    }

    /// <summary>Builds what the hands hold.</summary>
    private void HoldClose(Vector3 left, Vector3 right)
    {
        if (_look.Shield) using (_s.In(Broadside(left, Seen(0.10f, 1, -0.25f)))) Shield();
        _s.Bone = RightArm;
        if (HoldOwn(left, right)) return;
        switch (_look.Weapon)
        {
            case Weapon.Bow: ShortBow(left, right); break;
            case Weapon.Lantern: using (Hung(right)) Lamp(); break;
            case Weapon.Chain: using (Hung(right)) Shackle(); break;
            case Weapon.Flail: using (Hung(right)) SpikedBall(); break;
            case Weapon.Kegs:
                using (_s.At(right + new Vector3(0, 0.05f, 0), scale: 1.5f)) { Keg(); Tip(0.5f); }
                break;
            case var gun when IsAimed(gun): Point(right, _look is { Trade: Trade.Soldier, Weapon: Weapon.Barrels } ? Seen(1, 0.36f, -0.14f) : Seen(1, 0.12f, -0.04f), ShortGun, gun switch { Weapon.Launcher => 1, Weapon.Longarm => 1.05f, _ => 1.25f }); break;
            case Weapon.Sickles or Weapon.Knives:
                Point(right, Seen(0.50f, 0.80f, -0.32f), ShortTool, 1.1f);
                _s.Bone = LeftArm;
                Point(left, Seen(-0.50f, 0.80f, -0.32f), () => { using (_s.In(Matrix4x4.CreateScale(-1, 1, 1))) ShortTool(); }, 1.1f);
                break;
            case Weapon.Claw:
                Point(right, Seen(0.70f, 0.66f, -0.28f), ShortTool);
                _s.Bone = LeftArm;
                Point(left, Seen(-0.70f, 0.66f, -0.28f), ShortTool);
                break;
            case Weapon.Pistol: Point(right, Seen(1, 0.16f, -0.04f), ShortTool); break;
            case Weapon.Fists:
                foreach (var hand in new[] { right, left })
                {
                    _s.Bone = hand == right ? RightArm : LeftArm;
                    using var fist = _s.In(Solid.Along(hand, hand + new Vector3(0, 0.10f, 1)));
                    _s.Loft(_brass, 10, new(-0.54f, 0.38f, 0.38f), new(-0.30f, 0.34f, 0.34f));
                    _s.Block(_metal, new(0, -0.34f, 0), 0.78f, 0.66f, 0.74f, 0.14f);
                    _s.Block(_edge, new(0, 0.12f, 0), 0.88f, 0.26f, 0.84f, 0.08f);
                    Tip(0.45f);
                }
                break;
            case Weapon.Staff or Weapon.Storm: Point(right, Seen(0.16f, 1, -0.12f), ShortTool); break;
            default: Point(right, Seen(_look.Shield ? -0.40f : 0.40f, 0.84f, -0.36f), ShortTool); break;
        }
    }

    private void Point(Vector3 hand, Vector3 way, Action tool, float size = 1)
    {
        using var place = _s.In(Matrix4x4.CreateScale(size, IsAimed(_look.Weapon) ? size : size * 0.76f, size) * Broadside(hand, way));
        tool();
    }

    private void Shield()
    {
        using var place = _s.At(new(0, 0.04f, 0.30f), scale: 1.15f);
        _s.Plate(_trim, 0.16f, 0.10f, 0, new(0, -0.86f), new(0.56f, -0.36f), new(0.60f, 0.56f), new(0, 0.74f), new(-0.60f, 0.56f), new(-0.56f, -0.36f));
        using (_s.At(new(0, 0, 0.06f))) _s.Plate(_main with { Color = _main.Color.Light(0.55f) }, 0.16f, 0.12f, 0.05f, new(0, -0.66f), new(0.42f, -0.28f), new(0.45f, 0.44f), new(0, 0.58f), new(-0.45f, 0.44f), new(-0.42f, -0.28f));
    }

    /// <summary>Builds a gun that is aimed to the side: a stock, and a barrel whose mouth is bright in the hands of heroes. What hangs below it is at +X.</summary>
    private void ShortGun()
    {
        var (barrel, mouth) = (Barrel, _look.Trade == Trade.None ? _hilt : Barrel);
        if (_look.Weapon == Weapon.Launcher)
        {
            _s.Loft(barrel, 10, new(-1.20f, 0.32f, 0.32f), new(-1.00f, 0.22f, 0.22f), new(0.75f, 0.22f, 0.22f), new(1.05f, 0.34f, 0.34f));
            Gleam(0.16f, new(-0.08f, -0.90f), new(-0.08f, 0.80f));
            _s.Loft(mouth, 10, new(0.78f, 0.26f, 0.26f), new(1.06f, 0.38f, 0.38f), new(1.16f, 0.18f, 0.18f));
            _s.Loft(barrel, 10, new(-0.25f, 0.26f, 0.26f), new(0.25f, 0.26f, 0.26f));
            Tip(1.2f);
            return;
        }
        if (_look.Trade == Trade.Soldier)
        {
            LineGun();
            return;
        }
        _s.Plate(Haft, 0.24f, 0.16f, 0, new(-0.10f, -0.62f), new(0.34f, -0.62f), new(0.14f, 0.02f), new(-0.12f, 0.02f));
        switch (_look.Weapon)
        {
            case Weapon.Cannon:
                _s.Loft(barrel, 10, new(-0.05f, 0.24f, 0.24f), new(0.40f, 0.28f, 0.28f));
                _s.Loft(barrel, 10, new(0.38f, 0.20f, 0.20f), new(0.95f, 0.22f, 0.22f), new(1.25f, 0.36f, 0.36f));
                Gleam(0.15f, new(-0.08f, 0.46f), new(-0.08f, 0.94f));
                _s.Loft(mouth, 10, new(1.22f, 0.28f, 0.28f), new(1.32f, 0.16f, 0.16f));
                Tip(1.35f);
                break;
            case Weapon.Barrels:
                _s.Loft(barrel, 10, new(-0.04f, 0.26f, 0.26f), new(0.36f, 0.26f, 0.26f));
                foreach (var x in new[] { -0.15f, 0.15f }) _s.Limb(barrel, new(x, 0.34f, 0), new(x, 1.20f, 0), 0.12f, 0.12f, 6);
                _s.Block(mouth, new(0, 0.96f, 0), 0.60f, 0.24f, 0.34f, 0.04f);
                Tip(1.3f);
                break;
            default:
                var isLong = _look.Weapon == Weapon.Longarm;
                _s.Plate(barrel, 0.28f, 0.14f, 0, new(-0.22f, 0), new(0.22f, 0), new(0.22f, 0.60f), new(-0.22f, 0.60f));
                if (isLong) _s.Limb(barrel, new(-0.32f, 0.10f, 0), new(-0.32f, 0.52f, 0), 0.11f, 0.13f, 6);
                _s.Limb(barrel, new(0, 0.54f, 0), new(0, isLong ? 1.60f : 1.20f, 0), 0.15f, 0.15f, 8);
                Gleam(0.09f, new(-0.06f, 0.62f), new(-0.06f, isLong ? 1.48f : 1.08f));
                _s.Loft(mouth, 8, new(isLong ? 1.50f : 1.10f, 0.22f, 0.22f), new(isLong ? 1.72f : 1.34f, 0.22f, 0.22f));
                Tip(isLong ? 1.75f : 1.4f);
                break;
        }
    }

    /// <summary>Builds the weapon along +Y from the grip. Blades on one side point to -X, away from the face.</summary>
    private void ShortTool()
    {
        switch (_look.Weapon)
        {
            case Weapon.Club: Mace(); break;
            case Weapon.Rocket: Tube(); break;
            case Weapon.Drills: Drill(); break;
            case Weapon.Hammer:
                Shaft(-0.30f, 1.0f);
                Mallet(_iron, _look.Trade == Trade.None ? _trim : _plume);
                Tip(1.1f);
                break;
            case Weapon.Axe:
                Shaft(-0.30f, 1.45f);
                _s.Plate(_blade, 0.20f, 0.25f, 0.02f, new(0.12f, 0.76f), new(0.12f, 1.04f), new(-0.24f, 1.10f), new(-0.60f, 1.62f), new(-0.84f, 0.90f), new(-0.60f, 0.18f), new(-0.24f, 0.70f));
                Gleam(0.09f, new(-0.50f, 0.42f), new(-0.62f, 0.90f), new(-0.50f, 1.36f));
                Tip(1.2f);
                break;
            case Weapon.Pistol:
                _s.Plate(_wood, 0.20f, 0.12f, 0, new(-0.02f, -0.10f), new(0.44f, -0.24f), new(0.44f, 0.02f), new(0, 0.20f));
                _s.Block(_iron, new(-0.05f, -0.08f, 0), 0.28f, 0.86f, 0.26f, 0.04f);
                Gleam(0.11f, new(-0.08f, 0), new(-0.08f, 0.68f));
                Tip(0.8f);
                break;
            case Weapon.Scythe or Weapon.GreatScythe:
                Shaft(-0.40f, 1.45f);
                _s.Plate(_look.Trade == Trade.None ? _blade : _plume, 0.18f, 0.25f, 0.02f, new(0.12f, 1.20f), new(0.14f, 1.58f), new(-0.46f, 1.56f), new(-1.02f, 1.06f), new(-1.22f, 0.40f), new(-0.70f, 0.96f));
                Gleam(0.09f, new(-0.20f, 1.38f), new(-0.62f, 1.14f), new(-0.94f, 0.80f));
                Tip(1.4f);
                break;
            case Weapon.Spear:
                Shaft(-0.50f, 0.55f);
                _s.Loft(_trim, 8, new(0.34f, 0.13f, 0.13f), new(0.52f, 0.17f, 0.17f));
                _s.Plate(_blade, 0.18f, 0.25f, 0.04f, new(0, 0.44f), new(0.30f, 0.72f), new(0, 1.32f), new(-0.30f, 0.72f));
                Gleam(0.09f, new(-0.08f, 0.62f), new(-0.08f, 0.98f));
                Tip(1.2f);
                break;
            case Weapon.Staff or Weapon.Storm:
                Shaft(_isSmall ? -0.7f : -1.1f, 0.50f);
                if (_look.Weapon == Weapon.Staff) _s.Loft(_charge with { Glow = 0.35f }, 6, new(0.44f, 0.20f, 0.20f), new(0.84f, 0.52f, 0.52f), new(1.50f, 0.02f, 0.02f));
                else _s.Plate(new(Color.Rgb(0xFFE14A), 0, 0.9f), 0.24f, 0.2f, 0.02f, new(-0.06f, 0.30f), new(0.60f, 1.08f), new(0.20f, 1.08f), new(0.46f, 1.80f), new(-0.60f, 0.88f), new(-0.16f, 0.88f));
                Tip(0.9f);
                break;
            case Weapon.Sickles:
                // The point bends away from the body.
                _s.Plate(_gunmetal with { Color = _gunmetal.Color.Dark(0.12f) }, 0.20f, 0.2f, 0.02f, new(-0.12f, 0.20f), new(0.12f, 0.20f), new(0.14f, 0.70f), new(0.24f, 1.20f), new(0.60f, 1.80f), new(0.08f, 1.64f), new(-0.12f, 1.20f), new(-0.17f, 0.70f));
                Gleam(0.10f, new(-0.05f, 0.36f), new(-0.07f, 0.76f), new(-0.02f, 1.20f), new(0.16f, 1.52f));
                _s.Block(new(Palette.Gold, 0.2f), new(-0.04f, 0.24f, 0), 0.56f, 0.18f, 0.34f, 0.04f);
                Tip(1.1f);
                break;
            case Weapon.Claw:
                for (var i = -1; i <= 1; i++) _s.Horn(_iron, 0.17f, 0.02f, new(i * 0.20f, 0.05f, 0), new(i * 0.44f, 0.44f, 0), new(i * 0.40f, 0.96f, 0.04f));
                Tip(0.8f);
                break;
            default:
                var (wide, end) = _look.Weapon == Weapon.Knives ? (0.18f, 1.50f) : (0.32f, 1.60f);
                _s.Block(_hilt, new(0, 0.12f, 0), wide * 3.2f, 0.16f, 0.24f, 0.04f);
                _s.Plate(_blade, 0.18f, 0.3f, 0.04f, new(-wide, 0.24f), new(wide, 0.24f), new(wide * 1.1f, end * 0.74f), new(0, end), new(-wide * 1.1f, end * 0.74f));
                Gleam(0.09f, new(-wide * 0.35f, 0.32f), new(-wide * 0.35f, end * 0.78f));
                Tip(end);
                break;
        }
    }

    /// <summary>Returns the scope in which a thing is built that hangs from a short stick. It is before the arm, which would hide it.</summary>
    private Solid.Scope Hung(Vector3 hand) => Held(hand, Seen(-0.25f, 0.40f, 0.60f), 0.62f, () => Shaft(-0.30f, 0.66f));

    /// <summary>Builds a lantern that hangs from the hand. Its glass is wider than its roof, which would hide the light from above.</summary>
    private void Lamp()
    {
        Paint frame = new(Color.Rgb(0x3E4762), 0.3f);
        _s.Loft(frame, 6, new(-0.32f, 0.30f, 0.30f), new(-0.14f, 0.12f, 0.12f), new(0.02f, 0.08f, 0.08f));
        _s.Loft(new(Color.Rgb(0xFFB400), 0, 1), 6, new(-1.00f, 0.32f, 0.32f), new(-0.66f, 0.48f, 0.48f), new(-0.32f, 0.32f, 0.32f));
        _s.Ball(new(Color.Rgb(0xFFF6B4), 0, 1), Seen(0, -0.62f, 0.34f), 0.20f, 0.22f, 0.20f, 8);
        _s.Loft(frame, 6, new(-1.14f, 0.34f, 0.34f), new(-0.98f, 0.34f, 0.34f));
        Tip(-0.6f);
    }

    /// <summary>Builds a chain with a ring that is open where it broke.</summary>
    private void Shackle()
    {
        foreach (var y in new[] { -0.10f, -0.62f }) _s.Horn(_iron, 0.10f, 0.10f, [.. Enumerable.Range(0, 9).Select(i => Seen(0.17f * MathF.Cos(i * MathF.Tau / 8), y + 0.28f * MathF.Sin(i * MathF.Tau / 8), 0))]);
        var ring = new Vector3[10];
        for (var i = 0; i < ring.Length; i++) { var (up, ahead) = MathF.SinCos(1.2f + i * 0.56f); ring[i] = Seen(ahead * 0.42f, up * 0.42f - 1.28f, 0); }
        _s.Horn(_iron, 0.15f, 0.15f, ring);
        Tip(-1.2f);
    }

    /// <summary>Builds a dark ball, whose light points stand around it as the player sees it.</summary>
    private void SpikedBall()
    {
        Links(2, 0.22f);
        using var place = _s.At(new(0, -0.86f, 0));
        _s.Ball(_gunmetal, default, 0.40f, 0.40f, 0.40f, 10);
        for (var i = 0; i < 7; i++)
        {
            var (up, ahead) = MathF.SinCos(i * MathF.Tau / 6);
            var way = i < 6 ? Seen(ahead, up, 0) : Seen(0, 0.6f, 0.8f);
            _s.Horn(_iron, 0.16f, 0.01f, way * 0.30f, way * 0.48f, way * 0.68f);
        }
        Tip(0);
    }

    /// <summary>Builds a drawn bow, which turns its broad side to the player.</summary>
    private void ShortBow(Vector3 left, Vector3 right)
    {
        _s.Bone = RightArm;
        _s.Horn(_wood, 0.13f, 0.13f, Part(-0.42f, -1), Part(-0.02f, -0.58f), Part(0.08f, 0), Part(-0.02f, 0.58f), Part(-0.42f, 1));
        foreach (var way in new[] { 1, -1 }) _s.Limb(_iron, Part(-0.42f, way), right, 0.035f, 0.035f, 6);
        _s.Limb(_iron, right, Part(0.40f, 0), 0.06f, 0.06f, 6);
        using (_s.In(Solid.Along(Part(0.36f, 0), Part(1, 0))))
        {
            _s.Loft(_charge, 6, new(0, 0.18f, 0.18f), new(0.42f, 0.01f, 0.01f));
            Tip(0.4f);
        }

        Vector3 Part(float ahead, float up) => left + Seen(ahead, up, 0);
    }

    /// <summary>Builds the light stripe that shines on the broad side of a blade or along a barrel.</summary>
    private void Gleam(float near, params ReadOnlySpan<Vector2> line)
    {
        var path = new Vector3[line.Length];
        for (var i = 0; i < path.Length; i++) path[i] = new(line[i], near);
        _s.Horn(new(Color.White, 0, 0.8f), 0.08f, 0.08f, path);
    }

    /// <summary>The paint of grips: those of heroes are dark, so that their light hands are seen on them.</summary>
    private Paint Haft => _look.Trade == Trade.None ? _handle : _wood;

    private void Shaft(float from, float to) => _s.Limb(Haft, new(0, from, 0), new(0, to, 0), 0.12f, 0.12f, 6);

    private void Mallet(Paint head, Paint band)
    {
        using var turned = _s.At(new(0, 1.16f, 0), roll: 90);
        _s.Loft(head, 8, new(-0.48f, 0.30f, 0.30f, 6), new(0.48f, 0.30f, 0.30f, 6));
        _s.Loft(band, 8, new(-0.16f, 0.34f, 0.34f, 6), new(0.16f, 0.34f, 0.34f, 6));
    }

    /// <summary>Builds feathers or leaves that have grown together to one shape with a few large points. Its middle is the place.</summary>
    private void Fan(Paint paint, int points, float arc, float inner, float outer)
    {
        var line = new Vector2[points * 2 + 3];
        (line[^2], line[^1]) = (new(-0.20f, 0), new(0.20f, 0));
        for (var i = 0; i <= points * 2; i++)
        {
            var (y, x) = MathF.SinCos((90 + arc * (i / (points * 2f) - 0.5f)) * MathF.PI / 180);
            line[i] = new Vector2(x, y) * (i % 2 == 0 ? inner : outer);
        }
        _s.Plate(paint, 0.22f, 0.3f, 0.02f, line);
    }

    /// <summary>Builds what a figure without a trade's hat has on its head: horns, feathers, or the crest by which heroes of one people differ.</summary>
    private void Topping()
    {
        if (_look.Oddity != Oddity.None) return;
        using var low = _s.In(Matrix4x4.CreateScale(1, HatHeight, 1));
        if (_face == Head.Horned) _s.Both(_ => _s.Horn(_bone, 0.14f, 0.02f, new(0.20f, 0.24f, 0), new(0.38f, 0.38f, 0), new(0.43f, 0.58f, 0.04f), new(0.33f, 0.78f, 0.06f)));
        else if (_face == Head.Bird) Plumes(0.30f, _glow with { Glow = 0.15f });
        else if (_face == Head.Insect) _s.Both(_ => _s.Horn(_trim, 0.11f, 0.03f, new(0.14f, 0.24f, 0), new(0.26f, 0.46f, -0.08f), new(0.32f, 0.64f, 0.04f)));
        else if (_face != Head.Orc)
            switch (_look.Crest % 5)
            {
                case 1: using (_s.At(new(0, 0.08f, -0.04f), pitch: -12)) Fan(_plume, 5, 150, 0.54f, 0.68f); break;
                case 2: // a crown
                    _s.Loft(_plume, 10, new(0.20f, 0.33f, 0.35f), new(0.36f, 0.37f, 0.38f));
                    for (var i = 0; i < 5; i++) using (_s.At(new(0, 0.30f, 0), yaw: i * 72)) _s.Horn(_plume, 0.13f, 0.02f, new(0, 0, 0.30f), new(0, 0.16f, 0.33f), new(0, 0.32f, 0.36f));
                    break;
                case 4: _s.Both(_ => { using (_s.At(new(0.24f, 0.12f, -0.06f), yaw: -76)) _s.Plate(_plume, 0.14f, 0.2f, 0.01f, new(-0.16f, -0.06f), new(0.22f, 0), new(-0.10f, 0.34f), new(-0.40f, 0.42f)); }); break;
                case 3: _s.Loft(_look.Trade == Trade.None ? _cloth : _low, 12, new(-0.42f, 0.42f, 0.36f, Dz: -0.08f), new(0, 0.42f, 0.40f, Dz: -0.09f), new(0.28f, 0.34f, 0.36f, Dz: -0.08f), new(0.46f, 0.10f, 0.14f, Dz: -0.16f)); break;
                case 0 when _face < Head.Spire && _face != Head.Lens: // a comb from front to back
                    using (_s.At(new(0, 0.14f, -0.02f), yaw: -90)) _s.Plate(_plume, 0.18f, 0.16f, 0.01f, new(-0.40f, -0.04f), new(0.30f, 0.04f), new(0.34f, 0.24f), new(0.10f, 0.42f), new(-0.22f, 0.42f), new(-0.46f, 0.22f));
                    break;
            }
    }

    /// <summary>Builds three feathers that are swept back.</summary>
    private void Plumes(float y, Paint paint)
    {
        for (var i = -1; i <= 1; i++) _s.Horn(paint, 0.15f, 0.04f, new(i * 0.10f, y - 0.06f, 0.02f), new(i * 0.22f, y + 0.24f - i * i * 0.06f, -0.10f), new(i * 0.34f, y + 0.46f - i * i * 0.12f, -0.34f));
    }

    /// <summary>Builds wings of one piece each, half raised, with a light edge.</summary>
    private void Wings(float top) => _s.Both(_ =>
    {
        using var place = _s.At(new(0.14f, top - 0.10f, -0.40f), yaw: 20);
        _s.Plate(_trim, 0.12f, 0.15f, 0.01f, new(0, -0.34f), new(0.62f, -0.30f), new(1.16f, 0.24f), new(1.10f, 0.92f), new(0.50f, 0.62f), new(0, 0.24f));
        _s.Plate(_main, 0.20f, 0.15f, 0.01f, new(0, -0.20f), new(0.52f, -0.14f), new(0.94f, 0.28f), new(1.04f, 0.86f), new(0.46f, 0.58f), new(0, 0.24f));
    });

    /// <summary>Builds a bird that strikes with its feet: a round body, a large beak, a wing on each side, and two large feet.</summary>
    private void Fowl()
    {
        using var size = _s.At(new(0, 0.18f, 0), scale: 0.98f);
        On(Root, new(0, 0.8f, 0));
        Paint plumage = new(Lifted(_main.Color), 0.1f), pale = new(plumage.Color.Light(0.6f), 0.05f), beak = new(Color.Rgb(0xFFB43A), 0.2f);
        _s.Ball(plumage, new(0, 0.82f, -0.06f), 0.56f, 0.60f, 0.56f, 12);
        _s.Ball(pale, new(0, 0.74f, 0.14f), 0.42f, 0.46f, 0.46f, 10);
        On(Skull, new(0, 1.2f, 0.1f));
        _s.Ball(plumage, new(0, 1.52f, 0.20f), 0.54f, 0.50f, 0.50f, 12);
        _s.Horn(beak, 0.25f, 0.03f, new(0, 1.48f, 0.58f), new(0, 1.50f, 0.84f), new(0, 1.36f, 1.06f));
        _s.Both(_ => Peeper(new(0.30f, 1.72f, 0.52f), 0.19f));
        using (_s.At(new(0, 1.52f, 0.20f), scale: 1.1f)) Plumes(0.36f, _trim);
        _s.Both(side =>
        {
            On(side > 0 ? LeftArm : RightArm, new(0.45f, 1.05f, -0.1f));
            On(side > 0 ? LeftLeg : RightLeg, new(0.26f, 0.4f, 0.1f));
            var foot = Seen((IsAhead(_look) ? -side : side) * 0.40f, 0, 0.56f) * new Vector3(side, 1, 1);
            _s.Limb(beak, new(0.24f, 0.40f, 0.10f), foot, 0.13f, 0.13f, 6);
            _s.Block(beak, foot + new Vector3(0, -0.14f, 0.10f), 0.44f, 0.20f, 0.52f, 0.05f);
        });
        foreach (var ahead in new[] { 1, -1 })
        {
            var root = Seen(ahead * 0.40f, 0.86f, 0.16f);
            _s.Bone = root.X > 0 ? LeftArm : RightArm;
            using var wing = _s.In(Broadside(root, Seen(ahead, 0.30f, 0)));
            // Three feathers and the arm that they grow from
            for (var i = -1; i <= 1; i++) using (_s.At(new(i * 0.16f, 0.20f, 0), roll: -i * 26)) _s.Plate(pale, 0.14f, 0.2f, 0.02f, new(-0.16f, 0), new(0.16f, 0), new(0.20f, 0.50f), new(0, 0.84f), new(-0.20f, 0.50f));
            _s.Ball(plumage, new(0, 0.20f, 0.04f), 0.34f, 0.34f, 0.16f, 10);
        }
        _tips.Add((LeftLeg, _s.Here(new(0, 0, 0.8f))));
        On(Chest, new(0, 0.9f, 0)); On(Back, new(0, 0.9f, -0.5f));
    }
}
