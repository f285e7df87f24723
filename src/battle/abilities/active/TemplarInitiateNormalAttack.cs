namespace KalnBattle;

/// <summary>Fires a pistol after every attack, even when no weapon fits the target.</summary>
public sealed class TemplarInitiateNormalAttackAbility : Brem_NormalAttackAbility
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.Group(() => base.ExecuteBehaviour(abilityState, entities), DSL.None(), GroupType.Ability_Attack) &
        DSL.Group(
            DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.HeavyCoilPistol, DSL.Caster, DSL.Caster, DSL.Target), DSL.None(), GroupType.Ability_Attack),
        entities, GroupType.TemplarInitiateNormalAttack_AtomicGroup);
}
