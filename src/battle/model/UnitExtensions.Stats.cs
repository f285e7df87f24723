/*
 * Turns a StatType into the component that holds it, then reads or changes the value there.
 * Reading and ApplyStatModifier look in the same order: StatComponentOf first, then
 * FillUpStatComponentOf, then the few stats kept in the base unit component or in the ability
 * components. BlockChance and BlockDamage can also be reached through MultiValueStatComponentOf,
 * where a value is added, found and removed by the id of its source. The class holds no state of
 * its own; what changes lives in the entity's components and abilities. The methods for update
 * tags flatten that state into integers for the output, with booleans as 1 and 0.
 */
namespace KalnBattle;

/// <summary>Reads the stats of units and machines, and changes them.</summary>
public static partial class UnitExtensions
{
    /// <summary>The value of a unit's or machine's stat; 0 for any other entity, and for a stat that machines do not have.</summary>
    /// <param name="entityId">The source whose modification or override is read, for the parts that have one for each source.</param>
    public static int GetStat(this IEntity unit, StatType statType, StatPart statPart, EntityId? entityId = null)
    {
        // Without this check, a tile asked for DamageType would reach the switch below, which
        // relies on a base unit component being there.
        if (!unit.IsActor()) return 0;
        if (StatComponentOf(unit, statType) is { } stat)
        {
            // These two stats are read without a source, so the caller gets the same value
            // whichever entity id it passes.
            var source = statType is StatType.ExtraRange or StatType.ExtraMaxDamage ? null : entityId;
            return stat.GetStatPart(statPart, source);
        }
        // Reached when the stat is not in the first table, or when the entity lacks its component.
        if (FillUpStatComponentOf(unit, statType) is { } fillUp) return fillUp.GetStatPart(statPart, entityId);
        // What is left is either kept outside the stat components or has no component on this
        // entity. A machine without an AttackComponent gets 0 for Attack, while
        // PassiveAbilityLevel throws, because ability levels belong to single abilities and have
        // no one value to return.
        return statType switch
        {
            StatType.DamageType => (int)unit.GetBaseUnitComponent()!.DamageType,
            StatType.TurnsStarted => unit.GetBaseUnitComponent()!.StartedTurns,
            _ => IsHeldByComponent(statType) ? 0 : throw new NotImplementedException(statType.ToString()),
        };
    }

    /// <summary>The range added to that of the unit's weapons. Modifications of the stat Range, which holds for units without weapons, count too.</summary>
    public static int GetExtraRange(this IEntity unit) => unit.GetStat(StatType.ExtraRange, StatPart.Current) + unit.GetStat(StatType.Range, StatPart.Modification);

    /// <inheritdoc cref="GetStat(IEntity, StatType, StatPart, EntityId?)"/>
    public static int GetStat(this IEntity unit, Stat stat, EntityId? entityId = null) => unit.GetStat(stat.Type, stat.Part, entityId);

    /// <summary>The component of a stat; null for stats that fill up, and for those without a component.</summary>
    public static StatComponent? GetStatComponent(this IEntity unit, StatType statType) =>
        unit.IsActor() ? StatComponentOf(unit, statType) : null;

    /// <summary>The component of a stat that fills up; null for other stats.</summary>
    public static FillUpStatComponent? GetFillUpStatComponent(this IEntity unit, StatType statType) =>
        unit.IsActor() ? FillUpStatComponentOf(unit, statType) : null;

    /// <summary>
    /// Gives the override that the stat's component holds for the source, or null when the entity
    /// is no actor or lacks the component. DamageType and TurnsStarted throw here although GetStat
    /// can read them, since they are plain values without a component that could hold an override.
    /// </summary>
    public static StatOverride? GetStatOverride(this IEntity unit, StatType statType, EntityId? entityId = null)
    {
        if (!unit.IsActor()) return null;
        if (StatComponentOf(unit, statType) is { } stat) return stat.GetOverride(entityId);
        if (FillUpStatComponentOf(unit, statType) is { } fillUp) return fillUp.GetOverride(entityId);
        return IsHeldByComponent(statType) ? null : throw new NotImplementedException(statType.ToString());
    }

    /// <summary>All values of the stat. The next call for the same unit and stat overwrites the list.</summary>
    public static List<MultiValueStatEntry> GetMultiValueStat(this IEntity unit, StatType statType) =>
        MultiValueStatComponentOf(unit, statType).GetAllValues();

