/*
 * Declares effects that lower damage, mostly as conditions and formulas rather than as steps.
 * ActiveWhen says when an effect is on, Targets whom it reaches, and the bonus property joins an
 * amount to a trigger that describes the attack. Amounts are percentages with PercentLess, or flat
 * with Minus or with Plus and a negated value. Where an effect must change during battle,
 * ReactsWhen names the event and CreateTargetTriggerBehaviour what then happens. The bulwark
 * armour differs: PlayerTurnEffect switches it on at the start of turns, and a hit switches it
 * off.
 */
namespace KalnBattle;

// Those under one of these take less damage.

/// <summary>Attacks that hardly pierce armour do not pierce it at all.</summary>
public sealed class AllIsDustEffect() : BonusEffect(TriggeredAbilityType.AllIsDust)
{
    public override int Priority => 1000;

    /// <summary>
    /// Applies while the effective pierce is at most pierceRatio, the limit included. The change is
    /// the pierce less one, negated: an effective 20 gets -19, which leaves 1 and not 0.
    /// </summary>
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(
        OwnerIsAttacked & !DSL.AmountIsGreater(EffectivePierce, Constant(Const.pierceRatio)), DSL.Negative(DSL.Subtract(EffectivePierce, DSL.One)));

    /// <summary>
    /// Adds the attacker's own modification to the ratio of the attack, so a strengthened attacker
    /// can pass the limit with a weak weapon. What is not melee takes the ranged stat.
    /// </summary>
    private IAmountFormula EffectivePierce => DSL.Sum(
        DSL.AttackPiercingRatio(),
        DSL.If(DSL.IsMeleeAttack(), PierceModification(StatType.ExtraPierceMelee), PierceModification(StatType.ExtraPierceRanged)));

    private IAmountFormula PierceModification(StatType stat) => DSL.StatAmount(DSL.Caster, stat, StatPart.Modification);
}

public sealed class BossAdjutantEffect_Old() : BonusEffect(TriggeredAbilityType.BossAdjutant_Old)
{
    /// <summary>
    /// The percentage is a constant here, while BossAdjutantEffect takes it from a variable.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked);
}

/// <summary>Its level says how many more attacks the adjutant can answer this turn.</summary>
public sealed class BossAdjutantEffect() : BonusEffect(TriggeredAbilityType.BossAdjutant)
{
    /// <summary>
    /// Does not look at the level, so the reduction stays the same however many answers are left.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgPctReduction), OwnerIsAttacked);

    /// <summary>
    /// Sets the level instead of adding to it, so answers left over from the last round are not
    /// carried into the new one.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation
            ? React(DSL.OwnerIsAlive() & DSL.IsOwnersTurn(), DSL.SetEffectLevel(DSL.Get(effect), Constant(Const.nrOfAttacks)))
            : null;
}

/// <summary>In cover, against shots.</summary>
public sealed class CamoCloak_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.CamoCloak)
{
    protected override AbilityTrigger ActiveWhen => HasValidEffectTrigger(DSL.Owner);
    /// <summary>
    /// The bonus belongs to the attacker, which is why it is written as a negative addition to
    /// attack damage.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Caster;

    /// <summary>
    /// Cover is tested again on the target of the attack, since ActiveWhen only looks at the owner.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & HasValidEffectTrigger(DSL.Target) & DSL.IsRangedAttack());

    /// <summary>
    /// Either is enough: light cover on the unit itself, or being a target of
    /// BigTarget_AdjacentEffect.
    /// </summary>
    private AbilityTrigger HasValidEffectTrigger(TargetsSelector target) =>
        DSL.HasEffect(target, EffectType.LightCover) | DSL.IsEffectTarget(target, EffectType.BigTarget_AdjacentEffect);
}

public sealed class CloudOfFlies_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.CloudOfFlies)
{
    /// <summary>
    /// One contaminated tile is enough, and further ones do not raise the reduction.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Owner), [EffectType.Contaminated]));

    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgReductionPct), OwnerIsAttacked);
}

