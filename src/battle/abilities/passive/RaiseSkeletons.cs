/*
 * Answers a death event by spawning a unit on the dead unit's tiles, with attack and health taken
 * from the ability's level instead of the unit's own values. Killed summons, objects and steppable
 * units raise nothing, and neither does a kill out of range or on tiles that are not walkable.
 */
namespace KalnBattle;

/// <summary>Spawns a skeleton where the owner's side has killed an enemy near it.</summary>
public sealed class RaiseSkeletonsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.AreFriends(DSL.Owner, DSL.Actor)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Summon) & !DSL.IsObjectOrSteppable(DSL.Target) & DSL.IsInRange(DSL.Owner, DSL.Target, Constant(Const.range))
        & DSL.IsWalkable(DSL.Tiles(DSL.Target));

    /// <summary>
    /// The tiles are filtered again when the spawn runs: they must be walkable and hold nothing
    /// but, at most, a steppable unit.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.EmptyOrHasSteppableUnit(DSL.Walkable(DSL.Tiles(DSL.Target))), Config.GetStringConstant(Const.unitToSpawn),
        new()
        {
            OverrideStats =
                SpawnStats.AttackAndHealth(Config.GetVariableForLevel(Var.dmg, abilityState), Config.GetVariableForLevel(Var.hp, abilityState)),
        });
}
