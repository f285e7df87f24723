using KalnCore;

namespace KalnBattle.AI;

/// <summary>Charges along the line with the most enemies. A line with only one enemy will do if the normal attack has no target.</summary>
public abstract class ALineChargePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : ALineChargeAbility
{
    private static readonly Fix64 _minUtilityIfOtherTargets = 2, _minUtilityIfNoOtherTargets = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(
            caster, casterPosition, context => CountDrivenThrough(context),
            EnemyCouldBeDamagedWithNormalAttack(caster) ? _minUtilityIfOtherTargets : _minUtilityIfNoOtherTargets);

    private int CountDrivenThrough(AbilityEntities context)
    {
        int count = 0;
        foreach (var tile in Ability.GetAllTilesInLine().SelectTiles(context))
        {
            if (!Ability.CanContinue(DSL.Entity(tile)).ShouldTrigger(context, EventTriggerType.Custom)) break;
            if (tile.GetUnit(State) is { } unit && !unit.IsFriend(context.Caster, State)) count++;
        }
        return count;
    }
}
