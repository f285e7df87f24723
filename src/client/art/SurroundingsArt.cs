using Engine;

namespace Art;

/// <summary>
/// Builds the land around a board as one place with one landmark that is remembered. The arrangement's number tells which place and which landmark it is, and draws what else stands where.
/// </summary>
/// <remarks>
/// In a wide window the viewer looks along the x axis from its far end, so high things stand behind the board or beside it, where they hide nothing. In a narrow one he looks along the z axis, and what stood beside the board is before and behind it.
/// </remarks>
internal static class SurroundingsArt
{
    /// <summary>How far standing things lean away from the viewer, for each unit of height. From above only their tops would be seen otherwise.</summary>
    private const float Lean = 0.55f;

    /// <summary>The light on the land around a board, and the haze in the distance. Meadows and water would turn brown and violet in the light that suits sand and rock.</summary>
    private static readonly Color _evening = new(0.65f, 0.68f, 0.82f), _eveningOnGreen = new(0.74f, 0.86f, 0.66f), _eveningOnWater = new(0.62f, 0.75f, 0.78f), _eveningInWood = new(0.76f, 0.82f, 0.84f), _haze = Color.Rgb(0x7C94B8), _lamplight = Color.Rgb(0xFFC070);

    /// <summary>Whether the window is wide, so that the board lies across.</summary>
    internal static bool IsAcross => Display.Size.X >= Display.Size.Y;

    /// <summary>Returns how a thing leans. Before the board of a narrow window it stands straight, or it would hide the nearest tiles.</summary>
    private static Vector3 LeanAt(Vector3 at, bool isAcross) => isAcross ? new(-Lean, 0, 0) : new(0, 0, at.Z > 0 ? Lean : 0);

    /// <summary>How much land is seen beside the board of a window that is hardly wider than it. What stands there has to fit into it, or the window's edge would cut it.</summary>
    private const float Beside = 5.2f;

    /// <summary>Returns the scale of a thing, which is smaller there for the same reason.</summary>
    private static float SizeAt(Vector2 at, bool isAcross) => isAcross || at.Y > 0 ? 1 : 0.8f;

    /// <summary>The distance between trees of a wood.</summary>
    private const float Grid = 3.3f;

    /// <summary>Returns the place of an arrangement. Neighbouring numbers never have the same one.</summary>
    internal static Place PlaceOf(int arrangement) => (Place)((arrangement * 2 + arrangement / 4) % 5);

    /// <summary>Whether a wall around the board stands in the sea.</summary>
    internal static bool IsWalled(int arrangement) => PlaceOf(arrangement) == Place.Causeway && Coast.HasWall((Shore)(arrangement % 4));

    /// <summary>Whether the landmark stands at the right side of the board.</summary>
    private static bool IsRight(int arrangement) => arrangement % 3 == 0;

    /// <summary>Returns where the landmark stands: beside the upper half of the board, where no panel or button ever lies.</summary>
    private static Vector2 MarkOf(int arrangement, Vector2 edge) => new(-edge.X * 0.35f, (IsRight(arrangement) ? 1 : -1) * (edge.Y + Beside / 2 + 0.2f));

    /// <summary>Returns where a group of things stands, across from the landmark and clear of what moves beside the path.</summary>
    private static Vector2 GroupOf(int arrangement, Vector2 edge) => new(HasWaymarks(arrangement) ? 2.6f : -2.2f, (IsRight(arrangement) ? -1 : 1) * (edge.Y + Beside / 2 + 0.5f));

    /// <summary>Returns the place of a windmill's sails as seen from the middle of the board, or null if the landmark is something else.</summary>
    /// <param name="board">The width and length of the board.</param>
    internal static Vector3? SailsOf(int arrangement, Vector2 board) =>
        LandmarkArt.HasSails(arrangement) ? OnMark(LandmarkArt.Hub, arrangement, board) : null;

    /// <summary>Returns the place of a lighthouse's lamp in the same way.</summary>
    internal static Vector3? LampOf(int arrangement, Vector2 board) => LandmarkArt.HasLamp(arrangement) ? OnMark(LandmarkArt.Lamp, arrangement, board) : null;

