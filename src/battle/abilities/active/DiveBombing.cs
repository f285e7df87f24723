/*
 * Strikes the target and then, if the caster is alive, has moved and can stand on the tile where
 * its turn began, moves it back there and spawns a unit on the tile it left. The spawn depends on
 * the same condition as the move, so without a return nothing is spawned.
 */
namespace KalnBattle;

/// <summary>Attacks, flies back to where the caster's turn began, and spawns a unit on the tile from which it attacked.</summary>
public sealed class DiveBombingAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Resolved to a fixed tile before the behaviour runs, because the caster's tile changes
        // with the move.
        var attackTile = DSL.Get(DSL.CasterTile.SelectFirst(entities));
        var returnTile = DSL.TurnStartTile(DSL.Caster);
        var leaveUnit = DSL.If(
            DSL.IsWalkable(attackTile) & DSL.IsEmptyOrSteppable(attackTile),
            DSL.Spawn(DSL.Caster, attackTile, Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] }));
        Execute(
            DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, MinMaxDamage(abilityState), AbilityType)
            & DSL.If(
                DSL.OwnerIsAlive() & DSL.HasFlag(DSL.Owner, UnitFlag.Moved) & DSL.IsWalkable(returnTile) & DSL.IsEmptyOrSteppable(returnTile),
                DSL.MoveUnit(DSL.Caster, returnTile) & leaveUnit),
            entities);
    }
}
