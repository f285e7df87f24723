/*
 * Defines passive abilities as a trigger, from CreateTrigger, and a behaviour, from
 * CreateBehaviour, which is composed of DSL calls and filled with the ability's configured
 * numbers. Many classes only hand an effect type to a base such as OwnerEffect and hold no battle
 * logic themselves. Small abstract classes between them fix a moment, for example the owner's
 * move, its turn start, its normal attack or its death, so that a subclass gives only the
 * behaviour. LayingAbility and GroundAttackAbility fix the behaviour too and take the differences
 * as constructor arguments. A change to such a base reaches all its subclasses.
 */
namespace KalnBattle;

// Abilities of a few lines, sorted by name. All others have a file of their own.

public sealed class AblativePlatingAbility : EmptyTriggeredAbility;
public sealed class AdrenalGlandsAbility() : OwnerEffect(EffectType.AdrenalGlands_Effect);

/// <summary>
/// Base of abilities that run once the owner has moved. The owner is compared with the event's
/// actor, so the moves of other units don't fire them.
/// </summary>
public abstract class AfterOwnMoveAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsActor;
}

/// <summary>Adds the effect to the unit that is the event's caster.</summary>
public sealed class AllIsDustAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.AllIsDust, AbilityStateReference, DSL.Caster);
}

public sealed class AncientFuryAbility : EmptyTriggeredAbility;

public sealed class ArmorSmithAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Waits for the final tile of the move, so the friends that get armour are the neighbours at
    /// the destination and not those passed on the way.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RestoreArmor(DSL.AdjacentFriends(DSL.Owner, unique: true), Variable(Var.armorToRepair, abilityState), DamageType.Physical);
}

/// <summary>
/// Uses the same reset as HeroicFusillade_ResurrectAbility, but on each of the owner's turns
/// instead of on a resurrection.
/// </summary>
public sealed class ArmouredMightAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

public sealed class AvalancheOfMuscleAbility() : OwnerEffect(EffectType.AvalancheOfMuscle_ExtraDamage)
{
    /// <summary>
    /// The base gets only the effect type and no amount, so code that needs the figure asks for it
    /// here. It is looked up for the level in the given state.
    /// </summary>
    public int GetExtraDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.extraDmg, abilityState);
}

public sealed class BashorDovozJawsAbility() : OwnerEffect(EffectType.BashorDovozJaws_CounterAttack);
public sealed class BattleFocusAbility() : OwnerEffect(EffectType.BattleFocus);

public sealed class BigTargetAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.BigTarget_AdjacentEffect);
}

public sealed class BioBarrageAbility() : OwnerEffect(EffectType.BioBarrage_ExtraDmg_Effect);
public sealed class BirdClawAbility() : OwnerEffect(EffectType.BirdClaw_CounterAttack);
public sealed class BlisteringAssaultAbility : EmptyTriggeredAbility;

public sealed class BodjitForceFieldAbility : InitGrant
{
    /// <summary>
    /// A dynamic modifier is given the stat but no amount, so the size of the bonus isn't fixed at
    /// the moment of adding. The static modifiers in other abilities do take their amount here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.BodjitForceField, StatType.FixedArmor);
}

public sealed class Brem_CamouflageAbility() : OwnerEffect(EffectType.Camouflage_HitReduction);
public sealed class BroodProgenitorAbility() : OwnerEffect(EffectType.BroodProgenitor_ExtraDmg_Effect);
public sealed class BulwarkArmour_AddVisualEffectAbility() : OwnerEffect(EffectType.BulwarkArmour_Visual);
public sealed class BulwarkArmour_AddEffectAbility() : OwnerEffect(EffectType.BulwarkArmour_ReduceDmg);
public sealed class BurnedByLightExtraDmgAbility() : OwnerEffect(EffectType.BurnedByLight_ExtraDmg);

/// <summary>Spawns the announced reinforcements, which attack at once. They arrive even when the caster has died.</summary>
public sealed class CallGnawerSwarms_SpawnAbility : FiredPart
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// The spawn tiles are those of the target, not tiles around the caster. The with expression
    /// copies what SummonOptions returns and changes only Behaviour, so the other options stay as
    /// they are. With allowOnlyMove set, a spawned unit may also just move if it has nothing to
    /// attack.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Caster, DSL.Tiles(DSL.Target), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget, allowOnlyMove: true) });
}

public sealed class CamoCloakAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.CamoCloak_DmgReduction);
}

public sealed class CloseCombatWeakness_AddEffectAbility() : OwnerEffect(EffectType.CloseCombatWeakness_ReduceDmg);

public sealed class ConcealAbility : InitGrant
{
    /// <summary>
    /// These are two separate effects, so code that looks for one of them or removes it doesn't
    /// cover the other.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Concealed) & AddToOwner(EffectType.Concealed_Camouflage);
}

public sealed class CondemnorStakeAbility() : OwnerEffect(EffectType.CondemnorStake_ExtraDmg);
public sealed class CouchedLanceAbility() : OwnerStatEffect(EffectType.CouchedLance_ExtraDmg, StatType.Attack, Var.extraDmg);
public sealed class CrushingStrikeTraitAbility() : OwnerEffect(EffectType.CrushingStrike);
public sealed class CursedPlagueBellDangerZoneAbility() : OwnerEffect(EffectType.CursedPlagueBell_DangerZone);

