/*
 * Works in two executions, first the spawn on the free tiles next to the target, then the
 * triggered vines with the same target.
 */
namespace KalnBattle;

/// <summary>Spawns toadstools all around the target, and vines under it. They belong to no player.</summary>
public sealed class ToadStoolAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Maximum and current health both come from objectHp, so a toadstool starts unhurt.
        var toadstool = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Maximum, Var.objectHp, abilityState), Stat(StatType.Health, StatPart.Current, Var.objectHp, abilityState),
                .. PassiveLevel(abilityState), .. ActiveLevel(abilityState),
            ],
        };
        // Tiles with a steppable unit count as free here, just like empty ones.
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target));
        Execute(DSL.Spawn(DSL.EnvironmentPlayer(), free, Config.GetStringConstant(Const.unitToSpawn), toadstool), entities);
        Execute(DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.ThornyVines, target: DSL.Target), entities);
    }
}
