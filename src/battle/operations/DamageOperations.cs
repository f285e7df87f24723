/*
 * Turns attack hits, ability damage and transferred damage into losses of health, armour and
 * shield, and reports them to abilities, the score and the event stream. Attack hits and direct
 * damage get their amounts from DamagePrediction, then both go through Processor.ApplyDamage, so
 * traits, triggers, kills and records are handled in one place. The link between the operations is
 * PendingDamage on the target's HealthComponent: it is set before the PreDamageTaken abilities run
 * and read again after them. TransferDamageOperation works in that gap: it clears the pending
 * damage and sends its total to other units as direct damage.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Resolves one hit against evasion, blocks, shield and armour, and applies the remaining damage.</summary>
public sealed class DealDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The result is filled from the calculated hit, not from what ApplyDamage returns, so its
    /// amounts stay those of the hit even when abilities transfer or reduce the pending damage.
    /// damageInfo is a struct passed by value, so the changes made to it here don't reach the
    /// caller.
    /// </summary>
    public OperationResult Execute(IEntity source, IEntity target, DealDamageInfo damageInfo)
    {
        // A hit inside an attack must match that attack, while negative damage is refused for
        // outside hits too. Damage of 0 goes on, so such a hit still uses up a first-defence
        // block.
        if (!damageInfo.IsOutsideAttack && !MatchesCurrentAttack(source, target) || damageInfo.Damage < 0) return default;
        var bonus = target.GetComponent<UnitComponent>().Bonus;
        damageInfo.ForceBlock = bonus.Contains(UnitBonus.FirstDefenseBlock);
        var hit = DamagePrediction.CalculateDamageOperation(source, target, damageInfo);
        hit.Modifiers = damageInfo.Modifiers;
        Processor.ApplyDamage(source, target, hit, skipDamageEventTrigger: false);
        // The bonus is removed only after the damage is applied, so it is still present while
        // abilities react inside ApplyDamage.
        if (damageInfo.ForceBlock) bonus.Remove(UnitBonus.FirstDefenseBlock);

        var result = new OperationResult
        {
            DidCrit = hit.DidCrit,
            DidBlock = hit.DidBlock,
            TotalDamageBeforeTransfer = hit.Damage,
            TotalHealthDamageBeforeTransfer = hit.HealthDamage,
        };
        result.AddFailedBlockIds(hit.FailedBlockIds);
        return result;
    }

    /// <summary>
    /// A null source never matches, so damage without a source has to be marked IsOutsideAttack to
    /// get through.
    /// </summary>
    private bool MatchesCurrentAttack(IEntity source, IEntity target)
    {
        if (State.GetCurrentAttack() is not { } attack)
        {
            LogError("Trying to apply damage while no ongoing attack defined");
            return false;
        }
        if (source != null && attack.CasterIdId == source.Id && attack.TargetIds.Contains(target.Id)) return true;
        LogError("Trying to apply damage while ongoing attack does not match attacker and target", StackDict.New(
            "attacker", Describe(source), "target", Describe(target), "currentAttack.Caster", attack.CasterIdId,
            "currentAttack.Targets", string.Join(",", attack.TargetIds)));
        return false;
    }
}

/// <summary>Takes health, armour and shield from a unit. Damage never gets to a unit in another way.</summary>
public sealed class ApplyDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="caster">The entity that caused the damage; null when none did.</param>
    /// <param name="skipDamageEventTrigger">Whether abilities are not told of the damage.</param>
    public OperationResult Execute(IEntity caster, IEntity target, DamageAppliedResult damageResult, bool skipDamageEventTrigger)
    {
        // Invincible stops the hit before any state, event or trigger is touched. Damage with the
        // Steppable reason is let through.
        if (target.HasTrait(UnitTrait.Invincible) && damageResult.Source.Reason != DamageReason.Steppable) return default;
        if (target.HasFled())
        {
            LogError("ApplyDamageOperation: Trying damage a unit that has already Fled", StackDict.New("entityId", target.Id));
            return default;
        }
        var unit = target.GetComponent<UnitComponent>();
        var flags = target.GetComponent<UnitFlagsComponent>();
        // Built from InitialDamage, not from the amounts split over health, armour and shield.
        // This is what gets stored when the unit turns out to be dead or overkilled before the hit
        // can be taken off.
        var wholeHit = new Damage(damageResult.DamageProfileType, damageResult.InitialDamage);
        // Once a unit is overkilled, later hits are only stored as leftover damage. The flag is
        // set further down, so the overkilling hit itself is still applied.
        if (flags.Has(UnitFlag.Overkilled))
        {
            AddLeftover(unit, wholeHit, damageResult, wasAlreadyDead: true);
            return default;
        }

        var health = target.GetComponent<HealthComponent>();
        var armor = target.GetComponent<ArmorComponent>();
        var shield = target.GetComponent<ShieldComponent>();
        var wasDead = health.IsDead();
        var hasHealthStat = health.IsUnitWithHealthStat();
        // With this minimum a unit without health counts as dead when it is hit.
        if (!hasHealthStat) health.MinimumValue = -1;
        // This must come before the pending damage is built: it rewrites the amounts in
        // damageResult by reference, and PendingDamage and the data for the abilities are both
        // filled from them.
        ApplyProtectiveTraits(target, ref damageResult, health.RemainingValue, armor.RemainingValue, shield.RemainingValue);

        health.PendingDamage = new Damage(damageResult.DamageProfileType, damageResult.HealthDamage, damageResult.ArmorDamage, damageResult.ShieldDamage);
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: target, triggerAbilityOrEffect: damageResult.Source.AbilityOrEffect,
            damageProfile: damageResult.DamageProfileType, damageType: damageResult.DamageType, healthDamage: damageResult.HealthDamage,
            armorDamage: damageResult.ArmorDamage, wasCrit: damageResult.DidCrit, hitIndex: damageResult.HitIndex,
            isFirstDamagingHit: damageResult.IsFirstDamagingHit);
        var wasReduced = false;
        if (health.PendingDamage.Value.GetTotal() > 0)
        {
            var before = health.PendingDamage.Value.HealthDamage;
            // These abilities have to run before the reductions below, because they may lower
            // PendingDamage or, through a transfer, set it to null. That is why the amount is
            // compared before and after.
            Processor.EvaluateAbilitiesImmediately(
                EventTriggerType.PreDamageTaken, entities with { InitialDamage = damageResult.HealthDamage, WasOverkilled = damageResult.DidOverkill });
            if (health.IsDead()) AddLeftover(unit, wholeHit, damageResult, wasDead);
            wasReduced = (health.PendingDamage?.HealthDamage ?? 0) < before;
        }

        // A null, as left by a transfer, becomes zero for all three amounts. The method still runs
        // to its end, so the UnitDamaged action is published even then.
        var pending = health.PendingDamage ?? default;
        var healthTaken = health.Reduce(pending.HealthDamage, ignoreMinimum: false);
        var armorTaken = armor.Reduce(pending.ArmorDamage, ignoreMinimum: false);
        var shieldTaken = shield.Reduce(pending.ShieldDamage, ignoreMinimum: false);
        var totalTaken = healthTaken + armorTaken + shieldTaken;
        var members = target.GetComponent<NumberOfMembersComponent>();
        var membersBefore = members.RemainingValue;
        // The update has to follow the reductions so that it works with the new health. The
        // members lost are the difference between the counts before and after it.
        Processor.UpdateUnitMembers(target);
        var membersLost = membersBefore - members.RemainingValue;

        // An overkill is called off when abilities took away all the health damage, for example
        // from 12 to 0. A hit that had none from the start keeps its flag, because wasReduced is
        // then false.
        if (pending.HealthDamage == 0 && wasReduced) damageResult.DidOverkill = false;
        var isDead = health.IsDead();
        // isDead also holds for a unit that was dead before the hit. isKilled holds only for the
        // hit that takes it from alive to dead, so the death reason and the kill are not recorded
        // again by later hits.
        var isKilled = isDead && !wasDead;
        if (damageResult.DidOverkill) flags.Add(UnitFlag.Overkilled);
        if (isKilled) unit.DeathReason = damageResult.Source;
        unit.TotalHealthDamageReceived += healthTaken;
        if (caster != null && caster.TryGetBaseUnitComponent(out var casterComponent))
            RecordDamage(caster, casterComponent, target, damageResult, health, healthTaken, armorTaken, isDead);
        if (damageResult.DidOverkill && isDead && damageResult.IsForceOverkill) flags.Add(UnitFlag.PreventRevive);

        // What is published from here to FinishGroup belongs to this hit. A return in between
        // would leave the group open.
        Events.StartGroup(GroupType.Damage, target.Id, "", null);
        Events.Action(StepType.UnitDamaged, target.Id, GetTags(
            caster, target, damageResult, health.RemainingValue, armor.RemainingValue, shield.RemainingValue, members.RemainingValue, membersLost, totalTaken));
        if (isKilled) Processor.RecordKill(caster, target, damageResult.Source.AbilityOrEffect);
        // A unit without a health stat gets in whatever healthTaken is. For other units, a hit
        // that only cost armour or shield raises no DamageTaken and no score event.
        if (healthTaken > 0 || !hasHealthStat)
        {
            EvaluateChange(target, EventTriggerType.HealthChanged);
            if (!skipDamageEventTrigger)
            {
                // Stores the part that health could not take: with 20 pending and 8 taken, 12 is
                // left over. An exact kill stores 0.
                if (isDead) AddLeftover(unit, new Damage(damageResult.DamageProfileType, pending.HealthDamage - healthTaken), damageResult, wasDead);
                // InitialDamage is now the pending health damage after the PreDamageTaken
                // abilities and HealthDamage the part really taken, so 20 and 8 in the same case.
                // ArmorDamage is the pending amount, not the armour lost.
                Processor.EvaluateAbilities(EventTriggerType.DamageTaken, entities with
                {
                    WasOverkilled = damageResult.DidOverkill, InitialDamage = pending.HealthDamage, HealthDamage = healthTaken, ArmorDamage = pending.ArmorDamage,
                });
                State.AddDamageEvent(damageResult.Source.AbilityOrEffect, caster, target);
            }
            Processor.AddScore(new DamageScoreEvent(caster, target, healthTaken));
            RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        }
        // The test is on the pending amount, not on what was taken, so the trigger also runs when
        // less armour was left than the hit asked for.
        if (pending.ArmorDamage > 0) EvaluateChange(target, EventTriggerType.ArmorChanged);
        if (pending.ShieldDamage > 0) EvaluateChange(target, EventTriggerType.ShieldChanged);
        for (var i = 0; i < membersLost; i++) EvaluateChange(target, EventTriggerType.UnitMemberDeath);
        // The target's two values are overwritten by each hit, while the attacker's sum grows over
        // hits and is not reset here.
        unit.LastHitDamageTaken = unit.LastHitDamageTakenThisTurn = totalTaken;
        if (caster != null && caster.TryGetComponent(out UnitComponent? attacker)) attacker.LastAttackDamageMade += totalTaken;
        Events.FinishGroup();
        return new OperationResult { TotalDamage = totalTaken };
    }

    /// <summary>
    /// Impervious is checked first, and its result goes on to Resilient. With 10 health, 4 armour
    /// and 2 shield, a critical hit gets 16 health damage; if the unit is also Resilient and the
    /// hit is no overkill, that becomes 9. A hit on an Impervious unit that is not critical is
    /// reported as blocked, with all amounts at 0.
    /// </summary>
    private static void ApplyProtectiveTraits(IEntity target, ref DamageAppliedResult damage, int health, int armor, int shield)
    {
        if (target.HasTrait(UnitTrait.Impervious))
        {
            if (damage.DidCrit) damage.HealthDamage = health + armor + shield;
            else
            {
                damage.HealthDamage = damage.ArmorDamage = damage.ShieldDamage = 0;
                damage.DidBlock = true;
                damage.DidOverkill = damage.IsForceOverkill = false;
            }
        }
        // Resilient leaves 1 health, so it can't help a unit that has only 1 left, and it gives
        // way to an overkill.
        if (target.HasTrait(UnitTrait.Resilient) && health > 1 && !damage.DidOverkill && damage.HealthDamage >= health) damage.HealthDamage = health - 1;
    }

    /// <summary>
    /// Must be called after the reductions, since isDead has to include this hit, and with a caster
    /// that is not null.
    /// </summary>
    private void RecordDamage(
        IEntity caster, BaseUnitComponent casterComponent, IEntity target, in DamageAppliedResult damage, HealthComponent health, int healthTaken,
        int armorTaken, bool isDead)
    {
        var unit = target.GetComponent<UnitComponent>();
        int powerDamaged = 0, powerKilled = 0;
        if (healthTaken > 0)
        {
            // Power is lost in proportion to initial health and rounded up: 10 of 40 health on a
            // unit with power 10 gives 2.5, recorded as 3. An initial health of 0 counts as the
            // whole unit, which also avoids dividing by zero.
            var ratio = health.InitialValue > 0 ? (Fix64)healthTaken / health.InitialValue : Fix64.One;
            powerDamaged = (int)Fix64.Ceiling(unit.Power * ratio);
            if (isDead) powerKilled = unit.Power;
        }
        casterComponent.TotalDamageDealt += healthTaken + armorTaken;
        casterComponent.AddActionOverUnit(
            target.Id, isDead, damage.DamageType, damage.DamageProfileType, damage.IsFromAbility, damage.DidCrit, healthTaken, armorTaken, powerDamaged,
            powerKilled, damage.DidOverkill);
        if (isDead) unit.DeathCircumstances.Add(DefeatCircumstances.Create(caster, target, damage.DamageProfileType, State));
    }

    private static void AddLeftover(UnitComponent unit, Damage damage, in DamageAppliedResult damageResult, bool wasAlreadyDead)
    {
        if (!damageResult.IsPreventLeftoverHits) unit.LeftOverDamage.Add(new(damage, damageResult.Source, wasAlreadyDead));
    }

    private void EvaluateChange(IEntity target, EventTriggerType trigger) => Processor.EvaluateAbilities(target, target, target, trigger, null);

    /// <summary>
    /// Tags keep the order in which they are added, and adding a key twice throws. Optional tags
    /// are left out rather than given an empty value.
    /// </summary>
    private static OrderedDictionary<TagKey, int> GetTags(
        IEntity? caster, IEntity target, in DamageAppliedResult damage, int health, int armor, int shield, int members, int membersLost, int totalTaken)
    {
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.UnitStats_RemainingHealth, health },
            { TagKey.UnitStats_RemainingArmor, armor },
            { TagKey.UnitStats_RemainingShield, shield },
            { TagKey.UnitStats_NumberOfMembers, members },
            { TagKey.Attack_DidCrit, damage.DidCrit ? 1 : 0 },
            { TagKey.Attack_DidBlock, damage.DidBlock ? 1 : 0 },
            { TagKey.Attack_DidEvade, damage.DidEvade ? 1 : 0 },
            { TagKey.Attack_WasOverkill, damage.DidOverkill ? 1 : 0 },
            { TagKey.Attack_Is_First_Hit, damage.IsFirstHit ? 1 : 0 },
        };
        if (membersLost > 0) tags.Add(TagKey.UnitStats_NumberOfMembers_Change, membersLost);
        tags.Add(TagKey.Attack_WasMemberKilled, membersLost > 0 ? 1 : 0);
        if (caster != null) tags.Add(TagKey.Attacker_Id, caster.Id.Int());
        tags.Add(TagKey.Target_Id, target.Id.Int());
        tags.Add(TagKey.Amount, totalTaken);
        tags.Add(TagKey.DamageProfileType, (int)damage.DamageProfileType);
        AddModifiers(tags, damage.Modifiers);
        if (damage.Source.AbilityOrEffect is not { } source) return tags;
        // At most one of these three types is tagged; an active ability goes before a triggered
        // one, and that before an effect.
        if (source.ActiveAbility is { } active) tags.Add(TagKey.Active_Ability_Type, (int)active);
        else if (source.TriggeredAbility is { } triggered) tags.Add(TagKey.Passive_Ability_Type, (int)triggered);
        else if (source.Effect is { } effect) tags.Add(TagKey.Effect_Type, (int)effect);
        if (damage.Source.AdditionalHitSource is { } additionalHitSource) tags.Add(TagKey.Additional_Hit_Source, (int)additionalHitSource);
        return tags;
    }

    /// <summary>
    /// Adds the effects that changed the hit, for display. An effect that weakened it has a negative number. They are sorted because the two devices of a live match may find them in different orders.
    /// </summary>
    private static void AddModifiers(OrderedDictionary<TagKey, int> tags, List<DamageBonus>? modifiers)
    {
        if (modifiers is not { Count: > 0 }) return;
        var key = TagKey.Modified_By_1;
        // Direction supplies the sign: effect number 7 with direction 1 gives 7, number 12 with
        // direction -1 gives -12. When there are more than fit, the lowest numbers are dropped, so
        // weakening effects go first. The limit and key++ both need the Modified_By keys to have
        // consecutive values.
        foreach (var effect in modifiers.Where(it => it.Effect != null).Select(it => it.Direction * (int)it.Effect!.Value).Where(it => it != 0).OrderDescending().Take(TagKey.Modified_By_4 - TagKey.Modified_By_1 + 1))
            tags.Add(key++, effect);
    }
}

/// <summary>Takes health from a unit without a hit: blocks, armour and shield do not help.</summary>
public sealed class DirectDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Armour and shield damage are 0, so the whole amount goes to health. It still passes through
    /// ApplyDamage, where Invincible, Impervious and Resilient apply.
    /// </summary>
    public OperationResult Execute(
        IEntity caster, IEntity target, int damage, DamageProfileType damageProfile, AbilityOrEffect abilityOrEffect, DirectBehaviourOptions options)
    {
        // Overkill is judged on the full damage, before CalculateDirectDamage turns it into the
        // health damage to apply. The full damage is also passed on as the initial damage, which
        // is what a dead unit stores as leftover.
        var isOverkill = DamagePrediction.IsOverkill(target, damage, isCritical: false, options.ForceOverkill);
        var healthDamage = DamagePrediction.CalculateDirectDamage(damage, target, options.HitsMultipleMembers);
        return Processor.ApplyDamage(caster, target, new DamageAppliedResult(
            DamageType.Universal, damageProfile, options.HitIndex, isFirstDamagingHit: options.HitIndex == 0, healthDamage, armorDamage: 0, shieldDamage: 0,
            didBlock: false, didEvade: false, didCrit: false, isOverkill, options.ForceOverkill, isPreventLeftoverHits: false, failedBlockIds: null,
            new DamageSource(caster?.Id ?? EntityId.NO_ENTITY, null, DamageReason.Ability, abilityOrEffect), damage), skipDamageEventTrigger: false);
    }
}

/// <summary>Passes the damage that a unit is about to take on to other units.</summary>
public sealed class TransferDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="transferTargets">The units that take the damage. Each takes all of it.</param>
    public OperationResult Execute(IEntity caster, IEntity originalTarget, List<IEntity> transferTargets, AbilityOrEffect abilityOrEffect, int hitIndex)
    {
        var result = new OperationResult();
        // Without pending damage there is nothing to pass on and the result stays empty. The
        // transfer has to run during the PreDamageTaken abilities, because ApplyDamage reads the
        // pending amounts right after them.
        if (!originalTarget.TryGetComponent(out HealthComponent? health) || health.PendingDamage is not { } damage) return result;
        // Clearing it is what spares the original target. It is done before the loop, so a second
        // transfer of the same damage finds nothing. With no transfer targets the damage is simply
        // lost.
        health.PendingDamage = null;
        foreach (var target in transferTargets)
        {
            Publish(Events, caster, originalTarget, target);
            // The three pending amounts are added up and dealt as direct damage: 5 health, 3
            // armour and 2 shield damage become 10 for every target.
            result.Combine(Processor.DirectDamage(
                caster, target, damage.GetTotal(), damage.DamageProfile, abilityOrEffect, new DirectBehaviourOptions { HitIndex = hitIndex }));
        }
        return result;
    }

    internal static void Publish(IStreamListener events, IEntity caster, IEntity originalTarget, IEntity finalTarget) =>
        events.Action(StepType.TransferDamage, finalTarget.Id, new()
        {
            { TagKey.Caster_Id, caster?.Id.Int() ?? EntityId.NO_ENTITY.Int() },
            { TagKey.Original_Target_Id, originalTarget.Id.Int() },
            { TagKey.Final_Target_Id, finalTarget.Id.Int() },
        });
}

internal static class DefeatCircumstances
{
    /// <summary>
    /// The attacker must not be null. A unit without a main tile is recorded at elevation 0.
    /// </summary>
    public static DefeatCircumstanceData Create(IEntity attacker, IEntity defeated, DamageProfileType? damageProfile, IMatchState state) => new()
    {
        Unit = attacker.Id,
        DamageProfile = damageProfile,
        AttackerElevation = attacker.GetMainTile(state)?.GetElevation() ?? 0,
        DefeatedUnitElevation = defeated.GetMainTile(state)?.GetElevation() ?? 0,
    };
}
