using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// What content servers deliver is packed under these names: packages in small letters, what lies in them as its id is written.
public static partial class NamingConventions
{
    /// <summary>A picture that is drawn for its name.</summary>
    private static AssetReference<Sprite> Icon(string kind, string name) => new() { guid = $"icon:{kind}/{name}" };

    public static partial class AssetBundles
    {
        /// <summary>No two names of one run are the same.</summary>
        public static string CreateUniqueAssetBundleGroup(GuiId guiId) => CreateUniqueAssetBundleGroup($"{guiId}");
    }

    public static partial class Quest { public static AssetReference<Sprite> QuestIcon(string visualId) => Icon("quest", visualId); }
    public static partial class Upgrade { public static AssetReference<Sprite> UpgradeSprite(string upgradeId) => Icon("upgrade", upgradeId); }
    public static partial class DropTable { public static AssetReference<Sprite> GetDropTableSprite(string dropTableIcon) => Icon("chest", dropTableIcon); }
    public static partial class Items { public static AssetReference<Sprite> ItemSprite(ItemConfigId itemId) => Icon("item", itemId.GetStringValue() ?? ""); }

    public static partial class Units
    {
        /// <summary>What stands behind whoever tells a story; any picture that is drawn by name.</summary>
        public static AssetReference<Sprite> TutorialBackgroundPrefab(string backgroundName) => new() { guid = backgroundName };

        /// <summary>Variants of an ability share its sign.</summary>
        public static AssetReference<Sprite> ActiveAbilitySprite(ActiveAbilityType activeAbilityType) =>
            Icon("active", StaticAbilityVisualRules.CorrectAbilityIdForLoca($"{activeAbilityType}"));

        /// <inheritdoc cref="ActiveAbilitySprite"/>
        public static AssetReference<Sprite> TriggeredAbilitySprite(TriggeredAbilityType triggeredAbilityType) =>
            Icon("passive", $"{StaticAbilityVisualRules.CorrectAbilityIdForVisualsAndIcon(triggeredAbilityType)}");
    }
}
