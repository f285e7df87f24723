
namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more health the caster has lost.</summary>
public sealed class MurderOfCrowsPlaybook() : Playbook<MurderOfCrowsAbility>(ActiveAbilityType.MurderOfCrows)
{
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct));

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}
