/*
 * Declares combat bonuses as formulas instead of computing them on the spot. An effect overrides
 * properties such as AttackDamage, DefenceDamage, AttackHits or Piercing with an amount and a
 * trigger that says which attacks it counts for. ActiveWhen, ReactsWhen and EndsWhen add the
 * conditions for being active, reacting and ending. The formulas get their numbers only when they
 * are calculated for given entities, as the GetLocalizationDataInternal overrides do for the
 * texts. Effects that show a current value share one private formula between text and attack, so a
 * change there reaches both.
 */
namespace KalnBattle;

// The unit that has one of these hits harder, or through armour.

/// <summary>The more the units have killed in melee, the harder it hits and the less the mind harms it.</summary>
public sealed class BlessingsOfVarnak_ModifiersEffect() : BonusEffect(TriggeredAbilityType.BlessingsOfVarnak)
{
    /// <summary>
    /// The multiplier is the number of units defeated in melee, counted over living and dead units
    /// and capped by nrOfHeroes. With 10 percent, a cap of 5 and 7 such defeats, the bonus is 10 ×
    /// 5 = 50 percent.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(DSL.Multiply(Constant(Const.extraDmgPct), ScaledReductionBasedOnKilledInMelee(Config, DSL)), OwnerAttacks, by: DSL.Caster);

    /// <summary>
    /// Uses the same capped multiplier as the attack bonus, but only against psychic damage.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(
        DSL.Multiply(Constant(Const.dmgPctReduction), ScaledReductionBasedOnKilledInMelee(Config, DSL)),
        OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic), by: DSL.Caster);

    /// <summary>How many times the percentages count.</summary>
    public static IAmountFormula ScaledReductionBasedOnKilledInMelee(AbilityConfiguration config, DSLFactory dsl) => dsl.Min(
        dsl.UnitsDefeatedIn(dsl.AllAliveUnits() + dsl.AllDeadUnits(), melee: true), dsl.Direct(config.GetNumberConstant(Const.nrOfHeroes)));
}

public sealed class AvalancheOfMuscleTargetEffect() : BonusEffect(TriggeredAbilityType.AvalancheOfMuscle)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging);
}

public sealed class BeaconOfRage_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    /// <summary>
    /// Grows in proportion to the effect's level: an extra damage of 4 at level 3 gives 12.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.EffectLevel(DSL.Effect)), OwnerAttacks, by: DSL.Owner);
}

public sealed class BeastRuckla_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.BeastRuckla)
{
    /// <summary>
    /// The two traits are joined in one trigger, so a target that has both still gives the
    /// percentage once.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacksInMelee & (TargetHas(UnitTrait.Vehicle) | TargetHas(UnitTrait.BigTarget)));
}

public sealed class BlackRage_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.BlackRage)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging & IsNormalAttack);
}

/// <summary>Pierces armour in melee and heals itself by it.</summary>
public sealed class BloodChalice_HealOnAttackEffect() : BonusEffect(ActiveAbilityType.BloodChalice)
{
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(OwnerAttacksInMelee, Variable(Var.extraPierceRatio));
    /// <summary>
    /// Healing is a reaction to the attack event and not part of the piercing bonus, so it needs
    /// the melee condition again; without it ranged attacks would heal too.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.Attack) & OwnerAttacksInMelee;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal));
}

/// <summary>Whoever is next to enemies, or began the turn there, attacks worse.</summary>
public sealed class CloseCombatWeakness_ReduceDmg_Effect() : BonusEffect(TriggeredAbilityType.CloseCombatWeakness)
{
    protected override AbilityTrigger ActiveWhen => NearbyEnemiesCondition();
    /// <summary>
    /// The condition depends on who stands nearby and on effects that suppress or prolong the
    /// weakness, so it has to be checked again when either changes.
    /// </summary>
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;

