/*
 * Shows the headline, subheadline, body and button of a cross promotion, whose terms are made from
 * the asset bundle's name, so each bundle needs four texts under that name.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class CrossPromotion
    {
        public static void Headline(Localize label, string assetBundleName) => label.Show($"CrossPromo/{assetBundleName}_Headline");
        public static void Subheadline(Localize label, string assetBundleName) => label.Show($"CrossPromo/{assetBundleName}_Subheadline");
        public static void Body(Localize label, string assetBundleName) => label.Show($"CrossPromo/{assetBundleName}_Body");
        public static void Button(Localize label, string assetBundleName) => label.Show($"CrossPromo/{assetBundleName}_CTA");
    }
}
