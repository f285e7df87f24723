using KalnMeta;

namespace KalnClient;

// Closed menus are kept, so that they open quickly, until memory is short
public sealed partial class MenuSystems
{
    private const int MaxNumMenusToKeepAfterMemoryWarning = 2, MaxNumMenusToKeepOnLowMemoryDevice = 4, LowMemoryDeviceThresholdMb = 1500;

    private static readonly bool _isLowMemoryDevice = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / (1 << 20) < LowMemoryDeviceThresholdMb;
    private bool _hasReceivedMemoryWarning;

    public MenuUnloadingManager MenuUnloadingManager => field ??= new(Globals.Get()?.logger ?? new KalnCore.NullLogger());

    /// <summary>Keeps only a few closed menus from now on.</summary>
    public void HandleOnReceivedMemoryWarning() => _hasReceivedMemoryWarning = true;
    public void UnloadLeastRecentlyOpenedMenus(int numMenusToKeep) => MenuUnloadingManager.UnloadLeastAccessed(numMenusToKeep, forceUnload: false);

    /// <summary>Has to be called each frame.</summary>
    public void UpdateLowMemory()
    {
        if (_hasReceivedMemoryWarning && MemoryGameConfigToggles.unloadMenusOnLowMemory) UnloadLeastRecentlyOpenedMenus(MaxNumMenusToKeepAfterMemoryWarning);
        else if (_isLowMemoryDevice && MemoryGameConfigToggles.unloadMenusOnLowMemory) UnloadLeastRecentlyOpenedMenus(MaxNumMenusToKeepOnLowMemoryDevice);
        else MenuUnloadingManager.UnloadClosed();
    }
}
