/*
 * Defines many small battle effects as settings for their base classes. A class passes its source
 * ability to the base constructor and overrides properties that return conditions, targets or
 * bonuses built with the DSL. Targets says who gets the effect, ActiveWhen when it is switched on,
 * and EndsWhen when it is removed. Amounts come from the ability's configuration: Const names
 * fixed numbers, and Var names numbers that depend on the ability level. Abstract bases such as
 * GroundStatEffect, TileDefenceEffect and WoundedStatEffect share one target rule among several
 * effects. The enums are for effects that work only in certain turns or a limited number of times.
 */
namespace KalnBattle;

// Effects of a few lines, sorted by name. All others have a file of their own.

public enum ActivationFrequency { Automatic = 0, OncePerTurn = 1, OncePerRound = 2 }

/// <summary>
/// The bonded entity makes the attack, not the owner of the effect. With survivesAttacker set, the
/// attack stays pending after that entity's death.
/// </summary>
public sealed class AnnihilatorBeam_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.AnnihilatorBeam, TriggeredAbilityType.AnnihilatorBeam_Attack, PendingAttacker.BondedEntity, survivesAttacker: true, priority: -100);

public sealed class AvalancheOfMuscleTargetEffect() : BonusEffect(TriggeredAbilityType.AvalancheOfMuscle)
{
    /// <summary>
    /// The flat bonus needs a charge: an attack without one gets nothing.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging);
}

/// <summary>The owner deals more damage with normal attacks, and takes less damage.</summary>
public sealed class BashorEadEffect() : BonusEffect(TriggeredAbilityType.BashorEad)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack, by: DSL.Caster);
    /// <summary>
    /// This side has no condition on the kind of attack, so it also lowers the damage of abilities,
    /// while the bonus above counts for normal attacks only.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Caster);
}

public sealed class BeastRuckla_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.BeastRuckla)
{
    /// <summary>
    /// The two traits are joined in one condition, so a target that has both still gives the bonus
    /// once.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacksInMelee & (TargetHas(UnitTrait.Vehicle) | TargetHas(UnitTrait.BigTarget)));
}

/// <summary>Friends next to a big target are harder to hit with ranged attacks.</summary>
public sealed class BigTargetAdjacentEffect() : BonusEffect(TriggeredAbilityType.BigTarget)
{
    /// <summary>
    /// The targets depend on who stands next to the owner, so they must be worked out again when
    /// units move.
    /// </summary>
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMove;
    protected override TargetsSelector Targets => AdjacentFriends;
    /// <summary>
    /// The reduction is fixed at one hit and not read from the configuration.
    /// </summary>
    protected override EffectBonus? AttackHits => FewerHits(DSL.One, OwnerIsAttacked & DSL.IsRangedAttack(), by: DSL.Owner);
}

/// <summary>Friends that have not moved yet deal more damage with ranged attacks.</summary>
public sealed class BioBarrage_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.BioBarrage)
{
    /// <summary>
    /// The selection starts from the units whose turn it is, so outside the turn of the owner's
    /// side it holds no friends. A unit drops out when it gets the flag Moved.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.Friends(DSL.Owner, DSL.CurrentTurnUnits()), UnitFlag.Moved);
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacksFromAfar);
}

public sealed class BirdWhispererExtraDamageEffect : ABirdWhispererEffect
{
    protected override int GetModificationAmount(IEntity effect) => Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect));
    /// <summary>
    /// Limits the total from this effect. The limit depends on the ability level, as the step does.
    /// </summary>
    protected override int? GetMaxAmount(IEntity effect) => Config.GetVariableForLevel(Var.maxDmg, GetAbilityState(effect));
    /// <summary>
    /// Names the value that GetModificationAmount reads. The two must be changed together.
    /// </summary>
    protected override AbilityVarOrConst GetModificationType() => Var.extraDmg;
}

public sealed class BirdWhispererExtraProjectilesEffect : ABirdWhispererEffect
{
    /// <summary>
    /// The step is a constant here, so the ability level does not change it.
    /// </summary>
    protected override int GetModificationAmount(IEntity effect) => Config.GetNumberConstant(Const.nrOfProjectiles);
    /// <summary>
    /// Null means that the number of extra projectiles has no limit.
    /// </summary>
    protected override int? GetMaxAmount(IEntity effect) => null;
    protected override AbilityVarOrConst GetModificationType() => Const.nrOfProjectiles;
}

public sealed class BlackRage_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.BlackRage)
{
    /// <summary>
    /// All three conditions must hold: a charge with an ability that is not a normal attack gets no
    /// bonus, and neither does a normal attack without a charge.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging & IsNormalAttack);
}

/// <summary>
/// A pure marker: it has no conditions or bonuses, and works only through code that asks whether
/// the unit has it.
/// </summary>
public sealed class BlackRage_AutomaticUnitEffect() : NoneEffect(ActiveAbilityType.BlackRage);

public sealed class BlockEnteringUnitsTileEffect : BlockTileMovementEffect
{
    /// <summary>
    /// The array is static, so all instances share it and it must not be changed. It asks for a
    /// refresh when effects change, not when units move.
    /// </summary>
    private static readonly RefreshEffectTrigger[] _refreshTriggers = [RefreshEffectTrigger.EffectsChanged];

    protected override RefreshEffectTrigger[] GetRefreshTriggers() => _refreshTriggers;
}

public sealed class BodjitForceFieldEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.BodjitForceField, Var.extraArmor, TriggeredAbilityType.BodjitForceField)
{
    /// <summary>
    /// The owner projects the field but does not profit from it, since the targets are its adjacent
    /// friends. With unique set, a friend that touches the owner on several tiles counts once.
    /// </summary>
    protected override TargetsSelector Targets => DSL.AdjacentFriends(DSL.Owner, unique: true);
}

/// <summary>The owner takes more damage, and even more if it has the trait Immune.</summary>
public sealed class BrazierOfHolyFire_ExtraDmgEffect() : BonusEffect(ActiveAbilityType.BrazierOfHolyFire, UnitEffectType.Negative)
{
    /// <summary>
    /// The formula chooses one of the two percentages and does not add them. With 20 and 50, an
    /// owner with the trait takes 50 percent more, not 70, so extraDmgPct_2 must hold the full
    /// amount.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        DSL.If(DSL.HasTrait(DSL.Owner, UnitTrait.Immune), Variable(Var.extraDmgPct_2), Variable(Var.extraDmgPct)), OwnerIsAttacked);
}

public sealed class BroodProgenitor_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.BroodProgenitor)
{
    /// <summary>
    /// Of the adjacent friends, only those on the ability's list get the effect.
    /// </summary>
    protected override TargetsSelector Targets => ListedUnits(AdjacentFriends);
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar);
}

public sealed class BurnedByLightExtraDamageEffect : BonusEffect
{
    /// <summary>
    /// The cast chooses the base constructor that takes an AbilityOrEffect. Null means that the
    /// effect has no source ability, so the bonus below names the effect type instead.
    /// </summary>
    public BurnedByLightExtraDamageEffect() : base((AbilityOrEffect?)null) { }

    /// <summary>
    /// An increase of one hundred percent doubles the damage: taken alone, 12 becomes 24. It
    /// depends on the affinity of the attacker, not on that of the owner.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        EffectBonus.ForPercentIncrease(OwnerIsAttacked & DSL.HasAffinity(DSL.Caster, UnitAffinity.White), DSL.OneHundred, DSL.Caster, EffectType);
}

