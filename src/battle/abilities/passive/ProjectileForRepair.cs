namespace KalnBattle;

/// <summary>For every repair on the board.</summary>
/// <param name="whenFired">Also when others run the ability by name. They mean its other part.</param>
public abstract class ProjectileForRepairAbility(EffectType effect, AbilityConstantType projectiles, bool whenFired = false) : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitRepaired);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom && !whenFired
            ? DSL.Nothing()
            : DSL.AddAbilityStatModifierEffect(null, DSL.Owner, effect, projectiles, DSL.One);
}
