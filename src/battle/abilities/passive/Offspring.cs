/*
 * Spawns units beside or behind the owner, or puts another unit in the place of an existing one.
 * The laying abilities act after the owner's move, the serpent, cursed touch and skeleton
 * abilities answer combat events, and the evolutions wait for a number of finished turns. The new
 * unit's id comes from the ability's config, and stat overrides, where there are any, are read for
 * the ability's current level.
 */
namespace KalnBattle;

// Units that bring others, and units that turn into others.

/// <summary>Leaves something on the tiles from which it has moved, unless something lies there already.</summary>
public abstract class LayingAbility(AbilityConstantType unit, bool inheritsLevel) : AfterOwnMoveAbility
{
    /// <summary>
    /// CanAddUnit filters the tiles, so an occupied one gets nothing. With inheritsLevel the new
    /// unit receives this ability's passive level; otherwise no overrides are passed.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.CanAddUnit(DSL.UnitFeetTiles), Config.GetStringConstant(unit),
        inheritsLevel ? new() { OverrideStats = [.. AActiveAbility.PassiveLevel(abilityState)] } : default);
}

/// <summary>
/// These three differ in the config constant that holds the unit's id and in whether the level is
/// passed on, so the config must use the matching constant.
/// </summary>
public sealed class EggLayingAbility() : LayingAbility(Const.unitToSpawn, inheritsLevel: false);
public sealed class EggLayerAbility() : LayingAbility(Const.unitId, inheritsLevel: true);
public sealed class LifeblossomAbility() : LayingAbility(Const.unitToSpawn, inheritsLevel: true);

/// <summary>A serpent comes whenever the owner strikes or is struck.</summary>
public sealed class SerpentVengeanceAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner's role depends on the event: it must be the target when damage was taken, but the
    /// actor in a normal attack.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsTarget) | (DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor);

    /// <summary>
    /// Sets the Initial part of all three stats, whereas SpawnStats sets health as Maximum and
    /// Current.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), Config.GetStringConstant(Const.unitId),
        new()
        {
            OverrideStats =
            [
                new(StatType.Armor, StatPart.Initial, Config.GetVariableForLevel(Var.summonArmor, abilityState)),
                new(StatType.Attack, StatPart.Initial, Config.GetVariableForLevel(Var.summonDmg, abilityState)),
                new(StatType.Health, StatPart.Initial, Config.GetVariableForLevel(Var.summonHp, abilityState)),
            ],
        });
}

/// <summary>Summons that survive the owner's attack change sides, as something else.</summary>
public sealed class CursedTouchPostAbility : BaseTriggeredAbility
{
    /// <summary>
    /// IsAlive leaves out summons that the attack has already killed.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & DSL.HasTrait(DSL.Target, UnitTrait.Summon) & DSL.IsAlive(DSL.Target);

    /// <summary>
    /// The old unit has to die for the new one to take over its tiles.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill())
        & DSL.Spawn(
            DSL.Caster, DSL.Walkable(DSL.TargetTiles), Config.GetStringConstant(Const.unitToSpawn),
            new()
            {
                OverrideStats = SpawnStats.AttackAndHealth(
                    Config.GetVariableForLevel(Var.summonDmg, abilityState), Config.GetVariableForLevel(Var.summonHp, abilityState)),
            });
}

/// <summary>Enemies that the owner's side kills near it rise again as its own.</summary>
public sealed class RaiseSkeletonsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The actor is the killer and must be on the owner's side, while the dead unit must not be.
    /// With a range of 3, an enemy that dies 4 tiles away stays dead.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.AreFriends(DSL.Owner, DSL.Actor)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Summon) & !DSL.IsObjectOrSteppable(DSL.Target) & DSL.IsInRange(DSL.Owner, DSL.Target, Constant(Const.range))
        & DSL.IsWalkable(DSL.Tiles(DSL.Target));

    /// <summary>
    /// A steppable unit on the tile doesn't prevent the spawn, but another kind of unit does.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.EmptyOrHasSteppableUnit(DSL.Walkable(DSL.Tiles(DSL.Target))), Config.GetStringConstant(Const.unitToSpawn),
        new()
        {
            OverrideStats =
                SpawnStats.AttackAndHealth(Config.GetVariableForLevel(Var.dmg, abilityState), Config.GetVariableForLevel(Var.hp, abilityState)),
        });
}

/// <summary>After some turns the owner becomes what it grows up to be.</summary>
public sealed class EvolutionAbility : OwnTurnAbility
{
    /// <summary>
    /// The base method returns the interface, so the cast is needed to combine its trigger with the
    /// turn condition.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (AbilityTrigger)base.CreateTrigger() & DSL.OwnerHasFinishedMinTurns(Config.GetNumberConstant(Const.turns));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ReplaceUnit(DSL.Owner, Config.GetStringConstant(Const.unitToSpawn));
}

/// <summary>Units that were there from the beginning need a turn less.</summary>
public abstract class HeadStartEvolutionAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var turns = Constant(Const.turns);
        // With turns at 3, an initial unit evolves after 2 finished turns and a later arrival
        // after 3.
        return (AbilityTrigger)base.CreateTrigger()
            & DSL.OwnerHasFinishedMinTurns(DSL.ConditionalAmount(DSL.IsInitialUnit(DSL.Owner), DSL.Sum(turns, DSL.MinusOne), turns));
    }
}

/// <summary>The next form has the owner's level.</summary>
public sealed class EvolutionVariableAbility : HeadStartEvolutionAbility
{
    /// <summary>
    /// The level is carried by the unit id, which is looked up for the owner's level, so no
    /// overrides are needed.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ReplaceUnit(DSL.Owner, DSL.UnitIdWithLevelFromUnit(Config.GetStringConstant(Const.unitToSpawn), DSL.Owner));
}

/// <summary>The next form has the stats that the ability gives it.</summary>
public sealed class EvolutionOverrideAbility : HeadStartEvolutionAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Only the armor lookup asks for a fallback to the default; attack and health are read
        // without one.
        var armor = Config.GetVariableForLevel(Var.summonArmor, abilityState, fallbackToDefault: true);
        // Armor is written as both Current and Maximum, so the new form starts with all of it.
        // Passive and active levels are both handed on, while the laying abilities pass just the
        // passive one.
        return DSL.ReplaceUnit(DSL.Owner, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                .. SpawnStats.AttackAndHealth(
                    Config.GetVariableForLevel(Var.summonDmg, abilityState), Config.GetVariableForLevel(Var.summonHp, abilityState)),
                new(StatType.Armor, StatPart.Current, armor),
                new(StatType.Armor, StatPart.Maximum, armor),
                .. AActiveAbility.PassiveLevel(abilityState), .. AActiveAbility.ActiveLevel(abilityState),
            ],
        });
    }
}

internal static class SpawnStats
{
    /// <summary>
    /// Health is set twice so that the unit starts unhurt: an attack of 5 and health of 30 give
    /// attack 5 and 30 of 30 health.
    /// </summary>
    public static List<StatModifier> AttackAndHealth(int attack, int health) =>
        [new(StatType.Attack, StatPart.Initial, attack), new(StatType.Health, StatPart.Maximum, health), new(StatType.Health, StatPart.Current, health)];
}
