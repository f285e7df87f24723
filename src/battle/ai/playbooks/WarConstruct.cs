
namespace KalnBattle.AI;

/// <summary>Uses the ability when the normal attack has no target, but enemies are within three tiles.</summary>
public sealed class WarConstructPlaybook() : Playbook<WarConstructAbility>(ActiveAbilityType.WarConstruct)
{
    private const int Range = 3;

    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit) && base.ShouldEvaluate(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var near = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Range, unique: true);
        return ScoreTargets(caster, casterPosition, context => near.SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
    }
}
