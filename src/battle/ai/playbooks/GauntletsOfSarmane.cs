
/*
 * Compares the number of units hit from the caster's position with a threshold that shrinks as
 * enemies die.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability when it hits three enemies, or all that are left.</summary>
public sealed class GauntletsOfSarmanePlaybook() : Playbook<GauntletsOfSarmaneAbility>(ActiveAbilityType.GauntletsOfSarmane)
{
    private const int MinUnitsToHit = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits(), UnitSelectionType.OnlyTargetable).Count();
        int hit = Ability.GetAllTargetsSelector().SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count;
        // The hit count ignores the target, so all targets score alike. With two targetable
        // enemies left, the threshold drops from 3 to 2.
        return ScoreTargets(caster, casterPosition, _ => hit, minUtility: Math.Min(MinUnitsToHit, enemies));
    }
}