    /// <summary>Returns the place of a chimney's top in the same way.</summary>
    internal static Vector3? ChimneyOf(int arrangement, Vector2 board) => LandmarkArt.HasChimney(arrangement) ? OnMark(LandmarkArt.Chimney, arrangement, board) : null;

    private static Vector3 OnMark(Vector3 part, int arrangement, Vector2 board)
    {
        var mark = MarkOf(arrangement, board / 2);
        part *= SizeAt(mark, IsAcross);
        var at = new Vector3(mark.X, part.Y, mark.Y);
        return at + part.Y * LeanAt(at, IsAcross) + part.Z * (IsAcross ? Vector3.UnitX : -Vector3.UnitZ);
    }

    /// <summary>Whether small things that move stand beside the path: a flag at one end, and a fire or an altar at the other. They would be lost among houses and trees, and the fire has the place of a landmark at the right.</summary>
    internal static bool HasWaymarks(int arrangement) => !IsRight(arrangement) && PlaceOf(arrangement) is Place.Gorge or Place.Causeway;

    private static Random DiceOf(string theme, int arrangement) => new(Palette.Hash(theme.ToLowerInvariant()) + arrangement * 31);

    private static LandShape Shape(string theme, Vector2 edge, float floor, int arrangement, Random dice) =>
        new(theme, PlaceOf(arrangement), edge, floor, dice.Next(200), new(arrangement, edge, MarkOf(arrangement, edge), GroupOf(arrangement, edge)));

    /// <summary>Returns places on open water around a board, as seen from its middle.</summary>
    /// <param name="board">The width and length of the board.</param>
    internal static Vector3[] WaterOf(string theme, Vector2 board, float floor, int arrangement)
    {
        const float away = 1.7f, around = 9;
        var (edge, shape, places) = (board / 2, Shape(theme, board / 2, floor, arrangement, DiceOf(theme, arrangement)), new List<Vector3>());
        for (var x = -edge.X - around; x < edge.X + around; x++)
            for (var y = -edge.Y - around; y < edge.Y + around; y++)
                if (shape.IsWater(new(x, y), away)) places.Add(new(x, shape.Level, y));
        return [.. places];
    }

    /// <summary>The meshes of a land: its ground, the rock and the walls on it, the water, and everything that casts a shadow.</summary>
    internal sealed record Meshes(Mesh Ground, Mesh Rock, Mesh Water, Mesh Standing);

    internal static Meshes Bake(string theme, Vector2 board, float floor, int arrangement, bool isAcross)
    {
        var dice = DiceOf(theme, arrangement);
        var ground = Shape(theme, board / 2, floor, arrangement, dice);
        var standing = Stand(theme, ground, floor, arrangement, isAcross, dice);
        var evening = EveningOn(ground);
        Mesh Calm(Mesh mesh) => Warmed(Calmed(mesh, ground, isAcross, evening), ground);
        return new(Calm(ground.BakeFloor(dice, Lean, isAcross ? -Vector2.UnitX : Vector2.UnitY)), Calm(Painted(ground.BakeRock(dice), ground, floor, static _ => default)), Calmed(ground.BakeWater(dice), ground, isAcross, _eveningOnWater), standing);
    }

    /// <summary>Lets the land step back behind the board, which is the stage: away from it all colours get cooler and a little darker, and in the distance they fade in haze.</summary>
    private static Mesh Calmed(Mesh mesh, LandShape ground, bool isAcross, Color light)
    {
        var haze = ground.Quiet.Around.Mix(_haze, 0.65f);
        mesh.Colors = [.. mesh.Colors.Zip(mesh.Vertices, mesh.Uv).Select(corner =>
        {
            var (color, at, paint) = corner;
            // Lamps stay as bright as they are.
            if (paint.Y > 0.5f) return color;
            var (away, beyond) = (ground.Away(new(at.X, at.Z)), isAcross ? -at.X - ground.Edge.X : at.Z - ground.Edge.Y);
            return Color.Lerp(color, color * light, Brushwork.Smooth(0, 3, away)).Mix(haze, 0.25f * Brushwork.Smooth(1, 11, beyond));
        })];
        return mesh;
    }

