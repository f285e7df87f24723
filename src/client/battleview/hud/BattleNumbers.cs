/*
 * Replaces placeholders of the form {[name]} in texts about abilities and effects with numbers,
 * and derives a few values that are shown beside them. The numbers are collected in a dictionary
 * by name, from the configuration, from the live battle data and from rules for single effects; a
 * later source overwrites an earlier one. Fill then puts them into the text and drops sentences
 * that still lack a number. The static Describe works without these sources and writes 0 for
 * whatever it was not given.
 */
using System.Text.RegularExpressions;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Fills the current values into the descriptions of abilities and effects.</summary>
internal sealed partial class BattleNumbers(
    AbilitiesConfiguration abilities, EffectConfiguration effects, EnvironmentAbilitiesConfiguration? surroundings, ILocalizationQuery? live,
    IVisualBattleQuery? query = null)
{
    /// <summary>Describes the effect's influence on the unit.</summary>
    public string Describe(IVisualUnitData unit, UnitEffectState effect, string text)
    {
        // A text without placeholders is returned as it is, before any lookup is made.
        if (!text.Contains("{[", StringComparison.Ordinal)) return text;
        // The order of the steps below decides which number wins when names are equal: first the
        // configuration of the source ability, then its live values, then the live values of the
        // effect, and last the effect's own numbers.
        Dictionary<string, string> numbers = [];
        if (effect.SourceAbility is { } source)
        {
            if (GetSourceAbility(effect, source) is { } configuration) Add(numbers, configuration, configuration.AbilityState);
            // If the source unit is unknown, the live values are looked up for the unit that
            // carries the effect.
            Add(numbers, GetLive(effect.SourceUnit?.Id ?? unit.Id, source));
        }
        Add(numbers, live?.GetEffectLocalizationData(unit.Id, effect.Type));
        foreach (var (name, value) in GetOwnNumbers(unit, effect)) numbers[name.ToString()] = value.ToString();
        return Fill(text, numbers);
    }

    /// <summary>The effects that reduce the damage of all attacks of the unit, and the total reduction in percent. The unit's strength itself stays the same.</summary>
    public (int Percent, List<EffectType> Causes) GetWeakness(IVisualUnitData unit)
    {
        // Several effects of the same type count once. The trait BulwarkArmour cancels only
        // Pinned, not Stunned; a unit without a trait list is treated as not having it.
        List<EffectType> causes = [.. (unit.Effects ?? []).Values.Select(effect => effect.Type).Distinct()
            .Where(type => type == EffectType.Stunned || type == EffectType.Pinned && unit.Traits?.Contains(UnitTrait.BulwarkArmour) != true)];
        // The percentages are added, not multiplied, and capped at 100. If the configuration had
        // 60 for Stunned and 50 for Pinned, a unit with both would get 100 rather than 110.
        return (Math.Min(100, causes.Sum(type => type == EffectType.Stunned ? effects.StunnedDmgReductionPct : effects.PinnedDmgReductionPct)), causes);
    }

    /// <summary>The number of earlier attacks on the same enemies; null where they don't count.</summary>
    public int? Attempts => abilities.GetEnvironmentAbility(TriggeredAbilityType.EnvAttemptDebuff).TryGetNumberConstant(AbilityConstantType.amount, out var times) ? times : null;

    /// <inheritdoc cref="IVisualBattleQuery.CanBeRepeated"/>
    public bool CanBeRepeated(EntityId unitId, ActiveAbilityType ability) => query?.CanBeRepeated(unitId, ability) == true;

    /// <summary>The number of turns until the unit can use the ability again. During another player's turn, the unit's next turn is included.</summary>
    public int GetTurnsUntilReady(IVisualUnitData unit, IUnitAbility ability) =>
        ability.CooldownTurns + (query != null && unit is AUnitView view && view.PlayerEntityId != query.GetCurrentPlayerEntityId() ? 1 : 0);

    /// <summary>The texts about the ability's current state; empty if the ability has none.</summary>
    /// <param name="key">The beginning of the keys for the ability or trait.</param>
    public List<string> Now(string key, EntityId unitId, AbilityType ability, StatefulAbilityConfiguration? configuration)
    {
        // Without live values there is nothing to tell, even if the ability has a text of its own
        // for them.
        if (GetLive(unitId, ability) is not { Count: > 0 } values) return [];
        // A text written for this ability takes precedence and gives a single entry. Otherwise
        // each live value for which a general text exists gets its own line, and values without
        // such a text are left out.
        if (Engine.Terms.TryGet(key + "_RealtimeDataDescription", out var own))
        {
            Dictionary<string, string> numbers = [];
            // The configured numbers go in first, so that a live value of the same name replaces
            // them.
            if (configuration != null) Add(numbers, configuration, configuration.AbilityState);
            Add(numbers, values);
            return [Fill(own, numbers)];
        }
        List<string> lines = [];
        foreach (var (name, value) in values)
            if (Engine.Terms.TryGet("UI/BattleHUD_Now_" + name, out var text)) lines.Add(Fill(text, new() { ["AMOUNT"] = value.ToString() }));
        return lines;
    }

    /// <summary>Describes the gains of an ability in this battle, which are 0 at first.</summary>
    public static string Describe(string text, IReadOnlyDictionary<AbilityVarOrConst, int>? gained)
    {
        // The placeholder bears the name of the variable, or that of the constant if no variable
        // is set. With an amount of 12 for extraDmg, {[extraDmg]} becomes 12.
        foreach (var (of, amount) in gained ?? new Dictionary<AbilityVarOrConst, int>())
            text = text.Replace("{[" + (of.VariableType?.ToString() ?? of.ConstantType.ToString()) + "]}", amount.ToString(), StringComparison.Ordinal);
        // Unlike in Fill, a placeholder that is left over does not remove its sentence but becomes
        // 0. If gained is null, this applies to all of them.
        return Parameter().Replace(text, "0");
    }

    /// <summary>
    /// The result is null for NO_ENTITY, without a live query, and for an ability that is neither
    /// active nor triggered. The callers accept that: Add treats null as empty, and Now returns no
    /// texts.
    /// </summary>
    private Dictionary<AbilityParam, int>? GetLive(EntityId unitId, AbilityType ability) =>
        unitId == EntityId.NO_ENTITY ? null
        : ability.ActiveAbility is { } active ? live?.GetActiveAbilityLocalizationData(unitId, active)
        : ability.TriggeredAbility is { } triggered ? live?.GetPassiveAbilityLocalizationData(unitId, triggered) : null;

    /// <summary>The numbers that are used in the effect's text but belong to no ability of the source.</summary>
    private IEnumerable<(AbilityLocaParamType, int)> GetOwnNumbers(IVisualUnitData unit, UnitEffectState effect)
    {
        // Each case names its number after the placeholder in the effect's text, which may differ
        // from the name in the configuration. Effects without a case depend on the numbers that
        // Describe has collected before.
        switch (effect.Type)
        {
            // The constant hpPct is passed on as HpPct. The two are different names here, because
            // both the dictionary and the replacement in Fill distinguish upper and lower case.
            case EffectType.Bleeding: return Constant(TriggeredAbilityType.BleedingDamage, AbilityConstantType.hpPct, AbilityLocaParamType.HpPct);
            case EffectType.Poisoned: return Amount(unit.PoisonedExtraDmg, AbilityLocaParamType.extraDmg);
            case EffectType.Marked: return Amount(unit.MarkedExtraDmg, AbilityLocaParamType.extraDmg);
            case EffectType.PsychicFortress_DmgReduction: return Variable(TriggeredAbilityType.PsychicFortress, AbilityVariableType.dmgReduction, AbilityLocaParamType.dmgReduction);
            case EffectType.ShadowInTheVoid_LessDmg_Effect:
                return Constant(TriggeredAbilityType.ShadowInTheVoid_AddEffect, AbilityConstantType.dmgPct, AbilityLocaParamType.dmgReduction);
            case EffectType.BrazierOfHolyFire_ExtraDmg:
                // An immune unit gets the second variable under the same placeholder name. As
                // these numbers are added last, they replace an extraDmgPct that came from the
                // source ability.
                var isImmune = unit.Traits?.Contains(UnitTrait.Immune) == true;
                return Variable(
                    ActiveAbilityType.BrazierOfHolyFire, isImmune ? AbilityVariableType.extraDmgPct_2 : AbilityVariableType.extraDmgPct, AbilityLocaParamType.extraDmgPct);
            case EffectType.Lumivex: return Amount(effects.LumivexDmgBonusPct, AbilityLocaParamType.extraDmgPct);
            case EffectType.Stunned: return Amount(effects.StunnedDmgReductionPct, AbilityLocaParamType.dmgReductionPct);
            case EffectType.CloseCombatWeakness_ReduceDmg:
                return [
                    .. Constant(TriggeredAbilityType.CloseCombatWeakness, AbilityConstantType.dmgPctReduction, AbilityLocaParamType.dmgPctReduction),
                    .. Constant(TriggeredAbilityType.CloseCombatWeakness, AbilityConstantType.dmgPctReduction_2, AbilityLocaParamType.dmgPctReduction_2)];
            // The power-up that gave this effect is gone, so the numbers come from its configuration.
            case EffectType.PowerUp_Armor: return Constant(TriggeredAbilityType.PowerUp_Armor, AbilityConstantType.healthPct, AbilityLocaParamType.healthPct);
            case EffectType.PowerUp_Health: return Constant(TriggeredAbilityType.PowerUp_Health, AbilityConstantType.healthPct, AbilityLocaParamType.healthPct);
            case EffectType.PowerUp_Damage: return Constant(TriggeredAbilityType.PowerUp_Damage, AbilityConstantType.dmgPct, AbilityLocaParamType.dmgPct);
            case EffectType.PowerUp_Hits: return Constant(TriggeredAbilityType.PowerUp_Hits, AbilityConstantType.extraHit, AbilityLocaParamType.extraHit);
            case EffectType.PowerUp_MeleeHits: return Constant(TriggeredAbilityType.PowerUp_MeleeHits, AbilityConstantType.extraHit, AbilityLocaParamType.extraHit);
            case EffectType.ProphetOfBrammAndPlodd:
                return Constant(TriggeredAbilityType.ProphetOfBrammAndPlodd, AbilityConstantType.dmgPctReduction, AbilityLocaParamType.dmgReductionPct);
            case EffectType.SereneUnifierSenseOfStone: return Variable(TriggeredAbilityType.SereneUnifier, AbilityVariableType.dmgReductionPct, AbilityLocaParamType.dmgReductionPct);
            // The configured value applies to one level of the effect, so it is multiplied by the
            // current level: 10 at level 3 gives 30.
            case EffectType.BeaconOfRage_ExtraDamage:
                return Variable(TriggeredAbilityType.BeaconOfRage, AbilityVariableType.extraDmg, AbilityLocaParamType.extraDmgCurrent, effect.CurrentLevel);
            case EffectType.BeaconOfRage_FriendlyExtraDamage:
                // Friends get half of the bonus. It is halved after the multiplication, and the
                // fraction is dropped: 5 at level 3 gives 15, and then 7.
                return [.. Variable(TriggeredAbilityType.BeaconOfRage, AbilityVariableType.extraDmg, AbilityLocaParamType.extraDmgCurrent, effect.CurrentLevel).Select(it => (it.Item1, it.Item2 / 2))];
            case EffectType.Vastreel:
                return [
                    .. Variable(TriggeredAbilityType.Vastreel, AbilityVariableType.dmgReduction, AbilityLocaParamType.dmgReductionCurrent, effect.CurrentLevel),
                    .. Variable(TriggeredAbilityType.Vastreel, AbilityVariableType.extraDmg, AbilityLocaParamType.extraDmgCurrent, effect.CurrentLevel)];
            case EffectType.TwistedScience_ExtraHp:
                return [
                    .. Variable(TriggeredAbilityType.TwistedScience, AbilityVariableType.hp, AbilityLocaParamType.hp, effect.CurrentLevel),
                    .. Variable(TriggeredAbilityType.TwistedScience, AbilityVariableType.extraDmg, AbilityLocaParamType.extraDmg, effect.CurrentLevel)];
            default: return [];
        }

        // A 0 is left out instead of being shown. If no other source has supplied that name, Fill
        // removes the sentence.
        static IEnumerable<(AbilityLocaParamType, int)> Amount(int amount, AbilityLocaParamType name) => amount == 0 ? [] : [(name, amount)];

        // Some reductions are configured as negative percentages. The texts use words for that, so the sign is dropped.
        IEnumerable<(AbilityLocaParamType, int)> Constant(TriggeredAbilityType ability, AbilityConstantType constant, AbilityLocaParamType name) =>
            abilities.GetPassive(ability).TryGetNumberConstant(constant, out var value) ? Amount(Math.Abs(value), name) : [];

        // The value is taken at the level of the ability that caused the effect, so nothing is
        // returned if GetSourceAbility finds none. In contrast to Constant, the sign is kept.
        IEnumerable<(AbilityLocaParamType, int)> Variable(AbilityType ability, AbilityVariableType variable, AbilityLocaParamType name, int times = 1) =>
            GetSourceAbility(effect, ability) is { } configuration && configuration.TryGetVariableForLevel(variable, configuration.AbilityState, out var value)
                ? Amount(value * times, name) : [];
    }

    /// <summary>Finds the ability that caused the effect, at the level of its source. It may be an ability of the unit, a trait, or a rule of the environment.</summary>
    private StatefulAbilityConfiguration? GetSourceAbility(UnitEffectState effect, AbilityType type)
    {
        // The unit's own abilities are searched before its traits, and both before the
        // environment. The first match decides the level at which variables are read.
        if (effect.SourceUnit is { } unit)
        {
            if (unit.Abilities.Find(ability => type.ActiveAbility is { } active ? ability.ActiveAbility?.Type == active : ability.TriggeredAbility?.Type == type.TriggeredAbility) is { } own)
                return own.AbilityConfiguration;
            // A trait has no entry of its own among the abilities searched above, so the type is
            // first translated into the trait that grants it. The search goes on if the unit's
            // model has no configuration for that trait.
            var trait = type.ActiveAbility is { } fromTrait ? StaticBattleRules.Trait.GetTraitForActiveAbility(fromTrait)
                : type.TriggeredAbility is { } triggered ? StaticBattleRules.Trait.GetTraitForTriggeredAbility(triggered) : null;
            if (trait is { } known && unit.UnitModel?.GetTraitAbilityConfig(known) is { } configuration) return configuration;
        }
        // The environment has only triggered abilities, so the search for an active one ends here.
        if (type.TriggeredAbility is not { } environment) return null;
        // The surroundings of this battle come first, because they know the actual level. The
        // general list further down always uses level 1.
        foreach (var ability in (surroundings?.EnvironmentAbilities ?? []).Concat(surroundings?.EnhancementsEnvironmentAbilities ?? []))
            if (ability.Type == environment && abilities.EnvironmentAbilities.TryGetValue(ability.ConfigId, out var configuration)) return new(new(ability.Level.GetValue()), configuration);
        // The abilities of ground exist in every battle.
        foreach (var (id, configuration) in abilities.EnvironmentAbilities)
            if (id.AbilityType == environment) return new(new(1), configuration);
        // The callers then add no numbers from an ability, and Fill drops the sentences that
        // needed them.
        return null;
    }

    private static void Add(Dictionary<string, string> numbers, AbilityConfiguration configuration, KalnBattle.AbilityState state)
    {
        // Constants are written first, so a variable of the same name replaces them.
        foreach (var (name, value) in configuration.Constants) numbers[name.ToString()] = value;
        // Only the first value of a variable is used. If there is none, the number counts as 0 and
        // not as unknown, so its sentence stays in the text.
        foreach (var (name, values) in configuration.GetAllVariablesForLevel(state)) numbers[name.ToString()] = (values?.FirstOrDefault() ?? 0).ToString();
    }

    private static void Add(Dictionary<string, string> numbers, Dictionary<AbilityParam, int>? values)
    {
        foreach (var (name, value) in values ?? []) numbers[name.ToString()] = value.ToString();
    }

    /// <summary>Fills in the numbers, and removes sentences whose number is unknown.</summary>
    private static string Fill(string text, Dictionary<string, string> numbers)
    {
        foreach (var (name, value) in numbers) text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        // The pattern runs only if a placeholder is left. With dmg = 5 alone, "Deals {[dmg]}
        // damage. Lasts {[turns]} turns." first becomes "Deals 5 damage. Lasts {[turns]} turns."
        // and then "Deals 5 damage."
        return text.Contains("{[", StringComparison.Ordinal) ? UnknownNumber().Replace(text, "").Trim() : text;
    }

    /// <summary>
    /// Matches from the end of the previous sentence through an opening {[ to the next full stop or
    /// exclamation mark, or to the end of the text. Other characters, including question marks and
    /// line breaks, do not end a sentence.
    /// </summary>
    [GeneratedRegex(@"[^.!]*\{\[[^.!]*[.!]?")]
    private static partial Regex UnknownNumber();

    /// <summary>
    /// Matches one whole placeholder with its brackets, so that the sentence around it stays.
    /// </summary>
    [GeneratedRegex(@"\{\[\w+\]\}")]
    private static partial Regex Parameter();
}
