using Engine;

namespace Art;

/// <summary>
/// Builds the land around a board as one place with one landmark that is remembered. The arrangement's number tells which place and which landmark it is, and draws what else stands where.
/// </summary>
/// <remarks>In a wide window the viewer looks along the x axis from its far end, so high things stand behind the board or beside it, where they hide nothing.</remarks>
internal static class SurroundingsArt
{
    /// <summary>How far standing things lean away from the viewer of a wide window, for each unit of height. From above only their tops would be seen otherwise.</summary>
    private const float Lean = 0.55f;

    /// <summary>The distance between trees of a wood.</summary>
    private const float Grid = 3.3f;

    /// <summary>Returns the place of an arrangement. Neighbouring numbers never have the same one.</summary>
    internal static Place PlaceOf(int arrangement) => (Place)((arrangement * 2 + arrangement / 4) % 5);

    internal static bool IsInhabited(int arrangement) => PlaceOf(arrangement) == Place.Town;

    /// <summary>The meshes of a land: its ground, the rock and the walls on it, the water, and everything that casts a shadow.</summary>
    internal sealed record Meshes(Mesh Ground, Mesh Rock, Mesh Water, Mesh Standing);

    internal static Meshes Bake(string theme, Vector2 board, float floor, int arrangement)
    {
        var (place, dice, standing) = (PlaceOf(arrangement), new Random(Palette.Hash(theme) + arrangement * 31), new Solid());
        var ground = new LandShape(Land.Get(theme), place, board / 2, floor, dice.Next(200));
        Stage stage = new(standing, ground, theme.ToLowerInvariant(), dice);
        // Everything is moved away from the viewer by its height above the ground.
        using (standing.In(Matrix4x4.Identity with { M21 = -Lean, M41 = Lean * floor }))
        {
            stage.Raise(LandmarkArt.Of(arrangement), arrangement);
            stage.Fill(place);
        }
        return new(ground.BakeFloor(dice), ground.BakeRock(dice), ground.BakeWater(dice), standing.Bake("Scenery", 1.6f));
    }

    private static float More(this Random dice, float least, float most) => least + dice.NextSingle() * (most - least);

    /// <summary>A land while things are put on it.</summary>
    private sealed class Stage(Solid standing, LandShape ground, string theme, Random dice)
    {
        private readonly Land _land = ground.Quiet;
        private Vector2 _mark;
        private float _room;

        /// <summary>Places the landmark: high ones stand beside the upper half of the board, wide ones lie before its left half, as the panel covers the right one.</summary>
        internal void Raise(LandmarkArt.Landmark mark, int arrangement)
        {
            var side = arrangement % 3 == 0 ? 1 : -1;
            _mark = mark.IsWide ? new(ground.Edge.X + 4.6f, -ground.Edge.Y + 5.5f) : new(-ground.Edge.X * 0.35f, side * (ground.Edge.Y + 3));
            _room = mark.IsWide ? 7 : 4.2f;
            using (Face(_mark, dice.Next(-6, 7))) mark.Make(standing, _land, dice);
        }

        internal void Fill(Place place)
        {
            if (place == Place.Forest) Wood();
            if (place == Place.Town) Town();
            if (place == Place.Plain) Meadow();
            if (place == Place.Gorge) Rim();
        }

        /// <summary>Places a thing whose front looks to the viewer.</summary>
        private Solid.Scope Face(Vector2 at, float yaw = 0, float scale = 1) => standing.At(new(at.X, ground.HeightAt(at), at.Y), yaw: 90 + yaw, scale: scale);

        private bool IsFree(Vector2 at, float room) => ground.IsFirm(at) && ground.OffPath(at) > 2.6f + room && ground.Away(at) > room && Vector2.Distance(at, _mark) > _room + room;

        private void Tree(Vector2 at, float size)
        {
            if (!IsFree(at, size)) return;
            using (Face(at, scale: size)) PlantArt.Great(standing, _land, theme, dice);
        }

        /// <summary>Closes the land around a clearing with trees. Before the board they stand so far away that only their tops are seen.</summary>
        private void Wood()
        {
            for (var x = -ground.Edge.X - 9.5f; x < ground.Edge.X + 12; x += Grid * 0.85f)
                for (var y = -ground.Edge.Y - 14; y < ground.Edge.Y + 14; y += Grid)
                {
                    var at = new Vector2(x + dice.More(-0.7f, 0.7f), y + dice.More(-0.9f, 0.9f));
                    if (at.X < -ground.Edge.X - 2.4f || at.X > ground.Edge.X + 8 || at.X < ground.Edge.X + 1 && MathF.Abs(at.Y) > ground.Edge.Y + 2.2f || MathF.Abs(at.Y) > ground.Edge.Y + 4) Tree(at, dice.More(1.1f, 1.65f));
                }
        }

        private void Town()
        {
            for (var y = -ground.Edge.Y - 12; y < ground.Edge.Y + 12;)
            {
                var wide = dice.More(3.6f, 5.2f);
                var at = new Vector2(-ground.Edge.X - 4.6f, y + wide / 2);
                if (IsFree(at, 0)) using (Face(at)) TownArt.Front(standing, _land, wide, dice);
                y += wide + 0.5f;
            }
            foreach (var (x, side) in new[] { (0.72f, -1), (0.72f, 1), (-0.72f, -1), (-0.72f, 1) })
            {
                var at = new Vector2(ground.Edge.X * x, side * (ground.Edge.Y + 4.4f));
                if (IsFree(at, 0)) using (Face(at)) TownArt.Front(standing, _land, 4.4f, dice);
            }
            var well = new Vector2(ground.Edge.X + 3.8f, -ground.Edge.Y + dice.More(3, 9));
            if (IsFree(well, 0.5f)) using (Face(well)) TownArt.Well(standing, _land);
        }

        private void Meadow()
        {
            for (var i = 0; i < 9; i++)
            {
                var at = new Vector2(-ground.Edge.X - dice.More(2.5f, 6), (i - 4 + dice.More(-0.4f, 0.4f)) * (ground.Edge.Y + 8) / 4);
                if (i % 3 != 1) Tree(at, dice.More(1, 1.5f));
            }
            var fence = new Vector2(ground.Edge.X + 3.6f, -ground.Edge.Y * 0.45f);
            if (IsFree(fence, 0)) using (Face(fence)) TownArt.Fence(standing, _land, ground.Edge.Y * 0.9f);
        }

        /// <summary>Puts a few groups of trees on the rock, and nothing between them.</summary>
        private void Rim()
        {
            for (var i = 0; i < 5; i++)
            {
                var heart = new Vector2(-ground.Edge.X - dice.More(3, 6), (i - 2 + dice.More(-0.3f, 0.3f)) * (ground.Edge.Y + 8) / 2);
                for (var k = 0; k < 3; k++) Tree(heart + new Vector2(dice.More(-1.6f, 1.6f), (k - 1) * 2), dice.More(0.8f, 1.2f));
            }
        }
    }
}