    /// <summary>Lays the light of a lantern on what lies around it.</summary>
    private static Mesh Warmed(Mesh mesh, LandShape ground)
    {
        if (ground.Lantern is { } lamp) mesh.Colors = [.. mesh.Colors.Zip(mesh.Vertices, (color, at) => color.Mix(_lamplight, 0.5f * Brushwork.Smooth(3.4f, 0.4f, Vector2.Distance(new(at.X, at.Z), lamp))))];
        return mesh;
    }

    private static Color EveningOn(LandShape ground) => ground.Quiet.Around is var soil && soil.G > soil.R && soil.G > soil.B ? _eveningOnGreen : _evening;

    private static Mesh Stand(string theme, LandShape ground, float floor, int arrangement, bool isAcross, Random dice)
    {
        var (place, standing) = (PlaceOf(arrangement), new Solid());
        Stage stage = new(standing, ground, theme.ToLowerInvariant(), isAcross, dice);
        stage.Raise(arrangement);
        stage.Fill(place, arrangement);
        if (place is Place.Gorge or Place.Causeway) stage.Gather(GroupOf(arrangement, ground.Edge), place == Place.Causeway);
        // Everything is moved away from the viewer by its height above the ground.
        standing.Bend((at, _) => at + (at.Y - floor) * LeanAt(at, isAcross));
        // What stands there keeps more of its own colours, or the place would not be remembered. A wood is one dark frame instead.
        var light = place == Place.Forest ? _eveningInWood : (place == Place.Town ? _evening : EveningOn(ground)).Mix(Color.White, 0.4f);
        return Calmed(Painted(standing.Bake("Scenery", 1.6f), ground, floor, at => LeanAt(at, isAcross)), ground, isAcross, light);
    }

    private static Mesh Painted(Mesh bare, LandShape ground, float floor, Func<Vector3, Vector3> lean) => new Brushwork(ground.Quiet.Side, ground.Cover, ground.HeightAt, floor, lean).Paint(bare);

    private static float More(this Random dice, float least, float most) => least + dice.NextSingle() * (most - least);

    /// <summary>A land while things are put on it.</summary>
    private sealed class Stage(Solid standing, LandShape ground, string theme, bool isAcross, Random dice)
    {
        /// <summary>The room that a landmark takes beside and behind it.</summary>
        private const float Room = 3.8f, High = 8;

        private readonly Land _land = ground.Quiet;
        private Vector2 _mark;

        internal void Raise(int arrangement)
        {
            _mark = MarkOf(arrangement, ground.Edge);
            ground.Stand(_mark, 3);
            using (Face(_mark)) LandmarkArt.Of(arrangement)(standing, _land, dice);
            // Stones and grass at its foot show that it has stood here for long.
            for (var i = 0; i < 9; i++)
            {
                var way = TileArt.Corner(i * 0.67f + dice.NextSingle() * 0.4f);
                var at = _mark + new Vector2(0.3f + way.X * 2, way.Z * 2.3f);
                var foot = new Vector3(at.X, ground.HeightAt(at), at.Y);
                if (i % 3 == 0) TileArt.Rock(standing, _land, foot, dice.More(0.25f, 0.5f), dice);
                else if (i % 3 == 1) PlantArt.Bush(standing, _land, foot, dice.More(0.35f, 0.55f), dice);
            }
        }

        internal void Fill(Place place, int arrangement)
        {
            if (place == Place.Forest) Wood();
            if (place == Place.Town) Town(arrangement % 4);
            if (place == Place.Plain) Meadow(arrangement % 4 < 2);
            if (place == Place.Gorge)
            {
                Rim();
                Stones(new Vector2(ground.Edge.X + 5, -ground.Edge.Y - 1.4f));
                Reeds(new(ground.Edge.X + 4, -ground.Edge.Y + 2.5f), new(ground.Edge.X + 4, -ground.Edge.Y - 3.4f));
            }
            if (place == Place.Causeway) Shore();
        }

