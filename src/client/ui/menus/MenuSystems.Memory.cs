using KalnMeta;

namespace KalnClient;

// Closed menus stay, so that they open at once, until memory is short
public sealed partial class MenuSystems
{
    private const int maxNumMenusToKeepAfterMemoryWarning = 2, maxNumMenusToKeepOnLowMemoryDevice = 4, lowMemoryDeviceThresholdMb = 1500;

    private static readonly bool isLowMemoryDevice = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / (1 << 20) < lowMemoryDeviceThresholdMb;
    private bool hasReceivedMemoryWarning;

    public MenuUnloadingManager MenuUnloadingManager => field ??= new(Globals.Get()?.logger ?? new KalnCore.NullLogger());

    /// <summary>From now on only few closed menus stay.</summary>
    public void HandleOnReceivedMemoryWarning() => hasReceivedMemoryWarning = true;
    public void UnloadLeastRecentlyOpenedMenus(int numMenusToKeep) => MenuUnloadingManager.UnloadLeastAccessed(numMenusToKeep, forceUnload: false);

    /// <summary>Each frame.</summary>
    public void UpdateLowMemory()
    {
        if (hasReceivedMemoryWarning && MemoryGameConfigToggles.unloadMenusOnLowMemory) UnloadLeastRecentlyOpenedMenus(maxNumMenusToKeepAfterMemoryWarning);
        else if (isLowMemoryDevice && MemoryGameConfigToggles.unloadMenusOnLowMemory) UnloadLeastRecentlyOpenedMenus(maxNumMenusToKeepOnLowMemoryDevice);
        else MenuUnloadingManager.UnloadClosed();
    }
}