/// <summary>Gives the owner's ranged attacks more damage and piercing for one ability or attack.</summary>
public sealed class CarnOxideGuns_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.CarnoxideGuns)
{
    /// <summary>
    /// The effect ends with the first ability that the owner uses, even if that ability is not a
    /// ranged attack and has used neither bonus.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsCaster;
    /// <summary>
    /// The with expression makes a copy of the bonus that names no ability or effect. Amount and
    /// condition stay the same.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar) with { AbilityOrEffect = null };
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(OwnerAttacksFromAfar, Constant(Const.extraPierce));
}

public sealed class ChampionOfTheFeast_ReduceArmorEffect() : StaticStatModifierEffect(TriggeredAbilityType.ChampionOfTheFeast, canBeImmuneTo: true);

public sealed class CloudOfFlies_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.CloudOfFlies)
{
    /// <summary>
    /// One contaminated tile under the owner is enough. A unit that covers several tiles does not
    /// need all of them to be contaminated.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Owner), [EffectType.Contaminated]));

    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgReductionPct), OwnerIsAttacked);
}

public sealed class CondemnorStake_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.CondemnorStake)
{
    /// <summary>
    /// The damage is a flat amount that counts against thessiks only.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & TargetHas(UnitTrait.Thessik));
}

/// <summary>Base of effects that add the configured hits, with their own damage, to every attack of the owner.</summary>
public abstract class ConfiguredHitsEffect(AbilityOrEffect sourceAbility) : BonusEffect(sourceAbility)
{
    /// <summary>
    /// In battle the damage is drawn between minDmg and maxDmg, but a prediction must not depend on
    /// chance, so it uses the average: 6 for a range of 4 to 8. Without a configured damage
    /// profile, the hits use None.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => EffectAdditionalHits.Create(
        OwnerAttacks, DSL.RandomAmount(Variable(Var.minDmg), Variable(Var.maxDmg)), Config.GetDamageProfile() ?? DamageProfileType.None,
        Constant(Const.nrOfHits), predictionDamageFormula: DSL.Average(Variable(Var.minDmg), Variable(Var.maxDmg)));
}

public sealed class ContaminatedStatModifierEffect() : ADynamicStatModifierEffect(isMultiply: true)
{
    /// <summary>
    /// The configured reduction is a positive percentage, so the sign is turned here: 20 gives -20.
    /// The base class gets isMultiply, so the number is a percentage and not a flat amount.
    /// </summary>
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        -Query.GetEffectConfig(EffectConfigType.ContaminatedArmorReductionPct);
}

public sealed class CordClaw_AdditionalHitsEffect() : AddedHitsEffect(ActiveAbilityType.CordClaw)
{
    /// <summary>
    /// The ability's second set of values describes the extra hits. If it has no damage profile,
    /// they count as direct damage.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => Hits(
        DSL.OwnerIsActor, Variable(Var.minDmg_2), Variable(Var.maxDmg_2), Config.GetDamageProfile() ?? DamageProfileType.DirectDamage,
        Constant(Const.nrOfHits_2));
}

public sealed class CouchedLanceExtraDamageEffect : StaticStatModifierEffect
{
    /// <summary>
    /// The two filters leave the owner only between its move and the end of its turn. Before the
    /// move, and after the turn is finished, there is no target and so no bonus.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.UnitsWithFlag(DSL.Owner, UnitFlag.Moved), UnitFlag.TurnFinished);
}

/// <summary>Gives an owner that has not moved yet more damage in melee.</summary>
public sealed class CrushingStrikeEffect() : BonusEffect(TriggeredAbilityType.CrushingStrike)
{
    /// <summary>
    /// The flag is set by the move, so an owner that walks up to its target loses the bonus before
    /// it strikes.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacksInMelee & IsNormalAttack);
}

public sealed class Cursed_AttackReduction_Effect() : BonusEffect(TriggeredAbilityType.None, UnitEffectType.Negative)
{
    /// <summary>
    /// An increase of -50 percent halves the damage: 30 becomes 15. The source is None in the
    /// constructor, so the bonus names CursedTouch itself.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentIncrease(OwnerAttacks, DSL.Direct(-50), null, TriggeredAbilityType.CursedTouch);
}

public sealed class DaGreatHurrok_ExtraHitsEffect() : BonusEffect(ActiveAbilityType.DaGreatHurrok)
{
    /// <summary>
    /// The extra hits are credited to the effect, and the with expression removes the ability from
    /// the bonus.
    /// </summary>
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

public sealed class DarknessEffect() : BlockTileMovementEffect(affinity: UnitAffinity.Black);

public sealed class DecoysAndMisdirection_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.DecoysAndMisdirection)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks);
}

/// <summary>
/// The bonus counts while the owner stands on a tile with the dry bush effect.
/// </summary>
public sealed class DesertStriderExtraMovementEffect() : GroundStatEffect(EffectType.DryBush_DefenseBonus);

public sealed class Diminutive_HitReductionEffect() : BonusEffect(TriggeredAbilityType.Diminutive)
{
    /// <summary>
    /// The condition looks at the owner as target, so the hits are taken from its attackers,
    /// whatever kind of attack they use.
    /// </summary>
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerIsAttacked, by: DSL.Owner);
}

/// <summary>Changes the damage of ranged attacks on units on the tile. The configured percentage has a sign.</summary>
public sealed class DryBush_DefenseBonusEffect() : BonusEffect(TriggeredAbilityType.DryBushDefenseBonus)
{
    /// <summary>
    /// The owner of this effect is the tile, not a unit. So the condition compares the owner with
    /// the tile of the target instead of asking whether the owner is attacked.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.DefenseBonus), DSL.AreEqual(DSL.Owner, DSL.Tiles(DSL.Target)) & DSL.IsRangedAttack(), by: DSL.Owner);
}

public class DuelDmgReductionEffect(ActiveAbilityType ability) : BonusEffect(ability)
{
    /// <summary>
    /// Only attacks by the bonded opponent are weakened. The configured reduction is positive and
    /// is negated to make the addition lower the damage: 5 becomes -5.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForAddition(
        DSL.OwnerIsTarget & DSL.AreEqual(DSL.Actor, BondedEntity), DSL.Negative(Variable(AbilityVariableType.dmgReduction)), DSL.Caster, null);
}

public class DuelExtraDmgEffect(ActiveAbilityType ability) : BonusEffect(ability)
{
    /// <summary>
    /// The counterpart of the reduction: the extra damage goes only to attacks by the owner on its
    /// bonded opponent. Attacks on others are unchanged.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForAddition(
        DSL.OwnerIsActor & DSL.AreEqual(DSL.Target, BondedEntity), Variable(AbilityVariableType.extraDmg), DSL.Caster, null);
}

public sealed class EmplacementMeleeEffect() : BonusEffect(TriggeredAbilityType.Emplacement)
{
    /// <summary>
    /// Melee uses damageModifier and ranged attacks use damageModifier_2, so the same ability
    /// configures both effects. The sign of the number decides whether damage rises or falls.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.damageModifier), OwnerAttacksInMelee);
}

public sealed class EmplacementRangedEffect() : BonusEffect(TriggeredAbilityType.Emplacement)
{
    /// <summary>
    /// Unlike the melee modifier, this one is lost as soon as the attacker has moved.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.damageModifier_2), OwnerAttacksFromAfar & DSL.DoesNotHaveFlag(DSL.Caster, UnitFlag.Moved));
}

public sealed class EnvArmourSuppliedArmourBuffEffect() : StaticStatModifierEffect(TriggeredAbilityType.EnvArmourSupplies);

public sealed class EnvAttemptsDebuffEffect() : NoneEffect(TriggeredAbilityType.EnvAttemptDebuff)
{
    /// <summary>
    /// An empty dictionary gives the texts of this effect no parameters, in place of those that the
    /// base class would collect.
    /// </summary>
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => [];
}