        /// <summary>Puts one group of things that belong together beside the board.</summary>
        internal void Gather(Vector2 near, bool isAtSea)
        {
            var side = MathF.Sign(near.Y);
            Vector2 By(float x, float y) => near + new Vector2(x, y * side);
            if (theme is "arctic" or "temperate" || theme == "mars" && isAtSea)
                foreach (var (x, y, size, kind) in new[] { (-0.9f, -0.1f, 1.15f, Tree.Broad), (0.7f, 1.5f, 0.85f, Tree.Tall), (1.2f, -1.1f, 0.9f, Tree.Low) }) Put(By(x, y), size, () => PlantArt.Great(standing, _land, theme, kind, dice), size);
            else if (theme == "voyamere" && isAtSea) Put(near, 1.6f, () => LandmarkArt.Spire(standing, _land, dice), 0.55f);
            else if (theme == "voyamere") Put(near, 1.6f, () => PlantArt.Mushrooms(standing, _land), 1.15f);
            else if (theme == "mars") Put(By(0, 0.7f), 1.7f, () => TownArt.Tent(standing, _land));
            else
            {
                Put(By(-0.9f, 0.4f), 0.9f, () => PlantArt.Palm(standing, _land, 0.9f * side), 1.1f);
                Put(By(0.5f, 0.5f), 0.8f, () => PlantArt.Palm(standing, _land, -0.7f * side), 0.7f);
            }
            if (theme != "voyamere") Put(By(1.9f, theme == "mars" ? -1.1f : -0.4f), 1, () => TownArt.Stores(standing, _land), 0.8f);
        }

        /// <summary>Places a thing whose front looks to the viewer.</summary>
        private Solid.Scope Face(Vector2 at, float scale = 1) =>
            standing.At(new(at.X, ground.HeightAt(at), at.Y), yaw: isAcross ? 90 : 180, scale: scale * SizeAt(at, isAcross));

        /// <summary>Builds a thing whose front looks to the viewer, with the shade at its foot.</summary>
        private void Put(Vector2 at, float room, Action build, float scale = 1)
        {
            ground.Stand(at, room);
            using (Face(at, scale)) build();
        }

        /// <summary>Whether a thing hides neither the board nor the path, nor stands before or behind the landmark.</summary>
        private bool IsFree(Vector2 at, float room)
        {
            var behind = Math.Clamp(_mark.X - at.X, 0, High);
            return ground.IsFirm(at) && ground.OffPath(at) > 2.6f + room && ground.Away(at) > room && Vector2.Distance(at, _mark with { X = _mark.X - behind }) > Room + room;
        }

        private void Plant(Vector2 at, float size, Tree kind)
        {
            if (!IsFree(at, size)) return;
            ground.Stand(at, size * 1.3f);
            using (Face(at, scale: size)) PlantArt.Great(standing, _land, theme, kind, dice);
        }

        /// <summary>Closes the land around a clearing with trees, which stand in groups of one kind. Before the board they stand so far away that only their tops are seen, and leave a glade through which a trail leads.</summary>
        private void Wood()
        {
            for (var x = -ground.Edge.X - 9.5f; x < ground.Edge.X + 12; x += Grid * 0.85f)
                for (var y = -ground.Edge.Y - 14; y < ground.Edge.Y + 14; y += Grid)
                {
                    var at = new Vector2(x + dice.More(-0.7f, 0.7f), y + dice.More(-0.9f, 0.9f));
                    var isNear = at.X > ground.Edge.X + 1;
                    if (isNear && MathF.Abs(at.Y - ground.Glade.Y) < 4.6f) continue;
                    // A plant that bends in the wind grows before the first tiles, and no tree hides it.
                    if (isNear && MathF.Abs(at.Y + ground.Edge.Y - 1.5f) < 1.6f) at.Y = -ground.Edge.Y - 0.6f;
                    if (at.X > -ground.Edge.X - 2.4f && at.X < ground.Edge.X + 8 && (isNear || MathF.Abs(at.Y) < ground.Edge.Y + 2.2f) && MathF.Abs(at.Y) < ground.Edge.Y + 4) continue;
                    var kind = (Tree)((int)(Maths.Perlin(at.X * 0.19f + 5, at.Y * 0.19f + 40) * 9 + dice.More(0, 0.8f)) % 3);
                    var size = kind == Tree.Tall ? dice.More(1, 1.3f) : dice.More(1.1f, 1.65f);
                    // No tip reaches over the board.
                    Plant(at, isNear ? Math.Clamp((at.X - ground.Edge.X - 1.5f) / 7.5f, 0.01f, size) : size, kind);
                }
            Put(ground.Glade + new Vector2(0.4f, -3.2f), 1.7f, () => PlantArt.Log(standing, _land), 1.2f);
            foreach (var (x, y, size) in new[] { (0.6f, 2.4f, 0.8f), (1.9f, 3.1f, 1f), (2.4f, -6.2f, 0.9f) })
                using (Face(ground.Glade + new Vector2(x, y), size)) PlantArt.Great(standing, _land, theme, Tree.Low, dice);
        }

