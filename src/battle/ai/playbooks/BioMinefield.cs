using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the target with the most free adjacent tiles for the mines, and then the one with the highest health percentage.</summary>
public sealed class BioMinefieldPlaybook() : Playbook<BioMinefieldAbility>(ActiveAbilityType.BioMinefield)
{
    private const int UtilityPerFreeTile = 100;

    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Query.GetFreeAdjacentTiles(context.Target).Count is var free and > 0 ? UtilityPerFreeTile * free + GetHealthPercentage(context.Target) : (Fix64?)null,
        minUtility: 1);

    /// <summary>The remaining health in percent. Each step is rounded to single precision; no other result of a battle depends on such rounding.</summary>
    private static int GetHealthPercentage(IEntity unit)
    {
        float share = (float)unit.GetStat(StatType.Health, StatPart.Current) / (float)unit.GetStat(StatType.Health, StatPart.Maximum);
        return (int)(float)(share * 100f);
    }
}
