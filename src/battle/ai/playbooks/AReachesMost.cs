
/*
 * Scores a position by the number of different enemies that the subclass's selector finds from its
 * main tile, and compares it with the number left out.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability from positions where it reaches at least half of the enemies.</summary>
public abstract class AReachesMostPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    protected abstract TargetsSelector EnemiesInRange { get; }

    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        int reached = EnemiesInRange.SelectUniqueUnits(context).Count;
        int all = DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()).SelectUniqueUnits(context).Count;
        // With five enemies, reaching three needs two and passes; reaching two needs three and
        // fails.
        return GenerateBucket(casterPosition, caster, reached, minUtility: all - reached);
    }
}
