/*
 * Grants effects, stat bonuses or replacement active abilities to a unit when its abilities are
 * initialized. Most classes inherit that trigger from InitGrant and supply only the behaviour. The
 * ones based directly on BaseTriggeredAbility either narrow the trigger by a further condition or
 * join it with later events, such as changed health, a kill, the end of a phase or a lost member.
 * Where these run again, they replace or update their earlier effect, so that the bonus follows
 * the current state instead of piling up.
 */
namespace KalnBattle;

// Abilities that set their owner up at the start, and do no more.

/// <summary>Keeps the dust on whoever started.</summary>
public sealed class AllIsDustAbility : InitGrant
{
    /// <summary>
    /// The effect goes to the caster and not to the owner, so AddToOwner can't be used here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.AllIsDust, AbilityStateReference, DSL.Caster);
}

public sealed class BeastRucklaAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The block is a share of maximum health, so wounds don't lower it. With a maximum of 200
        // and a blockDmgPct of 25, it is 50.
        var blockDamage = DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum), Constant(Const.blockDmgPct));
        return AddToOwner(EffectType.BeastRuckla_ExtraDmg)
            & DSL.AddExtraBlockEffectToOwner(EffectType.BeastRuckla_ExtraBlock, Constant(Const.blockChance), blockDamage);
    }
}

public sealed class ConcealAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Concealed) & AddToOwner(EffectType.Concealed_Camouflage);
}

public sealed class DestroyTheWitchAbility : InitGrant
{
    /// <summary>
    /// Only the movement has its amount set here, from the configuration; the damage effect is
    /// added by type alone.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DestroyTheWitch_ExtraMove, StatType.Movement, Constant(Const.extraMovement))
        & AddToOwner(EffectType.DestroyTheWitch_ExtraDamage);
}

public sealed class EnmityForTheUnworthyAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamage) + AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamagePct);
}

public sealed class FearedInterrogatorAbility : InitGrant
{
    /// <summary>
    /// Both effects are placed on the owner, even the one named for a target.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.FearedInterrogator_Owner) & AddToOwner(EffectType.FearedInterrogator_Target);
}

/// <summary>Another way to repair.</summary>
public sealed class GalvanicFieldAbility : InitGrant
{
    /// <summary>
    /// Removal and addition belong together: without the first the owner could have two kinds of
    /// repair, without the second none. The new ability gets this ability's state.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Repair) & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.Repair_GalvanicField, abilityState);
}

public sealed class HuntersBeyondDeathAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.HuntersBeyondDeath) + AddToOwner(EffectType.HuntersBeyondDeath_ExtraDamage)
        + AddToOwner(EffectType.HuntersBeyondDeathThessikSuppression);
}

/// <summary>The effect depends on the owner's health, so it comes anew whenever that changes.</summary>
public sealed class HypermorphAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The &amp; binds more tightly than the |, so the owner has to be the target only for health
    /// changes; initialization passes without that test.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit | DSL.On(EventTriggerType.HealthChanged) & DSL.OwnerIsTarget;

    /// <summary>
    /// The old effect has to go before the new one comes. In the reverse order, the removal by type
    /// would hit the fresh effect as well.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.Hypermorph) + DSL.AddDynamicStatModifierEffectToOwner(EffectType.Hypermorph, StatType.Attack);
}

public sealed class InescapableAccuracyAbility : InitGrant
{
    /// <summary>
    /// Both critical bonuses are looked up through the ability state, so their size can differ
    /// between states of the same ability.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritDmg, StatType.CriticalDamage, Variable(Var.extraCritDmg, abilityState))
        + DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritChance, StatType.CriticalChance, Variable(Var.extraCritChance, abilityState))
        + AddToOwner(EffectType.InescapableAccuracy_overrideHits);
}

public sealed class BodjitForceFieldAbility : InitGrant
{
    /// <summary>
    /// The dynamic variant takes an effect and a stat but no amount, so the size of the armor can't
    /// be changed here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.BodjitForceField, StatType.FixedArmor);
}

public sealed class LegendaryCommanderAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LegendaryCommander_ExtraDamage) & AddToOwner(EffectType.LegendaryCommander_ExtraHits);
}

public sealed class LionHelmAbility : InitGrant
{
    /// <summary>
    /// Block chance and block damage are separate stats, so each needs its own effect; neither gets
    /// an amount here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LionHelm_ExtraDmg)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockChance, StatType.BlockChance)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockDamage, StatType.BlockDamage);
}

public sealed class LordOfTheHostAbility : InitGrant
{
    /// <summary>
    /// The extra hit is booked as ExtraHitsMelee and not as the general ExtraHits, so it is a bonus
    /// for melee.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LordOfTheHost_ExtraDamage)
        + DSL.AddStaticStatModifierEffectToOwner(EffectType.LordOfTheHost_ExtraHit, StatType.ExtraHitsMelee, Constant(Const.extraHit));
}

