namespace KalnBattle;

/// <summary>Lets the owner block a share of its attack damage. The blocks are updated when the attack has changed.</summary>
public sealed class DaemonAbility : BaseTriggeredAbility
{
    private IAmountFormula BlockDamage => DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack), Constant(Const.blockDmgPct));

    private AbilityTrigger HasChanged =>
        !DSL.AmountIsEqual(DSL.MultiStatValueFromEffect(DSL.Owner, EffectType.Daemon_ExtraBlock, StatType.BlockDamage), BlockDamage);

    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.PhaseEnd) & HasChanged);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var add = DSL.AddExtraBlockEffectToOwner(EffectType.Daemon_ExtraBlock, Constant(Const.blockChance), BlockDamage);
        return triggerType == EventTriggerType.AbilityInit ? add : DSL.If(HasChanged, DSL.RemoveEffect(DSL.Owner, EffectType.Daemon_ExtraBlock) & add);
    }
}