/// <summary>Announces bombs on the owner's tile. When the effect ends, they fall.</summary>
public sealed class EnvEndBombardment_IncomingEffect : BaseEffect
{
    /// <summary>
    /// The bombardment is added in the revert step, so whatever ends this effect also starts it.
    /// The ability state and the source unit are passed on, so that the bombs keep the level and
    /// origin of the announcement. The entities are built anew with just the owner, which is the
    /// target tile.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ExecuteBehaviour(
        DSL.AddEffect(EffectType.EnvEndBombardment, DSL.Direct(GetAbilityStateReference(effect)), GetSourceUnitSelector(effect), DSL.Owner),
        new AbilityEntities(owner: owner));
}

public sealed class ExemplarOfHate_TargetEffect() : BonusEffect(ActiveAbilityType.ExemplarOfHate, UnitEffectType.Negative)
{
    /// <summary>
    /// Overwatch shots count although they are not melee attacks, because the triggering effect is
    /// tested as an alternative. Other ranged attacks get no bonus.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerIsAttacked & (DSL.IsMeleeAttack() | DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack)))
            with { AbilityOrEffect = null };
}

public sealed class ExemplarOfTheMesharo_AdditionalHitsEffectEffect() : AddedHitsEffect(ActiveAbilityType.ExemplarOfTheMesharo)
{
    /// <summary>
    /// These hits have a fixed damage for each level instead of a random range.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => Hits(OwnerAttacks, Variable(Var.dmg), Config.GetDamageProfile(), Constant(Const.nrOfHits));
}

public sealed class FeederTendrils_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.FeederTendrils)
{
    /// <summary>
    /// Needs a normal attack that is also a charge.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack & IsCharging);
}

public sealed class FightingRetreat_HitReductionEffect() : BonusEffect(ActiveAbilityType.FightingRetreat)
{
    /// <summary>
    /// This is a price that the owner pays: the condition is that it attacks, so its own attacks
    /// lose the hits.
    /// </summary>
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerAttacks, by: DSL.Effect);
}

public sealed class FireEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.EnvFireTileDamage, affinity: UnitAffinity.Red)
{
    /// <summary>
    /// The owner is the burning tile. On a tile that cannot be walked on, the effect stays
    /// inactive.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.IsWalkable(DSL.Owner);
}

public sealed class FireRageExtraDmgEffect : WoundedStatEffect;
public sealed class FireRageExtraMovementEffect : WoundedStatEffect;

public sealed class FiringPosition_ReactivateOverwatchEffect() : AReactivateOverwatchEffect(TriggeredAbilityType.FiringPosition)
{
    /// <summary>
    /// Names the effect that lowers the hits of the repeated overwatch shots.
    /// </summary>
    protected override EffectType GetHitReductionEffectType() => EffectType.FiringPosition_HitReduction;
    /// <summary>
    /// Null means that the repeated shots get no extra damage, unlike those of
    /// InescapableDeathEffect.
    /// </summary>
    protected override IAmountFormula? GetOverwatchExtraDamage(AbilityState abilityState) => null;
}

public sealed class FiringPositionExtraDamageEffect() : StaticStatModifierEffect(TriggeredAbilityType.Kaln_FiringPosition)
{
    /// <summary>
    /// The filters run one inside the other, so the owner must have neither flag. It loses the
    /// bonus when it moves and also when its turn is finished.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.UnitsWithoutFlag(DSL.Owner, UnitFlag.Moved), UnitFlag.TurnFinished);
}

public sealed class FlarretsStrike_TeleportingInEffect() : ATeleportingEffect(TriggeredAbilityType.FlarretsStrike)
{
    /// <summary>
    /// Null means that no separate effect marks the unit while it moves.
    /// TeleportStrike_TeleportingInEffect names one.
    /// </summary>
    protected override EffectType? GetMovingEffectType() => null;
}

public sealed class FloatingDeath_ExtraMovementEffect() : StaticStatModifierEffect(TriggeredAbilityType.FloatingDeath);

public sealed class FoulInfusion_ExtraHitsEffect() : AddedHitsEffect(ActiveAbilityType.FoulInfusion)
{
    /// <summary>
    /// The owner's ranged attacks get no added hits.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => Hits(OwnerAttacksInMelee, Variable(Var.dmg), Config.GetDamageProfile(), Constant(Const.nrOfHits));
}

/// <summary>Marks a unit that treats friends as enemies.</summary>
public sealed class FriendlyFireEffect : BaseEffect;

public sealed class GazeOfOstrevanEffect()
    : PendingAttack(TriggeredAbilityType.GazeOfOstrevan, TriggeredAbilityType.GazeOfOstrevan_Attack, PendingAttacker.BondedEntity);

/// <summary>Base of effects that are active only while the owner stands on a tile with another effect.</summary>
public abstract class GroundStatEffect(EffectType ground) : StaticStatModifierEffect
{
    /// <summary>
    /// Starts with the tiles under the owner, keeps those that have the ground effect, and takes
    /// the units on them. If none has it, the selection is empty and the stat is unchanged. Unique
    /// keeps a unit on two such tiles from being counted twice.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Units(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Owner), [ground]), unique: true);
}

public sealed class GuardAttackEffect() : RangedAutoAttackEffect(TriggeredAbilityType.Guard)
{
    /// <summary>
    /// The damage is read for the level of this effect's ability state and passed on as a fixed
    /// amount.
    /// </summary>
    protected override IAmountFormula GetAutoAttackDamage(IEntity effect) =>
        DSL.Direct(Config.GetVariableForLevel(AbilityVariableType.dmg, GetAbilityState(effect)));
}

/// <summary>Gives the owner's ranged attacks extra hits for each adjacent friend with a listed id.</summary>
public sealed class HailOfLivingAmmunitionExtraHitsEffect() : BonusEffect(TriggeredAbilityType.HailOfLivingAmmunition)
{
    /// <summary>
    /// The count multiplies the constant: with 2 extra hits and 3 listed friends, the attack gets 6
    /// more. Without listed friends the product is zero.
    /// </summary>
    protected override EffectBonus? AttackHits => Plus(
        DSL.Multiply(Constant(Const.extraHit), DSL.Count(ListedUnits(AdjacentFriends))), DSL.OwnerIsActor & DSL.IsRangedAttack(), by: DSL.Owner);
}

public sealed class HatefulAssault_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.HatefulAssault)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsCharging);
}

public sealed class HawkEyeExtraDmgEffect : StaticStatModifierEffect
{
    /// <summary>
    /// The owner is not among its own adjacent friends, so it helps other ranged units but not
    /// itself.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Ranged);
}

public sealed class HawkEyeExtraRangeEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Ranged);
}

/// <summary>
/// The owner itself makes this attack, where other pending attacks here are made by the entity to
/// which the effect is bonded.
/// </summary>
public sealed class HeavyRailRifle_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.HeavyRailRifle, TriggeredAbilityType.HeavyRailRifle_Attack, PendingAttacker.Owner);

/// <summary>Repeats the first hit in melee attacks of friends in range of the banner.</summary>
public sealed class HelveriBannerEffect() : AddedHitsEffect(TriggeredAbilityType.HelveriBanner)
{
    /// <summary>
    /// The range is measured from the banner, which is the owner.
    /// </summary>
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
    /// <summary>
    /// Each friend that gets the effect is the owner in this condition, so its own melee attacks
    /// are meant and not those of the banner.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => FirstHitAgain(OwnerAttacksInMelee, Constant(Const.extraHits));
}

