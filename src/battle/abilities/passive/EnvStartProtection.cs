namespace KalnBattle;

/// <summary>Shields the units of the players who do not begin during the first turn, unless one of them has a shield already.</summary>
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
