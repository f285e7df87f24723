/*
 * Turns the changes to a unit's statistic into tooltip rows that name the responsible effect.
 * CreateModifiableStatDynamicTooltipDefinition drives this: it filters changes and override
 * against the effects still on the unit, wraps what remains in callbacks and adds them to the
 * tooltip. Each callback later fills one label through a HeroDetails method, which picks the term
 * and its parameters. Additional block chances have their own filter and text, outside that path.
 * Nothing is stored between calls.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// What the numbers of a unit mean, and what has changed them
public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        /// <param name="Modifications">How much each effect on the unit changes the number.</param>
        public sealed record ModifiableStatModifications(OrderedDictionary<EntityId, int>? Modifications, bool IsPercent);
        /// <summary>
        /// Keeps the source ability because the effect's name may depend on it; an override has
        /// none and is named by its type alone.
        /// </summary>
        public readonly record struct ModifiableStatModification(EffectType EffectType, int Value, AbilityType? SourceAbility);

        /// <summary>An effect that sets the number, whatever it was.</summary>
        public readonly record struct ModifiableStatOverride(EffectType EffectType, int Value);

        /// <summary>A chance to block of its own, beside the unit's.</summary>
        public readonly record struct AdditionalDamageChance(EffectType EffectType, int Chance, int Damage);

        /// <summary>
        /// The term carries the direction, so the number is passed without its sign: -3 percent
        /// uses the term ending in Negative_Pct with MOD 3. Zero counts as positive.
        /// </summary>
        public static void HeroDetails_Modification(Localize info, EffectType effectType, AbilityType? sourceAbility, int modification, bool isPercent) => info.Show(
            $"UI/Unit_Stat_Modification_{(modification < 0 ? "Negative" : "Positive")}{(isPercent ? "_Pct" : "")}",
            ("EFFECT", EffectName(effectType, sourceAbility)), ("MOD", Size(modification)));

        public static void HeroDetails_Override(Localize info, EffectType effectType, int value) =>
            info.Show("UI/Unit_Stat_Override", ("EFFECT", EffectName(effectType, null)), ("VALUE", Size(value)));

        public static void HeroDetails_CriticalDescription(Localize description, int critDmg, int critChance)
        {
            // Without critical damage a separate term is used, which gets no CRIT_DAMAGE
            // parameter.
            if (critDmg == 0) description.Show("UI/Unit_Stat_Description_Critical_Zero_Damage", ("CRIT_CHANCE", critChance));
            else description.Show("UI/Unit_Stat_Description_Critical", ("CRIT_CHANCE", critChance), ("CRIT_DAMAGE", critDmg));
        }

        /// <summary>
        /// Each call fills a single label and can't know its neighbours, so the caller has to say
        /// which row comes first. Both terms get the same parameters.
        /// </summary>
        public static void HeroDetails_AdditionalBlockDescription(Localize info, EffectType effectType, int blockDmg, int blockChance, bool isFirstDisplayed) => info.Show(
            isFirstDisplayed ? "UI/Unit_Stat_Description_Block_Exra_First" : "UI/Unit_Stat_Description_Block_Extra",
            ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDmg), ("EFFECT", EffectName(effectType, null)));

        /// <summary>Adds a row for each change whose effect is still on the unit, and last what sets the number.</summary>
        public static void CreateModifiableStatDynamicTooltipDefinition(
            DynamicTooltipDefinition tooltipDefinition, IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, StatOverrideData? statOverride,
            params ReadOnlySpan<ModifiableStatModifications> modifications)
        {
            // Each part becomes its own component, in the order passed, so flat and percent
            // changes can stand in one tooltip. A part with nothing valid adds no component, not
            // even an empty one.
            foreach (var part in modifications)
                if (GetValidModifications(unitEffects, part.Modifications) is { Count: > 0 } valid) tooltipDefinition.Add(GenerateModificationsTooltipComponent(valid, part.IsPercent));
            if (GetValidOverride(unitEffects, statOverride) is { } set) tooltipDefinition.Add(GenerateOverrideTooltipComponent(set));
        }

        public static DynamicTooltipInfoList GenerateOverrideTooltipComponent(ModifiableStatOverride statOverride) =>
            new([info => HeroDetails_Override(info, statOverride.EffectType, statOverride.Value)]);

        /// <summary>
        /// Rows keep the order of the dictionary. The cast is needed because a lambda with an
        /// untyped parameter gives Select no type to infer.
        /// </summary>
        public static DynamicTooltipInfoList GenerateModificationsTooltipComponent(OrderedDictionary<EntityId, ModifiableStatModification> modifications, bool isPercent) =>
            new([.. modifications.Values.Select(it => (Action<Localize>)(info => HeroDetails_Modification(info, it.EffectType, it.SourceAbility, it.Value, isPercent)))]);

        /// <summary>
        /// Joins amounts and effects by entity id, taking the type and source ability from the
        /// effect's state. Null gives an empty result, and the dictionary passed in stays
        /// unchanged. An amount of 0 is kept and gets a row.
        /// </summary>
        public static OrderedDictionary<EntityId, ModifiableStatModification> GetValidModifications(
            IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, OrderedDictionary<EntityId, int>? modifications)
        {
            OrderedDictionary<EntityId, ModifiableStatModification> valid = [];
            foreach (var (effect, amount) in modifications ?? [])
                if (unitEffects.TryGetValue(effect, out var state)) valid[effect] = new(state.Type, amount, state.SourceAbility);
            return valid;
        }

        /// <summary>
        /// Null unless the override has both a value and an effect id, and that effect is still on
        /// the unit.
        /// </summary>
        public static ModifiableStatOverride? GetValidOverride(IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, StatOverrideData? statOverride) =>
            statOverride is { Value: { } value, EntityId: { } effect } && unitEffects.TryGetValue(effect, out var state) ? new(state.Type, value) : null;

        /// <summary>
        /// The chances decide which entries exist; a damage without a chance is ignored. The
        /// modification is added to an effect's own damage as well as to the default. With chances
        /// 30 for effect 5 and 20 for effect 8, a damage of 12 for effect 5 only, default 10 and
        /// modification 3, effect 5 gets 30 and 15, effect 8 gets 20 and 13.
        /// </summary>
        public static OrderedDictionary<EntityId, AdditionalDamageChance> GetValidAdditionalBlockValues(
            IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, OrderedDictionary<EntityId, int>? additionalBlockChances, OrderedDictionary<EntityId, int>? additionalBlockDamages,
            int defaultBlockDamage, int defaultBlockModifiation)
        {
            OrderedDictionary<EntityId, AdditionalDamageChance> valid = [];
            foreach (var (effect, chance) in additionalBlockChances ?? [])
                if (unitEffects.TryGetValue(effect, out var state))
                    valid[effect] = new(state.Type, chance, (additionalBlockDamages?.TryGetValue(effect, out var damage) == true ? damage : defaultBlockDamage) + defaultBlockModifiation);
            return valid;
        }

        /// <summary>Many effects have no name of their own, and a number without one tells nothing.</summary>
        private static string EffectName(EffectType effect, AbilityType? source) =>
            Terms.TryGet(UnitEffects.NameTerm(effect, source), out var name) ? name : HudTexts.EffectName(effect, $"{source}");

        // The smallest number has no positive counterpart.
        private static long Size(int value) => Math.Abs((long)value);
    }
}
