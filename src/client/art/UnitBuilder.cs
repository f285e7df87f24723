using Engine;

namespace Art;

/// <summary>A unit's mesh with what is needed to move it: where its bones turn, by their numbers, and where its weapons end.</summary>
sealed record UnitShape(Mesh Mesh, Vector3[] Pivots, (int Bone, Vector3 At)[] Tips);

/// <summary>Builds unit models: about 3 units high, standing on the ground, facing along their depth axis.</summary>
sealed partial class UnitBuilder
{
    public const int Root = 0, Chest = 1, Skull = 2, RightArm = 3, LeftArm = 4, RightLeg = 5, LeftLeg = 6, Back = 7, Loose = 8, Bones = 9;

    /// <summary>On any thread. Detail 0.6 is for the board, 1 for portraits, 2 for a hero that fills the screen; up to 0.6, what never shows is left out.</summary>
    public static UnitShape Bake(UnitLook look, float detail)
    {
        var b = new UnitBuilder(look, detail);
        b.Build();
        // In a squad on the board, what is that small would be one dark point among many.
        if (detail <= 0.6f && look.Members > 2) b.s.Simplify(0.3f);
        return new(b.s.Bake(look.UnitId, pivots: b.pivots, small: detail <= 0.6f ? 0.08f : null), b.pivots, [.. b.tips]);
    }

    /// <summary>Joints and girth of a standing figure.</summary>
    readonly record struct Frame(float Hip, float Shoulder, float Wide, float Bulk, float Head, float Stride = 0.16f, float Lean = 0);

    readonly UnitLook look; readonly Solid s; readonly Head face;
    readonly Paint main, low, trim, dark, steel, glow, skin, cloth, bone, charge, shoulders, plume;
    readonly Vector3[] pivots = new Vector3[Bones];
    readonly List<(int Bone, Vector3 At)> tips = [];

    UnitBuilder(UnitLook look, float detail)
    {
        (this.look, s, face) = (look, new(detail) { Foot = 0.76f }, look.Faction.Head);
        var f = look.Faction;
        var lift = f.Main.R + f.Main.G + f.Main.B < 1 ? 0.16f : 0;             // very dark factions would sink into their shade
        (main, low, trim, glow) = (new(Matte(f.Main.Light(lift)), 0.45f), new(f.Main.Dark(0.45f - lift), 0.3f), new(Matte(f.Trim), 0.7f), new(f.Glow, 0, 1));
        (dark, steel, bone) = (new(Color.Rgb(0x2B3040), 0.35f), new(Color.Rgb(0x8E9AB0), 0.9f), new(Color.Rgb(0xE9DFC4), 0.3f));
        // What players see of their own units is backs and shoulders: they tell those of one faction apart.
        var own = look.Tone switch { 0 => f.Main.Mix(f.Trim, 0.08f).Dark(0.22f), 1 => f.Trim.Dark(0.18f), 2 => f.Main.Mix(Color.Rgb(0xC9C3B4), 0.7f), 3 => f.Glow.Dark(0.38f), _ => f.Main.Dark(0.62f) };
        (cloth, shoulders) = (new(own, 0), new(look.Tone == 0 ? main.Color : Matte(own.Light(0.08f)), 0.45f));
        skin = new(face switch
        {
            Head.Orc => f.Main.Light(0.18f).Mix(Color.Rgb(0x9CD040), 0.35f), Head.Insect => f.Main.Light(0.2f).Mix(Color.Rgb(0xE06060), 0.45f), _ => Color.Rgb(0xD9A380),
        }, 0.12f);
        charge = new(Palette.Of(look.Element), 0, 1);
        plume = trim;
        if (look.Trade == Trade.None) return;
        // Nobody picks one out of many small figures by a dark coat: bodies as light as the ground's lightest parts, and the trade's colour where the eye from above falls first.
        var (accent, body) = (Palette.Of(look.Trade), Lifted(f.Main));
        (main, low, plume) = (new(body, 0.45f), new(body.Dark(0.35f), 0.3f), new(accent, 0.3f, 0.25f));
        (shoulders, cloth) = (new(accent, 0.3f, 0.08f), new(accent.Dark(0.15f), 0, 0.05f));
    }

    /// <summary>White in full light has no shape left.</summary>
    static Color Matte(Color c) => c.Mix(Color.Rgb(0x7F8DB4), MathF.Max(0, c.R * 0.3f + c.G * 0.59f + c.B * 0.11f - 0.74f) * 1.7f);

    bool IsBare => face is Head.Orc or Head.Insect;
    bool TwoHanded => look.Weapon is Weapon.Rifle or Weapon.Barrels or Weapon.Cannon or Weapon.Launcher or Weapon.Bow;

    void Build()
    {
        // Built for an eye that has the depth axis towards it; here the axis leads away, which would swap left and right.
        using var mirror = s.In(Matrix4x4.CreateScale(-1, 1, 1));
        if (look.Trade is > Trade.None and < Trade.Swarm && look.Plan != Plan.Beast)
        {
            Person(Stance);
            return;
        }
        switch (look.Plan)
        {
            case Plan.Fighter: Person(new(1.18f, 2.16f, 0.66f, 1, 0.40f)); break;
            case Plan.Heavy: Person(new(1.22f, 2.36f, 0.84f, 1.3f, 0.40f, 0.24f)); break;
            case Plan.Scout: Person(new(1.30f, 2.18f, 0.52f, 0.78f, 0.37f, 0.30f, 10)); break;
            case Plan.Caster: Person(new(1.20f, 2.14f, 0.54f, 0.84f, 0.40f, 0.06f)); break;
            case Plan.Brute: Person(new(1.05f, 2.42f, 1.02f, 1.62f, 0.46f, 0.30f, 12)); break;
            case Plan.Flyer: using (s.At(new(0, 0.55f, 0))) Person(new(1.22f, 2.06f, 0.50f, 0.78f, 0.36f, 0.10f, 8)); break;
            case Plan.Rider: Steed(); using (s.At(new(0, 0.62f, -0.16f), scale: 0.86f)) Person(new(1.10f, 2.0f, 0.60f, 0.9f, 0.40f, 0, 6)); break;
            case Plan.Pack when look.Oddity == Oddity.Stone: Pebble(); break;
            case Plan.Pack: Vermin(); break;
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
            case Plan.Figure: Figure(); break;
            default: Platform(); break;
        }
    }

    /// <summary>What follows belongs to this bone, which turns about the point.</summary>
    void On(int bone, Vector3 pivot)
    {
        s.Bone = bone;
        pivots[bone] = s.Here(pivot);
    }

