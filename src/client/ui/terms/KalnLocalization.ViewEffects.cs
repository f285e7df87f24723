/*
 * Composes name and description terms for view effects from the enum member's name, so renaming a
 * member requires renaming its "UnitEffects/" entries as well.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class ViewEffects
    {
        public static string NameTerm(ViewEffectType viewEffectType) => $"UnitEffects/{viewEffectType}_Name";
        public static void Description(Localize description, ViewEffectType unitEffect) => description.Show(DescriptionTerm(unitEffect));
        public static string DescriptionTerm(ViewEffectType unitEffect) => $"UnitEffects/{unitEffect}_Description";
    }
}