public sealed class HereWeCome_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.HereWeCome, TriggeredAbilityType.HereWeCome_Attack, PendingAttacker.BondedEntity);

/// <summary>Gives the owner's melee attacks extra hits for each other friend with a listed id next to the target.</summary>
public sealed class HungeringSwarmExtraHitsEffect() : BonusEffect(TriggeredAbilityType.HungeringSwarm)
{
    /// <summary>
    /// The friends are counted around the target, not around the owner. A melee attacker mostly
    /// stands there too, so it is subtracted: with the attacker and two listed friends beside the
    /// target and 1 extra hit each, the result is 2.
    /// </summary>
    protected override EffectBonus? AttackHits => Plus(
        DSL.Multiply(Constant(Const.extraHit), DSL.Count(ListedUnits(DSL.Friends(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true)) - DSL.Caster))),
        DSL.OwnerIsActor & DSL.IsMeleeAttack(), by: DSL.Owner);
}

/// <summary>Marks thessiks near the owner, which make no extra attack.</summary>
public sealed class HuntersBeyondDeathThessikSuppressionEffect() : BaseEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    /// <summary>
    /// Thessiks with the trait Immune are left out, so they do not get the mark.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(HuntersBeyondDeathEffect.GetThessiks(DSL), UnitTrait.Immune);
}

/// <summary>Changes a stat in proportion to the target's health.</summary>
public sealed class HypermorphEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.Hypermorph)
{
    /// <summary>
    /// The division works on whole numbers and drops the rest: 45 health at 10 percent gives 450 /
    /// 100 = 4. The current health is used, so the change shrinks as the target is wounded.
    /// </summary>
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        target.GetStat(StatType.Health, StatPart.Current) * Config.GetNumberConstant(Const.healthPct) / 100;
}

/// <summary>Critical hits on units on the tile deal extra damage.</summary>
public sealed class IceEffect() : BlockTileMovementEffect(affinity: UnitAffinity.Blue)
{
    /// <summary>
    /// The extra damage is a percentage of the attacker's critical damage, not of the hit: with a
    /// stat of 40 and 25 percent it is 10. The owner is the tile, so the condition checks that the
    /// target is among the units on it. Immune targets are spared.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.CriticalDamage), BattleNumber(EffectConfigType.IceCritDmgBonusPct)),
        DSL.AttackDamageIsCritical() & DSL.Contains(DSL.Units(DSL.Owner, unique: true), DSL.Target) & !TargetHas(UnitTrait.Immune));
}

/// <summary>Gives the owner's further overwatch shots after a kill extra damage.</summary>
public sealed class InescapableDeathEffect() : AReactivateOverwatchEffect(TriggeredAbilityType.InescapableDeath)
{
    /// <summary>
    /// The hits of the further shots are lowered by a separate effect, named here, while the extra
    /// damage is given below.
    /// </summary>
    protected override EffectType GetHitReductionEffectType() => EffectType.InescapableDeath_HitsReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => Variable(Var.extraDmg);
    /// <summary>
    /// Narrows the extra damage to ranged attacks, on top of the conditions of the base class.
    /// </summary>
    protected override AbilityTrigger GetAdditionalExtraDamageTrigger() => DSL.IsRangedAttack();
}

/// <summary>Lets the owner move without triggering overwatch.</summary>
public sealed class Infiltrate_UnitEffect() : BaseEffect((AbilityOrEffect)EffectType.Infiltrate_UnitEffect, UnitEffectType.Positive)
{
    /// <summary>
    /// This effect is what the player sees on the unit. The one that works on movement is added as
    /// a sub-effect with the same number of turns, so that both run out together.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, owner, EffectType.Infiltrate);
}

/// <summary>
/// A marker that other code looks for. Infiltrate_UnitEffect adds it and sets how long it stays.
/// </summary>
public sealed class Infiltrate_Effect() : NoneEffect(EffectType.Infiltrate);

/// <summary>Overrides the ability level until the owner has used its ability.</summary>
public sealed class InspiredToGreatness_OverrideLevelEffect() : StatOverrideEffect(isModifiable: true)
{
    /// <summary>
    /// The level falls back after the first active ability of the owner. Events from other casters
    /// do not match.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitActiveAbility) & DSL.OwnerIsCaster;
}

/// <summary>Marks a unit that has blocked a hit, so that the other hits of the attack miss it too.</summary>
public sealed class JestersPanoply_IgnoreHitsEffect() : BaseEffect(TriggeredAbilityType.JestersPanoply)
{
    public override int Priority => 1000;
    /// <summary>
    /// The mark must last through the hits of one attack and no longer, so it ends with the attack
    /// on the owner and not with a single hit.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget;
}

/// <summary>Displays that the unit hides in bushes.</summary>
public sealed class Kaln_ConcealedEffect() : BaseEffect(unitEffectType: UnitEffectType.Positive);

public sealed class KillCommandExtraDmgEffect : StaticStatModifierEffect;

/// <summary>Blocks the tiles on which the mine lies.</summary>
public sealed class LandMineBlockTileMovementEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.LandMine)
{
    /// <summary>
    /// The owner is the mine and not a tile, so its tiles have to be selected.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Tiles(DSL.Owner);
}

/// <summary>Connects a ward to the unit that spawned it. Active while they are adjacent.</summary>
public sealed class LifewardsBondEffect() : ABondEffect(TriggeredAbilityType.Lifewards)
{
    /// <summary>
    /// The bond is not removed when the two part, but only switched off, so it works again when
    /// they are adjacent once more.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.IsAdjacent(DSL.Owner, DSL.Parent(DSL.Owner));
}

/// <summary>Marks a ward that takes the damage of an attack for the unit that spawned it. It stays until the attack is over, even if the ward dies.</summary>
public sealed class LifewardsProtectingEffect() : BaseEffect(TriggeredAbilityType.Lifewards)
{
    /// <summary>
    /// The ward can die from the damage that it takes over. Without ownerNeedsToBeAlive: false, the
    /// end of the attack would not match for a dead ward, and the mark would stay.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.Attack, ownerNeedsToBeAlive: false);
}

/// <summary>Attacks on the unit have fewer hits, except in melee.</summary>
public sealed class LightCoverEffect() : CoverEffect(TriggeredAbilityType.LightCover)
{
    /// <summary>
    /// The effect may lie on a tile or on a unit, so both sides are turned into tiles before they
    /// are compared.
    /// </summary>
    protected override EffectBonus? AttackHits =>
        FewerHits(Constant(Const.hitsReduction), DSL.AreEquivalent(DSL.Tiles(DSL.Owner), DSL.Tiles(DSL.Target)) & !DSL.IsMeleeAttack(), by: DSL.Owner);
}

/// <summary>Marks its owner while it moves.</summary>
public sealed class LivingLightning_MovingEffect : BaseEffect
{
    /// <summary>
    /// The mark lasts over the tiles on the way and ends when its owner reaches the last one.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;
}

/// <summary>The owner takes extra damage from ranged attacks of the Vuo faction.</summary>
public sealed class LumivexEffect() : BonusEffect(EffectType.Lumivex, UnitEffectType.Negative)
{
    /// <summary>
    /// The percentage belongs to the effect and comes from the battle-wide configuration, not from
    /// an ability. All three conditions must hold, so melee attacks of the same faction are
    /// unchanged.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        BattleNumber(EffectConfigType.lumivexDmgBonusPct), OwnerIsAttacked & DSL.HasFaction(DSL.Actor, UnitFaction.Vuo) & DSL.IsRangedAttack());
}

