using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Content that has to be there before the game can go on.</summary>
public interface IPendingDownloads
{
    /// <summary>In bytes.</summary>
    ulong TotalSize { get; }

    /// <summary>Every byte may cost the player something.</summary>
    bool IsOnCarrierNetwork { get; }

    /// <summary>What is in use already changes only with the next start.</summary>
    bool NeedsRestart { get; }

    /// <param name="onProgress">Hears what is left and how much it was, in bytes.</param>
    /// <param name="onDone">Hears whether everything is there.</param>
    void DownloadAllPendingAssetBundlesInForeground(Action<ulong, ulong> onProgress, Action<bool> onDone);
}

/// <summary>Lets the player wait for a download, and then leads back to the menus.</summary>
public static class DownloadView
{
    /// <param name="tips">What is worth knowing meanwhile.</param>
    public static void Show(MenuSystems menus, IPendingDownloads downloads, List<string> tips, Action onFinished)
    {
        var screen = menus.download.Get()!;
        var (startedAt, isComplete) = (Clock.RealNow, false);
        // In MiB.
        menus.Tracking.GuiInteraction(GuiId.DownloadScreen, (int)(downloads.TotalSize >> 20), TrackingActionTypeId.GuiIsShown);
        screen.Show(
            downloads.TotalSize, tips, startImmediately: !downloads.IsOnCarrierNetwork, downloads.NeedsRestart,
            () => downloads.DownloadAllPendingAssetBundlesInForeground(screen.UpdateProgress, isThere =>
            {
                isComplete = isThere;
                if (isThere) screen.ShowFinish();
                // Whoever downloads says why.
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
