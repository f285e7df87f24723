/*
 * Builds the title scene once, in the constructor, renders it to a picture in Resize, and lets
 * Draw paste that picture and add moving sparks. The costly 3D work therefore runs once for each
 * change of size and not in each frame. Resize must run before the first Draw, because it sets the
 * picture and the window size that Draw reads. The sparks keep no state between frames: their
 * places follow from the time alone.
 */
namespace Draw;

/// <summary>The game's title: its name in the evening sky above three heroes of three alliances.</summary>
public sealed class TitlePicture : IPicture
{
    static readonly UnitLook
        centre = new(Theme.Sarmanites, Plan.Fighter, Weapon.Blade, 1, Cape: true, Shield: true),
        left = new(Theme.Skorrani, Plan.Heavy, Weapon.Spear, 0),
        right = new(Theme.Vethrune, Plan.Heavy, Weapon.Axe, 1);
    static readonly Color night = Theme.Hex(0x141A45), dusk = Theme.Hex(0x3B2F78), rose = Theme.Hex(0xA1508E), sun = Theme.Hex(0xFF9A66), glow = Theme.Hex(0xFFC98A);

    /// <summary>The letters on a height of 1, counter-clockwise, with their widths.</summary>
    static readonly (float Width, Vector2[] Outline)[] letters =
    [
        (0.76f, [new(0, 0), new(0.24f, 0), new(0.24f, 0.31f), new(0.31f, 0.43f), new(0.50f, 0), new(0.76f, 0), new(0.47f, 0.62f), new(0.74f, 1), new(0.47f, 1), new(0.24f, 0.64f), new(0.24f, 1), new(0, 1)]),
        (0.84f, [new(0, 0), new(0.25f, 0), new(0.42f, 0.66f), new(0.59f, 0), new(0.84f, 0), new(0.56f, 1), new(0.28f, 1)]),
        (0.60f, [new(0, 0), new(0.60f, 0), new(0.60f, 0.22f), new(0.24f, 0.22f), new(0.24f, 1), new(0, 1)]),
        (0.74f, [new(0, 0), new(0.23f, 0), new(0.23f, 0.56f), new(0.50f, 0), new(0.74f, 0), new(0.74f, 1), new(0.51f, 1), new(0.51f, 0.44f), new(0.24f, 1), new(0, 1)]),
    ];

    /// <summary>
    /// Where the left and right heroes stand. Ground raises a stone under each of these points up
    /// to its Y, so moving a hero here moves the stone too.
    /// </summary>
    static readonly Vector3[] sides = [new(-1.95f, 0.8f, -2.9f), new(2.15f, 0.8f, -2.9f)];

    readonly Scene scene = new(Mood.Stage) { ShadeArea = new(0, 0, 9) };
    /// <summary>
    /// At is a share of the window from 0 to 1, Size is in pixels of a 1080 by 1920 window, and
    /// Speed is in window heights per second.
    /// </summary>
    readonly (Vector2 At, float Size, float Speed, Color Color)[] sparks;
    /// <summary>
    /// Owned here. Id 0 means that nothing has been rendered yet.
    /// </summary>
    RenderTexture2D still;
    int width, height;

    public TitlePicture()
    {
        UnitModel.Prepare([left, right]);
        Sky();
        Ground();
        Name();
        scene.Add(UnitModel.Get(centre, 2), Stand(1.38f, -0.22f, new(0.10f, 0, 1.2f)));
        scene.Add(UnitModel.Get(left, 2), Stand(1.12f, 0.46f, sides[0]));
        scene.Add(UnitModel.Get(right, 2), Stand(1.12f, -0.50f, sides[1]));
        // The fixed seed gives the same sparks at each start. Cubing the roll keeps most of them
        // small: 0.5 gives a size of 2 + 7 * 0.125 = 2.9, and the limit is 9.
        var dice = new Random(7);
        sparks = [.. Enumerable.Range(0, 60).Select(i => (new Vector2(dice.NextSingle(), dice.NextSingle()), 2 + 7 * MathF.Pow(dice.NextSingle(), 3), 0.02f + dice.NextSingle() * 0.05f, i % 3 == 0 ? Theme.Cyan : Theme.Gold))];
    }

