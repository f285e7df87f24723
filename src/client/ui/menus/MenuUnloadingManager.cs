using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>When a menu can be unloaded. By default it stays until memory is short.</summary>
public enum UnloadingTimePreference { Default = 0, UnloadWhenClosed = 1, UnloadDuringLoadingScreen = 2 }

/// <summary>Destroys menus that can be made again, beginning with the one that was not opened for the longest time.</summary>
public sealed class MenuUnloadingManager(IKalnLogger _logger)
{
    private readonly List<IMenu> _unloadables = [], _unloadablesToMarkAsRecentlyAccessed = [];
    private bool _isCurrentlyIterating;

    /// <summary>Marks a menu as recently opened. While others are being unloaded this is done afterwards.</summary>
    public void MarkAsRecentlyAccessed(IMenu unloadable)
    {
        if (unloadable.HasImplementedUnloadBehavior() != HasImplementedUnloadBehavior.Yes) return;
        var menus = _isCurrentlyIterating ? _unloadablesToMarkAsRecentlyAccessed : _unloadables;
        menus.Remove(unloadable);
        menus.Add(unloadable);
    }

    /// <param name="forceUnload">Whether menus are unloaded even if the configuration forbids it.</param>
    public void UnloadLeastAccessed(int amountToKeep, bool forceUnload)
    {
        if (!forceUnload && !MemoryGameConfigToggles.enableMenuUnloading) return;
        Walk(menu => _unloadables.Count > amountToKeep && (menu.CanBeUnloaded() == CanBeUnloaded.Yes || forceUnload && menu.CanBeUnloaded() == CanBeUnloaded.No_DisallowedByConfigToggle));
    }

    public void UnloadEverythingThatCanBeUnloaded(bool forceUnload) => UnloadLeastAccessed(0, forceUnload);
    public void UnloadClosed() => UnloadAllPossible(UnloadingTimePreference.UnloadWhenClosed);
    public void OnSceneChange() => UnloadAllPossible(UnloadingTimePreference.UnloadDuringLoadingScreen);

    public void UnloadAllPossible(UnloadingTimePreference preference)
    {
        if (!MemoryGameConfigToggles.enableMenuUnloading || _unloadables.Count == 0) return;
        Walk(menu => menu.GetUnloadBehavior() == preference && menu.CanBeUnloaded() == CanBeUnloaded.Yes);
    }

    private void Walk(Predicate<IMenu> goes)
    {
        // Menus that were destroyed with their scene are removed first, as they would count among those to keep.
        _unloadables.RemoveAll(static menu => !menu.IsInstantiated());
        _isCurrentlyIterating = true;
        try
        {
            for (var i = 0; i < _unloadables.Count; i++)
            {
                var menu = _unloadables[i];
                if (!goes(menu)) continue;
                _logger.AddBreadcrumb(LogTopic.MenuUnloading, "Unloading \"{0}\"", menu.LogHint());
                _unloadables.RemoveAt(i--);
                try { menu.Unload(); }
                // After an error the other menus are still unloaded.
                catch (Exception e) { Engine.Log.Exception(e); }
            }
        }
        finally
        {
            _isCurrentlyIterating = false;
        }
        foreach (var menu in _unloadablesToMarkAsRecentlyAccessed) MarkAsRecentlyAccessed(menu);
        _unloadablesToMarkAsRecentlyAccessed.Clear();
    }
}