    // The configured percentages are negative.
    protected override EffectBonus? AttackDamage => PercentMore(
        DSL.If(
            DSL.IsMeleeAttack(), Constant(Const.dmgPctReduction),
            DSL.If(DSL.HasEffect(DSL.Caster, EffectType.SuppressRangeCloseCombatWeakness), DSL.Zero, Constant(Const.dmgPctReduction_2))),
        DSL.OwnerIsActor & NearbyEnemiesCondition());

    /// <summary>
    /// The suppressing effect overrules both causes. Otherwise one cause is enough: an enemy
    /// adjacent now, or the active marker left by the start of the turn.
    /// </summary>
    public AbilityTrigger NearbyEnemiesCondition() =>
        !DSL.HasEffect(DSL.Owner, EffectType.SuppressCloseCombatWeakness, onlyActive: true) &
        (DSL.HasAdjacentEnemies(DSL.Caster, DSL.CasterTile, includeSteppableOrObjects: false) |
            DSL.HasEffect(DSL.Owner, EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy, onlyActive: true));

    /// <summary>
    /// An enemy adjacent at the start of the turn puts a marker effect on the owner. Stepping away
    /// afterwards therefore does not lift the penalty while that marker is active.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.HasAdjacentEnemies(DSL.Owner, DSL.Owner, includeSteppableOrObjects: false);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(
            EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy, DSL.Direct(GetAbilityStateReference(effect)), DSL.Owner, DSL.Owner, DSL.One);
}

public sealed class CondemnorStake_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.CondemnorStake)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & TargetHas(UnitTrait.Thessik));
}

/// <summary>For a unit that has not moved yet.</summary>
public sealed class CrushingStrikeEffect() : BonusEffect(TriggeredAbilityType.CrushingStrike)
{
    protected override AbilityTrigger ActiveWhen => DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacksInMelee & IsNormalAttack);
}

/// <summary>Hits harder and takes less, each time it levels up; twice as much against Chaos or beside its own.</summary>
public sealed class VastreelEffect() : BonusEffect(TriggeredAbilityType.Vastreel)
{
    /// <summary>
    /// The trigger leaves out just one kind of attack by the owner, the normal ranged one. Melee
    /// attacks count whether normal or not, and ranged ones count if they are not normal.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(GetEffectAmount(Variable(Var.extraDmg), isDefense: false), DSL.OwnerIsActor & (DSL.IsMeleeAttack() | !IsNormalAttack), by: DSL.Caster);

    protected override EffectBonus? DefenceDamage =>
        Minus(GetEffectAmount(Variable(Var.dmgReduction), isDefense: true), OwnerIsAttacked, by: DSL.Caster);

    private IAmountFormula GetEffectAmount(IAmountFormula baseAmount, bool isDefense)
    {
        // The level is multiplied in before doubling: a base of 3 at level 2 gives 6, or 12 when
        // the double condition holds.
        var amount = DSL.Multiply(baseAmount, DSL.EffectLevel(DSL.Effect));
        return DSL.If(GetDoubleEffectCondition(isDefense), DSL.Double(amount), amount);
    }

    /// <summary>
    /// The opponent is the target when the owner attacks and the actor when it defends, so the flag
    /// must match the bonus that asks. Either a hostile Chaos opponent or one adjacent friend of
    /// the faction is enough, and both together still double only once.
    /// </summary>
    private AbilityTrigger GetDoubleEffectCondition(bool isDefense)
    {
        var other = isDefense ? DSL.Actor : DSL.Target;
        return (DSL.HasTrait(other, UnitTrait.Chaos) & DSL.AreEnemies(other, DSL.Owner)) |
            DSL.AmountIsGreaterThanZero(DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Umbrathi));
    }
}

public sealed class DecoysAndMisdirection_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.DecoysAndMisdirection)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks);
}

public sealed class EmplacementMeleeEffect() : BonusEffect(TriggeredAbilityType.Emplacement)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.damageModifier), OwnerAttacksInMelee);
}

public sealed class EmplacementRangedEffect() : BonusEffect(TriggeredAbilityType.Emplacement)
{
    /// <summary>
    /// Unlike the melee bonus above, this one is lost as soon as the caster has the Moved flag.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.damageModifier_2), OwnerAttacksFromAfar & DSL.DoesNotHaveFlag(DSL.Caster, UnitFlag.Moved));
}

