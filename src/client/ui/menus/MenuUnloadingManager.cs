using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>When a menu would rather go. The others stay until memory is short.</summary>
public enum UnloadingTimePreference { Default = 0, UnloadWhenClosed = 1, UnloadDuringLoadingScreen = 2 }

/// <summary>Lets go of menus that can be made anew: those that nobody has opened for the longest time first.</summary>
public sealed class MenuUnloadingManager(IKalnLogger _logger)
{
    private readonly List<IMenu> _unloadables = [], _unloadablesToMarkAsRecentlyAccessed = [];
    private bool _isCurrentlyIterating;

    /// <summary>Menus that are opened while others go have their turn afterwards.</summary>
    public void MarkAsRecentlyAccessed(IMenu unloadable)
    {
        if (unloadable.HasImplementedUnloadBehavior() != HasImplementedUnloadBehavior.Yes) return;
        var menus = _isCurrentlyIterating ? _unloadablesToMarkAsRecentlyAccessed : _unloadables;
        menus.Remove(unloadable);
        menus.Add(unloadable);
    }

    /// <param name="forceUnload">Also those that the configuration keeps.</param>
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
        // Most menus go with their scene, and would count among those that may stay.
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
                // The others still go.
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
