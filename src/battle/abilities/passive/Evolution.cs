namespace KalnBattle;

/// <summary>Replaces the owner by its next form after a number of turns.</summary>
public sealed class EvolutionAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (AbilityTrigger)base.CreateTrigger() & DSL.OwnerHasFinishedMinTurns(Config.GetNumberConstant(Const.turns));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ReplaceUnit(DSL.Owner, Config.GetStringConstant(Const.unitToSpawn));
}
