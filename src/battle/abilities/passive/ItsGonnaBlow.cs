namespace KalnBattle;

/// <summary>The owner explodes if it dies by an overkill.</summary>
public sealed class ItsGonnaBlowAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.TargetIsOverkilled() & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), MinMaxDamage(abilityState), AbilityType,
        new AbilityDamageBehaviourOptions
        {
            DamageProfile = DSL.DamageProfileFromConfig(Config), Hits = Constant(Const.nrOfHits), OverrideKiller = DSL.Actor,
        });
}