/// <summary>For each of its own beside it.</summary>
public sealed class EnmityForTheUnworthy_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.EnmityForTheUnworthy)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(AdjacentFriendlyUmbratUnitsAmount());
    protected override EffectBonus? AttackDamage => Plus(CurrentDamage(Variable(Var.extraDmg)), OwnerAttacks, by: DSL.Owner);

    /// <summary>
    /// The base amount is a parameter because the attack passes Variable while the text passes
    /// DSL.ConfigVar. Both then go through the same multiplication: 2 extra damage with 3 friends
    /// gives 6.
    /// </summary>
    private IAmountFormula CurrentDamage(IAmountFormula extraDmg) => DSL.Multiply(extraDmg, AdjacentFriendlyUmbratUnitsAmount());

    /// <summary>
    /// Steppable units and objects are dropped before counting. The active condition uses this same
    /// count, so the effect is inactive exactly when the bonus would be multiplied by zero.
    /// </summary>
    private IAmountFormula AdjacentFriendlyUmbratUnitsAmount() =>
        DSL.Count(DSL.NonSteppableOrObjectUnits(DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Umbrathi)));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = CurrentDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config)).Calculate(entities) };
}

/// <summary>For each unit beside it, of either side.</summary>
public sealed class EnmityForTheUnworthy_ExtraDamagePctEffect() : BonusEffect(TriggeredAbilityType.EnmityForTheUnworthy)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(AdjacentUnitsAmount());
    protected override EffectBonus? AttackDamage => PercentMore(CurrentDamagePct(Variable(Var.extraDmgPct)), OwnerAttacks, by: DSL.Owner);

    private IAmountFormula CurrentDamagePct(IAmountFormula extraDmgPct) => DSL.Multiply(extraDmgPct, AdjacentUnitsAmount());
    /// <summary>
    /// Friends and enemies count alike, so 10 percent with one friend and two enemies beside the
    /// owner gives 30 percent. The active condition, the attack and the text all rely on this
    /// count.
    /// </summary>
    private IAmountFormula AdjacentUnitsAmount() => DSL.Count(DSL.NonSteppableOrObjectUnits(DSL.AdjacentUnits(DSL.Owner, unique: true)));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgPctCurrent] = CurrentDamagePct(DSL.ConfigVar(Var.extraDmgPct, abilityState, Config)).Calculate(entities) };
}

/// <summary>Against those it has frightened, with more hits if they are of Chaos.</summary>
public sealed class FearedInterrogator_OwnerEffect() : BonusEffect(TriggeredAbilityType.FearedInterrogator)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), AttacksTheFrightened);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.extraHits), AttacksTheFrightened & TargetHas(UnitTrait.Chaos));

    /// <summary>
    /// Shared by both bonuses, so the extra hits can never apply where the extra damage does not;
    /// they only add the Chaos condition.
    /// </summary>
    private AbilityTrigger AttacksTheFrightened => OwnerAttacks & DSL.HasEffect(DSL.Target, EffectType.FearedInterrogator_Target);
}

public sealed class FeederTendrils_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.FeederTendrils)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack & IsCharging);
}

/// <summary>For one ability or attack.</summary>
public sealed class CarnOxideGuns_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.CarnoxideGuns)
{
    /// <summary>
    /// Only the caster is tested, so an ability of the owner ends the effect even if it was not a
    /// ranged attack and gained nothing from it.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsCaster;
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar) with { AbilityOrEffect = null };
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(OwnerAttacksFromAfar, Constant(Const.extraPierce));
}

/// <summary>Grows with the level of the effect.</summary>
public sealed class FuelledByFury_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.FuelledByFury)
{
    protected override EffectBonus? AttackDamage => Plus(GetCurrentExtraDamage(Variable(Var.extraDmg)), OwnerAttacks, by: DSL.Owner);