public sealed class PathOfCommandAbility : InitGrant
{
    /// <summary>
    /// Neither bonus has a number here, as both are dynamic modifiers; only the choice of stats is
    /// made in this place.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraCrit, StatType.CriticalChance)
        & DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraDmg, StatType.Attack);
}

/// <summary>The full health effect fires the key by name, which is not meant for this part.</summary>
public sealed class PowerTrip_InitAbility : InitGrant
{
    /// <summary>
    /// A call by name arrives as Custom and must do nothing, or both effects would be added again
    /// on top of those from initialization.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.Nothing()
            : AddToOwner(EffectType.PowerTrip_IgnoreArmor) & AddToOwner(EffectType.PowerTrip_FullHealth);
}

public sealed class PsychicStalk_ExtraAttackDamageAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.PsychicStalk_ExtraAttackDamage) + AddToOwner(EffectType.PsychicStalk_VisualEffect);
}

public sealed class StructuralAnalyserAdjacentAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.StructuralAnalyserDmgBoost) + AddToOwner(EffectType.StructuralAnalyser_Visual);
}

public sealed class SynapticInsightAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.SynapticInsight_ExtraHits);
}

public sealed class TerrorsLamentAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.TerrorsLament_DamageReduction) + AddToOwner(EffectType.TerrorsLament_HitReduction);
}

/// <summary>Another way to heal.</summary>
public sealed class TwistedScienceAbility : InitGrant
{
    /// <summary>
    /// The same kind of exchange as for repair: the plain heal is taken away so that only the
    /// replacement is left.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Heal) & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.Heal_TwistedScience, abilityState);
}

public sealed class VisionsOfHeresy_ExtraPierceAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The ratio isn't split: melee and ranged each get the full value, under separate effects.
        var ratio = Variable(Var.extraPierceRatio, abilityState);
        return DSL.AddStaticStatModifierEffectToOwner(EffectType.VisionsOfHeresy_ExtraPierceMelee, StatType.ExtraPierceMelee, ratio)
            & DSL.AddStaticStatModifierEffectToOwner(EffectType.VisionsOfHeresy_ExtraPierceRanged, StatType.ExtraPierceRanged, ratio);
    }
}

public sealed class WeakerRearArmourAbility : InitGrant
{
    /// <summary>
    /// All three effects sit on the owner, including those named for the target and the tile.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.WeakerRearArmourOwner) & AddToOwner(EffectType.WeakerRearArmourTarget) & AddToOwner(EffectType.WeakerRearArmourTile);
}

/// <summary>Critical hits hurt more, and with every unit that the owner defeats they are likelier.</summary>
public sealed class TrophyTakerAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Kills count only if the owner made them, and a defeated object doesn't set off an update.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.UnitDefeated) & DSL.OwnerIsActor & !DSL.HasTrait(DSL.Target, UnitTrait.Object));

    /// <summary>
    /// Initialization adds just the critical damage; the chance comes with the first kill. It is
    /// worked out from the total, so with an extraCritChance of 5 the third kill sets 15. Adding
    /// that to the earlier 10 would count old kills twice, hence the update.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitDefeated
            ? DSL.AddOrUpdateStaticStatModifierEffect(
                DSL.Owner, EffectType.TrophyTaker_ExtraCritChance, StatType.CriticalChance,
                DSL.Multiply(Variable(Var.extraCritChance, abilityState), DSL.UnitsDefeated(DSL.Owner)))
            : AddToOwner(EffectType.TrophyTaker_ExtraCritDamage);

    /// <summary>
    /// Shows the same kill count that the critical chance is multiplied by, calculated at the time
    /// of the call.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityLocaParamType.nrOfKillsCurrent)] = DSL.UnitsDefeated(DSL.Owner).Calculate(entities) };
}

/// <summary>Gives its owner an effect that comes with another ability.</summary>
public sealed class GenericAddEffectToOwnerAbility(EffectType effectType) : InitGrant
{
    /// <summary>
    /// Chosen by whoever creates the ability, so a further effect of this kind needs no class of
    /// its own.
    /// </summary>
    private readonly EffectType _effectType = effectType;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => AddToOwner(_effectType);
}

public sealed class BigTargetAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.BigTarget_AdjacentEffect);
}

public sealed class CamoCloakAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.CamoCloak_DmgReduction);
}

public sealed class EmplacementAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Emplacement_MeleeEffect) & AddToOwner(EffectType.Emplacement_RangedEffect);
}

public sealed class FirstAmongTraitorsAbility : InitGrant
{
    /// <summary>
    /// The damage is a dynamic modifier of the attack stat, while the extra hit is a plain effect
    /// that is added by type.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.FirstAmongTraitors_ExtraDmg, StatType.Attack)
        & AddToOwner(EffectType.FirstAmongTraitors_ExtraHit);
}

/// <summary>Only has the numbers of the extra damage and the extra attack.</summary>
public sealed class HatefulAssaultAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

