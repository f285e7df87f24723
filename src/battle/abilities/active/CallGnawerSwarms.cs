/*
 * Spawns nothing at once, but bonds a pending summon to the caster on the free tiles chosen by
 * distance.
 */
namespace KalnBattle;

/// <summary>Announces reinforcements, as far from the enemies as possible.</summary>
public sealed class CallGnawerSwarmsAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetNumSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // ActiveTarget is the tile being sorted, so each free tile gets its own average distance.
        var distance = DSL.AverageDistance(DSL.ActiveTarget, DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()));
        var tiles = DSL.First(DSL.SortByFormula(DSL.CanAddUnit(DSL.AllTiles()), distance), GetNumSummons());
        Execute(AddBondToCaster(EffectType.CallGnawerSwarms_PendingSummon, tiles), entities);
    }
}
