namespace KalnBattle;

/// <summary>The owner damages the enemies on the tiles where it lands, and pushes them away. Units that can't be pushed are killed.</summary>
public sealed class FatalLandingAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var landed = DSL.Units(DSL.UnitFeetTiles, unique: true);
        var crush = DSL.Kill(DSL.Caster, landed, KillUnitBehaviourOptions.ForDirectKill());
        return DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Enemies(DSL.Caster, landed), DmgDamage(abilityState), AbilityType, DamageType.Physical)
            & DSL.AttackTiles(DSL.UnitFeetTiles)
            & DSL.PushAwayFromBlacklistTiles(DSL.Caster, landed, DSL.UnitFeetTiles, knockbackDamage: false)
            & crush & crush; // the second time kills what the first death leaves behind
    }
}
