namespace KalnBattle;

/// <summary>The pain of a critical hit on the owner is shared out among its broods.</summary>
public sealed class SynapticBacklashAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget & DSL.AttackDamageIsCritical();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.SurroundingUnits(DSL.Owner, Constant(Const.range), unique: true, includeCenter: false);
        // Each has the same share, also when one of them dies of it.
        var sharers = DSL.Cache(
            DSL.UnitsWithIds(DSL.Friends(DSL.Owner, units), Config.GetStringArrayConstant(Const.unitIds) ?? []), matchAbilityEntities: false);
        var share = DSL.Divide(DSL.PercentageOf(DSL.HealthDamageFromEvent(), Constant(Const.dmgPct)), DSL.Count(sharers));
        return DSL.AttackWithAbilityDamage(DSL.Caster, sharers, share, DamageProfileType.DirectDamage, hits: 1, TriggeredAbilityType.SynapticBacklash);
    }
}
