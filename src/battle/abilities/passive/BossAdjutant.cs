namespace KalnBattle;

// Gives a boss a helper that lowers its damage. Attacks make the helper malfunction.

public sealed class BossAdjutant_ReduceDamageAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BossAdjutant, AbilityStateReference, DSL.Owner, DSL.Owner, new() { StartLevel = Constant(Const.nrOfAttacks) });
}

/// <summary>Each attack that hurts the owner costs it extra health and lowers the helper's level, until that is 0.</summary>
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

/// <summary>Damages the owner at the end of each turn, once for each attack on it in that turn.</summary>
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
