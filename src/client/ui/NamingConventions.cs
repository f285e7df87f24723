using Engine;
using KalnBattle;
using KalnClient.Boards;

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

        /// <summary>The model of a tile or prop. Every name has one.</summary>
        public static AssetReference<SceneObject>? BoardAssetForTheme(Theme theme, string? assetName) =>
            string.IsNullOrEmpty(assetName) ? null : new() { guid = $"tile:{theme}/{assetName}" };

        /// <summary>The land around a board, the best first: with places for machines of war, of one game mode, of any.</summary>
        public static List<AssetReference<SceneObject>> BattleVignettes(Theme theme, GameMode gameMode, bool machinesOfWar, int width, int height, int variant)
        {
            AssetReference<SceneObject> Land(string kind) => new() { guid = $"vignette:{theme}/{kind}{width}x{height}/{variant}" };
            return machinesOfWar ? [Land("MoW/"), Land(gameMode + "/"), Land("")] : [Land(gameMode + "/"), Land("")];
        }

        public static string HexTileName(string? tileId, int style, int variation) => $"Hex_S{style}_{tileId}_{variation + 1:D2}";
    }

    public static partial class Avatar
    {
        /// <summary>Avatars are named after a unit and one of its looks: "sarma_almoric_01" shows sarmaAlmoric.</summary>
        public static AssetReference<Sprite> PlayerAvatar(string avatarId)
        {
            var words = avatarId.Split('_').Where(word => !int.TryParse(word, out _)).ToArray();
            return new() { guid = "portrait:" + string.Concat(words.Select((word, i) => i == 0 || word == "" ? word : char.ToUpperInvariant(word[0]) + word[1..])) };
        }
    }

    public static partial class AssetBundles
    {
        private static int groups;

        public static string CreateUniqueAssetBundleGroup(string name) => $"{name}_{Interlocked.Increment(ref groups)}";
    }
}
