/*
 * Paints a board by finding, for each pixel, the hexagonal tile whose centre is nearest. Create
 * first fills two tables keyed by column and row, one with tile colours and one with starting
 * places and effects. It then scales the board to fit the picture and lets GetColor look up both
 * tables. Nothing is kept between calls, so each one builds a new texture.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Draws a board from above, with the units' starting places and the tile effects at the start.</summary>
internal static class BoardPreview
{
    private const int Width = 300, Height = 340;
    private const float Row = TileArt.Row, Reach = 2;

    private static readonly Color _ground = Theme.Color("green-55"), _wall = Theme.Color("muted-35"), _hole = Theme.Color("ink"), _special = Theme.Color("gold-35");

    private static readonly Dictionary<TeamWithPlayerIndex, Color> _teams = new()
    {
        [TeamWithPlayerIndex.Team1Player1] = Theme.Color("own"), [TeamWithPlayerIndex.Team2Player1] = Theme.Color("enemy"), [TeamWithPlayerIndex.Team3Player1] = Theme.Color("violet"),
    };

    /// <summary>
    /// Blocking tiles and holes keep their colour even if they trigger abilities. Each step of
    /// elevation adds 0.15 to the tint, so 2 gives 0.3.
    /// </summary>
    public static Color ColourOf(TileConfiguration type, int elevation) =>
        (type.WalkableType switch { WalkableType.Blocking => _wall, WalkableType.Hole => _hole, _ => type.TriggeredAbilities.Count > 0 ? _special : _ground }).Light(elevation * 0.15f);

    public static Texture Create(BoardConfiguration board, int spawnPointSet, KalnUniverse universe)
    {
        var tiles = universe.GetTileConfigurations().ToDictionary(tile => tile.Id);
        // Unplayable tiles and unknown types get no entry, which leaves them clear.
        Dictionary<(int, int), Color> colors = [];
        for (var column = 0; column < board.Width; column++)
            for (var row = 0; row < board.Height; row++)
                if (board.GetTile(column, row) is { ForceUnplayable: false } tile && tiles.TryGetValue(tile.TileId, out var type))
                    colors[(column, row)] = ColourOf(type, tile.Elevation);
        // Units go in before effects, and TryAdd replaces nothing, so a unit's colour wins on a
        // shared tile.
        Dictionary<(int, int), Color> starts = [];
        foreach (var group in board.SpawnPointSets.ElementAtOrDefault(spawnPointSet)?.SpawnPointGroups ?? [])
            foreach (var point in group.SpawnPoints)
                if (_teams.TryGetValue(group.TeamWithPlayerIndex, out var color)) starts[(point.Column, point.Row)] = color;
        foreach (var effect in board.SpawnPointSets.ElementAtOrDefault(spawnPointSet)?.TileEffectSpawnPoints ?? [])
            starts.TryAdd((effect.Column, effect.Row), Palette.Of(Looks.Of(effect.EffectType) is var look && look.Seen is { } seen ? seen.Element : look.Element ?? Element.Fire));

        // Columns lie 3 apart and a tile reaches 2 to each side, so 5 columns span 4 * 3 + 4 = 16.
        // The extra half row holds the shifted odd columns.
        var size = new Vector2(3 * board.Width + 1, Row * (board.Height + 0.5f));
        var scale = Math.Min(Width / size.X, Height / size.Y);
        var corner = (new Vector2(Width, Height) / scale - size) / 2;
        var pixels = new Color[Width * Height];
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
            {
                var at = new Vector2(x + 0.5f, y + 0.5f) / scale - corner - new Vector2(Reach, Row / 2);
                pixels[y * Width + x] = GetColor(at);
            }
        Texture texture = new(Width, Height) { Name = board.Id };
        texture.Write(pixels);
        return texture;

        Color GetColor(Vector2 at)
        {
            var (near, distance) = ((0, 0), float.MaxValue);
            // A point between two column centres may belong to either. At X = 4, columns 1 and 2
            // with centres at 3 and 6 are compared.
            for (var column = (int)MathF.Floor(at.X / 3); column <= (int)MathF.Floor(at.X / 3) + 1; column++)
            {
                var shift = (column & 1) * Row / 2;
                var row = (int)MathF.Round((at.Y - shift) / Row);
                if ((new Vector2(3 * column, Row * row + shift) - at).Length() is var away && away < distance) (near, distance) = ((column, row), away);
            }
            if (!colors.TryGetValue(near, out var color) || distance > Reach * 0.92f) return Color.Clear;
            return starts.TryGetValue(near, out var start) && distance < Reach * 0.6f ? start : color;
        }
    }
}