/// <summary>Gives extra damage for each level of the effect.</summary>
public sealed class MachineVengeanceEffect() : BonusEffect(EffectType.MachineVengeance)
{
    /// <summary>
    /// The level of the effect multiplies the percentage: 10 percent at level 3 gives 30 percent
    /// more damage.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(DSL.Multiply(BattleNumber(EffectConfigType.MachineVengeanceExtraPct), DSL.EffectLevel(DSL.Effect)), OwnerAttacks, by: DSL.Owner);
}

public sealed class MagicResistance_ExtraDefense_Effect() : BonusEffect(TriggeredAbilityType.MagicResistanceAbility)
{
    /// <summary>
    /// Works on the damage type of the attack, so physical attacks are not reduced.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.defensePct), OwnerIsAttacked & DSL.AttackIsDamageType(DamageType.Magical));
}

/// <summary>The owner takes extra damage from all attackers.</summary>
public sealed class MarkedExtraDamageEffect() : AnnouncedVulnerabilityEffect(ActiveAbilityType.EnemyOfTheCrown, TagKey.UnitStats_MarkedExtraDmg)
{
    /// <summary>
    /// The condition does not ask who attacks or how, so the flat amount is added for friends and
    /// enemies of the marking unit alike.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        EffectBonus.ForAddition(OwnerIsAttacked, Variable(Var.extraDmg), DSL.Target, EffectType);
}

public sealed class MartialSuperiority_VisualEffect() : BaseEffect(TriggeredAbilityType.MartialSuperiority)
{
    /// <summary>
    /// Shown only outside the owner's turn.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();
}

/// <summary>The first hit of attacks on the owner is repeated. The effect ends when the unit that added it dies.</summary>
public sealed class MasterAnnihilator_extraHitEffect() : AddedHitsEffect(TriggeredAbilityType.MasterAnnihilator, UnitEffectType.Negative)
{
    /// <summary>
    /// The source unit is compared with the target of the death event, which is the dying unit.
    /// Other deaths leave the effect in place.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitDeath) & DSL.AreEqual(DSL.Target, SourceUnit);
    /// <summary>
    /// The repeated hit belongs to attacks against the owner, so others profit from this effect.
    /// Psychic attacks are left out.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => FirstHitAgain(OwnerIsAttacked & !DSL.DamageProfileIs(DamageProfileType.Psychic));
}

public sealed class MegaShooterMisfire_ExtraDmg_Effect : StaticStatModifierEffect;

public sealed class MoltenFormEffect() : BonusEffect(TriggeredAbilityType.MoltenForm)
{
    private readonly DamageProfileType[] _reducedDamageProfileTypes = [DamageProfileType.Flame, DamageProfileType.Plasma, DamageProfileType.Scorv];

    /// <summary>
    /// One match with the listed damage profiles is enough. Other attacks keep their full damage.
    /// </summary>
    protected override EffectBonus? DefenceDamage =>
        PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked & DSL.DamageProfileIs(_reducedDamageProfileTypes));
}

public sealed class Mossvek_ExtraAttack_Effect() : BonusEffect(TriggeredAbilityType.MossvekAbility)
{
    /// <summary>
    /// The attacker's own tile must have the shrub effect. The position of the target plays no
    /// part.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Shrub_BonusDefense));
}

/// <summary>Base of effects that mark a unit until it has moved.</summary>
public abstract class MovingEffect(AbilityOrEffect sourceAbility) : BaseEffect(sourceAbility)
{
    /// <summary>
    /// The end of a move must also match for a unit that has died on the way, or its mark would
    /// stay.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitAfterMove, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor;
}

public sealed class NeedsMorePokka_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.NeedsMorePokka, TriggeredAbilityType.NeedsMorePokka_Attack, PendingAttacker.Owner);

/// <summary>Gives extra damage to ranged attacks on marked targets.</summary>
public sealed class NetworkedTargeting_DmgBonusEffect() : BonusEffect(TriggeredAbilityType.NetworkedTargeting)
{
    /// <summary>
    /// The additional hits of the pulse blaster are named separately, because they have to count
    /// even where they are not seen as a ranged attack. The target must have the effect Lumivex in
    /// either case.
    /// </summary>
    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentIncrease(
        OwnerAttacks & (DSL.IsRangedAttack() | DSL.CurrentAbilityIs(EffectType.CyclicPulseBlaster_AdditionalHits)) & DSL.HasEffect(DSL.Target, EffectType.Lumivex),
        Constant(Const.extraDmgPct), null, null);
}

public sealed class NightVision_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.NightVisionAbility)
{
    /// <summary>
    /// The target's tile must be dark, not that of the attacker.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & DSL.HasEffect(DSL.Tiles(DSL.Target), EffectType.Darkness));
}

public sealed class Nightshroud_DmgReduction_Effect() : BonusEffect(TriggeredAbilityType.Nightshroud)
{
    /// <summary>
    /// Takes off a flat amount and not a percentage, so weak hits lose a larger share: with a
    /// reduction of 5, a hit of 10 loses half and a hit of 50 a tenth.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(Variable(Var.dmgReduction), OwnerIsAttacked);
}

/// <summary>Has no behaviour of its own: other abilities check whether it is present.</summary>
public class NoneEffect(AbilityOrEffect? sourceAbility = null, bool keepOnRevive = true) : BaseEffect(sourceAbility)
{
    /// <summary>
    /// By default the marker outlives a revival of its unit. A subclass that must not do so passes
    /// false.
    /// </summary>
    public override bool KeepOnRevive => keepOnRevive;
}

/// <summary>Charges against the owner have fewer hits.</summary>
public sealed class ObeisanceGenerators_HitReductionEffect() : BonusEffect(TriggeredAbilityType.ObeisanceGenerators)
{
    /// <summary>
    /// The attacker's trait chooses one of two reductions: summoned units lose hitsReduction_2 hits
    /// and others hitsReduction. The charge must be aimed at the owner and strike in melee, so a
    /// shot by a charging unit is not affected.
    /// </summary>
    protected override EffectBonus? AttackHits => FewerHits(
        DSL.ConditionalAmount(DSL.HasTrait(DSL.Caster, UnitTrait.Summon), Constant(Const.hitsReduction_2), Constant(Const.hitsReduction)),
        when: OwnerIsAttacked & DSL.IsCharging(DSL.Caster, DSL.Owner) & DSL.IsMeleeAttack(), by: DSL.Effect);
}

public sealed class ParryEffect() : BonusEffect(TriggeredAbilityType.Parry)
{
    /// <summary>
    /// Works against melee attacks only. The hits are removed before damage is dealt, so each of
    /// the other hits keeps its strength.
    /// </summary>
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerIsAttacked & DSL.IsMeleeAttack(), by: DSL.Owner);
}

public sealed class PellenorSplendora_DmgReductionEffect() : BonusEffect(ActiveAbilityType.PellenorSplendora)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class PlasmaCannon_VisualEffect() : BaseEffect(ActiveAbilityType.PlasmaCannon)
{
    /// <summary>
    /// Follows whether the ability can be used now, so the display goes away as soon as the owner
    /// cannot use it.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.CanUseAbility(DSL.Owner, ActiveAbilityType.PlasmaCannon);
}

/// <summary>The owner takes extra damage from attackers with physical damage.</summary>
public sealed class PoisonedExtraDamageEffect() : AnnouncedVulnerabilityEffect(TriggeredAbilityType.PoisonPuffer, TagKey.UnitStats_PoisonedExtraDmg)
{
    /// <summary>
    /// The damage type is read from the caster and not from the attack itself.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerIsAttacked & DSL.HasDamageType(DSL.Caster, DamageType.Physical), by: DSL.Target);
}

