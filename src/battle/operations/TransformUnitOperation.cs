/*
 * Changes a unit's stats in battle, moves units and whole players to another rarity, and derives a
 * squad's member count from its health. TransformUnitOperation applies a list of modifiers first
 * and then builds the published tags, reading many values back from the unit; two static tables
 * decide which tags and which event a stat has. The rarity change of a unit sends new base values
 * through Processor.TransformUnit, restores the share of health with a second call, and then
 * updates ability levels and effects. The rarity change of a player passes its heroes on one by
 * one.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Changes a unit's stats, and publishes the changes.</summary>
public sealed class TransformUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>Published in place of a value that was removed.</summary>
    private const int Missing = int.MinValue;

    /// <summary>The tags under which a stat is published (0 for none), and the event raised when it changes.</summary>
    public readonly record struct StatTags(
        TagKey CurrentKey, TagKey MaxKey = 0, TagKey ModificationKey = 0, TagKey ModificationChangeKey = 0, TagKey ModificationEntityKey = 0,
        TagKey OverrideKey = 0, TagKey OverrideEntityKey = 0, TagKey OverrideIsModifiableKey = 0, EventTriggerType? EventTriggerType = null);

    /// <summary>The stats that fill up.</summary>
    private static readonly Dictionary<StatType, StatTags> _fillStatTransformConfig = new()
    {
        [StatType.Health] = new(
            TagKey.UnitStats_RemainingHealth, TagKey.UnitStats_MaxHealth, TagKey.UnitStats_MaxHealth_Modification,
            TagKey.UnitStats_MaxHealth_Modification_Change, TagKey.UnitStats_MaxHealth_Modification_Entity, EventTriggerType: EventTriggerType.HealthChanged),
        [StatType.Armor] = new(
            TagKey.UnitStats_RemainingArmor, TagKey.UnitStats_MaxArmor, TagKey.UnitStats_MaxArmor_Modification,
            TagKey.UnitStats_MaxArmor_Modification_Change, TagKey.UnitStats_MaxArmor_Modification_Entity, EventTriggerType: EventTriggerType.ArmorChanged),
        [StatType.Shield] = new(TagKey.UnitStats_RemainingShield, TagKey.UnitStats_MaxShield, EventTriggerType: EventTriggerType.ShieldChanged),
    };

    /// <summary>The stats that can be modified.</summary>
    public static readonly Dictionary<StatType, StatTags> ModStatTransformConfigs = new()
    {
        [StatType.Attack] = new(
            TagKey.UnitStats_Attack, 0, TagKey.UnitStats_Attack_Modification, TagKey.UnitStats_Attack_Modification_Change,
            TagKey.UnitStats_Attack_Modification_Entity, TagKey.UnitStats_Attack_Override, TagKey.UnitStats_Attack_Override_Entity,
            TagKey.UnitStats_Attack_Override_IsModifiable, EventTriggerType.AttackChanged),
        [StatType.Movement] = new(
            TagKey.UnitStats_Movement, 0, TagKey.UnitStats_Movement_Modification, TagKey.UnitStats_Movement_Modification_Change,
            TagKey.UnitStats_Movement_Modification_Entity, TagKey.UnitStats_Movement_Override, TagKey.UnitStats_Movement_Override_Entity,
            TagKey.UnitStats_Movement_Override_IsModifiable),
        [StatType.Range] = new(
            TagKey.UnitStats_Range, 0, TagKey.UnitStats_Range_Modification, TagKey.UnitStats_Range_Modification_Change,
            TagKey.UnitStats_Range_Modification_Entity),
        [StatType.BlockChance] = new(
            TagKey.UnitStats_BlockChance, 0, TagKey.UnitStats_BlockChance_Modification, TagKey.UnitStats_BlockChance_Modification_Change,
            TagKey.UnitStats_BlockChance_Modification_Entity, TagKey.UnitStats_BlockChance_Override, TagKey.UnitStats_BlockChance_Override_Entity,
            TagKey.UnitStats_BlockChance_Override_IsModifiable),
        [StatType.BlockDamage] = new(
            TagKey.UnitStats_BlockDamage, 0, TagKey.UnitStats_BlockDamage_Modification, TagKey.UnitStats_BlockDamage_Modification_Change,
            TagKey.UnitStats_BlockDamage_Modification_Entity),
        [StatType.CriticalChance] = new(
            TagKey.UnitStats_CritChance, 0, TagKey.UnitStats_CritChance_Modification, TagKey.UnitStats_CritChance_Modification_Change,
            TagKey.UnitStats_CritChance_Modification_Entity),
        [StatType.CriticalDamage] = new(
            TagKey.UnitStats_CritDamage, 0, TagKey.UnitStats_CritDamage_Modification, TagKey.UnitStats_CritDamage_Modification_Change,
            TagKey.UnitStats_CritDamage_Modification_Entity),
        [StatType.DamageType] = new(TagKey.UnitStats_Damage_Type),
        [StatType.FixedArmor] = new(
            TagKey.UnitStats_FixedArmor, 0, TagKey.UnitStats_FixedArmor_Modification, TagKey.UnitStats_FixedArmor_Modification_Change,
            TagKey.UnitStats_FixedArmor_Modification_Entity),
        [StatType.ExtraHits] = Extra(
            TagKey.UnitStats_ExtraHits_Modification, TagKey.UnitStats_ExtraHits_Modification_Change, TagKey.UnitStats_ExtraHits_Modification_Entity),
        [StatType.ExtraHitsMelee] = Extra(
            TagKey.UnitStats_ExtraHitsMelee_Modification, TagKey.UnitStats_ExtraHitsMelee_Modification_Change,
            TagKey.UnitStats_ExtraHitsMelee_Modification_Entity),
        [StatType.ExtraPierceMelee] = Extra(
            TagKey.UnitStats_ExtraPierceMelee_Modification, TagKey.UnitStats_ExtraPierceMelee_Modification_Change,
            TagKey.UnitStats_ExtraPierceMelee_Modification_Entity),
        [StatType.ExtraPierceRanged] = Extra(
            TagKey.UnitStats_ExtraPierceRanged_Modification, TagKey.UnitStats_ExtraPierceRanged_Modification_Change,
            TagKey.UnitStats_ExtraPierceRanged_Modification_Entity),
        [StatType.ExtraRange] = Extra(
            TagKey.UnitStats_ExtraRange_Modification, TagKey.UnitStats_ExtraRange_Modification_Change, TagKey.UnitStats_ExtraRange_Modification_Entity),
        [StatType.ExtraMaxDamage] = Extra(
            TagKey.UnitStats_ExtraMaxDamage_Modification, TagKey.UnitStats_ExtraMaxDamage_Modification_Change,
            TagKey.UnitStats_ExtraMaxDamage_Modification_Entity),
    };

    /// <summary>The tags of a stat that consists of modifications only. Its value is published under the tag of the modification.</summary>
    private static StatTags Extra(TagKey modification, TagKey change, TagKey entity) => new(modification, 0, modification, change, entity);

    /// <param name="statModifiers">The changes. An entry is reduced where the unit can't take the whole modification.</param>
    /// <param name="isHidden">Whether the modification is hidden from the player.</param>
    public void Execute(IEntity unit, List<StatModifier> statModifiers, bool isHidden)
    {
        if (unit == null)
        {
            Logger.Log("TransformUnitOperation: Trying to Transform a unit that isn't there", LogTopic.BattleLogic, LogLevel.Warning);
            return;
        }
        // Read before anything changes, because the end of the method records a kill when the unit
        // went from alive to dead. Modifiers for a unit that is dead already record none.
        var wasDead = unit.IsDead(State);
        // The reduced value replaces the entry in the caller's own list, so the caller can see how
        // much was accepted. If the component can take only 5 of a modification of 8, the entry
        // becomes 5. Other parts, and stats for which GetStatComponent gives null, stay as they
        // are. This must come before ApplyStatModifiers, which works with the reduced list.
        for (var i = 0; i < statModifiers.Count; i++)
            if (statModifiers[i] is { Stat.Part: StatPart.Modification } modifier && unit.GetStatComponent(modifier.Stat.Type) is { } component)
                statModifiers[i] = modifier with { Value = component.ModificationThatCanBeAdded(modifier.Value) };
        unit.ApplyStatModifiers(statModifiers);
        // A simulation stops here: the stats have changed, but nothing is published, no ability is
        // evaluated and no kill is recorded.
        if (State.InSimulationMode) return;

        // All modifiers of one call share this dictionary and go out as one step. A tag written
        // twice keeps the later value: Health Initial 100 followed by Health Current 40 publishes
        // 100 as the maximum and 40 as the remaining health.
        var tags = new OrderedDictionary<TagKey, int> { { TagKey.UnitStats_Transformed, 1 } };
        if (isHidden) tags.Add(TagKey.UnitStats_Modification_Hidden, 1);
        // Being a set, it holds an event once even if several modifiers ask for it, so Health
        // Initial and Health Current together evaluate HealthChanged a single time.
        var triggers = new OrderedSet<EventTriggerType>();
        // Runs after the whole list is applied, so totals read from the unit are final even for
        // the first modifier.
        foreach (var modifier in statModifiers) AddTags(tags, triggers, unit, modifier);
        Events.Action(StepType.ChangeStats, unit.Id, tags);

        // A new base value shifts percentage amounts that no modifier in the list mentions. They
        // follow in steps of their own, after the step that carries the base value.
        foreach (var modifier in statModifiers)
            if (modifier.Stat.Part == StatPart.Initial) PublishMultipliers(unit, modifier.Stat.Type);

        foreach (var trigger in triggers) Processor.EvaluateAbilities(unit, unit, unit, trigger, null);
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        // Checked after the abilities and the effect refresh, so that a death they cause counts as
        // well as one caused by the modifiers.
        if (!wasDead && unit.IsDead(State)) Processor.RecordKill(unit, unit, null);
    }

    /// <summary>
    /// Translates one applied modifier into tags and at most one event. Part of the values come
    /// from the modifier and part from the unit, so the modifiers must have been applied before.
    /// </summary>
    private static void AddTags(OrderedDictionary<TagKey, int> tags, OrderedSet<EventTriggerType> triggers, IEntity unit, in StatModifier modifier)
    {
        var (type, part) = modifier.Stat;
        // The ability level is in neither table and raises no event. Setting an override publishes
        // the level, removing it publishes Missing, and other parts publish nothing.
        if (type == StatType.ActiveAbilityLevel)
        {
            if (part == StatPart.Override) tags[TagKey.UnitStats_ActiveAbility_Level] = modifier.Value;
            else if (part == StatPart.RemoveOverride) tags[TagKey.UnitStats_ActiveAbility_Level] = Missing;
            return;
        }
        // No stat is in both tables, so isFillUp also tells which table the keys came from. A stat
        // in neither table is changed without being published.
        var isFillUp = _fillStatTransformConfig.TryGetValue(type, out var keys);
        if (!isFillUp && !ModStatTransformConfigs.TryGetValue(type, out keys)) return;

        switch (part)
        {
            // Such a stat is changed by a modification with the unit itself as source, so both base value and modification are published.
            case StatPart.Current when keys.ModificationKey != 0 && !isFillUp:
                // Read back from the unit, since modifier.Value is the wanted result and not the
                // base. With a base of 20 and no other modification, setting Attack to 30
                // publishes 20 and 10.
                Add(keys.CurrentKey, unit.GetStat(type, StatPart.Initial));
                Add(keys.ModificationKey, unit.GetStat(type, StatPart.Modification));
                break;
            case StatPart.Current:
                // Reached by the stats that fill up and by DamageType, the one entry of the other
                // table without a modification tag.
                Add(keys.CurrentKey, modifier.Value);
                break;
            case StatPart.Initial:
                // A stat that fills up is published as full: Health Initial 120 gives 120 for both
                // the maximum and the remaining amount. The other stats have no MaxKey, so Add
                // skips the first line for them.
                Add(keys.MaxKey, modifier.Value);
                Add(keys.CurrentKey, modifier.Value);
                break;
            case StatPart.Maximum when isFillUp:
                Add(keys.MaxKey, modifier.Value);
                break;
            case StatPart.Modification or StatPart.MultiplierModification:
                // The first tag carries the total for the stat, the second the amount of this
                // source alone, both as they are after the change. If source 7 now gives 5 and
                // another source gives 3, the tags are 8, 5 and 7. Without a source only the total
                // goes out.
                Add(keys.ModificationKey, unit.GetStat(type, part));
                if (modifier.EntityId is { } source)
                {
                    Add(keys.ModificationChangeKey, unit.GetStat(type, part, source));
                    Add(keys.ModificationEntityKey, source.Int());
                }
                break;
            case StatPart.ResetModification:
                // Publishes the total that remains. Missing in place of the source's amount marks
                // its modification as gone, which a 0 could not express because 0 is a possible
                // amount.
                Add(keys.ModificationKey, unit.GetStat(type, StatPart.Modification));
                if (modifier.EntityId is { } resetSource)
                {
                    Add(keys.ModificationChangeKey, Missing);
                    Add(keys.ModificationEntityKey, resetSource.Int());
                }
                break;
            case StatPart.Override or StatPart.RemoveOverride:
                if (isFillUp) break;
                // Publishes the override that is in force now, not the modifier's value, so one
                // code path serves both setting and removing. When none is left, Missing goes out
                // and the other two override tags are left out.
                var current = unit.GetStatOverride(type);
                Add(keys.OverrideKey, current?.Value ?? Missing);
                if (current is not { } present) break;
                Add(keys.OverrideIsModifiableKey, present.IsModifiable ? 1 : 0);
                if (present.EntityId is { } overrideSource) Add(keys.OverrideEntityKey, overrideSource.Int());
                break;
            default:
                // Combinations without a case end here, for example Maximum of Attack, which does
                // not fill up. A new StatPart for a stat in the tables needs a case above.
                throw new NotImplementedException($"{type} {part}");
        }
        // Modifying the maximum of a stat that fills up leaves its current amount alone, so no event is raised.
        if (keys.EventTriggerType is { } trigger && !(isFillUp && part is StatPart.Modification or StatPart.ResetModification)) triggers.Add(trigger);

        void Add(TagKey key, int value)
        {
            // A key of 0 means that the stat has no such tag, which lets the cases pass their keys
            // without testing them.
            if (key != 0) tags[key] = value;
        }
    }

    /// <summary>Publishes the amounts of percentage modifications, which change with the base value, one step for each.</summary>
    private void PublishMultipliers(IEntity unit, StatType type)
    {
        if (!ModStatTransformConfigs.TryGetValue(type, out var keys) && !_fillStatTransformConfig.TryGetValue(type, out keys)) return;
        if (keys.ModificationKey == 0) return;
        // The modifications are taken from the stat component, and from the fill-up component only
        // if the first gives null. With neither there is nothing to publish.
        var modifications = unit.GetStatComponent(type)?.Modifications ?? unit.GetFillUpStatComponent(type)?.Modifications;
        if (modifications == null) return;
        foreach (var (source, modification) in modifications)
        {
            if (modification is not MultiplyModifier) continue;
            // A step can name one source only, hence one step for each. The amounts already follow
            // the new base: when it goes from 100 to 150, a modification of 20 percent is sent as
            // 30.
            Events.Action(StepType.ChangeStats, unit.Id, new()
            {
                { keys.ModificationKey, unit.GetStat(type, StatPart.Modification) },
                { keys.ModificationChangeKey, modification.Value },
                { keys.ModificationEntityKey, source.Int() },
            });
        }
    }
}

/// <summary>Gives a unit the stats and ability levels that its type has at another rarity. It keeps its share of health and all its modifications.</summary>
public sealed class TransformUnitToConfigIdOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity entity, Rarity rarity)
    {
        // The entity must have a base unit component, since unit is used without a null check. Its
        // id without the level, joined with the target rarity, selects the configuration.
        entity.TryGetBaseUnitComponent(out var unit);
        var configId = new UnitConfigId(UnitNamingConventions.GetUnitIdWithoutLevel(unit!.Id), rarity, isBorrowed: false).ToConfigId();
        var config = BattleQuery.GetUnitConfig(configId);
        // Tested before the first change, so an unknown configuration leaves the unit as it was.
        if (config == null)
        {
            LogError("TransformUnitToConfigIdOperation: No config found", StackDict.New("unitConfigId", configId));
            return;
        }

        // Must be read before the base values change, as they alter the health it is computed
        // from. The cast avoids integer division: 50 of 200 gives 0.25 instead of 0.
        var healthShare = (Fix64)entity.GetStat(StatType.Health, StatPart.Current) / entity.GetStat(StatType.Health, StatPart.Maximum);
        // Only the Initial part of the stats is set, so no modification is touched. The step shows
        // full health until the second TransformUnit call corrects it.
        Processor.TransformUnit(
            entity,
            [
                new(StatType.Health, StatPart.Initial, config.Health),
                new(StatType.Armor, StatPart.Initial, config.Armor),
                new(StatType.FixedArmor, StatPart.Initial, config.FixedArmor),
                new(StatType.Attack, StatPart.Initial, config.Damage),
                new(StatType.Movement, StatPart.Initial, config.Movement),
                new(StatType.Range, StatPart.Initial, config.Range),
                new(StatType.CriticalChance, StatPart.Initial, config.CritChance),
                new(StatType.CriticalDamage, StatPart.Initial, config.CritDamage),
                new(StatType.BlockChance, StatPart.Initial, config.BlockChance),
                new(StatType.BlockDamage, StatPart.Initial, config.BlockDamage),
            ],
            isHidden: false);
        Processor.EvaluateAbilities(entity, entity, entity, EventTriggerType.UnitConfigChanged, null);
        // Uses the maximum as it stands after the abilities above have reacted. A share of 0.25 of
        // a new maximum of 300 gives 75. A share that rounds to 0 gives 1, so that a living unit
        // does not die from rounding, while a dead one stays at 0.
        var health = entity.IsDead(State) ? 0 : Math.Max(1, (int)Fix64.Round(healthShare * entity.GetStat(StatType.Health, StatPart.Maximum)));
        Processor.TransformUnit(entity, [new(StatType.Health, StatPart.Current, health)], isHidden: false);
        unit.Power = config.Power;

        // Comes before the effects are refreshed, so that a refresh that reads ability levels gets
        // the new ones.
        UpdateAbilities(entity, config);
        foreach (var effect in EffectsQuery.GetEffectsBySourceEntity(entity))
            foreach (var targetId in effect.TargetIds.ToArray())
                if (State.Get(targetId) is { } target) effect.Action.Refresh(entity, target, effect.EffectEntity);
        Events.Action(StepType.ChangeUnitConfig, entity.Id, new() { { TagKey.Rarity, (int)rarity } });
    }

    /// <summary>
    /// Sets level and multiplier of all the unit's abilities and publishes a step for each. The
    /// active abilities must come first, because they collect the derived types that the second
    /// loop needs.
    /// </summary>
    private void UpdateAbilities(IEntity entity, UnitConfiguration config)
    {
        var multiplier = config.AbilityVariablesMultiplierPercentage;
        var derived = new HashSet<TriggeredAbilityType>();
        foreach (var ability in entity.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            // Secondary abilities are in the active list but follow the passive level.
            var level = config.IsSecondary(ability.AbilityName) ? config.PassiveAbilityLevel : config.ActiveAbilityLevel;
            ability.SetState(level.GetValue(), multiplier);
            if (StaticBattleRules.ActiveAbility.GetDerivedTriggeredAbilities(ability.AbilityName) is { } types) derived.UnionWith(types);
            Events.Action(StepType.ChangeAbility, entity.Id, new()
            {
                { TagKey.UnitStats_ActiveAbility_Id, (int)ability.AbilityName },
                { TagKey.UnitStats_ActiveAbility_Level, level.GetValue() },
                { TagKey.UnitStats_ActiveAbility_VariableMultiplierPercentage, multiplier },
            });
        }
        foreach (var ability in entity.GetComponent<TriggeredAbilityComponent>().Abilities)
        {
            // A triggered ability that derives from an active one gets the active level. With
            // levels 8 active and 5 passive, a derived one gets 8 and any other 5.
            var level = derived.Contains(ability.Type) ? config.ActiveAbilityLevel : config.PassiveAbilityLevel;
            ability.AbilityState = new AbilityState(level, multiplier);
            Events.Action(StepType.ChangeAbility, entity.Id, new()
            {
                { TagKey.UnitStats_TriggeredAbility_Id, (int)ability.Type },
                { TagKey.UnitStats_TriggeredAbility_Level, level.GetValue() },
                { TagKey.UnitStats_TriggeredAbility_VariableMultiplierPercentage, multiplier },
            });
        }
    }
}

/// <summary>Raises all heroes that a player controls to a rarity. Heroes above it keep theirs.</summary>
public sealed class TransformPlayerToRarityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity player, Rarity rarity)
    {
        var playerComponent = player.GetComponent<PlayerComponent>();
        // A request for the same or a lower rarity returns before the group is opened, so no empty
        // group is published.
        if (playerComponent.CurrentRarity >= rarity) return;
        Events.StartGroup(GroupType.RarityCapTransform, player.Id, "", null);
        // Set before the heroes change, so that code running during their transformation sees the
        // new rarity.
        playerComponent.CurrentRarity = rarity;
        foreach (var unit in BattleQuery.GetAllUnits(player.Id))
            if (unit.HasTrait(UnitTrait.Hero)) Processor.TransformUnitToRarity(unit, rarity);
        Events.FinishGroup();
    }
}

/// <summary>Updates the number of a squad's members from its health.</summary>
public sealed class UpdateUnitMembersOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Has to run after the health has changed, because the count is computed from the unit's
    /// present state. Units without a member component are left alone.
    /// </summary>
    public void Execute(IEntity unit)
    {
        if (unit.TryGetComponent<NumberOfMembersComponent>(out var members))
            members.RemainingValue = BattleQuery.GetGroupUnitRemainingMemberCount(unit);
    }
}