/// <summary>Against shots, while the others have their turn.</summary>
public sealed class FireAndReposition_ReduceDmgEffect() : BonusEffect(ActiveAbilityType.FireAndReposition)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();

    /// <summary>
    /// A flat amount, not a percentage. The trigger repeats the turn condition of ActiveWhen, so
    /// change both together.
    /// </summary>
    protected override EffectBonus? DefenceDamage =>
        Minus(Variable(Var.dmgReduction), OwnerIsAttacked & DSL.IsRangedAttack() & !DSL.IsOwnersTurn()) with { AbilityOrEffect = null };
}

/// <summary>A part of the damage, but not more than so much, until the next turn of the owner.</summary>
public sealed class GuardianOrganism_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.GuardianOrganism)
{
    protected override TargetsSelector Targets => DSL.Owner + AdjacentFriends;

    /// <summary>
    /// Takes the smaller of the two amounts. With 30 percent and a limit of 20, a damage of 100
    /// loses 20 instead of 30, while a damage of 40 loses 12.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(
        DSL.Min(DSL.PercentageOf(DSL.CurrentDamage(), Variable(Var.dmgReductionPct)), Variable(Var.dmgReduction)), OwnerIsAttacked, by: DSL.Effect);

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();

    /// <summary>
    /// Removes the effect for good instead of switching it off, so it must be added anew to protect
    /// again.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>Thessiks near the unit do less damage to anybody, once for each of them.</summary>
public sealed class HuntersBeyondDeathEffect() : BonusEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    /// <summary>
    /// Used both to select the thessiks and to check the distance during an attack. If the two
    /// differed, a selected thessik could fail the check.
    /// </summary>
    private const int Range = 2;

    protected override TargetsSelector Targets => GetThessiks(DSL);

    /// <summary>
    /// Static and shared with the suppression effect below, so it needs the factory handed in. With
    /// unique set, a unit that covers several tiles is taken once.
    /// </summary>
    internal static TargetsSelector GetThessiks(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.SurroundingEnemies(dsl.Owner, dsl.CasterTile, Range, unique: true), UnitTrait.Thessik);

    /// <summary>
    /// Sets no condition on who is attacked, only on the attacker: no friend of the source, a
    /// thessik, and at most two tiles from it. The distance is on the right of the comparison, so
    /// exactly 2 still counts.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(
        Variable(Var.dmgReduction),
        !DSL.AreFriends(DSL.Caster, SourceUnit) & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik) &
            DSL.AmountIsEqualOrGreater(DSL.Direct(Range), DSL.MinDistance(DSL.Caster, SourceUnit)),
        by: DSL.Owner);
}

/// <summary>Thessiks under it make no extra attack.</summary>
public sealed class HuntersBeyondDeathThessikSuppressionEffect() : BaseEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    /// <summary>
    /// Reaches the same thessiks as the damage effect above, less those with the Immune trait.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(HuntersBeyondDeathEffect.GetThessiks(DSL), UnitTrait.Immune);
}

/// <summary>While a friend takes the damage instead.</summary>
public sealed class IllusionsOfZavrith_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    /// <summary>
    /// The owner is taken out of its friends, so a mark on the owner itself does not count.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(
        DSL.EntitiesWithEffects(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, [EffectType.IllusionsOfZavrith_SourceTakeDamage]));

    protected override EffectBonus? AttackDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Owner);
}

/// <summary>Against every ninth attack in a turn of the others.</summary>
public sealed class ImpossibleFormEffect() : BonusEffect(TriggeredAbilityType.ImpossibleForm)
{
    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            // Counts the attack to come: after 8 attacks received this is 9, which leaves no
            // remainder, so the ninth is weakened, and after 17 the eighteenth.
            var nextAttack = DSL.Sum(DSL.TimesReceivedAttackedThisTurn(DSL.Owner), DSL.One);
            return !DSL.IsOwnersTurn() & DSL.AmountIsGreater(nextAttack, DSL.One) & DSL.Modulo(nextAttack, DSL.Direct(9), DSL.Zero);
        }
    }

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class MartialShurrin_DmgReductionEffect() : BonusEffect(UnitTrait.MartialShurrin)
{
    /// <summary>
    /// Only normal attacks are weakened. The bonus is credited to the effect type instead of the
    /// trait given to the base class.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentLess(Constant(Const.dmgReductionPct), OwnerIsAttacked & IsNormalAttack) with { AbilityOrEffect = EffectType };
}

