/*
 * Keeps switches from the game configuration in static fields, so that code can ask for them
 * without holding a configuration. Both classes work alike: LoadValuesFromGameConfig exchanges the
 * whole stored object for the one in globalValues, and each question is answered from the object
 * stored at that moment. An answer that a caller keeps does not follow a later load. Until the
 * first load the values set here apply.
 */
namespace KalnMeta;

/// <summary>Parts of features that the configuration can switch off.</summary>
public static class FeaturePartsToggles
{
    /// <summary>
    /// Empty at first, so all parts are enabled. A load replaces the list and does not merge it: a
    /// part that the newer list leaves out is enabled again. The list is the configuration's own
    /// and not a copy, so it must not be changed here.
    /// </summary>
    private static List<string> _disabledFeatureParts = [];

    /// <summary>
    /// A name that is not in the list counts as enabled, and so does a misspelt one.
    /// </summary>
    public static bool IsFeaturePartEnabled(string featurePart) => !IsFeaturePartDisabled(featurePart);
    /// <summary>
    /// The comparison is exact, including case: with "shop" in the list, "Shop" is still enabled.
    /// </summary>
    public static bool IsFeaturePartDisabled(string featurePart) => _disabledFeatureParts.Contains(featurePart);

    /// <summary>Reads the list of switched-off parts. A configuration without such a list changes nothing.</summary>
    public static void LoadValuesFromGameConfig(GameConfigDto? gameConfigDto) =>
        _disabledFeatureParts = gameConfigDto?.globalValues?.disabledFeatureParts ?? _disabledFeatureParts;
}

/// <summary>What the screens and scenes do to save memory, now.</summary>
public static class MemoryGameConfigToggles
{
    // The values before a configuration is loaded.
    private static MemoryTogglesDto _toggles = new()
    {
        preloadAllAbilityIcons = false,
        disableGameObjectsNotCanvases2 = true,
        disposeWhereToFindResources = false,
        disposeHeroProgressionInfoResources = false,
        closeHeroProgressionInfoImmediately = false,
        garbageCollectWhenLoadingScenes = true,
    };

    /// <summary>
    /// False before loading, as set above, but true when a loaded memoryToggles object leaves it
    /// out, because the default in MemoryTogglesDto applies then.
    /// </summary>
    public static bool preloadAllAbilityIcons => _toggles.preloadAllAbilityIcons;
    public static bool destroyRewardWidgetSubWidgets => _toggles.destroyRewardWidgetSubWidgets;
    /// <summary>
    /// The member in the document ends in 2, so a search for this name alone misses it. It is true
    /// before loading and false when a loaded object leaves it out.
    /// </summary>
    public static bool disableGameObjectsNotCanvases => _toggles.disableGameObjectsNotCanvases2;
    /// <summary>
    /// The values above don't set this one, so before loading it has the default of
    /// MemoryTogglesDto, which is true.
    /// </summary>
    public static bool cleanGraphicRegistry => _toggles.cleanGraphicRegistry;
    public static bool cleanWidgetPool => _toggles.cleanWidgetPool;
    public static bool moveImprovementWidgetEventRegistration => _toggles.moveImprovementWidgetEventRegistration;
    /// <summary>
    /// This one and the next two are false before loading and true when a loaded object leaves them
    /// out.
    /// </summary>
    public static bool disposeWhereToFindResources => _toggles.disposeWhereToFindResources;
    public static bool disposeHeroProgressionInfoResources => _toggles.disposeHeroProgressionInfoResources;
    public static bool closeHeroProgressionInfoImmediately => _toggles.closeHeroProgressionInfoImmediately;
    public static bool disposeUnloadedPools => _toggles.disposeUnloadedPools;
    /// <summary>
    /// True before loading, but a loaded object has to set it to keep it so, as its default is
    /// false.
    /// </summary>
    public static bool garbageCollectWhenLoadingScenes => _toggles.garbageCollectWhenLoadingScenes;
    public static bool disposeRenderScreenToUiImageWhenHidingBattleEndScreens => _toggles.disposeRenderScreenToUiImageWhenHidingBattleEndScreens;
    public static bool baseShopOfferWidgetDisposeOnDestroy => _toggles.baseShopOfferWidgetDisposeOnDestroy;
    public static bool destroyRenderTexturesAfterRelease => _toggles.destroyRenderTexturesAfterRelease;
    public static bool doduvAdoPostWidgetDestroyTextures => _toggles.doduvAdoPostWidgetDestroyTextures;
    public static bool headlineViewDestroyTextures => _toggles.headlineViewDestroyTextures;
    public static bool disposeDisposableInLoaderStrategies => _toggles.disposeDisposableInLoaderStrategies;
    public static bool disposeMeshAlphaAnimationTween => _toggles.disposeMeshAlphaAnimationTween;
    public static bool unloadMenusOnLowMemory => _toggles.unloadMenusOnLowMemory;
    /// <summary>
    /// False before loading and also when a loaded object leaves it out, so only a configuration
    /// can turn it on.
    /// </summary>
    public static bool enableMenuUnloading => _toggles.enableMenuUnloading;
    public static bool delayAdsInit => _toggles.delayAdsInit;
    public static bool unloadMenuPrefabs => _toggles.unloadMenuPrefabs;
    public static bool deleteBattleBoardMeshesAfterMerging => _toggles.deleteBattleBoardMeshesAfterMerging;
    public static bool destroyAllUnusedWidgetsFromPoolsWhenLoadingScenes => _toggles.destroyAllUnusedWidgetsFromPoolsWhenLoadingScenes;

    /// <inheritdoc cref="FeaturePartsToggles.LoadValuesFromGameConfig"/>
    public static void LoadValuesFromGameConfig(GameConfigDto? gameConfigDto) => _toggles = gameConfigDto?.globalValues?.memoryToggles ?? _toggles;
}