public sealed class CursedTouchPreAbility : BaseTriggeredAbility
{
    /// <summary>
    /// PreAttack comes before the blow, so both effects are in place when the attack itself is
    /// carried out.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreAttack) & DSL.OwnerIsCaster;

    /// <summary>
    /// The two effects go to different receivers: darkness lies on the tiles, while the curse
    /// sticks to the unit.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.TargetTiles) & DSL.AddEffect(EffectType.Cursed, AbilityStateReference, DSL.Target);
}

public sealed class CyclicPulseBlasterAbility() : OwnerEffect(EffectType.CyclicPulseBlaster_AdditionalHits);
public sealed class DaBossIsWatchinAbility() : OwnerEffect(EffectType.DaBossIsWatchin);

public sealed class DesertStriderAbility : InitGrant
{
    /// <summary>
    /// A Constant needs no ability state, in contrast to a Variable, so the extra movement is the
    /// same at every level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DesertStrider_ExtraMovement, StatType.Movement, Constant(Const.extraMovement));
}

public sealed class DestroyTheWitchAbility : InitGrant
{
    /// <summary>
    /// The movement bonus carries its amount with it. The damage bonus is a plain effect, added
    /// without a number.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DestroyTheWitch_ExtraMove, StatType.Movement, Constant(Const.extraMovement))
        & AddToOwner(EffectType.DestroyTheWitch_ExtraDamage);
}

public sealed class DestroyerHiveAbility : StrikeAtTurnStart;

/// <summary>Damages the unit that steps on the owner.</summary>
public sealed class DetonationAbility() : SteppedOnAbility(evenIfOverkilled: true)
{
    /// <summary>
    /// The victim isn't the event's target but is looked up as the killer of the owner, since
    /// stepping on the owner is what kills it. The evenIfOverkilled argument keeps the explosion
    /// when that death is an overkill. The damage range depends on the level, the number of hits
    /// does not.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Owner, DSL.Killer(DSL.Owner), MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits), AbilityType);
}

public sealed class DevourAbility : FiredPart
{
    /// <summary>
    /// The caster is both the source and the receiver of the heal. Its size comes from the level
    /// and not from the health of the devoured unit.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Caster, DSL.Caster, Variable(Var.hpToHeal, abilityState)) & DSL.MoveUnit(DSL.Caster, DSL.Tiles(DSL.Target));
}

public sealed class DiminutiveAbility() : OwnerEffect(EffectType.Diminutive_HitReduction);
public sealed class DoomAbility() : OwnerEffect(EffectType.Doom_extraDmg);
public sealed class DovozHoundAddEffectAbility() : OwnerEffect(EffectType.DovozHound_IgnoreBattleFatigue);
public sealed class DovozHoundAdditionaHitsAbility() : OwnerEffect(EffectType.DovozHound_AdditionalHits);

public sealed class DragonAbility : OwnTurnAbility
{
    /// <summary>
    /// The amount is the owner's own maximum armour, which is enough to make up for any loss. It
    /// needs no configured variable and follows the unit's stats.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RestoreArmor(DSL.Owner, DSL.StatAmount(DSL.Owner, StatType.Armor, StatPart.Maximum));
}

/// <summary>Removes the effects on the owner's tiles at the end of the match.</summary>
public sealed class DragonFlyAwayAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchEnd);
    /// <summary>
    /// No effect type is named, so the removal isn't limited to one kind of effect. The trigger has
    /// no condition on the owner or on whose turn it is.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.RemoveEffect(DSL.Tiles(DSL.Owner));
}

public sealed class DragonSlashAbility() : WoundingAbility(EventTriggerType.NormalAttack, EffectType.Bleeding);
/// <summary>
/// Not interchangeable with EggLayingAbility in spite of the similar name: this one reads the unit
/// from Const.unitId and passes on its level, the other reads Const.unitToSpawn and spawns with
/// default options.
/// </summary>
public sealed class EggLayerAbility() : LayingAbility(Const.unitId, inheritsLevel: true);
public sealed class EggLayingAbility() : LayingAbility(Const.unitToSpawn, inheritsLevel: false);
public sealed class ElectrifiedAbility() : OwnerEffect(EffectType.Electrified_CounterAttack);

public sealed class EmplacementAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Emplacement_MeleeEffect) & AddToOwner(EffectType.Emplacement_RangedEffect);
}

/// <summary>Has no behaviour: other code checks which units have the ability, and reads its configuration.</summary>
public class EmptyTriggeredAbility : FiredPart
{
    /// <summary>
    /// An explicit empty behaviour, so that firing the part changes nothing and the subclasses need
    /// no body.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class EnmityForTheUnworthyAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamage) + AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamagePct);
}

/// <summary>
/// The effect type appears twice, in the constructor call and in Grant. Keep the two in step: the
/// base is told only by its constructor which buffs it has to look after.
/// </summary>
public sealed class EnvArmourSuppliesAbility() : KeepBuffed(EffectType.EnvArmourSuppliedArmourBuff)
{
    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        Raise(unit, StatType.FixedArmor, EffectType.EnvArmourSuppliedArmourBuff, Variable(Var.extraArmorPct, abilityState));
}

