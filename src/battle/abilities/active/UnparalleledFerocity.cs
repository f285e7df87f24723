/*
 * Goes through the adjacent enemies one by one and picks for each between two strikes that differ
 * in nothing but the forced critical hit.
 */
namespace KalnBattle;

/// <summary>Hits all enemies around the caster. Hits on summoned ones are always critical.</summary>
public sealed class UnparalleledFerocityAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// With unique, an enemy that touches the caster with several tiles is struck once.
    /// </summary>
    public TargetsSelector GetTargets() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true);

    /// <summary>
    /// ForceCrit is fixed when a strike is built, so one strike at the whole group couldn't treat
    /// summoned units differently.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Foreach(GetTargets(), unit => DSL.If(
            DSL.HasTrait(unit, UnitTrait.Summon), GetDamageBehavior(abilityState, unit, forceCrit: true), GetDamageBehavior(abilityState, unit, forceCrit: false))),
        entities);

    private AbilityBehaviour GetDamageBehavior(AbilityState abilityState, ITargetsSelector target, bool forceCrit) =>
        Strike(target, MinMaxDamage(abilityState), options: new() { ForceCrit = forceCrit });
}
