/*
 * Binds each ability class to one EffectType through the constructor of OwnerEffect, whose
 * GetEffectType hands that value to AOwnerEffectTriggeredAbility. Most classes have no body, so a
 * change to what they do in battle belongs with the effect they name. The few with a body adjust
 * one thing: the condition, the behaviour in battle or in a simulation, whether the ability counts
 * as triggered, the attack range type, or the numbers given to other code and texts. Class and
 * effect names often differ, so look up the EffectType and not the class name.
 */
namespace KalnBattle;

// Abilities that only give their owner an effect, which does the rest.

public sealed class BattleFocusAbility() : OwnerEffect(EffectType.BattleFocus);
public sealed class HelveriBannerAbility() : OwnerEffect(EffectType.HelveriBanner_ExtraHit);
public sealed class CyclicPulseBlasterAbility() : OwnerEffect(EffectType.CyclicPulseBlaster_AdditionalHits);
public sealed class DaBossIsWatchinAbility() : OwnerEffect(EffectType.DaBossIsWatchin);
public sealed class PokkaAbility() : OwnerEffect(EffectType.Pokka_ExtraHits);
public sealed class DiminutiveAbility() : OwnerEffect(EffectType.Diminutive_HitReduction);
public sealed class DoomAbility() : OwnerEffect(EffectType.Doom_extraDmg);
public sealed class FeederTendrils_ExtraDamageAbility() : OwnerEffect(EffectType.FeederTendrils_ExtraDamage);
public sealed class FiringPositionAbility() : OwnerEffect(EffectType.FiringPosition_ReactivateOverwatch);
/// <summary>
/// OwnerEffect takes a single EffectType, so the revival and the overkill block need an ability
/// each. A unit that has just one of the two abilities gets just that effect.
/// </summary>
public sealed class FuelledByFury_CanReviveInitAbility() : OwnerEffect(EffectType.FuelledByFury_CanRevive);
public sealed class FuelledByFury_BlockOverkillInitAbility() : OwnerEffect(EffectType.FuelledByFury_BlockOverkill);
public sealed class GrimRetributionAbility() : OwnerEffect(EffectType.GrimRetribution_CounterAttack);
public sealed class HammerOfWrath_ConditionalDamageAbility() : OwnerEffect(EffectType.HammerOfWrath_ConditionalDamage);
public sealed class HeavyGravCannonAbility() : OwnerEffect(EffectType.HeavyGravCannon);
public sealed class InfernalPactsAbility() : OwnerEffect(EffectType.InfernalPacts_AdditionalHits);
public sealed class KanOpenerAbility() : OwnerEffect(EffectType.KanOpener_IgnoreArmor);
/// <summary>
/// The effect is the general Camouflage_HitReduction, without the prefix of this class, so a search
/// for the class name does not lead to it.
/// </summary>
public sealed class Brem_CamouflageAbility() : OwnerEffect(EffectType.Camouflage_HitReduction);
public sealed class LordOfTempests_ExtraDamageAbility() : OwnerEffect(EffectType.LordOfTempests_ExtraDamage);
public sealed class NetworkedTargetingAbility() : OwnerEffect(EffectType.NetworkedTargeting_DmgBonus);
public sealed class SorvaniteBeaconsAbility() : OwnerEffect(EffectType.SorvaniteBeacons_dmgReductions);
public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);
public sealed class ZorvathOfTheBladesAbility() : OwnerEffect(EffectType.ZorvathOfTheBlades_extraDmg);
public sealed class ZorvathOfTheStarsAbility() : OwnerEffect(EffectType.ZorvathOfTheStars_extraDmg);
public sealed class ProphetOfBrammAndPloddAbility() : OwnerEffect(EffectType.ProphetOfBrammAndPlodd);
public sealed class PsychicDominionAbility() : OwnerEffect(EffectType.PsychicDominion);
public sealed class RamshackleAbility() : OwnerEffect(EffectType.Ramshackle_DmgReduction);

public sealed class MoltenFormAbility() : OwnerEffect(EffectType.MoltenForm)
{
    /// <summary>
    /// Ties the effect to the configuration: the condition holds only if dmgPctReduction is above
    /// zero. With 20 it is met, with 0 it is not. The constant is read without abilityState, so the
    /// level has no say in it.
    /// </summary>
    protected override AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.AmountIsGreaterThanZero(Constant(Const.dmgPctReduction));
}

