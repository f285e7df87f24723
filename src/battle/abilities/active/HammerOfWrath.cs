/*
 * Moves the caster to a free tile beside the target, then strikes the target and the enemies next
 * to it as one damage chain. GetInvalidLeapReason refuses targets up front, and GetLandingTile
 * picks the tile during execution. Both strikes pass their damage through DoubledInWrath, so one
 * effect on the owner doubles them together.
 */
namespace KalnBattle;

/// <summary>Leaps next to a distant target, and hits it and the enemies around it.</summary>
public sealed class HammerOfWrathAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy
        | TargetingRule.AllowObscuredTarget | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.DirectTargetAttack)
{
    private readonly UtilityDefinition _landing = new(UtilityType.Tile);

    public TargetsSelector GetAdjacentTargets() => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true));
    public int GetMinDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.minDmg, abilityState);
    public int GetMinDamage2(AbilityState abilityState) => Config.GetVariableForLevel(Var.minDmg_2, abilityState);

    protected override TargetingRule GetDynamicInvalidTargetReason(
        IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidLeapReason(caster, casterTiles, targetTiles);

    /// <summary>
    /// Both strikes depend on the caster being alive, so a caster that dies in the leap deals no
    /// damage.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.Infiltrate_UnitEffect, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.One)
        & DSL.MoveUnit(DSL.Caster, GetLandingTile())
        & DSL.If(
            DSL.IsAlive(DSL.Caster),
            DSL.AtomicGroup(
                GroupType.DamageChain,
                StrikeWithAbility(DSL.Target, DoubledInWrath(MinMaxDamage(abilityState)))
                & StrikeWithAbility(
                    GetAdjacentTargets(), DoubledInWrath(MinMaxDamage2(abilityState)), DSL.Direct(GetHits2()),
                    GetDamageProfile2OrDefault(DamageProfileType.Physical)))),
        entities);

    private TargetsSelector GetLandingTile()
    {
        // ActiveTarget is the tile being tested, not the enemy. A tile whose distance from the
        // caster's nearest tile equals the configured range still passes.
        var inReach = DSL.Filter(
            DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), !DSL.AmountIsGreater(DSL.MinDistance(DSL.CasterTiles, DSL.ActiveTarget), Constant(Const.range)));
        // Tiles are ranked by their utility for the caster, and just the first is kept.
        return DSL.First(DSL.SortTilesByUtility(inReach, DSL.Caster, _landing), 1);
    }

    /// <summary>
    /// With the effect active, a damage of 10 becomes 20; an inactive effect leaves it at 10.
    /// </summary>
    private IAmountFormula DoubledInWrath(IAmountFormula damage) => DSL.ConditionalAmount(
        DSL.HasEffect(DSL.Owner, EffectType.HammerOfWrath_ConditionalDamage, onlyActive: true), DSL.Double(damage), damage);
}
