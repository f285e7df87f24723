namespace KalnBattle;

/// <summary>Marks the enemy that the owner attacked last. Only one enemy is marked at a time.</summary>
public sealed class MasterAnnihilatorAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.AreEnemies(DSL.Target, DSL.Caster);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MasterAnnihilator_extraHit))
        + DSL.AddEffect(EffectType.MasterAnnihilator_extraHit, AbilityStateReference, DSL.Caster, DSL.Target);
}
