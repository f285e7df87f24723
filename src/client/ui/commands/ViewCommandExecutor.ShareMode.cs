namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>Where a text goes that the player wants to show to others.</summary>
    public enum ShareMode { Natively = 0, CopyToClipboard = 1, Both = 2 }
}
