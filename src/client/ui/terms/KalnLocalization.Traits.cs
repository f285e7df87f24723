/*
 * Builds the localization keys for unit traits and fills labels with them. A key is put together
 * from the trait's enum name, so renaming an enum member changes the key that is looked up. The
 * two description methods work in a fixed order: clear the label's old parameters, set those of
 * the ability, then assign the term.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Traits
    {
        public static void Name(Localize label, UnitTrait trait, bool styled) => label.Show(styled ? TraitNameTermStyled(trait) : TraitNameTerm(trait));
        public static string TraitName(UnitTrait trait) => HudTexts.Get(TraitNameTerm(trait));
        public static string TraitNameTerm(UnitTrait trait) => $"Traits/{trait}_Name";
        public static string TraitNameTermStyled(UnitTrait trait) => $"Traits/{trait}_StyledName";
        public static string TraitDescriptionTerm(UnitTrait trait) => $"Traits/{trait}_Description";
        public static string RealtimeDataDescriptionTerm(UnitTrait trait) => $"Traits/{trait}_RealtimeDataDescription";

        public static void TraitDescription(Localize description, UnitTrait trait, StatefulAbilityConfiguration? traitAbilityConfig)
        {
            // Removes what a trait shown earlier left on the same label. The ?. lets a label
            // without TermParameters pass.
            description.Get<TermParameters>()?.Clear();
            SetAbilityParameters(description, $"{trait}", traitAbilityConfig);
            description.Term = TraitDescriptionTerm(trait);
            ClickableTextLinks.On(description.Label, traitAbilityConfig);
        }

        public static void RealtimeDataDescription(Localize label, UnitTrait trait, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? abilityRealtimeData)
        {
            label.Get<TermParameters>()?.Clear();
            SetAbilityParameters(label, $"{trait}", abilityConfig);
            SetAbilityRealtimeDataParameters(label, abilityRealtimeData);
            label.Term = RealtimeDataDescriptionTerm(trait);
        }
    }
}
