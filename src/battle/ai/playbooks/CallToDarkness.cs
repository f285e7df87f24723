
/*
 * Decides first from the state of the battle whether the ability is worth evaluating, then rates
 * each target by the utility of the average damage predicted for it.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability when several tiles lie in darkness, or when few enemies are left.</summary>
public sealed class CallToDarknessPlaybook() : Playbook<CallToDarknessAbility>(ActiveAbilityType.CallToDarkness)
{
    /// <summary>
    /// Both limits are inclusive, and either one suffices: two dark tiles do whatever the number of
    /// enemies, and three living enemies do without any darkness.
    /// </summary>
    private const int MinAmountOfTilesInDarkness = 2, MaxAmountOfEnemies = 3;

    public override bool ShouldEvaluate(IEntity unit) =>
        DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.Darkness]).Count() >= MinAmountOfTilesInDarkness
        || DSL.Enemies(DSL.Entity(unit), DSL.AllAliveUnits()).SelectUniqueUnits().Count <= MaxAmountOfEnemies;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int damage = Ability.Damage(abilityState).CalculateAverage();
        return ScoreTargets(
            caster, casterPosition,
            context => CalculateUtilityFromDamageEvent(
                new ProbableDamageEvent(context.Target, Query.GetAttackPrediction(caster, context.Target, casterPosition, ActiveAbilityType, damage)),
                caster, new UnitPosition(context.CasterTile)));
    }
}
