/*
 * Splits the enemies beside the owner into those on dark tiles and the rest, and attacks both
 * groups with one damage range, raised by the configured extra for the dark ones.
 */
namespace KalnBattle;

/// <summary>After its move, the owner strikes all adjacent enemies, with extra damage in darkness.</summary>
public sealed class BladeSpinAbility : AfterOwnMoveAbility
{
    public override AbilityPriority Priority => AbilityPriority.Last;

    public TargetsSelector AdjacentEnemies(TargetsSelector tile) => DSL.AdjacentEnemies(DSL.Caster, tile, unique: true);
    public TargetsSelector AdjacentEnemiesInDarkness(TargetsSelector tile) => DSL.EntitiesOnTilesWithEffect(AdjacentEnemies(tile), EffectType.Darkness);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var dark = AdjacentEnemiesInDarkness(DSL.Caster);
        // Taking the dark group out of the first attack keeps an enemy in darkness from being
        // struck twice.
        return DSL.AttackWithAttackDamage(DSL.Caster, AdjacentEnemies(DSL.Caster) - dark, MinMaxDamage(abilityState), AbilityType)
            & DSL.AttackWithAttackDamage(DSL.Caster, dark, DSL.Sum(MinMaxDamage(abilityState), Variable(Var.extraDmg, abilityState)), AbilityType);
    }
}
