/*
 * Bonds adjacent enemies to the caster through a taunt effect and then gives the caster a shield
 * whose strength comes from the shieldHp variable.
 */
namespace KalnBattle;

/// <summary>Forces all adjacent enemies to attack the caster, which gets a shield.</summary>
public sealed class TauntAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyAdjacentOptions, AbilityAttackType.Others)
{
    public TargetsSelector AdjacentEnemies() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true);
    public TargetsSelector AdjacentEnemiesWithUsedAbility() => DSL.UnitsWithUsedAbility(AdjacentEnemies());
    /// <summary>
    /// A set difference: with three adjacent enemies, of which one has used its ability, two
    /// remain.
    /// </summary>
    public TargetsSelector AdjacentEnemiesWithUnusedAbility() => AdjacentEnemies() - AdjacentEnemiesWithUsedAbility();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, AdjacentEnemies(), DSL.Direct(2))
        & DSL.CreateShield(DSL.Caster, Variable(Var.shieldHp, abilityState), friendly: true);
}
