/*
 * Repairs the caster and the friends next to it as one atomic group, and afterwards runs the
 * attack behaviour that Repair_GalvanicFieldAbility builds for these friends, without the caster.
 * It can be used only while its count of uses is zero.
 */
namespace KalnBattle;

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
    /// The check shared with Repair_GalvanicFieldAbility goes first, and any result but null is
    /// final, even None. Only on null does it matter whether the target can be repaired, and a
    /// missing target then counts as not repairable.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        Repair_GalvanicFieldAbility.GetInvalidAttackerReason(AttackQuery, State, caster, target, targetTiles) ??
        (target != null && AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsRepairable);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        ExecuteAtomic(
            DSL.Repair(DSL.Caster, GetHealTargets(), Variable(Var.hpToRepair, abilityState), AbilityType), entities, GroupType.Ability_AtomicGroup);
        Execute(Repair_GalvanicFieldAbility.CreateAttackBehavior(DSL, AdjacentFriends), entities);
    }
}
