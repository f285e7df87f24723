/*
 * Turns unit effects into localization terms and puts the resulting texts on labels. The name,
 * description, state and level terms all start from GetUnitEffectKey, so effects that it maps to
 * one key share these texts. Description and State fill in the label's parameters first and assign
 * its term last, while the other label methods hand term and parameters to Show together. Terms
 * that may have no translation of their own fall back to a different one: the ability's name or a
 * generic level text.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class UnitEffects
    {
        /// <summary>The key for the texts of an effect. Some effects share those of another one.</summary>
        public static string GetUnitEffectKey(EffectType unitEffect) => unitEffect switch
        {
            EffectType.SummaryExecution_BaseEffect => nameof(EffectType.SummaryExecution_Effect),
            EffectType.Hurrok_ExtraMovement or EffectType.Hurrok_ExtraDamage or EffectType.Hurrok_ExtraHits => "Hurrok",
            EffectType.ProphetOfBrammAndPlodd => "ProphetOfBrammAndPlodd_Visual",
            EffectType.Stunned_CantUseAbility or EffectType.Stunned_MovementOverride or EffectType.Stunned_DamageModifier => "Stunned",
            EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone => nameof(EffectType.DefenderOfTheCommonWeal_ExtraDmg),
            EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone => nameof(EffectType.DefenderOfTheCommonWeal_ExtraHits),
            EffectType.MindControl_OutoingDamageReduction or EffectType.MindControl_IncomingDamageBonus => "MindControl",
            _ => $"{unitEffect}",
        };

        /// <summary>The term for an effect's name. An effect without one has the name of its ability.</summary>
        public static string NameTerm(EffectType unitEffect, AbilityType? sourceAbility)
        {
            // Stunned_DamageModifier, for example, gives "UnitEffects/Stunned_Name", because the
            // key is shared.
            var term = $"UnitEffects/{GetUnitEffectKey(unitEffect)}_Name";
            // With no ability to fall back on, the effect's own term is returned even if it
            // doesn't exist, so callers can't take the result as proof of a translation.
            if (Terms.Has(term) || sourceAbility is null) return term;
            var ability = Abilities.GetNameTerm($"{sourceAbility}");
            // When neither name exists, the result is the effect's term, so the missing text is
            // reported under the effect and not under its ability.
            return Terms.Has(ability) ? ability : term;
        }

        public static void Name(Localize label, EffectType unitEffect, AbilityType? sourceAbility) => label.Show(NameTerm(unitEffect, sourceAbility));
        /// <summary>
        /// The name is used as given, without GetUnitEffectKey, so a caller that wants the tooltip
        /// of a shared key has to pass that key.
        /// </summary>
        public static string TooltipTerm(string effectName) => $"Keywords/UnitEffect_{effectName}";
        public static string DescriptionTerm(EffectType unitEffect) => $"UnitEffects/{GetUnitEffectKey(unitEffect)}_Description";
        public static void TurnsLeft(Localize description, int turnsLeft) => description.Show("UnitEffects/TurnsLeft", ("TURNS", turnsLeft));
        public static string StateTerm(EffectType unitEffect) => $"UnitEffects/{GetUnitEffectKey(unitEffect)}_State_Description";

        public static void Description(
            Localize description, EffectType unitEffect, Dictionary<AbilityLocaParamType, string>? variables, AbilityType? sourceAbility, StatefulAbilityConfiguration? sourceAbilityConfig,
            Dictionary<AbilityParam, int>? realtimeLocalizationData)
        {
            // A null ability is interpolated as an empty name.
            SetAbilityParameters(description, $"{sourceAbility}", sourceAbilityConfig);
            // Null variables count as none. The parameter names must match the placeholders in the
            // texts: HpPct and DefenseBonus go in as "hpPct" and "defenseBonus", others under
            // their enum name.
            foreach (var (name, value) in variables ?? [])
                description.SetParameter(name switch { AbilityLocaParamType.HpPct => "hpPct", AbilityLocaParamType.DefenseBonus => "defenseBonus", _ => $"{name}" }, value);
            SetAbilityRealtimeDataParameters(description, realtimeLocalizationData);
            description.Term = DescriptionTerm(unitEffect);
        }

        public static void EffectLevel(Localize description, EffectType effectType, int currentLevel)
        {
            var own = $"UnitEffects/{GetUnitEffectKey(effectType)}_EffectLevel";
            // An empty translation counts as missing here, and the generic text takes over. Both
            // texts receive the number as "EffectLevel", so either can be shown with the same
            // call.
            description.Show(string.IsNullOrEmpty(Translate(own)) ? "UnitEffects/EffectLevel" : own, ("EffectLevel", currentLevel));
        }

        /// <param name="variables">The units that the text names, such as the one from which the effect comes.</param>
        public static void State(Localize description, EffectType unitEffect, Dictionary<AbilityLocaParamType, string> variables)
        {
            // Only BondedUnit and SourceUnit are accepted. Another name throws before the term is
            // assigned, but parameters set in earlier rounds of the loop stay on the label. A new
            // kind of variable must be added to this condition first.
            foreach (var (name, value) in variables)
                description.SetParameter(name is AbilityLocaParamType.BondedUnit or AbilityLocaParamType.SourceUnit ? $"{name}" : throw new ArgumentOutOfRangeException(nameof(variables), name, null), value);
            description.Term = StateTerm(unitEffect);
        }

        /// <summary>
        /// Gives the text itself instead of filling a label, with the same fallback to the
        /// ability's name; the result can be null.
        /// </summary>
        public static string? Name(EffectType effectType, AbilityType? sourceAbility) => GetTranslatedString(NameTerm(effectType, sourceAbility));
    }
}
