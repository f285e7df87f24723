namespace KalnBattle;

/// <summary>At the end of its turn, an unhurt owner may spawn another unit of its kind. The chance falls with the number of such units.</summary>
public sealed class PileInAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.OwnerHasFinishedMinTurns(2)
        & DSL.AmountIsEqual(DSL.StatAmount(DSL.Owner, StatType.Health), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var kin = DSL.Friends(DSL.Owner, DSL.UnitsWithSameVisualId(DSL.Owner));
        return DSL.If(
            DSL.Maybe(DSL.Subtract(Constant(Const.chance), DSL.Multiply(DSL.Count(kin), Constant(Const.chance_2)))),
            DSL.Spawn(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), Config.GetStringConstant(Const.summonId), SummonOptions(abilityState)),
            DSL.Nothing());
    }
}