        /// <summary>Houses stand around a village green, and the roofs of others lead out of it at the far corners. What is small lies before the board at the left, as panels lie at the right.</summary>
        private void Town(int kind)
        {
            var (x, y, side) = (ground.Edge.X, ground.Edge.Y, MathF.Sign(_mark.Y));
            House(new(-x * 0.5f, -side * (y + 2.7f)), 3.6f, 0x5E9A9C, kind == 3);
            House(new(x * 0.84f, y + 2.7f), 3.5f, 0xDC6E4A);
            House(new(x * 0.84f, -y - 2.7f), 3.5f, 0xD89A48);
            foreach (var (far, away, roof) in new[] { (1.2f, -0.6f, 0xDC6E4A), (2.4f, 3.6f, 0x5E9A9C) })
                foreach (var end in new[] { -1, 1 })
                    using (Face(new(-x - far, end * (y + away + (end > 0 ? 1.6f : 0))), 0.62f)) TownArt.Cottage(standing, _land, 3.4f, Color.Rgb(roof));
            Put(new(x + 4.6f, -y - 1.9f), 2.1f, () =>
            {
                if (kind == 0) TownArt.Well(standing, _land);
                else if (kind == 2) TownArt.Stall(standing, _land);
                else TownArt.Fountain(standing, _land);
            }, 0.8f);
            Put(new(x + 3.8f, -y + 5.9f), 2, () =>
            {
                PlantArt.Border(standing, _land, 2.6f);
                using (standing.At(new(-2.85f, 0, -1.3f))) TownArt.Fence(standing, 5.7f);
            });
            Put(new(x + 4.1f, -y + 12.7f), 1.7f, () => TownArt.Cart(standing, _land), 0.9f);
            Put(new(x + 5.4f, y + 3.6f), 1.6f, () => PlantArt.Great(standing, _land, theme, Tree.Broad, dice), 0.95f);
        }

        private void House(Vector2 at, float wide, int roof, bool isRuin = false)
        {
            ground.Stand(at - new Vector2(isAcross ? 1 : 0, 0), 1.9f);
            // The door is to the right of the middle.
            var door = wide * 0.21f * SizeAt(at, isAcross);
            ground.Pave(at + (isAcross ? new(1.35f, door) : new(door, -1.35f)), isAcross ? new(0.95f, 1.15f) : new(1.15f, 0.95f));
            using (Face(at))
                if (isRuin) TownArt.Ruin(standing, _land, wide, dice);
                else TownArt.Cottage(standing, _land, wide, Color.Rgb(roof));
        }