    void Person(Frame f)
    {
        var (b, robed) = (f.Bulk, look.Plan == Plan.Caster);
        if (look.Plan != Plan.Rider) On(Root, new(0, f.Hip, 0));
        s.Bone = Root;
        if (robed)
        {
            s.Loft(cloth, 16, new(0.02f, 0.74f, 0.70f, 2, Fold: 0.14f), new(0.4f, 0.62f, 0.58f, 2, Fold: 0.12f), new(f.Hip, 0.38f, 0.33f, 2, Fold: 0.05f), new(f.Hip + 0.16f, 0.34f, 0.28f));
            s.Loft(trim, 16, new(0.0f, 0.76f, 0.72f, 2, Fold: 0.14f), new(0.11f, 0.75f, 0.71f, 2, Fold: 0.14f));
            using (s.At(new(0, 0, 0.70f), pitch: -17)) s.Plate(trim, 0.08f, 0.16f, 0.01f, new(-0.20f, 0.12f), new(0.20f, 0.12f), new(0.13f, f.Hip), new(-0.13f, f.Hip));
        }
        else s.Both(side => Leg(f, side));
        s.Bone = Root;

        using var lean = s.At(new(0, f.Hip, 0), pitch: f.Lean);
        var top = f.Shoulder - f.Hip;
        // Hips, belt and tabard.
        s.Loft(dark, 10, new(-0.20f, 0.30f * b, 0.24f * b, 3), new(-0.04f, 0.40f * b, 0.31f * b, 3), new(0.14f, 0.36f * b, 0.28f * b, 3), new(top * 0.5f, 0.44f * b, 0.32f * b, 3));
        s.Loft(trim, 10, new(-0.02f, 0.41f * b, 0.33f * b, 3), new(0.04f, 0.44f * b, 0.35f * b, 3), new(0.10f, 0.41f * b, 0.33f * b, 3));
        if (!robed)
        {
            using (s.At(new(0, 0, 0.34f * b), pitch: -8))
            {
                s.Plate(trim, 0.06f, 0.12f, 0, new(0, -0.88f), new(0.22f * b, -0.70f), new(0.20f * b, 0.04f), new(-0.20f * b, 0.04f), new(-0.22f * b, -0.70f));
                using (s.At(new(0, 0, 0.03f))) s.Plate(cloth, 0.05f, 0.12f, 0, new(0, -0.78f), new(0.16f * b, -0.64f), new(0.145f * b, 0.04f), new(-0.145f * b, 0.04f), new(-0.16f * b, -0.64f));
                using (s.At(new(0, -0.46f, 0.06f))) s.Plate(trim, 0.04f, 0.3f, 0.01f, new(0, -0.12f), new(0.08f, 0), new(0, 0.12f), new(-0.08f, 0));
            }
            for (var i = 0; i < 2; i++) s.Loft(low, 12, new(0.12f + i * 0.14f, 0.38f * b, 0.30f * b, 3), new(0.18f + i * 0.14f, 0.42f * b, 0.34f * b, 3), new(0.25f + i * 0.14f, 0.39f * b, 0.31f * b, 3));
            using (s.At(new(0, 0.04f, 0.36f * b))) s.Plate(trim, 0.08f, 0.25f, 0.02f, Polygon(6, 0.13f));
            s.Both(_ => { using (s.At(new(0.34f * b, -0.02f, 0.05f), roll: 16)) s.Block(main, new(0, -0.36f, 0), 0.14f, 0.38f, 0.46f * b, 0.05f, 0.86f); });
        }
        On(Chest, new(0, top * 0.3f, 0));
        // Chest: broad above, narrow below; square for the Dominion, tapered for Tharix.
        var square = look.Faction.Alliance == Alliance.Dominion ? 3.6f : 2.5f;
        s.Loft(main, 12, new(top * 0.34f, 0.36f * b, 0.31f * b, square), new(top * 0.46f, 0.50f * b, 0.40f * b, square, Dz: 0.02f), new(top * 0.78f, 0.58f * b, 0.45f * b, square, Dz: 0.03f),
            new(top, 0.46f * b, 0.34f * b, square), new(top + 0.10f, 0.24f * b, 0.22f * b));
        s.Loft(trim, 12, new(top * 0.43f, 0.45f * b, 0.37f * b, square), new(top * 0.46f, 0.515f * b, 0.415f * b, square, Dz: 0.02f), new(top * 0.51f, 0.50f * b, 0.40f * b, square, Dz: 0.02f));
        s.Loft(trim, 10, new(top + 0.03f, 0.32f * b, 0.28f * b), new(top + 0.13f, 0.34f * b, 0.30f * b), new(top + 0.14f, 0.22f, 0.2f));
        using (s.At(new(0, top * 0.70f, 0.46f * b), pitch: -4))
        {
            s.Plate(trim, 0.10f, 0.22f, 0.01f, Polygon(6, 0.20f * b));
            using (s.At(new(0, 0, 0.05f))) s.Plate(glow, 0.05f, 0.3f, 0.02f, Polygon(6, 0.11f * b));
        }
        if (look.Oddity == Oddity.Belly) Belly(top);
        On(Back, new(0, top, -0.34f * b));
        if (look.Oddity == Oddity.Shell) Shell(top);
        else if (look.Oddity == Oddity.SpiderLegs) SpiderLegs(top);
        else Behind(f, top, b);

        var shoulder = new Vector3(f.Wide, top - 0.06f, 0);
        var (left, right) = Hands(f, top);
        On(LeftArm, shoulder);
        if (TwoHanded) s.Bone = RightArm;
        Arm(shoulder, left, b, 1);
        On(RightArm, shoulder with { X = -shoulder.X });
        Arm(shoulder with { X = -shoulder.X }, right, b, -1);
        s.Both(side =>
        {
            s.Bone = side > 0 ? LeftArm : RightArm;
            using (s.At(shoulder + new Vector3(0.02f, 0.06f, 0), roll: -22)) Pauldron((look.Trade == Trade.None ? 0.36f : 0.42f) * MathF.Sqrt(b), side);
        });
        On(Skull, new(0, top + 0.08f, 0));
        using (s.At(new(0, top + 0.12f + f.Head * 0.85f, 0.06f * b), pitch: -f.Lean * 0.8f, scale: f.Head / 0.40f))
            if (look.Oddity == Oddity.TwoHeads) s.Both(_ => { using (s.At(new(0.42f, 0.08f, 0), roll: -20)) Helmet(); });
            else Helmet();
        Arms(left, right);
    }

    void Leg(Frame f, int side)
    {
        var b = f.Bulk;
        var hip = new Vector3(0.22f * b, f.Hip - 0.08f, 0);
        if (look.Plan != Plan.Rider) On(side > 0 ? LeftLeg : RightLeg, hip);
        var foot = new Vector3(0.30f * b + 0.04f, 0.18f, side * f.Stride);
        var knee = (hip + foot) / 2 + new Vector3(0.05f, 0.05f, 0.12f);
        s.Limb(dark, hip, knee, 0.21f * b, 0.17f * b);
        using (s.In(Solid.Along(foot, knee)))
            s.Loft(main, 8, new(0.02f, 0.15f * b, 0.17f * b, 3), new(0.30f, 0.21f * b, 0.23f * b, 3), new(0.50f, 0.17f * b, 0.19f * b, 3), new(0.56f, 0.1f, 0.1f));
        s.Ball(trim, knee + new Vector3(0, 0, 0.13f * b), 0.13f * b, 0.15f * b, 0.10f * b, 6);
        s.Block(face == Head.Orc ? dark : low, foot with { Y = 0 } + new Vector3(0, 0, 0.07f), 0.34f * b, 0.27f, 0.56f * MathF.Sqrt(b), 0.07f, 0.74f);
    }

    void Arm(Vector3 shoulder, Vector3 hand, float b, int side)
    {
        var middle = (shoulder + hand) / 2;
        var elbow = middle + Vector3.Normalize(new Vector3(side * 0.75f, -0.6f, -0.5f)) * MathF.Sqrt(Math.Max(0.02f, 0.27f * b - (hand - shoulder).LengthSquared() / 4));
        s.Limb(IsBare ? skin : dark, shoulder, elbow, 0.16f * b, 0.14f * b);
        using (s.In(Solid.Along(elbow, hand)))
            s.Loft(main, 8, new(-0.04f, 0.12f * b, 0.12f * b, 3), new(0.08f, 0.17f * b, 0.17f * b, 3), new((hand - elbow).Length() - 0.10f, 0.15f * b, 0.15f * b, 3),
                new((hand - elbow).Length() - 0.04f, 0.1f * b, 0.1f * b));
        var reach = Vector3.Normalize(hand - elbow);
        using (s.In(Solid.Along(hand - reach * 0.16f * b, hand)))
        {
            s.Loft(trim, 10, new(-0.05f, 0.15f * b, 0.15f * b, 3), new(0.0f, 0.185f * b, 0.185f * b, 3), new(0.05f, 0.15f * b, 0.15f * b, 3));
            s.Block(face == Head.Orc ? skin : dark, new(0, 0.04f, 0), 0.27f * b, 0.27f * b, 0.25f * b, 0.07f * b);
        }
    }

    void Pauldron(float r, int side)
    {
        switch (look.Faction.Alliance)
        {
            case Alliance.Dominion:
                s.Loft(trim, 12, new(-0.10f, r * 1.04f, r * 1.10f, 2.6f), new(0, r * 1.10f, r * 1.16f, 2.6f), new(0.05f, r, r * 1.06f, 2.6f));
                s.Loft(shoulders, 12, new(0.02f, r, r * 1.06f, 2.6f), new(r * 0.55f, r * 0.88f, r * 0.92f, 2.4f), new(r * 0.9f, r * 0.5f, r * 0.52f), new(r, r * 0.18f, r * 0.18f));
                break;
            case Alliance.Tharix:
                for (var i = 0; i < 2; i++)
                    using (s.At(new(0.04f + i * 0.05f, i * 0.15f, 0), roll: -16 + i * 22))
                        s.Loft(i == 0 ? low : shoulders, 10, new(-0.04f, r * 0.95f, r), new(r * 0.35f, r * 0.86f, r * 0.84f, Dx: 0.05f), new(r * 0.75f, r * 0.4f, r * 0.42f, Dx: 0.18f),
                            new(r * 1.15f, 0.03f, 0.05f, Dx: 0.36f));
                break;
            default:
                s.Loft(shoulders, 8, new(-0.06f, r * 1.08f, r * 1.08f, 2.4f), new(r * 0.5f, r * 0.95f, r * 0.95f, 2.4f), new(r * 0.92f, r * 0.3f, r * 0.3f));
                for (var i = 0; i < (side > 0 ? 3 : 1); i++)
                    s.Horn(bone, 0.10f, 0.01f, new(0.12f + 0.05f * i, r * 0.55f, (i - 1) * 0.2f), new(0.26f + 0.04f * i, r * 0.95f, (i - 1) * 0.27f), new(0.30f, r * 1.55f, (i - 1) * 0.30f));
                break;
        }
    }

