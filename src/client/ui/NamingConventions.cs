using Engine;
using KalnBattle;
using KalnClient.Boards;

namespace KalnClient;

/// <summary>Derives the names of assets from what they show.</summary>
public static partial class NamingConventions
{
    public static partial class Board
    {
        /// <summary>The bundle of a board. It is named by the part of the board's id before the first "_".</summary>
        public static string BoardBundleName(string? boardId)
        {
            var id = boardId ?? "";
            return (id.IndexOf('_') is >= 0 and var at ? $"boards/{id[..at]}/{id}" : id).ToLowerInvariant();
        }

        public static string BoardVisualAssetName(string? boardId, bool includeExtension) => $"{boardId}_Config_Visual{(includeExtension ? ".asset" : "")}";

        /// <summary>The model of a tile or prop. Every name has a model.</summary>
        public static AssetReference<SceneObject>? BoardAssetForTheme(Theme theme, string? assetName) =>
            string.IsNullOrEmpty(assetName) ? null : new() { guid = $"tile:{theme}/{assetName}" };

        /// <summary>The landscapes that can surround a board, the best first: with places for machines of war, for the game mode, for any mode.</summary>
        public static List<AssetReference<SceneObject>> BattleVignettes(Theme theme, GameMode gameMode, bool machinesOfWar, int width, int height, int variant)
        {
            List<AssetReference<SceneObject>> lands = [BattleVignetteForGameMode(gameMode, theme, width, height, variant), BattleVignette(theme, width, height, variant)];
            if (machinesOfWar) lands.Insert(0, BattleVignetteForMachinesOfWar(theme, width, height, variant));
            return lands;
        }

        public static AssetReference<SceneObject> BattleVignetteForMachinesOfWar(Theme theme, int width, int height, int variant) => Vignette(theme, "MoW/", width, height, variant);
        public static AssetReference<SceneObject> BattleVignetteForGameMode(GameMode gameMode, Theme theme, int width, int height, int variant) => Vignette(theme, $"{gameMode}/", width, height, variant);
        public static AssetReference<SceneObject> BattleVignette(Theme theme, int width, int height, int variant) => Vignette(theme, "", width, height, variant);
        private static AssetReference<SceneObject> Vignette(Theme theme, string kind, int width, int height, int variant) => new() { guid = $"vignette:{theme}/{kind}{width}x{height}/{variant}" };

        public static string HexTileName(string? tileId, int style, int variation) => $"{HexTileWithoutVariation(tileId ?? "", style)}_{variation + 1:D2}";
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
        private static int _groups;

        public static string CreateUniqueAssetBundleGroup(string name) => $"{name}_{Interlocked.Increment(ref _groups)}";
    }
}
