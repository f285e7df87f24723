/*
 * Builds the term for a tip from its id and shows it.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Tips
    {
        public static void DownloadTip_Description(Localize label, string tipId) => label.Show($"Tips/{tipId}");
    }
}
