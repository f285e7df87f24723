/*
 * Paints small scenes and judges them by single pixels, by differences between frames or by
 * averages, without stored pictures. CanvasPaintingTests.Shoot gets a function that builds the
 * scene, and a number of frames; what has to be captured or changed on the way hangs on FrameEnded
 * and goes by Clock.Frame. BareGround and Board lay the ground and add the camera, and Tile gives
 * tiles, units and marks the same grid. A pixel is found at y times width plus x, so the indices
 * depend on the size given to Shoot.
 */
using System.Numerics;
using Art;
using Engine;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class ScenePaintingTests
{
    /// <summary>
    /// The order counts: the index gives a unit its name, its place and its side. The first four
    /// stand on one side, and unit1, the second entry, is the one whose armour is checked.
    /// </summary>
    private static readonly (string Faction, Plan Plan, Weapon Weapon)[] _army =
    [
        ("Sarmanites", Plan.Fighter, Weapon.Hammer), ("Skorrani", Plan.Heavy, Weapon.Spear), ("Vethrune", Plan.Brute, Weapon.Axe), ("Mirellan", Plan.Scout, Weapon.Rifle), ("BelvoraOrdovar", Plan.Caster, Weapon.Staff),
        ("Azvarene", Plan.Flyer, Weapon.Spear), ("Grukks", Plan.Brute, Weapon.Barrels), ("Vharrids", Plan.Pack, Weapon.Claw), ("Nhorvane", Plan.Walker, Weapon.Cannon),
        ("HierantFerranthis", Plan.Platform, Weapon.Launcher),
        ("Sylvarin", Plan.Rider, Weapon.Blade), ("Kelvardine", Plan.Hover, Weapon.Cannon),
    ];

    /// <summary>
    /// Odd columns lie half a row further on, also negative ones, since -1 &amp; 1 is 1. Tile(-1,
    /// -3) is at x = -3 and z = -2.5 rows.
    /// </summary>
    private static Vector3 Tile(int column, int row) => new(column * 3, 0, row * TileArt.Row + (column & 1) * TileArt.Row / 2);

    /// <summary>Lays bare tiles, which are seen from above.</summary>
    private static void BareGround()
    {
        for (var c = -2; c <= 2; c++) for (var r = -2; r <= 2; r++) TileArt.Get("desert", "Bare", 0, 0).Transform.LocalPosition = Tile(c, r);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Orthographic, camera.Size) = (true, 4);
        // The camera stands one unit off the vertical, since a view straight down would run
        // parallel to the usual upward axis.
        camera.Transform.Position = new(0, 30, -1);
        camera.Transform.LookAt(default);
    }

    private static Camera Board()
    {
        string[] others = ["Shrub", "Trench", "Swamp", "DryBush", "Rocks"];
        // The sum is taken before the mask, so the kinds are scattered in a fixed pattern: column
        // 0, row 3 gives 33 & 15 = 1, a trench, and column 1, row 0 gives 5, which is plain. Two
        // boards come out alike, which the comparison of window shapes needs.
        for (var c = -3; c <= 3; c++)
            for (var r = -5; r <= 5; r++)
                TileArt.Get("desert", (c * 5 + r * 11 & 15) is var n && n < others.Length ? others[n] : "Plain", 0, c * 3 + r & 7).Transform.LocalPosition = Tile(c, r);
        TileArt.Surroundings("desert", new(21, 38), 1);
        for (var i = 0; i < _army.Length; i++)
        {
            // Four units to a row, in columns -3, -1, 1 and 3 and in rows -3, 0 and 3. Unit 5
            // stands at column -1, row 0.
            var ((faction, plan, weapon), at) = (_army[i], Tile(i % 4 * 2 - 3, i / 4 * 3 - 3));
            var unit = UnitArt.Model(new UnitLook($"unit{i}", Faction.Get(faction), plan, weapon, Element.Steel, i)).Transform;
            (unit.LocalPosition, unit.LocalAngles) = (at, new(0, i < 4 ? 20 : 180, 0));
            MarkArt.SideRing(i < 4).Transform.LocalPosition = at;
        }
        // This is the place of unit1, and the marks for moving lie on five of the six tiles around
        // it.
        MarkArt.Chosen().Transform.LocalPosition = Tile(-1, -3);
        foreach (var (c, r) in new[] { (0, -2), (-1, -2), (-2, -2), (0, -3), (-2, -3) }) MarkArt.Tile("Move").Transform.LocalPosition = Tile(c, r);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(0, 50, -35);
        camera.Transform.LookAt(new(0, 0, 0));
        camera.FieldOfView = 34;
        return camera;
    }

    [Fact]
    public void UnitsStandOnTheBoardInTheirColours()
    {
        Camera? camera = null;
        SceneObject? unit = null;
        Vector2 chest = default;
        var picture = CanvasPaintingTests.Shoot("board", 540, 960, world =>
        {
            camera = Board();
            unit = SceneObject.Find("unit1");
            // The point is worked out anew after each frame, so the one that remains belongs to
            // the picture that is read. It lies two units above the feet.
            world.FrameEnded += () => chest = camera.WorldToScreen(unit!.Transform.Position + new Vector3(0, 2, 0)) is var p ? new(p.X, p.Y) : default;
        }, 3);
        var pixels = picture.Read();
        Color At(float x, float y) => pixels[(int)y * 540 + (int)x];
        // Grey armour on warm ground, and nowhere the black of nothing.
        var armour = At(chest.X, chest.Y);
        // Grey has nearly as much blue as red, warm ground has less: with red at 0.5, blue has to
        // be above 0.45.
        Assert.True(armour.B > armour.R * 0.9f, $"{armour} at {chest}");
        Assert.InRange(pixels.Count(c => c.R + c.G + c.B < 0.03f) / (float)pixels.Length, 0, 0.02f);
    }

    [Fact]
    public void ACameraDrawsAPortraitThatTheInterfaceShows()
    {
        var texture = new RenderTexture(200, 200);
        var picture = CanvasPaintingTests.Shoot("portrait", 400, 300, _ =>
        {
            UnitArt.LargeModel(new UnitLook("hero", Faction.Get("Mirellan"), Plan.Fighter, Weapon.Hammer, Element.Fire, 7)).Transform.LocalAngles = new(0, 200, 0);
            var camera = new SceneObject("Camera").Add<Camera>();
            (camera.Target, camera.FieldOfView, camera.Background) = (texture, 12, default);
            camera.Transform.Position = new(0, 3, -12);
            var canvas = new SceneObject("Canvas").Add<Canvas>().SceneObject;
            CanvasPaintingTests.Box(canvas, 0, 0, 400, 300, new(0.2f, 0.4f, 0.3f));
            // The image covers x from 100 to 300 and y from 50 to 250. The pixel at (160, 95) lies
            // on the unit, and the one at (294, 56) just inside a corner, where the green box has
            // to shine through.
            CanvasPaintingTests.Add<RawImage>(canvas, 100, 50, 200, 200).Texture = texture;
        });
        var pixels = picture.Read();
        Assert.True(pixels[95 * 400 + 160] is { R: > 0.3f }, $"{pixels[95 * 400 + 160]}: the unit stands before the green");
        var corner = pixels[56 * 400 + 294];
        Assert.True(MathF.Abs(corner.G - 0.4f) < 0.01f, $"{corner}: the ground around the unit is clear");
    }

    [Fact]
    public void MarksComeAndGoOnGroundThatStays()
    {
        List<Color> seen = [];
        CanvasPaintingTests.Shoot("marks", 300, 300, world =>
        {
            BareGround();
            SceneObject? mark = null;
            world.FrameEnded += () =>
            {
                // The picture is taken before anything changes, so a mark made at the end of frame
                // 3 shows first in frame 4, and its removal after frame 5 shows in frame 6.
                seen.Add(Display.Capture().Read()[150 * 300 + 180]);
                if (Clock.Frame == 3) mark = MarkArt.Tile("Attack");
                if (Clock.Frame == 5) EngineObject.DestroyNow(mark);
            };
        }, 7);
        // Frames count from 1 and the list from 0, so seen[1], seen[3] and seen[5] are the frames
        // before, with and after the mark.
        float Red(int frame) => seen[frame - 1].R - seen[frame - 1].B;
        Assert.True(Red(4) > Red(2) + 0.05f || seen[3].G < seen[1].G - 0.1f, $"{seen[1]} {seen[3]}");
        Assert.True(((Vector4)seen[5] - (Vector4)seen[1]).Length() < 0.02f, $"{seen[1]} {seen[5]}");
    }

    /// <summary>Another hero's reach gives a tile a line around it, which is wider than the tile.</summary>
    [Fact]
    public void AMarkThatHasTakenAnotherFormLeavesNothingBehind()
    {
        List<Color[]> seen = [];
        CanvasPaintingTests.Shoot("form", 300, 300, world =>
        {
            BareGround();
            var forms = MarkArt.RangeParts("Move");
            SceneObject mark = new("Tile"), other = new("Next tile");
            world.FrameEnded += () =>
            {
                seen.Add(Display.Capture().Read());
                if (Clock.Frame == 3)
                {
                    // Both tiles get the last form side by side. After frame 5 one changes to the
                    // first form and the other goes, so the wide outline has to be cleared from
                    // both.
                    foreach (var one in new[] { mark, other }) (one.Add<MeshFilter>().SharedMesh, one.Add<MeshRenderer>().SharedMaterial) = (forms[^1], Materials.Mark);
                    other.Transform.LocalPosition = Tile(1, 0);
                }
                if (Clock.Frame == 5)
                {
                    mark.Get<MeshFilter>()!.SharedMesh = forms[0];
                    EngineObject.DestroyNow(other);
                }
                if (Clock.Frame == 7) EngineObject.DestroyNow(mark);
            };
        }, 9);
        // The largest difference from frame 2 counts and not the average, as a thin line left
        // behind would hardly move an average.
        float Apart(int frame) => seen[frame - 1].Zip(seen[1], (now, before) => ((Vector4)now - (Vector4)before).Length()).Max();
        Assert.True(Apart(6) > 0.2f, $"{Apart(6)}: the mark is seen");
        Assert.True(Apart(8) < 0.02f, $"{Apart(8)}: the ground is as it was");
    }

    /// <summary>Where there is no graphics card, it is coarse at first and becomes fine in parts.</summary>
    [Fact]
    public void AWindowOfAnotherShapeShowsTheWholeBoardAtOnce()
    {
        const int width = 1000, height = 700, last = 10;
        List<Color[]> seen = [];
        // This switch is shared by all painting, so it is set back in the finally block, also
        // before the picture for comparison is painted.
        Pace.IsSpread = true;
        try
        {
            CanvasPaintingTests.Shoot("shape", 300, 500, world =>
            {
                Board();
                world.FrameEnded += () =>
                {
                    // The size changes at the end of frame 2, so frame 3 is the first in the new
                    // shape and may still be coarse; the last frame has to be fine.
                    if (Clock.Frame == 2) Display.Size = new(width, height);
                    if (Clock.Frame is 3 or last) seen.Add(Display.Capture().Read());
                };
            }, last);
        }
        finally { Pace.IsSpread = false; }
        var wanted = CanvasPaintingTests.Shoot("board in its shape", width, height, _ => Board(), last).Read();
        // The three channel differences are added for each pixel and then averaged. If each
        // channel were off by 0.02, the result would be 0.06: good enough for the first picture,
        // but not for the last.
        float Off(Color[] picture) => picture.Zip(wanted, static (a, b) => MathF.Abs(a.R - b.R) + MathF.Abs(a.G - b.G) + MathF.Abs(a.B - b.B)).Average();
        Assert.InRange(Off(seen[0]), 0, 0.08f);
        Assert.InRange(Off(seen[1]), 0, 0.002f);
    }

    private static SceneObject Block(Vector3 at, Color color, Material? material = null)
    {
        var (solid, block) = (new Solid(), new SceneObject("Block", typeof(MeshFilter), typeof(MeshRenderer)));
        solid.Block(new(color, 0, 1), default, 2, 2, 2);
        block.Get<MeshFilter>()!.SharedMesh = solid.Bake("Block");
        block.Get<MeshRenderer>()!.SharedMaterial = material ?? Materials.Unit;
        block.Transform.Position = at;
        return block;
    }

    [Fact]
    public void CamerasAndTheirCanvasesLieOverEachOtherInTheOrderOfTheStack()
    {
        RenderTexture far = new(100, 100);
        Color[] middle = [];
        var picture = CanvasPaintingTests.Shoot("stack", 300, 300, world =>
        {
            // Each camera sees one layer only, layer 3 through mask 8 for example. Size 3 puts six
            // units on 300 pixels, 50 to a unit, so the block at x = -1.5 is centred on pixel 75
            // and the one at 0.9 on pixel 195.
            Camera Make(string name, int layer, CameraType type)
            {
                var camera = new SceneObject(name).Add<Camera>();
                (camera.Type, camera.Mask, camera.Orthographic, camera.Size, camera.Near, camera.Far) = (type, 1 << layer, true, 3, 1, 21);
                camera.Transform.Position = new(0, 1, -10);
                return camera;
            }
            var (below, ui, above) = (Make("Base", 1, CameraType.Base), Make("Interface", 2, CameraType.Overlay), Make("Hero", 3, CameraType.Overlay));
            below.Stack.AddRange([ui, above]);
            Block(new(-1.5f, 0, 0), new(1, 0, 0)).Layer = 1;
            Block(new(0.9f, 0, 0), new(0, 1, 0)).Layer = 3;
            var canvas = new SceneObject("Canvas").Add<Canvas>();
            (canvas.Mode, canvas.Camera) = (CanvasMode.Camera, ui);
            CanvasPaintingTests.Box(canvas.SceneObject, 0, 0, 300, 300, new(0, 0, 1));
            // This camera is in no stack and has a texture of its own. It shares layer 1 with the
            // base camera, so it sees the red block alone.
            var depth = Make("Distance", 1, CameraType.Overlay);
            depth.Target = far;
            world.FrameEnded += () =>
            {
                depth.Render(Shader.Find("Kaln/Unit"));
                middle = [far.Read()[50 * 100 + 25], far.Read()[5 * 100 + 95]];
            };
        });
        var pixels = picture.Read();
        void Is(Func<Color, bool> right, Color c, string what) => Assert.True(right(c), $"{what}: {c}");
        Is(c => c.B > 0.8f && c.R < 0.2f, pixels[150 * 300 + 75], "the interface hides the board");
        Is(c => c.G > c.B * 1.8f, pixels[150 * 300 + 195], "the hero stands before the interface");
        // The front of the block is 9 units from the camera, and near and far are 1 and 21: (9 -
        // 1) / 20 = 0.4. Where nothing stands, the value is close to 1.
        Is(c => MathF.Abs(c.R - 0.4f) < 0.06f, middle[0], "distance of the block");
        Is(c => c.R > 0.99f, middle[1], "distance of nothing");
    }
}