public sealed class Polearm_AttackBonusEffect() : BonusEffect(TriggeredAbilityType.PolearmAbility)
{
    /// <summary>
    /// Both halves must hold: the owner attacks, and its target is mounted.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.attackBonus), OwnerAttacks & TargetHas(UnitTrait.Mounted));
}

/// <summary>Blocks the tiles next to the owner, which its polearm reaches.</summary>
public sealed class PolearmZoneOfControlEffect : BlockTileMovementEffect
{
    protected override TargetsSelector Targets => DSL.AdjacentTiles(DSL.Caster);
}

public sealed class PoundThemToDust_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.PoundThemToDust, TriggeredAbilityType.PoundThemToDust_Attack, PendingAttacker.Owner);

/// <summary>The owner takes less damage after a certain number of attacks on it this turn.</summary>
public sealed class ProphetOfBrammAndPloddEffect() : BonusEffect(TriggeredAbilityType.ProphetOfBrammAndPlodd)
{
    /// <summary>
    /// With nrOfAttacks at 2, the first two attacks of a turn do full damage, if the count rises
    /// after each attack, and later ones are reduced. The count is for this turn, so the next one
    /// starts unprotected.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.HasBeenAttackedAmountThisTurnIsEqualOrGreater(DSL.Owner, Constant(Const.nrOfAttacks));
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked);
}

public sealed class ProtectorImperativeEffect() : StaticStatModifierEffect(ActiveAbilityType.PraxillaImperatives)
{
    /// <summary>
    /// The owner is added by hand, because it is not among its own adjacent friends. It does not
    /// need the trait Mechanical, which is asked of the neighbours only.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Mechanical);
}

/// <summary>Attacks on the owner with a low piercing ratio deal less damage.</summary>
public sealed class Ramshackle_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.Ramshackle)
{
    /// <summary>
    /// The comparison includes equality: with a pierceRatio of 30, an attack that pierces 30 is
    /// weakened and one that pierces 31 is not. The negated amount makes the addition lower the
    /// damage.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & DSL.AmountIsEqualOrGreater(Constant(Const.pierceRatio), DSL.AttackPiercingRatio()));
}

public sealed class RapidAssault_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.RapidAssault)
{
    /// <summary>
    /// The bonus names no ability, because the with expression clears it from the copy.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacks) with { AbilityOrEffect = null };
}

public sealed class RighteousFurySurroundedExtraDamageEffect() : StaticStatModifierEffect(TriggeredAbilityType.RighteousFury)
{
    /// <summary>
    /// Enemies are counted once each, even if they touch the owner on several tiles. The bonus is
    /// there from the minimum number on, and does not grow with more enemies.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsEqualOrGreater(DSL.AdjacentEnemies(DSL.Owner, unique: true), Constant(Const.minAdjacentEnemies));
}

public sealed class RitesOfBattleExtraDmgEffect() : DynamicStatModifierEffect(TriggeredAbilityType.RitesOfBattle, Var.extraDmg)
{
    /// <summary>
    /// Takes the neighbours without the trait Dominion, while the next effect takes those with it.
    /// So a friend gets extraDmg or extraDmg_2, but not both.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(Neighbours(DSL), UnitTrait.Dominion, UnitSelectionType.OnlyTargetable);

    /// <summary>
    /// Both RitesOfBattle effects start from this selection. A change here must keep them split by
    /// the trait alone, or a neighbour could be missed or served twice.
    /// </summary>
    internal static TargetsSelector Neighbours(DSLFactory dsl) =>
        dsl.AdjacentFriends(dsl.Owner, unique: true, UnitSelectionType.OnlyTargetable);
}

public sealed class RitesOfBattleExtraDmgDominionEffect() : DynamicStatModifierEffect(TriggeredAbilityType.RitesOfBattle, Var.extraDmg_2)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(RitesOfBattleExtraDmgEffect.Neighbours(DSL), UnitTrait.Dominion, UnitSelectionType.OnlyTargetable);
}

/// <summary>Changes the damage of a damage trait. The effect belongs to a single tile, but applies to all attacks of the battle.</summary>
public sealed class Scorv_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.OnOnScorvDamageAbility)
{
    /// <summary>
    /// The condition does not mention the owner. That is how a single tile can serve the whole
    /// battle, and a second copy of the effect would count the bonus again.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), DSL.DamageProfileHasTrait(DamageTrait.OnScorv) & TargetHas(UnitTrait.Vehicle), by: DSL.Owner);
}

public sealed class SereneUnifierSenseOfStoneEffect() : BonusEffect(TriggeredAbilityType.SereneUnifier)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

/// <summary>Changes a stat until the owner next deals damage.</summary>
public sealed class ShockAssaultBuffEffect : StaticStatModifierEffect
{
    /// <summary>
    /// The buff is used up by the first damage that the owner deals as caster. Damage dealt to the
    /// owner does not end it.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;
}

/// <summary>Normal attacks on the owner have fewer hits, but at least one.</summary>
public sealed class ShroudPsalmEffect() : BonusEffect(ActiveAbilityType.ShroudPsalm)
{
    /// <summary>
    /// The minimum of one keeps an attack from being cancelled: with a reduction of 2, an attack of
    /// 5 hits keeps 3, and one of 2 hits keeps 1 instead of none.
    /// </summary>
    protected override EffectBonus? AttackHits =>
        EffectBonus.ForAdditionWithMinimum(OwnerIsAttacked & IsNormalAttack, DSL.Negative(Constant(Const.hitsReduction)), DSL.One, null, null);
}

public sealed class ShrubBonusDefenseEffect : TileDefenceEffect;

public sealed class SmellFearDarknessExtraDmgEffect() : BonusEffect(TriggeredAbilityType.SmellFear)
{
    /// <summary>
    /// Uses the condition of the other SmellFear effect and adds that the target stands in
    /// darkness. A change to SmellsFear therefore changes both.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg_2), SmellFearDamagedExtraDmgEffect.SmellsFear(DSL) & DSL.HasEffect(DSL.Tiles(DSL.Target), EffectType.Darkness));
}

public sealed class SnappingClawExtraDamageEffect() : BonusEffect(TriggeredAbilityType.SnappingClaw)
{
    /// <summary>
    /// The test is for a position in melee and not for a melee attack. The check for enemies keeps
    /// the bonus from attacks that strike friends.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.dmg), DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsMeleePosition(), by: DSL.Caster);
}

public sealed class SolarAtomizer_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.SolarAtomizer, TriggeredAbilityType.SolarAtomizer_PendingAttack, PendingAttacker.Owner);

public sealed class SorcerousFacade_AdditionalHitsEffect() : ConfiguredHitsEffect(ActiveAbilityType.SorcerousFacade);

public sealed class SpiderWebDefenseReductionEffect() : TileDefenceEffect(TriggeredAbilityType.SpiderWebDefenseBonus)
{
    // The condition reads the tile, not the unit, so the web also weakens units that it does not hold.
    protected override TargetsSelector Targets => DSL.FromTrigger(base.Targets, SpiderWebEffect.IsUnitAffectedTrigger(DSL, DSL.Owner));
}

/// <summary>Displays that the unit helps adjacent friends.</summary>
public sealed class StructuralAnalyser_VisualEffect() : BaseEffect(TriggeredAbilityType.StructuralAnalyser)
{
    /// <summary>
    /// The display follows the neighbours of the tiles on which the owner stands now, and goes out
    /// when the last friend leaves.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.HasAdjacentFriends(DSL.Owner, DSL.Tiles(DSL.Owner));
}

/// <summary>The configured percentage is negative, so the bonus lowers the damage.</summary>
public sealed class Sturdy_DefenseBonusEffect() : BonusEffect(TriggeredAbilityType.SturdyAbility)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.DefenseBonus), OwnerIsAttacked & DSL.HasTrait(DSL.Caster, UnitTrait.Ranged));
}

