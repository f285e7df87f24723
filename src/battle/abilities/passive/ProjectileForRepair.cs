namespace KalnBattle;

/// <summary>Base of abilities that give the owner's ability another projectile for every repair on the board.</summary>
/// <param name="whenFired">Whether custom events count as well. When they are meant for another part of the ability, they must not.</param>
public abstract class ProjectileForRepairAbility(EffectType effect, AbilityConstantType projectiles, bool whenFired = false) : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitRepaired);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom && !whenFired
            ? DSL.Nothing()
            : DSL.AddAbilityStatModifierEffect(null, DSL.Owner, effect, projectiles, DSL.One);
}