    void Helmet()
    {
        if (face == Head.Orc)
        {
            s.Ball(skin, new(0, 0, 0), 0.33f, 0.34f, 0.34f);
            s.Block(skin, new(0, -0.32f, 0.10f), 0.52f, 0.26f, 0.46f, 0.08f, 1.1f);
            s.Both(_ => { s.Horn(bone, 0.06f, 0.01f, new(0.19f, -0.14f, 0.32f), new(0.23f, 0.04f, 0.38f), new(0.22f, 0.16f, 0.36f)); s.Horn(skin, 0.10f, 0.02f, new(0.28f, 0.02f, 0), new(0.46f, 0.10f, -0.05f),
                new(0.62f, 0.08f, -0.12f)); Eye(0.13f, 0.07f, 0.31f, 0.06f); });
            s.Loft(trim, 10, new(0.10f, 0.36f, 0.37f), new(0.24f, 0.34f, 0.35f), new(0.42f, 0.14f, 0.15f));
            s.Horn(steel, 0.08f, 0.01f, new(0, 0.36f, 0), new(0, 0.55f, 0), new(0, 0.72f, 0));
        }
        else if (face == Head.Insect)
        {
            using (s.At(new(0, 0, 0.06f), pitch: 66)) s.Loft(main, 8, new(-0.55f, 0.10f, 0.08f), new(-0.2f, 0.34f, 0.26f), new(0.1f, 0.30f, 0.26f), new(0.42f, 0.12f, 0.12f));
            s.Both(_ => { Eye(0.21f, 0.13f, 0.30f, 0.07f); Eye(0.13f, 0.20f, 0.44f, 0.05f); s.Horn(bone, 0.06f, 0.01f, new(0.14f, -0.18f, 0.34f), new(0.20f, -0.28f, 0.52f), new(0.05f, -0.30f, 0.62f)); s.Horn(trim, 0.07f,
                0.01f, new(0.16f, 0.2f, -0.1f), new(0.30f, 0.42f, -0.3f), new(0.28f, 0.58f, -0.6f)); });
        }
        else if (face is Head.Grille or Head.Slot or Head.Mask or Head.Lens or Head.Visor or Head.Crown)
        {
            s.Loft(main, 12, new(-0.34f, 0.20f, 0.20f, 3), new(-0.22f, 0.31f, 0.34f, 3), new(0.06f, 0.34f, 0.37f, 2.7f), new(0.26f, 0.27f, 0.30f, 2.3f), new(0.37f, 0.10f, 0.12f));
            using (s.At(new(0, -0.10f, 0.27f))) s.Plate(dark, 0.24f, 0.16f, 0, new(-0.16f, -0.20f), new(0.16f, -0.20f), new(0.26f, 0.06f), new(0.24f, 0.20f), new(-0.24f, 0.20f), new(-0.26f, 0.06f));
            if (face == Head.Slot) { s.Block(glow, new(0, -0.02f, 0.395f), 0.40f, 0.07f, 0.05f, 0.015f); s.Block(glow, new(0, -0.24f, 0.385f), 0.07f, 0.24f, 0.05f, 0.015f); }
            else if (face == Head.Lens) { using (s.At(new(0, 0.0f, 0.38f),
                pitch: 90)) { s.Loft(trim, 10, new(0, 0.19f, 0.19f), new(0.06f, 0.17f, 0.17f)); s.Loft(glow, 10, new(0.05f, 0.12f, 0.12f), new(0.09f, 0.08f, 0.08f)); } }
            else s.Both(_ => { using (s.At(new(0.11f, 0.0f, 0.395f), roll: 12)) s.Block(glow, new(0, -0.035f, 0), 0.18f, 0.075f, 0.05f, 0.015f); });
            if (face == Head.Mask) using (s.At(new(0, -0.25f, 0.36f))) s.Plate(trim, 0.10f, 0.2f, 0.02f, new(0, -0.26f), new(0.17f, -0.06f), new(0.20f, 0.12f), new(0, 0.05f), new(-0.20f, 0.12f), new(-0.17f, -0.06f));
            else if (face == Head.Grille) for (var i = -1; i <= 1; i++) s.Block(steel, new(i * 0.08f, -0.27f, 0.375f), 0.035f, 0.15f, 0.05f, 0.01f);
            s.Block(trim, new(0, 0.10f, 0.30f), 0.50f, 0.07f, 0.18f, 0.02f);
        }
        else if (face == Head.Spire)
        {
            s.Loft(look.Faction.Trim.R > 0.5f
                ? trim : main, 10, new(-0.36f, 0.12f, 0.15f, Dz: 0.08f), new(-0.14f, 0.28f, 0.31f), new(0.12f, 0.29f, 0.33f), new(0.40f, 0.17f, 0.20f, Dz: -0.08f), new(0.82f, 0.03f, 0.04f, Dz: -0.26f));
            using (s.At(new(0, -0.06f, 0.28f), pitch: -8)) s.Plate(dark, 0.16f, 0.2f, 0.02f, new(-0.06f, -0.24f), new(0.06f, -0.24f), new(0.20f, 0.02f), new(0.16f, 0.14f), new(-0.16f, 0.14f), new(-0.20f, 0.02f));
            s.Both(_ => { Eye(0.09f, 0.0f, 0.36f, 0.05f); using (s.At(new(0.26f, 0.05f, -0.05f), yaw: 90, roll: 0)) s.Plate(trim, 0.06f, 0.2f, 0.02f, new(-0.10f, -0.16f), new(0.14f, -0.12f), new(0.42f, 0.52f),
                new(0.06f, 0.26f)); });
        }
        else if (face == Head.Bird)
        {
            s.Loft(main, 10, new(-0.32f, 0.16f, 0.18f), new(-0.1f, 0.30f, 0.32f), new(0.14f, 0.30f, 0.32f), new(0.36f, 0.12f, 0.14f));
            s.Horn(trim, 0.17f, 0.02f, new(0, -0.02f, 0.22f), new(0, -0.04f, 0.44f), new(0, -0.20f, 0.62f));
            s.Both(_ => Eye(0.17f, 0.08f, 0.25f, 0.05f));
            for (var i = -2; i <= 2; i++) s.Horn(i % 2 == 0 ? trim : glow with { Glow = 0.5f }, 0.07f, 0.02f, new(i * 0.07f, 0.28f, -0.05f), new(i * 0.17f, 0.58f, -0.22f), new(i * 0.24f, 0.80f, -0.52f));
        }
        else if (face == Head.Skull)
        {
            s.Ball(bone, new(0, 0.04f, -0.02f), 0.30f, 0.31f, 0.33f);
            s.Block(bone, new(0, -0.34f, 0.08f), 0.34f, 0.22f, 0.38f, 0.06f, 1.1f);
            s.Both(_ => { s.Ball(dark, new(0.12f, 0.02f, 0.26f), 0.09f, 0.08f, 0.07f, 6); Eye(0.12f, 0.02f, 0.31f, 0.045f); });
            s.Loft(main, 12, new(0.06f, 0.36f, 0.37f, Dz: -0.04f), new(0.24f, 0.35f, 0.36f, Dz: -0.05f), new(0.46f, 0.12f, 0.13f, Dz: -0.08f));
            s.Loft(trim, 12, new(0.02f, 0.37f, 0.38f, Dz: -0.04f), new(0.10f, 0.38f, 0.39f, Dz: -0.04f));
        }
        else if (face == Head.Beard)
        {
            s.Ball(skin, new(0, 0, 0.02f), 0.31f, 0.32f, 0.32f);
            s.Loft(main, 12, new(0.06f, 0.35f, 0.36f), new(0.22f, 0.34f, 0.35f), new(0.44f, 0.14f, 0.15f));
            s.Loft(trim, 12, new(0.03f, 0.36f, 0.37f), new(0.11f, 0.37f, 0.38f));
            s.Ball(skin, new(0, -0.04f, 0.34f), 0.07f, 0.08f, 0.07f, 6);
            s.Both(_ => { Eye(0.12f, 0.0f, 0.30f, 0.04f); s.Horn(trim, 0.07f, 0.02f, new(0.10f, -0.14f, 0.32f), new(0.20f, -0.30f, 0.34f), new(0.16f, -0.56f, 0.30f)); });
            using (s.At(new(0, -0.20f, 0.30f), pitch: 10)) s.Plate(new(look.Faction.Trim.Dark(0.2f), 0), 0.20f, 0.2f, 0.04f, new(0, -0.62f), new(0.22f, -0.30f), new(0.28f, 0.06f), new(-0.28f, 0.06f),
                new(-0.22f, -0.30f));
        }
        else // closed iron helmets, one horn longer than the other
        {
            s.Loft(main, 8, new(-0.34f, 0.24f, 0.26f, 3), new(-0.05f, 0.34f, 0.36f, 3), new(0.20f, 0.30f, 0.32f, 3), new(0.34f, 0.12f, 0.14f));
            using (s.At(new(0, -0.12f, 0.28f))) s.Plate(dark, 0.18f, 0.14f, 0, new(-0.20f, -0.18f), new(0.20f, -0.18f), new(0.25f, 0.22f), new(-0.25f, 0.22f));
            s.Both(_ => { using (s.At(new(0.11f, 0.02f, 0.37f), roll: 24)) s.Block(glow, new(0, -0.04f, 0), 0.16f, 0.08f, 0.05f, 0.015f); });
            for (var i = -1; i <= 1; i++) s.Block(trim, new(i * 0.11f, -0.28f, 0.36f), 0.05f, 0.17f, 0.05f, 0.01f);
            s.Both(side => s.Horn(bone, 0.11f, 0.01f, new(0.24f, 0.12f, 0), new(0.46f, 0.22f, 0), new(0.55f, side > 0 ? 0.52f : 0.38f, 0.06f), new(0.44f, side > 0 ? 0.85f : 0.52f, 0.12f)));
        }
        if (look.Oddity == Oddity.None && (face < Head.Spire && face != Head.Lens || look.Crest % 5 != 0)) Crest();
    }

