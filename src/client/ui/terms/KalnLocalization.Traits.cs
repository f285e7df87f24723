using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Traits
    {
        public static void Name(Localize label, UnitTrait trait, bool styled) => label.Show(styled ? TraitNameTermStyled(trait) : TraitNameTerm(trait));
        public static string TraitName(UnitTrait trait) => HudTexts.Get(TraitNameTerm(trait));
        public static string TraitNameTerm(UnitTrait trait) => $"Traits/{trait}_Name";
        public static string TraitNameTermStyled(UnitTrait trait) => $"Traits/{trait}_StyledName";
        public static string TraitDescriptionTerm(UnitTrait trait) => $"Traits/{trait}_Description";
    }
}
