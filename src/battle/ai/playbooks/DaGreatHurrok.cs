using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the longer the battle lasts and the more units it would summon.</summary>
public sealed class DaGreatHurrokPlaybook() : Playbook<DaGreatHurrokAbility>(ActiveAbilityType.DaGreatHurrok)
{
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int summons = Ability.AmountOfSummon2().CalculateAverage(new AbilityEntities(caster: unit));
        return (Fix64)(50 * unit.GetBaseUnitComponent()!.StartedTurns + 20 * Math.Max(summons - 5, 0) - 50) / 100;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, fromWholePosition: true);
}
