using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Adds rows about a unit to a tooltip: its statistics, and the names of its abilities and traits, which can be tapped.</summary>
internal static class UnitRows
{
    private const int TraitFontSize = 28;

    /// <param name="describesTraits">Whether traits are described below their names, for tooltips that are read in peace.</param>
    public static DynamicTooltipDefinition AddUnit(this DynamicTooltipDefinition rows, IUnitModel unit, bool describesTraits = false)
    {
        var abilities = unit.GetAbilities();
        // Machines of war have no statistics, as they can't be attacked and act only by their abilities.
        return rows.AddClass(unit).AddUnit(unit.IsMachineOfWar() ? null : unit.GetStats(), unit.GetProperties().Traits, abilities.Select(ability => (ability.Id!, ability.IsActive)), id =>
            // For opponents' heroes and summoned units the configuration has to be asked from the ability, as the name alone brings no values.
            unit.GetAbilityConfig(id) is { Variables.Count: > 0 } or { Constants.Count: > 0 } ? unit.GetAbilityConfig(id) : unit.GetConfigOf(abilities.Find(ability => ability.Id == id)),
            describesTraits ? trait => text => KalnLocalization.Traits.TraitDescription(text, trait, unit.GetTraitAbilityConfig(trait)) : null);
    }

    /// <summary>Adds the unit's rank, level and power. Machines of war have no rank.</summary>
    public static DynamicTooltipDefinition AddStrength(this DynamicTooltipDefinition rows, IUnitModel unit) =>
        rows.Add(unit.IsMachineOfWar() ? new DynamicTooltipTrait(UnitTrait.MachineOfWar) : new DynamicTooltipSign(KalnVisuals.RankSprite(unit.GetRank()), KalnLocalization.Units.RankNameTerm(unit.GetRank())))
            .AddInfo(text => text.Show("UI/BattlePreviewPopup_EnemyTooltip_Power", ("LEVEL", unit.GetLevel()), ("POWER", Numbers.Write(unit.GetPower()))));

    /// <summary>Adds the unit's class and affinity with their bonuses.</summary>
    public static DynamicTooltipDefinition AddClass(this DynamicTooltipDefinition rows, IUnitModel unit)
    {
        var properties = unit.GetProperties();
        if (StaticBattleRules.Class.StrongAgainst(properties.Class) == null) return rows;
        rows.Add(new DynamicTooltipSign(KalnVisuals.AffinityClassSprite(properties.Affinity, properties.Class), KalnLocalization.Units.ClassNameTerm(properties.Class)));
        // The affinity is also shown because opposed units do more damage to this one.
        if (properties.Affinity != UnitAffinity.None) rows.AddInfo(KalnLocalization.Units.AffinityNameTerm(properties.Affinity));
        foreach (var bonus in (Words?[])[KalnLocalization.Units.ClassBonus(properties.Class), KalnLocalization.Units.AffinityBonus(properties.Class, properties.Affinity)])
            if (bonus is { } words) rows.AddDescription(words.On);
        return rows;
    }

    public static DynamicTooltipDefinition AddUnit(
        this DynamicTooltipDefinition rows, UnitStats? stats, ICollection<UnitTrait>? traits, IEnumerable<(string Id, bool IsActive)> abilities, Func<string, StatefulAbilityConfiguration?> findConfig,
        Func<UnitTrait, Action<Localize>>? describe = null, bool isBelowLine = true)
    {
        traits ??= [];
        isBelowLine &= stats == null;
        if (stats is { } numbers) rows.Add(new DynamicTooltipUnitStats(numbers, traits));
        List<IDynamicTooltipComponent> known = [.. from ability in abilities
            where ability.IsActive ? StaticBattleRules.ActiveAbility.IsPlayerUsable(ability.Id) : StaticBattleRules.TriggeredAbility.IsPlayerUsable(ability.Id)
            select new DynamicTooltipAbility(AbilityType.FromId(ability.Id, ability.IsActive), findConfig(ability.Id))];
        Add(Pieces.TermOf(KalnLocalization.Ui.BattlePreviewPopup_EnemyTooltip_Abilities));
        known = [];
        // A trait can come from the faction and from the unit itself, but is listed once.
        foreach (var trait in traits.Distinct().Where(trait => StaticBattleRules.Trait.IsPlayerFacing(trait, traits)))
        {
            known.Add(new DynamicTooltipTrait(trait));
            if (describe != null) known.Add(new DynamicTooltipDescription(describe(trait), TraitFontSize));
        }
        Add(Pieces.TermOf(KalnLocalization.Ui.BattlePreviewPopup_EnemyTooltip_Traits));
        return rows;

        void Add(string heading)
        {
            if (known.Count == 0) return;
            if (!isBelowLine) rows.AddSeparator();
            isBelowLine = false;
            rows.AddSubtitle(text => text.Show(heading));
            known.ForEach(row => rows.Add(row));
        }
    }
}
