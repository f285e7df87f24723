namespace KalnBattle;

/// <summary>
/// From some round on, fire closes in from both ends of the board, by a row each round, and gets worse. First a tile is marked, a round later
/// it is under fire for good.
/// </summary>
public abstract class EnvEndBombardmentPart : BattlefieldModifier
{
    protected IAmountFormula TurnsFinished => DSL.TotalTurnsFinished();
    protected IAmountFormula TurnsInRound => DSL.TurnsFromRounds(1);
    protected int FirstRound => Config.GetNumberConstant(Const.nrOfRounds);
    protected IAmountFormula TurnsBefore => DSL.TurnsFromRounds(FirstRound);
    protected AbilityTrigger IsStartOfRound => DSL.Modulo(TurnsFinished, TurnsInRound, DSL.Zero);
}
