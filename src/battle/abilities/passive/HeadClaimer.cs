namespace KalnBattle;

/// <summary>Each kill of an enemy raises the owner's damage. Kills of heroes also give it an extra hit.</summary>
public sealed class HeadClaimerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & !DSL.AreFriends(DSL.Target, DSL.Owner)
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.HeadClaimer_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState))
        & DSL.If(
            DSL.IsHero(DSL.Target),
            DSL.AddStaticStatModifierEffectToOwner(EffectType.HeadClaimer_ExtraHits, StatType.ExtraHits, Constant(Const.extraHit)));
}
