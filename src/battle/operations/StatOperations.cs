using KalnCore;

namespace KalnBattle;

/// <summary>Adds or removes values of one source for the chance and the damage of blocks.</summary>
public sealed class AddOrRemoveMultiStatOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private readonly record struct MultiStatEntryTransformConfig(TagKey ModificationKey, TagKey ModificationChangeKey, TagKey ModificationEntityKey);

    private static readonly Dictionary<StatType, MultiStatEntryTransformConfig> _configs = new()
    {
        [StatType.BlockChance] = new(
            TagKey.UnitStats_BlockChance_Values, TagKey.UnitStats_BlockChance_Values_Change, TagKey.UnitStats_BlockChance_Values_Entity),
        [StatType.BlockDamage] = new(
            TagKey.UnitStats_BlockDamage_Values, TagKey.UnitStats_BlockDamage_Values_Change, TagKey.UnitStats_BlockDamage_Values_Entity),
    };

    public void Execute(IEntity unit, List<MultiValueStatChangeEntry> entries, bool isHidden, bool add)
    {
        if (add) unit.AddMultiValueStatEntry(entries);
        else unit.RemoveMultiValueStatEntry(entries);
        if (State.InSimulationMode) return;

        var tags = new OrderedDictionary<TagKey, int> { { TagKey.UnitStats_Transformed, 1 } };
        if (isHidden) tags.Add(TagKey.UnitStats_Modification_Hidden, 1);
        foreach (var entry in entries)
        {
            if (!_configs.TryGetValue(entry.StatType, out var config)) continue;
            if (entry.EntityId is { } entityId)
            {
                // int.MinValue stands for a removed value.
                tags.Add(config.ModificationChangeKey, add ? entry.Value : int.MinValue);
                tags.Add(config.ModificationEntityKey, entityId.Int());
            }
            tags.Add(config.ModificationKey, add ? 1 : -1);
        }
        Events.Action(StepType.ChangeStats, unit.Id, tags);
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
    }
}

/// <summary>Gives a unit or machine a trait, with the abilities that come with it.</summary>
public sealed class AddTraitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="isTemporary">Whether the new trait is not published.</param>
    public void Execute(IEntity target, UnitTrait trait, bool isTemporary)
    {
        var component = target.GetBaseUnitComponent()!;
        var traits = isTemporary ? component.TemporaryTraits : component.Traits;
        if (traits.Contains(trait)) return;
        traits.Add(trait);
        AddDerivedAbilities(target, component, trait);
        if (!isTemporary) Events.Action(StepType.ChangeStats, target.Id, new() { { TagKey.UnitStats_AddTrait, (int)trait } });
    }

    private void AddDerivedAbilities(IEntity target, BaseUnitComponent component, UnitTrait trait)
    {
        if (BattleQuery.GetUnitConfig(component.Id) is not { } config) return;
        if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } triggered)
            Processor.AddTriggeredAbility(target, triggered, new AbilityState(config.PassiveAbilityLevel, config.AbilityVariablesMultiplierPercentage));
        if (StaticBattleRules.Trait.GetActiveAbility(trait) is not { } active) return;
        var abilityState = new AbilityState(1, config.AbilityVariablesMultiplierPercentage);
        Processor.AddActiveAbility(target, active, abilityState);
        // Add does nothing when the unit has got the ability in the meantime.
        target.GetComponent<ActiveAbilityComponent>().Add(active, abilityState);
    }
}

/// <summary>Removes a trait from a unit, and the abilities that came with it unless the unit has the trait from another source too.</summary>
public sealed class RemoveTraitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <inheritdoc cref="AddTraitOperation.Execute"/>
    public void Execute(IEntity target, UnitTrait trait, bool isTemporary)
    {
        var component = target.GetBaseUnitComponent()!;
        if (!(isTemporary ? component.TemporaryTraits : component.Traits).Remove(trait)) return;
        if (!component.HasTrait(trait))
        {
            if (StaticBattleRules.Trait.GetActiveAbility(trait) is { } active) Processor.RemoveActiveAbility(target, active);
            if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } triggered) Processor.RemoveTriggeredAbility(target, triggered);
        }
        if (!isTemporary) Events.Action(StepType.ChangeStats, target.Id, new() { { TagKey.UnitStats_RemoveTrait, (int)trait } });
    }
}

