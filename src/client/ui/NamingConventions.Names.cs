using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The names under which content servers deliver assets: bundles in small letters, the assets in them spelt like their ids.
public static partial class NamingConventions
{
    /// <summary>A reference to an icon that is drawn for its name.</summary>
    private static AssetReference<Sprite> Icon(string kind, string name) => new() { guid = $"icon:{kind}/{name}" };

    public static partial class AssetBundles
    {
        /// <summary>A name for a group of bundles that is unique within one run of the game.</summary>
        public static string CreateUniqueAssetBundleGroup(GuiId guiId) => CreateUniqueAssetBundleGroup($"{guiId}");

        public static string OfferIdUnitBundleName(string offerId, string unitId) => $"{offerId}_{unitId}".ToLowerInvariant();
        public static string VideoBundleName(string videoId) => "videos/" + videoId.ToLowerInvariant();
        public static string VideoAssetName(string videoId) => videoId + "_video";
        public static string HeadlineBundleName(string headlineName) => "headlines/" + headlineName.ToLowerInvariant();
        public static string HeadlineAssetName() => "HeadlinePrefab";
        public static string TipsImageAssetBundleName(string tip) => "loadingscreens/tips/" + tip.ToLowerInvariant();

        public static string LanguageSourceAssetBundleName(string languageCode) => "languages/" + languageCode.ToLowerInvariant();
        public static string LanguageSourceAssetName(string languageCode, bool includeExtension) => $"YlexLanguages_{languageCode}" + Ending(includeExtension);
        public static string LanguageManifestAssetName(bool includeExtension) => "YlexLanguagesManifest" + Ending(includeExtension);
        public static string LanguageManifestAssetPath() => "Assets/Localization/" + LanguageManifestAssetName(true);

        /// <summary>The bundle with the letters that names of players and guilds may have.</summary>
        public static string AllowedPlayerAndGuildNamesUnicodeRangeBundleName() => "languages/ranges";
        public static string AllowedPlayerAndGuildNamesUnicodeRangeAssetName() => "AllowedPlayerAndGuildNames";

        private static string Ending(bool include) => include ? ".asset" : "";
    }

    public static partial class Board
    {
        public static bool IsBoardBundle(string bundleName) => bundleName.StartsWith("boards/", StringComparison.Ordinal);
        public static string BoardLightmapMaterialName(string boardId, bool includeExtension) => $"{boardId}_Lightmap{(includeExtension ? ".mat" : "")}";
        public static string HexTileWithoutVariation(string tileId, int style) => $"Hex_S{style}_{tileId}";
    }

    /// <summary>The names of a guild's assets. Each kind of picture of a boss has a folder with a bundle for each boss.</summary>
    public static partial class Guild
    {
        public static string GuildEmblemBundleName(string emblemId) => "emblems/" + emblemId.ToLowerInvariant();
        public static string GuildEmblemAssetName(string emblemId) => $"ui_icon_guild_{emblemId}";

        public static string GuildBossIllustrationAssetBundleName(string guildBossUnitId) => Bundle("illustration", guildBossUnitId);
        public static string GuildBossIllustrationAssetName(string guildBossUnitId) => guildBossUnitId + "_Illustration";
        public static string GuildBossGameModeAssetBundleName(string guildBossUnitId) => Bundle("gamemode", guildBossUnitId);
        public static string GuildBossGameModeAssetName(string guildBossUnitId) => guildBossUnitId + "_GameMode";
        public static string GuildBossDefeatedAssetBundleName(string guildBossUnitId) => Bundle("defeated", guildBossUnitId);
        public static string GuildBossDefeatedAssetName(string guildBossUnitId) => guildBossUnitId + "_Defeated";
        public static string GuildBossPortraitAssetBundleName(string guildBossUnitId) => Bundle("portrait", guildBossUnitId);
        public static string GuildBossPortraitAssetName(string guildBossUnitId) => guildBossUnitId + "_Portrait";
        public static string GuildBossEpicAssetBundleName(string guildBossUnitId) => Bundle("epic", guildBossUnitId);
        public static string GuildBossEpicAssetName(string guildBossUnitId) => guildBossUnitId + "_Epic";
        public static string GuildBossLeaderboardAssetBundleName(string guildBossUnitId) => Bundle("leaderboard", guildBossUnitId);
        public static string GuildBossLeaderboardAssetName(string guildBossUnitId) => guildBossUnitId + "_Leaderboard";

        private static string Bundle(string kind, string guildBossUnitId) => $"guildboss/{kind}/{guildBossUnitId.ToLowerInvariant()}";
    }

    public static partial class Quest { public static AssetReference<Sprite> QuestIcon(string visualId) => Icon("quest", visualId); }
    public static partial class Upgrade { public static AssetReference<Sprite> UpgradeSprite(string upgradeId) => Icon("upgrade", upgradeId); }
    public static partial class DropTable { public static AssetReference<Sprite> GetDropTableSprite(string dropTableIcon) => Icon("chest", dropTableIcon); }
    public static partial class Items { public static AssetReference<Sprite> ItemSprite(ItemConfigId itemId) => Icon("item", itemId.GetStringValue() ?? ""); }

    public static partial class Units
    {
        /// <summary>The background behind the speaker of a tutorial: any picture that can be drawn by name.</summary>
        public static AssetReference<Sprite> TutorialBackgroundPrefab(string backgroundName) => new() { guid = backgroundName };

        public static AssetReference<Sprite> DamageProfileSprite(DamageProfileType damageProfileType) => Icon("damage", $"{damageProfileType}");

        /// <summary>The icon of a normal attack: its colour tells the type of damage, its shape whether the attack is melee or ranged.</summary>
        public static AssetReference<Sprite> NormalAttackSprite(DamageProfileType damageProfileType, bool isMelee = true) =>
            Icon("active", NormalAttackIcon(damageProfileType, isMelee));

        internal static string NormalAttackIcon(DamageProfileType damageProfileType, bool isMelee) => $"{damageProfileType}{(isMelee ? "Greatsword" : "Autocannon")}";

        /// <summary>The icon of an active ability. Variants of an ability share it.</summary>
        public static AssetReference<Sprite> ActiveAbilitySprite(ActiveAbilityType activeAbilityType) =>
            Icon("active", $"{StaticBattleRules.ActiveAbility.GetAbilityTypeForIcon(activeAbilityType)}");

        /// <inheritdoc cref="ActiveAbilitySprite"/>
        public static AssetReference<Sprite> TriggeredAbilitySprite(TriggeredAbilityType triggeredAbilityType) =>
            Icon("passive", $"{StaticAbilityVisualRules.CorrectAbilityIdForVisualsAndIcon(triggeredAbilityType)}");
    }
}