    /// <summary>
    /// Looks up the value that one source gave to the stat. GetBlockDamageForBlockChance depends on
    /// null for a source without an entry, and then falls back to the default entry. Stats other
    /// than BlockChance and BlockDamage throw.
    /// </summary>
    public static MultiValueStatEntry? GetMultiValueStatEntry(this IEntity unit, StatType statType, EntityId id) =>
        MultiValueStatComponentOf(unit, statType).GetValueByEntity(id);

    /// <summary>
    /// The entry that belongs to the unit itself and not to another source; it serves as the
    /// fallback when a source has none. Only BlockChance and BlockDamage are accepted.
    /// </summary>
    public static MultiValueStatEntry GetMultiValueStatDefaultEntry(this IEntity unit, StatType statType) =>
        MultiValueStatComponentOf(unit, statType).GetDefaultEntry();

    /// <summary>The damage that a block stops: that of the source that grants the chance, or else the unit's own.</summary>
    public static int GetBlockDamageForBlockChance(this IEntity unit, MultiValueStatEntry blockChance) =>
        (unit.GetMultiValueStatEntry(StatType.BlockDamage, blockChance.Id) ?? unit.GetMultiValueStatDefaultEntry(StatType.BlockDamage)).Value;

    /// <summary>
    /// Applies the modifiers one by one in list order, so a later one works on the result of those
    /// before it. If one throws, the earlier ones stay applied.
    /// </summary>
    public static void ApplyStatModifiers(this IEntity unit, IReadOnlyList<StatModifier> modifiers)
    {
        for (var i = 0; i < modifiers.Count; i++) unit.ApplyStatModifier(modifiers[i]);
    }