public sealed class EnvFortifiedAbility() : KeepBuffed(EffectType.EnvFortifiedArmourBuff, EffectType.EnvFortifiedDmgBuff)
{
    /// <summary>
    /// Each stat is raised under an effect type of its own, and both types are also listed in the
    /// constructor call. A third buff would have to be added in both places.
    /// </summary>
    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        Raise(unit, StatType.FixedArmor, EffectType.EnvFortifiedArmourBuff, Variable(Var.extraArmorPct, abilityState)) &
        Raise(unit, StatType.Attack, EffectType.EnvFortifiedDmgBuff, Variable(Var.extraDmgPct, abilityState));
}

/// <summary>Replaces the owner by its next form, at the owner's level.</summary>
public sealed class EvolutionVariableAbility : HeadStartEvolutionAbility
{
    /// <summary>
    /// A replacement made from the bare unit id would know nothing of the old unit.
    /// UnitIdWithLevelFromUnit therefore joins the configured id with the owner's level. When this
    /// happens is decided by the inherited trigger.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ReplaceUnit(DSL.Owner, DSL.UnitIdWithLevelFromUnit(Config.GetStringConstant(Const.unitToSpawn), DSL.Owner));
}

/// <summary>Explodes when the owner dies, for any reason.</summary>
public sealed class ExplosiveAbility : BlastAbility
{
    /// <summary>
    /// Both flags are set so that overkills and deaths from being stepped on count as well.
    /// OwnerIsTarget is needed because the deaths of other units raise the event too.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;
}

public sealed class ExplosiveMaladiesAbility() : OwnerEffect(EffectType.ExplosiveMaladies_ExtraRangedAttack);
public sealed class ExplosiveMaladies_MeleeAbility() : OwnerEffect(EffectType.ExplosiveMaladies_ExtraMeleeAttack);

public sealed class ExplosivePresents_CooldownAbility : BaseTriggeredAbility
{
    /// <summary>
    /// There is no condition on who was defeated or by whom, so the defeat of a friend counts like
    /// that of an enemy.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitDefeated);

    /// <summary>
    /// Cooldowns are changed by a signed amount, so a negative one shortens them: a cooldown of 3
    /// goes down to 2 after one defeat.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ChangeCooldown(DSL.Owner, ActiveAbilityType.ExplosivePresents, DSL.Negative(DSL.One));
}

public sealed class FearOfDeathAbility() : OwnerEffect(EffectType.FearOfDeath_Move);

public sealed class FearedInterrogatorAbility : InitGrant
{
    /// <summary>
    /// Both effects are stored on the owner, including the one that is named after the target.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.FearedInterrogator_Owner) & AddToOwner(EffectType.FearedInterrogator_Target);
}

/// <summary>
/// Has no behaviour of its own. The extra damage is granted by FeederTendrils_ExtraDamageAbility,
/// which is a separate ability.
/// </summary>
public sealed class FeederTendrilsAbility : EmptyTriggeredAbility;
public sealed class FeederTendrils_ExtraDamageAbility() : OwnerEffect(EffectType.FeederTendrils_ExtraDamage);
public sealed class FiringPositionAbility() : OwnerEffect(EffectType.FiringPosition_ReactivateOverwatch);

public sealed class FirstAmongTraitorsAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.FirstAmongTraitors_ExtraDmg, StatType.Attack)
        & AddToOwner(EffectType.FirstAmongTraitors_ExtraHit);
}

/// <summary>With its normal attack, the owner also strikes another enemy next to the target.</summary>
public sealed class ForceOfNatureAttackAbility : WithNormalAttackAbility
{
    /// <summary>
    /// Neighbours are searched around the target, but friend and enemy are judged from the caster's
    /// side. The target is subtracted so that the draw can't choose it for a second blow. With two
    /// other enemies beside it, one of them is struck at random; with none, the selection is empty
    /// and nobody is.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true) - DSL.Target, 1), DmgDamage(abilityState), AbilityType);
}

/// <summary>Replaces the owner's normal repair by that of the galvanic field.</summary>
public sealed class GalvanicFieldAbility : InitGrant
{
    /// <summary>
    /// The normal repair has to go, or the owner would have two repair abilities side by side. The
    /// state of this passive is handed over with the new ability, which gives it access to the
    /// level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Repair) & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.Repair_GalvanicField, abilityState);
}

/// <summary>Gives its owner an effect that belongs to another ability.</summary>
public sealed class GenericAddEffectToOwnerAbility(EffectType effectType) : InitGrant
{
    /// <summary>
    /// Chosen for each instance, so the class alone doesn't tell which effect is granted. The
    /// abilities around it name theirs in the code.
    /// </summary>
    private readonly EffectType _effectType = effectType;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => AddToOwner(_effectType);
}

public sealed class GrimRetributionAbility() : OwnerEffect(EffectType.GrimRetribution_CounterAttack);

