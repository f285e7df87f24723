/*
 * Fills the free tiles next to the target, those nearest to the caster first, and lets each new
 * unit make a normal attack on the target if it can. The number comes from the caster's
 * TurnsStarted stat, and GetLocalizationData passes the same number on for texts.
 */
namespace KalnBattle;

/// <summary>Spawns units next to the target, one for each turn that the caster has had.</summary>
public sealed class DeathFromAboveAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector target) => DSL.CanAddUnit(DSL.AdjacentTiles(target));
    /// <summary>
    /// This is an upper limit: 3 started turns with only 2 free tiles give 2 units.
    /// </summary>
    public int GetNumSummons(IEntity caster) => caster.GetStat(StatType.TurnsStarted, StatPart.Current);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, DSL.First(DSL.SortByDistance(GetPossibleSpawnTiles(DSL.Target), DSL.Caster), GetNumSummons(entities.Caster)),
            Config.GetStringConstant(Const.unitToSpawn),
            SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }),
        entities);

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfSummonsCurrent, GetNumSummons(entities.Caster) } };
}
