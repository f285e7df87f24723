/*
 * Sorts the tiles that can take a unit by row, spawns on the first of them, and then raises the
 * vengeance of the caster's mechanical friends. The effect step follows the spawn and its selector
 * is not cached, so the machines are looked up after the new units have arrived.
 */
namespace KalnBattle;

/// <summary>Spawns machines at the edge of the board, and gives vengeance to all friendly machines.</summary>
public sealed class InvocationOfMachineVengeanceAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Gives the row sort a number for each tile: 1 if a steppable unit is on it, otherwise 0.
        var isTaken = DSL.ConditionalAmount(DSL.HasTrait(DSL.Units(DSL.ActiveTarget, unique: true), UnitTrait.Steppable), DSL.One, DSL.Zero);
        var edge = DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, isTaken, ascending: true);
        var machines = DSL.MechanicalUnits(DSL.Friends(DSL.Caster, DSL.AllUnits()));
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.First(edge, Variable(Var.nrOfSummons, abilityState)), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            & DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, machines, Constant(Const.effectLevel)),
            entities);
    }
}
