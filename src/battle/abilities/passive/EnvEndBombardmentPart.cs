namespace KalnBattle;

/// <summary>
/// Base of the parts of a bombardment. It begins in a certain round and moves in from both ends of the board, by one row each round, with rising damage. Each
/// tile is marked first, and hit in every round from the next one on.
/// </summary>
public abstract class EnvEndBombardmentPart : BattlefieldModifier
{
    protected IAmountFormula TurnsFinished => DSL.TotalTurnsFinished();
    protected IAmountFormula TurnsInRound => DSL.TurnsFromRounds(1);
    protected int FirstRound => Config.GetNumberConstant(Const.nrOfRounds);
    protected IAmountFormula TurnsBefore => DSL.TurnsFromRounds(FirstRound);
    protected AbilityTrigger IsStartOfRound => DSL.Modulo(TurnsFinished, TurnsInRound, DSL.Zero);
}
