/*
 * Hits the target and the units next to it in one atomic group, sparing the caster but not its
 * friends. A friend is a valid target only if its quest id matches the configured present; other
 * units pass the dynamic rule.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Blows up one of the caster's own presents, or an enemy, with all units around it.</summary>
public sealed class ExplosivePresentsAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.IfRangedCaster, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsUnit),
    AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetTargets() => DSL.Target + DSL.AdjacentUnits(DSL.Target, unique: true) - DSL.Caster;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    public override bool CanBeReset() => false;
    /// <summary>
    /// The number of earlier uses is ignored, so this check sets no limit.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    /// <summary>
    /// The blast reaches the units next to the target, so the danger zone covers the adjacent
    /// tiles, too.
    /// </summary>
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => BattleQuery.GetAdjacentTiles(targetTiles);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // The config is looked up by unit id, but the target is compared with its VisualId.
        var present = BattleQuery.GetUnitConfig(Config.GetStringConstant(Const.unitId))?.VisualId ?? "";
        return !target.IsFriend(caster, State) || target.GetQuestUnitId() == present ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        ExecuteAtomic(StrikeWithAbility(GetTargets(), GetDamage(abilityState)), entities, GroupType.Ability_AtomicGroup);
}
