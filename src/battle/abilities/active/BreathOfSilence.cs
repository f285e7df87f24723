/*
 * Spawns units for the owner on free tiles within a configured range of the tiles that carry the
 * start-position effect, which may lie far from where the caster stands now.
 */
namespace KalnBattle;

/// <summary>Spawns units around the tiles on which the caster started the battle.</summary>
public sealed class BreathOfSilenceAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetNumSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var start = DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.BreathOfSilence_StartPosition]);
        // The start tiles themselves are left out, because includeCenter is false.
        var tiles = DSL.CanAddUnit(DSL.SurroundingTiles(start, includeCenter: false, Constant(Const.range)));
        Execute(
            DSL.Spawn(DSL.Owner, DSL.PickRandomly(tiles, GetNumSummons()), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState)), entities);
    }
}
