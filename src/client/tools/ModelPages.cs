/*
 * Fills the gallery's pages of models: units, weapons, props, motions, spirits, tiles and marks.
 * Most classes only list pairs of a name and a function, and adjust the camera, cells or ground;
 * ModelPage.Open takes the pairs that fit on the sheet and calls their functions, so a model is
 * built only when it is shown. PlanPage.Facing makes and turns the units for the other pages too.
 * StagePage is different: it derives from GalleryPage directly and sets up its own scene and
 * camera.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>Shows the silhouettes of units, each with a weapon that suits it.</summary>
internal sealed class PlanPage : ModelPage
{
    public override string Name => "plans";
    public override int Order => 10;

    /// <summary>
    /// The last number is the crest handed to UnitLook. Factions may repeat, but each plan is
    /// listed once, because its name serves as the caption and as part of the look's name.
    /// </summary>
    private static readonly (string Faction, Plan Plan, Weapon Weapon, int Crest)[] _all =
    [
        ("Sarmanites", Plan.Fighter, Weapon.Blade, 26), ("Skorrani", Plan.Heavy, Weapon.Hammer, 4), ("Mirellan", Plan.Scout, Weapon.Rifle, 2), ("BelvoraOrdovar", Plan.Caster, Weapon.Staff, 12),
        ("Grukks", Plan.Brute, Weapon.Axe, 1), ("Azvarene", Plan.Flyer, Weapon.Spear, 5), ("Kelvardine", Plan.Hover, Weapon.Cannon, 0), ("Sylvarin", Plan.Rider, Weapon.Spear, 7),
        ("Vharrids", Plan.Pack, Weapon.Claw, 3), ("Nhorvane", Plan.Walker, Weapon.Cannon, 0), ("HierantFerranthis", Plan.Platform, Weapon.Launcher, 0), ("Aurvane", Plan.Crate, Weapon.Blade, 0),
        ("Vuo", Plan.Egg, Weapon.Blade, 0), ("Umbrathi", Plan.Mine, Weapon.Blade, 0), ("Sarmanites", Plan.Plant, Weapon.Blade, 0), ("Vharrids", Plan.Spore, Weapon.Claw, 0),
        ("Gorrumine", Plan.Boulder, Weapon.Blade, 0), ("Sarmanites", Plan.Toadstool, Weapon.Blade, 0), ("Sylvarin", Plan.Tree, Weapon.Blade, 0), ("Sylvarin", Plan.Beast, Weapon.Claw, 0),
    ];

    /// <summary>
    /// A pack is given 4 as the last argument of its look, and the other plans 1.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. _all.Select(u => (u.Plan.ToString(), (Func<SceneObject>)(() => Facing(new UnitLook($"plan {u.Plan}", Faction.Get(u.Faction), u.Plan, u.Weapon, Element.Steel, u.Crest, 1, u.Plan == Plan.Pack ? 4 : 1)))))];

    /// <summary>
    /// The angle also decides the side: below 180 the unit fights as a friend, otherwise as an
    /// enemy. The default of 205, 25 degrees past a half turn, therefore makes an enemy; a caller
    /// that only wants another view must mind this limit.
    /// </summary>
    internal static SceneObject Facing(UnitLook look, float turn = 205)
    {
        var unit = UnitArt.Model(look);
        UnitArt.FightFor(unit, isFriend: turn < 180);
        unit.Transform.LocalAngles = new(0, turn, 0);
        return unit;
    }
}

/// <summary>
/// Shows one fighter for each faction. The plan stays the same so that the factions can be
/// compared, while the first four weapons take turns and the crest number rises from 20.
/// </summary>
internal sealed class FactionPage : ModelPage
{
    public override string Name => "factions";
    public override int Order => 11;
    protected override int Columns => 4;
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. Faction.All.Select((f, i) => (InWords(f.Id), (Func<SceneObject>)(() => PlanPage.Facing(new UnitLook($"faction {f.Id}", f, Plan.Fighter, (Weapon)(i % 4), Element.Steel, 20 + i)))))];

    /// <summary>
    /// Puts a space before each capital except the first letter, so "BelvoraOrdovar" becomes
    /// "Belvora Ordovar".
    /// </summary>
    private static string InWords(string id) => string.Concat(id.Select((c, i) => i > 0 && char.IsUpper(c) ? $" {c}" : c.ToString()));
}

/// <summary>
/// Shows each value of the Weapon enum, so a new weapon appears without a change here. The staff
/// goes to a caster and the rest to a fighter; factions start over when there are more weapons than
/// factions, and elements repeat after ten.
/// </summary>
internal sealed class WeaponPage : ModelPage
{
    public override string Name => "weapons";
    public override int Order => 12;
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. Enum.GetValues<Weapon>()
            .Select((w, i) => (w.ToString(),
                (Func<SceneObject>)(() => PlanPage.Facing(new UnitLook($"weapon {w}", Faction.All[i % Faction.All.Count], w == Weapon.Staff ? Plan.Caster : Plan.Fighter, w, (Element)(i % 10), i * 3)))))];
}

/// <summary>Shows the objects with which abilities strike.</summary>
internal sealed class PropPage : ModelPage
{
    public override string Name => "props";
    public override int Order => 31;
    protected override int Columns => 5;
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models => [.. PropArt.Names.Select((name, i) => ($"{name} · {PropArt.GestureOf(name)}", (Func<SceneObject>)(() =>
    {
        // Overwrites the position and angles of the prop's first child, not of the prop itself,
        // whose position ModelPage.Open sets. The child floats at a height of 1.9 without any
        // turn.
        var prop = PropArt.Get(name, (Element)(i % 10), Gesture.Fly);
        (prop.Transform.Child(0).LocalPosition, prop.Transform.Child(0).LocalAngles) = (new(0, 1.9f, 0), default);
        // Without its motion component the prop stays in its cell instead of flying off.
        EngineObject.Destroy(prop.Get<PropMotion>());
        return prop;
    })))];
}

/// <summary>Shows the motions of units, again and again.</summary>
internal sealed class MotionPage : ModelPage
{
    public override string Name => "motions";
    public override int Order => 14;

    /// <summary>
    /// Start tells the animator what to do in one of three ways: a flag for a state that lasts, a
    /// trigger, or a direct jump to a named state. The name is only a caption here and may occur
    /// more than once, as with "Aim" and "Cheer".
    /// </summary>
    private static readonly (string Name, Plan Plan, Weapon Weapon, Action<Animator> Start)[] _all =
    [
        ("Idle", Plan.Fighter, Weapon.Blade, _ => { }), ("Move", Plan.Fighter, Weapon.Axe, a => a.Set("Move", true)), ("Strike", Plan.Fighter, Weapon.Hammer, a => a.Trigger("Attack")),
        ("Shoot", Plan.Scout, Weapon.Rifle, a => a.Play("Attack_2")),
        ("Volley", Plan.Brute, Weapon.Barrels, a => a.Play("Ability_3")), ("Cast", Plan.Caster, Weapon.Staff, a => a.Play("Ability_1")), ("Hit", Plan.Heavy, Weapon.Spear, a => a.Trigger("Hit")),
        ("Death", Plan.Heavy, Weapon.Axe, a => a.Play("Death")),
        ("Revive", Plan.Fighter, Weapon.Spear, a => a.Play("Death_Reverse")), ("Arrive", Plan.Scout, Weapon.Pistol, a => a.Play("Spawn")), ("Fly", Plan.Flyer, Weapon.Spear, a => a.Set("Move", true)),
        ("Ride", Plan.Rider, Weapon.Blade, a => a.Set("Move", true)),
        ("Ready", Plan.Fighter, Weapon.Axe, a => a.Set("LoadingIdle", true)), ("Aim", Plan.Scout, Weapon.Rifle, a => a.Set("Aiming", true)), ("Guard", Plan.Heavy, Weapon.Spear, a => a.Set("GuardPosition", true)),
        ("Ready", Plan.Caster, Weapon.Staff, a => a.Set("LoadingIdle", true)), ("Aim", Plan.Brute, Weapon.Barrels, a => a.Set("Aiming", true)), ("Guard", Plan.Fighter, Weapon.Blade, a => a.Set("GuardPosition", true)),
        ("Swing", Plan.Heavy, Weapon.Flail, a => a.Trigger("Attack")), ("Reap", Plan.Fighter, Weapon.GreatScythe, a => a.Trigger("Attack")), ("Throw", Plan.Scout, Weapon.Knives, a => a.Play("Attack_2")),
        ("Lash", Plan.Heavy, Weapon.Chain, a => a.Play("Attack_2")), ("Draw", Plan.Fighter, Weapon.Bow, a => a.Play("Attack_2")), ("Fall", Plan.Fighter, Weapon.Lantern, a => a.Play("Death")),
        ("Cheer", Plan.Fighter, Weapon.Axe, a => a.Play("Cheer")), ("Cheer", Plan.Scout, Weapon.Rifle, a => a.Play("Cheer")), ("Cheer", Plan.Caster, Weapon.Staff, a => a.Play("Cheer")),
    ];

    protected override IReadOnlyList<(string, Func<SceneObject>)> Models => [.. _all.Select((m, i) => (m.Name, (Func<SceneObject>)(() =>
    {
        // Steps of five through the factions give neighbours different colours, and the remainder
        // keeps the index inside the list.
        var unit = PlanPage.Facing(new UnitLook($"motion {m.Name}", Faction.All[i * 5 % Faction.All.Count], m.Plan, m.Weapon, Element.Steel, i * 2));
        // Set right after the component is added, before its first frame calls it.
        unit.Add<Again>().Start = m.Start;
        return unit;
    })))];

    /// <summary>
    /// Starts a motion anew at a fixed interval, since a strike or a death would otherwise be seen
    /// once and then be over.
    /// </summary>
    private sealed class Again : Behaviour
    {
        internal Action<Animator>? Start;
        private float _left;

        protected override void OnFrame()
        {
            // _left begins at 0, so the first frame already starts the motion. After that it
            // counts down from 2.2 seconds; the little that a frame overshoots is dropped, which
            // does not matter for a display.
            if ((_left -= Clock.Delta) > 0) return;
            _left = 2.2f;
            // The animator has to sit on the same object as this component.
            Start?.Invoke(Get<Animator>()!);
        }
    }
}

/// <summary>Shows figures of light in all elements, and the traces of units that run too fast to be seen.</summary>
internal sealed class SpiritPage : ModelPage
{
    public override string Name => "spirits";
    public override int Order => 15;

    /// <summary>
    /// The number of an element also selects faction, weapon and crest in Make, so the figures
    /// differ in more than their material.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
    [
        .. Enum.GetValues<Element>().Select(element => Of($"{element}", (int)element, Materials.Spirit(element))), Of("Ghost", 1, Materials.Ghost),
        ("Rush", () =>
        {
            // The runner needs a parent. ModelPage.Open adds the cell's position to the object it
            // gets, and Runner overwrites its own local position in each frame; on one and the
            // same object the cell's position would be lost.
            var (place, unit) = (new SceneObject("Rush"), Make(3));
            unit.Transform.SetParent(place.Transform, false);
            unit.Add<SpawnAfterImage>().Material = Materials.Spirit(Element.Fire);
            unit.Add<Runner>();
            return place;
        }),
    ];

    private static (string, Func<SceneObject>) Of(string name, int number, Material material) => (name, () =>
    {
        var unit = Make(number);
        // Replaces the material of the first skinned renderer only, so the model must have at
        // least one, and others would keep their look.
        unit.GetInChildren<SkinnedMeshRenderer>()[0].SharedMaterial = material;
        return unit;
    });

    private static SceneObject Make(int number) => PlanPage.Facing(new UnitLook($"spirit {number}", Faction.All[number * 5 % Faction.All.Count], Plan.Fighter, (Weapon)(number % 4), Element.Steel, number));

    private sealed class Runner : Behaviour
    {
        /// <summary>
        /// Swings 2.2 to each side of the parent. The factor 5 makes a full swing last 2π / 5,
        /// about 1.26 seconds, with a top speed of 2.2 * 5 = 11 in the middle, fast enough to leave
        /// traces.
        /// </summary>
        protected override void OnFrame() => Transform.LocalPosition = new(2.2f * MathF.Sin(Clock.Now * 5), 0, 0);
    }
}

/// <summary>Shows all tiles of all lands.</summary>
internal sealed class TilePage : ModelPage
{
    public override string Name => "tiles";
    public override int Order => 20;
    protected override int Columns => 4;
    /// <summary>
    /// Smaller than the usual cell, so that more rows and columns fit; there are 70 tiles to show.
    /// </summary>
    protected override Vector2 Cell => new(4.8f, 5.0f);
    protected override float Pitch => 50;
    protected override Mood Light => Mood.Day;
    protected override float Foot => 0.5f;
    protected override float Depth => 1.25f;
    /// <summary>
    /// A tile is ground itself, so no hexagon goes below it.
    /// </summary>
    protected override SceneObject? Place() => null;

    /// <summary>
    /// The land is the outer loop: all 14 tiles of one land come before those of the next, which
    /// makes 5 * 14 = 70 entries.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. from land in (string[])["Desert", "Temperate", "Arctic", "Voyamere", "Mars"]
            from tile in (string[])["Grass", "Hill", "Shrub", "DryBush", "Rock", "Swamp", "Water", "Trench", "Chasm", "Bridge", "BrokenIce", "FirstAid", "LightCover", "Teleport"]
            select ($"{land} {tile}", (Func<SceneObject>)(() => TileArt.Get(land, tile, 0, 1)))];
}

/// <summary>Shows the marks on tiles.</summary>
internal sealed class MarkPage : ModelPage
{
    public override string Name => "marks";
    public override int Order => 21;
    protected override Vector2 Cell => new(5f, 5.2f);
    protected override float Pitch => 50;
    protected override Mood Light => Mood.Day;
    protected override float Foot => 0.5f;
    protected override float Depth => 1.25f;
    /// <summary>
    /// Marks lie on a tile in the game, so each gets a plain one below it, at the same place.
    /// </summary>
    protected override SceneObject? Place() => TileArt.Get("desert", "Plain", 0, 0);

    /// <summary>
    /// The order here is the order on the sheets. Meanings and holders are passed on as text, so
    /// they must match the names that MarkArt knows.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
    [
        .. from meaning in (string[])["Move", "Attack", "Ability", "Inspect", "Danger", "Selected"] select (meaning, (Func<SceneObject>)(() => MarkArt.Tile(meaning))),
        ("Own unit", () => MarkArt.SideRing(true)), ("Enemy", () => MarkArt.SideRing(false)), ("Chosen", MarkArt.Chosen),
        .. from holder in (string[])["Selected", "Own", "Enemy"] select ($"Gold tile: {holder}", (Func<SceneObject>)(() => MarkArt.Claim(holder))),
        ("Gold tile in a web", () =>
        {
            var mark = MarkArt.Claim("Enemy");
            // The web becomes a child of the mark, so it moves along when the mark is put into its
            // cell.
            EngineObject.Clone(AbilityArt.Thing("web", Element.Steel, Gesture.Stay), mark.Transform);
            return mark;
        }),
        ("Curved ribbon", () =>
        {
            var mark = MarkArt.Tile("Attack");
            var path = PathCurve.Create(mark, Materials.Scenery);
            // The width is set before the curve is built from it. The ends lie on a diagonal of
            // the tile, 0.1 above the mark's origin.
            path.width = 0.3f;
            path.BuildCurve(0.8f, 0.8f, new(-1.2f, 0.1f, -1.2f), new(1.2f, 0.1f, 1.2f));
            return mark;
        }),
        .. from meaning in (string[])["MovePulse", "AttackPulse"] select (meaning, (Func<SceneObject>)(() =>
        {
            var mark = MarkArt.Tile("Inspect");
            var player = mark.Add<ClipPlayer>();
            (player.Clip, player.PlayOnEnable) = (MarkArt.Pulse(meaning), true);
            // The clip is assigned only after the component has been added, so playing on enabling
            // cannot be relied on for this first time.
            player.Play();
            return mark;
        })),
    ];
}

/// <summary>Shows the stages on which heroes stand alone.</summary>
internal sealed class StagePage : GalleryPage
{
    public override string Name => "stages";
    public override int Order => 22;

    public override void Open(GallerySheet sheet)
    {
        sheet.Count = 2;
        StageArt.Evening();
        StageArt.Hall();
        // Comes after the calls that set up the evening and the hall, so this light is the one
        // that holds.
        RenderSettings.Ambient = new(0.42f, 0.50f, 0.86f);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (31, 1, 100);
        camera.Transform.Position = new(0, 3.9f, -20);
        // Looks from a height of 3.9 to one of 2.0 over a distance of 20, which tilts the view
        // down by about 5 degrees.
        camera.Transform.LookAt(new(0, 2.0f, 0));
        var vanishing = camera.SceneObject.Add<OffsetVanishingPoint>();
        // The controls work in whole hundredths, so 20 stands for an offset of 0.2. Rounding
        // matters when reading back: a float slightly below a whole number would otherwise be cut
        // to the one before it.
        sheet.Controls =
        [
            new DebugNumber("Vanishing point to the right", -20, 20, () => (int)MathF.Round(vanishing.offsetX * 100), to => vanishing.offsetX = to / 100f),
            new DebugNumber("Vanishing point up", -20, 20, () => (int)MathF.Round(vanishing.offsetY * 100), to => vanishing.offsetY = to / 100f),
        ];
        // Index 0 shows the podium with a hero, and any other index the portal, which is lowered
        // by 1.2.
        if (sheet.Index == 0)
        {
            StageArt.Podium(Palette.Cyan);
            UnitArt.LargeModel(new UnitLook("stage", Faction.Get("Sarmanites"), Plan.Fighter, Weapon.Hammer, Element.Holy, 26)).Transform.LocalAngles = new(0, 196, 0);
        }
        else StageArt.Portal(Palette.Violet).Transform.LocalPosition = new(0, -1.2f, 0);
    }
}
