/*
 * Spawns units on random free tiles next to the caster, and takes the number for the spawn and for
 * the displayed text from the same method.
 */
namespace KalnBattle;

/// <summary>Spawns units. Their number grows with the caster's turns and with its fallen menders.</summary>
public sealed class ResurrectionOrbAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsCaster), AbilityAttackType.Others)
{
    private const int MaxSummons = 6;

    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector caster) => DSL.CanAddUnit(DSL.AdjacentTiles(caster));

    public int GetMaxSummons(IEntity caster)
    {
        // Both filters get UnitSelectionType.Any, as the units looked for are dead.
        var fallen = DSL.UnitsWithTrait(
            DSL.Friends(DSL.Get(caster), DSL.AllDeadUnits(), UnitSelectionType.Any), UnitTrait.MendingMetal, UnitSelectionType.Any);
        // With 2 fallen menders and 3 turns started the result is 5; with 4 and 3 it is 7, cut to
        // 6.
        return Math.Min(MaxSummons, fallen.Count() + caster.GetStat(StatType.TurnsStarted, StatPart.Current));
    }

    /// <summary>
    /// The number is an upper limit, since the units also need free tiles next to the caster.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, DSL.PickRandomly(GetPossibleSpawnTiles(DSL.Caster), GetMaxSummons(entities.Caster)), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState)),
        entities);

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfSummonsCurrent, GetMaxSummons(entities.Caster) } };
}
