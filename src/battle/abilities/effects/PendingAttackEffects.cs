/*
 * Holds what is announced now and carried out later: the pending attacks, the marks that show
 * where they will strike, and the tiles on which reinforcements arrive. A PendingAttack names the
 * ability to run and whether the effect's owner or its bonded entity runs it. The marks are
 * separate effects with their own rules for removal, so an attack and its mark must agree on
 * whether they outlive the attacker. PendingAttackRows ties effect types to factories for the
 * marks that take constructor arguments. CallGnawerSwarms_PendingSummonEffect does without a
 * PendingAttack and triggers its spawn ability itself.
 */
namespace KalnBattle;

// Attacks and reinforcements that are announced in one turn and come in the next.

public sealed class AnnihilatorBeam_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.AnnihilatorBeam, TriggeredAbilityType.AnnihilatorBeam_Attack, PendingAttacker.BondedEntity, survivesAttacker: true, priority: -100);

/// <summary>
/// With BondedEntity the effect need not sit on the attacker: the unit that strikes is looked up
/// through the bond.
/// </summary>
public sealed class HereWeCome_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.HereWeCome, TriggeredAbilityType.HereWeCome_Attack, PendingAttacker.BondedEntity);

/// <summary>
/// The source is a triggered ability here, not an active one as in the neighbouring declarations.
/// </summary>
public sealed class GazeOfOstrevanEffect()
    : PendingAttack(TriggeredAbilityType.GazeOfOstrevan, TriggeredAbilityType.GazeOfOstrevan_Attack, PendingAttacker.BondedEntity);

/// <summary>
/// With Owner the effect sits on the shooter itself, so no bond is needed to find who fires.
/// </summary>
public sealed class HeavyRailRifle_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.HeavyRailRifle, TriggeredAbilityType.HeavyRailRifle_Attack, PendingAttacker.Owner);

/// <summary>
/// survivesAttacker stays false, in line with the ScatterMarkEffect that PendingAttackRows
/// registers for this launcher: both end with the attacker.
/// </summary>
public sealed class BrunhalRocketLauncherEffect()
    : PendingAttack(ActiveAbilityType.BrunhalRocketLauncher, TriggeredAbilityType.BrunhalRocketLauncher_Attack, PendingAttacker.BondedEntity);

public sealed class NeedsMorePokka_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.NeedsMorePokka, TriggeredAbilityType.NeedsMorePokka_Attack, PendingAttacker.Owner);

/// <summary>
/// Runs at priority -100 instead of the default -1000 of PendingAttack, like the attack of
/// AnnihilatorBeam.
/// </summary>
public sealed class OverwhelmingWrath_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.OverwhelmingWrath, TriggeredAbilityType.OverwhelmingWrath_Attack, PendingAttacker.BondedEntity, priority: -100);

public sealed class PoundThemToDust_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.PoundThemToDust, TriggeredAbilityType.PoundThemToDust_Attack, PendingAttacker.Owner);

public sealed class SolarAtomizer_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.SolarAtomizer, TriggeredAbilityType.SolarAtomizer_PendingAttack, PendingAttacker.Owner);

/// <summary>
/// The attack still comes when the attacker has died, so TargetingProtocols_Attack must be able to
/// run for a dead unit.
/// </summary>
public sealed class TargetingProtocols_PendingAttackEffect() : PendingAttack(
    ActiveAbilityType.TargetingProtocols, TriggeredAbilityType.TargetingProtocols_Attack, PendingAttacker.BondedEntity, survivesAttacker: true);

public sealed class TheLantern_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheLantern, TriggeredAbilityType.TheLantern_Attack, PendingAttacker.Owner);

public sealed class TheWailingDoomStrikes_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWailingDoomStrikes, TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack, PendingAttacker.Owner);

public sealed class TheWailingDoomSweeps_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWailingDoomSweeps, TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack, PendingAttacker.Owner);

public sealed class TheWrathOfUlveshUnleashed_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWrathOfUlveshUnleashed, TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack, PendingAttacker.Owner);

/// <summary>
/// The strike outlives its attacker, and so does its mark, which is registered with
/// survivesAttacker: true. Changing only one of the two would give a strike without warning or a
/// warning without a strike.
/// </summary>
public sealed class ValkyrieStrikeEffect()
    : PendingAttack(ActiveAbilityType.ValkyrieStrike, TriggeredAbilityType.ValkyrieStrike_Attack, PendingAttacker.BondedEntity, survivesAttacker: true);

/// <summary>Marks whom a pending attack will strike, until its attacker is gone or the target burrows away.</summary>
public sealed class PendingAttackTargetEffect(AbilityOrEffect sourceAbility, bool keepOnSourceUnitDeath) : BaseEffect(sourceAbility)
{
    /// <summary>So that the mark of one attacker stays when another one dies who has marked the same place.</summary>
    public override bool AlwaysCreateOneEntityPerEffect => true;