    /// <summary>
    /// Takes the extra damage from a given ability state, which lets other code ask for the current
    /// value. It ends in the same multiplication by level as the attack bonus, so the two agree.
    /// </summary>
    public IAmountFormula GetCurrentExtraDamage(AbilityState abilityState) => GetCurrentExtraDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config));
    private IAmountFormula GetCurrentExtraDamage(IAmountFormula extraDmg) => DSL.Multiply(extraDmg, DSL.EffectLevel(DSL.Effect));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = GetCurrentExtraDamage(abilityState).Calculate(entities) };
}

public sealed class HatefulAssault_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.HatefulAssault)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging);
}

public sealed class HeavyGravCannonEffect() : BonusEffect(TriggeredAbilityType.HeavyGravCannon)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), ShootsAtMetal) with { AbilityOrEffect = null };
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(ShootsAtMetal, Variable(Var.extraPierceRatio));

    /// <summary>
    /// One of the three traits is enough. Damage and piercing share this trigger, so a change here
    /// moves both together.
    /// </summary>
    private AbilityTrigger ShootsAtMetal =>
        DSL.OwnerIsActor & DSL.IsRangedAttack() & (TargetHas(UnitTrait.Mechanical) | TargetHas(UnitTrait.MkXPondrel) | TargetHas(UnitTrait.BulwarkArmour));
}

/// <summary>For a unit that stands still. To teleport is not to move.</summary>
public sealed class HeavyWeapon_ExtraDmgEffect() : BonusEffect(UnitTrait.HeavyWeapon)
{
    /// <summary>
    /// A MortisRound doubles the percentage, for example from 25 to 50. During the owner's turn the
    /// attack must come before the TurnFinished flag is set; outside it that flag does not matter.
    /// In both cases the unit must lack the Moved flag or have the Teleported one, so a unit with
    /// both flags still qualifies.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        DSL.If(DSL.TriggeringAbilityIs(ActiveAbilityType.MortisRound), DSL.Double(Constant(Const.extraDmgPct)), Constant(Const.extraDmgPct)),
        OwnerAttacksFromAfar & (!DSL.IsOwnersTurn() | DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.TurnFinished)) &
            (DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved) | DSL.HasFlag(DSL.Owner, UnitFlag.Teleported))) with { AbilityOrEffect = EffectType };
}

public sealed class HuntersBeyondDeath_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & TargetHas(UnitTrait.Thessik), by: DSL.Owner) with { AbilityOrEffect = null };
}

/// <summary>For each tile of ice around.</summary>
public sealed class LordOfTempests_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.LordOfTempests)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(IceAround);
    protected override EffectBonus? AttackDamage => Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.Count(IceAround)), OwnerAttacks, by: IceAround);

    /// <summary>
    /// The centre is left out, so ice under the unit itself does not count. With 2 extra damage and
    /// 3 icy tiles around, the bonus is 6.
    /// </summary>
    private TargetsSelector IceAround => DSL.EntitiesWithEffects(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false), [EffectType.Ice]);

    /// <summary>
    /// The text receives the number of icy tiles, not the resulting damage.
    /// </summary>
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.nrOfTilesCurrent] = IceAround.Count(entities) };
}

/// <summary>Grows with the level of the effect.</summary>
public sealed class MachineVengeanceEffect() : BonusEffect(EffectType.MachineVengeance)
{
    /// <summary>
    /// The percentage comes from the battle configuration under an effect key, not from an
    /// ability's constants or variables. At 5 percent and level 4 it gives 20 percent.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(DSL.Multiply(BattleNumber(EffectConfigType.MachineVengeanceExtraPct), DSL.EffectLevel(DSL.Effect)), OwnerAttacks, by: DSL.Owner);
}