public sealed class AddUnitBonusOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public OperationResult Execute(IEntity unit, UnitBonus bonus)
    {
        unit.GetComponent<UnitComponent>().Bonus.Add(bonus);
        return default;
    }
}

/// <summary>Distributes a stat evenly over several units.</summary>
public sealed class EqualizeStatOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>Gives each unit the same amount. Amounts lost by rounding down, or that no unit can take, are gone.</summary>
    public OperationResult Execute(List<IEntity> units, Stat stat)
    {
        if (stat.Part != StatPart.Current)
            throw new NotImplementedException($"EqualizeStatOperation has no implementation for the stat part `{stat.Part}` yet");
        // The units with the least come first: an amount that one of them can't take goes to the others.
        var sorted = units.OrderBy(unit => unit.GetStat(stat)).ToList();
        var total = 0;
        foreach (var unit in sorted) total += unit.GetStat(stat);
        var share = 0;
        for (var i = 0; i < sorted.Count; i++)
        {
            var unit = sorted[i];
            var maximum = unit.GetStat(stat.Type, StatPart.Maximum);
            if (i == 0) share = Share(total, sorted.Count);
            var value = Math.Min(share, maximum);
            total -= value;
            Processor.TransformUnit(unit, [new StatModifier(stat, value, unit.Id)], isHidden: false);
            if (value < share && i < sorted.Count - 1) share = Share(total, sorted.Count - i - 1);
        }
        return default;
    }

    private static int Share(int total, int count) => (int)((Fix64)total / count);
}

/// <summary>Takes a stat from a unit and gives other units something in return.</summary>
public sealed class StealStatOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="target">The unit that loses the stat, or its tile.</param>
    /// <param name="beneficiaryGroups">The units that get the amount. Each group gets only what the groups before it could not take.</param>
    /// <param name="amountConversion">Converts the amount taken into the amount given.</param>
    public OperationResult Execute(
        IEntity caster, IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode,
        int amount, AbilityOrEffect? sourceAbilityOrEffect, Func<int, int>? amountConversion)
    {
        var result = new OperationResult();
        var unitOrNone = target.IsTile() ? target.GetUnit(State) : target;
        if (unitOrNone == null || !AttackQuery.EntityCanBeStolenFrom(unitOrNone)) return result;
        target = unitOrNone;
        var prediction = DamagePrediction.PredictStealStat(
            target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);
        if (prediction.RemainingTargetStatAmountChange < 0) Take(caster, target, targetStatType, prediction, sourceAbilityOrEffect);
        foreach (var (beneficiary, change) in prediction.DistributionPredictionResult.DistributionPredictionResults)
        {
            if (change.TotalChangeMaximum > 0) SetStat(beneficiary, benefitStatType, StatPart.Maximum, change.CurrentMaximum + change.TotalChangeMaximum);
            if (change.TotalChangeRemaining < 1) continue;
            if (benefitStatType == StatType.Health)
                result.Combine(Processor.HealUnit(caster, beneficiary, change.TotalChangeRemaining, HealScope.UnitMember, removeEffects: false));
            else SetStat(beneficiary, benefitStatType, StatPart.Current, change.CurrentRemaining + change.TotalChangeRemaining);
        }
        return result;
    }

    private void Take(IEntity caster, IEntity target, StatType statType, in StealPredictionResult prediction, AbilityOrEffect? source)
    {
        var stolen = -prediction.RemainingTargetStatAmountChange;
        if (statType != StatType.Health)
        {
            SetStat(target, statType, StatPart.Current, prediction.CurrentRemainingTargetStatAmount - stolen);
            return;
        }
        Processor.ApplyDamage(caster, target, new DamageAppliedResult(
            DamageType.Magical, DamageProfileType.None, hitIndex: 0, isFirstDamagingHit: true, stolen, armorDamage: 0, shieldDamage: 0, didBlock: false,
            didEvade: false, didCrit: false, didOverkill: false, isForceOverkill: false, isPreventLeftoverHits: false, failedBlockIds: null,
            new DamageSource(caster?.Id ?? EntityId.NO_ENTITY, null, DamageReason.Ability, source), stolen), skipDamageEventTrigger: true);
    }

    private void SetStat(IEntity unit, StatType type, StatPart part, int value) =>
        Processor.TransformUnit(unit, [new StatModifier(type, part, value)], isHidden: false);
}
