/*
 * Predicts an attack as a range of damage to shield, armour and health, with one scenario for each
 * possible block and one for none. Both PredictAttack methods run PredictAttackRaw inside
 * processor.SimulateEffects, so that it works with the effects for the attacker's position. For
 * each hit it settles the profile, builds the range, applies modifiers and trait limits, divides
 * the result with the shield and derives the scenarios. Later hits learn of the earlier damage
 * through the request. The helpers for modifiers, armour and squads also serve
 * CalculateAbilityDamage.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Predicts attacks, and resolves them. Both use the same calculations, so an action does what the player was shown before it.</summary>
public sealed partial class DamagePrediction(
    DamageConfiguration configuration, IDamageCalculations calculations, IRepairCalculations repairCalculations, IPseudoRNG random,
    IAbilitiesDatabase abilitiesDatabase, IOperationProcessor processor, IMatchState state, IEffectsQuery effectsQuery, IBattleQuery battleQuery)
    : IDamagePrediction
{
    /// <summary>
    /// Shared by all instances, so it must stay empty; an added trait would count for every
    /// attacker whose traits are null.
    /// </summary>
    private static readonly List<UnitTrait> _noTraits = [];

    public DamagePredictionResult PredictAttack(AttackPredictionRequest request) =>
        processor.SimulateEffects(request.Attacker, PositionOf(request), () => PredictAttackRaw(request));

    /// <summary>
    /// damage and hits are called inside the simulation, after prePredictionAction, and so can see
    /// what it changed. At least one hit is predicted, even if hits returns 0.
    /// </summary>
    public DamagePredictionResult PredictAttack(
        AttackPredictionRequest request, Func<int> damage, Func<int> hits, Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        processor.SimulateEffects(request.Attacker, PositionOf(request), () =>
        {
            prePredictionAction?.Invoke();
            request.Damage = damage();
            var result = PredictAttackRaw(request);
            var count = hits();
            for (var hit = 1; hit < count; hit++)
            {
                request.HitIndex = hit;
                // result grows with each Add, so this is the sum of all earlier hits in the
                // scenario of the first block, or without a block if there is none. If its minimum
                // is 10 health damage, the next hit starts with 10 less health.
                request.PreviousHitsPrediction = result.DefaultBlockScenario.Damage;
                result.Add(PredictAttackRaw(request));
            }
            postPredictionAction?.Invoke();
            return result;
        });

    public DamagePredictionResult PredictNormalAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, bool bypassArmor)
    {
        var type = attacker.GetNormalAttackType();
        // The attack's own ability entry makes the prediction. The type stands as both current and
        // trigger, and a missing ability state becomes the default.
        return abilitiesDatabase.GetActive(type).PredictAttack(
            new AbilityEntities(
                actor: attacker, caster: attacker, owner: attacker, target: defender, casterTile: attackerPosition.MainTile,
                casterTiles: attackerPosition.Tiles, targetTile: defender.GetMainTile(state), currentAbilityOrEffect: type, triggerAbilityOrEffect: type),
            attacker.GetAbilityState(type) ?? default, bypassArmor);
    }

    /// <summary>
    /// Both the simulation and the raw prediction take the position from here, so they agree. The
    /// requested position wins, which lets an attack be predicted from where the attacker doesn't
    /// stand.
    /// </summary>
    private UnitPosition PositionOf(in AttackPredictionRequest request) => request.AttackerPosition ?? request.Attacker.GetUnitPosition(state);

    /// <summary>Predicts one hit with the effects that are active now.</summary>
    private DamagePredictionResult PredictAttackRaw(in AttackPredictionRequest request)
    {
        var (attacker, defender) = (request.Attacker, request.Defender);
        if (!defender.TryGetComponent(out HealthComponent? health)) return NoDamage();
        var attackerPosition = PositionOf(request);
        var defenderPosition = defender.GetUnitPosition(state);
        var armor = defender.GetComponent<ArmorComponent>();
        var shield = defender.GetComponent<ShieldComponent>();
        var damageType = attacker.GetBaseUnitComponent()?.DamageType ?? DamageType.Physical;

        var earlier = request.PreviousHitsPrediction ?? default;
        var currentHealth = Math.Max(0, health.RemainingValue - earlier.HealthDamage.Min);
        var currentArmor = Math.Max(0, armor.RemainingValue - earlier.ArmorDamage.Min);
        // A larger shield lets less damage through, so the low end of the range uses the shield
        // after the smallest earlier damage, and the high end after the largest. With 10 shield
        // and earlier damage of 2 to 6, the ends use 8 and 4.
        var shieldForLowEnd = Math.Max(0, shield.RemainingValue - earlier.ShieldDamage.Min);
        var currentShield = Math.Max(0, shield.RemainingValue - earlier.ShieldDamage.Max);
        var isMelee = battleQuery.IsMeleeAttack(request.CurrentAbilityOrEffect, attackerPosition, defender);
        var profile = request.DamageProfile ?? battleQuery.GetDamageProfileOrDefault(DamageProfileType.None);

        var entities = new AbilityEntities(
            actor: attacker, caster: attacker, target: defender, casterTile: attackerPosition.MainTile, casterTiles: attackerPosition.Tiles,
            targetTile: defenderPosition.MainTile, targetTiles: defenderPosition.Tiles,
            currentAbilityOrEffect: request.CurrentAbilityOrEffect ?? request.TriggeringAbilityOrEffect,
            triggerAbilityOrEffect: request.TriggeringAbilityOrEffect, damageType: damageType, hitIndex: request.HitIndex, wasCrit: request.IsCrit,
            totalDamage: request.Damage, damageProfile: profile.DamageProfileType);
        // The adjusted type must reach both profile and entities before the modifiers are
        // calculated; otherwise these would be worked out for the old type.
        var profileType = calculations.AdjustDamageProfileType(entities);
        if (profileType != profile.DamageProfileType) profile = battleQuery.GetDamageProfileOrDefault(profileType);
        entities.DamageProfile = profileType;

        var attackerModifiers = calculations.CalculateAttackerModifiersForPrediction(state, entities);
        var baseDamage = attackerModifiers.Override is { } replacement ? (int)replacement : Math.Max(0, request.Damage ?? 0);
        var range = request.UseDamageSpread
            ? GetBaseDamageFix64(baseDamage, attacker.IsAttackMaxOutDamage(state), isMelee ? 0 : attacker.GetStat(StatType.ExtraMaxDamage, StatPart.Current))
            : new MinMaxDamageFix64(baseDamage, baseDamage);
        // A hit with a base damage of at least 1 gets a floor of 1, here and again after the
        // modifiers, but the second time only if the shield takes nothing. The trait limits come
        // later and can still bring it to 0.
        var mustHurt = baseDamage >= 1 && attackerModifiers.Multiplier > 0;
        if (mustHurt) range.MathMax(1);

        // This first split keeps the shield's part away from the modifiers. The split is made
        // again after them: if the shield takes 4 of 6 and the other 2 become 5, the total of 9 is
        // divided anew.
        var shieldDamage = new MinMaxDamageFix64(
            calculations.CalculateDamageBlockedByShield(shieldForLowEnd, range.Min, attacker, defender),
            calculations.CalculateDamageBlockedByShield(currentShield, range.Max, attacker, defender));
        var defenderModifiers = calculations.CalculateDefenderModifiersForPrediction(state, entities);
        // Each addition loses its fraction before the sum: 1.6 and 1.6 give 2, not 3.
        var addition = (int)attackerModifiers.Addition + (int)defenderModifiers.Addition;
        var damage = new MinMaxDamageFix64(
            ApplyModifiers(addition + (int)(range.Min - shieldDamage.Min), request.IsCrit),
            ApplyModifiers(addition + (int)(range.Max - shieldDamage.Max), request.IsCrit), request.Max);
        if (mustHurt && shieldDamage.Max == 0) damage.MathMax(1);
        ApplyTraitDamageLimitsToAttackDamage(
            ref damage, attacker, defender, profile, currentHealth, currentArmor, request.DefenderInitialHealth ?? health.RemainingValue,
            request.ForceOverkill, health.MinimumValue);
        // The shield also absorbs its part of the bonuses.
        ShareWithShield(ref damage.Min, ref shieldDamage.Min, shieldForLowEnd);
        ShareWithShield(ref damage.Max, ref shieldDamage.Max, currentShield);

        var blockScenarios = new List<DamagePredictionScenario>();
        var unblocked = Fix64.One;
        if (!profile.HasTrait(DamageTrait.NoBlocking))
        {
            // A block is tried only when all earlier ones failed. The rest is reduced by the block's share of all outcomes and not by its chance; this must stay, because players know the resulting numbers.
            var reached = Fix64.One;
            foreach (var block in calculations.CalculateBlockChances(attacker, defender, failedBlockIds: null) ?? [])
            {
                // With three blocks of 50 percent, the first has a share of 0.5 and leaves 0.5
                // reached; the second has 0.25 and leaves 0.5 * 0.75 = 0.375; the third has
                // 0.1875. That leaves 0.0625 unblocked. As whole percents these become 50, 25, 18
                // and 6, so the probabilities can sum to less than 100.
                var share = reached * block.BlockChance.Pct();
                blockScenarios.Add(CalculateDamagePredictionScenario(
                    attacker, defender, damageType, currentArmor, damage, shieldDamage, block.BlockDamage, (int)(share * 100), out _));
                reached *= 1 - share;
                unblocked -= share;
            }
        }
        var scenario = CalculateDamagePredictionScenario(
            attacker, defender, damageType, currentArmor, damage, shieldDamage, blockDamage: 0, (int)(unblocked * 100), out var isLimitedByMinimum);

        return new()
        {
            CurrentHealth = currentHealth,
            CurrentArmor = currentArmor,
            CurrentShield = currentShield,
            DamageType = damageType,
            DamageProfile = profile,
            DefaultScenario = scenario,
            BlockScenarios = blockScenarios,
            ExtraDamageEntities = attackerModifiers.ExtraDamageEntities,
            AccurateHealthDamage = new(scenario.Damage.HealthDamage.Min, scenario.Damage.HealthDamage.Max, currentHealth),
            AccurateArmorDamage = new(scenario.Damage.ArmorDamage.Min, scenario.Damage.ArmorDamage.Max, currentArmor),
            AccurateShieldDamage = new(scenario.Damage.ShieldDamage.Min, scenario.Damage.ShieldDamage.Max, currentShield),
            TotalDamage = new MinMaxDamage(damage).Add(shieldDamage),
            Modifiers = [.. attackerModifiers.DamageBonusesForInfo, .. defenderModifiers.DamageBonusesForInfo],
            IndividualHitDamage = [baseDamage],
            LimitedByMinHp = isLimitedByMinimum,
            MightCrit = calculations.CouldCrit(attacker),
            ForceOverkill = request.ForceOverkill,
            PreventOverkill = defender.HasFlag(UnitFlag.PreventOverkill),
            OverkillDmgPctOfHealth = configuration.AllowOverkill ? configuration.OverkillDmgPctOfHealth : null,
            AppliedHits = 1,
        };

        // Keeps the sum of both parts and changes only how it is divided.
        void ShareWithShield(ref Fix64 rest, ref Fix64 absorbed, int remainingShield)
        {
            var total = rest + absorbed;
            absorbed = calculations.CalculateDamageBlockedByShield(remainingShield, total, attacker, defender);
            rest = total - absorbed;
        }

        // isCrit is a parameter because a local function can't capture request, which is an in
        // parameter.
        Fix64 ApplyModifiers(int amount, bool isCrit) =>
            CalculateBaseDamageWithAllModifiers(amount, attacker, defender, profile, attackerModifiers, defenderModifiers, isCrit, isMelee);
    }

    /// <summary>The prediction for a machine. Hits destroy it by chance, not by damage; with 0 health it would count as killed.</summary>
    private static DamagePredictionResult NoDamage() => new()
    {
        CurrentHealth = 1, DefaultScenario = new(100, default), BlockScenarios = [], ExtraDamageEntities = [], Modifiers = [], IndividualHitDamage = [0], AppliedHits = 1,
    };

    /// <summary>
    /// Extra damage raises the upper end: 8 to 12 with 3 extra gives 8 to 15. When maxed out, both
    /// ends are 15.
    /// </summary>
    private MinMaxDamageFix64 GetBaseDamageFix64(Fix64 damage, bool isMaxedOut, int extraMaxDamage)
    {
        var max = calculations.CalculateMaxDamage(damage) + extraMaxDamage;
        return new(isMaxedOut ? max : calculations.CalculateMinDamage(damage), max);
    }

    /// <summary>The damage with all modifiers except additions. An attack applies these before, an ability after.</summary>
    private Fix64 CalculateBaseDamageWithAllModifiers(
        Fix64 damage, IEntity attacker, IEntity defender, DamageProfile? profile, in DamageModifiers? attackerModifiers, in DamageModifiers defenderModifiers,
        bool isCrit, bool isMelee)
    {
        // The multipliers follow the armour, so they scale what it lets through; moving them up
        // could change the result. For an ability attackerModifiers is null, which skips the
        // attacker's steps and leaves the piercing bonus and the ignored armour at 0.
        if (attackerModifiers is { } capped) damage = calculations.CalculateCappedModifiers(capped, damage);
        damage = calculations.CalculateCappedModifiers(defenderModifiers, damage);
        damage = GetBaseDamageWithFixedPiercedArmor(
            damage, attacker, defender, profile, attackerModifiers?.Piercing ?? 0, attackerModifiers?.IgnoreArmor ?? 0, isCrit, isMelee);
        if (attackerModifiers is { } attacking) damage = calculations.CalculateBaseDamageWithModifiers(damage, attacking.Multiplier);
        return calculations.CalculateBaseDamageWithModifiers(damage, defenderModifiers.Multiplier);
    }

    private Fix64 GetBaseDamageWithFixedPiercedArmor(
        Fix64 damage, IEntity attacker, IEntity defender, DamageProfile? profile, Fix64 piercingBonus, Fix64 ignoredArmor, bool isCrit, bool isMelee)
    {
        var piercing = GetAttackPiercingDamageRatio(attacker, profile, piercingBonus, isMelee);
        var armor = Math.Max(defender.GetStat(StatType.FixedArmor, StatPart.Current) - (int)ignoredArmor, 0);
        // Each pass reduces what the pass before left, with the same armour and piercing.
        for (var pass = GetArmorPasses(defender, profile, isCrit); pass > 0; pass--)
            damage = StaticBattleRules.Damage.GetDamageWithPiercing(damage, piercing, armor);
        return damage;
    }

    /// <summary>How many times the defender's armour reduces the hit.</summary>
    private int GetArmorPasses(IEntity defender, DamageProfile? profile, bool isCrit)
    {
        // A critical hit meets the armour once, whatever the defender's ability or trait.
        if (isCrit) return 1;
        if (defender.HasTriggeredAbility(TriggeredAbilityType.AblativePlating))
        {
            var threshold = abilitiesDatabase.GetConfig(TriggeredAbilityType.AblativePlating).GetVariableForLevel(
                AbilityVariableType.pierceRatio, defender.GetAbilityState(TriggeredAbilityType.AblativePlating) ?? default);
            // The profile's own ratio is compared, without the attacker's bonuses. A ratio equal
            // to the threshold goes on to the trait below. The passes of ability and trait don't
            // add up.
            if (profile == null || profile.PiercingDamageRatio < threshold) return 3;
        }
        return defender.HasTrait(UnitTrait.MkXPondrel) ? 2 : 1;
    }

    private static int GetAttackPiercingDamageRatio(IEntity attacker, DamageProfile? profile, Fix64 piercingBonus, bool isMelee)
    {
        if (profile == null) return 0;
        var extra = attacker.GetStat(isMelee ? StatType.ExtraPierceMelee : StatType.ExtraPierceRanged, StatPart.Current);
        var traits = (ICollection<UnitTrait>?)attacker.GetTraits() ?? _noTraits;
        // The clamp follows the sum, so a negative part can offset an excess: 80 + 50 - 20 gives
        // 100, not 80.
        return Math.Clamp(extra + StaticBattleRules.Damage.GetPiercingRatio(profile, traits) + (int)piercingBonus, 0, 100);
    }

    private void ApplyTraitDamageLimitsToAttackDamage(
        ref MinMaxDamageFix64 damage, IEntity attacker, IEntity defender, DamageProfile profile, int currentHealth, int currentArmor, int initialHealth,
        bool forceOverkill, int? minimumHealth)
    {
        // Counts what earlier hits took: with 20 health at first, 5 now and a minimum of 15, 30
        // damage meets 20 health. It must run before the squad limit lowers damage.Min.
        var isOverkill = IsOverkill(
            initialHealth, initialHealth - currentHealth + (int)damage.Min, isCritical: false, forceOverkill, defender.HasFlag(UnitFlag.PreventOverkill),
            configuration.AllowOverkill, configuration.OverkillDmgPctOfHealth, minimumHealth);
        damage.Min = ApplyGroupUnitDamageLimit(damage.Min, profile, defender, currentHealth, hitsMultipleMembers: false);
        damage.Max = ApplyGroupUnitDamageLimit(damage.Max, profile, defender, currentHealth, hitsMultipleMembers: false);
        // Unless the hit is an overkill, the damage stays 1 below the current health: at 8 health
        // the limit is 7. A unit that had only 1 health at first isn't saved.
        if (!isOverkill && initialHealth >= 2 && currentHealth >= 1 && defender.HasTrait(UnitTrait.Resilient))
        {
            damage.Min = Fix64.Min(damage.Min, currentHealth - 1);
            damage.Max = Fix64.Min(damage.Max, currentHealth - 1);
        }
        if (defender.HasTrait(UnitTrait.Impervious))
        {
            // A unit with this trait is hurt only by critical hits, and they kill it.
            var critChance = attacker.GetStat(StatType.CriticalChance, StatPart.Current);
            // This overwrites the limits above, so it has to come last. The amount includes the
            // armour, so that the kill gets through it: 12 health and 5 armour at a chance of 30
            // give 0 to 17.
            damage.Min = critChance >= 100 ? currentHealth + currentArmor : 0;
            damage.Max = critChance >= 1 ? currentHealth + currentArmor : 0;
        }
    }

    /// <summary>Limits the damage, because one hit kills at most one member of a squad.</summary>
    private Fix64 ApplyGroupUnitDamageLimit(Fix64 damage, DamageProfile? profile, IEntity defender, int currentHealth, bool hitsMultipleMembers)
    {
        var members = defender.GetStat(StatType.NumberOfMembers, StatPart.Initial);
        if (members < 2 || hitsMultipleMembers || profile?.HasTrait(DamageTrait.HitsMultipleMembers) == true) return damage;
        var health = defender.GetStat(StatType.Health, StatPart.Initial);
        var alive = GetGroupUnitRemainingMemberCount(health, members, currentHealth);
        // If 3 members live at 25 health and 2 can have at most 20, one hit takes at most 5. The
        // last living member has no such limit.
        return alive < 2 ? damage : Fix64.Min(damage, currentHealth - GetGroupUnitMaxHealthWithRemainingMembers(health, members, alive - 1));
    }

    private DamagePredictionScenario CalculateDamagePredictionScenario(
        IEntity attacker, IEntity defender, DamageType damageType, int currentArmor, MinMaxDamageFix64 damage, MinMaxDamageFix64 shieldDamage,
        int blockDamage, int probability, out bool isLimitedByMinimum)
    {
        var low = Fix64.Max(0, damage.Min - blockDamage);
        var high = Fix64.Max(0, damage.Max - blockDamage);
        var remainingArmor = defender.GetComponent<ArmorComponent>().MatchesDamageType(damageType) ? currentArmor : 0;
        var armorLow = calculations.CalculateDamageBlockedByArmor(remainingArmor, low);
        var armorHigh = calculations.CalculateDamageBlockedByArmor(remainingArmor, high);
        var health = defender.GetComponent<HealthComponent>();
        // MaxReduceByMinimum respects the defender's minimum health; only the upper end reports
        // whether that limited the damage.
        var healthLow = health.MaxReduceByMinimum(Math.Max(0, (int)low - armorLow));
        var healthHigh = health.MaxReduceByMinimum(Math.Max(0, (int)high - armorHigh), out isLimitedByMinimum);
        // Follows the health damage, as in CalculateDamageOperation; doubling earlier would let
        // the extra armour loss spare health.
        if (defender.ColorWeaknessApplies(attacker))
        {
            armorLow = calculations.EnsureArmorDamageNotGreaterRemaining(remainingArmor, 2 * armorLow);
            armorHigh = calculations.EnsureArmorDamageNotGreaterRemaining(remainingArmor, 2 * armorHigh);
        }
        return new(probability, new(new(healthLow, healthHigh), new(armorLow, armorHigh), new MinMaxDamage(shieldDamage)));
    }
}