/// <summary>Base of abilities with which the owner's normal attacks leave an effect on the target's tiles.</summary>
public abstract class GroundAttackAbility(EffectType effect) : WithNormalAttackAbility
{
    /// <summary>
    /// The effect is attached to the tiles and not to the unit, so it stays behind when the target
    /// moves on. Subclasses only choose which effect is laid.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(effect, AbilityStateReference, DSL.Tiles(DSL.Target));
}

public sealed class GuardAbility() : OwnerEffect(EffectType.GuardAttack);

public sealed class GuildBossRunAwayAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchEnd);
    /// <summary>
    /// The attack on the owner's tiles is given no damage, profile or ability type, unlike the
    /// damaging attacks of the other abilities.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackTiles(DSL.Tiles(DSL.Owner));
}

public sealed class HailOfLivingAmmunitionAbility() : OwnerEffect(EffectType.HailOfLivingAmmunition_ExtraHits);
public sealed class HammerOfWrath_ConditionalDamageAbility() : OwnerEffect(EffectType.HammerOfWrath_ConditionalDamage);

public sealed class HaveARefillAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    /// <summary>
    /// The trait filter works on the adjacent friends, so a Drunk unit further away gets nothing.
    /// As the trigger waits for the final tile, the neighbours are those at the owner's new place.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Drunk), Variable(Var.hpToHeal, abilityState));
}

public sealed class HawkEyeAbility : InitGrant
{
    /// <summary>
    /// The range bonus is a constant and the damage bonus a variable, so a higher level improves
    /// only the damage.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.HawkEye_ExtraRange, StatType.Range, Constant(Const.extraRange))
        + DSL.AddStaticStatModifierEffectToOwner(EffectType.HawkEye_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState));
}

public sealed class HeavyGravCannonAbility() : OwnerEffect(EffectType.HeavyGravCannon);
public sealed class HelveriBannerAbility() : OwnerEffect(EffectType.HelveriBanner_ExtraHit);

public sealed class HeroicFusillade_ResurrectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The resurrected unit is the target of the event. Without the second condition, the return of
    /// any unit would reset the owner's ability.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitResurrected) & DSL.OwnerIsTarget;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

public sealed class HungeringSwarmAbility() : OwnerEffect(EffectType.HungeringSwarm_ExtraHits);

public sealed class HuntersBeyondDeathAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.HuntersBeyondDeath) + AddToOwner(EffectType.HuntersBeyondDeath_ExtraDamage)
        + AddToOwner(EffectType.HuntersBeyondDeathThessikSuppression);
}

public sealed class InescapableDeathAbility() : OwnerEffect(EffectType.InescapableDeath_Effect);
public sealed class InfernalPactsAbility() : OwnerEffect(EffectType.InfernalPacts_AdditionalHits);
public sealed class InfiltrateAddEffectAbility() : OwnerEffect(EffectType.Infiltrate);

/// <summary>Gives adjacent friends extra damage for a turn.</summary>
public sealed class InspiringPresenceAbility : OwnTurnStartAbility
{
    /// <summary>
    /// The friends are selected once, when the turn starts. A friend that walks away afterwards
    /// keeps the bonus for its one turn, and one that arrives later has to wait for the owner's
    /// next turn.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.AdjacentFriends(DSL.Owner, unique: true), EffectType.InspiringPresence_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState), turns: 1);
}

/// <summary>After its move, the owner takes armour from adjacent enemies.</summary>
public sealed class IronAssemblyAbility : AfterOwnMoveAbility
{
    /// <summary>
    /// The owner is passed twice: first as the unit that steals, then in the list of those that
    /// receive the armour. Since the trigger follows the move, the enemies are those next to its
    /// new position.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.StealArmor(DSL.Owner, [DSL.Owner], DSL.AdjacentEnemies(DSL.Caster, unique: true), Variable(Var.armorToSteal, abilityState));
}

public sealed class IronbarkAbility : OwnTurnAbility
{
    /// <summary>
    /// Both amounts are configured and grow with the level, whereas DragonAbility takes its amount
    /// from the maximum armour.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal, abilityState)) & DSL.RestoreArmor(DSL.Owner, Variable(Var.armorToRepair, abilityState));
}

public sealed class IronbarkExtraAbilityDmgAbility() : OwnerEffect(EffectType.IronBark_ExtraAbilityDmg);
/// <summary>
/// Reads Var.dmg, while the other subclasses of OwnerStatEffect here read Var.extraDmg. The
/// configuration of this ability has to use the matching variable.
/// </summary>
public sealed class Kaln_FiringPositionAbility() : OwnerStatEffect(EffectType.Kaln_FiringPosition_ExtraDamage, StatType.Attack, Var.dmg);
public sealed class KanOpenerAbility() : OwnerEffect(EffectType.KanOpener_IgnoreArmor);