    /// <summary>
    /// The order matters: size and turn apply around the unit's own origin, and the move comes
    /// last, so the place is neither scaled nor turned.
    /// </summary>
    static Matrix4x4 Stand(float size, float turn, Vector3 at) => Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(at);

    void Sky()
    {
        const float wide = 60;
        static Vector3 P(float x, float y, float z = -16) => new(x, y, z);
        Light sky = new(), halo = new(true), disc = new();
        (float Y, Color Color)[] tones = [(26, night), (9, dusk), (5.2f, rose), (2.6f, sun), (-2, glow)];
        // Five tones make four bands. Each band starts with the height and colour at which the one
        // above ends, so no seam shows.
        for (var i = 0; i + 1 < tones.Length; i++) sky.Band([P(-wide, tones[i].Y), P(wide, tones[i].Y)], [P(-wide, tones[i + 1].Y), P(wide, tones[i + 1].Y)], tones[i].Color, tones[i + 1].Color, false);
        halo.Glow(P(0, 5.2f, -15.9f), new(9, 0, 0), new(0, 9, 0), Theme.Hex(0xFF8A5C).Fade(0.45f));
        disc.Fill([.. Enumerable.Range(0, 64).Select(i => P(3.4f * MathF.Cos(i * MathF.Tau / 64), 4.6f + 3.4f * MathF.Sin(i * MathF.Tau / 64), -15.8f))], P(0.4f, 5.4f, -15.8f), Theme.Hex(0xFFF0D0), Theme.Hex(0xFFB684));
        scene.Add(sky, halo, disc);
        var dice = new Random(5);
        for (var layer = 0; layer < 3; layer++)
        {
            // Each layer stands 1.2 nearer than the last, at -15.5, -14.3 and -13.1, all in front
            // of the sun's disc at -15.8.
            var (hills, far) = (new Light(), -15.5f + layer * 1.2f);
            var color = Theme.Hex(0xA9568A).Mix(Theme.Hex(0x2A1F5C), layer / 2f);
            // Points lie one unit apart from -60 to 60. Even ones may rise far and odd ones
            // little, which makes peaks and notches. In the farthest layer a peak reaches at most
            // 3.0 + 1.5 * 1.5 = 5.25.
            var crest = Enumerable.Range(0, 121).Select(i => P(i - wide, 3.0f - layer * 0.85f + (i % 2 == 0 ? 1.5f : 0.4f) * dice.NextSingle() * (1.5f - layer * 0.3f), far)).ToArray();
            hills.Band(crest, [.. crest.Select(p => p with { Y = -3 })], color.Light(0.08f), color.Mix(Theme.Hex(0xF08A70), 0.30f), false);
            scene.Add(hills);
        }
    }

    void Ground()
    {
        Solid floor = new();
        var land = Land.Sand with { Top = Theme.Hex(0x3A4676), Side = Theme.Hex(0x141B36) };
        for (var c = -12; c <= 12; c++) for (var r = -5; r <= 3; r++) using (floor.At(default, scale: 0.62f)) HexTile.Ground(floor, land, HexTile.Centre(c, r), Feature.None, c * 7 + r * 13 + 400);
        // Six-sided stones start below the floor, so that no gap shows at their foot, and narrow
        // towards the top.
        foreach (var at in sides)
            using (floor.At(at with { Y = 0 }, yaw: 30))
                floor.Loft(new(Theme.Hex(0x4A5890), 0), 6, new(-0.1f, 1.5f, 1.5f), new(at.Y - 0.10f, 1.42f, 1.42f), new(at.Y, 1.34f, 1.34f));
        // Shade falls with depth: full at height 0, half at -0.25, and 0.2 from -0.4 down.
        scene.AddGround(floor.Build(ownShade: p => Math.Clamp(1 + p.Y * 2, 0.2f, 1)), Matrix4x4.CreateTranslation(0, -0.02f, 0));
    }

