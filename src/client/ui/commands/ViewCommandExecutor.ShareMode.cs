namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>How a text is shared that the player wants to show to others.</summary>
    public enum ShareMode { Natively = 0, CopyToClipboard = 1, Both = 2 }
}
