/*
 * Restores health and armour, and replaces or removes shields. Healing, repair and armour
 * restoration share one path: check that the target qualifies, ask the damage prediction for the
 * amount, fill up the component, then record totals, publish a step and raise triggers. They
 * return a default result when nothing relevant changed, and otherwise the amounts really added,
 * which can differ from the predicted ones. Shields work through the unit's shield stat instead,
 * and creating one first destroys the old one.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Restores health of living units.</summary>
public sealed class HealUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="target">The unit to heal, or its tile.</param>
    /// <param name="removeEffects">Whether harmful effects are removed too.</param>
    public OperationResult Execute(IEntity healer, IEntity target, int amount, HealScope scope, bool removeEffects)
    {
        // An empty tile gives null here, which ends the healing on the next line without any
        // event.
        var unitOrNone = target.IsTile() ? target.GetUnit(State) : target;
        if (unitOrNone == null || !AttackQuery.EntityCanBeHealed(unitOrNone, scope, removeEffects)) return default;
        target = unitOrNone;
        // Healing removes a curse, but the curse still prevents the health from this healing.
        var isCursed = target.HasEffect(State, EffectType.Cursed, onlyActive: false);
        // Comes before the wound check and the prediction, so both see the unit without the
        // removed effects. The curse has to be read earlier, since it may be among them.
        var removed = removeEffects ? Healing.RemoveNegativeEffects(Processor, target) : 0;
        var health = target.GetComponent<HealthComponent>();
        // Must be read before the health is filled up, because the published step tells whether
        // the unit was wounded beforehand.
        var wasWounded = health.IsWounded();
        var amountToAdd = isCursed ? 0 : DamagePrediction.PredictHeal(healer, healer.GetMainTile(State), target, amount, scope).TotalHeal;
        // The amount is negative for a unit that had more health than its maximum.
        var healed = Math.Max(0, health.FillUp(amountToAdd));
        // Must follow the change of health and precede the step below, which publishes the number
        // of members.
        Processor.UpdateUnitMembers(target);
        // Stops only if there is nothing to report. A wounded unit that gains no health, for
        // example a cursed one, still gets its step and triggers, and so does a unit whose excess
        // health was cut.
        if (!wasWounded && removed == 0 && healed == 0 && amountToAdd >= 0) return default;

        var unit = target.GetComponent<UnitComponent>();
        if (healed > 0)
        {
            unit.TotalHealed += healed;
            // Credits the healer with the share of the unit's power that was restored, rounded up.
            // With a power of 50, 30 healed and a maximum of 200 that is 7.5, so 8.
            if (healer != null && healer.TryGetBaseUnitComponent(out var healerComponent))
                healerComponent.AddActionOverUnit_Healed(target.Id, (int)Fix64.Ceiling((Fix64)unit.Power * healed / health.CurrentMaximumValue));
        }
        Events.Action(StepType.HealInfo, target.Id, new()
        {
            { TagKey.UnitStats_RemainingHealth, health.RemainingValue },
            { TagKey.UnitStats_RemovedNegativeUnitEffects, removed },
            { TagKey.UnitStats_WasWoundedBeforeHeal, wasWounded ? 1 : 0 },
            { TagKey.Amount, healed },
            { TagKey.Caster_Id, healer?.Id.Int() ?? EntityId.NO_ENTITY.Int() },
            { TagKey.UnitStats_NumberOfMembers, target.GetNumberOfMembers() },
        });
        // Raised even if no health was added, for example when only effects were removed. The unit
        // counts as its own caster here, while the next trigger names the healer.
        Processor.EvaluateAbilities(target, target, target, EventTriggerType.HealthChanged, null);
        Processor.EvaluateAbilities(healer, healer, target, EventTriggerType.UnitHealed, null);
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        return new OperationResult { TotalHeal = healed };
    }
}

/// <summary>Restores health and armour of mechanical units.</summary>
public sealed class RepairUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Expects the unit itself; unlike healing, it does not look up the unit on a tile.
    /// </summary>
    public OperationResult Execute(IEntity handyman, IEntity target, int amount, HealScope scope, bool removeEffects)
    {
        if (!AttackQuery.EntityCanBeRepaired(target, scope, hasStatsMissing: true, removeEffects)) return default;
        // Health and armour are predicted together before either is filled up, so neither change
        // influences the other's amount. Harmful effects are still present at this point, as they
        // are removed only afterwards.
        var prediction = DamagePrediction.PredictRepair(
            caster: handyman, target: target, casterPosition: handyman.GetUnitPosition(State), amount: amount, healScope: scope);
        var health = target.GetComponent<HealthComponent>();
        var armor = target.GetComponent<ArmorComponent>();
        var healthAdded = Math.Max(0, health.FillUp(prediction.TotalHeal));
        var armorAdded = Math.Max(0, armor.FillUp(prediction.TotalArmorRepair));
        Processor.UpdateUnitMembers(target);
        var removed = removeEffects ? Healing.RemoveNegativeEffects(Processor, target) : 0;
        // Removing an effect is enough to go on and publish the step, but the totals below need
        // added health or armour.
        if (removed == 0 && healthAdded == 0 && armorAdded == 0) return default;

        if (healthAdded > 0 || armorAdded > 0)
        {
            var unit = target.GetComponent<UnitComponent>();
            unit.TotalHealed += healthAdded;
            unit.TotalArmorRepaired += armorAdded;
            // Counts once per repair, even when both health and armour were added.
            unit.TimesRepaired++;
            if (handyman.TryGetBaseUnitComponent(out var handymanComponent))
            {
                Fix64 power = unit.Power;
                // The division is skipped when no armour was added, so a maximum of zero does no
                // harm in that case.
                var armorShare = armorAdded > 0 ? (Fix64)armorAdded / armor.CurrentMaximumValue : Fix64.Zero;
                // Armour counts half as much as health. With a power of 100, 20 of 100 health
                // gives 20 and 10 of 40 armour gives 12.5, so the credit is 32.5, rounded up to
                // 33.
                handymanComponent.AddActionOverUnit_Healed(
                    target.Id, (int)Fix64.Ceiling(power * healthAdded / health.CurrentMaximumValue + power * armorShare / 2));
                handymanComponent.TotalMechanicRepairActions++;
            }
        }
        Events.Action(StepType.RepairInfo, target.Id, new()
        {
            { TagKey.UnitStats_RemainingHealth, health.RemainingValue },
            { TagKey.UnitStats_RemovedNegativeUnitEffects, removed },
            { TagKey.UnitStats_RemainingArmor, armor.RemainingValue },
            { TagKey.UnitStats_NumberOfMembers, target.GetNumberOfMembers() },
        });
        // Effects are refreshed before the triggers are raised, whereas healing does it after
        // them.
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        Processor.EvaluateAbilities(handyman, handyman, target, EventTriggerType.UnitRepaired, null);
        // Skipped when only armour was added or only effects were removed, unlike in healing.
        if (healthAdded > 0) Processor.EvaluateAbilities(target, target, target, EventTriggerType.HealthChanged, null);
        return new OperationResult { TotalHeal = healthAdded, TotalArmorRepair = armorAdded };
    }
}

/// <summary>
/// Restores armour only, so health, members and the count of repairs stay untouched, and no effect
/// refresh is requested here.
/// </summary>
public sealed class RestoreUnitArmorOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="target">The unit to repair, or its tile.</param>
    /// <param name="armorType">The type of armour to restore. Armour of other types is left alone.</param>
    public OperationResult Execute(IEntity caster, IEntity target, int amount, DamageType? armorType)
    {
        var unitOrNone = target.IsTile() ? target.GetUnit(State) : target;
        if (unitOrNone == null || !AttackQuery.EntityCanHaveArmorRestored(unitOrNone)) return default;
        target = unitOrNone;
        var armor = target.GetComponent<ArmorComponent>();
        var restored = armor.FillUp(DamagePrediction.PredictArmorRestore(caster, target, amount, armorType).TotalArmorRepair, armorType);
        // Covers zero and negative results, so totals, step and trigger only follow a real gain.
        if (restored < 1) return default;
        target.GetComponent<UnitComponent>().TotalArmorRepaired += restored;
        Events.Action(StepType.RestoreArmorInfo, target.Id, new() { { TagKey.UnitStats_RemainingArmor, armor.RemainingValue } });
        Processor.EvaluateAbilities(caster, caster, target, EventTriggerType.ArmorChanged, null);
        return new OperationResult { TotalArmorRepair = restored };
    }
}

/// <summary>Puts a shield on a unit in place of its old one.</summary>
public sealed class CreateShieldOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="friendly">Whether the shield comes from the unit's own side. An enemy's shield removes all effects and blocks new ones.</param>
    /// <param name="keep">The effects that an enemy's shield does not remove.</param>
    /// <param name="createdByEffect">The effect to which the shield belongs.</param>
    /// <param name="combineAmount">Whether the initial amount of the old shield is added, if it was from the same side.</param>
    public void Execute(
        IEntity unit, int amount, bool friendly, EffectType? keep, EntityId? createdByEffect, AbilityOrEffect? source, bool combineAmount)
    {
        var shield = unit.GetComponent<ShieldComponent>();
        // Must be read before the old shield is destroyed, which sets its initial amount to 0. It
        // is the initial amount that counts, not what is left: a shield of 30 worn down to 5 still
        // adds 30, so a new one of 20 starts with 50.
        var extra = combineAmount && shield.Friendly == friendly ? shield.InitialValue : 0;
        Processor.DestroyShield(unit, null);
        (shield.Friendly, shield.CreatedByEntity, shield.Source) = (friendly, createdByEffect, source);
        // Ownership is written before this, so the component already describes the new shield when
        // the unit is transformed.
        Processor.TransformUnit(unit, [new StatModifier(StatType.Shield, StatPart.Initial, amount + extra)], isHidden: false);
        if (!friendly) Processor.RemoveUnitEffects(unit, includePositive: true, includeNegative: true, keep);

        // Tags hold only integers, so a shield without an effect is published with the id for no
        // entity.
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.UnitStats_ShieldIsFriendly, friendly ? 1 : 0 },
            { TagKey.UnitStats_ShieldCreatedByEffect, (createdByEffect ?? EntityId.NO_ENTITY).Int() },
        };
        // The source tags are left out when they do not apply; a shield without a source has
        // neither.
        if (source?.ActiveAbility is { } active) tags.Add(TagKey.UnitStats_ShieldSourceActiveAbility, (int)active);
        if (source?.TriggeredAbility is { } triggered) tags.Add(TagKey.UnitStats_ShieldSourceTriggeredAbility, (int)triggered);
        Events.Action(StepType.ChangeStats, unit.Id, tags);
    }
}

/// <summary>
/// Takes a shield down by setting its initial amount to 0. The side, owner and source stored in the
/// component are not reset here.
/// </summary>
public sealed class DestroyShieldOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="onlyFromEffect">Removes the shield only if it belongs to this effect; null removes any shield.</param>
    public void Execute(IEntity unit, EntityId? onlyFromEffect)
    {
        // Keeps an effect from taking down a newer shield that has replaced its own.
        if (onlyFromEffect != null && unit.GetComponent<ShieldComponent>().CreatedByEntity != onlyFromEffect) return;
        // A shield that is absent or used up needs no transformation.
        if (unit.GetStat(StatType.Shield, StatPart.Current) < 1) return;
        Processor.TransformUnit(unit, [new StatModifier(StatType.Shield, StatPart.Initial, 0)], isHidden: false);
    }
}

/// <summary>
/// Shared by healing and repair, which use the returned number to decide whether anything happened.
/// No effect is exempted, as the last argument is null.
/// </summary>
internal static class Healing
{
    /// <returns>The number of removed effects.</returns>
    public static int RemoveNegativeEffects(IOperationProcessor processor, IEntity unit) =>
        processor.RemoveUnitEffects(unit, includePositive: false, includeNegative: true, null).RemovedUnitEffects;
}