public sealed class MoltenFormEffect() : BonusEffect(TriggeredAbilityType.MoltenForm)
{
    private readonly DamageProfileType[] _reducedDamageProfileTypes = [DamageProfileType.Flame, DamageProfileType.Plasma, DamageProfileType.Scorv];

    /// <summary>
    /// Any one of the listed damage profiles is enough.
    /// </summary>
    protected override EffectBonus? DefenceDamage =>
        PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked & DSL.DamageProfileIs(_reducedDamageProfileTypes));
}

public sealed class Nightshroud_DmgReduction_Effect() : BonusEffect(TriggeredAbilityType.Nightshroud)
{
    /// <summary>
    /// Subtracts a flat amount from attacks of every kind, melee or ranged.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(Variable(Var.dmgReduction), OwnerIsAttacked);
}

public sealed class OverwhelmingWrath_RangeDmgReductionEffect() : BonusEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & DSL.IsRangedAttack());
}

/// <summary>While a unit of one kind is left, of either side.</summary>
public sealed class PriorityReclamationEffect() : BonusEffect(TriggeredAbilityType.PriorityReclamation)
{
    /// <summary>
    /// Looks at all living units, so the reduction ends when the last one with this id dies.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.UnitsWithId(DSL.AllAliveUnits(), Config.GetStringConstant(Const.unitId)));

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Effect);
}

/// <summary>Once the unit has been attacked often enough this turn.</summary>
public sealed class ProphetOfBrammAndPloddEffect() : BonusEffect(TriggeredAbilityType.ProphetOfBrammAndPlodd)
{
    /// <summary>
    /// Reaching nrOfAttacks is enough; the count need not pass it.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.HasBeenAttackedAmountThisTurnIsEqualOrGreater(DSL.Owner, Constant(Const.nrOfAttacks));
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked);
}

/// <summary>Guards the mind, and strengthens attacks on thessiks.</summary>
public sealed class PsychicDominionEffect() : BonusEffect(TriggeredAbilityType.PsychicDominion)
{
    /// <summary>
    /// One bonus serves both defence and attack, so the formula must choose the amount for the case
    /// that the trigger let through.
    /// </summary>
    protected override EffectBonus? DefenceDamage
    {
        get
        {
            var isStruckByMind = OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic);
            var strikesThessik = OwnerAttacks & TargetHas(UnitTrait.Thessik);
            // A negative reduction is an increase: with dmgPct at 25, an attack on a thessik gets
            // -25 percent less, that is 25 percent more. If both cases hold, the defence is tested
            // first and wins.
            return PercentLess(
                DSL.If(
                    isStruckByMind, Variable(Var.dmgReductionPct),
                    DSL.If(strikesThessik, DSL.Negative(Variable(Var.dmgPct)), DSL.Zero)),
                isStruckByMind | strikesThessik);
        }
    }
}

/// <summary>Guards the minds of the friends around the unit, not its own.</summary>
public sealed class PsychicFortress_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.PsychicFortress)
{
    /// <summary>
    /// Radius 1 around the owner. A friend that touches it with several tiles is taken once.
    /// </summary>
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, 1, unique: true);

    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic));
}

/// <summary>Against attacks that hardly pierce armour.</summary>
public sealed class Ramshackle_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.Ramshackle)
{
    /// <summary>
    /// The ratio of the attack may equal the limit. Unlike AllIsDustEffect, this leaves out the
    /// attacker's pierce modifications.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & DSL.AmountIsEqualOrGreater(Constant(Const.pierceRatio), DSL.AttackPiercingRatio()));
}

/// <summary>The first hits of an attack count in full, each further one less than the one before.</summary>
public sealed class RevoltinglyResilientEffect() : BonusEffect(TriggeredAbilityType.RevoltinglyResilient)
{
    protected override EffectBonus? DefenceDamage
    {
        get
        {
            // The index starts at zero, so one is added to count hits from 1.
            var hit = DSL.Sum(DSL.CurrentHitIndex(), DSL.One);
            // The percentage that still gets through, multiplied once for each hit beyond
            // nrOfHits. With 3 full hits and a reduction of 20, hit 4 leaves 80 and hit 5 leaves
            // 64.
            var left = DSL.MultiplyPercentageRecursively(
                DSL.OneHundred, DSL.Subtract(DSL.OneHundred, Constant(Const.dmgPctReduction)), DSL.Subtract(hit, Constant(Const.nrOfHits)));
            // Turns what is left into what is taken away: 64 becomes a reduction of 36. Hits up to
            // nrOfHits get zero, because the number of multiplications would be zero or negative
            // for them.
            return PercentLess(
                DSL.If(DSL.AmountIsGreater(hit, Constant(Const.nrOfHits)), DSL.Subtract(DSL.OneHundred, left), DSL.Zero), OwnerIsAttacked, by: DSL.Owner);
        }
    }
}