/// <summary>Attacks with the same damage profile as the ability pierce more of the owner's armour.</summary>
public sealed class Supercharge_ExtraPiercingEffect() : BonusEffect(ActiveAbilityType.Supercharge, UnitEffectType.Negative)
{
    /// <summary>
    /// The profile is read from the configuration of the ability, so other attackers also profit if
    /// their attacks have the same one.
    /// </summary>
    protected override EffectBonus? Piercing =>
        EffectBonus.ForPiercing(DSL.DamageProfileIs(Config.GetDamageProfile()) & OwnerIsAttacked, Variable(Var.extraPierceRatio));
}

public sealed class SwarmHitReductionEffect : StaticStatModifierEffect;

public sealed class TaleOfTheWarriorBred_OwnerEffect() : BonusEffect(TriggeredAbilityType.TaleOfTheWarriorBred)
{
    /// <summary>
    /// The extra damage needs a critical hit during a charge. The extra hits below need the charge
    /// only.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraCritDmg), DSL.AttackDamageIsCritical() & OwnerAttacks & IsCharging);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.extraHits), OwnerAttacks & IsCharging);
}

public sealed class TargetingProtocols_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.TargetingProtocols, TriggeredAbilityType.TargetingProtocols_Attack, PendingAttacker.BondedEntity, survivesAttacker: true);

public sealed class TeleportStrike_TeleportingInEffect() : ATeleportingEffect(TriggeredAbilityType.TeleportStrike)
{
    /// <summary>
    /// Names the effect that marks the unit during the strike. TeleportStrike_MovingEffect inherits
    /// the rule that such a mark ends after the move.
    /// </summary>
    protected override EffectType? GetMovingEffectType() => EffectType.TeleportStrike_Moving;
}

public sealed class TeleportStrike_MovingEffect() : MovingEffect(TriggeredAbilityType.TeleportStrike);

/// <summary>The configured percentage is negative, so the bonus lowers the damage.</summary>
public sealed class Terrifying_ExtraDefense_Effect() : BonusEffect(TriggeredAbilityType.TerrifyingAbility)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.defensePct), OwnerIsAttacked & DSL.IsMeleeAttack());
}

public sealed class Test_AdditionDefenderModifierEffect() : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Overrides the hook for the defence side directly. The amount comes from the battle-wide
    /// configuration, so a test can set it without an ability.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForAddition(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(EffectConfigType.TestAdditionDefenderModifier)), null, null);
}

public sealed class Test_AdditionModifierEffect() : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Has the same condition as the defender version, but enters the calculation on the side of
    /// the attack. So a test can compare the two steps.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForAddition(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(EffectConfigType.TestAdditionModifier)), null, null);
}

public sealed class Test_AdditionalHitEffect(DamageProfileType damageProfileType) : BonusEffect(TriggeredAbilityType.None)
{
    /// <summary>
    /// Public, so that the expected damage can be worked out from the same number.
    /// </summary>
    public const int HIT_DAMAGE = 10;

    protected override EffectAdditionalHits? AddedHits => EffectAdditionalHits.Create(OwnerAttacks, DSL.Direct(HIT_DAMAGE), damageProfileType, DSL.One);
}

public sealed class Test_CappedDefenderModifierEffect(EffectConfigType cappedModifier, EffectConfigType cappedMaxModifier)
    : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// The bonus has two numbers, an amount and the maximum for it, each under its own
    /// configuration key.
    /// </summary>
    protected override CappedEffectBonus? CreateEffectCappedDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        CappedEffectBonus.Create(
            OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(cappedModifier)), DSL.Direct(Query.GetEffectConfig(cappedMaxModifier)));
}

public sealed class Test_CappedModifierEffect(EffectConfigType cappedModifier, EffectConfigType cappedMaxModifier) : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// The same amount and maximum as in the defender version, but applied as a bonus of the
    /// attack.
    /// </summary>
    protected override CappedEffectBonus? CreateEffectCappedDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        CappedEffectBonus.Create(
            OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(cappedModifier)), DSL.Direct(Query.GetEffectConfig(cappedMaxModifier)));
}

public sealed class Test_ExtraHitEffect() : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Adds one hit to the attacks of the owner, credited to the effect.
    /// </summary>
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(OwnerAttacks, DSL.One, DSL.Effect, null);
}

public sealed class Test_MultiplyDefenderModifierEffect(EffectConfigType configType) : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// The configured percentage is a decrease here, so a positive number lowers the damage: 25
    /// turns 40 into 30, taken alone.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(configType)), null, null);
}

public sealed class Test_MultiplyModifierEffect(EffectConfigType configType) : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Here the percentage is an increase: 25 turns 40 into 50. The owner is still the one
    /// attacked, although the bonus belongs to the attack side.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentIncrease(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(configType)), null, null);
}

public sealed class TestNegativeUnitEffect() : BaseEffect(unitEffectType: UnitEffectType.Negative);
public sealed class TestPositiveUnitEffect() : BaseEffect(unitEffectType: UnitEffectType.Positive);

public sealed class TheLantern_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheLantern, TriggeredAbilityType.TheLantern_Attack, PendingAttacker.Owner);

/// <summary>The owner heals more for each adjacent friend.</summary>
public sealed class TheMoreTheMerrierExtraHealEffect() : BonusEffect(TriggeredAbilityType.SingleHeal)
{
    /// <summary>
    /// With 4 extra health and 3 friends, the heal grows by 12, and without friends by 0. The
    /// friends are used twice: for their number, and as the units credited with the bonus.
    /// </summary>
    protected override EffectBonus? Healing => Plus(DSL.Multiply(Variable(Var.extraHpToHeal), DSL.Count(Friends)), OwnerAttacks, by: Friends);

    /// <summary>
    /// The neighbours are taken around CasterTile and not around wherever the caster's model
    /// happens to be, so the count fits the tile from which the heal is cast.
    /// </summary>
    private TargetsSelector Friends => DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true);
}

public sealed class TheWailingDoomStrikes_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWailingDoomStrikes, TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack, PendingAttacker.Owner);

public sealed class TheWailingDoomSweeps_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWailingDoomSweeps, TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack, PendingAttacker.Owner);

public sealed class TheWildHost_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.TheWildHost)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked);
}

public sealed class ThinVeil_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.EnvThinVeil)
{
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacks) with { AbilityOrEffect = null };
}

public sealed class ThornsDefenseReductionEffect : TileDefenceEffect
{
    /// <summary>
    /// Narrows the rule of the base class: units on the tile with the trait Immune keep their
    /// defence.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(base.Targets, UnitTrait.Immune);
}

/// <summary>Base of effects that change the defence of the units on a tile.</summary>
public abstract class TileDefenceEffect(AbilityOrEffect? sourceAbility = null) : StaticStatModifierEffect(sourceAbility)
{
    /// <summary>
    /// The owner is the tile, so the units on it must be looked up. Unique keeps a large unit from
    /// being counted more than once.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Units(DSL.Owner, unique: true);
}

public sealed class TrenchEffect() : CoverEffect(TriggeredAbilityType.Trench);

/// <summary>Gives extra damage to attacks on targets with little health, and more to critical hits.</summary>
public sealed class TrophyTaker_ExtraCritDamageEffect() : BonusEffect(TriggeredAbilityType.TrophyTaker)
{
    /// <summary>
    /// A critical hit gets the sum of both amounts: with 5 and 3 it is 8 more damage, and a normal
    /// hit gets 5. The health is compared as a percentage and must be strictly lower, so at a limit
    /// of 50 a target on exactly 50 percent gives no bonus.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.If(DSL.AttackDamageIsCritical(), DSL.Sum(Variable(Var.extraDmg), Variable(Var.extraCritDmg)), Variable(Var.extraDmg)),
        OwnerAttacks & DSL.AmountIsGreater(Constant(Const.hpPct), DSL.StatAmount(DSL.Target, StatType.Health, StatPart.CurrentPct)), by: DSL.Owner);
}