/// <summary>For units that somebody has called.</summary>
public sealed class ListenUpMaggotsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The caster's parent has to be a unit. For a unit without one the trigger fails and the
    /// effect isn't added.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit & DSL.HasUnit(DSL.Parent(DSL.Caster));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.ListenUpMaggotsEffect);
}

public sealed class PsychicFortressAbility : InitGrant
{
    /// <summary>
    /// The chance to block is a fixed constant, but the blocked damage is a variable and depends on
    /// the ability state.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddExtraBlockEffectToOwner(EffectType.PsychicFortress_ExtraBlock, Constant(Const.blockChance), Variable(Var.blockDmg, abilityState))
        + AddToOwner(EffectType.PsychicFortress_DmgReduction);
}

public sealed class RitesOfBattleAbility : InitGrant
{
    /// <summary>
    /// Both modify the attack stat but have their own effect types, so one can be found or removed
    /// without touching the other.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.RitesOfBattle_ExtraDmgBasic, StatType.Attack)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.RitesOfBattle_ExtraDmgDominion, StatType.Attack);
}

public sealed class SpotterAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.Spotter_ExtraDmg_Effect, StatType.Attack);
}

public sealed class SummaryExecutionAddBaseEffectAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.SummaryExecution_BaseEffect, StatType.Attack);
}

/// <summary>Arrives in the course of its first round.</summary>
public sealed class TeleportStrikeAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Abilities can also be initialized later in a match. The turn count and the flag limit this
    /// to a unit that has neither started a turn nor moved.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit & DSL.AmountIsEqual(DSL.UnitTurnsStarted(DSL.Owner), DSL.Zero) & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    /// <summary>
    /// The duration is counted in turns, so one round is converted first.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.TeleportStrike_TeleportingIn, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.TurnsFromRounds(1));
}

/// <summary>Blocks as well as it fights: when its attack has changed, so do its blocks.</summary>
public sealed class DaemonAbility : BaseTriggeredAbility
{
    /// <summary>
    /// With an attack of 40 and a blockDmgPct of 50, this gives 20. The comparison and the new
    /// effect share this formula, so they can't drift apart.
    /// </summary>
    private IAmountFormula BlockDamage => DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack), Constant(Const.blockDmgPct));

    /// <summary>
    /// Compares the block damage held by the present effect with what the attack would give now. If
    /// the effect holds 20 and the attack has gone from 40 to 50, the formula gives 25 and the
    /// block is out of date.
    /// </summary>
    private AbilityTrigger HasChanged =>
        !DSL.AmountIsEqual(DSL.MultiStatValueFromEffect(DSL.Owner, EffectType.Daemon_ExtraBlock, StatType.BlockDamage), BlockDamage);

    /// <summary>
    /// The comparison takes place at the end of a phase, so until then the block can lag behind a
    /// changed attack.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.PhaseEnd) & HasChanged);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var add = DSL.AddExtraBlockEffectToOwner(EffectType.Daemon_ExtraBlock, Constant(Const.blockChance), BlockDamage);
        // At initialization there is no earlier block to compare, so it is added outright. Later
        // the old one is removed with the addition, and only if the values still differ when the
        // behaviour runs.
        return triggerType == EventTriggerType.AbilityInit ? add : DSL.If(HasChanged, DSL.RemoveEffect(DSL.Owner, EffectType.Daemon_ExtraBlock) & add);
    }
}

/// <summary>A hit less for every member that is lost, but never all of them.</summary>
public sealed class SwarmAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The loss of a member may also be the owner's death. The event below is likewise told not to
    /// require a living owner, and both settings are needed for the update to run then.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// Repair, healing and revival are included because they can bring members back, which makes
    /// the reduction smaller. The owner has to be the target of these events, but not for
    /// initialization.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        ((DSL.On(EventTriggerType.UnitRepaired) | DSL.On(EventTriggerType.UnitHealed) | DSL.On(EventTriggerType.UnitRevived)
            | DSL.On(EventTriggerType.UnitMemberDeath, ownerNeedsToBeAlive: false)) & DSL.OwnerIsTarget)
        | DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The cap is one less than the initial number. Of 5 members, 2 lost give min(4, 2) = 2,
        // and 5 lost give min(4, 5) = 4. A unit that began with one member has a cap of 0 and
        // loses no hits.
        var lost = DSL.Min(
            DSL.Subtract(DSL.StatAmount(DSL.Owner, StatType.NumberOfMembers, StatPart.Initial), DSL.One),
            DSL.StatAmount(DSL.Owner, StatType.NumberOfMembers, StatPart.Missing));
        // Sets the whole reduction anew: after 2 and then 3 missing members it is -3, not -5, and
        // it returns to 0 once nobody is missing.
        return DSL.AddOrUpdateStaticStatModifierEffect(DSL.Owner, EffectType.Swarm_HitReduction, StatType.ExtraHits, DSL.Negative(lost));
    }
}
