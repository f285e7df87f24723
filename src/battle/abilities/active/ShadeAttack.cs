/*
 * Replaces the caster's normal attack with one made by a spawned unit. ExecuteBehaviour spawns it
 * on the tile from PickTile, prepares it with effects and orders its attack. PredictAttack calls
 * PickTile as well, inside a simulation, so that forecast and cast choose the tile by the same
 * rule.
 */
namespace KalnBattle;

/// <summary>Spawns a shade next to the target. The shade attacks in the caster's place.</summary>
public sealed class ShadeAttack_AttackAbility() : ANormalAttackAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetHasFreeAdjacentTile), AbilityAttackType.Others)
{
    public IAmountFormula AttackAmount() => DSL.StatAmount(DSL.Caster, StatType.Attack);

    /// <summary>The tile for the shade; null when there is no room.</summary>
    public IEntity? PickTile(IEntity caster, IEntity target)
    {
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Get(target)));
        // An empty context is enough here, because caster and target are already bound into the
        // selector through DSL.Get.
        return DSL.First(DSL.SortTilesByUtility(free, DSL.Get(caster), UtilityType.Tile), 1).SelectTile(new());
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Without a tile nothing is executed at all, neither the spawn nor the attack.
        if (PickTile(entities.Caster, entities.Target) is not { } tile) return;
        // Maximum and current health both come from summonHp, so the shade arrives unhurt.
        var stats = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState), Stat(StatType.Health, StatPart.Maximum, Var.summonHp, abilityState),
                Stat(StatType.Health, StatPart.Current, Var.summonHp, abilityState),
            ],
        };
        var arrived = Execute(DSL.Spawn(DSL.Caster, DSL.Get(tile), Config.GetStringConstant(Const.unitToSpawn), stats), entities).SpawnedUnits;
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(tile)), entities);
        // SpawnedUnits may be null, and then no attack follows. Both effects are added before the
        // attack, so they are in place when it is resolved.
        foreach (var unit in arrived ?? [])
        {
            var shade = DSL.Get(unit);
            Execute(DSL.AddEffect(EffectType.ShadeAttack_InitialDmg, AbilityStateReference, shade), entities);
            Execute(DSL.AddEffect(EffectType.ShadeAttack_ResetInitialDmg, AbilityStateReference, shade), entities);
            Execute(DSL.UseNormalAttack(shade, DSL.Target, AbilityType), entities);
        }
    }

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        // The shade strikes in melee, even if the caster is ranged.
        var unit = entities.Caster.GetComponent<UnitComponent>();
        // Kept so that the finally block can put it back. The trait is taken from the real caster,
        // which would stay without Ranged after a mere forecast if an exception skipped the
        // restore.
        var traits = unit.Traits;
        unit.Traits = [.. traits.Where(trait => trait != UnitTrait.Ranged)];
        try
        {
            var tile = OperationProcessor.SimulateEffects(entities.Caster, entities.CasterPosition, () => PickTile(entities.Caster, entities.Target));
            // No tile means no attack, so the forecast has an empty list of scenarios.
            return tile == null
                ? new() { BlockScenarios = [] }
                : BattleQuery.GetAttackPrediction(
                    entities.Caster, entities.Target, tile, AbilityType, () => AttackAmount().Calculate(entities), static () => 1, bypassArmor);
        }
        finally
        {
            unit.Traits = traits;
        }
    }
}
