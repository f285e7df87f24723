using KalnCore;

namespace KalnBattle.AI;

/// <summary>Digs in when there is nobody to attack, as far away as it gets.</summary>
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

/// <summary>Also from below the ground, where it has no tile.</summary>
public sealed class BurrowersPlaybook_Appear() : Playbook<BurrowersAbility_Appear>(ActiveAbilityType.Burrowers_Appear)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}
