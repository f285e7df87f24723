/*
 * Gates a summoning ability by a random draw and then ranks targets by the free tiles around them.
 * ShouldEvaluate looks at the targets from all reachable tiles, while EvaluateInternal scores
 * those of one caster position, both through CountSpawnTiles.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more units can appear, and the more health the caster has lost.</summary>
public sealed class DeathFromAbovePlaybook() : Playbook<DeathFromAboveAbility>(ActiveAbilityType.DeathFromAbove)
{
    private static readonly Fix64 _probabilityPerSummon = (Fix64)15 / 100;

    public override bool ShouldEvaluate(IEntity unit)
    {
        int room = 0;
        foreach (var target in GetAllValidTargetsFromAllPossibleMovementTiles(unit).AllTargets) room = Math.Max(room, CountSpawnTiles(target));
        if (room == 0) return false;
        int summons = Math.Min(Ability.GetNumSummons(unit), room);
        // Two summons at 70 percent health give 0.15 * 2 + 0.30 = 0.60. The sum can pass 1, as
        // with four summons at 40 percent: 0.60 + 0.60.
        return Random.NextBool(
            summons < 1 ? Fix64.Zero : _probabilityPerSummon * summons + (Fix64)(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct)) / 100);
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => CountSpawnTiles(context.Target), minUtility: 1);

    private int CountSpawnTiles(IEntity target) => Ability.GetPossibleSpawnTiles(DSL.Entity(target)).Count();
}
