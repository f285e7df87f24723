/*
 * Carries out a charge in five steps: spawning units, buffing friends, moving the caster,
 * attacking and letting the spawned kind act. Each step is a group that is executed before the
 * next is built, so it sees the board as the previous one left it. The target check and the move
 * share GetPossibleMovementTiles, and thus agree on which tiles the caster may charge to.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Spawns units, strengthens friends, lets the caster charge an enemy, and then lets the spawned units act.</summary>
public sealed class HurrokAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget
        | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.Others)
{
    private readonly UtilityDefinition _landing = new(UtilityType.MovementSuggestion);

    public int GetNumSummons() => Config.GetNumberConstant(Const.nrOfSummons);
    public TargetsSelector GetPossibleSummonTiles() => DSL.CanAddUnit(DSL.AdjacentTiles(DSL.CasterTile));

    /// <summary>
    /// An adjacent friend can also belong to the faction, and so can the caster. Unique keeps such
    /// a unit from getting each effect twice.
    /// </summary>
    public TargetsSelector GetBuffedUnitsSelector() => DSL.Unique(
        DSL.Caster + DSL.AdjacentFriends(DSL.Caster, unique: true)
        + DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), UnitFaction.Grukks));

    public override bool BeginsWithCharge => true;
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => GetTilesInCharge(caster, casterTile, ChargeRange);

    /// <summary>
    /// The target is refused if no tile remains from which it could be charged. The range already
    /// contains the movement bonus, although the buff is only applied once the ability runs.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetPossibleMovementTiles(DSL.Target).Count(new(caster: caster, target: target, casterTiles: casterTiles)) == 0
            ? TargetingRule.TargetIsInRange
            : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The summons come before the buff, so those that land beside the caster as friends are
        // buffed as well. The buff in turn precedes the attack, which is made with the extra
        // damage and hits.
        RunStep(GetSummonBehaviour(abilityState), GroupType.Ability_Summon);
        RunStep(GetBuffBehaviour(), GroupType.Ability_Buff);
        RunStep(GetMoveBehaviour(), GroupType.Ability_Move);
        RunStep(GetAttackBehaviour(), GroupType.Ability_Attack);
        RunStep(GetTriggerSummonsBehaviour(), GroupType.Ability_Other);

        void RunStep(AbilityBehaviour step, GroupType groupType) => Execute(DSL.Group(step, DSL.Caster, groupType), entities);
    }

    private AbilityBehaviour GetSummonBehaviour(AbilityState abilityState) => DSL.Spawn(
        DSL.Caster, DSL.PickRandomly(GetPossibleSummonTiles(), GetNumSummons()), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState));

    private AbilityBehaviour GetBuffBehaviour()
    {
        var units = GetBuffedUnitsSelector();
        return DSL.AddStaticStatModifierEffect(units, EffectType.Hurrok_ExtraMovement, StatType.Movement, Constant(Const.extraMovement), DSL.One)
            & DSL.AddEffect(EffectType.Hurrok_ExtraDamage, AbilityStateReference, DSL.Caster, units, DSL.One)
            & DSL.AddEffect(EffectType.Hurrok_ExtraHits, AbilityStateReference, DSL.Caster, units, DSL.One);
    }

    /// <summary>
    /// The candidate tiles are sorted by the landing utility and only the first is used.
    /// </summary>
    private AbilityBehaviour GetMoveBehaviour() => DSL.MoveUnit(
        DSL.Caster, DSL.First(DSL.SortTilesByUtility(GetPossibleMovementTiles(DSL.Target), DSL.Caster, _landing), 1), new() { SetMoved = DSL.True });

    /// <summary>
    /// Adjacency is checked again after the move, so a caster that did not reach the target makes
    /// no attack.
    /// </summary>
    private AbilityBehaviour GetAttackBehaviour() =>
        DSL.If(DSL.IsAdjacent(DSL.Caster, DSL.Target), DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType))
        & DSL.KillDeadUnits(DSL.Killer(DSL.ActiveTarget), DSL.AllUnits());

    private AbilityBehaviour GetTriggerSummonsBehaviour()
    {
        // Units are found by visual id, so friends of the same look that were on the board earlier
        // act too, not only the new ones.
        var summonId = DSL.VisualUnitIdFromUnitId(DSL.Get(Config.GetStringConstant(Const.unitId)));
        return DSL.PerformAIAction(DSL.Friends(DSL.Caster, DSL.UnitsWithVisualId(summonId)), actAsAGroup: true, forced: true);
    }

    /// <summary>
    /// Read before the buff in the target check and after it in the move. The effect type and the
    /// constant must match those in GetBuffBehaviour, or the check would assume another reach than
    /// the charge has.
    /// </summary>
    private IAmountFormula ChargeRange => DSL.UnitMovementRangeWithBonus(DSL.Caster, EffectType.Hurrok_ExtraMovement, Constant(Const.extraMovement));

    private TargetsSelector GetPossibleMovementTiles(ITargetsSelector target) =>
        DSL.TilesUnitCanMoveToChargeTarget(DSL.Caster, DSL.CasterTile, target, ChargeRange);
}
