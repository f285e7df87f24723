/*
 * Resolves single hits and their parts from the current battle state: critical damage, number of
 * hits, shield, block, evasion, armour, machine hits and overkill. CalculateDamageOperation is the
 * path of one hit; it returns the amounts, and IsOverkill judges the health damage last.
 * CalculateAbilityDamage gives one number and shares the modifier and squad steps with the attack
 * prediction, so a change there moves both. Forced and certain outcomes skip random calls, so the
 * branches also decide how many numbers a replay consumes.
 */
using KalnCore;

namespace KalnBattle;

// Resolves hits. Replays depend on which methods draw random numbers, and when.
public sealed partial class DamagePrediction
{
    /// <remarks>Draws a number even for a range with a single value. A range whose maximum is below its minimum, because of effects, gives the minimum.</remarks>
    public int RandomlyResolveMinMaxDamage(MinMaxDamage minMaxDamage) => random.Next(minMaxDamage.Min, Math.Max(minMaxDamage.Min, minMaxDamage.Max) + 1);

    public CritDamageInfo CalculateCriticalDamage(
        IEntity attacker, IEntity defender, int currentDamage, bool forceCritical, AbilityOrEffect abilityOrEffect)
    {
        var critDamage = attacker.GetStat(StatType.CriticalDamage, StatPart.Current);
        return forceCritical
            ? new(calculations.ApplyCritDamage(critDamage, currentDamage, defender), true)
            : calculations.ApplyRandomCritDamage(GetCritChance(attacker, defender, abilityOrEffect), critDamage, currentDamage, attacker, defender);
    }

