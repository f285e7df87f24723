/*
 * Declares abilities that differ only in the EffectType they pass to the OwnerEffect constructor,
 * which takes care of giving it to the owner. There are no rules for hits, damage or armour here;
 * to change what an ability does in battle, look for the code that handles its effect type.
 * MoltenFormAbility and ObeisanceGeneratorsAbility also override a method of the base, one to set
 * a condition and the other to take part in simulations.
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
/// An OwnerEffect is built with one effect type, so the two FuelledByFury effects need a class
/// each.
/// </summary>
public sealed class FuelledByFury_CanReviveInitAbility() : OwnerEffect(EffectType.FuelledByFury_CanRevive);
public sealed class FuelledByFury_BlockOverkillInitAbility() : OwnerEffect(EffectType.FuelledByFury_BlockOverkill);
public sealed class GrimRetributionAbility() : OwnerEffect(EffectType.GrimRetribution_CounterAttack);
public sealed class HammerOfWrath_ConditionalDamageAbility() : OwnerEffect(EffectType.HammerOfWrath_ConditionalDamage);
public sealed class HeavyGravCannonAbility() : OwnerEffect(EffectType.HeavyGravCannon);
public sealed class InfernalPactsAbility() : OwnerEffect(EffectType.InfernalPacts_AdditionalHits);
public sealed class KanOpenerAbility() : OwnerEffect(EffectType.KanOpener_IgnoreArmor);
/// <summary>
/// The effect type does not share the prefix of the class, so a search for the class name will not
/// find the effect.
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
    /// The condition depends on the configured constant: it holds for a reduction of 20 and fails
    /// for 0, where the effect would have nothing to reduce.
    /// </summary>
    protected override AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.AmountIsGreaterThanZero(Constant(Const.dmgPctReduction));
}

/// <summary>Counts in what-ifs, too.</summary>
public sealed class ObeisanceGeneratorsAbility() : OwnerEffect(EffectType.ObeisanceGenerators_HitReduction)
{
    /// <summary>
    /// Passes on to the ordinary behaviour, so a simulation and the real battle cannot drift apart
    /// when that behaviour changes.
    /// </summary>
    protected override IAbilityBehaviour CreateSimulationBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        CreateBehaviour(abilityState, triggerType);
}