/// <summary>While a daemon is on the unit's side.</summary>
public sealed class ScreamerInvocation_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.ScreamerInvocation)
{
    /// <summary>
    /// The owner is excluded, so a daemon does not fulfil the condition by itself.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitTrait.Daemon));

    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Owner);
}

public sealed class SereneUnifierSenseOfStoneEffect() : BonusEffect(TriggeredAbilityType.SereneUnifier)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class TheWildHost_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.TheWildHost)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class PellenorSplendora_DmgReductionEffect() : BonusEffect(ActiveAbilityType.PellenorSplendora)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class VulnerableToFlameAndBlast_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.VulnerableToFlameAndBlast)
{
    /// <summary>
    /// The listed profiles are the exceptions here, the reverse of MoltenFormEffect: flame and
    /// blast do full damage, all others less.
    /// </summary>
    protected override EffectBonus? DefenceDamage =>
        PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & !DSL.DamageProfileIs([DamageProfileType.Flame, DamageProfileType.Blast]));
}

public sealed class VulnerableToMelee_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.VulnerableToMelee)
{
    /// <summary>
    /// Covers whatever is not melee, which is wider than a test for ranged attacks.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & !DSL.IsMeleeAttack());
}

/// <summary>Holds until an attack gets through to the health of its owner, or is blocked, and is mended by the next turn of either side.</summary>
public class BulwarkArmour_ReduceDmg_Effect() : PlayerTurnEffect(TurnsEnabled.Both, ActivationFrequency.OncePerTurn, TriggeredAbilityType.BulwarkArmour)
{
    /// <summary>
    /// Built on first use and then kept. This works because the formula uses neither the ability
    /// state nor the effect passed in; one that did would stay tied to the first call.
    /// </summary>
    private EffectBonus? _reduction;

    public override bool AllowInAtomicMode => true;
    /// <summary>
    /// Without this, a resurrected unit would wait for the next start of a turn to have its armour
    /// back.
    /// </summary>
    protected override bool ActivateOnResurrect => true;

    private DamageProfileType[] ExcludedDamageProfiles => [.. Config.GetEnumArrayConstant<DamageProfileType>(Const.excludedDamageProfiles)];

    // The configured percentage is negative.
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => _reduction ??=
        EffectBonus.ForPercentIncrease(
            DSL.OwnerIsTarget & !DSL.DamageProfileIs(ExcludedDamageProfiles), Constant(Const.dmgPctReduction), null, SourceAbility);

    /// <summary>
    /// All of this must hold for the armour to break: the owner is the unit struck, some profile of
    /// the attack is not an excluded one, no shield is left, and health was lost or the hit was
    /// blocked. An attack made up of excluded profiles alone leaves the armour whole.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.Attack) & DSL.AreEqual(DSL.Units(DSL.Target, unique: true), DSL.Owner) &
        DSL.CurrentAttackDamageProfilesContainOtherThan(ExcludedDamageProfiles, includeNotApplied: true) &
        !DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Target, StatType.Shield)) &
        (DSL.AmountIsGreaterThanZero(DSL.HealthDamageFromEvent()) | DSL.WasBlock());

    /// <summary>
    /// Switches the effect off but keeps it on the unit, so the next start of a turn can activate
    /// it again.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect);
}

/// <summary>Shows whether the armour holds.</summary>
public sealed class BulwarkArmour_Visual_Effect : BulwarkArmour_ReduceDmg_Effect
{
    public override bool AllowInAtomicMode => false;
    /// <summary>
    /// Gives no bonus, or the reduction would count twice beside the base effect. The inherited
    /// reactions switch both on and off at the same events.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => null;
}
