/*
 * Turns ids of units, factions and quest types into terms, and fills labels with the numbers that
 * descriptions of abilities mention. Unit and faction terms depend on _unitProgression, which is
 * kept per thread: it gives a unit's visual id and tells which factions are locked.
 * SetAbilityParameters writes variables, then constants, then gold amounts; measured numbers from
 * SetAbilityRealtimeDataParameters have to come after it, as they use the same names.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Units, and the numbers in the descriptions of abilities
public static partial class KalnLocalization
{
    public static partial class Units
    {
        /// <summary>Units that look the same share their texts.</summary>
        public static string GetUnitVisualId(string unitId)
        {
            // Null only when Init has not set it on this thread and Globals has none either. The
            // id is then used as given, so units that look the same may get different terms.
            if (_unitProgression is null) KalnViewLogger.Log("UnitProgression not set, can't get unit visual Id", LogTopic.Localization, LogLevel.Error);
            return UnitNamingConventions.GetUnitIdForUniverse(_unitProgression?.GetVisualUnitId(unitId) ?? unitId);
        }

        public static string UnitNameTerm(string unitId) => Known(unitId, "Name", "Unit name not translated yet");
        public static string UnitShortNameTerm(string unitId) => Known(unitId, "ShortName", "Unit short name not translated yet");

        /// <summary>
        /// Without a progression a faction counts as unlocked. "X" gives "UnitDetails/Faction_X",
        /// and "UnitDetails/Faction_Generic" only when a progression says that it is locked.
        /// </summary>
        public static string FactionNameTerm(string factionId) => Faction("Faction_", factionId, "Faction_Generic");
        /// <summary>
        /// A locked faction gets the same generic term here as from StylizedFactionNameTerm.
        /// </summary>
        public static string FactionNameWithIconTerm(string factionId) => Faction("FactionIcon_Stylized_", factionId, "Faction_Stylized_Generic");
        public static string StylizedFactionNameTerm(string factionId) => Faction("Faction_Stylized_", factionId, "Faction_Stylized_Generic");
        public static string FactionDescriptionTerm(string factionId) => Faction("Faction_Description_", factionId, "Faction_Description_Generic");

        public static string QuestTypeNameTerm(string questType) => $"Keywords/QuestType_{questType}";
        public static string? QuestTypeName(string questType) => Translate(QuestTypeNameTerm(questType));

        private static string Known(string unitId, string kind, string warning)
        {
            var term = $"Units/{GetUnitVisualId(unitId)}_{kind}";
            // A blank text counts as missing too. Translate is enough, since the shared parameters
            // don't matter for this check.
            if (!string.IsNullOrWhiteSpace(Translate(term))) return term;
            KalnViewLogger.Log(warning, LogTopic.Localization, LogLevel.Warning, StackDict.New("unitId", unitId));
            return "Units/NotLocalized";
        }

        /// <summary>Locked factions share one text.</summary>
        private static string Faction(string text, string factionId, string locked) =>
            "UnitDetails/" + (_unitProgression is { } units && !units.IsFactionUnlocked(factionId) ? locked : text + factionId);
    }

    public static partial class Ui
    {
        public static string? ItemSlotName(ItemType itemSlotId) => Translate(ItemSlotNameTerm(itemSlotId));
    }

    public static partial class UnitEffects
    {
        /// <summary>
        /// The shared parameters are filled in here, while ItemSlotName leaves them in its text.
        /// </summary>
        public static string? Name(EffectType effectType, AbilityType? sourceAbility) => GetTranslatedString(NameTerm(effectType, sourceAbility));
    }

    /// <summary>The ability's numbers at its level. The caller sets the term afterwards.</summary>
    /// <param name="variableValueOverride">Stands for each variable.</param>
    public static void SetAbilityParameters(
        Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId = null, string? variableValueOverride = null)
    {
        if (abilityConfig is null) return;
        if (ownerUnitId != null) label.SetParameter("UnitName", Units.UnitNameTerm(ownerUnitId));
        var variables = abilityConfig.GetAllVariablesForLevel();
        foreach (var (variable, values) in variables)
        {
            // A null list is logged and an empty one sets nothing. Several values are written as
            // "name[0]", "name[1]" and so on, in the enum's spelling only, while a single value
            // has no index and goes in under each spelling.
            if (values is null) KalnViewLogger.Log($"Ability {abilityId}: Variable {variable} has no entry for level {abilityConfig.AbilityState.Level}", LogLevel.Error);
            else if (values.Count == 1) SetAbilityParameter(label, variable, values[0], variableValueOverride);
            else
                for (var i = 0; i < values.Count; i++) label.SetParameter($"{variable}[{i}]", variableValueOverride ?? $"{values[i]}");
        }
        // The dictionary goes back to a pool here, so nothing may read it after this line.
        DictionaryPool<AbilityVariableType, List<int>>.Release(variables);
        // Constants and gold amounts don't take the override. With several gold rewards, the
        // amounts of the last are written last.
        foreach (var (constant, value) in abilityConfig.Constants ?? []) SetAbilityParameter(label, constant, value);
        foreach (var loot in abilityConfig.PossibleLoot ?? [])
            if (loot.Reward?.IsGoldReward() == true)
                label.SetParameter(nameof(AbilityVariableType.goldMin), $"{loot.MinAmount}").SetParameter(nameof(AbilityVariableType.goldMax), $"{loot.MaxAmount}");
    }

    public static void SetAbilityParameter(Localize label, AbilityVariableType variableType, int value, string? overrideValue = null) =>
        SetAll(label, $"{variableType}", overrideValue ?? $"{value}");

    public static void SetAbilityParameter(Localize label, AbilityConstantType constantType, string value) => SetAll(label, $"{constantType}", value);

    /// <summary>Texts also write "damage" for "dmg" and "Percent" for "Pct".</summary>
    public static HashSet<string> GetPossibleKeysForAbilityParameter(string originalKey) =>
        [originalKey, originalKey.Replace("dmg", "damage", StringComparison.Ordinal), originalKey.Replace("Pct", "Percent", StringComparison.Ordinal)];

    /// <summary>What was measured in a battle. Goes over the numbers of the level.</summary>
    public static void SetAbilityRealtimeDataParameters(Localize label, Dictionary<AbilityParam, int>? abilityRealtimeData)
    {
        // The first kind of name that the key has wins: variable, constant, then text parameter. A
        // key with none is skipped. The number goes in under that one spelling.
        foreach (var (key, value) in abilityRealtimeData ?? [])
            if ((key.VariableType?.ToString() ?? key.ConstantType?.ToString() ?? key.LocaParamType?.ToString()) is { } name) label.SetParameter(name, $"{value}");
    }

    private static void SetAll(Localize label, string name, string value)
    {
        // The keys are a set, so a name without "dmg" or "Pct" is written once. "dmgPct" is
        // written as "dmgPct", "damagePct" and "dmgPercent".
        foreach (var key in GetPossibleKeysForAbilityParameter(name)) label.SetParameter(key, value);
    }
}
