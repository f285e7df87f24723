namespace KalnClient;

/// <summary>The names of assets that follow from what they show.</summary>
public static partial class NamingConventions
{
    public static partial class Board
    {
        /// <summary>Boards lie in folders named by what stands before the first "_" of their ids.</summary>
        public static string BoardBundleName(string? boardId)
        {
            var id = boardId ?? "";
            return (id.IndexOf('_') is >= 0 and var at ? $"boards/{id[..at]}/{id}" : id).ToLowerInvariant();
        }

        public static string BoardVisualAssetName(string? boardId, bool includeExtension) => $"{boardId}_Config_Visual{(includeExtension ? ".asset" : "")}";
        public static string HexTileName(string? tileId, int style, int variation) => $"Hex_S{style}_{tileId}_{variation + 1:D2}";
    }
}
