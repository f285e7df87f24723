/*
 * Builds its actions directly, one for each target tile, because each carries two utilities of
 * different weight. The caster's own tile weighs 10 and the spawn tile 1. From one position the
 * first part is the same for all actions, so the spawn tile decides between them.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores the caster's tile ten times as much as that of the elemental.</summary>
public sealed class SummonIceElementalPlaybook() : Playbook<SummonIceElementalAbility>(ActiveAbilityType.SummonIceElemental)
{
    private const int ProbabilityOfSummoning = 70, UnitMovementUtilityWeight = 10, UnitSpawningUtilityWeight = 1;

    /// <summary>
    /// The random number is drawn only when the normal attack could damage somebody; otherwise the
    /// ability is evaluated without a roll.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit) || Random.Next(100) <= ProbabilityOfSummoning;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var bucket = new Bucket<UnitAction>();
        var tiles = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        if (casterPosition.MainTile is not { } here) return bucket;
        // The caster occupies this tile, so it is no place for the elemental.
        tiles.Remove(here);
        if (tiles.Count == 0) return bucket;
        // Does not depend on the spawn tile, so it is computed once before the loop.
        var stay = GetTileUtility(UtilityType.Tile, here);
        foreach (var tile in tiles)
        {
            var action = GenerateAction(casterPosition, tile, Fix64.Zero);
            action.AddUtility(stay, UnitMovementUtilityWeight);
            action.AddUtility(GetTileUtility(UtilityType.Spawn, tile), UnitSpawningUtilityWeight);
            bucket.AddAction(action);
        }
        return bucket;

        Fix64 GetTileUtility(UtilityType type, IEntity tile) => UtilitiesDatabase.GetUtility(type, UtilityConfigCollectionType.SummonIceElemental)
            .EvaluateAttack(UtilityAttackCase.Base(caster, tile, tile, ActiveAbilityType));
    }
}
