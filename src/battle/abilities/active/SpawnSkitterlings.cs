
namespace KalnBattle;

/// <summary>Spawns units on a connected group of tiles that begins next to the caster.</summary>
public sealed class SpawnSkitterlingsAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetMaxSummons() => Config.GetNumberConstant(Const.maxSummons);
    public TargetsSelector GetEmptyAdjacentTiles(ITargetsSelector target) => DSL.CanAddUnit(DSL.AdjacentTiles(target));

    /// <summary>The adjacent tile with the most free tiles around it.</summary>
    public TargetsSelector GetStartingTileSelector() => DSL.Cache(
        DSL.First(DSL.SortByFormula(GetEmptyAdjacentTiles(DSL.CasterTiles), DSL.Count(GetEmptyAdjacentTiles(DSL.ActiveTarget))), 1));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.ChainSpawnBehaviour(
            GetStartingTileSelector(), GetEmptyAdjacentTiles,
            DSL.Spawn(DSL.Caster, DSL.ActiveTarget, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState)), DSL.Direct(GetMaxSummons() - 1),
            chainOptions: new() { CanRepeatTarget = true, CanRepeatSameTargetDirectly = true }),
        entities, GroupType.SpawnSkitterlings_Spawn);
}