    void Eye(float x, float y, float z, float r) => s.Ball(glow, new(x, y, z), r, r * 0.8f, r * 0.6f, 6);

    void Crest()
    {
        switch (look.Crest % 5)
        {
            case 1: // transverse plume
                for (var i = -5; i <= 5; i++)
                {
                    var a = i * 0.21f;
                    using (s.At(new(MathF.Sin(a) * 0.24f, 0.12f + MathF.Cos(a) * 0.20f, -0.02f - i % 2 * 0.05f), roll: -a * 57, pitch: -10))
                        s.Plate(i % 2 == 0 ? plume : cloth, 0.12f, 0.25f, 0.02f, new(-0.06f, 0), new(0.06f, 0), new(0.105f, 0.30f), new(0, 0.50f), new(-0.105f, 0.30f));
                }
                break;
            case 2: // halo behind a small hood
                var (centre, halo) = (new Vector3(0, 0.14f, -0.30f), new Vector3[17]);
                for (var i = 0; i < 17; i++) { var (y, x) = MathF.SinCos(i * MathF.Tau / 16); halo[i] = centre + new Vector3(x, y, 0) * 0.56f; }
                s.Horn(plume, 0.065f, 0.065f, halo);
                for (var i = -4; i <= 4; i++)
                {
                    var ray = new Vector3(MathF.Sin(i * 0.40f), MathF.Cos(i * 0.40f), 0);
                    s.Horn(plume, 0.06f, 0.01f, centre + ray * 0.58f, centre + ray * 0.70f, centre + ray * (i % 2 == 0 ? 0.98f : 0.84f));
                }
                s.Ball(glow, new(0, 0.74f, -0.28f), 0.10f, 0.10f, 0.06f, 8);
                break;
            case 4: // two fins swept back
                s.Both(_ => { using (s.At(new(0.20f, 0.12f, -0.06f), yaw: -76, roll: 0)) s.Plate(plume, 0.08f, 0.2f, 0.01f, new(-0.16f, -0.02f), new(0.20f, 0.0f), new(-0.10f, 0.34f), new(-0.58f, 0.52f)); });
                break;
            case 3: // hood
                s.Loft(cloth, 12, new(-0.42f, 0.42f, 0.36f, Dz: -0.08f), new(0, 0.42f, 0.40f, Dz: -0.09f), new(0.28f, 0.34f, 0.36f, Dz: -0.08f), new(0.46f, 0.10f, 0.14f, Dz: -0.16f));
                break;
            default: // comb from front to back
                using (s.At(new(0, 0.14f, -0.02f), yaw: -90)) s.Plate(plume, 0.10f, 0.16f, 0.01f, new(-0.42f, -0.04f), new(0.34f, 0.04f), new(0.40f, 0.22f), new(0.14f, 0.44f), new(-0.22f, 0.46f), new(-0.52f, 0.26f));
                break;
        }
    }

    void Behind(Frame f, float top, float b)
    {
        if (look.Cape)
            s.Sheet(cloth, new(cloth.Color.Dark(0.35f), 0), 8, 7, 0.05f, (u, v) =>
            {
                var (x, drop) = ((u - 0.5f) * 2, v * (f.Shoulder - 0.16f));
                return new(x * (0.46f * b + v * 0.44f), top + 0.04f - drop, -0.36f * b - v * (0.34f + 0.10f * MathF.Cos(x * 8)) + x * x * 0.16f);
            });
        if (look.Banner)
        {
            // Beside the head: players see their own units from behind.
            var x = 0.62f * b;
            s.Limb(dark, new(x * 0.4f, top * 0.4f, -0.42f * b), new(x, top + 1.5f, -0.34f * b), 0.045f, 0.04f, 6);
            s.Limb(trim, new(x - 0.08f, top + 1.42f, -0.34f * b), new(x + 0.66f, top + 1.42f, -0.34f * b), 0.04f, 0.04f, 6);
            s.Sheet(main, cloth, 4, 5, 0.04f, (u, v) => new(x + 0.02f + u * 0.58f, top + 1.40f - v * (0.86f + 0.16f * MathF.Abs(u - 0.5f)), -0.34f * b + 0.07f * MathF.Sin(v * 5 + u * 2)));
            using (s.At(new(x + 0.31f, top + 1.02f, -0.26f * b))) s.Plate(trim, 0.06f, 0.2f, 0, Polygon(6, 0.16f));
        }
        if (look.Plan == Plan.Flyer)
            s.Both(_ =>
            {
                for (var i = 0; i < 4; i++)
                    using (s.At(new(0.16f, top - 0.05f - i * 0.10f, -0.36f), yaw: 24, roll: 34 - i * 23))
                        s.Plate(i % 2 == 0 ? main : trim, 0.08f, 0.24f, 0.03f, new(0, -0.12f), new(0.9f, -0.16f), new(1.95f - i * 0.24f, 0.10f), new(1.1f, 0.20f), new(0, 0.12f));
            });
        if (!look.Cape && look.Plan is Plan.Fighter or Plan.Heavy)
        {
            s.Block(low, new(0, top * 0.34f, -0.46f * b), 0.60f * b, 0.60f, 0.26f, 0.07f, 0.8f);
            for (var i = -1; i <= 1; i++)                                            // the crystals that feed the armour
                using (s.At(new(i * 0.19f * b, top * 0.62f, -0.50f * b), roll: -i * 16, pitch: -14)) s.Loft(glow with { Glow = 0.75f }, 6, new(0, 0.09f, 0.09f), new(0.34f - Math.Abs(i) * 0.10f, 0.11f, 0.11f),
                    new(0.56f - Math.Abs(i) * 0.14f, 0.01f, 0.01f));
        }
    }

    /// <summary>Where both hands are for the weapon: left (+X) and right (-X).</summary>
    (Vector3, Vector3) Hands(Frame f, float top) => look.Weapon switch
    {
        >= Weapon.Flail => OwnHands(f, top),
        _ when look.Trade == Trade.Soldier => (new(0.56f, top * 0.74f, 0.62f), new(-0.40f * f.Bulk, top * 0.30f, 0.56f)),
        Weapon.Bomb => (new(f.Wide + 0.20f, top * 0.20f, 0.30f), new(-f.Wide - 0.16f, top + 0.62f, 0.20f)),
        Weapon.Sickles => (new(f.Wide + 0.42f, top * 0.55f, 0.50f), new(-f.Wide - 0.42f, top * 0.55f, 0.50f)),
        Weapon.Drills => (new(f.Wide + 0.38f, top * 0.36f, 0.62f), new(-f.Wide - 0.38f, top * 0.36f, 0.62f)),
        Weapon.Club => (new(f.Wide + 0.16f, top * 0.12f, 0.30f), new(-f.Wide - 0.30f, top * 0.58f, 0.46f)),
        Weapon.Scythe => (new(f.Wide * 0.6f, top * 0.30f, 0.62f), new(-f.Wide - 0.20f, top * 0.52f, 0.50f)),
        Weapon.Longarm or Weapon.Storm => (new(f.Wide + 0.12f, top * 0.30f, 0.34f), new(-f.Wide - 0.22f, top * 0.46f, 0.42f)),
        Weapon.Rifle or Weapon.Barrels or Weapon.Cannon => (new(0.22f, top * 0.42f, 0.80f), new(-0.42f * f.Bulk, top * 0.36f, 0.46f)),
        Weapon.Launcher => (new(0.50f * f.Bulk, top * 0.45f, 0.62f), new(-f.Wide * 0.9f, top + 0.14f, 0.40f)),
        Weapon.Claw => (new(f.Wide + 0.22f, top * 0.16f, 0.55f), new(-f.Wide - 0.22f, top * 0.26f, 0.60f)),
        Weapon.Staff => (new(f.Wide + 0.10f, top * 0.66f, 0.52f), new(-f.Wide - 0.18f, top * 0.46f, 0.36f)),
        _ when look.Shield => (new(f.Wide + 0.02f, top * 0.36f, 0.54f), new(-f.Wide - 0.26f, top * 0.40f, 0.42f)),
        _ => (new(f.Wide + 0.16f, top * 0.12f, 0.26f), new(-f.Wide - 0.26f, top * 0.42f, 0.42f)),
    };

