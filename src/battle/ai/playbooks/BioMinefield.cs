using KalnCore;

namespace KalnBattle.AI;

/// <summary>Around the target, so room counts most, and then its health.</summary>
public sealed class BioMinefieldPlaybook() : Playbook<BioMinefieldAbility>(ActiveAbilityType.BioMinefield)
{
    private const int UtilityPerFreeTile = 100;

    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Query.GetFreeAdjacentTiles(context.Target).Count is var free and > 0 ? UtilityPerFreeTile * free + GetHealthPercentage(context.Target) : (Fix64?)null,
        minUtility: 1);

    /// <summary>In single precision, each step rounded by itself: the only place where a battle depends on it.</summary>
    private static int GetHealthPercentage(IEntity unit)
    {
        float share = (float)unit.GetStat(StatType.Health, StatPart.Current) / (float)unit.GetStat(StatType.Health, StatPart.Maximum);
        return (int)(float)(share * 100f);
    }
}