/// <summary>Base of abilities that spawn a unit on the tiles that the owner has left, if they are free.</summary>
public abstract class LayingAbility(AbilityConstantType unit, bool inheritsLevel) : AfterOwnMoveAbility
{
    /// <summary>
    /// CanAddUnit drops tiles that can't take a unit, so if none is left nothing is spawned. With
    /// inheritsLevel, the stats from PassiveLevel override those of the new unit, which ties it to
    /// the level of this ability. Without it the options are the default, and the unit keeps its
    /// own stats.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.CanAddUnit(DSL.UnitFeetTiles), Config.GetStringConstant(unit),
        inheritsLevel ? new() { OverrideStats = [.. AActiveAbility.PassiveLevel(abilityState)] } : default);
}

public sealed class LegendaryCommanderAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LegendaryCommander_ExtraDamage) & AddToOwner(EffectType.LegendaryCommander_ExtraHits);
}

/// <summary>
/// Mixes the settings of the two egg abilities: the unit comes from Const.unitToSpawn as in
/// EggLayingAbility, but the level is passed on as in EggLayerAbility.
/// </summary>
public sealed class LifeblossomAbility() : LayingAbility(Const.unitToSpawn, inheritsLevel: true);

public sealed class LionHelmAbility : InitGrant
{
    /// <summary>
    /// Blocking consists of two stats, chance and damage, so each needs its own modifier with its
    /// own effect type.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LionHelm_ExtraDmg)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockChance, StatType.BlockChance)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockDamage, StatType.BlockDamage);
}

public sealed class LordOfTheHostAbility : InitGrant
{
    /// <summary>
    /// The extra hit is tied to the melee stat, so ranged attacks don't gain from it. Its number is
    /// a constant and doesn't grow with the level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LordOfTheHost_ExtraDamage)
        + DSL.AddStaticStatModifierEffectToOwner(EffectType.LordOfTheHost_ExtraHit, StatType.ExtraHitsMelee, Constant(Const.extraHit));
}

public sealed class MagicResistanceTraitAbility() : OwnerEffect(EffectType.MagicResistance_ExtraDefense);
public sealed class MartialApotheosisAbility : StrikeAtTurnStart;
public sealed class MartialSuperiorityAddEffectAbility() : OwnerEffect(EffectType.MartialSuperiority_Visual);
public sealed class MedivarkAbility() : OwnerEffect(EffectType.Medivark_Revive);

/// <summary>Raises the damage of the owner's ability at the start of each of its turns.</summary>
public sealed class MegaShooterMayhemAbility_ExtraDmg : OwnTurnStartAbility
{
    /// <summary>
    /// Overrides the execution itself instead of building a behaviour, and changes the owner's
    /// active ability directly through the operation processor. One more modification is added on
    /// each turn and none is taken back here, so they add up: with a variable of 10, the third turn
    /// brings the bonus to 30.
    /// </summary>
    public override void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType) =>
        OperationProcessor.AddUnitActiveAbilityModification(entities.Owner, Var.extraDmg, Config.GetVariableForLevel(Var.extraDmg, abilityState));
}

public sealed class MoltenFormAbility() : OwnerEffect(EffectType.MoltenForm)
{
    /// <summary>
    /// The effect is granted only if the configured reduction is above zero. A configuration with 0
    /// switches it off entirely, while 25 lets it through.
    /// </summary>
    protected override AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.AmountIsGreaterThanZero(Constant(Const.dmgPctReduction));
}

public sealed class MoreTheMerrierAbility() : OwnerEffect(EffectType.TheMoreTheMerrier_ExtraHeal);
public sealed class MossvorTraitAbility() : OwnerEffect(EffectType.Mossvek_ExtraAttack);
public sealed class NetworkedTargetingAbility() : OwnerEffect(EffectType.NetworkedTargeting_DmgBonus);
public sealed class NightVisionAbilityAbility() : OwnerEffect(EffectType.NightVision_ExtraDmg);

/// <summary>Gives its owner an effect, which is also added during simulations.</summary>
public sealed class ObeisanceGeneratorsAbility() : OwnerEffect(EffectType.ObeisanceGenerators_HitReduction)
{
    /// <summary>
    /// Hands back the behaviour of the real battle, so that simulated results include the hit
    /// reduction and the two can't drift apart.
    /// </summary>
    protected override IAbilityBehaviour CreateSimulationBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        CreateBehaviour(abilityState, triggerType);
}

public sealed class OnFireAbility() : GroundAttackAbility(EffectType.Fire);

public abstract class OnOwnDeathAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner may already count as dead when the behaviour runs. Without this permission its
    /// last act would be skipped.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// Overkills count, but being stepped on doesn't. ExplosiveAbility sets both flags and
    /// therefore has a trigger of its own.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;
}

public sealed class OverwatchAutoAttackAbility() : OwnerEffect(EffectType.Overwatch_AutoAttack)
{
    /// <summary>
    /// Ties the ability to the range of the unit's normal attack for code that asks for its range
    /// type.
    /// </summary>
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;
}

/// <summary>
/// Easily confused with OwnTurnStartAbility. This base listens to TurnStart_Other, and the
/// subclasses here heal or restore armour; the other listens to TurnStart_EffectActivation, and its
/// subclasses hand out bonuses. The choice of base thus decides in which phase of the turn start an
/// ability runs.
/// </summary>
public abstract class OwnTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();
}

public abstract class OwnTurnStartAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();
}

