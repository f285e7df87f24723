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
        var picture = CanvasPaintingTests.Shoot("board", 540, 960, world => camera = Board(world), 3);
        Assert.NotNull(picture);
    }
}
