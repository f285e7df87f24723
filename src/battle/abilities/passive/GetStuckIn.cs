namespace KalnBattle;

/// <summary>Every other hit on a near target has a chance of an extra hit. The chance is higher when many friends are next to the target.</summary>
public sealed class GetStuckInAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackHit) & DSL.AmountIsOdd(DSL.CurrentHitIndex()) & DSL.OwnerIsCaster
        & !DSL.AmountIsGreater(DSL.MinDistance(DSL.Caster, DSL.Target), DSL.Two);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.AdjacentUnits(DSL.Target, unique: true);
        var isCrowd = DSL.AmountIsEqualOrGreater(DSL.UnitsFromFaction(units, UnitFaction.Grukks), DSL.Two)
            | DSL.AmountIsEqualOrGreater(DSL.Friends(DSL.Owner, units), DSL.Direct(4));
        return DSL.Maybe(
            DSL.AddBonusHitsToCurrentHitGroup(DSL.Owner, DSL.One), DSL.ConditionalAmount(isCrowd, Constant(Const.chance_2), Constant(Const.chance)));
    }
}
