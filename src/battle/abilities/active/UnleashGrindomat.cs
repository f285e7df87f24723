/*
 * Runs spawn, triggered shot and attack in one sequence, in which later steps find the machine
 * through the tile chosen for it.
 */
namespace KalnBattle;

/// <summary>Spawns a machine next to the target. The machine fires at once, and then attacks an enemy that it reaches from its tile.</summary>
public sealed class UnleashGrindomatAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var unitId = Config.GetStringConstant(Const.unitToSpawn);
        var free = DSL.Walkable(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)));
        // A free tile next to both caster and target comes first, and any free one next to the
        // target is the substitute. The picks are random, so the cache is needed to keep spawn and
        // lookup on the same tile.
        var tile = DSL.Cache(DSL.First(DSL.PickRandomly(free & DSL.AdjacentTiles(DSL.Caster), 1) + DSL.PickRandomly(free, 1), 1));
        // Finds nothing until the spawn has run, so it must not be evaluated earlier. The id
        // leaves out another unit on that tile.
        var machine = DSL.Cache(DSL.UnitsWithId(DSL.Units(tile, unique: true), unitId));
        var stats = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                Stat(StatType.Armor, StatPart.Initial, Var.summonArmor, abilityState), .. PassiveLevel(abilityState),
            ],
        };
        Execute(
            DSL.Spawn(DSL.Owner, tile, unitId, stats) & DSL.TriggerAbility(machine, TriggeredAbilityType.Zinger)
            & DSL.PerformAIAttackFromCurrentPosition(machine),
            entities);
    }
}