    /// <summary>Where effects leave the weapon.</summary>
    void Tip(float along, float z = 0) => tips.Add((s.Bone, s.Here(new(0, along, z))));

    void Arms(Vector3 left, Vector3 right)
    {
        s.Bone = LeftArm;
        if (look.Shield)
            using (s.At(left + new Vector3(0.10f, 0, 0.16f), yaw: 16))
            {
                s.Plate(trim, 0.14f, 0.10f, 0, new(0, -0.92f), new(0.46f, -0.46f), new(0.52f, 0.52f), new(0, 0.68f), new(-0.52f, 0.52f), new(-0.46f, -0.46f));
                using (s.At(new(0, 0, 0.05f))) s.Plate(main, 0.12f, 0.12f, 0.05f, new(0, -0.78f), new(0.38f, -0.40f), new(0.43f, 0.44f), new(0, 0.57f), new(-0.43f, 0.44f), new(-0.38f, -0.40f));
                using (s.At(new(0, 0.06f, 0.15f))) { s.Plate(trim, 0.08f, 0.2f, 0.01f, Polygon(6, 0.22f)); using (s.At(new(0, 0, 0.05f))) s.Plate(glow, 0.04f, 0.3f, 0.02f, Polygon(6, 0.11f)); }
                using (s.At(new(0, -0.38f, 0.11f))) s.Plate(trim, 0.07f, 0.2f, 0, new(0, -0.26f), new(0.06f, 0.16f), new(-0.06f, 0.16f));
                s.Both(_ => { foreach (var (x, y) in new[] { (0.46f, 0.44f), (0.45f, 0.0f), (0.41f, -0.42f) }) s.Ball(steel, new(x, y, 0.08f), 0.045f, 0.045f, 0.04f, 6); });
            }
        if (look.Weapon >= Weapon.Flail)
        {
            OwnArms(left, right);
            return;
        }
        s.Bone = RightArm;
        var up = Vector3.Normalize(new Vector3(-0.46f, 1, 0.06f));
        switch (look.Weapon)
        {
            case Weapon.Rifle or Weapon.Barrels or Weapon.Cannon: using (s.In(Solid.Along(right, left + new Vector3(0.04f, 0.03f, 0)))) using (s.At(default, scale: look.Trade == Trade.None
                ? 1 : 1.3f)) WeaponModel(); break;
            case Weapon.Launcher: using (s.In(Solid.Along(right, right + new Vector3(0.06f, 0.10f, 1)))) WeaponModel(); break;
            case Weapon.Pistol: using (s.In(Solid.Along(right, right + new Vector3(0.10f, 0.12f, 1)))) WeaponModel(); s.Bone =
                LeftArm; using (s.In(Solid.Along(left, left + new Vector3(0, -0.1f, 1)))) WeaponModel(); break;
            case Weapon.Bomb: using (s.At(right)) WeaponModel(); break;
            case var tool when IsRaised(tool): using (s.In(Solid.Along(right, right + new Vector3(-0.30f, 0.8f, -0.55f)))) WeaponModel(); break;
            case Weapon.Sickles or Weapon.Drills:
                s.Both(side =>
                {
                    s.Bone = side > 0 ? LeftArm : RightArm;
                    using (s.In(Solid.Along(left, left + (look.Weapon == Weapon.Sickles ? new(0.50f, 0.85f, -0.45f) : new Vector3(0.42f, -0.10f, 1))))) WeaponModel();
                });
                break;
            case Weapon.Claw:
                foreach (var hand in new[] { right, left })
                {
                    s.Bone = hand == right ? RightArm : LeftArm;
                    using (s.In(Solid.Along(hand, hand + new Vector3(0, -0.15f, 1)))) WeaponModel();
                }
                break;
            default: using (s.In(Solid.Along(right, right + up))) using (s.At(default, scale: look.Trade == Trade.None ? 1 : 1.2f)) WeaponModel(); break;
        }
    }

    /// <summary>The weapon along +Y from the grip, drawn larger than life.</summary>
    void WeaponModel()
    {
        if (look.Weapon >= Weapon.Club)
        {
            Tool();
            return;
        }
        switch (look.Weapon)
        {
            case Weapon.Blade:
                s.Limb(dark, new(0, -0.26f, 0), new(0, 0.18f, 0), 0.06f, 0.06f, 6);
                s.Block(trim, new(0, 0.20f, 0), 0.52f, 0.12f, 0.18f, 0.04f);
                s.Plate(steel, 0.07f, 0.42f, 0.04f, new(-0.15f, 0.30f), new(0.15f, 0.30f), new(0.20f, 1.50f), new(0, 1.95f), new(-0.20f, 1.50f));
                s.Plate(charge, 0.13f, 0.5f, 0.03f, new(-0.035f, 0.36f), new(0.035f, 0.36f), new(0.03f, 1.45f), new(-0.03f, 1.45f));
                Tip(1.9f);
                break;
            case Weapon.Hammer:
                s.Limb(dark, new(0, -0.5f, 0), new(0, 1.35f, 0), 0.06f, 0.06f, 6);
                using (s.At(new(0, 1.42f, 0), roll: 90)) s.Loft(steel, 8, new(-0.52f, 0.22f, 0.24f, 5), new(-0.44f, 0.30f, 0.30f, 5), new(-0.20f, 0.24f, 0.24f, 5), new(0.20f, 0.24f, 0.24f, 5),
                    new(0.44f, 0.30f, 0.30f, 5), new(0.52f, 0.22f, 0.24f, 5));
                s.Block(charge, new(0, 1.28f, 0), 0.16f, 0.28f, 0.54f, 0.03f);
                Tip(1.45f);
                s.Ball(trim, new(0, -0.55f, 0), 0.1f, 0.1f, 0.1f, 6);
                break;
            case Weapon.Axe:
                s.Limb(dark, new(0, -0.5f, 0), new(0, 1.55f, 0), 0.065f, 0.06f, 6);
                s.Plate(steel, 0.14f, 0.34f, 0.03f, new(0.04f, 0.90f), new(0.60f, 0.66f), new(0.74f, 1.12f), new(0.60f, 1.62f), new(0.04f, 1.36f));
                s.Plate(trim, 0.12f, 0.3f, 0.02f, new(-0.04f, 1.30f), new(-0.42f, 1.42f), new(-0.30f, 1.10f), new(-0.04f, 1.02f));
                s.Plate(charge, 0.18f, 0.4f, 0.01f, new(0.08f, 1.02f), new(0.34f, 0.96f), new(0.40f, 1.14f), new(0.34f, 1.34f), new(0.08f, 1.22f));
                Tip(1.3f);
                break;
            case Weapon.Spear:
                s.Limb(dark, new(0, -1.1f, 0), new(0, 1.7f, 0), 0.055f, 0.055f, 6);
                s.Plate(steel, 0.08f, 0.4f, 0.04f, new(0.05f, 1.40f), new(0.52f, 1.50f), new(0.34f, 2.05f), new(0.02f, 2.55f), new(-0.14f, 1.80f), new(-0.06f, 1.40f));
                s.Plate(charge, 0.14f, 0.4f, 0.02f, new(0.02f, 1.55f), new(0.12f, 1.60f), new(0.06f, 2.20f), new(-0.02f, 1.80f));
                s.Ball(trim, new(0, 1.36f, 0), 0.12f, 0.12f, 0.12f, 6);
                Tip(2.4f);
                break;
            case Weapon.Claw:
                for (var i = -1; i <= 1; i++) s.Horn(face == Head.Insect ? bone : steel, 0.075f, 0.01f, new(i * 0.11f, 0.05f, -0.03f), new(i * 0.16f, 0.42f, -0.08f), new(i * 0.17f, 0.78f, 0.06f));
                Tip(0.75f);
                break;
            case Weapon.Pistol:
                s.Block(dark, new(0, -0.08f, -0.06f), 0.17f, 0.62f, 0.22f, 0.03f);
                s.Limb(steel, new(0, 0.50f, -0.09f), new(0, 0.76f, -0.09f), 0.07f, 0.06f, 6);
                s.Block(charge, new(0, 0.12f, -0.16f), 0.08f, 0.26f, 0.06f, 0.02f);
                Tip(0.8f);
                break;
            case Weapon.Launcher:
                s.Limb(main, new(0, -0.75f, -0.18f), new(0, 0.85f, -0.18f), 0.19f, 0.19f, 10);
                s.Loft(trim, 10, new(0.80f, 0.19f, 0.19f, Dz: -0.18f), new(0.98f, 0.27f, 0.27f, Dz: -0.18f), new(1.02f, 0.2f, 0.2f, Dz: -0.18f));
                s.Loft(charge, 10, new(1.01f, 0.17f, 0.17f, Dz: -0.18f), new(1.03f, 0.10f, 0.10f, Dz: -0.18f));
                Tip(1.05f, -0.18f);
                s.Block(dark, new(0, 0.05f, -0.44f), 0.14f, 0.34f, 0.14f, 0.03f);
                break;
            case Weapon.Staff:
                s.Limb(dark, new(0, -1.0f, 0), new(0, 1.55f, 0), 0.055f, 0.055f, 6);
                s.Both(_ => s.Horn(trim, 0.08f, 0.02f, new(0.02f, 1.45f, 0), new(0.32f, 1.68f, 0), new(0.30f, 2.02f, 0), new(0.10f, 2.20f, 0)));
                s.Ball(charge, new(0, 1.86f, 0), 0.17f, 0.22f, 0.17f, 8);
                Tip(1.86f);
                break;
            default: // long guns; more barrels for more hits, a wide one for the cannon
                var wide = look.Weapon == Weapon.Cannon ? 1.5f : 1;
                s.Block(dark, new(0, -0.42f, -0.02f), 0.24f * wide, 0.98f, 0.32f * wide, 0.05f);
                s.Block(main, new(0, 0.0f, -0.12f), 0.28f * wide, 0.50f, 0.20f * wide, 0.04f);
                s.Block(dark, new(0, 0.06f, 0.14f), 0.14f, 0.20f, 0.34f, 0.03f);
                var barrels = look.Weapon == Weapon.Barrels ? 3 : 1;
                for (var i = 0; i < barrels; i++)
                {
                    var (y, x) = MathF.SinCos(i * MathF.Tau / barrels);
                    var off = barrels == 1 ? Vector3.Zero : new Vector3(x, 0, y) * 0.10f;
                    s.Limb(steel, off + new Vector3(0, 0.54f, -0.05f), off + new Vector3(0, 1.35f, -0.05f), 0.075f * wide, 0.075f * wide, 6);
                }
                s.Loft(trim, 8, new(1.22f, 0.16f * wide, 0.16f * wide, Dz: -0.05f), new(1.38f, 0.18f * wide, 0.18f * wide, Dz: -0.05f), new(1.42f, 0.1f, 0.1f, Dz: -0.05f));
                s.Block(charge, new(0, 0.06f, -0.25f * wide), 0.10f, 0.36f, 0.07f, 0.02f);
                Tip(1.42f, -0.05f);
                break;
        }
    }

