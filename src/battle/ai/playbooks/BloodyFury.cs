using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more hits it has, and prefers positions next to many enemies.</summary>
public sealed class BloodyFuryPlaybook() : Playbook<BloodyFuryAbility>(ActiveAbilityType.BloodyFury)
{
    private const int AdjacentEnemiesUtility = 10, ProbabilityPerHit = 20;

    protected override Fix64 GetUseProbability(IEntity unit) =>
        (ProbabilityPerHit * Ability.GetNumTotalHits().CalculateAverage(new AbilityEntities(caster: unit, owner: unit))).Pct();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster.GetCurrentOwnerEntityId()).Count;
        return ScoreTargets(caster, casterPosition, _ => 1 + AdjacentEnemiesUtility * enemies, minUtility: 1);
    }
}
