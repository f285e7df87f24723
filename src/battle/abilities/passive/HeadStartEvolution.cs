namespace KalnBattle;

/// <summary>Units that were there from the beginning need a turn less.</summary>
public abstract class HeadStartEvolutionAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var turns = Constant(Const.turns);
        return (AbilityTrigger)base.CreateTrigger()
            & DSL.OwnerHasFinishedMinTurns(DSL.ConditionalAmount(DSL.IsInitialUnit(DSL.Owner), DSL.Sum(turns, DSL.MinusOne), turns));
    }
}