/// <summary>Base of abilities that raise a stat. The effect decides about conditions and targets.</summary>
public abstract class OwnerStatEffect(EffectType effect, StatType stat, AbilityVariableType amount) : InitGrant
{
    /// <summary>
    /// The amount has to be a variable that depends on the level. Abilities whose bonus is a
    /// constant, such as DesertStriderAbility, derive from InitGrant and make the call themselves.
    /// No duration is given.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(effect, stat, Variable(amount, abilityState));
}

public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);
public sealed class ParthianArrowAbility() : OwnerEffect(EffectType.ParthianArrow_Attack);

public sealed class PathOfCommandAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraCrit, StatType.CriticalChance)
        & DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraDmg, StatType.Attack);
}

/// <summary>
/// Listens to PreAttack, so the poison comes before the blow. DragonSlashAbility uses the same base
/// with NormalAttack for its bleeding.
/// </summary>
public sealed class PoisonPufferAbility() : WoundingAbility(EventTriggerType.PreAttack, EffectType.Poisoned);
public sealed class PokkaAbility() : OwnerEffect(EffectType.Pokka_ExtraHits);
/// <summary>
/// OwnerEffects accepts several types, so both effects are granted without a CreateBehaviour of its
/// own.
/// </summary>
public sealed class PolearmAbility() : OwnerEffects(EffectType.Polearm_ZoneOfControl, EffectType.Polearm_AttackBonus);
public sealed class PowerOfColdAbility() : OwnerEffect(EffectType.PowerOfCold_ExtraDamage);
public sealed class ProperKillyAbility : EmptyTriggeredAbility;
public sealed class ProphetOfBrammAndPloddAbility() : OwnerEffect(EffectType.ProphetOfBrammAndPlodd);
public sealed class PsychicDominionAbility() : OwnerEffect(EffectType.PsychicDominion);

public sealed class PsychicFortressAbility : InitGrant
{
    /// <summary>
    /// One call covers both block stats under a single effect type, with a constant chance and a
    /// damage that grows with the level. LionHelmAbility and WhiteoutAbility use one effect type
    /// for each stat.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddExtraBlockEffectToOwner(EffectType.PsychicFortress_ExtraBlock, Constant(Const.blockChance), Variable(Var.blockDmg, abilityState))
        + AddToOwner(EffectType.PsychicFortress_DmgReduction);
}

public sealed class RamshackleAbility() : OwnerEffect(EffectType.Ramshackle_DmgReduction);
public sealed class RedThirstAbility() : OwnerEffect(EffectType.RedThirst_ExtraDamageAndHit);
public sealed class RelentlessMarchDangerZoneAbility() : OwnerEffect(EffectType.RelentlessMarch_DangerZone);
public sealed class RevoltinglyResilientAbility() : OwnerEffect(EffectType.RevoltingResilient);
public sealed class RighteousFuryAbility() : OwnerStatEffect(EffectType.RighteousFury_SurroundedExtraDamage, StatType.Attack, Var.extraDmg);

public sealed class RitesOfBattleAbility : InitGrant
{
    /// <summary>
    /// Both modifiers raise the same stat. Separate effect types keep the basic bonus and the
    /// dominion bonus apart.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.RitesOfBattle_ExtraDmgBasic, StatType.Attack)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.RitesOfBattle_ExtraDmgDominion, StatType.Attack);
}

/// <summary>With its normal attack, the owner throws a rock at a random tile next to the target.</summary>
public sealed class RockLobAbility : WithNormalAttackAbility
{
    /// <summary>
    /// A tile is drawn and not a unit, so the rock may land where nobody stands. The cache holds on
    /// to the draw: if the selector were evaluated again during the attack, it could name another
    /// tile.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackAreaDamage(DSL.Caster, DSL.Cache(DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), 1)), DmgDamage(abilityState), AbilityType);
}

public sealed class RocketBarrage_Rounds_ExtraProjectilesAbility : OwnTurnStartAbility
{
    /// <summary>
    /// Adds one projectile on each of the owner's turns and sets no duration. The effect type and
    /// the constant are the same as in RocketBarrage_Repair_ExtraProjectilesAbility, so turns and
    /// repairs feed the same count.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddAbilityStatModifierEffect(null, DSL.Owner, EffectType.RocketBarrage_ExtraProjectiles, Const.nrOfProjectiles, DSL.One);
}

/// <summary>
/// Sets whenFired, which Zinger_Repair_ExtraProjectilesAbility leaves at its default although it
/// has the same base.
/// </summary>
public sealed class RocketBarrage_Repair_ExtraProjectilesAbility()
    : ProjectileForRepairAbility(EffectType.RocketBarrage_ExtraProjectiles, Const.nrOfProjectiles, whenFired: true);

/// <summary>Marks the unit as a shade.</summary>
public sealed class ShadeAttackAbility : EmptyTriggeredAbility;

public sealed class ShadowInTheVoid_AddEffectAbility() : OwnerEffect(EffectType.ShadowInTheVoid_LessDmg_Effect);
public sealed class ShellUpAbility() : OwnerEffect(EffectType.ReadyToShellUp);
public sealed class ShiftingSandsAbility() : OwnerEffects(EffectType.ShiftingSands_Effect, EffectType.ShiftingSandsMinimum_Effect);

