
/*
 * Summons a wave against an enemy and lets each new unit attack if it can. GetSummons sets the
 * size of the wave, and GetSpawnTilesSelector fills preferred tiles before others. The maximum
 * range of the configured unit is the search radius both for the target check and for the spawn
 * tiles, so another unit id changes both.
 */
namespace KalnBattle;

/// <summary>Spawns units, first on tiles from which they can attack the target. Their number grows with the number of fallen friends.</summary>
public sealed class SendInTheNextWaveAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector target) =>
        DSL.CanAddUnit(DSL.SurroundingTiles(target, includeCenter: false, GetSpawnedUnitRange()));

    /// <summary>
    /// Uses the same formula as the cast, so the number shown follows the dead at that moment. It
    /// doesn't take free tiles into account.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.nrOfSummonsCurrent] = GetSummons(abilityState).Calculate(entities) };

    /// <summary>
    /// Returning the flag refuses the target, which happens when no walkable tile in range is empty
    /// or steppable.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        BattleQuery.GetSurroundingTiles(targetTiles, GetSpawnedUnitRange(), onlyEmptyOrSteppable: true, onlyWalkable: true, includeCenter: true).Count == 0
            ? TargetingRule.TargetMatchesDynamicRule
            : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, GetSpawnTilesSelector(abilityState), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }),
        entities);

    private TargetsSelector GetSpawnTilesSelector(AbilityState abilityState)
    {
        // With 4 summons and 3 preferred tiles, onPreferred is 3 and the remaining 1 is drawn from
        // the wider set. With 5 preferred tiles, all 4 are drawn from those and none from the
        // wider set.
        var (summons, preferred) = (GetSummons(abilityState), GetPreferredSpawnTiles(DSL.Target));
        var onPreferred = DSL.Min(summons, DSL.Count(preferred));
        return DSL.PickRandomly(preferred, onPreferred) + DSL.PickRandomly(GetPossibleSpawnTiles(DSL.Target), DSL.Subtract(summons, onPreferred));
    }

    private IAmountFormula GetSummons(AbilityState abilityState)
    {
        // Fallen units with the Steppable trait don't count. With nrOfSummons 2, 3 counted dead
        // and maxSummons 4, the result is min(2 + 3, 4) = 4.
        var fallen = DSL.UnitsWithoutTrait(DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any), UnitTrait.Steppable, UnitSelectionType.Any);
        return DSL.Min(DSL.Sum(Constant(Const.nrOfSummons), DSL.Count(fallen)), Variable(Var.maxSummons, abilityState));
    }

    private TargetsSelector GetPreferredSpawnTiles(ITargetsSelector target) => DSL.AttackTilesForTarget(GetPossibleSpawnTiles(target), target);
    private int GetSpawnedUnitRange() => BattleQuery.GetUnitMaxRange(Config.GetStringConstant(Const.unitId));
}