/// <summary>For each turn in which it has attacked.</summary>
public sealed class MartialInspiration_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.MartialInspiration)
{
    /// <summary>
    /// The condition names two abilities, so an attack made through any other ability gains
    /// nothing, however many turns have been counted.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        GetBuffPct(DSL, Variable(Var.extraDmgPct)),
        OwnerAttacks & (DSL.CurrentAbilityIs(ActiveAbilityType.MartialInspiration) | DSL.CurrentAbilityIs(TriggeredAbilityType.LegacyOfCombat)),
        by: DSL.Owner) with { AbilityOrEffect = EffectType };

    /// <summary>
    /// Being static, this gives the current percentage to callers that have no effect instance.
    /// With 10 percent and 3 turns with attacks it yields 30.
    /// </summary>
    public static IAmountFormula GetBuffPct(DSLFactory dsl, AbilityConfiguration config, AbilityState abilityState) =>
        GetBuffPct(dsl, dsl.ConfigVar(Var.extraDmgPct, abilityState, config));

    private static IAmountFormula GetBuffPct(DSLFactory dsl, IAmountFormula extraDmgPct) => dsl.Multiply(extraDmgPct, dsl.TotalTurnsWithAttacksMade(dsl.Owner));
}

public sealed class MartialShurrin_DmgBonusEffect() : BonusEffect(UnitTrait.MartialShurrin)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & TargetHas(UnitTrait.Summon)) with { AbilityOrEffect = EffectType };
}

/// <summary>The unit's normal attacks pass over some armour.</summary>
public sealed class PowerTrip_IgnoreArmorEffect() : BonusEffect(TriggeredAbilityType.PowerTrip)
{
    /// <summary>
    /// This bonus has a trigger but no amount; what the effect offers is the IgnoredArmor below.
    /// Attacks in which the owner is also the one attacked are excluded.
    /// </summary>
    protected override EffectBonus? AttackDamage => new EffectBonus { Trigger = IsNormalAttack & OwnerAttacks & !OwnerIsAttacked };
    protected override IAmountFormula IgnoredArmor => Variable(Var.armorIgnored);
}

public sealed class RapidAssault_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.RapidAssault)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacks) with { AbilityOrEffect = null };
}

/// <summary>While the unit is badly wounded. All numbers are those of the unit's own ability.</summary>
public sealed class RedThirst_ExtraDamageAndHitEffect() : BonusEffect(TriggeredAbilityType.RedThirst)
{
    /// <summary>
    /// Equality counts: with a threshold of 50, a unit at exactly 50 percent health is already
    /// active.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.StatPercentageIsBelowOrEqual(DSL.Owner, StatType.Health, DSL.ConfigConst(TriggeredAbilityType.RedThirst, Const.healthPct));

    protected override EffectBonus? AttackDamage =>
        Plus(DSL.ConfigVar(TriggeredAbilityType.RedThirst, DSL.Owner, Var.extraDmg), OwnerAttacks) with { AbilityOrEffect = null };

    /// <summary>
    /// The extra hit needs a charge as well as low health, whereas the extra damage above applies
    /// to the owner's other attacks too.
    /// </summary>
    protected override EffectBonus? AttackHits =>
        Plus(DSL.ConfigConst(TriggeredAbilityType.RedThirst, Const.extraHit), OwnerAttacks & IsCharging) with { AbilityOrEffect = null };
}

public sealed class TaleOfTheWarriorBred_OwnerEffect() : BonusEffect(TriggeredAbilityType.TaleOfTheWarriorBred)
{
    /// <summary>
    /// The extra damage needs a critical hit during a charge, while the extra hits need only the
    /// charge.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraCritDmg), DSL.AttackDamageIsCritical() & OwnerAttacks & IsCharging);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.extraHits), OwnerAttacks & IsCharging);
}

/// <summary>For the next normal attack.</summary>
public sealed class ScarabHive_OverrideDamageProfileEffect() : BonusEffect(ActiveAbilityType.ScarabHive)
{
    /// <summary>
    /// Only the owner's normal attack ends the effect. The override itself applies to the owner's
    /// attacks of other kinds too, so an ability used earlier gets the profile without using it up.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster;

    /// <summary>
    /// If the configuration holds no unit damage profile, the result is null and nothing is
    /// overridden.
    /// </summary>
    protected override EffectOverrideDamageProfileType? AttackProfile =>
        Config.GetUnitDamageProfile() is { } profile ? EffectOverrideDamageProfileType.Create(OwnerAttacks, profile) : null;
}