/// <summary>With its normal attack, the owner also hits an enemy straight behind the target.</summary>
public sealed class SkewerAbility : WithNormalAttackAbility
{
    /// <summary>
    /// The line runs from the caster's tile through the target and one step further. In a straight
    /// row with the caster on tile 2 and the target on tile 3, the unit on tile 4 is examined. The
    /// outer filter drops it if it is a friend, so the thrust doesn't hurt the owner's own side.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.Enemies(DSL.Caster, DSL.UnitBehindAtDistance(DSL.CasterTile, DSL.Target, 1, unique: true)), DmgDamage(abilityState), AbilityType);
}

public sealed class SmellFearAbility() : OwnerEffects(EffectType.SmellFear_Damaged_ExtraDmgEffect, EffectType.SmellFear_Darkness_ExtraDmgEffect);
public sealed class SnappingClawAbility() : OwnerEffect(EffectType.SnappingClaw_ExtraDamage);
public sealed class SorvaniteBeaconsAbility() : OwnerEffect(EffectType.SorvaniteBeacons_dmgReductions);

internal static class SpawnStats
{
    /// <summary>
    /// Health is set twice, as maximum and as current value, so that the unit starts unhurt. With
    /// the maximum alone, the current value would not follow from this list. AttackAndHealth(30,
    /// 100) gives attack 30 and health 100 of 100. The list is new on each call, so a caller may
    /// extend it.
    /// </summary>
    public static List<StatModifier> AttackAndHealth(int attack, int health) =>
        [new(StatType.Attack, StatPart.Initial, attack), new(StatType.Health, StatPart.Maximum, health), new(StatType.Health, StatPart.Current, health)];
}

public sealed class SpiderWebAttackAbility() : GroundAttackAbility(EffectType.SpiderWeb);
public sealed class SpiderWebExtraDamageAbility() : OwnerEffect(EffectType.SpiderWeb_ExtraDamage);

public sealed class SpotterAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.Spotter_ExtraDmg_Effect, StatType.Attack);
}

public sealed class StructuralAnalyserAdjacentAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.StructuralAnalyserDmgBoost) + AddToOwner(EffectType.StructuralAnalyser_Visual);
}

public sealed class SturdyTraitAbility() : OwnerEffects(EffectType.Sturdy_DefenseBonus);

public sealed class SummaryExecutionAddBaseEffectAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.SummaryExecution_BaseEffect, StatType.Attack);
}

public sealed class SuppressiveFireAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The event alone would include melee attacks, so a unit that has both kinds pins its target
    /// only when it shoots.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.IsRangedAttack() & DSL.OwnerIsActor;

    /// <summary>
    /// The owner is passed as the source of the effect and the target as its receiver; swapping the
    /// two would pin the owner.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, DSL.Target);
}

public sealed class Synapse_AddEffectAbility() : OwnerEffect(EffectType.Synapse_Effect);

public sealed class SynapticInsightAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.SynapticInsight_ExtraHits);
}

public sealed class TaintedMedivarkAbility() : OwnerEffect(EffectType.TaintedMedivark_Revive);

/// <summary>Gives a random adjacent friend permanent extra damage at the start of the owner's turn.</summary>
public sealed class TakeThisAbility : OwnTurnStartAbility
{
    /// <summary>
    /// No number of turns is given, in contrast to InspiringPresenceAbility, and this is what makes
    /// the bonus last. The friend is drawn anew on each turn, so the same one can be chosen again.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.PickRandomly(DSL.AdjacentFriends(DSL.Owner, unique: true), 1), EffectType.TakeThis_ExtraDmg, StatType.Attack,
        Variable(Var.extraDmg, abilityState));
}

/// <summary>Adds the counter-attack, which is active at once if the owner appears outside its own turn.</summary>
public sealed class TanglithNetAbility() : OwnerEffect(EffectType.TanglithNet_CounterAttack)
{
    /// <summary>
    /// Adding the effect doesn't activate it yet. An owner that appears during the other side's
    /// turn would otherwise stand there without its counter-attack. The activation refers to an
    /// effect that the owner must already have, so it has to come after the adding.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(GetEffectType()) + DSL.If(!DSL.IsOwnersTurn(), DSL.ActivateEffect(DSL.Owner, GetEffectType()));
}

public sealed class TerrifyingAbilityAbility() : OwnerEffect(EffectType.Terrifying_ExtraDefense);

public sealed class TerrorsLamentAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.TerrorsLament_DamageReduction) + AddToOwner(EffectType.TerrorsLament_HitReduction);
}

public sealed class TheBloodyHandedAbility() : OwnerEffect(EffectType.TheBloodyHanded);
/// <summary>
/// Differs from the sweeping attack below only in the effect type given to the shared base, so the
/// two kinds of pending target aren't mixed up.
/// </summary>
public sealed class TheWailingDoomStrikes_DelayedAttackAbility() : TheWailingDoomAttack(EffectType.TheWailingDoomStrikes_PendingTarget);
public sealed class TheWailingDoomSweeps_DelayedAttackAbility() : TheWailingDoomAttack(EffectType.TheWailingDoomSweeps_PendingTarget);
public sealed class ThornyVinesAbility() : GroundAttackAbility(EffectType.Vines);
public sealed class ThornyVinesExtraDamageAbility() : OwnerEffect(EffectType.ThornyVines_ExtraDmg);
public sealed class TimeFluxReviveAbility() : GhostReviveAbility(EffectType.TimeFlux_Revive, EffectType.TimeFlux_Revive_Done);

