namespace KalnBattle;

/// <summary>In the first turn, shields all units of the players who have to wait. Does nothing if one of these units has a shield already.</summary>
public sealed class EnvStartProtectionAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.AmountIsZero(DSL.TotalTurnsFinished());

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.NonSteppableOrObjectUnits(DSL.Units(DSL.AllAliveUnits() - DSL.CurrentTurnUnits(), unique: true));
        return DSL.If(
            !DSL.AmountIsGreaterThanZero(DSL.StatAmount(units, StatType.Shield)),
            DSL.CreateShield(units, Constant(Const.shieldHp), friendly: true, DSL.One, AbilityType));
    }
}