        /// <summary>A few lone trees stand beside the board, where all of them is seen.</summary>
        private void Meadow(bool isHarvest)
        {
            foreach (var (x, side, size, kind) in new[] { (-0.7f, -1, 1.6f, Tree.Broad), (-0.35f, 1, 1.5f, Tree.Broad), (0.75f, -1, 1.1f, Tree.Tall), (1, 1, 1.5f, Tree.Broad) })
            {
                var at = new Vector2(ground.Edge.X * x, side * (ground.Edge.Y + Beside - 1.35f * size));
                Plant(at, size, kind);
                // Bushes gather before the larger ones.
                for (var i = 0; i < 3 && size > 1.4f; i++)
                    if (at + new Vector2(0.9f + i % 2 * 0.6f, side * (i - 1.2f) * 1.3f) is var by && IsFree(by, 0.4f))
                        PlantArt.Bush(standing, _land, new(by.X, ground.HeightAt(by), by.Y), 0.75f - i * 0.12f, dice);
                Plant(at + new Vector2(-1.4f, side * 6), size, kind);
            }
            if (isHarvest) Harvest();
            else Farm();
        }

        /// <summary>Sunflowers grow in beds along the left half of the nearest field, as a panel lies over the other, and the hay of the last one stands at its end.</summary>
        private void Harvest()
        {
            var from = ground.Fields[0].From;
            for (var y = 2f; from.Y + y < -3; y += dice.More(5.6f, 7.2f))
            {
                var (bed, half) = (from + new Vector2(dice.More(-0.5f, 0), y), dice.More(1.7f, 2.3f));
                ground.Stand(bed, half);
                using var place = Face(bed);
                PlantArt.Bed(standing, _land, half, dice);
            }
            foreach (var (x, y, high) in new[] { (0.6f, -2.7f, 1.1f), (3.2f, -0.9f, 0.9f), (4.2f, -3.3f, 1.05f) })
            {
                var at = new Vector2(ground.Edge.X + x, -ground.Edge.Y + y);
                ground.Stand(at, 1.5f * high);
                using (Face(at, high)) TownArt.Hay(standing, _land);
            }
        }

        /// <summary>A fence with flowers lies before the nearest field, and a house at its end.</summary>
        private void Farm()
        {
            var (from, size) = ground.Fields[0];
            for (var y = 0f; y < size.Y; y += 13.5f)
            {
                var at = new Vector2(from.X - 0.9f, from.Y + y);
                using (standing.At(new(at.X, ground.HeightAt(at), at.Y), yaw: -90)) TownArt.Fence(standing, 11.4f);
                for (var i = 0; i < 4; i++) PlantArt.Flowers(standing, _land, new(at.X + 0.3f, ground.HeightAt(at), at.Y + 1.2f + i % 2 * 0.9f + i / 2 * 6.6f), Color.Rgb(i % 2 == 0 ? 0xFFD85A : 0xF4F0FF), dice.More(0.7f, 0.9f));
            }
            var yard = new Vector2(ground.Edge.X + 3.6f, -ground.Edge.Y - 2.9f);
            ground.Stand(yard - new Vector2(1, 0), 2.2f);
            using (Face(yard)) TownArt.Cottage(standing, _land, 3.5f, Color.Rgb(0xDC6E4A));
        }

        /// <summary>Puts a thing on the water, with foam around it.</summary>
        private Solid.Scope Afloat(Vector2 at, float wide, float yaw, float high = 0)
        {
            ground.Wet(at, wide);
            return standing.At(new(at.X, ground.Level + high, at.Y), yaw: yaw);
        }

