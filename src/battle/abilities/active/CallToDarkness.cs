/*
 * Runs three steps whose order matters. Darkness must lie on the ground before enemies in it are
 * looked for, and the dead must be cleared before free tiles are counted.
 */
namespace KalnBattle;

/// <summary>Hits the target and puts darkness on the ground. Then all enemies in darkness are hit, and units are spawned on all free tiles in darkness.</summary>
public sealed class CallToDarknessAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private static readonly EffectType[] _darkness = [EffectType.Darkness];

    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        Execute(Hit(DSL.Target, MinMaxDamage(abilityState)), entities);
        AddDarkness(entities);
        AttackEnemiesInDarkness(abilityState, entities);
        SpawnSummonsInFreeDarknessTiles(abilityState, entities);
    }

    private void AddDarkness(AbilityEntities entities)
    {
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.TargetTiles), entities);
        // SelectFirst settles the random pick at once. With no suitable neighbour it gives null,
        // and the darkness stays on the target's tiles.
        if (DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), 1).SelectFirst(entities) is { } tile)
            Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(tile)), entities);
    }

    private void AttackEnemiesInDarkness(AbilityState abilityState, AbilityEntities entities)
    {
        var enemies = DSL.Enemies(DSL.Caster, DSL.AllAliveUnits());
        // Unique keeps an enemy that covers several dark tiles from being hit more than once. A
        // target that survived the first hit can be hit again here, as its own tiles are now dark.
        Execute(
            HitWithAbility(
                DSL.Unique(DSL.EntitiesOnTilesWithEffect(enemies, EffectType.Darkness)), Variable(Var.extraDmg, abilityState), DamageType.Magical),
            entities);
    }

    private void SpawnSummonsInFreeDarknessTiles(AbilityState abilityState, AbilityEntities entities)
    {
        // Looks for dead enemies too, with onlyAlive off, so that the tiles they held can take a
        // summon below.
        Execute(DSL.KillDeadUnits(DSL.Caster, DSL.Enemies(DSL.Caster, DSL.AllAliveUnits(), onlyAlive: false)), entities);
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.EntitiesWithEffects(DSL.EmptyOrHasSteppableUnit(DSL.AllTiles()), _darkness),
                Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. AttackAndHealth(abilityState)] }),
            entities);
    }
}
