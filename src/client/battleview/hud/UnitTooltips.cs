#nullable disable annotations
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>What a tooltip says: a heading and lines below it.</summary>
internal sealed record TooltipText(string Title, List<string> Lines);

/// <summary>What the parts of the unit info bar mean, with the numbers of this moment.</summary>
internal static class UnitTooltips
{
    /// <summary>Who the unit is, how it fights, and its traits.</summary>
    public static TooltipText Unit(IVisualUnitData unit)
    {
        List<string> lines = [];
        var id = unit.UnitModel?.Id;
        foreach (var part in (string[])["Title", "Description"])
            if (Terms.TryGet($"Units/{id}_{part}", out var text)) lines.Add(text);
        AddWeapons(lines, unit);
        foreach (var trait in GetTraits(unit))
        {
            var (name, description) = Trait(trait);
            lines.Add(description == null ? name : $"{name}: {description}");
        }
        return new(HudTexts.UnitName(unit), lines);
    }

    public static TooltipText Faction(IVisualUnitData unit)
    {
        List<string> lines = [];
        if (Terms.TryGet($"UnitDetails/Faction_{unit.FactionId}_Description", out var text)) lines.Add(text);
        if (unit.Traits?.Select(GrandAlliance.GetGrandAllianceId).FirstOrDefault(id => id != null) is { } alliance)
            lines.Add(HudTexts.Get("UI/BattleHUD_Tooltip_Faction_Alliance", ("ALLIANCE", HudTexts.Get("UnitDetails/Grand_Alliance_" + alliance))));
        return new(HudTexts.Get("UnitDetails/Faction_" + unit.FactionId), lines);
    }

    public static TooltipText Ammunition => new(HudTexts.Get("UI/BattleHUD_Ammo"), [HudTexts.Get("Resources/machinesOfWarAmmo_Description")]);

    /// <summary>The traits that players know, without those that another one includes.</summary>
    public static IEnumerable<UnitTrait> GetTraits(IVisualUnitData unit) =>
        unit.Traits is { } traits ? traits.Where(trait => StaticBattleRules.Trait.IsPlayerFacing(trait, traits)) : [];

