namespace KalnBattle;

// A boss's helper, which malfunctions under fire.

public sealed class BossAdjutant_ReduceDamageAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BossAdjutant, AbilityStateReference, DSL.Owner, DSL.Owner, new() { StartLevel = Constant(Const.nrOfAttacks) });
}

/// <summary>Each level of the effect turns one attack against its owner into a worse one.</summary>
public sealed class BossAdjutant_MalfunctionAbility : BaseTriggeredAbility
{
    private TargetsSelector Helper => DSL.EffectFromOwner(DSL.Owner, EffectType.BossAdjutant);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.AmountIsGreaterThanZero(DSL.TotalDamage)
        & DSL.AmountIsGreaterThanZero(DSL.EffectLevel(Helper));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType) & DSL.DecreaseEffectLevel(Helper);
}

public sealed class BossAdjutant_ReduceDamageAbility_Old() : OwnerEffect(EffectType.BossAdjutant_Old);

/// <summary>At the end of each turn, once for each attack in it.</summary>
public sealed class BossAdjutant_MalfunctionAbility_Old : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.HasBeenAttackedThisTurn(DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var damage = DSL.Cache(DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health), Constant(Const.dmgPct)));
        return DSL.Repeat(
            DSL.DirectDamage(DSL.Owner, DSL.Owner, damage, TriggeredAbilityType.BossAdjutant_Old), DSL.TimesReceivedAttackedThisTurn(DSL.Owner));
    }
}
