/*
 * Builds a whole battle scene from a fixed table of units, without any rules of the game behind
 * it. Open prepares the art, lays the ground, sets up each unit with its ring and its Actor, marks
 * the chosen unit and its range, places the camera and hands units and camera to BattleHud. From
 * then on each Actor runs on its own timer and triggers animations and effects made beforehand.
 * The order of the table matters, as the index decides side, element, look and timing.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>A battle of 16 units on 13 x 14 tiles, as busy as a real one: units stand, walk, fight and fall, and abilities strike. <c>--measure</c> is used to measure its speed.</summary>
internal sealed class BattlePage : GalleryPage
{
    public override string Name => "battle";
    public override int Order => 60;

    private const int Columns = 13, Rows = 14;

    private static readonly (string Faction, Plan Plan, Weapon Weapon, int Column, int Row)[] _army =
    [
        ("Sarmanites", Plan.Fighter, Weapon.Hammer, -1, -3), ("BelvoraOrdovar", Plan.Caster, Weapon.Staff, 1, -2), ("Skorrani", Plan.Heavy, Weapon.Spear, 3, -2), ("Mirellan", Plan.Scout, Weapon.Rifle, -2, -4),
        ("HierantFerranthis", Plan.Platform, Weapon.Launcher, 3, -4), ("Sylvarin", Plan.Rider, Weapon.Blade, 0, -4), ("Aurvane", Plan.Brute, Weapon.Hammer, 2, -3), ("Kelvardine", Plan.Hover, Weapon.Cannon, -3, -2),
        ("Vethrune", Plan.Caster, Weapon.Staff, 1, 3), ("Nhorvane", Plan.Walker, Weapon.Cannon, -3, 2), ("Grukks", Plan.Brute, Weapon.Barrels, 0, 1), ("Azvarene", Plan.Flyer, Weapon.Spear, 3, 2),
        ("Vharrids", Plan.Pack, Weapon.Claw, 1, 0), ("Crevallon", Plan.Heavy, Weapon.Axe, -2, 1), ("Umbrathi", Plan.Fighter, Weapon.Blade, -2, -1), ("Vessikors", Plan.Scout, Weapon.Claw, -1, 3),
    ];

    public override void Open(GallerySheet sheet)
    {
        sheet.Bare = true;
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        // Look gets the same unit and index here as in the loop below, so the models are asked for
        // with the looks that were prepared.
        UnitArt.Prepare(_army.Select((u, i) => Look(u, i)));
        Ground();
        List<(SceneObject, UnitLook, bool)> units = [];
        foreach (var (unit, i) in _army.Select((u, i) => (u, i)))
        {
            // The first half of the table is the player's side, so units 0 to 7 are own and 8 to
            // 15 are enemies.
            var (at, own) = (TileArt.At(unit.Column, unit.Row), i < _army.Length / 2);
            var model = UnitArt.Model(Look(unit, i));
            (model.Transform.LocalPosition, model.Transform.LocalAngles) = (at, new(0, own ? 148 : 196, 0));
            MarkArt.SideRing(own).Transform.LocalPosition = at;
            SideArt.Surround(model.GetInChildren<Renderer>(), own);
            units.Add((model, Look(unit, i), own));
            var actor = model.Add<Actor>();
            (actor.Number, actor.Element) = (i, (Element)(i % 10));
        }
        MarkArt.Chosen().Transform.LocalPosition = TileArt.At(1, -2);
        // The tile (1, -2) is that of unit 1, which BattleHud shows as chosen. Two steps from it
        // reach columns -1 to 3 and rows -4 to 0, which the scanned block holds entirely. The tile
        // itself, at distance 0, and occupied tiles are left out.
        MarkArt.Range([.. from c in Enumerable.Range(-3, 7) from r in Enumerable.Range(-5, 8) where Near((c, r), (1, -2)) is > 0 and < 3 && _army.All(u => (u.Column, u.Row) != (c, r)) select (c, r)], "Move");
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (24, 10, 200);
        // Steps back 97 from the point looked at, along a view that falls by 56 degrees, which
        // puts the camera at about (0, 80.4, -58.4).
        camera.Transform.Position = new Vector3(0, 0, -4.2f) - Vector3.Transform(Vector3.UnitZ, Quaternion.CreateFromAxisAngle(Vector3.UnitX, 56 * MathF.PI / 180)) * 97;
        camera.Transform.LookAt(new(0, 0, -4.2f));
        BattleHud.Build(units, camera);
    }

    private static UnitLook Look((string Faction, Plan Plan, Weapon Weapon, int, int) u, int i) => new($"battle {i}", Faction.Get(u.Faction), u.Plan, u.Weapon, (Element)(i % 10), i * 3, 1, u.Plan == Plan.Pack ? 4 : 1);

    private static int Near((int Column, int Row) a, (int Column, int Row) b)
    {
        // Turns columns whose odd ones are shifted by half a tile into slanted hexagon axes, where
        // distance is half the sum of three differences. Taking off c & 1 first makes the halving
        // exact for negative columns too. From (3, -2) to (1, -2) the axes are (3, -3) and (1,
        // -2), so (2 + 1 + 1) / 2 = 2.
        static (int, int) Axes((int C, int R) t) => (t.C, t.R - (t.C - (t.C & 1)) / 2);
        var ((q, r), (s, t)) = (Axes(a), Axes(b));
        return (Math.Abs(q - s) + Math.Abs(r - t) + Math.Abs(q + r - s - t)) / 2;
    }

    private static void Ground()
    {
        string[] others = ["Shrub", "Trench", "Swamp", "DryBush", "Rocks"];
        List<SceneObject> tiles = [];
        for (var c = -Columns / 2; c <= Columns / 2; c++)
            for (var r = -Rows / 2; r < Rows - Rows / 2; r++)
            {
                var free = _army.All(u => (u.Column, u.Row) != (c, r));
                // Addition binds tighter than &, so n is 0 to 15 even where the sum is negative,
                // and the five values below 5 pick a dressed tile. (0, 0) gives 64 & 15 = 0, a
                // Shrub. Tiles under units stay Plain.
                var tile = TileArt.Get("desert", free && (c * 5 + r * 11 + 64 & 15) is var n && n < others.Length ? others[n] : "Plain", 0, c * 3 + r & 7);
                tile.Transform.LocalPosition = TileArt.At(c, r);
                tiles.Add(tile);
            }
        Mesh.Batch(tiles);
        TileArt.Surroundings("desert", new(Columns * 3, Rows * TileArt.Row), 1);
    }

    /// <summary>Lets a unit stand for a while and then act.</summary>
    private sealed class Actor : Behaviour
    {
        internal int Number;
        internal Element Element;
        private float _left;
        private int _turn;
        private SceneObject? _hit, _state;

        protected override void OnStarted()
        {
            // Staggers the first acts between 0.3 and 2.9 seconds, so that the units do not move
            // in step: number 8 waits 0.3 + 2.96 % 2.6 = 0.66.
            _left = 0.3f + Number * 0.37f % 2.6f;
            (_hit, _state) = (Prepare("burst"), Prepare(Number % 3 == 0 ? "dome" : Number % 3 == 1 ? "motes" : "aura"));
        }

        protected override void OnFrame()
        {
            if ((_left -= Clock.Delta) > 0) return;
            _left = 2.6f;
            var animator = Get<Animator>()!;
            // Adding Number starts neighbours at different acts: unit 1 begins with the ability,
            // then attacks, shows its state and is hit, one act every 2.6 seconds.
            switch ((_turn++ + Number) % 4)
            {
                case 0: animator.Trigger("Hit"); _hit!.SetActive(true); break;
                case 1: animator.Set("AbilityID", 1); animator.Trigger("Attack"); break;
                case 2: animator.Trigger("Attack"); break;
                default: _state!.SetActive(true); break;
            }
        }

        /// <summary>Makes an effect before the battle, to be played again and again. No frame has to make one then.</summary>
        private SceneObject Prepare(string kind)
        {
            var effect = EffectArt.Get(kind, Element);
            // Keep is set because OnFrame switches the same object on again whenever its act comes
            // round.
            effect.Get<EffectEnd>()!.Keep = true;
            effect.Transform.Position = Transform.Position;
            effect.SetActive(false);
            return effect;
        }
    }
}
