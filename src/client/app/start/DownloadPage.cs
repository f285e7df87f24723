/*
 * Lets a developer preview the download screen with made-up downloads instead of real ones. Each
 * state or button builds a Downloads object and hands it to Show, which passes it to DownloadView
 * with three fixed tips. Without Seconds, a download reports one progress value from its share and
 * finishes only if that share is 1. With Seconds, the share is ignored and a routine counts down
 * to the end.
 */
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Previews a download that the player has to wait for.</summary>
public sealed class DownloadPage : MenuPage
{
    public const string Asked = "Asked", Waiting = "Under way", Done = "Done", Restart = "Needs a restart";

    private int _seconds = 30, _size = 125;

    public override string Name => "download";

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Seconds that it takes", 0, 60, () => _seconds, to => _seconds = to), new DebugNumber("Size in MB", 1, 4000, () => _size, to => _size = to),
        new DebugButton("Download", () => Show(MadeUp.Menus, new(0) { IsOnCarrierNetwork = true, Seconds = _seconds, TotalSize = (ulong)_size << 20 })),
    ];

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Asked, menus => Show(menus, new(0) { IsOnCarrierNetwork = true, Seconds = _seconds })), (Waiting, menus => Show(menus, new(0.4f))), (Done, menus => Show(menus, new(1))),
        (Restart, menus => Show(menus, new(1) { NeedsRestart = true })),
    ];

    internal static void Show(MenuSystems menus, Downloads downloads, Action? onFinished = null) =>
        DownloadView.Show(menus, downloads, ["ability", "armour", "cover"], onFinished ?? (static () => { }));

    /// <param name="share">The share of the download that is finished.</param>
    internal sealed class Downloads(float share) : IPendingDownloads
    {
        /// <summary>
        /// 125 MiB, the same as the start value of _size after its shift by 20 bits.
        /// </summary>
        public ulong TotalSize { get; init; } = 131_072_000;
        public bool IsOnCarrierNetwork { get; init; }
        public bool NeedsRestart { get; init; }

        /// <summary>The duration; null if the download doesn't continue.</summary>
        public int? Seconds { get; init; }

        public void DownloadAllPendingAssetBundlesInForeground(Action<ulong, ulong> onProgress, Action<bool> onDone)
        {
            if (Seconds is { } seconds)
            {
                new SceneObject("Download").Add<CallbackGameObject>().Run(Download(seconds));
                return;
            }
            // A share of 0.4 leaves about 78.6 million of the 131,072,000 bytes. Nothing follows,
            // so the screen stays in this state.
            onProgress((ulong)(TotalSize * (1 - share)), TotalSize);
            if (share == 1) onDone(true);

            IEnumerator Download(int seconds)
            {
                for (var left = seconds; left > 0; left--)
                {
                    // Multiplying before dividing keeps the fraction: with 30 seconds the second
                    // report is 29/30 of the total, not 0.
                    onProgress(TotalSize * (ulong)left / (ulong)seconds, TotalSize);
                    yield return new WaitSeconds(1);
                }
                onDone(true);
            }
        }
    }
}