/// <summary>The more health the unit has lost, the harder it hits.</summary>
public sealed class Skullsmasher_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.Skullsmasher)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(Steps);
    protected override EffectBonus? AttackDamage => Plus(GetExtraDamage(Variable(Var.extraDmg)), OwnerAttacks);

    /// <summary>
    /// Counts whole steps of lost health. A unit missing 45 of 100 health with a step of 10 percent
    /// has 45 / 10 = 4.5, floored to 4; with 3 extra damage per step that gives 12. Below one full
    /// step the result is zero and the effect is inactive.
    /// </summary>
    private IAmountFormula Steps => DSL.Divide(
        DSL.Percent(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Missing), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum)),
        Constant(Const.hpPct), RoundingRule.Floor);

    /// <summary>
    /// The lower bound of zero keeps the result from ever turning into a penalty.
    /// </summary>
    private IAmountFormula GetExtraDamage(IAmountFormula extraDmg) => DSL.Max(DSL.Zero, DSL.Multiply(Steps, extraDmg));

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.extraDmgCurrent] = GetExtraDamage(DSL.ConfigVar(Var.extraDmg, abilityState, Config)).Calculate(entities) };
}

/// <summary>The unit's normal attacks hit harder, and it takes less damage.</summary>
public sealed class BashorEadEffect() : BonusEffect(TriggeredAbilityType.BashorEad)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack, by: DSL.Caster);
    /// <summary>
    /// The reduction is a percentage and covers normal attacks and abilities alike, while the
    /// attack bonus above is a flat amount for normal attacks only.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Caster);
}

public sealed class ThinVeil_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.EnvThinVeil)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacks) with { AbilityOrEffect = null };
}

/// <summary>Against weakened targets, and more so with critical hits.</summary>
public sealed class TrophyTaker_ExtraCritDamageEffect() : BonusEffect(TriggeredAbilityType.TrophyTaker)
{
    /// <summary>
    /// The target's health must be strictly below the threshold, so at 50 a target with exactly 50
    /// percent gives no bonus. With 5 extra damage and 3 extra critical damage, a critical hit adds
    /// 8 and another hit adds 5.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.If(DSL.AttackDamageIsCritical(), DSL.Sum(Variable(Var.extraDmg), Variable(Var.extraCritDmg)), Variable(Var.extraDmg)),
        OwnerAttacks & DSL.AmountIsGreater(Constant(Const.hpPct), DSL.StatAmount(DSL.Target, StatType.Health, StatPart.CurrentPct)), by: DSL.Owner);
}

public sealed class Hurrok_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.Hurrok)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), IsNormalAttack & OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

/// <summary>Makes those under it unstoppable, besides its bonuses.</summary>
public abstract class UnstoppableEffect(AbilityOrEffect sourceAbility) : BonusEffect(sourceAbility)
{
    /// <summary>
    /// Adding and removing must use the same trait and the same isTemporary value, or reverting
    /// would not undo this step. A derived effect that overrides either method has to call the base
    /// one to keep the trait handling.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddTrait(target, UnitTrait.Unstoppable, isTemporary: true);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveTrait(target, UnitTrait.Unstoppable, isTemporary: true);
}

/// <summary>Two howls count twice.</summary>
public sealed class WarHowl_ExtraDamage_UnstoppableEffect() : UnstoppableEffect(ActiveAbilityType.WarHowl)
{
    /// <summary>
    /// Each howl gets its own effect entity and with it its own bonus, which is what lets them add
    /// up.
    /// </summary>
    public override bool AlwaysCreateOneEntityPerEffect => true;

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack) with { AbilityOrEffect = null };

    /// <summary>
    /// A unit whose critical chance is zero gets no increase, so the howl does not give critical
    /// hits to units that have none.
    /// </summary>
    protected override EffectBonus? AttackCritChance => Plus(
        Variable(Var.extraCritChance),
        OwnerAttacks & IsNormalAttack & DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Caster, StatType.CriticalChance)));
}
