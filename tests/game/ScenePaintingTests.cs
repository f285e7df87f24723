using System.Numerics;
using Art;
using Engine;

namespace Kaln.Tests;

[Trait("Category", "Slow"), Collection("window")]
public class ScenePaintingTests
{
    static readonly (string Faction, Plan Plan, Weapon Weapon)[] army =
    [
        ("Sarmanites", Plan.Fighter, Weapon.Hammer), ("Skorrani", Plan.Heavy, Weapon.Spear), ("Vethrune", Plan.Brute, Weapon.Axe), ("Mirellan", Plan.Scout, Weapon.Rifle), ("BelvoraOrdovar", Plan.Caster, Weapon.Staff),
        ("Azvarene", Plan.Flyer, Weapon.Spear), ("Grukks", Plan.Brute, Weapon.Barrels), ("Vharrids", Plan.Pack, Weapon.Claw), ("Nhorvane", Plan.Walker, Weapon.Cannon), ("HierantFerranthis", Plan.Platform, Weapon.Launcher),
        ("Sylvarin", Plan.Rider, Weapon.Blade), ("Kelvardine", Plan.Hover, Weapon.Cannon),
    ];

    static SceneObject Place(Mesh mesh, Material material)
    {
        var it = new SceneObject(mesh.Name, typeof(MeshFilter), typeof(MeshRenderer));
        (it.Get<MeshFilter>()!.SharedMesh, it.Get<MeshRenderer>()!.SharedMaterial) = (mesh, material);
        return it;
    }

    static Vector3 Tile(int column, int row) => new(column * 3, 0, row * 3.4641f + (column & 1) * 1.7320f);

    static Camera Board(World world)
    {
        Solid ground = new(), rocks = new();
        for (var c = -5; c <= 5; c++)
            for (var r = -6; r <= 6; r++)
                using (ground.At(Tile(c, r), yaw: 30)) ground.Loft(new(Color.Rgb(0xBE9768).Dark((c * 7 + r * 13 & 3) * 0.03f), 0), 6, new(-1.2f, 1.955f, 1.955f), new(-0.09f, 1.955f, 1.955f), new(0, 1.845f, 1.845f));
        Place(ground.Bake("Ground", ownShade: p => Math.Clamp(1 + p.Y * 2, 0.2f, 1)), Materials.Ground);
        rocks.Block(new(Color.Rgb(0x8F8590), 0), Tile(1, 0), 1.6f, 2, 1.6f, 0.3f, 0.7f);
        Place(rocks.Bake("Rock"), Materials.Scenery);
        for (var i = 0; i < army.Length; i++)
        {
            var (faction, plan, weapon) = army[i];
            var unit = UnitArt.Model(new UnitLook($"unit{i}", Faction.Get(faction), plan, weapon, Element.Steel, i));
            unit.Transform.LocalPosition = Tile(i % 4 * 2 - 3, i / 4 * 2 - 2);
            unit.Transform.LocalAngles = new(0, 180, 0);
        }
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(0, 34, -23);
        camera.Transform.LookAt(new(0, 0, 0));
        camera.FieldOfView = 34;
        return camera;
    }

    [Fact]
    public void Units_stand_on_the_board_in_their_colours()
    {
        Camera? camera = null;
        SceneObject? unit = null;
        Vector2 chest = default;
        var picture = CanvasPaintingTests.Shoot("board", 540, 960, world =>
        {
            camera = Board(world);
            unit = SceneObject.Find("unit1");
            world.FrameEnded += () => chest = camera.WorldToScreen(unit!.Transform.Position + new Vector3(0, 2, 0)) is var p ? new(p.X, p.Y) : default;
        }, 3);
        var pixels = picture.Read();
        Color At(float x, float y) => pixels[(int)y * 540 + (int)x];
        // Grey armour on warm ground, and nowhere the black of nothing.
        var armour = At(chest.X, chest.Y);
        Assert.True(armour.B > armour.R * 0.9f, $"{armour} at {chest}");
        Assert.InRange(pixels.Count(c => c.R + c.G + c.B < 0.03f) / (float)pixels.Length, 0, 0.02f);
    }

    [Fact]
    public void A_camera_draws_a_portrait_that_the_interface_shows()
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
            CanvasPaintingTests.Add<RawImage>(canvas, 100, 50, 200, 200).Texture = texture;
        });
        var pixels = picture.Read();
        Assert.True(pixels[95 * 400 + 160] is { } middle && middle.R > middle.G * 1.3f, $"{pixels[95 * 400 + 160]}");
        var corner = pixels[240 * 400 + 110];
        Assert.True(MathF.Abs(corner.G - 0.4f) < 0.01f, $"{corner}: the ground around the unit is clear");
    }
}
