namespace KalnBattle;

/// <summary>Comes down upon enemies. Whoever finds no way out from under it is crushed.</summary>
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
            & crush & crush; // what a death leaves behind, too
    }
}
