/*
 * Fills labels with the names and descriptions of traits, effects, abilities and achievements. The
 * methods put the parameters into the label first and set the term after them, with numbers from
 * the ability's configuration coming before those measured in a battle. Ability descriptions run
 * through Describe, except for unreleased abilities, which get a placeholder term from ComingSoon.
 * Where an effect or an enemy may have a text of its own, that text is looked for first and a
 * general one is used if it is missing.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// What units can do, and what happens to them. Descriptions take their numbers from the level, and then those that a battle has measured.
public static partial class KalnLocalization
{
    public static partial class Traits
    {
        public static void TraitDescription(Localize description, UnitTrait trait, StatefulAbilityConfiguration? traitAbilityConfig)
        {
            // Drops what an earlier trait left in the same label. A label that has no parameters
            // component yet has nothing to clear.
            description.Get<TermParameters>()?.Clear();
            SetAbilityParameters(description, $"{trait}", traitAbilityConfig);
            description.Term = TraitDescriptionTerm(trait);
            ClickableTextLinks.On(description.Label, traitAbilityConfig);
        }
    }

    public static partial class UnitEffects
    {
        public static void Description(
            Localize description, EffectType unitEffect, Dictionary<AbilityLocaParamType, string>? variables, AbilityType? sourceAbility, StatefulAbilityConfiguration? sourceAbilityConfig,
            Dictionary<AbilityParam, int>? realtimeLocalizationData)
        {
            // Three sources follow each other: the configuration of the source ability, the
            // variables of the effect, then the measured values. Without a source ability the id
            // passed here is an empty string.
            SetAbilityParameters(description, $"{sourceAbility}", sourceAbilityConfig);
            // Two variables go in under fixed names that differ from their enum names in case; the
            // others use the enum name as it is. Null counts as no variables.
            foreach (var (name, value) in variables ?? [])
                description.SetParameter(name switch { AbilityLocaParamType.HpPct => "hpPct", AbilityLocaParamType.DefenseBonus => "defenseBonus", _ => $"{name}" }, value);
            SetAbilityRealtimeDataParameters(description, realtimeLocalizationData);
            description.Term = DescriptionTerm(unitEffect);
        }

        public static void EffectLevel(Localize description, EffectType effectType, int currentLevel)
        {
            // An effect can have a level text of its own. If its translation is null or empty, the
            // general text is shown with the same parameter.
            var own = $"UnitEffects/{GetUnitEffectKey(effectType)}_EffectLevel";
            description.Show(string.IsNullOrEmpty(Translate(own)) ? "UnitEffects/EffectLevel" : own, ("EffectLevel", currentLevel));
        }

        /// <param name="variables">The unit that it comes from, or that it is tied to.</param>
        public static void State(Localize description, EffectType unitEffect, Dictionary<AbilityLocaParamType, string> variables)
        {
            // Only the two unit variables are accepted. Another one throws before the term is set,
            // though entries before it are already in the label.
            foreach (var (name, value) in variables)
                description.SetParameter(name is AbilityLocaParamType.BondedUnit or AbilityLocaParamType.SourceUnit ? $"{name}" : throw new ArgumentOutOfRangeException(nameof(variables), name, null), value);
            description.Term = StateTerm(unitEffect);
        }
    }

    public static partial class Abilities
    {
        /// <summary>
        /// An unreleased ability shows a placeholder name, so its own id is not used then.
        /// </summary>
        public static void Name(Localize label, string abilityId, bool isReleased, bool? isActive) => label.Show(isReleased ? GetNameTerm(abilityId) : ComingSoon(isActive) + "_Name");

        public static void Name(Localize label, IUnitAbility ability)
        {
            // An ability that is neither active nor triggered leaves the label as it was.
            if (ability.IsActiveAbility || ability.IsTriggeredAbility) label.Show(GetNameTerm(ability.Id));
        }

        /// <summary>
        /// For a machine of war only isPrimary counts and isActive is ignored; for others it is the
        /// reverse. So a secondary ability of a machine ends in "Secondary" even if it is active.
        /// </summary>
        public static void AbilityType(Localize label, bool isActive, bool IsMachineOfWar, bool isPrimary) =>
            label.Show("UI/AbilityClarification_" + (IsMachineOfWar ? isPrimary ? "Primary" : "Secondary" : isActive ? "Active" : "Passive"));

        /// <summary>
        /// For callers outside a battle's measured data: passes null for it to the overload below.
        /// </summary>
        public static void CurrentLevelDescription(
            Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId, bool isReleased, bool? isActive, string? variableValueOverride = null) =>
            CurrentLevelDescription(label, abilityId, abilityConfig, null, ownerUnitId, isReleased, isActive, variableValueOverride);

        public static void CurrentLevelDescription(
            Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? abilityRealtimeData, string? ownerUnitId, bool isReleased,
            bool? isActive, string? variableValueOverride)
        {
            if (isReleased) Describe(label, CurrentLevelDescriptionTerm(abilityId), abilityId, abilityConfig, abilityRealtimeData, ownerUnitId, variableValueOverride);
            else label.Term = ComingSoon(isActive) + "_CurrentLevelDescription";
        }

        /// <summary>A hero's text may say "you"; an enemy with the same ability has one of its own then.</summary>
        public static void EnemyDescription(Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId)
        {
            // Looked up before use, because not every ability has a text for enemies; without one
            // the usual description is taken.
            var own = $"Abilities/{CorrectAbilityId(abilityId)}_EnemyDescription";
            Describe(label, Terms.Has(own) ? own : CurrentLevelDescriptionTerm(abilityId), abilityId, abilityConfig, owner: ownerUnitId);
        }

        /// <summary>
        /// Null, when the kind is not known, counts as passive.
        /// </summary>
        private static string ComingSoon(bool? isActive) => isActive == true ? "Abilities/ComingSoonActive" : "Abilities/ComingSoonPassive";

        /// <summary>
        /// The common path of ability descriptions. The label may have shown another ability
        /// before, so its parameters are cleared before the new ones go in; links are attached to
        /// the text component last, once the term is set.
        /// </summary>
        private static void Describe(
            Localize label, string term, string abilityId, StatefulAbilityConfiguration? abilityConfig, Dictionary<AbilityParam, int>? measured = null, string? owner = null, string? instead = null)
        {
            label.Get<TermParameters>()?.Clear();
            SetAbilityParameters(label, abilityId, abilityConfig, owner, instead);
            SetAbilityRealtimeDataParameters(label, measured);
            label.Term = term;
            ClickableTextLinks.On(label.Label, abilityConfig);
        }
    }

    public static partial class Ui
    {
        /// <summary>
        /// The index counts from 0 and the text from 1: index 2 of 5 milestones gives CURRENT 3 and
        /// MAX 5.
        /// </summary>
        public static void AchievementTitle(Localize label, AchievementId id, int currentMilestoneIndex, int amountOfAllMilestones) =>
            label.Show($"Achievements/{id.GetStringValue()}_name", ("CURRENT", currentMilestoneIndex + 1), ("MAX", amountOfAllMilestones));

        public static void AchievementDescription(Localize label, AchievementTaskId id, Dictionary<string, AchievementTaskTarget>? parameters)
        {
            foreach (var (name, target) in parameters ?? [])
            {
                // The first property that is set wins, from top to bottom, so a target with both a
                // rarity and an amount shows the rarity. A resource takes its singular or plural
                // from the entry named "amount", or from 1 if there is none.
                var value = target switch
                {
                    { Rarity: { } rarity } => ColouredRarityNameTerm(rarity),
                    { Amount: { } amount } => $"{amount}",
                    // Whoever has not grown yet has a star already.
                    { ProgressionIndex: { } steps } => $"{steps + 1}",
                    { XpLevel: { } level } => $"{level}",
                    { Rank: { } rank } => Units.RankNameWithIconTerm(rank),
                    { Resource: { } resource } => Resources.ResourceNameTermWithIcon(resource, parameters!.GetValueOrDefault("amount")?.Amount ?? 1),
                    _ => null,
                };
                // A target with none of these properties sets no parameter, and the loop goes on
                // with the next.
                if (value != null) label.SetParameter(name, value);
            }
            label.Term = $"Achievements/{id}_description";
        }
    }
}
