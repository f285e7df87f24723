using KalnCore;

namespace KalnBattle.AI;

/// <summary>Burrows when the normal attack has no target, as far as possible from the current tile.</summary>
public sealed class BurrowersPlaybook() : Playbook<BurrowersAbility>(ActiveAbilityType.Burrowers)
{
    private static readonly Fix64 _utilityFluctuation = 1;

    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit);
    protected override bool CanBeUsedInTemporaryTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Fix64 distance = Query.GetDistance(caster.GetMainTile(State), casterPosition.MainTile);
        return GenerateBucket(casterPosition, caster, distance < 1 ? distance : distance + Random.Next(-_utilityFluctuation, _utilityFluctuation));
    }
}

/// <summary>Comes up from below the ground, where the caster has no tile.</summary>
public sealed class BurrowersPlaybook_Appear() : Playbook<BurrowersAbility_Appear>(ActiveAbilityType.Burrowers_Appear)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}
