/*
 * Shows a region's name by a term that ends in its id.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Loca
    {
        public static void RegionName(Localize label, string regionId) => label.Show($"UI/Region_{regionId}");
    }
}