/// <summary>Counts in what-ifs, too.</summary>
public sealed class ObeisanceGeneratorsAbility() : OwnerEffect(EffectType.ObeisanceGenerators_HitReduction)
{
    /// <summary>
    /// Hands a simulation the same behaviour as a real run, so a predicted result includes this
    /// effect. Anything later added to CreateBehaviour will therefore run in simulations as well,
    /// and has to be fit for that.
    /// </summary>
    protected override IAbilityBehaviour CreateSimulationBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        CreateBehaviour(abilityState, triggerType);
}

public sealed class RedThirstAbility() : OwnerEffect(EffectType.RedThirst_ExtraDamageAndHit);
public sealed class RevoltinglyResilientAbility() : OwnerEffect(EffectType.RevoltingResilient);
public sealed class TaleOfTheWarriorBred_InitAbility() : OwnerEffect(EffectType.TaleOfTheWarriorBred_Owner);
public sealed class Skullsmasher_DamageEffectAbility() : OwnerEffect(EffectType.Skullsmasher_ExtraDamage);
public sealed class BashorDovozJawsAbility() : OwnerEffect(EffectType.BashorDovozJaws_CounterAttack);
/// <summary>
/// This ability and the next one each give one effect of the hound: here the one about battle
/// fatigue, there the additional hits.
/// </summary>
public sealed class DovozHoundAddEffectAbility() : OwnerEffect(EffectType.DovozHound_IgnoreBattleFatigue);
public sealed class DovozHoundAdditionaHitsAbility() : OwnerEffect(EffectType.DovozHound_AdditionalHits);
public sealed class TheBloodyHandedAbility() : OwnerEffect(EffectType.TheBloodyHanded);
public sealed class TheWildHost_DamageReduceAbility() : OwnerEffect(EffectType.TheWildHost_DmgReduction);
public sealed class CrackwispField_OnInitAbility() : OwnerEffect(EffectType.CrackwispField_RepairReduction);
public sealed class VulnerableToFlameAndBlast_DamageReductionAbility() : OwnerEffect(EffectType.VulnerableToFlameAndBlast_DmgReduction);
public sealed class VulnerableToMelee_DamageReductionAbility() : OwnerEffect(EffectType.VulnerableToMelee_DmgReduction);
public sealed class VinculorBodyAbility() : OwnerEffect(EffectType.VinculorBody_ReduceDmg);

public sealed class ScreamerInvocation_DamageReductionAbility() : OwnerEffect(EffectType.ScreamerInvocation_DamageReduction)
{
    /// <summary>Its other part happens once in a battle.</summary>
    public override bool CountsForHasBeenTriggered => false;
}

/// <summary>In an enemy turn it can answer at once.</summary>
public sealed class TanglithNetAbility() : OwnerEffect(EffectType.TanglithNet_CounterAttack)
{
    /// <summary>
    /// The order matters: the effect has to be on the owner before ActivateEffect can find it
    /// there. Both steps ask GetEffectType, so the effect that is added and the one that is
    /// activated cannot drift apart. In the owner's own turn the condition fails, and the effect is
    /// added without being activated.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(GetEffectType()) + DSL.If(!DSL.IsOwnersTurn(), DSL.ActivateEffect(DSL.Owner, GetEffectType()));
}

