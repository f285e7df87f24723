namespace KalnClient;

/// <summary>A download that the player has to wait for.</summary>
public sealed class DownloadPage : MenuPage
{
    public const string Asked = "Asked", Waiting = "Under way", Done = "Done", Restart = "Needs a restart";

    public override string Name => "download";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        (Asked, menus => Show(menus, new(0.4f) { IsOnCarrierNetwork = true })), (Waiting, menus => Show(menus, new(0.4f))), (Done, menus => Show(menus, new(1))),
        (Restart, menus => Show(menus, new(1) { NeedsRestart = true })),
    ];

    internal static void Show(MenuSystems menus, Downloads downloads, Action? onFinished = null) =>
        DownloadView.Show(menus, downloads, ["ability", "armour", "cover"], onFinished ?? (static () => { }));

    /// <param name="share">Of what there is.</param>
    internal sealed class Downloads(float share) : IPendingDownloads
    {
        public ulong TotalSize => 131_072_000;
        public bool IsOnCarrierNetwork { get; init; }
        public bool NeedsRestart { get; init; }

        public void DownloadAll(Action<ulong, ulong> onProgress, Action<bool> onDone)
        {
            onProgress((ulong)(TotalSize * (1 - share)), TotalSize);
            if (share == 1) onDone(true);
        }
    }
}