    public static TooltipText TraitText(IVisualUnitData unit, UnitTrait trait, BattleNumbers numbers)
    {
        var (name, description) = Trait(trait);
        List<string> lines = [description ?? HudTexts.Get("UI/BattleHUD_Tooltip_Trait_Title")];
        if (numbers != null && StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } ability)
            lines.AddRange(numbers.Now($"Traits/{trait}", unit.Id, ability, unit.UnitModel?.GetTraitAbilityConfig(trait)));
        return new(name, lines);
    }

    /// <summary>How an ability is used, and what it does; what it can do right now, or why it cannot be used any more.</summary>
    public static (string Kind, string Description) Ability(IVisualUnitData unit, IUnitAbility ability, BattleNumbers numbers)
    {
        var isMachine = unit.Traits?.Contains(UnitTrait.MachineOfWar) == true;
        var configuration = ability.AbilityConfiguration;
        var kind = HudTexts.Get("UI/AbilityClarification_" + (ability.IsTriggeredAbility ? isMachine ? "Secondary" : "Passive"
            : !isMachine ? "Active" : unit.UnitModel?.GetPrimaryAbility().Id == ability.Id ? "Primary" : "Secondary"));
        if (configuration.AttackRangeType is AttackRangeType.Melee or AttackRangeType.Ranged) kind += "\n" + HudTexts.Get("UI/AbilityClarification_" + configuration.AttackRangeType);

        List<string> lines = [HudTexts.AbilityDescription(ability)];
        AbilityType type = ability.ActiveAbility is { } active ? active.Type : ability.TriggeredAbility!.Type;
        if (ability.CanStillBeUsed && numbers != null) lines.AddRange(numbers.Now("Abilities/" + ability.Id, unit.Id, type, configuration));
        if (ability.IsDisabled) lines.Add(HudTexts.Get("UI/BattleHUD_Tooltip_AbilityDisabledByConfigModification_Description"));
        else if (!ability.CanStillBeUsed) lines.Add(HudTexts.Get("UI/BattleHUD_Tooltip_AbilityUsed_Description"));
        else if (ability.IsActiveAbility && Terms.TryGet($"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(ability.Id)}_ModificationsDescription", out var gained))
            lines.Add(BattleNumbers.Describe(gained, unit.ActiveAbilityVariableModifications));
        return (kind, string.Join('\n', lines));
    }

    /// <summary>What the unit leaves to those who defeat it.</summary>
    public static TooltipText Loot(IVisualUnitData unit)
    {
        List<string> lines = [];
        foreach (var loot in unit.UnitModel?.GetLootRewards() ?? [])
        {
            if (loot.Reward is not { } reward) continue;
            var amount = loot.IsAmountVariable ? $"{loot.MinAmount}-{loot.MaxAmount}" : KalnLocalization.Resources.FormatAmount(reward.Amount);
            var chance = loot.HasProbability ? $" ({HudTexts.Get("UI/LootTooltip_ProbabilityReward", ("PROBABILITY", loot.Probability.ToString("0.#", CultureInfo.InvariantCulture)))})" : "";
            lines.Add($"{RewardKinds.Of(reward).Title(reward, null).Text}: {amount}{chance}");
        }
        return new(HudTexts.Get("UI/TreasureBeach_LootTooltip_Title"), lines);
    }

    public static TooltipText Health(IVisualUnitData unit) =>
        Stat(unit, "Health", [Amount(unit.Health, unit.MaximumHealth)], (unit.MaxHealthModifications, false));

    /// <summary>Both kinds of armour.</summary>
    public static TooltipText Armor(IVisualUnitData unit) => Stat(unit, "FixedArmor", [], (unit.FixedArmorModifications, false));

    public static TooltipText Damage(IVisualUnitData unit)
    {
        var text = Stat(unit, "Damage", [], unit.DamageOverride, (unit.GetActiveDamageModifications(), false));
        AddWeapons(text.Lines, unit);
        return text;
    }

    public static TooltipText Movement(IVisualUnitData unit) =>
        Stat(unit, "Movement", [], unit.MovementOverride, (unit.GetActiveMovementModifications(), false));

    public static TooltipText Range(IVisualUnitData unit) => Stat(unit, "Range", [], (unit.RangeModifications, false));

    public static TooltipText Block(IVisualUnitData unit)
    {
        var (chance, damage) = (unit.GetCurrentStatAmount(StatType.BlockChance), unit.GetCurrentStatAmount(StatType.BlockDamage));
        TooltipText text = new(HudTexts.Get("UI/Unit_Block"), []);
        if (chance > 0)
        {
            text.Lines.Add(Chance(chance, damage));
            AddModifications(text.Lines, unit, unit.BlockChanceOverride, (unit.GetActiveBlockChanceModifications(), true), (unit.BlockDamageModifications, false));
        }
        foreach (var (effectId, extraChance) in unit.BlockChanceAdditionalValues ?? [])
        {
            if (unit.Effects?.TryGetValue(effectId, out var effect) != true) continue;
            var extraDamage = unit.BlockDamageAdditionalValues?.TryGetValue(effectId, out var own) == true ? own : unit.BlockDamage;
            text.Lines.Add($"{EffectName(effect)}: {Chance(extraChance, extraDamage + unit.BlockDamageModification)}");
        }
        return text;

        static string Chance(int chance, int damage) =>
            HudTexts.Get("UI/Unit_Stat_Description_Block", ("BLOCK_CHANCE", chance.ToString()), ("BLOCK_DAMAGE", damage.ToString()));
    }

    public static TooltipText Critical(IVisualUnitData unit)
    {
        var (chance, damage) = (unit.CriticalChance + unit.CriticalChanceModification, unit.CriticalDamage + unit.CriticalDamageModification);
        List<string> lines = [];
        if (chance > 0)
        {
            lines.Add(HudTexts.Get(
                damage == 0 ? "UI/Unit_Stat_Description_Critical_Zero_Damage" : "UI/Unit_Stat_Description_Critical",
                ("CRIT_CHANCE", chance.ToString()), ("CRIT_DAMAGE", damage.ToString())));
            AddModifications(lines, unit, null, (unit.CriticalChanceModifications, true), (unit.CriticalDamageModifications, false));
        }
        return new(HudTexts.Get("UI/Unit_Critical"), lines);
    }

    /// <summary>A shield protects the unit; that of an enemy holds it.</summary>
    public static TooltipText Shield(IVisualUnitData unit)
    {
        List<string> lines = [HudTexts.Get(unit.HasEnemyShield ? "UI/Unit_Stat_Description_Cage" : "UI/Unit_Stat_Description_Shield")];
        // Some shields come with the mode of the battle, not from a unit.
        var from = unit.ShieldSource?.TriggeredAbility switch
        {
            TriggeredAbilityType.EnvStartProtection => "UI/BattleStartProtection_Disclaimer_PvP",
            TriggeredAbilityType.EnvCapturePointShield => "UI/SynchPvP_Shield_PvP",
            TriggeredAbilityType.EnvReinforcementShield => "Abilities/EnvReinforcementShield_Name",
            _ => null,
        };
        if (from != null) lines.Add(HudTexts.Get(from));
        if (unit.HasEnemyShield && unit.Effects?.TryGetValue(unit.ShieldCreatedByEffect, out var effect) == true) AddTurns(lines, effect.RemainingTurns);
        return new(HudTexts.Get("UI/Unit_Shield", ("CURRENT_STAT", unit.Shield.ToString()), ("MAX_STAT", unit.MaxShield.ToString())), lines);
    }

    /// <summary>None when the effects have left the unit.</summary>
    public static TooltipText Effects(IVisualUnitData unit, UnitEffectGroup group, BattleNumbers numbers = null)
    {
        if (group.EffectIds.Count == 0 || unit.Effects == null || !unit.Effects.TryGetValue(group.EffectIds[0], out var main)) return null;
        List<string> lines = [];
        foreach (var id in group.EffectIds)
            if (unit.Effects.TryGetValue(id, out var effect)) AddEffect(lines, unit, id, effect, numbers);
        if (Terms.TryGet($"UnitEffects/{main.Type}_State_Description", out var state) && state.Length > 0)
            lines.Add(state.Replace("{[BondedUnit]}", Name(main.BondedUnit), StringComparison.Ordinal).Replace("{[SourceUnit]}", Name(main.SourceUnit), StringComparison.Ordinal));
        AddLevel(lines, main.Type, main.CurrentLevel);
        AddTurns(lines, main.RemainingTurns);
        return new(EffectName(main), lines);

        static string Name(IVisualUnitData unit) => unit == null ? "" : HudTexts.UnitName(unit);
    }

    /// <summary>A sign that sums up several effects tells of each of them.</summary>
    public static TooltipText ViewEffect(IVisualUnitData unit, ViewEffectType type, BattleNumbers numbers)
    {
        if (unit.ViewEffects == null || !unit.ViewEffects.TryGetValue(type, out var view)) return null;
        List<string> lines = [];
        if (view.ContributingEffects.Count == 0 && Terms.TryGet($"UnitEffects/{type}_Description", out var text)) lines.Add(text);
        // Effects of one family are told together, with how long the first of them lasts.
        foreach (var family in view.ContributingEffects.Where(part => unit.Effects?.ContainsKey(part.EffectId) == true).GroupBy(part => StaticBattleRules.Effect.GetBaseEffectType(unit.Effects[part.EffectId].Type)))
        {
            var first = unit.Effects[family.First().EffectId];
            List<string> does = [];
            HashSet<EffectType> told = [];
            foreach (var part in family.OrderBy(part => part.StatType != null))
            {
                var effect = unit.Effects[part.EffectId];
                if (!told.Add(effect.Type) && !StaticBattleRules.Effect.IsCumulative(effect.Type)) continue;
                if (part is { isStatModifier: true, StatType: { } stat }) does.Add(part.IsChain && stat == StatType.BlockChance ? ExtraBlock(unit, part) : Change(stat, part.StatValue));
                else AddEffect(does, unit, part.EffectId, effect, numbers);
            }
            AddLevel(does, family.Key, first.CurrentLevel);
            AddTurns(does, first.RemainingTurns);
            lines.Add(does.Count == 0 ? EffectName(first) : $"{EffectName(first)}: {string.Join(". ", does.Select(line => line.TrimEnd('.')))}.");
        }
        AddTurns(lines, view.RemainingTurns);
        return new(HudTexts.Get($"UnitEffects/{type}_Name"), lines);
    }

    /// <summary>A chance of its own beside the unit's.</summary>
    private static string ExtraBlock(IVisualUnitData unit, UnitViewEffectContributingEffect part) => HudTexts.Get(
        "UnitEffects/GenericBuff_Entry_Description_Block", ("BLOCK_CHANCE", part.StatValue.ToString()),
        ("BLOCK_DAMAGE", (unit.BlockDamageAdditionalValues?.TryGetValue(part.EffectId, out var own) == true ? own : unit.BlockDamage).ToString()));

    private static (string Name, string Description) Trait(UnitTrait trait) =>
        (HudTexts.Get($"Traits/{trait}_Name"), Terms.TryGet($"Traits/{trait}_Description", out var text) ? text : null);

    /// <summary>The ability that caused an effect names it where it has no name of its own.</summary>
    private static string EffectName(UnitEffectState effect)
    {
        var term = $"UnitEffects/{effect.Type}_Name";
        var source = effect.SourceAbility is { } ability ? ability.ActiveAbility?.ToString() ?? ability.TriggeredAbility?.ToString() : null;
        return !Terms.Has(term) && source != null && Terms.TryGet($"Abilities/{source}_Name", out var name) ? name : HudTexts.Get(term);
    }

    private static void AddEffect(List<string> lines, IVisualUnitData unit, EntityId id, UnitEffectState effect, BattleNumbers numbers)
    {
        if (!StaticBattleRules.Effect.IsStatModifierWithCustomDescription(effect.Type))
        {
            var found = false;
            foreach (var (stat, modifications) in unit.GetAllStatModifications())
            {
                if (modifications?.TryGetValue(id, out var value) != true || value == 0) continue;
                lines.Add(Change(stat, value));
                found = true;
            }
            if (found) return;
        }
        if (Terms.TryGet($"UnitEffects/{effect.Type}_Description", out var text)) lines.Add(numbers?.Describe(unit, id, effect, text) ?? text);
    }

    private static string Change(StatType stat, int value)
    {
        var isPercent = stat is StatType.BlockChance or StatType.CriticalChance or StatType.EvasionChance;
        return HudTexts.Get(
            (value < 0 ? "UnitEffects/GenericDebuff_Entry_Description" : "UnitEffects/GenericBuff_Entry_Description") + (isPercent ? "_Pct" : ""),
            ("Stat", HudTexts.Get(StatNameTerm(stat))), ("Amount", Math.Abs((long)value).ToString()));
    }

    private static string StatNameTerm(StatType stat) => "S/" + stat switch
    {
        StatType.Attack => "Damage",
        StatType.Armor or StatType.FixedArmor => "Armor",
        StatType.CriticalChance => "Crit_Chance",
        StatType.CriticalDamage => "Crit_Damage",
        StatType.ExtraHits => "Hits",
        _ => stat.ToString(),
    };

    private static void AddLevel(List<string> lines, EffectType type, int level)
    {
        if (!StaticBattleRules.Effect.HasLevel(type)) return;
        var own = $"UnitEffects/{type}_EffectLevel";
        lines.Add(HudTexts.Get(Terms.Has(own) ? own : "UnitEffects/EffectLevel", ("EffectLevel", level.ToString())));
    }

    private static void AddTurns(List<string> lines, int? turns)
    {
        if (turns is { } left) lines.Add(HudTexts.Get("UnitEffects/TurnsLeft", ("TURNS", left.ToString())));
    }

    private static void AddWeapons(List<string> lines, IVisualUnitData unit)
    {
        foreach (var weapon in unit.Weapons ?? [])
        {
            var hits = Math.Max(0, weapon.Hits + unit.GetExtraHitsModification(weapon.IsMelee));
            var piercing = (weapon.DamageProfile == null ? 0 : StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile, unit.Traits?.ToArray() ?? []))
                + (weapon.IsMelee ? unit.ExtraPierceMeleeModification : unit.ExtraPierceRangedModification);
            lines.Add(HudTexts.Get(
                weapon.IsMelee ? "UI/BattleHUD_Tooltip_Weapon_Melee" : "UI/BattleHUD_Tooltip_Weapon_Ranged", ("HITS", hits.ToString()),
                ("TYPE", HudTexts.Get($"UnitDetails/DamageProfile_{weapon.DamageProfileType}_Name")), ("RANGE", ((weapon.Range ?? 1) + unit.ExtraRange).ToString()), ("PIERCING", piercing.ToString())));
        }
    }

    private static TooltipText Stat(IVisualUnitData unit, string name, List<string> lines, params (OrderedDictionary<EntityId, int>, bool)[] modifications) =>
        Stat(unit, name, lines, null, modifications);

    private static TooltipText Stat(
        IVisualUnitData unit, string name, List<string> lines, StatOverrideData replacement, params (OrderedDictionary<EntityId, int>, bool)[] modifications)
    {
        lines.Add(HudTexts.Get("UI/Unit_Stat_Description_" + name));
        AddModifications(lines, unit, replacement, modifications);
        return new(HudTexts.Get("UI/Unit_" + name), lines);
    }

    private static string Amount(int now, int most) =>
        HudTexts.Get("UI/BattleHUD_Tooltip_Stat_Info", ("CURRENT_STAT", now.ToString()), ("MAX_STAT", most.ToString()));

    /// <summary>Whose effect has left the unit no longer counts.</summary>
    private static void AddModifications(
        List<string> lines, IVisualUnitData unit, StatOverrideData replacement, params (OrderedDictionary<EntityId, int> Amounts, bool IsPercent)[] modifications)
    {
        foreach (var (amounts, isPercent) in modifications)
            foreach (var (id, amount) in amounts ?? [])
                if (unit.Effects?.TryGetValue(id, out var effect) == true)
                    lines.Add(HudTexts.Get(
                        (amount < 0 ? "UI/Unit_Stat_Modification_Negative" : "UI/Unit_Stat_Modification_Positive") + (isPercent ? "_Pct" : ""),
                        ("EFFECT", EffectName(effect)), ("MOD", Math.Abs((long)amount).ToString())));
        if (replacement is { Value: { } value, EntityId: { } source } && unit.Effects?.TryGetValue(source, out var replacing) == true)
            lines.Add(HudTexts.Get("UI/Unit_Stat_Override", ("EFFECT", EffectName(replacing)), ("VALUE", value.ToString())));
    }
}
