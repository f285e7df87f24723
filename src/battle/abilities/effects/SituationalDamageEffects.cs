/*
 * Raises or lowers damage and heals by the place, the opponent and the state of the units
 * involved. A class hands its base an EffectBonus through AttackDamage, DefenceDamage or Healing,
 * made of an amount and a trigger that has to hold. The owner can be on either side of an attack,
 * which OwnerAttacks and OwnerIsAttacked tell apart. A few effects do more: StarPowerEffect also
 * changes a stat, AnnouncedVulnerabilityEffect informs the output, and
 * NightbannerDamageHealerEffect strikes the healer.
 */
namespace KalnBattle;

// Units that deal or take more or less damage by where they stand, whom they fight and what has befallen them.

// More or less damage from the owner

public sealed class Mossvek_ExtraAttack_Effect() : BonusEffect(TriggeredAbilityType.MossvekAbility)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Shrub_BonusDefense));
}

public sealed class Cursed_AttackReduction_Effect() : BonusEffect(TriggeredAbilityType.None, UnitEffectType.Negative)
{
    /// <summary>
    /// A reduction written as an increase by a negative percentage: taken alone, -50 turns 40
    /// damage into 20. The number stands here because the effect is built with no ability (None) to
    /// read it from; CursedTouch is passed to the bonus itself.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentIncrease(OwnerAttacks, DSL.Direct(-50), null, TriggeredAbilityType.CursedTouch);
}

public sealed class NightVision_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.NightVisionAbility)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & DSL.HasEffect(DSL.Tiles(DSL.Target), EffectType.Darkness));
}

public sealed class SmellFearDamagedExtraDmgEffect() : BonusEffect(TriggeredAbilityType.SmellFear)
{
    /// <summary>
    /// One missing point of health is enough: a target at 29 of 30 counts, one at 30 of 30 does
    /// not. SmellFearDarknessExtraDmgEffect builds on the same trigger, so a change to SmellsFear
    /// moves both bonuses.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), SmellsFear(DSL));

    /// <summary>Wounds smell.</summary>
    internal static AbilityTrigger SmellsFear(DSLFactory dsl) =>
        dsl.OwnerIsCaster & dsl.AmountIsEqualOrGreater(dsl.StatAmount(dsl.Target, StatType.Health, StatPart.Missing), dsl.One);
}

public sealed class SmellFearDarknessExtraDmgEffect() : BonusEffect(TriggeredAbilityType.SmellFear)
{
    /// <summary>
    /// Comes on top of the bonus for wounds: a unit with both effects gains extraDmg plus
    /// extraDmg_2 against a wounded target in darkness, and neither against an unhurt one.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg_2), SmellFearDamagedExtraDmgEffect.SmellsFear(DSL) & DSL.HasEffect(DSL.Tiles(DSL.Target), EffectType.Darkness));
}

public sealed class SnappingClawExtraDamageEffect() : BonusEffect(TriggeredAbilityType.SnappingClaw)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.dmg), DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsMeleePosition(), by: DSL.Caster);
}

/// <summary>For each tile of ice under and around the owner.</summary>
public sealed class PowerOfColdExtraDamageEffect() : BonusEffect(TriggeredAbilityType.PowerOfCold)
{
    /// <summary>
    /// With extraDmg at 3, ice under the owner and on two adjacent tiles gives 3 * 3 = 9; without
    /// ice the product is 0.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.Count(IceTiles)), OwnerAttacks, by: IceTiles);

    private TargetsSelector IceTiles => DSL.EntitiesWithEffects(DSL.AdjacentTiles(DSL.CasterTile) + DSL.CasterTile, [EffectType.Ice]);
}

public sealed class Polearm_AttackBonusEffect() : BonusEffect(TriggeredAbilityType.PolearmAbility)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.attackBonus), OwnerAttacks & TargetHas(UnitTrait.Mounted));
}

// More or less damage to the owner

public sealed class BurnedByLightExtraDamageEffect : BonusEffect
{
    /// <summary>
    /// The cast gives null a type, so that the compiler can choose the base constructor that takes
    /// an AbilityOrEffect. With no source ability there are no configured numbers to read, hence
    /// the fixed hundred percent and EffectType as the source below.
    /// </summary>
    public BurnedByLightExtraDamageEffect() : base((AbilityOrEffect?)null) { }

    protected override EffectBonus? AttackDamage =>
        EffectBonus.ForPercentIncrease(OwnerIsAttacked & DSL.HasAffinity(DSL.Caster, UnitAffinity.White), DSL.OneHundred, DSL.Caster, EffectType);
}

/// <summary>The configured number is negative.</summary>
public sealed class Sturdy_DefenseBonusEffect() : BonusEffect(TriggeredAbilityType.SturdyAbility)
{
    /// <summary>
    /// PercentMore with a negative number lowers the damage: -30 means 30 percent less. PercentLess
    /// would turn the same number into a penalty.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.DefenseBonus), OwnerIsAttacked & DSL.HasTrait(DSL.Caster, UnitTrait.Ranged));
}

public sealed class MagicResistance_ExtraDefense_Effect() : BonusEffect(TriggeredAbilityType.MagicResistanceAbility)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.defensePct), OwnerIsAttacked & DSL.AttackIsDamageType(DamageType.Magical));
}