    /// <summary>Golden letters; the crystal core that every armour carries is the bar of the A.</summary>
    void Name()
    {
        const float size = 1.38f, gap = 0.13f, thick = 0.26f;
        Paint face = new(Theme.Hex(0xF6E7C0), 0.5f), rim = new(Theme.Hex(0xE39A2C), 0.9f), core = new(Theme.Cyan, 0, 1);
        var word = new Solid();
        // Half the word's width to the left of the middle: the letters take 2.94 and the three
        // gaps 0.39, so x starts at -1.665, before scaling.
        var x = -(letters.Sum(l => l.Width) + gap * (letters.Length - 1)) / 2;
        using (word.At(new(0, 5.35f, 0.4f), pitch: -6, scale: size))
            foreach (var (wide, outline) in letters)
            {
                using (word.At(new(x, 0, 0))) word.Slab(face, rim, thick, 0.045f, outline);
                // The A is known by its width, so no other letter may have a width of exactly
                // 0.84.
                if (wide == letters[1].Width)
                    using (word.At(new(x + wide / 2, 0.17f, thick / 2))) { word.Plate(rim, 0.22f, 0.2f, 0, UnitModel.Polygon(6, 0.155f)); word.Plate(core, 0.30f, 0.3f, 0.03f, UnitModel.Polygon(6, 0.115f)); }
                x += wide + gap;
            }
        scene.Add(word.Build(), Matrix4x4.Identity);
    }

    public void Resize(int width, int height)
    {
        (this.width, this.height) = (width, height);
        // Narrow windows see as much from side to side as tall ones do.
        var aspect = (float)width / height;
        // Tangent of half the view's height. Below 9:16 it grows as the window narrows, so tangent
        // times aspect stays the same: at 0.45 it is 1.25 times larger, and 1.25 * 0.45 = 0.5625.
        var tall = MathF.Tan(15.25f * MathF.PI / 180) * MathF.Max(1, 0.5625f / aspect);
        scene.Look(new(0, 3.1f, 18), new(0, 2.85f, 0), MathF.Atan(tall) * 360 / MathF.PI, aspect);
        // The old picture is freed before its handle is overwritten; on the first call there is
        // none.
        if (still.Id != 0) Raylib.UnloadRenderTexture(still);
        Scene.Resume = null;
        still = scene.Render(width, height);
    }

    public void Draw(float time)
    {
        // The negative height turns the picture over, because render textures are stored bottom
        // row first.
        Raylib.DrawTexturePro(still.Texture, new(0, 0, width, -height), new(0, 0, width, height), default, 0, Color.White);
        var unit = MathF.Min(width / 1080f, height / 1920f);
        Raylib.BeginBlendMode(BlendMode.Additive);
        foreach (var (at, size, speed, color) in sparks)
        {
            // The remainder sends a spark back to the bottom after it reaches the top: a start of
            // 0.9 at speed 0.05 stands at 0.1 after 4 seconds.
            var rise = (at.Y + time * speed) % 1;
            var (x, y) = (at.X * width + MathF.Sin(time * 0.7f + at.Y * 40) * 24 * unit, (1 - rise) * height);
            // The first sine is 0 at the bottom and at the top, so the jump between them is not
            // seen. The second makes the light flicker between 0.4 and 1.
            var light = MathF.Sin(rise * MathF.PI) * (0.7f + 0.3f * MathF.Sin(time * 5 + at.X * 60));
            Raylib.DrawCircleGradient((int)x, (int)y, size * unit * 3, color.Fade(0.35f * light), color.Fade(0));
            Raylib.DrawCircleV(new(x, y), size * unit * 0.5f, color.Light(0.6f).Fade(light));
        }
        Raylib.EndBlendMode();
        Scene.Over();
    }
}
