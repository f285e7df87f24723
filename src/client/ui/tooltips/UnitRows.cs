using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What tooltips tell of a unit: its numbers, and by name what it can do and what it is. The names tell more.</summary>
internal static class UnitRows
{
    private const int TraitFontSize = 28;

    /// <param name="describesTraits">For whom there is time to read: what they mean stands below their names.</param>
    public static DynamicTooltipDefinition AddUnit(this DynamicTooltipDefinition rows, IUnitModel unit, bool describesTraits = false)
    {
        var abilities = unit.GetAbilities();
        // Nobody can strike a machine of war, and it strikes only by its abilities.
        return rows.AddClass(unit).AddUnit(unit.IsMachineOfWar() ? null : unit.GetStats(), unit.GetProperties().Traits, abilities.Select(ability => (ability.Id!, ability.IsActive)), id =>
            // Opponents' heroes and summoned units have no numbers under the name alone.
            unit.GetAbilityConfig(id) is { Variables.Count: > 0 } or { Constants.Count: > 0 } ? unit.GetAbilityConfig(id) : unit.GetConfigOf(abilities.Find(ability => ability.Id == id)),
            describesTraits ? trait => text => KalnLocalization.Traits.TraitDescription(text, trait, unit.GetTraitAbilityConfig(trait)) : null);
    }

    /// <summary>Its rank, which machines of war do not have, its level and its power.</summary>
    public static DynamicTooltipDefinition AddStrength(this DynamicTooltipDefinition rows, IUnitModel unit) =>
        rows.Add(unit.IsMachineOfWar() ? new DynamicTooltipTrait(UnitTrait.MachineOfWar) : new DynamicTooltipSign(KalnVisuals.RankSprite(unit.GetRank()), KalnLocalization.Units.RankNameTerm(unit.GetRank())))
            .AddInfo(text => text.Show("UI/BattlePreviewPopup_EnemyTooltip_Power", ("LEVEL", unit.GetLevel()), ("POWER", Numbers.Write(unit.GetPower()))));

    /// <summary>Whom it strikes harder, and what it is to those who strike it.</summary>
    public static DynamicTooltipDefinition AddClass(this DynamicTooltipDefinition rows, IUnitModel unit)
    {
        var properties = unit.GetProperties();
        if (StaticBattleRules.Class.StrongAgainst(properties.Class) == null) return rows;
        rows.Add(new DynamicTooltipSign(KalnVisuals.AffinityClassSprite(properties.Affinity, properties.Class), KalnLocalization.Units.ClassNameTerm(properties.Class)));
        // Others strike it harder for that.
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
        // Some have one of their people and by themselves.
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
