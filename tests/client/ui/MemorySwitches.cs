using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What screens do to save memory, changed until this is disposed. The switches belong to the whole process.</summary>
internal sealed class MemorySwitches : IDisposable
{
    /// <param name="switchesObjects">Hidden screens lose their objects, not only their canvases.</param>
    public MemorySwitches(bool unloadsMenus = false, bool switchesObjects = true) => Set(unloadsMenus, switchesObjects);

    /// <summary>As before a configuration is loaded.</summary>
    public void Dispose() => Set(unloadsMenus: false, switchesObjects: true);

    private static void Set(bool unloadsMenus, bool switchesObjects) => MemoryGameConfigToggles.LoadValuesFromGameConfig(new()
    {
        globalValues = new()
        {
            memoryToggles = new()
            {
                enableMenuUnloading = unloadsMenus, disableGameObjectsNotCanvases2 = switchesObjects, garbageCollectWhenLoadingScenes = true, preloadAllAbilityIcons = false,
                disposeWhereToFindResources = false, disposeHeroProgressionInfoResources = false, closeHeroProgressionInfoImmediately = false,
            },
        },
    });
}
