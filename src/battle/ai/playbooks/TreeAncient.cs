
namespace KalnBattle.AI;

/// <summary>Chooses the target tile nearest to the centre of the board.</summary>
public sealed class TreeAncientPlaybook() : Playbook<TreeAncientAbility>(ActiveAbilityType.TreeAncient)
{
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(30);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => -Query.GetDistanceToBoardCenter(context.Target));
}
