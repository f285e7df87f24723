/*
 * Moves the caster by flight to a free tile beside the target, then strikes, then applies the
 * blinding effect. The move has to come first, and the strike and the effect are skipped if the
 * caster is no longer alive after it.
 */
namespace KalnBattle;

/// <summary>Flies to a distant target, strikes it, and blinds all units near it.</summary>
public sealed class LightOfCaldrethAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent | TargetingRule.CasterHasNotMoved | TargetingRule.AllowObscuredTarget
        | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    protected override TargetingRule GetDynamicInvalidTargetReason(
        IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidLeapReason(caster, casterTiles, targetTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Keeps a tile if its distance to the nearest caster tile is at most the range: with range
        // 4, distance 4 stays and 5 is dropped.
        var reachable = DSL.Filter(
            DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), !DSL.AmountIsGreater(DSL.MinDistance(DSL.ActiveTarget, DSL.CasterTiles), Constant(Const.range)));
        // Only the best tile by utility is used.
        var landing = DSL.First(DSL.SortTilesByUtility(reachable, DSL.Caster, UtilityType.Tile), 1);
        // The target is added separately because the search around it leaves out the centre. Of
        // the units around it, only enemies of the owner are taken, so friends nearby are not
        // blinded.
        var blinded = DSL.Target + DSL.NonSteppableOrObjectUnits(
            DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.Target, Constant(Const.range_2), unique: true, includeCenter: false)));
        Execute(
            AddEffect(EffectType.Infiltrate_UnitEffect, DSL.Owner, DSL.One)
            + DSL.MoveUnit(DSL.Caster, landing, new() { OverridePathfinderType = PathfinderType.Fly })
            + DSL.If(
                DSL.IsAlive(DSL.Owner),
                Strike(DSL.Target, GetDamage(abilityState, isPrediction: false), profile: GetDamageProfileOrDefault(DamageProfileType.Scorv))
                + AddEffect(EffectType.LightOfCaldreth, blinded, DSL.TurnsFromRounds(Constant(Const.nrOfRounds)))),
            entities);
    }
}
