/*
 * Self-cast strike whose selector gathers the adjacent enemies, each unit once, and whose hits run
 * as one damage chain.
 */
namespace KalnBattle;

/// <summary>Hits all enemies around the caster.</summary>
public sealed class ScytheOfDustAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyAdjacentOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetTargetsSelector() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true);
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Resolved to concrete units before the strike, so the chain works on a fixed list and
        // doesn't select again between hits.
        var targets = DSL.Get(GetTargetsSelector().SelectUniqueUnits(entities));
        ExecuteAtomic(Strike(targets, GetDamage(abilityState, isPrediction: false)), entities, GroupType.DamageChain);
    }
}