public sealed class TreeAncientHealAbility : OwnTurnAbility
{
    /// <summary>
    /// Healable has to be applied before the draw. If a wounded and an unhurt friend stand beside
    /// the owner, only the wounded one takes part in it; the other way round, the heal could be
    /// wasted on the unhurt one.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Heal(
        DSL.Owner, DSL.PickRandomly(DSL.Healable(DSL.AdjacentFriends(DSL.Owner, unique: true)), 1), Variable(Var.hpToHeal, abilityState));
}

/// <summary>Replaces the owner's normal healing by that of this ability.</summary>
public sealed class TwistedScienceAbility : InitGrant
{
    /// <summary>
    /// Makes the same swap as GalvanicFieldAbility, so the owner never holds the old and the new
    /// form of healing through this ability at once.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Heal) & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.Heal_TwistedScience, abilityState);
}

/// <summary>
/// Takes everything from the abstract base, as does the reworked ability below, so a change in the
/// base affects both.
/// </summary>
public sealed class UnbridledCarnageAbility : AUnbridledCarnageAbility;
public sealed class UnbridledCarnageReworkedAbility : AUnbridledCarnageAbility;
public sealed class UnstoppableFerocityAbility() : OwnerEffect(EffectType.UnstoppableFerocity_OwnerEffect);
public sealed class UnstoppableFerocityInitAbility() : OwnerEffect(EffectType.UnstoppableFerocity_ExtraHit);
public sealed class VinculorBodyAbility() : OwnerEffect(EffectType.VinculorBody_ReduceDmg);

/// <summary>Explodes only when the owner dies by an overkill.</summary>
public sealed class VolatileAbility : BlastAbility
{
    /// <summary>
    /// The flag and the condition do different work. The flag lets overkills reach the trigger at
    /// all, and TargetIsOverkilled then turns away ordinary deaths. Without the flag, the explosion
    /// would never come.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.TargetIsOverkilled() & DSL.OwnerIsTarget;
}

public sealed class WeakerRearArmourAbility : InitGrant
{
    /// <summary>
    /// Three effects with different roles are all stored on the owner, even those named after the
    /// target and the tile.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.WeakerRearArmourOwner) & AddToOwner(EffectType.WeakerRearArmourTarget) & AddToOwner(EffectType.WeakerRearArmourTile);
}

public sealed class WhiteoutAbility : InitGrant
{
    /// <summary>
    /// Chance and damage both grow with the level here, whereas PsychicFortressAbility has a
    /// constant block chance.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.Whiteout_ExtraBlockChance, StatType.BlockChance, Variable(Var.blockChance, abilityState))
        & DSL.AddStaticStatModifierEffectToOwner(EffectType.Whiteout_ExtraBlockDamage, StatType.BlockDamage, Variable(Var.blockDmg, abilityState));
}

/// <summary>
/// Base of abilities that accompany the owner's normal attack. SuppressiveFireAbility doesn't use
/// it because it also asks for a ranged attack.
/// </summary>
public abstract class WithNormalAttackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;
}

public sealed class WreckageAbility : OnOwnDeathAbility
{
    /// <summary>
    /// The area is made of tiles and isn't filtered by side, so friends next to the owner are
    /// within it too. Only the owner's own place is left out.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.SurroundingTiles(DSL.Owner, includeCenter: false), MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
}

/// <summary>Fires one projectile at the start of each of the owner's turns, plus one for each repair.</summary>
public sealed class ZingerAbility() : ProjectileVolleyAbility(GroupType.ZingerAbility, TriggeredAbilityType.Zinger)
{
    /// <summary>
    /// Uses the event for actions at the start of the turn, not the one on which
    /// OwnTurnStartAbility hands out bonuses.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();
    /// <summary>
    /// The 1 is the projectile that is fired in any case; the modification holds the extra ones.
    /// Without extras the volley has one projectile, with two extras it has three.
    /// </summary>
    protected override int CountProjectiles(IEntity owner) => owner.GetAbilityStatModification(Const.nrOfProjectiles) + 1;
}

/// <summary>
/// Has to name the same constant that CountProjectiles in ZingerAbility reads. With another one,
/// repairs would no longer enlarge the volley.
/// </summary>
public sealed class Zinger_Repair_ExtraProjectilesAbility() : ProjectileForRepairAbility(EffectType.Zinger_ExtraProjectiles, Const.nrOfProjectiles);
public sealed class ZorvathOfTheBladesAbility() : OwnerEffect(EffectType.ZorvathOfTheBlades_extraDmg);
public sealed class ZorvathOfTheStarsAbility() : OwnerEffect(EffectType.ZorvathOfTheStars_extraDmg);
