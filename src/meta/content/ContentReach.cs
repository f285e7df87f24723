using KalnBattle;

namespace KalnMeta;

/// <summary>What the rules of battle know and no unit of the content can show.</summary>
public static class ContentReach
{
    /// <summary>Active abilities that no unit has and no other ability brings.</summary>
    public static List<ActiveAbilityType> FindUnusedActives(WrittenContent content)
    {
        var used = Units(content).SelectMany(unit => Parse<ActiveAbilityType>(unit.activeAbilities)).ToHashSet();
        foreach (var trait in Enum.GetValues<UnitTrait>()) if (StaticBattleRules.Trait.GetActiveAbility(trait) is { } brought) used.Add(brought);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>())
        {
            if (StaticBattleRules.TriggeredAbility.GetActiveThatShouldBeIncludedInConfig(type) is { } included) used.Add(included);
            if (StaticBattleRules.TriggeredAbility.GetCustomNormalAttack(type) is { } attack) used.Add(attack);
        }
        return [.. Enum.GetValues<ActiveAbilityType>().Distinct().Where(type => !used.Contains(type) && !IsLeftOut(content, type) && StaticBattleRules.ActiveAbility.IsActiveAbility(type)
            && StaticBattleRules.ActiveAbility.IsWhitelisted(type) && Registrations.All.Build(type) is not null and not NoneAbility)];
    }

    /// <summary>Passive abilities that no unit has and that belong to nothing else: a trait, a tile, an active ability, the battle itself.</summary>
    public static List<TriggeredAbilityType> FindUnusedPassives(WrittenContent content)
    {
        var used = Units(content).SelectMany(unit => Parse<TriggeredAbilityType>(unit.passiveAbilities)).Concat(content.Tiles.SelectMany(tile => tile.TriggeredAbilities)).ToHashSet();
        foreach (var type in Enum.GetValues<ActiveAbilityType>())
        {
            used.UnionWith(StaticBattleRules.ActiveAbility.GetDerivedTriggeredAbilities(type) ?? []);
            if (StaticBattleRules.ActiveAbility.GetPassiveHelperAbility(type) is { } helper) used.Add(helper);
        }
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) used.UnionWith(StaticBattleRules.TriggeredAbility.GetDerivedEnvironmentAbilities(type) ?? []);
        foreach (var trait in Enum.GetValues<DamageTrait>()) used.UnionWith(StaticBattleRules.DamageTrait.GetDamageTraitAbilities());
        return [.. Enum.GetValues<TriggeredAbilityType>().Distinct().Where(type => !used.Contains(type) && !IsLeftOut(content, type) && StaticBattleRules.TriggeredAbility.IsWhitelisted(type)
            && !StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) && !StaticBattleRules.TriggeredAbility.IsPowerUp(type) && !StaticBattleRules.Trait.IsTriggeredAbilityFromTrait(type)
            && Registrations.All.Build(type) is not null)];
    }

    public static List<UnitTrait> FindUnusedTraits(WrittenContent content)
    {
        var used = Units(content).SelectMany(unit => unit.traits ?? []).Concat(content.Config.units.factions.Values.SelectMany(faction => faction.traits ?? [])).ToHashSet();
        return [.. Enum.GetValues<UnitTrait>().Distinct().Where(trait => !used.Contains(trait) && trait != UnitTrait.UNKNOWN && !IsLeftOut(content, trait))];
    }

    /// <summary>Effects of abilities and traits that nothing in the content brings into play.</summary>
    public static List<EffectType> FindUnusedEffects(WrittenContent content)
    {
        var actives = FindUnusedActives(content).ToHashSet();
        var passives = FindUnusedPassives(content).ToHashSet();
        var traits = FindUnusedTraits(content).ToHashSet();
        return [.. Enum.GetValues<EffectType>().Distinct().Where(type => !IsLeftOut(content, type) && Registrations.All.Build(type) is { } effect
            && (effect.SourceAbility?.ActiveAbility is { } active && actives.Contains(active) || effect.SourceAbility?.TriggeredAbility is { } passive && passives.Contains(passive)
                || effect.SourceTrait is { } trait && traits.Contains(trait)))];
    }

    static bool IsLeftOut(WrittenContent content, Enum type) => type.ToString() is var name && (name is "None" || name.StartsWith("Test") || content.Files.LeftOut.ContainsKey(name));

    static IEnumerable<BaseUnitConfigDto> Units(WrittenContent content) =>
        content.Config.units is var units ? [.. units.lineup.Values, .. units.npc.Values, .. units.summons.Values] : [];

    static IEnumerable<T> Parse<T>(List<string>? names) where T : struct, Enum => (names ?? []).Select(Enum.Parse<T>);
}
