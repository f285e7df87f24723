/*
 * Builds one chained behaviour for the chosen tile: damage the living units on it, push them,
 * clear away the dead, and spawn an object there for the environment player. The order matters,
 * because CanAddUnit lets the object appear only on a tile that can take it.
 */
namespace KalnBattle;

/// <summary>Drops a meteorite that pushes the target away and stays on its tile.</summary>
public sealed class MeteoriteAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var struck = DSL.Units(DSL.Target, unique: true, onlyAlive: true);
        // Sorted by distance from the caster, the last usable neighbour tile is the farthest, so
        // the push leads away from the caster.
        var farthest = DSL.Last(DSL.SortByDistance(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster));
        return HitWithAbility(struck, MinMaxDamage(abilityState), DamageType.Physical)
            & DSL.PushToPrioritizedTiles(DSL.Caster, struck, farthest, knockbackDamage: true)
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target))
            & DSL.Spawn(
                DSL.EnvironmentPlayer(), DSL.CanAddUnit(DSL.Target), Config.GetStringConstant(Const.unitId),
                new() { OverrideStats = [Stat(StatType.Health, StatPart.Initial, Var.objectHp, abilityState)] });
    }
}
