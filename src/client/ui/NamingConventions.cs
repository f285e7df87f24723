namespace KalnClient;

/// <summary>The names of assets that follow from what they show.</summary>
public static partial class NamingConventions
{
    public static partial class Board
    {
        public static string HexTileName(string? tileId, int style, int variation) => $"Hex_S{style}_{tileId}_{variation + 1:D2}";
    }
}