    /// <summary>
    /// The when guard covers both UnitRemoved and PreUnitDeath_2. With keepOnSourceUnitDeath true,
    /// both fall through to the base handling. Otherwise the mark goes when the unit that is
    /// removed or dies is the one that placed it. In the first case OwnerIsCaster means that the
    /// marked unit itself burrows, and another unit burrowing changes nothing.
    /// </summary>
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitActiveAbility =>
                React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.OwnerIsCaster, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2 when !keepOnSourceUnitDeath =>
                React(DSL.AreEqual(GetSourceUnitSelector(effect), DSL.Target), GetRemoveEffectBehaviour(effect)),
            _ => base.CreateHandleTriggerAbilities(entities, effect, triggerType),
        };
}

/// <summary>On a tile that a scattering strike may hit, bonded to the attacker. Each mark ends by itself, so that those of others on the same tile stay.</summary>
public sealed class ScatterMarkEffect(AbilityOrEffect sourceAbility, bool survivesAttacker) : ABondEffect(sourceAbility)
{
    /// <summary>
    /// The flag is turned round: survivesAttacker true, as for ValkyrieStrike, means that the death
    /// of the bonded attacker does not remove the mark.
    /// </summary>
    protected override bool RemoveOnBondedEntityDeath => !survivesAttacker;

    /// <summary>
    /// The mark goes at the delayed attack step of its own attacker's turn. If units A and B have
    /// both marked a tile, the start of A's turn clears A's mark, and B's waits for B's turn.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_DelayedAttacks
            ? React(DSL.IsTurnOf(BondedEntitySelector(effect)), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}

/// <summary>On whoever will strike all around. Like the blow, it covers the tiles around him wherever he stands by then.</summary>
public sealed class OverwhelmingWrath_PendingTargetEffect() : BaseEffect(ActiveAbilityType.OverwhelmingWrath)
{
    protected override TargetsSelector Targets => DSL.SurroundingTiles(DSL.Owner, includeCenter: false);
}

/// <inheritdoc cref="OverwhelmingWrath_PendingTargetEffect"/>
public sealed class TheWrathOfUlveshUnleashed_PendingTargetEffect() : BaseEffect(ActiveAbilityType.TheWrathOfUlveshUnleashed)
{
    /// <summary>
    /// Reaches as far as the range constant, leaves out the tiles the owner stands on, and skips
    /// tiles that carry FirstAidHeal.
    /// </summary>
    protected override TargetsSelector Targets =>
        DSL.EntitiesWithoutEffects(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, Constant(Const.range)), [EffectType.FirstAidHeal]);
}

/// <summary>On the one whom a seeker missile is locked on, bonded to the shooter. Burrowing breaks the lock.</summary>
public sealed class SeekerMissileFrequencyLockTargetEffect() : PendingAttack(
    ActiveAbilityType.SeekerMissileFrequencyLock, TriggeredAbilityType.SeekerMissileFrequencyLock_Attack, PendingAttacker.BondedEntity)
{
    /// <summary>
    /// The owner is the target of the missile, so OwnerIsCaster catches the target burrowing.
    /// Removing this effect also cancels the shot, because the effect is the pending attack itself.
    /// </summary>
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.OwnerIsCaster, GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilities(entities, effect, triggerType);
}

/// <summary>On the shooter, bonded to the one whom the missile is locked on.</summary>
public sealed class SeekerMissileFrequencyLock_AimingEffect() : ABondEffect(ActiveAbilityType.SeekerMissileFrequencyLock)
{
    /// <summary>
    /// The counterpart to SeekerMissileFrequencyLockTargetEffect. Here the owner is the shooter, so
    /// the burrowing unit is compared with the bonded entity instead. Each of the two effects
    /// removes itself on the same event, and dropping one reaction would leave half of the lock in
    /// place.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(
        AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitActiveAbility
            ? React(DSL.TriggeringAbilityIs(ActiveAbilityType.Burrowers) & DSL.AreEqual(DSL.Caster, BondedEntity), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}

/// <summary>Where a unit will come out of the ground. The ability that placed it takes it away.</summary>
public sealed class TunnelingHorror_PendingSummonEffect() : ABondEffect(ActiveAbilityType.TunnelingHorror)
{
    protected override bool RemoveOnBondedEntityDeath => false;
}

/// <summary>A tile on which reinforcements arrive in the next turn of the bonded unit, unless somebody steps onto it before.</summary>
public sealed class CallGnawerSwarms_PendingSummonEffect() : ABondEffect(ActiveAbilityType.CallGnawerSwarms)
{
    public override int Priority => -1000;
    /// <summary>
    /// Reinforcements already announced are not called off when the summoner dies.
    /// </summary>
    protected override bool RemoveOnBondedEntityDeath => false;