public sealed class AdrenalGlandsAbility() : OwnerEffect(EffectType.AdrenalGlands_Effect);
public sealed class BioBarrageAbility() : OwnerEffect(EffectType.BioBarrage_ExtraDmg_Effect);
public sealed class BroodProgenitorAbility() : OwnerEffect(EffectType.BroodProgenitor_ExtraDmg_Effect);
public sealed class CloseCombatWeakness_AddEffectAbility() : OwnerEffect(EffectType.CloseCombatWeakness_ReduceDmg);
public sealed class CondemnorStakeAbility() : OwnerEffect(EffectType.CondemnorStake_ExtraDmg);
public sealed class CursedPlagueBellDangerZoneAbility() : OwnerEffect(EffectType.CursedPlagueBell_DangerZone);
/// <summary>
/// Despite its general name, this class gives only the effect for the extra ranged attack. The
/// melee one comes from ExplosiveMaladies_MeleeAbility.
/// </summary>
public sealed class ExplosiveMaladiesAbility() : OwnerEffect(EffectType.ExplosiveMaladies_ExtraRangedAttack);
public sealed class ExplosiveMaladies_MeleeAbility() : OwnerEffect(EffectType.ExplosiveMaladies_ExtraMeleeAttack);
public sealed class HailOfLivingAmmunitionAbility() : OwnerEffect(EffectType.HailOfLivingAmmunition_ExtraHits);
public sealed class HatefulAssault_ExtraDamageAbility() : OwnerEffect(EffectType.HatefulAssault_ExtraDmg);
public sealed class HungeringSwarmAbility() : OwnerEffect(EffectType.HungeringSwarm_ExtraHits);
public sealed class InescapableDeathAbility() : OwnerEffect(EffectType.InescapableDeath_Effect);
public sealed class InfiltrateAddEffectAbility() : OwnerEffect(EffectType.Infiltrate);
public sealed class InstinctiveBehaviour_InitAbility() : OwnerEffect(EffectType.InstinctiveBehaviour_BlockMovement);
public sealed class MedivarkAbility() : OwnerEffect(EffectType.Medivark_Revive);
public sealed class RelentlessMarchDangerZoneAbility() : OwnerEffect(EffectType.RelentlessMarch_DangerZone);
public sealed class ShadowInTheVoid_AddEffectAbility() : OwnerEffect(EffectType.ShadowInTheVoid_LessDmg_Effect);
public sealed class Synapse_AddEffectAbility() : OwnerEffect(EffectType.Synapse_Effect);
public sealed class TaintedMedivarkAbility() : OwnerEffect(EffectType.TaintedMedivark_Revive);
/// <summary>
/// The visual and the damage reduction are separate effects given by separate abilities, so a unit
/// needs this class and the next one to have both.
/// </summary>
public sealed class BulwarkArmour_AddVisualEffectAbility() : OwnerEffect(EffectType.BulwarkArmour_Visual);
public sealed class BulwarkArmour_AddEffectAbility() : OwnerEffect(EffectType.BulwarkArmour_ReduceDmg);
/// <summary>
/// Gives the effect UnstoppableFerocity_OwnerEffect; the extra hit comes from the Init class below.
/// Swapping the two classes in a unit's setup would swap the effects.
/// </summary>
public sealed class UnstoppableFerocityAbility() : OwnerEffect(EffectType.UnstoppableFerocity_OwnerEffect);
public sealed class UnstoppableFerocityInitAbility() : OwnerEffect(EffectType.UnstoppableFerocity_ExtraHit);

public sealed class AvalancheOfMuscleAbility() : OwnerEffect(EffectType.AvalancheOfMuscle_ExtraDamage)
{
    /// <summary>
    /// Reads extraDmg for the level held in abilityState, so two owners at different levels get
    /// different numbers. Nothing in this class calls it: it lets other code ask the ability for
    /// the amount instead of reading the configuration itself.
    /// </summary>
    public int GetExtraDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.extraDmg, abilityState);
}

public sealed class BlessingsOfVarnakAbility() : OwnerEffect(EffectType.BlessingsOfVarnak)
{
    /// <summary>
    /// The value under nrOfKillsCurrent is not counted here. It is the result of the effect's own
    /// static formula, calculated for the given entities, so the text follows any change to that
    /// formula. The formula gets this ability's Config and DSL, as it has no instance to take them
    /// from; abilityState is not read.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [new(AbilityLocaParamType.nrOfKillsCurrent)] =
            BlessingsOfVarnak_ModifiersEffect.ScaledReductionBasedOnKilledInMelee(Config, DSL).Calculate(entities),
    };
}

public sealed class OverwatchAutoAttackAbility() : OwnerEffect(EffectType.Overwatch_AutoAttack)
{
    /// <summary>
    /// The answer is fixed and depends neither on the owner nor on the effect.
    /// </summary>
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;
}