    public int GetCritChance(IEntity attacker, IEntity defender, AbilityOrEffect? abilityOrEffect = null)
    {
        var chance = attacker.GetStat(StatType.CriticalChance, StatPart.Current);
        // Doubling comes before the effects, so bonuses aren't doubled: 30 becomes 60, and a bonus
        // of 10 gives 70. The cap applies at once, so a penalty still counts: 60 becomes 100, and
        // -20 leaves 80.
        if (defender.ColorWeaknessApplies(attacker)) chance = Math.Min(100, 2 * chance);
        var entities = new AbilityEntities(actor: attacker, caster: attacker, target: defender, currentAbilityOrEffect: abilityOrEffect);
        using var effects = EffectOnTarget.FindActive(state, effectsQuery, BaseEffect.Hooks.CreateCritChanceBonus);
        // One entities object serves all effects, so Owner and Effect must be set before each
        // call.
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            if (action.CritChanceBonus(entities) is { } bonus) chance += bonus.Addition;
        }
        return Math.Clamp(chance, 0, 100);
    }

    /// <summary>
    /// With 2 weapon hits and 1 extra hit the default is 3. An addition of 2 makes 5, a replacement
    /// of 4 makes 4, and a reset gives 2, without the extra hit.
    /// </summary>
    public int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits)
    {
        var isMelee = battleQuery.IsMeleeAttack(abilityExecutionContext.Current, attacker.GetUnitPosition(state), defender);
        var defaultHits = GetDefaultAttackHits(attacker, weaponHits, isMelee);
        var entities = new AbilityEntities(
            actor: attacker, caster: attacker, target: defender, currentAbilityOrEffect: abilityExecutionContext.Current,
            triggerAbilityOrEffect: abilityExecutionContext.Trigger);

        // Additions are applied first, then the last replacement, then the reset to the weapon's own hits.
        var hits = defaultHits;
        int? replacement = null;
        var isReset = false;
        using var effects = EffectOnTarget.FindActive(state, effectsQuery, BaseEffect.Hooks.CreateEffectHitsBonusForAttack);
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            if (action.HitsBonusForAttack(entities, effect) is not { } bonus) continue;
            if (bonus.Addition is { } addition)
            {
                hits += addition;
                // The minimum softens a reduction and can't lift the hits above the default: with
                // a default of 3, an addition of -3 and a minimum of 1 leave 1, and a minimum of 5
                // counts as 3. A later addition can still go lower.
                if (bonus.Minimum is { } minimum) hits = Math.Max(hits, Math.Min(defaultHits, minimum));
            }
            // Null keeps the earlier replacement, so the last effect that has one wins, and a
            // replacement by 0 counts too.
            replacement = bonus.Override ?? replacement;
            isReset |= bonus.Reset;
        }
        return Math.Max(0, isReset ? weaponHits : replacement ?? hits);
    }

    public int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee) => Math.Max(
        0, weaponHits + attacker.GetStat(StatType.ExtraHits, StatPart.Current) + (isMelee ? attacker.GetStat(StatType.ExtraHitsMelee, StatPart.Current) : 0));

    public DamageAppliedResult CalculateDamageOperation(IEntity attacker, IEntity defender, DealDamageInfo dealDamageInfo)
    {
        var blockChances = calculations.CalculateBlockChances(attacker, defender, dealDamageInfo.FailedBlockIds);
        var evasionChance = calculations.CalculateEvasionChance(attacker, defender);
        var armor = defender.GetComponent<ArmorComponent>();
        var health = defender.GetComponent<HealthComponent>();
        var shield = defender.GetComponent<ShieldComponent>();

        var blockedByShield = calculations.CalculateDamageBlockedByShield(shield.RemainingValue, dealDamageInfo.Damage, attacker, defender);
        var damage = Math.Max(0, dealDamageInfo.Damage - blockedByShield);
        var (didBlock, didEvade) = (false, false);
        List<EntityId>? failedBlockIds = null;
        // PreventBlock wins over ForceBlock because it is tested first. Evasion is rolled only in
        // the last branch, so either flag rules it out too.
        if (dealDamageInfo.PreventBlock)
        {
            // A forced block draws no number.
        }
        else if (dealDamageInfo.ForceBlock)
        {
            damage = calculations.ApplyBlockDamage(blockChances, damage);
            didBlock = true;
        }
        else
        {
            // A block is rolled only after evasion failed. Swapping the two, or rolling both each
            // time, would change the numbers drawn and so the later results of a replay. DidBlock
            // holds the success of the evasion here.
            var evasion = calculations.ApplyRandomEvasion(evasionChance, damage, attacker, defender);
            (damage, didEvade) = (evasion.Damage, evasion.DidBlock);
            if (!didEvade)
            {
                var block = calculations.ApplyRandomBlockDamage(blockChances, damage);
                (damage, didBlock, failedBlockIds) = (block.Damage, block.DidBlock, block.FailedBlockIds);
            }
        }

        var armorDamage = 0;
        if (!dealDamageInfo.BypassArmor && armor.MatchesDamageType(dealDamageInfo.DamageType))
        {
            // Rounding up favours health: 7 damage at 50 percent puts 4 on the armour and 3 on
            // health.
            var share = dealDamageInfo.ArmorFirst ? 1 : configuration.ArmorPercentage.Pct();
            armorDamage = Math.Min(armor.RemainingValue, (int)Fix64.Ceiling(damage * share));
            damage = Math.Max(0, damage - armorDamage);
            // The doubling follows the subtraction, so the extra armour loss doesn't spare health:
            // with 10 damage, a share of 5 and 8 armour left, health takes 5 and the armour loses
            // 8.
            if (defender.ColorWeaknessApplies(attacker)) armorDamage = Math.Min(armor.RemainingValue, 2 * armorDamage);
        }
        // The cap limits health damage alone; armour damage is already set, and overkill is judged
        // by the capped value.
        if (dealDamageInfo.CappedDamage is { } cap) damage = Math.Min(damage, cap);
        // The shield absorbs its part of an evaded hit, too.
        var shieldDamage = Math.Min(shield.RemainingValue, blockedByShield);

        return new(
            dealDamageInfo.DamageType, dealDamageInfo.DamageProfileType, dealDamageInfo.HitIndex,
            isFirstDamagingHit: damage + armorDamage + shieldDamage >= 1 && dealDamageInfo.PreviousHitsDamage == 0, damage, armorDamage, shieldDamage, didBlock,
            didEvade, dealDamageInfo.DidCrit,
            IsOverkill(defender, damage, dealDamageInfo.DidCrit, dealDamageInfo.ForceOverkill, dealDamageInfo.InitialHealth, health.MinimumValue),
            dealDamageInfo.ForceOverkill, dealDamageInfo.PreventLeftoverHits, failedBlockIds, dealDamageInfo.Source, dealDamageInfo.InitialDamage);
    }

    /// <summary>
    /// The shield's part bypasses the modifiers and is added back at the end. With 10 damage and 4
    /// shield, 6 go through the modifiers; if they make 9 and the addition is -2, the result is 4 +
    /// 7 = 11.
    /// </summary>
    public int CalculateAbilityDamage(
        int damage, IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect abilityOrEffect, AbilityOrEffect? triggeringAbilityOrEffect,
        DamageType damageType, DamageProfile damageProfile, int hitIndex)
    {
        var initialDamage = Math.Max(0, damage);
        var shieldDamage = Math.Min(initialDamage, defender.GetStat(StatType.Shield, StatPart.Current));
        var entities = new AbilityEntities(
            actor: attacker, caster: attacker, target: defender, casterTile: attackerTile, targetTiles: defender.GetTiles(state),
            currentAbilityOrEffect: abilityOrEffect, triggerAbilityOrEffect: triggeringAbilityOrEffect, damageProfile: damageProfile?.DamageProfileType,
            damageType: damageType, hitIndex: hitIndex, totalDamage: damage);
        var isMelee = battleQuery.IsMeleeAttack(abilityOrEffect, new UnitPosition(attackerTile), defender);
        var modifiers = calculations.CalculateDefenderModifiersForPrediction(state, entities);
        var modified = CalculateBaseDamageWithAllModifiers(
            initialDamage - shieldDamage, attacker, defender, damageProfile, attackerModifiers: null, modifiers, isCrit: false, isMelee);
        modified = Fix64.Max(0, modified + (int)modifiers.Addition);
        modified = ApplyGroupUnitDamageLimit(
            modified, damageProfile, defender, defender.GetStat(StatType.Health, StatPart.Current), hitsMultipleMembers: false);
        return (int)(shieldDamage + modified);
    }

    /// <summary>The damage that the target takes. Only the size of a squad limits it.</summary>
    public int CalculateDirectDamage(int damage, IEntity target, bool hitsMultipleMembers) =>
        (int)ApplyGroupUnitDamageLimit(damage, profile: null, target, target.GetStat(StatType.Health, StatPart.Current), hitsMultipleMembers);

    /// <summary>
    /// Raises the chance by a percentage of itself, not by points: 40 with an increase of 50 gives
    /// 60. The result may pass 100, which ResolveMachineHit treats as certain.
    /// </summary>
    public int GetMachineDestroyChance(IEntity attacker, IEntity defender, int destroyChance) => defender.HasFlag(UnitFlag.DamagedMachine)
        ? (int)(destroyChance + destroyChance * configuration.DamagedMachineDestroyChanceIncrease.Pct()) : destroyChance;

    public MachineHitInfo ResolveMachineHit(IEntity defender, int destroyChance)
    {
        if (defender.IsDestroyedMachine() || defender.IsDowned()) return default;
        // A chance above 99 destroys without a draw, because the second test is skipped.
        if (destroyChance > 99 || random.NextBool(destroyChance)) return new(IsDestroyed: true, IsDamaged: false);
        // Only a machine without the flag is reported as damaged. The same flag raises the chance
        // in GetMachineDestroyChance.
        return new(IsDestroyed: false, IsDamaged: !defender.HasFlag(UnitFlag.DamagedMachine));
    }

    /// <summary>
    /// Initial health is used, so earlier losses don't change the knockback damage.
    /// </summary>
    public int GetKnockback(IEntity target) => target.IsDisplaceable() && !target.HasTrait(UnitTrait.Immune)
        ? calculations.CalculateKnockbackDamage(target.GetStat(StatType.Health, StatPart.Initial)) : 0;

    public bool IsOverkill(
        IEntity target, int healthDamage, bool isCritical, bool forceOverkill, int? targetHealthBeforeAttack = null, int? minimumHealth = null)
    {
        var health = target.GetStat(StatType.Health, StatPart.Current);
        // With 20 health before the attack, 5 now, OverReduce 0 and a hit of 15, the damage
        // becomes 15 + 20 - 5 = 30, to be compared with 20.
        if (targetHealthBeforeAttack is { } before)
        {
            // The damage of all hits of the attack counts together.
            healthDamage += before + target.GetComponent<HealthComponent>().OverReduce - health;
            health = before;
        }
        return IsOverkill(
            health, healthDamage, isCritical, forceOverkill, target.HasFlag(UnitFlag.PreventOverkill), configuration.AllowOverkill,
            configuration.OverkillDmgPctOfHealth, minimumHealth);
    }

    /// <summary>Whether a kill is an overkill, which leaves nothing to revive.</summary>
    /// <param name="threshold">How far the damage must exceed the target's health, in percent of that health.</param>
    /// <param name="minimumHealth">The health below which the target can't fall. Above 0 it prevents any overkill.</param>
    public static bool IsOverkill(
        int targetHealth, int healthDamage, bool isCritical, bool forceOverkill, bool preventOverkill, bool isAllowed, int threshold, int? minimumHealth)
    {
        // Damage equal to the health is a kill and goes on; less ends here, even when forced.
        // forceOverkill is tested before preventOverkill and so wins over it.
        if (!isAllowed || minimumHealth > 0 || healthDamage < targetHealth) return false;
        if (forceOverkill) return true;
        if (preventOverkill) return false;
        // A critical kill needs no excess. Otherwise 30 damage against 20 health exceeds it by 50
        // percent, and meeting the threshold exactly is enough.
        return isCritical || (int)(((Fix64)healthDamage - targetHealth) / targetHealth * 100) >= threshold;
    }

    public int GetGroupUnitRemainingMemberCount(int initialHealth, int totalMembers, int currentHealth) =>
        DamageCalculations.GetGroupUnitRemainingMemberCount(initialHealth, totalMembers, currentHealth);

    /// <summary>
    /// ApplyGroupUnitDamageLimit passes the living members less one, to get the health at which the
    /// next member has fallen.
    /// </summary>
    public int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int totalMembers, int aliveMembers) =>
        DamageCalculations.GetGroupUnitMaxHealthWithRemainingMembers(initialHealth, totalMembers, aliveMembers);
}