/// <summary>The configured number is negative.</summary>
public sealed class Terrifying_ExtraDefense_Effect() : BonusEffect(TriggeredAbilityType.TerrifyingAbility)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.defensePct), OwnerIsAttacked & DSL.IsMeleeAttack());
}

/// <summary>Whoever carries the effect suffers more. The output learns by how much.</summary>
/// <param name="tag">Under which the output learns it.</param>
public abstract class AnnouncedVulnerabilityEffect(AbilityOrEffect sourceAbility, TagKey tag) : BonusEffect(sourceAbility, UnitEffectType.Negative)
{
    /// <summary>
    /// Sends the output a number and changes no stat; the damage itself comes from AttackDamage in
    /// the derived classes. Those read the same extraDmg, and have to, or the number announced
    /// would differ from the one dealt.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        Announce(target, Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect)));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Announce(target, 0);

    private void Announce(IEntity target, int extraDamage) => Events.Action(StepType.ChangeStats, target.Id, new() { { tag, extraDamage } });
}

/// <summary>From everybody.</summary>
public sealed class MarkedExtraDamageEffect() : AnnouncedVulnerabilityEffect(ActiveAbilityType.EnemyOfTheCrown, TagKey.UnitStats_MarkedExtraDmg)
{
    protected override EffectBonus? AttackDamage =>
        EffectBonus.ForAddition(DSL.HasEffect(DSL.Target, EffectType.Marked), Variable(Var.extraDmg), DSL.Target, EffectType);
}

/// <summary>From those whose weapons cut into the flesh.</summary>
public sealed class PoisonedExtraDamageEffect() : AnnouncedVulnerabilityEffect(TriggeredAbilityType.PoisonPuffer, TagKey.UnitStats_PoisonedExtraDmg)
{
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg), DSL.HasEffect(DSL.Target, EffectType.Poisoned) & DSL.HasDamageType(DSL.Caster, DamageType.Physical), by: DSL.Target);
}

// Heals

/// <summary>The owner heals better among friends.</summary>
public sealed class TheMoreTheMerrierExtraHealEffect() : BonusEffect(TriggeredAbilityType.SingleHeal)
{
    /// <summary>
    /// With extraHpToHeal at 2 and three adjacent friends a heal gains 6; with none it gains 0.
    /// </summary>
    protected override EffectBonus? Healing => Plus(DSL.Multiply(Variable(Var.extraHpToHeal), DSL.Count(Friends)), OwnerAttacks, by: Friends);

    private TargetsSelector Friends => DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true);
}

/// <summary>Heals of enemies nearby are weaker, and hurt the healer.</summary>
public sealed class NightbannerDamageHealerEffect() : BonusEffect(TriggeredAbilityType.Nightbanner)
{
    /// <summary>
    /// Measures from the healed unit to the owner; how far away the healer stands does not matter.
    /// Healing and ReactsWhen share this trigger, so that the weaker heal and the damage follow the
    /// same rule.
    /// </summary>
    private AbilityTrigger HealsEnemyNearby => DSL.IsInRange(DSL.Target, DSL.Owner, Constant(Const.range)) & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override EffectBonus? Healing => Plus(DSL.Negative(Variable(Var.hpReduction)), HealsEnemyNearby, by: DSL.Owner);

    /// <summary>
    /// Leaves out heals cast by a tile, as the reaction strikes the caster. Such a heal is still
    /// made weaker, since Healing does not ask for this.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.UnitHealed) & !DSL.CasterIsCasterTile & HealsEnemyNearby;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.Inform(TagKey.HealIsSelfCasting, DSL.TriggerBoolNumber(DSL.CasterIsTarget))
        & DSL.AttackWithAbilityDamage(DSL.Owner, DSL.Caster, Variable(Var.dmg), EffectType, DamageType.Magical);
}

/// <summary>Reaches farther and strikes harder, the more so the longer the owner has waited, until it uses an ability.</summary>
public sealed class StarPowerEffect() : BonusEffect(TriggeredAbilityType.StarPower, UnitEffectType.Positive)
{
    /// <summary>
    /// Each call adds extraRange to what the effect has added before, and AttackDamage relies on
    /// that sum.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeRange(target, effect, StatPart.Modification, Config.GetNumberConstant(Const.extraRange));

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ChangeRange(target, effect, StatPart.ResetModification, 0);

    private void ChangeRange(IEntity target, IEntity effect, StatPart part, int amount) =>
        ChangeStat(target, effect, new(StatType.Range, part), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override EffectBonus? AttackDamage
    {
        get
        {
            // The range gained so far serves as the counter, so no other state is kept: with
            // extraRange at 2, three additions make 6 / 2 = 3, and with extraDmgPct at 10 that is
            // 30 percent. So extraRange must not be 0, and whatever alters this effect's range
            // modification alters its damage too.
            var turnsWaited = DSL.Divide(DSL.StatAmount(DSL.Owner, StatType.Range, StatPart.Modification, DSL.Effect), Constant(Const.extraRange));
            return PercentMore(DSL.Multiply(Constant(Const.extraDmgPct), turnsWaited), OwnerAttacks, by: DSL.Owner);
        }
    }

    /// <summary>
    /// Events other than the use of an ability get null, that is, no reaction. The whole effect is
    /// removed, so extra range and extra damage end together.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitAbility ? React(DSL.OwnerIsActor, DSL.RemoveEffect(DSL.Owner, EffectType.StarPower_Effect)) : null;
}
