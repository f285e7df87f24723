using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers areas with many units, which then stand on ice. Targets that the normal attack would kill are left out.</summary>
public sealed class StormcallerPlaybook() : Playbook<StormcallerAbility>(ActiveAbilityType.Stormcaller)
{
    private static readonly Fix64 _utilityPerEnemyOnIceTile = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => WillNormalAttackKill(caster, context.Target, casterPosition) ? null : GetTargetUtility(context), minUtility: 1);

    private Fix64 GetTargetUtility(AbilityEntities context) =>
        _utilityPerEnemyOnIceTile * Ability.GetAddIceTiles().SelectTiles(context).Count(tile => tile.GetUnit(State) != null);
}
