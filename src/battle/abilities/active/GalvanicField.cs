/*
 * Adds an attack by machines to two kinds of repair, one of a single target and one of everyone
 * around the caster. Both abilities share two static helpers of the first class: one builds the
 * attack, the other judges targets that could attack. When the second has no opinion, the usual
 * repair check decides. In both abilities the repair comes first and the attack follows, without
 * the caster taking part in the attack.
 */
namespace KalnBattle;

// Repairs that also set machines off: those in reach of an enemy attack at once.

public sealed class Repair_GalvanicFieldAbility : RepairAbility
{
    /// <summary>The machines among the units attack from where they stand, with no more damage than the field of the owner gives them.</summary>
    public static AbilityBehaviour CreateAttackBehavior(DSLFactory dsl, TargetsSelector actingUnits)
    {
        // Units that aren't mechanical drop out here, so callers may pass mixed groups.
        var machines = dsl.MechanicalUnits(actingUnits);
        // A share of the machine's own initial attack, capped by maxDmg. At a dmgPct of 60 and a
        // maxDmg of 25, an attack of 30 gives 18, and an attack of 50 gives 25 instead of 30.
        var damage = dsl.Min(
            dsl.ConfigVar(TriggeredAbilityType.GalvanicField, dsl.Owner, Var.maxDmg),
            dsl.PercentageOf(
                dsl.StatAmount(dsl.ActiveTarget, StatType.Attack, StatPart.Initial),
                dsl.ConfigVar(TriggeredAbilityType.GalvanicField, dsl.Owner, Var.dmgPct)));
        // The override must be in place before the attack and gone after it, or the machine would
        // keep the changed attack value for its later attacks.
        return dsl.AddStatOverrideEffect(machines, EffectType.GalvanicField_DmgOverride, StatType.Attack, damage, isHidden: true)
            & dsl.PerformAIAttackFromCurrentPosition(machines, utilityEntity: dsl.Owner)
            & dsl.RemoveEffect(machines, EffectType.GalvanicField_DmgOverride);
    }

    /// <summary>Whether a unit that could attack is a target for the field; null for the others, for whom it is only a repair.</summary>
    public static TargetingRule? GetInvalidAttackerReason(IAttackQuery attackQuery, IMatchState state, IEntity caster, IEntity? target, List<IEntity> targetTiles)
    {
        // Null hands the decision back to the caller's repair check. A result that isn't null is
        // final, and the repair check is then not asked.
        if (target == null || target.Equals(caster) || !attackQuery.HasValidTargets(target, targetTiles, target.GetNormalAttackType())) return null;
        return target.IsEnemy(caster, state) ? TargetingRule.TargetIsFriendly : target.IsMechanical() ? TargetingRule.None : TargetingRule.ValidRequest;
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidAttackerReason(AttackQuery, State, caster, target, targetTiles)
        ?? base.GetDynamicInvalidTargetReason(caster, casterTiles, target, targetTiles);

    /// <summary>
    /// The caster can be its own repair target, but is subtracted from the attackers.
    /// </summary>
    protected override AbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        base.CreateBehaviour(abilityState) & CreateAttackBehavior(DSL, DSL.Units(DSL.Target, unique: true) - DSL.Caster);
}

/// <summary>
/// Repairs the caster and all adjacent friends together, then lets the machines among those friends
/// attack. One suitable friend is enough to use it.
/// </summary>
public sealed class DefendTheDivineWorkAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly | TargetingRule.AddCasterIfAtLeastOneTarget |
        TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    private TargetsSelector AdjacentFriends => DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true);

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public TargetsSelector GetHealTargets() => AdjacentFriends + DSL.Caster;

    /// <summary>
    /// Friends with something to attack are judged by the field's rule; for the others, missing
    /// stats or removable effects are required.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        Repair_GalvanicFieldAbility.GetInvalidAttackerReason(AttackQuery, State, caster, target, targetTiles) ??
        (target != null && AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsRepairable);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The repair is executed as a group of its own before the attack is started, so the
        // machines fight in their repaired state.
        ExecuteAtomic(
            DSL.Repair(DSL.Caster, GetHealTargets(), Variable(Var.hpToRepair, abilityState), AbilityType), entities, GroupType.Ability_AtomicGroup);
        Execute(Repair_GalvanicFieldAbility.CreateAttackBehavior(DSL, AdjacentFriends), entities);
    }
}
