using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Units
    {
        public static string ColouredRarityNameTerm(UnitRarity? rarity) => $"UnitDetails/ColouredRarityName_{rarity ?? UnitRarity.Common}";
        public static string ColouredRarityNameTerm(Rarity? rarity) => $"UnitDetails/ColouredRarityName_{rarity ?? Rarity.Common}";
        public static string StatNameTerm(StatType statType) => "S/" + statType switch
        {
            StatType.Attack => "Damage", StatType.Armor or StatType.FixedArmor => "Armor", StatType.CriticalChance => "Crit_Chance",
            StatType.CriticalDamage => "Crit_Damage", StatType.ExtraHits => "Hits", _ => $"{statType}",
        };
        public static string UnitShortName(string unitId) => HudTexts.Get(UnitShortNameTerm(unitId));
        public static string ClassName(UnitClass unitClass) => HudTexts.Get(ClassNameTerm(unitClass));
        public static string ClassNameTerm(UnitClass unitClass) => $"UnitDetails/UnitClass_{unitClass}";

        /// <summary>Whom the class strikes harder; none for what has no class.</summary>
        internal static Words? ClassBonus(UnitClass unitClass) =>
            StaticBattleRules.Class.StrongAgainst(unitClass) != null && Globals.Get()?.globalValues?.classBonus is > 0 and var bonus ? new($"UnitDetails/ClassBonus_{unitClass}", ("BONUS", bonus)) : null;

        public static string GrandAllianceTooltipNameTerm(string grandAllianceId) => $"Keywords/Alliance_{grandAllianceId}";
        public static string GrandAllianceNameTerm(string grandAllianceId) => $"UnitDetails/Grand_Alliance_{grandAllianceId}";
        public static string FactionName(string factionId) => HudTexts.Get(FactionNameTerm(factionId));
        public static void FactionName(Localize label, string factionId) => label.Show(FactionNameTerm(factionId));
        public static void FactionDescription(Localize label, string factionId) => label.Show(FactionDescriptionTerm(factionId));
        public static string UnitDescriptionTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_Description";
        public static string LaurelLocationTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_LaurelLocation";
        public static string RankName(int rank) => HudTexts.Get(RankNameTerm(rank));
        public static string RankNameTerm(int rank) => $"UnitDetails/Rank_{rank}";
        public static string RankNameWithIconTerm(int rank) => $"UnitDetails/Rank_{rank}_WithIcon";
        public static string AffinityNameTermByString(string affinity) => $"UnitDetails/Affinity_{affinity}";
        public static string StylizedAffinityNameTerm(UnitAffinity affinity) => $"UnitDetails/Affinity_Stylized_{affinity}";
        public static void UnitDescription(Localize label, string unitId) => label.Show(UnitDescriptionTerm(unitId));
        public static void UnitShortName(Localize label, string unitId) => label.Show(UnitShortNameTerm(unitId));
        public static void ColouredRarityName(Localize label, UnitRarity? rarity) => label.Show(ColouredRarityNameTerm(rarity));
        public static string UnitTitleTerm(string unitId) => $"Units/{GetUnitVisualId(unitId)}_Title";
        public static string WeaponDamageProfileRawNameTerm(DamageProfileType damageProfileType) => $"UnitDetails/DamageProfile_Raw_{damageProfileType}_Name";
        public static string WeaponDamageProfileNameTerm(DamageProfileType damageProfileType) => $"UnitDetails/DamageProfile_{damageProfileType}_Name";
        public static string WeaponDamageProfileTooltipTerm(DamageProfileType damageProfileType) => $"Keywords/DMG_{damageProfileType}";
        public static void FactionAllianceInfo(Localize label, string factionId) => label.Show($"UnitDetails/Faction_AllianceInfo_{factionId}");
    }
}
