using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Content that has to be downloaded before the game can continue.</summary>
public interface IPendingDownloads
{
    /// <summary>In bytes.</summary>
    ulong TotalSize { get; }

    /// <summary>Whether the connection may cost money for each byte.</summary>
    bool IsOnCarrierNetwork { get; }

    /// <summary>Whether the game has to restart to use the new content.</summary>
    bool NeedsRestart { get; }

    /// <param name="onProgress">Called with the remaining and the total size in bytes.</param>
    /// <param name="onDone">Called with whether everything was downloaded.</param>
    void DownloadAllPendingAssetBundlesInForeground(Action<ulong, ulong> onProgress, Action<bool> onDone);
}

/// <summary>Shows the download until it has ended, and then returns to the menus.</summary>
public static class DownloadView
{
    /// <param name="tips">Tips that are shown during the download.</param>
    public static void Show(MenuSystems menus, IPendingDownloads downloads, List<string> tips, Action onFinished)
    {
        var screen = menus.download.Get()!;
        var (startedAt, isComplete) = (Clock.RealNow, false);
        // The size is reported in MiB.
        menus.Tracking.GuiInteraction(GuiId.DownloadScreen, (int)(downloads.TotalSize >> 20), TrackingActionTypeId.GuiIsShown);
        screen.Show(
            downloads.TotalSize, tips, startImmediately: !downloads.IsOnCarrierNetwork, downloads.NeedsRestart,
            () => downloads.DownloadAllPendingAssetBundlesInForeground(screen.UpdateProgress, isThere =>
            {
                isComplete = isThere;
                if (isThere) screen.ShowFinish();
                // The reason is shown by the code that has started the download.
                else screen.FinishPressed();
            }), () =>
            {
                screen.AnimateHide();
                if (isComplete) KalnCore.QMLogger.LogDebug($"All DLC downloaded in: {(int)((Clock.RealNow - startedAt) * 1000)}");
                if (MemoryGameConfigToggles.preloadAllAbilityIcons) Startup.PreloadAllAbilityIcons();
                onFinished();
            });
    }
}
