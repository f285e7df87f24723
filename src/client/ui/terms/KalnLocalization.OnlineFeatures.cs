/*
 * Shows one of two fixed flyout texts for an online feature; the caller decides between offline
 * and busy.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class OnlineFeatures
    {
        public static void Submit_Flyout_Offline(Localize label) => label.Show("UI/OnlineFeature_Flyout_Offline");
        public static void Submit_Flyout_Busy(Localize label) => label.Show("UI/OnlineFeature_Flyout_Busy");
    }
}
