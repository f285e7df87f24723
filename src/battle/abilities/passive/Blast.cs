namespace KalnBattle;

/// <summary>Base of explosions that hit all adjacent units. Their kills are credited to the unit that caused the explosion.</summary>
public abstract class BlastAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), MinMaxDamage(abilityState), AbilityType,
        new AbilityDamageBehaviourOptions { DamageProfile = DSL.DamageProfileFromConfig(Config), Hits = Constant(Const.nrOfHits), OverrideKiller = DSL.Actor });
}
