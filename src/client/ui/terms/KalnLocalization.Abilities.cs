using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Abilities
    {
        public static string CorrectAbilityId(string abilityId) => StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId);
        public static string GetNameTerm(string abilityId)
        {
            var term = $"Abilities/{CorrectAbilityId(abilityId)}_Name";
            if (Terms.Has(term)) return term;
            KalnViewLogger.Log("Ability name not translated yet", LogTopic.Localization, LogLevel.Warning, StackDict.New("ability", abilityId));
            return "Abilities/NotLocalized";
        }
        public static string GetName(string abilityId) => HudTexts.Get(GetNameTerm(abilityId));
        public static void AttackType(Localize label, AttackRangeType rangeType) =>
            label.Show(rangeType switch { AttackRangeType.Melee => "UI/AbilityClarification_Melee", AttackRangeType.Ranged => "UI/AbilityClarification_Ranged", AttackRangeType.Normal => "UI/AbilityClarification_Normal",
                _ => "" });
        public static void Level(Localize label, Level abilityLevel) => label.Show("Abilities/Level", ("LEVEL", abilityLevel));
        public static string CurrentLevelDescriptionTerm(string abilityId) => $"Abilities/{CorrectAbilityId(abilityId)}_CurrentLevelDescription";
    }
}
