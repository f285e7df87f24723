/*
 * Makes the caster give up health, gain movement and damage, and then run to an enemy and hit it
 * with its normal attack. ReachableTiles serves both the target check and the move, so an enemy
 * can only be chosen if there is a tile to charge to. ExecuteBehaviour works in three steps:
 * health, effects, then movement with the attack, which relies on the effects being in place.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Spends the caster's health to charge a distant enemy with extra movement and damage.</summary>
public sealed class BlackRageAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget |
        TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.Others)
{
    private IAmountFormula ExtraMovement => DSL.ConfigConst(Const.extraMovement, Config);

    /// <summary>
    /// Adds the bonus by calculation, because targets are checked and the danger zone is drawn
    /// before the caster has the effect.
    /// </summary>
    private IAmountFormula ChargeRange => DSL.UnitMovementRangeWithBonus(DSL.Caster, EffectType.BlackRage_ExtraMove, ExtraMovement);
    private TargetsSelector ReachableTiles => DSL.TilesUnitCanMoveToChargeTarget(DSL.Caster, DSL.CasterTile, DSL.Target, ChargeRange);

    public override bool BeginsWithCharge => true;
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => GetTilesInCharge(caster, casterTile, ChargeRange);

    public override bool CanBeReset() => false;
    /// <summary>
    /// The share of maximum health that is left, not the price. At 40, a caster with a maximum of
    /// 1000 is set to 400.
    /// </summary>
    public IAmountFormula GetHealthPercentageAfterUse(AbilityState abilityState) => DSL.ConfigVar(Var.hpPct, abilityState, Config);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // The ability is not running yet during this check, so the entities that the selectors
        // read have to be put together by hand. The caster tile stays null if there are no tiles.
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: target, casterTile: casterTiles.Count > 0 ? casterTiles[0] : null, casterTiles: casterTiles);
        // A target that cannot be reached is reported as out of range, not as breaking the dynamic
        // rule.
        return ReachableTiles.Count(entities) > 0 ? TargetingRule.None : TargetingRule.TargetIsInRange;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var health = DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), GetHealthPercentageAfterUse(abilityState));
        Execute(DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Set, health), entities);
        ExecuteAtomic(
            DSL.AddStaticStatModifierEffect(DSL.Caster, EffectType.BlackRage_ExtraMove, StatType.Movement, ExtraMovement)
            & AddEffect(EffectType.BlackRage_ExtraDamage, DSL.Caster)
            & AddEffect(EffectType.BlackRage_AutomaticUnit, DSL.Caster),
            entities, GroupType.Ability_AtomicGroup);
        // Of the reachable tiles, the one rated best as a movement suggestion is taken. The attack
        // asks for a living caster, since it may die on the way.
        Execute(
            DSL.MoveUnit(DSL.Caster, DSL.First(DSL.SortTilesByUtility(ReachableTiles, DSL.Caster, UtilityType.MovementSuggestion), 1))
            & DSL.UseActiveAbility(DSL.Alive(DSL.Caster), DSL.Target, DSL.UnitNormalAttackType(DSL.Caster), AbilityType),
            entities);
    }
}