    /// <summary>
    /// Hands the modifier to whatever holds the stat; entities that are neither unit nor machine
    /// are skipped silently. It is stricter than GetStat: where the entity lacks the stat's
    /// component, reading gives 0, but a modifier falls through to the default case and throws.
    /// TurnsStarted throws as well, so it can be read but not modified.
    /// </summary>
    public static void ApplyStatModifier(this IEntity unit, StatModifier modifier)
    {
        if (!unit.IsActor()) return;
        var statType = modifier.Stat.Type;
        if (StatComponentOf(unit, statType) is { } stat)
        {
            // A stationary unit ignores changes to its movement. The return below must stay
            // outside this condition, or the ignored modifier would run on into the switch and
            // throw.
            if (statType != StatType.Movement || !unit.HasTrait(UnitTrait.Stationary)) stat.ApplyModifier(modifier, unit.Id);
            return;
        }
        if (FillUpStatComponentOf(unit, statType) is { } fillUp)
        {
            // Unlike the components above, these take no unit id with the modifier.
            fillUp.ApplyModifier(modifier);
            return;
        }
        switch (statType)
        {
            case StatType.DamageType:
                // The value replaces the damage type whatever part the modifier names. The cast
                // does not check that the number is a defined DamageType.
                unit.GetBaseUnitComponent()!.DamageType = (DamageType)modifier.Value;
                break;
            case StatType.PassiveAbilityLevel:
                // Passes the value on for all triggered abilities at once, without looking at the
                // modifier's part. A unit without triggered abilities is left as it is.
                if (unit.TryGetComponent(out TriggeredAbilityComponent? levels)) levels.SetAbilityLevelForAll(modifier.Value);
                break;
            case StatType.PassiveAbilityVariableMultiplierPercentage:
                if (unit.TryGetComponent(out TriggeredAbilityComponent? multipliers))
                    multipliers.SetAbilityVariableMultiplierPercentageForAll(modifier.Value);
                break;
            // Both stats share one path, and ApplyAbilityModifier tells them apart by the stat
            // type. Regular attacks are active abilities too, but are left out, so their level and
            // multiplier stay unchanged.
            case StatType.ActiveAbilityLevel:
            case StatType.ActiveAbilityVariableMultiplierPercentage:
                if (!unit.TryGetComponent(out ActiveAbilityComponent? active)) break;
                foreach (var ability in active.Abilities)
                    if (!StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName))
                        ApplyAbilityModifier(ability, modifier);
                break;
            default:
                throw new NotImplementedException(statType.ToString());
        }
    }

    /// <summary>
    /// Adds the entries in list order; each may concern a different stat and source.
    /// </summary>
    public static void AddMultiValueStatEntry(this IEntity unit, IReadOnlyList<MultiValueStatChangeEntry> entries)
    {
        for (var i = 0; i < entries.Count; i++) unit.AddMultiValueStatEntry(entries[i]);
    }

    /// <summary>
    /// The entry must carry an entity id, as the value is filed under it; a missing id throws. The
    /// same id is needed later to remove the value.
    /// </summary>
    public static void AddMultiValueStatEntry(this IEntity unit, MultiValueStatChangeEntry entry) =>
        MultiValueStatComponentOf(unit, entry.StatType).AddValue(entry.EntityId!.Value, entry.Value);

    public static void RemoveMultiValueStatEntry(this IEntity unit, IReadOnlyList<MultiValueStatChangeEntry> entries)
    {
        for (var i = 0; i < entries.Count; i++) unit.RemoveMultiValueStatEntry(entries[i]);
    }

    /// <summary>
    /// Finds the value by stat and entity id alone; the entry's own value is not compared. The
    /// entry that was used for adding can therefore be passed again unchanged.
    /// </summary>
    public static void RemoveMultiValueStatEntry(this IEntity unit, MultiValueStatChangeEntry entry) =>
        MultiValueStatComponentOf(unit, entry.StatType).RemoveValue(entry.EntityId!.Value);

    /// <summary>
    /// True as soon as one point of health is missing. An entity without a HealthComponent reads as
    /// 0 missing and so counts as undamaged.
    /// </summary>
    public static bool IsDamagedUnit(this IEntity unit) => unit.GetStat(StatType.Health, StatPart.Missing) > 0;

    /// <summary>
    /// An entity without the component counts as a single member, so callers can multiply or divide
    /// by the result for those.
    /// </summary>
    public static int GetNumberOfMembers(this IEntity unit) =>
        unit.TryGetComponent(out NumberOfMembersComponent? members) ? members.RemainingValue : 1;

    /// <summary>
    /// Here and in the next two methods the type is checked first, because GetComponent is meant
    /// for a component that must be there. Machines therefore give false.
    /// </summary>
    public static bool HasShield(this IEntity unit) => unit.IsUnit() && unit.GetComponent<ShieldComponent>().HasShield;
    public static bool HasEnemyShield(this IEntity unit) => unit.IsUnit() && unit.GetComponent<ShieldComponent>().HasEnemyShield;
    public static bool HasHealBlockers(this IEntity unit) => unit.IsUnit() && unit.GetComponent<HealthComponent>().HealBlockers.Count > 0;

    /// <summary>All stats of a unit for the output stream; empty for other entities.</summary>
    public static OrderedDictionary<TagKey, int> GetFullStateUpdateTags(this IEntity unit)
    {
        if (!unit.IsUnit()) return [];
        var health = unit.GetComponent<HealthComponent>();
        var armor = unit.GetComponent<ArmorComponent>();
        var shield = unit.GetComponent<ShieldComponent>();
        var members = unit.GetComponent<NumberOfMembersComponent>();
        var abilities = unit.GetComponent<TriggeredAbilityComponent>();
        // Any one of these three turns off the death animation on hit: the tag below is the
        // negation, so it is 1 only for a unit with none of them.
        var keepsDyingQuiet = unit.HasTrait(UnitTrait.FinalJustice) ||
            abilities.HasAbility(TriggeredAbilityType.FinalJustice) || abilities.HasAbility(TriggeredAbilityType.Bounce);
        // The maximum and the remaining value go out as separate tags: a unit with 40 of 100
        // health sends 100 as MaxHealth and 40 as InitRemainingHealth. The dictionary keeps the
        // order in which the entries are written here.
        return new()
        {
            { TagKey.UnitStats_MaxHealth, health.CurrentMaximumValue },
            { TagKey.UnitStats_MaxArmor, armor.CurrentMaximumValue },
            { TagKey.UnitStats_MaxShield, shield.CurrentMaximumValue },
            { TagKey.UnitStats_MaxMembers, members.CurrentMaximumValue },
            { TagKey.UnitStats_FixedArmor, unit.GetComponent<FixedArmorComponent>().CurrentValue },
            { TagKey.UnitStats_InitRemainingHealth, health.RemainingValue },
            { TagKey.UnitStats_InitRemainingArmor, armor.RemainingValue },
            { TagKey.UnitStats_InitRemainingShield, shield.RemainingValue },
            { TagKey.UnitStats_InitAliveMembers, members.RemainingValue },
            { TagKey.UnitStats_Attack, unit.GetComponent<AttackComponent>().CurrentValue },
            { TagKey.UnitStats_Range, unit.GetComponent<RangeComponent>().CurrentValue },
            { TagKey.UnitStats_Movement, unit.GetComponent<MovementComponent>().CurrentValue },
            { TagKey.UnitStats_BlockChance, unit.GetComponent<BlockChanceComponent>().CurrentValue },
            { TagKey.UnitStats_BlockDamage, unit.GetComponent<BlockDamageComponent>().CurrentValue },
            { TagKey.UnitStats_CritChance, unit.GetComponent<CritChanceComponent>().CurrentValue },
            { TagKey.UnitStats_CritDamage, unit.GetComponent<CritDamageComponent>().CurrentValue },
            { TagKey.UnitStats_TurnFinished, ToTag(unit.HasFlag(UnitFlag.TurnFinished)) },
            { TagKey.UnitStats_IsPlayDeathAnimationOnHit, ToTag(!keepsDyingQuiet) },
        };
    }

    /// <summary>The state of a machine for the output stream; empty for other entities.</summary>
    public static OrderedDictionary<TagKey, int> GetFullMachineStateUpdateTags(this IEntity machine) =>
        machine.IsMachine() ? new() { { TagKey.UnitStats_TurnFinished, ToTag(machine.HasFlag(UnitFlag.TurnFinished)) } } : [];

    /// <summary>
    /// The full state of one active ability. An ability without a cooldown value is sent as 0
    /// remaining turns, so the reader of the tags cannot tell it from one whose cooldown is at 0.
    /// </summary>
    public static OrderedDictionary<TagKey, int> GetFullStateUpdateTags(this ActiveAbility activeAbility)
    {
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.UnitStats_ActiveAbility_Id, (int)activeAbility.AbilityName },
            { TagKey.UnitStats_ActiveAbility_Level, activeAbility.AbilityState.Level.GetValue() },
            { TagKey.UnitStats_ActiveAbility_VariableMultiplierPercentage, activeAbility.AbilityState.VariableMultiplierPercentage },
            { TagKey.UnitStats_ActiveAbility_CanStillBeUsed, ToTag(activeAbility.CanStillBeUsed) },
            { TagKey.UnitStats_ActiveAbility_RemainingCooldownTurns, activeAbility.RemainingCooldownTurns ?? 0 },
            { TagKey.UnitStats_ActiveAbility_IsDisabled, ToTag(activeAbility.IsDisabled) },
        };
        // Both ammunition tags are left out when the ability has no ammunition cost. A cost of 0
        // is still a cost here and is sent.
        if (activeAbility.AmmoCost is { } ammoCost)
        {
            // The keys of the ammunition say "triggered", yet only active abilities have any.
            tags.Add(TagKey.UnitStats_TriggeredAbility_AmmoCost, ammoCost);
            tags.Add(TagKey.UnitStats_TriggeredAbility_EnoughAmmo, ToTag(activeAbility.HasEnoughAmmo));
        }
        return tags;
    }

    /// <summary>
    /// The state of one triggered ability. If the component does not have it, the tags are still
    /// built, with the given id and the values of a default state.
    /// </summary>
    public static OrderedDictionary<TagKey, int> GetFullStateUpdateTags(this TriggeredAbilityComponent component, TriggeredAbilityType triggeredAbility)
    {
        var state = component.GetAbilityState(triggeredAbility) ?? default;
        return new()
        {
            { TagKey.UnitStats_TriggeredAbility_Id, (int)triggeredAbility },
            { TagKey.UnitStats_TriggeredAbility_Level, state.Level.GetValue() },
            { TagKey.UnitStats_TriggeredAbility_VariableMultiplierPercentage, state.VariableMultiplierPercentage },
        };
    }

    /// <summary>
    /// Tells a missing component, which reads as 0 or null, from a stat that the caller cannot read
    /// at all, which throws. Numbers outside the enum are rejected too. A new StatType counts as
    /// held by a component unless it is listed here, so forgetting to add it to the tables below
    /// makes it read as 0 without an error.
    /// </summary>
    private static bool IsHeldByComponent(StatType statType) => Enum.IsDefined(statType) && statType is not
        (StatType.DamageType or StatType.TurnsStarted or StatType.PassiveAbilityLevel or StatType.PassiveAbilityVariableMultiplierPercentage
        or StatType.ActiveAbilityLevel or StatType.ActiveAbilityVariableMultiplierPercentage);

    private static int ToTag(bool value) => value ? 1 : 0;

    /// <summary>
    /// Null means either that the stat is not in this table or that the entity lacks the component;
    /// callers then try the next place. This table is asked first, so a stat listed here is not
    /// looked up among those that fill up.
    /// </summary>
    private static StatComponent? StatComponentOf(IEntity unit, StatType statType) => statType switch
    {
        StatType.Attack => Find<AttackComponent>(unit),
        StatType.Movement => Find<MovementComponent>(unit),
        StatType.Range => Find<RangeComponent>(unit),
        StatType.Defense => Find<DefenseComponent>(unit),
        StatType.BlockChance => Find<BlockChanceComponent>(unit),
        StatType.BlockDamage => Find<BlockDamageComponent>(unit),
        StatType.CriticalChance => Find<CritChanceComponent>(unit),
        StatType.CriticalDamage => Find<CritDamageComponent>(unit),
        StatType.EvasionChance => Find<EvasionChanceComponent>(unit),
        StatType.FixedArmor => Find<FixedArmorComponent>(unit),
        StatType.ExtraHits => Find<ExtraHitsComponent>(unit),
        StatType.ExtraPierceMelee => Find<ExtraPierceMeleeComponent>(unit),
        StatType.ExtraPierceRanged => Find<ExtraPierceRangedComponent>(unit),
        StatType.ExtraHitsMelee => Find<ExtraHitsMeleeComponent>(unit),
        StatType.ExtraRange => Find<ExtraRangeComponent>(unit),
        StatType.ExtraMaxDamage => Find<ExtraMaxDamageComponent>(unit),
        _ => null,
    };

    /// <summary>
    /// The stats that have a remaining value besides their maximum, such as health. Null has the
    /// same two meanings as in StatComponentOf.
    /// </summary>
    private static FillUpStatComponent? FillUpStatComponentOf(IEntity unit, StatType statType) => statType switch
    {
        StatType.Armor => Find<ArmorComponent>(unit),
        StatType.Health => Find<HealthComponent>(unit),
        StatType.Shield => Find<ShieldComponent>(unit),
        StatType.NumberOfMembers => Find<NumberOfMembersComponent>(unit),
        _ => null,
    };

    private static T? Find<T>(IEntity unit) where T : BaseComponent => unit.TryGetComponent(out T? component) ? component : null;

    /// <summary>
    /// Throws for stats that hold a single value, where the lookups above return null. The two
    /// components are the same ones that StatComponentOf finds, so both ways lead to the same data.
    /// </summary>
    private static MultiValueStatComponent MultiValueStatComponentOf(IEntity unit, StatType statType) => statType switch
    {
        StatType.BlockChance => unit.GetComponent<BlockChanceComponent>(),
        StatType.BlockDamage => unit.GetComponent<BlockDamageComponent>(),
        _ => throw new NotImplementedException(statType.ToString()),
    };

    /// <summary>
    /// Changes the level or the multiplier of one ability, as the modifier's stat type says.
    /// Current, Override and RemoveOverride are supported; other parts throw.
    /// </summary>
    private static void ApplyAbilityModifier(ActiveAbility ability, StatModifier modifier)
    {
        var isLevel = modifier.Stat.Type == StatType.ActiveAbilityLevel;
        switch (modifier.Stat.Part)
        {
            case StatPart.Current when isLevel:
                ability.SetLevel(modifier.Value);
                break;
            // Only the multiplier gets here, because the case above has already taken the level.
            case StatPart.Current:
                ability.SetVariableMultiplierPercentage(modifier.Value);
                break;
            case StatPart.Override:
                // An override replaces level and multiplier together, so the one that is not being
                // changed is copied from the present state. With level 3 and multiplier 100,
                // overriding the level with 5 stores 5 and 100.
                var state = ability.AbilityState;
                ability.OverrideAbilityState = isLevel
                    ? new(modifier.Value, state.VariableMultiplierPercentage)
                    : new(state.Level, modifier.Value);
                break;
            case StatPart.RemoveOverride:
                // Drops the whole override, so removing that of the level also ends that of the
                // multiplier, and the other way round.
                ability.OverrideAbilityState = null;
                break;
            default:
                throw new NotImplementedException(modifier.Stat.Part.ToString());
        }
    }
}
