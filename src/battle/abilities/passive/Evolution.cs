namespace KalnBattle;

/// <summary>After some turns the owner becomes what it grows up to be.</summary>
public sealed class EvolutionAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (AbilityTrigger)base.CreateTrigger() & DSL.OwnerHasFinishedMinTurns(Config.GetNumberConstant(Const.turns));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ReplaceUnit(DSL.Owner, Config.GetStringConstant(Const.unitToSpawn));
}