/// <summary>Marks the tile on which a burrowed unit will emerge. The ability that added the effect also removes it.</summary>
public sealed class TunnelingHorror_PendingSummonEffect() : ABondEffect(ActiveAbilityType.TunnelingHorror)
{
    /// <summary>
    /// The mark must outlast the death of the bonded entity, since its removal is left to the
    /// ability.
    /// </summary>
    protected override bool RemoveOnBondedEntityDeath => false;
}

/// <summary>
/// Says in whose turns an effect may work. ReviveEffect passes it on to PlayerTurnEffect, and
/// ParthianArrowAttackEffect uses Enemy to react only in the turns of others.
/// </summary>
public enum TurnsEnabled { Player = 0, Enemy = 1, Both = 2 }

public sealed class UnstoppableFerocity_ExtraHitEffect() : BonusEffect(TriggeredAbilityType.UnstoppableFerocity)
{
    /// <summary>
    /// Adds exactly one hit against thessiks, whether the owner charges or not. The hits for a
    /// charge come from the next effect, so a charge against a thessik can get both.
    /// </summary>
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(TargetHas(UnitTrait.Thessik) & OwnerAttacks, DSL.One, DSL.Owner, null);
}

public sealed class UnstoppableFerocityOwnerEffect() : BonusEffect(TriggeredAbilityType.UnstoppableFerocity)
{
    /// <summary>
    /// The target plays no part here. The number of hits comes from the configuration.
    /// </summary>
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), when: OwnerAttacks & IsCharging, by: DSL.Owner);
}

/// <summary>Marks a unit until the end of the phase.</summary>
public sealed class UntilOfEndPhaseEffect : BaseEffect
{
    /// <summary>
    /// The phase ends for dead owners too, so the mark does not stay behind on a unit that has
    /// died.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false);
}

public sealed class ValkyrieStrikeEffect()
    : PendingAttack(ActiveAbilityType.ValkyrieStrike, TriggeredAbilityType.ValkyrieStrike_Attack, PendingAttacker.BondedEntity, survivesAttacker: true);

/// <summary>Attacks on the owner in melee deal less damage.</summary>
public sealed class VinculorBody_ReduceDmgEffect() : BonusEffect(TriggeredAbilityType.VinculorBody)
{
    /// <summary>
    /// A flat amount is taken off, and attacks from afar are left as they are.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(Variable(Var.dmgReduction), OwnerIsAttacked & DSL.IsMeleeAttack());
}

/// <summary>Active while the owner has little health.</summary>
public sealed class VisionsOfHeresy_ExtraPierceEffect() : StaticStatModifierEffect(TriggeredAbilityType.VisionsOfHeresy)
{
    /// <summary>
    /// The limit itself counts: with healthPct at 50, an owner on exactly 50 percent already has
    /// the bonus, and healing above it switches the bonus off.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.StatPercentageIsBelowOrEqual(DSL.Owner, StatType.Health, Constant(Const.healthPct));
}

public sealed class VulnerableToFlameAndBlast_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.VulnerableToFlameAndBlast)
{
    /// <summary>
    /// Written as an exception: whatever is not flame or blast is reduced. A new damage profile is
    /// therefore reduced, too, unless it is added to this list.
    /// </summary>
    protected override EffectBonus? DefenceDamage =>
        PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & !DSL.DamageProfileIs([DamageProfileType.Flame, DamageProfileType.Blast]));
}

public sealed class VulnerableToMelee_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.VulnerableToMelee)
{
    /// <summary>
    /// Everything but melee is reduced, so the unit is weak in melee only by comparison and takes
    /// no extra damage there.
    /// </summary>
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked & !DSL.IsMeleeAttack());
}

/// <summary>Marks the tiles behind the owner.</summary>
public sealed class WeakerRearArmourTileEffect() : BaseEffect(TriggeredAbilityType.WeakerRearArmour)
{
    /// <summary>
    /// Uses the tile selection of WeakerRearArmourEffect, so that the marked tiles are those to
    /// which its rule refers.
    /// </summary>
    protected override TargetsSelector Targets => WeakerRearArmourEffect.GetTargetTiles(DSL);
}

/// <summary>
/// Both Whiteout effects ask for an ice tile under the owner and differ only in their type, so
/// chance and damage come and go together.
/// </summary>
public sealed class Whiteout_ExtraBlockChanceEffect() : GroundStatEffect(EffectType.Ice);
public sealed class Whiteout_ExtraBlockDamageEffect() : GroundStatEffect(EffectType.Ice);

public abstract class WoundedStatEffect : StaticStatModifierEffect
{
    /// <summary>
    /// The owner is the only possible target. At full health the selection is empty, which takes
    /// the bonus away without an ActiveWhen condition.
    /// </summary>
    protected override TargetsSelector Targets => OwnerIfWounded(DSL);

    /// <summary>
    /// Reads the missing health and not the current one: one lost point is enough, and 0 missing
    /// gives an empty selection. It is static so that effects with another base class can use the
    /// same test.
    /// </summary>
    internal static TargetsSelector OwnerIfWounded(DSLFactory dsl) =>
        dsl.UnitsWithStatBiggerThan(dsl.Owner, StatType.Health, StatPart.Missing, dsl.Zero);
}

/// <summary>
/// The three circles form a chain by their second argument: the first names the second, the second
/// names the third. The first argument counts them from 0.
/// </summary>
public sealed class ZavrithsFirestormFirstCircleEffect()
    : ZavrithsFirestormBaseEffect(0, EffectType.ZavrithsFirestormSecondCircle, ActiveAbilityType.ZavrithsFirestorm);

public sealed class ZavrithsFirestormSecondCircleEffect()
    : ZavrithsFirestormBaseEffect(1, EffectType.ZavrithsFirestormThirdCircle, ActiveAbilityType.ZavrithsFirestorm);

/// <summary>
/// Null ends the chain, as no circle follows the third. A further circle would have to be named
/// here.
/// </summary>
public sealed class ZavrithsFirestormThirdCircleEffect() : ZavrithsFirestormBaseEffect(2, null, ActiveAbilityType.ZavrithsFirestorm);

/// <summary>Base of effects on all adjacent units of the Skorrani faction, friends and enemies.</summary>
public abstract class ZorvathEffect(TriggeredAbilityType sourceAbility) : BonusEffect(sourceAbility)
{
    /// <summary>
    /// Starts from adjacent units and not from adjacent friends, which is why enemies of the
    /// faction are included. The owner's own faction is not asked.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsFromFaction(DSL.AdjacentUnits(DSL.Owner, unique: true), UnitFaction.Skorrani);
}

public sealed class ZorvathOfTheBlades_ExtraDmg_Effect() : ZorvathEffect(TriggeredAbilityType.ZorvathOfTheBlades)
{
    /// <summary>
    /// The bonus is for the neighbour's own melee attacks, since the unit that gets the effect must
    /// be the actor. The effect for the stars has the same form for ranged attacks.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.IsMeleeAttack(), by: DSL.Owner);
}

public sealed class ZorvathOfTheStars_ExtraDmg_Effect() : ZorvathEffect(TriggeredAbilityType.ZorvathOfTheStars)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.IsRangedAttack(), by: DSL.Owner);
}