    /// <summary>
    /// A unit about to move onto the tile removes the mark before the turn start can use it. At the
    /// turn start only the spawn lies inside DSL.If, while the removal follows it in any case. So
    /// on a blocked tile nothing arrives, and the mark still goes instead of waiting another turn.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(
        AbilityEntities entities, IEntity effect, EventTriggerType triggerType) => triggerType switch
    {
        EventTriggerType.PreUnitMove => React(GetMoveUnitBehaviourTrigger(), GetRemoveEffectBehaviour(effect)),
        EventTriggerType.TurnStart_DelayedAttacks => React(
            GetTurnStartBehaviourTrigger(effect), DSL.If(GetSpawnTrigger(), GetSpawnBehaviour(entities.Owner, effect)) & GetRemoveEffectBehaviour(effect)),
        _ => base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType),
    };

    /// <summary>
    /// The owner of this effect is a tile, and it is compared with the destination of the move.
    /// </summary>
    private AbilityTrigger GetMoveUnitBehaviourTrigger() => DSL.OwnerIsTargetTile;
    private AbilityTrigger GetTurnStartBehaviourTrigger(IEntity effect) => DSL.IsTurnOf(BondedEntitySelector(effect));
    /// <summary>
    /// Kept apart from the turn trigger, because as part of it a blocked tile would also prevent
    /// the removal of the mark.
    /// </summary>
    private AbilityTrigger GetSpawnTrigger() => DSL.IsCanAddUnit(DSL.Owner);

    /// <summary>
    /// The spawn ability is run by the bonded summoner and not by the tile, which serves only as
    /// its target.
    /// </summary>
    private AbilityBehaviour GetSpawnBehaviour(IEntity owner, IEntity effect)
    {
        var summoner = BondedEntitySelector(effect);
        return DSL.TriggerAbility(
            summoner, GetSpawnAbilityType(effect), summoner, summoner, GetSpawnTargetSelector(owner), selectionType: UnitSelectionType.Any);
    }

    /// <summary>
    /// Fixes the tile by its id, so the target does not depend on whom DSL.Owner stands for while
    /// the summoner's ability runs.
    /// </summary>
    private TargetsSelector GetSpawnTargetSelector(IEntity owner) => DSL.WithInstanceId(owner.Id);

    /// <summary>
    /// The highest variant is tested first. A summoner with both Spawn3 and Spawn2 uses Spawn3, and
    /// one with neither uses the plain Spawn.
    /// </summary>
    private TriggeredAbilityType GetSpawnAbilityType(IEntity effect)
    {
        var summoner = State.Get(BondedEntityId(effect));
        return Has(TriggeredAbilityType.CallGnawerSwarms_Spawn3) ? TriggeredAbilityType.CallGnawerSwarms_Spawn3
            : Has(TriggeredAbilityType.CallGnawerSwarms_Spawn2) ? TriggeredAbilityType.CallGnawerSwarms_Spawn2
            : TriggeredAbilityType.CallGnawerSwarms_Spawn;

        // If no summoner is found, the comparison is null != null, which is false, so both tests
        // fail and the plain Spawn is chosen.
        bool Has(TriggeredAbilityType type) => summoner?.GetAbilityState(type) != null;
    }
}

internal sealed class PendingAttackRows : IRegistrationRows
{
    /// <summary>
    /// Each row stores a factory, and a new effect is made when the factory is called. In the loop,
    /// every lambda captures the ability of its own iteration, so the factories do not end up
    /// sharing the last one.
    /// </summary>
    public void AddTo(Registrations registrations)
    {
        // The mark disappears with the shooter, as HeavyRailRifle_PendingAttackEffect does not
        // fire for a dead owner.
        registrations.Add(
            EffectType.HeavyRailRifle_PendingTarget, () => new PendingAttackTargetEffect(ActiveAbilityType.HeavyRailRifle, keepOnSourceUnitDeath: false));
        registrations.Add(
            EffectType.BrunhalRocketLauncher_PendingTarget, () => new ScatterMarkEffect(ActiveAbilityType.BrunhalRocketLauncher, survivesAttacker: false));
        // Must match survivesAttacker in ValkyrieStrikeEffect, so that the tiles stay marked until
        // the strike comes.
        registrations.Add(EffectType.ValkyrieStrike_PendingTarget, () => new ScatterMarkEffect(ActiveAbilityType.ValkyrieStrike, survivesAttacker: true));
        // Nobody strikes for the dead: marks without a striker would warn of nothing, and for good.
        foreach (var (mark, ability) in ((EffectType, ActiveAbilityType)[])
        [
            (EffectType.SolarAtomizer_PendingTarget, ActiveAbilityType.SolarAtomizer), (EffectType.PoundThemToDust_PendingTarget, ActiveAbilityType.PoundThemToDust),
            (EffectType.NeedsMorePokka_PendingTarget, ActiveAbilityType.NeedsMorePokka), (EffectType.TheLantern_PendingTarget, ActiveAbilityType.TheLantern),
            (EffectType.HereWeCome_PendingTarget, ActiveAbilityType.HereWeCome), (EffectType.TheWailingDoomSweeps_PendingTarget, ActiveAbilityType.TheWailingDoomSweeps),
            (EffectType.TheWailingDoomStrikes_PendingTarget, ActiveAbilityType.TheWailingDoomStrikes),
        ])
            registrations.Add(mark, () => new PendingAttackTargetEffect(ability, keepOnSourceUnitDeath: false));
    }
}
