/*
 * Replaces a summoned target in two ordered steps: the kill comes first, so that the target's
 * tiles can be free when the spawn looks for a walkable one. The new unit's attack and health come
 * from the variables for the ability's level, not from the unit it replaces.
 */
namespace KalnBattle;

/// <summary>Summoned units that survive the owner's attack are replaced by a unit on the owner's side.</summary>
public sealed class CursedTouchPostAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & DSL.HasTrait(DSL.Target, UnitTrait.Summon) & DSL.IsAlive(DSL.Target);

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
