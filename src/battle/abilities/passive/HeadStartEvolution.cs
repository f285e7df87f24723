namespace KalnBattle;

/// <summary>Base of evolutions that need one turn less for units that were on the board from the beginning.</summary>
public abstract class HeadStartEvolutionAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var turns = Constant(Const.turns);
        return (AbilityTrigger)base.CreateTrigger()
            & DSL.OwnerHasFinishedMinTurns(DSL.ConditionalAmount(DSL.IsInitialUnit(DSL.Owner), DSL.Sum(turns, DSL.MinusOne), turns));
    }
}