    /// <summary>One small creature; a pack stands together as members of the unit.</summary>
    void Vermin()
    {
        using var size = s.At(default, scale: 1.5f);
        On(Root, new(0, 0.45f, 0));
        using (s.At(new(0, 0.50f, -0.06f), pitch: 74)) s.Loft(look.Trade == Trade.None
            ? main with { Color = main.Color.Light(0.16f) } : shoulders, 8, new(-0.66f, 0.07f, 0.07f), new(-0.26f, 0.30f, 0.27f), new(0.08f, 0.28f, 0.25f), new(0.36f, 0.16f, 0.15f));
        for (var i = 0; i < 3; i++) using (s.At(new(0, 0.72f - i * 0.04f, -0.22f + i * 0.20f), yaw: 90)) s.Plate(trim, 0.06f, 0.2f, 0.01f, new(-0.10f, -0.04f), new(0.10f, -0.04f), new(-0.14f, 0.28f));
        On(Chest, new(0, 0.5f, 0.2f));
        On(Skull, new(0, 0.54f, 0.26f));
        s.Ball(skin, new(0, 0.56f, 0.42f), 0.21f, 0.19f, 0.26f, 8);
        s.Both(_ =>
        {
            Eye(0.12f, 0.64f, 0.56f, 0.05f);
            s.Horn(bone, 0.05f, 0.01f, new(0.10f, 0.46f, 0.60f), new(0.14f, 0.38f, 0.78f), new(0.03f, 0.36f, 0.86f));
        });
        tips.Add((s.Bone, s.Here(new(0, 0.42f, 0.8f))));
        s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.18f, 0.5f, 0));
            foreach (var back in new[] { 0.20f, -0.26f }) s.Horn(low, 0.08f, 0.025f, new(0.18f, 0.46f, back), new(0.46f, 0.64f, back + 0.05f), new(0.58f, 0.02f, back + 0.12f));
        });
        On(LeftArm, new(0.18f, 0.5f, 0.3f)); On(RightArm, new(-0.18f, 0.5f, 0.3f)); On(Back, new(0, 0.6f, -0.3f));
    }

    /// <summary>Degrees: from straight ahead nothing tells that it has four legs.</summary>
    public const float BeastTurn = 60;

    /// <summary>A wolf: all neck and shoulders, which carry the colour of its trade.</summary>
    void Beast()
    {
        var (pelt, legs) = (main with { Color = main.Color.Mix(Color.Rgb(0xA4ABB8), 0.75f) }, low with { Color = low.Color.Mix(Color.Rgb(0x6E7584), 0.75f) });
        var isChained = look.Oddity == Oddity.Chained;
        if (isChained) (pelt, legs) = (new(Color.Rgb(0xB5703C), 0.2f), new(Color.Rgb(0x6A3E24), 0.2f));
        using var size = s.At(default, yaw: -BeastTurn, scale: isChained ? 1.25f : 1.15f);
        On(Root, new(0, 0.95f, 0));
        if (isChained) Collar();
        using (s.At(new(0, 1.10f, -0.10f), pitch: 90)) s.Loft(pelt, 10, new(-0.86f, 0.14f, 0.14f), new(-0.64f, 0.31f, 0.32f), new(-0.10f, 0.28f, 0.30f), new(0.34f, 0.36f, 0.42f), new(0.74f, 0.26f, 0.28f));
        s.Horn(legs, 0.17f, 0.03f, new(0, 1.16f, -0.86f), new(0, 1.10f, -1.34f), new(0, 0.66f, -1.62f));
        using (s.At(new(0, 1.16f, -0.10f), pitch: 78)) s.Loft(shoulders, 12, new(0.06f, 0.33f, 0.36f), new(0.24f, 0.46f, 0.50f), new(0.58f, 0.40f, 0.44f), new(0.86f, 0.24f, 0.26f));
        for (var i = 0; i < 3; i++) using (s.At(new(0, 1.62f - i * 0.09f, 0.34f - i * 0.26f), yaw: 90)) s.Plate(plume, 0.08f, 0.2f, 0.01f, new(-0.14f, -0.10f), new(0.14f, -0.10f), new(0.30f, 0.20f));
        On(Chest, new(0, 1.1f, 0.3f));
        On(Skull, new(0, 1.36f, 0.66f));
        using (s.At(new(0, 1.46f, 0.92f), pitch: 14, scale: 1.15f))
        {
            s.Ball(pelt, new(0, 0, 0), 0.25f, 0.23f, 0.27f, 8);
            s.Block(pelt, new(0, -0.14f, 0.32f), 0.21f, 0.17f, 0.42f, 0.05f, 0.8f);
            s.Block(dark, new(0, -0.03f, 0.52f), 0.11f, 0.08f, 0.08f, 0.02f);
            s.Block(dark, new(0, -0.21f, 0.26f), 0.16f, 0.08f, 0.34f, 0.03f);
            s.Both(_ =>
            {
                Eye(0.12f, 0.05f, 0.23f, 0.05f);
                s.Horn(bone, 0.035f, 0.005f, new(0.07f, -0.12f, 0.46f), new(0.08f, -0.20f, 0.47f), new(0.07f, -0.28f, 0.45f));
                s.Horn(legs, 0.10f, 0.01f, new(0.13f, 0.14f, -0.02f), new(0.19f, 0.32f, -0.04f), new(0.20f, 0.48f, -0.10f));
            });
        }
        tips.Add((s.Bone, s.Here(new(0, 1.34f, 1.50f))));
        s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.22f, 1.0f, 0));
            foreach (var z in new[] { 0.42f, -0.66f })
            {
                var (hip, knee, foot) = (new Vector3(0.20f, 1.02f, z), new Vector3(0.27f, 0.54f, z + (z > 0 ? 0.10f : -0.16f)), new Vector3(0.27f, 0.10f, z + 0.04f));
                s.Limb(pelt, hip, knee, 0.18f, 0.10f); s.Limb(legs, knee, foot, 0.10f, 0.08f);
                s.Block(legs, foot with { Y = 0 } + new Vector3(0, 0, 0.06f), 0.20f, 0.13f, 0.30f, 0.04f);
            }
        });
        On(LeftArm, new(0.2f, 1.0f, 0.4f)); On(RightArm, new(-0.2f, 1.0f, 0.4f)); On(Back, new(0, 1.2f, -0.8f));
    }

    /// <summary>The beast under a rider.</summary>
    void Steed()
    {
        On(Root, new(0, 1.0f, 0));
        using (s.At(new(0, 1.12f, -0.10f), pitch: 90)) s.Loft(low with { Color = main.Color.Dark(0.18f) }, 10, new(-1.10f, 0.22f, 0.20f), new(-0.72f, 0.44f, 0.42f), new(0.30f, 0.42f, 0.44f), new(0.78f, 0.30f, 0.30f),
            new(0.92f, 0.16f, 0.16f));
        using (s.At(new(0, 1.12f, -0.14f), pitch: 90)) s.Loft(trim, 10, new(-0.30f, 0.47f, 0.47f), new(0.10f, 0.48f, 0.48f));
        using (s.At(new(0, 1.48f, 0.98f), pitch: 24))
        {
            s.Limb(low, new(0, -0.42f, -0.26f), new(0, 0.06f, 0), 0.24f, 0.19f);
            s.Ball(main, new(0, 0.06f, 0.18f), 0.20f, 0.20f, 0.36f, 8);
            s.Both(_ => { Eye(0.15f, 0.14f, 0.26f, 0.05f); s.Horn(bone, 0.08f, 0.01f, new(0.12f, 0.18f, 0.02f), new(0.30f, 0.40f, 0.06f), new(0.26f, 0.62f, 0.26f)); });
        }
        s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.30f, 1.0f, 0));
            foreach (var z in new[] { 0.58f, -0.78f })
            {
                var (hip, knee, foot) = (new Vector3(0.28f, 1.02f, z), new Vector3(0.36f, 0.56f, z + (z > 0 ? 0.12f : -0.14f)), new Vector3(0.36f, 0.10f, z));
                s.Limb(low, hip, knee, 0.19f, 0.12f); s.Limb(dark, knee, foot, 0.11f, 0.08f);
                s.Block(trim, foot with { Y = 0 }, 0.24f, 0.14f, 0.28f, 0.04f);
            }
        });
    }

    void Hover()
    {
        using var up = s.At(new(0, 0.75f, 0));
        On(Root, new(0, 0.4f, 0));
        s.Loft(main, 12, new(0, 0.42f, 0.70f, 3), new(0.24f, 0.66f, 1.05f, 3), new(0.56f, 0.52f, 0.86f, 3, Dz: -0.05f), new(0.78f, 0.26f, 0.44f, 2.4f, Dz: -0.12f));
        s.Loft(trim, 12, new(0.20f, 0.69f, 1.09f, 3), new(0.30f, 0.70f, 1.10f, 3));
        using (s.At(new(0, 0.60f, 0.42f), pitch: 28)) s.Loft(glow with { Glow = 0.7f }, 10, new(0, 0.24f, 0.34f), new(0.14f, 0.12f, 0.18f));
        s.Both(_ =>
        {
            using (s.At(new(0.62f, 0.34f, -0.20f), roll: 14)) s.Plate(low, 0.12f, 0.2f, 0.02f, new(0, -0.06f), new(0.78f, 0.02f), new(0.96f, 0.16f), new(0.30f, 0.14f));
            using (s.At(new(0.88f, 0.10f, -0.24f))) { s.Loft(dark, 10, new(0, 0.24f, 0.24f), new(0.30f, 0.26f, 0.26f)); s.Loft(glow, 10, new(-0.06f, 0.15f, 0.15f), new(0.01f, 0.19f, 0.19f)); }
        });
        On(Chest, new(0, 0.4f, 0));
        On(Skull, new(0, 0.7f, 0.4f));
        On(RightArm, new(0, 0.1f, 0.6f));
        s.Both(_ => { s.Limb(steel, new(0.24f, 0.08f, 0.5f), new(0.24f, 0.06f, 1.35f), 0.09f, 0.07f); s.Ball(charge, new(0.24f, 0.06f, 1.42f), 0.07f, 0.07f, 0.05f, 6); });
        tips.Add((s.Bone, s.Here(new(0, 0.06f, 1.42f))));
        On(LeftArm, new(0.4f, 0.2f, 0)); On(LeftLeg, new(0.4f, 0, 0)); On(RightLeg, new(-0.4f, 0, 0)); On(Back, new(0, 0.4f, -0.8f));
    }

    void Crate()
    {
        On(Root, new(0, 0.5f, 0));
        s.Block(low, default, 1.5f, 1.15f, 1.3f, 0.08f);
        s.Block(main, new(0, 1.08f, 0), 1.6f, 0.30f, 1.4f, 0.08f, 0.94f);
        s.Both(_ => { s.Block(trim, new(0.50f, -0.01f, 0), 0.16f, 1.42f, 1.44f, 0.03f); s.Block(steel, new(0, 0.46f, 0.66f), 0.30f, 0.34f, 0.10f, 0.03f); });
        using (s.At(new(0, 0.64f, 0.72f))) s.Plate(glow, 0.08f, 0.3f, 0.01f, Polygon(6, 0.12f));
        Still(0.9f);
    }

    /// <summary>All in one piece: the other bones have nothing to move.</summary>
    void Figure()
    {
        On(Root, new(0, 0.4f, 0));
        // Small animals are seen from above, all else from before: of a dragon that lay flat only the edges of his wings would show.
        var isFlat = look.Figure is "bee" or "bug" or "crab" or "fish" or "tadpole";
        using (s.At(new(0, look.Floats ? 1.9f : isFlat ? 0.7f : 1.25f, 0), pitch: isFlat ? 62 : -12, scale: look.Figure == "dragon" ? 0.62f : 0.78f)) PropArt.Build(s, look.Figure, main, bone, trim, dark);
        Still(1);
    }

    void Still(float height)
    {
        foreach (var i in new[] { Chest, Skull, RightArm, LeftArm, RightLeg, LeftLeg, Back }) On(i, new(0, height, 0));
        tips.Add((s.Bone, s.Here(new(0, height, 0.8f))));
    }

    /// <summary>In a nest of straw, with spots in the colour of what will hatch.</summary>
    void Egg()
    {
        On(Root, new(0, 0.2f, 0));
        // A dragon's egg has his colour, and everybody calls it by that.
        var shell = new Paint(look.Element switch
        {
            Element.Fire => Color.Rgb(0xC4281E), Element.Cold => Color.Rgb(0x2670D8), Element.Nature => Color.Rgb(0x2E8F36), Element.Psychic => Color.Rgb(0x1C1824), _ => charge.Color.Mix(bone.Color, 0.45f),
        }, 0.5f);
        var straw = new Paint(Color.Rgb(0xB08A4A));
        s.Loft(straw, 12, new(0, 0.78f, 0.78f, 2, Fold: 0.12f), new(0.26f, 0.94f, 0.94f, 2, Fold: 0.12f), new(0.34f, 0.72f, 0.72f, 2, Fold: 0.1f));
        s.Loft(shell, 12, new(0.16f, 0.40f, 0.40f), new(0.42f, 0.64f, 0.64f), new(0.82f, 0.70f, 0.70f), new(1.24f, 0.56f, 0.56f), new(1.58f, 0.32f, 0.32f), new(1.72f, 0.12f, 0.12f));
        foreach (var (yaw, y, size) in new[] { (10f, 0.9f, 0.17f), (70, 1.2f, 0.13f), (135, 0.75f, 0.18f), (200, 1.1f, 0.15f), (265, 0.85f, 0.14f), (320, 1.32f, 0.12f) })
            using (s.At(default, yaw: yaw)) s.Ball(charge, new(0, y, y > 1 ? 0.52f : 0.62f), size, size, 0.08f, 6);
        Still(0.8f);
    }

    void Mine()
    {
        On(Root, new(0, 0.1f, 0));
        s.Loft(dark, 12, new(0, 0.86f, 0.86f), new(0.12f, 0.92f, 0.92f), new(0.26f, 0.70f, 0.70f));
        s.Loft(steel, 12, new(0.24f, 0.54f, 0.54f), new(0.40f, 0.44f, 0.44f));
        s.Ball(new(Color.Rgb(0xFF4B3A), 0, 1), new(0, 0.42f, 0), 0.18f, 0.14f, 0.18f, 8);
        for (var i = 0; i < 6; i++)
            using (s.At(default, yaw: i * 60)) s.Limb(trim, new(0, 0.16f, 0.78f), new(0, 0.34f, 1.02f), 0.08f, 0.05f, 6);
        Still(0.3f);
    }

    /// <summary>A swollen bladder that drifts, about to burst.</summary>
    void Spore()
    {
        using var up = s.At(new(0, 1.5f, 0));
        On(Root, default);
        s.Ball(look.Trade == Trade.None ? main : shoulders, default, 0.78f, 0.72f, 0.78f, 14);
        var (sore, thorn) = (new Paint(Color.Rgb(look.Trade == Trade.None ? 0xFF6A2E : 0xFFF09A), 0, 1), new Paint(bone.Color.Mix(trim.Color, 0.3f), 0.4f));
        foreach (var (height, count) in ((float, int)[])[(0.42f, 5), (-0.06f, 7), (-0.46f, 5)])
            for (var i = 0; i < count; i++)
            {
                var wide = MathF.Sqrt(1 - height * height / 0.56f);
                using var turned = s.At(new(0, height, 0), yaw: i * 360f / count + height * 90);
                if (i % 2 == 0) s.Ball(sore, new(0, 0, 0.72f * wide), 0.19f, 0.19f, 0.10f, 8);
                else s.Horn(thorn, 0.13f, 0.02f, new(0, 0, 0.68f * wide), new(0, height * 0.3f, 0.92f * wide), new(0, height * 0.7f, 1.18f * wide));
            }
        s.Horn(thorn, 0.16f, 0.02f, new(0, 0.62f, 0), new(0, 0.9f, 0.02f), new(0, 1.16f, 0.1f));
        for (var i = 0; i < 5; i++)
            using (s.At(default, yaw: i * 72 + 20)) s.Horn(low, 0.12f, 0.03f, new(0, -0.58f, 0.24f), new(0, -0.95f, 0.42f), new(0, -1.3f, 0.26f));
        Still(0);
    }

    void Plant()
    {
        On(Root, new(0, 0.1f, 0));
        var leaf = new Paint(Color.Rgb(0x4E9A3C), 0.2f);
        s.Limb(leaf, new(0, 0, 0), new(0, 1.05f, 0), 0.14f, 0.09f);
        for (var i = 0; i < 6; i++)
            using (s.At(default, yaw: i * 60))
            {
                s.Horn(leaf, 0.16f, 0.03f, new(0, 0.06f, 0.05f), new(0, 0.42f, 0.52f), new(0, 0.30f, 0.95f));
                using (s.At(new(0, 1.12f, 0), pitch: -24)) s.Ball(main, new(0, 0, 0.42f), 0.24f, 0.08f, 0.36f, 8);
            }
        s.Ball(glow, new(0, 1.2f, 0), 0.2f, 0.16f, 0.2f, 8);
        Still(0.8f);
    }

    void Walker()
    {
        On(Root, new(0, 1.2f, 0));
        s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.5f, 1.25f, 0));
            foreach (var z in new[] { 0.55f, -0.60f })
            {
                var (hip, knee, foot) = (new Vector3(0.50f, 1.25f, z * 0.6f), new Vector3(1.22f, 1.62f, z * 1.25f), new Vector3(1.34f, 0.12f, z * 1.75f));
                s.Limb(dark, hip, knee, 0.17f, 0.14f); s.Limb(main, knee, foot, 0.20f, 0.10f); s.Ball(trim, knee, 0.21f, 0.21f, 0.21f, 8);
                s.Block(dark, foot with { Y = 0 }, 0.36f, 0.18f, 0.36f, 0.05f, 0.7f);
            }
            On(side > 0 ? LeftArm : RightArm, new(0.6f, 1.7f, 0.3f));
            if (side < 0) tips.Add((s.Bone, s.Here(new(0.62f, 1.7f, 1.7f))));
            if (Rams) return;
            using (s.At(new(0.62f, 1.66f, 0.62f),
                pitch: 4)) { s.Block(dark, new(0, -0.12f, -0.2f), 0.30f, 0.34f, 0.8f, 0.06f); s.Limb(steel, new(0, 0.05f, 0.1f), new(0, 0.05f, 1.05f), 0.12f, 0.09f); s.Ball(charge, new(0, 0.05f, 1.12f), 0.08f, 0.08f,
                0.05f, 6); }
        });
        s.Bone = Root;
        if (Rams) Ram();
        s.Loft(dark, 10, new(0.95f, 0.38f, 0.50f, 3), new(1.15f, 0.60f, 0.74f, 3), new(1.40f, 0.62f, 0.80f, 3));
        On(Chest, new(0, 1.4f, 0)); On(Back, new(0, 1.9f, -0.7f)); On(Skull, new(0, 2.12f, 0.2f));
        s.Bone = Chest;
        s.Loft(main, 10, new(1.36f, 0.70f, 0.90f, 3.2f), new(1.70f, 0.74f, 0.94f, 3.2f, Dz: 0.04f), new(2.08f, 0.48f, 0.60f, 3, Dz: -0.06f), new(2.16f, 0.36f, 0.46f, 3, Dz: -0.08f));
        s.Loft(trim, 10, new(1.38f, 0.74f, 0.95f, 3.2f), new(1.50f, 0.77f, 0.98f, 3.2f), new(1.52f, 0.7f, 0.9f, 3.2f));
        s.Block(glow, new(0, 1.62f, 0.94f), 0.56f, 0.13f, 0.12f, 0.03f);
        s.Limb(dark, new(-0.3f, 2.1f, -0.35f), new(-0.34f, 3.1f, -0.5f), 0.04f, 0.02f, 5);
        s.Both(_ => { s.Limb(steel, new(0.36f, 1.9f, -0.7f), new(0.42f, 2.5f, -0.95f), 0.12f, 0.14f); });
    }

    void Platform()
    {
        On(Root, new(0, 0.2f, 0)); On(LeftLeg, default); On(RightLeg, default);
        s.Bone = Root;
        s.Loft(dark, 12, new(0, 1.25f, 1.25f), new(0.16f, 1.28f, 1.28f), new(0.30f, 1.05f, 1.05f));
        s.Loft(trim, 12, new(0.28f, 0.86f, 0.86f), new(0.42f, 0.86f, 0.86f), new(0.46f, 0.7f, 0.7f));
        On(Skull, new(0, 1.8f, 0)); On(Back, new(0, 1.4f, -0.5f)); On(LeftArm, new(0, 1.38f, 0)); On(Chest, new(0, 0.4f, 0));
        s.Both(_ => s.Block(main, new(0.62f, 0.40f, -0.05f), 0.34f, 1.35f, 1.0f, 0.08f, 0.75f));
        On(RightArm, new(0, 1.38f, 0));
        using (s.At(new(0, 1.38f, 0), pitch: -24))
        {
            tips.Add((s.Bone, s.Here(new(0, 0, 2.25f))));
            s.Loft(main, 10, new(-0.42f, 0.36f, 0.66f, 3), new(0, 0.46f, 0.78f, 3), new(0.40f, 0.34f, 0.60f, 3));
            s.Both(_ => { s.Limb(look.Trade == Trade.None
                ? steel : plume, new(0.20f, 0, 0.5f), new(0.20f, 0, 2.0f), 0.16f, 0.14f); s.Limb(trim, new(0.20f, 0, 1.85f), new(0.20f, 0, 2.1f), 0.20f, 0.20f); s.Ball(charge, new(0.20f, 0, 2.20f), 0.10f, 0.10f, 0.06f,
                8); });
            s.Block(glow, new(0, 0.34f, 0.1f), 0.16f, 0.12f, 0.5f, 0.03f);
        }
    }

    public static Vector2[] Polygon(int n, float r) => [.. Enumerable.Range(0, n).Select(i => new Vector2(MathF.Cos((i + 0.5f) * MathF.Tau / n), MathF.Sin((i + 0.5f) * MathF.Tau / n)) * r)];
}
