namespace KalnBattle;

/// <summary>Shares the damage of a critical hit on the owner among nearby friends with listed ids.</summary>
public sealed class SynapticBacklashAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget & DSL.AttackDamageIsCritical();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.SurroundingUnits(DSL.Owner, Constant(Const.range), unique: true, includeCenter: false);
        // The list is cached, so that each unit gets the same share even when one of them dies of it.
        var sharers = DSL.Cache(
            DSL.UnitsWithIds(DSL.Friends(DSL.Owner, units), Config.GetStringArrayConstant(Const.unitIds) ?? []), matchAbilityEntities: false);
        var share = DSL.Divide(DSL.PercentageOf(DSL.HealthDamageFromEvent(), Constant(Const.dmgPct)), DSL.Count(sharers));
        return DSL.AttackWithAbilityDamage(DSL.Caster, sharers, share, DamageProfileType.DirectDamage, hits: 1, TriggeredAbilityType.SynapticBacklash);
    }
}
