
/*
 * Scores target tiles by subtracting the distance to the nearest living enemy from a fixed
 * maximum.
 */
namespace KalnBattle.AI;

/// <summary>Chooses the target tile that is nearest to an enemy.</summary>
public sealed class FireSpitterPlaybook() : Playbook<FireSpitterAbility>(ActiveAbilityType.FireSpitter)
{
    private const int MaxUtility = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The list is shared by all targets. It must not be empty when Min runs. A nearest enemy
        // three tiles away gives 20 - 3 = 17.
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        return enemies.Count == 0
            ? new()
            : ScoreTargets(caster, casterPosition, context => MaxUtility - enemies.Min(enemy => Query.GetDistance(context.Target, enemy)));
    }
}
