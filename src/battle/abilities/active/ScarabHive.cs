
/*
 * Summons against an enemy next to the caster that has a free tile beside it. A single Spawn does
 * the work: GetPossibleSpawnTiles offers the tiles, and the options carry an effect to apply
 * before triggers and an attack to make afterwards.
 */
namespace KalnBattle;

/// <summary>Spawns units next to an enemy, and makes them attack that enemy at once.</summary>
public sealed class ScarabHiveAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    public const int NUM_SUMMONS = 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Inside the spawn options ActiveTarget stands for the new unit, so this state is found
        // through that unit's parent.
        var stateOfParent = DSL.AbilityState(DSL.Parent(DSL.ActiveTarget), AbilityType);
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.First(GetPossibleSpawnTiles(), NUM_SUMMONS), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with
                {
                    BehaviourBeforeTriggers = DSL.AddEffect(EffectType.ScarabHive_OverrideDamageProfile, stateOfParent, DSL.ActiveTarget),
                    Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType),
                }),
            entities);
    }

    /// <summary>
    /// Sorted by distance from the caster, which decides the tiles First takes. Targeting promises
    /// only one free tile, so fewer than NUM_SUMMONS may be on offer.
    /// </summary>
    private TargetsSelector GetPossibleSpawnTiles() => DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster);
}