        /// <summary>Each kind of shore has its own things at the lower left, where no panel lies, and few others.</summary>
        private void Shore()
        {
            var (x, y, shore) = (ground.Edge.X, ground.Edge.Y, ground.Coast.Shore);
            if (shore == Art.Shore.Beach)
            {
                using (standing.At(new(x + 1.6f, ground.HeightAt(new(x, -y - 1)) + 0.1f, -y - 2.3f), yaw: 28, roll: 7)) ShoreArt.Boat(standing, _land);
                Stones(new(x + 5.6f, -y + 7), new(-x * 0.1f + 6, y + 5.5f), new(x + 5, y * 0.1f));
                Reeds(new(x + 3.4f, -y + 3.4f), new(x * 0.72f, -y - 3.6f));
            }
            if (shore == Art.Shore.Marsh)
            {
                for (var i = 0; i < 16; i++)
                {
                    var at = new Vector2(i < 9 ? x + dice.More(3, 8) : dice.More(-x, x), i < 9 ? -y - 4 + i * y * 0.22f : (i % 2 * 2 - 1) * (y + dice.More(3.4f, 6)));
                    if (ground.OffPath(at) < 5.4f) continue;
                    var open = OutFrom(at, 2.2f);
                    if (theme == "arctic") using (Afloat(open, 1, 0)) ShoreArt.Floe(standing, _land, dice.More(0.8f, 1.7f), dice);
                    // No waves break on leaves.
                    else using (standing.At(new(open.X, ground.Level, open.Y))) ShoreArt.Lilies(standing, _land, dice);
                }
                Reeds(new(x + 3.2f, -y + 4.4f), new(x + 1.6f, -y - 4.4f), new(x * 0.7f, -y - 2.6f), new(x * 0.8f, y + 3));
            }
            if (ground.Lantern is { } lamp) using (standing.At(new(lamp.X, ground.Level + 1.05f, lamp.Y), yaw: isAcross ? 90 : 180)) ShoreArt.Lantern(standing, _land);
            if (shore == Art.Shore.Breach)
            {
                using (standing.At(new(x * 0.72f + 2.2f, ground.Level + 0.75f, -y - 1.6f))) ShoreArt.Jetty(standing, _land, 6.5f, dice);
                using (Afloat(new(x * 0.72f + 5.9f, -y + 2.2f), 1.2f, 60)) ShoreArt.Sailboat(standing, _land);
                Stones(new Vector2(x * 0.7f, y + 4.4f));
            }
            if (shore == Art.Shore.Bastions)
            {
                using (Face(new(x + 0.8f, -y - 1.4f), 1.25f)) PlantArt.Great(standing, _land, theme, Tree.Broad, dice);
                ground.Stand(new(x + 0.8f, -y - 1.4f), 1.6f);
                using (Afloat(new(x + 3.4f, -y * 0.1f), 1.2f, 78)) ShoreArt.Raft(standing, _land);
                Stones(new(x + 5, -y + 6), new(x * 0.6f, -y - 4.6f));
            }
        }

        /// <summary>Returns the first place away from the board that lies far enough in the water.</summary>
        private Vector2 OutFrom(Vector2 at, float far)
        {
            for (var i = 0; i < 16 && !ground.IsWater(at, far); i++) at += 0.4f * Vector2.Normalize(at / (ground.Edge * ground.Edge));
            return at;
        }

        /// <summary>Puts a few stones that lie together into the water at each place, where the window's edge cuts none of them.</summary>
        private void Stones(params ReadOnlySpan<Vector2> places)
        {
            var most = ground.Edge + new Vector2(Beside - 1.3f, Beside - 2);
            foreach (var near in places)
                for (var i = 0; i < 3; i++)
                {
                    var (at, size) = (Vector2.Clamp(OutFrom(near, 2), -most, most) + new Vector2(i * 0.5f, i % 2 * 2 - 1 + i * 0.3f), 1.1f - i * 0.27f);
                    if (!ground.IsWater(at, 0.6f)) continue;
                    using (Afloat(at, size * 0.8f, 0, -0.25f)) TileArt.Rock(standing, _land, default, size, dice);
                }
        }

        private void Reeds(params ReadOnlySpan<Vector2> places)
        {
            foreach (var at in places) using (Afloat(OutFrom(at, 0.9f), 0.3f, 0)) ShoreArt.Reeds(standing, _land, 1, dice);
        }

        /// <summary>Puts a few groups of trees on the rock, and nothing between them.</summary>
        private void Rim()
        {
            for (var i = 0; i < 5; i++)
            {
                var heart = new Vector2(-ground.Edge.X - dice.More(3, 6), (i - 2 + dice.More(-0.3f, 0.3f)) * (ground.Edge.Y + 8) / 2);
                for (var k = 0; k < 3; k++) Plant(heart + new Vector2(dice.More(-1.6f, 1.6f), (k - 1) * 2), dice.More(0.8f, 1.2f), (Tree)(i % 2));
            }
        }
    }
}
